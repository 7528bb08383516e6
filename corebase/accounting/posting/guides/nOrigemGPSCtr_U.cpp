/*
 * Turns the debits of DEBITOGPS into printed guides. Gerar runs one select, built by Selecao from
 * the report's parameters, and walks its rows; GerarGuia fills the inherited fields from one row
 * and adds the guide when its total is above zero. Those fields are shared by the filling methods
 * and reused from row to row, so each guide starts with Limpar, and TipoGPS must be set before the
 * contributor and the values, which branch on it. Debits that the eSocial made void leave a notice
 * in Avisos instead of a guide.
 */
#include "nOrigemGPSCtr_U.h"
#include "nControleMultaJuro.h"
#include "nDMReport.h"
#include "nDateUtil.h"
#include "nListaEstabAtiva.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilInscr.h"

namespace nOrigemGPSCtr_U {
namespace {

// ---- who can stand on a guide. The selection has the same columns for each: ESTAB_NOME, OUTRA_NOME …

constexpr char Estab[] = "ESTAB", OutraEmpresa[] = "OUTRA", Funcionario[] = "FUNC", Terceiro[] = "TERC";
// Position ties these names to the lists below: the nth name becomes the alias of the nth
// expression in each of them. A column added here needs an expression at the same place in all
// four lists, or the later aliases shift.
constexpr char Colunas[] = "CODIGO;NOME;LOGRAD;ENDER;NUMERO;COMPL;INSCR;BAIRRO;CEP;MUNIC;UF;DDD;FONE";
// ESTAB_CODIGO is the company's code, not the establishment's, since the name beside it is the
// company's too.
constexpr std::pair<const char *, const char *> Contribuintes[] = {
    {Estab,
     "DS.CODIGOEMPRESA;EM.NOMEEMPRESA;EL.DESCRTIPOLOGRAD;E.ENDERECOESTAB;E.NUMENDERESTAB;E.COMPLENDERESTAB;E.INSCRFEDERAL;"
     "E.BAIRROENDERESTAB;E.CEPENDERESTAB;EC.NOMEMUNIC;E.SIGLAESTADO;E.DDDFONE;E.NUMEROFONE"},
    {OutraEmpresa,
     "DS.CODIGOOUTEMP;O.NOMEOUTEMP;OL.DESCRTIPOLOGRAD;O.ENDEROUTEMP;O.NUMEROENDER;O.COMPLENDER;O.INSCRFEDERAL;"
     "O.BAIRROOUTEMP;O.CEP;OC.NOMEMUNIC;O.SIGLAESTADO;O.DDDFONE;O.NUMEROFONE"},
    {Funcionario,
     "DS.CODIGOFUNCCONTR;F.NOMEFUNC;FL.DESCRTIPOLOGRAD;F.ENDERFUNC;F.NUMEROENDER;F.COMPLENDER;F.NUMEROINSCRINSS;"
     "F.BAIRROFUNC;F.CEPFUNC;FC.NOMEMUNIC;F.SIGLAESTADO;F.DDDFONE;F.NUMEROFONE"},
    {Terceiro,
     "DS.CODIGOTERC;T.NOMETERC;T.LOGRADTERC;T.ENDERTERC;T.NUMEROENDER;T.COMPLENDER;T.NUMEROINSCRINSS;"
     "T.BAIRROTERC;T.CEPTERC;TC.NOMEMUNIC;T.SIGLAESTADO;T.DDDFONE;T.NUMEROFONE"},
};

// The joins are all left ones because a debit has only some of these contributors. Select's
// callers demand the one they need through the condition.
constexpr char Tabelas[] = R"(
    from DEBITOGPS DS
    left join EMPRESA EM on EM.CODIGOEMPRESA = DS.CODIGOEMPRESA
    left join ESTAB E on E.CODIGOEMPRESA = DS.CODIGOEMPRESA and E.CODIGOESTAB = DS.CODIGOESTAB
    left join TIPOLOGRADOURO EL on EL.CODIGOTIPOLOGRAD = E.CODIGOTIPOLOGRAD
    left join MUNICIPIO EC on EC.SIGLAESTADO = E.SIGLAESTADO and EC.CODIGOMUNIC = E.CODIGOMUNIC
    left join OUTRAEMPEMP OE on OE.CODIGOEMPRESA = DS.CODIGOEMPRESA and OE.CODIGOOUTEMP = DS.CODIGOOUTEMP
    left join OUTRAEMPRESA O on O.CODIGOOUTEMP = DS.CODIGOOUTEMP
    left join TIPOLOGRADOURO OL on OL.CODIGOTIPOLOGRAD = O.CODIGOTIPOLOGRAD
    left join MUNICIPIO OC on OC.SIGLAESTADO = O.SIGLAESTADO and OC.CODIGOMUNIC = O.CODIGOMUNIC
    left join FUNCIONARIO F on F.CODIGOEMPRESA = DS.CODIGOEMPRESA and F.CODIGOFUNCCONTR = DS.CODIGOFUNCCONTR
    left join TIPOLOGRADOURO FL on FL.CODIGOTIPOLOGRAD = F.CODIGOTIPOLOGRAD
    left join MUNICIPIO FC on FC.SIGLAESTADO = F.SIGLAESTADO and FC.CODIGOMUNIC = F.CODIGOMUNIC
    left join TERCEIRO T on T.CODIGOTERC = DS.CODIGOTERC
    left join MUNICIPIO TC on TC.SIGLAESTADO = T.SIGLAESTADO and TC.CODIGOMUNIC = T.CODIGOMUNIC)";

QString Select(const QString &condicao)
{
    // ESTAB_TIPOINSCR is added by hand, as only the establishment has it; Ordem sorts by it.
    QString sql = "select DS.*, OE.TIPOOUTEMP, OE.TIPOOBRA, OE.OUTRASINF, OE.GPSRECEBIMENTOS, E.TIPOINSCR ESTAB_TIPOINSCR";
    const QStringList nomes = SepararNomes(Colunas);
    // The counter starts again for each contributor, so the first expressions become
    // "DS.CODIGOEMPRESA ESTAB_CODIGO" and "DS.CODIGOOUTEMP OUTRA_CODIGO".
    for (const auto &[quem, origens] : Contribuintes)
        for (int i = 0; const QString &origem : SepararNomes(origens))
            sql += QString(", %1 %2_%3").arg(origem, quem, nomes[i++]);
    return sql + Tabelas + " where " + condicao;
}

/// What of a contributor goes on the guide.
enum TnParte {
    // These are bits, so one step can ask for several parts.
    ptNome = 1,
    ptEndereco = 2, ///< with the telephone
    ptInscricao = 4,
    ptTudo = ptNome | ptEndereco | ptInscricao,
    // Not part of ptTudo: a step that wants the second name has to add it.
    ptSegundoNome = 8,
};
using TnPassos = std::vector<std::pair<const char *, int>>;

constexpr int Obra = 1, Tomador = 2; // TIPOOUTEMP

/// Later steps write over earlier ones.
TnPassos PassosDe(const TnClientDataSet &debito)
{
    // The kind of work is read only for a building site and is 0 for anyone else, so a test such
    // as obra == 2 already implies a site.
    const int64_t outra = debito["TIPOOUTEMP"].AsInteger(), obra = outra == Obra ? debito["TIPOOBRA"].AsInteger() : 0;
    switch (debito["TIPOGPS"].AsInteger()) {
    case 1:
    case 2:
    case 9:
    case 10:
        // The establishment fills everything first, then the other company replaces what it must.
        // With a site of kind 3, the name stays the establishment's, while address and inscription
        // become the site's and its name goes to the second line. Kind 4 replaces everything and
        // sets no second name.
        return {{Estab, ptTudo},
                {OutraEmpresa,
                 obra == 1 || obra == 3              ? ptEndereco | ptInscricao | ptSegundoNome
                     : obra == 2 || outra == Tomador ? ptSegundoNome
                     : obra == 4                     ? ptTudo
                                                     : 0}};
    case 3:
    case 11:
        // Without another company, or with one of these two codes, the guide is the
        // establishment's alone.
        if (outra == 0 || InIntArray(debito["CODIGOIMPOSTO"].AsInteger(), {2607, 2615}))
            return {{Estab, ptTudo}};
        if (obra == 4)
            return {{Estab, ptTudo}, {OutraEmpresa, ptSegundoNome}};
        // A site of a kind outside 1 to 4 gets no step at all, so no contributor is filled in; the
        // guide itself is still made.
        if (outra == Obra && (obra < 1 || obra > 4))
            return {};
        // Reached by site kinds 1 to 3 and by other companies that are no site: here the other
        // company is the main contributor and the establishment the second name.
        return {{OutraEmpresa, ptTudo}, {Estab, ptSegundoNome}};
    case 4: return {{Estab, ptTudo}, {OutraEmpresa, ptSegundoNome | (debito["GPSRECEBIMENTOS"].AsInteger() == 2 ? ptInscricao : 0)}};
    case 5:
    // The employee's name is put on the second line too, then replaced by the company's. It stays
    // only where the company's name is null, because Preencher skips a null second name.
    case 6: return {{Funcionario, ptTudo | ptSegundoNome}, {Estab, ptSegundoNome}};
    case 7:
    case 8: return {{Terceiro, ptTudo}};
    default: return {};
    }
}

/// The thirteenth salary has a month of its own.
QString Competencia(const TnClientDataSet &debito)
{
    // For May 2023 the types 2, 6 and 8 give "13/2023", the others "05/2023".
    const TDateTime data = debito["DATALCTOCTR"].AsDateTime();
    return InIntArray(debito["TIPOGPS"].AsInteger(), {2, 6, 8}) ? "13/" + FormatDateTime("yyyy", data) : FormatDateTime("mm/yyyy", data);
}

}

