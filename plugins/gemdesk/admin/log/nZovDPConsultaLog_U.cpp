/*
 * Searches the log of executions, lists them with totals per object and operation, and loads the
 * description and parameters of an execution when it becomes the current row. Executar builds the
 * filter, refills the four data sets with detail loading held back, and then links the details by
 * ID. From there a scroll leads to CarregarDetalhes. For one kind of operation, a double-click
 * opens another window of the same class, preset from the recorded parameters. The printing module
 * runs the same search on an instance of its own and reads the parameters of all executions in one
 * query.
 */
#include "nZovDPConsultaLog_U.h"
#include "nAcessoEmpresas.h"
#include "nBaseDoLog.h"
#include "nDMClientDataSet.h"
#include "nDicionario.h"
#include "nDateUtil.h"
#include "nDireitoModulo.h"
#include "nLogDB.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QRegularExpression>
#include <QScopeGuard>

namespace nZovDPConsultaLog_U {
namespace {

constexpr int SegundosPorDia = 24 * 60 * 60;

// "+ 0" keeps the engine from walking the whole key to bring a few rows in its order. Long texts are asked for one by one, and nobody
// reads all of them: only the execution that is looked at has its details.
const QString Execucoes = "select LG.IDLOG, U.NOMEUSUARIO, M.NOMEMODULO, LO.DESCRLOGOPERACAO, LG.RESULTADO, OB.NOMEOBJETO, OB.LEGENDA, "
                          "LG.DATAHORAINICIO, LG.DATAHORAFIM%1 from LOGGERAL LG "
                          "left join PERMODULO M on M.CODIGOMODULO = LG.CODIGOMODULO "
                          "left join LOGOPERACAO LO on LO.CODIGOLOGOPERACAO = LG.CODIGOLOGOPERACAO "
                          "left join USUARIO U on U.CODIGOUSUARIO = LG.CODIGOUSUARIO "
                          "left join LOGOBJETO OB on OB.CODIGOLOGOBJETO = LG.CODIGOLOGOBJETO%2 order by LG.IDLOG + 0";
// Takes the place of %1 in Execucoes, hence the leading comma. Relatorio reads these columns, so
// it needs a row from the query for one execution, not from the list.
constexpr char Detalhes[] = ", U.CODIGOUSUARIO, OB.TIPOOBJETO, D.DESCRICAO, ES.NOMELOGESTACAO, ES.DESCLOGESTACAO, ES.GRUPOLOGESTACAO, "
                            "ES.IPLOGESTACAO, ES.NOMEUSUARIO as USUARIOESTACAO";
// Takes the place of %2 in Execucoes, joins and condition together; the list puts only its filter
// there.
constexpr char DeUma[] = " left join LOGDESCR D on D.CODIGOLOGDESCR = LG.CODIGOLOGDESCR "
                         "left join LOGESTACAO ES on ES.CODIGOLOGESTACAO = LG.CODIGOLOGESTACAO where LG.IDLOG = :ID";
// The source given for %1 must provide the alias LP, and %2 can't be empty because it follows an
// "and". Parameters with a negative position are left out.
const QString Parametros = "select LP.IDLOG as ID, LP.CODIGOPARAM, LV.NOMEPARAM, LV.VALORPARAM, LP.POS from %1 "
                           "left join LOGPARAMVALOR LV on LV.CODIGOPARAM = LP.CODIGOPARAM where LP.POS >= 0 and %2";

// The log may have a connection of its own; without one, the main connection serves. Queries on
// log tables go through here so that they reach the right database.
TnDMConexao &Conexao() { return LogarDB() ? LogarDB()->ConexaoLog() : nDMConexao; }

/// The log names classes and columns; people know them by their captions.
void MostrarCaption(TField &campo, QString &texto, bool)
{
    // Only the shown text changes. The field keeps the class name, which Totalizar searches by,
    // and a name without a known class or caption is shown as stored.
    texto = campo.AsString();
    if (const TnClasse *classe = ProcurarClasse(texto); classe && !classe->Declaracao.Caption.isEmpty())
        texto = classe->Declaracao.Caption;
}

void MostrarRotulo(TField &campo, QString &texto, bool)
{
    texto = campo.AsString();
    if (const TnPropriedades *entrada = Dicionario().Entrada(texto))
        for (const TnPropriedade &propriedade : *entrada)
            if (propriedade.Nome == "DisplayLabel")
                texto = propriedade.Valor.AsString().trimmed();
}

void CriarParametros(TnClientDataSet &dados)
{
    dados.nLogChanges = false;
    dados.AddField("ID", ftInteger);
    dados.AddField("CodigoParam", ftInteger).Visible = false;
    dados.AddField("NomeParam", ftString, 40).DisplayLabel = "Nome";
    dados.AddField("ValorParam", ftString, 100).DisplayLabel = "Valor";
    dados.AddField("Pos", ftInteger).Visible = false;
    dados["NomeParam"].OnGetText = MostrarRotulo;
    dados.CreateDataSet();
    // ID comes first because the rows are linked to the current execution by it; Pos then keeps
    // the parameters of an execution in their order.
    dados.SetIndexFieldNames("ID;Pos");
}

void CriarTotais(TnClientDataSet &dados)
{
    dados.nLogChanges = false;
    dados.AddField("NomeInterno", ftString, 50).DisplayLabel = "Nome do Menu";
    dados.AddField("Legenda", ftString, 100);
    dados.AddField("Operacao", ftString, 50).DisplayLabel = "Operação";
    dados.AddField("Quantidade", ftLargeint);
    dados.AddField("Resultado", ftLargeint);
    // Durations are stored as days in a float, so they can be added and compared, and become text
    // only when shown.
    for (const auto &[nome, caption] : {std::pair{"Tempo", "Tempo"}, {"Media", "Média"}, {"Maximo", "Máximo"}}) {
        TField &duracao = dados.AddField(nome, ftFloat);
        duracao.DisplayLabel = caption;
        duracao.OnGetText = [](TField &campo, QString &texto, bool) { texto = TextoDuracao(campo.AsFloat()); };
    }
    dados["NomeInterno"].OnGetText = MostrarCaption;
    dados.CreateDataSet();
    dados.SetIndexFieldNames("NomeInterno;Operacao");
}

QString Relatorio(const TnClientDataSet &linha)
{
    static const QString E = "\r\n", Regua = QString(150, u'=') + E;
    static const QStringList tipos{"Desconhecido", "Cadastro", "Consulta", "Processo", "Relatório", "Planilha"};
    const auto valor = [&](const char *coluna) { return linha[coluna].AsString(); };
    // A type of 0 or null drops the whole line. A type beyond the list gives an empty name, since
    // value() doesn't fail on an index out of range.
    const int64_t tipo = linha["TIPOOBJETO"].AsInteger();
    return Regua + "ID: " + valor("IDLOG") + TemDados("   Usuário: ", valor("NOMEUSUARIO"), " - " + valor("CODIGOUSUARIO")) + E + Regua
        + TemDados("          Módulo: ", valor("NOMEMODULO"), E) + TemDados("Nome Interno: ", valor("NOMEOBJETO"), E)
        + TemDados("       Legenda: ", valor("LEGENDA"), E)
        + (tipo ? "  Tipo Objeto: " + valor("TIPOOBJETO") + TemDados(" - ", tipos.value(tipo), E) : QString()) + E + "Registros Afetados: "
        + QString::number(linha["RESULTADO"].AsInteger()) + E + TemDados("              Operação: ", valor("DESCRLOGOPERACAO"), E) + E
        + "            Estação: " + valor("NOMELOGESTACAO") + TemDados(E + "         Descrição: ", valor("DESCLOGESTACAO").trimmed()) + E
        + "                     IP: " + valor("IPLOGESTACAO") + E + "Domínio/Grupo: " + valor("GRUPOLOGESTACAO") + E
        + "  Nome Usuário: " + valor("USUARIOESTACAO") + E + E + Regua + "Descrição " + E + Regua + E + valor("DESCRICAO");
}

/// The module that a program of the suite runs under, by the name of its file.
std::optional<TnPerModulo> ModuloDoAplicativo(const QString &caminho)
{
    // Cuts at either kind of slash and then at the first dot: "C:\apps\ledgermenu.exe" becomes
    // "ledgermenu".
    const QString nome = caminho.section(QRegularExpression(R"([/\\])"), -1).section(u'.', 0, 0);
    return InStrArray(nome, {"ledgermenu"}) ? npmnZov : ModuloDoCodigo(nome);
}

}

// Fractions of a second are dropped and a negative duration counts as 0. For 1.5 days there are
// 129600 seconds: the prefix is "d1 " and the remaining 43200 seconds are written as hours.
QString TextoDuracao(double dias)
{
    const int64_t segundos = std::max<int64_t>(TDateTime(dias).Partes(), 0) / (TDateTime::PartesPorDia / SegundosPorDia);
    return (dias > 1 ? QString("d%1 ").arg(segundos / SegundosPorDia) : QString()) + ConverteSegundoEmHoraStr(segundos % SegundosPorDia);
}

void TnZovDPConsultaLog::DataModuleCreate()
{
    SetIgnorarLookup(true); // what the log doesn't have is simply not found
    nClientDataSet.SetIndexFieldNames("ID");
    nClientDataSet["NomeObj"].OnGetText = MostrarCaption;
    // Moving to another execution is what loads its details; Executar holds this back while it
    // fills the list.
    nClientDataSet.AfterScroll = [this](TnClientDataSet &) { CarregarDetalhes(); };
    nClientDataSetLog.nLogChanges = false;
    nClientDataSetLog.AddField("ID", ftInteger);
    nClientDataSetLog.AddField("Texto", ftMemo);
    nClientDataSetLog.CreateDataSet();
    CriarParametros(nClientDataSetParam);
    CriarTotais(Totais);
    nDBGrid.OnDblClick = [this] { Detalhar(); };
}

void TnZovDPConsultaLog::DataModuleDestroy()
{
    // The handler captures this object and the details point to the list, so both ties are cut
    // before the members are destroyed.
    nClientDataSet.AfterScroll = nullptr;
    LigarDetalhes(false);
}

void TnZovDPConsultaLog::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::DepoisConfigurar(form);
    CriarTab("Consulta Log ( &2 )");
}

