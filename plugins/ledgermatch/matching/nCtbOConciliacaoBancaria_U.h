/*
 * Declares the implementations that load both sides of the reconciliation and their balances,
 * match or unmatch them, carry ticks across and generate ledger entries. What a run doesn't return
 * stays in its object, such as the counters of the automatic runs, so a caller runs the operation
 * first and then asks the same object.
 */
#pragma once
#include "nCtbConciliacaoBancariaCdsMaps_U.h"
#include "nCtbConciliacaoBancariaInterfaces_U.h"
#include "nDMPowerParamGrid.h"

/// The classes behind the reconciliation's interfaces. Only the plug-in's registration names them.
namespace nCtbOConciliacaoBancaria_U {

using namespace nCtbConciliacaoBancariaCdsMaps_U;
using namespace nCtbConciliacaoBancariaInterfaces_U;

/// The ID of a grid's row, from the key of its line or else from that of its entry.
QString Identidade(const VariantList &chave);

class TnConciliacaoBancariaLctosBancarios : public IConciliacaoBancariaLctosBancarios {
public:
    // The unique_ptr hands the dataset over, so the caller owns it.
    std::unique_ptr<TnClientDataSet> AbrirLancamentos() override;
    void Carregar() override;
};

class TnConciliacaoBancariaLctosContabeis : public IConciliacaoBancariaLctosContabeis {
public:
    std::unique_ptr<TnClientDataSet> AbrirLancamentos() override;
    void Carregar() override;

private:
    void CalcularSaldos();
};

class TnConciliacaoBancariaLctosBancariosSaldos : public IConciliacaoBancariaLctosBancariosSaldos {
public:
    // The dataset dies with this object, so whoever shows it must keep the object alive.
    TnClientDataSet &GetCurSaldos() override { return *saldos; }
    TDateTime PegarDataSaldo() override;
    void Carregar() override;

private:
    std::unique_ptr<TnClientDataSet> saldos = std::make_unique<TnClientDataSet>();
};

class TnConciliacaoBancariaLctosContabeisSaldos : public IConciliacaoBancariaLctosContabeisSaldos {
public:
    // Here the dataset belongs to processo, so the reference lasts only as long as that module
    // does.
    TnClientDataSet &GetCurSaldos() override { return processo->nClientDataSet; }
    IConciliacaoBancariaLctosContabeisSaldos &Carregar() override;
    void ExibirSaldos() override;

private:
    TnDMPtr<TnDMPowerParamGrid> processo;
    int64_t contaCtb = 0;
};

class TnConciliacaoBancariaAutomatica : public IConciliacaoBancariaAutomatica {
public:
    // Both counters are 0 until ConciliarAutomaticamente has run; the statement import reads them
    // right after it.
    int GetQtdLctosNaoConciliados() const override { return naoConciliados; }
    int GetQtdLctosCtbGerados() const override { return gerados; }
    void ConciliarAutomaticamente() override;

private:
    int naoConciliados = 0, gerados = 0;
};

class TnConciliacaoBancariaConciliacao : public IConciliacaoBancariaConciliacao {
public:
    void Conciliar() override;

private:
    void ValidarValorLctosContabeis() const;
};

class TnConciliacaoBancariaDesconciliar : public IConciliacaoBancariaDesconciliar {
public:
    void Desconciliar() override;
};

class TnConciliacaoBancariaMarcarLctoCtbRelacionado : public IConciliacaoBancariaMarcarRelacionamento {
public:
    // Each call makes a new object and returns it under its interface, which lets the factory hand
    // out either class.
    static std::shared_ptr<IConciliacaoBancariaMarcarRelacionamento> New()
    {
        return std::make_shared<TnConciliacaoBancariaMarcarLctoCtbRelacionado>();
    }
    void Marcar() override;
};

class TnCtbOConciliacaoBancariaMarcarExtratoBanRelacionado : public IConciliacaoBancariaMarcarRelacionamento {
public:
    static std::shared_ptr<IConciliacaoBancariaMarcarRelacionamento> New()
    {
        return std::make_shared<TnCtbOConciliacaoBancariaMarcarExtratoBanRelacionado>();
    }
    void Marcar() override;
};

class TnCtbConciliacaoBancariaMarcarRelacionadoFactory : public IConciliacaoBancariaMarcarRelacionadoFactory {
public:
    // With true the ticks go from the bank line to the ledger entries, with false from the ledger
    // entry to the bank lines.
    std::shared_ptr<IConciliacaoBancariaMarcarRelacionamento> Criar(bool lctosContabeis) override;
};

class TnConciliacaoBancariaGerarLctoContabil : public IConciliacaoBancariaGerarLctoContabil {
public:
    int Gerar() override;
};

class TnConciliacaoBancariaGerarLctoContabilAuto : public IConciliacaoBancariaGerarLctoContabilAuto {
public:
    // Returning the interface lets the caller read GetQtdLctosContabeisGerados in the same
    // expression, after the run.
    IConciliacaoBancariaGerarLctoContabilAuto &Gerar() override;
    int GetQtdLctosContabeisGerados() const override { return gerados; }

private:
    int gerados = 0;
};

class TnConciliacaoBancariaRelacaoExtratoLctoSqlInsert : public IConciliacaoBancariaRelacaoExtratoLctoSqlInsert {
public:
    bool Inserir(const TRecRelacaoExtratoLcto &relacao) override;
};

}
