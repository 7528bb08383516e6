#include "nZovDPTrocarChavePrimariaTabela_U.h"
#include "nAcessoEmpresas.h"
#include "nConsultar.h"
#include "nDialogos.h"
#include "nDicionario.h"
#include "nDireitoModulo.h"
#include "nEstruturaSQL.h"
#include "nGatilhos.h"
#include "nLogDB.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nZovManutencao.h"
#include <QScopeGuard>

namespace nZovDPTrocarChavePrimariaTabela_U {
namespace {

/// The columns of a table that the connected database's catalogue lists without this mark.
QStringList DoCatalogo(TnEstruturaSQL tipo, const QString &tabela, const char *exceto, const char *condicao = "")
{
    QStringList colunas;
    const auto linhas = ExecutarSQL(QString("select * from (%1) E where TAB_KEY = :TABELA %2 order by POSICAO")
                                        .arg(PegarEstruturaSQL(tipo, nDMConexao.PegarTipoCon()), condicao),
                                    {tabela.left(31)});
    for (; !linhas->Eof(); linhas->Next())
        if ((*linhas)[exceto].AsInteger() == 0)
            colunas << (*linhas)["FLD"].AsString().trimmed();
    colunas.removeDuplicates();
    return colunas;
}
QStringList ColunasDe(const QString &tabela) { return DoCatalogo(neColunas, tabela, "CALCULADA"); }

/// The highest code that the installation gives in a table; 0 when it sets none.
struct TnCfgTabelaReader {
    static int64_t Maximo(const QString &tabela)
    {
        const int64_t maximo = VarToIntDef(CriarINIProduto().Ler("CodigoMaximo", tabela));
        return maximo == INT32_MAX ? 0 : maximo;
    }
};

}

void TnZovDPTrocarChavePrimariaTabela::DataModuleCreate()
{
    ActionGravar = MsgExibir = true;
    nDBGrid.ReadOnly = false;
    nClientDataSet.nLogChanges = cdsDestino.nLogChanges = false;
    PegarDefinicao("pTabela").OnButtonClick = [this](TField &campo) { EscolherTabela(campo); };
    nClientDataSet.BeforeInsert = nClientDataSet.BeforeDelete = [this](auto &) {
        if (!emBloco)
            Abort();
    };
    nClientDataSet.BeforePost = [this](TnClientDataSet &linha) {
        if (!emBloco)
            linha[Situacao] = Completa() ? "Manual" : "";
    };
    nClientDataSet.AfterPost = [this](auto &) {
        if (!TemAlteracao())
            SetTemAlteracao(true);
        FiltrarDestino();
    };
    nClientDataSet.AfterScroll = [this](auto &) { FiltrarDestino(); };
}

void TnZovDPTrocarChavePrimariaTabela::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::DepoisConfigurar(form);
    CriarTab("Relacionar").Visible = !chave.isEmpty();
    const auto botao = [&](const char *caption, const char *tecla, std::function<void()> acao, const char *hint = nullptr) {
        form.CriarToolButton(caption, hint ? hint : caption, tecla, [this, acao] {
            if (chave.isEmpty())
                throw Exception("Execute o processo antes, para carregar os registros.");
            acao();
        });
    };
    botao("Filtrar", "Ctrl+F", [this] { Filtrar(*Form()->FindAction("actFiltrar")); });
    botao("Relacionar Automaticamente", "F6", [this] { RelacionarAutomaticamente(); });
    botao("Código novo", "Ctrl+N", [this] { CodigoNovo(); });
    botao("Copiar campo", "Ctrl+D", [this] { CopiarCampo(); });
    botao("Limpar espaços entre textos", "Ctrl+L", [this] { AlterarTextos("Limpar", LimparString); });
    botao("Verificar Conflitos", "", [this] {
        if (VerificarConflitos())
            nShowMessage("Tem conflitos de código, mais que um registro esta inda para outro código.");
    });
    botao("Salvar Configurções", "Ctrl+S", [this] { Salvar(); });
    botao("Abrir Configurções", "Ctrl+O", [this] { Abrir(); });
    botao(
        "Alterar Descrições", "F8", [this] { AlterarTextos("Alterar Descrições", LimparAcentuacao); },
        "Alterar as Descrições para relacionamento");
}

