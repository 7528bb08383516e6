#include "nLivrosDeTeste.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFisDMControleApuracao_U.h"
#include "nFisDPApurarBase_U.h"
#include "nFisDPGerarDemonstrativo_U.h"
#include "nFisDPLimparApuracao_U.h"
#include <QJsonArray>
#include <QJsonObject>

namespace {

constexpr char Total[] = "TOTALICMSES";
void Declarar(TnDMPowerParam &processo, const QStringList &nomes)
{
    for (const QString &nome : nomes)
        processo.AddParam(nome);
}

struct Apurar : nFisDPApurarBase_U::TnFisDPApurarBase {
    double Devido = 100;
    bool Quotas = false;
    std::function<void()> Gerar = [this] { InserirDebito(Devido, 1); };
    Apurar() { Declarar(*this, {"pCodigoEmpresa", "pCodigoEstab", "pDataInicial", "pDataFinal", "pCodigoImposto", "pVariacaoImposto"}); }
    int64_t GetTipoImposto() const override { return 1; }
    QString GetChaveOrigemCtr() const override { return "TESTE"; }
    QString GetTabelaDebitoCtr() const override { return "DebitoFederal"; }
    bool GerarServicoDecorrente() const override { return true; }
    QString GetRelatorioID() const override { return "ICMS"; }
    bool UsaDebitoEmQuota() const override { return Quotas; }
    void GerarDebito() override { Gerar(); }
    void GravarTotal() override
    {
        ExecutarSQLDireto(QString("update or insert into %1 values (?, ?, ?, 60, ?)").arg(Total),
                          {CodigoEmpresa, CodigoEstab, DataInicial, Devido});
    }
};
struct Limpar : nFisDPLimparApuracao_U::TnFisDPLimparApuracao {
    Limpar() { Declarar(*this, {"pCodigoEmpresa", "pCodigoEstab", "pDataInicial", "pDataFinal"}); }
    int64_t PegarTipoImposto() const override { return 1; }
    int PegarTipoRotina() const override { return 1; }
    QString PegarTabelaTotal(int64_t, int64_t) const override { return Total; }
    QString PegarTabelaDebitoCtr() const override { return "DEBITOFEDERAL"; }
    QString PegarChaveOrigem(int64_t, int64_t) const override { return "TESTE"; }
};
template <class Base> struct Demonstrar : Base {
    Demonstrar()
    {
        Declarar(*this, {"pCodigoEmpresa", "pCodigoEstab", "pCompetenciaIni", "pCompetenciaFim", "pDetalhar", "pOcultar"});
        this->NomeTabelaTotal = Total;
        this->NomeTabelaTotalCFOP = "(select X.*, X.DATAINICIAL DATATOTAL from TOTALCFOP X)";
        this->CodigoOperacaoFisFinal = 99;
    }
    int64_t PegarTipoImposto() const override { return 1; }
    QString GetSQLCriarOperacaoFis() const override { return "select * from OPERACAOFIS where CODIGOOPERACAOFIS in (60, 61) order by 1"; }
};
struct Contabilizar : TnDMPowerParam {
    inline static bool Falha = false;
    void DataModuleCreate() override
    {
        Declarar(*this,
                 {"pCodigoEmpresa", "pCodigoEstab", "pDataInicial", "pDataFinal", "pChave", "pIndividual", "pGravarLctoCtb",
                  "pCorrecaoErro", "pDescontaMesesAnt", "pContabilizarICMS"});
    }
    void Executar() override
    {
        InsertRegistro("LCTOCTB",
                       "CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOCTB, CHAVEORIGEM, VALORLCTOCTB, DATALCTOCTB, TIPOLANCAMENTO, DATAHORALCTOCTB",
                       {1, 1, 1, "IMP0" + Param("pContabilizarICMS").AsString(), 100, Param("pDataFinal").AsDate(), "LN", Now()});
        if (Falha)
            throw Exception("sem conta");
    }
};
using namespace vIreServiceVykServicoDecorrenteInterface_U;
struct Portal : InWebServiceVykServicoDecorrente {
    TnWebServiceVykServicoDecorrenteTrataRetornoEvent Retorno;
    TnEu &InformarRelatorio(const QString &, TnWebServiceVykServicoDecorrenteTrataRetornoEvent retorno, TDateTime) override
    {
        return Retorno = retorno, *this;
    }
    TnEu &InformarEmpresa(int64_t) override { return *this; }
    TnEu &InformarEstab(int64_t) override { return *this; }
    TnEu &InformarCnpj(const QString &) override { return *this; }
    TnEu &InformarCompetencia(const QString &) override { return *this; }
    TnEu &InformarComplemento(const QString &) override { return *this; }
    TnEu &Etapa1() override { return *this; }
    TnEu &Etapa2() override { return *this; }
    void Enviar() override { Retorno(1, 1, {}, "Recusado", false, {"Sem tarefa"}); }
};
struct Tarefas : InOcorrenciasKofa {
    inline static QStringList Feito;
    void Baixar(const QString &, const std::vector<TFiltroBaixaAutomatica> &filtros) override
    {
        Feito << QString::number(filtros.at(0).CodigoImposto);
    }
    void Reabrir(const QString &, const std::vector<TFiltroBaixaAutomatica> &) override { throw Exception("fora do ar"); }
};

class Assessment : public Livros {
protected:
    void SetUp() override
    {
        Livros::SetUp();
        AbrirPacotes({"realtydict", "fiscaldesk"});
        apurar = Novo<Apurar>();
        limpar = Novo<Limpar>();
        for (const int imposto : {5, 6}) {
            InsertRegistro("IMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, PERIODOAPURACAO, NUMERODIAS", {imposto, 1, 5, imposto * 4});
            const auto gerar = ExigirDMNovo<TnDMPowerParam>("TnZovDPGerarVencImp");
            Rodar(*gerar,
                  {{"pCodigoImposto", imposto},
                   {"pVariacaoImposto", 1},
                   {"pDataInicial", "01/03/2021"},
                   {"pDataFinal", "31/12/2024"},
                   {"pQuotas", imposto == 5 ? "1" : "0"}});
        }
    }
    void TearDown() override
    {
        apurar.reset();
        limpar.reset();
        if (ProcurarClasse("TnFisDPContabilizacaoImposto"))
            nUnRegisterClass("TnFisDPContabilizacaoImposto");
        Container().Remover<InWebServiceVykServicoDecorrente>();
        CriarINIProduto().Apagar("Config", "nKofaLigado");
        Container().Remover<InOcorrenciasKofa>();
        Livros::TearDown();
    }
    template <class T> static std::unique_ptr<TnProcesso<T>> Novo()
    {
        auto processo = std::make_unique<TnProcesso<T>>();
        processo->NaoGravarIniParams = true;
        processo->DataModuleCreate();
        return processo;
    }
    static void Rodar(TnDMPowerParam &processo, const std::map<QString, Variant> &valores)
    {
        for (const auto &[nome, valor] : valores)
            processo.Param(nome) = valor;
        processo.Executar();
    }
    void Mes(int mes, int imposto = 5, int ano = 2024)
    {
        const TDateTime inicio = EncodeDate(ano, mes, 1);
        Rodar(*apurar,
              {{"pCodigoEmpresa", 1},
               {"pCodigoEstab", 1},
               {"pDataInicial", inicio},
               {"pDataFinal", EndOfTheMonth(inicio).Data()},
               {"pCodigoImposto", imposto},
               {"pVariacaoImposto", 1}});
    }
    QString Limpeza(const char *ate = "31/03/2024")
    {
        Rodar(*limpar, {{"pCodigoEmpresa", "1"}, {"pDataInicial", "01/01/2024"}, {"pDataFinal", ate}});
        return limpar->Mensagens.Texto();
    }
    template <class Base> static QString Demonstrativo()
    {
        const auto processo = Novo<Demonstrar<Base>>();
        Rodar(*processo,
              {{"pCodigoEmpresa", 1},
               {"pCodigoEstab", 1},
               {"pCompetenciaIni", "01/02/2024"},
               {"pCompetenciaFim", "31/03/2024"},
               {"pDetalhar", 1},
               {"pOcultar", 1}});
        QString texto;
        for (TnClientDataSet &dados = processo->cdsDados; !dados.Eof(); dados.Next()) {
            texto += '|' + dados["SEQ"].AsString() + ' ' + dados["DESCRICAO"].AsString();
            for (int i = 7; i < dados.FieldCount(); ++i)
                if (!dados.Fields(i).IsNull())
                    texto += ' ' + dados.Fields(i).FieldName + '=' + dados.Fields(i).AsString();
        }
        return texto;
    }
    static QString Debitos()
    {
        return Linhas("select cast(VALORDEBITO * 100 as integer), NUMEROQUOTA, DATAVENCIMENTO from DEBITOFEDERAL order by CHAVEDEBITOFED");
    }

