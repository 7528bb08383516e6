/*
 * Lists open titles of a property sale, or settlements already made, lets the user mark rows, and
 * stores the settlement or its cancellation along with the financial transactions. TnMarcarTitulos
 * runs a statement, adds one grid row for each of its rows and remembers which belongs to which.
 * On top of it, TnBaixarTitulos settles titles of the kind given as template argument, and a
 * further class takes settlements back. Both go the same way: Propor fills the grid from a
 * statement, and Gravar locks the sales, runs the same statement again, compares it with what was
 * shown, writes, and commits once. Amounts are proposed again when the nominal value or the
 * payment day of a row changes.
 */
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nVenDPRevisao_U.h"
#include "nVenEntidadeCalcularAtraso.h"
#include "nVenEntidadeIntegracao.h"
#include "nVenEntidadeVariacaoMoeda.h"
#include "nVenSFuncoes_U.h"
#include "zIriSFuncoes_U.h"
#include "zIriTipos.h"
#include <map>

using namespace nFprTipos;
using namespace nVenEntidadeTitulo;
using namespace nVenTipos;
using nVenEntidadeIntegracao::TnIntegracaoVenFpr;

namespace nVenDPBaixarTitulos_U {

namespace {

/// What the statements below need to know of a kind of titles (T).
struct TnOrigem {
    // Valor is a bare column name, because SelectTitulos puts "T." before it. Pessoa carries its
    // own alias, since for money that comes in the person stands in the joined C and not in the
    // title.
    const char *Valor, *Pessoa;
    zIriTipos::TTipoGrupoPessoa Grupo; ///< in which the person has an account
    const char *Recebimento;           ///< situation of the title whose money pays this one
    const char *Juncoes;
};
// Read by position with a TnTipoParcela, so the rows must keep the order of that enumeration. A
// "0" as Recebimento gives the kinds that wait for no other title a constant column, so that the
// statements have the same columns for each kind.
constexpr TnOrigem Origens[] = {
    {"VALOR", "C.CODIGOPESSOAFIN", zIriTipos::gpCliente, "0",
     "left join VENDAPARCELARECEBERCAB C on C.CODIGOESCRIT = T.CODIGOESCRIT and C.CODIGOVENDA = T.CODIGOVENDA"},
    {"VALOR", "C.CODIGOPESSOAFIN", zIriTipos::gpCliente, "0",
     "left join VENDACOMISSAORECEBERCAB C on C.CODIGOESCRIT = T.CODIGOESCRIT and C.CODIGOVENDA = T.CODIGOVENDA"},
    {"VALORREPASSE", "T.CODIGOPESSOAFIN", zIriTipos::gpProprietario, "R.SITUACAO",
     "left join VENDAPARCELARECEBER R on R.CODIGOESCRIT = T.CODIGOESCRIT and R.CODIGOVENDA = T.CODIGOVENDA and R.CODIGOPARCELA = T.CODIGOPARCELA"},
    {"VALORCOMISSAO", "T.CODIGOPESSOAFIN", zIriTipos::gpAngariador, "R.SITUACAODOC",
     "left join VENDACOMISSAORECEBER R on R.CODIGOESCRIT = T.CODIGOESCRIT and R.CODIGOVENDA = T.CODIGOVENDA "
     "and R.CODIGOCOMISSAOREC = T.CODIGOCOMISSAOREC"},
};

/// The rows of two aliases belong to one title.
QString MesmoTitulo(TnTipoParcela tipo, const char *a, const char *b)
{
    // PorPessoa marks the kinds where sale and number are not enough and the person belongs to the
    // key. Without that part, a sum over settlements would mix the payments of several persons.
    const TnTabelasVenda &t = TabelasDe(tipo);
    // With "B" and "T" this gives "B.CODIGOESCRIT = T.CODIGOESCRIT and B.CODIGOVENDA =
    // T.CODIGOVENDA and ...", ready to stand after "on" or "where".
    return (QString("%1.CODIGOESCRIT = %2.CODIGOESCRIT and %1.CODIGOVENDA = %2.CODIGOVENDA and %1.%3 = %2.%3")
            + (t.PorPessoa ? " and %1.CODIGOPESSOAFIN = %2.CODIGOPESSOAFIN" : ""))
        .arg(a, b, t.Codigo);
}

/// The titles of the office, or of one of its sales, with their persons. "de" names what they are reached from.
QString SelectTitulos(TnTipoParcela tipo, const QString &colunas, const QString &juncoes = {}, const QString &de = "%1 T")
{
    // "colunas" ends the select list after a comma and so must not be empty. The text ends inside
    // the where clause, so callers go on with " and ..." and their order. They give one value for
    // each parameter name, in order of first appearance: :ESCRIT, :VENDA, then their own. A :VENDA
    // of 0 takes the sales of the whole office.
    const TnTabelasVenda &t = TabelasDe(tipo);
    const TnOrigem &o = Origens[tipo];
    return Format(R"(
        select T.CODIGOESCRIT, T.CODIGOVENDA, T.%0:s CODIGOPARCELA, T.DATAVENCIMENTO VENCIMENTO, T.%1:s SITUACAOTITULO, T.%2:s VALORTITULO,
            P.CODIGOPESSOAFIN, P.NOME NOMEPESSOA, G.CODIGOCONTA, %3:s SITUACAORECEBIMENTO, %4:s
        from %5:s %6:s
            left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = %7:s
            left join PESSOAGRUPO G on G.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and G.TIPOGRUPOPESSOA = %8:d %9:s
        where T.CODIGOESCRIT = :ESCRIT and (T.CODIGOVENDA = :VENDA or :VENDA = 0))",
                  {t.Codigo, t.Situacao, o.Valor, o.Recebimento, colunas, de.arg(t.Titulos), o.Juncoes, o.Pessoa, o.Grupo, juncoes});
}

// LerVendas reads the columns by position: 0 is the sale, 1 the properties, and 2 and 3 exist only
// when DaComissao is put in for %1. DaComissao therefore begins with a comma.
constexpr char TextosDasVendas[] = R"(
    select T.CODIGOVENDA, (select IMOVEIS from IMOVEISVENDA(T.CODIGOESCRIT, T.CODIGOVENDA)) %1
    from VENDA T where T.CODIGOESCRIT = :ESCRIT and T.CODIGOVENDA between :DE and :ATE)";

