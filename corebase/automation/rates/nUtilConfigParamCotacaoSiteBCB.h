#pragma once
#include <QString>
#include <functional>

class TnFraProgresso;
class TnpqParamItem;

namespace nUtilConfigParamCotacaoSiteBCB {

/// The address of a page of the central bank's exchange-rate service: "consultaBoletim.do?method=…".
QString EnderecoCambioBCB(const QString &pagina);
/// The text of such a page, asked for by an empty form.
QString PegarPaginaCambioBCB(const QString &pagina);

/// What downloads of the central bank's quotations share: its list of currencies, and the person's wish to stop.
class TnUtilConfigParamCotacaoSiteBCB {
public:
    static TnUtilConfigParamCotacaoSiteBCB &GetInstance();

    /// The handler gets the clicks on the cancel button, and calls Cancelar if they are meant.
    TnUtilConfigParamCotacaoSiteBCB &ConfigurarProgresso(TnFraProgresso &progresso, std::function<void()> aoCancelar);
    /// Gives "pMoeda" the bank's currencies as its choices; their values are numbers of the bank's form.
    void ConfigurarFieldDef(const TnpqParamItem &param) const;

    /// A load or a save begins.
    void Recomecar() { cancelado = false; }
    void Cancelar() { cancelado = true; }
    bool CancelarExecucao(const QString & /*passo*/ = {}) const { return cancelado; }

private:
    bool cancelado = false;
};

}
