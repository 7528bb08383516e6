/*
 * Fills fields with calculated values and keeps them in step with their source fields. Each
 * suggestion is Intocado, Sugerido or Digitado: starting an insert or edit resets it, Escrever
 * marks it as suggested, and CampoMudou notices when something else writes to the field. A
 * suggested value is recalculated as soon as a source changes, through Acompanhar and Calcular.
 * For a stored row, Oferecer compares old and new results before the post and may ask. A
 * suggestion that feeds another must be registered with Seguir before it, because Oferecer goes
 * through them once, in that order.
 */
#include "nSugestoes.h"
#include "nConfirma.h"
#include "nExcecoes.h"
#include "nSemControles.h"
#include <QScopeGuard>
#include <QScopedValueRollback>
#include <ranges>

namespace {

/// A missing number is a 0.
bool Igual(const TField &campo, const Variant &um, const Variant &outro)
{
    // Types before ftString are treated as numbers, so a change from null to 0 in such a field is
    // no change and leads to no question.
    return um == outro || (campo.DataType < ftString && um.AsFloat() == outro.AsFloat());
}

/// Shows the row with other values to a calculation, and to nobody else.
class TnOutrosValores {
public:
    explicit TnOutrosValores(TnClientDataSet &dados) : semControles(dados) {}
    ~TnOutrosValores()
    {
        // Goes backwards so that a field set twice ends with its first value: 5 set to 7 and then
        // 9 leaves 5 and 7 in the list, and writing 7 and then 5 restores it.
        for (auto valor = antes.rbegin(); valor != antes.rend(); ++valor)
            Escrever(*valor->first, valor->second);
    }
    void Por(TField &campo, const Variant &valor)
    {
        // Noted before the write, so that the old value is put back even if the write raises.
        antes.emplace_back(&campo, campo.AsVariant());
        Escrever(campo, valor);
    }

private:
    static void Escrever(TField &campo, const Variant &valor)
    {
        // Trial values must not set off the field's rules or be stopped by ReadOnly, so all three
        // are taken off for this one assignment. The guard puts them back even when the assignment
        // raises.
        const auto voltar = qScopeGuard([&, protegido = std::exchange(campo.ReadOnly, false), mudar = std::exchange(campo.OnChange, {}),
                                         validar = std::exchange(campo.OnValidate, {})]() mutable {
            campo.ReadOnly = protegido;
            campo.OnChange = std::move(mudar);
            campo.OnValidate = std::move(validar);
        });
        campo = valor;
    }
    // Outlives the restoring: the destructor's body writes the old values back before this member
    // is destroyed.
    TnSemControles semControles;
    std::vector<std::pair<TField *, Variant>> antes;
};

// Three items become "a, b e c", a single one stays alone, and an empty list gives an empty text.
QString Enumerar(const QStringList &itens)
{
    return itens.size() < 2 ? itens.join(QString()) : itens.mid(0, itens.size() - 1).join(", ") + " e " + itens.last();
}

}

TnSugestoes::~TnSugestoes()
{
    if (!sugestoes.empty())
        modulo.Dados().DeixarDeObservar(this);
}

void TnSugestoes::Seguir(const QString &campo, const QStringList &fontes, std::function<Variant()> calculo, TnSeGravada seGravada)
{
    // Only the first suggestion hooks into the data; doing it for each would chain the handlers
    // again and again.
    if (sugestoes.empty())
        LigarEventos();
    std::vector<TField *> campos;
    for (const QString &fonte : fontes)
        campos.push_back(&modulo.Campo(fonte));
    // Held by pointer because escrevendo and the lists in Oferecer keep addresses, which must not
    // move when the vector grows.
    sugestoes.push_back(std::make_unique<TnSugestao>(modulo.Campo(campo), std::move(campos), std::move(calculo), seGravada));
}

void TnSugestoes::LigarEventos()
{
    TnClientDataSet &dados = modulo.Dados();
    dados.Observar(this);
    // Puts the action in front of the handler that is already there, which still runs afterwards.
    // A handler assigned to the event after the first Seguir would replace both.
    const auto antes = [](TnClientDataSet::Evento &evento, std::function<void()> acao) {
        evento = [acao = std::move(acao), seguinte = evento](TnClientDataSet &linha) {
            acao();
            if (seguinte)
                seguinte(linha);
        };
    };
    antes(dados.BeforeInsert, [this] { Recomecar(); });
    antes(dados.BeforeEdit, [this] { Recomecar(); });
    antes(dados.BeforePost, [this] {
        if (!Adiar)
            Oferecer();
    });
}

