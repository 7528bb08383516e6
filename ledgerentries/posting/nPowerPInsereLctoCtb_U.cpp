/*
 * Runs a descendant's entries inside one transaction and shows the outcome in a dialog. Executar
 * calls ExecutarInterno, whose calls to InserirLcto resolve parameters, convert them and pass them
 * to ExecutaInsercao, which posts the entry and, when LancGerencialAuto is off, splits both sides
 * by CCustoPerc. Failures gather in falhas, and any text there prevents the commit. The remaining
 * methods serve the parameter form: they accept account aliases and show the history and account
 * group beside the fields.
 */
#include "nPowerPInsereLctoCtb_U.h"
#include "nCtbDMLctoCtb_U.h"
#include "nCtbDMLctoGer_U.h"
#include "nCtbRotinas.h"
#include "nCtbSConsts.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilMascara.h"
#include <QScopeGuard>

using namespace nCtbDMLctoCtb_U;
using namespace nCtbRotinas;
using namespace nCtbSConsts;

namespace nPowerPInsereLctoCtb_U {

namespace {

[[noreturn]] void NaoConverte(const Variant &valor, const char *tipo)
{
    throw EConvertError(Format("O parâmetro '%s' não pode ser convertido para %s!", {valor, tipo}));
}

/// A parameter stands for a column when its dictionary entry or its own name begins with it.
bool EhDe(const TField &parametro, const char *coluna)
{
    return parametro.Definicao.Dicionario.startsWith(coluna, Qt::CaseInsensitive)
        || TnSelecao::Chave(parametro.FieldName).startsWith(coluna);
}

}

TnPowerPInsereLctoCtb::TnPowerPInsereLctoCtb()
{
    NaoCriarTrans = true; // the person is told after the transaction has ended
}

// Defined here, where TnCtbDMLctoCtb is a complete type; the header only declares it.
TnPowerPInsereLctoCtb::~TnPowerPInsereLctoCtb() = default;

void TnPowerPInsereLctoCtb::Executar()
{
    TnDMPowerParam::Executar();
    const QString nada = "Nenhum lançamento foi feito.\r\n\r\n";
    QString resultado = "Operação finalizada.";
    falhas.clear();
    lancamentos.reset(); // numbers that it had reserved may have gone with a run that failed
    try {
        TnTransacao transacao;
        ExecutarInterno();
        // InserirLcto does not raise, so falhas is the only sign that an entry failed. One failure
        // is enough to leave the commit out for all.
        if (falhas.isEmpty())
            transacao.Commit();
        else
            resultado = nada + falhas;
    } catch (const std::exception &erro) {
        resultado = nada + falhas + "\r\n\r\n" + MensagemDe(erro);
    }
    // Outside the try block, so the transaction does not stay open while the dialog waits for an
    // answer.
    nMessageDlg(resultado, mtWarning, {"OK"});
}

// ---- values

Variant TnPowerPInsereLctoCtb::VerificaParametro(const Variant &valor) const
{
    // Only a text can name a parameter. A literal text that happens to equal a parameter's name is
    // replaced by that parameter's value.
    return valor.Kind() == Variant::Texto && ParamExists(valor.AsString()) ? Campo(valor.AsString()).AsVariant() : valor;
}

// Null gives -1, which ExecutaInsercao leaves out. Any other value must convert, and 0 is a code
// like the rest. The error quotes valor, so it shows the parameter's name when one was passed.
int64_t TnPowerPInsereLctoCtb::ConverteParamInteiro(const Variant &valor) const
{
    const Variant lido = VerificaParametro(valor);
    int64_t numero = -1;
    if (!lido.IsNull() && !TryStrToInt(lido.AsString(), numero))
        NaoConverte(valor, "inteiro");
    return numero;
}

QString TnPowerPInsereLctoCtb::ConverteParamCaracter(const Variant &valor) const
{
    if (valor.Kind() == Variant::Lista)
        NaoConverte(valor, "caracter");
    return VerificaParametro(valor).AsString();
}

TDateTime TnPowerPInsereLctoCtb::ConverteParamData(const Variant &valor) const
{
    const Variant lido = VerificaParametro(valor);
    const TDateTime data = lido.Kind() == Variant::Data ? lido.AsDateTime() : StrToDateDef(lido.AsString());
    // Unlike the codes, a date cannot be left out: a null or unreadable one raises.
    if (!data)
        NaoConverte(valor, "data");
    return data;
}

double TnPowerPInsereLctoCtb::ConverteParamNumerico(const Variant &valor) const
{
    const Variant lido = VerificaParametro(valor);
    double numero = 0;
    // Numbers are taken directly; only texts go through parsing.
    if (lido.IsNull() || lido.IsNumeric())
        return lido.AsFloat();
    if (!TryStrToFloat(lido.AsString(), numero))
        NaoConverte(lido, "numérico");
    return numero;
}

// ---- entries

void TnPowerPInsereLctoCtb::InserirLcto(const Variant &estab, const Variant &lote, const Variant &numeroDcto, const Variant &data,
                                        const Variant &origem, const Variant &historico, const Variant &complemento, const Variant &debito,
                                        const Variant &credito, const Variant &valor)
{
    // The conversions are made inside the try, so a bad parameter is recorded like a refused
    // entry. Only one failure is kept per entry, and the descendant goes on to its next one, so a
    // single run can tell of several.
    try {
        ExecutaInsercao(ConverteParamInteiro(estab), ConverteParamInteiro(lote), ConverteParamCaracter(numeroDcto), ConverteParamData(data),
                        ConverteParamCaracter(origem), ConverteParamInteiro(historico), ConverteParamCaracter(complemento),
                        ConverteParamInteiro64(debito), ConverteParamInteiro64(credito), ConverteParamNumerico(valor));
    } catch (const EDatabaseError &erro) {
        Add(falhas, "Erro no LANÇAMENTO: " + erro.Message().simplified(), "\r\n");
    } catch (const std::exception &erro) {
        Add(falhas, MensagemDe(erro), "\r\n");
    }
}

// A total below 100 is accepted; an empty list gives 0 and raises. Shares of 0.6 and 0.4 count as
// 60 and 40. If a descendant forgets to clear the list and adds them again, the total is 200 and
// the next entry fails.
void TnPowerPInsereLctoCtb::VerificaSomaPercentuais() const
{
    double soma = 0;
    // Rounding at each step keeps binary residue from pushing a total of exactly 100 just over the
    // limit.
    for (const TCentroPercentual &centro : CCustoPerc)
        soma = RoundValor(soma + centro.Percentual * 100, 8);
    if (soma < 0.01 || soma > 100)
        throw Exception(nCtbSRatCenCustoValPerc);
}

void TnPowerPInsereLctoCtb::ExecutaInsercao(int64_t estab, int64_t lote, const QString &numeroDcto, TDateTime data, const QString &origem,
                                            int64_t historico, const QString &complemento, int64_t debito, int64_t credito, double valor)
{
    // Opened at the first entry of a run and kept for the others.
    if (!lancamentos) {
        lancamentos = ExigirDMNovo<TnCtbDMLctoCtb>("TnCtbDMLctoCtb");
        lancamentos->SetImportacao(true);
        lancamentos->SetIgnorarLookup(true);
        lancamentos->nClientDataSetOpen();
    }
    // Set for each entry, because a descendant may switch LancGerencialAuto between two calls.
    lancamentos->PodeLancarGerencial = LancGerencialAuto;
    if (!LancGerencialAuto)
        VerificaSomaPercentuais();

    TnClientDataSet &dados = lancamentos->nClientDataSet;
    // Runs on failure too, so a refused entry does not linger for the next one. It is declared
    // before edicao and is therefore destroyed after it, when the edit has ended.
    const auto esvaziar = qScopeGuard([&] { dados.EmptyDataSet(); });
    TnEdicao edicao(dados, TnEdicao::Nova);
    dados["DATALCTOCTB"] = data;
    dados["VALORLCTOCTB"] = valor;
    for (const auto &[campo, codigo] : {std::pair("CODIGOESTAB", estab),
                                        {"CODIGOLOTECTB", lote},
                                        {"CODIGOHISTCTB", historico},
                                        {"CONTACTBDEB", debito},
                                        {"CONTACTBCRED", credito}})
        if (codigo != -1)
            dados[campo] = codigo;
    for (const auto &[campo, texto] : {std::pair("NUMERODCTO", numeroDcto), {"CODIGOORIGLCTOCTB", origem}, {"COMPLHIST", complemento}})
        if (!texto.isEmpty())
            dados[campo] = texto;
    // The splits come after this, since they need the entry's key. If one fails, the posted entry
    // goes too, because the run is not committed.
    edicao.Post();
    Ratear(1, debito);
    Ratear(-1, credito);
}

// natureza is 1 for the debit side and -1 for the credit side. A side without an account, or a
// company without cost centres, gets no splits.
void TnPowerPInsereLctoCtb::Ratear(int natureza, int64_t conta)
{
    if (LancGerencialAuto || conta == -1 || !lancamentos->UsaCentroCusto())
        return;
    const auto lcto = lancamentos->GetInfoLctoCtb();
    auto &gerenciais = lancamentos->DMLctoGer();
    gerenciais.nClientDataSet.EmptyDataSet();
    for (const TCentroPercentual &centro : CCustoPerc) {
        // Each centre's share is worked out from the full value on its own: for 1000.00 and a
        // Percentual of 0.6, 60 is passed and the share is 600.00.
        const double valor = nCtbRateio::Ratear(lcto.ValorLcto, {centro.Percentual * 100}, nCtbRateio::mrSemAjustePar).front();
        try {
            gerenciais.InserirLctoGer(lcto.CodigoEmpresa, lcto.ChaveLctoCtb, centro.CodigoCentroCusto, natureza, conta, lcto.DataLctoCtb,
                                      valor, 2);
        } catch (const Exception &erro) {
            // Rethrown as a plain Exception, so InserirLcto keeps this prefix and does not add the
            // one for entries.
            throw Exception("Erro GERENCIAL: " + erro.Message());
        }
    }
}

// ---- the form

void TnPowerPInsereLctoCtb::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParam::DepoisConfigurar(form);
    EdEnabledField("pCodigoEmpresa", false);
    for (int i = 0; i < GetCount(); ++i)
        if (TField &parametro = GetParams(i).Campo; EhDe(parametro, "CONTACTB"))
            parametro.OnSetText = [this](TField &conta, const QString &texto) {
                int64_t codigo = 0;
                // A whole number without a dot is taken as the account code, with no lookup.
                // Anything else, such as "1.2.3", goes to ProcurarApelido, and a result that is
                // not a number is refused on the field itself. Empty text clears the account.
                if (!texto.isEmpty() && (texto.contains('.') || !TryStrToInt(texto, codigo))
                    && !TryStrToInt(ProcurarApelido(EmpresaDoForm(), PegarMascGrupos(EmpresaDoForm()), texto), codigo))
                    throw EnField(conta, nCtbSApelidoInexistente);
                conta = texto.isEmpty() ? Variant() : Variant(codigo);
            };
}

