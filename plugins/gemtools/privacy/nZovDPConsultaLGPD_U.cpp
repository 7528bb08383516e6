// A person's request under the data protection law: what is stored under a CPF, what is done with it, and the report of that.
#include "nZovLGPD.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nConfirma.h"
#include "nExportFormat_U.h"
#include "nLogDB.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include "nZovSMensagens.h"
#include "npqUtil.h"
#include <QFileInfo>
#include <QJsonDocument>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QScopedValueRollback>

// Finds the personal data stored under a CPF in the tables listed as sensitive, shows it one value
// per line, and blocks, exports, anonymises or deletes it. A search keeps the typed values beside
// the grid, and Tratar checks and dispatches the actions, so a search of the same CPF has to come
// before anything but a block. Anonymising and deleting overwrite columns, clear the audit log and
// write history rows in one transaction. The report repeats the search without a form and builds
// its lines from the wording of that history, so the texts on both sides have to match.
Variant ValorAnonimo(const TnColunaBanco &coluna)
{
    // Blobs are handled before the comparisons below, which rely on the order of the type
    // constants: numbers first, then dates, then texts.
    if (coluna.Tipo == ftBlob)
        return coluna.AceitaNulo ? Variant() : Variant("");
    // The word is cut to the column's size so that it fits: a column of 5 characters gets "ANONI".
    // For the other text types the length is -1, which makes left() return the whole word.
    if (coluna.Tipo >= ftString)
        return QString("ANONIMIZADO").left(coluna.Tipo == ftString ? coluna.Tamanho : -1);
    // What is left is a date or a number. Both get a fixed value instead of null, so this also
    // works for columns that don't accept null.
    return coluna.Tipo >= ftDate ? Variant(EncodeDate(1900, 1, 1)) : Variant(0);
}

