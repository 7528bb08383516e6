/*
 * Each field object enters itself in its map when it is constructed, so that binding to a dataset
 * and listing the columns of a select walk the same list, in the order of declaration.
 */
#include "nFieldMapper.h"
#include "nExcecoes.h"

TnCampoMapa::TnCampoMapa(TnMapa &mapa, const char *nome) : nome(nome) { mapa.campos.push_back(this); }

TField &TnCampoMapa::Field() const
{
    if (!campo)
        throw Exception(QString("O campo \"%1\" não existe na consulta.").arg(QString::fromUtf8(nome)));
    return *campo;
}

void TnMapa::Mapear(const TnClientDataSet &dataSet)
{
    for (TnCampoMapa *campo : campos)
        campo->campo = dataSet.FindField(QString::fromUtf8(campo->nome));
}

QString TnMapa::Colunas() const
{
    QStringList nomes;
    for (const TnCampoMapa *campo : campos)
        nomes << QString::fromUtf8(campo->nome);
    return nomes.join(", ");
}
