#pragma once
#include "nLivrosDeTeste.h"
#include "nAplicacaoDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nPessoaNoForm.h"
#include <QDialog>

/// The same books, with windows.
class LivrosNaTela : public ComJanelas<LivrosSobre<PessoaNoForm>, QApplication> {
protected:
    /// Answers questions from its queue, and does this at each form that is waited for.
    struct NoModal : TnRespostas {
        using TnRespostas::TnRespostas;
        std::function<void(TnDMClientDataSet &)> Acao = [](auto &) {};
        int Vezes = 0;
        QString Titulo;

        bool ShowModal(TnDM &modulo) override
        {
            ++Vezes;
            const auto form = Mostrar<TnFrmVisual>(modulo);
            Titulo = form->windowTitle();
            Acao(dynamic_cast<TnDMClientDataSet &>(modulo));
            return false;
        }
    };
};
