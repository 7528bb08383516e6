// Oracle and SQL Server, through their ODBC drivers.
#include "nBanco.h"
#include "nExcecoes.h"
#include "nLeitorSQL.h"
#include "nTabelaMem.h"
#include <QDateTime>
#include <QRegularExpression>
#include <QSqlDatabase>
#include <QSqlError>
#include <QSqlField>
#include <QSqlQuery>
#include <QSqlRecord>
#include <QUuid>

namespace {

// The driver may join several native codes with semicolons, and the first one decides: "2627;3621"
// gives 2627, hence ChavePrimaria. Text that is no number gives 0, which is not in the table, so
// the error becomes Outro but keeps its message.
EDatabaseError Traduzir(const QSqlError &erro)
{
    static constexpr struct {
        int Codigo;
        EDatabaseError::Tipo Tipo;
    } recusas[] = {
        {2627, EDatabaseError::ChavePrimaria},    {2601, EDatabaseError::IndiceUnico},
        {547, EDatabaseError::ChaveEstrangeira}, // SQL Server
        {1, EDatabaseError::ChavePrimaria},       {2291, EDatabaseError::ChaveEstrangeira},
        {2292, EDatabaseError::ChaveEstrangeira}, // Oracle
    };
    const int codigo = erro.nativeErrorCode().section(u';', 0, 0).toInt();
    const auto recusa = std::ranges::find_if(recusas, [&](const auto &r) { return r.Codigo == codigo; });
    return {QString("Erro no banco de dados: %1").arg(erro.text().trimmed()),
            recusa == std::end(recusas) ? EDatabaseError::Outro : recusa->Tipo,
            {},
            codigo};
}

QVariant ParaQt(const Variant &valor)
{
    switch (valor.Kind()) {
    case Variant::Nulo: return QVariant(QMetaType::fromType<QString>()); // a missing text fits every column
    case Variant::Logico:
    case Variant::Inteiro: return qlonglong(valor.AsInteger());
    case Variant::Real: return valor.AsFloat();
    case Variant::Binario: return valor.AsBytes();
    case Variant::Data: {
        int ano, mes, dia, hora, minuto, segundo, milesimo;
        DecodeDate(valor.AsDateTime(), ano, mes, dia);
        DecodeTime(valor.AsDateTime(), hora, minuto, segundo, milesimo);
        // A value without a time of day is bound as a plain date, midnight included: a day at
        // 00:00 goes as a QDate, the same day at 08:30 as a QDateTime.
        if (valor.AsDateTime().Hora().Vazia())
            return QDate(ano, mes, dia);
        return QDateTime(QDate(ano, mes, dia), QTime(hora, minuto, segundo, milesimo));
    }
    case Variant::Texto:
    case Variant::Lista: break;
    }
    return valor.AsString();
}

// The null test comes first, since the conversions below would turn a null into 0 or an empty
// text. Integer types share the default branch, which brings them to 64 bits.
Variant DoQt(const QVariant &valor)
{
    const auto data = [](QDate d) { return d.isValid() ? EncodeDate(d.year(), d.month(), d.day()) : TDateTime(); };
    const auto hora = [](QTime h) { return EncodeTime(h.hour(), h.minute(), h.second(), h.msec()); };
    if (valor.isNull())
        return {};
    switch (valor.typeId()) {
    case QMetaType::Bool: return valor.toBool();
    case QMetaType::Double: return valor.toDouble();
    case QMetaType::QString: return valor.toString();
    case QMetaType::QByteArray: return valor.toByteArray();
    case QMetaType::QDate: return data(valor.toDate());
    case QMetaType::QTime: return hora(valor.toTime());
    case QMetaType::QDateTime:
        // Day and time are converted apart and their parts added, which works because both count
        // in the same unit.
        return TDateTime::DePartes(data(valor.toDateTime().date()).Partes() + hora(valor.toDateTime().time()).Partes());
    default: return int64_t(valor.toLongLong());
    }
}

TnColunaBanco Descrever(const QSqlField &campo)
{
    constexpr int Decimal = 3, Numeric = 2, MaiorTexto = 8000, Digitos = 18;
    TnColunaBanco coluna;
    coluna.Nome = campo.name();
    coluna.AceitaNulo = campo.requiredStatus() != QSqlField::Required;
    switch (campo.metaType().id()) {
    case QMetaType::Short:
    case QMetaType::Int: coluna.Tipo = ftInteger; break;
    case QMetaType::UInt:
    case QMetaType::LongLong:
    case QMetaType::ULongLong: coluna.Tipo = ftLargeint; break;
    case QMetaType::Bool: coluna.Tipo = ftBoolean; break;
    case QMetaType::QDate: coluna.Tipo = ftDate; break;
    case QMetaType::QTime: coluna.Tipo = ftTime; break;
    case QMetaType::QDateTime: coluna.Tipo = ftTimeStamp; break;
    case QMetaType::QByteArray: coluna.Tipo = ftBlob; break;
    case QMetaType::Double:
        coluna.Tipo = ftFloat;
        // Up to 18 digits fit a 64-bit integer, so such decimals stay exact: decimal(15,2) becomes
        // ftFMTBcd with 2 decimals, decimal(10,0) becomes ftLargeint. A decimal(38,4) is too long
        // and stays ftFloat.
        if ((campo.typeID() == Decimal || campo.typeID() == Numeric) && campo.length() <= Digitos && campo.precision() >= 0) {
            coluna.Decimais = campo.precision();
            coluna.Tipo = coluna.Decimais ? ftFMTBcd : ftLargeint;
        }
        break;
    default:
        // A varchar(60) becomes ftString with size 60. A length of 0 or less, or above 8000, makes
        // a memo with size 0.
        coluna.Tipo = campo.length() > 0 && campo.length() <= MaiorTexto ? ftString : ftMemo;
        coluna.Tamanho = coluna.Tipo == ftString ? campo.length() : 0;
    }
    return coluna;
}

// Must be owned by a shared_ptr: Preparar() hands a share of it to each command, so the connection
// lives until the last command is gone.
class TnBancoODBC : public TnBanco, public std::enable_shared_from_this<TnBancoODBC> {
public:
    explicit TnBancoODBC(const TnConfigBanco &config);
    ~TnBancoODBC() override;

