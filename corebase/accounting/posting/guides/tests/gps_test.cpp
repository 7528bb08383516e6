/*
 * Checks the guides that TnOrigemGPSCtr makes out of the rows of DEBITOGPS, and the helpers it
 * shares with other guides. A test inserts debits, passes parameters by name to Guias and compares
 * the chosen fields of cdsDados, which Texto turns into one line. The debits are numbered from 1
 * in the order they are inserted, and several expected results rest on those numbers. Fine,
 * interest and report modules are stand-alone classes that a test registers by name and TearDown
 * takes out again.
 */
#include "nCadastrosDeTeste.h"
#include "nControleMultaJuro.h"
#include "nDARF_U.h"
#include "nDMReport.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nOrigemGPSCtr_U.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <gmock/gmock.h>

using namespace nOrigemGPSCtr_U;
using TnValores = std::map<QString, Variant>;

namespace {

// Fields are parted by "|" and rows by " / ", so an expected text fixes the number and order of
// the rows as well as their values. Timestamps get a fixed format, the rest is taken as the
// dataset writes it.
std::string Texto(TnClientDataSet &dados, const QString &campos)
{
    QStringList linhas;
    dados.ForEach([&] {
        QStringList valores;
        for (const QString &nome : SepararNomes(campos))
            valores << (dados[nome].DataType == ftTimeStamp ? FormatDateTime("dd/mm/yyyy", dados[nome].AsDateTime())
                                                            : dados[nome].AsString());
        linhas << valores.join('|');
    });
    return linhas.join(" / ").toStdString();
}

// Both lists are filled in the same pass over the map, which keeps each value under its own
// column.
void Incluir(const QString &tabela, const TnValores &linha)
{
    QStringList colunas;
    VariantList valores;
    for (const auto &[coluna, valor] : linha) {
        colunas << coluna;
        valores.push_back(valor);
    }
    InsertRegistro(tabela, colunas.join(", "), valores);
}

class Gps : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa(7);
        CriarEmpresa(8);
        Executar("update EMPRESA set NOMEEMPRESA = 'Abeto' where CODIGOEMPRESA = 8");
        Incluir("TERCEIRO",
                {{"CODIGOTERC", 3}, {"NOMETERC", "Teo"}, {"NUMEROINSCRINSS", "T3"}, {"LOGRADTERC", "Av"}, {"ENDERTERC", "Sul"}});
    }
    void TearDown() override
    {
        // The list of classes outlives a test. A module left in it would be found by the next one,
        // and the late guide test counts on its module being absent at first.
        while (!nClassList().empty())
            nUnRegisterClass(nClassList().back()->Nome);
        BancoDeTeste::TearDown();
    }
    // merge adds only the keys that are not there yet, so what the caller gives wins over these
    // defaults. With no arguments the debit is of company 7, entered on 15/12/2017, due on
    // 20/02/2019, with 200 as the insured part.
    void Debito(TnValores valores = {})
    {
        valores.merge(TnValores{{"CODIGOEMPRESA", 7},
                                {"CODIGOESTAB", 1},
                                {"CHAVEDEBITOGPS", ++chave},
                                {"TIPOGPS", 1},
                                {"CODIGOIMPOSTO", 2100},
                                {"VARIACAOIMPOSTO", 1},
                                {"DATALCTOCTR", EncodeDate(2017, 12, 15)},
                                {"DATAVENCIMENTO", EncodeDate(2019, 2, 20)},
                                {"VALORSEGURADO", 200},
                                {"VALORDEBITO", 77},
                                {"SITUACAODEBITO", 1},
                                {"FORMADEBITO", 2}});
        Incluir("DEBITOGPS", valores);
    }
    // The empty company and establishment must be given as values, or Debito would fill in 7 and
    // 1. What the caller passes still wins over both sets of defaults.
    void DeTerceiro(TnValores valores = {})
    {
        valores.merge(TnValores{{"CODIGOEMPRESA", {}}, {"CODIGOESTAB", {}}, {"CODIGOTERC", 3}, {"TIPOGPS", 7}});
        Debito(valores);
    }
    std::string Guias(const QString &campos, const TnValores &valores = {})
    {
        TnpqPowerParam params;
        for (const auto &[nome, valor] : valores)
            params.AddParam(nome) = valor;
        gps.npqPowerParam = &params;
        // The same gps serves several calls within a test, so the guides of the call before have
        // to go first.
        gps.cdsDados->EmptyDataSet();
        const bool tem = gps.Gerar();
        EXPECT_EQ(tem, !gps.cdsDados->IsEmpty());
        return Texto(*gps.cdsDados, campos);
    }
    /// The guide of this debit alone.
    std::string Guia(const QString &campos, const TnValores &debito, TnValores params = {})
    {
        // The debit comes first because inserting it raises chave, which then picks out this debit
        // among those inserted earlier.
        Debito(debito);
        params["pChaveDebitoGPS"] = chave;
        return Guias(campos, params);
    }
    TnOrigemGPSCtr gps;
    int chave = 0;
};

}

