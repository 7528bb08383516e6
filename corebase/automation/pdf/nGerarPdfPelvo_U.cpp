#include "nGerarPdfPelvo_U.h"
#include "nDMConexao.h"
#include "nDateUtil.h"
#include "nImpressao.h"
#include "nLogDebug.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilPelvo.h"
#include <QDir>
#include <QProcess>
#include <QStandardPaths>
#include <QSysInfo>

/// "LTDA S/A" stays one name.
static QString ComoNome(QString texto)
{
    for (QChar &letra : texto)
        if (letra < u' ' || QString("/\\:*?\"<>|").contains(letra))
            letra = u'_';
    return texto == ".." ? "__" : texto;
}

void TnGerarPdfPelvo::TnPadraoAnterior::Trocar(const QString &impressora)
{
    if (!Nome)
        Nome = PegarImpressoraPadrao();
    SetImpressoraPadrao(impressora);
}

TnGerarPdfPelvo::TnPadraoAnterior::~TnPadraoAnterior()
{
    if (Nome) // one that has gone meanwhile leaves the system's
        SetImpressoraPadrao(ListarImpressoras().contains(*Nome) ? *Nome : QString());
}

TnGerarPdfPelvo::TnGerarPdfPelvo(TnOpcaoSalvar opcao, const QString &pastaDestino, int impressora, bool enviarPelvo,
                                 const QString &tipoDado)
    : PastaDestino(pastaDestino.endsWith(u'/') || pastaDestino.isEmpty() ? pastaDestino : pastaDestino + u'/'), EnviarPelvo(enviarPelvo),
      tipoDado(tipoDado)
{
    if (enviarPelvo || (opcao != osImprimir && opcao != osSemImpressora))
        handler.ValidarImpressora();
    if (enviarPelvo) {
        PrepararRegistro();
        PrepararPastaTemporaria();
        VerificaStateSpooler();
    } else if (opcao == osImprimir) {
        EscolherImpressora(impressora);
    } else if (opcao == osAgrupar) {
        PrepararRegistroAgrupar();
    }
}

void TnGerarPdfPelvo::SetTipoDado(const QString &tipo)
{
    tipoDado = tipo;
    if (EnviarPelvo)
        PrepararRegistro();
}

void TnGerarPdfPelvo::EscolherImpressora(int posicao)
{
    const QStringList impressoras = ListarImpressoras();
    if (posicao < 0)
        throw Exception("Impressora não está selecionada.");
    if (impressoras.isEmpty())
        throw Exception("Nenum dispositivo de impressora configurado.");
    if (posicao >= impressoras.size())
        throw Exception("Impressora selecionada não é válida.");
    padrao.Trocar(impressoras[posicao]);
}

QString TnGerarPdfPelvo::PastaPrincipal()
{
    return QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + "/mirvane/PDFs Gerados/";
}

QString TnGerarPdfPelvo::PastaTemporaria()
{
    if (pastaTemporaria.isEmpty()) // the point hides it
        pastaTemporaria =
            u'.' + ComoNome(QSysInfo::machineHostName().left(15) + nDMConexao.NomeUsuario) + FormatDateTime("ddmmyyyyhhnnsszzz", Now());
    return pastaTemporaria;
}

QString TnGerarPdfPelvo::ArquivoGravado() { return PastaGravacao() + u'/' + ComoNome(tipoDado) + ".pdf"; }

void TnGerarPdfPelvo::PrepararPastaTemporaria()
{
    if (!QDir().mkpath(PastaGravacao()))
        throw Exception(QString("A pasta \"%1\" não pôde ser criada.").arg(PastaGravacao()));
    DelFileInDir(PastaGravacao(), "*.pdf");
}

void TnGerarPdfPelvo::PrepararRegistro()
{
    handler.GravarDadosImpressora(TRecPdfCreator::SalvarEm(PastaGravacao() + u'/', QFileInfo(ArquivoGravado()).fileName()), true);
    padrao.Trocar(handler.GetNomeImpressora());
}

