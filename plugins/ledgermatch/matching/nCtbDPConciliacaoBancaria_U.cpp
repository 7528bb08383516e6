/*
 * Loads one bank account's statement lines and ledger entries for a period into two in-memory
 * grids, keeps their ticks consistent, and reconciles, unties or books what is ticked. Executar
 * checks the typed parameters, keeps them in params and calls Carregar, which has the loaders from
 * the container fill the grids. A tick is a posted row: AntesDeGravar may take it back and sets
 * the row's style, then an AfterPost handler has a marker adjust the ticks. The count suspensoes
 * tells a person's posts from the process's own. The actions rely on params and the loaded rows,
 * not on what was typed since.
 */
#include "nCtbDPConciliacaoBancaria_U.h"
#include "nCtbDMLctoCtb_U.h"
#include "nCtbOConciliacaoBancariaLinha.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nDicionario.h"
#include "nMestre.h"
#include "nPrograma.h"
#include "nSQLTexto.h"

using namespace nCtbOConciliacaoBancaria_U;

namespace nCtbDPConciliacaoBancaria_U {

namespace {

// Lets ValidarDados search statement lines by CODIGOCONTABANCARIA, through the company,
// establishment and ledger account they share with BANCOCONTA.
constexpr char LinhasDasContas[] = "CONCBANCLCTO join BANCOCONTA using (CODIGOEMPRESA, CODIGOESTAB, CONTACTB)";

struct TnColuna {
    const char *Nome;
    TnFieldType Tipo;
    const char *Legenda = nullptr; ///< hidden without one
    int Tamanho = 0;
};

// The list must contain SELECIONADO, which is looked up once the fields exist. Fields are added
// before CreateDataSet, in the order of the list, and amounts get two decimals.
void CriarGrid(TnClientDataSet &grid, std::initializer_list<TnColuna> colunas)
{
    grid.nLogChanges = false;
    for (const TnColuna &coluna : colunas) {
        TField &campo = grid.AddField(coluna.Nome, coluna.Tipo, coluna.Tamanho, coluna.Tipo == ftFMTBcd ? 2 : 0);
        campo.DisplayLabel = coluna.Legenda;
        // A column without a legend is still a field that the code reads and writes, such as ID or
        // CHAVELCTOCTB; it is only kept out of sight.
        campo.Visible = coluna.Legenda != nullptr;
        if (coluna.Tipo == ftFMTBcd)
            campo.DisplayFormat = FormatoValor;
    }
    grid["SELECIONADO"].Visible = !EhCloud();
    grid.CreateDataSet();
}

// Gives the row one of four styles: reconciled is 2 when ticked and 0 when not, open is 1 when
// ticked and 3 when not. It runs before the post, so the style is stored together with the tick it
// reflects.
void CalcularEstilo(TnClientDataSet &grid)
{
    const auto &linha = grid.PegarMapper<TnLinhaMap>();
    if (!EhCloud())
        grid["STYLE"] = linha.Conciliada() ? (linha.Selecionada() ? 2 : 0) : (linha.Selecionada() ? 1 : 3);
}

}

/// While the process itself changes rows, they are no ticks of a person, and the grids aren't painted.
class TnCtbDPConciliacaoBancaria::TnSuspensao {
public:
    explicit TnSuspensao(TnCtbDPConciliacaoBancaria &processo) : processo(processo)
    {
        // A count and not a flag, so that the end of an inner suspension does not lift an outer
        // one.
        ++processo.suspensoes;
        processo.CdsExtratoBancario.DisableControls();
        processo.CdsLctosContabeis.DisableControls();
    }
    // Being a destructor, it also runs when an action throws, so the grids don't stay frozen. The
    // count drops last: whatever the enabling sets off still finds the process suspended.
    ~TnSuspensao()
    {
        processo.CdsLctosContabeis.EnableControls();
        processo.CdsExtratoBancario.EnableControls();
        --processo.suspensoes;
    }

private:
    TnCtbDPConciliacaoBancaria &processo;
};

void TnCtbDPConciliacaoBancaria::CriarGrids()
{
    CriarGrid(CdsExtratoBancario,
              {{"CODIGOEMPRESA", ftInteger},
               {"CODIGOESTAB", ftInteger},
               {"CONTACTB", ftLargeint},
               {"DATALCTOBANC", ftDate},
               {"SEQLCTOBANC", ftInteger},
               {"CHAVELCTOCTB", ftLargeint},
               {"SELECIONADO", ftSmallint, "Sel."},
               {"DATA", ftDate, "Data"},
               {"DESCRICAOBANCARIA", ftString, "Descrição Bancária", 255},
               {"CATEGORIA", ftSmallint, "Categoria"},
               {"DOCUMENTO", ftString, "Documento", 20},
               {"VALOR", ftFMTBcd, "Valor"},
               {"SALDO", ftFMTBcd, "Saldo"},
               {"CONCILIADO", ftSmallint},
               {"ID", ftString},
               {"STYLE", ftSmallint}});
    CriarGrid(CdsLctosContabeis,
              {{"SELECIONADO", ftSmallint, "Sel."},
               {"CODIGOEMPRESA", ftInteger},
               {"CODIGO", ftLargeint, "Código"},
               {"DATA", ftDate, "Data"},
               {"HISTORICO", ftString, "Histórico", 255},
               {"DOCUMENTO", ftString, nullptr, 20},
               {"VALOR", ftFMTBcd, "Valor"},
               {"SALDO", ftFMTBcd, "Saldo"},
               {"CONTACTB", ftLargeint},
               {"ORIGEM", ftString, nullptr, 1},
               {"CONCILIADO", ftSmallint},
               {"CODIGOHISTCTB", ftInteger},
               {"ID", ftString},
               {"STYLE", ftSmallint}});
    TField &categoria = CdsExtratoBancario["CATEGORIA"];
    categoria.Definicao.Dicionario = "DICCATELANCCONTABIL";
    Dicionario().Configurar(categoria);
    // The clone shares the rows of the entries but has its own cursor, so they can be walked
    // without moving the row a person stands on. It needs the dataset that CriarGrid has just
    // created.
    clone.CloneCursor(CdsLctosContabeis);
    clone.nLogChanges = false;
}

void TnCtbDPConciliacaoBancaria::DataModuleCreate()
{
    TnDMPowerParam::DataModuleCreate();
    CriarGrids();
    // The clone gets the style calculation but neither the check of AntesDeGravar nor an
    // AfterPost, so a post made through it is not taken for a person's tick.
    clone.BeforePost = CalcularEstilo;
    CdsExtratoBancario.BeforePost = CdsLctosContabeis.BeforePost = [this](TnClientDataSet &grid) { AntesDeGravar(grid); };
    CdsExtratoBancario.AfterPost = [this](TnClientDataSet &) { CdsExtratoBancarioAfterPost(); };
    CdsLctosContabeis.AfterPost = [this](TnClientDataSet &) { CdsLctosContabeisAfterPost(); };
    const auto fabrica = Container().Resolve<IConciliacaoBancariaMarcarRelacionadoFactory>();
    // The list assigns both members while it is built. Each marker gets its datasets once, here,
    // so the tick handlers only have to call Marcar. These are members of the process, filled
    // again by a load but not replaced.
    for (const auto &marcador : {marcarLctos = fabrica->Criar(true), marcarExtrato = fabrica->Criar(false)})
        marcador->SetCdsLctosBancarios(CdsExtratoBancario).SetCdsLctosContabeis(CdsLctosContabeis).SetCdsLctosContabeisClone(clone);
}

void TnCtbDPConciliacaoBancaria::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParam::DepoisConfigurar(form);
    form.AlinharFrame("pDataFinal", "pDataInicial");
    form.CriarToolButton("Conciliar", "Conciliar a linha com os lançamentos marcados pela barra de espaço", "Ctrl+K",
                         [this] { actConciliarExecute(); });
    form.CriarToolButton("Desconciliar", "Desfazer a conciliação do que está marcado", "Ctrl+D", [this] { actDesconciliarExecute(); });
    form.CriarToolButton("Gerar Lançamentos", "Lançar a linha marcada ou, sem marca, todas as não conciliadas nem lançadas", "Ctrl+G",
                         [this] { actGerarLctoContabilExecute(); });
}

