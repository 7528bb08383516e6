/*
 * Lets the user write calculation-base formulas in a dialog and runs them through a parser. The
 * constructor builds two families, each a set of variables with its functions. Montar registers
 * one of them with the parser and opens the editor, which accepts a text only after Conferir has
 * parsed it. ExecutarFormulaLOC makes the same check and then calculates, but registers nothing
 * itself, so the names that a formula uses have to be registered before.
 */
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
        // The editor starts from the caller's formula, so confirming it untouched alters at most
        // line breaks and outer blanks.
        AddParam(Formula, {{QStringLiteral("DisplayLabel"), QStringLiteral("Fórmula")}, {QStringLiteral("TipoControle"), QStringLiteral("ntcMemo")}}) = formula;
        TnOpcoes variaveis, funcoes;
        // Each option is a pair: the text to show and the text to insert. A field SALARIO with the
        // caption Salário shows "Salário - SALARIO" and inserts SALARIO.
        for (int i = 0; i < familia.Variaveis.FieldCount(); ++i) {
            const TField &campo = familia.Variaveis.Fields(i);
            variaveis.emplace_back(QStringLiteral("%1 - %2").arg(campo.Caption(), campo.FieldName), campo.FieldName);
        }
        // Inserts the name with its opening parenthesis only: "vlrEvento(" leaves the argument and
        // the closing one to the user.
        const auto oferecer = [&](const QString &nome, const QString &argumentos, const QString &caption) {
            funcoes.emplace_back(QStringLiteral("%1 - %2(%3)").arg(caption, nome, argumentos), nome + u'(');
        };
        for (const auto &funcao : familia.Funcoes)
            oferecer(funcao.Nome, funcao.Argumento, funcao.Caption);
        // These four belong to no family and Registrar doesn't register them: the parser has to
        // know them by itself.
        oferecer(QStringLiteral("IF"), QStringLiteral("condição, valor, senão"), QStringLiteral("Valor Conforme a Condição"));
        oferecer(QStringLiteral("MAX"), QStringLiteral("valor, valor"), QStringLiteral("Maior Valor"));
        oferecer(QStringLiteral("MIN"), QStringLiteral("valor, valor"), QStringLiteral("Menor Valor"));
        oferecer(QStringLiteral("ABS"), QStringLiteral("valor"), QStringLiteral("Valor sem Sinal"));
        Lista(QStringLiteral("pVariavel"), QStringLiteral("Variáveis"), std::move(variaveis));
        Lista(QStringLiteral("pFuncao"), QStringLiteral("Funções"), std::move(funcoes));
    }

    /// Line breaks are for reading while one writes: fields have one line.
    QString Texto() const { return Param(Formula).AsString().replace(u'\n', u' ').trimmed(); }

    void ValidarDado() override
    {
        TnpqPowerParam::ValidarDado();
        // Zero or less means no limit. The length is that of the text Montar returns, not of the
        // raw memo: "A +", a line break and "B " count as 5.
        if (tamanho > 0 && Texto().size() > tamanho)
            throw EnParam(Formula, QStringLiteral("A fórmula tem %1 caracteres, mas só há lugar para %2.").arg(Texto().size()).arg(tamanho));
        try {
            regra.Conferir(Texto());
        } catch (const EnParserError &erro) {
            // Ties the parser's message to the formula field, as the length check does.
            throw EnParam(Formula, erro.Message());
        }
    }
    void DepoisConfigurar(TnFormulario &form) override { form.Tamanho = QSize(900, 300); }

private:
    using TnOpcoes = std::vector<std::pair<QString, QString>>;

    void Lista(const QString &alias, const QString &caption, TnOpcoes opcoes)
    {
        TField &lista = AddParam(alias, {{QStringLiteral("DisplayLabel"), caption}, {QStringLiteral("TipoControle"), QStringLiteral("ntcListBox")}}).Campo;
        // A family without variables shows no empty list. This has to stay before the move below,
        // which takes the options away.
        lista.Definicao.Visible = !opcoes.empty();
        lista.Definicao.NomesValores = std::move(opcoes);
        // Focus goes back to the formula so that typing can continue there.
        lista.Definicao.OnButtonClick = [this](TField &escolha) {
            Form()->InserirTexto(Campo(Formula), escolha.AsString());
            Form()->Focar(Campo(Formula));
        };
    }

    inline static const QString Formula = QStringLiteral("pFormula");
    // Only a reference: the rule object has to outlive the editor.
    TnDMRegraBaseCalculo &regra;
    const int tamanho;
};

// Fill these before an object is constructed: the constructor reads them once, and later entries
// don't reach objects that exist already.
std::vector<TnDMRegraBaseCalculo::TnVariavel> TnDMRegraBaseCalculo::VariaveisLoc, TnDMRegraBaseCalculo::VariaveisFpr;

TnDMRegraBaseCalculo::TnDMRegraBaseCalculo()
    : loc{QStringLiteral("Regra para Base de Cálculo Locação"), cdsVarLoc, {}}, fpr{QStringLiteral("Regra para Base de Cálculo Financeiro"), cdsVarFpr, {}}
{
    const auto criar = [](TnClientDataSet &dados, const std::vector<TnVariavel> &variaveis) {
        for (const TnVariavel &variavel : variaveis)
            dados.AddField(variavel.Nome, ftFMTBcd, 18, 2).DisplayLabel = variavel.Caption;
        if (variaveis.empty())
            return;
        dados.CreateDataSet();
        // One row holds the values of the variables; it is appended but not posted here.
        dados.Append();
    };
    criar(cdsVarLoc, VariaveisLoc);
    criar(cdsVarFpr, VariaveisFpr);
    // Dataset and column are looked up when the formula runs, not now. With the column VALOR,
    // vlrEvento(101) gives VALOR of the row with key 101, and 0 if there is no such row or no
    // dataset. The search moves the cursor of cdsLoc.
    loc.Funcoes = {{QStringLiteral("vlrEvento"), QStringLiteral("código"), QStringLiteral("Valor do Evento Informado"), [this](auto &, auto &codigo) {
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

// Walks the same lists as Registrar, so a family must not change between the two calls or names
// stay behind in the parser.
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
        // The type stays EnParserError, since the editor catches just that one.
        throw EnParserError(QStringLiteral("Problema de sintaxe na fórmula!\n\n") + erro.Message());
    }
}

double TnDMRegraBaseCalculo::ExecutarFormulaLOC(const QString &formula, const QString &coluna)
{
    // Has to be set before Execute, because vlrEvento reads it during the calculation; it keeps
    // its value afterwards.
    colunaLoc = coluna;
    Conferir(formula);
    return parser.Execute(formula);
}

QString TnDMRegraBaseCalculo::Montar(const TnFamilia &familia, const QString &formula, int tamanho)
{
    // Comes before the dialog, whose validation already parses the formula.
    Registrar(familia);
    TnParamFormula editor(*this, familia, formula, tamanho);
    // If the dialog isn't confirmed, the caller gets its own formula back, line breaks included.
    return SolicitarParametros(editor, familia.Titulo) ? editor.Texto() : formula;
}

}