// ---- the selection

QString TnOrigemGPSCtr::Texto(const QString &parametro) const
{
    const auto item = npqPowerParam->ParamUnCheck(parametro);
    return item ? Trim(item->AsString()) : QString();
}

// The default is what tells an absent parameter from one set to 0: pImpGPSPaga counts as 1 when
// the report lacks it.
int64_t TnOrigemGPSCtr::Numero(const QString &parametro, int64_t padrao) const { return VarToIntDef(Texto(parametro), padrao); }

TDateTime TnOrigemGPSCtr::Data(const QString &parametro) const
{
    // An absent parameter gives an empty date, which the callers test as false to leave out the
    // limit.
    const auto item = npqPowerParam->ParamUnCheck(parametro);
    return item ? item->AsDate() : TDateTime();
}

QString TnOrigemGPSCtr::Ordem() const
{
    // The parameter's number is the index here. 0 and numbers past the end give an empty text
    // through value(). The names are the aliases of the outer select, so they hold for both halves
    // of the union.
    const QStringList ordens = {{},           "CODIGOEMPRESA", "ESTAB_NOME",
                                "CODIGOTERC", "TERC_NOME",     "ESTAB_TIPOINSCR, CODIGOEMPRESA, ESTAB_INSCR, OUTRA_INSCR"};
    // The pair counts only when pOrdenacao is absent and both of its parameters exist. With
    // pFiltroTipoGPS at 7 and pOrdenacaoUm at 4, the guides are sorted by TERC_NOME.
    const bool dupla = !npqPowerParam->ParamExists("pOrdenacao") && npqPowerParam->ParamExists("pOrdenacaoUm")
        && npqPowerParam->ParamExists("pOrdenacaoDois");
    const int64_t ordem = Numero(!dupla ? "pOrdenacao" : Numero("pFiltroTipoGPS") == 7 ? "pOrdenacaoUm" : "pOrdenacaoDois");
    return TemDados(" order by ", ordens.value(ordem), ", TIPOGPS");
}

