/*
 * Runs the chosen bureau services for one person and joins their answers into one page. The shared
 * TnConsultaSPC is both source and target: its values fill the parameters at creation, and
 * Executar writes the typed ones back before it queries. Each answer lands in XMLDoc and is turned
 * into a page by its service's layout. With pVisualizar set, the parameters are hidden, checks and
 * queries are skipped, and the stored XMLDoc goes straight to its layout.
 */
#include "realtymenuDPConsultaSPC_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"
#include "nXSL.h"

using namespace zIriEntidadeSpc;
using namespace zIriTipos;

namespace realtymenuDPConsultaSPC_U {

void TnMobDPConsultaSPC::DataModuleCreate()
{
    TnDMPowerParamTab::DataModuleCreate();
    PegarDefinicao("pServicoConsultar").NomesValores = consulta.ListaServicos();
    // Without a bank no condition is added; with bank 237 the branches are narrowed to
    // t_t.CODIGOBANCO = 237.
    PegarDefinicao("pCodigoAgenciaBanco").OnFiltrarLink = [this](const TField &, QString &condicao) {
        if (const int64_t banco = Param("pCodigoBanco").AsInteger())
            Add(condicao, ValorParaSQL("t_t.CODIGOBANCO", "=", banco), " and ");
    };
    // Read once, here: whoever opens this module must have filled the shared object before.
    Param("pCodigoEscrit") = consulta.CodigoEscrit;
    Param("pCodigoPessoaFIN") = consulta.CodigoPessoaFin;
    Param("pTipoInc") = consulta.TipoDoc;
    Param("pDocumento") = consulta.Documento;
    Param("pVisualizar") = consulta.Visualizar;
}

void TnMobDPConsultaSPC::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::DepoisConfigurar(form);
    // A stored answer is run when the window opens, so there is nothing to press.
    form.FindAction("ActionExecutar")->SetVisible(!Visualizando());
    botaoImprimir = &form.CriarToolButton(
        "Imprimir Consulta", "Imprimir Consulta", "Ctrl+Shift+I",
        [this] {
            Navegador.Imprimir();
            Navegador.SetFocus();
        },
        "imprimir");
    botaoImprimir->SetEnabled(false);
    CriarTab("Pesquisa").Navegador = &Navegador;
}

void TnMobDPConsultaSPC::npqPowerParamParamChange(TnpqParamItem param)
{
    if (Trata(&param.Campo, "pServicoConsultar")) {
        // The result of EdEnabledField decides whether the field is required, so a disabled field
        // is never demanded. Choosing "6;9" enables and requires the telephone, but leaves the
        // cheque fields disabled.
        const auto pedir = [this](const char *nome, int servico) {
            EdRequiredField(nome, EdEnabledField(nome, Servicos().contains(QString::number(servico))));
        };
        for (const char *nome : {"pCodigoBanco", "pCodigoAgenciaBanco", "pContaCorrente", "pNrCheque", "pDigCheque"})
            pedir(nome, ssConsultaChequeSERASA);
        pedir("pTelefone", ssConsultaTelefoneEnderecoSERASA);
    }
    if (Trata(&param.Campo, "pTipoInc")) {
        TField &documento = Campo("pDocumento");
        // Every type but CNPJ gets the mask of a CPF.
        documento.Definicao.EditMask = MascaraEspeciais(param.AsInteger() == ifCNPJ ? nifCNPJ : nifCPF);
        Dados().AvisarConfiguracao(documento);
    }
}

void TnMobDPConsultaSPC::ValidarDado()
{
    if (Visualizando())
        return;
    TnDMPowerParamTab::ValidarDado();
    const int64_t tipo = Param("pTipoInc").AsInteger();
    // All services are checked before the first is run: "6;2" for a CPF is refused as a whole if 2
    // takes only companies, and 6 isn't asked either.
    for (const QString &codigo : Servicos()) {
        const TnServicoSerasa *servico = consulta.GetServicoSerasa(codigo.toInt());
        if (!servico)
            throw EnParam("pServicoConsultar", QString("A empresa não tem o serviço %1 do Serasa.").arg(codigo));
        if ((tipo == ifCPF && !servico->ConsultaCPF) || (tipo == ifCNPJ && !servico->ConsultaCNPJ))
            throw EnParam("pServicoConsultar",
                          QString("A consulta %1 não é permitida para %2").arg(servico->DescrServico, tipo == ifCPF ? "CPF" : "CNPJ"));
    }
}

