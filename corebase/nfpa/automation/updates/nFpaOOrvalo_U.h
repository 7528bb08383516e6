#pragma once

namespace nFpaOOrvalo_U {

/// Brings the INSS and family-allowance tables from the data service, all or nothing. What the office has typed stays.
class TnfpaoOrvaloTabelaINSS {
public:
    void Executar();
};

/// Runs the downloads once a day, where the office allows it. After a failure, which nobody is told, the next call tries again.
class TnFpaOOrvalo {
public:
    void Executar();
    static bool ValidaPodeAtualizar();
};

}
