#include "nProjeto.h"
#include "nBancoNovo.h"
#include "nCripto.h"
#include "nDMConexao.h"
#include "nDialogos.h"
#include "nDialogosQt.h"
#include "nDirDados.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include "nFrmLogin.h"
#include "nPrograma.h"
#include "nProgresso.h"
#include <QKeyEvent>
#include <QLibraryInfo>
#include <QLocale>
#include <QLockFile>
#include <QTranslator>

namespace {

const QString Secao = "Banco", ChaveBanco = "Banco", ChaveSenha = "Senha";

TnConfigBanco LerConfig()
{
    TnINI ini = CriarINIProduto();
    const auto ler = [&](const char *chave, const QString &padrao = {}) { return ini.Ler(Secao, QString(chave), padrao); };
    TnConfigBanco config;
    config.Tipo = TTipoCon(ler("Tipo").toInt());
    config.Servidor = ler("Servidor");
    config.Porta = ler("Porta").toInt();
    config.Banco = ini.Ler(Secao, ChaveBanco);
    config.Usuario = ler("Usuario", config.Usuario);
    config.Driver = ler("Driver");
    config.LimiteEspera = ler("LimiteEspera", QString::number(config.LimiteEspera)).toInt();
    config.Senha = DeCripto(ini.Ler(Secao, ChaveSenha));
    return config;
}

std::shared_ptr<TnBanco> Criar(const TnConfigBanco &config)
{
    const auto progresso = CriarProgresso();
    progresso->ConfigurarProgressoTotal(0, 1, "Criando o banco de dados...");
    return CriarBancoDoSistema(config, [&](int feitos, int total) {
        progresso->Total = total;
        progresso->IncProgressoTotal(feitos - progresso->Posicao);
    });
}

/// A mistyped name must not begin an empty database in silence.
std::shared_ptr<TnBanco> AbrirOuOferecer(const TnConfigBanco &config)
{
    try {
        return AbrirBancoDoSistema(config);
    } catch (const EDatabaseError &erro) {
        const bool falta = !config.Servidor.isEmpty() && (BancoNaoExiste(erro) || dynamic_cast<const EBancoIncompleto *>(&erro));
        if (!falta
            || nMessageDlg(erro.Message() + "\n\nCriar um banco de dados novo com este nome no servidor?", mtConfirmation, {"Criar", "Não"},
                           1)
                != 0)
            throw;
    }
    return Criar(config);
}

std::shared_ptr<TnBanco> CriarOuAbrir(const TnConfigBanco &config)
{
    // A second start that comes while the first one still creates the database waits for it.
    QLockFile trava(config.Banco + ".lock");
    trava.lock();
    if (QFile::exists(config.Banco))
        return AbrirBancoDoSistema(config);
    return Criar(config);
}

bool Conectar()
{
    for (;;) {
        try {
            ConectarBancoDoPrograma();
            return true;
        } catch (const std::exception &erro) {
            const QString onde = QString("\n\nO local do banco de dados está na seção [%1] do arquivo \"%2%3.ini\".")
                                     .arg(Secao, PegarDirInis(), Programa().Nome);
            if (nMessageDlg(MensagemDe(erro) + onde, mtError, {"Tentar novamente", "Fechar"}, 1) != 0)
                return false;
        }
    }
}

}

void ConectarBancoDoPrograma()
{
    TnConfigBanco config = LerConfig();
    const QString pasta = PegarDirDados(); // only its owner gets in, also where an older version has made it
    if (!config.Banco.isEmpty()) {
        nDMConexao.Conectar(config, AbrirOuOferecer(config));
    } else {
        config.Banco = pasta + Programa().Nome + ".fdb";
        nDMConexao.Conectar(config, CriarOuAbrir(config));
        // From now on a missing file is a mistake to be told, not a reason to begin anew.
        CriarINIProduto().Gravar(Secao, ChaveBanco, config.Banco);
    }
    ConferirChaveDosSegredos(nDMConexao);
    // Typed in clear by whoever set it up; only now is the key known to be the right one.
    if (!config.Senha.isEmpty() && CriarINIProduto().Ler(Secao, ChaveSenha) == config.Senha)
        CriarINIProduto().Gravar(Secao, ChaveSenha, Cripto(config.Senha));
}

