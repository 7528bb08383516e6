#include "nBancoDeTeste.h"
#include "nConferencia.h"

namespace {

/// Classes that declarations name before anybody has written them. One that exists by now has to leave the list.
const QStringList Futuras = QStringLiteral(R"(
    nCtbDCHistoricoCTB nCtbDCHistoricoCTBFpr nCtbDMHistoricoCTB nCtbDMHistoricoCTBFpr nCtrDCTabelaCtbCtr nCtrDMTabelaCtbCtr nFprDCFprAcerto
    nFprDCFprCbComplemento nFprDCFprCBExtrato nFprDCFprCentroCusto nFprDCFprConta nFprDCFprContaPagarCab nFprDCFprContaPlanoPadrao nFprDCFprContaReceberCab
    nFprDCFprLctoCtb nFprDCTabelaCtb nFprDCTabelaCtbRegra nFprDMFprAcerto nFprDMFprCbComplemento nFprDMFprCBExtrato nFprDMFprCentroCusto nFprDMFprConta
    nFprDMFprContaPagarCab nFprDMFprContaReceberCab nFprDMFprLctoCtb nFprDMTabelaCtb nFprDMTabelaCtbRegra nIncDCCOTACAOENTRADA
    nIncDCEmpreendimentoEstrutura nIncDCEstoque nIncDCInsumo nIncDCInsumoFornecedorRelac nIncDCInsumoGrupo nIncDCNotaEntrada nIncDCNotaEntradaItem
    nIncDCNotaEntradaParcela nIncDCNotaEntradaParcelaBaixa nIncDCObra nIncDCObraFase nIncDCOrcamentoEntrada nIncDCORCAMENTOENTRADAINSUMO
    nIncDCUnidadeMedida nIncDMCOTACAOENTRADA nIncDMEmpreendimentoEstrutura nIncDMEstoque nIncDMInsumo nIncDMInsumoFornecedorRelac nIncDMInsumoGrupo
    nIncDMNotaEntrada nIncDMNotaEntradaItem nIncDMNotaEntradaParcela nIncDMNotaEntradaParcelaBaixa nIncDMObra nIncDMObraFase nIncDMOrcamentoEntrada
    nIncDMORCAMENTOENTRADAINSUMO nIncDMUnidadeMedida nLocDCBOLETO nLocDCCFGEMPRESAREM nLocDCCHEQUE nLocDCCONTRATO nLocDCEMPRESACFGBOLETO
    nLocDCNotaServico nLocDCRECIBO nLocDCRemessa nLocDCTITULOSCHEQUE nLocDMBOLETO nLocDMCFGEMPRESAREM nLocDMCHEQUE nLocDMCONTRATO
    nLocDMEMPRESACFGBOLETO nLocDMNotaServico nLocDMRECIBO nLocDMRemessa nLocDMTITULOSCHEQUE nVenDCNotaPromissoria nVenDCReciboRecebParcela nVenDCVenda
    nVenDCVendaComissaoPagar nVenDCVendaComissaoReceber nVenDCVendaNegociacao nVenDCVendaParcelaReceber nVenDMNotaPromissoria nVenDMReciboRecebParcela
    nVenDMVenda nVenDMVendaComissaoPagar nVenDMVendaComissaoReceber nVenDMVendaNegociacao nVenDMVendaParcelaReceber nVKDDCAviso nVKDDCServicoModulo
    nVKDDMAviso nVKDDMServicoModulo nZovDCAtivEstadual nZovDCAtivMunic nZovDCCategoriaEmpresaCliente nZovDCCertificadoDigital nZovDCCertificadoOutorga
    nZovDCCfgNfse nZovDCCotacao nZovDCMoeda nZovDCNaturJuridica nZovDCParticipante nZovDCTabelaFeriado nZovDCTipoLogradouro nZovDCUsuario
    nZovDMAtivEstadual nZovDMAtivMunic nZovDMCategoriaEmpresaCliente nZovDMCertificadoOutorga nZovDMCfgNfse nZovDMCotacao nZovDMMoeda
    nZovDMNaturJuridica nZovDMParticipante nZovDMTabelaFeriado nZovDMTipoLogradouro nZovDMUsuario realtymenuDCANUNCIO realtymenuDCCodigoCST
    realtymenuDCCOMODOS realtymenuDCDOCCONTR realtymenuDCDOCCONTRCLAUSULA realtymenuDCEMPREENDIMENTO realtymenuDCEMPREENDIMENTOPLANTA realtymenuDCEVENTO
    realtymenuDCFOTOGRANDE realtymenuDCIMOVEL realtymenuDCImovelChave realtymenuDCIMOVELVISTORIA realtymenuDCINDICEREAJUST realtymenuDCInteressado
    realtymenuDCLocalChave realtymenuDCPLACA realtymenuDCServicoMunicipal realtymenuDCSERVICONOTAFISCAL realtymenuDCTIPOPLACA realtymenuDCTPIMOVEL
    realtymenuDCTPINFRAESTRU realtymenuDMANUNCIO realtymenuDMCOMODOS realtymenuDMDOCCONTR realtymenuDMDOCCONTRCLAUSULA realtymenuDMEMPREENDIMENTO
    realtymenuDMEMPREENDIMENTOPLANTA realtymenuDMEVENTO realtymenuDMFOTOGRANDE realtymenuDMGrupoUsuario realtymenuDMIMOVEL realtymenuDMImovelChave
    realtymenuDMIMOVELVISTORIA realtymenuDMINDICEREAJUST realtymenuDMLOGDESCR realtymenuDMLOGGERAL realtymenuDMLOGOBJETO realtymenuDMLOGOPERACAO
    realtymenuDMLOGPARAM realtymenuDMLOGPARAMVALOR realtymenuDMLocalChave realtymenuDMPLACA realtymenuDMSERVICONOTAFISCAL realtymenuDMTIPOPLACA
    realtymenuDMTPIMOVEL realtymenuDMTPINFRAESTRU)").simplified().split(u' ');

class Declaracoes : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        for (const QString &pacote : QStringLiteral(SUITE_PLUGINS).split(u' '))
            AbrirPacote(pacote);
    }
    void TearDown() override
    {
        const QStringList abertos = PacotesAbertos();
        std::for_each(abertos.rbegin(), abertos.rend(), FecharPacote);
        BancoDeTeste::TearDown();
    }
    static void Contar(const std::vector<TnFalhaDeclaracao> &falhas)
    {
        for (const TnFalhaDeclaracao &falha : falhas)
            if (!Futuras.contains(falha.Classe, Qt::CaseInsensitive))
                ADD_FAILURE() << falha.Texto.toStdString();
    }
};

}

TEST_F(Declaracoes, OfEveryPlugInHoldTogether)
{
    for (const QString &classe : Futuras)
        EXPECT_EQ(ProcurarClasse(classe), nullptr) << classe.toStdString() << " exists by now";
    Contar(ConferirDicionario());
    for (const auto &classe : nClassList())
        Contar(ConferirDeclaracao(*classe));
}
