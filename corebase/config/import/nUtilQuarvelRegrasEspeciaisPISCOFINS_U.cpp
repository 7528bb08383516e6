#include "nUtilQuarvelRegrasEspeciaisPISCOFINS_U.h"
#include "nDateUtil.h"
#include "nUtilDB.h"

using namespace nUtilGetters_U;

namespace nUtilQuarvelRegrasEspeciaisPISCOFINS_U {

namespace {

struct TMapDadosRegraEspecial : TnMapa {
    N_CAMPO(CODIGOPRODUTO);
    N_CAMPO(CODIGOCFOP);
    N_CAMPO(CODIGOPESSOA);
    N_CAMPO(CODIGOCST);
    N_CAMPO(ALIQPIS);
    N_CAMPO(ALIQCOFINS);
    N_CAMPO(CODIGONCM);
    N_CAMPO(TIPOCREDITO);
    N_CAMPO(TIPODEBITO);
    N_CAMPO(CONTACTBEFDDES);
    N_CAMPO(CONTACTBEFDREC);
};

/// For each product, CFOP and sequence, the version in force.
constexpr const char *SQLRegras = R"(
    select R.CODIGOPRODUTO, R.CODIGOCFOP, R.CODIGOPESSOA, R.CODIGOCST, R.ALIQPIS, R.ALIQCOFINS, P.CODIGONCM, %2
    from AUDITORREGRAPISCOFINS%1 R
    join PRODUTO P on P.CODIGOEMPRESA = R.CODIGOEMPRESA and P.CODIGOPRODUTO = R.CODIGOPRODUTO
    where R.CODIGOEMPRESA = :EMPRESA and R.CODIGOESTAB = :ESTAB
      and R.DATAVIGENCIA = (select max(V.DATAVIGENCIA) from AUDITORREGRAPISCOFINS%1 V
                            where V.CODIGOEMPRESA = R.CODIGOEMPRESA and V.CODIGOESTAB = R.CODIGOESTAB and V.CODIGOPRODUTO = R.CODIGOPRODUTO
                              and V.CODIGOCFOP = R.CODIGOCFOP and V.SEQ = R.SEQ
                              and V.DATAVIGENCIA <= :DATA and (V.DATAFIM >= :DATA or V.DATAFIM is null))
    order by R.SEQ)";

}

N_CONTROLE(TnUtilQuarvelRegrasEspeciaisPISCOFINS, ControleRegrasEspeciaisPISCOFINS)

void TnUtilQuarvelRegrasEspeciaisPISCOFINS::Ler(const char *lado, const char *colunas)
{
    const auto linhas = ExecutarSQL(QString(SQLRegras).arg(lado, colunas), {CodigoEmpresa, CodigoEstab, DataVigencia.Data()});
    for (const auto &r = linhas->PegarMapper<TMapDadosRegraEspecial>(); !linhas->Eof(); linhas->Next())
        regras.try_emplace({r.CODIGOPRODUTO.AsInteger(), r.CODIGOCFOP.AsInteger(), r.CODIGOPESSOA.AsInteger()},
                           TRecRegraEspecial{r.CODIGOCST.AsInteger(), r.ALIQPIS.AsFloat(), r.ALIQCOFINS.AsFloat(), r.TIPOCREDITO.AsString(),
                                             r.TIPODEBITO.AsString(), r.CONTACTBEFDDES.AsString(), r.CONTACTBEFDREC.AsString(), true,
                                             r.CODIGONCM.AsString()});
}

void TnUtilQuarvelRegrasEspeciaisPISCOFINS::VerificarCarregarDados()
{
    const std::tuple chave(CodigoEmpresa, CodigoEstab, StartOfTheMonth(DataVigencia));
    if (carregada == chave)
        return;
    LimparDadosCache();
    regras.clear();
    Ler("ENT", "R.TIPOCREDITO, R.CONTACTBEFDDES");
    Ler("SAI", "R.TIPODEBITO, R.CONTACTBEFDREC");
    carregada = chave;
}

TRecRegraEspecial TnUtilQuarvelRegrasEspeciaisPISCOFINS::DadosRegrasEspeciais()
{
    VerificarCarregarDados();
    for (const int64_t pessoa : {CodigoPessoa, int64_t(0)})
        if (const TRecRegraEspecial *regra = Achar(regras, {CodigoProduto, CodigoCFOP, pessoa}))
            return *regra;
    return {};
}

}
