#pragma once
#include "nAction.h"
#include <QHash>
#include <QSize>
#include <QStringList>
#include <functional>
#include <memory>
#include <vector>

class TField;
class TnClientDataSet;
class TnDM;
class TnDMClientDataSet;

/// The standard buttons of a registry or consultation; the numbers are those that callers pass.
enum TnActBtnForm {
    nActFInserir = 0,
    nActFExcluir = 1,
    nActFConsultar = 2,
    nActFAtualizar = 3,
    nActFAlterar = 4,
    nActFGravar = 5,
    nActFCancelar = 6,
    nActFPrimeiro = 9,
    nActFAnterior = 10,
    nActFProximo = 11,
    nActFUltimo = 12,
};

/// A button of a form's toolbar.
class TnAcaoForm {
public:
    QString Name, Caption, Hint, ShortCut, Image;
    std::function<void()> OnExecute;
    bool Separador = false; ///< a gap goes before it

    bool Enabled() const { return enabled; }
    bool Visible() const { return visible; }
    void SetEnabled(bool sim)
    {
        enabled = sim;
        Avisar();
    }
    void SetVisible(bool sim)
    {
        visible = sim;
        Avisar();
    }
    void SetCaption(const QString &texto)
    {
        Caption = texto;
        Avisar();
    }
    /// Does what a click does; nothing while it is disabled.
    void Execute();

    std::function<void()> AoMudar; ///< for the window

private:
    void Avisar()
    {
        if (AoMudar)
            AoMudar();
    }
    bool enabled = true, visible = true;
};

/// A detail of a registry's form, on a tab of its own; those with one caption share a tab.
struct TnDetalhe {
    TnDMClientDataSet *Modulo;
    QString Caption;
    QString CamposLink;
    bool Visible = true;
};

/// How a grid recognises rows that are no longer in use; it shows them in red, and hides them unless they are asked for.
struct TnInativo {
    int Tipo = 1;  ///< 1 a date that has passed, 2 a text
    QString Campo; ///< empty: no row is
    QString Valor; ///< of a text; empty: any
    bool operator()(const TField &campo) const;
};

/// Fields of a chart whose rows have a classification (1, 1.01, 1.01.003): a search keeps the groups above the found rows.
struct TnPlano {
    QString CampoClassif;
    QString CampoTipo;  ///< 1 is a group
    QString CampoChave; ///< parts one dataset into several charts; joined by ";"
};
/// Fields of a tree whose rows name the one above them.
struct TnArvore {
    QString CampoMestre, CampoDetalhe; ///< the row's own code, and that of the row above
    QString CampoIcone;                ///< 1 is a group
    QString CampoItem;                 ///< the text
};

/// How a cell of a grid is written. Colours are numbers as tables store them: blue, green, red (255 is red).
struct TnEstiloCelula {
    int Texto = -1, Fundo = -1; ///< -1: as the others
    bool Negrito = false;
};

/// Values in titled columns that say what a form is about, such as the document whose items it holds. They are for reading
/// only, and follow the dataset's current row. Long lines wrap.
struct TnControleColuna {
    TnClientDataSet *Dados; ///< it outlives the form
    QString Titulo;
    QStringList Campos;  ///< empty: all visible ones
    QStringList Colunas; ///< their titles; by default the fields' captions
};

/// What a module puts on its form and says of it. Windows show it; rules and tests need none.
/// AntesConfigurar gets it before and DepoisConfigurar after the fields' controls are there.
class TnFormulario {
public:
    explicit TnFormulario(TnDM &modulo) : Modulo(modulo) {}

    TnDM &Modulo;
    QString Caption;
    QString FormClass; ///< a registered form of its own; empty for the kind that the module declares
    TnInativo Inativo;
    TnPlano Plano;   ///< of a TnFrmConGridPlanos
    TnArvore Arvore; ///< of a TnFrmConTreeView
    /// Style of a cell in the form's grid; the fields stand on its row.
    std::function<void(const TField &coluna, TnEstiloCelula &estilo)> DesenharCelula;
    bool Modal = false;
    QSize Tamanho;           ///< of a window of its own; empty: what the content needs
    bool Maximizado = false; ///< … which fills the screen
    bool FecharAfterPost = false;
    bool FormInsercao = false;          ///< it was opened to insert one row
    QString Pesquisar;                  ///< what a person typed in the place of a code: the consultation shows the rows that have it
    bool MultiSelecao = false;          ///< several rows of the consultation can be chosen
    std::function<void()> OnCloseQuery; ///< before a choice is taken; raises to refuse it