namespace nZovDPConsultaLGPD_U {

// Registrar puts this text before the history detail and Rodape looks for it there. History rows
// already stored carry it, so a changed wording would no longer be recognised in them.
constexpr char Revogacao[] = "Revogação do consentimento",
               AoBloquear[] =
                   "Ao bloquear os dados, eles ficarão apenas disponíveis para consulta, ficando as telas de cadastros bloqueadas "
                   "para alterações ou quaisquer tratamentos de dados.\r\nRessalvadas as alterações via API de integração, banco "
                   "de dados ou rotinas de importação.\r\n%1Recomenda-se a anonimização ou exclusão após 3 meses de bloqueio.";
// Indexed by TTipoHistoricoDadoPessoa, from thCadastro to thPortabilidade: the order here has to
// follow the enum.
constexpr const char *NomesDosTipos[] = {"Cadastro",          "Consulta dos Dados", "Anonimização de Dados",
                                         "Bloqueio de Dados", "Exclusão de Dados",  "Portabilidade de Dados"};

/// The registry of each table: it has the captions, and writes the audit log under its name.
const std::map<QString, QString> Cadastros = {{"PENSAOJUD", "TnFpaDMPensaoJud"},
                                              {"PENSAOJUDTERC", "TnFpaDMPensaoJudTerc"},
                                              {"EXPLORACAOMEDIANTECONTRATO", "TnCtbDMExploracaoMedianteContrato"},
                                              {"DEPENDENTE", "TnFpaDMDependente"},
                                              {"FUNCPESSOA", "TnFpaDMFuncPessoa"},
                                              {"TERCEIRO", "TnFpaDMTerceiro"},
                                              {"TESTEMUNHA", "TnZovDMTestemunha"},
                                              {"ESTAB", "TnZovDMEstab"},
                                              {"SOCIO", "TnZovDMSocio"},
                                              {"PESSOA", "TnZovDMPessoa"},
                                              {"CONTADOR", "TnZovDMContador"},
                                              {"PROCURADOR", "TnZovDMPROCURADOR"},
                                              {"PARTICIPANTE", "TnZovDMParticipante"},
                                              {"ESTABHISTORICO", "TnZovDMEstabHistorico"},
                                              {"PESSOAFINANCEIRO", "TnMobDMPESSOA"},
                                              {"PESSOACONTATO", "TnMobDMPESSOACONTATO"},
                                              {"PESSOAFISICA", "TnMobDMPESSOAFISICA"},
                                              {"PESSOAENDERECO", "TnMobDMPESSOAENDERECO"},
                                              {"PESSOACONSULTA", "TnMobDMPESSOACONSULTA"},
                                              {"PESSOAREFERENCIA", "TnMobDMPESSOAREFERENCIA"},
                                              {"PESSOACONTABANC", "TnMobDMPESSOACONTABANC"},
                                              {"PESSOAFINANCEIRODOC", "TnMobDMPESSOAFINANCEIRODOC"},
                                              {"CONTATO", "TnOrgDMContato"},
                                              {"CONTATOFONE", "TnOrgDMContatoFone"}};

/// For programs that don't have the registry.
const std::map<QString, QString> Nomes = {{"PESSOAFINANCEIRO", "Pessoas"},
                                          {"PESSOACONTATO", "Contatos das Pessoas"},
                                          {"PESSOAFISICA", "Pessoa Física"},
                                          {"PESSOAENDERECO", "Endereços"},
                                          {"PESSOACONSULTA", "Consulta Financeira"},
                                          {"PESSOAREFERENCIA", "Referências"},
                                          {"PESSOACONTABANC", "Conta Bancária"},
                                          {"PESSOAFINANCEIRODOC", "Documentos Diversos"},
                                          {"EXPLORACAOMEDIANTECONTRATO", "Exploração Mediante Contrato"},
                                          {"NOME", "Nome"},
                                          {"APELIDO", "Apelido / Nome Fantasia"},
                                          {"INSCFEDERAL", "CPF/CNPJ"},
                                          {"INSCRFEDERAL", "CPF/CNPJ"},
                                          {"DATANASC", "Data de Nascimento"},
                                          {"VALOR", "Contato"},
                                          {"NOMEMAE", "Nome da Mãe"},
                                          {"NOMEPAI", "Nome do Pai"},
                                          {"DTNASCIMENTO", "Data de Nascimento"},
                                          {"RGNUMERO", "RG"},
                                          {"RGDATAEXP", "Data de Expedição do RG"},
                                          {"RGORGAO", "Órgão Emissor do RG"},
                                          {"NROREGISTROPROFISSIONAL", "Registro Profissional"},
                                          {"NRENDERECO", "Número"},
                                          {"COMPLEMENTO", "Complemento"},
                                          {"NOMEEMPRESA", "Nome da Empresa"},
                                          {"ARQUIVOXML", "Resposta"},
                                          {"DSREFERENCIA", "Referência"},
                                          {"TELEFONE", "Telefone"},
                                          {"OBSERVACAO", "Observação"},
                                          {"OBS", "Observação"},
                                          {"NRCONTABANC", "Número da Conta"},
                                          {"NOMEARQUIVOBLOB", "Documento"}};
// A name without an entry comes back as it is, so a table or column that is missing from the list
// still gets a caption: its own name.
QString NomeOu(const QString &nome)
{
    const auto achado = Nomes.find(nome);
    return achado == Nomes.end() ? nome : achado->second;
}

/// How people call a table and its columns.
struct TnLegendas {
    explicit TnLegendas(const QString &tabela)
        : cadastro(Cadastros.contains(tabela) ? CriarDMNovo<TnDMClientDataSet>(Cadastros.at(tabela)) : nullptr),
          Tabela(cadastro ? cadastro->Caption() : NomeOu(tabela))
    {}
    const TField *Campo(const QString &nome) const { return cadastro ? cadastro->nClientDataSet.FindField(nome) : nullptr; }
    QString Coluna(const QString &nome) const { return Campo(nome) ? Campo(nome)->Caption() : NomeOu(nome); }
    // Turns a stored code into the name the registry shows for it, ignoring case, so a stored "f"
    // finds the entry for "F". Without a registry, or for a value that it doesn't list, the stored
    // text itself is shown.
    QString Valor(const TField &dado) const
    {
        if (const TField *campo = Campo(dado.FieldName))
            for (const auto &[nome, valor] : campo->Definicao.NomesValores)
                if (valor.compare(dado.AsString(), Qt::CaseInsensitive) == 0)
                    return nome;
        return dado.DataType == ftBlob ? "(arquivo)" : dado.AsString();
    }
    // Has to stay declared before Tabela: members are initialised in this order, and Tabela reads
    // the caption from here.
    const TnDMPtr<TnDMClientDataSet> cadastro;
    const QString Tabela;
};

/// Names from the lists of sensitive data go into statements: only those that the database has.
QString Conferida(const QString &tabela, const QString &coluna)
{
    // Table and column names can't be bound as ? values, they are concatenated into the SQL. This
    // check is what keeps a wrong entry in the lists from reaching a statement.
    if (!TabelaCampoExiste(tabela, coluna))
        throw Exception(QString("O dado sensível \"%1.%2\" não existe no banco de dados.").arg(tabela, coluna));
    return coluna;
}
// The column through which a table is tied to a person. It needn't hold the CPF itself: it may be
// a code that DoTitular follows to another table. ParametrosLog takes an empty answer as a table
// without such a tie.
QString CampoCPF(const QString &tabela) { return PegarValorCampo("TABELADADOSENSIVEL", "CAMPOCPF", "NOMETABELA = ?", {tabela}).AsString(); }

/// The person's rows of a table; where it has companies, those of one.
TFieldsWhere DoTitular(const QString &tabela, const QString &cpf, int64_t empresa)
{
    // It names CONTATO as the outer table, so it works only inside a statement that reads or
    // updates CONTATO.
    static const QString doSocio = "exists (select 1 from SOCIO S where S.INSCRFEDERAL = ? and S.CODIGOEMPRESA = ? and S.CODIGOEMPRESA = "
                                   "CONTATO.CODIGOEMPRESA and S.CODIGOSOCIO = CONTATO.CODIGOSOCIO)";
    // Keyed by the linking column, for tables that reach the CPF through another one. Each
    // condition must have exactly two placeholders, first the CPF and then the company, because
    // the values are bound in that order below.
    static const std::map<QString, QString> atravesDe = {
        // its company is what the client is, not who keeps it
        {"CODIGOPESSOAFIN",
         "CODIGOPESSOAFIN in (select CODIGOPESSOAFIN from PESSOAFINANCEIRO where INSCFEDERAL = ? "
         "and (CODIGOEMPRESA = ? or CODIGOEMPRESA is null))"},
        {"CODIGOSOCIO", doSocio},
        {"CODIGOCONTATO", "CODIGOCONTATO in (select CODIGOCONTATO from CONTATO where " + doSocio + ")"}};
    // PESSOAFINANCEIRO has the CPF in its own INSCFEDERAL, but goes through its code as well, so
    // that the rule about rows without a company applies to it just as to the tables that depend
    // on it.
    const QString chave = tabela == "PESSOAFINANCEIRO" ? "CODIGOPESSOAFIN" : CampoCPF(tabela);
    TFieldsWhere onde;
    if (const auto achada = atravesDe.find(chave); achada != atravesDe.end()) {
        onde.Condicao = achada->second;
        onde.Valores = {cpf, empresa};
        return onde;
    }
    onde.Add(Conferida(tabela, chave), cpf);
    // A table without this column is shared by the companies, so the condition is the CPF alone
    // and an action reaches the data of them all. Buscar marks such rows, and DadosEscolhidos asks
    // before going on.
    if (TabelaCampoExiste(tabela, "CODIGOEMPRESA"))
        onde.Add("CODIGOEMPRESA", empresa);
    return onde;
}

/// A column of the person's rows, where it has this value.
struct TnDado {
    QString Tabela, Campo;
    Variant Valor; ///< null: every one, as with pictures

    // Apagar uses this to remove repeats and later splits it at the semicolon, table first and
    // column second.
    QString Par() const { return Tabela + u';' + Campo; }
    // Asks the database at each call, because the linking column is configured per table.
    bool EhCPF() const { return Campo == CampoCPF(Tabela); }
};

// Overwrites the given columns in the person's rows. It opens no transaction of its own: Apagar
// holds one around it, so that the data, the log and the history change together.
struct TnAnonimizador {
    std::vector<TnDado> Dados;

