// The totals of the totals engine: the twelve groupings over one way of adding up.
#include "nFisDPListarLctoFisTotal_U.h"
#include "nSemControles.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <numeric>

namespace nFisDPListarLctoFisTotal_U {

namespace {

// Sums the tax lines held in cdsImposto into rows of cdsTotal, one set of rows for each distinct
// grouping key. GerarTotal picks a grouping by TipoTotal, and the grouping names its key fields to
// Agrupar, which lays out the columns, creates the dataset and runs Totalizar for each family of
// taxes wanted. Totalizar gathers the sums in memory, and GravarSoma writes them once the lines
// have been read. The lines, documents and PIS/COFINS rows must be loaded before, as the totals
// are taken from those datasets.
struct TnColuna {
    const char *Nome, *Caption;
    TnFieldType Tipo = ftFloat;
    int Tamanho = 0;
};

/// What lines add to their totals, under the same names. Rows by origin have the first five.
constexpr TnColuna Somadas[] = {{"ValorContabil", "Valor Contábil"},
                                {"BaseImposto", "Base"},
                                {"ValorImposto", "Imposto"},
                                {"IsentasImposto", "Isentas"},
                                {"OutrasImposto", "Outras"},
                                {"ValorSTDeduzido", "ST Deduzida"},
                                {"ValorFCPST", "FCP ST"},
                                {"ValorExValorAdicional", "Excluído do Adicionado"}};
// Covers ValorContabil to OutrasImposto. Totalizar and GravarSoma both count on this order in
// Somadas, so a new column must go after these.
constexpr size_t DaOrigem = 5;
// Paired with ColunasDetalhe by position, so both lists must keep the same order and there must be
// a caption for each column.
constexpr const char *CaptionsDetalhe[] = {"Crédito Aproveitado", "Isentas (Detalhe)", "Não Tributadas", "Base Reduzida",
                                           "Diferidas",           "Suspensas",         "Substituição",   "Outras (Detalhe)"};

// Agrupar looks key fields up here by name and uses the entry found without a further test, so a
// field that a grouping passes must be listed.
constexpr TnColuna DeGrupo[] = {{"AliqImposto", "Alíquota"},
                                {"CodigoCFOP", "Natureza", ftInteger},
                                {"DataLctoFis", "Data", ftDate},
                                {"SiglaEstadoOrigem", "Estado", ftString, 2},
                                {"CodigoMunicOrigem", "Município", ftInteger},
                                {"SiglaEstadoOrigemLcto", "Estado do Lançamento", ftString, 2},
                                {"CodigoMunicOrigemLcto", "Município do Lançamento", ftInteger},
                                {"SiglaEstadoDestino", "Estado de Destino", ftString, 2},
                                {"CodigoPessoa", "Pessoa", ftLargeint},
                                {"CodigoHistFis", "Histórico", ftInteger},
                                {"CdModelo", "Modelo", ftString, 2}};

TField &Acrescentar(TnClientDataSet &dados, const TnColuna &coluna)
{
    TField &campo = dados.AddField(coluna.Nome, coluna.Tipo, coluna.Tamanho);
    campo.DisplayLabel = coluna.Caption;
    // AliqImposto has the default type ftFloat as well, so a rate is shown with two decimals like
    // an amount.
    if (coluna.Tipo == ftFloat)
        campo.DisplayFormat = "#,##0.00";
    return campo;
}

// The first field that differs decides: {"A", 1, 3} comes before {"A", 1, 5}. Equal keys give
// false both ways, which is how std::map joins their lines. Keys in one map must have the same
// length, as the loop runs by the size of the first.
struct TnOrdemDasChaves {
    bool operator()(const VariantList &uma, const VariantList &outra) const
    {
        for (size_t i = 0; i < uma.size(); ++i)
            if (const int ordem = CompareVariant(uma[i], outra[i]))
                return ordem < 0;
        return false;
    }
};

// Totalizar lists its source fields in this same order, and GravarSoma pairs names with values by
// position, so both ends must change together.
const QStringList ChaveComum = {"Origem", "TipoImposto", "CodigoEstab"};

}

/// A total while it grows; the dataset gets it when it is complete.
struct TnFisDPListarLctoFisTotal::TnSoma {
    std::array<double, std::size(Somadas)> Valores{};
    // While it is empty, GravarSoma writes no detail columns, which cdsTotal may not have.
    std::optional<decltype(TnDadosImpostoDet::Valores)> Detalhes;
    Variant Cancelada; ///< like the key, that of the last line
    int64_t Chave = 0;

