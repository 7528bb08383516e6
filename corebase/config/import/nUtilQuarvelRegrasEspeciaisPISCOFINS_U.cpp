/*
 * Answers which PIS and COFINS rule holds for a product, CFOP, person and day. The first question
 * for an establishment reads the tables of entries and exits into one map; later ones are answered
 * from memory until the key changes or the cache is cleared. DadosRegrasEspeciais then lets
 * EmVigor choose by date among the versions under the product and CFOP, so the caller sets the
 * public fields before asking.
 */
#include "nUtilQuarvelRegrasEspeciaisPISCOFINS_U.h"
#include "nUtilDB.h"

using namespace nUtilGetters_U;

namespace nUtilQuarvelRegrasEspeciaisPISCOFINS_U {

namespace {

struct TMapDadosRegraEspecial : TnMapa {
    N_CAMPO(CODIGOPRODUTO);
    N_CAMPO(CODIGOCFOP);
    N_CAMPO(SEQ);
    N_CAMPO(DATAVIGENCIA);
    N_CAMPO(DATAFIM);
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

// EmVigor depends on this order: versions of a sequence must stand together, the newest start
// first.
constexpr const char *SQLRegras = R"(
    select R.CODIGOPRODUTO, R.CODIGOCFOP, R.SEQ, R.DATAVIGENCIA, R.DATAFIM, R.CODIGOPESSOA, R.CODIGOCST, R.ALIQPIS, R.ALIQCOFINS,
           P.CODIGONCM, %2
    from AUDITORREGRAPISCOFINS%1 R
    join PRODUTO P on P.CODIGOEMPRESA = R.CODIGOEMPRESA and P.CODIGOPRODUTO = R.CODIGOPRODUTO
    where R.CODIGOEMPRESA = :EMPRESA and R.CODIGOESTAB = :ESTAB
    order by R.SEQ, R.DATAVIGENCIA desc)";

}

N_CONTROLE(TnUtilQuarvelRegrasEspeciaisPISCOFINS, ControleRegrasEspeciaisPISCOFINS)

void TnUtilQuarvelRegrasEspeciaisPISCOFINS::Ler(const char *lado, const char *colunas)
{
    const auto linhas = ExecutarSQL(QString(SQLRegras).arg(lado, colunas), {CodigoEmpresa, CodigoEstab});
    for (const auto &r = linhas->PegarMapper<TMapDadosRegraEspecial>(); !linhas->Eof(); linhas->Next())
        regras[{r.CODIGOPRODUTO.AsInteger(), r.CODIGOCFOP.AsInteger()}].push_back(
            {r.SEQ.AsInteger(),
             r.CODIGOPESSOA.AsInteger(),
             r.DATAVIGENCIA.AsDateTime(),
             r.DATAFIM.AsDateTime(),
             {r.CODIGOCST.AsInteger(), r.ALIQPIS.AsFloat(), r.ALIQCOFINS.AsFloat(), r.TIPOCREDITO.AsString(), r.TIPODEBITO.AsString(),
              r.CONTACTBEFDDES.AsString(), r.CONTACTBEFDREC.AsString(), true, r.CODIGONCM.AsString()}});
}

void TnUtilQuarvelRegrasEspeciaisPISCOFINS::VerificarCarregarDados()
{
    const std::pair chave(CodigoEmpresa, CodigoEstab);
    if (carregada == chave)
        return;
    // The key is forgotten first and set again last, so a read that throws halfway is repeated at
    // the next question.
    LimparDadosCache();
    regras.clear();
    Ler("ENT", "R.TIPOCREDITO, R.CONTACTBEFDDES");
    Ler("SAI", "R.TIPODEBITO, R.CONTACTBEFDREC");
    carregada = chave;
}

/// Each sequence has one version in force, which may be for another person.
const TRecRegraEspecial *TnUtilQuarvelRegrasEspeciaisPISCOFINS::EmVigor(const std::vector<TnVersao> &versoes, int64_t pessoa) const
{
    const TDateTime dia = DataVigencia.Data();
    int64_t decidida = -1;
    for (const TnVersao &versao : versoes) {
        // Both end days count. With versions from 01/01 and 16/03, the 15th of March skips the
        // newer one and takes the older.
        if (versao.Seq == decidida || versao.De > dia || (versao.Ate && versao.Ate < dia))
            continue;
        if (versao.Pessoa == pessoa)
            return &versao.Regra;
        // Closes the sequence although its version is for someone else, or an older, replaced
        // version could still match the person.
        decidida = versao.Seq;
    }
    return nullptr;
}

TRecRegraEspecial TnUtilQuarvelRegrasEspeciaisPISCOFINS::DadosRegrasEspeciais()
{
    VerificarCarregarDados();
    if (const auto *versoes = Achar(regras, {CodigoProduto, CodigoCFOP}))
        for (const int64_t pessoa : {CodigoPessoa, int64_t(0)})
            if (const TRecRegraEspecial *regra = EmVigor(*versoes, pessoa))
                return *regra;
    // The empty rule has PossuirRegra false, which tells a miss from a rule with CST 0.
    return {};
}

}
