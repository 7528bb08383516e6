/*
 * Keeps the segments of client companies, with a colour and a place in an order for each. The
 * listing class paints the colour, and the maintenance class builds on it with the colour button,
 * the checks and the moves. Colorir goes through the record and its validation, while Mover writes
 * to the table in a transaction and then reloads the data set.
 */
#include "nCores.h"
#include "nDMClientDataSet.h"
#include "nDireitoModulo.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nZovDMSegmentoEmpresaCliente_U {

/// Segments of client companies show their colour, not its code.
class TnZovDCSegmentoEmpresaCliente : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        Cor().OnGetText = [](TField &cor, QString &texto, bool mostrar) { texto = mostrar ? QString() : cor.AsString(); };
        form.DesenharCelula = [this](const TField &coluna, TnEstiloCelula &estilo) {
            if (&coluna == &Cor())
                estilo.Fundo = StringToColor(coluna.AsString());
        };
    }

protected:
    TField &Cor() const { return Campo("CORSEGMENTO"); }
};

class TnZovDMSegmentoEmpresaCliente : public TnZovDCSegmentoEmpresaCliente {
public:
    void DataModuleCreate() override
    {
        TnZovDCSegmentoEmpresaCliente::DataModuleCreate();
        Cor().Definicao.OnButtonClick = [this](TField &) { Colorir(); };
        if (EhCloud()) {
            EdVisibleField("CORSEGMENTO", false);
            // The inner quotes make the colour a literal of the expression. As the field is hidden
            // here, segments share this white, which is why ValidarDado skips the check for
            // duplicates in the cloud.
            Cor().DefaultExpression = "'clWhite'";
        }
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnZovDCSegmentoEmpresaCliente::DepoisConfigurar(form);
        form.CriarToolButton("Aumentar Ordem", "Aumentar Ordem da Segmentação", "Ctrl+Up", [this] { Mover(1); });
        form.CriarToolButton("Reduzir Ordem", "Reduzir Ordem da Segmentação", "Ctrl+Down", [this] { Mover(-1); });
    }
    void ConfigurarAutoValor(TField *campo) override
    {
        TnZovDCSegmentoEmpresaCliente::ConfigurarAutoValor(campo);
        // Waits until the code is filled and leaves an order that is already there alone.
        if (nClientDataSet.Editando() && Campo("ORDEMSEGMENTO").IsNull() && !Campo("CODIGOSEGMENTO").IsNull())
            Campo("ORDEMSEGMENTO") = PegarProximoCodigo("SEGMENTOEMPRESACLIENTE", "ORDEMSEGMENTO");
    }
    void ValidarDado() override
    {
        TnZovDCSegmentoEmpresaCliente::ValidarDado();
        // An unchanged colour isn't judged again, so other fields of an older record can still be
        // edited.
        if (EhCloud() || (nClientDataSet.State() == dsEdit && Cor().AsVariant() == Cor().OldValue()))
            return;
        const int cor = StringToColor(Cor().AsString());
        if (cor < 0)
            throw EnField(Cor(), "Escolha a cor pelo botão do campo.");
        // The query compares texts, so the colour is first brought to one spelling: 255 becomes
        // clRed and then meets a stored clRed. The record's own code is left out, or it would
        // clash with itself.
        Cor() = ColorToString(cor);
        if (PegarTemRegistro("SEGMENTOEMPRESACLIENTE", "CORSEGMENTO = :COR and CODIGOSEGMENTO <> :CODIGO",
                             {Cor().AsString(), Campo("CODIGOSEGMENTO").AsInteger()}))
            throw EnField(Cor(), "A cor selecionada já está em uso por outro segmento!");
    }

private:
    void Colorir()
    {
        const std::optional<int> cor = EscolherCor(StringToColor(Cor().AsString()));
        if (!cor)
            return;
        nClientDataSet.Edit();
        Cor() = ColorToString(*cor);
        // If the colour is refused, the record stays in editing, and Mover raises until it is
        // saved or cancelled.
        nClientDataSet.Post();
        EdFocusedField("CORSEGMENTO");
    }

    /// Changes places with the nearest segment in that direction.
    void Mover(int passo)
    {
        if (nClientDataSet.Editando())
            throw Exception("É necessário gravar o registro antes");
        ExigirDireitoEm(*this, ndAlterar);
        const int64_t codigo = Campo("CODIGOSEGMENTO").AsInteger();
        TnTransacao transacao;
        // Read from the table, since the data set may hold an older order.
        const int64_t ordem = PegarValorCampo("SEGMENTOEMPRESACLIENTE", "ORDEMSEGMENTO", "CODIGOSEGMENTO = :CODIGO", {codigo}).AsInteger();
        const Variant vizinha = PegarValorCampo("SEGMENTOEMPRESACLIENTE", passo > 0 ? "min(ORDEMSEGMENTO)" : "max(ORDEMSEGMENTO)",
                                                passo > 0 ? "ORDEMSEGMENTO > :ORDEM" : "ORDEMSEGMENTO < :ORDEM", {ordem});
        if (vizinha.IsNull())
            return;
        // The neighbour is found by its order, so it must move first. With 1 and 7 swapped the
        // other way round, both rows would hold 7 and then both would become 1.
        UpDateValorCampo("SEGMENTOEMPRESACLIENTE", "ORDEMSEGMENTO", ordem, "ORDEMSEGMENTO = :ALVO", {vizinha});
        UpDateValorCampo("SEGMENTOEMPRESACLIENTE", "ORDEMSEGMENTO", vizinha, "CODIGOSEGMENTO = :CODIGO", {codigo});
        transacao.Commit();
        Refresh();
        BuscarRegistro({codigo});
        AtualizarDM("TnZovDCSegmentoEmpresaCliente");
    }
};

N_CLASSE(TnZovDMSegmentoEmpresaCliente);
N_CLASSE(TnZovDCSegmentoEmpresaCliente);

}
