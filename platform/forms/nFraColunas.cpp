/*
 * Lays out pairs of title and value labels once, and afterwards rewrites only the values. Every
 * kind of change that the dataset reports leads to the same full refresh in Mostrar. The set of
 * fields and their titles stay as they were at construction.
 */
#include "nFraColunas.h"
#include "nEstilo.h"
#include "nLinkCampo.h"
#include <QGridLayout>
#include <QLabel>

namespace {

constexpr int PorLinha = 6;

QLabel *Letreiro(const QString &texto, const QColor &cor, bool negrito)
{
    auto *letreiro = new QLabel(texto);
    // Otherwise a value that looks like markup would be rendered instead of shown as it is.
    letreiro->setTextFormat(Qt::PlainText);
    QPalette tinta = letreiro->palette();
    tinta.setColor(QPalette::WindowText, cor);
    letreiro->setPalette(tinta);
    QFont letra = letreiro->font();
    letra.setBold(negrito);
    letreiro->setFont(letra);
    return letreiro;
}

QStringList Visiveis(const TnClientDataSet &dados)
{
    QStringList nomes;
    for (int i = 0; i < dados.FieldCount(); ++i)
        if (const TField &campo = dados.Fields(i); campo.Visible && campo.Definicao.Visible)
            nomes << campo.FieldName;
    return nomes;
}

// The description is looked up only for a filled field with a lookup dataset: 12 described as
// "Centro" gives "12 - Centro", and without a description just "12".
QString Texto(const TField &campo)
{
    const bool ligado = !campo.IsNull() && !campo.Definicao.LinkLookupDataSetNome.isEmpty();
    const QString descricao = ligado ? TnLinkCampo(campo).Texto() : QString();
    return descricao.isEmpty() ? campo.Text() : campo.Text() + " - " + descricao;
}

}

TnFraColunas::TnFraColunas(const TnControleColuna &colunas, QWidget *pai) : QFrame(pai), dados(*colunas.Dados)
{
    setFrameShape(StyledPanel);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Maximum);
    auto *grade = new QGridLayout(this);
    grade->setHorizontalSpacing(2 * Estilo::Margem);
    grade->setVerticalSpacing(2);
    // The empty column after the last used one takes the spare width, so the pairs stay together
    // at the left.
    grade->setColumnStretch(PorLinha, 1);
    if (!colunas.Titulo.isEmpty())
        grade->addWidget(Letreiro(colunas.Titulo, Estilo::Destaque, true), 0, 0, 1, -1);
    for (const QString &nome : colunas.Campos.isEmpty() ? Visiveis(dados) : colunas.Campos) {
        // Row 0 is kept for the heading and each band of six fields takes two rows: position 7 has
        // its title in row 3, column 1, and its value in row 4.
        const int posicao = int(valores.size()), linha = 1 + posicao / PorLinha * 2, coluna = posicao % PorLinha;
        grade->addWidget(Letreiro(colunas.Colunas.value(posicao, dados[nome].Caption()), Estilo::TextoFraco, false), linha, coluna);
        grade->addWidget(valores.emplace_back(nome, Letreiro({}, Estilo::Texto, true)).second, linha + 1, coluna);
    }
    Mostrar();
    dados.Observar(this);
}

TnFraColunas::~TnFraColunas() { dados.DeixarDeObservar(this); }

void TnFraColunas::Mostrar()
{
    for (const auto &[nome, letreiro] : valores) {
        // A closed dataset or a field that is no longer found empties the label.
        const TField *campo = dados.Active() ? dados.FindField(nome) : nullptr;
        letreiro->setText(campo ? Texto(*campo) : QString());
    }
}