void TnMobDPConsultaSPC::Executar()
{
    TnDMPowerParamTab::Executar();
    const bool visualizar = Visualizando();
    if (!visualizar)
        PassarParametros();
    // A stored answer belongs to one service, named by the shared object and not by the
    // parameters.
    const QStringList servicos = visualizar ? QStringList(QString::number(consulta.ServicoSerasa)) : Servicos();
    QStringList paginas, falhas;
    Progresso().ConfigurarProgressoTotal(0, int(servicos.size()), "Realizando consultas...");
    for (const QString &codigo : servicos) {
        // Can be null when viewing, since ValidarDado then checks nothing. The failure text goes
        // without a name and the layout is empty.
        const TnServicoSerasa *servico = consulta.GetServicoSerasa(codigo.toInt());
        // One that fails takes nothing from the others, which are paid for.
        const auto tentar = [&](const std::function<void()> &acao) {
            try {
                acao();
            } catch (const Exception &erro) {
                falhas << (servico ? servico->DescrServico + ": " : QString()) + erro.Message();
            }
        };
        if (!visualizar)
            tentar([&] { consulta.ConsultaPadrao(TnTpServSerasa(codigo.toInt())); });
        // Relies on XMLDoc being empty after a failed query; otherwise the previous service's
        // answer would appear again under this one.
        if (visualizar || !consulta.XMLDoc.isEmpty())
            tentar([&] { paginas << Pagina(servico); });
        Progresso().IncProgressoTotal();
    }

    // Done before the exception below, so that a run without pages also clears those of the run
    // before and disables printing.
    Navegador.Mostrar(paginas.join("<br><hr><br>"));
    // The button is created along with the form in DepoisConfigurar; without a form the pointer is
    // still null.
    if (Form())
        botaoImprimir->SetEnabled(!Trim(Navegador.Pagina()).isEmpty());
    // Without a single page the failures become the exception. With at least one, the run counts
    // as done and they follow as messages.
    if (paginas.isEmpty())
        throw Exception(falhas.join(u'\n'));
    Navegador.SetFocus();
    for (const QString &falha : falhas)
        Msg(ntMsgErro, falha);
}

// Must run before the first query, which takes document, cheque and telephone from the shared
// object.
void TnMobDPConsultaSPC::PassarParametros()
{
    consulta.Documento = Param("pDocumento").AsString();
    consulta.TipoDoc = TTipoInscFederal(Param("pTipoInc").AsInteger());
    consulta.Banco = Param("pCodigoBanco").AsString();
    // The bureau knows a branch by its number, not by our code.
    consulta.Agencia =
        PegarValorCampo("AGENCIABANC", "NRAGENCIA", "CODIGOAGENCIABANC = :AGENCIA", {Param("pCodigoAgenciaBanco").AsInteger()}).AsString();
    consulta.ContaCorrente = Param("pContaCorrente").AsString();
    consulta.NrCheque = Param("pNrCheque").AsString();
    consulta.DgCheque = Param("pDigCheque").AsString();
    consulta.Telefone = Param("pTelefone").AsString();
}

/// What the service's layout makes of the answer.
QString TnMobDPConsultaSPC::Pagina(const TnServicoSerasa *servico) const
{
    try {
        return TransformarXSL(consulta.XMLDoc, servico ? servico->ArquivoXSL : QString());
    } catch (const Exception &erro) {
        // The prefix tells a broken layout from a failed query in the list of failures.
        throw Exception("Erro  ao tentar carregar leiaute da consulta selecionada! " + erro.Message());
    }
}

N_CLASSE(TnMobDPConsultaSPC);

}
