/*
 * Checks the ICMS statements, the CIAP credit and the two monthly parcels against worked figures.
 * A fake totals process, offered by class name, supplies sums to the tested code, and other rows
 * are inserted into database tables. Totais prepares the CFOPs and the fake; Parcelas adds a
 * month's operations and entries and ties a context to two datasets, which its tests read and type
 * into.
 */
#include "nDMPowerParam.h"
#include "nOpcoesDeTeste.h"
#include "nProcessoTotal.h"
#include "nUtilCIAP_U.h"
#include "nUtilManutencaoValoresLei5005ICMSDF_U.h"

using namespace nUtilCIAP_U;
using namespace nUtilICMSDFSEF_U;
using namespace nUtilManutencaoValoresLei5005ICMSDF_U;

namespace {

/// Exits of 1000 on CFOP 5102 and of 500 on 6102, entries of 800 on 1102, and some tax substitution.
class TnTotaisDeTeste : public TnDMPowerParamInterno, public TnProcessoTotal {
public:
    // Static, since the tested code makes the instance from its class name and a test has no
    // object to set.
    static inline double ST = 250;
    void DataModuleCreate() override
    {
        for (const QString &nome :
             QString("pDataInicial pDataFinal pTipoTotal pListarDadosPessoa pListarICMS pListarISS pListarIPI pListarFunRural "
                     "pListarComplementar pListarSubTribut pSaida pEntrada pCodigoCFOP pListarAgropecuario pCampoAdicional "
                     "pControleDados pCodigoEmpresa pCodigoEstab pPeriodoApuracao")
                 .split(' '))
            AddParam(nome);
        // The order of the fields is that of the values in AppendRecord: the 800 of {1102, 1, 0,
        // 0, 800} is ValorContabil.
        cdsTotal.AddField("CODIGOCFOP", ftInteger);
        for (const char *nome : {"TipoImposto", "CodigoOperacaoFis", "ValorImposto", "ValorContabil", "BaseImposto", "IsentasImposto",
                                 "OutrasImposto", "ValorCredito"})
            cdsTotal.AddField(nome, ftFloat);
        cdsTotal.CreateDataSet();
    }
    void Executar() override
    {
        if (Param("pEntrada").AsBoolean())
            return cdsTotal.AppendRecord({1102, 1, 0, 0, 800});
        cdsTotal.AppendRecord({6102, 1, 0, 0, 500});
        // The last value, ValorCredito, echoes the period, so the "3" given to GerarTotalCIAP
        // comes back as the total 3.
        cdsTotal.AppendRecord({5102, 1, 0, 0, 1000, 0, 0, 0, Param("pPeriodoApuracao").AsFloat()});
        // 11400 and 11401 make 250 + 7 = 257; the 999 of 11407 has to stay out.
        if (Param("pListarSubTribut").AsBoolean())
            for (const auto &[operacao, valor] : {std::pair{11407, 999.0}, {11400, ST}, {11401, 7}})
                cdsTotal.AppendRecord({5102, 13, operacao, valor});
    }
};

class Totais : public OpcoesDeTeste {
protected:
    void SetUp() override
    {
        OpcoesDeTeste::SetUp();
        TnTotaisDeTeste::ST = 250;
        // 5405 has a kind but no movement and still gets a line of zeros; 5949 has no kind and
        // gets none. BCO 1 is what lets 1102 into the entries and keeps 1556 out.
        for (const auto &[cfop, tipo, bco] :
             {std::tuple<int, Variant, int>{5102, 1, 0}, {6102, 2, 0}, {5405, 2, 0}, {5949, {}, 0}, {1102, {}, 1}, {1556, {}, 0}}) {
            Incluir("CFOP", {{"CODIGOCFOP", cfop}});
            Incluir("CFOPIMPOSTODF", {{"CODIGOCFOP", cfop}, {"TIPOREGIMELEI", tipo}, {"BCO", bco}});
        }
    }
    void Oferecer(const QString &classe) { pacote.Classe<TnTotaisDeTeste>(classe); }
    static QString Texto(const TnTotaisCfopLei5005 &linhas)
    {
        QStringList textos;
        for (const TnTotalCfopLei5005 &linha : linhas)
            textos << linha.GetDescricao();
        return textos.join(' ');
    }

