#pragma once
#include "nLocObjValor.h"

/// What a receipt has beside the rent, and the events that an office has chosen for the rent itself.
namespace nLocObjValorImovel {

using nLocObjValor::TEvento;

/// An amount for the receipt of one month (LCTOFIXO).
struct TLctoFixo {
    TEvento Evento;
    double ValorEvento = 0;
    bool LancaInquilino = false;
    int64_t SequenciaOrigem = 0;
    TDateTime DataReferencia; ///< the first day of that month
    QString Obs;
    zIriTipos::TDicSimNao GerarReciboIsolado = zIriTipos::dcNao;
    double ValorTaxaAdmin = 0; ///< the office's fee on it, while a receipt is being made
};

/// An amount that comes every month of a period (LCTOPROGRAMADO).
struct TLctoProgramado {
    double ValorEvento = 0;
    TDateTime DataInicio, DataFim;
    bool CalcProporcional = false; ///< by days, in the first and last month of a contract
    bool LancaInquilino = false, LancaProprietario = false;
    bool LancaImovelVago = false; ///< the owners' part is due without a contract too
    QString Obs;
    TEvento EventoInquilino, EventoRepasse, EventoImovelVago, EventoProprietario;
    double ValorTaxaAdmin = 0; ///< the office's fee on it, while a receipt is being made
};

/// A line whose amount is a formula over other lines (CONTRATOEVENTOCALC).
struct TEventoCalculado {
    TEvento Evento;
    QString Descricao, RegraCalculo;
};

struct TEmpresaConfiguracao {
    TEvento EventoRepasse, EventoAluguel, EventoBonificacao, EventoTaxaAdministrativa, EventoIrrf;
    TEvento EventoMultaRescisao{.SohRescisao = zIriTipos::dcSim};
    /// The fee on fixed and on programmed entries.
    zIriTipos::TnCobrancaTaxaAdm TaxaAdminEventoVar = zIriTipos::taNaoCobrar, TaxaAdminEventoProg = zIriTipos::taNaoCobrar;
};

}
