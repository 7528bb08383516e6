/*
 * Loads the interests a user may see into a client dataset, checks and saves the edits made to
 * them, and starts a property search from one. Carregar adds rows from INTERESSADO and its list
 * tables; posting runs nClientDataSetBeforePost, which writes to the database in one transaction
 * before the row is accepted in memory. The tables Desejos, Listas and Faixas drive loading,
 * saving, searching and range checks, so a field's handling follows from its entry there. Handlers
 * test ControlsDisabled() to tell rows being filled by code from edits by a person. Lists travel
 * as text joined by semicolons, with pairs written as 10_7.
 */
#include "zIriDMCadastroInteressado_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nLinkCampo.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "realtymenuDPGrade_U.h"
#include "zIriSFuncoes_U.h"
#include "zIriUtils.h"

using namespace zIriSFuncoes_U;
using namespace zIriTipos;

namespace zIriDMCadastroInteressado_U {
namespace {

// Shared condition for statements on one interest; the callers pass Codigo() as its single
// parameter.
const QString DoInteressado = "CODIGOINTERESSADO = :INTERESSADO";

/// What a person may change of an interest: its field, its column, and the parameter of the property search.
constexpr struct {
    // Carregar copies Coluna into Campo, AlterarInteressado writes it back, and
    // SugerirImoveisClick hands Campo to Param, so a new entry is loaded, saved and searched
    // without further code, provided that all three names exist.
    const char *Campo, *Coluna, *Param;
} Desejos[] = {
    {"TipoConstrucaoCH", "TIPOCONSTRUCAOCH", "pTpConstrucao"},
    {"TipoEstadoImovelCH", "TIPOESTADOIMOVELCH", "pTPEstadoImovel"},
    {"QuartosDe", "QTDQUARTOSDE", "pQuartosDe"},
    {"QuartosAte", "QTDQUARTOSATE", "pQuartosAte"},
    {"GaragemDe", "QTDGARAGEMDE", "pGaragemDe"},
    {"GaragemAte", "QTDGARAGEMATE", "pGaragemAte"},
    {"AreaDe", "AREADE", "pAreaDe"},
    {"AreaAte", "AREAATE", "pAreaAte"},
    {"ValorDe", "VALORDE", "pValorDe"},
    {"ValorAte", "VALORATE", "pValorAte"},
    {"NomeLogradouro", "NOMELOGRADOURO", "pLogradouro"},
};

// The order matters: CodigoMunicipio must stay first, because UnicoMunicipio reads it as list 0,
// and must come before CodigoBairro, because GravarListas needs the municipalities stored by the
// time it completes the districts.
constexpr struct {
    // Campo in upper case is also the column name that GravarListas uses for the lists with a
    // single code. Item is the SQL that yields one entry as text, such as 10_7, and Ordem fixes
    // the sequence, so that two readings of the same rows give the same string.
    const char *Campo, *Tabela, *Item, *Ordem;
    const char *Origem; ///< where the codes of the list are kept
} Listas[] = {
    {"CodigoMunicipio", "INTERESSADOMUNICIPIO", "CODIGOMUNICIPIO", "CODIGOMUNICIPIO", "MUNICIPIO"},
    {"CodigoBairro", "INTERESSADOBAIRRO", "CODIGOMUNICIPIO || '_' || CODIGOBAIRRO", "CODIGOMUNICIPIO, CODIGOBAIRRO", "BAIRRO"},
    {"CodigoTpImovel", "INTERESSADOTPIMOVEL", "CODIGOTPIMOVEL", "CODIGOTPIMOVEL", "TPIMOVEL"},
    {"CodigoTPInfraEst", "INTERESSADOINFRAESTRU", "CODIGOTPINFRAEST", "CODIGOTPINFRAEST", "TPINFRAESTRU"},
    {"CodigoEmpreend", "INTERESSADOEMPREEND", "CODIGOESCRIT || '_' || CODIGOEMPREEND", "CODIGOESCRIT, CODIGOEMPREEND", "EMPREENDIMENTO"},
};

// Lower end first, upper end second; the validation in DataModuleCreate and the alignment in
// DepoisConfigurar rely on that order.
constexpr std::pair<const char *, const char *> Faixas[] = {
    {"QuartosDe", "QuartosAte"}, {"GaragemDe", "GaragemAte"}, {"AreaDe", "AreaAte"}, {"ValorDe", "ValorAte"}};

/// A list such as "10_7;11_8" as two: 10 and 11, 7 and 8.
struct TnPares {
    /// An item without a first part has the one given here.
    explicit TnPares(const TField &campo, const QString &padrao = {})
    {
        // The split is at the last underscore: 10_7 gives 10 and 7, while a plain 7 gives the
        // default and 7. With no default, the first part is then an empty string.
        for (const QString &item : SepararNomes(campo.AsString())) {
            Primeiros << (item.contains(u'_') ? item.section(u'_', 0, -2) : padrao);
            Segundos << item.section(u'_', -1);
        }
    }
    // Both lists have the same length, and equal positions belong together. Blank parts are
    // therefore kept here and dropped only later, by Lista, when the pairing no longer matters.
    QStringList Primeiros, Segundos;
};

/// Missing when it has nothing.
Variant Lista(QStringList codigos)
{
    // Blanks and repeats go, the order of first appearance stays: 10, blank, 11, 10 becomes 10;11.
    // An empty result is a null Variant and not an empty text, so an interest without entries
    // looks the same whether it comes from Carregar or LerLista.
    codigos.removeAll("");
    codigos.removeDuplicates();
    return codigos.isEmpty() ? Variant() : Variant(codigos.join(u';'));
}

}

// ---- who sees what

QString TnMobDMCadastroInteressado::PegarTipoNegociacaoCH() { return TipoNegociacaoCHByModulo(); }

bool TnMobDMCadastroInteressado::PodeAcessarInteressado(int64_t usuario)
{
    // Ownership counts only while the npmnLoc or npmnVen module is active; outside both, every
    // user passes.
    return TemDireitoTotalInteressado() || usuario == nDMConexao.CodigoUsuario || !(ModuloAtivo(npmnLoc) || ModuloAtivo(npmnVen));
}

// Has three outcomes: true when at least one matching interest is open to the user, an exception
// when there are matches but none is, and false when nothing matches. PessoaMudou and
// nClientDataSetBeforePost ignore the result and rely on the exception alone. A nonzero
// interessado takes precedence over pessoa, and an empty tipo leaves the negotiation type out of
// the condition.
bool TnMobDMCadastroInteressado::ValidarAcessoInteressado(int64_t interessado, int64_t pessoa, const QString &tipo) const
{
    // Interests without a conclusion date sort first, then the lowest code, so the user named in
    // the error below is the holder of an open interest when there is one.
    const auto dono = ExecutarSQL(QString("select ii.CODIGOUSUARIO, us.NOMEUSUARIOCOMPL from INTERESSADO ii "
                                          "join USUARIO us on us.CODIGOUSUARIO = ii.CODIGOUSUARIO where ii.%1 = :CODIGO%2 "
                                          "order by case when ii.DATACONCLUSAO is null then 0 else 1 end, ii.CODIGOINTERESSADO")
                                      .arg(interessado ? "CODIGOINTERESSADO" : "CODIGOPESSOAFIN",
                                           TemDados(" and ", tipo.isEmpty() ? tipo : ValorParaSQL("ii.TIPONEGOCIACAOCH", "=", tipo))),
                                  {interessado ? interessado : pessoa});
    for (; !dono->Eof(); dono->Next())
        if (PodeAcessarInteressado(dono->Fields(0).AsInteger()))
            return true;
    // The loop has run to the end, so the cursor must go back for the name in the message.
    dono->First();
    if (!dono->IsEmpty())
        throw EnField(Campo("CodigoPessoaFIN"),
                      "Interessado cadastrado para o usuário: " + dono->Fields(1).AsString() + ". Contate o administrador do sistema!");
    return false;
}

// ---- loading

bool TnMobDMCadastroInteressado::Carregar(const QString &condicao)
{
    // The same condition serves the main query and the list queries, which is why they all use the
    // alias ii. The user's own filter is added to whatever the caller asks for, so even an empty
    // condition stays within what the user may see.
    QString onde = condicao;
    Add(onde, FiltroInteressados("ii"), " and ");
    onde = TemDados(" where ", onde);
    nClientDataSetOpen();
    nClientDataSet.CheckBrowseMode();
    const auto lidos = ExecutarSQL("select ii.* from INTERESSADO ii" + onde + " order by ii.CODIGOINTERESSADO");
    if (lidos->IsEmpty())
        return false;

    // One map per entry of Listas, from interest code to its items. This costs one query per list
    // however many interests are loaded, instead of one per list and row.
    std::map<int64_t, QStringList> listas[std::size(Listas)];
    for (size_t i = 0; i < std::size(Listas); ++i) {
        const auto itens = ExecutarSQL(QString("select im.CODIGOINTERESSADO, %1 from %2 im join INTERESSADO ii "
                                               "on ii.CODIGOINTERESSADO = im.CODIGOINTERESSADO%3 order by %4")
                                           .arg(Listas[i].Item, Listas[i].Tabela, onde, Listas[i].Ordem));
        itens->ForEach([&] { listas[i][itens->Fields(0).AsInteger()] << itens->Fields(1).AsString(); });
    }

    {
        // PessoaMudou and nClientDataSetBeforePost return early while controls are disabled;
        // otherwise loading a row could be taken for an edit and written back. The block closes
        // before the AfterScroll call below, so that call runs with the guard gone.
        const TnSemControles semControles(nClientDataSet);
        TnClientDataSet linhas; // the same rows, without the rules and rights of a typed one
        linhas.CloneCursor(nClientDataSet);
        lidos->ForEach([&] {
            const TnClientDataSet &lido = *lidos;
            const int64_t codigo = lido["CODIGOINTERESSADO"].AsInteger();
            // A row already in memory is left as it is, so loading adds and does not refresh. That
            // is why miAtualizarClick removes its row first.
            if (linhas.Locate("CodigoInteressado", codigo))
                return;
            linhas.Append();
            for (const char *nome : {"CodigoInteressado", "CodigoPessoaFIN", "CodigoUsuario", "DataConclusao"})
                linhas[nome] = lido[nome];
            linhas["TPNegociacaoCH"] = lido["TIPONEGOCIACAOCH"];
            linhas["CodigoEscrit"] = PegarCodigoEscritSelecao();
            for (const auto &desejo : Desejos)
                linhas[desejo.Campo] = lido[desejo.Coluna];
            // An interest without items gets an empty entry from the map, which Lista turns into
            // null.
            for (size_t i = 0; i < std::size(Listas); ++i)
                linhas[Listas[i].Campo] = Lista(listas[i][codigo]);
            linhas.Post();
        });
        nClientDataSet.Locate("CodigoInteressado", lidos->FieldByName("CODIGOINTERESSADO").AsVariant());
    }
    nClientDataSet.AfterScroll(nClientDataSet); // the first row of an empty list comes without a move
    return true;
}

// With both codes zero it loads everything visible and still returns false, since no particular
// interest was asked for. Otherwise the result tells whether Carregar found rows. With validar
// set, a refusal leaves as an exception, and an interest that does not exist skips the load.
bool TnMobDMCadastroInteressado::CarregarDadosInteressado(int64_t interessado, int64_t pessoa, bool validar)
{
    bool achou = false;
    if (interessado == 0 && pessoa == 0) {
        miCarregarTodosClick();
    } else if (!validar || ValidarAcessoInteressado(interessado, pessoa, TipoNegociacaoCHByModulo())) {
        QString condicao = pessoa > 0 ? ValorParaSQL("ii.CODIGOPESSOAFIN", "=", pessoa) : QString();
        // Code zero goes into the condition when no person is given either, so that a negative
        // person code finds nothing instead of loading the whole list.
        if (interessado > 0 || pessoa <= 0)
            Add(condicao, ValorParaSQL("ii.CODIGOINTERESSADO", "=", interessado), " and ");
        achou = Carregar(condicao);
    }
    AtualizarLabelStatus();
    return achou;
}

bool TnMobDMCadastroInteressado::BuscarRegistro(const VariantList &chave)
{
    // Rows in memory are tried first; the database is asked only on a miss, with the access check
    // on.
    return TnDMClientDataSet::BuscarRegistro(chave) || CarregarDadosInteressado(VarToIntDef(Variant(chave)[0]), 0, true);
}

void TnMobDMCadastroInteressado::miCarregarTodosClick()
{
    Carregar({});
    // Carregar leaves the cursor on a row it located, so the move to the top comes afterwards.
    nClientDataSet.First();
}

void TnMobDMCadastroInteressado::miAtualizarClick()
{
    if (!nClientDataSet.Active() || nClientDataSet.IsEmpty())
        return;
    // Unsaved edits are dropped here. The codes are read before the row is deleted, because
    // afterwards the cursor stands elsewhere.
    nClientDataSet.Cancel();
    const int64_t interessado = Codigo(), pessoa = Campo("CodigoPessoaFIN").AsInteger();
    TnClientDataSet linhas;
    // Deleting through the plain clone takes the row out of memory without running
    // nClientDataSetBeforeDelete, which would delete the interest from the database.
    linhas.CloneCursor(nClientDataSet);
    if (linhas.Locate("CodigoInteressado", interessado))
        linhas.Delete();
    // On success Carregar has already called AfterScroll. When the interest is gone, the call here
    // brings the display in line with the row that is now current.
    if (!CarregarDadosInteressado(interessado, pessoa, true))
        nClientDataSet.AfterScroll(nClientDataSet);
}

// ---- the rules of a row

void TnMobDMCadastroInteressado::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    // Changes reach the database through the SQL in nClientDataSetBeforePost and
    // nClientDataSetBeforeDelete, so no log of them is needed for a later update.
    nClientDataSet.nLogChanges = false;
    nClientDataSet.TableName = "INTERESSADO";
    AddFieldLookup(nClientDataSet); // the printed list has names
    nClientDataSetOpen();
    nClientDataSet.SetIndexFieldNames("CodigoInteressado");
    // Both fields are watched because either may be filled last, and the access check needs the
    // two together.
    for (const char *nome : {"CodigoPessoaFIN", "TPNegociacaoCH"})
        Campo(nome).OnChange = [this](TField &) { PessoaMudou(); };
    for (const auto &faixa : Faixas)
        for (const char *nome : {faixa.first, faixa.second})
            if (QString(nome) != "AreaAte")
                Campo(nome).OnValidate = [&de = Campo(faixa.first), &ate = Campo(faixa.second)](TField &campo) {
                    // An empty upper end leaves the range open: QuartosDe 3 passes while
                    // QuartosAte is empty and is refused when it is 2. Equal ends pass.
                    if (!ate.IsNull() && de.AsFloat() > ate.AsFloat())
                        throw EnField(campo, "Valor Inválido");
                };
}

