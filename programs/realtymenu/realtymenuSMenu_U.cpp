/*
 * Adapts the shared menu window to this program, with the office code kept in the selection as the
 * state its methods share. The overrides for creation, activation and the toolbar run the base
 * method and add their own part. The two office methods read the chosen code and check it against
 * the database before it is shown or kept.
 */
#include "realtymenuSMenu_U.h"
#include "nDMClientDataSet.h"
#include "nOrgSFuncoesAgenda_U.h"
#include "nSelecao.h"
#include "nUtilDB.h"

using namespace nOrgSFuncoesAgenda_U;

namespace realtymenuSMenu_U {
namespace {

const QString CodigoEscrit = "CodigoEscrit";

}

TnMobSMenu::TnMobSMenu()
{
    setWindowTitle("Gerenciador Imobiliário - Mirvane Imobiliário");
    actTnDMSelecao.VerificaSelecao = CodigoEscrit;
}

void TnMobSMenu::FormCreate()
{
    TnFrmMenuMirvane::FormCreate();
    LigarAvisos(ExibirAvisosAgenda, PegarTempoAtualizaAgenda());
}

void TnMobSMenu::FormActivate()
{
    // Runs at each activation, so a package that failed is asked for again. Names must be parted
    // by exactly one space, or the split yields empty names.
    AbrirPacotes(QString(SUITE_PACOTES).split(' '));
    TnFrmMenuMirvane::FormActivate();
}

void TnMobSMenu::CriarBtnToolBar()
{
    TnFrmMenuMirvane::CriarBtnToolBar();
    CriarToolButtonMain("TnOrgDMAgendaUsuario", "Agenda de Compromissos", false, "Agenda");
    CriarToolButtonMain("TnMobDMPESSOA", "Cadastro de Pessoas", true);
    CriarToolButtonMain("TnMobDMIMOVEL", "Cadastro de Imóveis", false);
}

void TnMobSMenu::PegarNomeEmpresa()
{
    QString texto = "Empresa não selecionada";
    // Null or text that is no number becomes 0, which counts as no office.
    const int64_t codigo = VarToIntDef(Selecao().Param(CodigoEscrit), 0);
    if (codigo && PegarTemRegistro("ESCRITORIO", "CODIGOESCRIT = :CODIGO", {codigo})) {
        // An office is named by the person of the same code, and may lack one.
        const Variant nome = PegarValorCampo("PESSOAFINANCEIRO", "NOME", "CODIGOPESSOAFIN = :CODIGO", {codigo});
        // Pads to four digits: 7 gives "0007 - Aurora", while 12345 keeps its five.
        if (!nome.IsNull())
            texto = QString("%1 - %2").arg(codigo, 4, 10, QChar(u'0')).arg(nome.AsString());
    }
    SetTextoPainel(2, texto);
}

bool TnMobSMenu::ValidarUltSelecao()
{
    const int64_t codigo = VarToIntDef(Selecao().Param(CodigoEscrit), -1);
    // Packages must be open before this: if the class can't be made, an existing office is refused
    // too.
    if (codigo != -1)
        if (const auto empresas = CriarDMNovo<TnDMClientDataSet>("TnMobDCEmpresa"); empresas && empresas->BuscarRegistro({codigo}))
            return true;
    // Empties the whole selection, not just the office.
    Selecao().LimparSelecao();
    return false;
}

}
