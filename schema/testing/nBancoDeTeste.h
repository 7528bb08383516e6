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
    /// They stay open until the test ends; then the modules, the plug-ins and what the test made of Programa() go.
    void AbrirPacotes(const QStringList &pacotes);
    QString Arquivo() const { return pasta.filePath("banco.fdb"); }

    /// Several stations run the statement at once, many times each; the test fails when one of them does.
    /// It can use :ESTACAO and :VEZ, both counted from 1.
    void EmParalelo(int estacoes, int vezes, const QString &sql) const;
    /// A station runs the statement in a transaction and loses its power before the commit.
    void CairNoMeio(const QString &sql) const;

private:
    static QString ModeloDePasta();
    QTemporaryDir pasta{ModeloDePasta()};
    bool comPacotes = false;
};