int64_t TnMobDMCadastroInteressado::NovoCodigoInteressado() { return PegarProximoCodigo("INTERESSADO", "CODIGOINTERESSADO"); }

void TnMobDMCadastroInteressado::nClientDataSetNewRecord()
{
    TnDMClientDataSet::nClientDataSetNewRecord();
    if (const QString tipo = PegarTipoNegociacaoCH(); !tipo.isEmpty()) // else the person says it
        Campo("TPNegociacaoCH") = tipo;
    // Provisional: InserirInteressado replaces it with the code under which the row is really
    // stored.
    Campo("CodigoInteressado") = NovoCodigoInteressado();
    Campo("CodigoUsuario") = nDMConexao.CodigoUsuario;
    Campo("CodigoEscrit") = PegarCodigoEscritSelecao();
}

void TnMobDMCadastroInteressado::nClientDataSetAfterInsert()
{
    TnDMClientDataSet::nClientDataSetAfterInsert();
    EdFocusedField("CodigoPessoaFIN");
}

bool TnMobDMCadastroInteressado::PodeAlterarEnabled(const TField &campo) const
{
    // While a row is being inserted, or the list is empty, person and negotiation type stay open;
    // once stored, they are fixed. The code itself is closed in every state.
    const bool gravado = nClientDataSet.State() != dsInsert && !nClientDataSet.IsEmpty();
    if (&campo == &Campo("CodigoInteressado") || (gravado && (&campo == &Campo("CodigoPessoaFIN") || &campo == &Campo("TPNegociacaoCH"))))
        return false;
    return TnDMClientDataSet::PodeAlterarEnabled(campo);
}

