/*
 * Shows the notices addressed to the logged-in user, marks them as read and opens forms to write
 * or answer one. Listar fills nClientDataSet from SelectAvisos; the form observes that data set
 * and, on each change, shows the text and restarts nTimerLida through ContarLeitura. When that
 * timer runs out, nTimerLidaTimer writes the reading time and updates the row. Independently,
 * nTimer polls for the notices button, which is told through FProc. ListarNaoLidos has to be
 * called before the form is configured, because DepoisConfigurar uses its request up.
 */
#include "nVKDDPLerAviso_U.h"
#include "nDBGrid.h"
#include "nDialogos.h"
#include "nFrmOferecido.h"
#include "nFrmPowerParam.h"
#include "nLogDebug.h"
#include "nPrograma.h"
#include "nRTF.h"
#include "nSemControles.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nVKDAvisos.h"
#include <QApplication>
#include <QFile>
#include <QPlainTextEdit>
#include <QSplitter>

using namespace nVKDAvisos;
using namespace std::chrono_literals;

namespace nVKDDPLerAviso_U {
namespace {

enum TnListar { Todas, SomenteLidas, SomenteNaoLidas };

/// Zero or less: no poll.
std::chrono::seconds PegarIntervalo()
{
    // The file counts in seconds and wins over the system option, which counts in minutes. A file
    // with "30" gives 30 seconds, one that holds no number gives 5 seconds, and without file or
    // option the poll runs every 5 minutes.
    if (const QString arquivo = PegarDiretorioArqProg() + "intervalo.avisos"; QFile::exists(arquivo)) {
        int64_t segundos;
        return TryStrToInt(Trim(LerArquivo(arquivo)), segundos) ? std::chrono::seconds(segundos) : 5s;
    }
    return std::chrono::minutes(VarToIntDef(PegarValorCampo("OPCAOSISTEMA", "TEMPOATUALIZAAVISO"), 5));
}

/// Notices from outside end with their writer's name, and often a signature below it.
QString Assinante(const QString &texto)
{
    // A text "Done", "Ana", signature, each on its own line, gives "Ana". A single line is
    // returned as it is, and an empty text gives an empty name, since split still returns one
    // element.
    QStringList linhas = Trim(texto).split('\n');
    if (linhas.size() > 1 && !Trim(linhas.last()).compare("Suporte Mirvane", Qt::CaseInsensitive))
        linhas.removeLast();
    return Trim(linhas.last());
}

/// The list, with the text of the current notice below it.
class TnVKDFPLerAviso : public TnFrmPowerParam, private TnObservadorDados {
public:
    explicit TnVKDFPLerAviso(TnDM &modulo) : TnFrmPowerParam(modulo), leitor(static_cast<TnVKDDPLerAviso &>(modulo))
    {
        texto->setObjectName("TEXTOAVISO");
        texto->setReadOnly(true);
        texto->setTabChangesFocus(true);
        auto *divisao = findChild<QSplitter *>();
        divisao->addWidget(texto);
        // Index 2 is the text box only if the splitter already held two widgets, which the three
        // sizes below also assume.
        divisao->setStretchFactor(2, 1);
        divisao->setSizes({60, 320, 240});
        leitor.nClientDataSet.Observar(this);
        RegistroMudou(leitor.nClientDataSet);
    }
    // The module can outlive its form, so its data set must not keep a pointer to this observer.
    ~TnVKDFPLerAviso() override { leitor.nClientDataSet.DeixarDeObservar(this); }
    void Iniciar() override { Grid(leitor.nDBGrid)->setFocus(); }

private:
    void showEvent(QShowEvent *) override { leitor.ContarLeitura(); }
    void hideEvent(QHideEvent *) override { leitor.ContarLeitura(false); }
    void DadosMudaram(TnClientDataSet &dados) override { RegistroMudou(dados); }
    void RegistroMudou(TnClientDataSet &dados) override
    {
        // Setting the same text again would reset the cursor and the scroll position, so only a
        // different text is written.
        if (const QString novo = dados["TEXTOAVISO"].AsString(); std::exchange(mostrado, novo) != novo)
            texto->setPlainText(novo);
        leitor.ContarLeitura(isVisible());
    }