std::vector<TnItemPopup> TnZovDPTrocarChavePrimariaTabela::PopupMenu()
{
    return {{"Gravar", "F4", [this] { GravarPeloUsuario(); }}};
}

/// The keys never leave the cells of the destination, and Ctrl+S keeps the relation: F4 searches only in an empty cell.
bool TnZovDPTrocarChavePrimariaTabela::nDBGridKeyDown(const TnTeclaGrid &tecla)
{
    if (tecla.Nome != "F4" || tecla.CelulaVazia)
        return false;
    if (tecla.Confirmar())
        GravarPeloUsuario();
    return true;
}

bool TnZovDPTrocarChavePrimariaTabela::IgnoraConfirmacoes() const
{
    return !InStrArray(Param("pIgnoraConfirmacoes").AsString(), {"", "0"});
}

// ---- parameters

void TnZovDPTrocarChavePrimariaTabela::EscolherTabela(TField &campo)
{
    TnFrmConGridRapida consulta("Tabelas");
    CopyDataCDS(
        *ExecutarSQL(
            QString("select trim(TAB_KEY) TAB_KEY from (%1) E order by 1").arg(PegarEstruturaSQL(neTabelas, nDMConexao.PegarTipoCon()))),
        consulta.nClientDataSet);
    consulta.Campo("TAB_KEY").DisplayLabel = "Tabela";
    if (consulta.ShowModal())
        campo = consulta.Campo("TAB_KEY");
}

void TnZovDPTrocarChavePrimariaTabela::npqPowerParamParamChange(TnpqParamItem param)
{
    if (!Trata(&param.Campo, "pTabela"))
        return;
    TField &mostrar = Campo("pCamposMostrar");
    const QStringList colunas = ColunasDe(Trim(param.AsString()).toUpper());
    mostrar.Definicao.NomesValores.clear();
    for (const QString &coluna : colunas)
        mostrar.Definicao.NomesValores.emplace_back(coluna, coluna);
    if (std::ranges::any_of(SepararNomes(mostrar.AsString()),
                            [&](const QString &coluna) { return !colunas.contains(coluna, Qt::CaseInsensitive); }))
        mostrar.Clear(); // they were another table's
    Dados().AvisarConfiguracao(mostrar);
}

// ---- loading

void TnZovDPTrocarChavePrimariaTabela::Conectar()
{
    TnConfigBanco config = nDMConexao.Config();
    config.Banco = Trim(Param("pBase").AsString());
    config.Senha = Param("pSenha").AsString();
    if (const QString usuario = Trim(Param("pUsuario").AsString()); !usuario.isEmpty())
        config.Usuario = usuario;
    if (origem.Conectada() && origem.Config().Banco == config.Banco)
        return;
    origem.Conectar(config);
    transferir.SetConexao(origem);
}

