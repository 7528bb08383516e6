/*
 * Lists the currencies on the bank's page whose codes aren't registered, and registers the marked
 * ones. Executar reads the registered codes, then the page, and appends only what is new; Gravar
 * inserts one currency per marked code, however many countries share it. The list is loaded again
 * after every save and whenever the form is activated, which also takes the saved currencies out
 * of it.
 */
#include "nBlockCommand.h"
#include "nFisSfuncoesCodigos_U.h"
#include "nFormAtivavel.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilConfigParamCotacaoSiteBCB.h"
#include "nXMLDocument.h"
#include "nZovDPImportacaoBCB_U.h"
#include "nZovMoedas.h"
#include <QRegularExpression>

using namespace nZovDPImportacaoBCB_U;
using nFisSfuncoes_U::TabelaMoeda;

namespace nZovDPImportarMoedasSiteBCB_U {

/// The bank's currencies that aren't registered yet, with a row for each country that has them.
class TnZovDPImportarMoedasSiteBCB : public TnZovDPImportacaoBCB, public IFormAtivavel {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnZovDPImportacaoBCB::DepoisConfigurar(form);
        CriarTab("Moedas");
    }

    /// The person may have registered some meanwhile. What they had marked stays so.
    void FormActivate() override
    {
        // An activation in the middle of a run would empty the list that the run is filling.
        if (Executando())
            return;
        // Has to be read before Executar, which empties the list and the marks with it.
        const QStringList marcadas = Marcadas();
        Executar();
        MudarLista([&] {
            for (const QString &codigo : marcadas)
                if (nClientDataSet.Locate("CODIGO", codigo)) {
                    // Only the first row of a code gets its mark back, which is enough because
                    // saving goes by code and not by row. A code registered meanwhile is no longer
                    // found and drops out.
                    TnEdicao edicao(nClientDataSet);
                    nClientDataSet["SELECIONADO"] = 1;
                    edicao.Post();
                }
        });
    }

    void Executar() override
    {
        TnZovDPImportacaoBCB::Executar();
        LimparLista();
        ConfigurarProgresso();
        if (CancelarExecucao("Carregando informações de moedas locais! Aguarde..."))
            return;
        const auto cadastradas = ExecutarSQL("select CODIGOBCB from " + TabelaMoeda() + " order by CODIGOBCB");
        if (CancelarExecucao("Inicializando busca das informações! Aguarde..."))
            return;
        try {
            const QString pagina =
                nUtilConfigParamCotacaoSiteBCB::PegarPaginaCambioBCB("consultarTabelaMoedas.do?method=consultaTabelaMoedas");
            if (!CancelarExecucao("Carregando informações! Aguarde..."))
                MudarLista([&] { Listar(pagina, *cadastradas); });
        } catch (const Exception &erro) {
            throw Exception("Erro ao recuperar as informações. O site pode ter sofrido alterações!\nMensagem Original: " + erro.Message());
        }
    }

    void actGravarExecute() override
    {
        try {
            Gravar();
        } catch (const Exception &) {
            try {
                Executar();
            } catch (const Exception &) {
                // Why nothing was saved is what the person has to hear.
            }
            // Rethrows the error of Gravar, since the one from reloading has been dealt with in
            // the inner catch.
            throw;
        }
        // The new currencies are registered now, so this load leaves them out.
        Executar();
    }

private:
    void ConfigurarProgresso()
    {
        TnFraProgresso &progresso = Progresso();
        progresso.Recomecar();
        // Hands the person's answer back to the progress, which is where CancelarExecucao then
        // finds it.
        progresso.OnCancelar = [] { return ConfirmarCancelamento("Moedas"); };
        progresso.SetEhCircular(true);
        progresso.ConfigurarBtnCancel(true);
    }

    /// The first row of the page's table has its titles.
    void Listar(const QString &pagina, TnClientDataSet &cadastradas)
    {
        // The dot also matches line breaks, and the match is greedy: it runs from the first
        // opening tbody to the last closing one.
        static const QRegularExpression corpo("<tbody.*</tbody>",
                                              QRegularExpression::CaseInsensitiveOption | QRegularExpression::DotMatchesEverythingOption);
        // XML doesn't know the entity &nbsp; by itself, so it becomes a plain space before
        // parsing.
        const TXMLNodeList linhas = TXMLDocument(corpo.match(pagina).captured().replace("&nbsp;", " ")).DocumentElement().ChildNodes();
        for (int i = 1; i < linhas.Count(); ++i) {
            const TXMLNodeList celulas = linhas[i].ChildNodes();
            // Called only after the count of cells has been tested below.
            const auto celula = [&](int posicao) { return LimparString(celulas[posicao].Text()); };
            // The message counts from 1 and includes the title row, so the first currency is row
            // 2.
            if (celulas.Count() < 5)
                throw Exception(QString("Faltam colunas na linha %1 da tabela.").arg(i + 1));
            // Padded to three digits for the search among the registered codes and for the one
            // that is saved: "61" becomes "061".
            const QString codigo = PreencherEsquerda(celula(0), 3);
            if (!cadastradas.Locate("CODIGOBCB", codigo))
                nClientDataSet.AppendRecord({0, codigo, celula(1), celula(2), celula(3), celula(4)});
        }
    }

    /// Their codes, each once.
    QStringList Marcadas()
    {
        QStringList codigos;
        MudarLista([&] {
            nClientDataSet.ForEach([&] {
                if (Marcada())
                    codigos << nClientDataSet["CODIGO"].AsString();
            });
        });
        // A currency of several countries has a row for each, and without this it would be
        // inserted once per marked row.
        codigos.removeDuplicates();
        return codigos;
    }

    void Gravar()
    {
        ConfigurarProgresso();
        TBlockCommand comandos;
        // Asked for once and counted up in memory: with 50 as the next code, three currencies get
        // 50, 51 and 52.
        int64_t moeda = PegarProximoCodigo(TabelaMoeda(), "CODIGOMOEDA");
        for (const QString &codigo : Marcadas()) {
            // Returning here saves nothing, as the statements have only been collected so far.
            if (CancelarExecucao("Preparando SQLs de inserção! Aguarde..."))
                return;
            // Quoted daily, of the general kind.
            comandos.Add(
                "insert into " + TabelaMoeda()
                    + " (CODIGOMOEDA, NOMEMOEDA, TIPOCOTACAO, TIPOMOEDA, NUMERODECIMAL, CODIGOBCB, SIMBOLOMOEDA)"
                      " values (:MOEDA, :NOME, 1, 1, 4, :CODIGO, :SIMBOLO)",
                {moeda++, nClientDataSet.Lookup("CODIGO", codigo, "NOME"), codigo, nClientDataSet.Lookup("CODIGO", codigo, "SIMBOLO")});
        }
        // With nothing marked there is neither a transaction nor a message of success.
        if (comandos.Count() == 0)
            return;
        ProcessarComandos(comandos);
        nZovMoedas::AvisarMoedasGravadas();
        Avisar(*this, "Moedas importadas com sucesso!");
    }
};

N_CLASSE(TnZovDPImportarMoedasSiteBCB);

}