/// Sellers and addresses, which commissions name. As short texts: a long one is asked for row by row. A plain join with the view of
/// addresses would begin with all of them, for each sale.
constexpr char DaComissao[] = R"(,
        (select cast(substring(list(D.NOME, ', ') from 1 for 1000) as varchar(1000))
         from VENDAVENDEDOR V join PESSOAFINANCEIRO D on D.CODIGOPESSOAFIN = V.CODIGOPESSOAFIN
         where V.CODIGOESCRIT = T.CODIGOESCRIT and V.CODIGOVENDA = T.CODIGOVENDA),
        (select cast(substring(list(E.ENDERECO1 || ', ' || I.NRENDERECO, '; ') from 1 for 1000) as varchar(1000)) from VENDAIMOVEL V
             join IMOVEL I on I.CODIGOESCRIT = V.CODIGOESCRIT and I.CODIGOIMOVEL = V.CODIGOIMOVEL
             left join VENDERECO E on E.CODIGOENDERECO = I.CODIGOENDERECO
         where V.CODIGOESCRIT = T.CODIGOESCRIT and V.CODIGOVENDA = T.CODIGOVENDA))";

/// A grid of marked rows, each with a row of a statement behind it.
class TnMarcarTitulos : public nVenDPRevisao_U::TnVenDPRevisao {
protected:
    using TnVenDPRevisao::TnVenDPRevisao;

    // "mostrar" adds a grid row for the current row of the statement and returns the bookmark of
    // the new row. The result is false when nothing was listed.
    bool Carregar(TnTipoParcela tipo, const QString &sql, const VariantList &valores,
                  const std::function<TnClientDataSet::TBookmark()> &mostrar)
    {
        posicoes.clear();
        titulos = ExecutarSQL(sql, valores);
        // Must come before the rows are shown, because "mostrar" looks up the texts of each sale.
        LerVendas(tipo == paComissaoRec || tipo == paComissaoPag);
        // The right side of the assignment is evaluated first, so the bookmark of the statement's
        // row is taken before "mostrar" runs.
        titulos->ForEach([&] { posicoes[mostrar()] = titulos->GetBookmark(); });
        return !posicoes.empty();
    }
    /// Of the grid's row; while that is being added, the one that it is made from.
    const TnClientDataSet &Titulo() const
    {
        // A row being added has no entry in "posicoes" yet, but the loop in Carregar still stands
        // on its source row, so the cursor must stay where it is.
        if (nClientDataSet.State() != dsInsert)
            titulos->GotoBookmark(posicoes.at(nClientDataSet.GetBookmark()));
        // This is the shared dataset and not a copy: a reference kept from an earlier call shows
        // another title once Titulo has been called for another grid row.
        return *titulos;
    }

    // Fills what settling and cancelling have in common; the callers add amounts or the numbers of
    // the settlement. The sale must be among those of the last Carregar, as its texts are looked
    // up there.
    TnTitulosVendas &Novo(TnVenListaTitulos &lista, const TnClientDataSet &t) const
    {
        TnTitulosVendas &titulo = lista.AddTituloVenda();
        // The list and the title both carry the office.
        lista.CodigoEscrit = titulo.CodigoEscrit = t["CODIGOESCRIT"].AsInteger();
        titulo.Cabecalho = t["CODIGOVENDA"].AsInteger();
        titulo.Parcela = int(t["CODIGOPARCELA"].AsInteger());
        titulo.CodigoPessoaFin = t["CODIGOPESSOAFIN"].AsInteger();
        titulo.NomePessoa = t["NOMEPESSOA"].AsString();
        titulo.CodigoConta = t["CODIGOCONTA"].AsInteger();
        titulo.CodigoImovel = TextosDaVenda(t).Imoveis;
        return titulo;
    }

