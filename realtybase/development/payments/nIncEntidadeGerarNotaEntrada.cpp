/*
 * Stores prepared invoices in bulk, replaces the ones listed for deletion and then pays those due
 * on sight. GravaNotaEntradaDB runs the deletions first, then writes each header, whose new code
 * the queued items and instalments need, and runs that queue last, all in one transaction.
 * Payments start after the commit and go through TnIntegracaoIncFpr one invoice at a time. A
 * payment that fails leaves its invoice stored and adds its cause to SemPagamento.
 */
#include "nIncEntidadeGerarNotaEntrada.h"
#include "nBlockCommand.h"
#include "nFprUtilFinanceiro.h"
#include "nIncEntidadeIntegracao.h"
#include "nProgresso.h"
#include "nTransacao.h"

using namespace nIncTipos;

namespace nIncEntidadeGerarNotaEntrada {

namespace {

constexpr int OrigemImportacao = 3;

// Opens no transaction of its own and lets exceptions through, so the caller's transaction decides
// what remains.
void Executar(const TBlockCommand &bloco, const char *caption, TnFraProgresso &progresso)
{
    progresso.ConfigurarProgressoTotal(0, bloco.Count());
    for (const TnComandoSQL &comando : bloco.ToCommandList()) {
        progresso.IncProgressoTotal(QString("Granvando dados no banco de dados... ") + caption);
        ExecutarSQLDireto(comando.Texto, comando.Valores);
    }
}

// Only queues the rows. Items and instalments are each numbered from 1 in the order of their
// vectors, and PagarAVista relies on that when it pays instalment 1 with the data of
// Parcelas.front().
void IncluirDetalhes(TBlockCommand &bloco, int64_t escritorio, int64_t codigo, const TnNotaEntrada &nota)
{
    for (int numero = 1; const TnNotaEntradaItem &i : nota.Itens)
        bloco.Add(
            "insert into NOTAENTRADAITEM (CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTITEM, CODIGOINSUMO, CODIGOUNIDADEMEDIDA, QUANTIDADE, "
            "VALORUNITARIO, VALORTOTALITEM, VALORIPIITEM, VALORICMSSTITEM, VALORDESCONTOITEM) values (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
            {escritorio, codigo, numero++, i.CodigoInsumo, CodigoOuNulo(i.CodigoUnidadeMedida), i.QuantidadeInsumo, i.ValorUnitario,
             i.ValorTotalItem, i.ValorIpiItem, i.ValorIcmsStItem, i.ValorDescontoItem});
    for (int numero = 1; const TnNotaEntradaParcela &p : nota.Parcelas)
        bloco.Add("insert into NOTAENTRADAPARCELA (CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTPARCELA, DATAEMISSAOPARC, DATAVENCIMENTOPARC, "
                  "VALORPARC, SITUACAOPGTOPARC, SALDOPAGAR) values (?, ?, ?, ?, ?, ?, ?, ?)",
                  {escritorio, codigo, numero++, nota.DataEmissao, p.DataVencimento, p.ValorParcela, p.SituacaoPgtoParc, p.SaldoPagarParc});
}

/// Answers why it isn't paid.
QString PagarAVista(int64_t escritorio, int64_t codigo, const TnNotaEntrada &nota)
{
    // The integration keeps a pointer to this list, so the list is declared first and outlives it.
    nIncEntidadeTitulo::TnIncListaTitulos lista;
    auto &titulo = lista.AddTitulo();
    lista.CodigoEscrit = titulo.CodigoEscrit = escritorio;
    titulo.Cabecalho = codigo;
    titulo.Parcela = 1;
    titulo.DataLcto = titulo.DataVencto = nota.Parcelas.front().DataVencimento;
    titulo.Valor = titulo.Nominal = nota.Parcelas.front().ValorParcela;
    titulo.Documento = QString::number(nota.NumeroNF);
    titulo.CodigoConta = nota.CodigoConta;

    nIncEntidadeIntegracao::TnIntegracaoIncFpr integracao;
    integracao.CodigoEscrit = escritorio;
    integracao.CodigoContaContraP = {nota.CodigoContaCaixa};
    integracao.ListaTitulos = &lista;
    QStringList causas;
    try {
        // A positive result means that it was paid, which the empty answer tells the caller.
        if (integracao.GerarIntegracao() > 0)
            return {};
    } catch (const Exception &erro) {
        causas << erro.Message();
    }
    // The integration may report a cause by exception, by message or both ways; confirmations are
    // left out and equal texts are kept once.
    for (const auto &mensagem : integracao.ListaMensagens)
        if (mensagem.Tipo != ntMsgConfirmacao)
            causas << mensagem.Mensagem;
    causas.removeDuplicates();
    // The prefix keeps the answer from being empty even when no cause was given: invoice 120 then
    // yields "Nota 120: ", which still counts as unpaid.
    return QString("Nota %1: ").arg(nota.NumeroNF) + causas.join('\n');
}

}

// The check for a duplicate and the insert both run inside the callback, with the code that
// IncluirComProximoCodigo proposes, so a further attempt checks again. Items and instalments
// aren't written here; the caller needs the returned code for them.
int64_t TnNotaEntrada::GravarNotaEntradaDB(int64_t codigoEscrit) const
{
    return nFprUtilFinanceiro::ComMensagem(QString("Falha ao tentar gravar a nota nro %1").arg(NumeroNF), [&] {
        return IncluirComProximoCodigo("NOTAENTRADA", "CODIGONOTAENT", "CODIGOESCRIT = :ESCRIT", {codigoEscrit}, [&](int64_t codigo) {
            // Another station may be storing the same paper. Both want one code, and the loser looks again.
            if (PegarTemRegistro("NOTAENTRADA",
                                 "CODIGOESCRIT = :ESCRIT and CODIGOPESSOAFIN = :FORNECEDOR and NUMERONOTA = :NUMERO "
                                 "and coalesce(SERIENOTA, '') = :SERIE",
                                 {codigoEscrit, CodigoFornecedor, NumeroNF, SerieNF}))
                throw Exception(QString("A nota do fornecedor %1 já foi lançada.").arg(CodigoFornecedor));
            // Values match the columns by position, so a new column needs its value at the same
            // place. The status snLancarEstoque leaves the invoice waiting for its stock entries.
            InsertRegistro(
                "NOTAENTRADA",
                "CODIGOESCRIT, CODIGONOTAENT, CODIGOPESSOAFIN, NUMERONOTA, ESPECIENOTA, SERIENOTA, DATAEMISSAONOTA, CHAVEACESSO, "
                "DATAENTRADANOTA, CODIGOCONTA, VALORFRETE, VALORSEGURO, VALOROUTRADESPESA, VALORDESCONTO, VALORTOTALNOTA, "
                "FORMAPGTONOTA, TIPOVCTOPARC, DIASVCTOPARC, QUANTIDADEPARC, PRIMEIROVCTOPARC, VALORFRETEPAGAR, ORIGEMDADO, STATUSNOTA",
                {codigoEscrit,
                 codigo,
                 CodigoFornecedor,
                 NumeroNF,
                 EspecieNF,
                 SerieNF,
                 DataEmissao,
                 ChaveAcesso,
                 DataEntrada,
                 CodigoOuNulo(CodigoConta),
                 ValorFrete,
                 ValorSeguro,
                 ValorOutraDespesa,
                 ValorDesconto,
                 ValorTotalNota,
                 FormaPagamento,
                 TipoVctoParc,
                 DiasVctoParc,
                 QuantidadeParc,
                 DataPrimerioVcto,
                 0,
                 OrigemImportacao,
                 snLancarEstoque});
        });
    });
}

void TnGerarNotaEntrada::GravaNotaEntradaDB()
{
    // Deletions that were asked for aren't made either in this case, and SemPagamento keeps what
    // it held.
    if (NotaEntradaGerar.empty())
        return;
    const auto progresso = CriarProgresso();
    TnTransacao transacao;
    TBlockCommand exclusoes, detalhes;
    SemPagamento.clear();
    // The lock holds each row until the transaction ends, so its status can't change between this
    // check and the deletion. Statements are only queued here: one finalised invoice stops
    // everything before the first row is deleted.
    for (const int64_t codigo : NotaEntradaExcluir) {
        // Goods hold their invoice. A service may have nothing but its accounting, which would stay.
        const auto nota =
            ExecutarSQL("select NUMERONOTA, STATUSNOTA from NOTAENTRADA where CODIGOESCRIT = ? and CODIGONOTAENT = ? with lock",
                        {codigoEscrit, codigo});
        if (!nota->IsEmpty() && nota->Fields(1).AsInteger() == snFinalizada)
            throw Exception(QString("Cancele o lançamento da nota %1 para substituí-la.").arg(nota->Fields(0).AsString()));
        // Instalments and items go before the header that they refer to.
        for (const char *tabela : {"NOTAENTRADAPARCELA", "NOTAENTRADAITEM", "NOTAENTRADA"})
            exclusoes.Add(QString("delete from %1 where CODIGOESCRIT = ? and CODIGONOTAENT = ?").arg(tabela), {codigoEscrit, codigo});
    }
    // This must run before the headers are inserted: a replacement with the same supplier, number
    // and series would otherwise meet the old invoice in GravarNotaEntradaDB and be refused as
    // already stored.
    Executar(exclusoes, "excluíndo notas, itens e parcelas...", *progresso);

    // Holds addresses of elements of NotaEntradaGerar, so that vector must not change until the
    // payment loop is over.
    std::vector<std::pair<int64_t, const TnNotaEntrada *>> aVista;
    for (const TnNotaEntrada &nota : NotaEntradaGerar) {
        const int64_t codigo = nota.GravarNotaEntradaDB(codigoEscrit);
        IncluirDetalhes(detalhes, codigoEscrit, codigo, nota);
        // The first instalment must fall due strictly after the start day. With a start on 1
        // March, one due on 1 March creates no transaction and one due on 2 March is paid. Without
        // a paying account or instalments there is nothing to pay either.
        if (nota.FormaPagamento == fpAVista && nota.CodigoContaCaixa > 0 && !nota.Parcelas.empty()
            && nota.Parcelas.front().DataVencimento > dataInicioFinanceiro)
            aVista.emplace_back(codigo, &nota);
    }
    Executar(detalhes, "inserindo novas notas, itens e parcelas", *progresso);
    // From here on the invoices stay, whatever happens to the payments, which need the instalments
    // that were just stored.
    transacao.Commit();

    progresso->ConfigurarProgressoTotal(0, int(aVista.size()));
    for (const auto &[codigo, nota] : aVista) {
        progresso->IncProgressoTotal(QString("Gerando transação de nota a vista %1").arg(nota->NumeroNF));
        if (const QString causa = PagarAVista(codigoEscrit, codigo, *nota); !causa.isEmpty())
            SemPagamento << causa;
    }
}

}
