/*
 * Prepares a database with two persons and three addresses for tests of the person registries, and
 * offers two helpers to open a registry and to save its row. A refused save leaves the row in
 * editing, so a test can correct it and save again.
 */
#pragma once
#include "nCadastrosDeTeste.h"
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nPrograma.h"

/// Persons 1, with a CPF, and 2, a foreigner; address 1 in Brazil, 2 and 3 abroad and here.
class DaPessoa : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacote("realtydict");
        AbrirPacote("realtydesk");
        CriarPessoa(1, "Ana Souza", 1);
        CriarPessoa(2, "John Smith", 4);
        Executar(
            "insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC, CEPMUNIC) values ('SC', 1, 10, 'Blumenau', '89.010-000')");
        CriarMunicipio(20, "Lisboa", "EX", 1);
        Executar("insert into BAIRRO values (1, 'Velha')");
        Executar("insert into LOGRADORO values (1, 'Sete de Setembro')");
        Executar("insert into TIPOLOGRADORO values (1, 'Rua')");
        // Numbers the addresses 1, 2 and 3 in the order of the list, so address 2 gets
        // municipality 20, in the state EX.
        for (const int municipio : {10, 20, 10})
            Executar("insert into ENDERECO select coalesce(max(CODIGOENDERECO), 0) + 1, ?, 1, 1, 1, null, null, null from ENDERECO",
                     {municipio});
    }
    void TearDown() override
    {
        // Modules are destroyed before the packages of their classes close. The program's state is
        // then reset, so that nothing set by one test reaches the next.
        DestruirTodosDM();
        FecharPacote("realtydesk");
        FecharPacote("realtydict");
        Programa() = {};
        BancoDeTeste::TearDown();
    }
    static TnDMClientDataSet &Cadastro(const QString &classe)
    {
        auto &cadastro = dynamic_cast<TnDMClientDataSet &>(ExigirDM(classe));
        cadastro.nClientDataSetOpen();
        return cadastro;
    }
    static QString Gravar(TnDMClientDataSet &cadastro)
    {
        // Only refusals that name a field become text; others leave the helper.
        try {
            cadastro.nClientDataSet.Post();
        } catch (const EnField &erro) {
            return erro.Campo + u' ' + erro.Message();
        }
        return {};
    }
};
