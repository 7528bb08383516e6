#pragma once
#include "nFisRepositorioISS_U.h"

namespace nFisServicosISS {

using nFisRepositorioISS_U::TTipoCadastro;
using nFisRepositorioISS_U::TValoresISS;

/// Asks for the values that the municipality's ISS system wants with an entry, in a form under the document's header.
/// The dataset stands on the stored entry, and has CODIGOEMPRESA, CODIGOESTAB, DATALCTOFIS and its key.
struct TnFisServicosISS {
    /// Shows them and stores what was posted, however the form is left. Nothing happens where the system asks for none.
    static void ExibirCadastroISS(TTipoCadastro tipo, const TnClientDataSet &lancamento);
    static void ExibirCadastroISSEntrada(const TnClientDataSet &lancamento)
    {
        ExibirCadastroISS(nFisRepositorioISS_U::ttpEntrada, lancamento);
    }
    static void ExibirCadastroISSSaida(const TnClientDataSet &lancamento) { ExibirCadastroISS(nFisRepositorioISS_U::ttpSaida, lancamento); }
    static void ExibirCadastroISSRetido(const TnClientDataSet &lancamento)
    {
        ExibirCadastroISS(nFisRepositorioISS_U::ttpRetido, lancamento);
    }

    /// Only asks, beginning with these values where there are any. Answers a copy of the form's rows; nothing without fields.
    static std::unique_ptr<TnClientDataSet> PedirValoresISS(TTipoCadastro tipo, const TnClientDataSet &lancamento,
                                                            const TValoresISS *valores, bool criarCabecalho,
                                                            const QString &tituloComplementar = {});

    /// Closes the dataset and adds the fields of the establishment's system; false, and nothing, when it has none.
    static bool CriarCamposISS(TnClientDataSet &dados, int64_t empresa, int64_t estab, TTipoCadastro tipo, bool criarDataSet,
                               bool comBotao);
    /// A text that is no number or date gives 0. One that the field's list lacks leaves it empty, and the person is told.
    static void SetarValorCampo(TField &campo, const QString &valor);
};

}