QString TnOrigemGPSCtr::Selecao() const
{
    const auto lista = [this](const QString &coluna, const QString &parametro, TnTipoInclusao tipo = ntiNumero) {
        return FilterInterval("DS." + coluna, Texto(parametro), true, tipo);
    };
    // Conditions for both halves of the union; those on companies or third parties stay in their
    // own half.
    QString comum = lista("TIPOGPS", "pFiltroTipoGPS") + lista("CHAVEDEBITOGPS", "pChaveDebitoGPS");
    if (const TDateTime de = Data("pDataInicial"))
        comum += " and DS.DATALCTOCTR >= " + ValorParaSQL(de, ftDate);
    if (const TDateTime ate = Data("pDataFinal"))
        comum += " and DS.DATALCTOCTR <= " + ValorParaSQL(ate, ftDate);
    if (Numero("pImpGPSPaga", 1) != 1)
        comum += " and DS.SITUACAODEBITO = 1";
    // An absent parameter counts as 0 too. The coalesce keeps debits whose FORMADEBITO is null,
    // which a plain <> 1 would drop.
    if (Numero("pImpInferior") == 0)
        comum += " and coalesce(DS.FORMADEBITO, 0) <> 1";
    // A tax is identified by code and variation together, so one without the other doesn't limit
    // anything.
    if (!Texto("pCodigoImposto").isEmpty() && !Texto("pVariacaoImposto").isEmpty())
        comum +=
            QString(" and DS.CODIGOIMPOSTO = %1 and DS.VARIACAOIMPOSTO = %2").arg(Numero("pCodigoImposto")).arg(Numero("pVariacaoImposto"));

    const int64_t grupo = npqPowerParam->EdEnabledField("pCodigoGrupoProc") ? Numero("pCodigoGrupoProc") : 0;
    // This half takes debits without a third party, the other one debits without a company. No
    // debit can be in both, so "union all" brings no duplicates.
    const QString deEmpresas = "DS.CODIGOTERC is null and E.CODIGOESTAB is not null"
        + FiltroInclusion("DS.CODIGOEMPRESA", EmpresasGrupoCalculo(grupo, Texto("pCodigoEmpresa")))
        + lista("CODIGOEMPRESA", "pCodigoEmpresa") + lista("CODIGOESTAB", "pCodigoEstab") + lista("CLASSIFORGAN", "pClassifOrgan", ntiTexto)
        + lista("CODIGOOUTEMP", "pCodigoOutEmp") + lista("CODIGOFUNCCONTR", "pCodigoFuncContr");
    const QString deTerceiros =
        "DS.CODIGOEMPRESA is null and DS.CODIGOESTAB is null and T.CODIGOTERC is not null" + lista("CODIGOTERC", "pCodigoTerc");
    // The outer select lets the order apply to the whole union and use its aliases.
    return "select * from (" + Select(deEmpresas + comum) + " union all " + Select(deTerceiros + comum) + ") G" + Ordem();
}

