/*
 * Describes the worksheets' types in one table, from which the operation limits, main columns,
 * titles and visibility of the month columns are taken. The grid functions find columns by names
 * built from month and suffix, so the dataset must already have them. The item functions turn
 * typed text into a code: digits are taken as they are, other text filters a query module, and the
 * number of matches decides between taking the item, letting the person choose and offering to
 * register one. The modules are created under an instance name of their own and destroyed when the
 * call ends.
 */
#include "nPlanilhaLALUR.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nPrepararDM.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>
#include <algorithm>
#include <array>

namespace nUtilLALUR_U {

namespace {

struct TTipoPlanilha {
    int Tipo;
    int64_t Primeira, Ultima; ///< its operations
    int Valores;              ///< columns of each month
    int ColunaPrincipal;
    std::array<const char *, 3> Titulos{"Valor", "Valor", "Valor"};
};
// The ranges don't overlap, so an operation belongs to one type at most. There are gaps between
// them: 3101 to 3104 belong to none.
constexpr TTipoPlanilha Tipos[] = {
    {4, 3000, 3100, 2, 1, {"Total", "Parc. Não Dedutíveis", "Valor"}},
    {5, 3105, 3168, 2, 1, {"Total", "Parc. Não Dedutíveis", "Valor"}},
    {6, 3170, 3290, 2, 3, {"Ativ. Geral", "Ativ. Rural", "Valor"}},
    {9, 3295, 3404, 2, 3, {"Ativ. Geral", "Ativ. Rural", "Valor"}},
    {11, 3405, 3435, 1, 5},
    {12, 3445, 3490, 1, 5},
    {16, 3497, 3520, 1, 5},
    {17, 3530, 3669, 2, 3, {"Ativ. Geral", "Ativ. Rural", "Valor"}},
    {21, 3670, 3710, 3, 5, {"Com Créditos", "Sem Créditos", "IPI Creditado"}},
    {22, 3720, 3766, 3, 5, {"Com Débitos", "Sem Débitos", "IPI Debitado"}},
};
// Used for a type that isn't in the table and for an operation outside its ranges: limits of 0,
// three columns a month, each titled "Valor", and main column 5.
constexpr TTipoPlanilha OutroTipo{0, 0, 0, 3, 5};

constexpr const char *Meses[] = {"Jan", "Fev", "Mar", "Abr", "Mai", "Jun", "Jul", "Ago", "Set", "Out", "Nov", "Dez"};
constexpr const char *Sufixos[] = {".VALORTOTAL1", ".VALORTOTAL2", ".VALORTOTAL3"};
// TIPO, ORDEM, CODIGOOPERACAOFIS, CODIGOITEM, SEQUENCIA and DISCRIMINACAO come before the months.
constexpr int ColunasDoItem = 6;

const TTipoPlanilha &TipoPlanilha(int tipo)
{
    const auto achado = std::ranges::find(Tipos, tipo, &TTipoPlanilha::Tipo);
    return achado == std::end(Tipos) ? OutroTipo : *achado;
}

bool TemValor(const TField &coluna)
{
    TnClientDataSet &planilha = coluna.DataSet();
    bool tem = false;
    // The search ends at the first amount other than zero, so a negative one counts too, and
    // amounts that cancel each other out still keep the column.
    for (int linha = 0; !tem && linha < planilha.RecordCount(); ++linha)
        planilha.NaPosicao(linha, [&] { tem = coluna.AsFloat() != 0; });
    return tem;
}

}

int64_t RetornaCodOpeFisConst(int tipo, bool primeira) { return primeira ? TipoPlanilha(tipo).Primeira : TipoPlanilha(tipo).Ultima; }

// Operation 3200 lies between 3170 and 3290 and gives 3; 3101 lies in no range and gives 5.
int RetornaIndexColunaPrinc(int64_t operacao)
{
    for (const TTipoPlanilha &tipo : Tipos)
        if (operacao >= tipo.Primeira && operacao <= tipo.Ultima)
            return tipo.ColunaPrincipal;
    return OutroTipo.ColunaPrincipal;
}

// ---- the grid

QString NomeMesField(TDateTime mes) { return Meses[MonthOf(mes) - 1] + FormatDateTime("yyyy", mes); }
bool MesTrimestral(TDateTime mes) { return MonthOf(mes) % 3 == 0; }

QString DispLabelField(int tipo, const QString &sufixo)
{
    const auto eh = [&](int valor) { return sufixo.compare(Sufixos[valor], Qt::CaseInsensitive) == 0; };
    // A suffix that is neither the first nor the second gets the third title.
    return TipoPlanilha(tipo).Titulos[eh(0) ? 0 : eh(1) ? 1 : 2];
}

void ConfigurarClient(TnClientDataSet *planilha, int tipo, int meses, TDateTime primeiroMes, bool trimestral, TDateTime, int)
{
    if (!planilha)
        return;
    for (const char *oculta : {"TIPO", "ORDEM", "CODIGOOPERACAOFIS", "CODIGOITEM"})
        planilha->FieldByName(oculta).Visible = false;
    planilha->FieldByName("SEQUENCIA").DisplayLabel = "Seq";
    planilha->FieldByName("DISCRIMINACAO").DisplayLabel = "Discriminação";

    const int valores = TipoPlanilha(tipo).Valores;
    for (int i = 0; i < meses; ++i) {
        const TDateTime mes = IncMonth(primeiroMes, i);
        for (int valor = 0; valor < valores; ++valor) {
            // With one value a month the column is "Mar2015" and keeps its label; with more, each
            // has a suffix and takes its title from the type.
            TField &coluna = planilha->FieldByName(NomeMesField(mes) + (valores > 1 ? Sufixos[valor] : ""));
            coluna.DisplayFormat = "#,##0.00";
            if (valores > 1)
                coluna.DisplayLabel = DispLabelField(tipo, Sufixos[valor]);
            // The quarterly view is decided first, so there a quarter's last month stays visible
            // even when it holds nothing.
            if (trimestral)
                coluna.Visible = MesTrimestral(mes);
            else if (valores == 2)
                coluna.Visible = TemValor(coluna);
        }
    }
}

void ArrumarTituloColuna(TnClientDataSet *planilha)
{
    for (int i = ColunasDoItem; planilha && i < planilha->FieldCount(); ++i) {
        TField &coluna = planilha->Fields(i);
        // Quarter 1 looks for Meses[2], "Mar", and quarter 4 for Meses[11], "Dez". Only these
        // three letters are replaced; the rest of the caption, such as the year, stays.
        for (int trimestre = 1; trimestre <= 4; ++trimestre)
            if (coluna.Caption().startsWith(Meses[trimestre * 3 - 1], Qt::CaseInsensitive))
                coluna.DisplayLabel = QString("%1ºTri.").arg(trimestre) + coluna.Caption().mid(3);
    }
}

Variant CriarListaEstab(int64_t codigoEmpresa)
{
    const auto estabs = ExecutarSQL("select CODIGOESTAB from ESTAB where CODIGOEMPRESA = :EMPRESA order by CODIGOESTAB", {codigoEmpresa});
    return estabs->IsEmpty() ? Variant() : Variant(GetFieldRecordValues(*estabs, "CODIGOESTAB"));
}

// ---- items

namespace {

/// The registry behind an item column.
struct TItens {
    QString Classe; ///< without "TnFisDC" or "TnFisDM"
    const char *Codigo, *Descricao;
};

/// The modules that the person has open elsewhere stay as they are.
constexpr char Instancia[] = "PlanilhaLALUR";

// For a type other than 1 and 2 the class name gets no tax at its end.
QString Imposto(int tipo) { return tipo == 1 ? "IRPJ" : tipo == 2 ? "CSLL" : ""; }

TnDMClientDataSet &Preparar(const QString &classe, TField &campo)
{
    if (TnDMClientDataSet *modulo = PrepararDM(classe, Instancia))
        return *modulo;
    // The field is emptied before the exception, so no earlier code remains in it.
    campo.Clear();
    throw Exception("Problema ao obter o Código do Item!");
}

// The field doesn't know its form, so the modules are searched for the one whose dataset holds the
// field and which has a form open.
void Focar(TField &campo)
{
    ParaCadaDM([&](TnDM &modulo) {
        if (auto *dono = dynamic_cast<TnDMCampos *>(&modulo); dono && dono->Form() && &dono->Dados() == &campo.DataSet())
            dono->Form()->Focar(campo);
    });
}

void Cadastrar(TField &campo, const TItens &itens)
{
    // Emptied before the question, so the field holds no code if the person declines and Abort
    // ends the call.
    campo.Clear();
    if (nMessageDlg("Campo: Item\r\nRegistro não encontrado. Deseja cadastrar?", mtConfirmation, {"Sim", "Não"}) != 0)
        Abort();
    // Set up before the module is prepared, so it is also destroyed when a later step raises an
    // exception.
    const auto liberar = qScopeGuard([&] { DestruirDM("TnFisDM" + itens.Classe, Instancia); });
    TnDMClientDataSet &cadastro = Preparar("TnFisDM" + itens.Classe, campo);
    TnFormulario &form = cadastro.CriarForm();
    form.FormInsercao = form.FecharAfterPost = true;
    TnClientDataSet &linhas = cadastro.nClientDataSet;
    // The rows must be complete before they are counted, since a higher count after the form
    // closes is the sign that an item was saved.
    linhas.FetchAll();
    const int antes = linhas.RecordCount();
    linhas.Append();
    ShowModal(cadastro);
    // A form closed without saving leaves the appended row in edit; cancelling it keeps it out of
    // the count below.
    if (linhas.Editando())
        linhas.Cancel();
    if (linhas.RecordCount() > antes)
        campo = linhas[itens.Codigo];
    else
        Focar(campo);
}

void Procurar(TField &campo, const QString &texto, const TItens &itens, int64_t operacao)
{
    // Text that the cleaning leaves unchanged is taken as the code, without a search in the
    // registry.
    if (LimparStrToInteger(texto) == texto)
        return campo.SetValue(texto);

    const auto liberar = qScopeGuard([&] { DestruirDM("TnFisDC" + itens.Classe, Instancia); });
    TnDMClientDataSet &consulta = Preparar("TnFisDC" + itens.Classe, campo);
    TnClientDataSet &achados = consulta.nClientDataSet;
    achados.FetchAll();
    // The filter refers to this call's arguments, so the module that holds it must not outlive the
    // call; the guard above sees to that.
    achados.OnFilterRecord = [&](TnClientDataSet &item) {
        return item[itens.Descricao].Contem(texto) && (operacao == 0 || item["CODIGOOPERACAOFIS"].AsInteger() == operacao);
    };
    achados.SetFiltered(true);
    achados.First();

    if (achados.RecordCount() > 1) {
        consulta.CriarForm().Modal = true;
        // If the person chooses none, the field becomes null.
        campo = Interlocutor().Escolher(consulta) ? achados[itens.Codigo].AsVariant() : Variant();
        Focar(campo);
    } else if (achados.IsEmpty() || achados[itens.Codigo].IsNull()) {
        Cadastrar(campo, itens);
    } else {
        campo = achados[itens.Codigo];
    }
}

}

void CODIGOITEMSetText(TField &campo, const QString &texto, int tipo, int64_t operacao)
{
    Procurar(campo, texto, {"ContaLalur" + Imposto(tipo), "CODIGOITEM", "DESCRITEM"}, operacao);
}

void CODIGOOUTRAOPELAPBSetText(TField &campo, const QString &texto, int tipo)
{
    // The 0 means that the search isn't limited to an operation.
    Procurar(campo, texto, {"ParteBLalur" + Imposto(tipo), "CODIGOOUTRAOPELAPB", "DESCROUTRAOPELAPB"}, 0);
}

}
