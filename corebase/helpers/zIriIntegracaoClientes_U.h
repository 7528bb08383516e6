#pragma once
#include <QStringList>

/// In the maker's own installation the financial persons are the maker's clients, which its client central has to know. The
/// central is "Hulmo" among the addresses of the product's settings; their section "Hulmo" has the maker's own "CNPJRevenda"
/// and the "EspacoNomes" of the service.
namespace zIriIntegracaoClientes_U {

/// The market segment of a client.
struct TnSegmentacaoCliente {
    int64_t Codigo = -1;
    QString Descricao;
};

/// Set whom to send, run Integrar and show what it says. What the central refuses otherwise raises, with its words.
class TnIntegracaoClientesOutrosSistemas {
public:
    /// Whether this is that installation. Everywhere else a look at the plug-ins tells.
    static bool EhBaseInterna();
    static bool EhClienteInterno(int64_t codigoPessoaFin);

    QString FCodigoClienteIncl, FCodigoRevendaIncl; ///< inclusion lists of persons and resellers; empty: all
    QStringList FErros, FWarnings, FSucessos;       ///< of the last run
    /// Sends the persons with their contacts; one that fails doesn't stop the others. Elsewhere nothing happens.
    void Integrar();

    static void AtualizarContatosCliente(int64_t codigoPessoaFin);
    /// Tells the central whether the person is an active client.
    static void AtualizarStatusCliente(int64_t codigoPessoaFin);
    static void AtualizarStatusCliente(int64_t chave, bool ativo);
    /// The client's key at the central, which knows it by its registration number.
    static int64_t PegarChavePessoa(int64_t codigoPessoaFin);
    /// The segment that began last.
    static TnSegmentacaoCliente PegarSegmentacaoCliente(int64_t codigoPessoaFin);

private:
    void IntegrarHulmo();
};

}
