#include "nValidarPeriodos.h"
#include "nClientDataSet.h"
#include "nExcecoes.h"

void ValidarPeriodos(const TnClientDataSet &dados, bool soMudados)
{
    for (int i = 0; i < dados.FieldCount(); ++i)
        for (const auto &[comeco, termino] : {std::pair("DataInicial", "DataFinal"),
                                              {"DataInicio", "DataFim"},
                                              {"DtInicio", "DtFim"},
                                              {"DtVigIni", "DtVigFim"},
                                              {"DtVigInicio", "DtVigFinal"},
                                              {"DataPrevInicio", "DataPrevFim"},
                                              {"PeriodoApuracaoInicial", "PeriodoApuracaoFinal"},
                                              {"EscrituracaoIni", "EscrituracaoFim"}}) {
            const TField &inicio = dados.Fields(i);
            if ((inicio.DataType != ftDate && inicio.DataType != ftTimeStamp) || inicio.IsNull()
                || !inicio.FieldName.contains(comeco, Qt::CaseInsensitive))
                continue;
            const TField *fim = dados.FindField(QString(inicio.FieldName).replace(comeco, termino, Qt::CaseInsensitive));
            const auto mudou = [](const TField &campo) { return !(campo.OldValue() == campo.AsVariant()); };
            if (fim && (!soMudados || mudou(inicio) || mudou(*fim)) && !fim->IsNull() && fim->DataType == inicio.DataType
                && fim->AsDateTime() && fim->AsDateTime() < inicio.AsDateTime())
                throw EnField(*fim,
                              fim->ConstraintErrorMessage.isEmpty()
                                  ? QString("O período de %1 a %2 termina antes de começar.").arg(inicio.Text(), fim->Text())
                                  : fim->ConstraintErrorMessage);
        }
}
