#pragma once
#include "nDadosPessoaRFB.h"
#include <QJsonArray>
#include <QJsonObject>

/// Members of what a service answers, by a path with "/" between its levels. Numbers and truth values are read as texts.
struct TnUtilJson {
    /// Raises for a text that is no object.
    static QJsonObject LerObjeto(const QString &json);
    /// Empty for one that isn't there.
    static QString GetValorJson(const QJsonObject &objeto, const QString &caminho);
    static QJsonArray GetArrayJson(const QJsonObject &objeto, const QString &caminho);
    /// Raises for one that isn't there.
    static QString ExigirValorJson(const QJsonObject &objeto, const QString &caminho);
};

/// The client of the data service.
struct TnZovGetDadosOrvalo {
    static QString GetJsonPessoa(const QString &cnpj);
};

/// What the answers of the data service mean in our own tables.
struct TnOrvaloUtils {
    /// Its elements, each with "Sucesso" and "Pessoa". Raises for an answer of another form.
    static QJsonArray LerElementos(const QString &json);
    /// Raises when all of them say that they failed.
    static void ExigirEmpresa(const QJsonArray &elementos, const QString &cnpj);
    /// Of those that succeeded; later ones overwrite earlier ones.
    static TnDadosPessoaRFB LerDados(const QJsonArray &elementos);

    /// "206-2 - Sociedade Empresária Limitada"; empty for a code that isn't registered.
    static QString GetNaturezaJuridica(const QString &codigo);
    /// "6201-5/01"; empty for a text that is no activity code.
    static QString FormatarCodigoAtividade(const QString &codigo);
    static QString GetDescricaoAtividadeFederal(const QString &codigo);
    /// The code within its state of the municipality that the IBGE numbers so; 0 when there is none.
    static int64_t GetCodigoMunic(const QString &codigo);
    /// By its description or its abbreviation.
    static bool GetCodigoTipoLograd(const QString &texto, TnLogradouro &tipo);
};
