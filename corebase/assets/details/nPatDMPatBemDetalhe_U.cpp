/*
 * Holds what registries of a single asset have in common. The asset's basic data are kept in the
 * module and supply CODIGOBEM to new rows. Hooks around the form set its heading, intercept its
 * closing and close it once a row is posted.
 */
#include "nPatDMPatBemDetalhe_U.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nPatDMPatBemDetalhe_U {

void TnPatDMPatBemDetalhe::SetTituloGrupoSeparador(const QString &texto)
{
    titulo = texto;
    CriarGrupoSeparadorDetalhe();
}

void TnPatDMPatBemDetalhe::CriarGrupoSeparadorDetalhe()
{
    // The heading hangs on the first field. Before there are fields nothing happens, and
    // DepoisConfigurar calls this again.
    if (nClientDataSet.FieldCount() > 0)
        nClientDataSet.Fields(0).Definicao.CaptionSeparador = titulo;
}

void TnPatDMPatBemDetalhe::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    CriarGrupoSeparadorDetalhe();
    // The form's earlier handler is kept and called from the new one. Where there was none, Abort
    // raises and the form stays open.
    closeQueryEvent = std::exchange(form.OnCloseQuery, [this] { onCloseQueryEvent(); });
    ConfigurarActionForm({nActFConsultar}, false);
}

void TnPatDMPatBemDetalhe::onCloseQueryEvent()
{
    if (!closeQueryEvent)
        Abort();
    closeQueryEvent();
}

void TnPatDMPatBemDetalhe::ConfigurarAutoValor(TField *campo)
{
    TnDMClientDataSet::ConfigurarAutoValor(campo);
    // A code already in the row is kept; just an empty one is filled, and only during an edit.
    if (TField *bem = nClientDataSet.FindField("CODIGOBEM"); bem && bem->IsNull() && EstaInserindoOuAlterando())
        *bem = CodigoBem;
}

void TnPatDMPatBemDetalhe::ValidarDado()
{
    // Rows that come from the web or from an import had no form to give them their asset.
    if (const TField *bem = nClientDataSet.FindField("CODIGOBEM"); bem && (EhCloud() || Importacao()))
        CarregarInfoLancamentoBemBanco(bem->AsInteger());
    TnDMClientDataSet::ValidarDado();
}

void TnPatDMPatBemDetalhe::CarregarInfoLancamentoBemBanco(int64_t codigoBem)
{
    // The order of the columns is that of the indexes below.
    const Variant bem = PegarValorCampo("PATBEM", "CODIGOEMPRESA, NUMEROBEM, ADICAO, DATAAQUISICAO, QUANTIDADE, VALOR",
                                        "CODIGOBEM = :pCodigoBem", {codigoBem});
    CodigoBem = codigoBem;
    CodigoEmpresa = bem[0].AsInteger();
    NumeroBem = bem[1].AsInteger();
    Adicao = bem[2].AsInteger();
    DataAquisicao = bem[3].AsDateTime();
    Quantidade = Round(bem[4].AsFloat());
    Valor = bem[5].AsFloat();
}

void TnPatDMPatBemDetalhe::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    if (PodeFecharCadastro() && Form())
        Form()->Fechar();
}

}
