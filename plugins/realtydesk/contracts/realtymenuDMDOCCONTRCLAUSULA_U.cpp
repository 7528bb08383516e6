#include "realtymenuDMDOCCONTRCLAUSULA_U.h"
#include "nPrograma.h"
#include "realtymenuMarcadores_U.h"
#include "realtymenuParametrosContrato_U.h"

using namespace realtymenuParametrosContrato_U;

namespace realtymenuDMDOCCONTRCLAUSULA_U {

void TnMobDMDOCCONTRCLAUSULA::DepoisConfigurar(TnFormulario &form)
{
    TnDMDoModulo::DepoisConfigurar(form);
    if (PegarModuloAtual() == npmnLoc)
        CriarBotaoParametros(CriarDicionarioLocacao());
    else if (PegarModuloAtual() == npmnVen)
        CriarBotaoParametros(CriarDicionarioVenda());
}

void TnMobDMDOCCONTRCLAUSULA::CriarBotaoParametros(QStringList parametros)
{
    dicionario = std::move(parametros);
    Form()->CriarToolButton("Parâmetros", "Adicionar Parâmetros", "F6", [this] { AdicionarParametro(); }, "novo");
}

void TnMobDMDOCCONTRCLAUSULA::AdicionarParametro()
{
    nClientDataSet.Edit();
    if (const QString parametro = realtymenuMarcadores_U::EscolherMarcador("Dicionários", dicionario); !parametro.isEmpty())
        Form()->InserirTexto(Campo("TEXTO"), parametro);
}

N_CLASSE(TnMobDMDOCCONTRCLAUSULA);

}