// The process's own parameter comes before the selection, and 0 in it counts as not filled in.
int64_t TnPowerPInsereLctoCtb::EmpresaDoForm() const
{
    const int64_t propria = ParamExists("pCodigoEmpresa") ? Param("pCodigoEmpresa").AsInteger() : 0;
    if (propria == 0 && !Selecao().Tem("CodigoEmpresa"))
        throw Exception("Campo/Valor para empresa não encontrado");
    return propria != 0 ? propria : Selecao().Param("CodigoEmpresa").AsInteger();
}

void TnPowerPInsereLctoCtb::npqPowerParamParamChange(TnpqParamItem parametro)
{
    // Without a form there is nowhere to put the note.
    if (Form() && EhDe(parametro.Campo, "CODIGOHISTCTB"))
        MostrarHistorico(parametro.Campo);
    else if (Form() && EhDe(parametro.Campo, "CONTACTB"))
        MostrarGrupo(parametro.Campo);
}

/// Beside the next complement after it.
void TnPowerPInsereLctoCtb::MostrarHistorico(const TField &historico)
{
    // Stops at the first match, so in the order history, complement, history, complement each
    // history is shown beside its own. An empty history is looked up as -1.
    for (int i = historico.Index() + 1; i < GetCount(); ++i)
        if (const TField &complemento = GetParams(i).Campo; EhDe(complemento, "COMPLHIST"))
            return Form()->Anotar(
                complemento.FieldName,
                PegarValorCampo("HISTORICOCTB", "DESCRHISTCTB", "CODIGOHISTCTB = :HISTORICO", {VarToIntDef(historico.AsVariant(), -1)})
                    .AsString());
}

void TnPowerPInsereLctoCtb::MostrarGrupo(const TField &conta)
{
    constexpr int Azul = 0xC08000;
    const QString propria = conta.IsNull() ? QString() : PegarClassifConta(EmpresaDoForm(), VarToIntDef(conta.AsVariant()));
    Variant grupo;
    // The account itself is tried first, in case it is a group (TIPOCONTA = 1), and then the level
    // just above. A hit on the first skips the second.
    for (const QString &classif : {propria, RetirarUltimoNivelClassificacao(propria)})
        if (grupo[0].IsNull() && !classif.isEmpty())
            grupo = PegarValorCampo("PLANOESPEC", "CONTACTB, DESCRCONTA",
                                    "CODIGOEMPRESA = :EMPRESA and TIPOCONTA = 1 and CLASSIFCONTA = :CLASSIF", {EmpresaDoForm(), classif});
    // With no account or no group found the text is empty, which replaces the note of the previous
    // account.
    Form()->Anotar(conta.FieldName, Trim(grupo[0].AsString() + " " + grupo[1].AsString()), Azul);
}

}
