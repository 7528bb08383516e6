#pragma once
#include <QString>
#include <map>
#include <optional>

namespace nFpaMontarDescrJornadaESocial_U {

struct TnEscalaJornada {
    int64_t CodigoEscala = 0;
    int TipoJornada = 0;
};

/// The working hours of a schedule in words, as eSocial gets them; they are made when they are first asked for.
class TnDescrJornadaESocial {
public:
    TnDescrJornadaESocial(int64_t escala, int tipoJornada) : CodigoEscala(escala), TipoJornada(tipoJornada) {}

    int64_t CodigoEscala;
    int TipoJornada;
    const QString &PegarDescrHorario();
    const QString &DescricaoHorario() { return PegarDescrHorario(); }
    QString MontarDescrHorario() const;

private:
    std::optional<QString> descricao;
};

/// The descriptions of many. A key is the caller's object itself, not its values.
class TnListaEscalaDescricao {
public:
    std::map<const TnEscalaJornada *, TnDescrJornadaESocial> Lista;

    void AddEscala(const TnEscalaJornada &chave)
    {
        Lista.insert_or_assign(&chave, TnDescrJornadaESocial(chave.CodigoEscala, chave.TipoJornada));
    }
    /// Empty for one that was not added.
    QString PegarDescricao(const TnEscalaJornada &chave);
    /// Makes them all now.
    void CarregarDescricoes();
};

}
