#pragma once
#include "nFieldMapper.h"
#include "vIreServiceVykServicoDecorrenteInterface_U.h"

namespace nWSVykServicoDecorrenteSincronizaDados_U {

/// A report that the portal shows for an establishment and period.
struct TnDadosEnvio {
    QString RelatorioID;
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    QString CnpjEmpresa, Complemento;
    TDateTime Compet, DataVencimento;
    bool operator==(const TnDadosEnvio &) const = default;
};

struct TnCdsEstabMap : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(CodigoEstab);
    N_CAMPO(StatusSincVyk);
    N_CAMPO(CodigoTabFeriado);
    N_CAMPO(InscrFederal);
};

/// The list of records that wait to be sent, whatever they were made of.
class TnEnviosVyk {
public:
    using TnComparador = std::function<bool(const TnDadosEnvio &, const TnDadosEnvio &)>;
    virtual ~TnEnviosVyk() = default;

    void Clear() { dados.clear(); }
    int Count() const { return int(dados.size()); }
    bool PodeSincronizar() const { return Count() > 0; }
    /// Sends every record, and tells those that didn't get through as refused. The list is empty afterwards.
    void Sincronizar(const vIreServiceVykServicoDecorrenteInterface_U::TnWebServiceVykServicoDecorrenteTrataRetornoEvent &tratarRetorno);

protected:
    /// The establishment of the record that is being added.
    const TnCdsEstabMap &EstabMap() const { return estab->PegarMapper<TnCdsEstabMap>(); }
    /// Says which records are the same.
    virtual TnComparador GetComparer() const { return std::equal_to<>(); }

    bool EstabSincroniza(int64_t empresa, int64_t codigo);
    void Guardar(TnDadosEnvio envio);

private:
    std::unique_ptr<TnClientDataSet> estab;
    std::vector<TnDadosEnvio> dados;
};

/// Collects what a run has to tell the portal, for the establishments that are kept there, each record once.
template <class T> class TnWSVykServicoDecorrenteSincronizaDados : public TnEnviosVyk {
public:
    void Add(const T &origem)
    {
        if (EstabSincroniza(GetCodigoEmpresa(origem), GetCodigoEstab(origem)))
            Guardar(CriarDadosEnvio(origem));
    }

protected:
    virtual int64_t GetCodigoEmpresa(const T &origem) const = 0;
    virtual int64_t GetCodigoEstab(const T &origem) const = 0;
    virtual TnDadosEnvio CriarDadosEnvio(const T &origem) const = 0;
};

}
