/*
 * Declares the registries, consultations and integration windows of debits and settlements,
 * building fields, queries and menus from TiposDebito and the list in Cadastros.
 * DeclararControleTributos drives it: debits are declared per registry, settlements and windows
 * per kind, and each goes to the package as a name, a declaration and, except for consultations, a
 * factory. The names contain the kind's name, and at run time the classes find their kind by it,
 * so one class serves several kinds. Modules also refer to one another by these names as text, so
 * a change to one has to be made wherever it is composed.
 */
#include "nCtrMesa_U.h"
#include "nCalcularDataVencimento.h"
#include "nCtrDMControleContabil_U.h"
#include "nCtrDMControleEstab_U.h"
#include "nCtrDMControleMultaJuro_U.h"
#include "nCtrDMControleRegra_U.h"
#include "nCtrDMCreditoBase_U.h"
#include "nCtrDMDebitoBase_U.h"
#include "nCtrDMDebitoCredito_U.h"
#include "nCtrDMIntegracaoContabil_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nCtrSConsts;

namespace nCtrMesa_U {
namespace {

// ---- the classes: each finds its kind in its name

const TnTipoDebito &TipoDe(const TnDM &modulo)
{
    // The class name has to contain the Nome of a row of TiposDebito, as the names registered
    // below do, because the result is dereferenced at once. The first match wins, so if one Nome
    // were part of another, the order of the rows would decide.
    return *std::ranges::find_if(TiposDebito, [&](const TnTipoDebito &tipo) { return modulo.ClassName().contains(tipo.Nome); });
}

QString DoDebito(const TnDMClientDataSet &debito)
{
    const char *chave = TipoDe(debito).CampoChave;
    // Built from the current row, so it changes as the dataset moves: company 1 and debit 25 give
    // CODIGOEMPRESA = 1 and the kind's key column = 25.
    return Format("CODIGOEMPRESA = %d and %s = %d", {debito.Campo("CODIGOEMPRESA").AsInteger(), chave, debito.Campo(chave).AsInteger()});
}

class TnDebito : public nCtrDMDebitoBase_U::TnCtrDMDebitoBase {
public:
    QString GetOrigemDebito() const override { return TipoDe(*this).OrigemDebito; }
    QString GetNomeCampoChaveDebito() const override { return TipoDe(*this).CampoChave; }
    QString GetNomeTabelaDebito() const override { return TipoDe(*this).TabelaDebito(); }
    bool PossuiCredito() override { return PegarTemRegistro(Tipo().TabelaCredito(), DoDebito(*this)); }

