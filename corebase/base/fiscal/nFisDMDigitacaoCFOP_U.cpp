/*
 * Answers questions about the fiscal operation codes of an establishment and keeps what it has
 * read. There are three separate stores, all keyed by company, establishment and code: the joined
 * settings with their complementary operations, the plain CFOP rows for the accounting tables, and
 * the tables of the complementary operations. The Procurar methods look in their store and fall
 * back on the Carregar ones, which query and fill it. Refresh empties all three.
 */
#include "nFisDMDigitacaoCFOP_U.h"
#include "nModuloDeControle.h"
#include "nPrograma.h"
#include "nUtilDB.h"

namespace nFisDMDigitacaoCFOP_U {

namespace {

// Shared by the queries below, which must therefore call their table C and pass company,
// establishment and code first, in this order.
constexpr const char *DoCFOP = " where C.CODIGOEMPRESA = :EMPRESA and C.CODIGOESTAB = :ESTAB and C.CODIGOCFOP = :CFOP";

// The left join keeps a code that has no row in CFGCFOP; its CFG columns are then null.
constexpr const char *SQLCFOP = R"(
    select C.*, G.ALIQICMS CFGALIQICMS, G.REGRABASEICMS CFGREGRABASEICMS, G.DESTINODIFICMS CFGDESTINODIFICMS,
           G.REGRABASEIPI CFGREGRABASEIPI, G.DESTINODIFIPI CFGDESTINODIFIPI,
           G.ALIQISS CFGALIQISS, G.REGRABASEISS CFGREGRABASEISS, G.DESTINODIFISS CFGDESTINODIFISS,
           G.CODIGOHISTFIS CFGCODIGOHISTFIS, G.CODIGOTIPODCTOSINTEGRA CFGCODIGOTIPODCTOSINTEGRA, G.CDMODELO CFGCDMODELO,
           case when exists (select 1 from CFOPCOMPL O
                             where O.CODIGOEMPRESA = C.CODIGOEMPRESA and O.CODIGOESTAB = C.CODIGOESTAB and O.CODIGOCFOP = C.CODIGOCFOP)
                then '1' else '0' end APURACOMPL
    from CFOP C
    left join CFGCFOP G on G.CODIGOEMPRESA = C.CODIGOEMPRESA and G.CODIGOESTAB = C.CODIGOESTAB and G.CODIGOCFOP = C.CODIGOCFOP)";

TnModuloDeControle<TnFisDMDigitacaoCFOP> controle("TnFisDMDigitacaoCFOP", "Configuração Código Fiscal de Operação");

}

void RegistrarControleCFOP() { controle.Registrar(); }
TnFisDMDigitacaoCFOP &ControleCFOP() { return controle.Modulo(); }

void TnFisDMDigitacaoCFOP::Refresh()
{
    TnDM::Refresh();
    cfops.clear();
    tabelas.clear();
    tabelasCompl.clear();
}

Variant TnFisDMDigitacaoCFOP::AsVariant(int64_t empresa, int64_t estab, int64_t cfop, const QString &coluna)
{
    // In the cloud the reading is forced, so the row is replaced at each question. The result
    // isn't needed: false may also mean that the row was already there, which the search below
    // settles.
    CarregarCFOP(empresa, estab, cfop, EhCloud());
    const auto achado = cfops.find({empresa, estab, cfop});
    return achado == cfops.end() ? Variant() : achado->second.Linha->FieldByName(coluna).AsVariant();
}

bool TnFisDMDigitacaoCFOP::AsBoolean(int64_t empresa, int64_t estab, int64_t cfop, const QString &coluna)
{
    const Variant valor = AsVariant(empresa, estab, cfop, coluna);
    return !valor.IsNull() && valor.AsString() != "0";
}

