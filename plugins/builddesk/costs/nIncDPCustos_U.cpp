/*
 * Fills the grids of the reports on what works cost, and of the monthly PIS, COFINS and RET
 * assessment. Each class reads its parameters in Preencher, leaves the calculation to an entity or
 * a query, and hands the result to Linha row by row, so the order of values in a Linha call is the
 * order of the columns. The entities take their filters as fields, which have to be set before the
 * call that calculates. The assessment is the only one here that also deletes stored rows.
 */
#include "nDateUtil.h"
#include "nIncDPGrade_U.h"
#include "nIncEntidadeBalanceteCustos.h"
#include "nIncEntidadeEFDContribuicoes.h"
#include "nIncEntidadeObraCusto.h"
#include "nIncSFuncoes_U.h"
#include "nIncSSql_U.h"
#include "nUtil.h"
#include "nUtilInclusao.h"

using namespace nIncEntidadeObraCusto;
using namespace nIncTipos;
using nIncDPGrade_U::TnIncDPGrade;

namespace nIncDPCustos_U {

class TnIncDPExibirCustoObraGeral : public TnIncDPGrade {
    void Preencher() override
    {
        // The parameters' integers are cast straight to the enumerations, so the options offered
        // to the user have to keep the same numbers.
        TnIncCustoOcadoAplicado custos(Escritorio(), TnTipoAgrupar(Param("pAgrupar").AsInteger()),
                                       TnTipoAnaliseCusto(Param("pTipoAnalise").AsInteger()));
        custos.CodigoObra = Param("pCodigoObra").AsInteger();
        custos.CodigoEmpreend = Param("pCodigoEmpreend").AsString();
        custos.CodigoFase = Param("pCodigoFase").AsString();
        custos.DataOrcamento = Param("pDataOrcamento").AsDate();
        custos.DataInicial = Param("pDataInicial").AsDate();
        custos.DataFinal = Param("pDataFinal").AsDate();
        custos.GerarCustos();
        for (const TnCustoObra &obra : custos.CustoObra) {
            // Takes the part that inputs, phases and the total have in common; the phase is passed
            // apart because only input rows have one.
            const auto mostrar = [&](const TnCusto &c, const QString &fase) {
                Linha({obra.ObraEmpreend.DescrObra, c.DescricaoCusto, fase, c.ValorOrcadoInsumo, c.PercentOrcadoInsumo, c.ValorAplicado,
                       c.PercentAplicado, c.ValorAplicar, c.PercentAplicar});
            };
            for (const TnCustoInsumo &custo : obra.CustoInsumo)
                mostrar(custo, custo.Fase.DescrFase);
            for (const TnCustoFase &custo : obra.CustoFase)
                mostrar(custo, {});
            // The total is passed as a TnCusto built on the spot, so these values must follow the
            // order of its fields.
            mostrar({0, "Total", obra.ValorTotalOrcado, obra.PercentTotalOrcado, obra.ValorTotalAplicado, obra.PercentTotalAplicado,
                     obra.ValorTotalAplicar, obra.PercentTotalAplicar},
                    {});
        }
    }
};
N_CLASSE(TnIncDPExibirCustoObraGeral);

class TnIncDPCustoOrcadoObraPorArea : public TnIncDPGrade {
    void Preencher() override
    {
        // Grouping and analysis are fixed here, because the rows below are read from CustoFase.
        TnIncCustoOcadoAplicado custos(Escritorio(), grAnalitico, acFase);
        custos.CodigoObra = Param("pCodigoObra").AsInteger();
        custos.DataOrcamento = Param("pDataOrcamento").AsDate();
        custos.GerarCustos();
        // The last column is the cost per square metre: 90,000 over 150 m² gives 600. The area is
        // one parameter for the whole work, so every phase is divided by the same figure.
        const auto mostrar = [this](const QString &fase, double valor) {
            Linha({fase, valor, Dividir(valor, Param("pMetragemTotal").AsFloat())});
        };
        for (const TnCustoObra &obra : custos.CustoObra) {
            // A work without a budget gets no rows at all, not even a total of zero.
            if (obra.ValorTotalOrcado == 0)
                continue;
            for (const TnCustoFase &fase : obra.CustoFase)
                mostrar(fase.DescricaoCusto, fase.ValorOrcadoInsumo);
            mostrar("Total", obra.ValorTotalOrcado);
        }
    }
};
N_CLASSE(TnIncDPCustoOrcadoObraPorArea);

class TnIncDPCustoOrcadoObraPorImovel : public TnIncDPGrade {
    void Preencher() override
    {
        const auto linhas =
            ExecutarSQL(nIncSSql_U::MontarSqlCustoOrcadoObraPorImovel(Param("pAgrupar").AsBoolean(), {}, Param("pCodigoObra").AsString(),
                                                                      {}, {}, Param("pDataOrcamento").AsDate()),
                        {Escritorio()});
        // The query brings the budget of the whole work on the row of each property, and the
        // coefficient gives the property its share: 500,000 at 0.02 becomes 10,000.
        for (TnClientDataSet &i = *linhas; !i.Eof(); i.Next())
            Linha({i["DESCROBRA"].AsString(), i["CODIGO"].AsVariant(), i["DESCRICAO"].AsString(), i["TOTALMQUADRADO"].AsFloat(),
                   i["TOTALMQUADRADOUTIL"].AsFloat(), i["COEFICIENTEMQUADRADO"].AsFloat(),
                   i["VALORTOTALORCADO"].AsFloat() * i["COEFICIENTEMQUADRADO"].AsFloat()});
    }
};
N_CLASSE(TnIncDPCustoOrcadoObraPorImovel);

class TnIncDPBalanceteCustos : public TnIncDPGrade {
public:
    void DataModuleCreate() override
    {
        TnIncDPGrade::DataModuleCreate();
        nIncSFuncoes_U::DOConfigruarCaptionParamTipoMvtoCL(*this);
        // Called once here because no parameter has changed yet; after that,
        // npqPowerParamParamChange repeats it on each change, whichever parameter it was.
        nIncSFuncoes_U::DOChangeParamTipoMvtoCL(*this);
    }

private:
    void npqPowerParamParamChange(TnpqParamItem) override { nIncSFuncoes_U::DOChangeParamTipoMvtoCL(*this); }

