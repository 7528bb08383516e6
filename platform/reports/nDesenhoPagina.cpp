/*
 * Paints a page that is already laid out: grey bands first, then pictures, then texts, so that
 * each lies over the one before. The only thing decided here is how far a text shrinks to fit its
 * area. The fonts come from FonteRelatorio, which starts an application without a screen when the
 * program has none.
 */
#include "nDesenhoPagina.h"
#include "nImagem.h"
#include "nExcecoes.h"
#include <QGuiApplication>
#include <QImage>
#include <QPainter>

QFont FonteRelatorio(int tamanho, bool negrito)
{
    if (!QCoreApplication::instance()) {
        // QGuiApplication keeps references to these arguments as long as it lives, so they are
        // static, and the application is never deleted.
        static char nome[] = "relatorios", opcao[] = "-platform", semTela[] = "offscreen", *argumentos[] = {nome, opcao, semTela, nullptr};
        static int quantos = 3;
        static auto *aplicacao = new QGuiApplication(quantos, argumentos);
        Q_UNUSED(aplicacao);
    }
    // An application without fonts already exists, and a second one can't be created beside it.
    if (!qobject_cast<QGuiApplication *>(QCoreApplication::instance()))
        throw Exception("Este programa não pode imprimir.");
    QFont fonte("DejaVu Sans");
    // In pixels, the size is in page units and grows with the painter's scale, not with the
    // device's resolution.
    fonte.setPixelSize(tamanho);
    fonte.setBold(negrito);
    // A text is then as wide as its letters together, on every device.
    fonte.setKerning(false);
    fonte.setHintingPreference(QFont::PreferNoHinting);
    return fonte;
}

void DesenharPagina(QPainter &pintor, const TnPagina &pagina)
{
    pintor.save();
    pintor.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    for (const auto &[area, cinza] : pagina.Faixas)
        pintor.fillRect(area, QColor(cinza, cinza, cinza));
    for (const auto &[area, arquivo] : pagina.Imagens) {
        const QImage imagem = LerImagem(arquivo);
        // A picture of 200 by 100 in an area of 100 by 100 is drawn as 100 by 50, with 25 free
        // above and below.
        QRectF lugar({}, QSizeF(imagem.size()).scaled(area.size(), Qt::KeepAspectRatio));
        lugar.moveCenter(area.center());
        pintor.drawImage(lugar, imagem);
    }
    pintor.setPen(Qt::black);
    // The font now in the painter. It is replaced only when size or weight changes, also after a
    // text that was shrunk.
    std::pair<int, bool> fonte;
    for (const TnPagina::TnTexto &texto : pagina.Textos) {
        const int opcoes = int(texto.Alinhamento) | Qt::TextDontClip | (texto.Ajustar ? Qt::TextWordWrap : 0);
        const auto cabe = [&] {
            const QRectF ocupada = pintor.boundingRect(texto.Area, opcoes, texto.Texto);
            return ocupada.width() <= texto.Area.width() && ocupada.height() <= texto.Area.height();
        };
        // An adjustable text loses one unit at a time until it fits or reaches 6, and is then
        // drawn even if it still exceeds the area. Other texts keep their size.
        for (int tamanho = texto.Tamanho;; --tamanho) {
            if (const std::pair nova(tamanho, texto.Negrito); std::exchange(fonte, nova) != nova)
                pintor.setFont(FonteRelatorio(tamanho, texto.Negrito));
            if (!texto.Ajustar || tamanho <= 6 || cabe())
                break;
        }
        pintor.drawText(texto.Area, opcoes, texto.Texto);
    }
    pintor.restore();
}