    struct TnTextosVenda {
        QString Imoveis, Proprietarios, Endereco;
    };
    // Throws for a sale that the last Carregar did not meet. A sale that was met but for which no
    // texts came back has empty ones.
    const TnTextosVenda &TextosDaVenda(const TnClientDataSet &t) const { return vendas.at(t["CODIGOVENDA"].AsInteger()); }

    // Replaced by each Carregar, together with "posicoes" and "vendas"; bookmarks of an earlier
    // one are void from then on.
    std::unique_ptr<TnClientDataSet> titulos;

private:
    /// Once for each: a sale has many titles.
    void LerVendas(bool comissao)
    {
        vendas.clear();
        // Naming the key is enough to create an entry with empty texts, which also removes
        // duplicates and sorts the sales.
        titulos->ForEach([&] { vendas[(*titulos)["CODIGOVENDA"].AsInteger()]; });
        if (vendas.empty())
            return;
        // One statement covers the span from the lowest to the highest sale. With titles of sales
        // 10 and 500 it may also return sale 37, which the search below passes over.
        const auto textos = ExecutarSQL(QString(TextosDasVendas).arg(comissao ? DaComissao : ""),
                                        {Escritorio(), vendas.begin()->first, vendas.rbegin()->first});
        // Without DaComissao there are two columns only, so owners and address come out empty
        // instead of reading past the last field.
        const auto texto = [&](int coluna) { return coluna < textos->FieldCount() ? textos->Fields(coluna).AsString() : QString(); };
        textos->ForEach([&] {
            if (const auto venda = vendas.find(textos->Fields(0).AsInteger()); venda != vendas.end())
                venda->second = {texto(1), texto(2), texto(3)};
        });
    }

    std::map<int64_t, TnTextosVenda> vendas;
    // From the bookmark of a grid row to that of the statement's row behind it.
    std::map<TnClientDataSet::TBookmark, TnClientDataSet::TBookmark> posicoes;
};

