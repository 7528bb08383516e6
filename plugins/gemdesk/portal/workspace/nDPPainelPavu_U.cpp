/*
 * Shows what became of the guides found in a period and carries out the user's choice for one of
 * them. The panel keeps a filter and a date, reads one row per occurrence and completes each with
 * texts from the global processor. For an action it fills a new executor with the keys and status
 * of the current row. The executor checks the status again in the database, acts, and has the
 * panel read its rows anew, except when it just shows information. In the cloud there is no choice
 * of period and all permitted rows are listed.
 */
#include "nAcessoEmpresas.h"
#include "nAgendaContador.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nFrmDlgScrollBox.h"
#include "nPavuProcessamento.h"
#include "nPavuPublicacao.h"
#include "nPrograma.h"
#include "nSemControles.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include "nUtilPelvo.h"
#include <QFileInfo>

using namespace nPavuPublicacao;

namespace nDPPainelPavu_U {
namespace {

// These values travel as plain numbers in pAcao, so the numbers themselves must stay as they are
// for whoever fills that parameter.
enum TnAcaoPavu { ACAODELETAR = 0, ACAOREENVIAR = 1, ACAOINFORMACAO = 2, ACAOABRIRARQUIVO = 3 };
// The numbers are stored in STATUSPAVU, and Ler repeats 0 to 4 in its SQL. Oculto is missing there
// on purpose of the list: an occurrence with 5 isn't shown. A new status must be added to that
// list to be seen.
enum TnStatusPavu { Aguardando = 0, NaoEnviado = 1, ComAlerta = 2, Processado = 3, Descartado = 4, Oculto = 5 };

/// Anybody may have dropped the file into the watched folder: only what is plainly a document goes to the desktop.
bool EhDocumento(const QString &arquivo, const QByteArray &conteudo)
{
    // The suffix is what follows the last dot, so guia.pdf.sh counts as sh and is turned down.
    static const QStringList Documentos{"pdf", "txt",  "xml", "csv",  "rtf", "png",  "jpg", "jpeg", "bmp", "gif",
                                        "tif", "tiff", "doc", "docx", "xls", "xlsx", "odt", "ods",  "zip"};
    // The name alone proves little, so the first bytes are compared too: a guia.pdf that begins
    // with #! is turned down. The octal escape ends after three digits, whereas a hexadecimal one
    // would swallow the E of ELF.
    static const QByteArrayList Programas{"#!", "MZ", "\177ELF", "[Desktop Entry]"};
    return InStrArray(QFileInfo(arquivo).suffix(), Documentos)
        && std::ranges::none_of(Programas, [&](const QByteArray &inicio) { return conteudo.startsWith(inicio); });
}

}

/// Does what the panel offers for one occurrence.
class TnDPPavuExecutorCloud : public TnDMPowerParam {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        form.Tamanho = {700, 300};
        // Acionar calls Executar itself before the form is shown, so the form needs no button for
        // it.
        form.FindAction("ActionExecutar")->SetVisible(false);
    }

    void Executar() override
    {
        // Compares the text, so a 0 counts as filled, as it must for ACAODELETAR and Aguardando.
        // pInformacao may be empty and is judged by the action that uses it.
        for (const char *alias : {"pAcao", "pCodigoPavuPublicacao", "pCodigoPavuPublicacaoOcorrencia", "pStatusPavu"})
            if (Param(alias).AsString().isEmpty())
                throw Exception(QString("Parametro %1 é obrigatorio, e está sem valor.").arg(alias));
        switch (Campo("pAcao").AsInteger()) {
        case ACAODELETAR: Excluir(); break;
        case ACAOREENVIAR:
            if (Permitido("reenviar"))
                TnAcaoReenvioPavu(nDMConexao).Reenviar(Publicacao(), Ocorrencia(), nDMConexao.CodigoUsuario);
            break;
        // Leaves with return and not break, because nothing has changed and the panel needn't be
        // read again. The text is locked here, and Acionar shows the form afterwards.
        case ACAOINFORMACAO: EdReadOnlyField("pInformacao"); return;
        // Goes by the status the panel read. With ComAlerta or Processado the guide is opened by
        // its id, otherwise from the copy stored in the database.
        case ACAOABRIRARQUIVO: Status() == ComAlerta || Status() == Processado ? AbrirNoVyk() : AbrirGuardado(); break;
        }
        // Also reached when Permitido has refused, so the panel then catches up with the status
        // that caused the refusal.
        AtualizarDM("TnDPPainelPavu");
    }

private:
    int64_t Publicacao() const { return Campo("pCodigoPavuPublicacao").AsInteger(); }
    int64_t Ocorrencia() const { return Campo("pCodigoPavuPublicacaoOcorrencia").AsInteger(); }
    int64_t Status() const { return Campo("pStatusPavu").AsInteger(); }

