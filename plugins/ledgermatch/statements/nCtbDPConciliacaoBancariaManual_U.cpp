/*
 * Takes statements from a file, a folder or the banks' service through to reconciled lines. Files
 * go one by one through ImportarArquivo, while the service's files are downloaded first and then
 * read from EXTRATOBANCARIOARQUIVO. Either way the account is found, Importar stores the lines and
 * ProcessarConciliacao matches or books them. The fields destino, dataInicio, dataFinal and
 * temLinhas carry the result from one step to the next, so the order of these calls matters. An
 * error in one statement becomes a message and the next one goes on.
 */
#include "nControleMensagem.h"
#include "nAcessoEmpresas.h"
#include "nUtilDB.h"
#include "nCripto.h"
#include "nCtbConciliacaoBancariaInterfaces_U.h"
#include "nCtbContaDoExtrato.h"
#include "nCtbDPImportExtratoConciliacao_U.h"
#include "nCtbSConsts.h"
#include "nCtbServicoNexxera_U.h"
#include "nDialogos.h"
#include "nFprTipos.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include <QFileInfo>
#include <QScopeGuard>

using namespace nCtbConciliacaoBancariaInterfaces_U;
using namespace nCtbContaDoExtrato;
using namespace nCtbServicoNexxera_U;
using nControleMensagem::ControleMensagem;
using nCtbDPImportExtratoConciliacao_U::TnCtbDPImportExtratoConciliacao;

namespace nCtbDPConciliacaoBancariaManual_U {

/// Imports one statement file, a folder of them or those of the banks' service, each into the account that it names, and
/// matches or books its lines as that company has configured.
class TnCtbDPConciliacaoBancariaManual : public TnDMPowerParam {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ValidarDado() override;
    void Executar() override;

private:
    // These are the values of the parameter pTipoLocal, so they must stay in step with its
    // definition.
    enum TnLocal { ArquivoUnico = 1, VariosArquivos = 2, Servico = 3 };

    // The service is asked for the last 45 days, counted from the server's date.
    static TDateTime DataInicial() { return PegarDataServidor(true) - 45; }
    static QString Token() { return DeCripto(PegarValorCampo("CONFIGURACAOVAN", "TOKEN").AsString()); }
    static void EnviarArquivoNexxera();
    TnTreeNode &Problemas();
    bool ImportarArquivo(const QString &arquivo);
    void Importar(int tipo, const QString &texto, const QString &arquivo);
    Variant Exercicio() const;
    void PeriodoDentroExercicio(TDateTime fim) const;
    void DeixarAnoAnterior(const QString &no);
    void ProcessarConciliacao(const QString &arquivo);
    void AbrirConciliacao() const;
    void DownloadArquivosNexxera();
    void ImportarArquivosExtratos();

    // Points into the message tree of the current run; null until a failure needs the heading.
    TnTreeNode *problemas = nullptr;
    // Of the last file.
    TnDestino destino;
    TDateTime dataInicio, dataFinal;
    bool temLinhas = false;
};

void TnCtbDPConciliacaoBancariaManual::DataModuleCreate()
{
    TnDMPowerParam::DataModuleCreate();
    MsgTreeExibir = true;
    if (!EhExecutorJobs())
        return;
    // The job executor gets no single file. The choice leaves the list, and the parameter moves to
    // the folder so that it doesn't hold a value the list lacks.
    std::erase_if(PegarDefinicao("pTipoLocal").NomesValores, [](const auto &item) { return item.second.toInt() == ArquivoUnico; });
    Param("pTipoLocal") = VariosArquivos;
    EdVisibleField("pArquivo", false);
}

void TnCtbDPConciliacaoBancariaManual::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParam::DepoisConfigurar(form);
    ConfigurarCampo(nullptr);
    if (EhUsoInterno())
        form.CriarToolButton("Enviar Arquivo Nexxera", "Enviar um arquivo a Nexxera para teste", {}, EnviarArquivoNexxera);
}

void TnCtbDPConciliacaoBancariaManual::ValidarDado()
{
    TnDMPowerParam::ValidarDado();
    // The service needs no path, so choice 3 passes with both fields empty.
    const int64_t local = Param("pTipoLocal").AsInteger();
    if (local == ArquivoUnico && Param("pArquivo").AsString().trimmed().isEmpty())
        throw EnParam("pArquivo", "Informe o Caminho do Arquivo.");
    if (local == VariosArquivos && Param("pDiretorio").AsString().trimmed().isEmpty())
        throw EnParam("pDiretorio", "Informe o Caminho do Diretório.");
}

