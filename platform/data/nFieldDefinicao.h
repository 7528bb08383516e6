#pragma once
#include <QString>
#include <QStringList>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

class TField;

/// The control that edits a field.
enum TnTipoControle {
    ntcPadrao, ///< an edit box, or what the field's type asks for
    ntcComboBox,
    ntcCheckListBox,
    ntcListBox, ///< an open list; Enter or a double click on a choice takes it and does what the field's button does
    ntcActData,
    ntcMemo,
    ntcLinkEdit, ///< a code with search and the linked description beside it
    ntcLink,
    ntcImage,
    ntcDBRichEditEditor,
    ntcHtml,
    ntcActBlob,
    ntcActHomePage,
};
enum TnCharCase { ecNormal, ecUpperCase, ecLowerCase };

/// How forms and grids show, check and fill a field. Properties that the field doesn't set itself come from the entry
/// Dicionario of the field dictionary; those named in DicListaProperty stay as they are here.
struct TnFieldDefinicao {
    QString Dicionario;
    QStringList DicListaProperty;

    TnTipoControle TipoControle = ntcPadrao;
    QString Hint;
    QString CaptionSeparador; ///< heading of the group that begins with this field
    int MaxLength = 0;        ///< characters that can be typed; 0: the column's own length
    int DadoEscala = 0, DadoPrecisao = 0;
    int DisplayWidth = 0; ///< characters that the control has room for; 0: as many as the field can hold
    bool Enabled = true;
    bool Visible = true;
    bool ReadOnly = false; ///< of the control; rules may still write the field
    bool TabStop = true;
    bool AutoIncrementar = false;
    bool CodigoOficial = false; ///< others gave the code, as that of a bank: the next free number is only a proposal
    bool Criptografar = false;  ///< stored enciphered, read in clear
    bool CopiarValor = false;   ///< can be repeated from the last record
    TnCharCase CharCase = ecNormal;
    QString PasswordChar;
    QString EditMask;
    QString ValidChars; ///< the only characters that can be typed; empty: all
    QString TipoData;
    QString Filter, DefaultExt; ///< of a file name: "Extrato (*.ofx);;Todos (*)", "ofx"
    QString GridEditStyle, GridButtonStyle;
    QString Styles; ///< "largura=100": how wide a picture is shown
    int Tag = 0;
    /// Label and stored value of each choice, in the order shown.
    std::vector<std::pair<QString, QString>> NomesValores;

    // The registry that a code refers to.
    QString LinkKeyFields;
    QString LinkLookupCadastro;
    QString LinkLookupDataSetNome;
    QString LinkLookupKeyFields;
    QString LinkLookupResultField;
    bool LinkLookupMultiSelecao = false;
    /// What is shown beside the code, from the linked row: "{NOMEBAIRRO}[ - {NOMEMUNIC}]". A piece in [] is left out when its
    /// first value is missing. "{VALOR:0.00}" writes a number by a mask, "{SITUACAO:SITUACAODOC}" a value by the list of choices
    /// of another dictionary entry. Empty: the result fields with " | " between them.
    QString LinkLookupTexto;
    QString LinkLookupPesquisa;         ///< column in which a text is looked for that was typed in the place of the code
    bool LinkLookupPreferencia = false; ///< the other parts of the key say what to look at first, and refuse nothing
    QString LinkDirecionaCadastro;

    // Rules as expressions over other fields; they run again whenever one of those changes.
    QString ExpressaoValor, ExpressaoEnabled, ExpressaoRequired, ExpressaoVisible, ExpressaoLimpar, ExpressaoMask;
    bool ForcarValor = false; ///< ExpressaoValor replaces a value that is already there

    std::function<void(TField &)> OnChange, OnEnter, OnExit, OnButtonClick;
    /// Entries that the context menu of a text has above the usual ones: a caption and what it does.
    using TnItemMenu = std::pair<QString, std::function<void(TField &)>>;
    std::function<std::vector<TnItemMenu>()> OnMenu;
    /// With each change of the text in the control, while the field still has its old value.
    std::function<void(TField &, const QString &texto)> OnDigitar;
    /// A further condition on the rows that a link's search offers (alias t_t).
    std::function<void(const TField &, QString &condicao)> OnFiltrarLink;
    /// Before a typed text is looked for in LinkLookupPesquisa: a text of another kind belongs to another column.
    std::function<void(QString &coluna, QString &texto)> OnPesquisarLink;
};
