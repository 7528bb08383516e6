#pragma once
#include <QWidget>

class QFrame;
class QLabel;

namespace nFraNDGrupoSeparador_U {

/// The caption of a group of fields with a line behind it, for forms that place their fields themselves.
class TnFraNDGrupoSeparador : public QWidget {
public:
    /// The width is that of the form's fields; 0 leaves the frame as wide as it comes.
    TnFraNDGrupoSeparador(QWidget *dono, const QString &caption, int largura = 0);

protected:
    void resizeEvent(QResizeEvent *evento) override;

private:
    QLabel *nLabel;
    QFrame *nPanel;
};

}
