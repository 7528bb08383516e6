#pragma once
#include <QString>
#include <vector>

class IWizardControl;
class TnActionList;
class TnDMPowerParam;
class TnFrmDlgScrollBox;

// What the importers of service notes and their menu entries share.
namespace nArqSFuncoes_U {

struct TnMensagemImportacaoNfse {
    QString Header;
    int Tipo = 0; ///< a TnTipoMensagem
    QString Mensagem;
};

/// The messages that the pages of a wizard gather, in their order.
struct TnMensagensImportacaoNfseHandler {
    /// Begins another list.
    static void Inicializar(IWizardControl &controle);
    static void Adicionar(IWizardControl &controle, const TnMensagemImportacaoNfse &mensagem);
    static std::vector<TnMensagemImportacaoNfse> GetMensagens(const IWizardControl &controle);
};

/// The state of São Paulo has an importer for all its towns but the capital, whose municipal importer takes NFTS too. Without a
/// list or an establishment the former is hidden, and nothing else happens.
void EnabledActionsNFSe(int64_t empresa, int64_t estab, const TnActionList *acoes);
/// For the company and establishment in the dialog's first two parameters.
void ChamarEnabledActionsNFSe(const TnFrmDlgScrollBox &dialogo);
void AlterarCaptionNFSeSP(const QString &siglaEstado, const QString &codigoRais);
inline QString GetCaptionImpNfseVyk() { return "Importar NFS-e (Vyk)"; }

/// Beside the file that the process imports, or in its folder.
QString GetNomePastaNfseConvertidos(const TnDMPowerParam &processo);
/// As the ISS option says that is in force at the end of this month.
bool DeveDetalharNF(int64_t empresa, int64_t estab);

}
