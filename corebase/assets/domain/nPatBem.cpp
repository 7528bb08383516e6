/*
 * Loads an asset and an invoice from their dataset rows, and works out how an asset's
 * configurations follow from one another. The constructor takes configurations, allocations and
 * charges ready made and doesn't start that reading. LerConfiguracoes writes its results into the
 * shared configuration objects, so it must run before amounts are asked of them and again after
 * one changes.
 */
#include "nPatBem.h"
#include "nClientDataSet.h"
#include "nUtil.h"

namespace nPatInterfaces {

TBem::TBem(const TnClientDataSet &linha, int64_t formaControleEncargo, TConfiguracaoList configuracoes, TAlocaoList contasContabeis,
           TEncargoList encargosContabeis, IDACON dacon)
    : CODIGOBEM(linha["CODIGOBEM"].AsInteger()), CODIGOEMPRESA(linha["CODIGOEMPRESA"].AsInteger()),
      NUMEROBEM(linha["NUMEROBEM"].AsInteger()), ADICAO(linha["ADICAO"].AsInteger()), DATAAQUISICAO(linha["DATAAQUISICAO"].AsDateTime()),
      TIPOPATRIMONIO(linha["TIPOPATRIMONIO"].AsInteger()), QUANTIDADE(double(linha["QUANTIDADE"].AsInteger())),
      VALOR(linha["VALOR"].AsFloat()), CHAVELCTOFISENT(linha["CHAVELCTOFISENT"].AsInteger()),
      NUMEROCHAPEIRA(linha["NUMEROCHAPEIRA"].AsString()), DATAGARANTIA(linha["DATAGARANTIA"].AsDateTime()),
      DESCRISAO(linha["DESCRISAO"].AsString()), SITUACAO(linha["SITUACAO"].AsInteger()), DATASITUACAO(linha["DATASITUACAO"].AsDateTime()),
      DATAFINALDEPRFISCAL(linha["DATAFINALDEPRFISCAL"].AsDateTime()),
      DATAFINALDEPRSOCIETARIA(linha["DATAFINALDEPRSOCIETARIA"].AsDateTime()), BemAglutinado(linha["BEMAGLUTINADO"].AsBoolean()),
      FormaControleEncargo(formaControleEncargo), Configuracoes(std::move(configuracoes)), ContasContabeis(std::move(contasContabeis)),
      EncargosContabeis(std::move(encargosContabeis)), Dacon(std::move(dacon))
{}

// Relies on the list's order by book and start, since a row is compared only with the last one
// kept. With VALOR 1000 and corporate rows of 1000, 1200, 1200 and 1000, the second gets its own
// start as Avaliada, the third inherits it, and the last is back at no date and a share of 1.
void TBem::LerConfiguracoes() const
{
    const TConfiguracao *anterior = nullptr;
    for (const IConfiguracao &configuracao : Configuracoes) {
        if (!Vigente(configuracao))
            continue;
        TConfiguracao &esta = *configuracao;
        const bool primeira = !anterior || !anterior->MesmoLivro(esta);
        const auto difere = [&](double valor) { return RoundValor(esta.Valor) != RoundValor(valor); };
        esta.CobraTudo = FormaControleEncargo != 1 && !esta.DataFinalGravada && !esta.EhConfiguracaoSemEncargos();
        esta.Avaliada = {};
        esta.ParteAvaliada = 1;
        if (esta.TipoDepreciacao != ntdFiscal) {
            if (!primeira && !difere(anterior->Valor)) {
                esta.Avaliada = anterior->Avaliada;
                esta.ParteAvaliada = anterior->ParteAvaliada;
            } else if (difere(VALOR) || (!primeira && esta.TipoConfiguracao == ntcfValorJusto)) {
                // The first row of a book has no earlier one whose charges must be left out, so it
                // gets no date even where its value differs from VALOR.
                esta.Avaliada = primeira ? TDateTime() : esta.DataInicial;
                esta.ParteAvaliada = ContasContabeis.ParteEm(esta.DataInicial);
            }
        }
        // A removed row never gets here, so the next one is compared with the row before it.
        anterior = &esta;
    }
}

TDocumentoFiscal::TDocumentoFiscal(const TnClientDataSet &linha)
    : CODIGODOCUMENTOFISCAL(linha["CODIGODOCUMENTOFISCAL"].AsInteger()), CODIGOPESSOA(linha["CODIGOPESSOA"].AsInteger()),
      NUMERONF(linha["NUMERONF"].AsInteger()), ESPECIENF(linha["ESPECIENF"].AsString()), SERIENF(linha["SERIENF"].AsString()),
      SUBSERIENF(linha["SUBSERIENF"].AsString()), DATALCTO(linha["DATALCTO"].AsDateTime()), VALORCONTABIL(linha["VALORCONTABIL"].AsFloat()),
      EMITENTENF(linha["EMITENTENF"].AsString()), CDMODELO(linha["CDMODELO"].AsString()), CHAVENFE(linha["CHAVENFE"].AsString())
{}

}