void TnMobDMCadastroInteressado::PessoaMudou()
{
    const TField &pessoa = Campo("CodigoPessoaFIN"), &tipo = Campo("TPNegociacaoCH");
    // A new row gets its negotiation type before its person, so the first change arrives here with
    // one of them still missing and there is nothing to check yet.
    if (nClientDataSet.ControlsDisabled() || pessoa.IsNull() || tipo.IsNull())
        return;
    // Throws when the person's interests of this type all belong to other users, in which case the
    // cancel below is not reached.
    ValidarAcessoInteressado(0, pessoa.AsInteger(), tipo.AsString());
    if (nClientDataSet.State() == dsEdit)
        nClientDataSet.Cancel(); // a stored interest stays with its person
}

// ---- saving

void TnMobDMCadastroInteressado::nClientDataSetBeforePost()
{
    // The base rules run first, and an exception from any step stops the post, so memory does not
    // accept a row the database refused.
    TnDMClientDataSet::nClientDataSetBeforePost();
    if (nClientDataSet.ControlsDisabled())
        return;
    if (nClientDataSet.State() == dsInsert) // a colleague may have taken the person since the code was typed
        ValidarAcessoInteressado(0, Campo("CodigoPessoaFIN").AsInteger(), Campo("TPNegociacaoCH").AsString());
    try {
        // The insert, the field updates and the lists share this transaction, and Commit is the
        // last step, so a failure in GravarListas does not leave an interest stored without its
        // lists.
        TnTransacao transacao;
        if (nClientDataSet.State() == dsInsert)
            InserirInteressado();
        // Runs for new rows too: the insert stores just the keys, the user and the date, and the
        // wishes follow as updates.
        AlterarInteressado();
        GravarListas();
        transacao.Commit();
    } catch (const Exception &erro) {
        throw Exception("Não foi possível salvar os dados do interessado.\r\n\r\n" + erro.Message());
    }
}

