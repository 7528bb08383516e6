/*
 * Loads the customers' reports for a period, adds them up by week and helps the person to document
 * inconsistencies. Executar empties the tables, Ler fills the main one, and Somar leads each
 * report through SomarDetalhe to Acumular, which keeps the weekly figures. The reports stay in
 * memory still packed, so Descrever and Exportar unpack them again through ParaCadaRelato without
 * a new query. Loops over the reports use clones of the main dataset, which leaves the grid's
 * current row in place. The classes at the end fill the consultations.
 */
#include "nVKDDPEstatistica_U.h"
#include "nAgendaContador.h"
#include "nBaseEstatistica.h"
#include "nCripto.h"
#include "nDCEmMemoria.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilInclusao.h"

using namespace nBaseEstatistica;

namespace nVKDDPEstatistica_U {
namespace {

// These must agree with the keys of PegarEstatisticasConfigCampos.
enum { Geral = 1, Quantidade = 5 };

// Gives the start of the report's week, which is the Periodo that groups the figures.
// Inconsistencies are matched against the same value.
TDateTime Semana(const TnClientDataSet &relato) { return GetCarregarDataFiltrar(nfaSemana, relato["ESTATDATA"].AsDateTime()).Inicio; }
int64_t Tipo(const TnClientDataSet &relato) { return relato["ESTATTIPO"].AsInteger(); }
// Reports differ in their fields, so one that is absent reads as empty text.
QString Texto(const TnClientDataSet &linha, const QString &campo) { return linha.FindField(campo) ? linha[campo].AsString() : QString(); }

// An unknown type gets an entry with an empty name and no fields, so its report is kept but its
// details add nothing. The static object lets the reference outlive the call.
const TnEstatInfo &Info(int64_t tipo)
{
    static const TnEstatInfo desconhecido;
    const auto achado = PegarEstatisticasConfigCampos().find(tipo);
    return achado == PegarEstatisticasConfigCampos().end() ? desconhecido : achado->second;
}

// The fields must be set before CreateDataSet and the order after it, since the index refers to
// fields that exist by then.
void Criar(TnClientDataSet &tabela, const char *caption, std::vector<TFieldDef> campos, const QString &ordem)
{
    tabela.Caption = caption;
    tabela.nLogChanges = false;
    tabela.FieldDefs = std::move(campos);
    tabela.CreateDataSet();
    tabela.SetIndexFieldNames(ordem);
}

/// Whether a row has these values, without moving: grids ask while they paint.
bool Tem(const TnClientDataSet &tabela, const char *data, const Variant &cliente, TDateTime quando)
{
    bool tem = false;
    tabela.EmTodas([&] { tem |= tabela["codigocliente"].AsVariant() == cliente && tabela[data].AsDateTime() == quando; });
    return tem;
}

/// What an inconsistency says of a report.
QString Resumo(const TnClientDataSet &relato, TnClientDataSet &detalhes, const QString &cliente)
{
    // By type, the heading and the fields to list. Each row becomes one line with the values
    // separated by spaces.
    static const std::map<int64_t, std::pair<const char *, const char *>> Listas{
        {2, {"Contadores: ", "CodigoCont;NomeCont;SiglaEstado;CEPENDERCONT;DDDFONE;NUMEROFONE;TITULOPROFIS;EMAIL"}},
        {3, {"Usuários: ", "CodigoUSUARIO;NomeUSUARIO;NomeUSUARIOCOMPL;EMAILUSUARIO"}},
        {4, {"Escritórios: ", "CodigoEscrit;NomeEscrit;SiglaEstado;CEPENDERESTAB;DDDFONE;NUMEROFONE;InscrFederal;EMAIL"}}};
    QStringList linhas;
    // The empty first entry puts a line break before the date, which sets a general report apart
    // from the text above it.
    if (Tipo(relato) == Geral) {
        linhas << "" << relato["ESTATDATA"].AsString() << cliente;
        for (const QString &campo :
             SepararNomes("LocalGrupo;LocalNome;LocalIP;NomeConexao;Database;PermiDescricao;PermiServidor;PermiBancoDeDados;"
                          "MON_CREATION_DATE;MON_SWEEP_INTERVAL;MON_PAGE_BUFFERS;MON_PAGES;MON_PAGE_SIZE;TamanhoBytes"))
            linhas << campo + ": " + Texto(detalhes, campo);
    } else if (const auto lista = Listas.find(Tipo(relato)); lista != Listas.end()) {
        linhas << lista->second.first + QString::number(detalhes.RecordCount());
        detalhes.ForEach([&] {
            QStringList valores;
            for (const QString &campo : SepararNomes(lista->second.second))
                valores << Texto(detalhes, campo);
            linhas << valores.join(u' ').trimmed();
        });
    } else if (Tipo(relato) == Quantidade && detalhes.FieldCount() > 1 && detalhes.Locate(detalhes.Fields(0).FieldName, "FUNCATIVO")) {
        linhas << "Func. Ativos: " + FormatFloat("#,##0", VarToFloatDef(detalhes.Fields(1).AsVariant()));
    }
    return linhas.join(u'\n');
}

/// Names, then the rows, with tabs between columns.
QString ComoTexto(TnClientDataSet &dados)
{
    QString texto;
    // Takes the TField method to call, so the same loop writes the captions and the values. A tab
    // follows each column but the last, which gets the line break: two columns give "A", tab, "B",
    // line break.
    const auto escrever = [&](QString (TField::*ler)() const) {
        for (int i = 0; i < dados.FieldCount(); ++i)
            texto += (dados.Fields(i).*ler)() + (i + 1 < dados.FieldCount() ? u'\t' : u'\n');
    };
    escrever(&TField::Caption);
    dados.ForEach([&] { escrever(&TField::AsString); });
    return texto;
}

/// The first report's columns say whose installation it is.
void LocalPrimeiro(TnClientDataSet &detalhes)
{
    // Fields can't be moved within an open dataset here, so the rows pass through a second one
    // built in the wanted order and come back after the old fields are cleared. Only names that
    // the report has are put in front.
    TnClientDataSet ordenados;
    for (const QString &nome : SepararNomes("LocalGrupo;LocalNome;LocalIP;NomeConexao;LocalRegEmp;LocalRegNome;Database;LocalUsuario"))
        if (const TField *campo = detalhes.FindField(nome))
            ordenados.AddField(nome, campo->DataType);
    for (int i = 0; i < detalhes.FieldCount(); ++i)
        ordenados.FieldDefs.push_back({detalhes.Fields(i).FieldName, detalhes.Fields(i).DataType});
    ordenados.CreateDataSet();
    CopyDataCDS(detalhes, ordenados);
    detalhes.LimparCampos();
    CopyDataCDS(ordenados, detalhes);
    detalhes.First();
}

}

void TnVKDDPEstatistica::DataModuleCreate()
{
    // The handlers below look fields up by name, so the tables have to exist first.
    CriarTabelas();
    // An unknown type keeps its number as the text.
    nClientDataSet["ESTATTIPO"].OnGetText = [](TField &tipo, QString &texto, bool) {
        if (*Info(tipo.AsInteger()).Nome)
            texto = Info(tipo.AsInteger()).Nome;
    };
    for (TnClientDataSet *tabela : {&nClientDataSet, &PorCliente})
        (*tabela)["CODIGOCLIENTE"].OnGetText = [this](TField &codigo, QString &texto, bool) { texto = Cliente(codigo.AsInteger()); };
    // Each move in the reports unpacks the details of the new row. During a run the move is
    // ignored, as MostrarInformacao checks for disabled controls.
    nClientDataSet.AfterScroll = [this](auto &) { MostrarInformacao(); };
    // Only a new inconsistency gets the summary. Later edits are posted as they are, so a text the
    // person has corrected isn't extended again.
    Inconsistencias.BeforePost = [this](auto &) {
        if (Inconsistencias.State() == dsInsert)
            Descrever();
    };
    nDBGrid.OnDrawColumnCell = [this](const TField &coluna, TnEstiloCelula &estilo) {
        // This grid can be switched to another table, whose rows have no report to look up.
        if (&coluna.DataSet() != &nClientDataSet)
            return;
        // Being ignored is tested first, so an ignored report isn't marked even when its week has
        // an inconsistency. The mark needs a Periodo equal to the start of the report's week;
        // another day of that week doesn't match.
        if (Ignorado(nClientDataSet))
            estilo.Texto = 0x808080;
        else if (Tem(Inconsistencias, "Periodo", nClientDataSet["CODIGOCLIENTE"].AsVariant(), Semana(nClientDataSet)))
            estilo.Texto = 0x0000FF;
    };
}

void TnVKDDPEstatistica::CriarTabelas()
{
    const TFieldDef periodo{"Periodo", ftDate}, dado{"Dado", ftString, 30}, valor{"Valor", ftString, 50},
        cliente{"codigocliente", ftInteger};
    nClientDataSet.Caption = "Principal";
    Informacao.Caption = "Informação";
    Criar(Estatisticas, "Estatisticas", {periodo, dado, valor, {"Conteudo", ftFloat}}, "Periodo;Dado;Valor");
    Criar(PorCliente, "Dados por cliente", {dado, valor, cliente}, "Dado;Valor;codigocliente");
    // Descricao is a memo because it collects the summaries of several reports.
    Criar(Inconsistencias, "Inconsistências", {periodo, cliente, {"Nome", ftString, 50}, {"Descricao", ftMemo}}, "codigocliente;Periodo");
    Criar(Ignorados, "Ignorados", {cliente, {"ESTATDATA", ftTimeStamp}}, "codigocliente;ESTATDATA");
    Estatisticas["Conteudo"].DisplayFormat = "#,##0";
    for (TnClientDataSet *tabela : {&PorCliente, &Inconsistencias, &Ignorados})
        (*tabela)["codigocliente"].DisplayLabel = "Cliente";
}

void TnVKDDPEstatistica::DepoisConfigurar(TnFormulario &form)
{
    form.CriarToolButton("Erros", "Exportar Inconsistências", "Ctrl+R", [this] { Exportar(); }, "arquivo");
}

// Client 12 reads as "0012" and the name. Before the names are loaded, or for a code without one,
// only the number and the space remain.
QString TnVKDDPEstatistica::Cliente(int64_t codigo) const { return FormatFloat("0000", double(codigo)) + u' ' + clientes.value(codigo); }

bool TnVKDDPEstatistica::Ignorado(const TnClientDataSet &relato) const
{
    // The moment must match exactly, so an entry in Ignorados excludes the reports of that client
    // with this very ESTATDATA and not the whole day.
    return Tem(Ignorados, "ESTATDATA", relato["CODIGOCLIENTE"].AsVariant(), relato["ESTATDATA"].AsDateTime());
}

// ---- the run

void TnVKDDPEstatistica::Executar()
{
    const std::initializer_list<TnClientDataSet *> tabelas{&Inconsistencias, &Ignorados, &Estatisticas, &PorCliente, &nClientDataSet};
    // A run starts from nothing: the inconsistencies and ignored reports that the person entered
    // are cleared too. Cancel drops an unfinished edit before the rows go.
    for (TnClientDataSet *tabela : tabelas) {
        tabela->DisableControls();
        tabela->Cancel();
        tabela->EmptyDataSet();
    }
    // Runs on an exception as well, so the controls don't stay disabled. MostrarInformacao comes
    // last because it does nothing until the controls of the main dataset are enabled again.
    const auto mostrar = qScopeGuard([&] {
        for (TnClientDataSet *tabela : tabelas) {
            tabela->First();
            tabela->EnableControls();
        }
        MostrarInformacao();
    });
    Ler();
    TnClientDataSet relato;
    // The clone shares the rows but has its own position and end.
    relato.CloneCursor(nClientDataSet);
    Progresso().ConfigurarProgressoTotal(relato, "Loop principal");
    for (; !relato.Eof(); relato.Next()) {
        Somar(relato);
        Progresso().IncProgressoTotal();
    }
}

void TnVKDDPEstatistica::Ler()
{
    Progresso().MostrarTexto("Pegar dados");
    QString condicao = ValorParaSQL("ESTATDATA", ">", Param("pDataInicial").AsDate())
        + FiltroInclusion("CODIGOPRODUTO", Param("pCodigoProdutoMirvane").AsString())
        + FiltroInclusion("CODIGOCLIENTE", Param("pCodigoCliente").AsString());
    // An empty end date is zero and leaves the period open. Otherwise the limit is the start of
    // the following day, so that reports from any hour of the last day are included.
    if (const TDateTime fim = Param("pDataFinal").AsDate())
        condicao += " and " + ValorParaSQL("ESTATDATA", "<", fim + 1);
    TnConexaoEstatistica conexao;
    TnClientDataSet relatos;
    // Filling through a clone adds the rows to the main dataset, which keeps its declared fields.
    relatos.CloneCursor(nClientDataSet);
    CopyDataCDS(*ExecutarSQL("select CODIGOCLIENTE, ESTATDATA, ESTATTIPO, INFORMACAO from ESTATISTICA where " + condicao
                                 + " order by CODIGOCLIENTE, ESTATDATA, ESTATTIPO",
                             {}, conexao),
                relatos);
    Progresso().MostrarTexto("Inicializações");
    // The names are stored scrambled and are decoded once into the map, from which Cliente reads
    // them. All clients are loaded, whatever the filter.
    for (const auto nomes = ExecutarSQL("select CODIGOCLIENTE, NOMEFANTASIACLIENTE from CLIENTE", {}, conexao); !nomes->Eof();
         nomes->Next())
        clientes[nomes->Fields(0).AsInteger()] = DeCripto(nomes->Fields(1).AsString());
}

void TnVKDDPEstatistica::MostrarInformacao()
{
    // The order of the tests matters: no unpacking while controls are disabled, and no reordering
    // unless the details were read.
    if (!nClientDataSet.ControlsDisabled() && LerInformacao(nClientDataSet["INFORMACAO"].AsString(), Informacao)
        && Tipo(nClientDataSet) == Geral)
        LocalPrimeiro(Informacao);
}

void TnVKDDPEstatistica::Somar(TnClientDataSet &relato)
{
    TnClientDataSet detalhes;
    // A general report counts even when its details can't be read. The local dataset then has no
    // fields, Texto gives an empty version and ChecarODS finds nothing to report.
    const bool legivel = LerInformacao(relato["INFORMACAO"].AsString(), detalhes);
    if (Tipo(relato) == Geral) {
        Acumular(relato, "__Total", "Geral", SomaEAnota);
        Acumular(relato, "_CodigoCliente", Cliente(relato["CODIGOCLIENTE"].AsInteger()), Soma);
        // A reported version "11.2" is counted under "11.2 <> 12.0".
        if (const QString versao = Texto(detalhes, "VersaoBanco"), esperada = ChecarODS(versao); !esperada.isEmpty())
            Acumular(relato, "_1ODS", versao + " <> " + esperada, SomaEAnota);
    }
    // The test of legivel must come first, as there may be no first field otherwise. Details whose
    // first field is called Erro aren't added up.
    if (legivel && detalhes.Fields(0).FieldName != "Erro")
        detalhes.ForEach([&] { SomarDetalhe(relato, detalhes); });
}

void TnVKDDPEstatistica::SomarDetalhe(const TnClientDataSet &relato, const TnClientDataSet &detalhe)
{
    // Zero and negative numbers are left out altogether, even from the count. Values 5, 9 and 2 in
    // one week give Count 3, Sum 16 and Max 9.
    const auto medir = [&](const QString &dado, double numero, TnConta contagem) {
        if (numero <= 0)
            return;
        Acumular(relato, dado, "Count", contagem);
        Acumular(relato, dado, "Sum", Soma, numero);
        Acumular(relato, dado, "Max", Maximo, numero);
    };
    const TnEstatInfo &info = Info(Tipo(relato));
    // Each distinct value gets a row of its own that counts its occurrences, with a note of the
    // clients that reported it.
    for (const QString &campo : info.Distintos)
        if (detalhe.FindField(campo))
            Acumular(relato, u'_' + campo, detalhe[campo].AsString(), SomaEAnota);
    // A null is skipped, but a value that isn't a number counts as 1.
    for (const QString &campo : info.Numericos)
        if (detalhe.FindField(campo) && !detalhe[campo].IsNull())
            medir(u'_' + campo, VarToFloatDef(detalhe[campo].AsVariant(), 1), SomaEAnota);
    if (!info.NomeEValor || detalhe.FieldCount() < 2)
        return;
    // In these types the first column names the figure and the second holds it, so the name itself
    // becomes Dado.
    const double numero = VarToFloatDef(detalhe.Fields(1).AsVariant());
    medir(detalhe.Fields(0).AsString(), numero, Soma);
    // Quantities are listed for each client with the number as Valor. Unlike the notes made by
    // Acumular, these rows aren't checked for repeats.
    if (Tipo(relato) == Quantidade)
        PorCliente.AppendRecord({detalhe.Fields(0).AsString(), FormatFloat("#,##0", numero), relato["CODIGOCLIENTE"].AsVariant()});
}

void TnVKDDPEstatistica::Acumular(const TnClientDataSet &relato, const QString &dado, const QString &valor, TnConta conta, double quanto)
{
    // The texts are cut to the field sizes before the search. With a longer key Locate would miss
    // the shortened row stored earlier and a second one would be added.
    const QString qual = dado.left(Estatisticas["Dado"].Size), como = valor.left(Estatisticas["Valor"].Size);
    // SomaEAnota also notes the client beside the value, once however many reports repeat it.
    if (const VariantList doCliente{qual, como, relato["CODIGOCLIENTE"].AsVariant()};
        conta == SomaEAnota && !PorCliente.Locate("Dado;Valor;codigocliente", doCliente))
        PorCliente.AppendRecord(doCliente);
    // Whether found or just added, the row for this week, name and value is now the current one,
    // and the edit below relies on that.
    if (const VariantList chave{Semana(relato), qual, como}; !Estatisticas.Locate("Periodo;Dado;Valor", chave))
        Estatisticas.AppendRecord(chave);
    TnEdicao edicao(Estatisticas);
    TField &conteudo = Estatisticas["Conteudo"];
    // A new row starts without a number, which reads as 0, so its first maximum or sum is the
    // incoming number.
    conteudo = conta == Maximo ? std::max(conteudo.AsFloat(), quanto) : conteudo.AsFloat() + quanto;
    edicao.Post();
}

// ---- inconsistencies

void TnVKDDPEstatistica::ParaCadaRelato(const std::function<void(const TnClientDataSet &, TnClientDataSet &)> &acao)
{
    // The client is read from the current inconsistency on every pass, so the action must not move
    // that dataset. Reports that can't be unpacked are passed over.
    TnClientDataSet relato, detalhes;
    for (relato.CloneCursor(nClientDataSet); !relato.Eof(); relato.Next())
        if (relato["CODIGOCLIENTE"].AsInteger() == Inconsistencias["codigocliente"].AsInteger()
            && LerInformacao(relato["INFORMACAO"].AsString(), detalhes))
            acao(relato, detalhes);
}

void TnVKDDPEstatistica::Descrever()
{
    // Called before the post, so the period and client are those just typed. Only reports from
    // that period on are summarised, and ignored ones are left out.
    const TDateTime inicio = Inconsistencias["Periodo"].AsDateTime();
    QString texto;
    ParaCadaRelato([&](const TnClientDataSet &relato, TnClientDataSet &detalhes) {
        if (const TDateTime data = relato["ESTATDATA"].AsDateTime(); data >= inicio && data <= inicio + 7 && !Ignorado(relato))
            Add(texto, Resumo(relato, detalhes, Cliente(relato["CODIGOCLIENTE"].AsInteger())), "\n");
    });
    // What the person typed stays at the top and the summaries follow it.
    QString descricao = Inconsistencias["Descricao"].AsString();
    Add(descricao, texto, "\n\n");
    Inconsistencias["Descricao"] = descricao;
}

void TnVKDDPEstatistica::Exportar()
{
    const QString pasta = SelecionarDiretorio("Exportar Inconsistências");
    if (pasta.isEmpty())
        return;
    // ForEach makes each inconsistency current in turn, which is how ParaCadaRelato knows the
    // client.
    Inconsistencias.ForEach([&] {
        const int64_t cliente = Inconsistencias["codigocliente"].AsInteger();
        // The name joins code, period and client. A slash in the client's name would be taken for
        // a folder, so "A/B" becomes "A-B".
        const QString nome = pasta + u'/'
            + NomeArquivoSeguro(QString("%1_%2_%3")
                                    .arg(FormatFloat("0000", double(cliente)),
                                         FormatDateTime("yy_mm_dd", Inconsistencias["Periodo"].AsDateTime()),
                                         clientes.value(cliente).replace(u'/', u'-')));
        GravarArquivo(Inconsistencias["Descricao"].AsString(), nome + ".txt");
        // One file for each type, with the client's readable reports one after another, each with
        // its own heading row. They aren't limited to the week of the inconsistency. Type 1 ends
        // in "nClientDataSet21.txt".
        std::map<int64_t, QString> porTipo;
        ParaCadaRelato([&](const TnClientDataSet &relato, TnClientDataSet &detalhes) { porTipo[Tipo(relato)] += ComoTexto(detalhes); });
        for (const auto &[tipo, texto] : porTipo)
            GravarArquivo(texto, nome + QString("nClientDataSet2%1.txt").arg(tipo));
    });
}

// ---- consultations

namespace {

/// The declared fields of a table of the statistics, whose texts may be stored scrambled.
class TnDCDaEstatistica : public TnDCEmMemoria {
public:
    explicit TnDCDaEstatistica(const char *tabela) : tabela(tabela) {}
    void Refresh() override
    {
        // A consultation that was never opened has nothing to reload.
        if (nClientDataSet.Active())
            nClientDataSetAfterOpen();
    }

protected:
    void Preencher() override
    {
        // The declaration gives both the columns of the query and the order of the values, and
        // AppendRecord fills fields by position, so the two must stay in step.
        QStringList colunas;
        for (const auto &campo : Declaracao().Fields)
            colunas << campo.Nome;
        // Declared before the query so that it stays open while the rows are read.
        TnConexaoEstatistica conexao;
        for (const auto lidas = ExecutarSQL(QString("select %1 from %2 order by 1").arg(colunas.join(", "), tabela), {}, conexao);
             !lidas->Eof(); lidas->Next()) {
            VariantList valores;
            // Only string columns are decoded; numbers and dates go over unchanged.
            for (const QString &coluna : colunas)
                valores.push_back((*lidas)[coluna].DataType == ftString ? DeCripto((*lidas)[coluna].AsString())
                                                                        : (*lidas)[coluna].AsVariant());
            nClientDataSet.AppendRecord(valores);
        }
    }

private:
    // Goes straight into the SQL text and only the pointer is kept, so it must be a constant table
    // name that outlives the object.
    const char *tabela;
};

struct TnZovDCClienteVKD : TnDCDaEstatistica {
    TnZovDCClienteVKD() : TnDCDaEstatistica("CLIENTE") {}
    void AntesConfigurar(TnFormulario &form) override { form.Inativo.Campo = "DATABAIXACLIENTE"; }
};

struct TnZovDCRevendaVKD : TnDCDaEstatistica {
    TnZovDCRevendaVKD() : TnDCDaEstatistica("PERREVENDA") {}
};

class TnZovDCTipoEstatistica : public TnDCEmMemoria {
protected:
    void Preencher() override
    {
        nShowMessage("Não foi possível acessar o mongo para buscar os tipos de estatística, será demonstrado apenas os tipos fixos.\r\n"
                     "Erro original: este programa não tem acesso ao banco de documentos.");
        // The map goes by key, so the types appear in the order of their numbers.
        for (const auto &[tipo, info] : PegarEstatisticasConfigCampos())
            nClientDataSet.AppendRecord({1, tipo, "0", info.Nome, info.Nome});
    }
};

}

void RegistrarEstatisticas(TnPacote &pacote)
{
    // The classes are registered in either case; the switch is read when the handler runs and
    // decides only whether the menu action is generated.
    const auto seLigado = [](const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &modulos) {
        if (nConfig.Ligado("BaseEstatistica.txt"))
            GerarPrincActionDeclarado(classe, acoes, handler, modulos);
    };
    pacote.Registrar({"TnVKDDPEstatistica", {}, FabricarDM<TnVKDDPEstatistica>, seLigado});
    pacote.Registrar({"TnZovDCClienteVKD", {}, FabricarDM<TnZovDCClienteVKD>, seLigado});
    pacote.Registrar({"TnZovDCRevendaVKD", {}, FabricarDM<TnZovDCRevendaVKD>, seLigado});
    pacote.Registrar({"TnZovDCTipoEstatistica", {}, FabricarDM<TnZovDCTipoEstatistica>, seLigado});
}

}