// Builds the condition and appends its values to valores, so the two must go to the same query. It
// uses the aliases LG and OB, which both queries that take it have to provide.
QString TnZovDPConsultaLog::Filtro(VariantList &valores) const
{
    QString filtro;
    const auto exigir = [&](const QString &condicao, const VariantList &seus = {}) {
        Add(filtro, condicao, " and ");
        valores.insert(valores.end(), seus.begin(), seus.end());
    };
    const auto lista = [&](const char *coluna, const QString &alias) { return FilterInterval(coluna, Param(alias).AsString()); };
    // Each numbered parameter gets its own "exists", so an execution must satisfy all of those
    // filled in. The aliases have to be numbered without gaps, as the loop ends at the first one
    // missing.
    for (int i = 1; ParamExists(QString("pCodigoParam%1").arg(i)); ++i)
        exigir(TemDados("exists (select LP.IDLOG from LOGPARAM LP where LG.IDLOG = LP.IDLOG and ",
                        lista("LP.CODIGOPARAM", QString("pCodigoParam%1").arg(i)), ")"));
    if (const QString objeto = Param("pObjeto").AsString().trimmed(); !objeto.isEmpty())
        exigir("OB.NOMEOBJETO = :OBJETO", {objeto});

    // A final date of 10/05 without an hour is stretched to the last instant before 11/05, so
    // executions during that day are included.
    const TDateTime de = Param("pDataHoraInicial").AsDate(), fim = Param("pDataHoraFinal").AsDate();
    // A day without an hour is a whole one.
    const TDateTime ate = fim && fim == fim.Data() ? TDateTime::DePartes((fim + 1).Partes() - 1) : fim;
    // With both limits, a start or an end between them is enough: for 08:00 to 09:00, an execution
    // from 07:50 to 08:10 is found. With one limit, only the matching column is compared.
    if (de && ate)
        exigir("(LG.DATAHORAINICIO between :DE and :ATE or LG.DATAHORAFIM between :DE and :ATE)", {de, ate});
    else if (de)
        exigir("LG.DATAHORAINICIO >= :DE", {de});
    else if (ate)
        exigir("LG.DATAHORAFIM <= :ATE", {ate});
    // The difference of the two columns is in days; times 86400 it becomes seconds, rounded to
    // thousandths. The minimum is thus in seconds and itself excluded, and an execution without an
    // end drops out because its difference is null.
    if (const double minima = Param("pDuracaoMinima").AsFloat(); minima > 0)
        exigir(QString("round((LG.DATAHORAFIM - LG.DATAHORAINICIO) * %1, 3) > %2").arg(SegundosPorDia).arg(NumeroParaTexto(minima)));

    for (const auto &[coluna, alias] : {std::pair{"LG.CODIGOMODULO", "pCodigoModulo"},
                                        {"LG.CODIGOUSUARIO", "pCodigoUsuario"},
                                        {"LG.CODIGOLOGOPERACAO", "pCodigoOperacao"},
                                        {"LG.CODIGOLOGESTACAO", "pCodigoEstacao"},
                                        {"LG.RESULTADO", "pResultado"}})
        exigir(lista(coluna, alias));
    // The condition on company access is added whatever the parameters say, so the list and the
    // parameters for printing are both subject to it.
    exigir(TnAcessoEmpresas().CondicaoDoLog("LOGGERAL", "LG"));
    return filtro;
}

