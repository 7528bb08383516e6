/*
 * Posts entry invoices to stock, cancels such postings, moves positions by write-off, transfer or
 * reversal, and lists positions and movements. Posting and moving take the same path: Propor fills
 * the grid, the user edits it, and Gravar reads the database again and refuses if it differs from
 * what was shown. Entries are gathered in the one shared list that NovaLista resets, so its
 * contents last only until the next call. Situar and Aplicar give an entry its place and phase,
 * then GerarLancamentos must run before GravarLancamentos.
 */
#include "nCodigoOuNulo.h"
#include "nDPRevisao_U.h"
#include "nIncDPGrade_U.h"
#include "nIncEntidadeEstoqueMovimentar.h"
#include "nIncEntidadeLctoEstoque.h"
#include "nIncEntidadeMovimento.h"
#include "nLinkCampo.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nIncEntidadeEstoqueMovimentar;
using namespace nIncEntidadeLctoEstoque;
using namespace nIncTipos;
using nDPRevisao_U::TnDPRevisao;

namespace nIncDPEstoque_U {

namespace {

const QString DaNota = "CODIGOESCRIT = :ESCRIT and CODIGONOTAENT = :NOTA";
// The placeholder takes the table whose rows are wanted, ESTOQUEMOVIMENTO or OBRAFASERATEIO. Both
// are reached from the invoice's item over the same office, stock and movement.
const QString Movimentos = "NOTAENTRADAITEMMVTOESTOQUE L join %1 M on M.CODIGOESCRIT = L.CODIGOESCRIT "
                           "and M.CODIGOESTOQUE = L.CODIGOESTOQUE and M.CODIGOMVTOESTOQUE = L.CODIGOMVTOESTOQUE ";

/// What was written off for a phase and hasn't been taken back, with the shares of the phases below it.
struct TnAplicada {
    // Fase is the phase that was named at the write-off, while the parts carry the phases that got
    // the quantity.
    int64_t Obra = 0, Fase = 0;
    std::vector<TnIncLancamentoRateioObraFase> Partes;

    // Rounding to four decimals removes the residue of adding and subtracting doubles, so a phase
    // that was wholly reversed gives 0 and can be dropped.
    double Quantidade() const
    {
        double soma = 0;
        for (const auto &parte : Partes)
            soma += parte.Quantidade;
        return RoundValor(soma, 4);
    }
};

/// The shared list, with nothing left of its last user.
TnIncListaLctoEstoque &NovaLista(int64_t escritorio, int64_t nota, TDateTime data)
{
    // One instance serves all processes. A reference kept from an earlier call sees its entries
    // vanish here.
    TnIncListaLctoEstoque &lista = TnIncListaLctoEstoque::GetInstance();
    lista.Clear();
    // Assigns only the base part that holds the invoice's freight, insurance, expenses and
    // discount, so the amounts of the previous invoice don't get into this one.
    static_cast<TnValoresNota &>(lista) = {};
    lista.CodigoEscrit = escritorio;
    lista.CodigoNotaEnt = nota;
    lista.DataLcto = data;
    lista.ValorTotalItens = 0;
    // Starts as for the entry of an invoice; Mover and the cancelling process change the flag that
    // doesn't suit them.
    lista.CancelarParcela = lista.EhEntradaNota = true;
    lista.TipoEditarRateio = atNenhuma;
    return lista;
}

std::unique_ptr<TnClientDataSet> LerNota(int64_t escritorio, int64_t nota)
{
    return ExecutarSQL("select * from NOTAENTRADA where " + DaNota, {escritorio, nota});
}

std::unique_ptr<TnClientDataSet> LerItens(int64_t escritorio, int64_t nota)
{
    // POSTERIORES counts the movements of each item with a type above 0, which are those that take
    // goods out. The entry itself has type 0 and reversals are negative, so neither is counted.
    return ExecutarSQL(R"(
        select I.*, S.DESCRINSUMO, S.TIPOINSUMO, S.CLASSIFINSUMO,
            (select count(*) from NOTAENTRADAITEMMVTOESTOQUE L join ESTOQUEMOVIMENTO M on M.CODIGOESCRIT = L.CODIGOESCRIT
                 and M.CODIGOESTOQUE = L.CODIGOESTOQUE and M.CODIGOMVTOESTOQUE = L.CODIGOMVTOESTOQUE
             where L.CODIGOESCRIT = I.CODIGOESCRIT and L.CODIGONOTAENT = I.CODIGONOTAENT and L.CODIGONOTAENTITEM = I.CODIGONOTAENTITEM
                 and M.TIPOMVTOESTOQUE > 0) POSTERIORES
        from NOTAENTRADAITEM I join INSUMO S on S.CODIGOINSUMO = I.CODIGOINSUMO
        where I.CODIGOESCRIT = :ESCRIT and I.CODIGONOTAENT = :NOTA order by I.CODIGONOTAENTITEM)",
                       {escritorio, nota});
}

Variant EmpreendimentoDo(int64_t escritorio, int64_t estoque)
{
    return PegarValorCampo("ESTOQUE", "CODIGOEMPREEND", "CODIGOESCRIT = :ESCRIT and CODIGOESTOQUE = :ESTOQUE", {escritorio, estoque});
}

/// In the stock's development. Structure 0 is all of it, and none where it has no cost structure.
void Situar(TnIncLancamentoEstoque &l, int64_t estoque, int64_t estrutura)
{
    // CodigoEscrit must be set before this is called, since the queries use it. The stock gives
    // the development, and only then can the structure be looked up in it.
    l.CodigoEstoque = estoque;
    l.CodigoEmpreend = EmpreendimentoDo(l.CodigoEscrit, estoque).AsInteger();
    // "and" binds tighter than "or" in the condition: a given code must match exactly, while 0
    // picks the structure classified '1'. Where the development has none, the code stays 0.
    l.EstruturaLcto.Codigo =
        PegarValorCampo(
            "EMPREENDIMENTOESTRUTURA", "CODIGOESTRUTURA",
            "CODIGOESCRIT = :ESCRIT and CODIGOEMPREEND = :EMPREEND and (CODIGOESTRUTURA = :ESTRUTURA or :ESTRUTURA = 0 and CLASSIFESTRUTURA = '1')",
            {l.CodigoEscrit, l.CodigoEmpreend, estrutura})
            .AsInteger();
    // Only a structure that was asked for has to exist. With 0, an entry without a cost structure
    // is allowed.
    if (estrutura > 0 && !l.TemRateioEstrutura())
        throw Exception(QString("A estrutura %1 não é do empreendimento do estoque %2.").arg(estrutura).arg(estoque));
}

/// To the phase that the row names, if any.
void Aplicar(TnIncLancamentoEstoque &l, const TnClientDataSet &linha, double quantidade)
{
    const int64_t obra = linha["CODIGOOBRA"].AsInteger(), fase = linha["CODIGOFASE"].AsInteger();
    // A row without a phase is valid and leaves the entry's list of phases empty, which Mover
    // tests before it uses the first one.
    if (fase == 0)
        return;
    // Relies on the type of the input, the structure and the development being filled in already,
    // so Situar has to run first.
    if (l.TipoInsumo != suMaterial || !l.TemRateioEstrutura())
        throw Exception(
            QString("Item %1: só materiais que foram lançados com a estrutura de custos do empreendimento já feita são aplicados "
                    "a uma fase.")
                .arg(l.CodigoNotaEntItem));
    // The join to the work makes sure that the phase belongs to the stock's development, and the
    // same query brings the type and classification that the entry needs.
    const Variant achada =
        PegarValorCampo("OBRAFASE F join OBRA O on O.CODIGOESCRIT = F.CODIGOESCRIT and O.CODIGOOBRA = F.CODIGOOBRA",
                        "F.TIPO, F.CLASSIFICACAO", "F.CODIGOESCRIT = ? and F.CODIGOOBRA = ? and F.CODIGOFASE = ? and O.CODIGOEMPREEND = ?",
                        {l.CodigoEscrit, obra, fase, l.CodigoEmpreend});
    if (achada.IsNull())
        throw Exception(
            QString("Item %1: a obra %2 com a fase %3 não é do empreendimento do estoque.").arg(l.CodigoNotaEntItem).arg(obra).arg(fase));
    // The quantity may be negative: Mover passes it so for a reversal, to take it back from the
    // phase.
    l.CfgRateioObraFase.push_back({{obra, fase, int(achada[0].AsInteger()), achada[1].AsString()}, quantidade});
}

std::vector<TnIncPosicaoEstoque> LerPosicoes(const TnpqPowerParam &params, bool estorno)
{
    TnIncDadosEstoqueMovimentar dados(params.Param("pCodigoEscrit").AsInteger(), params.Param("pData").AsDate());
    dados.CodigoEstoque = params.Param("pCodigoEstoque").AsString();
    dados.CodigoInsumo = params.Param("pCodigoInsumo").AsString();
    // The operation decides what a position is: with opEstorno, goods written off that may come
    // back; otherwise, goods that may still leave.
    dados.OperacaoRotinaMvtoEstoque = estorno ? opEstorno : opBaixaTransf;
    dados.CarregarLancamentosEstoque();
    return dados.ListaPosicaoEstoque;
}

QString Baixa(const TnIncPosicaoEstoque &p)
{
    // Goods in stock show no type; for a written-off position the text tells which kind of
    // write-off it was.
    return p.TipoMvtoEstoque == meEntrada ? QString() : DescricaoTipoMvtoEstoque(p.TipoMvtoEstoque);
}

}

