/*
 * Turns the rows of partners and accountants into blocks of text and signature, then prints those
 * blocks column by column through FControleImpressao. Reading comes first: InserirSocios and
 * InserirContadores copy what they need out of the datasets and count the signatures in the shared
 * ConfiguracaoAss(). ImprimirAssinaturas then walks the stored blocks, so it can run again after
 * the datasets are gone. Through LerAssinatura and MostrarAssinatura the subclasses decide whether
 * a block also carries an image or a certificate stamp.
 */
#include "nListarAssinaturas_U.h"
#include "nCertificadoStore.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nUtil.h"
#include "nrwReport.h"

TnImpressaoAssinaturas TnListarAssinaturasBase::LerBloco(TnClientDataSet &linha, const QString &papel, const QString &linha2)
{
    TnAssinaturaConfiguracao &cfg = ConfiguracaoAss();
    const auto &campos = linha.PegarMapper<TMapDadosContador>();
    TnImpressaoAssinaturas bloco;
    bloco.Linha1 = campos.CAMPO1.AsString();
    bloco.Linha2 = linha2;
    if (cfg.ListarAssinaturaPadrao) {
        bloco.Linha3 = FormatarInscrFed(campos.CAMPO3.AsString(), campos.CAMPO7.AsInteger());
        bloco.Linha4 = cfg.CarregarDadosRG(linha);
    }
    bloco.TipoContador = campos.TIPOCONTADOR.AsString();
    // The certificate list asks the person at this point, while the rows are read, so a second
    // print reuses the answer. The title it gets reads like "Sócio S1".
    bloco.Assinatura = LerAssinatura(papel + " " + bloco.Linha1, linha);
    cfg.SetListarLinhaHorizontal(campos.USALINHAASSINATURA.AsString());
    return bloco;
}

void TnListarAssinaturasBase::InserirSocios(TnClientDataSet &socios)
{
    socios.ForEach([&] {
        blocos.push_back(LerBloco(socios, "Sócio", ConfiguracaoAss().VerificarListarMaiusculo(socios["CAMPO2"].AsString())));
        AtualizarQtdeAssinaturas({});
    });
}

void TnListarAssinaturasBase::InserirContadores(TnClientDataSet &contadores)
{
    contadorCTB.reset();
    contadores.ForEach([&] {
        const QString tipo = contadores["TIPOCONTADOR"].AsString();
        // NUMEROREG "SC-1" with CAMPO2 "CONTADOR" gives "CRC: SC-1 - Contador".
        const QString registro =
            "CRC: " + contadores["NUMEROREG"].AsString() + " - " + CapitalizeCaption(contadores["CAMPO2"].AsString().toLower());
        AdicionarObjetoImpressao(LerBloco(contadores, "Contador", registro), tipo);
        AtualizarQtdeAssinaturas(tipo);
    });
}

void TnListarAssinaturasBase::AdicionarObjetoImpressao(TnImpressaoAssinaturas bloco, const QString &tipo)
{
    // A block of type "2" stays out of the rows. ImprimirContadorCTB places it once the other
    // blocks are done, and a later one replaces it.
    if (tipo == "2")
        contadorCTB = std::move(bloco);
    else
        blocos.push_back(std::move(bloco));
}

// Counts what goes into blocos: type "2" adds 0, anything else adds 1. Partners pass an empty type
// and so count.
void TnListarAssinaturasBase::AtualizarQtdeAssinaturas(const QString &tipo) { ConfiguracaoAss().QuantidadeAssinaturas += tipo != "2"; }

TRecImpressao TnListarAssinaturasBase::CarregarRecordImpressao(const TnImpressaoAssinaturas &bloco)
{
    return {bloco.Linha1, bloco.Linha2, bloco.Linha3, bloco.Linha4, ConfiguracaoAss().ListarLinhaHorizontal()};
}

void TnListarAssinaturasBase::SetTipoContador(const QString &tipo)
{
    if (tipo == "1")
        ConfiguracaoAss().ColunaContadorCTB = ConfiguracaoAss().QtdeColuna;
}

void TnListarAssinaturasBase::InserirValorColuna(const TnImpressaoAssinaturas &bloco)
{
    const TnAssinaturaConfiguracao &cfg = ConfiguracaoAss();
    FControleImpressao.InserirValor(cfg.QtdeColuna, cfg.Registro, CarregarRecordImpressao(bloco));
    MostrarAssinatura(bloco.Assinatura, cfg.QtdeColuna, cfg.Registro);
}

void TnListarAssinaturasBase::ImprimirAssinaturas()
{
    // A reference to the shared settings, so Registro is read afresh after each call. At 0 the
    // signatures of the row before are cleared. At any other value the list goes on in a row
    // already begun, as the accountants do after the partners.
    const TnAssinaturaConfiguracao &cfg = ConfiguracaoAss();
    if (cfg.Registro == 0)
        LimparVariaveis();
    for (const TnImpressaoAssinaturas &bloco : blocos) {
        FControleImpressao.VerificarQtdeAssinaturas();
        if (cfg.Redimensionar())
            RedimensionarColunas();
        HabilitarEtiqueta();
        InserirValorColuna(bloco);
        SetTipoContador(bloco.TipoContador);
        FControleImpressao.ImprimirDetalhe();
        if (cfg.Registro == 0)
            LimparVariaveis();
    }
    ImprimirContadorCTB();
}

