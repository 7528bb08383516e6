/*
 * Drives the log screens and the log's maintenance processes against a test database, and compares
 * what they show with short joined texts. Entries are either written straight into the log tables,
 * which gives full control over times and parameters, or arise by including users through the
 * registry. Achar runs the query process and reads its dataset; Clicar presses a button of the
 * clearing process. Since the query stays in processo after a run, a test can go on reading its
 * detail datasets until the next Rodar replaces it.
 */
#include "nAdministracao.h"
#include "nLogDB.h"
#include "nUtilArquivo.h"
#include "nUtilitarios.h"
#include "nZovDPConsultaLog_U.h"
#include "npqUtil.h"
#include "nUsuarioLimitado.h"
#include <QDir>

using namespace nZovDPConsultaLog_U;
using testing::HasSubstr;

namespace {

class Log : public Administracao {
protected:
    // The id is stored as RESULTADO too, so a result filter or a sum of results can be checked
    // against the ids. An empty fim stands for an execution with no recorded end.
    static void Execucao(int id, const char *inicio, const Variant &fim, int operacao = nloProcesso)
    {
        Executar("insert into LOGGERAL (IDLOG, DATAHORAINICIO, DATAHORAFIM, RESULTADO, CODIGOLOGOPERACAO) values (?, ?, ?, ?, ?)",
                 {id, inicio, fim, id, operacao});
    }
    // Value rows are shared: two executions may name the same codigo, hence "update or insert" for
    // the value and a plain insert for the link. The link's third column falls as codigo rises (1
    // gives 99, 2 gives 98), so an order by it differs from the order by code.
    static void Parametro(int id, int codigo, const char *nome, const char *valor)
    {
        Executar("update or insert into LOGPARAMVALOR values (?, ?, ?)", {codigo, nome, valor});
        Executar("insert into LOGPARAM values (?, ?, ?)", {id, codigo, 100 - codigo});
    }
    // The cast throws std::bad_cast unless the last Rodar ran the query process, so call Achar
    // first.
    TnZovDPConsultaLog &Consulta() const { return dynamic_cast<TnZovDPConsultaLog &>(*processo); }
    // Fails the test if the run leaves any message, then joins the rows found; no rows give an
    // empty text.
    QString Achar(const Valores &filtros = {}, const QStringList &colunas = {"ID"})
    {
        EXPECT_EQ(Rodar("TnZovDPConsultaLog", filtros), "");
        return Mostrado(Consulta().nClientDataSet, colunas);
    }
    void Clicar(const char *botao, std::initializer_list<QString> ditas)
    {
        // The answers must be queued before the click, because the action asks for them while it
        // executes.
        respostas.Fila = ditas;
        ExigirDMNovo("TnZovDPLimparLog")->CriarForm().FindAction(botao)->Execute();
    }
};

}