/// Records all items of an invoice, each in one stock and place, or its parts in several.
class TnIncDPLancarEstoque : public TnDPRevisao {
public:
    TnIncDPLancarEstoque() : TnDPRevisao("Itens") {}

protected:
    void DataModuleCreate() override
    {
        TnDPRevisao::DataModuleCreate();
        nDBGrid.ReadOnly = false;
        AddFieldLookup(nClientDataSet);
        // One row of each item has to remain. An item split in two may lose either row, and the
        // quantity that goes with it is missed later by Calcular, which refuses parts that don't
        // add up.
        nClientDataSet.BeforeDelete = [this](TnClientDataSet &) {
            if (Partes(nClientDataSet["CODIGONOTAENTITEM"].AsInteger()).Linhas < 2)
                throw Exception("A nota é lançada com todos os seus itens.");
        };
        // Keeps the cost shown in step with the quantity: at a unit cost of 12.50, lowering 10 to
        // 6 changes it from 125.00 to 75.00.
        nClientDataSet["QUANTIDADE"].OnChange = [this](TField &quantidade) {
            nClientDataSet["CUSTO"] = RoundValor(nClientDataSet["CUSTOUNITARIO"].AsFloat() * quantidade.AsFloat());
        };
        // Structure, work and phase belong to a development. They survive a change to another
        // stock of the same one and are cleared when the development differs, since Situar and
        // Aplicar would refuse them there.
        nClientDataSet["CODIGOESTOQUE"].OnChange = [this](TField &estoque) {
            const Variant empreendimento = EmpreendimentoDo(Escritorio(), estoque.AsInteger());
            if (empreendimento == nClientDataSet["CODIGOEMPREEND"].AsVariant())
                return;
            nClientDataSet["CODIGOEMPREEND"] = empreendimento;
            for (const char *coluna : {"CODIGOESTRUTURA", "CODIGOFASE", "CODIGOOBRA"})
                nClientDataSet[coluna].Clear();
        };
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDPRevisao::DepoisConfigurar(form);
        form.CriarToolButton("Dividir Item", "Pôr o que falta da quantidade do item em outro estoque ou lugar", "F7",
                             [this] { Dividir(); });
    }
    void npqPowerParamParamChange(TnpqParamItem param) override
    {
        TnDPRevisao::npqPowerParamParamChange(param);
        // Keeps the development parameter in step with the stock chosen for the whole invoice.
        if (Trata(&param.Campo, "pCodigoEstoque"))
            Param("pCodigoEmpreend") = EmpreendimentoDo(Escritorio(), param.AsInteger());
    }

    int64_t Nota() const { return Param("pCodigoNotaEnt").AsInteger(); }

