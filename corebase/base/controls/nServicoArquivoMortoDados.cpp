// What the dead archive holds, and how it gets there and back.
#include "nServicoArquivoMorto.h"
#include "nCopiaExata.h"
#include "nDateUtil.h"
#include "nGrafoTabelas.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QDataStream>
#include <QVariant>
#include <set>

namespace {

// Names the single record of a company, table and month. :TABELA is the documents' own table,
// never a child, and :MES the first day of the month.
const QString DoMes = "CODIGOEMPRESA = :EMPRESA and TABELA = :TABELA and COMPETENCIA = :MES";
constexpr auto Formato = QDataStream::Qt_6_0;

/// The rows of one table.
struct TnLinhas {
    QString Tabela;
    // In the order of the values in each row. The names are stored along with the rows, so writing
    // them back doesn't depend on the order that the table's columns have by then.
    QStringList Colunas;
    QList<QVariantList> Linhas;

    // Stored archives hold the fields in this order, so the two operators must change together,
    // and a change makes existing records unreadable.
    friend QDataStream &operator<<(QDataStream &saida, const TnLinhas &t) { return saida << t.Tabela << t.Colunas << t.Linhas; }
    friend QDataStream &operator>>(QDataStream &entrada, TnLinhas &t) { return entrada >> t.Tabela >> t.Colunas >> t.Linhas; }
};
using TnDocumentos = QList<TnLinhas>; ///< the documents' own table first

// Reduces a value to the few types that Restaurado can tell apart after the stream. Whatever isn't
// an integer, a real or bytes, dates included, travels as text.
QVariant Guardado(const Variant &valor)
{
    return valor.IsNull()                  ? QVariant()
        : valor.Kind() == Variant::Inteiro ? QVariant(qlonglong(valor.AsInteger()))
        : valor.Kind() == Variant::Real    ? QVariant(valor.AsFloat())
        : valor.Kind() == Variant::Binario ? QVariant(valor.AsBytes())
                                           : QVariant(valor.AsString());
}

Variant Restaurado(const QVariant &valor)
{
    // An invalid QVariant is how a null was stored, which keeps it distinct from an empty text.
    return !valor.isValid()                       ? Variant()
        : valor.typeId() == QMetaType::LongLong   ? Variant(valor.toLongLong())
        : valor.typeId() == QMetaType::Double     ? Variant(valor.toDouble())
        : valor.typeId() == QMetaType::QByteArray ? Variant(valor.toByteArray())
                                                  : Variant(valor.toString());
}

/// Conditions that together name these documents.
QStringList DosDocumentos(const QString &principal, int64_t empresa, const std::vector<int64_t> &chaves)
{
    QStringList condicoes = FiltrosDosCodigos("CHAVE" + principal, chaves);
    // The key is searched within one company, so each of the partial conditions needs the company
    // too.
    for (QString &condicao : condicoes)
        condicao.prepend(QString("CODIGOEMPRESA = %1 and ").arg(empresa));
    return condicoes;
}

QStringList Tabelas(const TTabelaArquivoMorto &tabela)
{
    // The documents' table comes first and its children after it. Reading keeps this order and
    // deletion walks it backwards.
    QStringList nomes{tabela.Tabela};
    for (const TTabelaArquivoMorto &filha : tabela.Filhas)
        nomes << filha.Tabela;
    return nomes;
}

/// The month's live documents that may leave.
TnDocumentos LerVivos(const TTabelaArquivoMorto &tabela, int64_t empresa, TDateTime mes)
{
    const QString chave = "CHAVE" + tabela.Tabela;
    // Livres is empty or begins with " and not", so it is appended straight to the where. Any day
    // of the month will do: 15/01/2024 selects 01/01/2024 to 31/01/2024.
    const auto livres = ExecutarSQL(QString("select %1 from %2 where CODIGOEMPRESA = :EMPRESA and DATALCTOFIS between :DE and :ATE%3")
                                        .arg(chave, tabela.Tabela, tabela.Livres),
                                    {empresa, StartOfTheMonth(mes), EndOfTheMonth(mes).Data()});
    std::vector<int64_t> chaves;
    livres->ForEach([&] { chaves.push_back(livres->Fields(0).AsInteger()); });
    // Children are found by the keys of their documents, not by dates of their own, so a document
    // and its rows are taken together.
    const QStringList condicoes = DosDocumentos(tabela.Tabela, empresa, chaves);
    TnDocumentos documentos;
    // Without documents the list of tables is empty too, and no child table is read.
    for (const QString &nome : condicoes.isEmpty() ? QStringList() : Tabelas(tabela)) {
        TnLinhas lidas{nome};
        // The statement is prepared only for its column names; the rows are read through
        // TnCopiaExata.
        for (TnSQLPreparado todas = nDMConexao.Preparar("select * from " + nome); const TnColunaBanco &coluna : todas.Comando().Colunas())
            lidas.Colunas << coluna.Nome;
        const TnCopiaExata copia(nome, lidas.Colunas);
        for (const QString &condicao : condicoes)
            copia.Ler(condicao, [&](const VariantList &linha) {
                std::ranges::transform(linha, std::back_inserter(lidas.Linhas.emplace_back()), Guardado);
            });
        // A table without rows is left out, which DescompactarParaArquivo later reports as
        // SemMovimento.
        if (!lidas.Linhas.isEmpty())
            documentos << lidas;
    }
    return documentos;
}

TnDocumentos LerArquivados(const QString &principal, int64_t empresa, TDateTime mes)
{
    const Variant dados = PegarValorCampo("ARQUIVOMORTO", "DADOS", DoMes, {empresa, principal, StartOfTheMonth(mes)});
    TnDocumentos documentos;
    // No data gives an empty list rather than an error.
    if (dados.IsNull())
        return documentos;
    QDataStream entrada(qUncompress(dados.AsBytes()));
    // Must be the version that CompactarDados wrote with.
    entrada.setVersion(Formato);
    // Raising here also protects the record: DescompactarDados stops before it reaches the
    // deletion.
    if ((entrada >> documentos).status() != QDataStream::Ok)
        throw Exception(QString("Os dados compactados de %1 em %2 estão danificados.").arg(principal, FormatDateTime("mm/yyyy", mes)));
    return documentos;
}

/// All rows of each document, by its key, in a form that can be compared.
std::map<int64_t, std::multiset<QByteArray>> PorDocumento(const QString &principal, const TnDocumentos &documentos)
{
    // A multiset ignores the order of the rows but counts equal ones, so two identical rows don't
    // match one.
    std::map<int64_t, std::multiset<QByteArray>> conteudos;
    for (const TnLinhas &tabela : documentos)
        for (const qsizetype chave = tabela.Colunas.indexOf("CHAVE" + principal); const QVariantList &linha : tabela.Linhas) {
            QByteArray bytes;
            QDataStream saida(&bytes, QIODevice::WriteOnly);
            // The table's name goes in with the values, so equal rows of different tables stay
            // apart. Column names don't, so a document archived before its table gained a column
            // no longer compares equal.
            saida << tabela.Tabela << linha;
            conteudos[linha.value(chave).toLongLong()].insert(bytes);
        }
    return conteudos;
}

/// Persons, products and whatever else archived rows refer to can't be deleted: the rows could not come back.
void GuardarUsados(const TTabelaArquivoMorto &tabela, int64_t empresa, TDateTime mes, const TnDocumentos &documentos)
{
    // One counter runs through all the master tables, so SEQ doesn't repeat within the month's
    // record.
    int64_t seq = 0;
    for (const QString mestre : {"PESSOA", "USUARIO", "PRODUTO", "CENTROCUSTO", "CAMPOISS", "OBRA", "ESTAB", "TABELACTBFIS"}) {
        QStringList chave = nDMConexao.PegarChavePrimaria(mestre);
        // The company is taken out of the key because it is known already. A key of CODIGOEMPRESA
        // and CODIGOESTAB is searched by CODIGOESTAB alone, and the select below adds the company
        // again.
        const bool daEmpresa = chave.removeAll("CODIGOEMPRESA") > 0;
        std::set<std::vector<int64_t>> codigos;
        for (const TnLinhas &linhas : documentos) {
            std::vector<qsizetype> posicoes;
            std::ranges::transform(chave, std::back_inserter(posicoes),
                                   [&](const QString &coluna) { return linhas.Colunas.indexOf(coluna); });
            // A table counts as referring to the master only when it has every remaining key
            // column under the same name.
            if (std::ranges::count(posicoes, -1) == 0)
                for (const QVariantList &linha : linhas.Linhas) {
                    std::vector<int64_t> codigo;
                    // A null reads as 0, which adds nothing below unless the master really has a
                    // code 0.
                    std::ranges::transform(posicoes, std::back_inserter(codigo), [&](qsizetype i) { return linha[i].toLongLong(); });
                    codigos.insert(codigo);
                }
        }
        // A column without a reference may hold what isn't there.
        TnSQLPreparado incluir = nDMConexao.Preparar(
            QString("insert into ARQUIVOMORTOUSO (CODIGOEMPRESA, TABELA, COMPETENCIA, SEQ, %1) select cast(:EMPRESA as integer), "
                    "cast(:TABELA as varchar(31)), cast(:MES as date), cast(:SEQ as integer), %1 from %2 where %3 = ?%4")
                .arg(chave.join(", "), mestre, chave.join(" = ? and "), daEmpresa ? " and CODIGOEMPRESA = :EMPRESA" : ""));
        for (const std::vector<int64_t> &codigo : codigos) {
            // The four values of the record come first, then the codes in the order of the key's
            // columns.
            VariantList valores{empresa, tabela.Tabela, StartOfTheMonth(mes), ++seq};
            valores.insert(valores.end(), codigo.begin(), codigo.end());
            incluir.Params(valores).Executar();
        }
    }
}

// The condition names the master table without an alias, so the select around it must do the same.
// The other table is R, which is the name that the text in alem has to use.
QString Existe(const TnRelacao &relacao, const QString &alem = {})
{
    QStringList pares;
    for (qsizetype i = 0; i < relacao.Colunas.size(); ++i)
        pares << QString("R.%1 = %2.%3").arg(relacao.Colunas[i], relacao.Mestre, relacao.ColunasMestre[i]);
    return QString("exists (select 1 from %1 R where %2%3)").arg(relacao.Tabela, pares.join(" and "), alem);
}

}