    std::unique_ptr<Apurar> apurar;
    std::unique_ptr<Limpar> limpar;
};

TEST_F(Assessment, AssessingAgainReplacesTheDebitsWithTheirQuotas)
{
    apurar->Quotas = true;
    apurar->Devido = 3000.01;
    Mes(3);
    EXPECT_EQ(Debitos(), "100000,1,20/04/2024; 100000,2,20/05/2024; 100001,3,20/06/2024");
    apurar->Devido = 1999.99;
    Mes(3, 6);
    EXPECT_EQ(Debitos(), "199999,0,24/04/2024");
    apurar->Devido = 2000;
    EXPECT_EQ(Recusa([&] { Mes(3, 6); }), "Não foi possível gerar a data de vencimento do imposto - 6/1.");
    EXPECT_EQ(Valor("select count(*) from PERIODOAPURADOFIS"), 1);
    Executar("update DEBITOFEDERAL set SITUACAODEBITO = 3");
    EXPECT_TRUE(Recusa([&] { Mes(3); }).contains("créditos vinculados no período 01/03/2024 a 31/03/2024"));
    EXPECT_TRUE(Limpeza("01/03/2024").contains("créditos vinculados no período 01/01/2024 a 31/03/2024"));
    EXPECT_EQ(Debitos(), "199999,0,24/04/2024");
}

TEST_F(Assessment, May2021IsPaidLaterInHalves)
{
    apurar->Gerar = [this] { apurar->InserirDebito2021(100.01, 0, 1); };
    Mes(5, 5, 2021);
    EXPECT_EQ(Debitos(), "5001,0,22/11/2021; 5000,0,20/12/2021");
}

TEST_F(Assessment, ItStaysWhenTheAccountingFails)
{
    Linha("CFGESTABFIS", "CODIGOESTAB, CONTABILIZA, DATAINICIALCONTABILIZA", {1, 2, Fim});
    const auto apurado = [] { return nFisDMControleApuracao_U::ControleApuracao().ProcurarApuracao(1, 1, 1, Dia, true); };
    EXPECT_FALSE(apurado());
    EXPECT_TRUE(Recusa([&] { Mes(3); }).startsWith("Apurado impostos com sucesso. A contabilização"));
    EXPECT_TRUE(apurado());
    EXPECT_TRUE(Limpeza().contains("Foram excluídos 3 registros."));
    EXPECT_FALSE(apurado());
}

TEST_F(Assessment, ItIsPostedAndToldToThePortal)
{
    Linha("CFGESTABFIS", "CODIGOESTAB, CONTABILIZA", {1, 2});
    Executar("update ESTAB set STATUSSINCVYK = 1");
    nRegisterClass({"TnFisDPContabilizacaoImposto", {}, FabricarDM<Contabilizar>});
    Container().Registrar<InWebServiceVykServicoDecorrente, Portal>();
    Contabilizar::Falha = true;
    EXPECT_THROW(Mes(3), Exception);
    EXPECT_EQ(Valor("select count(*) from LCTOCTB"), 0);
    Contabilizar::Falha = false;
    Mes(3);
    EXPECT_EQ(apurar->Mensagens.Texto().simplified(), "Sincronização Tolvena Recusado Sem tarefa");
    EXPECT_TRUE(Limpeza().contains("Foram excluídos 4 registros."));
}

TEST_F(Assessment, ClearingGoesRoundABlockedMonthAndCancelsItsOwnProtocols)
{
    for (const int mes : {1, 2, 3})
        Mes(mes);
    Linha("PERIODOBLOQAPURACAO", "CODIGOESTAB, TIPOROTINA, DATAINICIAL, DATAFINAL",
          {1, 1, EncodeDate(2024, 2, 1), EncodeDate(2024, 2, 29)});
    for (const int protocolo : {1, 2}) {
        Linha("PROTOCOLO", "CODIGOPROTOCOLO", {protocolo});
        InsertRegistro("PROTOCOLOITEM", "CODIGOPROTOCOLO, SEQITEMPRO, CODIGOIMPOSTO, VARIACAOIMPOSTO", {protocolo, 1, 5, 1});
    }
    Executar("update DEBITOFEDERAL set CODIGOPROTOCOLO = 1 where CHAVEDEBITOFED = 3");
    Linha("DEBITOFEDERAL", "CHAVEDEBITOFED, CODIGOESTAB, DATALCTOCTR, CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOPROTOCOLO, CHAVEORIGEM",
          {9, 1, Inicio, 5, 1, 2, "OUTRA"});
    EXPECT_TRUE(Limpeza("29/02/2024").contains("existem apurações superiores"));
    TnRespostas respostas{"Sim"};
    const QString mensagens = Limpeza();
    EXPECT_EQ(mensagens.count("Foram excluídos 3 registros."), 2);
    EXPECT_EQ(limpar->Mensagens.Quantidade(ntMsgErro), 1);
    EXPECT_EQ(Linhas("select CHAVEDEBITOFED from DEBITOFEDERAL order by 1"), "2; 9");
    EXPECT_EQ(Linhas("select CANCELADO from PROTOCOLOITEM order by CODIGOPROTOCOLO"), "1; 0");
}

TEST_F(Assessment, AStateWithoutATableClosesItsTasksAndAFailedReopeningIsToldAsThat)
{
    CriarEstabelecimento(1, 1, "AC");
    Linha("OPCAOICMSOUTROS", "CODIGOESTAB, DATAICMSOUTROS, APURAICMSOUTROS, CODIGOIMPOSTOICMS, VARIACAOIMPOSTOICMS",
          {1, Inicio, "1", 6, 1});
    CriarINIProduto().Gravar("Config", "nKofaLigado", "1");
    Container().Registrar<InOcorrenciasKofa, Tarefas>();
    Mes(3);
    EXPECT_EQ(Tarefas::Feito, QStringList{"6"});
    TnRespostas respostas{"Sim"};
    limpar->CriarForm();
    EXPECT_TRUE(Limpeza().contains("reabrir as ocorrências no nKofa: fora do ar"));
    EXPECT_EQ(Debitos(), "");
}

TEST_F(Assessment, TheStatementShowsMonthsOrAssessedPeriods)
{
    for (const int operacao : {60, 61})
        InsertRegistro("OPERACAOFIS", "CODIGOOPERACAOFIS, DESCROPERACAOFIS", {operacao, "Saldo"});
    Mes(3);
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, DESCRCFOP", {1, 5102, "Venda"});
    Linha("TOTALCFOP", "CODIGOESTAB, CODIGOCFOP, CODIGOOPERACAOFIS, DATAINICIAL, VALORTOTAL", {1, 5102, 60, EncodeDate(2024, 2, 1), 7});
    Linha("OUTRAOPERACAOFIS", "CODIGOESTAB, DATALCTOFIS, CODIGOOPERACAOFIS, VALOROUTRAOPERACAOFIS, TIPOOPERACAO", {1, Dia, 60, 4, 2});
    EXPECT_EQ(Demonstrativo<nFisDPGerarDemonstrativo_U::TnFisDPGerarDemonstrativo>(),
              "|01 Saldo Mar2024=100|01.01 (-) Aurora - Outras Operações Mar2024=4|01.01 Aurora - 5.102 Venda Fev2024=7");
    Executar("update PERIODOAPURADOFIS set DATAFINAL = '2024-03-07'");
    Apurado(1, 1, Inicio + 7, Inicio + 13);
    EXPECT_EQ(Demonstrativo<nFisDPGerarDemonstrativoPeriodo_U::TnFisDPGerarDemonstrativoPeriodo>(),
              "|01 Saldo Mar2024=100|01.01 (-) Aurora - Outras Operações Mar2024 (08)=4");
}

}
