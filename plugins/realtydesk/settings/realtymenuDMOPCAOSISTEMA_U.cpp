/*
 * Sets up the options form, fills in values while its row is edited and refuses unsound ones
 * before they are saved. DataModuleCreate attaches the mask and marker buttons to the field
 * definitions. The other overrides run the base step first and then add their own, except
 * ValidarDado, which looks for a second row before the base checks.
 */
#include "realtymenuDMOPCAOSISTEMA_U.h"
#include "nMascaraDlg.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "realtymenuMarcadores_U.h"
#include "zIriUtils.h"

using namespace realtymenuMarcadores_U;
using namespace zIriTipos;

namespace realtymenuDMOPCAOSISTEMA_U {

namespace {

constexpr const char *nZovSTempoAvisoAgendaInvalido = "O tempo para atualizar a agenda deve ser de pelo menos 5 minutos.";

}

void TnMobDMOPCAOSISTEMA::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    PerfCadNaoTrazNadaManual = nmfNormal;
    for (const char *mascara : {"MASCEVENTO", "MASCINSUMOGRUPO"})
        PegarDefinicao(mascara).OnButtonClick = EditarMascara;
    PegarDefinicao("MASCEVENTO").OnExit = [this](TField &campo) { ChecarConfigurarAutoValor(campo.FieldName); };
    for (const char *arquivo : {"NOMEARQDIMOB", "NOMEARQEFD"})
        PegarDefinicao(arquivo).OnButtonClick = [](TField &campo) {
            AcrescentarMarcador(campo, "Configuração Nome Arquivo",
                                {"[InscrFederal]", "[CodigoEmpresa]", "[NomeEmpresa]", "[ApelidoEmpresa]", "[Compet]"});
        };
    for (auto &[nome, site] : PegarDefinicao("SITEVALORCUB").NomesValores)
        nome += TemDados(" - ", DescricaoSiteDadosCub(TnSiteDadosCUB(site.toInt())));
}

void TnMobDMOPCAOSISTEMA::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    zIriUtils::DesabilitaActionCadastrosUnico(*this);
}

void TnMobDMOPCAOSISTEMA::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    // Runs on the pass that names no field. The field is required exactly where it is enabled, so
    // under npmnVen it may stay empty.
    if (!campo)
        EdRequiredField("SUGESTAOVALORESPAGAMENTO", EdEnabledField("SUGESTAOVALORESPAGAMENTO", PegarModuloAtual() != npmnVen));
}

void TnMobDMOPCAOSISTEMA::ConfigurarAutoValor(TField *campo)
{
    TnDMClientDataSet::ConfigurarAutoValor(campo);
    if (!nClientDataSet.Editando())
        return;
    // Only empty fields get 1, so a typed value survives later passes.
    for (const char *nome : {"CHAVE", "VALORDESCONTOEFD", "VALORJUROEFD", "VALORMULTAEFD", "VALORACRESCIMOEFD"})
        if (Campo(nome).IsNull())
            Campo(nome) = "1";
}

void TnMobDMOPCAOSISTEMA::ValidarDado()
{
    // Only an insert is checked; altering the existing row must still pass.
    if (nClientDataSet.State() == dsInsert && PegarTemRegistro("OPCAOSISTEMA"))
        throw Exception("Não é permitido mais de um registro nesta tabela!");
    TnDMClientDataSet::ValidarDado();
    // Spaces at the ends are trimmed before the test: " /copias " passes, "/minhas copias" does
    // not.
    if (Trim(Campo("DESTINOBACKUP").AsString()).contains(u' '))
        throw EnField(Campo("DESTINOBACKUP"), "O destino não pode conter espaços.");
    // An empty time reads as 0 and is refused too; 5 passes, 4 does not.
    if (Campo("TEMPOATUALIZAAGENDA").AsInteger() < 5)
        throw EnField(Campo("TEMPOATUALIZAAGENDA"), nZovSTempoAvisoAgendaInvalido);
    // Zero is allowed; -0.01 is not.
    for (const char *nome : {"VENPARCELATAXAMULTA", "VENPARCELATAXAJURO"})
        if (const TField &taxa = Campo(nome); taxa.AsFloat() < 0)
            throw EnField(taxa, QString("Valor inválido para %1, não aceita valor negativo, verifique!").arg(taxa.Caption()));
}

N_CLASSE(TnMobDMOPCAOSISTEMA);

}
