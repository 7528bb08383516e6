#pragma once
#include "nClientDataSet.h"
#include "nMathParser.h"

namespace nFisRegraCalculoApuracao_U {

/// Computes the formulas of an assessment's lines, which may read other lines of this period and of earlier ones:
///     apurSOMA(classification, first order, last order [, first date, last date [, only positive]])
///     apurOPER(classification, order [, date])
/// Lines have INDCLASSIF, ORDEM, CODIGOOPERACAOFIS and VALORTOTAL, earlier ones DATATOTAL too.
class TnFisRegraCalculoApuracao {
public:
    TnFisRegraCalculoApuracao();
    virtual ~TnFisRegraCalculoApuracao() = default;
    TnFisRegraCalculoApuracao(const TnFisRegraCalculoApuracao &) = delete;

    // The rows stay the owner's: what it computes meanwhile is seen at once.
    void SetcdsApuracao(TnClientDataSet &linhas);
    void SetcdsApuracaoAnt(TnClientDataSet &linhas);
    std::unique_ptr<TnClientDataSet> cdsApuracao, cdsApuracaoCodigoOper, cdsApuracaoAnt, cdsApuracaoAntCodigoOper;

    void SetVariavelRegra(const QString &nome, const Variant &valor) { LstVariaveisRegra[nome] = valor; }
    /// Missing when it was never set.
    Variant GetSetVariavelRegra(const QString &nome) const;

    /// Before current lines are read, so that the owner can compute them first.
    std::function<void(int classificacao, int de, int ate)> OnVerifApurarRecursiva;
    void VerifApurarRecursiva(int classificacao, int de, int ate) const;

    double ExecutarFormulaApuracao(const QString &formula, TnMathParser *outro = nullptr);
    /// Whether it can be computed; no line is computed for it.
    bool ValidarFormulaApuracao(const QString &formula, TnMathParser *outro = nullptr);

    virtual void RegistrarRegrasApuracao();
    virtual void UnRegistrarRegrasApuracao();

protected:
    using TnArgumentos = const TnExtendedArray &;
    void Registrar(const QString &nome, int minimo, int maximo, std::function<double(TnArgumentos)> funcao);
    static std::unique_ptr<TnClientDataSet> Cursor(TnClientDataSet &linhas, const QString &ordem);
    /// The values of the rows between two keys; none without rows.
    static std::vector<double> Valores(TnClientDataSet *linhas, const VariantList &de, const VariantList &ate,
                                       const char *campo = "VALORTOTAL");
    static double Soma(const std::vector<double> &valores, bool soPositivos = false);
    /// A line of this period or, with a date, the last one of that period.
    double Linha(TnClientDataSet *atuais, TnClientDataSet *anteriores, TnArgumentos a, qsizetype chave) const;

private:
    double apurSOMA(TnArgumentos a) const;

    TnMathParser FMathParser;
    QStringList funcoes;
    std::map<QString, Variant> LstVariaveisRegra;
    bool FValidando = false;
};

}

namespace nFisRegraCalculoApuracaoECF_U {

/// Adds what the ECF's formulas read: balances of the reference chart, lines by their operation, and the options of the period.
class TnFisRegraCalculoApuracaoECF : public nFisRegraCalculoApuracao_U::TnFisRegraCalculoApuracao {
public:
    TnFisRegraCalculoApuracaoECF() { TnFisRegraCalculoApuracaoECF::RegistrarRegrasApuracao(); }
    void RegistrarRegrasApuracao() override;

    /// CODIGOCONTA and SaldoAtual.
    void SetcdsPlanoRefer(TnClientDataSet &plano) { curPlanoRefer = Cursor(plano, "CODIGOCONTA"); }
    std::unique_ptr<TnClientDataSet> curPlanoRefer;
};

}
