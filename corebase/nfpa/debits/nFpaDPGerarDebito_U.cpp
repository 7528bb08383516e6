/*
 * Runs the generation of tax debits as a fixed sequence of overridable steps: read the parameters,
 * validate, clear the earlier result, load, generate and write. Executar holds one transaction
 * around the steps, then reports the outcome and turns to the posting once that has committed.
 * Derived classes supply the table names, key columns and origin key. The fields set by
 * AntesGeracao are shared state for the later steps, so nothing that depends on company,
 * establishment or period may run before it.
 */
#include "nFpaDPGerarDebito_U.h"
#include "nCalcAutoFolha.h"
#include "nCalcularDataVencimento.h"
#include "nCtrDMControleEstab_U.h"
#include "nCtrSFuncoes_U.h"
#include "nDMControleUsuario_U.h"
#include "nDateUtil.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nFpaDPGerarDebito_U {

static QString Dia(TDateTime data) { return FormatDateTime("dd/mm/yyyy", data); }

void TnFpaDPGerarDebito::DataModuleCreate()
{
    TnDMPowerParam::DataModuleCreate();
    MsgTreeExibir = true;
    NaoCriarTrans = true; // the posting may ask questions
    cdsDebito.nLogChanges = cdsCreditoIndev.nLogChanges = false;
    PrepararSQLDebito();
}

void TnFpaDPGerarDebito::PrepararSQLDebito()
{
    if (GetTabelaCreditoIndev().isEmpty())
        return;
    // %3, the debit's key column, stands twice in the text and one argument fills both places. A
    // credit enters the sum when the debit it is linked to has a SITUACAODEBITO other than 1, so
    // credits on debits still open stay out.
    sqlCreditoIndev =
        QString("select sum(C.VALORCREDITO) from %1 C where C.CODIGOEMPRESA = :pCodigoEmpresa and C.CODIGOESTAB = :pCodigoEstab "
                "and C.DATALCTOCTR = :pDataLctoCtr and C.CODIGOIMPOSTO = :pCodigoImposto and C.VARIACAOIMPOSTO = :pVariacaoImposto "
                "and C.CHAVEORIGEM = :pChaveOrigem and exists (select 1 from %2 D where D.CODIGOEMPRESA = C.CODIGOEMPRESA "
                "and D.%3 = C.%3 and D.SITUACAODEBITO <> 1)")
            .arg(GetTabelaCreditoIndev(), GetTabelaDebito(), GetCampoChaveDebito());
}

void TnFpaDPGerarDebito::Executar()
{
    using G = TnFpaDPGerarDebito;
    // The order matters: validation needs the fields that the first step reads, and it must
    // precede the deletion so that a refused period is left untouched. The pointers are to virtual
    // methods, so a derived class's overrides are the ones called.
    static const std::pair<const char *, void (G::*)()> passos[] = {
        {"Procedimentos de inicialização (Carregar valores)", &G::AntesGeracao},
        {"Procedimentos de validações", &G::ValidarGeracao},
        {"Procedimentos de limpeza dos débitos já cálculados", &G::LimparGeracao},
        {"Procedimentos para carregar dados do Banco de Dados", &G::CarregarDados},
        {"Procedimentos para geração dos débitos", &G::ExecutarGeracao},
        {"Procedimentos de atualização finalização", &G::DepoisGeracao},
    };
    TnDMPowerParam::Executar();
    Progresso().MostrarSimples();
    // Seven is the six steps of the table plus the posting; a step added to the table raises it
    // too.
    Progresso().ConfigurarProgressoTotal(1, 7, "Inicilizando procedimentos para geração dos débitos");
    TnTransacao transacao;
    for (const auto &[texto, passo] : passos) {
        Progresso().IncProgressoTotal(texto);
        (this->*passo)();
    }
    // An error in the posting comes too late to roll this transaction back.
    transacao.Commit();
    ContarResultado();
    Progresso().IncProgressoTotal("Procedimentos da contabilização dos débitos");
    if (ContabilizacaoOnLine())
        Contabilizar();
    else if (Descontabilizados > 0)
        MsgTree(ntMsgAviso, "Os lançamentos contábeis dos débitos anteriores foram excluídos. Contabilize os novos débitos.", EmpItem);
}

void TnFpaDPGerarDebito::ContarResultado()
{
    static constexpr const char *gerados[2][2] = {{"Nenhum Débito/Crédito Indevido", "Créditos Indevidos"},
                                                  {"Débitos", "Débitos/Créditos Indevidos"}};
    // The two flags index the table, debits first: debits without credits pick gerados[1][0],
    // "Débitos".
    const bool debitos = !cdsDebito.IsEmpty(), creditos = !cdsCreditoIndev.IsEmpty();
    MsgTree(debitos || creditos ? ntMsgConfirmacao : ntMsgInformacao,
            QString("%1 gerados, período: %2 - %3").arg(gerados[debitos][creditos], Dia(DataInicial), Dia(DataFinal)), EmpItem);
}

