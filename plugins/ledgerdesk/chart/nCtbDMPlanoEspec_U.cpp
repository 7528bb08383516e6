/*
 * Keeps a company's chart of accounts consistent while accounts are added, changed and deleted.
 * Typed classifications get their points from the mask of their group, and a proposed number moves
 * past those reserved for customers and suppliers. ValidarDado asks about a reserved number, then
 * sees to it that new or changed accounts leave no second title, no title with values of its own
 * and no account without a title above. Deleting shares the test for accounts below with saving.
 */
#include "nClassificacaoDoGrupo.h"
#include "nConfirma.h"

namespace nCtbDMPlanoEspec_U {

/// The numbers of customers and suppliers. Those to whom nothing has been posted yet aren't in the chart.
const QString Reservados = [] {
    QStringList colunas;
    // Two selects for each column, joined into one list named R. All four use the same :EMPRESA,
    // so callers give the company once, as the first value.
    for (const char *coluna : {"CONTACTBCLI", "CONTACTBFOR"})
        colunas << QString("select CODIGOPESSOA, %1 CONTACTB from PESSOACONTACTB where CODIGOEMPRESA = :EMPRESA union all "
                           "select G.CODIGOPESSOA, G.%1 from GRUPESSOACONTACTB G join CFGPLANOESPEC E "
                           "on E.CODIGOGRUPESSOA = G.CODIGOGRUPESSOA where E.CODIGOEMPRESA = :EMPRESA")
                       .arg(coluna);
    return u'(' + colunas.join(" union all ") + ") R";
}();
const QString ComContasAbaixo = "Há contas abaixo da conta sintética %1. Mude-as de lugar ou exclua-as antes.";

/// The chart. An account without a title above it would be in no total of the balances.
class TnCtbDMPlanoEspec : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        PontuarPeloGrupo(*this, "CLASSIFCONTA", [this](const QString &mascara) {
            // The name ends in the first character typed and goes into the SQL as a column, so
            // just 1 to 9 are let through. Anything else gets an empty mask, and PontuarPeloGrupo
            // falls back on its usual one.
            return mascara.back() >= u'1' && mascara.back() <= u'9'
                ? PegarValorCampo("CFGPLANOESPEC", mascara, "CODIGOEMPRESA = ?", {Campo("CODIGOEMPRESA").AsVariant()}).AsString()
                : QString();
        });
    }
    void ConfigurarAutoValor(TField *mudou) override
    {
        TField &conta = Campo("CONTACTB");
        const Variant antes = conta.AsVariant();
        TnDMClientDataSet::ConfigurarAutoValor(mudou);
        // Just a number that the inherited step has changed is moved on. One that was there before
        // stays, and ConfirmarNumeroReservado asks about it on insert.
        if (PodeConfigurarVisual() && !(conta.AsVariant() == antes))
            PassarReservados(conta);
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        if (PodeConfigurarVisual() && nClientDataSet.State() == dsInsert)
            ConfirmarNumeroReservado();
        const TField &campo = Campo("CLASSIFCONTA"), &tipo = Campo("TIPOCONTA");
        const Variant empresa = Campo("CODIGOEMPRESA").AsVariant(), conta = Campo("CONTACTB").AsVariant();
        // With classification and type unchanged this is false, so a title from an old pair can
        // still be saved with another description.
        const bool nova =
            nClientDataSet.State() == dsInsert || !(campo.OldValue() == campo.AsVariant() && tipo.OldValue() == tipo.AsVariant());
        // Two titles of one group would each show its whole total. Old charts have such pairs.
        if (nova && tipo.AsInteger() == 1
            && PegarTemRegistro("PLANOESPEC", "CODIGOEMPRESA = ? and TIPOCONTA = 1 and CLASSIFCONTA = ? and CONTACTB <> ?",
                                {empresa, campo.AsVariant(), conta}))
            throw EnField(campo, QString("Já há uma conta sintética %1.").arg(campo.AsString()));
        if (nClientDataSet.State() != dsInsert) {
            if (tipo.AsInteger() == 1 && tipo.OldValue() != tipo.AsVariant() && TemValores(empresa, conta))
                throw EnField(tipo,
                              QString("A conta %1 tem lançamentos, que ficariam fora dos totais. Crie outra conta sintética %2, e dê a "
                                      "esta uma classificação abaixo dela.")
                                  .arg(conta.AsString(), campo.AsString()));
            const bool ficou = campo.OldValue() == campo.AsVariant();
            // Asked with the old values, since the accounts below still carry the old
            // classification: when 1.1 becomes 1.2, it is 1.1.01 that would lose its title.
            if ((!ficou || tipo.OldValue() != tipo.AsVariant()) && TemContasAbaixo(campo.OldValue(), tipo.OldValue()))
                throw EnField(ficou ? tipo : campo, ComContasAbaixo.arg(campo.OldValue().AsString()));
            if (ficou)
                return;
        }
        const QString acima = RetirarUltimoNivelClassificacao(campo.AsString());
        // Leaving out the account itself matters in a move: if title 1.1 becomes 1.1.01, its
        // stored row still reads 1.1 and would pass as its own title.
        if (!acima.isEmpty()
            && !PegarTemRegistro("PLANOESPEC", "CODIGOEMPRESA = ? and TIPOCONTA = 1 and CLASSIFCONTA = ? and CONTACTB <> ?",
                                 {empresa, acima, conta}))
            throw EnField(campo, QString("Falta a conta sintética %1, acima desta.").arg(acima));
    }

