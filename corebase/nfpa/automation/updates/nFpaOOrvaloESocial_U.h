#pragma once

namespace nFpaOOrvaloESocial_U {

/// Brings eSocial's settings from the data service. A download that fails changes nothing and tells nobody.
class TnFpaOOrvaloESocial {
public:
    /// Both, and the sender of events hears of it.
    void Executar();
    /// Which events must precede which, as far as this version of the program knows the rule. An answer without any keeps
    /// the stored ones.
    void AtualizarPrecedRegra();
    /// Moves to the new layout from the day on which it holds.
    void AtualizarConfig();
};

}
