#pragma once
#include "nClientDataSet.h"

namespace nUtilDRCSTBlocoH_U {

/// The inventory (block H) of Santa Catarina's statement of tax substitution, the DRCST.
class TnUtilDRCSTBlocoH {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataInicial, DataFinal;
    QStringList ListaProdutos0200; ///< the codes of the file's products; empty means all
    QString ListaProduto0200;      ///< kept for the caller

    /// DATAINVENT: the days of the establishment's year-end inventories, from the first of DataInicial's month to DataFinal.
    std::unique_ptr<TnClientDataSet> CarregarRegistrosH005() const;
    /// The own goods of such inventories, of whatever day. Where the statement is consolidated, they are those of all the
    /// company's establishments that consolidate. It sets the key of ControleICMSSC.
    std::unique_ptr<TnClientDataSet> CarregarRegistrosH010() const;
};

TnUtilDRCSTBlocoH &ControleDRCSTBlocoH();
void ControleDRCSTBlocoHDestroy();

}