/// Settles the marked titles, and makes one financial transaction for each person and day.
template <TnTipoParcela Tipo> class TnBaixarTitulos : public TnMarcarTitulos {
public:
    TnBaixarTitulos() : TnMarcarTitulos("Títulos", "Baixar") {}

protected:
    void DataModuleCreate() override
    {
        TnMarcarTitulos::DataModuleCreate();
        // Proposed as the payment day of each row, which the user can then change row by row.
        Param("pData") = PegarDataServidor(true);
    }
    void ConfigurarDBGrid() override
    {
        // Calcular is virtual, so a derived class can propose further amounts when one of these
        // two changes.
        nClientDataSet["Nominal"].OnChange = nClientDataSet["DataPgto"].OnChange = [this](TField &) { Calcular(); };
        // Not each form has all of these columns; those it lacks are skipped. A change here only
        // adds up again and does not run Calcular, so an amount typed by hand is not proposed anew
        // over itself.
        for (const char *campo : {"Juros", "Multa", "Desconto", "Acrescimo", "Variacao"})
            if (TField *valor = nClientDataSet.FindField(campo)) {
                valor->MinValue = 0;
                valor->OnChange = [this](TField &) { Totalizar(); };
            }
    }

    /// Further columns of the statement, and what they need.
    virtual std::pair<QString, QString> Complemento() const
    {
        // SelectAbertos puts these columns after a comma, so an override must return at least one.
        // An override for paSaldo must also include T.TIPOPROCESSO, which Anotar reads.
        return {Tipo == paComissaoPag ? "T.CODIGOCOMISSAOREC" : "T.DATAEMISSAO", {}};
    }
    /// The amount or the day of the row has changed.
    virtual void Calcular() { Totalizar(); }
    /// The titles are settled.
    virtual void Avisar(const TnVenListaTitulos &) {}

    // A column that the form does not have counts as 0, so Total and Anotar can serve the
    // different forms alike.
    double SeTiver(const char *coluna) const { return nClientDataSet.FindField(coluna) ? Valor(coluna) : 0; }
    double Total() const
    {
        // A nominal value of 1000 with interest 10, fine 20 and discount 5 gives 1025.
        return RoundValor(Valor("Nominal") + Valor("Juros") + Valor("Multa") + SeTiver("Acrescimo") + SeTiver("Variacao")
                          - Valor("Desconto"));
    }
    void Totalizar() { nClientDataSet[Tipo == paRepasse ? "TotalPagar" : "ValorTotal"] = Total(); }
    // A title of 1000 with 400 paid leaves 600. Propor offers this value and Anotar compares with
    // it for equality, so both must take it from here, rounded in the same way.
    static double EmAberto(const TnClientDataSet &t) { return RoundValor(t["VALORTITULO"].AsFloat() - t["PAGO"].AsFloat()); }

private:
    // What is settled for one person. Integracao points to Lista, so a lot must not be copied or
    // moved once Gravar has linked the two.
    struct TnLote {
        TnVenListaTitulos Lista;
        TnIntegracaoVenFpr Integracao;
    };

    QString SelectAbertos() const
    {
        const auto [colunas, juncoes] = Complemento();
        // Summed from the settlements themselves, with 0 for a title that has none. Because it is
        // a column of the statement, a payment stored meanwhile also shows up as a difference in
        // ConferirAbertos.
        const QString pago = QString("(select coalesce(sum(B.VALORBAIXA), 0) from %1 B where %2) PAGO, ")
                                 .arg(TabelasDe(Tipo).Baixas, MesmoTitulo(Tipo, "B", "T"));
        // Titles of cancelled sales are left out. The order is by position: 4 is the due day, 2
        // the sale and 3 the number of the title.
        return SelectTitulos(Tipo, pago + colunas,
                             juncoes + " left join VENDA VE on VE.CODIGOESCRIT = T.CODIGOESCRIT and VE.CODIGOVENDA = T.CODIGOVENDA")
            + QString(" and VE.DATACANCELAMENTO is null and T.%1 in (1, 2) and T.DATAVENCIMENTO <= :ATE order by 4, 2, 3")
                  .arg(TabelasDe(Tipo).Situacao);
    }
    VariantList Filtro() const
    {
        // With no day given, DataFinalAberta takes its place as the limit.
        const TDateTime ate = Param("pVencimento").AsDate();
        return {Escritorio(), Venda(), ate ? ate : DataFinalAberta()};
    }

    bool Propor() override
    {
        // The same parameter becomes the account of each lot in Gravar.
        zIriSFuncoes_U::ValidarContaAnalitica(Param("pCodigoConta").AsInteger());
        return Carregar(Tipo, SelectAbertos(), Filtro(), [this] {
            // The forms have names of their own for the same things.
            const TnClientDataSet &t = *titulos;
            // Each value is read once and offered under the names that the forms use for it.
            const Variant valor = t["VALORTITULO"].AsVariant(), pago = t["PAGO"].AsVariant(), nome = t["NOMEPESSOA"].AsVariant();
            const Variant vencimento = t["VENCIMENTO"].AsVariant();
            // Null means that the join found no title whose money pays this one; the situation
            // then stays blank.
            const QString recebimento =
                t["SITUACAORECEBIMENTO"].IsNull() ? "" : TFprListDescricao::PegarSituacaoDoc(t["SITUACAORECEBIMENTO"].AsInteger());
            // The zeros stand ahead of DataPgto and Nominal, because a change of those two runs
            // Calcular, which may propose other amounts for the same columns.
            return ProporLinha({{"ValorParcela", valor},
                                {"ValorRepassar", valor},
                                {"ValorComissao", valor},
                                {"TotalRecebido", pago},
                                {"TotalRepassado", pago},
                                {"TotalPago", pago},
                                {"DataVencimento", vencimento},
                                {"VencimentoRepasse", vencimento},
                                {"RazaoSocial", nome},
                                {"PessoaPagamento", nome},
                                {"Situacao", recebimento},
                                {"SituacaoRec", recebimento},
                                {"CodigoImovel", TextosDaVenda(t).Imoveis},
                                {"NomeProprietario", TextosDaVenda(t).Proprietarios},
                                {"CodigoPropietario", t["CODIGOPESSOAFIN"].AsVariant()},
                                {"CodigoComissaoPag", t["CODIGOPARCELA"].AsVariant()},
                                {"Desconto", 0},
                                {"Juros", 0},
                                {"Multa", 0},
                                {"DataPgto", Param("pData").AsDate()},
                                {"Nominal", EmAberto(t)}},
                               &t);
        });
    }

    // Turns the current grid row into a title of the list and refuses what cannot be settled.
    // Gravar calls it before its transaction begins, so an error here leaves nothing half written.
    void Anotar(TnVenListaTitulos &lista) const
    {
        const TnClientDataSet &t = Titulo();
        TnTitulosVendas &titulo = Novo(lista, t);
        const auto texto = [](const TnClientDataSet &linha, const char *coluna) {
            return linha.FindField(coluna) ? linha[coluna].AsString() : QString();
        };
        if (titulo.CodigoConta == 0) // it may have been entered since, when storing asked for it
            titulo.CodigoConta = PegarValorCampo("PESSOAGRUPO", "CODIGOCONTA", "CODIGOPESSOAFIN = :PESSOA and TIPOGRUPOPESSOA = :GRUPO",
                                                 {titulo.CodigoPessoaFin, Origens[Tipo].Grupo})
                                     .AsInteger();
        // The balance as it was shown. ConferirAbertos later makes sure that it still holds.
        titulo.Saldo = EmAberto(t);
        titulo.DataLcto = nClientDataSet["DataPgto"].AsDateTime();
        titulo.Nominal = Valor("Nominal");
        titulo.Juro = Valor("Juros");
        titulo.Multa = Valor("Multa");
        titulo.Desconto = Valor("Desconto");
        titulo.Acrescimo = titulo.AcrescContrat = SeTiver("Acrescimo");
        titulo.VariacaoMoeda = SeTiver("Variacao");
        // Only the statement for paSaldo has the column TIPOPROCESSO; the other kinds have a fixed
        // value.
        titulo.TipoProcesso = Tipo == paSaldo ? int(t["TIPOPROCESSO"].AsInteger()) : ppParcela;
        // With 600 open, a nominal value of 200 leaves the title partly paid and 600 settles it.
        // Interest, fine and discount play no part in this.
        titulo.SituacaoDoc = titulo.Nominal < titulo.Saldo ? sdParcial : sdQuitado;
        titulo.Historico = texto(nClientDataSet, "Observacao");
        titulo.NomeProprietario = TextosDaVenda(t).Proprietarios;
        titulo.EnderecoImovel = TextosDaVenda(t).Endereco;
        for (const char *campo : {"Juros", "Multa", "Acrescimo", "Variacao", "Desconto"})
            if (SeTiver(campo) < 0)
                throw Exception(
                    QString("Parcela %1 da venda %2: o campo \"%3\" não pode ser negativo. O que se paga a menos é um desconto.")
                        .arg(titulo.Parcela)
                        .arg(titulo.Cabecalho)
                        .arg(nClientDataSet[campo].Caption()));
        // With 600 open, 600 or anything between 0 and 600 will do, but neither 0 nor 700. The
        // test for equality also lets a balance of 0 be settled with 0.
        const bool valorServe = titulo.Nominal == titulo.Saldo || (titulo.Nominal > 0 && titulo.Nominal < titulo.Saldo);
        if (!titulo.DataLcto || !valorServe || Total() < 0)
            throw Exception(QString("Confira a data, o valor nominal e o desconto da parcela %1 da venda %2.")
                                .arg(titulo.Parcela)
                                .arg(titulo.Cabecalho));
    }

    /// Anotar has read an account that was entered since, and a buyer may pay while the owner's row is on the screen.
    static const char *PodeMudar(const TnClientDataSet &mostrado, const TnClientDataSet &atual)
    {
        // One column at most is excused. The account comes first, so for a row shown without one,
        // a change in the receipt still counts as a change.
        return mostrado["CODIGOCONTA"].IsNull()                     ? "CODIGOCONTA"
            : atual["SITUACAORECEBIMENTO"].AsInteger() == sdQuitado ? "SITUACAORECEBIMENTO"
                                                                    : "";
    }
    /// They must be as they were shown: interest goes by the due day, the entry by the person's account, and an owner gets what the
    /// buyer has paid.
    void ConferirAbertos()
    {
        // The marked sales are locked before anything is read again; in the other order a title
        // could change between the check and the write. It needs the transaction that Gravar has
        // opened.
        ParaCadaMarcada([&] { TravarVenda(Titulo()["CODIGOVENDA"].AsInteger()); });
        // The same statement as in Propor, so a title that was paid off or whose sale was
        // cancelled meanwhile is no longer found, and one paid in part differs in PAGO.
        const auto abertos = ExecutarSQL(SelectAbertos(), Filtro());
        ParaCadaMarcada([&] {
            const TnClientDataSet &t = Titulo();
            if (!abertos->Locate(
                    "CODIGOVENDA;CODIGOPARCELA;CODIGOPESSOAFIN",
                    VariantList{t["CODIGOVENDA"].AsVariant(), t["CODIGOPARCELA"].AsVariant(), t["CODIGOPESSOAFIN"].AsVariant()})
                || !MesmosDados(t, *abertos, PodeMudar(t, *abertos)))
                Alterada(t["CODIGOVENDA"].AsInteger());
        });
    }

    void Gravar() override
    {
        // Keyed by person. The entries of a std::map stay where they are, which keeps the pointer
        // from Integracao to Lista valid until the end.
        std::map<int64_t, TnLote> lotes;
        ParaCadaMarcada([&] { Anotar(lotes[Titulo()["CODIGOPESSOAFIN"].AsInteger()].Lista); });
        for (auto &[pessoa, lote] : lotes) {
            lote.Lista.TipoParcela = Tipo;
            // Brings the titles of one day together, and keeps the order of the grid within a day.
            std::ranges::stable_sort(lote.Lista.ListaTitulos, {}, [](const auto &titulo) { return titulo->DataLcto; });
            lote.Integracao.CodigoEscrit = Escritorio();
            lote.Integracao.ListaTitulos = &lote.Lista;
            lote.Integracao.CodigoContaContraP = {Param("pCodigoConta").AsInteger()};
            // Runs before the transaction opens, so the sales are not locked meanwhile.
            lote.Integracao.Exigir(&TnIntegracaoVenFpr::PedirCheques);
        }

        // One transaction for the lots of all persons: the commit comes only after the last lot is
        // settled and integrated, so a failure in one keeps the others from being stored too.
        TnTransacao transacao;
        ConferirAbertos();
        for (auto &[pessoa, lote] : lotes) {
            // The titles are settled first; the integration then works on the same list.
            lote.Lista.BaixarTitulos();
            lote.Integracao.Exigir(&TnIntegracaoVenFpr::GerarIntegracao);
        }
        transacao.Commit();
        Descartar();
        // Messages wait for the commit, so they speak only of what is stored. They read the lots
        // and no longer the grid.
        for (const auto &[pessoa, lote] : lotes) {
            for (const auto &mensagem : lote.Integracao.ListaMensagens)
                Msg(mensagem.Tipo, mensagem.Mensagem);
            if (!lote.Lista.Mensagem.isEmpty())
                Msg(ntMsgAviso, lote.Lista.Mensagem);
            Avisar(lote.Lista);
        }
    }
};

}

