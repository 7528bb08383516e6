/*
 * Lets a person narrow down this customer's attendances and pick one from a list that fills while
 * it is open. The filter dialog yields the criteria, SelectAtendimentos joins them into one query,
 * and the list window runs two threads. One brings the rows; each row is announced to the other,
 * which fetches the conversation behind it. Both report on the main thread, where the window's
 * datasets and memo are touched. The state of the conversations is shared between threads under a
 * mutex.
 */
#include "nVKDListaAtendimentos.h"
#include "nCatListas.h"
#include "nDBGrid.h"
#include "nDMPersonalizacao.h"
#include "nDialogos.h"
#include "nFrmDlg.h"
#include "nFrmDlgScrollBox.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilInclusao.h"
#include "nVKDMensagens.h"
#include "nVKDSFuncoes_U.h"
#include "nVKDThread.h"
#include <QPlainTextEdit>
#include <QPushButton>
#include <QSplitter>
#include <QVBoxLayout>

using namespace nVKDMensagens;
using namespace std::chrono_literals;

namespace nVKDListaAtendimentos {
namespace {

// The six columns come in the order in which CriarColunas declares them, since rows are appended
// by position; a change to one needs the same change to the other. The left joins keep an
// attendance whose attendant has no matching USUARIO. Each optional fragment has to bring its own
// leading "and".
QString SelectAtendimentos(const TnFiltroAtendimentos &filtro)
{
    // A Servico of 7 adds " and " plus the comparison with 7; 0 or less adds nothing.
    const auto codigo = [](const char *coluna, int64_t valor) {
        return valor > 0 ? " and " + ValorParaSQL(coluna, "=", valor) : QString();
    };
    return "select A.NUMEROATENDIMENTO, A.DATAHORASOLICITATENDIM, A.CODIGOUSUARIOATENDENTE, U.NOMEUSUARIO, A.CODIGOUSUARIOCLIENTE, "
           "US.NOMEUSUARIO from ATENDIMENTO A left join USUARIO U on U.CODIGOUSUARIO = A.CODIGOUSUARIOATENDENTE "
           "left join USUARIO US on US.CODIGOUSUARIO = A.CODIGOUSUARIOCLIENTE where A.STATUSATENDIMENTO <> 'T' and "
        + ValorParaSQL("A.CODIGOCLIENTE", "=", nDMPersonalizacao.GetPersoCodigo())
        + FilterInterval("A.TIPOATENDIMENTO", filtro.Tipos, true, ntiTexto)
        + FilterInterval("A.STATUSATENDIMENTO", filtro.Status, true, ntiTexto) + codigo("A.CODIGOSERVICOMODULO", filtro.Servico)
        + codigo("A.CODIGOUSUARIOCLIENTE", filtro.Usuario) + filtro.Condicoes + " order by A.DATAHORASOLICITATENDIM desc";
}

/// Brings the rows of a select to the main thread, a handful at a time.
class TThreadFetchRecord : public TnVKDThread {
public:
    explicit TThreadFetchRecord(QString sql) : sql(std::move(sql)) {}
    std::function<void(const VariantList &)> OnRecord;

private:
    void Execute() override
    {
        TnSQLPreparado consulta = Con().Preparar(sql);
        consulta.Abrir();
        for (bool mais = true; mais;) {
            std::vector<VariantList> linhas;
            // The size is tested first, so a full batch of 25 leaves the next row unread for the
            // following round. 60 rows make batches of 25, 25 and 10, and the Buscar that fails in
            // the third ends the outer loop. With exactly 50 the third batch is empty, which
            // for_each passes over.
            while (linhas.size() < 25 && (mais = consulta.Buscar())) {
                VariantList &linha = linhas.emplace_back();
                for (size_t i = 0; i < consulta.Comando().Colunas().size(); ++i)
                    linha.push_back(consulta.Valor(i));
            }
            Synchronize([&] { std::ranges::for_each(linhas, OnRecord); });
        }
    }
    const QString sql;
};

/// Fetches the conversation of each listed attendance; first the one that the person looks at.
class TnVKDThListarAtendimentoInfo : public TnVKDThread {
public:
    void AddAtendimento(int64_t numero)
    {
        const std::lock_guard posse(trava);
        FList.push_back({numero});
    }
    /// What there is to show of it so far. One that the person comes to is the next to be fetched, and once more if it failed.
    QString Pedir(int64_t numero, bool chegou)
    {
        const std::lock_guard posse(trava);
        const auto item = std::ranges::find(FList, numero, &TnVKDObListarAtendimentoInfo::Atendimento);
        if (item == FList.end())
            return {};
        // Only an arrival resets a failure; a mere redraw passes false and keeps the error text on
        // show.
        if (chegou && item->Baixado == Falhou)
            item->Baixado = NaoBaixado;
        // A later request replaces an earlier one, so the last row that the person scrolled to
        // wins.
        if (item->Baixado == NaoBaixado)
            FAtemPrioridade = numero;
        return item->Baixado == NaoBaixado ? "a buscar do servidor..."
            : item->Baixado == Baixando    ? "buscando do servidor..."
                                           : item->Texto;
    }
    std::function<void(int64_t numero)> AoMudar;

private:
    // Proximo takes NaoBaixado to Baixando, Execute takes that to Pronto or Falhou, and Pedir
    // alone takes Falhou back to NaoBaixado.
    enum TnBaixado { NaoBaixado, Baixando, Pronto, Falhou };
    struct TnVKDObListarAtendimentoInfo {
        int64_t Atendimento;
        TnBaixado Baixado = NaoBaixado;
        QString Texto = {};
    };

