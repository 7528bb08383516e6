/*
 * Finds municipalities by a loosely written name and tells where an establishment lies. The name
 * search loads a whole state and compares row by row, because the database can't match names whose
 * accents and hyphens differ. The establishment methods first load its state and municipality code
 * into estab, and the RAIS code is then looked up through municipios.
 */
#include "nUtilMunicipio_U.h"
#include "nUtil.h"
#include <QRegularExpression>

namespace nUtilMunicipio_U {

TnUtilMunicipio &ControleMunicipio() { return TnSingleton<TnUtilMunicipio>::GetInstance(); }

bool TnUtilMunicipio::EncontrarMunicipioSiglaEstadoNomeMunic(const QString &siglaEstado, const QString &nome)
{
    const auto normalizar = [](const QString &texto) { return Trim(LimparAcentuacao(texto)).toUpper(); };
    static const QRegularExpression brancos("[-\\s]+");
    // "São João del-Rei" becomes SAO, JOAO, DEL, REI, joined by a pattern that takes any run of
    // blanks or hyphens. Escaping keeps a dot or parenthesis in a name literal.
    QStringList palavras = normalizar(nome).split(brancos, Qt::SkipEmptyParts);
    for (QString &palavra : palavras)
        palavra = QRegularExpression::escape(palavra);
    const QRegularExpression padrao(QRegularExpression::anchoredPattern(palavras.join(brancos.pattern())));

    // The whole state, even if some of its municipalities came before.
    municipios.Buscar("SIGLAESTADO", {siglaEstado});
    // Sorted by state, the rows of one state are adjacent, so the scan may stop at the first row
    // of another.
    municipios.SetIndexFieldNames("SIGLAESTADO;NOMEMUNIC");
    // A reference, so that the outcome of the scan is also the state that municipios keeps for
    // later reads.
    bool &achou = municipios.Achou;
    for (achou = !palavras.isEmpty() && municipios.Localizar("SIGLAESTADO", {siglaEstado});
         achou && !padrao.match(normalizar(municipios["NOMEMUNIC"].AsString())).hasMatch();
         achou = !municipios.Eof() && municipios["SIGLAESTADO"].AsString() == siglaEstado)
        municipios.Next();
    return achou;
}

int TnUtilMunicipio::EncontrarCodigoMunicipioEmpresaEstab(int64_t codigoEmpresa, int64_t codigoEstab)
{
    estab.Carregar(codigoEmpresa, codigoEstab);
    return estab["CODIGOMUNIC"].AsInteger();
}

QString TnUtilMunicipio::EncontrarSiglaEstadoMunicipio(int64_t codigoEmpresa, int64_t codigoEstab)
{
    estab.Carregar(codigoEmpresa, codigoEstab);
    return estab["SIGLAESTADO"].AsString();
}

int TnUtilMunicipio::EncontrarMunicipioCodigoRaisEstab(int64_t codigoEmpresa, int64_t codigoEstab)
{
    estab.Carregar(codigoEmpresa, codigoEstab);
    // An unknown establishment, an unknown municipality and a missing RAIS code all end in -1.
    const bool achou = !estab.IsEmpty()
        && municipios.Encontrar("SIGLAESTADO;CODIGOMUNIC", {estab["SIGLAESTADO"].AsVariant(), estab["CODIGOMUNIC"].AsVariant()});
    return achou ? int(VarToIntDef(municipios.Valor("CODIGORAIS"), -1)) : -1;
}

void TnUtilMunicipio::Refresh()
{
    municipios.Limpar();
    estab.LimparChave();
}

}