bool TFabricaArquivoMorto::FicaDeFora(const QString &tabela)
{
    // Where one of these refers to a document, CriarListaTabelas turns the relation into a
    // condition of Livres, and documents with such rows stay live.
    static const QStringList DeFora = SepararNomes(
        "LCTOFISSAI;LCTOFISENT;LCTOFISSAIRETIDO;DUPLICATAENT;DUPLICATASAI;PATBEM;DUPLICATASAIPARCELA;DUPLICATAENTPARCELA;DUPLICATASAIPGTO;"
        "DUPLICATAENTPGTO;LCTOFISSAIRETIDOPAGAMENTO;LCTOFISSAICOMPLREDUCAOZ;ICMSMTLCTOFISSAICOMPLLCTOCTB;INFADICAPURACAOICMSRS;"
        "LCTOFISSAIICMSRSREF;LEI5005CODOBSCFOP;RECEBIMENTO;INSSCOMP;TOTALICMSRSREG1923SAI;LCTOFISSAIPRODUTOMOTIVO;"
        "LCTOFISENTRETIDO"); // an entry of its own
    return DeFora.contains(tabela, Qt::CaseInsensitive);
}

std::vector<TTabelaArquivoMorto> TFabricaArquivoMorto::CriarListaTabelas()
{
    const TnGrafoTabelas grafo;
    std::vector<TTabelaArquivoMorto> lista = {{"LCTOFISENT", "Entradas", {}, "LCTOFISENT"}, {"LCTOFISSAI", "Saídas", {}, "LCTOFISSAI"}};
    // Each table that refers to the documents either becomes a child, archived with them, or holds
    // back the documents that it refers to.
    for (TTabelaArquivoMorto &principal : lista)
        for (const TnRelacao &relacao : grafo.Referencias(principal.Tabela)) {
            // The key columns must have the same names on both sides, because DosDocumentos
            // selects children with the condition written for the documents.
            if (relacao.Colunas != relacao.ColunasMestre || !relacao.Tabela.contains(principal.Tabela) || FicaDeFora(relacao.Tabela)) {
                principal.Livres += " and not " + Existe(relacao);
                continue;
            }
            // The caption drops the main table's name: a child called LCTOFISENTCFOP would show as
            // "Entradas - CFOP".
            principal.Filhas.push_back({relacao.Tabela,
                                        principal.Caption + " - " + QString(relacao.Tabela).replace(principal.Tabela, " ").trimmed(),
                                        {},
                                        principal.Tabela});
            // One that names another document stays too: it could not come back while that one is away.
            for (const TTabelaArquivoMorto &outra : lista)
                if (const QString coluna = "CHAVE" + outra.Tabela + "REF"; grafo.Colunas(relacao.Tabela).contains(coluna))
                    principal.Livres += " and not " + Existe(relacao, " and R." + coluna + " is not null");
        }
    return lista;
}

