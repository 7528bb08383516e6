/*
 * Finds out which months of a property already have receipts, who left it and who holds it, and
 * words the warning for entries that come too late. The functions only read, and keep no state
 * between calls.
 */
#include "nLocRecibosGravados.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nLocDPGerarRecibo_U.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nLocRecibosGravados {

QString RecibosGravados(const Variant &escritorio, const Variant &imovel, TDateTime de, TDateTime ate)
{
    // The start goes back to the first of its month: for a period from 15/03, a receipt dated
    // 01/03 would otherwise be missed. Only the first and last month are read, so receipts of 01
    // and 03 are told as 01 to 03 even if 02 has none.
    const Variant meses = PegarValorCampo("RECIBO R", "min(R.DTREFERENCIA), max(R.DTREFERENCIA)",
                                          QString("R.CODIGOESCRIT = ? and R.CODIGOIMOVEL = ? and R.DTREFERENCIA between ? and ? and ")
                                              + nLocDPGerarRecibo_U::DoMes,
                                          {escritorio, imovel, StartOfTheMonth(de), ate});
    if (meses[0].IsNull())
        return {};
    const auto mes = [&](int i) { return FormatDateTime("mm/yyyy", meses[i].AsDateTime()); };
    return mes(0) == mes(1) ? QString("O recibo de %1 deste imóvel já foi gravado").arg(mes(0))
                            : QString("Os recibos de %1 a %2 deste imóvel já foram gravados").arg(mes(0), mes(1));
}

QString InquilinoQueSaiu(const Variant &escritorio, const Variant &imovel, TDateTime mes)
{
    // The name comes through the receipt's own contract, so a later tenant of the property isn't
    // taken for the one who left.
    return PegarValorCampo("RECIBO R join CONTRATO C on C.CODIGOESCRIT = R.CODIGOESCRIT and C.CODIGOCONTRATO = R.CODIGOCONTRATO "
                           "join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = C.CODIGOPESSOAFIN",
                           "P.NOME", "R.CODIGOESCRIT = ? and R.CODIGOIMOVEL = ? and R.DTREFERENCIA = ? and R.RESCISAO = 1",
                           {escritorio, imovel, StartOfTheMonth(mes)})
        .AsString();
}

bool TemInquilino(const Variant &escritorio, const Variant &imovel, TDateTime mes)
{
    // A period counts if it touches the month at all: for 03/2025, one that starts on 20/03 does,
    // one that ended on 28/02 doesn't. The month's end is compared with the start of the period,
    // and its start with the end.
    return PegarTemRegistro(
        "CONTRATO C join CONTRATOLOCACAO F on F.CODIGOESCRIT = C.CODIGOESCRIT and F.CODIGOCONTRATO = C.CODIGOCONTRATO",
        "C.CODIGOESCRIT = ? and C.CODIGOIMOVEL = ? and coalesce(C.BAIXADO, '0') = '0' and F.DTVIGINI <= ? and F.DTVIGFIM >= ?",
        {escritorio, imovel, EndOfTheMonth(mes).Data(), StartOfTheMonth(mes)});
}

void AvisarMesesJaCobrados(const Variant &escritorio, const Variant &imovel, TDateTime de, TDateTime ate, bool correcao)
{
    // RecibosGravados leaves its sentence without a full stop so that callers can go on with it.
    if (const QString gravados = RecibosGravados(escritorio, imovel, de, ate); !gravados.isEmpty())
        nShowMessage(gravados + (correcao ? " antes desta correção." : " sem o que você incluiu.")
                     + " Gere de novo, ou cobre a diferença com um lançamento fixo em um mês sem recibo.");
}

}
