#pragma once
#include "nDateTime.h"
#include <QStringList>

namespace nFpaUtilPeriodoCalculoAlertaExclusaoEventoRemuneracao_U {

/// Before the pay of a month is deleted: asks whether to go on when eSocial has, or is about to get, events about it.
class TnFpaUtilPeriodoCalculoAlertaExclusaoEventoRemuneracao {
public:
    int64_t CodigoEmpresa = 0;
    TDateTime CompetenciaExclusao;
    int64_t CodigoTipoCalculo = 0; ///< the 13th salary has remuneration events of its own

    void ExecutarVerificacao();
    bool AbortadoPeloUsuario = false;

private:
    QStringList CarregarCursorTransacoes() const;
    void QuestionarUsuario(QStringList eventos);
};

}
