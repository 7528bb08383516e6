/*
 * Holds a connection to the database, its nested writing transaction and a store of prepared
 * statements. A statement is taken out of the store by Preparar(), gets its values, runs, and goes
 * back when it is destroyed. The counter ligacao ties both sides together: it rises with each new
 * connection, so that statements from an earlier one are prepared again or dropped. The first
 * transaction level is a real transaction and the deeper ones are savepoints, and a write outside
 * of them gets a transaction of its own.
 */
#include "nDMConexao.h"
#include "nClientDataSet.h"
#include "nEstruturaSQL.h"
#include "nExcecoes.h"
#include "nLinhasGravadas.h"
#include "nTransacao.h"
#include "nUtilitarios.h"

TnDMConexao nDMConexao;

namespace {

constexpr size_t ComandosGuardados = 200;

QString NomePonto(int nivel) { return QString("NIVEL%1").arg(nivel); }

}

// ---- prepared statements

TnSQLPreparado::TnSQLPreparado(TnDMConexao &conexao, QString chave, std::shared_ptr<const TnSQLConvertido> convertido,
                               std::unique_ptr<TnComando> comando)
    : conexao(&conexao), chave(std::move(chave)), convertido(std::move(convertido)), comando(std::move(comando)), ligacao(conexao.ligacao)
{}

TnSQLPreparado::~TnSQLPreparado()
{
    // A statement that was moved from has no command left, so only the last holder gives it back.
    if (comando)
        conexao->Devolver(*this);
}

bool TnSQLPreparado::Vigente() const { return ligacao == conexao->ligacao; }

void TnSQLPreparado::ExigirConexao() const
{
    // After a new connection the values set before are gone, so running on would use an empty
    // statement. Only Params() may prepare it again, as it sets every value.
    if (!Vigente())
        throw EDatabaseError(
            QString("A conexão com o banco de dados foi refeita e o comando perdeu os seus valores: %1").arg(chave.left(200)));
}

TnSQLPreparado &TnSQLPreparado::Params(const VariantList &valores)
{
    if (ligacao != conexao->ligacao) {
        comando = conexao->Aberto().Preparar(convertido->Texto);
        ligacao = conexao->ligacao;
    }
    if (qsizetype(valores.size()) != convertido->Parametros.size())
        throw EDatabaseError(QString("O comando pede %1 valores (%2) e recebeu %3: %4")
                                 .arg(convertido->Parametros.size())
                                 .arg(convertido->Parametros.join(", "))
                                 .arg(valores.size())
                                 .arg(chave.left(200)));
    // A parameter may stand in several places. For :A, :B, :A the positions are 0, 1, 0, so the
    // values 5 and 7 are set as 5, 7, 5.
    for (size_t i = 0; i < convertido->Posicoes.size(); ++i)
        Atribuir(i, valores[size_t(convertido->Posicoes[i])]);
    return *this;
}

TnSQLPreparado &TnSQLPreparado::Param(const QString &nome, const Variant &valor)
{
    ExigirConexao();
    const qsizetype indice = convertido->Parametros.indexOf(nome.toUpper());
    if (indice < 0)
        throw EDatabaseError(QString("O comando não tem o parâmetro \"%1\".").arg(nome));
    for (size_t i = 0; i < convertido->Posicoes.size(); ++i)
        if (convertido->Posicoes[i] == indice)
            Atribuir(i, valor);
    return *this;
}

void TnSQLPreparado::Atribuir(size_t posicao, const Variant &valor)
{
    try {
        comando->SetParam(int(posicao), valor);
    } catch (EConvertError &erro) {
        const QString &nome = convertido->Parametros[convertido->Posicoes[posicao]];
        if (!nome.startsWith(u'?'))
            erro.SetMessage(QString("%1 (%2)").arg(erro.Message(), nome)); // it is the program's own
        throw;
    }
}

int64_t &LinhasGravadas()
{
    static thread_local int64_t linhas = 0;
    return linhas;
}

int64_t TnSQLPreparado::Executar()
{
    ExigirConexao();
    const int64_t linhas = conexao->EmTransacao([&] { return comando->Executar(ntEscrita); });
    // A negative answer of the engine must not lower the count.
    LinhasGravadas() += std::max<int64_t>(linhas, 0);
    return linhas;
}

