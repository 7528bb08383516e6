/*
 * Gives typed access to the columns of the datasets behind the statement. Each struct derives from
 * TnMapa, directly or through another map, and each member stands for the column of that name; a
 * dataset hands out such a map through PegarMapper. The structs hold no logic and don't refer to
 * each other by code: what ties them is the key columns they repeat, mostly company, beneficiary
 * and SEQ. A renamed member therefore asks for another column, so the uneven spellings among the
 * maps have to stay in step with their queries.
 */
#pragma once
#include "nFieldMapper.h"

/// The columns that the writers of the DIRF, the annual statement of withheld income tax, and of payroll files read.
namespace nArqMaps_U {

// Has no company, beneficiary or SEQ column, so a reader can't match rows through it and must
// already have the dataset on the right ones.
struct TMapRendRecebAcum : TnMapa {
    N_CAMPO(NUMPROCESSORRA);
    N_CAMPO(TIPOINSCRADV);
    N_CAMPO(INSCRFEDERALADV);
    N_CAMPO(NOMEADV);
    N_CAMPO(VALORPAGOADV);
};

// CODIGOEMPRESA, TIPOINSCRBENEF, INSCRFEDERALBENEF and SEQ form the key that comes back in
// TnMapINFPA_RRA and TnMapRTPA_RRA, which hang their rows on it.
struct TMapRendRecebAcumBPF : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(TIPOINSCRBENEF);
    N_CAMPO(INSCRFEDERALBENEF);
    N_CAMPO(SEQ);
    N_CAMPO(NOMEBENEF);
    N_CAMPO(NATUREZARRA);
    N_CAMPO(DATALAUDOMOLESTIA);
    N_CAMPO(DETALHAPENSAO);
};

// Amounts only, with neither key nor month; TMapRecebRecebAcumDetGerarDadosDIRF has the same
// amounts together with their key, MES and PENSAOALIMENTICIA.
struct TMapRendRecebAcumDet : TnMapa {
    N_CAMPO(RENDTRIBUTAVEL);
    N_CAMPO(PARCAPOSENTADOACIMASESSENTAANO);
    N_CAMPO(RENDISENTOMOLESTIA);
    N_CAMPO(PREVIDENCIAOFICIAL);
    N_CAMPO(IMPOSTORETIDO);
    N_CAMPO(DESPESAACAOJUD);
    N_CAMPO(QTDEMESES);
};

struct TMapDIRFFiltros : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(InscrFederalBenef);
    N_CAMPO(TipoInscrBenef);
    N_CAMPO(CodigoRetencao);
    N_CAMPO(ValorRendimento);
    N_CAMPO(ValorRetido);
    N_CAMPO(ValorOutrosRend);
    N_CAMPO(NomeEmpresa);
};

// Two of the columns of TMapDIRFFiltros, without TipoInscrBenef: the inscription alone tells the
// beneficiaries of a company apart here.
struct TMapBenef : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(InscrFederalBenef);
};

// Carries two inscriptions: INSCRFEDERALBENEF is the beneficiary's, INSCRFEDERAL belongs to a
// second party. TnMapFieldRTPP repeats both, with company and CODIGORETENCAO, for the monthly
// values.
struct TMapFieldINFPC : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CODIGORETENCAO);
    N_CAMPO(INSCRFEDERALBENEF);
    N_CAMPO(INSCRFEDERAL);
    N_CAMPO(NOME);
};

struct TMapPlanoSaudeDep : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(TIPOINSCRBENEF);
    N_CAMPO(INSCRFEDERALBENEF);
    N_CAMPO(INSCRIFEDERALOPER);
    N_CAMPO(CPFDEPENDENTE);
    N_CAMPO(NOME);
    N_CAMPO(NOMEOPERADORA);
    N_CAMPO(GRAUPARENTESCO);
    N_CAMPO(DATANASCIMENTO);
    N_CAMPO(VALORPAGOANO);
    N_CAMPO(VALORPAGOREEMBOLSOANO);
    N_CAMPO(VALORPAGOREEMBOLSOANOANT);
};

// The holder's own payment is in VALORPAGOTITULAR; what was paid for a dependant comes from
// VALORPAGOANO in the rows of TMapPlanoSaudeDep, so a plan's total needs both maps.
struct TMapPlanoSaudeBenef : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(TIPOINSCRBENEF);
    N_CAMPO(INSCRFEDERALBENEF);
    N_CAMPO(INSCRIFEDERALOPER);
    N_CAMPO(VALORPAGOTITULAR);
    N_CAMPO(VALORPAGOREEMBOLSOANO);
    N_CAMPO(VALORPAGOREEMBOLSOANOANT);
    N_CAMPO(NOMEBENEF);
    N_CAMPO(NOMEOPERADORA);
};