    // A picture of the invoice and its items as text, taken when they are shown and compared
    // before storing. A change in any column that was read makes the two differ.
    QString ComoEsta() const { return Retrato(*LerNota(Escritorio(), Nota())) + '\n' + Retrato(*LerItens(Escritorio(), Nota())); }

    /// Of one item in the grid.
    struct TnPartes {
        int Linhas = 0;
        double Quantidade = 0;
    };
    // Adds up the rows that one item has in the grid. Dividir goes on with the current row after
    // calling this, so the loop has to leave the cursor where it was.
    TnPartes Partes(int64_t item)
    {
        TnPartes partes;
        nClientDataSet.ForEach([&] {
            if (nClientDataSet["CODIGONOTAENTITEM"].AsInteger() == item) {
                ++partes.Linhas;
                partes.Quantidade = RoundValor(partes.Quantidade + nClientDataSet["QUANTIDADE"].AsFloat(), 4);
            }
        });
        return partes;
    }

    void Dividir()
    {
        // Posts a quantity just typed, so that the lowered value is the one that counts below.
        nClientDataSet.CheckBrowseMode();
        if (nClientDataSet.IsEmpty())
            return;
        const int64_t item = nClientDataSet["CODIGONOTAENTITEM"].AsInteger();
        // With 10 on the invoice and the only row lowered to 6, 4 are missing and go to the new
        // row. While the rows still hold all 10, the result is 0 and there is nothing to divide.
        const double falta = RoundValor(nClientDataSet["QUANTIDADEITEM"].AsFloat() - Partes(item).Quantidade, 4);
        if (falta <= 0)
            throw Exception("Diminua primeiro a quantidade nesta linha: o que faltar do item vai para a nova.");
        // The values are copied before the new row is opened, because from then on the fields
        // belong to that row.
        VariantList valores;
        for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
            valores.push_back(nClientDataSet.Fields(i).AsVariant());
        TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
        for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
            nClientDataSet.Fields(i) = valores[size_t(i)];
        // Set after the copy, when the unit cost is already in the new row, so that the change
        // handler works out the cost of the missing quantity and not that of the copied one.
        nClientDataSet["QUANTIDADE"] = falta;
        edicao.Post();
    }

    bool Propor() override
    {
        // Taken before the items are listed, so a change made while the grid is being filled still
        // shows up as a difference in Gravar.
        lida = ComoEsta();
        const auto itens = LerItens(Escritorio(), Nota());
        const auto dado = [this](const char *nome) { return Param(nome).Campo.AsVariant(); };
        itens->ForEach([&] {
            // Work and phase are proposed for materials only, because Aplicar refuses a phase for
            // anything else and the posting would stop there.
            const bool material = (*itens)["TIPOINSUMO"].AsInteger() == suMaterial;
            ProporLinha({{"CODIGOESTOQUE", dado("pCodigoEstoque")},
                         {"CODIGOESTRUTURA", dado("pCodigoEstrutura")},
                         {"CODIGOOBRA", material ? dado("pCodigoObra") : Variant()},
                         {"CODIGOFASE", material ? dado("pCodigoFase") : Variant()},
                         {"QUANTIDADEITEM", (*itens)["QUANTIDADE"].AsVariant()}},
                        &*itens);
        });
        // A first calculation with the proposed places, only to show the costs. Each item still
        // has a single row, so finding it by item is enough. An invoice that is already posted, or
        // whose totals disagree, is refused here, before the user starts to edit.
        for (const TnIncLancamentoEstoque &l : Calcular().ListaEstoque) {
            nClientDataSet.Locate("CODIGONOTAENTITEM", l.CodigoNotaEntItem);
            TnEdicao edicao(nClientDataSet);
            nClientDataSet["CUSTOUNITARIO"] = l.ValorCustoOpeUnit();
            nClientDataSet["CUSTO"] = l.ValorCustoOperacional();
            edicao.Post();
        }
        return !itens->IsEmpty();
    }

    /// From the invoice as it is now, and the places in the grid.
    TnIncListaLctoEstoque &Calcular()
    {
        // Reads the invoice anew at each call, so the amounts come from the database and the grid
        // gives only places and quantities.
        const auto nota = LerNota(Escritorio(), Nota()), itens = LerItens(Escritorio(), Nota());
        const TnClientDataSet &n = *nota;
        if (n["STATUSNOTA"].AsInteger() == snFinalizada)
            throw Exception("A nota de entrada já foi lançada no estoque.");
        TnIncListaLctoEstoque &lista = NovaLista(Escritorio(), Nota(), n["DATAENTRADANOTA"].AsDateTime());
        // Must follow NovaLista, which sets these amounts to zero.
        static_cast<TnValoresNota &>(lista) = {n["VALORFRETE"].AsFloat(), n["VALORFRETEPAGAR"].AsFloat(), n["VALORSEGURO"].AsFloat(),
                                               n["VALOROUTRADESPESA"].AsFloat(), n["VALORDESCONTO"].AsFloat()};
        for (TnClientDataSet &i = *itens; !i.Eof(); i.Next()) {
            // An item that isn't in the grid was added to the invoice after it was listed.
            if (!nClientDataSet.Locate("CODIGONOTAENTITEM", i["CODIGONOTAENTITEM"].AsVariant()))
                throw Exception("A nota foi alterada. Execute de novo.");
            // Counted once for each item, outside the loop over its parts; otherwise an item split
            // in two would weigh double in the total.
            lista.ValorTotalItens += i["VALORTOTALITEM"].AsFloat();
            const int64_t item = i["CODIGONOTAENTITEM"].AsInteger();
            const double total = nClientDataSet["QUANTIDADEITEM"].AsFloat();
            // Parts of 6 and 3 for an item of 10 are refused with both figures. Rounding the
            // difference to four decimals keeps the sum of doubles from failing by a residue.
            if (const double soma = Partes(item).Quantidade; RoundValor(soma - total, 4) != 0)
                throw Exception(QString("Item %1: as suas partes somam %2, e a nota tem %3.")
                                    .arg(item)
                                    .arg(FormatFloat("#,##0.####", soma), FormatFloat("#,##0.####", total)));
            // The parts of an item enter the list one right after the other. Conferir depends on
            // this to count each item once.
            nClientDataSet.ForEach([&] {
                if (nClientDataSet["CODIGONOTAENTITEM"].AsInteger() == item)
                    Lancar(lista.ListaEstoque.emplace_back(), i);
            });
        }
        // Works out the costs that Conferir adds up next, so the order of the two can't be
        // changed.
        lista.GerarLancamentos();
        Conferir(n, lista);
        return lista;
    }

