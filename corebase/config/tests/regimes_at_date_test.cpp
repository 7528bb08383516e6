/*
 * Checks which tax regimes a company is in on a given date, from option tables where each row
 * starts or ends a regime on its day.
 */
#include "nCadastrosDeTeste.h"
#include "nEmpresaDeTeste.h"
#include "nUtilMirvane.h"

using nUtilMirvane::GerarRegimeEmpresaPeriodo;

namespace {

class RegimesNaData : public EmpresaDeTeste {
protected:
    // The regime name completes the table and both column names, as arg replaces each %1. An apura
    // of "0" ends the regime.
    static void Optar(const QString &regime, const char *data, const char *apura, int empresa = 1)
    {
        Executar(QString("insert into OPCAO%1 (CODIGOEMPRESA, DATA%1, APURA%1) values (?, ?, ?)").arg(regime), {empresa, Dia(data), apura});
    }
    /// "30 01/01/1999;33 01/07/2007"
    static QString Regimes(const char *data, const std::vector<int> &tipos = {}, int empresa = 1)
    {
        std::unique_ptr<TnClientDataSet> regimes;
        GerarRegimeEmpresaPeriodo(regimes, empresa, Dia(data), tipos);
        QStringList linhas;
        for (; !regimes->Eof(); regimes->Next())
            linhas << (*regimes)["TIPOIMPOSTO"].AsString() + u' ' + (*regimes)["DATAOPCAO"].AsString();
        return linhas.join(u';');
    }
};

}

TEST_F(RegimesNaData, AnOfficeFollowsItsCompanyThroughTheYears)
{
    Optar("SIMPLESFEDERAL", "01/01/1999", "1");
    Optar("SSIMPLESFEDERAL", "01/07/2007", "1");
    // From this day 33 ends and 31 begins.
    Optar("SSIMPLESFEDERAL", "01/01/2015", "0");
    Optar("LUCROPRESUMIDO", "01/01/2015", "1");
    Optar("LUCROPRESUMIDO", "01/01/2020", "0");
    Optar("LUCROREAL", "01/01/2020", "1");
    Optar("LALUR", "01/01/2020", "1");
    Optar("LUCROREAL", "01/01/2000", "1", 2);
    CriarMunicipio(1, "Blumenau");
    IncluirEstab(1, 1, "SC", 1);
    IncluirEstab(1, 2, "SC", 1);
    // One establishment left the ECF, the other stays.
    Executar("insert into OPCAOECF (CODIGOEMPRESA, CODIGOESTAB, DATAECF, APURAECF) values (1, 1, '2020-01-01', '0')");
    Executar("insert into OPCAOECF (CODIGOEMPRESA, CODIGOESTAB, DATAECF, APURAECF) values (1, 2, '2019-06-01', '1')");

    EXPECT_EQ(Regimes("31/12/1998"), "");
    EXPECT_EQ(Regimes("30/06/2007"), "30 01/01/1999");
    // OPCAOSIMPLESFEDERAL has no closing row, yet 30 gives way to 33 on the very first day.
    EXPECT_EQ(Regimes("01/07/2007"), "33 01/07/2007");
    // Type 71 carries the date of establishment 2, the one that stays.
    EXPECT_EQ(Regimes("31/12/2019"), "31 01/01/2015;71 01/06/2019");
    EXPECT_EQ(Regimes("01/01/2020"), "32 01/01/2020;34 01/01/2020;71 01/06/2019");
    // The filter narrows the regimes in force and adds none: 31 ended that day.
    EXPECT_EQ(Regimes("01/01/2020", {34, 31}), "34 01/01/2020");
    EXPECT_EQ(Regimes("01/01/2020", {33}), "");
    EXPECT_EQ(Regimes("01/01/2020", {}, 2), "32 01/01/2000");
}
