/*
 * Records a receipt against one instalment of a customer's duplicate and passes it on to the
 * withheld taxes, the open windows and the assessments. Executar first refuses what can't be
 * recorded, reading the instalment, what was already received of it and the date of the sale, and
 * writes only after those checks. The receipt must be stored before the withheld taxes are
 * settled, and the two amounts are emptied last. Between runs, npqPowerParamParamChange keeps the
 * chosen duplicate within its company and establishment.
 */
#include "nConfirma.h"
#include "nDMControleUsuario_U.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nFisDMControleApuracao_U.h"
#include "nFisServicosRetidoDuplicata_U.h"
#include "nPeriodoDigitado.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nFisServicosRetidoDuplicata_U;

namespace nFisDPPagarDuplicataSai_U {

/// Records one payment of an instalment, with the withheld taxes that fall due by it.
class TnFisDPPagarDuplicataSai : public TnDMPowerParam {
public:
    void DataModuleCreate() override
    {
        TnDMPowerParam::DataModuleCreate();
        // What was received isn't ahead.
        TnPeriodoDigitado::Usar(Campo("pDataPagamento"), [this]() -> TnPeriodoDigitado::TnPeriodo {
            // While the date is empty, the day given is one month back plus one: on 10/04 it is
            // 11/03. Once the field has a date, an empty TDateTime is returned instead.
            return {.Dia = Campo("pDataPagamento").IsNull() ? IncMonth(Date(), -1) + 1 : TDateTime()};
        });
    }
    void Executar() override
    {
        TnDMPowerParam::Executar();
        TPagamentoDuplicataInfo info{.CODIGOEMPRESA = Param("pCodigoEmpresa").AsInteger(),
                                     .CODIGOESTAB = Param("pCodigoEstab").AsInteger(),
                                     .CHAVEDUPLICATASAI = Param("pChaveDuplicataSai").AsInteger(),
                                     .NUMEROPARCELA = Param("pNumeroParcela").AsString(),
                                     .DATAPAGAMENTO = Param("pDataPagamento").AsDate(),
                                     .VALOR = Param("pValor").AsFloat(),
                                     .DESCONTO = Param("pDesconto").AsFloat()};
        nDMControleUsuario_U::ControleUsuario().ChecarLimiteUsuarioLctoFis(info.CODIGOEMPRESA, info.CODIGOESTAB, info.DATAPAGAMENTO,
                                                                           info.DATAPAGAMENTO, true);
        if (info.VALOR + info.DESCONTO <= 0)
            throw EnParam("pValor", "Informe o valor pago ou o desconto.");
        const QString daParcela =
            "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CHAVEDUPLICATASAI = :DUPLICATA and NUMEROPARCELA = :PARCELA";
        // The order matches :EMPRESA, :ESTAB, :DUPLICATA and :PARCELA in daParcela, and the insert
        // below takes the same four by index.
        const VariantList chave = {info.CODIGOEMPRESA, info.CODIGOESTAB, info.CHAVEDUPLICATASAI, info.NUMEROPARCELA};
        const Variant parcela = PegarValorCampo("DUPLICATASAIPARCELA", "VALORPARCELA", daParcela, chave);
        if (parcela.IsNull())
            throw EnParam("pNumeroParcela", "A duplicata não tem esta parcela.");
        // Without coalesce a receipt with a null discount would drop out of the sum, since null
        // plus an amount is null. For an instalment of 985 with 492,50 received, 492,50 stays
        // open.
        const double aberto =
            RoundValor(parcela.AsFloat()
                       - PegarValorCampo("DUPLICATASAIPGTO", "sum(VALORPAGO + coalesce(VALORDESCONTO, 0))", daParcela, chave).AsFloat());
        // An amount equal to the open one passes and settles the instalment. Rounding both sides
        // keeps binary fractions of a cent from refusing it.
        if (RoundValor(info.VALOR + info.DESCONTO) > aberto)
            throw EnParam("pValor", QString("Desta parcela só faltam %1.").arg(Dinheiro(aberto)));
        const TDateTime venda = DataDaVenda();
        // An advance is.
        if (info.DATAPAGAMENTO < venda
            && !ConfirmaSemVolta(QString("O pagamento, de %1, é anterior à duplicata, de %2. Registrar assim mesmo?")
                                     .arg(FormatDateTime("dd/mm/yyyy", info.DATAPAGAMENTO), FormatDateTime("dd/mm/yyyy", venda)))) {
            // Nothing has been written yet, so a refusal just returns the person to the date.
            EdFocusedField("pDataPagamento");
            Abort();
        }
        // The filter of the instalment serves here too, so SEQ is counted within each instalment.
        info.SEQ = PegarProximoCodigo("DUPLICATASAIPGTO", "SEQ", daParcela, chave);
        InsertRegistro("DUPLICATASAIPGTO",
                       "CODIGOEMPRESA, CODIGOESTAB, CHAVEDUPLICATASAI, NUMEROPARCELA, SEQ, DATAPGTO, VALORPAGO, VALORDESCONTO, ORIGEMDADO",
                       {chave[0], chave[1], chave[2], chave[3], info.SEQ, info.DATAPAGAMENTO, info.VALOR, info.DESCONTO, 2});
        TnFisServicosRetidoDuplicata::LerParcela(info);
        TnFisServicosRetidoDuplicata::EfetuarPagamentoSaidaRetidos(info);
        AtualizarDM("TnFisDMLctoFisSaiRetido"); // an open exit shows which are paid, and can still be corrected
        auto &apuracao = nFisDMControleApuracao_U::ControleApuracao();
        // First and last day are the same: it asks about the one day of the receipt, and marks
        // assessments just where there is one.
        if (apuracao.TemAlgumaApuracao(info.CODIGOEMPRESA, info.CODIGOESTAB, info.DATAPAGAMENTO, info.DATAPAGAMENTO)) {
            apuracao.MarcarDesatualizadas(info.CODIGOEMPRESA, info.CODIGOESTAB, info.DATAPAGAMENTO);
            Msg(ntMsgAviso, "O período deste pagamento já foi apurado. Será necessário reapurar os impostos a partir dele.");
        }
        Param("pValor") = Param("pDesconto") = Variant(); // a second F9 must not record it again
        Msg(ntMsgConfirmacao, "Pagamento registrado.");
    }

protected:
    /// The keys of duplicates begin anew in each company: that of the last one would be another one's here.
    void npqPowerParamParamChange(TnpqParamItem param) override
    {
        TnDMPowerParam::npqPowerParamParamChange(param);
        const std::pair filial(Param("pCodigoEmpresa").AsInteger(), Param("pCodigoEstab").AsInteger());
        // The pair is replaced before the test, so the next call compares with what is known now.
        // Going from company 0 to 1 clears nothing, as no company was known before; going from 1
        // to 2 clears the duplicate and its instalment.
        if (const auto antes = std::exchange(daFilial, filial); !antes.first || antes == filial)
            return;
        Param("pChaveDuplicataSai") = Variant();
        Param("pNumeroParcela") = Variant();
    }

private:
    TDateTime DataDaVenda() const
    {
        return PegarValorCampo(
                   "DUPLICATASAI", "DATALCTOFIS", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CHAVEDUPLICATASAI = :DUPLICATA",
                   {Param("pCodigoEmpresa").AsInteger(), Param("pCodigoEstab").AsInteger(), Param("pChaveDuplicataSai").AsInteger()})
            .AsDateTime();
    }
    std::pair<int64_t, int64_t> daFilial;
};

N_CLASSE(TnFisDPPagarDuplicataSai);

}
