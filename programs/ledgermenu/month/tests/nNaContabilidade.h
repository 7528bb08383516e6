/*
 * Runs the accounting menu in-process for month tests and gives them helpers that act as a user
 * would. SetUp builds the menu, Abrir picks an entry and hands back its module, and Preencher,
 * Incluir and Rodar fill, post or run that module. Escolher goes through the selection dialog
 * instead. Texto and Linhas flatten rows into one string to compare. Questions gather in respostas
 * until Dito takes them.
 */
#pragma once
#include "ledgermenuSMenu_U.h"
#include "nBancoDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDMSelecao.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFrmVisual.h"
#include "nPrograma.h"
#include "nProjeto.h"
#include "nSelecao.h"
#include "nUtilDB.h"

/// An accountant at the program's menu window, on a database that nobody has used. Only what the menu offers is opened, and only
/// fields that a person could change are filled in.
class NaContabilidade : public BancoDeTeste {
protected:
    using TnValores = std::vector<std::pair<const char *, Variant>>;

    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacotes({});
        ledgermenuSMenu_U::ConfigurarPrograma();
        // The chosen company is remembered in the INI across runs, so a leftover would start the
        // menu with a selection already made.
        CriarINIProduto().Apagar("SelecaoEmpresa", "Chaves");
        menu = std::make_unique<ledgermenuSMenu_U::TnZovSMenu>();
        menu->FormCreate();
        menu->FormActivate();
        // Dito also empties the list, so a later call reports only what came after the start.
        ASSERT_EQ(Dito(), "") << "every plug-in opens";
    }
    void TearDown() override
    {
        Sair();
        BancoDeTeste::TearDown();
    }
    // Also usable in mid-test: TearDown calls it again, and resetting an empty pointer does
    // nothing.
    void Sair()
    {
        menu.reset();
        Selecao().LimparSelecao();
    }

    /// Picks the class's entry in the menu. The windows of earlier steps stay open.
    template <class T = TnDMClientDataSet> T &Abrir(const QString &classe)
    {
        TnAction *acao = MainAction("act" + classe);
        if (!acao || !acao->CriarMenu)
            throw Exception(classe + " não está no menu.");
        acao->Execute();
        // A refused entry leaves another form active or none, so the message carries the pending
        // questions as the likely reason.
        if (!menu->FormAtivo() || menu->FormAtivo()->Modulo().ClassName().compare(classe, Qt::CaseInsensitive) != 0)
            throw Exception(classe + " não abriu: " + respostas.Perguntas.join(u'|'));
        return dynamic_cast<T &>(menu->FormAtivo()->Modulo());
    }
    static TnDMClientDataSet &Detalhe(const TnDMClientDataSet &mestre, const QString &classe)
    {
        for (int i = 0; i < mestre.DetalheCount(); ++i)
            if (mestre.GetDetalhes(i)->ClassName().compare(classe, Qt::CaseInsensitive) == 0)
                return *mestre.GetDetalhes(i);
        throw Exception(classe + " não está em " + mestre.ClassName());
    }
    static void Preencher(TnDMCampos &modulo, const TnValores &valores)
    {
        for (const auto &[nome, valor] : valores) {
            TField &campo = modulo.Campo(nome);
            // Asked field by field, after the earlier values are set, so the order of valores can
            // matter. A locked field fails the test but is still filled.
            EXPECT_TRUE(campo.Definicao.Visible && modulo.PodeAlterarEnabled(campo)) << qPrintable(modulo.ClassName()) << '.' << nome;
            campo = valor;
        }
    }
    static TnDMClientDataSet &Incluir(TnDMClientDataSet &cadastro, const TnValores &valores)
    {
        // A record the caller has already begun is completed instead of a second one being
        // started.
        if (cadastro.nClientDataSet.State() != dsInsert)
            cadastro.nClientDataSet.Append();
        Preencher(cadastro, valores);
        cadastro.nClientDataSet.Post();
        return cadastro;
    }
    TnDMClientDataSet &Incluir(const QString &classe, const TnValores &valores) { return Incluir(Abrir(classe), valores); }
    template <class T = TnDMPowerParamGrid> T &Rodar(const QString &classe, const TnValores &parametros)
    {
        T &processo = Abrir<T>(classe);
        Preencher(processo, parametros);
        EXPECT_TRUE(processo.ExecutarPeloUsuario()) << qPrintable(classe);
        return processo;
    }
    static void Escolher(const TnValores &valores)
    {
        QStringList chaves;
        for (const auto &valor : valores)
            chaves << valor.first;
        const auto janela = [&](TnDM &) {
            Preencher(DMSelecao(), valores);
            DMSelecao().Confirmar();
        };
        // Takes the place of showing the window: the fields are filled and confirmed inside
        // ShowSelecionar, while the captured locals are still alive.
        SetMostrador([&](TnDM &modulo) {
            janela(modulo);
            modulo.DestruirForm();
        });
        EXPECT_TRUE(DMSelecao().ShowSelecionar(chaves));
        // Puts back display through the main form, since the lambda above refers to locals that
        // end with this call.
        SetMostrador([](TnDM &modulo) { MainForm()->Mostrar(modulo); });
    }

    /// "11 100.5, 12 -3"; all columns where none are named.
    static std::string Texto(TnClientDataSet &dados, QStringList campos = {})
    {
        // The count is taken once, before the list grows; with named columns it is 0 and the loop
        // is skipped.
        for (int i = 0, quantos = campos.isEmpty() ? dados.FieldCount() : 0; i < quantos; ++i)
            campos << dados.Fields(i).FieldName;
        QStringList linhas;
        dados.ForEach([&] {
            QStringList valores;
            for (const QString &nome : campos)
                valores << (dados[nome].IsNull() ? "-" : dados[nome].AsVariant().AsString());
            linhas << valores.join(u' ');
        });
        return linhas.join(", ").toStdString();
    }
    static std::string Linhas(const QString &sql) { return Texto(*ExecutarSQL(sql)); }
    /// What the program has asked or told since the last time.
    std::string Dito() { return std::exchange(respostas.Perguntas, {}).join(u'|').toStdString(); }

    // Members are built in this order and destroyed in reverse, so the arguments exist before
    // programa and the menu goes before it.
    char nome[6] = "teste", *argumentos[2] = {nome, nullptr};
    int quantos = 1;
    TnAplicacao programa{quantos, argumentos};
    TnRespostas respostas;
    std::unique_ptr<ledgermenuSMenu_U::TnZovSMenu> menu;
};
