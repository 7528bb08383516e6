/*
 * Turns the named escapes of Latin-1 characters into the characters themselves and passes the
 * result on to be written as XML.
 */
#include "nArqConvHtmlToXmlConversor_U.h"
#include "nKofUtils.h"

namespace nArqConvHtmlToXmlConversor_U {

/// The names of the characters from 160 to 255.
constexpr char Latin1[] =
    "nbsp iexcl cent pound curren yen brvbar sect uml copy ordf laquo not shy reg macr deg plusmn sup2 sup3 acute micro para "
    "middot cedil sup1 ordm raquo frac14 frac12 frac34 iquest Agrave Aacute Acirc Atilde Auml Aring AElig Ccedil Egrave "
    "Eacute Ecirc Euml Igrave Iacute Icirc Iuml ETH Ntilde Ograve Oacute Ocirc Otilde Ouml times Oslash Ugrave Uacute Ucirc "
    "Uuml Yacute THORN szlig agrave aacute acirc atilde auml aring aelig ccedil egrave eacute ecirc euml igrave iacute icirc "
    "iuml eth ntilde ograve oacute ocirc otilde ouml divide oslash ugrave uacute ucirc uuml yacute thorn yuml";

QString TJvStrToHtml::HtmlToText(QString html)
{
    static const QStringList nomes = QString(Latin1).split(' ');
    // A name's place in the list gives its character: "nbsp", the first, is 160 and "yuml", the
    // last, 255. Letter case counts, as Agrave and agrave are different characters.
    for (int i = 0; i < nomes.size(); ++i)
        html.replace('&' + nomes[i] + ';', QChar(160 + i));
    return TnKofUtils::ConverterTextoParaXML(html);
}

}
