#pragma once
#include <QString>
#include <exception>

/// Base of every failure that the suite raises on purpose. The message is meant for the person at the screen.
class Exception : public std::exception {
public:
    explicit Exception(const QString &mensagem) { SetMessage(mensagem); }

    const QString &Message() const { return mensagem; }
    void SetMessage(const QString &texto)
    {
        mensagem = texto;
        utf8 = texto.toUtf8();
    }
    const char *what() const noexcept override { return utf8.constData(); }

private:
    QString mensagem;
    QByteArray utf8;
};

/// Ends an action without telling anybody: the user gave up, or has been told already.
class EAbort : public Exception {
public:
    EAbort() : Exception("Operação cancelada.") {}
};
[[noreturn]] void Abort();

/// A text that is no number, no date or no code where one is needed.
class EConvertError : public Exception {
public:
    using Exception::Exception;
};

/// Refuses the value of one field: the form puts the cursor there and the record stays in edition.
class EnField : public Exception {
public:
    EnField(const QString &campo, const QString &mensagem) : Exception(mensagem), Campo(campo) {}
    template <class Field>
        requires requires(const Field &f) { f.FieldName; }
    EnField(const Field &campo, const QString &mensagem) : EnField(campo.FieldName, mensagem)
    {}
    QString Campo;
};

/// A refusal whose remedy lies in another registry or process, which the message offers to open.
class EnLink : public Exception {
public:
    EnLink(const QString &mensagem, const QString &classe, const QString &filtrar = {}, const QString &sugerir = {})
        : Exception(mensagem), ClassLink(classe), Filtrar(filtrar), Sugerir(sugerir)
    {}
    QString ClassLink; ///< registered class to open
    QString Filtrar;   ///< condition that selects the rows to show
    QString Sugerir;   ///< "FIELD=value" pairs for a new row, joined by ";"
};
class EnLinkDM : public EnLink {
public:
    using EnLink::EnLink;
};
class EnLinkDP : public EnLink {
public:
    using EnLink::EnLink;
};

/// A formula or field rule that can't be read or computed.
class EnParserError : public Exception {
public:
    using Exception::Exception;
};

/// What the database refused. ErroBanco() gives its kind.
class EDatabaseError : public Exception {
public:
    enum Tipo { Outro = 0, ChavePrimaria = 1, ChaveEstrangeira = 2, IndiceUnico = 4 };
    EDatabaseError(const QString &mensagem, Tipo tipo = Outro, const QString &objeto = {}, long codigo = 0)
        : Exception(mensagem), Erro(tipo), Objeto(objeto), Codigo(codigo)
    {}
    Tipo Erro;
    QString Objeto; ///< name of the constraint or index
    long Codigo;    ///< the engine's own number
};

/// The text of any caught exception.
QString MensagemDe(const std::exception &erro);
