/*
 * Finds the choices of a form's field in one fixed table and hands them to a control. The two
 * queries and the setup share one lookup by form and field, which returns a copy, empty where the
 * field holds no choice. The setup rebuilds the field's list, finds the current code in it,
 * notifies the dataset and then, if the row is in edition, stores the code. It remembers the last
 * form and field, which makes its result depend on the call before.
 */
#include "nArqSFuncoesFichas_U.h"
#include "nClientDataSet.h"

namespace nArqSFuncoes_U {
namespace {

using TnOpcoes = std::map<int, QString>;

// One set of choices for each pairing of its forms with its fields: the entry of "58A" with 15, 16
// and 17 serves three fields.
struct TnEscolha {
    QStringList Fichas;
    QList<int> Campos;
    TnOpcoes Opcoes;
};

// The first entry that has both form and field wins, so a later one for the same pair would never
// be reached. The form is compared in capitals, so "58a" finds "58A", and the codes in the table
// must be written in capitals.
TnOpcoes OpcoesDe(const QString &ficha, int campo)
{
    // A code means nothing without its form: in field 777, 0 is "Anual" for "R04", "1º Trimestre"
    // for "14A" and "Janeiro" for "11". The table is built once, at the first call.
    static const TnEscolha escolhas[] = {
        {{"01"}, {0}, {{0, "Não"}, {1, "Sim"}}},
        {{"01"},
         {8},
         {{0, "Não se Aplica"},
          {1, "Extinção"},
          {2, "Fusão"},
          {3, "Incorporação/Incorporada"},
          {4, "Incorporação/Incorporadora"},
          {5, "Cisão Total"},
          {6, "Cisão Parcial"}}},
        {{"01"},
         {14},
         {{1, "Real"},
          {2, "Presumido"},
          {3, "Arbitrado"},
          {4, "Real/Arbitrado"},
          {5, "Presumido/Arbitrado"},
          {6, "Imune do IRPJ"},
          {7, "Isenta do IRPJ"},
          {8, "Presumido/Real"},
          {9, "Presumido/Real/Arbitrado"}}},
        {{"01"},
         {15},
         {{0, "Não se Aplica"},
          {1, "PJ em Geral"},
          {2, "PJ Componente do Sistema Financeiro"},
          {3, "Sociedade Seguradora, de Capitalização ou Entidade de Previdência Privada Aberta"},
          {4, "Corretora Autônoma de Seguros"}}},
        {{"01"}, {16}, {{0, "Não se Aplica"}, {1, "Anual"}, {2, "Trimestral"}, {3, "Desobrigada"}}},
        {{"01"}, {18}, {{0, "Não se Aplica"}, {1, "Real/Estimativa"}, {2, "Real/Trimestral"}, {3, "Presumido"}, {4, "Arbitrado"}}},
        {{"01"},
         {40},
         {{0, "Não se Aplica"},
          {1, "Assistência Social"},
          {2, "Educacional"},
          {3, "Sindicato de Trabalhadores"},
          {4, "Associação Civil"},
          {5, "Cultural"},
          {6, "Entidade Fechada de Previdência Complementar"},
          {7, "Filantrópica"},
          {8, "Sindicato"},
          {9, "Recreativa"},
          {10, "Científica"},
          {11, "Associação de Poupança e Empréstimo"},
          {12, "Entidade Aberta de Previdência Complementar(Sem Fins Lucrativos)"},
          {99, "Outras"}}},
        {{"50"}, {8}, {{1, "Pessoa Jurídica"}, {2, "Pessoa Física"}}},
        {{"50"},
         {11},
         {{1, "Acionista Pessoa Física Domiciliado no Brasil"},
          {2, "Sócio Pessoa Física Domiciliado no Brasil"},
          {3, "Acionista Pessoa Jurídica Domiciliado no Brasil"},
          {4, "Sócio Pessoa Jurídica Domiciliado no Brasil"},
          {5, "Acionista Pessoa Física Residente ou Domiciliado no Exterior"},
          {6, "Sócio Pessoa Física Residente ou Domiciliado no Exterior"},
          {7, "Acionista Pessoa Jurídica Residente ou Domiciliado no Exterior"},
          {8, "Sócio Pessoa Jurídica Residente ou Domiciliado no Exterior"},
          {9, "Titular"},
          {10, "Administrador"},
          {11, "Diretor"},
          {12, "Presidente"}}},
        {{"50"}, {15}, {{1, "Procurador"}, {2, "Curador"}, {3, "Mãe"}, {4, "Pai"}, {5, "Tutor"}, {6, "Outro"}}},
        {{"58A"}, {15, 16, 17}, {{0, "Não Preenchido"}, {1, "Ñão"}, {2, "Sim"}}},
        {{"58A"},
         {18},
         {{0, "Não Preenchido"},
          {1, "Custo Médio"},
          {2, "Custo Médio Ponderado"},
          {3, "PEPS"},
          {4, "Arbitramento - art. 296, Inc. I e II, do RIR/99"}}},
        {{"58B"}, {22}, {{0, "Não se aplica"}, {1, "Livro-Caixa"}, {2, "Contábil"}}},
        {{"58B"}, {23}, {{0, "Não se aplica"}, {1, "Caixa"}, {2, "Competência"}}},
        {{"58B"},
         {24},
         {{0, "Não se aplica"},
          {1, "Custo Médio"},
          {2, "Custo Médio Ponderado"},
          {3, "PEPS"},
          {4, "Arbitramento - art. 296, Inc. I e II, do RIR/99"}}},
        {FLstFichaTodas, {999}, {{0, "Declaração Original"}, {1, "Declaração Retificadora"}}},
        {{"11", "12A", "16", "38", "58A", "14A", "18A"}, {888}, {{1, "Constante"}}},
        {{"R04", "R05"}, {888}, {{1, "Valor Total VT"}, {2, "Parcelas Não Dedutíveis PND"}}},
        {{"R06", "09A", "17"}, {888}, {{1, "Atividades em Geral AG"}, {2, "Atividade Rural AR"}}},
        {{"36A", "37A"}, {888}, {{1, "Último Balanço do Ano Imediatamente Anterior"}, {2, "Último Balanço do Ano da Declaração"}}},
        {{"58B"}, {888}, {{1, "Ano Imediatamente Anterior AIA"}, {2, "Ano da Declaração AD"}}},
        {{"36A", "37A", "38", "58A", "58B"}, {777}, {{0, "Constante"}}},
        {{"R04", "R05", "R06", "09A", "12A", "17"},
         {777},
         {{0, "Anual"}, {1, "1º Trimestre"}, {2, "2º Trimestre"}, {3, "3º Trimestre"}, {4, "4º Trimestre"}}},
        {{"14A", "18A"}, {777}, {{0, "1º Trimestre"}, {1, "2º Trimestre"}, {2, "3º Trimestre"}, {3, "4º Trimestre"}}},
        {{"11", "16"},
         {777},
         {{0, "Janeiro"},
          {1, "Fevereiro"},
          {2, "Março"},
          {3, "Abril"},
          {4, "Maio"},
          {5, "Junho"},
          {6, "Julho"},
          {7, "Agosto"},
          {8, "Setembro"},
          {9, "Outubro"},
          {10, "Novembro"},
          {11, "Dezembro"}}},
    };
    for (const TnEscolha &escolha : escolhas)
        if (escolha.Campos.contains(campo) && escolha.Fichas.contains(ficha.toUpper()))
            return escolha.Opcoes;
    return {};
}

}

// For an unknown code the brackets add an empty text, but only to the returned copy. Form "01",
// field 8, code 9 gives an empty text and leaves the table as it was.
QString TCfgComboBox::PegarDescrValor(const QString &ficha, int campo, int valor) { return OpcoesDe(ficha, campo)[valor]; }
// A field counts as a choice by having options, so an entry with an empty list would not make it
// one.
bool TCfgComboBox::VerificaAEhComboBox(const QString &ficha, int campo) { return !OpcoesDe(ficha, campo).empty(); }

void TCfgComboBox::CfgComboBox(const QString &ficha, int campo, int valorAtual, TField &destino)
{
    // In capitals, so that "r04" after "R04" isn't taken for a change.
    const std::pair pedido(ficha.toUpper(), campo);
    const TnOpcoes opcoes = OpcoesDe(ficha, campo);
    // The pair is remembered even if it has no choices, so going to such a field and back fills
    // the list again. Neither the current code nor the control is compared. On this way out the
    // list and ItemIndex keep what they had.
    if (std::exchange(anterior, pedido) == pedido || opcoes.empty())
        return;

    // A reference to the field's own list, which is changed in place. Its pairs hold the
    // description first and the code second.
    auto &lista = destino.Definicao.NomesValores;
    lista.clear();
    for (const auto &[codigo, descricao] : opcoes)
        lista.emplace_back(descricao, QString::number(codigo));
    constexpr auto Codigo = &std::pair<QString, QString>::second;
    // The map goes by number, this by text: "10", "11" and "12" come before "2". In form "50",
    // field 11, code 2 therefore stands at index 4.
    std::ranges::sort(lista, {}, Codigo);
    const auto atual = std::ranges::find(lista, QString::number(valorAtual), Codigo);
    // Counted in the sorted list, so it must be taken after the sort.
    ItemIndex = atual == lista.end() ? -1 : int(atual - lista.begin());

    // Told once the list is complete and before the value may change.
    destino.DataSet().AvisarConfiguracao(destino);
    // A code outside the choices isn't stored, a row that isn't in edition stays untouched, and an
    // equal value isn't assigned again.
    if (ItemIndex >= 0 && destino.DataSet().Editando() && destino.AsVariant() != valorAtual)
        destino = valorAtual;
}

}
