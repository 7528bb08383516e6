#pragma once
#include "nVariant.h"

namespace nFisSfuncoes_U {

/// Finds the fiscal entry of an invoice, for imports that ask once for each document: set its data, then ask. The connection
/// keeps one prepared statement for each combination of filters.
class TnProcurarNotaFiscalDB {
public:
    virtual ~TnProcurarNotaFiscalDB() = default;

    QString Movimento; ///< "A" entries, "B" exits
    int64_t CodigoEmpresa = 0, CodigoEstab = 0, NumeroNF = 0;
    QString EspecieNF, SerieNF, SubSerieNF; ///< an empty series finds entries without one
    QString Chave;                          ///< where the installation checks access keys, it finds the entry whatever the four above say
    int64_t CodigoPessoa = 0;
    bool FiltroCliente = false; ///< exits must have the person too

    TDateTime DataLcto;
    bool IncluirData = false;    ///< entered up to DataLcto; only then do the next four count
    bool IncluirDataCFe = false; ///< instead, entered exactly on DataLctoCFe
    TDateTime DataLctoCFe;
    int64_t CodigoDocSintegra = -1; ///< -1: any
    QString CodigoModelo;           ///< empty: any
    bool FiltroPeriodo = false;     ///< entered in the month after that of DataLcto

    bool IncluirValorContabil = false, IncluirDataEmissao = false;
    QString ValorContabil;
    TDateTime DataEmissao;

    /// When it finds one, ChaveLcto, CodigoPessoa and DataLcto are that entry's. Otherwise ChaveLcto is -1.
    bool EncontrouNotaFiscalLcto();
    int64_t ChaveLcto = 0;

    QString MontarSqlLcto() const { return Montar().Texto; }
    VariantList MontarParansSQLLcto() const { return Montar().Valores; }

protected:
    virtual bool FiltraPessoa() const { return !Saida() || FiltroCliente; }
    virtual int TamanhoSubSerie() const { return 2; }

private:
    struct TnConsulta {
        QString Texto;
        VariantList Valores;
    };
    TnConsulta Montar() const;
    bool Saida() const { return Movimento == "B"; }
};

/// For the financial integration, whose exits are told apart by their customer.
class TnProcurarNotaFiscalDBIntegraFinanceiro : public TnProcurarNotaFiscalDB {
protected:
    bool FiltraPessoa() const override { return true; }
    int TamanhoSubSerie() const override { return 3; }
};

}
