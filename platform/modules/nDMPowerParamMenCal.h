#pragma once
#include "nDMPowerParam.h"

/// A step of a calculation, as it is explained to a person.
struct TnItemMemCalc {
    QString Descricao;
    double Valor = 0;
};

/// A calculation that can say how it came to its result, and that may owe the portal a report.
class TnDMPowerParamMenCal : public TnDMPowerParamInterno {
public:
    virtual QString GetDescrisaoMemCalc() const = 0;
    virtual QString GetNomeArqMemCalc() const = 0;
    virtual std::optional<TnItemMemCalc> GetItemMemCalcApuracao(double valor) = 0;
    virtual void ConfigurarItensMemCalc() = 0;

    /// Where the portal's answers go.
    virtual TnTreeNode *GetTreeNodeApuracao() = 0;
    /// Whoever says yes names the report and its complement.
    virtual bool GerarServicoDecorrente() const = 0;
    virtual QString GetRelatorioID() const { throw Exception(ClassName() + " não informa o relatório do serviço decorrente."); }
    virtual QString GetComplemento() const { return {}; }
};
