/*
 * Splits one side of an entry over activities by percentages and maintains the resulting
 * LCTOATIVDIFERENC rows. A search loads the shares of the side's company into one dataset that the
 * static methods share, and leaves a range on the rows of the account, or of the nearest synthetic
 * account with shares. GetAtividades hands out that range, so the search has to come first, as it
 * does in the automatic insert and delete.
 */
#include "nCtbServicoAtividade_U.h"
#include "nCtbRateio.h"
#include "nObservadorTabelas.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilMascara.h"
#include "nUtilitarios.h"

namespace nCtbServicoAtividade_U {

namespace {

const QString DoLancamento = "CODIGOEMPRESA = :EMPRESA and CHAVELCTOCTB = :CHAVE", DoLado = DoLancamento + " and NATURLCTOCTB = :NATUREZA";

/// Its range marks the shares that were found last.
struct TnCotas final : TnObservadorTabelas {
    // Linhas stays, so a clone can still be taken, but Empresa no longer matches and the next
    // search by entry loads the shares again.
    void TabelaGravada(const QString &tabela) override
    {
        if (EhTabela(tabela, {"ATIVDIFERENC", "PLANOESPEC"}))
            Empresa = 0;
    }

    // The range stays on the dataset after the call, with or without rows in it, and GetAtividades
    // relies on that. The values must follow the order of the index fields.
    bool Marcar(const char *campos, const VariantList &valores) const
    {
        Linhas->CancelRange();
        Linhas->SetIndexFieldNames(campos);
        Linhas->SetRange(valores);
        return !Linhas->IsEmpty();
    }

