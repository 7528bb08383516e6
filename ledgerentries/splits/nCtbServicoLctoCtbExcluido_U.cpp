/*
 * Copies entries and their splits from the live tables to log tables, and back under a new key.
 * The repository builds the SQL from column lists it reads from the database when constructed; the
 * service decides which statements run and wraps them in transactions. The copies of one entry
 * made by Guardar carry the same IDLCTOCTBEXCL, and a restore finds them by it. Copying has to
 * happen while the live rows still exist, since the statements select from them.
 */
#include "nCtbServicoLctoCtbExcluido_U.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilOpcaoIFRS_U.h"

namespace nCtbServicoLctoCtbExcluido_U {

// With 250 items and porGrupo 100 the result is three conditions of 100, 100 and 50 items, joined
// by "or"; the outer brackets keep that "or" from reaching conditions around it. Empty items are
// skipped. porGrupo must be above 0, because it is the step of the loop.
QString CriarFiltroIn(const QString &coluna, const QString &lista, int porGrupo)
{
    const QStringList itens = lista.split(';', Qt::SkipEmptyParts);
    QString condicao;
    for (qsizetype i = 0; i < itens.size(); i += porGrupo)
        Add(condicao, FilterInterval(coluna, itens.mid(i, porGrupo).join(';')), " or ");
    return TemDados("(", condicao, ")");
}

// The result can only follow an existing condition, as it starts with "and"; both callers put the
// company in front. Bounds include their own value.
QString MontarFiltroParansLctoCtbExcl(const TParansLctoCtbExcl &parans, const QString &prefixo)
{
    const QString tabela = TemDados("", prefixo, ".");
    QString filtro;
    const auto comparar = [&](const char *coluna, const char *operador, bool pedido, const Variant &valor) {
        if (pedido)
            filtro += " and " + ValorParaSQL(tabela + coluna, operador, valor);
    };
    const auto naLista = [&](const char *coluna, const QString &lista, TnTipoInclusao tipo = ntiNumero) {
        filtro += FilterInterval(tabela + coluna, lista, true, tipo);
    };
    comparar("DATALCTOCTB", ">=", bool(parans.DataInicial), parans.DataInicial);
    comparar("DATALCTOCTB", "<=", bool(parans.DataFinal), parans.DataFinal);
    if (!parans.ContaCtb.isEmpty())
        filtro += " and (" + CriarFiltroIn(tabela + "CONTACTBDEB", parans.ContaCtb, 100) + " or "
            + CriarFiltroIn(tabela + "CONTACTBCRED", parans.ContaCtb, 100) + ")";
    naLista("CODIGOESTAB", parans.CodigoEstab);
    comparar("CHAVELCTOCTB", ">=", parans.ChaveInicial != 0, parans.ChaveInicial);
    comparar("CHAVELCTOCTB", "<=", parans.ChaveFinal != 0, parans.ChaveFinal);
    comparar("TRANSCTB", ">=", parans.TransCtbInicial != 0, parans.TransCtbInicial);
    comparar("TRANSCTB", "<=", parans.TransCtbFinal != 0, parans.TransCtbFinal);
    naLista("CODIGOHISTCTB", parans.CodigoHistCtb);
    if (!parans.ComplementoHist.isEmpty())
        filtro += " and upper(" + tabela + "COMPLHIST) like " + ValorParaSQL("%" + parans.ComplementoHist.toUpper() + "%");
    comparar("NUMERODCTO", "=", !parans.NumDocumento.isEmpty(), Trim(parans.NumDocumento));
    naLista("CODIGOUSUARIO", parans.CodigoUsuario);
    // Origins are compared as text, while the other lists hold numbers.
    naLista("CODIGOORIGLCTOCTB", parans.OrigemLcto, ntiTexto);
    naLista("CODIGOLOTECTB", parans.Lote);
    return filtro;
}

// ---- statements

using Repositorio = TnCtbServicoLctoCtbExcluidoRepositorio;

Repositorio::TnCtbServicoLctoCtbExcluidoRepositorio()
{
    for (TnTabela *tabela : {&lancamentos, &gerenciais, &atividades}) {
        // A key of -1 is meant to match no row: what is wanted is the column names of the empty
        // result. They are read once, so the object keeps them for its whole life.
        const auto vazia = ExecutarSQL("select * from " + tabela->Viva + " where " + Um(-1, -1));
        for (int i = 0; i < vazia->FieldCount(); ++i)
            tabela->Campos << vazia->Fields(i).FieldName;
    }
}

QString Repositorio::Um(int64_t empresa, int64_t chave)
{
    return QString("CODIGOEMPRESA = %1 and CHAVELCTOCTB = %2").arg(empresa).arg(chave);
}

QString Repositorio::Guardar(const TnTabela &tabela, const QString &condicao, int64_t id)
{
    const QString campos = tabela.Campos.join(", ");
    // The id goes first in both lists, so the positions still match: id 7 gives "(IDLCTOCTBEXCL,
    // …) select 7, …". With id 0 it is missing from both.
    return Format(
        "insert into %s (%s) select %s from %s where %s",
        {tabela.Log, id ? "IDLCTOCTBEXCL, " + campos : campos, id ? QString::number(id) + ", " + campos : campos, tabela.Viva, condicao});
}

QString Repositorio::Devolver(const TnTabela &tabela, int64_t id, int64_t chave)
{
    QStringList valores = tabela.Campos;
    // Only the select list changes. For key 12 the number 12 stands where CHAVELCTOCTB was read,
    // and the other columns, the company among them, come from the log row.
    valores[valores.indexOf("CHAVELCTOCTB")] = QString::number(chave);
    return Format("insert into %s (%s) select %s from %s where IDLCTOCTBEXCL = %d",
                  {tabela.Viva, tabela.Campos.join(", "), valores.join(", "), tabela.Log, id});
}

QString Repositorio::GetSQLInsertLctoCtbExclColetivo(int64_t empresa, const TParansLctoCtbExcl &parans) const
{
    // One statement copies many entries, so no single id can be given. Splits could not be tied to
    // their entry this way, which is why the service uses it when neither kind of split is in use.
    return Guardar(lancamentos, "CODIGOEMPRESA = " + ValorParaSQL(empresa) + MontarFiltroParansLctoCtbExcl(parans), 0);
}

QString Repositorio::GetSQLChaveLctoCtbColetivo(int64_t empresa, const TParansLctoCtbExcl &parans) const
{
    // Subselects with max keep one row per entry however many splits it has, and give null where
    // it has none. The alias L tells the entry's columns from those of the split tables.
    return "select L.CHAVELCTOCTB, "
           "(select max(G.CODIGOCENTROCUSTO) from LCTOGER G where L.CODIGOEMPRESA = G.CODIGOEMPRESA and L.CHAVELCTOCTB = G.CHAVELCTOCTB) CODIGOCENTROCUSTO, "
           "(select max(A.CODIGOATIVDIF) from LCTOATIVDIFERENC A where L.CODIGOEMPRESA = A.CODIGOEMPRESA and L.CHAVELCTOCTB = A.CHAVELCTOCTB) CODIGOATIVDIF "
           "from LCTOCTB L where L.CODIGOEMPRESA = "
        + ValorParaSQL(empresa) + MontarFiltroParansLctoCtbExcl(parans, "L");
}

QString Repositorio::GetSQLDeleteLctoCtbExclIndividual(int64_t id) const
{
    return "delete from LCTOCTBEXCLUIDO where IDLCTOCTBEXCL = " + ValorParaSQL(id);
}

// ---- the service

bool TnServicoLctoCtbExcluido::VerificarUtilizaAtividades() const
{
    auto &ifrs = nUtilOpcaoIFRS_U::ControleOpcaoIFRS();
    // The option object has to know the company before it is asked.
    ifrs.CodigoEmpresa = CodigoEmpresa;
    return ifrs.EhOptanteIFRS() && ifrs.CTRLAATIVIDADE();
}

bool TnServicoLctoCtbExcluido::VerificarUtilizaCentroCusto() const
{
    return PegarValorCampo("CFGEMPRESACTB", "UTILCENTROCUSTO", "CODIGOEMPRESA = :EMPRESA", {CodigoEmpresa}).AsString() == "1";
}

void TnServicoLctoCtbExcluido::Guardar(int64_t chave, bool gerenciais, bool atividades) const
{
    TnTransacao transacao;
    // Drawn before the inserts, so that the entry and its splits get the same id.
    const int64_t id = PegarProximaSequence("GEN_IDLCTOCTBEXCL");
    ExecutarSQLDireto(sql.GetSQLInsertLctoCtbExclIndividual(CodigoEmpresa, chave, id));
    if (gerenciais)
        ExecutarSQLDireto(sql.GetSQLInsertLctoGerExclIndividual(CodigoEmpresa, chave, id));
    if (atividades)
        ExecutarSQLDireto(sql.GetSQLInsertLctoAtivExclIndividual(CodigoEmpresa, chave, id));
    transacao.Commit();
}

void TnServicoLctoCtbExcluido::InserirLctoCtbExclIndividual(int64_t chave) const
{
    // Either option copies both kinds of split; where an entry has none, the insert from select
    // adds no row.
    const bool rateios = VerificarUtilizaCentroCusto() || VerificarUtilizaAtividades();
    Guardar(chave, rateios, rateios);
}

void TnServicoLctoCtbExcluido::InserirLctoCtbExclColetivo(const TParansLctoCtbExcl &parans) const
{
    TnTransacao transacao;
    // Without splits a single statement is enough. Otherwise the entries are copied one by one,
    // each with its own id, and the nulls in the key query spare the inserts that would find
    // nothing.
    if (!VerificarUtilizaCentroCusto() && !VerificarUtilizaAtividades())
        ExecutarSQLDireto(sql.GetSQLInsertLctoCtbExclColetivo(CodigoEmpresa, parans));
    else
        for (const auto chaves = ExecutarSQL(sql.GetSQLChaveLctoCtbColetivo(CodigoEmpresa, parans)); !chaves->Eof(); chaves->Next())
            Guardar(chaves->Fields(0).AsInteger(), !chaves->Fields(1).IsNull(), !chaves->Fields(2).IsNull());
    transacao.Commit();
}

void TnServicoLctoCtbExcluido::ExcluirLctoCtbExclIndividual(int64_t id) const
{
    ExecutarSQLDireto(sql.GetSQLDeleteLctoCtbExclIndividual(id));
}

void TnServicoLctoCtbExcluido::RestaurarLctoCtbExclIndividual(int64_t id, int64_t chave, bool temGerencial, bool temAtiv) const
{
    TnTransacao transacao;
    // No row inserted means that the log has no such id; the exception leaves before the commit
    // and before any split is put back.
    if (ExecutarSQLDireto(sql.GetSQLInsertLctoCtbIndividual(id, chave)) == 0)
        throw Exception(QString("O lançamento excluído %1 não está mais guardado.").arg(id));
    if (temGerencial)
        ExecutarSQLDireto(sql.GetSQLInsertLctoGerIndividual(id, chave));
    if (temAtiv)
        ExecutarSQLDireto(sql.GetAQLInsertLctoAtivIndividual(id, chave));
    // Last, because the inserts above read the log under this id.
    ExcluirLctoCtbExclIndividual(id);
    transacao.Commit();
}

}
