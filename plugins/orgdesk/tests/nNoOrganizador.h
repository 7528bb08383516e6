/*
 * Puts the tests of this plug-in into a program with the organiser active beside its main module,
 * opens the packages they need and creates a company. Linhas turns a dataset or query into one
 * string, so that a test can compare whole results at once.
 */
#pragma once
#include "nDialogos.h"
#include "nAplicacaoDeTeste.h"
#include "nPessoaNoForm.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtilDB.h"

/// A person in the windows of the enterprise product, which has company 1.
class NoOrganizador : public ComJanelas<PessoaNoForm, QApplication> {
protected:
    void SetUp() override
    {
        PessoaNoForm::SetUp();
        // Product and modules are set before the packages open, so that these already find the
        // organiser active.
        Programa().Produto = 0;
        Programa().Modulo = npmnZov;
        Programa().OutrosModulos = {npmnOrg};
        AbrirPacotes({"realtydict", "orgdesk"});
        CriarEmpresa();
    }
    void TearDown() override
    {
        PessoaNoForm::TearDown();
        Selecao().LimparSelecao();
    }

    /// The visible columns, as they are shown.
    static std::string Linhas(TnClientDataSet &dados)
    {
        QStringList linhas;
        dados.ForEach([&] {
            QStringList textos;
            for (int i = 0; i < dados.FieldCount(); ++i)
                if (dados.Fields(i).Visible)
                    textos << dados.Fields(i).Text();
            linhas << textos.join('|');
        });
        return linhas.join('\n').toStdString();
    }
    static std::string Linhas(const QString &sql) { return Linhas(*ExecutarSQL(sql)); }

    TnRespostas respostas;
};
