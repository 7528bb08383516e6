/*
 * Keeps the exchange rates of one currency in memory, by date, and converts amounts with them.
 * DadosCotacao chooses currency and date, and the reads that follow work on that choice. The
 * instance is shared, and looking for the last valid rate may move its date.
 */
#include "nUtilCotacao_U.h"
#include "nDateUtil.h"
#include "nUtilDB.h"
#include "nUtilMoeda_U.h"
#include "nUtilitarios.h"

namespace nUtilCotacao_U {

static constexpr int Compra = 2, Venda = 3;

double TnCotacao::Taxa(int tipoCotacao) const
{
    // Any other kind gives 0, which the searches below treat as no rate.
    return tipoCotacao == Compra ? VALORCOTACAOCOMPRA : tipoCotacao == Venda ? VALORCOTACAOVENDA : 0;
}

TnUtilCotacao &ControleCotacao() { return TnSingleton<TnUtilCotacao>::GetInstance(); }
void ControleCotacaoDestroy() { TnSingleton<TnUtilCotacao>::ReleaseInstance(); }

void TnUtilCotacao::SetCodigoMoeda(int64_t codigo)
{
    // The stale mark is cleared in any case, and if it was set, even the same currency is read
    // again.
    if (!std::exchange(vencidas, false) && moeda == codigo)
        return;
    // Forgetting the currency first means that a failed read leaves nothing behind and the next
    // call reads again.
    LimparChave();
    std::map<TDateTime, TnCotacao> lidas;
    TnSQLPreparado linhas =
        nDMConexao.Preparar("select DATACOTACAO, VALORCOTACAO, VALORCOTACAOVENDA from COTACAO where CODIGOMOEDA = :MOEDA");
    for (linhas.Params({codigo}).Abrir(); linhas.Buscar();)
        lidas[linhas.Valor(0).AsDateTime()] = {linhas.Valor(1).AsFloat(), linhas.Valor(2).AsFloat()};
    cotacoes = std::move(lidas);
    moeda = codigo;
}

void TnUtilCotacao::LimparChave()
{
    moeda.reset();
    cotacoes.clear();
}

TnUtilCotacao &TnUtilCotacao::DadosCotacao(int64_t codigoMoeda, TDateTime dataCotacao)
{
    SetCodigoMoeda(codigoMoeda);
    SetDataCotacao(dataCotacao);
    return *this;
}

TnCotacao TnUtilCotacao::DoDia() const
{
    const auto cotacao = cotacoes.find(data.Data());
    return cotacao == cotacoes.end() ? TnCotacao() : cotacao->second;
}

double TnUtilCotacao::GetValorCotacao(int tipoCotacao) const { return DoDia().Taxa(tipoCotacao); }

double TnUtilCotacao::GetUltimaCotacaoValida(int tipoCotacao)
{
    // The search starts at the day itself or the nearest one before it and goes back past rates of
    // 0. With 5 on the 1st and 0 on the 2nd, asking for the 2nd gives 5, moves the date to the 1st
    // and sets retroativa.
    for (auto cotacao = cotacoes.upper_bound(data.Data()); cotacao != cotacoes.begin();)
        if (const double taxa = (--cotacao)->second.Taxa(tipoCotacao); taxa != 0) {
            if (cotacao->first != data.Data()) {
                data = cotacao->first;
                retroativa = true;
            }
            return taxa;
        }
    return 0;
}

double TnUtilCotacao::ConverterValorEmMoeda(double valor)
{
    nUtilMoeda_U::TnUtilMoeda &dados = nUtilMoeda_U::ControleMoeda().DadosMoeda(CodigoMoeda());
    data = RetornaDataValidaCotacao(dados.TipoCotacao(), data);
    // Reset before the search, so that it tells whether this conversion used an earlier day.
    retroativa = false;
    const double taxa = GetUltimaCotacaoValida(Compra);
    if (taxa == 0)
        throw Exception(QString("Não foi encontrada cotações atualizadas até %1 para a Moeda! (%2 - %3)")
                            .arg(FormatDateTime("dd/mm/yyyy", data), QString::number(CodigoMoeda()), dados.NomeMoeda()));
    // The rate is the price of one unit: 100 at a rate of 5 gives 20.
    return valor / taxa;
}

}
