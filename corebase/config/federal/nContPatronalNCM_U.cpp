/*
 * Answers which products and operations fall under the contribution in a month, at which rate and
 * under which activity code. Each of three tables is read at its first question and kept until the
 * month changes or the key is cleared. Product questions go through one prefix search, which lets
 * a short configured code answer for the longer ones below it. The SQL filter expresses the same
 * coverage as ranges of eight-digit codes, less the configured exceptions.
 */
#include "nContPatronalNCM_U.h"
#include "nDateUtil.h"
#include "nFisSConsts.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilGetters_U.h"
#include "nUtilInclusao.h"
#include "nUtilMascara.h"

using nUtilGetters_U::Achar;

namespace nUtilContPatronal_U {

namespace {

constexpr const char *SemDataNCM =
    "É necessário informar a data referência antes de carregar as informações de NCM da Contribuição Patronal!";
constexpr const char *SemDataJudicial =
    "É necessário informar a data referência e empresa antes de carregar as informações de NCM beneficiadas pela ação judicial!";
constexpr const char *SemDataAtividade =
    "É necessário informar a data referência antes de carregar as informações de Código de Atividade da Contribuição Patronal!";

/// The rows of a month, the earliest first.
std::unique_ptr<TnClientDataSet> LerMes(TDateTime mes, const QString &colunas, const QString &tabela, const char *semData)
{
    if (!mes)
        throw Exception(semData);
    // The last day stands for the whole month: a row that ends a day earlier is left out, and so
    // is one that starts on that day.
    return ExecutarSQL(
        QString("select %1 from %2 where DATAINICIAL < :PERIODO and DATAFINAL >= :PERIODO order by DATAINICIAL").arg(colunas, tabela),
        {EndOfTheMonth(mes).Data()});
}

// Gives both ends of a range: 8471 becomes 84710000 with zeros and 84719999 with nines.
QString OitoDigitos(const QString &codigo, QChar com = '0') { return PreencherDireita(codigo, 8, com); }
int64_t Numero(const QString &codigo) { return Variant(codigo).AsInteger(); }

bool EhCodigoInteiro(const QString &codigo)
{
    return std::ranges::any_of(nFisSConsts::LstCodNCMExcCPRB, [&](const char *inteiro) { return codigo == inteiro; });
}

/// The configured codes as ranges of eight digits; neighbours are one range.
struct TnFaixasNCM {
    // Codes must come in ascending text order, so that a shorter one precedes those it covers.
    // After 8471 the range ends at 84719999; 84713012 lies inside and is dropped, while 8472
    // starts right behind it and extends the range to 84729999.
    void Incluir(const QString &codigo, const QString &excecoes)
    {
        if (EhCodigoInteiro(codigo)) {
            Inteiros << codigo;
            return;
        }
        const QString de = OitoDigitos(codigo), ate = OitoDigitos(codigo, '9');
        // With -2 for "no range yet", even code 00000000 neither seems covered nor seems to
        // continue a range, which would call back() on an empty vector.
        const int64_t inicio = Numero(de), fimAnterior = Faixas.empty() ? -2 : Numero(Faixas.back().second);
        if (inicio <= fimAnterior) // a shorter code covers it, with that one's exceptions
            return;
        if (inicio == fimAnterior + 1)
            Faixas.back().second = ate;
        else
            Faixas.emplace_back(de, ate);
        // The number loses leading zeros, so they are put back on the left: 0101 becomes 01010000,
        // then 1010000, then 01010000 again.
        for (const QString &excecao : SepararNomes(excecoes))
            Excecoes << PreencherEsquerda(QString::number(Numero(OitoDigitos(excecao))), 8);
    }

