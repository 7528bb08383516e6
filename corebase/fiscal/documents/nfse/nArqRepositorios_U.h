#pragma once
#include <QString>
#include <map>
#include <memory>
#include <optional>
#include <vector>

class TnClientDataSet;

// What imports of service notes look up.
namespace nArqRepositorios_U {

struct TnServicoMunicipal {
    QString Codigo; ///< as it is stored
    int64_t Id = 0, Tipo = 0;
    QString Descricao;
};

struct TnServicoMunicipalUtils {
    /// The digits without zeros on the left: "01.07" and "1.07" are "107".
    static QString PadronizarCodigoServico(const QString &codigo);
};

struct InServicoMunicipalRepository {
    virtual ~InServicoMunicipalRepository() = default;
    /// The service stays as it is when there is none of that code.
    virtual bool TryGet(const QString &codigo, TnServicoMunicipal &servico) = 0;
};
struct InProdutoRepository {
    virtual ~InProdutoRepository() = default;
    /// The company's services, with a column SCORE for the caller to fill.
    virtual std::unique_ptr<TnClientDataSet> GetProdutosParaSugestoesNfse(int64_t empresa) = 0;
};
struct InCFOPRepository {
    virtual ~InCFOPRepository() = default;
    /// The CFOPs that assess ISS or a withheld tax, in their order.
    virtual std::vector<int64_t> GetCfopsRetencao(int64_t empresa, int64_t estab) = 0;
};

/// The list of services as it was at the first question.
class TnServicoMunicipalRepository : public InServicoMunicipalRepository {
public:
    bool TryGet(const QString &codigo, TnServicoMunicipal &servico) override;

private:
    std::optional<std::map<QString, TnServicoMunicipal>> servicos;
};

class TnProdutoRepository : public InProdutoRepository {
public:
    std::unique_ptr<TnClientDataSet> GetProdutosParaSugestoesNfse(int64_t empresa) override;
};

class TnCFOPRepository : public InCFOPRepository {
public:
    std::vector<int64_t> GetCfopsRetencao(int64_t empresa, int64_t estab) override;
};

}
