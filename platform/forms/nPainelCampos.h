#pragma once
#include "nFraControle.h"
#include <QScrollArea>

class QLabel;

/// The controls of a dataset's visible fields with their captions, in as many aligned columns as there is room for; it
/// scrolls when they are more than that. Fields come and go as rules show and hide them.
class TnPainelCampos : public QScrollArea, private TnObservadorDados {
public:
    /// All fields of the module but those that its form keeps above, or just the named ones.
    explicit TnPainelCampos(TnDMCampos &modulo, QWidget *pai = nullptr, const QStringList &campos = {});
    ~TnPainelCampos() override;

    /// Nothing while the field isn't shown.
    TnFraControle *PegarFraControl(const TField &campo) const;
    /// Hands over what is being typed; false when it was refused.
    bool Confirmar();
    /// … while the panel was out of sight: says why once more, in its place, and gives it the cursor.
    void MostrarRecusado();
    void Desistir();
    bool Digitando() const;
    void Focar(const TField &campo);
    /// The first field that can be filled in; false when there is none.
    bool FocarPrimeiro();
    bool SelecionarProximoControl(bool paraTras = false);
    /// The form's words about its fields changed.
    void Refazer();

    std::function<void()> AoTerminar; ///< Enter in the last field

    QSize sizeHint() const override;
    /// What the controls need at that width: a wide panel has two columns.
    int AlturaPara(int largura) const;

protected:
    void resizeEvent(QResizeEvent *evento) override;
    bool event(QEvent *evento) override;

private:
    struct TnItem {
        TField *Campo = nullptr; ///< none: the heading of a group
        QString Titulo;
        QWidget *Separador = nullptr;
        QLabel *Rotulo = nullptr, *Nota = nullptr;
        TnFraControle *Controle = nullptr;
        bool AoLado = false;
    };

    class TnArranjo;

    void CampoConfigurado(TnClientDataSet &, TField &campo) override;
    void DadosMudaram(TnClientDataSet &) override { Agendar(); }
    void Ordenar();
    void Criar(TnItem &item, QWidget *anterior);
    void CriarControles();
    void Agendar();
    int Arrumar(int largura, int altura);
    bool Visivel(const TnItem &item) const;
    /// Whether the keys stop there.
    bool EhParada(const TnItem &item) const;
    void ConfigurarRotulo(TnItem &item) const;
    void MostrarNota(TnItem &item) const;
    const TnFormulario &Form() const { return *modulo.Form(); }

    TnDMCampos &modulo;
    QWidget *conteudo;
    std::vector<TnItem> itens;
    bool agendado = false;
};
