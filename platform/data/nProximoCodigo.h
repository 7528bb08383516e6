#pragma once
#include "nUtilDB.h"
#include <map>

/// Next codes for rows that are written later. No station gets a code that another one has.
class TnProximoCodigo {
public:
    TnProximoCodigo(QString tabela, QString campo, int64_t maximo = 0, int64_t minimo = 1)
        : tabela(std::move(tabela)), campo(std::move(campo)), maximo(maximo), minimo(minimo)
    {}

    QString Filtro; ///< condition of the rows that share a count, such as "CODIGOEMPRESA = 5"

    int64_t GetProximoCodigo();
    int64_t Codigo() const { return codigo; } ///< the last one given
    /// A new run begins: codes between the others may have become free.
    void Refresh()
    {
        vagos.clear();
        lotes.clear();
    }

private:
    struct TnLote {
        int64_t Proximo = 0, Fim = 0, Dados = 0;
    };
    QString tabela, campo;
    int64_t maximo, minimo, codigo = 0;
    std::map<QString, TnLote> lotes;  ///< by filter, the codes that are reserved, and how many were given
    std::map<QString, int64_t> vagos; ///< by filter, the last code given from between the others
};

class TnProximoCodigoProduto : public TnProximoCodigo {
public:
    TnProximoCodigoProduto() : TnProximoCodigo("PRODUTO", "CODIGOPRODUTO") {}
};
class TnProximoCodigoPessoa : public TnProximoCodigo {
public:
    TnProximoCodigoPessoa() : TnProximoCodigo("PESSOA", "CODIGOPESSOA") {}
};

/// The code of a deleted row isn't given out again. One that was typed far above all others is: it spoils no count.
void AposentarCodigo(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores, int64_t codigo);

/// Takes the lock that a company's entries need, until the open transaction ends. Their triggers do it themselves; this is for
/// whoever changes other rows first that posting stations change too.
void TravarEmpresaCtb(int64_t empresa);

/// The key of a company's next accounting entry. Whoever writes several asks once for all of them and counts on from there.
int64_t ProximaChaveLctoCtb(int empresa, int64_t quantidade = 1);

/// A company's next accounting transaction. One that is given is only noted as being in use.
int64_t PegarProximaTransacao(int empresa, int64_t transacao = -1);

/// Accounting transactions for a run that writes many entries of a company.
class TnControleTransacao {
public:
    int CodigoEmpresa = 0;

    int64_t PegarProximo();
    /// The transaction that stands for one of an imported file; entries that share theirs there share it here.
    int64_t Pegar(int64_t doArquivo);
    /// Forgets the file's transactions.
    void ZerarCache() { doArquivos.clear(); }

private:
    std::map<int64_t, int64_t> doArquivos;
    int empresa = 0;
    int64_t proxima = 0, fim = 0, lote = 1;
};
