// Finding the 1,000 executions of a day, and a row's history, among 10,000 and among 1,000,000; also for a user of some companies.
// DIVISOR=10 in the environment runs a tenth of it.
// Links: platform_modules
// Opens: realtydict gemdesk
#include "medir.h"
#include "nBancoNovo.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nLogDB.h"
#include "nUtilDB.h"

namespace {

void CriarExecucoes(int de, int ate, int porDia)
{
    // Only values below 400 are called CODIGOEMPRESA, so companies 1 to 20 keep one execution each
    // in their history when more are added later.
    ExecutarSQLDireto(QString("execute block as declare I integer = %1; declare T timestamp; begin while (I < %2) do begin "
                              "T = dateadd(mod(I, %3) second to dateadd(I / %3 day to timestamp '2020-01-01 08:00:00')); "
                              "insert into LOGDESCR values (:I, 'CODIGOEMPRESA: ' || :I); "
                              "insert into LOGGERAL values (:I, :T, dateadd(1 second to :T), 1, 1, 10, 0, :I, 1, 1); "
                              "insert into LOGPARAMVALOR values (:I, iif(:I < 400, 'CODIGOEMPRESA', 'CODIGOPESSOA'), :I); "
                              "insert into LOGPARAM values (:I, :I, 0); "
                              "insert into LOGPARAM values (:I, -1 - mod(:I, 2) * 200 - mod(:I / 2, 200), 1); "
                              "I = I + 1; end end")
                          .arg(de)
                          .arg(ate)
                          .arg(porDia));
}

/// Those that the executions name in turn, and a user who works with the first half of them.
void CriarEmpresas()
{
    // The value for company E gets the number -E, which keeps clear of the numbers from 0 up that
    // CriarExecucoes uses.
    ExecutarSQLDireto("execute block as declare E integer = 1; begin while (E <= 400) do begin "
                      "insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (:E, 'Empresa'); "
                      "insert into LOGPARAMVALOR values (-:E, 'pCodigoEmpresa', :E); E = E + 1; end end");
    ExecutarSQLDireto("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO, FILTROEMPRESA) "
                      "values (7, 'ANA', 'Ana', 'x', 'CodigoEmpresa <= 200')");
}

// Times five executions of the consultation for 5 January 2020, after one untimed run whose count
// must equal porDia.
double MedirDia(const char *passo, int porDia)
{
    const auto consulta = ExigirDMNovo<TnDMPowerParamGrid>("TnZovDPConsultaLog");
    consulta->Param("pDataHoraInicial") = EncodeDate(2020, 1, 5);
    consulta->Param("pDataHoraFinal") = EncodeDate(2020, 1, 5);
    consulta->Executar(); // from here on the database has it in memory
    if (consulta->nClientDataSet.RecordCount() != porDia)
        throw Exception("The day's executions were not found.");
    return Medir(passo, [&] {
        for (int vez = 0; vez < 5; ++vez)
            consulta->Executar();
    });
}

double MedirHistoria(const char *passo)
{
    return Medir(passo, [] {
        for (int empresa = 1; empresa <= 20; ++empresa)
            if (PegarQtdRegistro("LOGGERAL t_t", FiltroLogRegistro("TnZovDMEmpresa", "CODIGOEMPRESA", {empresa})) != 1)
                throw Exception("The row's history was not found.");
    });
}

/// The first page of the values that the log's entries have, as that user sees it.
double MedirValores()
{
    // User 7 is limited to companies up to 200; 0 is put back so that the later steps run as
    // before.
    nDMConexao.CodigoUsuario = 7;
    const double tempo = Melhor([] {
        const auto valores = ExigirDMNovo<TnDMClientDataSet>("TnZovDCLogParamValor");
        return Medir("the first values for a user of half the companies", [&] { valores->nClientDataSetOpen(); });
    });
    nDMConexao.CodigoUsuario = 0;
    return tempo;
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [](const TnConfigBanco &config) {
        // Unset or zero, DIVISOR counts as 1 and leaves 1,000 a day; 10 gives 100.
        const int porDia = 1000 / std::max(qEnvironmentVariableIntValue("DIVISOR"), 1);
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        AbrirPacote("realtydict");
        AbrirPacote("gemdesk");
        ExecutarSQLDireto("insert into LOGOBJETO values (1, 'TnZovDMEmpresa', 'Empresas', 1)");
        ExecutarSQLDireto("insert into LOGESTACAO values (1, 'recepcao', 'escritorio', '10.0.0.9', 'ana', null)");
        CriarEmpresas();
        CriarExecucoes(0, 10 * porDia, porDia);
        const double poucas = MedirDia("a day among 10, five times", porDia), curta = MedirHistoria("the history of 20 rows");
        const double primeiros = MedirValores();
        // Goes on where the first batch ended, which makes 1,000 days of the 10; the log grows a
        // hundredfold while each day keeps its size.
        CriarExecucoes(10 * porDia, 1000 * porDia, porDia);
        const double muitas = MedirDia("a day among 1,000, five times", porDia);
        Razao("a hundred times the executions", muitas, poucas, 2);
        Razao("a row's history in them", MedirHistoria("the history of 20 rows"), curta, 2);
        Razao("the first values for a user of half the companies", MedirValores(), primeiros, 4); // of a hundred times
        nDMConexao.CodigoUsuario = 7;
        // Executions alternate between companies up to 200 and above, so this user finds half of
        // the day.
        Razao("a day for that user", MedirDia("the same day, five times", porDia / 2), muitas, 2);
    });
}
