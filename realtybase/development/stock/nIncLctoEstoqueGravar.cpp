/*
 * Writes the stock entries of a goods invoice to the database and takes them out again. The stock
 * rows go through TnGravacao, which is built once a transaction is open because its constructor
 * locks the invoice row. Recording goes from an entry to its movement and then to the phase and
 * structure shares, which carry the movement's number. Cancelling loads the movements before it
 * deletes anything, since the deletions remove the links by which they are found. TipoEditarRateio
 * and CancelarParcela, kept in the list, decide how much is removed or rewritten.
 */
#include "nCodigoOuNulo.h"
#include "nFprDMFprLctoCtb_U.h"
#include "nIncEntidadeLctoEstoque.h"
#include "nJanelaTexto.h"
#include "nTransacao.h"
#include "nUtilDB.h"

using namespace nIncTipos;
using nFprDMFprLctoCtb_U::TnFprDMFprLctoCtb;

namespace nIncEntidadeLctoEstoque {

namespace {

// The values in nota follow the order of these two parameters, office and then invoice.
const QString DaNota = "CODIGOESCRIT = :ESCRIT and CODIGONOTAENT = :NOTA";
const QString DoMovimento = "CODIGOESCRIT = :ESCRIT and CODIGOESTOQUE = :ESTOQUE and CODIGOMVTOESTOQUE = :MOVIMENTO";

/// The rows of one invoice. No other station records, cancels or moves its goods until the caller's transaction ends.
class TnGravacao {
public:
    // The transaction must already be open, as the row lock lasts no longer than it does. lista is
    // kept by reference and must outlive this object.
    TnGravacao(const TnIncListaLctoEstoque &lista, size_t passos)
        : lista(lista), escritorio(lista.CodigoEscrit), nota{lista.CodigoEscrit, lista.CodigoNotaEnt}
    {
        // The status read here isn't used: the query is run for its lock, which keeps a second
        // station from getting past this point for the same invoice.
        ExecutarSQL("select STATUSNOTA from NOTAENTRADA where " + DaNota + " with lock", nota);
        progresso->ConfigurarProgressoTotal(0, int(passos));
    }

    void Passo(const QString &texto) { progresso->IncProgressoTotal(texto); }
    bool Tem(const char *tabela) const { return PegarTemRegistro(tabela, DaNota, nota); }

    // Entries that don't come from an invoice leave NOTAENTRADA alone, so callers needn't ask
    // first.
    void Status(TnStatusNota status) const
    {
        if (lista.EhEntradaNota)
            UpDateValorCampo("NOTAENTRADA", "STATUSNOTA", status, DaNota, nota);
    }

    // The entry is changed: Movimento stores the new movement number in it, and Fases and
    // Estrutura write that number into their rows, so the movement has to come first. An entry
    // that isn't material makes no movement here, and Fases then skips it.
    void Lancamento(TnIncLancamentoEstoque &l)
    {
        Passo("Atualizando dados dos itens da nota de entrada...");
        if (lista.EhEntradaNota)
            ValoresDosItens(l, l.ValorCustoOperacional(), l.CodigoNotaEntItem);
        const QString texto = QString("Gravando lançamento no estoque %1...").arg(l.CodigoEstoque);
        Passo(texto);
        if (l.TipoInsumo == suMaterial)
            Movimento(l);
        // Phase shares too are written only for an entry shared over the structure, which matches
        // GerarLancamentos, where they are made only for such entries.
        if (!l.TemRateioEstrutura())
            return Passo(texto);
        Passo(texto + " Rateio fases da obra...");
        Fases(l);
        Passo(texto + " Rateio estrutura...");
        Estrutura(l);
    }

