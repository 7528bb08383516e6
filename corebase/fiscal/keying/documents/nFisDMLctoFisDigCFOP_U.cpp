// Keying by CFOP: settings, fields, assessed periods and the course of a change.
#include "nFisDMLctoFisDigCFOP_U.h"
#include "nDMControleUsuario_U.h"
#include "nDialogos.h"
#include "nFisDMControleApuracao_U.h"
#include "nFisDMControleEstab_U.h"
#include "nFisDMControleRegra_U.h"
#include "nFisDMDigitacaoCFOP_U.h"
#include "nFisSfuncoesCampos_U.h"
#include "nFisSfuncoesChaveAcesso_U.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilConfigEFDUnificado_U.h"
#include "nUtilDB.h"
#include "nUtilSPEDFiscal_U.h"
#include <QGuiApplication>

using nDMControleUsuario_U::ControleUsuario;
using nFisDMControleEstab_U::ControleEstab;

namespace nFisDMLctoFisDigCFOP_U {
namespace {

// Holds the settings, field rules and course of a change for documents keyed by CFOP. Before
// saving or deleting, it checks the user's rights, the accounting and the assessed periods, and
// any of these can stop the change. When the row is applied, nDataSetProviderAfterUpdateRecord
// copies its keys to Aplicado, and the handlers after saving or deleting post from that copy.
// Aplicado is emptied before each change, so a row from an earlier one is never posted again by
// mistake.
constexpr int DevolucoesC113[] = {
    1117, 1201, 1202, 1203, 1204, 1208, 1209, 1410, 1411, 1414, 1415, 1503, 1504, 1505, 1506, 1553, 1554, 1660, 1661, 1662,
    1664, 1902, 1903, 1904, 1906, 1907, 1909, 1913, 1914, 1916, 1918, 1919, 1921, 1922, 1925, 1949, 2116, 2117, 2201, 2202,
    2203, 2204, 2208, 2209, 2410, 2411, 2414, 2415, 2503, 2504, 2505, 2506, 2553, 2554, 2660, 2661, 2662, 2664, 2902, 2903,
    2904, 2906, 2907, 2909, 2913, 2914, 2916, 2918, 2919, 2921, 2922, 2925, 2949, 3201, 3202, 3205, 3206, 3207, 3503, 3553,
    3949, 5116, 5117, 5124, 5125, 5201, 5202, 5208, 5209, 5210, 5410, 5411, 5412, 5413, 5414, 5415, 5503, 5556, 5660, 5661,
    5662, 5902, 5903, 5906, 5907, 5909, 5913, 5916, 5921, 5925, 5927, 5949, 6116, 6117, 6124, 6125, 6201, 6202, 6208, 6209,
    6210, 6410, 6411, 6412, 6413, 6414, 6415, 6503, 6553, 6555, 6556, 6660, 6661, 6662, 6665, 6902, 6903, 6906, 6907, 6909,
    6913, 6916, 6918, 6919, 6921, 6925, 7201, 7202, 7205, 7206, 7207, 7210, 7211, 7553, 7556};
constexpr int SemMeioPagamento = 99;

}

// ---- settings

Variant TnFisDMLctoFisDigCFOP::DaSelecao(const char *contexto, const char *escolha, const char *campo) const
{
    // The order is the precedence: contexto wins over escolha, and the current row counts only
    // when the selection has neither. With the data set closed the result is an empty Variant.
    for (const char *nome : {contexto, escolha})
        if (Selecao().Tem(nome))
            return Selecao().Param(nome);
    return nClientDataSet.Active() ? Campo(campo).AsVariant() : Variant();
}

bool TnFisDMLctoFisDigCFOP::EhDF()
{
    return PegarTemRegistro("ESTAB", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and SIGLAESTADO = 'DF'",
                            {Selecao().Param("CodigoEmpresa"), Selecao().Param("CodigoEstab")});
}

nFisDMDigitacaoCFOP_U::TnFisDMDigitacaoCFOP &TnFisDMLctoFisDigCFOP::DigitacaoCFOP() { return nFisDMDigitacaoCFOP_U::ControleCFOP(); }

Variant TnFisDMLctoFisDigCFOP::ConfigCFOP(int64_t cfop, const QString &config) const
{
    return DigitacaoCFOP().AsVariant(Empresa(), Estab(), cfop, config);
}

bool TnFisDMLctoFisDigCFOP::PegarConfigCFOPBoolean(int64_t cfop, const QString &config) const
{
    return DigitacaoCFOP().AsBoolean(Empresa(), Estab(), cfop, config);
}

Variant TnFisDMLctoFisDigCFOP::ConfigEstab(const QString &config) const { return ControleEstab().AsVariant(Empresa(), Estab(), config); }

// Reads the setting for the applied row, since the current one may have moved on or been deleted
// by then. Without an applied row it gives 0, which the callers take as no posting.
int64_t TnFisDMLctoFisDigCFOP::PegarConfigEstabIntegerDelta(const QString &config) const
{
    return Aplicado ? ControleEstab().AsInteger(Aplicado->Empresa, Aplicado->Estab, config) : 0;
}

bool TnFisDMLctoFisDigCFOP::EhCFOPDevolucaoC113(const QString &cfop)
{
    // Only the first four characters count, so "120101" is looked up as 1201 and found. A text
    // that is no number turns into 0, which isn't in the list.
    return std::ranges::count(DevolucoesC113, cfop.left(4).toInt()) > 0;
}

// The reading again is forced only by Refresh. Company and final date are set on every call, so
// that a changed selection reaches the EFD settings too.
void TnFisDMLctoFisDigCFOP::PrepararCaches(bool reler) const
{
    auto &sped = nUtilSPEDFiscal_U::ControleSPEDFis(CodigoEmpresaSelecao(), CodigoEstabSelecao(), DataInicialSelecao());
    if (reler)
        sped.CarregarDados(true);
    auto &efd = nUtilConfigEFDUnificado_U::ConfigEFDUnificado();
    efd.CodigoEmpresa = CodigoEmpresaSelecao();
    efd.DataFinal = DataFinalSelecao();
}

// ---- fields

double TnFisDMLctoFisDigCFOP::ExecutarFormula(const QString &formula)
{
    try {
        // The values have to be ready before the formula runs. This stands inside the try so that
        // a failure here names the formula as well.
        PrepararValorRegra();
        return nFisDMControleRegra_U::ControleRegra().ExecutarFormula(formula);
    } catch (Exception &erro) {
        erro.SetMessage("Ocorreu um problema ao executar a fórmula para este campo.\r\nFórmula: " + formula
                        + "\r\nMensagem Original: " + erro.Message());
        throw;
    }
}

bool TnFisDMLctoFisDigCFOP::IsCalcular(const TField *campo) const { return nFisSfuncoes_U::IsCalcular(nClientDataSet, campo); }

bool TnFisDMLctoFisDigCFOP::IsSugerir()
{
    // Holding Shift or the left mouse button turns the suggestion off, for instance when a field
    // is left by a click.
    return !(QGuiApplication::keyboardModifiers() & Qt::ShiftModifier) && !(QGuiApplication::mouseButtons() & Qt::LeftButton);
}

void TnFisDMLctoFisDigCFOP::GerenciarCampoMeioPagamento()
{
    if (!DeveControlarMeioPagamento())
        return;
    // When the model doesn't allow the field, the typed value is put aside and 99 takes its place.
    // With 15 typed, a change to such a model shows 99, and a change back brings 15 again. The
    // exchange empties the kept value, so it returns only once and can't overwrite a later choice.
    if (!EdEnabledField("MEIOPAGAMENTO", nFisSfuncoes_U::ModeloHabilitaMeioPagamento(Campo("CDMODELO").AsString())))
        SetarValorDefaultMeioPagamento();
    else if (const Variant antes = std::exchange(meioPagamento, {}); !antes.IsNull() && nClientDataSet.Editando())
        Campo("MEIOPAGAMENTO") = antes;
}

void TnFisDMLctoFisDigCFOP::SetarValorDefaultMeioPagamento()
{
    // A field that already holds 99 is left alone. Otherwise a second call would put 99 aside and
    // lose the value that the person typed.
    if (!DeveControlarMeioPagamento() || !nClientDataSet.Editando() || Campo("MEIOPAGAMENTO").AsInteger() == SemMeioPagamento)
        return;
    meioPagamento = Campo("MEIOPAGAMENTO").AsVariant();
    Campo("MEIOPAGAMENTO") = SemMeioPagamento;
}

void TnFisDMLctoFisDigCFOP::ConfigurarModalidadeFrete(TField &campo,
                                                      const nFisLctoFisControleModalidadeFrete_U::TnListaModalidadeFrete &lista)
{
    // The list is built anew each time; without clearing it, a second call would show each option
    // twice. The data set is told at the end, when the list is complete.
    campo.Definicao.NomesValores.clear();
    for (const auto &modalidade : lista)
        campo.Definicao.NomesValores.emplace_back(modalidade.Descricao, QString::number(modalidade.ValorDB));
    nClientDataSet.AvisarConfiguracao(campo);
}

void TnFisDMLctoFisDigCFOP::DoDepoisCriarFiltroCDMODELO(const TField &, QString &filtro)
{
    // These models remain selectable only for an establishment in the Distrito Federal. For the
    // others the exclusion is added to the filter that is already there.
    if (!EhDF())
        Add(filtro, " CODIGOMODELO <> '3' AND CODIGOMODELO <> '3A' AND CODIGOMODELO <> '3B' ", " and ");
}

void TnFisDMLctoFisDigCFOP::DoDepoisCriarFiltroCODIGOTIPODCTOSINTEGRA(const TField &, QString &filtro)
{
    if (!EhDF())
        Add(filtro, " CODIGOTIPODCTOSINTEGRA <> 30 AND CODIGOTIPODCTOSINTEGRA <> 31 AND CODIGOTIPODCTOSINTEGRA <> 32 ", " and ");
}

// ---- assessed periods

void TnFisDMLctoFisDigCFOP::VerificarApuracaoPeriodo()
{
    using namespace nFisDMControleApuracao_U;
    if (Importacao() || !VerificarApuracao)
        return;
    const int64_t empresa = Campo("CODIGOEMPRESA").AsInteger(), estab = Campo("CODIGOESTAB").AsInteger();
    // The period asked about is that of the selection, not the day of the row. If nothing was
    // assessed in it, there is neither a question nor a mark.
    if (!ControleApuracao().TemAlgumaApuracao(empresa, estab, Selecao().Param("DataLctoFis_MAIORIGUAL").AsDateTime(),
                                              Selecao().Param("DataLctoFis_MENORIGUAL").AsDateTime()))
        return;
    // The question comes once; Refresh clears the flag, so it comes again after the data are read
    // anew. The marking below still happens for each change.
    if (!avisouUsuario) {
        const int resposta =
            nMessageDlg("Existem apurações no período selecionado já efetuadas. Sendo assim, será necessário reapurar os impostos "
                        "neste período.\r\nConfirma inclusão/alteração/exclusão dos dados?",
                        mtConfirmation, {"Sim para todos", "Sim", "Não"});
        if (resposta != 0 && resposta != 1) // a closed window is no yes either
            Abort();
        avisouUsuario = true;
    }
    // A row that moves to a later day also changes the period that it leaves.
    const TDateTime data = Campo("DATALCTOFIS").AsDateTime(), antes = Campo("DATALCTOFIS").OldValue().AsDateTime();
    try {
        // A row moved from 10 March to 5 April is marked by 10 March, and one moved the other way
        // by 5 April's earlier new day. The old date is tested first because a new row has none,
        // and then its own date counts.
        ControleApuracao().MarcarDesatualizadas(empresa, estab, antes ? std::min(antes, data) : data);
    } catch (Exception &erro) {
        erro.SetMessage("Erro na atualização da tabela Períodos Apurados.\r\n" + erro.Message());
        throw;
    }
}

// ---- the form

QString TnFisDMLctoFisDigCFOP::GetFormClass() const
{
    // The standard form serves only a declaration that names no class and is of the type
    // ntfCadScrollBox. In any other case the declared class is returned, even when it is empty.
    const bool padrao = Declaracao().FormClass.isEmpty() && Declaracao().TipoForm == ntfCadScrollBox;
    return padrao ? "TnFisFMLctoFisDigCFOP" : Declaracao().FormClass;
}

void TnFisDMLctoFisDigCFOP::DepoisConfigurar(TnFormulario &form)
{
    PrepararCaches(false);
    TnDMClientDataSet::DepoisConfigurar(form);
    // The name given to the button matters, since actRefazerContabilizacaoUpdate finds the action
    // by it to switch it on and off.
    if (ValidarDadosContab && !EhCloud())
        form.CriarToolButton("Refazer Contabilização", "Refazer contabilização do lançamento", "Ctrl+R",
                             [this] { actRefazerContabilizacao(); })
            .Name = "actRefazerContabilizacao";
    form.CriarToolButton("AuditarNotaFiscal", "Auditar essa Nota Fiscal", "Ctrl+M", [this] { actAuditarNotaFiscal(); }).SetVisible(false);
    // Both calls look up actions of the form, so they have to follow the creation of the buttons.
    ConfigurarActAuditarNF();
    actRefazerContabilizacaoUpdate();
}

void TnFisDMLctoFisDigCFOP::DoFormDestroy()
{
    TnDMClientDataSet::DoFormDestroy();
    // Back to "not read", so that the duplicates of the last document aren't taken for those of
    // the next one.
    duplicatas.reset();
}

void TnFisDMLctoFisDigCFOP::Refresh()
{
    TnDMClientDataSet::Refresh();
    avisouUsuario = false;
    PrepararCaches(true);
    ConfigurarActAuditarNF();
}

void TnFisDMLctoFisDigCFOP::EstadoMudou(TnClientDataSet &dados)
{
    // The payment method put aside belongs to the row being edited. Kept beyond a change of state,
    // it could be written into another row.
    meioPagamento = {};
    TnDMClientDataSet::EstadoMudou(dados);
    actRefazerContabilizacaoUpdate();
}

// ---- a change

void TnFisDMLctoFisDigCFOP::ValidarDado()
{
    // The checks that only refuse come first. VerificarApuracaoPeriodo is last because it marks
    // periods as outdated, which shouldn't happen for a change that is then turned down.
    TnDMClientDataSet::ValidarDado();
    ControleUsuario().ValidarAcaoUsuarioFis(nClientDataSet, false, "DataLctoFis");
    if (const int64_t contabiliza = PegarConfigEstabInteger("Contabiliza"); contabiliza != 0 && !Importacao() && ValidarRefazerContab) {
        ExigirContabilidadeAberta(contabiliza);
        if (contabiliza == 2)
            RecusarAlteracaoContabilizada();
    }
    VerificarApuracaoPeriodo();
}

void TnFisDMLctoFisDigCFOP::nClientDataSetBeforePost()
{
    TnDMClientDataSet::nClientDataSetBeforePost();
    // If no row gets applied by this saving, nClientDataSetAfterPost finds Aplicado empty and
    // posts nothing.
    Aplicado.reset();
}

void TnFisDMLctoFisDigCFOP::nClientDataSetBeforeDelete()
{
    TnDMClientDataSet::nClientDataSetBeforeDelete();
    Aplicado.reset();
    ControleUsuario().ValidarAcaoUsuarioFis(nClientDataSet, false, "DataLctoFis");
    // The questions about duplicates and entries are settled before the periods are touched.
    DecidirExclusao(); // it may be given up here
    VerificarApuracaoPeriodo();
}

void TnFisDMLctoFisDigCFOP::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
    // The values come from the delta and not from the data set, so they hold for the row actually
    // written, also when it was deleted.
    Aplicado = {linha.Kind, linha.NewValue("CODIGOEMPRESA").AsInteger(), linha.NewValue("CODIGOESTAB").AsInteger(),
                linha.NewValue(GetFieldNameChaveLctoFis()).AsInteger(), linha.NewValue("DATALCTOFIS").AsDateTime()};
    nFisDMControleRegra_U::ControleRegra().AtualizarLcto(Aplicado->Empresa, GetOrigemLctoFis(), Aplicado->Chave);
    // Decided before the posting itself, so that an interruption between the two leaves a note
    // behind. A deleted row is noted only where ContabilizarInclusao is on.
    anotado = DeveContabilizar() && (linha.Kind != ukDelete || ContabilizarInclusao);
    if (anotado)
        AnotarPendente();
    // The warning is only for changes that make the entries wrong. A modification needs a change
    // in one of the listed fields, such as VALORIMPOSTO; a deletion needs none. Insertions and
    // deletions count only with ContabilizarInclusao. FindField comes first, since not every
    // document has all these columns.
    if (RefazerContabAlter && PodeConfigurarVisual() && (linha.Kind == ukModify || ContabilizarInclusao)
        && (linha.Kind == ukDelete
            || std::ranges::any_of(std::array{"VALORCONTABILIMPOSTO", "VALORIMPOSTO", "CODIGOCFOP", "DATALCTOFIS", "CODIGOPESSOA"},
                                   [&](const char *campo) { return nClientDataSet.FindField(campo) && linha.Mudou(campo); })))
        if (const QString motivo = LctosFicamPorque(); !motivo.isEmpty())
            DepoisDeGravar([motivo] { AvisarLctosQueFicam(motivo); });
    // Runs after the warning has been worked out, because that looks for the very entries that are
    // removed or unlinked here.
    if (linha.Kind == ukDelete && ValidarDadosContab)
        ProcessarExclusaoLancamentosContabilizados();
}

