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
    /// A company with its head office, establishment 1.
    static void CriarEmpresa(int empresa = 1);
    QString Arquivo() const { return pasta.filePath("banco.fdb"); }

private:
    QTemporaryDir pasta;
};
