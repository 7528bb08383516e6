#pragma once
#include "nArqRecordFabrica_U.h"

// Block 0 of Santa Catarina's DRCST: declarant, accountant, participants, units and products.
namespace nFisDRCSTICMSSCEstruturaBloco0_U {

using nArqRecordFabrica_U::TnRecord;

/// Its fields stand between "REG" and two empty ones, so that a line begins and ends with the delimiter.
template <int Tipo> class TRecordBloco0 : public TnRecord {
protected:
    void CriarFields() override;
};
void DeclararCampos(TRecord &registro, int tipo);
template <int Tipo> void TRecordBloco0<Tipo>::CriarFields() { DeclararCampos(*this, Tipo); }

using TRecordB0000 = TRecordBloco0<0>;
using TRecordB0001 = TRecordBloco0<1>;
using TRecordB0005 = TRecordBloco0<5>;
using TRecordB0100 = TRecordBloco0<100>;
using TRecordB0150 = TRecordBloco0<150>;
using TRecordB0190 = TRecordBloco0<190>;
using TRecordB0200 = TRecordBloco0<200>;
using TRecordB0205 = TRecordBloco0<205>;
using TRecordB0206 = TRecordBloco0<206>;
using TRecordB0220 = TRecordBloco0<220>;
using TRecordB0990 = TRecordBloco0<990>;

class TnRecordBloco0 : public nArqRecordFabrica_U::TnRecordFabrica<TnRecordBloco0> {
public:
    /// Raises for a name that isn't exactly one of the block's: "0190".
    static TnRecord &CriarRecord(TRecords &colecao, const QString &nome);
};

}
