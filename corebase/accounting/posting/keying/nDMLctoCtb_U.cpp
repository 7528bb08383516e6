// The keying of entries: rows, checks, totals and the end of the form.
#include "nDMLctoCtb_U.h"
#include "nDialogos.h"
#include "nTransacao.h"
#include "nUtil.h"
#include <QScopeGuard>

using namespace nRegistrosLcto;

namespace nDMLctoCtb_U {

void TnDMLctoCtb::Iniciar()
{
    // CalcularTotais passes its values in the order of this list.
    IniciarDigitacao("lancamento.toml", "Contabilização - Lançamentos Contábeis",
                     {{"VALORLCTO", "Valor Contábil"},
                      {"VALORLCTODEB", "Total Débito"},
                      {"VALORLCTOCRED", "Total Crédito"},
                      {"DIFEDEBCRED", "Diferença"}});
    // The fields must exist before they are mapped, and LigarCampos reaches them through the map.
    Lcto.Mapear(nClientDataSet);
    LigarCampos();
    cdsContasDupla.FieldDefs = {{"CONTACTB", ftLargeint}};
    cdsContasDupla.nLogChanges = false;
    cdsContasDupla.CreateDataSet();
}

void TnDMLctoCtb::LimparChaveConfig()
{
    TnDMDigitacaoCtb::LimparChaveConfig();
    // This only makes PossuiSPED() ask again. The key stays, so an open transaction goes on.
    spedVencido = true;
    chaveConfigPlano = {};
}

void TnDMLctoCtb::Refresh()
{
    LimparChaveConfig();
    // Without a key the company and month count as new, and with a form open the transaction is
    // dropped.
    chaveConfigSPED.reset();
    ConfigureSPED();
}

// ---- new rows

void TnDMLctoCtb::Inserir(const TnRecLctoCtb &lancamento, bool gerenciais)
{
    // Lives to the end of the method, so the automatic splits below still count as part of the
    // import.
    const nDMDigitacaoCtb::TnImportando importando(*this);
    // Locks left by the row shown before would stop the values from being written.
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
        nClientDataSet.Fields(i).ReadOnly = false;
    // Set before the row is created, because nClientDataSetAfterInsert copies these five into it.
    CodigoEmpresa = lancamento.CodigoEmpresa;
    ChaveOrigem = lancamento.ChaveOrigem;
    CodigoEstab = lancamento.CodigoEstab;
    DataLctoCtb = lancamento.DataLctoCtb;
    CodigoOrigLctoCtb = lancamento.CodigoOrigLctoCtb;

    TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
    Lcto.Seq = lancamento.Seq;
    Lcto.ContaCtbDeb = OuNulo(lancamento.ContaCtbDeb);
    Lcto.ContaCtbDebFixo = lancamento.ContaCtbDebFixo;
    Lcto.ContaCtbCred = OuNulo(lancamento.ContaCtbCred);
    Lcto.ContaCtbCredFixo = lancamento.ContaCtbCredFixo;
    Lcto.CodigoHistCtb = lancamento.CodigoHistCtb;
    Lcto.CodigoHistCtbFixo = lancamento.CodigoHistCtbFixo;
    Lcto.ComplHist = lancamento.ComplHist;
    Lcto.ValorLctoCtb = lancamento.ValorLctoCtb;
    Lcto.ValorLctoCtbFixo = lancamento.ValorLctoCtbFixo;
    Lcto.OrigemDado = lancamento.OrigemDado;
    Lcto.Informar = lancamento.Informar;
    Lcto.NumeroDcto = lancamento.NumeroDcto;
    Lcto.CodigoEstabOri = OuNulo(lancamento.CodigoEstabOri);
    Lcto.CodigoTabelaCtb = OuNulo(lancamento.CodigoTabelaCtb);
    Lcto.SeqTabelaCtb = OuNulo(lancamento.SeqTabelaCtb);
    // With 0 the row keeps what nClientDataSetAfterInsert has put there.
    if (lancamento.TransCtb != 0)
        Lcto.TransCtb = lancamento.TransCtb;
    edicao.Post();
    // The row is posted by now, so MarcarInformar reaches it through the second cursor.
    if (gerenciais)
        InserirGerencialAuto();
}

// The opposite way of Inserir: the module takes over the context of the current row, and rows
// added later get it.
void TnDMLctoCtb::AssumirContexto()
{
    CodigoEmpresa = Lcto.CodigoEmpresa.AsInteger();
    ChaveOrigem = Lcto.ChaveOrigem.AsString();
    CodigoEstab = Lcto.CodigoEstab.AsInteger();
    DataLctoCtb = Lcto.DataLctoCtb.AsDateTime();
    CodigoOrigLctoCtb = Lcto.CodigoOrigLctoCtb.AsString();
}

void TnDMLctoCtb::CopiarDados(TnClientDataSet &dados)
{
    dadosUlt.clear();
    // Without a row to copy the list stays empty, and SetarDados then changes nothing. Values are
    // kept by position, so both datasets need the same order of fields.
    for (int i = 0; i < dados.FieldCount() && (dados.Editando() || !dados.IsEmpty()); ++i)
        dadosUlt.push_back(dados.Fields(i).AsVariant());
}

void TnDMLctoCtb::SetarDados(TnClientDataSet &dados)
{
    for (int i = 0; i < int(dadosUlt.size()); ++i)
        if (TField &campo = dados.Fields(i); !campo.Calculado && !campo.ReadOnly)
            campo = dadosUlt[size_t(i)];
}

int64_t TnDMLctoCtb::MaiorSeq() const
{
    // Starts from the last number used, not from 0. If row 3 of three is deleted,
    // nClientDataSetBeforeDelete has noted the 3 and the next row gets 4.
    int64_t maior = seqAnterior;
    nClientDataSet.EmTodas([&] { maior = std::max(maior, Lcto.Seq.AsInteger()); });
    return maior;
}

void TnDMLctoCtb::nClientDataSetAfterInsert()
{
    if (!Importacao()) { // a row from code brings all its values
        // The copy of the last row comes first. What follows replaces the parts that must not be
        // repeated: the accounts of a row for the difference, the number and the context.
        SetarDados(nClientDataSet);
        // The flag is used up here, so the next row is an ordinary one again.
        if (std::exchange(EhLctoDiferenca, false))
            PrepararLctoDiferenca();
        Lcto.Seq = seqAnterior = MaiorSeq() + 1; // with the number of another row it would get that one's splits
    }
    Lcto.CodigoEmpresa = CodigoEmpresa;
    Lcto.ChaveOrigem = ChaveOrigem;
    Lcto.CodigoEstab = CodigoEstab;
    Lcto.DataLctoCtb = DataLctoCtb;
    Lcto.CodigoOrigLctoCtb = CodigoOrigLctoCtb;
    Lcto.TransCtb = PossuiSPED() ? OuNulo(Aberta.TransacaoAtual) : Variant();
}

/// The side that has more is locked, and empty: the person keys the other one, with its value.
void TnDMLctoCtb::PrepararLctoDiferenca()
{
    // The new row gets MaiorSeq() + 1, so the first number given here is at least 3.
    if (seqAnterior == 0)
        seqAnterior = 2;
    for (const int lado : {ldDebito, ldCredito}) {
        Lcto.Conta(lado).Clear();
        // With debits of 600 and credits of 400 the difference is 200: the debit side gets 1 and
        // is locked, the credit side gets 0. This rests on the opposite signs of the two
        // constants.
        Lcto.ContaFixa(lado) = int(Diferenca() * lado > 0);
    }
    // Both were noted by UsaGerencial from the row before.
    Lcto.CodigoHistCtb = codigoHistorico;
    Lcto.CodigoHistCtbFixo = 1;
    Lcto.ComplHist = complHist;
    Lcto.ValorLctoCtb.Clear();
    // The value stays open, and nClientDataSetValorLctoCtbDefIntEnter can propose what is missing.
    Lcto.ValorLctoCtbFixo = 0;
}

// ---- posting a row

void TnDMLctoCtb::ValidarDado()
{
    // Ahead of the return below, since rows from code need a number too.
    if (PossuiSPED())
        NumerarTransacao();
    if (Importacao() || !(Interativo() || ForcarValidacaoConta))
        return;
    // The checks raise before anything is changed, so a refused row keeps its splits.
    ValidarLancamento();
    Lcto.OrigemDado = odDigitado;
    Lcto.Informar = ifNao;
    // Old splits go first: Ratear leaves a side alone that still has some.
    RetirarGerenciaisAntigos();
    InserirGerencialAuto();
    if (Interativo()) {
        ExibirGerencial();
        // The next new row starts with these values.
        CopiarDados(nClientDataSet);
    }
    // SeguirDigitacao compares this with the place of the cursor to learn whether the row is still
    // in view.
    validada = nClientDataSet.GetBookmark();
}

void TnDMLctoCtb::ValidarLancamento()
{
    const QString verifique = "\r\nVerifique as configurações da tabela contábil.";
    const TField &debito = Lcto.Conta(ldDebito), &credito = Lcto.Conta(ldCredito);
    if (Lcto.ValorLctoCtb.AsFloat() <= 0)
        throw EnField(Lcto.ValorLctoCtb.Field(), "O valor do lançamento contábil deve ser maior que zero." + verifique);
    // One empty account is allowed, which makes a row with a single side.
    if (debito.IsNull() && credito.IsNull())
        throw EnField(debito, "Conta para débito e crédito inválida." + verifique);
    // An empty account reads as 0 here, so a row with one side passes.
    if (debito.AsInteger() == credito.AsInteger())
        throw EnField(debito, "A conta para débito deve ser diferente da conta de crédito." + verifique);
    // An account that is not in the company's chart fails as well. One without a type counts as
    // type 2 and passes.
    for (const TField *conta : {&debito, &credito})
        if (!conta->IsNull()
            && !PegarTemRegistro("PLANOESPEC", "CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA and coalesce(TIPOCONTA, 2) <> 1",
                                 {Lcto.CodigoEmpresa.AsInteger(), conta->AsInteger()}))
            throw EnField(*conta,
                          QString("Conta contábil do %1 inválida!\n\rA conta contábil informada deve ser do tipo analítica!")
                              .arg(conta == &debito ? "débito" : "crédito"));
}

void TnDMLctoCtb::nClientDataSetAfterPost()
{
    if (Importacao() && PossuiSPED())
        AnotarTransacao();
    if (Interativo())
        SeguirDigitacao();
    else
        seqAnterior = Lcto.Seq.AsInteger();
}

void TnDMLctoCtb::SeguirDigitacao()
{
    // Also cancels any editing, so the decisions below rest on posted rows.
    CalcularTotais();
    if (Fechou()) {
        // A row that still awaits information keeps the form open although the totals are met.
        if (Lcto.Informar.AsInteger() != ifInformar)
            FecharSozinho();
    } else if (nClientDataSet.IsEmpty()) {
        EhLctoDiferenca = true;
        // If Append raises before the flag is used, it must not reach a later row.
        const auto fim = qScopeGuard([this] { EhLctoDiferenca = false; });
        nClientDataSet.Append();
    } else if (nClientDataSet.GetBookmark() == validada) { // a row that left the filter has made way for the next one
        nClientDataSet.Next();
    }
    ConfigurarCampo(nullptr);
}

void TnDMLctoCtb::nClientDataSetBeforeDelete()
{
    TnDMDigitacaoCtb::nClientDataSetBeforeDelete();
    seqAnterior = std::max(seqAnterior, Lcto.Seq.AsInteger()); // its splits stay behind
}

void TnDMLctoCtb::nClientDataSetAfterDelete()
{
    // Deletions made by code ask the person nothing.
    if (!Interativo())
        return;
    CalcularTotais();
    if (PossuiSPED())
        CloseTransacao(true);
}

void TnDMLctoCtb::nClientDataSetAfterCancel()
{
    if (Interativo() && PossuiSPED())
        CloseTransacao(true);
}

// ---- totals

std::pair<double, double> TnDMLctoCtb::GetValorLctoDebCred() const
{
    int64_t debito = 0, credito = 0;
    nClientDataSet.EmTodas([&] {
        // Summed in whole cents, so that many small values do not drift. A row with both accounts
        // counts on both sides.
        const int64_t centavos = Round(Lcto.ValorLctoCtb.AsFloat() * 100);
        debito += Lcto.ContaCtbDeb.AsInteger() != 0 ? centavos : 0;
        credito += Lcto.ContaCtbCred.AsInteger() != 0 ? centavos : 0;
    });
    return {double(debito) / 100, double(credito) / 100};
}

void TnDMLctoCtb::CalcularTotais()
{
    // A row still in editing would otherwise enter the sums with values that may never be posted.
    nClientDataSet.Cancel();
    const auto [debito, credito] = GetValorLctoDebCred();
    // The difference is positive when the debits are greater.
    GravarTotais({RoundValor(ValorLcto), debito, credito, RoundValor(debito - credito)});
}

// The weaker side decides: with a value of 1000, debits of 1000 and credits of 900 it is not
// covered.
bool TnDMLctoCtb::CobreValor() const { return std::min(Total("VALORLCTODEB"), Total("VALORLCTOCRED")) >= Total("VALORLCTO"); }

// ---- the form

bool TnDMLctoCtb::Completar()
{
    // The form is destroyed also when an exception ends the keying.
    const auto fim = qScopeGuard([this] { DestruirForm(); });
    CriarForm();
    // The close query sets `confirmado` once all its questions are settled, and that counts even
    // when ShowModal returns false.
    return ShowModal(*this) || confirmado;
}

bool TnDMLctoCtb::Fixo(const TField &campo) const
{
    // A field without a companion named "...Fixo" is never locked, nor is one whose companion is
    // empty.
    const TField *fixo = nClientDataSet.FindField(campo.FieldName + "Fixo");
    return fixo && fixo->AsInteger() == 1;
}

void TnDMLctoCtb::ConfigurarCampo(TField *campo)
{
    TnDMDigitacaoCtb::ConfigurarCampo(campo);
    // Locks differ from row to row. A field is touched only when its state really changes.
    for (const char *nome : {"ContaCtbDeb", "ContaCtbCred", "CodigoHistCtb", "ValorLctoCtb"})
        if (const TField &travavel = Campo(nome); travavel.Definicao.ReadOnly != Fixo(travavel))
            EdReadOnlyField(nome, Fixo(travavel));
    if (Trata(campo, "ChaveOrigem"))
        ConfigurarFormOrigem();
}

void TnDMLctoCtb::DepoisConfigurar(TnFormulario &form)
{
    TnDMDigitacaoCtb::DepoisConfigurar(form);
    form.Tamanho = {1200, 440};
    form.OnCloseQuery = [this] { ValidaDadosOnCloseQuery(); };
    form.DesenharCelula = [this](const TField &coluna, TnEstiloCelula &estilo) {
        constexpr int Cinza = 0x707070, CinzaClaro = 0xE4E4E4, Vermelho = 255;
        // A column that describes another field turns grey together with that field.
        if (Fixo(coluna.Descreve ? *coluna.Descreve : coluna))
            estilo = {.Texto = Cinza, .Fundo = CinzaClaro};
        else if (&coluna == &Lcto.TransCtb.Field())
            estilo = {.Texto = Vermelho, .Negrito = true};
    };
    CriarBotoes(form);
    // A `confirmado` left over from the last form would make Completar report success.
    closeFormAuto = confirmado = false;
    ConfigureSPED();
}

void TnDMLctoCtb::DoFormDestroy()
{
    TnDMDigitacaoCtb::DoFormDestroy();
    dadosUlt.clear(); // the next origin has nothing to do with this one
    historicos.clear();
}

/// In the current row.
bool TnDMLctoCtb::FaltaCampo()
{
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i) {
        const TField &campo = nClientDataSet.Fields(i), *fixo = nClientDataSet.FindField(campo.FieldName + "Fixo");
        // Only fields that have a lock can be missing, and a locked, hidden or filled one is not.
        if (fixo && campo.Visible && fixo->AsInteger() == 0 && campo.IsNull() && ValidarField(campo.FieldName))
            return true;
    }
    return false;
}

