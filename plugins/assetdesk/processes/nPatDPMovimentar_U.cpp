// The ways into a write-off and a transfer. They have no transaction of their own: the person may be asked for an invoice.
#include "nDMPowerParamGrid.h"
#include "nPatRepositorios.h"
#include "nPatServicosBaixa.h"
#include "nPatServicosTransferencia.h"
#include "nUtilDB.h"

using namespace nPatRepositorios;
using namespace nPatServicosBaixa;
using namespace nPatServicosTransferencia;

namespace nPatDPMovimentar_U {

class TnPatDPMovimentar : public TnDMPowerParamGrid {
protected:
    /// Shows where the asset stands afterwards. The control of a refused movement, which is stored already, goes again.
    void Movimentar(const TControleOperacao &controle, const std::function<void(int64_t bem)> &movimento)
    {
        const int64_t bem = Param("pCodigoBem").AsInteger();
        EmptyDataSetCDS(nClientDataSet);
        try {
            movimento(bem);
        } catch (...) {
            LimpaRegistro("PATCONTROLEOPERACAO", "CODIGOCONTROLEOPERACAO = :CONTROLE", {controle.CodigoControleOperacao});
            throw;
        }
        CopyDataCDS(*ExecutarSQL("select * from PATBEMCONTACONTABIL where CODIGOBEM = :BEM order by CODIGOBEMCONTACONTABIL", {bem}),
                    nClientDataSet);
        for (const char *doBem : {"pCodigoBem", "pQuantidade", "pValor"}) // a second F9 must not move it again, nor the next one like it
            if (ParamExists(doBem))
                Param(doBem) = Variant();
    }
};

class TnPatDPBaixarBem : public TnPatDPMovimentar {
public:
    void Executar() override
    {
        TnPatDPMovimentar::Executar();
        const int64_t documento = Param("pDocumento").AsInteger();
        const int64_t chave = documento == 1 ? Param("pChaveLctoFisSai").AsInteger() : documento;
        const IBaixaInfo info = TBaixaFactory::npqPowerParamToBaixaInfo(*this);
        Movimentar(*info->ControleOperacao, [&](int64_t bem) { TnPatServicosBaixa::EfetuarBaixa(bem, info, chave); });
    }
};
N_CLASSE(TnPatDPBaixarBem);

class TnPatDPTransferirBem : public TnPatDPMovimentar {
public:
    void Executar() override
    {
        TnPatDPMovimentar::Executar();
        const ITransferenciaInfo info = TTransferenciaFactory::npqPowerParamToTransferenciaInfo(*this);
        Movimentar(*info->ControleOperacao, [&](int64_t bem) { TnPatServicosTransferencia::EFetuarTranferencia(bem, info); });
    }
};
N_CLASSE(TnPatDPTransferirBem);

}
