/*
 * Visits the ledgermenu entries through VisitarMenu, first with nothing chosen and then with a new
 * company and periods chosen, and checks that a known entry is in the result, so a visit that
 * reached nothing fails.
 */
#include "nCadastrosDeTeste.h"
#include "nVisitaAoMenu.h"

namespace {

using LedgerMenuEntries = BancoDeTeste;
// Keyed by full menu path, with part of a message as value; both visits share it.
const QMap<QString, QString> SemConfiguracao = {{"Configurações > Pelvo > Categorias Pelvo", "Informe o endereço do portal"},
                                                {"Ajuda > Suporte Online", "não está configurada"},
                                                {"Ajuda > Projeto", "não está configurada"}};

}

TEST_F(LedgerMenuEntries, OpenOnAnEmptyDatabase)
{
    EXPECT_TRUE(VisitarMenu("ledgermenu", {}, SemConfiguracao).contains("Cadastros > Empresas"));
}

TEST_F(LedgerMenuEntries, OpenForANewCompany)
{
    CriarEmpresa(1);
    QStringList escolha = {"CodigoEmpresa=1", "CodigoEstab=1"};
    for (const QString modulo : {"Ctb", "Fis", "Ctr"})
        escolha << "DataLcto" + modulo + "_MAIORIGUAL=01/01/2024" << "DataLcto" + modulo + "_MENORIGUAL=31/01/2024";
    EXPECT_TRUE(VisitarMenu("ledgermenu", escolha, SemConfiguracao).contains("Movimentos > Lançamentos Contábeis"));
}
