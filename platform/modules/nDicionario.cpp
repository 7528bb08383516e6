/*
 * Keeps, under each upper-cased entry name, a stack of definitions, of which the last counts.
 * Loading a file pushes onto these stacks and withdrawing it takes its definitions out, so one
 * that was covered comes back. A module's field first takes the properties of its own declaration,
 * whose names are noted in DicListaProperty; the entry then fills in the rest and runs its
 * adjustments. Additions go to the definition on top at that moment, so the entry must be loaded
 * before.
 */
#include "nDicionario.h"
#include "nClasses.h"
#include "nClientDataSet.h"
#include "nExcecoes.h"
#include "nToml.h"

void TnDMDicionario::Carregar(const QString &arquivo, const QString &toml)
{
    for (const auto &item : LerToml(arquivo, toml).Itens) {
        if (!item.EhTabela)
            throw Exception(QString("%1, linha %2: \"%3\" não é uma entrada do dicionário.").arg(arquivo).arg(item.Linha).arg(item.Nome));
        TnEntrada entrada{arquivo, {}, {}};
        for (const auto &propriedade : item.Tabelas.front().Itens) {
            if (!PropriedadeDaColuna(propriedade.Nome) && !PropriedadeExiste(propriedade.Nome))
                throw Exception(
                    QString("%1, linha %2: a propriedade \"%3\" não existe.").arg(arquivo).arg(propriedade.Linha).arg(propriedade.Nome));
            entrada.Propriedades.push_back({propriedade.Nome, propriedade.Valor});
        }
        // Upper-casing here and in Achar is what makes names match in any letter case.
        entradas[item.Nome.toUpper()].push_back(std::move(entrada));
    }
}

void TnDMDicionario::Retirar(const QString &arquivo)
{
    for (auto &[nome, lista] : entradas)
        std::erase_if(lista, [&](const TnEntrada &entrada) { return entrada.Arquivo == arquivo; });
    // No empty list may stay: Achar calls back() untested, which is undefined on an empty vector.
    std::erase_if(entradas, [](const auto &item) { return item.second.empty(); });
}

TnDMDicionario::TnEntrada *TnDMDicionario::Achar(const QString &nome)
{
    const auto achada = entradas.find(nome.toUpper());
    return achada == entradas.end() ? nullptr : &achada->second.back();
}

// The pointer reaches into the stored list, so don't keep it across a Carregar or Retirar.
const TnPropriedades *TnDMDicionario::Entrada(const QString &nome) const
{
    const TnEntrada *entrada = Achar(nome);
    return entrada ? &entrada->Propriedades : nullptr;
}

void TnDMDicionario::Completar(const QString &nome, TnPropriedade propriedade)
{
    // An unknown name is passed over in silence.
    if (TnEntrada *entrada = Achar(nome))
        entrada->Propriedades.push_back(std::move(propriedade));
}

void TnDMDicionario::Completar(const QString &nome, std::function<void(TField &)> ajuste)
{
    if (TnEntrada *entrada = Achar(nome))
        entrada->Ajustes.push_back(std::move(ajuste));
}

QStringList TnDMDicionario::Nomes() const
{
    QStringList nomes;
    for (const auto &[nome, lista] : entradas)
        nomes << nome;
    return nomes;
}

void TnDMDicionario::Configurar(TField &campo) const
{
    const TnEntrada *entrada = Achar(campo.Definicao.Dicionario);
    if (!entrada)
        return;
    const QStringList proprias = campo.Definicao.DicListaProperty; // the entry may add to them
    for (const TnPropriedade &propriedade : entrada->Propriedades)
        if (!PropriedadeDaColuna(propriedade.Nome) && !proprias.contains(propriedade.Nome, Qt::CaseInsensitive))
            AplicarPropriedade(campo, propriedade);
    // Adjustments come last, so they find the properties in place, and DicListaProperty holds none
    // of them back.
    for (const auto &ajuste : entrada->Ajustes)
        ajuste(campo);
}

void TnDMDicionario::Configurar(TField &campo, const TnDeclaracao &modulo, const TnPropriedades &proprias) const
{
    for (const TnPropriedade &propriedade : proprias)
        if (!PropriedadeDaColuna(propriedade.Nome)) {
            AplicarPropriedade(campo, propriedade);
            // Must be noted before the call below, which skips the names in this list.
            campo.Definicao.DicListaProperty << propriedade.Nome;
        }
    Configurar(campo);

    TnFieldDefinicao &definicao = campo.Definicao;
    if (definicao.LinkLookupDataSetNome.isEmpty())
        return;
    // Compares the registered classes, not the names; an unknown class matches nothing.
    const auto esta = [&](const QString &classe) {
        const TnClasse *achada = ProcurarClasse(classe);
        return achada && achada == ProcurarClasse(modulo.Classe);
    };
    // With the key "CODIGO;ITEM", a field "item" belongs to it. Nothing is trimmed, so the names
    // must stand without blanks around the semicolon.
    const bool daChave = modulo.ChavePrimaria.split(u';').contains(campo.FieldName, Qt::CaseInsensitive);
    if (daChave && (esta(definicao.LinkLookupCadastro) || esta(definicao.LinkLookupDataSetNome))) {
        definicao.LinkLookupCadastro.clear();
        definicao.LinkLookupDataSetNome.clear();
        definicao.LinkLookupResultField.clear();
        definicao.TipoControle = ntcPadrao;
    } else if (!definicao.DicListaProperty.contains("AutoIncrementar", Qt::CaseInsensitive)) {
        // A field that looks up another table holds a code that exists there, so it isn't numbered
        // unless AutoIncrementar is in the list.
        definicao.AutoIncrementar = false;
    }
}

void TnDMDicionario::Configurar(TnClientDataSet &dados) const
{
    for (int i = 0; i < dados.FieldCount(); ++i)
        Configurar(dados.Fields(i));
}

QString TnDMDicionario::PegarNomeValores(const QString &nome, const Variant &valor) const
{
    const TnPropriedades *entrada = Entrada(nome);
    // The first list found counts, so one added by Completar doesn't displace the file's.
    const auto lista = entrada ? std::ranges::find(*entrada, "NomesValores", &TnPropriedade::Nome) : TnPropriedades::const_iterator();
    if (!entrada || lista == entrada->end())
        return valor.AsString();
    QStringList nomes;
    for (const QString &um : valor.AsString().split(u';')) {
        nomes << um;
        // An option is cut at its last "=": with "Aberto=0" and "Pago=2", the value "0;2" gives
        // "Aberto; Pago". An option without "=" is both label and value, as mid(0) and left(-1)
        // return the whole text.
        for (const Variant &opcao : lista->Valor.AsList())
            if (const QString texto = opcao.AsString(); texto.mid(texto.lastIndexOf(u'=') + 1) == um.trimmed())
                nomes.back() = texto.left(texto.lastIndexOf(u'='));
    }
    return nomes.join("; ");
}

TnDMDicionario &Dicionario()
{
    static TnDMDicionario dicionario;
    return dicionario;
}
