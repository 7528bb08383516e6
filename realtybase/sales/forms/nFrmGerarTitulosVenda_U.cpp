/*
 * Lets a person correct generated instalments, commissions and transfers, and keeps the dependent
 * amounts in step. Each form passes a table of columns to TnFrmRevisaoVenda and hangs handlers on
 * the fields and on the posting of linhas. Field handlers recompute amounts within a row; in two
 * forms BeforePost notes by how much ValorTotal was changed and AfterPost spreads that over the
 * later rows. Digitando() separates typed changes from others, and AjustarOutras encloses the
 * changes that a form makes itself.
 */
#include "nFrmOferecido.h"
#include "nFrmRevisaoVenda_U.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "zIriUtils.h"

using namespace nFrmRevisaoVenda_U;
using enum TnColunaRevisao::TnJeito;

/// The forms that show instalments, commissions and transfers before they are recorded.
namespace nFrmGerarTitulosVenda_U {

namespace {

// ValorTotal is read-only because the form derives it from the two editable amounts. The mark
// column Gerar is in the row but hidden.
constexpr TnColunaRevisao ColunasParcela[] = {
    {"TipoProcesso", ftSmallint, "Tipo Processo", Leitura, 0, "TIPOPROCESSOPARC"},
    {"DataVcto", ftDate, "Data Vencimento", Editavel},
    {"ValorAmortizado", ftFloat, "Amortização", Somada},
    {"ValorJuros", ftFloat, "Juros", Somada},
    {"ValorParcela", ftFMTBcd, "Valor Parcela", Editavel | Somada},
    {"Moeda", ftString, "Moeda", Leitura, 100},
    {"ValorConvertido", ftFloat, "Valor Convertido Moeda"},
    {"ValorReajuste", ftFMTBcd, "Reajuste", Editavel | Somada},
    {"ValorTotal", ftFMTBcd, "Total", Somada},
    {"CodigoParcela", ftInteger, "Parcela", Oculta},
    {"NumeroProcesso", ftInteger, "", Oculta},
    {"Gerar", ftString, "Gerar", Oculta, 2, "DICSIMNAO"},
    {"SeqParcela", ftSmallint, "", Oculta},
    {"EhBanco", ftSmallint, "", Oculta},
    {"TipoDocumento", ftInteger, "", Oculta},
    {"CodigoEmpresaCfgBoleto", ftInteger, "", Oculta},
    {"ValorMoeda", ftFloat, "Cotação", Oculta},
};

// ValorTotal means something else here than in ColunasParcela: it is the instalment itself and
// editable, while the derived sum is ValorTotalAReceber. PercJurosMes, NroDias and ValorMulta are
// hidden but have to be in the row, since the calculation reads them.
constexpr TnColunaRevisao ColunasMultiplas[] = {
    {"TIPOPROCESSOPARC", ftSmallint, "Tipo Processo", Leitura, 0, "TIPOPROCESSOPARC"},
    {"DataVcto", ftDate, "Vencimento", Editavel},
    {"ValorTotal", ftFMTBcd, "Valor Parcela R$", Editavel | Somada},
    {"Moeda", ftString, "Moeda", Leitura, 50},
    {"ValorConvertido", ftFloat, "Valor Convertido Moeda"},
    {"ValorReajuste", ftFMTBcd, "Valor Reajuste R$", Editavel | Somada},
    {"ValorTotalAReceber", ftFMTBcd, "Valor Total a Receber R$", Somada},
    {"CodigoParcela", ftInteger, "Parcela", Oculta},
    {"NumeroProcesso", ftInteger, "Seq. Processo", Oculta},
    {"ValorMoeda", ftFloat, "Cotação", Oculta},
    {"PercJurosMes", ftFloat, "% Juros A.M.", Oculta},
    {"NroDias", ftInteger, "Nº Dias", Oculta},
    {"ValorJuros", ftFMTBcd, "Valor Juros R$", Oculta},
    {"ValorTotalComJuros", ftFMTBcd, "Valor Total com Juros R$", Oculta},
    {"PercMulta", ftFloat, "% Multa", Oculta},
    {"ValorMulta", ftFMTBcd, "Valor Multa R$", Oculta},
    {"Status", ftInteger, "", Oculta},
    {"GerarParcela", ftString, "Gerar", Oculta, 1, "DICSIMNAO"},
    {"SeqParcela", ftSmallint, "", Oculta},
    {"ValorReajusteSeparado", ftFloat, "", Oculta},
    {"EhBanco", ftSmallint, "", Oculta},
    {"TipoDocumento", ftInteger, "", Oculta},
    {"CodigoEmpresaCfgBoleto", ftInteger, "", Oculta},
};

constexpr TnColunaRevisao ColunasComissao[] = {
    {"CodigoParcela", ftInteger, "Parcela"},
    {"DataVcto", ftDate, "Data Vencimento", Editavel},
    {"ValorTotal", ftFMTBcd, "Valor Total", Editavel | Somada},
};

constexpr TnColunaRevisao ColunasRepasse[] = {
    {"CodigoEscrit", ftInteger, "", Oculta},
    {"CodigoVenda", ftInteger, "Venda"},
    {"CodigoParcela", ftInteger, "Parcela"},
    {"CodigoPessoaFin", ftInteger, "Proprietário"},
    {"NomeProprietario", ftString, "Nome / Razão Social", Leitura, 250},
    {"DtVencimento", ftDate, "Vencimento", Editavel},
    {"Participacao", ftFloat, "Participação %"},
    {"ValorRepasse", ftFMTBcd, "Valor Repasse", Editavel | Somada},
    {"TaxaAdmin", ftFMTBcd, "(-) Taxa ", Editavel | Somada},
    {"ValorTotal", ftFMTBcd, "Valor Total", Somada},
};

// Changes the row on which the cursor stands, so callers move it first. The change and the post
// also run the form's own handlers for that row, which in the form with plans brings interest and
// totals up to date.
void MudarValorTotal(TnClientDataSet &linhas, double valor)
{
    TnEdicao edicao(linhas);
    linhas["ValorTotal"] = RoundValor(valor);
    edicao.Post();
}

}

/// A changed instalment leaves the others alone: the sums show what is over or missing.
class TnFrmGerarParcelaReceber : public TnFrmRevisaoVenda {
public:
    explicit TnFrmGerarParcelaReceber(TnDM &modulo) : TnFrmRevisaoVenda(modulo, "Gerar Parcelas a Receber", ColunasParcela, "Gerar")
    {
        ConferirVencimento("DataVcto");
        // Both fields share one handler: 500 with an adjustment of -20 gives 480. ValorTotal gets
        // no handler here, so writing it sets off no further calculation.
        linhas["ValorParcela"].OnChange =
            linhas["ValorReajuste"].OnChange = [this](TField &) { linhas["ValorTotal"] = Valor("ValorParcela") + Valor("ValorReajuste"); };
    }
};

/// The later instalments of a plan make up for a changed one, by their weights. While it fills the rows, the process has the
/// plans (SelectConfiguracaoParcelamentoVenda) as a std::shared_ptr<TnClientDataSet> in the object of its parameter pCds.
class TnFrmGerarParcelaReceberMult : public TnFrmRevisaoVenda {
public:
    explicit TnFrmGerarParcelaReceberMult(TnDM &modulo)
        : TnFrmRevisaoVenda(modulo, "Gerar Parcelas a Receber", ColunasMultiplas, "GerarParcela")
    {
        linhas["PercJurosMes"].OnChange = linhas["ValorTotal"].OnChange = [this](TField &) { CalcularJuros(); };
        linhas["ValorReajuste"].OnChange = [this](TField &) { CalcularTotais(); };
        linhas.BeforePost = [this](TnClientDataSet &) { Conferir(); };
        // The difference is taken out and zeroed before other rows are posted, because those posts
        // come back to this handler.
        linhas.AfterPost = [this](TnClientDataSet &) {
            if (const double mudou = std::exchange(diferenca, 0); mudou != 0)
                AjustarOutras([&] { Redistribuir(std::abs(mudou)); });
        };
    }

private:
    /// The edited row's plan, without that row.
    struct TnPlano {
        double Antes = 0, Depois = 0;
        std::vector<TnClientDataSet::TBookmark> Ajustaveis; ///< later, and not stored yet
    };

