/*
 * Builds the goods, codes and fiscal documents for tests of ICMS-ST. Tabelas and Produto lay down
 * the master rows; Nota then writes header, CFOP and item, and a motive if there is one. Compra is
 * a Nota on CFOP 1403 plus the amounts of tax on it. The establishment has to exist before
 * Produto, which reads the state from it.
 */
#pragma once
#include "nUtilDB.h"

/// Documents of company 1, establishment 1, with goods under ICMS-ST. A side is "ENT" or "SAI".
namespace nNotasComST {

inline void Linha(const QString &tabela, const QString &colunas, VariantList valores)
{
    valores.insert(valores.begin(), 1);
    InsertRegistro(tabela, "CODIGOEMPRESA, " + colunas, valores);
}

inline void Filha(const QString &lado, const char *filha, int64_t chave, const QString &colunas, VariantList valores)
{
    // With the company that Linha adds, the row starts 1, 1, chave: company, establishment, key.
    valores.insert(valores.begin(), {1, chave});
    Linha("LCTOFIS" + lado + filha, "CODIGOESTAB, CHAVELCTOFIS" + lado + ", " + colunas, valores);
}

/// CFOPs, of which 5101 assesses no ST, and motives.
inline void Tabelas()
{
    for (const int cfop : {1403, 1411, 5101, 5102, 5405, 5405001, 5411, 5927})
        Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, DESCRCFOP, APURASUBTRIBUT", {1, cfop, "Natureza", cfop == 5101 ? "0" : "1"});
    for (const char *motivo : {"RS000", "RS100", "RS101", "RS211", "RS300", "RS400", "RS500", "RS600", "RS601", "RS711", "RS800"})
        InsertRegistro("MOTIVORESTCOMPLSPED", "CODMOTIVORESTCOMPLSPED, DATAINICIAL", {motivo, EncodeDate(2019, 1, 1)});
}

/// With a rate of 17 in the establishment's state.
inline void Produto(int codigo)
{
    Linha("PRODUTO", "CODIGOPRODUTO, REFERENPRODUTO, DESCRPRODUTO, UNIDADEMEDIDA", {codigo, QString("R%1").arg(codigo), "Vinho", "UN"});
    // Without the establishment's row the select is empty, and the product gets no rate and no
    // error.
    ExecutarSQLDireto("insert into PRODUTOALIQICMS (CODIGOEMPRESA, CODIGOPRODUTO, SIGLAESTADO, ALIQICMS) "
                      "select 1, :PRODUTO, SIGLAESTADO, 17 from ESTAB where CODIGOEMPRESA = 1 and CODIGOESTAB = 1",
                      {codigo});
}

// Designated initializers, as in Compra, have to keep the order of these fields. A null Motivo
// means no motive row.
struct TnNota {
    int Chave;
    TDateTime Data;
    int CFOP;
    double Quantidade, Valor;
    const char *Motivo = nullptr;
    const char *Modelo = "55";
    int Produto = 1;
    const char *Unidade = "UN";
};

/// A document with one item; its CFOP tells the side.
inline void Nota(const TnNota &nota)
{
    // Compared as text, so the first digit decides however long the code is: "1403" sorts before
    // "5" and is an entry, "5405001" doesn't and is an exit.
    const QString lado = QString::number(nota.CFOP) < "5" ? "ENT" : "SAI";
    Filha(lado, "", nota.Chave, "DATALCTOFIS, NUMERONF, CDMODELO, FINALIDADEOPERACAO", {nota.Data, 500 + nota.Chave, nota.Modelo, "1"});
    Filha(lado, "CFOP", nota.Chave, "DATALCTOFIS, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO", {nota.Data, nota.CFOP, 1, 0});
    // The one item has SEQ 1, and the rows for motive and withheld tax repeat that number to
    // belong to it.
    Filha(lado, "PRODUTO", nota.Chave,
          "SEQ, DATALCTOFIS, CODIGOPRODUTO, CODIGOCFOP, QUANTIDADE, VALORTOTAL, UNIDADEMEDIDA, CODIGOSITUACAOTRIBUT",
          {1, nota.Data, nota.Produto, nota.CFOP, nota.Quantidade, nota.Valor, nota.Unidade, "60"});
    if (nota.Motivo)
        Filha(lado, "PRODUTOMOTIVO", nota.Chave, "SEQ, CODMOTIVORESTCOMPLSPED", {1, nota.Motivo});
}

inline void Compra(int chave, TDateTime data, double quantidade, double valor, double proprio, double retido, int produto = 1)
{
    Nota({.Chave = chave, .Data = data, .CFOP = 1403, .Quantidade = quantidade, .Valor = valor, .Produto = produto});
    // The side is fixed because 1403 always makes Nota choose "ENT". The ST base is half as much
    // again as the value: 1,000 gives 1,500.
    Filha("ENT", "SUBTRIBUT", chave, "SEQ, CODIGOPRODUTO, VALORICMSPROP, VALORSUBTRIBUT, BASECALCULOSUBTRIBUT",
          {1, produto, proprio, retido, valor * 1.5});
}

}
