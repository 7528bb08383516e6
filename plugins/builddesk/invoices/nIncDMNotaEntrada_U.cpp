/*
 * Holds the data modules of entry invoices: the invoice, and its items, instalments and payments,
 * which it attaches as details on its own primary key. EstaLancada is the lock they share: while
 * the stored status is snFinalizada, the invoice's amounts, its deletion and changes to its items
 * are refused until the posting is cancelled. Instalments stay open to change and only warn when
 * they no longer add up, and payments refuse direct changes.
 */
#include "nConfirma.h"
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nIncNotaRepetida.h"
#include "nIncTipos.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriUtils.h"

namespace nIncDMNotaEntrada_U {

/// Its stock, costs and accounting were made from it as it stands.
static bool EstaLancada(const TnDMClientDataSet &cadastro)
{
    // Asks the database and not the dataset, so a posting made elsewhere after this record was
    // loaded counts too. It needs both key fields in the module that calls it, header or item.
    return PegarTemRegistro(
        "NOTAENTRADA", "CODIGOESCRIT = ? and CODIGONOTAENT = ? and STATUSNOTA = ?",
        {cadastro.Campo("CODIGOESCRIT").AsVariant(), cadastro.Campo("CODIGONOTAENT").AsVariant(), nIncTipos::snFinalizada});
}

class TnIncDMNotaEntrada : public TnDMClientDataSet {
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // An edit that leaves these six amounts alone passes even on a posted invoice, and the
        // query runs only after one of them has changed.
        if (nClientDataSet.State() == dsEdit
            && Mudou({"VALORTOTALNOTA", "VALORFRETE", "VALORFRETEPAGAR", "VALORSEGURO", "VALOROUTRADESPESA", "VALORDESCONTO"})
            && EstaLancada(*this))
            throw Exception("Cancele o lançamento da nota para alterar os seus valores.");
        const auto codigo = [this](const char *campo) { return Campo(campo).AsInteger(); };
        // Its own code goes along, so that an edited invoice isn't found as a repeat of itself.
        const auto outra =
            nIncNotaRepetida::Procurar(codigo("CODIGOESCRIT"), codigo("CODIGOPESSOAFIN"), codigo("NUMERONOTA"),
                                       Campo("SERIENOTA").AsString(), Campo("ESPECIENOTA").AsString(), codigo("CODIGONOTAENT"));
        // A certain match is refused at each validation; an uncertain one matters only on insert
        // or when the identity changed. With equal species, a stored series "1" and a typed "001"
        // match for certain, while a blank series is uncertain.
        if (outra.Codigo == 0 || (!outra.Certa && !MudouIdentidade()))
            return;
        const QString aviso = QString("Esta nota do fornecedor já foi lançada, com o código %1.").arg(outra.Codigo);
        // A certain match skips the question. For an uncertain one, answering no ends in the same
        // error on the number.
        if (outra.Certa
            || !ConfirmaSemVolta(aviso + "\n\nSó a série ou a espécie que falta em uma delas as distingue. É mesmo outra nota?"))
            throw EnField("NUMERONOTA", aviso);
    }
    /// Who has said that it is another one isn't asked again.
    bool MudouIdentidade() const
    {
        return nClientDataSet.State() == dsInsert || Mudou({"CODIGOPESSOAFIN", "NUMERONOTA", "SERIENOTA", "ESPECIENOTA"});
    }
    bool Mudou(std::initializer_list<const char *> campos) const
    {
        return std::ranges::any_of(campos, [this](const char *campo) { return Campo(campo).OldValue() != Campo(campo).AsVariant(); });
    }
    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        if (EstaLancada(*this))
            throw Exception("Cancele o lançamento da nota para excluí-la.");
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

class TnIncDMNotaEntradaItem : public TnDMClientDataSet {
    void ConfigurarTabela() override
    {
        TnDMClientDataSet::ConfigurarTabela();
        // The unit follows the input: choosing another input overwrites a unit that was set
        // before.
        Campo("CODIGOINSUMO").OnChange = [this](TField &insumo) {
            Campo("CODIGOUNIDADEMEDIDA") = PegarValorCampo("INSUMO", "CODIGOUNIDADEMEDIDA", "CODIGOINSUMO = ?", {insumo.AsVariant()});
        };
    }
    void nClientDataSetBeforePost() override { ExigirAberta(); }
    void nClientDataSetBeforeDelete() override { ExigirAberta(); }
    void ExigirAberta() const
    {
        if (EstaLancada(*this))
            throw Exception("Cancele o lançamento da nota para alterar os seus itens.");
    }
};
N_CLASSE(TnIncDMNotaEntradaItem);

/// They may be moved and divided anew at any time, but it is the invoice that they pay.
class TnIncDMNotaEntradaParcela : public TnDMClientDataSet {
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        // Moving only the due date leaves the sum as it was, so there is nothing to compare.
        if (Campo("VALORPARC").OldValue() == Campo("VALORPARC").AsVariant())
            return;
        // The sum comes from the database, so it can be taken only after this row is stored. With
        // a total of 100.00 and instalments of 60.00 and 30.00, the message shows 90.00 against
        // 100.00; the change stays, since this only warns.
        DepoisDeGravar([this] {
            const Variant nota = PegarValorCampo("NOTAENTRADA", "VALORTOTALNOTA, STATUSNOTA", DaNota, Chave());
            const double soma = PegarValorCampo("NOTAENTRADAPARCELA", "sum(VALORPARC)", DaNota, Chave()).AsFloat();
            if (nota[1].AsInteger() == nIncTipos::snFinalizada && RoundValor(soma - nota[0].AsFloat()) != 0)
                nShowMessage(QString("As parcelas somam %1, e o total da nota é %2.").arg(Dinheiro(soma), Dinheiro(nota[0].AsFloat())));
        });
    }
    VariantList Chave() const { return {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGONOTAENT").AsVariant()}; }
    static constexpr char DaNota[] = "CODIGOESCRIT = :ESCRIT and CODIGONOTAENT = :NOTA";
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
