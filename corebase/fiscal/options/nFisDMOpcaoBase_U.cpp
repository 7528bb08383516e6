/*
 * Follows the posting of a tax option and checks what its forms enter. Before the post it notes
 * whether the row is new; after it, a new option that is assessed has its taxes looked up one by
 * one, and for those without due dates in the option's year the user may open the generator.
 * Derived classes supply the field names and the taxes.
 */
#include "nFisDMOpcaoBase_U.h"
#include "nDMPowerParam.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nUtilDB.h"

using nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo;

namespace nFisDMOpcaoBase_U {

static constexpr char Gerador[] = "TnZovDPGerarVencImp", Instancia[] = "OpcaoBase";

void TnFisDMOpcaoBase::Refresh()
{
    TnDMClientDataSet::Refresh();
    // Makes the next ValidarDataConvDOS read the limit from the database again.
    FDataConvDOS = {};
}

void TnFisDMOpcaoBase::DoFormDestroy()
{
    TnDMClientDataSet::DoFormDestroy();
    DestruirDM(Gerador, Instancia);
}

void TnFisDMOpcaoBase::nClientDataSetBeforePost()
{
    TnDMClientDataSet::nClientDataSetBeforePost();
    // Must be noted here, because the dataset has left dsInsert by the time the post is done.
    FEhInsert = nClientDataSet.State() == dsInsert;
}

void TnFisDMOpcaoBase::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    if (!FEhInsert || Importacao() || !ApuraOpcao())
        return;
    const int ano = YearOf(Campo(GetCampoDataOpcao()).AsDateTime());
    // "1/0;4/1" gives tax 1 with variation 0, then tax 4 with variation 1. An item that lacks
    // either part is skipped.
    for (const QString &item : GetValorImposto().split(';'))
        if (const QString imposto = item.section('/', 0, 0), variacao = item.section('/', 1); !imposto.isEmpty() && !variacao.isEmpty())
            OferecerVencimentos(imposto, variacao, ano);
}

void TnFisDMOpcaoBase::OferecerVencimentos(const QString &imposto, const QString &variacao, int ano)
{
    const TDateTime de = EncodeDate(ano, 1, 1), ate = EncodeDate(ano, 12, 31);
    // One due date within the year is enough to make no offer, even if other months have none.
    if (PegarTemRegistro("IMPOSTOVENCIMENTO",
                         "CODIGOIMPOSTO = :IMPOSTO and VARIACAOIMPOSTO = :VARIACAO and PERIODOAPURACAOFINAL between :DE and :ATE",
                         {VarToIntDef(imposto), VarToIntDef(variacao), de, ate}))
        return;
    const QString falta = QString("Imposto: %1/%2 não possuí vencimentos cadastrados neste período.\r\n").arg(imposto, variacao);
    if (EhCloud()) {
        nMessageDlg(falta + "Acesse o menu Cadastros \\ Impostos \\ Gerar Vencimentos Impostos, para gerar.");
        return;
    }
    // The answer is the index of the button, so 0 is "Sim".
    if (nMessageDlg(falta + QString("Deseja gerar os vencimentos para o ano de %1?").arg(ano), mtConfirmation, {"Sim", "Não"}) != 0)
        return;
    auto &gerar = dynamic_cast<TnDMPowerParam &>(ExigirDM(Gerador, Instancia));
    gerar.Param("pCodigoImposto") = imposto;
    gerar.Param("pVariacaoImposto") = variacao;
    gerar.Param("pDataInicial") = de;
    gerar.Param("pDataFinal") = ate;
    gerar.Param("pSubstituir") = "1";
    ShowModal(gerar);
}

void TnFisDMOpcaoBase::ValidarRegra(const TField &campo, TnPerModulo modulo)
{
    const QString formula = campo.AsString();
    if (formula.isEmpty() || (modulo != npmnCtb && modulo != npmnFpa))
        return;
    TnDMRegraBaseCalculo regra;
    modulo == npmnCtb ? regra.RegistrarCTB() : regra.RegistrarFPAArq();
    if (!(modulo == npmnCtb ? regra.ValidarFormulaCTB(formula) : regra.ValidarFormulaFPA(formula)))
        throw EnField(campo, QString("Problema na fórmula da regra do campo '%1'").arg(campo.Caption()));
}

void TnFisDMOpcaoBase::DoRegraMontarFormulaFpaArq(TField &campo)
{
    TnDMRegraBaseCalculo regra;
    for (const char *anterior : {"fpaQtdFunAnt", "fpaQtdDirAnt"})
        regra.DeixarFieldOculto(regra.cdsVarFpaArq[anterior]);
    const QString nova = regra.MontarFormulaFpaArq(campo.AsString(), campo.Size);
    // An unchanged formula must not put the dataset into edit mode.
    if (nova == campo.AsString())
        return;
    campo.DataSet().Edit();
    campo.SetText(nova);
}

bool TnFisDMOpcaoBase::ValidarDataConvDOS(TDateTime data)
{
    // Read on first use and then kept. Without a limit any date passes; with one, the limit day
    // itself is refused.
    if (!FDataConvDOS)
        FDataConvDOS = PegarValorCampo("OPCAOSISTEMA", "DATALIMITECONVDOS").AsDateTime();
    return !FDataConvDOS || data > FDataConvDOS;
}

}
