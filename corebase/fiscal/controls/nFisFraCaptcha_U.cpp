/*
 * Lays out a summary of one fiscal document in a scroll area: a person's box across the top, six
 * captioned boxes beneath it and the key's box below. Two small lambdas make the captions and
 * boxes, and a table drives the middle row. The panel is disabled as a whole, after its colours
 * have been fixed.
 */
#include "nFisFraCaptcha_U.h"
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>

namespace nFisFraCaptcha_U {

TnFisFraCaptcha::TnFisFraCaptcha(QWidget *pai) : QScrollArea(pai), pnlInfoLcto(new QWidget)
{
    auto *grade = new QGridLayout(pnlInfoLcto);
    const auto rotulo = [&](const char *texto, int linha, int coluna) {
        auto *novo = new QLabel(texto);
        QFont negrito = novo->font();
        negrito.setBold(true);
        novo->setFont(negrito);
        grade->addWidget(novo, linha, coluna, coluna == 0 ? Qt::AlignRight : Qt::AlignLeft);
    };
    const auto caixa = [&](int linha, int coluna, int colunas) {
        auto *nova = new QLineEdit;
        nova->setReadOnly(true);
        nova->setFocusPolicy(Qt::NoFocus);
        grade->addWidget(nova, linha, coluna, 1, colunas);
        return nova;
    };
    const struct {
        // A reference to the member pointer, so the loop sets the class's own fields.
        QLineEdit *&Caixa;
        const char *Rotulo;
        int Largura;
    } partes[] = {{nDBEditNumero, "Número", 111},    {nDBEditEspecie, "Espécie", 58},       {nDBEditSerie, "Série", 59},
                  {nDBEditSubSerie, "Subsérie", 60}, {nDBEditDataLcto, "Data Emissão", 85}, {nDBEditValorContabil, "Valor Contábil", 101}};

    rotulo("Pessoa", 0, 0);
    nDBEditPessoa = caixa(0, 1, std::size(partes));
    rotulo("Documento Fiscal", 2, 0);
    for (int coluna = 1; const auto &parte : partes) {
        rotulo(parte.Rotulo, 1, coluna);
        parte.Caixa = caixa(2, coluna, 1);
        parte.Caixa->setAlignment(Qt::AlignRight);
        // Stretch factors are relative: spare width goes 111 to 58 between the first two columns.
        grade->setColumnStretch(coluna++, parte.Largura);
    }
    rotulo("Chave NF/CT Eletrônica", 3, 0);
    nDBEditChaveNFe = caixa(3, 1, std::size(partes));
    grade->setRowStretch(4, 1);

    // Setting a role without a group changes it for the disabled state too, so the text keeps its
    // active colour once the panel is disabled below.
    QPalette legivel = palette();
    for (const QPalette::ColorRole papel : {QPalette::WindowText, QPalette::Text})
        legivel.setColor(papel, legivel.color(QPalette::Active, papel));
    pnlInfoLcto->setPalette(legivel);
    pnlInfoLcto->setEnabled(false);
    setFrameShape(NoFrame);
    setFocusPolicy(Qt::NoFocus);
    setWidgetResizable(true);
    setWidget(pnlInfoLcto);
}

}