void TnCtbDPConciliacaoBancariaManual::Executar()
{
    TnDMPowerParam::Executar();
    ControleMensagem().SetFraListaMensagemTree(&Mensagens);
    // Runs on every way out, so the message control doesn't keep pointing at this object's
    // Mensagens and the next run makes its own heading.
    const auto fim = qScopeGuard([this] {
        ControleMensagem().SetFraListaMensagemTree(nullptr);
        problemas = nullptr;
    });
    try {
        switch (Param("pTipoLocal").AsInteger()) {
        case ArquivoUnico:
            // The import stands first because it sets temLinhas and destino, which the later
            // conditions read. The screen opens only if the statement's company is the chosen one,
            // since that is the company it works for.
            if (ImportarArquivo(Param("pArquivo").AsString().trimmed()) && temLinhas && !EhWebOrWebExe()
                && destino.Empresa == Selecao().Param("CodigoEmpresa").AsInteger())
                AbrirConciliacao();
            break;
        case VariosArquivos:
            for (const QString &arquivo : FindFileInDir(Param("pDiretorio").AsString().trimmed()))
                ImportarArquivo(arquivo);
            break;
        // The import reads the pending files from the table, so the download goes first. If the
        // download throws, the import is skipped and the message below tells why.
        case Servico: DownloadArquivosNexxera(); ImportarArquivosExtratos();
        }
    } catch (const Exception &erro) {
        ControleMensagem().AddErro("Houve um problema na importação:", erro, problemas);
    }
    AtualizarDM("TnCtbDMBANCOCONTASALDO");
}

// Makes the heading at the first failure and reuses it afterwards, so a run without failures shows
// none.
TnTreeNode &TnCtbDPConciliacaoBancariaManual::Problemas()
{
    return *(problemas = problemas ? problemas : &MsgTree(ntMsgErro, "Houve problema(s) na importação: "));
}

/// A failure is told in the messages.
bool TnCtbDPConciliacaoBancariaManual::ImportarArquivo(const QString &arquivo)
{
    bool importado = true;
    // Each step gets its own catch, so a failing statement is reported under the file's name and
    // the others still run. One failure is enough to make the result false.
    const auto tentar = [&](const auto &acao) {
        try {
            acao();
        } catch (const Exception &erro) {
            ControleMensagem().AddErro("Falha ao importar:", erro, &MsgTree(ntMsgErro, arquivo, &Problemas()));
            importado = false;
        }
    };
    std::vector<nCtbExtrato::TnTextoDeConta> extratos;
    // If the file can't be read or split, extratos stays empty, the loop does nothing and the
    // result is false.
    tentar([&] { extratos = nCtbExtrato::SepararContas(LerArquivo(arquivo)); });
    // Accounts without movement have nothing to store, and may not be registered.
    const bool comLinhas = std::ranges::any_of(extratos, &nCtbExtrato::TnTextoDeConta::ComLinhas);
    for (const auto &extrato : extratos) {
        // If at least one statement has lines, those without are skipped; if none has, all go on.
        // So with, without, with takes the first and the third, while two without are both taken.
        if (extrato.ComLinhas != comLinhas)
            continue;
        const QString &texto = extrato.Texto;
        tentar([&] {
            const TnOrigem origem = Reconhecer(arquivo, texto);
            const TDateTime fim = nCtbExtrato::LerExtrato(origem.Tipo, texto).UltimoDia(); // first: a refused file leaves no trace
            destino = ProcurarConta(origem);
            // Checked before Importar, so a statement that ended before the open year stores no
            // lines.
            PeriodoDentroExercicio(fim);
            Importar(origem.Tipo, texto, arquivo);
            ProcessarConciliacao(arquivo);
        });
    }
    return importado;
}

