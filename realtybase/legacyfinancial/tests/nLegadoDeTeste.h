/*
 * Sets up the older module's tables on top of the Titulos fixture and offers helpers to enter
 * receivables and to read back settlements and the integration report.
 */
#pragma once
#include "../../financial/tests/nTitulosDeTeste.h"
#include "nFinIntegracaoFpr.h"
#include "nFinSFuncoes_U.h"
#include "nUtilArquivo.h"
#include <QFile>

/// The older module of office 1: cash accounts 1 and 2, client 7, and history 1.
class Legado : public Titulos {
protected:
    void SetUp() override
    {
        Titulos::SetUp();
        // The report is a file and Logar a static flag, so both outlast a test and would carry
        // over into the next one.
        QFile::remove(nFinSFuncoes_U::ArquivoIntegracaoFinFpr());
        nFinIntegracaoFpr::TnFinIntegracaoFprUtil::Logar = false;
        // Cash account 1 stands for account 11 and 2 for 12, the numbers seen in the expected
        // lines.
        Executar("insert into CAIXACONTA (CODIGOCAIXACONTA, CODIGOCAIXAPLANO) values (1, 11)");
        Executar("insert into CAIXACONTA (CODIGOCAIXACONTA, CODIGOCAIXAPLANO) values (2, 12)");
        Executar("insert into CLIENTE (CODIGOCLIENTE, RAZAOSOCIALCLIENTE) values (7, 'Ana Ltda')");
        Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (1, 'Histórico')");
        Executar("insert into FPRHISTORICO values (1, 'Histórico', 1)");
    }
    /// With its receipt 1; on request of invoice A/5.
    static void Receber(const QString &documento, double valor, bool daNota = false, int escritorio = 1)
    {
        // Without daNota the invoice columns stay null. Only receipt 1 is created, so a test that
        // names receipt 2 finds none.
        InsertRegistro("CONTARECEBER", "CODIGOESCRIT, NUMERODCTOCR, CODIGOCLIENTE, VALORCR, SERIENS, NUMERONS",
                       {escritorio, documento, 7, valor, daNota ? "A" : Variant(), daNota ? 5 : Variant()});
        InsertRegistro("CONTARECEBIDA", "CODIGOESCRIT, NUMERODCTOCR, SEQCR", {escritorio, documento, 1});
    }
    /// Account and amount of a settlement's lines; debits are above 0.
    static std::string Partidas(int64_t acerto, int escritorio = 1)
    {
        // TIPOMOVCAIXA supplies the sign. A settlement that doesn't exist gives an empty text,
        // which tests use to show that none was made.
        return Linhas(
            QString(
                "select C.CODIGOCONTA, C.VALORCAIXA * C.TIPOMOVCAIXA from FPRACERTOCX X join FPRCAIXA C on C.CODIGOESCRIT = X.CODIGOESCRIT "
                "and C.CODIGOCAIXA = X.CODIGOCAIXA where X.CODIGOESCRIT = %1 and X.CODIGOACERTO = %2 order by C.CODIGOCAIXA")
                .arg(escritorio)
                .arg(acerto));
    }
    static std::string Relatorio() { return LerArquivo(nFinSFuncoes_U::ArquivoIntegracaoFinFpr()).toStdString(); }
};
