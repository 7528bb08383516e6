/*
 * Imports one folder of downloaded fiscal documents through the process of its model. The factory
 * picks the importer, Config gives it the run's parameters and the folder, and Executar then does
 * the rest, so Config must come first. Executar needs stored parameters, asking the person to fill
 * them in when there are none, sets them on a newly created process, runs it and confirms the
 * imported ids to the service. The process writes its messages to its own list, which
 * ProcessarMensagens copies to the run's tree at the end.
 */
#include "nDrelmAPIImportarDadosXML_U.h"
#include "nCripto.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nDrelmAPIFuncoes_U.h"
#include "nDrelmAPIMensagens.h"
#include "nDrelmAPIParametros.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QDir>
#include <QRegularExpression>
#include <QScopeGuard>

using namespace nControleMensagem;

namespace nDrelmAPI {

using TnBase = TnDrelmAPIImportarDadosXMLBase;
static constexpr char Cadastro[] = "TnFisDMCFGParametroImportacaoDRELM";

// Makes a new importer at each call, or returns nullptr for a model outside the table, which the
// caller must test.
std::unique_ptr<IImportarDadosXML> TnImportarDadosXMLFactory::ImportarDadosXML(int64_t modelo) const
{
    static const std::map<int64_t, std::unique_ptr<IImportarDadosXML> (*)()> importadores = {
        {55, TnBase::New<TnDrelmAPIImportarDadosXMLNFe>},  {57, TnBase::New<TnDrelmAPIImportarDadosXMLCTe>},
        {59, TnBase::New<TnDrelmAPIImportarDadosXMLCFe>},  {63, TnBase::New<TnDrelmAPIImportarDadosXMLBPe>},
        {65, TnBase::New<TnDrelmAPIImportarDadosXMLNFCe>}, {67, TnBase::New<TnDrelmAPIImportarDadosXMLCTeOS>}};
    return importadores.contains(modelo) ? importadores.at(modelo)() : nullptr;
}

IImportarDadosXML &TnBase::Config(const TRecordParametrosDrelm &parametros, const TRecDadosArquivoXML &pasta)
{
    FRecParam = parametros;
    FDados = pasta;
    return *this;
}

QString TnBase::NaoImportados() const
{
    return Format("Os documentos %s de %s não foram importados",
                  {BuscarTipoImportador(), TnDrelmAPIFuncoes::GetDescricaoGrupoDados(FDados.Grupo)});
}

void TnBase::Executar()
{
    if (!ProcurarClasse(GetClassName()))
        return AvisarFalta(NaoImportados(), GetClassName(), FDados.CaminhoArquivo);
    // ValidarParametros is true also when the person opened the registration but left the
    // parameters blank, hence the second test.
    if (!ValidarParametros() || FParamsArray.isEmpty())
        return;

    // Runs at the end of the method, after ProcessarMensagens has copied the log of the process.
    const auto liberar = qScopeGuard([this] { processo.reset(); });
    std::optional<QString> falha;
    {
        // Takes the messages of creation and parameters, which are dropped with it; once FDM is
        // set up its own list takes over. An error is held in falha until the block ends, because
        // only then does a message reach the run's list again.
        TnListaMensagem avulsas;
        const TnDesvioMensagens desvio(avulsas);
        CriarDMImportacao();
        if (FDM) {
            ProcessarParametros();
            ControleMensagem().SetFraListaMensagemTree(&FDM->Mensagens);
            try {
                ExecutarImportacao();
                // Reached only if the import didn't raise, so that a failed folder is offered
                // again by the next search.
                ConfirmarRecebimento();
            } catch (const std::exception &erro) {
                falha = MensagemDe(erro);
            }
        }
    }
    if (!FDM)
        return AvisarFalta(NaoImportados(), GetClassName(), FDados.CaminhoArquivo);
    if (falha)
        ControleMensagem().AddErro("Processo cancelado. Ocorreu um erro ao executar a importação de " + BuscarTipoImportador() + ": "
                                   + *falha);
    ProcessarMensagens();
}

// ---- the stored parameters

QString TnBase::GetFiltroParametros() const
{
    // The same filter reads the parameters, opens the registration and goes into the link of the
    // warning, so all three meet the same row.
    return "CODIGOEMPRESA    = " + ValorParaSQL(FRecParam.CODIGOEMPRESA, ftInteger)
        + " AND CODIGOESTAB = " + ValorParaSQL(FRecParam.CODIGOESTAB, ftInteger) + " AND MOVIMENTO   = " + BuscarMovimento()
        + " AND ROTINA      = " + BuscarRotina();
}

void TnBase::CarregarParametros()
{
    const QString texto = Trim(PegarValorCampo("CFGPARAMETROIMPORTACAODRELM", "PARAMETROS", GetFiltroParametros()).AsString());
    FParamsArray = texto.isEmpty() ? QStringList() : ConverterJSONParaParams(texto);
}

bool TnBase::ValidarParametros()
{
    CarregarParametros();
    if (!FParamsArray.isEmpty())
        return true;
    const QString pergunta = Format("Atenção!\r\n\r\nEsta empresa possui documentos fiscais %s de %s no Drelm, porém não possui "
                                    "parametrização para prosseguir com a importação.\r\n\r\nDeseja parametrizar agora?",
                                    {BuscarTipoImportador(), FDados.Grupo == GrupoEntradas ? "entrada" : "saída"});
    if (nMessageDlg(pergunta, mtConfirmation, {"Sim", "Não"}, 1) == 1)
        return false;
    AbrirConfiguracaoParametros();
    return true;
}

void TnBase::AbrirConfiguracaoParametros()
{
    auto *cadastro = CriarDM<TnDMClientDataSet>(Cadastro, "ImportarDadosXML");
    if (!cadastro)
        return AvisarFalta(NaoImportados(), Cadastro, FDados.CaminhoArquivo);
    const auto liberar = qScopeGuard([cadastro] { DestruirDM(cadastro); });
    cadastro->SetEscolha("CodigoEmpresa", Variant(FRecParam.CODIGOEMPRESA).AsInteger());
    cadastro->SetEscolha("CodigoEstab", Variant(FRecParam.CODIGOESTAB).AsInteger());
    cadastro->Filtrar = GetFiltroParametros();
    cadastro->nClientDataSetOpen();
    TnClientDataSet &linha = cadastro->nClientDataSet;
    // Edits the row found by the filter or makes a new one; routine and movement are set so that
    // the filter finds it again.
    TnEdicao edicao(linha, linha.IsEmpty() ? TnEdicao::Nova : TnEdicao::Atual);
    linha["ROTINA"] = BuscarRotina().toInt();
    linha["MOVIMENTO"] = BuscarMovimento().toInt();
    edicao.Post();

    CarregarParametros();
    const QString aviso = NaoImportados() + ": informe os parâmetros de importação.";
    // The text is also the node's key, so several folders of one type and group share a warning
    // with a single link.
    if (FParamsArray.isEmpty())
        if (TnTreeNode *node = GarantirNode(ntMsgAviso, aviso, {}, aviso); node && node->Links.empty())
            node->AddLinkDM(Cadastro, GetFiltroParametros());
}

// ---- the process

void TnBase::CriarDMImportacao()
{
    processo = CriarDMNovo<TnDMPowerParam>(GetClassName());
    FDM = processo.get();
}

void TnBase::ProcessarParametros()
{
    const std::map<QString, QString> calculados = {{"pDataInicial", FormatDateTime("dd/mm/yyyy", FRecParam.DATAINICIAL)},
                                                   {"pDataFinal", FormatDateTime("dd/mm/yyyy", FRecParam.DATAFINAL)},
                                                   {"pMovimento", BuscarMovimento()},
                                                   {"pImportarMovimento", BuscarMovimento()},
                                                   {"pDeletarAnteriores", FRecParam.FORCARBUSCA ? "2" : "1"},
                                                   {"pNomeArquivo", ""},
                                                   {"pNomePasta", FDados.CaminhoArquivo},
                                                   {"pEhExecucaoDrelm", "1"}};
    FDM->CriarForm(); // later it would put the values of a person's last run over these
    for (qsizetype posicao = 0; const QString &nome : NomesParametros(BuscarRotina())) {
        // Stored values match the names by position, so the counter moves even for a calculated
        // one. The first character of each is dropped: "xABC" gives "ABC". A list shorter than the
        // names leaves the rest empty.
        const QString gravado = FParamsArray.value(posicao++).mid(1);
        FDM->Param(nome) = calculados.contains(nome) ? calculados.at(nome) : nome == "pSenha" ? DeCripto(gravado) : gravado;
    }
}

QString TnBase::BuscarIdArquivos() const
{
    // Only documents have no version in their names.
    static const QRegularExpression documento(R"(_v_id(\d+))", QRegularExpression::CaseInsensitiveOption);
    QString ids;
    for (const QString &nome : QDir(FDados.CaminhoArquivo + "Importados").entryList(QDir::Files, QDir::Name))
        if (const QString id = documento.match(nome).captured(1); id != ids)
            Add(ids, id, ",");
    return ids;
}

void TnBase::ConfirmarRecebimento() const { TnDrelmAPIFuncoes::ConfirmarRecebimento(BuscarIdArquivos(), FormatoXML); }

void TnBase::ProcessarMensagens() const
{
    if (GetLogSaida().IsEmpty())
        return;
    const QString grupo = TnDrelmAPIFuncoes::GetDescricaoGrupoDados(FDados.Grupo), tipo = BuscarTipoImportador();
    // Builds the tree from the top, group, then type, then date, as each level names its parent's
    // key. The group is part of the lower keys, so entries and exits of one type and day stay
    // apart.
    GarantirNode(ntMsgConfirmacao, grupo, {}, grupo);
    GarantirNode(ntMsgConfirmacao, tipo, grupo, tipo + grupo);
    CopiarMensagens(
        GetLogSaida(),
        GarantirNode(ntMsgConfirmacao, "Data Lançamento " + FDados.DataLancamento, tipo + grupo, tipo + FDados.DataLancamento + grupo));
}

void TnDrelmAPIImportarDadosXMLNFe::CriarDMImportacao()
{
    TnBase::CriarDMImportacao();
    // FDM stays null if the process isn't a wizard or has no steps, and Executar then warns.
    // Otherwise it points at the first step's process, which receives the parameters, while
    // processo goes on owning the wizard.
    FDMWizard = dynamic_cast<TnDMPowerParamWizard *>(std::exchange(FDM, nullptr));
    if (!FDMWizard || FDMWizard->Passos().empty())
        return;
    FDMWizard->CriarForm();
    FDMWizard->Valores["PodeExecutar"] = "True"; // for its steps
    if (FDMWizard->ParamExists("PodeExecutar"))
        FDMWizard->Param("PodeExecutar") = "True";
    FDM = FDMWizard->Passos().front().Processo.get();
}

void TnDrelmAPIImportarDadosXMLNFe::ExecutarImportacao()
{
    // Runs the first step, and moves the wizard on only if that didn't raise.
    TnBase::ExecutarImportacao();
    FDMWizard->Avancar();
}

}
