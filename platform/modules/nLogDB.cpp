/*
 * Writes and maintains an audit log in which an entry (LOGGERAL) points at a description text
 * (LOGDESCR) and, through LOGPARAM, at name and value pairs that entries share (LOGPARAMVALOR). A
 * change passes through LogDB twice with the same data object: Comecar keeps the time and old
 * values, Terminar works out what differs and stores it. The codes of shared texts are held in one
 * cache, which is good only for the transaction that filled it. The functions at the end work on
 * stored entries: they follow renamed keys, blank a column's values, or build the filter for one
 * row's story. They find entries by the codes of the key's values, so code that renames or removes
 * shared texts must also empty the cache.
 */
#include "nLogDB.h"
#include "nBaseDoLog.h"
#include "nClasses.h"
#include "nLinhasGravadas.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtilArquivo.h"
#include "nUtilInclusao.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QSysInfo>
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <set>

namespace {

// These match the varchar casts in GarantirValores. Longer values are cut for the search by
// parameter only; the description keeps them whole.
constexpr int TamanhoNome = 40, TamanhoValor = 100;

QString UsuarioDoSistema()
{
    // USERNAME counts only where USER isn't set at all; a USER that is set but empty gives "?".
    const QString nome = qEnvironmentVariable("USER", qEnvironmentVariable("USERNAME"));
    return nome.isEmpty() ? "?" : nome.left(100);
}

/// This machine's address in its network.
QString Endereco()
{
    QString endereco = "127.0.0.1";
    ifaddrs *lista = nullptr;
    // On failure no list was allocated, so there is nothing to free.
    if (getifaddrs(&lista) != 0)
        return endereco;
    for (const ifaddrs *i = lista; i; i = i->ifa_next) {
        char texto[INET_ADDRSTRLEN];
        if (i->ifa_addr && i->ifa_addr->sa_family == AF_INET && !(i->ifa_flags & IFF_LOOPBACK)
            && inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in *>(i->ifa_addr)->sin_addr, texto, sizeof texto)) {
            endereco = QString::fromLatin1(texto);
            break;
        }
    }
    freeifaddrs(lista);
    return endereco;
}

// Has no parameters of its own, so used directly it gives an entry with only a text. It keeps a
// reference: the object must outlive it.
class TnLogDoObjeto : public TnLogDBDados {
public:
    explicit TnLogDoObjeto(const TnLogObjeto &objeto) : objeto(objeto) {}
    QString PegarNome() const override { return objeto.Nome; }
    QString PegarLegenda() const override { return objeto.Legenda; }
    int PegarTipo() const override { return objeto.Tipo; }

private:
    const TnLogObjeto &objeto;
};

/// Pictures, long texts and secrets stay out of the log.
bool EhRegistravel(const TField &campo)
{
    // The comparison relies on the order of the field types: ftMemo and whatever is numbered after
    // it stays out.
    return !campo.Calculado && campo.DataType < ftMemo && !campo.Definicao.Criptografar && campo.Definicao.PasswordChar.isEmpty();
}

/// Each column of the row is a parameter.
class TnLogRegistro : public TnLogDoObjeto {
public:
    TnLogRegistro(const TnLogObjeto &objeto, const QString &chave, const TnDelta &linha)
        : TnLogDoObjeto(objeto), chaves(chave.split(u';')), linha(linha)
    {
        // The fields are kept by pointer into the row's data set, which must outlive this object.
        // A parameter's position is its place in this list, not the field's index in the data set.
        for (int i = 0; i < linha.DataSet.FieldCount(); ++i)
            if (const TField &campo = linha.DataSet.Fields(i); EhRegistravel(campo))
                campos.push_back(&campo);
    }
    int PegarParamCount() const override { return int(campos.size()); }
    QString PegarParamNome(int i) const override { return campos[size_t(i)]->FieldName; }
    QString PegarParamValor(int i) const override
    {
        const QString &nome = campos[size_t(i)]->FieldName;
        // A deleted row has only old values, so they are given even when ValoresAntigos is off.
        // For a change the switch decides, which lets Comecar and Terminar read both sides through
        // the same method.
        return (ValoresAntigos || linha.Kind == ukDelete ? linha.OldValue(nome) : linha.NewValue(nome)).AsString();
    }
    bool PegarParamChave(int i) const override
    {
        // The company also says who may read the entry.
        return chaves.contains(PegarParamNome(i), Qt::CaseInsensitive) || PegarParamNome(i) == "CODIGOEMPRESA";
    }

private:
    const QStringList chaves;
    const TnDelta &linha;
    std::vector<const TField *> campos;
};

}

// In a new or deleted row an empty value is left out. In a change, a value that went from "A" to
// empty differs and is written, and the key is written even when it is the same, since the entry
// is found by it later. Where no old value was kept for a position, only the key passes.
bool TnLogDBDados::PodeGravarParam(int posicao) const
{
    const QString valor = PegarParamValor(posicao);
    if (Operacao != nloCadastro_Alteracao)
        return !valor.isEmpty();
    return PegarParamChave(posicao) || (size_t(posicao) < antigos.size() && antigos[size_t(posicao)] != valor);
}

