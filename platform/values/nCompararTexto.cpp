#include <QString>
#include <algorithm>
#include <cstring>

// Qt 6.4 takes the first UTF-8 byte of "Ã" for the letter itself when 16 or more characters follow it, so that
// texto == "NÃO CONTRIBUINTE DO ICMS" is false for that very text. Every comparison with a plain literal ends in this function,
// and this library stands before Qt's in all our programs.
#if QT_VERSION < QT_VERSION_CHECK(6, 5, 0)
int QString::compare_helper(const QChar *data1, qsizetype length1, const char *data2, qsizetype length2, Qt::CaseSensitivity cs) noexcept
{
    if (length2 < 0)
        length2 = data2 ? qsizetype(std::strlen(data2)) : 0;
    const QStringView texto(data1, length1);
    if (std::all_of(data2, data2 + length2, [](char byte) { return uchar(byte) < 0x80; }))
        return texto.compare(QLatin1StringView(data2, length2), cs);
    return texto.compare(QString::fromUtf8(data2, length2), cs);
}
#endif