    // Hands out the next conversation, already marked as Baixando, or nullptr when nothing waits.
    // The exchange uses up the preference, so it counts for one round; at 0 the first NaoBaixado
    // in list order is taken. With 10, 11 and 12 waiting and 12 preferred, the order is 12, 10,
    // 11.
    TnVKDObListarAtendimentoInfo *Proximo()
    {
        const std::lock_guard posse(trava);
        const int64_t preferido = std::exchange(FAtemPrioridade, 0);
        const auto item =
            std::ranges::find_if(FList, [&](const auto &i) { return preferido ? i.Atendimento == preferido : i.Baixado == NaoBaixado; });
        if (item == FList.end())
            return nullptr;
        item->Baixado = Baixando;
        return &*item;
    }
    QString Conversa(int64_t numero)
    {
        QStringList linhas;
        TnLeitorAtendimento leitor{.FNUMEROATENDIMENTO = numero};
        leitor.LerAteOFim(Con(), false, [&](const QString &linha, int) { linhas << linha; });
        if (leitor.FFECHADO)
            linhas << "*******   concluído   *******";
        return linhas.join("\r\n");
    }
    void Execute() override
    {
        while (!Terminated()) {
            TnVKDObListarAtendimentoInfo *item = Proximo();
            if (!item) {
                // Rows may still be on their way, so an empty queue means a short wait, not the
                // end of the thread.
                Dormir(30ms);
                continue;
            }
            const auto mostrar = [&] { AoMudar(item->Atendimento); };
            const auto terminar = [&](TnBaixado como, const QString &texto) {
                // Text and state change together under the lock. It has to be free again before
                // Synchronize(mostrar), because AoMudar leads to Pedir, which takes the same
                // mutex.
                const std::lock_guard posse(trava);
                item->Texto = texto;
                item->Baixado = como;
            };
            Synchronize(mostrar);
            try {
                terminar(Pronto, Conversa(item->Atendimento));
            } catch (const Exception &erro) {
                LiberarCon(); // the others may still come
                terminar(Falhou, "A conversa não pôde ser buscada:\r\n" + MensagemDe(erro));
            }
            Synchronize(mostrar);
        }
    }

