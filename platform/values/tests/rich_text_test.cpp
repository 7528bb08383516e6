/*
 * Checks the conversion of RTF to plain text, in which control words and hidden groups vanish,
 * escapes become characters, and text that is not RTF comes back unchanged.
 */
#include "nRTF.h"
#include <gtest/gtest.h>

TEST(RichText, GivesItsPlainText)
{
    const struct {
        const char *rico, *simples;
    } casos[] = {
        {R"({\rtf1\ansi{\fonttbl{\f0 Arial;}}{\*\generator X;}\viewkind4\uc1\pard\f0\fs20 <a b="1">\par)"
         "\r\n"
         R"(S\'e3o \b Jo\u227?o\b0\par})",
         "<a b=\"1\">\nSão João\n"},
        {R"({\rtf1 \{x\} c:\\y\tab\'93z\'94})", "{x} c:\\y\t“z”"},
        {R"({\rtf1 a\)", "a\\"},
        {"<xsl:stylesheet/>", "<xsl:stylesheet/>"},
        {"", ""},
    };
    for (const auto &caso : casos)
        EXPECT_EQ(RTFToTXT(caso.rico), QString(caso.simples));
}
