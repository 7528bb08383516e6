#include "nUtilAviso.h"
#include "nCamposDoAviso.h"
#include "nDateUtil.h"
#include "nDicionario.h"
#include "nAction.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

bool TnUtilAviso::Ligado() const { return ligado ? *ligado : PegarValorCampo("OPCAOSISTEMA", "USAAVISOS").AsBoolean(); }

int64_t TnUtilAviso::Modulo() { return PegarModuloAtual() + 1; }

QStringList TnUtilAviso::Lembretes(const QString &classe) const
{
    if (!Ligado())
        return {};
    const auto [um, dois] = PegarNomeCampos();
    const auto escolhido = [](const QString &chave) { return chave.isEmpty() ? 0 : VarToIntDef(Selecao().Param(chave), 0); };
    const auto avisos =
        ExecutarSQL("select MENSAGENS from AVISO where CODIGOMODULO = :MODULO and CODIGOOBJETO = :OBJETO "
                    "and (QUANDOAVISAR = :SEMPRE or DATAINICIAL <= :HOJE and DATAFINAL >= :HOJE) "
                    "and CODIGO1 in (0, :UM) and CODIGO2 in (0, :DOIS) order by QUANDOAVISAR, DATAINICIAL",
                    {Modulo(), TnAction{.Name = "act" + classe}.CodigoObjeto(), Sempre, Date(), escolhido(um), escolhido(dois)});
    QStringList lembretes;
    avisos->ForEach([&] { lembretes << avisos->Fields(0).AsString().trimmed(); });
    return lembretes;
}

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
