/*
 * Fetches the closing rates of one currency over a period as a CSV, lists them and writes the
 * marked days as quotations. Executar clears the list, downloads and parses; actGravarExecute
 * finds the registered currency by the bank's code, demands that it be quoted daily, and only then
 * prepares and runs the statements. The Site singleton holds the cancel request, so Comecar has to
 * reset it before each load and each save. Under the jobs executor one run does both parts without
 * any dialog.
 */
#include "nBlockCommand.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFisSfuncoesCodigos_U.h"
#include "nHTTP.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilConfigParamCotacaoSiteBCB.h"
#include "nUtilMoeda_U.h"
#include "nZovDPImportacaoBCB_U.h"
#include "nZovMoedas.h"
#include <QFile>
#include <QLockFile>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QUrl>

using namespace nUtilConfigParamCotacaoSiteBCB;
using namespace nZovDPImportacaoBCB_U;

namespace nZovDPImportarCotacaoSiteBCB_U {

namespace {

/// "5,1234"; anything else is no rate at all, rather than 0.
Variant LerTaxa(const QString &texto)
{
    // Thousands points count only when decimals follow: "1.234,56" passes, while "1.234" is
    // refused because it could be read in two ways. An empty text gives null too.
    static const QRegularExpression taxa(R"(^(\d+|\d{1,3}(\.\d{3})+(?=,))(,\d+)?$)");
    return Trim(texto).contains(taxa) ? Variant(StrToFloat(Trim(texto))) : Variant();
}

/// The person registers the currency, or gives an existing one the bank's code, and leaves the registry on it.
int64_t GetCodigoMoedaCadMoeda(const QString &codigoBCB)
{
    auto &cadastro = static_cast<TnDMClientDataSet &>(ExigirDM("TnZovDMMoeda", "nZovDMMoedaCotacao"));
    // The registry is destroyed on every way out, including the throw below.
    const auto destruir = qScopeGuard([&] { DestruirDM(&cadastro); });
    cadastro.nClientDataSet.AutoInsert = false;
    cadastro.nClientDataSetOpen();
    cadastro.Campo("TIPOCOTACAO").DefaultExpression = QString::number(nUtilMoeda_U::tcDiaria);
    ShowModal(cadastro);
    // Drops an edit left open, so the code compared and returned comes from a stored row.
    cadastro.nClientDataSet.Cancel();
    if (cadastro.Campo("CODIGOBCB").AsString() != codigoBCB)
        throw Exception("O código do banco central da moeda selecionado não condiz com o valor do código do banco central da moeda de "
                        "importação!");
    return cadastro.Campo("CODIGOMOEDA").AsInteger();
}

/// The quotations of another kind are dated at the beginning of their periods, and nobody finds one of a day.
void ExigirDiaria(int64_t moeda)
{
    // Both fields come back in one Variant, the kind at 0 and the name at 1 for the message.
    const Variant dados = PegarValorCampo(nFisSfuncoes_U::TabelaMoeda(), "TIPOCOTACAO, NOMEMOEDA", "CODIGOMOEDA = :MOEDA", {moeda});
    if (dados[0].AsInteger() != nUtilMoeda_U::tcDiaria)
        throw Exception(QString("As cotações são diárias, e a moeda %1 - %2 não é: altere o seu Tipo Cotação antes de importar.")
                            .arg(moeda)
                            .arg(dados[1].AsString()));
}

int64_t PegarCodigoMoeda(const QString &codigoBCB)
{
    // The stored code is trimmed and padded to three digits, so "61" is found by "061". The caller
    // has to pass it padded likewise.
    const Variant moeda =
        PegarValorCampo(nFisSfuncoes_U::TabelaMoeda(), "CODIGOMOEDA", "lpad(trim(CODIGOBCB), 3, '0') = :CODIGO", {codigoBCB});
    if (!moeda.IsNull())
        return moeda.AsInteger();
    const QString falta = QString("Não existe cadastro de moeda com o código do banco central %1!\n").arg(codigoBCB);
    // The registry can't be opened as a dialog here, so the error tells where to register the
    // currency.
    if (EhCloud() || EhExecutorJobs())
        throw Exception(falta + QString("Acesse a página \"%1\" para efetuar o cadastro da mesma.").arg(GetMenuAction("actTnZovDMMoeda")));
    if (nMessageDlg(falta + "Deseja abrir o cadastro de moedas para informar?", mtConfirmation, {"Sim", "Não"}) != 0)
        throw Exception("Importação cancelada pelo usuário!");
    return GetCodigoMoedaCadMoeda(codigoBCB);
}

}

/// The daily closing rates of one currency. A job saves all that it fetches.
class TnZovDPImportarCotacaoSiteBCB : public TnZovDPImportacaoBCB {
public:
    void npqPowerParamConfigurarFieldDef(TnpqParamItem param) override
    {
        TnZovDPImportacaoBCB::npqPowerParamConfigurarFieldDef(TnpqParamItem(param.Campo));
        Site().Recomecar();
        Site().ConfigurarFieldDef(param);
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnZovDPImportacaoBCB::DepoisConfigurar(form);
        CriarTab("Cotações");
        // Fills in a currency only when none is there, so an earlier choice stays.
        if (Param("pMoeda").AsString().isEmpty())
            Param("pMoeda") = "177";
    }

