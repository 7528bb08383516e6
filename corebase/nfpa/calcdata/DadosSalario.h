#pragma once
#include "DadosEventos.h"
#include "nDateTime.h"
#include <deque>
#include <vector>

// The file with which a bank credits salaries, before it is written. Add… appends an empty record and answers its position;
// references to the others stay valid.
namespace DadosSalario {

enum TTipoInstrucao { tiGeral, tiBnpParibas };
enum TTipoOperacao { toTED, toDOC };

/// The company and its bank.
struct TRegA {
    QString GerarValor, CodigoConvenio, CodigoConvHol;
    int64_t CodigoEmpresa = 0;
    QString NomeEmpresa;
    int64_t CodigoEstab = 0;
    QString NomeEstab, NomeFantasia;
    int CodigoBanco = 0, AgenciaEmpresa = 0;
    QString DigitoAgencia, NumeroConta, DigitoConta, NomeBanco;
    TDateTime DataPagto, DataGerac;
    int NSA = 0, NSH = 0, IdentServ = 0;
    QString DescrTipoServ, Razao;
    int TipoInscr = 0, TipoInscrSocio = 0;
    QString InscrFederal, InscrFederalSocio;
    double ValorTarifa = 0;
    QString Logradouro, NumeroLograd, Complemento, Cidade, CEP, SiglaDoEstado, DisponibilizacaoHolerite;
    bool HistoricoParaCredito = false;
    double ValorTransfEletronica = 0;
    int TipoConta = 0;
    QString CodigoInstrucao, ValidaCPFFuncionario;

    /// CodigoInstrucao where the bank accepts it, else "00".
    QString ObterCodigoInstrucao(TTipoInstrucao tipo) const;
    /// A TED above ValorTransfEletronica, if there is one.
    TTipoOperacao ObterOperacaoDocTed(double valor, TTipoInstrucao) const
    {
        return ValorTransfEletronica > 0 && ValorTransfEletronica < valor ? toTED : toDOC;
    }
};

/// The totals.
struct TRegZ {
    int TotalReg = 0;
    double ValorTot = 0;
};

/// An employee's credit.
struct TRegE {
    QString IdCliEmp;
    int Agencia = 0;
    QString DigitoAgencia;
    int TipoConta = 0;
    int64_t CodigoPerCalculo = 0;
    QString Cargo;
    int Cbo = 0;
    QString DescCbo;
    int64_t CodigoEstab = 0;
    QString NumeroConta, DigitoConta, Nome;
    TDateTime DataCredito;
    int DiasFaltasFerias = 0;
    TDateTime DataInicialFerias, DataFinalFerias, DataInicialPerAquis, DataFinalPerAquis, CompetCalculo;
    double VlrCredito = 0;
    int BancoFunc = 0;
    int64_t CPFFunc = 0;
    QString NumeroRG;
    TDateTime DataAdm, DataDem;
    QString PISFunc;
    int NumeroCTPS = 0;
    int64_t CodigoEmpresa = 0, CodigoFuncContr = 0;
    QString Origem, Logradouro, Endereco, NumeroEnder, ComplEnder, SiglaEstado, Bairro, NomeMunic, CEP, ClassifOrgan;
    QString DescrOrgan;
    int CargaHorSemanal = 0;
    TDateTime Compet, DataAbono;
    int DiasAbono = 0, DiasFerias = 0;
    int64_t CodigoSind = 0, CodigoTipoContr = 0;
    int TipoContr = 0;
    int64_t CodigoTipoCalc = 0;
    QString DescTipoCalculo;
    int16_t TipoServico = 0;
    QString TipoGeracao, DDDFone, NumeroFone;
    TDateTime DataResc;
    int16_t CategeSocial = 0, CodigoBenef = 0;
    int TipoPix = 0;
    QString TipoChavePix, ChavePixQRCODE, ChavePix;
    uint8_t TipoExportacao = 0, TipoContrato = 0; ///< as the file's writer numbers them
};

/// A line of a payslip.
struct TRegEv {
    int64_t CodigoEmpresa = 0, CodigoFuncContr = 0, CodigoEvento = 0;
    QString DescrEvento, CodigoEstrut;
    int TipoEvento = 0;
    DadosEventos::TTipoReferEvento TipoReferEvento{};
    double ReferEvento = 0, BaseEvento = 0, ValorEvento = 0;
    uint8_t TipoExportacao = 0;
};

struct TArqSal {
    TRegA FRegA;
    TRegZ FRegZ;

    int AddRegE() { return creditos.emplace_back(), TotalRegE() - 1; }
    int TotalRegE() const { return int(creditos.size()); }
    TRegE &GetRegE(int posicao) { return creditos.at(size_t(posicao)); }
    void ClearRegE() { creditos.clear(); }

    int AddRegEv() { return eventos.emplace_back(), TotalRegEv() - 1; }
    int TotalRegEv() const { return int(eventos.size()); }
    TRegEv &GetRegEv(int posicao) { return eventos.at(size_t(posicao)); }
    void ClearRegEv() { eventos.clear(); }

private:
    std::deque<TRegE> creditos;
    std::deque<TRegEv> eventos;
};

/// Credits that stay their file's.
using TRegEList = std::vector<TRegE *>;
struct TOperRegE {
    QString CodigoOper;
    TRegEList RegEList;
};
/// The credits by kind of operation, in the order in which the kinds came.
struct TOperRegEList : std::vector<TOperRegE> {
    void AddRegENoCodOper(const QString &codigoOper, TRegE &credito);
};

}