void TnZovDPTrocarChavePrimariaTabela::Executar()
{
    TnAcessoEmpresas().ExigirTodas();
    // Nothing of an earlier table, or database, may be exchanged in this one.
    chave.clear();
    SetTemAlteracao(false);
    tabela = Trim(Param("pTabela").AsString()).toUpper();
    if (tabela.contains("USUARIO") && !PodeConcederDireitos())
        throw EnParam("pTabela", "Quem troca o código de um usuário ou grupo passa direitos a outro. Isso cabe a quem concede direitos.");
    Conectar();
    const QStringList daOrigem = transferir.PegarNomeCampo(tabela), daqui = ColunasDe(tabela), primaria = transferir.PegarFK(tabela);
    if (daqui.isEmpty() || primaria.isEmpty())
        throw EnParam(
            "pTabela",
            QString(daqui.isEmpty() ? "A tabela \"%1\" não existe na base de destino." : "A tabela \"%1\" não tem chave primária.")
                .arg(tabela));

    unicas = DoCatalogo(neIndices, tabela, "PRIMARIA", "and UNICO = 'UNIQUE'");
    CamposMostrados = SepararNomes(Param("pCamposMostrar").AsString().toUpper());
    if (CamposMostrados.isEmpty())
        std::ranges::copy_if(daqui, std::back_inserter(CamposMostrados), [&](const QString &coluna) { return daOrigem.contains(coluna); });
    for (const QString &coluna : primaria + CamposMostrados + unicas)
        if (!daOrigem.contains(coluna) || !daqui.contains(coluna))
            throw EnParam("pCamposMostrar", QString("O campo \"%1\" não existe na tabela %2.").arg(coluna, tabela));
    CamposRelacionamento.removeIf([this](const QString &coluna) { return !CamposMostrados.contains(coluna); });
    chave = primaria;
    Carregar();
}

void TnZovDPTrocarChavePrimariaTabela::Carregar()
{
    QStringList lidas = chave + CamposMostrados + unicas;
    lidas.removeDuplicates();
    QString destinos;
    for (const QString &coluna : chave)
        destinos += QString("cast(null as %1) %2_D, ").arg(transferir.PegarTipoCampo(tabela, coluna), coluna);
    const QString resto = QString("%1 from %2 order by %3").arg(lidas.join(','), tabela, chave.join(','));
    const auto daOrigem = ExecutarSQL(QString("select %1cast(null as VarChar(100)) %2, %3").arg(destinos, Situacao, resto), {}, origem),
               daqui = ExecutarSQL("select " + resto);

    if (AoCarregar)
        AoCarregar(false);
    {
        emBloco = true;
        const auto fim = qScopeGuard([this] { emBloco = false; });
        for (const auto &[de, para] : {std::pair{daOrigem.get(), &nClientDataSet}, {daqui.get(), &cdsDestino}}) {
            para->SetFiltered(false);
            para->LimparCampos();
            for (int i = 0; i < de->FieldCount(); ++i)
                para->AddField(de->Fields(i).FieldName, de->Fields(i).DataType, de->Fields(i).Size, de->Fields(i).DecimalCount);
            para->CreateDataSet();
            CopyDataCDS(*de, *para);
            para->SetIndexFieldNames(chave.join(';'));
            para->First();
        }
        ConfigurarColunas();
        SugerirMaximo();
    }
    FiltrarDestino();
    if (AoCarregar)
        AoCarregar(true);
    for (const auto &aba : Abas())
        aba->Visible = true;
    if (Form())
        Form()->FindAction("actFiltrar")->SetCaption("Filtrar");
    SetTemAlteracao(false);
    if (ModoWizard() && (nClientDataSet.IsEmpty() || daqui->IsEmpty()) && !GravarNaOrigem({}, true))
        Msg(ntMsgAviso, QString("A tabela %1 não tem registro em USRCONFIGURACAOTABELA e não foi marcada como conferida.").arg(tabela));
}

void TnZovDPTrocarChavePrimariaTabela::ConfigurarColunas()
{
    const bool escolhidas = !Param("pCamposMostrar").AsString().isEmpty();
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i) {
        TField &campo = nClientDataSet.Fields(i);
        campo.Definicao.ReadOnly = i >= chave.size();
        campo.DisplayLabel = i < chave.size() ? chave[i] + " DESTINO" : campo.FieldName + (escolhidas ? " ORIGEM" : "");
    }
    nClientDataSet[Situacao].DisplayLabel = "STATUS RELACIONAMENTO/TROCA";
    nClientDataSet[Situacao].Definicao.DisplayWidth = 20;
    nClientDataSet[chave.last() + "_D"].Definicao.OnButtonClick = [this](TField &) { EscolherDestino(); };
}

