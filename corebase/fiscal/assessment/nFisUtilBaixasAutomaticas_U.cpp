#include "nFisUtilBaixasAutomaticas_U.h"
#include "nCalcularDataVencimento.h"
#include "nDMPowerParam.h"
#include "nFisDMControleEstab_U.h"
#include "nFisSConstsEstados.h"
#include "nListaEstabAtiva.h"
#include "nSQLTexto.h"
#include "nUtilDB.h"
#include "nUtilOpcaoECF_U.h"

using nFisDMControleEstab_U::ControleEstab;

namespace nFisUtilBaixasAutomaticas_U {
namespace {

template <class T> std::unique_ptr<IUtilBaixasAuto> Criar(const QString &alias, int64_t empresa, int64_t estab, TDateTime de, TDateTime ate)
{
    return std::make_unique<T>(alias, empresa, estab, de, ate);
}
constexpr auto DaEmpresa = Criar<TUtilBaixasImpostoEmpresa>, DoEstab = Criar<TUtilBaixasImpostoEstab>;

constexpr struct {
    int TipoImposto;
    const char *Alias;
    decltype(DaEmpresa) Novo;
} Opcoes[] = {
    {1, "ICMS", Criar<TUtilBaixasImpostoEstadual>},
    {2, "ISSQN", DoEstab},
    {10, "IPI", DoEstab},
    {11, "FUNRURAL", DaEmpresa},
    {30, "SIMPLESFEDERAL", DaEmpresa},
    {31, "LUCROPRESUMIDO", DaEmpresa},
    {32, "LUCROREAL", DaEmpresa},
    {33, "SSIMPLESFEDERAL", DaEmpresa},
    {34, "LALUR", DaEmpresa},
    {45, "CONTPATRONAL", DaEmpresa},
    {71, "ECF", Criar<TUtilBaixasImpostoECF>},
    {76, "EFD", DoEstab},
};

QString SqlOpcao(const QString &alias, const QString &chave, TDateTime data)
{
    return QString("SELECT * FROM OPCAO%1 O WHERE %2 AND O.DATA%1 = (SELECT MAX(O2.DATA%1) FROM OPCAO%1 O2 "
                   "WHERE %3 AND O2.APURA%1 = '1' AND O2.DATA%1 <= %4)")
        .arg(alias, chave, QString(chave).replace("O.", "O2."), ValorParaSQL(data.Data()));
}

bool TemFilial(const TnDMPowerParam &processo) { return processo.ParamExists("pCodigoEmpresa") && processo.ParamExists("pCodigoEstab"); }
bool TemPeriodo(const TnDMPowerParam &processo) { return processo.ParamExists("pDataInicial") && processo.ParamExists("pDataFinal"); }

}

QString TServicoSQLBaixas::SqlOpcaoEmpresa(const QString &alias, int64_t empresa, TDateTime data)
{
    return SqlOpcao(alias, QString("O.CODIGOEMPRESA = %1").arg(empresa), data);
}

QString TServicoSQLBaixas::SqlOpcaoEstab(const QString &alias, int64_t empresa, int64_t estab, TDateTime data)
{
    return SqlOpcao(alias, QString("O.CODIGOEMPRESA = %1 AND O.CODIGOESTAB = %2").arg(empresa).arg(estab), data);
}

QString TUtilBaixasImpostoEmpresa::GetSqlOpcao() const
{
    return TServicoSQLBaixas::SqlOpcaoEmpresa(FAliasTabelaOpcao, FCodigoEmpresa, FDataFinal);
}

QString TUtilBaixasImpostoEstab::GetSqlOpcao() const
{
    return TServicoSQLBaixas::SqlOpcaoEstab(FAliasTabelaOpcao, FCodigoEmpresa, FCodigoEstab, FDataFinal);
}

QString TUtilBaixasImpostoEstadual::GetSqlOpcao() const
{
    const QString sufixo = nFisSConsts::SufixoOpcaoICMS(ControleEstab().AsString(FCodigoEmpresa, FCodigoEstab, "SiglaEstado"));
    return TServicoSQLBaixas::SqlOpcaoEstab(FAliasTabelaOpcao + sufixo, FCodigoEmpresa, FCodigoEstab, FDataFinal);
}

QString TUtilBaixasImpostoECF::GetSqlOpcao() const
{
    using namespace nUtilOpcaoECF_U;
    static const std::map<int, QString> tabelas = {
        {ftlLucroReal, "OPCAOECFREAL"}, {ftlLucroPresumido, "OPCAOECFPRESUMIDO"}, {ftlImuneIsenta, "OPCAOECFIMUNEISENTAS"}};
    TnUtilOpcaoECF &ecf = ControleOpcaoECF();
    ecf.CodigoEmpresa = FCodigoEmpresa;
    ecf.CodigoEstab = FCodigoEstab;
    ecf.DataOpcao = FDataFinal;
    const auto tabela = tabelas.find(ecf.GetFormaTribLucro());
    if (tabela == tabelas.end() || !ecf.GetDataECF())
        return {};
    // The head office stands for an establishment without a row of its own.
    return QString("SELECT * FROM %1 O WHERE O.CODIGOEMPRESA = %2 AND (O.CODIGOESTAB = %4 AND O.DATAECF = %3 OR O.CODIGOESTAB = 1 AND "
                   "O.DATAECF = (SELECT MAX(M.DATAECF) FROM %1 M WHERE M.CODIGOEMPRESA = %2 AND M.CODIGOESTAB = 1 AND M.DATAECF <= %3)) "
                   "ORDER BY O.CODIGOESTAB DESC")
        .arg(tabela->second, ValorParaSQL(FCodigoEmpresa), ValorParaSQL(ecf.GetDataECF()), ValorParaSQL(FCodigoEstab));
}

std::vector<std::pair<int64_t, int64_t>> TUtilBaixasImpostoBase::GetListaImpostos() const
{
    static const std::pair<QString, QString> prefixos[] = {{"CODIGOIMPOSTO", "VARIACAOIMPOSTO"}, {"CODIMPOSTO", "VARIMPOSTO"}};
    std::vector<std::pair<int64_t, int64_t>> impostos;
    const QString sql = GetSqlOpcao();
    if (sql.isEmpty())
        return impostos;
    const auto opcao = ExecutarSQL(sql);
    for (int i = 0; !opcao->IsEmpty() && i < opcao->FieldCount(); ++i)
        for (const auto &[codigo, variacao] : prefixos)
            if (const TField &campo = opcao->Fields(i); campo.FieldName.startsWith(codigo, Qt::CaseInsensitive)) {
                const TField *par = opcao->FindField(variacao + campo.FieldName.mid(codigo.size()));
                impostos.emplace_back(campo.AsInteger(), par ? par->AsInteger() : 0);
            }
    return impostos;
}

void TUtilBaixasImpostoBase::IncluirFiltros(TControleBaixasAutomaticas &controle)
{
    for (const auto &[imposto, variacao] : GetListaImpostos())
        if (imposto != 0)
            IncluirFiltroImposto(controle, imposto, variacao);
}

void TUtilBaixasImpostoBase::IncluirFiltroImposto(TControleBaixasAutomaticas &controle, int64_t imposto, int64_t variacao)
{
    const int64_t feriados = ControleEstab().AsInteger(FCodigoEmpresa, FCodigoEstab, "CodigoTabFeriado");
    if (const TDateTime vencimento = CalcularDataVencimento(feriados, imposto, variacao, FDataFinal))
        controle.AddFiltroBaixa({{}, FCodigoEmpresa, FCodigoEstab, imposto, variacao, vencimento, FDataInicial, FDataFinal});
    else
        GetListaErros()
            << QString(
                   "Não foi possível gerar a data de vencimento para o imposto %1-%2 para executar a integração com ocorrências no nKofa!")
                   .arg(imposto)
                   .arg(variacao);
}

std::unique_ptr<IUtilBaixasAuto> TUtilBaixasAutoFactory::CreateUtilImposto(int64_t tipoImposto, int64_t empresa, int64_t estab,
                                                                           TDateTime de, TDateTime ate)
{
    for (const auto &opcao : Opcoes)
        if (opcao.TipoImposto == tipoImposto)
            return opcao.Novo(opcao.Alias, empresa, estab, de, ate);
    return Criar<TUtilBaixasImpostoVazio>({}, empresa, estab, de, ate);
}

void TControleBaixasAutomaticasHelp::AddFiltroEmpresaEstab(const QString &processo, int64_t empresa, int64_t estab, TDateTime de,
                                                           TDateTime ate)
{
    Controle.AddFiltroBaixa({processo, empresa, estab, 0, 0, {}, de, ate});
}

void TControleBaixasAutomaticasHelp::BaixarFilial(const TnDMPowerParam &processo)
{
    if (!TemFilial(processo) || !TemPeriodo(processo))
        return;
    Controle.LimparListaFiltros();
    AddFiltroEmpresaEstab(processo.ClassName(), processo.Param("pCodigoEmpresa").AsInteger(), processo.Param("pCodigoEstab").AsInteger(),
                          processo.Param("pDataInicial").AsDate(), processo.Param("pDataFinal").AsDate());
    Controle.BaixarOcorrencias(processo.ClassName());
}

void TControleBaixasAutomaticasHelp::BaixarFilialMultiSelecao(const TnDMPowerParam &processo)
{
    if (TemPeriodo(processo))
        BaixarFilialMultiSelecao(processo, processo.Param("pDataInicial").AsDate(), processo.Param("pDataFinal").AsDate());
}

void TControleBaixasAutomaticasHelp::BaixarFilialMultiSelecao(const TnDMPowerParam &processo, TDateTime de, TDateTime ate)
{
    if (TemFilial(processo))
        BaixarFilialMultiSelecao(processo, processo.Param("pCodigoEmpresa").AsString().trimmed(),
                                 processo.Param("pCodigoEstab").AsString().trimmed(), de, ate);
}

void TControleBaixasAutomaticasHelp::BaixarFilialMultiSelecao(const TnDMPowerParam &processo, const QString &empresas,
                                                              const QString &estabs, TDateTime de, TDateTime ate)
{
    Controle.LimparListaFiltros();
    for (const auto &[empresa, estab] : CarregarListaEstab(empresas, estabs, de, ate))
        AddFiltroEmpresaEstab(processo.ClassName(), empresa, estab, de, ate);
    Controle.BaixarOcorrencias(processo.ClassName());
}

auto TControleBaixasAutomaticasHelp::CarregarListaEstab(const QString &empresas, const QString &estabs, TDateTime de, TDateTime ate)
    -> std::vector<TRecEmpFilial>
{
    std::vector<TRecEmpFilial> lista;
    for (const auto ativos = CriarListaEstabAtiva(empresas, estabs, de, ate); !ativos->Eof(); ativos->Next())
        lista.push_back({(*ativos)["CodigoEmpresa"].AsInteger(), (*ativos)["CodigoEstab"].AsInteger()});
    return lista;
}

}
