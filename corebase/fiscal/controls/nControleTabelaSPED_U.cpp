/*
 * Lists the codes of the SPED tables under group headings and writes the chosen one to a field. A
 * click builds an empty list in PrepararCDSGrid, and InserirDadosCDSGrid fills it from a query
 * that is kept until its text changes or the person refreshes. The query must deliver the groups
 * together, since a heading is made wherever the group changes. In the list, GRUPOTABSPED holds
 * the code itself and CODIGOTABSPED the type derived from it.
 */
#include "nControleTabelaSPED_U.h"
#include "nControleConsulta_U.h"
#include "nFisSfuncoesCST_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nControleConsulta_U;

namespace nControleTabelaSPED_U {
namespace {

// The values are compared with TIPOREGISTRO of the table and also sort the list, so they can't be
// renumbered: a separator comes before the heading with the same ORDEM.
enum TnTipoRegistro { Separador, Cabecalho, Subtitulo, Codigo };
constexpr int FundoDoCabecalho = 0xC0DCC0;

// Has the columns that GetSQLDadosGrid selects; the two change together.
struct TnMapDados : TnMapa {
    N_CAMPO(CODIGOTABSPED);
    N_CAMPO(DESCRTABSPED);
    N_CAMPO(CODIGOTABSPEDGRUPO);
    N_CAMPO(TIPOREGISTRO);
    N_CAMPO(DESCRTABSPEDGRUPO);
    N_CAMPO(ESCRITURACAOINI);
    N_CAMPO(ESCRITURACAOFIM);
    N_CAMPO(NCMTABSPED);
    N_CAMPO(ALIQPIS);
    N_CAMPO(ALIQCOFINS);
};

QString Lista(const char *condicao, const QStringList &valores)
{
    // An empty list gives no condition at all, since "in ()" isn't valid SQL.
    return valores.isEmpty() ? QString() : QString("%1 (%2)").arg(condicao, ValorParaSQL(VariantList(valores.begin(), valores.end())));
}

}

TnControleTabelaSPED::TnControleTabelaSPED() = default;
TnControleTabelaSPED::~TnControleTabelaSPED() = default;

TField &TnControleTabelaSPED::Destino() const
{
    if (!CodigoTabelaSPED && !FrameCodTabelaSPED)
        throw Exception("É necessário informar o TnControleTabelaSPED.CodigoTabelaSPED ou TnControleTabelaSPED.FrameCodTabelaSPED!");
    // With both fields set, CodigoTabelaSPED wins.
    return CodigoTabelaSPED ? *CodigoTabelaSPED : *FrameCodTabelaSPED;
}

void TnControleTabelaSPED::CriarControleTabelaSPED()
{
    for (TField *campo : {&Destino(), FrameCodTabelaSPED})
        if (campo)
            eventos.AoClicar(*campo, [this] { nSpeedButtonTabelaSPEDClick(); });
}

QString TnControleTabelaSPED::MontarFiltroSQLDadosGrid() const
{
    // In SQL "and" binds before "or", so this reads (group and not hidden) or single code: a
    // single code is listed even if it is hidden.
    QString filtro = Lista("TS.CODIGOTABSPEDGRUPO in", grupos);
    Add(filtro, Lista("TS.CODIGOTABSPED not in", ocultos), " and ");
    Add(filtro, Lista("TS.CODIGOTABSPED in", codigos), " or ");
    return TemDados("WHERE ", filtro, " ");
}

QString TnControleTabelaSPED::GetSQLDadosGrid() const
{
    // The left join keeps codes without a period of validity, and a code with several periods gets
    // a row for each. The order by group is what InserirDadosCDSGrid relies on.
    return "select TS.CODIGOTABSPED, TS.DESCRTABSPED, TS.CODIGOTABSPEDGRUPO, TS.TIPOREGISTRO, TG.DESCRTABSPEDGRUPO, TV.ESCRITURACAOINI, "
           "TV.ESCRITURACAOFIM, TV.NCMTABSPED, TV.ALIQPIS, TV.ALIQCOFINS from TABELASPED TS "
           "join TABELASPEDGRUPO TG on TG.CODIGOTABSPEDGRUPO = TS.CODIGOTABSPEDGRUPO "
           "left join TABELASPEDVIGENCIA TV on TV.CODIGOTABSPED = TS.CODIGOTABSPED "
        + MontarFiltroSQLDadosGrid() + "order by TS.CODIGOTABSPEDGRUPO, TS.CODIGOTABSPED, TV.ESCRITURACAOINI";
}

TnClientDataSet &TnControleTabelaSPED::CarregarCDSDados()
{
    // The text of the query is the key: a change to the groups, codes or hidden ones changes it
    // and causes a new read. That frees the former dataset, so the reference returned mustn't be
    // kept.
    if (const QString sql = GetSQLDadosGrid(); !cdsDados || cdsDados->CommandText != sql)
        cdsDados = ExecutarSQL(sql);
    return *cdsDados;
}

std::unique_ptr<TnFrmListaAgrupada> TnControleTabelaSPED::PrepararCDSGrid()
{
    auto frm = std::make_unique<TnFrmListaAgrupada>("Consulta: Tabelas SPED", "CODIGOTABSPED",
                                                    "Este registro é somente para organização da consulta e não possui código válido!");
    // The drawing handler keeps a reference to this field, which belongs to the list, as the
    // handler does.
    const TField &tipo = frm->Coluna("TIPOREGISTRO", ftSmallint);
    frm->Coluna("GRUPOTABSPED", ftString, 40, "Grupo", 25);
    frm->Coluna("DESCRICAO", ftString, 4000, "Descrição", 60);
    frm->Coluna("CODIGOTABSPED", ftString, 20, "Código", 15);
    frm->Coluna("NCMTABSPED", ftString, 300, "NCM", 25);
    frm->Coluna("ALIQPIS", ftFloat, 0, "Alíq.PIS").DisplayFormat = "#,##0.0000";
    frm->Coluna("ALIQCOFINS", ftFloat, 0, "Alíq.COFINS").DisplayFormat = "#,##0.0000";
    frm->Coluna("ESCRITURACAOINI", ftDate, 0, "Inicio Escrituração");
    frm->Coluna("ESCRITURACAOFIM", ftDate, 0, "Término Escrituração");
    frm->Coluna("ORDEM", ftString, 30);
    frm->Coluna("CODIGOTABSPEDGRUPO", ftString, 15);
    frm->nClientDataSet.CreateDataSet();
    frm->nClientDataSet.SetIndexFieldNames("ORDEM;TIPOREGISTRO;ESCRITURACAOINI");
    frm->OnDrawColumnCell = [&tipo](const TField &, TnEstiloCelula &estilo) {
        estilo.Negrito = tipo.AsInteger() == Cabecalho || tipo.AsInteger() == Subtitulo;
        if (tipo.AsInteger() == Cabecalho)
            estilo.Fundo = FundoDoCabecalho;
    };
    frm->OnRefresh = [this, lista = frm.get()] { actDataSetRefresh(*lista); };
    return frm;
}

void TnControleTabelaSPED::InserirDadosCDSGrid(TnFrmListaAgrupada &frm)
{
    TnClientDataSet &dados = CarregarCDSDados();
    const TnMapDados &lido = dados.PegarMapper<TnMapDados>();
    std::vector<VariantList> linhas;
    QString anterior;
    for (dados.First(); !dados.Eof(); dados.Next()) {
        const QString codigo = lido.CODIGOTABSPED.AsString(), grupo = lido.CODIGOTABSPEDGRUPO.AsString();
        // Puts the present group in anterior and compares it with the one before, so the heading
        // is added once per run of equal groups.
        if (std::exchange(anterior, grupo) != grupo) {
            if (!linhas.empty())
                linhas.push_back({Separador, {}, {}, {}, {}, {}, {}, {}, {}, grupo});
            const QString titulo = grupo.isEmpty() ? "Grupo " : lido.DESCRTABSPEDGRUPO.AsString();
            linhas.push_back({Cabecalho, grupo, titulo, {}, {}, {}, {}, {}, {}, grupo, grupo});
        }
        const int64_t tipo = lido.TIPOREGISTRO.AsInteger();
        // The values follow the order of the columns in PrepararCDSGrid. Only a row of type Codigo
        // gets a value in CODIGOTABSPED; the others serve to organize the list.
        linhas.push_back({tipo, codigo, lido.DESCRTABSPED.AsVariant(),
                          tipo == Codigo ? Variant(nFisSfuncoes_U::TnFisFuncoes::GetCodigoTipoDebitoTipoCredito(codigo)) : Variant(),
                          lido.NCMTABSPED.AsVariant(), lido.ALIQPIS.AsVariant(), lido.ALIQCOFINS.AsVariant(),
                          lido.ESCRITURACAOINI.AsVariant(), lido.ESCRITURACAOFIM.AsVariant(), codigo, grupo});
    }
    const QString atual = Destino().AsString();
    frm.Preencher(linhas, "GRUPOTABSPED", atual.isEmpty() ? Variant() : Variant(atual));
}

void TnControleTabelaSPED::actDataSetRefresh(TnFrmListaAgrupada &frm)
{
    // Without this the unchanged query would give back the rows already held.
    cdsDados.reset();
    InserirDadosCDSGrid(frm);
}

void TnControleTabelaSPED::nSpeedButtonTabelaSPEDClick()
{
    const auto frm = PrepararCDSGrid();
    InserirDadosCDSGrid(*frm);
    if (!frm->ShowModal())
        return;
    const QString escolhido = frm->Campo("GRUPOTABSPED").AsString();
    QStringList lista = CodigoTabelaSPED ? QStringList() : SepararNomes(FrameCodTabelaSPED->AsString());
    if (!InStrArray(escolhido, lista))
        Digitar(Destino(), (lista << escolhido).join(';'));
}

}