void TnSugestoes::Recomecar()
{
    // Valor and De keep their former contents, which are read only while the state is Sugerido.
    for (const auto &sugestao : sugestoes)
        sugestao->Estado = Intocado;
}

VariantList TnSugestoes::ValoresDasFontes(const TnSugestao &sugestao)
{
    VariantList valores;
    for (const TField *fonte : sugestao.Fontes)
        valores.push_back(fonte->AsVariant());
    return valores;
}

TnSugestoes::TnSugestao &TnSugestoes::Achar(const QString &nome)
{
    const auto achada = std::ranges::find(sugestoes, &modulo.Campo(nome), [](const auto &sugestao) { return &sugestao->Campo; });
    if (achada == sugestoes.end())
        throw Exception(QString("%1: nada é sugerido para \"%2\".").arg(modulo.ClassName(), nome));
    return **achada;
}

void TnSugestoes::Sugerir(const QString &nome)
{
    TnSugestao &sugestao = Achar(nome);
    // Nobody can mean to leave a field empty that has to be filled.
    const bool esvaziado = sugestao.Estado == Digitado && !sugestao.Campo.Required;
    // During a TnPedida it is enough that the row is being edited. Otherwise the row must be new
    // and the field empty, and not emptied by the person unless it is Required.
    if (pedidas ? modulo.Dados().Editando() : modulo.Dados().State() == dsInsert && sugestao.Campo.IsNull() && !esvaziado)
        Calcular(sugestao);
}

void TnSugestoes::Calcular(TnSugestao &sugestao)
{
    // Keeps CampoMudou from starting this same calculation again if it changes one of its own
    // sources.
    const QScopedValueRollback calculando(sugestao.Calculando, true);
    sugestao.De = ValoresDasFontes(sugestao);
    Escrever(sugestao, sugestao.Calculo());
}

void TnSugestoes::Escrever(TnSugestao &sugestao, const Variant &valor)
{
    sugestao.Estado = Sugerido;
    {
        // Tells CampoMudou that this write is not typing. The former pointer comes back
        // afterwards, since one write can lead to that of a dependent suggestion inside it.
        const QScopedValueRollback<const TnSugestao *> esta(escrevendo, &sugestao);
        sugestao.Campo = valor;
    }
    // Read back from the field, because Acompanhar compares the two: if the field kept 1.235 as
    // 1.24, the raw result would look like something typed over it.
    sugestao.Valor = sugestao.Campo.AsVariant();
}

void TnSugestoes::CampoMudou(TnClientDataSet &, TField &campo)
{
    if (modulo.Importacao())
        return;
    // States are settled first, so that the loop below already decides by them. Nothing counts as
    // typed while a TnPedida exists.
    for (const auto &sugestao : sugestoes)
        if (&sugestao->Campo == &campo && sugestao.get() != escrevendo && !pedidas) {
            // A rule empties a field that the person can't reach; one that was empty all along wasn't emptied.
            const bool esvaziado = sugestao->Estado != Intocado && modulo.PodeAlterarEnabled(campo);
            // An empty field is open to suggestions again if it was Intocado before or can't be
            // altered now; any other change makes it Digitado and ends the following.
            sugestao->Estado = campo.IsNull() && !esvaziado ? Intocado : Digitado;
        }
    for (const auto &sugestao : sugestoes)
        if (!sugestao->Calculando && std::ranges::count(sugestao->Fontes, &campo))
            Acompanhar(*sugestao);
}

void TnSugestoes::Acompanhar(TnSugestao &sugestao)
{
    if (sugestao.Estado == Sugerido && sugestao.Campo.AsVariant() != sugestao.Valor) // written while nobody was told
        sugestao.Estado = Digitado;
    // Sugerir still applies its own conditions, so Logo alone never overwrites a value. A
    // suggested field is recalculated only if the sources differ from De; setting a source to the
    // value it already has does nothing.
    if (sugestao.Estado != Sugerido && sugestao.Logo)
        Sugerir(sugestao.Campo.FieldName);
    else if (sugestao.Estado == Sugerido && sugestao.De != ValoresDasFontes(sugestao))
        Calcular(sugestao);
}

