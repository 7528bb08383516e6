/*
 * Gives typed access to the fiscal settings of a company, with the company passed to each getter.
 * The getters go through Valor, which loads the company's row into a shared cache and returns one
 * column; small helpers turn that into switches or payment kinds. Asking for one company after
 * another in turn replaces the row each time, so questions about the same company are best kept
 * together.
 */
#pragma once
#include "nAoGravarTabela.h"
#include "nUtilCache_U.h"

namespace nUtilCfgEmpresaFis_U {

/// When the taxes withheld on an exit are settled.
enum TUsaPgtoSaiRetido : int { prCompensacaoNaSaida = 0, prManual = 1, prCompensacaoNaDuplicata = 2 };

/// A company's fiscal settings. The row of the company asked for last is kept; without one, values are 0, false or empty
/// unless a getter says otherwise.
class TnUtilCfgEmpresaFis {
public:
    void LimparChaveConfig() { cfg.LimparChave(); }

    int64_t GetFormaDuplicataParcela(int64_t empresa) { return Valor(empresa, "FORMADUPLICATAPARCELA").AsInteger(); }
    bool GetUtilizaTransfFilial(int64_t empresa) { return Ligado(empresa, "UTILIZATRANSFFILIAL"); }
    bool GetUtilizaCadCIAPPat(int64_t empresa) { return Ligado(empresa, "UTILIZACADCIAPPAT"); }
    bool GetUtilizaEscrituracaoDocumentoExtemporaneo(int64_t empresa) { return Ligado(empresa, "ESCRITDOCEXTEMPORANEO"); }

    // Withheld taxes.
    int64_t GetFormaApuIRPJRetido(int64_t empresa) { return Valor(empresa, "FORMAAPUIRPJRETIDO").AsInteger(); }
    int64_t GetFormaApuPisCofinsCsllRetido(int64_t empresa) { return Valor(empresa, "FORMAAPUPISCOFINSCSLLRETIDO").AsInteger(); }
    int64_t GetFormaApuIRRFRetido(int64_t empresa) { return Valor(empresa, "FORMAAPUIRRFRETIDO").AsInteger(); }
    /// Of IRRF and IRPJ.
    TUsaPgtoSaiRetido GetUsaPgtoSaiRetido(int64_t empresa) { return Pagamento(empresa, "USAPGTOSAIRETIDO"); }
    TUsaPgtoSaiRetido GetUsaPgtoSaiRetPisCofinsCsll(int64_t empresa) { return Pagamento(empresa, "USAPGTOSAIRETPISCOFINSCSLL"); }
    // 1 stands in for a missing value here, whereas the plain getters give 0.
    int64_t GetFormaContabilizacaoRetSai(int64_t empresa) { return VarToIntDef(Valor(empresa, "FORMACONTABILIZACAORETSAI"), 1); }
    int64_t GetFormaContabilizacaoRetEnt(int64_t empresa) { return VarToIntDef(Valor(empresa, "FORMACONTABILIZACAORETENT"), 1); }

    // Health services.
    QString GetCodigoANS(int64_t empresa) { return Valor(empresa, "CODIGOANS").AsString(); }
    QString GetCodigoCNES(int64_t empresa) { return Valor(empresa, "CODIGOCNES").AsString(); }
    bool GetDMED(int64_t empresa) { return Ligado(empresa, "DMED"); }

    // Stock.
    bool GetUsaControleEstoque(int64_t empresa) { return Ligado(empresa, "USACONTROLEESTOQUE"); }
    bool GetUtilizaTipoItemEstab(int64_t empresa) { return Ligado(empresa, "UTILIZATIPOITEMESTAB"); }
    TDateTime GetDataInicialControleEstoque(int64_t empresa) { return Valor(empresa, "DATAINICIALCONTROLEESTOQUE").AsDateTime(); }
    QString GetRegraValorEstoque(int64_t empresa) { return Valor(empresa, "REGRAVALORESTOQUE").AsString(); }
    int64_t GetQtdeCasaDecimal(int64_t empresa) { return Valor(empresa, "QTDECASADECIMAL").AsInteger(); }

private:
    Variant Valor(int64_t empresa, const QString &coluna);
    // Only the stored text "1" means on; an empty value or any other number is off.
    bool Ligado(int64_t empresa, const QString &coluna) { return Valor(empresa, coluna).AsString() == "1"; }
    TUsaPgtoSaiRetido Pagamento(int64_t empresa, const QString &coluna)
    {
        // Without a value the result is prManual, not the enum's zero, which would mean settlement
        // on the exit. A stored number is cast without a range check.
        return TUsaPgtoSaiRetido(VarToIntDef(Valor(empresa, coluna), prManual));
    }

    nUtilCache_U::TnDadosChave<int64_t> cfg{"select * from CFGEMPRESAFIS where CODIGOEMPRESA = :EMPRESA"};
    // Drops the row when the table is written, so that the next getter reads the new settings. It
    // captures this, so the object must stay where it is. Being declared after cfg, it is
    // destroyed first and can't reach a cache that is already gone.
    TnAoGravarTabela aoGravar{{"CFGEMPRESAFIS"}, [this] { LimparChaveConfig(); }};
};

TnUtilCfgEmpresaFis &UtilCfgEmpresaFis();

}
