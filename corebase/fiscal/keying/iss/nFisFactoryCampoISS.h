#pragma once
#include "nClientDataSet.h"

namespace nFisFactoryCampoISS {

/// A row of CAMPOISS with its version, the establishment's municipality and the entry's origin.
struct TMapCampoISS : TnMapa {
    N_CAMPO(CODIGOCAMPO);
    N_CAMPO(NOME);
    N_CAMPO(CODIGOVERSAO);
    N_CAMPO(DESCRISAO);
    N_CAMPO(AJUDA);
    N_CAMPO(TIPOCAMPO); ///< 0 text, 1 whole number, 2 amount, 3 date, 4 searched list, 5 drop-down list, 6 code of a consultation
    N_CAMPO(TAMANHO);
    N_CAMPO(TIPOREGISTRO);
    N_CAMPO(FORMATO);
    N_CAMPO(NOMECONSULTA);
    N_CAMPO(LOOKUPKEYFIELD);
    N_CAMPO(LOOKUPRESULTFIELD);
    N_CAMPO(SIGLAESTADO);
    N_CAMPO(CODIGOMUNIC);
    N_CAMPO(ORIGEMDADO);
    N_CAMPO(TAGESPECIAL); ///< 99: an empty amount stays empty; of a municipal service: its kind
    N_CAMPO(CAPTIONSEPARADOR);
};

/// A choice of a list; a "*" before its description makes it the default.
struct TMapValorISS : TnMapa {
    N_CAMPO(VALOR);
    N_CAMPO(DESCRISAO);
};

/// Makes the fields of a closed dataset from their definitions in the database. Codes of lists are marked CopiarValor.
struct TnFisFactoryCampoISS {
    /// One that the dataset has already stays as it is.
    static TField &CriarCampoISS(TnClientDataSet &dados, const TMapCampoISS &map, bool criarConsulta, bool comBotao);

    // Without a definition the field has only its name.
    static TField &CriarCampoString(TnClientDataSet &dados, const QString &nome, const TMapCampoISS *map = nullptr);
    static TField &CriarCampoInteiro(TnClientDataSet &dados, const QString &nome, const TMapCampoISS *map = nullptr);
    static TField &CriarCampoValor(TnClientDataSet &dados, const QString &nome, const TMapCampoISS *map = nullptr);
    static TField &CriarCampoData(TnClientDataSet &dados, const QString &nome, const TMapCampoISS *map = nullptr);
    static TField &CriarCampoCombobox(TnClientDataSet &dados, const TMapCampoISS &map);
    /// Its list becomes the consultation "nFisDCCodigoServico" with the field's code and the origin.
    static TField &CriarCampoConsulta(TnClientDataSet &dados, const TMapCampoISS &map, bool criarConsulta = true);
    static TField &CriarCampoConsultaSistema(TnClientDataSet &dados, const TMapCampoISS &map);
    static void PrepararField(TField &campo, const TMapCampoISS &map);
    /// Has the editor of rights list a consultation.
    static void CriarActionFake(const QString &nome, const QString &descricao);

    /// VALOR and DESCRISAO of the choices that hold for the municipality and the origin.
    static std::unique_ptr<TnClientDataSet> PegarValoresConsulta(const TMapCampoISS &map);
    static QString GetFiltroTipoValor(const QString &origem);
    static std::vector<std::pair<QString, QString>> PegarNomesValores(const TMapCampoISS &map);
    /// Fills an empty target.
    static void PrepararValoresConsulta(TnClientDataSet &destino, TnClientDataSet &valores);
    /// The description without its mark.
    static QString CheckDefaulValue(const TMapValorISS &valor);
};

}
