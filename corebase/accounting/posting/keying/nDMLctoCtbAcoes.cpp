// The keying of entries: its buttons, and what happens in its fields.
#include "nContasPessoa.h"
#include "nControleContaCtb_U.h"
#include "nCtbRotinas.h"
#include "nCtbSConsts.h"
#include "nDMLctoCtb_U.h"
#include "nDialogos.h"
#include "nFisSfuncoesChaves_U.h"
#include "nMontarHist.h"
#include "nUtil.h"
#include "nSQLTexto.h"
#include <QGuiApplication>
#include <QScopeGuard>

using namespace nRegistrosLcto;

namespace nDMLctoCtb_U {
namespace {

/// The code of the person who was registered; 0 when nobody was.
int64_t CadastrarPessoa()
{
    const auto cadastro = ExigirDMNovo<TnDMClientDataSet>("TnZovDMPessoa");
    cadastro->PerfCadNaoTrazNadaManual = nmfDemanda;
    cadastro->nClientDataSetOpen();
    TnClientDataSet &pessoas = cadastro->nClientDataSet;
    // Counted before Append: a person who cancels leaves the count as it was, and the result is 0.
    const int antes = pessoas.RecordCount();
    TnFormulario &form = cadastro->CriarForm();
    form.Modal = form.FormInsercao = form.FecharAfterPost = true;
    pessoas.Append();
    ShowModal(*cadastro);
    return pessoas.RecordCount() > antes ? pessoas["CodigoPessoa"].AsInteger() : 0;
}

/// Looks for the text in the chart's descriptions; false when no account has it.
bool PesquisarConta(TField &campo, const QString &texto)
{
    nControleContaCtb_U::TnControleContaCtb controle;
    controle.SetContaCtb(campo);
    // The search writes its find into the field, so the field is emptied first and an empty one
    // afterwards means that nothing was found. The guard then puts the old account back, also when
    // an exception leaves the method.
    const Variant antes = campo.AsVariant();
    const auto voltar = qScopeGuard([&] {
        if (campo.IsNull())
            campo = antes;
    });
    campo.Clear();
    try {
        // A database failure goes on to the caller. Other exceptions count as "no such account",
        // and DigitarConta turns them into its own message.
        controle.ProcurarConta(texto);
    } catch (const EDatabaseError &) {
        throw;
    } catch (const Exception &) {
        return false;
    }
    // This stands outside the try, so the Abort is not taken for a failed search.
    if (campo.IsNull()) // the person chose none of them
        Abort();
    return true;
}

}

// ---- buttons

void TnDMLctoCtb::CriarBotoes(TnFormulario &form)
{
    // Nome gets the prefix "act" below: "LiberarFiltro" becomes "actLiberarFiltro", the name by
    // which actLiberarFiltroUpdate finds its button.
    constexpr struct {
        const char *Nome, *Caption, *Hint, *Tecla;
        void (TnDMLctoCtb::*Acao)();
    } botoes[] = {
        {"LiberarFiltro", "Ver todos", "Liberar os lançamentos filtrados", "Ctrl+F", &TnDMLctoCtb::actLiberarFiltroExecute},
        {"LiberarDigitacao", "Desbloquear", "Desbloquear os campos fixados", "F6", &TnDMLctoCtb::actLiberarDigitacaoExecute},
        {"GerDeb", "Ger. débito", "Lançamentos gerenciais a débito", "Ctrl+F7", &TnDMLctoCtb::actLctoGerDebExecute},
        {"GerCred", "Ger. crédito", "Lançamentos gerenciais a crédito", "Ctrl+F8", &TnDMLctoCtb::actLctoGerCredExecute},
        {"GerPessoa", "Pessoa", "Cadastro de pessoas", "Ctrl+F9", &TnDMLctoCtb::actCadastrarPessoa},
    };
    for (const auto &botao : botoes)
        form.CriarToolButton(botao.Caption, botao.Hint, botao.Tecla, std::bind(botao.Acao, this)).Name = QString("act") + botao.Nome;
    // Only now does the button exist whose caption depends on the filter.
    actLiberarFiltroUpdate();
}

void TnDMLctoCtb::actLiberarFiltroExecute()
{
    nClientDataSet.SetFiltered(!nClientDataSet.Filtered());
    actLiberarFiltroUpdate();
    // Another row may be current after the switch, and the locks belong to the row.
    ConfigurarCampo(nullptr);
}

void TnDMLctoCtb::actLiberarFiltroUpdate()
{
    // The caption tells what the next click does, not what is shown now. Without a form there is
    // nothing to update.
    if (TnAcaoForm *botao = Form() ? Form()->FindAction("actLiberarFiltro") : nullptr)
        botao->SetCaption(nClientDataSet.Filtered() ? "Ver todos" : "Ver a informar");
}

void TnDMLctoCtb::actLiberarDigitacaoExecute()
{
    nClientDataSet.Edit();
    // With 0 in these fields Fixo() no longer holds, and ConfigurarCampo below makes the four
    // fields writable again. The row stays in editing.
    for (TnCampoMapa *fixo : {&Lcto.ContaCtbDebFixo, &Lcto.ContaCtbCredFixo, &Lcto.CodigoHistCtbFixo, &Lcto.ValorLctoCtbFixo})
        *fixo = 0;
    ConfigurarCampo(nullptr);
    if (nDMConexao.Interativo)
        nMessageDlg("Os campos bloqueados já estão definidos na tabela contábil. É necessário observar as várias sequências antes de "
                    "alterar este lançamento, pois os lançamentos devem ser de partida simples.",
                    mtWarning);
}

/// The account that the row awaits: that of this side unless only the other one is free. None when both are locked.
TField *TnDMLctoCtb::LadoAberto(int preferido) const
{
    // The minus sign works because the constants of the two sides are each other's negative.
    TField *const contas[] = {&Lcto.Conta(preferido), &Lcto.Conta(-preferido)};
    const auto livre = [this](const TField *conta) { return !conta->ReadOnly && !Fixo(*conta); };
    // An empty free account goes before a filled one: with the debit filled and the credit empty,
    // both free, the credit is returned even when the debit is preferred.
    for (TField *conta : contas)
        if (livre(conta) && conta->IsNull())
            return conta;
    // No free account is empty here, so the caller gets a filled one, the preferred side first,
    // and will overwrite it.
    const auto achada = std::ranges::find_if(contas, livre);
    return achada == std::end(contas) ? nullptr : *achada;
}

void TnDMLctoCtb::actCadastrarPessoa()
{
    const int64_t pessoa = CadastrarPessoa();
    if (pessoa == 0)
        return;
    nClientDataSet.Edit();
    // The letter of the origin decides the side: A, C and E stand for a supplier, B and F for a
    // customer. For other origins the person stays registered, but no account is filled in.
    const QString origem = nFisSfuncoes_U::TnFisFuncoes::PegarOrigemLctoFis(ChaveOrigem);
    const bool fornecedor = InStrArray(origem, {"A", "C", "E"});
    if (!fornecedor && !InStrArray(origem, {"B", "F"}))
        return;
    auto &contas = nDMDigitacaoCtb::ExigirModulo<IContasPessoa>("TnFisDMControlePessoa");
    const int64_t conta = (contas.*(fornecedor ? &IContasPessoa::ContaFor : &IContasPessoa::ContaCli))(CodigoEmpresa, CodigoEstab, pessoa);
    (contas.*(fornecedor ? &IContasPessoa::ChecarContaFor : &IContasPessoa::ChecarContaCli))(CodigoEmpresa, pessoa, conta);
    // A supplier's account goes to the debit side first, a customer's to the credit side. When
    // both are locked the row keeps its accounts.
    if (TField *campo = LadoAberto(fornecedor ? ldDebito : ldCredito)) {
        *campo = conta;
        EdFocusedField(campo->FieldName);
        SelecionarConteudo(campo->FieldName);
    }
}

// ---- fields

void TnDMLctoCtb::LigarCampos()
{
    Lcto.ContaCtbDeb->OnSetText = [this](TField &, const QString &texto) { nClientDataSetContaCtbDebSetText(texto); };
    Lcto.ContaCtbCred->OnSetText = [this](TField &, const QString &texto) { nClientDataSetContaCtbCredSetText(texto); };
    Lcto.DataLctoCtb->Definicao.OnExit = [this](TField &) { nClientDataSetDataLctoCtbDefIntExit(); };
    Lcto.ValorLctoCtb->Definicao.OnEnter = [this](TField &) { nClientDataSetValorLctoCtbDefIntEnter(); };
    Lcto.ValorLctoCtb->Definicao.OnExit = [this](TField &) { nClientDataSetValorLctoCtbDefIntExit(); };
    // The grid shows the whole history; the person types only its complement.
    Lcto.ComplHist->OnGetText = [this](TField &campo, QString &texto, bool mostrar) {
        QString historico;
        if (mostrar)
            DoGetHistorico(historico);
        // Without a history code, or when the text is wanted for editing, `historico` is empty and
        // the bare complement is given.
        texto = historico.isEmpty() ? campo.AsString() : MontarHist(historico, campo.AsString());
    };
}

/// A number, a CPF or CNPJ, a nickname, or else a part of the account's description.
void TnDMLctoCtb::DigitarConta(TField &campo, const QString &digitado)
{
    const QString texto = Trim(digitado);
    if (nCtbRotinas::VerificarContaCtbInscrFederal(campo, texto, PegarCodigoEmpresa().AsInteger()))
        return;
    // The order of these tests counts. Empty text passes as the number 0 and never reaches the
    // searches, and a nickname made of digits alone would be read as an account number.
    if (int64_t numero = 0; texto.isEmpty() || TryStrToInt(texto, numero))
        campo = OuNulo(numero);
    else if (const QString conta = ProcurarApelido(texto); !conta.isEmpty())
        campo = conta;
    else if (!PesquisarConta(campo, texto))
        throw EnField(campo, nCtbSConsts::nCtbSApelidoInexistente);
}

void TnDMLctoCtb::nClientDataSetValorLctoCtbDefIntEnter()
{
    // The two IsNull() are equal when both accounts are filled or both are empty. A value is
    // proposed only for a row with exactly one side, and never over a value already there.
    if (!nClientDataSet.Editando() || Lcto.ValorLctoCtb.AsFloat() != 0 || Lcto.ContaCtbDeb.IsNull() == Lcto.ContaCtbCred.IsNull())
        return;
    // An empty credit makes this a debit row, so the debits are what is compared. With a value of
    // 1000 and debits of 600 it proposes 400; once the side covers the value it proposes nothing.
    const double falta = RoundValor(Total("VALORLCTO") - Total(Lcto.ContaCtbCred.IsNull() ? "VALORLCTODEB" : "VALORLCTOCRED"));
    if (falta > 0) {
        Lcto.ValorLctoCtb = falta;
        SelecionarConteudo("ValorLctoCtb");
    }
}

void TnDMLctoCtb::nClientDataSetValorLctoCtbDefIntExit()
{
    // Going back with Shift+Tab or clicking elsewhere must not open the windows for the splits.
    const bool adiante = !(QGuiApplication::keyboardModifiers() & Qt::ShiftModifier) && !(QGuiApplication::mouseButtons() & Qt::LeftButton);
    // A row still in editing is left alone here, since ValidarDado shows its splits when it is
    // posted.
    if (adiante && Interativo() && !confirmado && !nClientDataSet.Editando())
        ExibirGerencial();
}

QString TnDMLctoCtb::GetHistorico()
{
    if (Lcto.CodigoHistCtb.IsNull())
        return {};
    // A reference into the cache: the assignment below stores the text for the next cell that is
    // drawn.
    QString &texto = historicos[Lcto.CodigoHistCtb.AsInteger()];
    // The cache counts only while the form is open, and DoFormDestroy empties it. Without a form
    // the text is read anew each time.
    if (texto.isEmpty() || !Form())
        texto = PegarValorCampo("HISTORICOCTB", "DESCRHISTCTB", "CODIGOHISTCTB = :HISTORICO", {Lcto.CodigoHistCtb.AsInteger()}).AsString();
    return texto;
}

void TnDMLctoCtb::DoGetHistorico(QString &texto)
{
    if (!Lcto.CodigoHistCtb.IsNull())
        texto = GetHistorico();
}

// ---- the company's chart

Variant TnDMLctoCtb::PegarCodigoEmpresa() const
{
    // The row's own company goes first. The module's is the fallback while the row has none.
    return Lcto.CodigoEmpresa.IsNull() ? OuNulo(CodigoEmpresa) : Lcto.CodigoEmpresa.AsVariant();
}

QString TnDMLctoCtb::ProcurarApelido(const QString &apelido)
{
    // Must come first, since mascGrupos has to belong to the company that is searched.
    PegarConfigPlano();
    return nCtbRotinas::ProcurarApelido(PegarCodigoEmpresa().AsInteger(), mascGrupos, apelido);
}

void TnDMLctoCtb::PegarConfigPlano()
{
    const Variant empresa = PegarCodigoEmpresa();
    if (empresa == chaveConfigPlano)
        return;
    // The key is cleared before anything is read and set again only at the end. If a query raises
    // in between, the next call starts over instead of keeping half of the data.
    chaveConfigPlano = mascGrupos = {};
    cdsContasDupla.EmptyDataSet();
    if (empresa.IsNull())
        return;
    mascGrupos = nCtbRotinas::PegarMascGrupos(empresa.AsInteger());
    // "and" binds before "or" here: an account of type 2 is taken as it is, while one of another
    // type brings in the type 2 accounts of its group. Two definitions may lead to the same
    // account, hence the distinct.
    CopyDataCDS(*ExecutarSQL("select distinct A.CONTACTB from DEFPLANOESPEC DP "
                             "join PLANOESPEC PE on PE.CODIGOEMPRESA = DP.CODIGOEMPRESA and PE.CONTACTB = DP.CONTACTB "
                             "join PLANOESPEC A on A.CODIGOEMPRESA = PE.CODIGOEMPRESA and A.TIPOCONTA = 2 "
                             "and (A.CONTACTB = PE.CONTACTB or PE.TIPOCONTA <> 2 and "
                                 + SqlNoGrupo("A.CLASSIFCONTA", "PE.CLASSIFCONTA")
                                 + ") where DP.CODIGOEMPRESA = :EMPRESA and (DP.TIPOCONTA in (4, 5) or DP.TIPOCONTA between 10 and 22)",
                             {empresa}),
                cdsContasDupla);
    chaveConfigPlano = empresa;
}

}
