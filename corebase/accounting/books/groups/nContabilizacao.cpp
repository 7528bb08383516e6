/*
 * Joins one-sided entries into double ones and adds up the shares that belong to them.
 * GerarPartidasDobradas walks the group in order and lets each simple entry wait under its key and
 * side until one from the other side comes. The one that waited survives: it takes over the
 * account, the Gerenciais and the relations, and the newcomer is removed. PossuiDiferenca then
 * tells whether the group's debits and credits still differ.
 */
#include "nContabilizacao.h"
#include "nUtil.h"
#include <unordered_map>

namespace nContabilizacao {

namespace {

int64_t ContaDe(const TLancamentoBase &simples) { return simples.ContaCtbDebito != 0 ? simples.ContaCtbDebito : simples.ContaCtbCredito; }

/// Entries of one key and side that wait for a partner, the oldest first.
class TnEspera {
public:
    // Points to the entry, which the group owns. An entry that waits is never the one removed, so
    // the pointer holds throughout the pairing.
    void Add(TLancamentoBase &lancamento) { fila.push_back(&lancamento); }

    /// Takes the first that is on another account.
    TLancamentoBase *Tirar(int64_t conta)
    {
        // Those passed over are older than the rest of the queue, so they are tried first. With
        // 11, 11 and 41 waiting, Tirar(11) passes over two and gives 41; Tirar(41) then gives the
        // first 11.
        if (proximoPulado < pulados.size() && ContaDe(*pulados[proximoPulado]) != conta)
            return pulados[proximoPulado++];
        while (proximo < fila.size()) {
            TLancamentoBase *primeiro = fila[proximo++];
            if (ContaDe(*primeiro) != conta)
                return primeiro;
            pulados.push_back(primeiro);
        }
        return nullptr;
    }

private:
    // Those that were passed over are all on one account, so that nobody has to walk them again.
    std::vector<TLancamentoBase *> fila, pulados;
    // Positions move on and nothing is erased, so each entry is walked at most once in either
    // list.
    size_t proximo = 0, proximoPulado = 0;
};

}

QString TLancamentoGerencialBase::GetChaveGerencial() const
{
    return QString("%1;%2;%3;%4").arg(ContaCtb).arg(CodigoCentroCusto).arg(Natureza).arg(DataLcto.Trunc());
}

TLancamentoGerencialBase &TLancamentoBase::AddGerencial() { return *Gerenciais.emplace_back(std::make_unique<TLancamentoGerencialBase>()); }

void TLancamentoBase::AddGerencial(const TLancamentoGerencialBase &gerencial)
{
    // An unknown key gives SIZE_MAX, which fails the test of the size below. The key is compared
    // again there because a position can be out of date: shares are also popped, or added and
    // changed, without the index.
    const size_t posicao = indice.value(gerencial.GetChaveGerencial(), SIZE_MAX);
    if (posicao < Gerenciais.size()
        && Gerenciais[posicao]->GetChaveGerencial() == gerencial.TLancamentoGerencialBase::GetChaveGerencial()) {
        Gerenciais[posicao]->Valor += gerencial.Valor;
        return;
    }
    // The size before adding is the place that the new share gets.
    indice.insert(gerencial.GetChaveGerencial(), Gerenciais.size());
    AddGerencial() = gerencial;
}

QString TLancamentoBase::GetChaveLcto() const
{
    // The accounts are left out, since the two halves of a pair differ in them. All else here has
    // to be equal, the value included.
    return QStringList{QString::number(CodigoEmpresa),
                       QString::number(CodigoEstab),
                       QString::number(DataLcto.Trunc()),
                       OrigemLcto,
                       QString::number(CodigoHistCtb),
                       ComplHistCtb,
                       NumeroParaTexto(Valor)}
        .join(u';');
}

void TLancamentoBase::TransferirGerenciais(TLancamentoBase &absorvido)
{
    // Takes from the back, so the other entry ends up empty and new shares arrive in reverse
    // order. Those with a known key are added to the value already here.
    for (; !absorvido.Gerenciais.empty(); absorvido.Gerenciais.pop_back())
        AddGerencial(*absorvido.Gerenciais.back());
}

void TGrupoLancamento::GerarPartidasDobradas()
{
    struct TnLados {
        TnEspera Debitos, Creditos;
    };
    std::unordered_map<QString, TnLados> espera;
    espera.reserve(Lancamentos.size());
    for (std::unique_ptr<TLancamentoBase> &novo : Lancamentos) {
        // Entries that have both sides already stay as they are.
        if (!novo->PartidaSimples())
            continue;
        TnLados &lados = espera[novo->GetChaveLcto()];
        const bool debito = novo->ContaCtbDebito != 0;
        // A debit looks among the credits and the reverse. If debit 11 waits and credit 41 comes
        // with the same key, the first becomes 11 against 41.
        TLancamentoBase *par = (debito ? lados.Creditos : lados.Debitos).Tirar(ContaDe(*novo));
        if (!par) {
            (debito ? lados.Debitos : lados.Creditos).Add(*novo);
            continue;
        }
        (debito ? par->ContaCtbDebito : par->ContaCtbCredito) = ContaDe(*novo);
        par->TransferirGerenciais(*novo);
        par->TransferirRelac(*novo);
        // Only after its shares and relations have moved. The empty place stays until the end,
        // because erasing here would upset the loop.
        novo.reset();
    }
    std::erase(Lancamentos, nullptr);
}

bool TGrupoLancamento::PossuiDiferenca() const
{
    // An entry with both accounts adds to both sums, so only one-sided entries can make a
    // difference.
    double debitos = 0, creditos = 0;
    for (const auto &lancamento : Lancamentos) {
        debitos += lancamento->ContaCtbDebito != 0 ? lancamento->Valor : 0;
        creditos += lancamento->ContaCtbCredito != 0 ? lancamento->Valor : 0;
    }
    // Rounded first, because sums of doubles can differ in their last bits, as 0.1 + 0.2 and 0.3
    // do.
    return RoundValor(debitos) != RoundValor(creditos);
}

}
