/*
 * Lets tests work on registries without a keyboard: open them with their forms, enter and save
 * rows, press buttons and read the rows back. Recusa is the centre of it: it runs an action and
 * turns an exception into text, so a test compares strings and an empty one means success. Incluir
 * goes through Alterar, and that through Digitar. The chosen office is shared state, set before
 * each test and cleared after it.
 */
#pragma once
#include "nCadastrosDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nSelecao.h"

/// Office 1 is chosen, and its registries are used as their forms would use them.
class NoCadastro : public BancoDeTeste {
protected:
    using TnValores = std::vector<std::pair<const char *, Variant>>;

    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacotes({"realtydict", "realtydesk", "realtyparties", "realtyaddress"});
        CriarEscritorio(1, "Aurora Imóveis");
        // Comes after the office is created, so that the selection names an existing row.
        Selecao().SetParam("CODIGOESCRIT", 1);
    }
    void TearDown() override
    {
        Selecao().LimparSelecao();
        BancoDeTeste::TearDown();
    }

    // The form is created as well, because Aba and Clicar reach the tabs and buttons through it.
    static TnDMClientDataSet &Abrir(const QString &classe)
    {
        auto &cadastro = dynamic_cast<TnDMClientDataSet &>(ExigirDM(classe));
        cadastro.nClientDataSetOpen();
        cadastro.CriarForm();
        return cadastro;
    }
    static TnDMClientDataSet &Aba(TnDMClientDataSet &mestre, const QString &classe)
    {
        // Finds the tab by the class of its module and creates its form before handing it out. A
        // missing tab raises an exception instead of giving a null.
        for (const TnDetalhe &detalhe : mestre.Form()->Detalhes)
            if (detalhe.Modulo->ClassName() == classe)
                return detalhe.Modulo->CriarForm(), *detalhe.Modulo;
        throw Exception("Falta a aba " + classe);
    }

    /// What the action was refused with, behind the name of the field if there is one; empty when it passed.
    static QString Recusa(const std::function<void()> &acao)
    {
        try {
            // EnField comes first: the general handler would lose the name of the field.
            acao();
        } catch (const EnField &erro) {
            return erro.Campo + ' ' + erro.Message();
        } catch (const Exception &erro) {
            return erro.Message();
        }
        return {};
    }
    static void Digitar(TnDMClientDataSet &cadastro, const TnValores &valores)
    {
        // Incluir arrives here with a row just appended, and Edit has to leave that insertion as
        // it is.
        cadastro.nClientDataSet.Edit();
        for (const auto &[campo, valor] : valores)
            cadastro.Campo(campo) = valor;
    }
    /// Saves the current row with these values. After a refusal the person gives up.
    static QString Alterar(TnDMClientDataSet &cadastro, const TnValores &valores)
    {
        const QString recusa = Recusa([&] {
            Digitar(cadastro, valores);
            cadastro.nClientDataSet.Post();
        });
        // After a refusal this drops the typed values, so the next call starts from the stored
        // row.
        cadastro.nClientDataSet.Cancel();
        return recusa;
    }
    static QString Incluir(TnDMClientDataSet &cadastro, const TnValores &valores)
    {
        // Append may be refused itself. Going on would then write the values into the row that
        // happened to be current.
        const QString recusa = Recusa([&] { cadastro.nClientDataSet.Append(); });
        return recusa.isEmpty() ? Alterar(cadastro, valores) : recusa;
    }
    static void Sair(TnDMClientDataSet &cadastro, const QString &campo) { cadastro.PegarDefinicao(campo).OnExit(cadastro.Campo(campo)); }
    // Presses the first button with this caption. "desligado" and "sem botão" tell a disabled
    // button and a missing one apart from a refusal.
    static QString Clicar(TnDM &modulo, const QString &caption)
    {
        for (const auto &botao : modulo.Form()->Botoes())
            if (botao->Caption == caption)
                return botao->Enabled() ? Recusa([&] { botao->Execute(); }) : "desligado";
        return "sem botão";
    }
    /// The values of all rows: "1|Ana; 2|Bia".
    static QString Linhas(TnDMClientDataSet &modulo, const QString &campos)
    {
        QStringList linhas;
        modulo.nClientDataSet.ForEach([&] {
            QStringList valores;
            // Text gives the value as it is displayed, so a flag reads "Não" and not its stored
            // digit.
            for (const QString &campo : campos.split(';'))
                valores << modulo.Campo(campo).Text();
            linhas << valores.join('|');
        });
        return linhas.join("; ");
    }
};