    void Preenchida() override
    {
        // The pointer form of any_cast gives null for another type instead of throwing, and planos
        // then stays as it was. Copying the shared_ptr keeps the plans alive after the process
        // lets go of its own.
        if (const auto parametro = Processo().ParamUnCheck("pCds"))
            if (const auto *dados = std::any_cast<std::shared_ptr<TnClientDataSet>>(&parametro->Objeto()))
                planos = *dados;
    }

    void CalcularJuros()
    {
        // The order counts, since each step reads what the one before has written: 1000 with 10 of
        // interest makes 1010, and a fine of 20 and an adjustment of 5 bring it to 1035.
        linhas["ValorJuros"] = RoundValor(zIriUtils::JurosPorDia(Valor("PercJurosMes"), Valor("ValorTotal"), int(Valor("NroDias"))));
        linhas["ValorTotalComJuros"] = Valor("ValorTotal") + Valor("ValorJuros");
        CalcularTotais();
    }
    void CalcularTotais() { linhas["ValorTotalAReceber"] = Valor("ValorTotalComJuros") + Valor("ValorMulta") + Valor("ValorReajuste"); }

    static Variant ChaveDoPlano(const TnClientDataSet &linha)
    {
        // Type and sequence identify a plan, in the same order as TIPOPARCELA;SEQPARCELA in the
        // lookup below.
        return VariantList{linha["TIPOPROCESSOPARC"].AsInteger(), linha["SeqParcela"].AsInteger()};
    }
    double GetValorTotalProcesso() const
    {
        // Without plans the total is 0, and Conferir then refuses a typed change as soon as the
        // sum is positive.
        return planos ? planos->Lookup("TIPOPARCELA;SEQPARCELA", ChaveDoPlano(linhas), "VALORPARCELAR").AsFloat() : 0;
    }

