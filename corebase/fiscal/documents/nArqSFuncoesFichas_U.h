#pragma once
#include <QStringList>

class TField;

// The forms ("fichas") of the corporate income-tax declaration.
namespace nArqSFuncoes_U {

// Those of each regime and of each column of the layout.
inline const QStringList FLstFichaLucroPresInf{"50", "51A", "54", "58B"};
inline const QStringList FLstFichaLucroPresIRPJ{"14A"};
inline const QStringList FLstFichaLucroPresCSLL{"18A"};
inline const QStringList FLstFichaLucroRealInf{"36A", "37A", "38", "50", "51A", "54", "58A"};
inline const QStringList FLstFichaLucroRealAnuTri{"R04", "R05", "R06"};
inline const QStringList FLstFichaLucroRealMensal{"11", "16"};
inline const QStringList FLstFichaLucroRealIRPJAnual{"09A", "11", "12A"};
inline const QStringList FLstFichaLucroRealCSLLAnual{"16", "17"};
inline const QStringList FLstFichaLucroRealIRPJTrim{"09A", "12A"};
inline const QStringList FLstFichaLucroRealCSLLTrim{"17"};
inline const QStringList FLstFichaColuna1{"14A", "18A", "58B", "R04", "R05", "R06", "09A", "11",
                                          "12A", "16",  "17",  "36A", "37A", "38",  "58A"};
inline const QStringList FLstFichaColuna2{"R04", "R05", "R06", "09A", "17", "36A", "37A", "58B"};
inline const QStringList FLstFichaAtivRural{"R06", "09A", "17"};
inline const QStringList FLstFichaEscZer{"R04", "R05", "R06", "58A", "58B"};
inline const QStringList FLstFichaTodas{"01", "02",  "03",  "50",  "51A", "54",  "58B", "14A", "18A", "36A", "37A",
                                        "38", "58A", "R04", "R05", "R06", "09A", "11",  "12A", "16",  "17"};

/// The fields of those forms that hold a choice, and what their codes mean. A form's code may have any letter case.
class TCfgComboBox {
public:
    /// Empty for a code that the field doesn't have.
    static QString PegarDescrValor(const QString &ficha, int campo, int valor);
    static bool VerificaAEhComboBox(const QString &ficha, int campo);

    /// Gives a control the choices, in the order of their codes as texts. A control shows what its field holds, so a row in edition
    /// takes the current code. Nothing happens while form and field are those of the last call.
    void CfgComboBox(const QString &ficha, int campo, int valorAtual, TField &destino);
    int ItemIndex = -1; ///< where the current code stands among the last choices; -1 nowhere

private:
    std::pair<QString, int> anterior;
};

}
