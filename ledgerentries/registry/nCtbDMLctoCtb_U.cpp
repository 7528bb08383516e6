// The entry registry: its configuration and automatic values.
#include "nCtbDMLctoCtb_U.h"
#include "nControleFieldsManutencaoTela.h"
#include "nCtbDMLctoAtivDiferenc_U.h"
#include "nCtbDMLctoGer_U.h"
#include "nCtbRotinas.h"
#include "nCtbSConsts.h"
#include "nCtbServicoAtividade_U.h"
#include "nCtbServicoLctoCtbExcluido_U.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtilControleExercicioSocialCtb_U.h"
#include "nUtilControleLctoPadrao_U.h"
#include "nUtilCtb_U.h"
#include "nUtilFCONT.h"
#include "nUtilNaturezaGrupoContaPlanoEspecifico_U.h"
#include "nUtilOpcaoIFRS_U.h"
#include "nUtilOpcaoMoedaFuncional_U.h"
#include "nUtilSPEDContabil_U.h"

using namespace nCtbRotinas;
using namespace nUtilCtb_U;
using nDMValorSaldoDebCred_U::TnValoresLcto;

namespace nCtbDMLctoCtb_U {

// Each side is one row of data, so shared code can take a TnLado instead of being written twice.
// The 1 and -1 are the side's sign, and the last member points at that side's account in
// TnValoresLcto.
const TnCtbDMLctoCtb::TnLado TnCtbDMLctoCtb::Debito{
    "CONTACTBDEB", "LCTOCONCILDEB", "Débito", nCtbSConsts::nCtbSTipoContaInvalidaDeb, 1, &TnValoresLcto::Debito};
const TnCtbDMLctoCtb::TnLado TnCtbDMLctoCtb::Credito{
    "CONTACTBCRED", "LCTOCONCILCRED", "Crédito", nCtbSConsts::nCtbSTipoContaInvalidaCred, -1, &TnValoresLcto::Credito};

void LimparChavesSingletons()
{
    ControleCTB().LimparChaveOld();
    nUtilFCONT::UtilFCONT().LimparOlds();
    nUtilSPEDContabil_U::ControleSPEDContabil().LimparChaveOld();
    nUtilOpcaoIFRS_U::ControleOpcaoIFRS().LimparChave();
    nUtilOpcaoMoedaFuncional_U::ControleOpcaoMoedaFuncional().LimparChave();
    nUtilCotacao_U::ControleCotacao().LimparChave();
    nUtilControleExercicioSocialCtb_U::ControleExercicioSocialCtb().Clear();
    nUtilNaturezaGrupoContaPlanoEspecifico_U::PlanoEspecifico().LimparCfg();
    nCtbServicoAtividade_U::TServicoAtividade::LimparDados();
}

TnCtbDMLctoCtb::TnCtbDMLctoCtb() = default;
TnCtbDMLctoCtb::~TnCtbDMLctoCtb() = default;

void TnCtbDMLctoCtb::DataModuleCreate()
{
    TnCtbDMMovimento::DataModuleCreate();
    // The fields in Lcto are bound to the data set here, so this must come before COTACAOMOEDA is
    // dereferenced below.
    Lcto.Mapear(nClientDataSet);
    nClientDataSet.TableName = "LCTOCTB";
    if (EhCloud())
        Lcto.COTACAOMOEDA->DisplayFormat = "#,##0.00000000";
    LigarCampos();
}

// ---- configuration

Variant TnCtbDMLctoCtb::Selecionado(const char *chave) const
{
    // In an import the result is an empty Variant, which callers see as 0 or no date. Otherwise a
    // period of this registry's own wins over the program's selection.
    return Importacao() ? Variant() : periodoProprio.value(chave, Selecao().Param(chave));
}

void TnCtbDMLctoCtb::EscolherPeriodo(TDateTime inicial, TDateTime final)
{
    SetEscolha(SelecaoDataInicial, periodoProprio[SelecaoDataInicial] = inicial);
    SetEscolha(SelecaoDataFinal, periodoProprio[SelecaoDataFinal] = final);
}

void TnCtbDMLctoCtb::SeguirPeriodoEscolhido()
{
    const TDateTime de = Selecao().Param(SelecaoDataInicial).AsDateTime(), ate = Selecao().Param(SelecaoDataFinal).AsDateTime();
    // Nothing happens while this registry just follows the program's selection, when no start date
    // is chosen, or when the period is the one already in use. The new period has to be set before
    // Refresh, which reads by it.
    if (periodoProprio.isEmpty() || !de || (de == DataInicialSelecao() && ate == DataFinalSelecao()))
        return;
    EscolherPeriodo(de, ate);
    Refresh();
}

TDateTime TnCtbDMLctoCtb::DataInicialSelecao() const { return Selecionado(SelecaoDataInicial).AsDateTime(); }
TDateTime TnCtbDMLctoCtb::DataFinalSelecao() const { return Selecionado(SelecaoDataFinal).AsDateTime(); }

int64_t TnCtbDMLctoCtb::PegarCodigoEmpresa() const
{
    if (nClientDataSet.Active() && !Lcto.CODIGOEMPRESA.IsNull())
        return Lcto.CODIGOEMPRESA.AsInteger();
    // This reads the program's selection directly and not through Selecionado, so an import whose
    // row has no company yet still gets the selected one.
    return CodigoEmpresaSPED != 0 ? CodigoEmpresaSPED : Selecao().Param("CodigoEmpresa").AsInteger();
}

Variant TnCtbDMLctoCtb::DaConta(int64_t conta, const char *colunas) const
{
    return PegarValorCampo("PLANOESPEC", colunas, "CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA", {PegarCodigoEmpresa(), conta});
}

void TnCtbDMLctoCtb::LimparChaveConfig()
{
    TnCtbDMMovimento::LimparChaveConfig();
    LimparChavesSingletons();
    // The old configuration is marked stale rather than dropped. PegarConfigEmpresa can then still
    // see that the company is the same and keep the open transaction.
    configVencida = true;
    saldos.clear();
}

// Writes to tables named LCTO... leave the configuration valid, so posting entries doesn't force a
// reload each time. The |= keeps a mark that an earlier table has set.
void TnCtbDMLctoCtb::TabelaGravada(const QString &tabela) { configVencida |= !tabela.startsWith("LCTO"); }

// The reference points into config, whose content the next reload replaces, so take values from it
// rather than holding it across other calls.
TnCtbDMLctoCtb::TnConfigEmpresa &TnCtbDMLctoCtb::Config()
{
    PegarConfigEmpresa();
    return *config;
}

void TnCtbDMLctoCtb::PegarConfigEmpresa(bool forcar)
{
    const int64_t empresa = PegarCodigoEmpresa();
    const bool mesma = config && config->Empresa == empresa;
    // In the cloud the kept copy is never reused: each call reads the configuration again.
    if (mesma && !forcar && !configVencida && !EhCloud())
        return;
    // The new values are gathered aside and moved into config at the end, so an exception in one
    // of the reads leaves the previous configuration whole and still marked as stale.
    TnConfigEmpresa nova{.Empresa = empresa};
    ControleCTB().SetCodigoEmpresa(empresa);
    // Without a company, or without a start date for its fiscal year, the defaults of
    // TnConfigEmpresa stand: origin, document number and batch in use, the other options off.
    if (const Variant cfg = empresa != 0 ? ControleCTB().CFGEmpresaCtb() : Variant(); !cfg[cfgDataInicialExerc].IsNull()) {
        // An empty option takes the default, and any other text counts as on only if it is "1". So
        // an empty cfgNumeroDcto gives true, "0" gives false, and an empty cfgUtilCentroCusto
        // gives false.
        const auto ligado = [&](TnPosicaoCfgEmpresaCtb opcao, bool padrao = false) {
            return cfg[opcao].AsString().isEmpty() ? padrao : cfg[opcao].AsString() == "1";
        };
        nova.DataInicialExerc = cfg[cfgDataInicialExerc].AsDateTime();
        nova.DataFinalExerc = cfg[cfgDataFinalExerc].AsDateTime();
        nova.InicioUsuario = cfg[cfgDataInicialLctoUsu].AsDateTime();
        nova.FimUsuario = cfg[cfgDataFinalLctoUsu].AsDateTime();
        nova.UsaOrigem = ligado(cfgInformaOrigemLctoCtb, true);
        nova.UsaNumeroDcto = ligado(cfgNumeroDcto, true);
        nova.UsaLote = ligado(cfgUtilLote, true);
        nova.UsaDiferenca = ligado(cfgUtilDiferencaLctoCtb);
        nova.ExibirUltimos = ligado(cfgUtilListaUltimosLctoCtb);
        nova.UsaCentroCusto = ligado(cfgUtilCentroCusto);
        nova.InicioCentroCusto = nova.UsaCentroCusto ? cfg[cfgInicioUtilCentroCusto].AsDateTime() : TDateTime();
        // The range is checked before the cast, so a stored 4 leaves teNenhum instead of an enum
        // value that doesn't exist.
        if (const int64_t exibir = VarToIntDef(cfg[cfgExibeDescTitDebCred]); exibir >= teNenhum && exibir <= teTitulo)
            nova.Exibir = TnTipoExibeTituloSaldo(exibir);
    }
    if (nova.UsaCentroCusto) {
        // The stored option is a negative one: "1" hides complete splits, and anything else, even
        // empty, shows them.
        nova.MostrarRateioCompleto = PegarValorCampo("OPCAOSISTEMA", "NAOMOSTRALCTOGERRAT").AsString() != "1";
        const auto grupos =
            ExecutarSQL("select P.CLASSIFCONTA from PLESPECCENCUS PL join PLANOESPEC P on P.CODIGOEMPRESA = PL.CODIGOEMPRESA "
                        "and P.CONTACTB = PL.CONTACTB where PL.CODIGOEMPRESA = :EMPRESA",
                        {empresa});
        for (; !grupos->Eof(); grupos->Next())
            nova.GruposGerenciais.insert(grupos->Fields(0).AsString());
    }
    auto &ifrs = nUtilOpcaoIFRS_U::ControleOpcaoIFRS();
    // This object is shared, so it must be told the company before it is asked anything.
    ifrs.CodigoEmpresa = empresa;
    if ((nova.IFRS = empresa != 0 && ifrs.EhOptanteIFRS())) {
        nova.DataOpcaoIFRS = ifrs.DATAOPCAO();
        nova.UsaAtividades = ifrs.CTRLAATIVIDADE();
        nova.InicioAtividades = ifrs.DATAINIATIVIDADE();
    }
    config = std::move(nova);
    configVencida = false;
    // The cached batch was read under the old configuration, where UsaLote may have been
    // different.
    lote.reset();
    // The open transaction and the shown balances belong to one company. A reload for the same
    // company keeps both, so a setting changed meanwhile doesn't break off a transaction being
    // keyed.
    if (!mesma) {
        transacao = {};
        saldos.clear();
    }
}

bool TnCtbDMLctoCtb::EhOptanteFCONT()
{
    auto &fcont = nUtilFCONT::UtilFCONT();
    fcont.CodigoEmpresa = PegarCodigoEmpresa();
    // With no company or no start date, as in an import, the answer is false and no option is
    // looked up.
    return fcont.CodigoEmpresa != 0 && DataInicialSelecao() && fcont.ProcurarOpcao(DataInicialSelecao());
}

const TnCtbDMLctoCtb::TnLote &TnCtbDMLctoCtb::PegarConfigLote()
{
    // Config() has to run before the cache is tested, since a reload resets lote. Where batches
    // are not in use the code counts as 0, whatever the row holds.
    const int64_t empresa = Config().Empresa, codigo = UsaLote() ? Lcto.CODIGOLOTECTB.AsInteger() : 0;
    if (lote && lote->Empresa == empresa && lote->Codigo == codigo)
        return *lote;
    // No batch is cached too: Pertence is false and Aberto true, so the row is not held to any
    // batch's dates or origin.
    if (codigo == 0)
        return lote.emplace(TnLote{empresa});
    const Variant lido = PegarValorCampo("LOTECTB", "SITUACAOLOTECTB, DATAINICIALLOTECTB, DATAFINALLOTECTB, CODIGOORIGLCTOCTB",
                                         "CODIGOEMPRESA = :EMPRESA and CODIGOLOTECTB = :LOTE", {empresa, codigo});
    // The batch counts as open unless its situation is "1".
    return lote.emplace(
        TnLote{empresa, codigo, true, lido[0].AsString() != "1", lido[1].AsDateTime(), lido[2].AsDateTime(), lido[3].AsString()});
}

// ---- automatic values

void TnCtbDMLctoCtb::ConfigurarAutoValor(TField *campo)
{
    TnCtbDMMovimento::ConfigurarAutoValor(campo);
    // Filling in writes to fields, which can lead back here; the EmManutencao test stops a second
    // round. A null campo asks for the whole row.
    if (nClientDataSet.Editando() && !TnControleFieldsManutencaoTela::EmManutencao(*this))
        TnControleFieldsManutencaoTela::Controlar(*this, [&] { PreencherAutoValores(!campo); });
}

void TnCtbDMLctoCtb::PreencherAutoValores(bool linhaToda)
{
    // por imposes a value but writes only where it differs, while completar below fills only an
    // empty field and so keeps what was keyed.
    const auto por = [](TnCampoMapa &campo, const Variant &valor) {
        if (campo.AsVariant() != valor)
            campo = valor;
    };
    const auto completar = [](TnCampoMapa &campo, const Variant &valor) {
        if (campo.AsString().isEmpty())
            campo = valor;
    };
    if (linhaToda) {
        lote.reset(); // another station may have closed it
        // A stored row that nobody changed must not get a new user and time.
        if (!Inserindo() && !nClientDataSet.Modified())
            return;
        Lcto.CODIGOUSUARIO = nDMConexao.CodigoUsuario;
        Lcto.DATAHORALCTOCTB = Now();
        const int64_t origemDado = Lcto.ORIGEMDADO.AsInteger();
        // The first match wins: a row stored with 8 becomes 3 even in the form, but 1 if
        // Automatico is set. The old value is read beforehand because this line overwrites it.
        Lcto.ORIGEMDADO = Automatico ? 1 : Importacao() || origemDado == 8 ? 3 : ModoAnalitico ? 5 : 2;
        completar(Lcto.LCTOCONCILDEB, "0");
        completar(Lcto.LCTOCONCILCRED, "0");
        completar(Lcto.CODIGOORIGLCTOCTB, Importacao() ? "IP" : "CB");
        if (Inserindo())
            completar(Lcto.TIPOLANCAMENTO, "LN");
        if (Inserindo() && !UsaLote()) // an old entry keeps what it got while they were in use
            por(Lcto.CODIGOLOTECTB, {});
        if (Inserindo() && !UsaNumeroDcto())
            por(Lcto.NUMERODCTO, {});
        if (Inserindo() && Form() && FilialSelecionada() && Lcto.CODIGOLCTOPROG.IsNull()) // a standard entry may have its own
            por(Lcto.CODIGOESTAB, Selecionado("CodigoEstab"));
        LimparCamposMoedaFuncional();
        if (Inserindo() && Form() && Lcto.VALORLCTOMOEDA.IsNull() && Lcto.VALORLCTOCTB.AsFloat() != 0) { // stored before it was reached
            SugerirCotacaoMoeda();
            // The exit handler is called by hand, since the person never entered the field and so
            // never left it.
            Lcto.COTACAOMOEDA->Definicao.OnExit(Lcto.COTACAOMOEDA.Field());
        }
    }
    // A selection of one day comes before a batch of one day: once this has filled in the date,
    // the completar at the end finds it taken.
    if (DataInicialSelecao() && DataInicialSelecao() == DataFinalSelecao())
        completar(Lcto.DATALCTOCTB, DataInicialSelecao());
    // The old origin must be read before PegarConfigLote replaces the cached batch. When the whole
    // row is filled lote was just reset, so antes is empty and the origin stays as it is.
    const QString antes = lote && Form() ? lote->Origem : QString();
    // This is a copy, so it stays valid if lote is replaced while fields are being written.
    const TnLote doLote = PegarConfigLote();
    if (!doLote.Origem.isEmpty())
        por(Lcto.CODIGOORIGLCTOCTB, doLote.Origem);
    else if (!antes.isEmpty() && antes == Lcto.CODIGOORIGLCTOCTB.AsString()) // the batch that the row was in had imposed it
        Lcto.CODIGOORIGLCTOCTB = "CB";
    if (doLote.UmDia())
        completar(Lcto.DATALCTOCTB, doLote.Inicio);
}

void TnCtbDMLctoCtb::nClientDataSetAfterInsert()
{
    // What was remembered about the previous row is cleared first, so that none of it is applied
    // to the new one.
    chaveProvisoria = transacaoDoArquivo = 0;
    origemDaData.clear();
    moedaVista = {};
    estabAntesDoPrograma.reset();
    auto &padrao = nUtilControleLctoPadrao_U::ControleLctoPadrao();
    const bool continua = UsaProgramados() && padrao.VerificarSequencia(true);
    if (Importacao())
        return;
    NumerarChave();
    if (UsaTransacao() && transacao.Numero != 0)
        Lcto.TRANSCTB = transacao.Numero;
    if (continua) {
        Lcto.CODIGOLCTOPROG = padrao.CodigoLctoProgramado;
        // From the second entry of a standard sequence on, the row is filled in at once; for the
        // first one only the code is set.
        if (padrao.SeqProg > 1)
            InserirLctoProg();
    }
}

void TnCtbDMLctoCtb::NumerarChave()
{
    // Without a company there is nothing to number within, so the key stays empty until a later
    // call finds one.
    if (!Inserindo() || Lcto.CODIGOEMPRESA.IsNull())
        return;
    const int64_t empresa = Lcto.CODIGOEMPRESA.AsInteger();
    if (reserva.Empresa != empresa || !Lcto.CHAVELCTOCTB.IsNull()) // a key that the row brings may be one of those reserved
        reserva = {.Empresa = empresa};
    if (!Lcto.CHAVELCTOCTB.IsNull())
        return;
    if (!Importacao()) {
        // The form's key is provisional and is also kept in chaveProvisoria, so that the post can
        // recognise it and take the final one.
        Lcto.CHAVELCTOCTB = chaveProvisoria = PegarProximoCodigo("LCTOCTB", "CHAVELCTOCTB", "CODIGOEMPRESA = :CODIGOEMPRESA", {empresa});
        return;
    }
    // An import draws from the reserved keys, and the lambda fetches a further run of them for the
    // company when Pegar asks for it.
    Lcto.CHAVELCTOCTB = reserva.Chaves.Pegar([&](int64_t quantidade) { return ProximaChaveLctoCtb(empresa, quantidade); });
}

N_CLASSE(TnCtbDMLctoCtb);

}
