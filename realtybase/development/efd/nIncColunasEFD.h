/*
 * Pairs database column names with the members of four record types. Each overload of Colunas
 * hands its pairs one by one to a callable, and overload resolution on the record type picks the
 * list, so template code can call it without knowing which record it holds. Members go out as
 * lvalues, so the same list serves for filling a record or for writing one; the callable decides
 * which.
 */
#pragma once
#include "nIncEntidadeEFDContribuicoes.h"

/// The stored columns of each record, for reading and for writing: the action gets each name with its member.
namespace nIncEntidadeEFDContribuicoes {

// The auto parameter makes this a template, so the definition can sit in a header that several
// sources include. IndOper, IdentEmp, NumCont and DtOper are absent because LerF200 takes them
// from joined tables.
void Colunas(TnRegistroF200 &r, auto coluna)
{
    coluna("CODIGOEFDF200", r.CodigoEfdF200);
    // Only the code is listed; after reading, LerF200 replaces the whole Escritorio with the
    // complete one of the same code.
    coluna("CODIGOESCRIT", r.Escritorio.Codigo);
    coluna("CODIGOVENDA", r.CodigoVenda);
    coluna("CODIGOIMOVEL", r.CodigoImovel);
    coluna("DESCRIMOVEL", r.DescUnidImob);
    coluna("INSCFEDERALCOMPRADORPRINC", r.CpfCnpjAdqu);
    coluna("INFORMACAOCOMPLEMENTAR", r.InfComp);
    coluna("VALORTOTALVENDA", r.VlTotVend);
    coluna("VALORRECEBIDOACUMULADO", r.VlRecAcum);
    coluna("VALORRECEBIDOCOMPETENCIA", r.VlTotRec);
    coluna("CSTPIS", r.CstPis);
    coluna("BASECALCPIS", r.VlBcPis);
    coluna("ALIQUOTAPIS", r.AliqPis);
    coluna("VALORPIS", r.VlPis);
    coluna("CSTCOFINS", r.CstCofins);
    coluna("BASECALCCOFINS", r.VlBcCofins);
    coluna("ALIQUOTACOFINS", r.AliqCofins);
    coluna("VALORCOFINS", r.VlCofins);
    coluna("PERCENTUALRECEBIDO", r.PercRecReceb);
}

// The struct has no member for the key CODIGOEFDF200, so whoever writes this record must supply
// that column separately. Filho finds the row by it.
void Colunas(TnRegistroF205 &r, auto coluna)
{
    coluna("VALORCUSTOANTERIOR", r.VlCusIncAcUmAnt);
    coluna("VALORCUSTOCOMPET", r.VlCusIncPerEsc);
    coluna("VALORCUSTOTOTAL", r.VlCusIncAcum);
    coluna("VALORCUSTOINSUMOSEMCREDITO", r.VlExcBcCusIncAcum);
    coluna("BASECALCCREDITO", r.VlBcCusInc);
    coluna("CSTPIS", r.CstPis);
    coluna("ALIQUOTAPIS", r.AliqPis);
    coluna("VALORPISACUM", r.VlCredPisAcum);
    coluna("VALORPISDESCANT", r.VlCredPisDescAnt);
    coluna("VALORPISDESC", r.VlCredPisDesc);
    coluna("VALORPISDESCFUT", r.VlCredPisDescFut);
    coluna("CSTCOFINS", r.CstCofins);
    coluna("ALIQUOTACOFINS", r.AliqCofins);
    coluna("VALORCOFINSACUM", r.VlCredCofinsAcum);
    coluna("VALORCOFINSDESCANT", r.VlCredCofinsDescAnt);
    coluna("VALORCOFINSDESC", r.VlCredCofinsDesc);
    coluna("VALORCOFINSDESCFUT", r.VlCredCofinsDescFut);
}

void Colunas(TnRegistroF210 &r, auto coluna)
{
    coluna("VALORCUSTOORCADO", r.VlCusOrc);
    coluna("VALOREXCLUSAO", r.VlExc);
    coluna("VALORCUSTOORCADOAPLICADO", r.VlCusOrcAju);
    coluna("BASECALCCREDITO", r.VlBcCred);
    coluna("CSTPIS", r.CstPis);
    coluna("ALIQUOTAPIS", r.AliqPis);
    coluna("VALORPIS", r.VlCredPisUtil);
    coluna("CSTCOFINS", r.CstCofins);
    coluna("ALIQUOTACOFINS", r.AliqCofins);
    coluna("VALORCOFINS", r.VlCredCofinsUtil);
}

void Colunas(TnRegistroF1800 &r, auto coluna)
{
    coluna("CODIGOEFD1800", r.CodigoEFD1800);
    coluna("CODIGOESCRIT", r.Escritorio.Codigo);
    coluna("CODIGOEMPREEND", r.CodigoEmpreend);
    coluna("VALORRECEBIDO", r.RecRecebRet);
    coluna("VALORJUROMULTAACRESC", r.RecFinRet);
    coluna("BASECALCRET", r.BcRet);
    coluna("ALIQRET", r.AliqRet);
    coluna("VALORRET", r.VlRecUni);
    coluna("DATARECOLHIMENTOUNIFICADO", r.DtRecUni);
    coluna("CODIGORECEITARET", r.CodRec);
}

}