    // With excluir a column that accepts null becomes null; one that doesn't gets the same
    // placeholder as in anonymising. The rows themselves stay in the table in both cases.
    void Anonimizar(const QString &cpf, int64_t empresa, bool excluir)
    {
        // The CPF finds the row: it goes last.
        std::ranges::stable_partition(Dados, [](const TnDado &dado) { return !dado.EhCPF(); });
        for (const TnDado &dado : Dados) {
            const QString campo = Conferida(dado.Tabela, dado.Campo);
            // The statement is only prepared, to learn the column's type, size and whether it
            // accepts null; no row is read here.
            const TnColunaBanco coluna = nDMConexao.Preparar("select " + campo + " from " + dado.Tabela).Comando().Colunas().at(0);
            TFieldsWhere onde = DoTitular(dado.Tabela, cpf, empresa);
            // Limits the change to the rows with the chosen value. If the person has two rows with
            // the phones A and B and only A was selected, B stays.
            if (!dado.Valor.IsNull())
                onde.Add(campo, dado.Valor);
            // Has to come before the update: the condition may include the old value, and after
            // the update it would no longer find the rows whose log has to be cleared.
            ApagarHistorico(dado.Tabela, campo, onde);
            // Columns that are already null are left so, instead of receiving a placeholder that
            // would suggest there had been data. The new value is written as a literal, so the
            // placeholders in the statement are just those of the condition and match its values.
            ExecutarSQLDireto(
                QString("update %1 set %2 = %3 where %2 is not null and %4")
                    .arg(dado.Tabela, campo, ValorParaSQL(excluir && coluna.AceitaNulo ? Variant() : ValorAnonimo(coluna)), onde.Condicao),
                onde.Valores);
        }
    }

private:
    /// The audit log has the earlier values.
    static void ApagarHistorico(const QString &tabela, const QString &campo, const TFieldsWhere &onde)
    {
        // The log is addressed by the row's primary key; for a table without one there is nothing
        // to look it up by.
        const QStringList chave = nDMConexao.PegarChavePrimaria(tabela);
        if (chave.isEmpty())
            return;
        // Selects the key columns in the same order as their names are joined for the log. A key
        // of columns A and B goes as "A;B" with the values in that order, such as 1 and 7.
        const auto linhas = ExecutarSQL(QString("select %1 from %2 where %3").arg(chave.join(", "), tabela, onde.Condicao), onde.Valores);
        linhas->ForEach([&] {
            VariantList valores;
            for (int i = 0; i < linhas->FieldCount(); ++i)
                valores.push_back(linhas->Fields(i).AsVariant());
            ApagarDoLog(tabela, campo, chave.join(u';'), valores);
        });
    }
};

struct TnAnonimizadorHistorico {
    /// The rows of one action, numbered from 1, share their moment. Each action gets a later one, whatever this station's clock says.
    static void InserirHistorico(const QString &cpf, TTipoHistoricoDadoPessoa tipo, const QString &texto, int sequencia)
    {
        // Read again for each row. For the second row of an action it is the moment that the first
        // one has just stored, so an action's rows must be written in sequence, starting with 1.
        const TDateTime ultimo = PegarValorCampo("HISTORICODADOPESSOAL", "max(DATAHORAHISTORICO)", "INSCRFEDERAL = ?", {cpf}).AsDateTime();
        // If the newest row is ahead of this station's clock, a new action gets that row's moment
        // plus 10 parts instead of Now(). This keeps the order by moment and sequence equal to the
        // order in which things were done.
        InsertRegistro("HISTORICODADOPESSOAL", "INSCRFEDERAL, DATAHORAHISTORICO, TIPOACAO, DETALHE, SEQ",
                       {cpf, sequencia > 1 ? ultimo : std::max(Now(), TDateTime::DePartes(ultimo.Partes() + 10)), tipo, texto, sequencia});
    }
};

// In the cloud this is true at once and no dialog opens; elsewhere the user has to confirm.
bool PodeSeguir(const QString &pergunta) { return EhCloud() || ConfirmaSemVolta(pergunta); }

// The search and its actions. Executar fills the grid and the list behind it, Tratar runs the
// actions on them, and the methods that take or return JSON are the web client's way into the same
// code. State that lasts between calls is the CPF and company last searched, which may differ from
// the parameters by the time an action starts.
class TnZovDPConsultaLGPD : public TnDMPowerParamTab, public IConsultaLGPD {
public:
    // Public because the report reads the history from here after running the search.
    TnClientDataSet Historico;

    void DataModuleCreate() override
    {
        nDBGrid.ReadOnly = false;
        // The user may only tick rows. The other columns are shown, and some of them lead back to
        // the stored data.
        for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
            nClientDataSet.Fields(i).Definicao.ReadOnly = nClientDataSet.Fields(i).FieldName != "Selecionado";
        AgruparPorTabela();
        Historico.nLogChanges = false;
        Historico.AddField("DATAHORAHISTORICO", ftTimeStamp).DisplayLabel = "Data - Hora";
        TField &tipo = Historico.AddField("TIPOACAO", ftInteger);
        tipo.DisplayLabel = "Ação";
        // Gives the grid the names to show in place of the type's number.
        for (int i = thCadastro; i <= thPortabilidade; ++i)
            tipo.Definicao.NomesValores.emplace_back(NomesDosTipos[i], QString::number(i));
        Historico.AddField("DETALHE", ftString, 1000).DisplayLabel = "Detalhe";
        Historico.CreateDataSet();
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamTab::DepoisConfigurar(form);
        form.CriarToolButton("Menu de opções", "Menu de opções", "Ctrl+M", [this] { MostrarMenu(); }).SetVisible(!EhCloud());
        // The form may be configured again, and the pointers from the time before would then still
        // be in the menu.
        menu.clear();
        // Creates a button that is visible in the cloud only. Elsewhere it stays hidden and is run
        // through MostrarMenu, which is why it is created in both cases.
        const auto acao = [&](const char *nome, const char *caption, std::function<void()> executar) {
            TnAcaoForm &botao = form.CriarToolButton(caption, caption, {}, std::move(executar));
            botao.Name = nome;
            botao.SetVisible(EhCloud());
            return &botao;
        };
        // The returned function holds copies of the type and the flag, because the button calls it
        // long after this method has ended.
        const auto tratar = [this](TTipoHistoricoDadoPessoa tipo, bool linha = false) { return [=, this] { Tratar(tipo, linha); }; };
        menu = {acao("nActAbrirCadTerceiros", "Adicionar Terceiros", [] { ShowForm(ExigirDM("TnZovDMTerceirosLGPD")); }),
                acao(EhCloud() ? "nActRelatorioLogCloud" : "nActAbrirConsultaLog", "Histórico Operações de Cadastros",
                     [this] { AbrirConsultaLog(); }),
                acao(AcaoBloquear(), "Bloquear Dados", tratar(thBloqueio)),
                acao("nActAnonimizacaoDados", "Anonimizar Dados", tratar(thAnonimizacao)),
                acao("nActExcluirDados", "Excluir dados", tratar(thExclusao)),
                acao("nActPortabilidade", "Portabilidade", tratar(thPortabilidade)),
                acao("nActRevogarConsentimento", "Revogar consentimento", [this] { Revogar(); })};
        // The log action has this name only in the cloud; elsewhere nothing is found and the hint
        // stays as it was.
        if (TnAcaoForm *doLog = form.FindAction("nActRelatorioLogCloud"))
            doLog->Hint = "Relatório Log";
        // These two act on the current row alone, so they are kept out of the menu, whose actions
        // work on the selected rows.
        acao("nActExcluirRegistro", "Excluir registro", tratar(thExclusao, true));
        acao("nActAnonimizarRegistro", "Anonimizar registro", tratar(thAnonimizacao, true));
        // Comes last because it finds the buttons by name and uses them without a check: they all
        // have to exist by now.
        MostrarSituacao();
    }

