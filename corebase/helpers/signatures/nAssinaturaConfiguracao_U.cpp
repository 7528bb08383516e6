#include "nAssinaturaConfiguracao_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilitarios.h"

namespace {

const QString Socios =
    "select S.NOMESOCIO CAMPO1, S.DESCRCARGO CAMPO2, S.INSCRFEDERAL CAMPO3, S.TIPOINSCR CAMPO7, S.NUMERORG NUMERO, "
    "O.SIGLAORGAOEMISSOR ORGAOEMISSORRG, S.SIGLAESTADORG, G.USALINHAASSINATURA from SOCIO S "
    "join CFGEMPRESAGEM G on G.CODIGOEMPRESA = S.CODIGOEMPRESA left join ORGAOEMISSOR O on O.CODIGOORGAOEMISSOR = S.CODIGOORGAOEMISSORRG "
    "where S.CODIGOEMPRESA = :pCodigoEmpresa and %1 between coalesce(S.DATAINICIOSOCIO, %1) and coalesce(S.DATAFIMSOCIO, %1)";

const QString Contadores =
    "select C.NOMECONT CAMPO1, C.TITULOPROFIS CAMPO2, C.INSCRFEDERAL CAMPO3, C.TIPOINSCR CAMPO7, C.NUMERORG NUMERO, C.ORGAOEMISSORRG, "
    "C.SIGLAESTADORG, cast(%1 as varchar(1)) USALINHAASSINATURA, C.NUMEROREG, '%2' TIPOCONTADOR, C.ASSINATURA, C.CODIGOCONT from CONTADOR C ";

bool Opcao(int64_t empresa, const QString &coluna, int valor)
{
    return PegarValorCampo("CFGEMPRESAGEM", coluna, "CODIGOEMPRESA = :EMPRESA", {empresa}) == valor;
}

}

QString TnListarAssinaturasSociosContatadores::GetSqlSocio() const
{
    return Socios.arg(ValorParaSQL(DataPeriodo, ftDate)) + " and S.PARTICIPAASSIS = '1'"
        + FilterInterval("S.CODIGOSOCIO", CodigoSocio, true) + " order by S.ORDEMASSIS, S.NOMESOCIO";
}

QString TnListarAssinaturasSociosContatadores::GetSqlSocioResponsavel() const
{
    return (Socios
            + " and S.CODIGOSOCIO in (select H.CODIGOSOCIO from ESTABHISTORICOSOC H where H.CODIGOEMPRESA = :pCodigoEmpresa and "
              "H.DATAHISTORICO = (select max(DATAHISTORICO) from ESTABHISTORICOSOC where CODIGOEMPRESA = :pCodigoEmpresa and "
              "DATAHISTORICO <= %1))")
        .arg(ValorParaSQL(DataPeriodo, ftDate));
}

QString TnListarAssinaturasSociosContatadores::GetSqlContador() const
{
    return Contadores.arg("'0'", "1") + "where " + FilterInterval("C.CODIGOCONT", CodigoContador);
}

QString TnListarAssinaturasSociosContatadores::GetSqlContadorResponsavel() const
{
    return Contadores.arg("G.USALINHAASSINATURA", "1")
        + QString("join CFGEMPRESAGEM G on G.CONTADORRESPCNPJ = C.CODIGOCONT where G.CODIGOEMPRESA = %1").arg(CodigoEmpresa);
}

QString TnListarAssinaturasSociosContatadores::GetSqlContadorCTB() const
{
    return Contadores.arg("'0'", "2")
        + QString("join CFGEMPRESACTB T on T.CODIGOCONT = C.CODIGOCONT where T.CODIGOEMPRESA = %1").arg(CodigoEmpresa);
}

void TnListarAssinaturasSociosContatadores::CarregarDadosSocios()
{
    if (TipoSocio == 1 || TipoSocio == 2)
        FDadosSocio = ExecutarSQL(TipoSocio == 1 ? GetSqlSocioResponsavel() : GetSqlSocio(), {CodigoEmpresa});
}

void TnListarAssinaturasSociosContatadores::CarregarDadosContador()
{
    if (!ListarContador)
        return;
    QString sql = Trim(CodigoContador).isEmpty() ? GetSqlContadorResponsavel() : GetSqlContador();
    if (ListarContadorCTB)
        sql += " union all " + GetSqlContadorCTB();
    FDadosContador = ExecutarSQL(sql);
}

