/*
 * Walks an old asset and what came of it: reads its figures, then its losses, sales, transfers and
 * groupings, and builds a tree of the assets that originated from it. ProcessarIten drives this
 * and calls itself through Percorrer for each successor. Children point back to their parent by
 * ItemPai, which, with the list of processed assets, keeps the walk from repeating or circling.
 */
#include "nPatItem_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nPatItem_U {

static const QString DoItem = "CODIGOEMPRESA = :EMPRESA and CODIGOPATRIMONIOOBJCTB = :ITEM";

bool TnPatITem::ProcessarIten()
{
    if (JaProcessado())
        return false;
    // The figures come first, because Possui uses them to work out a write-off's share of the
    // charges. The asset is listed as processed only after its dependants.
    GerarInfoItem();
    GerarDependencias();
    AdicionarProcessado();
    return true;
}

bool TnPatITem::JaProcessado() const
{
    // Assets still being walked are not in the list yet, so the chain of parents is searched too:
    // in A, B, A the second A is found here.
    for (const TnPatITem *acima = ItemPai; acima; acima = acima->ItemPai)
        if (acima->CodigoBem == CodigoBem) // origins in a circle would never end
            return true;
    return FListaProcessados.contains({CodigoEmpresa, CodigoBem});
}

// Marks this asset and all those above it, up to the root.
void TnPatITem::SetAglutinado(bool sim)
{
    for (TnPatITem *item = this; item; item = item->ItemPai)
        item->aglutinado = sim;
}

QString TnPatITem::FiltroEmpresaItem() const
{
    return "CODIGOEMPRESA = " + ValorParaSQL(CodigoEmpresa) + " and CODIGOPATRIMONIOOBJCTB = " + ValorParaSQL(CodigoBem);
}

void TnPatITem::GerarInfoItem()
{
    const Variant item = PegarValorCampo("PATRIMONIOOBJCTB", "QUANTIDADE, VALORPATRIMONIO, VALORENCARGOACUM, DATALCTOPAT, CONTACTB, CODIGOESTAB",
                                         DoItem, ParamsEmpresaItem());
    QuantidadeItem = item[0].AsFloat();
    ValorItem = item[1].AsFloat();
    EncargoAcumulado = item[2].AsFloat();
    DataLctoPat = item[3].AsDateTime();
    ContaCTB = item[4].AsInteger();
    CodigoEstab = item[5].AsInteger();
    ValorTotEncargo = PegarValorTotalEncargo();
    // Without a place or cost centre on record, the value already held stays.
    LocalFisico = VarToIntDef(PegarValorCampo("PATRIMONIOOBJLFISICO", "CODIGOLOCALFISICO", DoItem, ParamsEmpresaItem()), LocalFisico);
    CentroCusto = VarToIntDef(PegarValorCampo("PATRIMONIOOBJCCUSTO", "CODIGOCENTROCUSTO", DoItem, ParamsEmpresaItem()), CentroCusto);
}

double TnPatITem::PegarValorTotalEncargo() const
{
    // With a conversion date, only charges whose period ended by then count.
    const QString ate = DataConversao ? " and DATAFINAL <= " + ValorParaSQL(DataConversao, ftDate) : QString();
    return RoundValor(PegarValorCampo("PATRIMONIOENCCTB", "sum(VALORENCARGO)", DoItem + ate, ParamsEmpresaItem()).AsFloat());
}

