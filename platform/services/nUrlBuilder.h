#pragma once
#include <QStringList>
#include <QUrl>

/// Addresses below one base, with a query whose names and values are percent-encoded.
class TnUrlBuilder {
public:
    explicit TnUrlBuilder(const QString &base) : base(base) {}

    void AddParam(const QString &nome, const QString &valor)
    {
        params << QString::fromLatin1(QUrl::toPercentEncoding(nome) + '=' + QUrl::toPercentEncoding(valor));
    }
    void ClearParams() { params.clear(); }
    /// Empty without a base.
    QString Build(const QString &caminho) const
    {
        return base.isEmpty() ? QString() : base + '/' + caminho + (params.isEmpty() ? "" : '?' + params.join('&'));
    }

private:
    QString base;
    QStringList params;
};
