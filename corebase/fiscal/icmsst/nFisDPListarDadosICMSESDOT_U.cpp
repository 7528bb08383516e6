/*
 * Loads the period's total of each operation and, on request, spreads eight of the operations over
 * the municipalities of Espírito Santo. Executar loads the operations first, because the detail
 * step looks each one up there and skips it when its total is zero. The detail combines two
 * temporary datasets in memory, the sums by municipality and the list of municipalities. Both are
 * released at the end, and the two result datasets stay for the caller.
 */
#include "nFisDPListarDadosICMSESDOT_U.h"
#include "nFisColunasDeTrabalho_U.h"
#include "nFisSConstsICMSST_U.h"
#include "nFisSfuncoesFiltros_U.h"
#include "nUtilDB.h"

namespace nFisDPListarDadosICMSESDOT_U {

// Expects the totals table under the alias T. The parameters stand in the order in which Periodo
// lists its values.
static const QString DoPeriodo = "T.CODIGOEMPRESA = :EMPRESA and T.CODIGOESTAB = :ESTAB and T.DATATOTAL between :INICIO and :FIM";

// The period is tested in the join and not in the where, so an operation without totals still
// appears, with a null VALORTOTAL.
QString TnFisDPListarDadosICMSESDOT::GetSqlOperacaoDOT()
{
    return "select O.CODIGOOPERACAOFIS, O.DESCROPERACAOFIS, O.CLASSIFOPERACAOFIS, sum(T.VALORTOTAL) as VALORTOTAL from OPERACAOFIS O "
           "left join TOTALICMSESMUNIC T on T.CODIGOOPERACAOFIS = O.CODIGOOPERACAOFIS and "
        + DoPeriodo
        + " where O.CODIGOOPERACAOFIS between 47600 and 47670 "
          "group by O.CODIGOOPERACAOFIS, O.DESCROPERACAOFIS, O.CLASSIFOPERACAOFIS order by O.CLASSIFOPERACAOFIS";
}

QString TnFisDPListarDadosICMSESDOT::GetSqlDetalhe()
{
    return "select T.CODIGOOPERACAOFIS, T.CODIGOMUNIC, T.SIGLAESTADO, sum(T.VALORTOTAL) as VALORTOTAL from TOTALICMSESMUNIC T where "
        + DoPeriodo + " and T.SIGLAESTADO = 'ES' and T.CODIGOOPERACAOFIS in ("
        + nFisSfuncoes_U::MontarFiltroOperacao(nFisSConstsICMSST_U::Lst_ICMSES_DOT_Detalhe)
        + ") group by T.CODIGOOPERACAOFIS, T.CODIGOMUNIC, T.SIGLAESTADO";
}

QString TnFisDPListarDadosICMSESDOT::GetSqlMunic()
{
    return "select SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC, CODIGOESTAD from MUNICIPIO where SIGLAESTADO = 'ES'";
}

void TnFisDPListarDadosICMSESDOT::Executar()
{
    CarregarOperacaoDOT();
    if (FListarDetalhe) {
        CriarCDSDetalhe();
        CarregarDetalhe();
        CarregarMunic();
        GerarDadosMunic();
        FCdsDetalhe->First();
    }
    FCdsOperacoesDOT->First();
    FCdsDados.reset();
    FCdsMunic.reset();
}

void TnFisDPListarDadosICMSESDOT::CarregarOperacaoDOT()
{
    FCdsOperacoesDOT = ExecutarSQL(GetSqlOperacaoDOT(), Periodo());
    // FindKey searches by this index, here for the opening stock and later in InserirDadosMunic.
    FCdsOperacoesDOT->SetIndexFieldNames("CODIGOOPERACAOFIS");
    CarregarEstoqueInicial();
}

void TnFisDPListarDadosICMSESDOT::CarregarEstoqueInicial()
{
    // The opening stock is kept under operation 47565 in another table, and its sum replaces the
    // total of 47600. With no rows the sum is null and 47600 keeps what the query gave it.
    const Variant estoque =
        PegarValorCampo("TOTALICMSES T", "sum(T.VALORTOTAL)", DoPeriodo + " and T.CODIGOOPERACAOFIS = 47565", Periodo());
    if (estoque.IsNull() || !FCdsOperacoesDOT->FindKey({47600}))
        return;
    TnEdicao edicao(*FCdsOperacoesDOT);
    (*FCdsOperacoesDOT)["VALORTOTAL"] = estoque;
    edicao.Post();
}

void TnFisDPListarDadosICMSESDOT::CriarCDSDetalhe()
{
    // A later run reuses the dataset and its columns, so only the rows go.
    if (FCdsDetalhe) {
        FCdsDetalhe->EmptyDataSet();
        return;
    }
    FCdsDetalhe = std::make_unique<TnClientDataSet>();
    nFisColunasDeTrabalho_U::CriarColunas(*FCdsDetalhe,
                                          {{"CODIGOOPERACAOFIS", ftFloat},
                                           {"CODIGOMUNIC", ftInteger},
                                           {"SIGLAESTADO", ftString, 2},
                                           {"VALORTOTAL", ftFloat},
                                           {"TIPODETALHE", ftInteger},
                                           {"NOMEMUNIC", ftString, 50},
                                           {"CODIGOESTAD", ftString, 10}},
                                          "CODIGOOPERACAOFIS;CODIGOMUNIC;TIPODETALHE");
}

void TnFisDPListarDadosICMSESDOT::CarregarDetalhe()
{
    FCdsDados = ExecutarSQL(GetSqlDetalhe(), Periodo());
    // GetValorOperacaoFis passes its key in this order.
    FCdsDados->SetIndexFieldNames("CODIGOOPERACAOFIS;CODIGOMUNIC");
}

void TnFisDPListarDadosICMSESDOT::CarregarMunic() { FCdsMunic = ExecutarSQL(GetSqlMunic()); }

void TnFisDPListarDadosICMSESDOT::GerarDadosMunic()
{
    ProcessarComunicacao();
    ProcessarTransporte();
    ProcessarExtracaoPetroleo();
    ProcessarEnergiaEletrica();
    ProcessarAgua();
    ProcessarOutros();
    ProcessarProducaoRural();
    ProcessarPessoaFisica();
}

double TnFisDPListarDadosICMSESDOT::GetValorOperacaoFis(int64_t operacao, int64_t municipio) const
{
    return FCdsDados->FindKey({operacao, municipio}) ? (*FCdsDados)["VALORTOTAL"].AsFloat() : 0;
}

// Adds one row for each municipality, even those without movement: if 47660 has a total but
// municipality 10 has no sum, its row carries 0 and type 3.
void TnFisDPListarDadosICMSESDOT::InserirDadosMunic(int64_t operacao, int tipo)
{
    if (!FCdsOperacoesDOT->FindKey({operacao}) || (*FCdsOperacoesDOT)["VALORTOTAL"].AsFloat() == 0)
        return;
    TnClientDataSet &municipio = *FCdsMunic;
    for (municipio.First(); !municipio.Eof(); municipio.Next()) {
        const int64_t codigo = municipio["CODIGOMUNIC"].AsInteger();
        // The values follow the column order of CriarCDSDetalhe. The name is cut to the width of
        // its column, and the detour through an integer drops leading zeros, so "0123" becomes
        // "123".
        FCdsDetalhe->AppendRecord({operacao, codigo, municipio["SIGLAESTADO"].AsString(), GetValorOperacaoFis(operacao, codigo), tipo,
                                   municipio["NOMEMUNIC"].AsString().left(50),
                                   QString::number(VarToIntDef(municipio["CODIGOESTAD"].AsVariant()))});
    }
}

}