void TnServicoArquivoMorto::CompactarDados(const TTabelaArquivoMorto &tabela, int64_t empresa, TDateTime mes) const
{
    // Nothing is deleted here. The live rows stay until DeletarDadosOriginais has compared them
    // with the stored ones.
    const TnDocumentos documentos = LerVivos(tabela, empresa, mes);
    QByteArray bytes;
    QDataStream saida(&bytes, QIODevice::WriteOnly);
    saida.setVersion(Formato);
    saida << documentos;
    InsertRegistro("ARQUIVOMORTO", "CODIGOEMPRESA, TABELA, COMPETENCIA, DADOS",
                   {empresa, tabela.Tabela, StartOfTheMonth(mes), qCompress(bytes)});
    // Follows the insert, since its rows repeat the key of that record.
    GuardarUsados(tabela, empresa, mes, documentos);
    // Their keys must not be given again while they are away.
    for (const TnLinhas &linhas : documentos)
        if (const QStringList chave = nDMConexao.PegarChavePrimaria(linhas.Tabela);
            chave.size() == 2 && (linhas.Tabela == tabela.Tabela || chave[1] != "CHAVE" + tabela.Tabela))
            ReservarCodigos(linhas.Tabela, chave[1], "CODIGOEMPRESA = :CODIGOEMPRESA", {empresa}, 0);
}