TEST_F(Log, ExecutionsAreFoundByEveryFilter)
{
    Execucao(1, "09/06/2024 23:00:00", "10/06/2024 01:00:00");
    Execucao(2, "09/06/2024 00:00:00", "11/06/2024 12:00:00");
    Execucao(3, "10/06/2024 08:00:00", {}, nloCadastro_Inclusao);
    Parametro(1, 1, "A", "1");
    Parametro(1, 2, "B", "2");
    Parametro(2, 1, "A", "1");
    const Variant de = "10/06/2024 00:00:00", ate = "10/06/2024 23:59:59";
    // With both limits an execution counts if it starts or ends between them: 1 ends at 01:00 on
    // the 10th and 3 starts at 08:00, while 2 spans the whole day and is left out. A final limit
    // at midnight still covers its day. A lone initial limit tests the start, a lone final one the
    // end. Execution 1 lasts exactly 7200 seconds, so 7199 finds it and 7200 does not. The quote
    // in pObjeto is searched for as text, and two parameter filters must both hold.
    const std::pair<Valores, const char *> casos[] = {{{{"pDataHoraInicial", de}, {"pDataHoraFinal", ate}}, "1; 3"},
                                                      {{{"pDataHoraInicial", de}, {"pDataHoraFinal", de}}, "1; 3"},
                                                      {{{"pDataHoraInicial", de}}, "3"},
                                                      {{{"pDataHoraFinal", ate}}, "1"},
                                                      {{{"pDuracaoMinima", 7199}}, "1; 2"},
                                                      {{{"pDuracaoMinima", 7200}}, "2"},
                                                      {{{"pCodigoOperacao", "10..12"}}, "3"},
                                                      {{{"pResultado", "1;3"}}, "1; 3"},
                                                      {{{"pObjeto", "x' or '1'='1"}}, ""},
                                                      {{{"pCodigoParam1", "1"}}, "1; 2"},
                                                      {{{"pCodigoParam1", "1"}, {"pCodigoParam5", "2"}}, "1"}};
    for (const auto &[filtros, achadas] : casos)
        EXPECT_EQ(Achar(filtros), achadas) << filtros.front().first;

    EXPECT_EQ(Achar({}, {"TempoGasto"}), "02:00:00; d2 12:00:00; 00:00:00");
    EXPECT_EQ(TextoDuracao(1), "00:00:00");
    // Totals are grouped by operation. For Processo the results add up to 1 + 2 = 3, and the
    // durations of 2 and 60 hours have a mean of 31 hours, shown as d1 07:00:00.
    EXPECT_EQ(Mostrado(Consulta().Totais, {"Operacao", "Quantidade", "Resultado", "Media", "Maximo"}),
              "Inclusão,1,3,00:00:00,00:00:00; Processo,2,3,d1 07:00:00,d2 12:00:00");
    // The parameter dataset follows the current execution, here the first. B precedes A because
    // its link holds 98 against 99.
    EXPECT_EQ(Mostrado(Consulta().nClientDataSetParam, {"NomeParam"}), "B; A");
    Consulta().nClientDataSet.Next();
    EXPECT_EQ(Mostrado(Consulta().nClientDataSetParam, {"NomeParam"}), "A");
    EXPECT_THAT(Consulta().nClientDataSetLog["Texto"].AsString().toStdString(), HasSubstr("ID: 2\r\n"));

    TnRelatoriosMostrados mostrados;
    ShowReport("nZovRRLog", {{"pCodigoOperacao", "1"}});
    const auto &tabelas = mostrados.Relatorios.at(0).Tabelas;
    EXPECT_EQ(tabelas.at(0).Linhas.at(1).mid(0, 5).join(','), "2,,,Processo,2");
    // Execution 1 has two parameters and execution 2 has one, which makes the three rows.
    EXPECT_EQ(tabelas.at(1).Linhas.size(), 3u) << "the parameters of all executions";
}

