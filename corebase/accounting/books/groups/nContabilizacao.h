#pragma once
#include "nDateTime.h"
#include <QHash>
#include <memory>
#include <vector>

/// The accounting entries of one origin, in memory, before a writer stores them.
namespace nContabilizacao {

/// The share of an entry that goes to one cost centre.
struct TLancamentoGerencialBase {
    virtual ~TLancamentoGerencialBase() = default;

    int64_t ContaCtb = 0;
    int64_t CodigoCentroCusto = 0;
    TDateTime DataLcto;
    int Natureza = 0; ///< 1 debit side, -1 credit side
    double Valor = 0;
    int64_t CodigoServicoEscrit = 0; ///< the service whose apportionment made it; below 1 none

    /// Splits with one key are merged: account, centre, side and date.
    virtual QString GetChaveGerencial() const;
};

/// One entry. An account of 0 means that the entry has none on that side.
class TLancamentoBase {
public:
    virtual ~TLancamentoBase() = default;

    int64_t CodigoEmpresa = 0;
    int64_t ChaveLctoCtb = 0; ///< given by the writer that stores it
    int64_t CodigoEstab = 0;
    TDateTime DataLcto;
    QString OrigemLcto;
    int64_t Lote = 0;
    int64_t ContaCtbCredito = 0, ContaCtbDebito = 0;
    int64_t CodigoHistCtb = 0;
    QString ComplHistCtb;
    double Valor = 0;
    std::vector<std::unique_ptr<TLancamentoGerencialBase>> Gerenciais;

    /// An empty split, with which none is ever merged.
    TLancamentoGerencialBase &AddGerencial();
    /// A copy of the split, or its value on top of an earlier one of the same key that came this way.
    void AddGerencial(const TLancamentoGerencialBase &gerencial);
    bool PartidaSimples() const { return (ContaCtbCredito != 0) != (ContaCtbDebito != 0); }

    /// Only entries with one key are paired. Descendants append their own fields, each behind a ";".
    virtual QString GetChaveLcto() const;
    /// This entry absorbs the other one, and takes over what is related to it.
    virtual void TransferirRelac(TLancamentoBase & /*absorvido*/) {}
    virtual void TransferirGerenciais(TLancamentoBase &absorvido);

private:
    QHash<QString, size_t> indice; ///< positions in Gerenciais, which others may have changed meanwhile
};

/// Makes the entries of a group: TGrupoLancamento grupo(NovoLancamento<TnFprLancamento>);
using TLancamentoClass = std::unique_ptr<TLancamentoBase> (*)();
template <class T> std::unique_ptr<TLancamentoBase> NovoLancamento() { return std::make_unique<T>(); }

class TGrupoLancamento {
public:
    explicit TGrupoLancamento(TLancamentoClass classe = NovoLancamento<TLancamentoBase>) : classe(classe) {}

    int64_t Transacao = 0; ///< for writers that give the whole group one
    std::vector<std::unique_ptr<TLancamentoBase>> Lancamentos;

    /// A new entry of the group's class, at its end.
    template <class T = TLancamentoBase> T &AddLancamento() { return dynamic_cast<T &>(*Lancamentos.emplace_back(classe())); }
    /// Joins each single-sided entry with the first earlier one that has its key, the other side and another account. The
    /// earlier one stays; references to the later one no longer hold.
    void GerarPartidasDobradas();
    /// Debits and credits differ by a cent or more.
    bool PossuiDiferenca() const;

private:
    TLancamentoClass classe;
};

}
