/*
 * Turns one month of an account in an establishment into working rows of variables, and writes
 * finished groups of entries to the books. A load runs charges, movements, credits, merges and
 * purchases through one in-memory dataset; EditarLinha finds or creates the row, and the step adds
 * its values and posts it. A new row also brings the asset's data and, once for each asset, its
 * purchase values. Reads that several loads can share sit in a singleton that DestruirSQLS
 * releases. Writing checks the accounts first, then numbers and inserts the group in a single
 * transaction.
 */
#include "nPatRepositorioContabilizacao.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nDateUtil.h"
#include "nNumerosLctoCtb.h"
#include "nPatInterfaces.h"
#include "nPatTabelaCtb.h"
#include "nPatValidadorRegraContabil_U.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilInclusao.h"
#include "nUtilitarios.h"
#include <set>

using namespace nPatContabilizacao;
using namespace nPatInterfaces;

namespace nPatRepositorioContabilizacao::TnPatRespositorioContabilizacao {
namespace {

// ---- loading

/// The three books: the ending of their variables, which of the configurations and charges are theirs, and the asset's value there.
constexpr struct TnLivro {
    const char *Sufixo, *Condicao, *Valor;
} Livros[] = {
    {"", "TIPOCONFIGURACAO = 1 and TIPODEPRECIACAO = 1", "B.VALOR"},
    {"Soc", "TIPOCONFIGURACAO = 1 and TIPODEPRECIACAO <> 1", "C.VALORSOCIETARIO"},
    {"Jus", "TIPOCONFIGURACAO <> 1 and TIPODEPRECIACAO <> 1", "C.VALORSOCIETARIO"},
};

/// A column for each book.
QString PorLivro(const QString &coluna)
{
    // The ending is glued to the end of the text, so a template has to finish with its alias: one
    // that ends in ENCARGO gives ENCARGO, ENCARGOSoc and ENCARGOJus.
    QStringList colunas;
    for (const TnLivro &livro : Livros)
        colunas << QString(coluna).replace("$LIVRO", livro.Condicao).replace("$VALOR", livro.Valor) + livro.Sufixo;
    return colunas.join(", ");
}
/// Of the asset B, from each book's configuration that is in force on a day; from the first one before that.
QString DasConfiguracoes(const QString &valor, const QString &dia, const QString &nome)
{
    // The coalesce takes the latest start up to the day, or else the earliest start. With
    // configurations from 1 January and 1 June, 31 March gives January's, and so does a day in the
    // December before. The outer max makes one value of several rows with the same start.
    // ValoresDoBem wraps its value in a case that names C, because an aggregate over columns of B
    // alone would belong to the outer select.
    return PorLivro(QString("(select max(%1) from PATCFGBEM C where C.CODIGOBEM = B.CODIGOBEM and $LIVRO and C.DATAINICIAL = "
                            "(select coalesce(max(case when I.DATAINICIAL <= %2 then I.DATAINICIAL end), min(I.DATAINICIAL)) "
                            "from PATCFGBEM I where I.CODIGOBEM = B.CODIGOBEM and $LIVRO)) %3")
                        .arg(valor, dia, nome));
}
/// With which it was posted when it was bought. A value that was reviewed since is posted by nobody.
const QString ValoresDoBem = DasConfiguracoes(
    "case when C.CODIGOBEM = B.CODIGOBEM then $VALOR end",
    "dateadd(-1 day to dateadd(1 month to dateadd(1 - extract(day from B.DATAAQUISICAO) day to B.DATAAQUISICAO)))", "VALORLIVRO");

// Every source names its allocation A.
const QString Alocacao = "A.CODIGOBEM, A.CONTACTB, A.CODIGOCENTROCUSTO, A.CODIGOLOCALFISICO, A.CODIGOESTAB";
// Comes before the date range in the statements that Ler runs: the values are listed without
// names, as company, establishment, account, start and end, which is the order in which the
// parameters first appear. A name that recurs, like :ATE in SQLCreditos, takes no further value.
const QString DaConta = "A.CODIGOEMPRESA = :EMPRESA and A.CODIGOESTAB = :ESTAB and A.CONTACTB = :CONTA";

// Has no condition on the account: CarregarValoresEncargo reads the establishment's charges once
// and narrows the result to an account at each load.
const QString SQLEncargos = QString(R"(
select E.CODIGOBEM, E.CONTACTB, E.CODIGOCENTROCUSTO, E.CODIGOLOCALFISICO, E.CODIGOESTAB, %1
from PATENCCONTACONTABIL E join PATBEM B on B.CODIGOBEM = E.CODIGOBEM
where B.CODIGOEMPRESA = :EMPRESA and E.CODIGOESTAB = :ESTAB and E.DATAINICIAL between :DE and :ATE and E.TIPOENCARGO = 1
group by E.CONTACTB, E.CODIGOBEM, E.CODIGOCENTROCUSTO, E.CODIGOLOCALFISICO, E.CODIGOESTAB)")
                                .arg(PorLivro("sum(case when $LIVRO then E.VALOR end) ENCARGO"));

// Movements, with the kind of the charges that go with them.
const QString SQLBaixas = QString(R"(
select %1, X.DATABAIXA DIA, case when X.TIPOBAIXA in (2, 7) then X.TIPOBAIXA else 3 end TIPO, X.VALOR MOVIDO,
    A.VALOR - X.VALOR RESTA, X.SUMARIABAIXA,
    X.CODIGOBAIXABEMCONTACONTABIL ORDEM
from PATBAIXABEMCONTACONTABIL X join PATBEMCONTACONTABIL A on A.CODIGOBEMCONTACONTABIL = X.CODIGOBEMCONTACONTABIL and A.DATAFINAL = X.DATABAIXA
where %2 and X.DATABAIXA between :DE and :ATE)")
                              .arg(Alocacao, DaConta);

/// One that changes neither account nor establishment is nothing to the books.
QString SQLTransferencias(TnTipoEncargo lado)
{
    // The first join is the allocation that was left, the second the one that arose from it
    // through CODIGOORIGEM. Swapping the aliases keeps A on the side of the account being loaded,
    // so Alocacao and DaConta fit both directions. A transfer from account 100 to 200 is found as
    // an exit when 100 is loaded, and as an entry when 200 is.
    return QString(R"(
select %1, T.DATATRANSF DIA, %3 TIPO, T.VALOR MOVIDO, 0 RESTA, T.CODIGOTRANSFBEMCONTACONTABIL ORDEM
from PATTRANSFBEMCONTACONTABIL T join PATBEMCONTACONTABIL %4 on %4.CODIGOBEMCONTACONTABIL = T.CODIGOBEMCONTACONTABIL
    join PATBEMCONTACONTABIL %5 on %5.CODIGOBEM = %4.CODIGOBEM and %5.CODIGOORIGEM = T.CODIGOBEMCONTACONTABIL
where %2 and T.DATATRANSF between :DE and :ATE and (A.CONTACTB <> OUTRA.CONTACTB or A.CODIGOESTAB <> OUTRA.CODIGOESTAB))")
        .arg(Alocacao, DaConta, QString::number(lado), lado == nteTransfSaida ? "A" : "OUTRA", lado == nteTransfSaida ? "OUTRA" : "A");
}

/// With the charges of its kind, day and allocation. Older charges have no cost centre and place.
QString SQLMovimentos(const QString &movimentos)
{
    // Used for the count and again for each book's sum, so both see the same charges. An
    // allocation without cost centre or place matches charges that hold null or 0 there.
    const QString encargos = R"(from PATENCCONTACONTABIL E
where E.CODIGOBEM = A.CODIGOBEM and E.DATAINICIAL = A.DIA and E.TIPOENCARGO = A.TIPO and E.CONTACTB = A.CONTACTB
    and E.CODIGOESTAB = A.CODIGOESTAB and (E.CODIGOCENTROCUSTO is null or E.CODIGOCENTROCUSTO = coalesce(A.CODIGOCENTROCUSTO, 0))
    and (E.CODIGOLOCALFISICO is null or E.CODIGOLOCALFISICO = coalesce(A.CODIGOLOCALFISICO, 0)))";
    // The order by the movement's code decides which movement of a day comes first, and
    // CarregarValoresMovimento gives the day's charges to that one.
    return QString(
               "select A.*, B.VALOR VALORBEM, (select count(*) %1) ENCARGOS, %2, %3 from (%4) A join PATBEM B on B.CODIGOBEM = A.CODIGOBEM order by A.ORDEM")
        .arg(encargos, PorLivro("(select sum(E.VALOR) " + encargos + " and $LIVRO) ENCARGO"), ValoresDoBem, movimentos);
}

/// The variables of a kind of movement, before the book's ending: the asset's value, and its accumulated charges.
const std::map<int64_t, std::pair<QString, QString>> VariaveisDoMovimento = {
    {ntePerda, {"VlrPerda", "VlrEncPerda"}},
    {nteVenda, {"VlrVenda", "VlrEncVenda"}},
    {nteDevolucao, {"VlrDevol", "VlrEncDevol"}},
    {nteTransfSaida, {"VlrSaiTransf", "VlrSaiTransfEnc"}},
    {nteTransfEntrada, {"VlrEntTransf", "VlrEntTransfEnc"}},
};

/// An establishment's instalment is posted once: by the last allocation that the asset has there in the month. The establishments of a
/// month share the asset's base as they do its instalment; where credits follow the depreciation, the month's charge is the base.
const QString SQLCreditos = QString(R"(
select %1, D.QUOTAMENSAL, D.VALORPIS, D.VALORCOFINS, (
    select case when C.TIPODACONCREDITO in (6, 7) then D.QUOTAMENSAL else C.BASECALCULO * D.QUOTAMENSAL / nullif(
        (select sum(M.QUOTAMENSAL) from PATCREDITODACON M where M.CODIGOBEM = D.CODIGOBEM and M.PERIODO = D.PERIODO), 0) end
    from PATCFGDACON C where C.CODIGOBEM = D.CODIGOBEM) BASECALCULO
from PATCREDITODACON D join PATBEMCONTACONTABIL A on A.CODIGOBEM = D.CODIGOBEM and A.CODIGOESTAB = D.CODIGOESTAB
where %2 and D.PERIODO between :DE and :ATE and A.CODIGOBEMCONTACONTABIL = (
    select U.CODIGOBEMCONTACONTABIL from PATBEMCONTACONTABIL U
    where U.CODIGOBEM = D.CODIGOBEM and U.CODIGOESTAB = D.CODIGOESTAB and U.DATAINICIAL <= :ATE and (U.DATAFINAL is null or U.DATAFINAL >= :DE)
    order by U.DATAINICIAL desc, U.CODIGOBEMCONTACONTABIL desc {LIMIT(1)}))")
                                .arg(Alocacao, DaConta);

// Filled in two steps: here the two lowest place marks, and in CarregarValoresAglutinacao the
// remaining two, which QString::arg then takes as the lowest. The distinct matters on the
// receiving side: an asset that three others were merged into on one day matches three rows of
// PATAGLUTINACAO, and would otherwise come three times.
const QString SQLAglutinacao = QString(R"(
select distinct %1, G.DATAAGLUTINACAO, A.VALOR
from PATAGLUTINACAO G join PATBEM B on B.CODIGOBEM = G.%3 join PATBEMCONTACONTABIL A on A.CODIGOBEM = B.CODIGOBEM
where %2 and G.DATAAGLUTINACAO between :DE and :ATE and %4)")
                                   .arg(Alocacao, DaConta);
// The receiving asset counts on the allocations it began with on its acquisition date, the
// absorbed one on its last allocation. Both texts go into the marks that SQLAglutinacao leaves
// open.
constexpr struct {
    const char *Variavel, *Bem, *Alocacao;
} LadosDaAglutinacao[] = {
    {"VlrAglutinacao", "CODIGOBEMAGLUTINADO", "A.DATAINICIAL = B.DATAAQUISICAO"},
    {"VlrAglutinacaoBaixa", "CODIGOBEM",
     "A.CODIGOBEMCONTACONTABIL = (select max(U.CODIGOBEMCONTACONTABIL) from PATBEMCONTACONTABIL U where U.CODIGOBEM = B.CODIGOBEM)"},
};

/// Of the company's assets that are there in the month: each is read once, together with the others.
const QString DaEmpresa = "from PATBEM B where B.CODIGOEMPRESA = :EMPRESA and exists (select 1 from PATBEMCONTACONTABIL U "
                          "where U.CODIGOBEM = B.CODIGOBEM and (U.DATAFINAL is null or U.DATAFINAL >= :DE))";
// The aliases are names of fields in the working dataset, apart from upper and lower case, which
// lets SincronizeDataSetValues pair them. :DIA stands in the column list, ahead of the other
// parameters, so the day heads the list of values for both statements built from this.
const QString ColunasDoBem =
    "select B.CODIGOBEM, B.CODIGOEMPRESA, B.DESCRISAO DESCRISAOBEM, B.NUMEROBEM, B.ADICAO, B.TIPOLANCAMENTOCONTABIL, "
    + DasConfiguracoes("coalesce(C.CONTACTBENCARGO, 0)", ":DIA", "CONTACTBENCARGO") + u' ';
const QString SQLBem = ColunasDoBem + "from PATBEM B where B.CODIGOBEM = :BEM", SQLBens = ColunasDoBem + DaEmpresa;
/// What others were merged into wasn't bought.
const QString DoMes = "B.DATAAQUISICAO between :DE and :ATE "
                      "and not exists (select 1 from PATAGLUTINACAO G where G.CODIGOBEMAGLUTINADO = B.CODIGOBEM)";
// ValoresDoBem looks at the last day of the month of purchase. For 17 March it goes back to 1
// March, on to 1 April and back to 31 March, so a configuration that starts later in the month of
// purchase still counts.
const QString SQLAquisicoes =
    "select B.CODIGOBEM, B.VALOR, " + ValoresDoBem + " from PATBEM B where B.CODIGOEMPRESA = :EMPRESA and " + DoMes;
const QString SQLCompras = "select " + Alocacao + " from PATBEM B join PATBEMCONTACONTABIL A on A.CODIGOBEM = B.CODIGOBEM where " + DaConta
    + " and " + DoMes + " order by A.CODIGOBEM, A.DATAINICIAL, A.CODIGOBEMCONTACONTABIL";

/// The invoices of an asset's purchase. The assets of one share it by their values: those before this one have ANTES of SOMA.
QString SQLDocumentos(const QString &colunas, const QString &tabelas, const QString &condicao)
{
    // Left without its closing bracket, so that SOMA can close it at once and ANTES can first add
    // the condition on smaller codes. For assets worth 100, 200 and 300 on one invoice, the second
    // one has a SOMA of 600 and an ANTES of 100.
    const QString outros = "(select coalesce(sum(O.VALOR), 0) from PATBEMDOCUMENTOFISCAL M join PATBEM O on O.CODIGOBEM = M.CODIGOBEM "
                           "where M.CODIGODOCUMENTOFISCAL = D.CODIGODOCUMENTOFISCAL and M.TIPODOCUMENTO = 0";
    return QString("select %1, B.VALOR DOBEM, %2) SOMA, %2 and O.CODIGOBEM < B.CODIGOBEM) ANTES from LCTODOCUMENTOFISCAL D "
                   "join PATBEMDOCUMENTOFISCAL L on L.CODIGODOCUMENTOFISCAL = D.CODIGODOCUMENTOFISCAL and L.TIPODOCUMENTO = 0 "
                   "join PATBEM B on B.CODIGOBEM = L.CODIGOBEM %3 where %4 order by D.CODIGODOCUMENTOFISCAL")
        .arg(colunas, outros, tabelas, condicao);
}
// CarregarValoresCompra reads the amount by position, as field 0, so it has to stay the first
// column.
const QString SQLContabil = SQLDocumentos("D.VALORCONTABIL", "", "L.CODIGOBEM = :BEM");
// The month is that of the invoice's DATALCTO, not of the asset's acquisition, so these values can
// come in another month than the purchase itself.
const QString SQLAdicionais = SQLDocumentos("L.CODIGOBEM, V.CODIGOVALORADICIONAL, V.VALOR",
                                            "join DOCUMENTOVALORADICIONAL V on V.CODIGODOCUMENTOFISCAL = D.CODIGODOCUMENTOFISCAL",
                                            "B.CODIGOEMPRESA = :EMPRESA and D.DATALCTO between :DE and :ATE");

/// The asset's share of an amount of its invoice; those of all its assets add up to the amount.
double ParteDoDocumento(const TnClientDataSet &documento, double valor)
{
    // Takes the difference of two rounded running totals instead of rounding the share itself. An
    // amount of 100 over three assets of equal value, rounded to cents, runs 33.33, 66.67, 100 and
    // gives 33.33, 33.34 and 33.33; rounding each third would lose a cent.
    const double soma = documento["SOMA"].AsFloat(), antes = documento["ANTES"].AsFloat();
    // Without values there is no proportion to share by, and the division below would be by zero.
    if (soma == 0)
        return valor;
    return RoundValor(RoundValor(valor * (antes + documento["DOBEM"].AsFloat()) / soma) - RoundValor(valor * antes / soma));
}

// ParteQueComecouAqui depends on this order: it stops at the first row with a later start.
const QString SQLPrimeirasAlocacoes =
    "select A.CODIGOBEM, A.CONTACTB, A.CODIGOESTAB, A.DATAINICIAL, A.VALOR from PATBEMCONTACONTABIL A "
    "join PATBEM B on B.CODIGOBEM = A.CODIGOBEM where B.CODIGOEMPRESA = :EMPRESA and (A.DATAFINAL is null or A.DATAFINAL >= :DE) "
    "order by A.DATAINICIAL, A.CODIGOBEMCONTACONTABIL";

/// The same rows of all assets, of which each takes its own: over a network one statement for each asset takes minutes.
class TnPorBem {
public:
    // Reads everything once and remembers the record numbers of each asset, in the order of the
    // statement. The numbers hold only while the dataset keeps its order and rows, so it mustn't
    // be sorted, filtered or edited afterwards.
    TnPorBem(const QString &sql, const VariantList &valores) : linhas(ExecutarSQL(sql, valores))
    {
        for (; !linhas->Eof(); linhas->Next())
            posicoes[(*linhas)["CODIGOBEM"].AsInteger()].push_back(linhas->RecNo());
    }
    /// Calls the procedure on each of them, in their order, until it answers false.
    template <class Acao> void ParaCada(int64_t bem, const Acao &acao) const
    {
        // For an asset without rows the procedure isn't called at all. Callers notice that by a
        // variable of their own, such as lido in CarregarValoresBem.
        if (const auto dele = posicoes.find(bem); dele != posicoes.end())
            for (const int posicao : dele->second) {
                // Moves the one cursor that all callers share, so the procedure mustn't start
                // another pass over the same object: the row it was given would change under it.
                linhas->SetRecNo(posicao);
                if (!acao(*linhas))
                    return;
            }
    }

private:
    std::unique_ptr<TnClientDataSet> linhas;
    std::unordered_map<int64_t, std::vector<int>> posicoes;
};

/// What the accounts of a month share.
struct TnEncargosDoMes {
    const std::vector<nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo::TnVariavel> Variaveis =
        nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo::VariaveisPat();
    // Belongs to the company, establishment and month of the first load and isn't compared with
    // later ones. Loads for other accounts reuse it; for another establishment or month
    // DestruirSQLS has to come in between.
    std::unique_ptr<TnClientDataSet> cdsEncargos;
    std::pair<int64_t, TDateTime> Lidos; ///< of which company and month the following are
    std::optional<TnPorBem> Bens, Alocacoes, Aquisicoes, Adicionais;
};

/// One load of working rows.
class TnCarga {
public:
    // Any day of the month will do as periodo. The last day is stored in the date field DATA and
    // compared with it again in CarregarValoresBem, so it must carry no time of day.
    TnCarga(int64_t empresa, int64_t estab, int64_t conta, TDateTime periodo, bool porLocal)
        : empresa(empresa), estab(estab), conta(conta), de(StartOfTheMonth(periodo)), ate(EndOfTheMonth(periodo).Data()), porLocal(porLocal)
    {}
    std::unique_ptr<TnClientDataSet> Carregar();

private:
    std::unique_ptr<TnClientDataSet> CriarCdsVars() const;
    std::unique_ptr<TnClientDataSet> Ler(const QString &sql) const { return ExecutarSQL(sql, {empresa, estab, conta, de, ate}); }
    void CarregarValoresEncargo();
    void CarregarValoresMovimento(const QString &movimentos);
    void CarregarValoresDacon();
    void CarregarValoresAglutinacao();
    void CarregarCompras();
    void CarregarValoresBem(int64_t bem);
    TnEncargosDoMes &DoMesTodo() const;
    void CarregarValoresCompra(int64_t bem, double parte);
    /// How much of the asset began the month on this account and establishment: what came later is a transfer.
    double ParteQueComecouAqui(int64_t bem) const;
    /// Leaves the row of the source's allocation and this day in edition.
    void EditarLinha(const TnClientDataSet &origem, TDateTime dia, int64_t estabDaLinha);
    // Needs a row in edition, as EditarLinha leaves it. Rounding to 8 places after each addition
    // keeps binary remainders, such as that of 0.1 + 0.2, from piling up.
    void Somar(const QString &variavel, double valor) { (*dados)[variavel] = RoundValor((*dados)[variavel].AsFloat() + valor, 8); }

