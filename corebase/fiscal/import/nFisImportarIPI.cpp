// The separation of a document by its CFOPs with IPI. Each part is the sum of the rows that it gets; they share only what the
// header alone has.
#include "nFisDMDigitacaoCFOP_U.h"
#include "nFisDPImportarLctoFis_U.h"
#include "nFisImportarLinha.h"
#include "nFisImportarMapas.h"
#include "nFisSfuncoesDivisao_U.h"
#include "nUtil.h"
#include "nUtilIPI_U.h"

namespace nFisDPImportarLctoFis_U {

static void Rechavear(TnClientDataSet &dados, const QString &campo, int64_t chave)
{
    TnEdicao edicao(dados);
    dados[campo] = chave;
    edicao.Post();
}

/// The datasets of documents have the company first and then the key.
static QString ChaveDe(const TnClientDataSet &dados) { return dados.Fields(1).FieldName; }
static QString OrdemPorCFOP(const TnClientDataSet &dados) { return ChaveDe(dados) + ";CODIGOCFOP;TIPOIMPOSTO;ALIQIMPOSTO"; }

bool TnFisDPImportarLctoFis::ApuraIPI() const
{
    auto &ipi = nUtilIPI_U::ControleIPI();
    ipi.CodigoEmpresa = CodigoEmpresa;
    ipi.CodigoEstab = CodigoEstab;
    ipi.DataInicial = DataInicial;
    return ipi.GetApuraIPI();
}

void TnFisDPImportarLctoFis::TrocaChaveLcto(TnClientDataSet &dados, const VariantList &valores, int64_t novaChave, const QString &campo)
{
    if (dados.Active())
        dados.CancelRange();
    ParaCadaLinha(dados, dados.IndexFieldNames(), valores, [&] { Rechavear(dados, campo, novaChave); });
}

void TnFisDPImportarLctoFis::CorrigeValorContabil(TnClientDataSet &cabecalho, TnClientDataSet &porCFOP, int64_t chave, const QString &cfop)
{
    double valor = 0;
    ParaCadaLinha(porCFOP, OrdemPorCFOP(porCFOP), cfop.isEmpty() ? VariantList{chave} : VariantList{chave, cfop},
                  [&] { valor += porCFOP.PegarMapper<TLctoFisSaiCFOPMapper>().VALORCONTABILIMPOSTO.AsFloat(); });
    TnEdicao edicao(cabecalho);
    cabecalho["VALORCONTABIL"] = valor;
    edicao.Post();
}

void TnFisDPImportarLctoFis::CorrigeValorIPI(TnClientDataSet &cabecalho, TnClientDataSet &itens, int64_t chave)
{
    auto &h = cabecalho.PegarMapper<TLctoFisSaiMapper>();
    const auto &p = itens.PegarMapper<TLctoFisSaiProdutoMapper>();
    const std::pair<TnCampoMapa &, const TnCampoMapa &> somas[] = {
        {h.BASECALCULOIPI, p.BASECALCULOIPI}, {h.VALORIPI, p.VALORIPI},    {h.ISENTASIPI, p.ISENTASIPI}, {h.OUTRASIPI, p.OUTRASIPI},
        {h.OUTRASIPI, p.VALORSUBTRIBUT},      {h.VLRFRETE, p.VLRFRETE},    {h.VLRSEGURO, p.VLRSEGURO},   {h.VLROUTRDESP, p.VALORDESPESA},
        {h.VLRABATNTRIB, p.ABATNAOTRIB},      {h.VLRDESC, p.VALORDESCONTO}};
    const auto somar = [](TnCampoMapa &campo, double valor) { campo = campo.AsFloat() + valor; };
    const auto colocar = [&](int lugar, double valor) {
        if (lugar == ciOutras || lugar == ciIsentas)
            somar(lugar == ciOutras ? h.OUTRASIPI : h.ISENTASIPI, valor);
    };
    const auto paraCadaItem = [&](const std::function<void()> &acao) {
        ParaCadaLinha(itens, ChaveDe(cabecalho) + ";CODIGOCFOP", {chave}, acao);
    };

    TnEdicao edicao(cabecalho);
    for (const auto &[total, parte] : somas)
        total = 0;
    paraCadaItem([&] {
        for (const auto &[total, parte] : somas)
            somar(total, parte.AsFloat());
        somar(h.OUTRASIPI, -p.VALORDESCONTO.AsFloat());
    });
    const double soma = h.BASECALCULOIPI.AsFloat() + h.VALORIPI.AsFloat() + h.ISENTASIPI.AsFloat() + h.OUTRASIPI.AsFloat();
    if (RoundValor(soma) != RoundValor(h.VALORCONTABIL.AsFloat()))
        paraCadaItem([&] {
            const int64_t cst = p.CODIGOSITUACAOTRIBUT.AsInteger();
            colocar(ImportarFrete(cst), p.VLRFRETE.AsFloat());
            colocar(ImportarSeguro(cst), p.VLRSEGURO.AsFloat());
            colocar(ImportarOutrasDesp(cst), p.VALORDESPESA.AsFloat());
            if (ImportarDesconto(cst) == ciIsentas) { // it is off "others" already, and counts once
                colocar(ciOutras, p.VALORDESCONTO.AsFloat());
                colocar(ciIsentas, -p.VALORDESCONTO.AsFloat());
            }
        });
    for (TnCampoMapa *campo : {&h.OUTRASIPI, &h.ISENTASIPI})
        *campo = std::max(campo->AsFloat(), 0.0);
    edicao.Post();
}

std::vector<int64_t> TnFisDPImportarLctoFis::CFOPsComIPI(const TnLado &lado)
{
    std::vector<int64_t> cfops;
    if (TemLinhas(lado.PorCFOP))
        ParaCadaLinha(lado.PorCFOP, OrdemPorCFOP(lado.PorCFOP), {lado.Chave}, [&] {
            const int64_t cfop = lado.PorCFOP["CODIGOCFOP"].AsInteger();
            if (!InIntArray(cfop, cfops) && nFisDMDigitacaoCFOP_U::ControleCFOP().AsBoolean(CodigoEmpresa, CodigoEstab, cfop, "APURAIPI"))
                cfops.push_back(cfop);
        });
    return cfops;
}

void TnFisDPImportarLctoFis::MoverCFOP(const TnLado &lado, int64_t cfop, int64_t novaChave)
{
    const auto mover = [&](const std::vector<TnClientDataSet *> &lista, const QString &coluna, int64_t valor) {
        for (TnClientDataSet *dados : lista)
            ParaCadaLinha(*dados, lado.CampoChave + u';' + coluna, {lado.Chave, valor},
                          [&] { Rechavear(*dados, lado.CampoChave, novaChave); });
    };
    mover(lado.DoCFOP, "CODIGOCFOP", cfop);
    ParaCadaLinha(lado.Itens, lado.CampoChave + ";CODIGOCFOP", {lado.Chave, cfop}, [&] {
        mover(lado.DoItem, "SEQ", lado.Itens["SEQ"].AsInteger());
        Rechavear(lado.Itens, lado.CampoChave, novaChave);
    });
}

/// How much of what belongs to the whole document is each part's: by value and, of an entry's Funrural, only where a CFOP
/// assesses it.
std::vector<double> TnFisDPImportarLctoFis::PesosDasPartes(const TnLado &lado, int64_t partes)
{
    std::vector<double> pesos(static_cast<size_t>(partes));
    for (size_t i = 0; i < pesos.size(); ++i)
        ParaCadaLinha(lado.PorCFOP, OrdemPorCFOP(lado.PorCFOP), {lado.Chave + int64_t(i)}, [&] {
            if (lado.Movimento == tmSaida || NaturezaApuraFunrural(CodigoEmpresa, lado.PorCFOP["CODIGOCFOP"].AsInteger()))
                pesos[i] += lado.PorCFOP["VALORCONTABILIMPOSTO"].AsFloat();
        });
    return pesos;
}

void TnFisDPImportarLctoFis::SepararLancamentosIPI(const TnLado &lado)
{
    if (!ApuraIPI())
        return;
    const std::vector<int64_t> cfops = CFOPsComIPI(lado);
    if (cfops.size() < 2)
        return;
    TnClientDataSet &cabecalho = lado.Cabecalho;
    VariantList original;
    for (int i = 0; i < cabecalho.FieldCount(); ++i)
        original.push_back(cabecalho.Fields(i).AsVariant());
    const auto partes = int64_t(cfops.size());
    for (int64_t i = 1; i < partes; ++i)
        MoverCFOP(lado, cfops[size_t(i)], lado.Chave + i);
    std::map<QString, std::vector<double>> divididos;
    const std::vector<double> pesos = PesosDasPartes(lado, partes);
    for (const QString &coluna : lado.DoDocumento)
        divididos[coluna] = nFisSfuncoes_U::DividirPorPeso(cabecalho[coluna].AsFloat(), pesos);
    // The first part keeps the rows of CFOPs without IPI, and their value.
    for (int64_t i = 0; i < partes; ++i) {
        if (i > 0) {
            original[size_t(cabecalho[lado.CampoChave].Index())] = lado.Chave + i;
            cabecalho.AppendRecord(original);
        }
        {
            TnEdicao edicao(cabecalho);
            for (const auto &[coluna, valores] : divididos)
                cabecalho[coluna] = valores[size_t(i)];
            edicao.Post();
        }
        CorrigeValorContabil(cabecalho, lado.PorCFOP, lado.Chave + i, {});
        CorrigeValorIPI(cabecalho, lado.Itens, lado.Chave + i);
    }
    lado.Chave += partes;
}

}