    std::unique_ptr<TnComando> Preparar(const QString &sql) override;
    // Reads need no transaction here: outside the writing one, each statement stands for itself.
    void Iniciar(TnTipoTransacao transacao) override
    {
        // The flag makes a second call harmless while a transaction is open. When the driver
        // refuses, Exigir() throws before the assignment and the flag stays false.
        if (transacao == ntEscrita && !aberta)
            aberta = Exigir(conexao.transaction());
    }
    void Efetivar(TnTipoTransacao transacao) override
    {
        // Exigir() answers true on success, so the flag becomes false. A failed commit throws
        // first and leaves it true, so Desfazer() can still roll back.
        if (transacao == ntEscrita && aberta)
            aberta = !Exigir(conexao.commit());
    }
    void Desfazer(TnTipoTransacao transacao) override
    {
        // The flag falls before the driver is asked, so neither a second call nor the destructor
        // repeats a rollback that failed.
        if (transacao == ntEscrita && std::exchange(aberta, false))
            Exigir(conexao.rollback());
    }
    bool Aberta(TnTipoTransacao transacao) const override { return transacao == ntEscrita && aberta; }
    void CriarPonto(const QString &nome) override { ExecutarTexto((tipo == MSSQL ? QString("SAVE TRANSACTION ") : "SAVEPOINT ") + nome); }
    void LiberarPonto(const QString &nome) override
    {
        if (tipo != MSSQL && tipo != Oracle) // these two forget a point with its transaction
            ExecutarTexto("RELEASE SAVEPOINT " + nome);
    }
    void VoltarAoPonto(const QString &nome) override
    {
        ExecutarTexto((tipo == MSSQL ? QString("ROLLBACK TRANSACTION ") : "ROLLBACK TO SAVEPOINT ") + nome);
    }

    const QSqlDatabase &Conexao() const { return conexao; }

private:
    bool Exigir(bool feito) const
    {
        if (!feito)
            throw Traduzir(conexao.lastError());
        return true;
    }
    void ExecutarTexto(const QString &sql)
    {
        QSqlQuery comando(conexao);
        if (!comando.exec(sql))
            throw Traduzir(comando.lastError());
    }

    const TTipoCon tipo;
    // Qt keeps connections in a process-wide list by name, so each object needs a name of its own.
    // It must be declared before conexao, whose initializer uses it.
    const QString nome = QUuid::createUuid().toString();
    QSqlDatabase conexao;
    bool aberta = false;
};

class TnComandoODBC : public TnComando {
public:
    TnComandoODBC(std::shared_ptr<TnBancoODBC> conexao, const QString &sql) : banco(std::move(conexao)), comando(banco->Conexao())
    {
        parametros = int(std::ranges::count(SepararSQL(sql), TnTokenSQL::Parametro, &TnTokenSQL::Tipo));
        // Qt wants this set before the query is prepared. Rows are then not cached, and Buscar()
        // only moves forward.
        comando.setForwardOnly(true);
        if (!comando.prepare(sql))
            throw Traduzir(comando.lastError());
    }

    const std::vector<TnColunaBanco> &Colunas() const override { return colunas; } // known once it has run
    int ParamCount() const override { return parametros; }
    void SetParam(int posicao, const Variant &valor) override { comando.bindValue(posicao, ParaQt(valor)); }

