/*
 * Compares the state registrations of persons with the taxpayer files of the chosen states, and
 * stores the number from the file, or a formatted zero for a person who isn't in it. Choosing a
 * folder or configuring the states' field refills the list of states with the condition of their
 * files. A run goes state by state, then by kind of federal registration, and changes persons
 * through the control that ControlePessoa() hands out. The manager of the files is a field used by
 * both paths; each replaces it first and then sets the folder. An exception in one state ends the
 * whole run and takes the messages with it.
 */
#include "nDMPowerParam.h"
#include "nUtil.h"
#include "nUtilContribuinte.h"
#include "nUtilPessoa_U.h"
#include "nZovManutencao.h"

namespace nZovDPValidarContribuinteAtivo_U {

/// Gives persons the state registrations that the states' files of active taxpayers have for them.
class TnZovDPValidarContribuinteAtivo : public TnDMPowerParam {
public:
    void DataModuleCreate() override { MsgTreeExibir = true; }
    void npqPowerParamParamChange(TnpqParamItem param) override
    {
        if (Trata(&param.Campo, "PDiretorio"))
            ListarEstados();
    }
    void npqPowerParamConfigurarFieldDef(TnpqParamItem param) override
    {
        if (Trata(&param.Campo, "pEstados"))
            ListarEstados();
    }

    void Executar() override
    {
        Progresso().SetEhCircular(true);
        gerente = {}; // the files may be newer than the last run
        gerente.Progresso = &Progresso();
        // Has to follow the replacement above, which drops the folder along with the files read.
        gerente.SetDiretorio(Param("PDiretorio").AsString());
        try {
            for (const QString &estado : SepararNomes(Param("pEstados").AsString()))
                ValidarEstado(estado, MsgTree(ntMsgInformacao, estado));
        } catch (const Exception &) {
            Mensagens.Clear(); // the changes that they tell of are undone
            // The control isn't owned by this class, so it is emptied before the error goes on;
            // otherwise it could keep persons as this run had changed them.
            nUtilPessoa_U::ControlePessoa().LimparControle();
            throw;
        }
    }

private:
    // Shared by the check for persons in ValidarEstado and the query in ValidarTipo, so both leave
    // out rural producers. The state is the first value to bind.
    static constexpr char DoEstado[] = "SIGLAESTADO = :ESTADO and PRODUTRURAL = '0'";

    // Turns a failed check into its message, so that one bad file doesn't prevent the list of
    // states from being filled. ValidarEstado searches the same text.
    QString Arquivos(const QString &estado) const
    {
        try {
            return gerente.ValidarArquivo(estado);
        } catch (const Exception &erro) {
            return erro.Message();
        }
    }

    void ListarEstados()
    {
        gerente = {}; // what it has read came from another folder
        gerente.SetDiretorio(Param("PDiretorio").AsString());
        TField &estados = Campo("pEstados");
        estados.Definicao.NomesValores.clear();
        // The user sees the state with the condition of its files; the bare state is the value
        // that Executar later splits out of pEstados.
        for (const QString &estado : gerente.ListaUFImplementados())
            estados.Definicao.NomesValores.emplace_back(estado + " - " + Arquivos(estado), estado);
        Dados().AvisarConfiguracao(estados);
    }

    void ValidarEstado(const QString &estado, TnTreeNode &node)
    {
        // Asked first, so that no taxpayer file is loaded for a state without persons to compare.
        if (!PegarTemRegistro("PESSOA", DoEstado, {estado})) {
            MsgTree(ntMsgAviso, "Não tem cliente/fornecedor", &node);
            return;
        }
        // Everybody in a missing file would count as inactive.
        if (const QString arquivos = Arquivos(estado);
            !gerente.ListaUFImplementados().contains(estado) || arquivos.contains("não encontrado")) {
            // A missing file is recognised by the words of the message, which therefore have to
            // stay the same here and where the message is made.
            MsgTree(ntMsgErro, "Estado não validado: " + arquivos, &node);
            return;
        }
        Progresso().SetTextoTotal(estado + " Carregar Contribuintes...");
        const auto &ativos = gerente.GetUFContribuintes(estado);
        MsgTree(ntMsgAviso, QString("Quantidade de contribuintes: %1").arg(ativos.Count()), &node);
        for (const TnTipoInscrFederal tipo : ativos.TipoInscrFederalValidas())
            if (tipo <= nifCEI) // persons have no CAEPF
                ValidarTipo(ativos, tipo, node);
    }

    void ValidarTipo(const nUtilContribuinte::TUFContribuinteBase &ativos, TnTipoInscrFederal tipo, TnTreeNode &estado)
    {
        // Indexed by the kind, which the caller limits to nifCEI, the last entry. The table PESSOA
        // stores the kind one higher, hence the tipo + 1 in the query: CNPJ is 1 here and 2 there.
        constexpr const char *Nomes[] = {"CPF", "CNPJ", "CEI"};
        auto &controle = nUtilPessoa_U::ControlePessoa();
        controle.LimparControle();
        TnTreeNode &node = MsgTree(ntMsgAviso, QString("Tipo: ") + Nomes[tipo], &estado);
        Progresso().SetTextoTotal(QString("%1 Carregar Pessoas %2...").arg(ativos.SiglaEstado(), Nomes[tipo]));
        const auto pessoas = ExecutarSQL(
            QString("select CODIGOPESSOA, INSCRFEDERAL, INSCRESTAD from PESSOA where %1 and TIPOINSCR = :TIPO order by 1").arg(DoEstado),
            {ativos.SiglaEstado(), tipo + 1});
        Progresso().SetTextoTotal(QString("%1 %2 Processar...").arg(ativos.SiglaEstado(), Nomes[tipo]));
        for (; !pessoas->Eof(); pessoas->Next()) {
            // Null when the file doesn't have the federal registration; such a person counts as
            // inactive from here on.
            const auto *ativo = ativos.TryGetValue(pessoas->Fields(1).AsString());
            const QString inscricao = pessoas->Fields(2).AsString();
            // Passed over are active persons whose number already matches, and inactive ones who
            // have none. The person is looked up last, just when a change is due, and has to be
            // found before PegarPessoar fetches the record.
            if ((ativo ? ativo->InscrEstad.compare(inscricao, Qt::CaseInsensitive) == 0 : !nZovManutencao::TemInscricao(inscricao))
                || !controle.EncontrarPessoaPorCodigo(pessoas->Fields(0).AsInteger()))
                continue;
            nUtilPessoa_U::TPessoaRecord pessoa;
            const int64_t codigo = controle.PegarPessoar(pessoa);
            // Written before the assignment below, so that it shows the old number ahead of the
            // new one.
            MsgTree(ativo ? ntMsgAviso : ntMsgErro,
                    QStringList{QString::number(codigo), pessoa.NOMEPESSOA, pessoa.INSCRFEDERAL, pessoa.INSCRESTAD}.join(' ')
                        + (ativo ? " alterado para " + ativo->InscrEstad : " contribuinte inativo, inscrição zerada"),
                    &node);
            pessoa.INSCRESTAD = ativo ? ativo->InscrEstad : ativos.FormatarInscrEstad("0");
            controle.AlterarPessoa(pessoa, {"INSCRESTAD"});
        }
    }

    nUtilContribuinte::TGerenteContribuinte gerente;
};
N_CLASSE(TnZovDPValidarContribuinteAtivo);

}
