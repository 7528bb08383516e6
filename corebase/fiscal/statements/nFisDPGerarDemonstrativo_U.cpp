/*
 * Builds a statement in cdsDados with rows for operations and their details, and a value column
 * for each month or assessed period. Executar reads the parameters, creates the columns, loads the
 * cursors, inserts the operations and then hangs the details below them. CLASSIF ties the rows
 * together: a child extends its parent's value, so sorting puts it underneath and
 * LimparValorBranco can tell what depends on a row. Columns are found by the name that
 * NomeMesField gives a date, so the periodic variant only has to replace the columns, names and
 * dates.
 */
#include "nFisDPGerarDemonstrativo_U.h"
#include "nDateUtil.h"
#include "nFisDMControleApuracao_U.h"
#include "nFisSfuncoesCFOP_U.h"
#include "nFisSfuncoesPeriodos_U.h"
#include "nSemControles.h"
#include "nUtil.h"
#include "nUtilDB.h"

using nFisSfuncoes_U::NomeFieldMesAno;

namespace nFisDPGerarDemonstrativo_U {
namespace {

// CamposFixos is also the index of the first value column, and has to match the lists in CriarCDS
// and NovaLinha.
constexpr int CamposFixos = 7, SemReceita = 82, Deducao = 2;
// The number of the base among the parts in InserirOperacao, where 0 is the revenue and 2 the
// contribution.
constexpr char SeqDaBase[] = "1";
constexpr int Cinza = 0x808080, FundoDoTitulo = 0xF0F0F0;

/// It has lines for its base and its contribution.
bool EhEspecial(int64_t operacao)
{
    return (operacao >= 70 && operacao <= 72) || operacao == SemReceita || (operacao >= 127 && operacao <= 132);
}

}

/// The row under which details go.
struct TnFisDPGerarDemonstrativo::TnPai {
    // Copies, because the dataset moves on to other rows while the parent is still needed.
    QString Seq, Classif, Recuo;
};

TnFisDPGerarDemonstrativo::TnFisDPGerarDemonstrativo()
{
    NaoCriarTrans = true;
    nDBGrid.Ordenar = false;
    nDBGrid.AutoSizeField = "DESCRICAO";
    nDBGrid.OnDrawColumnCell = [this](const TField &coluna, TnEstiloCelula &estilo) { nDBGridDrawDataCell(coluna, estilo); };
}

void TnFisDPGerarDemonstrativo::DataModuleCreate()
{
    TnDMPowerParamGrid::DataModuleCreate();
    // Gives the dataset its fixed columns before any parameter is known; Executar calls it again
    // once the dates are read.
    CriarCDS();
}

void TnFisDPGerarDemonstrativo::nDBGridDrawDataCell(const TField &, TnEstiloCelula &estilo) const
{
    // The colours depend on the dataset's current row, not on the column. Rows without SEQ, such
    // as those of InserirLinha, get the title background unless an earlier case applies.
    const int64_t tipo = cdsDados["TIPO"].AsInteger();
    if (tipo == tlDetalhe)
        estilo.Texto = Cinza;
    else if (tipo == tlCabecalho)
        estilo.Negrito = true;
    else if (cdsDados["SEQ"].AsString().isEmpty())
        estilo.Fundo = FundoDoTitulo;
}

void TnFisDPGerarDemonstrativo::Executar()
{
    TnDMPowerParamGrid::Executar();
    LerParametros();
    const bool detalhar = Param("pDetalhar").AsBoolean();
    ValidarDataOpcao();
    CarregarCompetVersaoValidador();
    // Needs the company and dates from LerParametros, since they decide the value columns.
    CriarCDS();

    const TnSemControles semControles(cdsDados);
    CriarOperacaoFis();
    CriarTotais();
    if (detalhar) {
        CriarItems();
        CriarItemsOutras();
    }
    // Shared by all the operations, so that those without a classification are numbered on from
    // each other.
    int contador = 0;
    for (curOperacaoFis->First(); !curOperacaoFis->Eof(); curOperacaoFis->Next())
        InserirOperacao(contador);
    // Details look up their parent's row, so all operations have to be in place by now.
    if (detalhar) {
        InserirItems();
        InserirItemsOutras();
        IncluirRetencao();
    }
    IncluirNFRetido();
    // Runs after the details, which can keep a parent alive, and before the titles, which are
    // therefore never candidates for removal.
    if (ParamExists("pOcultar") && Param("pOcultar").AsBoolean())
        LimparValorBranco();
    IncluirTitulos();
    // Inserting details left the dataset sorted by CODIGO; this puts parents and children in
    // reading order.
    cdsDados.SetIndexFieldNames("CLASSIF;CODIGO;DESCRICAO");
    cdsDados.First();
}

void TnFisDPGerarDemonstrativo::LerParametros()
{
    // A parameter may be a day or a month. The field's dictionary tells which, and the message
    // begins with "Data" or "Competência" accordingly.
    const auto ehDia = [this](const char *nome) { return Param(nome).Campo.Definicao.Dicionario == "DICDATA"; };
    const auto data = [&](const char *nome, const QString &falta) {
        if (!Param(nome).AsDate())
            throw EnParam(nome, (ehDia(nome) ? "Data" : "Competência") + falta);
        return Param(nome).AsDate();
    };
    CodigoEmpresa = Param("pCodigoEmpresa").AsInteger();
    if (ParamExists("pCodigoEstab"))
        CodigoEstab = Param("pCodigoEstab").AsInteger();
    // The establishment asked for is replaced by the one that EstabDaApuracao returns for this
    // tax.
    CodigoEstab = nFisDMControleApuracao_U::EstabDaApuracao(CodigoEstab, PegarTipoImposto());
    DataInicial = data("pCompetenciaIni", " Inicial Inválida!");
    DataFinal = data("pCompetenciaFim", " Final Inválida!");
    if (!ehDia("pCompetenciaFim")) // a month is given by its first day, and means all of them
        DataFinal = EndOfTheMonth(DataFinal).Data();
    if (YearOf(DataInicial) != YearOf(DataFinal))
        throw EnParam(
            "pCompetenciaIni",
            "Devido as mudanças no programa gerador da declaração, favor visualizar o demonstrativo somente dentro do ano calendário!");
}

void TnFisDPGerarDemonstrativo::CarregarCompetVersaoValidador()
{
    // DataInicial is enough to choose by, because LerParametros has refused ranges that cross a
    // year.
    const bool antiga = YearOf(DataInicial) < 2009;
    VersaoValidador = antiga ? "DIPJ2009v2.0" : "DIPJ2010v1.0";
    CompetValidador = EncodeDate(antiga ? 2009 : 2010, 1, 1);
}

// ---- columns

std::vector<TDateTime> TnFisDPGerarDemonstrativo::Meses() const
{
    std::vector<TDateTime> meses;
    // Without a start date there are no months, and the dataset gets its fixed columns only.
    for (int i = 0; DataInicial && i < MonthsBetween(DataInicial, DataFinal); ++i)
        meses.push_back(IncMonth(DataInicial, i));
    return meses;
}

QString TnFisDPGerarDemonstrativo::NomeMesField(TDateTime data) const { return NomeFieldMesAno(data); }

void TnFisDPGerarDemonstrativo::CriarCamposValores()
{
    // The values are later written through the same NomeMesField, so both must give a date the
    // same name.
    for (const TDateTime mes : Meses())
        cdsDados.AddField(NomeMesField(mes), ftFloat);
}

void TnFisDPGerarDemonstrativo::CriarCDS()
{
    static const TFieldDef fixos[CamposFixos] = {{"CLASSIF", ftString, 15},  {"SEQ", ftString, 10},        {"ORDEM", ftInteger},
                                                 {"CODIGO", ftLargeint},     {"DESCRICAO", ftString, 150}, {"TIPO", ftSmallint},
                                                 {"CODIGOESTAB", ftLargeint}};
    // The method runs at creation and again for each execution, so the old columns have to go
    // first.
    cdsDados.LimparCampos();
    for (const TFieldDef &fixo : fixos)
        cdsDados.AddField(fixo.Name, fixo.DataType, fixo.Size).Visible = fixo.Name == "SEQ" || fixo.Name == "DESCRICAO";
    CriarCamposValores();
    cdsDados["SEQ"].DisplayLabel = "Sequência";
    cdsDados["DESCRICAO"].DisplayLabel = "Descrição";
    // The description gives way to the values: with up to eleven value columns it is 30 wide, with
    // twelve 75 - 48 = 27, and from fourteen on 20.
    cdsDados["DESCRICAO"].Definicao.DisplayWidth = std::clamp(75 - 4 * (cdsDados.FieldCount() - CamposFixos), 20, 30);
    for (int i = CamposFixos; i < cdsDados.FieldCount(); ++i) {
        TField &valor = cdsDados.Fields(i);
        valor.DisplayLabel = valor.FieldName;
        valor.DisplayFormat = "#,##0.00";
    }
    cdsDados.CreateDataSet();
}

// ---- reading

void TnFisDPGerarDemonstrativo::CriarOperacaoFis() { CarregarSQL(curOperacaoFis, GetSQLCriarOperacaoFis()); }

void TnFisDPGerarDemonstrativo::CriarTotais()
{
    QString operacoes = "CODIGOOPERACAOFIS between :pCodigoOperacaoFisInicial and :pCodigoOperacaoFisFinal";
    // The values have no names here, so they must stand in the order in which the parameters
    // appear in the SQL. That is why CodigoEstab is added last, after the optional second range.
    VariantList valores = {CodigoEmpresa, DataInicial, DataFinal, CodigoOperacaoFisInicial, CodigoOperacaoFisFinal};
    if (!DaEmpresa() && CodigoOperacaoFisInicialAux != 0) {
        operacoes += " or CODIGOOPERACAOFIS between :pCodigoOperacaoFisInicialAux and :pCodigoOperacaoFisFinalAux";
        valores.insert(valores.end(), {CodigoOperacaoFisInicialAux, CodigoOperacaoFisFinalAux});
    }
    if (!DaEmpresa())
        valores.push_back(CodigoEstab);
    // The brackets around %4 keep its "or" from letting in rows of other companies or dates.
    CarregarSQL(curTotais,
                QString("select CODIGOOPERACAOFIS, DATATOTAL %1, VALORTOTAL %2 from %3 where CODIGOEMPRESA = :pCodigoEmpresa "
                        "and DATATOTAL between :pDataInicial and :pDataFinal and (%4) %5 %6")
                    .arg(TemDados(", ", PegarCampoSeq()), TemDados(", ", PegarCampoValorTexto()), NomeTabelaTotal, operacoes,
                         DaEmpresa() ? "" : "and CODIGOESTAB = :pCodigoEstab", GetFiltroAdicional()),
                valores);
    // The same order as the keys that InserirTotais builds: operation, date and, for the parts of
    // a special operation, SEQ.
    curTotais->SetIndexFieldNames(curTotais->FindField("SEQ") ? "CODIGOOPERACAOFIS;DATATOTAL;SEQ" : "CODIGOOPERACAOFIS;DATATOTAL");
}

void TnFisDPGerarDemonstrativo::CarregarDetalhes(std::unique_ptr<TnClientDataSet> &cursor, const QString &select, const QString &data,
                                                 const QString &ordem)
{
    VariantList valores = {CodigoEmpresa, DataInicial, DataFinal, CodigoOperacaoFisInicial, CodigoOperacaoFisFinal};
    if (!DaEmpresa())
        valores.push_back(CodigoEstab);
    // The select must call its table T. The values again follow the order of the parameters in the
    // text.
    CarregarSQL(cursor,
                select
                    + " join ESTAB E on T.CODIGOEMPRESA = E.CODIGOEMPRESA and T.CODIGOESTAB = E.CODIGOESTAB "
                      "where T.CODIGOEMPRESA = :pCodigoEmpresa and T."
                    + data
                    + " between :pDataInicial and :pDataFinal "
                      "and T.CODIGOOPERACAOFIS between :pCodigoOperacaoFisInicial and :pCodigoOperacaoFisFinal"
                    + (DaEmpresa() ? "" : " and T.CODIGOESTAB = :pCodigoEstab"),
                valores);
    // With the date last, the rows of one group stand together in order of time, which
    // InserirItems relies on to fill a single line.
    cursor->SetIndexFieldNames(ordem + ';' + data);
}

void TnFisDPGerarDemonstrativo::CriarItems()
{
    CarregarDetalhes(
        curItems,
        "select T.CODIGOOPERACAOFIS, T.CODIGOCFOP, T.DATATOTAL, " + TemDados({}, PegarCampoSeq(), ", ")
            + "T.VALORTOTAL, T.CODIGOESTAB, E.APELIDOESTAB, C.DESCRCFOP from " + NomeTabelaTotalCFOP
            + " T join CFOP C on T.CODIGOEMPRESA = C.CODIGOEMPRESA and T.CODIGOESTAB = C.CODIGOESTAB and T.CODIGOCFOP = C.CODIGOCFOP",
        "DATATOTAL", "CODIGOOPERACAOFIS;CODIGOESTAB;CODIGOCFOP");
}

void TnFisDPGerarDemonstrativo::CriarItemsOutras()
{
    CarregarDetalhes(curItemsOutras,
                     "select T.CODIGOOPERACAOFIS, T.DATALCTOFIS, T.VALOROUTRAOPERACAOFIS, T.CODIGOESTAB, T.OBSERVOUTRAOPERACAOFIS, "
                     "E.APELIDOESTAB, T.TIPOOPERACAO, T.VALOROUTRAOPERACAOFIS3 from OUTRAOPERACAOFIS T",
                     "DATALCTOFIS", "TIPOOPERACAO;CODIGOOPERACAOFIS;CODIGOESTAB");
}

void TnFisDPGerarDemonstrativo::DestruirCursor()
{
    for (auto *cursor : {&curOperacaoFis, &curTotais, &curItems, &curItemsOutras})
        cursor->reset();
}

// ---- rows

/// It stays in edition.
void TnFisDPGerarDemonstrativo::NovaLinha(const QString &classif, const QString &seq, const Variant &codigo, const QString &descricao,
                                          TnTipoLinha tipo, const Variant &estab)
{
    cdsDados.Append();
    // In the order of the fixed columns; ORDEM stays empty. The caller adds its values and posts.
    const Variant valores[CamposFixos] = {classif, seq, {}, codigo, descricao, tipo, estab};
    for (int i = 0; i < CamposFixos; ++i)
        cdsDados.Fields(i) = valores[i];
}

void TnFisDPGerarDemonstrativo::InserirLinha(const QString &texto)
{
    // The title takes the CLASSIF of the row the dataset stands on, read before the append leaves
    // that row.
    NovaLinha(cdsDados["CLASSIF"].AsString(), {}, {}, texto, tlTitulo);
    cdsDados.Post();
}

QString TnFisDPGerarDemonstrativo::PegarValorSeq(const QString &classificacao, int &contador) const
{
    // The counter moves only for operations without a classification, giving 01, 02 and so on.
    // Others use their last three characters, so one ending in " 07" gives "07".
    return classificacao.isEmpty() ? FormatFloat("00", ++contador) : classificacao.right(3).trimmed();
}

void TnFisDPGerarDemonstrativo::InserirOperacao(int &contador)
{
    static constexpr const char *partes[] = {" - Receita", " - Base de Cálculo", " - Contribuição"};
    const TnClientDataSet &operacao = *curOperacaoFis;
    const int64_t codigo = operacao["CODIGOOPERACAOFIS"].AsInteger();
    const bool especial = EhEspecial(codigo);
    const TField *ordem = especial ? nullptr : operacao.FindField("ORDEM");
    // Padding makes text sort like numbers: 70 becomes "1.00070", ahead of 128 as "1.00128". ORDEM
    // replaces the code where the query supplies it, except for special operations.
    const QString classif = "1." + FormatFloat("00000", double(ordem ? ordem->AsInteger() : codigo));
    const QString seq = PegarValorSeq(operacao["CLASSIFOPERACAOFIS"].AsString(), contador);

    NovaLinha(classif, seq, codigo, operacao["DESCROPERACAOFIS"].AsString(), especial || ColocarEmNegrito(codigo) ? tlCabecalho : tlValor);
    // The heading of a special operation has no values of its own; its parts below carry them.
    if (!especial)
        InserirTotais(codigo);
    cdsDados.Post();
    // Operation 70 gets "1.00070.02" for its base and "1.00070.03" for its contribution, and ".01"
    // for the revenue only if DemonstraReceita is set. Operation 82 never shows a revenue. The
    // part's number is also the SEQ by which its totals are found.
    for (int parte = DemonstraReceita && codigo != SemReceita ? 0 : 1; especial && parte < std::ssize(partes); ++parte) {
        NovaLinha(classif + QString(".0%1").arg(parte + 1), seq, codigo, partes[parte], tlValor);
        InserirTotais(codigo, QString::number(parte));
        cdsDados.Post();
    }
}

bool TnFisDPGerarDemonstrativo::PodeInserirNegativo(int64_t operacao, double valor)
{
    // For the listed operations zero and negative totals are shown; for the others their cell
    // stays empty.
    return valor > 0 || InIntArray(operacao, {60, 232, 281, 428, 448, 1608});
}

void TnFisDPGerarDemonstrativo::InserirTotal(int64_t operacao, const VariantList &chave)
{
    const TDateTime data = chave[1].AsDateTime();
    // A missing total leaves the cell null rather than 0, and LimparValorBranco takes null as the
    // sign of an empty cell.
    if (!TemColuna(data) || !curTotais->FindKey(chave))
        return;
    if (const double valor = curTotais->FieldByName("VALORTOTAL").AsFloat(); PodeInserirNegativo(operacao, valor))
        cdsDados[NomeMesField(data)] = valor;
}

void TnFisDPGerarDemonstrativo::InserirTotais(int64_t operacao)
{
    for (const TDateTime data : DatasDosTotais())
        InserirTotal(operacao, {operacao, data});
}

void TnFisDPGerarDemonstrativo::InserirTotais(int64_t operacao, const QString &seq)
{
    for (const TDateTime data : DatasDosTotais())
        InserirTotal(operacao, {curOperacaoFis->FieldByName("CODIGOOPERACAOFIS").AsInteger(), data, seq});
}

/// None for an operation without a row, whose details are left out.
auto TnFisDPGerarDemonstrativo::ProcurarPai(int64_t operacao) -> std::optional<TnPai>
{
    // Searches by CODIGO, so the caller must have sorted the dataset with that field first.
    if (!cdsDados.FindKey({operacao}))
        return {};
    const QString classif = cdsDados["CLASSIF"].AsString(), seq = cdsDados["SEQ"].AsString();
    // For a special operation the details go below its base, ".02", and are indented.
    return EhEspecial(operacao) ? TnPai{seq, classif + ".02", "    "} : TnPai{seq, classif, {}};
}

void TnFisDPGerarDemonstrativo::InserirItems()
{
    cdsDados.SetIndexFieldNames("CODIGO;CLASSIF");
    std::optional<TnPai> pai;
    std::array<int64_t, 3> anterior{};
    TnClientDataSet &item = *curItems;
    const TField *seq = item.FindField("SEQ");
    for (item.First(); !item.Eof(); item.Next()) {
        const TDateTime data = item["DATATOTAL"].AsDateTime();
        const std::array grupo{item["CODIGOOPERACAOFIS"].AsInteger(), item["CODIGOESTAB"].AsInteger(), item["CODIGOCFOP"].AsInteger()};
        // The details of a contribution stand below its base.
        if (!TemColuna(data) || (seq && EhEspecial(grupo[0]) && seq->AsString() != SeqDaBase))
            continue;
        // Groups are remembered even when they have no parent, so their other rows are skipped
        // without another search. Rows filtered out above never open a group, so a group with
        // nothing to show gets no line.
        const bool novo = std::exchange(anterior, grupo) != grupo;
        if (novo)
            pai = ProcurarPai(grupo[0]);
        if (!pai)
            continue;
        if (novo) {
            NovaLinha(pai->Classif + ".1", pai->Seq + ".01", grupo[0],
                      pai->Recuo + item["APELIDOESTAB"].AsString() + " - " + nFisSfuncoes_U::FormatarCFOP(item["CODIGOCFOP"].AsString())
                          + ' ' + item["DESCRCFOP"].AsString(),
                      tlDetalhe, grupo[1]);
            cdsDados.Post();
        }
        if (const double valor = item["VALORTOTAL"].AsFloat(); valor != 0) {
            // The dataset still stands on the group's line, because nothing moves it until the
            // next group; each further month is added to that same line.
            cdsDados.Edit();
            cdsDados[NomeMesField(data)] = valor;
            cdsDados.Post();
        }
    }
}

void TnFisDPGerarDemonstrativo::InserirItemsOutras()
{
    cdsDados.SetIndexFieldNames("CODIGO;CLASSIF");
    std::optional<TnPai> pai;
    std::array<int64_t, 2> anterior{};
    TnClientDataSet &item = *curItemsOutras;
    for (item.First(); !item.Eof(); item.Next()) {
        const std::array grupo{item["CODIGOOPERACAOFIS"].AsInteger(), item["CODIGOESTAB"].AsInteger()};
        // Each entry gets a line of its own here, as its remark may differ; the group only saves
        // searching for the same parent again.
        if (std::exchange(anterior, grupo) != grupo)
            pai = ProcurarPai(grupo[0]);
        const TDateTime data = item["DATALCTOFIS"].AsDateTime();
        TField *coluna = cdsDados.FindField(PegarColunaOutraOperacao(data));
        if (!pai || !coluna || !TemColuna(data))
            continue;
        const QString observacao = item["OBSERVOUTRAOPERACAOFIS"].AsString();
        NovaLinha(pai->Classif + ".1", pai->Seq + ".01", grupo[0],
                  (item["TIPOOPERACAO"].AsInteger() == Deducao ? "(-) " : "") + pai->Recuo + item["APELIDOESTAB"].AsString() + " - "
                      + (observacao.isEmpty() ? "Outras Operações" : observacao),
                  tlDetalhe, grupo[1]);
        *coluna = item["VALOROUTRAOPERACAOFIS"].AsVariant();
        cdsDados.Post();
    }
}

void TnFisDPGerarDemonstrativo::LimparValorBranco()
{
    // Rows are only collected in the first pass, since deleting them would disturb the walk and it
    // is not yet known which children stay.
    std::vector<std::pair<TnClientDataSet::TBookmark, QString>> vazias;
    QStringList ficam;
    cdsDados.ForEach([&] {
        // A row with an establishment is a detail and always stays. Any other needs the consent of
        // one of the two rules and no value in any column; a 0 counts as a value.
        bool vazia = cdsDados["CODIGOESTAB"].IsNull() && (ValidarSeqLimpar() || ValidarLinhaLimpar(cdsDados["CODIGO"].AsInteger()));
        for (int i = CamposFixos; vazia && i < cdsDados.FieldCount(); ++i)
            vazia = cdsDados.Fields(i).IsNull();
        const QString classif = cdsDados["CLASSIF"].AsString();
        if (vazia)
            vazias.emplace_back(cdsDados.GetBookmark(), classif + '.');
        else
            ficam << classif;
    });
    // "1.00070" stays as long as a remaining row starts with "1.00070.". The final dot keeps a row
    // with the very same CLASSIF from counting as its child.
    for (const auto &[linha, abaixo] : vazias)
        if (std::ranges::none_of(ficam, [&](const QString &outra) { return outra.startsWith(abaixo); }) && cdsDados.GotoBookmark(linha))
            cdsDados.Delete();
}

}

