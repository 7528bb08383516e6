/*
 * Defines the records that importers fill and the writers of TnFisDPImportarLctoFis turn into
 * dataset rows. Each struct gets its contents from an N_CAMPOS list, which gives a field's type
 * and name and, where needed, another column name or a mark for how it is copied. N_REGISTRO
 * expands the list inside the struct, and linha.Copiar later fills the row from it. Fields marked
 * Fora stay out of that copy, and a writer that needs one puts it in itself. Records without a key
 * of their own rely on the current document, which must be set before they are handed over.
 */
#pragma once
#include "nFisImportarRegistro.h"

// The further records that importers hand over.
namespace nFisDPImportarLctoFis_U {

// ---- real estate: registers F200, F205, F210 and 1800 of EFD-Contribuições

#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, CODIGOEMPRESA) \
    CAMPO(int64_t, CODIGOESTAB) \
    CAMPO(int64_t, NUMCADIMOB) \
    CAMPO(QString, IDENTEMP) \
    CAMPO(QString, INDOPER) \
    CAMPO(QString, UNIDIMOB) \
    CAMPO(QString, DESCUNIDIMOB) \
    CAMPO(QString, NUMCONT) \
    CAMPO(int64_t, CODIGOPESSOA, SeHouver) \
    CAMPO(int64_t, TIPOINSCR) \
    CAMPO(QString, CPFCNPJADQU) \
    CAMPO(TDateTime, DTOPER) \
    CAMPO(double, VLCUSTOORC) \
    CAMPO(int64_t, INDNATEMP) \
    CAMPO(QString, INFCOMP) \
    CAMPO(int64_t, CODIGOTABCTBFIS, Fora) \
    CAMPO(int64_t, ORIGEMDADO)
/// A unit.
struct TnInsUnidadeImobiliaria {
    // N_REGISTRO gets the list that is current at this point. The #undef must therefore follow the
    // struct, and without it the next, different N_CAMPOS would not compile.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// CONSIDERAPROPORC and APURAECF are missing from this list because ProcessarUnidadeImobVendida
// writes them as the constants "1" and "0". Listing them here as well would give each column two
// sources.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, CODIGOEMPRESA) \
    CAMPO(int64_t, CODIGOESTAB) \
    CAMPO(int64_t, NUMCADIMOB) \
    CAMPO(TDateTime, COMPRECEB) \
    CAMPO(double, VLTOTVEND) \
    CAMPO(double, VLRECACUM) \
    CAMPO(double, VLTOTREC) \
    CAMPO(double, PERCRECRECEB) \
    CAMPO(double, VLBC) \
    CAMPO(int64_t, CSTPIS) \
    CAMPO(int64_t, CSTCOFINS) \
    CAMPO(double, ALIQPIS) \
    CAMPO(double, VLPIS) \
    CAMPO(double, ALIQCOFINS) \
    CAMPO(double, VLCOFINS) \
    CAMPO(QString, TIPODEBITO) \
    CAMPO(int64_t, CODIGOTABCTBFIS, Fora) \
    CAMPO(QString, FORMAFATURAMENTO) \
    CAMPO(int64_t, ORIGEMDADO)
/// The revenue of a sold unit in one month.
struct TnInsUnidadeImobVendida {
    // The writer doesn't tie this row to its unit. The importer has to repeat the CODIGOEMPRESA,
    // CODIGOESTAB and NUMCADIMOB it gave in TnInsUnidadeImobiliaria.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// The writer works out none of these amounts. Accumulated cost, base and credits must arrive
// consistent with each other, including the parts already deducted and those left for later
// months.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, CODIGOEMPRESA) \
    CAMPO(int64_t, CODIGOESTAB) \
    CAMPO(int64_t, NUMCADIMOB) \
    CAMPO(TDateTime, COMPRECEB) \
    CAMPO(double, VLCUSINCACUMANT) \
    CAMPO(double, VLCUSINCPERESC) \
    CAMPO(double, VLCUSINCACUM) \
    CAMPO(double, VLEXCBCCUSINCACUM) \
    CAMPO(double, VLBCCUSINC) \
    CAMPO(int64_t, CSTPIS) \
    CAMPO(double, ALIQPIS) \
    CAMPO(double, VLCREDPISACUM) \
    CAMPO(double, VLCREDPISDESCANT) \
    CAMPO(double, VLCREDPISDESC) \
    CAMPO(double, VLCREDPISDESCFUT) \
    CAMPO(int64_t, CSTCOFINS) \
    CAMPO(double, ALIQCOFINS) \
    CAMPO(double, VLCREDCOFINSACUM) \
    CAMPO(double, VLCREDCOFINSDESCANT) \
    CAMPO(double, VLCREDCOFINSDESC) \
    CAMPO(double, VLCREDCOFINSDESCFUT) \
    CAMPO(QString, TIPOCREDITO) \
    CAMPO(int64_t, CODIGOTABCTBFIS, Fora) \
    CAMPO(int64_t, ORIGEMDADO)
/// The cost incurred up to that month.
struct TnInsUnidadeImobCustoInc {
    // One TIPOCREDITO serves both PIS and COFINS here, whereas F100 has a separate field for
    // COFINS.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, CODIGOEMPRESA) \
    CAMPO(int64_t, CODIGOESTAB) \
    CAMPO(int64_t, NUMCADIMOB) \
    CAMPO(TDateTime, COMPRECEB) \
    CAMPO(int64_t, SEQUENCIA) \
    CAMPO(double, VLCUSORC) \
    CAMPO(double, VLEXC) \
    CAMPO(double, VLCUSORCAJU) \
    CAMPO(double, VLBCCRED) \
    CAMPO(int64_t, CSTPIS) \
    CAMPO(double, ALIQPIS) \
    CAMPO(double, VLCREDPISUTIL) \
    CAMPO(int64_t, CSTCOFINS) \
    CAMPO(double, ALIQCOFINS) \
    CAMPO(double, VLCREDCOFINSUTIL) \
    CAMPO(QString, TIPOCREDITO) \
    CAMPO(int64_t, CODIGOTABCTBFIS, Fora) \
    CAMPO(int64_t, ORIGEMDADO)
/// A budgeted cost of that month.
struct TnInsUnidadeImobCustoOrc {
    // SEQUENCIA tells apart several budgeted costs of the same unit and month. The incurred cost
    // has no such field.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// CODIGOIMPOSTO and VARIACAOIMPOSTO are marked Fora because ProcessarLucroPresIncorpImobRet writes
// 4095 and 1. What an importer puts in these two fields doesn't reach the row, so another code has
// to be changed in the writer.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, CODIGOEMPRESA) \
    CAMPO(int64_t, CODIGOESTAB) \
    CAMPO(TDateTime, DATALCTOFIS) \
    CAMPO(int64_t, SEQ) \
    CAMPO(QString, CNPJINCIMOB) \
    CAMPO(QString, INCIMOB) \
    CAMPO(double, RECRECEBRET) \
    CAMPO(double, RECFINRET) \
    CAMPO(double, BCRET) \
    CAMPO(double, ALIQRET) \
    CAMPO(double, VLRECUNI) \
    CAMPO(TDateTime, DTRECUNI) \
    CAMPO(int64_t, CODIGOIMPOSTO, Fora) \
    CAMPO(int64_t, VARIACAOIMPOSTO, Fora) \
    CAMPO(int64_t, CODIGOTABCTBFIS, Fora) \
    CAMPO(int64_t, ORIGEMDADO)
/// The revenue of a development under the special regime (RET).
struct TnInsLucroPresIncorpImobRet {
    // The development is named by CNPJINCIMOB and INCIMOB, not by the NUMCADIMOB that links the
    // unit records.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// ---- duplicates; the caller gives their keys

#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, ChaveDuplicata, Fora) \
    CAMPO(QString, NumeroDuplicata, Fora) \
    CAMPO(QString, SerieDuplicata, Fora) \
    CAMPO(TDateTime, DataLctoFis) \
    CAMPO(QString, IndTitulo) \
    CAMPO(QString, ObservDuplicata)
// Serves entries and exits alike. Key, number and series are marked Fora because their column
// names end in the side's Sufixo, which only ProcessarDuplicata knows.
struct TnInsDuplicata {
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// NumeroParcela is a number here but text in the table, so it is marked Fora and ProcessarParcela
// converts it.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, ChaveDuplicata, Fora) \
    CAMPO(int64_t, NumeroParcela, Fora) \
    CAMPO(QString, NumeroDuplicata, Fora) \
    CAMPO(double, ValorParcela, Zera) \
    CAMPO(TDateTime, DataLctoFis) \
    CAMPO(TDateTime, DataVencimento)
// ChaveDuplicata and NumeroDuplicata must repeat those of the TnInsDuplicata it belongs to. The
// number is given without padding, since both writers pad it the same way.
struct TnInsDuplicataParcela {
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// ---- other operations and complements

#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, CODIGOEMPRESA, Fora) \
    CAMPO(int64_t, CODIGOESTAB, Fora) \
    CAMPO(int64_t, SEQ) \
    CAMPO(int64_t, INDOPER) \
    CAMPO(QString, FORMAFATURAMENTO, Fora) \
    CAMPO(QString, CONSIDERAPROPORC, SimNao) \
    CAMPO(int64_t, CODIGOPESSOA, SeHouver) \
    CAMPO(int64_t, CODIGOPRODUTO, SeHouver) \
    CAMPO(TDateTime, DATALCTOFIS) \
    CAMPO(double, VALOROPER) \
    CAMPO(int64_t, CSTPIS, "CST") \
    CAMPO(int64_t, CSTCOFINS) \
    CAMPO(double, ALIQPIS) \
    CAMPO(double, ALIQCOFINS) \
    CAMPO(double, BASECALCULO) \
    CAMPO(double, VALORPIS) \
    CAMPO(double, VALORCOFINS) \
    CAMPO(QString, TIPOCREDITO) \
    CAMPO(QString, TIPOCREDITOCOFINS) \
    CAMPO(QString, TIPODEBITO) \
    CAMPO(QString, TIPODEBITOCOFINS) \
    CAMPO(QString, COMPENSACRED, SimNao) \
    CAMPO(int64_t, ORIGEMCREDITO) \
    CAMPO(int64_t, CONTACTB, SeHouver) \
    CAMPO(int64_t, CODIGOCENTROCUSTO, SeHouver) \
    CAMPO(QString, DESCRICAO) \
    CAMPO(int64_t, CODIGOTABCTBFIS, SeHouver)
/// Register F100: an operation with PIS and COFINS that is no fiscal document.
struct TnInsEFDF100DemaisDoc {
    // Company and establishment are marked Fora and come from the importer's own state, so an
    // operation can't be filed under another company through this record. CSTPIS is stored in the
    // column CST, while CSTCOFINS keeps its name.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// The order of this list matters to a reader: each field marked Junto stands right after the
// SeHouver field it completes, as COMPLOBS after CODIGOOBS and ALIQIMPOSTO after CODIGOCFOP. Keep
// such pairs together when adding fields.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, Seq) \
    CAMPO(int64_t, CodigoOperacaoFis) \
    CAMPO(QString, CFOPSaida, DeEntrada) \
    CAMPO(double, BaseCalculoCompl, Zera) \
    CAMPO(double, AliqCompl) \
    CAMPO(double, ValorCompl, Zera) \
    CAMPO(double, ValorOutros, Zera) \
    CAMPO(QString, CODIGOOBS, SeHouver) \
    CAMPO(QString, COMPLOBS, Junto) \
    CAMPO(QString, CODIGOOBS0450, "CODOBS0450", SeHouver) \
    CAMPO(QString, COMPLOBS0450, Junto) \
    CAMPO(QString, CodigoProduto, SeHouver) \
    CAMPO(int64_t, CODIGOCFOP, SeHouver) \
    CAMPO(double, ALIQIMPOSTO, Junto)
/// A complementary operation; one of code 0 is not written.
struct TnInsLctoFisComplementar {
    // CFOPSaida is marked DeEntrada although exits use this record too, through
    // ProcessarLctoFisSaiCompl.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// The shares of the two states arrive already split, in VLRICMSINTUFDEST and VLRICMSINTUFREM.
// PERCPARTICMSINT is stored beside them; the writer doesn't apply it.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, SEQ) \
    CAMPO(int64_t, CODIGOPRODUTO) \
    CAMPO(QString, SIGLAESTADODEST) \
    CAMPO(double, VLRBCUFDEST, Zera) \
    CAMPO(double, PERCFCPUFDEST) \
    CAMPO(double, ALIQICMSUFDEST) \
    CAMPO(double, ALIQICMSINT) \
    CAMPO(double, PERCPARTICMSINT) \
    CAMPO(double, VLRICMSFCPUFDEST, Zera) \
    CAMPO(double, VLRICMSINTUFDEST, Zera) \
    CAMPO(double, VLRICMSINTUFREM, Zera)
/// The difference of ICMS rates between two states.
struct TnInsLctoFisDifal {
    // Entries and exits share this record, so a new field needs its column in both
    // cdsLctoFisEntDIFAL and cdsLctoFisSaiDIFAL.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, SEQ) \
    CAMPO(int64_t, CODIGOAPURACAO) \
    CAMPO(QString, INDESPECIAL) \
    CAMPO(TDateTime, DATALCTOFIS)
/// Pernambuco's incentive for an item.
struct TnInsProdutoProdep {
    // SEQ names the item within the current document. DATALCTOFIS is copied after Vincular, so the
    // importer has to supply the right date itself.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// DataLctoCredDed is the date of the credit or debit and goes to DATALCTOCREDDEB. The row's
// DATALCTOFIS comes from the writer: DataLctoFisSaiEnt when it is set, else DataLctoFis.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, TipoAnexo) \
    CAMPO(int64_t, CodigoAnexo) \
    CAMPO(int64_t, CodigoCFOP) \
    CAMPO(TDateTime, DataLctoCredDed, "DATALCTOCREDDEB") \
    CAMPO(QString, Categoria) \
    CAMPO(double, ValorDebitoCredito, Zera) \
    CAMPO(int64_t, CodigoTabCtbFis, Fora) \
    CAMPO(QString, Observacao) \
    CAMPO(QString, CodigoObs) \
    CAMPO(QString, ComplObs)
/// The annexes of the ICMS statement of Rio Grande do Sul.
struct TnInsLctoFisEntAnexoRS {
    // These rows are added without a search, so the same annex and CFOP given twice isn't merged
    // as it is for exits.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// The first three fields are also part of the key that ProcessarLctoFisSaiAnexoRS searches by.
// Renaming or removing one means changing that key too.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, TipoAnexo) \
    CAMPO(int64_t, CodigoAnexo) \
    CAMPO(int64_t, CodigoCFOP) \
    CAMPO(double, ValorDebito, SomaOuZera)
// Two records with TipoAnexo 1, CodigoAnexo 2 and CodigoCFOP 5102 meet in one row of the document;
// with CodigoCFOP 6102 the second gets its own.
struct TnInsLctoFisSaiAnexoRS {
    // ValorDebito is the one field outside the key. It is marked SomaOuZera because the row may
    // already hold an amount from an earlier record.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// ---- SPED Fiscal. C111 to C116 name their own document; the others belong to the current one.

#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, CODIGOEMPRESA, Fora) \
    CAMPO(int64_t, CHAVELCTOFIS, Fora) \
    CAMPO(QString, NUMPROC) \
    CAMPO(int64_t, CODIGOESTAB, Fora) \
    CAMPO(TDateTime, DATALCTOFIS) \
    CAMPO(QString, CODIGOINFCOMPL) \
    CAMPO(QString, COMPLINFCOMPL)
/// A referenced process.
struct TnInsLctoFisSPEDC111 {
    // CHAVELCTOFIS is marked Fora because its column depends on the side: a key of 57 goes to
    // CHAVELCTOFISENT through ProcessarSpedFisEntC111 and to CHAVELCTOFISSAI through
    // ProcessarSpedFisSaiC111. The importer must always fill it.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// The reference is described twice over, once in fields for an exit and once in fields for an
// entry. IndOper decides which set counts, so the importer fills the one that matches it.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, ChaveLctoFis, Fora) \
    CAMPO(int64_t, Seq, Fora) \
    CAMPO(TDateTime, DataLctoFis) \
    CAMPO(QString, IndOper) \
    CAMPO(int64_t, ChaveLctoFisSaiRef, DeSaida) \
    CAMPO(int64_t, CodigoPessoaSai, DeSaida) \
    CAMPO(int64_t, NumeroNFSai, DeSaida) \
    CAMPO(QString, EspecieNFSai, DeSaida) \
    CAMPO(QString, SerieNFSai, DeSaida) \
    CAMPO(QString, SubSerieSai, DeSaida) \
    CAMPO(TDateTime, DataLctoFisSai, DeSaida) \
    CAMPO(double, ValorContabilSai, DeSaida) \
    CAMPO(QString, CdModeloSai, DeSaida) \
    CAMPO(QString, EmitenteNfSai, DeSaida) \
    CAMPO(QString, ChaveNfeSai, DeSaida) \
    CAMPO(int64_t, ChaveLctoFisEntRef, DeEntrada) \
    CAMPO(int64_t, CodigoPessoaEnt, DeEntrada) \
    CAMPO(int64_t, NumeroNFEnt, DeEntrada) \
    CAMPO(QString, EspecieNFEnt, DeEntrada) \
    CAMPO(QString, SerieNFEnt, DeEntrada) \
    CAMPO(QString, SubSerieEnt, DeEntrada) \
    CAMPO(TDateTime, DataLctoFisEnt, DeEntrada) \
    CAMPO(double, ValorContabilEnt, DeEntrada) \
    CAMPO(QString, CdModeloEnt, DeEntrada) \
    CAMPO(QString, EmitenteNfEnt, DeEntrada) \
    CAMPO(QString, ChaveNfeEnt, DeEntrada) \
    CAMPO(QString, CodigoInfCompl) \
    CAMPO(QString, ComplInfCompl)
/// A referenced document: an entry when IndOper is "0", else an exit.
struct TnInsLctoFisSPEDC113 {
    // ChaveLctoFis is the document that holds the reference; ChaveLctoFisSaiRef and
    // ChaveLctoFisEntRef are the document referred to. Leave those at 0 when it isn't in the
    // books: ProcessarC113 stores null, and number, series and date identify it.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, SEQ) \
    CAMPO(int64_t, CODIGOESTAB, Fora) \
    CAMPO(TDateTime, DATALCTOFIS) \
    CAMPO(int64_t, NUMERONF) \
    CAMPO(TDateTime, DATADOCREF) \
    CAMPO(double, VALORCONTABIL) \
    CAMPO(double, VALORICMS) \
    CAMPO(double, VALORISS) \
    CAMPO(QString, CDMODELO) \
    CAMPO(int64_t, CODIGOIMPRESSORAFISCAL) \
    CAMPO(QString, CODIGOINFCOMPL) \
    CAMPO(QString, COMPLINFCOMPL) \
    CAMPO(int64_t, CHAVELCTOFIS, Fora)
/// A referenced coupon.
struct TnInsLctoFisSPEDC114 {
    // DATALCTOFIS is the date of the document that holds the reference, DATADOCREF that of the
    // coupon. Unlike in C113, SEQ has the same column on both sides and is simply copied.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// The key is spelt ChaveLctoFis here but CHAVELCTOFIS in C111 and C114, and the writers' macro
// lines must follow each spelling.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, CodigoEmpresa, Fora) \
    CAMPO(int64_t, Seq) \
    CAMPO(int64_t, ChaveLctoFis, Fora) \
    CAMPO(TDateTime, DataLctoFis) \
    CAMPO(int64_t, CodigoEstab, Fora) \
    CAMPO(int64_t, NumeroCupom) \
    CAMPO(TDateTime, DataEmissao) \
    CAMPO(int64_t, NumeroSerieSAT) \
    CAMPO(QString, CDModelo) \
    CAMPO(QString, ChaveAcessoCupom) \
    CAMPO(QString, CodigoInofCompl, "CODIGOINFCOMPL") \
    CAMPO(QString, Complemento)
/// A referenced electronic coupon.
struct TnInsLctoFisSPEDC116 {
    // CodigoInofCompl has a column name of its own, CODIGOINFCOMPL, so the field's spelling
    // doesn't reach the table. NumeroSerieSAT is a number and can't keep leading zeros.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, Seq) \
    CAMPO(QString, CDDocImp) \
    CAMPO(QString, NumDocImp) \
    CAMPO(double, VlrPisImp, Zera) \
    CAMPO(double, VlrCofinsImp, Zera) \
    CAMPO(QString, NumACDraw)
/// An import from abroad.
struct TnInsLctoFisEntSPEDC120 {
    // It has no key of its own: ProcessarSpedFisEntC120 ties it to the current entry, and Seq
    // tells apart several imports of that document.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, Seq, "SEQSAI") \
    CAMPO(QString, CodigoPessoa) \
    CAMPO(QString, VeiculoIdent) \
    CAMPO(int64_t, QtdeVolume) \
    CAMPO(double, PesoBruto) \
    CAMPO(double, PesoLiquido) \
    CAMPO(QString, UFPlaca)
/// Transported volumes.
struct TnInsLctoFisSaiSPEDC160 {
    // Seq goes to SEQSAI. CodigoPessoa is text here, though other records hold a person's code as
    // a number.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, Seq) \
    CAMPO(int64_t, Item) \
    CAMPO(QString, LoteMedic) \
    CAMPO(int64_t, QtdItem) \
    CAMPO(TDateTime, DataFab) \
    CAMPO(TDateTime, DataVal) \
    CAMPO(QString, IndicMedic) \
    CAMPO(double, VlrTabMax)
/// A batch of the medicine that is item Seq.
struct TnInsLctoFisProdSPEDC173 {
    // Seq repeats for each batch of an item and Item tells them apart: two batches of item 3 are
    // 3/1 and 3/2. QtdItem holds whole units only.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// ---- exits only

#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, Seq) \
    CAMPO(QString, SiglaEstado) \
    CAMPO(int64_t, TipoInscr) \
    CAMPO(QString, InscrFederal) \
    CAMPO(QString, InscrEstad) \
    CAMPO(QString, SiglaEstadoDest) \
    CAMPO(int64_t, CodigoMunicipioDest, SeHouver) \
    CAMPO(int64_t, TipoInscrDest) \
    CAMPO(QString, InscrFederalDest) \
    CAMPO(QString, InscrEstadDest) \
    CAMPO(TDateTime, DataEmissaoNF) \
    CAMPO(int64_t, CodigoTipoDctoSintegra) \
    CAMPO(QString, CdModelo) \
    CAMPO(int64_t, NumeroNF) \
    CAMPO(QString, EspecieNF) \
    CAMPO(QString, SerieNF) \
    CAMPO(QString, SubSerieNF) \
    CAMPO(double, ValorTotalNF) \
    CAMPO(QString, ChaveNfe) \
    CAMPO(double, VlrMerc) \
    CAMPO(double, QtdVolume) \
    CAMPO(double, PesoBrt) \
    CAMPO(double, PesoLiq) \
    CAMPO(QString, SiglaEstCol) \
    CAMPO(int64_t, CodMuniCol, SePositivo) \
    CAMPO(int64_t, TipoInscrCol) \
    CAMPO(QString, InscrFederalCol) \
    CAMPO(QString, IECol) \
    CAMPO(QString, SiglaEstEnt) \
    CAMPO(int64_t, CodMuniEnt, SePositivo) \
    CAMPO(int64_t, TipoInscrEntg) \
    CAMPO(QString, InscrFederalEntg) \
    CAMPO(QString, IEEntg) \
    CAMPO(QString, Despacho)
/// What a freight bill transports, between whom, and the places of collection and delivery.
struct TnInsLctoFisSaiConFrete {
    // Names ending in Col describe the collection, those in Ent or Entg the delivery; Ent does not
    // mean an entry here as it does in C113. Their municipalities are marked SePositivo, that of
    // the addressee SeHouver.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

#define N_CAMPOS(CAMPO) \
    CAMPO(QString, NomePessoa) \
    CAMPO(int64_t, TipoInscr) \
    CAMPO(QString, InscrFederal)
/// The consumer named on a coupon.
struct TnInsLctoFisSaiDetPessoaCupom {
    // With no sequence of its own, the row is told apart only by the coupon that Vincular ties it
    // to.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, CODIGOCAMPO) \
    CAMPO(QString, VALOR)
/// An extra field of the municipality's ISS system.
struct TnInsLctoFisValorISS {
    // One record holds one field, so a document with three extra fields takes three calls. VALOR
    // is text whatever the field contains.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// Several columns spell out what the field names shorten, as VALORISENTO for VlrIsento.
// CodigoPessoa is marked Fora and ProcessarFisSaiECF doesn't write it from here.
#define N_CAMPOS(CAMPO) \
    CAMPO(QString, CodigoPessoa, Fora) \
    CAMPO(int64_t, CodImpFiscal, "CODIGOIMPRESSORAFISCAL") \
    CAMPO(TDateTime, DataLctoFis) \
    CAMPO(int64_t, DctoInicial) \
    CAMPO(int64_t, DctoFinal) \
    CAMPO(int64_t, ContadorReducaoZ) \
    CAMPO(int64_t, ContadorReiniOperacao, "CONTADORREINICIOOPERACAO") \
    CAMPO(double, TotalBruto) \
    CAMPO(double, TotalGeral) \
    CAMPO(double, VlrSubTributaria, "VALORSUBTRIBUT") \
    CAMPO(double, VlrIsento, "VALORISENTO") \
    CAMPO(double, VlrNaoIncidencia, "VALORNAOINCIDENCIA") \
    CAMPO(double, VlrCancelado, "VALORCANCELADO") \
    CAMPO(double, VlrDesconto, "VALORDESCONTO") \
    CAMPO(QString, ObservReducaoz)
/// The daily reduction Z of a fiscal printer.
struct TnInsLctoFisSaiECF {
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

#define N_CAMPOS(CAMPO) \
    CAMPO(double, BsCalculoIcms, "BASECALCULOICMS") \
    CAMPO(double, AliqICMS) \
    CAMPO(double, VlrICMS, "VALORICMS")
/// One rate of a reduction.
struct TnInsLctoFisSaiECFICMS {
    // It carries neither date nor key. The writer takes DATALCTOFIS from DataLctoReducaoZ, which
    // must be set first. A reduction with rates 7 and 18 takes two records.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

#define N_CAMPOS(CAMPO) \
    CAMPO(double, BsCalculoISSQN, "BASECALCULOISSQN") \
    CAMPO(double, AliqISSQN) \
    CAMPO(double, VlrISSQN, "VALORISSQN")
// The ISSQN counterpart of the record above, written under the same date.
struct TnInsLctoFisSaiECFISSQN {
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

#define N_CAMPOS(CAMPO) \
    CAMPO(QString, DESCRIMPRESSORAFISCAL) \
    CAMPO(QString, NUMEROSERIE) \
    CAMPO(QString, TIPOIMPRESSORAFISCAL) \
    CAMPO(QString, CDMODELO) \
    CAMPO(int64_t, CODIGOESTAB) \
    CAMPO(int64_t, CODIGOIMPRESSORAFISCAL) \
    CAMPO(int64_t, CODIGOEMPRESA) \
    CAMPO(int64_t, INCREMENTOREDUCAOZ) \
    CAMPO(int64_t, DETALHAFORMAPGTO) \
    CAMPO(int64_t, NRCAIXA)
/// A fiscal printer, with its own company and establishment.
struct TnInsImpressoraFiscal {
    // Company and establishment are copied from the record, unlike in F100, so the importer must
    // fill them. CODIGOIMPRESSORAFISCAL is the code that reductions and C114 use to name the
    // printer.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

}