// Runs the import in a fresh module, with the account in destino as its parameters, and keeps the
// period that it found. ProcessarConciliacao and AbrirConciliacao work on that period, so both
// must come after this.
void TnCtbDPConciliacaoBancariaManual::Importar(int tipo, const QString &texto, const QString &arquivo)
{
    const auto importacao = ExigirDMNovo<TnCtbDPImportExtratoConciliacao>("TnCtbDPImportExtratoConciliacao");
    importacao->SetIgnorarLookup(true); // the account may be of another company than the chosen one
    importacao->Param("pCodigoEmpresa") = destino.Empresa;
    importacao->Param("pCodigoEstab") = destino.Estab;
    importacao->Param("pContaCtb") = destino.ContaCtb;
    importacao->Param("pCodigoContaBancaria") = destino.ContaBancaria;
    importacao->Param("pTipoArquivo") = tipo;
    importacao->Param("pConteudoArquivo") = texto;
    importacao->Param("pArquivo") = arquivo;
    importacao->Executar();
    dataInicio = importacao->PrimeiroDia();
    dataFinal = importacao->UltimoDia();
    temLinhas = dataInicio && !importacao->nClientDataSet.IsEmpty(); // else there is nothing to reconcile
}

// Element 0 is the first day of the year and element 1 the last. They are those of the company in
// destino, which must be set before the call.
Variant TnCtbDPConciliacaoBancariaManual::Exercicio() const
{
    return PegarValorCampo("CFGEMPRESACTB", "DATAINICIALEXERC, DATAFINALEXERC", "CODIGOEMPRESA = ?", {destino.Empresa});
}

/// A statement of the turn of the year may begin before it.
void TnCtbDPConciliacaoBancariaManual::PeriodoDentroExercicio(TDateTime fim) const
{
    const Variant exercicio = Exercicio();
    // Only the end is compared. With a year that opens on 01/01, a statement from 28/12 to 05/01
    // passes and one that ends on 30/12 is refused. One without a last day passes too.
    if (fim && exercicio[0].AsDateTime() > fim)
        throw Exception(QString("O período definido encontra-se fora do exercício social de %1 a %2 da empresa!")
                            .arg(exercicio[0].AsString(), exercicio[1].AsString())
                        + nCtbSConsts::nCtbSAbrirExercicio
                        + (destino.Empresa == Selecao().Param("CodigoEmpresa").AsInteger()
                               ? QString()
                               : QString(" A conta do arquivo é da empresa %1.").arg(destino.Empresa)));
}

/// The lines of a closed year are stored, for the bank's balance. What follows begins with the year that is open.
void TnCtbDPConciliacaoBancariaManual::DeixarAnoAnterior(const QString &no)
{
    const TDateTime inicio = Exercicio()[0].AsDateTime();
    if (!dataInicio || dataInicio >= inicio)
        return;
    // The count stops short of the first open day and takes only lines with neither a match nor a
    // ledger entry. For a statement from 28/12 and a year opening on 01/01 it covers 28/12 to
    // 31/12, and dataInicio then moves to 01/01.
    if (const int64_t abertas = PegarQtdRegistro("CONCBANCLCTO",
                                                 "CODIGOEMPRESA = ? and CODIGOESTAB = ? and CONTACTB = ? and DATALCTOBANC >= ? "
                                                 "and DATALCTOBANC < ? and CONCILLCTOCTB <> '1' and CHAVELCTOCTB is null",
                                                 {destino.Empresa, destino.Estab, destino.ContaCtb, dataInicio, inicio}))
        ControleMensagem().AddAviso(
            QString("Lançamentos bancários anteriores ao exercício, que ficam sem lançar nem conciliar: %1.").arg(abertas)
                + nCtbSConsts::nCtbSAbrirExercicio,
            no);
    dataInicio = inicio;
}

