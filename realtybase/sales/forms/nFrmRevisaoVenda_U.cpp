/*
 * Turns a table of columns into the fields of a process's dataset, then hangs the rules of a
 * review on that dataset: which rows may be edited, how they are coloured and which columns are
 * summed. Preparar runs before the base form is constructed, the rest of the constructor after it.
 * ControlsDisabled tells the process's writes from a person's, so the guards on rows and the check
 * of due dates stand aside while controls are disabled. Notices from the dataset come back through
 * DadosMudaram and EstadoMudou and end in Totalizar.
 */
#include "nFrmRevisaoVenda_U.h"
#include "nDialogos.h"
#include "nDicionario.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nVenSFuncoes_U.h"
#include <QScopeGuard>

namespace nFrmRevisaoVenda_U {

namespace {

constexpr char MascaraDinheiro[] = "#,##0.00";

void CriarColuna(TnClientDataSet &linhas, const TnColunaRevisao &coluna)
{
    TField &campo = linhas.AddField(coluna.Nome, coluna.Tipo, coluna.Tamanho, coluna.Tipo == ftFMTBcd ? 2 : 0);
    if (coluna.Dicionario) {
        campo.Definicao.Dicionario = coluna.Dicionario;
        Dicionario().Configurar(campo);
    }
    // A text with a dictionary starts as '0' in a new row. A plain text gets a width instead:
    // Largura if given, else an eighth of its length held between 9 and 18, so 60 gives 9, 100
    // gives 12 and 200 gives 18.
    if (coluna.Tipo == ftString && coluna.Dicionario)
        campo.DefaultExpression = "'0'";
    else if (coluna.Tipo == ftString)
        campo.Definicao.DisplayWidth = coluna.Largura > 0 ? coluna.Largura : std::clamp(coluna.Tamanho / 8, 9, 18);
    if (coluna.Tipo == ftFMTBcd || coluna.Tipo == ftFloat) {
        campo.DisplayFormat = MascaraDinheiro;
        campo.Definicao.DisplayWidth = 10;
    }
    if (coluna.Tipo == ftDate)
        campo.Definicao.DisplayWidth = 13; // with the button of its editor
    campo.DisplayLabel = coluna.Titulo;
    campo.Visible = !(coluna.Jeito & TnColunaRevisao::Oculta);
    campo.Definicao.Enabled = coluna.Jeito & TnColunaRevisao::Editavel;
}

/// The columns have to be there before the base form makes its grid.
TnDM &Preparar(TnDM &modulo, const char *caption, std::span<const TnColunaRevisao> colunas, const char *marca)
{
    // A module of another kind raises std::bad_cast here, which is why the constructor can use a
    // static_cast afterwards.
    auto &processo = dynamic_cast<TnDMPowerParamGrid &>(modulo);
    TnClientDataSet &linhas = processo.nClientDataSet;
    linhas.LimparCampos();
    for (const TnColunaRevisao &coluna : colunas)
        CriarColuna(linhas, coluna);
    linhas.Caption = caption;
    linhas.CreateDataSet();
    processo.nDBGrid.ReadOnly = false;
    processo.nDBGrid.Ordenar = marca && !linhas.FindField("EhBanco"); // the order of a plan's instalments has a meaning
    // The handler keeps the pointer marca, not a copy of the text, so the name must outlive the
    // grid. Colours are written blue, green, red. A stored row is blue even if it is marked too.
    processo.nDBGrid.OnDrawColumnCell = [&linhas, marca](const TField &, TnEstiloCelula &estilo) {
        constexpr int Azul = 0xFF0000, Verde = 0x008000;
        if (const TField *gravada = linhas.FindField("EhBanco"); gravada && gravada->AsInteger() == 1)
            estilo.Texto = Azul;
        else if (marca && linhas[marca].AsInteger() > 0)
            estilo.Texto = Verde;
    };
    return modulo;
}

}

TnFrmRevisaoVenda::TnFrmRevisaoVenda(TnDM &modulo, const char *caption, std::span<const TnColunaRevisao> colunas, const char *marca)
    : TnFrmPowerParam(Preparar(modulo, caption, colunas, marca)), linhas(static_cast<TnDMPowerParamGrid &>(modulo).nClientDataSet)
{
    linhas.BeforeInsert = linhas.BeforeDelete = [](TnClientDataSet &dados) {
        if (!dados.ControlsDisabled())
            Abort();
    };
    // Datasets without an EhBanco column have no locked rows.
    linhas.BeforeEdit = [](TnClientDataSet &dados) {
        if (const TField *gravada = dados.FindField("EhBanco"); gravada && gravada->AsInteger() == 1 && !dados.ControlsDisabled()) {
            nShowMessage("Parcela já gerada, não é possível alterar.");
            Abort();
        }
    };
    // The label of a total is the last line of the title: "Repasse\nValor" gives "Valor".
    for (const TnColunaRevisao &coluna : colunas)
        if (coluna.Jeito & TnColunaRevisao::Somada)
            somas.emplace_back(coluna.Nome, Formulario().CriarTotal(QString(coluna.Titulo).section(u'\n', -1).trimmed()));
    linhas.Observar(this);
}

TnFrmRevisaoVenda::~TnFrmRevisaoVenda()
{
    // The dataset belongs to the module, not to the form. Handlers that hold this form, such as
    // the one from ConferirVencimento, have to go before it does; the guards on insert, delete and
    // edit capture nothing and can stay.
    linhas.DeixarDeObservar(this);
    linhas.BeforePost = linhas.AfterPost = nullptr;
    for (int i = 0; i < linhas.FieldCount(); ++i)
        linhas.Fields(i).OnChange = linhas.Fields(i).OnValidate = nullptr;
}

void TnFrmRevisaoVenda::DadosMudaram(TnClientDataSet &)
{
    // Preenchida comes before the totals, so that what it changes in the rows is counted.
    if (Processo().Executando())
        Preenchida();
    Totalizar();
}

void TnFrmRevisaoVenda::Totalizar()
{
    // While a row is being edited the totals keep their last values; the change of state back to
    // browse brings them up to date.
    if (linhas.State() == dsBrowse)
        for (const auto &[coluna, total] : somas)
            Formulario().SetTotal(total, Dinheiro(linhas.Agregar("SUM(" + coluna + u')').AsFloat()));
}

void TnFrmRevisaoVenda::ConferirVencimento(const char *campo)
{
    // Raising from the validation refuses the typed date; the day of the sale itself is accepted.
    // The date of the sale is looked up by row where the grid has a CodigoVenda column, as its
    // rows may belong to different sales, and otherwise comes from the process.
    linhas[campo].OnValidate = [this](TField &vencimento) {
        if (!Digitando())
            return;
        const TDateTime venda = linhas.FindField("CodigoVenda")
            ? PegarValorCampo("VENDA", "DATAVENDA", "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA",
                              {linhas["CodigoEscrit"].AsInteger(), linhas["CodigoVenda"].AsInteger()})
                  .AsDateTime()
            : nVenSFuncoes_U::PegarDataVenda(Processo());
        if (vencimento.AsDateTime() < venda)
            throw EnField(vencimento, "Vencimento do repasse não pode anteceder a data da venda. Verifique!");
    };
}

void TnFrmRevisaoVenda::AjustarOutras(const std::function<void()> &acao)
{
    const TnClientDataSet::TBookmark atual = linhas.GetBookmark();
    linhas.DisableControls();
    // Runs even if the action raises. The return to the row comes before EnableControls, so the
    // move happens while controls are still disabled.
    const auto voltar = qScopeGuard([&] {
        linhas.GotoBookmark(atual);
        linhas.EnableControls();
    });
    acao();
}

}
