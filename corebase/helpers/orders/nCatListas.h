#pragma once
#include "nVariant.h"
#include <array>

// The fixed lists of the service-order desk, and the names behind its codes.
namespace nCatSfuncoes_U {

/// Of an order, an item and a visit.
enum TnStatusOS { osPendente = 0, osExecucao = 1, osConcluida = 2 };
enum TnResponsavelOS { respCliente = 0, respCentral = 1, respRevenda = 2 };
/// The central service unit is the reseller of this code.
inline constexpr int64_t RevendaCentral = 3;

struct TnStatusRec {
    const char *Descricao;
    int Codigo;
    bool Selecionavel;
};
struct TnTipoAtendimentoRec {
    const char *Descricao, *Codigo;
    bool Selecionavel;
};
struct TnStatusAtendimentoRec {
    const char *Descricao, *Codigo;
};
struct TnResponsavelRec {
    const char *Descricao;
    int Codigo;
};
using TnProdutoRec = TnResponsavelRec;
struct TnSetorRec {
    const char *Nome, *Descricao;
    int Codigo;
    bool Marca1, Marca2; ///< the task workflow knows what they mean
};

extern const std::array<TnStatusRec, 3> STATUS_LISTA;
extern const std::array<TnTipoAtendimentoRec, 8> TIPOATENDIMENTO_LISTA;
extern const std::array<TnStatusAtendimentoRec, 4> STATUSATENDIMENTO_LISTA;
extern const std::array<TnResponsavelRec, 3> RESPONSAVEL_LISTA;
extern const std::array<TnProdutoRec, 5> PRODUTO_LISTA;
extern const std::array<TnSetorRec, 12> SETOR_LISTA;

// Lines "description=code"; without "todos", only those that a person may choose.
QString GetStatusLista(bool todos);
QString GetTipoAtendimentoLista(bool todos);
QString GetStatusListaAtendimento();
QString GetResponsavelLista();
QString GetProdutoLista();

// Empty for an unknown code.
QString GetDescricaoStatus(int64_t codigo);
QString GetDescricaoTipoAtendimento(const QString &letra);
QString GetDescricaoStatusAtendimento(const QString &letra);
QString GetDescricaoResponsavel(int64_t codigo);
QString GetProdutoDescricao(int64_t codigo);
QString GetNomeSetorJqx(int64_t codigo);
QString GetTipoVisitaItem(int64_t tipo);
QString GetDiaSemana(TDateTime data);

/// An empty text for the code 0, a missing row and a missing value.
Variant GetValorCampo(const QString &campoChave, int64_t codigo, const QString &tabela, const QString &campo);
QString GetNomeUsuario(int64_t codigo);
QString GetRazaoSocialCliente(int64_t codigo);
QString GetNomeRevenda(int64_t codigo);
// Codes joined by ",".
QString GetUsuarioLista(int64_t revenda);
QString GetLocalizacaoEsternoLista();

}
