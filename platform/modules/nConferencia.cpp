/*
 * Checks what modules and dictionary entries declare against the connected database, and collects
 * the mistakes as readable texts. ConferirDeclaracao first looks at the declaration alone; if that
 * shows nothing worse than missing classes, it creates the module, checks the fields that it
 * really has and opens its query. ConferirDicionario puts each entry on a field of a temporary
 * dataset and sends it through the same field checks. Tentar turns an exception into a failure, so
 * a broken entry doesn't end the whole run.
 */
#include "nConferencia.h"
#include "nDMClientDataSet.h"
#include "nDMConexao.h"
#include "nDMPowerParamGrid.h"
#include "nDicionario.h"
#include "nExcecoes.h"
#include "nSelecao.h"
#include "nUtil.h"

namespace {

/// Columns of a statement, in upper case.
QStringList Colunas(const QString &sql)
{
    QStringList nomes;
    // An empty statement gives an empty list without going to the database. Declaracao therefore
    // skips its key and index checks for such a module.
    if (!sql.isEmpty())
        for (const TnColunaBanco &coluna : nDMConexao.Preparar(sql).Comando().Colunas())
            nomes << coluna.Nome.trimmed().toUpper();
    return nomes;
}

class TnConferencia {
public:
    explicit TnConferencia(QString nome) : nome(std::move(nome)) {}

    std::vector<TnFalhaDeclaracao> Falhas;

    // A filled classe marks the failure as a missing class. ConferirDeclaracao goes by that when
    // it decides whether the module can still be created, so other mistakes must leave it empty.
    void Falhar(const QString &campo, const QString &texto, const QString &classe = {})
    {
        const QString onde = campo.isEmpty() ? nome : QString("%1, campo %2").arg(nome, campo);
        Falhas.push_back({onde + ": " + texto, classe});
    }
    // Null means either that no class was named, which is no mistake, or that it wasn't found,
    // which has been reported by then. Callers needn't report it again.
    const TnClasse *Classe(const QString &campo, const char *propriedade, const QString &procurada)
    {
        const TnClasse *classe = procurada.isEmpty() ? nullptr : ProcurarClasse(procurada);
        if (!classe && !procurada.isEmpty())
            Falhar(campo, QString("%1 = \"%2\" não existe.").arg(QString(propriedade), procurada), procurada);
        return classe;
    }
    void Conter(const QStringList &colunas, const QString &nomes, const QString &campo, const QString &oQue)
    {
        // The names are put in upper case because Colunas delivers them so, and the comparison is
        // exact.
        for (const QString &coluna : SepararNomes(nomes.toUpper()))
            if (!colunas.contains(coluna))
                Falhar(campo, QString("%1 \"%2\" não vem da consulta.").arg(oQue, coluna));
    }
    // True when the action ran to its end. Failures that the action itself reports through Falhar
    // don't change the result; only an exception does.
    template <class Acao> bool Tentar(const QString &campo, const QString &oQue, Acao acao)
    {
        try {
            acao();
            return true;
        } catch (const std::exception &erro) {
            Falhar(campo, QString("%1: %2").arg(oQue, MensagemDe(erro)));
            return false;
        }
    }