void TnLogDBGerente::Comecar(TnLogDBDados &dados, TnLogOperacao operacao)
{
    dados.Operacao = operacao;
    dados.inicio = Now();
    // The object may serve for several changes; old values left from an earlier one would be
    // compared with the wrong row.
    dados.antigos.clear();
    if (operacao != nloCadastro_Alteracao)
        return;
    dados.ValoresAntigos = true;
    // All values are kept, also those that won't be written, because PodeGravarParam and Terminar
    // look them up by the same position.
    for (int i = 0; i < dados.PegarParamCount(); ++i)
        dados.antigos.push_back(dados.PegarParamValor(i));
    dados.ValoresAntigos = false;
}

namespace {

/// The codes of texts that the open transaction has looked up or entered. Another station may take away or rename what was
/// committed, so that they hold no longer than it does.
class TnCodigosDoLog final : TnUtilitarioBase {
public:
    using TnTexto = std::pair<QString, QString>;

    /// Transaction 0: there is none that would keep them.
    void ValerEm(const TnDMConexao &conexao, int64_t atual)
    {
        // A code is kept only while the transaction and its count from Desfeitas() are the same;
        // otherwise it could name a row that was undone. The size is looked at only here, at the
        // start of an entry, so codes noted while the entry is written aren't dropped halfway.
        if (atual != 0 && atual == transacao && conexao.Desfeitas() == desfeitas && codigos.size() < Maximo)
            return;
        codigos.clear();
        transacao = atual;
        desfeitas = conexao.Desfeitas();
        RegistrarUtilitarios(*this);
    }
    // Only marks the codes as outdated: the next ValerEm finds another transaction number, or 0,
    // and empties the map then.
    void Liberar() override { transacao = 0; } // another database counts its transactions anew
    int64_t &operator[](const TnTexto &texto) { return codigos[texto]; }
    template <class Procurar> int64_t Codigo(const TnTexto &texto, Procurar procurar)
    {
        // 0 means not known yet. The reference stays good while the search adds other texts, since
        // a map doesn't move its elements. If the search throws, the 0 remains and the next call
        // searches again.
        int64_t &codigo = codigos[texto];
        return codigo ? codigo : codigo = procurar();
    }

private:
    static constexpr size_t Maximo = 50'000;
    std::map<TnTexto, int64_t> codigos;
    int64_t transacao = 0, desfeitas = 0;
};

TnCodigosDoLog &CodigosDoLog()
{
    static auto *codigos = new TnCodigosDoLog; // the connection may end after everything else
    return *codigos;
}

/// The database doesn't tell texts apart by blanks at their end.
TnCodigosDoLog::TnTexto SemBrancos(const QString &nome, QString valor)
{
    // Both the texts asked for and those read back pass through here. Otherwise "A " would not
    // meet the stored "A" and would be entered again as missing.
    while (valor.endsWith(u' '))
        valor.chop(1);
    return {nome, std::move(valor)};
}

/// The text as the log can hold it: work must never fail because of the letters in a file's name.
QString ComLetrasDoBanco(const QString &texto)
{
    // Composing comes first: an "e" followed by a separate accent becomes the single letter "é",
    // which Windows-1252 has, while the loose accent would be lost.
    QString possivel = DecodificarWin1252(CodificarWin1252(texto.normalized(QString::NormalizationForm_C)));
    std::ranges::replace_if(possivel, [](QChar letra) { return letra >= QChar(0x80) && letra < QChar(0xA0); }, QChar(u'?'));
    return possivel;
}

// For example, "?" three times with ", " gives "?, ?, ?". Zero times gives an empty text, so
// callers that build a statement need at least one.
QString Repetir(const QString &trecho, size_t vezes, const QString &ligacao) { return QStringList(qsizetype(vezes), trecho).join(ligacao); }

/// The numbers of an entry and of its description, and the transaction that it belongs to. The main database numbers the rows,
/// wherever they are.
std::array<int64_t, 3> NumerosDoLog(const TnDMConexao &log)
{
    // Codes can outlast one entry only when the log is in the main database, with a transaction
    // open, on Firebird. In the other cases the number is 0 and ValerEm empties the cache for each
    // entry; the main connection's transaction would say nothing about a separate log.
    const bool dura = &log == &nDMConexao && log.InTransaction() && log.PegarTipoCon() == FireBird;
    TnSQLPreparado consulta = nDMConexao.Preparar(QString("select next value for GEN_IDLOG, next value for GEN_CODIGOLOGDESCR, %1 %2")
                                                      .arg(dura ? "current_transaction" : "0", GetFromTabelaSistema()));
    consulta.Abrir();
    consulta.Buscar();
    return {consulta.Valor(0).AsInteger(), consulta.Valor(1).AsInteger(), consulta.Valor(2).AsInteger()};
}

/// Enters those that the log doesn't know yet, and notes the codes of all. Most have been there before.
void GarantirValores(const std::set<TnCodigosDoLog::TnTexto> &textos, TnDMConexao &log)
{
    // The set must not be empty, or the condition would have no body. Its values must already be
    // without blanks at the end, as the keys of the codes below are.
    VariantList valores;
    for (const auto &[nome, valor] : textos)
        valores.insert(valores.end(), {nome, valor});
    std::map<TnCodigosDoLog::TnTexto, int64_t> codigos;
    // Grouping them here would have the engine walk the whole index.
    TnSQLPreparado existentes = log.Preparar("select NOMEPARAM, VALORPARAM, CODIGOPARAM from LOGPARAMVALOR where "
                                             + Repetir("NOMEPARAM = ? and VALORPARAM = ?", textos.size(), " or "));
    for (existentes.Params(valores).Abrir(); existentes.Buscar();) {
        const int64_t codigo = existentes.Valor(2).AsInteger(); // stations that enter a value side by side give it several
        int64_t &menor = codigos[SemBrancos(existentes.Valor(0).AsString(), existentes.Valor(1).AsString())];
        // The smallest is taken so that stations settle on the same code: rows 17 and 12 for one
        // text give 12, whichever is read first.
        menor = menor ? std::min(menor, codigo) : codigo;
    }
    existentes.Fechar();

    if (const int64_t faltam = int64_t(textos.size() - codigos.size()); faltam > 0) {
        // Reserves all the missing numbers in one step. With five texts of which three were found,
        // the sequence moves by 2; if it then says 102, codigo starts at 100 and the new rows get
        // 101 and 102.
        int64_t codigo = PegarValorCampo("RDB$DATABASE", "gen_id(GEN_CODIGOPARAM, cast(? as integer))", {}, {faltam}).AsInteger() - faltam;
        valores.clear();
        // Texts that were found are already in the map, so try_emplace refuses them and codigo
        // stays where it is. Exactly the missing ones use up a number and add their three values,
        // which must agree with the count of selects below.
        for (const auto &texto : textos)
            if (codigos.try_emplace(texto, codigo + 1).second)
                valores.insert(valores.end(), {++codigo, texto.first, texto.second});
        // A parameter in a select list has no type of its own, so the casts supply it.
        log.ExecutarSQLDireto(
            "insert into LOGPARAMVALOR (CODIGOPARAM, NOMEPARAM, VALORPARAM) "
                + Repetir("select cast(? as integer), cast(? as varchar(40)), cast(? as varchar(100)) " + GetFromTabelaSistema(),
                          size_t(faltam), " union all "),
            valores);
    }
    for (const auto &[texto, codigo] : codigos)
        CodigosDoLog()[texto] = codigo;
}

void GravarDescricao(int64_t codigo, const QString &texto, TnDMConexao &log)
{
    // The engine converts the letters of a short text many times as fast as those of a long one.
    constexpr int Curto = 8000;
    // The cast to WIN1252 can't fail on a letter, because the lines of the description have passed
    // through ComLetrasDoBanco. A text of 8000 characters still takes this way, one of 8001 the
    // plain parameter.
    const bool curto = log.PegarTipoCon() == FireBird && texto.size() <= Curto;
    log.ExecutarSQLDireto(QString("insert into LOGDESCR (CODIGOLOGDESCR, DESCRICAO) values (?, %1)")
                              .arg(curto ? QString("cast(? as varchar(%1) character set WIN1252)").arg(Curto) : QString("?")),
                          {codigo, texto});
}

}

