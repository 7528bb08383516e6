/*
 * Keeps the rights of a group of users in memory beside its row and writes them when the row is
 * written. Moving to another group, inserting, cancelling, refreshing and posting load them again
 * and notify the form. Each change puts the row in edition and raises a counter field, so that the
 * post reaches the provider, whose event stores the rights. The list of a group's users is
 * filtered by a selector above it, and both it and the table of stored rights check that the user
 * may grant rights before a row changes.
 */
#include "nZovDMGrupoUsuario_U.h"
#include "nCRC32.h"
#include "nDireitoModulo.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nWebServicesCentral.h"

namespace nZovDMGrupoUsuario_U {

/// No column: counting the changes makes the row one that has to be written, and tells the log of them.
constexpr const char *Alterados = "DIREITOSALTERADOS";

// Otherwise the update would name a column that the table doesn't have.
void TnZovDMGrupoUsuario::DataModuleCreate() { Campo(Alterados).InUpdate = false; }

void TnZovDMGrupoUsuario::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    if (EhUsoInterno())
        form.CriarToolButton("Exportar", "Exportar", {}, [this] { ExportarDireitos(); });
}

void TnZovDMGrupoUsuario::Carregar()
{
    // A group being inserted has no code to load by yet, so it starts from 0.
    carregado = nClientDataSet.State() == dsInsert ? 0 : Campo("CODIGOGRUPOUSUARIO").AsInteger();
    direitos.Carregar(carregado);
    if (AoMudarDireitos)
        AoMudarDireitos();
}

void TnZovDMGrupoUsuario::nClientDataSetAfterScroll()
{
    // Loading during an edition would throw away the rights changed so far, and the group already
    // loaded needs no second reading.
    if (!nClientDataSet.Editando() && Campo("CODIGOGRUPOUSUARIO").AsInteger() != carregado)
        Carregar();
}

void TnZovDMGrupoUsuario::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    // The code comes from the row being written, so a new group's rights are stored under the code
    // it is saved with.
    if (linha.Kind != ukDelete)
        direitos.Gravar(linha.NewValue("CODIGOGRUPOUSUARIO").AsInteger());
}

void TnZovDMGrupoUsuario::nClientDataSetAfterPost()
{
    // The saved group may be one of the current user's own, so the rights in force are refreshed
    // too. This also runs after a deletion.
    DireitoUsuario().Atualizar();
    Carregar();
}

void TnZovDMGrupoUsuario::SetDireito(const TnAction &acao, int direito)
{
    // The row must be in edition before the counter can be set. Two changes in a row that had no
    // count leave 2 there.
    nClientDataSet.Edit();
    Campo(Alterados) = Campo(Alterados).AsInteger() + 1;
    direitos.SetDireito(acao, direito);
}

void TnZovDMGrupoUsuario::SetarDireitos(int64_t grupo, const std::map<QString, int> &valores)
{
    if (!BuscarRegistro({grupo}))
        return;
    // One edition spans all the names, so they are saved by a single post. The loop runs over the
    // actions and not over the map, so a name that several actions share sets each of them.
    TnEdicao edicao(nClientDataSet);
    for (const auto &modulo : direitos.Modulos())
        for (const TnAction &acao : modulo.Acoes)
            if (const auto valor = valores.find(acao.Name); valor != valores.end())
                SetDireito(acao, valor->second);
    edicao.Post();
}

void TnZovDMGrupoUsuario::BuscarPermissoesDaCentral()
{
    // An empty list is asked for again at the next call; only a filled one saves the request.
    if (direitos.DaCentral().empty())
        direitos.SetDaCentral(GetWebServicesCentral().ListarPermissoes());
    if (direitos.DaCentral().empty())
        throw Exception("A central do cliente não informou nenhuma permissão.");
}

