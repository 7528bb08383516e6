/*
 * Builds the debits of one tax assessment in cdsDebito and writes them to the federal, state or
 * municipal debit table. The inserting methods go through NovoDebito, which fixes the due date and
 * refuses a new assessment that conflicts with filed debits; the rows stay in memory until
 * GravarDebito replaces the open debits of the same origin and period. PrepararSQLDebito must run
 * first, since deleting, summing and inserting use the statements it leaves in the object.
 * Parameters are matched by position, so the lists of columns and of values have to keep the same
 * order.
 */
#include "nFisDPApurarBase_U.h"
#include "nCalcularDataVencimento.h"
#include "nCtrSFuncoes_U.h"
#include "nFisDMControleEstab_U.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nFisDPApurarBase_U {
namespace {

// Aberto has the same value as the 1 written out in the SQL conditions on SITUACAODEBITO; both
// have to change together.
constexpr int Aberto = 1, EmQuotas = 3, DaApuracao = 1;

/// The columns that all debit tables have, and those of each; ORIGEMDADO and the key come before them. A column is filled from
/// the field of cdsDebito with its name or the one behind "=", and with 0 where there is none.
const QStringList ColunasComuns = {"CODIGOEMPRESA",
                                   "CODIGOESTAB",
                                   "CODIGOIMPOSTO",
                                   "VARIACAOIMPOSTO",
                                   "DATALCTOCTR",
                                   "DATAFINAL",
                                   "VALORDEBITO",
                                   "DATAVENCIMENTO",
                                   "FORMADEBITO",
                                   "SITUACAODEBITO",
                                   "CHAVEORIGEM",
                                   "CODIGOUSUARIO",
                                   "DATAHORADEBITO=DataHoraUsuario",
                                   "PREVVALORJUROS",
                                   "PREVVALORMULTA"};
// Both the insert statement and ValoresDoDebito walk these lists, so a column added here gets its
// parameter and its value at the same place. The table names are in capitals because lookups
// convert to capitals first.
const std::map<QString, QStringList> ColunasDaTabela = {
    {"DEBITOFEDERAL",
     ColunasComuns
         + QStringList{"FORMAPAGAMENTO", "NUMEROQUOTA", "ALIQUOTASF", "BASECALCULO", "BASECALCULOACUM", "OBSERVDEBITO", "VALORINDEVIDO",
                       "VALORREAL=ValorDebito", "CHAVEACUM", "TIPOINSCR", "INSCRFEDERAL"}},
    {"DEBITOESTADUAL", ColunasComuns + QStringList{"OBSERVDEBITO", "TAG"}},
    {"DEBITOMUNICIPAL", ColunasComuns + QStringList{"ALIQUOTA=AliquotaSF", "BASECALCULO", "PREVVALORCORRECAO"}},
};
// Skips the six letters of DEBITO and takes the next three: DEBITOFEDERAL gives CHAVEDEBITOFED.
QString ColunaChave(const QString &tabela) { return "CHAVEDEBITO" + tabela.mid(6, 3).toUpper(); }

// The parameters stand in the order in which ChaveDosDebitos returns its values.
const QString DaOrigem =
    "CODIGOEMPRESA = :pCodigoEmpresa and CODIGOESTAB = :pCodigoEstab and DATALCTOCTR between :pDataInicial and :pDataFinal "
    "and CHAVEORIGEM = :pChaveOrigem";
const QString AbertosDaOrigem = "SITUACAODEBITO = 1 and " + DaOrigem;

/// Month and day on which March, April and May were due.
using TnAdiamento = std::array<std::pair<int, int>, 3>;
constexpr TnAdiamento Federal2020 = {{{10, 20}, {11, 20}, {12, 21}}}, Estadual2020 = {{{7, 20}, {8, 20}, {9, 21}}};
constexpr TnAdiamento Primeira2021 = {{{7, 20}, {9, 20}, {11, 22}}}, Segunda2021 = {{{8, 20}, {10, 20}, {12, 20}}};

// The year must match and the month must be March, April or May. Adiar relies on this for its
// index into three entries.
bool FoiAdiado(TDateTime inicio, int ano) { return YearOf(inicio) == ano && MonthOf(inicio) >= 3 && MonthOf(inicio) <= 5; }

TDateTime Adiar(TDateTime vencimento, TDateTime inicio, int ano, const TnAdiamento &dias)
{
    if (!FoiAdiado(inicio, ano))
        return vencimento;
    // March is entry 0. An April 2020 period with the federal table takes entry 1 and is due on
    // 20/11/2020.
    const auto [mes, dia] = dias[size_t(MonthOf(inicio) - 3)];
    return EncodeDate(ano, mes, dia);
}

// Turns a missing due date into an error, so that no debit row is built without one.
TDateTime ExigirVencimento(int64_t feriados, int64_t imposto, int64_t variacao, TDateTime referencia, int quota)
{
    const TDateTime vencimento = CalcularDataVencimento(feriados, imposto, variacao, referencia, false, quota);
    if (!vencimento)
        throw Exception(QString("Não foi possível gerar a data de vencimento do imposto - %1/%2.").arg(imposto).arg(variacao));
    return vencimento;
}

}

