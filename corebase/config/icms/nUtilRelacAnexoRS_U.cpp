/*
 * Finds the annex items for a CFOP and an NCM code at a date. Tabelas supplies the establishment's
 * tables, from memory or through LerTabelas; BuscarConfig picks the one in force, and GetConfig
 * looks in it for an exception before it falls back on the defaults.
 */
#include "nUtilRelacAnexoRS_U.h"
#include "nUtilDB.h"
#include "nUtilGetters_U.h"
#include "nUtilMascara.h"
#include "nUtilProduto_U.h"

using namespace nUtilGetters_U;

namespace nUtilRelacAnexoRS_U {

N_CONTROLE(TnUtilRelacAnexoRS, ControleRelacAnexoRS)

TAnexos TDadosTabela::GetConfig(int64_t cfop, QString ncm) const
{
    if (const TAnexos *anexos = Achar(PorCFOP, cfop))
        return *anexos;
    // Drops one level at a time until a code is known. A code of four characters or fewer isn't
    // shortened further, but is still looked up below.
    while (!PorNCM.contains(ncm) && ncm.size() >= 5)
        ncm = RetirarUltimoNivelClassificacao(ncm);
    const TAnexos *anexos = Achar(PorNCM, ncm);
    return anexos ? *anexos : Padrao;
}

TConfigAnexo TnUtilRelacAnexoRS::BuscarConfig(TDateTime data, int64_t cfop, const QString &ncm)
{
    const TnTabelas &tabelas = Tabelas();
    // With tables from 1 January and 1 July, 30 June gets the first and 1 July the second; a date
    // before 1 January has none and gets zeros.
    const auto seguinte = tabelas.upper_bound(data);
    const TAnexos anexos = seguinte == tabelas.begin() ? TAnexos() : std::prev(seguinte)->second.GetConfig(cfop, ncm);
    return {data, cfop, ncm, anexos.AnexoVa, anexos.AnexoVb};
}

TConfigAnexo TnUtilRelacAnexoRS::BuscarConfig(TDateTime data, int64_t cfop, int64_t produto)
{
    auto &produtos = nUtilProduto_U::ControleProduto();
    produtos.SetCodigoEmpresa(CodigoEmpresa);
    // A product that isn't found is asked with an empty code, so its CFOP can still decide.
    return BuscarConfig(data, cfop, produtos.EncontrarProduto(produto) ? produtos.Produto().CODIGONCM.AsString() : QString());
}

const TnUtilRelacAnexoRS::TnTabelas &TnUtilRelacAnexoRS::Tabelas()
{
    // The map is keyed by establishment alone, so the tables of another company must go before the
    // lookup.
    if (std::exchange(empresaLida, CodigoEmpresa) != CodigoEmpresa)
        LimparChave();
    const TnTabelas *lidas = Achar(filiais, CodigoEstab);
    // An establishment without tables is stored too, as an empty map, and isn't queried again. The
    // reference holds until LimparChave.
    return lidas ? *lidas : filiais.emplace(CodigoEstab, LerTabelas()).first->second;
}

TnUtilRelacAnexoRS::TnTabelas TnUtilRelacAnexoRS::LerTabelas() const
{
    std::map<int64_t, TDadosTabela> porCodigo;
    const auto ler = [&](const char *tabela, const char *coluna, auto guardar) {
        const auto linhas = ExecutarSQL(
            QString("select CODIGOTABELA, %1, ANEXORSVA, ANEXORSVB from %2 where %3 order by CODIGOTABELA").arg(coluna, tabela, DoEstab),
            {CodigoEmpresa, CodigoEstab});
        for (; !linhas->Eof(); linhas->Next())
            guardar(porCodigo[linhas->Fields(0).AsInteger()], linhas->Fields(1),
                    TAnexos{linhas->Fields(2).AsInteger(), linhas->Fields(3).AsInteger()});
    };
    TnTabelas tabelas;
    ler("RELACANEXORSCFOP", "CODIGOCFOP",
        [](TDadosTabela &tabela, const TField &cfop, TAnexos anexos) { tabela.PorCFOP.emplace(cfop.AsInteger(), anexos); });
    ler("RELACANEXORSNCM", "CODIGONCM",
        [](TDadosTabela &tabela, const TField &ncm, TAnexos anexos) { tabela.PorNCM.emplace(ncm.AsString(), anexos); });
    // Must come last, because it moves each table out of porCodigo with the exceptions gathered so
    // far. Exceptions whose code has no row here are dropped, and of two tables with the same
    // first day the higher code stays.
    ler("RELACANEXORS", "DATAINICIAL", [&](TDadosTabela &tabela, const TField &inicio, TAnexos anexos) {
        tabela.Padrao = anexos;
        tabelas[inicio.AsDateTime()] = std::move(tabela);
    });
    return tabelas;
}

}
