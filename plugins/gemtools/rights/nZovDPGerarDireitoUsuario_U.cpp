/*
 * Reports what the chosen groups of users may do, one row for each group and action, and lists
 * their users in a second tab. An in-memory table first collects the guarded actions of all
 * modules with a running index. The report goes through that table once per group, keeps the
 * modules and actions that its parameters include, asks for the group's right to each and turns it
 * into marks in columns. The modules are also offered as a small table of their own.
 */
#include "nControleDireitoUsuario.h"
#include "nDCEmMemoria.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nPacotesEmprestados.h"
#include "nSemControles.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nZovDPGerarDireitoUsuario_U {

class TnZovDCModulo : public TnDCEmMemoria {
    void Preencher() override
    {
        for (int modulo = FnPerModuloLow; modulo <= FnPerModuloHigh; ++modulo)
            nClientDataSet.AppendRecord({modulo, STR_nPerModulo(modulo)});
    }
};

/// Every action that rights guard, in all modules of the installation.
class TnZovDCModuloLegenda : public TnDCEmMemoria {
    void Preencher() override
    {
        // Declared before the loop, so the borrowed packages outlive the action lists that are
        // made while they are open.
        const TnPacotesEmprestados emprestados;
        emprestados.AbrirOsQueTemMenus();
        int64_t indice = 0;
        for (int modulo = FnPerModuloLow; modulo <= FnPerModuloHigh; ++modulo) {
            // Each module starts with an empty list, and one without a code leaves it empty and
            // adds no rows.
            TnActionList acoes;
            if (!CodigoModulo(TnPerModulo(modulo)).isEmpty())
                CriarActionsDireitos(acoes, TnPerModulo(modulo));
            for (const auto &acao : acoes.Itens()) {
                if (acao->ControlaDireito)
                    nClientDataSet.AppendRecord({modulo, STR_nPerModulo(modulo), acao->Caption, Menu(*acao), NomeInterno(*acao), indice,
                                                 acao->CodigoObjeto(), TipoDireito(*acao)});
                // Actions without rights are counted too, so the index can have gaps: if only the
                // third of four actions is unguarded, the rows get 0, 1 and 3. The report filters
                // and sorts by this number.
                ++indice;
            }
        }
    }

    /// The levels below the module: "Cadastros \ Gerais \ ".
    static QString Menu(const TnAction &acao)
    {
        // Needs a path of at least one level, since the last one, the action's own, is taken off.
        // Empty levels are dropped, and "N/A" stands for a path with nothing left.
        QStringList niveis = acao.Caminho();
        niveis.removeLast();
        niveis.removeAll(QString());
        return niveis.isEmpty() ? "N/A" : niveis.join(" \\ ") + " \\ ";
    }

    static QString NomeInterno(const TnAction &acao)
    {
        // Leaves out the first three characters: "dirnReport" becomes "nReport". A name of three
        // characters or fewer ends as "Sem Nome".
        const QString nome = acao.Name.mid(3).trimmed();
        return nome.isEmpty() ? "Sem Nome" : nome;
    }
};

/// What groups may do, action by action, and who belongs to them.
class TnZovDPGerarDireitoUsuario : public TnDMPowerParamTab {
public:
    void DataModuleCreate() override
    {
        MsgExibir = true;
        nClientDataSet.SetIndexFieldNames("CodigoGrupo;CodigoModulo;CodigoLegenda");
        // The users are only shown, so filling the table needn't be recorded as changes.
        usuarios.nLogChanges = false;
        usuarios.AddField("CodigoGrupo", ftInteger).DisplayLabel = "Grupo";
        usuarios.AddField("CodigoUsuario", ftInteger).DisplayLabel = "Usuário";
        usuarios.AddField("NomeUsuario", ftString, 20).DisplayLabel = "Login";
        usuarios.CreateDataSet();
    }

