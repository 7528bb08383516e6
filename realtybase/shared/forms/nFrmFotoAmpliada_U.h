#pragma once
#include "nFrmPowerParam.h"

class QLabel;
class QPushButton;
class QTextEdit;

namespace nFrmFotoAmpliada_U {

class TnFrmFotoAmpliada;

/// A process that wants to know its form; it holds until DoFormDestroy.
class IGaleria {
public:
    virtual ~IGaleria() = default;
    virtual void SetFrmFoto(TnFrmFotoAmpliada &frm) = 0;
};

/// One photo of a gallery as large as it goes, with its comment. A process shows it by naming it as its form; it fills in the
/// photo and the rows, and says what the two buttons do.
class TnFrmFotoAmpliada : public TnFrmPowerParam, private TnObservadorDados {
public:
    explicit TnFrmFotoAmpliada(TnDM &modulo);
    ~TnFrmFotoAmpliada() override;

    /// The bytes of a picture file.
    void SetFoto(const QByteArray &arquivo);
    /// The rows whose field COMENTARIO is shown; they must outlive the form. None: no comment.
    void SetDatasource(TnClientDataSet *dados);

    QPushButton *btnAnterior, *btnProxima;

protected:
    bool eventFilter(QObject *objeto, QEvent *evento) override;

private:
    void Arrumar();
    void MostrarFoto();
    void MostrarComentario();
    void DadosMudaram(TnClientDataSet &) override { MostrarComentario(); }
    void RegistroMudou(TnClientDataSet &) override { MostrarComentario(); }
    void CampoMudou(TnClientDataSet &, TField &) override { MostrarComentario(); }

    QWidget *area;
    QLabel *nPanelFoto;
    QTextEdit *nPanelComentario;
    QPixmap foto;
    TnClientDataSet *nDatasource = nullptr;
};

}
