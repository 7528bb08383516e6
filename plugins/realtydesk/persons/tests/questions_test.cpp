/*
 * Runs two small dialogs of the persons' package as a user would: the list of a person's contacts,
 * and the question for a single value.
 */
#include "nNoProcesso.h"
#include "zIriSFuncoes_U.h"

using Perguntas = NoProcesso;

TEST_F(Perguntas, ContactsAreListedByKind)
{
    CriarPessoa(2, "Bia");
    // The third contact belongs to person 1 and must not appear.
    for (const VariantList &contato : {VariantList{2, 1, 0, "9999"}, {2, 2, 7, "bia@example.org"}, {1, 1, 7, "aurora@example.org"}})
        Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (?, ?, ?, ?)", contato);
    // No interval means all kinds; 7..9 leaves out the telephone, which is of kind 0.
    for (const auto &[tipos, linhas] : {std::pair{"", "0|9999; 7|bia@example.org"}, {"7..9", "7|bia@example.org"}})
        EXPECT_EQ(Linhas(Rodar<TnDMPowerParamGrid>("TnMobDPConsultaPessoaContato", {{"pCodigoPessoaFin", 2}, {"pTipoPessoaContato", tipos}})
                             .nClientDataSet,
                         "TipoPessoaContato;Contato"),
                  linhas);
}

TEST_F(Perguntas, OneValueIsAskedFor)
{
    // The first question takes the typed 1; the second is cancelled and gives back its default, 5.
    pessoa->Fila = {"pCODIGOPESSOAFIN=1", "Cancelar"};
    EXPECT_EQ(zIriSFuncoes_U::SolicitarDado("CODIGOPESSOAFIN", "Quem?"), "1");
    EXPECT_EQ(zIriSFuncoes_U::SolicitarDado("CODIGOPESSOAFIN", "Quem?", "5"), "5");
}