// The browser, which is loaded later, draws into the windows of the program: that has to be said before the first one.
TnAplicacao::TnAplicacao(int &argc, char **argv) : QApplication((setAttribute(Qt::AA_ShareOpenGLContexts), argc), argv)
{
    QLocale::setDefault(QLocale(QLocale::Portuguese, QLocale::Brazil));
    auto *textos = new QTranslator(this);
    if (textos->load(QLocale(), "qtbase", "_", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        installTranslator(textos);
    Estilo::Aplicar(*this);
    InstalarDialogos();
}

/// Alt with a letter that leads nowhere: Qt would write the letter over what the field holds.
static bool LetraComAlt(const QObject &receptor, const QEvent &evento)
{
    if (evento.type() != QEvent::KeyPress)
        return false;
    const auto &tecla = static_cast<const QKeyEvent &>(evento);
    return tecla.modifiers() == Qt::AltModifier && !tecla.text().isEmpty() && tecla.text()[0].isPrint() && receptor.isWidgetType()
        && static_cast<const QWidget &>(receptor).testAttribute(Qt::WA_InputMethodEnabled);
}

bool TnAplicacao::notify(QObject *receptor, QEvent *evento)
{
    if (teclado.Tomar(*receptor, *evento) || LetraComAlt(*receptor, *evento))
        return true;
    const bool pintura = evento->type() == QEvent::Paint;
    try {
        // An open list or calendar has the keys to itself: Esc closes it, and gives up nothing in the form behind it.
        const bool aberto = evento->type() == QEvent::ShortcutOverride && activePopupWidget();
        const bool tratado = QApplication::notify(receptor, evento);
        if (aberto && !(static_cast<QKeyEvent *>(evento)->modifiers() & (Qt::ControlModifier | Qt::AltModifier)))
            evento->accept();
        return tratado;
    } catch (const std::exception &erro) {
        const QString mensagem = MensagemDe(erro);
        if (pintura && std::exchange(ultimaPintura, mensagem) == mensagem)
            return false;
        // Shown when the event is over: a dialog in the middle of it would come before its end.
        QMetaObject::invokeMethod(
            this,
            [erro = std::current_exception()] {
                try {
                    std::rethrow_exception(erro);
                } catch (const std::exception &lancado) {
                    nShowException(lancado);
                }
            },
            Qt::QueuedConnection);
    }
    return false;
}

int ExecutarProjeto(int argc, char **argv, const QString &titulo, const std::function<std::unique_ptr<TnFrmSplashMirvane>()> &splash,
                    const std::function<std::unique_ptr<TnFrmMenuMirvane>()> &menu)
{
    TnAplicacao programa(argc, argv);
    programa.setApplicationName(titulo);
    programa.setQuitOnLastWindowClosed(false); // until the menu is there, windows come and go
    int resultado = 1;
    try {
        if (Conectar() && TnFrmLogin().exec() == QDialog::Accepted) {
            const auto abertura = splash();
            abertura->show();
            abertura->MostrarTexto("Abrindo os módulos...");
            const auto janela = menu();
            janela->FormCreate();
            janela->showMaximized();
            abertura->close();
            programa.setQuitOnLastWindowClosed(true);
            resultado = programa.exec();
        }
    } catch (const std::exception &erro) {
        nShowException(erro);
    }
    DestruirTodosDM();
    const QStringList pacotes = PacotesAbertos();
    for (auto nome = pacotes.crbegin(); nome != pacotes.crend(); ++nome)
        FecharPacote(*nome);
    nDMConexao.Desconectar();
    return resultado;
}
