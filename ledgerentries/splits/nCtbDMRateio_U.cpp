/*
 * Works out how one side of an accounting entry is split into rows. The derived class answers
 * Lado(); CarregarLado reads that entry's rows and filters them to the side, CalcularTotais sums
 * them into total, and Restante sets the sum against the side's value. When Lado() has no entry
 * key, the same module lists rows of many entries, and ValidarDado then compares a row with its
 * own entry in LCTOCTB. Dates pass two separate checks, one for the fiscal year and one for the
 * window of a limited user.
 */
#include "nCtbDMRateio_U.h"
#include "nConfirma.h"
#include "nCtbSConsts.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nCtbSConsts;

namespace nCtbDMRateio_U {

bool TemDireito(const char *direito)
{
    // These ask more of the user instead of permitting something: they hold unless a group says otherwise.
    const bool dever = std::ranges::count(std::array{"DireitoControlaLancamentoExcluido", "DireitoLctoConferencia"}, QString(direito)) > 0;
    // A name outside that list counts as granted only when PegarDireito answers exactly "8".
    return dever ? PodeSalvoProibido({.Name = direito}) : DireitoUsuario().PegarDireito(direito) == "8";
}

void TnCtbDMMovimento::nClientDataSetOpen()
{
    // A dataset that is already open, has a master or may bring rows keeps the inherited opening.
    if (nClientDataSet.Active() || DmMaster() || !ChecarPerfCadNaoTrazNada())
        return TnDMClientDataSet::nClientDataSetOpen();
    PrepararSQL();
    nClientDataSet.Open();
}

void TnCtbDMMovimento::VerificarJanela(const std::function<bool(TDateTime)> &dentro, const std::function<VariantList()> &janela) const
{
    const TField &campo = Campo("DATALCTOCTB");
    // An inserted row has no former date, so only the new one is tested. With a window from the
    // 1st to the 31st, moving a row from the 40th day back to the 5th still raises, because deFora
    // looks at the date the row had.
    const TDateTime nova = campo.AsDateTime(), antiga = nClientDataSet.State() == dsInsert ? TDateTime() : campo.OldValue().AsDateTime();
    const bool deFora = antiga && antiga != nova && !dentro(antiga);
    if (!deFora && dentro(nova))
        return;
    // The bounds are asked for only after a date has failed.
    const VariantList limites = janela();
    if (!limites[1].AsDateTime()) // without an end there is no such day
        throw EnField(campo, nCtbSPeriodoLancUsuNaoEspecificado);
    throw EnField(campo,
                  deFora ? Format(nCtbSDataLctoForaDoLimiteUsuData, {antiga, limites[0], limites[1]})
                         : Format(nCtbSDataLctoForaDoLimiteUsu, limites));
}

// ---- splits

void TnCtbDMRateio::DataModuleCreate()
{
    TnCtbDMMovimento::DataModuleCreate();
    // The caption of pContaCtb is provisional: MostrarParams sets it again according to the side's
    // nature.
    for (const auto &[nome, caption] : {std::pair("pCodigoEmpresa", "Empresa"),
                                        {"pChaveLctoCtb", "Lançamento"},
                                        {"pDataLctoCtb", "Data"},
                                        {"pContaCtb", "Débito"},
                                        {"pValorLctoGer", "Valor Lançado"},
                                        {"pDiferenca", "Valor Restante"},
                                        {"pValorLctoCtb", "Valor Contábil"}})
        npqPowerParam.AddParam(nome, {{"DisplayLabel", caption}});
}

void TnCtbDMRateio::DepoisConfigurar(TnFormulario &form)
{
    TnCtbDMMovimento::DepoisConfigurar(form);
    // Opened from the menu it lists the rows of many entries, which say themselves where they belong.
    const bool umLado = Lado().ChaveLctoCtb != 0;
    // A side in hand fixes these four values for its rows, so the columns and their readable
    // counterparts appear only in the list of many entries.
    for (const char *campo : {"CHAVELCTOCTB", "NATURLCTOCTB", "CONTACTB", "DATALCTOCTB"}) {
        EdVisibleField(campo, !umLado);
        EdVisibleField(CampoLegivel(Campo(campo)).FieldName, !umLado);
    }
    if (!umLado)
        return;
    form.Tamanho = {820, 400};
    form.CriarToolButton("Refaz rateio automático", "Refazer lançamentos com rateio automático", "F6", [this] { actRefazAutoExecute(); });
    // The totals are summed afresh before the question. The text gets the sum minus the entry's
    // value: rows of 90 for an entry of 100 show -10. Abort keeps the form open.
    form.OnCloseQuery = [this] {
        CalcularTotais();
        if (Restante() != 0 && !Confirma(Format(avisoDiferenca, {-Restante()})))
            Abort();
    };
}

// ---- the company and the user

int64_t TnCtbDMRateio::Empresa() const
{
    // The row's company is consulted only while a row is being edited or when the side names none,
    // and a zero there falls back to the side's.
    const int64_t empresa = Lado().CodigoEmpresa,
                  daLinha = nClientDataSet.Editando() || empresa == 0 ? Campo("CODIGOEMPRESA").AsInteger() : 0;
    return daLinha != 0 ? daLinha : empresa;
}

Variant TnCtbDMRateio::Config(const char *coluna) const
{
    // The company comes from Empresa(), so the answer can change with the row being edited.
    return PegarValorCampo("CFGEMPRESACTB", coluna, "CODIGOEMPRESA = :EMPRESA", {Empresa()});
}

TDateTime TnCtbDMRateio::LimiteUsuario(const char *coluna) const
{
    const TDateTime limite = Config(coluna).AsDateTime();
    if (!limite)
        throw Exception(nCtbSPeriodoLancUsuNaoEspecificado);
    return limite;
}

void TnCtbDMRateio::VerificarLimiteUsuario() const
{
    if (!UsuarioLimitado())
        return;
    // Both limits are fetched before a date is tested, so a limited user without a configured
    // window gets the exception from LimiteUsuario whatever the row's date. The first and last
    // days are inside.
    const TDateTime inicio = DataInicialUsu(), fim = DataFinalUsu();
    VerificarJanela([&](TDateTime data) { return inicio <= data && data <= fim; }, [&] { return VariantList{inicio, fim}; });
}

void TnCtbDMRateio::ExigirExercicio() const
{
    const TField &campo = Campo("DATALCTOCTB");
    // An empty final date turns the check off, and an empty row date is skipped. In an edit the
    // former date is tested too, so a row can't be moved out of another year into this one.
    const TDateTime inicio = DataInicialExerc(), fim = DataFinalExerc();
    for (const TDateTime data : {campo.AsDateTime(), nClientDataSet.State() == dsEdit ? campo.OldValue().AsDateTime() : TDateTime()})
        if (fim && data && (data < inicio || data > fim))
            throw EnField(campo, Format(nCtbSDataLctoForaDoExercicio, {inicio, fim}));
}

// ---- rows

/// Opened from the menu, a row names the side that it splits: it has to fit what that entry says.
void TnCtbDMRateio::ValidarDado()
{
    TnCtbDMMovimento::ValidarDado();
    if (Importacao())
        return;
    ExigirExercicio();
    // With a side in hand the comparison with the stored entry is skipped, except over HTTP, where
    // it goes on regardless.
    if (Lado().ChaveLctoCtb != 0 && !EhHttp())
        return;
    const VariantList lancamento = {Campo("CODIGOEMPRESA").AsVariant(), Campo("CHAVELCTOCTB").AsVariant()};
    const TField &natureza = Campo("NATURLCTOCTB"), &conta = Campo("CONTACTB"), &data = Campo("DATALCTOCTB"), &valor = Campo(campoValor);
    const QString doLancamento = "CODIGOEMPRESA = :EMPRESA and CHAVELCTOCTB = :CHAVE";
    // Nature 1 reads CONTACTBDEB and any other value CONTACTBCRED. The answer holds date, value
    // and account in that order, which the indexes below rely on.
    const Variant lido = PegarValorCampo(
        "LCTOCTB", QString("DATALCTOCTB, VALORLCTOCTB, CONTACTB") + (natureza.AsInteger() == 1 ? "DEB" : "CRED"), doLancamento, lancamento);
    if (lido[0].IsNull())
        throw EnField(Campo("CHAVELCTOCTB"), "Este lançamento contábil não existe.");
    if (lido[2].AsInteger() != conta.AsInteger())
        throw EnField(conta, Format("A conta desse lado do lançamento é %d.", {lido[2].AsInteger()}));
    if (lido[0].AsDateTime() != data.AsDateTime())
        throw EnField(data, Format("O lançamento é de %s.", {lido[0].AsDateTime()}));
    if (EhCloud()) // the difference is asked about there
        return;
    const auto mudou = [](const TField &campo) { return campo.OldValue() != campo.AsVariant(); };
    // The stored sum already holds this row's old value only if the row isn't new and has kept its
    // entry and side; otherwise nothing is taken off.
    const bool jaConta = nClientDataSet.State() != dsInsert && !mudou(Campo("CHAVELCTOCTB")) && !mudou(natureza);
    // With stored rows of 60 and 30 and an entry of 100, changing the 30 to 45 gives 90 - 30 + 45
    // = 105 and is refused, while 40 gives 100 and passes. A sum below the entry's value is
    // accepted.
    const double soma =
        RoundValor(PegarValorCampo(tabela, QString("sum(%1)").arg(campoValor), doLancamento + " and NATURLCTOCTB = :NATUREZA",
                                   {lancamento[0], lancamento[1], natureza.AsVariant()})
                       .AsFloat()
                   - (jaConta ? valor.OldValue().AsFloat() : 0) + valor.AsFloat());
    if (soma > RoundValor(lido[1].AsFloat()))
        throw EnField(valor, Format("O rateio somaria %s, e o lançamento é de %s.", {Dinheiro(soma), Dinheiro(lido[1].AsFloat())}));
}

void TnCtbDMRateio::CarregarLancamento()
{
    const TInfoLctoCtb lado = Lado();
    if (!nClientDataSet.Active())
        PerfCadNaoTrazNadaManual = nmfDemanda;
    nClientDataSetOpen();
    nClientDataSet.SetFiltered(false);
    // Emptying would also drop changes not yet applied, so old rows are cleared only when none are
    // waiting.
    if (nClientDataSet.ChangeCount() == 0)
        nClientDataSet.EmptyDataSet();
    // This brings both sides of the entry; CarregarLado narrows them down.
    FetchRegistros("t_t.CODIGOEMPRESA = :EMPRESA and t_t.CHAVELCTOCTB = :CHAVE", {lado.CodigoEmpresa, lado.ChaveLctoCtb});
}

void TnCtbDMRateio::CarregarLado()
{
    const TInfoLctoCtb lado = Lado();
    CarregarLancamento();
    // Without an entry or an account the rows stay unfiltered, since CarregarLancamento has
    // switched the filter off.
    if (lado.ChaveLctoCtb == 0 || lado.ContaCtb == 0)
        return;
    nClientDataSet.SetFilter(QString("CHAVELCTOCTB = %1 and NATURLCTOCTB = %2 and CONTACTB = %3")
                                 .arg(lado.ChaveLctoCtb)
                                 .arg(lado.NaturezaLctoCtb)
                                 .arg(lado.ContaCtb));
    nClientDataSet.SetFiltered(true);
    nClientDataSet.First();
}

void TnCtbDMRateio::Refresh()
{
    // The list of many entries, a detail dataset and a closed one take the ordinary refresh.
    if (Lado().ChaveLctoCtb == 0 || DmMaster() || !nClientDataSet.Active())
        return TnCtbDMMovimento::Refresh();
    LimparChaveConfig();
    CarregarLado();
    CalcularTotais();
}

void TnCtbDMRateio::actRefazAutoExecute()
{
    if (nDMConexao.Interativo && !Confirma("Deseja refazer os lançamentos automáticos?"))
        return;
    // A row still being edited is discarded before the automatic ones are rebuilt.
    nClientDataSet.Cancel();
    RefazerAutomaticos();
    CalcularTotais();
}

void TnCtbDMRateio::nClientDataSetAfterPost()
{
    // Code that posts rows with the controls disabled has to call CalcularTotais itself
    // afterwards.
    if (!nClientDataSet.ControlsDisabled())
        CalcularTotais();
}

// Positive means still to be split, negative means too much. Rounding keeps floating-point residue
// from counting as a difference, and the result is only as fresh as the last CalcularTotais.
double TnCtbDMRateio::Restante() const { return RoundValor(Lado().ValorLcto - total); }

void TnCtbDMRateio::CalcularTotais()
{
    // In these cases total keeps its former value.
    if (Importacao() || !nClientDataSet.Active())
        return;
    total = nClientDataSet.Agregar(QString("SUM(%1)").arg(campoValor)).AsFloat();
    MostrarTotais();
}

void TnCtbDMRateio::MostrarTotais()
{
    npqPowerParam.Param("pValorLctoGer") = Dinheiro(total);
    npqPowerParam.Param("pDiferenca") = Dinheiro(Restante());
}

void TnCtbDMRateio::MostrarParams()
{
    // Fills in the entry's fields; the sum and the remainder follow through CalcularTotais.
    const TInfoLctoCtb lado = Lado();
    npqPowerParam.Campo("pContaCtb").DisplayLabel = lado.NaturezaLctoCtb == 1 ? "Débito" : "Crédito";
    npqPowerParam.Param("pCodigoEmpresa") = lado.CodigoEmpresa;
    npqPowerParam.Param("pChaveLctoCtb") = lado.ChaveLctoCtb;
    npqPowerParam.Param("pDataLctoCtb") = lado.DataLctoCtb;
    npqPowerParam.Param("pContaCtb") = lado.ContaCtb;
    npqPowerParam.Param("pValorLctoCtb") = Dinheiro(lado.ValorLcto);
    CalcularTotais();
}

}
