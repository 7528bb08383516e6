/*
 * Works out the PIS and COFINS records of property sales for a period and stores them.
 * GerarRegistros first reads the options and the revenue code, because the SQL and the 1800
 * records depend on them. For an office, GerarRegistrosEscrit reads one row per sold unit,
 * GerarVenda takes the rows sale by sale, and F200, F205 and F210 build on each other's results in
 * that order; Gerar1800 then adds the receipts under RET. The records gather in Registro and
 * Registro1800 until GravarApuracao numbers them and writes them in one transaction.
 */
#include "nBlockCommand.h"
#include "nDateUtil.h"
#include "nIncColunasEFD.h"
#include "nIncSSql_U.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilInclusao.h"
#include "zIriTipos.h"

namespace nIncEntidadeEFDContribuicoes {

namespace {

/// Only what was used or lost is incurred, less what was reversed.
constexpr char SelectCustos[] = R"(
    select EE.CODIGOIMOVEL, sum(case when RA.DATARATEIO < :DE then %1 end) ANTERIOR, sum(case when RA.DATARATEIO >= :DE then %1 end) ATUAL,
        sum(case when coalesce(SU.CREDITOPISCOFINS, 0) = 0 then %1 end) SEMCREDITO
    from RATEIO RA
        join EMPREENDIMENTOESTRUTURA EE on EE.CODIGOESCRIT = RA.CODIGOESCRIT and EE.CODIGOEMPREEND = RA.CODIGOEMPREEND
            and EE.CODIGOESTRUTURA = RA.CODIGOESTRUTURA
        join INSUMO SU on SU.CODIGOINSUMO = RA.CODIGOINSUMO
    where RA.CODIGOESCRIT = :ESCRIT and RA.TIPOMVTOESTOQUE in (-3, -2, 2, 3) and RA.DATARATEIO <= :ATE %2
    group by 1 order by 1)";

// Takes the unit's incurred cost and works out how much of its credit may be used now.
// "percentual" is the share of the price received up to the end of the period, not that of the
// period alone.
TnRegistroF205 F205(const TnClientDataSet &u, TnClientDataSet &custos, double percentual)
{
    TnRegistroF205 r;
    // The costs are read once for the whole office and looked up by unit. A unit without any cost
    // skips the block and keeps the record's initial amounts.
    if (custos.Locate("CODIGOIMOVEL", u["CODIGOIMOVEL"].AsVariant())) {
        r.VlCusIncAcUmAnt = custos["ANTERIOR"].AsFloat();
        r.VlCusIncPerEsc = custos["ATUAL"].AsFloat();
        r.VlCusIncAcum = RoundValor(r.VlCusIncAcUmAnt + r.VlCusIncPerEsc);
    }
    // Reversals can bring the net cost to 0 or below, and then there is no base for a credit.
    // SEMCREDITO covers both time spans, so it is taken off their sum: 60,000 before and 40,000
    // now, with 30,000 giving no credit, leave a base of 70,000.
    if (r.VlCusIncAcum > 0) {
        r.VlExcBcCusIncAcum = custos["SEMCREDITO"].AsFloat();
        r.VlBcCusInc = RoundValor(r.VlCusIncAcum - r.VlExcBcCusIncAcum);
    }
    r.CstPis = r.CstCofins = u["CSTCREDITO"].AsInteger();
    r.AliqPis = u["PISCREDITO"].AsFloat();
    r.AliqCofins = u["COFINSCREDITO"].AsFloat();
    // A base of 70,000 at 1.65% gives a credit of 1,155. With 40% received, 462 may have been
    // used; if 400 was used before, 62 is used now and 693 is left for later. Had 500 been used
    // before, nothing would be used now and 655 would be left.
    const auto creditar = [&](double aliquota, double anterior) {
        // Of what has been received so far, less what was taken already. Instalments with interest bring in more than the price.
        const double acumulado = RoundValor(r.VlBcCusInc * aliquota / 100),
                     descontado = std::max(0.0, RoundValor(RoundValor(acumulado * std::min(percentual, 100.0) / 100) - anterior));
        return std::tuple(acumulado, anterior, descontado, RoundValor(acumulado - anterior - descontado));
    };
    // The tied fields must stay in the order of the tuple: accumulated, used before, used now,
    // left for later.
    std::tie(r.VlCredPisAcum, r.VlCredPisDescAnt, r.VlCredPisDesc, r.VlCredPisDescFut) = creditar(r.AliqPis, u["PISANTERIOR"].AsFloat());
    std::tie(r.VlCredCofinsAcum, r.VlCredCofinsDescAnt, r.VlCredCofinsDesc, r.VlCredCofinsDescFut) =
        creditar(r.AliqCofins, u["COFINSANTERIOR"].AsFloat());
    return r;
}

/// The percentage is that of the month alone: earlier months had theirs.
TnRegistroF210 F210(const TnClientDataSet &u, const TnRegistroF205 &incorrido, double percentual)
{
    // Rates, codes and the excluded cost are copied from the F205 record, so that one must be
    // complete before this is called.
    TnRegistroF210 r{.VlExc = incorrido.VlExcBcCusIncAcum,
                     .CstPis = incorrido.CstPis,
                     .AliqPis = incorrido.AliqPis,
                     .CstCofins = incorrido.CstCofins,
                     .AliqCofins = incorrido.AliqCofins};
    // What is still to be spent is the unit's part of the budget less the cost already incurred.
    // With a budget of 1,000,000, a coefficient of 0.2 and an incurred base of 70,000, this is
    // 130,000.
    r.VlCusOrc = RoundValor(u["VALORTOTALORCADO"].AsFloat() * u["COEFICIENTEMQUADRADO"].AsFloat() - incorrido.VlBcCusInc);
    // Continuing that example, 30,000 without credit leaves 100,000. If 10% of the price came in
    // during the month, the base is 10,000, and a rate of 1.65% gives 165.
    r.VlCusOrcAju = RoundValor(r.VlCusOrc - r.VlExc);
    r.VlBcCred = RoundValor(r.VlCusOrcAju * percentual / 100);
    r.VlCredPisUtil = RoundValor(r.VlBcCred * r.AliqPis / 100);
    r.VlCredCofinsUtil = RoundValor(r.VlBcCred * r.AliqCofins / 100);
    return r;
}

/// Splits the amounts of a sale over its units by their prices, whose sum may differ from that of the contract.
class TnPartilha {
public:
    /// "preco" is that of all units that get a record. Those that get none, such as units under RET, keep their shares.
    explicit TnPartilha(double preco) : preco(RoundValor(preco)) {}

