/*
 * Prepares and checks the operations of complementary entries and gives the values they work with.
 * The control is first narrowed to a state, and an operation is then checked against the control's
 * group and, where its number belongs to one of four states, against that state's ICMS options.
 * Apart from this, Paraná's operations are matched with their totals by constant lists, and a
 * product's values are copied into the variables of a rule.
 */
#include "nFisSfuncoesComplementares_U.h"
#include "nConsta.h"
#include "nControleOperacaoFis_U.h"
#include "nDateUtil.h"
#include "nFisSConstsOperacoes.h"
#include "nSelecao.h"
#include "nUtilICMSPA_U.h"
#include "nUtilICMSPR_U.h"
#include "nUtilICMSRS_U.h"
#include "nUtilICMSSC_U.h"

using namespace nFisSConsts;
using nControleOperacaoFis_U::TnControleOperacaoFis;

namespace nFisSfuncoes_U {
namespace {

/// The options of the state in whose range the operation lies, if they have a say on it.
nUtilICMS_U::TnUtilICMSOperacoes *OpcoesDaOperacao(int64_t operacao)
{
    const auto entre = [&](int64_t de, int64_t ate) { return operacao >= de && operacao <= ate; };
    // The numbers between the ranges belong to no state here: 1454 to 1500, for example, give a
    // null pointer, and the caller then skips the state's check. The pointer leads to an object
    // that the state's unit hands out by reference, so the caller must not delete it.
    if (entre(567, 999) || entre(1200, 1370))
        return &nUtilICMSSC_U::ControleICMSSC();
    if (entre(1400, 1453) || entre(1501, 1548))
        return &nUtilICMSRS_U::ControleICMSRS();
    if (entre(1630, 1726))
        return &nUtilICMSPR_U::ControleICMSPR();
    return entre(4100, 4494) ? &nUtilICMSPA_U::ControleICMSPA() : nullptr; // every regime there allows the whole range
}

}

void ConfigurarControleOperacaoFisComplementar(TnControleOperacaoFis &controle, const QString &estado)
{
    // Clearing comes first, so that a control used before for another state doesn't keep that one
    // beside the new one.
    controle.LimparOperacaoEstado();
    controle.AddOperacaoEstado(estado);
    if (estado != "SP")
        return;
    // Each list goes with the last day on which its operations could still be used.
    const std::pair<TDateTime, std::span<const int64_t>> encerradas[] = {{EncodeDate(2010, 4, 30), ICMSSP_Lst_Oper_Val_04_2010},
                                                                         {EncodeDate(2011, 12, 31), ICMSSP_Lst_Oper_Val_12_2011},
                                                                         {EncodeDate(2014, 12, 31), ICMSSP_Lst_Oper_Val_12_2014},
                                                                         {EncodeDate(2016, 12, 31), ICMSSP_Lst_Oper_Val_12_2016}};
    // The start of the chosen period comes from an external variable and not from a parameter, so
    // it has to be set before this call.
    const TDateTime inicio = StrToDateDef(ExternalVar("DataLctoFis_MAIORIGUAL"));
    controle.LimparExcecoes();
    for (const auto &[fim, operacoes] : encerradas)
        if (inicio > fim)
            controle.AddLstCodigoOperacaoExcecao(operacoes);
}

// No check ends the function early, and each refusal replaces the one before, so the person sees
// the last that applies. For operation 0 that can be the longer text about the group.
QString ValidarOperacaoFisComplementar(TnControleOperacaoFis &controle, int64_t empresa, int64_t estab, int64_t operacao)
{
    QString recusa;
    if (operacao == 0)
        recusa = "Código da Complementar inválido!";
    // This takes no operation: it judges the one the control holds, while the checks of the state
    // use the parameter. Both have to be the same operation.
    if (!controle.ValidarOperacaoGrupo())
        recusa = "Código da Complementar inválido!\r\nA operação deve estar configurada para lançar Operações Complementares.";
    // Without the active state filter, or for an operation outside the ranges, the pointer is null
    // and the state has no say. Operation 0 lies in none of them.
    if (auto *icms = controle.FiltroEstadoAtivo ? OpcoesDaOperacao(operacao) : nullptr) {
        // The two questions below take no arguments and work from these fields, so all four are
        // set first. The object outlives the call and keeps them. The option is judged as of now,
        // not at the date of an entry.
        icms->CodigoEmpresa = empresa;
        icms->CodigoEstab = estab;
        icms->DataOpcao = Now();
        icms->CodigoOperacaoFis = operacao;
        if (!icms->EhOptante())
            recusa = "Empresa não está configurada para apurar ICMS!";
        // Asked even when the company isn't an optant, and its refusal then replaces that one.
        if (!icms->ValidarCodigoOperacaoFis())
            recusa = "Operação não pode ser cadastrada para o regime de apuração da empresa!";
    }
    return recusa;
}

// Despite their names, these four look for the number in a list. A number that merely lies between
// two members doesn't count.
bool TnFisFuncoes::BetweenLstOperComplEstornoDebitoPR(int64_t operacao) { return Consta(LstOperComplEstornoDebitoPR, operacao); }
bool TnFisFuncoes::BetweenLstOperComplEstornoCreditoPR(int64_t operacao) { return Consta(LstOperComplEstornoCreditoPR, operacao); }
bool TnFisFuncoes::BetweenLstOperComplOutrosDebitoPR(int64_t operacao) { return Consta(LstOperComplOutrosDebitoPR, operacao); }
bool TnFisFuncoes::BetweenLstOperComplOutrosCreditoPR(int64_t operacao) { return Consta(LstOperComplOutrosCreditoPR, operacao); }

// The first list that holds the operation decides. The amount is then left as the caller passed
// it; only an operation in none of the lists clears it.
int64_t GetOperacaoTotalizadorComplPR(int64_t operacao, double &valor)
{
    // The order of the rows matters only if an operation stands in more than one list, and then
    // the earlier row wins.
    constexpr std::pair<std::span<const int64_t>, int64_t> Totais[] = {{LstOperComplEstornoDebitoPR, 1693},
                                                                       {LstOperComplEstornoCreditoPR, 1682},
                                                                       {LstOperComplOutrosDebitoPR, 1681},
                                                                       {LstOperComplOutrosCreditoPR, 1692}};
    for (const auto &[operacoes, total] : Totais)
        if (Consta(operacoes, operacao))
            return total;
    valor = 0;
    return 0;
}

void MontarRegraImpostoComplProduto(TnClientDataSet &regra, const TnClientDataSet &produto)
{
    // The product's column is on the left, the rule's variable on the right. VALORTOTAL feeds
    // three variables: a total of 100 gives 100 to vlrContabil, vlrContICMS and vlrContISS alike.
    // No variable appears twice, so the order of the rows doesn't matter. The names are plain
    // texts, which the compiler can't check against the datasets.
    constexpr std::pair<const char *, const char *> Variaveis[] = {{"VALORTOTAL", "vlrContabil"},
                                                                   {"VALORTOTAL", "vlrContICMS"},
                                                                   {"VALORTOTAL", "vlrContISS"},
                                                                   {"BASECALCULOICMS", "bsICMS"},
                                                                   {"VALORICMS", "vlrICMS"},
                                                                   {"ISENTASICMS", "IseICMS"},
                                                                   {"OUTRASICMS", "outICMS"},
                                                                   {"BASECALCULOIPI", "bsIPI"},
                                                                   {"VALORIPI", "vlrIPI"},
                                                                   {"ISENTASIPI", "iseIPI"},
                                                                   {"OUTRASIPI", "outIPI"},
                                                                   {"BASECALCULOSUBTRIBUT", "bsSubTribut"},
                                                                   {"VALORSUBTRIBUT", "vlrSubTribut"},
                                                                   {"VALORDESCONTO", "vlrDesc"},
                                                                   {"VALORDESPESA", "vlrOutrDesp"},
                                                                   {"VLRFRETE", "vlrFrete"},
                                                                   {"VLRPEDAGIO", "vlrPedagio"},
                                                                   {"VLRSEGURO", "vlrSeguro"},
                                                                   {"ABATNAOTRIB", "vlrAbat"},
                                                                   {"BASECALCULOISS", "bsISS"},
                                                                   {"VALORISS", "vlrISS"},
                                                                   {"ISENTASISS", "iseISS"},
                                                                   {"OUTRASISS", "outISS"},
                                                                   {"ALIQICMSPRODUTO", "AliquotaICMSProd"},
                                                                   {"ALIQICMSDETPRODUTO", "AliquotaLCTOFISICMS"},
                                                                   {"BCSTRETIDOANT", "bsSubTributRet"},
                                                                   {"VALORSTRETIDOANT", "vlrSubTributRet"},
                                                                   {"VALORFCPSTRETIDOANT", "vlrSubTributRetFCP"},
                                                                   {"ALIQICMSEFETIVO", "aliqICMSEfetivo"},
                                                                   {"REDUCAOBCICMSEFETIVO", "bsICMSEfetivoPercReducao"},
                                                                   {"BCICMSEFETIVO", "bsICMSEfetivo"},
                                                                   {"VALORICMSEFETIVO", "vlrICMSEfetivo"},
                                                                   {"VALORICMSSUBSTITUIDO", "vlrICMSSubstituido"}};
    // Every value passes as a floating-point number, rates and percentages included. Only the
    // current row of each dataset is touched, and posting the rule is left to the caller.
    for (const auto &[coluna, variavel] : Variaveis)
        regra[variavel] = produto[coluna].AsFloat();
}

}
