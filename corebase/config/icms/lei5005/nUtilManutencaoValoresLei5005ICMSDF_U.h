#pragma once
#include "nExcecoes.h"
#include "nLei5005ICMSDFRepository.h"
#include "nUtilICMSDFSEF_U.h"
#include <map>

// The monthly ICMS of the Federal District's Lei 5005, in five parcels. Each is a list of fiscal operations: values taken from
// the month's entries, rates, and what follows from them. A person may type over the first two kinds, and over the bases of
// the credits; such a value is kept until RecalcularSelecionado.
namespace nUtilManutencaoValoresLei5005ICMSDF_U {

/// The lines of a parcel. Only parcel 2 has the last three.
enum TnTipoOperacaoLei50005 : int {
    opleiInvalida = 0,
    opleiValorTotalVTB = 1,
    opleiValorTotalVCv,
    opleiValorTotalBCo,
    opleiFatorVTBVCV,
    opleiValorTotalBCdasEntradas,
    opleiPercentualVINT,
    opleiPercentualVI,
    opleiValorTotalBasedeCalculoVINT,
    opleiAliquotadeCreditoVINT,
    opleiValorCreditoVINT,
    opleiValorTotalBasedeCalculoVI,
    opleiAliquotadeCreditoVI,
    opleiValorCreditoVI,
    opleiCreditosLei5005,
    opleiValorTotalVI,
    opleiAliquotaDebitoVI,
    opleiValorDebitoVI,
    opleiValorTotalVINT,
    opleiAliquotaDebitoVINT,
    opleiValorDebitoVINT,
    opleiDebitosLei5005,
    opleiValorApuracaoDebito,
    opleiValorApuracaoCredito,
    opleiValorTotalVendasInternasBebidas,
    opleiAliquotaDebitoBebidas,
    opleiValorDebitoBebidas,
};
/// Whether a typed value of the line is kept.
bool DeveIgnorarRecalculoOperacao(TnTipoOperacaoLei50005 operacao);

class EnValidacaoParcela : public Exception {
public:
    using Exception::Exception;
};

struct TnLei5005IcmsDFParcelaReq {
    TnLei5005IcmsDFContextoDados Dados;
    std::shared_ptr<InLei5005ICMSDFRepository> Repo;
    std::shared_ptr<TnClientDataSet> CdsTotaisImpostos; ///< the month's GetTotaisST
};

/// Called with true before a row's description is written, and with false afterwards.
using TnHabilitarEdicaoDescricao = std::function<void(bool)>;

class InLei5005IcmsDFParcela {
public:
    virtual ~InLei5005IcmsDFParcela() = default;

    /// Fills the dataset with the stored values or, where there are none, from the month's entries. From now on every post
    /// calculates the parcel again.
    virtual void Abrir(const TnLei5005IcmsDFParcelaReq &req) = 0;
    /// Nothing is stored for the month yet.
    virtual bool Inserindo() const = 0;
    /// Raises EnValidacaoParcela for a value below zero.
    virtual void Validar() = 0;
    /// Doesn't validate.
    void Salvar()
    {
        Gravar();
        Gravada();
    }
    virtual QString GetDescricao() const = 0;
    /// The current row gives up its typed value.
    virtual void RecalcularSelecionado() = 0;

    // The two steps of Salvar, for a transaction around several parcels: the second comes after its commit.
    virtual void Gravar() = 0;
    virtual void Gravada() = 0;
};

/// Works on an open dataset of the caller, which must outlive it, with the fields CODIGOOPERACAOFIS, DESCROPERACAOFIS, VALOR,
/// TIPOOPERACAO, TIPOREG (2 for headings and subtotals, else 1), ORDEM and ALTERADOMANUALMENTE. Headings have no operation.
class TnLei5005IcmsDFParcelaPadrao : public InLei5005IcmsDFParcela {
public:
    TnLei5005IcmsDFParcelaPadrao(const TnLei5005IcmsDFParcelaPadrao &) = delete;
    ~TnLei5005IcmsDFParcelaPadrao() override { DevolverEventos(); }