    void ValidarDado() override
    {
        TnZovDPImportacaoBCB::ValidarDado();
        // Equal dates are refused as well: the period has to end at least one day after it begins.
        if (Param("pDataFinal").AsDate() <= Param("pDataInicial").AsDate())
            throw EnParam("pDataInicial", "A data inicial deve ser menor que a data final");
    }

    void Executar() override
    {
        TnZovDPImportacaoBCB::Executar();
        // Cleared before the download, so a failed or cancelled run leaves an empty list instead
        // of the rates of an earlier period.
        LimparLista();
        Comecar();
        const QString texto = Baixar();
        if (CancelarExecucao("Carregando informações! Aguarde..."))
            return;
        Listar(texto);
        // Nobody is there to mark rows, so the job marks them all and saves at once.
        if (EhExecutorJobs()) {
            MarcarTodos(true);
            actGravarExecute();
        }
    }

    void actGravarExecute() override
    {
        nClientDataSet.CheckBrowseMode();
        if (nClientDataSet.IsEmpty())
            return;
        // Any row would do for the code, since the whole list comes from the one currency asked
        // for.
        const int64_t moeda = PegarCodigoMoeda(PreencherEsquerda(nClientDataSet["CODIGOBCB"].AsString(), 3));
        ExigirDiaria(moeda);
        // Starts over, or a cancel left from the loading would stop the saving too.
        Comecar();
        TBlockCommand comandos;
        QStringList ilegiveis;
        // Only collects statements and unreadable days; the database is untouched until
        // ProcessarComandos, so the cancel below has nothing to undo.
        MudarLista([&] { nClientDataSet.ForEach([&] { Preparar(moeda, comandos, ilegiveis); }); });
        if (CancelarExecucao("Preparando SQLs de inserção! Aguarde..."))
            return;
        ProcessarComandos(comandos);
        nZovMoedas::AvisarCotacoesGravadas();
        // Unreadable days don't hold back the others: those are saved by now, and these are named
        // in a warning. If every marked day was unreadable, the success message is left out.
        if (!ilegiveis.isEmpty())
            Avisar(*this, "As cotações destes dias não puderam ser lidas e não foram gravadas: " + ilegiveis.join(", "), ntMsgAviso);
        if (comandos.Count() > 0)
            Avisar(*this, "Cotações importadas com sucesso!");
    }

protected:
    bool CancelarExecucao(const QString &passo) override
    {
        // A cancel may come from the progress or from the Site singleton, and either one stops the
        // run.
        return TnZovDPImportacaoBCB::CancelarExecucao(passo) || Site().CancelarExecucao(passo);
    }

private:
    static TnUtilConfigParamCotacaoSiteBCB &Site() { return TnUtilConfigParamCotacaoSiteBCB::GetInstance(); }