bool TnOrigemGPSCtr::Gerar()
{
    const auto debitos = ExecutarSQL(Selecao());
    TnClientDataSet &debito = *debitos;
    // Reads the row where the cursor stands at the time of the call, so the same function serves
    // both passes.
    const auto chave = [&](const char *coluna) {
        return std::tuple{debito["CODIGOEMPRESA"].AsInteger(), debito[coluna].AsInteger(), debito["DATALCTOCTR"].AsDateTime()};
    };
    std::set<std::tuple<int64_t, int64_t, TDateTime>> acumuladores;
    // A first pass over the whole selection is needed, because a debit can come before the one
    // that it was accumulated in.
    if (Numero("pImpInferior") == 2)
        debito.EmTodas([&] { acumuladores.insert(chave("CHAVEDEBITOGPS")); });

    for (debito.First(); !debito.Eof(); debito.Next()) {
        if (!VerificarValidadeGPS(QString::number(debito["CODIGOEMPRESA"].AsInteger()), debito["DATALCTOCTR"].AsDateTime()))
            continue;
        // Skipped only if the accumulating debit is itself selected, for the same company and
        // date. A debit with CHAVEACUM 40 is left out when debit 40 has its date, and printed when
        // debit 40 belongs to another month.
        if (!debito["CHAVEACUM"].IsNull() && acumuladores.contains(chave("CHAVEACUM")))
            continue;
        GerarGuia(debito);
        // Runs for each debit that passed the two checks, even if GerarGuia added no guide because
        // its total was not above zero.
        PassarFiltro(debito);
    }
    return !cdsDados->IsEmpty();
}

