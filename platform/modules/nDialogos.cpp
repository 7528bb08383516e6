#include "nDialogos.h"
#include "nDMClientDataSet.h"
#include "nDMConexao.h"
#include "nDMPowerParam.h"
#include "nExcecoes.h"
#include "nMensagens.h"
#include "nMestre.h"
#include "nTransacao.h"
#include <QDebug>
#include <QUrl>

namespace {

TnInterlocutor &Ninguem()
{
    static TnInterlocutor ninguem;
    return ninguem;
}
TnInterlocutor *atual = nullptr;

void OferecerConexao(QString motivo)
{
    const QString conselho = QString("\n\nO que foi digitado continua na tela. Conecte novamente")
        + (motivo.contains("Confira se já foi gravado") ? "." : " e repita a operação.");
    while (nMessageDlg(motivo + conselho, mtError, {"Agora não", "Conectar novamente"}, 1) == 1) {
        try {
            nDMConexao.Reconectar();
            // Results that were still being fetched ended with the old connection.
            ParaCadaDM([](TnDM &modulo) {
                if (auto *registros = dynamic_cast<TnDMClientDataSet *>(&modulo); registros && !EmEdicao(*registros))
                    registros->Refresh();
            });
            return;
        } catch (const std::exception &erro) {
            motivo = MensagemDe(erro);
        }
    }
}

void OferecerLink(const EnLink &erro, const TnClasse &classe)
{
    const QString abrir = QString("Abrir %1").arg(classe.Declaracao.Caption);
    if (nMessageDlg(erro.Message(), mtError, {"Fechar", abrir}, 1) != 1)
        return;
    try {
        AbrirLink({erro.ClassLink, dynamic_cast<const EnLinkDP *>(&erro) != nullptr, {}, erro.Filtrar, erro.Sugerir});
    } catch (const std::exception &outro) {
        nShowException(outro);
    }
}

}

TnInterlocutor::~TnInterlocutor() = default;

int TnInterlocutor::MessageDlg(const QString &texto, TnTipoDialogo, const QStringList &, int)
{
    qInfo().noquote() << texto;
    return 0;
}
bool TnInterlocutor::InputQuery(const QString &, const QString &, QString &) { return false; }
int TnInterlocutor::InputQueryListBox(const QString &, const QStringList &, int) { return -1; }
QString TnInterlocutor::SelecionarArquivo(const QString &, const QString &, bool, const QString &) { return {}; }
QStringList TnInterlocutor::SelecionarArquivoMultiplo(const QString &, const QString &) { return {}; }
QString TnInterlocutor::SelecionarDiretorio(const QString &, const QString &) { return {}; }
void TnInterlocutor::AbrirPagina(const QUrl &endereco) { qInfo().noquote() << endereco.toString(); }
void TnInterlocutor::AbrirArquivo(const QString &arquivo) { qInfo().noquote() << arquivo; }
bool TnInterlocutor::ShowModal(TnDM &) { return false; }
bool TnInterlocutor::SolicitarParametros(TnpqPowerParam &, const QString &) { return false; }
void TnInterlocutor::ChamarAtencao() {}
bool TnInterlocutor::Escolher(TnDMClientDataSet &) { return false; }

TnInterlocutor *SetInterlocutor(TnInterlocutor *novo) { return std::exchange(atual, novo); }
TnInterlocutor &Interlocutor()
{
    TnTransacoesJuntas::Soltar();
    return atual ? *atual : Ninguem();
}

int nMessageDlg(const QString &texto, TnTipoDialogo tipo, const QStringList &botoes, int padrao)
{
    return Interlocutor().MessageDlg(texto, tipo, botoes, padrao);
}
void nShowMessage(const QString &texto) { nMessageDlg(texto); }