TEST_F(Gps, TheKindOfTheDebitSaysWhoStandsOnTheGuide)
{
    Incluir("OUTRAEMPRESA", {{"CODIGOOUTEMP", 4}, {"NOMEOUTEMP", "Obra"}, {"INSCRFEDERAL", "O4"}, {"BAIRROOUTEMP", "Garcia"}});
    Incluir("OUTRAEMPEMP", {{"CODIGOEMPRESA", 7}, {"CODIGOOUTEMP", 4}, {"OUTRASINF", "B"}});
    Executar("update ESTAB set INSCRFEDERAL = 'E', BAIRROENDERESTAB = 'Centro'");
    // Guia holds name, registration, district and second name. Who comes first depends on the kind
    // of debit together with TIPOOUTEMP and TIPOOBRA: kind 11 with 1 and 4 puts Aurora first, with
    // 2 and 4 it puts Obra there. In kind 4, GPSRECEBIMENTOS changes the registration alone. The
    // "|||" cases still give a guide, only with nobody on it.
    const struct {
        int Tipo, Outra, Obra, Recebimentos, Imposto;
        const char *Guia;
    } casos[] = {
        {1, 0, 0, 0, 2100, "Aurora|E|Centro|"},
        {2, 1, 3, 0, 2100, "Aurora|O4|Garcia|Obra-B"},
        {9, 1, 2, 0, 2100, "Aurora|E|Centro|Obra-B"},
        {10, 1, 4, 0, 2100, "Obra|O4|Garcia|"},
        {1, 2, 1, 0, 2100, "Aurora|E|Centro|Obra-B"},
        {3, 1, 1, 0, 2607, "Aurora|E|Centro|"},
        {3, 1, 2, 0, 2100, "Obra|O4|Garcia|Aurora"},
        {11, 1, 4, 0, 2100, "Aurora|E|Centro|Obra-B"},
        {3, 1, 5, 0, 2100, "|||"},
        {11, 2, 4, 0, 2100, "Obra|O4|Garcia|Aurora"},
        {4, 2, 0, 2, 2100, "Aurora|O4|Centro|Obra-B"},
        {4, 2, 0, 1, 2100, "Aurora|E|Centro|Obra-B"},
        {12, 0, 0, 0, 2100, "|||"},
    };
    for (const auto &caso : casos) {
        // There is one link row for all the cases, so it is rewritten before each debit.
        Executar("update OUTRAEMPEMP set TIPOOUTEMP = :A, TIPOOBRA = :B, GPSRECEBIMENTOS = :C", {caso.Outra, caso.Obra, caso.Recebimentos});
        EXPECT_EQ(
            Guia("NOME;INSCRICAO;BAIRROENDERECO;NOME1", {{"TIPOGPS", caso.Tipo}, {"CODIGOOUTEMP", 4}, {"CODIGOIMPOSTO", caso.Imposto}}),
            caso.Guia)
            << caso.Tipo;
    }
    // The codes are padded to four digits, 7 to 0007 and 21 to 0021. The observation is printed
    // because pOmiteObs is 0; the next check leaves the parameter out and gets none.
    EXPECT_EQ(Guia("NOME;ENDERECO;MUNICIPIO;CODIGOPAGAMENTO;OBSERVACAO", {{"CODIGOIMPOSTO", 21}, {"OBSERVDEBITO", "Obs"}},
                   {{"pImpCodEmp", 1}, {"pOmiteObs", 0}}),
              "0007-Aurora|Rua XV de Novembro, SN |Blumenau|0021|Obs");
    // The period is 01/2019, the month before the due date, and not the 12/2017 of the entry.
    EXPECT_EQ(Guia("COMPET;DATACOMPET;OBSERVACAO", {{"TIPOGPS", 9}, {"OBSERVDEBITO", "Obs"}}), "01/2019|01/02/2019|");
}