void TnZovDPConsultaLog::Executar()
{
    if (const QString falta = FaltaNoLog(); !falta.isEmpty())
        Msg(ntMsgAviso, falta);
    VariantList valores;
    const QString filtro = Filtro(valores);
    // The query runs before anything is emptied, so if it fails the previous result stays on
    // screen.
    const auto linhas = ExecutarSQL(Execucoes.arg("", TemDados(" where ", filtro)), valores, Conexao());
    {
        const auto todos = {&nClientDataSet, &nClientDataSetLog, &nClientDataSetParam, &Totais};
        // While this is set, CarregarDetalhes returns at once; otherwise each appended row could
        // cost two queries for its details.
        preenchendo = true;
        LigarDetalhes(false);
        for (TnClientDataSet *dados : todos) {
            dados->DisableControls();
            dados->EmptyDataSet();
        }
        // Restores the flag and the controls even if a row fails. The block has to end before the
        // details are linked and loaded below, because loading does nothing while the flag is set.
        const auto mostrar = qScopeGuard([&] {
            preenchendo = false;
            for (TnClientDataSet *dados : todos)
                dados->EnableControls();
        });
        for (; !linhas->Eof(); linhas->Next())
            Incluir(*linhas);
        Totais.First();
        nClientDataSet.First();
    }
    LigarDetalhes(true);
    CarregarDetalhes();
}

