#pragma once
#include "nAction.h"
#include <map>

/// Keeps the task product's copy of the menu, DIRORAROVIVMENU, in step with what the classes of all modules declare.
class TnKofaMenuMirvaneUpdater {
public:
    /// The rows that a run deletes are listed in a file there.
    explicit TnKofaMenuMirvaneUpdater(const QString &pastaLog);

    /// The plug-ins that have menus. When one doesn't open, the run stops: its rows would look obsolete.
    QStringList Pacotes;

    void Atualizar();
    int Inserts() const { return inserts; }
    int Updates() const { return updates; }
    int Deletes() const { return int(excluidos.size()); }
    /// Reports and processes.
    static bool GetEhRelatorio(const TnAction &acao);

private:
    using TnChave = std::pair<QString, QString>; ///< the module's number, the internal name
    struct TnLinha {
        int64_t Id;
        QString Legenda, Categoria;
        bool Relatorio, Processado = false;
    };
    void LerMenus();
    void ProcessarAction(TnPerModulo modulo, const TnAction &acao);
    void InserirAction(const TnChave &chave, const TnAction &acao);
    void CheckUpdateAction(TnLinha &linha, const TnAction &acao);
    void ProcessarExclusoes();

    QString pastaLog;
    std::multimap<TnChave, TnLinha> menus;
    QStringList excluidos;
    int inserts = 0, updates = 0;
};
