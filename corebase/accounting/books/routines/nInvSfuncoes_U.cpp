/*
 * Supplies the inventory book with its settings, date checks and group filters. The active
 * company's configuration row is copied into context values, and the quantity mask is built from
 * such a value without a query. The group search and the period checks work on the database or the
 * chosen selection instead, and both period checks let a date pass while there is no connection.
 */
#include "nInvSfuncoes_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nInvSfuncoes_U {

void AtualizarConfiguracaoInv()
{
    const int64_t empresa = VarToIntDef(ExternalVar("gCodigoEmpresaAtiva"));
    if (empresa == 0)
        throw Exception(nInvSEmpresaNaoSelecionada);
    const auto config = ExecutarSQL("select * from CFGEMPRESAINV where CODIGOEMPRESA = :EMPRESA", {empresa});
    for (int i = 0; i < config->FieldCount(); ++i)
        if (const TField &campo = config->Fields(i); campo.FieldName != "CODIGOEMPRESA") {
            SetExternalVar("g" + campo.FieldName, campo.AsString());
            // Both names get the same text: a column PERIODOINVENTARIO becomes gPERIODOINVENTARIO
            // and pPERIODOINVENTARIO_Pad.
            SetExternalVar("p" + campo.FieldName + "_Pad", campo.AsString());
        }
}

bool ChecarConfiguracaoInv(int empresa) { return PegarTemRegistro("CFGEMPRESAINV", "CODIGOEMPRESA = :EMPRESA", {empresa}); }

bool ValidarProdutoInvClassifFiscal(const QString &texto)
{
    const qsizetype espaco = texto.indexOf(' ');
    // A text without a gap passes at once. "8471 " passes with its gap at index 4, "84 71" fails
    // at index 2, and "8471 30" fails for the digits behind the gap.
    return espaco < 0 || (espaco >= 4 && LimparStrToInteger(texto.mid(espaco)).isEmpty());
}

// Without a configured number it takes two decimals, "#,##0.00"; a value of 3 gives "#,##0.000".
QString ConstruirMascaraInv() { return "#,##0." + QString("0").repeated(VarToIntDef(ExternalVar("gQTDECASADECIMAL"), 2)); }

QString PegarGruposAnaliticos(int empresa, const QString &grupos)
{
    QString codigos, abaixo;
    const auto escolhidos = ExecutarSQL("select TIPOGRUPOPRODUTO, CLASSIFGRUPOPRODUTO, CODIGOGRUPOPRODUTO from GRUPOPRODUTO "
                                        "where CodigoEmpresa = :EMPRESA"
                                            + FilterInterval("CODIGOGRUPOPRODUTO", grupos, true),
                                        {empresa});
    for (TnClientDataSet &grupo = *escolhidos; !grupo.Eof(); grupo.Next()) {
        // A synthetic group (type 1) isn't listed itself: its classification becomes a condition
        // for the second query. Other groups go straight into the result by code.
        if (grupo["TIPOGRUPOPRODUTO"].AsInteger() == 1)
            Add(abaixo, FiltroDoGrupo("CLASSIFGRUPOPRODUTO", grupo["CLASSIFGRUPOPRODUTO"].AsString()), " or ");
        else
            Add(codigos, grupo["CODIGOGRUPOPRODUTO"].AsString(), ";");
    }
    // Without a synthetic group the second query would end in an empty "and ()", which isn't valid
    // SQL.
    if (abaixo.isEmpty())
        return codigos;
    const auto analiticos = ExecutarSQL("select CODIGOGRUPOPRODUTO from GRUPOPRODUTO where CodigoEmpresa = :EMPRESA "
                                        "and TIPOGRUPOPRODUTO = 2 and ("
                                            + abaixo + ") order by CODIGOGRUPOPRODUTO",
                                        {empresa});
    for (; !analiticos->Eof(); analiticos->Next())
        Add(codigos, analiticos->Fields(0).AsString(), ";");
    return codigos;
}

// Counts the dots, so "1.01.002" has 3 levels and an empty text still has 1.
int CountLevels(const QString &classificacao) { return 1 + int(classificacao.count('.')); }

bool VerificarPeriodoSelecionado(TDateTime data)
{
    const TDateTime inicio = StartOfTheMonth(Selecao().Param("DataInvent").AsDateTime());
    // There is no upper bound: with DataInvent on 15 March, each date from 1 March on passes,
    // later months included.
    if (!nDMConexao.Conectada() || data >= inicio)
        return true;
    nMessageDlg("A data do lançamento está fora do período selecionado, para selecionar novo período pressione F8!\r\n"
                "O mesmo compreende a partir de "
                    + FormatDateTime("dd/mm/yyyy", inicio) + ".",
                mtWarning);
    return false;
}

bool ValidarPeriodoSelecionado(int empresa, TDateTime data, QString &mensagem)
{
    if (!nDMConexao.Conectada())
        return true;
    const Variant periodo = PegarValorCampo("CFGEMPRESAINV", "PERIODOINVENTARIO", "CODIGOEMPRESA = :EMPRESA", {empresa});
    const QString invalido = "Período inválido conforme Configuração da Empresa!\r\nQuando Período do Inventário for ";
    // Period 3 accepts December alone, period 2 the months divisible by three, and other values
    // accept each month. The message is written just on refusal, so a caller must not read it
    // after true.
    if (periodo.IsNull())
        mensagem = "Período do Inventário não configurado!\r\n"
                   "Acesse no Menu: Configurações / Configuração da Empresa para configurar.";
    else if (periodo.AsInteger() == 3 && MonthOf(data) != 12)
        mensagem = invalido + "Anual deve-se selecionar a competência de Dezembro.";
    else if (periodo.AsInteger() == 2 && MonthOf(data) % 3 != 0)
        mensagem = invalido + "Trimestral deve-se selecionar as competências de Março, Junho, Setembro ou Dezembro.";
    else
        return true;
    return false;
}

}