    void Executar() override
    {
        // Taken before the rows are removed, so that a new search after an action can return to
        // about the same place.
        const int posicao = nClientDataSet.RecNo();
        nClientDataSet.Cancel();
        nClientDataSet.EmptyDataSet();
        primeiras.clear();
        achados.clear();
        // A copy of the CPF, since the parameter can be changed after the search. Tratar compares
        // the two and refuses to act on rows that belong to somebody else.
        consultado = CPF();
        empresa = Param("pCodigoEmpresa").AsInteger(-1);
        // Tables without a linking column can't be tied to a person and are left out.
        for (const auto tabelas = ExecutarSQL("select NOMETABELA from TABELADADOSENSIVEL where CAMPOCPF is not null order by 1");
             !tabelas->Eof(); tabelas->Next())
            Buscar(tabelas->Fields(0).AsString());
        nClientDataSet.First();
        // RecNo counts from 1: from record 5 the cursor goes to the first row and then 4 ahead.
        // With an empty grid the subtraction would give a negative step, hence the lower limit of
        // 0.
        nClientDataSet.MoveBy(std::max(posicao - 1, 0));
        // Without a form this is the report repeating the search, which must not count as one more
        // consultation by a user.
        if (Form())
            Registrar(thConsulta, "Execução de consulta");
        // Comes after Registrar so that the history on the screen already has the line of this
        // search.
        MostrarSituacao();
        // The tabs are created by the first search only; later ones find them there.
        if (Form() && Abas().empty()) {
            CriarTab("Resultado da Busca");
            CriarTab("Histórico").Grade = &gradeHistorico;
        }
    }

    QJsonObject BuscarSituacaoBloqueioCloud(const QString &json) override
    {
        // The comma makes Receber run first, so the situation is that of the CPF in the request
        // and not of the one before.
        return Responder([&] { return Receber(Ler(json)), Situacao(); });
    }
    QJsonObject BloquearDesbloquearCloud(const QString &json) override
    {
        return Responder([&] {
            // Set up before the parameters are received, so the flag is cleared even if the
            // validation or the action throws.
            const auto fim = qScopeGuard([this] { Param("pRevogacaoConsentimento") = "0"; }); // it holds for one request
            Receber(Ler(json));
            Tratar(thBloqueio);
            return Situacao();
        });
    }
    QJsonObject BuscarParametrosRelatorioLog(const QString &json) override
    {
        return Responder([&] {
            Receber(Ler(json)["parametros"].toObject());
            return ParametrosLog(Ler(json)["tabela"].toString());
        });
    }
    QJsonObject ExecutarRevogacaoCloud(const QString &tipo) override
    {
        return Responder([&] {
            // Restored when the call ends, also by an exception. Otherwise the next ordinary
            // action would be recorded as a revocation.
            const QScopedValueRollback guarda(revogando, true);
            // The cast to the enum checks nothing by itself, so only numbers within these limits
            // are turned into an action.
            if (const int64_t numero = VarToIntDef(tipo); numero >= thAnonimizacao && numero <= thPortabilidade)
                Tratar(TTipoHistoricoDadoPessoa(numero));
            return QJsonObject{{"Sucesso", true}};
        });
    }
    bool VerificarExistenciaMultiplosRegistros(const QString &, const QString &) const override { return !EhCloud(); }

private:
    // The name differs by environment. DepoisConfigurar creates the button and MostrarSituacao
    // finds it through this one method, so that both agree.
    static const char *AcaoBloquear() { return EhCloud() ? "nActBloquearDesbloquearCloud" : "nActBloquearDesbloquear"; }
    // The formatted CPF is the key used for searching, blocking and history. A raw parameter would
    // not match rows stored with the formatted one.
    QString CPF() const { return FormatarInscrFederal(nifCPF, Param("pCPF").AsString()); }
    // The block is the existence of a row in BLOQUEIOLGPD; there is no flag elsewhere in these
    // methods.
    bool Bloqueado() const { return PegarTemRegistro("BLOQUEIOLGPD", "CPF = ?", {CPF()}); }
    // "0" means blocked and "1" free, the same codes as in the grid's SituacaoCpf.
    QJsonObject Situacao() const { return {{"Situacao", Bloqueado() ? "0" : "1"}}; }
    static QJsonObject Ler(const QString &json) { return QJsonDocument::fromJson(json.toUtf8()).object(); }
    // Each key of the request becomes the parameter of that name. The validation comes after all
    // are set and throws if they don't hold, which Responder turns into an answer.
    void Receber(const QJsonObject &parametros)
    {
        for (const QString &nome : parametros.keys())
            Param(nome) = parametros[nome].toVariant().toString();
        ValidarDado();
    }
    // The web client gets an error as JSON under "Erro" instead of an exception.
    static QJsonObject Responder(const std::function<QJsonObject()> &metodo)
    try {
        return metodo();
    } catch (const std::exception &erro) {
        return {{"Erro", MensagemDe(erro)}};
    }
    // During a revocation the detail becomes, for example, "Revogação do consentimento - Os dados
    // foram bloqueados", and from that beginning the report knows to add its footer.
    void Registrar(TTipoHistoricoDadoPessoa tipo, const QString &texto, int sequencia = 1) const
    {
        TnAnonimizadorHistorico::InserirHistorico(CPF(), tipo, revogando ? Revogacao + (" - " + texto) : texto, sequencia);
    }