void TnCtbDPConciliacaoBancariaManual::ProcessarConciliacao(const QString &arquivo)
{
    const Variant cfg = PegarValorCampo("CFGCONCILIACAOBANCARIA", "GERARLCTOAUTO, CONCBANCAUTO", "CODIGOEMPRESA = ?", {destino.Empresa});
    const QString no = QFileInfo(arquivo).fileName(), gerados = "Quantidade de lançamentos contábeis gerados: %1";
    DeixarAnoAnterior(no);
    // A period that ended before the open year stops here, with its lines stored. The service's
    // files can reach this, as they don't go through PeriodoDentroExercicio.
    if (dataFinal < dataInicio)
        return;
    const auto doPeriodo = [this](const auto &operacao) {
        operacao->SetCodigoEmpresa(destino.Empresa)
            .SetCodigoContaBancaria(destino.ContaBancaria)
            .SetDataInicial(dataInicio)
            .SetDataFinal(dataFinal);
        return operacao;
    };
    // Matching comes first and excludes the other branch: with both settings at 1 only the
    // automatic match runs, and it has its own count of generated entries. With neither, the lines
    // are just stored.
    if (cfg[1].AsInteger() == 1) {
        const auto automatica = doPeriodo(Container().Resolve<IConciliacaoBancariaAutomatica>());
        automatica->ConciliarAutomaticamente();
        if (automatica->GetQtdLctosCtbGerados() > 0)
            ControleMensagem().AddConfirmacao(gerados.arg(automatica->GetQtdLctosCtbGerados()), no);
        if (const int abertos = automatica->GetQtdLctosNaoConciliados())
            ControleMensagem().AddAviso(QString("Quantidade de lançamentos bancários não conciliados: %1").arg(abertos), no);
        else
            ControleMensagem().AddConfirmacao("Todos lançamentos bancários conciliados.", no);
    } else if (cfg[0].AsInteger() == 1) {
        const auto geracao = doPeriodo(Container().Resolve<IConciliacaoBancariaGerarLctoContabilAuto>());
        ControleMensagem().AddConfirmacao(gerados.arg(geracao->Gerar().GetQtdLctosContabeisGerados()), no);
    }
    // Counted under any setting and over the whole period, so entries that an earlier run left
    // incomplete are told again.
    const int64_t incompletos =
        PegarQtdRegistro("CONCBANCLCTO B join LCTOCTB L on L.CODIGOEMPRESA = B.CODIGOEMPRESA and L.CHAVELCTOCTB = B.CHAVELCTOCTB",
                         "B.CODIGOEMPRESA = ? and B.CONTACTB = ? and B.DATALCTOBANC between ? and ? and L.CODIGOORIGLCTOCTB = 'IP' "
                         "and (L.CONTACTBDEB is null or L.CONTACTBCRED is null)",
                         {destino.Empresa, destino.ContaCtb, dataInicio, dataFinal});
    if (incompletos > 0)
        ControleMensagem().AddAviso(
            QString("Lançamentos gerados sem a outra conta: %1. Na Conferência, Enter abre cada um para completá-lo.").arg(incompletos),
            no);
}

void TnCtbDPConciliacaoBancariaManual::AbrirConciliacao() const
{
    auto &conferencia = dynamic_cast<TnDMPowerParam &>(ExigirDM("TnCtbDPConciliacaoBancaria", "Con"));
    ShowForm(conferencia); // it works for the chosen company, and goes on with the next one that is chosen
    conferencia.Param("pCodigoContaBancaria") = destino.ContaBancaria;
    // DeixarAnoAnterior may have moved this date, so the screen starts in the open year even if
    // the statement began before it.
    conferencia.Param("pDataInicial") = dataInicio;
    conferencia.Param("pDataFinal") = dataFinal;
    conferencia.Executar();
}

// ---- the banks' service

void TnCtbDPConciliacaoBancariaManual::DownloadArquivosNexxera()
{
    TnCtbApiRestNexxera api(Token());
    TDatabaseDAOFileExtrato dao;
    TServicoEstab estabs;
    TnServicoNexxera servico(api, dao, estabs);
    // A failure of the call as a whole goes up to Executar and ends the run; the errors gathered
    // in ErrorList are only listed, and the import goes on.
    try {
        const auto baixados = servico.DownloadAllFiles(DataInicial(), PegarDataServidor(true));
        MsgTree(ntMsgConfirmacao, QString("Total de %1 arquivos baixados da nexxera com sucesso.!").arg(baixados.size()));
    } catch (const Exception &erro) {
        throw Exception(QString("Falha ao efetuar downloads da nexxera: %1 ").arg(erro.Message()));
    }
    for (const QString &erro : servico.ErrorList)
        MsgTree(ntMsgErro, erro, &Problemas());
}

