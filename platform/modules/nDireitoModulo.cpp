#include "nDireitoModulo.h"
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nPrograma.h"

namespace {

bool Pode(const QString &classe, TnDireito direito)
{
    return DireitoUsuario().Pode(TnAction{.Name = "act" + classe}.CodigoObjeto(), direito);
}

}

bool UsuarioPode(const TnDM &modulo, TnDireito direito)
{
    if (const auto *detalhe = dynamic_cast<const TnDMClientDataSet *>(&modulo); detalhe && detalhe->DmMaster())
        if (!UsuarioPode(*detalhe->DmMaster(), direito))
            return false;
    const TnClasse *adicional = ProcurarClasse(modulo.PegarDireitoAdicional());
    return modulo.PegarModulos().Encontra({PegarModuloAtual()}) && Pode(modulo.ClassName(), direito)
        && (!adicional || Pode(adicional->Nome, ndLer));
}

void ExigirDireitoEm(const TnDM &modulo, TnDireito direito)
{
    static const std::map<TnDireito, const char *> verbos{
        {ndLer, "consultar"}, {ndIncluir, "incluir"}, {ndAlterar, "alterar"}, {ndExcluir, "excluir"}};
    if (!UsuarioPode(modulo, direito))
        throw Exception(QString("Você não tem o direito de %1 em \"%2\".").arg(verbos.at(direito), modulo.Caption()));
}
