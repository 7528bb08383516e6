#pragma once
#include "nClientDataSet.h"

class TnpqPowerParam;

namespace nFisRepositorioISS_U {

enum TTipoCadastro { ttpEntrada, ttpSaida, ttpRetido };

/// Where a kind of entry keeps its additional values.
struct TRecInfoTabelasISS {
    QString TabelaValorISS, TabelaLancamento, TabelaCFOP, CampoChave;
    QString CampoChecagem; ///< the column of CAMPOVERSAOISS that asks a field of this kind
    QString OrigemDado;
};

/// The ISS system of a municipality; system 0 is none.
struct TRecInfoVersao {
    int64_t Sistema = 0, Versao = 0;
    QString DescrisaoSistema;
};

struct TValorISS {
    int64_t CODIGOCAMPO = 0;
    QString NOME, VALOR;
};
using TValoresISS = std::vector<TValorISS>;

/// The values that a municipality's ISS system wants with each invoice, where its fields are registered in the database.
struct TnFisReopositorioISS {
    static TRecInfoTabelasISS GetRecInfoTabelasISS(TTipoCadastro tipo);
    /// A version that isn't registered counts as 1, without a description.
    static TRecInfoVersao CarregarVersao(int64_t empresa, int64_t estab);
    /// Every field that the version asks of the current row, with the value that it has.
    static TValoresISS CarregarValoresParaLcto(const TnClientDataSet &lancamento, int64_t versao, const TRecInfoTabelasISS &tabelas);
    /// Writes what differs in the keyed row, whose columns are named as the fields: all of it, or nothing.
    static void GravarValores(const TValoresISS &valores, const TnClientDataSet &digitados, int64_t empresa, int64_t chave,
                              const TRecInfoTabelasISS &tabelas);
    /// Adds a row for each entry, into the columns that the target has: CHAVELCTO, those of the header and one for each field.
    /// The parameters are pCodigoEmpresa, pCodigoEstab, pDataInicial, pDataFinal and, where they narrow the choice, pCodigoPessoa,
    /// pCodigoCFOP, pNumeroLancamentoInicial, pNumeroLancamentoFinal and pCodigoUsuario.
    static void CarregarValoresISS(TnClientDataSet &destino, const TnpqPowerParam &params, const TRecInfoTabelasISS &tabelas,
                                   const TRecInfoVersao &versao);
};

}
