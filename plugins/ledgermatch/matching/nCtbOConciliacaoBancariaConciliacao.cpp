/*
 * Writes and undoes the pairing of statement lines with ledger entries. A pair consists of a mark
 * on the entry's side, a row in CONCBANCLCTOBANC and a flag on the line; Vincular queues the three
 * and TnSeparacao takes them back. Conciliar and Desconciliar work on the ticked rows of two
 * grids: under the company's lock they compare these with the tables, run the queued block,
 * commit, and then bring the grids up to date. Inserir keeps what a description was matched with,
 * for later booking.
 */
#include "nCtbOConciliacaoBancariaLinha.h"
#include "nNumerosLctoCtb.h"
#include "nOuNulo.h"
#include "nTransacao.h"
#include "nUtil.h"

namespace nCtbOConciliacaoBancaria_U {

namespace {

// Chave and AlterarLinha supply their values in this order of columns, so the three have to change
// together.
constexpr auto DaLinha = "CODIGOEMPRESA = ? and CODIGOESTAB = ? and CONTACTB = ? and DATALCTOBANC = ? and SEQLCTOBANC = ?";
constexpr auto DaRelacao = "CODIGOEMPRESA = ? and CONTACTB = ? and DESCRICAOBANCARIA = ?";

// Each side has its own mark, as a transfer between two banks is reconciled once for each. "2" is
// reconciled and "0" open. A column name cannot be a parameter, hence the built text.
void MarcarLado(TBlockCommand &bloco, int64_t empresa, int64_t chave, bool debito, const char *marca)
{
    bloco.Add(
        QString("update LCTOCTB set %1 = ? where CODIGOEMPRESA = ? and CHAVELCTOCTB = ?").arg(debito ? "LCTOCONCILDEB" : "LCTOCONCILCRED"),
        {marca, empresa, chave});
}

/// The row loses its tick and joins a group.
void Concluir(TnClientDataSet &grid, bool conciliada, const QString &grupo)
{
    auto &linha = grid.PegarMapper<TnLinhaMap>();
    TnEdicao edicao(grid);
    linha.SELECIONADO = 0;
    linha.CONCILIADO = int(conciliada);
    linha.ID = grupo;
    edicao.Post();
}

}

TRecLctoBancario LinhaDe(const TClientDataSetLctosBancariosMap &l)
{
    return {l.CODIGOEMPRESA.AsInteger(), l.CODIGOESTAB.AsInteger(),      l.VALOR.AsFloat(),
            l.DOCUMENTO.AsString(),      l.DESCRICAOBANCARIA.AsString(), l.CONTACTB.AsInteger(),
            l.DATALCTOBANC.AsDateTime(), l.SEQLCTOBANC.AsInteger(),      l.CHAVELCTOCTB.AsInteger()};
}

// NATURLCTO gives the sign: an amount of 50 with -1 becomes -50, the signed form that the grid's
// VALOR already has.
TRecLctoBancario LinhaDe(const TCurLctosBancariosMap &l)
{
    return {l.CODIGOEMPRESA.AsInteger(), l.CODIGOESTAB.AsInteger(), double(l.NATURLCTO.AsInteger()) * l.VALORLCTO.AsFloat(),
            l.NUMERODCTO.AsString(),     l.DESCRBANCO.AsString(),   l.CONTACTB.AsInteger(),
            l.DATALCTOBANC.AsDateTime(), l.SEQLCTOBANC.AsInteger(), l.CHAVELCTOCTB.AsInteger()};
}

// The key goes behind valores, as the where clause follows the set clause: "CHAVELCTOCTB = ?" with
// 77 binds 77 and then the five key values. atribuicao becomes part of the statement, so callers
// give fixed text and pass values apart.
void AlterarLinha(TBlockCommand &bloco, const TRecLctoBancario &linha, const QString &atribuicao, VariantList valores)
{
    valores.insert(valores.end(), {linha.CodigoEmpresa, linha.CodigoEstab, linha.ContaCtb, linha.DataLctoBanc, linha.SeqLctoBanc});
    bloco.Add("update CONCBANCLCTO set " + atribuicao + " where " + DaLinha, valores);
}

void Vincular(TBlockCommand &bloco, const TRecLctoBancario &linha, int64_t chave, bool debito)
{
    MarcarLado(bloco, linha.CodigoEmpresa, chave, debito, "2"); // first: it takes the company's lock
    bloco.Add("insert into CONCBANCLCTOBANC (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATALCTOBANC, SEQLCTOBANC, CHAVELCTOCTB) "
              "values (?, ?, ?, ?, ?, ?)",
              {linha.CodigoEmpresa, linha.CodigoEstab, linha.ContaCtb, linha.DataLctoBanc, linha.SeqLctoBanc, chave});
    AlterarLinha(bloco, linha, "CONCILLCTOCTB = '1'");
}

// Answers true when a relation was queued, and needs SetBlockCommand first. The table does not
// show what bloco still holds, so a caller with several lines has to keep track of repeated
// descriptions itself.
bool TnConciliacaoBancariaRelacaoExtratoLctoSqlInsert::Inserir(const TRecRelacaoExtratoLcto &relacao)
{
    if (Trim(relacao.DescricaoBancaria).isEmpty()
        || PegarTemRegistro("RELACAOEXTRATOLCTO", DaRelacao, {relacao.CodigoEmpresa, relacao.ContaCtb, relacao.DescricaoBancaria}))
        return false;
    // The counterpart is the side that is not the bank's account: with debit 11, credit 42 and
    // bank account 11 it is 42. With 0 there is nothing to learn.
    const int64_t contrapartida =
        PegarValorCampo("LCTOCTB L join BANCOCONTA B on B.CODIGOEMPRESA = L.CODIGOEMPRESA and B.CODIGOESTAB = L.CODIGOESTAB",
                        "case when B.CONTACTB = L.CONTACTBDEB then L.CONTACTBCRED else L.CONTACTBDEB end",
                        "L.CODIGOEMPRESA = ? and L.CODIGOESTAB = ? and L.CHAVELCTOCTB = ? and B.CODIGOCONTABANCARIA = ?",
                        {relacao.CodigoEmpresa, relacao.CodigoEstab, relacao.ChaveLctoCtb, relacao.ContaBancaria})
            .AsInteger();
    if (contrapartida == 0)
        return false;
    // The fixed 1 goes into AVALIARDESCR, so TnRelacoes takes the text as a whole description and
    // not as a piece.
    bloco->Add("insert into RELACAOEXTRATOLCTO (CODIGOEMPRESA, CONTACTB, CODIGOHISTCTB, DESCRICAOBANCARIA, AVALIARDESCR, CONTACTBCPART, "
               "CATEGORIALCTOCTB) values (?, ?, ?, ?, 1, ?, ?)",
               {relacao.CodigoEmpresa, relacao.ContaCtb, OuNulo(relacao.CodigoHistCtb), relacao.DescricaoBancaria, contrapartida,
                OuNulo(relacao.Categoria)});
    return true;
}

// ---- by hand

namespace {

[[noreturn]] void Mudou(const QString &quem)
{
    throw Exception(quem + " mudou desde que a conferência foi aberta. Processe-a de novo para ver como está.");
}

VariantList Chave(const TRecLctoBancario &linha)
{
    return {linha.CodigoEmpresa, linha.CodigoEstab, linha.ContaCtb, linha.DataLctoBanc, linha.SeqLctoBanc};
}

/// Refuses a row that is no longer open, or reconciled, as it is shown. The company's lock is held.
void ConferirLinha(const TClientDataSetLctosBancariosMap &linha)
{
    const Variant agora = PegarValorCampo("CONCBANCLCTO", "CONCILLCTOCTB", DaLinha, Chave(LinhaDe(linha)));
    if (agora.IsNull() || (agora.AsInteger() == 1) != linha.Conciliada())
        Mudou("A linha \"" + linha.DESCRICAOBANCARIA.AsString() + "\" do extrato");
}

/// An entry that was corrected meanwhile gets its new amount.
void ConferirLcto(TnClientDataSet &grid)
{
    auto &lcto = grid.PegarMapper<TClientDataSetLctosContabeisMap>();
    const bool debito = lcto.ORIGEM.AsString() == "D";
    // The condition asks for the account on the side shown, so an entry moved to another account
    // or side finds no row and is refused like a deleted one. agora[0] is the amount, agora[1] the
    // mark of that side.
    const Variant agora =
        PegarValorCampo("LCTOCTB", debito ? "VALORLCTOCTB, LCTOCONCILDEB" : "VALORLCTOCTB, LCTOCONCILCRED",
                        QString("CODIGOEMPRESA = ? and CHAVELCTOCTB = ? and %1 = ?").arg(debito ? "CONTACTBDEB" : "CONTACTBCRED"),
                        {lcto.CODIGOEMPRESA.AsInteger(), lcto.CODIGO.AsInteger(), lcto.CONTACTB.AsInteger()});
    if (agora[0].IsNull() || (agora[1].AsString() == "2") != lcto.Conciliada())
        Mudou("O lançamento " + lcto.CODIGO.AsString());
    // The table's amount has no sign: a credit of 80 is compared and stored as -80. Conciliar
    // needs the correction before it adds up the ticked rows.
    if (const double valor = (debito ? 1 : -1) * agora[0].AsFloat(); RoundValor(valor) != RoundValor(lcto.VALOR.AsFloat())) {
        TnEdicao edicao(grid);
        lcto.VALOR = valor;
        edicao.Post();
    }
}

/// A line and one of its entries.
struct TnVinculo {
    // Vinculos fills just the key fields here; amount, document and description stay unset.
    TRecLctoBancario Linha;
    int64_t Chave = 0;
    bool Debito = false;
};

// condicao is written with the aliases V for the link and L for the entry. DEBITO tells on which
// side of the entry the line's account stands, and so which mark has to be cleared.
std::vector<TnVinculo> Vinculos(const QString &condicao, const VariantList &valores)
{
    std::vector<TnVinculo> vinculos;
    const auto lidos = ExecutarSQL("select V.CODIGOEMPRESA, V.CODIGOESTAB, V.CONTACTB, V.DATALCTOBANC, V.SEQLCTOBANC, V.CHAVELCTOCTB, "
                                   "case when L.CONTACTBDEB = V.CONTACTB then 1 else 0 end DEBITO from CONCBANCLCTOBANC V "
                                   "join LCTOCTB L on L.CODIGOEMPRESA = V.CODIGOEMPRESA and L.CHAVELCTOCTB = V.CHAVELCTOCTB where "
                                       + condicao,
                                   valores);
    const TnClientDataSet &v = *lidos;
    lidos->ForEach([&] {
        TnVinculo vinculo{{}, v["CHAVELCTOCTB"].AsInteger(), v["DEBITO"].AsInteger() == 1};
        vinculo.Linha.CodigoEmpresa = v["CODIGOEMPRESA"].AsInteger();
        vinculo.Linha.CodigoEstab = v["CODIGOESTAB"].AsInteger();
        vinculo.Linha.ContaCtb = v["CONTACTB"].AsInteger();
        vinculo.Linha.DataLctoBanc = v["DATALCTOBANC"].AsDateTime();
        vinculo.Linha.SeqLctoBanc = v["SEQLCTOBANC"].AsInteger();
        vinculos.push_back(vinculo);
    });
    return vinculos;
}

}

// Expects extrato to stand on the line in question. Entries are signed, so 130 and -30 fit a line
// of 100. Both values are rounded first, as adding doubles leaves small remainders.
void TnConciliacaoBancariaConciliacao::ValidarValorLctosContabeis() const
{
    const auto &lcto = clone->PegarMapper<TnLinhaMap>();
    double soma = 0;
    clone->ForEach([&] { soma += lcto.Selecionada() ? lcto.VALOR.AsFloat() : 0; });
    if (const double valor = (*extrato)["VALOR"].AsFloat(); RoundValor(valor) != RoundValor(soma))
        throw Exception(QString("Valor dos Lançamentos Contábeis: %1 difere do valor do Extrato Bancário: %2!")
                            .arg(FormatFloat(FormatoValor, soma), FormatFloat(FormatoValor, valor)));
}

void TnConciliacaoBancariaConciliacao::Conciliar()
{
    if (!extrato->Locate("SELECIONADO", 1))
        throw Exception("Nenhum Extrato Bancário selecionado!");
    if (!clone->Locate("SELECIONADO", 1))
        throw Exception("Nenhum Lançamento Contábil selecionado!");

    const auto &atual = extrato->PegarMapper<TClientDataSetLctosBancariosMap>();
    const auto &lcto = clone->PegarMapper<TClientDataSetLctosContabeisMap>();
    const TRecLctoBancario linha = LinhaDe(atual);
    TnTransacao transacao;
    TravarEmpresaCtb(linha.CodigoEmpresa);
    ConferirLinha(atual);
    std::vector<TnClientDataSet::TBookmark> marcados; // a new amount can move its row
    clone->ForEach([&] {
        if (lcto.Selecionada())
            marcados.push_back(clone->GetBookmark());
    });
    for (const auto &marcado : marcados) {
        clone->GotoBookmark(marcado);
        ConferirLcto(*clone);
    }
    ValidarValorLctosContabeis();

    TBlockCommand bloco;
    int selecionados = 0;
    clone->ForEach([&] {
        selecionados += lcto.Selecionada();
        // An entry that is reconciled already counts towards the sum but gets no second link.
        if (lcto.Selecionada() && !lcto.Conciliada())
            Vincular(bloco, linha, lcto.CODIGO.AsInteger(), lcto.ORIGEM.AsString() == "D");
    });
    // If the ticked entries were all reconciled before, nothing is queued yet and the line still
    // needs its flag. The test has to precede Inserir, whose statement would make the count differ
    // from 0.
    if (bloco.Count() == 0)
        AlterarLinha(bloco, linha, "CONCILLCTOCTB = '1'");
    // With several entries, no single history and counterpart belongs to the text. The fields are
    // read from the row where clone stands, which the bookmark loop has placed on the one ticked
    // entry.
    if (selecionados == 1)
        Container().Resolve<IConciliacaoBancariaRelacaoExtratoLctoSqlInsert>()->SetBlockCommand(bloco).Inserir(
            {linha.CodigoEmpresa, linha.CodigoEstab, linha.DescricaoBancaria, lcto.CONTACTB.AsInteger(), lcto.CODIGO.AsInteger(),
             lcto.CODIGOHISTCTB.AsInteger(), atual.CATEGORIA.AsInteger(), contaBancaria});
    bloco.ExecutarComTransacao();
    transacao.Commit();

    // Ticks and groups change after the commit, so a failed write leaves the selection standing.
    // The entries take the line's ID, which makes them one group on screen.
    const QString grupo = atual.ID.AsString();
    Concluir(*extrato, true, grupo);
    clone->ForEach([&] {
        if (lcto.Selecionada())
            Concluir(*clone, true, grupo);
    });
}

namespace {

/// The statements that part the ticked rows of both grids. A link may lead out of what the grids show, and goes too; one that leads
/// to a row without a tick is new: a colleague has paired that row meanwhile.
class TnSeparacao {
public:
    TnSeparacao(TnClientDataSet &extrato, TnClientDataSet &lctos) : extrato(extrato), lctos(lctos)
    {
        extrato.ForEach([&] {
            linhasNaTela.insert(linha.ID.AsString());
            if (!linha.Selecionada())
                outrasLinhas.insert(linha.ID.AsString());
        });
        lctos.ForEach([&] {
            lctosNaTela.insert(lcto.CODIGO.AsInteger());
            if (!lcto.Selecionada())
                outrosLctos.insert(lcto.CODIGO.AsInteger());
        });
    }

