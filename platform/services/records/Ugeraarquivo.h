#pragma once
#include "nVariant.h"
#include <QStringList>
#include <functional>
#include <memory>

class QSaveFile;
class TFilerFile;
class TRecord;
class TnFraProgresso;

// Text files of typed records, one a line: Windows-1252, CR LF, delimited or of fixed widths. One line is in memory at a time.
//
//     TGeneratorFile arquivo(pasta, "unidades.txt", "|");
//     TRecord &unidade = arquivo.Records.Add("0190");
//     unidade.CreateFieldToString("UNID", 6);
//     unidade.OnProcessRecord = [&](TFilerFile &, TRecord &linha, bool &gravar) {
//         gravar = !cds.IsEmpty();
//         linha["UNID"] = cds["CODIGOUN"].AsVariant();
//     };
//     unidade.OnMoreData = [&](TFilerFile &, TRecord &, bool &mais) { cds.Next(); mais = !cds.Eof(); };
//     arquivo.Execute();

enum TAlignment { taLeftJustify, taRightJustify, taCenter };

/// A field of a record.
///
/// In a delimited file its width cuts nothing, and only a field with a fill character is filled. In a fixed one texts are cut
/// and filled with blanks, numbers are filled with zeros, and a number or date that doesn't fit is an error.
class TColunar {
public:
    enum TnTipo { Texto, Numero, Data };

    QString Name;
    TnTipo Tipo = Texto;
    int Tamanho = 0;
    QChar Preenchimento; ///< none when it is null
    TAlignment Alinhamento = taLeftJustify;
    int Decimais = 0;
    QString Separador; ///< before the decimals; without one they are the last digits
    QString Formato;   ///< of a date: "ddmmyyyy", "DD/MM/AAAA"

    /// While a file is read: gets the text as it stands in the line, blanks included, and may put anything in its place.
    std::function<void(TColunar &, Variant &valor)> OnSetValue;

    /// Digits that are given as a text keep their leading zeros. A missing value leaves the field empty.
    void SetValue(const Variant &novo) { valor = novo, lido = false; }
    TColunar &operator=(const Variant &novo)
    {
        SetValue(novo);
        return *this;
    }

    // What was read is converted when somebody asks for it, so that header lines pass. A text that doesn't fit raises
    // EConvertError.
    /// With the field's type; missing for a blank number or date.
    Variant Value() const;
    /// What was read stays as it stood, with its blanks.
    QString AsString() const { return valor.AsString(); }
    int64_t AsInteger() const { return Value().AsInteger(); }
    double AsFloat() const { return Value().AsFloat(); }
    TDateTime AsDateTime() const { return Value().AsDateTime(); }

private:
    friend class TGeneratorFile;
    friend class TImporterFile;
    void Ler(const QString &texto);
    QString Escrever(const QString &delimitador) const;
    QString TextoDoNumero() const;
    QString Preencher(const QString &texto, QChar com) const;

    Variant valor;
    bool lido = false; ///< the value is still the text of the file
};

/// The records of a file or of a parent record, in the order in which they are written. It owns them.
class TRecords {
public:
    TRecord &Add(const QString &nome = {});
    /// A record of a class that declares its own fields.
    template <class T> T &Add(std::unique_ptr<T> registro) { return static_cast<T &>(*itens.emplace_back(std::move(registro))); }
    int Count() const { return int(itens.size()); }
    TRecord &operator[](int posicao) const { return *itens[size_t(posicao)]; }

private:
    std::vector<std::unique_ptr<TRecord>> itens;
};

/// A kind of line: its fields in order, and the events that fill or take it.
class TRecord {
public:
    using TnEventoDados = std::function<void(TFilerFile &, TRecord &, bool &)>;
    using TnEvento = std::function<void(TFilerFile &, TRecord &)>;

    explicit TRecord(const QString &nome = {}) : Name(nome) {}
    virtual ~TRecord() = default;