// ---- one guide

void TnOrigemGPSCtr::GerarGuia(const TnClientDataSet &debito)
{
    Limpar();
    OutrasInf.clear();
    CodigoEmpresa = QString::number(debito["CODIGOEMPRESA"].AsInteger());
    CodigoEstab = QString::number(debito["CODIGOESTAB"].AsInteger());
    TipoGPS = debito["TIPOGPS"].AsInteger();
    DataVcto = debito["DATAVENCIMENTO"].AsDateTime();
    // Type 9 takes its month from the due date: due on 20/12/2023, it shows "11/2023". This must
    // be read before CalcularMultaJuros, which can replace DataVcto.
    Compet = TipoGPS == 9 ? FormatDateTime("mm/yyyy", IncMonth(DataVcto, -1)) : Competencia(debito);
    DataCompet = TipoGPS == 9 ? StartOfTheMonth(DataVcto) : debito["DATALCTOCTR"].AsDateTime();
    CodigoPagamento = PreencherEsquerda(debito["CODIGOIMPOSTO"].AsString(), 4);
    InscricaoFederal = debito["ESTAB_INSCR"].AsString();
    // Compared as text, so that an absent parameter, which is empty and not "0", leaves the
    // observation out.
    if (Texto("pOmiteObs") == "0")
        Observacao = debito["OBSERVDEBITO"].AsString();
    PreencherAcumulados(debito);
    PreencherContribuinte(debito);
    PreencherValores(debito);
    if (Numero("pImpValorTotal", 1) == 1 && Numero("pCalcularMultaJuros") == 1)
        CalcularMultaJuros(debito);
    // Fine and interest don't count here: a debit with nothing left to pay gets no guide, whatever
    // they come to.
    if (RoundValor(ValorINSS + ValorOutras) > 0)
        Adicionar();
}

void TnOrigemGPSCtr::PreencherAcumulados(const TnClientDataSet &debito)
{
    // A debit that was itself accumulated in another one lists none of its own.
    if (!debito["CHAVEACUM"].IsNull())
        return;
    TFieldsWhere onde;
    onde.Add("CODIGOEMPRESA", debito["CODIGOEMPRESA"].AsVariant()); // each company numbers its own debits
    onde.Add("CHAVEACUM", debito["CHAVEDEBITOGPS"].AsInteger());
    // TIPOGPS is selected because Competencia needs it to recognise the thirteenth salary.
    const auto menores = ExecutarSQL(
        "select DATALCTOCTR, VALORDEBITO, TIPOGPS from DEBITOGPS where " + onde.Condicao + " order by DATALCTOCTR", onde.Valores);
    // Stops when the lines of the guide are full or the debits run out. If the cursor is not at
    // the end afterwards, some didn't fit, and the dots say so.
    for (size_t i = 0; i < DataAcum.size() && !menores->Eof(); ++i, menores->Next()) {
        DataAcum[i] = Competencia(*menores);
        ValorAcum[i] = Dinheiro(menores->FieldByName("VALORDEBITO").AsFloat());
    }
    if (!menores->Eof())
        Mais = "...";
}

void TnOrigemGPSCtr::PreencherContribuinte(const TnClientDataSet &debito)
{
    // The order of the steps matters, since each one overwrites the parts it names.
    for (const auto &[quem, partes] : PassosDe(debito))
        Preencher(debito, quem, partes);
    // Types 5 and 6 belong to employees, 7 and 8 to third parties; each has its own field for the
    // pay.
    if (Numero("pImpRemun") == 1 && TipoGPS >= 5 && TipoGPS <= 8)
        (TipoGPS <= 6 ? ValorRemunFunc : ValorRemunTerc) = debito["VALORSALCONTRIB"].AsFloat();
}

