#pragma once
#include <QStringList>

namespace zIriCondicoesPesquisa_U {

/// What properties are looked for, and the statements that find them. Lists are inclusion lists, "1;3..5"; a blank one, like
/// a bound of 0, is no criterion.
///
/// Some criteria always hold: negotiation, write-off, office, municipality, kind, reference, development, block and lot. Of
/// the others an exact search wants all, an approximate one at least one.
struct TnCondicoesPesquisa {
    QString FTipoNegociacao, FCodigoEscrit, FCodigoMunicipio, FTipoImovel, FReferenciaImovel, FCodigoEmpreend, FQuadra, FLote;
    bool FMostraBaixados = false;

    QString FTipoConstrucao, FEstadoimovel, FCodigoBairro, FTPInfraEstru;
    QString FLogradouro; ///< parts of streets' names, joined by ";"
    double FValorDe = 0, FValorAte = 0, FAreaDe = 0, FAreaAte = 0;
    int64_t FQuartosDe = 0, FQuartosAte = 0, FGaragensDe = 0, FGaragensAte = 0;
    bool FPesquisaAproximada = false;

    // Whether this negotiation is among those that are looked for.
    bool BuscaTPVenda() const;
    bool BuscaTPLoc() const;
    /// Properties that have both values: those for sale and rent, or for something else.
    bool BuscaAmbos() const;

    /// A row for each property, by office and code. NaoLocado is 0 while its last contract runs.
    QString SelectImoveis() const;
    /// A row for each of these properties and each kind of room, in the same order.
    QString SelectComodos() const;
    /// The newest observation of each property; the list says of which kinds.
    QString SelectObservacoes(const QString &tipos) const;
    /// " where (…) …"
    QString MontarFiltro() const;

    // One condition each, in brackets; empty without the criterion.
    QString MontarFiltroLogradouro() const;
    QString MontarFiltroValor() const;
    QString MontarFiltroArea() const;
    QString MontarFiltroInfraEstrutura() const;
    QString MontarFiltroQuartos() const;
    QString MontarFiltroGaragens() const;

    /// Suites count as bedrooms.
    static QString SelectQuartos();
    static QString SelectGaragens();
};

}
