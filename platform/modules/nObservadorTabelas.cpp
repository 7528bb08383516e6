#include "nObservadorTabelas.h"
#include "nDMClientDataSet.h"
#include "nLogDB.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"
#include <chrono>

namespace {

std::vector<TnObservadorTabelas *> &Observadores()
{
    static auto *const todos = new std::vector<TnObservadorTabelas *>; // some of them go while the program ends
    return *todos;
}

/// What was seen last of a sequence that moves with each change.
struct TnContagemVista {
    /// Whether rows may have changed since they were read. The count moves a moment before they can be read: what was read in between
    /// is forgotten once more, however late.
    bool Mudou(int64_t agora)
    {
        const auto hora = std::chrono::steady_clock::now();
        if (mudancas != agora) {
            mudancas = agora;
            ate = hora + std::chrono::seconds(2);
            return true;
        }
        if (!ate)
            return false;
        if (hora > *ate)
            ate.reset();
        return true;
    }

private:
    std::optional<int64_t> mudancas;
    std::optional<std::chrono::steady_clock::time_point> ate;
};

struct TnContagensVistas {
    TnContagemVista Opcoes, Cadastros;
};

}

TnObservadorTabelas::TnObservadorTabelas() { Observadores().push_back(this); }
TnObservadorTabelas::~TnObservadorTabelas() { std::erase(Observadores(), this); }

bool TnObservadorTabelas::EhTabela(const QString &tabela, const QStringList &inicios)
{
    return tabela.isEmpty() || std::ranges::any_of(inicios, [&](const QString &inicio) { return tabela.startsWith(inicio); });
}

void AvisarTabelaGravada(const QString &tabela)
{
    // One that forgets may make others, which have nothing to forget yet.
    for (size_t i = 0; i < Observadores().size(); ++i)
        Observadores()[i]->TabelaGravada(tabela.toUpper());
}

void ConferirOpcoes()
{
    if (TnLogCorrida::Atual() || nDMConexao.InTransaction() || !nDMConexao.Conectada() || nDMConexao.PegarTipoCon() != FireBird)
        return;
    auto &vistas = TnSingleton<TnContagensVistas>::GetInstance();
    const Variant contagens = PegarValorCampo("RDB$DATABASE", "gen_id(GEN_OPCOES, 0) OPCOES, gen_id(GEN_CADASTROS, 0) CADASTROS");
    if (vistas.Cadastros.Mudou(contagens[1].AsInteger()))
        for (const char *tabela : {"PESSOA", "PRODUTO"})
            AvisarTabelaGravada(tabela);
    if (!vistas.Opcoes.Mudou(contagens[0].AsInteger()))
        return;
    AvisarTabelaGravada({});
    ParaCadaDM([](TnDM &modulo) {
        if (auto *cadastro = dynamic_cast<TnDMClientDataSet *>(&modulo))
            cadastro->LimparChaveConfig();
    });
}