namespace {

QString CadastroDaTabela(const QString &tabela)
{
    const QRegularExpression principal("from\\s+" + tabela + "\\s+t_t\\b", QRegularExpression::CaseInsensitiveOption);
    for (const auto &classe : nClassList())
        if (classe->Declaracao.TipoObjeto == 1 && classe->Declaracao.CommandText.contains(principal))
            return classe->Declaracao.Caption;
    static constexpr std::pair<const char *, const char *> SemCadastro[] = {{"ARQUIVOMORTO", "Arquivo Morto"},
                                                                            {"TITULOS", "Títulos"},
                                                                            {"FPRCAIXA", "Movimento de Caixa"},
                                                                            {"FPRACERTO", "Recebimentos e Pagamentos"},
                                                                            {"NOTASERVICO", "Notas de Serviço"},
                                                                            {"LCTOBEM", "Lançamentos de Bens"},
                                                                            {"DEBITO", "Débitos de Tributos"},
                                                                            {"CREDITO", "Pagamentos de Tributos"},
                                                                            {"RECIBO", "Recibos"},
                                                                            {"FPRCHEQUE", "Cheques"},
                                                                            {"LCTOFISENT", "Entradas"},
                                                                            {"LCTOFISSAI", "Saídas"},
                                                                            {"DUPLICATA", "Duplicatas"},
                                                                            {"SALDOCTB", "Saldos Contábeis"}};
    for (const auto &[inicio, nome] : SemCadastro)
        if (tabela.startsWith(inicio))
            return nome;
    return {};
}

/// The database's own words stand in brackets at the end of its refusals.
QString ParaQuemLe(const std::exception &erro)
{
    static const QRegularExpression daChave(R"(^(.*\.) \((\w+, tabela (\w+))\)$)", QRegularExpression::DotMatchesEverythingOption);
    static const QRegularExpression outra(R"(^(.*?\.) \((.*)\)$)", QRegularExpression::DotMatchesEverythingOption);
    const QString texto = MensagemDe(erro);
    if (const auto chave = daChave.match(texto); chave.hasMatch()) {
        const QString cadastro = texto.contains("é usado por outros") ? CadastroDaTabela(chave.captured(3)) : QString();
        return chave.captured(1) + (cadastro.isEmpty() ? QString() : QString(" Ele ainda é usado em \"%1\".").arg(cadastro))
            + MarcaDeDetalhes + chave.captured(2);
    }
    const auto partes = outra.match(texto);
    return dynamic_cast<const EDatabaseError *>(&erro) && partes.hasMatch() ? partes.captured(1) + MarcaDeDetalhes + partes.captured(2)
                                                                            : texto;
}

}

void nShowException(const std::exception &erro)
{
    if (dynamic_cast<const EAbort *>(&erro))
        return;
    const auto *link = dynamic_cast<const EnLink *>(&erro);
    if (const TnClasse *classe = link ? ProcurarClasse(link->ClassLink) : nullptr)
        OferecerLink(*link, *classe);
    else if (nDMConexao.Perdida())
        OferecerConexao(MensagemDe(erro));
    else
        nMessageDlg(ParaQuemLe(erro), mtError);
}

bool nInputQuery(const QString &titulo, const QString &pergunta, QString &resposta)
{
    return Interlocutor().InputQuery(titulo, pergunta, resposta);
}
int nInputQueryListBox(const QString &titulo, const QStringList &itens, int escolhido)
{
    return Interlocutor().InputQueryListBox(titulo, itens, escolhido);
}
QString SelecionarArquivo(const QString &titulo, const QString &filtro, bool gravar, const QString &sugestao)
{
    return Interlocutor().SelecionarArquivo(titulo, filtro, gravar, sugestao);
}
QStringList SelecionarArquivoMultiplo(const QString &titulo, const QString &filtro)
{
    return Interlocutor().SelecionarArquivoMultiplo(titulo, filtro);
}
QString SelecionarDiretorio(const QString &titulo, const QString &sugestao) { return Interlocutor().SelecionarDiretorio(titulo, sugestao); }

void AbrirPagina(const QString &endereco)
{
    const QUrl url(endereco, QUrl::StrictMode);
    if (!url.isValid() || url.host().isEmpty() || (url.scheme() != "https" && url.scheme() != "http"))
        throw Exception(QString("O endereço \"%1\" não pode ser aberto.").arg(endereco));
    Interlocutor().AbrirPagina(url);
}