void TnLogDBGerente::EsquecerCodigos() { CodigosDoLog().Liberar(); }

// Relies on Comecar having set the operation, the time and the old values in the same object. Rows
// are written before those that name them: description, object and station before the entry, the
// entry and the shared values before LOGPARAM.
void TnLogDBGerente::Terminar(TnLogDBDados &dados, int64_t resultado, const QString &texto)
{
    if (!dados.PodeGravar())
        return;
    const QScopedValueRollback semContar(LinhasGravadas()); // its own rows are none of the work
    TnDMConexao &conexao = ConexaoLog();
    std::optional<TnTransacao> propria; // one for the whole entry, where it doesn't follow the change into its own
    if (!conexao.InTransaction())
        propria.emplace(conexao);
    const auto [log, descricao, transacao] = NumerosDoLog(conexao);
    // Must come before the first search for a code, which would otherwise use those of an earlier
    // transaction.
    CodigosDoLog().ValerEm(conexao, transacao);
    QStringList linhas;
    if (!texto.isEmpty())
        linhas << ComLetrasDoBanco(texto);
    std::vector<TnParam> parametros;
    for (int i = 0; i < dados.PegarParamCount(); ++i) {
        if (!dados.PodeGravarParam(i))
            continue;
        const QString nome = ComLetrasDoBanco(dados.PegarParamNome(i)), valor = ComLetrasDoBanco(dados.PegarParamValor(i));
        // Old values exist only for a change, so other operations show one value. A PRECO that
        // went from 10 to 12 gives the line "PRECO: 10 » 12", while an unchanged key gives just
        // "CODIGO: 7".
        const QString antes = size_t(i) < dados.antigos.size() ? ComLetrasDoBanco(dados.antigos[size_t(i)]) : valor;
        linhas << (antes == valor ? nome + ": " + valor : nome + ": " + antes + " » " + valor);
        // Only the present value becomes a searchable parameter; the old one is in the description
        // alone. The position counts skipped parameters too, so the stored ones may have gaps.
        parametros.push_back({i, nome.left(TamanhoNome), valor.left(TamanhoValor)});
    }
    if (!linhas.isEmpty())
        GravarDescricao(descricao, linhas.join(u'\n'), conexao);
    // An entry without lines has no description row, so its code must be null, although a number
    // was drawn for it.
    InsertRegistro(
        "LOGGERAL",
        "IDLOG, DATAHORAINICIO, DATAHORAFIM, RESULTADO, CODIGOMODULO, CODIGOLOGOPERACAO, CODIGOUSUARIO, CODIGOLOGDESCR, CODIGOLOGOBJETO, CODIGOLOGESTACAO",
        {log, dados.inicio, Now(), resultado, PegarModuloAtual() + 1, dados.Operacao, nDMConexao.CodigoUsuario,
         linhas.isEmpty() ? Variant() : Variant(descricao), Objeto(dados), Estacao()},
        conexao);
    constexpr size_t Juntos = 50; // one statement names no more tables than 255
    // 120 parameters go in calls of 50, 50 and 20. With none the loop doesn't run, which spares
    // GravarParams an empty list and a statement without a body.
    for (size_t de = 0; de < parametros.size(); de += Juntos)
        GravarParams(log, std::span(parametros).subspan(de, std::min(Juntos, parametros.size() - de)));
    // Only a transaction opened here is committed here; one that was already open belongs to the
    // caller, and the entry shares its fate.
    if (propria)
        propria->Commit();
}

