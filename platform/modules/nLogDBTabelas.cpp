// Where the audit log is kept: its own database, clearing, export and import.
#include "nArquivoInteiro.h"
#include "nBaseDoLog.h"
#include "nCripto.h"
#include "nDMConvBase.h"
#include "nDeclaracao.h"
#include "nLogDB.h"
#include "nLogDebug.h"
#include "nProgresso.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"
#include <QDir>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>
#include <ranges>

namespace {

/// Those that are referred to come first.
constexpr struct TnTabelaLog {
    // Sequence numbers the table's rows, and NomeadaEm is the table that refers to them through a
    // column of the same name. Forward order inserts rows before those that refer to them;
    // deletions walk the list backward. LOGPARAM has neither, as its IDLOG is that of LOGGERAL.
    const char *Nome, *Codigo;
    const char *Sequence = nullptr, *NomeadaEm = nullptr; ///< the latter has the code in a column of that name
} Tabelas[] = {
    {"LOGESTACAO", "CODIGOLOGESTACAO", "GEN_CODIGOLOGESTACAO", "LOGGERAL"},
    {"LOGOBJETO", "CODIGOLOGOBJETO", "GEN_CODIGOLOGOBJETO", "LOGGERAL"},
    {"LOGDESCR", "CODIGOLOGDESCR", "GEN_CODIGOLOGDESCR", "LOGGERAL"},
    {"LOGPARAMVALOR", "CODIGOPARAM", "GEN_CODIGOPARAM", "LOGPARAM"},
    {"LOGGERAL", "IDLOG", "GEN_IDLOG", "LOGPARAM"},
    {"LOGPARAM", "IDLOG"},
};
// These are the only columns of USUARIO that reach the log's database, so passwords stay behind.
// CODIGOUSUARIO must stay first: CopiarUsuarios deletes by usuario[0].
const QString ColunasDoUsuario = "CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL";
const std::pair<const char *, const char *> Indices[] = {
    {"IXLOGGERALINICIO", "LOGGERAL (DATAHORAINICIO)"},  {"IXLOGGERALFIM", "LOGGERAL (DATAHORAFIM)"},
    {"IXLOGGERALOBJETO", "LOGGERAL (CODIGOLOGOBJETO)"}, {"IXLOGGERALDESCR", "LOGGERAL (CODIGOLOGDESCR)"},
    {"IXLOGPARAMCODIGO", "LOGPARAM (CODIGOPARAM)"},     {"IXLOGPARAMVALOR", "LOGPARAMVALOR (NOMEPARAM, VALORPARAM)"},
    {"IXLOGOBJETONOME", "LOGOBJETO (NOMEOBJETO)"}};

// ---- rows

using TnColunas = std::vector<TnColunaBanco>;

// Takes the columns from a select that is prepared but not opened, so no row is read. The main
// database is asked even when the rows lie in the log's own, whose tables are modelled on it.
TnColunas Colunas(const QString &tabela, const QString &nomes = "*")
{
    return nDMConexao.Preparar(QString("select %1 from %2").arg(nomes, tabela)).Comando().Colunas();
}

QString Nomes(const TnColunas &colunas)
{
    QStringList nomes;
    for (const TnColunaBanco &coluna : colunas)
        nomes << coluna.Nome.trimmed();
    return nomes.join(", ");
}

/// One at a time: a log has more of them than the memory holds.
void ParaCadaLinha(TnDMConexao &conexao, const QString &tabela, const TnColunas &colunas,
                   const std::function<void(const VariantList &)> &acao)
{
    // Naming the columns keeps valores[i] the value of colunas[i]. The same list is refilled for
    // each row, so acao must copy what it wants to keep.
    TnSQLPreparado leitura = conexao.Preparar(QString("select %1 from %2").arg(Nomes(colunas), tabela));
    VariantList valores(colunas.size());
    for (leitura.Params({}).Abrir(); leitura.Buscar(); acao(valores))
        for (size_t i = 0; i < valores.size(); ++i)
            valores[i] = leitura.Valor(i);
}

/// Adds rows to a table; one whose key is there came with an earlier run.
class TnInclusor {
public:
    // One insert is prepared and run again for each row; three columns give "values (?, ?, ?)".
    TnInclusor(TnDMConexao &conexao, const QString &tabela, const TnColunas &colunas)
        : comando(conexao.Preparar(
              QString("insert into %1 (%2) values (%3)").arg(tabela, Nomes(colunas), QStringList(colunas.size(), "?").join(", "))))
    {}
    void operator()(const VariantList &valores)
    try {
        comando.Params(valores).Executar();
    } catch (const EDatabaseError &erro) {
        // The key alone decides here, the rest of the row isn't compared. That is why Migrar runs
        // SepararNumeros before it copies: a different entry under the same number would be passed
        // over as if it were already there.
        if (erro.Erro != neKeyViolation)
            throw;
    }

private:
    TnSQLPreparado comando;
};

void AdiantarSequence(TnDMConexao &log, const TnTabelaLog &tabela)
{
    // Asking for the next number uses one up. With 500 as the highest code and 120 received, falta
    // is 380, gen_id takes the sequence to 500 and the next entry gets 501. A sequence that is
    // ahead gives zero or less and stays as it is.
    const int64_t maior = PegarValorCampo(tabela.Nome, QString("max(%1)").arg(tabela.Codigo), {}, {}, log).AsInteger();
    if (const int64_t falta = maior - PegarProximaSequence(tabela.Sequence); falta > 0)
        PegarValorCampo("RDB$DATABASE", QString("gen_id(%1, %2)").arg(tabela.Sequence).arg(falta));
}

/// The main database's rows whose number another row has in the log's own: one that is there as it stands came with an earlier run.
VariantList NumerosTomados(TnDMConexao &log, const TnTabelaLog &tabela)
{
    const QString daFaixa = QString("%1 between :DE and :ATE").arg(tabela.Codigo);
    // An empty main table has a null minimum. If the log has no code within the main table's range
    // there can be no clash either, and the comparison row by row is spared.
    const Variant faixa = PegarValorCampo(tabela.Nome, QString("min(%1), max(%1)").arg(tabela.Codigo));
    if (faixa[0].IsNull() || !PegarTemRegistro(tabela.Nome, daFaixa, faixa.AsList(), log))
        return {};
    const TnColunas colunas = Colunas(tabela.Nome);
    const qsizetype codigo = Nomes(colunas).split(", ").indexOf(tabela.Codigo);
    TnSQLPreparado outra = log.Preparar(QString("select %1 from %2 where %3 = :CODIGO").arg(Nomes(colunas), tabela.Nome, tabela.Codigo));
    VariantList tomados;
    ParaCadaLinha(nDMConexao, tabela.Nome, colunas, [&](const VariantList &valores) {
        outra.Params({valores[size_t(codigo)]}).Abrir();
        // A number the log doesn't have leaves this true, so it isn't taken. When the log has it,
        // the columns are compared up to the first difference.
        bool igual = true;
        if (outra.Buscar())
            for (size_t i = 0; igual && i < valores.size(); ++i)
                igual = valores[i] == outra.Valor(i);
        outra.Fechar();
        if (!igual)
            tomados.push_back(valores[size_t(codigo)]);
    });
    return tomados;
}

/// Entries that were stored after the main database had been restored from a backup, while the log's own one was out of reach, may
/// have the numbers of others there. They get new ones.
void SepararNumeros(TnDMConexao &log)
{
    // One transaction spans all the tables, so a row and those that refer to it get the new number
    // together.
    TnTransacao transacao;
    for (const TnTabelaLog &tabela : Tabelas) {
        // LOGPARAM has no sequence and is passed over: its IDLOG follows LOGGERAL through the
        // update below.
        const VariantList tomados = tabela.Sequence ? NumerosTomados(log, tabela) : VariantList();
        if (tomados.empty())
            continue;
        // Otherwise the sequence could give out numbers that are also taken in the log.
        AdiantarSequence(log, tabela);
        QStringList colunas = Nomes(Colunas(tabela.Nome)).split(", "), novas = colunas;
        // The row is copied as it is except for its code. The cast gives the parameter a type,
        // which Firebird can't infer for a bare one in a select list.
        novas[colunas.indexOf(tabela.Codigo)] = "cast(:NOVO as integer)";
        for (const Variant &tomado : tomados) {
            // New row, references, old row: in this order the references point at an existing row
            // at each step. If LOGESTACAO 40 is taken and the sequence gives 501, row 501 is
            // inserted, LOGGERAL moves from 40 to 501, and only then row 40 goes.
            const VariantList troca{PegarProximaSequence(tabela.Sequence), tomado};
            ExecutarSQLDireto(QString("insert into %1 (%2) select %3 from %1 where %4 = :TOMADO")
                                  .arg(tabela.Nome, colunas.join(", "), novas.join(", "), tabela.Codigo),
                              troca);
            ExecutarSQLDireto(QString("update %1 set %2 = :NOVO where %2 = :TOMADO").arg(tabela.NomeadaEm, tabela.Codigo), troca);
            LimpaRegistro(tabela.Nome, QString("%1 = :TOMADO").arg(tabela.Codigo), {tomado});
        }
    }
    transacao.Commit();
}

/// Answers how many rows the main database has.
int64_t Copiar(TnDMConexao &destino, const QString &tabela, const QString &nomes = "*")
{
    const TnColunas colunas = Colunas(tabela, nomes);
    TnInclusor incluir(destino, tabela, colunas);
    int64_t linhas = 0;
    // Rows that incluir passes over count too, because Migrar compares this number with the rows
    // it deletes from the main database.
    ParaCadaLinha(nDMConexao, tabela, colunas, [&](const VariantList &valores) { incluir(valores), ++linhas; });
    return linhas;
}

// ---- the database of its own

/// What the options leave out is as for the main database. Nothing when they name none.
std::optional<TnConfigBanco> ConfigDoLog()
{
    // The order matters: opcao and opcoes[5] pick the values by position.
    const Variant opcoes = PegarValorCampo("OPCAOSISTEMA", "LOGBASE, LOGHOST, LOGPORTA, LOGDIR, LOGUSUARIO, LOGSENHA");
    const auto opcao = [&](size_t posicao, const QString &padrao) {
        const QString texto = opcoes[posicao].AsString().trimmed();
        return texto.isEmpty() ? padrao : texto;
    };
    if (opcao(0, {}).isEmpty())
        return {};
    TnConfigBanco config = nDMConexao.Config();
    // Without LOGDIR the main database's folder is used, cut after its last separator:
    // "/dados/empresa.fdb" leaves "/dados/", and "log.fdb" becomes "/dados/log.fdb". With no
    // separator lastIndexOf gives -1, the folder is empty and the name stands alone.
    const QString pasta = opcao(3, config.Banco.left(config.Banco.lastIndexOf(QRegularExpression(R"([/\\])")) + 1));
    config.Banco = pasta + (pasta.isEmpty() || pasta.endsWith(u'/') || pasta.endsWith(u'\\') ? "" : "/") + opcao(0, {});
    config.Servidor = opcao(1, config.Servidor);
    config.Porta = opcao(2, QString::number(config.Porta)).toInt();
    config.Usuario = opcao(4, config.Usuario);
    // Stored encrypted, and not trimmed as the other options are.
    if (const QString senha = opcoes[5].AsString(); !senha.isEmpty())
        config.Senha = DeCripto(senha);
    return config;
}

// OPCAOSISTEMA tells a main database from the log's own, where CriarEstrutura doesn't create it.
bool EhBancoDoSistema(TnDMConexao &conexao) { return TabelaCampoExiste("OPCAOSISTEMA", "CHAVE", conexao); }

/// It is looked for once for each connection of the program.
class TnBancoDoLog final : TnUtilitarioBase {
public:
    /// Datasets point at its connection until the program ends.
    static TnBancoDoLog &Unico()
    {
        static auto *banco = new TnBancoDoLog;
        return *banco;
    }