    const int64_t empresa, estab, conta;
    const TDateTime de, ate;
    const bool porLocal;
    // Members are initialised in the order of declaration: this one has to follow porLocal, which
    // CriarCdsVars reads, and precede linha, which is bound to the dataset.
    std::unique_ptr<TnClientDataSet> dados = CriarCdsVars();
    TnMapperInfoContabil &linha = dados->PegarMapper<TnMapperInfoContabil>();
    const Variant descricaoConta =
        PegarValorCampo("PLANOESPEC", "DESCRCONTA", "CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA", {empresa, conta});
    // The assets that already have a row in this load. An asset is entered even when no part of
    // its purchase belongs here, because CarregarCompras goes by this set too.
    std::set<int64_t> bens;
};

std::unique_ptr<TnClientDataSet> TnCarga::CriarCdsVars() const
{
    auto cds = std::make_unique<TnClientDataSet>();
    // Each variable becomes a column under its own name, so the loading steps can store a value by
    // building the name, such as VlrEnc plus a book's ending.
    for (const auto &variavel : TnSingleton<TnEncargosDoMes>::GetInstance().Variaveis)
        cds->FieldDefs.push_back({variavel.Nome, ftFloat});
    cds->FieldDefs.insert(cds->FieldDefs.end(),
                          {{"CODIGOBEM", ftLargeint},
                           {"CodigoEmpresa", ftInteger},
                           {"CONTACTB", ftLargeint},
                           {"CentroCusto", ftLargeint},
                           {"CodigoLocalFisico", ftLargeint},
                           {"CODIGOESTAB", ftInteger},
                           {"DATA", ftDate},
                           {"SUMARIA", ftString, 100},
                           {"DescrisaoBem", ftString, 100},
                           {"DescrisaoConta", ftString, 100},
                           {"NumeroBem", ftString, 20},
                           {"Adicao", ftString, 10},
                           {"TIPOLANCAMENTOCONTABIL", ftInteger},
                           {"CONTACTBENCARGO", ftLargeint},
                           {"CONTACTBENCARGOSOC", ftLargeint},
                           {"CONTACTBENCARGOJUS", ftLargeint}});
    cds->nLogChanges = false;
    cds->CreateDataSet();
    // EditarLinha lists its key values in exactly this order; a change here has to be made there
    // as well. Without the place in the key, allocations that differ only in place fall into one
    // row.
    cds->SetIndexFieldNames(QString("CODIGOBEM;CONTACTB;CentroCusto;%1CODIGOESTAB;DATA").arg(porLocal ? "CodigoLocalFisico;" : ""));
    return cds;
}

std::unique_ptr<TnClientDataSet> TnCarga::Carregar()
{
    // CarregarCompras has to run last, since it adds rows only for assets that no earlier step has
    // met. The dataset is moved out at the end, so an object serves for one load.
    CarregarValoresEncargo();
    for (const QString &movimentos : {SQLBaixas, SQLTransferencias(nteTransfEntrada), SQLTransferencias(nteTransfSaida)})
        CarregarValoresMovimento(movimentos);
    CarregarValoresDacon();
    CarregarValoresAglutinacao();
    CarregarCompras();
    dados->First();
    return std::move(dados);
}

void TnCarga::EditarLinha(const TnClientDataSet &origem, TDateTime dia, int64_t estabDaLinha)
{
    const int64_t bem = origem["CODIGOBEM"].AsInteger(), centro = origem["CODIGOCENTROCUSTO"].AsInteger(),
                  local = origem["CODIGOLOCALFISICO"].AsInteger();
    // A row that exists is only reopened, so its asset data and purchase values aren't loaded a
    // second time. The caller adds its values and has to post. A missing cost centre or place goes
    // into the key as 0.
    if (dados->FindKey(porLocal ? VariantList{bem, conta, centro, local, estabDaLinha, dia}
                                : VariantList{bem, conta, centro, estabDaLinha, dia})) {
        dados->Edit();
        return;
    }
    dados->Append();
    linha.CodigoBem = bem;
    linha.ContaCtb = conta;
    linha.CentroCusto = centro;
    linha.CodigoLocalFisico = local;
    linha.CodigoEstab = estabDaLinha;
    linha.Data = dia;
    // Has to follow the assignment of Data, by which CarregarValoresBem chooses the configuration
    // in force.
    CarregarValoresBem(bem);
}

TnEncargosDoMes &TnCarga::DoMesTodo() const
{
    auto &mes = TnSingleton<TnEncargosDoMes>::GetInstance();
    // The exchange stores the new company and month and hands back the old pair, so the four
    // statements run only when one of them changed. None of them depends on account or
    // establishment, which is why the month's other loads can share them.
    if (std::exchange(mes.Lidos, {empresa, ate}) != std::pair(empresa, ate)) {
        mes.Bens.emplace(SQLBens, VariantList{ate, empresa, de});
        mes.Alocacoes.emplace(SQLPrimeirasAlocacoes, VariantList{empresa, de});
        mes.Aquisicoes.emplace(SQLAquisicoes, VariantList{empresa, de, ate});
        mes.Adicionais.emplace(SQLAdicionais, VariantList{empresa, de, ate});
    }
    return mes;
}

void TnCarga::CarregarValoresBem(int64_t bem)
{
    bool lido = false;
    // The shared rows hold the configuration of the month's last day. A movement's row has its own
    // day, and if the configuration changed on the 16th, a sale on the 10th needs the earlier one;
    // such rows are read one by one below, as are assets that the shared rows don't include.
    if (linha.Data.AsDateTime() == ate)
        DoMesTodo().Bens->ParaCada(bem, [&](TnClientDataSet &dele) {
            SincronizeDataSetValues(dele, *dados);
            return !(lido = true);
        });
    if (!lido)
        SincronizeDataSetValues(*ExecutarSQL(SQLBem, {linha.Data.AsVariant(), bem}), *dados);
    linha.DescrisaoConta = descricaoConta;
    // New rows start with zero here, so that a row which doesn't carry the purchase still has a
    // number in these variables.
    for (const char *variavel : {"VlrBem", "VlrSocBem", "VlrJusBem", "VlrContBem"})
        (*dados)[variavel] = 0;
    if (bens.insert(bem).second) // it was bought once, however many rows it has
        if (const double parte = ParteQueComecouAqui(bem); parte > 0)
            CarregarValoresCompra(bem, parte);
}

double TnCarga::ParteQueComecouAqui(int64_t bem) const
{
    // Adds up the allocations that share the earliest start and stops at the next day. If an asset
    // of 1000 began with 600 here and 400 on another account, the answer is 0.6, and each account
    // takes its part of the purchase. An allocation that starts later changes nothing.
    std::optional<TDateTime> inicio;
    bool aPrimeira = true;
    double total = 0, aqui = 0;
    DoMesTodo().Alocacoes->ParaCada(bem, [&](const TnClientDataSet &alocacao) {
        const TDateTime dia = alocacao["DATAINICIAL"].AsDateTime();
        const bool desta = alocacao["CONTACTB"].AsInteger() == conta && alocacao["CODIGOESTAB"].AsInteger() == estab;
        if (!inicio)
            aPrimeira = desta;
        if (inicio.value_or(dia) != dia)
            return false;
        inicio = dia;
        total += alocacao["VALOR"].AsFloat();
        aqui += desta ? alocacao["VALOR"].AsFloat() : 0;
        return true;
    });
    // When the allocations have no value to divide by, the first one takes the purchase whole and
    // the others nothing. An asset without allocations in the list also counts whole.
    return total == 0 ? aPrimeira : aqui / total;
}

void TnCarga::CarregarValoresCompra(int64_t bem, double parte)
{
    // Finds a row only if the asset was bought in this month and didn't arise from a merge. The
    // statement for its invoices is therefore run for purchases of the month, not for every asset.
    DoMesTodo().Aquisicoes->ParaCada(bem, [&](const TnClientDataSet &aquisicao) {
        for (const auto &[variavel, coluna] :
             {std::pair{"VlrBem", "VALOR"}, {"VlrSocBem", "VALORLIVROSOC"}, {"VlrJusBem", "VALORLIVROJUS"}})
            Somar(variavel, RoundValor(aquisicao[coluna].AsFloat() * parte));
        for (const auto documentos = ExecutarSQL(SQLContabil, {bem}); !documentos->Eof(); documentos->Next())
            Somar("VlrContBem", RoundValor(ParteDoDocumento(*documentos, documentos->Fields(0).AsFloat()) * parte));
        return false;
    });
    DoMesTodo().Adicionais->ParaCada(bem, [&](const TnClientDataSet &adicional) {
        // The variable's name ends in the code of the additional value, so code 7 goes to
        // DocAdic7. A code for which the dataset has no such column is passed over.
        if (const QString variavel = "DocAdic" + adicional["CODIGOVALORADICIONAL"].AsString(); dados->FindField(variavel))
            Somar(variavel, RoundValor(ParteDoDocumento(adicional, adicional["VALOR"].AsFloat()) * parte));
        return true;
    });
}

/// Those that have neither charges nor movements in their first month, like land.
void TnCarga::CarregarCompras()
{
    // EditarLinha enters the asset in bens through CarregarValoresBem, so of several allocations
    // here only the first, by start date, gets a row.
    for (const auto compras = Ler(SQLCompras); !compras->Eof(); compras->Next())
        if (!bens.contains((*compras)["CODIGOBEM"].AsInteger())) {
            EditarLinha(*compras, ate, estab);
            dados->Post();
        }
}

void TnCarga::CarregarValoresEncargo()
{
    auto &encargos = TnSingleton<TnEncargosDoMes>::GetInstance().cdsEncargos;
    if (!encargos) {
        encargos = ExecutarSQL(SQLEncargos, {empresa, estab, de, ate});
        encargos->SetIndexFieldNames("CONTACTB");
    }
    // Replaces the range of the account loaded before; it works on the index by CONTACTB that was
    // set at the first read.
    encargos->SetRange({conta});
    for (encargos->First(); !encargos->Eof(); encargos->Next()) {
        // Charges of different places can meet in the same row when the place isn't in the key, so
        // they are added and not assigned.
        EditarLinha(*encargos, ate, (*encargos)["CODIGOESTAB"].AsInteger());
        for (const TnLivro &livro : Livros)
            Somar(QString("VlrEnc") + livro.Sufixo, (*encargos)[QString("ENCARGO") + livro.Sufixo].AsFloat());
        dados->Post();
    }
}

void TnCarga::CarregarValoresMovimento(const QString &movimentos)
{
    // Asset, cost centre, place, day and kind; account and establishment are the same throughout a
    // load. The place is the movement's own, because a row can stand for several places.
    std::set<std::array<int64_t, 5>> vistos;
    for (const auto origem = Ler(SQLMovimentos(movimentos)); !origem->Eof(); origem->Next()) {
        const TnClientDataSet &movimento = *origem;
        const int64_t tipo = movimento["TIPO"].AsInteger();
        // A write-off without any charges goes into a row of establishment 0, apart from those
        // that have some; a transfer keeps the establishment being loaded.
        const bool baixa = tipo != nteTransfSaida && tipo != nteTransfEntrada;
        // The row of a write-off has the establishment of its charges.
        EditarLinha(movimento, movimento["DIA"].AsDateTime(), baixa && movimento["ENCARGOS"].AsInteger() == 0 ? 0 : estab);
        if (baixa)
            linha.SUMARIA = movimento["SUMARIABAIXA"].AsVariant();
        else if (linha.CodigoLocalFisico.AsInteger() == 0)
            linha.CodigoLocalFisico = movimento["CODIGOLOCALFISICO"].AsInteger();

        // A remainder below zero counts as nothing left, which makes the movement the last part of
        // the asset.
        const double inteiro = movimento["VALORBEM"].AsFloat(), movido = movimento["MOVIDO"].AsFloat(),
                     resta = std::max(movimento["RESTA"].AsFloat(), 0.0);
        // The parts that leave one by one add up to the whole.
        const auto ate = [&](double total, double parte) {
            // Gives the book's value for a part of the asset, at most the whole; an asset without
            // value counts as whole, which also avoids a division by zero. The name hides the
            // month's last day for the rest of the loop.
            return RoundValor(total * (inteiro == 0 ? 1 : std::min(parte / inteiro, 1.0)));
        };
        // A kind without an entry in the map throws here, so any new TIPO in the statements needs
        // its pair of variables.
        const auto &[valor, encargo] = VariaveisDoMovimento.at(tipo);
        // Charges don't say which movement they belong to: the first one of a day and kind has brought those of all.
        const bool primeiro = vistos
                                  .insert({linha.CodigoBem.AsInteger(), linha.CentroCusto.AsInteger(),
                                           movimento["CODIGOLOCALFISICO"].AsInteger(), linha.Data.AsDateTime().Trunc(), tipo})
                                  .second;
        for (const TnLivro &livro : Livros) {
            // Land has no configuration, and was bought all the same.
            const double total = livro.Sufixo[0] == 0 ? inteiro : movimento[QString("VALORLIVRO") + livro.Sufixo].AsFloat();
            // Subtracts what remains from what was there before, both rounded. An asset of 300
            // with a book value of 100 that leaves in parts of 100 gives 100 - 66.67 = 33.33, then
            // 66.67 - 33.33 = 33.34, then 33.33. With nothing left the second term is skipped,
            // because for an asset without value it would be the whole and cancel the first.
            Somar(valor + livro.Sufixo, ate(total, movido + resta) - (resta == 0 ? 0 : ate(total, resta)));
            // The statement gives each movement the charges of the whole day. Two partial sales
            // with charges of 40 together both say 40, and adding both would post 80.
            if (primeiro)
                Somar(encargo + livro.Sufixo, movimento[QString("ENCARGO") + livro.Sufixo].AsFloat());
        }
        dados->Post();
    }
}

void TnCarga::CarregarValoresDacon()
{
    // SQLCreditos has already shared the base among the establishments: of a base of 1200, with an
    // instalment of 30 here out of 40 in the month, 900 arrives. It is null when the month's
    // instalments add up to zero.
    for (const auto creditos = Ler(SQLCreditos); !creditos->Eof(); creditos->Next()) {
        EditarLinha(*creditos, ate, estab);
        for (const auto &[variavel, coluna] :
             {std::pair{"VlrQuota", "QUOTAMENSAL"}, {"VlrCredPIS", "VALORPIS"}, {"VlrCredCOFINS", "VALORCOFINS"}})
            (*dados)[variavel] = (*creditos)[coluna];
        (*dados)["VlrBaseCalculo"] = RoundValor((*creditos)["BASECALCULO"].AsFloat());
        dados->Post();
    }
}

void TnCarga::CarregarValoresAglutinacao()
{
    for (const auto &lado : LadosDaAglutinacao)
        for (const auto origem = Ler(SQLAglutinacao.arg(lado.Bem, lado.Alocacao)); !origem->Eof(); origem->Next()) {
            // The row stands on the day of the merge, not at the end of the month, so the asset's
            // configuration is taken as of that day.
            EditarLinha(*origem, (*origem)["DATAAGLUTINACAO"].AsDateTime(), estab);
            (*dados)[lado.Variavel] = (*origem)["VALOR"];
            dados->Post();
        }
}

// ---- writing

constexpr int OrigemDado = 1, TamanhoComplemento = 300;

/// What is booked on a title is in no total, and the balances wouldn't agree.
void ExigirAnaliticas(const nContabilizacao::TGrupoLancamento &grupo)
{
    // Needs at least one entry, as the company is taken from the first. The accounts are read in
    // one statement for the whole group, and both sides of each entry are compared with them.
    const auto sinteticas = ExecutarSQL("select CONTACTB from PLANOESPEC where CODIGOEMPRESA = :EMPRESA and TIPOCONTA = 1",
                                        {grupo.Lancamentos.front()->CodigoEmpresa});
    sinteticas->ForEach([&] {
        const int64_t conta = sinteticas->Fields(0).AsInteger();
        if (std::ranges::any_of(grupo.Lancamentos,
                                [&](const auto &lcto) { return lcto->ContaCtbDebito == conta || lcto->ContaCtbCredito == conta; }))
            throw Exception(
                QString("A conta %1 é sintética e não aceita lançamentos. Informe outra em \"Tabelas Contábeis do Patrimônio\" ou no bem.")
                    .arg(conta));
    });
}

void InserirLancamento(const TnPatLancamento &lcto)
{
    // Zero means that the entry has no such account or history, and is stored as null.
    const auto codigo = [](int64_t numero) { return numero != 0 ? Variant(numero) : Variant(); };
    InsertRegistro("LCTOCTB",
                   "CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, TIPOLANCAMENTO, CODIGOORIGLCTOCTB, CONTACTBDEB, CONTACTBCRED, "
                   "CODIGOHISTCTB, COMPLHIST, VALORLCTOCTB, CODIGOUSUARIO, DATAHORALCTOCTB, TRANSCTB, ORIGEMDADO",
                   {lcto.CodigoEmpresa, lcto.ChaveLctoCtb, lcto.CodigoEstab, lcto.DataLcto, lcto.TipoLancamento, lcto.OrigemLcto,
                    codigo(lcto.ContaCtbDebito), codigo(lcto.ContaCtbCredito), codigo(lcto.CodigoHistCtb),
                    lcto.ComplHistCtb.left(TamanhoComplemento), lcto.Valor, nDMConexao.CodigoUsuario, Now(), lcto.Transacao, OrigemDado});
}

/// The table has one row for each side and cost centre, whatever the dates.
void InserirGerenciais(const TnPatLancamento &lcto)
{
    // Shares of 60 and 40 on the same side and cost centre become one row of 100, with the account
    // and date of the first. The sums are built on copies, so the entry keeps its own shares.
    std::map<std::pair<int, int64_t>, nContabilizacao::TLancamentoGerencialBase> somas;
    for (const auto &gerencial : lcto.Gerenciais)
        if (const auto [soma, nova] = somas.try_emplace({gerencial->Natureza, gerencial->CodigoCentroCusto}, *gerencial); !nova)
            soma->second.Valor += gerencial->Valor;
    for (const auto &[chave, soma] : somas)
        InsertRegistro("LCTOGER",
                       "CODIGOEMPRESA, CHAVELCTOCTB, CODIGOCENTROCUSTO, NATURLCTOCTB, CONTACTB, DATALCTOCTB, VALORLCTOGER, ORIGEMDADO",
                       {lcto.CodigoEmpresa, lcto.ChaveLctoCtb, soma.CodigoCentroCusto, soma.Natureza, soma.ContaCtb, soma.DataLcto,
                        soma.Valor, OrigemDado});
}

void InserirRelacaoBem(const TnPatLancamento &lcto)
{
    // Links the entry to the assets and table lines behind it by ChaveLctoCtb, so the key has to
    // be assigned before.
    for (const TnPatBemRelac &bem : lcto.BensRelac)
        InsertRegistro("PATTABELACTBLCTOCTB", "CODIGOEMPRESA, CODIGOBEM, CONTACTB, SEQ, CHAVELCTOCTB, PERIODO, VALOR",
                       {lcto.CodigoEmpresa, bem.CodigoBem, bem.TabelaCtb, bem.Seq, lcto.ChaveLctoCtb, bem.Periodo, bem.Valor});
}

}

