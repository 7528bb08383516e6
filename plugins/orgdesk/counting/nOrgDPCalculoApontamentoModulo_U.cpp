/*
 * Counts records by running one statement for each subdivision the configuration lists, and sums
 * the quantities into rows of nClientDataSet. ValidarDado reads the parameters and the
 * configuration into the fields and into `sql`, which the later steps share. Executar creates the
 * empty result and Totalizar walks SubDivisoes, setting the dates of each module before its
 * statement is built. Accounting entries and asset charges have routines of their own, since their
 * counts can't be taken row by row from one statement. Everything ends in InsertUpdateRegistro,
 * whose key must follow the index that CriarResultado chooses.
 */
#include "nOrgDPCalculoApontamentoModulo_U.h"
#include "nOrgSFuncoes_U.h"
#include "nSemControles.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nrwReport.h"

using namespace nOrgApontamentoSQL_U;

namespace nOrgDPCalculoApontamentoModulo_U {
namespace {

// The two entries of SubDivisoes without a statement. Totalizar tells them apart by comparing with
// Encargos and takes the other for accounting, so a third entry without a statement needs a branch
// there.
constexpr int Contabilidade = 1, Encargos = 102;

using S = TnApontamentoSQL;
// The order here is the order of counting; the order of the result comes from its index. A listed
// code that isn't here is passed over.
constexpr struct TnSubDivisao {
    int Codigo;
    QString (S::*Comando)() const; ///< none: it has a routine of its own
    // With "60;61" listed, 61 is skipped; with "61" alone it is counted.
    int CedeA = 0;                 ///< it isn't counted when this one is
    int VemCom = 0;                ///< it is counted when this one is
} SubDivisoes[] = {
    {Contabilidade, nullptr},
    {80, &S::PegarSQLINV},
    {60, &S::PegarSQLFPAAtivos},
    {61, &S::PegarSQLFPAProcessados, 60},
    {65, &S::PegarSQLFPAFerias},
    {63, &S::PegarSQLFPARescisao},
    {64, &S::PegarSQLFPARescCompl},
    {62, &S::PegarSQLFPAAdmissao},
    {20, &S::PegarSQLCTRDebito, 0, 21},
    {21, &S::PegarSQLCTRCredito, 0, 20},
    {100, &S::PegarSQLPATItem},
    {101, &S::PegarSQLPATBaixa},
    {Encargos, nullptr},
    {120, &S::PegarSQLPROProtocolo},
    {121, &S::PegarSQLPROProtocoloItem, 120},
    {122, &S::PegarSQLPROProtocoloMovimento},
    {40, &S::PegarSQLFISEntradaSaida},
    {41, &S::PegarSQLFISEntradaRet},
    {42, &S::PegarSQLFISSaidaRet},
    {43, &S::PegarSQLFISDuplEntradaSaida},
    {44, &S::PegarSQLFISBaixaDuplEntradaSaida},
    {45, &S::PegarSQLFISDetalharProdutoNF},
    {46, &S::PegarSQLFISDetalharProdutoItem, 45},
    {48, &S::PegarSQLFisDetalharCFOP},
    {47, &S::PegarSQLFisFrete},
};

// Columns with DaEmpresa exist only in results that keep the company, so code that writes or reads
// them must test UsaEmpresa first. CodigoEstab is there even without detail by establishment, and
// then holds 1.
constexpr struct {
    const char *Nome, *Caption;
    TnFieldType Tipo;
    bool DaEmpresa = false;
} Colunas[] = {
    {"CodigoEmpresa", "Empresa", ftInteger, true}, {"CodigoUsuario", "Usuário", ftInteger},   {"NomeUsuario", "Nome", ftString},
    {"CodigoModulo", "Módulo", ftSmallint},        {"NomeModulo", "Descrição", ftString},     {"QtdadeDigit", "Digitados", ftInteger},
    {"QtdadeImport", "Importados", ftInteger},     {"QtdadeAutom", "Automáticos", ftInteger}, {"CodigoEstab", "Filial", ftInteger, true},
    {"CodigoServicoEscrit", "Serviço", ftInteger}, {"NomeModuloOrigem", "Origem", ftString},
};

// Its parameter comes first in the text, so the configuration's code must also come first in the
// values of a condition that extends it.
const QString DaConfiguracao = "CODIGOCFGAPONT = :pCodigoCfgApont";

}

void TnOrgDPCalculoApontamentoModulo::ValidarDado()
{
    TnDMPowerParamGrid::ValidarDado();
    Quebra = Param("pQuebra").AsInteger();
    // 1 and 3 keep the companies apart; 2 and 4 sum over them. Outside 1 to 4 CriarResultado opens
    // no data set.
    UsaEmpresa = Quebra == 1 || Quebra == 3;
    // Given a pointer, any_cast yields null for an empty object or one of another type instead of
    // throwing, so the count also runs without a report.
    const auto *relatorio = std::any_cast<TnrwReport *>(&Param("pProgresso").Objeto());
    Report = relatorio ? *relatorio : nullptr;
    // These digits are not those of ORIGEMDADO: here 1 is typed, 2 imported and 3 automatic, while
    // there 1 is automatic and 2 typed. Blank takes the three; "1;3" leaves the imported out.
    const QString origens = Param("pDigitImport").AsString().trimmed();
    Digitados = origens.isEmpty() || origens.contains('1');
    Importados = origens.isEmpty() || origens.contains('2');
    Automaticos = origens.isEmpty() || origens.contains('3');

    const auto lida = ExecutarSQL("select * from CFGAPONTMODULO where " + DaConfiguracao, {Campo("pCodigoCfgApont").AsVariant()});
    if (lida->IsEmpty())
        throw EnParam("pCodigoCfgApont", "Configuração dos apontamentos não encontrada.");
    const TnClientDataSet &cfg = *lida;
    // A parameter that isn't blank wins over the configuration, also to turn the detail off: "0"
    // with DETALHARESTAB = 1 gives false.
    const TnpqParamItem detalhar = Param("pDetalharEstab");
    DetalharEstab = (detalhar.AsString().trimmed().isEmpty() ? cfg["DETALHARESTAB"].AsInteger() : detalhar.AsInteger(-1)) == 1;
    ConsolidaContaCaixa = cfg["CONSOLIDCONTACAIXA"].AsInteger() == 1;
    ContarLctoGer = cfg["CONTARLCTOGER"].AsInteger() == 1;
    ContarPartDobrada = cfg["CONTARPARTDOBRADA"].AsInteger() == 1;
    // Listado compares whole items of this list, so a listed 100 doesn't bring in subdivision 1.
    ModuloSubDivisao = SepararNomes(cfg["MODULOSUBDIVISAO"].AsString());
    CarregarServicoEscrit = Param("pCarregarServicoEscrit").AsBoolean();
    // PorDigitacao and PorCompetencia keep their defaults here, because they differ by module;
    // EscolherDatas sets them before each statement.
    sql = {.DataInicial = Param("pDataIni").AsDate(),
           .DataFinal = Param("pDataFim").AsDate(),
           .DetalharEstab = DetalharEstab,
           .InclusionEmpresa = Param("pInclusionEmpresa").AsString().trimmed(),
           .InclusionEstab = Param("pInclusionEstab").AsString().trimmed(),
           .InclusionUsuario = Param("pInclusionUsuario").AsString().trimmed(),
           .CodigoTipoCalc = cfg["CODIGOTIPOCALC"].AsString(),
           .CodigoTipoContr = cfg["CODIGOTIPOCONTR"].AsString()};

    // Numbers are the enum value plus 1, as in CODIGOMODULO of CFGAPONTMODULODATA, and stand in
    // the order of this loop, not ascending.
    QString modulos;
    for (const TnPerModulo modulo : {npmnCtb, npmnInv, npmnFpa, npmnCtr, npmnFis, npmnPAT, npmnPro})
        if (PodeTotalizar(modulo))
            Add(modulos, QString::number(modulo + 1), ";");
    Param("rModulos") = modulos;
}

// Looks only at what is listed itself: a subdivision that is counted because of VemCom doesn't add
// its module here.
bool TnOrgDPCalculoApontamentoModulo::PodeTotalizar(TnPerModulo modulo) const
{
    return std::ranges::any_of(SubDivisoes, [&](const TnSubDivisao &uma) {
        return Listado(uma.Codigo) && nOrgSFuncoes_U::PegarCodigoModulo(uma.Codigo) == modulo;
    });
}

void TnOrgDPCalculoApontamentoModulo::Executar()
{
    TnDMPowerParamGrid::Executar();
    CriarResultado();
    const TnSemControles semControles(nClientDataSet);
    Totalizar();
    // Counting leaves the cursor at the last row written; readers start from the first in index
    // order. Without a valid pQuebra there is no open data set to move in.
    if (nClientDataSet.Active())
        nClientDataSet.First();
}

void TnOrgDPCalculoApontamentoModulo::CriarResultado()
{
    // The fields of an earlier run go first, as the columns depend on pQuebra.
    nClientDataSet.LimparCampos();
    if (Quebra < 1 || Quebra > 4)
        return;
    for (const auto &coluna : Colunas)
        if (UsaEmpresa || !coluna.DaEmpresa)
            nClientDataSet.AddField(coluna.Nome, coluna.Tipo, coluna.Tipo == ftString ? 50 : 0).DisplayLabel = coluna.Caption;
    nClientDataSet.CreateDataSet();
    // FindKey in InsertUpdateRegistro gives its values by position, so this order and that of
    // `chave` must change together. With company and establishment a key is, for example, 1, 2,
    // 40, 3 and an empty origin.
    const QString empresa = !UsaEmpresa ? "" : DetalharEstab ? "CODIGOEMPRESA;CODIGOESTAB;" : "CODIGOEMPRESA;";
    nClientDataSet.SetIndexFieldNames(empresa + "CODIGOMODULO;CODIGOUSUARIO;NOMEMODULOORIGEM");
}

void TnOrgDPCalculoApontamentoModulo::Avancar()
{
    // The total isn't known beforehand, so the progress goes round from 0 to 99 and starts again.
    FItem = (FItem + 1) % 100;
    if (Report)
        Report->CSLShowProgress(FItem, 100);
}

// ---- counting

void TnOrgDPCalculoApontamentoModulo::Totalizar()
{
    FItem = 5;
    Avancar();
    for (const TnSubDivisao &uma : SubDivisoes) {
        // With only 20 listed, 21 is counted too, as its VemCom is 20. CedeA is tested last and
        // prevails over both ways of being chosen.
        if (!(Listado(uma.Codigo) || (uma.VemCom && Listado(uma.VemCom))) || (uma.CedeA && Listado(uma.CedeA)))
            continue;
        // Must come before the statement is built and opened: its text and its final date both
        // depend on the choice. Each code in the table needs a module from PegarCodigoModulo,
        // whose result is dereferenced here.
        EscolherDatas(*nOrgSFuncoes_U::PegarCodigoModulo(uma.Codigo));
        if (uma.Comando)
            TotalizarGeral(uma.Codigo, *Abrir((sql.*uma.Comando)()));
        else
            uma.Codigo == Encargos ? TotalizarEncargos() : TotalizarCTB();
    }
}

void TnOrgDPCalculoApontamentoModulo::EscolherDatas(TnPerModulo modulo)
{
    // A module without a row counts as 1. With 2 it goes by keying; another value turns off both
    // keying and the competence of payrolls.
    const int64_t avaliar = VarToIntDef(PegarValorCampo("CFGAPONTMODULODATA", "AVALIARDATA", DaConfiguracao + " and CODIGOMODULO = :MODULO",
                                                        {Param("pCodigoCfgApont").AsInteger(), modulo + 1}),
                                        1);
    sql.PorDigitacao = avaliar == 2;
    sql.PorCompetencia = avaliar == 1;
}

std::unique_ptr<TnClientDataSet> TnOrgDPCalculoApontamentoModulo::Abrir(const QString &comando) const
{
    // Values follow the order :pDataInicial, :pDataFinal. For a period ending on 31 January,
    // keying gets 1 February as its end, so what was keyed at 23:59 of the last day is still in.
    return ExecutarSQL(comando, {sql.DataInicial, sql.DataFinalProx()});
}

void TnOrgDPCalculoApontamentoModulo::TotalizarGeral(int AModuloSubDivisao, TnClientDataSet &ACur)
{
    // Rows that differ only in origin, or in an establishment that isn't detailed, meet again in
    // one row of the result.
    for (; !ACur.Eof(); ACur.Next()) {
        TnQuantidades quantidades;
        quantidades.Somar(ACur["ORIGEMDADO"].AsInteger(), ACur["QTD"].AsInteger());
        InsertUpdateRegistro(AModuloSubDivisao, ACur["CODIGOEMPRESA"].AsInteger(), Estab(ACur["CODIGOESTAB"].AsInteger()),
                             ACur["CODIGOUSUARIO"].AsInteger(), quantidades);
        Avancar();
    }
}

/// They are the automatic work of whoever calculated their period.
void TnOrgDPCalculoApontamentoModulo::TotalizarEncargos()
{
    std::unique_ptr<TnClientDataSet> encargos;
    for (const auto periodos = Abrir(sql.PegarSQLPATPeriodoApurado()); !periodos->Eof(); periodos->Next()) {
        const int64_t empresa = (*periodos)["CODIGOEMPRESA"].AsInteger();
        // For each period the charges are read by its initial date and company, in the order of
        // the statement's parameters. Establishment and quantity come from the charges, the user
        // from the period.
        for (auto &doEstab = CarregarSQL(encargos, sql.PegarSQLPATEncargo(), {(*periodos)["DATAINICIAL"].AsVariant(), empresa});
             !doEstab.Eof(); doEstab.Next())
            InsertUpdateRegistro(Encargos, empresa, Estab(doEstab["CODIGOESTAB"].AsInteger()), (*periodos)["CODIGOUSUARIO"].AsInteger(),
                                 {.Automaticos = doEstab["QTD"].AsInteger()});
        Avancar();
    }
}

void TnOrgDPCalculoApontamentoModulo::InsertUpdateRegistro(int AModuloSubDivisao, int64_t ACodigoEmpresa, int64_t ACodigoEstab,
                                                           int64_t ACodigoUsuario, TnQuantidades AQtde, const QString &ANomeModuloOrigem)
{
    // Origins that weren't asked for become zero before the test below, so an owner who has
    // nothing else gets no row at all. With "1;3", a company with one imported record disappears.
    const std::pair<const char *, int64_t> somas[] = {{"QtdadeDigit", Digitados ? AQtde.Digitados : 0},
                                                      {"QtdadeImport", Importados ? AQtde.Importados : 0},
                                                      {"QtdadeAutom", Automaticos ? AQtde.Automaticos : 0}};
    TnClientDataSet &cds = nClientDataSet;
    // A company or establishment 0 is left out, even when the result doesn't show companies; user
    // 0 is accepted.
    if (!cds.Active() || !ACodigoEmpresa || !ACodigoEstab || std::ranges::none_of(somas, [](const auto &soma) { return soma.second > 0; }))
        return;
    // Built from the end: the establishment goes to the front and then the company before it,
    // which gives the order of the index.
    VariantList chave{AModuloSubDivisao, ACodigoUsuario, ANomeModuloOrigem};
    if (UsaEmpresa && DetalharEstab)
        chave.insert(chave.begin(), ACodigoEstab);
    if (UsaEmpresa)
        chave.insert(chave.begin(), ACodigoEmpresa);
    // The names and the service are looked up only when a row is new; later quantities of the same
    // key just add to it.
    if (cds.FindKey(chave)) {
        cds.Edit();
    } else {
        cds.Append();
        if (UsaEmpresa) {
            cds["CodigoEmpresa"] = ACodigoEmpresa;
            cds["CodigoEstab"] = ACodigoEstab;
        }
        cds["CodigoUsuario"] = ACodigoUsuario;
        cds["NomeUsuario"] = PegarValorCampo("USUARIO", "NOMEUSUARIO", "CODIGOUSUARIO = :CODIGO", {ACodigoUsuario});
        cds["CodigoModulo"] = AModuloSubDivisao;
        cds["NomeModulo"] = nOrgSFuncoes_U::PegarCaptionModuloSubDivisao(AModuloSubDivisao);
        cds["NomeModuloOrigem"] = ANomeModuloOrigem;
        cds["CodigoServicoEscrit"] = !CarregarServicoEscrit
            ? 0
            : PegarValorCampo("CFGAPONTMODULODET", "CODIGOSERVICOESCRIT", DaConfiguracao + " and MODULOSUBDIVISAO = :SUBDIVISAO",
                              {Param("pCodigoCfgApont").AsInteger(), AModuloSubDivisao})
                  .AsInteger();
    }
    // In a new row the columns are still null and read as 0, so the same sum serves both cases.
    for (const auto &[coluna, soma] : somas)
        cds[coluna] = cds[coluna].AsInteger() + soma;
    cds.Post();
}

// ---- accounting entries

namespace {

/// Company, establishment and user.
using TnDono = std::tuple<int64_t, int64_t, int64_t>;

/// Entries of one owner, origin and day that follow each other: in them each cash account counts once on each side.
struct TnSequenciaDoDia {
    // Dono, Origem and Dia identify the run; when one of them changes, TotalizarCTB assigns a new
    // value, which also empties the sets.
    TnDono Dono;
    QString Origem;
    TDateTime Dia;
    std::set<int64_t> Debitados, Creditados;