    /// A table's rows stay together, and the first one has its name.
    void AgruparPorTabela()
    {
        // With the name shown on a table's first row only, sorting would separate the other rows
        // from it and leave them without a visible table.
        nDBGrid.Ordenar = nDBGrid.Pesquisa = false;
        // Only the displayed text is emptied. The field keeps the table's name in every row, and
        // the report and the export read it from there.
        nClientDataSet["Tabela"].OnGetText = [this](TField &tabela, QString &texto, bool) {
            texto = primeiras.contains(Linha()) ? tabela.AsString() : QString();
        };
        nDBGrid.OnDrawColumnCell = [](const TField &coluna, TnEstiloCelula &estilo) { estilo.Negrito = coluna.FieldName == "Tabela"; };
    }
    /// With its street, which many share.
    static QString Endereco(const TnClientDataSet &linha)
    {
        const Variant rua =
            PegarValorCampo("VENDERECO", "ENDERECO1, ENDERECO2", "CODIGOENDERECO = ?", {linha["CODIGOENDERECO"].AsVariant()});
        return rua[0].AsString() + TemDados(", ", linha["NRENDERECO"].AsString()) + " - " + rua[1].AsString();
    }
    /// A person may stand in a table more than once: one line for each different value.
    void Buscar(const QString &tabela)
    {
        // Uses the CPF and company kept by Executar, the same ones that Apagar passes on later, so
        // both work with the same rows.
        const TFieldsWhere onde = DoTitular(tabela, consultado, empresa);
        const auto linhas = ExecutarSQL("select * from " + tabela + " where " + onde.Condicao, onde.Valores);
        if (linhas->IsEmpty())
            return;
        const TnLegendas legendas(tabela);
        bool primeira = true;
        for (const auto campos = ExecutarSQL("select NOMECAMPO, TIPO from CAMPODADOSENSIVEL where NOMETABELA = ? order by 1", {tabela});
             !campos->Eof(); campos->Next()) {
            // Starts empty for each column: an equal text in another column is still a line of its
            // own.
            QStringList vistos;
            // Taken once, outside the loop: the field belongs to the result set and gives the
            // value of whichever row the loop is on.
            const TField &dado = (*linhas)[campos->Fields(0).AsString()];
            linhas->ForEach([&] {
                const bool endereco = dado.FieldName == "NRENDERECO"; // it stands for the whole address, also where there is none
                const QString valor = endereco ? Endereco(*linhas) : legendas.Valor(dado);
                // Skips nulls, empty files and values already listed. Three rows with the names
                // Ana, Ana and Ana Lima give two lines. Files all have the same text, so one line
                // stands for all of them.
                if ((dado.IsNull() && !endereco) || (dado.DataType == ftBlob && dado.AsString().isEmpty()) || vistos.contains(valor))
                    return;
                vistos << valor;
                // The values go by position and have to follow the order of the grid's fields. The
                // last one is the size of the list before the push below, which is the index the
                // new entry will have.
                nClientDataSet.AppendRecord({consultado, legendas.Tabela, 0, legendas.Coluna(dado.FieldName), campos->Fields(1).AsInteger(),
                                             valor, TabelaCampoExiste(tabela, "CODIGOEMPRESA") ? 1 : 0, tabela, dado.FieldName, Variant(),
                                             int64_t(achados.size())});
                // A null value means every row, which is right for files. An address without a
                // number is therefore stored as an empty text: as null, deleting that one line
                // would also wipe the numbers of the person's other addresses.
                achados.push_back({tabela, dado.FieldName,
                                   dado.DataType == ftBlob ? Variant()
                                       : endereco          ? Variant(dado.AsString())
                                                           : dado.AsVariant()});
                // Marks the first line that the table really adds, whichever column it comes from,
                // since the earlier columns may have had nothing to show.
                if (std::exchange(primeira, false))
                    primeiras.insert(Linha());
            });
        }
    }

    /// The history, and what a block switches off.
    void MostrarSituacao()
    {
        const bool bloqueado = Bloqueado();
        nClientDataSet.ForEach([&] {
            nClientDataSet.Edit();
            nClientDataSet["SituacaoCpf"] = bloqueado ? "0" : "1";
            nClientDataSet.Post();
        });
        Historico.EmptyDataSet();
        CopyDataCDS(*ExecutarSQL("select * from HISTORICODADOPESSOAL where INSCRFEDERAL = ? order by DATAHORAHISTORICO, SEQ", {consultado}),
                    Historico);
        // The report's search has no form and needs just the data set and the history filled
        // above.
        if (!Form())
            return;
        Form()->FindAction(AcaoBloquear())->SetCaption(bloqueado ? "Desbloquear Dados" : "Bloquear Dados");
        // Disabled rather than hidden, because MostrarMenu goes by this state to choose its items.
        // Unblocking, the log and the third parties remain available during a block.
        for (const char *nome : {"nActAnonimizacaoDados", "nActExcluirDados", "nActPortabilidade", "nActRevogarConsentimento"})
            Form()->FindAction(nome)->SetEnabled(!bloqueado);
        for (const char *nome : {"nActExcluirRegistro", "nActAnonimizarRegistro"})
            Form()->FindAction(nome)->SetVisible(!bloqueado);
    }

    void MostrarMenu()
    {
        // Filled in step with the captions, so the position chosen in the list is also the
        // position here, even when disabled actions were skipped.
        std::vector<TnAcaoForm *> ligadas;
        QStringList itens;
        for (TnAcaoForm *acao : menu)
            if (acao->Enabled())
                itens << ligadas.emplace_back(acao)->Caption;
        if (const int escolha = nInputQueryListBox("Menu de opções", itens); escolha >= 0)
            ligadas[size_t(escolha)]->Execute();
    }
    void Revogar()
    {
        // Sets the order of the list. The choice is an index into this array, not the type's
        // number: the first item, 0, is thExclusao.
        constexpr TTipoHistoricoDadoPessoa tipos[] = {thExclusao, thBloqueio, thAnonimizacao, thPortabilidade};
        QStringList itens;
        for (const auto tipo : tipos)
            itens << NomesDosTipos[tipo];
        const int escolha = nInputQueryListBox(
            "A revogação de consentimento implica na finalização do vínculo.\r\nEscolha uma ação a ser tomada sobre os dados:", itens);
        // Tells Escolhido to ignore the ticks and Registrar to name the revocation, for as long as
        // Tratar runs.
        const QScopedValueRollback guarda(revogando, true);
        if (escolha >= 0)
            Tratar(tipos[escolha]);
    }