    void CriarButtonsProcesso(TnFormulario &form) override
    {
        if (Tipo().TemPrevisao())
            CriarBotao(form, "Multa e Juros", "Calcular a multa e os juros até uma data", "Ctrl+M", [this] { CalcularMultaJuro(); });
    }

private:
    void CalcularMultaJuro()
    {
        const auto processo = ExigirDMNovo<TnDMPowerParam>("TnCtrDPCalcularMultaJuro");
        processo->Param("pCodigoEmpresa") = Empresa();
        processo->Param("pCodigoEstab") = Estab();
        processo->Param("pTipo") = Tipo().Tipo;
        processo->Param("pChaveDebito") = ChaveDebito();
        // These four identify the debit and were filled from the current record, so they are
        // locked; the payment date is left for the person to give.
        for (const char *dado : {"pCodigoEmpresa", "pCodigoEstab", "pTipo", "pChaveDebito"})
            processo->EdEnabledField(dado, false);
        processo->FecharDepoisExecutar = true;
        ShowModal(*processo);
        // The process writes the forecast straight to the table, so the record has to be read
        // again to show it.
        Refresh();
    }
};

class TnCredito : public nCtrDMCreditoBase_U::TnCtrDMCreditoBase {
public:
    void DataModuleCreate() override
    {
        // Set before the inherited creation, so that it already runs with the kind known.
        TipoCredito = TipoDe(*this).Tipo;
        TnCtrDMCreditoBase::DataModuleCreate();
    }
};

class TnCreditosDoDebito : public nCtrDMDebitoCredito_U::TnCtrDMDebitoCredito {
public:
    QString GetSQLCredito() const override
    {
        // The key column has another name in each kind; the alias CHAVEDEBITO gives the
        // settlements one common name for it.
        const TnTipoDebito &tipo = TipoDe(*this);
        return QString("select C.*, C.%1 CHAVEDEBITO from %2 C where %3 order by SEQ")
            .arg(tipo.CampoChave, tipo.TabelaCredito(), DoDebito(*this));
    }
};

// The argument is a pointer to a member of TnTipoDebito, so the same class answers with the origin
// of debits or of settlements. DeclararJanelas picks the member when it registers the window.
template <const char *TnTipoDebito::*Origem> class TnContabil : public nCtrDMIntegracaoContabil_U::TnCtrDMIntegracaoContabil {
public:
    QString GetOrigem() const override { return TipoDe(*this).*Origem; }
};

// ---- their declarations

using TnCampo = TnDeclaracao::TnCampoDeclarado;
using TnCampos = std::vector<TnCampo>;

TnCampos operator+(TnCampos uns, const TnCampos &outros)
{
    uns.insert(uns.end(), outros.begin(), outros.end());
    return uns;
}
// The fields are built before the condition is looked at, as arguments are, so the expressions
// passed in must be valid even for kinds that end up without them.
TnCampos Se(bool condicao, TnCampos campos) { return condicao ? campos : TnCampos(); }

TnCampo Campo(const QString &nome, const char *rotulo, TnPropriedades outras = {})
{
    outras.push_back({"DisplayLabel", rotulo});
    return {nome, outras};
}
// Hidden from the person but still selected, since Ligar puts each declared field in the query.
TnCampo Oculto(const QString &nome, TnPropriedades outras = {})
{
    outras.push_back({"Visible", false});
    return {nome, outras};
}

const TnPropriedade Exigido{"Required", true}, Fixo{"Enabled", false}, Numerado{"AutoIncrementar", true}, Positivo{"MinValue", 0};
const TnPropriedade Inteiro{"Tipo", "TnIntegerField"}, Data{"Tipo", "TnDateField"}, Valor{"Dicionario", "DICVALOR"};
// DeclararDebito gives a new debit the default 1, which is the first of these situations.
const TnPropriedade Combo{"TipoControle", "ntcComboBox"},
    Situacoes{"NomesValores", VariantList{"Em Aberto=1", "Parcialmente Quitado=2", "Quitado=3"}};
const TnCampos Dono = {Oculto("CODIGOEMPRESA"), Oculto("CODIGOESTAB")};
const TnCampo TabelaContabil{"CODIGOTABCTBCTR", {{"Dicionario", "CODIGOTABCTBCTR"}}};
constexpr char DoEstab[] = "CodigoEmpresa;CodigoEstab", DoPeriodo[] = "CodigoEmpresa;CodigoEstab;DataLctoCtr_MAIORIGUAL";

/// A registry of debits. Those of one kind differ by what their type column may hold.
struct TnCadastro {
    // Picks the row of TiposDebito. Sufixo goes into the class names and keeps several registries
    // of one kind apart; Devedor goes into the title.
    TTipoCreditoInterno Tipo;
    const char *Sufixo = "", *Devedor = "";
    std::vector<int> Tipos;
    TnCampos Quem, Parcelas; ///< before the period, and before the debit's value
};

std::vector<TnCadastro> Cadastros()
{
    const TnCampos apurado = {Campo("VALORREAL", "Valor Apurado", {Positivo}), Campo("VALORINDEVIDO", "Valor Indevido", {Positivo})};
    const TnCampos gps = {Campo("VALORSEGURADO", "Segurados"),
                          Campo("VALOREMPRESA", "Empresa"),
                          Campo("VALORTERCEIRO", "Outras Entidades"),
                          Campo("VALORDEDUCAO", "Deduções"),
                          Campo("VALORCOMPENSACAOMOBRA", "Compensação de Mão de Obra"),
                          Campo("VALORCOMPENSACAO", "Compensação")};
    const TnCampos funcionario = {Campo("CODIGOFUNCCONTR", "Contrato do Funcionário")}, terceiro = {Campo("CODIGOTERC", "Terceiro")};
    // Within a kind no type number appears in two registries, so a debit shows in one of them
    // only: for tciGPS, 5 and 6 belong to Func, 7 and 8 to Terc and the others to Empresa. Values
    // left out at the end of a row keep their defaults.
    return {{tciFederal, "", "", {}, {}, apurado},
            {tciEstadual},
            {tciMunicipal},
            {tciSindical, "Empresa", " da Empresa", {1}, {}, apurado},
            {tciSindical, "Func", " de Funcionários", {2}, {}, apurado},
            {tciSindical, "Terc", " de Terceiros", {3}, terceiro, apurado},
            {tciGPS, "Empresa", " da Empresa", {1, 2, 3, 4, 9, 10, 11}, {}, gps},
            {tciGPS, "Func", " de Funcionários", {5, 6}, funcionario, gps},
            {tciGPS, "Terc", " de Terceiros", {7, 8}, terceiro, gps},
            {tciFGTS},
            {tciFolhaPagamento, "", "", {}, funcionario}};
}

QString Titulo(const char *oQue, const TnTipoDebito &tipo)
{
    // Depends on the order of the enumeration: kinds up to tciSindical follow the word directly,
    // later ones are joined with de. A kind inserted in the middle needs its wording checked here.
    return oQue + QString(tipo.Tipo <= tciSindical ? " " : " de ") + TTipoCreditoInternoHelper::DescricaoPlural(tipo.Tipo);
}

/// Without a menu it is only a right.
TnDeclaracao Declaracao(int tipoObjeto, const QString &caption, const char *menu, TnCampos campos, bool noMenu = true)
{
    TnDeclaracao declaracao{.Caption = caption, .TipoObjeto = tipoObjeto};
    declaracao.Menus = {{.Caption = caption,
                         .Category = QString("02 Movimentos\\30 Controle de Tributos\\") + menu,
                         .Modulo = {npmnCtr, npmnFis, npmnArq},
                         .CriarMenu = noMenu}};
    declaracao.Fields = std::move(campos);
    return declaracao;
}

void Ligar(TnDeclaracao &declaracao, const QString &tabela, const QString &chave, const char *selecao, const QString &condicao = {})
{
    // The columns come from the declared fields, so these have to be in place before this is
    // called.
    QStringList colunas;
    for (const TnCampo &campo : declaracao.Fields)
        colunas << "t_t." + campo.Nome;
    if (declaracao.TipoObjeto == 2) // one looks rows up in a list, and picks one there
        declaracao.TipoForm = ntfConGrid;
    declaracao.ChavePrimaria = chave;
    declaracao.VerificaSelecao = selecao;
    // The condition comes without the word where and names its columns with t_t. In the order, the
    // first key column gets its prefix from the text and the others from the separator, so A;B
    // becomes t_t.A, t_t.B.
    declaracao.CommandText = QString("select %1 from %2 t_t %3order by t_t.%4")
                                 .arg(colunas.join(", "), tabela, TemDados("where ", condicao, " "), SepararNomes(chave).join(", t_t."));
}

TnCampos Imposto(const TnTipoDebito &tipo, const TnPropriedade &propriedade)
{
    return Se(tipo.TemImposto(), {Campo("CODIGOIMPOSTO", "Imposto", {propriedade}), Campo("VARIACAOIMPOSTO", "Variação", {propriedade})});
}

/// A consultation has the rows of all registries of its kind, or with a condition those of one.
void DeclararConsulta(TnPacote &pacote, const TnTipoDebito &tipo, const QString &sufixo, const QString &cadastro, const QString &condicao)
{
    TnDeclaracao consulta =
        Declaracao(2, Titulo("Débitos", tipo), "00 Consultas",
                   Dono + TnCampos{Campo(tipo.CampoChave, "Número")} + Imposto(tipo, Inteiro)
                       + TnCampos{Campo("DATALCTOCTR", "Início do Período"), Campo("DATAVENCIMENTO", "Vencimento"),
                                  Campo("VALORDEBITO", "Valor"), Campo("SITUACAODEBITO", "Situação", {Combo, Situacoes})},
                   false);
    // Any establishment may settle a debit of the payroll.
    Ligar(consulta, tipo.TabelaDebito(), QString("CODIGOEMPRESA;") + tipo.CampoChave, tipo.TemImposto() ? DoEstab : "CodigoEmpresa",
          condicao);
    consulta.CadCons = cadastro;
    consulta.Menus.front().ControlaDireito = false;
    pacote.Registrar({QString("TnCtrDCDebito") + tipo.Nome + sufixo, consulta});
}

void DeclararDebito(TnPacote &pacote, const TnCadastro &cadastro)
{
    const TnTipoDebito &tipo = TipoDebito(cadastro.Tipo);
    TnCampos doTipo;
    QString condicao;
    // A kind with a type column needs at least one number in Tipos, since the first is the
    // default. For 5 and 6 the registry lists only rows of these types and its constraint accepts
    // no others, so a saved debit cannot drop out of its own registry. With a single type the
    // field is hidden and the default fills it.
    if (tipo.CampoTipo()) {
        QStringList tipos;
        for (const int numero : cadastro.Tipos)
            tipos << QString::number(numero);
        condicao = QString("t_t.%1 in (%2)").arg(tipo.CampoTipo(), tipos.join(", "));
        doTipo = {Campo(tipo.CampoTipo(), "Tipo",
                        {Exigido,
                         {"Visible", tipos.size() > 1},
                         {"DefaultExpression", tipos.front()},
                         {"CustomConstraint", "x in (" + tipos.join(", ") + ")"},
                         {"ConstraintErrorMessage", "Neste cadastro o tipo deve ser um destes: " + tipos.join(", ") + "."}})};
    }
    // The order of the sum is the order of the fields. The situation and the forecast cannot be
    // typed, because TnCtrDPVerificarSituacaoDebito and TnCtrDPCalcularMultaJuro write them.
    const TnCampos campos = Dono + TnCampos{Campo(tipo.CampoChave, "Número", {Exigido, Numerado})} + doTipo + cadastro.Quem
        + Imposto(tipo, Exigido) + TnCampos{Campo("DATALCTOCTR", "Início do Período", {Exigido})}
        + Se(tipo.TemImposto(), {Campo("DATAFINAL", "Fim do Período", {Exigido})})
        + TnCampos{Campo("DATAVENCIMENTO", "Vencimento", {Exigido})} + cadastro.Parcelas
        + TnCampos{Campo("VALORDEBITO", "Valor do Débito"), TabelaContabil}
        + Se(tipo.Tipo != tciSindical, {Campo("OBSERVDEBITO", "Observação")})
        + TnCampos{Campo("SITUACAODEBITO", "Situação", {Combo, Situacoes, Fixo, {"DefaultExpression", "1"}})}
        + Se(tipo.TemPrevisao(),
             {Campo("DATAPREV", "Pagamento em", {Fixo, {"CaptionSeparador", "Previsão de Acréscimos"}}),
              Campo("PREVVALORMULTA", "Multa", {Fixo}), Campo("PREVVALORJUROS", "Juros", {Fixo})})
        + Se(tipo.Tipo == tciSindical, {Campo("PREVVALORCORRECAO", "Correção", {Fixo})})
        + TnCampos{Oculto("CHAVEORIGEM"), Oculto("CODIGOPROTOCOLO"), Oculto("CODIGOUSUARIO"), Oculto("DATAHORADEBITO"),
                   Oculto("ORIGEMDADO")};

    const QString nome = QString("TnCtrDMDebito") + tipo.Nome + cadastro.Sufixo;
    TnDeclaracao debito = Declaracao(1, Titulo("Débitos", tipo) + cadastro.Devedor, "10 Débitos", campos);
    Ligar(debito, tipo.TabelaDebito(), QString("CODIGOEMPRESA;") + tipo.CampoChave, DoPeriodo, condicao);
    // Registry and consultation name each other: this has to equal the name that DeclararConsulta
    // composes from the same kind and suffix.
    debito.CadCons = QString("TnCtrDCDebito") + tipo.Nome + cadastro.Sufixo;
    debito.Menus.front().Index = tipo.Tipo;
    pacote.Registrar({nome, debito, FabricarDM<TnDebito>});
    DeclararConsulta(pacote, tipo, cadastro.Sufixo, nome, condicao);
}

void DeclararCredito(TnPacote &pacote, const TnTipoDebito &tipo)
{
    const QString nome = tipo.Nome, chave = QString("CODIGOEMPRESA;%1;SEQ").arg(tipo.CampoChave);
    // For kinds without a tax the link leaves the establishment out, so that a settlement can
    // point to a debit of another establishment of the company. The lookup name carries no suffix,
    // because a settlement may belong to a debit of whichever registry of the kind.
    const TnCampo debito =
        Campo(tipo.CampoChave, "Número",
              {Exigido,
               {"TipoControle", "ntcLinkEdit"},
               {"LinkKeyFields", QString(tipo.TemImposto() ? "CODIGOEMPRESA;CODIGOESTAB;" : "CODIGOEMPRESA;") + tipo.CampoChave},
               {"LinkLookupDataSetNome", "TnCtrDCDebito" + nome},
               {"LinkLookupResultField", "DATALCTOCTR"},
               {"LinkLookupTexto", "Período de {DATALCTOCTR}"}});
    const TnCampos pagamento = TnCampos{Campo("SEQ", "Crédito", {Exigido, Numerado, Fixo}),
                                        Campo("DATAPAGAMENTO", "Data do Pagamento", {Exigido}), Campo("VALORCREDITO", "Valor do Crédito")}
        + Se(tipo.TemImposto(), {Campo("VALORMULTA", "Multa", {Positivo}), Campo("VALORJUROS", "Juros", {Positivo})});

    TnDeclaracao credito = Declaracao(1, Titulo("Créditos", tipo), "20 Créditos",
                                      Dono + TnCampos{debito} + pagamento
                                          + TnCampos{TabelaContabil, Campo("OBSERVCREDITO", "Observação"), Oculto("DATALCTOCTR"),
                                                     Oculto("CODIGOUSUARIO"), Oculto("DATAHORACREDITO"), Oculto("ORIGEMDADO")});
    // DoPeriodo selects by DATALCTOCTR, which is why the settlement declares that column although
    // it is hidden.
    Ligar(credito, tipo.TabelaCredito(), chave, DoPeriodo);
    credito.CadCons = "TnCtrDCCredito" + nome;
    credito.Menus.front().Index = tipo.Tipo;
    pacote.Registrar({"TnCtrDMCredito" + nome, credito, FabricarDM<TnCredito>});

    TnDeclaracao consulta =
        Declaracao(2, credito.Caption, "00 Consultas", Dono + TnCampos{Campo(tipo.CampoChave, "Débito")} + pagamento, false);
    Ligar(consulta, tipo.TabelaCredito(), chave, DoEstab);
    consulta.CadCons = "TnCtrDMCredito" + nome;
    consulta.Menus.front().ControlaDireito = false;
    pacote.Registrar({credito.CadCons, consulta});
    // The link above needs a consultation without a suffix. A kind with a single registry already
    // got it from DeclararDebito; one split by type has only suffixed ones, so this adds one with
    // the rows of them all. Registries of such a kind therefore need a suffix, or the name would
    // be registered twice.
    if (tipo.CampoTipo())
        DeclararConsulta(pacote, tipo, {}, {}, {});
}

void DeclararJanelas(TnPacote &pacote, const TnTipoDebito &tipo)
{
    // These windows do not go through Ligar and get no CommandText, so the fields bring their own
    // type or dictionary entry.
    const TnCampos dono = {Oculto("CODIGOEMPRESA", {Inteiro}), Oculto("CODIGOESTAB", {Inteiro})};
    const TnCampos debito = dono + TnCampos{Campo(tipo.CampoChave, "Número", {Inteiro})} + Imposto(tipo, Inteiro)
        + TnCampos{Campo("DATAVENCIMENTO", "Vencimento", {Data}), Campo("VALORDEBITO", "Valor", {Valor})};
    const TnCampos credito = dono
        + TnCampos{Campo("CHAVEDEBITO", "Débito", {Inteiro}), Campo("SEQ", "Crédito", {Inteiro}),
                   Campo("DATAPAGAMENTO", "Data do Pagamento", {Data}), Campo("VALORCREDITO", "Valor", {Valor})};
    const auto declarar = [&](const char *classe, const char *titulo, const TnCampos &campos, auto criar) {
        // The kind's name replaces %1 in the class name, and TipoDe later finds the kind by it.
        pacote.Registrar({QString(classe).arg(tipo.Nome), Declaracao(2, Titulo(titulo, tipo), "30 Integrações", campos, false), criar});
    };
    declarar("TnCtrDMDebito%1Credito", "Créditos dos Débitos", debito, FabricarDM<TnCreditosDoDebito>);
    declarar("TnCtrDMDebito%1Contabil", "Contabilização dos Débitos", debito, FabricarDM<TnContabil<&TnTipoDebito::OrigemDebito>>);
    declarar("TnCtrDMCredito%1Contabil", "Contabilização dos Créditos", credito, FabricarDM<TnContabil<&TnTipoDebito::OrigemCredito>>);
}

// ---- the suggestions of a debit's dates

void DeclararFuncoes(TnPacote &pacote)
{
    // QStringList::value gives an empty string for a position that is not there, so a call with
    // too few arguments does not read past the list.
    const auto numero = [](const QStringList &argumentos, int posicao) { return VarToIntDef(argumentos.value(posicao)); };
    // A date that could not be worked out becomes a null value instead of a zero date.
    const auto ouNula = [](TDateTime data) { return data ? Variant(data) : Variant(); };
    const std::pair<QString, TnFieldExpressionFunctions::Funcao> funcoes[] = {
        {"TABELAFERIADO",
         [=](const QStringList &a) -> Variant {
             return PegarValorCampo("ESTAB", "CODIGOTABFERIADO", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB",
                                    {numero(a, 0), numero(a, 1)})
                 .AsInteger();
         }},
        {"SUGERIRDATAFINALDEBITO",
         [=](const QStringList &a) { return ouNula(SugerirDataFinalDebito(numero(a, 0), numero(a, 1), StrToDateDef(a.value(2)))); }},
        {"CALCULARDATAVENCIMENTO", [=](const QStringList &a) {
             return ouNula(
                 CalcularDataVencimento(numero(a, 0), numero(a, 1), numero(a, 2), StrToDateDef(a.value(3)), false, int(numero(a, 5))));
         }}};
    for (const auto &[nome, funcao] : funcoes) {
        FieldExpressionFunctions().RegisterFunction(nome, funcao);
        // The registration would otherwise outlive the package whose code it calls. The name is
        // captured by copy, because the local array is gone by the time this runs.
        pacote.AoSair([nome] { FieldExpressionFunctions().UnregisterFunction(nome); });
    }
}

}

void DeclararControleTributos(TnPacote &pacote)
{
    for (const TnCadastro &cadastro : Cadastros())
        DeclararDebito(pacote, cadastro);
    // Runs per kind, not per registry: tciSindical has three registries of debits but one of
    // settlements.
    for (const TnTipoDebito &tipo : TiposDebito) {
        DeclararCredito(pacote, tipo);
        DeclararJanelas(pacote, tipo);
    }
    DeclararFuncoes(pacote);
    nCtrDMControleEstab_U::RegistrarControleEstab();
    nCtrDMControleContabil_U::RegistrarControleContabil();
    nCtrDMControleRegra_U::RegistrarControleRegra();
    nCtrDMControleMultaJuro_U::RegistrarControleMultaJuro();
}

}
