#pragma once
#include "nPatAlocacao.h"

/// Writers of the rows of fixed assets. Columns are set and read by name:
///
///     auto &bem = InsertPatBem();
///     bem["CODIGOEMPRESA"] = empresa;
///     bem.Set({{"VALOR", valor}, {"DESCRISAO", descricao}});
///     bem.ExecSQL();
///     const int64_t codigo = bem["CODIGOBEM"].AsInteger();
///
/// A writer keeps the values of the row before, whoever wrote it: set every column, or call Limpar() first. None opens a
/// transaction but the list form of InserirEncargo. The tables of columns are in the source.
namespace nInsertPat {

/// The older layout has no cost centre and place beside the account, and its configurations no company and charge account.
enum TnLayout { nlAtual, nlV85 };

class TnInsertPat {
public:
    struct TnColuna {
        enum TnRegra { ComoEsta, ZeroNulo, TextoVazioNulo, NuloZero, OuAquisicao };
        QString Nome;
        TnRegra Regra = ComoEsta;
        bool SoAtual = false;  ///< not in the V85 layout
        QString Propriedade{}; ///< another name under which it is set
    };
    enum TnChave { Sequence, ProximoCodigo, SempreProximoCodigo, SemChave };

    /// The first column is the key; its sequence is "GEN_" and its name.
    TnInsertPat(QString tabela, TnChave chave, std::vector<TnColuna> colunas, TnLayout layout = nlAtual);

    /// Off: the caller gives the key.
    bool ControlaChavePrimaria = true;

    /// In any letter case. Raises for a column that the layout doesn't have.
    Variant &operator[](const QString &coluna);
    TnInsertPat &Set(std::initializer_list<std::pair<const char *, Variant>> novos);
    bool Tem(const QString &coluna) const { return Posicao(coluna) < colunas.size(); }
    void Limpar() { valores.assign(colunas.size(), {}); }

    /// Draws the key, writes the row and answers the count of rows. The columns then read as they were written.
    int64_t ExecSQL();

    const QString &GetNomeTabela() const { return tabela; }
    const QString &GetNomeCampoChave() const { return colunas.front().Nome; }
    QString GetNomeSequenceChave() const { return "GEN_" + GetNomeCampoChave(); }
    QString PegarSQLInsert() const { return SQLInsert("?"); }
    int64_t PegarProximoCodigo() const;

protected:
    QString SQLInsert(const QString &valorDaChave) const;
    size_t Posicao(const QString &coluna) const;

    QString tabela;
    TnChave chave;
    std::vector<TnColuna> colunas;
    VariantList valores;
    QString sql;
};

/// Allocations of one kind, with their write-offs and transfers.
class TnInsertPatAlocacao : public TnInsertPat {
public:
    TnInsertPatAlocacao(nPatInterfaces::TnTipoAlocacao tipo, TnLayout layout);

    /// Inserts, updates or deletes as the state says, and answers how many rows were inserted.
    int64_t InserirAlocacao(const nPatInterfaces::TAlocacao &alocacao);
    int64_t InserirAlocacao(const nPatInterfaces::TAlocaoList &alocacoes);
    /// Movements are stored only through this.
    void UpdateAlocacao(const nPatInterfaces::TAlocacao &alocacao);
    void DeleteAlocacao(const nPatInterfaces::TAlocacao &alocacao);
    void InserirBaixa(const nPatInterfaces::TBaixa &baixa);
    void InserirTransferencia(const nPatInterfaces::TTransferencia &transferencia);
    int64_t PegarProximoCodigoBaixa() const { return baixas.PegarProximoCodigo(); }
    int64_t PegarProximoCodigoTransf() const { return transferencias.PegarProximoCodigo(); }
    // These delete the operation's control, which takes its rows with it.
    void DeletarBaixa(const nPatInterfaces::TBaixa &baixa);
    void DeletarTransferencia(const nPatInterfaces::TTransferencia &transferencia);

private:
    const nPatInterfaces::TnTipoAlocacao tipo;
    TnInsertPat baixas, transferencias;
};

/// Charges of one kind of allocation.
class TnInsertPatEnc : public TnInsertPat {
public:
    TnInsertPatEnc(nPatInterfaces::TnTipoAlocacao tipo, TnLayout layout);

