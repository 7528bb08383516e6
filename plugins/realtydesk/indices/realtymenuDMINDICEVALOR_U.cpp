/*
 * Keeps the accumulated periods of an index in step with its monthly rates. A row is checked
 * against others of the same month and moved to the first day; once its update reaches the
 * database, Acumular loads the rows of that index, compounds the rates in integers, assigns the
 * periods that differ and saves. Other months must be recomputed too, since a rate counts in the
 * periods of later months. The visible rows are read again after saving.
 */
#include "realtymenuDMINDICEVALOR_U.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <span>

namespace realtymenuDMINDICEVALOR_U {

namespace {

constexpr std::pair<const char *, int> Periodos[] = {
    {"BIMESTRAL", 2}, {"TRIMESTRAL", 3}, {"QUADRIMESTRAL", 4}, {"SEMESTRAL", 6}, {"ANUAL", 12}};

/// By month, in millionths of a per cent; none where the month has no rate, or two.
using TnTaxas = std::map<TDateTime, std::optional<int64_t>>;

/// In whole numbers, so that a half in the seventh decimal is one.
double Acumulado(const TnTaxas &taxas, TDateTime mes, int meses)
{
    constexpr int64_t CemPorCento = 100'000'000, Folga = 100'000'000'000'000;
    // Folga adds fourteen digits below a millionth of a per cent, so what the division after each
    // month cuts off lies far below the sixth decimal.
    constexpr __int128 Um = __int128(CemPorCento) * Folga;
    __int128 produto = Um;
    for (int i = 0; i < meses; ++i) {
        const auto taxa = taxas.find(IncMonth(mes, -i));
        if (taxa == taxas.end() || !taxa->second)
            return 0;
        if (__builtin_mul_overflow(produto, __int128(CemPorCento) + *taxa->second, &produto))
            throw EnField("MENSAL", "O índice acumulado é grande demais. Verifique!");
        produto /= CemPorCento;
    }
    const __int128 variacao = produto - Um;
    // Half a unit is added away from zero before the division truncates: 1.2345 and 0.1 give
    // 1335734.5 millionths, which becomes 1.335735.
    return double(int64_t((variacao + (variacao < 0 ? -Folga : Folga) / 2) / Folga)) / 1e6;
}

void Acumular(const Variant &indice)
{
    const auto linhas = ExecutarSQL("select * from INDICEVALOR where CODIGOINDICEREAJUST = :INDICE", {indice});
    const TField &mes = (*linhas)["MES"], &mensal = (*linhas)["MENSAL"];
    TnTaxas taxas;
    // The first pass must finish before any period is computed, because a row may need a month
    // that comes later in the result.
    linhas->ForEach([&] {
        if (mes.IsNull())
            return;
        // A second row of a month finds its key taken, so unica is false and the month loses its
        // rate.
        const auto [taxa, unica] = taxas.try_emplace(StartOfTheMonth(mes.AsDateTime()));
        taxa->second = unica && !mensal.IsNull() ? std::optional(Round(mensal.AsFloat() * 1e6)) : std::nullopt;
    });
    linhas->ForEach([&] {
        for (const auto &[nome, meses] : Periodos) {
            TField &periodo = (*linhas)[nome];
            const double valor = mes.IsNull() ? 0 : Acumulado(taxas, StartOfTheMonth(mes.AsDateTime()), meses);
            if (periodo.IsNull() || periodo.AsFloat() != valor) {
                linhas->Edit();
                periodo = valor;
            }
        }
        linhas->Post();
    });
    GravarCDS(*linhas, "INDICEVALOR", "CODIGOINDICEREAJUST;SEQ");
}

}

void TnMobDMINDICEVALOR::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    nClientDataSet.PacketRecords = -1;
    // Whoever types sees the result as soon as the row has a month and a rate.
    for (const char *campo : {"MES", "MENSAL"})
        PegarDefinicao(campo).OnChange = [this](TField &) {
            if (!Campo("MES").IsNull() && !Campo("MENSAL").IsNull())
                nClientDataSet.Post();
        };
}

void TnMobDMINDICEVALOR::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    const TField &mes = Campo("MES");
    if (mes.IsNull() || (nClientDataSet.State() != dsInsert && mes.OldValue() == mes.NewValue()))
        return;
    const TDateTime inicio = StartOfTheMonth(mes.AsDateTime());
    // The range covers the whole month, so the 4th collides with a row stored on the 1st; SEQ
    // keeps a row from colliding with itself.
    if (PegarTemRegistro("INDICEVALOR", "CODIGOINDICEREAJUST = :INDICE and SEQ <> :SEQ and MES >= :INICIO and MES < :FIM",
                         {Campo("CODIGOINDICEREAJUST").AsVariant(), Campo("SEQ").AsInteger(), inicio, IncMonth(inicio, 1)}))
        throw EnField(mes, "O índice já tem uma taxa para este mês.");
}

void TnMobDMINDICEVALOR::nClientDataSetBeforePost()
{
    TnDMClientDataSet::nClientDataSetBeforePost();
    // Receipts look for a rate by the first day of its month.
    if (TField &mes = Campo("MES"); !mes.IsNull() && DayOf(mes.AsDateTime()) != 1)
        mes = StartOfTheMonth(mes.AsDateTime());
}

void TnMobDMINDICEVALOR::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
    if (linha.Kind == ukModify && !linha.Mudou("MENSAL") && !linha.Mudou("MES"))
        return;
    const Variant indice = linha.NewValue("CODIGOINDICEREAJUST");
    Acumular(indice);
    // indice is captured by value, because the lambda outlives this call.
    DepoisDeGravar([this, indice] { MostrarAcumulados(indice); });
}

void TnMobDMINDICEVALOR::MostrarAcumulados(const Variant &indice)
{
    nClientDataSet.SaveBookmark();
    FetchRegistros("t_t.CODIGOINDICEREAJUST = :INDICE", {indice});
    nClientDataSet.RestoreBookmark();
}

N_CLASSE(TnMobDMINDICEVALOR);

}