TEST_F(Log, AUserSeesTheEntriesOfTheCompaniesThatAreOpenToHim)
{
    // Company 44, named by the last entry below, is deliberately not among those created.
    for (int empresa = 2; empresa <= 9; ++empresa)
        CriarEmpresa(empresa);
    CriarEstabelecimento(1, 2);
    int entrada = 0, codigo = 0;
    // Each inner list is one entry's parameters. Entries and parameters are numbered on from 1, so
    // entry 2 owns values 2 and 3, entry 3 owns 4 and 5, and entry 7 owns 10.
    for (const std::vector<std::pair<const char *, const char *>> &ditos :
         std::vector<std::vector<std::pair<const char *, const char *>>>{{{"CODIGOPESSOA", "2"}},
                                                                         {{"CODIGOEMPRESA", "1"}, {"CODIGOESTAB", "1"}},
                                                                         {{"CODIGOEMPRESA", "1"}, {"CODIGOESTAB", "2"}},
                                                                         {{"pCodigoEmpresa", "2"}, {"pCodigoEstab", "2"}},
                                                                         {{"pInclusionEmpresa", "1;2..3"}},
                                                                         {{"pInclusionEmpresa", "1;3"}},
                                                                         {{"CodigoEmpresaDest", "44"}}}) {
        Execucao(++entrada, "10/06/2024 08:00:00", {});
        for (const auto &[nome, valor] : ditos)
            Parametro(entrada, ++codigo, nome, valor);
    }
    EXPECT_EQ(Achar(), "1; 2; 3; 4; 5; 6; 7");
    EntrarSemDireitos({});
    // Entry 1 names no company and stays visible under each filter. An entry that names several
    // needs them all open: "1;2..3" is hidden from a user of company 1 alone, and "1;3" appears
    // only once both are allowed. Entry 7 stays hidden even under "<> 2", as company 44 is not
    // registered. A parameter value is visible exactly when its entry is.
    for (const auto &[filtro, entradas, valores] : {std::tuple{"CodigoEmpresa = 1", "1; 2; 3", "1; 2; 3; 4; 5"},
                                                    {"CodigoEmpresa <> 2", "1; 2; 3; 6", "1; 2; 3; 4; 5; 9"},
                                                    {"CodigoEmpresa = 1 and CodigoEstab = 2", "1; 3", "1; 4; 5"},
                                                    {"CodigoEmpresa = 2", "1; 4", "1; 6; 7"}}) {
        // The filter is changed while the user is logged in, so the process and both registries
        // have to apply the new one at their next opening.
        Executar("update USUARIO set FILTROEMPRESA = ? where CODIGOUSUARIO = 7", {filtro});
        EXPECT_EQ(Achar(), entradas) << filtro;
        EXPECT_EQ(Mostrado(Abrir("TnZovDCLogGeral", false), {"IDLOG"}), entradas) << filtro;
        EXPECT_EQ(Mostrado(Abrir("TnZovDCLogParamValor", false), {"CODIGOPARAM"}), valores) << filtro;
    }
    // The queue is empty because the refusal comes before a directory is asked for.
    EXPECT_THAT(ErroDe([&] { Clicar("actExportarlog", {}); }), HasSubstr("só trabalha com algumas"));
}

TEST_F(Log, OneCompanyAmongManyIsToldFromTheOthers)
{
    constexpr int Ultima = 40;
    for (int empresa = 1; empresa <= Ultima; ++empresa) {
        if (empresa > 1)
            CriarEmpresa(empresa);
        Execucao(empresa, "10/06/2024 08:00:00", {});
        Parametro(empresa, 2 * empresa, "CODIGOEMPRESA", qPrintable(QString::number(empresa)));
        // The person's code equals company 1's number in every entry, so taking it for a company
        // would hide the other entries from their own users.
        Parametro(empresa, 2 * empresa + 1, "CODIGOPESSOA", "1");
    }
    EntrarSemDireitos({});
    // 2, 21 and 22 share digits, so a comparison by part of the text would mix them up; 1 and 40
    // are the two ends.
    for (const int empresa : {1, 2, 9, 21, 22, Ultima}) {
        QStringList outras, valores;
        // Builds the complement. For company 2 the user sees entry 2 with values 4 and 5, and
        // under "<>" the other 39 entries with their 78 values.
        for (int outra = 1; outra <= Ultima; ++outra)
            if (outra != empresa) {
                outras << QString::number(outra);
                valores << QString::number(2 * outra) << QString::number(2 * outra + 1);
            }
        const QString propria = QString::number(empresa), seus = QString("%1; %2").arg(2 * empresa).arg(2 * empresa + 1);
        for (const auto &[filtro, entradas, ditos] :
             {std::tuple{"CodigoEmpresa = ", propria, seus}, {"CodigoEmpresa <> ", outras.join("; "), valores.join("; ")}}) {
            Executar("update USUARIO set FILTROEMPRESA = ? where CODIGOUSUARIO = 7", {filtro + propria});
            EXPECT_EQ(Achar(), entradas) << filtro << empresa;
            EXPECT_EQ(Mostrado(Abrir("TnZovDCLogParamValor", false), {"CODIGOPARAM"}), ditos) << filtro << empresa;
        }
    }
}