void TnZovDMGrupoUsuario::ExportarDireitos() const
{
    std::map<QString, QStringList> arquivos;
    // Padding to 11 characters aligns the columns and lets dirTroca.txt, which begins with the
    // number, sort as text: 9 comes before 10 because of its extra space.
    const auto numero = [](int64_t valor) { return QString::number(valor).rightJustified(11); };
    for (const auto &modulo : direitos.Modulos())
        for (const TnAction &acao : modulo.Acoes) {
            const QString codigo = CodigoModulo(modulo.Codigo), nome = (codigo + u'_' + acao.Name).leftJustified(50);
            const QString inicio = nome + u'|' + acao.Caption.leftJustified(50) + u'|';
            arquivos["dirHash.txt"] << inicio + numero(acao.CodigoObjeto());
            arquivos["dirDireito.txt"] << inicio + numero(direitos.Direito(acao));
            arquivos["dirTroca.txt"]
                << QStringList{numero(acao.CodigoObjeto()), codigo.mid(3), numero(CRC32(acao.Name.toUtf8())), nome}.join(u'|');
        }
    for (auto &[nome, linhas] : arquivos) {
        // Sorted lines don't depend on the order of the menus.
        linhas.sort();
        GravarArquivo(linhas.join(u'\n') + u'\n', PegarDirTemp() + nome);
    }
}

// ---- the users of a group

void TnZovDMUsuarioGrupoUsu::DataModuleCreate()
{
    Seletor
        .AddParam("pCodigoGrupoUsuario",
                  {{"Dicionario", "CODIGOGRUPOUSUARIO"},
                   {"LinkLookupCadastro", "nZovDMGrupoUsuario"},
                   {"LinkLookupDataSetNome", "nZovDCGrupoUsuario"},
                   {"LinkLookupPesquisa", "DESCRGRUPOUSUARIO"}})
        .Campo.OnChange = [this](TField &) { Refresh(); };
}

void TnZovDMUsuarioGrupoUsu::AntesConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::AntesConfigurar(form);
    TField &grupo = Campo("CODIGOGRUPOUSUARIO");
    for (const TField *campo : {&grupo, &CampoLegivel(grupo)})
        EdVisibleField(campo->FieldName, false);
}

QString TnZovDMUsuarioGrupoUsu::MostrarDescrGrupo() const
{
    return PegarValorCampo("GRUPOUSUARIO", "DESCRGRUPOUSUARIO", "CODIGOGRUPOUSUARIO = :GRUPO", {MostrarCodigoGrupo()}).AsString();
}

void TnZovDMUsuarioGrupoUsu::DoMontarFiltro(QString &condicao) const
{
    // The parentheses keep an "or" in the earlier condition from reaching past the group: "a or b"
    // becomes "(a or b) and t_t.CODIGOGRUPOUSUARIO = 5". An import isn't limited to the chosen
    // group.
    if (!Importacao())
        condicao = TemDados("(", condicao, ") and ") + QString("t_t.CODIGOGRUPOUSUARIO = %1").arg(MostrarCodigoGrupo());
}

namespace {

/// Whoever chooses the groups of users, gives rights.
void ExigirConcessao(const TnDMClientDataSet &cadastro)
{
    if (cadastro.PodeConfigurarVisual() && !PodeConcederDireitos())
        throw Exception("Só quem altera os direitos dos grupos escolhe quem pertence a eles.");
}

}

void TnZovDMUsuarioGrupoUsu::nClientDataSetBeforeEdit() { ExigirConcessao(*this); }

void TnZovDMUsuarioGrupoUsu::nClientDataSetBeforeInsert()
{
    ExigirConcessao(*this);
    // The description doubles as the test that the chosen group exists.
    if (!Importacao() && MostrarDescrGrupo().isEmpty())
        throw EnField("CODIGOGRUPOUSUARIO", "Informe antes o grupo de usuários.");
}

void TnZovDMUsuarioGrupoUsu::nClientDataSetNewRecord()
{
    // An imported row has to bring its own group.
    if (!Importacao())
        Campo("CODIGOGRUPOUSUARIO") = MostrarCodigoGrupo();
}

/// The rights as they are stored; whoever may not see the groups may not see these.
class TnZovDMGrupoUsuarioDireito : public TnDMClientDataSet {
public:
    QString PegarDireitoAdicional() const override { return "TnZovDMGrupoUsuario"; }

protected:
    void nClientDataSetBeforeInsert() override { ExigirConcessao(*this); }
    void nClientDataSetBeforeEdit() override { ExigirConcessao(*this); }
    void nClientDataSetBeforeDelete() override { ExigirConcessao(*this); }
};

N_CLASSE(TnZovDMGrupoUsuario);
N_CLASSE(TnZovDMUsuarioGrupoUsu);
N_CLASSE(TnZovDMGrupoUsuarioDireito);

}