    void Somar(const TnSoma &linha)
    {
        std::ranges::transform(Valores, linha.Valores, Valores.begin(), std::plus());
        if (linha.Detalhes && Detalhes)
            std::ranges::transform(*Detalhes, *linha.Detalhes, Detalhes->begin(), std::plus());
        else if (linha.Detalhes)
            Detalhes = linha.Detalhes;
        // The last line visited wins. Totalizar walks the lines by document key within origin and
        // tax, so this is the highest key in the group.
        Cancelada = linha.Cancelada;
        Chave = linha.Chave;
    }
};

// ---- groupings

void TnFisDPListarLctoFisTotal::GerarTotal()
{
    using Eu = TnFisDPListarLctoFisTotal;
    // TipoTotal counts from 1, so 1 is TotalizarEstado and 12 is TotalizarMunicUFOrigemUFDestino.
    // Moving an entry changes what a number selects.
    static constexpr void (Eu::*totais[])() = {&Eu::TotalizarEstado,
                                               &Eu::TotalizarMunic,
                                               &Eu::TotalizarAliq,
                                               &Eu::TotalizarCFOP,
                                               &Eu::TotalizarPessoa,
                                               &Eu::TotalizarHistoricoFis,
                                               &Eu::TotalizarDataLctoFis,
                                               &Eu::TotalizarPessoaNatureza,
                                               &Eu::TotalizarNaturezaEstadoAliq,
                                               &Eu::TotalizarModeloPessoaNaturezaUFOriUFDest,
                                               &Eu::TotalizarNaturezaUFOrigemAliqUFDestino,
                                               &Eu::TotalizarMunicUFOrigemUFDestino};
    if (TipoTotal < 1 || TipoTotal > std::ssize(totais))
        return;
    const TnSemControles semControles(cdsTotal);
    (this->*totais[TipoTotal - 1])();
    cdsTotal.First();
}

void TnFisDPListarLctoFisTotal::TotalizarEstado()
{
    Agrupar({"SiglaEstadoOrigem"}, true);
    // Totalizar leaves the dataset indexed by the whole key. This order puts the rows of one state
    // together for the walk below, whose final position GerarTotal resets with First.
    cdsTotal.SetIndexFieldNames("SiglaEstadoOrigem");
    for (cdsTotal.First(); !cdsTotal.Eof(); cdsTotal.Next())
        if (const QString estado = cdsTotal["SiglaEstadoOrigem"].AsString(); !estado.isEmpty())
            ProcurarEstado(estado);
}

void TnFisDPListarLctoFisTotal::TotalizarMunic()
{
    Agrupar({"SiglaEstadoOrigem", "CodigoMunicOrigem"}, true);
    cdsTotal.SetIndexFieldNames("SiglaEstadoOrigem;CodigoMunicOrigem");
    // The municipality is looked up only under a state that is filled in and was found.
    for (cdsTotal.First(); !cdsTotal.Eof(); cdsTotal.Next())
        if (const QString estado = cdsTotal["SiglaEstadoOrigem"].AsString(); !estado.isEmpty() && ProcurarEstado(estado))
            ProcurarMunic(estado, cdsTotal["CodigoMunicOrigem"].AsInteger());
}

void TnFisDPListarLctoFisTotal::TotalizarModeloPessoaNaturezaUFOriUFDest()
{
    // The CFOP is already in the key. Asking for it through cfopAPedido as well would add its
    // column twice when ListarCFOP is on.
    Agrupar({"CdModelo", "CodigoPessoa", "CodigoCFOP", "SiglaEstadoOrigem", "SiglaEstadoDestino"});
}

void TnFisDPListarLctoFisTotal::TotalizarMunicUFOrigemUFDestino()
{
    Agrupar({"SiglaEstadoOrigem", "CodigoMunicOrigem", "SiglaEstadoOrigemLcto", "CodigoMunicOrigemLcto"}, true, true);
}

/// With "cfopAPedido", ListarCFOP divides the ordinary taxes by CFOP too. The destination, where there is one, ends the key.
void TnFisDPListarLctoFisTotal::Agrupar(const QStringList &campos, bool cfopAPedido, bool comDestino)
{
    // For the grouping by state with ListarCFOP on, the ordinary taxes get the key
    // SiglaEstadoOrigem, CodigoCFOP, while tax substitution keeps SiglaEstadoOrigem alone or with
    // the operation.
    const QStringList cfop = cfopAPedido && ListarCFOP ? QStringList{"CodigoCFOP"} : QStringList();
    const QStringList destino = comDestino ? QStringList{"SiglaEstadoDestino"} : QStringList();
    const QStringList porOperacao = campos + QStringList{"CodigoOperacaoFis"} + destino;
    PrepararCDSTotal();
    for (const QString &campo : campos + destino + cfop)
        Acrescentar(cdsTotal, *std::ranges::find_if(DeGrupo, [&](const TnColuna &coluna) { return campo == coluna.Nome; }));
    // SincronizaDadosPessoa fills the name wherever this column exists, so adding it here is what
    // turns the name on.
    if (CampoAdicional == 3 && campos == QStringList{"CodigoPessoa"})
        Acrescentar(cdsTotal, {"NomePessoa", "Nome", ftString, 50});
    // The columns must all be defined by now, since the calls below append rows.
    cdsTotal.CreateDataSet();

    Totalizar(campos + cfop + destino, 0);
    if (ListarSubsTribut) {
        // Substitution is written at two levels, per group and per operation within the group.
        // Both hold the same amounts, so they must not be added together.
        Totalizar(campos + destino, tiSubTribut);
        Totalizar(porOperacao, tiSubTribut);
    }
    if (ListarComplementar)
        Totalizar(porOperacao, tiCompl);
}

void TnFisDPListarLctoFisTotal::PrepararCDSTotal()
{
    LimparFieldsDefCDS(cdsTotal);
    Acrescentar(cdsTotal, {"Origem", "Origem", ftString, 1}).Definicao.NomesValores = {{"Entrada", "A"}, {"Saída", "B"}};
    Acrescentar(cdsTotal, {"TipoImposto", "Tipo", ftSmallint}).Definicao.NomesValores = NomesDosImpostos();
    Acrescentar(cdsTotal, {"CodigoEstab", "Filial", ftSmallint});
    // The order of display, which puts ST Deduzida and FCP ST before Isentas. It is set here
    // because the order of Somadas itself is fixed by DaOrigem.
    for (const size_t i : {0, 1, 2, 5, 6, 3, 4, 7})
        Acrescentar(cdsTotal, Somadas[i]);
    // Present in every layout, even where the operation is not in the key, because GravarSoma
    // reads it for each row.
    Acrescentar(cdsTotal, {"CodigoOperacaoFis", "Operação", ftLargeint});
    Acrescentar(cdsTotal, {"Cancelada", "Cancelada", ftString, 1}).Visible = false;
    if (EhTotalIPISP)
        Acrescentar(cdsTotal, {"ApuraIpi", "Apura IPI", ftBoolean});
    if (DetalharOrigem != 0)
        Acrescentar(cdsTotal, {"TipoRegistro", "Tipo Registro", ftSmallint});
    for (size_t i = 0; TotalizaDetalheCFOP && i < ColunasDetalhe.size(); ++i)
        Acrescentar(cdsTotal, {ColunasDetalhe[i], CaptionsDetalhe[i]});
    if (ListarChaveLcto)
        Acrescentar(cdsTotal, {"CHAVELCTOFIS", "Último Lançamento", ftLargeint});
}

std::vector<std::pair<QString, QString>> NomesDosImpostos()
{
    return {{"Regra", "0"},     {"ICMS", "1"},          {"ISS", "2"},           {"ICMS e ISS", "3"}, {"IPI", "10"},
            {"FunRural", "11"}, {"Complementar", "12"}, {"Substituição", "13"}, {"PIS", "15"},       {"COFINS", "16"}};
}

// ---- adding up

int TnFisDPListarLctoFisTotal::ClasseDaOrigem()
{
    // Mode 3 splits by Contribuinte, 1 for "1" and 2 for anything else. The other modes take the
    // class from PegarTipoRegistro, where 0 means that the line gets no class row.
    if (DetalharOrigem == 3)
        return doc.Contribuinte.AsString() == "1" ? 1 : 2;
    return PegarTipoRegistro(doc.CodigoEstab.AsInteger(), doc.SiglaEstadoOrigem.AsString(), doc.CodigoMunicOrigem.AsInteger());
}

// Adds up one family of taxes: 0 takes all but complements and substitution, any other number
// takes just that tax. Each call reads cdsImposto from the start and appends its own rows to
// cdsTotal.
void TnFisDPListarLctoFisTotal::Totalizar(const QStringList &campos, int tipoImposto)
{
    const QStringList nomes = ChaveComum + campos;
    cdsTotal.SetIndexFieldNames(nomes.join(u';'));
    cdsDocFiscal.SetIndexFieldNames("Origem;ChaveLctoFis");
    cdsImposto.SetIndexFieldNames("Origem;TipoImposto;ChaveLctoFis");
    std::vector<const TField *> fontes{&imposto.Origem.Field(), &imposto.TipoImposto.Field(), &doc.CodigoEstab.Field()}, valores;
    // A field that the line has is read from the line, such as CodigoCFOP; the rest come from the
    // document that AcharDocumento stands on. The pointers stay the same while the values follow
    // the current row.
    for (const QString &campo : campos)
        fontes.push_back(cdsImposto.FindField(campo) ? &cdsImposto[campo] : &cdsDocFiscal[campo]);
    for (const TnColuna &coluna : Somadas)
        valores.push_back(&cdsImposto[coluna.Nome]);

    // By key, the total and its parts from each class of origin.
    std::map<VariantList, std::map<int, TnSoma>, TnOrdemDasChaves> somas;
    VariantList chave(fontes.size());
    std::set<const TnDadosImpostoDet *> contados; // two lines can have one record
    ParaCada(cdsImposto, "Totalizar(" + campos.join(u';') + ")", [&] {
        const int64_t tipo = imposto.TipoImposto.AsInteger(), documento = imposto.ChaveLctoFis.AsInteger();
        // The tax is tested first, which spares the search for lines of other families. The
        // document must be found before the steps below, as they read doc.
        if ((tipoImposto == 0 ? tipo == tiCompl || tipo == tiSubTribut : tipo != tipoImposto)
            || !AcharDocumento(imposto.Origem.AsVariant(), documento) || !ValidarFiltro(cdsImposto))
            return;
        // The line is posted while the walk stands on it, so nothing written here may change
        // Origem, TipoImposto or ChaveLctoFis, by which the walk is sorted. The key is read
        // afterwards and sees the copied values.
        CopiarDoDocumento();
        imposto.Flag = 1;
        cdsImposto.Post();
        if (ControleDados == 0)
            MarcarDocumento();

        TnSoma linha{.Cancelada = doc.Cancelada.AsVariant(), .Chave = documento};
        std::ranges::transform(valores, linha.Valores.begin(), &TField::AsFloat);
        if (!FLstImpostoDet.empty() && !imposto.AliqImposto.IsNull()) {
            const auto detalhe = FLstImpostoDet.find(
                {imposto.Origem.AsString(), tipo, documento, imposto.CodigoCFOP.AsInteger(), imposto.AliqImposto.AsFloat()});
            // A second line with the same record still adds its own amounts, but not the detail
            // again. The set lasts for one call, so each family starts afresh.
            if (detalhe != FLstImpostoDet.end() && contados.insert(&detalhe->second).second)
                linha.Detalhes = detalhe->second.Valores;
        }
        std::ranges::transform(fontes, chave.begin(), &TField::AsVariant);
        auto &doGrupo = somas[chave];
        doGrupo[0].Somar(linha);
        // Entry 0 is the whole total, and a class repeats its part of it: a line of 100 in class 2
        // adds 100 to both. Class 0 is left out, or the line would count twice in the total.
        if (DetalharOrigem != 0 && RoundValor(std::reduce(linha.Valores.begin(), linha.Valores.begin() + DaOrigem)) != 0)
            if (const int classe = ClasseDaOrigem())
                doGrupo[classe].Somar(linha);
    });

    for (const auto &[grupo, classes] : somas)
        for (const auto &[classe, soma] : classes)
            GravarSoma(nomes, grupo, soma, classe);
    if (ListarPisCofins)
        TotalizarPisCofins(campos);
}

void TnFisDPListarLctoFisTotal::GravarSoma(const QStringList &campos, const VariantList &chave, const TnSoma &soma, int tipoRegistro)
{
    cdsTotal.Append();
    for (size_t i = 0; i < chave.size(); ++i)
        cdsTotal[campos[qsizetype(i)]] = chave[i];
    // The rows by class get just the first five amounts; the remaining columns stay unassigned.
    for (size_t i = 0; i < (tipoRegistro == 0 ? soma.Valores.size() : DaOrigem); ++i)
        cdsTotal[Somadas[i].Nome] = soma.Valores[i];
    for (size_t i = 0; soma.Detalhes && i < ColunasDetalhe.size(); ++i)
        cdsTotal[ColunasDetalhe[i]] = (*soma.Detalhes)[i];
    if (DetalharOrigem != 0)
        cdsTotal["TipoRegistro"] = tipoRegistro;
    if (ListarChaveLcto)
        cdsTotal["CHAVELCTOFIS"] = soma.Chave;
    if (tipoRegistro == 0) {
        cdsTotal["Cancelada"] = soma.Cancelada;
        SincronizaDadosPessoa();
    }
    ProcurarOperacaoFis(cdsTotal["CodigoOperacaoFis"].AsInteger());
    cdsTotal.Post();
}

/// Only the totals by person alone have the name.
void TnFisDPListarLctoFisTotal::SincronizaDadosPessoa()
{
    TField *nome = cdsTotal.FindField("NomePessoa");
    if (!nome || !ProcurarPessoa(cdsTotal["CodigoPessoa"].AsInteger()))
        return;
    // GravarSoma calls this while the new row is still open, and its Post is what stores the name.
    cdsTotal.Edit();
    *nome = cdsPessoa["NomePessoa"];
}

/// Once in a run, and only by what the lines know themselves: their CFOP, their date, or both.
void TnFisDPListarLctoFisTotal::TotalizarPisCofins(const QStringList &campos)
{
    // Agrupar may call Totalizar up to four times. The flag is set even when the fields turn out
    // not to fit, so the warning too comes once.
    if (std::exchange(pisCofinsTotalizado, true))
        return;
    if (!std::ranges::all_of(campos, [this](const QString &campo) { return cdsPISCOFINS.FindField(campo) != nullptr; })) {
        Avisar("PIS e COFINS só são totalizados por Natureza ou por Data.");
        return;
    }
    // The grouping fields come first here, unlike in Totalizar. The rows are filled by these
    // names, so the two orders need not agree.
    const QStringList nomes = campos + QStringList{"Origem", "CodigoEstab"};
    struct TnContribuicoes {
        double Contabil = 0, Base = 0, PIS = 0, COFINS = 0;
    };
    std::map<VariantList, TnContribuicoes, TnOrdemDasChaves> grupos;
    cdsPISCOFINS.EmTodas([&] {
        if (!AcharDocumento(cdsPISCOFINS["Origem"].AsVariant(), cdsPISCOFINS["ChaveLctoFis"].AsInteger()) || !ValidarFiltro(cdsPISCOFINS))
            return;
        VariantList chave;
        for (const QString &nome : nomes)
            chave.push_back(cdsPISCOFINS[nome].AsVariant());
        TnContribuicoes &soma = grupos[chave];
        soma.Contabil += cdsPISCOFINS["VALORCONTABIL"].AsFloat();
        soma.Base += cdsPISCOFINS["BASEPISCOFINS"].AsFloat();
        soma.PIS += cdsPISCOFINS["VALORPIS"].AsFloat();
        soma.COFINS += cdsPISCOFINS["VALORCOFINS"].AsFloat();
    });

    // Each group gives two rows with the same value and base. With a base of 1000, PIS of 6.50 and
    // COFINS of 30, both rows show 1000 and differ in the tax.
    for (const auto &[chave, soma] : grupos)
        for (const auto &[tipo, valor] : {std::pair{tiPIS, soma.PIS}, {tiCOFINS, soma.COFINS}}) {
            cdsTotal.Append();
            for (size_t i = 0; i < chave.size(); ++i)
                if (TField *campo = cdsTotal.FindField(nomes[qsizetype(i)]))
                    *campo = chave[i];
            cdsTotal["TipoImposto"] = tipo;
            cdsTotal["ValorContabil"] = soma.Contabil;
            cdsTotal["BaseImposto"] = soma.Base;
            cdsTotal["ValorImposto"] = valor;
            for (const char *coluna : {"IsentasImposto", "OutrasImposto", "ValorExValorAdicional"})
                cdsTotal[coluna] = 0;
            for (size_t i = 0; TotalizaDetalheCFOP && i < ColunasDetalhe.size(); ++i)
                cdsTotal[ColunasDetalhe[i]] = 0;
            cdsTotal.Post();
        }
}

}
