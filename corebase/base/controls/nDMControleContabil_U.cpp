#include "nDMControleContabil_U.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nDMControleContabil_U {
namespace {

constexpr const char *Ordem = "CodigoEmpresa;CodigoTabCtb;Seq";
constexpr const char *DaConta = "CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA";

}

TnDMControleContabil::TnDMControleContabil()
{
    cdsTabelaCtb.FieldDefs = {{"CodigoEmpresa", ftInteger},
                              {"CodigoTabCtb", ftInteger},
                              {"Seq", ftInteger},
                              {"CodigoEstab", ftInteger},
                              {"OrigemContaCtb", ftSmallint},
                              {"NaturLctoCtb", ftSmallint},
                              {"ContaCtb", ftLargeint},
                              {"CodigoHistCtb", ftInteger},
                              {"ComplHistCtb", ftString, 300},
                              {"ComplHistCtbInformar", ftString, 1},
                              {"RegraValorLctoCtb", ftString, 100},
                              {"Automatico", ftString, 1},
                              {"LancaGerencial", ftString, 1},
                              {"FormaTabCtbFis", ftSmallint}};
    cdsTabelaCtb.nLogChanges = false;
    cdsTabelaCtb.CreateDataSet();
    cdsTabelaCtb.SetIndexFieldNames(Ordem);
}

void TnDMControleContabil::Refresh()
{
    LimparTabelaCtb();
    LimparContaCtb();
    LimparHistoricoCtb();
}

void TnDMControleContabil::TabelaGravada(const QString &tabela)
{
    desatualizado |= EhTabela(tabela, {"TABELACTB", "CFG", "PLESPECCENCUS"});
    if (EhTabela(tabela, {"PLANOESPEC"}))
        contas.clear();
    if (EhTabela(tabela, {"HISTORICOCTB"}))
        historicos.clear();
}

// ---- tables

QString TnDMControleContabil::GerarFiltroTabelaCtb(int64_t empresa, int64_t tabela, bool) const
{
    return QString(" CodigoEmpresa = %1 and CodigoTabCtb = %2").arg(empresa).arg(tabela);
}

bool TnDMControleContabil::Mostrar(int64_t empresa, int64_t tabela)
{
    if (cdsTabelaCtb.Filtered())
        cdsTabelaCtb.SetFiltered(false);
    if (cdsTabelaCtb.IndexFieldNames() != Ordem)
        cdsTabelaCtb.SetIndexFieldNames(Ordem);
    cdsTabelaCtb.SetRange({empresa, tabela});
    cdsTabelaCtb.First();
    return !cdsTabelaCtb.IsEmpty();
}

bool TnDMControleContabil::FiltrarTabelaCtb(int64_t empresa, int64_t tabela, bool carregar)
{
    if (std::exchange(desatualizado, false))
        LimparTabelaCtb();
    if (carregar && !tabelas.contains({empresa, tabela}))
        CarregarTabelaCtb(empresa, tabela);
    return Mostrar(empresa, tabela);
}

bool TnDMControleContabil::CarregarTabelaCtb(int64_t empresa, int64_t tabela)
{
    Retirar(empresa, tabela);
    if (const QString sql = GerarSQLTabelaCtb(); !sql.isEmpty())
        for (const auto linhas = ExecutarSQL(sql + " where " + GerarFiltroTabelaCtb(empresa, tabela, true)); !linhas->Eof(); linhas->Next())
            IncluirLinha(empresa, tabela, *linhas);
    tabelas.insert({empresa, tabela});
    return Mostrar(empresa, tabela);
}

void TnDMControleContabil::IncluirLinha(int64_t empresa, int64_t tabela, const TnClientDataSet &linha)
{
    TnClientDataSet &cds = cdsTabelaCtb;
    TnEdicao edicao(cds, TnEdicao::Nova);
    SincronizeDataSetValues(linha, cds);
    const int64_t estab = cds["CodigoEstab"].AsInteger(), conta = cds["ContaCtb"].AsInteger();
    cds["CodigoEmpresa"] = empresa;
    cds["CodigoTabCtb"] = tabela;
    cds["CodigoEstab"] = estab;
    cds["Automatico"] = conta != 0 && !cds["ComplHistCtbInformar"].AsBoolean() ? "1" : "0";
    cds["LancaGerencial"] = LancaGerencial(empresa, estab != 0 ? estab : 1, conta) ? "1" : "0";
    edicao.Post();
}

