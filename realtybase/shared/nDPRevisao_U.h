#pragma once
#include "nDMPowerParamGrid.h"
#include <map>

namespace nDPRevisao_U {

/// A process of the chosen office whose run only proposes: the person looks at the rows, and "Gravar" does the work. Other
/// parameters drop the rows. Where the grid has the column "marca", the person marks the rows to work on.
class TnDPRevisao : public TnDMPowerParamTab {
public:
    /// What the rows are, for their page: "Recibos".
    explicit TnDPRevisao(QString linhas, QString marca = "GRAVAR") : linhas(std::move(linhas)), marca(std::move(marca)) {}

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void npqPowerParamParamChange(TnpqParamItem param) override;
    void DoFormDestroy() override;
    void Executar() override;
    void actGravarExecute() override;
    void actCancelarExecute() override { Descartar(); }
    QString PerguntaAoSair() const override;

protected:
    /// Fills the empty grid, and answers whether there is something to store.
    virtual bool Propor() = 0;
    virtual void Gravar() = 0;
    virtual void Descartar();
    /// Said after a run that proposes nothing.
    virtual QString NadaProposto() const;

    QString PerguntaAoListar() const override;
    bool ListaSegueParametros() const override { return true; }

    int64_t Escritorio() const { return Param("pCodigoEscrit").AsInteger(); }
    /// Adds a row with the like-named columns of the origin and these values; those that the grid has no column for are left out.
    TnClientDataSet::TBookmark ProporLinha(std::initializer_list<std::pair<const char *, Variant>> valores,
                                           const TnClientDataSet *origem = nullptr);
    /// Writes what follows from other columns of the grid's row, unless a person has typed something else there: a waived fine stays so.
    void Acompanhar(const QString &coluna, const Variant &valor);
    /// All that was read, to see under the lock whether somebody has changed it since.
    static QString Retrato(TnClientDataSet &lidos);
    /// Whether two rows of one statement say the same: what was read to be shown, and what is there now. Texts don't count, since a
    /// person may have got another name, nor does this column.
    static bool MesmosDados(const TnClientDataSet &mostrada, const TnClientDataSet &atual, const QString &menos = {});
    /// Raises when none is marked.
    void ParaCadaMarcada(const std::function<void()> &acao);

private:
    void Repropor();
    void ConfirmarSemMarca();
    bool Digitada() const;
    void Reler();
    const QString linhas, marca;
    /// What was written so since the rows were proposed: in all of them, and in the one that is edited when that began.
    std::map<TnClientDataSet::TBookmark, std::map<QString, Variant>> acompanhados;
    std::map<QString, Variant> antesDaEdicao;
    std::map<const TField *, Variant> listados; ///< the parameters that the rows belong to
    bool voltando = false;
};

}
