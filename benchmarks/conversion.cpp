// The conversion of an older cash book of 20,000 entries beside one of 10,000, each in a new database. LANCAMENTOS in the
// environment gives another size.
// Links: realtybase
#include "medir.h"
#include "nBancoNovo.h"
#include "nFinMigracaoFpr.h"
#include "nProgresso.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <QCoreApplication>

namespace {

/// Half of them are manual entries, half receipts.
void CriarLivroCaixa(int lancamentos)
{
    // Every insert of this function runs inside this one transaction, and Commit stands after the
    // last one, so the book becomes permanent as a whole.
    TnTransacao transacao;
    for (const char *sql :
         {"insert into ESCRITORIO (CODIGOESCRIT) values (1)", "insert into FPRCONTA (CODIGOCONTA, TIPOCONTA) values (1, 2)",
          "insert into FPRCONTA (CODIGOCONTA, TIPOCONTA) values (2, 2)",
          "insert into CAIXACONTA (CODIGOCAIXACONTA, CODIGOCAIXAPLANO) values (1, 1)"})
        ExecutarSQLDireto(sql);
    // Even numbers get a receivable, its receipt and a key that ties the cash entry to them; odd
    // ones keep the empty Variant and count as manual.
    for (int i = 1; i <= lancamentos; ++i) {
        Variant chave;
        if (i % 2 == 0) {
            InsertRegistro("CONTARECEBER", "CODIGOESCRIT, NUMERODCTOCR", {1, QString::number(i)});
            InsertRegistro("CONTARECEBIDA", "CODIGOESCRIT, NUMERODCTOCR, SEQCR", {1, QString::number(i), 1});
            // The number is padded with blanks to 15 places and the sequence to 4, so every key
            // has 25 characters: for entry 2, CR0001, 14 blanks, 2, three blanks, 1.
            chave = QString("CR0001%1%2").arg(i, 15).arg(1, 4);
        }
        // 2024 has 366 days, so the remainder spreads the entries over that whole year; entry 366
        // falls on January 1 again.
        InsertRegistro("CAIXA",
                       "CODIGOESCRIT, SEQLCTO, CODIGOCAIXACONTA, DATALCTO, CODIGOCAIXAPLANO, DESPESARECEITA, VALORCAIXA, CHAVERELAC",
                       {1, i, 1, EncodeDate(2024, 1, 1) + i % 366, 2, 1, i, chave});
    }
    transacao.Commit();
}

double Converter(const TnConfigBanco &config, int lancamentos)
{
    // Both sizes use the same file. The connection is closed first, so that the file can be
    // removed and the second run starts without rows of the first.
    nDMConexao.Desconectar();
    QFile::remove(config.Banco);
    nDMConexao.Conectar(config, CriarBancoDoSistema(config));
    CriarLivroCaixa(lancamentos);
    TnFraProgresso progresso;
    const double tempo = Medir(qPrintable(QString("convert %1 cash entries").arg(lancamentos)),
                               [&] { nFinMigracaoFpr::TnFinMigracaoFpr(progresso).MigrarDadosCaixa(); });
    // The conversion has to leave one FPRACERTO row for each cash entry; the count is taken after
    // the timing and does not weigh on it.
    if (PegarQtdRegistro("FPRACERTO") != lancamentos)
        throw Exception("Resultado errado: faltam transações");
    return tempo;
}

}

int main(int quantos, char **argumentos)
{
    QCoreApplication programa(quantos, argumentos);
    const int lancamentos = qEnvironmentVariableIsSet("LANCAMENTOS") ? qEnvironmentVariableIntValue("LANCAMENTOS") : 20'000;
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        // The half size runs first and becomes the base. Time in proportion to the entries would
        // give 2, and 2.2 leaves a little room above that.
        const double metade = Converter(config, lancamentos / 2);
        Razao("twice the cash entries", Converter(config, lancamentos), metade, 2.2);
    });
}