void TnCtbDPConciliacaoBancariaManual::ImportarArquivosExtratos()
{
    // Takes the files not yet imported, limited by the user's access to companies. Those of one
    // account come together in the order of their generation, so older statements are stored and
    // matched before newer ones.
    const auto pendentes = ExecutarSQL(
        "select EB.CODIGOEMPRESA, EB.CODIGOBANCO, EB.CODIGOAGENCIA, EB.NUMEROCONTA, EB.NOMEARQUIVO, EB.DATA from EXTRATOBANCARIOARQUIVO EB "
        "join ESTAB ES on EB.CODIGOEMPRESA = ES.CODIGOEMPRESA and EB.CODIGOESTAB = ES.CODIGOESTAB where EB.IMPORTADO = '0' "
        + TemDados("and ", TnAcessoEmpresas().Condicao("EB.CODIGOEMPRESA", "EB.CODIGOESTAB"), " ")
        + "order by EB.CODIGOEMPRESA, EB.CODIGOESTAB, EB.CODIGOBANCO, EB.CODIGOAGENCIA, EB.NUMEROCONTA, EB.DATAGERACAOARQ");
    TBlockCommand importados;
    for (TnClientDataSet &linha = *pendentes; !linha.Eof(); linha.Next()) {
        const QString nome = linha["NOMEARQUIVO"].AsString();
        try {
            // No CNPJ is given, so ProcurarConta registers nothing here, and an account missing
            // from the register is an error of this file alone.
            destino = ProcurarConta({.Banco = linha["CODIGOBANCO"].AsString(),
                                     .Conta = linha["NUMEROCONTA"].AsString(),
                                     .Agencia = linha["CODIGOAGENCIA"].AsInteger(),
                                     .Empresa = linha["CODIGOEMPRESA"].AsInteger()});
            // Passed over without a mark, so the file stays pending for the next run.
            if (destino.ContaCtb == 0)
                continue;
            const QString texto = linha["DATA"].AsString(), cabecalho = nCtbExtrato::Linhas(texto)[0];
            // Banks that aren't known keep to the common layout, which is that of CEF.
            const auto *leiaute = nCtbExtrato::LeiauteDoBanco(cabecalho.size() > 200 ? 240 : 200, nCtbExtrato::BancoDoArquivo(cabecalho));
            Importar(leiaute ? leiaute->Tipo : nFprTipos::acCEF373CNAB240, texto, nome);
            // Queued once the lines are stored but before the matching, so a failure in
            // ProcessarConciliacao doesn't make the file pending again.
            importados.Add("update EXTRATOBANCARIOARQUIVO set IMPORTADO = '1' where NOMEARQUIVO = ? and CODIGOEMPRESA = ?",
                           {nome, linha["CODIGOEMPRESA"].AsVariant()});
            ProcessarConciliacao(nome);
        } catch (const Exception &erro) {
            ControleMensagem().AddErro("", erro, &MsgTree(ntMsgErro, QString("Falha ao importar arquivo \"%1\"").arg(nome), &Problemas()));
        }
    }
    try {
        // The marks are written together after the loop, so if this fails the files of this run
        // all stay pending.
        importados.ExecutarComTransacao();
    } catch (const Exception &erro) {
        throw Exception(QString("Falha ao atualizar tabela de importação.") + MarcaDeDetalhes + erro.Message());
    }
}

void TnCtbDPConciliacaoBancariaManual::EnviarArquivoNexxera()
{
    const QString arquivo = SelecionarArquivo("Informe o arquivo para Upload", "Arquivo (*)"), nome = QFileInfo(arquivo).fileName();
    if (arquivo.isEmpty())
        return;
    // Four underscores make five parts, as in the example; what the parts hold isn't checked here.
    if (nome.count('_') != 4)
        return nShowMessage(
            "Nome de arquivo inválido, não contém as informações.\nDeve ser no formato \"CNPJ_BANCO_AGENCIA_CONTA_DATAGER\". \n"
            "Exemplo:\"11222333000181_00237_1234_000123456_15032021.txt\"");
    try {
        TnCtbApiRestNexxera api(Token());
        // The service is first asked where a file of this name should go, and the file is then
        // sent to the address taken from its answer.
        api.UploadFile(TnCtbJsonConverterNexxera::JsonDownloadRequestUrl(api.GetJSONRequestUploadFile(nome)), arquivo);
    } catch (const Exception &erro) {
        throw Exception(QString("Falha ao efetuar upload para nexxera: %1 ").arg(erro.Message()));
    }
    nShowMessage("Enviado com sucesso");
}

N_CLASSE(TnCtbDPConciliacaoBancariaManual);

}
