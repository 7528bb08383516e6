// What the origin key of an automatic entry says.
#include "nCtbDMLctoCtb_U.h"
#include "nUtil.h"

namespace nCtbDMLctoCtb_U {

namespace {

/// Positions count from 1.
int64_t Numero(const QString &chave, qsizetype de, qsizetype tamanho = -1) { return VarToIntDef(chave.mid(de - 1, tamanho).trimmed()); }

// Keys come in two shapes. "IMP10" holds a tax code from position 4 and gives "IPI";
// "ME0000000123" holds a two-letter note type and then a ten-character number, here 123.
QString Fiscal(const QString &chave)
{
    static const QHash<int64_t, QString> impostos = {{1, "ICMS"},
                                                     {2, "ISS"},
                                                     {10, "IPI"},
                                                     {11, "FunRural"},
                                                     {30, "SIMPLES Federal"},
                                                     {31, "Lucro Presumido"},
                                                     {32, "Lucro Real (PIS e COFINS)"},
                                                     {33, "Super SIMPLES"},
                                                     {34, "Lucro Real (IRPJ e CSLL)"},
                                                     {39, "Lucro Presumido PIS/COFINS"},
                                                     {40, "Lucro Presumido IRPJ/CSLL"},
                                                     {99, "Retenção"}};
    static const QHash<QString, QString> notas = {{"ME", "Entrada"}, {"MS", "Saída"}, {"RE", "Entrada Ret."}, {"RS", "Saída Ret."}};
    // Tested first, since a tax key would otherwise be cut as the note type "IM". A code that
    // isn't listed gives an empty text.
    if (chave.startsWith("IMP"))
        return impostos.value(Numero(chave, 4));
    return TemDados("", notas.value(chave.left(2)), QString(" (Nr. Lcto: %1)").arg(Numero(chave, 3, 10)));
}

/// The instalment has three characters in a key of full length, else two.
QString Duplicata(const char *nome, const QString &chave, int de)
{
    // The number fills ten positions from de, so the instalment starts at index de + 9. With de =
    // 11 a full key has 24 characters, and indexes 20 to 22 are the instalment.
    return Format("Dup. %s (%d-%s)", {nome, Numero(chave, de, 10), chave.mid(de + 9, chave.size() == de + 13 ? 3 : 2).trimmed()});
}

QString Tributo(const QString &chave)
{
    static const QHash<QString, QString> esferas = {{"F", "Fed."},      {"E", "Est."}, {"M", "Mun."},
                                                    {"S", "Sindical."}, {"G", "GPS."}, {"FC", "FGTS."}};
    // The letters in front vary in length: "DF123" has two and "CFC..." three. The numbers are
    // therefore found by counting from letras, not from a fixed position.
    const qsizetype letras = std::ranges::find_if_not(chave, [](QChar c) { return c.isLetter(); }) - chave.begin();
    const QString esfera = esferas.value(chave.left(letras).mid(1));
    if (esfera.isEmpty())
        return {};
    // chave[0] exists here, because a sphere is only found when at least two letters lead the key.
    if (chave[0] == 'D')
        return Format("Débito %s (Nr. Lcto %d)", {esfera, Numero(chave, letras + 1)});
    // A credit key holds two numbers: ten characters right after the letters, one position that is
    // skipped, then six more.
    return chave[0] == 'C' ? Format("Crédito %s (Nr. Lcto %d-%d)", {esfera, Numero(chave, letras + 1, 10), Numero(chave, letras + 12, 6)})
                           : QString();
}

QString Empresarial(const QString &chave)
{
    static const QHash<QString, QString> tipos = {
        {"LDS", "Tesouraria Saída"}, {"LDE", "Tesouraria Entrada"},  {"TRF", "Tesouraria Transferência"}, {"ECM", "Compras"},
        {"FVD", "Vendas"},           {"BCP", "Baixas Contas Pagar"}, {"BCR", "Baixas Contas Receber"},    {"ECP", "Contas Pagar"},
        {"ECR", "Contas Receber"}};
    // The type is all that stands between the first and the last underscore: "1_ECP_45" gives
    // "ECP", and 45 is the number. Fewer than two underscores give no text, while a type that
    // isn't listed is shown as "Outros".
    const QString tipo = chave.count('_') < 2 ? QString() : chave.section('_', 1, -2);
    return tipo.isEmpty() ? QString() : Format("%s (%d)", {tipos.value(tipo, "Outros"), Numero(chave.section('_', -1), 1)});
}

}

QString TextoChaveOrigem(const QString &origem, const QString &chave)
{
    // The lambdas capture nothing, so they fit the same plain function pointer as the named
    // readers. The duplicate number starts at position 11 for "CP" and at 7 for "CR".
    static const std::map<QString, QString (*)(const QString &)> textos = {
        {"FI", Fiscal},
        {"CP", [](const QString &chave) { return Duplicata("Paga", chave, 11); }},
        {"CR", [](const QString &chave) { return Duplicata("Recebida", chave, 7); }},
        {"CT", Tributo},
        {"FP",
         [](const QString &chave) { return chave.startsWith("FPA") ? Format("Período Cálculo (%d)", {Numero(chave, 4, 5)}) : QString(); }},
        {"VK", Empresarial}};
    const auto texto = textos.find(origem);
    // The readers never get an empty key, and an origin without a reader gives an empty text.
    return chave.isEmpty() || texto == textos.end() ? QString() : texto->second(chave);
}

}
