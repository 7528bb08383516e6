/*
 * Compares a QString with accented literals, and a null QString with an empty one.
 */
#include <QString>
#include <gtest/gtest.h>

TEST(Literals, EqualTheirOwnText)
{
    const QString texto = "NÃO CONTRIBUINTE DO ICMS";
    EXPECT_TRUE(texto == "NÃO CONTRIBUINTE DO ICMS");
    EXPECT_TRUE(texto < "NÃO CONTRIBUINTE DO IPI" && texto > "NAO" && QString() == "");
}
