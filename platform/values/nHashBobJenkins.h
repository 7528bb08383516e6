/*
 * Folds the bytes, twelve at a time, into three 32-bit words that start from the length and the
 * seed.
 */
#pragma once
#include <QByteArrayView>
#include <array>
#include <bit>
#include <cstdint>

/// The lookup3 hash of some bytes, read as little-endian words. It tells keys apart and secures nothing.
inline uint32_t HashBobJenkins(QByteArrayView bytes, uint32_t inicial = 0)
{
    std::array<uint32_t, 3> v;
    v.fill(0xdeadbeef + uint32_t(bytes.size()) + inicial);
    if (bytes.isEmpty())
        return v[2];
    for (;; bytes = bytes.sliced(12)) {
        // Places that a short last block leaves open count as zero; the length in the start value
        // still tells "a" from "a" with a zero byte behind it.
        for (qsizetype i = 0; i < 12 && i < bytes.size(); ++i)
            v[size_t(i / 4)] += uint32_t(uint8_t(bytes[i])) << (i % 4 * 8);
        // A last block of exactly twelve bytes leaves here as well, so 24 bytes pass the block mix
        // once.
        if (bytes.size() <= 12)
            break;
        for (size_t i = 0; const int giro : {4, 6, 8, 16, 19, 4}) {
            uint32_t &a = v[i % 3], &b = v[(i + 1) % 3], &c = v[(i + 2) % 3];
            a = (a - c) ^ std::rotl(c, giro);
            c += b;
            ++i;
        }
    }
    for (size_t i = 2; const int giro : {14, 11, 25, 16, 4, 14, 24}) {
        const uint32_t anterior = v[(i + 2) % 3];
        v[i % 3] = (v[i % 3] ^ anterior) - std::rotl(anterior, giro);
        ++i;
    }
    return v[2];
}