// These kinds do with the defaults: a change of value or day only adds up the total, and nothing
// is said after storing beyond the messages of the lots.
N_CLASSE_COMO(TnVenDPRecebimentoComissao, TnBaixarTitulos<paComissaoRec>);
N_CLASSE_COMO(TnVenDPPagamentoRepasse, TnBaixarTitulos<paRepasse>);
N_CLASSE_COMO(TnVenDPPagamentoComissao, TnBaixarTitulos<paComissaoPag>);

/// Proposes what a part of an instalment bears: its part of the adjustment, the currency's rise, and on all of that interest and fine.
class TnVenDPReceberParcelas : public TnBaixarTitulos<paSaldo> {
    // Brings the terms agreed for the instalment (L), the default rates of the office (O) and the
    // decimals of the currency (M), with 2 decimals where none are known.
    std::pair<QString, QString> Complemento() const override
    {
        return {
            "T.TIPOPROCESSO, T.VALORACRESCIMOCONTRATUAL, T.CODIGOMOEDA, T.VALORCOTACAOMOEDA, coalesce(M.NUMERODECIMAL, 2) NUMERODECIMAL, "
            "L.TIPOACRESCIMO, L.JUROSACRESCIMO, L.MULTAACRESCIMO, O.TAXAJUROPADRAO, O.TAXAMULTAPADRAO",
            "left join FPRMOEDA M on M.CODIGOMOEDA = T.CODIGOMOEDA left join EMPRESACONFIGURACAO O on O.CODIGOESCRIT = T.CODIGOESCRIT "
            "left join VENDAPARCELARECEBERCABGERAR L on L.CODIGOESCRIT = T.CODIGOESCRIT and L.CODIGOVENDA = T.CODIGOVENDA "
            "and L.TIPOPARCELA = T.TIPOPROCESSO and L.SEQPARCELA = T.SEQPARCELA"};
    }