    std::mutex trava;
    // A std::list keeps its elements in place when it grows, which lets Execute hold a pointer to
    // one while more are added.
    std::list<TnVKDObListarAtendimentoInfo> FList;
    int64_t FAtemPrioridade = 0;
};

class TnFrmAtendimentos : public TnFrmDlg {
public:
    explicit TnFrmAtendimentos(const QString &sql)
        : TnFrmDlg("Atendimentos", JanelaAtiva()), busca(std::make_shared<TThreadFetchRecord>(sql))
    {
        CriarColunas();
        grid->SetDataSet(&dados, "TnFrmAtendimentos");
        grid->AoEscolher = [this] { accept(); };
        FMemo->setReadOnly(true);
        FMemo->setTabChangesFocus(true);
        auto *divisao = new QSplitter(Qt::Vertical);
        divisao->addWidget(grid);
        divisao->addWidget(FMemo);
        corpo->addWidget(divisao);
        // There is nothing to accept until DoAddAtendimento has brought the first row.
        nBtnOk->setEnabled(false);
        resize(820, 560);
        grid->setFocus();

        dados.AfterScroll = [this](TnClientDataSet &) { DoAfterScroll(); };
        busca->OnRecord = [this](const VariantList &linha) { DoAddAtendimento(linha); };
        busca->OnTerminate = [this](const QString &erro) {
            if (!erro.isEmpty())
                nMessageDlg(erro, mtError);
            else if (dados.IsEmpty())
                FMemo->setPlainText("Nenhum atendimento encontrado.");
        };
        // A change to a row that isn't current needs no redraw; its text is read when the person
        // gets there. Passing true here would turn each failure back into NaoBaixado and fetch it
        // again without end.
        conversas->AoMudar = [this](int64_t numero) {
            if (numero == Atual())
                Mostrar(false);
        };
        // Started last, since from here on the callbacks set above may be called.
        busca->Start();
        conversas->Start();
    }
    ~TnFrmAtendimentos() override
    {
        // The callbacks capture this, so both threads are stopped while the members still exist.
        // The grid is a child widget, deleted by the base destructor after dados is gone, so it
        // has to let go of the dataset here.
        busca->Parar();
        conversas->Parar();
        grid->SetDataSet(nullptr);
    }
    int64_t Atual() const { return dados.Fields(0).AsInteger(); }

private:
    void CriarColunas()
    {
        const std::tuple<const char *, TnFieldType, const char *> colunas[] = {{"NUMEROATENDIMENTO", ftLargeint, "Número"},
                                                                               {"DATAHORASOLICITATENDIM", ftTimeStamp, "Data"},
                                                                               {"CODIGOUSUARIOATENDENTE", ftLargeint, "Atendente"},
                                                                               {"NOMEATENDENTE", ftString, "Nome"},
                                                                               {"CODIGOUSUARIOCLIENTE", ftLargeint, "Usuário Cliente"},
                                                                               {"NOMEUSUARIO", ftString, "Nome"}};
        for (const auto &[nome, tipo, caption] : colunas)
            dados.AddField(nome, tipo, tipo == ftString ? 20 : 0).DisplayLabel = caption;
        dados.CreateDataSet();
        novas.CloneCursor(dados);
    }
    void DoAddAtendimento(const VariantList &linha)
    {
        // Registered before the row appears, so that Pedir finds the conversation as soon as the
        // row is shown.
        conversas->AddAtendimento(linha[0].AsInteger());
        novas.AppendRecord(linha);
        // The first row was appended through novas, so dados is moved to it, and the memo filled,
        // by hand.
        if (dados.RecordCount() == 1) {
            dados.First();
            nBtnOk->setEnabled(true);
            DoAfterScroll();
        }
    }
    void DoAfterScroll() { Mostrar(true); }
    void Mostrar(bool chegou) { FMemo->setPlainText(conversas->Pedir(Atual(), chegou) + "\r\n"); }

