/*
 * Holds what the running program is, finds its folders and reads and writes its settings files. A
 * TnINI loads the lines once, applies changes to its own copy and notes them in a list; when it
 * goes, it reads the file again and replays the list over it. Service addresses and switches open
 * the product's file anew at each question, so an edited setting counts from the next call on.
 */
#include "nPrograma.h"
#include "nArquivoInteiro.h"
#include "nDirDados.h"
#include "nExcecoes.h"
#include <QDir>
#include <QLockFile>
#include <QStandardPaths>
#include <execinfo.h>

namespace {

QString Pasta(QStandardPaths::StandardLocation local, const char *nome)
{
    const QString pasta = QStandardPaths::writableLocation(local) + QString("/mirvane/") + QString(nome);
    const QFile::Permissions soDono = QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner;
    // mkpath also succeeds for a folder that exists, and the permissions are set again at each
    // call. If either fails, callers get an exception and no path.
    if (!QDir().mkpath(pasta) || !QFile::setPermissions(pasta, soDono))
        throw Exception(QString("A pasta \"%1\" não pode ser criada.").arg(pasta));
    return pasta;
}

/// Values stand in the file as people type them. Only one that would not survive that way is put in quotes.
QString LerValor(const QString &texto)
{
    if (texto.size() < 2 || !texto.startsWith(u'"') || !texto.endsWith(u'"'))
        return texto;
    QString valor;
    // A backslash moves i on to the character behind it, which then decides: n and r give line
    // breaks, others stand for themselves.
    for (qsizetype i = 1; i < texto.size() - 1; ++i)
        valor += texto[i] != u'\\' ? texto[i] : texto[++i] == u'n' ? QChar(u'\n') : texto[i] == u'r' ? QChar(u'\r') : texto[i];
    return valor;
}

QString EscreverValor(QString valor)
{
    // These are the values that plain lines would lose: blanks at the ends are trimmed, a line
    // break would split the entry, and a leading quote could be taken for quoting.
    if (valor == valor.trimmed() && !valor.contains(u'\n') && !valor.contains(u'\r') && !valor.startsWith(u'"'))
        return valor;
    // Backslashes are doubled first; later, those added for quotes and line breaks would be
    // doubled as well.
    valor.replace(u'\\', "\\\\").replace(u'"', "\\\"");
    return u'"' + valor.replace(u'\n', "\\n").replace(u'\r', "\\r") + u'"';
}

QStringList LerLinhas(const QString &nome)
{
    QFile arquivo(nome);
    if (!arquivo.open(QIODevice::ReadOnly))
        return {};
    QStringList linhas = QString::fromUtf8(arquivo.readAll()).split(u'\n');
    // Empty lines at the end go, so that a new section follows directly on the last text.
    while (!linhas.isEmpty() && linhas.last().trimmed().isEmpty())
        linhas.removeLast();
    return linhas;
}

struct TnLugar {
    qsizetype Linha = -1;    ///< of the key, -1 without one
    qsizetype FimSecao = -1; ///< behind the last line of the section, -1 without one
};

// Runs to the end of the file, so the last of several equal keys is the one found. Section and key
// ignore letter case.
TnLugar Achar(const QStringList &linhas, const QString &secao, const QString &chave)
{
    TnLugar lugar;
    bool dentro = false;
    for (qsizetype i = 0; i < linhas.size(); ++i) {
        const QString linha = linhas[i].trimmed();
        if (linha.startsWith(u'['))
            dentro = !linha.compare(u'[' + secao + u']', Qt::CaseInsensitive);
        if (!dentro)
            continue;
        // The header counts as well, so an empty section can take keys. Blank lines don't, so a
        // new key lands above the gap before the next section.
        if (!linha.isEmpty())
            lugar.FimSecao = i + 1;
        if (!linha.startsWith(u';') && !linha.startsWith(u'#') && linha.contains(u'=')
            && !linha.left(linha.indexOf(u'=')).trimmed().compare(chave, Qt::CaseInsensitive))
            lugar.Linha = i;
    }
    return lugar;
}

void Aplicar(QStringList &linhas, const QString &secao, const QString &chave, const std::optional<QString> &valor)
{
    const TnLugar lugar = Achar(linhas, secao, chave);
    // No value means that the key is to go; an empty text is a value and leaves "key=".
    if (!valor) {
        if (lugar.Linha >= 0)
            linhas.removeAt(lugar.Linha);
        return;
    }
    const QString linha = chave + u'=' + EscreverValor(*valor);
    if (lugar.Linha >= 0)
        linhas[lugar.Linha] = linha;
    else if (lugar.FimSecao >= 0)
        linhas.insert(lugar.FimSecao, linha);
    else
        linhas << u'[' + secao + u']' << linha;
}

QString NomeINI(const QString &nome) { return PegarDirInis() + nome + ".ini"; }

}

TnPrograma &Programa()
{
    static TnPrograma programa;
    return programa;
}

