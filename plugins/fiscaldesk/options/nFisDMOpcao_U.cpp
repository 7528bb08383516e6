#include "nFisDMOpcao_U.h"

namespace nFisDMOpcao_U {

static bool EhRegra(const QString &campo) { return campo.startsWith("REGRA"); }
/// The others ask the books.
static bool EhRegraDaFolha(const QString &campo) { return EhRegra(campo) && (campo.contains("FUNC") || campo.contains("FOLHA")); }

void TnFisDMOpcao::DataModuleCreate()
{
    TnFisDMOpcaoBase::DataModuleCreate();
    for (const auto &campo : Declaracao().Fields)
        if (EhRegraDaFolha(campo.Nome))
            PegarDefinicao(campo.Nome).OnButtonClick = DoRegraMontarFormulaFpaArq;
}

void TnFisDMOpcao::ValidarDado()
{
    TnFisDMOpcaoBase::ValidarDado();
    for (const auto &campo : Declaracao().Fields)
        if (EhRegra(campo.Nome))
            ValidarRegra(Campo(campo.Nome), EhRegraDaFolha(campo.Nome) ? npmnFpa : npmnCtb);
}

QString TnFisDMOpcao::GetValorImposto() const
{
    QStringList impostos;
    for (const auto &campo : Declaracao().Fields)
        for (const auto &[codigo, variacao] : {std::pair{"CODIGOIMPOSTO", "VARIACAOIMPOSTO"}, std::pair{"CODIMPOSTO", "VARIMPOSTO"}})
            if (const QString outro = variacao + campo.Nome.mid(qstrlen(codigo));
                campo.Nome.startsWith(codigo) && nClientDataSet.FindField(outro) && !Campo(campo.Nome).IsNull())
                impostos << Campo(campo.Nome).AsString() + "/" + Campo(outro).AsString();
    impostos.removeDuplicates();
    return impostos.join(';');
}

N_CLASSE_COMO(TnFisDMOpcaoIPI, TnFisDMOpcao);
N_CLASSE_COMO(TnFisDMOpcaoEFD, TnFisDMOpcao);
N_CLASSE_COMO(TnFisDMOpcaoISSQN, TnFisDMOpcao);
N_CLASSE_COMO(TnFisDMOpcaoContPatronal, TnFisDMOpcao);
N_CLASSE_COMO(TnFisDMOpcaoSSimplesFederal, TnFisDMOpcao);
N_CLASSE_COMO(TnFisDMOpcaoLucroPresumido, TnFisDMOpcao);
N_CLASSE_COMO(TnFisDMOpcaoLucroReal, TnFisDMOpcao);

}
