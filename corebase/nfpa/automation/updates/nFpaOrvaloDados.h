#pragma once
#include "nVariant.h"
#include <QJsonObject>

/// A row of the data service. Names ignore letter case; what is missing is null.
class TnLinhaOrvalo {
public:
    explicit TnLinhaOrvalo(QJsonObject linha) : linha(std::move(linha)) {}
    Variant operator[](const QString &nome) const;
    /// Raises where there is none.
    TDateTime Data(const QString &nome) const;

private:
    QJsonObject linha;
};

/// The rows that the service has at a path ("api/v1/…"). Raises when it has no address, fails or answers something else.
std::vector<TnLinhaOrvalo> BaixarDoOrvalo(const QString &caminho);
