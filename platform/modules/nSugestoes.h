#pragma once
#include "nDMCampos.h"

/// A value that was suggested follows what it came from, until a person types another:
///
///     TnSugestoes sugestoes{*this};                                                  // a member of the module
///     sugestoes.Seguir("VALOR", {"BASE", "ALIQUOTA"}, [this] { return Imposto(); }); // in DataModuleCreate
///     sugestoes.Sugerir("VALOR");                                                    // wherever the empty field is to be filled
///
/// In a new row the value is worked out again whenever one of its sources gets another one. In a stored row the person is asked when
/// saving, and only if the value is the one that the old sources gave. What is typed stays, and so does what other code writes; an
/// import is left alone.
class TnSugestoes : TnObservadorDados {
public:
    explicit TnSugestoes(TnDMCampos &modulo) : modulo(modulo) {}
    ~TnSugestoes() override;
    TnSugestoes(const TnSugestoes &) = delete;

    /// What becomes of a stored value when its sources change: the person decides, or it follows them without a question.
    enum TnSeGravada { Perguntar, SemPerguntar };
    /// Names a field, what its value comes from, and how. One that comes from another suggestion is named after that.
    void Seguir(const QString &campo, const QStringList &fontes, std::function<Variant()> calculo, TnSeGravada seGravada = Perguntar);
    /// Fills the field of a new row, if it is empty and the person didn't empty it.
    void Sugerir(const QString &campo);
    /// … and does so by itself as soon as one of the sources gets a value.
    void SugerirLogo(const QString &campo) { Achar(campo).Logo = true; }
    /// Asks about a stored row. That comes before the module's own checks, unless it sets Adiar and calls this between them.
    void Oferecer();
    bool Adiar = false;
    /// Whether the field has a suggested value, which follows its sources.
    bool Acompanha(const QString &campo) { return Achar(campo).Estado == Sugerido; }

    /// While it exists, Sugerir gives the value whatever is there, in a stored row too: the person has asked for it ("Recalcular").
    class TnPedida {
    public:
        TnPedida() { ++pedidas; }
        ~TnPedida() { --pedidas; }
        TnPedida(const TnPedida &) = delete;
    };

private:
    enum TnEstado { Intocado, Sugerido, Digitado };
    struct TnSugestao {
        TField &Campo;
        std::vector<TField *> Fontes;
        std::function<Variant()> Calculo;
        TnSeGravada SeGravada;
        TnEstado Estado = Intocado; ///< in the edit under way
        Variant Valor;              ///< what was suggested
        VariantList De;             ///< the values that it came from
        bool Logo = false, Calculando = false;
    };

    void CampoMudou(TnClientDataSet &, TField &campo) override;
    TnSugestao &Achar(const QString &campo);
    void LigarEventos();
    void Recomecar();
    static VariantList ValoresDasFontes(const TnSugestao &sugestao);
    void Escrever(TnSugestao &sugestao, const Variant &valor);
    void Calcular(TnSugestao &sugestao);
    void Acompanhar(TnSugestao &sugestao);

    TnDMCampos &modulo;
    std::vector<std::unique_ptr<TnSugestao>> sugestoes;
    const TnSugestao *escrevendo = nullptr;
    static inline int pedidas = 0;
};
