#pragma once
#include <QRectF>
#include <QStringList>
#include <set>
#include <vector>

class TField;
class TnClientDataSet;
class TnDM;
class TnpqPowerParam;

/// What stands on a sheet of A4. Lengths are 96ths of an inch, from its upper left corner.
struct TnPagina {
    static constexpr double Menor = 794, Maior = 1123, Margem = 40;

    struct TnTexto {
        QRectF Area;
        QString Texto; ///< may have several lines
        Qt::Alignment Alinhamento = Qt::AlignLeft;
        int Tamanho = 11;
        bool Negrito = false;
        bool Ajustar = false; ///< it wraps, and its letters get smaller until it fits the area
    };
    /// A filled rectangle: a rule, or the shade behind a row.
    struct TnFaixa {
        QRectF Area;
        int Cinza = 0; ///< 0 black … 255 white
    };
    struct TnImagem {
        QRectF Area; ///< it keeps its proportions within
        QByteArray Arquivo;
    };
    std::vector<TnFaixa> Faixas;
    std::vector<TnImagem> Imagens;
    std::vector<TnTexto> Textos;
    int64_t CodigoEmpresa = 0; ///< whose page it is, for the costs of printing; 0: nobody's
};

/// Rows as the screen shows them.
struct TnTabelaRelatorio {
    struct TnColuna {
        QString Caption;
        bool Numero = false; ///< stands at the right
        bool Quebra = true;  ///< may take several lines, which amounts and dates never do
    };
    QString Titulo; ///< where a report has several
    std::vector<TnColuna> Colunas;
    std::vector<QStringList> Linhas;
    std::set<size_t> EmNegrito; ///< which of them, such as totals
};

/// What goes to the preview, a printer or a PDF file: plain tables, or pages that are laid out already.
struct TnRelatorio {
    /// For the chosen office or, in the enterprise product, company.
    explicit TnRelatorio(const QString &titulo = {}, const TnpqPowerParam *parametros = nullptr);

    QString Nome; ///< by which it was asked for
    QString Titulo;
    QString Emitente; ///< "0001 - Imobiliária Aurora"
    int64_t CodigoEmpresa = 0;
    QStringList Parametros; ///< "Data Inicial: 01/03/2024"
    std::vector<TnTabelaRelatorio> Tabelas;
    TnDM *Modulo = nullptr; ///< that prints it, if any
    QString TipoFormulario; ///< the kind of paper, by code or name; empty: plain

    /// Adds the rows that a dataset shows, in its order, without moving it. By default the columns are its visible fields.
    TnTabelaRelatorio &AddTabela(TnClientDataSet &dados, std::vector<TField *> colunas = {});

    bool Paisagem = false;
    std::vector<TnPagina> Paginas;
    QSizeF Papel() const { return Paisagem ? QSizeF(TnPagina::Maior, TnPagina::Menor) : QSizeF(TnPagina::Menor, TnPagina::Maior); }
    /// Lays the tables out, unless there are pages. The sheet is turned when the columns need it; those that still don't fit
    /// follow on further pages.
    void Paginar();
};