    bool Permitido(const QString &acao) const
    {
        // The service may have gone on since the panel was read.
        const Variant atual =
            PegarValorCampo("PAVUPUBLICACAOOCORRENCIA", "STATUSPAVU", "CODIGOPAVUPUBLICACAOOCORRENCIA = :OCORRENCIA", {Ocorrencia()});
        // An occurrence that has no row any more, or no status, falls back on the status passed by
        // the panel.
        const int64_t status = atual.IsNull() ? Status() : atual.AsInteger();
        // Of the named statuses, NaoEnviado and ComAlerta get through. For Processado the caller's
        // words complete the message, so acao must read well after "não é permitido".
        if (InIntArray(status, {Aguardando, Descartado, Oculto}))
            nMessageDlg("Ação não permitida para o status atual.");
        else if (status == Processado)
            nMessageDlg(QString("Guia processada pelo Pavu, não é permitido %1.").arg(acao));
        else
            return true;
        return false;
    }

    void Excluir() const
    {
        if (!Permitido("excluir"))
            return;
        TnPavuPublicacaoNegocio().DeletarOcorrencia({Publicacao(), Ocorrencia()});
        nShowMessage("Arquivo removido com sucesso.");
    }

    void AbrirNoVyk() const
    {
        // For this action Acionar fills pInformacao with VYKID and not with a solution text.
        const QString id = Param("pInformacao").AsString().trimmed();
        id.isEmpty() ? nShowMessage("Registro sem ID no vyk para ser aberto.")
                     : AbrirPagina(nUtilPelvo::PegarURLPelvo(id, nDMConexao.ChaveAcessoPortal));
    }

    void AbrirGuardado() const
    {
        if (!Permitido("visualizar o arquivo. Para visualizar o arquivo utilize a ação \"Visualizar Vyk\""))
            return;
        const auto [nome, conteudo] = TnPavuPublicacaoNegocio().GetPublicacaoArquivo(Publicacao());
        if (conteudo.isEmpty())
            return nShowMessage("Arquivo não localizado.");
        const QString arquivo = TnPavuUtil::SalvarArquivoLocal(conteudo, nome);
        // A file that fails the check isn't opened itself. Its folder is, so the user can still
        // see it and decide.
        AbrirArquivo(EhDocumento(arquivo, conteudo) ? arquivo : QFileInfo(arquivo).path());
    }
};

/// What the workspace did with the guides of a day, week or month.
class TnDPPainelPavu : public TnDMPowerParamGrid {
public:
    void DataModuleCreate() override
    {
        nClientDataSet.Caption = "Consulta Pavu";
        // Sorting by status first puts waiting guides (0) ahead of failed ones (1). The two keys
        // at the end give rows of equal status a fixed order.
        nClientDataSet.SetIndexFieldNames("STATUS;STATUSVYK;CODIGOPAVUPUBLICACAO;CODIGOPAVUPUBLICACAOOCORRENCIA");
        nDBGrid.OnDblClick = [this] { Acionar(ACAOINFORMACAO); };
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        form.FindAction("ActionExecutar")->SetVisible(false);
        // Without the palette there is no calendar button either, which Mostrar allows for.
        if (!EhCloud())
            CriarPaleta(form);
        const auto acao = [&](const char *nome, const char *caption, const char *tecla, TnAcaoPavu codigo) -> TnAcaoForm & {
            // The inner function copies codigo, because the button is pressed long after this
            // lambda has returned.
            TnAcaoForm &botao = form.CriarToolButton(caption, caption, tecla, [this, codigo] { Acionar(codigo); });
            botao.Name = nome;
            return botao;
        };
        acao("actInformacao", "Informacao", "F6", ACAOINFORMACAO).Separador = true;
        acao("actReenviar", "Reenviar", "Ctrl+F6", ACAOREENVIAR);
        acao("actAbrirArquivo", "Abrir Arquivo", "F8", ACAOABRIRARQUIVO);
        acao("actDeletar", "Excluir Arquivo", "Ctrl+Del", ACAODELETAR);
        // Must come after the palette, because Mostrar writes the period on the calendar button,
        // and it also does the first reading.
        Mostrar(filtro, Date());
    }

