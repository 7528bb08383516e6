// The upkeep of products: doubles are merged, unused ones go, classifications and accounts are rewritten.
#include "nDateUtil.h"
#include "nRegistrosEmUso.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilMascara.h"
#include "nZovManutencao.h"

namespace nZovDPProdutos_U {

using namespace nZovManutencao;

// The order of the values to bind follows from this: the company first, then the product.
// DoProduto is built from DaEmpresa, which therefore has to be declared ahead of it.
const QString DaEmpresa = "CODIGOEMPRESA = :EMPRESA", DoProduto = DaEmpresa + " and CODIGOPRODUTO = :PRODUTO";

/// Works on the products company by company, each in a transaction of its own: one that fails doesn't stop the others.
class TnDPPorEmpresa : public TnDMPowerParam {
public:
    void DataModuleCreate() override { MsgExibir = true; }

protected:
    using TnResultado = std::pair<TnTipoMensagem, QString>;
    // Does the work for one company inside the transaction opened by ProcessarEmpresas, and
    // returns the closing message. To have a company's changes dropped, it has to throw; a
    // returned warning is still committed.
    virtual TnResultado Processar(int64_t empresa) = 0;

    void ProcessarEmpresas(TnClientDataSet &empresas)
    {
        if (empresas.IsEmpty())
            return Msg(ntMsgAviso, "Não possui nenhuma empresa cadastrada.");
        const TnTempo inicio = TempoInicio();
        Progresso().MostrarMultiplo();
        Progresso().ConfigurarProgressoTotal(empresas);
        for (empresas.First(); !empresas.Eof(); empresas.Next()) {
            try {
                // Lives inside the try block, so an exception leaves it without a commit before
                // the error is reported and the next company begins.
                TnTransacao transacao;
                const auto [tipo, texto] = Processar(empresas["CODIGOEMPRESA"].AsInteger());
                // Comes before the message, so that no success is reported for a commit that
                // fails.
                transacao.Commit();
                Msg(tipo, RotuloEmpresa(empresas) + texto);
            } catch (const Exception &erro) {
                Msg(ntMsgErro, RotuloEmpresa(empresas) + "Erro ocorrido na atualização dos produtos. " + erro.Message());
            }
            // Stands outside the try block, so that companies that failed move the progress on
            // too.
            Progresso().IncProgressoTotal();
        }
        // Also needed when some companies failed, as the others have been committed.
        ProdutosMudaram();
        Msg(ntMsgAviso, "Tempo decorrido: " + TempoFinal(inicio));
    }
};

// Merges products of a company that have the same description, and if wanted the same group and
// unit. Duplicados finds the groups, and Processar redirects the doubles to the product that
// stays.
class TnZovDPProdutoDuplicadoEmp : public TnDPPorEmpresa {
public:
    void Executar() override
    {
        if (!Confirma("Deseja realmente efetuar a limpeza dos produtos duplicados desta(s) empresa(s)?\r\n"
                      "Observação: O movimento destes produtos duplicados serão transferidos automaticamente para o produto remanecente."))
            return;
        // Set up once and used for all the companies; Processar clears its exchanges and its
        // filter before each round.
        tabelas.emplace().AddEntityByTable("PRODUTO", true);
        // The product that stays may already have a row where a double's row is to go. The
        // starting quantities are then added, so 10 and 5 become 15.
        tabelas->SomarNaColisao("PRODUTOESTOQUE", {"QTDEESTOQUEINICIAL"});
        // Inventory entries have a handler of their own for the same kind of collision.
        tabelas->ProcurarEntity("LCTOINV")->OnKeyViolation = SomarInventario;
        // The list of companies is a temporary that lives until the call has returned, so
        // ProcessarEmpresas may use it but not keep it.
        ProcessarEmpresas(*LerEmpresas(Param("pCodigoEmpresa").AsString()));
    }

private:
    /// The first product of each description, followed by its doubles.
    std::vector<std::vector<int64_t>> Duplicados(int64_t empresa)
    {
        Progresso().ConfigurarProgressoParcial(0, 0, "Carregando os produtos duplicados da empresa.");
        // Both comparisons are on unless the parameters switch them off.
        const bool porGrupo = Param("pConsiderarContaGrupo").AsBoolean(true), porUnidade = Param("pConsiderarUnidade").AsBoolean(true);
        // Products without a description are left out, or they would all count as equal. Within
        // the same spelling the highest code comes first, and the first of a group is the one that
        // stays.
        const auto produtos = ExecutarSQL("select CODIGOPRODUTO, DESCRPRODUTO, CODIGOGRUPOPRODUTO, UNIDADEMEDIDA from PRODUTO where "
                                              + DaEmpresa + " and DESCRPRODUTO <> '' order by DESCRPRODUTO, CODIGOPRODUTO desc",
                                          {empresa});
        std::map<QStringList, std::vector<int64_t>> iguais;
        for (; !produtos->Eof(); produtos->Next()) {
            // A comparison that is switched off gives the same empty text for each product and so
            // doesn't separate them. Upper case makes Parafuso and PARAFUSO equal.
            const auto texto = [&](int coluna, bool conta) { return conta ? produtos->Fields(coluna).AsString().toUpper() : QString(); };
            iguais[{texto(1, true), texto(2, porGrupo), texto(3, porUnidade)}].push_back(produtos->Fields(0).AsInteger());
        }
        std::vector<std::vector<int64_t>> grupos;
        // A description that occurs once has no double; the groups returned have at least two
        // codes, on which Processar relies.
        for (const auto &[comparados, codigos] : iguais)
            if (codigos.size() > 1)
                grupos.push_back(codigos);
        return grupos;
    }