    /// The last unit takes what rounding has left.
    double Parte(const TnClientDataSet &u, const char *coluna, bool ultima)
    {
        // The amount in this column belongs to the sale's receipts as a whole and is the same in
        // the rows that share them.
        const double total = u[coluna].AsFloat();
        const double unidades = u["VALORUNIDADES"].AsFloat();
        // The part of the total that falls to the units of this group. If they hold 200 of a
        // sale's 300, two thirds is handed out here and the rest is left to the other units.
        const double doTodo = preco == unidades ? 1 : preco / unidades;
        // A column's running sum starts at 0 on its first use. A column must therefore be asked
        // for once per unit, with the last unit at the end.
        double &dado = dados[coluna];
        // With rounding to two decimals, 1,000 over three units of equal price gives 333.33 twice,
        // and the last takes 1,000 - 666.66 = 333.34.
        const double parte = RoundValor(ultima ? RoundValor(total * doTodo) - dado : total * u["VALORVENDA"].AsFloat() / unidades);
        dado += parte;
        return parte;
    }

private:
    const double preco;
    // What has been handed out so far, by column name.
    std::map<std::string, double> dados;
};

// Builds the record of one unit. It changes the sums kept in "partilha", so it has to be called
// once per unit and in the order of the group.
TnRegistroF200 F200(const TnClientDataSet &u, const QStringList &compradores, TnPartilha &partilha, bool ultima)
{
    TnRegistroF200 r;
    r.Escritorio.Codigo = u["CODIGOESCRIT"].AsInteger();
    r.CodigoVenda = u["CODIGOVENDA"].AsInteger();
    r.CodigoImovel = u["CODIGOIMOVEL"].AsInteger();
    // The name in the structure is preferred; the address stands in when that name is blank or the
    // unit has no place in a structure.
    r.DescUnidImob = u[Trim(u["DESCRESTRUTURA"].AsString()).isEmpty() ? "DESCRENDERECO" : "DESCRESTRUTURA"].AsString();
    r.NumCont = u["NUMEROCONTRATO"].AsString();
    r.DtOper = u["DATAVENDA"].AsDateTime();
    // The first buyer identifies the sale, and the payer stands in when no buyer is registered.
    // Further buyers go into the complementary text, separated by spaces.
    r.CpfCnpjAdqu = compradores.value(0, u["INSCFEDERALPAGADOR"].AsString());
    for (const QString &outro : compradores.mid(1))
        Add(r.InfComp, LimparStrToAlphaNumeric(outro), " ");

    r.VlRecAcum = partilha.Parte(u, "RECEBIDOACUM", ultima);
    r.VlTotRec = partilha.Parte(u, "RECEBIDOMES", ultima);
    // The surcharges of the contract raise the price, as they are also part of what is received.
    // They are asked for only when positive, so a negative sum does not lower the price.
    r.VlTotVend = RoundValor(u["VALORVENDA"].AsFloat() + (u["ACRESCIMOS"].AsFloat() > 0 ? partilha.Parte(u, "ACRESCIMOS", ultima) : 0));
    // Impedimento has already turned away units with a price of 0, which could make this divide by
    // zero. The result can pass 100, and F205 limits it for that reason.
    r.PercRecReceb = RoundValor((r.VlRecAcum + r.VlTotRec) / r.VlTotVend * 100);
    r.CstPis = r.CstCofins = u["CSTDEBITO"].AsInteger();
    // The tax falls on the receipts of the period, not on the price: 10,000 received at 0.65%
    // gives 65. With a rate of 0 the base is reported as 0 as well.
    const auto debitar = [&](double aliquota) {
        const double base = aliquota > 0 ? r.VlTotRec : 0;
        return std::tuple(base, aliquota, aliquota * base / 100);
    };
    std::tie(r.VlBcPis, r.AliqPis, r.VlPis) = debitar(u["PISDEBITO"].AsFloat());
    std::tie(r.VlBcCofins, r.AliqCofins, r.VlCofins) = debitar(u["COFINSDEBITO"].AsFloat());
    return r;
}

/// Why the unit gets no record; empty when it gets one.
QString Impedimento(const TnClientDataSet &u, const QStringList &compradores)
{
    // Either a buyer or the payer is enough, because F200 falls back on the payer.
    if (compradores.isEmpty() && u["INSCFEDERALPAGADOR"].IsNull())
        return "Não possui compradores e/ou parcelamento definido";
    const QString imovel = "Imóvel " + u["CODIGOIMOVEL"].AsString();
    if (u["CODIGOEMPREEND"].IsNull())
        return imovel + " não está associado a um Empreendimento";
    // A price of 0 would give the unit no share of the receipts and leave F200 without a divisor.
    return u["VALORVENDA"].AsFloat() == 0 ? imovel + " não tem valor de venda" : QString();
}

/// The values are those of the columns before the record's own.
template <class Registro> void Incluir(TBlockCommand &comandos, const char *tabela, QString nomes, VariantList valores, Registro &registro)
{
    // Names and values are added in the same pass, which keeps them paired. Both lists are copies
    // that already hold the caller's leading columns, and the number of question marks follows
    // from the final count of values.
    Colunas(registro, [&](const char *nome, const auto &membro) {
        Add(nomes, nome, ", ");
        valores.emplace_back(membro);
    });
    comandos.Add(QString("insert into %1 (%2) values (%3)").arg(tabela, nomes, QStringList(qsizetype(valores.size()), "?").join(", ")),
                 valores);
}

}

