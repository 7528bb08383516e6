#pragma once
#include "nFprEntidadeTitulo.h"
#include "nVenTipos.h"

class TnFraProgresso;

/// The titles of sales: the buyer's instalments, commissions to receive and to pay, and transfers to the owners.
namespace nVenEntidadeTitulo {

/// Cabecalho is the sale. A title that is recorded or deleted is named by CodigoTitulo; a settlement names it by Parcela, and has
/// its day in DataLcto. A transfer has the code of its instalment, and its owner in CodigoPessoaFin.
struct TnTitulosVendas : nFprEntidadeTitulo::TnTitulosFinanceiro {
    TnTitulosVendas() { Boleto = CodigoNotaPromissoria = 0; }

    int64_t SeqParcela = 0; ///< of its plan
    double ValorReajusteSeparado = 0;
    int64_t CodigoMoeda = 0;
    double ValorCotacaoMoeda = 0;
    int64_t ConfigBoleto = 0; ///< 0: no boleto
    bool GerarNotaPromissoria = false;

    /// What the buyer is billed: the instalment with its adjustment.
    double ValorCobrado() const { return Valor + Acrescimo; }

    double AcrescContrat = 0, VariacaoMoeda = 0; ///< paid with a settlement
    int64_t NumeroRecibo = 0;                    ///< given by it
    QString NomeProprietario, EnderecoImovel, CodigoImovel;
};

/// The title as one of sales; any other kind has the defaults for what sales add.
const TnTitulosVendas &DadosDeVenda(const nFprEntidadeTitulo::TnTitulosFinanceiro &titulo);

/// Where the titles of one kind are kept.
struct TnTabelasVenda {
    const char *Titulos, *Baixas;
    const char *Links;    ///< of settlements to financial transactions
    const char *Codigo;   ///< column of the title's code in all three
    const char *Situacao; ///< column of the titles
    bool PorPessoa;       ///< CODIGOPESSOAFIN is a part of the key
};
const TnTabelasVenda &TabelasDe(nVenTipos::TnTipoParcela tipo);

/// With the cancellation of a sale, what is still due of it is cancelled; taken back, it is due again. The caller has the transaction.
void AcompanharCancelamento(int64_t codigoEscrit, int64_t codigoVenda, bool cancelada);

/// With the payer of a sale, or of its commission, go the boletos and promissory notes of what isn't paid. Those that a person has given
/// to somebody else stay. Answers how many went. The caller has the transaction.
int64_t AcompanharPagador(nVenTipos::TnTipoParcela tipo, int64_t codigoEscrit, int64_t codigoVenda, int64_t antes, int64_t agora);

/// Titles of one kind. Each operation is one transaction, and raises when it fails. Rows are written through the registries of the
/// sales desk, which has to be open.
class TnVenListaTitulos : public nFprEntidadeTitulo::TnListaTitulos {
public:
    /// The shared one, as its last user left it.
    static TnVenListaTitulos &GetInstance();

    nVenTipos::TnTipoParcela TipoParcela = nVenTipos::paSaldo;
    TnTitulosVendas &AddTituloVenda() { return AddTitulo<TnTitulosVendas>(); }

    /// Records them for the sale Cabecalho, with their notes and their boletos, whose payer is CodigoPessoaFin. Commissions to pay
    /// are entered with the sale, and not here.
    void SalvarTitulos() override;
    /// With their notes and boletos; instalments take their transfers along.
    void ExcluirTitulos();

    /// Gives each title its SituacaoDoc and a settlement, whose code goes into CodigoTituloBaixa. What is received gets a receipt;
    /// where that fails the settlement stands, and Mensagem says so.
    void BaixarTitulos();
    /// Deletes the settlements CodigoTituloBaixa, and sets the situations by what remains. A title whose rest was renegotiated is
    /// refused: another document stands for it.
    void CancelarTitulos();

private:
    void SalvarNotasPromissorias(TnFraProgresso &progresso);
    void SalvarBoletos(TnFraProgresso &progresso);
    void SalvarParcelas(TnFraProgresso &progresso);
    void GerarRecibo(nFprEntidadeTitulo::TnTitulosFinanceiro &titulo);
};

}
