/*
 * Turns movements of the older module into saved settlements and ties their cash items to the
 * older records. Lines gather in an importer's pending lists; Importar moves them into its one
 * transacao, totals and saves them, and has GravarAssociacoes write the links through a gravador,
 * whose subclass supplies the insert and the key. Totals are signed, debit plus and credit minus.
 * Failures travel as exceptions, so a commit is reached only when the steps before it succeeded.
 */
#include "nFinIntegracaoFpr.h"
#include "nDateUtil.h"
#include "nFinSFuncoes_U.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilNFSe_U.h"
#include <QFile>

using namespace nFprEntidadeTransacao;
using namespace nFprTipos;

namespace nFinIntegracaoFpr {

using Util = TnFinIntegracaoFprUtil;

bool TnFinIntegracaoFprUtil::Logar = false;

TConta TnFinIntegracaoFprUtil::MontarConta(const TTransacao &transacao, int64_t codigoConta, double valor, int movimento, int64_t historico,
                                           const QString &observacao)
{
    TConta conta = MontarContaDefault();
    conta.CodigoEscrit = transacao.CodigoEscrit;
    conta.DataOperacao = transacao.DataTransacao;
    conta.TipoMovimento = movimento;
    conta.SetCodigoConta(codigoConta);
    conta.CodigoHistCtb = historico;
    conta.Observacao = observacao;
    SetValor(conta, valor);
    return conta;
}

// SomarComSinal reads ValorTotal while the report reads ValorConta, so the amounts are set
// together; changing one alone would make totals and lines disagree.
void TnFinIntegracaoFprUtil::SetValor(TConta &conta, double valor)
{
    conta.SetValorConta(valor);
    conta.ValorOriginal = conta.ValorTotal = valor;
}

double TnFinIntegracaoFprUtil::SomarComSinal(const TListaContas &contas)
{
    double soma = 0;
    for (const TConta &conta : contas)
        soma += conta.TipoMovimento == ncDebito ? conta.ValorTotal : -conta.ValorTotal;
    return soma;
}

void TnFinIntegracaoFprUtil::CalcularValorTotalTransacao(TTransacao &transacao)
{
    // Credits count as minus, so money received gives a negative origin: a credit of 100 and a
    // calculated debit of 3 make -97. The total doesn't follow later changes to the lines; call
    // this again after them.
    transacao.TotalOrigem = SomarComSinal(transacao.Origem) + SomarComSinal(transacao.OrigemCalc);
}

void TnFinIntegracaoFprUtil::Salvar(TTransacao &transacao)
{
    transacao.Salvar();
    if (!transacao.OperacaoSucesso)
        throw Exception(transacao.MensagemErro());
}

void TnFinIntegracaoFprUtil::Relatar(const QString &linha)
{
    // The line break goes before the text, and only when the file already has content, so none
    // trails the last line. The flush is checked too, as a write may only fill the buffer.
    QFile relatorio(nFinSFuncoes_U::ArquivoIntegracaoFinFpr());
    if (!relatorio.open(QIODevice::Append) || relatorio.write((relatorio.size() > 0 ? "\r\n" : "") + linha.toUtf8()) < 0
        || !relatorio.flush())
        throw Exception(QString("Não foi possível gravar o arquivo %1: %2").arg(relatorio.fileName(), relatorio.errorString()));
}

void TnFinIntegracaoFprUtil::LogarOrigensDestinosIguais(const TTransacao &transacao)
{
    if (!Logar)
        return;
    for (const TListaContas *contas : {&transacao.Origem, &transacao.OrigemCalc})
        for (const TConta &conta : *contas)
            if (std::ranges::count(transacao.Destino, conta.CodigoConta, &TConta::CodigoConta) > 0)
                Relatar(Format("Transação %d com mesma conta de origem/destino. Conta: %d Valor: %s - Revisar a transação pois poderá "
                               "gerar diferença nos saldos do razão e balancetes.",
                               {transacao.CodigoTransacao, conta.CodigoConta, FormatFloat("0.00", conta.ValorConta)}));
}

void TnFinIntegracaoFprUtil::DeletarTransacao(int64_t codigoEscrit, int64_t codigoTransacao)
{
    if (codigoTransacao == 0)
        return;
    TTransacao transacao;
    transacao.CodigoEscrit = codigoEscrit;
    transacao.CodigoTransacao = codigoTransacao;
    transacao.Deletar();
    if (!transacao.OperacaoSucesso)
        throw Exception(transacao.MensagemErro());
}

void TnFinIntegracaoFprUtil::DeletarTransacoesNF(const std::vector<nUtilNFSe_U::TnNFSe> &notas)
{
    for (const auto &nota : notas)
        DeletarTransacao(nota.CodigoEscrit, nota.CodigoTransacao);
}

// ---- links

void TnFinGravadorAssociacoesAcerto::Gravar()
{
    try {
        // Declared inside the try, so this transaction has ended before the handler deletes the
        // settlement.
        TnTransacao links;
        const auto [primeiro, segundo] = Chave();
        // The settlement must be saved by now, as its number and those of its cash items go into
        // the rows. The values follow the column order of MontarSql, with the Chave pair last.
        for (const TConta *conta : Transacao->Contas())
            ExecutarSQLDireto(MontarSql(), {CODIGOESCRIT, Transacao->CodigoTransacao, conta->CodigoCaixa, primeiro, segundo});
        links.Commit();
    } catch (const std::exception &) {
        Transacao->Deletar();
        throw;
    }
}

void TnFinGravadorAssociacoesAcerto::SalvarEGravar(TTransacao &transacao)
{
    Transacao = &transacao;
    CODIGOESCRIT = transacao.CodigoEscrit;
    TnTransacao tudo;
    Util::Salvar(transacao);
    Gravar();
    tudo.Commit();
}

QString TnFinGravadorAssociacoesAcertoCR::MontarSql() const
{
    return "insert into FPRACERTOCXFINCR (CODIGOESCRIT, CODIGOACERTO, CODIGOCAIXA, NUMERODCTOCR, SEQCR) "
           "values (:pCODIGOESCRIT, :pCODIGOACERTO, :pCODIGOCAIXA, :pNUMERODCTOCR, :pSEQCR)";
}

QString TnFinGravadorAssociacoesAcertoNF::MontarSql() const
{
    return "insert into FPRACERTOCXFINSERVICONOTA (CODIGOESCRIT, CODIGOACERTO, CODIGOCAIXA, SERIENS, NUMERONS) "
           "values (:pCODIGOESCRIT, :pCODIGOACERTO, :pCODIGOCAIXA, :pSERIENS, :pNUMERONS)";
}

// ---- importers

void TnFinImportacaoFpr::CriarTransacao()
{
    transacao.Clear();
    transacao.CodigoEscrit = CODIGOESCRIT;
    transacao.DataTransacao = DataTransacao;
    transacao.TipoAcerto = Tipo;
    transacao.FinalidadeAcerto = Finalidade;
}

// With despesaReceita -1, 50 becomes a debit of 50 and -50 a credit of 50; with 1 the two are
// swapped. The line itself holds the absolute amount.
TConta TnFinImportacaoFpr::MontarConta(int64_t despesaReceita, int64_t codigoConta, double valor, const QString &obs) const
{
    // An amount below 0 is one of the other side.
    TConta conta =
        Util::MontarConta(transacao, codigoConta, std::abs(valor), (despesaReceita == -1) == (valor >= 0) ? ncDebito : ncCredito, 0, obs);
    // Lines are added before Importar calls CriarTransacao, so transacao may still hold the office
    // and day of the previous movement. Both come from the members instead, which must therefore
    // be set before the first line is added.
    conta.CodigoEscrit = CODIGOESCRIT;
    conta.DataOperacao = DataTransacao;
    return conta;
}

void TnFinImportacaoFprCaixa::AddContaOrigem(int64_t despesaReceita, int64_t codigoConta, double valor, const QString &obs, bool ehCalc)
{
    if (valor != 0)
        (ehCalc ? contasOrigemCalc : contasOrigem).push_back(MontarConta(despesaReceita, codigoConta, valor, obs));
}

void TnFinImportacaoFprCaixa::AddContaDestino(int64_t despesaReceita, int64_t codigoConta, double valor, const QString &obs)
{
    if (valor != 0)
        contasDestino.push_back(MontarConta(despesaReceita, codigoConta, valor, obs));
}

void TnFinImportacaoFprCaixa::Importar()
{
    CriarTransacao();
    // Reset first, so that after a failure or a skipped movement CodigoTransacao answers 0 and not
    // the previous number.
    codigoTransacao = 0;
    // The pending lists are emptied even if saving fails later, so the next movement doesn't
    // inherit these lines.
    transacao.Origem = std::exchange(contasOrigem, {});
    transacao.OrigemCalc = std::exchange(contasOrigemCalc, {});
    transacao.Destino = std::exchange(contasDestino, {});
    Util::CalcularValorTotalTransacao(transacao);

    TnTransacao tudo;
    Util::Salvar(transacao);
    try {
        GravarAssociacoes();
    } catch (const std::exception &erro) {
        // A foreign key error is taken to mean that the older record is missing. Returning from
        // here skips the commit, so neither settlement nor links remain. The report shows the
        // total without its sign, because receipts make it negative.
        if (ErroBanco(erro) != EDatabaseError::ChaveEstrangeira)
            throw;
        return Util::Relatar(QString("Movimento de %1 da empresa %2, no valor de %3, não foi convertido: falta %4.")
                                 .arg(FormatDateTime("dd/mm/yyyy", DataTransacao), QString::number(CODIGOESCRIT),
                                      FormatFloat("0.00", std::abs(transacao.TotalOrigem)), Documento()));
    }
    Util::LogarOrigensDestinosIguais(transacao);
    tudo.Commit();
    codigoTransacao = transacao.CodigoTransacao;
}

void TnFinImportacaoFprCaixaRecebimento::GravarAssociacoes()
{
    // Importar has already saved the settlement inside its own transaction, so this calls Gravar,
    // not SalvarEGravar, and must set Transacao and the office itself.
    TnFinGravadorAssociacoesAcertoCR gravador;
    gravador.Transacao = &transacao;
    gravador.CODIGOESCRIT = CODIGOESCRIT;
    gravador.NumeroDcto = NumeroDcto;
    gravador.Seq = Seq;
    gravador.Gravar();
}

void TnFinImportacaoFprNF::GravarAssociacoes()
{
    TnFinGravadorAssociacoesAcertoNF gravador;
    gravador.Transacao = &transacao;
    gravador.CODIGOESCRIT = CODIGOESCRIT;
    gravador.SERIENS = SERIENS;
    gravador.NUMERONS = NUMERONS;
    gravador.Gravar();
}

}
