/*
 * Exercises the XML signer, the choice of a certificate and the reading of certificate subjects.
 * Nota builds a note with an empty signature template, Lote wraps notes in a file, and the signer
 * loads that file and fills the templates in. The tests then verify the signatures or compare the
 * error text that ErroDe returns.
 */
#include "AssinadorXML_U.h"
#include "nAssinaturaXML.h"
#include "nBancoDeTeste.h"
#include "nCertificadoDigitalUtil_U.h"
#include "nCertificadosDeTeste.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"

using AssinadorXML_U::TAssinadorXML;

namespace {

// The algorithm goes into SignatureMethod alone, so a test can spoil it and leave the rest of the
// template intact. The id also feeds the Reference URI, so notes in one batch need different ids.
QString Nota(const QString &id, const QString &algoritmo = AlgoritmoXML::RsaSha1)
{
    return QString(R"(<nota Id="%1">São José</nota>

        <Signature xmlns="http://www.w3.org/2000/09/xmldsig#"><SignedInfo>
          <CanonicalizationMethod Algorithm="%2"/><SignatureMethod Algorithm="%3"/>
          <Reference URI="#%1"><DigestMethod Algorithm="%4"/><DigestValue/></Reference>
        </SignedInfo><SignatureValue/><KeyInfo>    </KeyInfo></Signature>)")
        .arg(id, AlgoritmoXML::C14N, algoritmo, AlgoritmoXML::Sha1);
}

class Signing : public BancoDeTeste {
protected:
    // Each call overwrites the same lote.xml, so one batch must be loaded before the next is
    // built.
    static QString Lote(const QString &conteudo)
    {
        GravarArquivo("<lote>" + conteudo + "</lote>", PegarDirTemp() + "lote.xml");
        return PegarDirTemp() + "lote.xml";
    }
    TnCertificadosDeTeste certificados;
    TnCertificado certificado = CriarCertificadoDeTeste();
    TAssinadorXML assinador;
};

TEST_F(Signing, EveryTemplateIsSignedAndCarriesTheCertificate)
{
    const QString xml = assinador.AssinarXML(Lote(Nota("a") + Nota("b")), certificado);
    const auto assinaturas = VerificarAssinaturasXML(xml);
    // Ends the test on a wrong count; the loop below would pass over an empty list.
    ASSERT_EQ(assinaturas.size(), 2u);
    for (const TnAssinaturaXML &assinatura : assinaturas)
        EXPECT_TRUE(assinatura.Valida && assinatura.Certificado.Der == certificado.Der);
    // The blank line and the indentation before the template must shrink to one line break, with
    // the accents intact.
    EXPECT_TRUE(xml.contains("São José</nota>\n<Signature"));
}

TEST_F(Signing, OneTemplateThatFailsLeavesNothingHalfSigned)
{
    // The bad algorithm comes once after a good template and once before it, so a signature
    // already made must be undone too.
    for (const QString &notas : {Nota("a") + Nota("b", "urn:outro"), Nota("a", "urn:outro") + Nota("b")}) {
        assinador.InitObjects();
        assinador.LoadXML(Lote(notas));
        // Taken after loading, to compare with the signer's own rendering and not with the file's
        // text.
        const QString antes = assinador.XML();
        EXPECT_TRUE(ErroDe([&] { assinador.SignXML(6, certificado); }).starts_with("Falha durante assinatura."));
        EXPECT_EQ(assinador.XML(), antes);
    }
}

TEST_F(Signing, WhatIsMissingIsNamed)
{
    const auto erro = [&](const QString &arquivo) { return ErroDe([&] { assinador.AssinarXML(arquivo, certificado); }); };
    EXPECT_EQ(erro("/nada.xml"), "Can't load /nada.xml");
    EXPECT_EQ(erro(Lote("<Signature/>")), "A Tag Signature não foi encontrada no XML.");
    EXPECT_NE(erro(Lote(Nota("a") + "<b>")).find("O XML não pôde ser lido"), std::string::npos);
    certificado.ChavePrivada.clear();
    // In a raw string the backslash and the n are two plain characters, and the message must end
    // in them.
    EXPECT_EQ(erro(Lote(Nota("a"))), R"(Invalid key.\n)");
    EXPECT_TRUE(ErroDe([&] { assinador.LoadXML(Lote("")); }).starts_with("Must initialize objects"));
}

TEST_F(Signing, OnlyCertificatesThatCanSignAreOffered)
{
    struct TnPessoa : TnRespostas {
        int InputQueryListBox(const QString &titulo, const QStringList &itens, int) override
        {
            Perguntas << titulo.section(" - ", 0, 0) + QString::number(itens.size() - 1); // the last one adds a file
            return Escolha;
        }
        int Escolha = 0;
    } pessoa;
    certificados.Adicionar(certificado);
    certificados.Adicionar(CriarCertificadoDeTeste("CN=A SEM CHAVE"), false);
    certificados.Adicionar(CriarCertificadoDeTeste("CN=A VENCIDO", Now() - 30, Now() - 0.001));
    EXPECT_EQ(TAssinadorXML::PegarCertificado("My").value().NomeSimples, "A VENCIDO");
    EXPECT_EQ(TAssinadorXML::PegarCertificadoDataValida("My").value().Der, certificado.Der);
    // Of three certificates, the one without a key is missing from both lists, which leaves 2, and
    // the expired one from the second too, which leaves 1.
    EXPECT_EQ(pessoa.Perguntas.join(';'), "Certificados disponíveis2;Certificado disponível1");
    pessoa.Escolha = -1;
    EXPECT_FALSE(TAssinadorXML::PegarCertificadoDataValida("My"));
}

TEST_F(Signing, ASubjectSaysWhoseCertificateItIs)
{
    auto &util = nCertificadoDigitalUtil_U::ControleCertificadoDigitalUtil();
    // Must come before the first SetCertificado, because util refers to a shared object.
    EXPECT_EQ(ErroDe([&] { util.PegarNomeEmpresaCertificado(); }), "TnCertificadoDigitalUtil: Nenhum certificado atribuído.");
    for (const auto &[subject, dono] : {std::pair("CN=AURORA LTDA:11222333000181, OU=RFB, C=BR", "AURORA LTDA|11.222.333/0001-81"),
                                        {"CN=Ana, E=ana@example.org, OU=RFB", "Ana|"},
                                        {"CN=Ana, OU=RFB", "Ana|"},
                                        {"CN=Ana", "|"}}) {
        util.SetCertificado({.SubjectName = subject});
        EXPECT_EQ(util.PegarNomeEmpresaCertificado() + '|' + util.PegarInscricaoFederalCertificado(), dono);
    }
}

}
