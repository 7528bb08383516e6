/*
 * Gives the registries of tax options their common behaviour by reading the column names in their
 * declarations. DataModuleCreate sets up the formula buttons and the tax search, ValidarDado
 * checks regime, taxes and formulas, and GetValorImposto lists the taxes chosen. The tax steps
 * share ParaCadaImposto, so a pair of columns named by the pattern joins all of them without
 * further code.
 */
#include "nFisDMOpcao_U.h"
#include "nExcecoes.h"
#include "nUtilDB.h"

namespace nFisDMOpcao_U {

static bool EhRegra(const QString &campo) { return campo.startsWith("REGRA"); }
/// The others ask the books.
static bool EhRegraDaFolha(const QString &campo) { return EhRegra(campo) && (campo.contains("FUNC") || campo.contains("FOLHA")); }

void TnFisDMOpcao::DataModuleCreate()
{
    TnFisDMOpcaoBase::DataModuleCreate();
    for (const auto &campo : Declaracao().Fields)
        if (EhRegraDaFolha(campo.Nome))
            PegarDefinicao(campo.Nome).OnButtonClick = DoRegraMontarFormulaFpaArq;
    // The search offers every tax, whatever variation stands there, and brings both numbers.
    ParaCadaImposto([](TField &codigo, const TField &variacao) {
        TnFieldDefinicao &definicao = codigo.Definicao;
        definicao.TipoControle = ntcLinkEdit;
        // The two lists match by position: CODIGOIMPOSTOPISFAT takes the code of the tax found and
        // VARIACAOIMPOSTOPISFAT its variation.
        definicao.LinkKeyFields = codigo.FieldName + ';' + variacao.FieldName;
        definicao.LinkLookupKeyFields = "CODIGOIMPOSTO;VARIACAOIMPOSTO";
        definicao.LinkLookupCadastro = "nZovDMImposto";
        definicao.LinkLookupDataSetNome = "nZovDCImposto";
        definicao.LinkLookupResultField = definicao.LinkLookupPesquisa = "DESCRIMPOSTO";
        definicao.OnFiltrarLink = [](const TField &, QString &filtro) { filtro.clear(); };
    });
}

// CODIGOIMPOSTOENTRET is paired with VARIACAOIMPOSTOENTRET by the same ending; a code whose
// partner is not in the dataset is passed over. No name starts with both prefixes, so a pair is
// visited once, in the order of the declaration.
void TnFisDMOpcao::ParaCadaImposto(const std::function<void(TField &codigo, TField &variacao)> &acao) const
{
    for (const auto &campo : Declaracao().Fields)
        for (const auto &[codigo, variacao] : {std::pair{"CODIGOIMPOSTO", "VARIACAOIMPOSTO"}, std::pair{"CODIMPOSTO", "VARIMPOSTO"}})
            if (TField *outro =
                    campo.Nome.startsWith(codigo) ? nClientDataSet.FindField(variacao + campo.Nome.mid(qstrlen(codigo))) : nullptr)
                acao(Campo(campo.Nome), *outro);
}

/// Of two regimes the later one counts. Two of one day would leave it open which taxes are due.
void TnFisDMOpcao::ExigirUmRegime() const
{
    // Each name completes the table OPCAO…, the date DATA… and the flag APURA….
    static constexpr std::pair<const char *, const char *> Regimes[] = {
        {"LUCROPRESUMIDO", "Lucro Presumido"}, {"LUCROREAL", "Lucro Real"}, {"SSIMPLESFEDERAL", "Simples Nacional"}};
    const QString data = GetCampoDataOpcao(), este = data.mid(4);
    // Dropping "DATA" turns DATALUCROREAL into LUCROREAL. Options of other taxes end here, and so
    // does a regime marked as not taken up, which may share its day with another.
    if (std::ranges::none_of(Regimes, [&](const auto &regime) { return este == regime.first; }) || !ApuraOpcao())
        return;
    for (const auto &[regime, nome] : Regimes)
        if (este != regime
            && PegarTemRegistro(QString("OPCAO%1").arg(regime),
                                QString("CODIGOEMPRESA = :EMPRESA and DATA%1 = :DATA and APURA%1 = '1'").arg(regime),
                                {Campo("CODIGOEMPRESA").AsVariant(), Campo(data).AsVariant()}))
            throw EnField(Campo(data), QString("A empresa já adota o %1 a partir deste dia.").arg(nome));
}

void TnFisDMOpcao::ValidarDado()
{
    // An import skips only this check; taxes and formulas are still verified below.
    if (!Importacao())
        ExigirUmRegime();
    // A code alone does not identify a tax, as one code can have several variations. A variation
    // without a code passes.
    ParaCadaImposto([](const TField &codigo, const TField &variacao) {
        if (!codigo.IsNull() && variacao.IsNull())
            throw EnField(variacao, QString("Informe também a variação: no campo \"%1\", F4 pesquisa os impostos.").arg(codigo.Caption()));
    });
    TnFisDMOpcaoBase::ValidarDado();
    // REGRAQTDEFUNC contains FUNC and is checked as a payroll formula; REGRACAIXABANCOINICIO is
    // checked against the books.
    for (const auto &campo : Declaracao().Fields)
        if (EhRegra(campo.Nome))
            ValidarRegra(Campo(campo.Nome), EhRegraDaFolha(campo.Nome) ? npmnFpa : npmnCtb);
}

// Columns holding 5/1, 5/1 and 6/1 give "5/1;6/1": empty codes are left out and a repeated tax is
// named once, at its first place.
QString TnFisDMOpcao::GetValorImposto() const
{
    QStringList impostos;
    ParaCadaImposto([&](const TField &codigo, const TField &variacao) {
        if (!codigo.IsNull())
            impostos << codigo.AsString() + '/' + variacao.AsString();
    });
    impostos.removeDuplicates();
    return impostos.join(';');
}

// These names share one class; what sets them apart is the declaration of each.
N_CLASSE_COMO(TnFisDMOpcaoIPI, TnFisDMOpcao);
N_CLASSE_COMO(TnFisDMOpcaoEFD, TnFisDMOpcao);
N_CLASSE_COMO(TnFisDMOpcaoISSQN, TnFisDMOpcao);
N_CLASSE_COMO(TnFisDMOpcaoContPatronal, TnFisDMOpcao);
N_CLASSE_COMO(TnFisDMOpcaoSSimplesFederal, TnFisDMOpcao);
N_CLASSE_COMO(TnFisDMOpcaoLucroPresumido, TnFisDMOpcao);
N_CLASSE_COMO(TnFisDMOpcaoLucroReal, TnFisDMOpcao);

}
