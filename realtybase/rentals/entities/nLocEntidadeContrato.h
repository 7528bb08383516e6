#pragma once
#include "nLocObjValorImovel.h"
#include "nLocShare.h"
#include <memory>

namespace nLocEntidadeContrato {

class TContrato;

struct TPessoa {
    int64_t CodigoPessoaFin = 0;
    QString Nome, InscrFederal;
};

struct TDadosBaixa {
    TDateTime Data; ///< none while the contract runs
    zIriTipos::TDicSimNao Baixado() const { return Data ? zIriTipos::dcSim : zIriTipos::dcNao; }
};

/// A period of a contract with its values (CONTRATOLOCACAO).
struct TAditamento {
    const TContrato *Contrato = nullptr;
    int64_t CodigoContratoLocacao = 0;
    TDateTime DataVigInicial, DataVigFinal;
    double ValorAluguel = 0;
    double ValorBonificacao = 0; ///< taken off for paying on time
    double PercMulta = 0;        ///< for paying late
    double ValorTaxaAdmin = 0;   ///< the office's monthly fee
    double PercTaxaAdmin = 0;    ///< its fee on fixed and programmed entries
    double ValorMultaContratual = 0;
};

class TContrato : public nLocShare::TIObject {
public:
    explicit TContrato(int64_t codigoInquilino, TDadosBaixa dadosBaixa = {}) : CodigoInquilino(codigoInquilino), DadosBaixa(dadosBaixa) {}
    TContrato(const TContrato &) = delete;

    int64_t CodigoEscrit = 0, CodigoContrato = 0;
    int64_t CodigoInquilino;
    QString NomeInquilino;
    TPessoa Inquilino; ///< only the yearly declaration fills it
    TDadosBaixa DadosBaixa;
    std::vector<TAditamento> Aditamentos;
    std::vector<nLocObjValorImovel::TEventoCalculado> EventosCalculados;
    /// The contracts of an office share one.
    std::shared_ptr<nLocObjValorImovel::TEmpresaConfiguracao> ConfiguracaoEventos =
        std::make_shared<nLocObjValorImovel::TEmpresaConfiguracao>();
    bool CalcularIRRF = false;
    int DataVencAluguel = 0, DataVencBonificado = 0, DataVencMulta = 0, DataRepasse = 0; ///< days of the month
    int Vencimento = 0, Repasse = 0;                                                     ///< in which month: a TMesCompetencia
    int Considera = 0;                                                                   ///< how due days count: a TTipoDia
    TDateTime DataInicioContrato, DataFinalContrato;                                     ///< of the last addendum

    /// The caller adds it to Aditamentos.
    TAditamento CriarAditamento() const { return {.Contrato = this}; }
    /// The last addendum that holds for the month; nothing when none does.
    const TAditamento *BuscaAditivo(TDateTime referencia) const;
    /// Whole months count: one that begins on the 10th holds for the 1st.
    static bool ValidaPeriodoLcto(TDateTime referencia, const TAditamento &aditamento);
    /// In memory; IContratoRep::save stores it.
    void BaixarContrato(TDateTime data) { DadosBaixa = {data}; }
    /// Its first and its last day, whatever its receipts make of them.
    std::pair<TDateTime, TDateTime> Vigencia() const;
    /// Whether its ordinary receipts have come to an end: the month of the write-off has the termination receipt.
    bool EncerradoEm(TDateTime mes) const;
};

}
