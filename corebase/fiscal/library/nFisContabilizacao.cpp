/*
 * Collects the origin keys of the accounting entries that hang on fiscal records, then tells
 * whether those entries may be touched, or deletes them. Callers name the records with the Somar
 * methods while the rows still exist, since duplicates and withheld taxes are looked up in the
 * database. They then ask Limite or Limitada, and call Excluir last because it empties the list.
 */
#include "nFisContabilizacao.h"
#include "nFisSfuncoesChaves_U.h"
#include "nFisSfuncoesContabilizacao_U.h"
#include "nFisSfuncoesDuplicatas_U.h"
#include "nUtilDB.h"

using namespace nFisSfuncoes_U;

namespace nFisContabilizacao {
namespace {

bool TemLancamentos(int64_t empresa)
{
    return std::ranges::any_of(std::array{"LCTOCTB", "LCTOTMPCTB"},
                               [&](const char *tabela) { return PegarTemRegistro(tabela, "CODIGOEMPRESA = :EMPRESA", {empresa}); });
}

}

// usada is settled once, here: with no row for the company in either table of entries, the Somar
// methods add and query nothing, so entries made later go unseen by this object.
TnContabilizacao::TnContabilizacao(int64_t empresa) : empresa(empresa), usada(TemLancamentos(empresa)) {}

void TnContabilizacao::Somar(const QString &origem, int64_t chave)
{
    if (usada)
        padroes << TnFisFuncoes::PegarChaveOrigem(origem, chave);
}

void TnContabilizacao::SomarDuplicatas(const QString &lado, int64_t documento)
{
    if (!usada)
        return;
    const bool entrada = lado == "ENT";
    const auto duplicatas = ExecutarSQL(QString("select CHAVEDUPLICATA%1, CODIGOESTAB, CODIGOPESSOA from DUPLICATA%1 "
                                                "where CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS%1 = :CHAVE")
                                            .arg(lado),
                                        {empresa, documento});
    duplicatas->ForEach([&] {
        const auto valor = [&](int i) { return duplicatas->Fields(i).AsInteger(); };
        // The trailing % leaves the end of the key open, so one pattern covers the instalments of
        // the duplicate. An exit has no person in its key and passes -1.
        padroes << InicioChaveOrigemDup(entrada ? "E" : "F", valor(0), valor(1), entrada ? valor(2) : -1) + '%';
    });
}

void TnContabilizacao::SomarDuplicataSai(int64_t estab, int64_t duplicata, const QString &parcela)
{
    if (usada)
        padroes << InicioChaveOrigemDup("F", duplicata, estab, -1) + (parcela.isEmpty() ? QString() : FormatarParcela(parcela)) + '%';
}

void TnContabilizacao::SomarRetidos(const QString &condicao, const VariantList &valores)
{
    if (usada)
        for (const auto retidos = ExecutarSQL("select CHAVELCTOFISENTRETIDO from LCTOFISENTRETIDO where " + condicao, valores);
             !retidos->Eof(); retidos->Next())
            Somar("C", retidos->Fields(0).AsInteger());
}

QString TnContabilizacao::Limite() const
{
    for (const QString &padrao : padroes) {
        const auto [condicao, chave] = CondicaoDaOrigem(padrao, true);
        if (const QString limite = LimiteDosContabilizados(empresa, condicao, {empresa, chave}); !limite.isEmpty())
            return limite;
    }
    return {};
}

bool TnContabilizacao::Limitada() const
try {
    return !Limite().isEmpty();
} catch (const EDatabaseError &) {
    throw;
} catch (const Exception &) { // they are of a closed year or of blocked days
    return true;
}

bool TnContabilizacao::Excluir()
{
    bool havia = false;
    // The list is emptied before the first deletion, so it is gone even when one raises. The |=
    // does not short-circuit, so both kinds of entries are deleted for each pattern.
    for (const QString &padrao : std::exchange(padroes, {}))
        for (const bool definitivo : {true, false})
            havia |= ExcluirLctosContabilizados(empresa, padrao, definitivo, true);
    return havia;
}

}
