#pragma once
#include <QString>
#include <concepts>
#include <cstdint>

/// The vocabulary of the real-estate product. Tables store the number of a value, in text columns as decimal text, so
/// members keep their order.
namespace zIriTipos {

enum TDicSimNao : uint8_t { dcNao, dcSim };
enum TStatus : uint8_t { tsDesativado, tsAtivo };

// ---- Persons

/// Groups that a person belongs to (PESSOAGRUPO).
enum TTipoGrupoPessoa : uint8_t {
    gpAngariador,
    gpProprietario,
    gpInquilino,
    gpInteressado,
    gpAgenda,
    gpSindico,
    gpConstrutora,
    gpIndicador,
    gpParceiro,
    gpCartorio,
    gpFiador,
    gpSeguradora,
    gpLoterica, ///< where rents can be paid
    gpVeiculoComunicacao,
    gpCliente,
    gpFornecedor,
    gpContador,
    gpResponsavel,
    gpEmpresa,
    gpFuncionario,
    gpMorador,
    gpSocio,
    gpSocioResponsavel,
};
/// Other stored numbers exist and count as "other".
enum TTipoInscFederal : uint8_t { ifCPF = 1, ifCNPJ = 2, ifExterior = 4 };
enum TTipoEstadoCivil : uint8_t { ecSolteiro, ecCasado, ecDivorciado, ecViuvo, ecUniaoEstavel, ecOutros };
enum TTipoRegimeUniao : uint8_t { ruComunhaoUniversal = 1, ruComunhaoParcial, ruSeparacaoBens, ruUniaoEstavel };
enum TTipoRelacionamento : uint8_t { trConjugue, trProcurador, trIrmao, trProprietario, trDiretor, trFuncionario, trOutros, trFilho };
enum TTipoEmpresa : uint8_t { teMatriz, teFilial };
enum TTipoEndereco : uint8_t { teResidencial, teComercial, teCobranca };
enum TTipoContato : uint8_t {
    tcCelular,
    tcCelularComercial,
    tcFoneResidencial,
    tcFoneComercial,
    tcFoneRecado,
    tcFax,
    tcSkype,
    tcEMailPessoa,
    tcEmailEmpresa,
    tcEMailAlternativo,
};
/// The part of a phone number that a mask is for.
enum TTipoTelefone : uint8_t { ttDDD, ttNumeroFone };

// ---- Properties

enum TTipoImovel : uint8_t { tiCasaSobrado, tiApartamento, tiComercialIndustrial, tiTerreno, tiRural };
enum TTipoEstadoImovel : uint8_t { tiNovo, tiReformado, tiSemiNovo, tiUsado };
enum TTipoConstrucao : uint8_t { tcAlvenaria, tcMadeira, tcMista };
enum TTipoComodo : uint8_t { tcBanheiroLavabo, tcCozinha, tcGaragem, tcQuarto, tcSalaAmbiente, tcSuite, tcAreaServico, tcOutros };
enum TTipoTerreno : uint8_t { tttIrregular, tttRegular };
/// Side of a plot.
enum TnTipoArea : uint8_t { taFrente, taFundo, taLadoDireito, taLadoEsquerdo };
enum TTipoEmpreendimento : uint8_t { teEdificio, teCondominio, teLancamento, teLoteamento };
/// What a property is offered for.
enum TTipoNegociacao : uint8_t { tnVenda, tnLocacao, tnVendaLocacao, tnOutros };
enum TImovelStatus : uint8_t { tisVenda, tisTrocado, tisDevolvido, tisVendido, tisReintegrado, tisCancelado, tisReservado };
enum TTipoObservacao : uint8_t { tnObsAviso, tnObsAlerta, tnObsNegociacao };
enum TnTipoAnuncio : uint8_t { taJornal, taRadio, taTV, taRevista, taPanfleto, taInternet, taOutros };
/// Why a property is written off.
enum TnTipoBaixa : uint8_t { baDesistencia, baMudancaImobiliaria, baLocado, baVendido, baOutros };
enum TnTipoReativacao : uint8_t { reMudancaImobiliaria, reRenegociacao, reOutros };
/// Movements of keys and sign boards.
enum TnTipoMovimento : uint8_t { mvAquisicao, mvSaida, mvRetorno, mvBaixa, mvExclusao };

// ---- Rentals

enum TTipoLocacao : uint8_t { tlResidencial, tlComercial, tlIndustrial };
enum TTipoGarantia : uint8_t { tgSeguroFian, tgFiadores, tgCausao, tgOutros };
enum TnTipoVistoria : uint8_t { tvEntrada, tvSaida, tvImobiliaria, tvAdendo };
/// How an event of a receipt changes the total of a party; amounts are multiplied by it.
enum TAcumulador : int8_t { acDiminui = -1, acNenhum, acSoma };
enum TOperacao : int8_t { opDebito = -1, opCredito = 1 };
/// The month of a contract's day, seen from the month that is charged.
enum TMesCompetencia : uint8_t { mcMesSeguinte = 1, mcMesmoMes };
/// Whether a contract's day moves to a business day.
enum TTipoDia : uint8_t { tdInformado = 1, tdUtil };
enum TTipoRepasse : uint8_t { rpCarteira, rpCheque, rpDeposito, rpDepositoRateado, rpChequeRateado };
enum TTipoJuro : uint8_t { tjValorPorDia, tjTaxaMensal, tjIsento };
enum TTipoMulta : uint8_t { tmSemMulta, tmValorFixo, tmPercentual, tmContratoLocacao };
enum TnCalculoJuroMultaLoc : uint8_t { mjPadrao, mjPorEvento };
enum TnCobrancaTaxaAdm : uint8_t { taNaoCobrar, taCobrarDetalharRecibo, taCobrarAgruparRecibo };

// ---- Collection, taxes and accounts

enum TTipoCobranca : uint8_t { tcCarteira, tcBoleto };
enum TEmissaoBoleto : uint8_t { ebBancoEmite, ebClienteEmite };
enum TEspecieTitulos : uint8_t {
    etDuplicataMercantilIndicacao,
    etDuplicataRural,
    etNotaPrimissoria,
    etNotaPromissoriaRural,
    etNotaSeguros,
    etRecibo,
    etLetraCambio,
    etNotaDebito,
    etDuplicataServicosIndicacao,
    etOutros,
};
enum TTipoProtesto : uint8_t { tpDiasCorridos, tpDiasUteis, tpNaoProtestar };
enum TSituacaoCheque : uint8_t { scGerado, scCompensado, scDevolvido, scCancelado, scImpresso };
enum TTipoClassificacao : uint8_t { tcAnalitico, tcSintetico };
enum TPeriodo : uint8_t { tpMensal, tpBimestral, tpTrimestral, tpQuadrimestral, tpSemestral, tpAnual };
enum TPeriodicidade : uint8_t { tprMensal, tprBimestral, tprTrimestral, tprQuadrimestral, tprSemestral, tprAnual };
/// Taxes of a service invoice.
enum TnTipoImposto : uint8_t { ipIrrf, ipPis, ipCofins, ipCsll, ipIss, ipInss, ipIssRetido };
enum TnTipoEmissaNota : uint8_t { miDetalharCli, miNotaUnica };
/// The DIMOB record that an operation gives.
enum TnGeraDimob : uint8_t { gdVendaIntermediacao, gdLocacao, gdVendaIncorporacao };
/// Costs of a development whose PIS and COFINS become credits: incurred (F205), also budgeted (F210).
enum TnApropriaCreditoEFD : uint8_t { fdNao, fdCustoInc, fdCustoIncCustoOrc };
enum TnTipoCstPisCofins : uint8_t { ctDebito, ctCredito };
/// Builders' unions that publish the CUB, the index of construction costs.
enum TnSiteDadosCUB : uint8_t { cubTarvela = 1, cubFlorianopolis = 2, cubBlumenau = 4, cubJoinville = 5 };

// ---- Stored forms

template <class T>
concept TnEnumeracao = std::is_enum_v<T>;
/// The number that tables store. Accumulators and operations keep their sign.
constexpr int THelperEnumInt(TnEnumeracao auto valor) { return int(valor); }
/// The same in decimal, for text columns and statements.
QString THelperEnumStr(TnEnumeracao auto valor) { return QString::number(int(valor)); }

struct TConvertEnum {
    /// Not for an accumulator that neither adds nor subtracts.
    static constexpr TOperacao TAcumuladorToOperacao(TAcumulador acumulador) { return TOperacao(acumulador); }
};

// ---- Texts

/// Lists of stored codes ("0;2") as people read them ("Alvenaria; Mista"). A piece that is no number counts as 0.
struct TMobListDescricao {
    static QString PegarTipoConstrucao(const QString &codigos);
    static QString PegarTipoEstadoImovel(const QString &codigos);
};

QString DescricaoRegimeUniao(TTipoRegimeUniao regime);
QString DescricaoEstadoCivil(TTipoEstadoCivil estadoCivil);
QString DescricaoTipoEmpreendimento(TTipoEmpreendimento tipo);
QString DescricaoPeriodicidade(TPeriodicidade periodicidade);
QString DescricaoTipoInscricao(TTipoInscFederal tipo);
/// The address of the page with a union's index; empty while the settings don't name the union's site ("CUBJoinville").
QString DescricaoSiteDadosCub(TnSiteDadosCUB site);

}