/// Of the destination's rows in the group of the origin's current one.
Variant TnZovDPTrocarChavePrimariaTabela::MaiorDoGrupo()
{
    if (chave.size() > 1)
        cdsDestino.SetRange(Valores(chave.first(chave.size() - 1)));
    cdsDestino.Last();
    const Variant maior = cdsDestino.IsEmpty() ? Variant() : cdsDestino[chave.last()].AsVariant();
    cdsDestino.CancelRange();
    cdsDestino.First();
    return maior;
}

void TnZovDPTrocarChavePrimariaTabela::SugerirMaximo()
{
    int64_t digitos = 0;
    if (const TnPropriedades *entrada = Dicionario().Entrada(chave.last()))
        for (const TnPropriedade &propriedade : *entrada)
            if (propriedade.Nome == "MaxLength")
                digitos = propriedade.Valor.AsInteger();
    const QString maior = MaiorDoGrupo().AsString();
    const int64_t configurado = TnCfgTabelaReader::Maximo(tabela);
    Maximo = configurado > 0 ? QString::number(configurado)
        : digitos > 0        ? QString(digitos, '9')
        : maior.isEmpty()    ? "sem informação"
                             : maior + (maior.count('9') == maior.size() ? "" : " parcial");
}

// ---- the origin's current row

VariantList TnZovDPTrocarChavePrimariaTabela::Valores(const QStringList &colunas, const char *sufixo) const
{
    VariantList valores;
    for (const QString &coluna : colunas)
        valores.push_back(nClientDataSet[coluna + sufixo].AsVariant());
    return valores;
}

QString TnZovDPTrocarChavePrimariaTabela::Texto(const QStringList &colunas, const char *sufixo) const
{
    QStringList textos;
    for (const Variant &valor : Valores(colunas, sufixo))
        textos << valor.AsString();
    return textos.join(';');
}

bool TnZovDPTrocarChavePrimariaTabela::Completa() const
{
    return std::ranges::none_of(Valores(chave, "_D"), [](const Variant &valor) { return valor.AsString().isEmpty(); });
}

void TnZovDPTrocarChavePrimariaTabela::Escrever(const VariantList &destino, const QString &situacao)
{
    nClientDataSet.Edit();
    for (size_t i = 0; i < destino.size(); ++i)
        nClientDataSet[chave[qsizetype(i)] + "_D"] = destino[i];
    nClientDataSet[Situacao] = situacao;
    nClientDataSet.Post();
}

void TnZovDPTrocarChavePrimariaTabela::Relacionar(const TnClientDataSet &destino)
{
    if (nClientDataSet.IsEmpty() || destino.IsEmpty())
        return;
    VariantList valores;
    for (const QString &coluna : chave)
        valores.push_back(destino[coluna].AsVariant());
    Escrever(valores, "Manual");
}

void TnZovDPTrocarChavePrimariaTabela::EscolherDestino()
{
    TnFrmConGridRapida consulta(tabela);
    CopyDataCDS(*CloneCDS(cdsDestino), consulta.nClientDataSet);
    if (consulta.ShowModal())
        Relacionar(consulta.nClientDataSet);
}

void TnZovDPTrocarChavePrimariaTabela::FiltrarDestino()
{
    if (emBloco || chave.isEmpty())
        return;
    QStringList colunas = FiltroDestino == PeloRelacionamento ? chave : FiltroDestino == PelosCampos ? CamposRelacionamento : QStringList();
    if (const TField *campo = FiltroDestino == PeloCampoSelecionado && CampoSelecionado ? CampoSelecionado() : nullptr;
        campo && cdsDestino.FindField(campo->FieldName))
        colunas = {campo->FieldName};
    if (colunas.isEmpty())
        return cdsDestino.CancelRange();
    if (cdsDestino.IndexFieldNames() != colunas.join(';'))
        cdsDestino.SetIndexFieldNames(colunas.join(';'));
    cdsDestino.SetRange(Valores(colunas, FiltroDestino == PeloRelacionamento ? "_D" : ""));
}