/// Few statements for all of them, since this follows every row that is stored.
void TnLogDBGerente::GravarParams(int64_t log, std::span<const TnParam> parametros)
{
    TnDMConexao &conexao = ConexaoLog();
    std::set<TnCodigosDoLog::TnTexto> novos;
    // The set merges texts that occur twice in the same call, so each is entered once.
    for (const TnParam &p : parametros)
        if (auto texto = SemBrancos(p.Nome, p.Valor); CodigosDoLog()[texto] == 0)
            novos.insert(std::move(texto));
    if (!novos.empty())
        GarantirValores(novos, conexao);

    // By now each text has a code, found or new, so no row is stored with 0.
    VariantList valores;
    for (const TnParam &p : parametros)
        valores.insert(valores.end(), {log, CodigosDoLog()[SemBrancos(p.Nome, p.Valor)], p.Posicao});
    conexao.ExecutarSQLDireto("insert into LOGPARAM (IDLOG, CODIGOPARAM, POS) "
                                  + Repetir("select cast(? as integer), cast(? as integer), cast(? as integer) " + GetFromTabelaSistema(),
                                            parametros.size(), " union all "),
                              valores);
}

// The codes of objects share the cache with those of parameters, with the table's name in the
// place of the parameter's. An object that exists is taken as it stands: a later change of its
// legend isn't stored.
int64_t TnLogDBGerente::Objeto(const TnLogDBDados &dados)
{
    return CodigosDoLog().Codigo({"LOGOBJETO", dados.PegarNome()}, [&] {
        const Variant existente = PegarValorCampo("LOGOBJETO", "CODIGOLOGOBJETO", "NOMEOBJETO = :NOME", {dados.PegarNome()}, ConexaoLog());
        if (!existente.IsNull())
            return existente.AsInteger();
        const int64_t codigo = PegarProximaSequence("GEN_CODIGOLOGOBJETO");
        InsertRegistro("LOGOBJETO", "CODIGOLOGOBJETO, NOMEOBJETO, LEGENDA, TIPOOBJETO",
                       {codigo, dados.PegarNome().left(50), ComLetrasDoBanco(dados.PegarLegenda()).left(100), dados.PegarTipo()},
                       ConexaoLog());
        return codigo;
    });
}

// A station is a pair of machine and user, so two users of one machine get two codes. The system's
// name and the address are those of the first time; they aren't brought up to date.
int64_t TnLogDBGerente::Estacao()
{
    return CodigosDoLog().Codigo({"LOGESTACAO", {}}, [&] {
        const QString nome = ComLetrasDoBanco(QSysInfo::machineHostName()).left(100), usuario = ComLetrasDoBanco(UsuarioDoSistema());
        const Variant existente = PegarValorCampo("LOGESTACAO", "CODIGOLOGESTACAO", "NOMELOGESTACAO = :NOME and NOMEUSUARIO = :USUARIO",
                                                  {nome, usuario}, ConexaoLog());
        if (!existente.IsNull())
            return existente.AsInteger();
        const int64_t codigo = PegarProximaSequence("GEN_CODIGOLOGESTACAO");
        InsertRegistro("LOGESTACAO", "CODIGOLOGESTACAO, NOMELOGESTACAO, GRUPOLOGESTACAO, IPLOGESTACAO, NOMEUSUARIO",
                       {codigo, nome, QSysInfo::prettyProductName().left(100), Endereco(), usuario}, ConexaoLog());
        return codigo;
    });
}