    TnResultado Processar(int64_t empresa) override
    {
        auto grupos = Duplicados(empresa);
        if (grupos.empty())
            return {ntMsgInformacao, "Não existe nenhum produto duplicado nesta empresa."};
        Progresso().ConfigurarProgressoParcial(0, 0, "Excluindo os produtos duplicados da empresa.");
        int excluidos = 0;
        std::map<QString, int64_t> descartadas;
        while (!grupos.empty()) { // one double of every product at a time
            tabelas->Clear();
            tabelas->SetarValorFiltro("CODIGOEMPRESA", empresa, empresa);
            for (std::vector<int64_t> &codigos : grupos) {
                // With the codes 9, 7 and 4, the first round turns 4 into 9 and the second 7 into
                // 9. No round thus sends two doubles of one group to the same target.
                tabelas->SetarTroca({empresa, codigos.back()}, {empresa, codigos.front()});
                codigos.pop_back();
                ++excluidos;
            }
            tabelas->Executar(false);
            // Collected after each round, ahead of the next Clear, so that the report covers the
            // company's rounds together.
            for (const auto &[tabela, quantas] : tabelas->Descartadas())
                descartadas[tabela] += quantas;
            // A group with one code left has just the product that stays. Dropping it here ends
            // the loop and keeps front and back from being the same product.
            std::erase_if(grupos, [](const auto &codigos) { return codigos.size() == 1; });
        }
        ContarDescartadas(*this, descartadas);
        return {ntMsgConfirmacao, QString("Foram excluídos %1 produtos desta empresa.").arg(excluidos)};
    }

    // Has a value from Executar on; Processar and its rounds use it without asking.
    std::optional<TnCopiarTabelas> tabelas;
};
N_CLASSE(TnZovDPProdutoDuplicadoEmp);

// Deletes the products of one company that no other record uses. What is in use is found out
// first, then the user is asked, and after that the products are deleted one by one.
class TnZovDPLimparProduto : public TnDMPowerParam {
public:
    void DataModuleCreate() override { MsgTreeExibir = true; }

