// The two processes that write to a debit.
#include "nCtrDMControleMultaJuro_U.h"
#include "nCtrSConsts.h"
#include "nDMPowerParam.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nCtrSConsts;

namespace nCtrDPDebito_U {

/// Says by its settlements whether a debit is open, partly settled or settled.
class TnCtrDPVerificarSituacaoDebito : public TnDMPowerParamInterno {
public:
    void Executar() override
    {
        TnDMPowerParamInterno::Executar();
        const TnTipoDebito &tipo = TipoDebito(Param("pTipo").AsInteger());
        // The condition names no establishment, so settlements that another establishment of the
        // company made to this debit are summed too. Both tables have these columns, so it serves
        // for either.
        const QString doDebito = QString("CODIGOEMPRESA = :EMPRESA and %1 = :CHAVE").arg(tipo.CampoChave);
        const VariantList chave = {Param("pCodigoEmpresa").AsInteger(), Param("pChaveDebito").AsInteger()};
        // Locked first, so that of two stations that pay at once the second counts both settlements.
        const auto debito = ExecutarSQL(QString("select VALORDEBITO from %1 where %2 with lock").arg(tipo.TabelaDebito(), doDebito), chave);
        // A sum over no rows is null, which keeps a debit without settlements apart from one whose
        // settlements add up to 0.
        const Variant pago = PegarValorCampo(tipo.TabelaCredito(), "sum(VALORCREDITO)", doDebito, chave);
        // For a debit of 100.00, no settlement gives sdAberto, 60.00 paid leaves -40.00 and gives
        // sdParcial, and 100.00 or 120.00 gives sdQuitado. The difference is rounded so that a
        // stray fraction from adding doubles does not leave a settled debit partial.
        const TSituacaoDebito situacao = pago.IsNull()                     ? sdAberto
            : RoundValor(pago.AsFloat() - debito->Fields(0).AsFloat()) < 0 ? sdParcial
                                                                           : sdQuitado;
        UpDateValorCampo(tipo.TabelaDebito(), "SITUACAODEBITO", situacao, doDebito, chave);
    }
};

/// Stores with a debit the fine and interest that its open amount bears up to a date; its next settlement suggests them.
class TnCtrDPCalcularMultaJuro : public TnDMPowerParam {
public:
    void Executar() override
    {
        TnDMPowerParam::Executar();
        const TnTipoDebito &tipo = TipoDebito(Param("pTipo").AsInteger());
        auto &calculo = nCtrDMControleMultaJuro_U::ControleMultaJuro();
        // Loads the debit into calculo, so it precedes each question put to it. Like the test for
        // a rule, it can throw before the update below, and the stored forecast then stays as it
        // was.
        Descrever(tipo, calculo);
        if (!calculo.TemRegra())
            throw EnLinkDM("O grupo do imposto não tem regra de multa e juros. Os grupos 1, 2.01, 2.02, 2.03, 4.02 e 4.03 têm: escolha no "
                           "cadastro do imposto o que corresponde às taxas dele.",
                           "TnZovDMImposto",
                           QString("CODIGOIMPOSTO = %1 and VARIACAOIMPOSTO = %2").arg(calculo.CodigoImposto).arg(calculo.VariacaoImposto));
        const double multa = calculo.ValorMulta(), juros = calculo.ValorJuro();
        // Only tciSindical has a column for the correction, and it is calculated only where there
        // is interest.
        const double correcao = tipo.Tipo == tciSindical && juros > 0 ? calculo.ValorCorrecao() : 0;
        // An earlier forecast must not stay for a date on which nothing is due.
        ExecutarSQLDireto(
            QString("update %1 set DATAPREV = null, PREVVALORMULTA = null, PREVVALORJUROS = null, PREVVALORDEBITO = null%2 where %3")
                .arg(tipo.TabelaDebito(), tipo.Tipo == tciSindical ? ", PREVVALORCORRECAO = null" : "", DoDebito(tipo)),
            Chave());
        AvisarTabelaGravada(tipo.TabelaDebito());
        // Interest is passed before the fine, the reverse of the order above; both are doubles, so
        // the compiler would not notice a swap.
        calculo.GravarPrevisao(tipo.TabelaDebito(), tipo.CampoChave, calculo.CodigoEmpresa, calculo.CodigoEstab,
                               Param("pChaveDebito").AsInteger(), calculo.DataLimite, juros, multa, correcao);
        Msg(ntMsgInformacao, QString("Multa de %1 e juros de %2.").arg(Dinheiro(multa), Dinheiro(juros)));
    }

private:
    static QString DoDebito(const TnTipoDebito &tipo)
    {
        // The parameters are filled by position from Chave, so both must keep the order company,
        // establishment, debit.
        return QString("CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and %1 = :CHAVE").arg(tipo.CampoChave);
    }
    VariantList Chave() const
    {
        return {Param("pCodigoEmpresa").AsInteger(), Param("pCodigoEstab").AsInteger(), Param("pChaveDebito").AsInteger()};
    }

    void Descrever(const TnTipoDebito &tipo, nCtrDMControleMultaJuro_U::TnCtrDMControleMultaJuro &calculo) const
    {
        // Comes first because a kind without a forecast has no forecast columns for Executar to
        // clear.
        if (!tipo.TemPrevisao())
            throw EnParam("pTipo", "Este tipo de débito não tem previsão de multa e juros.");
        if (!calculo.Preparar(tipo, Param("pCodigoEmpresa").AsInteger(), Param("pCodigoEstab").AsInteger(),
                              Param("pChaveDebito").AsInteger(), Param("pDataPagamento").AsDate()))
            throw EnParam("pChaveDebito", "Débito não encontrado.");
    }
};

N_CLASSE(TnCtrDPVerificarSituacaoDebito);
N_CLASSE(TnCtrDPCalcularMultaJuro);

}
