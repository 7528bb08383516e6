// The keying of entries: the transactions of companies that keep digital books.
#include "nDMLctoCtb_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nUtilSPEDContabil_U.h"

namespace nDMLctoCtb_U {

bool TnDMLctoCtb::PossuiSPED()
{
    // The answer holds for one company and one month: 5 and 20 March share it, 1 April asks again.
    const bool outra = chaveConfigSPED != TnChaveSPED{CodigoEmpresa, StartOfTheMonth(DataLctoCtb)};
    // Without a form a new month alone does not end the open transaction, only a new company does.
    if (outra && (Form() || (chaveConfigSPED && chaveConfigSPED->first != CodigoEmpresa))) // each company has its own numbers
        Aberta = {};
    // The exchange stands first so that the flag is cleared even when the key has changed too.
    if (std::exchange(spedVencido, false) || outra) {
        auto &opcao = nUtilSPEDContabil_U::ControleSPEDContabil();
        opcao.CodigoEmpresa = CodigoEmpresa;
        opcao.DataFinal = DataLctoCtb;
        SetPossuiSPED(opcao.GetEhOpSPEDCtb());
    }
    return possuiSPED;
}

void TnDMLctoCtb::SetPossuiSPED(bool sim)
{
    possuiSPED = sim;
    chaveConfigSPED = {CodigoEmpresa, StartOfTheMonth(DataLctoCtb)};
    MostrarTransacao();
}

void TnDMLctoCtb::MostrarTransacao()
{
    EdVisibleField("TransCtb", possuiSPED);
    EdRequiredField("TransCtb", possuiSPED);
}

void TnDMLctoCtb::ConfigureSPED()
{
    if (!Form())
        return;
    PossuiSPED();
    // PossuiSPED() sets up the field only when it asks anew. A new form needs it also when the
    // answer was known.
    MostrarTransacao();
}

void TnDMLctoCtb::GetNextTransacao()
{
    // Numbers kept for the former company must not be given to this one.
    if (ControleTransacao && std::exchange(ControleTransacao->CodigoEmpresa, int(CodigoEmpresa)) != CodigoEmpresa)
        ControleTransacao->ZerarCache();
    Aberta.TransacaoAtual = ControleTransacao ? ControleTransacao->PegarProximo() : PegarProximaTransacao(int(CodigoEmpresa));
    // Noted so that AnotarTransacao does not ask for this number a second time.
    reservada = {CodigoEmpresa, Aberta.TransacaoAtual};
}

bool TnDMLctoCtb::CloseTransacao(bool checarDiferenca)
{
    if (checarDiferenca && Diferenca() != 0
        && !Confirma(
            "Atenção, está transação possui diferença entre os lançamentos de Débito/Crédito!\r\nTem certeza que deseja encerra-la?"))
        return false;
    Aberta = {};
    return true;
}

/// Before a row is posted.
void TnDMLctoCtb::NumerarTransacao()
{
    const TDateTime data = Lcto.DataLctoCtb.AsDateTime();
    // An unset date or origin means that no row has come before, which is no change.
    const bool outra = (Aberta.OldTransDate && Aberta.OldTransDate != data)
        || (!Aberta.OldChaveOrigem.isEmpty() && Aberta.OldChaveOrigem != Lcto.ChaveOrigem.AsString());
    // For rows from code a change of date or origin outranks the number that the row brings.
    // Otherwise the row's own number wins, then the open one, and only without either is a new one
    // fetched.
    if (Importacao() && !CtrlTransacaoManual && outra)
        GetNextTransacao();
    else if (Lcto.TransCtb.AsInteger() != 0)
        Aberta.TransacaoAtual = Lcto.TransCtb.AsInteger();
    else if (Aberta.TransacaoAtual == 0)
        GetNextTransacao();
    Lcto.TransCtb = Aberta.TransacaoAtual;
    Aberta.OldTransDate = data; // now, since a filter may take the row away as it is posted
}

/// After a row from code was posted.
void TnDMLctoCtb::AnotarTransacao()
{
    // A row with both accounts balances by itself. One with a single side leaves the transaction
    // open for its counterpart.
    if (!Lcto.ContaCtbDeb.IsNull() && !Lcto.ContaCtbCred.IsNull())
        CloseTransacao(false);
    else
        Aberta.OldChaveOrigem = Lcto.ChaveOrigem.AsString();
    // A number that came with the row is passed on once, however many rows in succession share it.
    const std::pair usada{CodigoEmpresa, Lcto.TransCtb.AsInteger()};
    if (!CtrlTransacaoManual && !ControleTransacao && usada.second != 0 && std::exchange(reservada, usada) != usada)
        PegarProximaTransacao(int(CodigoEmpresa), usada.second);
}

void TnDMLctoCtb::nClientDataSetDataLctoCtbDefIntExit()
{
    if (!nClientDataSet.Editando() || !PossuiSPED())
        return;
    const TDateTime data = Lcto.DataLctoCtb.AsDateTime();
    // No row has set a date yet, so there is nothing to compare with.
    if (!Aberta.OldTransDate) {
        if (Aberta.TransacaoAtual != 0)
            Lcto.TransCtb = Aberta.TransacaoAtual;
    } else if (data && data != Aberta.OldTransDate
               && nMessageDlg("Atenção, a data informada é diferente da data inicial da transação!\r\n"
                              "Deseja continuar ou criar uma nova transação?",
                              mtConfirmation, {"Continuar", "Criar Nova"})
                   == 1) {
        GetNextTransacao();
        Lcto.TransCtb = Aberta.TransacaoAtual;
        // The new date becomes the one to compare with, or the same question would come again.
        Aberta.OldTransDate = data;
    }
}

}