void TnCtbDPConciliacaoBancaria::ValidarDados(const TConciliacaoBancariaParams &pedidos)
{
    const Variant validar = PegarValorCampo("CFGCONCILIACAOBANCARIA", "VALIDARSALDO", "CODIGOEMPRESA = ?", {pedidos.CodigoEmpresa});
    // Null counts as 1, so a company without a stored choice is checked too. The null itself still
    // matters further down, where only a stored 1 demands an opening balance.
    if (VarToIntDef(validar, 1) != 1)
        return;
    // Without a balance date there are three outcomes: no imported lines is an error, lines with a
    // stored 1 lead to the window for the balance, and lines with a null setting go on.
    const TDateTime data = Container().Resolve<IConciliacaoBancariaLctosBancariosSaldos>()->SetParams(pedidos).PegarDataSaldo();
    if (!data && !PegarTemRegistro(LinhasDasContas, "CODIGOCONTABANCARIA = ?", {pedidos.CodigoContaBancaria}))
        throw Exception("Ainda não foram importados extratos para a conta informada");
    // An import keeps the opening balance only for a company that had asked for the check by then.
    if (!data && !validar.IsNull())
        throw EnLinkDM("A conta ainda não tem saldo inicial.", "TnCtbDMBancoContaSaldo", {},
                       QString("CODIGOCONTABANCARIA=%1").arg(pedidos.CodigoContaBancaria));
    // The lines of an earlier statement, which came without a balance, lead back from the stored one.
    if (data > pedidos.DataInicial
        && !PegarTemRegistro(LinhasDasContas, "CODIGOCONTABANCARIA = ? and DATALCTOBANC >= ? and DATALCTOBANC < ?",
                             {pedidos.CodigoContaBancaria, pedidos.DataInicial, data}))
        throw Exception("Período informado deve ser maior que " + FormatDateTime("dd/mm/yyyy", data));
    if (pedidos.DataFinal < pedidos.DataInicial)
        throw Exception("Período de seleção inválido! A data inicial deve ser menor que a data final.");
}