// Besides answering, it fills the write-off fields from the row with the lowest BAIXA. The next
// kind that is found overwrites them, so they must be used before another call.
bool TnPatITem::Possui(TnTipoBaixaAntiga tipo)
{
    const auto linhas = ExecutarSQL("select * from PATRIMONIOOBJBAIXA where " + DoItem + " and TIPOBAIXA = :TIPO order by BAIXA", {CodigoEmpresa, CodigoBem, tipo});
    const TnClientDataSet &baixa = *linhas;
    if (baixa.IsEmpty())
        return false;
    Baixa = baixa["BAIXA"].AsInteger();
    DataBaixa = baixa["DATABAIXA"].AsDateTime();
    if (tipo != nbaAglutinacao) {
        QuantidadeBaixa = baixa["QUANTIDADEBAIXA"].AsFloat();
        ValorBaixa = baixa["VALORBAIXA"].AsFloat();
        SumariaBaixa = baixa["SUMARIABAIXA"].AsString();
        // The part of the charges that goes with the value written off: charges of 300 + 100, with
        // 250 out of 1000 written off, give 400 * 250 / 1000 = 100.
        ValorEncargoBaixa = Dividir((ValorTotEncargo + EncargoAcumulado) * ValorBaixa, ValorItem);
    }
    return true;
}

// ---- dependants

std::unique_ptr<TnClientDataSet> TnPatITem::Originados(const QString &tabela) const
{
    return ExecutarSQL("select CODIGOPATRIMONIOOBJCTB from " + tabela
                           + " where CODIGOEMPRESA = :EMPRESA and CODIGOPATRIMONIOOBJCTBORI = :ITEM order by CODIGOPATRIMONIOOBJCTB",
                       ParamsEmpresaItem());
}

TnPatITem::TnItem TnPatITem::Dependente(int64_t bem)
{
    auto item = std::make_unique<TnPatITem>(FListaProcessados, CodigoEmpresa, bem);
    // A plain pointer: the parent must outlive the child and stay where it is.
    item->ItemPai = this;
    return item;
}

// Not walked: it carries only its code and the date that Possui read last.
TnPatITem::TnItem TnPatITem::Marca(int64_t bem)
{
    TnItem item = Dependente(bem);
    item->DataBaixa = DataBaixa;
    return item;
}

TnPatITem::TnItem TnPatITem::Percorrer(const TnClientDataSet &sucessor)
{
    TnItem item = Dependente(sucessor["CODIGOPATRIMONIOOBJCTB"].AsInteger());
    // Null when the asset was walked before or is among its own ancestors; callers then leave it
    // out.
    return item->ProcessarIten() ? std::move(item) : nullptr;
}

void TnPatITem::GerarDependencias()
{
    GerarPerdas();
    GerarVendas();
    GerarTransferencias();
    GerarAglutinacao();
}

void TnPatITem::GerarPerdas()
{
    if (!PossuiPerda())
        return;
    const auto sucessores = Originados();
    // No successor means that the whole asset was lost; otherwise the successors are handled as a
    // partial loss. Sales follow the same rule.
    sucessores->IsEmpty() ? GerarPerdaTotal() : GerarPerdaParcial(*sucessores);
}

void TnPatITem::GerarVendas()
{
    if (!PossuiVenda())
        return;
    const auto sucessores = Originados();
    sucessores->IsEmpty() ? GerarVendaTotal() : GerarVendaParcial(*sucessores);
}

void TnPatITem::GerarTransferencias()
{
    if (PossuiTransferencia())
        ProcessarTranferencias(*Originados());
}

void TnPatITem::ProcessarTranferencias(TnClientDataSet &sucessores)
{
    for (; !sucessores.Eof(); sucessores.Next())
        if (TnItem item = Percorrer(sucessores))
            FTransferencias.push_back(std::move(item));
}

void TnPatITem::GerarAglutinacao()
{
    if (PossuiAglutinacao())
        ProcessarAglutinacoes(*Originados("PATRIMONIOOBJGRUPO"));
}

void TnPatITem::ProcessarAglutinacoes(TnClientDataSet &grupos)
{
    // The grouped asset is only marked, not walked. With several rows the last one, by highest
    // code, is kept.
    for (; !grupos.Eof(); grupos.Next())
        FAglutinacao = Marca(grupos["CODIGOPATRIMONIOOBJCTB"].AsInteger());
}

}