    QString GetNomeCampoAlocacao() const;
    /// Inserts, updates the value or deletes as the state says, and answers how many rows were inserted.
    int64_t InserirEncargo(const nPatInterfaces::TEncargo &encargo);
    /// The same for all of them or none; answers 0. A new charge takes over the row of a removed one that differs in its value at most.
    int64_t InserirEncargo(const nPatInterfaces::TEncargoList &encargos);
    void DeleteEncargo(const nPatInterfaces::TEncargo &encargo);

private:
    VariantList Linha(const nPatInterfaces::TEncargo &encargo) const;
    void GravarValor(int64_t codigo, double valor);
    void GravarLista(const nPatInterfaces::TEncargoList &encargos);

    const nPatInterfaces::TnTipoAlocacao tipo;
    const TnLayout layout;
};

/// What the tables of a kind of allocation are named after ("CONTACONTABIL"), and its own column ("CONTACTB").
QString NomeDoTipo(nPatInterfaces::TnTipoAlocacao tipo);
QString CampoAlocacao(nPatInterfaces::TnTipoAlocacao tipo);

// ---- shared writers, one for each table and layout; they end with the connection

using TnInsertPatBem = TnInsertPat;
using TnInsertPatCFGBem = TnInsertPat;
using TnInsertPatCFGDACON = TnInsertPat;
using TnInsertPatAglutinacao = TnInsertPat;
using TnInsertPatBemContaContabil = TnInsertPatAlocacao;
using TnInsertPatBemCentroCusto = TnInsertPatAlocacao;
using TnInsertPatBemLocalFisico = TnInsertPatAlocacao;
using TnInsertPatEncContaContabil = TnInsertPatEnc;
using TnInsertPatEncCentroCusto = TnInsertPatEnc;
using TnInsertPatEncLocalFisico = TnInsertPatEnc;

TnInsertPat &InsertPatBem();
TnInsertPat &InsertPatCFGBem(TnLayout layout = nlAtual);
TnInsertPat &InsertPatCFGDACON();
TnInsertPat &InsertPatAglutinacao();
TnInsertPatAlocacao &InsertPatBemContaContabil(TnLayout layout = nlAtual);
TnInsertPatAlocacao &InsertPatBemCentroCusto();
TnInsertPatAlocacao &InsertPatBemLocalFisico();
TnInsertPatEnc &InsertPatEncContaContabil(TnLayout layout = nlAtual);
TnInsertPatEnc &InsertPatEncCentroCusto(TnLayout layout = nlAtual);
TnInsertPatEnc &InsertPatEncLocalFisico(TnLayout layout = nlAtual);

// ---- writers of write-offs, which their callers keep

/// Its columns are set as CODIGOCONTROLEBAIXA and DATABAIXA.
struct TnInsertPatControleBaixa : TnInsertPat {
    TnInsertPatControleBaixa();
};

TnInsertPat InsertPatBaixa(nPatInterfaces::TnTipoAlocacao tipo);
template <nPatInterfaces::TnTipoAlocacao Tipo> struct TnInsertPatBaixa : TnInsertPat {
    TnInsertPatBaixa() : TnInsertPat(InsertPatBaixa(Tipo)) {}
};
using TnInsertPatBaixaBemContaContabil = TnInsertPatBaixa<nPatInterfaces::ntaContaContabil>;
using TnInsertPatBaixaBemCentroCusto = TnInsertPatBaixa<nPatInterfaces::ntaCentroCusto>;
using TnInsertPatBaixaBemLocalFisico = TnInsertPatBaixa<nPatInterfaces::ntaLocalFisico>;

}
