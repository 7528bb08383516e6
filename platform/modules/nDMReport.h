#pragma once
#include "nDMPowerParamGrid.h"
#include "nFiltroBaixaAutomatica.h"

/// A report that is one statement. Its declaration alone is enough, under a name with "RR" (TnMobRRVistoria.toml):
///
///     Caption     = "Vistorias"
///     CommandText = "select … where CODIGOIMOVEL = :pCodigoImovel"
///     [Fields.pCodigoImovel]      # a parameter; the statement takes it by its name
///     [Grid.DATAVISTORIA]         # properties of a column, where it needs any
///
/// A hidden parameter "pFiltro" is a further condition that the calling code has written.
class TnDMReport : public TnDMPowerParamGrid, public TnFiltrosOcorrenciaKofa {
public:
    void Executar() override;

protected:
    void Iniciar() override;
};

/// How a module's report is printed (TnDM::DoExecuteReport). The report output installs it.
extern void (*ExecutorRelatorio)(TnDM &modulo, const QString &relatorio);
