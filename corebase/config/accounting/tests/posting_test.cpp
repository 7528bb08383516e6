/*
 * Checks the record of months already posted, held per company and establishment under the first
 * day of the month, and the rules that adjust a parameter set before posting. The control in the
 * fixture serves company 1, and Meses lists the table directly, so what the control answers can be
 * held against what is stored. The parameter test needs no posted months: it builds a set by class
 * name and lets the rules react while parameters are added. Both parts depend on the program-wide
 * cloud flag.
 */
#include "nContabilDeTeste.h"
#include "nDateUtil.h"
#include "nPrograma.h"
#include "nUtilConfigParamContabilizar_U.h"
#include "nUtilControleContabilizacaoPat.h"

using nUtilConfigParamContabilizar_U::TnUtilConfigParamContabilizar;

namespace {

class Posting : public ContabilDeTeste {
protected:
    Posting() { meses.SetCodigoEmpresa(1); }
    // The flag outlives the test object, and two tests turn it on. Resetting it here works even
    // when an ASSERT leaves the test early.
    ~Posting() override { Programa().Cloud = false; }
    static QString Meses()
    {
        return Linhas("select CODIGOEMPRESA, CODIGOESTAB, DATAINICIAL from PATPERIODOCONTABILIZADO order by 1, 2, 3");
    }
    nUtilControleContabilizacaoPat::TnControleContabilizacaoPat meses;
};

class TParametros : public TnpqPowerParam {
public:
    // Each change of a parameter is handed to the shared rules together with the set, which is how
    // they can alter its fields.
    void npqPowerParamParamChange(TnpqParamItem item) override { TnUtilConfigParamContabilizar::GetInstance().ConfiguraParam(*this, item); }
};

}

TEST_F(Posting, APostedMonthBlocksItselfAndThoseBefore)
{
    meses.InserirContabilizacaoData(1, Dia("10/03/2021"));
    // Each case holds establishment, day, whether that month is posted, and whether that month or
    // a later one is. With March 2021 posted for establishment 1, December 2020 gives false and
    // true; establishment 0 asks across establishments.
    const std::tuple<int, const char *, bool, bool> casos[] = {{1, "15/03/2021", true, true},   {1, "01/04/2021", false, false},
                                                               {2, "15/03/2021", false, false}, {0, "31/03/2021", true, true},
                                                               {1, "01/03/2022", false, false}, {1, "10/12/2020", false, true}};
    for (const auto &[estab, dia, noMes, depois] : casos)
        EXPECT_EQ(std::pair(meses.PeriodoContabilizado(estab, Dia(dia)), meses.PossuiContabilizacaoAposData(estab, Dia(dia))),
                  std::pair(noMes, depois))
            << dia;
    meses.InserirContabilizacaoData(2, Dia("10/01/2021"));
    EXPECT_EQ(meses.DataUltimaContabilizacao(1), EndOfTheMonth(Dia("01/03/2021")));
    // Establishment 1 is posted up to March and establishment 2 up to January; for establishment 0
    // the earlier of the two counts.
    EXPECT_EQ(meses.DataUltimaContabilizacao(0).Data(), Dia("31/01/2021"));
    // ValorCampo reads from the row this question found, so the test stops here if there is none.
    ASSERT_TRUE(meses.PeriodoContabilizado(0, Dia("01/03/2021")));
    EXPECT_EQ(meses.ValorCampo("CODIGOESTAB"), Variant(1));

    Executar("delete from PATPERIODOCONTABILIZADO where CODIGOESTAB = 2");
    // Outside the cloud the row deleted behind the control's back still counts; with the flag on,
    // the deletion is noticed.
    EXPECT_TRUE(meses.DataUltimaContabilizacao(2));
    Programa().Cloud = true;
    EXPECT_FALSE(meses.DataUltimaContabilizacao(2));
    meses.SetCodigoEmpresa(0);
    EXPECT_FALSE(meses.DataUltimaContabilizacao(0));
    EXPECT_EQ(ErroDe([&] { meses.ValorCampo("CODIGOESTAB"); }), "É preciso carregar a empresa antes!");
}

