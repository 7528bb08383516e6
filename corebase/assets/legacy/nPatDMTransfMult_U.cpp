/*
 * Lets a person divide the quantity and value of one asset over rows, and keeps the remainder in
 * cdsResumo. Each post or delete works the remainder out again, and a post that brings both parts
 * to zero confirms and closes the dialog by itself. Confirming checks the rows, sets `confirmado`
 * and closes the form; ShowModal returns that flag. Sums are whole units and cents, so that the
 * comparison with zero is exact.
 */
#include "nPatDMTransfMult_U.h"
#include "nDCEmMemoria.h"
#include "nDialogos.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nPatDMTransfMult_U {

void TnPatDMTransfMult::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    TField &objeto = cdsResumo.AddField("CodigoPatrimonioObjCtb", ftLargeint);
    objeto.DisplayLabel = "Código do Objeto";
    objeto.Visible = false;
    TField &quantidade = cdsResumo.AddField("Quantidade", ftLargeint), &valor = cdsResumo.AddField("ValorPatrimonio", ftFloat);
    quantidade.Definicao.Hint = valor.Definicao.Hint = "Valores restante para o item";
    valor.DisplayLabel = "Valor Patrimônio";
    valor.DisplayFormat = "#,##0.00";
    cdsResumo.CreateDataSet();
    cdsHistorico.FieldDefs = {{"CodigoLocalFisico", ftLargeint},
                              {"CodigoCentroCusto", ftLargeint},
                              {"Descricao", ftString, 50},
                              {"Quantidade", ftLargeint},
                              {"ValorPatrimonio", ftFloat}};
    cdsHistorico.CreateDataSet();
    // On entering an empty field, the person is offered all that is left.
    PegarDefinicao("Quantidade").OnEnter = [this](TField &campo) { Propor(campo, double(SomarQuantidade())); };
    PegarDefinicao("ValorPatrimonio").OnEnter = [this](TField &campo) { Propor(campo, SomarPatrimonio()); };
}

void TnPatDMTransfMult::nClientDataSetAfterOpen()
{
    nClientDataSet.SetIndexFieldNames("CodigoEmpresa;CodigoCentroCusto;CodigoLocalFisico");
}

// The header and the remainder are worked out here, so the asset's codes, quantity and value must
// be set before the form is configured.
void TnPatDMTransfMult::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    form.Caption = TipoLocal == LocalFisico ? "Transferências Múltiplas - Local Físico" : "Transferências Múltiplas - Centro de Custo";
    form.CriarToolButton("Confirmar", "Confirmar seleção", "Ctrl+Enter", [this] { actClicarOK(); }, "gravar");
    form.CriarToolButton("Cancelar", "Cancelar", "Esc", [this] { actClicarCancel(); }, "cancelar");
    form.CriarToolButton("Deletar", "Deletar", "Ctrl+Del", [this] { actDeletar(); }, "excluir");
    ConfigurarActionForm({nActFExcluir, nActFCancelar, nActFConsultar, nActFAtualizar}, false);

    CarregarCabecalho();
    AtualizarResumo();
    cdsDadosObj.ColocarEm(form, "Informações sobre o Item");
    form.Cabecalho.push_back({&cdsResumo, "Informações sobre o restante do Item", {}, {}});
    CriarDetalhe("TnPatDMTransfMultHistorico", {}, "Informações sobre o histórico do Item");
}

// The flag is cleared first, so closing the window in any way other than through Confirmar answers
// false, whatever an earlier showing left. The Cancel afterwards drops a row still being edited.
bool TnPatDMTransfMult::ShowModal()
{
    confirmado = false;
    ::ShowModal(*this);
    nClientDataSet.Cancel();
    return confirmado;
}

// ---- the remainder, in whole units and cents

int64_t TnPatDMTransfMult::Somar(const QString &campo, int escala)
{
    if (!nClientDataSet.Active())
        return 0;
    TnClientDataSet gravadas; // another cursor doesn't see the edit under way
    gravadas.CloneCursor(nClientDataSet);
    int64_t soma = 0;
    // Each row is rounded before it is added: 0.10 and 0.20 at scale 100 give 10 + 20 = 30, with
    // no binary residue.
    gravadas.ForEach([&] { soma += Round(gravadas[campo].AsFloat() * escala); });
    return soma;
}

int64_t TnPatDMTransfMult::SomarQuantidade() { return Quantidade - Somar("Quantidade", 1); }
// For a value of 100.00 and two posted rows of 33.33 this is 10000 - 6666 = 3334, which
// SomarPatrimonio gives as 33.34. It is negative when the rows exceed the asset.
int64_t TnPatDMTransfMult::CentavosRestantes() { return Round(RoundValor(ValorPatrimonio) * 100) - Somar("ValorPatrimonio", 100); }

void TnPatDMTransfMult::AtualizarResumo()
{
    // The summary has a single row, inserted the first time and edited from then on.
    TnEdicao edicao(cdsResumo, cdsResumo.IsEmpty() ? TnEdicao::Nova : TnEdicao::Atual);
    cdsResumo["Quantidade"] = SomarQuantidade();
    cdsResumo["ValorPatrimonio"] = SomarPatrimonio();
    edicao.Post();
}

