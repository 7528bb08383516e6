#pragma once
#include "nDateTime.h"
#include "nFprTipos.h"
#include "nLocShare.h"
#include "nUtilitarios.h"

namespace nFprEmissorBoletos {
class TnEmissorBoletos;
}

/// Titles: the instalments of a document to receive or to pay. Sales and development derive theirs from these.
namespace nFprEntidadeTitulo {

struct TnTitulosFinanceiro : nLocShare::TIObject {
    int64_t CodigoEscrit = 0;
    int64_t Cabecalho = 0, CodigoTitulo = 0; ///< the document, and the title within it
    int64_t CodigoConta = 0, CodigoPessoaFin = 0;
    nFprTipos::TSituacaoDoc SituacaoDoc = nFprTipos::sdAberto;
    QString Documento, Historico;
    TDateTime DataLcto, DataVencto;
    double Valor = 0, Saldo = 0, Nominal = 0, Juro = 0, Multa = 0, Desconto = 0, Tarifa = 0;
    nFprTipos::TnOrigemDoc OrigemDoc = nFprTipos::ogLancamento;
    Nullable<int64_t> Boleto, CodigoNotaPromissoria; ///< 0 is none too
    int Parcela = 0;

    // Carried for the integrations.
    int64_t CodigoTituloBaixa = 0, CodigoTransacao = 0;
    int TipoProcesso = 0, NumeroProcesso = 0, QuantidadeParcela = 0;
    QString NomePessoa, ObservacaoDocumento, DescricaoDocumento;
    double Acrescimo = 0, ValorAmortizado = 0, Troco = 0;
};

/// The titles of one document, whose header the caller has stored.
///
///     TnListaTitulos lista;
///     lista.TipoDocumento = ttReceber; lista.CodigoEscrit = 1; lista.ConfigBoleto = 2; …
///     TnTitulosFinanceiro &titulo = lista.AddTitulo();
///     …
///     lista.SalvarTitulos();
///     if (!lista.Mensagem.isEmpty()) throw Exception(lista.Mensagem);
class TnListaTitulos : public nLocShare::TIObject {
public:
    TnListaTitulos();
    ~TnListaTitulos() override;
    static TnListaTitulos &GetInstance();

    nFprTipos::TTipoTitulo TipoDocumento = nFprTipos::ttNenhum; ///< chooses the tables; none: nothing is written or checked
    int64_t CodigoEscrit = 0, Cabecalho = 0, CodigoPessoaFin = 0;
    TDateTime DataLcto, DataEntrada, DataVencto;
    int64_t NumeroNF = 0;
    QString SerieNF, EspecieNF, ChaveNFe, DescrTipoDocCab;
    int Parcelas = 0, DiasVencto = 0;
    double ValorTitulo = 0;
    nFprTipos::TnTipoDataParc TipoVencto = nFprTipos::tdDataFixa;
    int64_t CodigoConta = 0, CodigoHist = 0;
    QString Complemento;
    nFprTipos::TnOrigemDoc OrigemDoc = nFprTipos::ogNenhum;
    int64_t ConfigBoleto = 0;          ///< 0: no boletos
    bool GerarNotaPromissoria = false; ///< receivables get promissory notes in the place of boletos
    bool Prosseguir = false;           ///< the owner's own

    std::vector<std::shared_ptr<TnTitulosFinanceiro>> ListaTitulos;
    template <class T = TnTitulosFinanceiro> T &AddTitulo() { return static_cast<T &>(*ListaTitulos.emplace_back(std::make_shared<T>())); }

    /// Kind, origin, due-date rule and the two switches stay.
    void Clear();

    // These two never raise: Mensagem is empty when all went well.
    QString Mensagem;
    /// Writes all titles, with their boletos or notes, or none.
    virtual void SalvarTitulos();
    /// Only checks that the stored titles of Cabecalho may go; the caller deletes them, and then these boletos.
    void RemoverTitulos();
    const std::vector<int64_t> &ListaBoletoExcluir() const { return boletosExcluir; }

    // The steps of the boletos of CodigoEscrit, ConfigBoleto and CodigoPessoaFin, inside the caller's transaction. They raise.
    void IniciarConfiguracoesBoleto();
    /// Answers the code of the new boleto.
    int64_t GerarBoletos(const TnTitulosFinanceiro &item);
    /// Stores the last number of the configuration that was started last, finished or not.
    void AtualizarNossoNumero();
    void FinalizarConfiguracoesBoleto();

    /// Answers the code of the new note.
    int64_t GerarPromissoria(const TnTitulosFinanceiro &item);
    /// The titles that have a boleto get a new one under the same code.
    void RecriarBoleto();

protected:
    /// A recording that fails leaves the titles without the codes that it gave them: they will be somebody else's.
    void Numerando(const std::function<void()> &gravar);

private:
    void SalvarContasReceber();
    void SalvarContasPagar();
    QString ImpedimentoDeRemover();

    std::unique_ptr<nFprEmissorBoletos::TnEmissorBoletos> emissor;
    struct {
        int64_t CodigoEscrit = 0, Configuracao = 0, Ultimo = 0;
    } nossoNumero;
    std::vector<int64_t> boletosExcluir;
};

}