void TnZovDPTrocarChavePrimariaTabela::EmBloco(const QString &texto, const std::function<void()> &acao)
{
    nClientDataSet.CheckBrowseMode();
    const auto progresso = CriarProgresso();
    progresso->SetEhCircular(true);
    progresso->SetTextoTotal(texto);
    const QString ordem = nClientDataSet.IndexFieldNames();
    const bool filtrada = nClientDataSet.Filtered();
    const auto atual = nClientDataSet.GetBookmark();
    emBloco = true;
    for (TnClientDataSet *grade : {&nClientDataSet, &cdsDestino}) {
        grade->DisableControls();
        grade->SetFiltered(false);
        grade->CancelRange();
        grade->SetIndexFieldNames(chave.join(';'));
    }
    const auto voltar = qScopeGuard([&] {
        nClientDataSet.Cancel();
        nClientDataSet.SetIndexFieldNames(ordem);
        nClientDataSet.SetFiltered(filtrada);
        nClientDataSet.GotoBookmark(atual);
        emBloco = false;
        FiltrarDestino();
        nClientDataSet.EnableControls();
        cdsDestino.EnableControls();
    });
    acao();
}

// ---- the exchange

void TnZovDPTrocarChavePrimariaTabela::actGravarExecute()
{
    if (chave.isEmpty())
        return;
    if (ModoWizard())
        Salvar();
    if (VerificarConflitos()) {
        if (ModoWizard())
            throw Exception("Existem conflitos de código, os mesmos devem ser resolvidos antes de continuar.");
        if (nMessageDlg("Tem conflitos de código, mais que um registro esta inda para outro código. Continuar assim mesmo??",
                        mtConfirmation, {"Continuar", "Parar"}, 1)
            != 0)
            return;
    }
    if (!IgnoraConfirmacoes()
        && !nZovManutencao::ConfirmaDuasVezes(
            *this, "Você trocará todos os código dos registros listados. Esta operação é irreversível. Confirma??",
            "Esta operação é irreversível. Confirme!!!", "alterar"))
        return;

    const bool inverter = Param("pInverter").AsBoolean() && nClientDataSet[chave.last()].DataType <= ftFloat;
    EmBloco("Trocar Valores", [&] {
        const TnEstadoGatilho gatilhos(GatilhosDosSaldos, false, origem);
        transferir.TrocarPre(tabela);
        transferir.TrocarValoresInverter(inverter);
        QSet<QString> destinos;
        TnTrocasDeChave historias; // of those that aren't merged into another one
        nClientDataSet.ForEach([&] {
            if (!Completa())
                return;
            VariantList de = Valores(chave);
            if (inverter)
                de.back() = de.back().Kind() == Variant::Inteiro ? Variant(-de.back().AsInteger()) : Variant(-de.back().AsFloat());
            if (destinos.contains(Texto(chave, "_D")))
                transferir.Deletar(tabela, de);
            else
                historias.emplace_back(Valores(chave), Valores(chave, "_D"));
            destinos << Texto(chave, "_D");
            transferir.TrocarValores(de, Valores(chave, "_D"));
        });
        transferir.TrocarValoresInverter(false);
        transferir.SalvarListas(tabela);
        TnTransacao transacao(origem);
        transferir.TrocarPos();
        SeguirChavesNoLog(chave.join(u';'), historias, origem);
        transacao.Commit();
    });
    nZovManutencao::ContarDescartadas(*this, transferir.Descartadas());
    Carregar();
}

N_CLASSE(TnZovDPTrocarChavePrimariaTabela);

}
