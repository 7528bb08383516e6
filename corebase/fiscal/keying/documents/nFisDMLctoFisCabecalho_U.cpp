/*
 * Reads a stored fiscal document, shows its header above the lines being keyed and keeps each new
 * line tied to it. CarregarNF fills the public header fields and cdsCFOP from the database, then
 * ExibirNF copies those fields into PowerParam for display. New rows take key, date and
 * establishment from the same fields, or by a lookup when the row names another document.
 * ValidarDado refuses rows that still lack them. After a post, the document is stamped and the
 * form may close. AcessoMenu decides whether the key can be typed or is fixed by the caller.
 */
#include "nFisDMLctoFisCabecalho_U.h"
#include "nCampoNaTela.h"
#include "nDadosPessoa.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFrmDlgScrollBox.h"
#include "nPrepararDM.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nServicoArquivoMorto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

namespace nFisDMLctoFisCabecalho_U {
namespace {

/// Each write runs the rules again: they must come to rest.
void Atribuir(TField &campo, const Variant &valor)
{
    // An equal value is not written, so a second pass through SeguirDocumento sets off nothing
    // more.
    if (!(campo.AsVariant() == valor))
        campo = valor;
}

}

void ZerarCamposFloatNull(TnClientDataSet &dados, const std::function<bool(const TField &)> &poupar)
{
    const QStringList ordem = SepararNomes(dados.IndexFieldNames());
    for (int i = 0; i < dados.FieldCount(); ++i) {
        TField &campo = dados.Fields(i);
        const bool valor = (campo.DataType == ftFMTBcd || campo.DataType == ftFloat) && !campo.Calculado;
        const bool codigo = campo.Definicao.TipoControle == ntcLink || campo.Definicao.TipoControle == ntcLinkEdit;
        // An empty ftFloat amount becomes 0, while an empty ftInteger stays null, as does a
        // numeric field with a link control, where 0 would read as a code. The poupar function may
        // be empty, so it is tested before it is called.
        if (valor && !codigo && campo.IsNull() && !InStrArray(campo.FieldName, ordem) && !(poupar && poupar(campo)))
            campo = 0;
    }
}

TnFisDMLctoFisCabecalho::TnFisDMLctoFisCabecalho()
{
    // The field definitions must stand before CreateDataSet builds the table in memory. With
    // change logging off, the repeated refills by CarregarCFOP leave no history behind.
    cdsCFOP.FieldDefs = {{"CodigoEstab", ftInteger}, {"CodigoCFOP", ftInteger}};
    cdsCFOP.nLogChanges = false;
    cdsCFOP.CreateDataSet();
    cdsCFOP.SetIndexFieldNames("CodigoEstab;CodigoCFOP");
}

void TnFisDMLctoFisCabecalho::DataModuleCreate()
{
    TnFisDMLctoFisDigCFOP::DataModuleCreate();
    // Called from here and not from the constructor, because the captions come from virtual
    // methods, which would not yet reach a descendant's version during construction.
    CriarPowerParam();
}

// ---- the header

void TnFisDMLctoFisCabecalho::CriarPowerParam()
{
    const std::pair<const char *, QString> parametros[] = {{"pCodigoPessoa", GetFieldNameCodigoPessoa()},
                                                           {"pNumeroNF", "Número"},
                                                           {"pEspecieNF", "Espécie"},
                                                           {"pSerieNF", "Série"},
                                                           {"pSubserieNF", "Subsérie"},
                                                           {"pDataLctoFis", "Data"},
                                                           {"pValorContabil", "Valor Contábil"},
                                                           {"pDadosPessoa", "Nome"}};
    // The QString makes this a comparison of text; two plain char pointers would be compared by
    // address. Only the person's details get width 70, the others 14.
    for (const auto &[nome, caption] : parametros)
        PowerParam.AddParam(nome, {{"DisplayLabel", caption}, {"DisplayWidth", nome == QString("pDadosPessoa") ? 70 : 14}});
}

void TnFisDMLctoFisCabecalho::MontarCabecalho(TnFormulario &form)
{
    DisplayParamsMake(PowerParam, form, "Lançamento de " + GetTextoLcto()).Campos = QStringList{"pCodigoPessoa", "pDadosPessoa"};
    TnControleColuna &documento = DisplayParamsMake(PowerParam, form, "Documento Fiscal");
    // Campos and Colunas are matched by position, so a field added to one list needs its caption
    // at the same place in the other.
    documento.Campos = QStringList{"pNumeroNF", "pEspecieNF", "pSerieNF", "pSubserieNF", "pDataLctoFis", "pValorContabil"};
    documento.Colunas = QStringList{"Número", "Espécie", "Série", "Subsérie", "Data " + GetTextoDataLctoFis(), "Valor Contábil"};
}

void TnFisDMLctoFisCabecalho::DepoisConfigurar(TnFormulario &form)
{
    if (CriarCabecalhoNota) {
        // This has to come before the calls below, which read AcessoMenu to set up the actions and
        // the tab stop of the key.
        if (Tag == 1)
            AcessoMenu = false;
        ConfigurarActionForm({nActFConsultar}, AcessoMenu);
        MontarCabecalho(form);
        // The date isn't typed but taken from the document, so the form must not demand it;
        // ValidarDado refuses the row if it is still empty.
        EdRequiredField("DATALCTOFIS", false);
        EdTabStopField(GetFieldNameChaveLctoFis(), AcessoMenu);
        Chave().OnChange = [this](TField &) { DoChaveLctoFisChange(); };
        // The optional is set even when the field had no handler, so DoFormDestroy knows there is
        // something to put back. DoFormDestroy has to run before this is done again: otherwise our
        // own handler would be saved as the field's and would call itself.
        saidaDaChave = std::exchange(Chave().Definicao.OnExit, [this](TField &chave) { DoChaveLctoFisExit(chave); });
    }
    TnFisDMLctoFisDigCFOP::DepoisConfigurar(form);
    if (!CriarCabecalhoNota)
        EdVisibleField(GetFieldNameChaveLctoFis(), false);
}

void TnFisDMLctoFisCabecalho::DoFormDestroy()
{
    // The exchange empties saidaDaChave while restoring the handler, so a second call changes
    // nothing.
    if (saidaDaChave)
        Chave().Definicao.OnExit = *std::exchange(saidaDaChave, std::nullopt);
    TnFisDMLctoFisDigCFOP::DoFormDestroy();
}

void TnFisDMLctoFisCabecalho::OcultarCaptionSeparador(const QString &caption)
{
    if (Form())
        Form()->VisivelSeparador(caption, false);
}

void TnFisDMLctoFisCabecalho::ExibirNF()
{
    if (Importacao())
        return;
    // Without a key in the current row all the texts are blanked, even if the header fields still
    // hold a document.
    const bool temChave = nClientDataSet.Active() && Chave().AsInteger() != 0;
    const std::pair<const char *, QString> textos[] = {
        {"pCodigoPessoa", CodigoPessoa == -1 ? QString() : QString::number(CodigoPessoa)},
        {"pNumeroNF", NumeroNF},
        {"pEspecieNF", EspecieNF},
        {"pSerieNF", SerieNF},
        {"pSubserieNF", SubSerieNF},
        {"pDataLctoFis", DataLctoFis ? FormatDateTime("dd/mm/yyyy", DataLctoFis) : QString()},
        {"pValorContabil", Dinheiro(ValorContabil)}};
    for (const auto &[nome, texto] : textos)
        PowerParam.Param(nome) = temChave ? texto : QString();
    // Comes after the loop because it reads pCodigoPessoa, which the loop has just set, to decide
    // whether there is a person to describe.
    CarregarDadosPessoa();
}

void TnFisDMLctoFisCabecalho::CarregarDadosPessoa()
{
    PowerParam.Param("pDadosPessoa") = PowerParam.Param("pCodigoPessoa").AsInteger() > 0 ? MontarDadosPessoa(CodigoPessoa) : QString();
}

// ---- the document

void TnFisDMLctoFisCabecalho::SetarValorPadraoNF()
{
    ChaveLctoFis = CodigoEmpresa = CodigoEstab = 0;
    CodigoPessoa = -1;
    NumeroNF = EspecieNF = SerieNF = SubSerieNF = ChaveNFE = QString();
    ValorContabil = 0;
    DataLctoFis = {};
    cdsCFOP.EmptyDataSet();
}

void TnFisDMLctoFisCabecalho::LimparNF()
{
    SetarValorPadraoNF();
    ExibirNF();
}

void TnFisDMLctoFisCabecalho::CarregarNF(int64_t chave)
{
    if (chave == 0)
        chave = ChaveLctoFis;
    const int64_t empresa = CodigoEmpresaSelecao();
    const QString chaveNFe = EhRetido() ? QString() : GetFieldNameChaveNFe();
    // The values are read by position below. The withheld table gets an empty literal in place of
    // SUBSERIENF, so CODIGOESTAB is at 7 for either table, and the optional NF-e key comes last,
    // at 8, where its absence shifts nothing.
    const Variant lido =
        PegarValorCampo(GetTableNameMain(),
                        QString("CODIGOPESSOA, NUMERONF, ESPECIENF, SERIENF, %1, DATALCTOFIS, VALORCONTABIL, CODIGOESTAB%2")
                            .arg(EhRetido() ? "cast('' as VARCHAR(2)) SUBSERIENF" : "SUBSERIENF", TemDados(", ", chaveNFe)),
                        DoDocumento(), {empresa, chave});
    // A null person code is taken to mean that no document was found.
    if (!lido[0].IsNull()) {
        ChaveLctoFis = chave;
        CodigoEmpresa = empresa;
        CodigoPessoa = lido[0].AsInteger();
        NumeroNF = lido[1].AsString();
        EspecieNF = lido[2].AsString();
        SerieNF = lido[3].AsString();
        SubSerieNF = lido[4].AsString();
        DataLctoFis = lido[5].AsDateTime();
        ValorContabil = lido[6].AsFloat();
        CodigoEstab = lido[7].AsInteger();
        if (!chaveNFe.isEmpty())
            ChaveNFE = lido[8].AsString();
        // CodigoEstab must be set by now, since CarregarCFOP writes it into each row.
        LerCFOPs(empresa, chave);
    } else if (AcessoMenu) {
        SetarValorPadraoNF();
    }
    ExibirNF();
}

void TnFisDMLctoFisCabecalho::LerCFOPs(int64_t empresa, int64_t chave)
{
    std::vector<int64_t> cfops;
    // The withheld table carries CODIGOCFOP itself; the others keep it in a second table, for
    // example LCTOFISSAICFOP for LCTOFISSAI.
    const QString tabela = GetTableNameMain() + (EhRetido() ? "" : "CFOP");
    for (const auto lidos = ExecutarSQL("select distinct CODIGOCFOP from " + tabela + " where " + DoDocumento(), {empresa, chave});
         !lidos->Eof(); lidos->Next())
        cfops.push_back(lidos->Fields(0).AsInteger());
    CarregarCFOP(cfops);
}

void TnFisDMLctoFisCabecalho::CarregarCFOP(const std::vector<int64_t> &cfops)
{
    cdsCFOP.EmptyDataSet();
    for (const int64_t cfop : cfops)
        cdsCFOP.AppendRecord({CodigoEstab, cfop});
}

double TnFisDMLctoFisCabecalho::SugerirBaseCalcValorICMSprop(const QString &coluna) const
{
    // The sum is taken in the database for the current row's company and key, not for
    // ChaveLctoFis, so amounts not yet stored there don't count.
    return PegarValorCampo(GetTableNameMain() + "CFOP", "sum(" + coluna + ")", DoDocumento(),
                           {Campo("CODIGOEMPRESA").AsVariant(), Chave().AsVariant()})
        .AsFloat();
}

void TnFisDMLctoFisCabecalho::FiltrarDados()
{
    // The condition has to begin with the bare field name, because the fetch below puts the alias
    // t_t. in front of it.
    const QString condicao = AcessoMenu ? QString() : ValorParaSQL(GetFieldNameChaveLctoFis(), "=", ChaveLctoFis);
    if (!AcessoMenu && ChecarPerfCadNaoTrazNada()) {
        nClientDataSet.EmptyDataSet();
        FetchRegistros("t_t.CODIGOEMPRESA = :EMPRESA and t_t." + condicao, {CodigoEmpresaSelecao()}); // keys count within the company
    }
    // The filter is switched off while its text changes. With AcessoMenu the text is empty and the
    // filter stays off, so the rows of all loaded documents remain visible.
    nClientDataSet.SetFiltered(false);
    nClientDataSet.SetFilter(condicao);
    if (AcessoMenu)
        return;
    nClientDataSet.SetFiltered(true);
    nClientDataSet.First();
}

void TnFisDMLctoFisCabecalho::GetConfigEmpresa(TnConfigEmpresa &config) const
{
    const QString empresa = (nClientDataSet.IsEmpty() ? Selecao().Param("CodigoEmpresa") : Campo("CODIGOEMPRESA").AsVariant()).AsString();
    // The options are read once per company: the caller keeps config, and a second call for the
    // same company returns here without a query.
    if (empresa.isEmpty() || empresa == config.ChaveConfigEmp)
        return;
    const Variant opcoes = PegarValorCampo("CFGEMPRESAGEM", "USAREFERENCIAPROD, LIVROMODELO7", "CODIGOEMPRESA = :EMPRESA", {empresa});
    config = {empresa, opcoes[0].AsString() == "1", opcoes[1].AsString() == "1"};
}

// ---- the key

void TnFisDMLctoFisCabecalho::ConfigurarCampo(TField *campo)
{
    TnFisDMLctoFisDigCFOP::ConfigurarCampo(campo);
    // A null campo stands for all fields, so the key is handled then as well; a change of another
    // field ends here.
    if (!nClientDataSet.Active() || (campo && campo != &Chave()))
        return;
    EdTabStopField(Chave().FieldName, AcessoMenu);
    EdReadOnlyField(Chave().FieldName, !AcessoMenu);
    // The key has just become read-only, so a cursor standing in it is moved on.
    if (!AcessoMenu && CampoComFoco() == &Chave())
        SelecionarProximoControl();
    CarregarNF(Chave().AsInteger());
}

void TnFisDMLctoFisCabecalho::DoChaveLctoFisChange()
{
    ChecarConfigurarCampo(Chave().FieldName);
    ChecarChaveChange();
}

void TnFisDMLctoFisCabecalho::DoChaveLctoFisExit(TField &chave)
{
    if (AcessoMenu) {
        // The document is loaded first because the date checked next is the one it brings. If that
        // check raises, the field's own handler below doesn't run.
        CarregarNF(chave.AsInteger());
        ValidarPeriodoLctoFis(DataLctoFis);
    }
    if (saidaDaChave && *saidaDaChave)
        (*saidaDaChave)(chave);
}

// ---- a new row

void TnFisDMLctoFisCabecalho::ConfigurarAutoValor(TField *campo)
{
    TnFisDMLctoFisDigCFOP::ConfigurarAutoValor(campo);
    if (!nClientDataSet.Editando() || (campo && campo != &Chave()))
        return;
    if (!Importacao() && nClientDataSet.State() == dsInsert)
        SeguirDocumento();
    // An imported key of 0 becomes null, so that the lookup below, which runs for any key that
    // isn't null, doesn't search for document 0.
    if (Importacao() && !Chave().IsNull() && Chave().AsInteger() == 0)
        Chave().Clear();
    if (!Chave().IsNull() && (Campo("DATALCTOFIS").IsNull() || Campo("CODIGOESTAB").IsNull()))
        CompletarDoDocumento();
}

void TnFisDMLctoFisCabecalho::SeguirDocumento()
{
    if (Chave().IsNull() && ChaveLctoFis != 0)
        Chave() = ChaveLctoFis;
    if (Chave().IsNull())
        return;
    // The row may name another document than the header has so far: then that one's date is looked up.
    const bool doCabecalho = Chave().AsInteger() == ChaveLctoFis && DataLctoFis;
    // With the header on document 50 and the row on 51, the date is cleared here;
    // ConfigurarAutoValor then finds it empty and CompletarDoDocumento fetches date and
    // establishment of 51.
    Atribuir(Campo("DATALCTOFIS"), doCabecalho ? Variant(DataLctoFis) : Variant());
    if (doCabecalho)
        Atribuir(Campo("CODIGOESTAB"), CodigoEstab);
}

void TnFisDMLctoFisCabecalho::CompletarDoDocumento()
{
    const Variant lido =
        PegarValorCampo(GetTableNameMain(), EhRetido() ? "DATALCTOFIS, CODIGOESTAB" : "DATALCTOFIS, CODIGOESTAB, CANCELADA", DoDocumento(),
                        {Campo("CODIGOEMPRESA").AsVariant(), Chave().AsVariant()});
    if (Importacao() && ZeraValor && lido[2].AsString() == "1")
        ZerarValorDocCancelado();
    // When nothing is found the row keeps its gaps, and ValidarDado turns them into an error when
    // the row is saved.
    if (lido[0].IsNull())
        return;
    Campo("DATALCTOFIS") = lido[0];
    Campo("CODIGOESTAB") = lido[1];
}

/// A document that isn't stored yet is handed over in a context variable.
void TnFisDMLctoFisCabecalho::ReceberDocumento()
{
    // The parts are key, date, person, number, species, series, subseries, value and
    // establishment, split by semicolons. An empty text still gives one empty part, so first() is
    // valid, and a key of 0 leaves everything untouched. A shorter text is accepted: with four
    // parts the fields after the number keep their values.
    const QStringList partes = ExternalVar("gDadosAdicionaisISS").split(';');
    if (VarToIntDef(partes.first()) == 0)
        return;
    const auto ler = [&](int posicao, auto &destino, auto converter) {
        if (posicao < partes.size())
            destino = converter(partes[posicao]);
    };
    const auto inteiro = [](const QString &texto) { return VarToIntDef(texto); };
    ler(0, ChaveLctoFis, inteiro);
    ler(1, DataLctoFis, [](const QString &texto) { return StrToDateDef(texto); });
    ler(2, CodigoPessoa, inteiro);
    int posicao = 3;
    for (QString *texto : {&NumeroNF, &EspecieNF, &SerieNF, &SubSerieNF})
        ler(posicao++, *texto, std::identity());
    ler(7, ValorContabil, [](const QString &texto) { return VarToFloatDef(texto); });
    ler(8, CodigoEstab, inteiro);
    // The key is written last, so that whatever reacts to its change finds the header fields
    // already filled.
    Chave() = ChaveLctoFis;
}

void TnFisDMLctoFisCabecalho::nClientDataSetAfterInsert()
{
    TnFisDMLctoFisDigCFOP::nClientDataSetAfterInsert();
    if (Importacao())
        return;
    ReceberDocumento();
    // Remembered values go over what ReceberDocumento set, and InserirValoresAuto comes after
    // both. A null entry leaves its field alone.
    for (size_t i = 0; ControleF12 && i < oldValues.size(); ++i)
        if (!oldValues[i].IsNull())
            nClientDataSet.Fields(int(i)) = oldValues[i];
    InserirValoresAuto();
}

void TnFisDMLctoFisCabecalho::nClientDataSetAfterOpen()
{
    TnFisDMLctoFisDigCFOP::nClientDataSetAfterOpen();
    // The values are remembered by field position, which need not fit the newly opened data.
    oldValues.clear();
}

void TnFisDMLctoFisCabecalho::ArmazenarOldValues()
{
    oldValues.clear();
    for (int i = 0; ControleF12 && i < nClientDataSet.FieldCount(); ++i) {
        const TField &campo = nClientDataSet.Fields(i);
        // Fields that aren't copied get a null entry so that positions still match: with only the
        // second of three fields marked, the list is null, value, null.
        oldValues.push_back(campo.Definicao.CopiarValor ? campo.AsVariant() : Variant());
    }
}

void TnFisDMLctoFisCabecalho::actCadastrarProduto()
{
    TnDMClientDataSet *produtos = PrepararDM("TnZovDMProduto", "Digitacao");
    if (!produtos)
        return;
    // Destroys the product module on each way out below, including the early return and an
    // exception. The product code must therefore be copied into the row before the method ends.
    const auto fim = qScopeGuard([&] { DestruirDM(produtos); });
    TnFormulario &form = produtos->CriarForm();
    form.FormInsercao = form.FecharAfterPost = true;
    ShowModal(*produtos);
    // Nothing is taken over if no product was saved, or if the row is no longer being edited and
    // can't receive a value.
    if (produtos->ChaveGravada().empty() || !nClientDataSet.Editando())
        return;
    Campo("CODIGOPRODUTO") = produtos->Campo("CodigoProduto");
    EdFocusedField("CODIGOPRODUTO");
    SelecionarConteudo("CODIGOPRODUTO");
}

// ---- checks

void TnFisDMLctoFisCabecalho::ChecarArquivoMorto() const
{
    if (const TField *data = nClientDataSet.FindField("DATALCTOFIS"))
        ServicoArquivoMorto().VerificaPeriodo(Campo("CODIGOEMPRESA").AsInteger(), data->AsDateTime());
}

void TnFisDMLctoFisCabecalho::ValidarDado()
{
    ChecarArquivoMorto();
    // Runs before the other checks, so they see 0 where an amount was left empty. An empty handler
    // leaves the nulls in place.
    if (OnZerarCamposFloatNull)
        OnZerarCamposFloatNull(nClientDataSet);
    // Before the inherited checks, which end by marking assessed periods: a refused row changes nothing.
    if (Campo("DATALCTOFIS").IsNull())
        throw EnField(Chave(), "Lançamento não encontrado!");
    if (Campo("CODIGOESTAB").IsNull())
        throw EnField("CODIGOESTAB", "Lançamento não encontrado!");
    if (!Importacao())
        ValidarPeriodoLctoFis(Campo("DATALCTOFIS").AsDateTime());
    TnFisDMLctoFisDigCFOP::ValidarDado();
}

void TnFisDMLctoFisCabecalho::ValidarPeriodoLctoFis(TDateTime data) const
{
    const TDateTime inicio = Selecao().Param("DataLctoFis_MAIORIGUAL").AsDateTime(),
                    fim = Selecao().Param("DataLctoFis_MENORIGUAL").AsDateTime();
    // Both ends belong to the period: for 1 to 31 March, either date passes and 1 April raises.
    // Nothing is checked under DmMaster, without an end date, or while the header has no date.
    if (!DmMaster() && fim && DataLctoFis && (data < inicio || data > fim))
        throw EnField(Chave(), "Este lançamento encontra-se fora do período selecionado ou não existe!");
}

void TnFisDMLctoFisCabecalho::nClientDataSetBeforeEdit()
{
    TnFisDMLctoFisDigCFOP::nClientDataSetBeforeEdit();
    ChecarArquivoMorto();
}

void TnFisDMLctoFisCabecalho::nClientDataSetBeforeDelete()
{
    // Checked before the inherited step, so a refusal leaves that step undone.
    ChecarArquivoMorto();
    TnFisDMLctoFisDigCFOP::nClientDataSetBeforeDelete();
}

// ---- after a post

void TnFisDMLctoFisCabecalho::nClientDataSetAfterPost()
{
    // The values are taken while the saved row is still the current one; VerificarClose may move
    // to another.
    ArmazenarOldValues();
    AtualizarStatusLcto(); // first: the line stays saved when its accounting fails
    TnFisDMLctoFisDigCFOP::nClientDataSetAfterPost();
    if (!AcessoMenu)
        VerificarClose();
}

bool TnFisDMLctoFisCabecalho::PodeAtualizarStatusLcto() const
{
    // Only a modified line stamps the document; an inserted or deleted one doesn't, nor does a
    // post that left Aplicado unset.
    return Aplicado && Aplicado->Tipo == ukModify && (AcessoMenu || AcessoMenuLcto || DmMaster());
}

QString TnFisDMLctoFisCabecalho::GetSQLAtualizarStatusLcto() const
{
    const int usuario = nDMConexao.CodigoUsuario;
    // Aplicado must be set, or value() throws, so PodeAtualizarStatusLcto has to be asked first.
    // User code 0 is written as null. All values go into one arg call, so a percent sign inside
    // one of them isn't taken for a placeholder.
    return QString("update %1 set CODIGOUSUARIO = %2, DATAHORALCTOFIS = %3, ORIGEMDADO = 2 where CODIGOEMPRESA = %4 and %5 = %6")
        .arg(GetTableNameMain(), ValorParaSQL(usuario ? Variant(usuario) : Variant()), ValorParaSQL(Now(), ftTimeStamp),
             ValorParaSQL(Aplicado.value().Empresa), GetFieldNameChaveLctoFis(), ValorParaSQL(Aplicado->Chave));
}

void TnFisDMLctoFisCabecalho::AtualizarStatusLcto()
{
    if (!PodeAtualizarStatusLcto())
        return;
    try {
        // Only a database error is softened into a warning, after which the rest of the post goes
        // on; other exceptions pass through.
        ExecutarSQLDireto(GetSQLAtualizarStatusLcto());
    } catch (const EDatabaseError &erro) {
        nMessageDlg("O registro foi gravado, mas não foi possível anotar no documento quem o alterou.\r\n" + erro.Message(), mtWarning);
    }
}

void TnFisDMLctoFisCabecalho::VerificarClose()
{
    TnFormulario *form = GetFormInsercao() ? GetFFormClose() : nullptr;
    if (!form)
        return;
    nClientDataSet.Post();
    const QStringList campos = SepararNomes(GetFieldNameCalculoClose());
    double total = 0;
    // Rounding after each addition keeps floating-point residue from spoiling the exact comparison
    // below.
    for (const QString &campo : campos)
        total = RoundValor(total + nClientDataSet.Agregar("SUM(" + campo + ")").AsFloat());
    nClientDataSet.Last();
    // Lines adding up to 80 for a document of 100 keep the form open, and another 20 closes it.
    // With no fields to sum, the form closes after the first post that gets here.
    if (!campos.isEmpty() && total != RoundValor(ValorContabil))
        return;
    form->Fechar();
}

}