    void Comecar()
    {
        Site().Recomecar();
        Progresso().Recomecar();
        // The click only records the wish, after a confirmation; the work stops at the next call
        // of CancelarExecucao.
        Site().ConfigurarProgresso(Progresso(), [] {
            if (ConfirmarCancelamento("Cotações"))
                Site().Cancelar();
        });
    }

    QString NomeArquivo() const
    {
        // Module, currency, period and user are all in the name, so only the same request meets
        // the same file. The slashes of the dates are taken out.
        return PegarDirTemp()
            + NomeArquivoSeguro(QString("%1CotacaoCSVMoeda%2DataInicial%3DataFinal%4Usuario%5.csv")
                                    .arg(CodigoModulo(PegarModuloAtual()), Param("pMoeda").AsString(),
                                         Param("pDataInicial").AsString().remove('/'), Param("pDataFinal").AsString().remove('/'),
                                         QString::number(nDMConexao.CodigoUsuario)));
    }

    QString Baixar() const
    {
        const QString arquivo = NomeArquivo();
        // Declared before the removal guard and therefore released after it: the file is deleted
        // while the lock is still held. tryLock doesn't wait, so a second identical request fails
        // at once.
        QLockFile trava(arquivo + ".lock");
        if (!trava.tryLock())
            throw Exception("O processo não pode fazer o download do arquivo, o mesmo esta sendo usado por outra pessoa ou processo!");
        const auto apagar = qScopeGuard([&] { QFile::remove(arquivo); });
        try {
            TnHTTP().Download(EnderecoCambioBCB("consultaBoletim.do?method=gerarCSVFechamentoMoedaNoPeriodo&ChkMoeda="
                                                + QUrl::toPercentEncoding(Param("pMoeda").AsString()) + "&DATAINI="
                                                + Param("pDataInicial").AsString() + "&DATAFIM=" + Param("pDataFinal").AsString()),
                              arquivo);
        } catch (const Exception &erro) {
            throw Exception("Não foi possivel fazer o download do arquivo CSV. O site pode ter sofrido alterações!\nMensagem original: "
                            + erro.Message());
        }
        return LerArquivo(arquivo);
    }

    /// Lines "ddmmyyyy;code;kind;symbol;buying;selling;…".
    void Listar(const QString &texto)
    {
        // A page of HTML in place of the CSV is taken as no quotation for the period.
        if (texto.contains("<html", Qt::CaseInsensitive) || Trim(texto).isEmpty())
            throw Exception("Não existe cotação para o Período/Moeda informados!");
        MudarLista([&] {
            for (const QString &linha : texto.split('\n')) {
                if (Trim(linha).isEmpty())
                    continue;
                const QStringList campos = Trim(linha).split(';');
                const QString dia = campos[0];
                TDateTime data;
                // For "05032024" the year is 2024, the month 03 and the day 05. The count of
                // fields is tested first, because the rates are read from positions 4 and 5.
                if (campos.size() < 6 || dia.size() != 8
                    || !TryEncodeDate(dia.mid(4).toInt(), dia.mid(2, 2).toInt(), dia.left(2).toInt(), data))
                    throw Exception("Erro ao recuperar informações!\nO arquivo pode ter sofrido alterações!");
                // The symbol goes in ahead of the kind, the reverse of their order in the line. A
                // rate that can't be read is stored as null and sorted out in Preparar.
                nClientDataSet.AppendRecord({0, data, campos[1], campos[3], campos[2], LerTaxa(campos[4]), LerTaxa(campos[5])});
            }
        });
    }

    void Preparar(int64_t moeda, TBlockCommand &comandos, QStringList &ilegiveis) const
    {
        if (!Marcada())
            return;
        const TField &data = nClientDataSet["DATA"], &compra = nClientDataSet["TAXACOMPRA"], &venda = nClientDataSet["TAXAVENDA"];
        // One missing rate is enough to leave the day out, so a stored quotation is never
        // overwritten by half a pair.
        if (compra.IsNull() || venda.IsNull())
            ilegiveis << data.Text();
        else
            AddCotacao(comandos, moeda, data.AsDateTime(), compra.AsFloat(), venda.AsFloat());
    }
};

N_CLASSE(TnZovDPImportarCotacaoSiteBCB);

}
