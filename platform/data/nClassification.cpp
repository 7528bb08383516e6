/*
 * Checks against the stored table whether a row may take, change or leave its place in a
 * hierarchical chart. Validar() and ValidarExclusao() read the row from the dataset and pass it to
 * the Check methods, which combine two tests: ChecarLugar() for the new place and
 * ChecarSubordinadas() for rows below the old one. Both rest on queries through
 * PegarTemRegistro(), and a refusal leaves as an EnField exception.
 */
#include "nClassification.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"

namespace {

constexpr int Titulo = 1;

}

void TnClassification::Validar(const TnClientDataSet &dados) const
{
    const QString classificacao = dados[Classificacao].AsString();
    const int64_t tipo = dados[TipoConta].AsInteger();
    if (dados.State() == dsInsert)
        CheckInsert(classificacao, tipo);
    else
        CheckUpdate(classificacao, tipo, dados[ChaveLocal].OldValue());
}

void TnClassification::ValidarExclusao(const TnClientDataSet &dados) const { CheckDelete(dados[ChaveLocal].OldValue()); }

void TnClassification::CheckInsert(const QString &classificacao, int64_t tipo) const
{
    if (Ativar)
        ChecarLugar({classificacao, tipo == Titulo}, {});
}

void TnClassification::CheckUpdate(const QString &classificacao, int64_t tipo, const Variant &chave) const
{
    if (!Ativar)
        return;
    const TnLinha nova{classificacao, tipo == Titulo};
    if (chave.IsNull()) // it had no place in the chart so far
        return ChecarLugar(nova, {});
    const TnLinha antiga = Gravada(chave);
    if (antiga.Classificacao == nova.Classificacao && antiga.Titulo == nova.Titulo)
        return;
    // A title with rows below may neither move nor become analytic, so the old place is tested
    // before the new one.
    ChecarSubordinadas(antiga);
    ChecarLugar(nova, chave);
}

void TnClassification::CheckDelete(const Variant &chave) const
{
    if (Ativar && !chave.IsNull())
        ChecarSubordinadas(Gravada(chave));
}

TnClassification::TnLinha TnClassification::Gravada(const Variant &chave) const
{
    // The constant 1 as third column tells a missing row from one whose own columns are null.
    const Variant linha =
        PegarValorCampo(NomeTabela, QString("%1, %2, 1").arg(Classificacao, TipoConta), ChaveLocal + " = :CHAVE", {chave});
    if (linha[2].IsNull())
        Recusar(MsgNaoEncontrada);
    return {linha[0].AsString(), linha[1].AsInteger() == Titulo};
}

void TnClassification::ChecarLugar(const TnLinha &linha, const Variant &chave) const
{
    if (Existe(linha.Classificacao, true, chave))
        Recusar(linha.Titulo ? MsgTituloExistente : MsgAnaliticaSinteticaIgual);
    const bool unica = linha.Titulo || !ChaveLocal.compare(Classificacao, Qt::CaseInsensitive);
    if (unica && Existe(linha.Classificacao, false, chave))
        Recusar(MsgTituloExistente);

    // For 1.01.003 a title 1.01 must exist. A row on the first level has nothing above it and
    // falls under the two PrimeiroNivel switches instead.
    const QString acima = RetirarUltimoNivelClassificacao(linha.Classificacao);
    if (acima.isEmpty()) {
        if (!linha.Titulo && PrimeiroNivel1 && !PrimeiroNivelAnalitico)
            Recusar(MsgCom1NivelDevemSerTitulo);
    } else if (!Existe(acima, true, chave)) {
        Recusar(linha.Titulo ? MsgFaltaTituloNivelAnterior : MsgFaltaTitulo);
    }
}

void TnClassification::ChecarSubordinadas(const TnLinha &linha) const
{
    // Position 1 means that the classification begins with the text. The added dot keeps 1.01 from
    // matching 1.010, while 1.01.003 matches.
    if (linha.Titulo
        && PegarTemRegistro(NomeTabela, QString("{fn LOCATE(:INICIO, %1)} = 1").arg(Classificacao), {linha.Classificacao + '.'}))
        Recusar(MsgComSubordinadasNoPlano);
}

bool TnClassification::Existe(const QString &classificacao, bool titulo, const Variant &exceto) const
{
    // A null type counts as 0 and so as analytic.
    QString condicao =
        QString("%1 = :CLASSIFICACAO and coalesce(%2, 0) %3 %4").arg(Classificacao, TipoConta, titulo ? "=" : "<>").arg(Titulo);
    VariantList valores{classificacao};
    if (!exceto.IsNull()) {
        condicao += QString(" and %1 <> :CHAVE").arg(ChaveLocal);
        valores.push_back(exceto);
    }
    return PegarTemRegistro(NomeTabela, condicao, valores);
}

void TnClassification::Recusar(const QString &mensagem) const { throw EnField(Classificacao, mensagem); }
