#include "nFisRegraCalculoApuracao_U.h"
#include "nExcecoes.h"
#include "nUtil.h"
#include <QScopedValueRollback>

namespace nFisRegraCalculoApuracao_U {

TnFisRegraCalculoApuracao::TnFisRegraCalculoApuracao()
{
    FMathParser.Owner = this;
    TnFisRegraCalculoApuracao::RegistrarRegrasApuracao();
}

std::unique_ptr<TnClientDataSet> TnFisRegraCalculoApuracao::Cursor(TnClientDataSet &linhas, const QString &ordem)
{
    auto cursor = std::make_unique<TnClientDataSet>();
    cursor->CloneCursor(linhas);
    cursor->SetIndexFieldNames(ordem);
    return cursor;
}

void TnFisRegraCalculoApuracao::SetcdsApuracao(TnClientDataSet &linhas)
{
    cdsApuracao = Cursor(linhas, "INDCLASSIF;ORDEM");
    cdsApuracaoCodigoOper = Cursor(linhas, "INDCLASSIF;CODIGOOPERACAOFIS");
}

void TnFisRegraCalculoApuracao::SetcdsApuracaoAnt(TnClientDataSet &linhas)
{
    cdsApuracaoAnt = Cursor(linhas, "INDCLASSIF;ORDEM;DATATOTAL");
    cdsApuracaoAntCodigoOper = Cursor(linhas, "INDCLASSIF;CODIGOOPERACAOFIS;DATATOTAL");
}

Variant TnFisRegraCalculoApuracao::GetSetVariavelRegra(const QString &nome) const
{
    const auto variavel = LstVariaveisRegra.find(nome);
    return variavel == LstVariaveisRegra.end() ? Variant() : variavel->second;
}

void TnFisRegraCalculoApuracao::VerifApurarRecursiva(int classificacao, int de, int ate) const
{
    if (!FValidando && OnVerifApurarRecursiva)
        OnVerifApurarRecursiva(classificacao, de, ate);
}

double TnFisRegraCalculoApuracao::ExecutarFormulaApuracao(const QString &formula, TnMathParser *outro)
{
    return formula.isEmpty() ? 0 : (outro ? *outro : FMathParser).Execute(formula);
}

bool TnFisRegraCalculoApuracao::ValidarFormulaApuracao(const QString &formula, TnMathParser *outro)
{
    const QScopedValueRollback validando(FValidando, true);
    try {
        ExecutarFormulaApuracao(formula, outro);
        return true;
    } catch (const Exception &) {
        return false;
    }
}

std::vector<double> TnFisRegraCalculoApuracao::Valores(TnClientDataSet *linhas, const VariantList &de, const VariantList &ate,
                                                       const char *campo)
{
    std::vector<double> valores;
    if (!linhas)
        return valores;
    const TField &valor = linhas->FieldByName(campo);
    linhas->SetRange(de, ate);
    for (linhas->First(); !linhas->Eof(); linhas->Next())
        valores.push_back(valor.AsFloat());
    linhas->CancelRange();
    return valores;
}

double TnFisRegraCalculoApuracao::Soma(const std::vector<double> &valores, bool soPositivos)
{
    double soma = 0;
    for (const double valor : valores)
        if (!soPositivos || valor > 0)
            soma += valor;
    return soma;
}

double TnFisRegraCalculoApuracao::apurSOMA(TnArgumentos a) const
{
    const int classificacao = int(Round(a[0])), de = int(Round(a[1])), ate = int(Round(a[2]));
    const bool soPositivos = a.value(5) != 0;
    double soma = 0;
    if (a.size() > 3) {
        const TDateTime inicio(a[3]), fim(a.value(4));
        // The dates hold for every order, not only for the first and the last one.
        if (cdsApuracaoAnt) {
            TnClientDataSet &linhas = *cdsApuracaoAnt;
            linhas.SetRange({classificacao, de, inicio}, {classificacao, ate, fim});
            for (linhas.First(); !linhas.Eof(); linhas.Next())
                if (const TDateTime data = linhas["DATATOTAL"].AsDateTime(); data >= inicio && data <= fim)
                    soma += Soma({linhas["VALORTOTAL"].AsFloat()}, soPositivos);
            linhas.CancelRange();
        }
        if (GetSetVariavelRegra("PERIODO_ATUAL").AsDateTime() != fim)
            return soma;
    }
    VerifApurarRecursiva(classificacao, de, ate);
    return soma + Soma(Valores(cdsApuracao.get(), {classificacao, de}, {classificacao, ate}), soPositivos);
}

double TnFisRegraCalculoApuracao::Linha(TnClientDataSet *atuais, TnClientDataSet *anteriores, TnArgumentos a, qsizetype chave) const
{
    VariantList linha = {Round(a[0]), Round(a[chave])};
    if (a.size() == chave + 1) {
        VerifApurarRecursiva(int(Round(a[0])), int(Round(a[1])), int(Round(a[1])));
        return Soma(Valores(atuais, linha, linha));
    }
    linha.push_back(TDateTime(a[chave + 1]));
    const std::vector<double> valores = Valores(anteriores, linha, linha);
    return valores.empty() ? 0 : valores.back();
}

void TnFisRegraCalculoApuracao::Registrar(const QString &nome, int minimo, int maximo, std::function<double(TnArgumentos)> funcao)
{
    FMathParser.RegisterUserFunction(nome, [funcao](TnMathParser &, TnArgumentos a) { return funcao(a); }, minimo, maximo);
    if (!funcoes.contains(nome))
        funcoes << nome;
}

void TnFisRegraCalculoApuracao::RegistrarRegrasApuracao()
{
    // MIN and MAX are the evaluator's own.
    Registrar("apurSOMA", 3, 6, [this](TnArgumentos a) { return apurSOMA(a); });
    Registrar("apurOPER", 2, 3, [this](TnArgumentos a) { return Linha(cdsApuracao.get(), cdsApuracaoAnt.get(), a, 1); });
}

void TnFisRegraCalculoApuracao::UnRegistrarRegrasApuracao()
{
    for (const QString &nome : std::exchange(funcoes, {}))
        FMathParser.UnregisterUserFunction(nome);
}

}

