#pragma once
#include "nDateTime.h"
#include <deque>

// The monthly report of admissions and dismissals (CAGED) before it is written. Add… appends an empty record and answers its
// position; references to the others stay valid.
namespace DadosCaged {

/// Who sends it.
struct TRegA {
    QString TipoReg, TipoLayout, Filler1;
    int MeioFisico = 0, Autoriz = 0, Compet = 0, Alter = 0, Seq = 0, TipoInscrResp = 0;
    int64_t InscrFedResp = 0;
    QString NomeResp, EnderResp;
    int Cep = 0;
    QString SiglaEstado;
    int DDDFone = 0, NumeroFone = 0, RamalFone = 0, TotalEstabInf = 0, TotalMovimInf = 0;
    QString Filler2;
};

/// Whom to ask about it.
struct TRegZ {
    QString TipoReg, NomeContato, EmailContado, CPFContato;
};

/// An admission or a dismissal. DataNasc and DataAdm are the digits of their dates.
struct TRegC {
    int64_t CodigoFuncContr = 0;
    QString TipoReg;
    int TipoInscr = 0;
    int64_t InscrFed = 0;
    int Seq = 0;
    int64_t PisFunc = 0;
    int Sexo = 0, DataNasc = 0, GrauInstr = 0;
    QString Filler1;
    int Remun = 0, HoraSemanal = 0, DataAdm = 0, TipoMovim = 0, DiaDeslig = 0;
    QString NomeFunc, NumeroCTPS, SerieCTPS, SiglaEstadoCTPS, Filler2;
    int RacaCor = 0;
    QString DeficFisico, Cbo, Aprendiz;
    int64_t CPF = 0;
    int CEPResid = 0;
    QString NumeroExameToxicologico, DataExameMedico, CnpjLaboratorio, UFCRM, CRM, Filler3;
    int SeguroDesemprego = 0;
    TDateTime DataAdmissao;
    int TrabalhoParcial = 0, TeleTrabalho = 0, TrabalhoIntermitente = 0;
};

/// An establishment.
struct TRegB {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    QString TipoReg;
    int TipoInscr = 0;
    int64_t InscrFed = 0;
    int Seq = 0, PrimDecl = 0, Alter = 0, Cep = 0;
    QString Filler1, Nome, Ender, Bairro, SiglaEstado;
    int TotalEmpregExist = 0;
    QString PorteEmpresa;
    int AtivFed = 0, DDDFone = 0, NumeroFone = 0;
    QString Email, Filler2;

    int AddRegC() { return movimentos.emplace_back(), RegCCount() - 1; }
    int RegCCount() const { return int(movimentos.size()); }
    TRegC &GetRegC(int posicao) { return movimentos.at(size_t(posicao)); }
    void Clear() { movimentos.clear(); }

private:
    std::deque<TRegC> movimentos;
};

struct TCaged {
    TRegA FRegA;
    TRegZ FRegZ;

    int AddRegB() { return estabelecimentos.emplace_back(), RegBCount() - 1; }
    int RegBCount() const { return int(estabelecimentos.size()); }
    TRegB &GetRegB(int posicao) { return estabelecimentos.at(size_t(posicao)); }
    void Clear() { estabelecimentos.clear(); }

private:
    std::deque<TRegB> estabelecimentos;
};

}
