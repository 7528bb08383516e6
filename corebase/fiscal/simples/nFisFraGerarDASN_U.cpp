#include "nFisFraGerarDASN_U.h"
#include <QBoxLayout>
#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPainter>
#include <QScrollArea>
#include <QShortcut>
#include <QSplitter>
#include <QTabWidget>

namespace nFisFraGerarDASN_U {
namespace {

constexpr int AlturaAberto = 170, AlturaFechado = 26, AlturaPainel = 110;

/// A row in which a field is filled is one bold band over all columns.
class TnGridComFaixas : public TnDBGrid {
public:
    TnGridComFaixas(const char *nome, const char *entre, const char *complemento) : nome(nome), entre(entre), complemento(complemento) {}

protected:
    void paintEvent(QPaintEvent *evento) override
    {
        TnDBGrid::paintEvent(evento);
        TnClientDataSet *dados = DataSet();
        if (!dados || !dados->Active() || !dados->FindField(nome))
            return;
        QPainter pintor(viewport());
        QFont negrito = font();
        negrito.setBold(true);
        pintor.setFont(negrito);
        for (int linha = std::max(rowAt(0), 0); linha < dados->RecordCount() && rowViewportPosition(linha) < viewport()->height();
             ++linha) {
            QString texto;
            dados->NaPosicao(linha, [&] {
                if (!(*dados)[nome].AsString().isEmpty())
                    texto = (*dados)[nome].AsString() + entre + (*dados)[complemento].AsString();
            });
            if (texto.isEmpty())
                continue;
            const QRect faixa(0, rowViewportPosition(linha), viewport()->width(), rowHeight(linha));
            const bool atual = hasFocus() && linha == currentIndex().row();
            pintor.fillRect(faixa, atual ? palette().highlight() : palette().button());
            pintor.setPen(palette().color(atual ? QPalette::HighlightedText : QPalette::ButtonText));
            pintor.drawText(faixa.adjusted(14, 0, 0, 0), Qt::AlignLeft | Qt::AlignVCenter, texto);
        }
    }

private:
    const char *nome, *entre, *complemento;
};

QWidget *Pilha(const std::vector<QWidget *> &partes, bool noAlto = false)
{
    auto *pilha = new QWidget;
    auto *layout = new QVBoxLayout(pilha);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    for (QWidget *parte : partes)
        layout->addWidget(parte);
    if (noAlto)
        layout->addStretch();
    return pilha;
}

QScrollArea *Rolagem(const std::vector<QWidget *> &partes)
{
    auto *rolagem = new QScrollArea;
    rolagem->setWidgetResizable(true);
    rolagem->setWidget(Pilha(partes, true));
    return rolagem;
}

QWidget *Painel(const QString &titulo, TnDBGrid *&grid, int altura = AlturaPainel)
{
    auto *rotulo = new QLabel("   " + titulo);
    rotulo->setStyleSheet("font-weight: bold; color: navy");
    QWidget *painel = Pilha({rotulo, grid = new TnDBGrid});
    painel->setFixedHeight(altura);
    return painel;
}

}

void TnDBEdit::SetDataField(TnClientDataSet *dataSet, const QString &nome)
{
    if (dados)
        dados->DeixarDeObservar(this);
    campo = nome;
    if ((dados = dataSet))
        dados->Observar(this);
    Mostrar();
}

void TnDBEdit::Mostrar() { setText(dados && dados->Active() ? (*dados)[campo].Text() : QString()); }

TnFisFraGerarDASN::TnFisFraGerarDASN(QWidget *pai) : QWidget(pai), nPageControl(new QTabWidget)
{
    (new QVBoxLayout(this))->addWidget(nPageControl);
    nPageControl->addTab(CriarIdentificacao(), "1. Identificação do Contribuinte");
    nPageControl->addTab(CriarPessoaJuridica(), "2. Informações Pessoa Juridíca");
    nPageControl->addTab(CriarEstabelecimentos(), "3. Informações Econômicas e Fiscais dos Estabelecimentos");
    nPageControl->addTab(CriarResumo(), "4. Resumo da Declaração");
    connect(nPageControl, &QTabWidget::currentChanged, this, [this] {
        ConfigurarGrids();
        ResizeQuadros();
    });
    for (const int passo : {1, -1})
        connect(new QShortcut(QKeySequence(passo > 0 ? "Ctrl+Right" : "Ctrl+Left"), this), &QShortcut::activated, this, [this, passo] {
            nPageControl->setCurrentIndex((nPageControl->currentIndex() + passo + nPageControl->count()) % nPageControl->count());
        });
}

QWidget *TnFisFraGerarDASN::CriarIdentificacao()
{
    auto *pagina = new QWidget;
    auto *layout = new QFormLayout(pagina);
    const std::pair<const char *, TnDBEdit *&> linhas[] = {{"CNPJ Matriz", DBEditCNPJMatriz},
                                                           {"Nome Empresarial", DBEditNomeEmpresarial},
                                                           {"Data de Abertura da Matriz", DBEditDataAbertura},
                                                           {"Período de Apuração", DBEditPeriodoOpcao}};
    for (const auto &[titulo, edit] : linhas) {
        layout->addRow(QString("<b>%1</b>").arg(titulo), edit = new TnDBEdit);
        edit->setFocusPolicy(Qt::NoFocus); // it would take the keys that turn the pages
        if (&edit != &DBEditNomeEmpresarial)
            edit->setMaximumWidth(240);
    }
    return pagina;
}

QGroupBox *TnFisFraGerarDASN::Quadro(const QString &titulo, TnDBGrid *grid)
{
    auto *quadro = new QGroupBox(titulo);
    quadro->setCheckable(true);
    quadro->setStyleSheet("QGroupBox::title { color: navy }");
    quadro->setFixedHeight(AlturaAberto);
    (new QVBoxLayout(quadro))->addWidget(grid);
    connect(quadro, &QGroupBox::toggled, this, [=, this](bool aberto) {
        grid->setVisible(aberto);
        quadro->setFixedHeight(aberto ? AlturaAberto : AlturaFechado);
        ResizeQuadros();
    });
    return quadro;
}

QWidget *TnFisFraGerarDASN::CriarPessoaJuridica()
{
    nJvgGroupBoxQ02 = Quadro("Informações Econômico-Fiscais da Pessoa Jurídica", nDBGridQ02 = new TnDBGrid);
    nJvgGroupBoxQ021 = Quadro("2.1 Receita Proveniente de Exportação por meio de Comercial Exportadora", nDBGridQ021 = new TnDBGrid);
    nJvgGroupBoxQ022 =
        Quadro("2.2 Identificação e Rendimentos dos Sócios", nDBGridQ022 = new TnGridComFaixas("NomeSoc", " - CPF: ", "CPFSoc"));
    return nScrollBoxQ02 = Rolagem({nJvgGroupBoxQ02, nJvgGroupBoxQ021, nJvgGroupBoxQ022});
}

QWidget *TnFisFraGerarDASN::CriarEstabelecimentos()
{
    nScrollBoxQ03 = Rolagem({
        nJvgGroupBoxQ03 = Quadro("Informações Econômicas e Fiscais", nDBGridQ03 = new TnDBGrid),
        nPanelQ0301 = Painel("Total de Entradas Interestaduais por UF", nDBGridQ0301),
        nPanelQ0302 = Painel("Total de Saídas Interestaduais por UF", nDBGridQ0302),
        nPanelQ0303 = Painel("Valor do ISS retido na Fonte no Ano-Calendário, por Município", nDBGridQ0303),
        Painel("Prestação de Serviços de Comunicação", nDBGridQ0306),
        Painel(
            "Informações sobre prestação de serviços de transporte de cargas interestadual e/ou intermunicipal com e sem substituição tributária",
            nDBGridQ0304),
        Painel("Aquisição de mercadorias de produtores rurais não equiparados a comerciantes ou a industrias", nDBGridQ0305),
    });
    return Pilha({Painel("Filiais Presentes na Declaração", nDBGridEstabs), nScrollBoxQ03});
}

QWidget *TnFisFraGerarDASN::CriarResumo()
{
    auto *divisor = new QSplitter(Qt::Vertical);
    divisor->addWidget(nDBGridQ04 = new TnDBGrid);
    divisor->addWidget(nDBGridQ0401 = new TnGridComFaixas("NomeMunic", " - ", "SiglaEstado"));
    divisor->setSizes({120, 400});
    divisor->setStretchFactor(1, 1);
    return divisor;
}

void TnFisFraGerarDASN::Configurar()
{
    ConfigurarGrids();
    ResizeQuadros();
}

void TnFisFraGerarDASN::ConfigurarGrids()
{
    for (TnDBGrid *grid : {nDBGridQ02, nDBGridQ021, nDBGridQ022, nDBGridEstabs, nDBGridQ03, nDBGridQ0301, nDBGridQ0302, nDBGridQ0303,
                           nDBGridQ0304, nDBGridQ0305, nDBGridQ0306, nDBGridQ04, nDBGridQ0401})
        if (grid->DataSet()) {
            grid->PodeOrdenar = false; // rows belong under their headings
            grid->SetAutoSize(true);
            grid->ConfigurarGridFields();
        }
}

void TnFisFraGerarDASN::ResizeQuadros()
{
    ResizeQ02();
    ResizeQ03();
}

void TnFisFraGerarDASN::ResizeQ02()
{
    const int altura = std::max(nScrollBoxQ02->height() - nJvgGroupBoxQ02->height() - 3, 160);
    const bool ambos = nJvgGroupBoxQ021->isChecked() && nJvgGroupBoxQ022->isChecked();
    for (QGroupBox *quadro : {nJvgGroupBoxQ021, nJvgGroupBoxQ022})
        if (quadro->isChecked())
            quadro->setFixedHeight(ambos ? altura / 2 : altura - AlturaFechado);
}

void TnFisFraGerarDASN::ResizeQ03()
{
    const int altura = std::max((nScrollBoxQ03->height() - nJvgGroupBoxQ03->height()) / 3, 80);
    nPanelQ0301->setFixedHeight(altura);
    nPanelQ0302->setFixedHeight(altura);
    nPanelQ0303->setFixedHeight(altura - 3);
}

}
