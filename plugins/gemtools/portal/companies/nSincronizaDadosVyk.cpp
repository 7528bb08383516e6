/*
 * Sends the ticked rows of a grid to the portal and builds a tree of results in
 * ControleMensagem(). Each Sincronizar makes its root node, sends row by row, and fills in the
 * counts at the end. A row is marked in the database first and in the grid afterwards, and only
 * once the portal has accepted it. A failing row becomes an error node and the loop goes on.
 */
#include "nSincronizaDadosVyk.h"
#include "nContatoPelvo.h"
#include "nControleMensagem.h"
#include "nDicionario.h"
#include "nFisSfuncoesRegimes_U.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nZovTipos.h"
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

using namespace nControleMensagem;
using namespace nUtilPelvo;

namespace nSincronizaDadosVyk {
namespace {

// For each kind of result, the key of its group node and the group's title. {qtde} stays in the
// title until Contar replaces it.
constexpr struct TnResultado {
    TnTipoMensagem Tipo;
    const char *Chave, *Grupo;
} Resultados[] = {
    {ntMsgConfirmacao, "SincFuncsSuccess", "{qtde} registro(s) sincronizado(s) com sucesso!"},
    {ntMsgIncosistencia, "SincFuncsWarning", "Ocorreram inconsistências ao sincronizar {qtde} registro(s)!"},
    {ntMsgErro, "SincFuncsError", "Ocorreram erros ao sincronizar {qtde} registro(s)!"},
};
// The result of the search isn't checked, so the kind must be one of the three in the table.
const TnResultado &Resultado(TnTipoMensagem tipo) { return *std::ranges::find(Resultados, tipo, &TnResultado::Tipo); }

/// Made at the first use of its key; without one, always.
void No(TnTipoMensagem tipo, const QString &texto, const QString &pai, const QString &chave = {})
{
    TnControleMensagem &mensagens = ControleMensagem();
    if (mensagens.EncontrarNode(chave))
        return;
    if (TnTreeNode *novo = mensagens.AddInformacao(texto, pai, chave))
        novo->Tipo = tipo;
}

void MarcarErro(const QString &chave)
{
    if (TnTreeNode *no = ControleMensagem().EncontrarNode(chave))
        no->ImageIndex = ntMsgErro;
}

// A node without children counts as one, others as the sum of their children. A group with two
// companies, one holding 3 employees and the other 1, gives 4; the company and establishment nodes
// between aren't counted.
size_t Folhas(const TnTreeNode &no)
{
    size_t folhas = no.Itens.empty();
    for (const auto &item : no.Itens)
        folhas += Folhas(*item);
    return folhas;
}

// Must run after the last row, since the first call uses up the placeholder. A group that no row
// needed doesn't exist and is passed over.
void Contar(const QString &chave)
{
    if (TnTreeNode *grupo = ControleMensagem().EncontrarNode(chave))
        grupo->Texto.replace("{qtde}", QString::number(Folhas(*grupo)));
}

}

QString NomeDoStatus(int64_t status) { return Dicionario().PegarNomeValores("DICSTATUSSINCVYK", status); }

// DataSet() must have been called before. While envio runs, the row to send is the current row of
// linhas.
void ISincronizaDadosVyk::ParaCadaMarcada(const std::function<void()> &envio)
{
    linhas->ForEach([&] {
        if ((*linhas)["SELECIONADO"].AsBoolean())
            envio();
    });
}

// Changes the grid alone; the callers have updated the table before.
void ISincronizaDadosVyk::MostrarSincronizada()
{
    TnEdicao edicao(*linhas);
    (*linhas)["STATUSSINCVYK"] = NomeDoStatus(nZovTipos::ssvSincronizado);
    edicao.Post();
}

// ---- establishments

void TnZovSincronizaDadosVykFilial::Sincronizar()
{
    No(ntMsgInformacao, "Sincronização de Filiais...", {}, "SincFiliais");
    ParaCadaMarcada([this] { Enviar(); });
    Contar("success");
    Contar("errors");
}

void TnZovSincronizaDadosVykFilial::Enviar()
{
    const int64_t empresa = (*linhas)["CODIGOEMPRESA"].AsInteger(), estab = (*linhas)["CODIGOESTAB"].AsInteger();
    const QString rotulo = QString("Empresa %1 Filial %2").arg(empresa).arg(estab);
    // Declared outside the try because the warning at the end reads it after a failure too. If
    // PessoaDoEstab throws, it is still as it was constructed.
    pessoa contato;
    try {
        contato = PessoaDoEstab(*linhas);
        const auto regime = nFisSfuncoes_U::PegarRegimeTributario(empresa, estab);
        contato.Regime = regime.Regime;
        contato.DataRegime = regime.DataInicioRegime;
        contato.EnviaTolvena = tolvena;
        // A missing tax regime gives a warning, but the establishment is sent all the same. The
        // node has no key, so each establishment concerned gets its own.
        if (!contato.Regime)
            No(ntMsgAviso,
               QString(
                   "Empresa %1, Filial %2 : Configuração inválida. O regime tributário da empresa não está informado (Simples Nacional, "
                   "Lucro Real, Lucro Presumido ou Imunes e Isentas).")
                   .arg(empresa)
                   .arg(estab),
               "SincFiliais");
        // The record is named by both codes: company 3 and establishment 12 give "3;12".
        IntegrarContato(contato, "ESTAB", contato.CodigoEmpresa + u';' + contato.CodigoEstab);
        // Reached only when the sending didn't throw, so a failed establishment keeps its old
        // status and is found again by that status.
        UpDateValorCampo("ESTAB", "STATUSSINCVYK", nZovTipos::ssvSincronizado, "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB",
                         {empresa, estab});
        MostrarSincronizada();
        // Group nodes appear with the first row that needs them. They must exist before the row's
        // own node, which names them as parent.
        No(ntMsgConfirmacao, Resultado(ntMsgConfirmacao).Grupo, "SincFiliais", "success");
        No(ntMsgConfirmacao, rotulo, "success");
    } catch (const Exception &erro) {
        No(ntMsgErro, Resultado(ntMsgErro).Grupo, "SincFiliais", "errors");
        No(ntMsgErro, rotulo + ": " + erro.Message().simplified(), "errors");
        MarcarErro("SincFiliais");
    }
    if (const QString aviso = AvisoInscricaoAlterada(contato); !aviso.isEmpty())
        No(ntMsgAviso, aviso, "SincFiliais");
}

// ---- employees

void TnZovSincronizaDadosVykFuncionario::Sincronizar()
{
    No(ntMsgInformacao, "Sincronização de Funcionários...", {}, "SincFuncs");
    ParaCadaMarcada([this] {
        try {
            const auto [tipo, mensagem] = Enviar();
            if (tipo == ntMsgConfirmacao) { // at once: the portal has the employee, whatever becomes of the others
                UpDateValorCampo("FUNCCONTRATO", "STATUSSINCVYK", nZovTipos::ssvSincronizado,
                                 "CODIGOEMPRESA = :EMPRESA and CODIGOFUNCCONTR = :CONTRATO",
                                 {Texto("CODIGOEMPRESA"), Texto("CODIGOFUNCCONTR")});
                MostrarSincronizada();
            }
            Relatar(tipo, mensagem);
        } catch (const Exception &erro) {
            Relatar(ntMsgErro, erro.Message());
        }
    });
    // Walks all three kinds; those without a group are skipped by Contar.
    for (const TnResultado &resultado : Resultados)
        Contar(resultado.Chave);
}

std::pair<TnTipoMensagem, QString> TnZovSincronizaDadosVykFuncionario::Enviar() const
{
    const QJsonDocument resposta = QJsonDocument::fromJson(
        PostUserCreate(Texto("INSCRFEDERAL"), Texto("ENDERELETR"), Texto("NOMEFUNC"), StrToIntArray(Texto("PERFILTOLVENA"), ";"), tolvena)
            .toUtf8());
    // An answer that isn't a JSON object is thrown, and Sincronizar reports it as an error of this
    // employee.
    if (!resposta.isObject())
        throw Exception("A resposta do portal não pôde ser lida.");
    const QString mensagem = resposta["Message"].toString();
    const QJsonArray erros = resposta["Errors"].toArray();
    const bool noTolvena = resposta["SynchWithTolvena"].toBool();
    // When Tolvena was asked for, it must have succeeded as well. Status true with
    // SynchWithTolvena false is a confirmation if tolvena is false, but an error with an added
    // text if it is true.
    if (resposta["Status"].toBool() && (noTolvena || !tolvena))
        return {ntMsgConfirmacao, mensagem};
    // An employee who is already linked, with no other errors, is an inconsistency. Sincronizar
    // marks only confirmations, so his status stays unchanged.
    if (mensagem.contains(QString("Usuário já vinculado à este cliente"), Qt::CaseInsensitive) && erros.isEmpty())
        return {ntMsgIncosistencia, mensagem};
    return {ntMsgErro,
            mensagem + (noTolvena || !tolvena ? "" : ", erro ao sincronizar Funcionário no Tolvena") + " - "
                + QJsonDocument(erros).toJson(QJsonDocument::Compact)};
}

void TnZovSincronizaDadosVykFuncionario::Relatar(TnTipoMensagem tipo, const QString &mensagem) const
{
    // The keys start with the kind of result, so one company can stand under several groups. An
    // error in company 3, establishment 12 goes under "SincFuncsErrorEmp3Estab12".
    const QString grupo = Resultado(tipo).Chave, empresa = grupo + "Emp" + Texto("CODIGOEMPRESA"),
                  estab = empresa + "Estab" + Texto("CODIGOESTAB");
    // From the top down, as each node needs its parent. The first three have keys and are shared
    // between employees; the last has none, so each row gets its own leaf, which is what Contar
    // counts.
    No(tipo, Resultado(tipo).Grupo, "SincFuncs", grupo);
    No(tipo, "Empresa: " + Texto("CODIGOEMPRESA"), grupo, empresa);
    No(tipo, "Filial: " + Texto("CODIGOESTAB"), empresa, estab);
    No(tipo, QString("Funcionário: %1 - %2. Mensagem: %3").arg(Texto("CODIGOFUNCCONTR"), Texto("NOMEFUNC"), SemChave(mensagem)), estab);
    if (tipo == ntMsgErro)
        MarcarErro("SincFuncs");
}

}
