/*
 * Refuses percentage shares that no entry could follow. TnCtbDMCotas sums the other shares of an
 * account in whichever table its constructor names, and the cost-centre variant then checks the
 * centre itself. A refusal is an EnField that names the field to correct.
 */
#include "nCtbDMLctoGer_U.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nCtbDMRateios_U {

/// The shares by which entries of an account are split. More than the whole could never be split.
class TnCtbDMCotas : public TnDMClientDataSet {
public:
    TnCtbDMCotas(const char *tabela, const char *destino, const char *percentual) : tabela(tabela), destino(destino), percentual(percentual)
    {}
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        const bool nova = nClientDataSet.State() == dsInsert;
        const auto gravado = [&](const char *campo) { return nova ? Variant() : Campo(campo).OldValue(); };
        // The row's own stored share is left out by its old key, or a correction would count it
        // twice: 60 stored and 80 typed give 0 + 80, not 140.
        const double outras =
            PegarValorCampo(
                tabela, QString("sum(%1)").arg(percentual),
                QString("CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA and not (CONTACTB = :ANTES and %1 = :DESTINO)").arg(destino),
                {Campo("CODIGOEMPRESA").AsVariant(), Campo("CONTACTB").AsVariant(), gravado("CONTACTB").AsInteger(),
                 gravado(destino).AsInteger()})
                .AsFloat();
        // Exactly 100 passes. The sum is rounded first, so that binary fractions of the shares
        // don't push a full split over the limit.
        if (const double total = RoundValor(outras + Campo(percentual).AsFloat()); total > 100)
            throw EnField(percentual,
                          Format("Os percentuais da conta %d somariam %s %%. Eles não passam de 100 %%.",
                                 {Campo("CONTACTB").AsInteger(), Dinheiro(total)}));
    }

private:
    const char *const tabela, *const destino, *const percentual;
};

struct TnCtbDMAtivDiferencRateio : TnCtbDMCotas {
    TnCtbDMAtivDiferencRateio() : TnCtbDMCotas("ATIVDIFERENCPLESPECRATEIO", "CODIGOATIVDIF", "PERCENTUAL") {}
};
N_CLASSE(TnCtbDMAtivDiferencRateio);

/// Entries would be refused their split later, after they were stored.
struct TnCtbDMRatCentroCusto : TnCtbDMCotas {
    TnCtbDMRatCentroCusto() : TnCtbDMCotas("RATCENTROCUSTO", "CODIGOCENTROCUSTO", "PERCRATEIO") {}
    void ValidarDado() override
    {
        TnCtbDMCotas::ValidarDado();
        const auto gerencial = ExigirDMNovo<nCtbDMLctoGer_U::TnCtbDMLctoGer>("TnCtbDMLctoGer");
        // Company and account are set before ProcurarConta is asked for its condition, which is to
        // hold for this account.
        gerencial->CodigoEmpresa = Campo("CODIGOEMPRESA").AsInteger();
        gerencial->ContaCtb = Campo("CONTACTB").AsInteger();
        const TField &centro = Campo("CODIGOCENTROCUSTO");
        const auto existe = [&](const QString &condicao) {
            return PegarTemRegistro("CENTROCUSTO", "CODIGOEMPRESA = :EMPRESA and CODIGOCENTROCUSTO = :CENTRO" + TemDados(" and ", condicao),
                                    {gerencial->CodigoEmpresa, centro.AsVariant()});
        };
        // The type comes first, so a synthetic centre gets this message even when it is related to
        // the account.
        if (!existe("TIPOCENTROCUSTO = 2"))
            throw EnField(centro, "O centro de custo precisa ser analítico.");
        if (!existe(gerencial->ProcurarConta()))
            throw EnField(centro, "Este centro de custo não está relacionado à conta, nem a um grupo acima dela.");
    }
};
N_CLASSE(TnCtbDMRatCentroCusto);

}
