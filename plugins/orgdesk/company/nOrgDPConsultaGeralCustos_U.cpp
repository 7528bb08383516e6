#include "nDateUtil.h"
#include "nOrgConsultaGeralBase_U.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <numeric>

using namespace nOrgConsultaGeralBase_U;

namespace nOrgDPConsultaGeralCustos_U {
namespace {

enum TnInfo { CustoTempo = 1, CustoApontamento, Paginas, TempoUso, Fiscais, Contabeis, Funcionarios };
constexpr struct {
    const char *Info, *Detalhe;
} Linhas[] = {
    {"Análise Custos por Tempo", "Análise Custos por Tempo"},
    {"Demonstrativo Custos por Apontamento", "Demonstrativo Custos por Apontamento"},
    {"Páginas Impressas", "Usuário"},
    {"Tempo de Uso", "Usuário"},
    {"Lançamentos Fiscais", "Movimento"},
    {"Lançamentos Contábeis", "Lançamentos Contábeis"},
    {"Funcionários Ativos", "Funcionários Ativos"},
};
constexpr std::pair<const char *, const char *> Movimentos[] = {{"Duplicatas a Pagar", "DUPLICATAENTPARCELA"},
                                                                {"Duplicatas a Receber", "DUPLICATASAIPARCELA"},
                                                                {"Entradas", "LCTOFISENT"},
                                                                {"Retidos Entradas", "LCTOFISENTRETIDO"},
                                                                {"Saídas", "LCTOFISSAI"}};

QString Texto(TnInfo info, double valor)
{
    if (info == TempoUso)
        return valor == 0 ? "0" : ConverteSegundoEmHoraStr(int64_t(RoundValor(valor, 0)), "%hhhhh:%mm:%ss");
    return FormatFloat(info <= CustoApontamento ? "#,##0.00" : "0.##", RoundValor(valor));
}

}

/// What serving a company has cost the office and how much work it was, month by month.
class TnOrgDPConsultaGeralCustos : public TnOrgDPMestreDetalhe {
public:
    TnOrgDPConsultaGeralCustos() : TnOrgDPMestreDetalhe({"TIPOINFO"}) {}

    void ValidarDado() override
    {
        constexpr int MaisMeses = 240;
        TnOrgDPMestreDetalhe::ValidarDado();
        const int meses = MonthsBetween(Param("pDataFinal").AsDate(), Param("pDataInicial").AsDate());
        if (meses > MaisMeses) // a year typed wrongly would be thousands of columns
            throw EnParam("pDataFinal", "O período não pode ter mais de vinte anos.");
        inicio = StartOfTheMonth(Param("pDataInicial").AsDate());
        FNumMeses = meses;
    }

protected:
    void CriarCampos() override
    {
        std::vector<TnColunaConsulta> colunas{{"TIPOINFO", "", ftInteger}, {"INFO", "Tipo da Informação"}};
        for (int mes = 0; mes < FNumMeses; ++mes)
            colunas.push_back({FormatDateTime("mmyyyy", IncMonth(inicio, mes)), FormatDateTime("mm/yyyy", IncMonth(inicio, mes))});
        colunas.push_back({"MEDIA", "Média"});
        CriarColunas(nClientDataSet, colunas);
        colunas[1] = {"USUARIO", "Usuário"};
        CriarColunas(nClientDataSetDet, colunas);
        for (TnClientDataSet *dados : {&nClientDataSet, &nClientDataSetDet})
            for (int i = 2; i < dados->FieldCount(); ++i)
                dados->Fields(i).Definicao.Styles = "direita";
    }

    void Preencher() override
    {
        Progresso().MostrarTexto("Carregando dados da Consulta...");
        Simples(CustoTempo, "Custos por Tempo", Total("TOTALCUSTO", "CUSTOFIXO"));
        Simples(CustoApontamento, "Custos por Apontamento", Total("TOTALCUSTOAPONT", "CUSTOFIXO"));
        Mestre(Paginas, Total("TOTALCUSTOAPONT", "QTDEIMPRESSAO"));
        PorUsuario(Paginas, "IMPRESSAORELAT", "DATAIMPRESSAO", "QTDEPAGINA");
        Mestre(TempoUso, Total("TOTALCUSTOAPONT", "TEMPOUSO"));
        PorUsuario(TempoUso, "TEMPOUSO", "DATAUSO", "TEMPOUSO");
        LancamentosFiscais();
        Simples(Contabeis, "Quantidade", PorMes("LCTOCTB", "DATALCTOCTB", "count(*)"));
        Simples(Funcionarios, "Quantidade", FuncionariosAtivos());
    }

