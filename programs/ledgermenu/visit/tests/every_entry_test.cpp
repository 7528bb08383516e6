#include "nCadastrosDeTeste.h"
#include "nVisitaAoMenu.h"

using LedgerMenuEntries = BancoDeTeste;

TEST_F(LedgerMenuEntries, OpenOnAnEmptyDatabase) { EXPECT_TRUE(VisitarMenu("ledgermenu").contains("Cadastros > Empresas")); }

TEST_F(LedgerMenuEntries, OpenForANewCompany)
{
    CriarEmpresa(1);
    QStringList escolha = {"CodigoEmpresa=1", "CodigoEstab=1"};
    for (const QString modulo : {"Ctb", "Fis", "Ctr"})
        escolha << "DataLcto" + modulo + "_MAIORIGUAL=01/01/2024" << "DataLcto" + modulo + "_MENORIGUAL=31/01/2024";
    EXPECT_TRUE(VisitarMenu("ledgermenu", escolha).contains("Movimentos > Lançamentos Contábeis"));
}
