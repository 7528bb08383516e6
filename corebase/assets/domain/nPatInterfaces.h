#pragma once
#include "nExcecoes.h"
#include "nVariant.h"
#include <algorithm>
#include <map>
#include <memory>

/// The vocabulary of fixed assets. An "I…" of an entity is a shared reference to it, which may be empty; lists are values.
/// nPatBem.h brings all entities.
namespace nPatInterfaces {

/// What a save has to do with an entity. Nothing sets it back: an asset is loaded again after it was saved.
enum TnStatus { ntsNaoModificado, ntsNovo, ntsBaixado, ntsAlterado };
enum TnTipoAlocacao { ntaContaContabil, ntaCentroCusto, ntaLocalFisico };

/// TIPODEPRECIACAO
enum TnTipoDepreciacao { ntdFiscal = 1, ntdLinhaReta, ntdSaldoDecrescente, ntdUnidadeProduzida, ntdSaldoCrescente };
/// TIPOCONFIGURACAO. The accounting books are the fiscal one (ntdFiscal) and the corporate one (any other method).
enum TnTipoConfiguracao { ntcfContabil = 1, ntcfValorJusto };
/// Of charges and configurations. Another method goes on with the same book.
constexpr bool MesmoLivro(const auto &um, const auto &outro)
{
    return (um.TipoDepreciacao == ntdFiscal) == (outro.TipoDepreciacao == ntdFiscal) && um.TipoConfiguracao == outro.TipoConfiguracao;
}
/// TIPOENCARGO. The charge of a write-off has the write-off's own TIPOBAIXA.
enum TnTipoEncargo { ntePeriodo = 1, ntePerda, nteVenda, nteTransfSaida, nteTransfEntrada, nteSaldoInicial, nteDevolucao };
/// SITUACAO
enum TnSituacaoBem {
    nsbEmUso = 0,
    nsbPerda = 1,
    nsbVenda = 2,
    nsbDepreciadoFiscal = 4,
    nsbDepreciadoSocietario = 5,
    nsbDepreciadoAmbos = 6,
    nsbDevolucao = 7,
};

/// A list that never shrinks: what is removed stays, marked for the save to delete it.
template <class T> class IList {
public:
    using TItem = std::shared_ptr<T>;

    int Count() const { return int(itens.size()); }
    const TItem &GetItem(int posicao) const { return itens[Posicao(posicao)]; }
    const TItem &Last() const { return GetItem(Count() - 1); }
    auto begin() const { return itens.begin(); }
    auto end() const { return itens.end(); }

    void Add(TItem item) { itens.push_back(std::move(item)); }
    void Remove(const TItem &item) { GetItem(int(std::ranges::find(itens, item) - itens.begin()))->Status = ntsBaixado; }
    void SetItem(int posicao, TItem item) { (itens[Posicao(posicao)] = std::move(item))->Status = ntsAlterado; }

protected:
    size_t Posicao(int posicao) const
    {
        if (posicao < 0 || posicao >= Count())
            throw Exception(QString("A lista não tem a posição %1.").arg(posicao));
        return size_t(posicao);
    }
    std::vector<TItem> itens;
};

/// The entity is there and isn't marked as removed.
template <class T> bool Vigente(const std::shared_ptr<T> &entidade) { return entidade && entidade->Status != ntsBaixado; }

struct TBem;
struct TAlocacao;
struct TEncargo;
class TConfiguracao;
using IBem = std::shared_ptr<TBem>;
using IAlocacao = std::shared_ptr<TAlocacao>;
using IEncargo = std::shared_ptr<TEncargo>;
using IConfiguracao = std::shared_ptr<TConfiguracao>;

// ---- movements

/// Ties the rows of one write-off or transfer together.
struct TControleOperacao {
    int64_t CodigoControleOperacao = 0;
    TDateTime DataOperacao;
};
using IControleOperacao = std::shared_ptr<TControleOperacao>;

struct TBaixa {
    int64_t IDBaixa = 0, IDAlocacao = 0;
    TDateTime Data;
    int64_t Quantidade = 0;
    double Valor = 0;
    int64_t Tipo = 0; ///< ntePerda, nteVenda or nteDevolucao
    QString Sumaria;
    int64_t CodigoControle = 0;
    TnStatus Status = ntsNaoModificado;
};
using IBaixa = std::shared_ptr<TBaixa>;

/// The request of a write-off.
struct TBaixaInfo {
    TDateTime Data;
    int64_t Quantidade = 0;
    double Valor = 0;
    int64_t TipoBaixa = 0;
    int64_t Baixa = 0; ///< 1: all of it, whatever quantity and value say
    QString Sumaria;
    IControleOperacao ControleOperacao;
};
using IBaixaInfo = std::shared_ptr<TBaixaInfo>;

struct TTransferencia {
    int64_t CodigoEmpresa = 0, IDTransferencia = 0, IDAlocacao = 0;
    int64_t CodigoAlocacaoTransf = 0, CodigoCentroCusto = 0, CodigoLocalFisico = 0; ///< the destination
    TDateTime Data;
    int64_t Quantidade = 0;
    double Valor = 0;
    int64_t CodigoControle = 0;
    TnStatus Status = ntsNaoModificado;
};
using ITransferencia = std::shared_ptr<TTransferencia>;

/// The request of a transfer.
struct TTransferenciaInfo {
    TDateTime Data;
    int64_t Codigoempresa = 0, CodigoEstab = 0;
    int64_t ContaCtb = 0, CentroCusto = 0, LcoalFisico = 0; ///< 0 keeps the present one
    bool RelacionarDoc = false;
    IControleOperacao ControleOperacao;
};
using ITransferenciaInfo = std::shared_ptr<TTransferenciaInfo>;

// ---- PIS/COFINS credits

/// How an asset gives credits; all zeros for one that has no such configuration.
struct TDacon {
    int64_t CodigoEmpresa = 0, CodigoBem = 0;
    QString DescrisaoBem;
    TDateTime DataAquisicao;
    int64_t TipoDaconCredito = 0;
    TDateTime DataInicial, DataFinal;
    double ValorBem = 0, BaseCalculo = 0;
    int64_t OrigemBem = 0; ///< 1: imported
    int64_t CDSituaTributPIS = 0, CDSituaTributCOFINS = 0, NumeroBem = 0, Adicao = 0, TipoApuracao = 0;

