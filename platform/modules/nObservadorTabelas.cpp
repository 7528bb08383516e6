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

struct TnOpcoesVistas {
    std::optional<int64_t> Mudancas;
    std::optional<std::chrono::steady_clock::time_point> Ate; ///< rows that changed may come into sight until then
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
    auto &vistas = TnSingleton<TnOpcoesVistas>::GetInstance();
    const int64_t mudancas = PegarValorCampo("RDB$DATABASE", "gen_id(GEN_OPCOES, 0)").AsInteger();
    const auto agora = std::chrono::steady_clock::now();
    // The count moves a moment before the rows can be read: what was read in between is forgotten once more, however late.
    if (vistas.Mudancas != mudancas)
        vistas = {mudancas, agora + std::chrono::seconds(2)};
    else if (!vistas.Ate)
        return;
    else if (agora > *vistas.Ate)
        vistas.Ate.reset();
    AvisarTabelaGravada({});
    ParaCadaDM([](TnDM &modulo) {
        if (auto *cadastro = dynamic_cast<TnDMClientDataSet *>(&modulo))
            cadastro->LimparChaveConfig();
    });
}