    // The order matters: both loops can add to doGrupo, and the last one then frees the entries
    // that the grid does not show. A link met twice just repeats the same update and delete.
    void Gravar()
    {
        lctos.ForEach([&] {
            if (lcto.Selecionada() && lcto.Conciliada())
                SoltarLcto();
        });
        extrato.ForEach([&] {
            if (linha.Selecionada() && linha.Conciliada())
                SoltarLinha();
        });
        for (const TnVinculo &vinculo : doGrupo)
            if (!lctosNaTela.contains(vinculo.Chave))
                SoltarLado(vinculo.Linha.CodigoEmpresa, vinculo.Chave, vinculo.Linha.ContaCtb, vinculo.Debito);
        bloco.ExecutarComTransacao();
    }

private:
    void SoltarLcto()
    {
        ConferirLcto(lctos);
        const int64_t empresa = lcto.CODIGOEMPRESA.AsInteger(), chave = lcto.CODIGO.AsInteger(), conta = lcto.CONTACTB.AsInteger();
        // Follows the entry's links to their lines. A line on screen without a tick stops the
        // work; one outside the screen is reopened too, once, and its group is read so that Gravar
        // can free its other entries.
        for (const TnVinculo &vinculo :
             Vinculos("V.CODIGOEMPRESA = ? and V.CHAVELCTOCTB = ? and V.CONTACTB = ?", {empresa, chave, conta})) {
            const QString id = Identidade(Chave(vinculo.Linha));
            if (outrasLinhas.contains(id))
                Mudou("O lançamento " + lcto.CODIGO.AsString());
            if (!linhasNaTela.contains(id) && linhasDeFora.insert(id).second) {
                AlterarLinha(bloco, vinculo.Linha, "CONCILLCTOCTB = '0'");
                LerGrupo(vinculo.Linha);
            }
        }
        SoltarLado(empresa, chave, conta, lcto.ORIGEM.AsString() == "D");
    }

