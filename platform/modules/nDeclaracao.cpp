#include "nDeclaracao.h"
#include "nExcecoes.h"
#include "nLeitorSQL.h"
#include "nPrograma.h"
#include "nToml.h"

namespace {

template <class T> using TnLeitura = std::map<QString, void (*)(T &, const Variant &)>;

#define LER(tipo, nome, como) {QString(#nome), [](tipo &d, const Variant &v) { d.nome = v.como(); }}
#define LER_INT(tipo, nome) {QString(#nome), [](tipo &d, const Variant &v) { d.nome = int(v.AsInteger()); }}

const TnLeitura<TnDeclaracao> DaDeclaracao = {
    LER(TnDeclaracao, Caption, AsString),
    LER(TnDeclaracao, CadCons, AsString),
    LER(TnDeclaracao, ChavePrimaria, AsString),
    LER(TnDeclaracao, CommandText, AsString),
    LER(TnDeclaracao, Ordem, AsString),
    LER(TnDeclaracao, OrdemCaption, AsString),
    LER(TnDeclaracao, Atributos, AsString),
    LER(TnDeclaracao, Pacote, AsString),
    LER(TnDeclaracao, VerificaSelecao, AsString),
    LER(TnDeclaracao, MasterVerificaSelecao, AsString),
    LER(TnDeclaracao, FieldAtivo, AsString),
    LER(TnDeclaracao, CamposPesquisa, AsString),
    LER(TnDeclaracao, FormClass, AsString),
    LER(TnDeclaracao, nLogChanges, AsBoolean),
    LER(TnDeclaracao, PodeAlterarChave, AsBoolean),
    LER(TnDeclaracao, PodeCriarIndexs, AsBoolean),
    LER(TnDeclaracao, AutoInsert, AsBoolean),
    LER(TnDeclaracao, NaoCriarTrans, AsBoolean),
    LER(TnDeclaracao, NaoGravarIniParams, AsBoolean),
    LER_INT(TnDeclaracao, TipoObjeto),
    LER_INT(TnDeclaracao, PacketRecords),
    {"TipoForm",
     [](TnDeclaracao &d, const Variant &v) {
         static const QStringList nomes = {"ntfCadScrollBox",     "ntfCadGrid", "ntfConGrid",   "ntfCadPersonalizado",
                                           "ntfConPersonalizado", "ntfCadPage", "ntfCadCxGrid", "ntfParametros"};
         const auto posicao = nomes.indexOf(v.AsString());
         if (posicao < 0)
             throw EConvertError(QString("\"%1\" não é um tipo de formulário").arg(v.AsString()));
         d.TipoForm = TnTipoForm(posicao);
     }},
};

const TnLeitura<TnMenuItem> DoMenu = {
    LER(TnMenuItem, Caption, AsString),
    LER(TnMenuItem, Category, AsString),
    LER(TnMenuItem, ShortCutStr, AsString),
    LER(TnMenuItem, Separador, AsBoolean),
    LER(TnMenuItem, CriarMenu, AsBoolean),
    LER(TnMenuItem, ControlaDireito, AsBoolean),
    LER_INT(TnMenuItem, Index),
    LER_INT(TnMenuItem, ImageIndex),
    LER_INT(TnMenuItem, Produto),
    {"Modulo", [](TnMenuItem &d, const Variant &v) { d.Modulo = TnPerModulos::Ler(v.AsString()); }},
};

const TnLeitura<TnDeclaracao::TnIndice> DoIndice = {LER(TnDeclaracao::TnIndice, Name, AsString),
                                                    LER(TnDeclaracao::TnIndice, Fields, AsString)};

class TnLeitorDeclaracao {
public:
    explicit TnLeitorDeclaracao(const QString &classe) : arquivo(classe + ".toml") {}

