#pragma once
#include "nControlarAssinaturasEtiquetas_U.h"

/// One signer's block. It outlives the row that it was made from, and is printed again.
struct TnImpressaoAssinaturas : TRecImpressao {
    Variant Assinatura; ///< the bytes of the image, or the text of the certificate
    QString TipoContador;
};

/// The signature blocks of a report's partners, or those of its accountants:
///     lista.LimparListaObjetos();
///     lista.InserirSocios(*ConfiguracaoAss().FDadosSocio);
///     lista.ImprimirAssinaturas();
class TnListarAssinaturasBase {
public:
    TnListarAssinaturasBase() : FControleImpressao(ConfiguracaoAss().RecordParams._AReport) {}
    virtual ~TnListarAssinaturasBase() = default;

    void InserirSocios(TnClientDataSet &socios);
    void InserirContadores(TnClientDataSet &contadores);
    void ImprimirAssinaturas();
    /// The accounting accountant's section, when the list has his block.
    void ImprimirContadorResponsavel();
    void LimparListaObjetos();

    void AdicionarObjetoImpressao(TnImpressaoAssinaturas bloco, const QString &tipo);
    static void AtualizarQtdeAssinaturas(const QString &tipo);
    static TRecImpressao CarregarRecordImpressao(const TnImpressaoAssinaturas &bloco);
    static void SetTipoContador(const QString &tipo);
    void ImprimirContadorCTB();

    // For the open row.
    void HabilitarEtiqueta() { FControleImpressao.Habilitar(ConfiguracaoAss().QtdeColuna); }
    void RedimensionarColunas() { FControleImpressao.Redimensionar(ConfiguracaoAss().QtdeColuna); }
    void InserirValorColuna(const TnImpressaoAssinaturas &bloco);

protected:
    // What a block shows beside its texts.
    virtual Variant LerAssinatura(const QString & /*titulo*/, const TnClientDataSet & /*linha*/) { return {}; }
    virtual void MostrarAssinatura(const Variant &, int /*colunas*/, int /*posicao*/) {}
    /// Between two rows.
    virtual void LimparVariaveis() { FControleImpressao.LimparCertificados(); }

    TnControlarAssinaturasEtiquetas FControleImpressao;

private:
    TnImpressaoAssinaturas LerBloco(TnClientDataSet &linha, const QString &papel, const QString &linha2);
    std::vector<TnImpressaoAssinaturas> blocos;
    std::optional<TnImpressaoAssinaturas> contadorCTB;
};

/// Texts alone.
class TnListarAssinaturaNormal : public TnListarAssinaturasBase {};

/// With the accountants' stored signatures, in the report's images "Imagem1" to "Imagem3".
class TnListarAssinaturaImagem : public TnListarAssinaturasBase {
public:
    void HabilitarColunas() { HabilitarEtiqueta(); }
    void InserirValorColunas(const TnImpressaoAssinaturas &bloco) { InserirValorColuna(bloco); }

protected:
    Variant LerAssinatura(const QString &titulo, const TnClientDataSet &linha) override;
    void MostrarAssinatura(const Variant &assinatura, int colunas, int posicao) override;
    void LimparVariaveis() override;
};

/// With the stamp of a certificate that the person chooses for each signer, in "pCertificado1" to "pCertificado3".
class TnListarAssinaturaCertificadoDigital : public TnListarAssinaturasBase {
public:
    /// Empty when none is chosen.
    static QString CarregarAssinaturas(const QString &titulo);

protected:
    Variant LerAssinatura(const QString &titulo, const TnClientDataSet &) override { return CarregarAssinaturas(titulo); }
    void MostrarAssinatura(const Variant &assinatura, int colunas, int posicao) override;
};

/// The list for a report's TipoAssinaturaSocio or TipoAssinaturaContador.
std::unique_ptr<TnListarAssinaturasBase> CriarListaAssinaturas(int tipo);