    /// The part of an invoice's item that the grid's row has.
    void Lancar(TnIncLancamentoEstoque &l, const TnClientDataSet &i) const
    {
        l.CodigoEscrit = Escritorio();
        l.CodigoNotaEntItem = i["CODIGONOTAENTITEM"].AsInteger();
        l.CodigoInsumo = i["CODIGOINSUMO"].AsInteger();
        l.TipoInsumo = TnTipoInsumo(i["TIPOINSUMO"].AsInteger());
        l.ClassifInsumo = TnClassifInsumo(i["CLASSIFINSUMO"].AsInteger());
        l.Quantidade = nClientDataSet["QUANTIDADE"].AsFloat();
        // The entry has the quantity of its part, but the totals that follow are those of the
        // whole item. For 6 out of 10 units, Quantidade is 6 while the value, taxes and discount
        // are those of all 10.
        l.QuantidadeTotalItem = i["QUANTIDADE"].AsFloat();
        l.ValorTotalItem = i["VALORTOTALITEM"].AsFloat();
        l.ValorTotalAcresItem = i["VALORIPIITEM"].AsFloat() + i["VALORICMSSTITEM"].AsFloat();
        l.ValorTotalDescItem = i["VALORDESCONTOITEM"].AsFloat();
        // Gives the entry the structure and development that Aplicar checks, so it has to come
        // first.
        Situar(l, nClientDataSet["CODIGOESTOQUE"].AsInteger(), nClientDataSet["CODIGOESTRUTURA"].AsInteger());
        Aplicar(l, nClientDataSet, l.Quantidade);
    }

    /// More than one real isn't a matter of rounding.
    static void Conferir(const TnClientDataSet &nota, const TnIncListaLctoEstoque &lista)
    {
        const double total = nota["VALORTOTALNOTA"].AsFloat();
        double itens = -nota["VALORFRETEPAGAR"].AsFloat(); // that goes to the carrier
        // An item split over several rows has several entries, each answering the cost of the
        // whole item. Only the first of a run of equal codes is added: entries of items 1, 1 and 2
        // with 100, 100 and 50 make 150.
        for (int64_t anterior = 0; const TnIncLancamentoEstoque &l : lista.ListaEstoque)
            if (l.CodigoNotaEntItem != std::exchange(anterior, l.CodigoNotaEntItem))
                itens += l.ValorCustoOperacional(); // that of the whole item
        // An invoice without instalments gives null, and the total then stands in for their sum,
        // so that it passes.
        const Variant parcelas = PegarValorCampo("NOTAENTRADAPARCELA", "sum(VALORPARC)", DaNota, {lista.CodigoEscrit, lista.CodigoNotaEnt});
        // Against a total of 100.00, a sum of 100.90 passes and one of 101.10 is refused. The
        // items are looked at first, so theirs is the message shown when both are off.
        for (const auto &[nome, soma] : {std::pair{"Os itens, com frete, impostos e descontos, somam", itens},
                                         {"As parcelas somam", parcelas.IsNull() ? total : parcelas.AsFloat()}})
            if (std::abs(soma - total) > 1)
                throw Exception(QString("%1 %2, e o total da nota é %3.").arg(nome, Dinheiro(soma), Dinheiro(total)));
    }

    void Gravar() override
    {
        nClientDataSet.CheckBrowseMode();
        TnIncListaLctoEstoque &lista = Calcular();
        // Compared after Calcular has read the invoice, so a change made before that reading is
        // noticed too, and amounts that the user hasn't seen aren't posted.
        if (ComoEsta() != lida)
            throw Exception("A nota foi alterada por outra pessoa. Execute de novo.");
        try {
            lista.GravarLancamentos();
        } catch (const Exception &erro) {
            // The stored status tells how far it got. If the invoice isn't posted, the error goes
            // on as it is and the grid stays for another try. If it is, the posting stands, so the
            // grid is dropped before the error is reported and the same rows can't be posted
            // again.
            if ((*LerNota(Escritorio(), Nota()))["STATUSNOTA"].AsInteger() != snFinalizada)
                throw;
            Descartar();
            throw Exception("A nota está lançada, mas houve um erro:\n" + erro.Message());
        }
        Descartar();
        Msg(ntMsgConfirmacao, QString("Itens lançados: %1.").arg(lista.ListaEstoque.size()));
    }

private:
    QString lida; ///< the invoice, as it was shown
};
N_CLASSE(TnIncDPLancarEstoque);

/// Takes an invoice out of stock and costs, with all that was done with its goods since.
class TnIncDPCancelarEstoque : public TnDPRevisao {
public:
    TnIncDPCancelarEstoque() : TnDPRevisao("Itens") {}

    QString PerguntaAoSair() const override { return {}; } // who looks at an entry hasn't decided to cancel it

protected:
    int64_t Nota() const { return Param("pCodigoNotaEnt").AsInteger(); }

    bool Propor() override
    {
        // Refuses only a pending invoice; one in any other status may be cancelled.
        if ((*LerNota(Escritorio(), Nota()))["STATUSNOTA"].AsInteger() == snPendente)
            throw Exception("A nota de entrada não foi lançada no estoque.");
        const auto itens = LerItens(Escritorio(), Nota());
        itens->ForEach([&] { ProporLinha({}, &*itens); });
        // True even without items, so that an invoice whose items are gone can still be cancelled.
        return true;
    }

