#pragma once
#include "nUtilCache_U.h"

namespace nUtilCFGNFESPED_U {

/// How an establishment takes over electronic invoices for SPED Fiscal: above all, which code the import uses for a tax
/// situation (CST) of a document.
class TnUtilCFGNFESPED {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;

    /// Reads the configuration again and answers whether the establishment has one.
    bool CarregarDados();

    int64_t CodigoApuracao() { return Carregar()["CODIGOAPURACAO"].AsInteger(); }
    int64_t DetalharProduto() { return Carregar()["DETALHARPRODUTO"].AsInteger(); }
    int64_t ExtNaturezaAOutras() { return Carregar()["EXTNATUREZAAOUTRAS"].AsInteger(); }
    int64_t ExtNaturezaAPrazo() { return Carregar()["EXTNATUREZAAPRAZO"].AsInteger(); }
    int64_t ExtNaturezaAVista() { return Carregar()["EXTNATUREZAAVISTA"].AsInteger(); }
    int64_t STImportarPagamentoAnt() { return Carregar()["STIMPORTARPAGAMENTOANT"].AsInteger(); }
    int64_t TabelaImportacao() { return Carregar()["TABELAIMPORTACAO"].AsInteger(); }
    int64_t AnexoVa() { return Carregar()["ANEXOVA"].AsInteger(); }
    int64_t AnexoVb() { return Carregar()["ANEXOVB"].AsInteger(); }
    int64_t OPERACAOAJUSTEVA() { return Carregar()["OPERACAOAJUSTEVA"].AsInteger(); }
    int64_t OPERACAOAJUSTEVB() { return Carregar()["OPERACAOAJUSTEVB"].AsInteger(); }
    int64_t PessoaSPED() { return Carregar()["PESSOASPED"].AsInteger(); }
    int64_t OrigemCFOP() { return Carregar()["ORIGEMCFOP"].AsInteger(); }
    bool IMPCFOP_5929_6929() { return Carregar()["IMPCFOP_5929_6929"].AsInteger() == 1; }
    /// The group of new products; -1 without one.
    int64_t CodigoGrupoProduto() { return int(VarToIntDef(Carregar()["CODIGOGRUPOPRODUTO"].AsVariant(), -1)); }

    // Each takes a CST of two digits. One that the configuration doesn't know is 2.
    int CSTICMSENTRADA(const QString &cst) { return int(Codigo("CSTICMS", cst, "ENTRADAS")); }
    int CSTICMSNacional(const QString &cst) { return int(Codigo("CSTICMS", cst, "NACIONAL")); }
    int CSTICMSESTRIMPTDIR(const QString &cst) { return int(Codigo("CSTICMS", cst, "ESTRIMPTDIR")); } ///< imported by the company
    int CSTICMSESTRMERCINT(const QString &cst) { return int(Codigo("CSTICMS", cst, "ESTRMERCINT")); } ///< foreign, bought in the country
    /// The one of these three that the origin asks for, which is the first digit of three.
    int CSTICMSSAIDA(const QString &cst);
    bool CSTICMSIMPGERA(const QString &cst) { return Codigo("CSTICMS", cst, "IMPGERA") == 1; }
    bool CSTICMSIMPGERAENT(const QString &cst) { return Codigo("CSTICMS", cst, "IMPGERAENT") == 1; }
    int64_t CSTICMSOPEREST(const QString &cst) { return Codigo("CSTICMS", cst, "OPEREST"); }
    int64_t CSTICMSOPERINTEREST(const QString &cst) { return Codigo("CSTICMS", cst, "OPERINTEREST"); }
    int CSTIPIENTRADA(const QString &cst) { return int(Codigo("CSTIPI", cst, "ENTRADAS")); }
    int CSTIPISAIDA(const QString &cst) { return int(Codigo("CSTIPI", cst, "SAIDAS")); }

private:
    TnClientDataSet &Carregar(bool forcar = false);
    int64_t Codigo(const char *imposto, const QString &cst, const char *coluna);

    nUtilCache_U::TnDadosChave<int64_t, int> dados{
        "select * from CFGNFE where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and TIPOCONFIGURACAO = 1"};
};

TnUtilCFGNFESPED &UtilCFGNFESPED();

}
