#include "nPainelCampos.h"
#include "nEstilo.h"
#include <QLabel>
#include <QPainter>
#include <QResizeEvent>
#include <QTimer>

namespace {

constexpr int MaxColunas = 3, EspacoRotulo = 8, EspacoColuna = 28, EspacoLinha = 6;

/// The heading of a group: its name, and a line to the other end.
class TnSeparador final : public QWidget {
public:
    TnSeparador(const QString &titulo, QWidget *pai) : QWidget(pai), titulo(titulo)
    {
        QFont negrito = font();
        negrito.setBold(true);
        setFont(negrito);
    }

protected:
    void paintEvent(QPaintEvent *) override
    {
        QPainter pintor(this);
        pintor.setPen(Estilo::Destaque);
        pintor.drawText(rect(), Qt::AlignLeft | Qt::AlignBottom, titulo);
        const int base = height() - fontMetrics().height() / 2;
        pintor.setPen(Estilo::Linha);
        pintor.drawLine(fontMetrics().horizontalAdvance(titulo) + 10, base, width(), base);
    }

private:
    const QString titulo;
};

}

TnPainelCampos::TnPainelCampos(TnDMCampos &modulo, QWidget *pai, const QStringList &campos) : QScrollArea(pai), modulo(modulo), conteudo(new QWidget)
{
    setFrameShape(NoFrame);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setFocusPolicy(Qt::NoFocus);
    setWidget(conteudo);
    TnClientDataSet &dados = modulo.Dados();
    QString titulo;
    for (int i = 0; i < dados.FieldCount(); ++i) {
        TField &campo = dados.Fields(i);
        const bool meu = campos.isEmpty() ? !Form().Fixos.contains(campo.FieldName, Qt::CaseInsensitive) : campos.contains(campo.FieldName, Qt::CaseInsensitive);
        if (!campo.Definicao.CaptionSeparador.isEmpty())
            titulo = campo.Definicao.CaptionSeparador;
        if (!meu)
            continue;
        if (!titulo.isEmpty())
            itens.push_back({nullptr, std::exchange(titulo, {})});
        itens.push_back({&campo});
    }
    dados.Observar(this);
    Refazer();
}

TnPainelCampos::~TnPainelCampos()
{
    modulo.Dados().DeixarDeObservar(this);
}

// ---- the fields that are shown

bool TnPainelCampos::Visivel(const TnItem &item) const
{
    return item.Campo && item.Campo->Visible && item.Campo->Definicao.Visible;
}

void TnPainelCampos::ConfigurarRotulo(TnItem &item) const
{
    QString texto = item.Campo->Caption().trimmed();
    if (!texto.isEmpty() && item.Campo->Required)
        texto += QStringLiteral(" *");
    if (item.Rotulo->text() != texto)
        item.Rotulo->setText(texto);
}

void TnPainelCampos::Criar(TnItem &item, QWidget *anterior)
{
    item.Rotulo = new QLabel(conteudo);
    item.Rotulo->setTextFormat(Qt::PlainText);
    item.Controle = new TnFraControle(modulo, *item.Campo, conteudo);
    item.Rotulo->setBuddy(item.Controle);
    item.Controle->AoAvancar = [this](bool paraTras) {
        if (!SelecionarProximoControl(paraTras) && !paraTras && AoTerminar)
            AoTerminar();
    };
    if (anterior)
        QWidget::setTabOrder(anterior, item.Controle);
}

/// Fields that stand beside another one come directly behind it.
void TnPainelCampos::Ordenar()
{
    for (size_t i = 0; i < itens.size(); ++i) {
        if (!itens[i].Campo || itens[i].AoLado)
            continue;
        const QString vizinho = Form().AoLadoDe(itens[i].Campo->FieldName);
        const auto alvo = std::ranges::find_if(itens, [&](const TnItem &item) { return item.Campo && !item.Campo->FieldName.compare(vizinho, Qt::CaseInsensitive); });
        if (vizinho.isEmpty() || alvo == itens.end() || alvo == itens.begin() + ptrdiff_t(i))
            continue;
        itens[i].AoLado = true;
        const auto este = itens.begin() + ptrdiff_t(i);
        if (alvo < este)
            std::rotate(alvo + 1, este, este + 1);
        else {
            std::rotate(este, este + 1, alvo + 1);
            --i;
        }
    }
}

void TnPainelCampos::Refazer()
{
    Ordenar();
    Agendar();
}

void TnPainelCampos::Agendar()
{
    if (std::exchange(agendado, true))
        return;
    QTimer::singleShot(0, this, [this] {
        agendado = false;
        if (isVisible())
            conteudo->resize(viewport()->width(), Arrumar(viewport()->width(), viewport()->height()));
    });
}