// Keyed by CODIGORETENCAO, with SEQ to number the people under one beneficiary; TnMapRTPA shares
// the first three columns but has no SEQ.
struct TnMapINFPA : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CODIGORETENCAO);
    N_CAMPO(INSCRFEDERALBENEF);
    N_CAMPO(SEQ);
    N_CAMPO(CPF);
    N_CAMPO(NOME);
    N_CAMPO(DATANASC);
    N_CAMPO(PARENTESCO);
};

// Adds no column, but is a type of its own; a column added to TnMapINFPA appears here too.
struct TnMapINFPAAcum : TnMapINFPA {};

// Has TIPOINSCRBENEF in place of the CODIGORETENCAO of TnMapINFPA, and two sequence columns: SEQ
// belongs to the key shared with TMapRendRecebAcumBPF, SEQBENEF goes with the person named in the
// row.
struct TnMapINFPA_RRA : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(TIPOINSCRBENEF);
    N_CAMPO(INSCRFEDERALBENEF);
    N_CAMPO(SEQ);
    N_CAMPO(SEQBENEF);
    N_CAMPO(CPF);
    N_CAMPO(NOME);
    N_CAMPO(DATANASC);
    N_CAMPO(PARENTESCO);
};

// Month and value stand in a row, not in twelve columns, so a year is read from several rows and a
// month without a value may simply have none.
struct TnMapRTPA : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CODIGORETENCAO);
    N_CAMPO(INSCRFEDERALBENEF);
    N_CAMPO(MES);
    N_CAMPO(VALOR);
};

struct TnMapRTPAAcum : TnMapRTPA {};

// SEQ and SEQBENEF lead to the person in TnMapINFPA_RRA; the values come by month as in TnMapRTPA.
struct TnMapRTPA_RRA : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(TIPOINSCRBENEF);
    N_CAMPO(INSCRFEDERALBENEF);
    N_CAMPO(SEQ);
    N_CAMPO(SEQBENEF);
    N_CAMPO(CPF);
    N_CAMPO(MES);
    N_CAMPO(VALOR);
};

// Yearly amounts in one row, without a month. DESCROUTRENDISENTO is the text that goes with
// OUTROSRENDISENTO.
struct TnMapReg2PF : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(CODIGORETENCAO);
    N_CAMPO(INSCRFEDERALBENEF);
    N_CAMPO(NOMEBENEF);
    N_CAMPO(LUCRODIVID1996);
    N_CAMPO(VLRPAGOSOCIOPQEMP);
    N_CAMPO(OUTROSRENDISENTO);
    N_CAMPO(DESCROUTRENDISENTO);
    N_CAMPO(TIPOINFORME);
    N_CAMPO(DETALHAPENSAO);
    N_CAMPO(DETALHAPREVCOMPL);
};

// Top of three levels: TnMapFieldSocio hangs on CODIGOEMPRESA and INSCRFEDERALDIRFSCP, and
// TnMapFieldSCPSocioDet adds the partner's type and inscription to reach the monthly values.
struct TnMapFieldSCP : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(INSCRFEDERALDIRFSCP);
    N_CAMPO(NOME);
};

// TIPOINSCFEDERAL is spelled without the R of INSCR, here and in TnMapFieldSCPSocioDet.
struct TnMapFieldSocio : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(INSCRFEDERALDIRFSCP);
    N_CAMPO(TIPOINSCFEDERAL);
    N_CAMPO(INSCRFEDERALSOCIO);
    N_CAMPO(NOME);
    N_CAMPO(PERCENTUALPARTSCP);
};

struct TnMapFieldSCPSocioDet : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(INSCRFEDERALDIRFSCP);
    N_CAMPO(TIPOINSCFEDERAL);
    N_CAMPO(INSCRFEDERALSOCIO);
    N_CAMPO(MES);
    N_CAMPO(VALOR);
};

struct TnMapFieldRTPP : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CODIGORETENCAO);
    N_CAMPO(INSCRFEDERALBENEF);
    N_CAMPO(INSCRFEDERAL);
    N_CAMPO(MES);
    N_CAMPO(VALOR);
};

// Inherits from TnMapRTPA, so a column added there appears here as well.
struct TnMapFieldRTPPAcum : TnMapRTPA {};