    TnVKDDPLerAviso &leitor;
    QPlainTextEdit *texto = new QPlainTextEdit;
    QString mostrado;
};
const TnFrmOferecido<TnVKDFPLerAviso> oferta("TnVKDFPLerAviso");

}

int TnVKDDPLerAviso::NaoLidos() const
{
    return int(PegarValorCampo("VKDAVISODESTIN", "count(*)", QString("CODIGOUSUARIO = :USUARIO and DATAHORALEITURA = ") + NaoLido,
                               {nDMConexao.CodigoUsuario})
                   .AsInteger());
}

void TnVKDDPLerAviso::ListarNaoLidos(int limiteRegistros)
{
    FLimiteRegistros = limiteRegistros;
    FModoListarNaoLidos = true;
}

void TnVKDDPLerAviso::DataModuleCreate()
{
    nTimerLida.setInterval(9500ms);
    nTimerLida.callOnTimeout([this] { nTimerLidaTimer(); });
    nTimer.setInterval(5min);
    nTimer.callOnTimeout([this] { nTimerTimer(); });
    try {
        // QTimer counts milliseconds in an int, and 480 hours are 1,728,000,000 of them, still
        // below the limit of 2,147,483,647. Negative intervals become 0, which leaves the poll
        // off. If the reading throws, the 5 minutes set above remain.
        nTimer.setInterval(std::clamp<std::chrono::seconds>(PegarIntervalo(), 0s, 480h));
    } catch (const std::exception &erro) {
        nMessageDlg("TnVKDDPLerAviso.DataModuleCreate\r\n" + MensagemDe(erro), mtWarning);
    }
    if (nTimer.interval() > 0 && QCoreApplication::instance())
        nTimer.start();
}

void TnVKDDPLerAviso::DataModuleDestroy() { LogDebug("Função DataModuleDestroy"); }

void TnVKDDPLerAviso::DepoisConfigurar(TnFormulario &form)
{
    nDBGrid.OnDrawColumnCell = [this](const TField &, TnEstiloCelula &estilo) { estilo.Negrito = NoNaoLido(); };
    form.CriarToolButton("Marcar como lido", "Marcar como lido", "F7", [this] { nTimerLidaTimer(); }, "gravar");
    form.CriarToolButton("Novo aviso", "Novo aviso interno", "Ctrl+N", [this] { NovoAviso(false); }, "novo");
    form.CriarToolButton("Responder aviso", "Responder aviso interno", "Ctrl+R", [this] { NovoAviso(true); }, "alterar");
    if (std::exchange(FModoListarNaoLidos, false)) {
        Param("pListar") = SomenteNaoLidas;
        // A limit of 1 clears the parameter instead of cutting the list to one notice; a limit of
        // 20 is passed on as 20.
        Param("pFiltroLimite") = FLimiteRegistros == 1 ? Variant() : FLimiteRegistros;
    }
    Listar();
}

void TnVKDDPLerAviso::DoFormDestroy()
{
    LogDebug("Função FormDestroy");
    nTimerLida.stop();
    if (FProc) // the poll goes on without a window
        if (auto *leitor = CriarDM<ILeitorAvisos>("TnVKDDPLerAviso"))
            leitor->SetEventoAtualizarBotao(FProc);
}

// ---- the list

QString TnVKDDPLerAviso::SelectAvisos() const
{
    // Both branches of the case are cast to the same type, and either form ends up under the name
    // NUMEROATENDIMENTO, so Listar needn't know which one was used.
    const QString atendimento = TabelaCampoExiste("VKDAVISO", "NROCHAMADOKOVRA")
        ? "case A.TIPOVKDAVISO when 'Q' then cast(A.NROCHAMADOKOVRA as varchar(100)) else cast(A.NUMEROATENDIMENTO as varchar(100)) end"
        : "A.NUMEROATENDIMENTO";
    QString sql = QString("select A.TIPOVKDAVISO, A.NUMEROVKDAVISO, A.DATAHORA, A.ASSUNTO, A.CODIGOUSUARIO, U.NOMEUSUARIO, "
                          "%1 NUMEROATENDIMENTO, D.DATAHORALEITURA, A.TEXTOAVISO from VKDAVISODESTIN D "
                          "join VKDAVISO A on A.TIPOVKDAVISO = D.TIPOVKDAVISO and A.NUMEROVKDAVISO = D.NUMEROVKDAVISO "
                          "left join USUARIO U on U.CODIGOUSUARIO = A.CODIGOUSUARIO where D.CODIGOUSUARIO = :USUARIO")
                      .arg(atendimento);
    if (const int64_t listar = Param("pListar").AsInteger(); listar != Todas)
        sql += QString(" and D.DATAHORALEITURA %1 %2").arg(listar == SomenteLidas ? "<>" : "=", NaoLido);
    sql += " order by A.DATAHORA desc, A.NUMEROVKDAVISO desc";
    const int64_t limite = Param("pFiltroLimite").AsInteger();
    return limite > 0 ? sql + QString(" {LIMIT(%1)}").arg(limite) : sql;
}

void TnVKDDPLerAviso::Executar() { Listar(); }

void TnVKDDPLerAviso::Listar()
{
    // The query runs before the old list is emptied, so a failing one leaves the list as it was.
    const auto avisos = ExecutarSQL(SelectAvisos(), {nDMConexao.CodigoUsuario});
    {
        const TnSemControles semControles(nClientDataSet);
        nClientDataSet.EmptyDataSet();
        for (TnClientDataSet &aviso = *avisos; !aviso.Eof(); aviso.Next()) {
            TnEdicao linha(nClientDataSet, TnEdicao::Nova);
            SincronizeDataSetValues(aviso, nClientDataSet);
            const QString texto = RTFToTXT(aviso["TEXTOAVISO"].AsString());
            nClientDataSet["TEXTOAVISO"] = texto;
            nClientDataSet["LIDO"] = aviso["DATAHORALEITURA"].AsDateTime() ? "1" : "0";
            // For types other than "I" and "Q" the writer's name is taken from the text, replacing
            // the one copied from the query.
            if (!InStrArray(aviso["TIPOVKDAVISO"].AsString(), {"I", "Q"}))
                nClientDataSet["NOMEUSUARIO"] = Assinante(texto);
            linha.Post();
        }
        nClientDataSet.First();
    }
    AtualizarBotao(true);
}

// ---- reading and answering

void TnVKDDPLerAviso::ContarLeitura(bool aVista) { aVista &&NoNaoLido() ? nTimerLida.start() : nTimerLida.stop(); }

void TnVKDDPLerAviso::nTimerLidaTimer()
{
    // The timer repeats by itself; stopping it here makes one rest mark one notice. F7 comes
    // through here too.
    nTimerLida.stop();
    if (!NoNaoLido())
        return;
    // Keeps a poll from running in the middle of the update.
    const QSignalBlocker pausa(nTimer);
    ExecutarSQLDireto("update VKDAVISODESTIN set DATAHORALEITURA = " + PegarCampoDataHoraSistema()
                          + " where TIPOVKDAVISO = :TIPO and NUMEROVKDAVISO = :NUMERO and CODIGOUSUARIO = :USUARIO",
                      {nClientDataSet["TIPOVKDAVISO"].AsVariant(), nClientDataSet["NUMEROVKDAVISO"].AsVariant(), nDMConexao.CodigoUsuario});
    // Only the current row changes, without a new query, so a list of unread notices keeps this
    // one until the next Listar.
    TnEdicao linha(nClientDataSet);
    nClientDataSet["LIDO"] = "1";
    linha.Post();
    AtualizarBotao(true);
}

void TnVKDDPLerAviso::NovoAviso(bool resposta)
{
    const TnClientDataSet &aviso = nClientDataSet;
    if (resposta && aviso.IsEmpty())
        return;
    static int escritos = 0; // each has a form of its own
    auto &cadastro = dynamic_cast<TnVKDDMAviso &>(ExigirDM("TnVKDDMAviso", QString("Aviso%1").arg(++escritos)));
    if (resposta) {
        const QString assunto = aviso["ASSUNTO"].AsString();
        // The prefix is added once: "Backup" becomes "Re: Backup", which a further answer leaves
        // alone.
        cadastro.Sugestao.Assunto = assunto.contains("Re: ") ? assunto : "Re: " + assunto;
        cadastro.Sugestao.Texto = QString("\r\n\r\nEm resposta ao aviso: %1 %2 de %3")
                                      .arg(aviso["TIPOVKDAVISO"].Text(), aviso["NUMEROVKDAVISO"].AsString(), aviso["DATAHORA"].Text());
    }
    // Holds for a new notice as well as for an answer: the writer of the current internal notice
    // is suggested as its reader.
    if (aviso["TIPOVKDAVISO"].AsString() == "I")
        cadastro.Sugestao.Destinatario = aviso["CODIGOUSUARIO"].AsVariant();
    try {
        cadastro.nClientDataSetOpen();
        TnFormulario &form = cadastro.CriarForm();
        form.FormInsercao = form.FecharAfterPost = true;
        cadastro.nClientDataSet.Append();
        ShowForm(cadastro);
        cadastro.EdFocusedField(resposta ? "TEXTOAVISO" : "ASSUNTO");
        // An answer is written above its last line; left alone, the control goes to the end a moment after it gets the keys.
        if (auto *caixa = qobject_cast<QPlainTextEdit *>(QApplication::focusWidget()); caixa && resposta)
            QTimer::singleShot(0, caixa, [caixa] { caixa->moveCursor(QTextCursor::Start); });
    } catch (...) {
        DestruirDM(&cadastro);
        throw;
    }
}

// ---- the notices button

void TnVKDDPLerAviso::AtualizarBotao(bool lido) const
{
    // Listar and the marking as read pass true, the poll passes false.
    if (FProc)
        FProc(lido);
}

void TnVKDDPLerAviso::nTimerTimer()
{
    LogDebug("Função nTimerTimer");
    const QSignalBlocker pausa(nTimer);
    try {
        if (!nDMConexao.InTransaction()) { // else a process is at work
            LogDebug("Função ChecarMensagem");
            AtualizarBotao(false);
        }
    } catch (const std::exception &erro) {
        // Outside internal use the error is dropped, and the next tick tries again.
        if (EhUsoInterno())
            throw Exception("TnVKDDPLerAviso.nTimerTimer\r\n\r\n" + MensagemDe(erro));
    }
    LogDebug("Função nTimerTimer Fim");
}

}
