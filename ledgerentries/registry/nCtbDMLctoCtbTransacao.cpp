// The entry registry: transactions.
#include "nCtbDMLctoCtb_U.h"
#include "nConfirma.h"
#include "nCtbRotinas.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nUtil.h"
#include "nUtilSPEDContabil_U.h"

using namespace nCtbDMRateio_U;
using namespace nCtbRotinas;

namespace nCtbDMLctoCtb_U {

namespace {

const QString AvisoDiferenca = "Atenção, está transação possui diferença entre os lançamentos de Débito/Crédito!\r\n"
                               "Para completá-la depois, vá a um lançamento dela e escolha \"Continuar Transação\" (Ctrl+F10).";

}

// Answers from a cache kept per company and date, so the SPED control is asked once for each pair.
bool TnCtbDMLctoCtb::PossuiSPED()
{
    TnConfigEmpresa &empresa = Config();
    // The first date that is set wins: start of the selection, then the option date, then the end
    // of the entry's month. An entry of the 10th of a 31-day month asks for the 31st. With none of
    // them the answer is false, and nothing is cached.
    const TDateTime data = DataInicialSelecao() ? DataInicialSelecao()
        : DataOpcaoSPED                         ? DataOpcaoSPED
        : Data()                                ? EndOfTheMonth(Data()).Data()
                                                : TDateTime();
    if (empresa.Empresa == 0 || !data)
        return false;
    if (!empresa.SPED.contains(data)) {
        auto &sped = nUtilSPEDContabil_U::ControleSPEDContabil();
        // The control is a shared object, so company and date are set before it is asked.
        sped.CodigoEmpresa = empresa.Empresa;
        sped.DataFinal = data;
        empresa.SPED.emplace(data, sped.GetEhOpSPEDCtb());
    }
    return empresa.SPED[data];
}

// ---- numbers

TnControleTransacao &TnCtbDMLctoCtb::ControleTransacao()
{
    // exchange stores the current company and gives back the previous one. When they differ the
    // cache is dropped, so numbers held for one company don't reach another.
    if (const int empresa = PegarCodigoEmpresa(); std::exchange(controleTransacao.CodigoEmpresa, empresa) != empresa)
        controleTransacao.ZerarCache();
    return controleTransacao;
}

int64_t TnCtbDMLctoCtb::GetNextTransacao()
{
    // Replaces the whole open transaction: date and kind become empty, and the first stored entry
    // supplies them through AcompanharTransacao.
    transacao = {Importacao() ? ControleTransacao().PegarProximo() : PegarProximaTransacao(PegarCodigoEmpresa())};
    return transacao.Numero;
}

void TnCtbDMLctoCtb::AssumirTransacao(int64_t numero)
{
    // An earlier entry may be corrected in between: the open transaction stays open.
    if (numero == transacao.Numero || (!Inserindo() && transacao.Numero != 0))
        return;
    // An edit with nothing open takes just the number, without date or kind. A new entry with
    // number 0 leaves no transaction open.
    transacao = {numero};
    if (!Inserindo() || numero == 0)
        return;
    // A new entry that joins others takes their date and kind, and its number is never given out again.
    const Variant primeiro = PegarValorCampo("LCTOCTB", "DATALCTOCTB, TIPOLANCAMENTO", "CODIGOEMPRESA = :EMPRESA and TRANSCTB = :TRANSACAO",
                                             {PegarCodigoEmpresa(), numero});
    transacao = {PegarProximaTransacao(PegarCodigoEmpresa(), numero), primeiro[0].AsDateTime(), primeiro[1].AsString()};
}

void TnCtbDMLctoCtb::NumerarTransacao()
{
    if (!UsaTransacao())
        return;
    if (Importacao())
        return NumerarTransacaoImportada();
    // A number already in the field is adopted. An empty field joins the open transaction: with 57
    // open the entry gets 57, with none open the next free number.
    if (const int64_t numero = Lcto.TRANSCTB.AsInteger())
        AssumirTransacao(numero);
    else
        Lcto.TRANSCTB = transacao.Numero != 0 ? transacao.Numero : GetNextTransacao();
}

void TnCtbDMLctoCtb::NumerarTransacaoImportada()
{
    const int64_t numero = Lcto.TRANSCTB.AsInteger();
    if (numero != 0) {
        // Validation may run twice on one entry. The second time the field already holds the
        // number given here, equal to transacaoDoArquivo, and must not go through Pegar again.
        if (Inserindo() && numero != transacaoDoArquivo)
            Lcto.TRANSCTB = transacaoDoArquivo = ControleTransacao().Pegar(numero);
    } else if (PartidaDobrada()) { // it balances by itself, and leaves an open transaction as it is
        // Takes the number directly, since GetNextTransacao would overwrite the open transaction.
        Lcto.TRANSCTB = transacaoDoArquivo = ControleTransacao().PegarProximo();
    } else {
        // An open transaction goes on while it has no date or has the entry's date. With 40 open
        // for day 5, another entry of day 5 gets 40, while one of day 6 gets a new number, which
        // becomes the open one.
        const bool continua = transacao.Numero != 0 && (!transacao.Data || transacao.Data == Data());
        Lcto.TRANSCTB = transacaoDoArquivo = continua ? transacao.Numero : GetNextTransacao();
    }
}

void TnCtbDMLctoCtb::ConferirDataDaTransacao()
{
    // Without a date there is nothing to compare, so the entry simply joins the open number, if
    // there is one.
    if (!transacao.Data) {
        if (transacao.Numero != 0)
            Lcto.TRANSCTB = transacaoDoArquivo = transacao.Numero;
        return;
    }
    if (transacao.Data == Data())
        return;
    // The answer is the index of the button, so 1 is "Criar Nova". Any other result counts as
    // cancelling and takes the person back to the date.
    if (nMessageDlg("Atenção, a data informada é diferente da data inicial da transação!\r\nDeseja cancelar ou criar uma nova transação?",
                    mtConfirmation, {"Cancelar", "Criar Nova"})
        != 1) {
        EdFocusedField("DATALCTOCTB");
        Abort();
    }
    Lcto.TRANSCTB = transacaoDoArquivo = GetNextTransacao();
    // Must follow GetNextTransacao, which empties the date.
    transacao.Data = Data();
}

// ---- closing

bool TnCtbDMLctoCtb::TemDiferenca(int64_t numero)
{
    if (numero == 0)
        return false;
    // An entry with both accounts counts in both sums and so balances itself. A debit of 100 with
    // credits of 60 and 40 gives 0; with only the 60 stored, 40 is left.
    const Variant somas = PegarValorCampo("LCTOCTB",
                                          "sum(case when CONTACTBDEB is null then 0 else VALORLCTOCTB end), "
                                          "sum(case when CONTACTBCRED is null then 0 else VALORLCTOCTB end), min(DATALCTOCTB)",
                                          "CODIGOEMPRESA = :EMPRESA and TRANSCTB = :TRANSACAO", {PegarCodigoEmpresa(), numero});
    // The list of differences is brought up to date even when the transaction balances, so a
    // settled one doesn't stay in it.
    if (ControlarDiferenca) {
        Diferencas.AtualizarTransacao(numero, somas[2].AsDateTime(), somas[0].AsFloat(), somas[1].AsFloat());
        MostrarDiferenca();
    }
    // Rounded first, so that tiny remainders of floating-point sums don't count as a difference.
    return RoundValor(somas[0].AsFloat() - somas[1].AsFloat()) != 0;
}

// Forgets the open transaction; stored entries aren't touched. If the person declines, it stays
// open, so callers must look at transacao.Numero afterwards.
void TnCtbDMLctoCtb::CloseTransacao(bool verificar, bool perguntar)
{
    if (verificar && TemDiferenca(transacao.Numero != 0 ? transacao.Numero : Lcto.TRANSCTB.AsInteger())) {
        if (!perguntar)
            nShowMessage(AvisoDiferenca);
        else if (!Confirma(AvisoDiferenca + "\r\nTem certeza que deseja encerra-la?"))
            return;
    }
    transacao = {};
}

void TnCtbDMLctoCtb::CanCloseTransacao(bool inserindo)
{
    // True also when nothing is open, so editing such an entry still has its own transaction
    // checked.
    const bool daAberta = transacao.Numero == 0 || transacao.Numero == Lcto.TRANSCTB.AsInteger();
    if (Importacao()) {
        // An import asks nothing: the open transaction closes silently once it balances and
        // otherwise waits for the next entries.
        if (transacao.Numero == Lcto.TRANSCTB.AsInteger() && !PossuiDifTransacao())
            CloseTransacao(false, false);
    } else if (Individual() || !daAberta) {
        if (PossuiDifTransacao())
            nShowMessage(AvisoDiferenca);
    } else if (!inserindo || PartidaDobrada() || !PossuiDifTransacao()) {
        // A new one-sided entry that leaves a difference keeps the transaction open: after a debit
        // of 100 it waits, and the credit of 100 closes it. An edit warns of a difference and
        // closes, while an inclusion asks first.
        CloseTransacao(true, inserindo);
    }
}

void TnCtbDMLctoCtb::AcompanharTransacao()
{
    if (!UsaTransacao())
        return;
    CanCloseTransacao(mudanca.Operacao == mudanca.Inclusao);
    // If the transaction is still open, the entry just stored sets the date and kind that
    // ValidarTransacao demands of the next ones.
    if (transacao.Numero == mudanca.Transacao)
        transacao = {transacao.Numero, mudanca.Novo.Data, mudanca.Novo.TipoLancamento};
}

void TnCtbDMLctoCtb::RefreshDifTransacao()
{
    if (ControlarDiferenca && UsaTransacao())
        Diferencas.AbrirDiferencaTransacao();
    else
        Diferencas.Transacoes.EmptyDataSet();
}

// ---- what the person does

void TnCtbDMLctoCtb::actCriarTransacao()
{
    // Kept aside and put back after Cancel, so that cancelling the current entry can't lose the
    // open transaction.
    const TnTransacaoAberta aberta = transacao;
    nClientDataSet.Cancel();
    if ((transacao = aberta).Numero != 0)
        CloseTransacao(true, true);
    // A number other than 0 means the person declined to close. The new entry then goes on in the
    // old transaction.
    if (transacao.Numero == 0)
        GetNextTransacao();
    nClientDataSet.Append();
    if (Janela.Continuar)
        Janela.Continuar();
}

void TnCtbDMLctoCtb::actContinuarTransacao()
{
    // Drops unsaved changes first, so number, date and kind below come from the stored entry. They
    // are read before Append, which moves to an empty record.
    nClientDataSet.Cancel();
    transacao = {};
    if (Lcto.TRANSCTB.AsInteger() != 0)
        transacao = {Lcto.TRANSCTB.AsInteger(), Data(), Lcto.TIPOLANCAMENTO.AsString()};
    nClientDataSet.Append();
    if (transacao.Data) // no other is taken
        Lcto.DATALCTOCTB = transacao.Data;
    if (Janela.Continuar)
        Janela.Continuar();
}

void TnCtbDMLctoCtb::DigitarTransacao(const QString &texto)
{
    const int64_t numero = VarToIntDef(Trim(texto)), empresa = PegarCodigoEmpresa();
    // The same text has two uses. Without a window, or normally while inserting, it is the value
    // of the field; otherwise it is a number to search for.
    if (!Form() || (Inserindo() && !ChecarPerfCadNaoTrazNada())) {
        // Blank or "Nova..." empties the field, and NumerarTransacao then fills it when the entry
        // is validated.
        Lcto.TRANSCTB = Trim(texto).isEmpty() || texto == "Nova..." ? Variant() : Variant(texto);
        return;
    }
    // The search leaves the current entry, so pending changes are settled before Cancel drops
    // them.
    if (numero == 0 || !PodeDeixarAlteracao())
        return;
    nClientDataSet.Cancel();
    if (!LocalizarTransacaoDM(nClientDataSet, empresa, numero, FiltroTransacao(empresa, numero, DataInicialSelecao(), DataFinalSelecao())))
        nShowMessage(LancamentoNaoEncontrado);
}

// Looks for entries of the same transaction other than this one. The text in condicao must start
// with " and ", and its values follow the three fixed ones in the order of their parameters.
bool TnCtbDMLctoCtb::TemOutrosNaTransacao(const QString &condicao, const VariantList &valores) const
{
    VariantList todos{Lcto.CODIGOEMPRESA.AsVariant(), Lcto.TRANSCTB.AsVariant(), Lcto.CHAVELCTOCTB.AsVariant()};
    todos.insert(todos.end(), valores.begin(), valores.end());
    return PegarTemRegistro("LCTOCTB", "CODIGOEMPRESA = :EMPRESA and TRANSCTB = :TRANSACAO and CHAVELCTOCTB <> :CHAVE" + condicao, todos);
}

// Where nobody can answer, only the entry itself is meant.

bool TnCtbDMLctoCtb::VerificaAtualizarDatasTransacao()
{
    // The question comes last in the chain: it is asked only when the person has the right and
    // other entries exist.
    return PodeConfigurarVisual() && !ModoAnalitico && UsaTransacao() && TemDireito("DireitoControleDataLctosTransacao")
        && TemOutrosNaTransacao() && Confirma("Deseja atualizar a data de todos os lançamentos vinculados a esta transação?");
}

bool TnCtbDMLctoCtb::VerificaDeltarLancamentosTransacao()
{
    return PodeConfigurarVisual() && !ModoAnalitico && UsaTransacao() && TemDireito("DireitoControlaExclusaoLctosTransacao")
        && TemOutrosNaTransacao() && ConfirmaSemVolta("Deseja excluir todos os lançamentos vinculados a esta transação?");
}

}
