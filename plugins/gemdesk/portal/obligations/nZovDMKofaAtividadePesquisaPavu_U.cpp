/*
 * Ties fiscal obligations to portal categories and activities, and keeps a local copy of each
 * category's dead archive flag in ARQUIVOMORTO. The flag is looked up when a link's category
 * changes and rewritten in bulk by the synchronisation, which the link's form starts from a
 * button. One activity may serve at most one active obligation; this is checked from both sides,
 * when a link is saved and when an obligation is saved as active. The title markers come from one
 * table that feeds both the field's menu and the list behind its button.
 */
#include "nBlockCommand.h"
#include "nConsultar.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nUtil.h"
#include "nUtilPelvo.h"
#include "nZovDCPelvo_U.h"

using namespace nUtilPelvo;
using namespace nZovDCPelvo_U;

namespace nZovDMKofaAtividadePesquisaPavu_U {

/// What a title can take from the document.
constexpr struct {
    // Valor is compared with a description in lower case, so an entry with a capital letter there
    // would match nothing.
    const char *Marcador, *Nome, *Valor;
} Marcadores[] = {
    {"[VENCIMENTO]", "Data de Vencimento", "data vencimento"},
    {"[COMPETENCIA]", "Data de Competência", "competência"},
    {"[IMPOSTO]", "Codigo do Imposto", "codigo imposto"},
};

/// Ties an obligation to its category on the portal and to the activity that it fulfils.
class TnZovDMKofaAtividadePesquisaPavu : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnFieldDefinicao &titulo = PegarDefinicao("DESCRICAOALTERNATIVA");
        // The button offers the markers that the chosen obligation has values for; the menu below
        // offers the whole table.
        titulo.OnButtonClick = [this](TField &) {
            const QString daPesquisa = QString("CODIGOPESQUISA = %1").arg(Campo("CODIGOPESQUISA").AsInteger());
            if (Variant marcador; Consultar("nDCPavuDescricaoAlternativa", "DICIONARIO", marcador, {daPesquisa}))
                Acrescentar(marcador.AsString());
        };
        titulo.OnMenu = [this] {
            std::vector<TnFieldDefinicao::TnItemMenu> itens;
            // Keeping a reference to the item is fine after the loop, since the table is static.
            for (const auto &item : Marcadores)
                itens.emplace_back(QString("%1 %2").arg(item.Nome, item.Marcador), [this, &item](TField &) { Acrescentar(item.Marcador); });
            return itens;
        };
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        AtualizarCategoriasPelvo();
        const QString sincronizar = "Sincronizar Categorias Configuradas Para Arquivo Morto";
        form.CriarToolButton(sincronizar, sincronizar, "Ctrl+P", [this] { Sincronizar(); }, "atualizar");
    }

    void ConfigurarAutoValor(TField *campo) override
    {
        TnDMClientDataSet::ConfigurarAutoValor(campo);
        if (!nClientDataSet.Editando() || !Trata(campo, "CATEGORIAPELVO"))
            return;
        // Only another category brings another flag: at a save the portal may be out of reach.
        if (TField &morto = Campo("ARQUIVOMORTO"); campo || morto.IsNull())
            morto = EdFindValueDataSetLookup("CATEGORIAPELVO", "ARQUIVOMORTO").AsBoolean() ? "1" : "0";
    }

    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        const Variant pesquisa = Campo("CODIGOPESQUISA").AsVariant(), atividade = Campo("CODLATIVIDADE").AsVariant();
        // This code belongs to the placeholder row that the list shows when the portal could not
        // be read. Saved, it would tie the obligation to a category that doesn't exist.
        if (Campo("CATEGORIAPELVO").AsString() == SemCategoria)
            throw EnField("CATEGORIAPELVO", "Sem conexão com o portal não há categorias para escolher.");
        if (!EdFindValueDataSetLookup("CODIGOPESQUISA", "PESQUISAATIVA").AsBoolean())
            throw EnField("CODLATIVIDADE", "A Obrigação Fiscal/Previdenciária selecionada foi Desativada!");
        // One link for each obligation. The record's own sequence is excluded, or saving a change
        // to an existing link would find itself.
        if (PegarTemRegistro("KOFAATIVIDADEPESQUISAPAVU", "CODIGOPESQUISA = :PESQUISA and SEQUENCIAPESQUISA <> :SEQUENCIA",
                             {pesquisa, Campo("SEQUENCIAPESQUISA").AsVariant()}))
            throw EnField("CODIGOPESQUISA", "Já existe configuração para essa pesquisa!");
        // An inactive obligation doesn't block its activity. If activity 5 is linked to obligation
        // 1, a link from obligation 2 to it is refused while 1 is active and accepted once 1 is
        // inactive.
        if (PegarTemRegistro("KOFAATIVIDADEPESQUISAPAVU L join PESQUISAKOFA P on P.CODIGOPESQUISA = L.CODIGOPESQUISA",
                             "L.CODLATIVIDADE = :ATIVIDADE and L.CODIGOPESQUISA <> :PESQUISA and P.PESQUISAATIVA = '1'",
                             {atividade, pesquisa}))
            throw EnField("CODLATIVIDADE", "Já existe configuração para essa atividade!");
    }