    // Replaces the plain total of the base. The order matters: adjustment and currency come first,
    // because interest and fine are charged on the sum of them.
    void Calcular() override
    {
        using namespace nVenEntidadeCalcularAtraso;
        const TnClientDataSet &t = Titulo();
        const auto de = [&](const char *coluna) { return t[coluna].AsFloat(); };
        const double nominal = Valor("Nominal");
        const TDateTime pagamento = nClientDataSet["DataPgto"].AsDateTime();

        // The part of the contractual adjustment that falls to everything paid up to an amount.
        const auto ate = [&](double pago) { return RoundValor(de("VALORACRESCIMOCONTRATUAL") * Dividir(pago, de("VALORTITULO"))); };
        // The difference of two running totals, so the parts add up to the whole. An adjustment of
        // 10 on a title of 300 paid in three times 100 gives 3.33, then 6.67 - 3.33 = 3.34, then
        // 10 - 6.67 = 3.33. Rounding each part alone would give 9.99.
        const double reajuste = RoundValor(ate(de("PAGO") + nominal) - ate(de("PAGO")));
        Acompanhar("Acrescimo", std::max(0.0, reajuste));
        // Acrescimo cannot be negative, so a part of -5 becomes an Acrescimo of 0 and a Desconto
        // of 5. For other titles Desconto is left alone.
        if (de("VALORACRESCIMOCONTRATUAL") < 0) // the index has fallen
            Acompanhar("Desconto", std::max(0.0, -reajuste));

        const nVenEntidadeVariacaoMoeda::TnVenVariacaoMoeda moeda{t["CODIGOMOEDA"].AsInteger(), de("VALORCOTACAOMOEDA"), de("VALORTITULO"),
                                                                  nominal, int(t["NUMERODECIMAL"].AsInteger())};
        // The quotation is looked up for the payment day. Without a currency, a quotation in the
        // title or a payment day there is no variation.
        const double variacao = moeda.TemMoedaECotacao() && pagamento
            ? moeda.Calcular(nVenSFuncoes_U::PegarValorUltimaCotacaoMoeda(moeda.CodigoMoeda, pagamento).ValorCotacao)
            : 0;
        Acompanhar("Variacao", variacao);

        TnVenCalcularAtraso atraso;
        atraso.DataVcto = t["VENCIMENTO"].AsDateTime();
        atraso.DataBaixa = pagamento;
        atraso.TipoAcrescimo = TnTipoAcrescimoParc(t["TIPOACRESCIMO"].AsInteger());
        // Takes the adjustment with its sign: 100 with an adjustment of -5 and a variation of 3 is
        // charged on 98. These are the amounts just worked out, not what the user may have typed
        // over them.
        atraso.SaldoDevedor = RoundValor(nominal + reajuste + variacao);
        Acompanhar("Juros", atraso.Calcular(de("JUROSACRESCIMO"), de("TAXAJUROPADRAO"), caJuro));
        // Must follow the calculation of interest, which still needs the agreed type.
        atraso.TipoAcrescimo = atraso.TipoAcrescimo == arNenhum ? arNenhum : arFixo; // a fine is charged once
        Acompanhar("Multa", atraso.Calcular(de("MULTAACRESCIMO"), de("TAXAMULTAPADRAO"), caMulta));
        Totalizar();
    }

