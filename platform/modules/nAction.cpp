#include "nAction.h"
#include <QRegularExpression>

int64_t TnAction::CodigoObjeto() const
{
    // Stored with rights and notices: the arithmetic can never change. The whole name counts, or the posting of fiscal entries
    // and that of tax payments would share one right.
    uint32_t codigo = 0;
    for (const QChar c : Name.toUpper())
        codigo = codigo * 31 + c.unicode();
    return codigo & 0x7FFFFFFF;
}

QStringList TnAction::Caminho() const
{
    static const QRegularExpression ordem(R"(^\s*\d+\s+-?)");
    QStringList niveis;
    for (QString nivel : Category.split(u'\\', Qt::SkipEmptyParts))
        niveis << nivel.remove(ordem).trimmed();
    return niveis << Caption;
}

void TnAction::Execute()
{
    if (OnExecute)
        OnExecute(*this);
}

TnAction &TnActionList::Add(TnAction acao)
{
    // Whatever a class is, its window shows or changes the office's data: none stands in the menu for everybody.
    acao.ControlaDireito |= acao.CriarMenu && !acao.Classe.isEmpty();
    return *itens.emplace_back(std::make_unique<TnAction>(std::move(acao)));
}

TnAction *TnActionList::Procurar(const QString &nome) const
{
    for (const auto &acao : itens)
        if (!acao->Name.compare(nome, Qt::CaseInsensitive))
            return acao.get();
    return nullptr;
}

TnActionList &MenuActions()
{
    static TnActionList acoes;
    return acoes;
}

TnAction *MainAction(const QString &nome) { return MenuActions().Procurar(nome); }

QString GetMenuAction(const QString &nome)
{
    const TnAction *acao = MainAction(nome);
    return acao ? acao->Caminho().join(" > ") : QString();
}
