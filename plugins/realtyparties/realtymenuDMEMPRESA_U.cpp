/*
 * Keeps the registry of offices and, in the enterprise product, the financial configuration that
 * lives and dies with each office. Choosing the person of an office fills in its establishment.
 * While a save is applied, the record hooks delete or create the CFGESCRITORIO row. After a post
 * the values are published for the rest of the program, and the display of the chosen office is
 * renewed.
 */
#include "realtymenuDMEMPRESA_U.h"
#include "nEscolhaPerdida.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtilDB.h"

namespace realtymenuDMEMPRESA_U {
namespace {

bool Empresarial() { return PegarProduto() == 0; }
QString Titulo(const QString &imobiliaria) { return Empresarial() ? "Escritórios" : imobiliaria; }

/// How a new office is configured, whether the registry of configurations is there or not; all else stays empty.
constexpr std::pair<const char *, const char *> ConfiguracaoInicial[] = {
    {"CONTABILIZA", "0"},
    {"INTEGRARRCTOCAIXA", "0"},
    {"ALIQISS", "0"},
    {"ALIQIRRF", "0"},
    {"ALIQINSS", "0"},
    {"VALORMINIMOINSS", "29.00"},
    {"ALIQCSLL", "0"},
    {"ALIQPIS", "0"},
    {"ALIQCOFINS", "0"},
    {"LIMITEPISCONFINSCSLL", "5000.00"},
    {"VALORMINIMOIMPFEDERAL", "10.00"},
    {"DETALHASERVICOSNF", "1"},
    {"CODIGOHISTCRED", "0"},
    {"CODIGOHISTCONTCRED", "0"},
};

}

void TnMobDMEMPRESA::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    if (Empresarial())
        Campo("CODIGOESCRIT").OnChange = [this](TField &) { TomarEstabelecimento(); };
}

void TnMobDMEMPRESA::AntesConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::AntesConfigurar(form);
    if (Empresarial())
        EdVisibleField("CODIGOREVENDA", TabelaCampoExiste("USUARIO", "CODIGOREVENDA"));
}

QString TnMobDMEMPRESA::Caption() const { return Titulo(TnDMClientDataSet::Caption()); }
QString TnMobDCEMPRESA::Caption() const { return Titulo(TnDMClientDataSet::Caption()); }
QString TnMobDMEMPRESA::NomeArquivoImportador() const { return Empresarial() ? "Escritorio" : TnDMClientDataSet::NomeArquivoImportador(); }

void TnMobDMEMPRESA::TomarEstabelecimento()
{
    // An establishment that is already there is kept; only an empty one is taken from the person.
    if (Campo("CODIGOESCRIT").IsNull() || !Campo("CODIGOEMPRESA").IsNull())
        return;
    const Variant pessoa =
        PegarValorCampo("PESSOAFINANCEIRO", "CODIGOEMPRESA, CODIGOESTAB", "CODIGOPESSOAFIN = :PESSOA", {Campo("CODIGOESCRIT").AsInteger()});
    if (!pessoa[0].IsNull())
        Campo("CODIGOEMPRESA") = pessoa[0];
    if (!pessoa[1].IsNull())
        Campo("CODIGOESTAB") = pessoa[1];
}

void TnMobDMEMPRESA::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    if (!Empresarial() || Importacao())
        return;
    // Each stored field goes out under two names: CODIGOEMPRESA, for example, becomes
    // gCODIGOEMPRESA and pCODIGOEMPRESA_Pad. The office code itself is left out.
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
        if (const TField &campo = nClientDataSet.Fields(i);
            campo.FieldName.compare(u"CODIGOESCRIT", Qt::CaseInsensitive) != 0 && !campo.Calculado) {
            SetExternalVar(u'g' + campo.FieldName, campo.AsVariant());
            SetExternalVar(u'p' + campo.FieldName + "_Pad", campo.AsVariant());
        }
    if (Selecao().ConfigurarVisual)
        Selecao().ConfigurarVisual();
}

void TnMobDMEMPRESA::nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado)
{
    TnDMClientDataSet::nDataSetProviderBeforeUpdateRecord(linha, aplicado);
    // Done in the hook before the office's own row goes, so that no configuration is left for an
    // office that no longer exists.
    if (Empresarial() && linha.Kind == ukDelete)
        LimpaRegistro("CFGESCRITORIO", "CODIGOESCRIT = :ESCRITORIO", {linha.OldValue("CODIGOESCRIT")});
}

void TnMobDMEMPRESA::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
    // The comparison is made now, while the old code is at hand. Giving up the choice is handed to
    // DepoisDeGravar.
    if (linha.Kind == ukDelete && Selecao().Param("CodigoEscrit") == linha.OldValue("CODIGOESCRIT"))
        DepoisDeGravar([this] { // reports and registries would go on with it
            PerderEscolha("CodigoEscrit", *this);
            if (Selecao().ConfigurarVisual)
                Selecao().ConfigurarVisual();
        });
    if (!Empresarial() || Importacao() || linha.Kind != ukInsert)
        return;
    QString campos = "CODIGOESCRIT";
    VariantList valores{linha.NewValue("CODIGOESCRIT")};
    // Column names and values grow in step, since InsertRegistro gets them as two lists: the
    // office code comes first in both, then CONTABILIZA with "0", and so on.
    for (const auto &[campo, valor] : ConfiguracaoInicial) {
        campos += QString(", ") + QString(campo);
        valores.push_back(valor);
    }
    InsertRegistro("CFGESCRITORIO", campos, valores);
    AtualizarDM("TnFinDMCfgEscritorio");
}

N_CLASSE(TnMobDMEMPRESA);
N_CLASSE(TnMobDCEMPRESA);

}
