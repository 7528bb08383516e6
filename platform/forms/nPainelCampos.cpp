#include "nPainelCampos.h"
#include "nCampoNaTela.h"
#include "nCores.h"
#include "nEstilo.h"
#include <QLabel>
#include <QPainter>
#include <QResizeEvent>
#include <QTimer>

namespace {

constexpr int MaxColunas = 3, MaxRotulo = 190, EspacoRotulo = 8, EspacoColuna = 28, EspacoLinha = 6;

/// What stands between a field's control and the one that it is joined to; empty for most.
QString Sinal(const TField &campo) { return campo.Definicao.Styles.section("junto=", 1); }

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

TnPainelCampos::TnPainelCampos(TnDMCampos &modulo, QWidget *pai, const QStringList &campos)
    : QScrollArea(pai), modulo(modulo), conteudo(new QWidget)
{
    setFrameShape(NoFrame);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setFocusPolicy(Qt::NoFocus);
    setWidget(conteudo);
    TnClientDataSet &dados = modulo.Dados();
    QString titulo;
    for (int i = 0; i < dados.FieldCount(); ++i) {
        TField &campo = dados.Fields(i);
        const bool meu = campos.isEmpty() ? !Form().Fixos.contains(campo.FieldName, Qt::CaseInsensitive)
                                          : campos.contains(campo.FieldName, Qt::CaseInsensitive);
        if (!campo.Definicao.CaptionSeparador.isEmpty())
            titulo = campo.Definicao.CaptionSeparador;
        if (!meu || campo.Descreve) // a field says itself what its code means
            continue;
        if (!titulo.isEmpty())
            itens.push_back({nullptr, std::exchange(titulo, {})});
        itens.push_back({&campo});
    }
    dados.Observar(this);
    Ordenar();
    CriarControles();
    Agendar();
}

TnPainelCampos::~TnPainelCampos() { modulo.Dados().DeixarDeObservar(this); }

// ---- the fields that are shown

bool TnPainelCampos::Visivel(const TnItem &item) const { return item.Campo && item.Campo->Visible && item.Campo->Definicao.Visible; }

bool TnPainelCampos::EhParada(const TnItem &item) const
{
    return Visivel(item) && item.Controle && item.Controle->Editavel() && item.Campo->Definicao.TabStop;
}

/// A picture takes no typing: Enter stops at it only where there has to be one, and Tab leads there.
static bool SemDigitacao(const TField &campo) { return campo.DataType == ftBlob && !campo.Required; }

void TnPainelCampos::ConfigurarRotulo(TnItem &item) const
{
    QString texto = item.Campo->Caption().trimmed();
    if (!texto.isEmpty() && item.Campo->Required)
        texto += "\u00a0*"; // never alone on a second line
    if (!Sinal(*item.Campo).isEmpty())
        texto = Sinal(*item.Campo);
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
    if (anterior) // behind a widget that only passes the focus on, Qt would move nothing
        QWidget::setTabOrder(anterior->focusProxy(), item.Controle->focusProxy());
}

/// Fields that stand beside another one come directly behind it.
void TnPainelCampos::Ordenar()
{
    for (size_t i = 0; i < itens.size(); ++i) {
        if (!itens[i].Campo || itens[i].AoLado)
            continue;
        const QString vizinho = Form().AoLadoDe(itens[i].Campo->FieldName);
        const auto alvo = std::ranges::find_if(
            itens, [&](const TnItem &item) { return item.Campo && !item.Campo->FieldName.compare(vizinho, Qt::CaseInsensitive); });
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
            const QString rotulo = item.Rotulo ? item.Rotulo->text() : QString();
            if (item.Rotulo)
                ConfigurarRotulo(item);
            if (Visivel(item) != (item.Controle && !item.Controle->isHidden()) || (item.Rotulo && item.Rotulo->text() != rotulo))
                Agendar(); // the mark of a field that is needed now would be cut off
        }
}

// ---- arrangement

/// Places one control after the other, from the left to the right and down.
class TnPainelCampos::TnArranjo {
public:
    TnArranjo(int largura, int larguraRotulo, int alturaLinha, int campos)
        : largura(largura), larguraRotulo(larguraRotulo), alturaSimples(alturaLinha)
    {
        colunas = std::clamp((largura + EspacoColuna) / (larguraRotulo + EspacoRotulo + 300 + EspacoColuna), 1, MaxColunas);
        if (campos <= 6) // a few fields are read from the top down
            colunas = 1;
        passo = std::min(largura + EspacoColuna, colunas == 1 ? 900 : INT_MAX) / colunas;
    }