void TnFpaDPGerarDebito::AntesGeracao()
{
    const auto inteiro = [this](const char *nome) { return ParamExists(nome) ? Param(nome).AsInteger() : 0; };
    CodigoEmpresa = inteiro("pCodigoEmpresa");
    DataInicial = Param("pDataInicial").AsDate();
    DataFinal = Param("pDataFinal").AsDate();
    CodigoEstab = inteiro("pCodigoEstab");
    CodigoImposto = inteiro("pCodigoImposto");
    // A variation counts only beside a tax, so without pCodigoImposto it is 0 even if it was
    // passed.
    VariacaoImposto = ParamExists("pCodigoImposto") ? inteiro("pVariacaoImposto") : 0;
    CodigoPerCalculo = inteiro("pCodigoPerCalculo");
    // Sums and rows of an earlier run on the same object must not mix with those of this one.
    FValorPagoDebito = FValorPagoDebitoBC = 0;
    Descontabilizados = 0;
    for (TnClientDataSet *gerados : {&cdsDebito, &cdsCreditoIndev})
        if (gerados->Active())
            LimparCDS(*gerados);
}

void TnFpaDPGerarDebito::ValidarGeracao() { ValidarCTR(); }

void TnFpaDPGerarDebito::ValidarDebitosEntre(TDateTime de, TDateTime ate) const
{
    // The user's limit holds in both modes. The search for debits with a SITUACAODEBITO other than
    // 1 is skipped when ControlarPagoDebito is on, because CarregarDados then calls
    // CarregarPagoDebito for them. It looks at this origin key alone, so debits of other processes
    // don't block the run.
    nDMControleUsuario_U::ControleUsuario().ChecarLimiteUsuarioLctoCtr(CodigoEmpresa, CodigoEstab, de, ate);
    if (!ControlarPagoDebito
        && PegarTemRegistro(
            GetTabelaDebito(),
            "CODIGOEMPRESA = ? and CODIGOESTAB = ? and DATALCTOCTR between ? and ? and CHAVEORIGEM = ? and SITUACAODEBITO <> 1",
            {CodigoEmpresa, CodigoEstab, de, ate, GetChaveOrigemCtr()}))
        throw Exception(QString("Geração cancelada! Existem créditos vinculados no período %1 a %2 no módulo Controle de Tributos")
                            .arg(Dia(de), Dia(ate)));
}

void TnFpaDPGerarDebito::LimparGeracao()
{
    LimparDebito();
    LimparCreditoIndev();
}

void TnFpaDPGerarDebito::LimparDebito()
{
    TnTransacao transacao;
    ExcluirDebito();
    transacao.Commit();
}

void TnFpaDPGerarDebito::CarregarDados()
{
    if (ControlarPagoDebito)
        CarregarPagoDebito();
}

void TnFpaDPGerarDebito::DepoisGeracao()
{
    GravarGeracao();
    cdsPgtoDebito.reset();
}

void TnFpaDPGerarDebito::GravarGeracao()
{
    TnTransacao transacao;
    GravarDebito();
    GravarCreditoIndev();
    GravarOutros();
    transacao.Commit();
}

bool TnFpaDPGerarDebito::GetFilCfgCTB() const
{
    return PegarTemRegistro("CFGESTABCTR", "CODIGOEMPRESA = ? and CODIGOESTAB = ?", {CodigoEmpresa, CodigoEstab});
}

bool TnFpaDPGerarDebito::GetGerarDebitosTributos() const
{
    return PegarTemRegistro("CFGEMPRESAFPA", "CODIGOEMPRESA = ? and GERARDEBITOFOLHACTR = '1'", {CodigoEmpresa});
}

bool TnFpaDPGerarDebito::ContabilizacaoOnLine()
{
    if (CodigoEstab == 0)
        return false;
    if (GetFilCfgCTB()) {
        constexpr int64_t AoGravar = 2;
        auto &opcoes = nCtrDMControleEstab_U::ControleEstab();
        // Both conditions must hold. With the option on and a start date in mid-March, a period
        // that ends on 31 March is posted and one that ends in February is not.
        return opcoes.AsInteger(CodigoEmpresa, CodigoEstab, "Contabiliza") == AoGravar
            && opcoes.AsDateTime(CodigoEmpresa, CodigoEstab, "DataInicialContabiliza") <= DataFinal;
    }
    // No message goes out without a node to hang it on, or in an automatic calculation for a
    // company that doesn't want its payroll debits in the control. For other automatic
    // calculations the missing setup is information, and outside them an error.
    if (!EmpItem || (EhCalcAutoFolha() && !GetGerarDebitosTributos()))
        return false;
    const TnTipoMensagem tipo = EhCalcAutoFolha() ? ntMsgInformacao : ntMsgErro;
    // The list's own root stands above its first message.
    TnTreeNode *raiz = EmpItem;
    while (raiz->Pai)
        raiz = raiz->Pai;
    // When EmpItem is itself the root it has no parent, which the null test skips, and it gets the
    // icon itself. Otherwise its parent and the first message under the root get it.
    for (TnTreeNode *marcado : {EmpItem->Pai, raiz == EmpItem ? raiz : raiz->Itens.front().get()})
        if (marcado)
            marcado->ImageIndex = tipo;
    MsgTree(tipo,
            QString("Filial não está configurada no Controle de Tributos. (Empresa: %1 - Filial: %2).").arg(CodigoEmpresa).arg(CodigoEstab),
            EmpItem);
    return false;
}

double TnFpaDPGerarDebito::PegarValorMinimoRecolhimento() const
{
    return nCtrSFuncoes_U::PegarValorMinimoRecolhimentoTabelaIRRF(DataInicial);
}

TDateTime TnFpaDPGerarDebito::VerificarDataVencimento(TDateTime vencimento, TDateTime periodo, int64_t imposto, int64_t variacao,
                                                      int64_t tabelaFeriado)
{
    return VerificarVencimentoImposto(vencimento, periodo, imposto, variacao, tabelaFeriado);
}

}
