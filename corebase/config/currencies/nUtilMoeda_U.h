#pragma once
#include "nUtilCache_U.h"
#include "nUtilCotacao_U.h"

namespace nUtilMoeda_U {

/// How often a currency is quoted.
enum TTipoCotacaoMoeda : int {
    tcIndefinido = 0,
    tcDiaria = 1,
    tcMensal = 2,
    tcBimestral = 3,
    tcTrimestral = 4,
    tcQuadrimestral = 5,
    tcSemestral = 6,
    tcAnual = 7,
};

enum TTipoMoeda : int {
    tmIndefinido = 0,
    tmGeral = 1,
    tmSelic = 2,
    tmITRD = 3,
    tmCorrecaoFGTSMensal3 = 4,
    tmCorrecaoFGTSMensal4 = 5,
    tmCorrecaoFGTSMensal5 = 6,
    tmCorrecaoFGTSMensal6 = 7,
    tmTR = 8,
    tmIGPM = 9,
};

/// All currencies and indexes, read at the first question: ControleMoeda().DadosMoeda(codigo).NomeMoeda(). One that isn't
/// there has empty texts, no kinds and -1 decimals.
class TnUtilMoeda {
public:
    int64_t CodigoMoeda = -1;
    TnUtilMoeda &DadosMoeda(int64_t codigo);

    QString NomeMoeda() { return Valor("NOMEMOEDA").AsString(); }
    TTipoCotacaoMoeda TipoCotacao() { return TTipoCotacaoMoeda(Valor("TIPOCOTACAO").AsInteger()); }
    TTipoMoeda TipoMoeda() { return TTipoMoeda(Valor("TIPOMOEDA").AsInteger()); }
    int NumeroDecimal() { return Existe() ? int(Valor("NUMERODECIMAL").AsInteger()) : -1; }
    QString CodigoBCB() { return Valor("CODIGOBCB").AsString(); }
    QString NomeSingular() { return Valor("NOMESINGULAR").AsString(); }
    QString NomePlural() { return Valor("NOMEPLURAL").AsString(); }
    QString CifraMoeda() { return Valor("CIFRAOMOEDA").AsString(); }
    QString SimboloMoeda() { return Valor("SIMBOLOMOEDA").AsString(); }
    QString CifraOuSimbolo() { return CifraMoeda().isEmpty() ? SimboloMoeda() : CifraMoeda(); }
    /// For the head of a report: "Valores expressos em Dólares (US$)".
    QString TextoValoresExpressosEmMoeda();
    nUtilCotacao_U::TnUtilCotacao &GetCotacao(TDateTime data) const
    {
        return nUtilCotacao_U::ControleCotacao().DadosCotacao(CodigoMoeda, data);
    }

    /// Forgets the currency; the next question reads all of them again.
    void LimparChave();

private:
    bool Existe();
    Variant Valor(const char *coluna) { return Existe() ? moedas[coluna].AsVariant() : Variant(); }

    nUtilCache_U::TnDadosChave<> moedas{"select * from MOEDA order by CODIGOMOEDA"};
};

TnUtilMoeda &ControleMoeda();
void ControleMoedaDestroy();

}