void TnListarAssinaturasBase::ImprimirContadorCTB()
{
    if (contadorCTB)
        FControleImpressao.InserirValorColunaContadorCTB(*contadorCTB);
}

void TnListarAssinaturasBase::ImprimirContadorResponsavel()
{
    if (contadorCTB)
        FControleImpressao.ImprimirBandaAux();
}

void TnListarAssinaturasBase::LimparListaObjetos()
{
    blocos.clear();
    FControleImpressao.LimparEtiquetas();
}

Variant TnListarAssinaturaImagem::LerAssinatura(const QString &, const TnClientDataSet &linha)
{
    // Rows without an ASSINATURA field give a null Variant, which MostrarAssinatura passes over.
    const TField *imagem = linha.FindField("ASSINATURA");
    return imagem ? imagem->AsVariant() : Variant();
}

void TnListarAssinaturaImagem::MostrarAssinatura(const Variant &assinatura, int colunas, int posicao)
{
    // By count of columns and position; portrait, landscape.
    static const int esquerdas[3][3][2] = {{{375, 530}}, {{200, 200}, {575, 860}}, {{105, 105}, {360, 530}, {610, 860}}};
    if (assinatura.IsNull())
        return;
    TnrwReport &report = *FControleImpressao.Report;
    TnpqImage &imagem = report.ImageByName(QString("Imagem%1").arg(FControleImpressao.Coluna(colunas, posicao)));
    if (ConfiguracaoAss().Redimensionar()) {
        // Columns and position count from 1, the table from 0: the second of two columns in
        // portrait is esquerdas[1][1][0], which is 575. The position must not exceed the column
        // count, since the table holds zeros there.
        imagem.Left = esquerdas[colunas - 1][posicao - 1][report.Paisagem()];
        imagem.Width = 100;
    }
    imagem.Enabled = true;
    imagem.SetImage(CarregarImagemRelatorio(report, assinatura.AsBytes()));
}

void TnListarAssinaturaImagem::LimparVariaveis()
{
    // Each row uses the same three images, so a picture left here would show up beside the next
    // row's signer.
    for (const char *nome : {"Imagem1", "Imagem2", "Imagem3"}) {
        TnpqImage &imagem = FControleImpressao.Report->ImageByName(nome);
        imagem.Enabled = false;
        imagem.FreeImage();
    }
}

QString TnListarAssinaturaCertificadoDigital::CarregarAssinaturas(const QString &titulo)
{
    // The answer is the index of the button: 0 is "Sim", and anything else leaves this signer
    // without a stamp.
    if (nMessageDlg("Deseja selecionar o certificado Digital para " + titulo, mtConfirmation, {"Sim", "Não"}) != 0)
        return {};
    const auto certificado = TnCertificadoStore("My").Select([](const TnCertificado &c) { return c.HasPrivateKey() && c.ValidoEm(Now()); });
    if (!certificado)
        return {};
    // The time is fixed when the certificate is chosen, so a reprint shows the same one. In this
    // format "nn" stands for the minutes.
    return QStringList{certificado->NomeSimples, certificado->IssuerName, certificado->AlgoritmoChave}.join(QChar(0x051E))
        + "\r\nDados:" + FormatDateTime("dd/mm/yyyy hh:nn:ss", Now());
}

void TnListarAssinaturaCertificadoDigital::MostrarAssinatura(const Variant &assinatura, int colunas, int posicao)
{
    static const int esquerdas[3][3][2] = {{{300, 456}}, {{128, 128}, {480, 790}}, {{30, 30}, {288, 406}, {540, 795}}};
    TnrwReport &report = *FControleImpressao.Report;
    const QString nome = QString("pCertificado%1").arg(FControleImpressao.Coluna(colunas, posicao));
    if (ConfiguracaoAss().Redimensionar())
        FControleImpressao.RedimensionarEtiquetas({nome}, esquerdas[colunas - 1][posicao - 1][report.Paisagem()], 245);
    // Written even when the text is empty, which replaces whatever the parameter held from an
    // earlier signer in this column.
    report.GetParams().Param(nome) = assinatura;
    report.LabelByName(nome).Enabled = true;
}

std::unique_ptr<TnListarAssinaturasBase> CriarListaAssinaturas(int tipo)
{
    // Only 2 and 3 have a list of their own. Every other value, 0 included, prints texts alone.
    if (tipo == 2)
        return std::make_unique<TnListarAssinaturaImagem>();
    if (tipo == 3)
        return std::make_unique<TnListarAssinaturaCertificadoDigital>();
    return std::make_unique<TnListarAssinaturaNormal>();
}
