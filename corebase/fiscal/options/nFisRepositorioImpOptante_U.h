#pragma once
#include "nFieldMapper.h"

namespace nFisRepositorioImpOptante_U {

struct TMapEstab : TnMapa {
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(NOMEESTAB);
    N_CAMPO(SIGLAESTADO);
    N_CAMPO(APELIDOESTAB);
    N_CAMPO(INSCRESTAD);
    N_CAMPO(INSCRFEDERAL);
    N_CAMPO(TIPOINSCR);
    N_CAMPO(CODIGOMUNIC);
    N_CAMPO(INSCRMUNIC);
};

/// The columns of all option tables; those that a table doesn't have read as missing.
struct TMapOpcaoImposto : TnMapa {
    N_CAMPO(CODIGOIMPOSTOPISFAT);
    N_CAMPO(VARIACAOIMPOSTOPISFAT);
    N_CAMPO(CODIGOIMPOSTOCOFINSFAT);
    N_CAMPO(VARIACAOIMPOSTOCOFINSFAT);
    N_CAMPO(CODIGOIMPOSTOCSLL);
    N_CAMPO(VARIACAOIMPOSTOCSLL);
    N_CAMPO(CODIGOIMPOSTOIRPJ);
    N_CAMPO(VARIACAOIMPOSTOIRPJ);
    N_CAMPO(CODIGOIMPOSTOIRPJLME);
    N_CAMPO(VARIACAOIMPOSTOIRPJLME);
    N_CAMPO(PERIODOAPUIRPJCSLL);
    N_CAMPO(REGIMEAPUPISCOFINS);
    N_CAMPO(APURAPISFAT);
    N_CAMPO(CODIGOIMPOSTOPISCUM);
    N_CAMPO(VARIACAOIMPOSTOPISCUM);
    N_CAMPO(APURACOFINSFAT);
    N_CAMPO(CODIGOIMPOSTOCOFINSCUM);
    N_CAMPO(VARIACAOIMPOSTOCOFINSCUM);
    N_CAMPO(APURAIRPJ);
    N_CAMPO(APURACSLL);
    N_CAMPO(TIPOAPURACAO);
    N_CAMPO(CODIGOIMPOSTOTIC);
    N_CAMPO(VARIACAOIMPOSTOTIC);
    N_CAMPO(CODIGOIMPOSTOCOMERCIO);
    N_CAMPO(VARIACAOIMPOSTOCOMERCIO);
    N_CAMPO(CODIGOIMPOSTOOUTROS);
    N_CAMPO(VARIACAOIMPOSTOOUTROS);
    N_CAMPO(APURAPIS);
    N_CAMPO(APURACOFINS);
    N_CAMPO(CODIMPOSTOPISNC);
    N_CAMPO(VARIMPOSTOPISNC);
    N_CAMPO(CODIMPOSTOPISCUM);
    N_CAMPO(VARIMPOSTOPISCUM);
    N_CAMPO(CODIMPOSTOCOFINSNC);
    N_CAMPO(VARIMPOSTOCOFINSNC);
    N_CAMPO(CODIMPOSTOCOFINSCUM);
    N_CAMPO(VARIMPOSTOCOFINSCUM);
    N_CAMPO(INDINCTRIB);
    N_CAMPO(FORMATRIBUTLUCRO);
    N_CAMPO(TIPOEMPRESA);
    N_CAMPO(ICMSFIXO);
    N_CAMPO(VALORICMS);
    N_CAMPO(ISSQNFIXO);
    N_CAMPO(VALORISSQN);
    N_CAMPO(REGIMEESTIMAFIXA);
    N_CAMPO(ESTADO);
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(DATAOPCAO);
    N_CAMPO(OPCAO);
    N_CAMPO(CODIGOIMPOSTO);
    N_CAMPO(VARIACAOIMPOSTO);
    N_CAMPO(REGIMEAPURACAO);
    N_CAMPO(PORTEEMPRESA);
    N_CAMPO(PERIODOAPU);
    N_CAMPO(TIPOESTABELECIMENTO);
    N_CAMPO(CLASSIFVCTOICMS);
    N_CAMPO(CODIGOIMPOSTODAICP);
    N_CAMPO(CLASSIFVCTODAICP);
};

/// Reads the tax options of a company.
///
/// A caller keeps a cursor and a map for each table. The first call opens and binds them; later ones read the same statement
/// with new values, whatever state or form they name. The values are the company and the base date.
struct TnFisRepositorioImpOptante {
    using TnCursor = std::unique_ptr<TnClientDataSet>;

    /// All taxes, read once.
    static void CarregarDadosImposto(TnCursor &cursor, TField *&descricao);
    /// Its only value is the company.
    static void CarregarDadosEstab(TnCursor &cursor, TMapEstab &mapa, const VariantList &valores);

    /// The rows of exactly the base date, of one state or, without any, of all.
    static void CarregarOpcaoICMS(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores, const QString &sigla);
    // The rows up to the base date, but for an exit on that day.
    static void CarregarOpcaoIPI(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores);
    static void CarregarOpcaoISSQN(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores);
    static void CarregarOpcaoSimplesFederal(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores);
    static void CarregarOpcaoSimplesNacional(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores);
    static void CarregarOpcaoLucroPresumido(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores);
    static void CarregarOpcaoLucroRealPisCofins(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores);
    static void CarregarOpcaoLalur(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores);
    static void CarregarOpcaoContribPatronal(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores);
    // 0 is every form of taxation, and every incidence.
    static void CarregarOpcaoECF(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores, int formaTribut);
    static void CarregarOpcaoEFD(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores, int incidencia);

    static QString GetPeriodo(int64_t tipoImposto, int64_t periodo);
    static QString GetEnquadramento(int64_t tipoImposto, int64_t regime, int64_t porte, const QString &sigla);

    /// The regimes in force: IMPOSTO, REGIME, TIPO, DESCRICAO.
    static TnCursor GetOpcoesEmpresa(int64_t empresa, TDateTime data);
    /// IMPOSTO, REGIME, PORTE, DESCRICAO.
    static TnCursor GetOpcoesFilial(int64_t empresa, int64_t estab, TDateTime data);
};

}
