/*
 * Declares the records in which one tax document, outgoing or incoming, travels from an importer
 * to the engine. Each record's fields come from a macro list that is defined just before the
 * struct, handed to N_REGISTRO inside it and undefined right after, so that the next struct can
 * use the same list name. A document is a header accompanied by lines of the other types: totals
 * under CFOP, items, contributions, substitution and withholding. Exits and entries have types of
 * their own, and counterparts differ in fields and options. A list entry gives the type, the
 * member name and then the options.
 */
#pragma once
#include "nFisImportarRegistro.h"

// The parts of entries and exits, as importers hand them over.
namespace nFisDPImportarLctoFis_U {

// ---- exits

#define N_CAMPOS(CAMPO) \
    CAMPO(double, ValorContabil, Zera) \
    CAMPO(double, BaseCalculoIPI, Zera) \
    CAMPO(double, OutrasIPI, Zera) \
    CAMPO(double, ValorIPI, Zera) \
    CAMPO(double, IsentasIPI, Zera) \
    CAMPO(QString, ComplementoHist, "COMPLHIST") \
    CAMPO(QString, Contribuinte) \
    CAMPO(double, AcrescimoFinanceiro, Zera) \
    CAMPO(int64_t, CodigoTipoDctoSintegra) \
    CAMPO(QString, EmitenteNF) \
    CAMPO(QString, Cancelada, SimNao) \
    CAMPO(QString, SiglaEstadoOrigem) \
    CAMPO(int64_t, CodigoMunicOrigem, SeHouver) \
    CAMPO(double, VlrDesc, Zera) \
    CAMPO(double, VlrAbat, "VLRABATNTRIB", Zera) \
    CAMPO(double, VlrFrete, Zera) \
    CAMPO(double, VlrSeguro, Zera) \
    CAMPO(double, VlrOutrDesp, Zera) \
    CAMPO(QString, ChaveNFeSai) \
    CAMPO(QString, ChaveNFeSaiRef) \
    CAMPO(QString, CodModelo, "CDMODELO") \
    CAMPO(QString, FinalidadeOperacao) \
    CAMPO(QString, VersaoNFE) \
    CAMPO(int64_t, MeioPagamento) \
    CAMPO(int64_t, CodSituacao, "CDSITUACAO") \
    CAMPO(QString, IndPagto) \
    CAMPO(QString, ModalidadeFrete, Fora) \
    CAMPO(int64_t, CodigoReducaoZ, SeHouver)
/// The header. Only the engine's NotaCanc makes a document count as cancelled.
struct TnInsLctoFisSai {
    // N_REGISTRO receives the name N_CAMPOS without parentheses, so the list is expanded only when
    // N_REGISTRO applies it. The definition must therefore still be in force here, and the #undef
    // has to stay below. A new field takes a line of its own, with a backslash on each line but
    // the last. A // comment can't stand inside a list: the backslash joins the next lines to it,
    // and the fields after it would be lost.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// The three fields that tell one line of a document from another, kind of tax, CFOP and rate,
// carry Fora, while the six amounts carry SomaOuZera. An added amount belongs with the six.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, TipoImposto, Fora) \
    CAMPO(double, ValorContabilImposto, SomaOuZera) \
    CAMPO(double, BaseCalculoImposto, SomaOuZera) \
    CAMPO(double, ValorImposto, SomaOuZera) \
    CAMPO(double, IsentasImposto, SomaOuZera) \
    CAMPO(double, OutrasImposto, SomaOuZera) \
    CAMPO(double, ValorExValorAdicional, SomaOuZera) \
    CAMPO(int64_t, CodigoCFOP, Fora) \
    CAMPO(double, ALiqImposto, Fora)
/// ICMS or ISS under one CFOP, kind of tax and rate.
struct TnInsLctoFisSaiCFOP {
    // The rate is spelled ALiqImposto here and AliqImposto in TnInsLctoFisEntCFOP. C++ tells the
    // two apart, so code shared by both sides can't use one name for it.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// ICMS, IPI, ISS and substitution each bring the same five figures: base, rate, value, exempt and
// other. Their situation codes and the quantity go without the Zera that those figures carry. An
// exit item names its product by code, whereas TnInsItensEnt brings a description and a reference.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, CodigoProduto) \
    CAMPO(int64_t, CFOP, Fora) \
    CAMPO(int64_t, CodigoSituacaoTribut) \
    CAMPO(QString, UnidadeMedida) \
    CAMPO(int64_t, Seq) \
    CAMPO(double, Quantidade) \
    CAMPO(double, ValorUnitario, Zera) \
    CAMPO(double, ValorTotal, Zera) \
    CAMPO(double, BaseCalculoICMS, Zera) \
    CAMPO(double, AliqICMS, Zera) \
    CAMPO(double, ValorICMS, Zera) \
    CAMPO(double, IsentasICMS, Zera) \
    CAMPO(double, OutrasICMS, Zera) \
    CAMPO(int64_t, CSTIPI) \
    CAMPO(double, BaseCalculoIPI, Zera) \
    CAMPO(double, AliqIPI, Zera) \
    CAMPO(double, ValorIPI, Zera) \
    CAMPO(double, IsentasIPI, Zera) \
    CAMPO(double, OutrasIPI, Zera) \
    CAMPO(int64_t, QtdeSeloIPI) \
    CAMPO(int64_t, CSTISS) \
    CAMPO(double, BaseCalculoISS, Zera) \
    CAMPO(double, AliqISS, Zera) \
    CAMPO(double, ValorISS, Zera) \
    CAMPO(double, IsentasISS, Zera) \
    CAMPO(double, OutrasISS, Zera) \
    CAMPO(int64_t, CSTSubTribut, "CSTSTICMS") \
    CAMPO(double, BaseCalculoSubTribut, Zera) \
    CAMPO(double, AliqSubTribut, Zera) \
    CAMPO(double, ValorSubTribut, Zera) \
    CAMPO(double, IsentasSubTribut, "ISENTASSUBTRIB", Zera) \
    CAMPO(double, OutrasSubTribut, "OUTRASSUBTRIB", Zera) \
    CAMPO(double, ValorDesconto, Zera) \
    CAMPO(double, ValorDespesa, Zera) \
    CAMPO(double, VlrFrete, Zera) \
    CAMPO(double, VlrSeguro, Zera) \
    CAMPO(double, AbatNaoTrib, Zera) \
    CAMPO(int64_t, IndMov) \
    CAMPO(QString, CodigoOrigemProduto)
/// An item. Its row takes the engine's CFOP.
struct TnInsItemNFSA {
    N_REGISTRO(N_CAMPOS)
    /// Forgets the substitution that was withheld earlier in the chain.
    void LimparCampoICMSSTRetAnt()
    {
        // A substitution with code 60, base 200, rate 18 and value 36 ends with 0 in all four. The
        // exempt and other amounts of the substitution stay as they were, so a caller that wants
        // them gone must reset them too.
        CSTSubTribut = 0;
        BaseCalculoSubTribut = AliqSubTribut = ValorSubTribut = 0;
    }
};
#undef N_CAMPOS

// One base and one revenue serve both contributions, but rate, value and situation code are
// separate. For a base of 1000 at 1.65 and 7.6, the record has the single 1000 and, beside it,
// 16.50 for PIS and 76.00 for COFINS.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, CodigoProduto, Fora) \
    CAMPO(int64_t, Seq, Fora) \
    CAMPO(double, BaseCalculoPisCofins, SomaOuZera) \
    CAMPO(double, AliqPis) \
    CAMPO(double, ValorPis, SomaOuZera) \
    CAMPO(double, AliqCofins) \
    CAMPO(double, ValorCofins, SomaOuZera) \
    CAMPO(double, ReceitaPisCofins, SomaOuZera) \
    CAMPO(double, Quantidade, SomaOuZera) \
    CAMPO(double, ValorPisSubTrib, Fora) \
    CAMPO(double, ValorCofinsSubTrib, Fora) \
    CAMPO(int64_t, CSTPis, "CDSITUATRIBUTPIS") \
    CAMPO(int64_t, CSTCofins, "CDSITUATRIBUTCOFINS") \
    CAMPO(QString, ContaCtbEFD)
/// PIS and COFINS of an item. Without an account the engine finds one.
struct TnInsPisCofinsSai {
    // Product and sequence both carry Fora here. TnInsPisCofinsEnt has the sequence but no
    // product, so code that looks up a line by product works for exits only.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// Four sets of figures lie side by side, each with a base and a value: the substitution itself,
// the ICMSProp pair, what was withheld before (RetidoAnt) and the effective ICMS (Efetivo). They
// are separate members, so filling one set says nothing about the others.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, Seq) \
    CAMPO(int64_t, CodigoOperacaoFis) \
    CAMPO(double, BaseCalculoSubTribut, Zera) \
    CAMPO(double, ValorSubTribut, Zera) \
    CAMPO(double, BaseCalcICMSProp, Zera) \
    CAMPO(double, ValorICMSProp, Zera) \
    CAMPO(double, AliqImpostoCFOP) \
    CAMPO(QString, CodigoObs, Fora) \
    CAMPO(QString, ComplObs, Fora) \
    CAMPO(QString, SiglaEstado) \
    CAMPO(double, AliqICMSSuport) \
    CAMPO(double, BCSTRetidoAnt, Zera) \
    CAMPO(double, ValorSTRetidoAnt, Zera) \
    CAMPO(double, ValorFCPSTRetidoAnt, Zera) \
    CAMPO(double, AliqICMSEfetivo) \
    CAMPO(double, BCICMSEfetivo, Zera) \
    CAMPO(double, ReducaoBCICMSEfetivo) \
    CAMPO(double, ValorICMSEfetivo, Zera) \
    CAMPO(double, ValorICMSSubstituido, Zera) \
    CAMPO(int64_t, CodigoProduto, Fora)
/// Tax substitution. Operation 0 lets the engine choose; product -1 is none.
struct TnInsSubTributSai {
    // Zero does not mean the same in both codes: as the operation it is a request to the engine,
    // but as the product it is not the mark for none.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// The names of code and variation are irregular: CodigoPIS goes with VariacaoImpostoPis,
// CodigoImpostoCOFINS with VariacaoCOFINS and CodigoCSLL with VariacaoImpostoCSLL. The three short
// ones and VariacaoCOFINS have a longer string beside them; CodigoCSLL, for instance, has
// CODIGOIMPOSTOCSLL.
#define N_CAMPOS(CAMPO) \
    CAMPO(double, BaseCalculoINSS, SomaOuZera) \
    CAMPO(double, AliqINSS) \
    CAMPO(double, ValorISSQN, SomaOuZera) \
    CAMPO(double, AliqISSQN) \
    CAMPO(double, ValorINSS, SomaOuZera) \
    CAMPO(double, BaseCalculoISSQN, SomaOuZera) \
    CAMPO(double, BaseCalculoIRPJ, SomaOuZera) \
    CAMPO(double, AliqIRPJ) \
    CAMPO(double, BaseCalculoIRRF, SomaOuZera) \
    CAMPO(double, AliqIRRF) \
    CAMPO(double, ValorIRRF, SomaOuZera) \
    CAMPO(int64_t, CodigoImpostoIRRF) \
    CAMPO(int64_t, VariacaoImpostoIRRF) \
    CAMPO(double, TotalPisCofinsCSLL, SomaOuZera) \
    CAMPO(double, BaseCalculoPis, SomaOuZera) \
    CAMPO(double, AliqPis) \
    CAMPO(double, ValorPis, SomaOuZera) \
    CAMPO(double, BaseCalculoCofins, SomaOuZera) \
    CAMPO(double, AliqCofins) \
    CAMPO(double, ValorCofins, SomaOuZera) \
    CAMPO(double, BaseCalculoCSLL, SomaOuZera) \
    CAMPO(double, AliqCSLL) \
    CAMPO(double, ValorCSLL, SomaOuZera) \
    CAMPO(int64_t, CodigoPIS, "CODIGOIMPOSTOPIS") \
    CAMPO(int64_t, VariacaoImpostoPis) \
    CAMPO(int64_t, VariacaoCOFINS, "VARIACAOIMPOSTOCOFINS") \
    CAMPO(int64_t, CodigoCSLL, "CODIGOIMPOSTOCSLL") \
    CAMPO(int64_t, CodigoImpostoCOFINS) \
    CAMPO(int64_t, VariacaoImpostoCSLL) \
    CAMPO(double, ValorIrPj, SomaOuZera) \
    CAMPO(TDateTime, DataPgtoIRRFIRPJ, SeHouver) \
    CAMPO(TDateTime, DataPgtoPISCOFINSCSLL, SeHouver) \
    CAMPO(TDateTime, DataPrevISSQN, SeHouver) \
    CAMPO(TDateTime, DataPrevIRRFIRPJ, SeHouver) \
    CAMPO(TDateTime, DataPrevPISCOFINSCSLL, SeHouver) \
    CAMPO(QString, SituacaoIRRF) \
    CAMPO(QString, SituacaoPIS) \
    CAMPO(QString, SituacaoCOFINS) \
    CAMPO(QString, SituacaoIRPJ) \
    CAMPO(QString, SituacaoCSLL) \
    CAMPO(QString, SituacaoISSQN)
/// What the customer withholds; a document has one row.
struct TnLctoFisSaiRetido {
    // TotalPisCofinsCSLL is a member of its own beside the three values it is named after, so a
    // change to one of them has to be carried into the total as well. The five dates carry
    // SeHouver, unlike the payment date of the next type.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// The payment date has no SeHouver. When the row is written, a null in
// LCTOFISSAIRETIDOPAGAMENTO.DATAPAGAMENTO becomes 30/12/1899 through the coalesce that
// CriarSQLInsert puts into the insert.
#define N_CAMPOS(CAMPO) \
    CAMPO(TDateTime, DataPagamento) \
    CAMPO(int64_t, TipoImposto) \
    CAMPO(int64_t, Seq) \
    CAMPO(double, BaseCalculo, Zera) \
    CAMPO(double, Valor, Zera)
/// A payment of a withheld tax; one row for each line and kind of tax.
struct TnLctoFisSaiRetidoPagamento {
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// ---- entries

#define N_CAMPOS(CAMPO) \
    CAMPO(QString, ComplementoHist, "COMPLHIST") \
    CAMPO(QString, EmitenteNF) \
    CAMPO(QString, Cancelada, SimNao) \
    CAMPO(QString, InscrFederal, Fora) \
    CAMPO(QString, SiglaEstadoOrigem) \
    CAMPO(double, ValorContabil, Zera) \
    CAMPO(double, BaseCalculoIPI, Zera) \
    CAMPO(double, OutrasIPI, Zera) \
    CAMPO(double, ValorIPI, Zera) \
    CAMPO(double, IsentasIPI, Zera) \
    CAMPO(double, BaseCalculoFunRural, Zera) \
    CAMPO(double, AliqFunRural, Zera) \
    CAMPO(double, ValorFunRural, Zera) \
    CAMPO(int64_t, CodigoTipoDctoSintegra) \
    CAMPO(double, VlrDesc, Zera) \
    CAMPO(double, VlrAbat, "VLRABATNTRIB", Zera) \
    CAMPO(double, VlrFrete, Zera) \
    CAMPO(double, VlrSeguro, Zera) \
    CAMPO(double, VlrOutrDesp, Zera) \
    CAMPO(QString, ChaveNFeEnt) \
    CAMPO(QString, ChaveNFeEntRef) \
    CAMPO(QString, CodModelo, "CDMODELO") \
    CAMPO(int64_t, CodSituacao, "CDSITUACAO") \
    CAMPO(QString, IndPagto) \
    CAMPO(QString, ModalidadeFrete, Fora) \
    CAMPO(QString, FinalidadeOperacao) \
    CAMPO(int64_t, MeioPagamento) \
    CAMPO(QString, VersaoNFE)
/// The header. Only the engine's NotaCanc makes a document count as cancelled.
struct TnInsLctoFisEnt {
    // Compared with the exit's header, this one adds the supplier's InscrFederal and the base,
    // rate and value of FunRural. It has no Contribuinte, AcrescimoFinanceiro, CodigoMunicOrigem
    // or CodigoReducaoZ, so code common to both headers must do without these.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// There is no product code among the fields. Descricao and Referencia are what an importer can say
// about the product, and both carry Fora, as does the CFOP.
#define N_CAMPOS(CAMPO) \
    CAMPO(QString, Descricao, Fora) \
    CAMPO(QString, Referencia, Fora) \
    CAMPO(int64_t, CFOP, Fora) \
    CAMPO(int64_t, CodigoSituacaoTrib, "CODIGOSITUACAOTRIBUT") \
    CAMPO(QString, UnidadeMedida) \
    CAMPO(int64_t, Seq) \
    CAMPO(double, Quantidade) \
    CAMPO(double, ValorUnitario, Zera) \
    CAMPO(double, ValorTotal, Zera) \
    CAMPO(double, BaseCalculoICMS, Zera) \
    CAMPO(double, AliqICMS, Zera) \
    CAMPO(double, ValorICMS, Zera) \
    CAMPO(double, IsentasICMS, Zera) \
    CAMPO(double, OutrasICMS, Zera) \
    CAMPO(int64_t, CSTIPI) \
    CAMPO(double, BaseCalculoIPI, Zera) \
    CAMPO(double, AliqIPI, Zera) \
    CAMPO(double, ValorIPI, Zera) \
    CAMPO(double, IsentasIPI, Zera) \
    CAMPO(double, OutrasIPI, Zera) \
    CAMPO(int64_t, CSTISS) \
    CAMPO(double, BaseCalculoISS, Zera) \
    CAMPO(double, AliqISS, Zera) \
    CAMPO(double, ValorISS, Zera) \
    CAMPO(double, IsentasISS, Zera) \
    CAMPO(double, OutrasISS, Zera) \
    CAMPO(int64_t, CSTSubTribut, "CSTSTICMS") \
    CAMPO(double, BaseCalculoSubTribut, Zera) \
    CAMPO(double, AliqSubTribut, Zera) \
    CAMPO(double, ValorSubTribut, Zera) \
    CAMPO(double, ValorSubTributOriginal, Fora) \
    CAMPO(double, IsentasSubTribut, "ISENTASSUBTRIB", Zera) \
    CAMPO(double, OutrasSubTribut, "OUTRASSUBTRIB", Zera) \
    CAMPO(double, ValorDesconto, Zera) \
    CAMPO(double, ValorDespesa, Zera) \
    CAMPO(double, VlrFrete, Zera) \
    CAMPO(double, VlrSeguro, Zera) \
    CAMPO(double, AbatNaoTrib, Zera) \
    CAMPO(QString, IndNatFrete, "INDNATFRT") \
    CAMPO(int64_t, IndMov) \
    CAMPO(QString, CodigoOrigemProduto)
/// An item. Its row takes the engine's CFOP and product.
struct TnInsItensEnt {
    // ValorSubTributOriginal carries Fora, unlike ValorSubTribut. The two are separate members,
    // and resetting the second does not touch the first.
    N_REGISTRO(N_CAMPOS)
    /// Forgets the substitution that was withheld earlier in the chain.
    void LimparCampoICMSSTRetAnt()
    {
        // With code 60, base 500, rate 18 and value 90, all four become 0, while
        // ValorSubTributOriginal and the exempt and other amounts keep what they had.
        CSTSubTribut = 0;
        BaseCalculoSubTribut = AliqSubTribut = ValorSubTribut = 0;
    }
    // Base 1000, rate 18 and value 180 become 0, but an IsentasICMS or OutrasICMS of 50 remains
    // 50, and so does the situation code. Moving the former base to one of those two is up to the
    // caller, who must read it before this call.
    void ZerarBaseAliqValorICMS() { BaseCalculoICMS = AliqICMS = ValorICMS = 0; }
};
#undef N_CAMPOS

// The description carries Fora like kind of tax, CFOP and rate, and the exit's counterpart has no
// such member. The six amounts are the same as there.
#define N_CAMPOS(CAMPO) \
    CAMPO(QString, DescricaoProd, Fora) \
    CAMPO(int64_t, TipoImposto, Fora) \
    CAMPO(int64_t, CodigoCFOP, Fora) \
    CAMPO(double, AliqImposto, Fora) \
    CAMPO(double, ValorContabilImposto, SomaOuZera) \
    CAMPO(double, BaseCalculoImposto, SomaOuZera) \
    CAMPO(double, ValorImposto, SomaOuZera) \
    CAMPO(double, IsentasImposto, SomaOuZera) \
    CAMPO(double, OutrasImposto, SomaOuZera) \
    CAMPO(double, ValorExValorAdicional, SomaOuZera)
/// ICMS or ISS under one CFOP, kind of tax and rate. With a description, a fixed asset gives its credit.
struct TnInsLctoFisEntCFOP {
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// CFOP, kind of tax and rate carry Fora, as in TnInsLctoFisEntCFOP, so these three have to agree
// with the line whose amounts are split here. The eight amounts carry SomaOuZera.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, CODIGOCFOP, Fora) \
    CAMPO(int64_t, TIPOIMPOSTO, Fora) \
    CAMPO(double, ALIQIMPOSTO, Fora) \
    CAMPO(double, IMPAPROVCRED, SomaOuZera) \
    CAMPO(double, ISENTAS, SomaOuZera) \
    CAMPO(double, NAOTRIBUTADA, SomaOuZera) \
    CAMPO(double, PARCBASEREDUZ, SomaOuZera) \
    CAMPO(double, DIFERIDAS, SomaOuZera) \
    CAMPO(double, SUSPENSAS, SomaOuZera) \
    CAMPO(double, SUBSTTRIBUT, SomaOuZera) \
    CAMPO(double, OUTRAS, SomaOuZera)
/// The same amounts by their treatment.
struct TnInsLCTOFISCFOPDET {
    // The members are in capitals, so ALIQIMPOSTO here and AliqImposto in TnInsLctoFisEntCFOP are
    // different names to the compiler. Exits have no type of this sort.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// The order of the fields is not that of TnInsPisCofinsSai: revenue comes before the base here and
// after the values there. Values listed by position for one type would land in the wrong members
// of the other.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, Seq, Fora) \
    CAMPO(double, ReceitaPisCofins, SomaOuZera) \
    CAMPO(double, BaseCalculoPisCofins, SomaOuZera) \
    CAMPO(double, Quantidade, SomaOuZera) \
    CAMPO(int64_t, CSTPis, "CDSITUATRIBUTPIS") \
    CAMPO(double, AliqPis) \
    CAMPO(double, ValorPis, SomaOuZera) \
    CAMPO(int64_t, CSTCofins, "CDSITUATRIBUTCOFINS") \
    CAMPO(double, AliqCofins) \
    CAMPO(double, ValorCofins, SomaOuZera) \
    CAMPO(double, ValorPisSubTrib, Fora) \
    CAMPO(double, ValorCofinsSubTrib, Fora) \
    CAMPO(QString, ContaCtbEFD)
/// PIS and COFINS of an item. Without an account the engine finds one.
struct TnInsPisCofinsEnt {
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// The options form three groups. Sequence, operation and product carry Fora; the first four
// amounts carry SomaOuZera; the rest carry SeNova, or SeNovaOuZera where they are amounts. A new
// rate or text belongs with SeNova, as AliqICMSEfetivo and ComplObs show.
#define N_CAMPOS(CAMPO) \
    CAMPO(int64_t, Seq, Fora) \
    CAMPO(int64_t, CodigoOperacaoFis, Fora) \
    CAMPO(double, BaseCalculoSubTrib, "BASECALCULOSUBTRIBUT", SomaOuZera) \
    CAMPO(double, ValorSubTribut, SomaOuZera) \
    CAMPO(double, BaseCalcICMSProp, SomaOuZera) \
    CAMPO(double, ValorICMSProp, SomaOuZera) \
    CAMPO(double, AliqImpostoCFOP, SeNova) \
    CAMPO(QString, CodigoObs, SeNova) \
    CAMPO(QString, ComplObs, SeNova) \
    CAMPO(int64_t, CodigoProduto, Fora) \
    CAMPO(QString, SiglaEstado, SeNova) \
    CAMPO(double, AliqICMSSuport, SeNova) \
    CAMPO(double, BCSTRetidoAnt, SeNovaOuZera) \
    CAMPO(double, ValorSTRetidoAnt, SeNovaOuZera) \
    CAMPO(double, ValorFCPSTRetidoAnt, SeNovaOuZera) \
    CAMPO(double, AliqICMSEfetivo, SeNova) \
    CAMPO(double, BCICMSEfetivo, SeNovaOuZera) \
    CAMPO(double, ReducaoBCICMSEfetivo, SeNova) \
    CAMPO(double, ValorICMSEfetivo, SeNovaOuZera) \
    CAMPO(double, ValorICMSSubstituido, SeNovaOuZera)
/// Tax substitution. Operation 0 is the usual one; product -1 is none.
struct TnInsLctoFisEntSubTribut {
    // The base is BaseCalculoSubTrib here, with BASECALCULOSUBTRIBUT as its string, while the
    // exit's type calls it BaseCalculoSubTribut. The exit's amounts also carry plain Zera where
    // these carry SomaOuZera or SeNovaOuZera.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

// Being a document of its own, it has a ValorContabil and a CFOP, which the exit's withholding
// lacks. Its two dates are columns for which CriarSQLInsert writes 30/12/1899 in place of null.
#define N_CAMPOS(CAMPO) \
    CAMPO(double, ValorContabil, Zera) \
    CAMPO(int64_t, CodigoCFOP) \
    CAMPO(double, BaseCalculoINSS, Zera) \
    CAMPO(double, AliqINSS) \
    CAMPO(double, ValorINSS, Zera) \
    CAMPO(double, BaseCalculoIRRF, Zera) \
    CAMPO(double, AliqIRRF) \
    CAMPO(double, ValorIRRF, Zera) \
    CAMPO(double, TotalPisCofinsCSLL, Zera) \
    CAMPO(double, BaseCalculoPis, Zera) \
    CAMPO(double, AliqPis) \
    CAMPO(double, ValorPis, Zera) \
    CAMPO(double, BaseCalculoCofins, Zera) \
    CAMPO(double, AliqCofins) \
    CAMPO(double, ValorCofins, Zera) \
    CAMPO(double, BaseCalculoCSLL, Zera) \
    CAMPO(double, AliqCSLL) \
    CAMPO(double, ValorCSLL, Zera) \
    CAMPO(int64_t, CodigoPIS, "CODIGOIMPOSTOPIS") \
    CAMPO(int64_t, VariacaoImpostoPis) \
    CAMPO(int64_t, VariacaoCOFINS, "VARIACAOIMPOSTOCOFINS") \
    CAMPO(int64_t, CodigoCSLL, "CODIGOIMPOSTOCSLL") \
    CAMPO(double, ValorISSQN, Zera) \
    CAMPO(int64_t, CodigoImpostoCOFINS) \
    CAMPO(int64_t, VariacaoImpostoCSLL) \
    CAMPO(int64_t, VariacaoImpostoIRRF) \
    CAMPO(double, AliqISSQN) \
    CAMPO(int64_t, CodigoImpostoIRRF) \
    CAMPO(double, BaseCalculoIRPJ, Zera) \
    CAMPO(double, ValorIRPJ, Zera) \
    CAMPO(double, AliqIRPJ) \
    CAMPO(double, BaseCalculoISSQN, Zera) \
    CAMPO(TDateTime, DATAIRRF) \
    CAMPO(TDateTime, DATAPGTOPISCOFINSCSLL)
/// What the company withholds from a supplier: a document of its own, tied to the entry.
struct TnLctoFisEntRetido {
    // Its amounts carry Zera, where those of TnLctoFisSaiRetido carry SomaOuZera. The write also
    // treats it apart: its dataset has a key that can be renumbered, and it is not among the parts
    // that are deleted for want of a header.
    N_REGISTRO(N_CAMPOS)
};
#undef N_CAMPOS

}