    void Executar() override
    {
        const TnTempo inicio = TempoInicio();
        const QStringList excluidos = Limpar(Param("pCodigoEmpresa").AsInteger(), Param("pCategoria").AsInteger());
        ProdutosMudaram();
        // The total comes first in the tree, as the deleted products are hung below it.
        TnTreeNode &total = excluidos.isEmpty()
            ? MsgTree(ntMsgInformacao, "Não há Itens/Serviços sem movimentação")
            : MsgTree(ntMsgConfirmacao, QString("Produtos/Serviços Excluídos : %1").arg(excluidos.size()));
        for (const QString &linha : excluidos)
            MsgTree(ntMsgConfirmacao, linha, &total);
        MsgTree(ntMsgAviso, "Tempo decorrido: " + TempoFinal(inicio));
    }

private:
    QStringList Limpar(int64_t empresa, int64_t grupo)
    {
        const TnGrafoTabelas grafo;
        ExigirForaDoArquivoMorto(grafo, "PRODUTO", {empresa});
        // Limited to the company that is being worked on, like the query of products below.
        const TnRegistrosEmUso usados(grafo, "PRODUTO", TnRegistrosEmUso::NaoContam, empresa);
        // A group of 0 adds no condition, so the products of every group are looked at.
        const auto produtos =
            ExecutarSQL(QString("select CODIGOEMPRESA, CODIGOPRODUTO, DESCRPRODUTO from PRODUTO where %1%2 order by CODIGOPRODUTO")
                            .arg(DaEmpresa, grupo ? QString(" and CODIGOGRUPOPRODUTO = %1").arg(grupo) : QString()),
                        {empresa});
        int semMovimento = 0;
        // Counted ahead of the deletion, so that the question can name the number.
        produtos->ForEach([&] { semMovimento += !usados.Tem(*produtos); });
        // A run without a form has nobody to answer and goes on unasked; with nothing to delete
        // the question is dropped as well.
        if (Form() && semMovimento > 0
            && !Confirma(QString("Produtos e serviços sem movimento: %1. Excluí-los? Esta operação é irreversível.").arg(semMovimento)))
            Abort();
        // The count has run through the data set, and the loop below starts from the current
        // record.
        produtos->First();
        Progresso().ConfigurarProgressoTotal(*produtos, "Limpando Itens/Serviços sem movimentação");
        QStringList excluidos;
        TnTransacoesJuntas juntas;
        for (; !produtos->Eof(); produtos->Next()) {
            juntas.Proxima();
            Progresso().IncProgressoTotal();
            const int64_t codigo = (*produtos)["CODIGOPRODUTO"].AsInteger();
            try {
                // A product is listed just when a row really went. The code is filled up to six
                // places, so 42 appears with four spaces before it and the descriptions line up.
                if (!usados.Tem(*produtos) && LimpaRegistro("PRODUTO", DoProduto, {empresa, codigo}) > 0)
                    excluidos << PreencherEsquerda(QString::number(codigo), 6, ' ') + "- " + (*produtos)["DESCRPRODUTO"].AsString();
            } catch (const EDatabaseError &erro) {
                // The product then stays and the loop goes on with the next; other errors end the
                // run before Concluir.
                if (erro.Erro != EDatabaseError::ChaveEstrangeira) // else it has got a movement meanwhile
                    throw;
            }
        }
        juntas.Concluir();
        return excluidos;
    }
};
N_CLASSE(TnZovDPLimparProduto);

// Rewrites the classification of the products in the mask that the company has configured.
class TnZovDPAlterarClassifFiscal : public TnDPPorEmpresa {
public:
    void Executar() override
    {
        if (!Confirma("Deseja realmente efetuar a correção da classificação fiscal de cada produto desta(s) empresa(s)?"))
            return;
        // The condition that is always true lets the company filter be appended as a further
        // condition, or be empty.
        ProcessarEmpresas(*ExecutarSQL("select CODIGOEMPRESA, NOMEEMPRESA from EMPRESA join CFGEMPRESAGEM using (CODIGOEMPRESA) where 0 = 0"
                                       + FiltroInclusion("CODIGOEMPRESA", Param("pCodigoEmpresa").AsString()) + " order by 1"));
    }

private:
    TnResultado Processar(int64_t empresa) override
    {
        // Two columns are read at once: index 0 is the mask, index 1 the setting for the book.
        const Variant opcoes = PegarValorCampo("CFGEMPRESAGEM", "MASCCLASSIFFISCALPROD, LIVROMODELO7", DaEmpresa, {empresa});
        if (opcoes[1].AsString() == "0")
            return {ntMsgAviso, "Esta empresa não utiliza o livro modelo 7."};
        // Thrown and not returned, so that the base class reports it as an error of this company
        // and goes on with the next.
        if (!opcoes[0].AsString().contains('9')) // every classification would be lost
            throw Exception("A máscara da classificação fiscal não tem dígitos.");
        const auto produtos = ExecutarSQL("select CODIGOPRODUTO, CODIGONCM from PRODUTO where " + DaEmpresa, {empresa});
        if (produtos->IsEmpty())
            return {ntMsgInformacao, "Não existe nenhum produto nesta empresa."};
        // Punctuation is stripped before the mask is applied, so a classification stored in an
        // older pattern ends up in the present one.
        for (; !produtos->Eof(); produtos->Next())
            UpDateValorCampo("PRODUTO", "CODIGONCM",
                             FormatarClassFiscal(opcoes[0].AsString(), LimparStrToInteger(produtos->Fields(1).AsString(), "0")), DoProduto,
                             {empresa, produtos->Fields(0).AsInteger()});
        // The number is that of the products gone through, including those whose classification
        // was right already.
        return {ntMsgConfirmacao,
                QString("Foi corrigido a classificação fiscal de %1 produto(s) desta empresa.").arg(produtos->RecordCount())};
    }
};
N_CLASSE(TnZovDPAlterarClassifFiscal);

// Replaces one account by another in the products of a company that meet the filters. The input is
// checked completely before the user is asked, and the change is a single update.
class TnZovDPAlterarCampoProduto : public TnDMPowerParam {
public:
    void DataModuleCreate() override { MsgExibir = true; }

