/*
 * Fills two lists from the portal, document types and categories, both on top of TnDCLista. The
 * types come from a cache file that a refresh rewrites, so opening the list asks the portal
 * nothing. The categories are held in memory in lidas, which AtualizarCategoriasPelvo replaces as
 * a whole and from which the list is filled. Other code gets the chosen types as category ids
 * through GetSelectCategoryIdArray.
 */
#include "nZovDCPelvo_U.h"
#include "nDMConexao.h"
#include "nDialogos.h"
#include "nDirDados.h"
#include "nExcecoes.h"
#include "nFiltro.h"
#include "nProgresso.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nUtilArquivo.h"
#include "nUtilInclusao.h"
#include "nUtilPelvo.h"
#include "nUtilitarios.h"
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>

using namespace nUtilPelvo;

namespace nZovDCPelvo_U {

void TnDCLista::Recarregar()
{
    // A closed data set is left alone, since it is filled when it opens.
    if (nClientDataSet.Active())
        nClientDataSetAfterOpen();
}

void TnDCLista::Incluir(const VariantList &valores)
{
    // The filter judges a record of the data set, so the row has to be in it first and is taken
    // out again if refused.
    nClientDataSet.AppendRecord(valores);
    if (!Filtrar.isEmpty() && !TnFiltro(nClientDataSet, Filtrar).Aceita(nClientDataSet.GetBookmark()))
        nClientDataSet.Delete();
}

// ---- document types

namespace {

QString ArquivoCache() { return PegarDirDados() + "cacheTipoDocumentosPelvo.txt"; }

}

void TnZovDCTipoDocumentoPelvo::DepoisConfigurar(TnFormulario &form)
{
    const QString obter = "Obter a lista de cadastros do Pelvo para integração";
    form.CriarToolButton(obter, obter, "F6", [this] { Refresh(); }, "atualizar");
}

void TnZovDCTipoDocumentoPelvo::Refresh()
{
    const auto progresso = CriarProgresso();
    progresso->MostrarTexto("Obtendo tipos de documentos do Pelvo.");
    const QString resposta = BuscarTiposDocumento();
    if (resposta.contains("\"Erro\"")) {
        // If no text can be read from "Erro", the whole answer is shown instead.
        const QString erro = QJsonDocument::fromJson(resposta.toUtf8())["Erro"].toString();
        throw Exception("O portal recusou o pedido: " + (erro.isEmpty() ? resposta : erro));
    }
    if (!QJsonDocument::fromJson(resposta.toUtf8()).isArray())
        throw Exception("A lista de tipos de documentos do portal não pôde ser lida.");
    // Written after both checks, so that a refusal or an unreadable answer leaves the former list
    // in place.
    GravarArquivo(resposta, ArquivoCache());
    Recarregar();
}

void TnZovDCTipoDocumentoPelvo::Preencher()
{
    if (!QFile::exists(ArquivoCache()))
        return;
    const bool soDoMenu = PegarModuloAtual() == npmnInv || PegarModuloAtual() == npmnPAT;
    for (int codigo = 0; const QJsonValue item : QJsonDocument::fromJson(LerArquivo(ArquivoCache()).toUtf8()).array()) {
        const auto texto = [&](const char *chave) { return item[chave].toVariant().toString(); };
        // Counted before the choice below, so that a code is the place in the portal's list in
        // every module: if the second type is left out, the third still has code 3.
        ++codigo;
        if (!soDoMenu || MainAction("act" + texto("dm")))
            Incluir({codigo, texto("description"), texto("dmTitle"), texto("id"), texto("tipo").isEmpty() ? "1" : texto("tipo")});
    }
}

QStringList TnZovDCTipoDocumentoPelvo::Escolhidos(const QString &selecao, const QString &tipo)
{
    nClientDataSetOpen();
    const TnInclusao codigos(selecao);
    QStringList ids;
    nClientDataSet.EmTodas([&] {
        if (codigos.Tem(Campo("CODIGOTIPODOCUMENTOPELVO").AsVariant()) && (tipo.isEmpty() || Campo("TIPO").AsString() == tipo))
            ids << Campo("CATEGORYID").AsString();
    });
    return ids;
}

QStringList TnZovDCTipoDocumentoPelvo::GetSelectCategoryIdArray(const QString &tipo, const QString &selecao)
{
    // A blank selection, or one whose codes are no longer in the list, falls back on the empty
    // selection without regard to the type. If the codes exist but none is of the type, the result
    // is empty.
    return selecao.trimmed().isEmpty() || Escolhidos(selecao).isEmpty() ? Escolhidos({}) : Escolhidos(selecao, tipo);
}

void FiltrarTipoDocumento(TField &campo, const QString &tipo)
{
    campo.InUpdate = false; // not kept for the next time: the codes are places in the portal's list, which changes
    // The type is captured by copy, because the filter is called after this function has returned.
    campo.Definicao.OnFiltrarLink = [tipo](const TField &, QString &condicao) { condicao = " (TIPO = " + ValorParaFiltro(tipo) + ") "; };
}

// ---- categories

namespace {

struct TnCategoriasLidas {
    // Tells "not asked yet" from "asked and failed"; with Pedidas alone set, an empty list is the
    // portal's real answer.
    bool Pedidas = false, Falhou = false;
    std::vector<TnCategoriaPelvo> Itens;
};
TnUtilitario<TnCategoriasLidas> lidas;

}

bool AtualizarCategoriasPelvo()
{
    TnCategoriasLidas &categorias = CriarUtilitarios(lidas);
    try {
        categorias = {true, false, LerCategorias(ApresentarCategoriasPelvo(nDMConexao.ChaveAcessoPortal, false, false))};
    } catch (const Exception &) {
        // A failure also drops the categories read before and still counts as asked, so filling
        // the list does not ask again by itself.
        categorias = {true, true, {}};
    }
    return !categorias.Falhou;
}

class TnZovDCCategoriaPelvo : public TnDCLista {
public:
    void DepoisConfigurar(TnFormulario &) override
    {
        // Preencher may just have asked the portal when the list opened. Asking again would be a
        // second request for the same data, so then just a failure is reported; otherwise the
        // shared list may be old and is refreshed.
        if (!acabouDePedir)
            Refresh();
        else if (CriarUtilitarios(lidas).Falhou)
            Avisar();
        acabouDePedir = false;
    }

