#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nIncTipos.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriUtils.h"

namespace nIncDMNotaEntrada_U {

class TnIncDMNotaEntrada : public TnDMClientDataSet {
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        const auto valor = [this](const char *campo) { return Campo(campo).AsVariant(); };
        QString condicao = "CODIGOESCRIT = :ESCRIT and CODIGOPESSOAFIN = :FORNECEDOR and NUMERONOTA = :NUMERO and CODIGONOTAENT <> :NOTA";
        VariantList valores{valor("CODIGOESCRIT"), valor("CODIGOPESSOAFIN"), valor("NUMERONOTA"), valor("CODIGONOTAENT")};
        for (const char *nome : {"SERIENOTA", "ESPECIENOTA"}) // who types one once may leave it out the next time
            if (const QString texto = valor(nome).AsString(); !texto.isEmpty()) {
                condicao += QString(" and coalesce(%1, '') in ('', :%1)").arg(nome);
                valores.push_back(texto);
            }
        const Variant outra = PegarValorCampo("NOTAENTRADA", "CODIGONOTAENT", condicao, valores);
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

/// They may be moved and divided anew at any time, but it is the invoice that they pay.
class TnIncDMNotaEntradaParcela : public TnDMClientDataSet {
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        mudouValor = !(Campo("VALORPARC").OldValue() == Campo("VALORPARC").AsVariant());
    }
    void nClientDataSetAfterPost() override
    {
        TnDMClientDataSet::nClientDataSetAfterPost();
        const Variant nota = PegarValorCampo("NOTAENTRADA", "VALORTOTALNOTA, STATUSNOTA", DaNota, Chave());
        const double soma = PegarValorCampo("NOTAENTRADAPARCELA", "sum(VALORPARC)", DaNota, Chave()).AsFloat();
        if (std::exchange(mudouValor, false) && nota[1].AsInteger() == nIncTipos::snFinalizada && RoundValor(soma - nota[0].AsFloat()) != 0)
            nShowMessage(QString("As parcelas somam %1, e o total da nota é %2.").arg(Dinheiro(soma), Dinheiro(nota[0].AsFloat())));
    }
    VariantList Chave() const { return {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGONOTAENT").AsVariant()}; }
    static constexpr char DaNota[] = "CODIGOESCRIT = :ESCRIT and CODIGONOTAENT = :NOTA";
    bool mudouValor = false;
};
N_CLASSE(TnIncDMNotaEntradaParcela);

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
