/*
 * Loads companies, establishments, organisation levels and employees into four linked grids, where
 * rows are ticked and then sent. Executar fills them through Carregar; Sincronizar passes them to
 * the partner, establishment and employee senders in turn. The links limit each grid to the
 * current row of the one above, so loading, sending and updating of profiles go through TnTodas
 * instead. The status of a company is not stored but worked out from its establishments with
 * PiorStatus, both on loading and after sending.
 */
#include "nZovDPSincronizarEmpresas_U.h"
#include "nArqSFuncoes_U.h"
#include "nControleMensagem.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nLogDebug.h"
#include "nSemControles.h"
#include "nSincronizaDadosVyk.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilPelvo.h"
#include <QScopeGuard>

using namespace nArqSFuncoes_U;
using namespace nControleMensagem;
using namespace nSincronizaDadosVyk;

namespace nZovDPSincronizarEmpresas_U {
namespace {

/// What the senders read of an establishment.
constexpr const char *DadosDaFilial = "APELIDOESTAB;TIPOINSCR;INSCRFEDERAL;DDDFONE;NUMEROFONE;ENDERECOESTAB;NUMENDERESTAB;COMPLENDERESTAB;"
                                      "BAIRROENDERESTAB;SIGLAESTADO;EMAIL;PAGINAINTERNET;CEPENDERESTAB;DATAENCERATIV;CODIGOATIVFEDERAL;"
                                      "DESCRATIVFEDESTAB;NOMEMUNIC;NOMEEMPRESA";

/// Of a company's establishments X: one that was never sent counts most, then one that has changed since.
const QString PiorStatus = "case when min(coalesce(X.STATUSSINCVYK, 0)) = 0 then 0 else max(X.STATUSSINCVYK) end";

/// A level's rows under all masters.
struct TnTodas : TnClientDataSet {
    // A cloned cursor shares the rows of the grid but has its own position and no master. Changes
    // made through it show in the grid, and walking it doesn't move the user's current row.
    explicit TnTodas(TnClientDataSet &nivel) { CloneCursor(nivel); }
};

}

void TnZovDPSincronizarEmpresas::DataModuleCreate()
{
    MsgTreeExibir = true;
    CriarColunas(Empresas, "Empresas", "SELECIONADO;CODIGOEMPRESA;NOMEEMPRESA;STATUSSINCVYK");
    // The hidden columns aren't for display: the establishment sender gets this grid and reads its
    // data from them.
    CriarColunas(Filiais, "Filiais", "SELECIONADO;CODIGOESTAB;NOMEESTAB;STATUSSINCVYK", QString("CODIGOEMPRESA;") + DadosDaFilial);
    CriarColunas(Organogramas, "Organogramas", "CLASSIFORGAN;DESCRORGAN", "CODIGOEMPRESA;CODIGOESTAB");
    CriarColunas(Funcionarios, "Funcionários", "SELECIONADO;CODIGOFUNCCONTR;NOMEFUNC;PERFILTOLVENADESCR;STATUSSINCVYK",
                 "CODIGOEMPRESA;CODIGOESTAB;CLASSIFORGAN;PERFILTOLVENA;INSCRFEDERAL;ENDERELETR");
    // Each link carries the full key of the level above, since an establishment code is unique
    // only within its company and a level only within its establishment.
    Filiais.SetMaster(&Empresas, "CODIGOEMPRESA");
    Organogramas.SetMaster(&Filiais, "CODIGOEMPRESA;CODIGOESTAB");
    Funcionarios.SetMaster(&Organogramas, "CODIGOEMPRESA;CODIGOESTAB;CLASSIFORGAN");
    // Posting a company, as happens when it is ticked, passes its tick on to its establishments.
    Empresas.AfterPost = [this](auto &) { MarcarFiliais(); };
}

void TnZovDPSincronizarEmpresas::DataModuleDestroy()
{
    // The levels point at each other, so the links are cut before the datasets go.
    for (TnClientDataSet *nivel : Niveis())
        nivel->SetMaster(nullptr);
}

void TnZovDPSincronizarEmpresas::CriarColunas(TnClientDataSet &nivel, const char *caption, const QString &visiveis, const QString &ocultas)
{
    static const QHash<QString, QString> Rotulos{{"SELECIONADO", "Enviar"},
                                                 {"CODIGOEMPRESA", "Empresa"},
                                                 {"CODIGOESTAB", "Filial"},
                                                 {"CLASSIFORGAN", "Organograma"},
                                                 {"CODIGOFUNCCONTR", "Contrato"},
                                                 {"STATUSSINCVYK", "Status"},
                                                 {"PERFILTOLVENADESCR", "Perfil Tolvena"}};
    nivel.Caption = caption;
    nivel.nLogChanges = false;
    for (const QString &nome : SepararNomes(visiveis + u';' + ocultas)) {
        // Names outside this list become text, apart from the date. So STATUSSINCVYK is text in
        // these grids and holds the name of the status, not its number.
        const bool codigo = InStrArray(nome, {"SELECIONADO", "CODIGOEMPRESA", "CODIGOESTAB", "CODIGOFUNCCONTR"});
        TField &campo = nivel.AddField(nome, codigo ? ftInteger : nome == "DATAENCERATIV" ? ftDate : ftString);
        // Columns without a label of their own, such as NOMEEMPRESA and NOMEFUNC, are headed
        // "Nome".
        campo.DisplayLabel = Rotulos.value(nome, "Nome");
        campo.Visible = SepararNomes(visiveis).contains(nome);
        if (nome == "SELECIONADO")
            campo.Definicao.NomesValores = {{"Sim", "1"}, {"Não", "0"}};
    }
    nivel.CreateDataSet();
}

void TnZovDPSincronizarEmpresas::DepoisConfigurar(TnFormulario &form)
{
    form.CriarToolButton("SINCRONIZAR", "Sincronizar", "F8", [this] { Sincronizar(); }).Name = "nActOperacaoDatasetSincronizar";
    form.CriarToolButton(
            "Perfil Tolvena", "Alterar o perfil do funcionário", "F2", [this] { AbrirFuncContrato(); }, "alterar")
        .Name = "nActAbrirFuncContrato";
    form.SetMensagemTotais("A barra de espaço marca e desmarca o que será enviado.");
}

// ---- loading

void TnZovDPSincronizarEmpresas::Executar()
{
    const auto filtro = [this](const char *coluna, const char *alias, TnTipoInclusao tipo = ntiNumero) {
        return FilterInterval(coluna, Param(alias).AsString(), true, tipo);
    };
    // "1 = 1" lets each filter be appended as one more condition, and keeps the statement valid
    // when no parameter is filled.
    const QString estabs = " where 1 = 1" + filtro("ES.CODIGOEMPRESA", "PCODIGOEMPRESA")
        + filtro("coalesce(ES.STATUSSINCVYK, 0)", "PSTATUSSINCVYK") + filtro("ES.CODIGOESTAB", "PCODIGOESTAB");
    // An establishment is listed when its closing date lies after the server's date; a null date
    // fails the comparison. The statements for levels and employees have no date test and so take
    // no :HOJE value. Their rows for a closed establishment are loaded but have no establishment
    // row to appear under.
    const QString ativos = estabs + " and ES.DATAENCERATIV > :HOJE", niveis = estabs + filtro("OG.CLASSIFORGAN", "PCLASSIFORGAN", ntiTexto);
    const QString comEmpresa = " from ESTAB ES join EMPRESA E on E.CODIGOEMPRESA = ES.CODIGOEMPRESA";
    const QString comNivel =
        " from ESTAB ES join ORGANOGRAMA OG on OG.CODIGOEMPRESA = ES.CODIGOEMPRESA and OG.CODIGOESTAB = ES.CODIGOESTAB";
    const TDateTime hoje = PegarDataServidor(true);

    Progresso().MostrarMultiplo();
    // Four steps, one for each Carregar below.
    Progresso().ConfigurarProgressoTotal(0, 4);
    // Statuses 0, 1 and 2 give the company 0, while 1, 1 and 2 give 2, and 1 and 1 give 1. The
    // inner select applies the filter on establishment codes but not the one on status, so a
    // company picked for one status may show another.
    Carregar(Empresas, "Carregando empresas...",
             "select distinct E.CODIGOEMPRESA, E.NOMEEMPRESA, (select " + PiorStatus
                 + " from ESTAB X where X.CODIGOEMPRESA = E.CODIGOEMPRESA" + filtro("X.CODIGOESTAB", "PCODIGOESTAB") + ") STATUSSINCVYK"
                 + comEmpresa + ativos + " order by 1",
             {hoje});
    Carregar(Filiais, "Carregando filiais...",
             "select ES.*, E.NOMEEMPRESA, M.NOMEMUNIC" + comEmpresa
                 + " join MUNICIPIO M on M.SIGLAESTADO = ES.SIGLAESTADO and M.CODIGOMUNIC = ES.CODIGOMUNIC" + ativos
                 + " order by ES.CODIGOEMPRESA, ES.CODIGOESTAB",
             {hoje});
    Carregar(Organogramas, "Carregando organogramas...",
             "select OG.CODIGOEMPRESA, OG.CODIGOESTAB, OG.CLASSIFORGAN, OG.DESCRORGAN" + comNivel + niveis + " order by 1, 2, 3");
    // Dismissed employees are left out. The latest transfer date is taken within each
    // establishment, so someone who moved inside one has a single row there for that date, while
    // someone who worked in two has a row under each.
    Carregar(
        Funcionarios, "Carregando funcionários...",
        "select OG.CODIGOEMPRESA, OG.CODIGOESTAB, OG.CLASSIFORGAN, FC.CODIGOFUNCCONTR, FC.STATUSSINCVYK, FC.PERFILTOLVENA, ES.INSCRFEDERAL, "
        "FP.NOMEFUNC, FP.ENDERELETR"
            + comNivel
            + " join FUNCLOCAL FL on FL.CODIGOEMPRESA = OG.CODIGOEMPRESA and FL.CODIGOESTAB = OG.CODIGOESTAB and FL.CLASSIFORGAN = OG.CLASSIFORGAN"
              " join FUNCCONTRATO FC on FC.CODIGOEMPRESA = FL.CODIGOEMPRESA and FC.CODIGOFUNCCONTR = FL.CODIGOFUNCCONTR"
              " join FUNCPESSOA FP on FP.CODIGOFUNCPESSOA = FC.CODIGOFUNCPESSOA"
            + niveis + filtro("FC.CODIGOFUNCCONTR", "PCODIGOFUNCCONTR")
            + " and FC.DATADEM is null and FL.DATATRANSF = (select max(DATATRANSF) from FUNCLOCAL where CODIGOEMPRESA = FL.CODIGOEMPRESA"
              " and CODIGOFUNCCONTR = FL.CODIGOFUNCCONTR and CODIGOESTAB = FL.CODIGOESTAB) order by 1, 2, 3, 4");
    for (TnClientDataSet *nivel : Niveis())
        nivel->First();
}

void TnZovDPSincronizarEmpresas::Carregar(TnClientDataSet &nivel, const char *texto, const QString &sql, const VariantList &valores)
{
    Progresso().IncProgressoTotal(texto);
    const auto lidas = ExecutarSQL(sql, valores);
    Progresso().ConfigurarProgressoParcial(*lidas);
    const TnSemControles semControles(nivel);
    nivel.EmptyDataSet();
    // Rows are added through the clone because the grid itself is tied to its master's current
    // row, and the rows read here belong to many masters.
    for (TnTodas linha(nivel); !lidas->Eof(); lidas->Next()) {
        TnEdicao edicao(linha, TnEdicao::Nova);
        SincronizeDataSetValues(*lidas, linha);
        // Organogramas has neither a status nor a tick column and skips this. For the others, the
        // number read from the database is replaced by its name, and the row starts unticked.
        if (TField *status = linha.FindField("STATUSSINCVYK")) {
            *status = NomeDoStatus((*lidas)["STATUSSINCVYK"].AsInteger());
            linha["SELECIONADO"] = 0;
        }
        // Only the employees have this column. It isn't in the SQL but is worked out from
        // PERFILTOLVENA, so it has to follow the copy.
        if (TField *perfis = linha.FindField("PERFILTOLVENADESCR"))
            *perfis = getDescricaoPerfilTolvena(linha["PERFILTOLVENA"].AsString());
        edicao.Post();
        Progresso().IncProgressoParcial();
    }
}

// Filiais holds just the current company's rows here, so other companies aren't touched. Unticking
// is passed on too, and replaces ticks set one by one. Employees keep their own ticks.
void TnZovDPSincronizarEmpresas::MarcarFiliais()
{
    Filiais.ForEach([this] {
        TnEdicao edicao(Filiais);
        Filiais["SELECIONADO"] = Empresas["SELECIONADO"];
        edicao.Post();
    });
}

// ---- sending

void TnZovDPSincronizarEmpresas::Sincronizar()
{
    if (Executando())
        return;
    // Posts an edit still open in a grid, so that the last tick counts. Empresas comes last
    // because posting it runs MarcarFiliais, which edits Filiais and should find no edit open
    // there.
    for (TnClientDataSet *nivel : {&Funcionarios, &Filiais, &Empresas})
        nivel->CheckBrowseMode();
    Ocupar([this] {
        ControleMensagem().SetFraListaMensagemTree(&Mensagens);
        // The message control outlives this run, so it must let go of this module's tree even when
        // a sender throws.
        const auto soltar = qScopeGuard([] { ControleMensagem().SetFraListaMensagemTree(nullptr); });
        Progresso().MostrarTexto("Sincronizando...");
        const bool tolvena = Param("pSINCRONIZARTOLVENA").AsBoolean();
        // The senders need the ticked rows of all companies, not just those under the current one.
        TnTodas empresas(Empresas), filiais(Filiais), funcionarios(Funcionarios);
        if (Param("PENVIARSOCIOS").AsBoolean())
            EnviarSocios(empresas);
        TnZovSincronizaDadosVykFilial::New()->DataSet(filiais).EnviaTolvena(tolvena).Sincronizar();
        // Must follow the sending of establishments, which changes the statuses in ESTAB that this
        // reads. Each company is refreshed, ticked or not.
        empresas.ForEach([&] {
            TnEdicao edicao(empresas);
            // The table gets the alias X because PiorStatus names its columns by it. Unlike on
            // loading, all establishments of the company count here: if one outside the filter was
            // never sent, the company shows status 0.
            empresas["STATUSSINCVYK"] = NomeDoStatus(
                PegarValorCampo("ESTAB X", PiorStatus, "CODIGOEMPRESA = :EMPRESA", {empresas["CODIGOEMPRESA"].AsVariant()}).AsInteger());
            edicao.Post();
        });
        TnZovSincronizaDadosVykFuncionario::New()->DataSet(funcionarios).EnviaTolvena(tolvena).Sincronizar();
    });
    Mensagens.Expandir(true);
}

void TnZovDPSincronizarEmpresas::EnviarSocios(TnClientDataSet &empresas)
{
    TnTreeNode &socios = *ControleMensagem().AddInformacao("Sincronização de Sócios Por Empresa...", "", "SincSocios");
    int enviadas = 0;
    empresas.ForEach([&] {
        if (!empresas["SELECIONADO"].AsBoolean())
            return;
        // The answer holds one error per line, and empty text means success.
        const QString erros = nUtilPelvo::EnviarSocios(empresas["CODIGOEMPRESA"].AsInteger(), Param("pSINCRONIZARTOLVENA").AsBoolean(),
                                                       Param("PSTATUSSINCVYK").AsString());
        // Counts companies, not partners. With three ticked companies, one of which returns two
        // lines, there are two error messages and a count of 2.
        enviadas += erros.isEmpty();
        for (const QString &erro : erros.split(u'\n', Qt::SkipEmptyParts)) {
            MsgTree(ntMsgErro, "Processo concluído com falha: " + erro, &socios);
            socios.ImageIndex = ntMsgErro;
        }
    });
    LogDebugV({"SincSocios", enviadas});
    MsgTree(ntMsgConfirmacao, QString("%1 registro(s) sincronizado(s) com sucesso!").arg(enviadas), &socios);
}

void TnZovDPSincronizarEmpresas::AbrirFuncContrato()
{
    if (Funcionarios.IsEmpty())
        return;
    // Taken before the dialog opens, as the key by which the rows are found again afterwards.
    const Variant empresa = Funcionarios["CODIGOEMPRESA"].AsVariant(), contrato = Funcionarios["CODIGOFUNCCONTR"].AsVariant();
    const auto perfil = ExigirDMNovo<TnDMClientDataSet>("TnZovDMFUNCCONTRATOPerfilTolvena");
    // Both choices come before the opening, so that the dialog opens on this one contract.
    perfil->SetEscolha("CODIGOEMPRESA", empresa);
    perfil->SetEscolha("CODIGOFUNCCONTR", contrato);
    perfil->nClientDataSetOpen();
    perfil->CriarForm().Tamanho = {600, 320};
    perfil->ConfigurarActionForm({nActFInserir, nActFExcluir}, false); // its row is the contract itself
    ShowModal(*perfil);
    // OldValue leaves out a change still pending in the dialog, so an edit that was given up
    // doesn't reach the grid.
    const QString codigos = perfil->Campo("PERFILTOLVENA").OldValue().AsString();
    TnTodas todos(Funcionarios); // a transferred employee has several rows
    todos.ForEach([&] {
        // The contract code is compared together with the company, since the same number may occur
        // in another company.
        if (todos["CODIGOEMPRESA"].AsVariant() != empresa || todos["CODIGOFUNCCONTR"].AsVariant() != contrato)
            return;
        TnEdicao edicao(todos);
        // The hidden codes are what the employee sender reads, the description is what the user
        // sees; both must change together.
        todos["PERFILTOLVENA"] = codigos;
        todos["PERFILTOLVENADESCR"] = getDescricaoPerfilTolvena(codigos);
        edicao.Post();
    });
}

N_CLASSE(TnZovDPSincronizarEmpresas);

}
