#pragma once
#include "nClientDataSet.h"
#include "nMensagens.h"

class TnFraProgresso;

/// The client of the tax-analysis service.
namespace nFisQuarvel {

/// Where it answers. A bare host in the settings means plain HTTP on port 8080.
QString EnderecoQuarvel();

/// A request. Set its fields and where its messages go, call CarregarDados, run it, read its results, call DestruirObjetos.
class TnFisQuarvelPedido {
public:
    virtual ~TnFisQuarvelPedido() = default;

    int64_t FCodigoEmpresa = 0, FCodigoEstab = 0;
    TDateTime FDataInicial, FDataFinal;
    QString FInscrFederalEstab, FInscrFederalEscritorio;

    void SetMsgTreeLista(TnListaMensagem *lista) { FMsgTreeLista = lista; }
    void SetEmpItem(TnTreeNode *node) { FEmpItem = node; }

    virtual void CarregarDados() = 0;
    virtual void DestruirObjetos() {}
    /// What is sent or asked for, in messages.
    virtual QString DescricaoArquivo() const = 0;

protected:
    void Informar(TnTipoMensagem tipo, const QString &texto) const;

    TnListaMensagem *FMsgTreeLista = nullptr;
    TnTreeNode *FEmpItem = nullptr; ///< the messages hang under it
};

class TnFisQuarvelPostJSON : public TnFisQuarvelPedido {
public:
    int FMovimento = 0;
    QString FLoteEmpresa, FCNAE;
    std::unique_ptr<TnClientDataSet> FCdsDadosProdutos;
    // Of the last answer. One that reports a failure doesn't raise.
    bool FErroPOST = false;
    QString FMsgErroPost;

    virtual QString URLPostJSON() const = 0;
    virtual QString MontarJSONEspecifico() { return {}; }
    virtual void Executar();
    /// Reads {"status": {"registrosEnviados", "registrosGravados", "sucesso", "mensagem"}}; the other two are for descendants.
    virtual void TratarRetornoPostJSON(const QString &resposta, bool, int);
    void DestruirObjetos() override { FCdsDadosProdutos.reset(); }

    /// Tries twice. A blank text isn't sent.
    void ExecutarPostJSON(const QString &json, QString &resposta);
};

class TnFisQuarvelGetJSON : public TnFisQuarvelPedido {
public:
    int64_t FLoteEmpresa = 0;
    TnFraProgresso *FProgresso = nullptr;
    // For ProcessarGetJSONVariant to fill.
    bool FErroGet = false;
    QString FMsgErroGet;

    virtual QString URLGetJSON() const = 0;
    virtual void ProcessarGetJSONVariant(const QString &resposta) = 0;

    /// Tries once.
    void ExecutarGetJSON();
};

}
