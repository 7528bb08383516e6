/*
 * Runs the grid in which sign boards are bought, sent out, returned or written off, or a purchase
 * is undone, and stores its rows as movements. Executar takes kind, office and date from the
 * parameters, sets up the columns and loads the signs; for returns and undoing it also fills the
 * rows, which are otherwise typed. Rows are checked against the loaded signs while they are
 * entered and against the database when they are saved. The kind selects columns, checks and
 * balance effects, so it has to be set before any of them is used.
 */
#include "zIriDPPlacaMovimento_U.h"
#include "nConfirma.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QScopedValueRollback>

using namespace realtymenuDPGrade_U;
using namespace realtymenuEntidadePlaca;
using namespace zIriTipos;

namespace zIriDPPlacaMovimento_U {
namespace {

/// What a unit of each kind of movement does to the balances.
constexpr struct {
    // Indexed by TnTipoMovimento, so the entries must keep the order of that enum. From balances
    // of 5 and 5, sending out 3 gives 2 and 5, writing off 3 gives 2 and 2.
    int Atual, Total;
} Efeitos[] = {{1, 1}, {-1, 0}, {1, 0}, {-1, -1}, {-1, -1}};

const QString DaPlaca = "CODIGOESCRIT = :ESCRIT and CODIGOPLACA = :PLACA";

void Exigir(bool certo, const QString &mensagem)
{
    if (!certo)
        throw Exception(mensagem);
}

void ExigirSaldo(int64_t saldo, int64_t saida)
{
    Exigir(saida <= saldo,
           QString("O total dos lançamentos excedem o saldo da placa. Saldo diponível: %1, Saída: %2").arg(saldo).arg(saida));
}

/// The lowest balance from a day on: what is taken away that day is missing on all later ones.
template <class F> int64_t MenorSaldo(const TnPlaca &placa, TDateTime desde, F efeito)
{
    // Movements up to the day asked are gathered on that day; later ones keep their own. The first
    // entry makes a sign without movements yield 0 instead of the int64_t maximum.
    std::map<TDateTime, int64_t> dias{{desde, 0}};
    for (const auto &movimento : placa.Movimento)
        dias[std::max(movimento->DataMovimento, desde)] += movimento->Quantidade * efeito(*movimento);
    int64_t saldo = 0, menor = std::numeric_limits<int64_t>::max();
    // The running sum advances inside the call. With 5 bought on day 1, 1 on day 5 and 3 sent out
    // on day 10, day 6 has 6 and day 10 has 3, so the result is 3.
    for (const auto &[dia, mudanca] : dias)
        menor = std::min(menor, saldo += mudanca);
    return menor;
}

void ExigirRetorno(int64_t noImovel, int64_t retorno)
{
    Exigir(retorno <= noImovel, "Quantidade de Retorno não pode ser maior que a Saída. Verifique!");
}

}

// ---- the grid

void TnMobDPPlacaMovimento::DataModuleCreate()
{
    TnDPGradeEditavel::DataModuleCreate();
    ActionCancelar = MsgExibir = true;
    nDBGrid.ConfirmaExclusao = false; // it depends on the kind
    nDBGrid.OnKeyDown = [this](const QString &tecla) { return Tecla(tecla); };
    LigarEventos();
    LigarCampos();
}

void TnMobDPPlacaMovimento::DepoisConfigurar(TnFormulario &form)
{
    TnDPGradeEditavel::DepoisConfigurar(form);
    CriarTab("Movimentos");
    nDBGrid.Incluir = false; // a run says what the rows are
}

void TnMobDPPlacaMovimento::LigarEventos()
{
    TnClientDataSet &linhas = nClientDataSet;
    // Without Incluir the rows come from the run alone, so an attempt to add one is dropped.
    linhas.BeforeInsert = SoDaPessoa([this] {
        if (!nDBGrid.Incluir)
            Abort();
    });
    linhas.OnNewRecord = SoDaPessoa([this] {
        Coluna("CodigoEscrit") = FCodigoEscrit;
        SetTemAlteracao(true);
    });
    linhas.BeforeEdit = SoDaPessoa([this] { SetTemAlteracao(true); });
    linhas.BeforePost = SoDaPessoa([this] { ValidarLinha(); });
    linhas.BeforeDelete = SoDaPessoa([this] { AntesDeExcluir(); });
    // Once the last row is gone there is nothing left to save, so the grid counts as unchanged.
    linhas.AfterPost = linhas.AfterCancel = linhas.AfterDelete = SoDaPessoa([this] { SetTemAlteracao(!nClientDataSet.IsEmpty()); });
}

void TnMobDPPlacaMovimento::LigarCampos()
{
    // Wraps a rule so that it is skipped while the controls are disabled, as during a run or while
    // saving. Code that fills a row column by column would otherwise trip over rules meant for
    // typing.
    const auto validar = [this](const char *coluna, std::function<void(const TField &)> regra) {
        Coluna(coluna).OnValidate = [regra](TField &campo) {
            if (!campo.DataSet().ControlsDisabled())
                regra(campo);
        };
    };
    const auto exigirPlaca = [this](const TField &quantidade) {
        Exigir(quantidade.IsNull() || !Coluna("CodigoPlaca").IsNull(),
               "Preencha o campo do código da placa antes de informar a quantidade!");
    };
    // Used for the property and for the quantity, so a quantity typed first is refused as well. An
    // empty property reads as 0.
    const auto exigirImovel = [this](const TField &) {
        Exigir(FTipoMovimento != mvSaida || Coluna("CodigoImovel").AsInteger() != 0, "O Imóvel deve ser obrigatorioamente informado");
    };
    // An early check that anything is left at all; whether it covers the quantity is checked when
    // the row is posted.
    validar("CodigoPlaca", [this](const TField &placa) {
        Exigir(!TiraDoEstoque() || placa.IsNull() || PegarSaldoDisponivel(placa.AsInteger()) > 0,
               "Não existe saldo disponível para a placa selecionada!");
    });
    validar("CodigoImovel", exigirImovel);
    validar("QuantidadeSaida", [=](const TField &saida) {
        exigirPlaca(saida);
        exigirImovel(saida);
    });
    validar("QuantidadeEntrada", [=, this](const TField &entrada) {
        exigirPlaca(entrada);
        Exigir(FTipoMovimento != mvRetorno || entrada.AsInteger() <= Coluna("QuantidadeSaida").AsInteger(),
               "Quantidade de Retorno não pode ser maior que a Saída.");
    });
    // Narrows the search list by the stored current balance. A sign listed here can still be
    // refused, because validation uses the lowest balance from the movement date on.
    Coluna("CodigoPlaca").Definicao.OnFiltrarLink = [this](const TField &, QString &condicao) {
        if (TiraDoEstoque())
            Add(condicao, "t_t.SALDOATUAL > 0", " and ");
    };
}

void TnMobDPPlacaMovimento::PrepararColunas()
{
    static constexpr struct {
        const char *Nome;
        TnUso Uso[5]; ///< by the kind of movement
    } colunas[] = {
        {"CodigoPlaca", {Exigida, Exigida, Leitura, Exigida, Leitura}},
        {"CodigoImovel", {Oculta, Exigida, Leitura, Oculta, Oculta}},
        {"CodigoPessoaFIN", {Livre, Oculta, Oculta, Oculta, Leitura}},
        {"ValorUnitario", {Livre, Oculta, Oculta, Oculta, Leitura}},
        {"QuantidadeSaida", {Oculta, Exigida, Leitura, Exigida, Oculta}},
        {"QuantidadeEntrada", {Exigida, Oculta, Livre, Oculta, Leitura}},
        {"Observacao", {Livre, Livre, Livre, Livre, Livre}},
    };
    // A return shows two quantities, what is out and what comes back, so each needs its own label.
    // The other kinds show one.
    const bool retorno = FTipoMovimento == mvRetorno;
    Coluna("QuantidadeSaida").DisplayLabel = retorno ? "Qtde Saída" : "Quantidade";
    Coluna("QuantidadeEntrada").DisplayLabel = retorno ? "Qtde Retorno" : "Quantidade";
    Coluna("Observacao").DisplayLabel = retorno ? "Observação Retorno" : FTipoMovimento == mvExclusao ? "Motivo Exclusão" : "Observação";
    for (const auto &coluna : colunas)
        UsarColuna(coluna.Nome, coluna.Uso[FTipoMovimento]);
    nDBGrid.Incluir = Digitado();
}

bool TnMobDPPlacaMovimento::Tecla(const QString &tecla)
{
    if (tecla != "Ctrl+Enter" || FTipoMovimento != mvExclusao || nClientDataSet.IsEmpty())
        return false;
    const TField &motivo = Coluna("Observacao");
    Exigir(!motivo.AsString().isEmpty(), "Antes de marcar o registro, preencha o campo " + motivo.Caption());
    // The reason is filled in at this point, so ValidarLinha would set the mark to 1 on each post
    // and the row could not be unmarked. The guard restores the flag even if marking throws.
    const QScopedValueRollback alternando(FValidarBF, false);
    Marcar("Marcado", Marcada() ? 0 : 1);
    return true;
}

void TnMobDPPlacaMovimento::Executar()
{
    TnDPGradeEditavel::Executar();
    const TnSemControles semControles(nClientDataSet);
    Esvaziar();
    SetTemAlteracao(false);
    const int64_t tipo = Param("pTipoMovimento").AsInteger();
    // The kind is used as an index into Efeitos and the column table, so one out of range must
    // stop here, before it is stored.
    if (tipo < mvAquisicao || tipo > mvExclusao)
        throw EnParam("pTipoMovimento", "Tipo de movimento inválido.");
    FTipoMovimento = TnTipoMovimento(tipo);
    FCodigoEscrit = Param("pCodigoEscrit").AsInteger();
    FDataMovimento = Param("pDataMovimento").AsDate();
    PrepararColunas();
    // Needs the fields set above: the query uses the office and the balances use the date. The
    // sign filter applies to undoing; the other kinds pass an empty one.
    FPlacas = CarregarPlacas(FTipoMovimento == mvExclusao ? Param("pCodigoPlaca").AsString() : QString());
    if (Digitado())
        return;
    const int total = int(FPlacas.size());
    Progresso().ConfigurarProgressoTotal(0, total, "Buscando placas " + FormatFloat("#,##0", total));
    for (const auto &[codigo, placa] : FPlacas) {
        FTipoMovimento == mvRetorno ? CarregarRetornos(placa) : CarregarAquisicoes(placa);
        Progresso().IncProgressoTotal();
    }
    nClientDataSet.First();
}

// ---- what is stored

std::map<int64_t, TnPlaca> TnMobDPPlacaMovimento::CarregarPlacas(const QString &codigos) const
{
    // The movements are read before the balances, because the available balance of a sign is
    // worked out from its movements.
    const QString onde = " where CODIGOESCRIT = :ESCRIT" + FilterInterval("CODIGOPLACA", codigos, true);
    std::map<int64_t, TnPlaca> placas;
    const auto movimentos = ExecutarSQL("select CODIGOPLACA, TIPOMOVIMENTO, DATAMOVIMENTO, CODIGOIMOVEL, QUANTIDADE, CODIGOPESSOAFIN, "
                                        "VALORUNITARIO from PLACAMOVIMENTO"
                                            + onde + " order by CODIGOPLACA, CODIGOIMOVEL",
                                        {FCodigoEscrit});
    movimentos->ForEach([&] {
        const TnClientDataSet &linha = *movimentos;
        TnPlaca &placa = placas[linha["CODIGOPLACA"].AsInteger()];
        TnPlacaMovimento &movimento = *placa.Movimento.emplace_back(std::make_unique<TnPlacaMovimento>());
        movimento.TipoMovimento = TnTipoMovimento(linha["TIPOMOVIMENTO"].AsInteger());
        movimento.DataMovimento = linha["DATAMOVIMENTO"].AsDateTime();
        movimento.CodigoImovel = linha["CODIGOIMOVEL"].AsInteger();
        movimento.Quantidade = int(linha["QUANTIDADE"].AsInteger());
        movimento.CodigoPessoaFin = linha["CODIGOPESSOAFIN"].AsInteger();
        movimento.ValorUnitario = linha["VALORUNITARIO"].AsFloat();
        // Property 0 means none, which is how GravarMovimento stores an empty one.
        if (movimento.CodigoImovel != 0)
            placa.AdicionarImovel(movimento);
    });
    const auto saldos = ExecutarSQL("select CODIGOPLACA, SALDOATUAL from PLACA" + onde, {FCodigoEscrit});
    saldos->ForEach([&] {
        TnPlaca &placa = placas[saldos->Fields(0).AsInteger()];
        placa.CodigoPlaca = saldos->Fields(0).AsInteger();
        const auto efeito = [](const TnPlacaMovimento &movimento) {
            // A stored kind above mvExclusao has no entry in Efeitos and changes nothing.
            return movimento.TipoMovimento <= mvExclusao ? Efeitos[movimento.TipoMovimento].Atual : 0;
        };
        // The smaller value wins, as boards must be there both now and from the movement date on.
        // With 3 left on day 15 and 10 bought on day 20, the stored balance is 13 but day 15 gets
        // 3.
        placa.SaldoAtual = int(std::min(MenorSaldo(placa, FDataMovimento, efeito), saldos->Fields(1).AsInteger()));
    });
    return placas;
}

int64_t TnMobDPPlacaMovimento::PegarQuantidadeNoImovel(const TnPlaca &placa, int64_t imovel) const
{
    // Counts boards sent to this property as 1, returned ones as -1 and the rest as 0. With 6 out
    // by day 17, 5 back on day 18 and 5 out on day 19 the sums are 6, 1 and 6, so 1 can return on
    // day 17.
    return MenorSaldo(placa, FDataMovimento, [imovel](const TnPlacaMovimento &movimento) {
        return movimento.CodigoImovel == imovel ? (movimento.TipoMovimento == mvSaida) - (movimento.TipoMovimento == mvRetorno) : 0;
    });
}

bool TnMobDPPlacaMovimento::PodeExcluir(const TnPlaca &placa) const
{
    // The purchase must be the sole movement. An undone one has the undoing as its second and no
    // longer qualifies; neither does one dated after the movement.
    return placa.Movimento.size() == 1 && placa.Movimento[0]->TipoMovimento == mvAquisicao
        && placa.Movimento[0]->DataMovimento <= FDataMovimento;
}

void TnMobDPPlacaMovimento::NovaLinha(const TnPlaca &placa, int64_t quantidade)
{
    nClientDataSet.Append();
    Coluna("CodigoEscrit") = FCodigoEscrit;
    Coluna("CodigoPlaca") = placa.CodigoPlaca;
    Coluna("QuantidadeSaida") = quantidade;
}

void TnMobDPPlacaMovimento::CarregarRetornos(const TnPlaca &placa)
{
    const TnInclusao imoveis(Param("pCodigoImovel").AsString());
    for (const auto &imovel : placa.Imoveis) {
        const int64_t quantidade = PegarQuantidadeNoImovel(placa, imovel->CodigoImovel);
        // Skips a property whose boards have all come back, or are all claimed by returns of later
        // days.
        if (quantidade <= 0 || !imoveis.Tem(imovel->CodigoImovel))
            continue;
        NovaLinha(placa, quantidade);
        Coluna("CodigoImovel") = imovel->CodigoImovel;
        nClientDataSet.Post();
    }
}

void TnMobDPPlacaMovimento::CarregarAquisicoes(const TnPlaca &placa)
{
    if (!PodeExcluir(placa))
        return;
    const TnPlacaMovimento &compra = *placa.Movimento[0];
    NovaLinha(placa, compra.Quantidade);
    Coluna("QuantidadeEntrada") = compra.Quantidade;
    // GravarMovimento stores an empty supplier as 0. Turning it back into an empty field keeps
    // ValidarLinha from looking up person 0.
    Coluna("CodigoPessoaFIN") = compra.CodigoPessoaFin ? Variant(compra.CodigoPessoaFin) : Variant();
    Coluna("ValorUnitario") = compra.ValorUnitario;
    nClientDataSet.Post();
}

// ---- the rules of a row

int64_t TnMobDPPlacaMovimento::Quantidade() const
{
    // An unmarked purchase counts as 0, which makes saving pass over it.
    if (FTipoMovimento == mvExclusao && Coluna("Marcado").AsInteger() != 1)
        return 0;
    return Coluna(TiraDoEstoque() ? "QuantidadeSaida" : "QuantidadeEntrada").AsInteger();
}

int64_t TnMobDPPlacaMovimento::PegarSaldoDisponivel(int64_t codigoPlaca)
{
    const auto placa = FPlacas.find(codigoPlaca);
    int64_t saldo = placa == FPlacas.end() ? 0 : placa->second.SaldoAtual;
    // Subtracts what other rows of the grid take, walking a clone so that the grid's own cursor
    // stays put. With 5 in stock and a row of 3, a second row sees 2.
    TnClientDataSet outras;
    outras.CloneCursor(nClientDataSet);
    outras.ForEach([&] {
        // The row being edited is left out, because the caller compares its quantity with the
        // result; it would otherwise count twice.
        const bool emEdicao = nClientDataSet.Editando() && outras.GetBookmark() == nClientDataSet.GetBookmark();
        if (!emEdicao && outras["CodigoPlaca"].AsInteger() == codigoPlaca)
            saldo -= outras["QuantidadeSaida"].AsInteger();
    });
    return saldo;
}

void TnMobDPPlacaMovimento::ValidarLinha()
{
    const TField &placa = Coluna("CodigoPlaca"), &fornecedor = Coluna("CodigoPessoaFIN"), &imovel = Coluna("CodigoImovel");
    const auto exigir = [this](bool certo, const TField &coluna, const char *mensagem) {
        if (!certo)
            LevantarExcecaoEFocarField(coluna.FieldName, mensagem);
    };
    const TField &entrada = Coluna("QuantidadeEntrada"), &saida = Coluna("QuantidadeSaida");
    exigir(!placa.IsNull(), placa, "Código da placa deve ser preenchido!");
    exigir(PegarTemRegistro("PLACA", DaPlaca, {FCodigoEscrit, placa.AsVariant()}), placa, "Placa não localizada!");
    exigir(fornecedor.IsNull() || PegarTemRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN = :PESSOA", {fornecedor.AsVariant()}), fornecedor,
           "Fornecedor não localizado!");
    // An empty quantity reads as 0. A purchase needs at least 1; elsewhere 0 passes here, and on a
    // return it means that nothing came back.
    exigir(entrada.AsInteger() >= (FTipoMovimento == mvAquisicao ? 1 : 0), entrada, "A quantidade deve ser maior que zero!");
    exigir(!TiraDoEstoque() || saida.AsInteger() > 0, saida, "A quantidade de saída deve ser maior que zero!");
    exigir(FTipoMovimento != mvSaida || !imovel.IsNull(), imovel, "Código do imóvel deve ser preenchido!");
    exigir(imovel.IsNull()
               || PegarTemRegistro("IMOVEL", "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL", {FCodigoEscrit, imovel.AsVariant()}),
           imovel, "Imóvel não localizado!");
    if (FTipoMovimento == mvRetorno)
        ExigirRetorno(saida.AsInteger(), entrada.AsInteger());
    if (TiraDoEstoque())
        ExigirSaldo(PegarSaldoDisponivel(placa.AsInteger()), saida.AsInteger());
    // A reason marks the purchase for undoing and an empty one unmarks it, unless Tecla is
    // toggling the mark itself.
    if (FTipoMovimento == mvExclusao && FValidarBF)
        Coluna("Marcado") = Coluna("Observacao").AsString().isEmpty() ? 0 : 1;
}

void TnMobDPPlacaMovimento::AntesDeExcluir()
{
    // A loaded return is not removed: its quantity is cleared, and the next test then aborts the
    // deletion because the row was not typed.
    if (FTipoMovimento == mvRetorno)
        Marcar("QuantidadeEntrada", {});
    if (!Digitado() || !ConfirmaSemVolta("Deseja remover este registro ?"))
        Abort();
}

// ---- saving

/// Another station may have moved the sign since the run.
void TnMobDPPlacaMovimento::ValidarGravado(int64_t codigoPlaca, int64_t quantidade) const
{
    // FPlacas holds the state of the last run, so the sign is loaded afresh.
    auto placas = CarregarPlacas(QString::number(codigoPlaca));
    const TnPlaca &placa = placas[codigoPlaca];
    if (FTipoMovimento == mvExclusao)
        Exigir(PodeExcluir(placa), QString("A placa %1 tem outros movimentos além da aquisição.").arg(codigoPlaca));
    if (FTipoMovimento == mvRetorno)
        ExigirRetorno(PegarQuantidadeNoImovel(placa, Coluna("CodigoImovel").AsInteger()), quantidade);
    // Goes by the effect and not by the column, so that undoing a purchase is covered as well.
    if (Efeitos[FTipoMovimento].Atual < 0)
        ExigirSaldo(placa.SaldoAtual, quantidade);
}

void TnMobDPPlacaMovimento::GravarMovimento(int64_t quantidade) const
{
    const int64_t placa = Coluna("CodigoPlaca").AsInteger();
    TnTransacao transacao;
    // The lock has to come before ValidarGravado. It keeps another station from changing the
    // balance of this sign between the check and the update, when both might claim the last
    // boards.
    Exigir(!ExecutarSQL("select CODIGOPLACA from PLACA where " + DaPlaca + " with lock", {FCodigoEscrit, placa})->IsEmpty(),
           "Placa não localizada!");
    ValidarGravado(placa, quantidade);
    IncluirComProximoCodigo("PLACAMOVIMENTO", "CODIGOMOVIMENTO", "CODIGOESCRIT = :ESCRIT", {FCodigoEscrit}, [&](int64_t codigo) {
        InsertRegistro(
            "PLACAMOVIMENTO",
            "CODIGOESCRIT, CODIGOMOVIMENTO, TIPOMOVIMENTO, DATAMOVIMENTO, CODIGOPLACA, CODIGOIMOVEL, QUANTIDADE, CODIGOPESSOAFIN, "
            "VALORUNITARIO, OBSERVACAO",
            {FCodigoEscrit, codigo, FTipoMovimento, FDataMovimento, placa, Coluna("CodigoImovel").AsInteger(), quantidade,
             Coluna("CodigoPessoaFIN").AsInteger(), Coluna("ValorUnitario").AsFloat(), Coluna("Observacao").AsVariant()});
    });
    // In SQL null plus a number is null, hence coalesce. Sending out 3 adds -3 to the current
    // balance and 0 to the total.
    ExecutarSQLDireto("update PLACA set SALDOATUAL = coalesce(SALDOATUAL, 0) + :ATUAL, SALDOTOTAL = coalesce(SALDOTOTAL, 0) + :TOTAL where "
                          + DaPlaca,
                      {Efeitos[FTipoMovimento].Atual * quantidade, Efeitos[FTipoMovimento].Total * quantidade, FCodigoEscrit, placa});
    transacao.Commit();
}

void TnMobDPPlacaMovimento::GravarMovimentos()
{
    const TnSemControles semControles(nClientDataSet);
    // Bookmarks are collected first, because the loop deletes rows while it walks them.
    std::vector<TnClientDataSet::TBookmark> linhas;
    nClientDataSet.ForEach([&] { linhas.push_back(nClientDataSet.GetBookmark()); });
    Progresso().ConfigurarProgressoTotal(nClientDataSet, "Processando registros: " + FormatFloat("#,##0", nClientDataSet.RecordCount()));
    for (const auto linha : linhas) {
        Progresso().IncProgressoTotal();
        nClientDataSet.GotoBookmark(linha);
        const int64_t quantidade = Quantidade(), resto = Coluna("QuantidadeSaida").AsInteger() - quantidade;
        if (quantidade == 0)
            continue;
        // Each row has its own transaction. If one throws, those before it stay saved, while it
        // and the rows after it remain in the grid.
        GravarMovimento(quantidade);
        // A partial return keeps its row: with 5 out and 2 back, 3 remain to be returned. Other
        // saved rows leave the grid, so a second attempt does not store them again.
        if (FTipoMovimento == mvRetorno && resto > 0) {
            nClientDataSet.Edit();
            Coluna("QuantidadeSaida") = resto;
            Marcar("QuantidadeEntrada", {});
        } else {
            nClientDataSet.Delete();
        }
    }
}

void TnMobDPPlacaMovimento::actGravarExecute()
{
    TnDPGradeEditavel::actGravarExecute();
    nClientDataSet.CheckBrowseMode(); // the row that is still being typed may be the only one
    bool algum = false;
    nClientDataSet.EmTodas([&] { algum = algum || Quantidade() != 0; });
    if (!algum)
        throw Exception("Não há movimentos para gravar: nenhuma linha está marcada ou tem quantidade.");
    try {
        // A failure skips the reset of the change flag, so the remaining rows still count as
        // unsaved.
        GravarMovimentos();
        SetTemAlteracao(false);
        Msg(ntMsgConfirmacao, "Movimentos registrados com sucesso!");
    } catch (const Exception &erro) {
        Msg(ntMsgErro, "Erro ao tentar salvar movimento de placas. Erro: " + erro.Message());
    }
    // Saved rows have left the grid and are no longer subtracted, so the balances are read again,
    // also after a failure partway. When 4 of 5 have been saved, the next row sees 1.
    if (TiraDoEstoque())
        FPlacas = CarregarPlacas({});
}

void TnMobDPPlacaMovimento::actCancelarExecute()
{
    TnDPGradeEditavel::actCancelarExecute();
    Esvaziar();
    SetTemAlteracao(false);
    Executar();
}

N_CLASSE(TnMobDPPlacaMovimento);

}