    void Titulo(QWidget &separador)
    {
        NovaLinha();
        const int altura = separador.fontMetrics().height() + (y > 0 ? 10 : 2);
        separador.setGeometry(0, y, largura, altura);
        y += altura + EspacoLinha;
    }

    /// "vizinhos" are the controls that come beside this one.
    void Campo(TnItem &item, int vizinhos)
    {
        const TnFraControle::TnMedida medida = item.Controle->Medida();
        const bool varias = medida.Cresce && medida.Altura > 2 * alturaSimples;
        const int textoRotulo =
            item.Rotulo->text().isEmpty() ? 0 : item.Rotulo->fontMetrics().horizontalAdvance(item.Rotulo->text()) + 2 + EspacoRotulo;
        const int sala = passo - EspacoColuna - larguraRotulo - EspacoRotulo;
        // A box may be a bit narrower than its text, a list may not: what is wider takes two columns, a text of several lines all of them.
        const int cabe = medida.Altura > alturaSimples ? sala : sala * 5 / 4;
        int ocupa = vizinhos > 0 ? 1 : varias ? colunas : std::min(medida.Largura > cabe ? 2 : 1, colunas);
        int x, rotulo;
        if (item.AoLado && fim > 0 && !Sinal(*item.Campo).isEmpty()) {
            x = fim + EspacoRotulo;
            rotulo = textoRotulo;
            ocupa = std::max(std::min((x + rotulo + medida.Largura) / passo + 1, colunas) - coluna, 0);
        } else if (item.AoLado && coluna >= colunas && fim + EspacoVizinho + textoRotulo + std::min(medida.Largura, 120) <= largura) {
            // No column is left, but there is room behind the control before.
            x = fim + EspacoVizinho;
            rotulo = textoRotulo;
            ocupa = colunas - coluna;
        } else {
            const bool juntos = !item.AoLado && vizinhos > 0 && coluna + 1 + vizinhos > colunas;
            if (coluna + ocupa > colunas || (juntos && coluna > 0))
                NovaLinha();
            x = coluna * passo;
            rotulo = textoRotulo ? larguraRotulo + EspacoRotulo : 0;
        }
        const int inicio = x + rotulo;
        int sobra = (ocupa > 0 ? (coluna + ocupa) * passo - EspacoColuna : largura) - inicio;
        const int livre = sobra;
        const int nota = item.Nota && !item.Nota->isHidden() ? LarguraDaNota(*item.Nota) : 0;
        const bool abaixo = nota > 0 && livre - nota - EspacoRotulo < std::min(medida.Largura, MinComNota);
        if (nota > 0 && !abaixo)
            sobra -= nota + EspacoRotulo;
        const int larguraControle = medida.Cresce && vizinhos == 0 ? sobra : std::min(medida.Largura, sobra);
        item.Rotulo->setWordWrap(textoRotulo > rotulo);
        const int larguraDele = std::max(rotulo - EspacoRotulo, 0);
        const int alturaDele = std::max(item.Rotulo->wordWrap() ? item.Rotulo->heightForWidth(larguraDele) : 0, alturaSimples);
        const int altura = std::max(medida.Altura, alturaSimples);
        item.Controle->setGeometry(inicio, y, larguraControle, altura);
        item.Rotulo->setGeometry(x, y, larguraDele, alturaDele);
        fim = inicio + larguraControle;
        int alturaNota = 0;
        if (abaixo) {
            item.Nota->setWordWrap(true);
            alturaNota = item.Nota->heightForWidth(livre) + EspacoNota;
            item.Nota->setGeometry(inicio, y + altura + EspacoNota, livre, alturaNota - EspacoNota);
            fim = inicio + livre;
        } else if (nota > 0) {
            item.Nota->setGeometry(fim + EspacoRotulo, y, nota, alturaSimples);
            fim += EspacoRotulo + nota;
        }
        alturaLinha = std::max({alturaLinha, altura + alturaNota, alturaDele});
        coluna += ocupa;
        ultimo = varias && !abaixo ? item.Controle : nullptr;
    }

