/*
 * Builds the fields of an ISS layout from rows that describe them. CriarCampoISS is the way in: it
 * picks a creator by the row's type, and the creators share Criar, which adds the field and
 * applies the dictionary and the row's texts; the event handlers are attached afterwards. Fields
 * with a fixed set of choices read them through PegarValoresConsulta, either as the pairs of a
 * combo box or as the rows of a consultation derived for that field. A star before a choice's
 * description marks the default and is removed before the choice is shown.
 */
#include "nFisFactoryCampoISS.h"
#include "nDMClientDataSet.h"
#include "nDicionario.h"
#include "nFisCamposISS.h"
#include "nFisFactoryCampoEventoISS.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QRegularExpression>

using nFisFactoryCampoEventoISS::TnFisFactoryCampoEventoISS;

namespace nFisFactoryCampoISS {
namespace {

/// The consultation of one field's choices.
class TnListaDeValores : public TnDMClientDataSet {
public:
    // Ownership is shared with the function that creates these modules, so the same rows can fill
    // more than one of them.
    explicit TnListaDeValores(std::shared_ptr<TnClientDataSet> valores) : valores(std::move(valores)) {}

protected:
    void nClientDataSetAfterOpen() override { TnFisFactoryCampoISS::PrepararValoresConsulta(nClientDataSet, *valores); }
    void Refresh() override {}

private:
    std::shared_ptr<TnClientDataSet> valores;
};

TField &Criar(TnClientDataSet &dados, const QString &nome, const TMapCampoISS *map, TnFieldType tipo, const char *dicionario = "",
              int decimais = 0)
{
    constexpr int TamanhoDoValor = 255; // as the tables of values hold it
    // Only text has a size: a TAMANHO of 20 gives 20, while zero or no map gives 255.
    const int tamanho = tipo != ftString ? 0 : map && map->TAMANHO.AsInteger() != 0 ? int(map->TAMANHO.AsInteger()) : TamanhoDoValor;
    TField &campo = dados.AddField(nome, tipo, tamanho, decimais);
    if (map) {
        // The dictionary's name must be in place before Configurar, and PrepararField comes last
        // so that the row's label and hint prevail over the dictionary's.
        campo.Definicao.Dicionario = dicionario;
        Dicionario().Configurar(campo);
        TnFisFactoryCampoISS::PrepararField(campo, *map);
    }
    return campo;
}

TField &Formatar(TField &campo, const TMapCampoISS *map)
{
    // A blank format leaves whatever the dictionary has set.
    if (map && !Trim(map->FORMATO.AsString()).isEmpty())
        campo.DisplayFormat = map->FORMATO.AsString();
    return campo;
}

/// Services of other municipalities aren't offered.
QString DoLugar(const TMapCampoISS &map)
{
    // Begins with "and" because it is appended to the condition on the kind of service. "and"
    // binds tighter than "or", so a service passes if it has no municipality, or if both state and
    // municipality match.
    return !map.CODIGOMUNIC.Existe() ? QString()
                                     : QString(" and (CODIGOMUNIC is null or SIGLAESTADO = %1 and CODIGOMUNIC = %2)")
                                           .arg(ValorParaSQL(map.SIGLAESTADO.AsString()), QString::number(map.CODIGOMUNIC.AsInteger()));
}

/// The last of the marked choices, as a literal.
QString Padrao(TnClientDataSet &valores)
{
    // Stays empty when no choice is marked. The star is looked for in the raw description, so this
    // needs rows that haven't gone through CheckDefaulValue.
    QString padrao;
    valores.ForEach([&] {
        if (valores["DESCRISAO"].AsString().startsWith('*'))
            padrao = ValorParaSQL(valores["VALOR"].AsString());
    });
    return padrao;
}

TField &CriarDoTipo(TnClientDataSet &dados, const TMapCampoISS &map, bool criarConsulta)
{
    const QString nome = map.NOME.AsString();
    // criarConsulta matters to type 4 alone, and type 4 may still end as type 6 when it has no
    // choices of its own.
    switch (map.TIPOCAMPO.AsInteger()) {
    case 0: return TnFisFactoryCampoISS::CriarCampoString(dados, nome, &map);
    case 1: return TnFisFactoryCampoISS::CriarCampoInteiro(dados, nome, &map);
    case 2: return TnFisFactoryCampoISS::CriarCampoValor(dados, nome, &map);
    case 3: return TnFisFactoryCampoISS::CriarCampoData(dados, nome, &map);
    case 4: return TnFisFactoryCampoISS::CriarCampoConsulta(dados, map, criarConsulta);
    case 5: return TnFisFactoryCampoISS::CriarCampoCombobox(dados, map);
    case 6: return TnFisFactoryCampoISS::CriarCampoConsultaSistema(dados, map);
    default: throw Exception(QString("O campo de ISS \"%1\" tem um tipo desconhecido: %2.").arg(nome, map.TIPOCAMPO.AsString()));
    }
}

}

TField &TnFisFactoryCampoISS::CriarCampoISS(TnClientDataSet &dados, const TMapCampoISS &map, bool criarConsulta, bool comBotao)
{
    // The first definition of a name wins: a later row with the same name changes neither its
    // label nor its events.
    if (TField *existente = dados.FindField(map.NOME.AsString()))
        return *existente;
    TField &campo = CriarDoTipo(dados, map, criarConsulta);
    TnFieldDefinicao &definicao = campo.Definicao;
    const int64_t codigo = map.CODIGOCAMPO.AsInteger();
    definicao.CaptionSeparador = map.CAPTIONSEPARADOR.AsString();
    definicao.OnChange = TnFisFactoryCampoEventoISS::PegarEventoOnChange(codigo);
    definicao.OnEnter = TnFisFactoryCampoEventoISS::PegarEventoOnEnter(codigo);
    // Without the button, OnButtonClick stays as the creator left it.
    if (comBotao)
        definicao.OnButtonClick = TnFisFactoryCampoEventoISS::PegarEventoOnButtonClick(codigo);
    // Zero or a negative value keeps the tag that the field already has.
    if (map.TAGESPECIAL.AsInteger() > 0)
        definicao.Tag = int(map.TAGESPECIAL.AsInteger());
    // Depends on the control type, which the creators settle, so it has to follow CriarDoTipo.
    definicao.CopiarValor = definicao.TipoControle == ntcComboBox || definicao.TipoControle == ntcLinkEdit;
    return campo;
}

void TnFisFactoryCampoISS::PrepararField(TField &campo, const TMapCampoISS &map)
{
    campo.DisplayLabel = map.DESCRISAO.AsString();
    campo.Definicao.Hint = map.AJUDA.AsString();
    campo.Definicao.DicListaProperty << "DisplayLabel" << "Hint";
}

TField &TnFisFactoryCampoISS::CriarCampoString(TnClientDataSet &dados, const QString &nome, const TMapCampoISS *map)
{
    return Criar(dados, nome, map, ftString, "DICTEXTO");
}

TField &TnFisFactoryCampoISS::CriarCampoInteiro(TnClientDataSet &dados, const QString &nome, const TMapCampoISS *map)
{
    return Criar(dados, nome, map, ftInteger, "DICINTEIRO5");
}

TField &TnFisFactoryCampoISS::CriarCampoValor(TnClientDataSet &dados, const QString &nome, const TMapCampoISS *map)
{
    // Rates are amounts whose format asks for more decimals.
    const int decimais = map ? int(map->FORMATO.AsString().section(';', 0, 0).section('.', 1).count(QRegularExpression("[0#]"))) : 0;
    // Counts the digits after the point in the format's first section: "#,##0.0000;-0.00" gives 4.
    // "0.00" gives 2, and so does a format without a point or a missing map, since the count is
    // held between 2 and 8.
    return Formatar(Criar(dados, nome, map, ftFMTBcd, "DICVALOR", std::clamp(decimais, 2, 8)), map);
}

TField &TnFisFactoryCampoISS::CriarCampoData(TnClientDataSet &dados, const QString &nome, const TMapCampoISS *map)
{
    TField &campo = Formatar(Criar(dados, nome, map, ftDate, "DICDATA"), map);
    // Set after Criar, so that the dictionary can't replace the control.
    campo.Definicao.TipoControle = ntcActData;
    return campo;
}

TField &TnFisFactoryCampoISS::CriarCampoCombobox(TnClientDataSet &dados, const TMapCampoISS &map)
{
    TField &campo = Criar(dados, map.NOME.AsString(), &map, ftString);
    campo.Definicao.TipoControle = ntcComboBox;
    campo.Definicao.NomesValores = PegarNomesValores(map);
    // The choices are read a second time because PegarNomesValores has already dropped the stars
    // that Padrao looks for.
    campo.DefaultExpression = Padrao(*PegarValoresConsulta(map));
    return campo;
}

TField &TnFisFactoryCampoISS::CriarCampoConsultaSistema(TnClientDataSet &dados, const TMapCampoISS &map)
{
    TField &campo = Criar(dados, map.NOME.AsString(), &map, ftString);
    nFisCamposISS::Ligar(campo, map.NOMECONSULTA.AsString(), map.LOOKUPKEYFIELD.AsString(), map.LOOKUPRESULTFIELD.AsString());
    // Compares the beginning of the name, so variants with a suffix are filtered as well.
    // TAGESPECIAL gives the kind of service here, besides becoming the field's tag in
    // CriarCampoISS.
    if (map.NOMECONSULTA.AsString().startsWith("nZovDCServicoMunicipal"))
        nFisCamposISS::FiltrarServicos(campo, nFisCamposISS::ServicosDoTipo(map.TAGESPECIAL.AsInteger()) + DoLugar(map));
    return campo;
}

TField &TnFisFactoryCampoISS::CriarCampoConsulta(TnClientDataSet &dados, const TMapCampoISS &map, bool criarConsulta)
{
    // Shared because the derived class keeps the rows after this method has returned.
    const std::shared_ptr valores = PegarValoresConsulta(map);
    // With no stored choices, a named system consultation takes over. If there is no such name
    // either, the field gets its own consultation with an empty list.
    if (valores->IsEmpty() && !Trim(map.NOMECONSULTA.AsString()).isEmpty())
        return CriarCampoConsultaSistema(dados, map);
    // Field 2365 of origin "A" gives "2365A". The action, the link and the derived class all carry
    // this suffix, and it keeps entries and exits apart, whose choices can differ.
    const QString sufixo = map.CODIGOCAMPO.AsString() + map.ORIGEMDADO.AsString();
    CriarActionFake("actTnFisDCCodigoServico" + sufixo, map.DESCRISAO.AsString());
    TField &campo = Criar(dados, map.NOME.AsString(), &map, ftString);
    nFisCamposISS::Ligar(campo, "nFisDCCodigoServico" + sufixo, "VALOR", "DESCRISAO");
    // Such a field has its link, but no consultation is derived here and no default is set.
    if (!criarConsulta)
        return campo;
    // Each time anew: another establishment has other choices.
    nFisCamposISS::DerivarConsulta("TnFisDCCodigoServico", sufixo, [&](TnClasse &classe) {
        classe.Declaracao.Caption = map.DESCRISAO.AsString();
        // The captured pointer keeps the rows alive for as long as the class can still create
        // modules.
        classe.Criar = [valores] { return std::make_unique<TnListaDeValores>(valores); };
    });
    campo.DefaultExpression = Padrao(*valores);
    return campo;
}

void TnFisFactoryCampoISS::CriarActionFake(const QString &nome, const QString &descricao)
{
    // Several layouts can ask for the same name; the first action stays, with its caption.
    if (!MenuActions().Procurar(nome))
        MenuActions().Add(
            {.Category = "Consultas", .Caption = "Códigos para " + descricao, .Name = nome, .CriarMenu = false, .ControlaDireito = false});
}

QString TnFisFactoryCampoISS::GetFiltroTipoValor(const QString &origem)
{
    // The letters are quoted for use inside "in (...)". 'T' is in all three lists, 'D' serves A
    // and B, 'E' serves A and C, 'F' serves B and C. An origin other than "A" or "B", "D"
    // included, takes the last list.
    return origem == "A" ? "'T','A','D','E'" : origem == "B" ? "'T','B','D','F'" : "'T','C','E','F'";
}

std::unique_ptr<TnClientDataSet> TnFisFactoryCampoISS::PegarValoresConsulta(const TMapCampoISS &map)
{
    QString sql = "select C.VALOR, C.DESCRISAO from CAMPOVALORESISS C where CODIGOCAMPO = :CAMPO and CODIGOVERSAO = :VERSAO";
    VariantList valores = {map.CODIGOCAMPO.AsInteger(), map.CODIGOVERSAO.AsInteger()};
    // The column's name is also the parameter's, and each value is added together with its
    // condition, so that parameters and values keep the same order. A map without these columns
    // isn't narrowed by place.
    for (const TnCampoMapa *lugar : {&map.SIGLAESTADO, &map.CODIGOMUNIC})
        if (lugar->Existe()) { // a choice without a state holds everywhere, one without a municipality in its state
            sql += QString(" and (%1 = :%1 or %1 is null or SIGLAESTADO is null)").arg(lugar->Field().FieldName);
            valores.push_back(lugar->AsVariant());
        }
    // The order by CODIGOVALOR is the one in which choices are shown, and it settles which of
    // several marked ones Padrao takes.
    return ExecutarSQL(sql + " and TIPOVALOR in (" + GetFiltroTipoValor(map.ORIGEMDADO.AsString()) + ") order by CODIGOVALOR", valores);
}

QString TnFisFactoryCampoISS::CheckDefaulValue(const TMapValorISS &valor)
{
    const QString descricao = valor.DESCRISAO.AsString();
    // The test counts as 1 or 0 characters to skip: "*Sim" becomes "Sim", and "Sim" stays whole.
    return descricao.mid(descricao.startsWith('*'));
}

std::vector<std::pair<QString, QString>> TnFisFactoryCampoISS::PegarNomesValores(const TMapCampoISS &map)
{
    std::vector<std::pair<QString, QString>> opcoes;
    const auto valores = PegarValoresConsulta(map);
    const auto &valor = valores->PegarMapper<TMapValorISS>();
    // Description first, value second: the pair holds what is shown, then what is stored.
    valores->ForEach([&] { opcoes.emplace_back(CheckDefaulValue(valor), valor.VALOR.AsString()); });
    return opcoes;
}

void TnFisFactoryCampoISS::PrepararValoresConsulta(TnClientDataSet &destino, TnClientDataSet &valores)
{
    // Rows already present are kept, so a second call doesn't double the list.
    if (!destino.IsEmpty())
        return;
    const auto &valor = valores.PegarMapper<TMapValorISS>();
    valores.ForEach([&] {
        TnEdicao edicao(destino, TnEdicao::Nova);
        destino["VALOR"] = valor.VALOR.AsString();
        destino["DESCRISAO"] = CheckDefaulValue(valor);
        edicao.Post();
    });
    // The inserts leave the last row current; the list should open on its first.
    destino.First();
}

}
