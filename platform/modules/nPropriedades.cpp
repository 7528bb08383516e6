/*
 * Sets properties on a TField by the names that declarations use. A single table, built on first
 * use, pairs each name with a small function that converts the Variant and stores it in the field
 * or in its Definicao. AplicarPropriedade looks the name up there and runs the function, and
 * PropriedadeExiste asks the same table, so the two can't disagree. The helpers report unfit text
 * as EConvertError, which AplicarPropriedade turns into an Exception that names the property.
 * Column properties and column types have lists of their own, and AplicarPropriedade knows nothing
 * of them.
 */
#include "nPropriedades.h"
#include "nClientDataSet.h"
#include "nExcecoes.h"

namespace {

using TnAjuste = void (*)(TField &, const Variant &);

// Compares without regard to letter case and gives the option of the first name that matches, so
// "ecuppercase" also finds ecUpperCase. A text outside the list raises EConvertError, for
// AplicarPropriedade to complete with the property's name. Callers have to write E out, as it
// can't be deduced from nested braces.
template <class E> E Escolher(const Variant &valor, std::initializer_list<std::pair<const char *, E>> opcoes)
{
    const QString texto = valor.AsString();
    for (const auto &[nome, opcao] : opcoes)
        if (!texto.compare(QString(nome), Qt::CaseInsensitive))
            return opcao;
    throw EConvertError(QString("\"%1\" não é uma das opções").arg(texto));
}

// Builds the whole list before anything is assigned, so one bad item raises and leaves the field's
// former choices as they were.
std::vector<std::pair<QString, QString>> LerOpcoes(const Variant &valor)
{
    std::vector<std::pair<QString, QString>> opcoes;
    for (const Variant &item : valor.AsList()) {
        const QString texto = item.AsString();
        // The last "=" divides, so a name may contain one but a value can't: "a=b=1" gives the
        // name "a=b" and the value "1". A text that ends in "=" has an empty value.
        const qsizetype igual = texto.lastIndexOf(u'=');
        if (igual < 0)
            throw EConvertError(QString("a opção \"%1\" precisa da forma \"nome=valor\"").arg(texto));
        opcoes.emplace_back(texto.left(igual), texto.mid(igual + 1));
    }
    return opcoes;
}

// A row for each property: how its value reaches the field.
#define CAMPO(nome, como) {QString(#nome), [](TField &f, const Variant &v) { f.nome = v.como(); }}
// The member's spelling becomes the key as well: renaming a member of Definicao here also renames
// the property for every declaration that uses it.
#define DEFINICAO(nome, como) {QString(#nome), [](TField &f, const Variant &v) { f.Definicao.nome = v.como(); }}
#define INTEIRO(nome) {QString(#nome), [](TField &f, const Variant &v) { f.Definicao.nome = int(v.AsInteger()); }}

// Keys are compared with letter case, unlike the option texts in Escolher: "maxlength" is not
// found where "MaxLength" is.
const std::map<QString, TnAjuste> &Ajustes()
{
    // Rows are plain function pointers, so a lambda added here can't capture anything and has to
    // work from the field and the value alone. "Visible" is the one row that writes to two places,
    // the field and its Definicao, which keeps both alike.
    static const std::map<QString, TnAjuste> ajustes = {
        CAMPO(DisplayLabel, AsString),
        CAMPO(DisplayFormat, AsString),
        CAMPO(Required, AsBoolean),
        CAMPO(ReadOnly, AsBoolean),
        CAMPO(DefaultExpression, AsString),
        CAMPO(CustomConstraint, AsString),
        CAMPO(ConstraintErrorMessage, AsString),
        {"MinValue", [](TField &f, const Variant &v) { f.MinValue = v; }},
        {"MaxValue", [](TField &f, const Variant &v) { f.MaxValue = v; }},
        {"Visible", [](TField &f, const Variant &v) { f.Visible = f.Definicao.Visible = v.AsBoolean(); }},
        DEFINICAO(Dicionario, AsString),
        DEFINICAO(Hint, AsString),
        DEFINICAO(CaptionSeparador, AsString),
        DEFINICAO(Enabled, AsBoolean),
        DEFINICAO(AutoIncrementar, AsBoolean),
        DEFINICAO(CodigoOficial, AsBoolean),
        DEFINICAO(Criptografar, AsBoolean),
        DEFINICAO(CopiarValor, AsBoolean),
        DEFINICAO(PasswordChar, AsString),
        DEFINICAO(EditMask, AsString),
        DEFINICAO(ValidChars, AsString),
        DEFINICAO(TipoData, AsString),
        DEFINICAO(Filter, AsString),
        DEFINICAO(DefaultExt, AsString),
        DEFINICAO(GridEditStyle, AsString),
        DEFINICAO(GridButtonStyle, AsString),
        DEFINICAO(Styles, AsString),
        INTEIRO(MaxLength),
        INTEIRO(DisplayWidth),
        INTEIRO(DadoEscala),
        INTEIRO(DadoPrecisao),
        INTEIRO(Tag),
        DEFINICAO(LinkKeyFields, AsString),
        DEFINICAO(LinkLookupCadastro, AsString),
        DEFINICAO(LinkLookupDataSetNome, AsString),
        DEFINICAO(LinkLookupKeyFields, AsString),
        DEFINICAO(LinkLookupResultField, AsString),
        DEFINICAO(LinkLookupMultiSelecao, AsBoolean),
        DEFINICAO(LinkLookupTexto, AsString),
        DEFINICAO(LinkLookupPesquisa, AsString),
        DEFINICAO(LinkLookupPreferencia, AsBoolean),
        DEFINICAO(LinkDirecionaCadastro, AsString),
        DEFINICAO(ExpressaoValor, AsString),
        DEFINICAO(ExpressaoEnabled, AsString),
        DEFINICAO(ExpressaoRequired, AsString),
        DEFINICAO(ExpressaoVisible, AsString),
        DEFINICAO(ExpressaoLimpar, AsString),
        DEFINICAO(ExpressaoMask, AsString),
        DEFINICAO(ForcarValor, AsBoolean),
        {"NomesValores", [](TField &f, const Variant &v) { f.Definicao.NomesValores = LerOpcoes(v); }},
        {"DicListaProperty",
         [](TField &f, const Variant &v) {
             // Adds to the names already there, while the other rows replace what they set.
             // Applying this property twice to a field therefore gives the names of both lists.
             for (const Variant &nome : v.AsList())
                 f.Definicao.DicListaProperty << nome.AsString();
         }},
        {"CharCase",
         [](TField &f, const Variant &v) {
             f.Definicao.CharCase =
                 Escolher<TnCharCase>(v, {{"ecNormal", ecNormal}, {"ecUpperCase", ecUpperCase}, {"ecLowerCase", ecLowerCase}});
         }},
        {"TipoControle",
         [](TField &f, const Variant &v) {
             // "ntcEdit" is a second name for ntcPadrao, so the two can't be told apart once they
             // are read.
             f.Definicao.TipoControle = Escolher<TnTipoControle>(v,
                                                                 {{"", ntcPadrao},
                                                                  {"ntcPadrao", ntcPadrao},
                                                                  {"ntcEdit", ntcPadrao},
                                                                  {"ntcComboBox", ntcComboBox},
                                                                  {"ntcCheckListBox", ntcCheckListBox},
                                                                  {"ntcListBox", ntcListBox},
                                                                  {"ntcActData", ntcActData},
                                                                  {"ntcMemo", ntcMemo},
                                                                  {"ntcLinkEdit", ntcLinkEdit},
                                                                  {"ntcLink", ntcLink},
                                                                  {"ntcImage", ntcImage},
                                                                  {"ntcDBRichEditEditor", ntcDBRichEditEditor},
                                                                  {"ntcHtml", ntcHtml},
                                                                  {"ntcActBlob", ntcActBlob},
                                                                  {"ntcActHomePage", ntcActHomePage}});
         }},
    };
    return ajustes;
}

}