    // Answers the main connection while the log's own isn't up, so callers needn't tell the two
    // cases apart. After Liberar the next call searches again.
    TnDMConexao &Conexao()
    {
        if (!procurado)
            Procurar();
        return conexao.Conectada() ? conexao : nDMConexao;
    }
    void Liberar() override
    {
        conexao.Desconectar();
        procurado = false;
    }

private:
    void Procurar()
    try {
        // Set before the attempt, so that a server that fails isn't tried again at each call.
        procurado = true;
        RegistrarUtilitarios(*this);
        if (const auto config = ConfigDoLog()) {
            conexao.Conectar(*config);
            // A database without LOGGERAL hasn't been prepared by Migrar yet; until it is, the
            // entries stay in the main one.
            if (EhBancoDoSistema(conexao) || !TabelaCampoExiste("LOGGERAL", "IDLOG", conexao))
                conexao.Desconectar();
        }
    } catch (const Exception &erro) {
        // Work goes on: the main database takes the entries until the next move.
        conexao.Desconectar();
        LogDebug(erro.Message());
    }

    TnDMConexao conexao;
    bool procurado = false;
};

void AbrirOuCriar(TnDMConexao &log, const TnConfigBanco &config)
{
    try {
        log.Conectar(config);
    } catch (const EDatabaseError &erro) {
        // Only a database known to be absent is created. Without a server the file itself is
        // looked for, so one that exists but doesn't open is left alone; with a server its error
        // decides. Other errors go on to the caller.
        if (config.Servidor.isEmpty() ? QFile::exists(config.Banco) : !BancoNaoExiste(erro))
            throw;
        CriarBanco(config);
        ConcluirBanco(config);
        log.Conectar(config);
    }
    if (EhBancoDoSistema(log))
        throw Exception("A base de dados para log não pode ser uma base de dados do sistema.");
}

void CriarEstrutura(TnDMConexao &log)
{
    TnDMConvBase estrutura(log);
    const auto criar = [&](const QString &tabela, const QString &nomes = "*") {
        // Tables that CTIniciar declines are skipped, which lets Migrar run again on a database
        // that has its structure.
        if (!estrutura.CTIniciar(tabela))
            return;
        for (const TnColunaBanco &coluna : Colunas(tabela, nomes))
            estrutura.CTCampo(coluna.Nome.trimmed(), coluna.Tipo, coluna.Tamanho, coluna.Decimais, !coluna.AceitaNulo);
        estrutura.CTFinalizar(nDMConexao.PegarChavePrimaria(tabela).join(", "));
    };
    criar("USUARIO", ColunasDoUsuario);
    criar("PERMODULO");
    criar("LOGOPERACAO");
    for (const TnTabelaLog &tabela : Tabelas)
        criar(tabela.Nome);
    for (const auto &[nome, colunas] : Indices)
        if (!estrutura.INDICEExiste(nome))
            estrutura.ExecutarSQL(QString("create index %1 on %2").arg(nome, colunas));
}

/// Users who are gone stay: their entries do.
void CopiarUsuarios(TnDMConexao &log)
{
    TnTransacao transacao(log);
    ParaCadaLinha(nDMConexao, "USUARIO", Colunas("USUARIO", ColunasDoUsuario), [&](const VariantList &usuario) {
        // Deleting first makes the insert serve for new users and for changed ones alike.
        LimpaRegistro("USUARIO", "CODIGOUSUARIO = :USUARIO", {usuario[0]}, log);
        InsertRegistro("USUARIO", ColunasDoUsuario, usuario, log);
    });
    transacao.Commit();
}

void ContarCopias(TnDMConexao &log, const TnTabelaLog &tabela, int64_t esperadas)
{
    // An empty table has no minimum and maximum to search between.
    if (esperadas == 0)
        return;
    // The log must hold at least as many rows in the main table's range as were copied. With 50
    // rows numbered 101 to 150, it needs 50 or more between 101 and 150; there may be more from
    // earlier runs.
    const Variant faixa = PegarValorCampo(tabela.Nome, QString("min(%1), max(%1)").arg(tabela.Codigo));
    if (PegarQtdRegistro(tabela.Nome, QString("%1 between :DE and :ATE").arg(tabela.Codigo), faixa.AsList(), log) < esperadas)
        throw Exception(QString("Faltam registros de %1 na base de dados para log. Nada foi excluído.").arg(tabela.Nome));
}

// ---- files: a row a line, as an object in JSON

QString Arquivo(const QString &pasta, const TnTabelaLog &tabela) { return QDir(pasta).filePath(QString(tabela.Nome) + ".jsonl"); }

// Nulls are left out of the object, and DaLinha turns what is missing into null again. Timestamps
// go as the number that DePartes reads back. Compact JSON has no line breaks of its own, so a row
// stays on one line, as Importar needs.
QByteArray ParaLinha(const TnColunas &colunas, const VariantList &valores)
{
    QJsonObject linha;
    for (size_t i = 0; i < colunas.size(); ++i)
        if (const Variant &valor = valores[i]; !valor.IsNull())
            linha[colunas[i].Nome.trimmed()] =
                colunas[i].Tipo == ftTimeStamp ? QString::number(valor.AsDateTime().Partes()) : valor.AsString();
    return QJsonDocument(linha).toJson(QJsonDocument::Compact) + '\n';
}

// Goes by the table's columns, in their order: names in the file that the table doesn't have are
// ignored.
VariantList DaLinha(const TnColunas &colunas, const QJsonObject &linha)
{
    VariantList valores;
    for (const TnColunaBanco &coluna : colunas) {
        const QJsonValue valor = linha[coluna.Nome.trimmed()];
        valores.push_back(!valor.isString()                ? Variant()
                              : coluna.Tipo == ftTimeStamp ? Variant(TDateTime::DePartes(valor.toString().toLongLong()))
                                                           : Variant(valor.toString()));
    }
    return valores;
}

void Importar(TnDMConexao &log, const TnTabelaLog &tabela, const QString &pasta)
{
    QFile arquivo(Arquivo(pasta, tabela));
    if (!arquivo.open(QIODevice::ReadOnly))
        throw Exception(QString("Não foi possível ler o arquivo \"%1\".").arg(arquivo.fileName()));
    const TnColunas colunas = Colunas(tabela.Nome);
    TnInclusor incluir(log, tabela.Nome, colunas);
    for (int64_t numero = 1; !arquivo.atEnd(); ++numero) {
        const QJsonDocument linha = QJsonDocument::fromJson(arquivo.readLine());
        // The exception leaves ImportarTabelas before its commit, so one damaged line keeps the
        // whole import out.
        if (!linha.isObject())
            throw Exception(QString("A linha %1 do arquivo \"%2\" está danificada.").arg(numero).arg(arquivo.fileName()));
        incluir(DaLinha(colunas, linha.object()));
    }
}

void ParaCadaTabela(const char *texto, const std::function<void(const TnTabelaLog &)> &acao)
{
    const auto progresso = CriarProgresso();
    progresso->ConfigurarProgressoTotal(0, int(std::size(Tabelas)), texto);
    for (const TnTabelaLog &tabela : Tabelas) {
        acao(tabela);
        progresso->IncProgressoTotal();
    }
}

}

