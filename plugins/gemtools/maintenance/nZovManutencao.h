#pragma once
#include "nCopiarTabelas.h"
#include "nDMPowerParam.h"

// What the processes of the database's upkeep share.
namespace nZovManutencao {

inline constexpr char OperacaoCancelada[] = "Operação Cancelada pelo usuário.";

/// "Sim" or "Não".
bool Confirma(const QString &pergunta);
/// Names what will be lost, then warns once more. A refusal is told in the process's messages. The verb is on the first buttons.
bool ConfirmaDuasVezes(TnDMPowerParam &processo, const QString &pergunta, const QString &aviso, const QString &verbo = "excluir");
/// The same for data that go for good: "todos os dados desta empresa DE TODOS OS MÓDULOS", and whose they are.
bool ConfirmaExclusaoDe(TnDMPowerParam &processo, const QString &dados, const QString &dono = {});

/// "0012  Aurora: ", which begins a company's line of results.
QString RotuloEmpresa(const TnClientDataSet &empresa);
/// Code and name of those in a list such as "1;5..9", by code; all for an empty one.
std::unique_ptr<TnClientDataSet> LerEmpresas(const QString &lista);
/// The condition on PESSOA that the parameters pTipoPessoa and pSiglaEstado ask for.
QString FiltroPessoas(const TnDMPowerParam &processo);
/// It has a digit other than 0.
bool TemInscricao(const QString &inscricao);
/// Deletes the accounts of persons in standard groups that no company has in its chart, and answers how many.
int64_t LimparContasSemPlano(TnDMConexao &conexao);
void ContarDescartadas(TnDMPowerParam &processo, const std::map<QString, int64_t> &descartadas);

/// "Água e Luz" and "AGUA/E LUZ" are one, written by two people.
bool MesmoNome(const QString &um, const QString &outro);
/// The numbered lines of a definition give way together when the destination has any.
void NaoMisturarLinhas(TnCopiarTabelas &tabelas, const QString &tabela);
/// The shares of an account would add up to more than the whole.
void NaoMisturarRateios(TnCopiarTabelas &tabelas);
/// The classifications under which a company has the accounts of its customers and suppliers.
QStringList GruposDasPessoas(int64_t empresa);
bool NosGrupos(const QString &classificacao, const QStringList &grupos);
/// A company's accounts that are more than one person's own, whoever has them as theirs: a bank's, and those such as "Caixa" that
/// posting tables name.
std::set<int64_t> ContasComOutroUso(const TnGrafoTabelas &grafo, int64_t empresa);
/// Accounts of a company got these codes: the letting side, which names them without the company, follows where only it can be meant.
void SeguirContasNoFinanceiro(int64_t empresa, const std::map<int64_t, int64_t> &trocas);
/// Adds a row of LCTOINV to the stored one with its key, at the average price.
void SomarInventario(const TnClientDataSet &linha);

/// Rows were written past the registries: caches and open modules read them again.
void PessoasMudaram();
void ProdutosMudaram();

/// A process that moves or deletes a row with everything that depends on it. In the maker's own installation it writes down its
/// plan, and can export the rows in the place of a run.
class TnDPComTabelas : public TnDMPowerParam {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;

protected:
    virtual void Planejar(TnCopiarTabelas &tabelas) = 0;
    /// Sets the filters from the parameters.
    virtual void Filtrar(TnCopiarTabelas &tabelas) const = 0;
    /// The plan is made at the first call.
    TnCopiarTabelas &Tabelas();
    /// Runs it, and names the tables in which rows gave way.
    void ExecutarTabelas(bool soExcluir, bool manterOrigem = false);

private:
    TnCopiarTabelas &Filtradas();
    void Exportar();
    std::optional<TnCopiarTabelas> copiarTabelas;
};

}
