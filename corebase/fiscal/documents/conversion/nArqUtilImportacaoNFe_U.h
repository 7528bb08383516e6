#pragma once
#include "nDateTime.h"
#include "nXMLDocument.h"

namespace nArqUtilImportacaoNFe_U {

/// What importers of NF-e share. A text that can't be read gives 0, or no date.
struct TnArqUtilImportacaoNFe {
    /// The first cStat of the text.
    static int CarregarCodigoNFEStatus(const QString &xml);
    /// As the digital books number it: 0 regular, 2 cancelled, 4 denied, 5 a voided number.
    static int PegarCodigoSituacao(const QString &xml);

    // From the access key, which may be written in groups.
    /// Its IBGE code.
    static int GetEstadoDaChave(QString chave);
    /// The first day of the month of issue.
    static TDateTime CarregarDataCancelamento(QString chave);

    /// "1234.56"
    static double ToValue(QString texto);
    /// In cents.
    static double MontarValor(const QString &texto);
    /// What the tax base leaves of the value; never less than 0.
    static double CalcularIsentaOutra(double valorContabil, double baseCalculo);
    /// "000" leaves nothing.
    static QString TirarZerosEsq(const QString &numero);
    /// Raises for a text that is no XML.
    static TnXMLDocument CriarXMLDocument(const QString &xml) { return TnXMLDocument(xml); }
};

}
