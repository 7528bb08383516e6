/*
 * Has another data module calculate the balances and shows its result as a grid. Executar checks
 * the period and the company's account groups, hands its own parameters to
 * TnCtbDPGerarSaldoCtbIndividual, warns about exchange rates that had to be replaced, then copies
 * the rows over and sorts them. From a row, MostrarLancamentos builds an SQL filter out of the
 * company, period, establishment and account, and opens the list of entries with it. The period
 * starts out as the one in the shared Selecao().
 */
#include "nDMPowerParamGrid.h"
#include "nDateUtil.h"
#include "nDireitoModulo.h"
#include "nMensagens.h"
#include "nPeriodoDigitado.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nUtilDB.h"

namespace nCtbDPBalancete_U {

/// Shows the chosen company's balance table in the order of its chart.
class TnCtbDPBalancete : public TnDMPowerParamGrid {
public:
    void DataModuleCreate() override
    {
        TnDMPowerParamGrid::DataModuleCreate();
        Param("pDataInicial") = Selecao().Param("DataLctoCtb_MAIORIGUAL");
        // While the old year's period is chosen, its balances are asked for from January on.
        TnPeriodoDigitado::Usar(Campo("pDataInicial"), []() -> TnPeriodoDigitado::TnPeriodo {
            // With November of last year chosen, this gives 1 January of last year. A period in
            // the current year, or none, gives an empty date.
            const TDateTime escolhida = Selecao().Param("DataLctoCtb_MAIORIGUAL").AsDateTime();
            return {.DiaEMes = escolhida && YearOf(escolhida) < YearOf(Date()) ? EncodeDate(YearOf(escolhida), 1, 1) : TDateTime()};
        });
        Param("pDataFinal") = Selecao().Param("DataLctoCtb_MENORIGUAL");
        // Zero stands for all establishments together. Where the text isn't for display, the
        // number stays.
        nClientDataSet["CODIGOESTAB"].OnGetText = [](TField &estab, QString &texto, bool display) {
            texto = display && estab.AsInteger() == 0 ? "Todas" : estab.AsString();
        };
        nDBGrid.AutoSizeField = "DESCRCONTA";
        nDBGrid.OnDrawColumnCell = [this](const TField &, TnEstiloCelula &estilo) {
            estilo.Negrito = nClientDataSet["TIPOCONTA"].AsInteger() == 1;
        };
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamGrid::DepoisConfigurar(form);
        // Set before the button is made, as the button takes over the same handler.
        nDBGrid.OnDblClick = [this] { MostrarLancamentos(); };
        form.CriarToolButton("Lançamentos", "Os lançamentos da conta no período", "F6", nDBGrid.OnDblClick, "buscar");
    }

    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        if (Param("pDataInicial").AsDate() > Param("pDataFinal").AsDate())
            throw EnParam("pDataFinal", "A data final não pode ser anterior à data inicial!");
        if (!PegarTemRegistro("CFGPLANOESPEC", "CODIGOEMPRESA = ?", {Param("pCodigoEmpresa").AsInteger()}))
            throw EnLinkDM("A empresa ainda não tem os Grupos do Plano de Contas.", "TnCtbDMCfgPlanoEspec");
        const auto saldos = ExigirDMNovo<TnDMPowerParamGrid>("TnCtbDPGerarSaldoCtbIndividual");
        saldos->Param("pCodigoEstab") = Variant(); // the whole company, whichever establishment is chosen
        // The parameters go over by alias after the establishment was emptied, so one of the same
        // name here would win.
        for (int i = 0; i < GetCount(); ++i)
            saldos->Param(GetParams(i).Alias()) = GetParams(i);
        saldos->Executar();
        if (saldos->Param("pUsouValorCotacaoInvalida").AsBoolean())
            Msg(ntMsgAviso, "Faltam cotações de alguns dias; foi usada a última anterior.");
        if (saldos->Param("pImplSaldoMoedaInvalida").AsBoolean())
            Msg(ntMsgAviso, "Há saldos implantados apenas em reais; foram convertidos na data da implantação.");