void TnCtbDPConciliacaoBancaria::Executar()
{
    TnDMPowerParam::Executar();
    Saldos.Visible = EhCloud();
    const auto pedidos = TConciliacaoBancariaParams::Create(*this);
    ValidarDados(pedidos);
    // Set only after the checks have passed, so a refused request leaves params describing the
    // rows that are still in the grids.
    params = pedidos;
    Carregar();
}

void TnCtbDPConciliacaoBancaria::Reler()
{
    // The flag vencidos is raised by aoGravar when LCTOCTB is written. With both grids empty there
    // is nothing on screen to renew.
    if (!vencidos || EhCloud() || (CdsExtratoBancario.IsEmpty() && CdsLctosContabeis.IsEmpty()))
        return;
    // What has to outlive the reload is kept by key and not by position, since rows may come, go
    // or move. The statement is known by ID, the entries by CODIGO.
    struct TnVista {
        TnClientDataSet &Grid;
        const char *Chave;
        Variant Atual;
        std::set<QString> Marcadas;
    } vistas[] = {{CdsExtratoBancario, "ID", {}, {}}, {CdsLctosContabeis, "CODIGO", {}, {}}};
    for (TnVista &vista : vistas) {
        const auto &linha = vista.Grid.PegarMapper<TnLinhaMap>();
        vista.Atual = vista.Grid[vista.Chave].AsVariant();
        vista.Grid.EmTodas([&] {
            if (linha.Selecionada())
                vista.Marcadas.insert(vista.Grid[vista.Chave].AsString());
        });
    }
    Carregar();
    // The old ticks are put back under suspension, so the markers don't rework a selection that
    // was already settled. A key that has gone finds no row, and its tick is dropped.
    const TnSuspensao suspensao(*this);
    for (const TnVista &vista : vistas) {
        auto &linha = vista.Grid.PegarMapper<TnLinhaMap>();
        vista.Grid.ForEach([&] {
            if (vista.Marcadas.contains(vista.Grid[vista.Chave].AsString()))
                linha.Selecionar(true);
        });
        vista.Grid.Locate(vista.Chave, vista.Atual);
    }
}

void TnCtbDPConciliacaoBancaria::Carregar()
{
    // Lowered before the reading starts, so that an entry saved in the meantime raises it again
    // and is not missed by the next Reler.
    vencidos = false;
    {
        // On each side the balances come first, because the loader of the rows takes its running
        // balance from their GetCurSaldos. The block ends the suspension before the window is
        // told, so it sets up its columns with the grids enabled.
        const TnSuspensao suspensao(*this);
        const auto doBanco = Container().Resolve<IConciliacaoBancariaLctosBancariosSaldos>();
        doBanco->SetForm(Janela).SetWidgetContainer(Saldos).SetParams(params).Carregar();
        const auto linhas = Container().Resolve<IConciliacaoBancariaLctosBancarios>();
        linhas->SetClientDataSet(CdsExtratoBancario).SetParams(params).SetCurSaldos(doBanco->GetCurSaldos()).Carregar();

        const auto contabeis = Container().Resolve<IConciliacaoBancariaLctosContabeisSaldos>();
        contabeis->SetForm(Janela).SetWidgetContainer(Saldos).SetParams(params).Carregar().ExibirSaldos();
        const auto lctos = Container().Resolve<IConciliacaoBancariaLctosContabeis>();
        lctos->SetClientDataSet(CdsLctosContabeis).SetParams(params).SetCurSaldos(contabeis->GetCurSaldos()).Carregar();
        // Gives the clone the order that the entries have after the load.
        clone.SetIndexFieldNames(CdsLctosContabeis.IndexFieldNames());
    }
    // There may be no window, so each use of Janela is guarded. One category above zero is enough
    // to show the column.
    if (Janela)
        Janela->InformarExisteCategoria(CdsExtratoBancario.Agregar("MAX(CATEGORIA)").AsInteger() > 0);
}

