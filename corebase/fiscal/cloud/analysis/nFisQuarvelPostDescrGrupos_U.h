#pragma once
#include "nFisQuarvelJSON_U.h"

namespace nFisQuarvel {

struct TRecordGrupoProduto {
    int64_t CodigoGrupoProduto = 0;
    QString DescricaoGrupoProduto, NCMGrupo;
    bool operator==(const TRecordGrupoProduto &) const = default;
};

/// Asks which tax groups fit the description of a product, for the establishment of FInscrFederalEstab.
class TnFisQuarvelPostDescrGrupos : public TnFisQuarvelPostJSON {
public:
    QString FDescricaoProduto;
    std::vector<TRecordGrupoProduto> FLstGrupoProdutos; ///< each once; a further run adds to it

    void CarregarDados() override { FLstGrupoProdutos.clear(); }
    QString URLPostJSON() const override { return EnderecoQuarvel() + "/api/v1/public/PostDescrGrupos"; }
    QString DescricaoArquivo() const override { return "Consulta Descrição Grupos de Produtos"; }
    void Executar() override { EnviarConsultaConfiguracao(); }
    void DestruirObjetos() override;

    void EnviarConsultaConfiguracao();
    void TratarRetornoArquivoJSON(const QString &resposta);
};

}