    // The single way to the actions. It checks the CPF and the block first, then runs the action,
    // and refreshes and prints only if that reports that something was done.
    void Tratar(TTipoHistoricoDadoPessoa tipo, bool soEstaLinha = false)
    {
        // A tick that is still being edited is saved first; otherwise it would not count among the
        // selected rows.
        nClientDataSet.CheckBrowseMode();
        // In the cloud the rows come with the request and tell whose data it is. A block works
        // from the parameter alone, without rows.
        if (EhCloud() && tipo != thBloqueio)
            Param("pCPF") = nClientDataSet["CPF"].AsString();
        ValidarDado();
        // Keeps a revocation started by a caller, and in the cloud also takes it from the
        // request's parameter. The earlier state returns at the end.
        const QScopedValueRollback guarda(revogando, revogando || (EhCloud() && Param("pRevogacaoConsentimento").AsBoolean()));
        if (tipo != thBloqueio && CPF() != consultado) // the rows on the screen are another person's
            throw Exception("Execute antes a consulta deste CPF.");
        // Blocking works as a switch, so a revocation that chose it for a blocked CPF would
        // otherwise lift the block.
        if ((tipo != thBloqueio || revogando) && Bloqueado()) // a revocation never unblocks
            throw Exception("Os dados deste CPF estão bloqueados.");
        if (!(tipo == thBloqueio ? BloquearDesbloquear() : tipo == thPortabilidade ? Portabilidade() : Apagar(tipo, soEstaLinha)))
            return;
        // The values in the grid and in the list behind it are outdated once the columns were
        // overwritten, so they are searched again.
        if (!EhCloud() && (tipo == thAnonimizacao || tipo == thExclusao))
            Executar();
        MostrarSituacao();
        if (!EhCloud())
            Imprimir(tipo);
    }
    void Imprimir(TTipoHistoricoDadoPessoa tipo) const
    try {
        // The report gets no list of what was done, only the type and today's date, and picks the
        // matching history rows. It therefore covers all actions of this type on this CPF today.
        ShowReport("nZovRRLGPD",
                   {{"pCodigoEmpresa", Param("pCodigoEmpresa").AsInteger()}, {"pCPF", CPF()}, {"pTipo", tipo}, {"pData", Date()}});
    } catch (const Exception &erro) {
        throw Exception("Problema ao imprimir os dados da consulta!\r\nErro: " + erro.Message());
    }

    bool BloquearDesbloquear()
    {
        const bool bloquear = !Bloqueado();
        // Only blocking asks for confirmation. The question fills the placeholder with a line
        // break, the report with nothing.
        if (bloquear && !PodeSeguir(QString(AoBloquear).arg("\r\n")))
            return false;
        // The change of the block and its history row are committed together, so neither is stored
        // without the other.
        TnTransacao transacao;
        if (bloquear)
            InsertRegistro("BLOQUEIOLGPD", "CPF,DATA,USUARIO", {CPF(), Now(), nDMConexao.CodigoUsuario});
        else
            LimpaRegistro("BLOQUEIOLGPD", "CPF = ?", {CPF()});
        Registrar(thBloqueio, bloquear ? "Os dados foram bloqueados" : "Os dados foram desbloqueados");
        transacao.Commit();
        return true;
    }

    bool Apagar(TTipoHistoricoDadoPessoa tipo, bool soEstaLinha)
    {
        constexpr const char *avisos[2][2] = {{"Ao anonimizar os dados eles deixarão de estar vinculado ao titular.",
                                               "Ao anonimizar o dado ele deixará de estar vinculado ao titular. "},
                                              {"Ao excluir os dados eles deixarão de existir no cadastro do titular.",
                                               "Ao excluir o dado ele deixará de existir no cadastro do titular."}};
        const bool excluir = tipo == thExclusao;
        const QString feito = excluir ? "excluído" : "anonimizado";
        // A row's own action ignores the ticks; otherwise the count is of what Escolhido accepts,
        // which during a revocation means all rows that the law doesn't require.
        const int quantos = soEstaLinha ? 1 : Escolhidos();
        if (quantos == 0 && !EhCloud())
            throw Exception("Selecione os dados.");
        if (nClientDataSet.IsEmpty()
            || !PodeSeguir(QString("%1 Esta é uma ação irreversível, confirma a ação?\r\n\r\nDados: %2")
                               .arg(QString(avisos[excluir][soEstaLinha]))
                               .arg(quantos)))
            return false;
        // Checks the single row. For several rows DadosEscolhidos does the same while collecting
        // them.
        if (soEstaLinha && Obrigatorio())
            throw Exception(QString("Este dado não pode ser %1 pois cumpre uma obrigação legal.").arg(feito));
        // Collected before the transaction starts, because DadosEscolhidos may stop to ask the
        // user.
        const std::vector<TnDado> dados = soEstaLinha ? std::vector{Dado()} : DadosEscolhidos();
        QStringList pares;
        for (const TnDado &dado : dados)
            pares << dado.Par();
        // One history row for each column, not for each value: three selected names from PESSOA
        // give a single line for NOME.
        pares.removeDuplicates();
        TnTransacao transacao;
        TnAnonimizador{dados}.Anonimizar(consultado, empresa, excluir);
        // The sequence goes up before it is used, so the rows are numbered from 1, as
        // InserirHistorico needs to give them one common moment.
        for (int sequencia = 0; const QString &par : pares) // the report reads column and table back from this wording
            Registrar(tipo, QString("Dado %1 da tabela %2 foi %3").arg(par.section(u';', 1), par.section(u';', 0, 0), feito), ++sequencia);
        transacao.Commit();
        // With nothing selected, which in the cloud gets this far, Tratar learns that there is
        // nothing to refresh.
        return !pares.isEmpty();
    }
    // Type 1 marks data kept under a legal obligation: it can't be anonymised or deleted here, and
    // the report lists it as kept.
    bool Obrigatorio() const { return nClientDataSet["Tipo"].AsInteger() == 1; }
    int64_t Linha() const { return nClientDataSet["Indice"].AsInteger(); }
    // Leads from the current row to the typed value found by the search; the grid itself has only
    // the displayed text. The table and column must agree with the entry, so a row can't point to
    // some other one.
    const TnDado &Dado() const
    {
        // A negative index becomes a very large number in this conversion, so the check of the
        // size catches it too.
        const auto indice = size_t(Linha());
        if (indice >= achados.size() || achados[indice].Tabela != nClientDataSet["NomeTabela"].AsString()
            || achados[indice].Campo != nClientDataSet["NomeCampo"].AsString()) // a web client may bring the rows itself
            throw Exception("Execute antes a consulta deste CPF.");
        return achados[indice];
    }
    bool Escolhido() const { return revogando ? !Obrigatorio() : nClientDataSet["Selecionado"].AsInteger() == 1; }
    int Escolhidos() const
    {
        int quantos = 0;
        nClientDataSet.EmTodas([&] { quantos += Escolhido(); });
        return quantos;
    }
    std::vector<TnDado> DadosEscolhidos()
    {
        std::vector<TnDado> dados;
        bool geral = false, obrigatorio = false;
        nClientDataSet.ForEach([&] {
            if (!Escolhido())
                return;
            dados.push_back(Dado());
            // Clearing the value widens the entry to the whole column.
            if (revogando) // also what came in since the search
                dados.back().Valor = Variant();
            obrigatorio |= Obrigatorio();
            geral |= nClientDataSet["TipoCadastro"].AsInteger() == 0;
        });
        // Refused before the question about other companies, so the user isn't asked to confirm
        // something that can't be done.
        if (obrigatorio)
            throw Exception("Selecione somente dados que não são de obrigação legal.");
        // Raised when at least one selected row is from a table without a company. Declining ends
        // the action with an exception, before anything was changed.
        if (geral
            && !PodeSeguir(
                "Esses dados pertencem à tabela única na base de dados, dessa forma a ação selecionada será aplicada para todas as "
                "empresas que compartilham da mesma tabela.\r\nDeseja confirmar a operação?"))
            throw Exception("Cancelado pelo usuário");
        return dados;
    }

