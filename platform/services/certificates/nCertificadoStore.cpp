#include "nCertificadoStore.h"
#include "nCripto.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include <QCryptographicHash>
#include <QDir>

namespace {

QString ArquivoDaSenha(const QString &arquivo) { return arquivo + ".senha"; }

}

TnCertificadoStore::TnCertificadoStore(const QString &nome)
    : pasta(QDir(Raiz.isEmpty() ? PegarDirInis() + "certificados" : Raiz).filePath(NomeArquivoSeguro(nome).toLower()))
{}

ICertificates2 TnCertificadoStore::Certificates() const
{
    ICertificates2 certificados;
    for (const QString &arquivo : FindFileInDir(pasta, "*.pfx;*.p12;*.pem;*.cer;*.crt"))
        try {
            const QString senha = QFile::exists(ArquivoDaSenha(arquivo)) ? DeCripto(LerArquivo(ArquivoDaSenha(arquivo))) : QString();
            certificados.push_back(TnCertificado::Ler(LerBytesDoArquivo(arquivo), senha));
        } catch (const Exception &erro) {
            qWarning("%s: %s", qUtf8Printable(arquivo), erro.what());
        }
    // Of the same certificate with and without its key, the one with it stays.
    const auto ordem = [](const TnCertificado &um) {
        return std::tuple(um.SubjectName, -um.ValidToDate.Partes(), um.Der, !um.HasPrivateKey());
    };
    std::ranges::sort(certificados, [&](const auto &a, const auto &b) { return ordem(a) < ordem(b); });
    certificados.erase(std::ranges::unique(certificados, {}, &TnCertificado::Der).begin(), certificados.end());
    return certificados;
}

std::optional<TnCertificado> TnCertificadoStore::Procurar(QString TnCertificado::*campo, const QString &valor) const
{
    for (const TnCertificado &certificado : Certificates())
        if ((certificado.*campo).compare(valor.trimmed(), Qt::CaseInsensitive) == 0)
            return certificado;
    return {};
}

std::optional<TnCertificado> TnCertificadoStore::PeloSerial(const QString &serial) const
{
    return Procurar(&TnCertificado::SerialNumber, serial);
}
std::optional<TnCertificado> TnCertificadoStore::PeloSubject(const QString &subject) const
{
    return Procurar(&TnCertificado::SubjectName, subject);
}

TnCertificado TnCertificadoStore::Adicionar(const QString &arquivo, const QString &senha) const
{
    const QByteArray bytes = LerBytesDoArquivo(arquivo);
    const TnCertificado certificado = TnCertificado::Ler(bytes, senha);
    if (!QDir().mkpath(pasta) || !QFile::setPermissions(pasta, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner))
        throw Exception(QString("A pasta \"%1\" não pode ser usada.").arg(pasta));
    // Named by its content, a file never replaces another one.
    const QString tipo = bytes.contains("-----BEGIN ") ? ".pem" : certificado.HasPrivateKey() ? ".pfx" : ".cer";
    const QString copia = QDir(pasta).filePath(QCryptographicHash::hash(bytes, QCryptographicHash::Sha256).toHex().left(32) + tipo);
    if (!senha.isEmpty())
        GravarArquivo(Cripto(senha), ArquivoDaSenha(copia));
    GravarBytesNoArquivo(bytes, copia);
    return certificado;
}

QString TnCertificadoStore::Descrever(const TnCertificado &certificado)
{
    return QString("%1 - válido até %2 - nº %3")
        .arg(certificado.NomeSimples, FormatDateTime("dd/mm/yyyy", certificado.ValidToDate), certificado.SerialNumber);
}

std::optional<TnCertificado> TnCertificadoStore::PedirArquivo() const
{
    const QString arquivo = SelecionarArquivo("Adicionar certificado", "Certificados (*.pfx *.p12 *.pem);;Todos (*)");
    if (arquivo.isEmpty())
        return {};
    for (std::optional<QString> senha;;) {
        try {
            return Adicionar(arquivo, senha.value_or(""));
        } catch (const ESenhaCertificado &erro) {
            if (senha)
                nShowException(erro);
        } catch (const Exception &erro) {
            nShowException(erro);
            return {};
        }
        TnpqPowerParam pergunta;
        pergunta.AddParam("pSenha", {{"DisplayLabel", "Senha"}, {"PasswordChar", "*"}});
        if (!SolicitarParametros(pergunta, "Senha de " + QFileInfo(arquivo).fileName()))
            return {};
        senha = pergunta.Param("pSenha").AsString();
    }
}

std::optional<TnCertificado> TnCertificadoStore::Select(const TnFiltro &filtro, const QString &titulo, const QString &texto) const
{
    for (QByteArray adicionado;;) {
        ICertificates2 oferecidos = Certificates();
        std::erase_if(oferecidos, [&](const TnCertificado &um) { return filtro && !filtro(um); });
        QStringList itens;
        for (const TnCertificado &um : oferecidos)
            itens << Descrever(um);
        itens << "Adicionar um arquivo...";
        const int quantos = int(oferecidos.size()),
                  novo = int(std::ranges::find(oferecidos, adicionado, &TnCertificado::Der) - oferecidos.begin());
        const QString caption = !titulo.isEmpty() ? titulo : quantos == 1 ? "Certificado disponível" : "Certificados disponíveis";
        const int escolhido = nInputQueryListBox(caption + " - " + texto, itens, novo < quantos ? novo : 0);
        if (escolhido < 0)
            return {};
        if (escolhido < quantos)
            return oferecidos[size_t(escolhido)];
        if (const auto certificado = PedirArquivo()) {
            adicionado = certificado->Der;
            if (filtro && !filtro(*certificado))
                nMessageDlg(QString("O certificado foi guardado, mas não pode ser usado aqui:\n%1%2")
                                .arg(Descrever(*certificado), certificado->HasPrivateKey() ? "" : ", sem chave privada"),
                            mtWarning);
        }
    }
}