void TnPatDMTransfMult::Propor(TField &campo, double resto)
{
    // A typed value is never replaced, and a spent or negative remainder is not offered. The
    // content is selected in either case, so that typing overwrites it.
    if (nClientDataSet.Editando() && campo.IsNull() && resto > 0)
        campo = resto;
    SelecionarConteudo(campo.FieldName);
}

void TnPatDMTransfMult::nClientDataSetAfterPost()
{
    confirmado = false;
    AtualizarResumo();
    // With 10 units, posting 4 and then 6 with the matching values confirms at the second post. If
    // the check raises, `confirmado` is still false.
    if (SomarQuantidade() == 0 && CentavosRestantes() == 0)
        Confirmar();
}

// Unlike a post, a delete never confirms, even if it brings the remainder to zero.
void TnPatDMTransfMult::nClientDataSetAfterDelete()
{
    confirmado = false;
    AtualizarResumo();
}

// ---- the buttons

void TnPatDMTransfMult::ValidaDadosOnCloseQuery()
{
    const int64_t unidades = SomarQuantidade(), centavos = CentavosRestantes();
    // Only the first that applies is raised: excesses come before shortages, and quantity before
    // value.
    const std::pair<bool, const char *> restos[] = {
        {unidades < 0, "A quantidade restante não pode ser negativa! A quantidade restante deve ser zero!"},
        {centavos < 0, "O Valor do item restante não pode ser negativo! O Valor do item restante deve ser zero!"},
        {unidades > 0, "A quantidade restante não pode ser positiva! A quantidade restante deve ser zero!"},
        {centavos > 0, "O Valor do item restante não pode ser positivo! O Valor do item restante deve ser zero!"},
    };
    for (const auto &[sobra, mensagem] : restos)
        if (sobra)
            throw Exception(mensagem);
    if (TipoLocal != LocalFisico && TipoLocal != CentroCusto)
        return;
    // Walks with the dialog's own cursor, because ValidarLinha reads the current row and a raise
    // has to leave the person on it.
    for (nClientDataSet.First(); !nClientDataSet.Eof(); nClientDataSet.Next())
        ValidarLinha();
    nClientDataSet.First();
}

void TnPatDMTransfMult::ValidarLinha()
{
    const bool local = TipoLocal == LocalFisico;
    const QString tabela = local ? "LOCALFISICO" : "CENTROCUSTO";
    // The table name also forms the column names, as in TIPOLOCALFISICO and CODIGOLOCALFISICO.
    const Variant tipo = PegarValorCampo(tabela, "TIPO" + tabela, "CODIGOEMPRESA = :EMPRESA and CODIGO" + tabela + " = :CODIGO",
                                         {CodigoEmpresa, Campo("CODIGO" + tabela).AsInteger()});
    // A null type counts as 1, so it is refused like a synthetic one.
    if (VarToIntDef(tipo, 1) == 1)
        throw Exception(local ? "O Local Físico não pode ser Sintético!" : "O Centro de Custo não pode ser Sintético!");
    // The totals alone don't show this: rows of 10 units at 0.00 and 0 units at 100.00 can leave
    // no remainder, yet neither is acceptable.
    if (Campo("Quantidade").AsInteger() == 0)
        throw Exception("A quantidade informada não pode ser zero!");
    if (Campo("ValorPatrimonio").AsFloat() == 0)
        throw Exception("O valor do item informado não pode ser zero!");
}

// If the check raises, neither the flag nor the form changes. The flag is set before closing
// because ShowModal reads it once the window is gone.
void TnPatDMTransfMult::Confirmar()
{
    ValidaDadosOnCloseQuery();
    confirmado = true;
    if (Form())
        Form()->Fechar();
}

void TnPatDMTransfMult::actClicarOK()
{
    confirmado = false;
    // Posts a pending row, and nClientDataSetAfterPost may then confirm already. The test below
    // avoids checking and closing a second time.
    nClientDataSet.CheckBrowseMode();
    if (!confirmado)
        Confirmar();
}

// Posted rows stay in the dataset; only the false answer tells the caller to disregard them.
void TnPatDMTransfMult::actClicarCancel()
{
    confirmado = false;
    nClientDataSet.Cancel();
    if (Form())
        Form()->Fechar();
}

void TnPatDMTransfMult::actDeletar()
{
    // Read before Cancel, which already discards a row that was never posted. Without this, Delete
    // would then remove a posted neighbour.
    const bool nova = nClientDataSet.State() == dsInsert;
    nClientDataSet.Cancel();
    if (!nova && !nClientDataSet.IsEmpty())
        nClientDataSet.Delete();
}

/// The history below the dialog's rows.
class TnPatDMTransfMultHistorico : public TnDCEmMemoria {
public:
    void DataModuleCreate() override
    {
        TnDCEmMemoria::DataModuleCreate();
        ConfigurarActionForm({nActFInserir, nActFAlterar, nActFExcluir, nActFAtualizar}, false);
    }
    /// It is the same for all of them.
    void AtualizaDmMaster() override { nClientDataSetOpen(); }

private:
    void Preencher() override
    {
        // Under a master of another class the cast gives null and nothing is copied.
        if (auto *dialogo = dynamic_cast<TnPatDMTransfMult *>(DmMaster()))
            CopyDataCDS(dialogo->cdsHistorico, nClientDataSet);
    }
};

N_CLASSE(TnPatDMTransfMult);
N_CLASSE(TnPatDMTransfMultHistorico);

}
