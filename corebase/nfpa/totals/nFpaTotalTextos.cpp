/*
 * Turns one rule of the listing, such as fpa(2), into what is printed. ProcessarRegra takes the
 * number out of the rule's text and looks for it in the table that Textos builds; for other rules
 * FMathParser works out the formula and the number is formatted. The entries of the table read the
 * current rows of the datasets, so the listing must stand on the wanted row before a rule is asked
 * for. They share FTipoPessoa, which tells PegarValorCampo whose row stands behind tables such as
 * CARGO.
 */
#include "nFpaDPListarFpaTotal_U.h"
#include "nDateUtil.h"
#include "nFpaTabelas.h"
#include "nFpaTotalLinhas.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nFpaTipos;

// What the listing asks: the numbered rules that give texts, and the printed form of the others.
namespace nFpaDPListarFpaTotal_U {
namespace {

using P = TnFpaDPListarFpaTotal;
using TnTexto = std::function<TResultRegra(P &)>;

QString Numero(double valor) { return NumeroParaTexto(valor).replace(u'.', u','); }
QString Texto(const Variant &valor) { return valor.Kind() == Variant::Real ? Numero(valor.AsFloat()) : valor.AsString(); }
// Both ends count, hence the minus one: 10 days from 01/03/2024 end on 10/03/2024.
QString Periodo(TDateTime inicio, int64_t dias) { return Texto(inicio) + " a " + Texto(inicio + int(dias - 1)); }

// Text rules carry 0 as their number. A rule that has a number to give, as 4 and 258 do, enters
// the table without this wrapper.
TnTexto De(std::function<QString(P &)> texto)
{
    return [=](P &p) { return TResultRegra{0, texto(p)}; };
}
// The kind of person is set when the rule runs, not when the table is built, because
// PegarValorCampo chooses the dataset by it: CARGO belongs to employees and third parties alike.
// The names are kept as bare pointers, so they must be literals or live as long as the table.
TnTexto Coluna(const char *tabela, const char *coluna, TnTipoPessoa pessoa = ntpFuncionario)
{
    return De([=](P &p) {
        p.FTipoPessoa = pessoa;
        return Texto(p.PegarValorCampo(tabela, coluna));
    });
}

QString Situacao(P &p) { return Ler(*nFpaTabelas::SITUACAO, {p.PegarFuncSituacao()}, "DESCRSIT").AsString(); }

QString Afastamentos(P &p)
{
    QString todos;
    // The situation is found by the keys in the current row of cdsAfast, so its description has to
    // be read inside the loop.
    LerCada(p.cdsAfast, [&] {
        Add(todos,
            p.cdsAfast["DataAfast"].AsString() + TemDados(" a ", p.cdsAfast["DataTermino"].AsString()) + " - "
                + p.PegarValorCampo("SITUACAO", "DESCRSIT").AsString(),
            " | ");
    });
    return todos;
}

QString Demissao(P &p)
{
    const TDateTime data = p.PegarValorCampo("FUNCCONTRATO", "DATADEM").AsDateTime();
    // A termination after the listed month is left blank: with Compet in March 2024, 31/03 is
    // printed and 01/04 is not.
    return data > EndOfTheMonth(p.Compet) ? QString() : Texto(data);
}

QString RescisaoComplementar(P &p)
{
    bool complementar = false;
    // One row of a type other than 1 is enough for "Sim". Without rows the text is empty, which
    // differs from "Não".
    LerCada(p.cdsResc, [&] { complementar |= p.cdsResc["TipoRescisao"].AsInteger() != 1; });
    return p.cdsResc.IsEmpty() ? "" : complementar ? "Sim" : "Não";
}

QString AvisoPrevio(P &p)
{
    static const QStringList avisos{"Trabalhado", "Indenizado", "Ausência/Dispensa", "Parcial"};
    // Codes start at 1 and the list at 0, so 2 gives "Indenizado". For a code outside 1 to 4,
    // value() returns an empty string.
    return avisos.value(p.PegarValorCampo("RESCISAO", "AVISOPREVIO").AsInteger() - 1);
}

int64_t DiasDoRecibo(P &p, const char *coluna) { return Round(p.PegarValorCampo("RECIBOFERIAS", coluna).AsFloat()); }

QString Gozo(P &p)
{
    // The names stand in the order of the codes 0, 1 and 2 in CONCESSAOABONO, and the range check
    // relies on the first and the last.
    enum TnConcessaoAbono { NoInicio, NoFim, NaoSeAplica };
    const int64_t abono = p.PegarValorCampo("RECIBOFERIAS", "CONCESSAOABONO").AsInteger();
    if (p.cdsReciboFerias.IsEmpty() || abono < NoInicio || abono > NaoSeAplica)
        return {};
    const TDateTime inicio = p.cdsReciboFerias["DataInicialFerias"].AsDateTime();
    // When the days of the allowance come first, the holiday starts after them: from 01/03 with 10
    // allowance days and 20 holiday days it runs from 11/03 to 30/03. Otherwise it starts on the
    // receipt's own date.
    return Periodo(abono == NoInicio ? inicio + int(DiasDoRecibo(p, "DIASABONO")) : inicio, DiasDoRecibo(p, "DIASFERIAS"));
}

QString Abono(P &p)
{
    const TDateTime inicio = p.PegarValorCampo("RECIBOFERIAS", "DATAABONO").AsDateTime();
    // A receipt without an allowance date gives an empty text instead of a period counted from day
    // zero.
    return inicio ? Periodo(inicio, DiasDoRecibo(p, "DIASABONO")) : QString();
}

TResultRegra OrigemDoTerceiro(P &p)
{
    static const QStringList origens{"Nenhuma",
                                     "Produtor Rural",
                                     "Transp.Autônomo - Cargas",
                                     "Alugueis",
                                     "MEI - Contribuinte Individual",
                                     "Voluntário Copa do Mundo",
                                     "Bolsa Médico-Residente",
                                     "Multas e Vantagens (Indenizações)",
                                     "Transp.Autônomo - Passageiros"};
    const int64_t origem = p.PegarValorCampo("TERCEIROPGTO", "GPSORIGEM").AsInteger();
    // The code goes along as the number of the result, so 4 gives both 4 and "Alugueis". A code
    // outside 1 to 9 keeps its number under the fallback text.
    return {double(origem), origens.value(origem - 1, "Não Implementado")};
}

QString OrigemDaOutraEmpresa(P &p)
{
    static const QStringList origens{"Nenhuma", "Coop. Trabalho", "Tomador Serviço", "Produtor Rural", "Entidade Desportiva"};
    p.FTipoPessoa = ntpOutraEmpresa;
    const Variant origem = p.PegarValorCampo("OUTRAEMPPGTO", "GPSORIGEM");
    // A code outside the list is printed as it is stored, so an unknown origin can still be
    // recognised.
    return origens.value(origem.AsInteger() - 1, origem.AsString());
}

QString ImpostoDaGuia(P &p)
{
    return QString("%1-%2")
        .arg(p.PegarValorCampo("DEBITOGPS", "CODIGOIMPOSTO").AsInteger())
        .arg(p.PegarValorCampo("DEBITOGPS", "VARIACAOIMPOSTO").AsInteger());
}

// Built on the first call and shared by all listings afterwards, so an entry may hold no state of
// its own and must work on the object it is given. The key is the rule's number. Payment and
// receipt tables are found whatever the kind of person, which is why 255 names none.
const std::map<int64_t, TnTexto> &Textos()
{
    static const std::map<int64_t, TnTexto> textos{
        {1, De([](P &p) { return p.cdsFunc["CodigoFuncContr"].AsString(); })},
        {2, De([](P &p) { return p.cdsQuebraFunc["NomeFunc"].AsString(); })},
        {3, Coluna("FUNCCONTRATO", "DATAADM")},
        {4, [](P &p) { return TResultRegra{p.PegarValorCampo("FUNCCONTRATO", "FORMACALCULO").AsFloat()}; }},
        {5, Coluna("CARGO", "DESCRCARGO")},
        {7, Coluna("CARGO", "CBO")},
        {8, Coluna("TIPOCONTRATO", "DESCRTIPOCONTR")},
        {13, De(Situacao)},
        {20, De(Afastamentos)},
        {50, De(Demissao)},
        {51, De(RescisaoComplementar)},
        {53, Coluna("CAUSADEMISSAO", "DESCRCAUSA")},
        {54, Coluna("RESCISAO", "DATAAVPREVIO")},
        {55, De(AvisoPrevio)},
        {70, De([](P &p) { return p.ProcessarPeriodoAquis(&P::PeriodoAquisitivoFerias); })},
        {71, De([](P &p) { return p.ProcessarPeriodoAquis(&P::PeriodoAquisitivoDiasFerias); })},
        {72, De(&P::ReciboFeriasDiasAbono)},
        {73, De(Gozo)},
        {74, De(Abono)},
        {75, Coluna("RECIBOFERIAS", "DATAPGTO")},
        {76, Coluna("RECIBOFERIAS", "DATARETORNOFERIAS")},
        {201, Coluna("TERCEIRO", "NOMETERC", ntpTerceiro)},
        {202, Coluna("CARGO", "DESCRCARGO", ntpTerceiro)},
        {203, Coluna("CARGO", "CBO", ntpTerceiro)},
        {204, Coluna("TIPOCONTRATO", "DESCRTIPOCONTR", ntpTerceiro)},
        {255, Coluna("TERCEIROPGTO", "DATAPGTO")},
        {258, OrigemDoTerceiro},
        {281, Coluna("OUTRAEMPRESA", "NOMEOUTEMP", ntpOutraEmpresa)},
        {286, Coluna("OUTRAEMPPGTO", "NUMERODCTO", ntpOutraEmpresa)},
        {290, De(OrigemDaOutraEmpresa)},
        {365, De(ImpostoDaGuia)},
        {500, De([](P &p) { return PreencherEsquerda(p.cdsFunc["CodigoSind"].AsString(), 4); })},
        {501, De([](P &p) { return ConverteMinutoEmHoraStr(p.PegarValorCampo("ESCALA", "CARGAHORMENSAL").AsInteger(), "%h:%mm"); })},
        {502, De([](P &p) { return P::ObterDescricaoFilial(p.CodigoEmpresa, p.cdsFunc["CodigoEstab"].AsInteger()); })},
        {503, De([](P &p) {
             return P::ObterDescricaoOrganograma(p.CodigoEmpresa, p.cdsFunc["CodigoEstab"].AsInteger(),
                                                 p.cdsFunc["ClassifOrgan"].AsString());
         })},
    };
    return textos;
}

/// Of "fpa(150, 1, 3)"; 0 for other formulas.
int64_t NumeroDaRegra(QString regra)
{
    // The first opening and the first closing part go, and the text up to the first comma must
    // then be a whole number. "fpa(150)+fpa(173)" leaves "150+fpa(173)", which isn't one, so a sum
    // of rules counts as 0.
    for (const QString parte : {"fpa(", ")"})
        if (const qsizetype lugar = regra.indexOf(parte, 0, Qt::CaseInsensitive); lugar >= 0)
            regra.remove(lugar, parte.size());
    int64_t numero = 0;
    return TryStrToInt(regra.section(u',', 0, 0), numero) ? numero : 0;
}

}

TResultRegra P::ProcessarRegra(const QString &regra)
{
    const int64_t numero = NumeroDaRegra(regra);
    // Compares with the bare form, so "fpa(2)" is alone but "fpa(2, 1)" and "fpa(9)+1" are not. A
    // text rule that isn't alone gives an empty result, since texts can't be calculated with.
    const bool sozinha = regra == QString("fpa(%1)").arg(numero);
    // What the rule before left behind must not reach this one: 201, for instance, leaves
    // FTipoPessoa on third parties, and an employee's column would then be looked for in the wrong
    // dataset.
    static_cast<TnEstadoRegra &>(*this) = {};
    FTipoPessoa = ntpFuncionario;
    if (const auto texto = Textos().find(numero); texto != Textos().end())
        return sozinha ? texto->second(*this) : TResultRegra();

    const double valor = FMathParser.Execute(regra);
    // These print without forced decimals, so three contracts are "3". The number alone decides,
    // so arguments after it change nothing here.
    if (InIntArray(numero, {11, 12, 52, 56, 57, 58, 170, 171, 172, 200, 250, 261, 280, 285, 366, 367})) // counts and codes
        return {valor, Numero(valor)};
    // Rules 9 and 10 print at least two digits, 5 as "05", but just when they stand alone; with
    // arguments or in a formula they get two decimals like the rest.
    return {valor, FormatFloat(sozinha && (numero == 9 || numero == 10) ? "00" : "#,##0.00", valor)};
}

// Stops at the first acquisition period that has a holiday receipt and leaves cdsPeriodoAquis
// there, because the method passed in reads that row. The check inside the loop relies on
// cdsReciboFerias following the current period. Without such a period the text is empty.
QString P::ProcessarPeriodoAquis(QString (P::*texto)())
{
    for (cdsPeriodoAquis.First(); !cdsPeriodoAquis.Eof(); cdsPeriodoAquis.Next())
        if (!cdsReciboFerias.IsEmpty())
            return (this->*texto)();
    return {};
}

QString P::PeriodoAquisitivoFerias()
{
    return cdsPeriodoAquis["DataInicial"].AsString() + " a " + Texto(PegarValorCampo("PERIODOAQUIS", "DATAFINAL"));
}
QString P::PeriodoAquisitivoDiasFerias() { return Texto(PegarValorCampo("RECIBOFERIAS", "DIASFERIAS")); }
QString P::PeriodoAquisitivoDiasAbono() { return Texto(PegarValorCampo("PERIODOAQUIS", "DIASABONO")); }
// Adds up the receipts' rows, where the other day counts here come from one row.
QString P::ReciboFeriasDiasAbono() { return Numero(cdsReciboFerias.Agregar("SUM(DiasAbono)").AsFloat()); }

QString P::ObterDescricaoFilial(int64_t empresa, int64_t estab)
{
    // The leading colons call the free function, which queries the database, and not the member
    // that reads the current rows. Two columns are asked for at once, so the result is indexed in
    // their order.
    const Variant filial =
        ::PegarValorCampo("ESTAB", "CODIGOESTAB, INSCRFEDERAL", "CODIGOEMPRESA = ? and CODIGOESTAB = ?", {empresa, estab});
    return "Filial: " + PreencherEsquerda(filial[0].AsString(), 4) + " - CNPJ/CPF: " + filial[1].AsString();
}

QString P::ObterDescricaoOrganograma(int64_t empresa, int64_t estab, const QString &classif)
{
    const Variant unidade = ::PegarValorCampo("ORGANOGRAMA", "CLASSIFORGAN, DESCRORGAN",
                                              "CODIGOEMPRESA = ? and CODIGOESTAB = ? and CLASSIFORGAN = ?", {empresa, estab, classif});
    return "Organograma: " + PreencherEsquerda(unidade[0].AsString(), 3) + " - " + unidade[1].AsString();
}

}
