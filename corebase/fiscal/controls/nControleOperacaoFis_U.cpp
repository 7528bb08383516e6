/*
 * Decides which fiscal operations a form admits and offers them in a grouped list, opened by a
 * click or by a search of the descriptions. CriarControleOperacao hooks the fields; from then on,
 * text typed into CodigoOperacao runs through DoSetText. List, typing and the check of the row
 * meet in Admite, while exceptions are tested before it in ValidarOperacao, and ranges outside it
 * by the list and by ValidarOperacaoGrupo. Rows are positional values, so the columns and the rows
 * must keep one order. The handlers left on the fields test whether the control still lives and
 * otherwise do only what the earlier handler did.
 */
#include "nControleOperacaoFis_U.h"
#include "nControleConsulta_U.h"
#include "nFisSConsts.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilICMSAL_U.h"
#include "nUtilICMSPR_U.h"
#include "nUtilICMSRS_U.h"
#include "nUtilICMSSC_U.h"
#include <QRegularExpression>

using namespace nControleConsulta_U;

namespace nControleOperacaoFis_U {
namespace {

constexpr const char *Operacoes = "TnFisDCOperacaoFis", *Grupos = "TnFisDCGruOperacaoFis", *Itens = "TnFisDCOperacaoFisItem";
constexpr const char *SoOrganiza = "Este registro é somente para organização da consulta e não possui código de operação complementar.";

/// The columns of the list of operations, as far as they are read back.
enum { Classificacao = 1, Descricao = 3 };

QString ComZeros(int64_t numero, int digitos) { return PreencherEsquerda(QString::number(numero), digitos); }

/// The options that have a say on the operation in this state, if any.
nUtilICMS_U::TnUtilICMSOperacoes *OpcoesDaOperacao(const QString &estado, int64_t codigo)
{
    // Both ends count. Some spans hold in any state and others only in their own: 1250 goes to the
    // options of SC even for PR, while 600 does so only for SC. A null result means that no option
    // restricts the operation.
    const auto entre = [&](int64_t de, int64_t ate) { return codigo >= de && codigo <= ate; };
    if ((estado == "SC" && entre(567, 999)) || entre(1200, 1370))
        return &nUtilICMSSC_U::ControleICMSSC();
    if ((estado == "RS" && entre(1501, 1548)) || entre(1400, 1453))
        return &nUtilICMSRS_U::ControleICMSRS();
    if (estado == "PR" && entre(1630, 1726))
        return &nUtilICMSPR_U::ControleICMSPR();
    return estado == "AL" && entre(5500, 6000) ? &nUtilICMSAL_U::ControleICMSAL() : nullptr;
}

std::set<int64_t> CodigosDoFiltro(const QString &filtro)
{
    // A number is read only when a semicolon follows it, so "567;1200;" gives both and "567;1200"
    // gives just 567.
    static const QRegularExpression codigo(R"((\d+);)");
    std::set<int64_t> codigos;
    for (const QRegularExpressionMatch &achado : codigo.globalMatch(filtro))
        codigos.insert(achado.captured(1).toLongLong());
    return codigos;
}

/// Group 20 holds the annexes of Rio Grande do Sul, which have headings of their own.
void InserirTitulosAnexosRS(std::vector<VariantList> &linhas)
{
    constexpr std::pair<const char *, const char *> Anexos[] = {{"Anexo 501", "Anexo Va (RS)"},
                                                                {"Anexo 502", "Anexo Vb (RS)"},
                                                                {"Anexo II", "Anexo II (RS)"},
                                                                {"Anexo III", "Anexo III (RS)"},
                                                                {"Anexo VI", "Anexo VI (RS)"}};
    // The character after the prefix must not be a letter or digit, so "Anexo II" doesn't claim
    // the rows of "Anexo III". At the end of the text mid gives an empty string, which passes too.
    const auto doAnexo = [](const QString &classificacao, const QString &anexo) {
        return classificacao.startsWith(anexo) && !classificacao.mid(anexo.size(), 1).contains(QRegularExpression("[[:alnum:]]"));
    };
    // A heading is added only if some row already in the list belongs to the annex, so the
    // operations must be there first. It has type 2 like them and the annex as its classification,
    // which sorts it among the rows of group 20, and it has no operation code.
    for (const auto &anexo : Anexos)
        if (std::ranges::any_of(linhas, [&](const VariantList &linha) { return doAnexo(linha[Classificacao].AsString(), anexo.first); }))
            linhas.push_back({2, anexo.first, {}, anexo.second, {}, "20"});
}

void Ligar(TField &campo, bool sim)
{
    campo.Definicao.Enabled = sim;
    campo.DataSet().AvisarConfiguracao(campo);
}

}

TnControleOperacaoFis::~TnControleOperacaoFis()
{
    // They are released even if this control never used them. A pointer from OpcoesDaOperacao must
    // therefore not be kept; ValidarOperacaoOpcaoICMS fetches it for each check.
    nUtilICMSSC_U::ControleICMSSCDestroy();
    nUtilICMSRS_U::ControleICMSRSDestroy();
    nUtilICMSPR_U::ControleICMSPRDestroy();
    nUtilICMSAL_U::ControleICMSALDestroy();
}

// ---- the fields

void TnControleOperacaoFis::ValidarConfigControleOperacao() const
{
    if (!Operacao())
        throw Exception("É ncessário informar o TnControleOperacaoFis.FCodigoOperacao ou TnControleOperacaoFis.FFrameOperacaoFis!");
}

void TnControleOperacaoFis::CriarControleOperacao()
{
    // Must come first, since the next step dereferences the field.
    ValidarConfigControleOperacao();
    ConfigurarControleCodigoOperacao();
    if (Item())
        ConfigurarControleCodigoItem();
}

void TnControleOperacaoFis::ConfigurarControleCodigoOperacao()
{
    eventos.AoClicar(*Operacao(), [this] { nSpeedButtonImpostoClick(); });
    // Tag 1 marks a field whose OnSetText is already wrapped. Without it a second call would wrap
    // the handler in itself, and each typed text would be checked twice. A parameter in
    // FrameOperacaoFis gets only the click.
    if (!CodigoOperacao || std::exchange(CodigoOperacao->Definicao.Tag, 1) == 1)
        return;
    setTextAnterior = CodigoOperacao->OnSetText;
    if (!setTextAnterior)
        setTextAnterior = [](TField &campo, const QString &texto) { campo = texto.isEmpty() ? Variant() : Variant(texto); };
    // The earlier handler is captured by copy because the member goes with the control, while the
    // field may live on and still needs a way to store its text.
    CodigoOperacao->OnSetText = [this, vivo = eventos.Vivo(), anterior = setTextAnterior](TField &campo, const QString &texto) {
        vivo.expired() ? anterior(campo, texto) : DoSetText(campo, texto);
    };
}

void TnControleOperacaoFis::ConfigurarControleCodigoItem()
{
    eventos.AoClicar(*Item(), [this] { nSpeedButtonItemClick(); });
    // Hooks a dataset once: seguido takes the present one and is compared with the one before.
    // Repeated calls would otherwise lengthen the chain of AfterScroll handlers each time.
    if (!CodigoItem || std::exchange(seguido, &CodigoItem->DataSet()) == &CodigoItem->DataSet())
        return;
    TnClientDataSet::Evento &aoRolar = CodigoItem->DataSet().AfterScroll;
    // The earlier handler is copied into the new one before being overwritten, and runs first.
    aoRolar = [this, vivo = eventos.Vivo(), anterior = aoRolar](TnClientDataSet &dados) {
        if (anterior)
            anterior(dados);
        if (!vivo.expired())
            ConfigurarFieldItem();
    };
}

void TnControleOperacaoFis::ConfigurarFieldItem()
{
    if (!Item() || !CodigoOperacao)
        return;
    // With no operation yet, an item of the grid stays open, because choosing one in
    // nSpeedButtonItemClick also fills in the operation.
    if (CodigoOperacao->IsNull())
        return Ligar(*Item(), CodigoItem != nullptr);
    bool temItens = false;
    if (CodigoItem) {
        TnRegistro itens(Itens);
        itens.ForEach([&] { temItens |= itens["CODIGOOPERACAOFIS"].AsInteger() == CodigoOperacao->AsInteger(); });
    }
    // This also runs on scrolling, so the item is set to 0 only while the row is being edited;
    // moving through rows must not change them.
    if (!temItens && Item()->DataSet().Editando())
        *Item() = 0;
    Ligar(*Item(), temItens);
}

// ---- what is admitted

void TnControleOperacaoFis::LimparRange()
{
    faixa = {};
    faixas.clear();
}

bool TnControleOperacaoFis::VerifOperacaoNoRange(int64_t codigo) const
{
    // The single range needs the test of Definida because its unset bounds are both -1, which
    // would admit the code -1. With a bound of -1, as in AddRange(-1, 500), it counts as not set.
    return (faixa.Definida() && faixa.Tem(codigo)) || std::ranges::any_of(faixas, [&](const TnFaixa &uma) { return uma.Tem(codigo); });
}

bool TnControleOperacaoFis::EhOperacaoTotalizadora(int64_t codigo)
{
    return std::ranges::count(nFisSConsts::SF_LstOpTotalizadorasDemonstrativo, codigo) > 0;
}

bool TnControleOperacaoFis::Admite(bool cfop, bool complementar, bool outra, const QString &grupo, int64_t codigo) const
{
    // The order decides. With code 567 and no groups, 567 passes here and 568 fails at the next
    // test. With group "71" added, the operations of that group go on to the flags and states, and
    // 567 still passes at once.
    if (codigos.contains(codigo))
        return true;
    if (grupos.empty() ? !codigos.empty() : !grupos.contains(grupo))
        return false;
    // With LancaCFOP and LancaOutraOper on, an operation that posts only the complementary part is
    // refused; one that posts a CFOP passes whatever its other flags are.
    if ((LancaCFOP || LancaOperCompl || LancaOutraOper) && !(LancaCFOP && cfop) && !(LancaOperCompl && complementar)
        && !(LancaOutraOper && outra))
        return false;
    // The ICMS option is looked at only while the filter by state is on; FiltrarOpcaoICMS by
    // itself changes nothing.
    return !FiltroEstadoAtivo || (ValidarOperacaoEstado(grupo) && (!FiltrarOpcaoICMS || ValidarOperacaoOpcaoICMS(codigo)));
}

bool TnControleOperacaoFis::ValidarOperacaoGrupo() const
{
    ValidarConfigControleOperacao();
    if (Operacao()->AsString().isEmpty() && !Operacao()->Required)
        return true;
    const int64_t codigo = VarToIntDef(Operacao()->AsVariant());
    TnRegistro operacao(Operacoes);
    // An operation missing from the registry is invalid. The ranges bind here only while there are
    // no single codes. Achar must come before the columns are read, since it places the registry
    // on the operation.
    if (!operacao.Achar({codigo}) || (VerifTemRangeSetado() && !VerifOperacaoNoRange(codigo) && codigos.empty()))
        return false;
    const auto lanca = [&](const char *coluna) { return VarToIntDef(operacao[coluna].AsVariant()) != 0; };
    return Admite(lanca("LANCACFOP"), lanca("LANCAOPECOMPL"), lanca("LANCAOUTRAOPE"), operacao["CODIGOGRUOPERACAOFIS"].AsString(), codigo);
}

bool TnControleOperacaoFis::ValidarOperacao(const QString &lancaCFOP, const QString &lancaOpeCompl, const QString &lancaOutraOpe,
                                            const QString &grupo, const QString &codigo) const
{
    const int64_t numero = VarToIntDef(codigo);
    // Exceptions are tested first and so win even over a code added with AddCodigoOperacao.
    return !excecoes.contains(numero) && Admite(lancaCFOP != "0", lancaOpeCompl != "0", lancaOutraOpe != "0", grupo, numero);
}

bool TnControleOperacaoFis::ValidarOperacao(const TnRegistro &operacao) const
{
    return ValidarOperacao(operacao["LANCACFOP"].AsString(), operacao["LANCAOPECOMPL"].AsString(), operacao["LANCAOUTRAOPE"].AsString(),
                           operacao["CODIGOGRUOPERACAOFIS"].AsString(), operacao["CODIGOOPERACAOFIS"].AsString());
}

bool TnControleOperacaoFis::ValidarOperacaoEstado(const QString &codigoGrupo) const
{
    if (estados.empty())
        return true;
    TnRegistro grupo(Grupos);
    // A group that isn't found is treated like one without a state, and passes.
    const QString estado = grupo.Achar({VarToIntDef(codigoGrupo)}) ? grupo["SIGLAESTADO"].AsString() : QString();
    return estado.isEmpty() || estados.contains(estado);
}

bool TnControleOperacaoFis::ValidarOperacaoOpcaoICMS(int64_t codigo) const
{
    const int64_t empresa = VarToIntDef(ExternalVar("gCodigoEmpresa")), estab = VarToIntDef(ExternalVar("gCodigoEstab"));
    // The option is asked only with exactly one state and with company and establishment known. In
    // any other case, or where the code lies in no span of OpcoesDaOperacao, the operation passes.
    auto *icms = estados.size() == 1 && empresa != 0 && estab != 0 ? OpcoesDaOperacao(*estados.begin(), codigo) : nullptr;
    if (!icms)
        return true;
    // The options object is shared and may hold the values of an earlier question, so all its
    // inputs are set before it is asked.
    icms->LimparChaveOld();
    icms->CodigoEmpresa = empresa;
    icms->CodigoEstab = estab;
    icms->DataOpcao = Selecao().Param(Selecao().Tem("gDataInicialAtivo") ? "gDataInicialAtivo" : "DataLctoFis_MAIORIGUAL").AsDateTime();
    icms->CodigoOperacaoFis = codigo;
    return icms->EhOptante() && icms->ValidarCodigoOperacaoFis();
}

// ---- the list of operations

std::unique_ptr<TnFrmListaAgrupada> TnControleOperacaoFis::CriarCDS(const QString &procurado)
{
    auto frm = std::make_unique<TnLista>("Consulta: Operações Diversas", "CODIGOOPERACAO", SoOrganiza);
    // The order of the columns is that of the values in LinhasDasOperacoes, Listar and
    // InserirTitulosAnexosRS, and the enum above counts by it from 0. A column put in between
    // means changing all of them.
    frm->Coluna("TIPOGRUPOOPERACAO", ftSmallint);
    frm->Coluna("GRUPOOPERACAO", ftString, 30, "Grupo", 20);
    frm->Coluna("CODIGOLANCAMENTO", ftString, 50, "Código", 15).Visible = procurado.isEmpty() && ValidarGrupoECF();
    frm->Coluna("DESCRICAO", ftString, 255, "Descrição");
    frm->Coluna("CODIGOOPERACAO", ftLargeint, 0, "Operação", 15);
    frm->Coluna("GRUPO", ftString, 10);
    frm->Coluna("CODIGOLANCAMENTOORDENACAO", ftFloat);
    frm->nClientDataSet.CreateDataSet();
    // Within a group, type 1 puts the heading before the operations, which have type 2. They
    // follow by classification, then by the ECF line as a number.
    frm->nClientDataSet.SetIndexFieldNames("GRUPO;TIPOGRUPOOPERACAO;GRUPOOPERACAO;CODIGOLANCAMENTOORDENACAO;CODIGOOPERACAO");
    // Takes the plain pointer because the unique_ptr is moved to the caller. The list owns this
    // handler, so that pointer holds as long as the handler does, but the control must outlive the
    // list.
    frm->OnRefresh = [this, lista = frm.get(), procurado] { actRefresh(*lista, procurado); };
    return frm;
}

void TnControleOperacaoFis::CarregarCdsECFOperacaoFis()
{
    // Emptied first, so that operations no longer in the table lose their line. The rows then come
    // oldest first, and each assignment overwrites the one before.
    lancamentosECF.clear();
    // Of several layouts the latest counts.
    const auto linhas = ExecutarSQL("select CODIGOOPERACAOFIS, CODIGOLANCAMENTO from ECFOPERACAOFIS order by COMPETENCIA, VERSAOVALIDADOR");
    linhas->ForEach([&] { lancamentosECF[linhas->Fields(0).AsInteger()] = linhas->Fields(1).AsString(); });
}

std::vector<VariantList> TnControleOperacaoFis::LinhasDasOperacoes(bool reler, bool comECF, std::set<int64_t> &usados) const
{
    const std::set<int64_t> doCFOP = CodigosDoFiltro(FiltroCFOPCompl);
    std::vector<VariantList> linhas;
    TnRegistro operacao(Operacoes, reler);
    operacao.ForEach([&] {
        const int64_t codigo = operacao["CODIGOOPERACAOFIS"].AsInteger(), grupo = operacao["CODIGOGRUOPERACAOFIS"].AsInteger();
        if ((FiltrarCFOPCompl && !doCFOP.contains(codigo)) || (VerifTemRangeSetado() && !VerifOperacaoNoRange(codigo))
            || !ValidarOperacao(operacao))
            return;
        // Tells Listar which groups need a heading; a group whose operations are all filtered out
        // gets none.
        usados.insert(grupo);
        QString classificacao = operacao["CLASSIFOPERACAOFIS"].AsString();
        // Group 7 and code 567 give "07.00567". The zeros make the order of the text that of the
        // numbers.
        if (classificacao.isEmpty())
            classificacao = ComZeros(grupo, 2) + "." + ComZeros(codigo, 5);
        const QString ecf = comECF && lancamentosECF.contains(codigo) ? lancamentosECF.at(codigo) : QString();
        // The ECF line is stored a second time as a number, with a comma for StrToFloat, because
        // as text "10" would come before "9". Without a line the value stays null.
        linhas.push_back({2, classificacao, ecf, operacao["DESCROPERACAOFIS"].AsVariant(), codigo, ComZeros(grupo, 2),
                          ecf.isEmpty() ? Variant() : Variant(StrToFloat(QString(ecf).replace('.', ',')))});
    });
    return linhas;
}

void TnControleOperacaoFis::Listar(TnLista &frm, bool reler, const QString &procurado)
{
    const bool todas = procurado.isEmpty();
    if (todas && ValidarGrupoECF())
        CarregarCdsECFOperacaoFis();
    TnRegistro titulos(Grupos, reler);
    std::set<int64_t> usados;
    // Must run after the ECF lines are loaded, which it reads, and before the headings, which
    // depend on the groups it collects in usados.
    std::vector<VariantList> linhas = LinhasDasOperacoes(reler, todas, usados);
    titulos.ForEach([&] {
        const int64_t grupo = titulos["CODIGOGRUOPERACAOFIS"].AsInteger();
        if (!usados.contains(grupo))
            return;
        linhas.push_back({1, ComZeros(grupo, 2), {}, titulos["DESCRGRUOPERACAOFIS"].AsVariant(), {}, ComZeros(grupo, 2)});
        if (grupo == 20)
            InserirTitulosAnexosRS(linhas);
    });
    // Only the description is compared, without regard to case.
    if (!todas)
        std::erase_if(linhas,
                      [&](const VariantList &linha) { return !ContemSemCaixa(linha[Descricao].AsString().toUtf8(), procurado.toUtf8()); });
    // -1 stands for no current operation, as in a search or when the field has no number.
    const int64_t atual = todas && Operacao() ? VarToIntDef(Operacao()->AsVariant(), -1) : -1;
    frm.Preencher(linhas, "CODIGOOPERACAO", atual);
}

void TnControleOperacaoFis::nSpeedButtonImpostoClick()
{
    ValidarConfigControleOperacao();
    const auto frm = CriarCDS();
    Listar(*frm, false, {});
    if (frm->ShowModal())
        Digitar(*Operacao(), frm->Campo("CODIGOOPERACAO").AsString());
}

void TnControleOperacaoFis::Procurar(TField &campo, const QString &texto)
{
    const auto frm = CriarCDS(texto);
    Listar(*frm, false, texto);
    if (frm->nClientDataSet.IsEmpty()) {
        // Cleared before the exception, so the former operation doesn't stay behind a text that
        // found nothing.
        campo.Clear();
        throw Exception("Quadro: Operação\r\nRegistro não encontrado.");
    }
    // A single hit is taken without showing the list. Closing the list without a choice leaves the
    // field null.
    const bool escolhida = frm->nClientDataSet.RecordCount() == 1 || frm->ShowModal();
    campo = escolhida ? frm->Campo("CODIGOOPERACAO").AsVariant() : Variant();
}

void TnControleOperacaoFis::DoSetText(TField &campo, const QString &texto)
{
    // Any character that LimparStrToInteger drops makes the text a search. An empty text is stored
    // without a check, which clears the field.
    if (texto != LimparStrToInteger(texto)) {
        Procurar(campo, texto);
    } else {
        // One that doesn't exist is left to the check of the row.
        if (TnRegistro operacao(Operacoes); !texto.isEmpty() && operacao.Achar({VarToIntDef(texto)}) && !ValidarOperacao(operacao))
            throw Exception("Valor do campo " + campo.Caption() + " é inválido!");
        // Empty when this method is called on a control that hasn't wrapped the field's handler.
        if (setTextAnterior)
            setTextAnterior(campo, texto);
        else
            campo = texto;
    }
    // Comes last because the item depends on the operation just stored; a refused text throws
    // before this.
    ConfigurarFieldItem();
}

// ---- the list of items

std::unique_ptr<TnFrmListaAgrupada> TnControleOperacaoFis::CriarCDSItem()
{
    auto frm = std::make_unique<TnLista>("Consulta: Itens das Operações", "CODIGOITEM", SoOrganiza);
    frm->Coluna("CODIGOOPERACAOFIS", ftLargeint, 0, "Operação", 10);
    frm->Coluna("DESCRITEM", ftString, 150, "Descrição");
    frm->Coluna("CODIGOITEM", ftSmallint, 0, "Item", 10);
    frm->nClientDataSet.CreateDataSet();
    frm->nClientDataSet.SetIndexFieldNames("CODIGOOPERACAOFIS;CODIGOITEM");
    frm->OnRefresh = [this, lista = frm.get()] { actRefreshItem(*lista); };
    return frm;
}

void TnControleOperacaoFis::CarregarItens(TnLista &frm) const
{
    // 0 means no operation, and then the items of all operations are listed.
    const int64_t escolhida = Operacao() ? VarToIntDef(Operacao()->AsVariant()) : 0;
    std::vector<VariantList> linhas;
    std::set<int64_t> usadas;
    TnRegistro item(Itens, true), operacao(Operacoes);
    item.ForEach([&] {
        const int64_t codigo = item["CODIGOOPERACAOFIS"].AsInteger();
        if (escolhida != 0 && codigo != escolhida)
            return;
        // The insertion succeeds only at the first item of an operation, which gives each one
        // heading. The heading has no item code and so can't stand for a choice.
        if (usadas.insert(codigo).second)
            linhas.push_back({codigo, operacao.Achar({codigo}) ? operacao["DESCROPERACAOFIS"].AsVariant() : Variant()});
        linhas.push_back({codigo, item["DESCRITEM"].AsVariant(), item["CODIGOITEM"].AsVariant()});
    });
    const int64_t atual = Item() ? VarToIntDef(Item()->AsVariant()) : 0;
    // An item of 0 is what ConfigurarFieldItem writes for none, so it is passed as null and no row
    // is looked for.
    frm.Preencher(linhas, "CODIGOITEM", atual != 0 ? Variant(atual) : Variant());
}

void TnControleOperacaoFis::nSpeedButtonItemClick()
{
    if (!Item())
        return;
    const auto frm = CriarCDSItem();
    CarregarItens(*frm);
    if (!frm->ShowModal())
        return;
    if (Operacao() && Operacao()->AsString().isEmpty()) // first, since it may be refused
        Digitar(*Operacao(), frm->Campo("CODIGOOPERACAOFIS").AsString());
    Digitar(*Item(), frm->Campo("CODIGOITEM").AsString());
}

}
