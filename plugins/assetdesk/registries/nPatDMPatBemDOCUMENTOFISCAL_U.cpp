/*
 * Edits the invoices of an asset, where one row of the grid stands for two tables: the invoice and
 * its link to the asset. Before a row is posted, its typed identification is looked up among the
 * known invoices, which decides the code that the row carries. When the row is saved, that code
 * tells whether an invoice is created or updated, and then the link is written. An invoice shared
 * with other assets is corrected for them only if the person agrees.
 */
#include "nConfirma.h"
#include "nPatDMPatBemDetalhe_U.h"
#include "nPatServicosDocumentoFiscal.h"
#include "nUtilDB.h"

using namespace nPatDMPatBemDetalhe_U;
using namespace nPatInterfaces;
using namespace nPatServicosDocumentoFiscal::TnPatServicosDocumentoFiscal;

namespace nPatDMPatBemDOCUMENTOFISCAL_U {

/// A row is an invoice, which several assets may share, together with its link to this one.
class TnPatDMPatBemDOCUMENTOFISCAL : public TnPatDMPatBemDetalhe {
public:
    // The table of the links; the columns of the invoice itself are saved by
    // nDataSetProviderBeforeUpdateRecord.
    void ConfigurarTabela() override { nClientDataSet.TableName = "PATBEMDOCUMENTOFISCAL"; }
    void AntesConfigurar(TnFormulario &form) override
    {
        TnPatDMPatBemDetalhe::AntesConfigurar(form);
        form.OnCloseQuery = [] {}; // nobody has to give an invoice
        for (const auto &[campo, aoLadoDe] : {std::pair{"ESPECIENF", "NUMERONF"},
                                              {"SERIENF", "ESPECIENF"},
                                              {"SUBSERIENF", "SERIENF"},
                                              {"VALORCONTABIL", "DATALCTO"},
                                              {"CDMODELO", "EMITENTENF"}})
            form.AlinharFrame(campo, aoLadoDe);
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnPatDMPatBemDetalhe::DepoisConfigurar(form);
        if (PegarTemRegistro("VALORADICIONAL")) // most companies have none
            CriarDetalhe(ValoresAdicionais, "CODIGODOCUMENTOFISCAL");
        // Sets the visibility of the detail for the first row, so it has to come after
        // CriarDetalhe.
        ConfigurarCampo(nullptr);
    }
    void ConfigurarCampo(TField *campo) override
    {
        TnPatDMPatBemDetalhe::ConfigurarCampo(campo);
        if (Trata(campo, "TIPODOCUMENTO")) // only those of a purchase are posted
            EdVisibleDetalhe(ValoresAdicionais, Campo("TIPODOCUMENTO").AsInteger() == nPatServicosDocumentoFiscal::ntdoCompra);
    }
    void CarregarInfoLancamentoBem() override { SetTituloGrupoSeparador(QString("Bem número %1, adição %2").arg(NumeroBem).arg(Adicao)); }
    bool PodeFecharCadastro() const override { return !DmMaster(); }

protected:
    void nClientDataSetBeforePost() override
    {
        TnPatDMPatBemDetalhe::nClientDataSetBeforePost();
        const TDocumentoFiscal digitado(nClientDataSet);
        // An invoice is the same when person, number, kind, series and subseries all agree. A code
        // of 0 means that none was found.
        const TDocumentoFiscal gravado =
            EncontrarDocumento(digitado.CODIGOPESSOA, digitado.NUMERONF, digitado.ESPECIENF, digitado.SERIENF, digitado.SUBSERIENF);
        const int64_t codigo = gravado.CODIGODOCUMENTOFISCAL;
        // Either the row still names its own invoice, or it is a new one that isn't known yet,
        // with 0 on both sides.
        if (codigo == digitado.CODIGODOCUMENTOFISCAL)
            return;
        if (codigo == 0) {
            // A new row has the code that an earlier try found, and was refused. A corrected one may leave an invoice to other assets.
            if (nClientDataSet.State() == dsInsert || !CorrigeParaTodos(digitado))
                Campo("CODIGODOCUMENTOFISCAL").Clear();
            return;
        }
        // An invoice that is known keeps what wasn't typed for it. The rest of a corrected row is that of the wrong one.
        Campo("CODIGODOCUMENTOFISCAL") = codigo;
        const auto linha = ExecutarSQL("select * from LCTODOCUMENTOFISCAL where CODIGODOCUMENTOFISCAL = :DOCUMENTO", {codigo});
        // In a new row only empty fields are filled. In an edited one, a field that still has its
        // old value is replaced too, since it described the invoice before: an untouched DATALCTO
        // takes the date of the known invoice, a retyped one stays.
        for (const char *nome : {"DATALCTO", "VALORCONTABIL", "EMITENTENF", "CDMODELO", "CHAVENFE"})
            if (Campo(nome).IsNull() || (nClientDataSet.State() == dsEdit && Campo(nome).AsVariant() == Campo(nome).OldValue()))
                Campo(nome) = (*linha)[nome];
    }

    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override
    {
        // Marks the row as written, because the statements below take the place of the usual
        // update.
        aplicado = true;
        const QString daRelacao = "CODIGOBEM = ? and CODIGODOCUMENTOFISCAL = ? and TIPODOCUMENTO = ?";
        // The link is found by its old values, since an edit may change both the invoice and the
        // type.
        const VariantList antiga{linha.OldValue("CODIGOBEM"), linha.OldValue("CODIGODOCUMENTOFISCAL"), linha.OldValue("TIPODOCUMENTO")};
        if (linha.Kind == ukDelete) {
            // Removes the link alone; the invoice stays for other assets that may have it.
            LimpaRegistro("PATBEMDOCUMENTOFISCAL", daRelacao, antiga);
            return;
        }
        TDocumentoFiscal documento(nClientDataSet);
        // The code was settled before posting: 0 creates an invoice and gives its code back to the
        // row, any other updates that invoice.
        if (documento.CODIGODOCUMENTOFISCAL == 0)
            linha.SetNewValue("CODIGODOCUMENTOFISCAL", SalvarDocumentoFiscal(documento));
        else
            AtualizarDocumentoFiscal(documento);
        const int64_t tipo = linha.NewValue("TIPODOCUMENTO").AsInteger();
        if (linha.Kind == ukInsert)
            InserirRelacaoBemDocumentoFiscal(linha.NewValue("CODIGOBEM").AsInteger(), documento.CODIGODOCUMENTOFISCAL, tipo);
        else
            ExecutarSQLDireto("update PATBEMDOCUMENTOFISCAL set CODIGODOCUMENTOFISCAL = ?, TIPODOCUMENTO = ? where " + daRelacao,
                              {documento.CODIGODOCUMENTOFISCAL, tipo, antiga[0], antiga[1], antiga[2]});
    }

private:
    bool CorrigeParaTodos(const TDocumentoFiscal &documento) const
    {
        // Counts links from other assets. With none there is nobody else to affect, so the
        // question is skipped and the correction goes ahead.
        const int64_t outros = PegarQtdRegistro("PATBEMDOCUMENTOFISCAL", "CODIGODOCUMENTOFISCAL = :DOCUMENTO and CODIGOBEM <> :BEM",
                                                {documento.CODIGODOCUMENTOFISCAL, Campo("CODIGOBEM").AsVariant()});
        return outros == 0
            || Confirma(
                   QString("A nota também está em outros bens (%1). Corrigi-la em todos?\n\nCom \"Não\", só este bem passa para a nota %2.")
                       .arg(outros)
                       .arg(documento.NUMERONF));
    }
    static constexpr const char *ValoresAdicionais = "TnPatDMDocumentoValorAdicional";
};
N_CLASSE(TnPatDMPatBemDOCUMENTOFISCAL);

}