std::unique_ptr<TnClientDataSet> CarregarDadosPeriodo(int64_t empresa, int64_t estab, int64_t conta, TDateTime periodo,
                                                      bool agruparLocalFisico)
{
    return TnCarga(empresa, estab, conta, periodo, agruparLocalFisico).Carregar();
}

QStringList EncargosSemRegra(int64_t empresa, const QString &estabs, TDateTime periodo)
{
    using nPatValidadorRegraContabil_U::TValidadorRegraContabil;
    // The words of all formulas of an account together, whichever establishment or line they come
    // from. An account without tables ends up with an empty list in the check below.
    std::map<int64_t, QStringList> palavras;
    for (const auto &tabela : nPatTabelaCtb::TnPatRepositorioTabelaCtb::TabelasCtb(empresa))
        for (const auto &regra : tabela.Lancamentos)
            palavras[tabela.ContaCtb] << TValidadorRegraContabil::DecomporFormula(regra.RegraValorLctoCtb);

    std::map<std::pair<int64_t, QString>, double> faltam;
    const auto encargos =
        ExecutarSQL("select E.CONTACTB, E.TIPOENCARGO, " + PorLivro("sum(case when $LIVRO then E.VALOR end) ENCARGO")
                        + " from PATENCCONTACONTABIL E join PATBEM B on B.CODIGOBEM = E.CODIGOBEM where B.CODIGOEMPRESA = :EMPRESA"
                        + FiltroInclusion("E.CODIGOESTAB", estabs)
                        + " and E.DATAINICIAL between :DE and :ATE group by E.CONTACTB, E.TIPOENCARGO, E.CODIGOBEM",
                    {empresa, StartOfTheMonth(periodo), EndOfTheMonth(periodo).Data()});
    encargos->ForEach([&] {
        const int64_t conta = (*encargos)["CONTACTB"].AsInteger(), tipo = (*encargos)["TIPOENCARGO"].AsInteger();
        // Transfers and other kinds aren't checked, and only the kinds admitted here are safe to
        // look up in VariaveisDoMovimento.
        if (tipo != ntePeriodo && tipo != ntePerda && tipo != nteVenda && tipo != nteDevolucao)
            return;
        QStringList variaveis, maiusculas;
        double valor = 0;
        for (const TnLivro &livro : Livros)
            if (const double dele = (*encargos)[QString("ENCARGO") + livro.Sufixo].AsFloat(); dele != 0) {
                variaveis << (tipo == ntePeriodo ? "VlrEnc" : VariaveisDoMovimento.at(tipo).second) + livro.Sufixo;
                maiusculas << variaveis.last().toUpper();
                // Keeps the amount of the first book that has one, since the books value the same
                // charge in parallel. With 50 in the first and 80 in the second, the line names
                // VlrEnc ou VlrEncSoc and shows 50.
                valor = valor == 0 ? dele : valor;
            }
        // A formula that uses one of the names is enough for the charge. What isn't covered is
        // added up over the assets, so the answer has one line for each account and set of
        // variables.
        if (valor != 0 && !TValidadorRegraContabil::PossuiAlgumaRegra(palavras[conta], maiusculas))
            faltam[{conta, variaveis.join(" ou ")}] += valor;
    });
    QStringList linhas;
    for (const auto &[chave, valor] : faltam)
        linhas << QString("%1: %2 (%3)").arg(chave.first).arg(chave.second, Dinheiro(valor));
    return linhas;
}