struct TMapOutrosRend : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(TipoInscrBenef);
    N_CAMPO(InscrFederalBenef);
    N_CAMPO(NomeBenef);
    N_CAMPO(CodigoImposto);
    N_CAMPO(Tipo);
    N_CAMPO(Mes);
    N_CAMPO(CampoInforme);
    N_CAMPO(ValorRend);
    N_CAMPO(ValorIRRF);
};

// IRRF, PIS, COFINS and CSLL each bring a base, a value and a tax code; INSS brings its value
// only. Three inscriptions stand side by side: of the establishment, of the head office (MATRIZ)
// and, without a suffix, of the person named in NOMEPESSOA.
struct TMapLcto : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(TIPOINSCRESTAB);
    N_CAMPO(INSCRFEDERALESTAB);
    N_CAMPO(NOMEESTAB);
    N_CAMPO(DATAENCERATIV);
    N_CAMPO(TIPOINSCR);
    N_CAMPO(INSCRFEDERAL);
    N_CAMPO(NOMEPESSOA);
    N_CAMPO(SOCIORESPCNPJ);
    N_CAMPO(DATALCTOFIS);
    N_CAMPO(BASECALCULOIRRF);
    N_CAMPO(VALORIRRF);
    N_CAMPO(CODIGOIMPOSTOIRRF);
    N_CAMPO(BASECALCULOPIS);
    N_CAMPO(VALORPIS);
    N_CAMPO(CODIGOIMPOSTOPIS);
    N_CAMPO(BASECALCULOCOFINS);
    N_CAMPO(VALORCOFINS);
    N_CAMPO(CODIGOIMPOSTOCOFINS);
    N_CAMPO(BASECALCULOCSLL);
    N_CAMPO(VALORCSLL);
    N_CAMPO(CODIGOIMPOSTOCSLL);
    N_CAMPO(VALORINSS);
    N_CAMPO(TIPOINSCRMATRIZ);
    N_CAMPO(INSCRFEDERALMATRIZ);
    N_CAMPO(VALORISENTO);
    N_CAMPO(DESCRCFOP);
};

struct TMapTipo1 : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(InscrFederal);
    N_CAMPO(TipoInscr);
    N_CAMPO(SocioRespCNPJ);
    N_CAMPO(InscrBenef);
    N_CAMPO(OrigemDado);
    N_CAMPO(TipoBenef);
    N_CAMPO(Nome);
    N_CAMPO(DataEncerAtiv);
    N_CAMPO(CodigoBenef);
    N_CAMPO(DataDemissao);
    N_CAMPO(CodigoImposto);
    N_CAMPO(TipoContr);
};

struct TMapPlanoSaude : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(CodigoEstab);
    N_CAMPO(NomeFunc);
    N_CAMPO(TipoInscr);
    N_CAMPO(InscrFederal);
    N_CAMPO(TipoInscrBenef);
    N_CAMPO(InscrFederalBenef);
    N_CAMPO(InscrFederalOper);
    N_CAMPO(NomeOperadora);
    N_CAMPO(RegistroANS);
    N_CAMPO(ValorPagoTitular);
    N_CAMPO(ValorPagoReembolsoAnoAnt);
    N_CAMPO(ValorPagoReembolsoAno);
};

struct TMapPlanoSaudeDepend : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(TipoInscr);
    N_CAMPO(InscrFederal);
    N_CAMPO(TipoInscrBenef);
    N_CAMPO(InscrFederalBenef);
    N_CAMPO(InscrFederalOper);
    N_CAMPO(CPFDepend);
    N_CAMPO(NOMEDEPEND);
    N_CAMPO(DATANASC);
    N_CAMPO(PARENTESCO);
    N_CAMPO(ValorPagoAno);
    N_CAMPO(ValorPagoReembolsoAnoAnt);
    N_CAMPO(ValorPagoReembolsoAno);
};

struct TMapValeAdtoFerias : TnMapa {
    N_CAMPO(DATA);
    N_CAMPO(BASEIRRF);
    N_CAMPO(VALORIRRF);
};

struct TMapDirfValor : TnMapa {
    N_CAMPO(CPFFUNC);
    N_CAMPO(DATAPGTO);
    N_CAMPO(LOCALINFORMEDIRF);
    N_CAMPO(DescrRendIsentoOut);
    N_CAMPO(CodigoEstrut);
    N_CAMPO(ORIGEM);
    N_CAMPO(VALOR);
    N_CAMPO(CodigoEvento);
    N_CAMPO(DescrEvento);
    N_CAMPO(PercAdicMultaFGTS);
};