    void Gravar() override
    {
        TnIncListaLctoEstoque &lista = NovaLista(Escritorio(), Nota(), (*LerNota(Escritorio(), Nota()))["DATAENTRADANOTA"].AsDateTime());
        // Replaces the true that NovaLista sets, so the user decides what becomes of the
        // instalments.
        lista.CancelarParcela = Param("pCancelarParcela").AsBoolean();
        lista.CancelarLancamentos();
        Descartar();
        Msg(ntMsgConfirmacao, "Lançamento da nota cancelado.");
    }
};
N_CLASSE(TnIncDPCancelarEstoque);

/// Writes off, transfers or reverses parts of the marked positions, each at its own cost and in its own place.
class TnIncDPMovimentarEstoque : public TnDPRevisao {
public:
    TnIncDPMovimentarEstoque() : TnDPRevisao("Posições") {}

protected:
    void DataModuleCreate() override
    {
        TnDPRevisao::DataModuleCreate();
        Param("pData") = PegarDataServidor(true);
    }

    TnTipoMvtoEstoque Operacao() const { return TnTipoMvtoEstoque(Param("pOperacao").AsInteger()); }
    // The types below the entry are the reversals. Propor uses this to choose between goods in
    // stock and goods written off.
    bool Estorno() const { return Operacao() < meEntrada; }
    bool Transferencia() const { return Operacao() == meSaidaTransferencia; }

    /// Of each position with a write-off, in the order in which its phases were named last.
    using TnAplicadas = std::map<std::array<int64_t, 5>, std::vector<TnAplicada>>;
    // The order of these five codes has to be that of the first five columns in LerAplicadas, or
    // nothing would be found. The type is part of the key because one item may have been written
    // off in two ways.
    static std::array<int64_t, 5> Chave(const TnIncPosicaoEstoque &p)
    {
        return {p.CodigoNotaEnt, p.CodigoNotaEntItem, p.CodigoEstoque, p.CodigoEstrutura, p.TipoMvtoEstoque};
    }
    TnAplicadas LerAplicadas() const
    {
        TnAplicadas aplicadas;
        // The smallest and largest invoice of an empty list don't exist, so it must return before
        // asking for them. Other operations don't need the phases.
        if (posicoes.empty() || !Estorno())
            return aplicadas;
        // The range may take in invoices that aren't listed. Their rows end up under keys that no
        // position asks for.
        const auto [de, ate] = std::ranges::minmax(posicoes | std::views::transform(&TnIncPosicaoEstoque::CodigoNotaEnt));
        // The case expression files a reversal under the type of its write-off, -3 under 2 and -2
        // under 3, so both meet in one key and their signed quantities cancel out. The order by
        // code lets the loop see them in the order in which they were recorded.
        const auto lidas = ExecutarSQL("select L.CODIGONOTAENT, L.CODIGONOTAENTITEM, L.CODIGOESTOQUE, "
                                       "(select first 1 R.CODIGOESTRUTURALCTO from RATEIO R where R.CODIGOESCRIT = M.CODIGOESCRIT "
                                       "and R.CODIGOESTOQUE = M.CODIGOESTOQUE and R.CODIGOMVTOESTOQUE = M.CODIGOMVTOESTOQUE), "
                                       "case M.TIPOMVTOESTOQUE when -3 then 2 when -2 then 3 else M.TIPOMVTOESTOQUE end, "
                                       "M.CODIGOOBRA, M.CODIGOFASELCTO, M.CODIGOFASE, M.QUANTIDADERATEIO from "
                                           + Movimentos.arg("OBRAFASERATEIO")
                                           + "where L.CODIGOESCRIT = ? and L.CODIGONOTAENT between ? and ? order by M.CODIGORATEIOOBRAFASE",
                                       {Escritorio(), de, ate});
        // Nets each phase: 10 written off and 4 taken back leave 6. A new write-off to a known
        // phase moves it to the end, so phases A, B, C become B, C, A when A is used again. A
        // reversal leaves the order alone, so the last one is the phase most recently written off
        // to.
        lidas->ForEach([&] {
            const auto codigo = [&](int coluna) { return lidas->Fields(coluna).AsInteger(); };
            std::vector<TnAplicada> &doItem = aplicadas[{codigo(0), codigo(1), codigo(2), codigo(3), codigo(4)}];
            const double quantidade = lidas->Fields(8).AsFloat();
            auto fase = std::ranges::find_if(doItem, [&](const TnAplicada &a) { return a.Obra == codigo(5) && a.Fase == codigo(6); });
            if (fase == doItem.end())
                fase = doItem.insert(fase, {codigo(5), codigo(6), {}});
            else if (quantidade > 0)
                fase = std::rotate(fase, fase + 1, doItem.end());
            // The phases below are netted one by one too, which leaves the shares that a reversal
            // has to give back.
            const auto parte = std::ranges::find(fase->Partes, codigo(7), &TnIncLancamentoRateioObraFase::CodigoFase);
            if (parte == fase->Partes.end())
                fase->Partes.push_back({codigo(7), quantidade});
            else
                parte->Quantidade += quantidade;
        });
        // Phases that got everything back are dropped. What remains is what a reversal may still
        // name, and a position may be left with an empty list.
        for (auto &[posicao, fases] : aplicadas)
            std::erase_if(fases, [](const TnAplicada &fase) { return fase.Quantidade() <= 0; });
        return aplicadas;
    }

