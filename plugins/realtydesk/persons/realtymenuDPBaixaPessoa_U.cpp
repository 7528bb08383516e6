/*
 * Toggles whether a person is written off. Executar takes the present state from its parameters,
 * checks the ties only when writing off, then changes the one row through a dataset so that the
 * change can be logged. An exception from the check leaves the row untouched.
 */
#include "realtymenuDPBaixaPessoa_U.h"
#include "nLogDB.h"
#include "nUtilDB.h"

namespace realtymenuDPBaixaPessoa_U {
namespace {

// A macro, so that the compiler can join it to the literals in the constant table below.
#define IMOVEIS_DO_PROPRIETARIO \
    "IMOVEL I join IMOVELPESSOA V on V.CODIGOESCRIT = I.CODIGOESCRIT and V.CODIGOIMOVEL = I.CODIGOIMOVEL and V.TIPOVINCULO = 1 and V.BAIXA = '0'"

/// What keeps a person here, the first reason first.
constexpr struct {
    // Whoever meets the second owner entry also meets the third, so the one about the contract has
    // to come first to be reported at all.
    const char *Tabelas, *Condicao, *Mensagem;
} Vinculos[] = {
    {"CONTRATO", "CODIGOPESSOAFIN = :PESSOA and BAIXADO = '0'", "Inquilino com contrato ativo, verifique!"},
    {IMOVEIS_DO_PROPRIETARIO " join CONTRATO C on C.CODIGOESCRIT = I.CODIGOESCRIT and C.CODIGOIMOVEL = I.CODIGOIMOVEL and C.BAIXADO = '0'",
     "V.CODIGOPESSOAFIN = :PESSOA and I.BAIXADO = '0'", "Proprietário com imóvel existente em contrato ativo, verifique!"},
    {IMOVEIS_DO_PROPRIETARIO, "V.CODIGOPESSOAFIN = :PESSOA and I.BAIXADO = '0'", "Proprietário com imóvel ativo, verifique!"},
    {"ESCRITORIO", "CODIGOESCRIT = :PESSOA", "Pessoa com empresa vinculada, não pode ser dado baixa!"},
};

}

void TnMobDPBaixaPessoa::Executar()
{
    TnDMPowerParam::Executar();
    const int64_t pessoa = Param("pCodigoPessoaFIN").AsInteger();
    // This is the state before the call: false writes the person off, true takes it back and
    // empties the date.
    const bool baixada = Param("pBaixado").AsBoolean();
    if (!pessoa)
        return;
    if (!baixada)
        ValidarVinculos(pessoa);
    const auto linha = ExecutarSQL(
        "select CODIGOPESSOAFIN, BAIXADO, DATABAIXA, USUARIOBAIXOUPESSOA from PESSOAFINANCEIRO where CODIGOPESSOAFIN = :PESSOA", {pessoa});
    // An unknown code ends quietly.
    if (linha->IsEmpty())
        return;
    linha->Edit();
    (*linha)["BAIXADO"] = baixada ? "0" : "1";
    (*linha)["DATABAIXA"] = baixada ? Variant() : Variant(PegarDataServidor(true));
    (*linha)["USUARIOBAIXOUPESSOA"] = nDMConexao.CodigoUsuario;
    // It belongs to the person's own history.
    linha->AfterUpdateRecord = [](TnDelta &mudanca) { LogarRegistro({"TnMobDMPESSOA", "Pessoas", 1}, "CODIGOPESSOAFIN", mudanca); };
    // ApplyUpdates reports failures by its result, which would go unnoticed without this.
    if (linha->ApplyUpdates() != 0)
        throw Exception(linha->UltimoErro);
}

void TnMobDPBaixaPessoa::ValidarVinculos(int64_t pessoa) const
{
    for (const auto &vinculo : Vinculos)
        if (PegarTemRegistro(QString(vinculo.Tabelas), QString(vinculo.Condicao), {pessoa}))
            throw Exception(QString::fromUtf8(vinculo.Mensagem));
}

N_CLASSE(TnMobDPBaixaPessoa);

}