    void Executar() override
    {
        // Filtros leaves out a company of 0, and the update would then reach the products of all
        // companies.
        if (Param("pCodigoEmpresa").AsInteger() == 0)
            throw EnParam("pCodigoEmpresa", "Código da empresa inválido.");
        // Two blank fields are equal as well, so at least one account has to be given.
        if (Texto("pValorAtual").compare(Texto("pValorNovo"), Qt::CaseInsensitive) == 0)
            throw EnParam("pValorAtual", "O valor atual deve diferir do novo valor.");
        // A blank field becomes null: as the new value it takes the account away from the
        // products, and the check of the chart of accounts below is skipped.
        const Variant atual = Conta("pValorAtual"), nova = Conta("pValorNovo");
        // The account must exist in this company and not be of type 1. An account without a type
        // is treated as type 2 and accepted.
        if (!nova.IsNull()
            && !PegarTemRegistro("PLANOESPEC", "CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA and coalesce(TIPOCONTA, 2) <> 1",
                                 {Param("pCodigoEmpresa").AsInteger(), nova}))
            throw EnParam("pValorNovo", "O plano de contas da empresa não tem esta conta analítica.");
        if (!Confirma("Deseja realmente efetuar a alteração dos produtos?"))
            return;
        // The comparison with the old account has to stand first, because what Filtros returns
        // begins with "and".
        const int64_t alterados = UpDateValorCampo("PRODUTO", "CONTACTB", nova, ValorParaSQL("CONTACTB", "=", atual) + Filtros());
        ProdutosMudaram();
        if (alterados > 0)
            Msg(ntMsgConfirmacao, QString("Foram alterados %1 registros.").arg(alterados));
        else
            Msg(ntMsgAviso, "Não foi encontrado lançamentos com esses filtros!");
    }

private:
    QString Texto(const char *parametro) const { return Trim(Param(parametro).AsString()); }
    // Gives null for a blank field and the number for a valid one. Other text raises an error that
    // names the parameter, so that it can be pointed out to the user.
    Variant Conta(const char *parametro) const
    {
        int64_t conta = 0;
        if (Texto(parametro).isEmpty())
            return {};
        if (!TryStrToInt(Texto(parametro), conta))
            throw EnParam(parametro, "Informe o código da conta contábil.");
        return conta;
    }

    QString Filtros() const
    {
        // Each row holds the parameter, the column and the operator; a further filter needs just a
        // further row.
        constexpr const char *Limites[][3] = {{"pCodigoEmpresa", "CODIGOEMPRESA", "="},      {"pContaGrupo", "CODIGOGRUPOPRODUTO", "="},
                                              {"pTipoItem", "INDICADORTIPO", "="},           {"pCodigoProdutoIni", "CODIGOPRODUTO", ">="},
                                              {"pCodigoProdutoFim", "CODIGOPRODUTO", "<="},  {"pReferenProdutoIni", "REFERENPRODUTO", ">="},
                                              {"pReferenProdutoFim", "REFERENPRODUTO", "<="}};
        QString condicao;
        // Text filters count when they aren't empty, numbers when they are above 0. A first
        // product of 100 with a last one of 0 thus sets a lower limit and no upper one.
        for (const auto &[parametro, coluna, operador] : Limites)
            if (const TField &campo = Campo(parametro); campo.DataType == ftString ? !campo.AsString().isEmpty() : campo.AsInteger() > 0)
                condicao += " and " + ValorParaSQL(coluna, operador, campo.AsVariant());
        return condicao;
    }
};
N_CLASSE(TnZovDPAlterarCampoProduto);

}