// An error while reading passes on unchanged; one while saving is wrapped in a message that says
// so and keeps the original text.
void TnApuracaoEFDContribuicoes::GerarRegistros()
{
    LerConfiguracao();
    LerCodigoReceita();
    GerarDosEscritorios();
    try {
        GravarApuracao();
    } catch (const std::exception &erro) {
        throw Exception("Problema ao gravar os registros no banco de dados!\r\nMensagem Original: " + MensagemDe(erro));
    }
}

void TnApuracaoEFDContribuicoes::LerConfiguracao()
{
    const auto opcoes = Ler("select VALORDESCONTOEFD, VALORJUROEFD, VALORMULTAEFD, VALORACRESCIMOEFD from OPCAOSISTEMA", {});
    // The flags are matched to the columns by position, so both lists must keep the same order. A
    // value other than 1 turns a flag off, and without a row the flags stay as they were.
    if (!opcoes->IsEmpty())
        for (int coluna = 0; bool *usar : {&UsarDesconto, &UsarJuro, &UsarMulta, &UsarAcrescimoContr})
            *usar = opcoes->Fields(coluna++).AsInteger() == 1;
}

void TnApuracaoEFDContribuicoes::LerCodigoReceita()
{
    codigoReceita.clear();
    const QString comRet =
        "ADESAORET = '1'" + FiltroInclusion("CODIGOESCRIT", CodigoEscrit) + FiltroInclusion("CODIGOEMPREEND", CodigoEmpreend);
    // For this product the code may be missing as long as none of the chosen developments is under
    // RET. In the other cases the lookup below must find one, or the run stops before anything is
    // calculated.
    if (PegarProduto() == 2 && !PegarTemRegistro("EMPREENDIMENTO", comRet, {}, *Conexao))
        return;
    codigoReceita = PegarValorCampo("CONFIGRET", "CODIGORECEITARET", {}, {}, *Conexao).AsString();
    if (Trim(codigoReceita).isEmpty())
        throw Exception(
            "Para gerar o arquivo, você deve informar o Código da Receita na configuração de alíquotas RET (menu Configurações / Alíquotas RET)");
}

