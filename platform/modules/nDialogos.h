#pragma once
#include "nVariant.h"
#include <QStringList>
#include <deque>

class QUrl;
class TnDM;
class TnpqPowerParam;
class TnDMClientDataSet;

/// The kind of a question or message; the numbers are those that callers pass.
enum TnTipoDialogo { mtWarning = 0, mtError = 1, mtInformation = 2, mtConfirmation = 3 };

/// Whoever speaks with the person at the screen. The windows install theirs, tests one that answers by itself.
/// Without any, nobody is asked: messages go to the log and questions take their first answer.
class TnInterlocutor {
public:
    virtual ~TnInterlocutor();
    /// Position of the chosen button; closing the window gives -1.
    virtual int MessageDlg(const QString &texto, TnTipoDialogo tipo, const QStringList &botoes, int padrao);
    virtual bool InputQuery(const QString &titulo, const QString &pergunta, QString &resposta);
    /// Position of the chosen item, or -1.
    virtual int InputQueryListBox(const QString &titulo, const QStringList &itens, int escolhido);
    /// Empty when the person gave up. Filters are written "Texto (*.txt);;Todos (*)".
    virtual QString SelecionarArquivo(const QString &titulo, const QString &filtro, bool gravar, const QString &sugestao);
    virtual QStringList SelecionarArquivoMultiplo(const QString &titulo, const QString &filtro);
    virtual QString SelecionarDiretorio(const QString &titulo, const QString &sugestao);
    /// Shows a page in the person's browser.
    virtual void AbrirPagina(const QUrl &endereco);
    virtual void AbrirArquivo(const QString &arquivo);
    /// Shows a module in a window of its own and waits until it closes; whether the person confirmed it.
    virtual bool ShowModal(TnDM &modulo);
    /// Asks for the values of parameters. True when they were confirmed; they have passed their checks then.
    virtual bool SolicitarParametros(TnpqPowerParam &params, const QString &titulo);
    /// Calls a person who works in another program.
    virtual void ChamarAtencao();
    /// Shows the rows of a consultation for a choice, as its Form() says. True when the person made one: then the dataset
    /// stands on the row, and Escolhidas has all of them.
    virtual bool Escolher(TnDMClientDataSet &consulta);
};
/// Installs an interlocutor and answers the one before; nullptr for none.
TnInterlocutor *SetInterlocutor(TnInterlocutor *novo);
TnInterlocutor &Interlocutor();

/// Asks or tells something and answers the position of the pressed button:
///     if (nMessageDlg("Excluir o contrato?", mtConfirmation, {"Sim", "Não"}) != 0) Abort();
int nMessageDlg(const QString &texto, TnTipoDialogo tipo = mtInformation, const QStringList &botoes = {"Ok"}, int padrao = 0);
void nShowMessage(const QString &texto);
/// What follows this in a message is for whoever is called for help, and is shown on request.
inline constexpr const char *MarcaDeDetalhes = "\n\nDetalhes: ";
/// The message of a caught error. A silent abort shows nothing. Where the remedy lies in another module, or in a new
/// connection to the database, it is offered.
void nShowException(const std::exception &erro);
bool nInputQuery(const QString &titulo, const QString &pergunta, QString &resposta);
int nInputQueryListBox(const QString &titulo, const QStringList &itens, int escolhido = 0);
QString SelecionarArquivo(const QString &titulo, const QString &filtro, bool gravar = false, const QString &sugestao = {});
/// Empty when the person gave up.
QStringList SelecionarArquivoMultiplo(const QString &titulo, const QString &filtro);
QString SelecionarDiretorio(const QString &titulo, const QString &sugestao = {});
/// Opens an address, already percent-encoded, in the browser. Anything but http and https is refused.
void AbrirPagina(const QString &endereco);
/// Opens a file with the program that the person has for its kind.
void AbrirArquivo(const QString &arquivo);
bool ShowModal(TnDM &modulo);
bool SolicitarParametros(TnpqPowerParam &params, const QString &titulo);

/// Answers in the place of a person, and remembers what was asked. While one exists, it is the interlocutor.
///     TnRespostas respostas{"Sim", "Não"};
class TnRespostas : public TnInterlocutor {
public:
    TnRespostas(std::initializer_list<QString> respostas = {});
    ~TnRespostas() override;

    std::deque<QString> Fila; ///< the next answers: a button's caption or "Enter", a text or an item
    QStringList Perguntas;    ///< what was asked or told, in order

    int MessageDlg(const QString &texto, TnTipoDialogo tipo, const QStringList &botoes, int padrao) override;
    bool InputQuery(const QString &titulo, const QString &pergunta, QString &resposta) override;
    int InputQueryListBox(const QString &titulo, const QStringList &itens, int escolhido) override;
    QString SelecionarArquivo(const QString &titulo, const QString &filtro, bool gravar, const QString &sugestao) override;
    QStringList SelecionarArquivoMultiplo(const QString &titulo, const QString &filtro) override; ///< one file a line
    QString SelecionarDiretorio(const QString &titulo, const QString &sugestao) override;
    void AbrirPagina(const QUrl &endereco) override;
    void AbrirArquivo(const QString &arquivo) override;
    bool ShowModal(TnDM &modulo) override; ///< needs no answer
    /// "Cancelar", or lines "pQuantidade=3".
    bool SolicitarParametros(TnpqPowerParam &params, const QString &titulo) override;
    /// Takes the row that shows this text in one of its columns, or several, one a line; nothing for an empty text.
    bool Escolher(TnDMClientDataSet &consulta) override;

private:
    /// The next answer; nothing when a message needs none.
    bool Proxima(const QString &pergunta, bool exige, QString &resposta);
    TnInterlocutor *anterior;
};
