/*
 * Serves the screens and routines that key or read accounting entries. One part keeps the working
 * period and the origin filter in the program's shared selection. Another builds SQL conditions on
 * the chart and turns what a person types (alias, classification, CPF or CNPJ) into an account.
 * The rest describes and finds entries. The person behind a typed registration number is
 * remembered in a map that lasts as long as the program, until the entry's form or writer asks for
 * it by company and key.
 */
#include "nCtbRotinas.h"
#include "nControleConsulta_U.h"
#include "nCtbSConsts.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include "nUtilMascara.h"

namespace nCtbRotinas {

void VerificarPeriodoSelecionado(TDateTime data)
{
    const TDateTime inicio = Selecao().Param(SelecaoDataInicial).AsDateTime(), fim = Selecao().Param(SelecaoDataFinal).AsDateTime();
    // Both limits belong to the period. If either is unset nothing is checked, and a date outside
    // only brings a warning: the caller goes on.
    if (inicio && fim && (data < inicio || data > fim))
        nMessageDlg(Format(nCtbSConsts::nCtbSDataLctoForaSelecao, {inicio, fim}), mtWarning);
}

bool ChecarPeriodoAtivo(TDateTime data)
{
    // Only the first limit is tested; an existing period is left as it is.
    if (Selecao().Tem(SelecaoDataInicial))
        return false;
    Selecao().SetParam(SelecaoDataInicial, data);
    Selecao().SetParam(SelecaoDataFinal, data);
    return true;
}

void LimparPeriodoAtivo()
{
    Selecao().Remover(SelecaoDataInicial);
    Selecao().Remover(SelecaoDataFinal);
}

void DefinirFiltroLctoCtb(const TnFiltroLctoCtb &filtro)
{
    // CarregarFiltroLctoCtbAtivo reads these three by position, so their order must stay the same
    // in both.
    SetExternalVar("gFiltroLctoCtb", VariantList{filtro.DataInicial, filtro.DataFinal, filtro.Origens});
}

TnFiltroLctoCtb CarregarFiltroLctoCtbAtivo()
{
    const Variant filtro = Selecao().Param("gFiltroLctoCtb");
    return {filtro[0].AsDateTime(), filtro[1].AsDateTime(), filtro[2].AsString()};
}

bool FiltroLctoCtbAtivo() { return !CarregarFiltroLctoCtbAtivo().Origens.isEmpty(); }

// ---- accounts

QString MontarFiltroContaBalanco(int64_t, const QString &alias)
{
    // An account without a value in the column counts as part of the balance sheet. The company is
    // not in the condition, so the caller has to restrict it.
    return "coalesce(" + TemDados("", alias, ".") + "EMITIRBALANCO, 1) <> 0";
}

QString IncluiExcluiGruposClassif(const QString &classificacoes)
{
    QString condicao;
    for (const QString &classif : SepararNomes(classificacoes))
        Add(condicao, FiltroDoGrupo("CLASSIFCONTA", classif), " or ");
    // The parentheses let the caller put "and" around the alternatives; without any classification
    // the condition is empty.
    return TemDados("(", condicao, ")");
}

QString PegarClassifConta(int64_t empresa, int64_t conta)
{
    return PegarValorCampo("PLANOESPEC", "CLASSIFCONTA", "CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA", {empresa, conta}).AsString();
}

Variant PegarMascGrupos(int64_t empresa)
{
    QString colunas;
    // The masks come back in the order of the columns, so group 1 is at index 0, as
    // ProcurarApelido expects.
    for (int grupo = 1; grupo <= 9; ++grupo)
        Add(colunas, QString("MASCGRUPO%1").arg(grupo), ", ");
    return PegarValorCampo("CFGPLANOESPEC", colunas, "CODIGOEMPRESA = :EMPRESA", {empresa});
}

namespace {

// Queries that use this must call the table C and pass the company before the alias.
constexpr char ComApelido[] = "C.CODIGOEMPRESA = :EMPRESA and F_COLLATEBR(C.APELIDOCONTA) = F_COLLATEBR(:APELIDO)";

/// Who buys and sells has an account among the suppliers and one among the customers, both with the same alias.
QString EscolherContaDoApelido(int64_t empresa, const QString &apelido)
{
    nControleConsulta_U::TnFrmListaAgrupada contas(QString("Contas com o apelido \"%1\"").arg(apelido), "CONTACTB", {});
    contas.Coluna("CONTACTB", ftLargeint, 0, "Conta");
    contas.Coluna("CLASSIFCONTA", ftString, 30, "Classificação", 18);
    contas.Coluna("DESCRCONTA", ftString, 100, "Descrição", 40);
    contas.Coluna("DESCRGRUPO", ftString, 100, "Grupo", 30);
    contas.nClientDataSet.CreateDataSet();
    CopyDataCDS(*ExecutarSQL("select C.CONTACTB, C.CLASSIFCONTA, C.DESCRCONTA, (select first 1 G.DESCRCONTA from PLANOESPEC G "
                             "where G.CODIGOEMPRESA = C.CODIGOEMPRESA and G.TIPOCONTA = 1 and G.CONTACTB <> C.CONTACTB and "
                                 + SqlNoGrupo("C.CLASSIFCONTA", "G.CLASSIFCONTA")
                                 + " order by G.CLASSIFCONTA desc) as DESCRGRUPO from PLANOESPEC C where " + ComApelido
                                 + " order by C.CLASSIFCONTA, C.CONTACTB",
                             {empresa, apelido}),
                contas.nClientDataSet);
    contas.nClientDataSet.First();
    // Closing the list aborts, because an empty answer would mean that no account has the alias.
    if (!contas.ShowModal())
        Abort();
    return contas.Campo("CONTACTB").AsString();
}

}

QString ProcurarApelido(int64_t empresa, const Variant &mascGrupos, const QString &apelido)
{
    const QString texto = Trim(apelido);
    if (texto.isEmpty() || texto.size() > 30)
        return {};
    const Variant doApelido = PegarValorCampo("PLANOESPEC C", "count(*), min(C.CONTACTB)", ComApelido, {empresa, texto});
    if (doApelido[0].AsInteger() > 1 && nDMConexao.Interativo)
        return EscolherContaDoApelido(empresa, texto);
    // An alias goes before a classification. A text that doesn't begin with 1 to 9 has no mask, so
    // it ends here too, with an empty answer if the alias wasn't found.
    if (doApelido[0].AsInteger() > 0 || texto[0].digitValue() < 1)
        return doApelido[1].AsString();
    // The first digit names the group: "1101" takes the mask at index 0.
    const QString mascara = mascGrupos[size_t(texto[0].digitValue() - 1)].AsString();
    // The classification may be typed with or without its separators, so both forms are looked up.
    // If they lead to more than one account, the answer is empty rather than a guess.
    const Variant contas = PegarValorCampo("PLANOESPEC", "count(*), min(CONTACTB)",
                                           "CODIGOEMPRESA = :EMPRESA and TIPOCONTA = 2 and CLASSIFCONTA in (:TEXTO, :CLASSIF)",
                                           {empresa, texto, FormatarClassificacao(mascara, texto).left(30)});
    return contas[0].AsInteger() == 1 ? contas[1].AsString() : QString();
}

bool VerificarContaCtbInscrFederal(TField &campo, const QString &texto, int64_t empresa)
{
    const QString digitos = RetornarCnpjLimpo(Trim(texto)); // an account has ten digits at most
    const TnTipoInscrFederal tipo = digitos.size() == 11 ? nifCPF : nifCNPJ;
    // 11 digits are tried as a CPF and 14 as a CNPJ. Wrong check digits are no error here: the
    // text is left to the caller.
    if ((digitos.size() != 11 && digitos.size() != 14) || !ValidarInscrFederal(tipo, digitos))
        return false;
    if (PegarTemRegistro("PLANOESPEC", "CODIGOEMPRESA = :EMPRESA and TIPOCONTA = 2 and CLASSIFCONTA = :TEXTO", {empresa, Trim(texto)}))
        return false; // one classification in a hundred has the check digits of a CPF
    const QString inscricao = FormatarInscrFederal(tipo, digitos);
    const Variant pessoa = PegarValorCampo(
        "PESSOACONTACTB C join PESSOA P on P.CODIGOPESSOA = C.CODIGOPESSOA", "C.CODIGOPESSOA, C.CONTACTBCLI, C.CONTACTBFOR",
        "C.CODIGOEMPRESA = :EMPRESA and P.INSCRFEDERAL = :INSCRICAO and (C.CONTACTBCLI > 0 or C.CONTACTBFOR > 0)", {empresa, inscricao});
    if (pessoa[0].IsNull())
        throw EnField(campo, "Nenhuma conta da empresa pertence à inscrição " + inscricao + "!");
    const int64_t cliente = pessoa[1].AsInteger(), fornecedor = pessoa[2].AsInteger();
    // 0 stands for the customer account and 1 for the supplier's. With customer 0 and supplier 500
    // the comparison gives 1 without a question; two equal accounts give 0. Only two different
    // ones make the person choose.
    const int escolha = cliente == 0 || fornecedor == 0 || cliente == fornecedor
        ? cliente == 0
        : nMessageDlg("Qual conta de " + inscricao + " deve ser usada?", mtConfirmation, {"Cliente", "Fornecedor"});
    // A negative answer means that no button was chosen; the field hasn't been changed yet.
    if (escolha < 0)
        Abort();
    campo = escolha == 0 ? cliente : fornecedor;
    // Only rows with an entry key can remember the person; for other data sets just the account is
    // set.
    if (const TField *chave = campo.DataSet().FindField("CHAVELCTOCTB"))
        TnCodigoParticipanteSugestao::Sugerir(empresa, chave->AsInteger(), pessoa[0].AsInteger());
    return true;
}

std::map<std::pair<int64_t, int64_t>, int64_t> TnCodigoParticipanteSugestao::sugestoes;

std::optional<int64_t> TnCodigoParticipanteSugestao::Pegar(int64_t empresa, int64_t chave)
{
    const auto sugestao = sugestoes.find({empresa, chave});
    return sugestao == sugestoes.end() ? std::nullopt : std::optional(sugestao->second);
}

void TnCodigoParticipanteSugestao::TrocarChave(int64_t empresa, int64_t chave, int64_t nova)
{
    // Extracting removes the old key, so the suggestion is never found under both. Without one
    // nothing happens; one already under the new key is replaced.
    if (const auto sugestao = sugestoes.extract({empresa, chave}))
        Sugerir(empresa, nova, sugestao.mapped());
}

// ---- entries

QString GetDescrTipoLancamento(const QString &tipo)
{
    return tipo == "LN" ? "Normal" : tipo == "LS" ? "Societário" : tipo == "LF" ? "Fiscal" : "";
}

QString FormatarNomeDataCadastro(const Variant &usuario, TDateTime momento)
{
    if (!momento)
        return {};
    const QString nome = PegarValorCampo("USUARIO", "NOMEUSUARIO", "CODIGOUSUARIO = :USUARIO", {usuario}).AsString();
    // In this format "nn" are the minutes, as "mm" is the month. If the user has no name, the
    // "por" part drops out.
    return "Gravado" + TemDados(" por ", nome) + " em " + FormatDateTime("dd/mm/yyyy hh:nn", momento);
}

QString FiltroTransacao(int64_t empresa, int64_t transacao, TDateTime de, TDateTime ate)
{
    // Both dates belong to the period.
    return Format("CODIGOEMPRESA = %d and TRANSCTB = %d and DATALCTOCTB between %s and %s",
                  {empresa, transacao, ValorParaSQL(de, ftDate), ValorParaSQL(ate, ftDate)});
}

bool LocalizarTransacaoDM(TnClientDataSet &lancamentos, int64_t empresa, int64_t transacao, const QString &condicao)
{
    const auto localizar = [&] { return lancamentos.Locate("CODIGOEMPRESA;TRANSCTB", VariantList{empresa, transacao}); };
    // Rows already loaded are used without a query. After a fetch the search runs again, because
    // the condition is the caller's and may bring rows of another transaction.
    return localizar() || (!condicao.isEmpty() && PegarRegistro(lancamentos, "LCTOCTB", condicao) && localizar());
}

void CODIGOHISTCTBSetText(TField &campo, const QString &texto)
{
    ConsultaAvancada(campo, texto, {"nCtbDMHistoricoCTB", "nCtbDCHistoricoCTB", "DESCRHISTCTB", "CODIGOHISTCTB"});
}

void CODIGOPESSOASetText(TField &campo, const QString &texto)
{
    ConsultaAvancada(campo, texto, {"nZovDMPessoa", "nZovDCPessoa", "NOMEPESSOA", "CODIGOPESSOA"});
}

}
