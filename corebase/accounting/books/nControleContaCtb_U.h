#pragma once
#include "nDMPowerParam.h"

class TnFrmConGridRapida;

namespace nControleContaCtb_U {

/// Lets a person find an account of the chosen company's chart from a field or parameter: by typing a part of its description
/// or nickname in the place of its number, or with the field's button. Set the field and the switches, then call
/// CriarControleConta; the module keeps the control as long as the field can be typed in.
class TnControleContaCtb {
public:
    TnControleContaCtb() = default;
    TnControleContaCtb(const TnControleContaCtb &) = delete;

    TField *ContaCtb = nullptr;
    TField *ContaCtbProcesso = nullptr; ///< the field of a process's parameter
    bool UtilizarConsultaTec = false;   ///< typed texts only: the button stays as it is
    bool EhControlePatrimonial = false; ///< accounts of fixed assets only
    bool EhProcesso = false;            ///< it serves ContaCtbProcesso

    void SetContaCtb(TField &campo) { ContaCtb = &campo; }
    void SetContaCtbProcesso(const TnpqParamItem &param) { ContaCtbProcesso = &param.Campo; }
    void SetUtilizarConsultaTec(bool sim) { UtilizarConsultaTec = sim; }
    void SetEhControlePatrimonial(bool sim) { EhControlePatrimonial = sim; }
    void SetEhProcesso(bool sim) { EhProcesso = sim; }

    /// A text handler that the field has already goes on running, after the control's.
    void CriarControleConta();
    /// Gives the field the only account that has the text, or lets the person choose among several, and answers how many have
    /// it. Every account has the empty text. Raises when there is none.
    int ProcurarConta(const QString &texto);
    /// The list to choose from, still without rows.
    static std::unique_ptr<TnFrmConGridRapida> CriarConsulta();

    void FContaCtbOnSetText(TField &campo, const QString &texto);
    void nSpeedButtonContaClick() { ProcurarConta({}); }

private:
    int Listar(const QString &texto, TnClientDataSet &lista) const;
    void Atribuir(const TnClientDataSet &conta) const;

    std::function<void(TField &, const QString &)> onSetText;
};

}
