#pragma once
#include "nUtilCache_U.h"

namespace nUtilConfiguracaoECF_U {

// The columns that are handed on as texts, most of them "1" or "0".
#define N_TEXTOS_ECF(COLUNA) \
    COLUNA(UTILIZACENTCUSTO) \
    COLUNA(OPTANTEREFIS) \
    COLUNA(OPTANTEPAES) \
    COLUNA(TIPOESCRITURACAO) \
    COLUNA(IRPJCSLLIMUISE) \
    COLUNA(APURACAOCSLLIMUISE) \
    COLUNA(OPTANTEEXTRTT) \
    COLUNA(DIFFCONT) \
    COLUNA(INDADMFUNCLU) \
    COLUNA(INDPARTCONS) \
    COLUNA(INDOPEXT) \
    COLUNA(INDOPVINC) \
    COLUNA(INDPJENQUAD) \
    COLUNA(INDPARTEXT) \
    COLUNA(INDATIVRURAL) \
    COLUNA(INDLUCEXP) \
    COLUNA(INDREDISEN) \
    COLUNA(INDFIN) \
    COLUNA(INDDOAELEIT) \
    COLUNA(INDPARTCOLIG) \
    COLUNA(INDVENDEXP) \
    COLUNA(INDRECEXT) \
    COLUNA(INDATIVEXT) \
    COLUNA(INDCOMEXP) \
    COLUNA(INDPGTOEXT) \
    COLUNA(INDECOMTI) \
    COLUNA(INDROYREC) \
    COLUNA(INDROYPAG) \
    COLUNA(INDRENDSERV) \
    COLUNA(INDPGTOREM) \
    COLUNA(INDINOVTEC) \
    COLUNA(INDCAPINF) \
    COLUNA(INDPJHAB) \
    COLUNA(INDPOLOAM) \
    COLUNA(INDZONEXP) \
    COLUNA(INDAREACOM) \
    COLUNA(INDPAISAPAIS) \
    COLUNA(INDCOPADOMUNDO) \
    COLUNA(INDOLIMPIADAS) \
    COLUNA(INDPADIS) \
    COLUNA(INDPATVD) \
    COLUNA(INDRECAP) \
    COLUNA(INDRECINE) \
    COLUNA(INDRECOPA) \
    COLUNA(INDREICOMP) \
    COLUNA(INDREIDI) \
    COLUNA(INDREIF) \
    COLUNA(INDREPENEC) \
    COLUNA(INDREPES) \
    COLUNA(INDREPNBLREDES) \
    COLUNA(INDRESIDUOSSOLIDOS) \
    COLUNA(INDRETAERO) \
    COLUNA(INDRETID) \
    COLUNA(INDDEREX)

struct TMapConfiguracaoECF : TnMapa {
    N_CAMPO(DATACONFIGURACAO);
    N_CAMPO(FORMATRIBLUCRO);
    N_CAMPO(TIPOENTIDADEIMUISE);
    N_CAMPO(CONTACTB);
#define N_TEXTO(nome) N_CAMPO(nome);
    N_TEXTOS_ECF(N_TEXTO)
#undef N_TEXTO
};

/// The parameters that an establishment declares in its ECF: a getter for each column of the latest configuration up to a
/// date. They raise when there is none. Only an establishment without any configuration follows establishment 1.
class TnUtilConfiguracaoECF {
public:
    TnUtilConfiguracaoECF();

    int64_t CODIGOEMPRESA = 0, CODIGOESTAB = 0;
    TDateTime DATACONFIGURACAO;

    int FORMATRIBLUCRO() { return int(EmVigor().FORMATRIBLUCRO.AsInteger()); }
    int TIPOENTIDADEIMUISE() { return int(EmVigor().TIPOENTIDADEIMUISE.AsInteger()); }
    int64_t CONTACTB() { return EmVigor().CONTACTB.AsInteger(); }
#define N_TEXTO(nome) \
    QString nome() { return EmVigor().nome.AsString(); }
    N_TEXTOS_ECF(N_TEXTO)
#undef N_TEXTO

    /// The next question reads again.
    void LimparChave() { configuracoes.LimparChave(); }

private:
    const TMapConfiguracaoECF &EmVigor();

    nUtilCache_U::TnOpcoes<TMapConfiguracaoECF, int64_t, int64_t> configuracoes;
};
#undef N_TEXTOS_ECF

TnUtilConfiguracaoECF &ControleConfiguracaoECF();

}
