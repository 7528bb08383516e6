#pragma once
#include "nVariant.h"

class TBlockCommand;
class TnClientDataSet;

// The accounting of fiscal records, which their origin keys find (nFisSfuncoesChaves_U.h). It is definitive in LCTOCTB and
// provisional in LCTOTMPCTB. Deletions belong to the caller's transaction.
namespace nFisSfuncoes_U {

/// Whether the establishment's records go to the accounts at all.
bool ChecarContabilidade(int64_t empresa, int64_t estab);
/// Raises unless this user may post for the establishment at the date.
void ValidaContabilizacaoUsuarioPeriodoBloqueado(int64_t empresa, int64_t estab, TDateTime data);
/// Why the user may not change the entries of a condition on LCTOCTB; empty when he or she may. Raises for those of a closed year or
/// of days that are blocked for posting, which would be missing afterwards.
QString LimiteDosContabilizados(int64_t empresa, const QString &condicao, const VariantList &valores);
/// Asks whether a record that is posted already is to be posted again. Without a person it is.
bool ConfirmaRefazer();
/// Whether the caller may post the record: where it is posted already, the person is asked. Raises when that is definitive and
/// the user may not touch the accounts of that day.
bool RefazerContabilizacao(int64_t empresa, int64_t estab, TDateTime data, const QString &chaveOrigem);

/// With "like" the key is a pattern, and brings its own wildcards.
QString GetSqlExcluirLctosContabilizados(int64_t empresa, const QString &chaveOrigem, bool definitivo, bool like);
/// The condition for such a key and its value. Bound, one statement serves all documents, and an index answers a pattern's beginning.
std::pair<QString, QString> CondicaoDaOrigem(const QString &chaveOrigem, bool like);
/// Answers whether there were any.
bool ExcluirLctosContabilizados(int64_t empresa, const QString &chaveOrigem, bool definitivo, bool like);

/// The same for all instalments of each duplicate in the dataset: CHAVEDUPLICATAENT and CODIGOPESSOA, or CHAVEDUPLICATASAI.
bool ExcluirLctosContabilizadosDup(TnClientDataSet *duplicatas, int64_t empresa, int64_t estab, bool definitivo, bool entrada);
/// Leaves the statements to the block, and so answers false.
bool ExcluirLctosContabilizadosDup(TnClientDataSet *duplicatas, int64_t empresa, int64_t estab, bool definitivo, bool entrada,
                                   TBlockCommand &bloco);

inline bool ExcluirLctosContabilizadosDupLctoCtb(TnClientDataSet *duplicatas, int64_t empresa, int64_t estab, bool entrada,
                                                 TBlockCommand &bloco)
{
    return ExcluirLctosContabilizadosDup(duplicatas, empresa, estab, true, entrada, bloco);
}
inline bool ExcluirLctosContabilizadosDupLctoTmpCtb(TnClientDataSet *duplicatas, int64_t empresa, int64_t estab, bool entrada,
                                                    TBlockCommand &bloco)
{
    return ExcluirLctosContabilizadosDup(duplicatas, empresa, estab, false, entrada, bloco);
}
inline bool ExcluirLctosContabilizadosDupLctoCtbEntradas(TnClientDataSet *duplicatas, int64_t empresa, int64_t estab, TBlockCommand &bloco)
{
    return ExcluirLctosContabilizadosDupLctoCtb(duplicatas, empresa, estab, true, bloco);
}
inline bool ExcluirLctosContabilizadosDupLCTOCtbSaidas(TnClientDataSet *duplicatas, int64_t empresa, int64_t estab, TBlockCommand &bloco)
{
    return ExcluirLctosContabilizadosDupLctoCtb(duplicatas, empresa, estab, false, bloco);
}
inline bool ExcluirLctosContabilizadosDupLctoTmpCtbEntradas(TnClientDataSet *duplicatas, int64_t empresa, int64_t estab,
                                                            TBlockCommand &bloco)
{
    return ExcluirLctosContabilizadosDupLctoTmpCtb(duplicatas, empresa, estab, true, bloco);
}
inline bool ExcluirLctosContabilizadosDupLctoTmpCtbSaidas(TnClientDataSet *duplicatas, int64_t empresa, int64_t estab, TBlockCommand &bloco)
{
    return ExcluirLctosContabilizadosDupLctoTmpCtb(duplicatas, empresa, estab, false, bloco);
}

/// Forgets the entries that the modules TnFisDMLctoFisCtb and TnFisDMLctoFisGer hold for the record that is being keyed.
void LimparLctoTemporario();
/// The condition on the entries of assessed taxes, whose keys end in "032024IMP". It goes a month at a time from the first
/// date: the last month counts when the period reaches that day in it.
QString GerarFiltroLctoCtbImposto(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal);
/// Warns when the accounting table doesn't post the variable.
void VerificarTabelaCtbVariavel(int64_t empresa, int64_t tabela, const QString &variavel);

/// What decides whether a period may be posted again.
class TnFisValidacaoContabil {
public:
    TnFisValidacaoContabil(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal)
        : FCodEmpresa(empresa), FCodEstab(estab), FDataIni(dataInicial), FDataFim(dataFinal)
    {}

    bool UtilizaContabilidade() const { return ChecarContabilidade(FCodEmpresa, FCodEstab); }
    /// The option "Contabiliza".
    int64_t FormaContabilizacao() const;
    /// Whether the period has an entry whose origin key begins so; without a prefix, any entry.
    bool TemLctoFisContabilizado(const QString &prefixo) const;
    static QString GetMsgPeriodoContabilizado();

private:
    int64_t FCodEmpresa, FCodEstab;
    TDateTime FDataIni, FDataFim;
};

}
