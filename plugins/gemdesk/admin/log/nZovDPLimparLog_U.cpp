#include "nAcessoEmpresas.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nLogDB.h"
#include <QDir>

namespace nZovDPLimparLog_U {

/// Does something to the whole log, after a warning and two questions.
class TnZovDPManutencaoLog : public TnDMPowerParam {
public:
    TnZovDPManutencaoLog() { NaoExecutarAutomatico = true; }

protected:
    static QStringList Advertencia(const char *meio)
    {
        return {
            QString(
                "Aconselha-se a execução desta rotina somente com todos os usuários fora do sistema Mirvane e também a geração de uma "
                "cópia de segurança.%1FIREBIRD: Logo após a execução desta rotina sugere-se a execução das rotinas de Backup e Restore, "
                "onde o tamanho do arquivo FDB será reduzido consideravelmente.")
                .arg(meio)};
    }

    static TnLogDBGerente &Gerente()
    {
        TnAcessoEmpresas().ExigirTodas();
        if (!LogarDB())
            throw Exception("Log esta deligado.");
        return *LogarDB();
    }

    static bool Perguntar(const char *inicio, const char *verbo)
    {
        const QString pergunta = QString("%1 %2 as tabelas de log?\r\n\r\nAtenção: Isto pode levar algumas horas!").arg(inicio, verbo);
        return nMessageDlg(pergunta, mtConfirmation, {"Sim", "Não"}, 1) == 0;
    }
    static bool Confirmar(const char *verbo) { return Perguntar("Deseja realmente", verbo) && Perguntar("Tem certeza que quer", verbo); }
};

class TnZovDPMigrarLog : public TnZovDPManutencaoLog {
public:
    QStringList ListaAvisos() const override { return Advertencia("\r\n"); }

    void Executar() override
    {
        if (TnLogDBGerente &gerente = Gerente(); Confirmar("migrar"))
            gerente.Migrar();
    }
};

class TnZovDPLimparLog : public TnZovDPManutencaoLog {
public:
    QStringList ListaAvisos() const override
    {
        return Advertencia(
            " Após a execução desta rotina os LOGs anteriores deverão ser consultados do backup realizado anteriormente, caso "
            "seja necessário pesquisar algo. ");
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnZovDPManutencaoLog::DepoisConfigurar(form);
        if (nDMConexao.PegarTipoCon() != FireBird)
            return;
        form.CriarToolButton("Exportar log", "Exportar log", {}, Exportar);
        form.CriarToolButton("Importar log", "Importar log", "F6", Importar);
    }

    void Executar() override
    {
        if (TnLogDBGerente &gerente = Gerente(); Confirmar("limpar"))
            gerente.LimparTabelas();
    }

private:
    static void Exportar()
    {
        const TnLogDBGerente &gerente = Gerente();
        const QString pasta = SelecionarDiretorio("Exportar log");
        if (pasta.isEmpty())
            return;
        if (!QDir(pasta).isEmpty(QDir::Files | QDir::Hidden))
            throw Exception(QString("A pasta \"%1\" não esta vazia, selecione/crie uma sem arquivos.").arg(pasta));
        gerente.ExportarTabelas(pasta);
    }

    static void Importar()
    {
        TnLogDBGerente &gerente = Gerente();
        if (!Perguntar("Deseja realmente", "importar"))
            return;
        if (const QString pasta = SelecionarDiretorio("Importar log"); !pasta.isEmpty())
            gerente.ImportarTabelas(pasta);
    }
};

N_CLASSE(TnZovDPMigrarLog);
N_CLASSE(TnZovDPLimparLog);

}
