// Merges a company with 100,000 accounting entries into another one, and moves as many entries with one insert … select and one
// delete; then both again, when other companies hold ten times as much. DIVISOR=10 in the environment runs a tenth of it.
// Links: platform_modules
// Opens: realtydict gemtools
#include "medir.h"
#include "nBancoNovo.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nGatilhos.h"
#include "nGrafoTabelas.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace {

constexpr int Contas = 200;
const QString Colunas = "CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB, CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB, TRANSCTB, CHAVEORIGEM";

/// Every fourth entry comes from a purchase.
void CriarEmpresa(int empresa, int lancamentos)
{
    const TDateTime inicio = EncodeDate(2024, 1, 1);
    TnTransacao transacao;
    InsertRegistro("EMPRESA", "CODIGOEMPRESA, NOMEEMPRESA", {empresa, "Aurora"});
    InsertRegistro(
        "ESTAB",
        "CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, NOMEESTABCOMPLETO, APELIDOESTAB, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO, CODIGOMUNIC, "
        "CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIAL, DATAINICIOATIV, DATAREGIST",
        {empresa, 1, "Aurora", "Aurora", "Aurora", 2, "11.222.333/0001-81", "SC", 1, 1, "XV", inicio, inicio, inicio});
    for (int conta = 1; conta <= Contas; ++conta)
        InsertRegistro("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA", {empresa, conta, "1", 2});
    for (int compra = 1; compra <= 100; ++compra)
        InsertRegistro("LCTOFISENT", "CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOESTAB", {empresa, compra, 1});
    for (int i = 1; i <= lancamentos; ++i)
        InsertRegistro("LCTOCTB", "CODIGOEMPRESA, CHAVELCTOCTB, " + Colunas,
                       {empresa, i, 1, inicio + i % 365, inicio, 1 + i % Contas, 1 + i / 7 % Contas, 10.5, i,
                        i % 4 ? Variant() : Variant(QString("ME%1").arg(1 + i % 100, 10, 10, QChar('0')))});
    transacao.Commit();
}

/// Gives further companies the rows of one, balances included.
void Multiplicar(int modelo, int primeira, int quantas)
{
    const TnGrafoTabelas grafo;
    const TnEstadoGatilho gatilhos(GatilhosDosSaldos, false);
    for (int empresa = primeira; empresa < primeira + quantas; ++empresa) {
        CriarEmpresa(empresa, 0);
        TnTransacao transacao;
        for (const char *tabela : {"LCTOCTB", "SALDOCTB", "SALDOCTBMENSAL", "SALDOCTBMENSALHIST"}) {
            QStringList colunas = grafo.Colunas(tabela);
            colunas.removeAll("CODIGOEMPRESA");
            ExecutarSQLDireto(QString("insert into %1 (CODIGOEMPRESA, %2) select %3, %2 from %1 where CODIGOEMPRESA = %4")
                                  .arg(tabela, colunas.join(", "), QString::number(empresa), QString::number(modelo)));
        }
        transacao.Commit();
    }
}

/// Makes four companies from the first code on, and moves the entries of two of them in either way.
void Comparar(int primeira, int lancamentos, const std::string &caso)
{
    for (int i = 0; i < 4; ++i)
        CriarEmpresa(primeira + i, i % 2 ? 10 : lancamentos);

    const double base = Medir(("insert … select and delete" + caso).c_str(), [&] {
        TnTransacao transacao;
        ExecutarSQLDireto(
            QString("insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, %1) select CODIGOEMPRESA + 1, CHAVELCTOCTB + 10, %1 from LCTOCTB "
                    "where CODIGOEMPRESA = ?")
                .arg(Colunas),
            {primeira});
        ExecutarSQLDireto("delete from LCTOCTB where CODIGOEMPRESA = ?", {primeira});
        transacao.Commit();
    });

    TnRespostas respostas{"Sim"};
    const double tempo = Medir(("merge" + caso).c_str(), [&] {
        const auto agrupar = ExigirDMNovo<TnDMPowerParam>("TnZovDPAgruparEmpresa");
        agrupar->Param("CodigoEmpresa") = primeira + 2;
        agrupar->Param("CodigoEmpresaDest") = primeira + 3;
        agrupar->Param("pExcluirOrigem") = "1";
        agrupar->Executar();
    });
    if (PegarQtdRegistro("LCTOCTB", "CODIGOEMPRESA = :EMPRESA", {primeira + 3}) != lancamentos + 10)
        throw Exception("Faltam lançamentos no destino.");
    Razao(("merge against insert … select and delete" + caso).c_str(), tempo, base, 3);
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        const int lancamentos = 100'000 / std::max(1, qEnvironmentVariableIntValue("DIVISOR"));
        InsertRegistro("MUNICIPIO", "SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC", {"SC", 1, "Blumenau"});
        for (const char *pacote : {"realtydict", "gemtools"})
            AbrirPacote(pacote);

        Comparar(1, lancamentos, "");
        Multiplicar(2, 11, 7); // with 2, 4 and the one that is moved by hand, ten others
        Comparar(21, lancamentos, ", others holding ten times as much");
    });
}