protected:
    void nClientDataSetBeforeDelete() override
    {
        if (TemContasAbaixo(Campo("CLASSIFCONTA").AsVariant(), Campo("TIPOCONTA").AsVariant()))
            throw Exception(ComContasAbaixo.arg(Campo("CLASSIFCONTA").AsString()));
        TnDMClientDataSet::nClientDataSetBeforeDelete();
    }

private:
    void PassarReservados(TField &conta) const
    {
        int64_t livre = conta.AsInteger();
        // Sorted and without duplicates, as the loop stops at the first number that isn't the one
        // expected. From 100, with 100, 101 and 103 reserved, it ends at 102; a second 100 would
        // stop it at 101.
        const auto reservados = ExecutarSQL("select distinct CONTACTB from " + Reservados + " where CONTACTB >= :CONTA order by 1",
                                            {Campo("CODIGOEMPRESA").AsVariant(), livre});
        for (; !reservados->Eof() && reservados->Fields(0).AsInteger() == livre; reservados->Next())
            ++livre;
        if (livre != conta.AsInteger())
            conta = livre;
    }
    void ConfirmarNumeroReservado()
    {
        const TField &conta = Campo("CONTACTB");
        const Variant dono =
            PegarValorCampo(Reservados + " join PESSOA N on N.CODIGOPESSOA = R.CODIGOPESSOA", "N.NOMEPESSOA",
                            "R.CONTACTB = :CONTA order by N.CODIGOPESSOA", {Campo("CODIGOEMPRESA").AsVariant(), conta.AsVariant()});
        // No question where the owner's name begins with the description, so an account opened
        // under a shortened form of that name passes.
        if (!dono.IsNull() && !dono.AsString().startsWith(Campo("DESCRCONTA").AsString(), Qt::CaseInsensitive)
            && !Confirma(QString("O número %1 está reservado para %2, e os lançamentos iriam para esta conta. Usá-lo assim mesmo?")
                             .arg(conta.AsString(), dono.AsString())))
            throw EnField(conta, "O número está reservado. Informe outro.");
    }
    /// A title adds up what lies below it, and nothing of its own.
    static bool TemValores(const Variant &empresa, const Variant &conta)
    {
        return PegarTemRegistro("LCTOCTB", "CODIGOEMPRESA = ? and (CONTACTBDEB = ? or CONTACTBCRED = ?)", {empresa, conta, conta})
            || PegarTemRegistro("IMPLSALDOCTB", "CODIGOEMPRESA = ? and CONTACTB = ?", {empresa, conta});
    }
    /// Accounts that have no other title than this one. Those of customers and suppliers have its own classification.
    bool TemContasAbaixo(const Variant &classificacao, const Variant &tipo)
    {
        const Variant empresa = Campo("CODIGOEMPRESA").AsVariant();
        // Counting the titles lets one of a pair go, as the other still holds the accounts. The
        // added point keeps 1.10 from counting as below 1.1, and an empty type is read as not a
        // title.
        return tipo.AsInteger() == 1
            && PegarQtdRegistro("PLANOESPEC", "CODIGOEMPRESA = ? and TIPOCONTA = 1 and CLASSIFCONTA = ?", {empresa, classificacao}) == 1
            && PegarTemRegistro("PLANOESPEC",
                                "CODIGOEMPRESA = ? and (CLASSIFCONTA starting with ? or CLASSIFCONTA = ? and coalesce(TIPOCONTA, 2) <> 1)",
                                {empresa, classificacao.AsString() + '.', classificacao});
    }
};

N_CLASSE(TnCtbDMPlanoEspec);

}
