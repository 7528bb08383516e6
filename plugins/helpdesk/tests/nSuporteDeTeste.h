/*
 * Builds the surroundings the help desk tests run in: a main window over a database with three
 * users, and on top of that a second database which plays the support central. ComCentral first
 * lets the base fixture make a database, moves it aside as the central and then sets up the office
 * with another one. The tests share process-wide state, namely the program's name, the settings
 * and the user held in nDMConexao, so set-up and tear-down have to put these in order. Dialogs are
 * answered from the queue in respostas or, once a test has reset it, by key strokes that NaJanela
 * schedules beforehand.
 */
#pragma once
#include "nBancoNovo.h"
#include "nAplicacaoDeTeste.h"
#include "nCripto.h"
#include "nDialogos.h"
#include "nFrmMenu.h"
#include "nPessoaNoForm.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "nUtilDB.h"
#include "nVKDIntegracoes.h"
#include "nUsuarioLimitado.h"
#include <QDialog>
#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::Not;

/// Ana works in the main window of an office that has two more users, Bruno and Carla.
class Escritorio : public ComJanelas<PessoaNoForm> {
protected:
    void SetUp() override
    {
        PessoaNoForm::SetUp();
        static int vez = 0;
        Programa().Nome = QString("suporte%1").arg(++vez); // settings of its own
        Programa().Versao = "4.2.1";
        AbrirPacotes({"realtydict", "gemtools", "gemdesk", "helpdesk"});
        // The codes come from the position: ANA is 1, BRUNO 2 and CARLA 3. The tests use these
        // numbers directly.
        for (int codigo = 0; const char *nome : {"ANA", "BRUNO", "CARLA"})
            InsertRegistro("USUARIO", "CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO", {++codigo, nome, nome, "x"});
        for (const int codigo : {1, 2, 3})
            EntrarSemDireitos({}, codigo);
        // Comes after the loop so that the session is Ana's, whichever user was dealt with last.
        Entrar(1, "ANA");
        respostas.emplace();
        janela = std::make_unique<TnFrmMenuMirvane>();
        janela->show();
        janela->activateWindow();
        // Key strokes go to the active window, so no test may start typing before this holds.
        EXPECT_TRUE(QTest::qWaitForWindowActive(janela.get()));
        QCoreApplication::processEvents();
    }
    void TearDown() override
    {
        // The window and the modules go first, while respostas can still answer what they ask on
        // closing. A test may have emptied respostas already; a second reset does nothing.
        janela.reset();
        DestruirTodosDM();
        respostas.reset();
        // nDMConexao outlives the test, so Ana must not stay logged in for the next one.
        Entrar(0, {});
        PessoaNoForm::TearDown();
    }

    // Changes only the code and the name on the shared connection. No password is checked, and
    // windows that are open stay as they are.
    static void Entrar(int codigo, const QString &nome)
    {
        nDMConexao.CodigoUsuario = codigo;
        nDMConexao.NomeUsuario = nome;
    }
    static void Configurar(const QString &secao, const QString &chave, const QString &valor)
    {
        CriarINIProduto().Gravar(secao, chave, valor);
    }
    /// Picks its menu entry; nothing when no module came of it.
    template <class T = TnDM> static T *Abrir(const QString &classe)
    {
        // The action is named after the class: "TnVKDDMAviso" runs actTnVKDDMAviso.
        MainAction("act" + classe)->Execute();
        QCoreApplication::processEvents();
        return dynamic_cast<T *>(FindGlobalDataModule(classe));
    }
    /// What is done in the next window that is waited for.
    static void NaJanela(std::function<void(QWidget &)> acao)
    {
        // The timer fires inside the event loop of the modal dialog. Call this before the key or
        // click that opens the dialog, because that call does not return until the dialog is
        // closed.
        QTimer::singleShot(10, [acao] {
            QWidget *modal = QApplication::activeModalWidget();
            // The progress window titled "Aguarde" is modal too but is not the one meant, so the
            // wait starts again for another 10 ms.
            if (!modal || modal->windowTitle() == "Aguarde")
                return NaJanela(acao);
            acao(*modal);
        });
    }
    /// No desktop gives the keys back after a dialog.
    static void Ativar(QWidget &alvo)
    {
        alvo.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(alvo.window()));
    }
    /// The rows of a select as "1,a|2,b".
    static std::string Linhas(const QString &sql, TnDMConexao &conexao = nDMConexao)
    {
        QStringList linhas;
        // No rows give an empty string, and a null field shows as empty text, so two nulls read
        // ",". Commas within values are not escaped.
        for (const auto lidas = ExecutarSQL(sql, {}, conexao); !lidas->Eof(); lidas->Next()) {
            QStringList valores;
            for (int i = 0; i < lidas->FieldCount(); ++i)
                valores << lidas->Fields(i).AsString();
            linhas << valores.join(',');
        }
        return linhas.join('|').toStdString();
    }
    // Empties the log as it reads it, so a call returns what was said since the one before. It
    // needs respostas to be set.
    std::string Dito() { return std::exchange(respostas->Perguntas, {}).join('|').toStdString(); }

    std::optional<TnRespostas> respostas;
    std::unique_ptr<TnFrmMenuMirvane> janela;
};

