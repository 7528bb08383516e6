/*
 * Holds the categories of menu actions and reports, lets them be changed in memory and writes the
 * changes in one batch. gravadas is what the table held at the last read and mudadas what was
 * typed since, both under the key from Chave. DepoisConfigurar builds the action lists and then
 * reads the table. Executar compares mudadas with a fresh read, applies the differences and ends
 * in AbrirNodes, which empties mudadas again.
 */
#include "nZovDPPelvoCategoria_U.h"
#include "nArquivosRelatorio.h"
#include "nDialogos.h"
#include "nLogDB.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nUtilPelvo.h"

namespace nZovDPPelvoCategoria_U {
namespace {

constexpr const char *Categorias = "select CODIGOOBJETO, CATEGORIA, DORVIK from PELVOCATEGORIA order by CODIGOOBJETO";

int64_t Chave(const TnAction &acao) { return nUtilPelvo::CodigoObjetoPelvo(acao.Name); }

}

void TnZovDPPelvoCategoria::DepoisConfigurar(TnFormulario &form)
{
    TnAcaoForm &gravar = *form.FindAction("ActionExecutar");
    gravar.Caption = gravar.Hint = "Gravar";
    gravar.ShortCut = "F4; Ctrl+S";
    gravar.Image = "gravar";
    // The lists are built once; configuring again just rereads the categories.
    if (Acoes.empty())
        CriarActions();
    AbrirNodes();
}

void TnZovDPPelvoCategoria::CriarActions()
{
    for (const TnPerModulo modulo : ModulosAtivos()) {
        TnActionList doMenu;
        ::CriarActions(doMenu, {}, {modulo});
        // Actions without a class are left out, and a name that occurs twice in a module's menu is
        // kept once.
        for (const auto &acao : doMenu.Itens())
            if (!acao->Classe.isEmpty() && !std::ranges::count(Acoes[modulo], acao->Name, &TnAction::Name))
                Acoes[modulo].push_back(*acao);
    }
    // Reports are looked up for every module that has a code, not just for the active ones. Chave
    // works on the name given here.
    for (int numero = FnPerModuloLow; numero <= FnPerModuloHigh; ++numero)
        if (const auto modulo = TnPerModulo(numero); !CodigoModulo(modulo).isEmpty())
            for (const TnArquivoRelatorio &arquivo : ArquivosDeRelatorio(modulo))
                Acoes[modulo].emplace_back(arquivo.Action()).Name = "act" + arquivo.Nome;
}

void TnZovDPPelvoCategoria::AbrirNodes()
{
    // Typed changes that weren't written are dropped here.
    gravadas.clear();
    mudadas.clear();
    for (const auto linhas = ExecutarSQL(Categorias); !linhas->Eof(); linhas->Next())
        gravadas[linhas->Fields(0).AsInteger()] = linhas->Fields(1).AsString();
    if (Form())
        Form()->Atualizar();
}

QString TnZovDPPelvoCategoria::Categoria(const TnAction &acao) const
{
    // What was typed comes before what is stored. A cleared category is found in mudadas as empty
    // text and so hides the stored one.
    for (const auto *categorias : {&mudadas, &gravadas})
        if (const auto achada = categorias->find(Chave(acao)); achada != categorias->end())
            return achada->second;
    return {};
}

void TnZovDPPelvoCategoria::SetCategoria(const TnAction &acao, const QString &categoria) { mudadas[Chave(acao)] = categoria.trimmed(); }

void TnZovDPPelvoCategoria::Executar()
{
    const auto lidas = ExecutarSQL(Categorias);
    TnClientDataSet &linhas = *lidas;
    for (const auto &[chave, categoria] : mudadas) {
        const bool existe = linhas.FindKey({chave});
        // Clearing a category has three outcomes: with DORVIK filled the row stays and CATEGORIA
        // becomes null, with DORVIK null the row is deleted, and without a row nothing happens.
        if (!categoria.isEmpty() || (existe && !linhas["DORVIK"].IsNull())) { // the employees' category is set elsewhere, and stays
            TnEdicao edicao(linhas, existe ? TnEdicao::Atual : TnEdicao::Nova);
            linhas["CODIGOOBJETO"] = chave;
            linhas["CATEGORIA"] = categoria.isEmpty() ? Variant() : categoria;
            edicao.Post();
        } else if (existe) {
            linhas.Delete();
        }
    }
    QString erros;
    linhas.AfterUpdateRecord = [this](TnDelta &linha) {
        LogarRegistro({ClassName(), Caption(), PegarTipoObjeto()}, "CODIGOOBJETO", linha);
    };
    linhas.OnReconcileError = [&](TnDelta &linha, const std::exception &erro) {
        erros += QString("\n%1 %2\n%3\n")
                     .arg(linha.NewValue("CODIGOOBJETO").AsString(), linha.NewValue("CATEGORIA").AsString(), MensagemDe(erro));
        return raCancel;
    };
    // With -1 there is no limit of errors, so a refused row doesn't hold back the others. Both
    // handlers must be set before this call.
    linhas.ApplyUpdates(-1);
    // Also after refusals, so that the tree shows what the table really holds.
    AbrirNodes();
    if (!erros.isEmpty())
        nMessageDlg("nClientDataSetPELVOCATEGORIA\n" + erros, mtError);
}

N_CLASSE(TnZovDPPelvoCategoria);

}
