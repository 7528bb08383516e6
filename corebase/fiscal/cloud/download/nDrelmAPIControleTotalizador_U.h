#pragma once
#include "nDrelmAPIRecords_U.h"

class TnFormulario;

namespace nDrelmAPI {

struct TRecTotalImportacao {
    int Erro = 0, Sucesso = 0;
};

/// Counts the lines that a run has imported and refused.
class TnDrelmControleTotalizador {
public:
    TnDrelmControleTotalizador() { LimparTotais(); }

    std::map<QString, int> FLstCardItemTotal;                   ///< by the card's name
    std::map<QString, TRecTotalImportacao> FLstImportacaoTotal; ///< by routine, "1" to "4"

    void IncErro(int quantidade) { Somar("nWidgetTotalErro", quantidade); }
    void IncSucesso(int quantidade) { Somar("nWidgetTotalSucesso", quantidade); }
    // Another routine than those four raises, and nothing is counted.
    void IncErro(const QString &rotina, int quantidade);
    void IncSucesso(const QString &rotina, int quantidade);
    void IncTotalReg(int quantidade) { FLstCardItemTotal["nWidgetTotalRegistro"] += quantidade; }
    void LimparTotais();
    void CarregarLstCardItemTotal();
    void InicializarLstImportacaoTotal() { FLstImportacaoTotal = {{"1", {}}, {"2", {}}, {"3", {}}, {"4", {}}}; }

    /// The form that has the cards. Whoever gives one takes it back with nullptr.
    void SetWidgetContainerCards(TnFormulario *form) { cards = form; }
    /// Without a form it does nothing.
    void AtualizarWidgetContainer() const;

private:
    void Somar(const QString &card, int quantidade);
    TRecTotalImportacao &DaRotina(const QString &rotina);
    TnFormulario *cards = nullptr;
};

TnDrelmControleTotalizador &DrelmControleTotalizador();

/// A card is one of the form's totals; it is made when it is first shown. Jobs have none.
void MostrarCard(TnFormulario &form, const TRecordWidgetCardItem &card, int valor);

}
