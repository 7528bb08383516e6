/*
 * Maps the columns of a dataset to one record layout and lets the file generator pull the rows
 * through two callbacks. The constructor does the setup: it goes to the first row, declares a
 * field for each column and installs the callbacks. One callback fills a line from the current
 * row, the other moves on and tells whether a row follows. Both work on the caller's dataset by
 * reference, so it must outlive the exporter.
 */
#include "nExportFormat_U.h"
#include "nExcecoes.h"

namespace nExportFormat_U {

static void Declarar(TRecord &registro, const TField &campo)
{
    const QString &nome = campo.FieldName;
    switch (campo.DataType) {
    case ftString: registro.CreateFieldToString(nome, campo.Size); break;
    case ftFloat: { // it doesn't know its decimals; its format may
        const qsizetype virgula = campo.DisplayFormat.lastIndexOf('.');
        // Zeros after the last point are counted: "0.000" gives 3 decimals, "0.0##" gives 1, and a
        // format without a point gives 2.
        registro.CreateFieldToNumeric(nome, 18, virgula < 0 ? 2 : int(campo.DisplayFormat.mid(virgula + 1).count('0')));
        break;
    }
    case ftFMTBcd: registro.CreateFieldToNumeric(nome, 18, campo.DecimalCount); break;
    case ftSmallint:
    case ftInteger: registro.CreateFieldToNumeric(nome, campo.Definicao.DisplayWidth > 0 ? campo.Definicao.DisplayWidth : 10); break;
    case ftDate:
    case ftTimeStamp: {
        const QString formato = campo.DisplayFormat.isEmpty() ? "DD/MM/YYYY" : campo.DisplayFormat;
        // The width is the length of the format, so DD/MM/YYYY takes 10.
        registro.CreateFieldToDate(nome, formato, int(formato.size()));
        break;
    }
    case ftBlob: registro.CreateFieldToString(nome, 20); break;
    default: throw Exception("Tipo de dado não configurado no campo " + nome);
    }
}

TnExportFormat::TnExportFormat(TnClientDataSet &_ADataSet, const QString &_APath, const QString &_ANomeArquivo,
                               const QString &_ADelimitador)
    : FGeneratorFile(_APath, _ANomeArquivo, _ADelimitador), FDataSet(_ADataSet)
{
    FDataSet.First();
    TRecord &registro = FGeneratorFile.Records.Add("00");
    registro.Identificadores.clear();
    for (int i = 0; i < FDataSet.FieldCount(); ++i)
        Declarar(registro, FDataSet.Fields(i));
    registro.OnProcessRecord = [this](TFilerFile &, TRecord &linha, bool &gravar) {
        // An empty dataset still has columns but no row to write.
        gravar = !FDataSet.IsEmpty();
        // Columns pair with fields by position, since Declarar adds one field for each column or
        // raises.
        for (int i = 0; i < FDataSet.FieldCount(); ++i)
            linha.Fields(i) = FDataSet.Fields(i).AsVariant();
    };
    registro.OnMoreData = [this](TFilerFile &, TRecord &, bool &mais) {
        FDataSet.Next();
        mais = !FDataSet.Eof();
    };
}

}