    TnPacote pacote{"totais"};
    const TnCalculoDemonstLei5005Req marco{1, 1, Dia("01/03/2024"), Dia("31/03/2024")};
};

/// Parcels 1 and 2 of March 2024, with the same exits.
class Parcelas : public Totais {
protected:
    void SetUp() override
    {
        Totais::SetUp();
        Oferecer("TnFisDPListarLctoFisTotal");
        // Parcel 2 runs from 104455 to 104575 in steps of 5; its 26th code, 104578, breaks the
        // step.
        for (int linha = 1; linha <= 26; ++linha) {
            if (linha <= 23)
                Operacao(1, 104220 + 5 * linha, linha);
            Operacao(2, linha == 26 ? 104578 : 104450 + 5 * linha, linha);
        }
        Incluir("OPERACAOFISORDEM",
                {{"COMPETENCIA", Dia("01/01/2022")}, {"VERSAOVALIDADOR", "2"}, {"CODIGOOPERACAOFIS", 104225}, {"ORDEM", 1}});
        // The bases give 600 + 400 = 1000 and the accounting values 750 + 500 = 1250; the exit of
        // April must add nothing.
        Linha("SAI", 1, "01/03/2024", 5102, 600, 750);
        Linha("SAI", 2, "31/03/2024", 6102, 400, 500);
        Linha("SAI", 3, "01/04/2024", 5102, 77, 77);
        // Two marks for each exit, which must still count once: a plain join would double the
        // 1000.
        for (const auto &[chave, cfop] : {std::pair{1, 5102}, {2, 6102}, {3, 5102}})
            for (const char *obs : {"50051", "50052"})
                Incluir("LEI5005CODOBSCFOP", {{"CHAVELCTOFISSAI", chave}, {"CODIGOCFOP", cfop}, {"CODOBS", obs}});
        Linha("SAI", 4, "02/03/2024", 5102, 88, 88);
        // Of the marked exit, of one without a mark, of another month, and of an operation that doesn't count.
        for (int seq = 0; const auto &[chave, operacao, valor] :
                          {std::tuple{1, 11400, 243.0}, {1, 11401, 7.0}, {4, 11400, 30.0}, {3, 11400, 50.0}, {1, 11407, 99.0}})
            Incluir("LCTOFISSAISUBTRIBUT",
                    {{"CHAVELCTOFISSAI", chave},
                     {"SEQ", ++seq},
                     {"CODIGOCFOP", 5102},
                     {"CODIGOOPERACAOFIS", operacao},
                     {"VALORSUBTRIBUT", valor}});
        Linha("ENT", 1, "05/03/2024", 1102, 800, 900);
        Linha("ENT", 2, "05/03/2024", 1556, 55, 55);
        // The first exit again, under TIPOIMPOSTO 2; if it counted, the base of 1000 would become
        // 1900.
        Executar(
            "insert into LCTOFISSAICFOP (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISSAI, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO, "
            "BASECALCULOIMPOSTO, VALORCONTABILIMPOSTO, DATALCTOFIS) values (1, 1, 1, 5102, 2, 5, 900, 900, '2024-03-01')"); // a service

        for (TnClientDataSet *cds : {&cds1, &cds2}) {
            cds->FieldDefs = {{"CODIGOOPERACAOFIS", ftInteger},
                              {"DESCROPERACAOFIS", ftString, 200},
                              {"VALOR", ftFloat},
                              {"TIPOOPERACAO", ftInteger},
                              {"TIPOREG", ftInteger},
                              {"ORDEM", ftInteger},
                              {"ALTERADOMANUALMENTE", ftInteger}};
            cds->CreateDataSet();
        }
        contexto.AddParcela(std::make_shared<TnLei5005IcmsDFParcela1>(cds1));
        contexto.AddParcela(std::make_shared<TnLei5005IcmsDFParcela2>(cds2));
    }
    static void Operacao(int parcela, int codigo, int ordem)
    {
        Incluir("OPERACAOFIS",
                {{"CODIGOOPERACAOFIS", codigo},
                 {"DESCROPERACAOFIS", QString("Linha %1 ICMS%2").arg(ordem).arg(parcela)},
                 {"CLASSIFOPERACAOFIS", QString("Lei 5.005 ICMS%1").arg(parcela)}});
        Incluir("OPERACAOFISORDEM",
                {{"COMPETENCIA", Dia("01/01/2020")}, {"VERSAOVALIDADOR", "1"}, {"CODIGOOPERACAOFIS", codigo}, {"ORDEM", ordem}});
    }
    // The side, "SAI" or "ENT", completes the names of the tables and the key. The entry takes
    // only key and date; the same list, extended, then becomes its CFOP row.
    static void Linha(const QString &lado, int chave, const char *data, int cfop, double base, double valor)
    {
        TnValores linha{{"CHAVELCTOFIS" + lado, chave}, {"DATALCTOFIS", Dia(data)}};
        Incluir("LCTOFIS" + lado, linha);
        linha.insert(
            linha.end(),
            {{"CODIGOCFOP", cfop}, {"TIPOIMPOSTO", 1}, {"ALIQIMPOSTO", 12}, {"BASECALCULOIMPOSTO", base}, {"VALORCONTABILIMPOSTO", valor}});
        Incluir("LCTOFIS" + lado + "CFOP", linha);
    }
    /// The values, and the headings between them.
    static QString Valores(TnClientDataSet &cds)
    {
        QStringList valores;
        cds.ForEach([&] {
            valores << (cds["TIPOOPERACAO"].IsNull() ? cds["DESCROPERACAOFIS"].AsString() : NumeroParaTexto(cds["VALOR"].AsFloat()));
        });
        return valores.join(' ');
    }
    double ValorDe(int operacao) { return cds1.Lookup("TIPOOPERACAO", operacao, "VALOR").AsFloat(); }
    // Posting sets off the recalculation, and the last check demands that the cursor is back on
    // the typed line afterwards. A failed ASSERT_TRUE leaves only this helper, not the calling
    // test.
    void Digitar(int operacao, double valor)
    {
        ASSERT_TRUE(cds1.Locate("TIPOOPERACAO", operacao));
        cds1.Edit();
        cds1["VALOR"] = valor;
        cds1.Post();
        EXPECT_EQ(cds1["TIPOOPERACAO"].AsInteger(), operacao);
    }

