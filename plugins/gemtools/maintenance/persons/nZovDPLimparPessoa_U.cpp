// Persons without movement go, and gaps between their codes are closed.
#include "nDateUtil.h"
#include "nLogDB.h"
#include "nRegistrosEmUso.h"
#include "nTransacao.h"
#include "nTransferirRemoto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nZovManutencao.h"

namespace nZovDPLimparPessoa_U {

using namespace nZovManutencao;

// Yields a row when an account of the person, as customer or supplier, has a balance. Companies
// with USAGRUPESSOAPADRAO = '1' take the accounts from the group of their default plan, those with
// '0' from the person's own accounts in that company. The two halves therefore exclude each other
// for a company, and union all needs no sorting out of doubles.
constexpr char ComSaldo[] = R"(
    select gpc.CODIGOPESSOA from GRUPESSOACONTACTB gpc
        join CFGPLANOPADRAO cpp on cpp.CODIGOGRUPESSOA = gpc.CODIGOGRUPESSOA
        join CFGEMPRESACTB cgc on cgc.CODIGOPADRAO = cpp.CODIGOPADRAO
        join CFGEMPRESAGEM cge on cge.CODIGOEMPRESA = cgc.CODIGOEMPRESA and cge.USAGRUPESSOAPADRAO = '1'
        join SALDOCTB s on cge.CODIGOEMPRESA = s.CODIGOEMPRESA and (gpc.CONTACTBCLI = s.CONTACTB or gpc.CONTACTBFOR = s.CONTACTB)
    where gpc.CODIGOPESSOA = :PESSOA
    union all
    select pcc.CODIGOPESSOA from PESSOACONTACTB pcc
        join CFGEMPRESAGEM cge on cge.CODIGOEMPRESA = pcc.CODIGOEMPRESA and cge.USAGRUPESSOAPADRAO = '0'
        join SALDOCTB s on pcc.CODIGOEMPRESA = s.CODIGOEMPRESA and (pcc.CONTACTBCLI = s.CONTACTB or pcc.CONTACTBFOR = s.CONTACTB)
    where pcc.CODIGOPESSOA = :PESSOA)";

class TnZovDPLimparPessoa : public TnDMPowerParam {
public:
    void DataModuleCreate() override { MsgExibir = true; }

    void Executar() override
    {
        if (!Confirma("ATENÇÃO! Este processo verifica toda a movimentação do Cliente/fornecedor, dependendo do número de registros "
                      "pode-se tornar demorado. Deseja continuar?"))
            return Msg(ntMsgAviso, OperacaoCancelada);
        const TnTempo inicio = TempoInicio();
        // The caches are told even when the number is 0 or the run was cancelled, since deletions
        // made up to then are committed.
        const int64_t excluidos = Limpar();
        PessoasMudaram();
        if (excluidos > 0)
            Msg(ntMsgConfirmacao, QString("Clientes/Fornecedores excluídos: %1").arg(excluidos));
        else
            Msg(ntMsgInformacao, "Não há Clientes/Fornecedores sem movimentação.");
        if (Cancelado())
            Msg(ntMsgAviso, OperacaoCancelada);
        Msg(ntMsgAviso, "Tempo decorrido: " + TempoFinal(inicio));
    }

private:
    int64_t Limpar()
    {
        TnFraProgresso &progresso = Progresso();
        progresso.MostrarTexto("Carregando pessoas...");
        const TnGrafoTabelas grafo;
        ExigirForaDoArquivoMorto(grafo, "PESSOA");
        // Built once ahead of the loop. A movement entered after that isn't in it, which is why
        // Excluir has to cope with a refused deletion.
        const TnRegistrosEmUso usadas(grafo, "PESSOA", TnRegistrosEmUso::NaoContam);
        const auto pessoas = ExecutarSQL("select CODIGOPESSOA, INSCRFEDERAL from PESSOA where " + FiltroPessoas(*this)
                                         + " order by INSCRFEDERAL, SEQUENCIA");
        Msg(ntMsgInformacao, "Clientes/Fornecedores analisados: " + FormatFloat("#,##0", pessoas->RecordCount()));
        // Counts within the filtered persons, so a double that the filter leaves out doesn't make
        // a person a duplicate.
        QHash<QString, int> porInscricao;
        pessoas->ForEach([&] { ++porInscricao[(*pessoas)["INSCRFEDERAL"].AsString()]; });
        const bool soDuplicadas = Param("pTipoProcesso").AsInteger(1) == 2;
        // Persons without a registration share the same blank text and would otherwise count as
        // doubles of one another.
        const auto duplicada = [&] {
            const QString inscricao = (*pessoas)["INSCRFEDERAL"].AsString();
            return TemInscricao(inscricao) && porInscricao[inscricao] > 1;
        };

        progresso.ConfigurarProgressoTotal(*pessoas, "Limpando Clientes/Fornecedores sem movimentação");
        progresso.OnCancelar = [] { return Confirma("Deseja realmente cancelar a limpeza dos Clientes/Fornecedores sem Movimento?"); };
        progresso.ConfigurarBtnCancel(true);
        int64_t excluidos = 0;
        TnTransacao transacao;
        try {
            for (; !pessoas->Eof(); pessoas->Next()) {
                progresso.IncProgressoTotal();
                if ((!soDuplicadas || duplicada()) && !usadas.Tem(*pessoas))
                    excluidos += Excluir((*pessoas)["CODIGOPESSOA"].AsInteger());
            }
        } catch (const EAbort &) {
            // Those that went before the person stopped it stay deleted.
        }
        // Also reached after a cancellation. An exception other than EAbort leaves the method
        // before this line.
        transacao.Commit();
        return excluidos;
    }