void TnMobDMCadastroInteressado::InserirInteressado()
{
    const int64_t pessoa = Campo("CodigoPessoaFIN").AsInteger();
    // The final code goes into the field before AlterarInteressado and GravarListas run, because
    // both address the interest through Codigo().
    Campo("CodigoInteressado") = IncluirComProximoCodigo("INTERESSADO", "CODIGOINTERESSADO", {}, {}, [&](int64_t codigo) {
        InsertRegistro("INTERESSADO", "CODIGOINTERESSADO, CODIGOPESSOAFIN, TIPONEGOCIACAOCH, CODIGOUSUARIO, DATACADASTRO",
                       {codigo, pessoa, Campo("TPNegociacaoCH").AsVariant(), Campo("CodigoUsuario").AsVariant(), PegarDataServidor(true)});
    });
    zIriUtils::SetGrupoPessoa(pessoa, gpInteressado);
}

bool TnMobDMCadastroInteressado::Mudou(const TField &campo) const
{
    // On a new row every field counts as changed, so that all the wishes and lists are written
    // after the insert.
    return nClientDataSet.State() == dsInsert || !(campo.AsVariant() == campo.OldValue());
}

// Compares what the database holds now with what this station loaded. If QuartosDe was loaded as 2
// and a colleague has since stored 3, typing 4 fails with a message that shows the 3. Callers
// check just the fields changed here, so two people can change different fields of one interest
// without a conflict.
void TnMobDMCadastroInteressado::ExigirGravado(const TField &campo, const Variant &gravado) const
{
    if (nClientDataSet.State() != dsInsert && !(gravado == campo.OldValue()))
        throw EnField(campo,
                      QString("Outra pessoa alterou este interesse (%1: %2). Cancele e atualize (F5) antes de alterar.")
                          .arg(campo.Caption(), gravado.AsString()));
}