private:
    void Acrescentar(const QString &marcador)
    {
        // The dataset has to be in edit mode before the field is assigned. Trimming keeps blanks
        // from piling up when several markers are added in turn.
        nClientDataSet.Edit();
        TField &titulo = Campo("DESCRICAOALTERNATIVA");
        titulo = TemDados({}, titulo.AsString().trimmed(), " ") + marcador;
    }

    void Sincronizar()
    {
        // The synchronisation updates the table behind this dataset's back, so what was typed is
        // stored first; if that fails, nothing is synchronised.
        if (!Form()->Gravar())
            return;
        try {
            ExigirDMNovo<TnDMPowerParam>("TnZovDPSincroniaCategoriaArquivoMorto")->Executar();
        } catch (const Exception &erro) {
            throw Exception("Error na ao buscar categorias Pelvo - Arquivo Morto: " + erro.Message());
        }
        AtualizarCategoriasPelvo(); // or the next edit would bring the old flag back
        // Shows the flags that were just written to the table.
        Refresh();
    }
};

// Lists, for each obligation, the markers that its document values can fill. The whole description
// must match, apart from case: "Competência" gives [COMPETENCIA], while a longer text that merely
// contains it gives no row.
class TnDCPavuDescricaoAlternativa : public TnDCLista {
protected:
    void Preencher() override
    {
        const auto valores =
            ExecutarSQL("select CODIGOPESQUISA, SEQVALOR, DESCRICAO from PESQUISADOCUMENTOVALOR order by CODIGOPESQUISA, SEQVALOR");
        for (TnClientDataSet &valor = *valores; !valor.Eof(); valor.Next())
            for (const auto &item : Marcadores)
                if (valor["DESCRICAO"].AsString().toLower() == QString(item.Valor))
                    Incluir({valor["CODIGOPESQUISA"].AsVariant(), valor["SEQVALOR"].AsVariant(), item.Marcador});
    }
};

