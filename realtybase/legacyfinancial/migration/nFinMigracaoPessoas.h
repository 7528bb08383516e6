#pragma once
#include "nVariant.h"
#include <QHash>

class TnClientDataSet;

namespace nFinMigracaoPessoas {

/// Districts, streets or street types, found by their names whatever the case and accents.
class TnNomesDeEndereco {
public:
    TnNomesDeEndereco(const char *tabela, const char *colunaNome);

    /// 0 when there is none.
    int64_t PegarCodigoSemelhante(const QString &nome) const;
    int64_t CriarSeNecessEPegarCodigo(const QString &nome);

private:
    const QString tabela, colunaNome;
    QHash<QString, int64_t> codigos;
};

/// Gives each supplier of the older module (PESSOA) a financial person of its own, with an address. It serves one run, within
/// that run's transaction.
class TnFinMigracaoPessoas {
public:
    /// One of the same number and name that no other supplier has taken, else a new one.
    int64_t CriarPessoaFinSeNecessEPegarCodigo(int64_t codigoPessoa);

private:
    int64_t ProcurarPessoa(const TnClientDataSet &fornecedor) const;
    int64_t CriarPessoa(const TnClientDataSet &fornecedor);
    void CriarPessoaEnderecoSeNecess(int64_t codigoPessoaFin, const TnClientDataSet &fornecedor);
    /// 0 when the supplier has too little for one.
    int64_t CriarNovoEnderecoSeNecessEPegarCodigo(const TnClientDataSet &fornecedor);

    QHash<int64_t, int64_t> pessoas, fornecedores; ///< by supplier, and the other way round
    int64_t ultimaCriada = 0;
    TnNomesDeEndereco bairros{"BAIRRO", "NOMEBAIRRO"}, tipos{"TIPOLOGRADORO", "DSTIPOLOGRADORO"}, logradouros{"LOGRADORO", "NOMELOGRADORO"};
};

}
