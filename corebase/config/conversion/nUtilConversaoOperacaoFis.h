#pragma once
#include "nDateTime.h"

class TnDMConvBase;

// For conversion steps that keep the standard fiscal operations up to date. A row that is there already is no error, so that a
// step can run again.
namespace nUtilConversaoOperacaoFis {

void CriarOperacaoFis(TnDMConvBase &dm, int64_t codigo, const QString &descricao, int64_t grupo, const QString &lancaCFOP,
                      const QString &lancaOpeCompl, const QString &lancaOutraOpe, const QString &classificacao);
void CriarOperacaoFisAjuste(TnDMConvBase &dm, int64_t codigo, int64_t seq, int64_t tipoAjuste, TDateTime dataInicial, TDateTime dataFinal,
                            const QString &codigoAjuste, const QString &siglaEstado);
void CriarOperacaoFisOrdem(TnDMConvBase &dm, int64_t codigo, TDateTime competencia, const QString &versaoValidador, int64_t ordem);
void CriarECFOperacaoFis(TnDMConvBase &dm, TDateTime competencia, const QString &versaoValidador, int64_t codigo,
                         const QString &codigoLancamento, const QString &tipoOperacao, const QString &formula,
                         const QString &tipoLancamento);

// Table, assignments and condition ("and SEQ = 1") are pieces of SQL that the step itself has written.
void AtualizarOperacaoFis(TnDMConvBase &dm, int64_t codigo, const QString &tabela, const QString &atribuicoes);
void AtualizarOperacaoFisAjuste(TnDMConvBase &dm, int64_t codigo, const QString &tabela, const QString &atribuicoes,
                                const QString &condicao);
void AtualizarOrdemOperacaoFis(TnDMConvBase &dm, int64_t incremento, TDateTime competencia, const QString &versaoValidador, int64_t codigo);

void ExcluirOperacaoFisAjuste(TnDMConvBase &dm, int64_t codigo, int64_t seq, int64_t tipoAjuste);
void ExcluirOperacaoFis(TnDMConvBase &dm, int64_t codigo);

// Their statements, for Format.
QString GetSQLInsertOperacaoFis();
QString GetSQLInsertOperacaoFisAjuste();
QString GetSQLInsertOperacaoFisOrdem();
QString GetSQLInsertECFOperacaoFis();
QString GetSQLUpdateOperacaoFis();
QString GetSQLUpdateOperacaoFisAjuste();
QString GetSQLUpdateOperacaoFisOrdem();
QString GetSqlDeleteOperacaoFisAjuste();
QString GetSqlDeleteOperacaoFis();

}
