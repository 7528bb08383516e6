#pragma once
#include "nClientDataSet.h"
#include "nDMConexao.h"
#include <QTemporaryDir>
#include <gtest/gtest.h>

/// A test with the whole database to itself: nDMConexao is connected to a fresh copy.
class BancoDeTeste : public ::testing::Test {
protected:
    void SetUp() override;
    void TearDown() override;

    /// One value, read on the test's own connection.
    static Variant Valor(const QString &sql, const VariantList &valores = {});
    static int64_t Executar(const QString &sql, const VariantList &valores = {}) { return nDMConexao.ExecutarSQLDireto(sql, valores); }
    QString Arquivo() const { return pasta.filePath("banco.fdb"); }

private:
    QTemporaryDir pasta;
};
