#pragma once
#include "nFieldMapper.h"
#include "zIriTipos.h"
#include <QStringList>

class TnFormulario;
class TnFraProgresso;

/// What the real-estate screens share. "codigoEscrit" is the office, "codigoImovel" one of its properties.
namespace zIriSFuncoes_U {

// ---- A property now

bool EhImovelBaixado(int64_t codigoEscrit, int64_t codigoImovel);
bool EHImovelLocado(int64_t codigoEscrit, int64_t codigoImovel);
/// The day its running rental contracts end, with their extensions; none when it isn't let.
TDateTime DataFinalContratoLocacao(int64_t codigoEscrit, int64_t codigoImovel);
/// Whether it is reserved beyond the day: a reservation that ends on it doesn't count.
bool EHImovelReservado(int64_t codigoEscrit, int64_t codigoImovel, TDateTime data);
/// Whether its last open reservation touches the period.
bool EHImovelReservado(int64_t codigoEscrit, int64_t codigoImovel, TDateTime inicio, TDateTime fim);
/// True unless one of its owners is in charge.
bool ImovelNaoTemProprietarioValido(int64_t codigoEscrit, int64_t codigoImovel);
/// What it is offered for; an unknown property counts as "other".
zIriTipos::TTipoNegociacao PegarNegociacaoImovel(int64_t codigoEscrit, int64_t codigoImovel);
bool EHNegociacaoLocacaoValida(int64_t codigoEscrit, int64_t codigoImovel);
bool EHNegociacaoVendaValida(int64_t codigoEscrit, int64_t codigoImovel);

/// Takes it out of the portfolio and answers what came of it, a refusal too.
QString BaixarImovel(int64_t codigoEscrit, int64_t codigoImovel, zIriTipos::TnTipoBaixa motivo);
QString BaixarImovelVendido(int64_t codigoEscrit, int64_t codigoImovel);
/// Brings it back into the portfolio; raises a refusal.
QString ReativarImovel(int64_t codigoEscrit, int64_t codigoImovel, const QString &motivo);

// ---- Texts and pick lists

QString DescricaoTipoEmpreendimento(zIriTipos::TTipoEmpreendimento tipo);
QString DescricaoTipoNegociacaoImovel(zIriTipos::TTipoNegociacao negociacao);
QString DescricaoTipoConstrucaoImovel(zIriTipos::TTipoConstrucao tipo);
QString DescricaoEstadoDoImovel(zIriTipos::TTipoEstadoImovel estado);
QString PegarListaTipoNegociacao();
QString PegarListaTipoConstrucao();
QString PegarListaEstadoDoImovel();
QString PegarListaTipoObservacao();

// ---- Who and where

/// The chosen office, or 0.
int64_t PegarCodigoEscritSelecao();
/// The interest that a person registered, or 0.
int PegarInteressado(int64_t codigoPessoaFin);
/// The user with this name and password, the latter as it is stored; missing when there is none.
Variant PegarCodigoUsuarioByLogin(const QString &nome, const QString &senha);
/// Users without the full right on interested persons see their own ones only; the alias is that of the table.
bool TemDireitoTotalInteressado();
QString FiltroAcessoInteressado(const QString &alias = {});
/// The offers whose keys the program lends, as an inclusion list; empty where it both lets and sells.
QString TipoNegociacaoCHByModulo();
/// The condition that leaves the interests of the program's business that the user may see; empty for all.
QString FiltroInteressados(const QString &alias);
/// Shows all about a property, with a person of it or none.
void AbrirDadosImovel(int64_t codigoEscrit, int64_t codigoImovel, int tipoPessoa, int64_t codigoPessoaFin);
/// Shows who is looking for such a property; whether the person confirmed the window.
bool PesquisarInteressado(int64_t codigoEscrit, int64_t codigoImovel);
/// Shows an address on the map, in the browser.
void MostrarImovelGoogleMaps(int64_t codigoEndereco, const QString &numero);
void MostrarImovelGoogleMaps(int64_t codigoEscrit, int64_t codigoImovel);
QString PegarCriarPastaTemp();
/// The classification above: "1.01.002" → "1.01".
QString TiraNivel(const QString &classificacao);

// ---- Service invoices

/// What the names of a tax's fields begin with; empty for the INSS.
QString NomeCampoImposto(zIriTipos::TnTipoImposto imposto);
QString NomesValoresTipoImposto();
/// Tells the person, and ends the action, when the office issues no invoices.
void ValidarEscritorioPodeGerarNotaFiscal(int64_t codigoEscrit);

// ---- Photos: rows with FotoGrande (a JPEG) and FotoPequena

/// Fills FotoPequena, at most 160 pixels wide and high. A photo that can't be read cancels the row and raises.
void CriarFotoPequena(TnClientDataSet &fotos);
/// Adds one row for each file. Those that can't be added are named in one message at the end.
void InserirFotos(const QStringList &arquivos, TField &fotoGrande, TnFraProgresso *progresso = nullptr);
/// The same with the files that the person picks.
void SelecionarMultiplasFotosClick(TField &fotoGrande, TnFraProgresso *progresso = nullptr);
/// Shows the photos that the statements select, under a heading.
void AbrirAlbumFotos(const QString &sqlFotoPequena, const QString &sqlFotoGrande, const QString &separador);
/// Shows them one by one, beginning with the one of this number.
void AmpliarFoto(const QString &sqlFotoGrande, int idFoto);

// ---- Keys

struct TnMapperChave : TnMapa {
    N_CAMPO(CodigoChave);
    N_CAMPO(TipoMovimento);
    N_CAMPO(MaxDataMovimento);
    N_CAMPO(MaxSeq);
};
/// For each key in use, its last lending and then its last return, or one row without a movement.
QString SelectChaveDisponivel();
/// Keys that are in the office, joined by "; ", or only the first one. "~" when the property has no keys at all.
QString PegarChaveDisponivel(int64_t codigoEscrit, int64_t codigoImovel, bool todas);
/// Lends the first of them, after asking who takes it.
void MovimentoChaveSaida(int64_t codigoEscrit, int64_t codigoImovel);

// ---- Accounts of the financial module

/// Raises unless the account exists and takes postings.
void ValidarContaAnalitica(int64_t codigoConta);
/// Raises for an account that belongs to another office.
void ValidarContaPlanoEspec(int64_t codigoEscrit, int64_t codigoConta);
/// The day from which the office uses the financial module; none while it isn't set up.
TDateTime DataInicioFpr(int64_t codigoEscrit);

// ---- Short questions

/// Asks for one value of the kind that a dictionary entry describes, or for several codes of it. It stays the initial one
/// when the person gives up.
QString SolicitarDado(const QString &nomeCampo, const QString &caption, const QString &valorInicial = {}, bool variosCodigos = false);
/// Asks for an account that takes postings; raises for any other answer.
int SolicitarConta(const QString &caption);
struct TnCaixaConta {
    int64_t CodigoCaixaConta = 0; ///< 0 when the person gave up
    bool AplicarDemaisTitulos = false;
};
/// Asks for the cash account of a title.
TnCaixaConta SolicitarCaixaConta(const QString &numeroTitulo);

// ---- What is typed into a field

// Handlers for OnSetText: the name of a municipality, district … may stand in the place of its code.
void DOSetTextCodigoMunicipioND(TField &campo, const QString &texto);
void DOSetTextCodigoBairroND(TField &campo, const QString &texto);
void DOSetTextCodigoTPImovelND(TField &campo, const QString &texto);
void DOSetTextCodigoEmpreendND(TField &campo, const QString &texto);
void DOSetTextCodigoTPInfraEstND(TField &campo, const QString &texto);

/// Shows the length of a long text beside it. From OnDigitar the count follows the typing.
void ContarCaracteres(TnFormulario &form, const TField &campo, const QString &texto);

}
