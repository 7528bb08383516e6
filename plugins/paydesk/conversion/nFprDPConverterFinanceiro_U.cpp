/*
 * Runs the conversion of cash book or bills that the person picked, then lists what it produced.
 * The results are differences: records and report lines are counted before the run and compared
 * afterwards, so both counts must be taken before a migration starts.
 */
#include "nDialogos.h"
#include "nFinIntegracaoFpr.h"
#include "nFinMigracaoContasPagar.h"
#include "nFinMigracaoFpr.h"
#include "nFinSFuncoes_U.h"
#include "nFprDPResultado_U.h"
#include "nUtilArquivo.h"
#include <QFile>
#include <QScopedValueRollback>

using nFinMigracaoContasPagar::TnFinMigracaoContasPagar;

namespace nFprDPConverterFinanceiro_U {

/// Its rows are what the run made, and what it added to the conversion report.
class TnFprDPConverterFinanceiro : public nFprDPResultado_U::TnFprDPResultado {
protected:
    void Listar() override
    {
        enum { LivroCaixa = 1, ContasAPagar, Restantes };
        const int64_t dados = Param("pDados").AsInteger();
        // The answer is the index of the button, so anything but 0, the Sim, stops before a record
        // is touched. The run for what remained does not ask.
        if (dados != Restantes
            && nMessageDlg("A conversão vale para todas as empresas. O que já foi convertido fica como está. Converter agora?",
                           mtConfirmation, {"Sim", "Não"}, 1)
                != 0)
            Abort();

        const QString relatorio = nFinSFuncoes_U::ArquivoIntegracaoFinFpr();
        const qsizetype relatadas = LerLinhas(relatorio).size();
        const int64_t transacoes = PegarQtdRegistro("FPRACERTO"), documentos = PegarQtdRegistro("FPRCONTAPAGARCAB");
        // Logging returns to its earlier state even when a migration throws.
        const QScopedValueRollback logar(nFinIntegracaoFpr::TnFinIntegracaoFprUtil::Logar, true);
        if (dados == LivroCaixa)
            nFinMigracaoFpr::TnFinMigracaoFpr(*this).MigrarDadosCaixa();
        else {
            TnFinMigracaoContasPagar migracao(*this);
            migracao.MigrarSomenteRestantes = dados == Restantes;
            migracao.Migrar();
        }

        QStringList linhas{QString("Transações geradas: %1").arg(PegarQtdRegistro("FPRACERTO") - transacoes),
                           QString("Contas a pagar geradas: %1").arg(PegarQtdRegistro("FPRCONTAPAGARCAB") - documentos)};
        // With 40 lines before the run and 43 after it, only the last three are shown.
        linhas << LerLinhas(relatorio).mid(relatadas);
        if (dados == Restantes)
            linhas << LerLinhas(TnFinMigracaoContasPagar::ArquivoAjustes());
        for (const QString &linha : linhas)
            nClientDataSet.AppendRecord({linha});
    }

private:
    // A file that does not exist yet counts as 0 lines, so the first run shows its whole report.
    static QStringList LerLinhas(const QString &arquivo)
    {
        return QFile::exists(arquivo) ? LerArquivo(arquivo).split("\r\n", Qt::SkipEmptyParts) : QStringList();
    }
};
N_CLASSE(TnFprDPConverterFinanceiro);

}
