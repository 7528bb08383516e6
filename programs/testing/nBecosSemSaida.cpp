/*
 * Walks the modules that the menu can reach and collects the places where a field or button leads
 * to a missing class. BecosSemSaida seeds the class list from the menu actions, then builds each
 * module with its form and passes it to Olhar. That reads fields and details, adds the classes
 * they name to the same list and presses the buttons. The walk ends because no class enters the
 * list twice.
 */
#include "nBecosSemSaida.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFrmVisual.h"
#include "nPrograma.h"
#include "nUtil.h"
#include <QApplication>
#include <QScopeGuard>
#include <QTimer>
#include <QWidget>

namespace {

/// Nobody is there to close a window.
struct TnFechador : QTimer {
    TnFechador()
    {
        // A modal window runs its own event loop and would hold up the button that opened it. The
        // timer still fires inside that loop and closes it within about 20 ms.
        callOnTimeout([] {
            if (QWidget *janela = QApplication::activeModalWidget())
                janela->close();
        });
        start(20);
    }
};

struct TnPercurso {
    std::vector<const TnClasse *> Classes;
    QStringList Becos;

    void Alcancar(const QString &nome)
    {
        // Unknown names are passed over here; a missing look-up is reported by the caller.
        if (const TnClasse *classe = ProcurarClasse(nome); classe && std::ranges::find(Classes, classe) == Classes.end())
            Classes.push_back(classe);
    }
    void Olhar(const TnDM &modulo, const TnClientDataSet &dados)
    {
        for (int i = 0; i < dados.FieldCount(); ++i) {
            const TField &campo = dados.Fields(i);
            const TnFieldDefinicao &d = campo.Definicao;
            // A field without a look-up is skipped whole, so its other links aren't followed
            // either.
            if (!campo.Visible || d.LinkLookupDataSetNome.isEmpty())
                continue;
            if (!ProcurarClasse(d.LinkLookupDataSetNome))
                Becos << QString("%1.%2 > %3").arg(modulo.ClassName(), campo.FieldName, d.LinkLookupDataSetNome);
            for (const QString &classe : {d.LinkLookupDataSetNome, d.LinkLookupCadastro, d.LinkDirecionaCadastro})
                Alcancar(classe);
        }
    }
    /// Most buttons want a row or a choice first. What counts is a module that isn't there.
    void Apertar(TnDM &modulo)
    {
        const TnFechador fechador;
        // Form and button count are read again at each turn, since a press may change them. A
        // module without a form has nothing to press.
        for (size_t i = 0; modulo.Form() && i < modulo.Form()->Botoes().size(); ++i) {
            TnAcaoForm &botao = *modulo.Form()->Botoes()[i];
            if (!botao.Visible())
                continue;
            const QString nome = QString("%1 [%2]").arg(modulo.ClassName(), botao.Caption);
            // One of the two only marks a notice as read, and the other says what it lacks: nobody types on unawares.
            if (SepararNomes(botao.ShortCut).contains("F7") && !InStrArray(modulo.ClassName(), {"TnVKDDPLerAviso", "TnIncDPLancarEstoque"}))
                Becos << nome + ": com F7 escolhe-se a empresa";
            // New for each button, so that the messages read below belong to this press alone.
            TnRespostas respostas;
            QString dito;
            try {
                botao.Execute();
            } catch (const std::exception &erro) {
                dito = QString::fromUtf8(erro.what());
            }
            dito += respostas.Perguntas.join(u'\n');
            // From a text with falta o módulo "TnX", the part between the first quotes after the
            // phrase is taken: TnX.
            if (const qsizetype falta = dito.indexOf("falta o módulo"); falta >= 0)
                Becos << nome + " > " + dito.mid(falta).section('"', 1, 1);
        }
    }
    void Olhar(TnDM &modulo)
    {
        // The casts aren't exclusive: a module of several kinds is read once for each, and
        // repeated findings are dropped at the end.
        if (const auto *campos = dynamic_cast<TnDMCampos *>(&modulo))
            Olhar(modulo, campos->Dados());
        if (const auto *grade = dynamic_cast<TnDMPowerParamGrid *>(&modulo))
            Olhar(modulo, grade->nClientDataSet);
        if (auto *registro = dynamic_cast<TnDMClientDataSet *>(&modulo)) {
            Alcancar(registro->CadCons());
            for (int i = 0; i < registro->DetalheCount(); ++i)
                Olhar(*registro->GetDetalhes(i));
        }
        // Buttons come last, because a press may change the data that the steps above read.
        Apertar(modulo);
    }
};

}

QStringList BecosSemSaida()
{
    const TnRespostas respostas;
    SetMostrador({});
    CriarINIProduto().Gravar("Enderecos", "CambioBCB", "https://127.0.0.1:1"); // one form asks the bank as it opens
    // Removes the address however the function is left, also by an exception.
    const auto repor = qScopeGuard([] { CriarINIProduto().Apagar("Enderecos", "CambioBCB"); });
    TnPercurso percurso;
    for (const auto &acao : MenuActions().Itens())
        percurso.Alcancar(acao->Classe);
    // Goes by index because Olhar appends to this vector, which may move its elements and would
    // invalidate iterators.
    for (size_t i = 0; i < percurso.Classes.size(); ++i) {
        const auto modulo = CriarDMNovo(percurso.Classes[i]->Nome);
        // Declared outside the try so that the form lives on while Olhar presses its buttons, and
        // after the module so that it is destroyed first.
        decltype(CriarFrm(*modulo)) janela;
        try {
            janela = CriarFrm(*modulo);
        } catch (const Exception &) { // one that wants a service first still has its fields
        }
        percurso.Olhar(*modulo);
    }
    percurso.Becos.removeDuplicates();
    return percurso.Becos;
}
