#include "nDicionario.h"
#include "nClientDataSet.h"
#include "nExcecoes.h"
#include "nToml.h"

void TnDMDicionario::Carregar(const QString &arquivo, const QString &toml)
{
    for (const auto &item : LerToml(arquivo, toml).Itens) {
        if (!item.EhTabela)
            throw Exception(QStringLiteral("%1, linha %2: \"%3\" não é uma entrada do dicionário.").arg(arquivo).arg(item.Linha).arg(item.Nome));
        TnEntrada entrada{arquivo, {}};
        for (const auto &propriedade : item.Tabelas.front().Itens) {
            if (!PropriedadeDaColuna(propriedade.Nome) && !PropriedadeExiste(propriedade.Nome))
                throw Exception(QStringLiteral("%1, linha %2: a propriedade \"%3\" não existe.").arg(arquivo).arg(propriedade.Linha).arg(propriedade.Nome));
            entrada.Propriedades.push_back({propriedade.Nome, propriedade.Valor});
        }
        entradas[item.Nome.toUpper()].push_back(std::move(entrada));
    }
}

void TnDMDicionario::Retirar(const QString &arquivo)
{
    for (auto &[nome, lista] : entradas)
        std::erase_if(lista, [&](const TnEntrada &entrada) { return entrada.Arquivo == arquivo; });
    std::erase_if(entradas, [](const auto &item) { return item.second.empty(); });
}

const TnPropriedades *TnDMDicionario::Entrada(const QString &nome) const
{
    const auto achada = entradas.find(nome.toUpper());
    return achada == entradas.end() ? nullptr : &achada->second.back().Propriedades;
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
    const TnPropriedades *entrada = Entrada(campo.Definicao.Dicionario);
    if (!entrada)
        return;
    for (const TnPropriedade &propriedade : *entrada)
        if (!PropriedadeDaColuna(propriedade.Nome) && !campo.Definicao.DicListaProperty.contains(propriedade.Nome, Qt::CaseInsensitive))
            AplicarPropriedade(campo, propriedade);
}

void TnDMDicionario::Configurar(TnClientDataSet &dados) const
{
    for (int i = 0; i < dados.FieldCount(); ++i)
        Configurar(dados.Fields(i));
}

QString TnDMDicionario::PegarNomeValores(const QString &nome, const Variant &valor) const
{
    if (const TnPropriedades *entrada = Entrada(nome))
        for (const TnPropriedade &propriedade : *entrada)
            if (propriedade.Nome == u"NomesValores")
                for (const Variant &opcao : propriedade.Valor.AsList())
                    if (const QString texto = opcao.AsString(); texto.mid(texto.lastIndexOf(u'=') + 1) == valor.AsString())
                        return texto.left(texto.lastIndexOf(u'='));
    return valor.AsString();
}

TnDMDicionario &Dicionario()
{
    static TnDMDicionario dicionario;
    return dicionario;
}
