#include "nVKDDPSuporteOnLine_U.h"
#include "nCripto.h"
#include "nDMPersonalizacao.h"
#include "nDialogos.h"
#include "nLinhasGravadas.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nVKDCanalChat.h"
#include "nVKDEstacao.h"
#include "nVKDIntegracoes.h"
#include "nVKDListaAtendimentos.h"
#include "nVKDQuestionario.h"
#include "nVKDSFuncoes_U.h"
#include <QCoreApplication>
#include <QFileInfo>
#include <QScopeGuard>
#include <QScopedValueRollback>

using namespace nVKDEstacao;
using namespace nVKDIntegracoes;
using namespace nVKDListaAtendimentos;
using namespace nVKDMensagens;
using namespace nVKDSFuncoes_U;
using namespace std::chrono_literals;

namespace nVKDDPSuporteOnLine_U {

/// Work of the main thread on the attendance. Meanwhile the poll's rows wait and the connection stays.
class TnVKDDPSuporteOnLine::TnTarefa {
public:
    explicit TnTarefa(TnVKDDPSuporteOnLine &chat, const QString &passo = {}) : chat(chat)
    {
        if (!passo.isEmpty()) {
            chat.Progresso().Recomecar();
            chat.Mostrar(passo);
        }
        ++chat.tarefas;
        chat.nTimerCon.stop();
    }
    ~TnTarefa()
    {
        if (--chat.tarefas > 0)
            return;
        chat.Progresso().SetProgressoVisivel(0);
        chat.Publicar();
        chat.nTimerCon.start();
    }

private:
    TnVKDDPSuporteOnLine &chat;
};

// ---- its life

void TnVKDDPSuporteOnLine::GerarPrincAction(const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler,
                                            const TnPerModulos &modulos)
{
    constexpr int ProdutoSemChat = 3;
    const auto escolherCanal = [entrada = nVKDCanalChat::TFakeObjetc{handler}](TnAction &acao) { entrada.OnExecute(acao); };
    if (PegarProduto() != ProdutoSemChat)
        GerarPrincActionDeclarado(classe, acoes, escolherCanal, modulos);
}

void TnVKDDPSuporteOnLine::DataModuleCreate()
{
    SetIgnorarLookup(true); // ValidarServico has its own words, and an open attendance needs no service
    FInterval = PegarVKDINTERVALOCHAT();
    nTimerCon.setInterval(60s);
    nTimerCon.setSingleShot(true);
    nTimerCon.callOnTimeout(nSQLConnectionNewClose);
    nTimerMonitor.setInterval(6 * FInterval);
    nTimerMonitor.callOnTimeout([this] { nTimerMonitorTimer(); });

    FThread = std::make_shared<TnVKDThSuporteOnLine>();
    FThread->Interval = FInterval;
    FThread->AoReceber = [this](auto de, const auto &itens) { Receber(de, itens); };
    FThread->OnTerminate = [this](const QString &erro) { PararPorFalha("TnVKDThSuporteOnLine\r\n" + FThread->erro + "\r\n" + erro); };
    FThread->Start();
}

void TnVKDDPSuporteOnLine::DataModuleDestroy()
{
    if (FThread)
        FThread->Parar();
    nSQLConnectionNewClose();
}

static QString EmailDoUsuario()
{
    return DeCripto(PegarValorCampo("USUARIO", "EMAILUSUARIO", "CODIGOUSUARIO = :USUARIO", {nDMConexao.CodigoUsuario}).AsString());
}

void TnVKDDPSuporteOnLine::DepoisConfigurar(TnFormulario &form)
{
    ExigirCentral();
    const TnTarefa tarefa(*this, "Configurando janela");
    Mostrar("Configurando janela (pegar email usuário)");
    Param("pEmailUsuario") = EmailDoUsuario();
    form.Anotar("pEmailUsuario", "Informe seu email para receber o histórico do atendimento.", 255);
    Mostrar("Configurando janela (sincronizar serviço modulo)");
    SincroSERVICOMODULO();
    EdRequiredField("pCODIGOSERVICOMODULO", true);

    Mostrar("Configurando janela (criando interface)");
    form.CriarToolButton("Consultar atendimentos", "Consultar atendimentos", "F11", [this] { ConsultarAtendimentos(); }, "buscar");
    const auto reconectar = [this] {
        nSQLConnectionNewReconectar();
        nTimerCon.start();
    };
    form.CriarToolButton("Reconectar", "Tentar reconectar a Mirvane Sistemas.", {}, reconectar, "atualizar");
    form.CriarToolButton("Enviar Arquivo/imagem", "Enviar Arquivo/imagem", "Ctrl+U", [this] { EnviarArquivo(); }, "arquivo");
    if (EhUsoInterno())
        form.CriarToolButton("Desconectar", "Desconectar a Mirvane Sistemas.", {}, nSQLConnectionNewClose, "cancelar");
    CarregarMenuVNC();
}

// ---- the poll

TnVKDThSuporteOnLine::TnPosicao TnVKDDPSuporteOnLine::Posicao() const
{
    return {Aberto() && FPodeDoPegarMensagem ? FNUMEROATENDIMENTO : 0, FSEQITEMATENDIMENTONew};
}

void TnVKDDPSuporteOnLine::Publicar()
{
    if (FThread)
        FThread->Seguir(Posicao());
    if (AoMudarSituacao)
        AoMudarSituacao();
}

void TnVKDDPSuporteOnLine::SetEtapa(const QString &etapa)
{
    Etapa = etapa;
    Publicar();
}

void TnVKDDPSuporteOnLine::SetAtivo(bool sim)
{
    if (FThread)
        FThread->Interval = sim || !Aberto() ? FInterval : 3 * FInterval;
}

void TnVKDDPSuporteOnLine::Receber(TnVKDThSuporteOnLine::TnPosicao de, const std::vector<TnItemAtendimento> &itens)
{
    if (tarefas > 0 || de != Posicao())
        return;
    const bool falou = Juntar(itens, NoHistorico());
    FEmAtendimento = FEmAtendimento || FSEQITEMATENDIMENTONew > 0;
    Publicar();
    if (falou && !QCoreApplication::closingDown())
        Interlocutor().ChamarAtencao();
    if (!FPegarInfos || !Aberto())
        return;
    const TnTarefa tarefa(*this, "Enviando mensagem");
    EnviarMensagem(MensagemDigitada(InfoSistema(false))); // without what the person is still writing
    FPegarInfos = false;
}

void TnVKDDPSuporteOnLine::nTimerMonitorTimer()
{
    if (tarefas > 0)
        return;
    if (!FThread)
        return PararPorFalha("FThread = nil");
    if (const int64_t passos = FThread->CountAtualizacao; std::exchange(CountAtualizacao, passos) != passos)
        return;
    try {
        PararPorFalha("CountAtualizacao esta congelado");
    } catch (const std::exception &) {
        PararPorFalha("CountAtualizacao esta congelado, catastrofico!!");
    }
}

void TnVKDDPSuporteOnLine::PararPorFalha(const QString &motivo)
{
    nTimerMonitor.stop();
    nTimerCon.stop();
    FFECHADO = true;
    nMessageDlg("Parte indispensável do processo foi terminado inexperadamente favor reiniciar o " + Caption() + ".\r\n\r\n" + motivo,
                mtError);
    if (const auto linha = std::exchange(FThread, nullptr))
        linha->Parar();
    if (Form())
        Form()->Fechar();
}

// ---- the history

void TnVKDDPSuporteOnLine::AdicionarHistorico(const QString &linha, int estilo)
{
    Param("pHistorico") = TemDados({}, Param("pHistorico").AsString(), "\r\n") + linha;
    if (AoAdicionar)
        AoAdicionar(linha, estilo);
}

TnSaida TnVKDDPSuporteOnLine::NoHistorico()
{
    return [this](const QString &linha, int estilo) { AdicionarHistorico(linha, estilo); };
}

void TnVKDDPSuporteOnLine::LimparHistorico()
{
    EdClearField("pHistorico");
    if (AoLimpar)
        AoLimpar();
}

void TnVKDDPSuporteOnLine::CarregarHistorico(TnDMConexao &central, bool soNovos)
{
    if (!soNovos) // else the row that named the attendant isn't read again
        FNomeDistribuidor = "Distribuidor";
    LerAteOFim(central, soNovos, NoHistorico());
    if (FFECHADO)
        AdicionarHistorico("Atendimento concluído, somente para consulta.");
}

// ---- sending

void TnVKDDPSuporteOnLine::Executar()
{
    const TnTarefa tarefa(*this, "Enviando mensagem");
    const QScopedValueRollback semContar(LinhasGravadas()); // a conversation isn't the audit log's
    const QString digitado = Trim(Param("pMensagem").AsString());
    const auto ecoar = [&](const QString &texto) {
        if (FNUMEROATENDIMENTO && !digitado.isEmpty())
            AdicionarHistorico(LinhaDoHistorico(FNomeCliente, Now(), texto), Cliente);
    };
    try {
        EnviarDigitado();
    } catch (const std::exception &) {
        ecoar("MENSAGEM NÃO ENVIADA TENTE NOVAMENTE");
        throw;
    }
    ecoar(digitado);
    EdClearField("pMensagem");
    EdFocusedField("pMensagem");
    nTimerMonitor.start();
}

void TnVKDDPSuporteOnLine::EnviarDigitado()
{
    const QString texto = Trim(Param("pMensagem").AsString());
    if (!Aberto())
        NovoAtendimento();
    if (texto.isEmpty() || texto == Marca)
        return;
    EnviarMensagem(MensagemDigitada(texto));
    Mostrar("Enviando mensagem (ok)");
}

void TnVKDDPSuporteOnLine::EnviarMensagem(const QString &texto)
{
    const TnTarefa tarefa(*this);
    TnDMConexao &central = nSQLConnectionNew();
    try {
        Gravar(central, texto);
    } catch (const EConvertError &) {
        throw; // it is the text that can't be stored
    } catch (const Exception &) {
        // All rows went with the transaction, unless only the answer to its commit was lost.
        nSQLConnectionNewReconectar();
        const auto novos = PegarItens(central, FNUMEROATENDIMENTO, Cliente, FSEQITEMATENDIMENTO);
        QString gravado;
        for (const TnItemAtendimento &item : novos)
            gravado += item.Texto;
        if (!novos.empty() && gravado == texto)
            FSEQITEMATENDIMENTO = novos.back().Seq;
        else
            Gravar(central, texto);
    }
}

/// Gives way to another window of the same user that has taken the row numbers.
void TnVKDDPSuporteOnLine::Gravar(TnDMConexao &central, const QString &texto)
{
    for (int tentativas = 5;;) {
        try {
            return GravarLinhas(central, texto);
        } catch (const EDatabaseError &erro) {
            if (ErroBanco(erro) != neKeyViolation || --tentativas == 0)
                throw;
        }
        Mostrar("Enviando mensagem (carregando mensagens enviadas em outras janela)");
        const auto repor = qScopeGuard([this, nome = FNomeCliente] { FNomeCliente = nome; });
        FNomeCliente += " OUTRA";
        CarregarHistorico(central, true);
    }
}

void TnVKDDPSuporteOnLine::GravarLinhas(TnDMConexao &central, const QString &texto)
{
    Mostrar("Enviando mensagem (preparando)");
    TnTransacao transacao = StartTransaction(central);
    int64_t seq = FSEQITEMATENDIMENTO;
    for (qsizetype inicio = 0; inicio < texto.size(); inicio += LarguraLinha) {
        const QString linha = texto.mid(inicio, LarguraLinha);
        Mostrar("Enviando mensagem (" + linha + ")");
        if (InsertRegistro("ATENDIMENTOITEM", "NUMEROATENDIMENTO, SEQITEMATENDIMENTO, TEXTOMENSAGEM", {FNUMEROATENDIMENTO, ++seq, linha},
                           central)
            != 1)
            throw Exception("Registro não foi gravado.");
    }
    transacao.Commit();
    FSEQITEMATENDIMENTO = seq;
}

// ---- opening an attendance

void TnVKDDPSuporteOnLine::ValidarServico()
{
    if (!PegarTemRegistro("SERVICOMODULO", "CODIGOSERVICOMODULO = :SERVICO", {Param("pCODIGOSERVICOMODULO").AsInteger()}))
        throw EnParam("pCODIGOSERVICOMODULO", "Serviço selecionado é inválido!");
    TnDMConexao &central = nSQLConnectionNew();
    const int64_t propria = nDMPersonalizacao.GetPersoCodigoRevenda();
    const int64_t outra = PegarValorCampo("PERREVENDA", "CODIGOREVENDAREDIREC", "CODIGOREVENDA = :REVENDA", {propria}, central).AsInteger();
    const Variant fechada = PegarValorCampo("SEMATENDIMENTO", "CODIGOREVENDA, MOTIVO",
                                            "CODIGOREVENDA = :REVENDA and CURRENT_TIMESTAMP between DATAHORAINICIO and DATAHORAFINAL",
                                            {outra ? outra : propria}, central);
    if (!fechada.IsNull())
        throw Exception(fechada[1].AsString());
}

/// An empty box only says that the person doesn't want the history: others write to the address too.
void TnVKDDPSuporteOnLine::GravarEmail()
{
    const bool cifrado = PegarModuloAtual() == npmnVKD || PegarModuloAtual() == npmnCat; // as their user registry keeps it
    if (const QString email = Trim(Param("pEmailUsuario").AsString()); !email.isEmpty() && email != EmailDoUsuario())
        UpDateValorCampo("USUARIO", "EMAILUSUARIO", cifrado ? Cripto(email) : email, "CODIGOUSUARIO = :USUARIO",
                         {nDMConexao.CodigoUsuario});
}

void TnVKDDPSuporteOnLine::NovoAtendimento()
{
    ValidarServico();
    Mostrar("Criar novo atendimento");
    LimparHistorico();
    GravarEmail();
    FSEQITEMATENDIMENTO = FSEQITEMATENDIMENTONew = 0;
    FPegarInfos = FEmAtendimento = false;
    Mostrar("Criar novo atendimento (pegar código usuário na Mirvane Sistemas)");
    if (!FCodigoUsuario)
        FCodigoUsuario = PegarCodigoUsuarioCliente();
    AdicionarHistorico(QString("Seu código de usuário: %1").arg(FCodigoUsuario));
    if (const int64_t doAviso = Param("Aviso_NUMEROATENDIMENTO").AsInteger()) {
        Mostrar("Criar novo atendimento (carregar)");
        AbrirAtendimento(doAviso);
        EdClearField("Aviso_NUMEROATENDIMENTO");
    }
    if (!Aberto()) // nobody would read a message in one that is concluded
        CriarAtendimentoNovo();
    Mostrar("Criar novo atendimento (continuação)");
    FPodeDoPegarMensagem = true;
    SetAtivo(true);
}

void TnVKDDPSuporteOnLine::AbrirAtendimento(int64_t numero)
{
    TnDMConexao &central = nSQLConnectionNew();
    FNUMEROATENDIMENTO = numero;
    FFECHADO = FPegarInfos = false;
    try {
        CarregarHistorico(central, false);
        // One that the customer has concluded has no row that says so.
        if (!FFECHADO
            && PegarTemRegistro("ATENDIMENTO", "NUMEROATENDIMENTO = :NUMERO and STATUSATENDIMENTO = 'C'", {FNUMEROATENDIMENTO}, central)) {
            FFECHADO = true;
            AdicionarHistorico("Atendimento concluído, somente para consulta.");
        }
    } catch (const std::exception &) {
        FFECHADO = true;
        throw;
    }
    FPodeDoPegarMensagem = true;
}

void TnVKDDPSuporteOnLine::CriarAtendimentoNovo()
{
    constexpr int64_t SeNaoHouver = -1, Sempre = 0;
    const int64_t servico = Param("pCODIGOSERVICOMODULO").AsInteger();
    const auto pedir = [&](int64_t forcarNovo, const QString &como) {
        Mostrar("Criar novo atendimento (StoredProc" + como + ")");
        TnDMConexao &central = nSQLConnectionNew();
        TnTransacao transacao = StartTransaction(central);
        TnSQLPreparado procedimento = central.Preparar("execute procedure ATENDIMENTONOVO(:PCODIGOUSUARIOCLIENTE, :PCODIGOCLIENTE, "
                                                       ":PCODIGOSERVICOMODULO, :PTEXTOMENSAGEM, :PFORCARNOVO)");
        procedimento.Params(
            {FCodigoUsuario, nDMPersonalizacao.GetPersoCodigo(), servico ? servico : Variant(), InfoSistema(true), forcarNovo});
        procedimento.Executar();
        Mostrar("Criar novo atendimento (analizando informações StoredProc" + como + ")");
        std::map<QString, Variant> saidas;
        for (size_t i = 0; const TnColunaBanco &coluna : procedimento.Comando().Colunas())
            saidas[coluna.Nome] = procedimento.Valor(i++);
        transacao.Commit();
        return std::pair{saidas["RNUMEROATENDIMENTO"].AsInteger(), saidas["RSEQITEMATENDIMENTO"]};
    };
    Mostrar("Criar novo atendimento (pegar novo)");
    auto [numero, seq] = pedir(Param("Aviso_NUMEROVKDAVISO").AsInteger() > 0 ? Param("Aviso_CODIGOUSUARIO").AsInteger() : SeNaoHouver, {});
    if (!numero) {
        Progresso().SetProgressoVisivel(0);
        numero = ListarAtendimentos({.Servico = servico, .Usuario = FCodigoUsuario, .Tipos = "C", .Status = "A;E"});
        Progresso().Recomecar();
    }
    if (numero && seq.IsNull()) {
        Mostrar("Criar novo atendimento (carregando mensagens)");
        AbrirAtendimento(numero);
        if (FFECHADO)
            numero = 0;
    }
    if (!numero)
        std::tie(numero, seq) = pedir(Sempre, " forçar novo");
    if (!seq.IsNull()) {
        FNUMEROATENDIMENTO = numero;
        FSEQITEMATENDIMENTO = seq.AsInteger();
        FFECHADO = false;
        FNomeDistribuidor = "Distribuidor";
    }
    if (!Aberto())
        throw Exception("A central de suporte não abriu um novo atendimento.");
    AdicionarHistorico(QString("Número Atendimento: %1").arg(FNUMEROATENDIMENTO));
}

void TnVKDDPSuporteOnLine::ConsultarAtendimentos()
{
    const TnTarefa tarefa(*this);
    const std::optional<TnFiltroAtendimentos> filtro = PedirFiltro();
    if (const int64_t numero = filtro ? ListarAtendimentos(*filtro) : 0) {
        LimparHistorico();
        AdicionarHistorico(QString("Número Atendimento: %1").arg(numero));
        AbrirAtendimento(numero);
    }
}

// ---- the conclusion

bool TnVKDDPSuporteOnLine::DoCloseQuery()
{
    if (!Aberto())
        return true;
    if (tarefas > 0)
        return false;
    const TnTarefa tarefa(*this);
    SetEtapa("Concluindo");
    const auto semEtapa = qScopeGuard([this] { Etapa.clear(); });
    enum { Sim, Nao };
    const int resposta = nMessageDlg("Você deseja concluir o suporte online?\r\n\r\n\"Sim\" se você não tem mais dúvidas.\r\n"
                                     "\"Não\" você poderá voltar a conversar com o mesmo atendente.\r\n"
                                     "\"Continuar\" você continuará conversando agora.",
                                     mtConfirmation, {"Sim", "Não", "Continuar"});
    if (resposta == Nao) {
        Param("pMensagem") = "[Janela fechada]";
        try {
            TnVKDDPSuporteOnLine::Executar();
        } catch (const Exception &) {
            // Without a connection the window must close all the same.
        }
    } else if (resposta != Sim || !Concluir()) {
        return false;
    }
    nTimerMonitor.stop();
    FFECHADO = true;
    FPodeDoPegarMensagem = false;
    FSEQITEMATENDIMENTO = FSEQITEMATENDIMENTONew = 0;
    return true;
}

bool TnVKDDPSuporteOnLine::Concluir()
{
    SetEtapa("Concluindo (Questionário)");
    TnVKDQuestionario questionario;
    if (!questionario.ShowModal())
        return false;
    const TnTarefa tarefa(*this, "Concluindo (Enviando questionário)");
    TnDMConexao &central = nSQLConnectionNew();
    auto repor = qScopeGuard([this, seq = FSEQITEMATENDIMENTO] { FSEQITEMATENDIMENTO = seq; });
    // Only its first statement is tried again: later on a new connection would go on without the rating.
    for (bool repetindo = false;; repetindo = true) {
        TnTransacao transacao = StartTransaction(central);
        try {
            questionario.Gravar(central, FNUMEROATENDIMENTO);
        } catch (const EDatabaseError &) {
            if (repetindo)
                throw;
            nSQLConnectionNewReconectar();
            continue;
        }
        for (const QString &linha : questionario.Linhas())
            Gravar(central, linha);
        transacao.Commit();
        break;
    }
    repor.dismiss();
    LimparHistorico();
    return true;
}

// ---- files

void TnVKDDPSuporteOnLine::EnviarArquivo()
{
    const TnTarefa tarefa(*this);
    const QString arquivo = SelecionarArquivo("Arquivo a enviar", "Todos (*)");
    if (arquivo.isEmpty())
        return;
    const TnTarefa envio(*this, "Enviando arquivo/imagem");
    if (!Aberto())
        NovoAtendimento();
    const int64_t numero = EnviarArquivoRemoto(arquivo);
    arquivos << arquivo;
    AdicionarHistorico(QString("Arquivo enviado: file://%1 file://%2").arg(numero).arg(arquivo));
    EnviarMensagem(Controle + QString("E%1").arg(numero));
    EnviarMensagem(MensagemDigitada(QFileInfo(arquivo).fileName() + ' '));
}

void TnVKDDPSuporteOnLine::ReceberArquivo(const QString &link)
{
    const QString prefixo = "file://";
    if (!link.startsWith(prefixo))
        return AbrirPagina(link);
    QString arquivo = link.mid(prefixo.size());
    if (int64_t numero; TryStrToInt(arquivo, numero) && numero > 0) {
        const TnTarefa tarefa(*this, "TnVKDDPSuporteOnLine.ReceberArquivo");
        arquivos << (arquivo = ReceberArquivoRemoto(numero));
        AdicionarHistorico(QString("Arquivo recebido %1 em file://%2").arg(numero).arg(arquivo));
    }
    // Anybody can write a path into a message.
    if (!arquivos.contains(arquivo))
        throw Exception(QString("\"%1\" não foi enviado nem recebido nesta conversa e não será aberto.").arg(arquivo));
    AbrirArquivo(EhProgramaOuScript(arquivo) ? QFileInfo(arquivo).absolutePath() : arquivo);
}

// ---- remote support

void TnVKDDPSuporteOnLine::CarregarMenuVNC()
{
    MenuVNC.clear();
    FHint = PegarPrograma("VNC");
    if (FHint.isEmpty())
        return;
    const auto usuarios = ExecutarSQL("select NOMEUSUARIOCOMPL, ENDERECOVNC from USUARIO where CODIGOUSUARIO < 10000 and "
                                      "ENDERECOVNC is not null and CODIGOREVENDA = :REVENDA order by NOMEUSUARIO",
                                      {nDMPersonalizacao.GetPersoCodigoRevenda()}, nSQLConnectionNew());
    for (; !usuarios->Eof(); usuarios->Next()) {
        QString nome = usuarios->Fields(0).AsString();
        if (nome.contains(" - "))
            PegarProximoToken(nome, " - ");
        MenuVNC.push_back({Trim(PegarAnteriorToken(nome, "-->")), usuarios->Fields(1).AsString()});
    }
}

bool TnVKDDPSuporteOnLine::PodeUsarVNC() const
{
    if (!FNUMEROATENDIMENTO)
        nMessageDlg("Este serviço apenas poderá ser solicitado mediante abertura de um novo atendimento ou a seleção de um atendimento "
                    "existente.");
    else if (FFECHADO)
        nMessageDlg("O atendimento selecionado está concluído ou foi transferido.  Selecione um atendimento em aberto ou crie um novo "
                    "atendimento para que seja possível o acesso a este serviço.");
    return Aberto();
}

void TnVKDDPSuporteOnLine::ConectarVNC(const TnAtendenteVNC &atendente) const
{
    const QString endereco = Trim(DeCripto(atendente.Endereco));
    if (endereco.isEmpty() || endereco.startsWith('-')) // the viewer would take it for an option
        throw Exception(QString("O endereço de suporte remoto de %1 é inválido.").arg(atendente.Nome));
    WinExec32(FHint, {"-connect", endereco});
}

}
