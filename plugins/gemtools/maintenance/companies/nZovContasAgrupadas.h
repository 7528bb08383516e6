#pragma once
#include <QStringList>
#include <map>
#include <set>

class TnClientDataSet;
class TnGrafoTabelas;

namespace nZovManutencao {

/// Which account at the destination stands for one of a company that is merged into it. Each company numbers its clients and
/// suppliers by itself: their accounts become those that they have there, and nobody else's. A title stays that of its group, which
/// has one. All others, such as "Caixa", are the same when their codes are.
class TnContasAgrupadas {
public:
    TnContasAgrupadas(const TnGrafoTabelas &grafo, int64_t origem, int64_t destino);

    /// For a row of PLANOESPEC.
    int64_t NovaConta(const TnClientDataSet &conta);
    /// For a row of PESSOACONTACTB whose person has accounts at the destination: fills in the kind that is missing there.
    void CompletarPessoa(const TnClientDataSet &pessoa) const;
    /// Persons whose accounts came from a standard group have them of their own where the destination has no such group.
    void CompletarDoGrupo() const;
    /// By the account's old code.
    const std::map<int64_t, int64_t> &Novas() const { return novas; }
    /// "1001 » 1003" for accounts whose code was another one's.
    const QStringList &Renumeradas() const { return renumeradas; }
    /// "50 Energia » Água" for accounts that were joined by their code alone.
    const QStringList &ComOutroNome() const { return comOutroNome; }

private:
    struct TnPlano {
        TnPlano(const TnGrafoTabelas &grafo, int64_t empresa);
        int64_t Conta(int64_t pessoa, bool cliente) const;
        /// The account itself, or the first one behind the standard group's range that it lies in.
        int64_t ForaDasFaixas(int64_t conta) const;
        struct TnConta {
            QString Nome, Classificacao;
            bool Sintetica, DePessoa; ///< the latter: it lies with those of customers or suppliers
        };
        TnConta Ler(const QString &nome, const QString &classificacao, int64_t tipo) const;
        QStringList DasPessoas;                             ///< classifications
        std::map<int64_t, TnConta> NoPlano;                 ///< by account
        std::map<QString, int64_t> Sinteticas;              ///< by classification
        std::map<int64_t, std::set<int64_t>> Donos;         ///< persons by account, also by one that isn't in the chart yet
        std::map<std::pair<int64_t, bool>, int64_t> Contas; ///< by person, and whether as a client
        std::set<int64_t> DeTodos;                          ///< whoever else has them
        std::map<int64_t, int64_t> Faixas;                  ///< first and last accounts that a standard group keeps for persons
        int64_t Grupo = 0;
        int64_t Ultima = 0; ///< beside those
    };
    int64_t DaPessoa(int64_t conta) const;
    bool EhAMesma(int64_t conta, const TnPlano::TnConta &minha) const;

    const int64_t empresa;
    const TnPlano origem, destino;
    std::map<int64_t, int64_t> novas;
    std::set<int64_t> usadas;
    int64_t proxima, doMesmoPadrao = 0; ///< the latter: up to here, both have the accounts of one standard chart
    QStringList renumeradas, comOutroNome;
};

}
