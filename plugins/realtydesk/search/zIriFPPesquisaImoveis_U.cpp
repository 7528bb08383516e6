// The form of the property search, whose grid has a card in the place of each row.
#include "nDBGrid.h"
#include "nEstilo.h"
#include "nFrmOferecido.h"
#include "nFrmPowerParam.h"
#include "nImagem.h"
#include "zIriDPPesquisaImoveis_U.h"
#include <QEvent>
#include <QHeaderView>
#include <QPainter>
#include <QStyledItemDelegate>
#include <QTabWidget>

using zIriDPPesquisaImoveis_U::TnMobDPPesquisaImoveis;

namespace {

// LarguraFoto is part of the first column, not a column of its own: paint() and RepartirLarguras()
// both count on that.
constexpr int LarguraFoto = 160, LarguraValor = 120, Folga = 6, LinhasCartao = 7;

/// The photo at the left; beside it the columns on one line, and the description below all of them.
class TnCartao : public QStyledItemDelegate {
public:
    explicit TnCartao(TnDBGrid &grid) : QStyledItemDelegate(&grid), grid(grid) {}

    void paint(QPainter *pintor, const QStyleOptionViewItem &opcao, const QModelIndex &celula) const override
    {
        // The whole card in viewport coordinates, across all columns; the header's offset moves it
        // along when the grid is scrolled sideways.
        const QRect cartao(-grid.horizontalHeader()->offset(), opcao.rect.top(), grid.horizontalHeader()->length(), opcao.rect.height());
        const QRect foto(cartao.left() + Folga, cartao.top() + Folga, LarguraFoto - Folga, cartao.height() - 2 * Folga);
        const QRect textos = cartao.adjusted(LarguraFoto + Folga, Folga, -Folga, -Folga);
        // Each column has its own title line, cut to the text area. In the first column,
        // unscrolled, this moves the start from 6 to 166, clear of the photo.
        const QRect titulo = opcao.rect.adjusted(Folga, 0, -Folga, 0) & textos;
        const bool atual = celula.row() == grid.currentIndex().row();

        pintor->save();
        pintor->setClipRect(opcao.rect); // each cell paints its own piece of the card
        pintor->fillRect(opcao.rect, atual ? Estilo::LinhaAtual : celula.row() % 2 ? Estilo::Faixa : Estilo::Papel);
        pintor->setPen(Estilo::Texto);
        TnClientDataSet &dados = *grid.DataSet();
        // The row being painted is often not the current record, so its fields are read inside
        // this call.
        dados.NaPosicao(celula.row(), [&] {
            // Spares reading the image again for cells that the photo doesn't reach.
            if (foto.intersects(opcao.rect))
                DesenharFoto(*pintor, foto, dados["Foto"].AsBytes());
            pintor->drawText(textos.adjusted(0, opcao.fontMetrics.height() + Folga, 0, 0), Qt::TextWordWrap, dados["Descricao"].AsString());
        });
        QFont negrito = opcao.font;
        negrito.setBold(true);
        pintor->setFont(negrito);
        const int lado = grid.model()->headerData(celula.column(), Qt::Horizontal, Qt::TextAlignmentRole).value<Qt::Alignment>()
            & Qt::AlignHorizontal_Mask;
        pintor->drawText(titulo, lado | Qt::TextSingleLine,
                         pintor->fontMetrics().elidedText(celula.data().toString(), Qt::ElideRight, titulo.width()));
        pintor->restore();
    }

private:
    static void DesenharFoto(QPainter &pintor, const QRect &lugar, const QByteArray &arquivo)
    {
        const QImage foto = LerImagem(arquivo);
        if (foto.isNull())
            return;
        // Fits the photo into the place without distortion: 600 x 300 in a place of 154 x 118
        // becomes 154 x 77, centred. An unreadable image has already left the place blank.
        QRect onde({}, foto.size().scaled(lugar.size(), Qt::KeepAspectRatio));
        onde.moveCenter(lugar.center());
        pintor.setRenderHint(QPainter::SmoothPixmapTransform);
        pintor.drawImage(onde, foto);
    }

    TnDBGrid &grid;
};

class TnMobFPPesquisaImoveis : public TnFrmPowerParam {
public:
    explicit TnMobFPPesquisaImoveis(TnDM &modulo)
        : TnFrmPowerParam(modulo), pesquisa(static_cast<TnMobDPPesquisaImoveis &>(modulo)), grid(*Grid(pesquisa.nDBGrid))
    {
        grid.SetDataSet(&pesquisa.nCds); // without a name: the widths follow the window, and aren't kept
        grid.setItemDelegate(new TnCartao(grid));
        // With a font height of 16 a card is 7 * 16 + 3 * 6 = 130 high.
        grid.verticalHeader()->setDefaultSectionSize(LinhasCartao * fontMetrics().height() + 3 * Folga);
        grid.setVerticalScrollMode(QAbstractItemView::ScrollPerPixel);
        grid.viewport()->installEventFilter(this);
        // Queued, so the widths are set after the other handlers of the reset have run.
        connect(grid.model(), &QAbstractItemModel::modelReset, this, [this] { RepartirLarguras(); }, Qt::QueuedConnection);
        // Page 0 holds the criteria; the ones after it count as cards.
        connect(findChild<QTabWidget *>(), &QTabWidget::currentChanged, this, [this](int aba) { pesquisa.SetNosCartoes(aba > 0); });
    }
    // The base class destroys the pages after this class is gone; a page change or resize during
    // that would otherwise still reach the code here.
    ~TnMobFPPesquisaImoveis() override
    {
        findChild<QTabWidget *>()->disconnect(this);
        grid.viewport()->removeEventFilter(this);
    }

protected:
    bool eventFilter(QObject *objeto, QEvent *evento) override
    {
        if (evento->type() == QEvent::Resize)
            RepartirLarguras();
        return TnFrmPowerParam::eventFilter(objeto, evento);
    }

private:
    /// Of what photo and values leave, the title has half; development and place a quarter each.
    void RepartirLarguras()
    {
        // A viewport of 1100 with 5 columns leaves 1100 - 160 - 2 * 120 = 700, so quarto is 175
        // and the widths are 510, 175, 175, 120 and 120. In a narrow window the floor of 400 keeps
        // quarto at 100, and the grid grows wider than its viewport.
        constexpr int Textos = 3;
        const int colunas = grid.model()->columnCount();
        const int quarto = std::max(grid.viewport()->width() - LarguraFoto - (colunas - Textos) * LarguraValor, 400) / 4;
        for (int coluna = 0; coluna < colunas; ++coluna)
            grid.setColumnWidth(coluna, coluna == 0 ? LarguraFoto + 2 * quarto : coluna < Textos ? quarto : LarguraValor);
    }

    TnMobDPPesquisaImoveis &pesquisa;
    TnDBGrid &grid;
};

const TnFrmOferecido<TnMobFPPesquisaImoveis> oferta("TnMobFPPesquisaImoveis");

}