void TnServicoArquivoMorto::DeletarDadosOriginais(const TTabelaArquivoMorto &tabela, int64_t empresa, TDateTime mes) const
{
    // Reads the live rows afresh, with the conditions of Livres, so a document that has since
    // gained a row that holds it back isn't considered.
    const auto vivos = PorDocumento(tabela.Tabela, LerVivos(tabela, empresa, mes));
    if (vivos.empty())
        return;
    auto arquivados = PorDocumento(tabela.Tabela, LerArquivados(tabela.Tabela, empresa, mes));
    std::vector<int64_t> chaves;
    for (const auto &[chave, linhas] : vivos)
        if (arquivados[chave] == linhas)
            chaves.push_back(chave);
    const QStringList nomes = Tabelas(tabela);
    // Children go before the documents that they refer to.
    for (const QString &condicao : DosDocumentos(tabela.Tabela, empresa, chaves))
        for (auto nome = nomes.rbegin(); nome != nomes.rend(); ++nome)
            LimpaRegistro(*nome, condicao);
}

void TnServicoArquivoMorto::DescompactarDados(const TTabelaArquivoMorto &tabela, int64_t empresa, TDateTime mes) const
{
    // The stored order puts the documents back before their children, which need them.
    for (const TnLinhas &arquivadas : LerArquivados(tabela.Tabela, empresa, mes)) {
        TnInserirLinhas linhas = TnCopiaExata(arquivadas.Tabela, arquivadas.Colunas).Gravador(nDMConexao);
        for (const QVariantList &linha : arquivadas.Linhas) {
            VariantList valores;
            std::ranges::transform(linha, std::back_inserter(valores), Restaurado);
            linhas.Incluir(valores);
        }
        // Finishes one table before the next begins.
        linhas.Concluir();
    }
    // Comes last, so the record is removed only after every row has been written back.
    LimpaRegistro("ARQUIVOMORTO", DoMes, {empresa, tabela.Tabela, StartOfTheMonth(mes)});
}

TnServicoArquivoMorto::TnExportacao TnServicoArquivoMorto::DescompactarParaArquivo(const TTabelaArquivoMorto &tabela, int64_t empresa,
                                                                                   TDateTime mes, const QString &pasta) const
{
    // The record is filed under the documents' table, so a child's rows are looked for inside its
    // principal's data.
    const TnDocumentos documentos = LerArquivados(tabela.Principal, empresa, mes);
    const auto arquivadas = std::ranges::find(documentos, tabela.Tabela, &TnLinhas::Tabela);
    // The answer is the same whether the month has no record or this table had no rows in it.
    if (arquivadas == documentos.end())
        return SemMovimento;
    QString texto = arquivadas->Colunas.join(';') + "\r\n";
    for (const QVariantList &linha : arquivadas->Linhas) {
        QStringList valores;
        // Texts are quoted with inner quotes doubled, so a semicolon inside one doesn't split the
        // column. Bytes become Base64, and a null leaves the column empty, unlike an empty text,
        // which is written as two quotes.
        for (const QVariant &valor : linha)
            valores << (valor.typeId() == QMetaType::QString          ? '"' + valor.toString().replace("\"", "\"\"") + '"'
                            : valor.typeId() == QMetaType::QByteArray ? QString(valor.toByteArray().toBase64())
                                                                      : valor.toString());
        texto += valores.join(';') + "\r\n";
    }
    // Only a failure to write becomes NaoGravada. Damaged data raises earlier, outside this block,
    // and reaches the caller.
    try {
        GravarArquivo(texto,
                      QString("%1/%2_%3_%4.csv")
                          .arg(pasta, tabela.Tabela, PreencherEsquerda(QString::number(empresa), 4), FormatDateTime("yyyymm", mes)));
    } catch (const Exception &) {
        return NaoGravada;
    }
    return Gravada;
}
