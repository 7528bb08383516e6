#pragma once
#include <QStringList>
#include <memory>
#include <optional>
#include <vector>

// Objects of which the process has one each, such as the caches behind the Controle… functions:
//
//     static TnUtilitario<TnUtilMoeda> controle;
//     TnUtilMoeda &ControleMoeda() { return CriarUtilitarios(controle); }
//     void ControleMoedaDestroy() { DesRegistrarUtilitarios(controle); }
//
// The registry frees them when the program ends, the last one made first.

class TnUtilitarioBase {
public:
    virtual void Liberar() = 0;

protected:
    ~TnUtilitarioBase() = default;
};

/// Enters a holder; entering it again changes nothing.
void RegistrarUtilitarios(TnUtilitarioBase &utilitario);
/// Frees the object, if there is one, and takes its holder out.
void DesRegistrarUtilitarios(TnUtilitarioBase &utilitario);
/// Frees them all: before the connection closes, and between tests. They are made again when somebody asks for them.
void LiberarUtilitarios();

/// Holds such an object. Its unit may be unloaded at any time.
template <class T> class TnUtilitario final : public TnUtilitarioBase {
public:
    TnUtilitario() = default;
    TnUtilitario(const TnUtilitario &) = delete;
    ~TnUtilitario() { DesRegistrarUtilitarios(*this); }
    void Liberar() override { Objeto.reset(); }

    std::unique_ptr<T> Objeto;
};

/// The object, made and registered at the first call.
template <class T> T &CriarUtilitarios(TnUtilitario<T> &utilitario)
{
    if (!utilitario.Objeto) {
        utilitario.Objeto = std::make_unique<T>();
        RegistrarUtilitarios(utilitario);
    }
    return *utilitario.Objeto;
}

/// The same without a holder of one's own.
template <class T> class TnSingleton {
public:
    static T &GetInstance() { return CriarUtilitarios(Utilitario()); }
    static void ReleaseInstance() { DesRegistrarUtilitarios(Utilitario()); }

private:
    static TnUtilitario<T> &Utilitario()
    {
        static TnUtilitario<T> utilitario;
        return utilitario;
    }
};

/// A value or none: value_or(0) reads it, and two that are missing are equal.
template <class T> using Nullable = std::optional<T>;

/// The names of an enumeration's members. The enumeration's unit defines Itens().
template <class T> class TnEnumTipo {
public:
    struct TnItem {
        T Valor;
        QString Nome;
    };
    static const std::vector<TnItem> &Itens();

    /// Empty for a value that is no member.
    static QString GetName(T valor)
    {
        for (const TnItem &item : Itens())
            if (item.Valor == valor)
                return item.Nome;
        return {};
    }
    static std::optional<T> GetValue(const QString &nome)
    {
        for (const TnItem &item : Itens())
            if (item.Nome == nome)
                return item.Valor;
        return {};
    }
    static std::vector<int> GetValues()
    {
        std::vector<int> valores;
        for (const TnItem &item : Itens())
            valores.push_back(int(item.Valor));
        return valores;
    }
    static QStringList GetNames()
    {
        QStringList nomes;
        for (const TnItem &item : Itens())
            nomes << item.Nome;
        return nomes;
    }
};
