/*
 * Splits an accounting entry over cost centres, by hand or by the percentages stored for the
 * account. The public fields describe the side in hand and have to be set before rows are loaded,
 * generated or deleted. Changes to several rows go through EmLote(), which suspends the rules for
 * typed rows, writes once at the end and takes everything back on failure. Automatic rows come
 * from Partes(), and Acertar() then fits them around the typed ones. The last methods work on
 * whichever entry their parameters name, partly with direct SQL.
 */
#include "nCtbDMLctoGer_U.h"
#include "nConfirma.h"
#include "nCtbRotinas.h"
#include "nCtbSConsts.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nSemControles.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilMascara.h"
#include "nUtilOpcaoMoedaFuncional_U.h"
#include "nSQLTexto.h"
#include <QScopeGuard>
#include <QScopedValueRollback>

using namespace nCtbDMRateio_U;
using namespace nCtbRateio;
using namespace nCtbSConsts;
using nUtilOpcaoMoedaFuncional_U::ControleOpcaoMoedaFuncional;

namespace nCtbDMLctoGer_U {

namespace {

// The values of ORIGEMDADO. Only automatic rows are replaced when the split is generated again.
enum { Automatico = 1, Digitado = 2, Importado = 3 };
// The values are passed by position: company first, then the entry's key.
const QString DoLancamento = "CODIGOEMPRESA = :pCodigoEmpresa and CHAVELCTOCTB = :pChaveLctoCtb";

}

TnCtbDMLctoGer::TnCtbDMLctoGer() : TnCtbDMRateio("LCTOGER", "VALORLCTOGER", nCtbSDiferencaEntreLctoGerencialEContabil) {}

TInfoLctoCtb TnCtbDMLctoGer::Lado() const { return {CodigoEmpresa, ChaveLctoCtb, DataLctoCtb, ContaCtb, {}, NaturLctoCtb, ValorLctoCtb}; }

void TnCtbDMLctoGer::DataModuleCreate()
{
    TnCtbDMRateio::DataModuleCreate();
    // The inherited handler writes after each change. It is held back during a batch, which writes
    // once at the end, and while the caller applies the updates itself.
    nClientDataSet.OnGravar = [this, gravar = nClientDataSet.OnGravar](TnClientDataSet &dados) {
        if (!ApplyUpdatesManual && !emLote)
            gravar(dados);
    };
    PegarDefinicao("CODIGOCENTROCUSTO").OnFiltrarLink = [this](const TField &, QString &condicao) {
        if (!Importacao())
            Add(condicao, ProcurarConta(), " and ");
    };
    // The handlers run long after this method has ended. Both names refer to the fields
    // themselves; as local copies they would be gone by then.
    TField &reais = Campo("VALORLCTOGER"), &moeda = Campo("VALORLCTOGERMOEDA");
    moeda.OnSetText = [&, this](TField &, const QString &texto) {
        moeda = Trim(texto).isEmpty() ? Variant() : StrToFloat(texto);
        // NaMoeda() serves only as a test here: null means that no currency applies. At a rate of
        // 5, typing 10 in the currency sets 50 in reais.
        if (!moeda.IsNull() && !NaMoeda(Lado(), 0).IsNull())
            reais = RoundValor(moeda.AsFloat() * ValorCotacaoMoeda);
    };
    reais.OnSetText = [&, this](TField &, const QString &texto) {
        reais = Trim(texto).isEmpty() ? Variant() : StrToFloat(texto);
        // The other way round: 50 in reais gives 10 at a rate of 5. Without a currency the second
        // value is left alone.
        if (const Variant valor = NaMoeda(Lado(), reais.AsFloat()); !valor.IsNull())
            moeda = valor;
    };
}

void TnCtbDMLctoGer::DepoisConfigurar(TnFormulario &form)
{
    TnCtbDMRateio::DepoisConfigurar(form);
    const bool usaMoeda = UsaMoeda(CodigoEmpresa, DataLctoCtb);
    // The symbol comes from the same option object that UsaMoeda() has just set to this company
    // and date, so the order matters.
    if (usaMoeda)
        Campo("VALORLCTOGERMOEDA").DisplayLabel = "Valor " + ControleOpcaoMoedaFuncional().CifraOuSimbolo();
    EdVisibleField("VALORLCTOGERMOEDA", usaMoeda);
    form.CriarToolButton("Consulta rateios", "Consulta dos rateios automático para conta contábil", "Ctrl+F6",
                         [this] { actConsultaPercAutoExecute(); });
}

// ---- the account and the currency

int64_t TnCtbDMLctoGer::Conta() const { return ContaCtb != 0 ? ContaCtb : Campo("CONTACTB").AsInteger(); }

// The option object is shared, so company, branch and date are set on each call before it is
// asked. Without a company or a date the answer is no, and the option isn't consulted.
bool TnCtbDMLctoGer::UsaMoeda(int64_t empresa, TDateTime data) const
{
    auto &opcao = ControleOpcaoMoedaFuncional();
    opcao.CodigoEmpresa = empresa;
    opcao.CodigoEstab = CodigoEstab;
    opcao.DataOpcao = data;
    return empresa != 0 && data && opcao.UtilizaMoedaFunc();
}

// Null means that there is no value in the currency, which differs from a value of 0. The rate is
// tested before it divides: 100 at 5.25 gives 19.05, at a rate of 0 null.
Variant TnCtbDMLctoGer::NaMoeda(const TInfoLctoCtb &lado, double reais) const
{
    return ValorCotacaoMoeda > 0 && UsaMoeda(lado.CodigoEmpresa, lado.DataLctoCtb) ? Variant(RoundValor(reais / ValorCotacaoMoeda))
                                                                                   : Variant();
}

// ---- a row

void TnCtbDMLctoGer::nClientDataSetNewRecord()
{
    // Parts of the entry that aren't known are left empty on the row instead of being filled with
    // 0.
    for (const auto &[campo, valor] : {std::pair("CODIGOEMPRESA", CodigoEmpresa),
                                       {"CHAVELCTOCTB", ChaveLctoCtb},
                                       {"NATURLCTOCTB", NaturLctoCtb},
                                       {"CONTACTB", ContaCtb}})
        if (valor != 0)
            Campo(campo) = valor;
    if (DataLctoCtb)
        Campo("DATALCTOCTB") = DataLctoCtb;
    // A new row proposes what is still unshared. Batches fill in their own values, and without an
    // entry value there is nothing to propose.
    if (!EhCloud() && !emLote && ValorLctoCtb != 0) {
        Campo("VALORLCTOGER") = Restante();
        Campo("VALORLCTOGERMOEDA") = NaMoeda(Lado(), Restante());
    }
}

// An automatic row that a person changes becomes a typed one, so a later regeneration keeps it. A
// row merely opened for editing keeps its origin, and batches set theirs themselves.
void TnCtbDMLctoGer::ConfigurarAutoValor(TField *campo)
{
    TnCtbDMRateio::ConfigurarAutoValor(campo);
    if (!campo && !emLote && nClientDataSet.Editando() && (nClientDataSet.State() == dsInsert || nClientDataSet.Modified()))
        Campo("ORIGEMDADO") = Importacao() ? Importado : Digitado;
}

// Builds a filter with the cost centres linked to the account. A linked centre of type 1 also
// brings in those below its classification. If the account has no links, the levels of its
// classification are cut off one by one until an account above it has some. An empty text means
// that no links were found, and so no restriction.
QString TnCtbDMLctoGer::ProcurarConta() const
{
    const QString consulta =
        "select distinct F.CODIGOCENTROCUSTO from PLANOESPEC PS join PLESPECCENCUSRELAC P on P.CODIGOEMPRESA = PS.CODIGOEMPRESA and P.CONTACTB = PS.CONTACTB "
        "join CENTROCUSTO C on C.CODIGOEMPRESA = P.CODIGOEMPRESA and C.CODIGOCENTROCUSTO = P.CODIGOCENTROCUSTO "
        "join CENTROCUSTO F on F.CODIGOEMPRESA = C.CODIGOEMPRESA and (F.CODIGOCENTROCUSTO = C.CODIGOCENTROCUSTO "
        "or C.TIPOCENTROCUSTO = 1 and "
        + SqlNoGrupo("F.CLASSIFCENTROCUSTO", "C.CLASSIFCENTROCUSTO") + ") where PS.CODIGOEMPRESA = :EMPRESA and ";
    auto centros = ExecutarSQL(consulta + "PS.CONTACTB = :CONTA", {Empresa(), Conta()});
    // The account itself was tried above, so the loop drops a level before its first query: from
    // three levels it goes to two, then to one. An empty classification ends it.
    for (QString classif = nCtbRotinas::PegarClassifConta(Empresa(), Conta());
         centros->IsEmpty() && !(classif = RetirarUltimoNivelClassificacao(classif)).isEmpty();)
        centros = ExecutarSQL(consulta + "PS.CLASSIFCONTA = :CLASSIF", {Empresa(), classif});
    return centros->IsEmpty() ? QString()
                              : FilterInterval("CODIGOCENTROCUSTO", MontarInclusao(GetFieldRecordValues(*centros, "CODIGOCENTROCUSTO")));
}

void TnCtbDMLctoGer::ValidarDado()
{
    TnCtbDMRateio::ValidarDado();
    const TField &centro = Campo("CODIGOCENTROCUSTO"), &valor = Campo("VALORLCTOGER");
    // Over HTTP the row itself says which entry it belongs to. This has to come before
    // ProcurarConta(), which looks up the account in hand.
    if (EhHttp()) {
        CodigoEmpresa = Campo("CODIGOEMPRESA").AsInteger();
        ChaveLctoCtb = Campo("CHAVELCTOCTB").AsInteger();
        NaturLctoCtb = Campo("NATURLCTOCTB").AsInteger();
        ContaCtb = Campo("CONTACTB").AsInteger();
        DataLctoCtb = Campo("DATALCTOCTB").AsDateTime();
    }
    const QString doCentro = "CODIGOEMPRESA = :EMPRESA and CODIGOCENTROCUSTO = :CENTRO";
    if (!Importacao() && !PegarTemRegistro("CENTROCUSTO", doCentro + TemDados(" and ", ProcurarConta()), {Empresa(), centro.AsVariant()}))
        throw EnField(valor, "O Centro de Custo informado para esta tabela contábil, é diferente do configurado!");
    if (!UsaCentroCusto())
        throw EnField(centro, nCtbSEmpresaNaoUsaCentroCusto);
    if (DataInicialCentroCusto() > Campo("DATALCTOCTB").AsDateTime())
        throw EnField(centro, nCtbSDataCentroCustoInicial);
    // Zero is refused as well as a negative value; the side is told by NATURLCTOCTB, not by the
    // sign.
    if (valor.AsFloat() <= 0)
        throw EnField(valor, nCtbSLctoDebCredZerado);
    // Type 1 is a group, which can't take values itself. A centre that doesn't exist gives null
    // and is refused the same way.
    if (const Variant tipo = PegarValorCampo("CENTROCUSTO", "TIPOCENTROCUSTO", doCentro, {Empresa(), centro.AsVariant()});
        tipo.IsNull() || tipo.AsInteger() == 1)
        throw EnField(centro, nCtbSTipoCentroCustoSintetico + (Importacao() ? " Centro de Custo = " + centro.AsString() : QString()));
    VerificarLimiteUsuario();
    if (EhCloud() && !Importacao() && !emLote)
        ConfirmarDiferenca();
}

void TnCtbDMLctoGer::ConfirmarDiferenca()
{
    const Variant empresa = Campo("CODIGOEMPRESA").AsVariant(), chave = Campo("CHAVELCTOCTB").AsVariant();
    // The total is this row plus what is stored for the other centres: 30 here and 60 there make
    // 90. This centre is left out of the sum, or an edited row would count with its old value too.
    total = Campo("VALORLCTOGER").AsFloat()
        + PegarValorCampo("LCTOGER", "sum(VALORLCTOGER)", DoLancamento + " and NATURLCTOCTB = :NATUREZA and CODIGOCENTROCUSTO <> :CENTRO",
                          {empresa, chave, Campo("NATURLCTOCTB").AsVariant(), Campo("CODIGOCENTROCUSTO").AsVariant()})
              .AsFloat();
    // Restante() needs the entry's value, so it is read before the question is asked.
    ValorLctoCtb = PegarValorCampo("LCTOCTB", "VALORLCTOCTB", DoLancamento, {empresa, chave}).AsFloat();
    if (Restante() != 0 && !Confirma(Format(nCtbSDiferencaEntreLctoGerencialEContabil, {-Restante()})))
        Abort();
}

void TnCtbDMLctoGer::nClientDataSetBeforeDelete()
{
    // A batch deletes on behalf of code that has its own reasons, so the checks for a person's
    // deletion don't apply.
    if (emLote)
        return;
    ExigirExercicio();
    VerificarLimiteUsuario();
}

void TnCtbDMLctoGer::nClientDataSetAfterPost()
{
    TnCtbDMRateio::nClientDataSetAfterPost();
    // Once the whole value is shared, the form closes by itself after a typed row. Rows posted by
    // a batch don't close it.
    if (PodeConfigurarVisual() && !emLote && ChaveLctoCtb != 0 && Restante() == 0)
        Form()->Fechar();
}

// ---- rows of the entry in hand

void TnCtbDMLctoGer::EmLote(const std::function<void()> &mudanca)
{
    // Restored on the way out, also after an exception, to what it was before.
    const QScopedValueRollback lote(emLote, true);
    const TnSemControles semControles(nClientDataSet);
    // The mark to go back to if any step fails, including the final write.
    const size_t ponto = nClientDataSet.SavePoint();
    try {
        mudanca();
        AplicarAtualizacoesGerenciais();
    } catch (...) {
        // A row still being edited is given up first, then the posted changes are undone back to
        // the mark. The exception goes on to the caller.
        nClientDataSet.Cancel();
        nClientDataSet.SetSavePoint(ponto);
        throw;
    }
}

void TnCtbDMLctoGer::AplicarAtualizacoesGerenciais()
{
    // No error is tolerated: a single refused row makes the batch fail, and EmLote() takes it
    // back. With ApplyUpdatesManual the changes stay in the dataset for the caller to write.
    if (!ApplyUpdatesManual && nClientDataSet.Active() && nClientDataSet.ApplyUpdates(0) > 0)
        throw Exception(nClientDataSet.UltimoErro);
}

// Deletes the rows of the entry in hand that also match the extra condition, which has to be empty
// or start with " and".
void TnCtbDMLctoGer::Excluir(const QString &filtro)
{
    CarregarLancamento();
    nClientDataSet.SetFilter(QString("CODIGOEMPRESA = %1 and CHAVELCTOCTB = %2").arg(CodigoEmpresa).arg(ChaveLctoCtb) + filtro);
    nClientDataSet.SetFiltered(true);
    // Runs after the batch however it ends, so the dataset doesn't stay filtered.
    const auto mostrarLado = qScopeGuard([this] { nClientDataSet.SetFiltered(false); });
    EmLote([this] {
        // Each deletion takes a row out of the filtered view, so the loop needs no step forward.
        while (!nClientDataSet.IsEmpty())
            nClientDataSet.Delete();
    });
}

// Limited to one side and to automatic rows; typed and imported ones stay.
void TnCtbDMLctoGer::ExcluirLctoGerAuto()
{
    Excluir(QString(" and CONTACTB = %1 and NATURLCTOCTB = %2 and ORIGEMDADO = 1").arg(ContaCtb).arg(NaturLctoCtb));
}

// False for a side without rows, so "only typed rows" also means that there is at least one.
bool TnCtbDMLctoGer::SoDigitados()
{
    CarregarLado();
    bool digitados = !nClientDataSet.IsEmpty();
    nClientDataSet.ForEach([&] { digitados &= Campo("ORIGEMDADO").AsInteger() == Digitado; });
    return digitados;
}

// The nature isn't in the condition, so the account's debit and credit rows both go.
void TnCtbDMLctoGer::ExcluirLctoGerDebCred() { Excluir(QString(" and CONTACTB = %1").arg(ContaCtb)); }
void TnCtbDMLctoGer::ExcluirChaveLctoCtb() { Excluir({}); }

void TnCtbDMLctoGer::TrocarDataLctoCtb(TDateTime data)
{
    CarregarLancamento();
    // Only the date changes, so the rules for typed rows aren't run again on old rows. The handler
    // comes back at the end of the method.
    const QScopedValueRollback semRegras(nClientDataSet.BeforePost, {});
    EmLote([&] {
        nClientDataSet.ForEach([&] {
            if (Campo("CODIGOEMPRESA").AsInteger() != CodigoEmpresa || Campo("CHAVELCTOCTB").AsInteger() != ChaveLctoCtb)
                return;
            nClientDataSet.Edit();
            Campo("DATALCTOCTB") = data;
            nClientDataSet.Post();
        });
    });
}

// Reads the percentages stored for the account and shares the value by them. The join with the
// settings gives no parts for a company that doesn't use cost centres. With mrCentavoMinimo the
// largest percentage comes first, otherwise the centres are in the order of their codes; Ratear()
// gets them in that order.
std::vector<TnCtbDMLctoGer::TnParte> TnCtbDMLctoGer::Partes(const TInfoLctoCtb &lado, TnModoRateio modo)
{
    const auto centros =
        ExecutarSQL(QString("select RC.CODIGOCENTROCUSTO, RC.PERCRATEIO, C.DESCRCENTROCUSTO from RATCENTROCUSTO RC "
                            "join CENTROCUSTO C on C.CODIGOEMPRESA = RC.CODIGOEMPRESA and C.CODIGOCENTROCUSTO = RC.CODIGOCENTROCUSTO "
                            "join CFGEMPRESACTB E on E.CODIGOEMPRESA = RC.CODIGOEMPRESA and E.UTILCENTROCUSTO = '1' "
                            "where RC.CODIGOEMPRESA = :EMPRESA and RC.CONTACTB = :CONTA order by ")
                        + (modo == mrCentavoMinimo ? "RC.PERCRATEIO desc, RC.CODIGOCENTROCUSTO desc" : "RC.CODIGOCENTROCUSTO"),
                    {lado.CodigoEmpresa, lado.ContaCtb});
    std::vector<TnParte> partes;
    std::vector<double> percentuais;
    for (; !centros->Eof(); centros->Next())
        partes.push_back(
            {centros->Fields(0).AsInteger(), percentuais.emplace_back(centros->Fields(1).AsFloat()), 0, centros->Fields(2).AsString()});
    // The values come back in the order of the percentages, so both lists are matched by index.
    const std::vector<double> valores = Ratear(lado.ValorLcto, percentuais, modo);
    for (size_t i = 0; i < partes.size(); ++i)
        partes[i].Valor = valores[i];
    return partes;
}

// Expects the row to be in insert or edit state already, and leaves the posting to the caller.
void TnCtbDMLctoGer::Preencher(const TInfoLctoCtb &lado, int64_t centro, double valor, int origem)
{
    Campo("CODIGOEMPRESA") = lado.CodigoEmpresa;
    Campo("CHAVELCTOCTB") = lado.ChaveLctoCtb;
    Campo("NATURLCTOCTB") = lado.NaturezaLctoCtb;
    Campo("CODIGOCENTROCUSTO") = centro;
    Campo("CONTACTB") = lado.ContaCtb;
    Campo("DATALCTOCTB") = lado.DataLctoCtb;
    Campo("VALORLCTOGER") = valor;
    Campo("VALORLCTOGERMOEDA") = NaMoeda(lado, valor);
    Campo("ORIGEMDADO") = origem;
}

void TnCtbDMLctoGer::InserirLctoGerAuto()
{
    CarregarLado();
    // FindKey() below searches by this index, so it has to be set before the batch starts.
    nClientDataSet.SetIndexFieldNames("CODIGOCENTROCUSTO");
    EmLote([this] {
        double percentual = 0;
        for (const TnParte &parte : Partes(Lado(), mrCentavoMinimo)) {
            // Counted before the row is skipped: a centre with a typed row still belongs to the
            // 100 %.
            percentual += parte.Percentual;
            // A centre that already has a row on this side keeps it, and parts rounded down to
            // nothing get none.
            if (parte.Valor <= 0 || nClientDataSet.FindKey({parte.Centro}))
                continue;
            nClientDataSet.Append();
            Preencher(Lado(), parte.Centro, parte.Valor, Automatico);
            nClientDataSet.Post();
        }
        // Only percentages that make up 100 have to use up the value. With 90 the remaining tenth
        // stays unshared on purpose of the configuration.
        if (RoundValor(percentual) == 100)
            Acertar();
    });
}

/// Typed rows stay as they are; the others share what those leave of the value.
void TnCtbDMLctoGer::Acertar()
{
    TField &valor = Campo("VALORLCTOGER");
    std::vector<TnClientDataSet::TBookmark> linhas;
    std::vector<double> partes;
    // With an entry of 100 and typed rows of 40, the others have to share 60.
    double resto = ValorLctoCtb;
    nClientDataSet.ForEach([&] {
        if (Campo("ORIGEMDADO").AsInteger() == Digitado) {
            resto -= valor.AsFloat();
        } else {
            // Rows are only collected here. They are changed afterwards by bookmark, so the pass
            // over the dataset isn't disturbed by deletions.
            linhas.push_back(nClientDataSet.GetBookmark());
            partes.push_back(valor.AsFloat());
        }
    });
    EspalharCentavos(partes, resto);
    for (size_t i = 0; i < linhas.size(); ++i) {
        nClientDataSet.GotoBookmark(linhas[i]);
        // If typed rows leave too little, a part can fall to 0 or below; such a row goes, since a
        // split value has to be positive.
        if (partes[i] <= 0) {
            nClientDataSet.Delete();
        } else if (partes[i] != valor.AsFloat()) {
            // Only rows whose value has changed are touched, and their currency value is worked
            // out again with it.
            nClientDataSet.Edit();
            valor = partes[i];
            Campo("VALORLCTOGERMOEDA") = NaMoeda(Lado(), partes[i]);
            nClientDataSet.Post();
        }
    }
}

void TnCtbDMLctoGer::RefazerAutomaticos()
{
    try {
        // The transaction object is inside the try block, so it has ended before the handler loads
        // the rows again and shows what the database really holds.
        TnTransacao transacao;
        ExcluirLctoGerAuto();
        InserirLctoGerAuto();
        transacao.Commit();
    } catch (...) {
        CarregarLado();
        throw;
    }
}

// Only the percentages are shown. No value is passed to Partes(), so the amounts it gives play no
// role.
void TnCtbDMLctoGer::actConsultaPercAutoExecute() const
{
    QStringList linhas;
    double soma = 0;
    for (const TnParte &parte : Partes({.CodigoEmpresa = Empresa(), .ContaCtb = Conta()}, mrSemAjuste)) {
        linhas << Format("Centro Custo: %d - %s (%s %%)", {parte.Centro, parte.Descricao, FormatFloat("##0.00", parte.Percentual)});
        soma += parte.Percentual;
    }
    if (linhas.isEmpty())
        return nShowMessage("Não existem rateios automáticos para esta conta contábil!");
    linhas << "Rateio Total: " + FormatFloat("##0.00", soma) + " %";
    nShowMessage(QString("Percentuais Conta Contábil: %1\n\n").arg(Conta()) + linhas.join('\n'));
}

// ---- rows of any entry

void TnCtbDMLctoGer::Inserir(const TInfoLctoCtb &lado, const TnParte &parte) const
{
    // Written straight to the table, past the dataset and its rules; rows already loaded don't
    // show it.
    InsertRegistro(
        "LCTOGER",
        "CODIGOEMPRESA, CHAVELCTOCTB, NATURLCTOCTB, CODIGOCENTROCUSTO, CONTACTB, DATALCTOCTB, VALORLCTOGER, VALORLCTOGERMOEDA, ORIGEMDADO",
        {lado.CodigoEmpresa, lado.ChaveLctoCtb, lado.NaturezaLctoCtb, parte.Centro, lado.ContaCtb, lado.DataLctoCtb, parte.Valor,
         NaMoeda(lado, parte.Valor), Automatico});
}

// Generates the automatic rows of one side and returns the rounded sum of the calculated parts.
// Each part is added before it is written.
double TnCtbDMLctoGer::InserirLctoGer(int64_t empresa, int64_t chave, int natureza, int64_t conta, TDateTime data, double valor)
{
    const TInfoLctoCtb lado{empresa, chave, data, conta, {}, natureza, valor};
    double soma = 0;
    QStringList recusas;
    TnTransacao transacao;
    for (const TnParte &parte : Partes(lado, mrUltimoRestoCem)) {
        soma += parte.Valor;
        // During an import the rows go through the dataset, where a centre's existing row is
        // overwritten instead of doubled.
        if (Importacao()) {
            nClientDataSetOpen();
            // A filter left on could hide the row that is searched for.
            nClientDataSet.SetFiltered(false);
            const bool existe = BuscarRegistro({empresa, chave, natureza, parte.Centro});
            EmLote([&] {
                existe ? nClientDataSet.Edit() : nClientDataSet.Append();
                Preencher(lado, parte.Centro, parte.Valor, Automatico);
                nClientDataSet.Post();
            });
            continue;
        }
        // A part refused by the database doesn't stop the others; its message is kept until the
        // transaction is over. Other kinds of exception leave the method before the commit.
        try {
            Inserir(lado, parte);
        } catch (const EDatabaseError &erro) {
            recusas << "Problema na geração do gerencial\r\n" + erro.Message();
        }
    }
    transacao.Commit();
    for (const QString &recusa : recusas) // other stations don't wait for the person
        nShowMessage(recusa);
    return RoundValor(soma);
}

void TnCtbDMLctoGer::InserirLctoGer(int64_t empresa, int64_t chave, int64_t centro, int natureza, int64_t conta, TDateTime data,
                                    double valor, int origem)
{
    nClientDataSetOpen();
    EmLote([&] {
        nClientDataSet.Append();
        Preencher({empresa, chave, data, conta, {}, natureza}, centro, valor, origem);
        // Replaces the value that Preencher() has set: here the rate alone decides, without asking
        // whether the company uses the currency.
        Campo("VALORLCTOGERMOEDA") = RoundValor(Dividir(valor, ValorCotacaoMoeda));
        nClientDataSet.Post();
    });
}

void TnCtbDMLctoGer::InserirLctoGer(double valor, int64_t empresa, int64_t chave, int natureza, int64_t conta, TDateTime data,
                                    const QString &)
{
    const TInfoLctoCtb lado{empresa, chave, data, conta, {}, natureza, valor};
    // No transaction is opened and no error is caught here, so both are up to the caller. The last
    // centre in code order matters, as the mode differs from that of the other automatic rows.
    for (const TnParte &parte : Partes(lado, mrUltimoResto))
        Inserir(lado, parte);
}

// An origin of 0 means rows of all origins. During an import nothing is deleted.
void TnCtbDMLctoGer::ExcluirLctoGer(int64_t empresa, int64_t chave, int origem)
{
    if (!Importacao())
        LimpaRegistro("LCTOGER", DoLancamento + (origem != 0 ? QString(" and ORIGEMDADO = %1").arg(origem) : QString()), {empresa, chave});
}

// Works on a period over several companies and centres, but only on automatic rows.
void TnCtbDMLctoGer::ExcluirLctoGer(const QString &empresas, TDateTime dataInicial, TDateTime dataFinal, const QString &centros)
{
    LimpaRegistro("LCTOGER",
                  "DATALCTOCTB between :pDataInicial and :pDataFinal and ORIGEMDADO = 1" + FiltroInclusion("CODIGOEMPRESA", empresas)
                      + FiltroInclusion("CODIGOCENTROCUSTO", centros),
                  {dataInicial, dataFinal});
}

N_CLASSE(TnCtbDMLctoGer);

}
