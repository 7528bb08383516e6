/*
 * Holds what a module says of its form and passes changes on through callbacks; with none set, the
 * state is still kept. Setters store first and notify afterwards, so a callback sees the new
 * state. Fields and headings are keyed in upper case.
 */
#include "nFormulario.h"
#include "nClientDataSet.h"
#include "nObservadorTabelas.h"
#include "nUtil.h"

void TnAcaoForm::Execute()
{
    if (!enabled || !OnExecute)
        return;
    // Runs before the handler, so an exception raised here keeps the action from starting.
    ConferirOpcoes();
    OnExecute();
}

bool TnInativo::operator()(const TField &campo) const
{
    if (campo.IsNull())
        return false;
    // The comparison is strict: a row dated today is still in use, one dated yesterday is not.
    if (Tipo == 1)
        return campo.AsDateTime() < Date();
    return Tipo == 2 && (Valor.isEmpty() ? !campo.AsString().isEmpty() : campo.AsString() == Valor);
}

TnAcaoForm &TnFormulario::CriarToolButton(const QString &caption, const QString &hint, const QString &shortCut,
                                          std::function<void()> onExecute, const QString &image)
{
    // Each button has its own allocation, so the returned reference stays valid when the vector
    // grows.
    auto &acao = botoes.emplace_back(std::make_unique<TnAcaoForm>());
    acao->Name = "act" + PegarValidIdent(caption);
    acao->Caption = caption;
    acao->Hint = hint;
    acao->ShortCut = shortCut;
    acao->OnExecute = std::move(onExecute);
    acao->Image = image;
    return *acao;
}

TnAcaoForm *TnFormulario::FindAction(const QString &nome) const
{
    for (const auto &acao : botoes)
        if (!acao->Name.compare(nome, Qt::CaseInsensitive))
            return acao.get();
    return nullptr;
}

void TnFormulario::AlinharFrame(const QString &campo, const QString &aoLadoDe)
{
    aoLado[campo.toUpper()] = aoLadoDe.toUpper();
    Atualizar();
}

void TnFormulario::VisivelSeparador(const QString &caption, bool sim)
{
    // Removing first keeps a heading that is hidden twice from being listed twice.
    ocultos.removeAll(caption.toUpper());
    if (!sim)
        ocultos << caption.toUpper();
    Atualizar();
}

void TnFormulario::Anotar(const QString &campo, const QString &texto, int cor)
{
    // Rules say it again with every change of the row.
    TnNota &nota = notas[campo.toUpper()];
    if (nota.Texto == texto && nota.Cor == cor)
        return;
    nota = {texto, cor};
    Atualizar();
}

QString TnFormulario::CriarTotal(const QString &caption)
{
    // The size is taken before the new total is added: with one present, the next gets the suffix
    // 2.
    const QString nome = QString("EditTotal") + (totais.empty() ? QString() : QString::number(totais.size() + 1));
    totais.push_back({nome, caption, {}});
    if (AoTotalizar)
        AoTotalizar();
    return nome;
}

void TnFormulario::SetTotal(const QString &nome, const QString &texto)
{
    const auto total = std::ranges::find_if(totais, [&](const TnTotal &t) { return !t.Name.compare(nome, Qt::CaseInsensitive); });
    if (total == totais.end())
        return;
    total->Texto = texto;
    if (AoTotalizar)
        AoTotalizar();
}

void TnFormulario::SetMensagemTotais(const QString &texto)
{
    mensagemTotais = texto;
    if (AoTotalizar)
        AoTotalizar();
}