    void Executar() override
    {
        // On the desktop the rows are read when Refresh has asked for it, and exchange uses the
        // request up, so a further Executar costs no query. In the cloud each call reads.
        if (std::exchange(recarregar, false) || EhCloud())
            Carregar();
    }

    void Refresh() override
    {
        recarregar = true;
        Executar();
    }

private:
    // Text that isn't a date counts as today, so the period can be worked out in any case.
    TDateTime Data() const { return StrToDateDef(Param("pDataFiltro").AsString(), Date()); }

    void CriarPaleta(TnFormulario &form)
    {
        const auto botao = [&](const char *caption, const char *hint, const char *tecla, std::function<void()> acao) -> TnAcaoForm & {
            return form.CriarToolButton(caption, hint, tecla, std::move(acao));
        };
        const auto andar = [this](int passo) {
            // The step is copied while the filter and date are looked up at the click, so the
            // button moves from the period shown then: a week at a time in the week view, a month
            // in the month view.
            return [this, passo] { Mostrar(filtro, GetFiltrarAgendaProximoAnteiror(filtro, Data(), passo)); };
        };
        botao("Mês", "Mostrar o mês", "Ctrl+M", [this] { Mostrar(nfaMes, Data()); });
        botao("Semana", "Mostrar a semana", "Ctrl+E", [this] { Mostrar(nfaSemana, Data()); });
        botao("Dia", "Mostrar o dia", "Ctrl+D", [this] { Mostrar(nfaDia, Data()); });
        botao("Anterior", "Período anterior", "Alt+Left", andar(-1)).Separador = true;
        botao("Calendario", "Escolher uma data", "F4", [this] { EscolherData(); });
        botao("Próximo", "Próximo período", "Alt+Right", andar(+1));
        botao("Hoje", "Voltar para hoje", "Ctrl+H", [this] { Mostrar(filtro, Date()); });
        botao("Atualizar", "Ler os dados de novo", "F5", [this] { Refresh(); });
    }

    void EscolherData()
    {
        TnFrmDlgScrollBox calendario("Calendario");
        calendario.AddParam("pData", {{"Tipo", "TnDateField"}, {"DisplayLabel", "Data"}}) = Data();
        if (calendario.ShowModal())
            Mostrar(filtro, calendario.Param("pData").AsDate());
    }

    // The buttons and the calendar change the period through here. The filter and date have to be
    // stored first, since both the caption and the reading that follows work them out from these
    // two.
    void Mostrar(TnFiltroAgenda novo, TDateTime data)
    {
        filtro = novo;
        Param("pDataFiltro") = Variant(data).AsString();
        if (TnAcaoForm *calendario = Form()->FindAction("actCalendario"))
            calendario->SetCaption(GetDataSelecionadaExtensoCalendario(filtro, GetCarregarDataFiltrar(filtro, Data())));
        Refresh();
    }

