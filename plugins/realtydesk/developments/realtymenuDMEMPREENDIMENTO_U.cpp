/*
 * Edits one development: sets up its form, opens and closes tax fields, checks the record before
 * it is saved, and runs two parameter modules, one to generate the cost structure and one to show
 * the situation of the properties. The structure button depends on the record, so its state is
 * worked out again when the form is set up, when a field is configured and after a post. The key
 * of the current record ties the album, both modules and the follow-up on a changed apportionment
 * to the same development.
 */
#include "realtymenuDMEMPREENDIMENTO_U.h"
#include "nDireitoModulo.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nEstruturaCustos.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include "nUtilMascara.h"
#include "nVenSFuncoes_U.h"
#include "realtymenuSSql_U.h"
#include "zIriSFuncoes_U.h"
#include "zIriUtils.h"

using namespace realtymenuSSql_U;
using namespace zIriTipos;

namespace realtymenuDMEMPREENDIMENTO_U {

void TnMobDMEMPREENDIMENTO::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    const auto criar = [&](const char *caption, const char *tecla, const char *icone, void (TnMobDMEMPREENDIMENTO::*acao)()) {
        // The click comes after criar has returned, so acao is captured by value; a reference to
        // it would dangle.
        form.CriarToolButton(caption, caption, tecla, [=, this] { (this->*acao)(); }, icone);
    };
    criar("Álbum de Fotos", "F6", "abrir", &TnMobDMEMPREENDIMENTO::AbrirAlbum);
    criar("Gerar Estrutura Custos", "F8", "executar", &TnMobDMEMPREENDIMENTO::GerarEstrutura);
    criar("Visualizar Situação Imóveis Empreendimento", "Ctrl+Shift+F12", "buscar", &TnMobDMEMPREENDIMENTO::VisualizarSituacao);
    CriarDetalhe("TnMobDMEmpreendimentoInfraEstru", ChavePrimaria(), "Infraestruturas");
    CriarDetalhe("TnIncDMEmpreendimentoEstrutura", ChavePrimaria(), "Estrutura Custos");
    CriarDetalhe("TnMobDMEmpreendimentoFoto", ChavePrimaria(), "Fotos");
    CriarDetalhe("TnMobDMEmpreendimentoPlanta", ChavePrimaria(), "Plantas");
    // Has to follow the creation of the button, whose first state it sets.
    ConfigurarBotaoEstrutura();
    PegarDefinicao("INSCRFEDERALEMPREEND").EditMask = MascaraEspeciais(nifCNPJ);
}

void TnMobDMEMPREENDIMENTO::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    ConfigurarBotaoEstrutura();
    if (Trata(campo, "ADESAORET") || Trata(campo, "APROPRIACREDITOEFD"))
        ConfigurarImpostos();
}

/// Under RET there are no credits.
void TnMobDMEMPREENDIMENTO::ConfigurarImpostos()
{
    const bool aderiu = Campo("ADESAORET").AsBoolean();
    // The result of EdEnabledField goes into EdRequiredField, so a date is required just when it
    // is open. A new record without RET has both dates closed; APROPRIACREDITOEFD = 1 opens the
    // credit date, and ADESAORET = 1 then closes both credit fields and opens DATAADESAO.
    EdRequiredField("DATAADESAO", EdEnabledField("DATAADESAO", aderiu));
    EdEnabledField("APROPRIACREDITOEFD", !aderiu);
    EdRequiredField("DATAINICIOCREDITOEFD",
                    EdEnabledField("DATAINICIOCREDITOEFD", !aderiu && Campo("APROPRIACREDITOEFD").AsInteger() != fdNao));
}

void TnMobDMEMPREENDIMENTO::ConfigurarBotaoEstrutura()
{
    // The null key covers a form without a record, whose state isn't dsInsert either.
    const bool gravado = nClientDataSet.State() != dsInsert && !Campo("CODIGOEMPREEND").IsNull();
    // The action is named after the button's caption, "act" plus the words without blanks, so the
    // two have to change together.
    HabilitaDesabilitaActions("actGerarEstruturaCustos", gravado && Campo("MASCESTRUTURA").AsString().isEmpty());
}

void TnMobDMEMPREENDIMENTO::ConfigurarAutoValor(TField *campo)
{
    TnDMClientDataSet::ConfigurarAutoValor(campo);
    // Fills a null only while the record is being edited, so that mere browsing doesn't change it.
    if (nClientDataSet.Editando() && Campo("ADESAORET").IsNull())
        Campo("ADESAORET") = "0";
}

// ---- saving

void TnMobDMEMPREENDIMENTO::ValidarInscricao() const
{
    const TField &campo = Campo("INSCRFEDERALEMPREEND");
    // An untouched mask is blank once its signs are removed and counts as no inscription. The
    // check digits are verified only for what remains: 11.222.333/0001-81 passes, the same number
    // ending in 82 doesn't.
    const QString inscricao = RemoveEditFormat(campo.AsString(), MascaraEspeciais(nifCNPJ)).trimmed();
    if (!inscricao.isEmpty() && !ValidarCNPJ(inscricao))
        throw EnField(campo, "Inscrição Federal do empreendimento é inválida. Favor re-digitar.\r\n" + campo.AsString());
}

