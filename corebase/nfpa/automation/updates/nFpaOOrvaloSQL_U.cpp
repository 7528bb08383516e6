/*
 * Builds the SQL text for reading and storing INSS periods and their brackets; nothing is executed
 * here. The queries share one WHERE clause built from the periods of a downloaded list. For
 * writing, an overload of Linha turns a downloaded row into table, key and values, from which
 * TnLinha forms either the insert or the update.
 */
#include "nFpaOOrvaloSQL_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"

namespace nFpaOOrvaloSQL_U {
namespace {

// Works for any list whose rows derive from TnOrvaloPeriodo. The brackets of one period give the
// same condition, so five brackets of one date and category leave a single one after the
// duplicates are removed.
QString DosPeriodos(const auto &lista)
{
    QStringList periodos;
    for (const TnOrvaloPeriodo &linha : lista)
        periodos << "(TABELAINSSPER.DATAINICIAL = " + ValorParaSQL(linha.DataInicial, ftDate)
                + " AND TABELAINSS.CATEGORIACONTRIBUINTE = " + ValorParaSQL(linha.CategoriaContribuinte) + u')';
    periodos.removeDuplicates();
    return TemDados(" WHERE ", periodos.join(" OR "));
}

// The left join looks for a bracket of the office within the same table code and start date, and
// coalesce then puts that origin on the whole period: brackets stored with 1, 1 and 2 all come
// back as 2. Without distinct, two such brackets would double each row of the period.
QString ConsultarFaixas(const char *tabela, const char *colunas, const QString &condicao)
{
    return QString("select F.CODIGOTABINSS, F.DATAINICIAL, F.LIMITEDE, F.LIMITEATE, %2, "
                   "coalesce(REGISTROTIPO2.ORIGEMDADO, F.ORIGEMDADO) ORIGEMDADO, TABELAINSS.CATEGORIACONTRIBUINTE from %1 F "
                   "join TABELAINSSPER on TABELAINSSPER.CODIGOTABINSS = F.CODIGOTABINSS and TABELAINSSPER.DATAINICIAL = F.DATAINICIAL "
                   "join TABELAINSS on TABELAINSS.CODIGOTABINSS = F.CODIGOTABINSS "
                   "left join (select distinct CODIGOTABINSS, DATAINICIAL, ORIGEMDADO from %1 where ORIGEMDADO = %3) REGISTROTIPO2 "
                   "on REGISTROTIPO2.CODIGOTABINSS = F.CODIGOTABINSS and REGISTROTIPO2.DATAINICIAL = F.DATAINICIAL%4 order by 1, 2")
        .arg(tabela, colunas, ValorParaSQL(odUsuario), condicao);
}

/// A downloaded row as its table holds it.
struct TnLinha {
    using TnColunas = std::vector<std::pair<QString, Variant>>;
    QString Tabela;
    // Chave finds the row in an update and stays unchanged; Valores is what gets overwritten. An
    // insert writes both.
    TnColunas Chave, Valores;