TEST_F(Log, ALimitLeadsToWhatRanThen)
{
    Execucao(1, "10/06/2024 08:00:00", {});
    Execucao(2, "10/06/2024 09:00:00", {}, nloLimite);
    Parametro(2, 1, "HoraInicio", "10/06/2024 07:30:00");
    Parametro(2, 2, "Aplicativo", "C:\\Sistema\\NCTB.EXE");
    Parametro(2, 3, "Estacao", "10.0.0.9");
    Executar("insert into LOGESTACAO values (4, 'a', 'b', '10.0.0.9', 'c', null)");
    Achar();
    Consulta().Detalhar();
    // Entry 1 is an ordinary execution, so asking for its details opens no second query.
    EXPECT_EQ(FindGlobalDataModule("TnZovDPConsultaLog", "LImite"), nullptr);
    Consulta().nClientDataSet.Last();
    Consulta().Detalhar();
    const auto &outra = *CriarDM<TnDMPowerParam>("TnZovDPConsultaLog", "LImite");
    // The start comes from the entry's HoraInicio parameter, 07:30, and not from the 09:00 at
    // which the limit itself was logged.
    EXPECT_EQ(outra.Param("pDataHoraInicial").AsDate(), EncodeDateTime(2024, 6, 10, 7, 30, 0));
    // The program's path is turned into module 2, and the station's address into code 4 through
    // the LOGESTACAO row inserted above.
    EXPECT_EQ(outra.Param("pCodigoModulo").AsString() + ' ' + outra.Param("pCodigoEstacao").AsString(), "2 4");
}

TEST_F(Log, WhatWasExportedAndClearedComesBackBesideNewEntries)
{
    ASSERT_EQ(IncluirUsuario("ANA"), "");
    // One row holds the entry, its description and its number of parameters, so a single
    // comparison shows whether the import restored them together.
    const QString tudo =
        "select L.*, D.DESCRICAO, (select count(*) from LOGPARAM P where P.IDLOG = L.IDLOG) from LOGGERAL L natural join LOGDESCR D";
    const QString antes = Linhas(tudo);
    Clicar("actExportarlog", {arquivos.path()});
    EXPECT_THAT(ErroDe([&] { Clicar("actExportarlog", {arquivos.path()}); }), HasSubstr("não esta vazia"));
    // The process asks twice, and a "Não" to the second question leaves the log as it was.
    Rodar("TnZovDPLimparLog", {}, {"Sim", "Não"});
    EXPECT_EQ(Achar(), "1");
    Rodar("TnZovDPLimparLog", {}, {"Sim", "Sim"});
    ASSERT_EQ(IncluirUsuario("BIA"), "");

    const QString parametros = arquivos.filePath("LOGPARAM.jsonl"), inteiro = LerArquivo(parametros);
    // A line cut off in the middle imitates an incomplete file. It is the last line, so the whole
    // lines before it are readable and must still not remain in the log.
    GravarArquivo(inteiro + "{\"IDL", parametros);
    EXPECT_THAT(ErroDe([&] { Clicar("actImportarlog", {"Sim", arquivos.path()}); }), HasSubstr("danificada"));
    EXPECT_EQ(Linhas("select count(*) from LOGGERAL"), "2") << "the new one, and who cleared the others";
    GravarArquivo(inteiro, parametros);
    // Importing the same directory again must add nothing: the two newer entries and the restored
    // one make three both times.
    for (int vez = 0; vez < 2; ++vez)
        Clicar("actImportarlog", {"Sim", arquivos.path()});
    EXPECT_EQ(Linhas(tudo + " where IDLOG = 1"), antes);
    EXPECT_EQ(Linhas("select count(*) from LOGGERAL"), "3");
}