// ---- ticks

void TnCtbDPConciliacaoBancaria::AntesDeGravar(TnClientDataSet &grid)
{
    // Only a person's tick on a reconciled row is checked. It is refused when an open entry is
    // already ticked, because a reconciled group and open rows can't be handled together. The
    // ticked row is itself reconciled, so it can't cause its own refusal.
    if (auto &linha = grid.PegarMapper<TnLinhaMap>(); suspensoes == 0 && !EhCloud() && linha.Selecionada() && linha.Conciliada()) {
        const auto &lcto = clone.PegarMapper<TnLinhaMap>();
        bool mistura = false;
        clone.EmTodas([&] { mistura = mistura || (lcto.Selecionada() && !lcto.CONCILIADO.IsNull() && !lcto.Conciliada()); });
        if (mistura) {
            nMessageDlg("Item conciliado e existente na seleção", mtError, {"Ok"});
            // The tick is taken back inside the post, so the row is saved unticked and no
            // exception is needed.
            linha.SELECIONADO = 0;
            if (Janela)
                &grid == &CdsExtratoBancario ? Janela->NotificarSelecaoExtratoBancario() : Janela->NotificarSelecaoLctosContabeis();
        }
    }
    // Comes after the check, so that a refused tick gets the style of an unticked row.
    CalcularEstilo(grid);
}

void TnCtbDPConciliacaoBancaria::CdsExtratoBancarioAfterPost()
{
    if (suspensoes > 0 || EhCloud())
        return;
    const TnSuspensao suspensao(*this);
    if (auto &linha = CdsExtratoBancario.PegarMapper<TnLinhaMap>(); linha.Selecionada())
        CdsExtratoBancario.ForEach([&linha, nova = linha.ID.AsString()] { linha.Selecionar(linha.ID.AsString() == nova); });
    marcarLctos->Marcar();
}

void TnCtbDPConciliacaoBancaria::CdsLctosContabeisAfterPost()
{
    if (suspensoes > 0 || EhCloud())
        return;
    // Unlike the statement, the entries may have several ticks, so none is cleared here; the
    // marker brings the two sides into line.
    const TnSuspensao suspensao(*this);
    marcarExtrato->Marcar();
}

// ---- actions

void TnCtbDPConciliacaoBancaria::actConciliarExecute()
{
    const TnSuspensao suspensao(*this);
    const auto operacao = Container().Resolve<IConciliacaoBancariaConciliacao>();
    // The bank account is the one the rows were loaded for, even if another has been chosen since.
    operacao->SetCdsLctosBancarios(CdsExtratoBancario)
        .SetCdsLctosContabeisClone(clone)
        .SetContaBancaria(params.CodigoContaBancaria)
        .Conciliar();
}

void TnCtbDPConciliacaoBancaria::actDesconciliarExecute()
{
    // A tick on either side is enough.
    if (CdsExtratoBancario.Lookup("SELECIONADO", 1, "ID").IsNull() && CdsLctosContabeis.Lookup("SELECIONADO", 1, "CODIGO").IsNull())
        throw Exception("Nenhuma linha selecionada!");
    const TnSuspensao suspensao(*this);
    const auto operacao = Container().Resolve<IConciliacaoBancariaDesconciliar>();
    operacao->SetCdsLctosBancarios(CdsExtratoBancario).SetCdsLctosContabeis(CdsLctosContabeis).Desconciliar();
}

