/*
 * Runs a modal window around the form that edits the group details of one asset. Closing works
 * both ways: the form ends the window through AoFechar, and the window asks the form before it
 * ends.
 */
#include "nPatFrmDetalhesDoGrupo.h"
#include "nDireitoModulo.h"
#include "nExcecoes.h"
#include "nFrmCadastro.h"
#include "nPatServicosGrupo.h"
#include <QApplication>
#include <QDialog>
#include <QLayout>

using nPatServicosGrupo::TnPatServicosGrupo;

namespace nPatFrmDetalhesDoGrupo {
namespace {

struct TnJanela final : QDialog {
    using QDialog::QDialog;
    TnFrmCadastro *Form = nullptr;

    void done(int resultado) override
    {
        // accept() and Escape both arrive here, so the form can settle its edits first; false
        // keeps the window open.
        if (Form->SairDoRegistro())
            QDialog::done(resultado);
    }
};

}

void EditarDetalhesDoGrupo(const TnDMClientDataSet &bens)
{
    TnJanela janela(QApplication::activeWindow());
    janela.Form = TnPatServicosGrupo::ServicosGrupo().CriarCadastroGrupo(bens.Campo("CODIGOBEM").AsInteger(),
                                                                         bens.Campo("CODIGOGRUPO").AsInteger(), &janela);
    // done() uses Form unchecked, so exec() must not start without it.
    if (!janela.Form)
        throw Exception("O bem não pertence a um grupo que tenha detalhes.");
    TnDMClientDataSet &detalhes = janela.Form->Cadastro();
    const bool podeAlterar = UsuarioPode(bens, ndAlterar);
    detalhes.ConfigurarActionForm({nActFAlterar}, podeAlterar);
    detalhes.Form()->FecharAfterPost = true;
    janela.Form->AoFechar = [&] { janela.accept(); };
    janela.setWindowTitle(detalhes.Caption());
    janela.layout()->setContentsMargins({});
    janela.Form->FocarInicio();
    janela.exec();
}

}