    /// Item 0 means all.
    void ValoresDosItens(const TnValoresNota &v, double custo, int64_t item) const
    {
        // The values follow the order in which the parameter names first appear. :ITEM appears
        // twice but is given once, at the end.
        ExecutarSQLDireto("update NOTAENTRADAITEM set VALORFRETENOTA = :FRETE, VALORFRETEPAGARNOTA = :APAGAR, VALORSEGURONOTA = :SEGURO, "
                          "VALOROUTRADESPESANOTA = :OUTRAS, VALORDESCONTONOTA = :DESCONTO, VALORCUSTOOPERACIONAL = :CUSTO where "
                              + DaNota + " and (CODIGONOTAENTITEM = :ITEM or :ITEM = 0)",
                          {v.ValorFreteNota, v.ValorFretePagarNota, v.ValorSeguroNota, v.ValorOutraDespesaNota, v.ValorDescontoNota, custo,
                           escritorio, lista.CodigoNotaEnt, item});
    }

    void Fases(const TnIncLancamentoEstoque &l) const
    {
        // A phase row refers to a stock movement, so there is nothing to attach it to without a
        // number. When only the phases are rewritten no movement is made, and the entry must
        // arrive with CodigoMvtoEstoque already filled.
        if (l.TipoInsumo != suMaterial || l.CodigoMvtoEstoque < 1)
            return;
        for (const TnIncCfgRateioObraFase &cfg : l.CfgRateioObraFase)
            for (const TnIncLancamentoRateioObraFase &parte : cfg.ListaRateioObraFase)
                IncluirComProximoCodigo(
                    "OBRAFASERATEIO", "CODIGORATEIOOBRAFASE", "CODIGOESCRIT = :ESCRIT", {escritorio}, [&](int64_t codigo) {
                        // Both the part and the whole are stored: the phase that receives the
                        // share with its quantity, and the phase and quantity of the entry it was
                        // split from.
                        InsertRegistro(
                            "OBRAFASERATEIO",
                            "CODIGOESCRIT, CODIGORATEIOOBRAFASE, CODIGOOBRA, CODIGOFASE, DATARATEIO, QUANTIDADERATEIO, VALORRATEIO, "
                            "CODIGOFASELCTO, QUANTIDADELCTO, CODIGOESTOQUE, CODIGOMVTOESTOQUE, TIPOMVTOESTOQUE",
                            {escritorio, codigo, cfg.FaseLcto.CodigoObra, parte.CodigoFase, lista.DataLcto, parte.Quantidade, parte.Valor,
                             cfg.FaseLcto.CodigoFase, cfg.QuantidadeLcto, l.CodigoEstoque, l.CodigoMvtoEstoque, l.TipoMvtoEstoque});
                    });
    }

