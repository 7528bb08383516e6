// Registries whose only code says what stands below them.
#include "nDMClientDataSet.h"
#include "nDMControleUsuario_U.h"
#include "nFisServicosRetidoDuplicata_U.h"
#include "nServicoArquivoMorto.h"
#include "nUtilDB.h"

using nDMControleUsuario_U::ControleUsuario;
using nFisServicosRetidoDuplicata_U::TnFisServicosRetidoDuplicata;

namespace nFisDMComDetalhes_U {

template <const auto &Detalhes> class TnComDetalhes : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        for (const char *detalhe : Detalhes)
            CriarDetalhe(detalhe, ChavePrimaria());
    }
};

constexpr const char *DoCFOP[] = {"TnFisDMCfgCFOP", "TnFisDMCFOPCompl", "TnFisDMCFOPRegra"},
                     *DaDuplicata[] = {"TnFisDMDuplicataSaiParcela"};

/// Who may not receive the duplicates of a day may not change them either. What is deleted takes its receipts along.
template <class Base> class TnDeDuplicata : public Base {
public:
    void ValidarDado() override
    {
        Conferir();
        Base::ValidarDado();
    }

protected:
    using Base::Campo;

    void nClientDataSetBeforeEdit() override
    {
        Base::nClientDataSetBeforeEdit();
        Conferir();
    }
    void nClientDataSetBeforeDelete() override
    {
        Base::nClientDataSetBeforeDelete();
        Conferir();
    }
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override
    {
        Base::nDataSetProviderBeforeUpdateRecord(linha, aplicado);
        if (linha.Kind != ukDelete)
            return;
        const Variant empresa = linha.OldValue("CODIGOEMPRESA"), estab = linha.OldValue("CODIGOESTAB"),
                      duplicata = linha.OldValue("CHAVEDUPLICATASAI");
        const bool daParcela = this->nClientDataSet.FindField("NUMEROPARCELA");
        TnFisServicosRetidoDuplicata::DesfazerPagamentos(
            {.CODIGOEMPRESA = empresa.AsInteger(),
             .CODIGOESTAB = estab.AsInteger(),
             .CHAVELCTOFISSAI = Duplicata({empresa, estab, duplicata})[0].AsInteger(),
             .CHAVEDUPLICATASAI = duplicata.AsInteger(),
             .NUMEROPARCELA = daParcela ? linha.OldValue("NUMEROPARCELA").AsString() : QString()});
    }

private:
    /// The exit's key and the duplicate's date.
    static Variant Duplicata(const VariantList &chave)
    {
        return PegarValorCampo("DUPLICATASAI", "CHAVELCTOFISSAI, DATALCTOFIS",
                               "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CHAVEDUPLICATASAI = :CHAVE", chave);
    }
    void Conferir() const
    {
        const TField *propria = this->nClientDataSet.FindField("DATALCTOFIS");
        const TDateTime gravada =
            Duplicata({Campo("CODIGOEMPRESA").AsVariant(), Campo("CODIGOESTAB").AsVariant(), Campo("CHAVEDUPLICATASAI").AsVariant()})[1]
                .AsDateTime();
        for (const TDateTime data : {gravada, propria ? propria->AsDateTime() : gravada}) {
            if (!data)
                continue;
            const int64_t empresa = Campo("CODIGOEMPRESA").AsInteger();
            ServicoArquivoMorto().VerificaPeriodo(empresa, data);
            ControleUsuario().ChecarLimiteUsuarioLctoFis(empresa, Campo("CODIGOESTAB").AsInteger(), data, data, true);
        }
    }
};

N_CLASSE_COMO(TnFisDMCFOP, TnComDetalhes<DoCFOP>);
N_CLASSE_COMO(TnFisDMDuplicataSai, TnDeDuplicata<TnComDetalhes<DaDuplicata>>);
N_CLASSE_COMO(TnFisDMDuplicataSaiParcela, TnDeDuplicata<TnDMClientDataSet>);

}