void TnOrigemGPSCtr::Preencher(const TnClientDataSet &debito, const QString &quem, int partes)
{
    const auto campo = [&](const char *coluna) -> const TField & { return debito[quem + '_' + coluna]; };
    const auto texto = [&](const char *coluna) { return campo(coluna).AsString(); };
    const QString nome = (Numero("pImpCodEmp") == 1 ? PreencherEsquerda(texto("CODIGO"), 4) + '-' : QString()) + texto("NOME");
    if (partes & ptNome)
        Nome = nome;
    if (partes & ptInscricao)
        Inscricao = texto("INSCR");
    if (partes & ptEndereco) {
        // A house number of 0 is printed as "SN": "RUA", "DAS FLORES" and 0 begin "RUA DAS FLORES,
        // SN".
        Endereco = texto("LOGRAD") + ' ' + texto("ENDER") + ", " + (campo("NUMERO").AsInteger() == 0 ? "SN" : texto("NUMERO")) + ' '
            + texto("COMPL");
        BairroEndereco = texto("BAIRRO");
        CepEndereco = texto("CEP");
        Municipio = texto("MUNIC");
        Estado = texto("UF");
        Telefone = FormatarDddFone(texto("DDD"), texto("FONE"));
    }
    // A null name leaves the second line as an earlier step set it. PassosDe relies on this for
    // the employees.
    if (partes & ptSegundoNome && !campo("NOME").IsNull())
        Nome1 = nome + (quem == OutraEmpresa ? TemDados("-", debito["OUTRASINF"].AsString()) : QString());
}

void TnOrigemGPSCtr::PreencherValores(const TnClientDataSet &debito)
{
    const auto valor = [&](const char *coluna) { return debito[coluna].AsFloat(); };
    // The types left over, 5 to 8, have no split: the whole debit is INSS.
    if (!InIntArray(TipoGPS, {1, 2, 3, 4, 9, 10, 11})) {
        ValorINSS = valor("VALORDEBITO");
        return;
    }
    // The exemption goes to the other entities first; only what remains of it lowers the INSS.
    const double terceiros = valor("VALORTERCEIRO"), indevido = valor("VALORINDEVIDO"), isencao = valor("ISENCAOFILANTROPICA");
    // Never below zero. With 100 for the other entities, an exemption of 130 and no undue value,
    // this is 0, and the remaining 30 lower the INSS below.
    ValorOutras = std::max(RoundValor(terceiros - (terceiros > 0 ? indevido : 0) - isencao), 0.0);
    const double resto = isencao > 0 ? std::max(isencao - terceiros - indevido, 0.0) : isencao;
    // Has no lower limit, so large compensations can make it negative; GerarGuia then decides by
    // the sum with ValorOutras.
    ValorINSS = RoundValor(valor("VALORSEGURADO") + valor("VALOREMPRESA") - valor("VALORDEDUCAO") - valor("VALORCOMPENSACAOMOBRA")
                           - valor("VALORCOMPENSACAO") - resto);
}

