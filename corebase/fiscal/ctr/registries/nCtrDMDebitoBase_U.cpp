/*
 * Gives the registries of debits their shared rules: suggested dates, checks before a save or
 * delete, and the posting to accounts. DataModuleCreate comes first, since it creates the tax
 * control and ties the dates together, and the later steps test whether that control exists. On a
 * save, ValidarDado runs the checks in sequence and any of them can stop it by an exception or
 * Abort; the posting follows in nClientDataSetAfterPost. An existing debit is also checked against
 * its origin and its settlements, while a new one may be compared with those already stored.
 */
#include "nCtrDMDebitoBase_U.h"
#include "nCalcularDataVencimento.h"
#include "nCampoNaTela.h"
#include "nConfirma.h"
#include "nCtrDMControleRegra_U.h"
#include "nCtrSFuncoes_U.h"
#include "nDMControleUsuario_U.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QRegularExpression>

using namespace nCtrSConsts;
using namespace nCtrSFuncoes_U;
using nDMControleUsuario_U::ControleUsuario;

namespace nCtrDMDebitoBase_U {

void TnCtrDMDebitoBase::DataModuleCreate()
{
    TnCtrDMMovimentoBase::DataModuleCreate();
    Campo("DATALCTOCTR").Definicao.OnExit = [this](TField &data) {
        // Who stores from within it is refused for that anyway.
        if (nClientDataSet.Editando() && !data.IsNull() && !DmMaster() && CampoComFoco() != &data)
            ValidarPeriodoSelecionado();
    };
    // Debits with the payroll origin stop here, so ControleImposto stays null for them and no
    // dates are suggested. Whatever uses the control later has to test it first.
    if (GetOrigemDebito() == TipoDebito(tciFolhaPagamento).OrigemDebito)
        return;
    ControleImposto = std::make_unique<nControleImposto_U::TnControleImposto>();
    ControleImposto->SetCodigoImposto(Campo("CODIGOIMPOSTO"));
    ControleImposto->SetVariacaoImposto(Campo("VARIACAOIMPOSTO"));
    if (!nClientDataSet.FindField("DATAFINAL"))
        return;
    // Common guard for both suggestions: without a positive tax, a positive variation and a source
    // date it yields an empty Variant instead of calling the calculation. The lambdas below hold
    // it by copy because they run long after this method has returned.
    const auto doImposto = [this](const char *fonte, std::function<TDateTime(int64_t, int64_t, TDateTime)> sugerir) {
        const int64_t imposto = Campo("CODIGOIMPOSTO").AsInteger(), variacao = Campo("VARIACAOIMPOSTO").AsInteger();
        const TDateTime data = Campo(fonte).AsDateTime(),
                        sugerida = imposto > 0 && variacao > 0 && data ? sugerir(imposto, variacao, data) : TDateTime();
        return sugerida ? Variant(sugerida) : Variant();
    };
    // The dates form a chain: DATALCTOCTR gives DATAFINAL, and DATAFINAL gives DATAVENCIMENTO. A
    // change of tax or variation affects both.
    sugestoes.Seguir("DATAFINAL", {"CODIGOIMPOSTO", "VARIACAOIMPOSTO", "DATALCTOCTR"},
                     [=] { return doImposto("DATALCTOCTR", SugerirDataFinalDebito); });
    sugestoes.Seguir("DATAVENCIMENTO", {"CODIGOIMPOSTO", "VARIACAOIMPOSTO", "DATAFINAL"}, [=, this] {
        return doImposto("DATAFINAL", [this](int64_t imposto, int64_t variacao, TDateTime fim) {
            return CalcularDataVencimento(GetTabelaFeriado(), imposto, variacao, fim, false, PegarNumeroQuota());
        });
    });
}

// Widens the period filter so that debits from before the chosen start still appear while
// SITUACAODEBITO is not 3. The text is edited after the inherited call, which has to finish with
// it first. With the alias, T_T.DATALCTOCTR>=:DATALCTOCTR_MAIORIGUAL becomes
// ((T_T.DATALCTOCTR>=:DATALCTOCTR_MAIORIGUAL) OR (T_T.SITUACAODEBITO <> 3)); the outer parentheses
// keep the OR from escaping into neighbouring AND conditions.
void TnCtrDMDebitoBase::PrepararSQL()
{
    static const QRegularExpression periodo("((?:T_T\\.)?)DATALCTOCTR>=:DATALCTOCTR_MAIORIGUAL", QRegularExpression::CaseInsensitiveOption);
    TnCtrDMMovimentoBase::PrepararSQL();
    nClientDataSet.CommandText.replace(periodo, "((\\1DATALCTOCTR>=:DATALCTOCTR_MAIORIGUAL) OR (\\1SITUACAODEBITO <> 3)) ");
}

// Reads the holiday table of the row's establishment and keeps it until company or establishment
// changes, so that recalculating a due date does not query again.
int64_t TnCtrDMDebitoBase::GetTabelaFeriado()
{
    const VariantList estab = {Opcional("CODIGOEMPRESA"), Opcional("CODIGOESTAB")};
    // The separator keeps pairs apart: company 1 with establishment 23 gives "1;23", company 12
    // with establishment 3 gives "12;3". As the key has at least the semicolon, it never equals a
    // cleared ChaveConfig, and the first call after clearing reads the table.
    if (const QString chave = estab[0].AsString() + ';' + estab[1].AsString(); chave != ChaveConfig) {
        tabelaFeriado =
            PegarValorCampo("ESTAB", "CODIGOTABFERIADO", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", estab).AsInteger();
        ChaveConfig = chave;
    }
    return tabelaFeriado;
}

void TnCtrDMDebitoBase::LimparChaveConfig()
{
    TnCtrDMMovimentoBase::LimparChaveConfig();
    ChaveConfig.clear();
}

// ---- the form

void TnCtrDMDebitoBase::AntesConfigurar(TnFormulario &form)
{
    TnCtrDMMovimentoBase::AntesConfigurar(form);
    EdVisibleFields();
}

void TnCtrDMDebitoBase::DepoisConfigurar(TnFormulario &form)
{
    TnCtrDMMovimentoBase::DepoisConfigurar(form);
    if (ControleImposto)
        ControleImposto->CriarControleImposto();
    // DATAFINAL goes first because the due date is worked out from it.
    if (ControleImposto && nClientDataSet.FindField("DATAFINAL"))
        for (const char *data : {"DATAFINAL", "DATAVENCIMENTO"})
            sugestoes.SugerirLogo(data);
    CriarBotao(form, "Créditos", "Abrir integração com créditos", "Ctrl+Shift+8",
               [this] { ExibirDMIntegracao(ClasseDaIntegracao({"Sindical", "GPS"}, "Credito")); });
    CriarBotao(form, "Contábil", "Abrir integração contábil do débito", "Ctrl+Shift+9",
               [this] { ExibirDMIntegracaoDoDebito(ClasseDaIntegracao({"Federal", "Sindical", "GPS"}, "Contabil")); });
    CriarBotao(form, "Refazer Contabilização", "Refazer contabilização do débito", "Ctrl+R", [this] { Contabilizar(false); });
    CriarButtonsProcesso(form);
}

QString TnCtrDMDebitoBase::TextoChaveOrigem() const { return PegarDescricaoChaveOrigem(Campo("CHAVEORIGEM").AsString()); }
QString TnCtrDMDebitoBase::TextoProtocolo() const { return TemDados("Protocolo ", Opcional("CODIGOPROTOCOLO").AsString()); }

QString TnCtrDMDebitoBase::TextoRodape() const
{
    QString texto = TextoProtocolo();
    Add(texto, TextoChaveOrigem(), "  ·  ");
    Add(texto, TnCtrDMMovimentoBase::TextoRodape(), "  ·  ");
    return texto;
}

// Keeps VALORDEBITO equal to VALORREAL less VALORINDEVIDO: 1000.00 and 150.00 give 850.00. With
// VALORREAL null the debit keeps the value it has.
void TnCtrDMDebitoBase::ConfigurarAutoValor(TField *campo)
{
    TnCtrDMMovimentoBase::ConfigurarAutoValor(campo);
    // Only when one of them changes: a debit from another module may have its value without them.
    if (campo && (Trata(campo, "VALORREAL") || Trata(campo, "VALORINDEVIDO")) && !Opcional("VALORREAL").IsNull())
        Campo("VALORDEBITO") = Opcional("VALORREAL").AsFloat() - Opcional("VALORINDEVIDO").AsFloat();
}

// ---- saving

void TnCtrDMDebitoBase::ValidarDado()
{
    // A null value becomes 0 before the inherited validation runs; whether 0 is then accepted
    // depends on ValidarDebitoZerado.
    TField &valor = Campo("VALORDEBITO");
    if (valor.IsNull())
        valor = 0;
    TnCtrDMMovimentoBase::ValidarDado();
    ControleUsuario().ValidarAcaoUsuarioCtr(nClientDataSet, "DATALCTOCTR");
    ValidarPeriodoSelecionado();
    if (ValidarDebitoZerado() && valor.AsFloat() <= 0)
        throw EnField(valor, "O valor do débito deve ser maior que zero.");
    if (ControleImposto && !ControleImposto->ValidarImpostoGrupo())
        throw EnField("CODIGOIMPOSTO", "Imposto (código de recolhimento e variação) inválido para este tipo de débito.");
    if (!DividirDebito && !Inserindo())
        ValidarOrigem();
    if (GetPodeValidarPeriodo() && !Importacao() && nConfig.Ligado("ValidarVencimentoImposto", true))
        ValidarCalendario();
    // ValidarCreditos goes before EsquecerPrevisao, so a change refused because of settlements
    // leaves the stored forecast untouched.
    if (!Inserindo()) {
        ValidarCreditos();
        EsquecerPrevisao();
    } else if (!DividirDebito && PodeConfigurarVisual() && !Importacao())
        ConferirRepetido();
}

/// Fine and interest were worked out for what the debit was before.
void TnCtrDMDebitoBase::EsquecerPrevisao()
{
    const auto mudou = [this](const char *nome) {
        const TField *campo = nClientDataSet.FindField(nome);
        return campo && Mudou(*campo);
    };
    // A forecast field changed in this same edit is kept, since it was set along with the new
    // data; only those left over from before are cleared. Fields that the descendant's statement
    // lacks are skipped.
    if (std::ranges::any_of(std::array{"CODIGOIMPOSTO", "VARIACAOIMPOSTO", "DATAFINAL", "DATAVENCIMENTO", "VALORDEBITO"}, mudou))
        for (const char *nome : {"DATAPREV", "PREVVALORMULTA", "PREVVALORJUROS", "PREVVALORCORRECAO"})
            if (TField *campo = nClientDataSet.FindField(nome); campo && !Mudou(*campo))
                campo->Clear();
}

/// What is keyed twice would be owed, and perhaps paid, twice.
void TnCtrDMDebitoBase::ConferirRepetido() const
{
    TFieldsWhere onde;
    // Compares only columns that the statement has and that belong to a table, so that descendants
    // with fewer fields can use the same check.
    for (const char *coluna : {"CODIGOEMPRESA", "CODIGOESTAB", "CODIGOIMPOSTO", "VARIACAOIMPOSTO", "CODIGOPESSOA", "DATALCTOCTR",
                               "DATAFINAL", "DATAVENCIMENTO", "VALORDEBITO"})
        if (const TField *campo = nClientDataSet.FindField(coluna); campo && !campo->Tabela.isEmpty())
            onde.Add(coluna, campo->AsVariant());
    if (PegarTemRegistro(Campo("VALORDEBITO").Tabela, onde.Condicao, onde.Valores)
        && !Confirma("Já existe um débito deste imposto e período, no mesmo valor. Confirma mais um?"))
        Abort();
}

// True when no visible, stored field outside the list has changed. The user, time and origin
// stamps are let through, and so are calculated, descriptive and hidden fields.
bool TnCtrDMDebitoBase::SoMudou(const QStringList &livres) const
{
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
        if (const TField &campo = nClientDataSet.Fields(i); campo.Visible && !campo.Calculado && !campo.Descreve && Mudou(campo)
            && !InStrArray(campo.FieldName, livres + QStringList{"CODIGOUSUARIO", "DATAHORADEBITO", "ORIGEMDADO"}))
            return false;
    return true;
}

// Decides whether a debit with an origin may still be changed. One from 01/04/2020 to 30/04/2020
// with origin FPA-GPS(EMP) is judged by ValidarAlteracaoVencimento alone. Otherwise a failed
// ValidarAlteracao refuses the change if the origin starts with FPA or if ValidarPeriodoApurado
// holds.
void TnCtrDMDebitoBase::ValidarOrigem() const
{
    const auto entre = [this](const char *campo, TDateTime de, TDateTime ate) {
        return Opcional(campo).AsDateTime() >= de && Opcional(campo).AsDateTime() <= ate;
    };
    const QString origem = Campo("CHAVEORIGEM").AsString();
    // The company's contributions of these months were deferred by decree.
    const bool prorrogada = origem == "FPA-GPS(EMP)" && entre("DATALCTOCTR", EncodeDate(2020, 3, 1), EncodeDate(2020, 8, 1))
        && entre("DATAFINAL", EncodeDate(2020, 3, 31), EncodeDate(2020, 8, 31));
    if (prorrogada ? !ValidarAlteracaoVencimento()
                   : !ValidarAlteracao() && (origem.startsWith("FPA") || ControleUsuario().ValidarPeriodoApurado()))
        throw EnField("CHAVEORIGEM", "Este registro não pode ser alterado, pois possui a origem (" + origem + ").");
}

// Looks up the calendar by tax, variation and the exact start and end of the period. A due date
// equal to any of the three quotas passes: with 20/04, 20/05 and 20/06 registered, 20/05 raises no
// question.
void TnCtrDMDebitoBase::ValidarCalendario()
{
    const Variant quotas = PegarValorCampo(
        "IMPOSTOVENCIMENTO", GetFieldDataVencimento() + ", VENCIMENTOQUOTA2, VENCIMENTOQUOTA3",
        "CODIGOIMPOSTO = :IMPOSTO and VARIACAOIMPOSTO = :VARIACAO and PERIODOAPURACAOINICIAL = :INICIO and PERIODOAPURACAOFINAL = :FIM",
        {Opcional("CODIGOIMPOSTO"), Opcional("VARIACAOIMPOSTO"), Opcional("DATALCTOCTR"), Opcional("DATAFINAL")});
    const TDateTime vencimento = quotas[0].AsDateTime(), informado = Campo("DATAVENCIMENTO").AsDateTime();
    const bool deQuota = informado == vencimento || informado == quotas[1].AsDateTime() || informado == quotas[2].AsDateTime();
    // No first due date found means that the period does not match the calendar, so there is
    // nothing to compare and the question is about the period itself.
    if (!vencimento) {
        if (!Confirma("O período inicial e/ou final não é compatível com o período de \rvencimento apurado para o imposto/variação."
                      "                    \rConfirma operação?"))
            Abort();
    } else if (PodeConfigurarVisual() && !deQuota
               && !Confirma("A data de vencimento informada para este período de apuração, difere da data de vencimento cadastrada para "
                            "este imposto/variação.\rConfirma esta data de vencimento?")) {
        EdFocusedField("DATAVENCIMENTO");
        Abort();
    }
}

// Once settlements exist, the value and the due date are locked, because balance, fine and
// interest of those settlements rest on them. This check leaves other fields open.
void TnCtrDMDebitoBase::ValidarCreditos()
{
    if (!PossuiCredito())
        return;
    if (Mudou(Campo("VALORDEBITO")))
        throw EnField("VALORDEBITO", "O valor do débito não pode ser alterado pois existem lançamentos de crédito.");
    if (Mudou(Campo("DATAVENCIMENTO")))
        throw EnField("DATAVENCIMENTO", "A data de vencimento não pode ser alterada pois existem lançamentos de crédito.");
}

void TnCtrDMDebitoBase::nClientDataSetAfterPost()
{
    TnCtrDMMovimentoBase::nClientDataSetAfterPost();
    ContabilizarGravada(EraNova());
}

void TnCtrDMDebitoBase::nClientDataSetBeforeDelete()
{
    TnCtrDMMovimentoBase::nClientDataSetBeforeDelete();
    // Deleting is stricter than changing: any origin at all refuses it.
    if (const QString origem = Campo("CHAVEORIGEM").AsString(); !origem.isEmpty())
        throw EnField("CHAVEORIGEM", "Este registro não pode ser excluído, pois possui a origem(" + origem + ").");
    ControleUsuario().ValidarAcaoUsuarioCtr(nClientDataSet, "DATALCTOCTR");
    if (PossuiCredito())
        throw Exception("Este registro não pode ser excluído, pois existem crédito(s) vinculado(s).");
    // Asked last, so that the person is not questioned about a deletion that the checks above
    // would refuse.
    PerguntarExclusaoContabil();
}

// ---- posting

void TnCtrDMDebitoBase::PrepararValorRegra()
{
    // Fills the summary that ContabilizarDebito hands to PrepararContabiliza, so this has to run
    // before it.
    resumo = nCtrDMMovimentoBase_U::LerResumoDebito(Tipo(), Empresa(), ChaveDebito());
    nCtrDMControleRegra_U::ControleRegra().CarregarLctoBD(Empresa(), Estab(), Origem(), ChaveDebito(), 0);
}

// Acts only in the mode of a save; any other mode returns without touching the summary or the
// rules.
void TnCtrDMDebitoBase::ContabilizarDebito(int modo)
{
    if (modo != mcAoGravar)
        return;
    PrepararValorRegra();
    TnDMPowerParam &processo = PrepararContabiliza(resumo, modo);
    processo.Param("pObserv") = Opcional("OBSERVDEBITO");
    // The debit's own value travels in pValorCredito; the parameter's name does not mean a
    // settlement here.
    processo.Param("pValorCredito") = Campo("VALORDEBITO").AsVariant();
    // Only some descendants have these fields; the parameter is the field name with a leading p,
    // as in pNomeFunc.
    for (const char *campo : {"CodigoFuncContr", "NomeFunc"})
        if (nClientDataSet.FindField(campo))
            processo.Param(QString("p") + campo) = Campo(campo).AsVariant();
    processo.Executar();
}

}