// Of a receipt B.
QString TnApuracaoEFDContribuicoes::Acrescimos() const
{
    // A currency's rise is an adjustment, too.
    return QString("0") + (UsarJuro ? " + coalesce(B.VALORJURO, 0)" : "") + (UsarMulta ? " + coalesce(B.VALORMULTA, 0)" : "")
        + (UsarAcrescimoContr ? " + coalesce(B.VALORACRESCIMOCONTRATUAL, 0) + coalesce(B.VALORVARIACAOMOEDA, 0)" : "");
}
// Both this and Acrescimos give "0" when their options are off, so the text can be placed in a sum
// without breaking the SQL.
QString TnApuracaoEFDContribuicoes::Desconto() const { return UsarDesconto ? "coalesce(B.VALORDESCONTO, 0)" : "0"; }

/// One row for each unit: no join can repeat it. Its rates are those in force; its budget is that of all works of the development.
/// Under RET, only what came in before the day of joining counts here.
/// The credits taken so far are those of its last month with any record: a month without receipts has none.
QString TnApuracaoEFDContribuicoes::SelectUnidades() const
{
    // Joins the unit's latest rate of one kind that began by the start of the period. It is a left
    // join, so a unit without a rate keeps its row.
    const auto aliquotas = [](const char *alias, zIriTipos::TnTipoCstPisCofins tipo) {
        return QString(R"(left join IMOVELPISCOFINS %1 on %1.CODIGOESCRIT = I.CODIGOESCRIT and %1.CODIGOIMOVEL = I.CODIGOIMOVEL
            and %1.TIPOCTSPISCOFINS = %2 and %1.DATAINIPISCOFINS = (select max(X.DATAINIPISCOFINS) from IMOVELPISCOFINS X
                where X.CODIGOESCRIT = I.CODIGOESCRIT and X.CODIGOIMOVEL = I.CODIGOIMOVEL and X.TIPOCTSPISCOFINS = %2 and X.DATAINIPISCOFINS <= :DE) )")
            .arg(alias)
            .arg(int(tipo));
    };
    // Receipts are summed by sale and development before units are joined, so a sale with two
    // units does not count them twice. "is not distinct from" also matches a missing development,
    // which lets such units through for Impedimento to report. A sale already paid in full stays
    // in if something was paid in the period. The earlier credits are looked up under
    // CODIGOEFDF205 = 1, the number GravarApuracao writes. GerarVenda needs the order by sale.
    return Format(R"(
        with RECEBIDO as (
            select B.CODIGOESCRIT, B.CODIGOVENDA, U.CODIGOEMPREEND, sum(case when B.DATABAIXA < :DE then B.VALORBAIXA else 0 end) QUITADO,
                sum(case when B.DATABAIXA < :DE then %0:s else 0 end) RECEBIDOACUM, sum(case when B.DATABAIXA >= :DE then %0:s else 0 end) RECEBIDOMES,
                sum(case when B.DATABAIXA >= :DE then B.VALORBAIXA else 0 end) PAGOMES, sum(%1:s) ACRESCIMOS
            from VENDAPARCELARECEBERBAIXA B
                join (select distinct X.CODIGOESCRIT, X.CODIGOVENDA, M.CODIGOEMPREEND from VENDAIMOVEL X
                      join IMOVEL M on M.CODIGOESCRIT = X.CODIGOESCRIT and M.CODIGOIMOVEL = X.CODIGOIMOVEL) U
                    on U.CODIGOESCRIT = B.CODIGOESCRIT and U.CODIGOVENDA = B.CODIGOVENDA
                left join EMPREENDIMENTO RE on RE.CODIGOESCRIT = U.CODIGOESCRIT and RE.CODIGOEMPREEND = U.CODIGOEMPREEND and RE.ADESAORET = '1'
            where B.CODIGOESCRIT = :ESCRIT and B.DATABAIXA <= :ATE and (RE.CODIGOEMPREEND is null or B.DATABAIXA < RE.DATAADESAO)
            group by 1, 2, 3)
        select V.CODIGOESCRIT, V.CODIGOVENDA, VI.CODIGOIMOVEL, V.DATAVENDA, V.NUMEROCONTRATO, V.VALORTOTALVENDA, VI.VALORVENDA,
            R.RECEBIDOACUM, R.RECEBIDOMES, R.ACRESCIMOS, PG.INSCFEDERAL INSCFEDERALPAGADOR, EP.CODIGOEMPREEND, EP.APROPRIACREDITOEFD, EP.DATAINICIOCREDITOEFD,
            case when EP.ADESAORET = '1' then EP.CODIGOEMPREEND else 0 end SOBRET,
            DB.CSTPISCOFINS CSTDEBITO, DB.ALIQPIS PISDEBITO, DB.ALIQCOFINS COFINSDEBITO,
            CR.CSTPISCOFINS CSTCREDITO, CR.ALIQPIS PISCREDITO, CR.ALIQCOFINS COFINSCREDITO,
            AN.VALORPISDESCANT + AN.VALORPISDESC PISANTERIOR, AN.VALORCOFINSDESCANT + AN.VALORCOFINSDESC COFINSANTERIOR,
            EE.COEFICIENTEMQUADRADO, EE.DESCRESTRUTURA,
            coalesce(EN.ENDERECO1, '') || ' ' || coalesce(EN.COMPLEMENTO, '') || '- ' || coalesce(EN.ENDERECO2, '') || ' - ' || coalesce(EN.CEP, '') DESCRENDERECO,
            (select sum(X.VALORVENDA) from VENDAIMOVEL X where X.CODIGOESCRIT = V.CODIGOESCRIT and X.CODIGOVENDA = V.CODIGOVENDA) VALORUNIDADES,
            (select sum(OC.VALORTOTALORCADO) from OBRA OB join OBRAORCAMENTO OC on OC.CODIGOESCRIT = OB.CODIGOESCRIT and OC.CODIGOOBRA = OB.CODIGOOBRA
             where OB.CODIGOESCRIT = I.CODIGOESCRIT and OB.CODIGOEMPREEND = I.CODIGOEMPREEND and %2:s) VALORTOTALORCADO
        from RECEBIDO R
            join VENDA V on V.CODIGOESCRIT = R.CODIGOESCRIT and V.CODIGOVENDA = R.CODIGOVENDA
            join VENDAIMOVEL VI on VI.CODIGOESCRIT = V.CODIGOESCRIT and VI.CODIGOVENDA = V.CODIGOVENDA
            join IMOVEL I on I.CODIGOESCRIT = VI.CODIGOESCRIT and I.CODIGOIMOVEL = VI.CODIGOIMOVEL
                and I.CODIGOEMPREEND is not distinct from R.CODIGOEMPREEND
            left join VENDERECO EN on EN.CODIGOENDERECO = I.CODIGOENDERECO
            left join VENDAPARCELARECEBERCAB PC on PC.CODIGOESCRIT = V.CODIGOESCRIT and PC.CODIGOVENDA = V.CODIGOVENDA
            left join PESSOAFINANCEIRO PG on PG.CODIGOPESSOAFIN = PC.CODIGOPESSOAFIN
            left join EMPREENDIMENTO EP on EP.CODIGOESCRIT = I.CODIGOESCRIT and EP.CODIGOEMPREEND = I.CODIGOEMPREEND
            left join EMPREENDIMENTOESTRUTURA EE on EE.CODIGOESCRIT = I.CODIGOESCRIT and EE.CODIGOEMPREEND = I.CODIGOEMPREEND
                and EE.CODIGOESTRUTURA = (select min(X.CODIGOESTRUTURA) from EMPREENDIMENTOESTRUTURA X
                    where X.CODIGOESCRIT = I.CODIGOESCRIT and X.CODIGOEMPREEND = I.CODIGOEMPREEND and X.CODIGOIMOVEL = I.CODIGOIMOVEL)
            left join VENDAEFDF205 AN on AN.CODIGOEFDF205 = 1 and AN.CODIGOEFDF200 = (select X.CODIGOEFDF200 from VENDAEFDF200 X
                where X.CODIGOESCRIT = V.CODIGOESCRIT and X.CODIGOVENDA = V.CODIGOVENDA and X.CODIGOIMOVEL = I.CODIGOIMOVEL and X.COMPETENCIAEFD < :DE
                    and exists (select 1 from VENDAEFDF205 Y where Y.CODIGOEFDF200 = X.CODIGOEFDF200)
                order by X.COMPETENCIAEFD desc, X.CODIGOEFDF200 desc {LIMIT(1)})
            %3:s
        where V.VALORTOTALVENDA > 0 and V.TIPOOPERACAOIMOBILIARIO = 1 and V.DATAVENDA <= :ATE and (V.DATACANCELAMENTO is null or V.DATACANCELAMENTO > :DE)
            and (R.QUITADO < V.VALORTOTALVENDA or R.PAGOMES > 0) and R.RECEBIDOMES > 0 %4:s
        order by 2, 3)",
                  {"B.VALORBAIXA + " + Acrescimos() + " - " + Desconto(),
                   UsarAcrescimoContr ? "coalesce(B.VALORACRESCIMOCONTRATUAL, 0) + coalesce(B.VALORVARIACAOMOEDA, 0)" : "0",
                   nIncSSql_U::CondicaoDataOrcamento("OC", {}),
                   aliquotas("DB", zIriTipos::ctDebito) + aliquotas("CR", zIriTipos::ctCredito),
                   FiltroInclusion("I.CODIGOEMPREEND", CodigoEmpreend)});
}

