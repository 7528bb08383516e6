/*
 * Collects the report in memory as a tree: the report owns its establishments, and each of these
 * owns its employees. A caller appends a record, gets its position, fetches it by that position
 * and fills in the fields. Nothing is checked or calculated here, and numbers start at 0, so a
 * field that was not filled looks the same as a true zero.
 */
#pragma once
#include "nDateTime.h"
#include <array>
#include <deque>

// The yearly report of social information (RAIS) before it is written. Add… appends an empty record and answers its
// position; references to the others stay valid.
namespace DadosRais {

// January to December.
using TSalario = std::array<double, 12>;
using THoras = std::array<int, 12>;

/// A leave.
struct TAfastamentos {
    int Dias = 0, TipoAfast = 0;
    TDateTime DataInicio, DataTerm;
};

/// An employee.
struct TReg2 {
    // A PIS number has 11 digits, too many for 32 bits. As a number it also loses its leading
    // zeros, which an output of fixed width has to put back.
    int64_t PisFunc = 0, CodigoFuncContr = 0;
    QString NomeFunc;
    TDateTime DataNasc;
    int Nacional = 0, AnoChegada = 0, GrauInstr = 0;
    int64_t CPFFunc = 0;
    QString CTPS;
    TDateTime DataAdm;
    QString MatriculaeSocial;
    uint8_t TipoAdmRais = 0;
    double ValorSal = 0;
    uint8_t TipoSalario = 0;
    double SalarioMinimo = 0;
    uint8_t CargaHorMensal = 0;
    QString CBO, TipoVinculo;
    int16_t CategeSocial = 0;
    uint8_t TipoAfastRais = 0;
    TDateTime DataResc;
    // The braces set all twelve months to 0; without them the values would be indeterminate.
    // January is at index 0, so month m is at m - 1.
    TSalario VlrSal{};
    double Sal13Adto = 0;
    uint8_t Mes13SalAdto = 0;
    double Sal13Final = 0;
    uint8_t Mes13SalFinal = 0, RacaCor = 0;
    int DeficFisico = 0, PossuiAlvara = 0;
    double AvisoInd = 0;
    int Sexo = 0, PrimAfast = 0;
    TDateTime InicPrimAfast, FimPrimAfast;
    int SegAfast = 0;
    TDateTime InicSegAfast, FimSegAfast;
    int TercAfast = 0;
    TDateTime InicTercAfast, FimTercAfast;
    int DiasAfast = 0, Seq = 0;
    bool Gravar = false;
    double FeriasInden = 0, ValorHoraExtInden = 0;
    uint8_t MesesHoraExtInden = 0;
    double ValorAcresDataBase = 0;
    uint8_t MesesAcresDataBase = 0;
    double ValorOutroAcres = 0;
    uint8_t MesesOutroAcres = 0;
    double ValorMultaFGTS = 0;
    int64_t InscrFedMensSind1 = 0;
    double ValorMensSind1 = 0;
    int64_t InscrFedMensSind2 = 0;
    double ValorMensSind2 = 0;
    int64_t InscrFedContrSind = 0;
    double ValorContrSind = 0, ValorTaxaRevSal = 0;
    int64_t InscrFedTaxaAssist = 0;
    double ValorTaxaAssist = 0;
    int64_t InscrFedCustConfed = 0;
    double ValorCustConfed = 0;
    int CodigoMunicRaisTrab = 0;
    // Whole hours: 7.5 assigned here becomes 7.
    THoras Horas{};
    uint8_t Sindicalizado = 0;
    QString TrabalhoParcial, TeleTrabalho, TrabalhoIntermitente, VinculoAprendizGravida;
};

/// An establishment.
struct TReg1 {
    int64_t InscrFed = 0;
    QString InscrCaepf, Prefixo, NomeEmpresa, EnderEstab;
    int Numero = 0;
    QString ComplEnder, Bairro;
    // A CEP loses its leading zero here: 01310100 is held as 1310100.
    int Cep = 0, CodigoRais = 0;
    QString NomeMunic, SiglaEstado;
    int64_t DDDFone = 0;
    int NumeroFone = 0;
    QString Email;
    int CodigoAtivFederal = 0, CodigoNaturJurid = 0;
    uint8_t NumeroSocio = 0, MesDataBase = 0;
    int TipoInscr = 0, TipoRais = 0;
    int64_t MatricCEI = 0;
    uint8_t PorteEmp = 0, OptSimples = 0;
    int ParticPat = 0, VincAte5Sal = 0, VincAcima5Sal = 0, PATServProprio = 0, PATAdmCozinha = 0, PATRefeicaoConv = 0,
        PATRefeicaoTransp = 0;
    int PATCestaAlimento = 0, PATAlimConvenio = 0;
    uint8_t EncerAtiv = 0;
    TDateTime DataEncerAtiv;
    int64_t CodigoEmpresa = 0, CodigoOutEmp = 0, InscrFedMensSind = 0;
    double ValorMensSind = 0;
    int64_t InscrFedContrSind = 0;
    double ValorContrSind = 0;
    int64_t InscrFedTaxaAssist = 0;
    double ValorTaxaAssist = 0;
    int64_t InscrFedCustConfed = 0;
    double ValorCustConfed = 0;
    uint8_t CentralRecolhSind = 0, Sindicalizada = 0;
    QString TipoControlePonto;

    // The record is added before the count is taken, so the first one answers 0.
    int AddReg2() { return empregados.emplace_back(), TotalReg2() - 1; }
    int TotalReg2() const { return int(empregados.size()); }
    // A position outside the list throws std::out_of_range, also a negative one, which turns into
    // a huge size_t. Bind the result to a reference, since changes to a copy don't reach the list.
    TReg2 &GetReg2(int posicao) { return empregados.at(size_t(posicao)); }
    void Clear() { empregados.clear(); }

private:
    // A deque doesn't move its elements when it grows at the end. A vector may, and references
    // held while adding would then dangle.
    std::deque<TReg2> empregados;
};

struct TRais {
    int AddReg1() { return estabelecimentos.emplace_back(), TotalReg1() - 1; }
    int TotalReg1() const { return int(estabelecimentos.size()); }
    // Copying an establishment copies its employees too, and an AddReg2 on the copy leaves the
    // report unchanged.
    TReg1 &GetReg1(int posicao) { return estabelecimentos.at(size_t(posicao)); }
    // Destroys the employees along with their establishments, so references to either end here.
    void Clear() { estabelecimentos.clear(); }

private:
    std::deque<TReg1> estabelecimentos;
};

}
