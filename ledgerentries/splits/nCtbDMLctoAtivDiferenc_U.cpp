/*
 * Keeps the split of one side of an accounting entry over activities.
 * AtualizarFiltroChaveLctoCtb() sets the side, and new rows, the suggested value, the choice of
 * activities and the automatic rows all work from it. A row is validated against the dates of its
 * activity before the common rules of the base class run. The automatic rows come from
 * TServicoAtividade, which writes them outside this dataset, so they are loaded again afterwards.
 */
#include "nCtbDMLctoAtivDiferenc_U.h"
#include "nCtbServicoAtividade_U.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nCtbServicoAtividade_U;

namespace nCtbDMLctoAtivDiferenc_U {

TnCtbDMLctoAtivDiferenc::TnCtbDMLctoAtivDiferenc()
    : TnCtbDMRateio("LCTOATIVDIFERENC", "VALORLCTOATIV",
                    "Existe uma diferença de R$ %f dos lançamentos de atividades em relação ao lançamento contábil!\r\nConfirma?")
{}

void TnCtbDMLctoAtivDiferenc::DataModuleCreate()
{
    TnCtbDMRateio::DataModuleCreate();
    PegarDefinicao("CODIGOATIVDIF").OnFiltrarLink = [this](const TField &, QString &condicao) {
        Add(condicao, AtividadesEmVigor(), " and ");
    };
    // Entering an empty value suggests what is left of the entry and selects it, so typing
    // replaces it. A value already there is never touched.
    PegarDefinicao("VALORLCTOATIV").OnEnter = [this](TField &valor) {
        if (!nClientDataSet.Editando() || !valor.IsNull() || lado.ChaveLctoCtb == 0)
            return;
        valor = Restante();
        SelecionarConteudo(valor.FieldName);
    };
}

// The side has to be set before loading, and the totals are taken from the loaded rows.
void TnCtbDMLctoAtivDiferenc::AtualizarFiltroChaveLctoCtb(const TInfoLctoCtb &info)
{
    lado = info;
    CarregarLado();
    CalcularTotais();
}

// Gives "(CODIGOATIVDIF = 3 or CODIGOATIVDIF = 7)" when those two activities are valid on the
// entry's date, both end dates included. The brackets keep the alternatives together once the text
// is joined with "and".
QString TnCtbDMLctoAtivDiferenc::AtividadesEmVigor() const
{
    QString condicao;
    if (!Importacao() && TServicoAtividade::ProcurarClassif(lado))
        for (const auto cotas = TServicoAtividade::GetAtividades(); !cotas->Eof(); cotas->Next())
            if ((*cotas)["DATAINICIAL"].AsDateTime() <= lado.DataLctoCtb && lado.DataLctoCtb <= (*cotas)["DATAFINAL"].AsDateTime())
                Add(condicao, "CODIGOATIVDIF = " + (*cotas)["CODIGOATIVDIF"].AsString(), " or ");
    return TemDados("(", condicao, ")");
}

void TnCtbDMLctoAtivDiferenc::nClientDataSetNewRecord()
{
    if (lado.ChaveLctoCtb == 0)
        return;
    Campo("CODIGOEMPRESA") = lado.CodigoEmpresa;
    Campo("CHAVELCTOCTB") = lado.ChaveLctoCtb;
    Campo("CONTACTB") = lado.ContaCtb;
    Campo("DATALCTOCTB") = lado.DataLctoCtb;
    Campo("NATURLCTOCTB") = lado.NaturezaLctoCtb;
}

void TnCtbDMLctoAtivDiferenc::ValidarDado()
{
    // Whatever passes through here is marked 2, also a row that had another origin.
    Campo("ORIGEMDADO") = 2;
    ValidarAtividade();
    TnCtbDMRateio::ValidarDado();
    VerificarLimiteUsuario();
}

void TnCtbDMLctoAtivDiferenc::ValidarAtividade() const
{
    const TField &data = Campo("DATALCTOCTB");
    const Variant atividade =
        PegarValorCampo("ATIVDIFERENC", "CODIGOATIVDIF, DATAINICIAL, DATAFINAL", "CODIGOEMPRESA = :EMPRESA and CODIGOATIVDIF = :ATIVIDADE",
                        {Campo("CODIGOEMPRESA").AsVariant(), Campo("CODIGOATIVDIF").AsVariant()});
    if (atividade[0].IsNull())
        return;
    // Both limits are inclusive: an entry on the very first or last day of the activity is
    // accepted.
    if (data.AsDateTime() < atividade[1].AsDateTime())
        throw EnField(data, "Data de início da atividade é superior a data do lançamento!");
    if (data.AsDateTime() > atividade[2].AsDateTime())
        throw EnField(data, "Atividade descontinuada na data do lançamento");
}

// Deleting and generating share one transaction, so the old rows don't vanish without their
// replacements. The reload comes after the commit.
void TnCtbDMLctoAtivDiferenc::RefazerAutomaticos()
{
    TnTransacao transacao;
    TServicoAtividade::ExcluirLancamentosAutomaticos(lado);
    TServicoAtividade::GerarLancamentosAutomaticos(lado);
    transacao.Commit();
    CarregarLado();
}

N_CLASSE(TnCtbDMLctoAtivDiferenc);

}