    std::unique_ptr<TnClientDataSet> Ler() const
    {
        // One row per occurrence, so a guide with two occurrences appears twice. The left joins
        // keep guides whose company, user or obligation is unknown. An obligation with several
        // links in L would repeat its rows. STATUSVYK becomes 0 for Filed, 2 when there is an id
        // and 1 otherwise.
        QString sql =
            "select P.CODIGOPAVUPUBLICACAO, O.CODIGOPAVUPUBLICACAOOCORRENCIA, O.STATUSPAVU STATUS, P.NOMEARQUIVO, "
            "nullif(P.CODIGOEMPRESA, 0) CODIGOEMPRESA, nullif(P.CODIGOESTAB, 0) CODIGOESTAB, E.NOMEEMPRESA, A.DATAVENCIMENTO, "
            "A.DATACOMPETENCIA COMPETENCIA, A.VALOR, A.ACTION NOMEINTERNO, A.CODIGOUSUARIO, U.NOMEUSUARIO, A.INSCRFEDERAL, "
            "O.CODIGOFEEDBACKPAVU, O.CODIGOPESQUISA, S.NOME NOMEPESQUISA, L.CATEGORIAPELVO, O.DATAHORAEXEC, O.INSCRESTADUAL, O.SIGLAESTADO, "
            "O.VYKID, O.MENSAGEMERRO, case when O.STATUSVYK = 'Filed' then 0 when O.VYKID is not null then 2 else 1 end STATUSVYK "
            "from PAVUPUBLICACAO P left join PAVUPUBLICACAOATRIBUTO A on A.CODIGOPAVUPUBLICACAO = P.CODIGOPAVUPUBLICACAO "
            "join PAVUPUBLICACAOOCORRENCIA O on O.CODIGOPAVUPUBLICACAO = P.CODIGOPAVUPUBLICACAO "
            "left join PESQUISA S on S.CODIGOPESQUISA = O.CODIGOPESQUISA left join USUARIO U on U.CODIGOUSUARIO = A.CODIGOUSUARIO "
            "left join EMPRESA E on E.CODIGOEMPRESA = P.CODIGOEMPRESA "
            "left join KOFAATIVIDADEPESQUISAPAVU L on L.CODIGOPESQUISA = O.CODIGOPESQUISA where O.STATUSPAVU in (0, 1, 2, 3, 4)";
        // Just an explicit 0 hides dead files, so a missing or empty setting shows them. Guides
        // without a linked category drop out too, while "is distinct from" keeps links whose
        // ARQUIVOMORTO is null, which a plain <> would lose.
        if (PegarValorCampo("PAVUCONFIGURACAO", "EXIBIRARQUIVOMORTO").AsString() == "0")
            sql += " and L.CATEGORIAPELVO is not null and L.ARQUIVOMORTO is distinct from '1'";
        // Added before the cloud branch returns, so the limits on companies hold in both modes.
        sql += TemDados(" and ", TnAcessoEmpresas().Condicao("P.CODIGOEMPRESA", "P.CODIGOESTAB"));
        if (EhCloud())
            return ExecutarSQL(sql);
        const TnAgendaContador periodo = GetCarregarDataFiltrar(filtro, Data());
        // Both ends are included, so Fim has to reach the last moment of the final day for a guide
        // at 23:59:59 to be listed.
        return ExecutarSQL(sql + " and O.DATAHORAEXEC between :INICIO and :FIM", {periodo.Inicio, periodo.Fim});
    }

    void Carregar()
    {
        // Taken before the rows are emptied, to return to the same occurrence afterwards. If it
        // was deleted or lies outside the new period, the first row becomes current.
        const Variant atual = nClientDataSet["CODIGOPAVUPUBLICACAOOCORRENCIA"].AsVariant();
        // Needs a name, since an unnamed object would be destroyed at once and not last until the
        // rows are in place.
        const TnSemControles semControles(nClientDataSet);
        nClientDataSet.EmptyDataSet();
        for (const auto lidas = Ler(); !lidas->Eof(); lidas->Next())
            Incluir(*lidas);
        if (!nClientDataSet.Locate("CODIGOPAVUPUBLICACAOOCORRENCIA", atual))
            nClientDataSet.First();
    }

    void Incluir(const TnClientDataSet &lida)
    {
        TnClientDataSet &linha = nClientDataSet;
        TnEdicao edicao(linha, TnEdicao::Nova);
        // Copies the raw columns first. The lines below replace some of them with display text,
        // which a later copy would overwrite.
        SincronizeDataSetValues(lida, linha);
        // Cuts the day and its slash: 01/05/2024 becomes 05/2024.
        const QString competencia = lida["COMPETENCIA"].AsString().mid(3), arquivo = lida["NOMEARQUIVO"].AsString();
        linha["DATACOMPETENCIA"] = competencia;
        // Gives, for example, 1 - DARF 05/2024. Without an obligation the subject stays empty.
        if (!lida["CODIGOPESQUISA"].IsNull())
            linha["ASSUNTO"] = QString("%1 - %2 %3").arg(lida["CODIGOPESQUISA"].AsString(), lida["NOMEPESQUISA"].AsString(), competencia);
        linha["INSCRFEDERAL"] = FormatarInscrFederal(nifCNPJ, lida["INSCRFEDERAL"].AsString());
        // A waiting guide keeps its plain name. Processado points to the success folder and the
        // other statuses to the error folder, so guia.pdf becomes Erro/guia.pdf for status 1.
        if (const int64_t status = lida["STATUS"].AsInteger(); status != Aguardando)
            linha["NOMEARQUIVO"] =
                status == Processado ? TnRoboConf::GetCaminhoArquivoSucesso(arquivo) : TnRoboConf::GetCaminhoArquivoErro(arquivo);
        // Works on lida and not on linha, because the processor should get the file name without
        // the folder just added.
        const auto [alerta, solucao] = Feedback(lida);
        linha["DESCRICAOALERTA"] = alerta;
        linha["DESCRICAOSOLUCAO"] = solucao;
        edicao.Post();
    }