TEST_F(Log, AMovedLogIsReadAndWrittenInItsOwnDatabaseWhichHasNoPasswords)
{
    ASSERT_EQ(IncluirUsuario("ANA"), "");
    // Sets the target base and runs the move with both questions confirmed; returns its messages
    // or its error, empty on success.
    const auto migrar = [&](const Variant &base) {
        Executar("update OPCAOSISTEMA set LOGBASE = ?", {base});
        return Rodar("TnZovDPMigrarLog", {}, {"Sim", "Sim"}).toStdString();
    };
    EXPECT_THAT(migrar({}), HasSubstr("Informe a base"));
    EXPECT_THAT(migrar("banco.fdb"), HasSubstr("não pode ser uma base de dados do sistema"));
    EXPECT_NE(migrar("falta/log.fdb"), "");
    // The three refused moves have neither moved the entry nor logged anything of their own.
    ASSERT_EQ(Linhas("select count(*) from LOGGERAL"), "1");
    ASSERT_EQ(migrar("log.fdb"), "");

    ASSERT_EQ(IncluirUsuario("BIA"), "");
    EntrarSemDireitos({}, 2);
    ASSERT_EQ(Gravar({{"NIVELUSUARIO", 2}}), "");
    // Linhas reads the system's database, which is now empty of entries, while the query below
    // reads the four from the log's own.
    EXPECT_EQ(Linhas("select count(*) from LOGGERAL"), "0");
    EXPECT_EQ(Achar({}, {"Usuario", "Modulo", "Operacao"}),
              "ADMINISTRADOR,Gerenciador de Empresas,Inclusão; ADMINISTRADOR,Gerenciador de Empresas,Processo; "
              "ADMINISTRADOR,Gerenciador de Empresas,Inclusão; BIA,Gerenciador de Empresas,Alteração");
    EXPECT_EQ(Mostrado(Abrir("TnZovDCLogGeral"), {"CODIGOLOGOPERACAO", "LEGENDA"}).section("; ", -1), "Alteração,Usuários do Sistema");
    EXPECT_FALSE(TabelaCampoExiste("USUARIO", "SENHAUSUARIO", LogarDB()->ConexaoLog()));
}

TEST_F(Log, AfterARestoredBackupEntriesGetFreeNumbersWhereverTheyAreStored)
{
    const auto migrar = [&] { return Rodar("TnZovDPMigrarLog", {}, {"Sim", "Sim"}).toStdString(); };
    const auto restaurar = [] { // the log's own database is no part of it
        for (const char *sequence : {"GEN_IDLOG", "GEN_CODIGOLOGDESCR", "GEN_CODIGOPARAM", "GEN_CODIGOLOGOBJETO", "GEN_CODIGOLOGESTACAO"})
            Executar(QString("alter sequence %1 restart with 0").arg(sequence));
    };
    // Gives each included user as name plus number of NOMEUSUARIO parameters, in order of entry:
    // "ANA1" is an entry with exactly one. A parameter code given out twice would change that
    // number or the name.
    const auto usuarios = [] {
        const auto ditos =
            ExecutarSQL("select D.DESCRICAO, (select count(*) from LOGPARAM P join LOGPARAMVALOR V on V.CODIGOPARAM = "
                        "P.CODIGOPARAM where P.IDLOG = L.IDLOG and V.NOMEPARAM = 'NOMEUSUARIO') from LOGGERAL L join LOGDESCR D "
                        "on D.CODIGOLOGDESCR = L.CODIGOLOGDESCR where D.DESCRICAO containing 'NOMEUSUARIO:' order by L.IDLOG",
                        {}, LogarDB()->ConexaoLog());
        QStringList nomes;
        ditos->ForEach(
            [&] { nomes << ditos->Fields(0).AsString().section("NOMEUSUARIO: ", 1).section(u'\n', 0, 0) + ditos->Fields(1).AsString(); });
        return nomes.join(u' ').toStdString();
    };
    Executar("update OPCAOSISTEMA set LOGBASE = 'log.fdb'");
    ASSERT_EQ(IncluirUsuario("ANA"), "");
    ASSERT_EQ(IncluirUsuario("BIA"), "");
    ASSERT_EQ(migrar(), "");
    // The sequences now start again at 1, although the log's database already holds entries under
    // the low numbers.
    restaurar();
    EXPECT_EQ(IncluirUsuario("CAIO"), "");
    EXPECT_EQ(usuarios(), "ANA1 BIA1 CAIO1");

    restaurar();
    Executar("update OPCAOSISTEMA set LOGBASE = 'falta/log.fdb'");
    LiberarUtilitarios();
    // With the log's base out of reach the inclusion must still succeed; its entry is then kept in
    // the system's database, where DORA is the only one listed.
    EXPECT_EQ(IncluirUsuario("DORA"), "");
    EXPECT_EQ(usuarios(), "DORA1");
    EXPECT_THAT(Rodar("TnZovDPConsultaLog").toStdString(), HasSubstr("não responde"));
    Executar("update OPCAOSISTEMA set LOGBASE = 'log.fdb'");
    Executar("create exception T_FALHA 'Falhou'");
    // Makes the move fail while it deletes the originals, which leaves entries in the system's
    // database.
    Executar("create trigger T_FALHA for LOGESTACAO before delete as begin exception T_FALHA; end");
    EXPECT_THAT(migrar(), HasSubstr("Falhou"));
    Executar("drop trigger T_FALHA");
    LiberarUtilitarios();
    // The query refuses to run while entries lie in both places, since it would show only a part
    // of them.
    EXPECT_THAT(Rodar("TnZovDPConsultaLog").toStdString(), HasSubstr("ainda tem entradas"));
    EXPECT_EQ(migrar(), "");
    EXPECT_EQ(usuarios(), "ANA1 BIA1 CAIO1 DORA1") << "a copy that was made before is no other entry";
    EXPECT_EQ(Linhas("select count(*) from LOGGERAL"), "0");
    EXPECT_EQ(Rodar("TnZovDPConsultaLog"), "");
}