    // Declared before contexto, so they are destroyed after it and the parcels it holds.
    TnClientDataSet cds1, cds2;
    TnLei5005IcmsDFContexto contexto{{Dia("01/03/2024"), 1, 1}, TnLei5005ICMSDFRepository::New(), TnTotalImpostosRepository::New()};
};

}

TEST_F(Totais, StatementsSetTheBeveragesApart)
{
    const auto repositorio = TnTotalImpostosRepository::New();
    EXPECT_THROW(TnCalculoDemonstSaidasLei5005::New()->Exec(marco, *repositorio), Exception);
    Oferecer("TnFisDPListarLctoFisTotal");
    CriarProduto(1, "2208.40.00");
    CriarProduto(2, "2203.00.00");
    Incluir("LCTOFISSAI", {{"CHAVELCTOFISSAI", 1}});
    int seq = 0;
    // Only the first row is set apart: the second has another NCM, the third another CFOP and the
    // fourth falls in April. So 5102 keeps 1000 - 300 = 700 and the 300 gets its own line.
    for (const auto &[produto, cfop, data] :
         {std::tuple{1, 5102, "31/03/2024"}, {2, 5102, "31/03/2024"}, {1, 6102, "31/03/2024"}, {1, 5102, "01/04/2024"}})
        Incluir("LCTOFISSAIPRODUTO",
                {{"CHAVELCTOFISSAI", 1},
                 {"SEQ", ++seq},
                 {"CODIGOPRODUTO", produto},
                 {"CODIGOCFOP", cfop},
                 {"DATALCTOFIS", Dia(data)},
                 {"VALORTOTAL", 300}});

    const auto saidas = TnCalculoDemonstSaidasLei5005::New()->Exec(marco, *repositorio);
    EXPECT_EQ(Texto(saidas), "1|5102||700|0|0|0|0|257 2|5405||0|0|0|0|0|0 2|6102||500|0|0|0|0|0 NCM_BEB_ALC|||300|0|0|0|0|0");
    const TnResumoLei5005 resumo = TnTotalizadorLei5005::New()->Exec(saidas);
    EXPECT_EQ(Texto(resumo.GetTotaisCfop("2")), "2|6102||500|0|0|0|0|0");
    EXPECT_EQ(resumo.GetTotaisTipo("1").ValorContabil, 700);
    EXPECT_EQ(resumo.TotalGeral.GetDescricao(), "|||1500|0|0|0|0|257");
    EXPECT_EQ(Texto(TnTotalizadorLei5005::New()->Exec({{"1", "", "", 100, -150}}).TotaisTipo), "");
    EXPECT_EQ(Texto(TnCalculoDemonstEntradasLei5005::New()->Exec(marco, *repositorio)), "|1102||800|0|0|0|0|0");

    Incluir("OPERACAOFIS", {{"CODIGOOPERACAOFIS", 1}});
    Incluir("OPERACAOFISORDEM",
            {{"COMPETENCIA", Dia("01/01/2020")}, {"VERSAOVALIDADOR", "Demonstrativo_lei_5005_12"}, {"CODIGOOPERACAOFIS", 1}});
    for (const auto &[data, valor] : {std::pair{"29/02/2024", 1}, {"01/03/2024", 2}})
        Incluir("TOTALICMSDF", {{"CODIGOOPERACAOFIS", 1}, {"DATATOTAL", Dia(data)}, {"VALORTOTAL", valor}});
    EXPECT_EQ(repositorio->GetCdsCalculoLei5005(marco)->Agregar("SUM(VALORTOTAL)"), 2);
}

