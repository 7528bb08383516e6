/*
 * Fills in-memory lists with the reports and processes that the menu shows, and holds the process
 * that updates another copy of the menus. Both lists pass their actions to TnDCCatalogo::Incluir,
 * which drops the invisible ones and builds the row.
 */
#include "nArquivosRelatorio.h"
#include "nDCEmMemoria.h"
#include "nEstadoMenu.h"
#include "nKofaMenuMirvaneUpdater.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"

namespace nDCRelatorio_U {

/// A list of what the menu shows.
class TnDCCatalogo : public TnDCEmMemoria {
protected:
    void Incluir(const TnAction &acao, const QString &origem, const VariantList &mais = {})
    {
        if (!EstadoMenu().Visible(acao))
            return;
        VariantList linha;
        // The first three characters of the name are a prefix such as "act", so "actTnDCRelatorio"
        // is listed as "TnDCRelatorio". Extra values go after these four columns and must follow
        // the order of the dataset's fields.
        for (const QString &texto : {acao.Name.mid(3), acao.Caption, acao.Category, origem})
            linha.push_back(texto.isEmpty() ? QString("Não Possui") : texto);
        linha.insert(linha.end(), mais.begin(), mais.end());
        nClientDataSet.AppendRecord(linha);
    }
};

class TnDCRelatorio : public TnDCCatalogo {
    void Preencher() override
    {
        for (const TnAction &acao : PegarListaActions())
            if (!LerArquivo(acao.DadoAdicional).contains("Labels.Active = True")) // labels take paper of their own
                Incluir(acao, acao.DadoAdicional);
    }
};

class TnDCProcessoRelatorio : public TnDCCatalogo {
    void Preencher() override
    {
        for (const auto &classe : nClassList())
            if (const TnAction *acao = classe->Declaracao.TipoObjeto == 3 ? MainAction("act" + classe->Nome) : nullptr)
                Incluir(*acao, classe->Nome, {"Processo"});
        // Label reports are kept here, unlike in TnDCRelatorio.
        for (const TnAction &acao : PegarListaActions())
            Incluir(acao, acao.DadoAdicional, {"Relatório"});
    }
};

/// Brings the task product's copy of the menus up to date.
class TnZovDPGerarEstruturaMenus : public TnDMPowerParam {
public:
    TnZovDPGerarEstruturaMenus() { MsgTreeExibir = true; }

    void Executar() override
    {
        TnKofaMenuMirvaneUpdater menus(PegarDirTemp());
        menus.Atualizar();
        TnTreeNode &no = MsgTree(ntMsgInformacao, "Atualizações");
        // The counts are read after Atualizar, which does the work they report.
        no.Add(ntMsgInformacao, QString("Inseridos: %1").arg(menus.Inserts()));
        no.Add(ntMsgInformacao, QString("Atualizados: %1").arg(menus.Updates()));
        no.Add(ntMsgInformacao, QString("Excluídos: %1").arg(menus.Deletes()));
        MsgTree(ntMsgConfirmacao, "Concluído");
    }
};

N_CLASSE(TnDCRelatorio);
N_CLASSE(TnDCProcessoRelatorio);
N_CLASSE(TnZovDPGerarEstruturaMenus);

}
