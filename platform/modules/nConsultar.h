#pragma once
#include "nDMClientDataSet.h"

/// What may be said beforehand of a choice.
struct TnPedidoConsulta {
    QString Filtrar;           ///< condition of the rows to choose from (the main table is t_t)
    QString Texto;             ///< what the person typed already: the search begins with it
    bool MultiSelecao = false; ///< several rows can be chosen
    bool SemNovo = false;      ///< the registry takes no new rows, and the list offers none
};

/// Lets a person choose a row of a consultation. False when the person gives up.
///     Variant codigo = campo.AsVariant();
///     if (Consultar("realtymenuDCTPIMOVEL", "CODIGOTPIMOVEL", codigo))
///         campo = codigo;
/// The columns are joined by ";". Their values, one or a list, say before where the cursor begins, and afterwards what was
/// chosen; of several rows each column is a text of its values, joined by ";".
bool Consultar(const QString &classe, const QString &colunas, Variant &valores, const TnPedidoConsulta &pedido = {});

/// The registry behind a code, for ConsultaAvancada.
struct TnRegistroPorNome {
    QString Cadastro, Consulta, CampoDescricao, CampoChave;
};
/// Takes what a person typed in the place of a code, in a field's OnSetText. Codes stay, also several ("3;5..9") where the
/// field can hold them. The name of one row gives its code; of several, or of none, the person chooses. Raises when none is
/// chosen. A field without a link gets this one, which also shows the description beside the code.
void ConsultaAvancada(TField &campo, const QString &texto, const TnRegistroPorNome &registro);

/// A quick consultation: the person chooses among rows that code has put together.
///     TnFrmConGridRapida frm("Consulta: Tabela Contábil");
///     CopyDataCDS(achadas, frm.nClientDataSet);
///     if (frm.ShowModal())
///         campo = frm.Campo("CODIGOTABCTBCTR");
class TnFrmConGridRapida : public TnDMClientDataSet {
public:
    explicit TnFrmConGridRapida(const QString &caption = {}) : caption(caption) {}

    void SetCaption(const QString &texto) { caption = texto; }
    QString Caption() const override { return caption; }
    QString GetFormClass() const override { return "TnFrmConGrid"; }
    void AntesConfigurar(TnFormulario &form) override;

    /// False when the person gives up.
    bool ShowModal();

    /// Makes the rows again, when the person asks for it.
    virtual void actDataSetRefreshExecute()
    {
        if (OnRefresh)
            OnRefresh();
    }
    std::function<void()> OnRefresh;
    /// Raises for a row that can't be chosen, such as a heading: the person goes on choosing.
    std::function<void()> OnCloseQuery;
    std::function<void(const TField &coluna, TnEstiloCelula &estilo)> OnDrawColumnCell;
    bool PosicionarPrimeiroRegistro = true; ///< false: the cursor begins where the caller has put it
    void SetPosicionarPrimeiroRegistro(bool sim) { PosicionarPrimeiroRegistro = sim; }

    void Refresh() final { actDataSetRefreshExecute(); }

private:
    QString caption;
};
