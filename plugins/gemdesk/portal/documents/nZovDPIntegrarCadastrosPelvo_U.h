#pragma once
#include "nDMPowerParamGrid.h"
#include "nMesaIntegracao.h"

namespace nZovDPIntegrarCadastrosPelvo_U {

/// Brings what clients have filled in on the portal into the registries. Its grid is the summary, a row for each company and
/// category; an opened row is worked on at a table (TnMesaIntegracao), and saving tells the portal what became of each document.
///
/// A second instance works on the records that hang on one document: it is given them, and never speaks with the portal.
class TnZovDPIntegrarCadastrosPelvo : public TnDMPowerParamTab {
public:
    enum TnPagina { Resumo, Integracao };

    TnClientDataSet FCdsGrid; ///< the documents of the opened row
    TnGrade Documentos{.DataSet = &FCdsGrid, .Nome = "Documentos", .ReadOnly = false, .Ordenar = false};
    std::function<void()> AoMudarPagina; ///< for the window

    TnPagina Pagina() const { return pagina; }
    /// Going to the second page opens the summary's current row.
    void IrPara(TnPagina nova);
    /// Nothing before a row was opened.
    TnDMClientDataSet *Cadastro() const { return mesa ? &mesa->Cadastro() : nullptr; }

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void DoFormDestroy() override;
    void Executar() override;
    void actGravarExecute() override;
    void actCancelarExecute() override;

    /// The buttons of the second page. One with items offers them in a menu.
    struct TnBotao {
        const char *Caption, *Hint, *ShortCut;
        std::function<void()> Acao;
        std::vector<std::pair<const char *, std::function<void()>>> Itens;
    };
    std::vector<TnBotao> Botoes();

private:
    QByteArray Pedido(QStringList &empresas, QStringList &estabs) const;
    void Buscar();
    void MontarResumo();
    void Contar(const nDocumentoPelvo::TnDocumentoPelvo &documento);
    void AbrirCategoria();
    void FecharCategoria();
    void Mostrar(TnPagina nova);
    void MostrarErro() const;
    void Digitar();
    void GravarRegistros();
    /// Whether documents may be confirmed although their linked records would be lost with them.
    bool AbandonarVinculos(bool soGravadas);
    void Retirar();
    void OferecerSemVinculos(nDocumentoPelvo::TnDocumentos &daLinha);
    void LembrarGravados();
    /// With what the open category has done.
    void Confirmar();
    void EnviarConfirmacao();
    /// What the portal didn't accept before; a refusal is only told.
    void ConfirmarAnteriores();
    void actIntegrarVinculados();
    void SetChavesMasterNosRegistrosVinculados(nDocumentoPelvo::TnDocumentos &vinculados, const TnClientDataSet &principal) const;
    void actExportarCSV() const;

    nDocumentoPelvo::TnDocumentos documentos; ///< that are pending
    struct TnFeito {
        QString Mensagem, Nome;
    };
    struct TnFeitos {
        std::set<QString> Gravados;
        std::map<QString, TnFeito> PorConfirmar;
    };
    /// Of the database, for the time that the window is closed.
    static TnFeitos &Guardados();
    std::set<QString> gravados;              ///< ids of all that was stored here
    std::map<QString, TnFeito> porConfirmar; ///< by id: done here, and the portal hasn't accepted it yet
    std::unique_ptr<nMesaIntegracao::TnMesaIntegracao> mesa;
    nMesaIntegracao::TnMestre mestre;
    TnPagina pagina = Resumo;
    bool vinculado = false, FSucessoIntegracao = false;
    bool semVinculos = false; ///< what AbandonarVinculos() was told for the category that is open
};

}
