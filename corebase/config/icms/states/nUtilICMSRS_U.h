#pragma once
#include "nFisTipos.h"
#include "nUtilICMS_U.h"

namespace nUtilICMSRS_U {

/// The ICMS options of Rio Grande do Sul.
class TnUtilICMSRS : public nUtilICMS_U::TnUtilICMSOperacoes {
public:
    TnUtilICMSRS() : TnUtilICMSOperacoes("RS") {}
    TnUtilICMSRS(int64_t empresa, int64_t estab, TDateTime data) : TnUtilICMSRS() { Abrir(empresa, estab, data); }
    bool EhOptanteICMSRS() { return EhOptante(); }

    N_GETTER(TDateTime, DataOpcaoValida, .Coluna = "DATAICMSRS");
    N_GETTER(int64_t, RegimeApuracao);
    N_GETTER(int64_t, PorteEmpresa);
    N_GETTER(int64_t, PeriodoApuCIAP);
    N_GETTER(int64_t, PeriodoApuracao, .Coluna = "PERIODOAPUICMSRS");
    N_GETTER(int64_t, FormaLctoAnexoV);
    N_GETTER(int64_t, FormaLctoAnexoXIVeXV, .Coluna = "FORMALCTOANEXOXIVXV");
    N_GETTER(bool, GeraNFG);
    N_GETTER(bool, OptanteROT);
    N_GETTER(bool, ApuraREF);
    N_GETTER(nFisTipos::TnTipoSubTribut, TipoSubTribut);
    N_GETTER(int64_t, AutorizacaoCreditoREF);
    N_GETTER(int64_t, TipoEstabelecimento); ///< 2 centralised, 3 centralising
    N_GETTER(int64_t, GetTabCtbOpcao, .Coluna = "CODIGOTABCTBFIS");
    N_GETTER(int64_t, CodigoImposto, .Coluna = "CODIGOIMPOSTOICMS");
    N_GETTER(int64_t, VariacaoImposto, .Coluna = "VARIACAOIMPOSTOICMS");
    N_IMPOSTO(SubTribut);
    N_IMPOSTO(DIFA);
    N_GETTER(int64_t, CodigoImpostoDIFAL, .Avalia = false);
    N_GETTER(int64_t, VariacaoImpostoDIFAL, .Avalia = false);
    N_GETTER(int64_t, CodigoImpostoFCP, .Avalia = false);
    N_GETTER(int64_t, VariacaoImpostoFCP, .Avalia = false);
    N_GETTER(int64_t, CodigoImpostoFCPST, .Avalia = false);
    N_GETTER(int64_t, VariacaoImpostoFCPST, .Avalia = false);

    /// Of a centralised establishment: the one whose option of the same date centralises. Otherwise 0.
    int64_t CodigoEstabCentralizador();
    /// By the regime that the last question found: ask EhOptanteICMSRS first.
    bool ValidarCodigoOperacaoFis() override;
    static bool EhDataValidaOpeComplementar(TDateTime data) { return data < EncodeDate(2018, 6, 1); }

    // Whether the month of DataOpcao has imported SPED records of the kind.
    bool EhImportacaoC180() const { return TemImportado("LCTOFISENTPRODUTOSPEDC180"); }
    bool EhImportacaoC181() const { return TemImportado("LCTOFISENTPRODUTOSPEDC181"); }
    bool EhImportacaoC185() const { return TemImportado("LCTOFISSAIPRODUTOSPEDC185"); }
    bool EhImportacaoC186() const { return TemImportado("LCTOFISSAIPRODUTOSPEDC186"); }

private:
    /// Another day reads again too.
    bool Reler() override { return std::exchange(diaLido, DataOpcao.Data()) != DataOpcao.Data() || TnUtilICMSOperacoes::Reler(); }
    bool TemImportado(const QString &tabela) const;
    TDateTime diaLido;
};

TnUtilICMSRS &ControleICMSRS();
void ControleICMSRSDestroy();

}
