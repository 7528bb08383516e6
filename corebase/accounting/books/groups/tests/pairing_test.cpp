/*
 * Checks how a group joins single-sided entries into double ones, and when it reports a gap
 * between debits and credits. Preencher turns a short text into entries and Contas writes the
 * group back in the same form, so that one comparison covers both accounts and order. All entries
 * start with the value 100 and equal key fields, so they can pair unless a test changes one.
 */
#include "nContabilizacao.h"
#include <QStringList>
#include <gtest/gtest.h>

using namespace nContabilizacao;

namespace {

/// Entries as "10/0 0/20": debit and credit account of each.
void Preencher(TGrupoLancamento &grupo, const QString &lancamentos)
{
    for (const QString &contas : lancamentos.split(u' ', Qt::SkipEmptyParts)) {
        TLancamentoBase &lancamento = grupo.AddLancamento();
        lancamento.ContaCtbDebito = contas.section(u'/', 0, 0).toInt();
        lancamento.ContaCtbCredito = contas.section(u'/', 1, 1).toInt();
        lancamento.Valor = 100;
    }
}

std::string Contas(const TGrupoLancamento &grupo)
{
    QStringList contas;
    for (const auto &lancamento : grupo.Lancamentos)
        contas << QString("%1/%2").arg(lancamento->ContaCtbDebito).arg(lancamento->ContaCtbCredito);
    return contas.join(u' ').toStdString();
}

// Account and date keep their defaults, so only centre and side tell these splits apart; the
// service is not part of the key.
TLancamentoGerencialBase Gerencial(int64_t centro, int natureza, double valor, int64_t servico = 0)
{
    TLancamentoGerencialBase gerencial;
    gerencial.CodigoCentroCusto = centro;
    gerencial.Natureza = natureza;
    gerencial.Valor = valor;
    gerencial.CodigoServicoEscrit = servico;
    return gerencial;
}

}

TEST(Pairing, AnEntryJoinsTheFirstEarlierOneOfTheOtherSideAndAnotherAccount)
{
    // In the sixth case 0/10 can't join the entries on its own account 10 and takes 11/0; then
    // 0/20 and 0/30 take the two 10/0 in order.
    const std::pair<const char *, const char *> casos[] = {
        {"", ""},
        {"10/0 0/20", "10/20"},
        {"0/20 10/0", "10/20"},
        {"10/0 0/10", "10/0 0/10"},
        {"10/0 11/0 0/20", "10/20 11/0"},
        {"10/0 10/0 11/0 0/10 0/20 0/30", "10/20 10/30 11/10"},
        {"10/20 0/30 0/0 40/0", "10/20 40/30 0/0"},
    };
    for (const auto &[antes, depois] : casos) {
        TGrupoLancamento grupo;
        Preencher(grupo, antes);
        grupo.GerarPartidasDobradas();
        EXPECT_EQ(Contas(grupo), depois) << antes;
        grupo.GerarPartidasDobradas();
        EXPECT_EQ(Contas(grupo), depois) << antes;
    }
}

TEST(Pairing, EntriesThatDifferInAnyPartOfTheKeyStayApart)
{
    // Each change touches the second entry alone: one differing field, even a cent in the value,
    // must keep the two apart.
    void (*const mudancas[])(TLancamentoBase &) = {
        [](TLancamentoBase &l) { l.CodigoEmpresa = 2; }, [](TLancamentoBase &l) { l.CodigoEstab = 2; },
        [](TLancamentoBase &l) { l.DataLcto += 1; },     [](TLancamentoBase &l) { l.OrigemLcto = "FN"; },
        [](TLancamentoBase &l) { l.CodigoHistCtb = 2; }, [](TLancamentoBase &l) { l.ComplHistCtb = "x"; },
        [](TLancamentoBase &l) { l.Valor = 100.01; },
    };
    for (const auto mudar : mudancas) {
        TGrupoLancamento grupo;
        Preencher(grupo, "10/0 0/20");
        mudar(*grupo.Lancamentos[1]);
        grupo.GerarPartidasDobradas();
        EXPECT_EQ(Contas(grupo), "10/0 0/20");
    }
}

TEST(Pairing, TheEarlierEntryTakesOverSplitsAndRelatedRecords)
{
    struct TnComBens : TLancamentoBase {
        QString Grupo, Bens;
        QString GetChaveLcto() const override { return TLancamentoBase::GetChaveLcto() + u';' + Grupo; }
        // The cast holds because the group makes all its entries with one function, here the one
        // for TnComBens.
        void TransferirRelac(TLancamentoBase &outro) override { Bens += static_cast<TnComBens &>(outro).Bens; }
    };
    TGrupoLancamento grupo(NovoLancamento<TnComBens>);
    Preencher(grupo, "10/0 0/30 0/20");
    const auto bem = [&](size_t i) -> TnComBens & { return dynamic_cast<TnComBens &>(*grupo.Lancamentos[i]); };
    bem(0).Bens = "a";
    bem(1).Grupo = "outro";
    bem(2).Bens = "c";
    bem(0).AddGerencial(Gerencial(1, 1, 60, 7));
    // Filled in only after it was added, this split is never merged: the later 2:1:6 stays beside
    // 2:1:40.
    bem(0).AddGerencial() = Gerencial(2, 1, 40);
    bem(2).AddGerencial(Gerencial(1, 1, 5, 8));
    bem(2).AddGerencial(Gerencial(2, 1, 6));
    bem(2).AddGerencial(Gerencial(1, -1, 100));
    grupo.GerarPartidasDobradas();

    EXPECT_EQ(Contas(grupo), "10/20 0/30");
    EXPECT_EQ(bem(0).Bens, "ac");
    QStringList gerenciais;
    for (const auto &g : bem(0).Gerenciais)
        gerenciais << QString("%1:%2:%3:%4").arg(g->CodigoCentroCusto).arg(g->Natureza).arg(g->Valor).arg(g->CodigoServicoEscrit);
    // Centre 1 on side 1 becomes 60 + 5 = 65 and keeps service 7 of the earlier split.
    EXPECT_EQ(gerenciais.join(u' ').toStdString(), "1:1:65:7 2:1:40:0 1:-1:100:0 2:1:6:0");
}

TEST(Pairing, ADifferenceCountsFromOneCent)
{
    TGrupoLancamento grupo;
    EXPECT_FALSE(grupo.PossuiDiferenca());
    Preencher(grupo, "10/0 0/20 10/20");
    grupo.Lancamentos[0]->Valor = 100.001;
    grupo.Lancamentos[1]->Valor = 100.004;
    EXPECT_FALSE(grupo.PossuiDiferenca());
    // Against 100.001 the raw gap is 0.009 and already counts as a cent; the 0.003 before did not.
    grupo.Lancamentos[1]->Valor = 100.01;
    EXPECT_TRUE(grupo.PossuiDiferenca());
}
