/*
 * Runs the history of a user against a test database, with the answers to the dialogs given in
 * advance. Alterar repeats the order of calls around a post, and Historico returns the resulting
 * rows as one string to compare. The tests cover which changes ask for a date, how an earlier date
 * is refused, and what happens without a date and on deletion.
 */
#include "nFolhaDeTeste.h"
#include "nUsuarioHistoricoControle_U.h"

namespace {

class UserHistory : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO, CUSTOHORA, HORADIARIA, DATAALTERACAO) "
                 "values (7, 'ANA', 'Ana', 'x', 10, 480, '2024-01-10')");
        // Another user's row with a later date: if the check didn't filter by user, it would
        // refuse each date given below.
        Executar("insert into USUARIOHISTORICO (CODIGOUSUARIO, DATAHISTORICO, CUSTOHORA) values (0, '2030-01-01', 1)");
        usuario = ExecutarSQL("select * from USUARIO where CODIGOUSUARIO = 7");
        controle.CodigoUsuario = 7;
    }
    void Incluir()
    {
        controle.CriarUsuarioHistoricoInserir(*usuario);
        controle.InserirUsuarioHistorico(*usuario);
    }
    /// As the registry does it.
    bool Alterar(const char *campo, const Variant &valor)
    {
        usuario->Edit();
        (*usuario)[campo] = valor;
        // Must come before Post, while the dataset still tells new values from old ones.
        controle.CriarUsuarioHistoricoAlterar(*usuario);
        if (!controle.VerificarUsuarioHistoricoAlterar(*usuario))
            return usuario->Cancel(), false;
        usuario->Post();
        usuario->ApplyUpdates();
        controle.AlterarUsuarioHistorico(*usuario);
        return true;
    }
    static std::string Historico()
    {
        // Columns are parted by | and rows by ;, the oldest first. The cast keeps decimals out of
        // the expected text.
        return Linhas("select DATAHISTORICO, TEMPOTOLERANCIA, cast(CUSTOHORA as integer), HORADIARIA from USUARIOHISTORICO "
                      "where CODIGOUSUARIO = 7 order by 1");
    }

    std::unique_ptr<TnClientDataSet> usuario;
    nUsuarioHistoricoControle_U::TUsuarioHistoricoControle controle;
};

TEST_F(UserHistory, OnlyTheThreeFiguresAskForADate)
{
    // One answer for each change of a figure; the change of name before them must use up none.
    TnRespostas respostas{"pData=01/03/2024", "pData=01/04/2024", "pData=01/04/2024"};
    Incluir();
    EXPECT_TRUE(Alterar("NOMEUSUARIOCOMPL", "Ana Maria"));
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
    EXPECT_TRUE(Alterar("CUSTOHORA", 12));
    EXPECT_TRUE(Alterar("HORADIARIA", 360));
    EXPECT_TRUE(Alterar("TEMPOTOLERANCIA", 5)); // on the latest date: that row is replaced
    EXPECT_EQ(Historico(), "10/01/2024|0|10|480;01/03/2024|0|12|480;01/04/2024|5|12|360");
}

TEST_F(UserHistory, AnEarlierDateIsRefusedAndTheLatestNamed)
{
    Incluir();
    // The first change takes two answers: 09/01 is refused, then cancelled. The second takes
    // three: 01/01 is refused, another date is chosen, and 11/01 passes.
    TnRespostas respostas{"pData=09/01/2024", "Cancelar", "pData=01/01/2024", "Informar Data", "pData=11/01/2024"};
    EXPECT_FALSE(Alterar("CUSTOHORA", 12));
    EXPECT_TRUE(respostas.Perguntas.last().endsWith("Usuario com data superior.\r\nInforme uma data maior ou igual a \"10/01/2024\"."));
    // Called although the person gave up: no date is waiting, so the history must stay as it was.
    controle.AlterarUsuarioHistorico(*usuario);
    EXPECT_EQ(Historico(), "10/01/2024|0|10|480");
    EXPECT_TRUE(Alterar("CUSTOHORA", 13));
    EXPECT_EQ(Historico(), "10/01/2024|0|10|480;11/01/2024|0|13|480");
}

TEST_F(UserHistory, BeginsAtDayZeroWithoutADateAndGoesWithItsUser)
{
    usuario->Edit();
    (*usuario)["DATAALTERACAO"].Clear();
    Incluir();
    EXPECT_EQ(PegarQtdRegistro("USUARIOHISTORICO", "DATAHISTORICO = DATE '1899-12-30'"), 1);
    controle.ExcluirUsuarioHistorico(7);
    // The row of user 0 remains, so the deletion kept to its own user.
    EXPECT_EQ(Linhas("select CODIGOUSUARIO from USUARIOHISTORICO"), "0");
}

}