        // Each column is of use just when the balances are grouped by it, so it follows its
        // parameter: 0 hides it. Field and definition are set together, and then the change is
        // announced.
        for (const auto &[coluna, agrupar] : {std::pair{"CODIGOESTAB", "pRelacionarEstab"}, {"DATASALDO", "pTipoAgruparData"}}) {
            TField &campo = nClientDataSet[coluna];
            campo.Visible = campo.Definicao.Visible = Param(agrupar).AsInteger() != 0;
            nClientDataSet.AvisarConfiguracao(campo);
        }
        // Set before the clone is made, so that rows flagged in SEMSALDOMOV are left behind.
        saldos->nClientDataSet.SetFilter("SEMSALDOMOV = 0");
        saldos->nClientDataSet.SetFiltered(true);
        LimparCDS(nClientDataSet);
        CopyDataCDS(*CloneCDS(saldos->nClientDataSet, true), nClientDataSet);
        // With the type second, a title (1) comes ahead of the accounts that share its
        // classification, as those of customers and suppliers do.
        nClientDataSet.SetIndexFieldNames("CLASSIFCONTA;TIPOCONTA;CONTACTB;CODIGOESTAB;DATASALDO");
        nClientDataSet.First();
    }

private:
    /// Those of a group's accounts, where the row is a group.
    void MostrarLancamentos()
    {
        if (!nClientDataSet.Active() || nClientDataSet.IsEmpty())
            return;
        // The right to read entries is tested before the link is opened; a class that isn't
        // registered counts as refused.
        if (const TnClasse *lancamentos = ProcurarClasse("TnCtbDMLctoCtb"); !lancamentos || !UsuarioPode(*lancamentos, ndLer))
            throw Exception("Você não tem o direito de consultar os lançamentos contábeis.");
        const TField &classificacao = nClientDataSet["CLASSIFCONTA"], &estab = nClientDataSet["CODIGOESTAB"];
        // With another company its list is empty: the same code is another account there.
        QString filtro = QString("t_t.CODIGOEMPRESA = %1 and ").arg(Param("pCodigoEmpresa").AsInteger())
            + ValorParaSQL("t_t.DATALCTOCTB", ">=", Param("pDataInicial").AsDate(), ftDate) + " and "
            + ValorParaSQL("t_t.DATALCTOCTB", "<=", Param("pDataFinal").AsDate(), ftDate);
        // A row for all establishments has 0 here and gets no such condition.
        if (estab.AsInteger() != 0)
            filtro += " and t_t.CODIGOESTAB = " + QString::number(estab.AsInteger());
        // The exists lists an entry once even if both its sides lie in the group. The point after
        // the classification keeps 1.10 out of 1.1, and the equality brings in accounts that share
        // the title's own classification.
        if (nClientDataSet["TIPOCONTA"].AsInteger() == 1)
            filtro += QString(" and exists (select 1 from PLANOESPEC P where P.CODIGOEMPRESA = t_t.CODIGOEMPRESA "
                              "and P.CONTACTB in (t_t.CONTACTBDEB, t_t.CONTACTBCRED) "
                              "and (P.CLASSIFCONTA = %1 or P.CLASSIFCONTA starting with %2))")
                          .arg(ValorParaSQL(classificacao.AsString()), ValorParaSQL(classificacao.AsString() + u'.'));
        else
            filtro += QString(" and %1 in (t_t.CONTACTBDEB, t_t.CONTACTBCRED)").arg(nClientDataSet["CONTACTB"].AsInteger());
        AbrirLink({"TnCtbDCLctoDaConta", false, {}, filtro, {}});
        // The list may have no form, and then there is no line of totals to fill.
        if (TnFormulario *lista = ExigirDM("TnCtbDCLctoDaConta").Form())
            lista->SetMensagemTotais(QString("Conta: %1 - %2%3   |   Período: %4 a %5")
                                         .arg(classificacao.AsString(), nClientDataSet["DESCRCONTA"].AsString(),
                                              estab.AsInteger() != 0 ? "   |   Filial: " + estab.AsString() : QString(),
                                              Param("pDataInicial").AsString(), Param("pDataFinal").AsString()));
    }
};

N_CLASSE(TnCtbDPBalancete);

}
