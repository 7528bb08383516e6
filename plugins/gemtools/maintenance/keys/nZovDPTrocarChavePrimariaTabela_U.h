#pragma once
#include "nComandosDoGrid.h"
#include "nDMPowerParamGrid.h"
#include "nTransferirRemoto.h"

namespace nZovDPTrocarChavePrimariaTabela_U {

/// Renumbers a table of a second database, the origin, so that its rows fit those of the connected one. nClientDataSet has the
/// origin's rows: for each key column K the destination K_D, then the state of the relation, then the shown columns.
class TnZovDPTrocarChavePrimariaTabela : public TnDMPowerParamTab, public IComandosDoGrid {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void npqPowerParamParamChange(TnpqParamItem param) override;
    /// Loads both grids.
    void Executar() override;
    /// The exchange.
    void actGravarExecute() override;
    std::vector<TnItemPopup> PopupMenu() override;
    bool nDBGridKeyDown(const TnTeclaGrid &tecla) override;
    bool nDBGridKeyUp(const TnTeclaGrid &) override { return false; }

    // ---- what the form has below the origin's rows
    TnClientDataSet cdsDestino;
    QStringList CamposMostrados;
    QStringList CamposRelacionamento; ///< those of them by which rows are related
    enum TnFiltroDestino { Nenhum, PeloRelacionamento, PelosCampos, PeloCampoSelecionado };
    TnFiltroDestino FiltroDestino = Nenhum;
    std::function<const TField *()> CampoSelecionado; ///< of the origin's grid
    QString Maximo, IntervaloVago = "0";
    /// The columns of both grids are about to go, or are there again.
    std::function<void(bool carregados)> AoCarregar;

    /// Shows the destination's rows that go with the origin's current one.
    void FiltrarDestino();
    /// The origin's current row goes to the key of this one.
    void Relacionar(const TnClientDataSet &destino);

protected:
    QString PerguntaAoListar() const override { return PerguntaAoSair(); }

private:
    static constexpr char Situacao[] = "SITUACAO_TROCAR";
    bool ModoWizard() const { return Param("pModoWizard").AsString() == "1"; }
    bool IgnoraConfirmacoes() const;
    void EscolherTabela(TField &campo);
    void Conectar();
    void Carregar();
    void ConfigurarColunas();
    void SugerirMaximo();
    void EscolherDestino();

    // Of the origin's current row.
    VariantList Valores(const QStringList &colunas, const char *sufixo = "") const;
    QString Texto(const QStringList &colunas, const char *sufixo = "") const;
    bool Completa() const;
    bool SemSituacao() const { return nClientDataSet[Situacao].AsString().isEmpty(); }
    bool EmConflito() const { return nClientDataSet[Situacao].AsString().startsWith("Conflito:", Qt::CaseInsensitive); }
    void Escrever(const VariantList &destino, const QString &situacao);
    /// Runs something over all rows of both grids in the order of their keys, out of sight.
    void EmBloco(const QString &progresso, const std::function<void()> &acao);
    Variant MaiorDoGrupo();

    // nZovDPTrocarChavePrimariaFerramentas.cpp
    void Filtrar(TnAcaoForm &botao);
    void RelacionarAutomaticamente();
    void CopiarCampo();
    void CodigoNovo();
    int64_t LerMaximo() const;
    void AlterarTextos(const QString &progresso, const std::function<QString(const QString &)> &alterar);
    bool VerificarConflitos();
    bool VerificarDestinos();
    bool VerificarIndices();
    void Salvar();
    bool GravarNaOrigem(const Variant &relacao, bool conferida);
    void Abrir();

    TnDMConexao origem;
    TnTransferirRemoto transferir;
    QString tabela;
    QStringList chave, unicas;
    bool emBloco = false;
};

}