    /// Transfers that are made from now on have the currency's rise.
    void Avisar(const TnVenListaTitulos &lista) override
    {
        // Only instalments with a variation above 0 for which a transfer already exists are
        // reported. The list is used because the grid has been given up by then.
        for (const auto &t : lista.ListaTitulos)
            if (const double variacao = DadosDeVenda(*t).VariacaoMoeda; variacao > 0
                && PegarTemRegistro("VENDAPARCELAREPASSE", "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA and CODIGOPARCELA = :PARCELA",
                                    {Escritorio(), t->Cabecalho, t->Parcela}))
                Msg(ntMsgAviso,
                    QString("O repasse da parcela %1 da venda %2 já estava gravado, sem os %3 de variação da moeda. Se ainda não foi pago, "
                            "exclua-o em \"Gerar Repasses aos Proprietários\" (F8) e gere-o de novo.")
                        .arg(t->Parcela)
                        .arg(t->Cabecalho)
                        .arg(Dinheiro(variacao)));
    }
};
N_CLASSE(TnVenDPReceberParcelas);

/// Takes the marked settlements back, and out of their financial transactions.
class TnVenDPCancelarRecebimentoParcelas : public TnMarcarTitulos {
public:
    TnVenDPCancelarRecebimentoParcelas() : TnMarcarTitulos("Baixas", "Alterado") {}

protected:
    void DataModuleCreate() override
    {
        TnMarcarTitulos::DataModuleCreate();
        // The first list covers the current day of the server alone.
        Param("pDataInicial") = Param("pDataFinal") = PegarDataServidor(true);
    }

    // Read from the parameter at each call. A value outside the range is drawn to the nearer end,
    // so the tables chosen by kind are not read out of bounds.
    TnTipoParcela Tipo() const { return TnTipoParcela(std::clamp<int64_t>(Param("pTipoParcela").AsInteger(), paSaldo, paComissaoPag)); }

    QString SelectBaixas() const
    {
        const TnTabelasVenda &t = TabelasDe(Tipo());
        // Variation and adjustment exist only for instalments received. The other kinds return 0
        // under the same names, so Propor can add up the same columns for each kind.
        const QString colunas =
            QString(
                "B.CODIGOBAIXA, B.DATABAIXA DATARECEBIMENTO, B.VALORBAIXA VALORNOMINAL, B.VALORJURO, B.VALORMULTA, B.VALORDESCONTO, X.CODIGOACERTO, ")
            + (Tipo() == paSaldo ? "B.VALORVARIACAOMOEDA VARIACAOMOEDA, B.VALORACRESCIMOCONTRATUAL ACRESCIMO"
                                 : "0 VARIACAOMOEDA, 0 ACRESCIMO");
        // X links a settlement to its financial transaction. The join keeps a settlement without
        // such a link in the list.
        const QString juncoes =
            QString("left join %1 X on %2 and X.CODIGOBAIXA = B.CODIGOBAIXA").arg(t.Links, MesmoTitulo(Tipo(), "X", "B"));
        // "left": from the settlements of those days to their titles.
        const QString de = t.Baixas + (" B left join %1 T on " + MesmoTitulo(Tipo(), "T", "B"));
        // Starts from the where clause of SelectTitulos and narrows it to the days asked for;
        // settlements of one title on one day stay in the order of their numbers.
        return SelectTitulos(Tipo(), colunas, juncoes, de)
            + " and B.DATABAIXA between :DE and :ATE order by B.DATABAIXA, 2, 3, B.CODIGOBAIXA";
    }
    VariantList Filtro() const { return {Escritorio(), Venda(), Param("pDataInicial").AsDate(), Param("pDataFinal").AsDate()}; }

