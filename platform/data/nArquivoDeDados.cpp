/*
 * Stores a dataset as a binary stream and builds one back from it. Saving writes a signature, the
 * descriptions of the columns, then each row with a true before it, and a false after the last
 * one; loading reads in exactly that order, so both sides must change together. A value carries no
 * type of its own: the DataType of its column, read earlier, decides how it is taken. The copying
 * functions do the same work between two datasets in memory, without a stream.
 */
#include "nArquivoDeDados.h"
#include "nArquivoInteiro.h"
#include "nExcecoes.h"
#include <QDataStream>
#include <QFile>

namespace {

// Compared before anything else is read, so the bytes of a foreign file are never taken for counts
// and names.
constexpr quint32 Assinatura = 0x6E434431; // "nCD1"

// The null flag goes first and stands alone for a null, so LerValor has to read it before it asks
// for a value.
void Escrever(QDataStream &saida, const TField &campo)
{
    saida << campo.IsNull();
    if (campo.IsNull())
        return;
    switch (campo.DataType) {
    case ftFMTBcd:
    case ftFloat: saida << campo.AsFloat(); break;
    case ftDate:
    case ftTime:
    case ftTimeStamp: saida << qint64(campo.AsDateTime().Partes()); break;
    case ftString:
    case ftMemo: saida << campo.AsString(); break;
    case ftBlob: saida << campo.AsBytes(); break;
    default: saida << qint64(campo.AsInteger());
    }
}

// The stream doesn't raise by itself: past the end it would go on giving zeros and empty texts.
// The check after each value keeps those from passing as data.
template <class T> T Ler(QDataStream &entrada)
{
    T valor{};
    entrada >> valor;
    if (entrada.status() != QDataStream::Ok)
        throw Exception("O conteúdo está incompleto.");
    return valor;
}

Variant LerValor(QDataStream &entrada, TnFieldType tipo)
{
    if (Ler<bool>(entrada))
        return {};
    switch (tipo) {
    case ftFMTBcd:
    case ftFloat: return Ler<double>(entrada);
    case ftDate:
    case ftTime:
    case ftTimeStamp: return TDateTime::DePartes(Ler<qint64>(entrada));
    case ftString:
    case ftMemo: return Ler<QString>(entrada);
    case ftBlob: return Ler<QByteArray>(entrada);
    default: return Ler<qint64>(entrada);
    }
}

void LerConteudo(QDataStream &entrada, TnClientDataSet &dados)
{
    if (Ler<quint32>(entrada) != Assinatura)
        throw Exception("O formato é desconhecido.");
    for (int faltam = Ler<qint32>(entrada); faltam > 0; --faltam) {
        const auto nome = Ler<QString>(entrada);
        const int tipo = Ler<qint32>(entrada), tamanho = Ler<qint32>(entrada), decimais = Ler<qint32>(entrada);
        // The number is cast to the enumeration below, so one outside its range has to be refused
        // here.
        if (tipo <= ftUnknown || tipo > ftBlob)
            throw Exception("O formato é desconhecido.");
        TField &campo = dados.AddField(nome, TnFieldType(tipo), tamanho, decimais);
        campo.DisplayLabel = Ler<QString>(entrada);
        campo.DisplayFormat = Ler<QString>(entrada);
        campo.Visible = Ler<bool>(entrada);
    }
    // Loaded rows are the starting state and not edits, so the log is off before the first one is
    // appended.
    dados.nLogChanges = false;
    dados.CreateDataSet();
    VariantList linha(size_t(dados.FieldCount()));
    // A file cut exactly between two rows lacks the closing false, and Ler raises for that too.
    while (Ler<bool>(entrada)) {
        for (int i = 0; i < dados.FieldCount(); ++i)
            linha[size_t(i)] = LerValor(entrada, dados.Fields(i).DataType);
        dados.AppendRecord(linha);
    }
    dados.First();
}

bool MesmasColunas(const TnClientDataSet &a, const TnClientDataSet &b)
{
    // Position counts as well: the same columns in another order are different. Labels, formats
    // and visibility aren't compared.
    const auto forma = [](const TField &campo) { return std::tie(campo.FieldName, campo.DataType, campo.Size, campo.DecimalCount); };
    if (a.FieldCount() != b.FieldCount())
        return false;
    for (int i = 0; i < a.FieldCount(); ++i)
        if (forma(a.Fields(i)) != forma(b.Fields(i)))
            return false;
    return true;
}

}

void SalvarCDS(TnClientDataSet &dados, const QString &arquivo)
{
    QSaveFile destino(arquivo);
    if (destino.open(QIODevice::WriteOnly)) {
        QDataStream saida(&destino);
        // LerCDS sets the same version; otherwise another Qt could encode the values differently.
        saida.setVersion(QDataStream::Qt_6_0);
        saida << Assinatura << qint32(dados.FieldCount());
        for (int i = 0; i < dados.FieldCount(); ++i) {
            const TField &campo = dados.Fields(i);
            saida << campo.FieldName << qint32(campo.DataType) << qint32(campo.Size) << qint32(campo.DecimalCount) << campo.DisplayLabel
                  << campo.DisplayFormat << campo.Visible;
        }
        dados.EmTodas([&] {
            saida << true;
            for (int i = 0; i < dados.FieldCount(); ++i)
                Escrever(saida, dados.Fields(i));
        });
        saida << false;
        // A file that couldn't be opened and one that couldn't be finished both end in the
        // exception below.
        if (Concluir(destino))
            return;
    }
    throw Exception(QString("Não foi possível gravar o arquivo \"%1\": %2").arg(arquivo, destino.errorString()));
}

std::unique_ptr<TnClientDataSet> LerCDS(const QString &arquivo)
{
    auto dados = std::make_unique<TnClientDataSet>();
    try {
        QFile origem(arquivo);
        if (!origem.open(QIODevice::ReadOnly))
            throw Exception(origem.errorString());
        QDataStream entrada(&origem);
        entrada.setVersion(QDataStream::Qt_6_0);
        LerConteudo(entrada, *dados);
    } catch (const std::exception &erro) {
        throw Exception(QString("Não foi possível ler o arquivo \"%1\": %2").arg(arquivo, MensagemDe(erro)));
    }
    return dados;
}

void CopiarColunasCDS(const TnClientDataSet &modelo, TnClientDataSet &destino)
{
    for (int i = 0; i < modelo.FieldCount(); ++i) {
        const TField &de = modelo.Fields(i);
        TField &campo = destino.AddField(de.FieldName, de.DataType, de.Size, de.DecimalCount);
        campo.DisplayLabel = de.DisplayLabel;
        campo.DisplayFormat = de.DisplayFormat;
        campo.Visible = de.Visible;
    }
    destino.CreateDataSet();
}

void SubstituirCDS(TnClientDataSet &origem, TnClientDataSet &destino)
{
    if (destino.Active() && MesmasColunas(origem, destino))
        destino.EmptyDataSet();
    else {
        destino.LimparCampos();
        CopiarColunasCDS(origem, destino);
    }
    // One buffer serves all rows, since each round overwrites every position.
    VariantList linha(size_t(origem.FieldCount()));
    origem.EmTodas([&] {
        for (int i = 0; i < origem.FieldCount(); ++i)
            linha[size_t(i)] = origem.Fields(i).AsVariant();
        destino.AppendRecord(linha);
    });
    // The appended rows would otherwise stay in the log as pending changes.
    destino.MergeChangeLog();
    destino.First();
}