    bool Portabilidade()
    {
        if (!EhCloud())
            nShowMessage(
                "Após realizar a portabilidade dos dados recomendamos que seja utilizada a ação de \"Excluir Dados\" para que eles sejam eliminados do banco de dados.");
        // In the cloud the file goes to the temporary folder with the time down to milliseconds in
        // its name, which keeps exports apart. Elsewhere the user chooses, and an empty name means
        // that they gave up.
        ResultFile = EhCloud()
            ? PegarDirTemp() + FormatDateTime("yymmddhhnnsszzz", Now()) + "dadosPortabilidade.csv"
            : SelecionarArquivo("Informe o local para salvar o arquivo", "*.csv (*.csv)", true, "dadosPortabilidade.csv");
        if (ResultFile.isEmpty())
            return false;
        // The export gets its own data set with five readable columns, so that ticks, indexes and
        // codes of the grid stay out of the file. All rows go, selected or not.
        TnClientDataSet linhas;
        for (const char *coluna : {"NomeTabela", "NomeCampo", "Tabela", "Dado", "Detalhe"})
            linhas.AddField(coluna, ftString, nClientDataSet[coluna].Size);
        linhas.CreateDataSet();
        CopyDataCDS(nClientDataSet, linhas);
        linhas.First();
        nExportFormat_U::TnExportFormat(linhas, QFileInfo(ResultFile).path(), QFileInfo(ResultFile).fileName(), ";").Executar();
        // Recorded after the export, so one that fails with an exception leaves no history of
        // having been done.
        Registrar(thPortabilidade, "A base de dados foi portabilizada, porém o titular decidiu pela manutenção de seu cadastro no sistema");
        return true;
    }

    QJsonObject ParametrosLog(const QString &tabela) const
    {
        QStringList codigos;
        // Both conditions keep the list empty for a table without a registry or a linking column,
        // so the lookup of the registry's name at the end is reached only for tables that have
        // one.
        if (Cadastros.contains(tabela) && !CampoCPF(tabela).isEmpty()) {
            const TFieldsWhere onde = DoTitular(tabela, CPF(), Param("pCodigoEmpresa").AsInteger(-1));
            // The log keeps its parameters as pairs of name and value, so each key column is
            // looked up on its own. They are searched in the log's own connection where there is
            // one, and in the main one otherwise.
            for (const QString &coluna : QStringList(nDMConexao.PegarChavePrimaria(tabela)))
                codigos << PegarValorCampo("LOGPARAMVALOR", "CODIGOPARAM", "NOMEPARAM = ? and VALORPARAM = ?",
                                           {coluna, PegarValorCampo(tabela, coluna, onde.Condicao, onde.Valores).AsString()},
                                           LogarDB() ? LogarDB()->ConexaoLog() : nDMConexao)
                               .AsString();
        }
        // A key column without an entry in the log gives an empty text. What remains is joined, so
        // the codes 12 and 40 become "12;40".
        codigos.removeAll(QString());
        if (codigos.isEmpty())
            return {{"EncontrouDados", false}};
        return {{"EncontrouDados", true}, {"Objeto", Cadastros.at(tabela)}, {"CodigoParam1", codigos.join(u';')}};
    }
    void AbrirConsultaLog()
    {
        const QJsonObject achados = ParametrosLog(nClientDataSet["NomeTabela"].AsString());
        if (!achados["EncontrouDados"].toBool())
            return nShowMessage("Não há operações registradas para este cadastro.");
        // Kept in a member: a local pointer would release the query at the end of this method,
        // while its form may still be open.
        log = ExigirDMNovo<TnDMPowerParam>("TnZovDPConsultaLog");
        log->SetIgnorarLookup(true);
        log->Param("pDataHoraInicial") = Variant();
        log->Param("pDataHoraFinal") = Now();
        log->Param("pObjeto") = achados["Objeto"].toString();
        log->Param("pCodigoOperacao") = "7;10";
        log->Param("pCodigoParam1") = achados["CodigoParam1"].toString();
        ShowForm(*log);
        log->Executar();
    }