    // The links fall with their shares and movements.
    void ExcluirEstrutura() const
    {
        // Read before anything is deleted, because the links disappear along with the shares. With
        // distinct, a share linked more than once is deleted only once.
        const auto links =
            ExecutarSQL("select distinct CODIGOEMPREEND, CODIGOESTRUTURA, CODIGORATEIO from NOTAENTRADAITEMRATEIO where " + DaNota, nota);
        for (TnClientDataSet &l = *links; !l.Eof(); l.Next())
            LimpaRegistro("RATEIO", "CODIGOESCRIT = ? and CODIGOEMPREEND = ? and CODIGOESTRUTURA = ? and CODIGORATEIO = ?",
                          {escritorio, l.Fields(0).AsVariant(), l.Fields(1).AsVariant(), l.Fields(2).AsVariant()});
    }
    /// Also what was done with the goods since, or only their entries.
    std::unique_ptr<TnClientDataSet> Movimentos(bool soEntradas = false) const
    {
        // A movement is found through its link to the invoice, so this gives nothing once the
        // links are gone. For entries only, both bounds are meEntrada. The date order matters to
        // Cancelar, which takes the date of the first row as the earliest.
        return ExecutarSQL("select M.* from NOTAENTRADAITEMMVTOESTOQUE L join ESTOQUEMOVIMENTO M on M.CODIGOESCRIT = L.CODIGOESCRIT "
                           "and M.CODIGOESTOQUE = L.CODIGOESTOQUE and M.CODIGOMVTOESTOQUE = L.CODIGOMVTOESTOQUE "
                           "where L.CODIGOESCRIT = :ESCRIT and L.CODIGONOTAENT = :NOTA and M.TIPOMVTOESTOQUE between :DE and :ATE "
                           "order by M.DATAMVTOESTOQUE",
                           {nota[0], nota[1], soEntradas ? meEntrada : meEntradaEstornoUso, soEntradas ? meEntrada : meBaixaPerda});
    }
    // Works on whichever table has the three key columns, so one dataset serves first for the
    // phase shares and then for the movements themselves.
    void Excluir(const char *tabela, TnClientDataSet &movimentos) const
    {
        movimentos.ForEach([&] {
            LimpaRegistro(tabela, DoMovimento,
                          {escritorio, movimentos["CODIGOESTOQUE"].AsVariant(), movimentos["CODIGOMVTOESTOQUE"].AsVariant()});
        });
    }
    void ExcluirParcelas() const { LimpaRegistro("NOTAENTRADAPARCELA", DaNota, nota); }

private:
    void Movimento(TnIncLancamentoEstoque &l) const
    {
        // Taken before the insert, so the new row can't influence the average stored in it.
        const double media = l.ValorCustoMedio();
        // Numbers run separately in each stock, so a movement is identified only by office, stock
        // and number together, as in DoMovimento.
        l.CodigoMvtoEstoque = IncluirComProximoCodigo(
            "ESTOQUEMOVIMENTO", "CODIGOMVTOESTOQUE", "CODIGOESCRIT = :ESCRIT and CODIGOESTOQUE = :ESTOQUE", {escritorio, l.CodigoEstoque},
            [&](int64_t codigo) {
                InsertRegistro("ESTOQUEMOVIMENTO",
                               "CODIGOESCRIT, CODIGOESTOQUE, CODIGOMVTOESTOQUE, DATAMVTOESTOQUE, CODIGOINSUMO, QUANTIDADEMVTO, "
                               "VALORCUSTOOPERACIONALUNIT, VALORCUSTOMEDIOUNIT, TIPOMVTOESTOQUE",
                               {escritorio, l.CodigoEstoque, codigo, lista.DataLcto, l.CodigoInsumo, l.Quantidade, l.ValorCustoOpeUnit(),
                                media, l.TipoMvtoEstoque});
            });
        // Without this link Movimentos wouldn't find the movement, so neither cancelling nor the
        // check against recording twice would see it.
        InsertRegistro("NOTAENTRADAITEMMVTOESTOQUE", "CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTITEM, CODIGOESTOQUE, CODIGOMVTOESTOQUE",
                       {escritorio, lista.CodigoNotaEnt, l.CodigoNotaEntItem, l.CodigoEstoque, l.CodigoMvtoEstoque});
    }

    void Estrutura(const TnIncLancamentoEstoque &l) const
    {
        for (const TnIncLancamentoRateio &parte : l.ListaRateio) {
            const auto incluir = [&](int64_t codigo) {
                // CODIGOESTRUTURA is the place that receives the share, CODIGOESTRUTURALCTO the
                // one chosen in the entry. They differ when a whole block was chosen and its units
                // share the cost.
                InsertRegistro(
                    "RATEIO",
                    "CODIGOESCRIT, CODIGOEMPREEND, CODIGOESTRUTURA, CODIGORATEIO, DATARATEIO, QUANTIDADERATEIO, VALORRATEIO, "
                    "CODIGOESTRUTURALCTO, CODIGOMVTOESTOQUE, CODIGOESTOQUE, TIPOMVTOESTOQUE, VALORCUSTOOPERACIONALUNIT, CODIGOINSUMO",
                    {escritorio, l.CodigoEmpreend, parte.CodigoEstrutura, codigo, lista.DataLcto, parte.Quantidade, parte.Valor,
                     l.EstruturaLcto.Codigo, CodigoOuNulo(l.CodigoMvtoEstoque), l.CodigoEstoque, l.TipoMvtoEstoque, l.ValorCustoOpeUnit(),
                     l.CodigoInsumo});
            };
            // Shares are numbered within office, development and place, so the link below needs
            // all of these besides the number.
            const int64_t codigo = IncluirComProximoCodigo(
                "RATEIO", "CODIGORATEIO", "CODIGOESCRIT = :ESCRIT and CODIGOEMPREEND = :EMPREEND and CODIGOESTRUTURA = :ESTRUTURA",
                {escritorio, l.CodigoEmpreend, parte.CodigoEstrutura}, incluir);
            InsertRegistro("NOTAENTRADAITEMRATEIO",
                           "CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTITEM, CODIGOEMPREEND, CODIGOESTRUTURA, CODIGORATEIO",
                           {escritorio, lista.CodigoNotaEnt, l.CodigoNotaEntItem, l.CodigoEmpreend, parte.CodigoEstrutura, codigo});
        }
    }