void TnGerarPdfPelvo::PrepararRegistroAgrupar()
{
    QFile::remove(handler.GetPathPdfAgrupado()); // another run's
    handler.GravarDadosImpressora({}, true);
    padrao.Trocar(handler.GetNomeImpressora());
}

void TnGerarPdfPelvo::SalvarEm(const QString &pasta, const QString &nome)
{
    handler.GravarDadosImpressora(TRecPdfCreator::SalvarEm(pasta, ComoNome(nome)), true);
    padrao.Trocar(handler.GetNomeImpressora());
    nomeArquivo = TnUtilImpressora::IncluirExtPdf(QDir(pasta).filePath(ComoNome(nome)));
}

void TnGerarPdfPelvo::PrepararRegistroSalvarAutomatico() { SalvarEm(PastaDestino, tipoDado + "-" + NomeEmpresa); }
void TnGerarPdfPelvo::PrepararRegistroSalvarAutomaticoEmpresa() { SalvarEm(PastaDestino + ComoNome(NomeEmpresa), tipoDado); }

/// Our own printer works without the print service, so its state only goes to the log.
void TnGerarPdfPelvo::VerificaStateSpooler()
{
    QProcess consulta;
    consulta.start("lpstat", {"-r"});
    LogDebug("Serviço de impressão: " + (consulta.waitForFinished(2000) ? QString(consulta.readAll()).trimmed() : "sem resposta"));
}

bool TnGerarPdfPelvo::AcumulouQuebraCNPJ(const QString &cnpj, int64_t chave)
{
    const bool mesmo = ultimoCNPJ.isEmpty() || ultimoCNPJ == cnpj;
    if (!AgruparPorCnpj || !mesmo) {
        FEmpresas += ultimoCNPJ + SeparadorPelvo;
        Preencher();
        LimparDebitos();
    }
    const QString arquivo = Format("%s/%s_%s_%d.pdf", {PastaGravacao(), ComoNome(tipoDado), LimparStrToInteger(cnpj), chave});
    FArquivos += arquivo + SeparadorPelvo;
    cnpjDoArquivo[arquivo] = ultimoCNPJ = cnpj;
    return mesmo;
}

QString TnGerarPdfPelvo::GetRenomearArquivo(const QString &arquivo)
{
    const QFileInfo nome(arquivo);
    return nome.completeBaseName() + GetMD5Arquivo(arquivo) + TemDados(".", nome.suffix());
}

void TnGerarPdfPelvo::MoverArquivosPastaPrincipal()
{
    const QDir pasta(PastaGravacao());
    for (const QString &nome : pasta.entryList(QDir::Files | QDir::Readable)) {
        const QString antigo = pasta.filePath(nome), novo = PastaPrincipal() + GetRenomearArquivo(antigo);
        // A file of that name has the same content.
        if (QFileInfo(novo).isFile() ? QFile::remove(antigo) : QFile::rename(antigo, novo)) {
            FArquivos.replace(antigo + SeparadorPelvo, novo + SeparadorPelvo);
            cnpjDoArquivo.insert(novo, cnpjDoArquivo.take(antigo));
        }
    }
    QDir().rmdir(pasta.path());
    pastaTemporaria.clear();
    if (EnviarPelvo)
        PrepararRegistro(); // what is printed next goes to the new folder
}

void TnGerarPdfPelvo::EnviaPelvo(const QString &tipoEnvio)
{
    if (tipoEnvio == "-1")
        return;
    QStringList falhas;
    // FEmpresas can't say whose a file is: it has a CNPJ for each group, and none for the last.
    for (const QString &arquivo : std::exchange(FArquivos, {}).split(SeparadorPelvo, Qt::SkipEmptyParts))
        try {
            nUtilPelvo::EnviarPelvo(cnpjDoArquivo.value(arquivo), tipoDado, {}, tipoDado, {}, arquivo, Now(), tipoEnvio, {}, false, {});
        } catch (const Exception &erro) {
            FArquivos += arquivo + SeparadorPelvo;
            falhas << erro.Message();
        }
    falhas.removeDuplicates();
    if (!falhas.isEmpty())
        throw Exception(falhas.join("\r\n"));
}