    void SoltarLinha()
    {
        ConferirLinha(linha);
        const TRecLctoBancario atual = LinhaDe(linha);
        LerGrupo(atual);
        // doGrupo also holds groups read earlier, so the links are narrowed to this line before
        // its entries are looked up among those without a tick.
        for (const TnVinculo &vinculo : doGrupo)
            if (Chave(vinculo.Linha) == Chave(atual) && outrosLctos.contains(vinculo.Chave))
                Mudou("A linha \"" + atual.DescricaoBancaria + "\" do extrato");
        AlterarLinha(bloco, atual, "CONCILLCTOCTB = '0'");
        // Parting a line also forgets the relation stored for its exact description, so that later
        // booking does not take it from there.
        bloco.Add(QString("delete from RELACAOEXTRATOLCTO where ") + DaRelacao,
                  {atual.CodigoEmpresa, atual.ContaCtb, atual.DescricaoBancaria});
    }

    // The mark is one per side and not per line, so the entry's links to the account's lines go
    // together.
    void SoltarLado(int64_t empresa, int64_t chave, int64_t conta, bool debito)
    {
        MarcarLado(bloco, empresa, chave, debito, "0");
        bloco.Add("delete from CONCBANCLCTOBANC where CODIGOEMPRESA = ? and CHAVELCTOCTB = ? and CONTACTB = ?", {empresa, chave, conta});
    }

