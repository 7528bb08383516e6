/*
 * Checks the guards that undo unfinished work when a scope is left: transaction levels, grouped
 * writes, edits of a row, and caches tied to the connection. Each test leaves a scope early or by
 * an exception and then looks at what remains in BAIRRO or in a counter.
 */
#include "nBancoDeTeste.h"
#include "nExcecoes.h"
#include "nTransacao.h"
#include "nUtilitarios.h"

namespace {

struct Guardas : BancoDeTeste {
    // The name is the code as text, which the edit test relies on when it expects "1" back.
    static void Incluir(int codigo) { Executar("insert into BAIRRO values (?, ?)", {codigo, QString::number(codigo)}); }
    static QString Gravados() { return Valor("select list(CODIGOBAIRRO) from (select CODIGOBAIRRO from BAIRRO order by 1)").AsString(); }
};

}

TEST_F(Guardas, ALevelThatIsLeftWithoutCommitIsUndoneWithWhatWasLeftOpenInIt)
{
    TnTransacao externa;
    Incluir(1);
    {
        TnTransacao interna;
        Incluir(2);
        // This third level is opened by hand and never closed; leaving interna must undo rows 3
        // and 2 together.
        nDMConexao.StartTransaction();
        Incluir(3);
    }
    {
        TnTransacao encerrada;
        // The level is already closed when the guard ends, so the guard must not roll back externa
        // as well.
        nDMConexao.RollBack();
    }
    externa.Commit();
    EXPECT_FALSE(nDMConexao.InTransaction());
    EXPECT_EQ(Gravados(), "1");
}

TEST_F(Guardas, AFailedWriteNamesItsCauseOnce)
{
    const auto falhar = [] {
        Incluir(1);
        throw std::runtime_error("disco cheio");
    };
    // After the prefix, [^P]* admits no capital P before the cause, so a second "Problema" added
    // by the outer call would fail the match.
    EXPECT_THAT([&] { GravarEmTransacao([&] { GravarEmTransacao(falhar); }); },
                testing::ThrowsMessage<Exception>(testing::MatchesRegex("Problema ao gravar os dados: [^P]*disco cheio.*")));
    // Abort has to pass through as EAbort, without the message about a failed write.
    EXPECT_THROW(GravarEmTransacao(Abort), EAbort);
    EXPECT_FALSE(nDMConexao.InTransaction());
    EXPECT_EQ(Gravados(), "");
}

TEST_F(Guardas, AnEditThatIsNotPostedIsCancelled)
{
    Incluir(1);
    const auto bairros = nDMConexao.ExecuteQuery("select * from BAIRRO");
    {
        // No Post follows, so the end of the scope cancels the change.
        TnEdicao edicao(*bairros);
        (*bairros)["NOMEBAIRRO"] = "Velha";
    }
    EXPECT_EQ((*bairros)["NOMEBAIRRO"].AsString(), "1");
    {
        TnEdicao edicao(*bairros, TnEdicao::Nova);
        (*bairros)["CODIGOBAIRRO"] = 2;
        (*bairros)["NOMEBAIRRO"] = "Velha";
        edicao.Post();
    }
    EXPECT_EQ(bairros->RecordCount(), 2);
}

TEST_F(Guardas, CachesEndWithTheConnectionButOutliveAReconnection)
{
    struct TnContador : TnUtilitarioBase {
        int Vezes = 0;
        void Liberar() override { ++Vezes; }
    } cache;
    RegistrarUtilitarios(cache);
    // A reconnection must keep the caches; only Desconectar releases them, and just once.
    nDMConexao.Reconectar();
    EXPECT_EQ(cache.Vezes, 0);
    nDMConexao.Desconectar();
    EXPECT_EQ(cache.Vezes, 1);
}
