#pragma once
#include <QByteArrayView>

/// The checksum of zip files and Ethernet.
inline uint32_t CRC32(QByteArrayView bytes)
{
    uint32_t soma = UINT32_MAX;
    for (const char byte : bytes) {
        soma ^= uint8_t(byte);
        for (int bit = 0; bit < 8; ++bit)
            soma = soma >> 1 ^ (soma & 1 ? 0xEDB88320 : 0);
    }
    return ~soma;
}
