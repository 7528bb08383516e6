#pragma once
#include "nDMClientDataSet.h"

/// What may be said beforehand of a choice.
struct TnPedidoConsulta {
    QString Filtrar; ///< condition of the rows to choose from (the main table is t_t)
    QString Achados; ///< … of those that have what was typed already; who searches for something else gets the others too
    QString Texto;   ///< what the person typed already: the search begins with it, unless these or the row to begin with are there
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

/// What a consultation was asked for, as long as the person chooses; nothing for one that wasn't opened for a choice.
struct TnEscolhaAberta {
    const TnDMClientDataSet *Consulta;
    const TnPedidoConsulta &Pedido;
    bool NoAtual; ///< its cursor stands on the row of the values that were given
};
const TnEscolhaAberta *EscolhaAberta(const TnDMClientDataSet &consulta);

/// What all rows that satisfy a condition have in common, as in "t_t.SIGLAESTADO = 'RS' and …": a new one is to have it too.
std::map<QString, QString> IguaisEmTodas(const QString &condicao);
/// Makes a module that isn't open yet work for the company or office that it gets, whichever is chosen in the program.
void TrabalharPara(TnDMClientDataSet &modulo, const std::map<QString, QString> &valores);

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
