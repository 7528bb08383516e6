#include <QApplication>
#include <QDialog>
#include <QLineEdit>
#include <QVBoxLayout>

// Two boxes. Enter in one opens a dialog whose title is its text.
int main(int quantos, char **argumentos)
{
    QApplication programa(quantos, argumentos);
    QWidget janela;
    janela.setWindowTitle("Transmissão");
    auto *caixas = new QVBoxLayout(&janela);
    for (const char *texto : {"", "segunda"}) {
        auto *caixa = new QLineEdit(texto);
        caixas->addWidget(caixa);
        QObject::connect(caixa, &QLineEdit::returnPressed, caixa, [&janela, caixa] {
            auto *dialogo = new QDialog(&janela);
            dialogo->setWindowTitle(caixa->text());
            dialogo->setFixedSize(200, 100);
            dialogo->show();
        });
    }
    janela.show();
    return programa.exec();
}
