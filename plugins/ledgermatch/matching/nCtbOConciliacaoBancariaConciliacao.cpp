#include "nCtbOConciliacaoBancariaLinha.h"
#include "nOuNulo.h"
#include "nTransacao.h"
#include "nUtil.h"

namespace nCtbOConciliacaoBancaria_U {

namespace {

constexpr auto DaRelacao = "CODIGOEMPRESA = ? and CONTACTB = ? and DESCRICAOBANCARIA = ?";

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
    return {l.CODIGOEMPRESA.AsInteger(),    l.CODIGOESTAB.AsInteger(), l.VALOR.AsFloat(),           l.DOCUMENTO.AsString(),
            l.DESCRICAOBANCARIA.AsString(), l.CONTACTB.AsInteger(),    l.DATALCTOBANC.AsDateTime(), l.SEQLCTOBANC.AsInteger()};
}

TRecLctoBancario LinhaDe(const TCurLctosBancariosMap &l)
{
    return {l.CODIGOEMPRESA.AsInteger(), l.CODIGOESTAB.AsInteger(), double(l.NATURLCTO.AsInteger()) * l.VALORLCTO.AsFloat(),
            l.NUMERODCTO.AsString(),     l.DESCRBANCO.AsString(),   l.CONTACTB.AsInteger(),
            l.DATALCTOBANC.AsDateTime(), l.SEQLCTOBANC.AsInteger()};
}

void AlterarLinha(TBlockCommand &bloco, const TRecLctoBancario &linha, const QString &atribuicao, VariantList valores)
{
    valores.insert(valores.end(), {linha.CodigoEmpresa, linha.CodigoEstab, linha.ContaCtb, linha.DataLctoBanc, linha.SeqLctoBanc});
    bloco.Add("update CONCBANCLCTO set " + atribuicao
                  + " where CODIGOEMPRESA = ? and CODIGOESTAB = ? and CONTACTB = ? and DATALCTOBANC = ? and SEQLCTOBANC = ?",
              valores);
}

void Vincular(TBlockCommand &bloco, const TRecLctoBancario &linha, int64_t chave, bool debito)
{
    MarcarLado(bloco, linha.CodigoEmpresa, chave, debito, "2"); // first: it takes the company's lock
    bloco.Add("insert into CONCBANCLCTOBANC (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATALCTOBANC, SEQLCTOBANC, CHAVELCTOCTB) "
              "values (?, ?, ?, ?, ?, ?)",
              {linha.CodigoEmpresa, linha.CodigoEstab, linha.ContaCtb, linha.DataLctoBanc, linha.SeqLctoBanc, chave});
    AlterarLinha(bloco, linha, "CONCILLCTOCTB = '1'");
}

bool TnConciliacaoBancariaRelacaoExtratoLctoSqlInsert::Inserir(const TRecRelacaoExtratoLcto &relacao)
{
    if (Trim(relacao.DescricaoBancaria).isEmpty()
        || PegarTemRegistro("RELACAOEXTRATOLCTO", DaRelacao, {relacao.CodigoEmpresa, relacao.ContaCtb, relacao.DescricaoBancaria}))
        return false;
    const int64_t contrapartida =
        PegarValorCampo("LCTOCTB L join BANCOCONTA B on B.CODIGOEMPRESA = L.CODIGOEMPRESA and B.CODIGOESTAB = L.CODIGOESTAB",
                        "case when B.CONTACTB = L.CONTACTBDEB then L.CONTACTBCRED else L.CONTACTBDEB end",
                        "L.CODIGOEMPRESA = ? and L.CODIGOESTAB = ? and L.CHAVELCTOCTB = ? and B.CODIGOCONTABANCARIA = ?",
                        {relacao.CodigoEmpresa, relacao.CodigoEstab, relacao.ChaveLctoCtb, relacao.ContaBancaria})
            .AsInteger();
    if (contrapartida == 0)
        return false;
    bloco->Add("insert into RELACAOEXTRATOLCTO (CODIGOEMPRESA, CONTACTB, CODIGOHISTCTB, DESCRICAOBANCARIA, AVALIARDESCR, CONTACTBCPART, "
               "CATEGORIALCTOCTB) values (?, ?, ?, ?, 1, ?, ?)",
               {relacao.CodigoEmpresa, relacao.ContaCtb, OuNulo(relacao.CodigoHistCtb), relacao.DescricaoBancaria, contrapartida,
                OuNulo(relacao.Categoria)});
    return true;
}

// ---- by hand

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
    ValidarValorLctosContabeis();