    void Executar() override
    {
        const TnSemControles semControles(nClientDataSet);
        nClientDataSet.EmptyDataSet();
        usuarios.EmptyDataSet();
        // Both queries below use this condition, so each must give the alias G to a table that has
        // CODIGOGRUPOUSUARIO: first GRUPOUSUARIO, then USUARIOGRUPOUSU.
        const QString escolhidos = FilterInterval("G.CODIGOGRUPOUSUARIO", Param("pCodigoGrupoUsuario").AsString());
        // Collecting the actions opens packages and builds menus, so it is done once for all the
        // groups.
        const auto legenda = ExigirDMNovo<TnDMClientDataSet>("TnZovDCModuloLegenda");
        legenda->nClientDataSetOpen();
        for (const auto grupos = ExecutarSQL("select * from GRUPOUSUARIO G where " + escolhidos); !grupos->Eof(); grupos->Next())
            GerarDireitosGrupo(*grupos, legenda->nClientDataSet);
        CopyDataCDS(*ExecutarSQL("select G.CODIGOGRUPOUSUARIO as CodigoGrupo, U.CODIGOUSUARIO, U.NOMEUSUARIO from USUARIO U "
                                 "join USUARIOGRUPOUSU G on G.CODIGOUSUARIO = U.CODIGOUSUARIO where "
                                 + escolhidos + " order by 1, 2"),
                    usuarios);
        nClientDataSet.First();
        // The tabs stay from one run to the next; a later run only fills their tables again.
        if (Abas().empty()) {
            CriarTab("Direitos");
            CriarTab("Usuários").Grade = &gradeUsuarios;
        }
    }

private:
    void GerarDireitosGrupo(const TnClientDataSet &grupo, TnClientDataSet &legenda)
    {
        const TnInclusao modulos(Param("pCODIGOMODULOINT").AsString()), itens(Param("pMODULOLEGENDA").AsString());
        // Answers for one group and one module at a time, so the group is set here and the module
        // before each question.
        TnControleDireitoUsuario controle;
        controle.SetCodigoGrupoUsuario(grupo["CODIGOGRUPOUSUARIO"].AsInteger());
        legenda.ForEach([&] {
            // Leaves the lambda only; the loop goes on with the next action.
            if (!modulos.Tem(legenda["CODIGOMODULOINT"].AsVariant()) || !itens.Tem(legenda["INDICE"].AsVariant()))
                return;
            controle.SetCodigoModulo(legenda["CODIGOMODULOINT"].AsInteger());
            TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
            nClientDataSet["CodigoGrupo"] = grupo["CODIGOGRUPOUSUARIO"];
            nClientDataSet["DescrGrupo"] = grupo["DESCRGRUPOUSUARIO"];
            for (const auto &[coluna, origem] : {std::pair{"CodigoModulo", "CODIGOMODULOINT"},
                                                 {"DescrModulo", "DESCRICAOMODULO"},
                                                 {"CodigoLegenda", "INDICE"},
                                                 {"Legenda", "Legenda"},
                                                 {"Categoria", "Menu"}})
                nClientDataSet[coluna] = legenda[origem];
            nClientDataSet["NaoInformado"] = 0;
            // A group without an entry for the action gives no value, which counts as not
            // informed.
            const int direito = controle.PegarDireito(legenda["Hash"].AsInteger()).value_or(ndNaoInformado);
            for (const char *coluna : Marcas(TnTipoDireito(legenda["TipoDireito"].AsInteger()), direito))
                nClientDataSet[coluna] = 1;
            edicao.Post();
        });
    }

    /// The columns that a right is shown in.
    static std::vector<const char *> Marcas(TnTipoDireito tipo, int direito)
    {
        // These two are shown alike for every type of action, so they are settled before the type
        // is looked at.
        if (direito == ndNenhum || direito == ndTotal)
            return {direito == ndNenhum ? "Nenhum" : "Total"};
        // Only registries tell the kinds of change apart; any other value on another type is shown
        // as not informed.
        if (tipo != ntdCadastro || direito == ndNaoInformado)
            return {"NaoInformado"};
        if (direito == ndLer)
            return {"Leitura"};
        std::vector<const char *> marcas;
        // The kinds of change are bits that can be combined: inclusion with alteration marks both
        // Inclusao and Atualizacao.
        for (const auto &[parte, coluna] : {std::pair{ndIncluir, "Inclusao"}, {ndAlterar, "Atualizacao"}, {ndExcluir, "Exclusao"}})
            if (direito & parte)
                marcas.push_back(coluna);
        return marcas;
    }

    TnClientDataSet usuarios;
    // Points at the table above, and the tab points at this grid, so both have to live as long as
    // the report.
    TnGrade gradeUsuarios{.DataSet = &usuarios, .Nome = "Usuarios"};
};

N_CLASSE(TnZovDCModulo);
N_CLASSE(TnZovDCModuloLegenda);
N_CLASSE(TnZovDPGerarDireitoUsuario);

}