TnLogDBGerente *LogarDB()
{
    static TnLogDBGerente gerente;
    // Read at the first call and held until the program ends, so a change of the setting waits for
    // the next start.
    static const bool ligado = nConfig.Ligado("LogDB", true);
    return ligado ? &gerente : nullptr;
}

/// In a database of its own, an entry that meets a taken number is written again with those that follow the last one.
static void GravarEntrada(TnDMConexao &log, const std::function<void()> &gravar)
{
    // Here the entry is part of the change's own transaction, so it isn't repeated alone: an error
    // goes straight to the caller.
    if (&log == &nDMConexao)
        return gravar();
    // At most two attempts. The second one draws new numbers and, as the transaction number of a
    // separate log is 0, also looks its codes up again instead of using those of the failed
    // attempt.
    for (bool adiantado = false;; adiantado = true)
        try {
            TnTransacao transacao(log);
            gravar();
            return transacao.Commit();
        } catch (const EDatabaseError &erro) {
            // Another error, or a taken number even after the advance, goes to the caller.
            if (adiantado || erro.Erro != neKeyViolation)
                throw;
            AdiantarNumerosDoLog(log);
        }
}

// The operation counts only in the first call, which stores it in the data object; the result and
// the text count only in the second. Both need the same object.
void LogDB(TnLogDBDados &dados, bool inicio, int64_t resultado, const QString &texto, TnLogOperacao operacao)
{
    TnLogDBGerente *gerente = LogarDB();
    if (!gerente)
        return;
    if (inicio)
        gerente->Comecar(dados, operacao);
    else
        GravarEntrada(gerente->ConexaoLog(), [&] { gerente->Terminar(dados, resultado, texto); });
}

void LogarRegistro(const TnLogObjeto &objeto, const QString &chave, const TnDelta &linha)
{
    // Both calls may follow the write, because the row itself carries its old and new values.
    TnLogRegistro dados(objeto, chave, linha);
    const TnLogOperacao operacao = linha.Kind == ukInsert ? nloCadastro_Inclusao
        : linha.Kind == ukDelete                          ? nloCadastro_Exclusao
                                                          : nloCadastro_Alteracao;
    LogDB(dados, true, 0, {}, operacao);
    LogDB(dados, false, 1, {}, operacao);
}

void LogarRecusa(const TnLogObjeto &objeto, const QString &motivo)
{
    // Without parameters, the entry holds just the reason, and a result of 0 rows.
    TnLogDoObjeto dados(objeto);
    LogDB(dados, true, 0, {}, nloCadastro_Alteracao);
    LogDB(dados, false, 0, motivo, nloCadastro_Alteracao);
}

namespace {

// Keeps a reference to the list, which must outlive it. Empty values are left out by
// PodeGravarParam, as a process isn't a change of a row.
class TnLogComParametros : public TnLogDoObjeto {
public:
    TnLogComParametros(const TnLogObjeto &objeto, const std::vector<std::pair<QString, QString>> &parametros)
        : TnLogDoObjeto(objeto), parametros(parametros)
    {}
    int PegarParamCount() const override { return int(parametros.size()); }
    QString PegarParamNome(int i) const override { return parametros[size_t(i)].first; }
    QString PegarParamValor(int i) const override { return parametros[size_t(i)].second; }

private:
    const std::vector<std::pair<QString, QString>> &parametros;
};

// The innermost run of this thread; each one points to the run around it. A thread has its own
// chain, so runs side by side don't nest by mistake.
thread_local TnLogCorrida *corrida = nullptr;

}

void LogarProcesso(const TnLogObjeto &objeto, const std::vector<std::pair<QString, QString>> &parametros, int64_t linhas,
                   const QString &texto)
{
    TnLogComParametros dados(objeto, parametros);
    LogDB(dados, true, 0, {}, nloProcesso);
    LogDB(dados, false, linhas, texto, nloProcesso);
}

TnLogCorrida::TnLogCorrida(const TnLogObjeto &objeto, const TnClientDataSet &dados, bool registra)
    : objeto(objeto), dados(dados), registra(registra), antes(LinhasGravadas()), fora(std::exchange(corrida, this))
{
    Anotar();
}

// Gives the place back to the run around it, which is right only when runs end in the reverse
// order of their start, on the same thread.
TnLogCorrida::~TnLogCorrida() { corrida = fora; }
TnLogCorrida *TnLogCorrida::Atual() { return corrida; }

void TnLogCorrida::Anotar()
{
    parametros.clear();
    // A run that doesn't register copies nothing.
    for (int i = 0; registra && i < dados.FieldCount(); ++i)
        if (const TField &campo = dados.Fields(i); EhRegistravel(campo) && !campo.AsString().isEmpty())
            parametros.emplace_back(campo.FieldName, campo.AsString());
}

