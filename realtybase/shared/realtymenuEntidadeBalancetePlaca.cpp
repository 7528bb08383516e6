/*
 * Works out from the movements up to a day how many boards of each sign were in stock and how many
 * at each property. GerarLancamentos reads the signs in one query and their movements, summed, in
 * another; for each sign it narrows the movements to that sign's rows and lets CalcularSaldo add
 * them up. This depends on the order of the second query: office, sign, property. The finished
 * signs, each with its properties, go into the member list.
 */
#include "realtymenuEntidadeBalancetePlaca.h"
#include "nProgresso.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <cstdlib>

using namespace realtymenuEntidadePlaca;
using namespace zIriTipos;

namespace realtymenuEntidadeBalancetePlaca {

namespace {

// Each separator is written with its column or not at all, so a gap leaves no stray comma or dash.
// "Casa", "Rua A", "10", no complement, "Centro", "Campinas" and "SP" give "CASA - RUA A, 10 -
// CENTRO - CAMPINAS/SP".
QString DescreverImovel(const TnClientDataSet &movimento)
{
    const auto parte = [&](const char *antes, const char *coluna, const char *depois = "") {
        return TemDados(QString(antes), movimento[QString(coluna)].AsString(), QString(depois));
    };
    const QString descricao = parte("", "DSTPIMOVEL", " - ") + parte("", "ENDERECO1") + parte(", ", "NRENDERECO")
        + parte(" ", "COMPLEMENTO") + parte(" - ", "NOMEBAIRRO") + parte(" - ", "NOMEMUNICIPIO") + parte("/", "SIGLAESTADO");
    return descricao.toUpper();
}

/// Some of the sign's boards were out on the day. The stored balances are those of today.
const QString ForaNoDia = QString("(select sum(case M.TIPOMOVIMENTO when %1 then M.QUANTIDADE when %2 then -M.QUANTIDADE end) "
                                  "from PLACAMOVIMENTO M where M.CODIGOESCRIT = P.CODIGOESCRIT and M.CODIGOPLACA = P.CODIGOPLACA "
                                  "and M.CODIGOIMOVEL <> 0 and M.DATAMOVIMENTO <= :pDataBase) <> 0")
                              .arg(mvSaida)
                              .arg(mvRetorno);

/// The movements come by property, those without one first.
void CalcularSaldo(TnPlaca &placa, TnClientDataSet &movimentos)
{
    // Expects the rows of one sign only, at most one for each property and kind of movement, as
    // the query groups them.
    movimentos.ForEach([&] {
        const int64_t codigoImovel = movimentos["CODIGOIMOVEL"].AsInteger();
        const int quantidade = int(movimentos["QUANTIDADE"].AsInteger());
        const auto tipo = TnTipoMovimento(movimentos["TIPOMOVIMENTO"].AsInteger());
        // The query turns a missing property into 0. Acquisitions and write-offs without a
        // property change the stock alone; other kinds are ignored here. The return ends this row,
        // not the loop.
        if (codigoImovel == 0) {
            if (tipo == mvAquisicao)
                placa.SaldoAtual += quantidade;
            else if (tipo == mvBaixa)
                placa.SaldoAtual -= quantidade;
            return;
        }
        // Compares with the last property only, which is enough while the rows come sorted by
        // property. In another order the same property would be listed twice.
        if (placa.Imoveis.empty() || placa.Imoveis.back()->CodigoImovel != codigoImovel) {
            auto imovel = std::make_unique<TnPlacaImovel>();
            imovel->CodigoImovel = codigoImovel;
            imovel->DescrImovel = DescreverImovel(movimentos);
            placa.Imoveis.push_back(std::move(imovel));
        }
        TnPlacaImovel &imovel = *placa.Imoveis.back();
        // A board that goes out leaves the stock and is counted at the property; one that returns
        // does the opposite. Both sides must change together, or the total below would no longer
        // agree.
        if (tipo == mvSaida) {
            imovel.SaldoSaida += quantidade;
            placa.SaldoAtual -= quantidade;
        } else if (tipo == mvRetorno) {
            imovel.SaldoEntrada += quantidade;
            placa.SaldoAtual += quantidade;
        }
    });
    // Example: 10 acquired, 1 written off, 4 out to a property and 1 back. The stock is 10 - 1 - 4
    // + 1 = 6, the property holds 4 - 1 = 3, and the total is 9, which is what was acquired less
    // what was written off.
    for (const auto &imovel : placa.Imoveis)
        placa.SaldoImoveis += std::abs(imovel->SaldoSaida) - std::abs(imovel->SaldoEntrada);
    placa.SaldoTotal = placa.SaldoImoveis + placa.SaldoAtual;
}

}

TnListaPlaca &TnBalancetePlacaImovel::GerarLancamentos(int64_t codigoEscrit, TDateTime dataBase)
{
    lista.ListaPlacas.clear();
    const auto progresso = CriarProgresso();
    progresso->MostrarSimples();
    // One step for each IncProgressoTotal below; a further phase needs a higher number.
    progresso->ConfigurarProgressoTotal(0, 3);

    progresso->IncProgressoTotal("Carregando Dados de Placas...");
    // A sign needs a movement by that day, at one of the chosen properties if there are any, and
    // its boards out over all properties mustn't net to 0: with 4 out and 4 returned it is left
    // out. The filter by property stands inside the exists because M is known only there.
    const auto placas = ExecutarSQL(
        "select P.CODIGOESCRIT, P.CODIGOPLACA, P.REFERENCIA, P.NUMEROSERIE, P.CODIGOTIPOPLACA, T.DESCRICAO, P.COMPRIMENTO, P.ALTURA "
        "from PLACA P join TIPOPLACA T on T.CODIGOTIPOPLACA = P.CODIGOTIPOPLACA "
        "where P.CODIGOESCRIT = :pCodigoEscrit and exists (select 1 from PLACAMOVIMENTO M where M.CODIGOESCRIT = P.CODIGOESCRIT and M.CODIGOPLACA = P.CODIGOPLACA and M.DATAMOVIMENTO <= :pDataBase"
            + FilterInterval("M.CODIGOIMOVEL", CodigoImovel, true) + ") and " + ForaNoDia
            + FilterInterval("P.CODIGOPLACA", CodigoPlaca, true) + " order by P.CODIGOESCRIT, P.CODIGOPLACA",
        {codigoEscrit, dataBase});

    progresso->IncProgressoTotal("Carregando Dados de Movimentos de Placas...");
    // Taken without a leading "and", since it becomes one side of an "or". Movements without a
    // property must pass even when properties are chosen: they hold the acquisitions, without
    // which the stock would lack its starting amount. With no property chosen, the whole condition
    // disappears.
    const QString dosImoveis = FilterInterval("M.CODIGOIMOVEL", CodigoImovel);
    // The movements are summed before the joins, so the columns of the address needn't be grouped.
    // The joins are left joins because rows with property 0 have no IMOVEL and would otherwise be
    // lost. The first two columns of the order serve SetRange, the third serves CalcularSaldo.
    const auto movimentos = ExecutarSQL(
        "select M.CODIGOESCRIT, M.CODIGOPLACA, M.CODIGOIMOVEL, M.TIPOMOVIMENTO, M.QUANTIDADE, "
        "T.DSTPIMOVEL, I.NRENDERECO, V.ENDERECO1, V.COMPLEMENTO, V.NOMEBAIRRO, V.NOMEMUNICIPIO, V.SIGLAESTADO "
        "from (select M.CODIGOESCRIT, M.CODIGOPLACA, coalesce(M.CODIGOIMOVEL, 0) CODIGOIMOVEL, M.TIPOMOVIMENTO, sum(M.QUANTIDADE) QUANTIDADE "
        "from PLACAMOVIMENTO M where M.CODIGOESCRIT = :pCODIGOESCRIT and M.DATAMOVIMENTO <= :pDataBase"
            + TemDados(" and (coalesce(M.CODIGOIMOVEL, 0) = 0 or ", dosImoveis, ")") + FilterInterval("M.CODIGOPLACA", CodigoPlaca, true)
            + " group by 1, 2, 3, 4) M left join IMOVEL I on I.CODIGOESCRIT = M.CODIGOESCRIT and I.CODIGOIMOVEL = M.CODIGOIMOVEL "
              "left join TPIMOVEL T on T.CODIGOTPIMOVEL = I.CODIGOTPIMOVEL left join VENDERECO V on V.CODIGOENDERECO = I.CODIGOENDERECO"
            + " order by 1, 2, 3",
        {codigoEscrit, dataBase});

    progresso->IncProgressoTotal("Processando Dados de Movimentos de Placas...");
    placas->ForEach([&] {
        const TnClientDataSet &linha = *placas;
        auto placa = std::make_unique<TnPlaca>();
        placa->CodigoEscrit = linha["CODIGOESCRIT"].AsInteger();
        placa->CodigoPlaca = linha["CODIGOPLACA"].AsInteger();
        placa->Referencia = linha["REFERENCIA"].AsString();
        placa->NumeroSerie = linha["NUMEROSERIE"].AsString();
        placa->TipoPlaca = linha["CODIGOTIPOPLACA"].AsInteger();
        placa->DescrTipoPlaca = linha["DESCRICAO"].AsString();
        placa->Comprimento = linha["COMPRIMENTO"].AsFloat();
        placa->Altura = linha["ALTURA"].AsFloat();
        // Limits the ForEach in CalcularSaldo to this sign. Without it, each sign would add up the
        // movements of all of them.
        movimentos->SetRange({placa->CodigoEscrit, placa->CodigoPlaca});
        CalcularSaldo(*placa, *movimentos);
        // The list takes over ownership here, so placa is empty after this line.
        lista.ListaPlacas.push_back(std::move(placa));
    });
    return lista;
}

}