namespace nFisRegraCalculoApuracaoECF_U {

void TnFisRegraCalculoApuracaoECF::RegistrarRegrasApuracao()
{
    TnFisRegraCalculoApuracao::RegistrarRegrasApuracao();
    Registrar("refSAT", 1, 1,
              [this](TnArgumentos a) { return Soma(Valores(curPlanoRefer.get(), {Round(a[0])}, {Round(a[0])}, "SaldoAtual")); });
    Registrar("apurOPERCODIGO", 3, 4,
              [this](TnArgumentos a) { return Linha(cdsApuracaoCodigoOper.get(), cdsApuracaoAntCodigoOper.get(), a, 2); });
    for (const char *nome :
         {"MESES_PERIODO", "PERIODO_ATUAL", "MES_APURACAO", "APURA_FIM_TRIMESTRE", "PROVISIONAR_CTB", "IND_ALIQ_CSLL", "CONTR_SLD_RETIDO"})
        Registrar(nome, 0, 0, [this, nome](TnArgumentos) {
            const Variant valor = GetSetVariavelRegra(nome);
            return valor.Kind() == Variant::Data ? valor.AsDateTime().Dias() : valor.AsFloat();
        });
    for (const char *nome : {"COD_QUALIF_PJ", "REGIME_APUR"})
        Registrar(nome, 1, 1, [this, nome](TnArgumentos a) { return a[0] == double(GetSetVariavelRegra(nome).AsInteger()); });
    Registrar("BALRED", 1, 1, [this](TnArgumentos a) {
        const QString texto = GetSetVariavelRegra("BALRED").AsString();
        return !texto.isEmpty() && a[0] == texto[0].unicode();
    });
}

}