    void Preencher() override
    {
        nIncEntidadeBalanceteCustos::TnBalanceteCustos balancete;
        balancete.CodigoEscrit = Escritorio();
        balancete.DataInicial = Param("pDataInicial").AsDate();
        balancete.DataFinal = Param("pDataFinal").AsDate();
        balancete.CodigoEmpreend = Param("pCodigoEmpreend").AsString();
        balancete.CodigoImovel = Param("pCodigoImovel").AsString();
        balancete.ClassifInsumo = Param("pClassifInsumo").AsString();
        balancete.TipoMvtoEstoque = Param("pTipoMvtoEstoqueCL").AsString();
        balancete.Modelo = Param("pModelo").AsString();
        // Every model but "0" is detailed. This flag picks the loader, the data set and the last
        // column together; mixing them would read a data set that was not loaded or a field of the
        // other one.
        const bool detalhes = balancete.Modelo != "0";
        detalhes ? balancete.CarregarBalanceteDetInsumos() : balancete.CarregarBalancete();
        for (TnClientDataSet &b = detalhes ? balancete.CdsBalanceteDetInsumos : balancete.CdsBalancete; !b.Eof(); b.Next())
            Linha({b["NomeEmpre"].AsString(), b["Classificacao"].AsString(), detalhes ? b["Insumo"].AsString() : QString(),
                   b["SaldoAnterior"].AsFloat(), b["Movimento"].AsFloat(), b[detalhes ? "Total" : "Saldo"].AsFloat()});
    }
};
N_CLASSE(TnIncDPBalanceteCustos);

/// Replaces what an earlier run stored for the month; when it fails, that stays.
class TnIncDPApurarEFDContribuicoes : public TnIncDPGrade {
    // Clears both tables for the office from the first to the last day of the month, limited to
    // the chosen developments. The sales table is filtered through IMOVEL, since it is matched by
    // property, while the RET table carries the development's code itself.
    void ExcluirAnteriores(TDateTime mes, const QString &empreendimentos) const
    {
        // Values for :ESCRIT, :DE and :ATE, in that order; both deletions share them.
        const VariantList periodo{Escritorio(), mes, EndOfTheMonth(mes).Data()};
        const QString escolhidos = FiltroInclusion("CODIGOEMPREEND", empreendimentos);
        LimpaRegistro("VENDAEFDF200",
                      "CODIGOESCRIT = :ESCRIT and COMPETENCIAEFD between :DE and :ATE"
                          + TemDados(" and CODIGOIMOVEL in (select CODIGOIMOVEL from IMOVEL where CODIGOESCRIT = :ESCRIT", escolhidos, ")"),
                      periodo);
        LimpaRegistro("EMPREENDIMENTORETEFD1800", "CODIGOESCRIT = :ESCRIT and COMPETENCIARET between :DE and :ATE" + escolhidos, periodo);
    }

