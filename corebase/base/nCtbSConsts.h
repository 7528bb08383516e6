/*
 * Gathers the texts that tell a person why a posting, its accounts, its batch or its cost centre
 * is refused, or that ask for confirmation. A text with %s or %f is a pattern: the number, order
 * and kind of its places are a contract with whoever fills it, so changing them means changing the
 * callers too. Texts without places can be shown as they stand.
 */
#pragma once

/// Messages of the accounting modules; Format fills their places.
namespace nCtbSConsts {

/// Ends what is said of a day in a closed year.
inline constexpr auto nCtbSAbrirExercicio =
    " Para abrir outro exercício, mude as datas em Cadastros > Contabilidade > Opções da Empresa > Configuração Contábil.";
inline constexpr auto nCtbSApelidoInexistente = "Não existe conta com este apelido!";
// The place takes the account.
inline constexpr auto nCtbSAvisoContaPartidaDobrada = "A conta %s costuma ser lançada em partida dobrada, com débito e crédito.";
inline constexpr auto nCtbSContaDebCredNula = "Informe a conta a débito, a conta a crédito ou as duas!";
inline constexpr auto nCtbSDataCentroCustoInicial = "A data do lançamento é anterior ao início do uso de centros de custo!";
// The places are the first and the last day of the year. The closing sentence is the same as
// nCtbSAbrirExercicio but written out here, so a change to that menu path concerns both texts.
inline constexpr auto nCtbSDataLctoForaDoExercicio =
    "A data do lançamento está fora do exercício da empresa, de %s a %s! Para abrir outro exercício, mude as datas em Cadastros > "
    "Contabilidade > Opções da Empresa > Configuração Contábil.";
inline constexpr auto nCtbSDataLctoForaDoLimiteLote = "A data do lançamento está fora do período do lote, de %s a %s!";
inline constexpr auto nCtbSDataLctoForaDoLimiteUsu = "A data do lançamento está fora do período liberado ao usuário, de %s a %s!";
// Unlike nCtbSDataLctoForaDoLimiteUsu it has three places: the posting's own date comes first,
// then the start and end of the period.
inline constexpr auto nCtbSDataLctoForaDoLimiteUsuData = "O lançamento é de %s, fora do período liberado ao usuário, de %s a %s!";
inline constexpr auto nCtbSDataLctoForaSelecao = "A data do lançamento está fora do período selecionado, de %s a %s!";
// %f takes a number, where the other patterns take text. This one is a question, so it needs an
// answer from the person.
inline constexpr auto nCtbSDiferencaEntreLctoGerencialEContabil =
    "Existe uma diferença de R$ %f dos lançamentos gerenciais em relação ao lançamento contábil!\r\nConfirma?";
inline constexpr auto nCtbSEmpresaNaoUsaCentroCusto = "A empresa não utiliza centros de custo!";
// The place takes the account whose statement was reconciled.
inline constexpr auto nCtbSLctoConcilBancaria = "O lançamento já foi conciliado com o extrato da conta %s.";
inline constexpr auto nCtbSLctoDebCredZerado = "O valor do lançamento deve ser maior que zero!";
inline constexpr auto nCtbSLctoMesmaContaDedCred = "As contas a débito e a crédito devem ser diferentes!";
inline constexpr auto nCtbSLoteFechadoNaoPermiteAlteracao = "O lote está fechado e não permite alterações!";
inline constexpr auto nCtbSOrigemNaoConfereComLote = "A origem do lançamento não confere com a do lote!";
inline constexpr auto nCtbSPeriodoLancUsuNaoEspecificado =
    "O período de lançamentos dos usuários não foi informado na configuração da empresa!";
// The limits apply to the sum of the percentages, not to each one: 60 and 40 give 100 and fit, 60
// and 50 give 110 and don't.
inline constexpr auto nCtbSRatCenCustoValPerc = "Os percentuais do rateio devem somar entre 0,01 e 100!";
inline constexpr auto nCtbSTipoCentroCustoSintetico = "O centro de custo deve ser analítico!";
// This and the next text differ only in the side they name, so that the person knows which of the
// two accounts to change.
inline constexpr auto nCtbSTipoContaInvalidaCred = "A conta a crédito é sintética e não aceita lançamentos!";
inline constexpr auto nCtbSTipoContaInvalidaDeb = "A conta a débito é sintética e não aceita lançamentos!";

/// The origins of the transitional tax adjustments, which only the fiscal books take.
inline constexpr const char *nCtbTiposLctoCtbOrigem[] = {"TR", "TF", "TS", "EF", "IF", "IS"};

}
