// The engine's datasets, its run, and the look-ups and filters that its steps share.
#include "nFisDPListarLctoFisTotal_U.h"
#include "nDialogos.h"
#include "nFisSfuncoesFiltros_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include <QScopeGuard>

namespace nFisDPListarLctoFisTotal_U {

namespace {

using Motor = TnFisDPListarLctoFisTotal;

// Loads a company's fiscal entries and their taxes, branch by branch, into in-memory datasets and
// has them summed into cdsTotal. ValidarDado copies the parameters into fields, empties what the
// last run left and prepares the filters, so it has to come before Executar. Executar then reads
// the branches, loads documents before their taxes, runs the checks and the totals, and keeps the
// document list for a later run with the same key. Persons, CFOPs and history texts stay cached
// between runs, and the look-ups and filters here read those caches and the cursors of the shared
// datasets.
constexpr std::pair<const char *, bool Motor::*> Chaves[] = {{"pEntrada", &Motor::ListarEntrada},
                                                             {"pSaida", &Motor::ListarSaida},
                                                             {"pListarICMS", &Motor::ListarICMS},
                                                             {"pListarISS", &Motor::ListarISS},
                                                             {"pListarIPI", &Motor::ListarIPI},
                                                             {"pListarFunRural", &Motor::ListarFunRural},
                                                             {"pListarComplementar", &Motor::ListarComplementar},
                                                             {"pListarSubTribut", &Motor::ListarSubsTribut},
                                                             {"pListarPISCOFINS", &Motor::ListarPisCofins},
                                                             {"pListarNatureza", &Motor::ListarCFOP},
                                                             {"pListarAgropecuario", &Motor::ListarAgropecuario},
                                                             {"pListarChaveLcto", &Motor::ListarChaveLcto},
                                                             {"pListarDadosPessoa", &Motor::ListarDadosPessoa},
                                                             {"pListarHistorico", &Motor::ListarHistorico},
                                                             {"pCalcularVlrAdicional", &Motor::CalcularValorAdicional},
                                                             {"pDeveCalcularRegimeCaixa", &Motor::DeveCalcularRegimeCaixa},
                                                             {"pUsaEstadoOrigemSaida", &Motor::UsaEstadoOrigemSaida},
                                                             {"pSomenteFrete", &Motor::SomenteFrete},
                                                             {"pNaoUsaFinalidadeNormal", &Motor::NaoUsaFinalidadeNormal},
                                                             {"pTotalizaDetalheCFOP", &Motor::TotalizaDetalheCFOP},
                                                             {"pSimplesNacional", &Motor::SimplesNacional},
                                                             {"pEhTotalIPISP", &Motor::EhTotalIPISP},
                                                             {"pApurarIPIDetProd", &Motor::ApurarIPIDetProd}};
// ValidarDado walks both tables, so a new switch or number needs a field in the class and an entry
// here to be read from its parameter.
constexpr std::pair<const char *, int64_t Motor::*> Numeros[] = {
    {"pCodigoEmpresa", &Motor::CodigoEmpresa},  {"pControleDados", &Motor::ControleDados}, {"pTipoTotal", &Motor::TipoTotal},
    {"pHoraInicial", &Motor::HoraInicial},      {"pHoraFinal", &Motor::HoraFinal},         {"pDetalharOrigem", &Motor::DetalharOrigem},
    {"pCampoAdicional", &Motor::CampoAdicional}};

/// The parameters that LimparParamsINI leaves as they are.
constexpr const char *Mantidos[] = {"pListarPISCOFINS", "pListarNatureza",  "pModelosNotaSaiDesconsiderar",
                                    "pOperacaoFisST",   "pSimplesNacional", "pIndPagto",
                                    "pDetalharIPI",     "pSomenteFrete",    "pTratamentoAmbulanteRS"};

// Amounts of cdsImposto are kept as decimals, so that adding many of them doesn't gather the
// rounding errors of binary floats.
TFieldDef Decimal(const char *nome) { return {nome, ftFMTBcd, 16, 2}; }

}

// Runs once, from DataModuleCreate, before the records doc and imposto are mapped onto the fields
// defined here. The look-ups copy query rows into some of these datasets, so a new column usually
// needs a change in both places.
void TnFisDPListarLctoFisTotal::CriarDataSets()
{
    // Origem tells the direction of the entry: ChecarCFOPTransporte pairs "A" with CFOPs that
    // begin with 1, 2 or 3, and "B" with those that begin with 5, 6 or 7.
    CriarEmMemoria(cdsDocFiscal,
                   {{"Origem", ftString, 1},
                    {"ChaveLctoFis", ftLargeint},
                    {"CodigoEstab", ftInteger},
                    {"CodigoPessoa", ftLargeint},
                    {"NumeroNF", ftInteger},
                    {"NumeroNFFinal", ftInteger},
                    {"EspecieNF", ftString, 8},
                    {"SerieNF", ftString, 5},
                    {"SubserieNF", ftString, 5},
                    {"DataLctoFis", ftDate},
                    {"DataEmissao", ftDate},
                    {"SiglaEstadoOrigem", ftString, 2},
                    {"CodigoMunicOrigem", ftInteger},
                    {"SiglaEstadoOrigemLcto", ftString, 2},
                    {"CodigoMunicOrigemLcto", ftInteger},
                    {"SiglaEstadoDestino", ftString, 2},
                    {"CodigoHistFis", ftInteger},
                    {"ComplHist", ftString, 300},
                    {"Contribuinte", ftString, 1},
                    {"ValorContabil", ftFloat},
                    {"CodigoTipoDctoSintegra", ftInteger},
                    {"Cancelada", ftString, 1},
                    {"Flag", ftSmallint},
                    {"EmitenteNF", ftString, 1},
                    {"CDModelo", ftString},
                    {"CdSituacao", ftSmallint}});
    CriarEmMemoria(
        cdsImposto,
        {{"Origem", ftString, 1},           {"ChaveLctoFis", ftLargeint}, {"DataLctoFis", ftDate},      {"CodigoCFOP", ftInteger},
         {"TipoImposto", ftSmallint},       Decimal("ValorContabil"),     Decimal("BaseImposto"),       Decimal("AliqImposto"),
         Decimal("ValorImposto"),           Decimal("IsentasImposto"),    Decimal("OutrasImposto"),     Decimal("ValorExValorAdicional"),
         {"CodigoOperacaoFis", ftLargeint}, {"NumeroNF", ftInteger},      {"Flag", ftInteger},          {"NomePessoa", ftString, 50},
         {"SiglaEstadoSubst", ftString, 2}, Decimal("BaseImpostoOutro"),  Decimal("ValorImpostoOutro"), Decimal("ValorFCPST"),
         Decimal("ValorSTDeduzido"),        {"CodigoEstab", ftInteger}});
    CriarEmMemoria(cdsPISCOFINS,
                   {{"Origem", ftString, 1},
                    {"ChaveLctoFis", ftLargeint},
                    {"CodigoProduto", ftLargeint},
                    {"CodigoCFOP", ftInteger},
                    {"ValorContabil", ftFloat},
                    {"ValorPIS", ftFloat},
                    {"ValorCOFINS", ftFloat},
                    {"AliqPIS", ftFloat},
                    {"AliqCOFINS", ftFloat},
                    {"BasePisCofins", ftFloat},
                    {"DataLctoFis", ftDate},
                    {"CodigoEstab", ftSmallint},
                    {"Seq", ftInteger}});
    CriarEmMemoria(cdsFilial,
                   {{"CodigoEstab", ftInteger},
                    {"ApelidoEstab", ftString, 10},
                    {"NomeEstab", ftString, 100},
                    {"SiglaEstado", ftString, 2},
                    {"CodigoMunic", ftInteger},
                    {"LogradEstab", ftString, 15},
                    {"EnderecoEstab", ftString, 40},
                    {"NumEnderEstab", ftInteger},
                    {"ComplEnderEstab", ftString},
                    {"BairroEnderEstab", ftString, 30},
                    {"CepEnderEstab", ftString, 10},
                    {"DDDFone", ftSmallint},
                    {"NumeroFone", ftInteger},
                    {"TipoInscr", ftSmallint},
                    {"InscrFederal", ftString, 18}});
    // The four registration fields (TipoInscr, InscrFederal, InscrProd, InscrEstad) are read only
    // when ListarDadosPessoa is on. Otherwise CarregarPessoas leaves them without a value.
    CriarEmMemoria(cdsPessoa,
                   {{"CodigoPessoa", ftLargeint},
                    {"NomePessoa", ftString, 50},
                    {"TipoInscr", ftSmallint},
                    {"InscrFederal", ftString, 18},
                    {"SiglaEstado", ftString, 2},
                    {"CodigoMunic", ftInteger},
                    {"ProdutRural", ftString, 1},
                    {"InscrProd", ftString, 25},
                    {"InscrEstad", ftString, 25}});
    // There is no company field here, although CFOPs are read per company. OrganizarDados
    // therefore has to empty this cache when the company changes.
    CriarEmMemoria(cdsCFOP,
                   {{"CodigoEstab", ftInteger},
                    {"CodigoCFOP", ftInteger},
                    {"DescrCFOP", ftString, 100},
                    {"Finalidade", ftSmallint},
                    {"ApuraIpi", ftInteger},
                    {"ExValorAdicional", ftSmallint}});
    CriarEmMemoria(cdsHistoricoFis, {{"CodigoHistFis", ftInteger}, {"DescrHistFis", ftString, 50}});
}

// The order matters: the datasets must exist before Mapear can bind the records to their fields,
// and the handlers below write through those records.
void TnFisDPListarLctoFisTotal::DataModuleCreate()
{
    TnFisDPListarLctoFis::DataModuleCreate();
    CriarDataSets();
    doc.Mapear(cdsDocFiscal);
    imposto.Mapear(cdsImposto);
    // A new row starts with Flag at 0 instead of null, so code that compares or tests the flag
    // needs no case for null.
    cdsDocFiscal.OnNewRecord = [this](TnClientDataSet &) { doc.Flag = 0; };
    cdsImposto.OnNewRecord = [this](TnClientDataSet &) { imposto.Flag = 0; };
    ConfigurarIndexFieldNames();
    // Rows of the totals are worked out here and not sent back to a table, so a log of their
    // changes would just take up memory.
    cdsTotal.nLogChanges = false;
    nDBGrid.DataSet = &cdsTotal;
}

// FindKey matches its values to the index fields by position. ProcurarCFOP passes branch and then
// CFOP, so the index of cdsCFOP must keep that order.
void TnFisDPListarLctoFisTotal::ConfigurarIndexFieldNames()
{
    TnFisDPListarLctoFis::ConfigurarIndexFieldNames();
    cdsFilial.SetIndexFieldNames("CodigoEstab");
    cdsPessoa.SetIndexFieldNames("CodigoPessoa");
    cdsCFOP.SetIndexFieldNames("CodigoEstab;CodigoCFOP");
    cdsHistoricoFis.SetIndexFieldNames("CodigoHistFis");
    // These are sorted once, when all their rows are there.
    for (TnClientDataSet *lista : {&cdsDocFiscal, &cdsImposto, &cdsPISCOFINS})
        lista->SetIndexFieldNames({});
}

// ---- parameters

void TnFisDPListarLctoFisTotal::LimparParamsINI()
{
    // A single blank stands for "no filter": PrepararFiltro trims it to an empty text for the
    // state, municipality, rate, CFOP and person.
    std::vector<std::pair<const char *, QString>> valores{
        {"pCodigoEmpresa", "0"}, {"pCodigoEstab", " "}, {"pDataInicial", "0"}, {"pDataFinal", "0"},    {"pSiglaEstado", " "},
        {"pCodigoMunic", " "},   {"pAliquota", " "},    {"pCodigoCFOP", " "},  {"pCodigoPessoa", " "}, {"pCodigoUsuario", ""}};
    // The values to keep are read before the base class clears the parameters, and written back
    // after it. Read later, they would already be lost.
    for (const char *nome : Mantidos)
        valores.emplace_back(nome, Param(nome).AsString());
    TnFisDPListarLctoFis::LimparParamsINI();
    for (const auto &[nome, valor] : valores)
        Param(nome) = valor;
}

/// With everything switched off the list stays empty: a person begins with the documents' ICMS and ISS by their CFOP.
void TnFisDPListarLctoFisTotal::DepoisConfigurar(TnFormulario &form)
{
    TnFisDPListarLctoFis::DepoisConfigurar(form);
    constexpr int PorNatureza = 4;
    if (Param("pEntrada").AsBoolean() || Param("pSaida").AsBoolean()) // as it was left the last time
        return;
    for (const char *ligado : {"pEntrada", "pSaida", "pListarICMS", "pListarISS"})
        Param(ligado) = "1";
    // A type chosen earlier is kept. Left at 0, the run would end with Executar asking the person
    // to choose one.
    if (Param("pTipoTotal").AsInteger() == 0)
        Param("pTipoTotal") = PorNatureza;
}

// The fields are filled first because OrganizarDados compares the key of the new run with that of
// the last one, and because the SQL built later reads company, dates and hours from them.
void TnFisDPListarLctoFisTotal::ValidarDado()
{
    TnFisDPListarLctoFis::ValidarDado();
    for (const auto &[nome, chave] : Chaves)
        this->*chave = Param(nome).AsBoolean();
    for (const auto &[nome, numero] : Numeros)
        this->*numero = Param(nome).AsInteger();
    DataInicial = Param("pDataInicial").AsDate();
    DataFinal = Param("pDataFinal").AsDate();
    // Defaults to 1, a period of whole days. With another value NoPeriodo compares date and hour.
    TipoPeriodo = Param("pTipoPeriodo").AsInteger(1);
    SetEspecie(Trim(Param("pEspecie").AsString()));
    CodigoUsuario = Trim(Param("pCodigoUsuario").AsString());
    IndPagto = Trim(Param("pIndPagto").AsString());
    ambulanteRS = Param("pTratamentoAmbulanteRS").AsBoolean();
    // Reset at each validation. Executar takes the documents from its cache only if this has been
    // switched on again by the time it compares the keys.
    ApuracaoImp = false;
    OrganizarDados();
    PrepararFiltro();
}

// Separates what belongs to one run from what may outlive it. Documents, taxes, branches and
// totals go each time, while the look-up caches stay as long as their rows still hold.
void TnFisDPListarLctoFisTotal::OrganizarDados()
{
    // Cached CFOPs are found by branch and code alone. Without this, branch 1 of another company
    // would get the descriptions and purposes of the previous company's branch 1.
    if (Chave().Empresa != anterior.Empresa || Chave().Estabs != anterior.Estabs || !cdsOldDocFiscal)
        LimparCDS(cdsCFOP);
    if (Form()) // the person may have corrected them meanwhile
        for (TnClientDataSet *cache : {&cdsCFOP, &cdsPessoa, &cdsHistoricoFis})
            LimparCDS(*cache);
    // A list that isn't open yet has no rows to clear and is passed over.
    for (TnClientDataSet *lista : {&cdsDocFiscal, &cdsFilial, &cdsImposto, &cdsPISCOFINS, &cdsTotal})
        if (lista->Active())
            LimparCDS(*lista);
    // A filter left on a cache would hide rows from FindKey, and they would be read and added a
    // second time.
    for (TnClientDataSet *cache : {&cdsCFOP, &cdsPessoa, &cdsHistoricoFis})
        RemoverFiltrosCDS(*cache);
    FLstImpostoDet.clear();
    // These purposes were taken from cdsCFOP, which may just have been emptied to be read anew, so
    // they can't be kept longer than it.
    finalidades.clear();
    pisCofinsTotalizado = false;
}

void TnFisDPListarLctoFisTotal::PrepararFiltro()
{
    const auto texto = [this](const char *nome) { return Trim(Param(nome).AsString()); };
    // An empty rate means no filter, while "0" is a real one that asks for rate zero. The optional
    // keeps the two apart, which a plain number couldn't.
    FFiltroAliquota = texto("pAliquota").isEmpty() ? std::nullopt : std::optional(Param("pAliquota").AsFloat());
    FFiltroPessoa = texto("pCodigoPessoa");
    FFiltroEstado = texto("pSiglaEstado");
    FFiltroMunic = texto("pCodigoMunic");
    FFiltroModelo = texto("pModelosNotaSaiDesconsiderar");
    FFiltroCFOP = texto("pCodigoCFOP");
    FFiltroCodigoOperacaoFis = texto("pOperacaoFisST");
}

// ---- the run

void TnFisDPListarLctoFisTotal::Etapa(const QString &texto) { GetProgresso().IncProgressoTotal(ClassName() + u' ' + texto, 0); }

// Visits the rows that were there at the start. The callback returns true when the cursor already
// stands on the next row, as after a deletion, and false to have it moved here. With three rows of
// which the second is deleted, the third turn handles the former third row without skipping it.
void TnFisDPListarLctoFisTotal::Percorrer(TnClientDataSet &linhas, const QString &texto, const std::function<bool()> &linha)
{
    constexpr int Passo = 1000;
    GetProgresso().ConfigurarProgressoParcial(linhas, texto);
    // The guard clears the partial progress even when a row's step throws.
    const auto limpar = qScopeGuard([this] { GetProgresso().LimparProgressoParcial(); });
    linhas.First();
    // RecordCount is read once, before rows can go, so the number of turns stays fixed. Rows the
    // callback adds don't lengthen the loop.
    for (int feitas = 1, todas = linhas.RecordCount(); feitas <= todas; ++feitas) {
        if (!linha())
            linhas.Next();
        // The display moves in steps of a thousand, to spare an update per row: 2500 rows move it
        // twice, at 1000 and at 2000.
        if (feitas % Passo == 0)
            GetProgresso().IncProgressoParcial(Passo);
    }
}

// For steps that leave the cursor on their row. One that deletes the row must use Percorrer and
// return true, or the row after it would be skipped.
void TnFisDPListarLctoFisTotal::ParaCada(TnClientDataSet &linhas, const QString &texto, const std::function<void()> &linha)
{
    Percorrer(linhas, texto, [&] {
        linha();
        return false;
    });
}

/// To the person at the form; engines that run this have their own words.
void TnFisDPListarLctoFisTotal::Avisar(const QString &texto) const
{
    if (Form())
        nShowMessage(texto);
}

void TnFisDPListarLctoFisTotal::Executar()
{
    GetProgresso().Recomecar();
    GetProgresso().MostrarMultiplo();
    GetProgresso().SetEhCircular(true);
    const auto ocultar = qScopeGuard([this] { GetProgresso().SetProgressoVisivel(0); });
    TnFisDPListarLctoFis::Executar();
    // The exchange is reached only when registrations are wanted, and says whether the cache
    // already had them. If not, the persons are dropped so that CarregarPessoas reads them again
    // with all columns.
    if (ListarDadosPessoa && !std::exchange(pessoasCompletas, true))
        LimparCDS(cdsPessoa); // those of earlier runs came without their registrations
    // After a run without registrations this goes back to false, since that run may have added
    // incomplete persons among the complete ones.
    pessoasCompletas = ListarDadosPessoa;

    Etapa("CarregarFilial");
    CarregarFilial();
    // The same key alone doesn't spare the reading: without ApuracaoImp the documents are loaded
    // afresh, and the list kept from before stays as it is.
    const bool mesmaChave = cdsOldDocFiscal && Chave() == anterior, doCache = mesmaChave && ApuracaoImp;
    if (doCache) {
        Etapa("Recarregando os Documentos do Cache");
        CopyDataCDS(*cdsOldDocFiscal, cdsDocFiscal);
    } else if (!mesmaChave) {
        // Dropped before the new load, so that if a later step throws, the next run finds no cache
        // and reads everything again.
        cdsOldDocFiscal.reset();
    }
    // Taxes are loaded in either case. The cache holds documents alone.
    CarregarFiliais(!doCache);
    // Taken straight after loading, because later steps work on cdsDocFiscal and DescartarDados
    // may empty it.
    auto listados = mesmaChave ? nullptr : CloneCDS(cdsDocFiscal);

    Etapa("VerificarIntegridadeImp");
    VerificarIntegridadeImp();
    Etapa("GerarTotal");
    GerarTotal();
    Etapa("VerificarIntegridadeDoc");
    VerificarIntegridadeDoc();
    Etapa("DescartarDados");
    DescartarDados();
    if (listados)
        cdsOldDocFiscal = std::move(listados);
    // Set together with the kept list, once the steps have succeeded, so that the key and the list
    // describe the same run.
    anterior = Chave();
    for (TnClientDataSet *lista : {&cdsDocFiscal, &cdsImposto, &cdsPISCOFINS})
        lista->First();
    if (TipoTotal == 0)
        Avisar("Escolha em \"Tipo Totalização\" por que os lançamentos serão somados.");
    else if (cdsTotal.IsEmpty())
        Avisar("Não há lançamentos para este filtro, ou nenhum imposto foi escolhido.");
}

// CodigoEstab is the current branch for the loaders, and NoPeriodo puts it into their SQL. The
// loop depends on the cursor of cdsFilial, which PegarTipoRegistro also moves: calling that for
// another branch from within a loader would make the loop go on from there.
void TnFisDPListarLctoFisTotal::CarregarFiliais(bool comDocumentos)
{
    for (cdsFilial.First(); !cdsFilial.Eof(); cdsFilial.Next()) {
        CodigoEstab = cdsFilial["CodigoEstab"].AsInteger();
        const auto carregar = [this](const char *texto, void (Motor::*passo)()) {
            Etapa(QString("Carregar Lcto %1 - Filial: %2").arg(texto).arg(CodigoEstab));
            (this->*passo)();
        };
        if (ListarEntrada && comDocumentos)
            carregar("Entrada", &Motor::GerarLctoEntradaDoc);
        if (ListarEntrada)
            carregar("Imposto Entrada", &Motor::GerarLctoEntrada);
        if (ListarSaida && comDocumentos)
            carregar("Saída", &Motor::GerarLctoSaidaDoc);
        if (ListarSaida)
            carregar("Imposto Saída", &Motor::GerarLctoSaida);
    }
}

// Each tax that was asked for is loaded in a pass of its own for the given origin. A new tax needs
// its switch in Chaves and a line in this table.
void TnFisDPListarLctoFisTotal::ListarImposto(const QString &origem)
{
    const std::pair<bool, void (Motor::*)(const QString &)> cargas[] = {{ListarICMS, &Motor::CarregarICMS},
                                                                        {ListarISS, &Motor::CarregarISS},
                                                                        {ListarIPI, &Motor::CarregarIPI},
                                                                        {ListarFunRural, &Motor::CarregarFunRural},
                                                                        {ListarComplementar, &Motor::CarregarCompl},
                                                                        {ListarSubsTribut, &Motor::CarregarSubTribut},
                                                                        {ListarPisCofins, &Motor::CarregarPISCONFINS}};
    for (const auto &[pedida, carregar] : cargas)
        if (pedida)
            (this->*carregar)(origem);
}

// Frees the detail when the caller wants just the totals. It has to follow GerarTotal, which still
// needs these rows.
void TnFisDPListarLctoFisTotal::DescartarDados()
{
    if (ControleDados != 0)
        for (TnClientDataSet *lista : {&cdsImposto, &cdsDocFiscal, &cdsPISCOFINS})
            EmptyDataSetCDS(*lista);
}

// ---- look-ups

void TnFisDPListarLctoFisTotal::CarregarFilial()
{
    // The branches returned here decide what the run loads, as CarregarFiliais goes through this
    // list and nothing else. The selection in pCodigoEstab is added to the query as a condition.
    CopyDataCDS(*ExecutarSQL("select E.CODIGOESTAB, E.APELIDOESTAB, E.NOMEESTAB, E.SIGLAESTADO, E.CODIGOMUNIC, "
                             "TL.DESCRTIPOLOGRAD as LOGRADESTAB, E.ENDERECOESTAB, E.NUMENDERESTAB, E.COMPLENDERESTAB, E.BAIRROENDERESTAB, "
                             "E.CEPENDERESTAB, E.DDDFONE, E.NUMEROFONE, E.TIPOINSCR, E.INSCRFEDERAL from ESTAB E "
                             "join TIPOLOGRADOURO TL on E.CODIGOTIPOLOGRAD = TL.CODIGOTIPOLOGRAD where E.CODIGOEMPRESA = :EMPRESA"
                                 + FiltroInclusion("E.CODIGOESTAB", Param("pCodigoEstab").AsString()),
                             {CodigoEmpresa}),
                cdsFilial);
}

void TnFisDPListarLctoFisTotal::CarregarPessoas(const std::set<int64_t> &pessoas)
{
    constexpr qsizetype DeUmaVez = 250; // longer lists take long to prepare
    QStringList faltam;
    // Persons already cached aren't read again. The set has no duplicates, so none is asked for or
    // added twice.
    for (const int64_t pessoa : pessoas)
        if (!cdsPessoa.FindKey({pessoa}))
            faltam << QString::number(pessoa);
    // With 600 persons missing, three queries ask for 250, 250 and 100. With none missing, no
    // query runs.
    for (qsizetype i = 0; i < faltam.size(); i += DeUmaVez) {
        // The codes are joined into the text as plain digits made from integers. The registration
        // columns are requested under the same switch that formats them below.
        const auto lidas = ExecutarSQL(
            QString("select CODIGOPESSOA, NOMEPESSOA, SIGLAESTADO, CODIGOMUNIC, PRODUTRURAL%1 from PESSOA where CODIGOPESSOA in (%2)")
                .arg(ListarDadosPessoa ? ", TIPOINSCR, INSCRFEDERAL, INSCRPROD, INSCRESTAD" : "", faltam.mid(i, DeUmaVez).join(u',')));
        for (; !lidas->Eof(); lidas->Next()) {
            cdsPessoa.Append();
            SincronizeDataSetValues(*lidas, cdsPessoa);
            if (ListarDadosPessoa)
                for (const char *inscricao : {"InscrEstad", "InscrProd"})
                    cdsPessoa[inscricao] = FormatarInscricaoEstadual(cdsPessoa[inscricao].AsString());
            cdsPessoa.Post();
        }
    }
}

bool TnFisDPListarLctoFisTotal::CarregarHistoricoFis(int64_t historico)
{
    return Guardar(cdsHistoricoFis, "select CODIGOHISTFIS, DESCRHISTFIS from HISTORICOFIS where CODIGOHISTFIS = :HISTORICO", {historico});
}

// On true, cdsCFOP stands on the wanted row, and callers such as FinalidadeAceita read it from
// there.
bool TnFisDPListarLctoFisTotal::ProcurarCFOP(int64_t estab, int64_t cfop)
{
    return cdsCFOP.FindKey({estab, cfop}) || CarregarCFOP(estab, cfop);
}

// Goes to the database without looking in the cache. Callers that may meet the same CFOP again
// should use ProcurarCFOP.
bool TnFisDPListarLctoFisTotal::CarregarCFOP(int64_t estab, int64_t cfop)
{
    return Guardar(cdsCFOP,
                   "select CODIGOESTAB, CODIGOCFOP, DESCRCFOP, FINALIDADE, EXVALORADICIONAL, APURAIPI from CFOP "
                   "where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CODIGOCFOP = :CFOP",
                   {CodigoEmpresa, estab, cfop});
}

// Classifies a place against the branch. With DetalharOrigem 1, a branch in SP gives 1 for SP, 2
// for RJ and 3 for a state registered as outside Brazil. With 2, the same municipality gives 1 and
// any other 2. The result is 0 when no detail is wanted or the branch isn't listed.
int TnFisDPListarLctoFisTotal::PegarTipoRegistro(int64_t estab, const QString &estado, int64_t munic)
{
    if ((DetalharOrigem != 1 && DetalharOrigem != 2) || !cdsFilial.FindKey({estab}))
        return 0;
    const bool mesmoEstado = estado == cdsFilial["SIGLAESTADO"].AsString();
    // The state must match as well as the municipality code.
    if (DetalharOrigem == 2)
        return mesmoEstado && munic == cdsFilial["CODIGOMUNIC"].AsInteger() ? 1 : 2;
    if (mesmoEstado)
        return 1;
    // An empty or unregistered state can't be shown to be foreign, so it counts as 2.
    return !estado.isEmpty() && ProcurarEstado(estado) && cdsEstado["ESTADOBRASIL"].AsInteger() == 0 ? 3 : 2;
}

// ---- filters

bool TnFisDPListarLctoFisTotal::ChecarProcessarPessoa() const
{
    // A filter by person code isn't among these conditions, so on its own it doesn't switch this
    // on.
    return ListarAgropecuario || ListarDadosPessoa || DetalharOrigem == 1 || DetalharOrigem == 2 || !FFiltroEstado.isEmpty()
        || !FFiltroMunic.isEmpty() || InIntArray(TipoTotal, {1, 2, 5, 8, 9, 10, 11, 12});
}

/// Purposes 0 and 4 are the normal ones, and 3 goes with both kinds. A CFOP that isn't registered always counts.
bool TnFisDPListarLctoFisTotal::FinalidadeAceita(int64_t estab, int64_t cfop)
{
    // A CFOP that isn't found is remembered too, as an entry without a value, so the database is
    // asked once per branch and code however many rows carry it.
    const auto [achada, nova] = finalidades.try_emplace({estab, cfop});
    std::optional<int64_t> &finalidade = achada->second;
    if (nova && ProcurarCFOP(estab, cfop))
        finalidade = cdsCFOP["Finalidade"].AsInteger();
    // With NaoUsaFinalidadeNormal off, purpose 0 gives true != false and passes, while purpose 1
    // gives false != false and fails. Switched on, the two results swap.
    return !finalidade || finalidade == 3 || (finalidade == 0 || finalidade == 4) != NaoUsaFinalidadeNormal;
}

// The branch comes from doc, so cdsDocFiscal must stand on the document that the row belongs to
// before this is called.
bool TnFisDPListarLctoFisTotal::ValidarFiltro(TnClientDataSet &linha)
{
    const TField &cfop = &linha == &cdsImposto ? imposto.CodigoCFOP.Field() : linha["CODIGOCFOP"];
    if (!FinalidadeAceita(doc.CodigoEstab.AsInteger(), cfop.AsInteger()))
        return false;
    // Transport CFOPs are listed by three digits or by four, so both lengths are tried: 1352 is
    // found by 135, whereas 1931 is found only in full.
    const auto frete = [&](int digitos) { return ChecarCFOPTransporte(cfop.AsString().left(digitos).toInt(), linha["ORIGEM"].AsString()); };
    if (SomenteFrete && !frete(3) && !frete(4))
        return false;
    bool aceita = true;
    // The outside handler is asked last, about rows that passed the built-in filters. With no
    // handler set, the row is accepted.
    DoFiltrarRegistro(aceita);
    return aceita;
}

void TnFisDPListarLctoFisTotal::DoFiltrarRegistro(bool &accept)
{
    if (OnFiltrarRegistro)
        OnFiltrarRegistro(cdsImposto, cdsDocFiscal, accept);
}

// An origin other than "A" or "B" gives false, whatever the prefix.
bool TnFisDPListarLctoFisTotal::ChecarCFOPTransporte(int64_t prefixo, const QString &origem)
{
    return origem == "A" ? InIntArray(prefixo, {135, 136, 235, 236, 335, 1931, 1932, 2931, 2932})
                         : origem == "B" && InIntArray(prefixo, {535, 536, 635, 636, 735, 5932, 6932});
}

bool TnFisDPListarLctoFisTotal::CheckInInclusionCache(const Variant &valor, const QString &lista, TnTipoInclusao tipo)
{
    const QString chave = valor.AsString() + u'|' + lista;
    // The iterator is tested, not the stored answer, so a remembered false counts as known and
    // isn't worked out again.
    const auto sabida = cdsIncCache.constFind(chave);
    return sabida != cdsIncCache.cend() ? *sabida : *cdsIncCache.insert(chave, CheckInInclusion(valor, lista, tipo));
}

// The text starts with a blank and has no "and" or "where" of its own, so a caller can append it
// directly to either. A final minute of 0 means that no final hour was given: for 31 January the
// limit is then before 1 February 00:00, while 1080 gives up to 31 January 18:00 inclusive.
QString TnFisDPListarLctoFisTotal::MontarFiltroSQLEmpDataHoraLctoFis(const QString &alias, int64_t empresa, int64_t estab,
                                                                     TDateTime dataInicial, TDateTime dataFinal, int64_t minutoInicial,
                                                                     int64_t minutoFinal, const QString &coluna)
{
    // Dates count in days, so minutes become a fraction of one: 90 minutes are 0.0625 of a day, or
    // 01:30.
    const auto momento = [](TDateTime dia, int64_t minutos) { return ValorParaSQL(dia + double(minutos) / 60 / 24, ftTimeStamp); };
    // Without a final hour the last day counts to its end.
    return QString(" %1.CODIGOEMPRESA = %2 and %1.CODIGOESTAB = %3 and %4 >= %5 and %4 %6 %7")
        .arg(alias, ValorParaSQL(empresa), ValorParaSQL(estab), coluna.isEmpty() ? alias + ".DATAHORALCTOFIS" : coluna,
             momento(dataInicial, minutoInicial), minutoFinal ? "<=" : "<", momento(minutoFinal ? dataFinal : dataFinal + 1, minutoFinal));
}

QString TnFisDPListarLctoFisTotal::NoPeriodo(const QString &alias) const
{
    return TipoPeriodo == 1
        ? nFisSfuncoes_U::MontarFiltroSQLEmpDataLctoFis(alias, CodigoEmpresa, CodigoEstab, DataInicial, DataFinal)
        : MontarFiltroSQLEmpDataHoraLctoFis(alias, CodigoEmpresa, CodigoEstab, DataInicial, DataFinal, HoraInicial, HoraFinal, {});
}

QString TnFisDPListarLctoFisTotal::FiltroPagto(const QString &alias) const
{
    return IndPagto.isEmpty() ? QString() : " and " + ValorParaSQL(alias + ".INDPAGTO", "=", IndPagto);
}

// The counterpart of FiltroPagto: it picks the documents left out by the payment choice or, with
// no choice made, those outside the period.
QString TnFisDPListarLctoFisTotal::FiltroOutroPagto(const QString &alias) const
{
    const QString coluna = alias + ".INDPAGTO";
    // A plain "not" around the period would be unknown for a null hour and would drop the row. The
    // case turns unknown into 0, which keeps it.
    if (IndPagto.isEmpty()) // a document without an hour is in no period of hours
        return " and case when" + NoPeriodo(alias) + " then 1 else 0 end = 0";
    // Comparing null with a value is unknown in SQL, and so is its negation. Documents without a
    // payment indicator therefore need the separate null test.
    return " and (" + coluna + " is null or not " + ValorParaSQL(coluna, "=", IndPagto) + ")";
}

N_CLASSE(TnFisDPListarLctoFisTotal);

}
