#pragma once
#include "nLocServicoBaixaRecibo.h"
#include "nLocacaoDeTeste.h"

class Baixas : public Locacao {
protected:
    using TRecibo = nLocEntidadeRecibo::TRecibo;
    nLocServicoBaixaRecibo::TServicoBaixaRecibo servico;

    /// The month's receipts with their owners' titles.
    void Emitir()
    {
        const auto lote = Gerar();
        lote->GravarRecibo(lote->Recibos);
        servico.GravarTitulo(lote->Recibos);
    }
    /// The side of the tenant, or of an owner, of the receipt that has the number of its property.
    std::unique_ptr<TRecibo> Aberto(int codigo, int pessoa, double nominal) const
    {
        auto recibo = std::make_unique<TRecibo>(pessoa == 5 ? zIriTipos::gpInquilino : zIriTipos::gpProprietario);
        recibo->CodigoEscrit = 1;
        recibo->CodigoRecibo = recibo->CodigoImovel = codigo;
        recibo->CODIGOPESSOAFIN = pessoa;
        recibo->DataCompetencia = Marco;
        recibo->DataVencNominal = Dia(10, 3);
        recibo->ValorNominal = nominal;
        return recibo;
    }
    /// Answers the title that got the write-off.
    int64_t Pagar(int codigo, int pessoa, double nominal, nLocEntidadeRecibo::TBaixa baixa = {})
    {
        const auto recibo = Aberto(codigo, pessoa, nominal);
        baixa.DataPagamento = Dia(10, 3);
        baixa.Nominal = baixa.Nominal != 0 ? baixa.Nominal : nominal;
        recibo->Baixa = baixa;
        servico.BaixarRecibo(*recibo, recibo->TipoPessoa);
        return recibo->BaixaParcial.CodigoTitulo != 0 ? recibo->BaixaParcial.CodigoTitulo : recibo->CodigoTitulo;
    }
    static nLocEntidadeRecibo::TTitulo Titulo(int64_t codigo, int pessoa = 7)
    {
        return {.CodigoEscrit = 1, .CODIGOPESSOAFIN = pessoa, .CodigoTitulo = codigo, .DataReferencia = Dia(15, 3)};
    }
};