    void LerGrupo(const TRecLctoBancario &daLinha)
    {
        const auto vinculos = Vinculos(
            "V.CODIGOEMPRESA = ? and V.CODIGOESTAB = ? and V.CONTACTB = ? and V.DATALCTOBANC = ? and V.SEQLCTOBANC = ?", Chave(daLinha));
        doGrupo.insert(doGrupo.end(), vinculos.begin(), vinculos.end());
    }

    // These stand before linha and lcto because members are initialised in the order of
    // declaration, and both maps are taken from these references.
    TnClientDataSet &extrato, &lctos;
    const TClientDataSetLctosBancariosMap &linha = extrato.PegarMapper<TClientDataSetLctosBancariosMap>();
    const TClientDataSetLctosContabeisMap &lcto = lctos.PegarMapper<TClientDataSetLctosContabeisMap>();
    TBlockCommand bloco;
    std::set<QString> linhasNaTela, outrasLinhas, linhasDeFora; // the second are those without a tick
    std::set<int64_t> lctosNaTela, outrosLctos;
    std::vector<TnVinculo> doGrupo; ///< of the lines that are parted
};

}

void TnConciliacaoBancariaDesconciliar::Desconciliar()
{
    const auto &linha = extrato->PegarMapper<TClientDataSetLctosBancariosMap>();
    const auto &lcto = lctos->PegarMapper<TClientDataSetLctosContabeisMap>();
    if (extrato->IsEmpty() && lctos->IsEmpty())
        return;
    TnTransacao transacao;
    TravarEmpresaCtb((extrato->IsEmpty() ? lcto.CODIGOEMPRESA : linha.CODIGOEMPRESA).AsInteger());
    TnSeparacao(*extrato, *lctos).Gravar();
    transacao.Commit();

    // Looked for one at a time: a person may have ordered the grid by what changes here.
    const auto soltar = [](TnClientDataSet &grid, const auto &grupo) {
        grid.SaveBookmark();
        // Concluir clears the tick that Locate looks for, so each turn finds another row and the
        // loop ends when none is left.
        while (grid.Locate("SELECIONADO", 1))
            Concluir(grid, false, grupo());
        grid.RestoreBookmark();
    };
    soltar(*extrato, [&] { return linha.ID.AsString(); });
    // A freed entry goes back to company and key as its ID, the same that Carregar gives to an
    // entry without a line.
    soltar(*lctos, [&] { return Identidade({lcto.CODIGOEMPRESA.AsVariant(), lcto.CODIGO.AsVariant()}); });
}

}