    // Returns how many rows went: 0 means that the person is still needed and stays, which doesn't
    // stop the loop in Limpar.
    static int64_t Excluir(int64_t pessoa)
    {
        // Balances hang on the account and not on the person's code, so they are looked up through
        // the accounts before the deletion is tried. The query is wrapped as a derived table named
        // S.
        if (PegarTemRegistro(QString("(%1) S").arg(ComSaldo), {}, {pessoa}))
            return 0;
        try {
            return LimpaRegistro("PESSOA", "CODIGOPESSOA = :PESSOA", {pessoa});
        } catch (const EDatabaseError &erro) {
            // Just the foreign key error is taken as an answer; any other one goes up through
            // Limpar and skips its commit.
            if (erro.Erro != EDatabaseError::ChaveEstrangeira) // else it has got a movement meanwhile
                throw;
            return 0;
        }
    }
};
N_CLASSE(TnZovDPLimparPessoa);

// Moves the codes from PrimeiroErrado upwards down by one fixed distance, so that the first of
// them follows directly on its predecessor. Gaps further up keep their width.
class TnZovDPCorrigirIntervaloPessoa : public TnDMPowerParam {
public:
    void Executar() override
    {
        if (!Confirma("Este processo é irreversível, tenha certeza de ter um bakcup da base em mãos. Deseja continuar?"))
            throw Exception("Cancelado pelo usuário.");
        // The number of free codes ahead of the first wrong one. With 500 given and 120 as the
        // highest code below it, this is 500 - 120 - 1 = 379, and 500 becomes 121.
        const int64_t primeiro = Param("PrimeiroErrado").AsInteger(),
                      intervalo =
                          primeiro - PegarValorCampo("PESSOA", "max(CODIGOPESSOA)", "CODIGOPESSOA < :PRIMEIRO", {primeiro}).AsInteger() - 1;
        if (intervalo <= 1)
            throw EnParam("PrimeiroErrado", "O intevalo entre o código informado e o anterior é inválido.");

        Progresso().SetEhCircular(true);
        Progresso().SetTextoTotal("Trocar Pré");
        TnTransferirRemoto transferir;
        transferir.TrocarPre("PESSOA");
        transferir.TrocarValoresCorrigirIntervalo(primeiro, intervalo);
        transferir.SalvarListas("PESSOA");
        Progresso().SetTextoTotal("Trocando códigos, aguarde...");
        // Read ahead of TrocarPos, because the pairs below are worked out from the old codes.
        const auto codigos = ExecutarSQL("select CODIGOPESSOA from PESSOA where CODIGOPESSOA >= :PRIMEIRO order by 1", {primeiro});
        transferir.TrocarPos();
        TnTrocasDeChave trocas;
        // The ascending order puts the pair that frees a code ahead of the one that takes it: with
        // a distance of 379, 500 to 121 comes before 879 to 500.
        codigos->ForEach([&] {
            const int64_t codigo = codigos->Fields(0).AsInteger();
            trocas.push_back({{codigo}, {codigo - intervalo}});
        });
        SeguirChavesNoLog("CODIGOPESSOA", trocas);
        // Or the next person would get a code behind the old gap again.
        LimpaRegistro("NUMERADOR", "NOME = 'PESSOA.CODIGOPESSOA'");
        PessoasMudaram();
        Msg(ntMsgConfirmacao, "Processo concluído.");
    }
};
N_CLASSE(TnZovDPCorrigirIntervaloPessoa);

}
