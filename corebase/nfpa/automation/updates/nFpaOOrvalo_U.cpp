/*
 * Refreshes eSocial's settings and the INSS tables from the data service, at most once a day after
 * success. The INSS lists are downloaded first and then stored in one transaction, periods before
 * brackets. Gravar decides for each row whether to insert, update or skip it, with TnTabelas
 * supplying the table code of the row's category.
 */
#include "nFpaOOrvalo_U.h"
#include "nBlockCommand.h"
#include "nFpaOOrvaloESocial_U.h"
#include "nFpaOOrvaloSQL_U.h"
#include "nFpaOrvaloDados.h"
#include "nLogDebug.h"
#include "nProgresso.h"
#include "nTransacao.h"

using namespace nFpaOOrvaloSQL_U;
using SQL = TnFpaOOrvaloSQL;

namespace nFpaOOrvalo_U {
namespace {

/// The amounts are named in the order of the row's members.
template <class T> std::vector<T> Baixar(const QString &chave, auto... valores)
{
    // The inner braces fill the period and the expanded names fill the members after it. All of
    // these are doubles, so two names in the wrong order would compile and exchange their amounts.
    std::vector<T> lista;
    for (const TnLinhaOrvalo &linha : BaixarDoOrvalo("api/v1/Inss/PegarItemsPorChave/" + chave))
        lista.push_back({{linha.Data("dataInicial"), TnCategoriaContribuinte(linha["categoriaContribuinte"].AsInteger())},
                         linha[valores].AsFloat()...});
    return lista;
}

/// The first table of a category; one is made where there is none.
class TnTabelas {
public:
    int64_t operator[](TnCategoriaContribuinte categoria)
    {
        // The database assigns the code of a new table, so the list must be read again before the
        // row can be found.
        if (!tabelas->Locate("CATEGORIACONTRIBUINTE", categoria)) {
            ExecutarSQLDireto(SQL::InsertTabelaINSS(categoria));
            RefreshSQL(*tabelas);
            tabelas->Locate("CATEGORIACONTRIBUINTE", categoria);
        }
        return (*tabelas)["CODIGOTABINSS"].AsInteger();
    }

private:
    // Sorted by code, so that the lowest one wins where a category has several tables.
    std::unique_ptr<TnClientDataSet> tabelas = ExecutarSQL(SQL::ConsultarTabelaINSS() + "ORDER BY 1");
};

template <class T>
void Gravar(const std::vector<T> &lista, TnTabelas &tabelas, const QString &consulta, QString (*incluir)(int64_t, const T &),
            QString (*alterar)(int64_t, const T &))
{
    const auto gravadas = ExecutarSQL(consulta);
    // Brackets whose period is missing are there without being found.
    TConvBlockCommand bloco({neKeyViolation});
    for (const T &linha : lista) {
        const int64_t tabela = tabelas[linha.CategoriaContribuinte];
        // This search goes by period alone and finds any of its brackets. That is enough, since
        // the query reports the office's origin on all brackets of a period that has one.
        bool existe = gravadas->Locate("CODIGOTABINSS;DATAINICIAL", VariantList{tabela, linha.DataInicial});
        // The office's period gets no further brackets either: they would overlap its own.
        if (existe && (*gravadas)["ORIGEMDADO"].AsInteger() == odUsuario)
            continue;
        // Rows with a lower limit are brackets and must match on it too; for periods this step
        // isn't compiled. A new bracket in a period of the service thus becomes an insert.
        if constexpr (requires { linha.LimiteDe; })
            existe = gravadas->Locate("CODIGOTABINSS;DATAINICIAL;LIMITEDE", VariantList{tabela, linha.DataInicial, linha.LimiteDe});
        if (!existe)
            bloco.Add(incluir(tabela, linha));
        else if ((*gravadas)["ORIGEMDADO"].AsInteger() == odServico)
            bloco.Add(alterar(tabela, linha));
    }
    bloco.ExecutarComTransacao();
}

}

void TnfpaoOrvaloTabelaINSS::Executar()
{
    // Downloading before the transaction keeps it from staying open during network calls. A
    // download error also leaves here unchanged, without the general message below.
    const auto periodos = Baixar<TnOrvaloTabelaINSSPer>("TABELAINSSPER", "salarioMinimo", "salarioContrib");
    const auto familia = Baixar<TnOrvaloFaixaSalFam>("FAIXASALFAM", "limiteDe", "limiteAte", "valorSalFam");
    const auto faixas = Baixar<TnOrvaloFaixaINSS>("FAIXAINSS", "limiteDe", "limiteAte", "aliquota", "deduzir");
    try {
        TnTransacao transacao;
        TnTabelas tabelas;
        // The queries for brackets join TABELAINSSPER, so the periods have to be stored first.
        Gravar(periodos, tabelas, SQL::ConsultarTabelaINSSPer(&periodos), SQL::InsertTabelaINSSPer, SQL::UpdateTabelaINSSPer);
        Gravar(familia, tabelas, SQL::ConsultarFaixaSalFam(familia), SQL::InsertFaixaSalFam, SQL::UpdateFaixaSalFam);
        Gravar(faixas, tabelas, SQL::ConsultarFaixaINSS(faixas), SQL::InsertFaixaINSS, SQL::UpdateFaixaINSS);
        transacao.Commit();
    } catch (const Exception &erro) {
        LogDebug(erro.Message());
        throw Exception("Ocorreu um erro na atualização dos dados de INSS provenientes do Orvalo.");
    }
}

bool TnFpaOOrvalo::ValidaPodeAtualizar()
{
    // Compares whole days: after a success today, the next update can run tomorrow.
    const Variant opcoes = PegarValorCampo("OPCAOSISTEMA", "ATUALIZARORVALOAUTO, DATAATUALIZAORVALO");
    return opcoes[0].AsInteger() == 1 && Date() > opcoes[1].AsDateTime();
}

void TnFpaOOrvalo::Executar()
{
    if (!ValidaPodeAtualizar())
        return;
    const auto progresso = CriarProgresso();
    progresso->MostrarTexto("Aguarde Atualizando Tabelas WebServer...");
    try {
        nFpaOOrvaloESocial_U::TnFpaOOrvaloESocial().Executar();
        TnfpaoOrvaloTabelaINSS().Executar();
        // Reached only if the INSS update didn't throw, so a failure there is tried again on the
        // next call. Failures of the eSocial part are caught inside it and don't hold the date
        // back.
        ExecutarSQLDireto("UPDATE OPCAOSISTEMA SET DATAATUALIZAORVALO = {fn CURDATE()}");
    } catch (const Exception &erro) {
        LogDebug(erro.Message());
    }
}

}