void TnMobDMCadastroInteressado::AlterarInteressado()
{
    // The lock holds the row until the transaction ends, so nobody can change it between the
    // comparison and the updates below.
    const auto gravado = ExecutarSQL("select * from INTERESSADO where " + DoInteressado + " with lock", {Codigo()});
    if (gravado->IsEmpty())
        throw Exception("Interesse não localizado na base de dados.");
    for (const auto &[campo, coluna, param] : Desejos)
        if (Mudou(Campo(campo))) {
            ExigirGravado(Campo(campo), (*gravado)[coluna].AsVariant());
            // Writes one column at a time, leaving columns untouched here with whatever a
            // colleague may have stored in them.
            UpDateValorCampo("INTERESSADO", coluna, Campo(campo).AsVariant(), DoInteressado, {Codigo()});
        }
}

// Must give exactly the text that Carregar builds, with the same Item, order and separator. A
// difference in any of them would make ExigirGravado report a change by somebody else where there
// was none.
Variant TnMobDMCadastroInteressado::LerLista(size_t lista) const
{
    const auto itens = ExecutarSQL(
        QString("select %1 from %2 where %3 order by %4").arg(Listas[lista].Item, Listas[lista].Tabela, DoInteressado, Listas[lista].Ordem),
        {Codigo()});
    QStringList codigos;
    itens->ForEach([&] { codigos << itens->Fields(0).AsString(); });
    return Lista(codigos);
}

