/*
 * Sets a new release period for report categories: the rows of the chosen establishments are
 * deleted category by category, then inserted again with the new dates. Both passes use the same
 * establishment filter and the same list of ids. Dates and types are checked before the first
 * deletion, so a refused parameter leaves the table untouched.
 */
#include "nDMPowerParam.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nZovDCPelvo_U.h"

using namespace nZovDCPelvo_U;

namespace nZovDPLiberarPeriodoEmissaoRelatoriosVYK_U {

/// Replaces the period in which clients may issue reports of some categories on the portal.
class TnZovDPLiberarPeriodoEmissaoRelatoriosVYK : public TnDMPowerParam {
public:
    void DataModuleCreate() override
    {
        MsgExibir = true;
        FiltrarTipoDocumento(Campo("pTipoDocumento"), Relatorios);
    }

    void Executar() override
    {
        const TDateTime de = Param("pDataInicial").AsDate(), ate = Param("pDataFinal").AsDate();
        // Equal dates pass, which gives a period of one day.
        if (de > ate)
            throw EnParam("pDataFinal", "A data final deve ser posterior à data inicial");
        const QStringList categorias = Categorias();
        const QString estabs = FilterInterval("CODIGOEMPRESA", Param("pCodigoEmpresa").AsString())
            + FiltroInclusion("CODIGOESTAB", Param("pCodigoEstab").AsString());
        Lote("Exclusão de liberações existentes", categorias, [&](const QString &categoria) {
            LimpaRegistro("LIBERACAORELATORIOVYK", estabs + " and CATEGORIA = :CATEGORIA", {categoria});
        });
        // One statement per category is enough, as the select yields a row for each establishment
        // that the filter finds.
        Lote("Criação de novas liberações", categorias, [&](const QString &categoria) {
            ExecutarSQLDireto("insert into LIBERACAORELATORIOVYK (CODIGOEMPRESA, CODIGOESTAB, DATAINICIAL, DATAFINAL, CATEGORIA) "
                              "select CODIGOEMPRESA, CODIGOESTAB, :DE, :ATE, :CATEGORIA from ESTAB where "
                                  + estabs,
                              {de, ate, categoria});
        });
        Msg(ntMsgConfirmacao, "Liberações definidas com sucesso)");
    }

private:
    static constexpr const char *Relatorios = "4";

    QStringList Categorias() const
    {
        const auto tipos = ExigirDMNovo<TnZovDCTipoDocumentoPelvo>("TnZovDCTipoDocumentoPelvo");
        const QString selecao = Param("pTipoDocumento").AsString();
        // This test has to come first: GetSelectCategoryIdArray answers a selection that names no
        // listed type with all ids of all kinds, and their periods would be replaced too.
        if (tipos->Escolhidos(selecao, Relatorios).isEmpty())
            throw EnParam("pTipoDocumento", "Nenhum dos tipos de documento informados está na lista de relatórios do Vyk.");
        QStringList ids = tipos->GetSelectCategoryIdArray(Relatorios, selecao);
        // All deletions run before the insertions, so an id that came twice would be inserted
        // twice.
        ids.removeDuplicates();
        ids.removeAll(QString());
        return ids;
    }

    void Lote(const QString &caption, const QStringList &categorias, const std::function<void(const QString &)> &comando)
    {
        Progresso().ConfigurarProgressoTotal(0, int(categorias.size()), caption + ": Executando...");
        for (const QString &categoria : categorias) {
            comando(categoria);
            Progresso().IncProgressoTotal();
        }
    }
};

N_CLASSE(TnZovDPLiberarPeriodoEmissaoRelatoriosVYK);

}