TEST_F(Log, TheImportLogsOfAnEstablishmentAreReadAndDeleted)
{
    const auto oferecido = [] {
        TnActionList acoes;
        CriarActions(acoes, {}, {npmnFis});
        return acoes.Procurar("actTnZovDPLogImportacoes") != nullptr;
    };
    EXPECT_FALSE(oferecido());
    Configurar("Caminhos", "Logs", arquivos.path());
    EXPECT_TRUE(oferecido());
    EXPECT_EQ(Rodar("TnZovDPLogImportacoes"), "");
    // The PowerCaminhos setting goes before Caminhos, which still names an existing directory.
    Configurar("PowerCaminhos", "Logs", arquivos.filePath("falta"));
    EXPECT_THAT(Rodar("TnZovDPLogImportacoes").toStdString(), HasSubstr("diretório de logs"));

    Configurar("PowerCaminhos", "Logs", arquivos.path());
    for (const QString nome : {"log_NFe.txt", "log_CTe.txt", "erro.txt"})
        GravarArquivo("de " + nome, arquivos.filePath("11222333000181/" + nome));
    QFile velho(arquivos.filePath("11222333000181/log_CTe.txt"));
    // Qt sets a file's time only while it is open, and Append keeps the content that is read at
    // the end.
    ASSERT_TRUE(velho.open(QIODevice::Append) && velho.setFileTime(QDateTime({2020, 1, 1}, {8, 0}), QFile::FileModificationTime));
    ASSERT_EQ(Rodar("TnZovDPLogImportacoes", {{"pCodigoEmpresa", 1}, {"pCodigoEstab", 1}}), "");
    TnClientDataSet &lista = dynamic_cast<TnDMPowerParamGrid &>(*processo).nClientDataSet;
    // The newest file comes first and erro.txt is not listed. By name CTe would lead, so the old
    // date is what puts it last.
    EXPECT_EQ(Mostrado(lista, {"Tipo"}), "NFe; CTe");
    respostas.Fila = {"Sim"};
    processo->CriarForm().FindAction("actExcluirArquivodeLog")->Execute();
    EXPECT_EQ(lista.RecordCount(), 1);
    EXPECT_EQ(lista["Conteudo"].AsString(), "de log_CTe.txt");
}
