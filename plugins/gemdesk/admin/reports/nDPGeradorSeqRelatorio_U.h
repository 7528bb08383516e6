#pragma once
#include "nArquivosRelatorio.h"
#include "nDMPowerParamGrid.h"

namespace nDPGeradorSeqRelatorio_U {

enum TProcState { tpsNenhum, tpsAlterando, tpsCriando };

/// Edits the report sequences of the running module, one at a time. Its parameters are the three parts of the file's name, its
/// grid has the reports.
class TnDPGeradorSeqRelatorio : public TnDMPowerParamGrid {
public:
    TnClientDataSet nClientDataSetParametro; ///< of the current report

    static std::vector<TnArquivoRelatorio> Sequencias();
    TProcState Estado() const { return estado; }
    bool Alterada() const { return alterada; }
    /// Of the sequence that is being changed.
    const QString &Arquivo() const { return arquivo; }

    void Nova();
    /// No file leaves the editor idle. Changes are offered to be saved first.
    void Selecionar(const QString &outro);
    void Salvar();
    void Cancelar();
    void Excluir();

    void InserirRelatorio();
    void RemoverRelatorio();
    /// -1 up, 1 down.
    void MoverRelatorio(int passo);

    std::function<void()> AoMudar, AoMudarArquivos; ///< for the form

    void DataModuleCreate() override;
    void DataModuleDestroy() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ValidarDado() override;
    void npqPowerParamParamChange(TnpqParamItem) override { Mudou(); }

private:
    void Carregar(const QString &outro);
    void Incluir(const TnItemSequencia &item);
    void Renumerar(int64_t de, int64_t para);
    void OferecerSalvar();
    std::vector<TnItemSequencia> Itens();
    void Mudou() { SetEstado(estado, estado != tpsNenhum); }
    void SetEstado(TProcState novo, bool comAlteracoes);
    void ArquivosMudaram() const;

    TProcState estado = tpsNenhum;
    bool alterada = false;
    QString arquivo;
    int64_t ultima = 0;
};

}