    TnPlano LerPlano() const
    {
        TnPlano plano;
        TnClientDataSet copia;
        // The clone has a cursor of its own, so linhas stays on the edited row while the copy
        // walks through all of them.
        copia.CloneCursor(linhas);
        const Variant chave = ChaveDoPlano(linhas);
        bool passou = false;
        copia.ForEach([&] {
            if (copia.GetBookmark() == linhas.GetBookmark())
                passou = true;
            else if (ChaveDoPlano(copia) == chave) {
                (passou ? plano.Depois : plano.Antes) += copia["ValorTotal"].AsFloat();
                // A row with EhBanco set still counts in Depois but isn't adjusted itself; the
                // last adjustable row takes up its share.
                if (passou && copia["EhBanco"].AsInteger() == 0)
                    plano.Ajustaveis.push_back(copia.GetBookmark());
            }
        });
        return plano;
    }

    void Conferir()
    {
        // Zeroed first, so that a refused post leaves no difference behind. In a plan of 1000 with
        // four rows of 250, typing 800 into the second is refused, as 250 + 800 exceeds 1000. The
        // later rows are left out of this check because they make up for the change.
        diferenca = 0;
        const double mudou = Digitando() ? RoundValor(linhas["ValorTotal"].OldValue().AsFloat() - Valor("ValorTotal")) : 0;
        if (mudou != 0 && RoundValor(LerPlano().Antes + Valor("ValorTotal")) > GetValorTotalProcesso())
            throw EnField("ValorTotal",
                          "Valor da parcela é inválido, o total rateado entre as parcelas é maior que o valor total a ser parcelado.");
        diferenca = mudou;
    }

