/*
 * Sums up a company's instalments in six lines and lists under each the instalments that it
 * counts. Preencher reads them in two groups, received and open, and calls Linha for each line
 * with a group and a filter. Linha copies the filtered rows to the detail data set and appends the
 * line's count and total to the master, both under the same TIPOINFO. An instalment can stand
 * under several lines.
 */
#include "nOrgConsultaGeralBase_U.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nOrgConsultaGeralBase_U;

namespace nOrgDPConsultaGeralFinanceiro_U {

/// How a company pays the office, in six lines that open to their instalments.
class TnOrgDPConsultaGeralFinanceiro : public TnOrgDPMestreDetalhe {
public:
    TnOrgDPConsultaGeralFinanceiro() : TnOrgDPMestreDetalhe({"TIPOINFO"}) {}

protected:
    void CriarCampos() override
    {
        CriarColunas(nClientDataSet,
                     {{"TIPOINFO", "", ftInteger},
                      {"INFO", "Informações Financeiras"},
                      {"QUANTIDADE", "Quantidade", ftInteger},
                      {"VALOR", "Valor", ftFloat}});
        CriarColunas(nClientDataSetDet,
                     {{"TIPOINFO", "", ftInteger},
                      {"CODIGOESCRIT", "Escritório", ftInteger},
                      {"CODIGOCLIENTE", "Cliente", ftInteger},
                      {"RAZAOSOCIALCLIENTE", "Nome"},
                      {"DOCUMENTO", "Documento"},
                      {"VENCIMENTO", "Vencimento", ftDate},
                      {"QUITACAO", "Quitação", ftDate},
                      {"VALOR", "Valor", ftFloat}});
    }

    void Preencher() override
    {
        const auto recebidas = Parcelas("CRR.DATARCTOCR", "is not null"), abertas = Parcelas(PegarCampoDataHoraSistema(), "is null");
        // The rows come sorted by days of delay, the greatest first, so the first row holds the
        // maximum. It is read before a filter is set.
        const int64_t maior = (*recebidas)["DIASATRASO"].AsInteger();
        const QString atrasada = "DIASATRASO > 0";
        recebidas->SetFilter(atrasada);
        recebidas->SetFiltered(true);
        // The filter is still on, so only late instalments enter the average: delays of 5, 2 and
        // -1 days give 7 over 2, or 3.5.
        const double media = RoundValor(Dividir(recebidas->Agregar("SUM(DIASATRASO)").AsFloat(), recebidas->RecordCount()));

        // Lists every instalment that shares the greatest delay, not just the first.
        Linha(QString("Dias Maior Atraso: %1 dia(s).").arg(maior), *recebidas, QString("DIASATRASO = %1").arg(maior));
        Linha("Média de Atraso em Dias: " + FormatFloat("0.##", media) + " dia(s).", *recebidas, atrasada);
        // Below 1 covers payment on the due date, which is 0, and payment ahead of it, which is
        // negative.
        Linha("Parcelas Recebidas em Dia", *recebidas, "DIASATRASO < 1");
        Linha("Parcelas Recebidas em Atraso", *recebidas, atrasada);
        Linha("Parcelas Atualmente em Atraso", *abertas, atrasada);
        // The empty filter takes in those not yet due as well, so the late ones of the line before
        // are counted again here.
        Linha("Total Parcelas em Aberto", *abertas, {});
    }

private:
    /// The latest first.
    std::unique_ptr<TnClientDataSet> Parcelas(const QString &ate, const char *recebimento) const
    {
        // The delay runs from the due date to the date passed in: the receipt for paid
        // instalments, the system's date for open ones. Due on the 10th and paid on the 13th gives
        // 3. The left join keeps instalments without a receipt, which "is null" then selects. The
        // order goes by position, 8 being DIASATRASO and 5 VENCIMENTO, so new columns must not
        // shift these.
        return ExecutarSQL(
            QString("select CRC.CODIGOESCRIT, CRC.CODIGOCLIENTE, CL.RAZAOSOCIALCLIENTE, CRC.NUMERODCTOCR DOCUMENTO, "
                    "CRC.DATAVCTOCR VENCIMENTO, CRR.DATARCTOCR QUITACAO, CRC.VALORCR VALOR, "
                    "coalesce(DATEDIFF(DAY, CRC.DATAVCTOCR, cast(%1 as date)), 0) DIASATRASO from CONTARECEBER CRC "
                    "join CLIENTE CL on CL.CODIGOCLIENTE = CRC.CODIGOCLIENTE "
                    "join PESSOAFINANCEIRO PF on PF.CODIGOPESSOAFIN = CL.CODIGOCLIENTE "
                    "left join CONTARECEBIDA CRR on CRR.CODIGOESCRIT = CRC.CODIGOESCRIT and CRR.NUMERODCTOCR = CRC.NUMERODCTOCR "
                    "where PF.CODIGOEMPRESA = :pCodigoEmpresa and CRR.DATARCTOCR %2 order by 8 desc, 5")
                .arg(ate, recebimento),
            {Empresa()});
    }

    void Linha(const QString &info, TnClientDataSet &parcelas, const QString &filtro)
    {
        // Numbers the lines from 1 in the order of the calls. It is taken before the details are
        // copied, because they need it and the line itself is appended last.
        const int tipo = nClientDataSet.RecordCount() + 1;
        parcelas.SetFilter(filtro);
        parcelas.SetFiltered(!filtro.isEmpty());
        parcelas.ForEach([&] {
            nClientDataSetDet.Append();
            SincronizeDataSetValues(parcelas, nClientDataSetDet);
            // The statement has no TIPOINFO, so it is set after the copy and before the post.
            nClientDataSetDet["TIPOINFO"] = tipo;
            nClientDataSetDet.Post();
        });
        // Count and total are taken while this line's filter is still on; the next call replaces
        // it.
        nClientDataSet.AppendRecord({tipo, info, parcelas.RecordCount(), parcelas.Agregar("SUM(VALOR)").AsFloat()});
    }
};

N_CLASSE(TnOrgDPConsultaGeralFinanceiro);

}