// While linked, the two details show only the rows of the current execution, and CarregarDetalhes
// relies on that to see whether it has been loaded.
void TnZovDPConsultaLog::LigarDetalhes(bool sim)
{
    for (TnClientDataSet *detalhe : {&nClientDataSetLog, &nClientDataSetParam})
        detalhe->SetMaster(sim ? &nClientDataSet : nullptr, "ID");
}

void TnZovDPConsultaLog::Incluir(const TnClientDataSet &linha)
{
    const auto valor = [&](const char *coluna) { return linha[coluna].AsVariant(); };
    const TDateTime inicio = linha["DATAHORAINICIO"].AsDateTime(), fim = linha["DATAHORAFIM"].AsDateTime();
    // Without a start or an end the duration is 0, and the execution still counts in the totals.
    const double duracao = inicio && fim ? fim - inicio : 0;
    // The values go in by position, so their order must match the fields of the list.
    nClientDataSet.AppendRecord({valor("IDLOG"), valor("NOMEUSUARIO"), valor("NOMEMODULO"), valor("NOMEOBJETO"), valor("DESCRLOGOPERACAO"),
                                 inicio, fim, TextoDuracao(duracao), valor("RESULTADO")});
    Totalizar(linha, duracao);
}

void TnZovDPConsultaLog::Totalizar(const TnClientDataSet &linha, double duracao)
{
    const Variant objeto = linha["NOMEOBJETO"].AsVariant(), operacao = linha["DESCRLOGOPERACAO"].AsVariant();
    // A new pair of object and operation gets its row first, with the numbers blank; the edit
    // below then serves new and existing rows alike.
    if (!Totais.Locate("NomeInterno;Operacao", VariantList{objeto, operacao}))
        Totais.AppendRecord({objeto, linha["LEGENDA"].AsVariant(), operacao});
    TnEdicao edicao(Totais);
    Totais["Quantidade"] = Totais["Quantidade"].AsInteger() + 1;
    Totais["Resultado"] = Totais["Resultado"].AsInteger() + linha["RESULTADO"].AsInteger();
    Totais["Tempo"] = Totais["Tempo"].AsFloat() + duracao;
    // Needs the time and the quantity already updated. Executions of 10 and 30 seconds give a
    // quantity of 2, a mean of 20 and a maximum of 30.
    Totais["Media"] = Totais["Tempo"].AsFloat() / Totais["Quantidade"].AsFloat();
    Totais["Maximo"] = std::max(Totais["Maximo"].AsFloat(), duracao);
    edicao.Post();
}

