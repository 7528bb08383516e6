/*
 * Finds periods that end before they begin. ValidarPeriodos takes each filled date field as a
 * possible end, InicioDoPeriodo derives the name of its beginning from the pairs, and the first
 * period that is wrong raises EnField on the end field.
 */
#include "nValidarPeriodos.h"
#include "nClientDataSet.h"
#include "nExcecoes.h"

static constexpr std::pair<const char *, const char *> Periodos[] = {{"DataInicial", "DataFinal"},
                                                                     {"DataLctoCtr", "DataFinal"},
                                                                     {"DataInicio", "DataFim"},
                                                                     {"DtInicio", "DtFim"},
                                                                     {"DtVigIni", "DtVigFim"},
                                                                     {"DtVigInicio", "DtVigFinal"},
                                                                     {"DataPrevInicio", "DataPrevFim"},
                                                                     {"PeriodoApuracaoInicial", "PeriodoApuracaoFinal"},
                                                                     {"EscrituracaoIni", "EscrituracaoFim"},
                                                                     {"OpcaoInicio", "OpcaoFim"},
                                                                     {"IniVigencia", "FimVigencia"},
                                                                     {"InicioVigencia", "FinalVigencia"},
                                                                     {"_MaiorIgual", "_MenorIgual"}};

const TField *InicioDoPeriodo(const TField &fim)
{
    // Replaces only the matching part, so "DataFimContrato" looks for "DataInicioContrato". If
    // that field is absent or has another type, the next pair is tried: "DataFinal" looks for
    // "DataInicial" first and then for "DataLctoCtr". Null means that the field ends no known
    // period.
    for (const auto &[comeco, termino] : Periodos)
        if (fim.FieldName.contains(termino, Qt::CaseInsensitive))
            if (const TField *inicio = fim.DataSet().FindField(QString(fim.FieldName).replace(termino, comeco, Qt::CaseInsensitive));
                inicio && inicio->DataType == fim.DataType)
                return inicio;
    return nullptr;
}

void ValidarPeriodos(const TnClientDataSet &dados, bool soMudados)
{
    for (int i = 0; i < dados.FieldCount(); ++i) {
        const TField &fim = dados.Fields(i);
        if ((fim.DataType != ftDate && fim.DataType != ftTimeStamp) || fim.IsNull())
            continue;
        const TField *inicio = InicioDoPeriodo(fim);
        const auto mudou = [](const TField &campo) { return !(campo.OldValue() == campo.AsVariant()); };
        // With soMudados, a period is checked only if either end was changed, so an old one
        // doesn't stop the saving of other fields. A missing beginning or an end of zero passes,
        // and so does a period that begins and ends at the same moment.
        if (inicio && (!soMudados || mudou(*inicio) || mudou(fim)) && !inicio->IsNull() && fim.AsDateTime()
            && fim.AsDateTime() < inicio->AsDateTime())
            throw EnField(fim,
                          fim.ConstraintErrorMessage.isEmpty()
                              ? QString("O período de %1 a %2 termina antes de começar.").arg(inicio->Text(), fim.Text())
                              : fim.ConstraintErrorMessage);
    }
}
