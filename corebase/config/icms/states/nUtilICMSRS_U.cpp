/*
 * Answers three questions for RS: which establishment centralises, whether the regime allows an
 * operation, and whether a month has imported records. The first and the last query the database
 * with the company and date of the object, while the check of an operation works on the regime
 * already read.
 */
#include "nUtilICMSRS_U.h"
#include "nDateUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nUtilICMSRS_U {

int64_t TnUtilICMSRS::CodigoEstabCentralizador()
{
    if (TipoEstabelecimento() != 2)
        return 0;
    // Each establishment opts on a day of its own.
    return PegarValorCampo("OPCAOICMSRS O", "min(O.CODIGOESTAB)",
                           "O.CODIGOEMPRESA = :EMPRESA and O.TIPOESTABELECIMENTO = 3 and O.DATAICMSRS = (select max(U.DATAICMSRS) "
                           "from OPCAOICMSRS U where U.CODIGOEMPRESA = O.CODIGOEMPRESA and U.CODIGOESTAB = O.CODIGOESTAB "
                           "and U.DATAICMSRS <= :DATA)",
                           {CodigoEmpresa, DataOpcao})
        .AsInteger();
}

bool TnUtilICMSRS::ValidarCodigoOperacaoFis()
{
    switch (RegimeApuracao.Ultimo()) {
    case 1: return CheckInInclusion(CodigoOperacaoFis, "1400..1453;73110;73545..73555;74600..74618");
    case 2:
        // 11405 fails here: 11404 stands alone and the next range starts at 11406.
        return CheckInInclusion(CodigoOperacaoFis,
                                "1501..1548;5000..5013;11402;11404;11406..11409;11413;18681;73000..73100;73110;"
                                "73545..73555;74515;74600..74618;74638;74667;74669");
    case 3: return true;
    default: return false;
    }
}

bool TnUtilICMSRS::TemImportado(const QString &tabela) const
{
    // Both ends of the between count, so a record of 31/03 is found for any DataOpcao in March.
    return PegarTemRegistro(tabela,
                            "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and ORIGEMDADO = 1 and DATALCTOFIS between :DE and :ATE",
                            {CodigoEmpresa, CodigoEstab, StartOfTheMonth(DataOpcao), EndOfTheMonth(DataOpcao).Data()});
}

}
