#include "nControlarAssinaturasEtiquetas_U.h"
#include "nUtil.h"
#include "nrwReport.h"

static QString Linha(const TRecImpressao &bloco)
{
    return bloco.UtilizaLinha == "1" ? TnAssinaturaConfiguracao::GetLinhaHorizontal() : QString();
}

QStringList TnControlarAssinaturasEtiquetas::Etiquetas(int coluna)
{
    QStringList nomes;
    for (int i = coluna == 4; i <= (coluna == 4 ? 4 : 5); ++i)
        nomes << QString("pAssinatura%1%2").arg(coluna).arg(i);
    return nomes;
}

bool TnControlarAssinaturasEtiquetas::GetPageOrientationPortrait() const { return !Report->Paisagem(); }

void TnControlarAssinaturasEtiquetas::RedimensionarEtiquetas(const QStringList &nomes, int left, int width)
{
    for (const QString &nome : nomes)
        if (Report->GetParams().ParamExists(nome)) {
            Report->LabelByName(nome).Left = left;
            Report->LabelByName(nome).Width = width;
        }
}

void TnControlarAssinaturasEtiquetas::ControleVisualColunas(const QStringList &nomes, bool visivel)
{
    for (const QString &nome : nomes)
        if (Report->GetParams().ParamExists(nome))
            Report->LabelByName(nome).Enabled = visivel;
}

void TnControlarAssinaturasEtiquetas::LimparEtiquetasColunas(const QStringList &nomes)
{
    for (const QString &nome : nomes)
        if (const auto param = Report->GetParams().ParamUnCheck(nome))
            *param = "";
}

void TnControlarAssinaturasEtiquetas::Redimensionar(int colunas)
{
    // By count of columns and position; portrait, landscape.
    static const int esquerdas[3][3][2] = {{{250, 405}}, {{65, 65}, {425, 735}}, {{30, 30}, {278, 396}, {535, 790}}};
    for (int posicao = 1; posicao <= colunas; ++posicao)
        RedimensionarEtiquetas(Etiquetas(Coluna(colunas, posicao)), esquerdas[colunas - 1][posicao - 1][Report->Paisagem()],
                               colunas == 3 ? 245 : 350);
}

void TnControlarAssinaturasEtiquetas::RedimensionarEtiquetaContadorCTB(int colunas)
{
    if (colunas >= 0 && colunas <= 3)
        RedimensionarEtiquetas(Etiquetas(4), std::array{250, 250, 425, 480}[size_t(colunas)], 350);
}

void TnControlarAssinaturasEtiquetas::Habilitar(int colunas)
{
    ControleVisualColunas(Etiquetas(1) + Etiquetas(3), colunas != 1);
    ControleVisualColunas(Etiquetas(2), colunas != 2);
}

void TnControlarAssinaturasEtiquetas::InserirValor(int colunas, int posicao, const TRecImpressao &bloco)
{
    const QStringList nomes = Etiquetas(Coluna(colunas, posicao));
    colunas == 3 ? InserirValorColunasNomes(nomes, bloco) : InserirValorColunas(nomes, bloco);
}

void TnControlarAssinaturasEtiquetas::Preencher(const QStringList &nomes, const QStringList &textos)
{
    // The last line of a wrapped name in the row before would stay in the sixth label.
    LimparEtiquetasColunas(nomes);
    posicaoEtiqueta = 0;
    for (const QString &texto : textos)
        Report->GetParams().Param(nomes[GetPosicaoEtiqueta()]) = texto;
}

void TnControlarAssinaturasEtiquetas::InserirValorColunaContadorCTB(const TRecImpressao &bloco)
{
    Preencher(Etiquetas(4), {bloco.Linha1, bloco.Linha2, bloco.Linha3, bloco.Linha4});
}

void TnControlarAssinaturasEtiquetas::InserirValorColunas(const QStringList &nomes, const TRecImpressao &bloco)
{
    Preencher(nomes, {Linha(bloco), bloco.Linha1, bloco.Linha2, bloco.Linha3, bloco.Linha4});
}

void TnControlarAssinaturasEtiquetas::InserirValorColunasNomes(const QStringList &nomes, const TRecImpressao &bloco)
{
    const auto [inicio, resto] = FormatarNome(bloco.Linha1);
    QStringList textos{Linha(bloco), inicio, bloco.Linha2, bloco.Linha3, bloco.Linha4};
    if (!resto.isEmpty() && Report->GetParams().ParamExists(nomes.value(5)))
        textos.insert(2, resto);
    Preencher(nomes, textos);
}

std::pair<QString, QString> TnControlarAssinaturasEtiquetas::FormatarNome(const QString &nome)
{
    if (!ConfiguracaoAss().Redimensionar())
        return {nome, {}};
    const QStringList linhas = StrToStrArray(WordWrapString(nome, 38), "\r\n");
    return {linhas.value(0), linhas.value(1)};
}

void TnControlarAssinaturasEtiquetas::VerificarQtdeAssinaturas()
{
    TnAssinaturaConfiguracao &cfg = ConfiguracaoAss();
    if (cfg.QuantidadeAssinaturas == 4) {
        cfg.QtdeImpressaoCompleta = cfg.QtdeColuna = 2;
    } else if (cfg.Registro == 0) {
        cfg.QtdeImpressaoCompleta = cfg.QuantidadeAssinaturas / 3;
        cfg.QtdeColuna = cfg.QtdeImprimiuCompleta() < cfg.QtdeImpressaoCompleta ? 3 : cfg.QuantidadeAssinaturas % 3;
    }
    ++cfg.Registro;
}

void TnControlarAssinaturasEtiquetas::ImprimirDetalhe()
{
    TnAssinaturaConfiguracao &cfg = ConfiguracaoAss();
    if (cfg.Registro == cfg.QtdeColuna) {
        ImprimirBanda();
        cfg.Registro = 0;
        if (cfg.QtdeColuna == 3)
            cfg.SetQtdeImprimiuCompleta(cfg.QtdeImprimiuCompleta() + 1);
    }
    ++cfg.QtdeImpressaoTotal;
    LimparCertificados();
}

void TnControlarAssinaturasEtiquetas::Imprimir(int secao)
{
    const int quebra = ConfiguracaoAss().RecordParams.DetalheQuebra;
    if (quebra && !Report->CSLIsPageEnd() && !Report->CanPrintSection({{secao, 1}, {quebra, 1}})) {
        Report->RepPrintSection(quebra);
        Report->SetCSLIsPageEnd(true);
    }
    Report->RepPrintSection(secao);
}

void TnControlarAssinaturasEtiquetas::ImprimirBanda() { Imprimir(ConfiguracaoAss().RecordParams.Detalhe); }

void TnControlarAssinaturasEtiquetas::ImprimirBandaAux()
{
    if (ConfiguracaoAss().Redimensionar())
        RedimensionarEtiquetaContadorCTB(ConfiguracaoAss().ColunaContadorCTB);
    Imprimir(ConfiguracaoAss().RecordParams.DetalheAux);
}

void TnControlarAssinaturasEtiquetas::LimparEtiquetas() { LimparEtiquetasColunas(Etiquetas(1) + Etiquetas(2) + Etiquetas(3)); }

void TnControlarAssinaturasEtiquetas::LimparCertificados()
{
    if (ConfiguracaoAss().Registro != 0)
        return;
    const QStringList carimbos{"pCertificado1", "pCertificado2", "pCertificado3"};
    LimparEtiquetasColunas(carimbos);
    ControleVisualColunas(carimbos, false);
}
