#pragma once
#include "nUtilCache_U.h"

namespace nUtilSimplesFederal_U {

/// The options of a regime in which one tax stands for all: the old Simples Federal and the Simples Nacional.
/// It starts with ForcaRefresh set, so that options which somebody changes meanwhile are seen at once.
template <class TMapOpcao> class TnUtilOpcaoSimples : public nUtilCache_U::TnUtilOpcao<TMapOpcao> {
    using TnUtilOpcao = nUtilCache_U::TnUtilOpcao<TMapOpcao>;
    using TnRegraOpcao = nUtilCache_U::TnRegraOpcao;

public:
    /// The last adoption up to the date, even when the company has left the regime since.
    TDateTime ProcurarDataOpcao(TDateTime referencia)
    {
        return TnUtilOpcao::ProcurarDataOpcao(referencia, {.Saida = TnRegraOpcao::Nunca, .Unica = TnRegraOpcao::SeAdota});
    }
    /// The option in force at the date, and whether there is one.
    TDateTime ProcurarDataOpcao(TDateTime referencia, bool &podeApurar)
    {
        const TDateTime opcao = TnUtilOpcao::ProcurarDataOpcao(referencia, EmVigor);
        podeApurar = !opcao.Vazia();
        return opcao;
    }
    /// The tax of the option in force at the date; without one it isn't assessed.
    nUtilCache_U::TnImposto Imposto(TDateTime referencia)
    {
        nUtilCache_U::TnImposto imposto;
        if (const TMapOpcao *opcao = this->CriarListaDataOpcao().EmVigor(referencia, EmVigor)) {
            imposto.Apura = true;
            imposto.Codigo = opcao->CODIGOIMPOSTO.AsInteger();
            imposto.Variacao = int(opcao->VARIACAOIMPOSTO.AsInteger());
        }
        return imposto;
    }
    /// The accounting table of that tax.
    int GetTabelaCtbImposto(TDateTime referencia) { return this->TabelaCtb(tabelaCtb, Imposto(referencia)); }

protected:
    explicit TnUtilOpcaoSimples(const nUtilCache_U::TnTabelaOpcao &tabela) : TnUtilOpcao(tabela) { this->ForcaRefresh = true; }

private:
    static constexpr TnRegraOpcao EmVigor{.Unica = TnRegraOpcao::SeAdota};
    nUtilCache_U::TnTabelaCtb tabelaCtb;
};

/// What the cache reads of OPCAOSIMPLESFEDERAL.
struct TMapOpcao : TnMapa {
    N_CAMPO(DATASIMPLESFEDERAL);
    N_CAMPO(APURASIMPLESFEDERAL);
    N_CAMPO(CODIGOIMPOSTO);
    N_CAMPO(VARIACAOIMPOSTO);
    N_CAMPO(TIPOEMPRESA);
};

/// The options of a company for the federal Simples that ended in June 2007.
class TnUtilSimplesFederal : public TnUtilOpcaoSimples<TMapOpcao> {
public:
    TnUtilSimplesFederal() : TnUtilOpcaoSimples("SIMPLESFEDERAL") {}

    /// 1 micro company (ME), else small company (EPP), as the option or exit says that was found last.
    int TipoEmpresa() { return int(curDataOpcao.PegarMapper<TMapOpcao>().TIPOEMPRESA.AsInteger()); }
};

TnUtilSimplesFederal &ControleSIMPLESFederal();
void ControleSIMPLESFederalDestroy();

/// The revenue up to which a company could be in the regime.
struct TnLimitesSimplesFederal {
    double ME, EPP;
    double Terceiro = 720000;
};
/// Those of a year; in the year in which the company starts, in proportion to its months.
TnLimitesSimplesFederal CarregarLimitesSimplesFederal(TDateTime inicio, TDateTime referencia);

}
