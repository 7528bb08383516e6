#include "nUtilAviso.h"
#include "nCamposDoAviso.h"
#include "nDicionario.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

bool TnUtilAviso::Ligado() const { return ligado ? *ligado : PegarValorCampo("OPCAOSISTEMA", "USAAVISOS").AsBoolean(); }

int64_t TnUtilAviso::Modulo() { return PegarModuloAtual() + 1; }

std::pair<QString, QString> TnUtilAviso::PegarNomeCampos() { return CamposDoAviso(PegarModuloAtual(), PegarProduto()); }

void TnUtilAviso::ConfigurarCodigos(TField &primeiro, TField &segundo)
{
    const auto configurar = [](TField &campo, const QString &entrada, const QString &campos, const QString &colunas) {
        TnFieldDefinicao &definicao = campo.Definicao;
        if (entrada.isEmpty()) {
            campo.Required = campo.Visible = definicao.Visible = false;
            return;
        }
        definicao.Dicionario = entrada;
        Dicionario().Configurar(campo);
        definicao.LinkKeyFields = campos;
        definicao.LinkLookupKeyFields = colunas;
    };
    const auto [um, dois] = PegarNomeCampos();
    configurar(primeiro, um, primeiro.FieldName, um);
    configurar(segundo, dois, primeiro.FieldName + u';' + segundo.FieldName, um + u';' + dois);
}

TnUtilAviso &UtilAviso()
{
    static TnUtilitario<TnUtilAviso> util;
    return CriarUtilitarios(util);
}