void TnCtbDPConciliacaoBancaria::actGerarLctoContabilExecute()
{
    if (CdsExtratoBancario.IsEmpty())
        return;
    auto &linha = CdsExtratoBancario.PegarMapper<TClientDataSetLctosBancariosMap>();
    const QString marcada = CdsExtratoBancario.Lookup("SELECIONADO", 1, "ID").AsString();
    // The booking that the ticked line had when the action was called; 0 stands for none.
    const int64_t daMarcada = CdsExtratoBancario.Lookup("SELECIONADO", 1, "CHAVELCTOCTB").AsInteger();
    std::vector<TRecLctoBancario> linhas;
    std::set<QString> mostradas, pedidas;
    // Fixes what the person could see. A line that first turns up in the reload below is not
    // booked unseen.
    CdsExtratoBancario.EmTodas([&] { mostradas.insert(linha.ID.AsString()); });
    const auto reunir = [&] {
        const TnSuspensao suspensao(*this);
        linhas.clear();
        CdsExtratoBancario.ForEach([&] {
            // A line that the import has booked is booked again only when a person ticks it.
            const int64_t lancada = linha.CHAVELCTOCTB.AsInteger();
            // Without a tick, only lines with no booking qualify. A ticked line qualifies if it
            // has none or still the one it had: with 812 at the start, 812 after the reload is
            // booked again, but 900 means someone else was faster and it is left out.
            const bool pedida = marcada.isEmpty() ? lancada == 0 : linha.ID.AsString() == marcada && (lancada == 0 || lancada == daMarcada);
            if (!pedida || linha.Conciliada() || !mostradas.contains(linha.ID.AsString()))
                return;
            linhas.push_back(LinhaDe(linha));
            // Gerar passes over lines without an amount, so they must not count as asked for. The
            // set is not cleared between the two rounds, so a line that drops out after the reload
            // is still counted.
            if (linhas.back().Valor != 0)
                pedidas.insert(linha.ID.AsString());
        });
    };
    reunir();
    if (!EhCloud()) { // whoever deletes an entry in its own window frees its line
        Carregar();
        reunir();
    }
    const int gerados = Container().Resolve<IConciliacaoBancariaGerarLctoContabil>()->SetLstLctoBancario(linhas).Gerar();
    if (!EhCloud())
        Carregar();
    // The reload has dropped the ticks. This one is set outside a suspension, so it acts like a
    // person's tick and the marker follows it to the entries.
    if (!marcada.isEmpty() && CdsExtratoBancario.Locate("ID", marcada))
        linha.Selecionar(true);
    // If five lines were asked for and one was booked elsewhere before the reload, four are booked
    // and 5 - 4 = 1 is reported.
    if (const int deOutros = int(pedidas.size()) - gerados)
        nShowMessage(QString("%1 linha(s) do extrato já tinham sido lançadas ou conciliadas em outra janela ou estação.").arg(deOutros));
}

QString TnCtbDPConciliacaoBancaria::ActAbrirLctoContabilGetFiltro() const
{
    return QString("CODIGOEMPRESA=%1 AND CHAVELCTOCTB=%2")
        .arg(ValorParaFiltro(params.CodigoEmpresa), ValorParaFiltro(CdsLctosContabeis["CODIGO"].AsInteger()));
}

void TnCtbDPConciliacaoBancaria::ActAbrirLctoContabil() const
{
    if (CdsLctosContabeis.IsEmpty())
        return;
    // Not the registry of the menu: the period chosen there may be another, or none.
    auto &cadastro = dynamic_cast<nCtbDMLctoCtb_U::TnCtbDMLctoCtb &>(ExigirDM("TnCtbDMLctoCtb", "Con"));
    if (!GravarAntesDeMostrar(cadastro))
        return;
    // Period and filter have to be in place before the data is opened. A registry still open from
    // an earlier entry is refreshed, so that it moves to the new one.
    cadastro.EscolherPeriodo(params.DataInicial, params.DataFinal);
    cadastro.Filtrar = ActAbrirLctoContabilGetFiltro();
    cadastro.ShowCadConsDepoisCriarFiltro();
    cadastro.nClientDataSet.Active() ? cadastro.Refresh() : cadastro.nClientDataSetOpen();
    ShowForm(cadastro);
    // The debit account is tried first, and the first empty one gets the focus; an entry with both
    // filled opens without this step.
    for (const char *conta : {"CONTACTBDEB", "CONTACTBCRED"})
        if (!cadastro.nClientDataSet.IsEmpty() && cadastro.Campo(conta).IsNull()) // what such an entry is opened for
            return cadastro.EdFocusedField(conta);
}

N_CLASSE(TnCtbDPConciliacaoBancaria);

}