void TnApuracaoEFDContribuicoes::GerarRegistrosEscrit(const TnClientDataSet &e, TnFraProgresso &progresso)
{
    const int64_t escritorio = e["CODIGOPESSOAFIN"].AsInteger();
    // An office without an address or a RAIS code gets a message and no records at all, not even
    // those of RET.
    if (e["CODIGOENDERECO"].IsNull()) {
        MsgErroEscrit = QString("Empresa %1 não tem endereço padrão.").arg(escritorio);
        return;
    }
    if (e["CODIGORAIS"].IsNull()) {
        MsgErroEscrit = Format("Empresa %d não tem código RAIS informado em seu município (Código %s, %s - %s)",
                               {escritorio, e["CODIGOMUNICIPIO"].AsString(), e["NOMEMUNIC"].AsString(), e["SIGLAESTADO"].AsString()});
        return;
    }
    // These describe one office, so they have to be read before the next one is processed.
    CountErroVenda = 0;
    MensagemErroVendaArray.clear();
    MsgErroEscrit.clear();

    // The values follow the order in which the names first appear in the SQL: :DE, :ESCRIT, :ATE.
    // Repeated names take no further value.
    const auto unidades = Ler(SelectUnidades(), {Inicio(), escritorio, Fim()});
    // The sign of the movement type turns reversals into deductions: 10 pieces at 5 of type 2 add
    // 50, and 2 pieces at 5 of type -2 take off 10, which leaves 40.
    const auto custos =
        Ler(QString(SelectCustos)
                .arg("sign(RA.TIPOMVTOESTOQUE) * cast(RA.QUANTIDADERATEIO as double precision) * RA.VALORCUSTOOPERACIONALUNIT",
                     FiltroInclusion("RA.CODIGOEMPREEND", CodigoEmpreend)),
            {Inicio(), escritorio, Fim()});
    progresso.ConfigurarProgressoTotal(*unidades, "Gerando dados...");
    // There is no Next here, because GerarVenda moves the cursor. It must pass at least one row,
    // or this loop would not end.
    while (!unidades->Eof())
        GerarVenda(e, *unidades, *custos, progresso);
    Gerar1800(escritorio);
}