void TnPainelCampos::CampoConfigurado(TnClientDataSet &, TField &campo)
{
    for (TnItem &item : itens)
        if (item.Campo == &campo) {
            if (item.Rotulo)
                ConfigurarRotulo(item);
            if (Visivel(item) != (item.Controle && !item.Controle->isHidden()))
                Agendar();
        }
}

// ---- arrangement

int TnPainelCampos::Arrumar(int largura, int altura)
{
    // Whatever is shown for the first time gets its controls here, in the order of the keys.
    QWidget *anterior = nullptr;
    int larguraRotulo = 0;
    for (TnItem &item : itens) {
        const bool visivel = Visivel(item);
        if (visivel && !item.Controle)
            Criar(item, anterior);
        if (!item.Controle)
            continue;
        item.Rotulo->setVisible(visivel);
        item.Controle->setVisible(visivel);
        if (item.Nota && !visivel)
            item.Nota->hide();
        if (!visivel)
            continue;
        anterior = item.Controle;
        ConfigurarRotulo(item);
        if (!item.AoLado)
            larguraRotulo = std::max(larguraRotulo, item.Rotulo->fontMetrics().horizontalAdvance(item.Rotulo->text()));
    }
    larguraRotulo = std::min(larguraRotulo + 2, 190);
    const int linhaSimples = fontMetrics().height() + 12;
    const int colunas = std::clamp((largura + EspacoColuna) / (larguraRotulo + EspacoRotulo + 300 + EspacoColuna), 1, MaxColunas);
    const int larguraColuna = (largura - (colunas - 1) * EspacoColuna) / colunas;

    int y = 0, coluna = 0, alturaLinha = 0, fim = 0; // "fim" is where the last control of the line ends
    const auto novaLinha = [&] {
        if (coluna > 0)
            y += alturaLinha + EspacoLinha;
        coluna = alturaLinha = fim = 0;
    };
    const auto proximos = [&](size_t i) { // how many stand beside this one
        int quantos = 0;
        while (++i < itens.size() && itens[i].AoLado)
            quantos += Visivel(itens[i]);
        return quantos;
    };
    TnItem *ultimo = nullptr;
    for (size_t i = 0; i < itens.size(); ++i) {
        TnItem &item = itens[i];
        if (!item.Campo) {
            bool usado = Form().SeparadorVisivel(item.Titulo);
            for (size_t j = i + 1; usado && !(j < itens.size() && Visivel(itens[j])); ++j)
                usado = j < itens.size() && itens[j].Campo;
            if (usado && !item.Separador)
                item.Separador = new TnSeparador(item.Titulo, conteudo);
            if (item.Separador)
                item.Separador->setVisible(usado);
            if (!usado)
                continue;
            novaLinha();
            const int alturaTitulo = fontMetrics().height() + (y > 0 ? 10 : 2);
            item.Separador->setGeometry(0, y, largura, alturaTitulo);
            y += alturaTitulo + EspacoLinha;
            continue;
        }
        if (!Visivel(item))
            continue;

        const TnFraControle::TnMedida medida = item.Controle->Medida();
        const bool semRotulo = item.Rotulo->text().isEmpty();
        const bool largo = medida.Cresce && medida.Altura > 2 * linhaSimples;
        const int sala = larguraColuna - larguraRotulo - EspacoRotulo;
        int ocupa = largo ? colunas : medida.Largura > sala * 5 / 4 ? 2 : 1;
        ocupa = std::min(ocupa, colunas);
        const int aoLado = proximos(i);
        int x, rotulo = semRotulo ? 0 : larguraRotulo;
        if (item.AoLado && coluna >= colunas) {
            // No column is left on this line: it follows the control before it.
            x = fim + EspacoColuna / 2;
            rotulo = semRotulo ? 0 : item.Rotulo->fontMetrics().horizontalAdvance(item.Rotulo->text()) + 2;
            ocupa = 0;
        } else {
            if (!item.AoLado && (coluna + ocupa > colunas || (aoLado > 0 && coluna > 0 && coluna + 1 + aoLado > colunas)))
                novaLinha();
            x = coluna * (larguraColuna + EspacoColuna);
        }
        if (aoLado > 0)
            ocupa = 1;
        const int inicio = x + rotulo + (semRotulo ? 0 : EspacoRotulo);
        const int limite = std::max(ocupa == 0 || (aoLado > 0 && coluna + 1 + aoLado > colunas) ? largura : (coluna + ocupa) * (larguraColuna + EspacoColuna) - EspacoColuna, inicio + 40);
        const auto nota = Form().Nota(item.Campo->FieldName);
        if (!item.Nota && !nota.Texto.isEmpty()) {
            item.Nota = new QLabel(conteudo);
            item.Nota->setTextFormat(Qt::PlainText);
            QFont negrito = font();
            negrito.setBold(true);
            item.Nota->setFont(negrito);
        }
        int sobra = limite - inicio;
        if (item.Nota) {
            item.Nota->setVisible(!nota.Texto.isEmpty());
            item.Nota->setText(nota.Texto);
            QPalette tinta = palette();
            tinta.setColor(QPalette::WindowText, QColor(nota.Cor & 255, nota.Cor >> 8 & 255, nota.Cor >> 16 & 255));
            item.Nota->setPalette(tinta);
            sobra -= nota.Texto.isEmpty() ? 0 : item.Nota->sizeHint().width() + EspacoRotulo;
        }
        const int larguraControle = medida.Cresce && aoLado == 0 ? sobra : std::min(medida.Largura, sobra);
        const int alturaControle = std::max(medida.Altura, linhaSimples);
        item.Controle->setGeometry(inicio, y, larguraControle, alturaControle);
        item.Rotulo->setGeometry(x, y, rotulo, linhaSimples);
        item.Rotulo->setWordWrap(item.Rotulo->fontMetrics().horizontalAdvance(item.Rotulo->text()) > rotulo);
        fim = inicio + larguraControle;
        if (item.Nota && !nota.Texto.isEmpty()) {
            item.Nota->setGeometry(fim + EspacoRotulo, y, item.Nota->sizeHint().width(), linhaSimples);
            fim += EspacoRotulo + item.Nota->width();
        }
        alturaLinha = std::max(alturaLinha, alturaControle);
        coluna += ocupa;
        ultimo = largo ? &item : nullptr;
    }
    const int total = y + alturaLinha;
    // A long text at the end takes what is left of the form.
    if (ultimo && total < altura) {
        ultimo->Controle->resize(ultimo->Controle->width(), ultimo->Controle->height() + altura - total);
        return altura;
    }
    return total;
}