void TnFisDPApurarBase::PrepararSQLDebito()
{
    const QString tabela = GetTabelaDebitoCtr().toUpper();
    if (tabela.isEmpty())
        return;
    sqlDeleteDebito = QString("delete from %1 where %2").arg(tabela, AbertosDaOrigem);
    // Adds up whatever is no longer open; the deletion above touches only what still is.
    sqlPagoDebito = QString("select sum(VALORDEBITO) from %1 where SITUACAODEBITO <> 1 and %2").arg(tabela, DaOrigem);
    // A table that is not in the map can still be deleted from and summed, but gets no insert
    // statement. GravarDebito reports it when there is a row to store.
    if (!ColunasDaTabela.contains(tabela))
        return;
    QStringList colunas = {"ORIGEMDADO", ColunaChave(tabela)};
    for (const QString &coluna : ColunasDaTabela.at(tabela))
        colunas << coluna.section('=', 0, 0);
    // Joining with ", :p" gives each column its parameter, and the first prefix is in the pattern:
    // (ORIGEMDADO, CHAVEDEBITOFED) becomes (:pORIGEMDADO, :pCHAVEDEBITOFED).
    sqlInsertDebito = QString("insert into %1 (%2) values (:p%3)").arg(tabela, colunas.join(", "), colunas.join(", :p"));
}

std::pair<TDateTime, TDateTime> TnFisDPApurarBase::PeriodoDebito() const
{
    TDateTime de, ate;
    ChecarDebitoData(de, ate);
    return {de, ate};
}

// The values that tie debits to this assessment, in the order of the parameters in DaOrigem.
// ValorDebitoProtocolo adds its own three behind them.
VariantList TnFisDPApurarBase::ChaveDosDebitos() const
{
    const auto [de, ate] = PeriodoDebito();
    return {CodigoEmpresa, CodigoEstab, de, ate, GetChaveOrigemCtr()};
}

int64_t TnFisDPApurarBase::GetCodigoTabFeriado() const
{
    return nFisDMControleEstab_U::ControleEstab().AsInteger(CodigoEmpresa, CodigoEstab, "CodigoTabFeriado");
}

void TnFisDPApurarBase::CarregarDataVencimento(TDateTime de, TDateTime ate)
{
    const int64_t feriados = GetCodigoTabFeriado();
    const VariantList pedido = {feriados, CodigoEmpresa, CodigoImposto, VariacaoImposto, de, ate};
    // The due date is reused only if the whole request is the same and the remembered company and
    // period still agree with the current ones.
    if (pedido == vencimentoDe && CodigoEmpresa == FOldCodigoEmpresa && de == FOldDataInicial && ate == FOldDataFinal)
        return;
    FDataVencimento = ExigirVencimento(feriados, CodigoImposto, VariacaoImposto, ate, 1);
    // Noted only after the calculation succeeded, so a failed one is tried again next time.
    vencimentoDe = pedido;
}

