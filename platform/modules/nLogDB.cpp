#include "nLogDB.h"
#include "nLinhasGravadas.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nUtilDB.h"
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QSysInfo>
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>

namespace {

constexpr int TamanhoNome = 40, TamanhoValor = 100;

QString UsuarioDoSistema()
{
    const QString nome = qEnvironmentVariable("USER", qEnvironmentVariable("USERNAME"));
    return nome.isEmpty() ? "?" : nome.left(100);
}

/// This machine's address in its network.
QString Endereco()
{
    QString endereco = "127.0.0.1";
    ifaddrs *lista = nullptr;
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
    return !campo.Calculado && campo.DataType < ftMemo && !campo.Definicao.Criptografar && campo.Definicao.PasswordChar.isEmpty();
}

/// Each column of the row is a parameter.
class TnLogRegistro : public TnLogDoObjeto {
public:
    TnLogRegistro(const TnLogObjeto &objeto, const QString &chave, const TnDelta &linha)
        : TnLogDoObjeto(objeto), chaves(chave.split(u';')), linha(linha)
    {
        for (int i = 0; i < linha.DataSet.FieldCount(); ++i)
            if (const TField &campo = linha.DataSet.Fields(i); EhRegistravel(campo))
                campos.push_back(&campo);
    }
    int PegarParamCount() const override { return int(campos.size()); }
    QString PegarParamNome(int i) const override { return campos[size_t(i)]->FieldName; }
    QString PegarParamValor(int i) const override
    {
        const QString &nome = campos[size_t(i)]->FieldName;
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
    dados.antigos.clear();
    if (operacao != nloCadastro_Alteracao)
        return;
    dados.ValoresAntigos = true;
    for (int i = 0; i < dados.PegarParamCount(); ++i)
        dados.antigos.push_back(dados.PegarParamValor(i));
    dados.ValoresAntigos = false;
}

void TnLogDBGerente::Terminar(TnLogDBDados &dados, int64_t resultado, const QString &texto)
{
    if (!dados.PodeGravar())
        return;
    const QScopedValueRollback semContar(LinhasGravadas()); // its own rows are none of the work
    const int64_t log = PegarProximaSequence("GEN_IDLOG");  // the main database numbers the rows, wherever they are
    QStringList linhas;
    if (!texto.isEmpty())
        linhas << texto;
    std::vector<TnParam> parametros;
    for (int i = 0; i < dados.PegarParamCount(); ++i) {
        if (!dados.PodeGravarParam(i))
            continue;
        const QString nome = dados.PegarParamNome(i), valor = dados.PegarParamValor(i);
        const QString antes = size_t(i) < dados.antigos.size() ? dados.antigos[size_t(i)] : valor;
        linhas << (antes == valor ? QString("%1: %2").arg(nome, valor) : QString("%1: %2 » %3").arg(nome, antes, valor));
        parametros.push_back({i, nome.left(TamanhoNome), valor.left(TamanhoValor)});
    }
    const int64_t descricao = linhas.isEmpty() ? 0 : PegarProximaSequence("GEN_CODIGOLOGDESCR");
    if (descricao)
        InsertRegistro("LOGDESCR", "CODIGOLOGDESCR, DESCRICAO", {descricao, linhas.join(u'\n')}, ConexaoLog());
    InsertRegistro(
        "LOGGERAL",
        "IDLOG, DATAHORAINICIO, DATAHORAFIM, RESULTADO, CODIGOMODULO, CODIGOLOGOPERACAO, CODIGOUSUARIO, CODIGOLOGDESCR, CODIGOLOGOBJETO, CODIGOLOGESTACAO",
        {log, dados.inicio, Now(), resultado, PegarModuloAtual() + 1, dados.Operacao, nDMConexao.CodigoUsuario,
         descricao ? Variant(descricao) : Variant(), Objeto(dados), Estacao()},
        ConexaoLog());
    constexpr size_t Juntos = 50; // one statement names no more tables than 255
    for (size_t de = 0; de < parametros.size(); de += Juntos)
        GravarParams(log, std::span(parametros).subspan(de, std::min(Juntos, parametros.size() - de)));
}

/// Few statements for all of them, since this follows every row that is stored. Most values have been there before.
void TnLogDBGerente::GravarParams(int64_t log, std::span<const TnParam> parametros)
{
    // The database doesn't tell texts apart by blanks at their end.
    const auto par = [](QString nome, QString valor) {
        while (valor.endsWith(u' '))
            valor.chop(1);
        return std::pair(std::move(nome), std::move(valor));
    };
    const auto repetir = [](const QString &trecho, size_t vezes, const QString &ligacao) {
        return QStringList(qsizetype(vezes), trecho).join(ligacao);
    };
    std::map<std::pair<QString, QString>, int64_t> codigos;
    VariantList valores;
    for (const TnParam &p : parametros) {
        codigos.try_emplace(par(p.Nome, p.Valor));
        valores.insert(valores.end(), {p.Nome, p.Valor});
    }
    TnSQLPreparado existentes =
        ConexaoLog().Preparar("select NOMEPARAM, VALORPARAM, min(CODIGOPARAM) from LOGPARAMVALOR where "
                              + repetir("NOMEPARAM = ? and VALORPARAM = ?", parametros.size(), " or ") + " group by NOMEPARAM, VALORPARAM");
    for (existentes.Params(valores).Abrir(); existentes.Buscar();)
        codigos[par(existentes.Valor(0).AsString(), existentes.Valor(1).AsString())] = existentes.Valor(2).AsInteger();
    existentes.Fechar();

    valores.clear();
    for (auto &[texto, codigo] : codigos)
        if (codigo == 0) {
            codigo = PegarProximaSequence("GEN_CODIGOPARAM");
            valores.insert(valores.end(), {codigo, texto.first, texto.second});
        }
    if (!valores.empty())
        ExecutarSQLDireto(
            "insert into LOGPARAMVALOR (CODIGOPARAM, NOMEPARAM, VALORPARAM) "
                + repetir("select cast(? as integer), cast(? as varchar(40)), cast(? as varchar(100)) " + GetFromTabelaSistema(),
                          valores.size() / 3, " union all "),
            valores, ConexaoLog());
    valores.clear();
    for (const TnParam &p : parametros)
        valores.insert(valores.end(), {log, codigos[par(p.Nome, p.Valor)], p.Posicao});
    ExecutarSQLDireto("insert into LOGPARAM (IDLOG, CODIGOPARAM, POS) "
                          + repetir("select cast(? as integer), cast(? as integer), cast(? as integer) " + GetFromTabelaSistema(),
                                    parametros.size(), " union all "),
                      valores, ConexaoLog());
}

int64_t TnLogDBGerente::Objeto(const TnLogDBDados &dados)
{
    const Variant existente = PegarValorCampo("LOGOBJETO", "CODIGOLOGOBJETO", "NOMEOBJETO = :NOME", {dados.PegarNome()}, ConexaoLog());
    if (!existente.IsNull())
        return existente.AsInteger();
    const int64_t codigo = PegarProximaSequence("GEN_CODIGOLOGOBJETO");
    InsertRegistro("LOGOBJETO", "CODIGOLOGOBJETO, NOMEOBJETO, LEGENDA, TIPOOBJETO",
                   {codigo, dados.PegarNome().left(50), dados.PegarLegenda().left(100), dados.PegarTipo()}, ConexaoLog());
    return codigo;
}

int64_t TnLogDBGerente::Estacao()
{
    const QString nome = QSysInfo::machineHostName().left(100), usuario = UsuarioDoSistema();
    const Variant existente = PegarValorCampo("LOGESTACAO", "CODIGOLOGESTACAO", "NOMELOGESTACAO = :NOME and NOMEUSUARIO = :USUARIO",
                                              {nome, usuario}, ConexaoLog());
    if (!existente.IsNull())
        return existente.AsInteger();
    const int64_t codigo = PegarProximaSequence("GEN_CODIGOLOGESTACAO");
    InsertRegistro("LOGESTACAO", "CODIGOLOGESTACAO, NOMELOGESTACAO, GRUPOLOGESTACAO, IPLOGESTACAO, NOMEUSUARIO",
                   {codigo, nome, QSysInfo::prettyProductName().left(100), Endereco(), usuario}, ConexaoLog());
    return codigo;
}

TnLogDBGerente *LogarDB()
{
    static TnLogDBGerente gerente;
    static const bool ligado = nConfig.Ligado("LogDB", true);
    return ligado ? &gerente : nullptr;
}

void LogDB(TnLogDBDados &dados, bool inicio, int64_t resultado, const QString &texto, TnLogOperacao operacao)
{
    TnLogDBGerente *gerente = LogarDB();
    if (!gerente)
        return;
    if (inicio)
        gerente->Comecar(dados, operacao);
    else
        gerente->Terminar(dados, resultado, texto);
}

void LogarRegistro(const TnLogObjeto &objeto, const QString &chave, const TnDelta &linha)
{
    TnLogRegistro dados(objeto, chave, linha);
    const TnLogOperacao operacao = linha.Kind == ukInsert ? nloCadastro_Inclusao
        : linha.Kind == ukDelete                          ? nloCadastro_Exclusao
                                                          : nloCadastro_Alteracao;
    LogDB(dados, true, 0, {}, operacao);
    LogDB(dados, false, 1, {}, operacao);
}

void LogarRecusa(const TnLogObjeto &objeto, const QString &motivo)
{
    TnLogDoObjeto dados(objeto);
    LogDB(dados, true, 0, {}, nloCadastro_Alteracao);
    LogDB(dados, false, 0, motivo, nloCadastro_Alteracao);
}

namespace {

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

TnLogCorrida::~TnLogCorrida() { corrida = fora; }
TnLogCorrida *TnLogCorrida::Atual() { return corrida; }

void TnLogCorrida::Anotar()
{
    parametros.clear();
    for (int i = 0; registra && i < dados.FieldCount(); ++i)
        if (const TField &campo = dados.Fields(i); EhRegistravel(campo) && !campo.AsString().isEmpty())
            parametros.emplace_back(campo.FieldName, campo.AsString());
}

void TnLogCorrida::Terminar(const QString &texto)
{
    for (const TnLogCorrida *outra = fora; outra; outra = outra->fora)
        if (outra->registra)
            return; // it is part of that one
    if (const int64_t linhas = LinhasGravadas() - antes; registra && linhas > 0)
        LogarProcesso(objeto, parametros, linhas, texto);
    Esquecer();
}

void TnLogCorrida::Esquecer() { antes = LinhasGravadas(); }

namespace {

/// The numbers of a parameter's value: there may be several, since stations enter them side by side.
QString ComValor(const QString &nome, const Variant &valor)
{
    return QString("select V.CODIGOPARAM from LOGPARAMVALOR V where V.NOMEPARAM = %1 and V.VALORPARAM = %2")
        .arg(ValorParaSQL(nome), ValorParaSQL(valor.AsString()));
}

/// The condition on LOGPARAM that leaves the entries about a row.
QString DaLinha(const QStringList &chave, const VariantList &valores)
{
    QString condicao = "0 = 0";
    for (qsizetype i = 0; i < chave.size(); ++i)
        condicao += QString(" and exists (select 1 from LOGPARAM O where O.IDLOG = LOGPARAM.IDLOG and O.CODIGOPARAM in (%1))")
                        .arg(ComValor(chave[i], valores[size_t(i)]));
    return condicao;
}

int64_t GarantirValor(const QString &nome, const QString &valor, TnDMConexao &conexao)
{
    const Variant existente =
        PegarValorCampo("LOGPARAMVALOR", "min(CODIGOPARAM)", QString("CODIGOPARAM in (%1)").arg(ComValor(nome, valor)), {}, conexao);
    if (!existente.IsNull())
        return existente.AsInteger();
    const int64_t codigo = PegarProximaSequence("GEN_CODIGOPARAM");
    InsertRegistro("LOGPARAMVALOR", "CODIGOPARAM, NOMEPARAM, VALORPARAM", {codigo, nome, valor}, conexao);
    return codigo;
}

}

void SeguirChavesNoLog(const QString &chave, const TnTrocasDeChave &trocas, TnDMConexao &banco)
{
    if (!LogarDB())
        return;
    // Where another database says that it keeps its log, there may be the one of this program.
    TnDMConexao &log = &banco == &nDMConexao ? LogarDB()->ConexaoLog() : banco;
    const QStringList colunas = chave.split(u';');
    std::map<QString, QStringList> ditos; // the numbers of what the entries say of the last column
    const auto linhas = ExecutarSQL("select VALORPARAM, CODIGOPARAM from LOGPARAMVALOR where NOMEPARAM = :NOME", {colunas.last()}, log);
    linhas->ForEach([&] { ditos[linhas->Fields(0).AsString()] << linhas->Fields(1).AsString(); });

    // Codes may change places. Everything goes to a new value first, and that one gets its text when nobody looks for the old ones.
    std::vector<std::pair<int64_t, QString>> textos;
    for (auto [origem, destino] : trocas) {
        const auto dito = ditos.find(origem.back().AsString());
        if (dito == ditos.end())
            continue;
        if (colunas.size() == 1) { // entries share their values: one row stands for all of them
            for (const QString &codigo : dito->second)
                textos.emplace_back(codigo.toLongLong(), destino[0].AsString());
            continue;
        }
        for (qsizetype i = 0; i < colunas.size(); ++i) {
            Variant &valor = origem[size_t(i)];
            if (valor == destino[size_t(i)])
                continue;
            const int64_t novo = PegarProximaSequence("GEN_CODIGOPARAM", banco);
            const QString provisorio = QString("?%1").arg(novo);
            InsertRegistro("LOGPARAMVALOR", "CODIGOPARAM, NOMEPARAM, VALORPARAM", {novo, colunas[i], provisorio}, log);
            ExecutarSQLDireto(QString("update LOGPARAM set CODIGOPARAM = %1 where CODIGOPARAM in (%2) and %3")
                                  .arg(novo)
                                  .arg(ComValor(colunas[i], valor), DaLinha(colunas, origem)),
                              {}, log);
            valor = provisorio;
            textos.emplace_back(novo, destino[size_t(i)].AsString());
        }
    }
    for (const auto &[codigo, texto] : textos)
        UpDateValorCampo("LOGPARAMVALOR", "VALORPARAM", texto, "CODIGOPARAM = :CODIGO", {codigo}, log);
}

void ApagarDoLog(const QString &coluna, const QString &chave, const VariantList &valores)
{
    if (!LogarDB())
        return;
    constexpr const char *Apagado = "(apagado)";
    TnDMConexao &conexao = LogarDB()->ConexaoLog();
    const auto achados = ExecutarSQL(QString("select LOGPARAM.IDLOG, LOGPARAM.CODIGOPARAM, G.CODIGOLOGDESCR, D.DESCRICAO from LOGPARAM "
                                             "join LOGPARAMVALOR C on C.CODIGOPARAM = LOGPARAM.CODIGOPARAM and C.NOMEPARAM = %1 "
                                             "join LOGGERAL G on G.IDLOG = LOGPARAM.IDLOG "
                                             "left join LOGDESCR D on D.CODIGOLOGDESCR = G.CODIGOLOGDESCR where %2")
                                         .arg(ValorParaSQL(coluna), DaLinha(chave.split(u';'), valores)),
                                     {}, conexao);
    if (achados->IsEmpty())
        return;
    // A value may have several lines; the next one begins with the name of its column.
    const QRegularExpression linha(QString("^%1: .*?(?=\\n\\w+: |\\z)").arg(QRegularExpression::escape(coluna)),
                                   QRegularExpression::MultilineOption | QRegularExpression::DotMatchesEverythingOption);
    const int64_t apagado = GarantirValor(coluna, Apagado, conexao);
    achados->ForEach([&] {
        const VariantList parametro{(*achados)["IDLOG"].AsVariant(), (*achados)["CODIGOPARAM"].AsVariant()};
        ExecutarSQLDireto(QString("update LOGPARAM set CODIGOPARAM = %1 where IDLOG = :LOG and CODIGOPARAM = :PARAM").arg(apagado),
                          parametro, conexao);
        UpDateValorCampo("LOGDESCR", "DESCRICAO", (*achados)["DESCRICAO"].AsString().replace(linha, coluna + ": " + Apagado),
                         "CODIGOLOGDESCR = :DESCR", {(*achados)["CODIGOLOGDESCR"].AsVariant()}, conexao);
        ExecutarSQLDireto("delete from LOGPARAMVALOR V where V.CODIGOPARAM = :PARAM and not exists (select 1 from LOGPARAM P where "
                          "P.CODIGOPARAM = V.CODIGOPARAM)",
                          {parametro[1]}, conexao);
    });
}

QString FiltroLogRegistro(const QString &objeto, const QString &chave, const VariantList &valores)
{
    QString filtro =
        QString("t_t.CODIGOLOGOBJETO in (select O.CODIGOLOGOBJETO from LOGOBJETO O where O.NOMEOBJETO = %1)").arg(ValorParaSQL(objeto));
    const QStringList nomes = chave.split(u';', Qt::SkipEmptyParts);
    for (size_t i = 0; i < valores.size(); ++i)
        filtro += QString(" and exists (select 1 from LOGPARAM P join LOGPARAMVALOR V on V.CODIGOPARAM = P.CODIGOPARAM "
                          "where P.IDLOG = t_t.IDLOG and V.NOMEPARAM = %1 and V.VALORPARAM = %2)")
                      .arg(ValorParaSQL(nomes[qsizetype(i)].trimmed()), ValorParaSQL(valores[i].AsString()));
    if (valores.empty())
        return filtro;
    // A code may have belonged to a row that was deleted: this one's story begins with its own insert.
    const Variant incluido =
        PegarValorCampo("LOGGERAL t_t", "max(t_t.IDLOG)", QString("t_t.CODIGOLOGOPERACAO = %1 and ").arg(nloCadastro_Inclusao) + filtro, {},
                        TnLogDBGerente().ConexaoLog());
    return filtro + " and t_t.IDLOG >= " + ValorParaSQL(incluido.AsInteger());
}