/// Goes past the units of the current sale.
void TnApuracaoEFDContribuicoes::GerarVenda(const TnClientDataSet &escritorio, TnClientDataSet &u, TnClientDataSet &custos,
                                            TnFraProgresso &progresso)
{
    // Kept in variables because the cursor moves on while the codes are still needed.
    const int64_t codigoEscrit = u["CODIGOESCRIT"].AsInteger(), venda = u["CODIGOVENDA"].AsInteger();
    // The order by code decides which buyer becomes the main one in F200 and keeps that choice the
    // same from run to run.
    const auto pessoas = Ler("select P.INSCFEDERAL from VENDACOMPRADOR C join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = C.CODIGOPESSOAFIN "
                             "where C.CODIGOESCRIT = :ESCRIT and C.CODIGOVENDA = :VENDA order by C.CODIGOPESSOAFIN",
                             {codigoEscrit, venda});
    QStringList compradores;
    pessoas->ForEach([&] { compradores << pessoas->Fields(0).AsString(); });

    // Units under RET share other receipts than the rest of the sale.
    std::map<int64_t, std::pair<std::vector<int>, double>> grupos;
    // This is a notice only: units adding up to 300,000 in a contract of 310,000 are listed, but
    // the sale still gets its records and CountErroVenda does not rise.
    if (const double contrato = u["VALORTOTALVENDA"].AsFloat(), unidades = u["VALORUNIDADES"].AsFloat();
        RoundValor(contrato - unidades) != 0)
        MensagemErroVendaArray.push_back(
            {codigoEscrit, venda, escritorio["NOME"].AsString(),
             QString("Os valores dos imóveis somam %1, e o da venda é %2").arg(Dinheiro(unidades), Dinheiro(contrato))});
    // The first pass checks the units and collects rows and prices by group. The shares need a
    // group's full price and its last unit, and neither is known before this pass ends.
    for (; !u.Eof() && u["CODIGOVENDA"].AsInteger() == venda; u.Next()) {
        progresso.IncProgressoTotal();
        if (const QString erro = Impedimento(u, compradores); !erro.isEmpty()) {
            MensagemErroVendaArray.push_back({codigoEscrit, venda, escritorio["NOME"].AsString(), erro});
            ++CountErroVenda;
        } else {
            // The key is the development's code for a unit under RET and 0 for the others, so
            // units under RET are grouped by development.
            auto &[linhas, preco] = grupos[u["SOBRET"].AsInteger()];
            linhas.push_back(u.RecNo());
            preco += u["VALORVENDA"].AsFloat();
        }
    }
    for (const auto &[sobRet, grupo] : grupos) {
        const std::vector<int> &linhas = grupo.first;
        TnPartilha partilha(grupo.second);
        // Row numbers count from 1 and positions from 0, hence the subtraction. The caller goes on
        // from the cursor, so it must stand past this sale again after these visits.
        for (const int linha : linhas)
            u.NaPosicao(linha - 1, [&] {
                TnRegistroF200 &r = Registro.emplace_back(F200(u, compradores, partilha, linha == linhas.back()));
                const int64_t creditos = u["APROPRIACREDITOEFD"].AsInteger();
                // Credits need both a development that takes them and a starting date no later
                // than the end of the period.
                if (creditos != zIriTipos::fdNao && u["DATAINICIOCREDITOEFD"].AsDateTime() <= Fim())
                    r.RegistroF205 = F205(u, custos, r.PercRecReceb);
                // The month's share counts no more than was still open: with a price of 100,000,
                // 95,000 received before and 8,000 now, it is 5,000 or 5%. If more than the price
                // had come in before, it is 0. The inner maximum keeps the upper limit from
                // falling below 0, which std::clamp does not allow.
                if (r.RegistroF205 && creditos == zIriTipos::fdCustoIncCustoOrc)
                    r.RegistroF210 =
                        F210(u, *r.RegistroF205,
                             RoundValor(std::clamp(r.VlTotVend - r.VlRecAcum, 0.0, std::max(r.VlTotRec, 0.0)) / r.VlTotVend * 100));
            });
    }
}

