#pragma once
#include "nEventosDoControle.h"
#include <QString>
#include <memory>
#include <vector>

class TField;
namespace nControleConsulta_U {
class TnFrmListaAgrupada;
}

namespace nControleCFOP {

struct TRecCFOP {
    int64_t Codigo = 0;
    QString Descricao;
    double Aliquota = 0;
};

/// Joins the fields of a CFOP and its rate, "5102 / 17,00", with one list of the pairs that a fiscal entry of the chosen company
/// has, and warns when the person leaves them with another pair. Set the fields and the movement, and call CriarControleCFOP in
/// DepoisConfigurar.
class TnControleCFOP {
public:
    TnControleCFOP() = default;
    TnControleCFOP(const TnControleCFOP &) = delete;

    TField *CodigoCFOP = nullptr, *AliquotaCFOP = nullptr;
    TField *ChaveLcto = nullptr; ///< without it, or its value, the list has the pairs of all entries
    int TipoMovimento = 0;       ///< 1 incoming, 2 outgoing
    void SetCodigoCFOP(TField &campo) { CodigoCFOP = &campo; }
    void SetAliquotaCFOP(TField &campo) { AliquotaCFOP = &campo; }
    void SetChaveLcto(TField &campo) { ChaveLcto = &campo; }
    void SetTipoMovimento(int tipo) { TipoMovimento = tipo; }

    /// The list keeps to the kinds of tax from the lowest to the highest of these; without any, from 1 to 3.
    void AddTipoImposto(int tipo) { tiposImposto.push_back(tipo); }
    void LimparTipoImposto() { tiposImposto.clear(); }
    /// Mode 1 is the lowest, 2 the highest.
    int RetornarMinMaxTipoImposto(int padrao, int modo) const;

    /// Exit handlers that the fields have already go on running, after the control's.
    void CriarControleCFOP();
    bool ValidarLctoFisCFOPExiste() const;

    void nSpeedButtonCFOPClick();
    // Half a pair is cleared when the person leaves it.
    void OnExitCFOP();
    void OnExitAliquotaCFOP();

    /// The empty list, and what fills it anew from the database.
    std::unique_ptr<nControleConsulta_U::TnFrmListaAgrupada> CriarCDS();
    void actRefresh(nControleConsulta_U::TnFrmListaAgrupada &frm) const { Listar(frm, GetListaCFOPLctoFisCFOP()); }
    /// For a grid the second of these, else the first.
    std::vector<TRecCFOP> GetListaCFOP() const;
    std::vector<TRecCFOP> GetListaCFOPLctoFisCFOP() const;
    /// The lines of the entry as the maintenance window has them, written or not; the stored ones while it shows another entry.
    std::vector<TRecCFOP> GetListaCFOPTelaManutencao() const;
    static QString GetDescricaoCFOP(int64_t cfop);

    QString GetFieldNameChaveLcto() const { return PorMovimento("CHAVELCTOFISENT", "CHAVELCTOFISSAI"); }
    QString GetTableNameLctoFisCFOP() const { return PorMovimento("LCTOFISENTCFOP", "LCTOFISSAICFOP"); }
    QString GetDMNameLctoFisCFOP() const { return TipoMovimento == 1 ? "TnFisDCLctoFisEntCFOP" : "TnFisDCLctoFisSaiCFOP"; }

private:
    QString PorMovimento(const char *entrada, const char *saida) const
    {
        return TipoMovimento == 1 ? entrada : TipoMovimento == 2 ? saida : "";
    }
    void ValidarConfigControleCFOP() const;
    int64_t Chave() const;
    void Listar(nControleConsulta_U::TnFrmListaAgrupada &frm, const std::vector<TRecCFOP> &pares) const;
    void ConferirPar(bool limparMetade);

    std::vector<int> tiposImposto;
    const TField *comSaida = nullptr; ///< the code whose pair has the exit handlers
    TnEventosDoControle eventos;
};

}