    template <class T> void Ler(T &destino, const TnLeitura<T> &nomes, const TnTabelaToml::TnItem &item) const
    {
        const auto leitura = nomes.find(item.Nome);
        if (leitura == nomes.end() || item.EhTabela)
            Falhar(item, QString("\"%1\" não existe aqui.").arg(item.Nome));
        try {
            leitura->second(destino, item.Valor);
        } catch (const Exception &erro) {
            Falhar(item, QString("%1: %2").arg(item.Nome, erro.Message()));
        }
    }
    template <class T> T Ler(const TnLeitura<T> &nomes, const TnTabelaToml &tabela) const
    {
        T destino{};
        for (const auto &item : tabela.Itens)
            Ler(destino, nomes, item);
        return destino;
    }
    /// Under [Produto.2] stands what is otherwise in that product, such as the statement over a table of its own.
    void LerProdutos(TnDeclaracao &declaracao, const TnTabelaToml &produtos) const
    {
        for (const auto &produto : produtos.Itens) {
            if (!produto.EhTabela)
                Falhar(produto, QString("\"%1\" não é um produto.").arg(produto.Nome));
            if (produto.Nome == QString::number(PegarProduto()))
                for (const auto &proprio : produto.Tabelas.front().Itens)
                    Ler(declaracao, DaDeclaracao, proprio);
        }
    }
    /// Nothing for a field of another product.
    std::optional<TnDeclaracao::TnCampoDeclarado> LerCampo(const TnTabelaToml::TnItem &campo) const
    {
        if (!campo.EhTabela)
            Falhar(campo, QString("\"%1\" não é um campo.").arg(campo.Nome));
        std::optional declarado = TnDeclaracao::TnCampoDeclarado{campo.Nome, {}};
        bool daqui = true;
        for (const auto &propriedade : campo.Tabelas.front().Itens) {
            if (propriedade.Nome == "Produto") {
                daqui = propriedade.Valor.AsInteger() == PegarProduto();
                continue;
            }
            if (!PropriedadeDaColuna(propriedade.Nome) && !PropriedadeExiste(propriedade.Nome))
                Falhar(propriedade, QString("o campo %1 não tem a propriedade \"%2\".").arg(campo.Nome, propriedade.Nome));
            declarado->Propriedades.push_back({propriedade.Nome, propriedade.Valor});
        }
        return daqui ? declarado : std::nullopt;
    }
    [[noreturn]] void Falhar(const TnTabelaToml::TnItem &item, const QString &motivo) const
    {
        throw Exception(QString("%1, linha %2: %3").arg(arquivo).arg(item.Linha).arg(motivo));
    }

    const QString arquivo;
};

}

TnDeclaracao TnDeclaracao::Ler(const QString &classe, const QString &toml)
{
    const TnLeitorDeclaracao leitor(classe);
    TnDeclaracao declaracao;
    declaracao.Classe = classe;
    // The kind follows from the name unless the file says it.
    declaracao.TipoObjeto = classe.mid(5).startsWith(u"DP") || classe.mid(5).startsWith(u"RR") ? 3
        : classe.mid(5).startsWith(u"DC")                                                      ? 2
                                                                                               : 1;
    bool comTipoForm = false;
    QStringList deOutroProduto;
    for (const auto &item : LerToml(leitor.arquivo, toml).Itens) {
        if (item.Nome == "Menus" && item.EhTabela) {
            for (const TnTabelaToml &tabela : item.Tabelas) {
                TnMenuItem &menu = declaracao.Menus.emplace_back(leitor.Ler(DoMenu, tabela));
                if (menu.Produto >= 0 && menu.Produto != PegarProduto())
                    menu.Modulo = {}; // no program of this product has it
            }
        } else if (item.Nome == "Produto" && item.EhTabela) {
            leitor.LerProdutos(declaracao, item.Tabelas.front());
        } else if (item.Nome == "Indexs" && item.EhTabela) {
            for (const TnTabelaToml &tabela : item.Tabelas)
                declaracao.Indexs.push_back(leitor.Ler(DoIndice, tabela));
        } else if ((item.Nome == "Fields" || item.Nome == "Grid") && item.EhTabela) {
            for (const auto &campo : item.Tabelas.front().Itens)
                if (auto declarado = leitor.LerCampo(campo))
                    (item.Nome == "Grid" ? declaracao.Grid : declaracao.Fields).push_back(std::move(*declarado));
                else
                    deOutroProduto << campo.Nome;
        } else {
            leitor.Ler(declaracao, DaDeclaracao, item);
            comTipoForm |= item.Nome == "TipoForm";
        }
    }
    for (const QString &coluna : deOutroProduto)
        declaracao.CommandText = RetirarColuna(declaracao.CommandText, coluna);
    if (!comTipoForm && declaracao.TipoObjeto != 1)
        declaracao.TipoForm = declaracao.TipoObjeto == 2 ? ntfConGrid : ntfParametros;
    return declaracao;
}