    const auto &atual = extrato->PegarMapper<TClientDataSetLctosBancariosMap>();
    const auto &lcto = clone->PegarMapper<TClientDataSetLctosContabeisMap>();
    const TRecLctoBancario linha = LinhaDe(atual);
    TBlockCommand bloco;
    int selecionados = 0;
    clone->ForEach([&] {
        selecionados += lcto.Selecionada();
        if (lcto.Selecionada() && !lcto.Conciliada())
            Vincular(bloco, linha, lcto.CODIGO.AsInteger(), lcto.ORIGEM.AsString() == "D");
    });
    if (bloco.Count() == 0)
        AlterarLinha(bloco, linha, "CONCILLCTOCTB = '1'");
    if (selecionados == 1)
        Container().Resolve<IConciliacaoBancariaRelacaoExtratoLctoSqlInsert>()->SetBlockCommand(bloco).Inserir(
            {linha.CodigoEmpresa, linha.CodigoEstab, linha.DescricaoBancaria, lcto.CONTACTB.AsInteger(), lcto.CODIGO.AsInteger(),
             lcto.CODIGOHISTCTB.AsInteger(), atual.CATEGORIA.AsInteger(), contaBancaria});
    bloco.ExecutarComTransacao();

    const QString grupo = atual.ID.AsString();
    Concluir(*extrato, true, grupo);
    clone->ForEach([&] {
        if (lcto.Selecionada())
            Concluir(*clone, true, grupo);
    });
}

void TnConciliacaoBancariaDesconciliar::Desconciliar()
{
    const auto &atual = extrato->PegarMapper<TClientDataSetLctosBancariosMap>();
    const auto &lcto = lctos->PegarMapper<TClientDataSetLctosContabeisMap>();
    TBlockCommand bloco;
    lctos->ForEach([&] {
        if (!lcto.Selecionada() || !lcto.Conciliada())
            return;
        const int64_t empresa = lcto.CODIGOEMPRESA.AsInteger(), chave = lcto.CODIGO.AsInteger();
        MarcarLado(bloco, empresa, chave, lcto.ORIGEM.AsString() == "D", "0");
        bloco.Add("delete from CONCBANCLCTOBANC where CODIGOEMPRESA = ? and CHAVELCTOCTB = ?", {empresa, chave});
    });
    extrato->ForEach([&] {
        if (!atual.Selecionada() || !atual.Conciliada())
            return;
        const TRecLctoBancario linha = LinhaDe(atual);
        AlterarLinha(bloco, linha, "CONCILLCTOCTB = '0'");
        bloco.Add(QString("delete from RELACAOEXTRATOLCTO where ") + DaRelacao,
                  {linha.CodigoEmpresa, linha.ContaCtb, linha.DescricaoBancaria});
    });
    bloco.ExecutarComTransacao();

    // Looked for one at a time: a person may have ordered the grid by what changes here.
    const auto soltar = [](TnClientDataSet &grid, const auto &grupo) {
        grid.SaveBookmark();
        while (grid.Locate("SELECIONADO", 1))
            Concluir(grid, false, grupo());
        grid.RestoreBookmark();
    };
    soltar(*extrato, [&] { return atual.ID.AsString(); });
    soltar(*lctos, [&] { return Identidade({lcto.CODIGOEMPRESA.AsVariant(), lcto.CODIGO.AsVariant()}); });
}

}
