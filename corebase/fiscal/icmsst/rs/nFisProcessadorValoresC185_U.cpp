/*
 * Works out the average unit values of own ICMS and ICMS-ST in stock for an exit item. Exec looks
 * in the provider's cache first, then CarregarDadosItem fills the member item, and the year of its
 * date picks one of two methods. From 2021 on, the average is weighted over the previous month's
 * inventory plus the month's purchases and returned sales, minus returned purchases; before that,
 * the last purchase decides. A returned sale needs the average of its original sale, so
 * CarregarCdsC181 calls Exec again for that earlier item. The provider shares the monthly tables,
 * the cache and the calculation log among all processors.
 */
#include "nDateUtil.h"
#include "nFisProvedorDadosRS_U.h"
#include "nUtil.h"

namespace nFisRepositorioRessarcComplemRS_U {

/// Where own ICMS or ICMS-ST stands in each kind of row.
struct TnProcessadorValoresC185::TnImposto {
    QString Nome, Inventario, C180, C181, C186;
};

QString TnValoresC185::GetDescr() const { return "ValorOp: " + NumeroParaTexto(ValorOP) + "; Valor ST: " + NumeroParaTexto(ValorST); }

// An item that can't be loaded yields zeros, and those are cached as well, so a repeated request
// doesn't search again. The record is appended only after the calculation, which may itself have
// added earlier items through the recursion.
TnValoresC185 TnProcessadorValoresC185::Exec(int64_t chave, int64_t seq)
{
    TnClientDataSet &cache = provedor.CdsCacheC185();
    if (cache.FindKey({chave, seq}))
        return {cache["VALOROP"].AsFloat(), cache["VALORST"].AsFloat()};
    item = {chave, seq};
    TnValoresC185 valores;
    if (CarregarDadosItem())
        valores = YearOf(item.Data) >= 2021 ? ProcessarPosterior2021() : ProcessarAnterior2021();
    cache.AppendRecord({chave, seq, valores.ValorOP, valores.ValorST});
    return valores;
}

bool TnProcessadorValoresC185::CarregarDadosItem()
{
    const auto ler = [this](const TnClientDataSet &linha) {
        item.Produto = linha["CODIGOPRODUTO"].AsInteger();
        item.Numero = linha["NUMERONF"].AsInteger();
        item.Data = linha["DATALCTOFIS"].AsDateTime();
        item.Aliquota = linha["ALIQICMS"].AsFloat();
        return true;
    };
    // Remembers the month it was asked for, even when the item isn't there, so the next call
    // starts with it.
    const auto noMes = [&](TDateTime data) {
        TnClientDataSet &itens = provedor.CarregarCdsC185Banco(ultimoMes = data);
        return itens.FindKey({item.Chave, item.Seq}) && ler(itens);
    };
    // Items tend to be found in the month used last, and trying it first saves the query for the
    // date of the invoice.
    if (ultimoMes && noMes(ultimoMes))
        return true;
    const TDateTime data = PegarValorCampo("LCTOFISSAI", "DATALCTOFIS", "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISSAI = :CHAVE",
                                           {provedor.CodigoEmpresa(), item.Chave})
                               .AsDateTime();
    // Without a date the invoice doesn't exist and the result is false. With one, this point is
    // reached with the item already loaded, so the result is true.
    if (!data || noMes(data))
        return bool(data);
    // A sale by fiscal printer or SAT has no C185 of its own, but it can be returned.
    const auto avulso =
        ExecutarSQL(TnGeradorSql::GetSqlC185(true), {provedor.CodigoEmpresa(), provedor.CodigoEstab(), item.Chave, item.Seq});
    return !avulso->IsEmpty() && ler(*avulso);
}

TnValoresC185 TnProcessadorValoresC185::ProcessarPosterior2021()
{
    // The names follow the order of TnImposto: log label, inventory, C180, C181 and C186. Both
    // sets must list the same kinds of row, as CalcularParte treats the two taxes alike.
    static const TnImposto proprio{"VL_UNIT_ICMS_OP_ESTOQUE_CONV", "VALORMEDIOICMS", "VL_UNIT_ICMS_OP_CONV",
                                   "VL_UNIT_ICMS_OP_ESTOQUE_CONV_SAIDA", "VL_UNIT_ICMS_OP_CONV_ENTRADA"};
    static const TnImposto retido{"VL_UNIT_ICMS_ST_ESTOQUE_CONV", "VALORMEDIOICMSST", "VL_UNIT_ICMS_ST_CONV",
                                  "VL_UNIT_ICMS_ST_ESTOQUE_CONV_SAIDA", "VL_UNIT_ICMS_ST_CONV_ENTRADA"};
    // The returned sales must be in place before either average, since CalcularParte only reads
    // them.
    CarregarCdsC181();
    return {CalcularMedia(proprio), CalcularMedia(retido)};
}

void TnProcessadorValoresC185::CarregarCdsC181()
{
    if (provedor.DoProduto(provedor.CarregarCdsC181Banco(item.Data), item.Produto).IsEmpty())
        return;
    // Only earlier exits are asked for, so that the recursion ends.
    const auto novas = provedor.ConsultarC181Novos(item.Produto, item.Data);
    for (TnClientDataSet &nova = *novas; !nova.Eof(); nova.Next()) {
        const auto valor = [&](const char *coluna) { return nova[coluna].Value(); };
        // A return without a known original sale has no value to bring back and is left out. One
        // that is already in the set was added for an earlier item, and adding it again would
        // count its quantity twice.
        if (valor("SAIDA_CHAVELCTOFISSAI").IsNull() || provedor.CdsC181().FindKey({valor("CHAVELCTOFISENT"), valor("SEQ")}))
            continue;
        // The nested calculation gets a processor of its own because Exec overwrites item, which
        // this object still needs.
        const TnValoresC185 estoque =
            TnProcessadorValoresC185(provedor).Exec(valor("SAIDA_CHAVELCTOFISSAI").AsInteger(), valor("SAIDA_SEQ").AsInteger());
        provedor.CdsC181().AppendRecord({valor("CHAVELCTOFISENT"), valor("NUMERONF"), valor("SEQ"), item.Produto, valor("DATALCTOFIS"),
                                         valor("SAIDA_DATALCTOFIS"), QuantidadeConvertida(nova), estoque.ValorOP, estoque.ValorST});
    }
}

double TnProcessadorValoresC185::CalcularMedia(const TnImposto &imposto)
{
    // Value and quantity come from the same rows, so the division gives a weighted average: 10
    // units at 2.00 and 30 at 4.00 make 140 over 40, or 3.5.
    const double valor = CalcularParte(imposto, 1), quantidade = CalcularParte(imposto, 2);
    // Purchases that were all returned leave a residue of rounding, which is no quantity to divide by.
    const double media = Round6(Dividir(valor, Round6(quantidade)));
    AddLog(1, imposto.Nome + " parte 3:", media);
    return media;
}

/// Part 1 sums values and part 2 quantities, of the rows that have a value of this tax.
double TnProcessadorValoresC185::CalcularParte(const TnImposto &imposto, int parte)
{
    const bool comLog = provedor.DeveGerarLog();
    const auto parcela = [&](const TnClientDataSet &linha, const QString &coluna, const char *quantidade = "QUANT_CONV") {
        const double unitario = linha[coluna].AsFloat();
        // A row whose unit value isn't positive adds nothing to either part, so it doesn't pull
        // the average down. With 10 units at 2.00 and 5 at 0, the parts are 20 and 10 and the
        // average stays 2.00.
        return unitario > 0 ? linha[quantidade].AsFloat() * (parte == 1 ? unitario : 1) : 0;
    };
    const auto anotar = [&](const char *componente, double valor) {
        if (comLog)
            AddLog(1, QString("%1 parte %2%3:").arg(imposto.Nome).arg(parte).arg(componente), valor);
        return valor;
    };
    // The tables cover whole months, so rows after the item's date have to be filtered out here;
    // those of the same day count.
    const auto ateODia = [&](TnClientDataSet &mes, const char *data, const QString &coluna) {
        double soma = 0;
        for (TnClientDataSet &linha = provedor.DoProduto(mes, item.Produto); !linha.Eof(); linha.Next())
            if (linha[data].AsDateTime() <= item.Data)
                soma += parcela(linha, coluna);
        return soma;
    };

    TnControleInventario &inventario = provedor.ControleInv();
    // The opening stock is the inventory dated in the month before the item. Procurar leaves the
    // row it found as the current one, which Cds() then reads.
    const bool emEstoque = inventario.Procurar(item.Produto, IncMonth(item.Data, -1));
    double total = anotar(" inventario", emEstoque ? parcela(inventario.Cds(), imposto.Inventario, "QTDEESTOQUE") : 0);
    total += anotar(" c180", ateODia(provedor.CarregarCdsC180(item.Data), "DATALCTOFIS", imposto.C180));

    if (comLog)
        AddLog(1, "Registros C181 usados para acumular (QUANT_CONV" + (parte == 1 ? " * " + imposto.C181 : QString()) + "): ");
    double devolvido = 0;
    for (TnClientDataSet &linha = provedor.DoProduto(provedor.CdsC181(), item.Produto); !linha.Eof(); linha.Next()) {
        const TDateTime data = linha["DATALCTOFIS"].AsDateTime();
        // The set collects returns of several months, so both ends of the month so far are
        // checked. The original sale must also be from before the item's day: for an item of 15
        // March, a sale of 10 March returned on the 12th counts, but a sale of the 15th doesn't.
        if (data < StartOfTheMonth(item.Data) || data > item.Data || linha["DATALCTOFISREF"].AsDateTime() >= item.Data)
            continue;
        const double valor = parcela(linha, imposto.C181);
        devolvido += valor;
        if (comLog)
            AddLog(2, "NF " + linha["NUMERONF"].AsString() + " SEQ " + linha["SEQ"].AsString() + "=" + NumeroParaTexto(valor));
    }
    total += anotar(" c181", devolvido);
    // Returned purchases leave the stock, so they are the only component that is subtracted.
    total -= anotar(" c186", ateODia(provedor.CarregarCdsC186(item.Data), "DATALCTOFISSAI", imposto.C186));
    return anotar("", total);
}

// Takes the most recent purchase before the day of the exit, leaving out cancelled invoices and
// the CFOPs of the filter. Own ICMS is estimated from the net price and the item's rate, while
// ICMS-ST comes from the invoice.
TnValoresC185 TnProcessadorValoresC185::ProcessarAnterior2021()
{
    const TnClientDataSet &compra = CarregarSQL(FCdsLctoAnterior2021,
                                                R"(
        select P.DATALCTOFIS, P.VALORTOTAL, P.VALORDESCONTO, P.QUANTIDADE, F.FATOR, ST.VALORSUBTRIBUT, ST.VALORSTRETIDOANT
        from LCTOFISENTPRODUTO P
        join LCTOFISENT L on L.CODIGOEMPRESA = P.CODIGOEMPRESA and L.CHAVELCTOFISENT = P.CHAVELCTOFISENT and coalesce(L.CANCELADA, '0') <> '1'
        left join SPEDFIS0220 F on F.CODIGOEMPRESA = P.CODIGOEMPRESA and F.CODIGOPRODUTO = P.CODIGOPRODUTO and F.CODIGOUN = P.UNIDADEMEDIDA
        left join LCTOFISENTSUBTRIBUT ST on ST.CODIGOEMPRESA = P.CODIGOEMPRESA and ST.CHAVELCTOFISENT = P.CHAVELCTOFISENT and ST.SEQ = P.SEQ
            and ST.CODIGOPRODUTO = P.CODIGOPRODUTO
        where P.CODIGOEMPRESA = :EMPRESA and P.CODIGOESTAB + 0 = :ESTAB and P.CODIGOPRODUTO = :PRODUTO and P.DATALCTOFIS < :DATA
            and not ()" + TnGNREMotivoUtils::MontarFiltroCFOPEnt("P")
                                                    + R"()
        order by P.DATALCTOFIS desc, P.CHAVELCTOFISENT desc, P.SEQ {LIMIT(1)})",
                                                {provedor.CodigoEmpresa(), provedor.CodigoEstab(), item.Produto, item.Data});
    const auto valor = [&](const char *coluna) { return compra[coluna].AsFloat(); };
    // With a total of 110, a discount of 10, a quantity of 2 and a factor of 5, there are 10
    // converted units. At a rate of 17, own ICMS is 100 / 10 * 17 / 100 = 1.70, and a
    // VALORSUBTRIBUT of 30 gives 3.00 of ST per unit.
    const double quantidade = valor("QUANTIDADE") * Fator(compra["FATOR"]);
    const TnValoresC185 valores{Round6(Dividir(valor("VALORTOTAL") - valor("VALORDESCONTO"), quantidade) * item.Aliquota / 100),
                                Round6(Dividir(valor(valor("VALORSUBTRIBUT") > 0 ? "VALORSUBTRIBUT" : "VALORSTRETIDOANT"), quantidade))};
    AddLog(1, "VL_UNIT_ICMS_OP_ESTOQUE_CONV", valores.ValorOP);
    AddLog(1, "VL_UNIT_ICMS_ST_ESTOQUE_CONV", valores.ValorST);
    return valores;
}

// The log groups its lines under this text, so all lines of one item end up together.
QString TnProcessadorValoresC185::GetKeyItem() const
{
    return QString("NF %1 SEQ %2, Lcto Saida %3, Data %4")
        .arg(item.Numero)
        .arg(item.Seq)
        .arg(item.Chave)
        .arg(FormatDateTime("dd/mm/yyyy", item.Data));
}

void TnProcessadorValoresC185::AddLog(int nivel, const QString &descricao, std::optional<double> valor)
{
    if (provedor.DeveGerarLog())
        provedor.RegistrarLogCalculo(nivel, GetKeyItem(), descricao, valor);
}

}