    int64_t Empresa = 0;
    std::unique_ptr<TnClientDataSet> Linhas;
};
TnUtilitario<TnCotas> guardadas;

}

bool TServicoAtividade::ProcurarClassif(const TInfoLctoCtb &lado)
{
    TnCotas &cotas = CriarUtilitarios(guardadas);
    if (!cotas.Linhas || cotas.Empresa != lado.CodigoEmpresa) {
        cotas.Linhas = ExecutarSQL("select P.CONTACTB, P.TIPOCONTA, P.CLASSIFCONTA, PL.CODIGOATIVDIF, PL.PERCENTUAL, PL.CODIGOEMPRESA, "
                                   "A.DATAINICIAL, A.DATAFINAL from ATIVDIFERENCPLESPECRATEIO PL "
                                   "join ATIVDIFERENC A on A.CODIGOEMPRESA = PL.CODIGOEMPRESA and A.CODIGOATIVDIF = PL.CODIGOATIVDIF "
                                   "join PLANOESPEC P on P.CODIGOEMPRESA = PL.CODIGOEMPRESA and P.CONTACTB = PL.CONTACTB "
                                   "where PL.CODIGOEMPRESA = :pCODIGOEMPRESA order by P.CLASSIFCONTA, PL.CODIGOATIVDIF",
                                   {lado.CodigoEmpresa});
        cotas.Empresa = lado.CodigoEmpresa;
    }
    // Marked before the classification is looked at: a side with an empty ClassifConta gives
    // false, yet the range has moved to its account. Otherwise the account's own shares win, and
    // the climb starts one level above it.
    const bool proprias = cotas.Marcar("CONTACTB", {lado.ContaCtb});
    return !lado.ClassifConta.isEmpty() && (proprias || ProcurarClassif(RetirarUltimoNivelClassificacao(lado.ClassifConta)));
}

bool TServicoAtividade::ProcurarClassif(const QString &classificacao)
{
    const TnCotas &cotas = CriarUtilitarios(guardadas);
    // The first level with shares ends the climb, so shares of higher levels are not added to
    // them.
    for (QString classif = classificacao; cotas.Linhas && !classif.isEmpty(); classif = RetirarUltimoNivelClassificacao(classif))
        if (cotas.Marcar("TIPOCONTA;CLASSIFCONTA", {1, classif}))
            return true;
    return false;
}

std::unique_ptr<TnClientDataSet> TServicoAtividade::GetAtividades()
{
    // Loading for an empty entry gives the clone below a dataset to copy even when no search has
    // run.
    if (!CriarUtilitarios(guardadas).Linhas)
        ProcurarClassif(TInfoLctoCtb());
    auto cotas = CloneCDS(*guardadas.Objeto->Linhas, true);
    cotas->First();
    return cotas;
}

void TServicoAtividade::GerarLancamentosAutomaticos(const TInfoLctoCtb &lado)
{
    if (!ProcurarClassif(lado))
        return;
    const auto cotas = GetAtividades();
    TnTransacao transacao;
    for (TnClientDataSet &cota = *cotas; !cota.Eof(); cota.Next()) {
        const double percentual = cota["PERCENTUAL"].AsFloat();
        // The first and the last day both count as in force. With three shares of 33.33, a value
        // of 10.00 gives 3.33 three times, and no row takes the remaining cent.
        if (percentual > 0 && cota["DATAINICIAL"].AsDateTime() <= lado.DataLctoCtb && lado.DataLctoCtb <= cota["DATAFINAL"].AsDateTime())
            InserirAtividade({lado.CodigoEmpresa, lado.ChaveLctoCtb, lado.ContaCtb, cota["CODIGOATIVDIF"].AsInteger(), lado.NaturezaLctoCtb,
                              lado.DataLctoCtb, nCtbRateio::Ratear(lado.ValorLcto, {percentual}, nCtbRateio::mrSemAjuste).front(), 1});
    }
    transacao.Commit();
}

void TServicoAtividade::InserirAtividade(const TLctoAtivDiferenc &linha)
{
    InsertRegistro("LCTOATIVDIFERENC",
                   "CODIGOEMPRESA, CHAVELCTOCTB, CONTACTB, CODIGOATIVDIF, NATURLCTOCTB, DATALCTOCTB, VALORLCTOATIV, ORIGEMDADO",
                   {linha.CODIGOEMPRESA, linha.CHAVELCTOCTB, linha.CONTACTB, linha.CODIGOATIVDIF, linha.NATURLCTOCTB, linha.DATALCTOCTB,
                    linha.VALORLCTOATIV, linha.ORIGEMDADO});
}

void TServicoAtividade::ExcluirLancamentos(const TInfoLctoCtb &lado)
{
    LimpaRegistro("LCTOATIVDIFERENC", DoLado, {lado.CodigoEmpresa, lado.ChaveLctoCtb, lado.NaturezaLctoCtb});
}

void TServicoAtividade::ExcluirLancamentosAutomaticos(const TInfoLctoCtb &lado)
{
    if (!ProcurarClassif(lado))
        return;
    VariantList atividades;
    // The dates are not looked at here, so rows of a share that has since expired are deleted too.
    // With no positive share nothing is deleted.
    for (const auto cotas = GetAtividades(); !cotas->Eof(); cotas->Next())
        if ((*cotas)["PERCENTUAL"].AsFloat() > 0)
            atividades.push_back((*cotas)["CODIGOATIVDIF"].AsVariant());
    if (!atividades.empty())
        LimpaRegistro("LCTOATIVDIFERENC", DoLado + FiltroInclusion("CODIGOATIVDIF", MontarInclusao(atividades)),
                      {lado.CodigoEmpresa, lado.ChaveLctoCtb, lado.NaturezaLctoCtb});
}

void TServicoAtividade::AlterarDataLcto(const TInfoLctoCtb &lado)
{
    // Amounts and activities stay as they are: the shares are not checked against the new date.
    UpDateValorCampo("LCTOATIVDIFERENC", "DATALCTOCTB", lado.DataLctoCtb, DoLancamento, {lado.CodigoEmpresa, lado.ChaveLctoCtb});
}

void TServicoAtividade::LimparDados() { DesRegistrarUtilitarios(guardadas); }

}