    bool Propor() override
    {
        // LerAplicadas takes its range of invoices from these positions, so they have to be read
        // and filtered first.
        posicoes = LerPosicoes(*this, Estorno());
        // Negative balances can't be moved, and only materials are transferred.
        std::erase_if(posicoes,
                      [this](const auto &p) { return p.QuantidadeEstoque < 0 || (Transferencia() && p.TipoInsumo != suMaterial); });
        aplicadas = LerAplicadas();
        for (int i = 0; const TnIncPosicaoEstoque &p : posicoes) {
            // For a position without phases this adds an empty list, which reads the same as
            // having none.
            const std::vector<TnAplicada> &fases = aplicadas[Chave(p)];
            const bool comFase = !fases.empty();
            // POSICAO is the index into posicoes and the only link back from the row. For a
            // reversal the last phase is proposed with its own quantity: with a balance of 10 of
            // which 4 went to that phase, the row starts with 4. Without phases it starts with the
            // whole balance.
            ProporLinha({{"POSICAO", i++},
                         {"CODIGOESCRIT", Escritorio()},
                         {"CODIGONOTAENT", p.CodigoNotaEnt},
                         {"CODIGONOTAENTITEM", p.CodigoNotaEntItem},
                         {"DESCRINSUMO", p.DescrInsumo},
                         {"DESCRESTOQUE", p.DescrEstoque},
                         {"DESCRESTRUTURA", p.DescrEstrutura},
                         {"TIPO", Baixa(p)},
                         {"SALDO", p.QuantidadeEstoque},
                         {"VALOR", p.ValorTotalEstoque},
                         {"QUANTIDADE", comFase ? std::min(fases.back().Quantidade(), p.QuantidadeEstoque) : p.QuantidadeEstoque},
                         {"CODIGOOBRA", CodigoOuNulo(comFase ? fases.back().Obra : p.CodigoObra)},
                         {"CODIGOFASE", CodigoOuNulo(comFase ? fases.back().Fase : 0)}});
        }
        return !posicoes.empty();
    }

    // Valid because posicoes isn't changed between Propor and Gravar. An index outside it raises
    // an exception instead of reading beyond the end.
    const TnIncPosicaoEstoque &Posicao() const { return posicoes.at(size_t(nClientDataSet["POSICAO"].AsInteger())); }

    void Conferir(const std::vector<TnIncPosicaoEstoque> &atuais) const
    {
        const TnIncPosicaoEstoque &p = Posicao();
        const QString item = QString("Item %1 da nota %2: ").arg(p.CodigoNotaEntItem).arg(p.CodigoNotaEnt);
        // Looks for the position exactly as it was listed; a different balance or cost counts as
        // not found.
        if (std::ranges::find(atuais, p) == atuais.end())
            throw Exception(item + "o saldo foi alterado por outra pessoa. Execute de novo.");
        if (const double quantidade = nClientDataSet["QUANTIDADE"].AsFloat(); quantidade <= 0 || quantidade > p.QuantidadeEstoque)
            throw Exception(item + "a quantidade deve ser maior que zero e caber no saldo.");
        if (Transferencia() && Param("pCodigoEstoqueDestino").AsInteger() == p.CodigoEstoque)
            throw Exception(item + "o estoque de destino é o de origem.");
        // A reversal is held to what the phase got. A write-off of material to a phase is held to
        // what JaAplicado finds, since the entry of the invoice may have sent the same goods to a
        // phase already.
        if (Estorno())
            ConferirEstorno(item);
        else if (!Transferencia() && nClientDataSet["CODIGOFASE"].AsInteger() > 0 && p.TipoInsumo == suMaterial && JaAplicado())
            throw Exception(item + "já foi aplicado a uma fase na entrada, e contaria duas vezes.");
    }

    /// The phase that the row names; nothing for what was written off without one.
    const TnAplicada *Aplicada() const
    {
        // The pointer leads into aplicadas and is good only until that is read again, which Gravar
        // does before its loop.
        const auto fases = aplicadas.find(Chave(Posicao()));
        if (fases == aplicadas.end())
            return nullptr;
        const auto fase = std::ranges::find_if(fases->second, [this](const TnAplicada &a) {
            return a.Obra == nClientDataSet["CODIGOOBRA"].AsInteger() && a.Fase == nClientDataSet["CODIGOFASE"].AsInteger();
        });
        return fase == fases->second.end() ? nullptr : &*fase;
    }
    /// No phase gives back more than went to it, or its costs would be below zero.
    void ConferirEstorno(const QString &item) const
    {
        // Begins with the balance and takes off what each phase holds, which leaves what was
        // written off without a phase. With a balance of 10 and phases of 4 and 3, a row without a
        // phase may reverse up to 3.
        double resta = Posicao().QuantidadeEstoque;
        QStringList fases;
        if (const auto doItem = aplicadas.find(Chave(Posicao())); doItem != aplicadas.end())
            for (const TnAplicada &fase : doItem->second) {
                resta -= fase.Quantidade();
                fases
                    << QString("%1 na fase %2 da obra %3").arg(FormatFloat("#,##0.####", fase.Quantidade())).arg(fase.Fase).arg(fase.Obra);
            }
        // A named phase has its own limit instead: 4 for the first phase of that example, and 0
        // for one that never got this item.
        if (nClientDataSet["CODIGOFASE"].AsInteger() > 0)
            resta = Aplicada() ? Aplicada()->Quantidade() : 0;
        if (RoundValor(nClientDataSet["QUANTIDADE"].AsFloat() - resta, 4) > 0)
            throw Exception(item + "o estorno deve caber no que foi baixado para a fase"
                            + (fases.isEmpty() ? ": este item foi baixado sem fase." : " (" + fases.join("; ") + ")."));
    }

    /// Whether more would go to phases than came into the stock, or than the item has in all.
    bool JaAplicado() const
    {
        const TnIncPosicaoEstoque &p = Posicao();
        // Answers two sums for the item: the first over all stocks, the second only over movements
        // in the position's own stock.
        const auto somar = [&](const char *tabela, const char *quantidade, const char *entradas) {
            return PegarValorCampo(
                Movimentos.arg(tabela),
                QString("sum(%1), sum(iif(M.CODIGOESTOQUE = %2, %3, 0))").arg(quantidade).arg(p.CodigoEstoque).arg(entradas),
                "L.CODIGOESCRIT = ? and L.CODIGONOTAENT = ? and L.CODIGONOTAENTITEM = ?",
                {Escritorio(), p.CodigoNotaEnt, p.CodigoNotaEntItem});
        };
        // What the item has in all is its entries, of type 0. What this stock has is its entries
        // plus transfers in, type -1, less transfers out, type 1. Write-offs aren't taken off,
        // because the phases they went to are already on the other side.
        const Variant aplicado = somar("OBRAFASERATEIO", "M.QUANTIDADERATEIO", "M.QUANTIDADERATEIO"),
                      tem = somar("ESTOQUEMOVIMENTO", "iif(M.TIPOMVTOESTOQUE = 0, M.QUANTIDADEMVTO, 0)",
                                  "case M.TIPOMVTOESTOQUE when 0 then M.QUANTIDADEMVTO when -1 then M.QUANTIDADEMVTO "
                                  "when 1 then -M.QUANTIDADEMVTO else 0 end");
        const double quantidade = nClientDataSet["QUANTIDADE"].AsFloat();
        // Of 10 units that entered, 6 applied at the entry leave room for 4: writing off 5 gives 6
        // + 5 - 10 = 1 and is refused. The second test does the same for the stock alone, so that
        // after 4 of 10 units were transferred away, no more than 6 go to phases from here.
        return RoundValor(aplicado[0].AsFloat() + quantidade - tem[0].AsFloat(), 4) > 0
            || RoundValor(aplicado[1].AsFloat() + quantidade - tem[1].AsFloat(), 4) > 0;
    }

