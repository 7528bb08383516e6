#pragma once
#include "nCadastrosDeTeste.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nServidorDeTeste.h"
#include "nUtilDB.h"

inline TDateTime Dia(const char *texto) { return nStrToDateFmt("dd/mm/yyyy", texto); }

/// The rows of a select as one text: "1|Ana;2|Rui". Dates are dd/mm/yyyy.
inline std::string Linhas(TnClientDataSet &linhas, const QString &colunas = {})
{
    QStringList todas;
    linhas.ForEach([&] {
        QStringList valores;
        for (const QString &coluna : colunas.split(u';', Qt::SkipEmptyParts))
            valores << linhas[coluna].AsString();
        for (int i = 0; colunas.isEmpty() && i < linhas.FieldCount(); ++i)
            valores << linhas.Fields(i).AsString();
        todas << valores.join(u'|');
    });
    return todas.join(u';').toStdString();
}
inline std::string Linhas(const QString &sql, const VariantList &valores = {}) { return Linhas(*ExecutarSQL(sql, valores)); }

/// Company 1, and what fills the payroll's tables.
class FolhaDeTeste : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
    }
    /// Incluir("CARGO (CODIGOCARGO, CBO)", {"1, '782305'", "2, null"})
    static void Incluir(const QString &tabela, const QStringList &linhas)
    {
        for (const QString &linha : linhas)
            Executar("insert into " + tabela + " values (" + linha + ")");
    }
    /// Admitted on 1 January 2020 at the head office. The person's code is 100 × company + contract, and so is the CPF.
    static void CriarContrato(int contrato, const QString &nome = "Ana", int empresa = 1)
    {
        const int pessoa = 100 * empresa + contrato;
        Executar("insert into FUNCPESSOA (CODIGOFUNCPESSOA, NOMEFUNC, CPFFUNC, DATANASC) values (?, ?, ?, '1990-01-01')",
                 {pessoa, nome, QString::number(pessoa)});
        Executar("insert into FUNCCONTRATO (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOFUNCPESSOA, DATAADM) values (?, ?, ?, '2020-01-01')",
                 {empresa, contrato, pessoa});
        Executar(
            "insert into FUNCLOCAL (CODIGOEMPRESA, CODIGOFUNCCONTR, DATATRANSF, CODIGOESTAB, TIPOADM) values (?, ?, '2020-01-01', 1, 1)",
            {empresa, contrato});
    }
    /// The whole month of the date.
    static void CriarPeriodo(int periodo, const char *compet, int tipo = 1, int empresa = 1)
    {
        Executar("insert into PERIODOCALCULO (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOTIPOCALC, COMPET, DATAINICIALFOLHA, DATAFINALFOLHA) "
                 "values (:EMPRESA, :PERIODO, :TIPO, :COMPET, :COMPET, :FIM)",
                 {empresa, periodo, tipo, Dia(compet), EndOfTheMonth(Dia(compet)).Data()});
    }
    /// The contract takes part in the period, with one event whose base and value are the amount.
    static void Calcular(int periodo, int contrato, int evento, double valor, int empresa = 1)
    {
        Executar("update or insert into FUNCPERCALCULO (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR, DATALOCAL, GERARESOCIAL) "
                 "values (?, ?, ?, '2020-01-01', 1)",
                 {empresa, periodo, contrato});
        Executar("insert into CALCULOEVENTO (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR, CODIGOEVENTO, BASEEVENTO, VALOREVENTO) "
                 "values (?, ?, ?, ?, ?, ?)",
                 {empresa, periodo, contrato, evento, valor, valor});
    }
};