    // Gives 0, 1 or 2. With cash account 1, debits of 1 against credits of 2, 3 and 4 in one run
    // give 2 + 1 + 1 = 4.
    int Contar(const Variant &debito, const Variant &credito, const std::set<int64_t> &caixas, bool partidaDobrada)
    {
        const auto caixa = [&](const Variant &conta) { return !conta.IsNull() && caixas.contains(conta.AsInteger()); };
        const auto lado = [&](const Variant &conta, std::set<int64_t> &contados) {
            // An account that isn't cash counts 1 whenever it appears and isn't remembered. For
            // cash, insert tells whether this is its first time on that side.
            return int(!caixa(conta) || contados.insert(conta.AsInteger()).second);
        };
        // With a single side, only that one counts, and a repeated cash account gives 0. Without
        // either account the entry still counts 1, as null is not cash.
        if (debito.IsNull() || credito.IsNull())
            return debito.IsNull() ? lado(credito, Creditados) : lado(debito, Debitados);
        // Without cash and double entry, both sides together are one entry.
        return partidaDobrada || caixa(debito) || caixa(credito) ? lado(debito, Debitados) + lado(credito, Creditados) : 1;
    }
};

/// Of the companies that consolidate; those without any are there too.
std::map<int64_t, std::set<int64_t>> ContasCaixa()
{
    std::map<int64_t, std::set<int64_t>> caixas;
    const auto contas = ExecutarSQL("select E.CODIGOEMPRESA, D.CONTACTB from CFGEMPRESACTB E left join DEFPLANOESPEC D on "
                                    "D.CODIGOEMPRESA = E.CODIGOEMPRESA and D.TIPOCONTA = 3 where E.CONSOLIDACONTACAIXA = '1'");
    // The set is created before the account is tested for null, which keeps companies without a
    // cash account. An empty set gives the same counts as an absent company.
    for (; !contas->Eof(); contas->Next())
        if (auto &daEmpresa = caixas[contas->Fields(0).AsInteger()]; !contas->Fields(1).IsNull())
            daEmpresa.insert(contas->Fields(1).AsInteger());
    return caixas;
}

}

void TnOrgDPCalculoApontamentoModulo::TotalizarCTB()
{
    // Kept by owner without origin, since these rows bring none. Fields 0 to 2 are company,
    // establishment and user, so they depend on the order of the statement's columns.
    std::map<TnDono, TnQuantidades> gerenciais;
    if (ContarLctoGer)
        for (const auto lidos = Abrir(sql.PegarSQLCTBLctoGer()); !lidos->Eof(); lidos->Next())
            gerenciais[{lidos->Fields(0).AsInteger(), Estab(lidos->Fields(1).AsInteger()), lidos->Fields(2).AsInteger()}].Somar(
                (*lidos)["ORIGEMDADO"].AsInteger(), (*lidos)["QTD"].AsInteger());
    // Both must agree: if the configuration doesn't consolidate, the map stays empty and the
    // companies' own setting has no effect.
    const auto caixas = ConsolidaContaCaixa ? ContasCaixa() : decltype(ContasCaixa())();

    // The entries pass by and aren't kept: an office has millions.
    enum { Empresa, Filial, Dia, Debito, Credito, OrigemDado, Usuario, Origem };
    // Valor reads by position, so the enum above must follow the columns of this statement.
    TnSQLPreparado lctos = nDMConexao.Preparar(sql.PegarSQLCTBLctoCtb());
    lctos.Params({sql.DataInicial, sql.DataFinalProx()}).Abrir();
    std::map<std::pair<TnDono, QString>, TnQuantidades> totais;
    TnSequenciaDoDia sequencia;
    while (lctos.Buscar()) {
        const TnDono dono{lctos.Valor(Empresa).AsInteger(), Estab(lctos.Valor(Filial).AsInteger()), lctos.Valor(Usuario).AsInteger()};
        const QString origem = lctos.Valor(Origem).AsString();
        const TDateTime dia = lctos.Valor(Dia).AsDateTime();
        // Runs are recognised only by comparing with the entry before, so the statement's order
        // decides the count: A, B, A on one day are three runs. The owner already has its
        // establishment folded into 1 when there is no detail, so establishments then share a run.
        if (std::tie(dono, origem, dia) != std::tie(sequencia.Dono, sequencia.Origem, sequencia.Dia))
            sequencia = {dono, origem, dia};
        TnQuantidades &total = totais[{dono, origem}];
        // extract also removes them, so they are added once. Assigning loses nothing: at an
        // owner's first entry this total is still zero.
        if (const auto doDono = gerenciais.extract(dono)) // they go under the origin of the owner's first entry
            total = doDono.mapped();
        const Variant debito = lctos.Valor(Debito), credito = lctos.Valor(Credito);
        const auto consolida = caixas.find(std::get<0>(dono));
        total.Somar(lctos.Valor(OrigemDado).AsInteger(),
                    consolida != caixas.end() ? sequencia.Contar(debito, credito, consolida->second, ContarPartDobrada)
                                              : 1 + (ContarPartDobrada && !debito.IsNull() && !credito.IsNull()));
        Avancar();
    }
    // Written after reading, once for each owner and origin, which spares a search in the result
    // for each entry.
    for (const auto &[chave, total] : totais) {
        const auto &[empresa, estab, usuario] = chave.first;
        InsertUpdateRegistro(Contabilidade, empresa, estab, usuario, total, chave.second);
    }
}

N_CLASSE(TnOrgDPCalculoApontamentoModulo);

}
