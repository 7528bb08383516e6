/*
 * Decides for imported fiscal files whether a participant is added, changed or left as it is. The
 * searches leave the person found as the current one, and the writing methods rely on that, so no
 * other search may come between. The record is passed by value and adjusted before it goes to
 * InserirPessoa or AlterarPessoa of the base class.
 */
#include "nUtilPessoaSPED_U.h"
#include "nUtil.h"
#include "nUtilMascara.h"

namespace nUtilPessoaSPED_U {

TnUtilPessoaSPED &ControlePessoaSPED() { return TnSingleton<TnUtilPessoaSPED>::GetInstance(); }

bool TnUtilPessoaSPED::ProcurarPessoaExterior(const QString &inscrFederal, const QString &nome, bool alterar)
{
    // The name is tried both when the registration is blank and when nobody abroad has it.
    const bool porInscricao = !Trim(inscrFederal).isEmpty() && EncontrarPessoaCustom("SIGLAESTADO;INSCRFEDERAL", {"EX", inscrFederal});
    return Aceitar(porInscricao || EncontrarPessoaCustom("SIGLAESTADO;NOMEPESSOA", {"EX", nome}), alterar);
}

int64_t TnUtilPessoaSPED::InserirPessoaSped(TPessoaRecord pessoa, int tipo, bool incluir)
{
    pessoa.INSCRESTAD = FormatarConteudoMascara(pessoa.INSCRESTAD, GetMascInscrEstadual(pessoa.SIGLAESTADO));
    // Preencher skips a municipality of 0, so a stored one survives the change.
    if (tipo == PorNome)
        pessoa.CODIGOMUNIC = 0;
    pessoa.CEPENDERPESSOA = nMaskDoFormatText("99.999-999", VarToIntDef(LimparStrToInteger(pessoa.CEPENDERPESSOA)));
    if (pessoa.PRODUTRURAL == "1" && pessoa.INSCRPROD.isEmpty())
        pessoa.INSCRPROD = pessoa.INSCRESTAD; // by which the next file finds the farm
    for (QString *texto : {&pessoa.SUFRAMA, &pessoa.INSCRMUNIC, &pessoa.CODIGOATIVFEDERAL, &pessoa.EMAIL, &pessoa.PAGINAINTERNET})
        texto->clear();
    pessoa.DDDFONE = pessoa.NUMEROFONE = pessoa.FORMADUPLICATAPARCELA = 0;
    pessoa.ORIGEMDADO = 3;
    // With "alterar" the search answers false for a person that may be changed, yet that person
    // stays current, so its code tells whether there is one.
    const bool achou = !GetValorCampo("CODIGOPESSOA").IsNull();
    return PodeAlterarPessoa && !incluir && achou ? AlterarPessoa(pessoa, Informados(pessoa, AlterarPessoaCampos)) : InserirPessoa(pessoa);
}

int64_t TnUtilPessoaSPED::VerificarReinclusaoProdRural(TPessoaRecord pessoa, int tipo)
{
    const int64_t codigo = GetValorCampo("CODIGOPESSOA").AsInteger();
    // Copied now, because the search further down may move to another person or to none.
    const QString inscricao = GetValorCampo("INSCRFEDERAL").AsString(), estado = GetValorCampo("SIGLAESTADO").AsString();
    // A registration shared by several persons doesn't tell which one is meant, so nobody is
    // changed then.
    if (!GetValorCampo("PRODUTRURAL").AsBoolean())
        return PodeAlterarPessoa && !ExisteInscrFederalIgual(inscricao) ? InserirPessoaSped(pessoa, tipo, false) : codigo;
    // Without a state registration the farms can't be told apart, so the person found stands for
    // the document.
    if (!TemNumero(pessoa.INSCRESTAD))
        return codigo;
    pessoa.INSCRPROD = nMaskDoFormatText(GetMascInscrEstadual(pessoa.SIGLAESTADO), LimparStrToInteger(pessoa.INSCRESTAD).toLongLong());
    // With false, a farm that is already registered counts as found even when PodeAlterarPessoa is
    // set.
    if (ProcurarPessoaCustom("INSCRFEDERAL;SIGLAESTADO;CODIGOMUNIC;INSCRPROD",
                             {pessoa.INSCRFEDERAL, pessoa.SIGLAESTADO, pessoa.CODIGOMUNIC, pessoa.INSCRPROD}, false))
        return GetValorCampo("CODIGOPESSOA").AsInteger();
    pessoa.INSCRESTAD = pessoa.INSCRPROD;
    pessoa.PRODUTRURAL = "1";
    pessoa.SEQUENCIA = int(
        PegarProximoCodigo("PESSOA", "SEQUENCIA", "INSCRFEDERAL = :INSCRICAO and SIGLAESTADO = :ESTADO", {inscricao, estado}, 9'999'999));
    return InserirPessoaSped(pessoa, tipo, true);
}

bool TnUtilPessoaSPED::ExisteInscrFederalIgual(const QString &inscrFederal) const
{
    // More than one, since the person found is itself among those counted.
    return PegarQtdRegistro("PESSOA", "INSCRFEDERAL = :INSCRICAO", {inscrFederal}) > 1;
}

}
