/*
 * Extends the general selection dialog with the rules for a company and its establishment.
 * ShowSelecionar widens the requested keys, ConfigurarCampo fills or clears the establishment when
 * the company changes, ValidarParametros refuses an incomplete or forbidden choice, and
 * DepoisConfirmacao publishes the confirmed values as external variables. The flag filialPedida
 * carries the original request from the first step to the validation.
 */
#include "nZovDMSelecao_U.h"
#include "nAcessoEmpresas.h"
#include "nDMControleUsuario_U.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nDMControleUsuario_U;

namespace nZovDMSelecao_U {
namespace {

const QString Empresa = "CodigoEmpresa", Estab = "CodigoEstab";

}

void InstalarSelecao(TnPacote &pacote)
{
    if (PegarProduto() != 0)
        return;
    SetDMSelecao([] { return std::unique_ptr<TnDMSelecao>(std::make_unique<TnZovDMSelecao>()); });
    // The factory's code lives in the plug-in, so it has to be withdrawn before the plug-in goes.
    pacote.AoSair([] { SetDMSelecao(nullptr); });
}

bool TnZovDMSelecao::ShowSelecionar(const QStringList &pedidas)
{
    // Noted before the keys are rewritten, as afterwards the establishment is in the list whether
    // it was requested or not.
    filialPedida = InStrArray(Estab, pedidas);
    QStringList outras = pedidas;
    // Both keys are taken out and put back in front, once each and company first: a request for
    // CodigoEstab and another key X becomes CodigoEmpresa, CodigoEstab, X.
    const bool daEmpresa = outras.removeIf([](const QString &chave) { return InStrArray(chave, {Empresa, Estab}); }) > 0;
    return TnDMSelecao::ShowSelecionar(daEmpresa ? QStringList{Empresa, Estab} + outras : outras);
}

/// A company's only establishment needn't be typed, and that of another company doesn't stay.
void TnZovDMSelecao::ConfigurarCampo(TField *campo)
{
    TnDMSelecao::ConfigurarCampo(campo);
    // Stays null for a change of any other field, and where the selection has no establishment,
    // which ends the method below.
    TField *estab = Trata(campo, "CODIGOEMPRESA") ? Dados().FindField(Estab) : nullptr;
    if (!estab || !Dados().Editando() || Campo(Empresa).IsNull())
        return;
    const int64_t empresa = Campo(Empresa).AsInteger();
    // An establishment that fits the new company is kept, so that confirming the same company
    // doesn't wipe it.
    if (!estab->IsNull() && ControleUsuario().PossuiFilial(empresa, estab->AsInteger()))
        return;
    const TnAcessoEmpresas acesso;
    VariantList filiais;
    const auto todas = ExecutarSQL("select CODIGOESTAB from ESTAB where CODIGOEMPRESA = ?", {empresa});
    // Denied establishments don't count: of 1, 2 and 3 with 2 and 3 denied, 1 is filled in. With
    // two or more left, or none, the field is emptied.
    todas->ForEach([&] {
        if (const Variant filial = (*todas)["CODIGOESTAB"].AsVariant(); !acesso.Negada(empresa, filial.AsInteger()))
            filiais.push_back(filial);
    });
    *estab = filiais.size() == 1 ? filiais.front() : Variant();
}

void TnZovDMSelecao::ValidarParametros()
{
    // A selection without a company has nothing to check here beyond the general rules.
    if (!Dados().FindField(Empresa))
        return TnDMSelecao::ValidarParametros();
    TField &estab = Campo(Estab);
    const int64_t empresa = Campo(Empresa).AsInteger();
    if (Campo(Empresa).IsNull())
        throw EnField(Empresa, "O campo Empresa é obrigatório");
    // A new company has to be chosen before its first establishment can be registered.
    estab.Required = filialPedida || PegarTemRegistro("ESTAB", "CODIGOEMPRESA = :EMPRESA", {empresa});
    if (estab.Required && estab.IsNull())
        throw EnField(Estab, "O campo Filial é obrigatório");
    // Access is checked after the general rules, company first. An empty establishment gets this
    // far only if it wasn't requested and the company has none.
    TnDMSelecao::ValidarParametros();
    NaoPossuiEmpresa(empresa);
    if (!estab.IsNull())
        NaoPossuiFilial(empresa, estab.AsInteger());
}

// Despite its name it throws when the user does not have the company. PossuiEmpresa answers just
// yes or no, so one message covers both an unknown and a forbidden company.
void TnZovDMSelecao::NaoPossuiEmpresa(int64_t empresa) const
{
    if (!ControleUsuario().PossuiEmpresa(empresa))
        throw EnField(Empresa, QString("A empresa %1 não existe ou não está liberada para este usuário.").arg(empresa));
}

void TnZovDMSelecao::NaoPossuiFilial(int64_t empresa, int64_t estab) const
{
    if (!ControleUsuario().PossuiFilial(empresa, estab))
        throw EnField(Estab, QString("A filial %1 não existe nesta empresa ou não está liberada para este usuário.").arg(estab));
}

void TnZovDMSelecao::DepoisConfirmacao(TnFormulario &form)
{
    TnDMSelecao::DepoisConfirmacao(form);
    // "g" and "p" before a name mean the choice itself.
    for (int i = 0; i < Dados().FieldCount(); ++i) {
        const TField &campo = Dados().Fields(i);
        // A field X is published as pX_Pad and as gXAtiva, both with the same value.
        SetExternalVar(QString("p%1_Pad").arg(campo.FieldName), campo.AsVariant());
        SetExternalVar(QString("g%1Ativa").arg(campo.FieldName), campo.AsVariant());
    }
    // Optional, and called last so that it finds the new variables in place.
    if (Selecao().ConfigurarVisual)
        Selecao().ConfigurarVisual();
}

QString TnZovDMSelecao::TextoSelecao() const
{
    // A missing or unreadable code ends up at 0 or below and counts as no choice. Code 7 is shown
    // as the name followed by " - 0007", and the code appears even when the company isn't found.
    const int64_t empresa = VarToIntDef(Selecao().Param(Empresa));
    if (empresa <= 0)
        return "Nenhuma empresa selecionada!";
    const Variant nome = PegarValorCampo("EMPRESA", "NOMEEMPRESA", "CODIGOEMPRESA = :EMPRESA", {empresa});
    return (nome.IsNull() ? "Empresa não encontrada!" : nome.AsString()) + " - " + FormatFloat("0000", double(empresa));
}

}