struct TMapCfgEmpFpa : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(Depend13DirfInforme);
};

// Differs from TMapPensaoJudTerc by CodigoEstrut alone, so a column common to both has to be added
// twice.
struct TMapPensaoJud : TnMapa {
    N_CAMPO(CodigoEstrut);
    N_CAMPO(ValorPensao);
    N_CAMPO(CPFBenef);
    N_CAMPO(NomeBenef);
    N_CAMPO(DataPgto);
    N_CAMPO(Parentesco);
    N_CAMPO(DataNasc);
};

struct TMapPensaoJudTerc : TnMapa {
    N_CAMPO(ValorPensao);
    N_CAMPO(CPFBenef);
    N_CAMPO(NomeBenef);
    N_CAMPO(DataPgto);
    N_CAMPO(Parentesco);
    N_CAMPO(DataNasc);
};

// Holds the lawyer's columns of TMapRendRecebAcum in the same row as the beneficiary, but calls
// the lawsuit NUMPROCESSO, not NUMPROCESSORRA.
struct TMapRecebRecebAcumGerarDadosDIRF : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CODIGOFUNCCONTR);
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(TIPOINSCRBENEF);
    N_CAMPO(INSCRFEDERALBENEF);
    N_CAMPO(NOMEFUNC);
    N_CAMPO(SEQ);
    N_CAMPO(CPF);
    N_CAMPO(NATUREZARRA);
    N_CAMPO(NUMPROCESSO);
    N_CAMPO(TIPOINSCRADV);
    N_CAMPO(INSCRFEDERALADV);
    N_CAMPO(NOMEADV);
    N_CAMPO(VALORPAGOADV);
    N_CAMPO(TEMMOLESTIA);
    N_CAMPO(DATALAUDOMOLESTIA);
};

struct TMapRecebRecebAcumDetGerarDadosDIRF : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(TIPOINSCRBENEF);
    N_CAMPO(InscrFederalBenef);
    N_CAMPO(SEQ);
    N_CAMPO(MES);
    N_CAMPO(RENDTRIBUTAVEL);
    N_CAMPO(PARCAPOSENTADOACIMASESSENTAANO);
    N_CAMPO(RENDISENTOMOLESTIA);
    N_CAMPO(PREVIDENCIAOFICIAL);
    N_CAMPO(PENSAOALIMENTICIA);
    N_CAMPO(IMPOSTORETIDO);
    N_CAMPO(DESPESAACAOJUD);
    N_CAMPO(QTDEMESES);
};

// CPFBENEF and CPF are separate people's numbers in one row, and the amount is split into
// VALORNORMAL and VALOR13 without a month.
struct TMapRecebRecebAcumDepend : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(TIPOINSCRBENEF);
    N_CAMPO(InscrFederalBenef);
    N_CAMPO(SEQ);
    N_CAMPO(CPF);
    N_CAMPO(CPFBENEF);
    N_CAMPO(NOME);
    N_CAMPO(DATANASC);
    N_CAMPO(PARENTESCO);
    N_CAMPO(VALORNORMAL);
    N_CAMPO(VALOR13);
};

// Has AnoBase beside Mes, so rows of several years can be told apart; TnMapRTPA_RRA has the month
// alone.
struct TMapRRAPensao : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(AnoBase);
    N_CAMPO(TipoInscrBenef);
    N_CAMPO(InscrFederalBenef);
    N_CAMPO(CPF);
    N_CAMPO(SEQ);
    N_CAMPO(Mes);
    N_CAMPO(Valor);
};

struct TMapEstabBenef : TnMapa {
    N_CAMPO(CodigoEstab);
    N_CAMPO(Qtde);
    N_CAMPO(DataPgto);
};

// The person is found by CpfTerc here, not by the InscrFederalBenef that other maps use.
struct TMapRendTerceiro : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(CpfTerc);
    N_CAMPO(CodigoImpostoIRRF);
    N_CAMPO(DataPgto);
    N_CAMPO(NumeroDependIr);
    N_CAMPO(IRRetido);
    N_CAMPO(BaseIrrf);
    N_CAMPO(PensaoJud);
    N_CAMPO(DeducaoInss);
    N_CAMPO(RendimentoIsento);
    N_CAMPO(VoluntarioCopa);
    N_CAMPO(MedicoResidente);
    N_CAMPO(DescrRendIsentoOut);
};

struct TMapRendEspec : TnMapa {
    N_CAMPO(DescrRendIsentoOut);
    N_CAMPO(Total);
};

}
