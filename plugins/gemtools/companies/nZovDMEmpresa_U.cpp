/*
 * Puts together the company form from tables of pages. Pages and closing processes are listed in
 * constant arrays, and DepoisConfigurar turns them into details and buttons on the desktop, while
 * a web client receives the pages that have a web name as JSON. The closing buttons run a process
 * for the current company and then refresh the pages. A second module shows what other modules
 * keep about the company in the same manner.
 */
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
#include "nPrograma.h"
#include "nZovDMDaEmpresa_U.h"
#include "nZovDireitoUsuario.h"
#include <QJsonArray>

namespace nZovDMEmpresa_U {
namespace {

struct TnPagina {
    const char *Classe, *Caption;
    // The default takes Caption, so only pages whose desktop caption carries a shortcut need a
    // second one. Without NomeWeb a page stays off the web.
    const char *NomeWeb = nullptr, *CaptionWeb = Caption; ///< where clients on the web have it too
};
constexpr TnPagina Paginas[] = {
    {"TnZovDMEstab", "Estabelecimentos (&1)", "Estab", "Estabelecimentos"},
    {"TnZovDMSocio", "Sócios (&2)", "socio", "Sócios"},
    {"TnZovDMCfgEmpresaZov", "Configurações Gerais (&3)", "empresagem", "Configurações Gerais"},
    {"TnZovDMEmpresaSegmento", "Segmentação de Clientes", "segmento"},
    {"TnZovDMHistoricoEmpresa", "Situação Empresa Matriz/Filiais", "situacaoempresa"},
    {"TnZovDMEstabHistorico", "Histórico Empresa Matriz/Filiais", "estabhistorico"},
    {"TnZovDMESTABHISTORICOSOC", "Histórico Responsabilidade Legal"},
    {"TnZovDMCnaeEstab", "CNAE Matriz/Filiais", "cnaes"},
    {"TnZovDMOutorgado", "Outorga"},
    {"TnZovDMPROCURADOR", "Procurador"},
};
// Counts from the start of Paginas, so reordering that array changes which pages get a tab.
constexpr int ComAbaPropria = 3; ///< the other pages share the fourth tab
constexpr struct TnBaixa {
    const char *Classe, *Caption, *Tecla;
} Baixas[] = {{"TnZovDPBaixarSocio", "Baixar Sócios", "Shift+F8"}, {"TnZovDPBaixarEstab", "Baixar Matriz/Filiais", "F8"}};

bool Permitida(const TnPagina &pagina) { return qstrcmp(pagina.Classe, "TnZovDMEmpresaSegmento") != 0 || PodeVisualizarSegmentacao(); }

constexpr TnPagina Modulos[] = {
    {"TnCtbDMCfgEmpresaCtb", "Contabilidade"},     {"TnPatDMCfgEmpresaPat", "Patrimônio"},
    {"TnProDMCfgEstabPro", "Protocolo"},           {"TnInvDMCfgEmpresaInv", "Inventário"},
    {"TnOrgDMCfgEmpresaOrg", "Organizacional"},    {"TnFisDMCfgEmpresaFis", "Fiscal"},
    {"TnCtrDMCfgEmpresaCtr", "Controle Tributos"}, {"TnFpaDMCfgEmpresaFpaOpcao", "Folha de Pagamento"},
};

}

/// The companies that the office serves, each with all that is kept about it. A page whose class isn't there is left out.
class TnZovDMEmpresa : public nZovDMDaEmpresa_U::TnZovDMDaEmpresa {
public:
    QStringList PegarRelatorios() const override { return {"nZovRREmpresa", "nZovRREstabObserv", "nZovRREstabFicha"}; }
    void DepoisConfigurar(TnFormulario &form) override;
    QJsonObject PegarJsonConfigExtra() const override;

private:
    void Baixar(const QString &classe);
};

void TnZovDMEmpresa::DepoisConfigurar(TnFormulario &form)
{
    TnZovDMDaEmpresa::DepoisConfigurar(form);
    // Web clients get their pages from PegarJsonConfigExtra instead.
    if (EhHttp())
        return;
    form.AlinharFrame("MARCADAGUAEMPRESA", "LOGOTIPOEMPRESA");
    // By reference, because the position is computed from the element's address: index 2 still
    // gets its own tab, index 3 goes under the shared one.
    for (const TnPagina &pagina : Paginas)
        if (Permitida(pagina))
            CriarDetalhe(pagina.Classe, "CODIGOEMPRESA",
                         QString(&pagina - Paginas < ComAbaPropria ? "" : "Acompanhamento Empresa/Estabelecimento (&4)\\")
                             + pagina.Caption);
    // A button needs its class to exist; the read right is asked only if there is a main action
    // for it. The callback may refer to baixa because the array lives as long as the program.
    for (const TnBaixa &baixa : Baixas)
        if (const TnAction *acao = MainAction(QString("act") + baixa.Classe);
            ProcurarClasse(baixa.Classe) && (!acao || DireitoUsuario().Pode(*acao, ndLer)))
            form.CriarToolButton(baixa.Caption, baixa.Caption, baixa.Tecla, [this, &baixa] { Baixar(baixa.Classe); });
}

void TnZovDMEmpresa::Baixar(const QString &classe)
{
    ExigirDireitoEm(*this, ndAlterar);
    // Pending changes are saved before the process starts, and a save that fails stops here.
    if (!Form()->Gravar())
        return;
    const auto processo = ExigirDMNovo<TnDMPowerParam>(classe);
    processo->Param("pCodigoEmpresa") = Campo("CODIGOEMPRESA").AsVariant();
    ShowModal(*processo);
    // A page with an open edit is not refreshed, so that what was typed there isn't lost.
    for (int i = 0; i < DetalheCount(); ++i)
        if (!GetDetalhes(i)->nClientDataSet.Editando())
            GetDetalhes(i)->Refresh();
}

QJsonObject TnZovDMEmpresa::PegarJsonConfigExtra() const
{
    QJsonArray detalhes;
    for (const TnPagina &pagina : Paginas)
        if (pagina.NomeWeb && Permitida(pagina))
            detalhes << QJsonObject{
                {"Classe", pagina.Classe}, {"Nome", pagina.NomeWeb}, {"Caption", pagina.CaptionWeb}, {"Chave", "CODIGOEMPRESA"}};
    return {{"Detalhes", detalhes}};
}

N_CLASSE(TnZovDMEmpresa);

/// What each module keeps about the chosen company.
class TnZovDMCfgEmpresaModulo : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        // Companies are neither added nor deleted from here.
        ConfigurarActionForm({nActFInserir, nActFExcluir}, false);
        for (const TnPagina &pagina : Modulos)
            CriarDetalhe(pagina.Classe, "CODIGOEMPRESA", pagina.Caption);
    }
};

N_CLASSE(TnZovDMCfgEmpresaModulo);

}