TEST_F(Posting, MonthsAreRecordedOnceAndRemovedFromADateOn)
{
    // Rows of another establishment and another company stand by and must survive each removal
    // below.
    Incluir("PATPERIODOCONTABILIZADO", "CODIGOEMPRESA, CODIGOESTAB, DATAINICIAL", {{1, 2, Dia("01/03/2021")}, {2, 1, Dia("01/03/2021")}});
    const QString outros = "1 2 01/03/2021;2 1 01/03/2021";
    meses.InserirContabilizacaoData(1, Dia("28/02/2021"));
    // The range covers each month it touches, from 15/01 to 10/03 that is January to March, and
    // February, already recorded, is not doubled.
    meses.InserirContabilizacaoPeriodo(1, Dia("15/01/2021"), Dia("10/03/2021"));
    EXPECT_EQ(Meses(), "1 1 01/01/2021;1 1 01/02/2021;1 1 01/03/2021;" + outros);
    // The date is compared with the first day of the month: February, stored as 01/02, lies before
    // 02/02 and stays, while March goes.
    meses.ExcluirContabilizacaoData(1, Dia("02/02/2021"));
    EXPECT_EQ(Meses(), "1 1 01/01/2021;1 1 01/02/2021;" + outros);
    EXPECT_TRUE(meses.PeriodoContabilizado(1, Dia("01/01/2021")));
    // The start is taken back to the first of January, and February goes too although the range
    // ends on 31/01.
    meses.ExcluirContabilizacoesPeriodo(1, Dia("15/01/2021"), Dia("31/01/2021"));
    EXPECT_EQ(Meses(), outros);
    EXPECT_FALSE(meses.PeriodoContabilizado(1, Dia("01/01/2021")));
}

TEST_F(Posting, AfterAFailedWriteTheDatabaseAnswers)
{
    Executar("create exception RECUSADO 'recusado'");
    // The trigger refuses each deletion, but among insertions only that of March 2021, so a range
    // can fail halfway.
    Executar("create trigger RECUSAR for PATPERIODOCONTABILIZADO before insert or delete as begin "
             "if (deleting or new.DATAINICIAL = '2021-03-01') then exception RECUSADO; end");
    meses.InserirContabilizacaoData(1, Dia("01/01/2021"));
    EXPECT_THROW(meses.InserirContabilizacaoPeriodo(1, Dia("01/02/2021"), Dia("01/03/2021")), EDatabaseError);
    // February was written before March failed; neither the table nor the control's memory may
    // keep it.
    EXPECT_FALSE(meses.PossuiContabilizacaoAposData(1, Dia("01/02/2021")));
    EXPECT_THROW(meses.ExcluirContabilizacaoData(1, Dia("01/01/2021")), EDatabaseError);
    EXPECT_TRUE(meses.PeriodoContabilizado(1, Dia("01/01/2021")));
}

TEST_F(Posting, APersonMayLeaveTheCompanyOpenAndAJobHasOneKind)
{
    // The class of the set, cloud; then whether the company is required, the kind, and whether it can be changed.
    const std::tuple<QString, bool, bool, int, bool> casos[] = {{"TnDPContabilizar", false, false, 1, true},
                                                                {"TnDPContabilizar", true, true, 1, true},
                                                                {"TnDPJobParamList", false, true, 2, false},
                                                                {"TnDPJobParamList", true, true, 1, true}};
    for (const auto &[classe, cloud, exige, tipo, livre] : casos) {
        Programa().Cloud = cloud;
        TnPacote pacote("contabilizar");
        pacote.Classe<TParametros>(classe);
        const auto params = ExigirDMNovo<TParametros>(classe);
        const QString sufixo = classe == "TnDPJobParamList" ? "zsepzTnDPContabilizar" : "";
        params->AddParam("pCodigoEmpresa" + sufixo, {{"Required", true}});
        // The kind starts as 1, so the 2 expected for a job outside the cloud can only come from
        // the rules.
        params->AddParam("pTipoContabilizar" + sufixo, {{"Required", true}}) = 1;
        const TField &campo = params->Campo("pTipoContabilizar" + sufixo);
        // For the kind, required and changeable go together, hence the same expected value twice.
        EXPECT_EQ(std::tuple(params->Campo("pCodigoEmpresa" + sufixo).Required, campo.AsInteger(), campo.Definicao.Enabled, campo.Required),
                  std::tuple(exige, tipo, livre, livre));
    }
}