// Completes a district typed without its municipality, which works when the interest has exactly
// one: 7 goes with 10 if the stored list is 10, but 10;11 or an empty list is refused. It reads
// the table and not the field, so the municipalities of this save must already be written.
QString TnMobDMCadastroInteressado::UnicoMunicipio(const QString &bairro) const
{
    const QString municipio = LerLista(0).AsString();
    if (municipio.isEmpty() || municipio.contains(u';'))
        throw EnField(Campo("CodigoBairro"), QString("O bairro %1 está sem o seu município. Informe os dois, como em 10_%1.").arg(bairro));
    return municipio;
}

void TnMobDMCadastroInteressado::GravarListas()
{
    // Of the listed codes, those that exist.
    const auto copiar = [this](const QString &destino, const QString &origem, const QString &colunas, const QString &condicao) {
        // An emptied list yields no condition. Its old rows have been removed by then, so
        // inserting nothing is the right result.
        if (!condicao.isEmpty())
            ExecutarSQLDireto(QString("insert into %1 (CODIGOINTERESSADO, %3) select %4, %3 from %2 where %5")
                                  .arg(destino, origem, colunas, ValorParaSQL(Codigo()), condicao));
    };
    for (size_t i = 0; i < std::size(Listas); ++i) {
        TField &campo = Campo(Listas[i].Campo);
        if (!Mudou(campo))
            continue;
        // Has to come before the rows are cleared, or there would be nothing left to compare with.
        ExigirGravado(campo, LerLista(i));
        const QString tabela = Listas[i].Tabela, coluna = QString(Listas[i].Campo).toUpper();
        // The list is replaced as a whole; the transaction of nClientDataSetBeforePost brings the
        // old rows back if a later step fails.
        LimpaRegistro(tabela, DoInteressado, {Codigo()});
        if (coluna == "CODIGOBAIRRO") {
            const TnPares bairros(campo);
            // A complete item such as 10_7 is stored as it stands, while 7 or 0_7 takes its
            // municipality from UnicoMunicipio. The statement updates when the row is already
            // there, so a district listed twice does not fail.
            for (qsizetype j = 0; j < bairros.Segundos.size(); ++j)
                ExecutarSQLDireto(
                    "update or insert into INTERESSADOBAIRRO (CODIGOINTERESSADO, CODIGOMUNICIPIO, CODIGOBAIRRO) values (?, ?, ?)",
                    {Codigo(), VarToIntDef(bairros.Primeiros[j]) ? bairros.Primeiros[j] : UnicoMunicipio(bairros.Segundos[j]),
                     bairros.Segundos[j]});
        } else if (coluna == "CODIGOEMPREEND") {
            // An item without an office part takes that of the current row: with CodigoEscrit 1,
            // the item 5 stands for 1_5.
            const TnPares empreendimentos(campo, Campo("CodigoEscrit").AsString());
            QStringList condicoes;
            // Each item becomes its own bracketed pair of conditions, joined by or, so that the
            // office of one item is not combined with the development of another.
            for (qsizetype j = 0; j < empreendimentos.Segundos.size(); ++j)
                condicoes << TemDados("(", FilterInterval("CODIGOEMPREEND", empreendimentos.Segundos[j]),
                                      FilterInterval("CODIGOESCRIT", empreendimentos.Primeiros[j], true) + ')');
            copiar(tabela, Listas[i].Origem, "CODIGOESCRIT, CODIGOEMPREEND", condicoes.join(" or "));
        } else {
            copiar(tabela, Listas[i].Origem, coluna, FilterInterval(coluna, campo.AsString()));
        }
        // The field may differ from what was typed: 11;10;99 comes back as 10;11 if 99 is not in
        // the source table. Keeping the typed text would make ExigirGravado see a conflict at the
        // next change.
        campo = LerLista(i); // as the next change will find it
    }
}

