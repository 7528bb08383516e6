/*
 * Takes down each handover of a person as a new row and passes the person's open interests on with
 * it. ValidarDado refuses a person outside the group and a handover that would change nothing;
 * once the row is inserted, nDataSetProviderAfterUpdateRecord writes the new user into
 * INTERESSADO.
 */
#include "nDMClientDataSet.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriTipos.h"

using namespace zIriTipos;

namespace zIriDMInteressadoTitular_U {

/// Who handed an interested person over to which user, and when. The new user of the last row is the person's holder, and gets the
/// interests that are still open. Rows are neither changed nor deleted.
class TnMobDMInteressadoTitular : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        ConfigurarActionForm({nActFExcluir}, false);
        PegarDefinicao("CODIGOPESSOAFIN").OnFiltrarLink = FiltrarPessoaInteressado;
    }

    void ConfigurarAutoValor(TField *campo) override
    {
        TnDMClientDataSet::ConfigurarAutoValor(campo);
        if (campo || !nClientDataSet.Editando())
            return;
        if (Campo("CODIGOUSUARIOALTEROU").IsNull())
            Campo("CODIGOUSUARIOALTEROU") = nDMConexao.CodigoUsuario;
        if (Campo("DATAHORA").IsNull())
            Campo("DATAHORA") = PegarDataServidor(false);
    }

    bool PodeAlterarEnabled(const TField &campo) const override
    {
        // Fields are open in a new row or where there is no row at all; a stored row stays closed.
        return (nClientDataSet.State() == dsInsert || nClientDataSet.IsEmpty()) && TnDMClientDataSet::PodeAlterarEnabled(campo);
    }

    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        const Variant pessoa = Campo("CODIGOPESSOAFIN").AsVariant(), novo = Campo("CODIGOUSUARIONOVO").AsVariant();
        const QString nome = PegarValorCampo("PESSOAFINANCEIRO", "NOME", "CODIGOPESSOAFIN = :PESSOA", {pessoa}).AsString();
        // The filter on the lookup limits only what it offers, so the group is checked here for
        // the code that was entered.
        if (!PegarTemRegistro("PESSOAGRUPO", "CODIGOPESSOAFIN = :PESSOA and TIPOGRUPOPESSOA = :GRUPO", {pessoa, gpInteressado}))
            throw Exception(nome + " não está incluída no grupo de interessado(a)");
        // The holder is the new user of the row with the highest SEQ: after handovers to 4 and
        // then to 6 it is 6. A further one to 6 raises, unless an open interest still has another
        // user, or none, which the -1 makes differ from 6.
        const Variant titular = PegarValorCampo("INTERESSADOTITULAR IT join USUARIO U on U.CODIGOUSUARIO = IT.CODIGOUSUARIONOVO",
                                                "U.CODIGOUSUARIO, U.NOMEUSUARIOCOMPL",
                                                "IT.CODIGOPESSOAFIN = :PESSOA and IT.SEQ = (select max(SEQ) from INTERESSADOTITULAR "
                                                "where CODIGOPESSOAFIN = :PESSOA)",
                                                {pessoa});
        // … unless somebody else has entered an interest since.
        if (titular[0] == novo
            && !PegarTemRegistro("INTERESSADO", "CODIGOPESSOAFIN = ? and DATACONCLUSAO is null and coalesce(CODIGOUSUARIO, -1) <> ?",
                                 {pessoa, novo}))
            throw Exception(nome + " já esta com usuário titular " + titular[1].AsString());
    }

protected:
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        // Closed interests keep the user they had.
        if (linha.Kind == ukInsert)
            UpDateValorCampo("INTERESSADO", "CODIGOUSUARIO", linha.NewValue("CODIGOUSUARIONOVO"),
                             "CODIGOPESSOAFIN = :PESSOA and DATACONCLUSAO is null", {linha.NewValue("CODIGOPESSOAFIN")});
    }

private:
    static void FiltrarPessoaInteressado(const TField &, QString &condicao)
    {
        // Added with "and", the condition leaves any others of the lookup in force.
        Add(condicao,
            "exists (select 1 from PESSOAGRUPO G where G.CODIGOPESSOAFIN = t_t.CODIGOPESSOAFIN and G.TIPOGRUPOPESSOA = "
                + THelperEnumStr(gpInteressado) + ")",
            " and ");
    }
};

N_CLASSE(TnMobDMInteressadoTitular);

}