bool TnFisDMDigitacaoCFOP::CarregarCFOP(int64_t empresa, int64_t estab, int64_t cfop, bool forcar)
{
    const TnChave chave{empresa, estab, cfop};
    if (!empresa || !estab || !cfop || (!forcar && cfops.contains(chave)))
        return false;
    // The old entry goes first. A code deleted meanwhile then leaves nothing behind, and emplace,
    // which wouldn't replace an existing key, can store the new row.
    cfops.erase(chave);
    TnCFOP lido{ExecutarSQL(QString(SQLCFOP) + DoCFOP, {empresa, estab, cfop})};
    if (lido.Linha->IsEmpty())
        return false;
    // The flag comes with the main query, so a code without complementary operations costs no
    // second one.
    if (lido.Linha->FieldByName("APURACOMPL").AsBoolean()) {
        const auto operacoes = ExecutarSQL(QString("select C.CODIGOOPERACAOFIS from CFOPCOMPL C") + DoCFOP, {empresa, estab, cfop});
        for (; !operacoes->Eof(); operacoes->Next())
            lido.Complementares.insert(operacoes->Fields(0).AsInteger());
    }
    cfops.emplace(chave, std::move(lido));
    return true;
}

bool TnFisDMDigitacaoCFOP::ValidarComplementar(int64_t empresa, int64_t estab, int64_t cfop, int64_t operacao) const
{
    const auto achado = cfops.find({empresa, estab, cfop});
    return achado != cfops.end() && achado->second.Complementares.contains(operacao);
}

int64_t TnFisDMDigitacaoCFOP::ProcurarTabCtbCFOP(int64_t empresa, int64_t estab, int64_t cfop, const QString &coluna)
{
    const auto achado = tabelas.find({empresa, estab, cfop});
    return achado == tabelas.end() ? CarregarTabCtbCFOP(empresa, estab, cfop, coluna) : achado->second->FieldByName(coluna).AsInteger();
}

int64_t TnFisDMDigitacaoCFOP::CarregarTabCtbCFOP(int64_t empresa, int64_t estab, int64_t cfop, const QString &coluna)
{
    // The whole row is kept, not just the column asked for, so the table of another tax of the
    // same code is found without a new query.
    auto linha = ExecutarSQL(QString("select C.* from CFOP C") + DoCFOP, {empresa, estab, cfop});
    if (linha->IsEmpty())
        return 0;
    return (tabelas[{empresa, estab, cfop}] = std::move(linha))->FieldByName(coluna).AsInteger();
}

int64_t TnFisDMDigitacaoCFOP::ProcurarTabCtbCFOPCompl(int64_t empresa, int64_t estab, int64_t cfop, int64_t operacao)
{
    const auto &lidas = tabelasCompl[{empresa, estab, cfop}];
    const auto achada = lidas.find(operacao);
    // What is read for operation 0 is stored under the code of the operation found, so asking for
    // 0 again normally goes back to the database.
    return achada == lidas.end() ? CarregarTabCtbCFOPCompl(empresa, estab, cfop, operacao) : achada->second;
}

int64_t TnFisDMDigitacaoCFOP::CarregarTabCtbCFOPCompl(int64_t empresa, int64_t estab, int64_t cfop, int64_t operacao)
{
    // The range serves both cases: operation 5 gives 5 to 5, while 0 gives 0 up to the largest
    // number, where the ordering makes the first row the lowest operation.
    const auto linhas = ExecutarSQL(QString("select C.CODIGOOPERACAOFIS, C.CODIGOTABCTBFIS from CFOPCOMPL C") + DoCFOP
                                        + " and C.CODIGOOPERACAOFIS between :DE and :ATE order by C.CODIGOOPERACAOFIS",
                                    {empresa, estab, cfop, operacao, operacao ? operacao : INT64_MAX});
    if (linhas->IsEmpty())
        return 0;
    return tabelasCompl[{empresa, estab, cfop}][linhas->Fields(0).AsInteger()] = linhas->Fields(1).AsInteger();
}

void TnFisDMDigitacaoCFOP::LimparTabCtbCFOPCompl(int64_t empresa, int64_t estab, int64_t cfop, int64_t operacao)
{
    if (operacao)
        tabelasCompl[{empresa, estab, cfop}].erase(operacao);
    else
        tabelasCompl.erase({empresa, estab, cfop});
}

}