    void Declaracao(const TnDeclaracao &d)
    {
        QStringList colunas;
        // Without the columns, each name checked below would be reported as missing, so a
        // statement that fails gives this one failure and ends the check.
        if (!Tentar({}, "a consulta não abre", [&] { colunas = Colunas(d.CommandText); }))
            return;
        for (const auto *lista : {&d.Fields, &d.Grid})
            for (const auto &campo : *lista) {
                const auto propriedade = [&](const TnPropriedades &todas, const char *procurada) {
                    const auto achada = std::ranges::find(todas, QString(procurada), &TnPropriedade::Nome);
                    return achada == todas.end() ? QString() : achada->Valor.AsString();
                };
                const QString dicionario = propriedade(campo.Propriedades, "Dicionario");
                const TnPropriedades *entrada = Dicionario().Entrada(dicionario);
                if (!dicionario.isEmpty() && !entrada)
                    Falhar(campo.Nome, QString("Dicionario = \"%1\" não existe.").arg(dicionario));
                // The type may stand in the field or in its dictionary entry. Either lets the
                // field do without a column of the query; so does TipoObjeto 3, for which
                // nRegisterClass makes a TnDMPowerParam by default.
                const bool temTipo =
                    !propriedade(campo.Propriedades, "Tipo").isEmpty() || (entrada && !propriedade(*entrada, "Tipo").isEmpty());
                if (!temTipo && d.TipoObjeto != 3 && !colunas.contains(campo.Nome.toUpper()))
                    Falhar(campo.Nome, "não vem da consulta e não tem um tipo.");
            }
        if (!d.CommandText.isEmpty()) {
            Conter(colunas, d.ChavePrimaria, {}, "a chave");
            Conter(colunas, d.FieldAtivo, {}, "FieldAtivo");
            // An index column may have a direction behind its name: of "NOME DESC" only "NOME" is
            // compared.
            for (const auto &indice : d.Indexs)
                for (const QString &coluna : SepararNomes(indice.Fields.toUpper()))
                    Conter(colunas, coluna.section(u' ', 0, 0), {}, QString("o índice \"%1\":").arg(indice.Name));
        }
        Classe({}, "CadCons", d.CadCons);
    }

    // Works on the fields of a created dataset, not on the declared list. The names in selecao are
    // accepted in expressions although no field has them.
    void Campos(const TnClientDataSet &dados, const QString &selecao = {})
    {
        for (int i = 0; i < dados.FieldCount(); ++i) {
            const TField &campo = dados.Fields(i);
            Link(campo);
            const TnFieldDefinicao &d = campo.Definicao;
            for (const auto &[propriedade, texto] : {std::pair{"ExpressaoValor", d.ExpressaoValor},
                                                     {"ExpressaoEnabled", d.ExpressaoEnabled},
                                                     {"ExpressaoRequired", d.ExpressaoRequired},
                                                     {"ExpressaoVisible", d.ExpressaoVisible},
                                                     {"ExpressaoLimpar", d.ExpressaoLimpar},
                                                     {"ExpressaoMask", d.ExpressaoMask},
                                                     {"DefaultExpression", campo.DefaultExpression},
                                                     {"CustomConstraint", campo.CustomConstraint}})
                Expressao(campo, QString(propriedade), texto, dados, selecao);
        }
    }

    void Link(const TField &campo)
    {
        const TnFieldDefinicao &d = campo.Definicao;
        Classe(campo.FieldName, "LinkLookupCadastro", d.LinkLookupCadastro);
        Classe(campo.FieldName, "LinkDirecionaCadastro", d.LinkDirecionaCadastro);
        const TnClasse *consulta = Classe(campo.FieldName, "LinkLookupDataSetNome", d.LinkLookupDataSetNome);
        // A linked class without a statement has no columns to compare with.
        if (!consulta || consulta->Declaracao.CommandText.isEmpty())
            return;
        QStringList colunas;
        try {
            colunas = Colunas(consulta->Declaracao.CommandText);
        } catch (const std::exception &) {
            return; // told once, of the linked class itself
        }
        // The keys come from LinkLookupKeyFields, else from LinkKeyFields, else from the field's
        // own name: CODIGOMUNICIPIO with neither property must be a column CODIGOMUNICIPIO of the
        // linked query.
        const QString chaves = d.LinkLookupKeyFields.isEmpty() ? d.LinkKeyFields : d.LinkLookupKeyFields;
        Conter(colunas, chaves.isEmpty() ? campo.FieldName : chaves, campo.FieldName, QString("em %1, a chave").arg(consulta->Nome));
        const TnLinkCampo link(campo);
        for (const QString &coluna : link.Mostradas())
            if (!link.Tem(coluna))
                Falhar(campo.FieldName, QString("em %1, a coluna \"%2\" não vem da consulta.").arg(consulta->Nome, coluna));
        // Many fields have the same link.
        if (procuradas.insert(QStringList{consulta->Nome, chaves, d.LinkLookupResultField, d.LinkLookupPesquisa}.join(u'|')).second)
            Tentar(campo.FieldName, QString("em %1, não acha um nome").arg(consulta->Nome), [&] { link.Buscar("Ninguém se chama assim"); });
    }

