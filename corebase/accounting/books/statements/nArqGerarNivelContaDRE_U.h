#pragma once
#include "nClientDataSet.h"
#include <map>

class TnListaMensagem;
class TnTreeNode;

/// The aggregation levels of an income statement's lines, for record J150 of the digital bookkeeping file.
namespace nArqGerarNivelContaDRE_U {

struct TnDadosContaNiveis {
    int64_t Conta = 0;
    int OrigemConta = 0;
    QString ClassifConta, TipoClassifDRE;
    int Nivel = 0;     ///< 1 at the top
    QString Indicador; ///< "T" totals other lines, "D" is a detail
    QString NivelContaPai, ClassifContaPai, ClassifDescrDRE;
    int TipoContaDRE = 0;
};
/// By origin and line: "1|30".
using TnListaContaNivel = std::map<QString, TnDadosContaNiveis>;

/// Set the statement and the list, then Executar. The statement's order and position change.
class TnGerarNivelContaDREBase {
public:
    virtual ~TnGerarNivelContaDREBase() = default;

    TnClientDataSet *CdsDemonstCont = nullptr;
    TnListaContaNivel *LstContaNivel = nullptr;
    TnTreeNode *MsgItemEmpresa = nullptr;
    TnListaMensagem *MsgTreeLista = nullptr; ///< without one, warnings are dropped

    void Executar();

protected:
    virtual void AntesProcessar();
    virtual void DepoisProcessar() { linhas.clear(); }
    virtual void ProcessarNivel() = 0;
    /// Places the current line, which isn't in the list yet.
    virtual void GerarNivelClassificacao(TnDadosContaNiveis linha) = 0;
    virtual QString GetIndicadorContaResultadoLiquido(const QString &classificacao) const = 0;

    void ProcessarNivelResultadoLiquido();
    void ProcessarNivelClassificacao();
    void AtualizarContaTotalizadora(TnDadosContaNiveis linha);
    void Incluir(const TnDadosContaNiveis &linha);
    /// The nearest line whose classification stands above this one; nothing when there is none.
    const TnDadosContaNiveis *Superior(const QString &classificacao) const;

    std::map<QString, TnDadosContaNiveis> linhas; ///< of the statement, by classification

private:
    TnDadosContaNiveis LinhaAtual() const;
};

/// By the classifications alone.
class TnGerarNivelContaDREClassificacao : public TnGerarNivelContaDREBase {
protected:
    void ProcessarNivel() override;
    void GerarNivelClassificacao(TnDadosContaNiveis linha) override;
    QString GetIndicadorContaResultadoLiquido(const QString &classificacao) const override;
};

class InGerarNivelContaDRERepository {
public:
    virtual ~InGerarNivelContaDRERepository() = default;
    /// Which line (CONTADRE) sums which (CONTADRECALC).
    virtual std::unique_ptr<TnClientDataSet> CarregarPlanoContaDREDet(int64_t codigoDRE) = 0;
};

class TnGerarNivelContaDRERepository : public InGerarNivelContaDRERepository {
public:
    std::unique_ptr<TnClientDataSet> CarregarPlanoContaDREDet(int64_t codigoDRE) override;
    static QString GetSqlDadosDetalhe();
};

/// From the net result down through the statement's calculation details; what these don't reach, by classification.
class TnGerarNivelContaDREDetalhe : public TnGerarNivelContaDREBase {
public:
    explicit TnGerarNivelContaDREDetalhe(std::shared_ptr<InGerarNivelContaDRERepository> repo) : repo(std::move(repo)) {}

protected:
    void ProcessarNivel() override;
    void GerarNivelClassificacao(TnDadosContaNiveis linha) override;
    QString GetIndicadorContaResultadoLiquido(const QString &) const override { return "D"; }

private:
    void ProcessarNivelDetalhe();
    /// Places what these lines sum, and answers those that it placed.
    std::vector<int64_t> GerarNivelDetalhe(TnClientDataSet &detalhes, const std::vector<int64_t> &somadoras);
    void IncluirAbaixo(TnDadosContaNiveis pai, TnDadosContaNiveis linha);
    QString GetKeyContaDRESup(const QString &classificacao) const;
    void AdicionarMensagemAvisoNivelFixo();

    const std::shared_ptr<InGerarNivelContaDRERepository> repo;
};

}
