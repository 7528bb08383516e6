#pragma once
#include "nContainerDependencia.h"
#include "nFiltroBaixaAutomatica.h"
#include "nPrograma.h"

/// The task product's own way to its occurrences. The module that brings one registers it in the Container().
struct InOcorrenciasKofa : InDependencia {
    virtual void Baixar(const QString &processo, const std::vector<TFiltroBaixaAutomatica> &filtros) = 0;
    virtual void Reabrir(const QString &processo, const std::vector<TFiltroBaixaAutomatica> &filtros) = 0;
};

inline bool KofaLigado() { return nConfig.Ligado("nKofaLigado"); }

/// Gathers which occurrences of the office's tasks a process fulfils or undoes, and hands them over once.
class TControleBaixasAutomaticas {
public:
    QString Processo; ///< counts where a call names none

    void AddFiltroBaixa(const TFiltroBaixaAutomatica &filtro) { filtros.push_back(filtro); }
    void LimparListaFiltros() { filtros.clear(); }
    const std::vector<TFiltroBaixaAutomatica> &Filtros() const { return filtros; }

    // They do nothing while the integration is off. The list is empty afterwards.
    void BaixarOcorrencias(const QString &processo = {}) { Entregar(&InOcorrenciasKofa::Baixar, processo); }
    void ReabrirOcorrencias(const QString &processo = {}) { Entregar(&InOcorrenciasKofa::Reabrir, processo); }

private:
    void Entregar(decltype(&InOcorrenciasKofa::Baixar) acao, const QString &processo)
    {
        const auto lista = std::exchange(filtros, {});
        if (!lista.empty() && KofaLigado())
            std::invoke(acao, Container().Resolve<InOcorrenciasKofa>(), processo.isEmpty() ? Processo : processo, lista);
    }
    std::vector<TFiltroBaixaAutomatica> filtros;
};

/// A further base of the modules that close or reopen occurrences: one control for each name of a process.
class TnComBaixasAutomaticas {
public:
    TControleBaixasAutomaticas &ControleBaixasAutomaticas(const QString &processo = {})
    {
        const auto [controle, novo] = controles.try_emplace(processo);
        if (novo)
            controle->second.Processo = processo;
        return controle->second;
    }

private:
    std::map<QString, TControleBaixasAutomaticas> controles;
};
