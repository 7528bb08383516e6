/*
 * Prepares establishments for two companies and offers helpers that write many rows at once and
 * flatten a query's result into one string, so a test can compare a whole result set in a single
 * assertion.
 */
#pragma once
#include "nCadastrosDeTeste.h"
#include "nEmpresaDeTeste.h"
#include "nServidorDeTeste.h"
#include "nUtilDB.h"

/// Companies 1 and 2, each with establishments 1 and 2.
class ContabilDeTeste : public EmpresaDeTeste {
protected:
    void SetUp() override
    {
        EmpresaDeTeste::SetUp();
        // A row of ESTAB names a company and a municipality, so both are created before the loop.
        CriarMunicipio();
        for (const int empresa : {1, 2})
            for (const int estab : {1, 2})
                IncluirEstab(empresa, estab, "SC", 1);
    }

    static void Incluir(const QString &tabela, const QString &colunas, const std::vector<VariantList> &linhas)
    {
        for (const VariantList &linha : linhas)
            InsertRegistro(tabela, colunas, linha);
    }
    /// "1 31/01/2024;2 -": blanks between the columns, "-" for a missing value.
    static QString Linhas(const QString &sql)
    {
        const auto dados = ExecutarSQL(sql);
        QStringList linhas;
        for (; !dados->Eof(); dados->Next()) {
            QStringList colunas;
            for (int i = 0; i < dados->FieldCount(); ++i)
                colunas << (dados->Fields(i).IsNull() ? "-" : dados->Fields(i).AsString());
            linhas << colunas.join(u' ');
        }
        // A query without rows gives an empty text.
        return linhas.join(u';');
    }
};
