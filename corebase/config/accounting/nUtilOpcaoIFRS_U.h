#pragma once
#include "nUtilCache_U.h"

namespace nUtilOpcaoIFRS_U {

enum TnModeloAdocao : int { nNenhum = 0, nNormal = 1, nPME = 2, nITG1000 = 3 };

/// Whether a company keeps its books by IFRS, since when, and what it controls with them.
class TnUtilOpcaoIFRS {
public:
    int64_t CodigoEmpresa = 0;

    bool EhOptanteIFRS() { return !Opcao().IsEmpty(); }
    TDateTime DATAOPCAO();
    /// Months of the operating cycle; 99 without IFRS.
    int QTDMESSICLOOPER() { return EhOptanteIFRS() ? int(opcao["QTDMESSICLOOPER"].AsInteger()) : 99; }
    /// Entries are split by activity, from DATAINIATIVIDADE on.
    bool CTRLAATIVIDADE() { return Opcao()["CTRLAATIVIDADE"].AsBoolean(); }
    TDateTime DATAINIATIVIDADE() { return Opcao()["DATAINIATIVIDADE"].AsDateTime(); }
    bool CTRLAATIVBIOLOGICO() { return Opcao()["CTRLAATIVBIOLOGICO"].AsBoolean(); }
    TnModeloAdocao GetMODELOADOCAO(TDateTime dataBase);

    /// The next question reads again.
    void LimparChave();

    bool GetEhOptanteIFRS() { return EhOptanteIFRS(); }
    TDateTime GetDATAOPCAO() { return DATAOPCAO(); }
    int GetQTDMESSICLOOPER() { return QTDMESSICLOOPER(); }
    bool GetCTRLAATIVIDADE() { return CTRLAATIVIDADE(); }
    TDateTime GetDATAINIATIVIDADE() { return DATAINIATIVIDADE(); }
    bool GetCTRLAATIVBIOLOGICO() { return CTRLAATIVBIOLOGICO(); }

private:
    /// The last row: what a company controls may change after it has adopted IFRS.
    const TnClientDataSet &Opcao();

    nUtilCache_U::TnDadosChave<int64_t> opcao{"select * from OPCAOIFRS where CODIGOEMPRESA = :EMPRESA order by DATAOPCAO"};
    nUtilCache_U::TnDadosChave<int64_t> modelos{"select * from OPCAOIFRSMODELO where CODIGOEMPRESA = :EMPRESA order by DATAINICIAL"};
};

TnUtilOpcaoIFRS &ControleOpcaoIFRS();

}
