#pragma once
#include "nDateTime.h"
#include <vector>

namespace nFisLctoFisControleModalidadeFrete_U {

struct TnModalidadeFrete {
    QString Descricao;
    int ValorDB;
    int ValorReal = -1;

    /// "CIF=1"
    QString MontarDescricaoModalidadeComboxBox() const { return Descricao + '=' + QString::number(ValorDB); }
};
using TnListaModalidadeFrete = std::vector<TnModalidadeFrete>;

/// Who pays the freight. Fiscal entries store 0 a third party, 1 the sender, 2 the recipient, 9 nobody and, since 2018, 3 and 4
/// for the sender's and the recipient's own transport. Electronic documents number them otherwise.
struct TnFisControleModalidadeFrete {
    static TnListaModalidadeFrete GetListaModalidade(TDateTime data, const QString &modelo);
    static TnListaModalidadeFrete GetListaModalidadeAnterior2018();
    static TnListaModalidadeFrete GetListaModalidadeAPartir2018(const QString &modelo);

    // The stored value for a CT-e's form of payment, and for the taker of its service.
    static int GetModFreteConformeFormaPgtoCTE(int formaPgto, TDateTime data);
    static int GetModFreteVersaoCTE3_00(int codigo);

    // From the NF-e's code to the stored value, and back. A text that is no number is 9.
    static int GetModFreteImportarConformeAno(int modFrete, TDateTime data);
    static int GetModFreteImportarConformeAno(const QString &modFrete, TDateTime data);
    static int GetModFreteExportarConformeAno(int modFrete, TDateTime data);
    static int GetModFreteExportarConformeAno(const QString &modFrete, TDateTime data);
};

}