    int64_t Executar(TnTipoTransacao transacao) override
    {
        Abrir(transacao);
        const int64_t linhas = comando.numRowsAffected();
        // A statement that answers rows has its first one fetched at once, so Linha() holds it on
        // return and the next Buscar() goes on to the second.
        if (comando.isSelect())
            Buscar();
        return linhas;
    }
    void Abrir(TnTipoTransacao transacao) override
    {
        banco->Iniciar(transacao);
        if (!comando.exec())
            throw Traduzir(comando.lastError());
        const QSqlRecord registro = comando.record();
        colunas.clear();
        for (int i = 0; i < registro.count(); ++i)
            colunas.push_back(Descrever(registro.field(i)));
        celulas.resize(colunas.size());
        linha.resize(colunas.size());
    }
    bool Buscar() override
    {
        if (!comando.isActive() || !comando.next())
            return false;
        for (size_t i = 0; i < colunas.size(); ++i) {
            // celulas keeps the converted values that linha is built from. Both are overwritten by
            // the next call, so a caller must take what it needs before going on.
            celulas[i] = TnColunaMem::Converter(colunas[i].Tipo, colunas[i].Decimais, 0, DoQt(comando.value(int(i))));
            linha[i] = {celulas[i].Nula, celulas[i].Numero, celulas[i].Texto.Bytes()};
        }
        return true;
    }
    void Fechar() override { comando.finish(); }
    const std::vector<TnCelulaBanco> &Linha() const override { return linha; }
    // Binary values come with the row in Buscar(), so there is nothing to read later.
    QByteArray LerBlob(int64_t) override { return {}; }

private:
    // Declared before comando and so destroyed after it: the query must be gone before the
    // connection is removed.
    const std::shared_ptr<TnBancoODBC> banco;
    QSqlQuery comando;
    int parametros;
    std::vector<TnColunaBanco> colunas;
    std::vector<TnCelula> celulas;
    std::vector<TnCelulaBanco> linha;
};

TnBancoODBC::TnBancoODBC(const TnConfigBanco &config) : tipo(config.Tipo), conexao(QSqlDatabase::addDatabase("QODBC", nome))
{
    QString texto;
    const auto incluir = [&](const char *chave, QString valor) {
        // In braces a value can hold anything, but some drivers take braces literally: only where they are needed.
        static const QRegularExpression especial(R"([;{}]|^\s|\s$)");
        // For example a;b} becomes {a;b}}}: the inner brace is doubled, then the pair goes around.
        if (valor.contains(especial))
            valor = u'{' + valor.replace(u'}', "}}") + u'}';
        if (!valor.isEmpty())
            texto += QString::fromLatin1(chave) + u'=' + valor + u';';
    };
    const QString porta = config.Porta ? QString::number(config.Porta) : QString();
    if (tipo == Oracle) {
        incluir("DRIVER", config.Driver.isEmpty() ? "Oracle" : config.Driver);
        // With server SRV, no port and database VENDAS this gives //SRV:1521/VENDAS; without a
        // server the database name stands alone.
        incluir("DBQ",
                config.Servidor.isEmpty() ? config.Banco
                                          : QString("//%1:%2/%3").arg(config.Servidor, porta.isEmpty() ? "1521" : porta, config.Banco));
    } else {
        incluir("DRIVER", config.Driver.isEmpty() ? "ODBC Driver 18 for SQL Server" : config.Driver);
        incluir("SERVER", porta.isEmpty() ? config.Servidor : config.Servidor + u',' + porta);
        incluir("DATABASE", config.Banco);
        if (tipo == MSSQL) // several results can be open at once
            texto += "MARS_Connection=yes;";
    }
    incluir("UID", config.Usuario);
    incluir("PWD", config.Senha);
    conexao.setDatabaseName(texto);
    if (!conexao.open()) {
        // The error is read before the handle is dropped. The destructor doesn't run when a
        // constructor throws, so the connection must be removed here.
        const EDatabaseError erro = Traduzir(conexao.lastError());
        conexao = {};
        QSqlDatabase::removeDatabase(nome);
        throw EDatabaseError(QString("Não foi possível abrir o banco de dados \"%1\". %2").arg(config.Banco, erro.Message()),
                             EDatabaseError::Outro, {}, erro.Codigo);
    }
}

TnBancoODBC::~TnBancoODBC()
{
    // An uncommitted write is given up. The result is ignored, since a destructor must not throw.
    if (aberta)
        conexao.rollback();
    // Qt wants no handle left to the connection when its name is removed.
    conexao = {};
    QSqlDatabase::removeDatabase(nome);
}

std::unique_ptr<TnComando> TnBancoODBC::Preparar(const QString &sql) { return std::make_unique<TnComandoODBC>(shared_from_this(), sql); }

}

std::shared_ptr<TnBanco> AbrirODBC(const TnConfigBanco &config) { return std::make_shared<TnBancoODBC>(config); }
