/*
 * Serves the fields of fiscal forms: it turns typed text into codes, shows details of a CFOP, and
 * sets formats and values. The two SetText functions store a numeric text directly; for other text
 * they prepare a window's fields and a row test, and hand both to Buscar, which fills the window,
 * lets the person choose and stores the code. The viewers of a CFOP are installed as hooks during
 * static initialisation, before a search window can need them.
 */
#include "nFisSfuncoesCampos_U.h"
#include "nFisDMControleEstab_U.h"
#include "nFrmConGridDescrCFOP_U.h"
#include "nJanelaTexto.h"
#include "nPrepararDM.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nFrmConGridDescrCFOP_U;

namespace nFisSfuncoes_U {
namespace {

constexpr const char *DoCFOP = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CODIGOCFOP = :CFOP";

/// The search of CFOPs lies in a library that knows nothing of them.
const bool VisualizadoresInstalados = (FOnVisualizarDescrCFOP = VisualizarDescrCFOP, FOnVisualizarConfigCFOP = VisualizarConfigCFOP, true);

/// A search by description.
struct TnBusca {
    QString Consulta, Codigo;
    const char *SemConsulta, *SemRegistro;
    std::function<bool(const TnClientDataSet &linha)> Serve;
};

// The field is cleared before the exception leaves, so the refused entry doesn't stay in it. As
// this never returns, Buscar can use its pointer and rows after the checks without an else.
[[noreturn]] void Recusar(TField &campo, const char *mensagem)
{
    campo.Clear();
    throw Exception(mensagem);
}

// An empty code is stored as null, not as an empty text.
void GravarCodigo(TField &campo, const QString &codigo) { campo = codigo.isEmpty() ? Variant() : Variant(codigo); }

/// The rows go into the fields that the window has.
void Buscar(TField &campo, const TnBusca &busca, TnFrmConGridRapida &frm)
{
    TnDMClientDataSet *consulta = PrepararDM(busca.Consulta);
    if (!consulta)
        Recusar(campo, busca.SemConsulta);
    // Rows not yet fetched would be missing from the search, so they are all loaded before the
    // cursor is cloned.
    consulta->nClientDataSet.FetchAll();
    TnClientDataSet todas, &achadas = frm.nClientDataSet;
    todas.CloneCursor(consulta->nClientDataSet); // it may be on the screen, with a filter
    todas.ForEach([&] {
        if (!busca.Serve(todas))
            return;
        TnEdicao edicao(achadas, TnEdicao::Nova);
        SincronizeDataSetValues(todas, achadas);
        edicao.Post();
    });
    if (achadas.IsEmpty())
        Recusar(campo, busca.SemRegistro);
    // A single match is taken without showing the window. With several, a window closed without a
    // choice sets the field to null.
    const bool escolhida = achadas.RecordCount() == 1 || frm.ShowModal();
    GravarCodigo(campo, escolhida ? achadas[busca.Codigo].AsString() : QString());
}

}

void CODIGOCFOPSetText(TField &campo, const QString &texto, TnTipoCFOP tipo)
{
    // Text made only of digits, dots aside, is a code: "5.102.001" is stored as 5102001, and
    // "51021" gets "00" after its fourth digit. The tipo isn't considered on this path.
    if (QString digitos = QString(texto).remove('.'); digitos == LimparStrToInteger(digitos))
        return GravarCodigo(campo, digitos.size() == 5 ? digitos.insert(4, "00") : digitos);

    TnFrmConGridDescrCFOP frm;
    frm.SetText(texto);
    TnClientDataSet &achadas = frm.nClientDataSet;
    achadas.AddField("CODIGOCFOPTXT", ftString, 12).DisplayLabel = "Código";
    achadas.AddField("DESCRCFOP", ftString, 100).DisplayLabel = "Descrição";
    // Hidden, but CODIGOCFOP has to be there: Buscar reads the chosen code from it.
    for (const char *chave : {"CODIGOCFOP", "CODIGOEMPRESA", "CODIGOESTAB"})
        achadas.AddField(chave, ftInteger).Visible = false;
    achadas.CreateDataSet();
    achadas.SetIndexFieldNames("CODIGOCFOPTXT");

    // Holds the first digits to leave out: entries exclude 5, 6 and 7, exits exclude 1, 2 and 3,
    // and tcTodos excludes none.
    const QString excluidos = tipo == tcEntrada ? "567" : tipo == tcSaida ? "123" : "", semAcentos = LimparAcentuacao(texto);
    // The first character is read directly, so a row must have a code.
    frm.Aceitar = [&](const TnClientDataSet &linha) { return !excluidos.contains(linha["CODIGOCFOP"].AsString().at(0)); };
    const auto serve = [&](const TnClientDataSet &linha) {
        const QString descricao = linha["DESCRCFOP"].AsString();
        // The description is tried with the text as typed and without its accents, so "devolução"
        // also finds "DEVOLUCAO".
        return frm.Aceitar(linha)
            && (descricao.contains(texto, Qt::CaseInsensitive) || descricao.contains(semAcentos, Qt::CaseInsensitive));
    };
    Buscar(campo, {"TnFisDCCFOP", "CODIGOCFOP", "Problema ao obter a natureza.", "Nenhuma natureza foi encontrada.", serve}, frm);
}

void TabelaCtbSetText(TField &campo, const QString &texto, const QString &modulo)
{
    if (texto == LimparStrToInteger(texto)) {
        // A number of more than four digits can't be a code here, and it isn't searched for as a
        // description either.
        if (texto.size() > 4)
            throw Exception("Registro não encontrado e o código não é suportado para cadastro.");
        return GravarCodigo(campo, texto.toInt() == 0 ? QString() : texto); // 0 is typed for "none"
    }

    // The module names the columns and the data module alike: "Fis" gives CODIGOTABCTBFIS,
    // DESCRTABCTBFIS and TnFisDCTabelaCtbFis. A new module has to follow that pattern.
    const QString codigo = "CODIGOTABCTB" + modulo.toUpper(), descricao = "DESCRTABCTB" + modulo.toUpper();
    TnFrmConGridRapida frm("Consulta: Tabela Contábil");
    frm.nClientDataSet.AddField(codigo, ftInteger).DisplayLabel = "Tabela Contábil";
    frm.nClientDataSet.AddField(descricao, ftString, 100).DisplayLabel = "Descrição";
    frm.nClientDataSet.CreateDataSet();
    const auto serve = [&](const TnClientDataSet &linha) { return linha[descricao].AsString().contains(texto, Qt::CaseInsensitive); };
    Buscar(campo,
           {QString("Tn%1DCTabelaCtb%1").arg(modulo), codigo, "Problema ao obter a tabela contábil.",
            "Nenhuma tabela contábil foi encontrada.", serve},
           frm);
}

void VisualizarDescrCFOP(int64_t empresa, int64_t estab, int64_t cfop)
{
    MostrarTexto({"Descrição Completa da Natureza",
                  PegarValorCampo("CFOP", "DESCRCOMPLCFOP", DoCFOP, {empresa, estab, cfop}).AsString(),
                  {400, 200}});
}

void VisualizarConfigCFOP(int64_t empresa, int64_t estab, int64_t cfop)
{
    // A label that begins with a line break leaves a blank line before its group. The PIS and
    // COFINS lines share one column, so they show the same answer.
    constexpr std::pair<const char *, const char *> Linhas[] = {
        {"ICMS: ", "APURAICMS"},
        {"ISS: ", "APURAISS"},
        {"IPI: ", "APURAIPI"},
        {"FunRural: ", "APURAFUNRURAL"},
        {"Sub. Tributária: ", "APURASUBTRIBUT"},
        {"PIS (Aliq. Diferenciadas): ", "APURAPISCOFINSOUTROS"},
        {"COFINS (Aliq. Diferenciadas): ", "APURAPISCOFINSOUTROS"},
        {"\nIRRF: ", "APURAIRRFRET"},
        {"IRPJ: ", "APURAIRPJRET"},
        {"INSS: ", "APURAINSSRET"},
        {"ISSQN: ", "APURAISSQNRET"},
        {"PIS/COFINS/CSLL: ", "APURAPISCOFINSCSLLRET"},
        {"\nValor Adicionado: ", "EXVALORADICIONAL"},
    };
    // All columns are fetched, so a new line in the table above needs no change to the query.
    const auto natureza = ExecutarSQL(QString("select * from CFOP where ") + DoCFOP, {empresa, estab, cfop});
    QStringList texto;
    for (const auto &[rotulo, coluna] : Linhas)
        texto << QString(rotulo) + ((*natureza)[coluna].AsInteger() != 0 ? "Sim" : "Não");
    MostrarTexto({"Configurações da Natureza", texto.join('\n'), {400, 280}, true});
}

void SetarDisplayFormat(int64_t empresa, int64_t estab, TField &campo)
{
    const int64_t casas = nFisDMControleEstab_U::ControleEstab().AsInteger(empresa, estab, "QtdeCasaDecimal");
    // The range relies on the order of the field type enumeration; a field of a type outside it
    // keeps its format. With 3 decimals the format is "#,##0.000".
    if (campo.DataType >= ftSmallint && campo.DataType <= ftFloat)
        campo.DisplayFormat = "#,##0." + QString(casas < 1 ? 6 : casas, '0');
}

void RegistrarValorFormula(TField &campo, double valor)
{
    // The row must be in edition before the value is assigned. Post then writes the whole row,
    // including other changes pending in it.
    campo.DataSet().Edit();
    campo = valor;
    campo.DataSet().Post();
}

void RegistrarValorFormula(TField &campo, const TField &origem) { RegistrarValorFormula(campo, origem.AsFloat()); }

void CalcularValorImposto(const TField &base, const TField &aliquota, TField &valor)
{
    // A base of 200 at 18 gives 36. Unlike RegistrarValorFormula, this neither opens the edition
    // nor posts, so the caller must do both.
    valor = RoundValor(base.AsFloat() * aliquota.AsFloat() / 100);
}

bool IsCalcular(const TnClientDataSet &dados, const TField *campo) { return dados.Editando() && (!campo || campo->IsNull()); }

TnAlteracaoCampo ValidarAlteracaoCampo(const TField &campo)
{
    const Variant antes = campo.OldValue();
    // Null is compared before the values, so going from null to 0 is acPreenchido, not acAlterado,
    // and going from 0 to null is acApagado.
    if (antes.IsNull() != campo.IsNull())
        return campo.IsNull() ? acApagado : acPreenchido;
    return antes == campo.AsVariant() ? acNenhuma : acAlterado;
}

}
