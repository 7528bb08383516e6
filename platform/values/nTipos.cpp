/*
 * Translates module numbers to and from their codes and their names for people, all through one
 * table searched from the top. TnPerModulos::Ler uses the same search to collect a list of codes
 * into a set of bits, one for each number.
 */
#include "nTipos.h"
#include "nExcecoes.h"
#include <QStringList>

namespace {

// Each code must begin with the three letters that ModuloDoCodigo skips to find the short form, as
// in npmnLoc and nLoc.
constexpr struct {
    TnPerModulo modulo;
    const char *codigo;
    QStringView nome;
} Modulos[] = {
    {npmnZov, "npmnZov", u"Gerenciador de Empresas"},
    {npmnCtb, "npmnCtb", u"Contabilidade"},
    {npmnFpa, "npmnFpa", u"Folha de Pagamento"},
    {npmnInv, "npmnInv", u"Inventário"},
    {npmnFis, "npmnFis", u"Escrituração Fiscal"},
    {npmnOrg, "npmnOrg", u"Controle Organizacional"},
    {npmnCtr, "npmnCtr", u"Controle de Tributos"},
    {npmnFin, "npmnFin", u"Utilitários Financeiros"},
    {npmnTCE, "npmnTCE", u"TCE"},
    {npmnArq, "npmnArq", u"Arquivos Digitais"},
    {npmnSTT, "npmnSTT", u"STT"},
    {npmnPAT, "npmnPAT", u"Patrimônio"},
    {npmnPro, "npmnPro", u"Protocolo"},
    {npmnKof, "npmnKof", u"Kofa"},
    {npmnMob, "npmnMob", u"Imobiliária"},
    {npmnFpr, "npmnFpr", u"Financeiro"},
    {npmnLoc, "npmnLoc", u"Locação"},
    {npmnVen, "npmnVen", u"Vendas"},
    {npmnInc, "npmnInc", u"Incorporação"},
    {npmnVKD, "npmnVKD", u"Suporte"},
    {npmnCat, "npmnCat", u"Ordens de Serviço"},
};

}

TnPerModulos TnPerModulos::Ler(const QString &codigos)
{
    TnPerModulos resultado;
    // Empty parts are passed over, so a closing semicolon is allowed. An unknown code, or one of
    // blanks only, raises an Exception and no set is returned.
    for (const QString &codigo : codigos.split(u';', Qt::SkipEmptyParts)) {
        // Sets every bit, also those of numbers that have no module, such as 10.
        if (codigo.trimmed() == "*")
            resultado.numeros.set();
        else if (const auto modulo = ModuloDoCodigo(codigo))
            resultado.numeros.set(*modulo);
        else
            throw Exception(QString("O módulo \"%1\" não existe.").arg(codigo));
    }
    return resultado;
}

QString CodigoModulo(TnPerModulo modulo)
{
    for (const auto &item : Modulos)
        if (item.modulo == modulo)
            return QString::fromLatin1(item.codigo);
    return {};
}

std::optional<TnPerModulo> ModuloDoCodigo(const QString &codigo)
{
    const QString procurado = codigo.trimmed();
    // Tested apart, as it doesn't follow the pattern of the codes in the table.
    if (!procurado.compare(u"realtymenu", Qt::CaseInsensitive))
        return npmnMob;
    for (const auto &item : Modulos)
        for (const char *nome : {item.codigo, item.codigo + 3})
            if (!procurado.compare(QString(nome), Qt::CaseInsensitive))
                return item.modulo;
    return {};
}

QString STR_nPerModulo(int modulo)
{
    for (const auto &item : Modulos)
        if (item.modulo == modulo)
            return item.nome.toString();
    // A number outside the table still gets a name: 10 gives "Módulo 10". STR_nPerModuloToEnum
    // doesn't read such a name back.
    return QString("Módulo %1").arg(modulo);
}

std::optional<TnPerModulo> STR_nPerModuloToEnum(const QString &nome)
{
    // Unlike the codes, names must match exactly, with letter case and accents.
    for (const auto &item : Modulos)
        if (nome == item.nome)
            return item.modulo;
    return {};
}
