/*
 * Gives the tests of persons an empty database with the two plug-ins open, and short ways to fetch
 * a registry, type a row and catch a refusal. Modules are destroyed before their plug-ins close,
 * and selection and program settings are reset, so that no test passes its state on.
 */
#pragma once
#include "nBancoDeTeste.h"
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nSelecao.h"

/// The plug-in on an empty database.
class Pessoas : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        Abrir();
    }
    void TearDown() override
    {
        Fechar();
        Selecao().LimparSelecao();
        Programa() = {};
        BancoDeTeste::TearDown();
    }
    static void Abrir()
    {
        AbrirPacote("realtydict");
        AbrirPacote("realtyparties");
    }
    static void Fechar()
    {
        DestruirTodosDM();
        FecharPacote("realtyparties");
        FecharPacote("realtydict");
    }
    static TnDMClientDataSet &Cadastro(const QString &classe)
    {
        auto &cadastro = dynamic_cast<TnDMClientDataSet &>(ExigirDM(classe));
        cadastro.nClientDataSetOpen();
        return cadastro;
    }
    /// A row as a person types it.
    static void Incluir(TnDMClientDataSet &cadastro, std::initializer_list<std::pair<const char *, const char *>> valores)
    {
        cadastro.nClientDataSet.Append();
        for (const auto &[campo, texto] : valores)
            cadastro.Campo(campo).SetText(texto);
        cadastro.nClientDataSet.Post();
    }
    // Runs the action and gives the refused field and its message, such as "INSCFEDERAL Já
    // existe…". Other kinds of exception pass through and fail the test.
    template <class Acao> static QString Recusa(Acao acao)
    {
        try {
            acao();
        } catch (const EnField &erro) {
            return erro.Campo + u' ' + erro.Message();
        }
        return "nothing was refused";
    }
};
