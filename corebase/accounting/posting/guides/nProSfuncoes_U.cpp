/*
 * Serves the document protocol in three ways. It makes sure that an establishment is configured
 * and publishes that configuration as external variables; it builds and splits the keys that lead
 * from a protocol back to its debit; and it asks for the data of a write-off. The table Tipos
 * links a type's number, the two letters of its key and its debit table, so building, reading and
 * clearing all depend on it.
 */
#include "nProSfuncoes_U.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nFrmDlgScrollBox.h"
#include "nLogDebug.h"
#include "nProSConsts.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nProSConsts;

namespace nProSfuncoes_U {
namespace {

// The values are passed by position, so the company always comes before the establishment, and
// anything appended to the condition follows them.
const QString DoEstab = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB";

// The index is the type's number, so moving an entry changes what existing numbers mean. Entry 0
// stands for an unknown type; those without a table have no debit to clear.
constexpr struct {
    const char *Sigla, *Tabela = nullptr, *Chave = nullptr;
} Tipos[] = {
    {""},
    {"DF", "DEBITOFEDERAL", "CHAVEDEBITOFED"},
    {"DE", "DEBITOESTADUAL", "CHAVEDEBITOEST"},
    {"DM", "DEBITOMUNICIPAL", "CHAVEDEBITOMUN"},
    {"DS", "DEBITOSINDICAL", "CHAVEDEBITOSIND"},
    {"DG", "DEBITOGPS", "CHAVEDEBITOGPS"},
    {"FP"},
    {"RE"},
    {"RF"},
    {"DT", "DEBITOFGTS", "CHAVEDEBITOFGTS"},
    {"FD", "DEBITOFOLHA", "CHAVEDEBITOFOLHA"},
};

}

// ---- an establishment's configuration

bool ChecarConfiguracaoPro(int64_t empresa, int64_t estab) { return PegarTemRegistro("CFGESTABPRO", DoEstab, {empresa, estab}); }

bool ChecarConfigurarEmpPro(int64_t empresa, int64_t estab)
{
    if (ChecarConfiguracaoPro(empresa, estab))
        return true;
    // The answer is the index of the button, so 0 is "Sim".
    if (nMessageDlg(nProSEstabNaoConfigurada, mtConfirmation, {"Sim", "Não"}) == 0) {
        const auto cadastro = ExigirDMNovo<TnDMClientDataSet>("TnProDMCfgEstabPro");
        cadastro->SetEscolha("CODIGOEMPRESA", empresa); // the new row takes them
        cadastro->SetEscolha("CODIGOESTAB", estab);
        cadastro->nClientDataSetOpen();
        TnFormulario &form = cadastro->CriarForm();
        // The form closes once the new row is posted, which brings control back to the check
        // below.
        form.Modal = form.FormInsercao = form.FecharAfterPost = true;
        cadastro->nClientDataSet.Append();
        ShowModal(*cadastro);
    }
    // Checked again because the form can be left without saving. Refusing and giving up both end
    // in the exception, so the function returns only for a configured establishment.
    if (!ChecarConfiguracaoPro(empresa, estab))
        throw Exception(nProSCancelamentoSelecaoEstab);
    return true;
}

void AtualizarConfiguracaoPro()
{
    const int64_t empresa = VarToIntDef(ExternalVar("gCodigoEmpresaAtiva")), estab = VarToIntDef(ExternalVar("gCodigoEstabAtiva"));
    if (empresa == 0)
        throw Exception(nProSEmpresaNaoSelecionada);
    const auto config = ExecutarSQL("select * from CFGESTABPRO where " + DoEstab, {empresa, estab});
    for (int i = 0; i < config->FieldCount(); ++i) {
        const TField &coluna = config->Fields(i);
        if (coluna.FieldName == "CODIGOEMPRESA")
            continue;
        // FORMAENTREGA, for example, sets both "pFORMAENTREGA_Pad" and "gFORMAENTREGA".
        SetExternalVar("p" + coluna.FieldName + "_Pad", coluna.AsString());
        if (coluna.FieldName != "CODIGOESTAB") // "gCODIGOESTAB" is the person's choice itself
            SetExternalVar("g" + coluna.FieldName, coluna.AsString());
    }
}

QString PegarFormaEntrega(int64_t empresa, int64_t estab)
{
    const Variant forma = PegarValorCampo("CFGESTABPRO", "FORMAENTREGA", DoEstab, {empresa, estab});
    // An establishment with no form of delivery set counts as "2".
    return forma.IsNull() ? "2" : forma.AsString();
}

// ---- keys

QString MontarChaveOrigem(int tipo, int64_t empresa, int64_t documento)
{
    // A type outside the table adds no letters. DesmontarChaveOrigem reads by fixed positions, so
    // a company of more than four digits would not come back the same.
    return Tipos[tipo > 0 && tipo < std::ssize(Tipos) ? tipo : 0].Sigla + PreencherEsquerda(QString::number(empresa), 4)
        + PreencherEsquerda(QString::number(documento), 6);
}

QString DesmontarChaveOrigem(const QString &chave, int64_t &empresa, int64_t &documento)
{
    // "DF0007000123" splits into "DF", company 7 and document 123. Only the company is mandatory:
    // without a number there the key is refused.
    if (!TryStrToInt(chave.mid(2, 4), empresa))
        throw EConvertError(QString("A chave \"%1\" não tem o código de uma empresa.").arg(chave));
    documento = VarToIntDef(chave.mid(6));
    return chave.left(2);
}

int PegarTipo(const QString &chave)
{
    // Works on a whole key or on its letters alone. Letters that aren't in the table give 0, the
    // entry without a table.
    const auto tipo = std::ranges::find_if(Tipos, [&](const auto &outro) { return chave.left(2) == outro.Sigla; });
    return tipo == std::end(Tipos) ? 0 : int(tipo - Tipos);
}

bool LimparProDeb(const QString &chave)
{
    int64_t empresa, documento;
    // Splitting the key also fills the company and the document, which the condition below needs.
    const auto &tipo = Tipos[PegarTipo(DesmontarChaveOrigem(chave, empresa, documento))];
    if (!tipo.Tabela)
        return false;
    TFieldsWhere onde;
    onde.Add("CODIGOEMPRESA", empresa != 0 ? Variant(empresa) : Variant()); // the debits of third parties have none
    onde.Add(tipo.Chave, documento);
    // Empties the protocol's code in the debit. The true that follows means that the type has a
    // debit table, not that a row was found.
    UpDateValorCampo(tipo.Tabela, "CODIGOPROTOCOLO", {}, onde.Condicao, onde.Valores);
    return true;
}

// ---- the write-off

namespace {

void PedirDadosBaixa(TnpqPowerParam &params, bool recebe, const QStringList &nomes)
{
    params.AddParam("pDataEnt",
                    {{"Dicionario", "DICDATA"},
                     {"Tipo", "TnDateField"},
                     {"DisplayLabel", "Data Entrega"},
                     {"Hint", "Informe a data da entrega do documento"}}) = Now();

    // The outside person stands on the other side of the delivery from the user: when the document
    // is received, this one hands it over.
    const TnpqParamItem externo = params.AddParam(
        "pUsuarioExt",
        {{"Size", 60},
         {"DisplayLabel", recebe ? "Responsável Entrega" : "Responsável Recebimento"},
         {"Hint", recebe ? "Informe o nome do responsável pela entrega" : "Informe o nome do responsável pelo recebimento"}});
    // The names come with the most recent first, so the last person used is proposed; without
    // names the field starts empty.
    externo = nomes.value(0);
    // The names are captured by copy, because the button is pressed after this function has
    // returned. A negative answer means that nothing was chosen, and the field keeps its text.
    if (!nomes.isEmpty())
        externo.Campo.Definicao.OnButtonClick = [nomes](TField &campo) {
            if (const int escolhido = nInputQueryListBox(campo.Caption(), nomes); escolhido >= 0)
                campo = nomes[escolhido];
        };

    params.AddParam(
        "pUsuarioInt",
        {{"Dicionario", "CODIGOUSUARIO"},
         {"DisplayLabel", recebe ? "Usuário Recebimento" : "Usuário Entrega"},
         {"Hint", recebe ? "Informe o código do usuário que recebeu o documento" : "Informe o código do usuário que efetuou a entrega"}}) =
        nDMConexao.CodigoUsuario;
}

/// Makes it the most recent one of the list.
void LembrarResponsavel(TnClientDataSet &lista, const QString &nome, int64_t empresa, int64_t estab)
{
    // Relies on the descending SEQ of the caller's select: the first row is the most recent name.
    // Upper and lower case count as the same.
    lista.First();
    while (!lista.Eof() && lista["NOMERESPONSAVEL"].AsString().compare(nome, Qt::CaseInsensitive) != 0)
        lista.Next();
    // Nothing to store for an empty name or for one that is already first.
    if (nome.isEmpty() || (!lista.Eof() && lista.RecNo() == 1))
        return;
    try {
        // The new number puts the name on top. A known name is moved to it, not inserted again:
        // with Ana at 5 and Bia at 4, choosing "bia" gives Bia the new number.
        const int64_t seq = PegarProximoCodigo("PROTOCOLORESPESTAB", "SEQ", DoEstab, {empresa, estab});
        if (lista.Eof())
            InsertRegistro("PROTOCOLORESPESTAB", "CODIGOEMPRESA, CODIGOESTAB, SEQ, NOMERESPONSAVEL", {empresa, estab, seq, nome});
        else
            UpDateValorCampo("PROTOCOLORESPESTAB", "SEQ", seq, DoEstab + " and SEQ = :ATUAL", {empresa, estab, lista["SEQ"].AsInteger()});
    } catch (const Exception &erro) { // the list is a convenience, and never stops the write-off
        LogDebug(erro.Message());
    }
}

}

bool PegarDadosBaixa(int tipo, QString &responsavel, int64_t &usuario, TDateTime &dataEntrega, int64_t empresa, int64_t estab)
{
    responsavel.clear();
    dataEntrega = {};
    // Newest first, both for the proposal in the dialog and for LembrarResponsavel, which goes
    // through the same rows again.
    const auto lista =
        ExecutarSQL("select SEQ, NOMERESPONSAVEL from PROTOCOLORESPESTAB where " + DoEstab + " order by SEQ desc", {empresa, estab});
    QStringList nomes;
    lista->ForEach([&] { nomes << lista->FieldByName("NOMERESPONSAVEL").AsString(); });

    TnFrmDlgScrollBox dialogo("Informe os dados para efetuar a baixa do protocolo");
    // With -1 for either one, the dialog doesn't show the company and establishment.
    if (empresa != -1 && estab != -1) {
        dialogo.AddParam("pCodigoEmpresa", {{"Dicionario", "CODIGOEMPRESA"}, {"DisplayLabel", "Empresa"}, {"Enabled", false}}) = empresa;
        dialogo.AddParam("pCodigoEstab", {{"Dicionario", "CODIGOESTAB"}, {"DisplayLabel", "Filial"}, {"Enabled", false}}) = estab;
    }
    PedirDadosBaixa(dialogo, tipo == BaixaRecebimento, nomes);
    // On cancelling, the name and date stay cleared, the user is left as it came in, and the list
    // of names isn't touched.
    if (!dialogo.ShowModal())
        return false;
    dataEntrega = dialogo.Param("pDataEnt").AsDate();
    responsavel = Trim(dialogo.Param("pUsuarioExt").AsString());
    usuario = dialogo.Param("pUsuarioInt").AsInteger();
    LembrarResponsavel(*lista, responsavel, empresa, estab);
    return true;
}

}
