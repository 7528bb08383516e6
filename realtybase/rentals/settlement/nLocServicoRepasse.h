#pragma once
#include "nLocServicoBaixaRecibo.h"

namespace nLocEntidadeIntegracao {
class TnIntegracaoLocFpr;
}

/// How the owners' money leaves the office.
namespace nLocServicoRepasse {

using nLocEntidadeRecibo::TReciboABaixar;

/// Accounts with their parts, in percent or as amounts; 0 is the usual account.
using TnContas = std::vector<std::pair<int64_t, double>>;

struct TnForma {
    int64_t Tipo = zIriTipos::rpCarteira;
    TnContas Rateio;
    bool operator==(const TnForma &) const = default;
};

/// A value that only some ways of paying need, under the name that the person knows.
struct TnDadoBancario {
    int64_t Valor = 0;
    QString Nome;
};

/// Each owner gets what all of the settled titles leave, in one way:
///
///     TServicoRepasse repasse;
///     repasse.CodigoEscrit = 1; repasse.Dia = dia; repasse.FormaPedida = rpCheque; …
///     for (…) { servico.BaixarRecibo(recibo, gpProprietario); repasse.Juntar(recibo); }
///     repasse.Pagar(servico, integracao);
///     … repasse.Instrucoes, integracao.GerarIntegracao() …
///
/// The caller has one transaction round it.
class TServicoRepasse {
public:
    static constexpr int64_t ConformeCadastro = 5; ///< as each property says, beside the kinds themselves

    int64_t CodigoEscrit = 0;
    TDateTime Dia;
    int64_t FormaPedida = zIriTipos::rpCarteira;
    TnDadoBancario ContaBanc, PrimeiroCheque; ///< of the office

    QStringList Instrucoes; ///< what is to be done at the bank

    /// For the receipt's property.
    TnForma Forma(const TReciboABaixar &recibo) const;
    /// The owner gets this title with the others. Refuses one that is paid in another way than they.
    void Juntar(const TReciboABaixar &recibo);
    /// Stores cheques, transfers and the remittance that has them all, and hands them to the integration.
    void Pagar(nLocServicoBaixaRecibo::TServicoBaixaRecibo &servico, nLocEntidadeIntegracao::TnIntegracaoLocFpr &integracao);

private:
    /// What one owner gets.
    struct TnRepasse {
        QString Nome;
        TnForma Forma;
        double Valor = 0;
        nLocServicoBaixaRecibo::TListaTitulos Titulos;
    };

    static TnContas Ratear(int64_t proprietario, const TnRepasse &repasse);
    static int64_t Exigir(const TnDadoBancario &dado, const TnRepasse &repasse);
    void EmitirCheques(int64_t proprietario, const TnRepasse &repasse, nLocServicoBaixaRecibo::TServicoBaixaRecibo &servico,
                       nLocEntidadeIntegracao::TnIntegracaoLocFpr &integracao);
    nLocEntidadeRecibo::TRemessa NovaRemessa(const TnRepasse &repasse) const;
    void Transferir(int64_t proprietario, const TnRepasse &repasse, const nLocEntidadeRecibo::TRemessa &remessa,
                    nLocServicoBaixaRecibo::TServicoBaixaRecibo &servico, nLocEntidadeIntegracao::TnIntegracaoLocFpr &integracao);

    std::map<int64_t, TnRepasse> repasses; ///< by owner
};

}