    bool Propor() override
    {
        return Carregar(Tipo(), SelectBaixas(), Filtro(), [this] {
            const TnClientDataSet &b = *titulos;
            // The total is not stored in the row, so it is made up again: 1000 with interest 10,
            // fine 20 and discount 5 shows 1025.
            double total = -b["VALORDESCONTO"].AsFloat();
            for (const char *coluna : {"VALORNOMINAL", "VARIACAOMOEDA", "ACRESCIMO", "VALORJURO", "VALORMULTA"})
                total += b[coluna].AsFloat();
            return ProporLinha({{"Situacao", TFprListDescricao::PegarSituacaoDoc(b["SITUACAOTITULO"].AsInteger())},
                                {"CodigoImovel", TextosDaVenda(b).Imoveis},
                                {"ValorTotal", total}},
                               &b);
        });
    }

    void Gravar() override
    {
        TnVenListaTitulos lista;
        lista.TipoParcela = Tipo();
        TnTransacao transacao;
        // As when settling, the lock comes before the second reading, and both lie within the
        // transaction.
        ParaCadaMarcada([&] { TravarVenda(Titulo()["CODIGOVENDA"].AsInteger(), true); });
        const auto atuais = ExecutarSQL(SelectBaixas(), Filtro());
        // Keyed by sale and instalment, so two cancelled settlements of the same instalment count
        // the owners' money once.
        std::map<std::pair<int64_t, int64_t>, double> repassado; // of each instalment
        ParaCadaMarcada([&] {
            const TnClientDataSet &b = Titulo();
            // Only an instalment of the buyer has transfers to owners that depend on it; for the
            // other kinds the map stays empty and no warning follows.
            if (const int64_t venda = b["CODIGOVENDA"].AsInteger(), parcela = b["CODIGOPARCELA"].AsInteger(); Tipo() == paSaldo)
                repassado[{venda, parcela}] = PegarValorCampo("VENDAPARCELAREPASSEBAIXA", "sum(VALORBAIXA)",
                                                              "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA and CODIGOPARCELA = :PARC",
                                                              {Escritorio(), venda, parcela})
                                                  .AsFloat();
            TnTitulosVendas &titulo = Novo(lista, b);
            titulo.CodigoTituloBaixa = b["CODIGOBAIXA"].AsInteger();
            // The transaction that the settlement belongs to, which the integration needs in order
            // to take it out again.
            titulo.CodigoTransacao = b["CODIGOACERTO"].AsInteger();
            // The number of a cancelled settlement is given again.
            const QString chave = "CODIGOVENDA;CODIGOPARCELA;CODIGOPESSOAFIN;CODIGOBAIXA;CODIGOACERTO;VALORNOMINAL";
            VariantList valores;
            // Names and values come from the same string, so they cannot get out of step.
            for (const QString &coluna : SepararNomes(chave))
                valores.push_back(b[coluna].AsVariant());
            // The settlement must still be there with the same transaction and amount; its number
            // alone would also match a later one.
            if (!atuais->Locate(chave, valores))
                Alterada(titulo.Cabecalho);
        });
        // Cancelling and reverting share the list and the transaction, so neither is stored
        // without the other.
        lista.CancelarTitulos();
        TnIntegracaoVenFpr integracao;
        integracao.CodigoEscrit = Escritorio();
        integracao.ListaTitulos = &lista;
        integracao.Exigir(&TnIntegracaoVenFpr::ReverterIntegracao);
        transacao.Commit();
        Descartar();
        Msg(ntMsgConfirmacao, QString("Baixas canceladas: %1.").arg(lista.ListaTitulos.size()));
        double aosDonos = 0;
        for (const auto &[parcela, valor] : repassado)
            aosDonos += valor;
        // Rounded, so that a tiny remainder of the floating point sum does not raise the warning.
        if (RoundValor(aosDonos) > 0)
            Msg(ntMsgAviso,
                "Os proprietários já receberam " + Dinheiro(aosDonos)
                    + " destas parcelas. Se o comprador não as pagar de novo, acerte com eles a devolução.");
        for (const auto &mensagem : integracao.ListaMensagens)
            Msg(mensagem.Tipo, mensagem.Mensagem);
    }
};
N_CLASSE(TnVenDPCancelarRecebimentoParcelas);

}
