/*
 * Works out how an establishment's profit is taxed on DataOpcao and keeps the result until the
 * company, establishment or day changes. Opcao loads four row sets, the options and the details of
 * three forms of taxation, and LerOpcao condenses them into one record that the getters read.
 * PelaForma then chooses among the details by the form in force. Apart from that, the code gives
 * the operation ranges of each qualification and takes balance rules apart or puts them together.
 */
#include "nUtilOpcaoECF_U.h"
#include "nLerRegistro.h"
#include <QRegularExpression>

using namespace nUtilCache_U;

namespace nUtilOpcaoECF_U {

namespace {

/// The settings of an option. Those that an establishment leaves to the head office are what that one has on the day.
bool Achar(TnClientDataSet &linhas, TDateTime data, int64_t estab, TDateTime dia)
{
    // The establishment's own details must bear exactly the date of the option. Rows of another
    // establishment are the head office's, whose dates needn't match: the loop walks back to the
    // latest one up to the day, which relies on the order by DATAECF. With head office rows of
    // 2015 and 2017, a day in 2018 takes 2017.
    if (linhas.IsEmpty() || linhas["CODIGOESTAB"].AsInteger() == estab)
        return linhas.Locate("DATAECF", data);
    for (linhas.Last(); !linhas.Bof(); linhas.Prior())
        if (linhas["DATAECF"].AsDateTime() <= dia)
            return true;
    return false;
}

template <class TDetalhe>
TDetalhe LerDetalhe(TnClientDataSet &linhas, TDateTime data, TDateTime primeiraOpcao, int64_t estab, TDateTime dia)
{
    TDetalhe detalhe;
    if (data && Achar(linhas, data, estab, dia))
        LerRegistro(linhas, detalhe);
    // This moves the cursor, so it has to follow the reading of the settings.
    if (primeiraOpcao && linhas.Locate("DATAECF", primeiraOpcao))
        detalhe.DataPrimeiraOpcaoAtiva = primeiraOpcao;
    return detalhe;
}

bool UsaHistorico(const QString &funcao) { return funcao.contains("HIST", Qt::CaseInsensitive); }

// "-SALDO(101;2)" gives operator "-", function SALDO, account 101 and balance type 2; for
// "MOVHIST(205;33)" the 33 goes to the history instead. Without an operator "+" stands, without a
// second argument balance type "0". The item must not be empty, as its first character is read.
TRegra SepararRegra(QString item)
{
    TRegra regra{.TipoSaldo = "0", .Formula = "+"};
    if (QString("+-*/").contains(item.front())) {
        regra.Formula = item.front();
        item.remove(0, 1);
    }
    regra.Funcao = item.section(u'(', 0, 0);
    const QString argumentos = item.section(u'(', 1).section(u')', 0, 0);
    regra.ContaCtb = argumentos.section(u';', 0, 0);
    if (argumentos.contains(u';'))
        (UsaHistorico(regra.Funcao) ? regra.CodigoHistCtb : regra.TipoSaldo) = argumentos.section(u';', 1);
    return regra;
}

}

TnUtilOpcaoECF &ControleOpcaoECF() { return TnSingleton<TnUtilOpcaoECF>::GetInstance(); }
void ControleOpcaoECFDestroy() { TnSingleton<TnUtilOpcaoECF>::ReleaseInstance(); }

// ---- the option in force

QString TnUtilOpcaoECF::Select(const QString &tabela)
{
    return QString("select * from %1 where %2 order by DATAECF").arg(tabela, DoEstabOuDaMatriz(tabela));
}

const TnUtilOpcaoECF::TOpcao &TnUtilOpcaoECF::Opcao()
{
    // LimparChave clears only the key of the options; the details follow here, once those are
    // loaded again.
    if (opcoes.Carregar(CodigoEmpresa, CodigoEstab)) {
        avaliadaEm.reset();
        for (auto *detalhe : {&real, &presumido, &imunes})
            detalhe->LimparChave();
    }
    // Only the day counts, so another time on the same day keeps the result.
    if (avaliadaEm != DataOpcao.Data()) {
        for (auto *detalhe : {&real, &presumido, &imunes})
            detalhe->Carregar(CodigoEmpresa, CodigoEstab);
        opcao = LerOpcao();
        avaliadaEm = DataOpcao.Data();
    }
    return opcao;
}

TnUtilOpcaoECF::TOpcao TnUtilOpcaoECF::LerOpcao()
{
    // Both searches move the cursor of the same rows, so this date is taken before the second one
    // settles on the option in force.
    const TDateTime primeira = ProcurarAdesao(opcoes, "ECF", {}) ? opcoes["DATAECF"].AsDateTime() : TDateTime();
    TOpcao lida;
    if (ProcurarOpcao(opcoes, "ECF", DataOpcao, {.Saida = TnRegraOpcao::NoDia, .Unica = TnRegraOpcao::Comum})) {
        lida.Optante = true;
        lida.Data = opcoes["DATAECF"].AsDateTime();
        lida.Forma = int(opcoes["FORMATRIBUTLUCRO"].AsInteger());
        lida.Qualificacao = int(opcoes["QUALIFICACAOPJ"].AsInteger());
        lida.PlanoRefer = opcoes["CODIGOPLANOREFER"].AsInteger();
        lida.Situacao = TSituacaoEspecial(opcoes["SITUACAOESPECIAL"].AsInteger());
        lida.DataSituacao = opcoes["DATASITUACAOESPECIAL"].AsDateTime();
        lida.Patrimonio = opcoes["PATRIMONIOREMANESCENTE"].AsFloat();
    }
    // Without an option in force lida.Data is empty, and the details keep their defaults.
    lida.Real = LerDetalhe<TLucroReal>(real, lida.Data, primeira, CodigoEstab, DataOpcao.Data());
    lida.Presumido = LerDetalhe<TLucroPresumido>(presumido, lida.Data, primeira, CodigoEstab, DataOpcao.Data());
    lida.Imunes = LerDetalhe<TImunesIsentas>(imunes, lida.Data, primeira, CodigoEstab, DataOpcao.Data());
    return lida;
}

template <class T> T TnUtilOpcaoECF::PelaForma(T deReal, T dePresumido, T deOutras)
{
    const int forma = GetFormaTribLucro();
    return forma == ftlLucroReal ? deReal : forma == ftlLucroPresumido ? dePresumido : deOutras;
}

int TnUtilOpcaoECF::GetRegimeApuracao()
{
    const TOpcao &o = Opcao();
    return PelaForma(o.Real.RegimeApuracao, o.Presumido.PeriodoApuIRPJCSLL, o.Imunes.RegimeApuracao);
}

int TnUtilOpcaoECF::GetIndicadorAliqCSLL()
{
    const TOpcao &o = Opcao();
    return PelaForma(o.Real.IndicadorAliqCSLL, o.Presumido.IndicadorAliqCSLL, o.Imunes.IndicadorAliqCSLL);
}

TDateTime TnUtilOpcaoECF::GetDataPrimeiraOpcaoAtiva()
{
    const TOpcao &o = Opcao();
    return PelaForma(o.Real.DataPrimeiraOpcaoAtiva, o.Presumido.DataPrimeiraOpcaoAtiva, o.Imunes.DataPrimeiraOpcaoAtiva);
}

bool TnUtilOpcaoECF::ControlaSaldoRetidoNoPeriodo()
{
    const TOpcao &o = Opcao();
    // Immune and exempt entities have no such setting, hence false.
    return PelaForma(o.Real.ControleSaldoRetidos, o.Presumido.ControleSaldoRetidos, false);
}

bool TnUtilOpcaoECF::GetUsarRateioAutoDebito()
{
    const TOpcao &o = Opcao();
    return PelaForma(o.Real.UsarRateioAutoDebito, o.Presumido.UsarRateioAutoDebito, o.Presumido.UsarRateioAutoDebito);
}

TDateTime TnUtilOpcaoECF::DataUltimaSituacaoEspecial(TDateTime periodoFinal)
{
    // Called only to have the rows loaded for this company and establishment.
    Opcao();
    TDateTime ultima;
    for (opcoes.First(); !opcoes.Eof(); opcoes.Next())
        if (const TDateTime data = opcoes["DATASITUACAOESPECIAL"].AsDateTime(); data < periodoFinal.Data())
            ultima = std::max(ultima, data);
    // Still empty if no row has an earlier date, since empty dates never exceed it.
    return ultima;
}

// ---- operations

TnUtilOpcaoECF::TFaixa TnUtilOpcaoECF::Faixa(int qualificacao, TRegistro registro)
{
    // Rows are the qualifications 1 to 3, columns follow TRegistro: qualification 2 with M350
    // gives 46000 to 46422.
    static constexpr TFaixa faixas[3][4] = {
        {{42800, 43558}, {80000, 83999}, {43700, 44362}, {92000, 94000}},
        {{45260, 45684}, {84000, 86000}, {46000, 46422}, {95000, 97000}},
        {{45690, 45999}, {88000, 89999}, {46430, 46735}, {98000, 99999}},
    };
    return qualificacao >= 1 && qualificacao <= 3 ? faixas[qualificacao - 1][registro] : TFaixa();
}

QString TnUtilOpcaoECF::MontarFiltroOperacoesECFIgnorar(const QString &alias, bool seguemOutras, int64_t inicio, int64_t fim)
{
    return alias + QString("CODIGOOPERACAOFIS BETWEEN %1 AND %2").arg(inicio).arg(fim) + (seguemOutras ? " or " : "");
}

QString TnUtilOpcaoECF::GetFiltroSqlIgnorarOperacoes(const QString &alias)
{
    const int propria = GetQualificacaoPJ();
    // Qualification 1 leaves 2 and 3, 2 leaves 1 and 3, 3 leaves 1 and 2. With four registers
    // each, that makes eight conditions.
    const int outras[] = {propria == 1 ? 2 : 1, propria == 1 || propria == 2 ? 3 : 2};
    QStringList condicoes;
    for (const auto &[antigo, novo] : {std::pair(M300, M300De2017), std::pair(M350, M350De2017)})
        for (const int qualificacao : outras)
            for (const TFaixa faixa : {Faixa(qualificacao, antigo), Faixa(qualificacao, novo)})
                condicoes << MontarFiltroOperacoesECFIgnorar(alias, false, faixa.Inicio, faixa.Fim);
    return condicoes.join(" or ");
}

// ---- rules

TnRegraArray TnUtilOpcaoECF::DesmontarFuncao(const QString &regra)
{
    // The lookahead splits before an operator without consuming it, so each item keeps its own. It
    // knows nothing of brackets: names and arguments must not contain these characters.
    static const QRegularExpression antesDeOperador("(?=[-+*/])");
    TnRegraArray itens;
    for (const QString &item : regra.split(antesDeOperador, Qt::SkipEmptyParts))
        itens.push_back(SepararRegra(item));
    return itens;
}

QString TnUtilOpcaoECF::MontarFuncao(int64_t contaCtb, const QString &codigoHistCtb, const QString &funcao, const QString &formula,
                                     const QString &tipoSaldo)
{
    // The reverse of SepararRegra: account 205, history "33", "MOVHIST" and "-" give
    // "-MOVHIST(205;33)".
    return QString("%1%2(%3;%4)").arg(formula, funcao, QString::number(contaCtb), UsaHistorico(funcao) ? codigoHistCtb : tipoSaldo);
}

}