/// A receipt falls on each unit of its sale by the unit's share of the price; equally where none has a price. It has no rate when the
/// development was marked, or the rate entered, after it.
void TnApuracaoEFDContribuicoes::Gerar1800(int64_t escritorio)
{
    // This takes the receipts from the day of joining on, the counterpart of those in
    // SelectUnidades; without such a day all of them count here. Of a receipt of 3,000, units
    // priced 200,000 and 100,000 get 2,000 and 1,000. The 1e0 makes the equal split a
    // floating-point division, since 1 / 3 in integers would be 0.
    const auto linhas =
        Ler(Format(R"(
        select EP.CODIGOEMPREEND, EP.NOMEEMPRE, EP.INSCRFEDERALEMPREEND,
            coalesce(nullif(max(B.ALIQRET), 0), (select max(ALIQRET) from CONFIGRET)) ALIQRET, sum(%0:s * B.VALORBAIXA) BAIXAS,
            sum(%0:s * (%1:s)) ACRESCIMOS, sum(%0:s * %2:s) DESCONTOS
        from VENDAPARCELARECEBERBAIXA B
            join VENDA V on V.CODIGOESCRIT = B.CODIGOESCRIT and V.CODIGOVENDA = B.CODIGOVENDA
            join VENDAIMOVEL VI on VI.CODIGOESCRIT = V.CODIGOESCRIT and VI.CODIGOVENDA = V.CODIGOVENDA
            join (select CODIGOVENDA, count(*) UNIDADES, sum(VALORVENDA) PRECO from VENDAIMOVEL where CODIGOESCRIT = :ESCRIT group by 1) S
                on S.CODIGOVENDA = V.CODIGOVENDA
            join IMOVEL I on I.CODIGOESCRIT = VI.CODIGOESCRIT and I.CODIGOIMOVEL = VI.CODIGOIMOVEL
            join EMPREENDIMENTO EP on EP.CODIGOESCRIT = I.CODIGOESCRIT and EP.CODIGOEMPREEND = I.CODIGOEMPREEND
        where B.CODIGOESCRIT = :ESCRIT and B.DATABAIXA between :DE and :ATE and EP.ADESAORET = '1' and coalesce(EP.DATAADESAO, B.DATABAIXA) <= B.DATABAIXA %3:s
        group by 1, 2, 3 order by 1)",
                   {"case when S.PRECO > 0 then coalesce(cast(VI.VALORVENDA as double precision) / S.PRECO, 0) else 1e0 / S.UNIDADES end",
                    Acrescimos(), Desconto(), FiltroInclusion("EP.CODIGOEMPREEND", CodigoEmpreend)}),
            {escritorio, Inicio(), Fim()});
    for (TnClientDataSet &e = *linhas; !e.Eof(); e.Next()) {
        TnRegistroF1800 &r = Registro1800.emplace_back();
        r.Escritorio.Codigo = escritorio;
        r.CodigoEmpreend = e["CODIGOEMPREEND"].AsInteger();
        r.NomeEmpreend = e["NOMEEMPRE"].AsString();
        r.IncImob = r.InscrFederalEmpreend = e["INSCRFEDERALEMPREEND"].AsString();
        r.RecRecebRet = RoundValor(e["BAIXAS"].AsFloat());
        r.RecFinRet = RoundValor(e["ACRESCIMOS"].AsFloat());
        // Receipts of 100,000 with 500 of surcharges and 300 of discounts give a base of 100,200,
        // and a rate of 4% makes 4,008 to pay.
        r.BcRet = RoundValor(r.RecRecebRet + r.RecFinRet - RoundValor(e["DESCONTOS"].AsFloat()));
        r.AliqRet = e["ALIQRET"].AsFloat();
        r.VlRecUni = r.AliqRet * r.BcRet / 100;
        // A due date that was set takes precedence; otherwise the period's own date is used.
        r.DtRecUni = (DataRecolhimentoUnif ? DataRecolhimentoUnif : Competencia).Data();
        r.CodRec = codigoReceita;
    }
}

