/*
 * Holds the cost-centre splits of a posting run in one dataset, and lets a person complete those
 * of one side of an entry. Code adds rows with Inserir and asks about them by entry key and side.
 * Before Completar, the caller sets the key, side, value and account fields, because the filter,
 * the defaults of new rows and the totals all read them. In the form, a keyed row passes
 * ValidarDado, then the totals are renewed, and the form closes at a remainder of zero or offers
 * another row.
 */
#include "nDMLctoGer_U.h"
#include "nCtbRotinas.h"
#include "nCtbSConsts.h"
#include "nDialogos.h"
#include "nFrmDlgScrollBox.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"
#include <QScopeGuard>

using namespace nRegistrosLcto;

namespace nDMLctoGer_U {

// The TIPOCENTROCUSTO of a centre that can take splits; ProcurarConta treats the others as groups.
constexpr int Analitico = 2;

const std::vector<TnRecLctoGer> &TnGerenciais::De(const TnChave &lancamento) const
{
    // Shared by all calls, so that an entry without splits can be looped over like any other. A
    // list that is found lives only as long as this object.
    static const std::vector<TnRecLctoGer> nenhum;
    const auto item = Itens.find(lancamento);
    return item == Itens.end() ? nenhum : item->second;
}

void TnDMLctoGer::Iniciar()
{
    IniciarDigitacao("gerencial.toml", "Contabilização - Lançamentos Gerenciais",
                     {{"VALORCONTABIL", "Valor Contábil"}, {"VALORLANCADO", "Valor Lançado"}, {"VALORRESTANTE", "Valor Restante"}});
    Lcto.Mapear(nClientDataSet);
    // The lookup offers centres under the same account condition that ValidarDado applies to the
    // row afterwards.
    Lcto.CodigoCentroCusto->Definicao.OnFiltrarLink = [this](const TField &, QString &condicao) { DoDepoisCriarFiltroConta(condicao); };
    // A second cursor on the same rows, so that searching and deleting by side need not move the
    // one that the form shows.
    porLado.CloneCursor(nClientDataSet);
    // FindKey in TemGerenciais passes its values in this order.
    porLado.SetIndexFieldNames("CodigoEmpresa;ChaveOrigem;Seq;NaturLctoCtb");

    npqPowerParam.Dados().Caption = "Obtenção de saldos e movimentação contábil";
    npqPowerParam.AddParam("pCodigoEmpresa").Campo.Visible = false;
    npqPowerParam.AddParam("pChaveLctoCtb", {{"DisplayLabel", "Lançamento"}});
    npqPowerParam.AddParam("pContaCtb");
}

// ---- rows from code

void TnDMLctoGer::Inserir(const TnRecLctoGer &gerencial)
{
    // Makes nClientDataSetAfterInsert leave out the form's defaults, as the record brings its own
    // values.
    const nDMDigitacaoCtb::TnImportando importando(*this);
    // A read-only field would refuse the assignments below.
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
        nClientDataSet.Fields(i).ReadOnly = false;
    TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
    Lcto.CodigoEmpresa = gerencial.CodigoEmpresa;
    Lcto.ChaveOrigem = gerencial.ChaveOrigem;
    Lcto.Seq = gerencial.Seq;
    Lcto.CodigoCentroCusto = gerencial.CodigoCentroCusto;
    Lcto.NaturLctoCtb = gerencial.NaturLctoCtb;
    Lcto.ValorLctoGer = gerencial.ValorLctoGer;
    Lcto.OrigemDado = gerencial.OrigemDado;
    edicao.Post();
}

bool TnDMLctoGer::TemGerenciais(const TnGerenciais::TnChave &lancamento, int lado)
{
    const auto &[empresa, origem, seq] = lancamento;
    return porLado.FindKey({empresa, origem, seq, lado});
}

bool TnDMLctoGer::TemDigitados(const TnGerenciais::TnChave &lancamento, int lado) const
{
    const TnGerenciais todos = PorLancamento();
    return std::ranges::any_of(todos.De(lancamento), [lado](const TnRecLctoGer &gerencial) {
        return gerencial.NaturLctoCtb == lado && gerencial.OrigemDado == odDigitado;
    });
}

double TnDMLctoGer::Soma(const TnGerenciais::TnChave &lancamento, int lado) const
{
    double soma = 0;
    for (const TnGerenciais todos = PorLancamento(); const TnRecLctoGer &gerencial : todos.De(lancamento))
        soma += gerencial.NaturLctoCtb == lado ? gerencial.ValorLctoGer : 0;
    // Sums of doubles leave residues: 0.1 + 0.2 comes out slightly above 0.3.
    return RoundValor(soma);
}

void TnDMLctoGer::Excluir(const TnGerenciais::TnChave &lancamento, int lado)
{
    // A successful search leaves porLado on the row it found, which is the one that Delete
    // removes. The loop ends when no row of that side is left.
    while (TemGerenciais(lancamento, lado))
        porLado.Delete();
}

TnGerenciais TnDMLctoGer::PorLancamento() const
{
    TnGerenciais todos;
    nClientDataSet.EmTodas([&] {
        // Filled by position, so the order has to follow the members of TnRecLctoGer.
        const TnRecLctoGer linha{Lcto.CodigoEmpresa.AsInteger(),     Lcto.ChaveOrigem.AsString(),   Lcto.Seq.AsInteger(),
                                 Lcto.CodigoCentroCusto.AsInteger(), Lcto.NaturLctoCtb.AsInteger(), Lcto.ValorLctoGer.AsFloat(),
                                 Lcto.OrigemDado.AsInteger()};
        todos.Itens[{linha.CodigoEmpresa, linha.ChaveOrigem, linha.Seq}].push_back(linha);
    });
    return todos;
}

// ---- the form

bool TnDMLctoGer::Completar()
{
    // Also runs when something below raises, so the filter doesn't stay behind and hide the rest
    // of the run.
    const auto fim = qScopeGuard([this] {
        DestruirForm();
        nClientDataSet.SetIndexFieldNames({});
        RemoverFiltrosCDS(nClientDataSet);
    });
    // The total is a sum over the rows in sight, so the filter has to be on before Restante is
    // asked.
    nClientDataSet.SetFilter(Format("CodigoEmpresa = %d and ChaveOrigem = %s and Seq = %d and NaturLctoCtb = %d",
                                    {CodigoEmpresa, ValorParaFiltro(ChaveOrigem), Seq, NaturLctoCtb}));
    nClientDataSet.SetFiltered(true);
    nClientDataSet.First();
    CriarForm();
    MostrarParams();
    CalcularTotais();
    // With an entry of 100.00 and splits of 60.00, the form opens on a new row that already
    // proposes 40.00.
    if (Restante() > 0)
        nClientDataSet.Append();
    ShowModal(*this);
    // Judged by the sums and not by how the form was left: a difference that the person accepted
    // still answers false.
    return Restante() == 0;
}

void TnDMLctoGer::DepoisConfigurar(TnFormulario &form)
{
    TnDMDigitacaoCtb::DepoisConfigurar(form);
    form.Tamanho = {920, 400};
    DisplayParamsMake(npqPowerParam, form);
    // The earlier handler is kept and runs first; if it raises, the check of the splits isn't
    // reached.
    form.OnCloseQuery = [this, antes = form.OnCloseQuery] {
        if (antes)
            antes();
        ValidarOnCloseQuery();
    };
}

void TnDMLctoGer::MostrarParams()
{
    npqPowerParam.Campo("pContaCtb").DisplayLabel = NaturLctoCtb == ldDebito ? "Débito" : "Crédito";
    npqPowerParam.Param("pCodigoEmpresa") = CodigoEmpresa;
    npqPowerParam.Param("pChaveLctoCtb") = Seq;
    npqPowerParam.Param("pContaCtb") = ContaCtb;
}

double TnDMLctoGer::ValorLctoGer() { return nClientDataSet.Agregar("SUM(ValorLctoGer)").AsFloat(); }

// Below zero when the splits exceed the entry: 100.00 less 60.00 and 50.00 gives -10.00. Rounded,
// because callers compare it with exactly 0.
double TnDMLctoGer::Restante() { return RoundValor(ValorLctoCtb - ValorLctoGer()); }

void TnDMLctoGer::CalcularTotais()
{
    nClientDataSet.Cancel();
    // In the order in which Iniciar names the totals.
    GravarTotais({ValorLctoCtb, ValorLctoGer(), Restante()});
}

void TnDMLctoGer::nClientDataSetAfterInsert()
{
    if (Importacao())
        return;
    Lcto.CodigoEmpresa = CodigoEmpresa;
    Lcto.ChaveOrigem = ChaveOrigem;
    Lcto.Seq = Seq;
    Lcto.NaturLctoCtb = NaturLctoCtb;
    if (Restante() > 0)
        Lcto.ValorLctoGer = Restante();
}

void TnDMLctoGer::ValidarDado()
{
    // Rows from code pass unchecked and keep the OrigemDado they came with.
    if (!Interativo())
        return;
    const TField &centro = Lcto.CodigoCentroCusto.Field();
    if (centro.IsNull())
        throw EnField(centro, "É necessário informar um centro de custo!");
    if (Lcto.ValorLctoGer.AsFloat() <= 0)
        throw EnField(Lcto.ValorLctoGer.Field(), "É necessário informar um valor maior que zero!");
    QString condicao = "CODIGOEMPRESA = :EMPRESA and CODIGOCENTROCUSTO = :CENTRO";
    const VariantList chave = {CodigoEmpresa, centro.AsInteger()};
    if (PegarValorCampo("CENTROCUSTO", "TIPOCENTROCUSTO", condicao, chave).AsInteger() != Analitico)
        throw EnField(centro, "São válidos apenas centros de custos do tipo analítico!");
    // By this mark TemDigitados tells the person's splits from automatic ones.
    Lcto.OrigemDado = odDigitado;
    // Extends the condition with the account's centres. Those terms use the alias t_t, which is
    // why the next query names the table with it.
    DoDepoisCriarFiltroConta(condicao);
    if (!PegarTemRegistro("CENTROCUSTO t_t", condicao, chave))
        throw EnField(centro, "O Centro de Custo informado para esta tabela contábil, é diferente do configurado!");
}

void TnDMLctoGer::nClientDataSetAfterPost()
{
    if (!Interativo())
        return;
    CalcularTotais();
    // Too much also leads to a new row: at -10.00 the form stays open, and the row gets no
    // proposed value.
    if (Restante() == 0)
        FecharForm();
    else
        nClientDataSet.Append();
}

void TnDMLctoGer::nClientDataSetAfterDelete()
{
    if (Interativo())
        CalcularTotais();
}

void TnDMLctoGer::ValidarOnCloseQuery()
{
    // Drops the row that was appended but not posted, so it counts neither as a centre nor in the
    // sum.
    nClientDataSet.Cancel();
    std::set<int64_t> centros;
    // Only the side in sight is compared. The error leaves the cursor on the second row of the
    // pair.
    for (nClientDataSet.First(); !nClientDataSet.Eof(); nClientDataSet.Next())
        if (!centros.insert(Lcto.CodigoCentroCusto.AsInteger()).second)
            throw EnField(Lcto.CodigoCentroCusto.Field(), "Não é possível dois lançamentos gerenciais com o mesmo centro de custo.");
    // The sign is turned to show splits less entry: 90.00 against 100.00 shows -10.00. Declining
    // aborts the closing.
    if (Restante() != 0 && !Confirma(Format(nCtbSConsts::nCtbSDiferencaEntreLctoGerencialEContabil, {-Restante()})))
        Abort();
}

// ---- the centres of an account

QString TnDMLctoGer::ProcurarConta() const
{
    // Drops the last level in each round until one has relations. The first that has any decides
    // alone; those of higher groups aren't added to it.
    for (QString nivel = nCtbRotinas::PegarClassifConta(CodigoEmpresa, ContaCtb); !nivel.isEmpty();
         nivel = RetirarUltimoNivelClassificacao(nivel)) {
        const auto relacoes =
            ExecutarSQL("select distinct C.CODIGOCENTROCUSTO, C.TIPOCENTROCUSTO, C.CLASSIFCENTROCUSTO from PLESPECCENCUSRELAC P "
                        "join CENTROCUSTO C on C.CODIGOEMPRESA = P.CODIGOEMPRESA and C.CODIGOCENTROCUSTO = P.CODIGOCENTROCUSTO "
                        "join PLANOESPEC PS on PS.CODIGOEMPRESA = P.CODIGOEMPRESA and PS.CONTACTB = P.CONTACTB "
                        "where P.CODIGOEMPRESA = :EMPRESA and PS.CLASSIFCONTA = :NIVEL",
                        {CodigoEmpresa, nivel});
        QStringList termos;
        // A group is matched by its classification, to take in the centres below it.
        for (TnClientDataSet &centro = *relacoes; !centro.Eof(); centro.Next())
            termos << (centro["TIPOCENTROCUSTO"].AsInteger() == Analitico
                           ? "t_t.CODIGOCENTROCUSTO = " + centro["CODIGOCENTROCUSTO"].AsString()
                           : FiltroDoGrupo("t_t.CLASSIFCENTROCUSTO", centro["CLASSIFCENTROCUSTO"].AsString()));
        // Callers join this with "and", which binds tighter than "or": without the parentheses,
        // the second centre would escape the condition on the company.
        if (!termos.isEmpty())
            return "(" + termos.join(" or ") + ")";
    }
    return {};
}

void TnDMLctoGer::DoDepoisCriarFiltroConta(QString &condicao) const { Add(condicao, ProcurarConta(), " and "); }

}
