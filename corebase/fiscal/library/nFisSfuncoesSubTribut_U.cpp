#include "nFisSfuncoesSubTribut_U.h"
#include "nFisDMControleEstab_U.h"
#include "nFisSConstsOperacoes.h"
#include "nUtilitarios.h"

using namespace nFisSConsts;

namespace nFisSfuncoes_U {
namespace {

using TnLista = std::span<const int64_t>;

/// The codes, then a zero.
template <class... Listas> TnOperacoes Juntar(const Listas &...listas)
{
    std::vector<int64_t> codigos;
    (codigos.insert(codigos.end(), listas.begin(), listas.end()), ...);
    codigos.push_back(0);
    return codigos;
}

/// A zero, then the codes.
TnOperacoes DesdeUm(TnLista lista)
{
    TnOperacoes codigos = Juntar(lista);
    std::ranges::rotate(*codigos, codigos->end() - 1);
    return codigos;
}

TnOperacoes Exatas(std::initializer_list<int64_t> codigos) { return std::vector(codigos); }
TnOperacoes Zeros(size_t quantos) { return std::vector<int64_t>(quantos); }

/// What a state has for each movement. A state that doesn't tell them apart has only the last.
struct TnDoEstado {
    const char *Sigla;
    TnOperacoes A, B, AB, Outro;

    TnDoEstado(const char *sigla, const TnOperacoes &todas) : TnDoEstado(sigla, todas, todas, todas, todas) {}
    TnDoEstado(const char *sigla, TnOperacoes a, TnOperacoes b, TnOperacoes ab, TnOperacoes outro = {})
        : Sigla(sigla), A(std::move(a)), B(std::move(b)), AB(std::move(ab)), Outro(std::move(outro))
    {}
};

const std::vector<TnDoEstado> &Estados()
{
    static const TnOperacoes todasPE = Juntar(ICMSSubTribut_Lst_PE_Ent, ICMSSubTribut_Lst_PE_Estorno),
                             estornosPE = Juntar(ICMSSubTribut_Lst_PE_Estorno), outrasPB = Juntar(ICMSSubTribut_Lst_PB_OutraOpe),
                             documentosGO = DesdeUm(ICMSSubTribut_GO_EntSai);
    static const std::vector<TnDoEstado> estados = {
        {"AP", DesdeUm(ICMSSubTribut_Lst_AP), {}, DesdeUm(ICMSSubTribut_Lst_AP)},
        {"BA", DesdeUm(ICMSSubTribut_Lst_BA_Ent), {}, DesdeUm(ICMSSubTribut_Lst_BA_Ent)},
        {"CE", Juntar(ICMSSubTribut_Lst_CE_Ent), Juntar(ICMSSubTribut_Lst_CE_Sai), Exatas({11534, 11735})},
        {"DF", Juntar(ICMSSubTribut_Lst_DF_Ent), Juntar(ICMSSubTribut_Lst_DF_Sai), Juntar(ICMSSubTribut_Lst_DF_Outros), Zeros(25)},
        {"ES", DesdeUm(ICMSSubTribut_Lst_ES)},
        {"GO", documentosGO, documentosGO, DesdeUm(ICMSSubTribut_Lst_GO), documentosGO},
        {"MA", DesdeUm(ICMSSubTribut_Lst_MA)},
        {"MG", Juntar(ICMSSubTribut_MG_Entrada), Juntar(ICMSSubTribut_MG_Saida),
         Juntar(ICMSSubTribut_MG_Entrada, ICMSSubTribut_MG_Saida, ICMSSubTribut_MG_OUTROS, ICMSSubTribut_MG_DIFAL_FCP), Zeros(16)},
        {"MS", DesdeUm(ICMSSubTribut_Lst_MS)},
        {"MT", Exatas({11474}), {}, Exatas({11474})},
        {"PA", Juntar(ICMSSubTribut_Lst_PA_Ent), Juntar(ICMSSubTribut_Lst_PA_Sai),
         Juntar(ICMSSubTribut_Lst_PA_Ent, ICMSSubTribut_Lst_PA_Sai)},
        {"PB", Juntar(ICMSSubTribut_Lst_PB_Ent), outrasPB, outrasPB, outrasPB},
        {"PE", todasPE, estornosPE, todasPE, estornosPE},
        {"PR", DesdeUm(ICMSSubTribut_Lst_PR)},
        {"RJ", Exatas({11477})},
        {"RO", Juntar(ICMSSubTributRO_Lst, ICMSSubTribut_RO_DIFAL_FCP_Lst)},
        {"RS", DesdeUm(ICMSSubTribut_Lst_RS)},
        {"SC", DesdeUm(ICMSSubTribut_Lst_SC)},
        {"SE", Juntar(ICMSSubTributSE_Lst, ICMSSubTribut_SE_DIFAL_FCP)},
        {"SP", Juntar(ICMSSubTribut_Lst_SP_Ent), Juntar(ICMSSubTribut_Lst_SP_Sai), Juntar(ICMSSubTribut_Lst_SP_Outros)},
    };
    return estados;
}

}

TnOperacoes GetLstOperacaoFisSubTributEstado(const QString &estado, const QString &movimento, bool outrasOperacoes)
{
    if (estado == "RN")
        return GetLstOperacaoFisSubTributRN(movimento, outrasOperacoes);
    for (const TnDoEstado &um : Estados())
        if (estado == um.Sigla)
            return movimento == "A" ? um.A : movimento == "B" ? um.B : movimento == "AB" ? um.AB : um.Outro;
    return {};
}

TnOperacoes GetLstOperacaoFisSubTributRN(const QString &movimento, bool outrasOperacoes)
{
    const auto se = [](bool sim, TnLista lista) { return sim ? lista : TnLista(); };
    const bool entradas = movimento == "A" || movimento == "AB", saidas = movimento == "B" || movimento == "AB";
    TnOperacoes codigos = Juntar(se(entradas, ICMSSubTribut_Lst_RN_Ent), se(saidas, ICMSSubTribut_Lst_RN_Sai),
                                 se(outrasOperacoes, ICMSSubTribut_Lst_RN_OutraOpe));
    if (!entradas && !saidas)
        codigos->resize(codigos->size() + 4);
    return codigos;
}

TnOperacoes GetLstOperacaoFisDIFALFCPEstado(const QString &estado)
{
    return estado == "GO" ? DesdeUm(ICMSSubTribut_GO_DIFAL_FCP) : estado == "RO" ? DesdeUm(ICMSRO_DIFAL_FCP_LST) : TnOperacoes();
}

bool TnControleIgnorarReducaoICMSTranspIniciadoOutroUF::DeveIgnorarReducao(int64_t empresa, int64_t estab, int64_t operacao)
{
    return DeveIgnorarReducao(nFisDMControleEstab_U::ControleEstab().AsString(empresa, estab, "SIGLAESTADO"), operacao);
}

TnControleIgnorarReducaoICMSTranspIniciadoOutroUF &ControleIgnorarReducaoICMSTranspIniciadoOutroUF()
{
    return TnSingleton<TnControleIgnorarReducaoICMSTranspIniciadoOutroUF>::GetInstance();
}

}
