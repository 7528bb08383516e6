/*
 * Checks how SetMascaraTelefone writes numbers and area codes from loosely typed text, and which
 * digit counts it and ValidaTelefone refuse. The formatter runs twice for each case, the second
 * time on the expected text itself, so that "(47) 3333.4444" has to come back unchanged.
 */
#include "nExcecoes.h"
#include "zIriUtils.h"
#include <gtest/gtest.h>

using namespace zIriTipos;
using namespace zIriUtils;

TEST(Telefone, IsWrittenByItsLength)
{
    const struct {
        TTipoTelefone tipo;
        const char *texto, *escrito;
    } casos[] = {
        {ttNumeroFone, "1200004444", "(12) 0000.4444"},
        {ttNumeroFone, "(47) 99999-4444", "(47) 99999.4444"},
        {ttNumeroFone, "33334444", "3333.4444"},
        {ttNumeroFone, "993334444", "99333.4444"},
        {ttNumeroFone, "554733334444", "55 (47) 3333.4444"},
        {ttNumeroFone, "5547993334444", "55 (47) 99333.4444"},
        {ttNumeroFone, "08000000000", "0800.000.0000"},
        {ttNumeroFone, "047 3333-4444", "(47) 3333.4444"},
        {ttNumeroFone, "047 99333-4444", "(47) 99333.4444"},
        {ttNumeroFone, "+55 (047) 3333-4444", "55 (47) 3333.4444"},
        {ttNumeroFone, "+55 (047) 99333-4444", "55 (47) 99333.4444"},
        {ttNumeroFone, " - ", ""},
        {ttDDD, "47", "(47)"},
        {ttDDD, "012", "(12)"},
        {ttDDD, "5547", "55 (47)"},
    };
    for (const auto &caso : casos) {
        EXPECT_EQ(SetMascaraTelefone(caso.tipo, caso.texto), caso.escrito) << caso.texto;
        EXPECT_EQ(SetMascaraTelefone(caso.tipo, caso.escrito), caso.escrito) << "the written form is a number too";
    }
    // Seven digits are one short of the shortest number in the table, and five are one more than
    // "5547".
    EXPECT_THROW(SetMascaraTelefone(ttNumeroFone, "1234567"), Exception);
    EXPECT_THROW(SetMascaraTelefone(ttDDD, "12345"), Exception);
    // An empty phone is valid, just as " - " is written as "" above.
    EXPECT_TRUE(ValidaTelefone(""));
    EXPECT_FALSE(ValidaTelefone("1234567"));
}
