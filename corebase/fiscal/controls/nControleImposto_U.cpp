/*
 * Joins a tax code and its variation into one control. A click on either opens a list of taxes
 * under their group titles and types the choice into the fields. Leaving half a pair in a form
 * either completes the variation or clears both. Both paths filter the taxes through Admite, so
 * they accept the same groups. The two fields must be set before CriarControleImposto.
 */
#include "nControleImposto_U.h"
#include "nCampoNaTela.h"
#include "nControleConsulta_U.h"
#include "nExcecoes.h"
#include "nUtil.h"
#include <set>

using namespace nControleConsulta_U;

namespace nControleImposto_U {
namespace {

constexpr const char *Impostos = "TnZovDCImposto", *Grupos = "TnZovDCImpostoGrupo";

}

void TnControleImposto::ValidarConfigControleImposto() const
{
    if (!CodigoImposto)
        throw Exception("É ncessário informar o TnControleImposto.FCodigoImposto!");
    if (!VariacaoImposto)
        throw Exception("É ncessário informar o TnControleImposto.FVariacaoImposto!");
}

void TnControleImposto::CriarControleImposto()
{
    ValidarConfigControleImposto();
    for (TField *campo : {CodigoImposto, VariacaoImposto})
        eventos.AoClicar(*campo, [this] { Abrir(); });
    JuntarControles(*CodigoImposto, "/", *VariacaoImposto);
    // The field is remembered only if it is in a form, and a second call with the same one adds no
    // further exit handlers.
    if (EstaNumaFicha(*CodigoImposto) && std::exchange(comSaida, CodigoImposto) != CodigoImposto) {
        eventos.AoSair(*CodigoImposto, [this] { OnExitCodigo(); });
        eventos.AoSair(*VariacaoImposto, [this] { OnExitVariacao(); });
    }
}

void TnControleImposto::OnExitCodigo()
{
    // A move to the variation gets through here, but OnExitVariacao stops at its own focus test,
    // so the person can still fill it in.
    if (CampoComFoco() != CodigoImposto)
        OnExitVariacao();
}

void TnControleImposto::OnExitVariacao()
{
    // Two empty or two filled fields leave nothing to complete; a full pair is not validated here.
    if (!VariacaoImposto->DataSet().Editando() || CampoComFoco() == VariacaoImposto || CodigoImposto->IsNull() == VariacaoImposto->IsNull())
        return;
    VariantList variacoes;
    TnRegistro impostos(Impostos);
    impostos.ForEach([&] {
        if (impostos["CODIGOIMPOSTO"].AsVariant() == CodigoImposto->AsVariant() && Admite(impostos["CODIGOGRUPOIMPOSTO"].AsString()))
            variacoes.push_back(impostos["VARIACAOIMPOSTO"].AsVariant());
    });
    // Only a single candidate can be filled in without asking: if code 100 has just variation 2
    // among the admitted groups, 2 is typed. With none or several, both fields are cleared.
    if (variacoes.size() == 1)
        return Digitar(*VariacaoImposto, variacoes.front().AsString());
    CodigoImposto->Clear();
    VariacaoImposto->Clear();
}

bool TnControleImposto::Admite(const QString &grupo) const
{
    // A group passes by its full code or by its first character: "1" in the list admits "1.11" and
    // "1.12", while "1.11" admits only itself. An empty list admits all.
    return grupos.isEmpty() || InStrArray(grupo, grupos) || InStrArray(grupo.left(1), grupos);
}

bool TnControleImposto::ValidarImpostoGrupo() const
{
    ValidarConfigControleImposto();
    TnRegistro impostos(Impostos);
    if (!impostos.Achar({CodigoImposto->AsInteger(), VariacaoImposto->AsInteger()}))
        return false;
    const QString grupo = impostos["CODIGOGRUPOIMPOSTO"].AsString();
    // A tax without a group fails even when no groups were set, a case in which Admite alone would
    // accept it.
    return !grupo.isEmpty() && Admite(grupo);
}

std::unique_ptr<TnFrmListaAgrupada> TnControleImposto::CriarCDS()
{
    auto frm = std::make_unique<TnFrmListaAgrupada>(
        "Consulta: Impostos (Código de Recolhimento e Variação)", "CODIGOIMPOSTO",
        "Este registro é somente para organização da consulta e não possui código e/ou variação de imposto.");
    frm->Coluna("TIPOGRUPOIMPOSTO", ftSmallint);
    frm->Coluna("GRUPOIMPOSTO", ftString, 10, "Grupo");
    frm->Coluna("DESCRICAO", ftString, 100, "Descrição");
    frm->Coluna("CODIGOIMPOSTO", ftInteger, 0, "Código");
    frm->Coluna("VARIACAOIMPOSTO", ftSmallint, 0, "Variação");
    frm->Coluna("NOMEMOEDA", ftString, 20, "Moeda");
    frm->Coluna("PERIODOAPURACAO", ftSmallint, 0, "Período").Definicao.NomesValores = {
        {"Diário", "1"}, {"Semanal", "2"},    {"Decendial", "3"}, {"Quinzenal", "4"},
        {"Mensal", "5"}, {"Trimestral", "6"}, {"Anual", "7"},     {"IRRF 12/2006-2007", "11"}};
    frm->Coluna("GRUPO", ftString, 10);
    frm->nClientDataSet.CreateDataSet();
    // GRUPO keeps a group's rows together and the type puts its title, 1, above its taxes, 2. For
    // group 1.11 the row "1.11" comes first and those marked "1.11.01" follow by code and
    // variation.
    frm->nClientDataSet.SetIndexFieldNames("GRUPO;TIPOGRUPOIMPOSTO;CODIGOIMPOSTO;VARIACAOIMPOSTO");
    frm->OnRefresh = [this, lista = frm.get()] { actRefresh(*lista); };
    return frm;
}

void TnControleImposto::Listar(TnFrmListaAgrupada &frm, bool reler) const
{
    std::vector<VariantList> linhas;
    std::set<QString> usados;
    // Both registries get the same flag, so titles and taxes are reread together.
    TnRegistro impostos(Impostos, reler), titulos(Grupos, reler);
    impostos.ForEach([&] {
        const QString grupo = impostos["CODIGOGRUPOIMPOSTO"].AsString();
        if (!Admite(grupo))
            return;
        // Remembers the groups that have a tax in the list, since the others get no title below.
        // Upper case on both sides makes the match ignore case.
        usados.insert(grupo.toUpper());
        // The values must follow the eight columns of CriarCDS. The reference holds only until the
        // next row is added, so it isn't kept beyond this step.
        VariantList &linha = linhas.emplace_back(VariantList{2, grupo + ".01"});
        for (const char *coluna : {"DESCRIMPOSTO", "CODIGOIMPOSTO", "VARIACAOIMPOSTO", "NOMEMOEDA", "PERIODOAPURACAO"})
            linha.push_back(impostos[coluna].AsVariant());
        linha.push_back(grupo);
    });
    titulos.ForEach([&] {
        // A title leaves code, variation, currency and period empty but repeats the group in the
        // last column, which the sorting needs.
        if (const QString grupo = titulos["CODIGOGRUPOIMPOSTO"].AsString(); usados.contains(grupo.toUpper()))
            linhas.push_back({1, grupo, titulos["DESCRGRUPOIMPOSTO"].AsVariant(), {}, {}, {}, {}, grupo});
    });
    frm.Preencher(linhas, "CODIGOIMPOSTO;VARIACAOIMPOSTO", VariantList{CodigoImposto->AsVariant(), VariacaoImposto->AsVariant()});
}

void TnControleImposto::Abrir()
{
    ValidarConfigControleImposto();
    const auto frm = CriarCDS();
    Listar(*frm, false);
    if (!frm->ShowModal())
        return;
    Digitar(*CodigoImposto, frm->Campo("CODIGOIMPOSTO").AsString());
    Digitar(*VariacaoImposto, frm->Campo("VARIACAOIMPOSTO").AsString());
    // The description's field is optional, and only a choice from the list fills it; completing
    // the variation on exit doesn't.
    if (DescrImposto)
        Digitar(*DescrImposto, frm->Campo("DESCRICAO").AsString());
}

}