// Brings the sequences past the codes that log already holds, as is needed when the main database
// has counted less far than the log.
void AdiantarNumerosDoLog(TnDMConexao &log)
{
    for (const TnTabelaLog &tabela : Tabelas)
        if (tabela.Sequence)
            AdiantarSequence(log, tabela);
}

// Explains why the log shown may be incomplete; empty when no database is set for it or the main
// one has no entries left. The missing connection is tested first, because in that case the main
// database's entries are the ones that appear.
QString FaltaNoLog()
{
    if (!LogarDB() || PegarValorCampo("OPCAOSISTEMA", "LOGBASE").AsString().trimmed().isEmpty())
        return {};
    if (!LogarDB()->Separada())
        return "A base de dados do log não responde, ou \"Migrar Log\" ainda não a criou: aparece só o que está na base principal.";
    if (PegarTemRegistro("LOGGERAL"))
        return "A base principal ainda tem entradas do log, que não aparecem aqui: execute \"Migrar Log\".";
    return {};
}

TnDMConexao &TnLogDBGerente::ConexaoLog() const { return TnBancoDoLog::Unico().Conexao(); }

TnDMConexao &ConexaoDe(const TnDeclaracao &declaracao)
{
    // PARAM is tried before PARAMVALOR, but the closing \b makes it fail on LOGPARAMVALOR and the
    // search goes on to the longer name. Only the table right after "from" counts, not joined
    // ones.
    static const QRegularExpression doLog(R"(\bfrom\s+LOG(GERAL|DESCR|OBJETO|OPERACAO|PARAM|PARAMVALOR|ESTACAO)\b)",
                                          QRegularExpression::CaseInsensitiveOption);
    const bool le = declaracao.Classe.contains(u"Log", Qt::CaseInsensitive) && declaracao.CommandText.contains(doLog);
    return le && LogarDB() ? LogarDB()->ConexaoLog() : nDMConexao;
}