void TnLogCorrida::Terminar(const QString &texto)
{
    // Any registering run further out takes over, even past one that doesn't register. The count
    // isn't reset here, and the outer run still sees these rows in its own difference.
    for (const TnLogCorrida *outra = fora; outra; outra = outra->fora)
        if (outra->registra)
            return; // it is part of that one
    // With 120 written rows at the start and 135 now, 15 are entered, and the next entry counts
    // from 135. The log's own rows don't disturb this, since TnLogDBGerente::Terminar restores the
    // counter.
    if (const int64_t linhas = LinhasGravadas() - antes; registra && linhas > 0)
        LogarProcesso(objeto, parametros, linhas, texto);
    Esquecer();
}

void TnLogCorrida::Esquecer() { antes = LinhasGravadas(); }

namespace {

/// A list for "in"; 0 when there are none.
QString Numeros(const QString &coluna, const QString &tabela, const QString &condicao, const VariantList &valores, TnDMConexao &log)
{
    QStringList numeros;
    const auto achados = ExecutarSQL(QString("select %1 from %2 where %3").arg(coluna, tabela, condicao), valores, log);
    achados->ForEach([&] { numeros << achados->Fields(0).AsString(); });
    // An empty "in ()" would not be valid SQL.
    return numeros.isEmpty() ? "0" : numeros.join(u',');
}

/// The numbers of a parameter's value: there may be several, since stations enter them side by side. A statement with the numbers
/// themselves finds its rows by their index; one that looks them up would read the whole log.
QString ComValor(const QString &nome, const Variant &valor, TnDMConexao &log)
{
    return Numeros("CODIGOPARAM", "LOGPARAMVALOR", "NOMEPARAM = ? and VALORPARAM = ?", {nome, valor.AsString()}, log);
}

/// The condition on LOGPARAM that leaves the entries about a row.
QString DaLinha(const QStringList &chave, const VariantList &valores, TnDMConexao &log)
{
    // A first condition that holds for all rows lets each part begin with "and". An entry must
    // have the values of all the key's columns. The surrounding statement has to use LOGPARAM
    // under its own name, since the subqueries refer to it so.
    QString condicao = "0 = 0";
    for (qsizetype i = 0; i < chave.size(); ++i)
        condicao += QString(" and exists (select 1 from LOGPARAM O where O.IDLOG = LOGPARAM.IDLOG and O.CODIGOPARAM in (%1))")
                        .arg(ComValor(chave[i], valores[size_t(i)], log));
    return condicao;
}

int64_t ProximoParametro(TnDMConexao &log, TnDMConexao &banco = nDMConexao)
{
    const int64_t codigo = PegarProximaSequence("GEN_CODIGOPARAM", banco);
    // A separate log may already have a row under a number that this sequence is only now
    // reaching; then the numbers are advanced and another is drawn.
    if (&log == &banco || !PegarTemRegistro("LOGPARAMVALOR", "CODIGOPARAM = ?", {codigo}, log))
        return codigo;
    AdiantarNumerosDoLog(log);
    return PegarProximaSequence("GEN_CODIGOPARAM", banco);
}

int64_t GarantirValor(const QString &nome, const QString &valor, TnDMConexao &conexao)
{
    // The smallest code, as in GarantirValores. The aggregate gives a row even when nothing
    // matches, with null.
    const Variant existente =
        PegarValorCampo("LOGPARAMVALOR", "min(CODIGOPARAM)", "NOMEPARAM = ? and VALORPARAM = ?", {nome, valor}, conexao);
    if (!existente.IsNull())
        return existente.AsInteger();
    const int64_t codigo = ProximoParametro(conexao);
    InsertRegistro("LOGPARAMVALOR", "CODIGOPARAM, NOMEPARAM, VALORPARAM", {codigo, nome, valor}, conexao);
    return codigo;
}

}