    void Abrir(const TnLei5005IcmsDFParcelaReq &req) override;
    bool Inserindo() const override { return inserindo; }
    void Validar() override;
    void RecalcularSelecionado() override;
    void Gravar() override;
    void Gravada() override { inserindo = false; }

    QString GetDescricao() const override { return QString("ICMS %1").arg(numero); }
    QString GetClassifOperacaoFis() const { return QString("Lei 5.005 ICMS%1").arg(numero); }
    /// Marks the exits that belong to the parcel.
    QString GetCodObs() const { return QString("5005%1").arg(numero); }
    TnTipoOperacaoLei50005 GetTipoOperacao(int64_t codigoOperacaoFis) const;

protected:
    TnLei5005IcmsDFParcelaPadrao(int numero, TnClientDataSet &cdsParc, TnHabilitarEdicaoDescricao habilitar)
        : numero(numero), cdsParc(cdsParc), habilitarEdicaoDescricao(std::move(habilitar))
    {}

private:
    using TnOperacao = TnTipoOperacaoLei50005;
    bool EhDeBebidas() const { return numero == 2; }
    /// Posts of the action start no calculation, and the current row stays the same.
    void AplicarAcaoCdsParc(const std::function<void()> &acao);
    void CarregarCdsParc();
    void InserirLinha(const TnClientDataSet &guardada);
    void InserirCabecalho(TnOperacao seguinte);
    /// All of them, or that of one operation.
    void CarregarValoresIniciais(TnOperacao somente = opleiInvalida);
    double GetTotalST() const;
    void Calcular();
    double GetValorParc(TnOperacao operacao);
    void SetValorParc(TnOperacao operacao, double valor);
    bool Localizar(TnOperacao operacao);
    void Marcar(bool manual);

    void AssumirEventos();
    void DevolverEventos();
    void DoBeforePost();
    void DoAfterPost();

    const int numero;
    TnClientDataSet &cdsParc;
    const TnHabilitarEdicaoDescricao habilitarEdicaoDescricao;
    TnLei5005IcmsDFParcelaReq req;
    std::map<TnOperacao, TnClientDataSet::TBookmark> linhas;
    TnClientDataSet::Evento beforePostOriginal, afterPostOriginal;
    bool aberta = false, inserindo = true, deveCalcular = true;
};

template <int Numero> class TnLei5005IcmsDFParcela : public TnLei5005IcmsDFParcelaPadrao {
public:
    explicit TnLei5005IcmsDFParcela(TnClientDataSet &cdsParc, TnHabilitarEdicaoDescricao habilitar = {})
        : TnLei5005IcmsDFParcelaPadrao(Numero, cdsParc, std::move(habilitar))
    {}
};
using TnLei5005IcmsDFParcela1 = TnLei5005IcmsDFParcela<1>;
using TnLei5005IcmsDFParcela2 = TnLei5005IcmsDFParcela<2>; ///< that of alcoholic beverages
using TnLei5005IcmsDFParcela3 = TnLei5005IcmsDFParcela<3>;
using TnLei5005IcmsDFParcela4 = TnLei5005IcmsDFParcela<4>;
using TnLei5005IcmsDFParcela5 = TnLei5005IcmsDFParcela<5>;

/// The parcels of a month together. Set its members and add the parcels, then Abrir.
class TnLei5005IcmsDFContexto {
public:
    TnLei5005IcmsDFContextoDados Dados;
    std::shared_ptr<InLei5005ICMSDFRepository> Repo;
    std::shared_ptr<nUtilICMSDFSEF_U::InTotalImpostosRepository> RepoTotalImpostos;
    TnHabilitarEdicaoDescricao OnHabilitarEdicaoDescricao;
    std::vector<std::shared_ptr<InLei5005IcmsDFParcela>> LstParcelas;
    void AddParcela(std::shared_ptr<InLei5005IcmsDFParcela> parcela) { LstParcelas.push_back(std::move(parcela)); }

    void Abrir();
    /// In the parcel at this position of the list.
    void RecalcularSelecionado(int posicao);
    void Validar();
    /// All parcels or none.
    void Salvar();
    bool Inserindo() const;
};

}
