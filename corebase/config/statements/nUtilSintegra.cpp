/*
 * Turns dataset rows into lines of fixed width. Each untagged field is formatted by its data type
 * and joined in field order. For a master with details, the detail rows that share its date and
 * text are added right after it, found by a range on the detail's index.
 */
#include "nUtilSintegra.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nUtil.h"
#include <QScopeGuard>

namespace nUtilSintegra {

namespace {

QString FmtCampo(const TField &campo)
{
    // This comes before the choice by type, so a null number or date becomes blanks and not zeros.
    if (campo.IsNull())
        return FmtTexto("", campo.Size);
    switch (campo.DataType) {
    case ftSmallint:
    case ftInteger: return FmtNumero(campo.AsString(), campo.Size);
    case ftFloat:
    case ftFMTBcd: return FmtDecimal(campo.AsFloat(), campo.Size, campo.DecimalCount);
    case ftDate:
    case ftTimeStamp: return campo.AsDateTime() ? FmtData(campo.AsDateTime()) : "00000000";
    default: return FmtTexto(campo.AsString(), campo.Size);
    }
}

void Acrescentar(const TnClientDataSet &dados, QStringList &linhas) { MontarReg(dados, linhas.emplace_back()); }

void AcrescentarDetalhe(const TnClientDataSet &mestre, TnClientDataSet &detalhe, QStringList &linhas)
{
    if (mestre.FieldCount() < 4)
        throw Exception("Um registro do SINTEGRA com detalhes precisa da data e do texto que os ligam no terceiro e no quarto campo.");
    // Tagged fields count in these positions, although they aren't written.
    detalhe.SetRange({mestre.Fields(2).AsDateTime(), mestre.Fields(3).AsString()});
    // The guard lifts the range even when a row raises an exception, so the caller's detail isn't
    // left showing only one master's rows.
    const auto fim = qScopeGuard([&] { detalhe.CancelRange(); });
    for (detalhe.First(); !detalhe.Eof(); detalhe.Next())
        Acrescentar(detalhe, linhas);
}

}

QString FmtTexto(const QString &texto, int largura) { return Trim(texto).leftJustified(largura, ' ', true); }
QString FmtNumero(const QString &texto, int largura) { return Trim(texto).rightJustified(largura, '0', true); }
QString FmtData(TDateTime data) { return FormatDateTime("yyyymmdd", data); }

QString FmtDecimal(double valor, int largura, int decimais)
{
    // 12.346 with two decimals becomes "12,35", then "1235", and at width 6 "001235".
    return FmtNumero(FormatFloat("0." + QString(decimais, '0'), valor).remove(','), largura);
}

void MontarReg(const TnClientDataSet &dados, QString &linha)
{
    linha.clear();
    for (int i = 0; i < dados.FieldCount(); ++i)
        if (dados.Fields(i).Definicao.Tag == 0)
            linha += FmtCampo(dados.Fields(i));
}

void CDStoArquivo(TnClientDataSet &mestre, QStringList &linhas, const std::vector<TnClientDataSet *> &detalhes)
{
    for (mestre.First(); !mestre.Eof(); mestre.Next()) {
        Acrescentar(mestre, linhas);
        for (TnClientDataSet *detalhe : detalhes)
            if (detalhe)
                AcrescentarDetalhe(mestre, *detalhe, linhas);
    }
}

void CDStoArquivo(TnClientDataSet &mestre, QStringList &linhas, TnClientDataSet *detalhe)
{
    CDStoArquivo(mestre, linhas, std::vector{detalhe});
}

}