void TnSQLPreparado::Abrir()
{
    ExigirConexao();
    // Inside a transaction the read has to see what was written there and isn't committed yet.
    comando->Abrir(conexao->InTransaction() ? ntEscrita : ntLeitura);
}

// ---- connection

TnDMConexao::TnDMConexao() = default;

TnDMConexao::~TnDMConexao() { Fechar(); }

void TnDMConexao::Conectar(const TnConfigBanco &nova) { Conectar(nova, AbrirBanco(nova)); }

void TnDMConexao::Conectar(TnConfigBanco nova, std::shared_ptr<TnBanco> aberto)
{
    // The name of the database stays after Interromper(), so what is left of a lost connection is
    // cleared here too.
    if (!config.Banco.isEmpty())
        Desconectar();
    config = std::move(nova);
    banco = std::move(aberto);
    ++ligacao;
}

void TnDMConexao::Desconectar()
{
    // Other connections leave these alone. It comes before Fechar(), while the database is still
    // open.
    if (this == &nDMConexao)
        LiberarUtilitarios();
    Fechar();
}

void TnDMConexao::Fechar()
{
    // The stored statements belong to the connection and go before it.
    EsquecerComandos();
    chaves.clear();
    banco.reset();
    config = {};
    // Closing undoes whatever was open, and counts as one rollback however deep the levels were.
    desfeitas += std::exchange(nivel, 0) > 0;
}

void TnDMConexao::Interromper()
{
    // Fechar() empties the settings, which Reconectar() needs to open the same database again.
    const TnConfigBanco atual = config;
    Fechar();
    config = atual; // the connection counts as lost
}

void TnDMConexao::Reconectar()
{
    Interromper();
    // If opening fails, the settings stay and the count doesn't rise, so that it can be tried
    // again.
    banco = AbrirBanco(config);
    ++ligacao;
}

TnBanco &TnDMConexao::Aberto() const
{
    if (!banco)
        throw EDatabaseError("Não há conexão com o banco de dados.");
    return *banco;
}

/// When the line drops meanwhile, nobody knows whether the server has still stored it.
static void Efetivar(TnBanco &banco)
{
    try {
        banco.Efetivar(ntEscrita);
    } catch (const EDatabaseError &erro) {
        // A server that still answers has refused the commit, and its own error is enough.
        if (banco.Responde())
            throw;
        throw EDatabaseError(erro.Message() + "\n\nConfira se já foi gravado antes de repetir.", erro.Erro, erro.Objeto, erro.Codigo);
    }
}

bool TnDMConexao::StartTransaction(int)
{
    // At level 1 a further start creates NIVEL1 and goes to level 2; the commit or rollback from
    // level 2 names the same point.
    if (nivel == 0)
        Aberto().Iniciar(ntEscrita);
    else
        banco->CriarPonto(NomePonto(nivel));
    ++nivel;
    return true;
}

void TnDMConexao::Commit(int)
{
    if (nivel == 0)
        return;
    // When the commit itself fails the level stays open, for the caller's rollback.
    if (nivel == 1)
        Efetivar(*banco);
    else
        banco->LiberarPonto(NomePonto(nivel - 1));
    --nivel;
}

void TnDMConexao::RollBack(int)
{
    if (nivel == 0)
        return;
    // The level is given up before the engine is called, so it is closed even if the rollback
    // fails.
    --nivel;
    ++desfeitas;
    if (nivel == 0) {
        banco->Desfazer(ntEscrita);
        return;
    }
    banco->VoltarAoPonto(NomePonto(nivel));
    // Going back to a savepoint keeps it, so it is released separately.
    banco->LiberarPonto(NomePonto(nivel));
}

void TnDMConexao::CommitAll()
{
    if (nivel == 0)
        return;
    Efetivar(*banco);
    nivel = 0;
}

void TnDMConexao::ForceCommitStartTransaction(int)
{
    if (nivel == 0)
        return;
    Efetivar(*banco);
    // The commit ended the savepoints as well. At level 3, NIVEL1 and NIVEL2 are set again so that
    // the pending commits and rollbacks find them.
    banco->Iniciar(ntEscrita);
    for (int i = 1; i < nivel; ++i)
        banco->CriarPonto(NomePonto(i));
}

