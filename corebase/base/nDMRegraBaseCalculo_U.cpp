#include "nDMRegraBaseCalculo_U.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"

namespace nDMRegraBaseCalculo_U {

/// Asks for a formula. Beside it stands what it may name: Enter or a double click writes that at the cursor.
class TnParamFormula final : public TnpqPowerParam {
public:
    TnParamFormula(TnDMRegraBaseCalculo &regra, const TnDMRegraBaseCalculo::TnFamilia &familia, const QString &formula, int tamanho)
        : regra(regra), tamanho(tamanho)
    {
        AddParam(Formula, {{"DisplayLabel", "Fórmula"}, {"TipoControle", "ntcMemo"}}) = formula;
        TnOpcoes variaveis, funcoes;
        for (int i = 0; i < familia.Variaveis.FieldCount(); ++i) {
            const TField &campo = familia.Variaveis.Fields(i);
            if (campo.Definicao.Tag != 1)
                variaveis.emplace_back(QString("%1 - %2").arg(campo.Caption(), campo.FieldName), campo.FieldName);
        }
        const auto oferecer = [&](const QString &nome, const QString &argumentos, const QString &caption) {
            funcoes.emplace_back(QString("%1 - %2(%3)").arg(caption, nome, argumentos), nome + u'(');
        };
        for (const auto &funcao : familia.Funcoes)
            oferecer(funcao.Nome, funcao.Argumento, funcao.Caption);
        oferecer("IF", "condição, valor, senão", "Valor Conforme a Condição");
        oferecer("MAX", "valor, valor", "Maior Valor");
        oferecer("MIN", "valor, valor", "Menor Valor");
        oferecer("ABS", "valor", "Valor sem Sinal");
        Lista("pVariavel", "Variáveis", std::move(variaveis));
        Lista("pFuncao", "Funções", std::move(funcoes));
    }

    /// Line breaks are for reading while one writes: fields have one line.
    QString Texto() const { return Param(Formula).AsString().replace(u'\n', u' ').trimmed(); }

    void ValidarDado() override
    {
        TnpqPowerParam::ValidarDado();
        if (tamanho > 0 && Texto().size() > tamanho)
            throw EnParam(Formula, QString("A fórmula tem %1 caracteres, mas só há lugar para %2.").arg(Texto().size()).arg(tamanho));
        try {
            regra.Conferir(Texto());
        } catch (const EnParserError &erro) {
            throw EnParam(Formula, erro.Message());
        }
    }
    void DepoisConfigurar(TnFormulario &form) override { form.Tamanho = QSize(900, 300); }

private:
    using TnOpcoes = std::vector<std::pair<QString, QString>>;

    void Lista(const QString &alias, const QString &caption, TnOpcoes opcoes)
    {
        TField &lista = AddParam(alias, {{"DisplayLabel", caption}, {"TipoControle", "ntcListBox"}}).Campo;
        lista.Definicao.Visible = !opcoes.empty();
        lista.Definicao.NomesValores = std::move(opcoes);
        lista.Definicao.OnButtonClick = [this](TField &escolha) {
            Form()->InserirTexto(Campo(Formula), escolha.AsString());
            Form()->Focar(Campo(Formula));
        };
    }

