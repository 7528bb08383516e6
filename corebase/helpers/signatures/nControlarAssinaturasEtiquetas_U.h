#pragma once
#include "nAssinaturaConfiguracao_U.h"

/// The texts of one block.
struct TRecImpressao {
    QString Linha1, Linha2, Linha3, Linha4; ///< the name, and what follows it
    QString UtilizaLinha;                   ///< "1" rules a line above them
};

/// Lays signature blocks out in rows of one, two or three. The report has the labels "pAssinatura10" … "pAssinatura15" for the first
/// column, "…20" for the middle one and "…30" for the last, and "pAssinatura41" … "pAssinatura44" for the accounting accountant.
class TnControlarAssinaturasEtiquetas {
public:
    explicit TnControlarAssinaturasEtiquetas(TnrwReport *report) : Report(report) {}
    TnrwReport *Report;

    /// The label names of a column; 4 is the accounting accountant's.
    static QStringList Etiquetas(int coluna);
    /// The column of a block by its row's count of columns: one stands in the middle, two at the sides.
    static int Coluna(int colunas, int posicao) { return colunas == 1 ? 2 : colunas == 2 ? 2 * posicao - 1 : posicao; }
    bool GetPageOrientationPortrait() const;
    int GetPosicaoEtiqueta() { return posicaoEtiqueta++; }

    // Names that the report doesn't have are passed over.
    void RedimensionarEtiquetas(const QStringList &nomes, int left, int width);
    void ControleVisualColunas(const QStringList &nomes, bool visivel);
    void LimparEtiquetasColunas(const QStringList &nomes);

    void Redimensionar(int colunas);
    void Redimensionar1Coluna() { Redimensionar(1); }
    void Redimensionar2Colunas() { Redimensionar(2); }
    void Redimensionar3Colunas() { Redimensionar(3); }
    void RedimensionarEtiquetaContadorCTB(int colunas);
    void Habilitar(int colunas);
    void Habilitar1Coluna() { Habilitar(1); }
    void Habilitar2Colunas() { Habilitar(2); }
    void Habilitar3Colunas() { Habilitar(3); }

    void InserirValor(int colunas, int posicao, const TRecImpressao &bloco);
    void InserirValorColuna1(const TRecImpressao &bloco) { InserirValor(1, 1, bloco); }
    void InserirValorColuna2(int posicao, const TRecImpressao &bloco) { InserirValor(2, posicao, bloco); }
    void InserirValorColuna3(int posicao, const TRecImpressao &bloco) { InserirValor(3, posicao, bloco); }
    void InserirValorColunaContadorCTB(const TRecImpressao &bloco);
    void InserirValorColunas(const QStringList &nomes, const TRecImpressao &bloco);
    /// A long name takes two labels where the column has a sixth one.
    void InserirValorColunasNomes(const QStringList &nomes, const TRecImpressao &bloco);
    static std::pair<QString, QString> FormatarNome(const QString &nome);

    /// Before each block: gives it its place, in a new row where need be.
    void VerificarQtdeAssinaturas();
    /// After each block: prints the row that it completes.
    void ImprimirDetalhe();
    void ImprimirBanda();
    void ImprimirBandaAux();
    void LimparEtiquetas();
    void LimparCertificados();

private:
    void Preencher(const QStringList &nomes, const QStringList &textos);
    void Imprimir(int secao);
    int posicaoEtiqueta = 0;
};
