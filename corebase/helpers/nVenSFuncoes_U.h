#pragma once
#include "nFprTipos.h"
#include "nVenTipos.h"
#include <vector>

class TField;
class TnDM;
class TnFormulario;
class TnpqPowerParam;

/// What the sales desk and the sales engine share. A sale is named by its office and its code. Instalments that were
/// renegotiated or cancelled don't count.
namespace nVenSFuncoes_U {

// ---- What a sale has

bool TemRepasseGerado(int64_t codigoEscrit, int64_t codigoVenda);
bool TemRepassePago(int64_t codigoEscrit, int64_t codigoVenda);
/// Instalments of groups that no renegotiation has replaced.
bool TemParcelaReceberGerada(int64_t codigoEscrit, int64_t codigoVenda);
bool TemParcelaReceberGeradaPorTipo(int64_t codigoEscrit, int64_t codigoVenda, nVenTipos::TnTipoProcessoParcela tipo, int seqParcela);
bool TemConfiguracaoParcelaComMoeda(int64_t codigoEscrit, int64_t codigoVenda);

// ---- Its amounts; 0 when there is nothing

double CalcularTotalParcelaReceber(int64_t codigoEscrit, int64_t codigoVenda);
double CalcularTotalRepassePagar(int64_t codigoEscrit, int64_t codigoVenda);
double CalcularTotalComissaoReceber(int64_t codigoEscrit, int64_t codigoVenda);
double CalcularTotalComissaoPagar(int64_t codigoEscrit, int64_t codigoVenda);
/// As recalculated by a renegotiation, if there was one.
double PegarValorTotalVenda(int64_t codigoEscrit, int64_t codigoVenda);
double PegarValorTotalComissao(int64_t codigoEscrit, int64_t codigoVenda);
double PegarValorFinanciamento(int64_t codigoEscrit, int64_t codigoVenda);
/// Instalments PA with the payment plan GE that they were generated from, and the payer's row CA, which has the system.
inline constexpr char ParcelasComPlano[] =
    "VENDAPARCELARECEBER PA join VENDAPARCELARECEBERCABGERAR GE on GE.CODIGOESCRIT = PA.CODIGOESCRIT "
    "and GE.CODIGOVENDA = PA.CODIGOVENDA and GE.TIPOPARCELA = PA.TIPOPROCESSO and GE.SEQPARCELA = PA.SEQPARCELA "
    "left join VENDAPARCELARECEBERCAB CA on CA.CODIGOESCRIT = PA.CODIGOESCRIT and CA.CODIGOVENDA = PA.CODIGOVENDA";
/// What an instalment takes off the amount of its plan: no interest, and a currency at the plan's own quotation.
extern const QString AbateDoPlano;
/// The interest that its amount has, which that leaves out.
extern const QString JurosDaParcela;
/// What the instalments of the plans that renegotiations have replaced take off them.
double TotalParceladoAntesNegociacao(int64_t codigoEscrit, int64_t codigoVenda);

/// The count of the owner's instalments that were deleted.
int64_t ExcluirRepasse(int64_t codigoEscrit, int64_t codigoVenda);
/// The date of the sale that a process works on (pCODIGOESCRIT, pCodigoVenda); none when it names none.
TDateTime PegarDataVenda(const TnpqPowerParam &processo);

// ---- Checks; they raise what is missing

void ValidarEnderecoPessoa(int64_t codigoPessoaFin);
/// For the office that is chosen in the program.
void ValidarPodeIntegrarFinanceiro();
/// The account that payments are debited to, or 0.
int PegarContaPgtoDeb(int64_t codigoEscrit);

// What EFD-Contribuições has declared of a property must not change any more.
bool TemEfdContribuicoesImovel(int64_t codigoEscrit, int64_t codigoImovel);
bool TemEfdContribuicoesEmpreendimento(int64_t codigoEscrit, int64_t codigoEmpreend);
void ValidarPodeEditarImovelEfdContribuicoes(int64_t codigoEscrit, int64_t codigoImovel);
void ValidarPodeEditarEmpreendEfdContribuicoes(int64_t codigoEscrit, int64_t codigoEmpreend);

/// Asks how to cancel (1 reversal entries, 2 delete the entries) and as of which day, which may be none. Answers whether the
/// person confirmed; both values stay as they are otherwise.
bool SolicitarParamCancelamento(int64_t codigoEscrit, int &tipoCancelar, TDateTime &dataCancelar);

// ---- Currencies

QString NomesValoresTipoMoedaImobiliario();
/// Indices are quoted in per cent a month.
constexpr bool EhTipoMoedaPercentual(nFprTipos::TnTipoMoeda tipo)
{
    using namespace nFprTipos;
    return tipo == tmSelic || tipo == tmTR || tipo == tmINPC || tipo == tmIGPM;
}
bool MoedaEhPercentual(int64_t codigoMoeda);
nFprTipos::TnTipoCotacao PegarTipoCotacaoMoeda(int64_t codigoMoeda);
/// The quotation of the day's period, or 0. The date becomes the one that this quotation has to carry.
double PegarValorCotacaoMoeda(int64_t codigoMoeda, TDateTime &data);
/// The same, or the last one before it.
nVenTipos::TnCotacaoMoeda PegarValorUltimaCotacaoMoeda(int64_t codigoMoeda, TDateTime data);
/// An amount in units of a currency, or the part of it that an index makes. Raises when a currency has no quotation.
double CalcularConversaoMoeda(nFprTipos::TnTipoMoeda tipo, double cotacao, double valor);

// ---- Printing of instalments

/// What is to be printed for the instalments of a sale.
class TnCfgImprimirParcelaVenda {
public:
    int64_t CodigoEscrit = 0, CodigoVenda = 0;
    std::vector<int> ListaConfigBoleto; ///< configurations of bank slips
    bool GerarNotaPromissoria = false;