namespace nFisDPGerarDemonstrativoPeriodo_U {

static QString NomeDoPeriodo(TDateTime de, TDateTime ate)
{
    static constexpr struct {
        int Primeiro, Ultimo; ///< days; 0 is any
        const char *Prefixo;
    } partes[] = {{1, 15, "1ª Qui. "}, {16, 0, "2ª Qui. "}, {1, 10, "1º Dec. "}, {11, 0, "2º Dec. "}, {21, 0, "3º Dec. "}};
    // The first match wins: 1 to 15 is a fortnight, 1 to 10 a ten-day period, and a start on the
    // 16th needs no particular end. The whole month from 1 to 31 matches nothing and gets the
    // plain month name.
    for (const auto &parte : partes)
        if (DayOf(de) == parte.Primeiro && (parte.Ultimo == 0 || DayOf(ate) == parte.Ultimo))
            return parte.Prefixo + NomeFieldMesAno(de);
    return NomeFieldMesAno(de);
}

void TnFisDPGerarDemonstrativoPeriodo::CriarCamposValores()
{
    periodos.clear();
    // The dataset is also created before a company is chosen; then there is nothing to query, and
    // the periods of an earlier run are already gone.
    if (!CodigoEmpresa)
        return;
    // Grouping gives one column for each start date, with the latest end where several are stored.
    // The order by date is also the order of the columns.
    const auto apurados = ExecutarSQL("select DATAINICIAL, max(DATAFINAL) from PERIODOAPURADOFIS where CODIGOEMPRESA = :pCodigoEmpresa "
                                      "and CODIGOESTAB = :pCodigoEstab and TIPOIMPOSTO = :pTipoImposto "
                                      "and DATAINICIAL between :pDataInicial and :pDataFinal group by DATAINICIAL order by DATAINICIAL",
                                      {CodigoEmpresa, CodigoEstab, PegarTipoImposto(), DataInicial, DataFinal});
    for (; !apurados->Eof(); apurados->Next()) {
        const TDateTime de = apurados->Fields(0).AsDateTime(), ate = apurados->Fields(1).AsDateTime();
        QString nome = NomeDoPeriodo(de, ate);
        // Column names must be unique: the first week of a month keeps the plain name, and one
        // that starts on the 8th gets " (08)".
        if (cdsDados.FindField(nome)) // weeks
            nome += FormatDateTime(" (dd)", de);
        periodos.push_back({de, ate, nome});
        cdsDados.AddField(nome, ftFloat);
    }
}

auto TnFisDPGerarDemonstrativoPeriodo::Periodo(TDateTime data) const -> const TnColuna *
{
    // Searched from the end, so that where periods overlap the one that starts later wins. Both
    // end days belong to the period.
    const auto periodo = std::find_if(periodos.rbegin(), periodos.rend(), [=](const TnColuna &p) { return p.De <= data && data <= p.Ate; });
    return periodo == periodos.rend() ? nullptr : &*periodo;
}

QString TnFisDPGerarDemonstrativoPeriodo::NomeMesField(TDateTime data) const
{
    const TnColuna *periodo = Periodo(data);
    // The month's name is only a fallback for dates outside the periods; InserirTotal and
    // InserirItems ask TemColuna before they write.
    return periodo ? periodo->Nome : NomeFieldMesAno(data);
}

std::vector<TDateTime> TnFisDPGerarDemonstrativoPeriodo::DatasDosTotais() const
{
    // Totals are looked up by exact date, so in this variant a total is found only when its
    // DATATOTAL is the first day of a period.
    std::vector<TDateTime> datas;
    for (const TnColuna &periodo : periodos)
        datas.push_back(periodo.De);
    return datas;
}

}
