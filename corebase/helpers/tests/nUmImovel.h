/*
 * Lays down, on top of the test database, one office with a single property and the address rows
 * it hangs on, so that tests built on it start from the same known rows. Beside it stands a helper
 * that turns a thrown exception into text a test can compare.
 */
#pragma once
#include "nCadastrosDeTeste.h"
#include "nExcecoes.h"

constexpr int Escrit = 1, Casa = 10;

/// An office with one house.
struct UmImovel : BancoDeTeste {
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEscritorio(1);
        Executar("insert into TIPOLOGRADORO values (1, 'Rua')");
        Executar("insert into LOGRADORO values (1, 'São João & Filhos')");
        Executar("insert into BAIRRO values (1, 'Água Verde')");
        CriarMunicipio(1, "Joinville", "SC", 1);
        // The address needs the codes of street, district and town inserted above, and the
        // property below needs address 7.
        Executar(
            "insert into ENDERECO (CODIGOENDERECO, CODIGOMUNICIPIO, CODIGOBAIRRO, CODIGOTIPOLOGRADORO, CODIGOLOGRADORO, COMPLEMENTO) values (7, 1, 1, 1, 1, 'Bloco #2')");
        Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, DSTPIMOVEL, TIPOIMOVEL) values (1, 'Casa', 0)");
        Executar(
            "insert into IMOVEL (CODIGOESCRIT, CODIGOIMOVEL, CODIGOTPIMOVEL, CODIGOENDERECO, NRENDERECO, NEGOCIACAO, OPCAO) values (1, 10, 1, 7, '120-A', 0, '0')");
    }
};

/// What an action that has to fail says; nothing when it goes through.
template <class Acao> QString Recusa(const Acao &acao)
{
    try {
        acao();
    } catch (const std::exception &erro) {
        return MensagemDe(erro);
    }
    return {};
}
