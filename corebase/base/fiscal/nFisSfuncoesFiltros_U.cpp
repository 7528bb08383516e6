#include "nFisSfuncoesFiltros_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilMascara.h"

namespace nFisSfuncoes_U {

namespace {

QString FiltroEstab(const QString &alias, int64_t empresa, int64_t estab)
{
    return QString(" %1.CODIGOEMPRESA = %2 and %1.CODIGOESTAB = %3").arg(alias).arg(empresa).arg(estab);
}

QString Algum(const QStringList &testes) { return testes.isEmpty() ? "(1 = 0)" : "(" + testes.join(" or ") + ")"; }

}

QString MontarFiltroSQLEmpDataLctoFis(const QString &alias, int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal,
                                      const QString &colunaData)
{
    return FiltroEstab(alias, empresa, estab)
        + QString(" and %1 between %2 and %3")
              .arg(colunaData.isEmpty() ? alias + ".DATALCTOFIS" : colunaData, ValorParaSQL(dataInicial, ftDate),
                   ValorParaSQL(dataFinal, ftDate));
}

QString MontarFiltroSQLEmpCFOP(const QString &alias, int64_t empresa, int64_t estab, int64_t cfop)
{
    return FiltroEstab(alias, empresa, estab) + QString(" and %1.CODIGOCFOP = %2").arg(alias).arg(cfop);
}

QString MontarFiltroCFOP(const std::vector<int64_t> &codigos)
{
    QString lista;
    for (const int64_t codigo : codigos)
        Add(lista, QString::number(codigo), ", ");
    return lista;
}

QString MontarFiltroOperacao(const std::vector<int64_t> &codigos) { return MontarFiltroCFOP(codigos); }
QString MontarFiltroCstICMS(const std::vector<int64_t> &codigos) { return MontarFiltroCFOP(codigos); }

QString MontarFiltroOperacao(const std::vector<double> &codigos)
{
    std::vector<int64_t> inteiros;
    std::ranges::transform(codigos, std::back_inserter(inteiros), Round);
    return MontarFiltroOperacao(inteiros);
}

QString MontarFiltroCFOP(const QStringList &prefixos, const QString &coluna)
{
    QStringList testes;
    for (const QString &prefixo : prefixos)
        testes << "(" + coluna + " like(" + ValorParaSQL(prefixo + "%") + "))";
    return " " + Algum(testes) + " ";
}

QString MontarFiltroCFOP(std::vector<int64_t> codigos, const QString &coluna)
{
    std::ranges::sort(codigos);
    QStringList faixas;
    for (size_t i = 0; i < codigos.size(); ++i) {
        const int64_t de = codigos[i];
        while (i + 1 < codigos.size() && codigos[i + 1] <= codigos[i] + 1)
            ++i;
        const int64_t ate = codigos[i];
        faixas << (de == ate ? QString::number(de) : QString("%1..%2").arg(de).arg(ate));
        faixas << QString("%1..%2").arg(de * 1000).arg(ate * 1000 + 999);
    }
    return " " + (faixas.isEmpty() ? Algum({}) : FilterInterval(coluna, faixas.join(';'))) + " ";
}

QString MontarFiltroNCM(const QStringList &codigos, const QString &coluna)
{
    QStringList testes;
    for (const QString &codigo : codigos)
        testes << "(" + coluna + (codigo.size() == 10 ? " = " + ValorParaSQL(codigo) : " like " + ValorParaSQL(codigo + "%")) + ")";
    return Algum(testes);
}

QString CarregarMascaraNCM(int64_t empresa)
{
    return PrepararMascara(PegarValorCampo("CFGEMPRESAGEM", "MASCCLASSIFFISCALPROD", "CODIGOEMPRESA = :EMPRESA", {empresa}).AsString(),
                           true);
}

}
