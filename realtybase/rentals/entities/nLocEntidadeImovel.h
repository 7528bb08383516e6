#pragma once
#include "nLocEntidadeContrato.h"

namespace nLocEntidadeImovel {

using nLocEntidadeContrato::TContrato;

struct TProprietario : nLocEntidadeContrato::TPessoa {
    explicit TProprietario(int64_t codigo, const QString &nome = {}, double rateio = 0) : TPessoa{codigo, nome}, Rateio(rateio) {}

    double Rateio; ///< per cent of the property
    int64_t CodigoProprietario() const { return CodigoPessoaFin; }
    const QString &NomeProprietario() const { return Nome; }
};

/// A property under administration, with all that its receipts are made from. IImovelRep loads it.
class TImovel : public nLocShare::TIObject {
public:
    explicit TImovel(int64_t codigoImovel) : CodigoImovel(codigoImovel) {}
    TImovel(const TImovel &) = delete;

    int64_t CodigoEscrit = 0;
    const int64_t CodigoImovel;
    std::vector<std::shared_ptr<TContrato>> Contratos;
    bool TodosOsContratos = false;                         ///< to be loaded; else those that run, and the last one that has ended
    std::vector<nLocObjValorImovel::TLctoFixo> LctosFixos; ///< that no receipt has taken yet
    std::vector<nLocObjValorImovel::TLctoProgramado> LctosProgramados;
    std::vector<TProprietario> Proprietarios;
    int Vencimento = 0, Repasse = 0; ///< the month of its dates while it is vacant: a TMesCompetencia

    // Only the yearly declaration fills these.
    QString TipoImovel, EnderecoCompleto, UF, CEP, Municipio;
    int64_t CodigoMunicipio = 0;

    /// The first one that isn't written off or, for a vacant property, one without tenant and addenda whose days are all the 1st.
    /// Once chosen, it stays.
    TContrato &Contrato();
    /// Before it is chosen otherwise: the contract that holds in that month, even if it has been written off since.
    void EscolherContrato(TDateTime mes);
    /// The same for the termination receipt of that day: the contract that ended then, else the one that had begun and wasn't written off
    /// before that month. Nothing when there is none.
    TContrato *EscolherRescindido(TDateTime data);
    /// Nothing has it chosen anew.
    void SetContrato(std::shared_ptr<TContrato> contrato) { ativo = std::move(contrato); }

private:
    std::shared_ptr<TContrato> ativo;
};

}
