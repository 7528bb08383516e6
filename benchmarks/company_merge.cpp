// Merges a company with 100,000 accounting entries into another one, beside a third that has as many, and moves as many entries
// with one insert … select and one delete. DIVISOR=10 in the environment runs a tenth of it.
// Links: platform_modules
// Opens: realtydict gemtools
#include "medir.h"
#include "nBancoNovo.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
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

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        const int lancamentos = 100'000 / std::max(1, qEnvironmentVariableIntValue("DIVISOR"));
        InsertRegistro("MUNICIPIO", "SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC", {"SC", 1, "Blumenau"});
        InsertRegistro("TIPOLOGRADOURO", "CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD", {1, "Rua"});
        for (const int empresa : {1, 2, 3, 4})
            CriarEmpresa(empresa, empresa % 2 ? lancamentos : 10);

        const double base = Medir("insert … select and delete", [&] {
            TnTransacao transacao;
            ExecutarSQLDireto(
                QString(
                    "insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, %1) select 2, CHAVELCTOCTB + 10, %1 from LCTOCTB where CODIGOEMPRESA = 1")
                    .arg(Colunas));
            ExecutarSQLDireto("delete from LCTOCTB where CODIGOEMPRESA = 1");
            transacao.Commit();
        });

        for (const char *pacote : {"realtydict", "gemtools"})
            AbrirPacote(pacote);
        TnRespostas respostas{"Sim"};
        const double tempo = Medir("merge", [] {
            const auto agrupar = ExigirDMNovo<TnDMPowerParam>("TnZovDPAgruparEmpresa");
            agrupar->Param("CodigoEmpresa") = 3;
            agrupar->Param("CodigoEmpresaDest") = 4;
            agrupar->Param("pExcluirOrigem") = "1";
            agrupar->Executar();
        });
        if (PegarQtdRegistro("LCTOCTB", "CODIGOEMPRESA = 4") != lancamentos + 10)
            throw Exception("Faltam lançamentos no destino.");
        Razao("merge against insert … select and delete", tempo, base, 3);
    });
}
