#include "nVKDThProjetoSetarSituacao.h"
#include "nVKDSFuncoes_U.h"
#include <QDeadlineTimer>

using namespace std::chrono_literals;

namespace {

const QString DoItem = "CODIGOPROJETO = :PROJETO and CODIGOITEMPROJETO = :ITEM";

}

bool TnVKDObProjetoSetarSituacaoInfo::Gravar(TnDMConexao &central) const
{
    const char *antes = Situacao == 'I' ? "coalesce(nullif(SITUACAOPROJETO, ''), 'P') = 'P'"
                                        : "SITUACAOPROJETO = 'I' and coalesce(nullif(CODIGOUSUARIOITEM, 0), :USUARIO) = :USUARIO";
    TnTransacao transacao = nVKDSFuncoes_U::StartTransaction(central);
    if (!ExecutarSQLDireto("update PROJETOITEM set SITUACAOPROJETO = :SITUACAO, CODIGOUSUARIOITEM = :USUARIO where " + DoItem + " and "
                               + antes,
                           {QString(Situacao), Usuario, Projeto, Item}, central))
        return false;
    for (const int64_t treinado : Treinados)
        if (const VariantList chave{Projeto, Item, treinado};
            !PegarTemRegistro("PROJETOITEMUSUARIO", DoItem + " and CODIGOUSUARIOITEM = :USUARIO", chave, central))
            InsertRegistro("PROJETOITEMUSUARIO", "CODIGOPROJETO, CODIGOITEMPROJETO, CODIGOUSUARIOITEM", chave, central);
    transacao.Commit();
    return true;
}

bool TnVKDObProjetoSetarSituacaoInfo::Gravada(TnDMConexao &central) const
{
    return PegarTemRegistro("PROJETOITEM", DoItem + " and SITUACAOPROJETO = :SITUACAO and CODIGOUSUARIOITEM = :USUARIO",
                            {Projeto, Item, QString(Situacao), Usuario}, central);
}

QString AvisarOutroAlterou(TnDMConexao &central, int64_t projeto, int64_t item)
{
    const Variant atual = PegarValorCampo("PROJETOITEM I left join USUARIO U on U.CODIGOUSUARIO = I.CODIGOUSUARIOITEM",
                                          "I.SITUACAOPROJETO, I.CODIGOUSUARIOITEM, U.NOMEUSUARIO, I.DATAHORAINICIO, I.DATAHORACONCLUSAO",
                                          DoItem, {projeto, item}, central);
    const QString letra = atual[0].AsString();
    const bool iniciado = letra == "I", concluido = letra == "C";
    return QString("Este item foi alterado por outro usuário:\r\nSituação: %1\r\nUsuário: %2 %3\r\nData: %4")
        .arg(iniciado        ? "Iniciado"
                 : concluido ? "Concluído"
                             : letra,
             atual[1].AsString(), atual[2].AsString(), iniciado || concluido ? atual[iniciado ? 3 : 4].AsString() : QString());
}

void TnVKDThProjetoSetarSituacao::Add(TnVKDObProjetoSetarSituacaoInfo mudanca)
{
    const std::lock_guard posse(trava);
    FList.push_back(std::move(mudanca));
}

void TnVKDThProjetoSetarSituacao::Esvaziar()
{
    WaitFor([this] { return !Primeira(); });
}

std::optional<TnVKDObProjetoSetarSituacaoInfo> TnVKDThProjetoSetarSituacao::Primeira()
{
    const std::lock_guard posse(trava);
    return FList.empty() ? std::nullopt : std::optional(FList.front());
}

void TnVKDThProjetoSetarSituacao::Execute()
{
    // Somebody may be waiting to close the program: one limit holds for all that is queued while the central is silent.
    const auto limite = [] { return QDeadlineTimer(std::chrono::minutes(1)); };
    std::optional<QDeadlineTimer> prazo;
    while (!Terminated()) {
        const auto mudanca = Primeira();
        if (!mudanca) {
            prazo.reset();
            LiberarCon(); // changes are minutes or hours apart
            Dormir(250ms);
            continue;
        }
        if (!prazo)
            prazo = limite();
        const auto resultado = Aplicar(*mudanca, *prazo);
        if (resultado.first != Falhou)
            prazo.reset();
        Synchronize([&] {
            std::unique_lock posse(trava);
            FList.pop_front();
            posse.unlock();
            AoTerminar(*mudanca, resultado.first, resultado.second);
        });
    }
}

std::pair<TnVKDThProjetoSetarSituacao::TnResultado, QString> TnVKDThProjetoSetarSituacao::Aplicar(
    const TnVKDObProjetoSetarSituacaoInfo &mudanca, const QDeadlineTimer &prazo)
{
    constexpr int Repeticoes = 10;
    if (prazo.hasExpired())
        return {Falhou, "A central não responde."};
    for (int vez = 0;; ++vez) {
        try {
            // Of an earlier try, only the answer to the commit may have been lost.
            if (mudanca.Gravar(Con()) || (vez > 0 && mudanca.Gravada(Con())))
                return {Gravada, {}};
            return {Conflito, AvisarOutroAlterou(Con(), mudanca.Projeto, mudanca.Item)};
        } catch (const std::exception &erro) {
            LiberarCon();
            if (vez == Repeticoes || prazo.hasExpired() || Terminated())
                return {Falhou, MensagemDe(erro)};
        }
        Dormir(250ms);
    }
}