void TnMobDMCadastroInteressado::nClientDataSetBeforeDelete()
{
    // If no stored interest was deleted, Abort stops the deletion in memory as well, and the row
    // stays in the list.
    TnDMClientDataSet::nClientDataSetBeforeDelete();
    // The database takes its lists and notes with it.
    if (!nClientDataSet.ControlsDisabled() && LimpaRegistro("INTERESSADO", DoInteressado, {Codigo()}) == 0)
        Abort();
}

// ---- the form

void TnMobDMCadastroInteressado::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    for (const auto &[de, ate] : Faixas)
        form.AlinharFrame(ate, de);
    ConfigurarActionForm({nActFAtualizar}, false);
    const auto atualizar = [this] {
        // A negative choice means the question was closed, and nothing is reloaded.
        if (const int escolha = nInputQueryListBox("Atualizar", {"Atualizar", "Carregar Todos"}); escolha >= 0)
            escolha == 0 ? miAtualizarClick() : miCarregarTodosClick();
    };
    form.CriarToolButton("Atualizar", "Atualizar", "F5", atualizar, "atualizar").Name += ClassName();
    form.CriarToolButton("Sugerir Imóveis", "Sugerir Imóveis", "F6", [this] { SugerirImoveisClick(); }, "buscar");
    form.CriarToolButton("Concluir Interesse", "Concluir Interesse", "Ctrl+Shift+C", [this] { ConcluirInteresseClick(); }, "gravar");
    CriarDetalhe("TnMobDMINTERESSADOANOTACAO", "CODIGOINTERESSADO");
}

void TnMobDMCadastroInteressado::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    if (Trata(campo, "DataConclusao"))
        AtualizarLabelStatus();
}

void TnMobDMCadastroInteressado::nClientDataSetAfterScroll()
{
    TnDMClientDataSet::nClientDataSetAfterScroll();
    AtualizarLabelStatus();
}

void TnMobDMCadastroInteressado::AtualizarLabelStatus() const
{
    constexpr int Vermelho = 255;
    // The form may not exist yet when a load or a scroll comes here, hence the test. An empty date
    // reads as zero and gives an empty note, which clears the one left by the previous row.
    if (const TDateTime conclusao = Campo("DataConclusao").AsDateTime(); Form())
        Form()->Anotar("CodigoInteressado", conclusao ? "Concluído em " + FormatDateTime("dd/mm/yyyy", conclusao) : QString(), Vermelho);
}