    void Expressao(const TField &campo, const QString &propriedade, const QString &texto, const TnClientDataSet &dados,
                   const QString &selecao)
    {
        if (texto.isEmpty())
            return;
        // The expression is read inside Tentar, so one that throws becomes a failure of this
        // property and the field's other properties are still checked.
        Tentar(campo.FieldName, propriedade, [&] {
            const TnExpressaoCampo expressao(texto);
            for (const QString &funcao : expressao.Funcoes())
                if (funcao.toUpper() != "EXTERNO" && !FieldExpressionFunctions().Procurar(funcao)) // that one names its function by a value
                    Falhar(campo.FieldName, QString("%1: a função \"%2\" não existe.").arg(propriedade, funcao));
            if (propriedade == "CustomConstraint")
                return; // every name stands for the value there
            // A default may be a limit of the period that one works in, which is there or not.
            const auto limite = [&](const QString &nome) {
                return propriedade == "DefaultExpression" && (nome.endsWith("_MAIORIGUAL") || nome.endsWith("_MENORIGUAL"));
            };
            // A name is accepted as a field, as a key of the selection or, in a default only, as a
            // limit of the period. DATA_MAIORIGUAL passes in DefaultExpression, but in
            // ExpressaoValor it is reported unless it is a field or a selection key.
            for (const QString &nome : expressao.Nomes())
                if (!dados.FindField(nome) && !SepararNomes(selecao.toUpper()).contains(TnSelecao::Chave(nome)) && !limite(nome))
                    Falhar(campo.FieldName, QString("%1: o campo \"%2\" não existe.").arg(propriedade, nome));
        });
    }

private:
    const QString nome;
    // Shared by all checks for as long as the program runs. A link with the same class, keys,
    // result and search is tried once, so its failure appears under the first field that has it
    // and not again in a later check.
    static inline std::set<QString> procuradas;
};

}

std::vector<TnFalhaDeclaracao> ConferirDeclaracao(const TnClasse &classe)
{
    TnConferencia conferencia(classe.Nome);
    conferencia.Declaracao(classe.Declaracao);
    // A missing class alone doesn't stop the check, since the module can be created without what
    // it links to.
    if (std::ranges::any_of(conferencia.Falhas, [](const auto &falha) { return falha.Classe.isEmpty(); }))
        return std::move(conferencia.Falhas); // it could not even be made
    conferencia.Tentar({}, "não abre", [&] {
        const TnDMPtr<> modulo = CriarDMNovo(classe.Nome);
        if (auto *campos = dynamic_cast<TnDMCampos *>(modulo.get()))
            conferencia.Campos(campos->Dados(), modulo->PegarVerificaSelecao());
        // The grid's dataset is checked without the selection, so an expression there can't use
        // the selection's keys.
        if (auto *grade = dynamic_cast<TnDMPowerParamGrid *>(modulo.get()))
            conferencia.Campos(grade->nClientDataSet);
        auto *registro = dynamic_cast<TnDMClientDataSet *>(modulo.get());
        // Only a module of this type with a statement has a query to open; for others the check
        // ends here.
        if (!registro || classe.Declaracao.CommandText.isEmpty())
            return;
        // Each key of the selection gets 0 before the query is opened, in place of the choice that
        // would otherwise have to be made.
        for (const QString &chave : SepararNomes(modulo->PegarVerificaSelecao().toUpper()))
            registro->SetEscolha(chave, 0);
        registro->nClientDataSetOpen();
    });
    // A member isn't moved implicitly on return, so without std::move the list would be copied.
    return std::move(conferencia.Falhas);
}

std::vector<TnFalhaDeclaracao> ConferirDicionario()
{
    TnConferencia conferencia("Dicionário");
    for (const QString &nome : Dicionario().Nomes()) {
        // Each entry gets a dataset of its own, so fields of earlier entries can't satisfy the
        // names in its expressions.
        TnClientDataSet dados;
        TField &campo = dados.AddField(nome, ftString);
        campo.Definicao.Dicionario = nome;
        if (conferencia.Tentar(nome, "não serve", [&] { Dicionario().Configurar(campo); }))
            conferencia.Campos(dados);
    }
    return std::move(conferencia.Falhas);
}
