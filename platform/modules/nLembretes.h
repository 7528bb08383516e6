#pragma once
#include <QStringList>
#include <functional>

class TnDM;

/// What the office wants people to be reminded of in a module's form, which shows it above everything else.
struct TnLembretes {
    static inline std::function<QStringList(const TnDM &)> DoModulo;
};