void TnApuracaoEFDContribuicoes::GravarApuracao()
{
    if (Registro.empty() && Registro1800.empty())
        return;
    const auto progresso = CriarProgresso();
    // Asked once for each table; from there the codes are counted up in memory.
    const auto proximo = [this](const char *tabela, const char *coluna) {
        return PegarProximoCodigo(tabela, coluna, {}, {}, 0, 1, *Conexao);
    };
    TBlockCommand comandos;
    progresso->ConfigurarProgressoTotal(0, int(Registro.size() + Registro1800.size()), "Gerando comandos para gravar no banco de dados...");
    for (int64_t codigo = proximo("VENDAEFDF200", "CODIGOEFDF200"); TnRegistroF200 & r : Registro) {
        progresso->IncProgressoTotal();
        // The code must be set before the inserts are built, since the F205 and F210 rows refer to
        // it. If the next code is 51, the first unit's rows are 51, (51, 1) and (51, 1), and the
        // next unit gets 52.
        r.CodigoEfdF200 = codigo++;
        Incluir(comandos, "VENDAEFDF200", "COMPETENCIAEFD", {Competencia.Data()}, r);
        if (r.RegistroF205)
            Incluir(comandos, "VENDAEFDF205", "CODIGOEFDF200, CODIGOEFDF205", {r.CodigoEfdF200, 1}, *r.RegistroF205);
        if (r.RegistroF210)
            Incluir(comandos, "VENDAEFDF210", "CODIGOEFDF200, CODIGOEFDF210", {r.CodigoEfdF200, 1}, *r.RegistroF210);
    }
    for (int64_t codigo = proximo("EMPREENDIMENTORETEFD1800", "CODIGOEFD1800"); TnRegistroF1800 & r : Registro1800) {
        progresso->IncProgressoTotal();
        r.CodigoEFD1800 = codigo++;
        Incluir(comandos, "EMPREENDIMENTORETEFD1800", "COMPETENCIARET", {Competencia.Data()}, r);
    }

    // The count starts anew because there can be more commands than records: a unit with both
    // credit records has three.
    progresso->ConfigurarProgressoTotal(0, comandos.Count(), "Gravando dados no banco de dados...");
    // All inserts share one transaction, and an error in the loop skips the Commit, so a period is
    // not committed in part.
    TnTransacao transacao(*Conexao);
    for (const TnComandoSQL &comando : comandos.ToCommandList()) {
        progresso->IncProgressoTotal();
        ExecutarSQLDireto(comando.Texto, comando.Valores, *Conexao);
    }
    transacao.Commit();
}

}
