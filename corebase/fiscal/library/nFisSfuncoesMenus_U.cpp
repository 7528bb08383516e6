/*
 * Shows, hides, enables or disables menu actions according to the tax options, state and
 * municipality of a company. Each function reads the options, often through shared control objects
 * whose company, establishment and date must be set before they are asked, and passes the outcome
 * to Ligar or Mostrar. Ligar works on actions by name, while Mostrar also updates the menu level
 * that holds the action. For ICMS the general rule by state runs first and the exceptions of
 * single states follow.
 */
#include "nFisSfuncoesMenus_U.h"
#include "nEstadoMenu.h"
#include "nFisSfuncoesRegimes_U.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilConfigEFDUnificado_U.h"
#include "nUtilDB.h"
#include "nUtilICMSOutros_U.h"
#include "nUtilICMSPE_U.h"
#include "nUtilSPEDFiscal_U.h"
#include "nUtilSSimplesFederal_U.h"

namespace nFisSfuncoes_U {
namespace {

// Values for the last parameter of Ligar: whether an action that is off disappears or just stays
// disabled.
constexpr bool Ocultar = true, Desligar = false;

void Ligar(const TnActionList &acoes, const QStringList &classes, bool sim, bool ocultar)
{
    for (const QString &classe : classes)
        EnabledAction(acoes, "act" + classe, sim, ocultar);
}

// The level that holds the action is told as well, so that it follows its entries.
void Mostrar(const TnAction &acao, bool sim)
{
    EstadoMenu().SetVisible(acao, sim);
    OcultarMenu(GetMenuItemAction(acao), sim);
}

// Municipality codes are matched together with the state, as both make up the join. The column is
// given with its alias, such as "M.SISTEMAISS".
Variant DoMunicipio(int64_t empresa, int64_t estab, const char *coluna)
{
    return PegarValorCampo("MUNICIPIO M join ESTAB E on E.SIGLAESTADO = M.SIGLAESTADO and E.CODIGOMUNIC = M.CODIGOMUNIC", coluna,
                           "E.CODIGOEMPRESA = :EMPRESA and E.CODIGOESTAB = :ESTAB", {empresa, estab});
}

// The control is shared between calls, so its key is cleared before the new one is set. It keeps
// this key afterwards, and the caller can go on to read other options of the same day from it.
bool OptaPeloICMS(nUtilICMS_U::TnUtilICMS &icms, int64_t empresa, int64_t estab, TDateTime data)
{
    icms.LimparChave();
    icms.CodigoEmpresa = empresa;
    icms.CodigoEstab = estab;
    icms.DataReferencia() = data;
    return icms.EhOptante();
}

void MostrarMenusDoLucro(const TnActionList &acoes, bool sim)
{
    // The category is compared by its beginning, so actions in submenus of these three menus are
    // included.
    for (const auto &acao : acoes.Itens())
        for (const char *menu : {"02 Lucro Presumido", "03 Lucro Real (PIS e COFINS)", "04 Lucro Real (IRPJ e CSLL)"})
            if (acao->Category.startsWith(QString(R"(03 Impostos\01 Federais\)") + menu))
                Mostrar(*acao, sim);
}

}

void EnabledActionsSPED(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal, const TnActionList *acoes,
                        const QString &prefixo, bool ocultar, const QString &livro, const QString &arquivo)
{
    if (!acoes)
        return;
    auto &sped = nUtilSPEDFiscal_U::ControleSPEDFis(empresa, estab, dataInicial);
    // The SPED fiscal options are those of the first day, while the EFD configuration is looked up
    // by the last.
    sped.CarregarDados(true);
    auto &efd = nUtilConfigEFDUnificado_U::ConfigEFDUnificado();
    efd.CodigoEmpresa = empresa;
    efd.CodigoEstab = estab;
    efd.DataFinal = dataFinal;

    // One file that wants the action is enough. The EFD configuration answers for all its actions
    // at once, SPED fiscal for each name, prefix included.
    const auto ligar = [&](const QStringList &classes, bool doSPED, bool daEFD) {
        for (const QString &classe : classes) {
            const QString nome = prefixo + "act" + classe;
            EnabledAction(*acoes, nome, (daEFD && efd.PossuiConfigEFD()) || (doSPED && sped.EnabledActionsSPEDFis(nome)), ocultar);
        }
    };
    for (const bool entradas : {true, false}) {
        // An empty book passes both rounds, "A" only the first and "B" only the second.
        if (!livro.isEmpty() && livro != (entradas ? "A" : "B"))
            continue;
        if (arquivo.isEmpty() || arquivo == "SFI")
            ligar(entradas ? sped.RetornaLstCadMenuFisEnt() : sped.RetornaLstCadMenuFisSai(), true, false);
        if (arquivo.isEmpty() || arquivo == "SPC")
            ligar(entradas ? efd.RetornaLstCadMenuFisEnt() : efd.RetornaLstCadMenuFisSai(), false, true);
        const QString lado = entradas ? "TnFisDMLctoFisEnt" : "TnFisDMLctoFisSai";
        // These two serve both files, so they are set whatever the file asked for, and either one
        // can enable them.
        ligar({lado + "SpedC111", lado + "SPEDC500"}, true, true);
    }
}

void EnabledActionsEFD(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal, const TnActionList *acoes)
{
    if (!acoes)
        return;
    auto &efd = nUtilOpcaoEFD_U::ControleOpcaoEFD();
    efd.CodigoEmpresa = empresa;
    efd.CodigoEstab = estab;
    // Moves the shared control to the day before asking. What is read from it next, such as
    // GetIncTributaria, belongs to that day.
    const auto optaEm = [&](TDateTime data) {
        efd.DataOpcao = data;
        return efd.EhOptanteEFD();
    };
    bool temCreditos = false, consolida = false, peloLucro = false;
    // One of the two days is enough for each flag. With an incidence of 2 on the first day and 1
    // on the last, the credit actions are enabled.
    for (const TDateTime data : {dataInicial, dataFinal}) {
        if (optaEm(data)) {
            temCreditos |= efd.GetIncTributaria() == 1 || efd.GetIncTributaria() == 3;
            consolida |= !efd.GetDetalhaItem();
        }
        // Stands outside the test above, because the Lucro menus depend on the regime and not on
        // the EFD option.
        peloLucro |= ApuraLucroRealEm(empresa, data) || ApuraLucroPresumidoEm(empresa, data);
    }

    Ligar(*acoes,
          {"TnFisDMEFDOrdemCompCred", "TnFisDMEFDSaldoCompCredInicial", "TnFisDMEFDCreditoEventoIncFusCis", "TnFisDMEFDCredPresEstoqAbert"},
          temCreditos, Desligar);
    Ligar(*acoes, {"TnFisDMEFDEscritF550PisCofins"}, consolida, Desligar);
    Ligar(*acoes,
          {"TnFisDPCfgContabilizacaoEFD", "TnFisDPCfgContabilizacaoEFDDuplicar", "TnFisDMEfdF100DemaisDoc", "TnFisDMEFDPISPASEPFolha",
           "TnFisDMEFDIncorpImobRet", "TnFisDMEFDSaldoRetidoInicial", "TnFisDMEFDAjustePisCofins", "TnFisDMEFDDeducoesDiversas",
           "TnFisDMEFDDeducaoExclusao", "TnFisDMEFDExcluCoop", "TnFisDMEFDCfgPautaMinima", "TnFisDPCalculoPISCOFINSPautaMinima"},
          optaEm(dataInicial), Desligar);
    // Asked for the day from DataFinalAberta, not for the chosen period. The old and the new
    // import tables exclude each other: one is shown exactly when the other is hidden.
    const bool continua = optaEm(DataFinalAberta());
    Ligar(*acoes, {"TnArqDMOpcaoSpedPisCofins", "TnArqDMTabelaImportacao"}, !continua, Ocultar);
    Ligar(*acoes, {"TnArqDMTabelaImportacaoEFD"}, continua, Ocultar);
    MostrarMenusDoLucro(*acoes, peloLucro);
}

void EnabledActionsSSimplesNacional(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal, const TnActionList *acoes)
{
    if (!acoes)
        return;
    constexpr int SistemaISSComDeclaracao = 9;
    nUtilSSimplesFederal_U::TnUtilSSimplesFederal simples;
    simples.CodigoEmpresa = empresa;
    simples.DataInicial = dataInicial;
    simples.DataFinal = dataFinal;
    bool noRegime = false; // not after the company has left it
    // Called for what it leaves in noRegime; the date it answers is not needed.
    simples.ProcurarDataOpcao(dataFinal, noRegime);
    // The municipality is read only when the company is in the regime.
    Ligar(*acoes, {"TnArqDPGerarDecSSimplesFederal"},
          noRegime && DoMunicipio(empresa, estab, "M.SISTEMAISS").AsInteger() == SistemaISSComDeclaracao, Ocultar);
}

void EnabledActionsMunicipal(int64_t empresa, int64_t estab, const TnActionList *acoes)
{
    const int64_t codigo = acoes ? DoMunicipio(empresa, estab, "M.CODIGORAIS").AsInteger() : 0;
    // Without a list or a code the actions stay as they are.
    if (codigo == 0)
        return;
    for (const auto &acao : acoes->Itens())
        if (acao->DadoAdicional.contains("CODIGORAIS="))
            Mostrar(*acao, acao->DadoAdicional == QString("CODIGORAIS=%1").arg(codigo));
}

void EnableActionEFDReinf(int64_t empresa, const TnActionList *acoes)
{
    // This can only hide the action. Where no such row exists, its state is left alone.
    if (acoes && PegarTemRegistro("ESOCIALCFG", "CODIGOEMPRESA = :EMPRESA and TIPOAMBIENTE = 1", {empresa}))
        Ligar(*acoes, {"TnFpaDPEFDReinfReiniciarAmbiente"}, false, Ocultar);
}

void VerifOcultarActionsICMS(int64_t empresa, int64_t estab, TDateTime data, const TnActionList *acoes)
{
    if (!acoes)
        return;
    empresa = empresa == -1 ? GetEmpresaDMSelecao() : empresa;
    estab = estab == -1 ? GetEstabDMSelecao() : estab;
    data = data ? data : GetDataFinalDMSelecao();
    const QString estado = Trim(PegarValorCampo("ESTAB", "SIGLAESTADO", nUtilGetters_U::DoEstab, {empresa, estab}).AsString()).toUpper();
    // A state has options of its own when its table exists, for instance OPCAOICMSSC for SC.
    // Without one it is treated as "OUTROS", while estado keeps the real abbreviation for the test
    // on PI below.
    const QString uf = TabelaCampoExiste("OPCAOICMS" + estado, "CODIGOEMPRESA") ? estado : "OUTROS";
    // Comes before the rules for single states, so that theirs have the last word.
    OcultarActionsICMS(*acoes, uf, OptaPeloICMS(nUtilICMSOutros_U::ControleICMSOutros(), empresa, estab, data));

    if (uf == "MG")
        Ligar(*acoes, {"TnFisDMLctoFisSaiCFOPICMSMG", "TnFisDMLctoFisEntCFOPICMSMG"}, true, Ocultar);
    if (uf == "SP")
        Ligar(*acoes, {"TnFisDMLctoFisEntCFOPICMSSP"}, true, Ocultar);
    // OptaPeloICMS leaves the control at this company and day, which TipoApuracao then relies on.
    // A type other than 1 or 2 hides both actions.
    if (auto &pe = nUtilICMSPE_U::ControleICMSPE(); uf == "PE" && OptaPeloICMS(pe, empresa, estab, data)) {
        Ligar(*acoes, {"TnFisDPGerarICMSPE"}, pe.TipoApuracao() == 1, Ocultar);
        Ligar(*acoes, {"TnFisDPGerarICMSPESEFII"}, pe.TipoApuracao() == 2, Ocultar);
    }
    // Outside SC the action stays in sight but disabled.
    Ligar(*acoes, {"TnFisDMLctoBemDebito"}, uf == "SC", uf == "SC" ? Ocultar : Desligar);
    // Among the states without their own table PI has the new form and the rest the old one, never
    // both.
    if (uf == "OUTROS") {
        Ligar(*acoes, {"TnFisDMOutraOperacaoICMSOutrosNovo"}, estado == "PI", Ocultar);
        Ligar(*acoes, {"TnFisDMOutraOperacaoICMSOutros"}, estado != "PI", Ocultar);
    }
    // The test is on uf, so a listed state that fell back to "OUTROS" keeps the separate action.
    const bool recolheNaApuracao =
        InStrArray(uf, {"AP", "BA", "ES", "GO", "MA", "MS", "MT", "MG", "PB", "PR", "PE", "RS", "RJ", "RO", "SP", "SC", "DF"});
    Ligar(*acoes, {"TnFisDPGerarICMSRecolSubTribut"}, !recolheNaApuracao, Ocultar);
}

void OcultarActionsICMS(const TnActionList &acoes, const QString &estado, bool optanteOutros)
{
    for (const auto &acao : acoes.Itens())
        if (acao->DadoAdicional.startsWith("ICMS/")) {
            // "ICMS/" takes five characters and the longest name, "OUTROS", six: "ICMS/SC" gives
            // "SC". Actions of the state itself follow their own CriarMenu. Those of "OUTROS" also
            // appear in another state if the company has opted for them, and those of other states
            // are hidden.
            const QString dela = acao->DadoAdicional.mid(5, 6);
            Mostrar(*acao, dela == estado ? acao->CriarMenu : dela == "OUTROS" && optanteOutros);
        }
}

void VerifOcultarActionsSimplesFederal(TDateTime dataInicial, TDateTime dataFinal)
{
    // Both dates must lie before July 2007. A period from June to July 2007 already hides the
    // actions.
    OcultarActionsSimplesFederal(MenuActions(), std::max(dataInicial, dataFinal) < EncodeDate(2007, 7, 1));
}

void OcultarActionsSimplesFederal(const TnActionList &acoes, bool visivel)
{
    for (const auto &acao : acoes.Itens())
        if (acao->DadoAdicional == "SIMPLESFED")
            Mostrar(*acao, visivel);
}

QStringList GetMenuItemAction(const TnAction &acao)
{
    QStringList nivel = acao.Caminho();
    // The last step of the path is the action itself; what remains is the level above it.
    nivel.removeLast();
    return nivel;
}

void OcultarMenu(const QStringList &nivel, bool visivel)
{
    // An action that is in no menu has no level to set.
    if (!nivel.isEmpty())
        EstadoMenu().SetSempreVisivel(nivel, visivel);
}

int64_t GetEmpresaDMSelecao() { return Selecao().Param("CodigoEmpresa").AsInteger(); }
int64_t GetEstabDMSelecao() { return Selecao().Param("CodigoEstab").AsInteger(); }
TDateTime GetDataFinalDMSelecao() { return Selecao().Param("DataLctoFis_MENORIGUAL").AsDateTime(); }

}
