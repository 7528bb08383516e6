#pragma once
#include "nCopiarTabelas.h"

namespace nTrocarCodigoPessoaFinanceiro_U {

/// Gives a person of the financial module another code, in every table that refers to him or her. An office's own person keeps
/// the code: the database refuses that exchange, and nothing changes.
class TnTrocarCodigoPessoaFinanceiro {
public:
    /// Raises, unless told not to check, when the codes are equal or the new one is taken.
    TnTrocarCodigoPessoaFinanceiro(int64_t origem, int64_t destino, bool semValidar = false);
    /// The same for another pair, without reading the database's structure again.
    void Clear(int64_t origem, int64_t destino, bool semValidar = false);

    void Executar();
    /// Asks for a folder and writes the person's rows there instead.
    void Exportar();

private:
    static void ValidarCodigos(int64_t origem, int64_t destino);
    void DoAlterarEstrutura();
    void GerarArquivoEstrutura() const;
    static void AtualizarConsultas();

    std::optional<TnCopiarTabelas> copiarTabelas;
};

}
