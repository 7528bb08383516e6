#include "nDMClientDataSet.h"
#include "nVenEntidadeTitulo.h"
#include "nVenSFuncoes_U.h"
#include "nVenStatusImovel.h"
#include "zIriUtils.h"

namespace nVenDMVenda_U {

namespace {

/// The status of the units follows what is stored.
class TnComStatus : public TnDMClientDataSet {
protected:
    virtual void Anotar(const TnDelta &linha) = 0;
    virtual void Gravada(const TnDelta &) {}
    nVenStatusImovel::TnStatusPelasVendas status;

private:
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &) override
    {
        status = {}; // of a row that was refused
        Anotar(linha);
    }
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        status.Seguir();
        Gravada(linha);
    }
};

}

class TnVenDMVenda : public TnComStatus, public nVenSFuncoes_U::IDMVenda {
    void Anotar(const TnDelta &linha) override
    {
        if (linha.Kind != ukInsert)
            status.AnotarVenda(linha.NewValue("CODIGOESCRIT").AsInteger(), linha.NewValue("CODIGOVENDA").AsInteger());
    }
    void Gravada(const TnDelta &linha) override
    {
        const bool cancelada = !linha.NewValue("DATACANCELAMENTO").IsNull();
        if (linha.Kind == ukModify && cancelada == linha.OldValue("DATACANCELAMENTO").IsNull())
            nVenEntidadeTitulo::AcompanharCancelamento(linha.NewValue("CODIGOESCRIT").AsInteger(),
                                                       linha.NewValue("CODIGOVENDA").AsInteger(), cancelada);
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        struct TnParte {
            const char *Classe, *Caption;
            bool Unica = false;
        };
        constexpr TnParte Partes[] = {{"TnVenDMVendaImovel", "Imóveis"},
                                      {"TnVenDMVendaVendedor", "Vendedores"},
                                      {"TnVenDMVendaComprador", "Compradores"},
                                      {"TnVenDMVendaParcelaReceberCab", "Pagador", true},
                                      {"TnVenDMVendaParcelaReceberCabGerar", "Planos de Pagamento"},
                                      {"TnVenDMVendaComissaoReceberCab", "Pagador da Comissão", true},
                                      {"TnVenDMVendaComissaoPagar", "Comissões a Pagar"}};
        TnDMClientDataSet::DepoisConfigurar(form);
        for (const TnParte &parte : Partes)
            if (TnDMClientDataSet *detalhe = CriarDetalhe(parte.Classe, ChavePrimaria(), parte.Caption); detalhe && parte.Unica)
                zIriUtils::DesabilitaActionCadastrosUnico(*detalhe);
    }
};
N_CLASSE(TnVenDMVenda);

class TnVenDMVendaImovel : public TnComStatus {
    void Anotar(const TnDelta &linha) override
    {
        for (const Variant &imovel : {linha.OldValue("CODIGOIMOVEL"), linha.NewValue("CODIGOIMOVEL")})
            status.AnotarImovel(linha.NewValue("CODIGOESCRIT").AsInteger(), imovel.AsInteger());
    }
};
N_CLASSE(TnVenDMVendaImovel);

class TnVenDMFPRCFGVENDA : public TnDMClientDataSet {
    void ConfigurarTabela() override
    {
        TnDMClientDataSet::ConfigurarTabela();
        zIriUtils::DesabilitaActionCadastrosUnico(*this);
    }
};
N_CLASSE(TnVenDMFPRCFGVENDA);

}
