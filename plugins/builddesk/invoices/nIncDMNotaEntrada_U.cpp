#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nIncTipos.h"
#include "nUtilDB.h"
#include "zIriUtils.h"

namespace nIncDMNotaEntrada_U {

class TnIncDMNotaEntrada : public TnDMClientDataSet {
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        const auto valor = [this](const char *campo) { return Campo(campo).AsVariant(); };
        const Variant outra = PegarValorCampo("NOTAENTRADA", "CODIGONOTAENT",
                                              "CODIGOESCRIT = :ESCRIT and CODIGOPESSOAFIN = :FORNECEDOR and NUMERONOTA = :NUMERO "
                                              "and coalesce(SERIENOTA, '') = :SERIE and coalesce(ESPECIENOTA, '') = :ESPECIE "
                                              "and CODIGONOTAENT <> :NOTA",
                                              {valor("CODIGOESCRIT"), valor("CODIGOPESSOAFIN"), valor("NUMERONOTA"),
                                               valor("SERIENOTA").AsString(), valor("ESPECIENOTA").AsString(), valor("CODIGONOTAENT")});
        if (!outra.IsNull())
            throw EnField("NUMERONOTA", QString("Esta nota do fornecedor já foi lançada, com o código %1.").arg(outra.AsString()));
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnIncDMNotaEntradaItem", ChavePrimaria(), "Itens");
        CriarDetalhe("TnIncDMNotaEntradaParcela", ChavePrimaria(), "Parcelas");
        CriarDetalhe("TnIncDMNotaEntradaParcelaBaixa", ChavePrimaria(), "Pagamentos");
    }
};
N_CLASSE(TnIncDMNotaEntrada);

/// Stock and costs were made from the items as they stand.
class TnIncDMNotaEntradaItem : public TnDMClientDataSet {
    void ConfigurarTabela() override
    {
        TnDMClientDataSet::ConfigurarTabela();
        Campo("CODIGOINSUMO").OnChange = [this](TField &insumo) {
            Campo("CODIGOUNIDADEMEDIDA") = PegarValorCampo("INSUMO", "CODIGOUNIDADEMEDIDA", "CODIGOINSUMO = ?", {insumo.AsVariant()});
        };
    }
    void nClientDataSetBeforePost() override { ExigirAberta(); }
    void nClientDataSetBeforeDelete() override { ExigirAberta(); }
    void ExigirAberta() const
    {
        if (PegarTemRegistro("NOTAENTRADA", "CODIGOESCRIT = ? and CODIGONOTAENT = ? and STATUSNOTA = ?",
                             {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGONOTAENT").AsVariant(), nIncTipos::snFinalizada}))
            throw Exception("Cancele o lançamento da nota para alterar os seus itens.");
    }
};
N_CLASSE(TnIncDMNotaEntradaItem);

/// Only to be read: a payment comes and goes with its financial transaction.
class TnIncDMNotaEntradaParcelaBaixa : public TnDMClientDataSet {
    void ConfigurarTabela() override
    {
        TnDMClientDataSet::ConfigurarTabela();
        nClientDataSet.AutoInsert = false;
        ConfigurarActionForm({nActFInserir, nActFAlterar, nActFExcluir}, false);
    }
    void nClientDataSetBeforePost() override { Recusar(); }
    void nClientDataSetBeforeDelete() override { Recusar(); }
    static void Recusar() { throw Exception("Use Pagar Parcelas e Cancelar Pagamentos."); }
};
N_CLASSE(TnIncDMNotaEntradaParcelaBaixa);

class TnIncDMFPRCFGINCORPORACAO : public TnDMClientDataSet {
    void ConfigurarTabela() override
    {
        TnDMClientDataSet::ConfigurarTabela();
        zIriUtils::DesabilitaActionCadastrosUnico(*this);
    }
};
N_CLASSE(TnIncDMFPRCFGINCORPORACAO);

}