QString PegarStackAtual()
{
    void *chamadas[64];
    const int quantas = backtrace(chamadas, int(std::size(chamadas)));
    // The names come in one block, so a single free releases them. If there is none, the result is
    // empty.
    const std::unique_ptr<char *, void (*)(void *)> nomes(backtrace_symbols(chamadas, quantas), std::free);
    QStringList linhas;
    for (int i = 1; nomes && i < quantas; ++i) // behind this function
        linhas << QString::fromLocal8Bit(nomes.get()[i]);
    return linhas.join(u'\n');
}

uint64_t VerStrToLongWord(const QString &versao)
{
    uint64_t numero = 0;
    const QStringList partes = versao.split(u'.');
    for (int i = 0; i < 4; ++i)
        numero = numero << 16 | (partes.value(i).trimmed().toUInt() & 0xFFFF);
    return numero;
}

QString PegarDirTemp() { return Pasta(QStandardPaths::GenericCacheLocation, "temp/"); }

QString PegarDirDados() { return Pasta(QStandardPaths::GenericDataLocation, ""); }

QString PegarDirInis() { return Pasta(QStandardPaths::GenericConfigLocation, ""); }

QString PegarDiretorioArqProg() { return QFileInfo(QFile::symLinkTarget("/proc/self/exe")).path() + u'/'; }

TnINI::TnINI(const QString &arquivo) : arquivo(arquivo), linhas(LerLinhas(arquivo)) {}

TnINI::~TnINI()
{
    // An object that was only read from leaves the file alone.
    if (mudancas.empty())
        return;
    QLockFile trava(arquivo + ".lock");
    // Taken before the file is read again, since lines read earlier could lack what another holder
    // of the lock is just writing.
    trava.lock();
    linhas = LerLinhas(arquivo);
    for (const TnMudanca &mudanca : mudancas)
        Aplicar(linhas, mudanca.Secao, mudanca.Chave, mudanca.Valor);
    QSaveFile saida(arquivo);
    // A destructor can't pass an error on to its caller, so a failed write ends as a warning.
    if (!GravarInteiro(saida, linhas.join(u'\n').toUtf8() + '\n'))
        qWarning("%s: %s", qUtf8Printable(arquivo), qUtf8Printable(saida.errorString()));
}

QString TnINI::Ler(const QString &secao, const QString &chave, const QString &padrao) const
{
    const qsizetype linha = Achar(linhas, secao, chave).Linha;
    // Cuts at the first "=", so the value may contain more of them. A key with nothing behind it
    // gives an empty text, not the default.
    return linha < 0 ? padrao : LerValor(linhas[linha].mid(linhas[linha].indexOf(u'=') + 1).trimmed());
}

bool TnINI::Existe(const QString &secao, const QString &chave) const { return Achar(linhas, secao, chave).Linha >= 0; }

void TnINI::Gravar(const QString &secao, const QString &chave, const QString &valor) { Mudar({secao, chave, valor}); }
void TnINI::Apagar(const QString &secao, const QString &chave) { Mudar({secao, chave, {}}); }

void TnINI::Mudar(TnMudanca mudanca)
{
    // Applied at once, so that Ler on this object sees it; the list keeps the order for the
    // replay.
    Aplicar(linhas, mudanca.Secao, mudanca.Chave, mudanca.Valor);
    mudancas.push_back(std::move(mudanca));
}

std::vector<TnPerModulo> ModulosAtivos()
{
    // The program's own module must stay first. A module may appear twice when OutrosModulos
    // repeats one.
    std::vector<TnPerModulo> modulos{Programa().Modulo};
    if (modulos[0] == npmnMob)
        modulos.insert(modulos.end(), {npmnLoc, npmnVen, npmnInc, npmnFpr});
    std::ranges::copy(Programa().OutrosModulos, std::back_inserter(modulos));
    return modulos;
}

bool ModuloAtivo(TnPerModulo modulo) { return std::ranges::count(ModulosAtivos(), modulo) > 0; }

// TnINI can't be copied; the object is built directly in the caller's place, so its changes are
// written once, when the caller's object goes.
TnINI CriarINIProduto() { return TnINI(NomeINI(Programa().Nome)); }

TnINI CriarINIModuloCfg() { return TnINI(NomeINI(CodigoModulo(Programa().Modulo))); }

QString EnderecoServico(const QString &nome, const QString &padrao)
{
    QString endereco = CriarINIProduto().Ler("Enderecos", nome, padrao);
    while (endereco.endsWith(u'/'))
        endereco.chop(1);
    return endereco;
}

bool TnConfig::Ligado(const QString &nome, bool padrao) const
{
    const QString valor = CriarINIProduto().Ler("Config", nome).trimmed().toLower();
    // A missing or empty entry gives the default. "0" and "False" switch off; other texts, even
    // "no", switch on.
    return valor.isEmpty() ? padrao : valor != "0" && valor != "false";
}