    /// What the units bear of the position's write-offs, less what was reversed.
    std::map<int64_t, double> BaixadoPorUnidade(const TnIncPosicaoEstoque &p, TnTipoMvtoEstoque estorno) const
    {
        // The sign of the type makes write-offs count up and reversals down: a unit that bore 6
        // and got 2 back is left with 4. Units with nothing left are filtered out, so they take no
        // share of the next reversal.
        const auto partes = ExecutarSQL(
            "select R.CODIGOESTRUTURA, sum(sign(R.TIPOMVTOESTOQUE) * R.QUANTIDADERATEIO) from NOTAENTRADAITEMRATEIO L "
            "join RATEIO R on R.CODIGOESCRIT = L.CODIGOESCRIT and R.CODIGOEMPREEND = L.CODIGOEMPREEND and R.CODIGOESTRUTURA = L.CODIGOESTRUTURA "
            "and R.CODIGORATEIO = L.CODIGORATEIO where L.CODIGOESCRIT = ? and L.CODIGONOTAENT = ? and L.CODIGONOTAENTITEM = ? "
            "and R.CODIGOESTOQUE = ? and R.CODIGOESTRUTURALCTO = ? and R.TIPOMVTOESTOQUE in (?, ?) "
            "group by 1 having sum(sign(R.TIPOMVTOESTOQUE) * R.QUANTIDADERATEIO) > 0",
            {Escritorio(), p.CodigoNotaEnt, p.CodigoNotaEntItem, p.CodigoEstoque, p.CodigoEstrutura, p.TipoMvtoEstoque, estorno});
        std::map<int64_t, double> unidades;
        partes->ForEach([&] { unidades[partes->Fields(0).AsInteger()] = partes->Fields(1).AsFloat(); });
        return unidades;
    }

    /// From where the item went to other developments last, so that it comes back there; 0 when it was never here.
    int64_t LugarDeAntes(const TnIncPosicaoEstoque &p, int64_t empreendimento) const
    {
        // The latest transfer out of the target development decides. The join to the structures
        // leaves out places that no longer exist, and an answer of 0 makes Situar take the
        // structure classified '1'.
        return PegarValorCampo(
                   "NOTAENTRADAITEMRATEIO L join RATEIO R on R.CODIGOESCRIT = L.CODIGOESCRIT and R.CODIGOEMPREEND = L.CODIGOEMPREEND "
                   "and R.CODIGOESTRUTURA = L.CODIGOESTRUTURA and R.CODIGORATEIO = L.CODIGORATEIO "
                   "join EMPREENDIMENTOESTRUTURA E on E.CODIGOESCRIT = R.CODIGOESCRIT and E.CODIGOEMPREEND = R.CODIGOEMPREEND "
                   "and E.CODIGOESTRUTURA = R.CODIGOESTRUTURALCTO", // a group may be gone since
                   "R.CODIGOESTRUTURALCTO",
                   "L.CODIGOESCRIT = ? and L.CODIGONOTAENT = ? and L.CODIGONOTAENTITEM = ? and L.CODIGOEMPREEND = ? "
                   "and R.TIPOMVTOESTOQUE = ? order by R.DATARATEIO desc, R.CODIGORATEIO desc",
                   {Escritorio(), p.CodigoNotaEnt, p.CodigoNotaEntItem, empreendimento, meSaidaTransferencia})
            .AsInteger();
    }

    void Mover(TnTipoMvtoEstoque tipo) const
    {
        const TnIncPosicaoEstoque &p = Posicao();
        // Each move is a list of its own. In a transfer the second call clears the list of the
        // first, which has been stored by then.
        TnIncListaLctoEstoque &lista = NovaLista(Escritorio(), p.CodigoNotaEnt, Param("pData").AsDate());
        TnIncLancamentoEstoque &l = lista.ListaEstoque.emplace_back(TnIncLancamentoEstoque{.CodigoEscrit = Escritorio(),
                                                                                           .CodigoNotaEntItem = p.CodigoNotaEntItem,
                                                                                           .CodigoEstoque = p.CodigoEstoque,
                                                                                           .CodigoEmpreend = p.CodigoEmpreend,
                                                                                           .CodigoInsumo = p.CodigoInsumo,
                                                                                           .TipoInsumo = p.TipoInsumo,
                                                                                           .ClassifInsumo = p.ClassifInsumo,
                                                                                           .TipoMvtoEstoque = tipo,
                                                                                           .EstruturaLcto = {p.CodigoEstrutura}});
        // A move is complete in itself, so the part and the whole item are the same quantity here,
        // unlike in the posting of an invoice.
        l.Quantidade = l.QuantidadeTotalItem = nClientDataSet["QUANTIDADE"].AsFloat();
        l.ValorTotalItem = l.Quantidade * p.ValorOperacionalUnit;   // not rounded: the unit cost is what nets it with its position
        lista.ValorTotalItens = std::max(l.ValorTotalItem, 0.0001); // goods that came for free move too
        lista.EhEntradaNota = false;
        if (tipo == meEntradaTransferencia) { // within the development, the same units bear them
            const int64_t destino = Param("pCodigoEstoqueDestino").AsInteger(),
                          empreendimento = EmpreendimentoDo(Escritorio(), destino).AsInteger();
            // The entry was filled in with the place of origin; for the arriving half of a
            // transfer, stock, development and structure are replaced with those of the
            // destination.
            Situar(l, destino, empreendimento == p.CodigoEmpreend ? p.CodigoEstrutura : LugarDeAntes(p, empreendimento));
        }
        // A transfer doesn't touch the phases. A reversal goes to the phase with a negative
        // quantity, which is how LerAplicadas nets it later.
        if (!Transferencia())
            Aplicar(l, nClientDataSet, Estorno() ? -l.Quantidade : l.Quantidade); // the cost of a work adds its shares whatever their kind
        // The reversal follows the shares in which the phases below got the goods, and not those
        // that hold today. The test for an empty list matters because Aplicar adds nothing for a
        // row without a phase.
        if (const TnAplicada *fase = Estorno() ? Aplicada() : nullptr; fase && !l.CfgRateioObraFase.empty())
            l.CfgRateioObraFase.front().Proporcao = fase->Partes;
        // In the same way the cost goes back to the units that still bear it.
        if (Estorno())
            l.Proporcao = BaixadoPorUnidade(p, tipo);
        lista.GerarLancamentos();
        lista.GravarLancamentos();
    }