void SeguirChavesNoLog(const QString &chave, const TnTrocasDeChave &trocas, TnDMConexao &banco)
{
    if (!LogarDB())
        return;
    // The texts behind the codes are about to change, so an entry written later in this
    // transaction must look them up anew.
    TnLogDBGerente::EsquecerCodigos();
    // Where another database says that it keeps its log, there may be the one of this program.
    TnDMConexao &log = &banco == &nDMConexao ? LogarDB()->ConexaoLog() : banco;
    const QStringList colunas = chave.split(u';');
    std::map<QString, QStringList> ditos; // the numbers of what the entries say of the last column
    const auto linhas = ExecutarSQL("select VALORPARAM, CODIGOPARAM from LOGPARAMVALOR where NOMEPARAM = :NOME", {colunas.last()}, log);
    linhas->ForEach([&] { ditos[linhas->Fields(0).AsString()] << linhas->Fields(1).AsString(); });

    // Codes may change places. Everything goes to a new value first, and that one gets its text when nobody looks for the old ones.
    std::vector<std::pair<int64_t, QString>> textos;
    for (auto [origem, destino] : trocas) {
        // If no entry has the old value of the last column, none can be about this row, and the
        // costlier searches are spared.
        const auto dito = ditos.find(origem.back().AsString());
        if (dito == ditos.end())
            continue;
        if (colunas.size() == 1) { // entries share their values: one row stands for all of them
            // The numbers were read before anything changed. With 5 to 6 and 6 to 5, each row is
            // therefore renamed once, from what it said at the start.
            for (const QString &codigo : dito->second)
                textos.emplace_back(codigo.toLongLong(), destino[0].AsString());
            continue;
        }
        // With a key of several columns a value such as the company's is shared with other rows,
        // so it can't be renamed. Only the entries that have the whole key are led to a new value.
        // For (1;5) to (1;6), the first column is the same and is skipped.
        for (qsizetype i = 0; i < colunas.size(); ++i) {
            Variant &valor = origem[size_t(i)];
            if (valor == destino[size_t(i)])
                continue;
            const int64_t novo = ProximoParametro(log, banco);
            const QString provisorio = QString("?%1").arg(novo);
            InsertRegistro("LOGPARAMVALOR", "CODIGOPARAM, NOMEPARAM, VALORPARAM", {novo, colunas[i], provisorio}, log);
            ExecutarSQLDireto(QString("update LOGPARAM set CODIGOPARAM = %1 where CODIGOPARAM in (%2) and %3")
                                  .arg(novo)
                                  .arg(ComValor(colunas[i], valor, log), DaLinha(colunas, origem, log)),
                              {}, log);
            // The entries now say the provisional value, so the search for the next column must
            // ask for that one. The pair is a copy, and the caller's list stays as it was.
            valor = provisorio;
            textos.emplace_back(novo, destino[size_t(i)].AsString());
        }
    }
    // This may leave several rows with the same text, for instance a new "6" beside an older one.
    // Searches expect that and take all their numbers.
    for (const auto &[codigo, texto] : textos)
        UpDateValorCampo("LOGPARAMVALOR", "VALORPARAM", texto, "CODIGOPARAM = :CODIGO", {codigo}, log);
}

/// The registry that wrote an entry keeps the rows of another table, which may name this one's key beside a column of that name.
static bool EhDeOutraTabela(const QString &objeto, const QString &tabela)
{
    // Finds the main table by its alias: "from PEDIDO t_t" gives PEDIDO.
    static const QRegularExpression principal(R"(\bfrom\s+(\w+)\s+t_t\b)", QRegularExpression::CaseInsensitiveOption);
    const TnClasse *classe = ProcurarClasse(objeto);
    const QString outra = classe ? principal.match(classe->Declaracao.CommandText).captured(1) : QString();
    // When the class is unknown or its statement has no such table, the answer is no, and the
    // entry is blanked with the others.
    return !outra.isEmpty() && outra.compare(tabela, Qt::CaseInsensitive) != 0;
}

void ApagarDoLog(const QString &tabela, const QString &coluna, const QString &chave, const VariantList &valores)
{
    if (!LogarDB())
        return;
    TnLogDBGerente::EsquecerCodigos();
    constexpr const char *Apagado = "(apagado)";
    TnDMConexao &conexao = LogarDB()->ConexaoLog();
    const QStringList colunas = chave.split(u';');
    // E finds the entries by the last value of the key; LOGPARAM then gives the parameters of
    // those entries, of which only the wanted column is left.
    const auto achados =
        ExecutarSQL(QString("select LOGPARAM.IDLOG, LOGPARAM.CODIGOPARAM, G.CODIGOLOGDESCR, D.DESCRICAO, O.NOMEOBJETO from LOGPARAM E "
                            "left join LOGPARAM on LOGPARAM.IDLOG = E.IDLOG " // it keeps the order of the tables
                            "left join LOGPARAMVALOR C on C.CODIGOPARAM = LOGPARAM.CODIGOPARAM "
                            "left join LOGGERAL G on G.IDLOG = LOGPARAM.IDLOG "
                            "left join LOGDESCR D on D.CODIGOLOGDESCR = G.CODIGOLOGDESCR "
                            "left join LOGOBJETO O on O.CODIGOLOGOBJETO = G.CODIGOLOGOBJETO "
                            "where E.CODIGOPARAM in (%1) and C.NOMEPARAM = %2 and %3")
                        .arg(ComValor(colunas.last(), valores.back(), conexao), ValorParaSQL(coluna), DaLinha(colunas, valores, conexao)),
                    {}, conexao);
    // Leaves before the replacement value is entered, so that a search without results adds no
    // row.
    if (achados->IsEmpty())
        return;
    // A value may have several lines; the next one begins with the name of its column.
    const QRegularExpression linha(QString("^%1: .*?(?=\\n\\w+: |\\z)").arg(QRegularExpression::escape(coluna)),
                                   QRegularExpression::MultilineOption | QRegularExpression::DotMatchesEverythingOption);
    const int64_t apagado = GarantirValor(coluna, Apagado, conexao);
    achados->ForEach([&] {
        if (EhDeOutraTabela((*achados)["NOMEOBJETO"].AsString(), tabela))
            return;
        const VariantList parametro{(*achados)["IDLOG"].AsVariant(), (*achados)["CODIGOPARAM"].AsVariant()};
        // The entry must let go of the value first; otherwise the deletion below would still find
        // it in use and keep the text.
        ExecutarSQLDireto(QString("update LOGPARAM set CODIGOPARAM = %1 where IDLOG = :LOG and CODIGOPARAM = :PARAM").arg(apagado),
                          parametro, conexao);
        // The old and the new value of a change are on the same line and go together. A value over
        // two lines goes whole: for OBS, "OBS: a\nb\nUF: SP" becomes "OBS: (apagado)\nUF: SP".
        UpDateValorCampo("LOGDESCR", "DESCRICAO", (*achados)["DESCRICAO"].AsString().replace(linha, coluna + ": " + Apagado),
                         "CODIGOLOGDESCR = :DESCR", {(*achados)["CODIGOLOGDESCR"].AsVariant()}, conexao);
        // The text is shared, so it goes only when no other entry uses it. On a second run the
        // parameter already is the replacement, which is in use and therefore stays.
        ExecutarSQLDireto("delete from LOGPARAMVALOR V where V.CODIGOPARAM = :PARAM and not exists (select 1 from LOGPARAM P where "
                          "P.CODIGOPARAM = V.CODIGOPARAM)",
                          {parametro[1]}, conexao);
    });
}

