/*
 * Derives the status of a unit from its sales and adds a row to IMOVELSTATUS when there is
 * something new to say. InformarPrimeiroStatus does so for units without any row.
 * TnStatusPelasVendas works by comparison: it remembers the derived status before a sale changes,
 * and Seguir derives it again and records the difference.
 */
#include "nVenStatusImovel.h"
#include "nUtilDB.h"
#include "nVenTipos.h"

using namespace nVenTipos;
using namespace zIriTipos;

namespace nVenStatusImovel {

namespace {

const QString DoImovel = "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL";

TImovelStatus StatusPelasVendas(int64_t escritorio, int64_t imovel)
{
    struct TnRegra {
        TnTipoVenda Tipo;
        const char *Cancelamento;
        TImovelStatus Status;
    };
    // The first rule that matches wins: a unit with a cancelled sale and a live reservation is
    // tisReservado. A cancelled reservation matches no rule, so alone it leaves the unit at
    // tisVenda.
    constexpr TnRegra Regras[] = {
        {veImovel, "null", tisVendido}, {veReservaVenda, "null", tisReservado}, {veImovel, "not null", tisCancelado}};
    for (const TnRegra &regra : Regras)
        if (PegarTemRegistro(
                "VENDAIMOVEL I join VENDA V on V.CODIGOESCRIT = I.CODIGOESCRIT and V.CODIGOVENDA = I.CODIGOVENDA",
                QString("I.CODIGOESCRIT = ? and I.CODIGOIMOVEL = ? and coalesce(V.TIPOVENDA, 0) = ? and V.DATACANCELAMENTO is ")
                    + regra.Cancelamento,
                {escritorio, imovel, regra.Tipo}))
            return regra.Status;
    return tisVenda;
}

void Informar(int64_t escritorio, int64_t imovel, TImovelStatus status)
{
    IncluirComProximoCodigo("IMOVELSTATUS", "SEQ", DoImovel, {escritorio, imovel}, [&](int64_t seq) {
        InsertRegistro("IMOVELSTATUS", "CODIGOESCRIT, CODIGOIMOVEL, SEQ, DATASTATUS, STATUSESTRUTURA",
                       {escritorio, imovel, seq, PegarDataServidor(false), status});
    });
}

}

void InformarPrimeiroStatus(int64_t codigoEscrit, int64_t codigoEmpreend)
{
    const auto imoveis =
        ExecutarSQL("select CODIGOIMOVEL from IMOVEL I where CODIGOESCRIT = :ESCRIT and CODIGOEMPREEND = :EMPREEND and not exists "
                    "(select 1 from IMOVELSTATUS S where S.CODIGOESCRIT = I.CODIGOESCRIT and S.CODIGOIMOVEL = I.CODIGOIMOVEL)",
                    {codigoEscrit, codigoEmpreend});
    imoveis->ForEach([&] {
        const int64_t imovel = imoveis->Fields(0).AsInteger();
        Informar(codigoEscrit, imovel, StatusPelasVendas(codigoEscrit, imovel));
    });
}

void TnStatusPelasVendas::AnotarImovel(int64_t codigoEscrit, int64_t codigoImovel)
{
    // Properties outside a development are not followed. Noting a unit again replaces its earlier
    // status, so this must not happen between the change and Seguir.
    if (PegarTemRegistro("IMOVEL", DoImovel + " and CODIGOEMPREEND is not null", {codigoEscrit, codigoImovel}))
        antes[{codigoEscrit, codigoImovel}] = StatusPelasVendas(codigoEscrit, codigoImovel);
}

void TnStatusPelasVendas::AnotarVenda(int64_t codigoEscrit, int64_t codigoVenda)
{
    const auto imoveis = ExecutarSQL("select CODIGOIMOVEL from VENDAIMOVEL where CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA",
                                     {codigoEscrit, codigoVenda});
    imoveis->ForEach([&] { AnotarImovel(codigoEscrit, imoveis->Fields(0).AsInteger()); });
}

void TnStatusPelasVendas::Seguir()
{
    // The notes are taken out first, so the object starts empty for the next change. The
    // comparison is with the status derived earlier, not with the last row in the table, which may
    // have been entered by hand.
    for (const auto &[chave, anterior] : std::exchange(antes, {}))
        if (const TImovelStatus status = StatusPelasVendas(chave.first, chave.second); status != anterior)
            Informar(chave.first, chave.second, status);
}

}
