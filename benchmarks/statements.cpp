// Imports a bank statement of 500 lines and books them, when the office has learned 100 texts, and 10,000.

// Links: platform_modules
// Opens: realtydict ledgerhist ledgerdesk ledgermatch
#include "medir.h"
#include "nBancoNovo.h"
#include "nDMPowerParam.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include <QTemporaryDir>

namespace {

// Importar expects one new entry for each of these rows, so a run that books fewer or more ends in
// an exception.
constexpr int Linhas = 500;

void CriarEmpresa()
{
    ExecutarSQLDireto("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC) values ('SC', 1, 'Blumenau')");
    ExecutarSQLDireto("update or insert into TIPOLOGRADOURO (CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD) values (1, 'Rua')");
    InsertRegistro("EMPRESA", "CODIGOEMPRESA, NOMEEMPRESA", {1, "Aurora"});
    const TDateTime inicio = EncodeDate(2024, 1, 1);
    InsertRegistro(
        "ESTAB",
        "CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, NOMEESTABCOMPLETO, APELIDOESTAB, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO, CODIGOMUNIC, "
        "CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIAL, DATAINICIOATIV, DATAREGIST",
        {1, 1, "Aurora", "Aurora", "Aurora", 2, "11.222.333/0001-81", "SC", 1, 1, "XV", inicio, inicio, inicio});
    // The exercise covers the whole of 2024, the year in which Importar dates its rows.
    InsertRegistro("CFGEMPRESACTB", "CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC", {1, inicio, EncodeDate(2024, 12, 31)});
    InsertRegistro("CFGPLANOESPEC", "CODIGOEMPRESA, NATURGRUPO1, TIPOGRUPO1, NATURGRUPO4, TIPOGRUPO4", {1, 1, 1, 1, 4});
    // 11 is the account of the bank and 41 the counterpart that Aprender teaches for it.
    for (const auto &[conta, classificacao] : {std::pair(11, "1.1"), {41, "4.1"}})
        InsertRegistro("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA", {1, conta, classificacao, "Conta", 2});
    ExecutarSQLDireto("update or insert into BANCO (CODIGOBANCO, NOMEBANCO) values (237, 'Banco Azul')");
    // Bank 237 and account 12345 with digit 6 have to agree with BANKID 0237 and ACCTID 12345-6 in
    // the text that Importar writes.
    ExecutarSQLDireto("insert into CONTABANCARIA values (5, 237, 77, 12345, '6')");
    InsertRegistro("BANCOCONTA", "CODIGOEMPRESA, CODIGOESTAB, CONTACTB, CODIGOCONTABANCARIA", {1, 1, 11, 5});
    InsertRegistro("CFGCONCILIACAOBANCARIA", "CODIGOEMPRESA, GERARLCTOAUTO, CONCBANCAUTO, VALIDARSALDO", {1, "1", "0", "0"});
}

/// Every tenth is a piece of the bank's text.
void Aprender(int de, int ate)
{
    TnTransacao transacao;
    // The end is left out, so 0 to 100 and then 100 to 10,000 join without a text twice. Numbers
    // 0, 10, 20 and so on get AVALIARDESCR 2, the others 1.
    for (int texto = de; texto < ate; ++texto)
        InsertRegistro("RELACAOEXTRATOLCTO", "CODIGOEMPRESA, CONTACTB, DESCRICAOBANCARIA, AVALIARDESCR, CONTACTBCPART",
                       {1, 11, QString("PIX ENVIADO CLIENTE %1 X").arg(texto), texto % 10 ? 1 : 2, 41});
    transacao.Commit();
}

double Importar(const char *passo, int mes)
{
    QString texto = "<OFX>\n<BANKACCTFROM><BANKID>0237\n<ACCTID>12345-6\n<BANKTRANLIST>\n";
    // Row 30 of month 2 is dated 20240203, as 1 + 30 % 28 is 3, with amount -31 and FITID 2000030.
    // Days stay within 1 to 28 and so exist in each month. The memo names text 30, which Aprender
    // has stored in capitals; with 100 texts learned, rows 100 to 499 have no text of their own
    // number.
    for (int linha = 0; linha < Linhas; ++linha)
        texto += QString("<STMTTRN><DTPOSTED>2024%1%2\n<TRNAMT>-%3\n<FITID>%4\n<MEMO>Pix enviado cliente %5 x\n</STMTTRN>\n")
                     .arg(mes, 2, 10, QChar('0'))
                     .arg(1 + linha % 28, 2, 10, QChar('0'))
                     .arg(linha + 1)
                     .arg(mes * 1'000'000 + linha)
                     .arg(linha);
    // The folder goes when this object does, so it has to live until Executar has read the file.
    const QTemporaryDir pasta;
    const QString arquivo = pasta.filePath("extrato.ofx");
    GravarArquivo(texto + "</BANKTRANLIST>\n</OFX>\n", arquivo);
    // Entries of earlier runs stay in the table, so only the growth tells what this run booked.
    const int64_t antes = PegarQtdRegistro("LCTOCTB");
    const auto manual = ExigirDMNovo<TnDMPowerParam>("TnCtbDPConciliacaoBancariaManual");
    manual->Param("pTipoLocal") = 2;
    manual->Param("pDiretorio") = pasta.path();
    // Only Executar is timed; writing the file and counting stay outside.
    const double tempo = Medir(passo, [&] { manual->Executar(); });
    if (PegarQtdRegistro("LCTOCTB") != antes + Linhas)
        throw Exception("Faltam lançamentos: " + manual->Mensagens.Texto());
    return tempo;
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        Programa().Modulo = npmnZov;
        Programa().OutrosModulos = {npmnCtb};
        for (const char *pacote : {"realtydict", "ledgerhist", "ledgerdesk", "ledgermatch"})
            AbrirPacote(pacote);
        CriarEmpresa();
        Selecao().SetParam("CodigoEmpresa", 1);
        Selecao().SetParam("CodigoEstab", 1);
        Aprender(0, 100);
        // It lives outside both lambdas, so that every run gets a month of its own, with new dates
        // and FITIDs. It goes into the date as it is and has to stay within 12.
        int mes = 0;
        const double poucos = Melhor([&] { return Importar("a statement, with 100 texts", ++mes); });
        // These come on top of the first 100. The runs with few texts must be over by now.
        Aprender(100, 10'000);
        Razao("10,000 texts", Melhor([&] { return Importar("a statement, with 10000 texts", ++mes); }), poucos, 1.5);
    });
}