void TnOrigemGPSCtr::CalcularMultaJuros(const TnClientDataSet &debito)
{
    // What is set on this object is the input of its calculations, so all of it has to be in place
    // before ValorMulta and ValorJuro.
    auto &controle = nControleMultaJuro::ControleMultaJuro();
    const TDateTime vencimento = debito["DATAVENCIMENTO"].AsDateTime();
    controle.CodigoEmpresa = debito["CODIGOEMPRESA"].AsInteger();
    controle.CodigoEstab = debito["CODIGOESTAB"].AsInteger();
    controle.CodigoImposto = debito["CODIGOIMPOSTO"].AsInteger();
    controle.VariacaoImposto = debito["VARIACAOIMPOSTO"].AsInteger();
    controle.DataLimite = Data("pDataPgtoAtraso");
    controle.DataApuracao = controle.DataVencimento = controle.DataVencimentoTipo2 = vencimento;
    controle.ValorDebito = debito["VALORDEBITO"].AsFloat();
    controle.TipoCalculo = "GPS";
    controle.FormaCalcINSS = vencimento > EncodeDate(2008, 11, 30) ? 1 : 0; // from then on the fine counts by days
    if (controle.FormaCalcINSS == 0)
        controle.DeclaradoGFIP = 2;
    // Asked after the tax and its variation are set. The day is kept inside the due month: day 31
    // in February 2023 would be 03/03, so 28/02 is taken.
    if (const int dia = controle.PegarDiasVencimentoImposto(); dia > 0)
        controle.DataVencimento = controle.DataVencimentoTipo2 =
            std::min(StartOfTheMonth(vencimento) + (dia - 1), EndOfTheMonth(vencimento).Data());

    // The fine has to be taken before the next line changes the form of calculation, which is 1
    // for the interest whatever the due date.
    const double multa = controle.ValorMulta();
    controle.FormaCalcINSS = 1;
    const double juro = controle.ValorJuro();
    controle.GravarPrevisao("DEBITOGPS", "CHAVEDEBITOGPS", controle.CodigoEmpresa, controle.CodigoEstab,
                            debito["CHAVEDEBITOGPS"].AsInteger(), controle.DataLimite, juro, multa, 0);
    // The guide then shows the day of the late payment as its due date.
    if (controle.DataLimite)
        DataVcto = controle.DataLimite;
    ValorMultaJuros = RoundValor(multa + juro);
}

void TnOrigemGPSCtr::PassarFiltro(const TnClientDataSet &debito) const
{
    if (!DMPower)
        return;
    // The filter works with whole months, so a limit of 17/05/2023 becomes 01/05/2023; an empty
    // one stays empty.
    const auto mes = [this](const char *parametro) { return Data(parametro) ? StartOfTheMonth(Data(parametro)) : TDateTime(); };
    // The report is named by its action without the first three letters, or by its class where it
    // has no action.
    DMPower->AddFiltroOcorrenciaKofa(TFiltroBaixaAutomatica::CreateRelatorio(
        DMPower->Action ? DMPower->Action->Name.mid(3) : DMPower->ClassName(), debito["CODIGOEMPRESA"].AsInteger(),
        debito["CODIGOESTAB"].AsInteger(), debito["CODIGOIMPOSTO"].AsInteger(), debito["VARIACAOIMPOSTO"].AsInteger(),
        debito["DATAVENCIMENTO"].AsDateTime(), mes("pDataInicial"), mes("pDataFinal")));
}

// ---- guides that the eSocial has replaced

bool TnOrigemGPSCtr::VerificarValidadeGPS(const QString &empresa, TDateTime data)
{
    constexpr int Producao = 1, PrimeiraFase = 1;
    // Earlier debits stay valid for any company, without a look at the configuration.
    if (data < EncodeDate(2018, 8, 1))
        return true;
    // The configuration with the latest start counts, whatever the date of the debit.
    const Variant config = PegarValorCampo(
        "ESOCIALCFG", "TIPOAMBIENTE, FASEAMENTO",
        "CODIGOEMPRESA = :EMPRESA and DATAINICIAL = (select max(C.DATAINICIAL) from ESOCIALCFG C where C.CODIGOEMPRESA = :EMPRESA)",
        {empresa});
    // Both must hold for the guide to be void: the production environment and the first phase.
    if (config[0].AsInteger() != Producao || VarToIntDef(config[1]) != PrimeiraFase)
        return true;
    AddAviso(empresa);
    return false;
}

void TnOrigemGPSCtr::AddAviso(const QString &empresa)
{
    Avisos.AddTituloMensagem("Empresa está em Produção Oficial, a guia GPS não possui mais validade para recolhimento a partir de 08/2018. "
                             "Deverá ser pago o DARF gerado pela DCTFWEB.",
                             ntMsgConfirmacao);
    // The company goes under the title just set, so the title has to come first.
    Avisos.AddErro({}, {empresa.toLongLong()});
}

}
