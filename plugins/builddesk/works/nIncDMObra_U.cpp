/*
 * Keeps a work, its phases, its budgets and the budget lines consistent with one another. Phases
 * hang on the work and lines on the budget through CriarDetalhe, which takes the master's primary
 * key. Checks on a work or a phase run before it is stored and throw to stop it, while the figures
 * of a budget are recomputed after each of its lines is written.
 */
#include "nDMClientDataSet.h"
#include "nIncMesmoEmpreendimento.h"
#include "nIncNiveis.h"
#include "nIncSFuncoes_U.h"
#include "nPartesDoTodo.h"
#include "nSQLTexto.h"
#include "nUtilDB.h"

using namespace nIncSFuncoes_U;

namespace nIncDMObra_U {

class TnIncDMObra : public TnDMClientDataSet {
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnIncDMObraFase", ChavePrimaria(), "Fases");
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // Bites only when a stored work changes its CODIGOEMPREEND and OBRAFASERATEIO already has
        // rows for it; a new work passes freely.
        nIncMesmoEmpreendimento::Exigir(*this, "OBRAFASERATEIO", "CODIGOOBRA", "Crie outra obra.");
    }
};
N_CLASSE(TnIncDMObra);

/// Phases share the one above them.
class TnIncDMObraFase : public TnDMClientDataSet {
    static constexpr nIncNiveis::TnNiveis Niveis{"OBRAFASE", "CODIGOOBRA", "CODIGOFASE", "CLASSIFICACAO", "na obra"};

    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        ExigirNadaAbaixo(*this, Niveis, Campo("CLASSIFICACAO").AsString());
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        ValidarLugar(*this, Niveis);
        if (const QString acima = Campo("CLASSIFICACAO").AsString().section(u'.', 0, -2) + u'.'; acima != ".")
            ExigirPartesDoTodo(*this, "PERCENTPARTICIPACAO",
                               QString("CLASSIFICACAO starting with %1 and position('.', CLASSIFICACAO, %2) = 0")
                                   .arg(ValorParaSQL(acima))
                                   .arg(acima.size() + 1));
    }
};
N_CLASSE(TnIncDMObraFase);

class TnIncDMObraOrcamento : public TnDMClientDataSet {
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnIncDMObraOrcamentoInsumo", ChavePrimaria(), "Insumos");
        // The handler copies what it captures, since botao and its arguments are gone by the time
        // somebody clicks.
        const auto botao = [&](const char *caption, const char *tecla, auto *exibir) {
            form.CriarToolButton(caption, caption, tecla, [=, this] {
                // A pending edit is settled first, so that the key handed over is the one of a
                // finished row.
                nClientDataSet.CheckBrowseMode();
                if (!nClientDataSet.IsEmpty())
                    exibir(Campo("CODIGOESCRIT").AsInteger(), Campo("CODIGOOBRA").AsInteger(), Campo("DATAORCAMENTO").AsDateTime());
            });
        };
        botao("Por Área", "F6", ExibirCustoOrcadoObraPorArea);
        botao("Por Imóvel", "Ctrl+F6", ExibirCustoOrcadoPorImovel);
        botao("Orçado e Aplicado", "F8", ExibirCustoObraOrcadoAplicado);
    }
};
N_CLASSE(TnIncDMObraOrcamento);

/// The budget's total and the percentages follow its lines.
class TnIncDMObraOrcamentoInsumo : public TnDMClientDataSet {
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
        const int64_t escritorio = linha.NewValue("CODIGOESCRIT").AsInteger(), obra = linha.NewValue("CODIGOOBRA").AsInteger();
        const TDateTime data = linha.NewValue("DATAORCAMENTO").AsDateTime();
        // The total is summed afresh rather than adjusted by a difference, and coalesce makes it 0
        // when no line remains. The single arg fills both %1, so the subquery and the update look
        // at the same budget.
        ExecutarSQLDireto(
            QString(
                "update OBRAORCAMENTO set VALORTOTALORCADO = (select coalesce(sum(VALORTOTAL), 0) from OBRAORCAMENTOINSUMO where %1) where %1")
                .arg("CODIGOESCRIT = :ESCRIT and CODIGOOBRA = :OBRA and DATAORCAMENTO = :DATA"),
            {escritorio, obra, data});
        ExecutarSQLDireto(GetSqlPopulaPercentualOrcadoInsumo(escritorio, obra, data));
        ExecutarSQLDireto(GetSqlArredondarPercentualOrcadoInsumo(escritorio, obra, data));
    }
};
N_CLASSE(TnIncDMObraOrcamentoInsumo);

}