    /// Adds a tool button. The action is named "act" and the caption's letters.
    TnAcaoForm &CriarToolButton(const QString &caption, const QString &hint, const QString &shortCut, std::function<void()> onExecute,
                                const QString &image = {});
    TnAcaoForm *FindAction(const QString &nome) const;
    const std::vector<std::unique_ptr<TnAcaoForm>> &Botoes() const { return botoes; }

    std::vector<TnControleColuna> Cabecalho; ///< above everything else, one below the other
    std::vector<TnDetalhe> Detalhes;
    int LarguraMestre = 0; ///< of a registry grid that has its details beside it; 0: they stand below

    // ---- the fields' controls, which stand in the order of the statement
    /// Puts one field's control on the line of another, behind it.
    void AlinharFrame(const QString &campo, const QString &aoLadoDe);
    /// These fields stay in sight above the others while those scroll.
    QStringList Fixos;
    /// The heading of a group, as CaptionSeparador gives it.
    void VisivelSeparador(const QString &caption, bool sim);
    /// A word beside a field's control, such as "Baixada". Colours are numbers as tables store them: 255 is red.
    void Anotar(const QString &campo, const QString &texto, int cor = 0);

    // ---- a line of totals below everything else, for amounts that no field holds
    /// Adds one and answers its name: "EditTotal", "EditTotal2" …
    QString CriarTotal(const QString &caption);
    /// A name that isn't there is ignored.
    void SetTotal(const QString &nome, const QString &texto);
    /// What stands at the beginning of that line.
    void SetMensagemTotais(const QString &texto);

    struct TnTotal {
        QString Name, Caption, Texto;
    };
    const std::vector<TnTotal> &Totais() const { return totais; }
    const QString &MensagemTotais() const { return mensagemTotais; }

    struct TnNota {
        QString Texto;
        int Cor = 0;
    };
    /// What was said of a field or heading; in any letter case.
    QString AoLadoDe(const QString &campo) const { return aoLado.value(campo.toUpper()); }
    TnNota Nota(const QString &campo) const { return notas.value(campo.toUpper()); }
    bool SeparadorVisivel(const QString &caption) const { return !ocultos.contains(caption.toUpper()); }

    void SelecionarConteudo(TField &campo)
    {
        if (AoSelecionarConteudo)
            AoSelecionarConteudo(campo);
    }
    void SelecionarProximoControl()
    {
        if (AoSelecionarProximo)
            AoSelecionarProximo();
    }
    /// At the cursor of the field's control, in the place of what is selected there.
    void InserirTexto(TField &campo, const QString &texto)
    {
        if (AoInserirTexto)
            AoInserirTexto(campo, texto);
    }
    void Focar(TField &campo)
    {
        if (AoFocar)
            AoFocar(campo);
    }
    /// Writes the row that is being edited, as its save button does; false when something in it was refused.
    bool Gravar() { return !AoGravar || AoGravar(); }
    void Fechar()
    {
        if (AoFechar)
            AoFechar();
    }
    void Atualizar()
    {
        if (AoMudar)
            AoMudar();
    }

    // For the window that shows it.
    std::function<void(TField &)> AoFocar, AoSelecionarConteudo;
    std::function<void()> AoSelecionarProximo;
    std::function<bool()> AoGravar;
    std::function<void(TField &, const QString &texto)> AoInserirTexto;
    std::function<void()> AoFechar, AoMudar, AoTotalizar;
    std::function<void()> AoDestruir; ///< the module ends while it is shown

private:
    std::vector<std::unique_ptr<TnAcaoForm>> botoes;
    QHash<QString, QString> aoLado;
    QHash<QString, TnNota> notas;
    QStringList ocultos;
    std::vector<TnTotal> totais;
    QString mensagemTotais;
};