// Value of an already filed debit with this tax and form, or 0 without a debit table. The period
// is compared with DATAFINAL here, not with DATALCTOCTR as in the other statements.
double TnFisDPApurarBase::ValorDebitoProtocolo(int formaDebito) const
{
    if (GetTabelaDebitoCtr().isEmpty())
        return 0;
    VariantList valores = ChaveDosDebitos();
    valores.insert(valores.end(), {CodigoImposto, VariacaoImposto, formaDebito});
    return PegarValorCampo(
               GetTabelaDebitoCtr(), "VALORDEBITO",
               "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATAFINAL between :DE and :ATE and CHAVEORIGEM = :ORIGEM "
               "and CODIGOIMPOSTO = :IMPOSTO and VARIACAOIMPOSTO = :VARIACAO and FORMADEBITO = :FORMA and CODIGOPROTOCOLO is not null",
               valores)
        .AsFloat();
}

void TnFisDPApurarBase::CarregarPagoDebito()
{
    InserirPagoDebito(sqlPagoDebito.isEmpty() ? 0 : ExecutarSQL(sqlPagoDebito, ChaveDosDebitos())->Fields(0).AsFloat());
}

// ---- building

/// What comes before and after the rows of every insertion.
void TnFisDPApurarBase::NovoDebito(double valor, int formaDebito, const std::function<void()> &incluir)
{
    // Without a tax nothing happens at all: no due date, no row, no service.
    if (CodigoImposto == 0)
        return;
    const auto [de, ate] = PeriodoDebito();
    // Must come before incluir, whose rows read the due date set here.
    CarregarDataVencimento(de, ate);
    // Both conditions are needed: the earlier value is above the current debit, and the filed
    // debit is above the new value. With 500 before, 300 now and 400 filed it stops; with 300
    // filed it goes on. Nothing has been appended to cdsDebito at this point.
    if (FValorAnterior > RoundValor(PegarValorDebito()) && ValorDebitoProtocolo(formaDebito) > RoundValor(valor))
        throw Exception("É impossível reapurar este período, pois já existem débitos protocolados!");
    incluir();
    if (RoundValor(valor) != 0) // else no debit is stored
        GerarServicoDecorrenteVyk(de);
}

void TnFisDPApurarBase::IncluirDebito(double valor, int formaDebito, TDateTime vencimento, const TnDadosDebito &dados)
{
    const auto [de, ate] = PeriodoDebito();
    // User code 0 means none and is stored as null.
    const Variant nada, usuario = nDMConexao.CodigoUsuario ? Variant(nDMConexao.CodigoUsuario) : nada;
    // The values are matched to the fields of cdsDebito by position, so a new field needs its
    // value at the same place here. The row starts as open, which is what lets a later assessment
    // delete it.
    cdsDebito.AppendRecord({CodigoEmpresa,
                            CodigoEstab,
                            CodigoImposto,
                            VariacaoImposto,
                            PegarFormaPagamento(),
                            0,
                            de,
                            ate,
                            dados.Aliquota,
                            dados.BaseCalculo,
                            dados.BaseCalculoAcum,
                            valor,
                            vencimento,
                            formaDebito,
                            Aberto,
                            GetChaveOrigemCtr(),
                            usuario,
                            Now(),
                            nada,
                            dados.Observacao,
                            dados.CodigoPessoa,
                            nada,
                            dados.PrevValorJuros,
                            dados.PrevValorMulta,
                            nada,
                            nada,
                            dados.Tag});
}

void TnFisDPApurarBase::InserirDebito(double valor, int formaDebito, const TnDadosDebito &dados)
{
    // The due date is read inside the function, after NovoDebito has brought it up to date. Read
    // outside, it could be that of an earlier tax or period.
    NovoDebito(valor, formaDebito, [&] { IncluirDebito(valor, formaDebito, FDataVencimento, dados); });
}

