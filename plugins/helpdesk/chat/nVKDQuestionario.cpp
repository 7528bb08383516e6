/*
 * Asks the customer to rate an attendance and turns the answers into an update of the ATENDIMENTO
 * row and into control rows for the chat. The fields depend on one another: a poor rating opens
 * the reason, and the reason "O" makes the comment required. Each change of a parameter brings
 * these rules up to date.
 */
#include "nVKDQuestionario.h"
#include "nUtil.h"
#include "nVKDMensagens.h"
#include "nVKDSFuncoes_U.h"

using namespace nVKDMensagens;
using namespace nVKDSFuncoes_U;

namespace {

// Codigo is what gets stored, Nome is what the customer picks, and Curto goes into the chat row.
// Keep Curto within 19 characters, as all are now: "SMotivo: " is as long as "SComent: ", behind
// which Linhas counts on 19.
constexpr struct {
    const char *Codigo, *Nome, *Curto;
} Motivos[] = {
    {"S", "Demora no Sistema de Suporte Online", "Demora de SuporteOn"},
    {"E", "Tempo de Espera", "Tempo de Espera"},
    {"T", "Demora na Transferência", "Demora na Transferê"},
    {"C", "Falta de Conhecimento do Atendente", "Falta Conhec.do Atn"},
    {"F", "Forma de Tratamento do Atendente", "Forma Tratam.do Atn"},
    {"O", "Outros", "Outros"},
};

}

TnVKDQuestionario::TnVKDQuestionario() : TnFrmDlgScrollBox("Questionário")
{
    VariantList motivos;
    for (const auto &motivo : Motivos)
        motivos.push_back(QString("%1=%2").arg(motivo.Nome, motivo.Codigo));
    AddParam("pResolvido", {{"Dicionario", "DICSIMNAO"}, {"DisplayLabel", "Seu questionamento/dúvida foi resolvido?"}, {"Required", true}});
    AddParam("pSatisfacao",
             {{"Size", 1},
              {"DisplayLabel", "Avalie este atendimento"},
              {"TipoControle", "ntcComboBox"},
              {"NomesValores", VariantList{"Ótimo=B", "Muito Bom=M", "Bom=S", "Regular=E", "Ruim=R"}},
              {"Required", true}});
    AddParam("pMotivo",
             {{"Size", 1},
              {"DisplayLabel", "Motivo da Insatisfação Com o Atendimento"},
              {"TipoControle", "ntcComboBox"},
              {"NomesValores", motivos},
              {"Visible", false}});
    AddParam("pComentario", {{"Size", 40}, {"DisplayLabel", "Comente"}});
}

void TnVKDQuestionario::npqPowerParamParamChange(TnpqParamItem param)
{
    if (Trata(&param.Campo, "pSatisfacao"))
        OnExitSatisfacao();
    // Runs after every change, since OnExitSatisfacao may just have cleared pMotivo, and the
    // comment must then stop being required.
    OnExitMotivo();
}

void TnVKDQuestionario::OnExitSatisfacao()
{
    // These two codes have to agree with the ones spelled out in the constructor's list.
    const bool insatisfeito = InStrArray(Param("pSatisfacao").AsString(), {PegarAvalAtendimento(3), PegarAvalAtendimento(4)});
    EdVisibleField("pMotivo", insatisfeito);
    EdRequiredField("pMotivo", insatisfeito);
    if (!insatisfeito)
        EdClearField("pMotivo");
}

void TnVKDQuestionario::OnExitMotivo() { EdRequiredField("pComentario", Param("pMotivo").AsString() == "O"); }

void TnVKDQuestionario::Gravar(TnDMConexao &central, int64_t atendimento) const
{
    // The values are bound by position, so their order follows the markers in the statement.
    ExecutarSQLDireto("update ATENDIMENTO set RESOLVIDO = :RESOLVIDO, SATISFACAOATENDIMENTO = :SATISFACAO, SATISFCOMENTATENDIMENTO = "
                      ":COMENTARIO, INSATISFACAOATENDIMENTO = :MOTIVO where NUMEROATENDIMENTO = :NUMERO",
                      {PegarValor("pResolvido"), PegarValor("pSatisfacao"), PegarValor("pComentario"), PegarValor("pMotivo"), atendimento},
                      central);
}

QStringList TnVKDQuestionario::Linhas() const
{
    constexpr int Primeiros = 19; // what fits behind "SComent: "
    QStringList linhas;
    const auto dizer = [&](const QString &texto) { linhas << Controle + ('S' + texto) + Marca; };
    dizer("Satisf: " + Campo("pSatisfacao").Text());
    for (const auto &motivo : Motivos)
        if (Param("pMotivo").AsString() == motivo.Codigo)
            dizer(QString("Motivo: ") + motivo.Curto);
    const QString comentario = Trim(Param("pComentario").AsString());
    if (!comentario.isEmpty())
        dizer("Coment: " + comentario.left(Primeiros));
    // A comment of 40 characters is split into rows of 19 and 21, the second without a label.
    if (comentario.size() > Primeiros)
        dizer(comentario.mid(Primeiros));
    return linhas << Controle + QString("F");
}