void TnSugestoes::Oferecer()
{
    TnClientDataSet &dados = modulo.Dados();
    // New rows have followed their sources all along, so only stored ones are left to deal with.
    if (dados.State() != dsEdit || !modulo.PodeConfigurarVisual())
        return;
    // What has changed, and what may follow from it, directly or through another suggestion.
    std::vector<TField *> mudados;
    const auto mudou = [](const TField *campo) { return !Igual(*campo, campo->AsVariant(), campo->OldValue()); };
    for (const auto &sugestao : sugestoes)
        for (TField *campo : sugestao->Fontes)
            if (mudou(campo) && !std::ranges::count(mudados, campo))
                mudados.push_back(campo);
    std::vector<TnSugestao *> seguem;
    const auto vem = [&](const TField *fonte) {
        return std::ranges::count(mudados, fonte) || std::ranges::count(seguem, fonte, [](const auto *s) { return &s->Campo; });
    };
    // Takes in chains: if BASE feeds VALOR and VALOR feeds TOTAL, a change of BASE adds VALOR and
    // then TOTAL. A field that was itself changed in this edit is left out.
    for (const auto &sugestao : sugestoes)
        if (sugestao->Estado == Intocado && !mudou(&sugestao->Campo) && std::ranges::any_of(sugestao->Fontes, vem))
            seguem.push_back(sugestao.get());
    if (seguem.empty())
        return;

    std::vector<QString> antes;
    {
        // Puts the old sources back to see whether they give the stored value. With VALOR as a
        // tenth of BASE and BASE going from 100 to 200, a stored 10 stays in the list, but a
        // stored 12 was not calculated and drops out.
        TnOutrosValores antigos(dados);
        for (TField *campo : mudados)
            antigos.Por(*campo, campo->OldValue());
        // Taken while the old values are in place; the entries match those of mudados by index,
        // for the question below.
        for (const TField *campo : mudados)
            antes.push_back(campo->Text());
        std::erase_if(seguem, [&](TnSugestao *sugestao) {
            const Variant gravado = sugestao->Campo.AsVariant();
            // Undone after each suggestion, so the next one is tested against stored values. The
            // result goes through the field so that it is compared in the form the field gives it.
            TnOutrosValores dele(dados);
            dele.Por(sugestao->Campo, sugestao->Calculo());
            return !Igual(sugestao->Campo, sugestao->Campo.AsVariant(), gravado);
        });
    }
    std::vector<std::pair<TnSugestao *, Variant>> novos;
    {
        // Unlike the test above, results stay in place until the loop ends, so that later
        // calculations see the new values of earlier ones.
        TnOutrosValores novo(dados);
        for (TnSugestao *sugestao : seguem) {
            const Variant gravado = sugestao->Campo.AsVariant();
            novo.Por(sugestao->Campo, sugestao->Calculo());
            if (const Variant valor = sugestao->Campo.AsVariant(); !Igual(sugestao->Campo, valor, gravado))
                novos.emplace_back(sugestao, valor);
        }
    }
    QStringList campos, passaram;
    std::vector<const TField *> fontes; // of those that the question is about
    // Backwards, so that dependents come first: a SemPerguntar value that feeds an asked one then
    // passes its own sources on to fontes, and the question can name the change behind it.
    for (const auto &[sugestao, valor] : std::views::reverse(novos))
        if (sugestao->SeGravada == Perguntar || std::ranges::count(fontes, &sugestao->Campo)) {
            fontes.insert(fontes.end(), sugestao->Fontes.begin(), sugestao->Fontes.end());
            if (sugestao->SeGravada == Perguntar)
                campos.prepend(u'"' + sugestao->Campo.Caption() + u'"');
        }
    const auto texto = [](const QString &valor) { return valor.isEmpty() ? QString("vazio") : valor; };
    for (size_t i = 0; i < mudados.size(); ++i)
        if (std::ranges::count(fontes, mudados[i]))
            passaram << QString("\"%1\" passou de %2 para %3").arg(mudados[i]->Caption(), texto(antes[i]), texto(mudados[i]->Text()));
    // Without a field to ask about there is no question, and sim stays false.
    const bool sim = !campos.isEmpty() && Confirma(QString("%1. Calcular de novo %2?").arg(Enumerar(passaram), Enumerar(campos)));
    // After a "no", SemPerguntar values are calculated anew, since those in novos may rest on
    // results that the person has just refused.
    for (const auto &[sugestao, valor] : novos)
        if (sim || sugestao->SeGravada == SemPerguntar)
            Escrever(*sugestao, sim ? valor : sugestao->Calculo());
        else // not asked again when the row is refused
            sugestao->Estado = Digitado;
}
