#pragma once
#include <QString>
#include <memory>

namespace DadosEventos {

/// The unit of an event's reference.
enum TTipoReferEvento { treNone = 0, treHora, treValor, trePercentual, treDia, treUnidade, treMedia, treImposto };
enum TTipoEvento { teNone = 0, teProvento, teVantagem, teDesconto, teOutros, teOutrosProventos, teOutrosDescontos };

/// A calculated event of a contract.
class TDadosEvento {
public:
    explicit TDadosEvento(int64_t codigoEvento) : CodigoEvento(codigoEvento) {}
    virtual ~TDadosEvento() = default;
    TDadosEvento(TDadosEvento &&) = default; // a copy would share the save flags unasked
    TDadosEvento &operator=(TDadosEvento &&) = default;

    int64_t CodigoEvento, CodigoEventoeSocial = 0, CodigoProced = 0;
    QString CodigoEstrut;
    TTipoReferEvento ReferEvento = treNone;
    TTipoEvento TipoEvento = teNone;
    int IncESocialCP = 0, IncESocialIRRF = 0;
    double Valor = 0, Base = 0, Referencia = 0;

    // Whether the event, and its calculated row, are to be saved. Its apportionments own these flags with it.
    bool Gravar() const { return gravar && *gravar; }
    bool GravarEvento() const { return gravarEvento && *gravarEvento; }
    void SetGravar(bool sim) { Marcar(gravar, sim); }
    void SetGravarEvento(bool sim) { Marcar(gravarEvento, sim); }
    std::shared_ptr<bool> GetPointerGravar() const { return gravar; }
    std::shared_ptr<bool> GetPointerGravarEvento() const { return gravarEvento; }

protected:
    std::shared_ptr<bool> gravar = std::make_shared<bool>(), gravarEvento = std::make_shared<bool>();

private:
    static void Marcar(const std::shared_ptr<bool> &marca, bool sim)
    {
        if (marca)
            *marca = sim;
    }
};

}
