/*
 * Describes four review lists for sales, each made of a table of columns and a thin form class
 * that hands the table, a title and the name of the mark column to TnFrmRevisaoVenda. The classes
 * add no behaviour of their own; the tables say which fields a row has, how they are shown and
 * which of them a person may edit. The objects at the end offer the forms by name, so each is tied
 * to a string as well as to its class.
 */
#include "nFrmOferecido.h"
#include "nFrmRevisaoVenda_U.h"

using namespace nFrmRevisaoVenda_U;
using enum TnColunaRevisao::TnJeito;

/// The lists in which a person marks what is to be settled or taken back. They compute nothing.
namespace nFrmBaixarTitulosVenda_U {

namespace {

// The first column is the mark, and the constructor of TnFrmPagamentoRepasse repeats its name as a
// string. It is spelled baixar here but Baixar in the next two tables, so a change has to be made
// in both places.
constexpr TnColunaRevisao ColunasPagamentoRepasse[] = {
    {"baixar", ftString, "Baixar", Editavel, 1, "DICSIMNAO"},
    {"CodigoEscrit", ftInteger, "", Oculta},
    {"CodigoVenda", ftInteger, "Venda"},
    {"CodigoImovel", ftString, "Imóvel", Leitura, 200, nullptr, 7},
    {"CodigoParcela", ftInteger, "Recebimento\nParcela"},
    {"Situacao", ftString, "Recebimento\nSituação", Leitura, 20},
    {"CodigoPropietario", ftInteger, "Proprietário"},
    {"RazaoSocial", ftString, "Nome / Razão Social", Leitura, 250},
    {"ValorRepassar", ftFMTBcd, "Valor "},
    {"TotalRepassado", ftFMTBcd, "Total Repassado"},
    {"VencimentoRepasse", ftDate, "Vencimento"},
    {"Nominal", ftFMTBcd, "Nominal", Editavel},
    {"Juros", ftFMTBcd, "Juros", Editavel},
    {"Multa", ftFMTBcd, "Multa", Editavel},
    {"Desconto", ftFMTBcd, "Desconto", Editavel},
    {"TotalPagar", ftFMTBcd, "Total"},
    {"DataPgto", ftDate, "Data Pagamento", Editavel},
    {"CodigoConta", ftInteger, "", Oculta},
};

// Nominal, Juros, Multa and Desconto can be edited but ValorTotal can't, so a person changes the
// total only through its parts. CodigoEscrit is hidden but stays in the row beside CodigoVenda and
// CodigoParcela.
constexpr TnColunaRevisao ColunasRecebimentoComissao[] = {
    {"Baixar", ftString, "Baixar", Editavel, 1, "DICSIMNAO"},
    {"CodigoEscrit", ftInteger, "", Oculta},
    {"CodigoVenda", ftInteger, "Venda"},
    {"CodigoImovel", ftString, "Imóvel", Leitura, 200, nullptr, 7},
    {"CodigoParcela", ftInteger, "Parcela"},
    {"ValorParcela", ftFMTBcd, "Valor"},
    {"TotalRecebido", ftFMTBcd, "Total Recebido"},
    {"DataEmissao", ftDate, "Emissão"},
    {"DataVencimento", ftDate, "Vencimento"},
    {"Nominal", ftFMTBcd, "Valores\nNominal", Editavel},
    {"Juros", ftFMTBcd, "Valores\nJuros", Editavel},
    {"Multa", ftFMTBcd, "Valores\nMulta", Editavel},
    {"Desconto", ftFMTBcd, "Valores\nDesconto", Editavel},
    {"ValorTotal", ftFMTBcd, "Valores\nTotal"},
    {"DataPgto", ftDate, "Data Pagamento", Editavel},
    {"PessoaPagamento", ftString, "Pagador", Leitura, 250},
    {"NomeProprietario", ftString, "Proprietário", Leitura, 250},
};

// Two codes belong to a commission here: CodigoComissaoPag, which is hidden, and
// CodigoComissaoRec, which is shown as the instalment received. Observacao is the one free text to
// edit, with a size of 2000.
constexpr TnColunaRevisao ColunasPagamentoComissao[] = {
    {"Baixar", ftString, "Baixar", Editavel, 1, "DICSIMNAO"},
    {"CodigoEscrit", ftInteger, "", Oculta},
    {"CodigoVenda", ftInteger, "Venda"},
    {"CodigoComissaoPag", ftInteger, "", Oculta},
    {"CodigoImovel", ftString, "Imóvel", Leitura, 200, nullptr, 7},
    {"CodigoComissaoRec", ftInteger, "Recebimento\nParcela"},
    {"SituacaoRec", ftString, "Recebimento\nSituação", Leitura, 20},
    {"CodigoPessoaFin", ftInteger, "Pessoa"},
    {"NomePessoa", ftString, "Nome / Razão Social", Leitura, 250},
    {"ValorComissao", ftFMTBcd, "Valor"},
    {"TotalPago", ftFMTBcd, "Total Pago"},
    {"Vencimento", ftDate, "Vencimento"},
    {"Nominal", ftFMTBcd, "Valores\nNominal", Editavel},
    {"Juros", ftFMTBcd, "Valores\nJuros", Editavel},
    {"Multa", ftFMTBcd, "Valores\nMulta", Editavel},
    {"Desconto", ftFMTBcd, "Valores\nDesconto", Editavel},
    {"ValorTotal", ftFMTBcd, "Valores\nTotal"},
    {"DataPgto", ftDate, "Data Pagamento", Editavel},
    {"NomeProprietario", ftString, "Proprietário", Leitura, 250},
    {"Observacao", ftString, "Observação", Editavel, 2000},
};

// Only the mark can be edited here, since amounts and dates are those of write-offs already made,
// which CodigoBaixa tells apart. The mark is the field Alterado, though its caption reads
// Cancelar.
constexpr TnColunaRevisao ColunasCancelamento[] = {
    {"Alterado", ftString, "Cancelar", Editavel, 1, "DICSIMNAO"},
    {"CodigoEscrit", ftInteger, "", Oculta},
    {"CodigoVenda", ftInteger, "Venda"},
    {"CodigoImovel", ftString, "Imóvel", Leitura, 200, nullptr, 7},
    {"CodigoParcela", ftInteger, "Parcela"},
    {"NomePessoa", ftString, "Pessoa", Leitura, 250},
    {"Vencimento", ftDate, "Vencimento"},
    {"Situacao", ftString, "Situação", Leitura, 20},
    {"CodigoBaixa", ftInteger, "Baixa"},
    {"DataRecebimento", ftDate, "Data Recebimento"},
    {"ValorNominal", ftFMTBcd, "Nominal"},
    {"VariacaoMoeda", ftFMTBcd, "Variação Moeda"},
    {"ValorJuro", ftFMTBcd, "Juro"},
    {"ValorMulta", ftFMTBcd, "Multa"},
    {"ValorDesconto", ftFMTBcd, "Desconto"},
    {"ValorTotal", ftFMTBcd, "Total"},
    {"CodigoAcerto", ftInteger, "Transação"},
};

}

// The tables are constants at namespace scope and so outlive the forms that are given them.
struct TnFrmPagamentoRepasse : TnFrmRevisaoVenda {
    explicit TnFrmPagamentoRepasse(TnDM &modulo)
        : TnFrmRevisaoVenda(modulo, "Pagamento Repasse Proprietário", ColunasPagamentoRepasse, "baixar")
    {}
};
struct TnFrmRecebimentoComissao : TnFrmRevisaoVenda {
    explicit TnFrmRecebimentoComissao(TnDM &modulo)
        : TnFrmRevisaoVenda(modulo, "Recebimentos de Comissões", ColunasRecebimentoComissao, "Baixar")
    {}
};
struct TnFrmPagamentoComissao : TnFrmRevisaoVenda {
    explicit TnFrmPagamentoComissao(TnDM &modulo) : TnFrmRevisaoVenda(modulo, "Pagamentos de Comissões", ColunasPagamentoComissao, "Baixar")
    {}
};
struct TnFrmCancelarRecebimentoParcelas : TnFrmRevisaoVenda {
    explicit TnFrmCancelarRecebimentoParcelas(TnDM &modulo)
        : TnFrmRevisaoVenda(modulo, "Cancelar Recebimentos", ColunasCancelamento, "Alterado")
    {}
};

// These objects exist for what their constructors do during static initialisation; nothing else
// here uses the variables. Each string equals the name of its class, so renaming a class leaves
// the string behind unless it is changed too.
const TnFrmOferecido<TnFrmPagamentoRepasse> repasses("TnFrmPagamentoRepasse");
const TnFrmOferecido<TnFrmRecebimentoComissao> recebidas("TnFrmRecebimentoComissao");
const TnFrmOferecido<TnFrmPagamentoComissao> pagas("TnFrmPagamentoComissao");
const TnFrmOferecido<TnFrmCancelarRecebimentoParcelas> cancelamento("TnFrmCancelarRecebimentoParcelas");

}