    QString consultado; ///< the CPF and the company whose data the grid shows
    int64_t empresa = -1;
    std::vector<TnDado> achados; ///< by the row's index
    std::set<int64_t> primeiras; ///< each table's first row
    // Changed only through guards that put the earlier value back, so it is true just while a
    // revocation is being carried out.
    bool revogando = false;
    // Created by the form and only pointed to from here, in the order in which the menu shows
    // them.
    std::vector<TnAcaoForm *> menu;
    TnGrade gradeHistorico{.DataSet = &Historico, .Nome = "Historico"};
    TnDMPtr<TnDMPowerParam> log;
};

/// The lines of the report: what one kind of operation did on one day.
class TnZovDPDadoRelatorioLGPD : public TnDMPowerParamGrid {
public:
    // Repeats the search in an instance of its own, then turns the day's history rows into lines.
    // After a deletion the grid no longer has what was removed, so those names come from the
    // history texts.
    void Executar() override
    {
        nClientDataSet.EmptyDataSet();
        nClientDataSet.SetIndexFieldNames("Titulo;SubTitulo;NomeCampo");
        const auto consulta = ExigirDMNovo<TnZovDPConsultaLGPD>("TnZovDPConsultaLGPD");
        // The parameters have to be set before the search, which takes its own copies of them.
        for (const char *nome : {"pCodigoEmpresa", "pCPF"})
            consulta->Param(nome) = Param(nome);
        consulta->Executar();
        const int64_t tipo = Param("pTipo").AsInteger();
        QStringList textos;
        TnClientDataSet &historico = consulta->Historico;
        historico.ForEach([&] {
            if (historico["TIPOACAO"].AsInteger() == tipo && historico["DATAHORAHISTORICO"].AsDateTime().Data() == Param("pData").AsDate())
                textos << historico["DETALHE"].AsString();
        });
        if (textos.isEmpty())
            return;
        // The history is ordered by moment, so the last text is the day's latest state: after a
        // block and an unblock on one day only the unblock is reported.
        if (tipo == thBloqueio)
            Bloqueio(consulta->nClientDataSet, textos.last());
        else if (tipo == thPortabilidade)
            Terceiros(Rodape(textos.join(u' '), "portabilidade"));
        else
            Apagados(consulta->nClientDataSet, textos, tipo == thExclusao);
        nClientDataSet.First();
    }

private:
    static QString Rodape(const QString &texto, const char *acao)
    {
        return texto.contains(Revogacao)
            ? QString("Ação de %1 foi realizada em virtude da revogação de conscentimento para tratamento de dados.").arg(acao)
            : QString();
    }
    void Apagados(TnClientDataSet &dados, QStringList textos, bool excluidos)
    {
        textos.removeDuplicates(); // one value after the other
        dados.ForEach([&] {
            // These lines come from the repeated search and show what is still stored after the
            // action.
            if (dados["Tipo"].AsInteger() != 1)
                return;
            nClientDataSet.AppendRecord({"Em virtude de obrigação legal, ou regulatória serão mantidos os dados a seguir elencados",
                                         "Dados Pessoais - " + dados["Tabela"].AsString(), dados["Dado"].AsString(),
                                         dados["Detalhe"].AsString()});
        });
        for (const QString &texto : textos) {
            // Depends on the wording written by Apagar: "Dado NOME da tabela PESSOA foi excluído"
            // gives NOME and PESSOA. The pattern isn't tied to the start of the text, so it also
            // matches behind the mention of a revocation.
            const auto nomes = QRegularExpression("Dado (\\S+) da tabela (\\S+)").match(texto);
            // The keys of the caption lists are in capitals, and the history has the table's name
            // as the database list spells it.
            const TnLegendas legendas(nomes.captured(2).toUpper());
            nClientDataSet.AppendRecord(
                {QString("Realizada a ação de %1 para os campos a seguir listados:").arg(excluidos ? "Exclusão" : "anonimização"),
                 (excluidos ? "Dados Excluídos - " : "Dados Anonimizados - ") + legendas.Tabela,
                 legendas.Coluna(nomes.captured(1)),
                 {},
                 {},
                 Rodape(texto, excluidos ? "exclusão" : "anonimização")});
        }
    }
    void Bloqueio(TnClientDataSet &dados, const QString &texto)
    {
        // Has to look for the longer word: "bloqueados" is also a part of "desbloqueados" and
        // would match both texts.
        const bool livre = texto.contains("desbloqueados");
        const QString informacao = livre
            ? "Ao desbloquear os dados, eles ficarão disponíveis para ações na consulta de dados pessoais e em telas de "
              "cadastros, alterações ou quaisquer tratamentos de dados."
            : QString(AoBloquear).arg("");
        dados.ForEach([&] {
            nClientDataSet.AppendRecord({livre ? "Desbloqueio de dados" : "Bloqueio de dados",
                                         dados["Tabela"].AsString(),
                                         dados["Dado"].AsString(),
                                         {},
                                         informacao,
                                         Rodape(texto, "bloqueio")});
        });
    }
    void Terceiros(const QString &rodape)
    {
        const auto ativos = ExecutarSQL("select INSCRFEDERAL, RAZAOSOCIAL from TERCEIROSLGPD where ATIVO = '1'");
        const auto linha = [&] {
            nClientDataSet.AppendRecord({{}, "Terceiros", ativos->Fields(0).AsVariant(), ativos->Fields(1).AsVariant(), {}, rodape});
        };
        // Without active third parties the line is still added once, with empty fields, so the
        // report has a row to carry its footer.
        ativos->IsEmpty() ? linha() : ativos->ForEach(linha);
    }
};

/// Who receives personal data from the office.
class TnZovDMTerceirosLGPD : public TnDMClientDataSet {
public:
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // Checked before the number, so an automatic item is refused for what it is and not for a
        // detail of its contents.
        ExigirManual();
        if (!ValidarCNPJ(Campo("INSCRFEDERAL").AsString()))
            throw EnField("INSCRFEDERAL", nZovSCNPJInvalido);
    }

private:
    // Deleting doesn't go through ValidarDado, so the rule about automatic items is applied here
    // as well.
    void nClientDataSetBeforeDelete() override { ExigirManual(); }
    void ExigirManual() const
    {
        // "0" marks an item entered by hand; other values come from the automatic integration and
        // can't be changed or deleted here.
        if (Campo("TIPO").AsString() != "0")
            throw EnField("INSCRFEDERAL", "Este item não pode ser alterado pois é de integração automática.");
    }
};

}

void RegistrarLGPD(TnPacote &pacote)
{
    using namespace nZovDPConsultaLGPD_U;
    // The classes are registered in any case; the setting decides only whether their actions are
    // generated.
    const auto seLigado = [](const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &modulos) {
        if (nConfig.Ligado("consulta.lgpd"))
            GerarPrincActionDeclarado(classe, acoes, handler, modulos);
    };
    pacote.Registrar({"TnZovDPConsultaLGPD", {}, FabricarDM<TnZovDPConsultaLGPD>, seLigado});
    pacote.Registrar({"TnZovDPDadoRelatorioLGPD", {}, FabricarDM<TnZovDPDadoRelatorioLGPD>, seLigado});
    pacote.Registrar({"TnZovDMTerceirosLGPD", {}, FabricarDM<TnZovDMTerceirosLGPD>, seLigado});
    pacote.Registrar({"TnZovDCTerceirosLGPD", {}, FabricarDM<TnDMClientDataSet>, seLigado});
    // A copy of the declaration registered above, so this has to come after that registration.
    TnDeclaracao relatorio = ProcurarClasse("TnZovDPDadoRelatorioLGPD")->Declaracao;
    // Cleared in the copy, so the report class adds no second menu entry for the same lines.
    relatorio.Menus.clear();
    pacote.Registrar({"TnZovRRLGPD", relatorio, FabricarDM<TnZovDPDadoRelatorioLGPD>});
}