TEST_F(Gps, EmployeesAndThirdPartiesPayTheDebitAsItIs)
{
    // The name is in the person and the registration in the contract, so the employee's guide
    // needs both rows.
    Incluir("FUNCPESSOA", {{"CODIGOFUNCPESSOA", 1}, {"NOMEFUNC", "Fia"}});
    Incluir("FUNCCONTRATO", {{"CODIGOEMPRESA", 7}, {"CODIGOFUNCCONTR", 2}, {"CODIGOFUNCPESSOA", 1}, {"NUMEROINSCRINSS", "F2"}});
    Debito({{"TIPOGPS", 6}, {"CODIGOFUNCCONTR", 2}, {"VALORSALCONTRIB", 900}});
    DeTerceiro({{"VALORSALCONTRIB", 500}});
    // Both take the 77 of VALORDEBITO and leave the insured part of 200 aside. Kind 6 shows 13 as
    // its month, although it was entered on the same December day as the other, and the third
    // party's empty company comes out as 0.
    EXPECT_EQ(Guias("NOME;INSCRICAO;NOME1;COMPET;VALORINSS;VALORREMUNFUNC;VALORREMUNTERC;CODIGOEMPRESA", {{"pImpRemun", 1}}),
              "Fia|F2|Aurora|13/2017|77|900|0|7 / Teo|T3||12/2017|77|0|500|0");
}

TEST_F(Gps, TheExemptionGoesToTheOtherEntitiesFirstAndNeverRaisesTheInss)
{
    // Each case is the amount of the other entities, the undue amount, the exemption and the
    // guide. An exemption of 50 first uses up the 20 of the other entities, and the 30 left over
    // bring the INSS from 200 to 170. An undue 30 with nothing to set it against changes neither
    // value. When the exemption eats up the whole 200, no guide is made.
    const std::tuple<double, double, double, const char *> casos[] = {
        {100, 30, 0, "200|70"}, {20, 0, 50, "170|0"}, {100, 0, 40, "200|60"}, {0, 30, 0, "200|0"}, {0, 0, 200, ""}};
    for (const auto &[terceiros, indevido, isencao, guia] : casos)
        EXPECT_EQ(
            Guia("VALORINSS;VALOROUTRAS", {{"VALORTERCEIRO", terceiros}, {"VALORINDEVIDO", indevido}, {"ISENCAOFILANTROPICA", isencao}}),
            guia);
    // 200 + 1000 - 1 - 10 - 100 = 1089.
    EXPECT_EQ(Guia("VALORINSS", {{"VALOREMPRESA", 1000}, {"VALORDEDUCAO", 1}, {"VALORCOMPENSACAOMOBRA", 10}, {"VALORCOMPENSACAO", 100}}),
              "1089");
}

TEST_F(Gps, ParametersChooseAndOrderTheDebits)
{
    // Each debit carries its own number as its amount, so the amounts in a result say which debits
    // were chosen and in what order.
    Debito({{"VALORSEGURADO", 1}, {"CLASSIFORGAN", "1.01"}, {"TIPOGPS", 2}});
    Debito({{"VALORSEGURADO", 2}, {"SITUACAODEBITO", 3}, {"VARIACAOIMPOSTO", 2}});
    Debito({{"VALORSEGURADO", 3}, {"CODIGOEMPRESA", 8}, {"DATALCTOCTR", EncodeDate(2018, 1, 1)}});
    Debito({{"VALORSEGURADO", 4}, {"FORMADEBITO", 1}, {"CHAVEACUM", 1}});
    DeTerceiro({{"VALORDEBITO", 5}});
    Incluir("GRUPOEMPRESA", {{"CODIGOGRUPOPROC", 1}, {"CODIGOEMPRESAPROC", 8}});
    // The third party's debit has no company and therefore passes the filters by company group,
    // establishment and organisation; only the person, the kind, the tax variation or the dates
    // remove it. Debit 4, a small one, appears when pImpInferior is 1, or when its key is asked
    // for, even with pImpInferior 2.
    const std::pair<TnValores, const char *> casos[] = {
        {{{"pOrdenacao", 1}}, "5 / 2 / 1 / 3"},
        {{{"pOrdenacaoUm", 1}, {"pOrdenacaoDois", 2}}, "5 / 3 / 2 / 1"},
        {{{"pOrdenacao", 5}, {"pImpGPSPaga", 0}, {"pCodigoTerc", 9}}, "1 / 3"},
        {{{"pCodigoEmpresa", 7}, {"pImpInferior", 1}, {"pFiltroTipoGPS", "1..6"}}, "1 / 2 / 4"},
        {{{"pCodigoEmpresa", 7}, {"pImpInferior", 2}, {"pFiltroTipoGPS", "1..6"}}, "1 / 2"},
        {{{"pImpInferior", 2}, {"pChaveDebitoGPS", 4}}, "4"},
        {{{"pCodigoGrupoProc", 1}}, "3 / 5"},
        {{{"pCodigoGrupoProc", 2}}, "5"},
        {{{"pCodigoEstab", 2}}, "5"},
        {{{"pClassifOrgan", "1.01"}}, "1 / 5"},
        {{{"pCodigoImposto", 2100}, {"pVariacaoImposto", 2}}, "2"},
        {{{"pDataInicial", "01/01/2018"}}, "3"},
        {{{"pDataFinal", "14/12/2017"}}, ""},
    };
    for (const auto &[params, guias] : casos)
        EXPECT_EQ(Guias("VALORINSS", params), guias);
}

