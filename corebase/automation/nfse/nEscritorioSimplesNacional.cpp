/*
 * Gathers what a batch of RPS for the MGM system needs to know of an issuer in the Simples
 * Nacional. TnEscritorioSimplesNacional decides and assembles, and asks its repository for each
 * value, so the database can be replaced by another source. The office's system and regime are
 * checked first, then its establishment is looked up. Revenue and annex come last, and only if the
 * company's fiscal options have the regime in force today.
 */
#include "nEscritorioSimplesNacional.h"
#include "nNomesValores.h"
#include "nUtilDB.h"
#include "nUtilNFSe_U.h"
#include "nUtilSSimplesFederal_U.h"

namespace nUtilNFSe_U {

namespace {

constexpr int64_t OperacaoReceitaBruta = 2780;
constexpr TnNomeValor Anexos[] = {{u"I", 1}, {u"II", 2}, {u"III", 3}, {u"IV", 4}, {u"V", 5}};

// Gives the first column of the first row. The limit is appended at the end, so the query must
// bring the order by that decides which row this is.
Variant PrimeiroValor(const QString &sql, const VariantList &valores)
{
    return ExecutarSQL(sql + " {LIMIT(1)}", valores)->Fields(0).AsVariant();
}

}

TnSistemaNFSe TnEscritorioSimplesNacionalRepository::PegarSistemaNFSeEscritorio(int64_t codigoEscrit)
{
    return TnUtilNFSE::PegarSistemaNFSeEscritorio(codigoEscrit);
}

bool TnEscritorioSimplesNacionalRepository::EhOptanteSimplesNacional(int64_t codigoEscrit)
{
    return PegarValorCampo("CFGESCRITORIO", "OPTANTESIMPLESNACIONAL", "CODIGOESCRIT = :ESCRIT", {codigoEscrit}).AsInteger() == 1;
}

std::unique_ptr<TnClientDataSet> TnEscritorioSimplesNacionalRepository::GetDadosEscritorio(int64_t codigoEscrit)
{
    return ExecutarSQLReadOnly("select ES.CODIGOEMPRESA, ES.CODIGOESTAB, ES.DATAINICIOATIV from ESCRITORIO E "
                               "join ESTAB ES on ES.CODIGOEMPRESA = E.CODIGOEMPRESA and ES.CODIGOESTAB = E.CODIGOESTAB "
                               "where E.CODIGOESCRIT = :ESCRIT",
                               {codigoEscrit});
}

bool TnEscritorioSimplesNacionalRepository::EhOptanteSimplesNacionalNoFiscal(int64_t codigoEmpresa, int64_t codigoEstab)
{
    // The control takes its input through fields, so company, establishment and date must be set
    // before ProcurarDataOpcao. They stay set on it afterwards; only the flag is used here.
    auto &simples = nUtilSSimplesFederal_U::ControleSSIMPLESFederal();
    simples.CodigoEmpresa = codigoEmpresa;
    simples.CodigoEstab = codigoEstab;
    simples.DataFinal = Now();
    bool emVigor = false;
    simples.ProcurarDataOpcao(simples.DataFinal, emVigor);
    return emVigor;
}

QString TnEscritorioSimplesNacionalRepository::GetAnexoUltimaApuracao(int64_t codigoEmpresa, int64_t codigoEstab)
{
    const Variant anexo = PrimeiroValor(
        "select ANEXO from TOTALSSIMPLESFEDERALCALC where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB order by DATATOTAL desc",
        {codigoEmpresa, codigoEstab});
    // An ANEXO of 3 becomes "III".
    return NomeDoValor(Anexos, anexo.AsInteger());
}

double TnEscritorioSimplesNacionalRepository::GetReceitaBrutaUltimaApuracao(int64_t codigoEmpresa, int64_t)
{
    const Variant receita = PrimeiroValor(
        "select VALORTOTAL from TOTALSSIMPLESFEDERAL where CODIGOEMPRESA = :EMPRESA and CODIGOOPERACAOFIS = :OPERACAO order by DATATOTAL desc",
        {codigoEmpresa, OperacaoReceitaBruta});
    return receita.AsFloat();
}

TnEscritorioSimplesNacional &TnEscritorioSimplesNacional::CodigoEscrit(int64_t codigo)
{
    codigoEscrit = codigo;
    return *this;
}

TnEscritorioSimplesNacional &TnEscritorioSimplesNacional::Repo(std::shared_ptr<InEscritorioSimplesNacionalRepository> novo)
{
    // Must not be null, since GetValoresSugerirSimplesNacional calls it directly.
    repo = std::move(novo);
    return *this;
}

bool TnEscritorioSimplesNacional::GetValoresSugerirSimplesNacional(TnEscritorioSimplesNacionalDados &dados) const
{
    if (repo->PegarSistemaNFSeEscritorio(codigoEscrit) != tnfseMGM || !repo->EhOptanteSimplesNacional(codigoEscrit))
        return false;
    // From here on the answer is true, even with little to tell: an office without an
    // establishment gives zeros and an empty annex, and one whose company isn't in the regime by
    // its fiscal options gets just the codes and the starting date.
    dados = {};
    const auto cursor = repo->GetDadosEscritorio(codigoEscrit);
    const TnClientDataSet &estab = *cursor;
    if (estab["CODIGOEMPRESA"].IsNull() || estab["CODIGOESTAB"].IsNull())
        return true;
    dados.CodigoEmpresa = estab["CODIGOEMPRESA"].AsInteger();
    dados.CodigoEstab = estab["CODIGOESTAB"].AsInteger();
    dados.DataInicioAtividade = estab["DATAINICIOATIV"].AsDateTime();
    if (repo->EhOptanteSimplesNacionalNoFiscal(dados.CodigoEmpresa, dados.CodigoEstab)) {
        dados.ReceitaBruta = repo->GetReceitaBrutaUltimaApuracao(dados.CodigoEmpresa, dados.CodigoEstab);
        dados.Anexo = repo->GetAnexoUltimaApuracao(dados.CodigoEmpresa, dados.CodigoEstab);
    }
    return true;
}

}