void TnZovDPConsultaLog::CarregarDetalhes()
{
    // The log data set is linked by ID, so a row in it means that this execution was loaded
    // before; coming back to it costs no query.
    if (preenchendo || nClientDataSet.IsEmpty() || !nClientDataSetLog.IsEmpty())
        return;
    const VariantList execucao{nClientDataSet["ID"].AsVariant()};
    if (const auto linha = ExecutarSQL(Execucoes.arg(Detalhes, DeUma), execucao, Conexao()); !linha->IsEmpty())
        nClientDataSetLog.AppendRecord({execucao[0], Relatorio(*linha)});
    CopyDataCDS(*ExecutarSQL(Parametros.arg("LOGPARAM LP", "LP.IDLOG = :ID order by LP.POS"), execucao, Conexao()), nClientDataSetParam);
    nClientDataSetParam.First();
}

// Repeats the filter of the search in one query, instead of asking for the parameters execution by
// execution.
std::unique_ptr<TnClientDataSet> TnZovDPConsultaLog::LerParametros() const
{
    VariantList valores;
    const QString filtro = Filtro(valores);
    return ExecutarSQL(Parametros.arg("LOGGERAL LG left join LOGOBJETO OB on OB.CODIGOLOGOBJETO = LG.CODIGOLOGOBJETO "
                                      "join LOGPARAM LP on LP.IDLOG = LG.IDLOG",
                                      filtro.isEmpty() ? "1 = 1" : filtro),
                       valores, Conexao());
}

