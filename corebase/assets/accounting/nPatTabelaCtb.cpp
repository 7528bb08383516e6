/*
 * Reads a company's posting rules from PATTABELACTB and PATTABELACTBLCTO into plain structs, and
 * copies the lines of one table over those of another. Lists of tables come from one query for the
 * headers and one for the lines, joined in memory by account; a single table is read by its key
 * and its lines are appended afterwards. Nothing read is kept between calls, so the caller owns
 * what it gets.
 */
#include "nPatTabelaCtb.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nPatTabelaCtb::TnPatRepositorioTabelaCtb {
namespace {

const QString DaTabela = "CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA";

void AcrescentarLinhas(TnPatTabelaCtb &tabela, TnClientDataSet &linhas)
{
    for (linhas.First(); !linhas.Eof(); linhas.Next())
        tabela.Lancamentos.push_back(CriarTabelaCtbLctoFromMapper(linhas.PegarMapper<TnMapperPatTabelaCtbLcto>()));
}

TnTabelas Carregar(int64_t empresa, const QString &dasContas, const QString &dasLinhas, const QString &ordem)
{
    // The account filter goes into both queries but the line filter only into the second, so a
    // table whose lines are all filtered out still comes back, with an empty list.
    const QString onde = " where CODIGOEMPRESA = :EMPRESA " + dasContas;
    const auto cabecalhos = ExecutarSQL("select * from PATTABELACTB" + onde + " order by CONTACTB", {empresa});
    const auto linhas =
        ExecutarSQL("select * from PATTABELACTBLCTO" + onde + dasLinhas + " order by CONTACTB, " + ordem + ", SEQ", {empresa});
    // SetRange below matches on the index fields, so the index has to be set first; each range
    // then leaves just the lines of one account.
    linhas->SetIndexFieldNames("CONTACTB");
    TnTabelas tabelas;
    for (; !cabecalhos->Eof(); cabecalhos->Next()) {
        TnPatTabelaCtb &tabela = tabelas.emplace_back(CriarTabelaCtbFromMapper(cabecalhos->PegarMapper<TnMapperPatTabelaCtb>()));
        linhas->SetRange({tabela.ContaCtb});
        AcrescentarLinhas(tabela, *linhas);
    }
    return tabelas;
}

}

TnTabelas TabelasCtb(int64_t empresa, const QString &contas)
{
    return Carregar(empresa, FiltroInclusion("CONTACTB", contas), {}, "TIPOLANCAMENTO, REGRAVALORLCTOCTB, NATUREZA");
}

TnTabelas TabelasCtb(int64_t empresa, const QString &contas, const QString &contasExcluidas, TTipoLancamentoTabela tipo, int natureza,
                     const QStringList &regras)
{
    const QString dasContas = FiltroInclusion("CONTACTB", contas) + TemDados(" and not(", FilterInterval("CONTACTB", contasExcluidas), ")");
    // Indexed by the enum's value, so the entries must stand in the order tltTodos, tltFiscal,
    // tltSocietario.
    const QString doTipo = std::array{"", " and TIPOLANCAMENTO = 'LF'", " and TIPOLANCAMENTO = 'LS'"}[tipo];
    TnTabelas tabelas = Carregar(empresa, dasContas, doTipo + " and NATUREZA = " + ValorParaSQL(natureza) + GetFiltroRegra(regras),
                                 "REGRAVALORLCTOCTB, NATUREZA");
    std::erase_if(tabelas, [](const TnPatTabelaCtb &tabela) { return tabela.Lancamentos.empty(); });
    return tabelas;
}

QString GetFiltroRegra(const QStringList &regras)
{
    QString alguma;
    // Both sides are put in upper case and the stored one is trimmed: "VlrEnc" finds " vlrenc "
    // but not "VlrEnc * 7".
    for (const QString &regra : regras)
        Add(alguma, "(trim(upper(REGRAVALORLCTOCTB)) = " + ValorParaSQL(regra.toUpper(), ftString) + ')', " or ");
    return TemDados(" and (", alguma, ")");
}

TnPatTabelaCtb TabelaCtb(int64_t empresa, int64_t conta)
{
    const auto linha = ExecutarSQL("select * from PATTABELACTB where " + DaTabela, {empresa, conta});
    TnPatTabelaCtb tabela = CriarTabelaCtbFromMapper(linha->PegarMapper<TnMapperPatTabelaCtb>());
    CarregarLctosTabelaCtb(tabela);
    return tabela;
}

void CarregarLctosTabelaCtb(TnPatTabelaCtb &tabela)
{
    // Appends without clearing, so the table should come without lines, or it would hold them
    // twice.
    AcrescentarLinhas(
        tabela,
        *ExecutarSQL("select * from PATTABELACTBLCTO where " + DaTabela + " order by SEQ", {tabela.CodigoEmpresa, tabela.ContaCtb}));
}

TnPatTabelaCtb CriarTabelaCtbFromMapper(const TnMapperPatTabelaCtb &linha)
{
    return {linha.CodigoEmpresa.AsInteger(), linha.ContaCtb.AsInteger(), linha.Descrisao.AsString(), {}};
}

TnPatTabelaCtbLcto CriarTabelaCtbLctoFromMapper(const TnMapperPatTabelaCtbLcto &linha)
{
    // Filled by position: the order is that of the struct, where the formula precedes the batch,
    // and not that of the mapper.
    return {linha.Seq.AsInteger(),         linha.CodigoEstab.AsInteger(),      linha.TipoLancamento.AsString(),
            linha.Natureza.AsInteger(),    linha.ContaCtbLcto.AsInteger(),     linha.CodigoHistCtb.AsInteger(),
            linha.ComplHistCtb.AsString(), linha.RegraValorLctoCtb.AsString(), linha.Lote.AsInteger()};
}

void DuplicarLancamentosTabela(int64_t empresa, int64_t origem, int64_t destino)
{
    if (!PegarTemRegistro("PATTABELACTBLCTO", DaTabela, {empresa, origem}))
        throw Exception("Duplicação cancelada, a tabela origem não possúi detalhamentos de lançamentos!");
    // With source and target the same, the delete below would wipe the very lines to be copied.
    if (origem == destino)
        return;
    try {
        TnTransacao transacao;
        LimpaRegistro("PATTABELACTBLCTO", DaTabela, {empresa, destino});
        const QString iguais =
            "CODIGOEMPRESA, SEQ, CODIGOESTAB, TIPOLANCAMENTO, NATUREZA, CODIGOHISTCTB, COMPLHISTCTB, REGRAVALORLCTOCTB, LOTE";
        // From table 100 to 200, a line that posts to 100 becomes one that posts to 200, while one
        // that posts to 110 keeps 110.
        ExecutarSQLDireto(
            QString("insert into PATTABELACTBLCTO (%1, CONTACTB, CONTACTBLCTO) "
                    "select %1, %2, case when CONTACTBLCTO = CONTACTB then %2 else CONTACTBLCTO end from PATTABELACTBLCTO where %3")
                .arg(iguais, ValorParaSQL(destino), DaTabela),
            {empresa, origem});
        transacao.Commit();
    } catch (const std::exception &erro) {
        throw Exception("Erro ao duplicar configurações: " + MensagemDe(erro));
    }
}

}
