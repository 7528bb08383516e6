/*
 * Visits the menu of the program twice, on an empty database and with a new office. Each test
 * looks for one known entry in the result, so a visit that reaches nothing can't pass.
 */
#include "nCadastrosDeTeste.h"
#include "nVisitaAoMenu.h"

namespace {

using RealtyMenuEntries = BancoDeTeste;
// Keyed by menu path, with part of a message as the value.
const QMap<QString, QString> SemConfiguracao = {{"Cadastros > Tabelas > Eventos", "configurar a máscara padrão"},
                                                {"Configurações > Pelvo > Categorias Pelvo", "Informe o endereço do portal"},
                                                {"Ajuda > Suporte Online", "não está configurada"},
                                                {"Ajuda > Projeto", "não está configurada"}};

}

TEST_F(RealtyMenuEntries, OpenOnAnEmptyDatabase)
{
    EXPECT_TRUE(VisitarMenu("realtymenu", {}, SemConfiguracao).contains("Cadastros > Localizações > Bairros"));
}

TEST_F(RealtyMenuEntries, OpenForANewOffice)
{
    // The code must match the one in the selection passed below.
    CriarEscritorio(1, "Aurora");
    EXPECT_TRUE(VisitarMenu("realtymenu", {"CodigoEscrit=1"}, SemConfiguracao).contains("Cadastros > Imóveis > Imóveis"));
}