    const TnIncListaLctoEstoque &lista;
    const int64_t escritorio;
    const VariantList nota;
    const std::unique_ptr<TnFraProgresso> progresso = CriarProgresso();
};

// Gives a new data module set up for this one invoice. Both generating and clearing the accounting
// start from these parameters.
TnDMPtr<TnFprDMFprLctoCtb> Contabilidade(const TnIncListaLctoEstoque &lista)
{
    auto ctb = ExigirDMNovo<TnFprDMFprLctoCtb>("TnFprDMFPRLCTOCTB");
    ctb->SetEscolha("CODIGOESCRIT", lista.CodigoEscrit);
    ctb->GeraContabilizacao = nFprTipos::gcNotaEntrada;
    ctb->ExibirExcessao = false;
    ctb->Params.Param("pCodigoEscrit") = lista.CodigoEscrit;
    ctb->Params.Param("pCodigoCabecalho") = lista.CodigoNotaEnt;
    ctb->Params.Param("pDataEmissao") = lista.DataLcto;
    return ctb;
}

// GravarLancamentos calls this after its commit, so messages from the accounting are shown without
// undoing the entries.
void Contabilizar(const TnIncListaLctoEstoque &lista)
{
    const auto ctb = Contabilidade(lista);
    ctb->GerarContabilizacao();
    TnListaMensagem mensagens;
    ctb->ExibirMensagemTreeView(mensagens);
    if (!mensagens.IsEmpty())
        MostrarTexto({"Integração Contábil", mensagens.Texto().trimmed(), {800, 200}});
}

// Does nothing for an invoice without accounting rows. The rows are loaded before the clearing,
// which takes no arguments and works with what the module holds.
void Descontabilizar(const TnIncListaLctoEstoque &lista)
{
    if (!PegarTemRegistro("NOTAENTRADACTB", DaNota, {lista.CodigoEscrit, lista.CodigoNotaEnt}))
        return;
    const auto ctb = Contabilidade(lista);
    ctb->CarregarContabilizacao();
    TnTransacao transacao;
    ctb->LimparIntegracaoContabil();
    transacao.Commit();
}

void AtualizarCadastros()
{
    for (const char *classe : {"TnIncDMNotaEntrada", "TnIncDMNotaEntradaParcela"})
        AtualizarDM(classe);
}

}

// atSomenteObraFase rewrites the phase shares alone. atTotal takes the old entries out and writes
// the new ones within the transaction opened here. The other modes only write.
void TnIncListaLctoEstoque::GravarLancamentos()
{
    if (TipoEditarRateio == atSomenteObraFase) // movements and structure shares stay: written again, they would count twice
        return GravarLancamentosRateioObraFase();
    {
        TnTransacao transacao;
        if (TipoEditarRateio == atTotal) {
            // Compares all linked movements with the entries among them: three entries and one
            // later write-off give 4 against 3 and are refused, while 3 against 3 passes. Going on
            // would delete that write-off too, as Cancelar removes whatever Movimentos finds.
            const TnGravacao antes(*this, 1);
            if (antes.Movimentos()->RecordCount() > antes.Movimentos(true)->RecordCount())
                throw Exception("Os itens da nota já foram baixados ou transferidos: estorne isso antes de alterar o lançamento.");
            // Makes Cancelar keep the instalments and the values of the items. The status it sets
            // is replaced by snFinalizada further down.
            CancelarParcela = false;
            Cancelar();
        }
        TnGravacao gravacao(*this, ListaEstoque.size() * 5);
        // Asked with the lock held and after Cancelar has removed the old links, so a total edit
        // passes and a second recording is refused. Both tables are looked at because an entry
        // that isn't material may have structure shares but no movement.
        if (EhEntradaNota && (gravacao.Tem("NOTAENTRADAITEMMVTOESTOQUE") || gravacao.Tem("NOTAENTRADAITEMRATEIO")))
            throw Exception("A nota de entrada já foi lançada no estoque.");
        gravacao.Status(snFinalizada);
        for (TnIncLancamentoEstoque &lancamento : ListaEstoque)
            gravacao.Lancamento(lancamento);
        transacao.Commit();
    }
    if (!EhEntradaNota)
        return;
    // By now the transaction opened above has ended, so its lock isn't held while Contabilizar
    // shows a window to the user.
    AtualizarCadastros();
    AtualizarCustoMedioLctoPosterior();
    Contabilizar(*this);
}

void TnIncListaLctoEstoque::GravarLancamentosRateioObraFase()
{
    TnTransacao transacao;
    TnGravacao gravacao(*this, ListaEstoque.size());
    if (TipoEditarRateio != atNenhuma) {
        CancelarParcela = false;
        // The old shares must go first, or the new ones would be added to them. Only those of the
        // entry movements are replaced; shares of later reversals or write-offs stay.
        gravacao.Excluir("OBRAFASERATEIO", *gravacao.Movimentos(true));
    }
    for (const TnIncLancamentoEstoque &lancamento : ListaEstoque) {
        gravacao.Passo(" Rateio fases da obra...");
        gravacao.Fases(lancamento);
    }
    transacao.Commit();
}

void TnIncListaLctoEstoque::CancelarLancamentos()
{
    Cancelar();
    AtualizarCadastros();
}

// TipoEditarRateio decides whether movements and structure shares go or only the phase shares;
// CancelarParcela decides separately about the instalments and item values. GravarLancamentos
// calls this with a transaction already open, so TnTransacao has to allow nesting.
void TnIncListaLctoEstoque::Cancelar()
{
    const bool tudo = TipoEditarRateio != atSomenteObraFase;
    TnTransacao transacao;
    TnGravacao gravacao(*this, 5);
    // Asked before the first deletion, so that instalments aren't removed while payments still
    // refer to them.
    if (CancelarParcela && gravacao.Tem("NOTAENTRADAPARCELABAIXA"))
        throw Exception("Cancele os pagamentos da nota de entrada para prosseguir.");
    gravacao.Passo("Eliminando lançamentos de rateio estrutura...");
    if (tudo)
        gravacao.ExcluirEstrutura();
    gravacao.Passo("Eliminando lançamentos de estoque...");
    // Loaded once, while the links still exist, and used for both deletions and for the averages
    // below. The phase shares go before the movements they refer to.
    const auto movimentos = gravacao.Movimentos();
    gravacao.Excluir("OBRAFASERATEIO", *movimentos);
    if (tudo)
        gravacao.Excluir("ESTOQUEMOVIMENTO", *movimentos);
    if (CancelarParcela) {
        gravacao.Passo("Eliminando parcelas...");
        gravacao.ExcluirParcelas();
        gravacao.Passo("Atualizando itens da nota de entrada...");
        // Item 0 reaches all items of the invoice, which get default values and a cost of 0.
        gravacao.ValoresDosItens({}, 0, 0);
    }
    gravacao.Passo("Atualizando status da nota de entrada...");
    gravacao.Status(CancelarParcela ? snPendente : snLancarEstoque);
    transacao.Commit();
    if (!tudo || !EhEntradaNota)
        return;

    // The averages to mend are those of what was removed, whichever entries the list has now.
    const TDateTime desde = (*movimentos)["DATAMVTOESTOQUE"].AsDateTime();
    // The rows are gone from the table by now but are still read from the dataset. This relies on
    // ForEach leaving it at its first row, which by the query's order has the earliest date.
    TnLancamentos removidos;
    for (TnClientDataSet &m = *movimentos; !m.Eof(); m.Next())
        removidos.push_back(
            {.CodigoEstoque = m["CODIGOESTOQUE"].AsInteger(), .CodigoInsumo = m["CODIGOINSUMO"].AsInteger(), .TipoInsumo = suMaterial});
    AtualizarMedias(removidos, desde);
    Descontabilizar(*this);
}

}
