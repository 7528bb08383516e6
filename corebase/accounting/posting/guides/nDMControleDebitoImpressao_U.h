#pragma once
#include "nDM.h"

namespace nDMControleDebitoImpressao_U {

/// Records who printed which federal debit, and when. A printing process adds a line for each debit, writes them all at its end,
/// in its own transaction if it has one, and then clears them.
class TnDMControleDebitoImpressao : public TnDM {
public:
    TnClientDataSet cdsImpressao;

    // Of the next line.
    int64_t CodigoEmpresa = 0, ChaveDebitoFed = 0, CodigoUsuarioImpressao = 0;
    TDateTime DataHoraImpressao;

    void InserirNoCdsImpressao() { cdsImpressao.AppendRecord({CodigoEmpresa, ChaveDebitoFed, DataHoraImpressao, CodigoUsuarioImpressao}); }
    void InserirImpressaoNoBanco();
    void LimparCdsImpressao();

    void DataModuleCreate() override;
    static void GerarPrincAction(const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &modulos);
};

/// The module that everybody shares. It needs no plug-in: its class is entered here unless it is there.
TnDMControleDebitoImpressao &CriarControleDebitoImpressao();

}