// The copy is committed in the log before anything copied is deleted here, so a failure in between
// leaves entries in both databases rather than in neither. A new run passes over those already
// copied.
void TnLogDBGerente::Migrar()
{
    const auto config = ConfigDoLog();
    if (!config)
        throw Exception("Informe a base de dados para log nas Opções Gerais.");
    TnDMConexao log;
    AbrirOuCriar(log, *config);
    CriarEstrutura(log);
    CopiarUsuarios(log);
    SepararNumeros(log);

    std::map<QString, int64_t> copiadas;
    TnTransacao copia(log);
    // These two are copied but also stay in the main database, as they aren't among Tabelas.
    Copiar(log, "PERMODULO");
    Copiar(log, "LOGOPERACAO");
    ParaCadaTabela("Migrando o log...", [&](const TnTabelaLog &tabela) { copiadas[tabela.Nome] = Copiar(log, tabela.Nome); });
    copia.Commit();

    TnTransacao exclusao;
    for (const TnTabelaLog &tabela : Tabelas | std::views::reverse) {
        ContarCopias(log, tabela, copiadas[tabela.Nome]);
        // If 1000 rows were copied and another station has added one since, 1001 are deleted here;
        // the difference raises the exception before the commit.
        if (ExecutarSQLDireto(QString("delete from ") + tabela.Nome) != copiadas[tabela.Nome])
            throw Exception("Outra estação gravou no log durante a migração. Nada foi excluído; execute-a novamente.");
    }
    exclusao.Commit();
    EsquecerCodigos();
    // Drops a connection that isn't to the database just filled, so that the next ConexaoLog()
    // searches with the present options.
    if (!Separada() || ConexaoLog().Database() != config->Banco)
        TnBancoDoLog::Unico().Liberar();
}