int64_t TnDMConexao::EmTransacao(const std::function<int64_t()> &acao)
{
    if (nivel > 0)
        return acao();
    // If the action throws, Commit() isn't reached and the transaction ends without it.
    TnTransacao transacao(*this);
    const int64_t resultado = acao();
    transacao.Commit();
    return resultado;
}

TnSQLPreparado TnDMConexao::Preparar(const QString &sql)
{
    TnBanco &aberto = Aberto();
    // The same text may be stored more than once, and only a statement converted under the present
    // setting of PodeOnSQLConverte fits.
    const auto [de, ate] = porTexto.equal_range(sql);
    if (const auto achado = std::find_if(de, ate, [&](const auto &par) { return par.second->Convertido->Neutro == PodeOnSQLConverte; });
        achado != ate) {
        // It leaves the store while in use, so a second request for the same text meanwhile gets a
        // statement of its own.
        const auto item = achado->second;
        TnSQLPreparado preparado(*this, sql, item->Convertido, std::move(item->Comando));
        porTexto.erase(achado);
        guardados.erase(item);
        return preparado;
    }
    auto convertido = std::make_shared<const TnSQLConvertido>(ConverterSQL(sql, config.Tipo, PodeOnSQLConverte));
    auto comando = aberto.Preparar(convertido->Texto);
    return TnSQLPreparado(*this, sql, std::move(convertido), std::move(comando));
}

void TnDMConexao::Devolver(TnSQLPreparado &preparado)
{
    // A statement of an earlier connection is of no use to this one and is just destroyed.
    if (!banco || preparado.ligacao != ligacao)
        return;
    preparado.comando->Fechar();
    for (int i = 0; i < preparado.comando->ParamCount(); ++i) // the next user starts without values
        preparado.comando->SetParam(i, {});
    guardados.push_front({preparado.chave, std::move(preparado.convertido), std::move(preparado.comando)});
    porTexto.emplace(preparado.chave, guardados.begin());
    if (guardados.size() > ComandosGuardados) {
        const auto ultimo = std::prev(guardados.end());
        // Several entries may share the text, so the one that points at this very item is looked
        // for. It must go before the item, whose iterator it holds.
        const auto [de, ate] = porTexto.equal_range(ultimo->Chave);
        porTexto.erase(std::find_if(de, ate, [&](const auto &par) { return par.second == ultimo; }));
        guardados.erase(ultimo);
    }
}

void TnDMConexao::EsquecerComandos()
{
    porTexto.clear();
    guardados.clear();
}

int64_t TnDMConexao::ExecutarSQLDireto(const QString &sql, const VariantList &valores) { return Preparar(sql).Params(valores).Executar(); }

std::unique_ptr<TnClientDataSet> TnDMConexao::ExecuteQuery(const QString &sql, const VariantList &valores)
{
    auto dataSet = std::make_unique<TnClientDataSet>();
    dataSet->Conexao = this;
    dataSet->CommandText = sql;
    dataSet->Params = valores;
    dataSet->Open();
    return dataSet;
}

std::unique_ptr<TnClientDataSet> TnDMConexao::ExecuteQueryView(const QString &sql, const VariantList &valores)
{
    return ExecuteQuery(sql, valores);
}

const QStringList &TnDMConexao::PegarChavePrimaria(const QString &tabela)
{
    // Kept under the name in capitals, and also when the table has no key, so each table is asked
    // for once until the connection closes.
    if (const auto item = chaves.find(tabela.toUpper()); item != chaves.end())
        return item->second;
    TnSQLPreparado consulta = Preparar(QString("select FLD from (%1) I where TAB_KEY = :TABELA and PRIMARIA = 1 order by POSICAO")
                                           .arg(PegarEstruturaSQL(neIndices, config.Tipo)));
    consulta.Params({tabela.toUpper()}).Abrir();
    QStringList colunas;
    while (consulta.Buscar())
        colunas << consulta.Valor().AsString();
    return chaves[tabela.toUpper()] = colunas;
}
