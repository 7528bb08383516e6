/*
 * Builds and runs the statements that supply the chart of accounts, the previous balances and the
 * movement. Small functions each give a piece of SQL, and three repositories combine them for
 * reais, for a currency converted later and for the functional currency. The shared base picks the
 * statement, runs it, and then subtracts from the dataset what the origin filter selects. A
 * balance and its reduction must be split by the same columns, or the subtraction would miss its
 * row. Conditions are joined as text that starts with " and ", so they must follow a where.
 */
#include "nCtbRepositorioSaldoCtb_U.h"
#include "nCtbRotinas.h"
#include "nDateUtil.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nCtbRotinas;

namespace nCtbRepositorioSaldoCtb_U {

namespace {

using Base = TnCtbRepositorioSaldoCtbBase;
using Parans = TnParansSaldoCtb;

// ---- pieces of statements

/// What parts an account's rows.
struct TnQuebra {
    bool Estab, Dia;
    // The arguments let one list serve twice: with aliases in the select, as in "CONTACTBDEB
    // CONTACTB", and without them in the group by. {true, false} gives "CONTACTB, CODIGOESTAB".
    QString Colunas(const QString &conta = "CONTACTB", const QString &data = "DATASALDO") const
    {
        return conta + (Estab ? ", CODIGOESTAB" : "") + (Dia ? ", " + data : "");
    }
};
constexpr TnQuebra PorEstabEDia{true, true};

// Without related establishments CODIGOESTAB isn't selected, and the amounts of all chosen
// establishments come summed together.
TnQuebra PorConta(const Parans &p) { return {p.RelacionarFilial, false}; }
TnQuebra PorDia(const Parans &p) { return {p.RelacionarFilial, true}; }

QString Antes(const QString &coluna, TDateTime data) { return " and " + coluna + " < " + ValorParaSQL(data.Data(), ftDate); }

QString Entre(const QString &coluna, TDateTime de, TDateTime ate)
{
    return " and " + coluna + " between " + ValorParaSQL(de.Data(), ftDate) + " and " + ValorParaSQL(ate.Data(), ftDate);
}

QString NoPeriodo(const QString &coluna, const Parans &p) { return Entre(coluna, p.DataInicial, p.DataFinal); }
// For a start on 15/03 this covers 01/03 to 14/03. For a start on the 1st the range is reversed
// and matches nothing.
QString NoInicioDoMes(const QString &coluna, const Parans &p) { return Entre(coluna, StartOfTheMonth(p.DataInicial), p.DataInicial - 1); }
QString NaMoeda(const Parans &p) { return " and CODIGOMOEDA = " + ValorParaSQL(p.CodigoMoeda); }

QString Onde(const Parans &p)
{
    // Supplies the where that the conditions appended by callers rely on.
    return " where CODIGOEMPRESA = " + ValorParaSQL(p.CodigoEmpresa) + Base::GetFiltroTipoLancamento(p) + Base::GetFiltroEstabInclusion(p);
}

QString Somar(TnQuebra quebra, const QString &origem)
{
    return "select " + quebra.Colunas() + ", SUM(VALORDEB) VALORDEB, SUM(VALORCRED) VALORCRED from " + origem + " group by "
        + quebra.Colunas();
}

QString SomarUniao(TnQuebra quebra, const QString &uniao)
{
    // An empty union gives an empty statement, which Reduzir takes as nothing to subtract. The
    // alias is needed because SQL Server demands a name for a derived table.
    return uniao.isEmpty() ? QString() : Somar(quebra, "(" + uniao + ") aliasmssql");
}

QString DaTabela(const Parans &p, TnQuebra quebra, const QString &tabela, const QString &condicao)
{
    return Somar(quebra, tabela + Onde(p) + Base::GetFiltroContaCtbInclusion(p, "CONTACTB") + condicao);
}

/// Whole months come from a monthly table; only the days of the first month are summed one by one.
QString MesesEDias(const Parans &p, const QString &mensal, const QString &condicao, const QString &dias)
{
    // For a start on 15/03, the monthly table gives what is dated before 01/03, and dias gives
    // 01/03 to 14/03. It has to be union all: a plain union would drop one of two equal rows, and
    // its amount with it.
    const QString meses = DaTabela(p, PorConta(p), mensal, condicao + Antes("DATASALDO", StartOfTheMonth(p.DataInicial)));
    return Base::CompetenciaEhDiaPrimeiro(p.DataInicial) ? meses : SomarUniao(PorConta(p), meses + " union all " + dias);
}

/// A table whose rows have a debit and a credit account.
struct TnPartidas {
    // Names of the table and of its date and amount columns, put into the statement as they are.
    const char *Tabela, *Data, *Valor;
};
constexpr TnPartidas EmReais{"LCTOCTB", "DATALCTOCTB", "VALORLCTOCTB"};
constexpr TnPartidas EmMoeda{"LCTOCTB", "DATALCTOCTB", "VALORLCTOMOEDA"};
constexpr TnPartidas Zeramentos{"ZERAMENTOCTBMOEDA", "DATAZERAMENTO", "VALORZERAMENTO"};

QString DasPartidas(const Parans &p, TnQuebra quebra, const TnPartidas &partidas, const QString &condicao)
{
    // Each entry is read once for each side: 100 debited to A and credited to B gives A a debit of
    // 100 with credit 0, and B a debit of 0 with credit 100. A side without an account is left
    // out. An account used on both sides has two rows, so callers must sum the union again. The
    // cast gives the zero column a numeric type like that of the sums it is united with.
    const QString soma = QString("sum(%1)").arg(partidas.Valor), zero = "cast(0 as Numeric(14,2))";
    const auto lado = [&](const QString &conta, const QString &debito, const QString &credito) {
        return "select " + quebra.Colunas(conta + " CONTACTB", partidas.Data + QString(" DATASALDO")) + ", " + debito + " VALORDEB, "
            + credito + " VALORCRED from " + partidas.Tabela + Onde(p) + condicao + Base::GetFiltroHistoricoInclusion(p)
            + Base::GetFiltroContaCtbInclusion(p, conta) + " and " + conta + " is not null group by "
            + quebra.Colunas(conta, partidas.Data);
    };
    return lado("CONTACTBDEB", soma, zero) + " union all " + lado("CONTACTBCRED", zero, soma);
}

// ---- the entry filter

TnFiltroLctoCtb FiltroEmVigor(const Parans &p)
{
    // A filter in the parameters wins over the active one and takes the period of the balance as
    // its dates; the active one brings its own.
    return p.FiltroLctoAtivo.isEmpty() ? CarregarFiltroLctoCtbAtivo() : TnFiltroLctoCtb{p.DataInicial, p.DataFinal, p.FiltroLctoAtivo};
}

QStringList Origens(const Parans &p)
{
    QStringList origens = SepararNomes(FiltroEmVigor(p).Origens);
    // Blank names are dropped, so a filter made up only of separators has no origins and Reduz
    // answers false.
    origens.removeAll("");
    return origens;
}

bool Reduz(const Parans &p)
{
    return p.ConsiderarFiltroLctoCtb && (FiltroLctoCtbAtivo() || !p.FiltroLctoAtivo.isEmpty()) && !Origens(p).isEmpty();
}

QString SeFiltrar(const Parans &p, bool filtrar) { return filtrar ? Base::GetFiltroOrigemLctoCtb(p) : QString(); }

/// An account without a balance row gets one with negative values.
void Reduzir(TnClientDataSet &saldos, TnQuebra quebra, const QString &sql)
{
    if (sql.isEmpty())
        return;
    const auto reducao = ExecutarSQL(sql);
    const QStringList colunas = quebra.Colunas().split(", ");
    // FindKey searches by this index, so chave must be built in the same column order. At the end
    // the index is dropped and the cursor goes back to the first row, where callers start reading.
    saldos.SetIndexFieldNames(colunas.join(';'));
    for (; !reducao->Eof(); reducao->Next()) {
        VariantList chave;
        for (const QString &coluna : colunas)
            chave.push_back((*reducao)[coluna].AsVariant());
        if (saldos.FindKey(chave)) {
            saldos.Edit();
        } else {
            saldos.Append();
            for (const QString &coluna : colunas)
                saldos[coluna] = (*reducao)[coluna];
        }
        // A balance of 500 with 120 to subtract becomes 380. In an appended row the empty amount
        // reads as 0 and gives -120.
        for (const char *valor : {"VALORDEB", "VALORCRED"})
            saldos[valor] = saldos[valor].AsFloat() - (*reducao)[valor].AsFloat();
        saldos.Post();
    }
    saldos.SetIndexFieldNames({});
    saldos.First();
}

// ---- the chart

QString Livros(const Parans &p)
{
    // 'LN' is in each list; ntsSocietario and ntsFiscal add one more to it.
    return p.TipoSaldoCtb == ntsSocietario ? "('LN', 'LS')" : p.TipoSaldoCtb == ntsFiscal ? "('LN', 'LF')" : "('LN')";
}

QString SqlContas(const Parans &p)
{
    const QString empresa = ValorParaSQL(p.CodigoEmpresa);
    // A missing translation falls back on the chart's own description. The column is called
    // DESCRCONTA either way, so readers needn't know the language.
    const QString descricao = p.CodigoIdioma == 0 ? QString("P.DESCRCONTA")
                                                  : "coalesce((select I.DESCRCONTA from PLANOESPECIDIOMA I where I.CODIGOEMPRESA = "
            + empresa + " and I.CONTACTB = P.CONTACTB and I.CODIGOIDIOMA = " + ValorParaSQL(p.CodigoIdioma) + "), P.DESCRCONTA) DESCRCONTA";
    return "select P.CONTACTB, P.TIPOCONTA, P.CLASSIFCONTA, " + descricao
        + ", P.TIPOCONTACALC, P.TIPOCOTACAO, P.APELIDOCONTA from PLANOESPEC P where P.CODIGOEMPRESA = " + empresa;
}

QString GetSqlPlanoEspec(const Parans &p)
{
    // The two filters widen the choice: an account that matches either is taken. The parentheses
    // keep that "or" from escaping the company condition.
    QString escolhidas = FilterInterval("P.CONTACTB", p.ContaCtb);
    Add(escolhidas, FilterInterval("P.CLASSIFCONTA", p.ClassifConta, false, ntiTexto), " or ");
    return SqlContas(p) + TemDados(" and (", escolhidas, ")")
        + (p.ConsiderarEntraBalanco ? TemDados(" and ", MontarFiltroContaBalanco(p.CodigoEmpresa, {})) : QString());
}

QString GetSqlPlanoEspecSub(const Parans &p)
{
    // A :pTipoConta of 1 leaves title accounts out, and 0 lets them through. The comparison with
    // ntsFiscal relies on the enum placing ntsSocietario and ntsFiscal before the other kinds.
    return SqlContas(p) + " and " + SqlNoGrupo("P.CLASSIFCONTA", ":pClassifConta") + " and P.TIPOCONTA <> :pTipoConta"
        + (p.TipoSaldoCtb <= ntsFiscal ? " and P.TIPOCONTROLECONTABIL in " + Livros(p) : QString());
}

void MontarPlano(TnClientDataSet &plano, Parans &p)
{
    const auto contas = ExecutarSQL(GetSqlPlanoEspec(p));
    plano.nLogChanges = false;
    // The dataset takes its fields from the query, so that incluir can copy by position. That
    // holds for the accounts below a title too, since both statements take their columns from
    // SqlContas.
    for (int i = 0; i < contas->FieldCount(); ++i) {
        const TField &campo = contas->Fields(i);
        plano.FieldDefs.push_back({campo.FieldName, campo.DataType, campo.Size, campo.DecimalCount});
    }
    plano.CreateDataSet();
    plano.SetIndexFieldNames("CONTACTB");

    const bool escolha = !p.ContaCtb.isEmpty() || !p.ClassifConta.isEmpty();
    const auto incluir = [&](TnClientDataSet &origem, bool listar) {
        const auto &conta = origem.PegarMapper<TnMapPlanoEspec>();
        // Raised even for an account that isn't listed. Without a filter calculated accounts are
        // allowed, and the flag stays false.
        p.PossuiContaCalculada |= escolha && conta.TIPOCONTACALC.AsInteger() == 2;
        // Overlapping groups bring in the same account more than once, as when both 1 and 1.1 are
        // chosen. The lookup on the CONTACTB index keeps the first.
        if (!listar || plano.FindKey({conta.CONTACTB.AsVariant()}))
            return;
        plano.Append();
        for (int i = 0; i < plano.FieldCount(); ++i)
            plano.Fields(i) = origem.Fields(i);
        plano.Post();
    };
    std::unique_ptr<TnClientDataSet> abaixo;
    for (const auto &conta = contas->PegarMapper<TnMapPlanoEspec>(); !contas->Eof(); contas->Next()) {
        const int64_t tipo = conta.TIPOCONTA.AsInteger();
        // A title that isn't to be totalled is not listed, but under a filter it still brings in
        // the accounts below it. Without a filter those accounts are already in the main query, so
        // no further search is made.
        incluir(*contas, tipo == 2 || (tipo == 1 && p.TotalizarSintetica));
        if (tipo != 1 || !escolha)
            continue;
        CarregarSQL(abaixo, GetSqlPlanoEspecSub(p), {conta.CLASSIFCONTA.AsString(), p.TotalizarSintetica ? 0 : 1});
        abaixo->ForEach([&] { incluir(*abaixo, true); });
    }
    plano.First();
}

}

// ---- the base

QString Base::GetFiltroTipoLancamento(const Parans &p) { return " and TIPOLANCAMENTO in " + Livros(p) + " "; }

QString Base::GetFiltroEstabInclusion(const Parans &p) { return FilterInterval("CODIGOESTAB", p.CodigoEstab, true); }

QString Base::GetFiltroContaCtbInclusion(const Parans &p, const QString &coluna)
{
    return FilterInterval(coluna, p.ContaCtbInclusion, true);
}

QString Base::GetFiltroHistoricoInclusion(const Parans &p)
{
    // "-1" stands for no filter by history, and the callers test for the empty text to choose
    // their statement.
    return p.CodigoHistCtb == "-1" ? QString() : FilterInterval("CODIGOHISTCTB", p.CodigoHistCtb, true);
}

QString Base::GetFiltroDataImplSaldoCtb(const Parans &p, const QString &coluna)
{
    // Strictly after the date, because the implanted balance already contains its own day.
    return p.DataImplSaldoCtb ? " and " + coluna + " > " + ValorParaSQL(p.DataImplSaldoCtb.Data(), ftDate) + " " : QString();
}

QString Base::GetFiltroOrigemLctoCtb(const Parans &p)
{
    const TnFiltroLctoCtb filtro = FiltroEmVigor(p);
    // The dates apply to DATALCTOCTB, so this condition fits only statements over LCTOCTB. Joined
    // to a statement's own dates, it leaves the days common to both.
    return Entre("DATALCTOCTB", filtro.DataInicial, filtro.DataFinal)
        + FilterInterval("CODIGOORIGLCTOCTB", Origens(p).join(';'), true, ntiTexto) + " ";
}

std::unique_ptr<TnClientDataSet> Base::CriarMovSaldoCtbAnterior(const Parans &p) const
{
    // A history filter switches to the statement that can tell histories apart. Without one, kinds
    // beyond ntsFiscal have no balance here, and null tells the caller to read nothing.
    const bool porHistorico = !GetFiltroHistoricoInclusion(p).isEmpty();
    if (!porHistorico && p.TipoSaldoCtb > ntsFiscal)
        return nullptr;
    // The false asks for the amounts in full; the entries that the filter selects are subtracted
    // afterwards.
    auto saldos = ExecutarSQL(porHistorico ? GetSqlSaldoCtbAnteriorOri(p, false) : GetSqlSaldoCtbAnterior(p));
    if (Reduz(p))
        ReduzirLctoCtbAnteriorOri(*saldos, p);
    return saldos;
}

std::unique_ptr<TnClientDataSet> Base::CriarMovSaldoCtbAtual(const Parans &p) const
{
    const bool porHistorico = !GetFiltroHistoricoInclusion(p).isEmpty();
    if (!porHistorico && p.TipoSaldoCtb > ntsFiscal)
        return nullptr;
    // Works like the previous balance, but with a row for each day, so the reduction is matched by
    // day as well.
    auto saldos = ExecutarSQL(porHistorico ? GetSqlLctoCtbAtualOri(p, false) : GetSqlSaldoCtbAtual(p));
    if (Reduz(p))
        ReduzirLctoCtbAtualOri(*saldos, p);
    return saldos;
}

void Base::ReduzirLctoCtbAnteriorOri(TnClientDataSet &saldos, const Parans &p) const
{
    Reduzir(saldos, PorConta(p), GetSqlReduzirOrigemSaldoAnterior(p));
}

void Base::ReduzirLctoCtbAtualOri(TnClientDataSet &saldos, const Parans &p) const
{
    Reduzir(saldos, PorDia(p), GetSqlLctoCtbAtualOri(p, true));
}

std::unique_ptr<TnClientDataSet> Base::CriarPlanoEspec(Parans &p) const
{
    auto plano = std::make_unique<TnClientDataSet>();
    // Reset here because MontarPlano only ever raises it; parameters used a second time would keep
    // the old answer.
    p.PossuiContaCalculada = false;
    try {
        MontarPlano(*plano, p);
    } catch (const std::exception &erro) {
        throw Exception("Problema durante a criação da estrutura do Plano de Contas!\r\nMensagem Original: " + MensagemDe(erro));
    }
    return plano;
}

// ---- reais

QString TnCtbRepositorioSaldoCtb::GetSqlSaldoCtbAnterior(const Parans &p) const
{
    return MesesEDias(p, "SALDOCTBMENSAL", {}, DaTabela(p, PorConta(p), "SALDOCTB", NoInicioDoMes("DATASALDO", p)));
}

QString TnCtbRepositorioSaldoCtb::GetSqlSaldoCtbAnteriorOri(const Parans &p, bool) const
{
    // The days of the first month come from the entries, under the same history condition as the
    // monthly table, so the two parts of the union agree.
    return MesesEDias(p, "SALDOCTBMENSALHIST", GetFiltroHistoricoInclusion(p), GetSqlLctoCtbAnterior(p));
}

QString TnCtbRepositorioSaldoCtb::GetSqlLctoCtbAnterior(const Parans &p) const
{
    return DasPartidas(p, PorConta(p), EmReais, NoInicioDoMes("DATALCTOCTB", p));
}

QString TnCtbRepositorioSaldoCtb::GetSqlSaldoCtbAtual(const Parans &p) const
{
    return DaTabela(p, PorDia(p), "SALDOCTB", NoPeriodo("DATASALDO", p));
}

QString TnCtbRepositorioSaldoCtb::GetSqlLctoCtbAtualOri(const Parans &p, bool filtrar) const
{
    return SomarUniao(PorDia(p), DasPartidas(p, PorDia(p), EmReais, NoPeriodo("DATALCTOCTB", p) + SeFiltrar(p, filtrar)));
}

QString TnCtbRepositorioSaldoCtb::GetSqlReduzirOrigemSaldoAnterior(const Parans &p) const
{
    // Goes through the entries from the beginning without the monthly tables, because the filter
    // needs the origin of each entry.
    return SomarUniao(PorConta(p), DasPartidas(p, PorConta(p), EmReais, Antes("DATALCTOCTB", p.DataInicial) + GetFiltroOrigemLctoCtb(p)));
}

// ---- another currency

QString TnCtbRepositorioSaldoCtbMoeda::GetSqlSaldoCtbAnterior(const Parans &p) const
{
    // Split by establishment and day whatever the parameters say, since the caller converts each
    // day at its own quotation and compares it with the implantation date of the establishment.
    return DaTabela(p, PorEstabEDia, "SALDOCTB", Antes("DATASALDO", p.DataInicial) + GetFiltroDataImplSaldoCtb(p, "DATASALDO"))
        + " order by " + PorEstabEDia.Colunas();
}

QString TnCtbRepositorioSaldoCtbMoeda::GetSqlSaldoCtbAnteriorOri(const Parans &p, bool filtrar) const
{
    const QString condicao = Antes("DATALCTOCTB", p.DataInicial) + GetFiltroDataImplSaldoCtb(p, "DATALCTOCTB") + SeFiltrar(p, filtrar);
    return SomarUniao(PorEstabEDia, DasPartidas(p, PorEstabEDia, EmReais, condicao));
}

void TnCtbRepositorioSaldoCtbMoeda::ReduzirLctoCtbAnteriorOri(TnClientDataSet &saldos, const Parans &p) const
{
    // Overrides the base so as to subtract by establishment and day, as this repository's previous
    // balance is split; the base would look rows up by a coarser key.
    Reduzir(saldos, PorEstabEDia, GetSqlSaldoCtbAnteriorOri(p, true));
}

QString TnCtbRepositorioSaldoCtbMoeda::GetSqlImpSaldoCtb(const Parans &p) const
{
    // There is no condition on currency or date, because the caller picks among the rows by both.
    return "select CODIGOESTAB, CODIGOMOEDA, CONTACTB, DATASALDO, NATUREZASALDO, VALORSALDO from IMPLSALDOCTB" + Onde(p)
        + GetFiltroContaCtbInclusion(p, "CONTACTB") + " order by CODIGOESTAB, CODIGOMOEDA, CONTACTB";
}

std::unique_ptr<TnClientDataSet> TnCtbRepositorioSaldoCtbMoeda::CriarMovImpSaldoCtb(const Parans &p) const
{
    return ExecutarSQL(GetSqlImpSaldoCtb(p));
}

// ---- the functional currency

using Funcional = TnCtbRepositorioSaldoCtbMoedaFuncional;

QString Funcional::GetSqlSaldoCtbAnterior(const Parans &p) const
{
    // Both halves need NaMoeda, as these tables hold a currency code and amounts of different
    // currencies would otherwise be added together.
    return MesesEDias(p, "SALDOCTBMOEDAMENSAL", NaMoeda(p),
                      DaTabela(p, PorConta(p), "SALDOCTBMOEDA", NaMoeda(p) + NoInicioDoMes("DATASALDO", p)));
}

QString Funcional::GetSqlSaldoCtbAtual(const Parans &p) const
{
    return DaTabela(p, PorDia(p), "SALDOCTBMOEDA", NaMoeda(p) + NoPeriodo("DATASALDO", p));
}

QString Funcional::GetSqlLctoCtb(const Parans &p, bool filtrar, bool noPeriodo) const
{
    // If "ZZ" is the only origin in the filter, no entry of LCTOCTB is to be subtracted, and the
    // empty text says so.
    if (filtrar && !TemFiltroOrigemDiferenteZZ(p))
        return {};
    const QString datas =
        noPeriodo ? NoPeriodo("DATALCTOCTB", p) : Antes("DATALCTOCTB", p.DataInicial) + GetFiltroDataImplSaldoCtb(p, "DATALCTOCTB");
    return DasPartidas(p, {p.RelacionarFilial, noPeriodo}, EmMoeda, datas + SeFiltrar(p, filtrar));
}

QString Funcional::GetSqlZeramentoMoedaFuncional(const Parans &p, bool filtrar, bool noPeriodo) const
{
    // Origin "ZZ" selects the rows of ZERAMENTOCTBMOEDA. Without it in the filter they aren't
    // subtracted, while an unfiltered reading always includes them.
    if (filtrar && !TemFiltroOrigemZZ(p))
        return {};
    const QString datas = noPeriodo ? NoPeriodo("DATAZERAMENTO", p) : Antes("DATAZERAMENTO", p.DataInicial);
    return DasPartidas(p, {p.RelacionarFilial, noPeriodo}, Zeramentos, datas + (filtrar ? GetFiltroExternalData(p) : QString()));
}

QString Funcional::Movimentos(const Parans &p, bool filtrar, bool noPeriodo) const
{
    // Joins entries and zeroings, either of which can be empty when filtering. With noPeriodo the
    // rows are by day within the period; otherwise they cover what comes before it and carry no
    // day.
    QString uniao = GetSqlLctoCtb(p, filtrar, noPeriodo);
    Add(uniao, GetSqlZeramentoMoedaFuncional(p, filtrar, noPeriodo), " union all ");
    return SomarUniao({p.RelacionarFilial, noPeriodo}, uniao);
}

QString Funcional::GetSqlSaldoCtbAnteriorOri(const Parans &p, bool filtrar) const { return Movimentos(p, filtrar, false); }
QString Funcional::GetSqlLctoCtbAtualOri(const Parans &p, bool filtrar) const { return Movimentos(p, filtrar, true); }
QString Funcional::GetSqlReduzirOrigemSaldoAnterior(const Parans &p) const { return Movimentos(p, true, false); }

QString Funcional::GetFiltroExternalData(const Parans &p)
{
    const TnFiltroLctoCtb filtro = FiltroEmVigor(p);
    // The zeroing table has its own date column, so the filter's dates are applied here to
    // DATAZERAMENTO and not through GetFiltroOrigemLctoCtb.
    return Entre("DATAZERAMENTO", filtro.DataInicial, filtro.DataFinal);
}

QString Funcional::GetFiltroOrigem(const Parans &p) { return FiltroEmVigor(p).Origens; }
bool Funcional::TemFiltroOrigemZZ(const Parans &p) { return InStrArray("ZZ", Origens(p)); }
// True if some origin besides "ZZ" is present: with "ZZ" and one other, 1 < 2 holds; with "ZZ"
// alone, 1 < 1 fails, as does 0 < 0 for an empty list.
bool Funcional::TemFiltroOrigemDiferenteZZ(const Parans &p) { return Origens(p).count("ZZ") < Origens(p).size(); }

}