void TnFisDMLctoFisDigCFOP::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    // The posting reads Aplicado, which was filled while the row was being applied. It takes only
    // the keys and works on what is saved, so it can't run earlier.
    ProcessarContabilizacao();
}

void TnFisDMLctoFisDigCFOP::nClientDataSetAfterDelete()
{
    TnDMClientDataSet::nClientDataSetAfterDelete();
    ProcessarContabilizacao();
}

// ---- imports find the accounting of their rows through CHAVEDESTINO

void TnFisDMLctoFisDigCFOP::nClientDataSetBeforeOpen()
{
    TnDMClientDataSet::nClientDataSetBeforeOpen();
    // The column is added once, for imports with an origin. On a later opening FindField finds it,
    // and the data set is left as it is.
    if (!Importacao() || GetOrigemLctoFis().isEmpty() || nClientDataSet.FindField("CHAVEDESTINO"))
        return;
    // The column must exist before the data set opens. Being calculated, it is also passed over
    // when RecusarAlteracaoContabilizada looks for changed fields.
    nClientDataSet.AddField("CHAVEDESTINO", ftString, 25).Calculado = true;
    nClientDataSet.OnCalcFields = [this](auto &) { nClientDataSetCalcFields(); };
}

void TnFisDMLctoFisDigCFOP::nClientDataSetCalcFields()
{
    TnDMClientDataSet::nClientDataSetCalcFields();
    // The field may be absent, and the mode is asked again for each row. The value is the same key
    // that the entries carry in CHAVEORIGEM.
    if (TField *destino = nClientDataSet.FindField("CHAVEDESTINO"); destino && Importacao())
        *destino = ChaveOrigem(Campo(GetFieldNameChaveLctoFis()).AsInteger());
}

}