    bool SegueDepreciacao() const { return TipoDaconCredito == 6 || TipoDaconCredito == 7; }
};
using IDACON = std::shared_ptr<TDacon>;

/// The instalment of one month and establishment.
struct TDaconCredito {
    IDACON Dacon;
    int64_t CodigoEstab = 0, ContaCtb = 0;
    TDateTime DataInicial, DataFinal;
    double QuotaMensal = 0;
    int64_t Parcela = 0;
    double AliquotaPis = 0, AliquotaCofins = 0; ///< fractions where it was computed, per cent where it was listed
    double CreditoPis = 0, CreditoCofins = 0, ValorApropriado = 0;
    int64_t CDSituaTributPIS = 0, CDSituaTributCOFINS = 0, QuantidadeParcelas = 0;
};
using IDACONCredito = std::shared_ptr<TDaconCredito>;

// ---- generators change an asset in memory; the caller saves it

struct IGeradorEncargo {
    virtual ~IGeradorEncargo() = default;
    /// From the month of the date on. The charges of those months were cleared before.
    virtual void RegerarEncargos(const IBem &bem, TDateTime dataInicial) = 0;
};

struct IGeradorBaixa {
    virtual ~IGeradorBaixa() = default;
    virtual void EfetuarBaixa(const IBem &bem, const IBaixaInfo &info) = 0;
    virtual void CancelarBaixa(const IBem &bem, const IControleOperacao &controle) = 0;
};

struct IGeradorTransferencia {
    virtual ~IGeradorTransferencia() = default;
    virtual void EFetuarTranferencia(const IBem &bem, const ITransferenciaInfo &info) = 0;
    virtual void CancelarTransferencia(const IBem &bem, const IControleOperacao &controle) = 0;
};

struct IGeradorReavaliacao {
    virtual ~IGeradorReavaliacao() = default;
    virtual void EfetuarReavaliacao(const IBem &bem, TDateTime data, double valor) = 0;
    virtual void CancelarReavaliacao(const IBem &bem, TDateTime data) = 0;
};

// ---- auditors

/// A row that doesn't hold together with the others.
struct IItemAuditoria {
    virtual ~IItemAuditoria() = default;
    virtual QString DescrisaoDataModule() const = 0;
    virtual QString DescrisaoAuditoria() const = 0;
    virtual bool FoiResolvida() const = 0;
    virtual std::map<QString, Variant> ChavePrimariaAuditoria() const = 0;
    /// Opens the registry where it can be mended.
    virtual void OpenDataModule() const = 0;
};

struct IAuditor {
    virtual ~IAuditor() = default;
    virtual QString DescrisaoAuditor() const = 0;
    virtual std::vector<std::shared_ptr<IItemAuditoria>> ExecutarAuditoria() = 0;
    virtual bool FoiResolvida(const IItemAuditoria &item) const = 0;
};

}
