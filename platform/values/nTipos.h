#pragma once
#include <QString>
#include <bitset>
#include <optional>

/// Database engines; the number is stored and passed on by callers.
enum TTipoCon { FireBird = 0, Oracle = 1, MSSQL = 2, PostgreSQL = 3, OpenOdbc = 4 };

/// Kinds of messages in lists and trees.
enum TnTipoMensagem {
    ntMsgErro = 0,
    ntMsgAviso = 1,
    ntMsgIncosistencia = 2,
    ntMsgSQL = 3,
    ntMsgInformacao = 4,
    ntMsgConfirmacao = 5,
    ntMsgExclusao = 6,
    ntMsgRobo = 7,
    ntMsgRoboAlerta = 8,
};

/// What a column, a parameter or a literal holds.
enum TnFieldType {
    ftUnknown,
    ftSmallint,
    ftInteger,
    ftLargeint,
    ftFMTBcd, ///< a number with a fixed count of decimals, kept exactly
    ftFloat,
    ftBoolean,
    ftDate,
    ftTime,
    ftTimeStamp,
    ftString,
    ftMemo, ///< text without a limit
    ftBlob, ///< bytes
};

/// Registration numbers at the federal revenue. Tables number them in ways of their own.
enum TnTipoInscrFederal {
    nifCPF = 0,
    nifCNPJ = 1,
    nifCEI = 2, ///< and CNO
    nifCAEPF = 3,
};

/// Modules of the suite. The number is stored in tables, there often plus 1.
enum TnPerModulo {
    npmnZov = 0,
    npmnCtb = 1,
    npmnFpa = 2,
    npmnInv = 3,
    npmnFis = 4,
    npmnOrg = 5,
    npmnCtr = 6,
    npmnFin = 7,
    npmnTCE = 8,
    npmnArq = 9,
    npmnSTT = 11,
    npmnPAT = 12,
    npmnPro = 13,
    npmnKof = 15,
    npmnMob = 50,
    npmnFpr = 51,
    npmnLoc = 52,
    npmnVen = 53,
    npmnInc = 54,
    npmnVKD = 76,
    npmnCat = 77,
};
constexpr int FnPerModuloLow = npmnZov;
constexpr int FnPerModuloHigh = npmnCat;

/// A set of modules. A menu entry is offered when its own set and that of the program meet.
class TnPerModulos {
public:
    TnPerModulos() = default;
    TnPerModulos(std::initializer_list<TnPerModulo> modulos)
    {
        for (const TnPerModulo modulo : modulos)
            numeros.set(modulo);
    }
    /// From the codes of a menu declaration: "realtymenu;nFpr", "npmnLoc", or "*" for every module.
    static TnPerModulos Ler(const QString &codigos);

    bool Tem(TnPerModulo modulo) const { return numeros.test(modulo); }
    bool Encontra(const TnPerModulos &outros) const { return (numeros & outros.numeros).any(); }

private:
    std::bitset<FnPerModuloHigh + 1> numeros;
};

/// The module's name in code and in the names of actions and folders: "npmnLoc".
QString CodigoModulo(TnPerModulo modulo);
/// Reads "npmnLoc", "nLoc" or a menu declaration's "realtymenu", in any letter case.
std::optional<TnPerModulo> ModuloDoCodigo(const QString &codigo);
/// The module's name for people. Every number in between has one, whether it is in use or not.
QString STR_nPerModulo(int modulo);
std::optional<TnPerModulo> STR_nPerModuloToEnum(const QString &nome);