TEST_F(Totais, TheCIAPCreditNeedsTheAutomaticControlAndItsProcess)
{
    for (const auto &[data, optante, forma] : {std::tuple{"01/01/2020", 1, 0}, {"01/07/2020", 1, 2}, {"01/01/2021", 0, 0}})
        Incluir("OPCAOCIAP",
                {{"DATAOPCAO", Dia(data)}, {"OPTANTECIAP", optante}, {"FORMACONTROLE", forma}, {"GERACREDITOCIAPCOMPONENTE", 1}});
    TnUtilCIAP &ciap = ControleCIAP();
    EXPECT_THROW(ciap.GerarTotalCIAP(1, 1, Dia("01/06/2020"), Dia("30/06/2020"), "3"), Exception);
    Oferecer("TnFisDPLctoBemCreditoPrevia");
    // Only 30/06/2020 falls under automatic control; a day before the first option has tfcNenhuma.
    for (const auto &[data, total, forma] : {std::tuple{"31/12/2019", 0, tfcNenhuma},
                                             {"30/06/2020", 3, tfcAutomatico},
                                             {"01/07/2020", 0, tfcNota},
                                             {"01/01/2021", 0, tfcNenhuma}}) {
        EXPECT_EQ(ciap.GerarTotalCIAP(1, 1, Dia(data), Dia(data), "3"), total) << data;
        EXPECT_EQ(ciap.FORMACONTROLE(), forma);
        EXPECT_EQ(ciap.GERACREDITOCIAPCOMPONENTE(), forma != tfcNenhuma);
        EXPECT_FALSE(FindGlobalDataModule("TnFisDPLctoBemCreditoPrevia", "Apuracao"));
    }
    // From the given day to the end of its month, each 40 is scaled by 100 / VALORGERALSAIDAS: 20
    // for 200 and 10 for 400, together 30. The row with 0 adds nothing instead of dividing by
    // zero.
    for (const auto &[data, geral] :
         {std::pair{"14/03/2020", 100}, {"15/03/2020", 200}, {"31/03/2020", 400}, {"31/03/2020", 0}, {"01/04/2020", 100}})
        Incluir("LCTOBEMOUTROCREDITO",
                {{"DATALCTOFIS", Dia(data)}, {"VALOR", 40}, {"VALORSAIDASTRIBUTADAS", 100}, {"VALORGERALSAIDAS", geral}});
    EXPECT_EQ(ciap.GerarTotalOutrosCreditosCIAP(1, 1, Dia("15/03/2020")), 30);
}

TEST_F(Parcelas, AMonthIsCalculatedFromItsEntries)
{
    contexto.Abrir();
    EXPECT_TRUE(contexto.Inserindo());
    // The entries' 800 splits 40 to 60, as the exits do: 320 at 7 % is 22.4 and 480 at 12 % is
    // 57.6, a credit of 80. The debit is 78 + 48 = 126, which leaves 126 - 80 = 46.
    EXPECT_EQ(Valores(cds1), "1000 1000 CRÉDITOS 800 100 800 40 60 320 7 22.4 480 12 57.6 80 DÉBITOS 600 13 78 400 12 48 126 ICMS 46 0");
    // With 125 % in place of 60 %, 800 becomes 1000 and gives 120, a credit of 142.4. The debit is
    // 48 plus 1250 at 15 %, or 235.5, which leaves 93.1.
    EXPECT_EQ(
        Valores(cds2),
        "1000 1000 CRÉDITOS 800 100 800 40 125 320 7 22.4 1000 12 120 142.4 DÉBITOS 0 13 0 400 12 48 235.5 ICMS 93.1 0 1250 15 187.5");
    EXPECT_EQ(cds1.Agregar("SUM(TIPOREG)"), 26 + 5);

    // The substitution, now 5007, exceeds the exits' 1250; the difference stops at 0, and the
    // debit doesn't change.
    Executar("update LCTOFISSAISUBTRIBUT set VALORSUBTRIBUT = 5000 where SEQ = 1");
    contexto.Abrir();
    EXPECT_EQ(ValorDe(opleiValorTotalVCv), 0);
    EXPECT_EQ(ValorDe(opleiValorApuracaoDebito), 126);
    contexto.Dados.CodigoEstab = 9;
    EXPECT_THROW(contexto.Abrir(), Exception);
}

