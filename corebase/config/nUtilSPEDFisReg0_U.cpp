#include "nUtilSPEDFisReg0_U.h"
#include "nUtilDB.h"

using namespace nUtilCache_U;

namespace nUtilSPEDFisReg0_U {

TnControleSpedFISReg0 &ControleSpedFisReg0() { return TnSingleton<TnControleSpedFISReg0>::GetInstance(); }

namespace {

/// The company and the code.
QString Chave(const TnRegistros &registro) { return nDMConexao.PegarChavePrimaria(registro.TableName).join(u';'); }

}

TnControleSpedFISReg0::TnControleSpedFISReg0()
{
    // A code that another station wrote meanwhile is no refusal.
    informacoes.BeforeUpdateRecord = observacoes.BeforeUpdateRecord = nullptr;
}

void TnControleSpedFISReg0::Inserir(TnRegistros &registro, const QString &codigo, const QString &texto)
{
    const VariantList chave{CodigoEmpresa, codigo.left(6)};
    if (!registro.Encontrar(Chave(registro), chave))
        registro.AppendRecord({chave[0], chave[1], texto});
}

void TnControleSpedFISReg0::GravarDadosDB(const QString &registro)
{
    TnRegistros &textos = Registro(registro);
    GravarCDS(textos, textos.TableName, Chave(textos), false);
    textos.Gravar(); // nothing waits by now, but it notes the caller's transaction, whose rollback takes the texts back
}

}
