#pragma once
#include "nBlockCommand.h"
#include "nContainerDependencia.h"
#include "nFpaOGenericParams_U.h"

// The pieces of the reconciliation find each other in the container. Set every input; the last call does the work:
//     Container().Resolve<IConciliacaoBancariaDesconciliar>()->SetCdsLctosBancarios(a).SetCdsLctosContabeis(b).Desconciliar();
namespace nCtbConciliacaoBancariaInterfaces_U {

inline constexpr auto FormatoValor = "##,###,##0.00;(##,###,##0.00)";

struct TConciliacaoBancariaParams : nFpaOGenericParams_U::TnFpaOGenericParams<TConciliacaoBancariaParams> {
    int64_t CodigoEmpresa = 0, CodigoContaBancaria = 0;
    TDateTime DataInicial, DataFinal;
    int ExibirLctoConciliado = 0;

    void Campos(auto ler)
    {
        ler("CodigoEmpresa", CodigoEmpresa);
        ler("CodigoContaBancaria", CodigoContaBancaria);
        ler("DataInicial", DataInicial);
        ler("DataFinal", DataFinal);
        ler("ExibirLctoConciliado", ExibirLctoConciliado);
    }
};

/// A line of a statement; money that goes out is negative.
struct TRecLctoBancario {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    double Valor = 0;
    QString Documento, DescricaoBancaria;
    int64_t ContaCtb = 0;
    TDateTime DataLctoBanc;
    int64_t SeqLctoBanc = 0;
    int64_t ChaveLctoCtb = 0; ///< of the entry that was booked for it by then
};

struct TRecRelacaoExtratoLcto {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    QString DescricaoBancaria;
    int64_t ContaCtb = 0, ChaveLctoCtb = 0, CodigoHistCtb = 0, Categoria = 0, ContaBancaria = 0;
};

/// The cards that clients on the web show in the place of the form's balances, by name.
struct TnWidgetContainer {
    bool Visible = false;
    std::map<QString, QString> Value;
};

/// What the process tells its window.
class IFPConciliacaoBancaria {
public:
    virtual ~IFPConciliacaoBancaria() = default;
    virtual void InformarExisteCategoria(bool existe) = 0;
    virtual void SetExtratoBancarioSaldoInicial(double valor) = 0;
    virtual void SetExtratoBancarioDebito(double valor) = 0;
    virtual void SetExtratoBancarioCredito(double valor) = 0;
    virtual void SetExtratoBancarioSaldoFinal(double valor) = 0;
    virtual void SetLctoContabilSaldoInicial(double valor) = 0;
    virtual void SetLctoContabilDebito(double valor) = 0;
    virtual void SetLctoContabilCredito(double valor) = 0;
    virtual void SetLctoContabilSaldoFinal(double valor) = 0;
    /// A tick was taken back.
    virtual void NotificarSelecaoLctosContabeis() = 0;
    virtual void NotificarSelecaoExtratoBancario() = 0;
};

/// Reads a period's statement lines, or fills their grid with running balances.
class IConciliacaoBancariaLctosBancarios : public InDependencia {
public:
    IConciliacaoBancariaLctosBancarios &SetClientDataSet(TnClientDataSet &valor) { return grid = &valor, *this; }
    IConciliacaoBancariaLctosBancarios &SetParams(TConciliacaoBancariaParams valor) { return params = valor, *this; }
    IConciliacaoBancariaLctosBancarios &SetCurSaldos(TnClientDataSet &valor) { return saldos = &valor, *this; }
    virtual std::unique_ptr<TnClientDataSet> AbrirLancamentos() = 0;
    virtual void Carregar() = 0;

protected:
    TnClientDataSet *grid = nullptr;
    TConciliacaoBancariaParams params;
    TnClientDataSet *saldos = nullptr;
};

/// The same for the entries of the bank's ledger account.
class IConciliacaoBancariaLctosContabeis : public InDependencia {
public:
    IConciliacaoBancariaLctosContabeis &SetClientDataSet(TnClientDataSet &valor) { return grid = &valor, *this; }
    IConciliacaoBancariaLctosContabeis &SetParams(TConciliacaoBancariaParams valor) { return params = valor, *this; }
    IConciliacaoBancariaLctosContabeis &SetCurSaldos(TnClientDataSet &valor) { return saldos = &valor, *this; }
    virtual std::unique_ptr<TnClientDataSet> AbrirLancamentos() = 0;
    virtual void Carregar() = 0;

protected:
    TnClientDataSet *grid = nullptr;
    TConciliacaoBancariaParams params;
    TnClientDataSet *saldos = nullptr;
};

/// The statement's four balances.
class IConciliacaoBancariaLctosBancariosSaldos : public InDependencia {
public:
    IConciliacaoBancariaLctosBancariosSaldos &SetForm(IFPConciliacaoBancaria *valor) { return form = valor, *this; }
    IConciliacaoBancariaLctosBancariosSaldos &SetParams(TConciliacaoBancariaParams valor) { return params = valor, *this; }
    IConciliacaoBancariaLctosBancariosSaldos &SetWidgetContainer(TnWidgetContainer &valor) { return widgets = &valor, *this; }
    virtual TnClientDataSet &GetCurSaldos() = 0;
    virtual TDateTime PegarDataSaldo() = 0;
    virtual void Carregar() = 0;

protected:
    IFPConciliacaoBancaria *form = nullptr;
    TConciliacaoBancariaParams params;
    TnWidgetContainer *widgets = nullptr;
};

/// Those of the ledger account.
class IConciliacaoBancariaLctosContabeisSaldos : public InDependencia {
public:
    IConciliacaoBancariaLctosContabeisSaldos &SetForm(IFPConciliacaoBancaria *valor) { return form = valor, *this; }
    IConciliacaoBancariaLctosContabeisSaldos &SetParams(TConciliacaoBancariaParams valor) { return params = valor, *this; }
    IConciliacaoBancariaLctosContabeisSaldos &SetWidgetContainer(TnWidgetContainer &valor) { return widgets = &valor, *this; }
    virtual TnClientDataSet &GetCurSaldos() = 0;
    virtual IConciliacaoBancariaLctosContabeisSaldos &Carregar() = 0;
    virtual void ExibirSaldos() = 0;

protected:
    IFPConciliacaoBancaria *form = nullptr;
    TConciliacaoBancariaParams params;
    TnWidgetContainer *widgets = nullptr;
};

/// Pairs open lines with open entries by the company's criteria.
class IConciliacaoBancariaAutomatica : public InDependencia {
public:
    IConciliacaoBancariaAutomatica &SetCodigoEmpresa(int64_t valor) { return empresa = valor, *this; }
    IConciliacaoBancariaAutomatica &SetCodigoContaBancaria(int64_t valor) { return contaBancaria = valor, *this; }
    IConciliacaoBancariaAutomatica &SetDataInicial(TDateTime valor) { return dataInicial = valor, *this; }
    IConciliacaoBancariaAutomatica &SetDataFinal(TDateTime valor) { return dataFinal = valor, *this; }
    virtual int GetQtdLctosNaoConciliados() const = 0;
    virtual int GetQtdLctosCtbGerados() const = 0;
    virtual void ConciliarAutomaticamente() = 0;

protected:
    int64_t empresa = 0;
    int64_t contaBancaria = 0;
    TDateTime dataInicial;
    TDateTime dataFinal;
};

/// Ties the ticked line to the ticked entries, as they are by now.
class IConciliacaoBancariaConciliacao : public InDependencia {
public:
    IConciliacaoBancariaConciliacao &SetCdsLctosBancarios(TnClientDataSet &valor) { return extrato = &valor, *this; }
    IConciliacaoBancariaConciliacao &SetCdsLctosContabeisClone(TnClientDataSet &valor) { return clone = &valor, *this; }
    IConciliacaoBancariaConciliacao &SetContaBancaria(int64_t valor) { return contaBancaria = valor, *this; }
    virtual void Conciliar() = 0;

protected:
    TnClientDataSet *extrato = nullptr;
    TnClientDataSet *clone = nullptr;
    int64_t contaBancaria = 0;
};

/// Unties what is ticked.
class IConciliacaoBancariaDesconciliar : public InDependencia {
public:
    IConciliacaoBancariaDesconciliar &SetCdsLctosBancarios(TnClientDataSet &valor) { return extrato = &valor, *this; }
    IConciliacaoBancariaDesconciliar &SetCdsLctosContabeis(TnClientDataSet &valor) { return lctos = &valor, *this; }
    virtual void Desconciliar() = 0;

protected:
    TnClientDataSet *extrato = nullptr;
    TnClientDataSet *lctos = nullptr;
};

/// After a tick in one grid, keeps the ticks of both to one reconciled group or to open rows.
class IConciliacaoBancariaMarcarRelacionamento : public InDependencia {
public:
    IConciliacaoBancariaMarcarRelacionamento &SetCdsLctosBancarios(TnClientDataSet &valor) { return extrato = &valor, *this; }
    IConciliacaoBancariaMarcarRelacionamento &SetCdsLctosContabeis(TnClientDataSet &valor) { return lctos = &valor, *this; }
    IConciliacaoBancariaMarcarRelacionamento &SetCdsLctosContabeisClone(TnClientDataSet &valor) { return clone = &valor, *this; }
    virtual void Marcar() = 0;

protected:
    TnClientDataSet *extrato = nullptr;
    TnClientDataSet *lctos = nullptr;
    TnClientDataSet *clone = nullptr;
};

/// Makes the marker of the entries, or that of the lines.
class IConciliacaoBancariaMarcarRelacionadoFactory : public InDependencia {
public:
    virtual std::shared_ptr<IConciliacaoBancariaMarcarRelacionamento> Criar(bool lctosContabeis) = 0;
};

/// Books lines, all or none, and answers how many. One without an amount is passed by, and so is one that others have booked or
/// reconciled since it was read.
class IConciliacaoBancariaGerarLctoContabil : public InDependencia {
public:
    IConciliacaoBancariaGerarLctoContabil &SetLstLctoBancario(const std::vector<TRecLctoBancario> &valor) { return linhas = &valor, *this; }
    IConciliacaoBancariaGerarLctoContabil &SetConciliarLcto(bool valor) { return conciliar = valor, *this; }
    virtual int Gerar() = 0;

protected:
    const std::vector<TRecLctoBancario> *linhas = nullptr;
    bool conciliar = true;
};

/// Books a period's open lines that were not booked before.
class IConciliacaoBancariaGerarLctoContabilAuto : public InDependencia {
public:
    IConciliacaoBancariaGerarLctoContabilAuto &SetCodigoEmpresa(int64_t valor) { return empresa = valor, *this; }
    IConciliacaoBancariaGerarLctoContabilAuto &SetCodigoContaBancaria(int64_t valor) { return contaBancaria = valor, *this; }
    IConciliacaoBancariaGerarLctoContabilAuto &SetDataInicial(TDateTime valor) { return dataInicial = valor, *this; }
    IConciliacaoBancariaGerarLctoContabilAuto &SetDataFinal(TDateTime valor) { return dataFinal = valor, *this; }
    virtual IConciliacaoBancariaGerarLctoContabilAuto &Gerar() = 0;
    virtual int GetQtdLctosContabeisGerados() const = 0;

protected:
    int64_t empresa = 0;
    int64_t contaBancaria = 0;
    TDateTime dataInicial;
    TDateTime dataFinal;
};

/// Learns the history and counterpart of a description; false when it is known or there is none.
class IConciliacaoBancariaRelacaoExtratoLctoSqlInsert : public InDependencia {
public:
    IConciliacaoBancariaRelacaoExtratoLctoSqlInsert &SetBlockCommand(TBlockCommand &valor) { return bloco = &valor, *this; }
    virtual bool Inserir(const TRecRelacaoExtratoLcto &relacao) = 0;

protected:
    TBlockCommand *bloco = nullptr;
};

}