    void Gravar() override
    {
        TnTransacao transacao;
        // All marked invoices are locked before anything is read again, so nobody else who takes
        // these locks can change them between the comparison and the storing.
        ParaCadaMarcada([&] {
            ExecutarSQL("select STATUSNOTA from NOTAENTRADA where " + DaNota + " with lock", {Escritorio(), Posicao().CodigoNotaEnt});
        });
        // Read once, under the locks and before the first move. A transfer into a stock that is
        // marked further down therefore doesn't make that later row look altered.
        const auto atuais = LerPosicoes(*this, Estorno());
        // The phases shown may be out of date as well; the limits in Conferir have to come from
        // the state under the locks.
        aplicadas = LerAplicadas();
        int movidas = 0;
        ParaCadaMarcada([&] {
            Conferir(atuais);
            // A write-off or transfer uses the chosen operation. For a reversal the position
            // decides, so use and loss can be marked together and each gets the reversal of its
            // own kind.
            Mover(!Estorno() ? Operacao() : Posicao().TipoMvtoEstoque == meBaixaUso ? meEntradaEstornoUso : meEntradaEstornoPerda);
            // The second half of a transfer: the same quantity at the same unit cost enters the
            // destination. Both halves share the transaction, which is committed only after all
            // rows.
            if (Transferencia())
                Mover(meEntradaTransferencia);
            ++movidas;
        });
        transacao.Commit();
        Descartar();
        Msg(ntMsgConfirmacao, QString("Posições movimentadas: %1.").arg(movidas));
    }

private:
    // As listed by Propor. The rows point into it by index, and Gravar compares it with the
    // database, so it must stay as it was shown.
    std::vector<TnIncPosicaoEstoque> posicoes;
    TnAplicadas aplicadas;
};
N_CLASSE(TnIncDPMovimentarEstoque);

class TnIncDPPosicaoEstoque : public nIncDPGrade_U::TnIncDPGrade {
    void Preencher() override
    {
        // Here pOperacao is compared with opEstorno itself, and not by its place below the entry
        // as in the moving process. The values follow the order in which the grid declares its
        // columns.
        for (const TnIncPosicaoEstoque &p : LerPosicoes(*this, Param("pOperacao").AsInteger() == opEstorno))
            Linha({p.CodigoNotaEnt, p.CodigoNotaEntItem, p.DescrInsumo, p.DescrEstoque, p.DescrEstrutura, Baixa(p), p.QuantidadeEstoque,
                   p.ValorTotalEstoque, p.DescrObra});
    }
};
N_CLASSE(TnIncDPPosicaoEstoque);

class TnIncDPMovimentacaoEstoque : public nIncDPGrade_U::TnIncDPGrade {
    void Preencher() override
    {
        const nIncEntidadeMovimento::TnMovimentacaoEstoqueConsulta consulta{Escritorio(),
                                                                            Param("pDataInicial").AsDate(),
                                                                            Param("pDataFinal").AsDate(),
                                                                            Param("pCodigoEstoque").AsString(),
                                                                            Param("pCodigoInsumo").AsString(),
                                                                            Param("pClassifInsumo").AsString(),
                                                                            Param("pTipoMvtoEstoque").AsString()};
        for (const auto &estoque : consulta.Gerar())
            for (const auto &insumo : estoque.MovimentacaoInsumoArray) {
                // Running balance of one input in one stock, carried from row to row. Starting
                // with 10 units worth 100.00, an entry of 5 at 12.00 gives 15 and 160.00, and then
                // 3 out at 10.00 leave 12 and 130.00.
                double saldo = insumo.SaldoAnteriorQtde, valor = insumo.SaldoAnteriorValor;
                // The opening balance has a row of its own, so an input without movements in the
                // period still shows up. The empty values hold the places of columns that it has
                // nothing for.
                Linha({estoque.DescrEstoque,
                       insumo.DescrInsumo,
                       {},
                       "Saldo Anterior",
                       {},
                       {},
                       insumo.AbrevUnidadeMedidaInsumo,
                       {},
                       {},
                       saldo,
                       valor});
                for (const auto &m : insumo.MovimentosArray) {
                    saldo += m.Entrada - m.Saida;
                    // Each movement counts at its own unit cost, so the value isn't the balance
                    // times an average.
                    valor += (m.Entrada - m.Saida) * m.ValorCustoOperacionalUnit;
                    Linha({estoque.DescrEstoque, insumo.DescrInsumo, m.DataMvtoEstoque, DescricaoTipoMvtoEstoque(m.TipoMvtoEstoque),
                           m.NumeroNota, m.Nome, m.Abreviatura, m.Entrada, m.Saida, saldo, valor, m.ValorCustoOperacionalUnit,
                           m.ValorCustoMedioUnit != 0 ? Variant(m.ValorCustoMedioUnit) : Variant()}); // a write-off has none of its own
                }
            }
    }
};
N_CLASSE(TnIncDPMovimentacaoEstoque);

}
