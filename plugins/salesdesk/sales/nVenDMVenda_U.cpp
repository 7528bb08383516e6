#include "nDMClientDataSet.h"
#include "nVenSFuncoes_U.h"
#include "zIriUtils.h"

namespace nVenDMVenda_U {

class TnVenDMVenda : public TnDMClientDataSet, public nVenSFuncoes_U::IDMVenda {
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

class TnVenDMFPRCFGVENDA : public TnDMClientDataSet {
    void ConfigurarTabela() override
    {
        TnDMClientDataSet::ConfigurarTabela();
        zIriUtils::DesabilitaActionCadastrosUnico(*this);
    }
};
N_CLASSE(TnVenDMFPRCFGVENDA);

}
