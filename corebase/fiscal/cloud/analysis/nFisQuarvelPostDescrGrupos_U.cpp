#include "nFisQuarvelPostDescrGrupos_U.h"
#include "nProgresso.h"
#include "nServicoJSON.h"

using namespace nServicoJSON;

namespace nFisQuarvel {

void TnFisQuarvelPostDescrGrupos::DestruirObjetos()
{
    TnFisQuarvelPostJSON::DestruirObjetos();
    FLstGrupoProdutos.clear();
}

void TnFisQuarvelPostDescrGrupos::EnviarConsultaConfiguracao()
{
    const auto progresso = CriarProgresso();
    progresso->MostrarSimples();
    progresso->MostrarTexto(" Efetuado Consulta On line Grupos de Tributações...");
    QString resposta;
    ExecutarPostJSON(Escrever(QJsonObject{{"empresa", QJsonObject{{"cnpj", FInscrFederalEstab}}},
                                          {"grupo", QJsonObject{{"descricao", FDescricaoProduto}}}}),
                     resposta);
    TratarRetornoArquivoJSON(resposta);
}

void TnFisQuarvelPostDescrGrupos::TratarRetornoArquivoJSON(const QString &resposta)
{
    const QJsonArray grupos = resposta.contains("[]") ? QJsonArray() : LerLista(resposta, "grupo");
    if (grupos.isEmpty())
        Informar(ntMsgErro, " Não possui Grupos para a descrição Informada.");
    for (const QJsonValue item : grupos) {
        const TRecordGrupoProduto grupo{VarToIntDef(Texto(item["id"])), Texto(item["descricao"]), Texto(item["ncm"])};
        if (std::ranges::find(FLstGrupoProdutos, grupo) == FLstGrupoProdutos.end())
            FLstGrupoProdutos.push_back(grupo);
    }
}

}
