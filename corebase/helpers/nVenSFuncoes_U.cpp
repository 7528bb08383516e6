/*
 * Answers questions about a property sale with short SQL conditions that are put together from
 * shared pieces, and turns the results into flags, amounts, exceptions or choices for a person.
 * Most queries start from the condition on office and sale, and add the status or renegotiation
 * test that they need. Currency routines first settle which date counts, then look up the
 * quotation. The renegotiation part passes groups of instalments around as text, which is built,
 * split and turned into SQL here, so its format must stay the same in all of these places.
 */
#include "nVenSFuncoes_U.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nNomesValores.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriSFuncoes_U.h"

using namespace nFprTipos;
using namespace nVenTipos;

namespace nVenSFuncoes_U {

namespace {

// Callers pass the office first and the sale second. Parameters that are added behind this
// condition take their values after these two.
const QString DaVenda = "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA";

/// "COLUMN not in (4, 5)", with "and" before it.
QString Valida(const QString &situacao) { return QString(" and %1 not in (%2, %3)").arg(situacao).arg(sdNegociado).arg(sdCancelado); }

// Needs the alias PA for the instalments, as ParcelasComPlano gives it.
QString ParcelasDaVenda() { return "PA.CODIGOESCRIT = :ESCRIT and PA.CODIGOVENDA = :VENDA" + Valida("PA.SITUACAO"); }

// Reads one column or aggregate of a sale. The condition is appended as it is, so it has to bring
// its own leading "and", as Valida does.
double LerValor(const QString &tabela, const QString &campo, int64_t codigoEscrit, int64_t codigoVenda, const QString &condicao = {})
{
    return PegarValorCampo(tabela, campo, DaVenda + condicao, {codigoEscrit, codigoVenda}).AsFloat();
}

constexpr TnNomeValor TiposMoeda[] = {
    {u"01 - Geral", tmGeral}, {u"02 - Selic", tmSelic}, {u"08 - TR", tmTR},
    {u"09 - INPC", tmINPC},   {u"10 - IGPM", tmIGPM},   {u"11 - CUB", tmCUB},
};

// The TIPODOCUMENTO that is printed as a promissory note and so needs no configuration of bank
// slips.
constexpr int NotaPromissoria = 3;

const QString NaCotacaoDoPlano =
    "PA.VALOR * case when GE.CODIGOMOEDAPARCELA > 0 and GE.VALORCOTACAOMOEDAPARC > 0 and PA.VALORCOTACAOMOEDA > 0 "
    "then cast(GE.VALORCOTACAOMOEDAPARC as double precision) / PA.VALORCOTACAOMOEDA else 1 end";
/// An amortisation of 0 is one that nobody knows, but for the instalments of a grace period. They are rounded in their currency.
const QString SoDeJuros = QString("PA.VALORAMORTIZADO = 0 and CA.TIPOPARCELAMENTO in (%1, %2) and %3 <= 1.01 * PA.VALORJUROS")
                              .arg(tpSac)
                              .arg(tpPrice)
                              .arg(NaCotacaoDoPlano);

}

// Three cases. An instalment of 500 with 380 amortised counts 380. One of 120 with nothing
// amortised and 120 of interest, under SAC or Price, is within 1.01 * 120 = 121.20 and counts 0.
// One of 500 with neither amortisation nor interest counts its whole 500, at the plan's quotation.
// This text is put together at start-up from the constants above, so they must stay defined before
// it.
const QString AbateDoPlano = QString("iif(%1, 0, coalesce(nullif(PA.VALORAMORTIZADO, 0), %2))").arg(SoDeJuros, NaCotacaoDoPlano);
// Goes with AbateDoPlano: where that one falls back to the whole amount, the interest is already
// inside it, and this gives 0 so that it isn't counted twice.
const QString JurosDaParcela = QString("iif(PA.VALORAMORTIZADO <> 0 or %1, coalesce(PA.VALORJUROS, 0), 0)").arg(SoDeJuros);

// ---- What a sale has

bool TemRepasseGerado(int64_t codigoEscrit, int64_t codigoVenda)
{
    return PegarTemRegistro("VENDAPARCELAREPASSE", DaVenda + Valida("SITUACAODOC"), {codigoEscrit, codigoVenda});
}

bool TemRepassePago(int64_t codigoEscrit, int64_t codigoVenda)
{
    // The payment row is joined to its instalment because the status is tested there. The payee is
    // part of the join, so a payment is matched to the row of the same person and not to another
    // payee's row of that instalment.
    return PegarTemRegistro(
        "VENDAPARCELAREPASSEBAIXA BX join VENDAPARCELAREPASSE RE on RE.CODIGOESCRIT = BX.CODIGOESCRIT and RE.CODIGOVENDA = BX.CODIGOVENDA "
        "and RE.CODIGOPARCELA = BX.CODIGOPARCELA and RE.CODIGOPESSOAFIN = BX.CODIGOPESSOAFIN",
        "BX.CODIGOESCRIT = :ESCRIT and BX.CODIGOVENDA = :VENDA" + Valida("RE.SITUACAODOC"), {codigoEscrit, codigoVenda});
}

bool TemParcelaReceberGerada(int64_t codigoEscrit, int64_t codigoVenda)
{
    // SEQNEGOCIACAO is set on the plan, not on the instalment, which is why this needs the join of
    // ParcelasComPlano.
    return PegarTemRegistro(ParcelasComPlano, ParcelasDaVenda() + " and GE.SEQNEGOCIACAO is null", {codigoEscrit, codigoVenda});
}

bool TemParcelaReceberGeradaPorTipo(int64_t codigoEscrit, int64_t codigoVenda, TnTipoProcessoParcela tipo, int seqParcela)
{
    // The list of values follows the order in which the parameters appear in the text: office,
    // sale, kind, sequence.
    return PegarTemRegistro(ParcelasComPlano,
                            ParcelasDaVenda() + " and GE.SEQNEGOCIACAO is null and PA.TIPOPROCESSO = :TIPO and PA.SEQPARCELA = :SEQ",
                            {codigoEscrit, codigoVenda, tipo, seqParcela});
}

bool TemConfiguracaoParcelaComMoeda(int64_t codigoEscrit, int64_t codigoVenda)
{
    // Looks at the plans, so it can be true before any instalment has been generated.
    return PegarTemRegistro("VENDAPARCELARECEBERCABGERAR", DaVenda + " and CODIGOMOEDAPARCELA > 0", {codigoEscrit, codigoVenda});
}

// ---- Its amounts

double CalcularTotalParcelaReceber(int64_t codigoEscrit, int64_t codigoVenda)
{
    // The status column is SITUACAO here but SITUACAODOC in the owner's instalments, so the two
    // conditions can't be swapped.
    return LerValor("VENDAPARCELARECEBER", "sum(VALOR)", codigoEscrit, codigoVenda, Valida("SITUACAO"));
}
double CalcularTotalRepassePagar(int64_t codigoEscrit, int64_t codigoVenda)
{
    return LerValor("VENDAPARCELAREPASSE", "sum(VALORREPASSE)", codigoEscrit, codigoVenda, Valida("SITUACAODOC"));
}
double CalcularTotalComissaoReceber(int64_t codigoEscrit, int64_t codigoVenda)
{
    // Commissions are added up without a test of status, unlike the instalments above.
    return LerValor("VENDACOMISSAORECEBER", "sum(VALOR)", codigoEscrit, codigoVenda);
}
double CalcularTotalComissaoPagar(int64_t codigoEscrit, int64_t codigoVenda)
{
    return LerValor("VENDACOMISSAOPAGAR", "sum(VALORCOMISSAO)", codigoEscrit, codigoVenda);
}
double PegarValorTotalVenda(int64_t codigoEscrit, int64_t codigoVenda)
{
    // A recalculated total of 0 counts as no recalculation, and a second query then reads the
    // original total.
    const double recalculado = LerValor("VENDA", "VALORTOTALVENDARECALCULADO", codigoEscrit, codigoVenda);
    return recalculado != 0 ? recalculado : LerValor("VENDA", "VALORTOTALVENDA", codigoEscrit, codigoVenda);
}
double PegarValorTotalComissao(int64_t codigoEscrit, int64_t codigoVenda)
{
    return LerValor("VENDA", "VALORTOTALCOMISSAO", codigoEscrit, codigoVenda);
}
double PegarValorFinanciamento(int64_t codigoEscrit, int64_t codigoVenda)
{
    return LerValor("VENDAFINANCIAMENTO", "VALORFINANCIADO", codigoEscrit, codigoVenda);
}
double TotalParceladoAntesNegociacao(int64_t codigoEscrit, int64_t codigoVenda)
{
    // The test on the plan is the opposite of the one in TemParcelaReceberGerada. ParcelasDaVenda
    // still applies, so instalments whose own status is renegotiated or cancelled stay out of the
    // sum. With the three instalments described at AbateDoPlano the result would be 380 + 0 + 500
    // = 880.
    return PegarValorCampo(ParcelasComPlano, "sum(" + AbateDoPlano + ")", ParcelasDaVenda() + " and GE.SEQNEGOCIACAO is not null",
                           {codigoEscrit, codigoVenda})
        .AsFloat();
}

int64_t ExcluirRepasse(int64_t codigoEscrit, int64_t codigoVenda)
{
    // No status condition is added here, so renegotiated and cancelled rows are deleted too,
    // although the totals pass over them.
    return LimpaRegistro("VENDAPARCELAREPASSE", DaVenda, {codigoEscrit, codigoVenda});
}

TDateTime PegarDataVenda(const TnpqPowerParam &processo)
{
    // Both parameters are optional in a process, so they are tested before they are read. One
    // without the other also gives the empty date.
    const auto escrit = processo.ParamUnCheck("pCODIGOESCRIT"), venda = processo.ParamUnCheck("pCodigoVenda");
    if (!escrit || !venda)
        return {};
    return PegarValorCampo("VENDA", "DATAVENDA", DaVenda, {escrit->AsInteger(), venda->AsInteger()}).AsDateTime();
}

// ---- Checks

void ValidarEnderecoPessoa(int64_t codigoPessoaFin)
{
    // An address alone isn't enough: it has to be the one marked for correspondence.
    if (!PegarTemRegistro("PESSOAENDERECO", "CODIGOPESSOAFIN = :PESSOA and CORRESPODENCIA = '1'", {codigoPessoaFin}))
        throw Exception("O cliente não possuí um endereço de correspondência. Corrija antes de prosseguir!");
}

void ValidarPodeIntegrarFinanceiro()
{
    // The office is read once, when the lambda is created, so both checks below look at the same
    // one.
    const auto configurado = [escrit = VarToIntDef(ExternalVar("pCODIGOESCRIT"))](const QString &tabela) {
        return PegarTemRegistro(tabela, "CODIGOESCRIT = :ESCRIT", {escrit});
    };
    // The sales configuration is checked first; when both are missing, the person is told about
    // this one and meets the other on the next try.
    if (!configurado("FPRCFGVENDA"))
        throw Exception(
            "É necessário fazer a configuração do financeiro no módulo de Vendas.\r\nAcesse: Configurações \\ Financeiro das Vendas");
    if (!configurado("FPRCFGFINANCEIRO"))
        throw Exception("É necessário fazer as configurações gerais do financeiro.\r\n"
                        "Acesse o módulo do financeiro para realizar as configurações em: Configurações \\ Contas a Receber e a Pagar");
}

int PegarContaPgtoDeb(int64_t codigoEscrit)
{
    return PegarValorCampo("FPRCFGVENDA", "CONTAPGTODEB", "CODIGOESCRIT = :ESCRIT", {codigoEscrit}).AsInteger();
}

bool TemEfdContribuicoesImovel(int64_t codigoEscrit, int64_t codigoImovel)
{
    return PegarTemRegistro("VENDAEFDF200", "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL", {codigoEscrit, codigoImovel});
}

bool TemEfdContribuicoesEmpreendimento(int64_t codigoEscrit, int64_t codigoEmpreend)
{
    // The declared rows name a property but no development, so IMOVEL supplies it. The join with
    // VENDAIMOVEL also limits the answer to properties that belong to a sale, which the check of a
    // single property doesn't ask.
    return PegarTemRegistro(
        "VENDAEFDF200 EF join VENDAIMOVEL VI on VI.CODIGOESCRIT = EF.CODIGOESCRIT and VI.CODIGOIMOVEL = EF.CODIGOIMOVEL "
        "join IMOVEL IM on IM.CODIGOESCRIT = EF.CODIGOESCRIT and IM.CODIGOIMOVEL = EF.CODIGOIMOVEL",
        "EF.CODIGOESCRIT = :ESCRIT and IM.CODIGOEMPREEND = :EMPREEND", {codigoEscrit, codigoEmpreend});
}

void ValidarPodeEditarImovelEfdContribuicoes(int64_t codigoEscrit, int64_t codigoImovel)
{
    // A code below 1 passes without a query.
    if (codigoImovel >= 1 && TemEfdContribuicoesImovel(codigoEscrit, codigoImovel))
        throw Exception("Não é possível alterar o registro, foi encontrado registro do EFD Contribuições apurado para o(s) imóvel(eis).");
}

void ValidarPodeEditarEmpreendEfdContribuicoes(int64_t codigoEscrit, int64_t codigoEmpreend)
{
    // One declared property is enough to lock the whole development.
    if (codigoEmpreend >= 1 && TemEfdContribuicoesEmpreendimento(codigoEscrit, codigoEmpreend))
        throw Exception(
            "Não é possível alterar o registro, foi encontrado registro do EFD Contribuições apurado para o(s) imóvel(eis) do empreendimento em questão.");
}

bool SolicitarParamCancelamento(int64_t codigoEscrit, int &tipoCancelar, TDateTime &dataCancelar)
{
    TnpqPowerParam pedido;
    // Each entry is a caption and its value; the number after "=" is what tipoCancelar receives.
    const TnpqParamItem tipo = pedido.AddParam("pTipoCancelar",
                                               {{"DisplayLabel", "Tipo Cancelamento"},
                                                {"TipoControle", "ntcComboBox"},
                                                {"NomesValores", VariantList{"Gerar Lançamentos de Estorno=1", "Excluir Lançamentos=2"}},
                                                {"Required", true}});
    const TnpqParamItem data =
        pedido.AddParam("pDataCancelar", {{"Dicionario", "DicData"}, {"Tipo", "TnDateField"}, {"DisplayLabel", "Data Cancelamento"}});
    // The caller's values become the suggestions in the dialog. An empty date isn't suggested, so
    // the field then starts blank.
    tipo = tipoCancelar;
    if (dataCancelar > TDateTime())
        data = dataCancelar;
    if (!SolicitarParametros(pedido, "Informe os dados do cancelamento..."))
        return false;
    // A blank date skips this check. It runs before the results are written, so the caller's
    // values also stay as they were when it raises.
    if (!data.Campo.IsNull() && data.AsDate() < zIriSFuncoes_U::DataInicioFpr(codigoEscrit))
        throw Exception("A data da operação não pode ser menor que a data inicial de controle do caixa!.");
    tipoCancelar = int(tipo.AsInteger());
    dataCancelar = data.AsDate();
    return true;
}

// ---- Currencies

QString NomesValoresTipoMoedaImobiliario() { return NomesValores(TiposMoeda); }

namespace {

// Reads one column of a currency's record; the callers choose how to convert it.
Variant LerMoeda(int64_t codigoMoeda, const QString &campo)
{
    return PegarValorCampo("FPRMOEDA", campo, "CODIGOMOEDA = :MOEDA", {codigoMoeda});
}

}

bool MoedaEhPercentual(int64_t codigoMoeda)
{
    // Without a usable type the currency is taken as tmGeral, which isn't a percentage.
    return EhTipoMoedaPercentual(TnTipoMoeda(VarToIntDef(LerMoeda(codigoMoeda, "TIPOMOEDA"), tmGeral)));
}

TnTipoCotacao PegarTipoCotacaoMoeda(int64_t codigoMoeda)
{
    // Codes below 1 mean no currency and are answered without a query.
    return codigoMoeda < 1 ? coNenhuma : TnTipoCotacao(LerMoeda(codigoMoeda, "TIPOCOTACAO").AsInteger());
}

// The date is an input and an output. It is moved before the look-up, so it has changed even when
// 0 comes back for want of a quotation; with currency 0 it stays as it was.
double PegarValorCotacaoMoeda(int64_t codigoMoeda, TDateTime &data)
{
    if (codigoMoeda == 0)
        return 0;
    data = RetornaDataValidaCotacao(PegarTipoCotacaoMoeda(codigoMoeda), data);
    // Only a quotation of exactly this date is found; PegarValorUltimaCotacaoMoeda is the one that
    // goes back in time.
    return PegarValorCampo("FPRCOTACAO", "VALORCOTACAO", "CODIGOMOEDA = :MOEDA and DATACOTACAO = :DATA", {codigoMoeda, data}).AsFloat();
}

TnCotacaoMoeda PegarValorUltimaCotacaoMoeda(int64_t codigoMoeda, TDateTime data)
{
    if (codigoMoeda == 0)
        return {};
    // The search starts from the adjusted date, not from the caller's. If that is 1 March and
    // there are quotations of 1 January and 1 February, the subquery picks February's.
    const TDateTime valida = RetornaDataValidaCotacao(PegarTipoCotacaoMoeda(codigoMoeda), data);
    const Variant ultima = PegarValorCampo("FPRCOTACAO CO join FPRMOEDA MO on MO.CODIGOMOEDA = CO.CODIGOMOEDA",
                                           "CO.VALORCOTACAO, CO.DATACOTACAO, MO.TIPOMOEDA",
                                           "CO.CODIGOMOEDA = :MOEDA and CO.DATACOTACAO = (select max(CO2.DATACOTACAO) from FPRCOTACAO CO2 "
                                           "where CO2.CODIGOMOEDA = CO.CODIGOMOEDA and CO2.DATACOTACAO <= :DATA)",
                                           {codigoMoeda, valida});
    // The result has both dates, the one looked for and the one found, so a caller can tell an
    // older quotation from a current one. The query returns the value before the date, hence the
    // crossed indices.
    return {valida, ultima[1].AsDateTime(), ultima[0].AsFloat(), EhTipoMoedaPercentual(TnTipoMoeda(ultima[2].AsInteger()))};
}

// An index of 0.5 on 1000 gives 1000 * 0.5 / 100 = 5, the part that it adds. A currency quoted at
// 2.5 gives 1000 / 2.5 = 400 units. Both are rounded to four places.
double CalcularConversaoMoeda(TnTipoMoeda tipo, double cotacao, double valor)
{
    constexpr int Casas = 4;
    // Percentages must be handled before the test for zero: an index of 0 is a valid rate and
    // gives 0, while a currency at 0 can't be divided by.
    if (EhTipoMoedaPercentual(tipo))
        return RoundValor(valor * cotacao / 100, Casas);
    if (cotacao == 0)
        throw Exception("A moeda não tem cotação para a data. Cadastre a cotação antes de converter o valor.");
    return RoundValor(valor / cotacao, Casas);
}

// ---- Printing of instalments

QString SelectCfgImprimirParcelaVenda()
{
    // Promissory notes come whatever their slip configuration is; other documents come only with
    // one. The join leaves out plans that have no instalments, and the grouping gives one row for
    // each pair of document and configuration rather than one for each instalment.
    // :pTipoPromissoria occurs twice but takes a single value.
    return "select VE.TIPODOCUMENTO,VE.CODIGOEMPRESACFGBOLETO from VENDAPARCELARECEBERCABGERAR VE "
           "join VENDAPARCELARECEBER PA on VE.CODIGOESCRIT = PA.CODIGOESCRIT and VE.CODIGOVENDA = PA.CODIGOVENDA and VE.TIPOPARCELA = PA.TIPOPROCESSO "
           "and VE.SEQPARCELA = PA.SEQPARCELA where VE.CODIGOESCRIT = :pCODIGOESCRIT and VE.CODIGOVENDA = :pCODIGOVENDA "
           "and ((VE.TIPODOCUMENTO = :pTipoPromissoria) or (VE.TIPODOCUMENTO <> :pTipoPromissoria) and (VE.CODIGOEMPRESACFGBOLETO <> 0)) "
           "group by VE.TIPODOCUMENTO,VE.CODIGOEMPRESACFGBOLETO";
}

void TnCfgImprimirParcelaVenda::CarregarConfiguracao()
{
    // Both results are reset first, so loading again replaces the earlier answer and doesn't add
    // to it.
    ListaConfigBoleto.clear();
    GerarNotaPromissoria = false;
    const auto grupos = ExecutarSQL(SelectCfgImprimirParcelaVenda(), {CodigoEscrit, CodigoVenda, NotaPromissoria});
    // Several rows can be promissory notes with different configurations; they all just set the
    // same flag, and their configuration is ignored.
    for (; !grupos->Eof(); grupos->Next())
        if (grupos->Fields(0).AsInteger() == NotaPromissoria)
            GerarNotaPromissoria = true;
        else
            ListaConfigBoleto.push_back(int(grupos->Fields(1).AsInteger()));
}

TnCfgImprimirParcelaVenda PegarConfigImprimirParcelaVenda(int64_t codigoEscrit, int64_t codigoVenda)
{
    // The braces fill the members in their order of declaration, so a member inserted in the class
    // would shift these values.
    TnCfgImprimirParcelaVenda configuracao{codigoEscrit, codigoVenda, {}, false};
    configuracao.CarregarConfiguracao();
    return configuracao;
}

// ---- Registries and forms of a sale

IDMVenda *PegarIDMVenda(TnDM *modulo) { return dynamic_cast<IDMVenda *>(modulo); }

void ChamarSomarDetalheVenda(TnFormulario *form)
{
    // The form's module is asked whether it also implements the details interface. A null form and
    // a module without that interface both end here quietly.
    if (auto *detalhe = form ? dynamic_cast<IDMVendaDetalhe *>(&form->Modulo) : nullptr)
        detalhe->SomarDetalhe();
}

QString CriarPanelTotalizador(TnFormulario &form, const QString &caption) { return form.CriarTotal(caption); }

void SetarValorTotalizador(TnFormulario *form, double valor, const QString &nome, const QString &formato)
{
    // The form receives finished text, so the number has to be formatted here; a null form is
    // skipped.
    if (form)
        form->SetTotal(nome, FormatFloat(formato, valor));
}

// ---- Renegotiation

QString FormatarParaNomeValorTipoSeqParcela(TnTipoProcessoParcela tipo, int seqParcela, bool somenteValor)
{
    // This "kind_sequence" text is what the routines below take apart at the underscore, so the
    // two sides have to change together.
    const QString valor = QString("%1_%2").arg(tipo).arg(seqParcela);
    return somenteValor ? valor : QString("%1 (Seq. %2)=%3").arg(DescricaoTipoProcessoParcela(tipo)).arg(seqParcela).arg(valor);
}

// The two lists stay parallel: position n of each belongs to the same group. Repeated kinds are
// therefore kept, so "2_3;2_4" gives "2;2" and "3;4". Empty parts, as after a trailing ";", are
// skipped.
void SepararTipoParcelaSeqParcelaSelecionado(const QString &escolha, QString &tipos, QString &sequencias)
{
    QStringList todosTipos, todasSequencias;
    for (const QString &grupo : escolha.split(u';', Qt::SkipEmptyParts)) {
        todosTipos << grupo.section(u'_', 0, 0);
        todasSequencias << grupo.section(u'_', 1);
    }
    tipos = todosTipos.join(u';');
    sequencias = todasSequencias.join(u';');
}

// The alternatives are joined by "or" without brackets around the whole, so a caller that combines
// the result with other conditions has to bracket it. "2_3;0_1" gives kind 2 with sequence 3, or
// kind 0 with sequence 1; kind and sequence are tested in pairs because separate lists would also
// let 2_1 and 0_3 through.
QString MontarFiltroTipoParcelaSeqParcelaNegociado(const QString &campoTipo, const QString &campoSeq, const QString &escolha)
{
    if (Trim(campoTipo).isEmpty() || campoSeq.isEmpty() || Trim(escolha).isEmpty())
        return {};
    QStringList grupos;
    for (const QString &grupo : escolha.split(u';', Qt::SkipEmptyParts))
        grupos << QString(" ((%1 = %2)  and ( %3 = %4)) ")
                      .arg(campoTipo, ValorParaSQL(grupo.section(u'_', 0, 0), ftInteger), campoSeq,
                           ValorParaSQL(grupo.section(u'_', 1), ftInteger));
    return grupos.join(" or ");
}

// Compares, for each group, what its instalments amount to with what was paid on them, and lists
// the groups where the two differ. With a date, both sides leave out instalments due earlier. For
// instalments of 100 before the date and 200 after it, the group is listed while payments on the
// second one don't add up to 200; the first has no influence.
QString PegarTipoESeqParcelaVendaPodeNegociar(int64_t codigoEscrit, int64_t codigoVenda, const QString &escolha, TDateTime data,
                                              bool somenteValor)
{
    const bool comData = data != TDateTime();
    // Ties both subqueries to the group of the outer row. Cancelled instalments are left out on
    // both sides, or their payments would upset the comparison.
    const QString doGrupo =
        QString("PA.CODIGOESCRIT = CG.CODIGOESCRIT and PA.CODIGOVENDA = CG.CODIGOVENDA and PA.TIPOPROCESSO = CG.TIPOPARCELA "
                "and PA.SEQPARCELA = CG.SEQPARCELA and PA.SITUACAO <> %1")
            .arg(sdCancelado);
    const QString escolhidos = MontarFiltroTipoParcelaSeqParcelaNegociado("CG.TIPOPARCELA", "CG.SEQPARCELA", escolha);
    // In the sum of instalments this stands inside a case and not in the where clause. A group
    // whose instalments were all due earlier then adds up to 0; filtered out, they would give
    // null, and the coalesce would take the group for one without instalments and use its
    // principal.
    const QString aVencer = comData ? "PA.DATAVENCIMENTO >= :pVcto" : "1 = 1";
    // The database compares exact decimals: a group that is settled to the cent leaves 0. One without instalments owes its principal.
    const QString sql = "select CG.TIPOPARCELA, CG.SEQPARCELA from VENDAPARCELARECEBERCABGERAR CG "
                        "where CG.CODIGOESCRIT = :pCODIGOESCRIT and CG.CODIGOVENDA = :pCODIGOVENDA and CG.SEQNEGOCIACAO is null"
        + TemDados(" and (", escolhidos, ")") + " and coalesce((select sum(case when " + aVencer
        + " then PA.VALOR else 0 end) from VENDAPARCELARECEBER PA where " + doGrupo
        + "), CG.VALORPARCELAR) <> (select coalesce(sum(BX.VALORBAIXA), 0) from VENDAPARCELARECEBERBAIXA BX "
          "join VENDAPARCELARECEBER PA on PA.CODIGOESCRIT = BX.CODIGOESCRIT and PA.CODIGOVENDA = BX.CODIGOVENDA and PA.CODIGOPARCELA = BX.CODIGOPARCELA where "
        + doGrupo + " and " + aVencer;
    // The date occurs twice in the statement as :pVcto but needs one value, and none at all when
    // the condition is "1 = 1".
    VariantList valores{codigoEscrit, codigoVenda};
    if (comData)
        valores.push_back(data);
    const auto grupos = ExecutarSQL(sql + ") order by CG.TIPOPARCELA, CG.SEQPARCELA", valores);
    QStringList lista;
    for (; !grupos->Eof(); grupos->Next())
        lista << FormatarParaNomeValorTipoSeqParcela(TnTipoProcessoParcela(grupos->Fields(0).AsInteger()),
                                                     int(grupos->Fields(1).AsInteger()), somenteValor);
    return lista.join(u';');
}

int TnSelecionarRenegociacao::SelecionarNegociacaoVenda() const
{
    TnpqPowerParam pedido;
    // Office and sale are fixed and hidden; the renegotiation is the one field that the person
    // sees.
    pedido.AddParam("pCodigoEscrit", {{"Dicionario", "CODIGOESCRIT"}, {"Visible", false}}) = codigoEscrit;
    pedido.AddParam("pCodigoVenda", {{"Dicionario", "CODIGOVENDA"}, {"Visible", false}}) = codigoVenda;
    const TnpqParamItem negociacao =
        pedido.AddParam("pSeqNegociacao", {{"Dicionario", "SEQNEGOCIACAO"}, {"DisplayLabel", "Renegociação"}, {"Required", true}});
    // The handler captures this object, which is fine because the dialog runs and ends inside this
    // call.
    negociacao.Campo.Definicao.OnFiltrarLink = [this](const TField &campo, QString &filtro) { DOFiltrar(campo, filtro); };
    return SolicitarParametros(pedido, "Selecione a Renegociação...") ? int(negociacao.AsInteger()) : 0;
}

// Restricts by office and sale as well as by code, so the listed codes only match renegotiations
// of this sale. The columns carry the alias t_t, which the look-up's query has to use.
void TnSelecionarRenegociacao::DOFiltrar(const TField &, QString &filtro) const
{
    QStringList permitidas;
    for (const QString &codigo : listaSeqNegociacao.split(u';', Qt::SkipEmptyParts))
        permitidas << QString("(t_t.SeqNegociacao = %1)").arg(ValorParaSQL(codigo, ftInteger));
    // An empty list becomes "1 = 0", so nothing can be chosen instead of everything. Each code has
    // its own brackets, so the bare "or" between them needs no blanks, and the outer brackets keep
    // the alternatives from escaping the condition on the sale.
    Add(filtro,
        QString("t_t.CodigoEscrit = %1 and t_t.CodigoVenda = %2 and (%3)")
            .arg(codigoEscrit)
            .arg(codigoVenda)
            .arg(permitidas.isEmpty() ? "1 = 0" : permitidas.join("or")),
        " and ");
}

}