bool TnDMControleContabil::LancaGerencial(int64_t empresa, int64_t estab, int64_t conta)
{
    auto *opcoes = GetControleEstabProp();
    return conta != 0 && opcoes && opcoes->UsaGerencial(empresa, estab)
        && opcoes->LancaGerencial(PegarValorCampo("PLANOESPEC", "CLASSIFCONTA", DaConta, {empresa, conta}).AsString());
}

void TnDMControleContabil::Retirar(int64_t empresa, int64_t tabela)
{
    tabelas.erase({empresa, tabela});
    while (Mostrar(empresa, tabela))
        cdsTabelaCtb.Delete();
}

void TnDMControleContabil::AtualizarTabelaCtb(int64_t empresa, int64_t tabela) { Retirar(empresa, tabela); }

void TnDMControleContabil::LimparTabelaCtb()
{
    // One by one, so that a descendant drops what it has made of each.
    for (const auto &[empresa, tabela] : std::exchange(tabelas, {}))
        AtualizarTabelaCtb(empresa, tabela);
}

bool TnDMControleContabil::TodasAsLinhas(int64_t empresa, int64_t tabela, const std::function<bool(const TnClientDataSet &)> &teste)
{
    bool todas = FiltrarTabelaCtb(empresa, tabela);
    cdsTabelaCtb.ForEach([&] { todas = todas && teste(cdsTabelaCtb); });
    return todas;
}

bool TnDMControleContabil::ChecarTabelaCtbRegra(int64_t empresa, int64_t tabela)
{
    return TodasAsLinhas(empresa, tabela,
                         [](const TnClientDataSet &linha) { return !linha["RegraValorLctoCtb"].AsString().trimmed().isEmpty(); });
}

bool TnDMControleContabil::ChecarTabelaCtbAnalitica(int64_t empresa, int64_t tabela)
{
    return TodasAsLinhas(empresa, tabela, [&](const TnClientDataSet &linha) {
        const int64_t conta = linha["ContaCtb"].AsInteger();
        return conta == 0 || ChecarContaCtb(empresa, conta);
    });
}

bool TnDMControleContabil::ChecarTabelaCtbVlrContabil(int64_t empresa, int64_t tabela)
{
    return TodasAsLinhas(empresa, tabela, [](const TnClientDataSet &linha) {
        return !linha["RegraValorLctoCtb"].AsString().trimmed().compare("vlrContabil", Qt::CaseInsensitive);
    });
}

bool TnDMControleContabil::ChecarTabelaCtbEstabDist(int64_t empresa, int64_t tabela)
{
    return FiltrarTabelaCtb(empresa, tabela)
        && !TodasAsLinhas(empresa, tabela, [](const TnClientDataSet &linha) { return linha["CodigoEstab"].AsInteger() == 0; });
}

int64_t TnDMControleContabil::FormaTabelaCtb(int64_t empresa, int64_t tabela)
{
    return FiltrarTabelaCtb(empresa, tabela) ? cdsTabelaCtb["FormaTabCtbFis"].AsInteger() : 0;
}

// ---- accounts and histories. A no isn't remembered: the missing one may be made at any moment.

bool TnDMControleContabil::ChecarContaCtb(int64_t empresa, int64_t conta)
{
    return contas.contains({empresa, conta}) || CarregarContaCtb(empresa, conta);
}

bool TnDMControleContabil::CarregarContaCtb(int64_t empresa, int64_t conta)
{
    contas.erase({empresa, conta});
    return PegarTemRegistro("PLANOESPEC", QString(DaConta) + " and coalesce(TIPOCONTA, 2) <> 1", {empresa, conta})
        && contas.insert({empresa, conta}).second;
}

bool TnDMControleContabil::ChecarHistoricoCtb(int64_t historico)
{
    return historicos.contains(historico) || CarregarHistoricoCtb(historico);
}

bool TnDMControleContabil::CarregarHistoricoCtb(int64_t historico)
{
    historicos.erase(historico);
    return PegarTemRegistro("HISTORICOCTB", "CODIGOHISTCTB = :HISTORICO", {historico}) && historicos.insert(historico).second;
}

}