void TnLogDBGerente::TransferirUSUARIO()
{
    // Without a separate database ConexaoLog() is the main one, and its own USUARIO rows would be
    // deleted and put back with three columns.
    if (Separada())
        CopiarUsuarios(ConexaoLog());
}

void TnLogDBGerente::LimparTabelas()
{
    // Clears the log wherever it is kept now, which may be the main database.
    TnTransacao transacao(ConexaoLog());
    for (const TnTabelaLog &tabela : Tabelas | std::views::reverse)
        ExecutarSQLDireto(QString("delete from ") + tabela.Nome, {}, ConexaoLog());
    transacao.Commit();
    EsquecerCodigos();
}

void TnLogDBGerente::ExportarTabelas(const QString &pasta) const
{
    ParaCadaTabela("Exportando o log...", [&](const TnTabelaLog &tabela) {
        // QSaveFile writes to a temporary file and replaces the old one only on commit, so a
        // failed export leaves this table's earlier file whole.
        QSaveFile arquivo(Arquivo(pasta, tabela));
        const TnColunas colunas = Colunas(tabela.Nome);
        if (arquivo.open(QIODevice::WriteOnly))
            ParaCadaLinha(ConexaoLog(), tabela.Nome, colunas,
                          [&](const VariantList &valores) { arquivo.write(ParaLinha(colunas, valores)); });
        if (!arquivo.isOpen() || !Concluir(arquivo))
            throw Exception(QString("Não foi possível gravar o arquivo \"%1\": %2").arg(arquivo.fileName(), arquivo.errorString()));
    });
}

void TnLogDBGerente::ImportarTabelas(const QString &pasta)
{
    // One transaction holds all the files. Sequences moved forward inside it don't go back if it
    // fails, since Firebird keeps generators outside transactions; numbers are then merely
    // skipped.
    TnTransacao transacao(ConexaoLog());
    ParaCadaTabela("Importando o log...", [&](const TnTabelaLog &tabela) {
        Importar(ConexaoLog(), tabela, pasta);
        if (tabela.Sequence) // the files may come from a database that has counted further than this one
            AdiantarSequence(ConexaoLog(), tabela);
    });
    transacao.Commit();
}
