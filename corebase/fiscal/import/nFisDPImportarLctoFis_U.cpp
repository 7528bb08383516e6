// The engine's datasets, its run, the source database, messages and the code tables of SPED.
#include "nFisDPImportarLctoFis_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFisDMDigitacaoCFOP_U.h"
#include "nFisImportarLinha.h"
#include "nFisImportarMapas.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include "nUtilPessoa_U.h"
#include "nUtilQuarvelRegrasEspeciaisPISCOFINS_U.h"
#include "nUtilRelacPisCofinsTabSPED_U.h"

namespace nFisDPImportarLctoFis_U {

namespace {

// Leaves the dataset open and empty with the given columns; rows, index and old fields are lost.
// The index goes before the fields because the new structure may lack its columns. The list is
// taken by value, so it stays intact while the old definitions are cleared.
void Criar(TnClientDataSet &dados, std::vector<TFieldDef> campos)
{
    dados.Close();
    dados.SetIndexFieldNames({});
    LimparFieldsDefCDS(dados);
    dados.FieldDefs = std::move(campos);
    dados.CreateDataSet();
}

// Only name, type, size and decimals are carried over; other settings of a definition, such as the
// flag that cdsIdentFiscal gives its columns, fall back to their defaults.
std::vector<TFieldDef> CamposDe(const TnClientDataSet &dados)
{
    std::vector<TFieldDef> campos;
    for (int i = 0; i < dados.FieldCount(); ++i) {
        const TField &campo = dados.Fields(i);
        campos.push_back({campo.FieldName, campo.DataType, campo.Size, campo.DecimalCount});
    }
    return campos;
}

/// The grid in which a person says which product each of a supplier's references is.
void CriarSelecao(TnClientDataSet &dados)
{
    // A null caption hides a column, while an empty one leaves it visible: CodigoEmpresa is
    // hidden, Selecao is shown without a label of its own. Unlike Criar, this routine clears
    // nothing first, so it expects a dataset that has no fields yet.
    static constexpr struct {
        const char *Nome;
        TnFieldType Tipo;
        int Tamanho = 0;
        const char *Caption = "", *Dicionario = ""; ///< no caption at all: hidden
    } Colunas[] = {
        {"Selecao", ftBoolean},
        {"Chave", ftString, 60},
        {"CodigoEmpresa", ftInteger, 0, nullptr},
        {"CodigoEstab", ftInteger, 0, nullptr},
        {"FornecedorMaster", ftString, 100, "Fornecedor"},
        {"CodigoReferenciaMaster", ftString, 60},
        {"ReferenciaMaster", ftString, 60, "Referência"},
        {"DescricaoProdMaster", ftString, 100, "Descrição"},
        {"DescrProdRef", ftString, 100, "Produto a Referenciar"},
        {"CodigoProduto", ftLargeint, 0, "Código"},
        {"Referencia", ftString, 60, "Referência"},
        {"DescrProduto", ftString, 100, "Descrição"},
        {"CodigoNCM", ftString, 20, "NCM"},
        {"DescrNCM", ftString, 100, "Descrição NCM"},
        {"Score", ftInteger},
        {"CFOPORIGEM", ftInteger, 0, "CFOP Origem"},
        {"CFOP", ftInteger, 0, "CFOP Destino", "CODIGOCFOP"},
        {"CSTICMS", ftString, 20, "CST ICMS", "CODIGOCSTICMS"},
        {"CSTIPI", ftString, 20, "CST IPI", "CODIGOCSTIPI"},
        {"TIPOALTERACAO", ftInteger},
        {"ProdutoItemDescr", ftString, 100, nullptr},
        {"ProdutoReferencia", ftString, 60, nullptr},
        {"ProdutoUnidade", ftString, 20, nullptr},
        {"ProdutoNCM", ftString, 20, nullptr},
        {"ProdutoCODENQIPI", ftString, 20, nullptr},
        {"ProdutoCODSELOIPI", ftString, 20, nullptr},
        {"ProdutoCLASSENQIPI", ftString, 20, nullptr},
        {"ProdutoEAN", ftString, 20, nullptr},
        {"ProdutoIndicadorTipo", ftString, 100, nullptr},
    };
    for (const auto &coluna : Colunas) {
        TField &campo = dados.AddField(coluna.Nome, coluna.Tipo, coluna.Tamanho);
        campo.DisplayLabel = coluna.Caption;
        campo.Visible = coluna.Caption != nullptr;
        campo.Definicao.Dicionario = coluna.Dicionario;
    }
    dados["CFOP"].Definicao.GridButtonStyle = "cbsEllipsis";
    dados.CreateDataSet();
}

}

TnTabelaImportada::TnTabelaImportada(TnFisDPImportarLctoFis &dono, const char *nome, const char *tabela, TnQuando quando)
    : Tabela(tabela), Quando(quando)
{
    Caption = nome;
    nLogChanges = false;
    // Registration follows the order in which the members are constructed, which is that of their
    // declaration. The list itself must therefore be declared before the first dataset. It holds
    // plain pointers and owns nothing.
    dono.tabelas.push_back(this);
}

// Remembers a node and, when it hangs in the engine's own tree, also what is needed to make it
// again: the tree's count of clearings, the type and the text. A node of the caller's tree gets no
// count and is later handed out as it is.
TnItemMensagem &TnItemMensagem::operator=(TnTreeNode *novo)
{
    item = novo;
    limpezas.reset();
    const auto raiz = [](const TnTreeNode *no) {
        while (no->Pai)
            no = no->Pai;
        return no;
    };
    // IsEmpty has to be asked first, because front() needs at least one element. Comparing the
    // roots tells the own tree from a foreign one.
    if (item && !proprias.IsEmpty() && raiz(item) == raiz(proprias.Itens().front().get())) {
        limpezas = *proprias.Limpezas().lock();
        tipo = item->Tipo;
        texto = item->Texto;
    }
    return *this;
}

TnItemMensagem::operator TnTreeNode *()
{
    // A count that differs means that the tree was cleared since and the stored pointer is dead,
    // so only the counts are compared and the pointer is not followed. The new node is assigned
    // through operator=, which stores the present count; until the next clearing the same node is
    // returned. It is added without a parent, whatever the old one had.
    if (limpezas && *limpezas != *proprias.Limpezas().lock())
        *this = &proprias.Add(tipo, texto);
    return item;
}

// ---- datasets

TnFisDPImportarLctoFis::TnFisDPImportarLctoFis()
{
    NaoCriarTrans = true; // reading takes long, and must hold no locks meanwhile
    MsgTreeExibir = true;
    CriarDadosDeTrabalho();
}

void TnFisDPImportarLctoFis::CriarDadosDeTrabalho()
{
    Criar(cdsImpressoraFiscal,
          {{"CODIGOEMPRESA", ftInteger},
           {"CODIGOESTAB", ftInteger},
           {"CODIGOIMPRESSORAFISCAL", ftInteger},
           {"DESCRIMPRESSORAFISCAL", ftString, 20},
           {"NUMEROSERIE", ftString, 20},
           {"TIPOIMPRESSORAFISCAL", ftString, 20},
           {"INCREMENTOREDUCAOZ", ftSmallint},
           {"DETALHAFORMAPGTO", ftSmallint},
           {"NRCAIXA", ftSmallint},
           {"CDMODELO", ftString, 20}});
    Criar(cdsChave, {{"ChaveOld", ftLargeint}, {"ChaveNew", ftLargeint}});
    Criar(cdsMascEst, {{"SiglaEstado", ftString, 2}, {"MascInscrEstad", ftString, 25}});
    Criar(cdsDocFisReferenciado,
          {{"INDMOV", ftInteger},
           {"SER", ftString, 4},
           {"SUB", ftString, 3},
           {"NUMDOC", ftLargeint},
           {"DTDOC", ftDate},
           {"CHAVENFE", ftString, 44},
           {"CHAVELCTOFIS", ftLargeint},
           {"PESSOA", ftLargeint},
           {"VALORCONTABIL", ftFloat},
           {"ESPECIE", ftString, 8},
           {"CDMODELO", ftString, 20},
           {"EMITENTENF", ftString, 20}});
    Criar(cdsIdentFiscal,
          {{"IDFIESTMUN_ID", ftLargeint, 0, 0, true},
           {"CODIGO", ftLargeint, 0, 0, true},
           {"ESTADO_ID", ftLargeint, 0, 0, true},
           {"CIDADE_ID", ftLargeint, 0, 0, true}});
    CriarSelecao(cdsRelacProdFornecSelecao);

    Criar(cdsLogs, {{"TpTab", ftString, 1}, {"ID", ftLargeint}, {"Doc", ftString, 150}, {"Log", ftString, 1}});
    // Labels, widths and handlers sit on the fields that Criar has just made, so they are set
    // after it and would have to be set again if the dataset were created anew.
    cdsLogs["TpTab"].DisplayLabel = "Tipo";
    cdsLogs["TpTab"].Definicao.DisplayWidth = 6;
    cdsLogs["TpTab"].OnGetText = cdsLogsTpTabGetText;
    cdsLogs["Doc"].DisplayLabel = "Documento";
    cdsLogs["Log"].Definicao.DisplayWidth = 30;
    cdsLogs["Log"].OnGetText = cdsLogsLogGetText;
}

void TnFisDPImportarLctoFis::CriarEstruturaCDS(const QString &tabela, TnClientDataSet &dados, const QString &filtro)
{
    Passo("CriarEstruturaCDS: " + tabela);
    // The query serves only for its columns: even with a filter that finds rows, none of them is
    // copied.
    std::vector<TFieldDef> campos = CamposDe(*ExecutarSQL(QString("select * from %1 %2").arg(tabela, filtro)));
    // The extra column goes behind those of the table, because the insert statement takes its
    // parameters from the fields by position.
    if (tabela.compare("PRODUTO", Qt::CaseInsensitive) == 0 && AlteraProdutos())
        campos.push_back({"OPERACAOBANCO", ftSmallint});
    // A column with 2 decimals gets 4, one with 6 keeps 6.
    for (TFieldDef &campo : campos)
        if (campo.DataType == ftFMTBcd)
            campo.Precision = std::max(campo.Precision, 4);
    Criar(dados, std::move(campos));
    dados.TableName = tabela;
    // The bookmarks kept for fixed assets point to rows that Criar has just dropped.
    if (&dados == &cdsLctoBem)
        EsquecerBens();
}

// Copies columns and no rows. The destination loses the rows it had, and its TableName is not set
// here.
void TnFisDPImportarLctoFis::CopiarEstruraCDS(const TnClientDataSet &origem, TnClientDataSet &destino) { Criar(destino, CamposDe(origem)); }

void TnFisDPImportarLctoFis::LimparClients(bool somenteDados)
{
    for (TnTabelaImportada *dados : tabelas) {
        if (!dados->Active() || dados->Caption == "curFiliais")
            continue;
        // A row still being edited is given up before the rows are taken away.
        dados->Cancel();
        (somenteDados ? EmptyDataSetCDS : LimparCDS)(*dados);
    }
    // It stood on a product row that may be gone now, so a product has to be processed again
    // before it is used.
    curProduto = nullptr;
    EsquecerBens();
    // What was added to these may not have been written.
    for (auto *codigos : {&curSpedFis0450, &curSpedFis0460, &curProcesReferenc})
        codigos->reset();
}

void TnFisDPImportarLctoFis::DestruirCurSPED()
{
    // Without curCFOP, ValidarCfop turns to the registry until an importer loads the list again.
    for (auto *cursor : {&curCFOP, &curSpedFis0450, &curSpedFis0460, &curProdutoBanco, &curProcesReferenc})
        cursor->reset();
}

// ---- the run

void TnFisDPImportarLctoFis::Executar()
{
    // What an earlier run remembered is dropped before the base class starts, since the registries
    // may have changed in between. Clearing cfopsComErro also lets a CFOP that is still missing be
    // reported again in this run.
    servicosMunicipais = {};
    proximoProduto.Refresh();
    proximaSequencia.Refresh();
    cfopsComErro.clear();
    unidadesImob.clear();
    aliquotasDoRegime.clear();
    codigosCEST.reset();
    nUtilQuarvelRegrasEspeciaisPISCOFINS_U::ControleRegrasEspeciaisPISCOFINS().LimparDadosCache();
    nUtilRelacPisCofinsTabSPED_U::ControleRelacPisCofinsTabSPED().LimparChave();
    nUtilPessoa_U::ControlePessoa().LimparControle(); // a person that failed in another import would cancel this one
    TnDMPowerParam::Executar();
    // ProcessarSpedFis0205 adds rows to this dataset, so its columns must exist before the first
    // product is changed. AlterarProduto therefore has to be set before Executar.
    if (AlteraProdutos())
        CriarEstruturaCDS("SPEDFIS0205", cdsSPEDFIS0205);
}

// Keys are counted within the company, so CodigoEmpresa must be set before any of the
// CarregarChave routines is called. Another station may take the key before the write, which is
// when it can still be exchanged.
int64_t TnFisDPImportarLctoFis::ProximaChave(const char *passo, const char *tabela, const char *campo)
{
    Passo(passo);
    return PegarProximoCodigo(tabela, campo, "CODIGOEMPRESA = :CODIGOEMPRESA", {CodigoEmpresa});
}

void TnFisDPImportarLctoFis::CarregarTabelaImportacao()
{
    // Cleared first, so that UsaFormulas answers false when there is no table or when loading it
    // fails, and Regra does not outlive the module it points to. dmRegra is the owner.
    Regra = nullptr;
    if (TabelaImportacao <= 0)
        return;
    CdsTabImpRegra = ExecutarSQL("select SEQTABIMPORT, CSTPISCOFINS, REGRARECEITA, REGRABASECALCULO from TABELAIMPORTACAOREGRA "
                                 "where SEQTABIMPORT = :pSEQTABIMPORT order by CSTPISCOFINS",
                                 {TabelaImportacao});
    dmRegra = std::make_unique<nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo>();
    Regra = dmRegra.get();
    Regra->RegistrarFISProd();
}

// ---- the source database

TnConfigBanco TnFisDPImportarLctoFis::ConfigOutro() const
{
    TnConfigBanco config;
    config.Tipo = Banco == 0 ? Oracle : Banco == 2 ? MSSQL : FireBird;
    // The Servidor setting counts for SQL Server alone. Firebird takes its server from the
    // product's INI file, and for Oracle none is set here.
    if (config.Tipo == MSSQL)
        config.Servidor = Servidor;
    else if (config.Tipo == FireBird)
        config.Servidor = CriarINIProduto().Ler("Importacao", "ServidorFirebird");
    if (config.Tipo != FireBird)
        config.Driver = CriarINIProduto().Ler("Importacao", config.Tipo == Oracle ? "DriverOracle" : "DriverSQLServer");
    config.Banco = Arquivo;
    config.Usuario = Usuario;
    config.Senha = Senha;
    return config;
}

QStringList TnFisDPImportarLctoFis::ComandosDaSessao() const
{
    if (ConfigOutro().Tipo != Oracle)
        return {};
    // The order matters: setting the territory resets the date format and the numeric characters
    // to those of the country, where the comma is the decimal sign. The last two commands then fix
    // dates as text and the point as decimal sign.
    return {"ALTER SESSION SET NLS_LANGUAGE = \"BRAZILIAN PORTUGUESE\"", "ALTER SESSION SET NLS_TERRITORY = BRAZIL",
            "ALTER SESSION SET NLS_DATE_FORMAT = 'DD/MM/YYYY HH24:MI:SS'", "alter session set NLS_NUMERIC_CHARACTERS='.,'"};
}

// Opens a further connection, which belongs to the caller. If connecting or one of the session's
// commands fails, the connection is released and the error is raised again with the original
// message in it.
std::unique_ptr<TnDMConexao> TnFisDPImportarLctoFis::nSQLConnectionNovaConect() const
{
    try {
        auto conexao = std::make_unique<TnDMConexao>();
        conexao->Conectar(ConfigOutro());
        conexao->PodeOnSQLConverte = false; // importers write in the source's own dialect
        for (const QString &comando : ComandosDaSessao())
            conexao->ExecuteDirect(comando);
        return conexao;
    } catch (const std::exception &erro) {
        throw Exception("Ocorreu um problema na conexão com a Outro base!\r\nMsg Original: \r\n" + MensagemDe(erro));
    }
}

void TnFisDPImportarLctoFis::ConectarOutro()
{
    Passo("ConectarCalvessa Inicial / Estab:" + QString::number(CodigoEstab));
    if (Executando())
        Progresso().IncProgressoParcial("Conectando-se ao banco de dados, aguarde.", 0);
    // Added only once it is open, so a failed attempt leaves the connection before in use. Older
    // ones stay in the list because datasets opened on them may still be fetching.
    origens.push_back(nSQLConnectionNovaConect());
    Passo("ConectarCalvessa Final / Estab:" + QString::number(CodigoEstab));
}

std::unique_ptr<TnClientDataSet> TnFisDPImportarLctoFis::ExecutarSQLOutro(const QString &sql, const Variant &parametros, bool inteiro)
{
    try {
        // Raised inside the try, so a missing connection is reported in the same way as a failed
        // query, with the SQL.
        if (origens.empty())
            throw Exception("A outra base não está conectada.");
        auto dados = GerarDBModelClientDataSet(sql, *origens.back());
        // -1 fetches the whole result at once; otherwise rows come in packets of 1000 while the
        // dataset is walked, and the connection must last until its end. Parameters are set before
        // Open, which runs the query.
        dados->PacketRecords = inteiro ? -1 : 1000;
        if (!parametros.IsNull())
            SetarParamSQL(*dados, parametros.AsList());
        dados->Open();
        return dados;
    } catch (const std::exception &erro) {
        // The cause is shown here, since the exception raised next carries only the general text
        // and the SQL.
        nShowException(Exception(MensagemDe(erro) + "\r\n" + sql));
        throw Exception("Erro na crição dos componentes de dados (GerarDBModelClientDataSet = nil): " + sql);
    }
}

// ---- messages and logs

TnTreeNode *TnFisDPImportarLctoFis::ItemAtual()
{
    // Reading ItemPai goes through its conversion, which makes the node again if the tree was
    // cleared. The result is null when neither a document nor an establishment has been set.
    TnTreeNode *documento = ItemPai;
    return documento ? documento : static_cast<TnTreeNode *>(ItemEstab);
}

void TnFisDPImportarLctoFis::RegistrarErro(const QString &texto)
{
    TemErro = true;
    MsgTree(ntMsgErro, texto, ItemAtual());
}

// The message goes under the establishment because it concerns any document with that CFOP. If
// 5102 is missing in 40 documents, there is one message, and only the node that was current at the
// first of them gets the error icon.
void TnFisDPImportarLctoFis::RegistrarErroNatureza(int64_t cfop)
{
    // Set before the check for repetition, so a CFOP already reported still counts as an error.
    TemErro = true;
    if (!cfopsComErro.insert(cfop).second)
        return;
    MsgTree(ntMsgErro,
            QString("A Natureza: %1 foi encontrada nos lançamentos, porém não está cadastrada! Cadastre-a para integrar!").arg(cfop),
            ItemEstab);
    if (TnTreeNode *item = ItemAtual())
        item->ImageIndex = ntMsgErro;
}

bool TnFisDPImportarLctoFis::ValidarCfop(int64_t cfop)
{
    if (curCFOP)
        curCFOP->SetRange({CodigoEstab, cfop});
    const bool existe = curCFOP ? !curCFOP->IsEmpty()
                                : !nFisDMDigitacaoCFOP_U::ControleCFOP().AsVariant(CodigoEmpresa, CodigoEstab, cfop, "CODIGOCFOP").IsNull();
    if (!existe)
        RegistrarErroNatureza(cfop);
    return existe;
}

void TnFisDPImportarLctoFis::Passo(const QString &texto)
{
    if (LogCompl)
        GravarLog(texto);
}

void TnFisDPImportarLctoFis::GravarLog(const QString &texto)
{
    // Both texts go into a single arg call, so a "%2" inside the message is not taken for a
    // placeholder. In the date format nn means minutes and mm months.
    arquivoLog << QString("** %1 **:\r\n%2\r\n").arg(FormatDateTime("dd/mm/yyyy hh:nn:ss", Now()), texto);
    // The file is given the whole text collected since the engine was created, not just the new
    // entry.
    GravarArquivo(arquivoLog.join(QString()), PegarDirTemp() + "Log.txt");
}

QString TnFisDPImportarLctoFis::DescreverEntrada() const
{
    // The header comes last: until then the current one is that of the document before.
    QString valor;
    // The header is looked at after the withheld record, so its value wins when both match. With
    // no match the value stays empty, as when a document is logged before either has been posted.
    for (const TnTabelaImportada *dados : {&cdsLctoFisEntRetido, &cdsLctoFisEnt})
        if (TemLinhas(*dados) && (*dados)["NUMERONF"].AsInteger() == NFNumero
            && (*dados)["CODIGOPESSOA"].AsInteger() == CodigoPessoaLctoFis)
            valor = (*dados)["VALORCONTABIL"].AsString();
    return QString("%1 | Mod. %2 | Ser. %3 | Num. %4 | Data %5 | Vlr Total %6 | Emitente %7")
        .arg(QString::number(CodigoEmpresa), NFEspecie, NFSerie, QString::number(NFNumero), Variant(DataLctoFis.Data()).AsString(), valor,
             QString::number(CodigoPessoaLctoFis));
}

void TnFisDPImportarLctoFis::AddDocLog(const QString &tabela, const QString &codigo)
{
    if (!cdsLogs.Active())
        cdsLogs.CreateDataSet();
    const bool entrada = tabela == "E";
    // Suppliers number their invoices alike.
    const VariantList documento = {NFNumero, CodigoPessoaLctoFis, NFEspecie, NFSerie};
    // The exchange stands first in the condition so that it runs for exits too; behind a false
    // operand it would be skipped and the document before would stay remembered. When an entry
    // logged as "D" is logged again as "C", its row is edited and ends as "C". Exits get a new row
    // at each call, without ID and DOC.
    const bool mesmo = std::exchange(documentoDoLog, documento) == documento && entrada && cdsLogs["TPTAB"].AsString() == tabela;
    TnEdicao edicao(cdsLogs, mesmo ? TnEdicao::Atual : TnEdicao::Nova);
    cdsLogs["TPTAB"] = tabela;
    cdsLogs["LOG"] = codigo;
    if (entrada) {
        cdsLogs["ID"] = NFNumero;
        cdsLogs["DOC"] = DescreverEntrada();
    }
    edicao.Post();
}

void TnFisDPImportarLctoFis::cdsLogsTpTabGetText(TField &campo, QString &texto, bool exibir)
{
    // Outside display the raw code is returned, so the stored value is what gets edited. A code
    // that is not in the list shows as empty text.
    static const QMap<QString, QString> Textos{{"E", "NFEN"}, {"S", "NFSA"}};
    texto = exibir ? Textos[campo.AsString()] : campo.AsString();
}

void TnFisDPImportarLctoFis::cdsLogsLogGetText(TField &campo, QString &texto, bool exibir)
{
    static const QMap<QString, QString> Textos{{"A", "Falta Cad. Pessoa"}, {"B", "Doc. Cancelado"}, {"C", "Gravado Ent."},
                                               {"D", "Gravado Ent. Ret."}, {"E", "Sem Itens"},      {"F", "Sem Naturezas"}};
    texto = exibir ? Textos[campo.AsString()] : campo.AsString();
}

// ---- code tables of SPED

static void CarregarCodigos(std::unique_ptr<TnClientDataSet> &cursor, const char *tabela, const char *coluna, int64_t empresa)
{
    // The code is the only column and also the index: IncluirCodigo reads its name and size from
    // field 0 and searches with FindKey.
    CarregarSQL(cursor, QString("select %1 from %2 where CODIGOEMPRESA = :CODIGOEMPRESA").arg(coluna, tabela), {empresa})
        .SetIndexFieldNames(coluna);
}

static bool EhDaEmpresa(const std::unique_ptr<TnClientDataSet> &cursor, int64_t empresa)
{
    // A list loaded for company 1 is not used for company 2, as its first parameter tells. One
    // without parameters is accepted for any company.
    return cursor && (cursor->Params.empty() || cursor->Params[0] == empresa);
}

void TnFisDPImportarLctoFis::CarregarTabInfCompl() { CarregarCodigos(curSpedFis0450, "SPEDFIS0450", "CODIGOINFCOMPL", CodigoEmpresa); }
void TnFisDPImportarLctoFis::CarregarObsLancFiscal() { CarregarCodigos(curSpedFis0460, "SPEDFIS0460", "CODIGOOBS", CodigoEmpresa); }
void TnFisDPImportarLctoFis::CarregarProcesReferenc() { CarregarCodigos(curProcesReferenc, "PROCESREFERENC", "NUMPROCREF", CodigoEmpresa); }

void TnFisDPImportarLctoFis::IncluirCodigo(TnClientDataSet &existentes, TnClientDataSet &novos, const QString &codigo,
                                           std::initializer_list<std::pair<const char *, Variant>> valores)
{
    const TField &campo = existentes.Fields(0);
    // The code is cut to the column's size before the search, or a long one would not be found
    // again. With size 6, "ABCDEFGH" and "ABCDEFXY" are the same code "ABCDEF", and the first
    // description stays.
    const QString cortado = codigo.left(campo.Size);
    if (existentes.FindKey({cortado}))
        return;
    TnLinhaImportada linha(novos, "CODIGOEMPRESA;" + campo.FieldName, {CodigoEmpresa, cortado});
    // The list of existing codes may have been read anew since this code was added, so the rows
    // waiting to be written are checked as well.
    if (!linha.Nova)
        return;
    linha.Gravar(valores);
    linha.Post();
    // Only after the Post, so that a code whose row failed does not count as existing.
    existentes.AppendRecord({cortado});
}

void TnFisDPImportarLctoFis::ProcessarSpedFis0450(const QString &codigo, const QString &descricao)
{
    if (!EhDaEmpresa(curSpedFis0450, CodigoEmpresa))
        CarregarTabInfCompl();
    IncluirCodigo(*curSpedFis0450, cdsSPEDFis0450, codigo, {{"DESCRINFCOMPL", descricao}});
}

void TnFisDPImportarLctoFis::ProcessarSpedFis0460(const QString &codigo, const QString &descricao)
{
    if (!EhDaEmpresa(curSpedFis0460, CodigoEmpresa))
        CarregarObsLancFiscal();
    IncluirCodigo(*curSpedFis0460, cdsSPEDFis0460, codigo, {{"DESCROBS", descricao}});
}

void TnFisDPImportarLctoFis::ProcessarProcesReferenc(const QString &numero, int origem)
{
    if (!EhDaEmpresa(curProcesReferenc, CodigoEmpresa))
        CarregarProcesReferenc();
    IncluirCodigo(*curProcesReferenc, cdsProcesReferenc, numero, {{"INDPROCREF", origem}, {"NATURACAOPROCREF", "99"}});
}

void TnFisDPImportarLctoFis::ProcessarSpedFis0205(int64_t produto, const QString &descricaoAnterior)
{
    constexpr int CampoDescricao = 3;
    TnLinhaImportada linha(cdsSPEDFIS0205, "CODIGOEMPRESA;CODIGOPRODUTO", {CodigoEmpresa, produto});
    // One row for each company and product, and the first call wins: its text is the description
    // from before this run, while a later one could already be a changed description.
    if (!linha.Nova)
        return;
    // The mapper writes to the dataset's current row, so it is filled between the opening of the
    // new row and its Post.
    auto &alteracao = cdsSPEDFIS0205.PegarMapper<TSPEDFIS0205Mapper>();
    alteracao.DATAALTER = Date();
    alteracao.NUMCAMPO = CampoDescricao;
    alteracao.VLRANTERIOR = descricaoAnterior;
    linha.Post();
}

N_CLASSE(TnFisDPImportarLctoFis);

}
