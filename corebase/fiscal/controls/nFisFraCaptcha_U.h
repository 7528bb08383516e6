#pragma once
#include <QScrollArea>

class QLineEdit;

namespace nFisFraCaptcha_U {

/// Says which fiscal document a form is about. The form fills the boxes; a person can't reach them.
class TnFisFraCaptcha : public QScrollArea {
public:
    explicit TnFisFraCaptcha(QWidget *pai = nullptr);

    QWidget *const pnlInfoLcto;
    QLineEdit *nDBEditPessoa, *nDBEditNumero, *nDBEditEspecie, *nDBEditSerie, *nDBEditSubSerie, *nDBEditDataLcto, *nDBEditValorContabil,
        *nDBEditChaveNFe;
};

}
