#pragma once
#include "nDateTime.h"
#include "nLocShare.h"
#include "nTipos.h"
#include "zIriTipos.h"
#include <memory>
#include <vector>

class TnClientDataSet;
class TnFraProgresso;
class TnListaMensagem;

/// The invoices of an office's services to owners: the lines of rent receipts whose events stand for a service.
namespace nLocEntidadeNotaFiscal {

struct TnLocEnderecoClienteNota {
    QString TipoLogradouro, Logradouro;
    int64_t Numero = 0;
    QString Complemento, NomeBairro, NomeMunic, SiglaEstado, Cep;

    /// "Rua XV de Novembro 10 - Fundos"
    QString DescrLogradouroCompleto() const;
};

struct TnLocClienteNota {
    int64_t CodigoCliente = 0;
    QString NomeRazaoSocial, InscrFederal;
    int TipoInscrFederal = 0; ///< as persons store it: 1 CPF, 2 CNPJ, 4 foreign
    QString Email, Fone;
    TnLocEnderecoClienteNota Endereco;
};

struct TnLocNotaFiscalItem {
    int64_t CodigoServicoNota = 0;
    QString DescricaoServicoNota, ObservacaoNotaItem;
    double ValorServicoNota = 0;
};

struct TnLocNotaFiscalImposto {
    zIriTipos::TnTipoImposto TipoImposto = zIriTipos::ipIrrf;
    double BaseImposto = 0, AliquotaImposto = 0, ValorImposto = 0;
};

struct TnLocNotaFiscal {
    QString SerieNotaServ;
    int64_t NumeroNotaServ = 0;
    TDateTime DataEmissao;
    QString PeriodoNota, ObservacaoNota;
    bool CanceladaNota = false;
    double ValorBruto = 0;
    double ValorImposto = 0; ///< what the customer withholds
    double ValorLiquido = 0;
    TnLocClienteNota Cliente;
    std::vector<TnLocNotaFiscalItem> ItemNota;
    std::vector<TnLocNotaFiscalImposto> Imposto;
};

/// Set the members, call GerarDadosNotaFiscal, read ListaNotaFiscal.
class TnLocListaNotaFiscal : public nLocShare::TIObject {
public:
    TnLocListaNotaFiscal();
    ~TnLocListaNotaFiscal() override;

    int64_t CodigoEscrit = 0;
    QString SerieNotaServ;
    int64_t NumeroInicialNotaServ = 0;
    TDateTime DataInicial, DataFinal; ///< of the receipts' reference or, in a consultation, of the issue

    // Only for new invoices.
    QString CodigoCliente, CodigoServicoNota; ///< inclusion lists
    TDateTime DataEmissao;
    QString PeriodoNota, ObservacaoNota;
    zIriTipos::TnTipoEmissaNota TipoNotaEmitir = zIriTipos::miDetalharCli;

    TnListaMensagem *MsgLista = nullptr; ///< is emptied, and told why there are no invoices
    std::vector<TnLocNotaFiscal> ListaNotaFiscal;

    void GerarDadosNotaFiscal();

protected:
    /// Answers whether there is something to do.
    virtual bool CarregarDados() = 0;
    virtual void PopularListaNotaFiscal() = 0;
    virtual void DestruirCursorDado() = 0;
    virtual bool ValidarPodeGerarDadoNotaFiscal();

    std::unique_ptr<TnFraProgresso> progresso; ///< while a run lasts
};

/// Invoices the lines of receipts that have no invoice yet; what the filters leave out can be invoiced later. All is stored or
/// nothing; afterwards NumeroInicialNotaServ is the next number.
class TnLocListaGerarNotaFiscal : public TnLocListaNotaFiscal {
public:
    TnLocListaGerarNotaFiscal();
    ~TnLocListaGerarNotaFiscal() override;

    void AddMensagem(TnTipoMensagem tipo, const QString &texto) const;

protected:
    bool CarregarDados() override;
    void PopularListaNotaFiscal() override;
    void DestruirCursorDado() override;
    bool ValidarPodeGerarDadoNotaFiscal() override;

private:
    void GerarListaNotaFiscal();
    TnLocNotaFiscal GerarNota();
    void SalvarNotaFiscalDB();
    void MarcarRecibos();

    std::unique_ptr<TnClientDataSet> recibos, configuracao, servicos;
};

/// Reads the stored invoices that are not cancelled. What is left at 0 or blank doesn't restrict.
class TnLocListaConsultarNotaFiscal : public TnLocListaNotaFiscal {
public:
    TnLocListaConsultarNotaFiscal();
    ~TnLocListaConsultarNotaFiscal() override;

    int64_t NumeroFinalNotaServ = 0;

protected:
    bool CarregarDados() override;
    void PopularListaNotaFiscal() override;
    void DestruirCursorDado() override;

private:
    std::unique_ptr<TnClientDataSet> notas, itens, impostos;
};

/// The invoice is no longer valid, and its lines can be invoiced again.
void CancelarNotaServico(int64_t codigoEscrit, const QString &serie, int64_t numero);

enum TnOperacaoNotaFiscal : uint8_t { opGerar, opConsultar };

struct TnFactoryNotaFiscal {
    static std::unique_ptr<TnLocListaNotaFiscal> NovaListaNotaFiscal(TnOperacaoNotaFiscal operacao);
};

}