/// What the support central has beside the tables of every installation. While TRAVA is above 0, no writing transaction begins.
inline const char *const EstruturaDaCentral = R"(
alter table USUARIO add CODIGOREVENDA integer;

create sequence TRAVA;

SET TERM ^ ;
create trigger ESPERAR on transaction start as
declare VOLTAS integer;
begin
    while (gen_id(TRAVA, 0) > 0 and rdb$get_context('SYSTEM', 'READ_ONLY') = 'FALSE') do VOLTAS = 0;
end^

create procedure ATENDIMENTONOVO (PCODIGOUSUARIOCLIENTE integer, PCODIGOCLIENTE integer, PCODIGOSERVICOMODULO integer,
    PTEXTOMENSAGEM varchar(30), PFORCARNOVO integer)
returns (RNUMEROATENDIMENTO integer, RSEQITEMATENDIMENTO integer) as
declare EMCURSO integer;
begin
    select max(NUMEROATENDIMENTO) from ATENDIMENTO
    where CODIGOUSUARIOCLIENTE = :PCODIGOUSUARIOCLIENTE and STATUSATENDIMENTO in ('A', 'E') into EMCURSO;
    if (EMCURSO is not null and PFORCARNOVO <> 0) then
    begin
        if (PFORCARNOVO > 0) then RNUMEROATENDIMENTO = EMCURSO;
        exit;
    end
    select coalesce(max(NUMEROATENDIMENTO), 0) + 1 from ATENDIMENTO into RNUMEROATENDIMENTO;
    RSEQITEMATENDIMENTO = 1;
    insert into ATENDIMENTO (NUMEROATENDIMENTO, DATAHORASOLICITATENDIM, CODIGOCLIENTE, CODIGOSERVICOMODULO, CODIGOUSUARIOCLIENTE,
        TIPOATENDIMENTO, STATUSATENDIMENTO)
    values (:RNUMEROATENDIMENTO, current_timestamp, :PCODIGOCLIENTE, :PCODIGOSERVICOMODULO, :PCODIGOUSUARIOCLIENTE, 'C', 'E');
    insert into ATENDIMENTOITEM (NUMEROATENDIMENTO, SEQITEMATENDIMENTO, TEXTOMENSAGEM) values (:RNUMEROATENDIMENTO, 1, :PTEXTOMENSAGEM);
end^
SET TERM ; ^
)";

/// The office is customer 7 of reseller 3. At the central Ana is user 10001, and Rui (5) works for the reseller.
class ComCentral : public Escritorio {
protected:
    void SetUp() override
    {
        // Runs the base set-up once just for its database file. The connection has to be closed
        // before the file is renamed; Escritorio::SetUp then runs the same set-up again for the
        // office's own database.
        PessoaNoForm::SetUp();
        nDMConexao.Desconectar();
        QFile::rename(Arquivo(), pasta.filePath("central.fdb"));
        Escritorio::SetUp();
        central.Conectar({.Banco = pasta.filePath("central.fdb")});
        // The bodies of the trigger and the procedure contain semicolons, which is why the script
        // changes its terminator to ^ around them.
        for (const QString &comando : SepararComandos(EstruturaDaCentral))
            NaCentral(comando);
        const QString colunas = "CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO, CODIGOCLIENTE, CODIGOREVENDA";
        InsertRegistro("USUARIO", colunas, {10001, "ANA", "Ana", Cripto("dela"), 7, {}}, central);
        // This Bruno has the office user's name but belongs to customer 8, so a search by name
        // alone would find the wrong person.
        InsertRegistro("USUARIO", colunas, {10002, "BRUNO", "Bruno de outro cliente", "", 8, {}}, central);
        InsertRegistro("USUARIO", colunas, {5, "RUI", "05 - Rui Lima-->Suporte", Cripto("segredo"), {}, 3}, central);
        NaCentral("insert into SERVICOMODULO (CODIGOSERVICOMODULO, TIPOSERVICOMODULO, DESCRSERVICOMODULO) values (4, 2, 'Fiscal')");
        // Written after Escritorio::SetUp, which has given the program the name its settings go
        // by. Customer 7 and reseller 3 below match the rows inserted above.
        Configurar("Suporte", "Banco", central.Database());
        Configurar("Suporte", "IntervaloChat", "40");
        Configurar("Personalizacao", "Codigo", "7");
        Configurar("Personalizacao", "CodigoRevenda", "3");
        // Programs are recorded instead of started. The lambda holds this, so TearDown has to put
        // the former function back before the fixture is destroyed.
        executor = std::exchange(nVKDIntegracoes::WinExec32, [this](const QString &programa, const QStringList &argumentos) {
            executado = QStringList{programa} + argumentos;
        });
    }
    void TearDown() override
    {
        nVKDIntegracoes::WinExec32 = executor;
        Escritorio::TearDown();
    }
    void NaCentral(const QString &sql, const VariantList &valores = {}) { central.ExecutarSQLDireto(sql, valores); }
    std::string DaCentral(const QString &sql) { return Linhas(sql, central); }

    // Declared before central and therefore destroyed after it, so the connection object is gone
    // when the directory with central.fdb is removed.
    QTemporaryDir pasta;
    TnDMConexao central;
    QStringList executado; ///< the last program, with its arguments

private:
    decltype(nVKDIntegracoes::WinExec32) executor;
};
