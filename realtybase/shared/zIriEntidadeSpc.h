#pragma once
#include "nLocShare.h"
#include "zIriTipos.h"
#include <memory>
#include <vector>

/// Consultations of persons and companies at the credit bureau.
namespace zIriEntidadeSpc {

enum TnTpServSerasa : uint8_t {
    ssNenhum,
    ssConsultaChequeSERASA,
    ssConsultaConcentreSERASA,
    ssConsultaDetalhadaSERASA,
    ssConsultaHistorico, ///< not queried
    ssConsultaSaldoCliente,
    ssConsultaSimplesSERASA,
    ssConsultaSinteseCadastralSERASA,
    ssConsultaSinteseEmpresarialSERASA,
    ssConsultaTelefoneEnderecoSERASA,
};

/// Where an office's queries go.
enum TnAmbienteSerasa : uint8_t { asNenhum, asProducao, asTeste };

/// A service that the office may use.
struct TnServicoSerasa : nLocShare::TIObject {
    int64_t CodigoServico = 0;
    QString DescrServico, TextoServico;
    bool ConsultaCPF = false, ConsultaCNPJ = false;
    double ValorCPF = 0, ValorCNPJ = 0; ///< price of a query
    QString ArquivoXSL;                 ///< the style sheet that makes a page of the answer
};

/// One consultation: get the instance, set office, person and document, call ConsultarSPC, and Destruir afterwards, so that the
/// next one begins anew.
///
/// A query leaves its answer in XMLDoc and records it with the person. When the bureau gives none, a readable exception
/// says why, XMLDoc is empty and nothing is recorded.
class TnConsultaSPC : public nLocShare::TIObject {
public:
    static TnConsultaSPC &GetInstance();
    static void Destruir();

    int64_t CodigoEscrit = 0, CodigoPessoaFin = 0;
    zIriTipos::TTipoInscFederal TipoDoc = zIriTipos::ifCPF;
    QString Documento;
    QString Banco, Agencia, ContaCorrente, NrCheque, DgCheque; ///< of a cheque
    QString Telefone;
    // The office's account at the bureau.
    QString Usuario;
    QString Senha; ///< as it is stored; only the call itself deciphers it
    TnAmbienteSerasa Ambiente = asTeste;
    int64_t ServicoSerasa = 0; ///< of the stored answer that is shown
    zIriTipos::TDicSimNao Visualizar = zIriTipos::dcNao;
    QString XMLDoc;
    std::vector<std::unique_ptr<TnServicoSerasa>> ListaServicoSerasa;

    /// Shows the consultation to the person, to choose services and run them.
    void ConsultarSPC() { AbrirProcesso(zIriTipos::dcNao); }
    /// Shows the stored answer in XMLDoc, which the service ServicoSerasa gave.
    void VisualizarSPC() { AbrirProcesso(zIriTipos::dcSim); }

    /// Raises when the office has none.
    void CarregarServicoSerasa();
    void CarregarConfiguracaoEmpresa();
    /// Nothing when the office doesn't have it.
    const TnServicoSerasa *GetServicoSerasa(int64_t codigoServico) const;
    /// What can be chosen: a service with its prices, and its code.
    std::vector<std::pair<QString, QString>> ListaServicos() const;

    /// One of the queries about a person or company, by its service.
    void ConsultaPadrao(TnTpServSerasa servico);
    void ConsultaChequeSERASA() { ConsultaPadrao(ssConsultaChequeSERASA); }
    void ConsultaConcentreSERASA() { ConsultaPadrao(ssConsultaConcentreSERASA); }
    void ConsultaDetalhadaSERASA() { ConsultaPadrao(ssConsultaDetalhadaSERASA); }
    void ConsultaSimplesSERASA() { ConsultaPadrao(ssConsultaSimplesSERASA); }
    void ConsultaSinteseCadastralSERASA() { ConsultaPadrao(ssConsultaSinteseCadastralSERASA); }
    void ConsultaSinteseEmpresarialSERASA() { ConsultaPadrao(ssConsultaSinteseEmpresarialSERASA); }
    void ConsultaTelefoneSERASA() { ConsultaPadrao(ssConsultaTelefoneEnderecoSERASA); }
    /// What the office's account has left; 0 when the bureau's answer is no number. A failed call raises.
    double ConsultarSaldo();

private:
    void AbrirProcesso(zIriTipos::TDicSimNao visualizar);
    QString Chamar(TnTpServSerasa servico) const;
    void GravarConsulta(TnTpServSerasa servico) const;
};

/// The style sheet in a stored layout, which may be rich text.
QString LerLeiaute(const QString &guardado);

}
