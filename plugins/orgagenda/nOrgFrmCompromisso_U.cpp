/*
 * Adds to the base appointment editor whom an appointment is for, what it links to and whether it
 * is concluded. CriarControles fills the parameters from Event, IsValid checks them, and
 * UpdateEventValuesFromControls copies them into the appointment to be stored. The users come as
 * one text, which Destinos splits into the row's own user and the others. The own user goes into
 * the appointment; the others go through the external variable gInclusionCodigoUsuarioDest, which
 * Editar sets just for the length of the save.
 */
#include "nOrgFrmCompromisso_U.h"
#include "nOrgSFuncoesAgenda_U.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QRegularExpression>
#include <QScopeGuard>

using namespace nOrgDMAgendaUsuario_U;
using namespace nOrgSFuncoesAgenda_U;

namespace nOrgFrmCompromisso_U {
namespace {

constexpr const char *nOrgSUsuarioInvalido = "Usuário inválido!";
// A product may lack some of these columns, so the loops over them ask ParamExists first.
constexpr const char *Links[] = {"CODIGOCONTATO", "TIPOGRUPOPESSOA", "CODIGOPESSOAFIN", "CODIGOESCRIT", "CODIGOIMOVEL"};
// The person filter treats these two types apart: 3 reads the table INTERESSADO, 99 filters
// nothing.
constexpr int Interessado = 3, OutrasPessoas = 99;

// Looks at the characters alone, so "3;" counts as several, though SepararDestinos reads just user
// 3 in it.
bool Varios(const QString &destinos) { return destinos.contains(';') || destinos.contains('.'); }

}

void IncluirRotulos()
{
    auto &rotulos = RotulosCompromisso();
    // The colour identifies a label: one whose colour is in the shared list already is left out,
    // so a second call adds nothing.
    for (const auto &[nome, cor] : {std::pair{"Visita Imóvel", 12250516}, {"Vencimentos", 255}})
        if (PegarProduto() == 2 && !std::ranges::count(rotulos, cor, &std::pair<QString, int>::second))
            rotulos.emplace_back(nome, cor);
}

void CriarControlesDeLinks(TnpqPowerParam &params, const TnClientDataSet &compromissos)
{
    // The columns of the appointments' data set decide which links exist; each of them starts
    // empty.
    const auto criar = [&](const char *coluna, TnPropriedades propriedades) {
        propriedades.insert(propriedades.end(), {{"Tipo", "TnIntegerField"}, {"Required", false}});
        if (compromissos.FindField(coluna))
            params.AddParam(coluna, propriedades) = Variant();
    };
    criar("CODIGOCONTATO", {{"DisplayLabel", "Con&tato"}, {"LinkLookupPesquisa", "NOMECONTATO"}, {"LinkLookupCadastro", "nOrgDMContato"}});
    criar("CODIGOPESSOAFIN", {{"Dicionario", "CODIGOPESSOAFIN"}});
    criar("CODIGOESCRIT", {{"Visible", false}});
    criar("CODIGOIMOVEL", {{"Dicionario", "CODIGOIMOVEL"}});
    CriarControleCodigoContato(params.Dados());
    CriarControleCODIGOPESSOAFIN(params.Dados());
    CriarControleCodigoImovel(params.Dados());
    CriarControleCodigoEscrit(params.Dados());
    // Needs the field added above: where SetarCodigoEscrit finds none, it does nothing.
    SetarCodigoEscrit(params);
}

void SetarCodigoEscrit(TnpqPowerParam &params)
{
    if (TField *escritorio = params.Dados().FindField("CODIGOESCRIT"))
        *escritorio = VarToIntDef(Selecao().Param("CodigoEscrit"));
}

TnDestinos SepararDestinos(const QString &texto)
{
    // Group 1 is the first code, group 2 the end of its range, group 3 the rest after the first
    // semicolon. At most nine digits keep these two codes within 32 bits. An empty text, ";3" and
    // "3.5" don't match.
    static const QRegularExpression forma(R"(^\s*(\d{1,9})\s*(?:\.\.\s*(\d{1,9})\s*)?(?:;(.*))?$)");
    const QRegularExpressionMatch partes = forma.match(texto);
    if (!partes.hasMatch())
        throw EConvertError(nOrgSUsuarioInvalido);
    TnDestinos destinos{partes.captured(1).toLongLong(), {}};
    // A missing end converts to 0 and adds nothing, nor does an end that isn't above the first, as
    // in "3..3". With "3..5;8" this gives "4..5", and the rest then makes it "4..5;8".
    if (partes.captured(2).toLongLong() > destinos.Primeiro)
        destinos.Outros = QString("%1..%2").arg(destinos.Primeiro + 1).arg(partes.captured(2));
    Add(destinos.Outros, SepararNomes(partes.captured(3)).join(';'), ";");
    TnInclusao{destinos.Outros}; // raises for what it can't read
    return destinos;
}

bool TnOrgFrmCompromisso::Editar(const TnCompromisso &compromisso, const std::function<bool(TnCompromisso &)> &gravar)
{
    // Held until the editor closes, so that a reminder falling due meanwhile waits for that.
    const nOrgAgenda_U::TnOrgAgenda::TnSemLembretes pausa(agenda, true);
    return TnEditorCompromisso::Editar(compromisso, [&](TnCompromisso &editado) {
        // Declined or failed too: else the next change of any appointment would be copied to these users.
        const auto limpar = qScopeGuard([] { SetExternalVar(gInclusionCodigoUsuarioDest, {}); });
        SetExternalVar(gInclusionCodigoUsuarioDest, Destinos().Outros);
        return gravar(editado);
    });
}

void TnOrgFrmCompromisso::CriarControles()
{
    CriarControleUsuario();
    ImobCriarControleTipoPessoa();
    CriarControlesDeLinks(*this, agenda.Storage.DataSet());
    // The filter is made when the lookup asks for it, and so follows the type chosen by then.
    if (TField *pessoa = Dados().FindField("CODIGOPESSOAFIN"))
        pessoa->Definicao.OnFiltrarLink = [this](const TField &, QString &filtro) { DepoisCriarFiltroCODIGOPESSOAFIN(filtro); };
    // A null link is skipped, which keeps the office that CriarControlesDeLinks has just filled
    // in.
    for (const char *link : Links)
        if (ParamExists(link) && !Event.Custom(link).IsNull())
            Param(link) = Event.Custom(link);
    // Comes after the stored links: without a property, the chosen office replaces even a stored
    // one.
    if (Event.Custom("CODIGOIMOVEL").IsNull()) // a property's code belongs to the office that it was chosen in
        SetarCodigoEscrit(*this);
    AddParam("pConcluir", {{"DisplayLabel", "Co&ncluir"}, {"NomesValores", VariantList{"Não=0", "Sim=1"}}, {"Required", true}}) =
        int(Concluido(Event));
}

void TnOrgFrmCompromisso::CriarControleUsuario()
{
    const TnpqParamItem usuarios = AddParam("pUsuarios",
                                            {{"DisplayLabel", "Usuário &Destino"},
                                             {"Hint", "Um usuário, ou vários: 3;5;8..10"},
                                             {"LinkKeyFields", "pUsuarios"},
                                             {"LinkLookupKeyFields", "CodigoUsuario"},
                                             {"LinkLookupDataSetNome", "nZovDCUsuario"},
                                             {"LinkLookupResultField", "NomeUsuario"},
                                             {"LinkLookupMultiSelecao", true},
                                             {"ValidChars", "0123456789.;"},
                                             {"DisplayWidth", 20},
                                             {"Enabled", PodeAgendarParaOutros()}});
    usuarios.Campo.Definicao.OnDigitar = [this](TField &, const QString &texto) { ControlChange(texto); };
    // A new appointment has no user yet and gets the one whose agenda is being viewed.
    usuarios = VarToIntDef(Event.Custom("CODIGOUSUARIODEST"), UsuarioVisto());
}

// Has to run before CriarControles copies the stored links, since the type is one of them.
void TnOrgFrmCompromisso::ImobCriarControleTipoPessoa()
{
    if (!agenda.Storage.DataSet().FindField("TIPOGRUPOPESSOA"))
        return;
    VariantList tipos;
    for (const QString &tipo : GetNomesValoresTipoPessoa().split("\r\n", Qt::SkipEmptyParts))
        tipos.push_back(tipo);
    AddParam("TIPOGRUPOPESSOA", {{"Tipo", "TnSmallIntField"}, {"DisplayLabel", "Tipo Pessoa"}, {"NomesValores", tipos}}) = Variant();
}

// Narrows the persons to the chosen type. An empty type counts as 99 and leaves the filter as it
// is; type 5, for instance, takes the persons whose PESSOAGRUPO row has TIPOGRUPOPESSOA = 5.
void TnOrgFrmCompromisso::DepoisCriarFiltroCODIGOPESSOAFIN(QString &filtro) const
{
    const int64_t tipo = Param("TIPOGRUPOPESSOA").AsInteger(OutrasPessoas);
    if (tipo == OutrasPessoas)
        return;
    const QString pessoas = tipo == Interessado
        ? "select distinct CODIGOPESSOAFIN from INTERESSADO" + TemDados(" where ", FiltroAcessoInteressadoImobiliario())
        : "select CODIGOPESSOAFIN from PESSOAGRUPO where TIPOGRUPOPESSOA = " + ValorParaSQL(tipo);
    Add(filtro, "(t_t.CODIGOPESSOAFIN in (" + pessoas + "))", " AND ");
}

void TnOrgFrmCompromisso::npqPowerParamParamChange(TnpqParamItem item)
{
    TnEditorCompromisso::npqPowerParamParamChange(item);
    if (item.Alias() == "pUsuarios")
        ControlChange(item.AsString());
}

/// An appointment for several users does not recur.
void TnOrgFrmCompromisso::ControlChange(const QString &destinos)
{
    // A row with MULTIPLA belongs to a group, so it can't recur even when a single user is left in
    // the text.
    PermitirRecorrencia(!Varios(destinos) && Event.Custom("MULTIPLA").IsNull());
}

/// Each row of a group stays with its user, in whatever order they are typed.
TnDestinos TnOrgFrmCompromisso::Destinos() const
{
    const TnDestinos digitados = SepararDestinos(Param("pUsuarios").AsString());
    QString todos = QString::number(digitados.Primeiro);
    Add(todos, digitados.Outros, ";");
    const Variant dono = Event.Custom("CODIGOUSUARIODEST");
    // If user 5 opens their row of a group and the text is "3;5", the result is user 5 with "3;5"
    // as the others, not user 3. A row whose user is no longer in the text goes to the first one
    // typed.
    return !Event.Custom("MULTIPLA").IsNull() && CheckInInclusion(dono, todos) ? TnDestinos{dono.AsInteger(), todos} : digitados;
}

/// Else one user would have the appointment twice, and the other no longer.
void TnOrgFrmCompromisso::ExigirForaDoGrupo(int64_t usuario) const
{
    // Only a group's row that changes its user costs a query. Turning user 3's row over to 5 is
    // refused if 5 has a row under the same MULTIPLA.
    if (const Variant grupo = Event.Custom("MULTIPLA"); !grupo.IsNull() && Event.Custom("CODIGOUSUARIODEST") != Variant(usuario)
        && PegarTemRegistro("AGENDAUSUARIO", "MULTIPLA = :GRUPO and CODIGOUSUARIODEST = :USUARIO", {grupo, usuario}))
        throw EnField("pUsuarios", "O usuário " + nOrgAgenda_U::GetNomeUsuario(usuario) + " já tem este compromisso.");
}

void TnOrgFrmCompromisso::IsValid()
{
    // Destinos parses the text and raises EConvertError for a malformed one; as an EnField the
    // refusal names the control that it concerns.
    try {
        if (!PegarTemRegistro("USUARIO", "CODIGOUSUARIO = :CODIGO", {Destinos().Primeiro}))
            throw EnField("pUsuarios", nOrgSUsuarioInvalido);
        ExigirForaDoGrupo(Destinos().Primeiro);
    } catch (const EConvertError &) {
        throw EnField("pUsuarios", nOrgSUsuarioInvalido);
    }
    // Saved without its rule, a stored series would lose all but its first occurrence.
    if (!Event.RecurrenceInfo.isEmpty() && !Campo("pRepetir").IsNull() && Varios(Param("pUsuarios").AsString()))
        throw EnField("pUsuarios", "Um compromisso recorrente só pode ter um usuário.");
    TnEditorCompromisso::IsValid();
}

void TnOrgFrmCompromisso::UpdateEventValuesFromControls(TnCompromisso &compromisso)
{
    TnEditorCompromisso::UpdateEventValuesFromControls(compromisso);
    for (const char *link : Links)
        if (ParamExists(link))
            compromisso.CustomFields[link] = Campo(link).AsVariant();
    compromisso.CustomFields["CODIGOUSUARIODEST"] = Destinos().Primeiro;
    // SetConcluido is called for a yes alone, so this is what reopens an appointment when the
    // answer goes back to no.
    compromisso.CustomFields["CONCLUIDA"] = "0";
    if (Param("pConcluir").AsBoolean())
        SetConcluido(compromisso, true);
}

}
