/*
 * Keeps, for the row being edited, the values of dependent fields under each choice they were
 * typed for. CampoMudou notes the old and new choice, and the choice's OnChange then calls Trocar,
 * which stores the one set and writes the other.
 */
#include "nPorEscolha.h"

TnPorEscolha::~TnPorEscolha()
{
    if (escolha)
        modulo.Dados().DeixarDeObservar(this);
}

void TnPorEscolha::Ligar(const QString &nome, const QStringList &nomes)
{
    TnClientDataSet &dados = modulo.Dados();
    escolha = &modulo.Campo(nome);
    for (const QString &campo : nomes)
        campos.push_back(&modulo.Campo(campo));
    dados.Observar(this);
    // Handlers set earlier are kept and run afterwards. A new row starts from an empty choice,
    // because the field still shows the row before it.
    for (TnClientDataSet::Evento *evento : {&dados.BeforeInsert, &dados.BeforeEdit})
        *evento = [this, inserir = evento == &dados.BeforeInsert, seguinte = *evento](TnClientDataSet &linha) {
            guardados.clear();
            anterior = atual = inserir ? QString() : escolha->AsString();
            if (seguinte)
                seguinte(linha);
        };
    escolha->Definicao.OnChange = [this, seguinte = escolha->Definicao.OnChange](TField &campo) {
        Trocar();
        if (seguinte)
            seguinte(campo);
    };
}

void TnPorEscolha::CampoMudou(TnClientDataSet &, TField &campo)
{
    if (&campo != escolha || escolha->AsString() == atual)
        return;
    anterior = std::exchange(atual, escolha->AsString());
}

void TnPorEscolha::Trocar()
{
    const QString deixado = std::exchange(anterior, atual);
    // A first choice made after the fields were filled leaves them alone, unless values were
    // already kept for it.
    if (deixado == atual || (deixado.isEmpty() && !guardados.contains(atual)))
        return;
    VariantList &antes = guardados[deixado];
    antes.clear();
    for (const TField *campo : campos)
        antes.push_back(campo->AsVariant());
    // A choice not seen before in this row gets blank values. Going from A to B and back to A
    // restores what A had.
    const VariantList novos = guardados.value(atual, VariantList(campos.size()));
    for (size_t i = 0; i < campos.size(); ++i)
        if (campos[i]->AsVariant() != novos[i])
            *campos[i] = novos[i];
}
