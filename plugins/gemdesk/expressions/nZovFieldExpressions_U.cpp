/*
 * Supplies the functions that field expressions can call by name: masks, currency settings, access
 * to a company, dates, certificate data, and tax proposals for the chosen establishment. Two
 * tables describe them, and Registrar turns each row into a registered function whose removal is
 * tied to the package's unloading. The registered functions refer to the rows of these tables
 * rather than to copies, so they must be gone before the tables are.
 */
#include "nZovFieldExpressions_U.h"
#include "nAcessoEmpresas.h"
#include "nCertificadoDigitalUtil_U.h"
#include "nClasses.h"
#include "nDateUtil.h"
#include "nFisSfuncoesCodigos_U.h"
#include "nLogDebug.h"
#include "nSelecao.h"
#include "nUtilOpcaoEFD_U.h"
#include "nExpressaoCampo.h"
#include "nUtilDB.h"

namespace nZovFieldExpressions_U {
namespace {

using TnArgumentos = const QStringList &;

// The value goes through AsString, so callers get text whatever the type of the column.
Variant Texto(const char *tabela, const char *coluna, const QString &condicao = {}, const VariantList &valores = {})
{
    return PegarValorCampo(tabela, coluna, condicao, valores).AsString();
}

Variant DaEmpresa(const char *coluna, const QString &empresa)
{
    return Texto("CFGEMPRESAGEM", coluna, "CODIGOEMPRESA = :EMPRESA", {VarToIntDef(empresa)});
}

int64_t DaMoeda(const char *coluna, const QString &moeda)
{
    return PegarValorCampo(nFisSfuncoes_U::TabelaMoeda(), coluna, "CODIGOMOEDA = :MOEDA", {VarToIntDef(moeda)}).AsInteger();
}

/// Whether a code exists is for its link to say.
Variant EmpresaLiberada(TnArgumentos argumentos) { return TnAcessoEmpresas().Negada(VarToIntDef(argumentos[0])) ? 0 : 1; }

/// What dates its quotations have: 1 days, 2 years, 3 months.
Variant TipoDataCotacao(TnArgumentos argumentos)
{
    // No type stored (0) counts as daily: 0 and 1 give 1, 7 gives 2, and something like 5 gives 3.
    constexpr int Diaria = 1, Anual = 7;
    const int64_t tipo = DaMoeda("TIPOCOTACAO", argumentos[0]);
    return tipo == 0 || tipo == Diaria ? 1 : tipo == Anual ? 2 : 3;
}

Variant DoCertificado(TnArgumentos argumentos)
{
    auto &util = nCertificadoDigitalUtil_U::ControleCertificadoDigitalUtil();
    // An empty serial skips the search and ends in an empty text, as an unknown one does.
    const auto certificado = argumentos[0].isEmpty() ? std::nullopt : util.CarregarCertificadoPeloSerial(argumentos[0]);
    if (!certificado)
        return "";
    // The getters below read the certificate that is set in the shared utility, so this has to
    // come before them.
    util.SetCertificado(*certificado);
    const QString campo = argumentos[1].toUpper();
    if (campo == "INSCRICAO")
        return util.PegarInscricaoFederalCertificado();
    // Goes by length and counts on the punctuation: a formatted CPF has 14 characters, a formatted
    // CNPJ has 18.
    if (campo == "TIPOINSCRICAO")
        return util.PegarInscricaoFederalCertificado().size() > 14 ? "1" : "2"; // 1 is the CNPJ here
    if (campo == "DATAVENCIMENTO")
        return FormatDateTime("dd/mm/yyyy", certificado->ValidToDate);
    // Also the answer for a field name that matches none of the above.
    return util.PegarNomeEmpresaCertificado();
}

/// Of the chosen establishment today: 1 non-cumulative, 2 cumulative, anything else neither or both.
int64_t IncidenciaTributaria()
{
    // A selection that is missing is an error for the person to see, while one that holds 0 gives
    // incidence 0.
    const auto escolha = [](const QString &nome) {
        if (!Selecao().Tem(nome))
            throw Exception(nome + " não informado no F7");
        return VarToIntDef(Selecao().Param(nome));
    };
    // With company 0 the establishment is not even asked for, so its absence raises nothing.
    const int64_t empresa = escolha("CODIGOEMPRESA"), estab = empresa ? escolha("CODIGOESTAB") : 0;
    if (estab == 0)
        return 0;
    auto &opcao = nUtilOpcaoEFD_U::ControleOpcaoEFD();
    // The control is shared, and a key left by another caller must not mix with this one.
    opcao.LimparChave();
    opcao.CodigoEmpresa = empresa;
    opcao.CodigoEstab = estab;
    opcao.DataOpcao = Now();
    return opcao.GetIncTributaria();
}

// One row gives the value for incidence 1, 2 and the rest: GETALIQPISSAIINDINCTRIB proposes 1.65,
// 0.65 or 0. Numbers and texts stand side by side, so the type of the result depends on the row.
const struct TnProposta {
    const char *Nome;
    Variant NaoCumulativo, Cumulativo, Outro;
} Propostas[] = {
    {"GETALIQPISENTINDINCTRIB", 1.65, 0, 0},
    {"GETALIQPISSAIINDINCTRIB", 1.65, 0.65, 0},
    {"GETALIQCOFINSENTINDINCTRIB", 7.6, 0, 0},
    {"GETALIQCOFINSSAIINDINCTRIB", 7.6, 3.0, 0},
    {"GETTIPOCREDITOINDINCTRIB", "4.3.07.01", "4.3.07.00", "4.3.07.00"},
    {"GETTIPODEBITOINDINCTRIB", "4.3.05.01", "4.3.05.51", "4.3.05.00"},
    {"GETCSTENTINDINCTRIB", 50, 70, 70},
    {"GETTIPORECEITAINDINCTRIB", 47, 59, ""},
};

struct TnFuncao {
    const char *Nome;
    int Argumentos;
    Variant (*Calcular)(TnArgumentos);
    const char *NoLog = nullptr; ///< its name in the debug log, where its calls are noted
};
// The count is the least a function needs, as its code indexes the arguments without looking.
// Entries without a log name are not noted.
constexpr TnFuncao Funcoes[] = {
    {"PEGARTIPODATACOTACAOMOEDA", 1, TipoDataCotacao, "PegarTipoCotacaoMoeda"},
    {"PEGARCASASDECIMAISMOEDA", 1, [](TnArgumentos a) { return Variant(DaMoeda("NUMERODECIMAL", a[0])); }, "PegarCasasDecimaisMoeda"},
    {"PEGARMASCARANCM", 1, [](TnArgumentos a) { return DaEmpresa("MASCCLASSIFFISCALPROD", a[0]); }, "PegarMascaraNCM"},
    {"MASCARAINSCRESTAD", 1, [](TnArgumentos a) { return Texto("ESTADO", "MASCINSCRESTAD", "SIGLAESTADO = :ESTADO", {a[0]}); }},
    {"MASCARAINSCRMUNIC", 2,
     [](TnArgumentos a) {
         // The code of a town is looked up together with its state.
         return Texto("MUNICIPIO", "MASCINSCRMUNIC", "SIGLAESTADO = :ESTADO and CODIGOMUNIC = :MUNICIPIO", {a[0], VarToIntDef(a[1])});
     }},
    {"MASCARACLASSIFEMPCLI", 0, [](TnArgumentos) { return Texto("OPCAOSISTEMA", "MASCCLASSIFEMPCLI"); }},
    {"EMPRESALIBERADA", 1, EmpresaLiberada},
    {"PEGARANOATUAL", 0, [](TnArgumentos) { return Variant(YearOf(Date())); }},
    {"RETORNADATAATUAL", 0, [](TnArgumentos) { return Variant(Date()); }},
    {"VALORCAMPOCERTIFDIGITAL", 2, DoCertificado},
    {"PEGARMASCARACLASSIFGRUPOPROD", 1, [](TnArgumentos a) { return DaEmpresa("MASCGRUPOPRODUTO", a[0]); }},
};

}

void TnZovFieldExpressions::Registrar(TnPacote &pacote)
{
    // Registers and arranges the removal in one step, so that neither is forgotten. The name is
    // captured by value because the removal runs long after this call.
    const auto registrar = [&](const QString &nome, TnFieldExpressionFunctions::Funcao funcao) {
        FieldExpressionFunctions().RegisterFunction(nome, std::move(funcao));
        pacote.AoSair([nome] { FieldExpressionFunctions().UnregisterFunction(nome); });
    };
    // The loop variable is a reference, so the capture refers to the row in the table and stays
    // valid after the loop.
    for (const TnFuncao &funcao : Funcoes)
        registrar(funcao.Nome, [&funcao](TnArgumentos argumentos) {
            // Checked before the call, which would otherwise read past the list. Extra arguments
            // are ignored.
            if (argumentos.size() < funcao.Argumentos)
                throw EnParserError(QString("A função %1 precisa de %2 argumento(s).").arg(funcao.Nome).arg(funcao.Argumentos));
            const Variant resultado = funcao.Calcular(argumentos);
            // Noted after the calculation, so a call that throws leaves no entry.
            if (funcao.NoLog)
                LogDebug(QString("%1(%2):%3").arg(funcao.NoLog, argumentos.join(u','), resultado.AsString()));
            return resultado;
        });
    for (const TnProposta &proposta : Propostas)
        registrar(proposta.Nome, [&proposta](TnArgumentos) {
            // Worked out at each call, so a proposal follows the selection and the date of that
            // moment.
            const int64_t incidencia = IncidenciaTributaria();
            return incidencia == 1 ? proposta.NaoCumulativo : incidencia == 2 ? proposta.Cumulativo : proposta.Outro;
        });
}

}
