#pragma once
#include "nClientDataSet.h"

namespace nFpaDPListarFpaTotal_U {

/// What the payroll totals leave for the listing. Details show the rows of their master's current row; the three lists of people
/// have no master, and whoever walks them narrows them to a break: cdsQuebraFunc.SetRange({id}).
class TnFpaResultadosTotais {
public:
    /// The tree of breaks. The company is its root, IDQuebra 1.
    TnClientDataSet cdsQuebra;
    /// Of a break with all below it.
    TnClientDataSet cdsCETotal, cdsProvTotal, cdsDescTotal, cdsTipoContrato, cdsSituacao;
    /// Of the break itself.
    TnClientDataSet cdsDebitoGPS, cdsDebitoSindical;

    /// Contracts in their breaks, with their events (CE) and tax rows (IC) there.
    TnClientDataSet cdsQuebraFunc, cdsFunc, cdsCE, cdsProv, cdsDesc, cdsIC, cdsCESituacao, cdsPensaoJudicial, cdsPlanoSaude;
    TnClientDataSet cdsResc, cdsProv13, cdsAfast, cdsPeriodoAquis, cdsProvFer, cdsReciboFerias;
    TnClientDataSet cdsQuebraTerc, cdsTerc, cdsTercPgto, cdsTercPgtoServ, cdsTercPgtoTotal;
    TnClientDataSet cdsQuebraOutEmp, cdsOutEmp, cdsOutEmpPgto, cdsOutEmpPgtoTotal;
    TnClientDataSet cdsFunc13TercForaMes12, cdsRateio;
    /// Values of rules: under the IDQuebraFunc of a contract, or the negative IDQuebra of a break.
    TnClientDataSet cdsTotalRegra;

    /// Further cursors over cdsQuebra and cdsCE.
    TnClientDataSet cdsQuebraNivelCodigo, FCDSCloneQuebraPai, FCDSCloneQuebra, cdsCEClone;

    /// Makes them, or empties them.
    void CriarDataSet();
    static void cdsCEValorGetText(TField &campo, QString &texto, bool display);

protected:
    /// While rows are added every dataset shows all of its own, in the order of its key.
    void SoltarDetalhes();
    /// The orders are 1 by code, 2 by name, 3 by time-clock number or kind of event.
    void LigarDetalhes(int64_t ordemFunc, int64_t ordemEvento);

    /// The break, then each one above it.
    std::vector<int64_t> AteARaiz(int64_t quebra);
    /// In the order of their descriptions.
    std::vector<int64_t> Filhas(int64_t quebra);

    /// Puts back, when it goes, the rows that were current, the ends that were reached and the ranges of the lists of people.
    class TnPosicoes {
    public:
        explicit TnPosicoes(TnFpaResultadosTotais &resultados);
        ~TnPosicoes();
        TnPosicoes(const TnPosicoes &) = delete;

    private:
        struct TnPosicao {
            TnClientDataSet *Dados;
            TnClientDataSet::TBookmark Linha;
            bool Bof, Eof;
            VariantList De, Ate; ///< empty where a master gives the range
        };
        std::vector<TnPosicao> posicoes;
    };

private:
    TnClientDataSet porID, porPai; // the listing moves the public ones
};

}