bool TnDMLctoCtb::TemIncompleto()
{
    bool falta = false;
    // Ends at the first incomplete row.
    for (int linha = 0; linha < nClientDataSet.RecordCount() && !falta; ++linha)
        nClientDataSet.NaPosicao(linha, [&] { falta = FaltaCampo(); });
    return falta;
}

void TnDMLctoCtb::ValidaDadosOnCloseQuery()
{
    if (nClientDataSet.Editando())
        throw Exception("É necessário gravar ou cancelar o registro antes de sair.");
    // Whoever refuses to close an unbalanced transaction stays in the form.
    if (PossuiSPED() && !CloseTransacao(true))
        Abort();
    // Not asked when the form closes by itself. Whoever agrees to ignore incomplete rows is not
    // asked about the value as well.
    if (nClientDataSet.Filtered() && !closeFormAuto && TemIncompleto()) {
        if (!Confirma("Existem lançamentos incompletos ou a informar conforme tabela contábil. Deseja ignorá-los?"))
            Abort();
    } else if (!CobreValor()
               && !Confirma("Os valores contábeis lançados são inferiores ao valor total do lançamento. Confirma esses valores?")) {
        // All rows are shown again so that the person can find what is missing, and the button's
        // caption has to follow.
        nClientDataSet.SetFiltered(false);
        actLiberarFiltroUpdate();
        Abort();
    }
    confirmado = true;
}

void TnDMLctoCtb::FecharSozinho()
{
    // Set first, because the close query runs inside FecharForm and reads it.
    closeFormAuto = true;
    FecharForm();
}

}