void TnMobDMCadastroInteressado::SugerirImoveisClick()
{
    if (Campo("CodigoInteressado").IsNull())
        return;
    // Saving first means the search works on the lists as GravarListas has rewritten them, and a
    // save that fails ends the search before it starts.
    nClientDataSet.Post();
    // The answer is the position of the button, 0 for Não and 1 for Sim, and goes unchanged into
    // pPesquisaAproximada.
    const int aproximada = nMessageDlg("Deseja Fazer Busca Aproximada?", mtConfirmation, {"Não", "Sim"});
    if (aproximada < 0)
        return;
    // The search takes municipalities and districts as separate lists: 10_7;11_8 is sent as 10;11
    // and 7;8. Municipalities from the district pairs are merged with those of the interest, and
    // Lista later removes the repeats.
    const TnPares bairros(Campo("CodigoBairro")), empreendimentos(Campo("CodigoEmpreend"), Campo("CodigoEscrit").AsString());
    QStringList municipios = bairros.Primeiros + SepararNomes(Campo("CodigoMunicipio").AsString());
    municipios.removeAll("0"); // of a district that was typed without one

    const auto pesquisa = ExigirDMNovo<TnDMPowerParam>("TnMobDPPesquisaImoveis");
    pesquisa->NaoGravarIniParams = true; // nothing of the last search by hand comes into this one
    for (const auto &desejo : Desejos)
        pesquisa->Param(desejo.Param) = Campo(desejo.Campo).AsVariant();
    for (const auto &[param, valor] : {std::pair<const char *, Variant>{"pTpNegociacao", Campo("TPNegociacaoCH").AsVariant()},
                                       {"pPesquisaAproximada", aproximada},
                                       {"pMostraBaixados", "0"},
                                       {"pMostraLocados", CheckInInclusion(tnVenda, Campo("TPNegociacaoCH").AsString()) ? "1" : "0"},
                                       {"pCodigoMunicipio", Lista(municipios)},
                                       {"pCodigoBairro", Lista(bairros.Segundos)},
                                       {"pCodigoTpImovel", Campo("CodigoTpImovel").AsVariant()},
                                       {"pCodigoTPInfraEst", Campo("CodigoTPInfraEst").AsVariant()},
                                       {"pCODIGOESCRIT", Lista(empreendimentos.Primeiros)},
                                       {"pCodigoEmpreend", Lista(empreendimentos.Segundos)},
                                       {"pCODIGOPESSOAFIN", Campo("CodigoPessoaFIN").AsVariant()},
                                       {"pTipoPessoa", gpInteressado}})
        pesquisa->Param(param) = valor;
    pesquisa->CriarForm().Maximizado = true;
    pesquisa->Executar();
    ShowModal(*pesquisa);
}

void TnMobDMCadastroInteressado::ConcluirInteresseClick()
{
    if (Campo("CodigoInteressado").IsNull())
        throw Exception("Selecione um interesse antes!");
    // Reads the stored date and not the one in the row, since another station may have concluded
    // the interest after it was loaded.
    const Variant gravado = PegarValorCampo("INTERESSADO", "CODIGOINTERESSADO, DATACONCLUSAO", DoInteressado, {Codigo()});
    if (gravado[0].IsNull() || nClientDataSet.State() == dsInsert) // the code of a new row may be another station's by now
        throw Exception("Interesse não localizado na base de dados.");
    if (gravado[1].AsDateTime())
        throw Exception("Interesse já concluido!");
    QString resposta = FormatDateTime("dd/mm/yyyy", PegarDataServidor(true));
    if (!nInputQuery("Concluir Interesse...", "Data da Conclusão:", resposta))
        return;
    // Text that is not a date gives zero, which the next test turns into an error.
    const TDateTime data = StrToDateDef(resposta);
    if (!data)
        throw Exception("Data inválida!");
    nClientDataSet.Edit(); // first, since it takes the right to change
    if (UpDateValorCampo("INTERESSADO", "DATACONCLUSAO", data, DoInteressado, {Codigo()}) == 0)
        return;
    // DataConclusao is not among Desejos, so Post alone would not store it; that is why the update
    // above writes it directly. Post then accepts the date in memory and saves other edits pending
    // on the row.
    Campo("DataConclusao") = data;
    nClientDataSet.Post();
}

N_CLASSE(TnMobDMCadastroInteressado);

}
