/*
 * Builds one query for the fiscal entry of an invoice from the filters that are set, runs it and
 * stores the entry found in the object. Montar makes text and values together, and both the search
 * and the two public getters use it, so they cannot differ. Derived classes change only whether
 * the person counts and how long the subseries is.
 */
#include "nFisSfuncoesNotaFiscal_U.h"
#include "nDMConexao.h"
#include "nDateUtil.h"
#include "nKofUtils.h"
#include "nUtil.h"

namespace nFisSfuncoes_U {

TnProcurarNotaFiscalDB::TnConsulta TnProcurarNotaFiscalDB::Montar() const
{
    const QString lado = Saida() ? "SAI" : "ENT";
    TnConsulta consulta{QString("select CHAVELCTOFIS%1, CODIGOPESSOA, DATALCTOFIS from LCTOFIS%1 where").arg(lado)};
    // Text and values grow in step. A parameter that appears again, as pCodigoEmpresa does, gets
    // no second value.
    const auto incluir = [&](const QString &texto, const VariantList &valores = {}) {
        consulta.Texto += texto;
        consulta.Valores.insert(consulta.Valores.end(), valores.begin(), valores.end());
    };
    // In SQL "= null" matches nothing, so an empty series needs "is null".
    const auto igualOuNulo = [&](const QString &coluna, const QString &valor) {
        if (valor.isEmpty())
            incluir(QString(" and %1 is null").arg(coluna));
        else
            incluir(QString(" and %1 = :p%1").arg(coluna), {valor});
    };

    incluir(" CODIGOEMPRESA = :pCodigoEmpresa and CODIGOESTAB = :pCodigoEstab", {CodigoEmpresa, CodigoEstab});
    // The company stands with the number once more, so that each side of the "or" has its index.
    incluir(" and ((CODIGOEMPRESA = :pCodigoEmpresa and NUMERONF = :pNumeroNF and ESPECIENF = :pEspecieNF", {NumeroNF, EspecieNF});
    igualOuNulo("SERIENF", SerieNF);
    igualOuNulo("SUBSERIENF", SubSerieNF.left(TamanhoSubSerie()));
    // Closes the group of the number and opens that of the access key. The two brackets added
    // afterwards fit with or without it.
    if (!Trim(Chave).isEmpty() && TnKofUtils::HabilitarVerificacaoChaveImportacaoNfe())
        incluir(QString(") or (CHAVENFE%1 = :pChave").arg(lado), {Trim(Chave)});
    incluir("))");

    if (FiltraPessoa())
        incluir(" and CODIGOPESSOA = :pCodigoPessoa", {CodigoPessoa});
    if (IncluirData) {
        incluir(QString(" and DATALCTOFIS %1 :pDataLctoFis").arg(IncluirDataCFe ? "=" : "<="),
                {(IncluirDataCFe ? DataLctoCFe : DataLcto).Data()});
        if (CodigoDocSintegra != -1)
            incluir(" and CODIGOTIPODCTOSINTEGRA = :pCODIGOTIPODCTOSINTEGRA", {CodigoDocSintegra});
        if (!CodigoModelo.isEmpty())
            incluir(" and CDMODELO = :pCDMODELO", {CodigoModelo});
    }
    if (IncluirValorContabil)
        incluir(" and VALORCONTABIL = :pValorContabil", {ValorContabil});
    if (IncluirDataEmissao)
        incluir(" and DATAEMISSAO = :pDataEmissao", {DataEmissao.Data()});
    if (FiltroPeriodo) {
        // For a DataLcto of 15 March this gives 1 to 30 April.
        const TDateTime inicio = IncMonth(StartOfTheMonth(DataLcto));
        incluir(" and DATALCTOFIS between :pDataLctoFisIni and :pDataLctoFisFim", {inicio, EndOfTheMonth(inicio).Data()});
    }
    return consulta;
}

bool TnProcurarNotaFiscalDB::EncontrouNotaFiscalLcto()
{
    const TnConsulta consulta = Montar();
    TnSQLPreparado lancamento = nDMConexao.Preparar(consulta.Texto);
    lancamento.Params(consulta.Valores).Abrir();
    if (!lancamento.Buscar()) {
        ChaveLcto = -1;
        return false;
    }
    ChaveLcto = lancamento.Valor(0).AsInteger();
    // These overwrite search data. Set CodigoPessoa and DataLcto again before the next search.
    CodigoPessoa = lancamento.Valor(1).AsInteger();
    DataLcto = lancamento.Valor(2).AsDateTime();
    return true;
}

}