    /// The alert and its solution.
    static std::pair<QString, QString> Feedback(const TnClientDataSet &lida)
    {
        const QString erro = lida["MENSAGEMERRO"].AsString(), arquivo = lida["NOMEARQUIVO"].AsString();
        // A null code becomes -1, and the stored error then serves as both alert and solution.
        const int64_t codigo = VarToIntDef(lida["CODIGOFEEDBACKPAVU"].AsVariant(), -1);
        if (codigo < 0)
            return {erro, erro};
        TnAtributos atributos{{"Publicado", lida["VYKID"].AsString().isEmpty() ? "0" : "1"}};
        // Each name is at once the attribute's key and a column to read, so it must also be among
        // the columns selected in Ler.
        for (const char *nome :
             {"CodigoEmpresa", "CodigoEstab", "InscrFederal", "InscrEstadual", "SiglaEstado", "CodigoFeedbackPavu", "CodigoPesquisa",
              "NomePesquisa", "NomeInterno", "DataVencimento", "CodigoUsuario", "NomeUsuario", "CategoriaPelvo"})
            atributos[nome] = lida[nome].AsString();
        IProcessadorPavu &pavu = ProcessadorPavu();
        // Both calls work on the same atributos that GetFeedback receives next, so they have to
        // come before it. Code 22 looks for the obligation, and the second group needs one to be
        // known already.
        if (codigo == 22)
            pavu.IdentificarPesquisa(atributos, arquivo);
        else if (InIntArray(codigo, {24, 35, 37, 46, 47}) && !lida["CODIGOPESQUISA"].IsNull())
            pavu.CarregarPublicacao(atributos, arquivo);
        const auto textos = pavu.GetFeedback(codigo, atributos, arquivo);
        // When the processor has no text for the code, both columns stay empty and the stored
        // error isn't shown either.
        if (!textos)
            return {};
        QString alerta = (*textos)["DescrAlerta"].toString();
        // The error goes on a line of its own below the processor's text.
        Add(alerta, erro, "\r\n");
        return {alerta, (*textos)["Solucao"].toString()};
    }

    void Acionar(TnAcaoPavu acao)
    {
        if (nClientDataSet.IsEmpty())
            return;
        // A new executor for each action keeps values from an earlier one from slipping in.
        const auto executor = ExigirDMNovo<TnDMPowerParam>("TnDPPavuExecutorCloud");
        executor->Param("pAcao") = acao;
        for (const auto &[alias, coluna] : {std::pair{"pCodigoPavuPublicacao", "CODIGOPAVUPUBLICACAO"},
                                            {"pCodigoPavuPublicacaoOcorrencia", "CODIGOPAVUPUBLICACAOOCORRENCIA"},
                                            {"pStatusPavu", "STATUS"},
                                            {"pInformacao", acao == ACAOABRIRARQUIVO ? "VYKID" : "DESCRICAOSOLUCAO"}})
            executor->Param(alias) = nClientDataSet[coluna].AsString();
        // Runs before the form is shown, because this is where the information field gets locked.
        executor->Executar();
        if (acao == ACAOINFORMACAO)
            ShowModal(*executor);
    }

    TnFiltroAgenda filtro = nfaDia;
    // Starts false so that a call of Executar before the first Refresh reads nothing on the
    // desktop.
    bool recarregar = false;
};

// Both classes are asked for by name as text, the executor in Acionar and the panel in
// AtualizarDM, so the names here and there must agree.
N_CLASSE(TnDPPavuExecutorCloud);
N_CLASSE(TnDPPainelPavu);

}
