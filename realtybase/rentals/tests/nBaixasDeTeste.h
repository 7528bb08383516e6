#pragma once
#include "nLocServicoBaixaRecibo.h"
#include "nLocacaoDeTeste.h"

class Baixas : public Locacao {
protected:
    using TReciboABaixar = nLocEntidadeRecibo::TReciboABaixar;
    nLocServicoBaixaRecibo::TServicoBaixaRecibo servico;

    /// The month's receipts with their owners' titles.
    void Emitir()
    {
        const auto lote = Gerar();
        lote->GravarRecibo(lote->Recibos);
        servico.GravarTitulo(lote->Recibos);
    }
    /// The side of the tenant, or of an owner, of the receipt that has the number of its property.
    TReciboABaixar Aberto(int codigo, int pessoa, double nominal) const
    {
        return {.TipoPessoa = pessoa == 5 ? zIriTipos::gpInquilino : zIriTipos::gpProprietario,
                .CodigoEscrit = 1,
                .CodigoRecibo = codigo,
                .CodigoImovel = codigo,
                .CODIGOPESSOAFIN = pessoa,
                .DataCompetencia = Marco,
                .DataVencNominal = Dia(10, 3),
                .ValorNominal = nominal};
    }
    /// Answers the title that got the write-off.
    int64_t Pagar(int codigo, int pessoa, double nominal, nLocEntidadeRecibo::TBaixa baixa = {})
    {
        TReciboABaixar recibo = Aberto(codigo, pessoa, nominal);
        baixa.DataPagamento = Dia(10, 3);
        baixa.Nominal = baixa.Nominal != 0 ? baixa.Nominal : nominal;
        recibo.Baixa = baixa;
        servico.BaixarRecibo(recibo, recibo.TipoPessoa);
        return recibo.TituloBaixado();
    }
    static nLocEntidadeRecibo::TTitulo Titulo(int64_t codigo, int pessoa = 7)
    {
        return {.CodigoEscrit = 1, .CODIGOPESSOAFIN = pessoa, .CodigoTitulo = codigo, .DataReferencia = Dia(15, 3)};
    }
};