bool PropriedadeExiste(const QString &nome) { return Ajustes().contains(nome); }

// These names are not rows of the table: PropriedadeExiste is false for them and
// AplicarPropriedade raises, so a caller has to sort them out with this test first.
bool PropriedadeDaColuna(const QString &nome)
{
    static const QStringList nomes = {"Tipo", "Size", "Precision", "Calculado"};
    return nomes.contains(nome);
}

TnFieldType TipoDaColuna(const QString &nome)
{
    static const std::map<QString, TnFieldType> tipos = {
        {"TnIntegerField", ftInteger}, {"TnSmallIntField", ftSmallint}, {"TnLargeIntField", ftLargeint},
        {"TnStringField", ftString},   {"TnDateField", ftDate},         {"TnSQLTimeStampField", ftTimeStamp},
        {"TnTimeField", ftTime},       {"TnFMTBCDField", ftFMTBcd},     {"TnFloatField", ftFloat},
        {"TnBlobField", ftBlob},       {"TnMemoField", ftMemo}};
    const auto tipo = tipos.find(nome);
    // An unknown name is no error here; the caller has to look for ftUnknown. Letter case counts.
    return tipo == tipos.end() ? ftUnknown : tipo->second;
}

// A name outside the table raises before the field is touched.
void AplicarPropriedade(TField &campo, const TnPropriedade &propriedade)
{
    const auto ajuste = Ajustes().find(propriedade.Nome);
    if (ajuste == Ajustes().end())
        throw Exception(QString("A propriedade \"%1\" não existe.").arg(propriedade.Nome));
    // Only conversion errors are caught and reworded; any other exception passes through as it is.
    try {
        ajuste->second(campo, propriedade.Valor);
    } catch (const EConvertError &erro) {
        // CharCase with the value "ecTitle" ends as: A propriedade "CharCase" não aceita o valor:
        // "ecTitle" não é uma das opções. Both arguments go into one arg call, so a "%2" inside
        // the name would not be replaced in turn.
        throw Exception(QString("A propriedade \"%1\" não aceita o valor: %2").arg(propriedade.Nome, erro.Message()));
    }
}
