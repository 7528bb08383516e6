#pragma once
#include "nClientDataSet.h"

/// A field of a map object: it follows the dataset's current row. Without such a column it reads as missing.
class TnCampoMapa {
public:
    TnCampoMapa(TnMapa &mapa, const char *nome);

    bool Existe() const { return campo != nullptr; }
    TField &Field() const;
    TField *operator->() const { return &Field(); }

    bool IsNull() const { return !campo || campo->IsNull(); }
    int64_t AsInteger() const { return campo ? campo->AsInteger() : 0; }
    double AsFloat() const { return campo ? campo->AsFloat() : 0; }
    bool AsBoolean() const { return campo && campo->AsBoolean(); }
    TDateTime AsDateTime() const { return campo ? campo->AsDateTime() : TDateTime(); }
    QString AsString() const { return campo ? campo->AsString() : QString(); }
    Variant AsVariant() const { return campo ? campo->AsVariant() : Variant(); }
    TnCampoMapa &operator=(const Variant &valor)
    {
        Field().SetValue(valor);
        return *this;
    }
    TnCampoMapa &operator=(const TnCampoMapa &outro) { return *this = outro.AsVariant(); }
    void Clear() { Field().Clear(); }

private:
    friend class TnMapa;
    const char *nome;
    TField *campo = nullptr;
};

/// Names columns as members, bound to the dataset's fields of the same names:
///     struct TMapCliente : TnMapa { N_CAMPO(CODIGOCLIENTE); N_CAMPO(NOME); };
///     cds.PegarMapper<TMapCliente>().NOME.AsString()
class TnMapa {
public:
    TnMapa() = default;
    TnMapa(const TnMapa &) = delete;
    void Mapear(const TnClientDataSet &dataSet);
    /// The columns for a select, "CODIGOCLIENTE, NOME". A name that the table doesn't have is then refused at once.
    QString Colunas() const;

private:
    friend class TnCampoMapa;
    std::vector<TnCampoMapa *> campos;
};
#define N_CAMPO(nome) \
    TnCampoMapa nome { *this, #nome }

/// Binds a map object that the caller keeps.
struct TnFieldMapper {
    static void MapearFields(const TnClientDataSet &dataSet, TnMapa &mapa) { mapa.Mapear(dataSet); }
};
inline constexpr TnFieldMapper FieldMapper;

template <class T> T &TnClientDataSet::PegarMapper()
{
    std::shared_ptr<TnMapa> &guardado = mapas[typeid(T)];
    if (!guardado) {
        guardado = std::make_shared<T>();
        guardado->Mapear(*this);
    }
    return static_cast<T &>(*guardado);
}