    QString Name; ///< the record's type: "0190"
    void SetName(const QString &nome) { Name = nome; }
    /// The fields that hold the type, together. A line is read as this record when they have its name; without any, every line
    /// is. A single one gets the name when it is written empty.
    QStringList Identificadores{"REG"};

    TRecords Records; ///< written after each of its lines
    TRecords &GetRecords() { return Records; }

    TColunar &CreateFieldToString(const QString &nome, int tamanho, QChar preenchimento = {}, TAlignment alinhamento = taLeftJustify);
    /// Decimals follow a comma.
    TColunar &CreateFieldToNumeric(const QString &nome, int tamanho, int decimais = 0);
    TColunar &CreateFieldToCurrency(const QString &nome, int tamanho, int decimais, QChar preenchimento = {},
                                    const QString &separador = ",");
    TColunar &CreateFieldToDate(const QString &nome, const QString &formato, int tamanho);
    TColunar &CreateFieldToDateTime(const QString &nome, const QString &formato, int tamanho)
    {
        return CreateFieldToDate(nome, formato, tamanho);
    }

    /// Names ignore letter case and blanks around them.
    TColunar *FindField(const QString &nome) const;
    TColunar &FieldByName(const QString &nome) const;
    TColunar &operator[](const QString &nome) const { return FieldByName(nome); }
    int FieldCount() const { return int(campos.size()); }
    TColunar &Fields(int posicao) const { return *campos[size_t(posicao)]; }

    // Writing. Without events the record is one line of the values that it has.
    /// Fills the next line, which begins with the values that the record had at first. Clearing the flag leaves the line and
    /// its children out.
    TnEventoDados OnProcessRecord;
    TnEventoDados OnMoreData; ///< sets the flag when another line follows
    TnEvento OnBeforeWrite, OnAfterWrite;

    // Reading. A handler may put another in its own place.
    TnEventoDados OnBeforeData; ///< before the fields are filled; clearing the flag skips the line
    TnEventoDados OnAfterData;  ///< the fields have the line; clearing the flag ends the reading

private:
    TColunar &Criar(const QString &nome, TColunar::TnTipo tipo, int tamanho);
    std::vector<std::unique_ptr<TColunar>> campos;
};

/// What writing and reading have in common: the file and its records.
class TFilerFile {
public:
    explicit TFilerFile(const QString &pasta = {}, const QString &nomeArquivo = {}, const QString &delimitador = {})
        : Pasta(pasta), NomeArquivo(nomeArquivo), Delimitador(delimitador)
    {}
    virtual ~TFilerFile() = default;

    QString Pasta;
    QString NomeArquivo; ///< within a folder only its base name counts
    QString Delimitador; ///< between the fields; empty: fixed widths
    /// Writing adds a step for each line to the total that the caller has set; reading sets its own, in the partial bar.
    TnFraProgresso *Progresso = nullptr;

    TRecords Records;
    TRecords &GetRecords() { return Records; }

    /// The whole file, from opening to closing. Whatever an event raises ends it and reaches the caller.
    virtual void Execute() = 0;
    QString Arquivo() const;
    /// Written or read so far.
    int64_t Linhas() const { return linhas; }

protected:
    int64_t linhas = 0;
};

/// Writes the file. It appears when it is complete: after a failure an older one is still as it was.
class TGeneratorFile : public TFilerFile {
public:
    using TFilerFile::TFilerFile;
    void Execute() override;

private:
    void Gravar(QSaveFile &saida, TRecords &registros);
    void Gravar(QSaveFile &saida, TRecord &registro);
    void GravarLinha(QSaveFile &saida, TRecord &registro);
};

/// Reads the file; a missing one is an error. A line goes to the first record that recognises it, children included, and is
/// skipped without one. Short lines are filled with blanks or empty fields; empty lines at the end don't count.
class TImporterFile : public TFilerFile {
public:
    using TFilerFile::TFilerFile;
    void Execute() override;

private:
    bool LerLinha(const QString &linha);
    QStringList Separar(const TRecord &registro, const QString &linha) const;
    TRecord *Reconhecer(const TRecords &registros, const QString &linha, QStringList &textos) const;
};