    void Redistribuir(double valor)
    {
        const TnPlano plano = LerPlano();
        // If the second of four rows of 250 is raised to 350, falta is 1000 - 250 - 350 - 500 =
        // -100 and sinal is -1. The third row gets -(100 * 250 / 500) = -50 and the last one what
        // is left, again -50. With no later row to adjust, nothing moves.
        double falta = RoundValor(GetValorTotalProcesso() - plano.Antes - Valor("ValorTotal") - plano.Depois);
        const int sinal = falta > 0 ? 1 : -1;
        for (const TnClientDataSet::TBookmark linha : plano.Ajustaveis) {
            linhas.GotoBookmark(linha);
            const double parte =
                linha == plano.Ajustaveis.back() ? falta : sinal * RoundValor(valor * Dividir(Valor("ValorTotal"), plano.Depois));
            MudarValorTotal(linhas, Valor("ValorTotal") + parte);
            falta -= parte;
        }
    }

    std::shared_ptr<TnClientDataSet> planos;
    double diferenca = 0; ///< of the row that is being posted
};

/// The later instalments make up for a changed one in equal parts.
class TnFrmGerarComissaoReceber : public TnFrmRevisaoVenda {
public:
    explicit TnFrmGerarComissaoReceber(TnDM &modulo) : TnFrmRevisaoVenda(modulo, "Gerar Parcelas a Receber", ColunasComissao)
    {
        ConferirVencimento("DataVcto");
        // A lowered instalment gives a positive difference for the later ones to take up: 90 typed
        // over 100 gives 10. There is no upper limit here, unlike in the form with plans.
        linhas.BeforePost = [this](TnClientDataSet &) {
            diferenca = Digitando() ? RoundValor(linhas["ValorTotal"].OldValue().AsFloat() - Valor("ValorTotal")) : 0;
        };
        linhas.AfterPost = [this](TnClientDataSet &) {
            if (const double mudou = std::exchange(diferenca, 0); mudou != 0)
                AjustarOutras([&] { Repartir(mudou); });
        };
    }

private:
    /// The last one takes what rounding has left.
    void Repartir(double valor)
    {
        // A difference of 10 over three later rows gives 3.33, 3.33 and 3.34. On the last row
        // there is nothing after it, so the loop doesn't start and the difference stays visible in
        // the sum.
        const double parte = RoundValor(Dividir(valor, linhas.RecordCount() - linhas.RecNo()));
        for (linhas.Next(); !linhas.Eof(); linhas.Next()) {
            const double desta = linhas.RecNo() == linhas.RecordCount() ? valor : parte;
            MudarValorTotal(linhas, Valor("ValorTotal") + desta);
            valor -= desta;
        }
    }

    double diferenca = 0;
};

class TnFrmGerarRepasseProprietario : public TnFrmRevisaoVenda {
public:
    explicit TnFrmGerarRepasseProprietario(TnDM &modulo) : TnFrmRevisaoVenda(modulo, "Gerar Repasse Proprietário", ColunasRepasse)
    {
        ConferirVencimento("DtVencimento");
        for (const char *campo : {"ValorRepasse", "TaxaAdmin", "ValorTotal"})
            linhas[campo].MinValue = 0;
        linhas["TaxaAdmin"].OnValidate = [this](TField &taxa) {
            // A fee equal to the transfer passes and leaves 0. Lowering ValorRepasse under the fee
            // doesn't come through this check, but it takes ValorTotal below its minimum of 0.
            if (Digitando() && taxa.AsFloat() > Valor("ValorRepasse"))
                throw EnField(taxa, "O valor da taxa de administração não pode ser maior que o valor do repasse");
        };
        linhas["TaxaAdmin"].OnChange = linhas["ValorRepasse"].OnChange = [this](TField &) {
            // Outside typing the total is left as it was set, so values filled in by the process
            // aren't recalculated.
            if (Digitando())
                linhas["ValorTotal"] = Valor("ValorRepasse") - Valor("TaxaAdmin");
        };
    }
};

// The strings repeat the class names exactly; the forms are offered under them.
const TnFrmOferecido<TnFrmGerarParcelaReceber> parcelas("TnFrmGerarParcelaReceber");
const TnFrmOferecido<TnFrmGerarParcelaReceberMult> multiplas("TnFrmGerarParcelaReceberMult");
const TnFrmOferecido<TnFrmGerarComissaoReceber> comissoes("TnFrmGerarComissaoReceber");
const TnFrmOferecido<TnFrmGerarRepasseProprietario> repasses("TnFrmGerarRepasseProprietario");

}