TEST_F(Gps, AGuideListsSixOfItsOwnSmallDebits)
{
    Debito();
    // It is older than the others and would head the list if the debits of another company were
    // let in.
    Debito({{"CODIGOEMPRESA", 8}, {"CHAVEACUM", 1}, {"FORMADEBITO", 1}, {"DATALCTOCTR", EncodeDate(2016, 1, 1)}});
    const auto acumular = [&](int mes) {
        Debito({{"CHAVEACUM", 1},
                {"FORMADEBITO", 1},
                {"TIPOGPS", mes == 6 ? 2 : 1},
                {"VALORDEBITO", 1000 + mes},
                {"DATALCTOCTR", EncodeDate(2017, mes, 1)}});
    };
    for (int mes = 1; mes <= 6; ++mes)
        acumular(mes);
    // Six debits just fill the guide, so MAIS is still empty. The sixth is of kind 2 and shows 13
    // in place of its month 06.
    EXPECT_EQ(Guias("DATAACUM1;VALORACUM1;DATAACUM6;MAIS"), "01/2017|1.001,00|13/2017|");
    // The seventh has no place left on the guide and shows up as the dots in MAIS.
    acumular(7);
    EXPECT_EQ(Guias("MAIS"), "...");
}

TEST_F(Gps, TheFirstPhaseOfTheEsocialVoidsGuidesAndTheReportGetsFiltersOfTheOthers)
{
    Incluir("ESOCIALCFG", {{"CODIGOEMPRESA", 7}, {"DATAINICIAL", EncodeDate(2018, 1, 1)}, {"TIPOAMBIENTE", 1}, {"FASEAMENTO", "1"}});
    Incluir("ESOCIALCFG", {{"CODIGOEMPRESA", 8}, {"DATAINICIAL", EncodeDate(2018, 1, 1)}, {"TIPOAMBIENTE", 1}, {"FASEAMENTO", "1"}});
    // Company 8 has moved on to phase 2, whereas company 7 is still in the first.
    Incluir("ESOCIALCFG", {{"CODIGOEMPRESA", 8}, {"DATAINICIAL", EncodeDate(2018, 2, 1)}, {"TIPOAMBIENTE", 1}, {"FASEAMENTO", "2"}});
    // These are 31/07, 01/08 and 10/09 of 2018. Only the first gives a guide; the other two are
    // voided and each leaves a warning with the company's number.
    for (const int dias : {-1, 0, 40})
        Debito({{"DATALCTOCTR", EncodeDate(2018, 8, 1) + dias}});
    // A debit without a value gives no guide, yet its company still gets a filter below.
    Debito({{"CODIGOEMPRESA", 8}, {"DATALCTOCTR", EncodeDate(2018, 8, 1)}, {"VALORSEGURADO", 0}});
    nRegisterClass({"TnCtrRRGps", {}, FabricarDM<TnDMReport>});
    gps.DMPower = CriarDM<TnDMReport>("TnCtrRRGps");
    EXPECT_EQ(Guias("COMPET", {{"pDataInicial", "15/07/2018"}}), "07/2018");
    const auto &filtros = gps.DMPower->FiltrosOcorrenciaKofa;
    ASSERT_EQ(filtros.size(), 2u);
    // The filter starts on the first day of the month, 01/07, though the parameter says 15/07.
    EXPECT_EQ(std::tuple(filtros[1].first.Processo, filtros[1].first.CodigoEmpresa, filtros[1].first.DataInicial),
              std::tuple("TnCtrRRGps", 8, EncodeDate(2018, 7, 1)));

    TnRespostas pessoa;
    gps.Avisos.Listar();
    // Excluding "|" from the pattern proves that both warnings came in a single question.
    EXPECT_THAT(pessoa.Perguntas.join('|').simplified().toStdString(), testing::MatchesRegex("Empresa est[^|]* DCTFWEB. 7 7"));
    // From here on a warning is shown at once and ends the work with EAbort, so nothing is left in
    // the list.
    gps.Avisos.PararNoErro = true;
    EXPECT_THROW(gps.AddAviso("7"), EAbort);
    EXPECT_TRUE(gps.Avisos.IsEmpty() && pessoa.Perguntas.size() == 2);
}

