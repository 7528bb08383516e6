/*
 * Adds GoogleTest and GoogleMock to the common precompiled header, with readable printing of Qt's
 * texts and bytes.
 */
#include "precompiled.h"
#include <gmock/gmock.h>
#include <gtest/gtest.h>

// Failures show texts as texts.
inline void PrintTo(const QString &texto, std::ostream *saida) { *saida << '"' << texto.toStdString() << '"'; }
inline void PrintTo(const QByteArray &bytes, std::ostream *saida) { *saida << '"' << bytes.toStdString() << '"'; }