    // Names and values grow side by side, starting with the origin, so that each value stands at
    // the position of its column. The row is marked as the service's, which lets a later download
    // update it.
    QString Insert() const
    {
        QStringList nomes{"ORIGEMDADO"};
        VariantList valores{odServico};
        for (const TnColunas *colunas : {&Chave, &Valores})
            for (const auto &[nome, valor] : *colunas)
                nomes << nome, valores.push_back(valor);
        return "insert into " + Tabela + " (" + nomes.join(", ") + ") values (" + ValorParaSQL(valores) + u')';
    }
    // The origin follows the values after a comma, so Valores must hold at least one column.
    QString Update() const
    {
        return "update " + Tabela + " set " + Igualar(Valores, ", ") + ", ORIGEMDADO = " + ValorParaSQL(odServico) + " where "
            + Igualar(Chave, " and ");
    }
    static QString Igualar(const TnColunas &colunas, const char *entre)
    {
        QString texto;
        for (const auto &[nome, valor] : colunas)
            Add(texto, nome + " = " + ValorParaSQL(valor), entre);
        return texto;
    }
};

TnLinha Linha(int64_t tabela, const TnOrvaloTabelaINSSPer &p)
{
    return {"TABELAINSSPER",
            {{"CODIGOTABINSS", tabela}, {"DATAINICIAL", p.DataInicial}},
            {{"SALARIOMINIMO", p.SalarioMinimo}, {"SALARIOCONTRIB", p.SalarioContrib}}};
}

// The lower limit is part of a bracket's key. A download that changes it therefore leads to a new
// row, while a changed upper limit or rate updates the old one.
TnLinha Linha(int64_t tabela, const TnOrvaloFaixaINSS &f)
{
    return {"FAIXAINSS",
            {{"CODIGOTABINSS", tabela}, {"DATAINICIAL", f.DataInicial}, {"LIMITEDE", f.LimiteDe}},
            {{"LIMITEATE", f.LimiteAte}, {"ALIQUOTA", f.Aliquota}, {"DEDUZIR", f.Deduzir}}};
}

TnLinha Linha(int64_t tabela, const TnOrvaloFaixaSalFam &f)
{
    return {"FAIXASALFAM",
            {{"CODIGOTABINSS", tabela}, {"DATAINICIAL", f.DataInicial}, {"LIMITEDE", f.LimiteDe}},
            {{"LIMITEATE", f.LimiteAte}, {"VALORSALFAM", f.ValorSalFam}}};
}

}

QString TnFpaOOrvaloSQL::ConsultarTabelaINSS() { return "SELECT CODIGOTABINSS, CATEGORIACONTRIBUINTE, DESCRTABINSS FROM TABELAINSS "; }

QString TnFpaOOrvaloSQL::ConsultarFaixaINSS(const TnOrvaloFaixaINSSList &lista)
{
    return ConsultarFaixas("FAIXAINSS", "F.ALIQUOTA, F.DEDUZIR", DosPeriodos(lista));
}

QString TnFpaOOrvaloSQL::ConsultarFaixaSalFam(const TnOrvaloFaixaSalFamList &lista)
{
    return ConsultarFaixas("FAIXASALFAM", "F.VALORSALFAM", DosPeriodos(lista));
}

// A null pointer and an empty list differ: the first asks for the single period given by date and
// category, the second sets no condition.
QString TnFpaOOrvaloSQL::ConsultarTabelaINSSPer(const TnOrvaloTabelaINSSPerList *lista, TDateTime data, TnCategoriaContribuinte categoria)
{
    return "select TABELAINSSPER.CODIGOTABINSS, DATAINICIAL, SALARIOMINIMO, SALARIOCONTRIB, ORIGEMDADO, TABELAINSS.CATEGORIACONTRIBUINTE "
           "from TABELAINSSPER join TABELAINSS on TABELAINSS.CODIGOTABINSS = TABELAINSSPER.CODIGOTABINSS"
        + (lista ? DosPeriodos(*lista) : DosPeriodos(std::vector{TnOrvaloPeriodo{data, categoria}}));
}

// The database works out the code as the highest plus one, or 1 in an empty table. The category's
// number is also the index of its description, so ccIndividual = 2 takes the third; a number
// beyond the list gives an empty text.
QString TnFpaOOrvaloSQL::InsertTabelaINSS(TnCategoriaContribuinte categoria)
{
    const QStringList descricoes{"Empregado, Doméstico, Avulso", "Diretores, Autônomos/Cooperat", "Contrib Individ e Facultativo",
                                 "Contrib Individ Filantrop(20%)"};
    return "insert into TABELAINSS (CODIGOTABINSS, CATEGORIACONTRIBUINTE, VALORMINRECOL, DESCRTABINSS) "
           "values ((select coalesce(max(CODIGOTABINSS), 0) + 1 from TABELAINSS), "
        + ValorParaSQL(VariantList{categoria, 10.0, descricoes.value(categoria)}) + u')';
}

// The type of the second argument chooses the overload of Linha, and with it the table and key.
QString TnFpaOOrvaloSQL::InsertTabelaINSSPer(int64_t tabela, const TnOrvaloTabelaINSSPer &periodo)
{
    return Linha(tabela, periodo).Insert();
}
QString TnFpaOOrvaloSQL::UpdateTabelaINSSPer(int64_t tabela, const TnOrvaloTabelaINSSPer &periodo)
{
    return Linha(tabela, periodo).Update();
}
QString TnFpaOOrvaloSQL::InsertFaixaINSS(int64_t tabela, const TnOrvaloFaixaINSS &faixa) { return Linha(tabela, faixa).Insert(); }
QString TnFpaOOrvaloSQL::UpdateFaixaINSS(int64_t tabela, const TnOrvaloFaixaINSS &faixa) { return Linha(tabela, faixa).Update(); }
QString TnFpaOOrvaloSQL::InsertFaixaSalFam(int64_t tabela, const TnOrvaloFaixaSalFam &faixa) { return Linha(tabela, faixa).Insert(); }
QString TnFpaOOrvaloSQL::UpdateFaixaSalFam(int64_t tabela, const TnOrvaloFaixaSalFam &faixa) { return Linha(tabela, faixa).Update(); }

}
