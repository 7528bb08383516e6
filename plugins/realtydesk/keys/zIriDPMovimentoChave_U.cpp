/*
 * Records lendings, returns and write-offs of property keys, one grid row for each movement.
 * Executar takes the kind of movement from a parameter, sets up the columns for it and, for a
 * return, loads the keys that are out. Typed rows are checked as they are posted; returns are only
 * marked. actGravarExecute then stores the rows in one transaction, where GravarMovimento locks
 * each key and checks its state again before it numbers the movement. FTipoMovimento and
 * FTravarGrid steer nearly every step, so Executar has to run before rows are typed or marked.
 */
#include "zIriDPMovimentoChave_U.h"
#include "nDialogos.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "npqUtil.h"
#include "zIriSFuncoes_U.h"

using namespace realtymenuDPGrade_U;
using namespace zIriTipos;

namespace zIriDPMovimentoChave_U {
namespace {

// The order of the placeholders is the order in which Valores lists its values; a change to one
// needs the same change to the other.
const QString DoImovel = "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL", DaChave = DoImovel + " and CODIGOCHAVE = :CHAVE";

// Leaves out Seq, because these values find the key and not one of its movements.
VariantList Valores(const ChaveMovimento &chave) { return {chave.CodigoEscrit, chave.CodigoImovel, chave.CodigoChave}; }

/// A column of the latest movement of the key C that satisfies the condition.
QString DoUltimo(const QString &coluna, const QString &condicao = {})
{
    // The subquery refers to the outer table as C, so each query that uses it must give
    // IMOVELCHAVE that alias. SEQ decides between movements of the same date: with a lending (SEQ
    // 4) and a return (SEQ 5) on one day, the return is the latest.
    return "(select U." + coluna
        + " from IMOVELCHAVEMOVIMENTO U where U.CODIGOESCRIT = C.CODIGOESCRIT and U.CODIGOIMOVEL = C.CODIGOIMOVEL "
          "and U.CODIGOCHAVE = C.CODIGOCHAVE"
        + condicao + " order by U.DATAMOVIMENTO desc, U.SEQ desc {LIMIT(1)})";
}

/// The kind of that movement on a day; null before the first one.
QString TipoEm(TDateTime data) { return DoUltimo("TIPOMOVIMENTO", " and U.DATAMOVIMENTO <= " + ValorParaSQL(data, ftDate)); }

/// Its latest movement is a lending, on that day or before.
bool EstaFora(const ChaveMovimento &chave, TDateTime data)
{
    // Takes the latest movement of all, whatever its date, unlike TipoEm. A key lent on the 5th
    // and returned on the 12th is therefore not out for a movement dated the 10th, and one lent on
    // the 12th is not either.
    const Variant ultimo =
        PegarValorCampo("IMOVELCHAVE C", DoUltimo("TIPOMOVIMENTO") + ", " + DoUltimo("DATAMOVIMENTO"), DaChave, Valores(chave));
    return ultimo[0].AsInteger() == mvSaida && ultimo[1].AsDateTime().Data() <= data;
}

}

// ---- the grid

void TnMobDPMovimentoChave::DataModuleCreate()
{
    TnDPGradeEditavel::DataModuleCreate();
    ActionCancelar = MsgExibir = true;
    if (TField &nome = CampoLegivel(Coluna("CODIGOUSUARIO")); nome.Descreve)
        nome.DisplayLabel = "Nome Usuário / Corretor";
    LigarEventos();
}

void TnMobDPMovimentoChave::DepoisConfigurar(TnFormulario &form)
{
    TnDPGradeEditavel::DepoisConfigurar(form);
    CriarTab("Movimentos");
    FTravarGrid = true;
    nDBGrid.Incluir = false;
    const QString marcar = "Marcar Registro Atual Para Gravação";
    form.CriarToolButton(marcar, marcar, "Ctrl+Enter", [this] { marcarParaGravacaoClick(); }, "gravar");
    FBtnSelTodos = &form.CriarToolButton("Lançar Movimentos.", "Lançar Todos os Movimentos.", "Ctrl+Ins", [this] { actTodosMovimentos(); });
    FBtnSelTodos->SetEnabled(false);
}

void TnMobDPMovimentoChave::LigarEventos()
{
    TnClientDataSet &linhas = nClientDataSet;
    // The load for a return appends rows, and saving deletes them, while FTravarGrid is true. Both
    // work only as long as SoDaPessoa keeps these handlers away from changes made by the code
    // itself.
    linhas.BeforeInsert = SoDaPessoa([this] {
        if (FTravarGrid)
            Abort();
    });
    linhas.OnNewRecord = SoDaPessoa([this] {
        Coluna("CodigoEscrit") = zIriSFuncoes_U::PegarCodigoEscritSelecao();
        Coluna("CODIGOUSUARIO") = nDMConexao.CodigoUsuario;
        // Gravavel looks at this mark for write-offs too, where the column is hidden; without it a
        // typed write-off would be passed over when saving.
        Coluna("GRAVAR") = "1";
        SetTemAlteracao(true);
    });
    linhas.BeforePost = SoDaPessoa([this] {
        // Comes before the checks, so that an emptied user falls back to the connected one.
        if (Coluna("CODIGOUSUARIO").IsNull())
            Coluna("CODIGOUSUARIO") = nDMConexao.CodigoUsuario;
        // Rows of a return come from the database and not from the keyboard; GravarMovimento
        // checks with EstaFora that their keys are still out.
        if (FTipoMovimento != mvRetorno) {
            ValidarMovimento();
            ValidarRepetidos2();
        }
    });
    linhas.BeforeDelete = SoDaPessoa([this] {
        if (FTravarGrid)
            throw Exception("Não é possível remover registros de um retorno.");
    });
    linhas.BeforeEdit = linhas.AfterPost = SoDaPessoa([this] { SetTemAlteracao(true); });
    // Cancelling or deleting one row leaves something to save as long as other rows remain.
    linhas.AfterCancel = linhas.AfterDelete = SoDaPessoa([this] { SetTemAlteracao(!nClientDataSet.IsEmpty()); });
    nDBGrid.OnColExit = [this](TField &coluna) { nDBGridExit(coluna); };
    nDBGrid.OnDblClick = [this] {
        if (FTipoMovimento == mvRetorno)
            marcarParaGravacaoClick();
    };
}

// The order matters: the old rows go before the kind changes, PrepararColunas reads the new kind,
// and the load needs both. The change flag is cleared last, so that a freshly loaded grid does not
// count as edited.
void TnMobDPMovimentoChave::Executar()
{
    TnDPGradeEditavel::Executar();
    const int64_t tipo = Param("pTipoMovimento").AsInteger();
    {
        const TnSemControles semControles(nClientDataSet);
        Esvaziar();
        // A value that is neither a lending nor a return is treated as a write-off.
        FTipoMovimento = tipo == mvSaida || tipo == mvRetorno ? TnTipoMovimento(tipo) : mvBaixa;
        PrepararColunas();
        if (FTipoMovimento == mvRetorno)
            CarregarMovimentosSaidas();
    }
    SetTemAlteracao(false);
}

void TnMobDPMovimentoChave::PrepararColunas()
{
    static constexpr struct {
        const char *Nome;
        TnUso Uso[3]; ///< in a lending, a return and a write-off
    } colunas[] = {
        {"CODIGOIMOVEL", {Exigida, Leitura, Exigida}}, {"CODIGOCHAVE", {Exigida, Leitura, Exigida}},
        {"CODIGOUSUARIO", {Exigida, Leitura, Oculta}}, {"CODIGOPESSOAFIN", {Livre, Leitura, Oculta}},
        {"NOMEPESSOA", {Livre, Leitura, Oculta}},      {"OBSERVACAO", {Livre, Livre, Exigida}},
        {"GRAVAR", {Oculta, Livre, Oculta}},
    };
    static constexpr const char *observacoes[] = {"Observação Saída", "Observação Retorno", "Motivo Baixa"};
    // Serves as index into both tables, so mvSaida, mvRetorno and mvBaixa must be consecutive and
    // in this order. A return gives 1: the label "Observação Retorno" and the middle use of each
    // column, which leaves only the note and the mark open to the person.
    const int tipo = FTipoMovimento - mvSaida;
    Coluna("OBSERVACAO").DisplayLabel = observacoes[tipo];
    for (const auto &coluna : colunas)
        UsarColuna(coluna.Nome, coluna.Uso[tipo]);

    FTravarGrid = FTipoMovimento == mvRetorno;
    nDBGrid.Incluir = nDBGrid.ConfirmaExclusao = !FTravarGrid;
    nClientDataSet.SetIndexFieldNames(FTipoMovimento == mvSaida ? "CodigoEscrit;CODIGOIMOVEL;CODIGOCHAVE" : "");
    // FBtnSelTodos is null until DepoisConfigurar has created the button, and without a form there
    // is none to show.
    if (Form()) {
        FBtnSelTodos->SetVisible(FTravarGrid);
        FBtnSelTodos->SetEnabled(FTravarGrid);
    }
}

void TnMobDPMovimentoChave::CarregarMovimentosSaidas()
{
    const Variant imovel = Campo("pCodigoImovel").AsVariant();
    // Comparing M.SEQ with the latest number keeps one movement for each key, and the other
    // conditions then ask whether that one is a lending made by the chosen day. If lending 1 was
    // followed by return 2, only movement 2 passes the comparison and its kind rules it out, so
    // the key is not listed. This is the rule of EstaFora, which is applied again on saving.
    // Without a property the whole office is loaded, and each row starts unmarked.
    const auto saidas = ExecutarSQL(
        "select M.CODIGOESCRIT, M.CODIGOIMOVEL, M.CODIGOCHAVE, M.CODIGOUSUARIO, M.CODIGOPESSOAFIN, M.NOMEPESSOA, '0' GRAVAR from IMOVELCHAVE C "
        "join IMOVELCHAVEMOVIMENTO M on M.CODIGOESCRIT = C.CODIGOESCRIT and M.CODIGOIMOVEL = C.CODIGOIMOVEL and M.CODIGOCHAVE = C.CODIGOCHAVE "
        "where C.CODIGOESCRIT = :ESCRIT and C.DATABAIXA is null and M.TIPOMOVIMENTO = :TIPO and M.DATAMOVIMENTO <= :DATA and M.SEQ = "
            + DoUltimo("SEQ") + (imovel.IsNull() ? QString() : " and " + ValorParaSQL("C.CODIGOIMOVEL", "=", imovel))
            + " order by M.CODIGOIMOVEL, M.CODIGOCHAVE",
        {zIriSFuncoes_U::PegarCodigoEscritSelecao(), mvSaida, DataMovimento()});
    saidas->ForEach([&] {
        nClientDataSet.Append();
        SincronizeDataSetValues(*saidas, nClientDataSet);
        nClientDataSet.Post();
    });
    nClientDataSet.First();
}

/// Proposes the key of a property that has only one to lend.
void TnMobDPMovimentoChave::nDBGridExit(const TField &coluna)
{
    // A key that was already typed is never replaced, and outside an edit there is no row to write
    // to.
    if (FTipoMovimento != mvSaida || !nClientDataSet.Editando() || &coluna != &Coluna("CODIGOIMOVEL") || !Coluna("CODIGOCHAVE").IsNull())
        return;
    const ChaveMovimento chave = Chave();
    // Counts the keys not written off whose latest movement by that day is a return, or which have
    // never moved. When the count is 1, min() is that very key; with free keys 1 and 2 the count
    // is 2 and nothing is proposed.
    const Variant livres = PegarValorCampo("IMOVELCHAVE C", "count(*), min(CODIGOCHAVE)",
                                           DoImovel + " and DATABAIXA is null and (" + TipoEm(DataMovimento()) + " = :RETORNO or "
                                               + DoUltimo("SEQ") + " is null)",
                                           {chave.CodigoEscrit, chave.CodigoImovel, mvRetorno});
    if (livres[0].AsInteger() == 1)
        Coluna("CODIGOCHAVE") = livres[1];
}

/// The rows of lendings and write-offs are typed, and all of them are stored: there nobody sees a mark to take away.
void TnMobDPMovimentoChave::marcarParaGravacaoClick()
{
    if (!nClientDataSet.IsEmpty())
        Marcar("GRAVAR", FTipoMovimento == mvRetorno && Coluna("GRAVAR").AsBoolean() ? "0" : "1");
}

void TnMobDPMovimentoChave::actTodosMovimentos()
{
    // Posts a row still being edited, so that its mark counts in the test that follows.
    nClientDataSet.CheckBrowseMode();
    if (TemMarcadas())
        return GravarPeloUsuario();
    const TnSemControles semControles(nClientDataSet);
    const auto progresso = CriarProgresso();
    progresso->ConfigurarProgressoTotal(nClientDataSet);
    // marcarParaGravacaoClick toggles the mark in a return, but this point is reached only when no
    // row is marked, so each call sets it.
    nClientDataSet.ForEach([&] {
        marcarParaGravacaoClick();
        progresso->IncProgressoTotal();
    });
    SetTemAlteracao(true);
}

// ---- the rules of a row

ChaveMovimento TnMobDPMovimentoChave::Chave() const
{
    return {Coluna("CodigoEscrit").AsInteger(), Coluna("CODIGOIMOVEL").AsInteger(), Coluna("CODIGOCHAVE").AsInteger()};
}

// A key without a movement by that day is free unless it was written off by then: with a write-off
// on the 20th it can be lent on the 15th, but not on the 20th. Once it has a movement by that day,
// the latest one must not be a lending and any write-off date, even a later one, blocks the key.
bool TnMobDPMovimentoChave::EhChaveDisponivel(const ChaveMovimento &chave) const
{
    const Variant estado = PegarValorCampo("IMOVELCHAVE C", TipoEm(DataMovimento()) + ", DATABAIXA", DaChave, Valores(chave));
    const Variant &ultimo = estado[0], &baixa = estado[1];
    if (ultimo.IsNull())
        return baixa.IsNull() || baixa.AsDateTime() > DataMovimento();
    return ultimo.AsInteger() != mvSaida && baixa.IsNull();
}

void TnMobDPMovimentoChave::ValidarDisponivel() const
{
    if (!EhChaveDisponivel(Chave()))
        LevantarExcecaoEFocarField("CODIGOCHAVE", "Chave informada não está disponível. Ela pode estar inativa ou em movimento de saída.");
}

// The first failing check ends the validation. The existence of property and key is tested before
// availability, so that a mistyped code is reported as not found and not as a key that is
// unavailable.
void TnMobDPMovimentoChave::ValidarMovimento() const
{
    const auto exigir = [this](bool certo, const char *coluna, const char *mensagem) {
        if (!certo)
            LevantarExcecaoEFocarField(coluna, mensagem);
    };
    // An empty code passes: the test is for codes that point to no record, not for missing ones.
    const auto existe = [this](const char *tabela, const QString &coluna) {
        return Coluna(coluna).IsNull() || PegarTemRegistro(tabela, coluna + " = :CODIGO", {Coluna(coluna).AsVariant()});
    };
    const ChaveMovimento chave = Chave();
    exigir(!Coluna("CODIGOIMOVEL").IsNull(), "CODIGOIMOVEL", "Imóvel não informado.");
    exigir(PegarTemRegistro("IMOVEL", DoImovel, {chave.CodigoEscrit, chave.CodigoImovel}), "CODIGOIMOVEL", "Imóvel não localizado!");
    exigir(!Coluna("CODIGOCHAVE").IsNull(), "CODIGOCHAVE", "Chave não informada.");
    exigir(PegarTemRegistro("IMOVELCHAVE", DaChave, Valores(chave)), "CODIGOCHAVE", "Chave não localizada!");
    ValidarDisponivel();
    exigir(existe("USUARIO", "CODIGOUSUARIO"), "CODIGOUSUARIO", "Usuário/Corretor não localizado!");
    exigir(existe("PESSOAFINANCEIRO", "CODIGOPESSOAFIN"), "CODIGOPESSOAFIN", "Pessoa não localizada!");
    // A reason made of blanks counts as none.
    exigir(FTipoMovimento != mvBaixa || !Coluna("OBSERVACAO").AsString().trimmed().isEmpty(), "OBSERVACAO",
           "É obrigatório informar o motivo da baixa");
}

void TnMobDPMovimentoChave::ValidarRepetidos2()
{
    TnClientDataSet outras;
    // The clone sees the same rows but has a cursor of its own, so the search does not move the
    // grid away from the row that is being posted.
    outras.CloneCursor(nClientDataSet);
    // A row that is edited again finds itself here; the bookmark tells it from a real repetition.
    if (outras.Locate("CodigoEscrit;CODIGOIMOVEL;CODIGOCHAVE", Valores(Chave())) && outras.GetBookmark() != nClientDataSet.GetBookmark())
        LevantarExcecaoEFocarField("CODIGOCHAVE", "Há movimentos de saída repetidos para a mesma chave.");
}

// ---- saving

int64_t TnMobDPMovimentoChave::PegarProximoSeqImovelChaveMovimento(const ChaveMovimento &chave)
{
    // Numbers run separately for each key. GravarMovimento asks for one only after locking the
    // key's row, or two stations could draw the same number.
    return PegarProximoCodigo("IMOVELCHAVEMOVIMENTO", "SEQ", DaChave, Valores(chave));
}

// Lendings are stored without regard to the mark. Write-offs carry it from the moment they are
// typed, and returns only when the person sets it.
bool TnMobDPMovimentoChave::Gravavel() const { return FTipoMovimento == mvSaida || Coluna("GRAVAR").AsBoolean(); }

// Must run inside the transaction opened by GravarMovimentos, since the row lock lasts only as
// long as that. Returns the key with its new number, which the receipt needs.
ChaveMovimento TnMobDPMovimentoChave::GravarMovimento() const
{
    ChaveMovimento chave = Chave();
    // Another station may have lent it since the row was typed.
    ExecutarSQL("select CODIGOCHAVE from IMOVELCHAVE where " + DaChave + " with lock", Valores(chave));
    if (FTipoMovimento != mvRetorno)
        ValidarDisponivel();
    else if (!EstaFora(chave, DataMovimento()))
        LevantarExcecaoEFocarField("CODIGOCHAVE", "Chave informada já retornou, ou saiu depois da data do movimento.");
    chave.Seq = PegarProximoSeqImovelChaveMovimento(chave);
    // With a registered person the typed name is not stored; it is kept only for someone without a
    // code.
    const Variant pessoa = Coluna("CODIGOPESSOAFIN").AsVariant();
    InsertRegistro(
        "IMOVELCHAVEMOVIMENTO",
        "CODIGOESCRIT, CODIGOIMOVEL, CODIGOCHAVE, SEQ, TIPOMOVIMENTO, DATAMOVIMENTO, CODIGOUSUARIO, CODIGOPESSOAFIN, NOMEPESSOA, "
        "OBSERVACAO",
        {chave.CodigoEscrit, chave.CodigoImovel, chave.CodigoChave, chave.Seq, FTipoMovimento, DataMovimento(),
         Coluna("CODIGOUSUARIO").AsVariant(), pessoa, pessoa.IsNull() ? Coluna("NOMEPESSOA").AsString() : QString(""),
         Coluna("OBSERVACAO").AsVariant()});
    // From here on the key is left out of the list of returns and of the proposal in nDBGridExit,
    // both of which want an empty DATABAIXA.
    if (FTipoMovimento == mvBaixa)
        UpDateValorCampo("IMOVELCHAVE", "DATABAIXA", DataMovimento(), DaChave, Valores(chave));
    return chave;
}

/// Saved rows leave the grid. After a refusal all stay, and the cursor is on the one that was refused.
ArrayChaveMovimento TnMobDPMovimentoChave::GravarMovimentos()
{
    const TnSemControles semControles(nClientDataSet);
    ArrayChaveMovimento gravados;
    TnTransacao transacao;
    for (nClientDataSet.First(); !nClientDataSet.Eof(); nClientDataSet.Next())
        if (Gravavel())
            gravados.push_back(GravarMovimento());
    // Rows are removed only after the commit. Removing them within the loop would lose rows whose
    // movements a later refusal undoes, and would shift the cursor under Next.
    transacao.Commit();
    for (const ChaveMovimento &chave : gravados)
        if (nClientDataSet.Locate("CodigoEscrit;CODIGOIMOVEL;CODIGOCHAVE", Valores(chave)))
            nClientDataSet.Delete();
    return gravados;
}

void TnMobDPMovimentoChave::actGravarExecute()
{
    if (!DataMovimento())
        throw EnParam("pDataMovimento", "O campo \"Data Movimento\" deve ser informado!");
    // Posts the row being typed, so that it goes through the BeforePost checks and is counted
    // below.
    nClientDataSet.CheckBrowseMode();
    if (FTipoMovimento == mvRetorno ? !TemMarcadas() : nClientDataSet.IsEmpty())
        throw Exception(FTipoMovimento == mvRetorno ? "Nenhum movimento está marcado para gravação." : "Não há movimentos para gravar.");
    const ArrayChaveMovimento gravados = GravarMovimentos();
    SetTemAlteracao(false);
    Msg(ntMsgConfirmacao, "Movimentos registrados com sucesso!");
    if (Form())
        Form()->Focar(Coluna("CODIGOIMOVEL"));
    // Only a lending hands keys over. The saved rows have already left the grid, so the receipt
    // works from the returned list.
    if (FTipoMovimento == mvSaida && !gravados.empty())
        ImprimirProtocolos(gravados);
}

void TnMobDPMovimentoChave::ImprimirProtocolos(const ArrayChaveMovimento &movimentos) const
{
    if (nMessageDlg("Deseja imprimir o protocolo de entrega de chaves ?", mtConfirmation, {"Sim", "Não"}) != 0)
        return;
    // One bracketed group for each movement, joined by "or". Seq belongs in it, as the same key
    // may have many earlier lendings. The alias CHM must exist in the query of the report.
    QStringList filtro;
    for (const ChaveMovimento &movimento : movimentos)
        filtro << QString("(CHM.CODIGOESCRIT = %1 and CHM.CODIGOIMOVEL = %2 and CHM.CODIGOCHAVE = %3 and CHM.SEQ = %4)")
                      .arg(movimento.CodigoEscrit)
                      .arg(movimento.CodigoImovel)
                      .arg(movimento.CodigoChave)
                      .arg(movimento.Seq);
    ShowReport("zIriRRProtocoloChave", {{"pDataMovimento", DataMovimento()}, {"pFiltro", filtro.join(" or ")}});
}

void TnMobDPMovimentoChave::actCancelarExecute()
{
    const TnSemControles semControles(nClientDataSet);
    nClientDataSet.Cancel();
    if (FTipoMovimento != mvRetorno)
        Esvaziar();
    // Only a return gets here with rows: they stay listed, and the marked ones lose their mark and
    // note.
    nClientDataSet.ForEach([this] {
        if (Marcada()) {
            nClientDataSet.Edit();
            Coluna("OBSERVACAO").Clear();
            Marcar("GRAVAR", "0");
        }
    });
    SetTemAlteracao(false);
}

N_CLASSE(TnMobDPMovimentoChave);

}