// Replaces each debit from 2,000 upwards by two quotas and each from 3,000 upwards by three;
// smaller ones are copied unchanged.
void TnFisDPApurarBase::DividirDebitoQuotas()
{
    // Works from a copy, because the loop appends to the same data set that it would otherwise be
    // walking.
    const auto inteiros = CloneCDS(cdsDebito);
    LimparCDS(cdsDebito);
    for (inteiros->First(); !inteiros->Eof(); inteiros->Next()) {
        const double valor = (*inteiros)["ValorDebito"].AsFloat();
        const int quotas = valor >= 3000 ? 3 : valor >= 2000 ? 2 : 1;
        const double parte = RoundValor(valor / quotas);
        for (int quota = 1; quota <= quotas; ++quota) {
            TnEdicao edicao(cdsDebito, TnEdicao::Nova);
            SincronizeDataSetValues(*inteiros, cdsDebito);
            if (quotas > 1) {
                // The last quota takes what rounding left over: 3,100 in three gives 1,033.33
                // twice and then 1,033.34, so the sum stays exact.
                cdsDebito["ValorDebito"] = quota < quotas ? parte : valor - parte * (quotas - 1);
                cdsDebito["NumeroQuota"] = quota;
                cdsDebito["FormaPagamento"] = EmQuotas;
                // Each quota has its own due date, worked out from the end of the period. The
                // fields read here were filled by the copy above.
                cdsDebito["DataVencimento"] =
                    ExigirVencimento(GetCodigoTabFeriado(), cdsDebito["CodigoImposto"].AsInteger(),
                                     cdsDebito["VariacaoImposto"].AsInteger(), cdsDebito["DataFinal"].AsDateTime(), quota);
            }
            edicao.Post();
        }
    }
}

// ---- deferrals

TDateTime TnFisDPApurarBase::ValidarDataVencimento(bool federal) const
{
    return Adiar(FDataVencimento, DataInicial, 2020, federal ? Federal2020 : Estadual2020);
}

// In mode 0 the debit is paid in two quotas, each with its own calendar: April 2021 is due on
// 20/09 and 20/10. Mode 1 has a single payment on the first calendar. Other combinations, and
// periods that were not deferred, keep the normal due date.
TDateTime TnFisDPApurarBase::ValidarDataVencimento2021(int modo, int quota) const
{
    if (quota == 1 && (modo == 0 || modo == 1))
        return Adiar(FDataVencimento, DataInicial, 2021, Primeira2021);
    return quota == 2 && modo == 0 ? Adiar(FDataVencimento, DataInicial, 2021, Segunda2021) : FDataVencimento;
}

QString TnFisDPApurarBase::ValidarObservacaoDebito(const QString &observacao, int tipoParcela) const
{
    // Outside the deferred months of 2020, or for another kind of instalment, the text of the
    // caller stays.
    if (!FoiAdiado(DataInicial, 2020) || (tipoParcela != 0 && tipoParcela != 1))
        return observacao;
    return tipoParcela == 0 ? "Parcela Consolidada dos tributos conforme Resolução CGSN nº 152/2020"
                            : "Parcela dos tributos Federais conforme Resolução CGSN nº 152/2020";
}

double TnFisDPApurarBase::MontaParcelas(double valor, int quota)
{
    // Quota 1 is remembered and quota 2 is the rest, so both must be asked for in this order and
    // with the same value. Of 100.01, the second quota takes the cent that rounding gives or
    // denies the first, and together they always make the full value.
    if (quota == 1)
        return FQuotaUmSimples = RoundValor(Dividir(valor, 2));
    return quota == 2 ? valor - FQuotaUmSimples : 0;
}

void TnFisDPApurarBase::InserirDebitoFederal2020(double valor, int tipoParcela, int formaDebito, TnDadosDebito dados)
{
    // dados is a copy, so the caller's own text does not change.
    dados.Observacao = ValidarObservacaoDebito(dados.Observacao, tipoParcela);
    NovoDebito(valor, formaDebito, [&] { IncluirDebito(valor, formaDebito, ValidarDataVencimento(true), dados); });
}

void TnFisDPApurarBase::InserirDebitoEstadual2020(double valor, int formaDebito, TnDadosDebito dados)
{
    dados.Observacao = "Parcela dos tributos Estaduais conforme Resolução CGSN nº 152/2020";
    NovoDebito(valor, formaDebito, [&] { IncluirDebito(valor, formaDebito, ValidarDataVencimento(false), dados); });
}

