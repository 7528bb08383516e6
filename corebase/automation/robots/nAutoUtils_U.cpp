/*
 * Drives other programs from outside, as a person would: it finds their windows by title, polls
 * until they open or close, sends keys and carries text through the clipboard. The title queries
 * rest on one search, Procurar, and the waits repeat those queries with pauses between. Text in
 * another program's control is read by copying it, so these calls overwrite the clipboard and
 * depend on which window is in front. Small helpers start and end programs, copy files, read
 * branch data and take script lines apart.
 */
#include "nAutoUtils_U.h"
#include "nAreaDeTrabalho.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nKofUtils.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include <QDir>
#include <QProcess>

namespace nAutomatizador_U {

namespace {

void Dormir(int milissegundos) { AreaDeTrabalho().Dormir(milissegundos); }

// Each flag admits one kind of window that is otherwise left out, so a window that is both hidden
// and owned needs InclInvisible and InclOwned together.
bool Listada(const TnAutoUtils &utils, const TnJanela &janela)
{
    return (janela.Visivel || utils.InclInvisible) && (!janela.TemDono || utils.InclOwned)
        && (janela.Redimensionavel || utils.InclNonAppWindow);
}

// A whole title must match exactly, letter case included, and is sought among all windows whatever
// the flags say. A part ignores case and is sought only among the windows that Listada admits.
std::optional<TnJanela> Procurar(const TnAutoUtils &utils, const QString &pedido)
{
    const bool parte = Trim(pedido).startsWith("contains:");
    const QString titulo = Trim(Trim(pedido).mid(parte ? 9 : 0));
    // Each title contains the empty text, so a bare "contains:" would otherwise match the first
    // listed window.
    if (titulo.isEmpty())
        return {};
    // A program may keep a closed dialog beside the open one of the same title.
    std::optional<TnJanela> achada;
    // The first match stands until a visible one replaces a hidden one: of hidden A, visible B and
    // visible C, B is answered.
    for (const TnJanela &janela : AreaDeTrabalho().Janelas())
        if (parte ? Listada(utils, janela) && janela.Titulo.contains(titulo, Qt::CaseInsensitive) : janela.Titulo == titulo)
            if (!achada || (janela.Visivel && !achada->Visivel))
                achada = janela;
    return achada;
}

Variant DaFilial(const QString &campo, int64_t empresa, int64_t estab)
{
    return PegarValorCampo("ESTAB", campo, "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", {empresa, estab});
}

}

void LogAuto(const QString &texto) { TnKofUtils::GravarLog("auto", texto); }

// Built on first use, so a static reference in another source file can bind to it at start-up, in
// whatever order the files are initialised.
const TnAutoUtils &AutoUtilsPadrao()
{
    static const TnAutoUtils padrao;
    return padrao;
}

// The base gets the plain message first, so the exception is complete even when no picture can be
// taken.
EnLimiteTempo::EnLimiteTempo() : Exception("Estourou tempo limite")
{
    try {
        Screenshot = TnAutoUtils::PrintTela();
        SetMessage("Estourou tempo limite. Imagem do aplicativo: " + Screenshot);
    } catch (const Exception &) {
        // The time-out is what has to be told.
    }
}

// ---- windows

QStringList TnAutoUtils::GetJanelasArray(bool incluirTipo) const
{
    QStringList titulos;
    for (const TnJanela &janela : AreaDeTrabalho().Janelas()) {
        QString tipo;
        Add(tipo, janela.Visivel ? "" : "Invisible", "|");
        Add(tipo, janela.TemDono ? "Owned" : "", "|");
        Add(tipo, janela.Redimensionavel ? "" : "NonAppWindow", "|");
        // With the flags at their defaults no tag can appear, since each tag marks a kind of
        // window that Listada then leaves out.
        if (Listada(*this, janela))
            titulos << (incluirTipo ? janela.Titulo + " (|" + tipo + "|) " : janela.Titulo);
    }
    return titulos;
}

// A whole title also finds a hidden window, so a handle doesn't prove that the window shows;
// EhJanelaVisivel answers that.
uint64_t TnAutoUtils::GetHandlerJanelaNome(const QString &titulo) const { return Procurar(*this, titulo).value_or(TnJanela()).Handle; }

bool TnAutoUtils::EhJanelaVisivel(const QString &titulo) const
{
    const auto janela = Procurar(*this, titulo);
    return janela && janela->Visivel;
}

bool TnAutoUtils::TemTelaVisivel(const QString &titulos) const
{
    return std::ranges::any_of(titulos.split("<|>"), [this](const QString &titulo) { return EhJanelaVisivel(titulo); });
}

void TnAutoUtils::Fechar(uint64_t janela, const QString &vigiada) const
{
    // The window to close and the watched one may differ. A handle of 0 ends the loop at once, and
    // after six rounds it stops without telling the caller whether the window went away.
    for (int vez = 0; janela && vez < 6 && EhJanelaVisivel(vigiada); ++vez) {
        // ESC is sent before the activation, so in the first round it reaches whatever window is
        // then in front.
        AreaDeTrabalho().SendKey("{ESC}", 1);
        AreaDeTrabalho().AppActivate(janela);
        AreaDeTrabalho().Fechar(janela);
        Dormir(500);
    }
}

// ---- waits

void TnAutoUtils::EsperarTela(const QString &titulos, bool fechar, const QString &principal, int64_t segundos) const
{
    LogAuto(Format("ESPERANDO_%s_%d_%s", {fechar ? "ESCONDER" : "MOSTRAR", segundos, titulos}));
    for (int64_t vez = 1;; ++vez) {
        // This comes before the look at the titles, so a wait for closing also raises when the
        // main window has gone along with the awaited one.
        if (!Trim(principal).isEmpty() && !GetHandlerJanelaNome(principal))
            throw Exception("Aplicativo encerrado");
        // Waiting to open ends when one of the titles is visible; waiting to close ends when none
        // is.
        if (TemTelaVisivel(titulos) != fechar)
            return;
        if (vez % 10 == 0)
            TnKofUtils::GravarLogFunc("auto", [this] { return "ESPERANDO. Telas: " + GetJanelasStr(); });
        // Tested after the look, so the windows are looked at once more than there are seconds:
        // with 2, looks 1 and 2 are each followed by a pause and look 3 raises. With 0 there is
        // still one look.
        if (vez > segundos)
            throw EnLimiteTempo();
        Dormir(1000);
    }
}

// False covers a time-out and a closed program alike; only the log tells them apart.
bool TnAutoUtils::EsperarTelaSemExcept(const QString &titulos, bool fechar, const QString &principal, int64_t segundos) const
{
    try {
        EsperarTela(titulos, fechar, principal, segundos);
        return true;
    } catch (const Exception &erro) {
        LogAuto("erro: " + erro.Message());
        return false;
    }
}

bool TnAutoUtils::EsperarExistirArquivo(const QString &arquivo, int segundos)
{
    // The pause follows each miss, the last one included, so 21 means up to 21 looks and some 21
    // seconds. With 0 the answer is false without a look.
    for (int vez = 0; vez < segundos; ++vez, Dormir(1000))
        if (QFile::exists(arquivo))
            return true;
    return false;
}

void TnAutoUtils::EsperarArquivo(const QString &arquivo)
{
    LogAuto("esperar arquivo " + arquivo);
    if (!EsperarExistirArquivo(arquivo, 21))
        throw Exception("Não foi possível gravar o arquivo " + arquivo);
}

// ---- keys and the clipboard

void TnAutoUtils::Tecla(const QString &teclas)
{
    LogAuto("sendkey " + teclas);
    AreaDeTrabalho().SendKey(teclas, 1);
}

void TnAutoUtils::TeclaMulti(const QString &teclas, int vezes)
{
    LogAuto(Format("sendkeymulti %d %s", {vezes, teclas}));
    for (int vez = 0; vez < vezes; ++vez)
        Tecla(teclas);
}

void TnAutoUtils::PressionarTeclaAteAbrirTela(const QString &teclas, const QString &titulo) const
{
    // A round that fails waits two seconds and, through EnLimiteTempo, also attempts a picture of
    // the screen. Giving up raises nothing, so the caller has to check the window itself if it
    // matters.
    for (int vez = 0; vez < 30; ++vez) {
        AreaDeTrabalho().SendKey(teclas, 10);
        if (EsperarAbrirTelaSemExcept(titulo, {}, 2))
            return;
    }
    LogAuto("desistiu após 30 tentativas de abrir " + titulo);
}

bool TnAutoUtils::PosicionarProxControleComTexto(const QString &texto, bool paraTras, int tentativas)
{
    const QString inicial = CopiarERetornarTexto(), procurado = Trim(texto);
    LogAuto("posicionarproxcontrolecomtexto");
    LogAuto("texto inicial: " + inicial);
    // Ctrl, as for the controls after it: with Shift an "A" would be typed over the text.
    AreaDeTrabalho().SendKey("^a", 1);
    Copiar();
    // The focused control is tested before any TAB: with 3 tries, three controls are read and two
    // moves are made.
    for (int vez = 1;; ++vez) {
        Dormir(100);
        const QString copiado = GetClipboard();
        LogAuto("copiou: " + copiado);
        // The copied text is compared untrimmed and with its letter case, against the trimmed text
        // that is sought.
        if (procurado.isEmpty() ? !copiado.isEmpty() : copiado == procurado)
            return true;
        Dormir(500);
        if (vez >= tentativas)
            return false;
        AreaDeTrabalho().SendKey(paraTras ? "+{TAB}^a" : "{TAB}^a", 1);
        LimparClipboardECopiar();
    }
}

void TnAutoUtils::Copiar() { AreaDeTrabalho().SendKey("^c", 0); }

/// So that an old text isn't taken for a copied one.
static void CopiarDoZero(int pausa)
{
    AreaDeTrabalho().GravarClipboard({});
    Dormir(pausa);
    TnAutoUtils::Copiar();
    Dormir(100);
}

void TnAutoUtils::LimparClipboardECopiar() { CopiarDoZero(500); }

QString TnAutoUtils::GetClipboard()
{
    for (int falhas = 0;; Dormir(100))
        try {
            const QString texto = AreaDeTrabalho().LerClipboard();
            LogAuto("COPIANDO........ " + texto);
            return texto;
        } catch (const Exception &) {
            // A hundred failed reads are borne, about ten seconds of pauses; the next one reaches
            // the caller.
            if (++falhas > 100)
                throw;
        }
}

QString TnAutoUtils::CopiarERetornarTexto()
{
    LimparClipboardECopiar();
    return GetClipboard();
}

bool TnAutoUtils::ContemTextoClipboard(const QString &texto)
{
    CopiarDoZero(1000);
    // The second test is needed because an empty text is contained in any other and would answer
    // true.
    return GetClipboard().contains(Trim(texto), Qt::CaseInsensitive) && !Trim(texto).isEmpty();
}

void TnAutoUtils::InserirTexto(const QString &texto)
{
    AreaDeTrabalho().SendKey("{HOME}", 10);
    AreaDeTrabalho().GravarClipboard(Trim(texto));
    Dormir(500);
    AreaDeTrabalho().SendKey("^v", 10);
    // The other program fetches the clipboard when it handles the keys, so text put there too soon
    // afterwards could be pasted instead.
    Dormir(100);
}

// ---- programs and files

void TnAutoUtils::Exec(const QString &executavel)
{
    const QFileInfo arquivo(executavel);
    if (!arquivo.isFile())
        throw Exception("Executável não encontrado em: " + executavel);
    // A file that can't be run is handed over to be opened. A program is started detached, with
    // its own folder as working directory, and outlives this one.
    if (!arquivo.isExecutable())
        AbrirArquivo(arquivo.absoluteFilePath());
    else if (!QProcess::startDetached(arquivo.absoluteFilePath(), {}, arquivo.absolutePath()))
        throw Exception(QString("O programa \"%1\" não pôde ser iniciado.").arg(executavel));
}

bool TnAutoUtils::KillTask(const QString &executavel) { return EncerrarProcessos(executavel); }

void TnAutoUtils::EncerrarExeSeAberto(const QString &titulo, const QString &executavel) const
{
    try {
        if (GetHandlerJanelaNome(titulo))
            KillTask(executavel);
    } catch (const Exception &erro) {
        LogAuto("erro: " + erro.Message());
    }
}

void TnAutoUtils::ShowEEsperar(const QString &mensagem, int segundos)
{
    nShowMessage(mensagem);
    Dormir(segundos * 1000);
}

QString TnAutoUtils::PrintTela()
{
    // The name is exact to the second, so two pictures within one second share a file.
    const QString arquivo = PegarDirTemp() + "ScreenShot_" + FormatDateTime("ddmmyyyyhhnnss", Now()) + ".jpg";
    AreaDeTrabalho().Capturar(arquivo);
    return arquivo;
}

QString TnAutoUtils::CopiarArquivo(const QString &arquivo)
{
    QFileInfo origem(PegarDiretorioArqProg() + "testeauto.txt");
    if (origem.exists())
        LogAuto(origem.filePath() + " substitui " + arquivo);
    else
        origem.setFile(arquivo);
    // The copy lies beside its source: "a.txt" gives "copia-a.txt" in the same folder. With the
    // substitute, that is the program's folder and not that of the file asked for.
    const QString copia = origem.dir().filePath("copia-" + origem.fileName());
    GravarBytesNoArquivo(LerBytesDoArquivo(origem.filePath()), copia);
    return copia;
}

// ---- what the driven programs are told

QString TnAutoUtils::GetCertificadoFilial(int64_t empresa, int64_t estab)
{
    const QString certificado = DaFilial("CERTIFICADO", empresa, estab).AsString();
    if (Trim(certificado).isEmpty())
        throw Exception("Não há certificado informado no cadastro da filial");
    return certificado;
}

QString TnAutoUtils::GetInscricaoFederalFilial(int64_t empresa, int64_t estab)
{
    return DaFilial("INSCRFEDERAL", empresa, estab).AsString();
}

int64_t TnAutoUtils::GetContadorResponsavelEmpresa(int64_t empresa)
{
    return PegarValorCampo("CFGEMPRESAGEM", "CONTADORRESPPREENCHFEDERAL", "CODIGOEMPRESA = :EMPRESA", {empresa}).AsInteger();
}

QString TnAutoUtils::MontarCriterioCertificado(const QString &subject)
{
    // Three characters are dropped unchecked, so the subject has to begin with "CN=": "CN=ABC,
    // OU=X, C=BR" gives "ABC". Without ", OU=" the rest is kept whole.
    const QString nome = Trim(Trim(subject).mid(3));
    const qsizetype unidade = nome.indexOf(", OU=");
    return unidade > 0 ? nome.left(unidade) : nome;
}

bool TnAutoUtils::Get(const QString &comando, const QString &linha, QString &parametro)
{
    const QString palavra = Trim(comando);
    // The blank is part of the match, so "esperar" doesn't take a line of "esperar_abrir". A
    // command with a parameter must start in the first column; one that stands alone may have
    // blanks around it.
    const bool comParametro = linha.startsWith(palavra + u' ');
    parametro = comParametro ? Trim(linha.mid(palavra.size())) : QString();
    return comParametro || Trim(linha) == palavra;
}

}