void TnZovDPConsultaLog::Detalhar()
{
    const auto codigo = [](const char *tabela, const char *coluna, const char *condicao, const Variant &valor) {
        return PegarValorCampo(tabela, coluna, condicao, {valor}, Conexao());
    };
    // The operation's code isn't in the list, so it is fetched here. For any operation but this
    // one the double-click does nothing.
    if (codigo("LOGGERAL", "CODIGOLOGOPERACAO", "IDLOG = :ID", nClientDataSet["ID"].AsVariant()).AsInteger() != nloLimite)
        return;
    // Copied by name before the other window is touched. A name that was not recorded reads as an
    // empty text below.
    std::map<QString, QString> ditos;
    nClientDataSetParam.ForEach([&] { ditos[nClientDataSetParam["NomeParam"].AsString()] = nClientDataSetParam["ValorParam"].AsString(); });
    auto &outra = dynamic_cast<TnZovDPConsultaLog &>(ExigirDM(ClassName(), "LImite"));
    ShowForm(outra);
    // Clears what the window holds, so that only the values set below narrow its search.
    for (int i = 0; i < outra.GetCount(); ++i)
        outra.GetParams(i) = Variant();
    outra.Param("pDataHoraInicial") = ditos["HoraInicio"];
    // A program that no module is found for leaves the module open. The parameter counts one
    // higher than the enumeration.
    if (const auto modulo = ModuloDoAplicativo(ditos["Aplicativo"]))
        outra.Param("pCodigoModulo") = *modulo + 1;
    outra.Param("pCodigoEstacao") = codigo("LOGESTACAO", "CODIGOLOGESTACAO", "IPLOGESTACAO = :IP", ditos["Estacao"]);
}

/// The same search, for printing: all executions with all their parameters.
class TnZovDPRelatorioLog : public TnDMPowerParamTab {
public:
    TnClientDataSet nClientDataSetParam;

    void DataModuleCreate() override
    {
        SetIgnorarLookup(true);
        nClientDataSet.SetIndexFieldNames("ID");
        CriarParametros(nClientDataSetParam);
    }

    void Executar() override
    {
        const auto consulta = ExigirDMNovo<TnZovDPConsultaLog>("TnZovDPConsultaLog");
        // The right to read is demanded on the search module itself, before its search runs for
        // the report.
        ExigirDireitoEm(*consulta, ndLer);
        // Parameters are passed on by alias, so each one of the report must exist under the same
        // alias in the search.
        for (int i = 0; i < GetCount(); ++i)
            consulta->Param(GetParams(i).Alias()) = GetParams(i);
        consulta->nClientDataSet.AfterScroll = nullptr; // nobody looks at them one by one
        consulta->Executar();
        nClientDataSet.EmptyDataSet();
        nClientDataSetParam.EmptyDataSet();
        CopyDataCDS(consulta->nClientDataSet, nClientDataSet);
        // Read by a query of its own, because the search module loads parameters only for
        // executions that were looked at.
        CopyDataCDS(*consulta->LerParametros(), nClientDataSetParam);
        // The tabs are made on the first run; later runs only refill the data sets behind them.
        if (Abas().empty()) {
            CriarTab("Log");
            CriarTab("Parâmetros do Log").Grade = &parametros;
        }
    }

private:
    TnGrade parametros{.DataSet = &nClientDataSetParam, .Nome = "Parametros"};
};

class TnZovDCLogGeral : public TnDMClientDataSet {
public:
    void AntesConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::AntesConfigurar(form);
        // The choices come from the table of operations, as pairs of description and code in order
        // of code. The list is cleared first so that configuring again doesn't repeat them.
        auto &nomes = PegarDefinicao("CODIGOLOGOPERACAO").NomesValores;
        nomes.clear();
        const auto operacoes = ExecutarSQL("select DESCRLOGOPERACAO, CODIGOLOGOPERACAO from LOGOPERACAO order by 2", {}, Conexao());
        operacoes->ForEach([&] { nomes.emplace_back(operacoes->Fields(0).AsString(), operacoes->Fields(1).AsString()); });
    }
};

N_CLASSE(TnZovDPConsultaLog);
N_CLASSE(TnZovDPRelatorioLog);
N_CLASSE(TnZovDCLogGeral);

}
