/*
 * Books the amount of a settlement line against the receivable or payable that it pays, and takes
 * it back when the settlement is deleted. Both kinds of title share the code, with TnTabelas
 * turning placeholders in the SQL into the names of one side. Either way, Travar locks the title
 * and vets its situation, a write-off row is inserted or deleted, and AtualizarSaldoTitulo works
 * the balance out again from the rows that are left. The lock must come first: the next write-off
 * code and the balance both depend on rows that another station could otherwise be changing.
 */
#include "nFprBaixaTitulo.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nFprEntidadeTransacao;
using namespace nFprTipos;

namespace nFprBaixaTitulo {

namespace {

/// The tables of receivables and payables differ in a word and a syllable of their names.
struct TnTabelas {
    TTipoTitulo Tipo;
    const char *Palavra, *Silaba;
    int TamanhoHistorico;

    // With Receber, "FPRCONTA<TIPO>BAIXA" becomes FPRCONTARECEBERBAIXA and "CODIGO<T>BAIXA"
    // becomes CODIGORECBAIXA. The text comes by value, so the replacing works on a copy.
    QString operator()(QString texto) const { return texto.replace("<TIPO>", Palavra).replace("<T>", Silaba); }
    QString Chave() const { return (*this)("CODIGOESCRIT = :ESCRIT and CODIGO<TIPO>CAB = :CAB and CODIGO<TIPO> = :TITULO"); }
};
constexpr TnTabelas Receber{ttReceber, "RECEBER", "REC", 500}, Pagar{ttPagar, "PAGAR", "PAG", 100};

// Whatever isn't ttReceber gets the payables' tables, ttNenhum too, so the kind has to be settled
// before the call.
const TnTabelas &TabelasDe(TTipoTitulo tipo) { return tipo == ttReceber ? Receber : Pagar; }

// The key must hold office, document and title in that order, as the message picks them by
// position.
[[noreturn]] void Recusar(const VariantList &chave, const QString &motivo)
{
    throw Exception(QString("O título %1 do documento %2 %3.").arg(chave[2].AsString(), chave[1].AsString(), motivo));
}

/// No other station changes the title until the transaction ends.
TSituacaoDoc Travar(const TnTabelas &t, const VariantList &chave)
{
    // Writes the column's own value back just to lock the row; the count of rows tells whether the
    // title exists. The situation is read afterwards, so it can't change between the test and the
    // write-off.
    if (ExecutarSQLDireto(t("update FPRCONTA<TIPO> set SITUACAO<T> = SITUACAO<T> where ") + t.Chave(), chave) == 0)
        Recusar(chave, "não foi localizado");
    const auto situacao = TSituacaoDoc(PegarValorCampo(t("FPRCONTA<TIPO>"), t("SITUACAO<T>"), t.Chave(), chave).AsInteger());
    // Stops both the writing off and its undoing, since both come through here. A settled title
    // passes, because its write-off must remain undoable; BaixarTitulo tests for that case itself.
    if (situacao == sdNegociado || situacao == sdCancelado)
        Recusar(chave, "está " + TFprListDescricao::PegarSituacaoDoc(situacao).toLower());
    return situacao;
}

std::unique_ptr<TnClientDataSet> LerBaixas(const TnTabelas &t, int64_t codigoEscrit, int64_t codigoAcerto)
{
    return ExecutarSQL(
        t("select CODIGO<TIPO>CAB CAB, CODIGO<TIPO> TITULO, CODIGO<T>BAIXA BAIXA, CODIGOCAIXA, DATALANCAMENTOBAIXA, VALORBAIXA, "
          "VALORJUROBAIXA, VALORMULTABAIXA, VALORDESCBAIXA from FPRCONTA<TIPO>BAIXA "
          "where CODIGOESCRIT = :ESCRIT and CODIGOACERTO = :ACERTO"),
        {codigoEscrit, codigoAcerto});
}

}

void AtualizarSaldoTitulo(TTipoTitulo tipo, int64_t codigoEscrit, int64_t cabecalho, int64_t titulo)
{
    const TnTabelas &t = TabelasDe(tipo);
    const VariantList chave{codigoEscrit, cabecalho, titulo};
    // The count is needed beside the sum: a balance alone can't tell an untouched title from one
    // whose write-offs add up to 0.
    const Variant baixas = PegarValorCampo(t("FPRCONTA<TIPO>BAIXA"), "count(*), sum(VALORBAIXA)", t.Chave(), chave);
    const double valor = PegarValorCampo(t("FPRCONTA<TIPO>"), t("VALOR<T>"), t.Chave(), chave).AsFloat();
    // A title of 100 with write-offs of 60 keeps 40 and is sdParcial; another 40 makes it 0 and
    // sdQuitado. Write-offs of 120 give 0 too, not -20. Rounding comes before the comparison so
    // that floating-point residue doesn't hold a paid title at sdParcial. Interest, fine and
    // discount take no part.
    const double saldo = std::max(0.0, RoundValor(valor - baixas[1].AsFloat()));
    const TSituacaoDoc situacao = baixas[0].AsInteger() == 0 ? sdAberto : saldo > 0 ? sdParcial : sdQuitado;
    ExecutarSQLDireto(t("update FPRCONTA<TIPO> set SALDO<T> = :SALDO, SITUACAO<T> = :SITUACAO where ") + t.Chave(),
                      {saldo, situacao, codigoEscrit, cabecalho, titulo});
}

void BaixarTitulo(TConta &conta)
{
    TTitulo &titulo = conta.Titulo;
    if (Trim(titulo.CodigoTitulo).isEmpty())
        return;
    // A title that doesn't say its kind gets it from the line: a credit settles a receivable, any
    // other movement a payable.
    const TnTabelas &t = TabelasDe(titulo.TipoTitulo != ttNenhum          ? titulo.TipoTitulo
                                       : conta.TipoMovimento == ncCredito ? ttReceber
                                                                          : ttPagar);
    const int64_t cabecalho = Variant(titulo.CodigoCabecalho).AsInteger(), codigo = Variant(titulo.CodigoTitulo).AsInteger();
    const VariantList chave{conta.CodigoEscrit, cabecalho, codigo};
    if (Travar(t, chave) == sdQuitado && conta.ValorConta > 0)
        Recusar(chave, "já está quitado");

    // What was given for the title wins over what the line has, and 0 counts as not given.
    const auto ou = [](double doTitulo, double daConta) { return doTitulo != 0 ? doTitulo : daConta; };
    titulo.CodigoTransacao = conta.CodigoTransacao;
    // Numbered within the one title, which Travar has locked, so two stations can't draw the same
    // number for it.
    titulo.CodigoBaixa = PegarProximoCodigo(t("FPRCONTA<TIPO>BAIXA"), t("CODIGO<T>BAIXA"), t.Chave(), chave);
    InsertRegistro(
        t("FPRCONTA<TIPO>BAIXA"),
        t("CODIGOESCRIT, CODIGO<TIPO>CAB, CODIGO<TIPO>, CODIGO<T>BAIXA, CODIGOACERTO, CODIGOCAIXA, DATALANCAMENTOBAIXA, HISTORICOBAIXA, "
          "VALORBAIXA, VALORJUROBAIXA, VALORMULTABAIXA, VALORDESCBAIXA"),
        {conta.CodigoEscrit, cabecalho, codigo, titulo.CodigoBaixa, conta.CodigoTransacao, conta.CodigoCaixa,
         titulo.Pagamento ? titulo.Pagamento : conta.DataOperacao, conta.Observacao.left(t.TamanhoHistorico), conta.ValorConta,
         ou(titulo.Juro, conta.Juro), ou(titulo.Multa, conta.Multa), ou(titulo.Desconto, conta.Desconto)});
    // Must follow the insert, because the balance is summed from the table.
    AtualizarSaldoTitulo(t.Tipo, conta.CodigoEscrit, cabecalho, codigo);

    // The renegotiation that made a receivable can't be undone while a settlement has consumed it.
    const VariantList link{conta.CodigoEscrit, cabecalho, codigo, conta.CodigoTransacao};
    // Two lines of one settlement may write off the same receivable; the second then finds the
    // link and adds none.
    if (t.Tipo == ttReceber && !PegarTemRegistro("FPRACERTOCR", t.Chave() + " and CODIGOACERTO = :ACERTO", link))
        InsertRegistro("FPRACERTOCR", "CODIGOESCRIT, CODIGORECEBERCAB, CODIGORECEBER, CODIGOACERTO, OPERACAOACERTO",
                       {conta.CodigoEscrit, cabecalho, codigo, conta.CodigoTransacao, 1});
}

void CarregarTitulos(TTransacao &transacao)
{
    for (const TnTabelas &t : {Receber, Pagar}) {
        const auto baixas = LerBaixas(t, transacao.CodigoEscrit, transacao.CodigoTransacao);
        const TnClientDataSet &baixa = *baixas;
        for (TConta *conta : transacao.Contas())
            if (baixas->Locate("CODIGOCAIXA", conta->CodigoCaixa))
                conta->Titulo = {.CodigoEscrit = conta->CodigoEscrit,
                                 .CodigoTransacao = conta->CodigoTransacao,
                                 .CodigoTitulo = baixa["TITULO"].AsString(),
                                 .CodigoBaixa = baixa["BAIXA"].AsInteger(),
                                 .TipoTitulo = t.Tipo,
                                 .Pagamento = baixa["DATALANCAMENTOBAIXA"].AsDateTime(),
                                 .Valor = baixa["VALORBAIXA"].AsFloat(),
                                 .Juro = baixa["VALORJUROBAIXA"].AsFloat(),
                                 .Multa = baixa["VALORMULTABAIXA"].AsFloat(),
                                 .Desconto = baixa["VALORDESCBAIXA"].AsFloat(),
                                 .CodigoCabecalho = baixa["CAB"].AsString()};
    }
}

void EstornarTitulos(int64_t codigoEscrit, int64_t codigoAcerto)
{
    for (const TnTabelas &t : {Receber, Pagar})
        for (const auto baixas = LerBaixas(t, codigoEscrit, codigoAcerto); !baixas->Eof(); baixas->Next()) {
            const int64_t cabecalho = (*baixas)["CAB"].AsInteger(), titulo = (*baixas)["TITULO"].AsInteger();
            // Raises if the title has been negotiated or cancelled since, which stops the removal
            // of the whole settlement.
            Travar(t, {codigoEscrit, cabecalho, titulo});
            // The settlement's code narrows the delete, so write-offs of the same title by other
            // settlements stay and count in the new balance.
            LimpaRegistro(t("FPRCONTA<TIPO>BAIXA"), t.Chave() + " and CODIGOACERTO = :ACERTO",
                          {codigoEscrit, cabecalho, titulo, codigoAcerto});
            AtualizarSaldoTitulo(t.Tipo, codigoEscrit, cabecalho, titulo);
        }
}

}
