#include "zIriUtils.h"
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtil.h"

using namespace zIriTipos;

namespace zIriUtils {

bool ValidaTelefone(const QString &texto)
{
    const qsizetype tamanho = LimparStrToAlphaNumeric(texto).size();
    return tamanho == 0 || (tamanho >= 8 && tamanho <= 13);
}

QString SetMascaraTelefone(TTipoTelefone tipo, const QString &texto)
{
    const QString numero = LimparStrToAlphaNumeric(texto);
    const qsizetype tamanho = numero.size();
    if (tamanho == 0 || numero == "0")
        return {};
    if (tipo == ttDDD ? tamanho < 2 || tamanho > 4 : !ValidaTelefone(numero))
        throw Exception("Número inválido, favor re-digitar.");
    if (tipo == ttDDD)
        return (tamanho == 4 ? numero.left(2) + " (" : "(") + numero.right(2) + u')';
    for (const char *gratuito : {"080", "030", "040"})
        if (numero.startsWith(QString(gratuito)))
            return numero.left(4) + u'.' + numero.mid(4, 3) + u'.' + numero.mid(7, 4);
    // Country, area and number, of which the last part always has four digits.
    const QString pais = tamanho > 11 ? numero.left(2) + u' ' : QString();
    const QString area = tamanho > 9 ? u'(' + numero.mid(tamanho > 11 ? 2 : 0, 2) + ") " : QString();
    const qsizetype inicio = tamanho > 11 ? 4 : tamanho > 9 ? 2 : 0;
    return pais + area + numero.mid(inicio, tamanho - inicio - 4) + u'.' + numero.right(4);
}

void DesabilitaActionCadastrosUnico(TnDMClientDataSet &cadastro)
{
    cadastro.ConfigurarActionForm({nActFInserir, nActFExcluir, nActFPrimeiro, nActFAnterior, nActFProximo, nActFUltimo, nActFConsultar},
                                  false);
}

}
