#pragma once
#include "nDateTime.h"
#include "nSistemaNFSe.h"
#include <memory>

class TnClientDataSet;

namespace nUtilNFSe_U {

/// What the MGM system wants to know, in a batch of RPS, of an issuer in the Simples Nacional.
struct TnEscritorioSimplesNacionalDados {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    double ReceitaBruta = 0; ///< of the last assessment
    QString Anexo;           ///< "I" to "V", or empty
    TDateTime DataInicioAtividade;
};

/// A generator of batches, in the wider suite, that takes these figures.
class IGerarLoteRpsComDadosSimplesNacional {
public:
    virtual ~IGerarLoteRpsComDadosSimplesNacional() = default;
    virtual void SetDadosSimplesNacional(const TnEscritorioSimplesNacionalDados &dados) = 0;
};

/// Where the figures are read.
class InEscritorioSimplesNacionalRepository {
public:
    virtual ~InEscritorioSimplesNacionalRepository() = default;
    virtual TnSistemaNFSe PegarSistemaNFSeEscritorio(int64_t codigoEscrit) = 0;
    virtual bool EhOptanteSimplesNacional(int64_t codigoEscrit) = 0;
    /// CODIGOEMPRESA, CODIGOESTAB and DATAINICIOATIV of the office's establishment.
    virtual std::unique_ptr<TnClientDataSet> GetDadosEscritorio(int64_t codigoEscrit) = 0;
    /// Today, by the company's fiscal options.
    virtual bool EhOptanteSimplesNacionalNoFiscal(int64_t codigoEmpresa, int64_t codigoEstab) = 0;
    virtual QString GetAnexoUltimaApuracao(int64_t codigoEmpresa, int64_t codigoEstab) = 0;
    /// Of the whole company; 0 before its first assessment.
    virtual double GetReceitaBrutaUltimaApuracao(int64_t codigoEmpresa, int64_t codigoEstab) = 0;
};

class TnEscritorioSimplesNacionalRepository : public InEscritorioSimplesNacionalRepository {
public:
    TnSistemaNFSe PegarSistemaNFSeEscritorio(int64_t codigoEscrit) override;
    bool EhOptanteSimplesNacional(int64_t codigoEscrit) override;
    std::unique_ptr<TnClientDataSet> GetDadosEscritorio(int64_t codigoEscrit) override;
    bool EhOptanteSimplesNacionalNoFiscal(int64_t codigoEmpresa, int64_t codigoEstab) override;
    QString GetAnexoUltimaApuracao(int64_t codigoEmpresa, int64_t codigoEstab) override;
    double GetReceitaBrutaUltimaApuracao(int64_t codigoEmpresa, int64_t codigoEstab) override;
};

/// Gathers an office's figures, from the database unless it is given another repository:
///     TnEscritorioSimplesNacional::New().CodigoEscrit(1).GetValoresSugerirSimplesNacional(dados)
class TnEscritorioSimplesNacional {
public:
    static TnEscritorioSimplesNacional New() { return {}; }
    TnEscritorioSimplesNacional &CodigoEscrit(int64_t codigo);
    TnEscritorioSimplesNacional &Repo(std::shared_ptr<InEscritorioSimplesNacionalRepository> novo);
    /// False, and the figures stay as they are, unless the office's town has that system and the office is in the regime.
    bool GetValoresSugerirSimplesNacional(TnEscritorioSimplesNacionalDados &dados) const;

private:
    int64_t codigoEscrit = 0;
    std::shared_ptr<InEscritorioSimplesNacionalRepository> repo = std::make_shared<TnEscritorioSimplesNacionalRepository>();
};
using InEscritorioSimplesNacional = TnEscritorioSimplesNacional;

}