    // Gives one warning for all the codes instead of one per record, and none when the set is
    // empty. The set drops repeats and sorts, so 12, 7, 12 reads "7, 12".
    void Avisar(const QString &texto, const std::set<int64_t> &quais)
    {
        QStringList codigos;
        for (const int64_t codigo : quais)
            codigos << QString::number(codigo);
        if (!codigos.isEmpty())
            Msg(ntMsgAviso, texto.arg(codigos.join(", ")));
    }

    void Preencher() override
    {
        nIncEntidadeEFDContribuicoes::TnApuracaoEFDContribuicoes apuracao;
        apuracao.CodigoEscrit = QString::number(Escritorio());
        apuracao.CodigoEmpreend = Param("pCodigoEmpreend").AsString();
        // Any day of the month will do: 17 May becomes 1 May, which is also where the deletion
        // starts.
        apuracao.Competencia = StartOfTheMonth(Param("pCompetencia").AsDate());
        apuracao.DataRecolhimentoUnif = Param("pDataRecolhimento").AsDate();
        // Has to come before GerarRegistros, or it would delete the month's new records along with
        // the old.
        ExcluirAnteriores(apuracao.Competencia, apuracao.CodigoEmpreend);
        apuracao.GerarRegistros();
        // An error of the office ends the run, whereas errors of single sales, below, become
        // warnings and let the rest be shown.
        if (!apuracao.MsgErroEscrit.isEmpty())
            throw Exception(apuracao.MsgErroEscrit);
        for (const auto &erro : apuracao.MensagemErroVendaArray)
            Msg(ntMsgAviso, QString("Venda %1: %2").arg(erro.CodigoVenda).arg(erro.Erro));
        std::set<int64_t> semAliquotas, semAliquotasDeCredito, semCreditos;
        // A rate is missing only where the CST is at or below the given limit; above it, zero is
        // accepted. With the limit 2, CST 1 with a PIS rate but no COFINS rate is reported, and
        // CST 6 with neither is not.
        const auto falta = [](const auto &r, int64_t ultimoTributado) {
            return r.CstPis <= ultimoTributado && (r.AliqPis == 0 || r.AliqCofins == 0);
        };
        for (const auto &r : apuracao.Registro) {
            constexpr int PorAliquota = 2, ComCredito = 67;
            if (falta(r, PorAliquota))
                semAliquotas.insert(r.CodigoImovel);
            // F205 may be absent, so it is tested before it is read. Without accumulated cost
            // there is nothing to take credit on, and a missing rate is not reported.
            if (r.RegistroF205 && r.RegistroF205->VlCusIncAcum > 0 && falta(*r.RegistroF205, ComCredito))
                semAliquotasDeCredito.insert(r.CodigoImovel);
            if (!r.RegistroF205)
                semCreditos.insert(r.CodigoImovel);
            Linha({r.Reg, r.CodigoVenda, r.DescUnidImob, r.VlTotRec, r.VlPis, r.VlCofins});
            // Credits go to columns of their own, after three blanks under the revenue and its
            // taxes, so they cannot be mistaken for debits.
            if (const auto &c = r.RegistroF205)
                Linha({c->Reg, r.CodigoVenda, r.DescUnidImob, {}, {}, {}, c->VlCredPisDesc, c->VlCredCofinsDesc});
            if (const auto &c = r.RegistroF210)
                Linha({c->Reg, r.CodigoVenda, r.DescUnidImob, {}, {}, {}, c->VlCredPisUtil, c->VlCredCofinsUtil});
        }
        // Keeps its %1 open; Avisar puts the codes there once the text is complete.
        const QString noDia = " em vigor em " + FormatDateTime("dd/mm/yyyy", apuracao.Competencia) + ", no cadastro, dos imóveis %1.";
        Avisar("PIS ou COFINS ficaram zerados: faltam as alíquotas de débito" + noDia, semAliquotas);
        Avisar("Créditos de PIS ou COFINS ficaram zerados: faltam as alíquotas de crédito" + noDia, semAliquotasDeCredito);
        Avisar("Não há créditos para os imóveis %1: o empreendimento deles está configurado para não apropriar créditos na EFD neste mês.",
               semCreditos);
        std::set<int64_t> semRet;
        for (const auto &r : apuracao.Registro1800) {
            // This set holds developments, not properties as the ones above, because RET is
            // assessed for the development as a whole.
            if (r.AliqRet == 0)
                semRet.insert(r.CodigoEmpreend);
            Linha({r.Reg, {}, r.NomeEmpreend, r.BcRet, {}, {}, {}, {}, r.VlRecUni});
        }
        Avisar("O RET ficou zerado: falta a alíquota, em Configurações / Alíquotas RET, para os empreendimentos %1.", semRet);
    }
};
N_CLASSE(TnIncDPApurarEFDContribuicoes);

}