void TnFisDPApurarBase::InserirDebito2021(double valor, int modo, int formaDebito, TnDadosDebito dados)
{
    dados.Observacao = modo == 1 ? "Tributos Federais conforme Resolução CGSN nº 158/2021"
                                 : "Parcela Correspondente ao Pagamento em Quotas conforme Resolução CGSN nº 158/2021";
    // NovoDebito gets the full value once even when two rows follow, so the check against filed
    // debits and the service apply to the whole and not to each half.
    NovoDebito(valor, formaDebito, [&] {
        if (modo == 1)
            return IncluirDebito(valor, formaDebito, ValidarDataVencimento2021(modo, 1), dados);
        // The order matters: MontaParcelas derives the second quota from the first.
        for (const int quota : {1, 2})
            IncluirDebito(MontaParcelas(valor, quota), formaDebito, ValidarDataVencimento2021(modo, quota), dados);
    });
}

// ---- writing

void TnFisDPApurarBase::ExcluirDebito()
{
    // A converted period is left alone here, and GravarDebito also stores nothing for it.
    if (sqlDeleteDebito.isEmpty() || Convertido(PeriodoDebito().first))
        return;
    // The accounting entries are found through the debits that match the condition, so they have
    // to go before the debits do. The |= keeps a true from an earlier deletion.
    Descontabilizou |= nCtrSFuncoes_U::ExcluirCtbDosDebitos(GetTabelaDebitoCtr(), AbertosDaOrigem, ChaveDosDebitos());
    ExecutarSQLDireto(sqlDeleteDebito, ChaveDosDebitos());
}

VariantList TnFisDPApurarBase::ValoresDoDebito(int64_t chave) const
{
    // The first two values belong to ORIGEMDADO and the key, which PrepararSQLDebito puts in front
    // of the listed columns.
    VariantList valores = {DaApuracao, chave};
    for (const QString &coluna : ColunasDaTabela.at(GetTabelaDebitoCtr().toUpper())) {
        // Takes the part behind "=", or the whole name if there is none: VALORREAL=ValorDebito
        // reads the field ValorDebito.
        const TField *campo = cdsDebito.FindField(coluna.section('=', -1));
        // A filled accumulation key gets the new debit key appended: "A" with key 57 is stored as
        // "A57".
        if (coluna == "CHAVEACUM" && !campo->AsString().isEmpty())
            valores.push_back(campo->AsString() + QString::number(chave));
        else
            valores.push_back(campo ? campo->AsVariant() : Variant(0));
    }
    return valores;
}

void TnFisDPApurarBase::GravarDebito()
{
    const QString tabela = GetTabelaDebitoCtr();
    if (tabela.isEmpty() || Convertido(PeriodoDebito().first))
        return;
    // Open debits are removed even if no row follows, so an assessment that comes to nothing
    // leaves none behind. Debits in another situation remain.
    ExcluirDebito();
    for (cdsDebito.First(); !cdsDebito.Eof(); cdsDebito.Next()) {
        const int64_t empresa = cdsDebito["CodigoEmpresa"].AsInteger();
        // Rows without value or without a valid company stay in cdsDebito but are not stored.
        if (cdsDebito["ValorDebito"].AsFloat() == 0 || empresa <= 0)
            continue;
        // Checked only here, so an unknown table is no error while there is nothing to store.
        if (sqlInsertDebito.isEmpty())
            throw Exception(QString("%1 não é uma tabela de débitos.").arg(tabela));
        // The key is numbered within the company. The inserting function reads the current record
        // of cdsDebito, so the cursor must not move until it is done.
        FOldChaveDebito = IncluirComProximoCodigo(tabela, ColunaChave(tabela), "CODIGOEMPRESA = :EMPRESA", {empresa},
                                                  [this](int64_t chave) { ExecutarSQLDireto(sqlInsertDebito, ValoresDoDebito(chave)); });
        AdicionarDadosDebito(FOldChaveDebito);
        // Needs the old key next to the new one, so it has to run before the field is overwritten
        // below. ChaveDebitoFed holds the key whichever table is written.
        ProcessarChaveDebito(cdsDebito["ChaveDebitoFed"].AsInteger(), FOldChaveDebito);
        TnEdicao edicao(cdsDebito);
        cdsDebito["ChaveDebitoFed"] = FOldChaveDebito;
        edicao.Post();
    }
}

}