void AbrirArquivo(const QString &arquivo) { Interlocutor().AbrirArquivo(arquivo); }
bool ShowModal(TnDM &modulo) { return Interlocutor().ShowModal(modulo); }
bool SolicitarParametros(TnpqPowerParam &params, const QString &titulo) { return Interlocutor().SolicitarParametros(params, titulo); }

TnRespostas::TnRespostas(std::initializer_list<QString> respostas) : Fila(respostas), anterior(SetInterlocutor(this)) {}
TnRespostas::~TnRespostas() { SetInterlocutor(anterior); }

bool TnRespostas::Proxima(const QString &pergunta, bool exige, QString &resposta)
{
    Perguntas << pergunta;
    if (!exige)
        return false;
    if (Fila.empty())
        throw Exception(QString("Ninguém respondeu: %1").arg(pergunta));
    resposta = Fila.front();
    Fila.pop_front();
    return true;
}

int TnRespostas::MessageDlg(const QString &texto, TnTipoDialogo, const QStringList &botoes, int padrao)
{
    QString resposta;
    if (!Proxima(texto, botoes.size() > 1, resposta))
        return 0;
    if (resposta == "Enter")
        return padrao;
    const auto botao = botoes.indexOf(resposta);
    if (botao < 0)
        throw Exception(QString("\"%1\" não tem o botão \"%2\".").arg(texto, resposta));
    return int(botao);
}

bool TnRespostas::InputQuery(const QString &, const QString &pergunta, QString &resposta) { return Proxima(pergunta, true, resposta); }

int TnRespostas::InputQueryListBox(const QString &titulo, const QStringList &itens, int)
{
    QString resposta;
    Proxima(titulo, true, resposta);
    return int(itens.indexOf(resposta));
}

QString TnRespostas::SelecionarArquivo(const QString &titulo, const QString &, bool, const QString &)
{
    QString resposta;
    Proxima(titulo, true, resposta);
    return resposta;
}

QString TnRespostas::SelecionarDiretorio(const QString &titulo, const QString &) { return SelecionarArquivo(titulo, {}, false, {}); }

QStringList TnRespostas::SelecionarArquivoMultiplo(const QString &titulo, const QString &filtro)
{
    return SelecionarArquivo(titulo, filtro, false, {}).split(u'\n', Qt::SkipEmptyParts);
}

void TnRespostas::AbrirPagina(const QUrl &endereco) { Perguntas << endereco.toString(QUrl::FullyEncoded); }

void TnRespostas::AbrirArquivo(const QString &arquivo) { Perguntas << arquivo; }

bool TnRespostas::ShowModal(TnDM &modulo)
{
    Perguntas << modulo.Caption();
    return true;
}

bool TnRespostas::SolicitarParametros(TnpqPowerParam &params, const QString &titulo)
{
    QString resposta;
    Proxima(titulo, true, resposta);
    if (resposta == "Cancelar")
        return false;
    for (const QString &linha : resposta.split(u'\n', Qt::SkipEmptyParts))
        params.Param(linha.section(u'=', 0, 0)) = linha.section(u'=', 1);
    params.ValidarDado();
    return true;
}

bool TnRespostas::Escolher(TnDMClientDataSet &consulta)
{
    QString resposta;
    Proxima(consulta.Caption(), true, resposta);
    TnClientDataSet &dados = consulta.nClientDataSet;
    consulta.Escolhidas.clear();
    for (const QString &texto : resposta.split(u'\n', Qt::SkipEmptyParts)) {
        bool achada = false;
        for (dados.First(); !dados.Eof() && !achada;) {
            for (int i = 0; i < dados.FieldCount(); ++i)
                achada = achada || dados.Fields(i).Text() == texto;
            if (!achada)
                dados.Next();
        }
        if (!achada)
            throw Exception(QString("%1 não tem a linha \"%2\".").arg(consulta.Caption(), texto));
        consulta.Escolhidas.push_back(dados.GetBookmark());
        if (consulta.Form() && consulta.Form()->OnCloseQuery)
            consulta.Form()->OnCloseQuery();
    }
    return !consulta.Escolhidas.empty();
}
