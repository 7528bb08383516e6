#pragma once
#include <QString>

namespace nFpaClasses_U {

/// A field of the file in which a payroll goes to somebody else's accounting.
struct TConfigCampoLayoutContabil {
    uint8_t Registro = 0;
    int Seq = 0; ///< within the record
    QString Nome;
    int TipoCampo = 0, Tamanho = 0, QtdCasaDecimal = 0, Alignment = 0, OperacaoLayoutPerso = 0;
    QString SimboloDecimal, PreencherCampo, FormatData, SimboloSeparadorData, IndentificadorTexto, InformacaoFixo, CaracterIndicativoNull,
        SimboloPreFixoParaValorCredito, Mascara;
};

}
