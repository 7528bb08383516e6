#pragma once
#include "nClientDataSet.h"

/// The rules by which a company posts its fixed assets: a table for each asset account, and in it a line for each side of an entry.
namespace nPatTabelaCtb {

struct TnPatTabelaCtbLcto {
    int64_t Seq = 0;
    int64_t CodigoEstab = 0; ///< 0: all
    QString TipoLancamento;
    int64_t Natureza = 0; ///< 1 debit, -1 credit
    int64_t ContaCtbLcto = 0;
    int64_t CodigoHistCtb = 0;
    QString ComplHistCtb;
    QString RegraValorLctoCtb;
    int64_t Lote = 0;
};

struct TnPatTabelaCtb {
    int64_t CodigoEmpresa = 0, ContaCtb = 0;
    QString Descrisao;
    std::vector<TnPatTabelaCtbLcto> Lancamentos;
};
using TnTabelas = std::vector<TnPatTabelaCtb>;

struct TnMapperPatTabelaCtb : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(ContaCtb);
    N_CAMPO(Descrisao);
};

struct TnMapperPatTabelaCtbLcto : TnMapa {
    N_CAMPO(Seq);
    N_CAMPO(CodigoEstab);
    N_CAMPO(TipoLancamento);
    N_CAMPO(Natureza);
    N_CAMPO(ContaCtbLcto);
    N_CAMPO(CodigoHistCtb);
    N_CAMPO(ComplHistCtb);
    N_CAMPO(Lote);
    N_CAMPO(RegraValorLctoCtb);
};

enum TTipoLancamentoTabela { tltTodos, tltFiscal, tltSocietario };

/// Accounts are given as inclusion lists; a blank one means all.
namespace TnPatRepositorioTabelaCtb {

/// By account. Lines stand by type, formula and side, so that a credit comes just before its debit.
TnTabelas TabelasCtb(int64_t empresa, const QString &contas = {});
/// Only the lines of that type and side whose whole formula is one of these (without any: whatever it is), and only tables that
/// have such lines.
TnTabelas TabelasCtb(int64_t empresa, const QString &contas, const QString &contasExcluidas, TTipoLancamentoTabela tipo, int natureza,
                     const QStringList &regras);
/// All zeros when there is none.
TnPatTabelaCtb TabelaCtb(int64_t empresa, int64_t conta);
void CarregarLctosTabelaCtb(TnPatTabelaCtb &tabela);
QString GetFiltroRegra(const QStringList &regras);

TnPatTabelaCtb CriarTabelaCtbFromMapper(const TnMapperPatTabelaCtb &linha);
TnPatTabelaCtbLcto CriarTabelaCtbLctoFromMapper(const TnMapperPatTabelaCtbLcto &linha);

/// Replaces the lines of an existing table, all or none. A line that posts to its table's own account then posts to the target's.
void DuplicarLancamentosTabela(int64_t empresa, int64_t origem, int64_t destino);

}

}