// Drops the charges and the month's shared rows, so the next load reads them again. Also needed
// when these tables have changed since the last load.
void DestruirSQLS() { TnSingleton<TnEncargosDoMes>::ReleaseInstance(); }

void GravarGrupoLancamentos(nContabilizacao::TGrupoLancamento &grupo)
{
    if (grupo.Lancamentos.empty())
        return;
    // Runs ahead of the transaction and the numbering, so a refused group has taken no key and
    // written nothing.
    ExigirAnaliticas(grupo);
    TnTransacao transacao;
    TnControleTransacao transacoes;
    transacoes.CodigoEmpresa = int(grupo.Lancamentos.front()->CodigoEmpresa);
    // Asks for as many keys as there are entries and hands them out in sequence: with three
    // entries and a first key of 501 they get 501, 502 and 503.
    int64_t chave = ProximaChaveLctoCtb(transacoes.CodigoEmpresa, int64_t(grupo.Lancamentos.size()));
    // Entries with one side only balance together, so those of a date share a transaction number,
    // while an entry with both sides gets its own. Two single ones on 31 January and a double one
    // take two numbers, not three.
    std::map<TDateTime, int64_t> dosSimples;
    for (const auto &item : grupo.Lancamentos) {
        // An entry of another class makes the cast throw std::bad_cast, which ends the whole group
        // before the commit.
        auto &lcto = dynamic_cast<TnPatLancamento &>(*item);
        lcto.ChaveLctoCtb = chave++;
        if (lcto.PartidaSimples() && !dosSimples.contains(lcto.DataLcto))
            dosSimples[lcto.DataLcto] = transacoes.PegarProximo();
        lcto.Transacao = lcto.PartidaSimples() ? dosSimples[lcto.DataLcto] : transacoes.PegarProximo();
        InserirLancamento(lcto);
        InserirGerenciais(lcto);
        InserirRelacaoBem(lcto);
    }
    // Reached only when each entry has its cost centre and asset rows as well; an exception on the
    // way leaves before it.
    transacao.Commit();
}

}
