#pragma once
#include <QFrame>

class QLabel;

namespace nFisFraMsgInfo_U {

/// A blue strip with the sign of information and a text that wraps, for the top of a form.
class TnFisFraMsgInfo : public QFrame {
public:
    explicit TnFisFraMsgInfo(QWidget *pai = nullptr);

    QLabel *const nImage, *const nLabel;

    QString TextoInfo() const;
    void SetTextoInfo(const QString &texto);
    Qt::Alignment TextoAlignment() const; ///< across
    void SetTextoAlignment(Qt::Alignment alinhamento);
    Qt::Alignment TextoLayout() const; ///< up and down
    void SetTextoLayout(Qt::Alignment alinhamento);
    QString TextoFont() const;
    void SetTextoFont(const QString &nome);
    QColor TextoFontColor() const;
    void SetTextoFontColor(const QColor &cor);
    int TextoFontSize() const; ///< in points
    void SetTextoFontSize(int pontos);

    struct TFontStyle {
        bool Bold = false, Italic = false, Underline = false, StrikeOut = false;
    };
    TFontStyle TextoFontStyle() const;
    void SetTextoFontStyle(TFontStyle estilo);

    QSize sizeHint() const override { return {726, 50}; }
};

}
