/*
 * Tests three payroll services on a test database: the days of notice due on leaving, the end date
 * of a vacation bonus, and the booking of medical exams. Each fixture adds its rows to contract 1,
 * admitted on 01/01/2020 by a person born on 01/01/1990, and these dates fix the months and ages
 * expected below. The exam tests call the service and then read FUNCEXAMEMED back through Agenda.
 */
#include "nDMClientDataSet.h"
#include "nFolhaDeTeste.h"
#include "nFpaAvisoPrevio_U.h"
#include "nFpaDatasFeriasUtil_U.h"
#include "nFpaOFuncExameMed_U.h"

using namespace nFpaOFuncExameMed_U;

namespace {

class Notice : public FolhaDeTeste {
protected:
    void SetUp() override
    {
        FolhaDeTeste::SetUp();
        CriarContrato(1);
        Incluir("SITUACAO (CODIGOSIT)", {"1"});
        // The second row here and in the agreements below starts in 2022, after the exit on
        // 31/12/2020, and leads to rule 2, which has no rows: picking it would change the result.
        Incluir("FUNCSINDICATO", {"1, 1, '2020-01-01', 1", "1, 1, '2022-01-01', 2"});
        Incluir("SINDCONVENCAO (CODIGOSIND, DATAINICIAL, CODIGOAVISOPREVIO)", {"1, '2019-01-01', 1", "1, '2022-01-01', 2"});
        Incluir("AVISOPREVIOPROP (CODIGOAVISOPREVIO, FERIAS, SALARIO13)", {"1, 1, 2"});
        // In order: rule, item, months from and to, ages from and to, days. Item 1 gives 30 days
        // up to age 39, item 2 gives 45 from 40 on.
        Incluir("AVISOPREVIOPROPITENS", {"1, 1, 2, 12, 0, 39, 30", "1, 2, 2, 12, 40, 99, 45"});
    }
    nFpaAvisoPrevio_U::TnFpaAvisoPrevio aviso;
    const TDateTime saida = Dia("31/12/2020");
};

TEST_F(Notice, GoesByMonthsAndByYearsOf360Days)
{
    // 14399 / 360 is just under 40 and picks item 1; 14400 / 360 is 40 and picks item 2.
    for (const auto &[idadeEmDias, dias] : {std::pair{14399, 30}, {14400, 45}}) {
        Executar("update FUNCPESSOA set DATANASC = ?", {saida - idadeEmDias});
        EXPECT_EQ(aviso.PegarDiasAvisoPrevio(1, 1, saida).AsList(), (VariantList{dias, 1, 2}));
    }
    EXPECT_EQ(aviso.PegarDiasAvisoPrevio(1, 1, saida + 1).AsList(), (VariantList{0, 0, 0}));
    EXPECT_EQ(aviso.PegarDiasAvisoPrevio(1, 2, saida).AsList(), (VariantList{0, 0, 0}));
    Executar("update AVISOPREVIOPROPITENS set MESESTRABFIM = null, IDADEFIM = null where ITEM = 2"); // from 40 on
    EXPECT_EQ(aviso.PegarDiasAvisoPrevio(1, 1, saida + 1).AsList(), (VariantList{45, 1, 2}));
}

TEST_F(Notice, LeavesTakeTheirDaysOffTheMonthsThatTheyTouch)
{
    // A month counts while 15 of its days are left: a leave from 16 April leaves 15 and keeps the
    // 12 months, one from 15 April leaves 14 and costs the month. Leaves in one month add up (10 +
    // 20 days empty April), and an open one runs to the exit, taking October to December.
    const std::pair<QStringList, int> casos[] = {
        {{}, 12},
        {{"'2020-04-01', '2020-04-10'"}, 12},
        {{"'2020-04-01', '2020-04-10'", "'2020-04-11', '2020-04-30'"}, 11},
        {{"'2020-03-25', '2020-05-05'", "'2019-01-01', '2019-12-01'"}, 11},
        {{"'2020-04-16', '2020-05-02'"}, 12},
        {{"'2020-04-15', '2020-05-02'"}, 11},
        {{"'2020-10-01', null"}, 9},
        {{"'2021-03-01', null"}, 12},
    };
    for (const auto &[afastamentos, meses] : casos) {
        Executar("delete from AFASTAMENTO");
        for (const QString &datas : afastamentos)
            Incluir("AFASTAMENTO (CODIGOEMPRESA, CODIGOFUNCCONTR, SEQ, CODIGOSIT, DATAAFAST, DATATERMINO)", {"1, 1, 1, 1, " + datas});
        // EncontraNumMeses has no arguments and reads what this call left in the object, so the
        // order matters.
        aviso.PegarDiasAvisoPrevio(1, 1, saida);
        EXPECT_EQ(aviso.EncontraNumMeses(), meses) << afastamentos.join(" ").toStdString();
    }
}

TEST(VacationDates, EveryDateOfTheListPutsTheEndOfTheBonusOff)
{
    // 10 January + 10 days + 1 for the listed date is the 21st, although that date is before the
    // start.
    EXPECT_EQ(nFpaDatasFeriasUtil_U::ControleDatasFeriasUtil().PegarDataFinalAbono(Dia("10/01/2024"), 10, {Dia("01/01/2024")}),
              Dia("21/01/2024"));
}

class MedicalExams : public FolhaDeTeste {
protected:
    void SetUp() override
    {
        FolhaDeTeste::SetUp();
        CriarContrato(1);
        Incluir("EXAMEMEDICO",
                {"1, 1, 'Admissão', 0, 0", "2, 2, 'Clínico', 24, 12", "3, 2, 'Audiometria', 6, 6", "6, 9, 'Toxicológico', 0, 0"});
    }
    static TnFpaOFuncExameMed Feito(const char *data)
    {
        TnFpaOFuncExameMed exame;
        exame.CodigoEmpresa = exame.CodigoFuncContr = exame.CodigoExameMed = exame.TipoExameMed = 1;
        exame.Atualizando = true;
        exame.DataRealizado = Dia(data);
        return exame;
    }
    static void Agendar(const QStringList &exames)
    {
        for (const QString &exame : exames)
            Incluir("FUNCEXAMEMED (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOEXAMEMED, DATAEXAME, DATAREALIZADO)", {"1, 1, " + exame});
    }
    static std::string Agenda() { return Linhas("select CODIGOEXAMEMED, DATAEXAME from FUNCEXAMEMED order by 1, 2"); }
};

TEST_F(MedicalExams, TheYoungAndTheOldComeBackSooner)
{
    // The person is 17, 18, 45 and 46 on these days; 17 and 46 get exam 2's shorter interval of 12
    // months, the others 24.
    for (const auto &[feito, proximo] : {std::pair{"01/06/2007", "01/06/2008"},
                                         {"01/06/2008", "01/06/2010"},
                                         {"01/06/2035", "01/06/2037"},
                                         {"01/06/2036", "01/06/2037"}}) {
        Executar("delete from FUNCEXAMEMED");
        Feito(feito).GerarNovoHistorico();
        Feito(feito).GerarNovoHistorico();
        EXPECT_EQ(Agenda(), std::string("2|") + proximo);
    }
}

TEST_F(MedicalExams, LaterOnesGoUnlessOneWasDone)
{
    TnRespostas respostas;
    Agendar({"2, '2030-01-01', null", "3, '2030-01-01', '2030-01-02'"});
    Feito("01/06/2024").GerarNovoHistorico();
    EXPECT_EQ(Agenda(), "2|01/06/2026;3|01/01/2030");
    // Marked as done, the row of 2026 now survives the earlier exam of 2023 and stands beside the
    // new one of 2025.
    Executar("update FUNCEXAMEMED set DATAREALIZADO = DATAEXAME");
    Feito("01/06/2023").GerarNovoHistorico();
    EXPECT_EQ(Agenda(), "2|01/06/2025;2|01/06/2026;3|01/01/2030");
    EXPECT_EQ(respostas.Perguntas.size(), 1);
}

TEST_F(MedicalExams, OneThatWasDoneGoesOnlyWithConsent)
{
    Agendar({"2, '2024-01-01', null", "2, '2024-02-01', '2024-02-01'", "2, '2024-03-01', null", "3, '2024-03-01', null"});
    TnRespostas respostas{"Não", "Sim"};
    TnFpaOFuncExameMed exame = Feito("01/01/2024");
    exame.TipoExameMed = 2;
    // An open exam goes without a question; the done one of 1 February stays on "Não" and goes on
    // "Sim". 1 March has two exams of type 2 and keeps both; 1 April has none, which counts as
    // free.
    for (const auto &[data, livre] :
         {std::pair{"01/01/2024", true}, {"01/02/2024", false}, {"01/02/2024", true}, {"01/03/2024", false}, {"01/04/2024", true}}) {
        exame.DataExame = Dia(data);
        EXPECT_EQ(exame.RemoverExameMedicoPorDataETipo(), livre) << data;
    }
    EXPECT_EQ(Agenda(), "2|01/03/2024;3|01/03/2024");
    EXPECT_TRUE(respostas.Perguntas.last().contains("do tipo Periódico nesta data"));
}

TEST_F(MedicalExams, DriversAreOfferedTheToxicologicalOne)
{
    struct TnPessoa : TnRespostas {
        TnPessoa() : TnRespostas{"Sim", "Sim"} {}
        bool ShowModal(TnDM &modulo) override
        {
            auto &cadastro = dynamic_cast<TnDMClientDataSet &>(modulo);
            cadastro.SetarValor("DATAEXAME", Dia("01/05/2024"));
            cadastro.nClientDataSet.Post();
            return true;
        }
    } pessoa;
    Incluir("CARGO (CODIGOCARGO, CBO)", {"1, '782510'", "2, '782610'"});
    const auto oferecer = [](int cargo) { TnFpaOFuncExameMedToxicologico{cargo, 1, 1}.ProcessarCadastroExameMedToxicologico(); };
    oferecer(2);
    // The data module isn't registered yet, so the offer to a driver ends in an error that names
    // it.
    EXPECT_NE(ErroDe([&] { oferecer(1); }).find("TnFpaDMFuncExameMed"), std::string::npos);

    TnPacote pacote("teste");
    pacote.Registrar({"TnFpaDMFuncExameMed", TnDeclaracao::Ler("TnFpaDMFuncExameMed", "CommandText = 'select * from FUNCEXAMEMED t_t'"),
                      FabricarDM<TnDMClientDataSet>});
    oferecer(1);
    oferecer(1);
    EXPECT_EQ(Agenda(), "6|01/05/2024");
    EXPECT_EQ(pessoa.Perguntas.size(), 2);
}

}
