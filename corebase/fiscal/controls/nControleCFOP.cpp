/*
 * Joins a CFOP field and a rate field into one control. A click on either opens a list of pairs
 * and types the chosen one into both; leaving them checks the pair against the stored lines of the
 * entry. The movement picks the table and key column for the queries, so it must be set, with both
 * fields, before CriarControleCFOP. In a grid the list comes from the open maintenance dataset,
 * and from the database when that one is of no use.
 */
#include "nControleCFOP.h"
#include "nCampoNaTela.h"
#include "nControleConsulta_U.h"
#include "nDialogos.h"
#include "nFisSfuncoesRegistros_U.h"
#include "nSelecao.h"
#include "nUtilDB.h"

using namespace nControleConsulta_U;

namespace nControleCFOP {
namespace {

int64_t Escolhido(const char *nome) { return VarToIntDef(Selecao().Param(nome)); }

}

void TnControleCFOP::ValidarConfigControleCFOP() const
{
    // Names the first one missing. ChaveLcto is not demanded, since Chave turns its absence into
    // zero.
    if (const char *falta = !TipoMovimento ? "TipoMovimento" : !CodigoCFOP ? "CodigoCFOP" : !AliquotaCFOP ? "AliquotaCFOP" : nullptr)
        throw Exception(QString("É ncessário informar o TnControleCFOP.%1!").arg(falta));
}

int TnControleCFOP::RetornarMinMaxTipoImposto(int padrao, int modo) const
{
    // With kinds 2 and 5 added, mode 1 gives 2 and mode 2 gives 5. The list's query uses them as
    // the ends of a range, so it also takes in kinds 3 and 4.
    return tiposImposto.empty() ? padrao : modo == 1 ? std::ranges::min(tiposImposto) : std::ranges::max(tiposImposto);
}

int64_t TnControleCFOP::Chave() const { return ChaveLcto ? ChaveLcto->AsInteger() : 0; }

// ---- the fields

void TnControleCFOP::CriarControleCFOP()
{
    ValidarConfigControleCFOP();
    for (TField *campo : {CodigoCFOP, AliquotaCFOP})
        eventos.AoClicar(*campo, [this] { nSpeedButtonCFOPClick(); });
    JuntarControles(*CodigoCFOP, "/", *AliquotaCFOP);
    // The exchange stores the field and returns the one before it. On a second call with the same
    // field both are equal and the method ends here, or the exit handlers would be added twice and
    // the warning would come up twice.
    if (std::exchange(comSaida, CodigoCFOP) == CodigoCFOP)
        return;
    // Outside a form the code has no exit handler, so the pair is checked only when the rate is
    // left.
    if (EstaNumaFicha(*CodigoCFOP))
        eventos.AoSair(*CodigoCFOP, [this] { OnExitCFOP(); });
    eventos.AoSair(*AliquotaCFOP, [this] { OnExitAliquotaCFOP(); });
}

void TnControleCFOP::OnExitCFOP()
{
    // Going from the code to the rate is still inside the pair, so nothing is checked yet.
    if (CampoComFoco() != CodigoCFOP && CampoComFoco() != AliquotaCFOP)
        ConferirPar(true);
}

// The check runs in a grid too, but there half a pair is left as it is.
void TnControleCFOP::OnExitAliquotaCFOP() { ConferirPar(EstaNumaFicha(*AliquotaCFOP) && CampoComFoco() != AliquotaCFOP); }

void TnControleCFOP::ConferirPar(bool limparMetade)
{
    if (!CodigoCFOP->DataSet().Editando())
        return;
    // The two differ only when exactly one is filled, and that one is cleared: 5102 without a rate
    // loses the 5102. Both are then empty, so the warning below doesn't follow.
    if (limparMetade && CodigoCFOP->IsNull() != AliquotaCFOP->IsNull())
        (CodigoCFOP->IsNull() ? AliquotaCFOP : CodigoCFOP)->Clear();
    if (!CodigoCFOP->IsNull() && !AliquotaCFOP->IsNull() && !ValidarLctoFisCFOPExiste())
        nMessageDlg("A Natureza/Alíquota informada não existe ou difere da natureza do lançamento!", mtWarning, {"Ok"});
}

bool TnControleCFOP::ValidarLctoFisCFOPExiste() const
{
    ValidarConfigControleCFOP();
    // The kind of tax is not part of this condition, so the range set by AddTipoImposto narrows
    // the list but not this check.
    return PegarTemRegistro(
        GetTableNameLctoFisCFOP(),
        QString("CODIGOEMPRESA = :EMPRESA and %1 = :CHAVE and CODIGOCFOP = :CFOP and ALIQIMPOSTO = :ALIQUOTA").arg(GetFieldNameChaveLcto()),
        {Escolhido("gCodigoEmpresa"), Chave(), CodigoCFOP->AsInteger(), AliquotaCFOP->AsFloat()});
}

// ---- the list

QString TnControleCFOP::GetDescricaoCFOP(int64_t cfop)
{
    return PegarValorCampo("CFOP", "DESCRCFOP", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CODIGOCFOP = :CFOP",
                           {Escolhido("gCodigoEmpresa"), Escolhido("gCodigoEstab"), cfop})
        .AsString();
}

std::vector<TRecCFOP> TnControleCFOP::GetListaCFOP() const
{
    const bool naGrade = dynamic_cast<TnDMClientDataSet *>(ModuloDoCampo(*CodigoCFOP)) && !EstaNumaFicha(*CodigoCFOP);
    return naGrade ? GetListaCFOPTelaManutencao() : GetListaCFOPLctoFisCFOP();
}

std::vector<TRecCFOP> TnControleCFOP::GetListaCFOPLctoFisCFOP() const
{
    // The distinct covers code and rate together: 5102 at 17 and 5102 at 12 are two rows, while
    // the same pair under two kinds of tax is one.
    QString sql =
        QString("select distinct CODIGOCFOP, ALIQIMPOSTO from %1 where CODIGOEMPRESA = :EMPRESA and TIPOIMPOSTO between :DE and :ATE")
            .arg(GetTableNameLctoFisCFOP());
    VariantList valores = {Escolhido("gCodigoEmpresa"), RetornarMinMaxTipoImposto(1, 1), RetornarMinMaxTipoImposto(3, 2)};
    // Condition and value are added together, at the end of both, because the values carry no
    // names and must follow the order of the placeholders.
    if (Chave() != 0) {
        sql += QString(" and %1 = :CHAVE").arg(GetFieldNameChaveLcto());
        valores.push_back(Chave());
    }
    std::vector<TRecCFOP> pares;
    for (const auto linhas = ExecutarSQL(sql, valores); !linhas->Eof(); linhas->Next()) {
        const int64_t cfop = linhas->Fields(0).AsInteger();
        pares.push_back({cfop, GetDescricaoCFOP(cfop), linhas->Fields(1).AsFloat()});
    }
    return pares;
}

std::vector<TRecCFOP> TnControleCFOP::GetListaCFOPTelaManutencao() const
{
    auto *manutencao = dynamic_cast<TnDMClientDataSet *>(
        nFisSfuncoes_U::ProcurarDMCriado(TipoMovimento == 1 ? "TnFisDMLctoFisEntCFOP" : "TnFisDMLctoFisSaiCFOP", "ManutLctoFis"));
    // The order matters: the key is read only once the module is known to exist and its dataset to
    // be open. A failed cast gives null as well, so the first test covers both a module not found
    // and one of another type.
    if (!manutencao || !manutencao->nClientDataSet.Active() || manutencao->Campo(GetFieldNameChaveLcto()).AsInteger() != Chave())
        return GetListaCFOPLctoFisCFOP();
    TnClientDataSet &linhas = manutencao->nClientDataSet;
    const TField *descricao = linhas.FindField("DESCRCFOP");
    std::vector<TRecCFOP> pares;
    // Nothing removes repeats here, unlike the distinct of the query: two lines with the same pair
    // give two elements.
    for (int i = 0; i < linhas.RecordCount(); ++i)
        linhas.NaPosicao(i, [&] {
            const int64_t cfop = linhas["CODIGOCFOP"].AsInteger();
            pares.push_back({cfop, descricao ? descricao->AsString() : GetDescricaoCFOP(cfop), linhas["ALIQIMPOSTO"].AsFloat()});
        });
    return pares;
}

std::unique_ptr<TnFrmListaAgrupada> TnControleCFOP::CriarCDS()
{
    auto frm = std::make_unique<TnFrmListaAgrupada>(
        "Consulta: Código Fiscal de Operação (Natureza e Alíquota)", "CODIGOCFOP",
        "Este registro é somente para organização da consulta e não possui CFOP e/ou Alíquota de Imposto.");
    frm->Coluna("CODIGOCFOP", ftInteger, 0, "Natureza");
    frm->Coluna("DESCRICAOCFOP", ftString, 50, "Descrição");
    frm->nClientDataSet.AddField("ALIQUOTACFOP", ftFMTBcd, 5, 2).DisplayLabel = "Alíquota";
    frm->nClientDataSet.CreateDataSet();
    frm->nClientDataSet.SetIndexFieldNames("CODIGOCFOP;ALIQUOTACFOP");
    // The handler belongs to the form it points to, so a plain pointer is enough. A refresh reads
    // the stored pairs, even if the list was first filled from the grid.
    frm->OnRefresh = [this, lista = frm.get()] { actRefresh(*lista); };
    return frm;
}

void TnControleCFOP::Listar(TnFrmListaAgrupada &frm, const std::vector<TRecCFOP> &pares) const
{
    std::vector<VariantList> linhas;
    // The values go in the order in which CriarCDS adds the columns; a change there must be
    // repeated here.
    for (const TRecCFOP &par : pares)
        linhas.push_back({par.Codigo, par.Descricao, par.Aliquota});
    frm.Preencher(linhas, "CODIGOCFOP;ALIQUOTACFOP", VariantList{CodigoCFOP->AsVariant(), AliquotaCFOP->AsVariant()});
}

void TnControleCFOP::nSpeedButtonCFOPClick()
{
    ValidarConfigControleCFOP();
    const auto frm = CriarCDS();
    Listar(*frm, GetListaCFOP());
    // Closing the list without a choice leaves both fields untouched.
    if (!frm->ShowModal())
        return;
    Digitar(*CodigoCFOP, frm->Campo("CODIGOCFOP").AsString());
    Digitar(*AliquotaCFOP, frm->Campo("ALIQUOTACFOP").Text(false));
}

}
