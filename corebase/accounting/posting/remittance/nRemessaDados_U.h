#pragma once
#include "nDMClientDataSet.h"

class TnpqPowerParam;

/// The frame of the banks' files for slips: an origin gathers the receivables in the module "TnFinDMRemessa", a destination
/// writes them in a bank's layout or reads its return, and a manager runs them with a process's parameters.
namespace nRemessaDados_U {

/// The values of a slip; the module has a field of each name.
#define N_CAMPOS_REMESSA(CAMPO) \
    CAMPO(int64_t, CodigoBanco) \
    CAMPO(int64_t, TipoInscr) \
    CAMPO(int64_t, NumeroAgencia) \
    CAMPO(int64_t, NumeroConta) \
    CAMPO(int64_t, CodigoEscrit) \
    CAMPO(int64_t, SeqRegLote) \
    CAMPO(int64_t, TipoInscrCli) \
    CAMPO(int64_t, NumEnderCliente) \
    CAMPO(int64_t, CodigoCliente) \
    CAMPO(int64_t, CodigoCaixaConta) \
    CAMPO(int64_t, NumEnderEscrit) \
    CAMPO(double, ValorCR) \
    CAMPO(double, TaxaJuroConta) \
    CAMPO(double, TaxaMultaConta) \
    CAMPO(double, TarifaBancaria) \
    CAMPO(double, DescontoConta) \
    CAMPO(TDateTime, DataVctoCR) \
    CAMPO(TDateTime, DataEmissaoCR) \
    CAMPO(QString, CodigoCedente) \
    CAMPO(QString, InscrFederal) \
    CAMPO(QString, DigitoConta) \
    CAMPO(QString, NumeroConvenio) \
    CAMPO(QString, NumeroConvenioRem) \
    CAMPO(QString, DigitoAgencia) \
    CAMPO(QString, NomeEscrit) \
    CAMPO(QString, NomeBanco) \
    CAMPO(QString, NossoNumero) \
    CAMPO(QString, NumeroDctoCR) \
    CAMPO(QString, InscrFederalCli) \
    CAMPO(QString, RazaoSocialCliente) \
    CAMPO(QString, LogradCliente) \
    CAMPO(QString, EnderecoCliente) \
    CAMPO(QString, ComplEnderCliente) \
    CAMPO(QString, BairroEnderCliente) \
    CAMPO(QString, CepEnderCliente) \
    CAMPO(QString, NomeMunic) \
    CAMPO(QString, SiglaEstado) \
    CAMPO(QString, LogradEscrit) \
    CAMPO(QString, EnderecoEscrit) \
    CAMPO(QString, ComplEnderEscrit) \
    CAMPO(QString, BairroEnderEscrit) \
    CAMPO(QString, CepEnderEscrit) \
    CAMPO(QString, SiglaEstadoEscrit) \
    CAMPO(QString, MunicEscrit)

struct TnRemessaMap : TnMapa {
#define N_MAPEAR(tipo, nome) N_CAMPO(nome);
    N_CAMPOS_REMESSA(N_MAPEAR)
#undef N_MAPEAR
};

class TnRemessaDados {
public:
    virtual ~TnRemessaDados() = default;

#define N_DECLARAR(tipo, nome) tipo nome{};
    N_CAMPOS_REMESSA(N_DECLARAR)
#undef N_DECLARAR

    TnpqPowerParam *npqPowerParam = nullptr;
    // For descendants.
    QStringList ErrosInserirRecebimento;
    bool EhSIGCB = false;

    /// Raises for a module that lacks one of the fields.
    void CfgDMRemessa(TnDMClientDataSet &modulo);
    TnDMClientDataSet &DMRemessa() const;
    /// Adds a row with the values above; on request a slip that has this NossoNumero already is changed instead.
    void Adicionar(bool procurar);

    // Messages that are read one after the other: while (ProximaMsg()) … Mensagem() …
    void SetMensagem(const QString &texto) { fila << texto; }
    bool ProximaMsg() const { return !fila.isEmpty(); }
    QString Mensagem();
    // Further ones, which stay.
    void AdicionarMensagem(const QString &texto) { mensagens << texto; }
    const QStringList &Mensagens() const { return mensagens; }

private:
    TnDMClientDataSet *modulo = nullptr;
    QStringList fila, mensagens;
};

class TnOrigemRem : public TnRemessaDados {
public:
    /// Calls Adicionar for each slip.
    virtual void Gerar() = 0;
    void SetFirstRecord() { DMRemessa().nClientDataSet.First(); }
};

/// What the person asked of a remittance.
struct TnRemessaRequest {
    QString CodigoEscrit, Data, Mensagem, CaminhoArquivo, EmissaoBoleto, NossoNumero, Juro, Multa, Protesto, ProtestoDias, Carteira,
        PostagemTitulo, TipoCobranca, EspecieTitulo, BxaDevolucao, BxaDevolucaoDias, ProducaoTeste;
    int64_t CaixaConta = 0;
    QString PrefixoNossoNumero;
};

class TnDestinoRem : public TnRemessaDados {
public:
    int Layout = 0;

    /// The office's accounts at a bank: "3, 7".
    virtual QString PegarCodigosCaixaConta(int64_t banco) const;
    /// Finds the account of a slip that a bank's file names: by its number, or else by the assignor's code. Where the file has a
    /// code and that fails too, a message says so.
    virtual bool VerificarCfgBancaria(Variant &caixaConta, int64_t banco, int64_t agencia, int64_t conta, const QString &cedente);
    virtual void Gravar(const TnRemessaRequest &pedido) = 0;
    virtual void Ler(const QString &codigoEscrit, const QString &arquivo, const QString &tipoCobranca, TDateTime dataBaixa) = 0;
};

/// For layouts that are written in many steps, each of which wants the request and the rows at hand.
class TnDestinoRemComRecord : public TnDestinoRem {
public:
    void Gravar(const TnRemessaRequest &pedido) override;

protected:
    virtual void GravarComRecord() = 0;

    TnRemessaRequest Request;
    TnClientDataSet *cdsRemessa = nullptr;
    TnRemessaMap *Map = nullptr;
};

/// It has the module, under the instance name "remessa", for as long as it lives. Raises where that class is missing.
class TnGerente {
public:
    TnGerente();
    virtual ~TnGerente();
    TnGerente(const TnGerente &) = delete;

    TnOrigemRem *Origem = nullptr;
    TnDestinoRem *Destino = nullptr;
    TnpqPowerParam *npqPowerParam = nullptr;

    TnDMClientDataSet &DMRemessa() const;
    virtual void Gerar() = 0;

protected:
    QString Texto(const QString &parametro) const;
};

class TnGerenteRemessa : public TnGerente {
public:
    void Gerar() override;
};

/// It needs no origin.
class TnGerenteRetorno : public TnGerente {
public:
    void Gerar() override;
};

}
