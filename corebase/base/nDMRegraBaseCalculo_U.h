#pragma once
#include "nClientDataSet.h"
#include "nMathParser.h"

namespace nDMRegraBaseCalculo_U {

/// Computes the formulas that offices write into their registries, and opens the editor in which a person writes them. Each
/// family of formulas has its title, its variables and its functions; a new one is one more member like "loc" and the few
/// operations that its callers need. Only that of fixed assets reads the database.
///
///     TnDMRegraBaseCalculo regra;
///     regra.RegistrarLOC();
///     regra.SetcdsLoc(somas);
///     const double valor = regra.ExecutarFormulaLOC("vlrEvento(12) * 0.1", "SOMAINQUILINO");
class TnDMRegraBaseCalculo {
public:
    TnDMRegraBaseCalculo();

    /// Name and caption of a variable. Whoever computes a family enters its variables; modules made afterwards have them.
    struct TnVariavel {
        QString Nome, Caption;
    };
    static std::vector<TnVariavel> VariaveisLoc, VariaveisFpr, VariaveisCtb, VariaveisFpaArq;
    /// Those of fixed assets; in the enterprise product also "DocAdic" and the code of each additional value of a purchase document.
    static std::vector<TnVariavel> VariaveisPat();

    // The variables with their values, one row in edition: the field is named as the variable and labelled with its caption.
    TnClientDataSet cdsVarFis, cdsVarFisProd, cdsVarCtr, cdsVarLoc, cdsVarFpr, cdsVarCtb, cdsVarFpaArq, cdsVarPat;
    /// The editor doesn't offer it.
    void DeixarFieldOculto(TField &variavel) { variavel.Definicao.Tag = 1; }

    // ---- the values of a fiscal entry
    void RegistrarFIS() { Registrar(fis); }
    void UnRegistrarFIS() { UnRegistrar(fis); }
    void RegistrarFISProd() { RegistrarFields(cdsVarFisProd); }
    /// Formulas read the current row of these fields from now on, such as those of a tax base. They must stay while formulas run.
    void RegistrarFields(const TnClientDataSet &dados);
    /// Over the variables that are registered; an empty formula is 0.
    double ExecutarFormulaFIS(const QString &formula) { return parser.Execute(formula.trimmed()); }
    double ExecutarFormulaFISProd(const QString &formula) { return ExecutarFormulaFIS(formula); }
    /// Whether it can be read and names only what is registered.
    bool ValidarFormulaFIS(const QString &formula) { return Validar(fis, formula); }

    // ---- rentals: vlrEvento(12) is the amount of event 12
    void RegistrarLOC() { Registrar(loc); }
    void UnRegistrarLOC() { UnRegistrar(loc); }
    /// The rows that vlrEvento reads, in the order of the event's code.
    void SetcdsLoc(TnClientDataSet &eventos) { cdsLoc = &eventos; }
    /// vlrEvento reads this column; an event without a row is 0, as is an empty formula.
    double ExecutarFormulaLOC(const QString &formula, const QString &coluna);

    // ---- what tax options take from the books and from the payroll. The programs that write the declarations compute these
    // formulas, and only they know all their variables and functions: here a formula passes when it is well formed.
    void RegistrarCTB() { Registrar(ctb); }
    void RegistrarFPAArq() { Registrar(fpaArq); }
    bool ValidarFormulaCTB(const QString &formula) { return Validar(ctb, formula); }
    bool ValidarFormulaFPA(const QString &formula) { return Validar(fpaArq, formula); }

    // ---- what is wrong with the rule of a posting table is raised
    void ConferirFormulaFIS(const QString &formula) { ConferirRegistrada(fis, formula); }
    void ConferirFormulaCTR(const QString &formula) { ConferirRegistrada(ctr, formula); }
    void ConferirFormulaPAT(const QString &formula) { ConferirRegistrada(pat, formula); }

    // ---- the editor: answers the new formula, or the given one when the person gives up. "tamanho" is what the field holds.
    QString MontarFormulaFIS(const QString &formula, int tamanho = 0) { return Montar(fis, formula, tamanho); }
    QString MontarFormulaCTR(const QString &formula, int tamanho = 0) { return Montar(ctr, formula, tamanho); }
    QString MontarFormulaLOC(const QString &formula, int tamanho = 0) { return Montar(loc, formula, tamanho); }
    QString MontarFormulaFPR(const QString &formula, int tamanho = 0) { return Montar(fpr, formula, tamanho); }
    QString MontarFormulaFpaArq(const QString &formula, int tamanho = 0) { return Montar(fpaArq, formula, tamanho); }
    QString MontarFormulaPAT(const QString &formula, int tamanho = 0) { return Montar(pat, formula, tamanho); }

private:
    friend class TnParamFormula;
    struct TnFuncao {
        QString Nome, Argumento, Caption;
        TnUserFunction Calcular;
    };
    struct TnFamilia {
        QString Titulo;
        TnClientDataSet &Variaveis;
        std::vector<TnFuncao> Funcoes;
        bool OutrosNomes = false; ///< its formulas may name more than these
    };

    void Registrar(const TnFamilia &familia);
    void UnRegistrar(const TnFamilia &familia);
    /// Raises what is wrong with a formula, whatever the values are.
    void Conferir(const TnFamilia &familia, const QString &formula);
    void ConferirRegistrada(const TnFamilia &familia, const QString &formula);
    bool Validar(const TnFamilia &familia, const QString &formula);
    QString Montar(const TnFamilia &familia, const QString &formula, int tamanho);

    TnMathParser parser;
    TnClientDataSet *cdsLoc = nullptr;
    QString colunaLoc;
    TnFamilia fis, ctr, loc, fpr, ctb, fpaArq, pat;
};

}
