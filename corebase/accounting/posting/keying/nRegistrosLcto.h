#pragma once
#include "nOuNulo.h"

/// The rows of a posting run, as values. An account, transaction or table of 0 is none.
namespace nRegistrosLcto {

enum TnLado { ldCredito = -1, ldDebito = 1 };
enum TnInformar { ifNao = 0, ifInformar = 1, ifGravado = 2 };
enum TnOrigemDado { odAutomatico = 1, odDigitado = 2 };

/// An entry. "Fixo" is 1 where the person may not change the value.
struct TnRecLctoCtb {
    int64_t CodigoEmpresa = 0;
    QString ChaveOrigem;
    int64_t Seq = 0; ///< within the origin
    int64_t CodigoEstab = 0;
    TDateTime DataLctoCtb;
    QString CodigoOrigLctoCtb;
    int64_t ContaCtbDeb = 0;
    int ContaCtbDebFixo = 0;
    int64_t ContaCtbCred = 0;
    int ContaCtbCredFixo = 0;
    int64_t CodigoHistCtb = 0;
    int CodigoHistCtbFixo = 0;
    QString ComplHist;
    double ValorLctoCtb = 0;
    int ValorLctoCtbFixo = 0;
    int64_t OrigemDado = 0;
    int Informar = ifNao;
    QString NumeroDcto;
    int64_t TransCtb = 0;
    int64_t CodigoEstabOri = 0;                    ///< where it came from, when it was moved to another establishment
    int64_t CodigoTabelaCtb = 0, SeqTabelaCtb = 0; ///< the line of the posting table that made it
};

/// The share of one side of an entry that goes to a cost centre.
struct TnRecLctoGer {
    int64_t CodigoEmpresa = 0;
    QString ChaveOrigem;
    int64_t Seq = 0; ///< of its entry
    int64_t CodigoCentroCusto = 0;
    int64_t NaturLctoCtb = 0;
    double ValorLctoGer = 0;
    int64_t OrigemDado = 0;
};

/// The system's option that makes new entries candidates for reconciliation.
bool ConciliacaoCtbAuto();

}
