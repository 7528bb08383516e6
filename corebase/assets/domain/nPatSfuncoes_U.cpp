/*
 * Looks up and updates fixed asset data by SQL, builds filter text and origin keys, and copies the
 * active company's settings into external variables. The functions don't call one another. Those
 * that check or update a single item share the condition in DoItem and pass it the company first,
 * then the item.
 */
#include "nPatSfuncoes_U.h"
#include "nDMDigitacaoCtb.h"
#include "nDateUtil.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nutilCFGPat_U.h"

namespace nPatSfuncoes_U {

constexpr const char *DoItem = "CODIGOEMPRESA = :EMPRESA and CODIGOPATRIMONIOOBJCTB = :ITEM";

// An entry such as GRUPO_12:Azul asks that detail 12 has the value Azul, and entries are separated
// by a bar. One with a blank value adds nothing, so a filter of such entries alone gives an empty
// string without HAVING.
QString MontarHavingGrupo(const QString &filtro, const QString &codigoBem)
{
    QString having;
    for (const QString &entrada : filtro.split('|')) {
        // The name's "_" stands before the colon; one in the value is content.
        const QString nome = entrada.section(':', 0, 0), valor = entrada.section(':', 1);
        if (Trim(valor).isEmpty())
            continue;
        // One arg call fills all three places, so a %2 inside a value stays content.
        having += QString(having.isEmpty() ? " HAVING " : " and ")
            + QString(
                  "(select DE.CODIGOBEM from patbemgrupodetalhe DE where DE.CodigoBEM = %1 and DE.CODIGODETALHE = %2 and DE.VALOR = %3) <> 0 ")
                  .arg(codigoBem, ValorParaSQL(nome.mid(nome.indexOf('_') + 1), ftFloat), ValorParaSQL(valor, ftString));
    }
    return having;
}

bool ChecarConfiguracaoPat(int64_t empresa) { return PegarTemRegistro("CFGEMPRESAPAT", "CODIGOEMPRESA = :EMPRESA", {empresa}); }

void AtualizarConfiguracaoPat()
{
    const int64_t empresa = VarToIntDef(ExternalVar("gCodigoEmpresaAtiva"));
    if (empresa == 0)
        throw Exception(nPatSEmpresaNaoSelecionada);
    auto &controle = nutilCFGPat_U::ControlePat();
    controle.SetarValoresPadrao();
    controle.SetCodigoEmpresa(empresa);

    const auto linha = ExecutarSQL("select * from CFGEMPRESAPAT where CODIGOEMPRESA = :EMPRESA", {empresa});
    for (int i = 0; i < linha->FieldCount(); ++i) {
        const TField &campo = linha->Fields(i);
        if (campo.FieldName.compare("CodigoEmpresa", Qt::CaseInsensitive) == 0)
            continue;
        SetExternalVar("g" + campo.FieldName, campo.AsString());
        SetExternalVar("p" + campo.FieldName + "_Pad", campo.AsString());
    }
}

QString PegarChaveOrigem(const QString &tipo, TDateTime data, int64_t codigo)
{
    // Kind E has one key per day, such as PAT20240131E, whatever the code; other kinds add the
    // code, filled up to ten places on the left.
    return "PAT" + FormatDateTime("yyyymmdd", data) + tipo + (tipo == "E" ? QString() : PreencherEsquerda(QString::number(codigo), 10));
}

void LimparLctoTemporario() { nDMDigitacaoCtb::EsvaziarModulos({"TnPatDMLctoPatCtb", "TnPatDMLctoPatGer"}); }

bool EhTondimar()
{
    const int64_t codigo = VarToIntDef(CriarINIProduto().Ler("Personalizacao", "CodigoTondimar"));
    return codigo != 0 && codigo == nDMPersonalizacao.GetPersoCodigo();
}

bool VerificarDataObjeto(int64_t empresa, int64_t item, TDateTime data)
{
    if (!data)
        return true;
    const Variant lancado = PegarValorCampo("PATRIMONIOOBJCTB", "DATALCTOPAT", DoItem, {empresa, item});
    // An item without DATALCTOPAT is refused, while a call without a date has passed before the
    // query. The day of the posting itself is accepted.
    return !lancado.IsNull() && data >= lancado.AsDateTime();
}

// Sums what the database holds, so a write-off must be stored before this is called. Either total
// is enough: of 10 units worth 1000, 10 units written off for 800 give "1". Where neither matches,
// the flag goes back to "0".
QString AtualizaBaixaObjCtb(int64_t empresa, int64_t item)
{
    const Variant total = PegarValorCampo("PATRIMONIOOBJCTB", "QUANTIDADE, VALORPATRIMONIO", DoItem, {empresa, item});
    const Variant baixas = PegarValorCampo("PATRIMONIOOBJBAIXA", "sum(QUANTIDADEBAIXA), sum(VALORBAIXA)", DoItem, {empresa, item});
    const QString baixado = total[0].AsFloat() == baixas[0].AsFloat() || total[1].AsFloat() == baixas[1].AsFloat() ? "1" : "0";
    UpDateValorCampo("PATRIMONIOOBJCTB", "BAIXADO", baixado, DoItem, {empresa, item});
    return baixado;
}

QString PegarDescrConta(int64_t empresa, int64_t estab, int64_t conta)
{
    return PegarValorCampo("TABELACTBPAT TP join PLANOESPEC PE on TP.CODIGOEMPRESA = PE.CODIGOEMPRESA and TP.CONTACTB = PE.CONTACTB",
                           "PE.DESCRCONTA", "TP.CODIGOEMPRESA = :EMPRESA and TP.CODIGOESTAB = :ESTAB and TP.CONTACTB = :CONTA",
                           {empresa, estab, conta})
        .AsString();
}

// The item's code is that of PATRIMONIOOBJCTB; the join leads from it to the object, which has the
// description.
QString PegarDescrObj(int64_t empresa, int64_t item)
{
    return PegarValorCampo(
               "PATRIMONIOOBJ P join PATRIMONIOOBJCTB C on C.CODIGOEMPRESA = P.CODIGOEMPRESA and C.CODIGOPATRIMONIOOBJ = P.CODIGOPATRIMONIOOBJ",
               "P.DESCRPATRIMONIO", "P.CODIGOEMPRESA = :EMPRESA and C.CODIGOPATRIMONIOOBJCTB = :ITEM", {empresa, item})
        .AsString();
}

}