    inline static const QString Formula = "pFormula";
    TnDMRegraBaseCalculo &regra;
    const int tamanho;
};

static const std::vector<TnDMRegraBaseCalculo::TnVariavel> VariaveisFis = {
    {"vlrContabil", "Valor Contábil"},
    {"vlrContICMS", "Valor Contábil do ICMS"},
    {"vlrContISS", "Valor Contábil do ISS"},
    {"bsICMS", "Base do ICMS"},
    {"vlrICMS", "Valor do ICMS"},
    {"IseICMS", "Isentas do ICMS"},
    {"outICMS", "Outras do ICMS"},
    {"bsIPI", "Base do IPI"},
    {"vlrIPI", "Valor do IPI"},
    {"iseIPI", "Isentas do IPI"},
    {"outIPI", "Outras do IPI"},
    {"bsISS", "Base do ISS"},
    {"vlrISS", "Valor do ISS"},
    {"iseISS", "Isentas do ISS"},
    {"outISS", "Outras do ISS"},
    {"bsCompl", "Base Complementar"},
    {"vlrCompl", "Valor Complementar"},
    {"bsSubTribut", "Base da Substituição Tributária"},
    {"vlrSubTribut", "Valor da Substituição Tributária"},
    {"bsFunRural", "Base do Funrural"},
    {"vlrFunRural", "Valor do Funrural"},
    {"bsPISOutros", "Base do PIS"},
    {"vlrPISOutros", "Valor do PIS"},
    {"vlrAjustePis", "Ajuste do PIS"},
    {"bsCOFINSOutros", "Base da COFINS"},
    {"vlrCOFINSOutros", "Valor da COFINS"},
    {"vlrAjusteCofins", "Ajuste da COFINS"},
    {"vlrReceitaPISCOFINS", "Receita de PIS e COFINS"},
    {"bsINSSret", "Base do INSS Retido"},
    {"vlrINSSret", "INSS Retido"},
    {"bsISQNret", "Base do ISSQN Retido"},
    {"vlrISQNret", "ISSQN Retido"},
    {"bsIRRFret", "Base do IRRF Retido"},
    {"vlrIRRFret", "IRRF Retido"},
    {"bsPISret", "Base do PIS Retido"},
    {"vlrPISret", "PIS Retido"},
    {"bsCOFINSret", "Base da COFINS Retida"},
    {"vlrCOFINSret", "COFINS Retida"},
    {"bsCSLLret", "Base da CSLL Retida"},
    {"vlrCSLLret", "CSLL Retida"},
    {"bsIRPJret", "Base do IRPJ Retido"},
    {"vlrIRPJret", "IRPJ Retido"},
    {"vlrDupPago", "Valor Pago da Duplicata"},
    {"vlrDupJuros", "Juros da Duplicata"},
    {"vlrDupMulta", "Multa da Duplicata"},
    {"vlrDupDesconto", "Desconto da Duplicata"},
    {"vlrDupTarifa", "Tarifa da Duplicata"},
    {"vlrAcrescimoFin", "Acréscimo Financeiro"},
    {"vlrICMSCred", "ICMS Creditado"},
    {"vlrICMSNCred", "ICMS Não Creditado"},
    {"vlrDesc", "Desconto"},
    {"vlrAbat", "Abatimento Não Tributado"},
    {"vlrFrete", "Frete"},
    {"vlrSeguro", "Seguro"},
    {"vlrOutrDesp", "Outras Despesas"},
    {"vlrAnexo", "Valor do Anexo"},
    {"vlrPedagio", "Pedágio"},
    {"AliquotaICMSProd", "Alíquota do ICMS do Produto"},
    {"AliquotaLCTOFISICMS", "Alíquota do ICMS do Lançamento"},
    {"bsSubTributRet", "Base da Substituição Retida"},
    {"vlrSubTributRet", "Substituição Retida"},
    {"vlrSubTributRetFCP", "FCP da Substituição Retida"},
    {"aliqICMSEfetivo", "Alíquota do ICMS Efetivo"},
    {"bsICMSEfetivoPercReducao", "Redução da Base do ICMS Efetivo"},
    {"bsICMSEfetivo", "Base do ICMS Efetivo"},
    {"vlrICMSEfetivo", "Valor do ICMS Efetivo"},
    {"vlrICMSSubstituido", "ICMS do Substituído"},
};

static const std::vector<TnDMRegraBaseCalculo::TnVariavel> VariaveisCtr = {
    {"vlrDebito", "Valor do Débito"},
    {"vlrCredito", "Valor do Crédito"},
    {"vlrJuros", "Juros"},
    {"vlrMulta", "Multa"},
    {"vlrGPSSegurado", "GPS dos Segurados"},
    {"vlrGPSEmpresa", "GPS da Empresa"},
    {"vlrGPSTerceiro", "GPS de Terceiros"},
    {"vlrGPSDeducao", "Deduções da GPS"},
    {"vlrGPSCompensacaoMObra", "Compensação de Mão de Obra da GPS"},
    {"vlrGPSCompensacao", "Compensação da GPS"},
};

std::vector<TnDMRegraBaseCalculo::TnVariavel> TnDMRegraBaseCalculo::VariaveisLoc, TnDMRegraBaseCalculo::VariaveisFpr;

TnDMRegraBaseCalculo::TnDMRegraBaseCalculo()
    : fis{"Regra para Base de Cálculo Fiscal", cdsVarFis, {}}, ctr{"Regra para Base de Cálculo Controle de Tributos", cdsVarCtr, {}},
      loc{"Regra para Base de Cálculo Locação", cdsVarLoc, {}}, fpr{"Regra para Base de Cálculo Financeiro", cdsVarFpr, {}}
{
    const auto criar = [](TnClientDataSet &dados, const std::vector<TnVariavel> &variaveis) {
        for (const TnVariavel &variavel : variaveis)
            dados.AddField(variavel.Nome, ftFMTBcd, 18, 2).DisplayLabel = variavel.Caption;
        if (variaveis.empty())
            return;
        dados.CreateDataSet();
        dados.Append();
    };
    criar(cdsVarFis, VariaveisFis);
    criar(cdsVarCtr, VariaveisCtr);
    criar(cdsVarLoc, VariaveisLoc);
    criar(cdsVarFpr, VariaveisFpr);
    loc.Funcoes = {{"vlrEvento", "código", "Valor do Evento Informado", [this](auto &, auto &codigo) {
                        return cdsLoc && cdsLoc->FindKey({codigo[0]}) ? cdsLoc->FieldByName(colunaLoc).AsFloat() : 0;
                    }}};
}

void TnDMRegraBaseCalculo::Registrar(const TnFamilia &familia)
{
    for (int i = 0; i < familia.Variaveis.FieldCount(); ++i)
        parser.RegisterField(familia.Variaveis.Fields(i).FieldName, familia.Variaveis.Fields(i));
    for (const TnFuncao &funcao : familia.Funcoes)
        parser.RegisterUserFunction(funcao.Nome, funcao.Calcular, 1, 1);
}

void TnDMRegraBaseCalculo::UnRegistrar(const TnFamilia &familia)
{
    for (int i = 0; i < familia.Variaveis.FieldCount(); ++i)
        parser.UnregisterField(familia.Variaveis.Fields(i).FieldName);
    for (const TnFuncao &funcao : familia.Funcoes)
        parser.UnregisterUserFunction(funcao.Nome);
}

void TnDMRegraBaseCalculo::Conferir(const QString &formula)
{
    try {
        parser.Conferir(formula);
    } catch (const EnParserError &erro) {
        throw EnParserError("Problema de sintaxe na fórmula!\n\n" + erro.Message());
    }
}

double TnDMRegraBaseCalculo::ExecutarFormulaLOC(const QString &formula, const QString &coluna)
{
    colunaLoc = coluna;
    Conferir(formula);
    return parser.Execute(formula);
}

QString TnDMRegraBaseCalculo::Montar(const TnFamilia &familia, const QString &formula, int tamanho)
{
    Registrar(familia);
    TnParamFormula editor(*this, familia, formula, tamanho);
    return SolicitarParametros(editor, familia.Titulo) ? editor.Texto() : formula;
}

}