/// Copies from the portal which categories are dead archive.
class TnZovDPSincroniaCategoriaArquivoMorto : public TnDMPowerParam {
public:
    void Executar() override
    {
        TBlockCommand comandos;
        if (nDMConexao.ChaveAcessoPortal.isEmpty()) {
            // Without a key only the links that have no flag yet are set; flags copied earlier
            // stay.
            comandos.Add("update KOFAATIVIDADEPESQUISAPAVU set ARQUIVOMORTO = '0' where ARQUIVOMORTO is null");
            nMessageDlg("Chave de Acesso do Usuário Logado não Informada.\r\nSerá considerado as Obrigações como Não sendo Arquivo Morto.");
        } else {
            // The categories are read before the transaction starts, so a portal failure leaves
            // the table as it was. Links to a category that the portal no longer lists keep their
            // flag.
            for (const TnCategoriaPelvo &categoria : Categorias())
                comandos.Add("update KOFAATIVIDADEPESQUISAPAVU set ARQUIVOMORTO = :MORTO where CATEGORIAPELVO = :CATEGORIA",
                             {categoria.ArquivoMorto ? "1" : "0", categoria.Codigo});
        }
        try {
            comandos.ExecutarComTransacao();
        } catch (const Exception &erro) {
            throw Exception("Erro ao Aplicar Categorias de Documentos Pelvo - Arquivo Morto.\r\n" + erro.Message());
        }
        nMessageDlg("Aplicando Categorias de Documentos Pelvo - Arquivo Morto.", mtConfirmation);
    }

private:
    // The handler covers the whole function, the request as well as the reading of its answer.
    static std::vector<TnCategoriaPelvo> Categorias()
    try {
        return LerCategorias(ApresentarCategoriasPelvo(nDMConexao.ChaveAcessoPortal, false, false));
    } catch (const Exception &erro) {
        throw Exception("Erro na Sincronia de Categorias de Documentos Pelvo - Arquivo Morto.\r\n"
                        "Verifique sua chave de acesso ao Mirvane Vyk e/ou sua conexão com a internet.\r\n"
                        + erro.Message());
    }
};

/// An obligation. Whether it is active stands in a table of the task product.
class TnKofDMPESQUISA : public TnDMClientDataSet {
public:
    // The column comes from PESQUISAKOFA, so it is kept out of the update of the obligation's own
    // table and written in nDataSetProviderAfterUpdateRecord.
    void DataModuleCreate() override { Campo("PESQUISAATIVA").InUpdate = false; }
    void DepoisConfigurar(TnFormulario &) override { CriarDetalhe("TnKofDMPESQUISADOCUMENTOVALOR", "CODIGOPESQUISA"); }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // The other side of the link's check. L is this obligation's link, O another obligation's
        // link to the same activity, P tells whether that other one is active. With 1 and 2 on the
        // same activity and 2 active, 1 can be saved as inactive but not as active.
        if (Campo("PESQUISAATIVA").AsBoolean()
            && PegarTemRegistro("KOFAATIVIDADEPESQUISAPAVU L join KOFAATIVIDADEPESQUISAPAVU O on O.CODLATIVIDADE = L.CODLATIVIDADE "
                                "and O.CODIGOPESQUISA <> L.CODIGOPESQUISA join PESQUISAKOFA P on P.CODIGOPESQUISA = O.CODIGOPESQUISA",
                                "L.CODIGOPESQUISA = :PESQUISA and P.PESQUISAATIVA = '1'", {Campo("CODIGOPESQUISA").AsVariant()}))
            throw EnField("PESQUISAATIVA", "A atividade desta obrigação já está ligada a outra obrigação ativa!");
    }

protected:
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        const Variant pesquisa = linha.NewValue("CODIGOPESQUISA");
        // The obligation may have no row in PESQUISAKOFA yet, hence an insert or an update in one
        // statement.
        if (linha.Kind != ukDelete)
            ExecutarSQLDireto("update or insert into PESQUISAKOFA (CODIGOPESQUISA, PESQUISAATIVA) values (:PESQUISA, :ATIVA)",
                              {pesquisa, linha.NewValue("PESQUISAATIVA")});
        else
            for (const char *tabela : {"KOFAATIVIDADEPESQUISAPAVU", "PESQUISADOCUMENTOVALOR", "PESQUISAKOFA"})
                LimpaRegistro(tabela, "CODIGOPESQUISA = :PESQUISA", {pesquisa});
    }
};

N_CLASSE(TnZovDMKofaAtividadePesquisaPavu);
N_CLASSE(TnDCPavuDescricaoAlternativa);
N_CLASSE(TnZovDPSincroniaCategoriaArquivoMorto);
N_CLASSE(TnKofDMPESQUISA);

}