    void CarregarConfiguracao();
    bool TemCfgImpressao() const { return GerarNotaPromissoria || !ListaConfigBoleto.empty(); }
    bool SohImprimePromissoria() const { return GerarNotaPromissoria && ListaConfigBoleto.empty(); }
    bool SohImprimeBoleto() const { return !GerarNotaPromissoria && !ListaConfigBoleto.empty(); }
};
TnCfgImprimirParcelaVenda PegarConfigImprimirParcelaVenda(int64_t codigoEscrit, int64_t codigoVenda);
QString SelectCfgImprimirParcelaVenda();

// ---- Registries and forms of a sale

/// Marks the registry of sales for the sales desk, which adds what it calls there.
class IDMVenda {
public:
    virtual ~IDMVenda() = default;
};
/// A registry of a sale's details that keeps their totals.
class IDMVendaDetalhe {
public:
    virtual ~IDMVendaDetalhe() = default;
    virtual void SomarDetalhe() = 0;
};
/// Nothing when the module is no registry of sales.
IDMVenda *PegarIDMVenda(TnDM *modulo);
/// Does nothing for forms of other modules.
void ChamarSomarDetalheVenda(TnFormulario *form);

/// Adds a total to the line below the form's content, and answers the name for the routine after it.
QString CriarPanelTotalizador(TnFormulario &form, const QString &caption);
void SetarValorTotalizador(TnFormulario *form, double valor, const QString &nome, const QString &formato);

// ---- Renegotiation. Instalments come in groups, each of a kind and a sequence: "2_3". A choice of groups is "2_3;0_1".

/// A group as a line of a pick list, "Parcela (Seq. 3)=2_3", or only its value.
QString FormatarParaNomeValorTipoSeqParcela(nVenTipos::TnTipoProcessoParcela tipo, int seqParcela, bool somenteValor);
/// "2_3;0_1" gives the kinds "2;0" and the sequences "3;1".
void SepararTipoParcelaSeqParcelaSelecionado(const QString &escolha, QString &tipos, QString &sequencias);
/// The condition on the chosen groups, empty without a choice.
QString MontarFiltroTipoParcelaSeqParcelaNegociado(const QString &campoTipo, const QString &campoSeq, const QString &escolha);
/// The groups, of those chosen or of all, that are neither renegotiated yet nor settled. With a date, what was due before it
/// counts as settled.
QString PegarTipoESeqParcelaVendaPodeNegociar(int64_t codigoEscrit, int64_t codigoVenda, const QString &escolha, TDateTime data,
                                              bool somenteValor);
/// The renegotiations that may still be changed: none.
inline QString PegarNegociacaoPodeEditarOuExcluir(int /*codigoEscrit*/, int /*codigoVenda*/) { return {}; }

/// Lets a person choose one of a sale's renegotiations.
class TnSelecionarRenegociacao {
public:
    /// The list has the codes that may be chosen, joined by ";".
    TnSelecionarRenegociacao(int64_t codigoEscrit, int64_t codigoVenda, QString listaSeqNegociacao)
        : codigoEscrit(codigoEscrit), codigoVenda(codigoVenda), listaSeqNegociacao(std::move(listaSeqNegociacao))
    {}

    /// 0 when the person gives up.
    int SelecionarNegociacaoVenda() const;
    /// Narrows a look-up's condition to those that may be chosen.
    void DOFiltrar(const TField &campo, QString &filtro) const;

private:
    int64_t codigoEscrit, codigoVenda;
    QString listaSeqNegociacao;
};

}