    /// A long text at the end takes what is left of the form.
    int Terminar(int altura)
    {
        const int total = y + alturaLinha;
        if (!ultimo || total >= altura)
            return total;
        ultimo->resize(ultimo->width(), ultimo->height() + altura - total);
        return altura;
    }

private:
    static constexpr int EspacoVizinho = 14, EspacoNota = 2;
    static constexpr int MinComNota = 200; ///< a note that would leave its control less goes below it

    /// On one line.
    static int LarguraDaNota(QLabel &nota)
    {
        nota.setWordWrap(false);
        return nota.sizeHint().width();
    }

    void NovaLinha()
    {
        if (coluna > 0)
            y += alturaLinha + EspacoLinha;
        coluna = alturaLinha = fim = 0;
    }

    const int largura, larguraRotulo, alturaSimples;
    int colunas, passo; ///< from the left of one column to the next
    int y = 0, coluna = 0, alturaLinha = 0;
    int fim = 0; ///< of the last control on the line
    QWidget *ultimo = nullptr;
};

void TnPainelCampos::MostrarNota(TnItem &item) const
{
    const TnFormulario::TnNota nota = Form().Nota(item.Campo->FieldName);
    if (!item.Nota && nota.Texto.isEmpty())
        return;
    if (!item.Nota) {
        item.Nota = new QLabel(conteudo);
        item.Nota->setTextFormat(Qt::PlainText);
        QFont negrito = font();
        negrito.setBold(true);
        item.Nota->setFont(negrito);
    }
    QPalette tinta = palette();
    tinta.setColor(QPalette::WindowText, CorDoNumero(nota.Cor));
    item.Nota->setPalette(tinta);
    item.Nota->setText(nota.Texto);
    item.Nota->setVisible(!nota.Texto.isEmpty() && Visivel(item));
}

/// What is shown for the first time gets its controls here, in the order of the keys.
void TnPainelCampos::CriarControles()
{
    QWidget *anterior = nullptr;
    for (TnItem &item : itens)
        if (Visivel(item)) {
            if (!item.Controle)
                Criar(item, anterior);
            anterior = item.Controle;
        }
}

int TnPainelCampos::Arrumar(int largura, int altura)
{
    CriarControles();
    int larguraRotulo = 0;
    for (TnItem &item : itens) {
        if (!item.Controle)
            continue;
        const bool visivel = Visivel(item);
        item.Rotulo->setVisible(visivel);
        item.Controle->setVisible(visivel);
        MostrarNota(item);
        if (!visivel)
            continue;
        ConfigurarRotulo(item);
        if (!item.AoLado)
            larguraRotulo = std::max(larguraRotulo, item.Rotulo->fontMetrics().horizontalAdvance(item.Rotulo->text()) + 2);
    }

    TnArranjo arranjo(largura, std::min(larguraRotulo, MaxRotulo), fontMetrics().height() + 12,
                      int(std::ranges::count_if(itens, [this](const TnItem &item) { return Visivel(item); })));
    for (size_t i = 0; i < itens.size(); ++i) {
        TnItem &item = itens[i];
        // The fields up to the next heading, or those that stand beside this one.
        const auto seguintes = [&](bool titulo) {
            int quantos = 0;
            for (size_t j = i + 1; j < itens.size() && (titulo ? itens[j].Campo != nullptr : itens[j].AoLado); ++j)
                quantos += Visivel(itens[j]);
            return quantos;
        };
        if (Visivel(item)) {
            arranjo.Campo(item, seguintes(false));
        } else if (!item.Campo) {
            const bool usado = Form().SeparadorVisivel(item.Titulo) && seguintes(true) > 0;
            if (usado && !item.Separador)
                item.Separador = new TnSeparador(item.Titulo, conteudo);
            if (item.Separador)
                item.Separador->setVisible(usado);
            if (usado)
                arranjo.Titulo(*item.Separador);
        }
    }
    return arranjo.Terminar(altura);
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
    constexpr int Largura = 900;
    return {Largura, AlturaPara(Largura)};
}

int TnPainelCampos::AlturaPara(int largura) const
{
    auto *painel = const_cast<TnPainelCampos *>(this);
    const int altura = painel->Arrumar(largura, 0);
    if (isVisible()) // measuring has moved the controls
        painel->Arrumar(viewport()->width(), viewport()->height());
    return altura;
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
        if (item.Controle && !item.Controle->ConfirmarESair()) {
            Focar(*item.Campo);
            return false;
        }
    return true;
}

void TnPainelCampos::MostrarRecusado()
{
    const auto recusado = std::ranges::find_if(itens, [](const TnItem &item) { return item.Controle && item.Controle->Recusado(); });
    if (recusado == itens.end())
        return;
    Focar(*recusado->Campo);
    QTimer::singleShot(0, recusado->Controle, &TnFraControle::RepetirErro); // the fields find their places first
}

void TnPainelCampos::Desistir()
{
    for (const TnItem &item : itens)
        if (item.Controle)
            item.Controle->Desistir();
}

void TnPainelCampos::Focar(const TField &campo)
{
    // Behind another tab: the person has gone on, and types there. What is new there only waits to be shown.
    for (const QWidget *parte = this; parte && !parte->isWindow(); parte = parte->parentWidget())
        if (parte->isHidden() && parte->testAttribute(Qt::WA_WState_ExplicitShowHide))
            return;
    if (TnFraControle *controle = PegarFraControl(campo)) {
        ensureWidgetVisible(controle);
        controle->setFocus(Qt::OtherFocusReason);
        if (!controle->Digitando())
            controle->SelecionarConteudo(); // it may have had the focus, or get it only when a message is closed
    }
}

bool TnPainelCampos::FocarPrimeiro()
{
    if (std::ranges::none_of(itens, [](const TnItem &item) { return item.Controle != nullptr; }))
        sizeHint(); // before the form is shown: the controls are made when their room is asked for
    const TField *primeiro = nullptr;
    for (const TnItem &item : itens)
        if (EhParada(item)) {
            const bool dado = CodigoDado(*item.Campo) || SemDigitacao(*item.Campo);
            if (!primeiro || !dado)
                primeiro = item.Campo;
            if (!dado)
                break;
        }
    if (primeiro)
        Focar(*primeiro);
    return primeiro;
}

bool TnPainelCampos::SelecionarProximoControl(bool paraTras)
{
    const auto atual = std::ranges::find_if(
        itens, [](const TnItem &item) { return item.Controle && item.Controle->isAncestorOf(item.Controle->window()->focusWidget()); });
    const auto passo = paraTras ? -1 : 1;
    for (ptrdiff_t i = atual - itens.begin() + passo; i >= 0 && i < ptrdiff_t(itens.size()); i += passo) {
        const TnItem &item = itens[size_t(i)];
        if (EhParada(item) && !SemDigitacao(*item.Campo)) {
            Focar(*item.Campo);
            return true;
        }
    }
    return false;
}