    std::vector<std::pair<QString, QString>> Faixas;
    QStringList Inteiros, Excecoes;
};

}

void TnContPatronalNCM::SetDataInicial(TDateTime data)
{
    // Another day of the same month keeps the caches, because the queries depend only on the
    // month's end.
    if (data != dataInicial && (!data || StartOfTheMonth(data) != StartOfTheMonth(dataInicial)))
        LimparChave();
    // Stored before the check, so a null date also leaves the object without one, and its caches
    // are already empty.
    dataInicial = data;
    if (!data)
        throw Exception(SemDataNCM);
}

void TnContPatronalNCM::LimparChave()
{
    codigosNCM.reset();
    operacoes.reset();
    beneficios.reset();
}

const TnContPatronalNCM::TnNCMs &TnContPatronalNCM::CodigosNCM()
{
    // An empty optional means not read yet. A month without rows gives an empty map, which isn't
    // read again.
    if (!codigosNCM) {
        const auto linhas = LerMes(dataInicial, "CODIGONCM, ALIQUOTA, EXCECOES", "CFGNCMCONTRIBUICAOPREV", SemDataNCM);
        // emplace keeps the first row of a repeated code, the one that started earliest. LerMes
        // may raise, and as it runs before the optional is filled, the next question tries again.
        for (codigosNCM.emplace(); !linhas->Eof(); linhas->Next())
            codigosNCM->emplace(linhas->Fields(0).AsString(), TnNCM{linhas->Fields(1).AsFloat(), linhas->Fields(2).AsString()});
    }
    return *codigosNCM;
}

const TnContPatronalNCM::TnOperacoes &TnContPatronalNCM::Operacoes()
{
    if (!operacoes) {
        const auto linhas = LerMes(dataInicial, "CODIGOOPERACAOFIS, ALIQUOTA, CODIGOATIVIDADE", "CFGOPERACAOCONTRIBUICAOPREV", SemDataNCM);
        for (operacoes.emplace(); !linhas->Eof(); linhas->Next())
            operacoes->emplace(linhas->Fields(0).AsInteger(), TnOperacao{linhas->Fields(1).AsFloat(), linhas->Fields(2).AsString()});
    }
    return *operacoes;
}

const TnContPatronalNCM::TnBeneficios *TnContPatronalNCM::Beneficios(int64_t empresa)
{
    if (!beneficios) {
        const auto linhas = LerMes(dataInicial, "CODIGOEMPRESA, CODIGONCM, ALIQUOTA", "CFGNCMBENEFJUDIC", SemDataJudicial);
        for (beneficios.emplace(); !linhas->Eof(); linhas->Next()) {
            TnBeneficios &daEmpresa = (*beneficios)[linhas->Fields(0).AsInteger()];
            daEmpresa.PorNCM.emplace(linhas->Fields(1).AsString(), linhas->Fields(2).AsFloat());
            // Holds the rate of each row, even of a repeated code for which PorNCM kept an earlier
            // one.
            daEmpresa.Aliquotas.insert(linhas->Fields(2).AsFloat());
        }
    }
    return Achar(*beneficios, empresa);
}

// Tries the whole code, then its first seven digits down to two, so the longest match wins: with
// 84 and 8471 configured, 84713012 gets 8471. The pointer leads into the cache and is void once
// that is cleared.
const TnContPatronalNCM::TnNCMs::value_type *TnContPatronalNCM::Cobertura(const QString &codigo)
{
    const TnNCMs &configurados = CodigosNCM();
    auto achado = configurados.find(codigo);
    for (int tamanho = 7; achado == configurados.end() && tamanho >= 2; --tamanho)
        achado = configurados.find(codigo.left(tamanho));
    return achado == configurados.end() ? nullptr : &*achado;
}

double TnContPatronalNCM::GetAliquotaNCM(const QString &ncm)
{
    const auto *cobertura = Cobertura(QString(ncm).remove('.'));
    return cobertura ? cobertura->second.Aliquota : 0;
}

QString TnContPatronalNCM::GetAgrupamentoNCM(const QString &ncm)
{
    const QString codigo = LimparStrToInteger(ncm);
    const auto *cobertura = Cobertura(codigo);
    // A code that is itself configured comes back unfilled; only a shorter one that covers it is
    // filled with zeros.
    return cobertura && cobertura->first != codigo ? OitoDigitos(cobertura->first) : codigo;
}

QString TnContPatronalNCM::GetCodAtividadeFabrica(const QString &ncm)
{
    const QString codigo = QString(ncm).remove('.');
    const auto *cobertura = Cobertura(codigo);
    if (!cobertura)
        return "09999999";
    return cobertura->first == codigo ? codigo : OitoDigitos(cobertura->first);
}

/// As products store it. The letters of "1901Ex01" take the places of digits.
QString TnContPatronalNCM::Literal(const QString &ncm) const
{
    if (EhCodigoInteiro(ncm))
        return ValorParaSQL(FormatarConteudoMascara(ncm, MascaraNCM.section(';', 0, 0).replace('9', 'c').replace('0', 'c')));
    return ValorParaSQL(FormatarClassFiscal(MascaraNCM, ncm));
}

QString TnContPatronalNCM::GetFiltoSQLNCM(const QString &coluna)
{
    TnFaixasNCM codigos;
    // The cache is unordered, and Incluir needs the codes sorted.
    for (const auto &[codigo, ncm] : std::map<QString, TnNCM>(CodigosNCM().begin(), CodigosNCM().end()))
        codigos.Incluir(codigo, ncm.Excecoes);

    QStringList avulsos, testes;
    for (const auto &[de, ate] : codigos.Faixas)
        if (de == ate)
            avulsos << Literal(de);
        else
            testes << QString("(%1 between %2 and %3)").arg(coluna, Literal(de), Literal(ate));
    if (!avulsos.isEmpty())
        testes.prepend("(" + QuebrarFiltro(coluna + " in (" + avulsos.join(", ") + ")") + ")");
    for (const QString &inteiro : codigos.Inteiros)
        testes << QString("(%1 = %2)").arg(coluna, Literal(inteiro));

    // The brackets keep the exceptions valid for all tests, as "and" binds tighter than "or".
    // Exceptions are only collected along with a range, so without codes there are none either.
    QString filtro = TemDados("(", testes.join(" or "), ")");
    for (const QString &excecao : codigos.Excecoes)
        filtro += QString(" and not(%1 = %2)").arg(coluna, Literal(excecao));
    return filtro;
}

double TnContPatronalNCM::GetAliquotaNCMBenefAcaoJudic(const QString &ncm, int64_t empresa)
{
    const TnBeneficios *daEmpresa = Beneficios(empresa);
    const double *aliquota = daEmpresa ? Achar(daEmpresa->PorNCM, ncm) : nullptr;
    return aliquota ? *aliquota : 0;
}

bool TnContPatronalNCM::EhAliquotaNCMBenefAcaoJudic(int64_t empresa, double aliquota)
{
    const TnBeneficios *daEmpresa = Beneficios(empresa);
    // The comparison is exact, so the rate must be the very value that was read.
    return daEmpresa && daEmpresa->Aliquotas.contains(aliquota);
}

double TnContPatronalNCM::GetAliquotaOperacao(int64_t operacao)
{
    const TnOperacao *achada = Achar(Operacoes(), operacao);
    return achada ? achada->Aliquota : 0;
}

QString TnContPatronalNCM::GetCodAtividadePrestServico(int64_t operacao)
{
    // Checked here as well, so that the message speaks of activities and not of NCM codes.
    if (!dataInicial)
        throw Exception(SemDataAtividade);
    const TnOperacao *achada = Achar(Operacoes(), operacao);
    return achada ? PreencherEsquerda(achada->Atividade, 8) : "99999999";
}

}