    void Refresh() override
    {
        const bool conectou = AtualizarCategoriasPelvo();
        Recarregar();
        if (!conectou)
            Avisar();
    }

protected:
    void Preencher() override
    {
        const TnCategoriasLidas &categorias = CriarUtilitarios(lidas);
        // The request writes into the object that categorias refers to, so the lines below see the
        // new result.
        if ((acabouDePedir = !categorias.Pedidas))
            AtualizarCategoriasPelvo();
        // After a failure the list is not left empty: this row offers the choice of no category,
        // with number 0, while real ones count from 1.
        if (categorias.Falhou)
            Incluir({0, SemCategoria, "Sem", "Sem", "Sem", "0"});
        for (int numero = 0; const TnCategoriaPelvo &item : categorias.Itens)
            Incluir({++numero, item.Codigo, item.Categoria, item.TipoDoc, item.Atributos.join(", "), item.ArquivoMorto ? "1" : "0"});
    }

private:
    static void Avisar()
    {
        nShowMessage("Não foi possível conectar ao Pelvo.\n"
                     "Ajuste o cadastro pelo menu: Áreas de Trabalho/Pavu/Configurações/Integração Vyk \n"
                     "Mirvane Vyk campo Endereço e no detalhe confira a Chave de Acesso");
    }

    bool acabouDePedir = false;
};

N_CLASSE(TnZovDCTipoDocumentoPelvo);
N_CLASSE(TnZovDCCategoriaPelvo);

}