TEST_F(Parcelas, ATypedValueIsKeptUntilItsLineIsRecalculated)
{
    int posts = 0;
    cds1.AfterPost = [&](TnClientDataSet &) { ++posts; };
    contexto.Abrir();
    // This line is derived, so the typed 50 is at once calculated back to 100 and leaves no mark
    // of a manual change.
    Digitar(opleiFatorVTBVCV, 50);
    EXPECT_EQ(cds1["VALOR"].AsFloat(), 100);
    EXPECT_EQ(cds1["DESCROPERACAOFIS"].AsString(), "Linha 4");
    // Typed values are rounded to two places. From 2000 the credit is 800 at 7 % plus 1200 at 12
    // %, 56 + 144 = 200, which exceeds the debit of 126 by 74.
    Digitar(opleiValorTotalBCdasEntradas, 2000.004);
    EXPECT_EQ(cds1["VALOR"].AsFloat(), 2000);
    EXPECT_EQ(ValorDe(opleiValorApuracaoCredito), 74);
    Digitar(opleiValorTotalVTB, 900);
    EXPECT_EQ(ValorDe(opleiValorTotalBasedeCalculoVI), 1333.4) << "2000 times the rounded 66.67 %";
    contexto.Salvar();
    EXPECT_FALSE(contexto.Inserindo());

    // This change must go unnoticed: after Salvar, Abrir takes the stored values, and the 800 is
    // still there below.
    Executar("update LCTOFISENTCFOP set BASECALCULOIMPOSTO = 1");
    contexto.Abrir();
    EXPECT_EQ(cds1["DESCROPERACAOFIS"].AsString(), "Linha 1 (Valor alterado manualmente)");
    // Only the selected line, here the first, returns to its calculated 1000. Its dependents
    // follow, with 2000 * 40 % = 800, while the typed 2000 stays.
    contexto.RecalcularSelecionado(0);
    EXPECT_EQ(cds1["DESCROPERACAOFIS"].AsString(), "Linha 1");
    EXPECT_TRUE(Valores(cds1).startsWith("1000 1000 CRÉDITOS 800 100 2000 40 60 800")) << Valores(cds1).toStdString();

    // Without the parcels nothing recalculates: the 50 stays, and the test's own AfterPost runs
    // once.
    contexto.LstParcelas.clear();
    posts = 0;
    Digitar(opleiFatorVTBVCV, 50);
    EXPECT_EQ(cds1["VALOR"].AsFloat(), 50);
    EXPECT_EQ(posts, 1);
}

TEST_F(Parcelas, AllAreStoredOrNone)
{
    contexto.Abrir();
    Digitar(opleiAliquotaDebitoVI, -1);
    try {
        contexto.Validar();
        ADD_FAILURE();
    } catch (const EnValidacaoParcela &erro) {
        EXPECT_EQ(erro.Message(), "ICMS 1, operação \"Linha 16 (Valor alterado manualmente)\": Valor Inválido");
    }
    nDMConexao.EsquecerComandos();
    // 187.5 occurs only in the second parcel, so its refusal must undo the first parcel's rows
    // too.
    Executar("alter table TOTALICMSDFLEI5005 add constraint RECUSA check (VALORTOTAL <> 187.5)");
    EXPECT_THROW(contexto.Salvar(), EDatabaseError);
    EXPECT_EQ(PegarQtdRegistro("TOTALICMSDFLEI5005"), 0);
    EXPECT_TRUE(contexto.Inserindo());

    // Saving again replaces the rows: 23, not 46, and without the headings.
    for (int vez = 0; vez < 2; ++vez)
        contexto.LstParcelas[0]->Salvar();
    EXPECT_EQ(PegarQtdRegistro("TOTALICMSDFLEI5005"), 23);
    contexto.Repo->ExcluirParcelas({Dia("01/04/2024"), 1, 1});
    EXPECT_EQ(PegarQtdRegistro("TOTALICMSDFLEI5005"), 23);
    contexto.Repo->ExcluirParcelas(contexto.Dados);
    EXPECT_EQ(PegarQtdRegistro("TOTALICMSDFLEI5005"), 0);
}
