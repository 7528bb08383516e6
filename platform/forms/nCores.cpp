/*
 * Turns colour numbers into the texts that tables hold and back, by name where one fits and in
 * hexadecimal otherwise, and asks the person for a colour.
 */
#include "nCores.h"
#include <QApplication>
#include <QColorDialog>

static constexpr std::pair<const char *, int> Nomes[] = {
    {"clBlack", 0x000000},  {"clMaroon", 0x000080},  {"clGreen", 0x008000}, {"clOlive", 0x008080},
    {"clNavy", 0x800000},   {"clPurple", 0x800080},  {"clTeal", 0x808000},  {"clGray", 0x808080},
    {"clSilver", 0xC0C0C0}, {"clRed", 0x0000FF},     {"clLime", 0x00FF00},  {"clYellow", 0x00FFFF},
    {"clBlue", 0xFF0000},   {"clFuchsia", 0xFF00FF}, {"clAqua", 0xFFFF00},  {"clWhite", 0xFFFFFF}};

QString ColorToString(int cor)
{
    for (const auto &[nome, valor] : Nomes)
        if (valor == cor)
            return nome;
    // 0xC0DCC0 has no name and becomes "$00C0DCC0", which StringToColor reads back as the same
    // number.
    return "$" + QString::number(cor, 16).toUpper().rightJustified(8, u'0');
}

int StringToColor(const QString &texto)
{
    for (const auto &[nome, valor] : Nomes)
        if (!texto.compare(nome, Qt::CaseInsensitive))
            return valor;
    bool lida = false;
    const int cor = texto.startsWith(u'$') ? texto.mid(1).toInt(&lida, 16) : 0;
    // A failed reading leaves lida false, and numbers beyond three bytes are refused too; both
    // give -1.
    return lida && cor >= 0 && cor <= 0xFFFFFF ? cor : -1;
}

std::function<std::optional<int>(int)> EscolherCor = [](int cor) {
    const QColor nova = QColorDialog::getColor(CorDoNumero(cor), QApplication::activeWindow(), "Cor");
    // Red goes into the lowest byte, the same order that CorDoNumero takes apart. A cancelled
    // dialog gives an invalid colour, and so no value.
    return nova.isValid() ? std::optional(nova.red() | nova.green() << 8 | nova.blue() << 16) : std::nullopt;
};
