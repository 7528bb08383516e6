/*
 * A fixture for tests that drive registries as a person would. SetUp fixes the clock and creates
 * the basic rows; Abrir then puts one module in dm, and the writing helpers act on that module,
 * turning a refusal into text to compare. Dialogs are answered from the queue in respostas, which
 * must be empty at the end.
 */
#pragma once
#include "nCadastrosDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nServidorDeTeste.h"
#include "nUtilDB.h"
#include <gmock/gmock.h>

/// An accounting office on 15/06/2024 with one company, whose head office is in Blumenau.
class EscritorioContabil : public BancoDeTeste {
protected:
    using Valores = std::vector<std::pair<const char *, Variant>>;

    void SetUp() override
    {
        BancoDeTeste::SetUp();
        Programa().Produto = 0;
        Programa().Modulo = npmnZov;
        AbrirPacotes({"realtydict", "gemtools", "gemdesk"});
        FixarRelogio(EncodeDate(2024, 6, 15));
        CriarEmpresa();
        // Reaches the establishments that exist by now; a test that creates more must set these
        // fields for them itself if it needs them.
        Executar("update ESTAB set CODIGOTABFERIADO = 1, TIPOREGIST = 5, DESCRATIVFEDESTAB = 'Outras'");
        Executar("insert into ATIVFEDERAL (CODIGOATIVFEDERAL, DESCRATIVFEDERAL) values ('6201-5/01', 'Programas')");
        Executar("insert into NATURJURIDICA values (2062, 'Limitada')");
    }
    void TearDown() override
    {
        EXPECT_TRUE(respostas.Fila.empty()) << "a question was not asked";
        dm.reset();
        FixarRelogio({});
        Selecao().LimparSelecao();
        BancoDeTeste::TearDown();
    }

    /// A registry or consultation, as a person has it.
    TnClientDataSet &Abrir(const char *classe, bool comForm = true)
    {
        // Replaces the module of an earlier call, so a dataset reference obtained from that call
        // is no longer valid.
        dm = ExigirDMNovo<TnDMClientDataSet>(classe);
        dm->nClientDataSetOpen();
        if (comForm)
            dm->CriarForm();
        return dm->nClientDataSet;
    }
    void Preencher(const Valores &valores) const
    {
        // Incluir has already called Append here, so Edit must leave an inserted row in that
        // state.
        dm->nClientDataSet.Edit();
        for (const auto &[campo, valor] : valores)
            dm->Campo(campo) = valor;
    }
    /// "FIELD: refusal"; empty when the row was saved.
    QString Gravar(const Valores &valores = {}, std::initializer_list<QString> ditas = {})
    {
        // Questions are cleared per save, so a test sees those of its latest save only.
        respostas.Perguntas.clear();
        respostas.Fila = ditas;
        try {
            Preencher(valores);
            dm->nClientDataSet.Post();
        } catch (const EnField &erro) {
            return erro.Campo + ": " + erro.Message();
        } catch (const Exception &erro) {
            return erro.Message();
        }
        return {};
    }
    QString Incluir(const Valores &valores, std::initializer_list<QString> ditas = {})
    {
        // Drops a row that a refused save left open; Gravar alone would go on correcting it.
        dm->nClientDataSet.Cancel();
        dm->nClientDataSet.Append();
        return Gravar(valores, ditas);
    }
    QString Texto(const char *campo) const { return dm->Campo(campo).AsString(); }
    /// The rows of a statement: "1,a; 2,b".
    static QString Linhas(const QString &sql)
    {
        const auto dados = ExecutarSQL(sql);
        QStringList linhas;
        dados->ForEach([&] {
            QStringList valores;
            for (int i = 0; i < dados->FieldCount(); ++i)
                valores << dados->Fields(i).AsString();
            linhas << valores.join(u',');
        });
        return linhas.join("; ");
    }

    TnRespostas respostas;
    TnDMPtr<TnDMClientDataSet> dm;
};