void TnMobDMEMPREENDIMENTO::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    ValidarInscricao();
    // No condition is passed, so one row in CONFIGRET is enough, whatever it holds.
    if (Campo("ADESAORET").AsBoolean() && !PegarTemRegistro("CONFIGRET"))
        throw EnField(
            Campo("ADESAORET"),
            "Antes de vincular um empreendimento ao RET, é necessário configurar as alíquotas dos impostos (Menu Configurações / Alíquotas RET)");
    // Limited to a changed name on an existing record, so that the other fields of a declared
    // development can still be edited.
    if (const TField &nome = Campo("NOMEEMPRE"); nClientDataSet.State() == dsEdit && nome.OldValue().AsString() != nome.AsString())
        nVenSFuncoes_U::ValidarPodeEditarEmpreendEfdContribuicoes(Escritorio(), Empreendimento());
}

void TnMobDMEMPREENDIMENTO::nClientDataSetBeforePost()
{
    TnDMClientDataSet::nClientDataSetBeforePost();
    // An empty field is passed on as 0, which puts nobody into a group.
    zIriUtils::SetGrupoPessoa(Campo("SINDICO").AsInteger(), gpSindico);
    zIriUtils::SetGrupoPessoa(Campo("CONSTRUTORA").AsInteger(), gpConstrutora);
}

void TnMobDMEMPREENDIMENTO::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    // The state has left dsInsert by now, which lets the button open for a record just added.
    ConfigurarBotaoEstrutura();
}

void TnMobDMEMPREENDIMENTO::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
    // The follow-up is handed to DepoisDeGravar instead of being run here, in the middle of the
    // update. Inserts don't need it, nor do edits that leave FORMARATEIO alone.
    if (linha.Kind == ukModify && linha.Mudou("FORMARATEIO"))
        DepoisDeGravar([this] {
            // Details are picked by interface and not by position: those without it are passed
            // over, and the order of the tabs may change.
            for (int i = 0; i < DetalheCount(); ++i)
                if (auto *estrutura = dynamic_cast<IEstruturaCustos *>(GetDetalhes(i)))
                    estrutura->AcompanharFormaRateio(Escritorio(), Empreendimento());
        });
}

// ---- buttons

void TnMobDMEMPREENDIMENTO::AbrirAlbum()
{
    zIriSFuncoes_U::AbrirAlbumFotos(SelectFotoPequenaEmpreen(Escritorio(), Empreendimento()),
                                    SelectFotoGrandeEmpreen(Escritorio(), Empreendimento()), "Empreendimento");
}

void TnMobDMEMPREENDIMENTO::GerarEstrutura()
{
    ExigirDireitoEm(*this, ndAlterar);
    // Saves first, so that an address just typed counts below and the generator finds the record
    // in the database.
    nClientDataSet.Post();
    // The button goes by the mask alone, so a structure that exists without a mask is caught only
    // here.
    if (PegarTemRegistro("EMPREENDIMENTOESTRUTURA", "CODIGOESCRIT = :ESCRIT and CODIGOEMPREEND = :EMPREEND",
                         {Escritorio(), Empreendimento()}))
        throw Exception("Empreendimento informado já possui estrutura.");
    // A null address reads as 0 and is refused too.
    if (Campo("CODIGOENDERECO").AsInteger() == 0)
        throw Exception("Para criar a estrutura de custos, o empreendimento deve possuir um endereço.");
    const auto gerar = ExigirDMNovo<TnDMPowerParam>("TnIncDPGerarEstrutEmpreendimento");
    gerar->LimparParamsINI();
    gerar->Param("pCodigoEscrit") = Escritorio();
    gerar->Param("pCodigoEmpreend") = Empreendimento();
    gerar->CriarForm().Tamanho = {700, 650};
    ShowModal(*gerar);
    Refresh(); // the mask and, with the details, the structure
}

void TnMobDMEMPREENDIMENTO::VisualizarSituacao()
{
    // Unlike GerarEstrutura this doesn't post: without a record, or with one still being edited,
    // the click does nothing.
    if (nClientDataSet.IsEmpty() || nClientDataSet.State() != dsBrowse)
        return;
    const auto situacao = ExigirDMNovo<TnDMPowerParam>("TnIncDPSituacaoImoveisEmpreend");
    situacao->NaoGravarIniParams = true;
    situacao->Param("pCodigoEscrit") = Escritorio();
    situacao->Param("pCodigoEmpreend") = Empreendimento();
    situacao->CriarForm().Maximizado = true;
    // Executes here only if the module doesn't do so on opening, so that it isn't run twice.
    if (!situacao->ExecutaAoAbrir())
        situacao->Executar();
    ShowModal(*situacao);
}

N_CLASSE(TnMobDMEMPREENDIMENTO);

}
