#pragma once
#include "nSOAP.h"
#include <QStringList>

class TnDMPowerParam;

/// In the maker's own installation the financial persons are the maker's clients, which its client central and its
/// CRM have to know. The central is "Hulmo" among the addresses of the product's settings; their section "Hulmo" has the maker's own
/// "CNPJRevenda" and the "EspacoNomes" of the service.
namespace zIriIntegracaoClientes_U {

/// As the central names them: contacts by their kind (zIriTipos::TTipoContato), registration numbers by theirs.
QString PegarTipoPersonContact(int64_t tipo);
QString RetornaTipoInscrFederal(int64_t tipo);

/// The market segment of a client.
struct TnSegmentacaoCliente {
    int64_t Codigo = -1;
    QString Descricao;
};

/// Set whom to send and where to, run Integrar and show what it says. What the central refuses otherwise raises, with its words.
class TnIntegracaoClientesOutrosSistemas {
public:
    /// One for callers that share their choices and the last run's messages.
    static TnIntegracaoClientesOutrosSistemas &PegarInstancia();
    /// Whether this is that installation. Everywhere else a look at the plug-ins tells.
    static bool EhBaseInterna();
    static bool EhClienteInterno(int64_t codigoPessoaFin);

    bool FDeveIntegrarHulmo = false, FDeveIntegrarSalesForce = false;
    TnDMPowerParam *FProcesso = nullptr;            ///< shows the progress of the CRM
    QString FCodigoClienteIncl, FCodigoRevendaIncl; ///< inclusion lists of persons and resellers; empty: all
    QStringList FErros, FWarnings, FSucessos;       ///< of the last run
    /// Runs those of the next two that were chosen. In other installations nothing happens.
    void Integrar();
    // These three add to the messages, also what the other system refuses.
    /// Sends the persons with their contacts; one that fails doesn't stop the others.
    void IntegrarHulmo();
    void IntegrarSalesForce();
    /// Of the CRM's accounts with one CPF or CNPJ, only the first stays.
    void ExcluirDuplicados();
    static void AddMensagem(const QString &prefixo, const QString &texto, QStringList &destino);
    static void AddMensagens(const QString &prefixo, const QStringList &textos, QStringList &destino);

    using TnContatos = std::vector<TnElementoSOAP>;
    static TnContatos MontarPersonContactArray(int64_t codigoPessoaFin);
    static void AtualizarContatosCliente(int64_t codigoPessoaFin);
    static void AtualizarContatosCliente(int64_t chave, const TnContatos &contatos);
    /// Tells the central whether the person is an active client.
    static void AtualizarStatusCliente(int64_t codigoPessoaFin);
    static void AtualizarStatusCliente(int64_t chave, bool ativo);
    /// The client's key at the central, which knows it by its registration number.
    static int64_t PegarChavePessoa(int64_t codigoPessoaFin);
    /// The segment that began last.
    static TnSegmentacaoCliente PegarSegmentacaoCliente(int64_t codigoPessoaFin);
};

}