void TnPainelCampos::resizeEvent(QResizeEvent *evento)
{
    QScrollArea::resizeEvent(evento);
    conteudo->resize(viewport()->width(), Arrumar(viewport()->width(), viewport()->height()));
}

bool TnPainelCampos::event(QEvent *evento)
{
    if (evento->type() == QEvent::Show)
        Agendar();
    return QScrollArea::event(evento);
}

QSize TnPainelCampos::sizeHint() const
{
    const int largura = 900;
    return {largura, const_cast<TnPainelCampos *>(this)->Arrumar(largura, 0)};
}

// ---- focus

TnFraControle *TnPainelCampos::PegarFraControl(const TField &campo) const
{
    const auto item = std::ranges::find(itens, &campo, &TnItem::Campo);
    return item != itens.end() && Visivel(*item) ? item->Controle : nullptr;
}

bool TnPainelCampos::Digitando() const
{
    return std::ranges::any_of(itens, [](const TnItem &item) { return item.Controle && item.Controle->Digitando(); });
}

bool TnPainelCampos::Confirmar()
{
    for (const TnItem &item : itens)
        if (item.Controle && !item.Controle->Confirmar()) {
            Focar(*item.Campo);
            return false;
        }
    return true;
}

void TnPainelCampos::Desistir()
{
    for (const TnItem &item : itens)
        if (item.Controle)
            item.Controle->Desistir();
}

void TnPainelCampos::Focar(const TField &campo)
{
    if (TnFraControle *controle = PegarFraControl(campo)) {
        ensureWidgetVisible(controle);
        controle->setFocus(Qt::OtherFocusReason);
    }
}

bool TnPainelCampos::FocarPrimeiro()
{
    for (const TnItem &item : itens)
        if (Visivel(item) && item.Controle && item.Controle->Editavel() && item.Campo->Definicao.TabStop) {
            Focar(*item.Campo);
            return true;
        }
    return false;
}

bool TnPainelCampos::SelecionarProximoControl(bool paraTras)
{
    const auto atual = std::ranges::find_if(itens, [](const TnItem &item) { return item.Controle && item.Controle->isAncestorOf(item.Controle->window()->focusWidget()); });
    const auto passo = paraTras ? -1 : 1;
    for (ptrdiff_t i = atual - itens.begin() + passo; i >= 0 && i < ptrdiff_t(itens.size()); i += passo) {
        const TnItem &item = itens[size_t(i)];
        if (Visivel(item) && item.Controle && item.Controle->Editavel() && item.Campo->Definicao.TabStop) {
            Focar(*item.Campo);
            return true;
        }
    }
    return false;
}
