#pragma once
#include "nDMCampos.h"
#include <QWidget>

class TnAvisoDoCampo;
class TnEditor;

/// The control of one field: the box, list or picture that its definition asks for, kept to the field's value and state.
///
/// What a person types becomes the field's value when the control is left. Something that can't be taken stays as it was
/// typed, keeps the focus and says why; Esc gives the old value back. F4 or Alt+Down opens what belongs to the field: its
/// list, calendar or search.
class TnFraControle : public QWidget, private TnObservadorDados {
public:
    /// Works in a grid's cell too, where it has no frame and no room for a description.
    TnFraControle(TnDMCampos &modulo, TField &campo, QWidget *pai = nullptr, bool naCelula = false);
    ~TnFraControle() override;

    TnDMCampos &Modulo() const { return modulo; }
    TField &Campo() const { return campo; }
    bool NaCelula() const { return naCelula; }

    /// Hands over what was typed; false when it was refused.
    bool Confirmar();
    /// The same with what follows from a changed value when the control is left: for whoever stores or runs with the cursor still here.
    bool ConfirmarESair();
    /// Forgets it.
    void Desistir();
    /// Esc: the old value is there again, to be typed anew. False when nothing was typed.
    bool DesistirDoDigitado();
    bool Digitando() const { return digitando; }
    bool Recusado() const { return estilo == "erro"; }
    /// … and it is being cleared.
    bool Apagando() const { return digitando && GetAsString().isEmpty(); }
    /// The text as it stands in the control.
    QString GetAsString() const;
    /// As if it had been typed.
    void SetAsString(const QString &texto);
    /// At the cursor, in the place of what is selected.
    void InserirTexto(const QString &texto);
    void SelecionarConteudo();
    /// Nothing is refused where one may go on.
    void MostrarErro(const QString &texto, bool podeSeguir = false);
    /// The control has moved since.
    void RepetirErro();
    bool Editavel() const { return editavel; }
    /// Shows the value and the state of the field again.
    void Atualizar();
    /// Looks again for what wasn't there.
    void Reaparecer();

    /// The room that the content wants.
    struct TnMedida {
        int Largura, Altura;
        bool Cresce = false; ///< it can use more: long texts, pictures
    };
    TnMedida Medida() const;

    std::function<void(bool paraTras)> AoAvancar; ///< Enter, or Shift+Enter, once the value is taken

    std::function<void()> AoAbrir; ///< after F4 has done its part

    // For the editors.
    /// The first key: puts the row in edition. False when the row refuses.
    bool Comecar();
    /// Each key: also tells whoever follows the typing.
    void Digitar();
    /// For choices, which need no leaving.
    void Escolher(const Variant &valor);
    void Executar(const std::function<void()> &acao);

protected:
    bool eventFilter(QObject *objeto, QEvent *evento) override;
    void showEvent(QShowEvent *evento) override;

private:
    void DadosMudaram(TnClientDataSet &) override;
    void RegistroMudou(TnClientDataSet &) override;
    void EstadoMudou(TnClientDataSet &) override { Atualizar(); }
    void CampoMudou(TnClientDataSet &, TField &mudado) override;
    void CampoConfigurado(TnClientDataSet &, TField &configurado) override;
    void Configurar();
    bool Tecla(class QKeyEvent &tecla);
    bool ConfirmarComTecla();
    void Mudou(const Variant &antes);
    void Saindo();
    enum TnSaida { Livre, FicaAqui, VaiAoOutro };
    TnSaida ReagirASaida();
    void EsquecerErro();

    TnDMCampos &modulo;
    TField &campo;
    const bool naCelula;
    std::unique_ptr<TnEditor> editor;
    TnAvisoDoCampo *aviso = nullptr;
    TnClientDataSet::TBookmark linhaDoErro = {};
    bool digitando = false, editavel = true, gravando = false;
    bool mudou = false; ///< since its OnExit ran last
    bool saiu = false;  ///< it has run for this value, though the cursor is still here
    QString estilo;
};