    TnClientDataSet dados, novas; ///< rows arrive through the second, so that the person's cursor stays
    TnDBGrid *grid = new TnDBGrid;
    QPlainTextEdit *FMemo = new QPlainTextEdit;
    const std::shared_ptr<TThreadFetchRecord> busca;
    const std::shared_ptr<TnVKDThListarAtendimentoInfo> conversas = std::make_shared<TnVKDThListarAtendimentoInfo>();
};

}

std::optional<TnFiltroAtendimentos> PedirFiltro()
{
    VariantList tipos;
    for (const auto &tipo : nCatSfuncoes_U::TIPOATENDIMENTO_LISTA)
        tipos.push_back(QString("%1=%2").arg(tipo.Descricao, tipo.Codigo));
    TnFrmDlgScrollBox dialogo("Informe os Dados Para Filtrar os Atendimentos");
    dialogo.AddParam("pDataInicial", {{"Dicionario", "DICDATA"}, {"DisplayLabel", "Data Inicial"}}) = Variant();
    dialogo.AddParam("pDataFinal", {{"Dicionario", "DICDATA"}, {"DisplayLabel", "Data Final"}}) =
        Variant(); // not the chosen period of the books
    dialogo.AddParam("pCODIGOSERVICOMODULO", {{"Dicionario", "CODIGOSERVICOMODULO"}, {"LinkLookupMultiSelecao", true}});
    dialogo.AddParam("pNOMEGOUSUARIO",
                     {{"DisplayLabel", "Nome Usuário"},
                      {"CharCase", "ecUpperCase"},
                      {"TipoControle", "ntcLinkEdit"},
                      {"LinkLookupDataSetNome", "nZovDCUsuario"},
                      {"LinkKeyFields", "NOMEUSUARIO"},
                      {"LinkLookupResultField", "NOMEUSUARIOCOMPL"},
                      {"LinkLookupMultiSelecao", true}});
    dialogo.AddParam("pTIPOATENDIMENTO",
                     {{"DisplayLabel", "Tipo Atendimento"}, {"TipoControle", "ntcCheckListBox"}, {"NomesValores", tipos}});
    dialogo.AddParam("pSTATUSATENDIMENTO",
                     {{"DisplayLabel", "Status"},
                      {"TipoControle", "ntcCheckListBox"},
                      {"NomesValores", VariantList{"Esperando=E", "Ativo=A", "Concluído=C"}}});
    dialogo.CriarForm().Tamanho = {710, 350};

    TnFiltroAtendimentos filtro;
    // The parameters are read while the form is closing. Condicoes is assigned anew before the
    // dates are added, so a second attempt to close doesn't pile up conditions. Servico and
    // Usuario stay 0 and restrict nothing.
    dialogo.OnCloseQuery = [&] {
        filtro.Tipos = dialogo.Param("pTIPOATENDIMENTO").AsString();
        filtro.Status = dialogo.Param("pSTATUSATENDIMENTO").AsString();
        filtro.Condicoes = FiltroInclusion("A.CODIGOSERVICOMODULO", dialogo.Param("pCODIGOSERVICOMODULO").AsString())
            + FilterInterval("US.NOMEUSUARIO", dialogo.Param("pNOMEGOUSUARIO").AsString(), true, ntiTexto);
        if (const TDateTime de = dialogo.Param("pDataInicial").AsDate())
            filtro.Condicoes += " and " + ValorParaSQL("A.DATAHORASOLICITATENDIM", ">=", de);
        // The end date counts in full: 31 March gives "< 1 April", which takes in every time on
        // the 31st.
        if (const TDateTime ate = dialogo.Param("pDataFinal").AsDate())
            filtro.Condicoes += " and " + ValorParaSQL("A.DATAHORASOLICITATENDIM", "<", ate + 1);
    };
    return dialogo.ShowModal() ? std::optional(filtro) : std::nullopt;
}

// The window outlives exec, so Atual can still read the current row before the destructor stops
// the threads.
int64_t ListarAtendimentos(const TnFiltroAtendimentos &filtro)
{
    TnFrmAtendimentos lista(SelectAtendimentos(filtro));
    return lista.exec() == QDialog::Accepted ? lista.Atual() : 0;
}

}