void TnListarAssinaturasSociosContatadores::Executar()
{
    CarregarDadosSocios();
    CarregarDadosContador();
}

void TnAssinaturaConfiguracao::SetQtdeImprimiuCompleta(int linhas)
{
    imprimiuCompleta = linhas;
    if (linhas == 0)
        QtdeImpressaoTotal = 0;
}

void TnAssinaturaConfiguracao::SetListarLinhaHorizontal(const QString &usa)
{
    if (usa == "1")
        linhaHorizontal = usa;
}

void TnAssinaturaConfiguracao::LimparVariaveis()
{
    QuantidadeAssinaturas = QtdeImpressaoCompleta = imprimiuCompleta = QtdeImpressaoTotal = QtdeColuna = Registro = ColunaContadorCTB = 0;
}

void TnAssinaturaConfiguracao::CarregarConfiguracoes()
{
    linhaHorizontal.clear();
    LimparVariaveis();
    CarregarSociosContadores();
    VerificarImpressaoRG();
    VerificarImpressaoTipoAssinaturaPadrao();
    CarregarMsg();
}

void TnAssinaturaConfiguracao::CarregarSociosContadores()
{
    DestruirCursoresDados();
    const TRecParams &p = RecordParams;
    leitor = {p.TipoAssinaturaContador, p.ImpContador, p.DetalheAux != 0, p.Contador, p.Socio,
              p.TipoAssinSocio,         CodigoEmpresa, p.DataPeriodo,     {},         {}};
    leitor.Executar();
    FDadosSocio = leitor.FDadosSocio.get();
    FDadosContador = leitor.FDadosContador.get();
}

void TnAssinaturaConfiguracao::VerificarImpressaoRG() { listarRG = Opcao(CodigoEmpresa, "TIPOINFCABECALHO", 3); }
void TnAssinaturaConfiguracao::VerificarImpressaoTipoAssinaturaPadrao()
{
    ListarAssinaturaPadrao = Opcao(CodigoEmpresa, "TIPOASSINATURA", 1);
}

void TnAssinaturaConfiguracao::CarregarMsg()
{
    // By the kind of partners, then by what is missing: 1 the partners, 2 the accountant, 3 both.
    static const char *const avisos[2][4] = {
        {"", "Falta configurar o Sócio responsável pela Empresa ou não há Sócio ativo neste período!",
         "Falta configurar o Contador responsável pela Empresa!",
         "Falta configurar o Sócio e Contador responsáveis pela Empresa ou não há Sócio ativo neste período!"},
        {"", "Não há Sócios cadastrados que participam das Assinaturas ou não há Sócios ativos neste período!",
         "Falta configurar o Contador responsável pela Empresa!",
         "Não há Sócios cadastrados que participam das Assinaturas ou Ativos, e falta configurar o Contador responsável pela Empresa!"}};
    const int tipo = RecordParams.TipoAssinSocio;
    const bool semSocio = !FDadosSocio || FDadosSocio->IsEmpty();
    const bool semContador = RecordParams.ImpContador && (!FDadosContador || FDadosContador->IsEmpty());
    msg = tipo == 1 || tipo == 2 ? avisos[tipo - 1][semSocio + 2 * semContador] : "";
}

void TnAssinaturaConfiguracao::DestruirCursoresDados()
{
    FDadosSocio = FDadosContador = nullptr;
    leitor = {};
}

QString TnAssinaturaConfiguracao::VerificarListarMaiusculo(const QString &texto) const
{
    return ListarMaiusculo() ? CapitalizeCaption(texto.toLower()) : texto;
}

QString TnAssinaturaConfiguracao::CarregarDadosRG(const TnClientDataSet &dados) const
{
    if (!listarRG || Trim(dados["NUMERO"].AsString()).isEmpty())
        return {};
    return "RG: " + dados["NUMERO"].AsString() + " " + CapitalizeCaption(dados["ORGAOEMISSORRG"].AsString().toLower()) + "/"
        + dados["SIGLAESTADORG"].AsString();
}

TnAssinaturaConfiguracao &ConfiguracaoAss() { return TnSingleton<TnAssinaturaConfiguracao>::GetInstance(); }
void ConfiguracaoAssDestroy() { TnSingleton<TnAssinaturaConfiguracao>::ReleaseInstance(); }