    void AbrirDetalhe() override
    {
        TField &nome = nClientDataSetDet["USUARIO"];
        nome.DisplayLabel = Linhas[std::max<int64_t>(nClientDataSet["TIPOINFO"].AsInteger(), 1) - 1].Detalhe;
        nClientDataSetDet.AvisarConfiguracao(nome);
        TnOrgDPMestreDetalhe::AbrirDetalhe();
    }

private:
    using TnMeses = std::vector<double>;

    /// All months by one statement: asked for one by one, each would read the company's whole table.
    TnMeses PorMes(const QString &tabela, const QString &data, const QString &valor) const
    {
        const auto linhas = ExecutarSQL(QString("select {EXTRACT(YEAR, %2)}, {EXTRACT(MONTH, %2)}, %3 from %1 "
                                                "where CODIGOEMPRESA = :EMPRESA and %2 between :INICIO and :FIM group by 1, 2")
                                            .arg(tabela, data, valor),
                                        {Empresa(), inicio, IncMonth(inicio, FNumMeses) - 1});
        TnMeses meses(size_t(FNumMeses), 0);
        for (; !linhas->Eof(); linhas->Next())
            meses[size_t((linhas->Fields(0).AsInteger() - YearOf(inicio)) * 12 + linhas->Fields(1).AsInteger() - MonthOf(inicio))] =
                linhas->Fields(2).AsFloat();
        return meses;
    }
    TnMeses Total(const char *tabela, const char *coluna) const { return PorMes(tabela, "DATAUSO", QString("sum(%1)").arg(coluna)); }
    TnMeses FuncionariosAtivos() const
    {
        TnMeses meses;
        for (int mes = 0; mes < FNumMeses; ++mes)
            meses.push_back(PegarQtdRegistro("FUNCIONARIO",
                                             "CODIGOEMPRESA = :EMPRESA and (DATADEM is null or DATADEM >= :INICIO) and DATAADM <= :FIM",
                                             {Empresa(), IncMonth(inicio, mes), EndOfTheMonth(IncMonth(inicio, mes)).Data()}));
        return meses;
    }

    void Incluir(TnClientDataSet &destino, TnInfo info, const QString &nome, const TnMeses &meses) const
    {
        VariantList valores{info, nome};
        for (const double valor : meses)
            valores.push_back(Texto(info, valor));
        valores.push_back(Texto(info, std::reduce(meses.begin(), meses.end()) / FNumMeses));
        destino.AppendRecord(valores);
    }
    void Mestre(TnInfo info, const TnMeses &meses) { Incluir(nClientDataSet, info, Linhas[info - 1].Info, meses); }
    void Simples(TnInfo info, const char *detalhe, const TnMeses &meses)
    {
        Mestre(info, meses);
        Incluir(nClientDataSetDet, info, detalhe, meses);
    }

    void PorUsuario(TnInfo info, const char *tabela, const char *data, const char *coluna)
    {
        const auto dias =
            ExecutarSQL(QString("select T.CODIGOUSUARIO, US.NOMEUSUARIO, T.%2, sum(T.%3) from %1 T join USUARIO US on "
                                "US.CODIGOUSUARIO = T.CODIGOUSUARIO where T.CODIGOEMPRESA = :EMPRESA and T.%2 between :INICIO and "
                                ":FIM group by 1, 2, 3")
                            .arg(tabela, data, coluna),
                        {Empresa(), inicio, IncMonth(inicio, FNumMeses) - 1});
        std::map<QString, TnMeses> usuarios;
        for (; !dias->Eof(); dias->Next()) {
            TnMeses &meses = usuarios.try_emplace(dias->Fields(0).AsString() + " - " + dias->Fields(1).AsString(), FNumMeses).first->second;
            meses[size_t(MesesEntreDataInicialEFinal(inicio, dias->Fields(2).AsDateTime()))] += dias->Fields(3).AsFloat();
        }
        for (const auto &[usuario, meses] : usuarios)
            Incluir(nClientDataSetDet, info, usuario, meses);
    }

    void LancamentosFiscais()
    {
        TnMeses todos(size_t(FNumMeses), 0);
        for (const auto &[nome, tabela] : Movimentos) {
            const TnMeses meses = PorMes(tabela, "DATALCTOFIS", "count(*)");
            Incluir(nClientDataSetDet, Fiscais, nome, meses);
            std::ranges::transform(todos, meses, todos.begin(), std::plus());
        }
        Mestre(Fiscais, todos);
    }

    TDateTime inicio;
    int FNumMeses = 0;
};

N_CLASSE(TnOrgDPConsultaGeralCustos);

}
