#include "nVKDSFuncoes_U.h"
#include "nCripto.h"
#include "nDMPersonalizacao.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include "nUtilitarios.h"
#include <QDir>

namespace nVKDSFuncoes_U {
namespace {

const QString Secao = "Suporte";
/// The codes below it are those of the support's own people.
constexpr int64_t PrimeiroUsuarioDeCliente = 10000;

TnDMConexao &Compartilhada()
{
    static TnUtilitario<TnDMConexao> conexao;
    return CriarUtilitarios(conexao);
}

QDir PastaDeArquivos()
{
    const QString pasta = PegarConfigSuporte("PastaArquivos");
    if (pasta.isEmpty())
        throw Exception("A troca de arquivos com o suporte não está configurada: informe PastaArquivos na seção [Suporte].");
    if (!QDir(pasta).exists())
        throw Exception(QString("A pasta de arquivos do suporte, \"%1\", não foi encontrada.").arg(pasta));
    return pasta;
}

/// From one attendance along its transfers; "de" and "para" are the two columns of a transfer.
std::vector<int64_t> Seguir(int64_t numero, const QString &de, const QString &para, TnDMConexao &conexao)
{
    std::vector<int64_t> cadeia{numero};
    while (true) {
        const Variant proximo = PegarValorCampo("ATENDIMENTO", para, de + " = :NUMERO", {cadeia.back()}, conexao);
        if (proximo.IsNull() || std::ranges::count(cadeia, proximo.AsInteger()))
            return cadeia;
        cadeia.push_back(proximo.AsInteger());
    }
}

}

// ---- settings

QString PegarConfigSuporte(const QString &chave, const QString &padrao) { return CriarINIProduto().Ler(Secao, chave, padrao); }

TnConfigBanco PegarConfigCentral()
{
    TnConfigBanco config;
    config.Servidor = PegarConfigSuporte("Servidor");
    config.Porta = PegarConfigSuporte("Porta").toInt();
    config.Banco = PegarConfigSuporte("Banco");
    config.Usuario = PegarConfigSuporte("Usuario", config.Usuario);
    const QString senha = PegarConfigSuporte("Senha");
    config.Senha = DeCripto(senha);
    if (!senha.isEmpty() && senha == config.Senha) // typed in clear by whoever set it up
        CriarINIProduto().Gravar(Secao, "Senha", Cripto(senha));
    config.LimiteEspera = 30;
    return config;
}

bool NaCentral() { return PegarModuloAtual() == npmnCat || (PegarModuloAtual() != npmnVKD && !PegarConfigSuporte("Banco").isEmpty()); }

void ExigirCentral()
{
    if (PegarConfigSuporte("Banco").isEmpty())
        throw Exception("A central de suporte não está configurada: informe Servidor e Banco na seção [Suporte] das configurações.");
    if (!nDMPersonalizacao.GetPersoCodigo() || !nDMPersonalizacao.GetPersoCodigoRevenda())
        throw Exception("A central de suporte não está configurada: informe Codigo e CodigoRevenda na seção [Personalizacao] das "
                        "configurações.");
}

int PegarVKDINTERVALOCHAT()
{
    const int intervalo = PegarConfigSuporte("IntervaloChat").toInt();
    return intervalo > 0 ? std::min(intervalo, 3'600'000) : 3000;
}

// ---- connections

Exception ProblemaNaConexao(const std::exception &causa)
{
    return Exception("Problema na conexão com sua rede/internet, verifique e tente conectar novamente."
                     + (MarcaDeDetalhes + MensagemDe(causa)));
}

std::shared_ptr<TnBanco> nSQLConnectionNewNova(const TnConfigBanco &config)
try {
    return AbrirBanco(config);
} catch (const EDatabaseError &erro) {
    throw ProblemaNaConexao(erro);
}

TnDMConexao &nSQLConnectionNew()
{
    TnDMConexao &conexao = Compartilhada();
    if (!conexao.InTransaction() && (!conexao.Conectada() || conexao.Perdida()))
        nSQLConnectionNewReconectar();
    return conexao;
}

void nSQLConnectionNewReconectar()
{
    ExigirCentral();
    Compartilhada().Desconectar();
    const TnConfigBanco config = PegarConfigCentral();
    Compartilhada().Conectar(config, nSQLConnectionNewNova(config));
}

void nSQLConnectionNewClose()
{
    if (!Compartilhada().InTransaction())
        Compartilhada().Desconectar();
}

TnTransacao StartTransaction(TnDMConexao &conexao)
try {
    return TnTransacao(conexao);
} catch (const EDatabaseError &erro) {
    throw ProblemaNaConexao(erro);
}

// ---- what the office keeps in step with the central

int64_t PegarCodigoUsuarioCliente(const QString &nome)
{
    TnDMConexao &central = nSQLConnectionNew();
    const Variant cliente = nDMPersonalizacao.GetPersoCodigo(), login = nome.toUpper();
    const Variant codigo =
        PegarValorCampo("USUARIO", "CODIGOUSUARIO", "CODIGOCLIENTE = :CLIENTE and NOMEUSUARIO = :NOME", {cliente, login}, central);
    if (!codigo.IsNull())
        return codigo.AsInteger();
    const Variant completo = PegarValorCampo("USUARIO", "NOMEUSUARIOCOMPL", "NOMEUSUARIO = :NOME", {login});
    int64_t novo = 0;
    const auto incluir = [&](int64_t proximo) {
        novo = std::max(proximo, PrimeiroUsuarioDeCliente);
        InsertRegistro("USUARIO", "CODIGOUSUARIO, CODIGOCLIENTE, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO",
                       {novo, cliente, login, completo.IsNull() ? login : completo, ""}, central);
    };
    IncluirComProximoCodigo("USUARIO", "CODIGOUSUARIO", {}, {}, incluir, central);
    return novo;
}

void SincroSERVICOMODULO()
{
    const QString colunas =
        "CODIGOSERVICOMODULO, TIPOSERVICOMODULO, CLASSIFSERVICOMODULO, DESCRSERVICOMODULO, CODIGOSERVICOMODULOPAI, BAIXADO";
    const auto ler = [&](TnDMConexao &conexao) {
        std::map<int64_t, VariantList> servicos;
        for (const auto lidos = ExecutarSQL("select " + colunas + " from SERVICOMODULO", {}, conexao); !lidos->Eof(); lidos->Next())
            for (int i = 0; i < lidos->FieldCount(); ++i)
                servicos[lidos->Fields(0).AsInteger()].push_back(lidos->Fields(i).AsVariant());
        return servicos;
    };
    auto devidos = ler(nSQLConnectionNew()), daqui = ler(nDMConexao);
    for (const auto &[codigo, valores] : daqui)
        if (!devidos.contains(codigo)) // the central no longer offers it
            (devidos[codigo] = valores).back() = "1";

    // Only what differs is written: stations open their chats at the same time.
    TnTransacao transacao;
    for (const auto &[codigo, valores] : devidos)
        if (daqui[codigo] != valores)
            ExecutarSQLDireto("update or insert into SERVICOMODULO (" + colunas + ") values (?, ?, ?, ?, ?, ?)", valores);
    transacao.Commit();
}

// ---- files: each lies in a subfolder named after its number

int64_t EnviarArquivoRemoto(const QString &arquivo)
{
    const QDir pasta = PastaDeArquivos();
    const QByteArray conteudo = LerBytesDoArquivo(arquivo);
    int64_t numero = 1;
    for (const QString &nome : pasta.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        numero = std::max<int64_t>(numero, int64_t(nome.toInt()) + 1);
    for (; !pasta.mkdir(QString::number(numero)); ++numero)
        if (!pasta.exists(QString::number(numero))) // else another station was first
            throw Exception(QString("Não foi possível gravar na pasta \"%1\".").arg(pasta.path()));
    GravarBytesNoArquivo(conteudo, pasta.filePath(QString("%1/%2").arg(numero).arg(QFileInfo(arquivo).fileName())));
    return numero;
}

QString ReceberArquivoRemoto(int64_t numero)
{
    const QDir pasta(PastaDeArquivos().filePath(QString::number(numero)));
    const QString nome = pasta.entryList(QDir::Files | QDir::Hidden | QDir::NoSymLinks).value(0);
    if (nome.isEmpty())
        throw Exception(QString("O arquivo %1 não foi encontrado na central de suporte.").arg(numero));
    const QString copia = PegarDirTemp() + QString("suporte/%1/").arg(numero) + NomeArquivoSeguro(nome);
    GravarBytesNoArquivo(LerBytesDoArquivo(pasta.filePath(nome)), copia);
    return copia;
}

// ---- attendances

QString PegarAvalAtendimento(int nivel) { return QString("BMSER").mid(nivel, 1); }

std::vector<int64_t> PegarAtendimentoLigados(int64_t numero, TnDMConexao &conexao)
{
    const int64_t primeiro = Seguir(numero, "NUMEROATENDIMENTOTRANSF", "NUMEROATENDIMENTO", conexao).back();
    return Seguir(primeiro, "NUMEROATENDIMENTO", "NUMEROATENDIMENTOTRANSF", conexao);
}

int64_t PegarAtendimentoFinal(int64_t numero, TnDMConexao &conexao)
{
    return Seguir(numero, "NUMEROATENDIMENTO", "NUMEROATENDIMENTOTRANSF", conexao).back();
}

}