QString FiltroLogRegistro(const QString &objeto, const QString &chave, const VariantList &valores)
{
    // A manager made on the spot, since LogarDB() gives none when logging is switched off and
    // earlier entries can still be read.
    TnDMConexao &log = TnLogDBGerente().ConexaoLog();
    QString condicao = QString("t_t.CODIGOLOGOBJETO in (%1)").arg(Numeros("CODIGOLOGOBJETO", "LOGOBJETO", "NOMEOBJETO = ?", {objeto}, log));
    if (valores.empty())
        return condicao;

    // The search begins with what few entries have: one of the values, mostly the last, or this registry.
    constexpr int Poucas = 100, Muitas = 5000;
    // Counting stops at 5000: beyond that it only matters that the value is common.
    const auto contar = [&](const QString &tabela, const QString &quais) {
        return PegarQtdRegistro(QString("(select 1 as UM from %1 where %2 {LIMIT(0, %3)}) X").arg(tabela, quais).arg(Muitas), {}, {}, log);
    };
    const QString doObjeto = condicao;
    QString de = "LOGGERAL t_t";
    // One more than a count can reach, so the first value counted is taken as the start even if it
    // hits the limit.
    int64_t menos = Muitas + 1;
    const QStringList nomes = chave.split(u';', Qt::SkipEmptyParts);
    for (size_t i = valores.size(); i-- > 0;) {
        const QString diz = QString("CODIGOPARAM in (%1)").arg(ComValor(nomes[qsizetype(i)].trimmed(), valores[i], log));
        condicao += QString(" and exists (select 1 from LOGPARAM P where P.IDLOG = t_t.IDLOG and P.%1)").arg(diz);
        // Something rare enough was found, so counting ends, but the loop goes on because each
        // value still has to join the condition.
        if (menos <= Poucas)
            continue;
        if (const int64_t quantas = contar("LOGPARAM", diz); quantas < menos) {
            menos = quantas;
            // An entry may have the value in more than one parameter; without "distinct" it would
            // appear twice. The start changes only the way to the rows, as the full condition is
            // applied in either case.
            de = QString("(select distinct IDLOG from LOGPARAM where %1) E left join LOGGERAL t_t on t_t.IDLOG = E.IDLOG").arg(diz);
        }
    }
    // If the best value reaches 3200 entries and the registry has 800, the search starts at
    // LOGGERAL after all. A tie also goes to LOGGERAL.
    if (menos > Poucas && contar("LOGGERAL t_t", doObjeto) <= menos)
        de = "LOGGERAL t_t";

    // A code may have belonged to a row that was deleted: this one's story begins with its own insert.
    QStringList entradas;
    TnSQLPreparado consulta =
        log.Preparar(QString("select t_t.IDLOG, t_t.CODIGOLOGOPERACAO from %1 where %2 order by t_t.IDLOG desc").arg(de, condicao));
    bool inicio = false;
    // The newest come first, and the check follows the body, so the insert itself is still
    // included. Entries 90 (change), 70 (insert) and 40 (deletion) leave 90 and 70. Without an
    // insert all of them stay.
    for (consulta.Abrir(); !inicio && consulta.Buscar(); inicio = consulta.Valor(1).AsInteger() == nloCadastro_Inclusao)
        entradas << consulta.Valor(0).AsString();
    return entradas.isEmpty() ? "t_t.IDLOG = 0" : QuebrarFiltro(QString("t_t.IDLOG in (%1)").arg(entradas.join(u',')));
}