TEST_F(Gps, ALateGuideGetsFineAndInterest)
{
    // The results depend on FormaCalcINSS, so the total on the guide shows with which setting the
    // module was called.
    struct TnControle : TnDM, nControleMultaJuro::IControleMultaJuro {
        QString Gravado;
        int PegarDiasVencimentoImposto() override { return 31; }
        double ValorMulta() override { return FormaCalcINSS == 0 ? DeclaradoGFIP : 10; }
        double ValorJuro() override { return FormaCalcINSS * 100; }
        void GravarPrevisao(const QString &tabela, const QString &, int64_t empresa, int64_t, int64_t chave, TDateTime data, double juro,
                            double multa, double) override
        {
            Gravado = Format("%s %d %d %s %s %s %s", {tabela, empresa, chave, data, juro, multa, DataVencimentoTipo2});
        }
    };
    TnValores atraso = {{"pCalcularMultaJuros", 1}, {"pDataPgtoAtraso", "10/05/2019"}};
    // No module is registered yet, so a late guide cannot be worked out. Its debit stays in the
    // table as number 1, which is why the one recorded below is number 2.
    EXPECT_THROW(Guia("NOME", {}, atraso), Exception);
    nRegisterClass({"TnCtrDMControleMultaJuro", {}, FabricarDM<TnControle>});
    // Interest of 100 and a fine of 10 make 110, and the day of payment takes the place of the due
    // date.
    EXPECT_EQ(Guia("VALORMULTAJUROS;DATAVCTO", {}, atraso), "110|10/05/2019");
    // PegarDiasVencimentoImposto answers 31, which February 2019 doesn't have, so the second due
    // date is cut to 28/02/2019.
    EXPECT_EQ(CriarDM<TnControle>("TnCtrDMControleMultaJuro")->Gravado.toStdString(), "DEBITOGPS 7 2 10/05/2019 100 10 28/02/2019");
    EXPECT_EQ(Guia("VALORMULTAJUROS", {{"DATAVENCIMENTO", EncodeDate(2008, 11, 30)}}, atraso), "102");
    // Without the total, neither the charges nor the new date are put on the guide.
    atraso["pImpValorTotal"] = 0;
    EXPECT_EQ(Guia("VALORMULTAJUROS;DATAVCTO", {}, atraso), "0|20/02/2019");
}

TEST_F(Gps, EachGuideBeginsEmptyAndTheyCanBeOrdered)
{
    gps.Nome1 = "B";
    gps.ValorINSS = 5;
    gps.OutrasInf = "fica";
    gps.Adicionar();
    gps.Nome1 = "A";
    // ValorINSS isn't set again, so the 0 expected for A shows that Adicionar cleared it, while
    // OutrasInf stays.
    gps.Adicionar();
    gps.SetOrdenacao(nGPS_U::toNomeDataVcto);
    EXPECT_EQ(Texto(*gps.cdsDados, "NOME1;VALORINSS"), "A|0 / B|5");
    EXPECT_EQ(gps.OutrasInf, "fica");
}

TEST_F(Gps, ADarfKnowsTheOtherEstablishmentsOfAClient)
{
    struct TnDarf : nDARF_U::TnOrigemDARF {
        bool Gerar() override { return false; }
    } darf;
    // The first four share the root 11.222.333, but the fourth has another kind of registration
    // and must not be taken for an establishment of the same client.
    const std::pair<const char *, int> clientes[] = {{"11.222.333/0001-81", 2},
                                                     {"11.222.333/0002-62", 2},
                                                     {"11.222.333/0003-43", 2},
                                                     {"11.222.333/0004-24", 1},
                                                     {"44.555.666/0001-00", 2}};
    for (int codigo = 0; const auto &[inscricao, tipo] : clientes) {
        CriarPessoa(++codigo);
        Incluir("CLIENTE", {{"CODIGOCLIENTE", codigo}, {"INSCRFEDERAL", inscricao}, {"TIPOINSCR", tipo}});
    }
    darf.ConfigClienteMatrizFilial(clientes[1].first, 2);
    // The client passed in is on the left, each of its other establishments on the right.
    EXPECT_EQ(Texto(darf.cdsMatrizFilial, "CODIGOCLIENTE;CODIGOCLIENTEOLD"), "2|1 / 2|3");
    darf.ConfigClienteMatrizFilial(clientes[4].first, 5);
    // The only client with its root has no others, and the rows of the call before must be gone.
    EXPECT_TRUE(darf.cdsMatrizFilial.IsEmpty());
}
