#include "nAcessoEmpresas.h"
#include "nDireitoModulo.h"
#include "nTransacao.h"
#include "nTransferirRemoto.h"
#include "nUtilDB.h"
#include "nZovManutencao.h"

namespace nZovDPExcluirRegistrosNaoUtilizados_U {

using namespace nZovManutencao;

class TnZovDPExcluirRegistrosNaoUtilizados : public TnDMPowerParam {
public:
    void DataModuleCreate() override { MsgExibir = true; }
    QStringList ListaAvisos() const override
    {
        return {"CUIDADO: Esta rotina exclui os registros não utilizados em relacionamento com outras tabelas, tenha backup."};
    }

    void Executar() override
    {
        TnAcessoEmpresas().ExigirTodas();
        if (!ConfirmaExclusaoDe(*this, "todos os dados não utilizados DE TODOS OS MÓDULOS das tabelas listadas"))
            return;
        Progresso().SetEhCircular(true);
        TnTransferirRemoto transferir;
        for (const QString &linha : Param("pTabelas").AsString().toUpper().split('\n'))
            if (const QString tabela = linha.trimmed(); !tabela.isEmpty()) {
                Progresso().SetTextoTotal(tabela);
                try {
                    Limpar(transferir, tabela);
                } catch (const Exception &erro) {
                    Msg(ntMsgErro, tabela + ' ' + erro.Message());
                }
                transferir.SalvarListas(tabela);
            }
        PessoasMudaram();
        ProdutosMudaram();
        Msg(ntMsgConfirmacao, "Concluído");
    }

private:
    void Limpar(TnTransferirRemoto &transferir, const QString &tabela)
    {
        if (tabela.contains("USUARIO") && !PodeConcederDireitos())
            throw Exception("Usuários, grupos e seus direitos só são excluídos por quem concede direitos.");
        TnTransacao transacao;
        const int64_t contas = tabela == "PESSOA" ? LimparContasSemPlano(nDMConexao) : -1;
        // Whoever took the administrator's place would have all rights.
        const int64_t excluidos = transferir.LimparRegNaoUtilizados(tabela, tabela == "USUARIO" ? "CODIGOUSUARIO <> 0" : "0 = 0");
        transacao.Commit();
        if (contas >= 0)
            Msg(ntMsgInformacao, QString("GRUPESSOACONTACTB: %1").arg(contas));
        if (excluidos < 0)
            Msg(ntMsgAviso, tabela + ": Tabela não existe ou com o nome incorreto");
        else
            Msg(ntMsgInformacao, QString("%1: %2").arg(tabela).arg(excluidos));
    }
};
N_CLASSE(TnZovDPExcluirRegistrosNaoUtilizados);

}
