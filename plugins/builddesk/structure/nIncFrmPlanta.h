#pragma once
#include <QColor>
#include <QPoint>
#include <QString>
#include <optional>
#include <vector>

namespace nIncFrmPlanta {

struct TnMarca {
    QPoint Onde; ///< on the picture
    QColor Cor;
    QString Dica;
    bool Escolhida = false;
};

/// Shows a floor plan with its marks. Answers where on it the person clicked, or nothing when he or she only looked.
std::optional<QPoint> MostrarPlanta(const QString &titulo, const QByteArray &foto, const std::vector<TnMarca> &marcas);

}
