/*
 * Shows receivables, payables and boletos as rows that cannot be typed in, and lets whole
 * documents be deleted. The read-only base switches off the editing actions and asks PodeExcluir
 * whether deletion stays on. Documents answer yes, show their titles as a detail, and clear what
 * depends on them just before their own row is deleted.
 */
#include "nDMClientDataSet.h"
#include "nFprEntidadeTitulo.h"
#include "nUtilDB.h"

using namespace nFprTipos;

namespace nFprDMDocumentos_U {

/// Rows that only the engines write.
class TnSomenteLeitura : public TnDMClientDataSet {
protected:
    void ConfigurarTabela() override
    {
        TnDMClientDataSet::ConfigurarTabela();
        nClientDataSet.AutoInsert = false;
        ConfigurarActionForm({nActFInserir, nActFAlterar, nActFGravar, nActFCancelar}, false);
        ConfigurarActionForm({nActFExcluir}, PodeExcluir());
    }
    bool PodeAlterarEnabled(const TField &) const override { return false; }
    virtual bool PodeExcluir() const { return false; }
};
N_CLASSE_COMO(TnFprDMFprContaReceber, TnSomenteLeitura);
N_CLASSE_COMO(TnFprDMFprContaPagar, TnSomenteLeitura);
N_CLASSE_COMO(TnLocDMBOLETO, TnSomenteLeitura);

/// A document can be deleted, with its boletos and notes, while its titles are untouched.
template <TTipoTitulo Tipo> class TnDocumento : public TnSomenteLeitura {
    bool PodeExcluir() const override { return true; }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnSomenteLeitura::DepoisConfigurar(form);
        CriarDetalhe(Tipo == ttReceber ? "TnFprDMFprContaReceber" : "TnFprDMFprContaPagar", ChavePrimaria(), "Parcelas");
    }

    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &) override
    {
        if (linha.Kind != ukDelete)
            return;
        nFprEntidadeTitulo::TnListaTitulos lista;
        lista.TipoDocumento = Tipo;
        lista.CodigoEscrit = linha.OldValue("CODIGOESCRIT").AsInteger();
        lista.Cabecalho = linha.OldValue(Tipo == ttReceber ? "CODIGORECEBERCAB" : "CODIGOPAGARCAB").AsInteger();
        // The engine decides whether the titles may go and reports a refusal as text, not as an
        // exception. Throwing it here stops the deletion of the document.
        lista.RemoverTitulos();
        if (!lista.Mensagem.isEmpty())
            throw Exception(lista.Mensagem);
        if (Tipo == ttPagar)
            return;

        const QString doDocumento = "CODIGOESCRIT = :ESCRIT and CODIGORECEBERCAB = :CAB";
        // The numbers of the notes stand only in the title rows, so they must be read before those
        // rows are deleted. Boletos and notes follow once no title of the document is left.
        const auto notas =
            ExecutarSQL("select CODIGONOTAPROMISSORIA from FPRCONTARECEBER where " + doDocumento, {lista.CodigoEscrit, lista.Cabecalho});
        LimpaRegistro("FPRCONTARECEBER", doDocumento, {lista.CodigoEscrit, lista.Cabecalho});
        for (const int64_t boleto : lista.ListaBoletoExcluir())
            LimpaRegistro("BOLETO", "CODIGOESCRIT = :ESCRIT and CODIGOBOLETO = :BOLETO", {lista.CodigoEscrit, boleto});
        // Payables never get here, as they returned above.
        for (const Variant &nota : GetFieldRecordValues(*notas, "CODIGONOTAPROMISSORIA"))
            LimpaRegistro("NOTAPROMISSORIA", "CODIGOESCRIT = :ESCRIT and CODIGONOTAPROMISSORIA = :NOTA", {lista.CodigoEscrit, nota});
    }
};
N_CLASSE_COMO(TnFprDMFprContaReceberCab, TnDocumento<ttReceber>);
N_CLASSE_COMO(TnFprDMFprContaPagarCab, TnDocumento<ttPagar>);

}
