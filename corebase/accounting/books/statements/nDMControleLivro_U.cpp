/*
 * Counts pages across books and periods and stores the ranges that were used. PegarLivroFolha
 * reads the starting point when the book changes, opens a further period record when the date
 * changes, and otherwise counts on from the last page. The last entry of periodos is the running
 * one and is brought up to date after each page. The page ranges stay in memory until
 * InserirPeriodoBanco writes them in one transaction.
 */
#include "nDMControleLivro_U.h"
#include "nDateUtil.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <set>

namespace nDMControleLivro_U {

namespace {

const QString DoLivro = "CODIGOEMPRESA = :pCodigoEmpresa and CODIGOESTAB = :pCodigoEstab and TIPOLIVRO = :pTipoLivro";
// Extends DoLivro, so values are bound in this order: company, establishment, book type, annex,
// first and last date.
const QString DoAnexo = DoLivro + " and ANEXO = :pLivroAnexo and DATAPERIODO between :pDataInicial and :pDataFinal";

}

void TnDMControleLivro::ValidarDado()
{
    const auto exigir = [](bool informado, const char *falta) {
        if (!informado)
            throw Exception(QString("TnDMControleLivro") + falta);
    };
    exigir(CodigoEmpresa != 0, ".CodigoEmpresa não informado.");
    exigir(TipoLivro != 0, ".TipoLivro não informado.");
    exigir(bool(DataInicial), ".DataInicial não informada.");
    exigir(bool(DataFinal), ".DataFinal não informada.");
    // Changes the member itself, before Livro() is compared or stored, so 0 and 1 count as the
    // same establishment.
    if (CodigoEstab == 0)
        CodigoEstab = 1;
}

void TnDMControleLivro::PegarConfigEmpresa()
{
    const Variant config =
        PegarValorCampo("CFGEMPRESAGEM", "LIMITEFOLHALIVRO, DESCRFOLHALIVRO", "CODIGOEMPRESA = :pCodigoEmpresa", {CodigoEmpresa});
    // The last page is kept for the closing term: a limit of 300 gives 299, and a missing or zero
    // limit gives 499.
    limiteLivro = int(config[0].AsInteger() >= 1 ? config[0].AsInteger() : 500) - 1;
    DescrLivroFolha = config[1].AsString().isEmpty() ? QString("Folha") : config[1].AsString();
}

void TnDMControleLivro::PegarLivroFolhaInicial()
{
    const Variant config = PegarValorCampo("CONTROLELIVRO", "TIPOLIVRO, FRENTEVERSO, TIPOIMPNUMERACAO, INCLIVROMES", DoLivro,
                                           {CodigoEmpresa, CodigoEstab, TipoLivro});
    // A book goes on behind the last annex of the period before, an annex behind the annex before it.
    const auto anterior =
        ExecutarSQL("select NUMLIVROFINAL, NUMPAGINAFINAL, DATAPERIODO from CONTROLELIVROPERIODO where "
                        + (LivroAnexo == 0 ? DoLivro + " and DATAPERIODO < :pDataInicial" : DoAnexo)
                        + " order by DATAPERIODO desc, ANEXO desc {LIMIT(1)}",
                    LivroAnexo == 0 ? VariantList{CodigoEmpresa, CodigoEstab, TipoLivro, dataAtual}
                                    : VariantList{CodigoEmpresa, CodigoEstab, TipoLivro, LivroAnexo - 1, DataInicial, DataFinal});

    TnPeriodoImpresso &periodo = periodos.emplace_back();
    periodo.Livro = Livro();
    periodo.Anexo = LivroAnexo;
    periodo.FrenteVerso = config[1].AsInteger() == 1;
    periodo.TipoImpNumeracao = int(config[2].AsInteger());
    periodo.IncLivroMes = config[3].AsString();
    periodo.CabecalhoExiste = !config[0].IsNull() || !anterior->IsEmpty();
    periodo.Data = dataAtual;
    periodo.Impressao = Now();
    // Must be set before VerificarIncMes, which compares it with the present date.
    dataAnterior = (*anterior)["DATAPERIODO"].AsDateTime();
    if (anterior->IsEmpty())
        return;
    // A last page of 120 leads on to 121 in the same book. A month that opens a new book raises
    // the book number and keeps the default first page, 2.
    periodo.LivroInicial = int((*anterior)["NUMLIVROFINAL"].AsInteger());
    if (VerificarIncMes())
        ++periodo.LivroInicial;
    else
        periodo.PaginaInicial = int((*anterior)["NUMPAGINAFINAL"].AsInteger()) + 1;
}

bool TnDMControleLivro::VerificarIncMes()
{
    // The exchange makes the answer a one-time one: on a second call both dates are equal and the
    // test fails. With "1;7", a period in July opens a new book if the one before ended on 30
    // June, but not if it ended on 15 June.
    const TDateTime anterior = std::exchange(dataAnterior, dataAtual).Data();
    return !periodos.empty() && periodos.back().IncLivroMes.split(';').contains(QString::number(MonthOf(dataAtual)))
        && anterior < dataAtual.Data() && anterior == EndOfTheMonth(anterior).Data();
}

void TnDMControleLivro::GravarPeriodo(bool encerrar)
{
    if (periodos.empty())
        return;
    periodos.back().Data = dataAtual;
    periodos.back().LivroFinal = livroAtual;
    periodos.back().PaginaFinal = folhaAtual;
    encerrado = encerrar;
}

void TnDMControleLivro::InserirNovoPeriodo()
{
    if (periodos.empty())
        return;
    TnPeriodoImpresso periodo = periodos.back();
    // Starts from a copy of the period before, whose final numbers become the new start. After
    // page 499 with a limit of 499, page 500 is too high, so the next book begins at page 2.
    periodo.LivroInicial = std::exchange(periodo.LivroFinal, 0);
    periodo.PaginaInicial = std::exchange(periodo.PaginaFinal, 0) + 1;
    if (VerificarIncMes() || periodo.PaginaInicial > limiteLivro) {
        ++periodo.LivroInicial;
        periodo.PaginaInicial = 2;
    }
    periodo.Impressao = Now();
    periodos.push_back(periodo);
}

void TnDMControleLivro::PegarLivroFolha(int &numLivro, int &numFolha, TDateTime dataPeriodo)
{
    ValidarDado();
    const bool outroLivro = periodos.empty() || periodos.back().Livro != Livro();
    if (dataPeriodo && (dataPeriodo != dataAtual || outroLivro)) {
        // Closes the period while dataAtual still holds its own date; the new date may be taken
        // over only afterwards.
        GravarPeriodo(true);
        dataAtual = dataPeriodo;
    }
    if (outroLivro) {
        PegarConfigEmpresa();
        PegarLivroFolhaInicial();
    } else if (encerrado) {
        InserirNovoPeriodo();
    }
    // The closed mark stays set until GravarPeriodo(false) below, so it still shows here that a
    // new record was begun.
    const bool comeca = outroLivro || encerrado;
    livroAtual = std::max(comeca ? periodos.back().LivroInicial : livroAtual, 1);
    folhaAtual = std::max(comeca ? periodos.back().PaginaInicial : folhaAtual + 1, 2);
    // If InserirNovoPeriodo has already counted the month's new book, VerificarIncMes now answers
    // false and the book isn't raised twice.
    if (VerificarIncMes() || folhaAtual > limiteLivro) {
        ++livroAtual;
        folhaAtual = 2;
    }
    if (folhaAtual == 2 && FrenteVerso() && ImpressaoTodasPaginas())
        folhaAtual = 3; // page 2 is the back of the opening term
    GravarPeriodo(false);
    numLivro = livroAtual;
    numFolha = folhaAtual;
}

void TnDMControleLivro::InserirPadrao(const TnLivro &livro)
{
    // The insert names no columns, so the table must keep exactly these six in this order.
    ExecutarSQLDireto("insert into CONTROLELIVRO values (:pCodigoEmpresa, :pCodigoEstab, :pTipoLivro, 0, 0, 0)",
                      {livro.Empresa, livro.Estab, livro.Tipo});
}

void TnDMControleLivro::InserirNumeracaoPadrao()
{
    ValidarDado();
    InserirPadrao(Livro());
}

int64_t TnDMControleLivro::Excluir(const TnLivro &livro) const
{
    return LimpaRegistro("CONTROLELIVROPERIODO", DoAnexo,
                         {livro.Empresa, livro.Estab, livro.Tipo, LivroAnexo, DataInicial.Data(), DataFinal.Data()});
}

int64_t TnDMControleLivro::ExcluirPeriodoBanco(int empresa, int estab)
{
    // Company and establishment come from the arguments, but type, annex and dates from the
    // members, which is why these are still checked.
    ValidarDado();
    return Excluir({empresa, estab, TipoLivro});
}

void TnDMControleLivro::InserirPeriodoBanco(bool impressaoTermo)
{
    ValidarDado();
    TnTransacao transacao;
    std::set<TnLivro> comecados;
    for (size_t i = 0; i < periodos.size(); ++i) {
        TnPeriodoImpresso periodo = periodos[i];
        const TnLivro &livro = periodo.Livro;
        // The old periods are deleted once for each book, at its first record. Doing so at each
        // record would remove those just inserted.
        if (comecados.insert(livro).second) {
            if (Excluir(livro) == 0 && impressaoTermo)
                --periodo.PaginaInicial;
            // Asks the database again, since the row may have been added after the numbering was
            // loaded.
            if (!periodo.CabecalhoExiste && !PegarTemRegistro("CONTROLELIVRO", DoLivro, {livro.Empresa, livro.Estab, livro.Tipo}))
                InserirPadrao(livro);
        }
        // The closing term takes one more page in the last record of a book: 119 is stored as 120.
        // The change is made to a copy, so periodos keeps the printed numbers.
        if (impressaoTermo && (i + 1 == periodos.size() || periodos[i + 1].Livro != livro))
            ++periodo.PaginaFinal;
        InsertRegistro("CONTROLELIVROPERIODO",
                       "CODIGOEMPRESA, CODIGOESTAB, TIPOLIVRO, ANEXO, DATAPERIODO, NUMLIVROINICIAL, NUMPAGINAINICIAL, "
                       "NUMLIVROFINAL, NUMPAGINAFINAL, CODIGOUSUARIO, DATAHORAIMPRESSAO",
                       {livro.Empresa, livro.Estab, livro.Tipo, periodo.Anexo, periodo.Data, periodo.LivroInicial, periodo.PaginaInicial,
                        periodo.LivroFinal, periodo.PaginaFinal, nDMConexao.CodigoUsuario, periodo.Impressao});
    }
    transacao.Commit();
}

TnDMPtr<TnDMControleLivro> CriarControleLivro() { return ExigirDMNovo<TnDMControleLivro>("TnDMControleLivro"); }

N_CLASSE(TnDMControleLivro);

}
