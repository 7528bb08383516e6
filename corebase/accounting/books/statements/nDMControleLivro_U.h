#pragma once
#include "nDM.h"

namespace nDMControleLivro_U {

/// Hands out book and page numbers while a bound book is printed, going on from where its last printing ended. Page 1 and
/// the last page of each book are left for the opening and the closing term.
///
/// Set the members below, call PegarLivroFolha for each page, and InserirPeriodoBanco when the printing is done.
class TnDMControleLivro : public TnDM {
public:
    int CodigoEmpresa = 0, CodigoEstab = 0, TipoLivro = 0;
    TDateTime DataInicial, DataFinal;
    int LivroAnexo = 0;      ///< 0: the book itself
    QString DescrLivroFolha; ///< the company's word for a page

    /// The numbers of the next page. Without a date it belongs to the period of the page before.
    void PegarLivroFolha(int &numLivro, int &numFolha, TDateTime dataPeriodo);
    /// Stores the printed periods in the place of those stored between the two dates: all of them, or none and raises.
    void InserirPeriodoBanco(bool impressaoTermo);
    /// Answers how many there were.
    int64_t ExcluirPeriodoBanco(int empresa, int estab);
    void InserirNumeracaoPadrao();

    bool ExisteNumeracaoLivro() const { return !periodos.empty() && periodos.back().CabecalhoExiste; }
    bool FrenteVerso() const { return !periodos.empty() && periodos.back().FrenteVerso; }
    bool ImpressaoTodasPaginas() const { return !FrenteVerso() || periodos.back().TipoImpNumeracao == 0; }
    int LimiteLivro() const { return limiteLivro; } ///< the last page that gets a number

    // The steps of PegarLivroFolha.
    void ValidarDado();
    void PegarConfigEmpresa();
    void PegarLivroFolhaInicial();
    void GravarPeriodo(bool encerrar);
    void InserirNovoPeriodo();
    /// Whether the present period opens a new book; it says so once.
    bool VerificarIncMes();

private:
    struct TnLivro {
        int Empresa = 0, Estab = 0, Tipo = 0;
        auto operator<=>(const TnLivro &) const = default;
    };
    struct TnPeriodoImpresso {
        TnLivro Livro;
        int Anexo = 0, TipoImpNumeracao = 0;
        bool FrenteVerso = false, CabecalhoExiste = false;
        QString IncLivroMes;
        TDateTime Data, Impressao;
        int LivroInicial = 1, PaginaInicial = 2, LivroFinal = 0, PaginaFinal = 0;
    };
    TnLivro Livro() const { return {CodigoEmpresa, CodigoEstab, TipoLivro}; }
    int64_t Excluir(const TnLivro &livro) const;
    static void InserirPadrao(const TnLivro &livro);

    std::vector<TnPeriodoImpresso> periodos;
    int limiteLivro = 0, livroAtual = 1, folhaAtual = 2;
    bool encerrado = false;
    TDateTime dataAnterior, dataAtual;
};

TnDMPtr<TnDMControleLivro> CriarControleLivro();

}
