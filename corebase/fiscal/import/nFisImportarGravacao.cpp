// The write: all datasets in one transaction, row by row.
#include "nDateUtil.h"
#include "nFisDPImportarLctoFis_U.h"
#include "nFisImportarLinha.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilPessoa_U.h"
#include "nUtilProduto_U.h"
#include <QRandomGenerator>
#include <QScopeGuard>
#include <unordered_set>

using namespace nUtilPessoa_U;

namespace nFisDPImportarLctoFis_U {

namespace {

// Counts all tries of a row, the first included: a key violation that nothing else settles is
// retried after tries 1 to 4 and refused after the fifth.
constexpr int Tentativas = 5;
constexpr const char *Cancelados = "Todos os registros foram cancelados.";

/// Columns that hold 30/12/1899 where there is no date.
const QStringList DatasSemNulo{"LCTOFISENTRETIDO.DATAIRRF", "LCTOFISENTRETIDO.DATAPGTOPISCOFINSCSLL",
                               "LCTOFISSAIRETIDOPAGAMENTO.DATAPAGAMENTO"};
/// The datasets that count as rows to write, beside those of documents.
const QStringList Contados{"cdsProduto",
                           "cdsCentroCusto",
                           "cdsImpressoraFiscal",
                           "cdsRelacProdutoFornec",
                           "cdsLucroOperAtiviMobUnidVend",
                           "cdsLucroRealOperAtiviMobUnidVend",
                           "cdsLucroPresIncorpImobRet",
                           "cdsEFDF100DemaisDoc",
                           "cdsProcesReferenc"};

// Goes by the caption, so cdsLctoFisEnt and cdsLctoFisSaiCFOP match but cdsLctoBem does not. A new
// dataset whose caption contains this text is counted and written as part of documents without
// further registration.
bool EhDeDocumento(const TnClientDataSet &dados) { return dados.Caption.contains("cdsLctoFis", Qt::CaseInsensitive); }

bool Violou(const std::exception &erro, const char *indice)
{
    // The cast yields null for other kinds of exception, which then count as no violation of the
    // index.
    const auto *recusa = dynamic_cast<const EDatabaseError *>(&erro);
    return recusa && recusa->Objeto.compare(indice, Qt::CaseInsensitive) == 0;
}

void GravarTXT(TnClientDataSet &dados)
{
    QStringList linhas;
    // Takes the function that turns a field into text, so the heading and the rows walk the fields
    // in the same order and the columns line up.
    const auto linha = [&](auto texto) {
        QStringList colunas;
        for (int i = 0; i < dados.FieldCount(); ++i)
            colunas << texto(dados.Fields(i));
        linhas << colunas.join(u'\t');
    };
    linha([](const TField &campo) { return campo.FieldName; });
    dados.ForEach([&] { linha([](const TField &campo) { return campo.AsString(); }); });
    GravarArquivo(linhas.join("\r\n"), PegarDirTemp() + dados.Caption + ".txt");
}

/// The products that everybody shares have not heard of those that were written.
void AvisarProdutos(TnClientDataSet &gravados)
{
    // Runs only after the commit, so products of a cancelled import do not reach the shared list.
    // Rows of a company other than the list's are passed over; for the rest a refresh is tried
    // first, and an insert follows if the list did not have the reference.
    auto &produtos = nUtilProduto_U::ControleProduto();
    if (TemLinhas(gravados))
        gravados.ForEach([&] {
            // Read from the dataset after the write, so a reference that TratarErroBanco had to
            // replace arrives here in its new form.
            const QString referencia = gravados["REFERENPRODUTO"].AsString();
            if (gravados["CODIGOEMPRESA"].AsInteger() == produtos.CodigoEmpresa() && !produtos.AtualizarRegistro(referencia))
                produtos.InserirRegisro(referencia);
        });
}

}

// ---- before the transaction

void TnFisDPImportarLctoFis::CriarSQLInsert(const QString &tabela, TnSQLDataSet &incluir, const QString &filtro,
                                            const QStringList &alteraveis, TnSQLDataSet *alterar)
{
    // An insert prepared in an earlier run is used again. With an update to build, both commands
    // are made anew, since the list of alterable columns may have changed in the meantime.
    if (incluir.Prepared() && !alterar)
        return;
    // Only the column names of the result are used. Their order matters: GravarLinha fills the
    // parameters by position, so a dataset's fields must stand in the order of the table's
    // columns.
    const auto estrutura = ExecutarSQL(QString("select * from %1 %2").arg(tabela, filtro));
    const QStringList chave = alterar ? nDMConexao.PegarChavePrimaria(tabela) : QStringList();
    QStringList colunas, valores, mudancas, condicao;
    for (int i = 0; i < estrutura->FieldCount(); ++i) {
        const QString &coluna = estrutura->Fields(i).FieldName;
        colunas << coluna;
        // The table's name is part of the test. LCTOFISENTRETIDO.DATAIRRF becomes
        // coalesce(:DATAIRRF, DATE '1899-12-30'), while a column of the same name elsewhere stays
        // a plain parameter.
        valores << (InStrArray(tabela + u'.' + coluna, DatasSemNulo) ? QString("coalesce(:%1, DATE '1899-12-30')") : ":%1").arg(coluna);
        // Key columns go to the where and alterable ones to the set; a column in both lists counts
        // as key. With key K and alterable A, the result is "update T set A=:A where K=:K", and
        // the other columns keep what the database has.
        if (InStrArray(coluna, chave))
            condicao << coluna + "=:" + coluna;
        else if (InStrArray(coluna, alteraveis))
            mudancas << coluna + "=:" + coluna;
    }
    incluir.Preparar(QString("insert into %1 (%2) values (%3)").arg(tabela, colunas.join(u','), valores.join(u',')));
    // Without an alterable column the set would be empty and the statement invalid, so none is
    // prepared.
    if (alterar && !mudancas.isEmpty())
        alterar->Preparar(QString("update %1 set %2 where %3").arg(tabela, mudancas.join(u','), condicao.join(" and ")));
}

void TnFisDPImportarLctoFis::PrepararSQLs()
{
    for (TnTabelaImportada *dados : tabelas) {
        if (dados->Tabela.isEmpty() || !dados->Active() || (dados->Quando == ComSPED && !PossuiSPED))
            continue;
        // A pending edit is settled and the range lifted first, so that the test for emptiness
        // sees the whole dataset. Empty datasets cost no query.
        dados->CheckBrowseMode();
        dados->CancelRange();
        // Products alone get a second command, because only their rows may ask for an update
        // instead of an insert.
        if (!dados->IsEmpty())
            CriarSQLInsert(dados->Tabela, dados->Sql, SemLinhas, AlterarProdutoCampos, dados == &cdsProduto ? &sqlProdutoUpd : nullptr);
    }
}

// Deletes the parts whose document has no header. With header keys 0, 7 and 9, parts with key 7
// stay, while those with 0 or 8 go. Without a single header row the parts are left untouched.
void TnFisDPImportarLctoFis::RemoverOrfaos(const TnLado &lado, const std::vector<TnClientDataSet *> &filhas, TnClientDataSet &complementos)
{
    if (!TemLinhas(lado.Cabecalho))
        return;
    std::unordered_set<int64_t> chaves;
    lado.Cabecalho.ForEach([&, &chave = lado.Cabecalho[lado.CampoChave]] { chaves.insert(chave.AsInteger()); });
    // Key 0 stands for no key, so it must not vouch for parts that were never given one.
    chaves.erase(0);
    for (TnClientDataSet *dados : filhas) {
        if (!TemLinhas(*dados))
            continue;
        const TField &chave = (*dados)[lado.CampoChave];
        std::vector<TnClientDataSet::TBookmark> soltas;
        dados->ForEach([&] {
            // A complement needs an operation as well: with 0 there it goes even if its header
            // exists.
            if (!chaves.contains(chave.AsInteger()) || (dados == &complementos && complementos["CODIGOOPERACAOFIS"].AsInteger() == 0))
                soltas.push_back(dados->GetBookmark());
        });
        // The rows were only marked during the walk and are deleted now, since deleting inside
        // ForEach would disturb the walk.
        for (const auto marca : soltas) {
            dados->GotoBookmark(marca);
            // The instalments are not among the lists passed in, and finding them takes the
            // duplicate's row, so they go before it does.
            if (dados == &lado.Duplicatas)
                RemoverParcelas(lado, *dados);
            dados->Delete();
        }
    }
}

void TnFisDPImportarLctoFis::ValidarRegistroCabecalho()
{
    // The complements are passed twice, once as a part like the others and once to have their
    // operation checked.
    RemoverOrfaos(entradas,
                  {&cdsLctoFisEntCFOP, &cdsLctoFisEntPisCofins, &cdsLctoFisEntSubTribut, &cdsLctoFisEntProduto, &cdsLctoFisEntCompl,
                   &cdsLctoFisEntDuplicata},
                  cdsLctoFisEntCompl);
    RemoverOrfaos(saidas,
                  {&cdsLctoFisSaiCFOP, &cdsLctoFisSaiProduto, &cdsLctoFisSaiPisCofins, &cdsLctoFisSaiSubTribut, &cdsLctoFisSaiConFrete,
                   &cdsLctoFisSaiCompl, &cdsLctoFisSaiRetido, &cdsLctoFisSaiRetidoPagamento, &cdsLctoFisSaiDetPessoaCupom,
                   &cdsLctoFisSaiDuplicata},
                  cdsLctoFisSaiCompl);
}

int64_t TnFisDPImportarLctoFis::ContarRegistros() const
{
    // People are kept outside the datasets, so their number is the starting point. The total sizes
    // the progress bar; datasets that are neither documents nor in Contados are written without
    // being counted.
    int64_t total = ControlePessoa().TotalRegistrosGravar;
    for (const TnTabelaImportada *dados : tabelas)
        if (dados->Active() && (EhDeDocumento(*dados) || InStrArray(dados->Caption, Contados)))
            total += dados->RecordCount();
    return total;
}

void TnFisDPImportarLctoFis::TrocaChave(TnClientDataSet &dados)
{
    // Each row is renumbered once, also when its new key is another pair's old one.
    std::map<int64_t, int64_t> novas;
    // If an old key occurs in two pairs, emplace keeps the first. With the pairs 5 to 8 and 8 to
    // 9, the row with 5 ends at 8 and the one with 8 at 9; applying pair after pair would take the
    // first on to 9.
    cdsChave.ForEach([&] { novas.emplace(cdsChave["ChaveOld"].AsInteger(), cdsChave["ChaveNew"].AsInteger()); });
    // Rows hidden by a filter would keep their old key.
    RemoverFiltrosCDS(dados);
    for (const auto marca : Marcas(dados)) {
        dados.GotoBookmark(marca);
        // The key is taken by position, so it must be the dataset's second field.
        if (const auto nova = novas.find(dados.Fields(1).AsInteger()); nova != novas.end()) {
            TnEdicao edicao(dados);
            dados.Fields(1) = nova->second;
            edicao.Post();
        }
    }
    dados.First();
}

// ---- the transaction

TnTotalizacaoCDSGravArray TnFisDPImportarLctoFis::GravarRegistrosBD(bool mostrarMensagens)
{
    // Commands are prepared and orphans removed before the count, so that the total does not
    // include rows that are about to go.
    PrepararSQLs();
    ValidarRegistroCabecalho();
    // Inside a running import its progress window is borrowed; otherwise one is created that lives
    // as long as this call.
    const auto proprio = Executando() ? nullptr : CriarProgresso();
    progressoGravacao = proprio ? proprio.get() : &Progresso();
    // Declared after the window's owner, the guard runs before it is destroyed, so the member
    // pointer is not left pointing at a dead object, whichever way the method is left.
    const auto terminar = qScopeGuard([this] {
        progressoGravacao = nullptr;
        ItemPai = nullptr;
    });
    progressoGravacao->MostrarMultiplo();
    progressoGravacao->SetEhCircular(false);
    progressoGravacao->ConfigurarProgressoTotal(0, 1, "Gravando...");
    Passo("Calculando total de registros");
    TotalRegistroDB = ContarRegistros();

    TnTotalizacaoCDSGravArray resultado{.ItemEstab = ItemEstab};
    // Work that is still open is committed first, so that cancelling the import does not take it
    // along.
    nDMConexao.CommitAll();
    bool gravou = false;
    {
        // The inner block ends the transaction before any closing message is shown. Leaving it
        // without Commit is how everything is cancelled.
        TnTransacao transacao;
        try {
            if (TotalRegistroDB != 0)
                progressoGravacao->ConfigurarProgressoParcial(0, int(TotalRegistroDB));
            GravarTudo(mostrarMensagens, resultado.ArrayTotais);
            // A refused row does not stop the write, so the decision falls here, after the rows
            // have been tried. With PermitirErro the accepted ones are kept; otherwise one error
            // cancels them all.
            if (PermitirErro || !TemErro) {
                transacao.Commit();
                gravou = true;
            }
        } catch (const std::exception &erro) {
            // An exception that gets this far cancels the import even with PermitirErro, as the
            // commit has been skipped.
            RegistrarErro(MensagemDe(erro));
        }
    }
    if (gravou) {
        Concluir(mostrarMensagens);
        return resultado;
    }
    // The totals gathered so far stay in the result although their rows were not kept; the message
    // is what marks them as cancelled.
    resultado.Mensagem = Cancelados;
    if (mostrarMensagens)
        MsgTree(ntMsgErro, Cancelados, ItemEstab);
    return resultado;
}

void TnFisDPImportarLctoFis::Concluir(bool mostrar)
{
    AvisarProdutos(cdsProduto);
    // An unattended job that found no file is told so even when messages are off, and this warning
    // takes the place of the success message.
    if (EhExecutorJobs() && !TemArquivoNaPasta && TipoLocal == nConfigParam_U::TpVariosArquivos)
        MsgTree(ntMsgAviso, "A pasta informada não possui arquivos para importação. Por gentileza verificar.", ItemEstab);
    else if (mostrar && EhMostrarMsgSucesso)
        MsgTree(ntMsgConfirmacao,
                TemErro ? "Integração concluída com erros! Os demais registros foram gravados."
                        : "Integração concluída! Todos os registros foram gravados com sucesso!",
                ItemEstab);
}

void TnFisDPImportarLctoFis::GravarTudo(bool mostrar, std::vector<TnTotalizacaoCDSGrav> &totais)
{
    // Lives for the whole write, so a new key given to a header is still known when its parts
    // follow. Each entry names the dataset, its key columns and the one column that may be
    // renumbered.
    TControleTrocaChave chaves;
    chaves.AdicionarControleChaveTrocada("cdsLctoFisEnt", "CODIGOEMPRESA;CHAVELCTOFISENT", "CHAVELCTOFISENT");
    chaves.AdicionarControleChaveTrocada("cdsLctoFisSai", "CODIGOEMPRESA;CHAVELCTOFISSAI", "CHAVELCTOFISSAI");
    chaves.AdicionarControleChaveTrocada("cdsLctoFisEntRetido", "CODIGOEMPRESA;CHAVELCTOFISENTRETIDO", "CHAVELCTOFISENTRETIDO");
    chaves.AdicionarControleChaveTrocada("cdsLctoBem", "CODIGOEMPRESA;CODIGOESTAB;CHAVELCTOBEM", "CHAVELCTOBEM");
    // For duplicates the last column of the key is the one to renumber: of "A;B;C", section
    // returns "C".
    for (const TnLado *lado : {&entradas, &saidas})
        chaves.AdicionarControleChaveTrocada(lado->Duplicatas.Caption, lado->ChaveDuplicata, lado->ChaveDuplicata.section(';', -1));
    // Datasets meant for SPED are skipped without it, as in PrepararSQLs, which has prepared no
    // insert for them. An empty dataset still adds a blank total.
    const auto gravar = [&](std::initializer_list<TnTabelaImportada *> lista, TControleTrocaChave *controle = nullptr) {
        for (TnTabelaImportada *dados : lista)
            if (PossuiSPED || dados->Quando != ComSPED)
                totais.push_back(ProcessarCDS(*dados, dados->Sql, mostrar, controle));
    };

    // Earlier entries go before the new rows arrive, and inside the transaction, so that a
    // cancelled import does not lose them.
    DeletarLctosAnteriores();
    const TnUtilPessoa &pessoas = ControlePessoa();
    // Also called when there are errors but no people to write, since this is where those errors
    // are registered.
    if (pessoas.TotalRegistrosGravar > 0 || !pessoas.ListaErrosPessoa.isEmpty())
        totais.push_back(GravarPessoaBanco(mostrar));
    if (pessoas.TotalRegistrosGravar0175 > 0)
        totais.push_back({"SPEDFIS0175", pessoas.TotalRegistrosGravar0175, pessoas.TotalRegistrosGravados0175});
    gravar({&cdsProduto});
    // May change which relations remain, hence the check for rows comes after it.
    IgnorarRelacoes();
    if (TemLinhas(cdsRelacProdutoFornec))
        gravar({&cdsRelacProdutoFornec});
    gravar({&cdsCentroCusto});
    gravar({&cdsLctoBem}, &chaves);
    gravar({&cdsImpressoraFiscal, &cdsSPEDFis0450, &cdsSPEDFis0460, &cdsSPEDFIS0205, &cdsProcesReferenc, &cdsUnidadeImobiliaria,
            &cdsUnidadeImobVendida, &cdsUnidadeImobCustoInc, &cdsUnidadeImobCustoOrc, &cdsLucroPresIncorpImobRet, &cdsEFDF100DemaisDoc});
    // The order of tabelas counts: a header has to come before its parts, or they would be written
    // before its final key is known.
    for (TnTabelaImportada *dados : tabelas)
        if (EhDeDocumento(*dados) && TemLinhas(*dados))
            gravar({dados}, &chaves);
    // These last steps are still part of the transaction, so a failure in one of them cancels the
    // rows too.
    DeletarAnterioresUnidadeMobiliaria();
    DesatualizarApuracoes();
    DepoisGravarRegistroBD();
}

TnTotalizacaoCDSGrav TnFisDPImportarLctoFis::GravarPessoaBanco(bool mostrar)
{
    // Writes nothing itself: ControlePessoa has the counts and errors, which are passed on here to
    // the error list, the message tree and the total.
    const TnUtilPessoa &pessoas = ControlePessoa();
    for (const QString &erro : pessoas.ListaErrosPessoa)
        RegistrarErro(erro);
    if (mostrar) {
        TnTreeNode &item = MsgTree(ntMsgConfirmacao, "Registros para Pessoa", ItemEstab);
        MsgTree(ntMsgInformacao, QString("Total de Registros para Gravação: %1").arg(pessoas.TotalRegistrosGravar), &item);
        MsgTree(ntMsgConfirmacao, QString("Total de Registros Gravados: %1").arg(pessoas.TotalRegistrosGravados), &item);
    }
    return {"Pessoa", pessoas.TotalRegistrosGravar, pessoas.TotalRegistrosGravados};
}

TnTotalizacaoCDSGrav TnFisDPImportarLctoFis::ProcessarCDS(TnClientDataSet &dados, TnSQLDataSet &comando, bool mostrar,
                                                          TControleTrocaChave *chaves)
{
    if (!TemLinhas(dados))
        return {};
    // Dumped before the write, so the file shows the rows as they came, without corrected
    // references.
    if (LogCompl)
        GravarTXT(dados);
    return GravarCDSBanco(dados, comando, mostrar, chaves, true);
}

TnTotalizacaoCDSGrav TnFisDPImportarLctoFis::GravarCDSBanco(TnClientDataSet &dados, TnSQLDataSet &comando, bool mostrar,
                                                            TControleTrocaChave *chaves, bool cancelarFaixa)
{
    // In the order of arrival, a row that is corrected keeps its place.
    std::optional<TnOutraOrdem> chegada;
    // With false, the range and order in force are kept and only the rows within them are written.
    if (cancelarFaixa) {
        dados.CancelRange();
        chegada.emplace(dados, QString());
    }
    Passo("Gravando CDS: " + dados.Caption);
    // The caption loses its first three letters, so cdsLctoFisEnt is reported as LctoFisEnt. The
    // count is taken after the range was lifted.
    TnTotalizacaoCDSGrav total{dados.Caption.mid(3), dados.RecordCount()};
    TnTreeNode *item = mostrar ? &MsgTree(ntMsgConfirmacao, "Registros para " + total.NomeCDS, ItemEstab) : nullptr;
    if (item)
        MsgTree(ntMsgInformacao, QString("Total de Registros para Gravação: %1").arg(total.RegistrosParaGravacao), item);

    const QString andamento = "Gravando " + dados.Caption;
    // The field follows the current row, so it is looked up once. Value 1 asks for an update, and
    // other values lead to an insert.
    const TField *operacao = &dados == &cdsProduto ? dados.FindField("OPERACAOBANCO") : nullptr;
    for (dados.First(); !dados.Eof(); dados.Next()) {
        if (progressoGravacao)
            progressoGravacao->IncProgressoParcial(andamento);
        // An update does not pass through GravarLinha, so its failure is not settled row by row
        // but ends the whole write.
        if (operacao && operacao->AsInteger() == 1)
            total.RegistrosGravados += AlterarProdutoNoBanco();
        else
            GravarLinha(dados, comando, chaves, total.RegistrosGravados);
    }

    Passo("Gravando CDS: " + dados.Caption + " - Concluído");
    if (item && total.RegistrosGravados > 0)
        MsgTree(ntMsgConfirmacao, QString("Total de Registros Gravados: %1").arg(total.RegistrosGravados), item);
    return total;
}

int64_t TnFisDPImportarLctoFis::AlterarProdutoNoBanco()
{
    // The update has its own parameter order, set columns first and key columns last, so the
    // values are fetched by name and not by position.
    for (size_t i = 0; const QString &coluna : sqlProdutoUpd.Nomes())
        sqlProdutoUpd.Params[i++] = cdsProduto[coluna].AsVariant();
    return sqlProdutoUpd.ExecSQL();
}

/// A unit stays while it has sales, and each month's file names it again. What a person typed is left as it is.
int64_t TnFisDPImportarLctoFis::AtualizarUnidadeImobiliaria()
{
    const QStringList chave{"CODIGOEMPRESA", "CODIGOESTAB", "NUMCADIMOB"};
    QStringList mudancas;
    VariantList valores;
    for (int i = 0; i < cdsUnidadeImobiliaria.FieldCount(); ++i) {
        const TField &campo = cdsUnidadeImobiliaria.Fields(i);
        // Key columns identify the unit and are not set. The excluded column keeps whatever the
        // database holds.
        if (InStrArray(campo.FieldName, chave) || campo.FieldName == "CODIGOTABCTBFIS") // which no file has
            continue;
        mudancas << campo.FieldName + " = ?";
        valores.push_back(campo.AsVariant());
    }
    // The key values must come last, because the question marks of the where follow those of the
    // set.
    for (const QString &coluna : chave)
        valores.push_back(cdsUnidadeImobiliaria[coluna].AsVariant());
    // The join leaves the last key column without its mark, so " = ?" is added after it. A unit
    // with another ORIGEMDADO is not matched: the result is 0 rows, and no error is registered.
    return ExecutarSQLDireto(
        "update EFDUNIDIMOBILIARIA set " + mudancas.join(", ") + " where " + chave.join(" = ? and ") + " = ? and ORIGEMDADO = 3", valores);
}

void TnFisDPImportarLctoFis::GravarLinha(TnClientDataSet &dados, TnSQLDataSet &comando, TControleTrocaChave *chaves, int64_t &gravados)
{
    for (int tentativa = 1;; ++tentativa) {
        try {
            // Filled anew at each try, because the error handling may have corrected the row.
            // Parameters beyond the dataset's fields become null.
            for (int i = 0; Variant & valor : comando.Params) {
                valor = i < dados.FieldCount() ? dados.Fields(i).AsVariant() : Variant();
                ++i;
            }
            // Comes after the filling, which would otherwise put the old key back over the new
            // one.
            if (chaves)
                chaves->TrocarChave(dados, comando);
            gravados += comando.ExecSQL();
            return;
        } catch (const std::exception &erro) {
            // True means the row is settled, whether written another way, skipped or refused;
            // false asks for another try.
            if (TratarErroBanco(erro, dados, comando, chaves, gravados, tentativa))
                return;
        }
    }
}

// Moves on to further keys until one is free. If two are taken and the third is accepted, only the
// third is recorded, so the parts never receive a key that was not written. Since this runs inside
// GravarLinha's catch, an error other than a key violation leaves that method too and ends the
// write.
static int64_t GravarComOutraChave(TnClientDataSet &dados, TnSQLDataSet &comando, nFisControleChave::TControleTrocaChave &chaves)
{
    for (;;) {
        chaves.IncrementarChave(dados, comando);
        try {
            const int64_t gravados = comando.ExecSQL();
            chaves.AdicionarTrocaChave(dados, comando);
            return gravados;
        } catch (const EDatabaseError &erro) {
            if (erro.Erro != neKeyViolation)
                throw;
        }
    }
}

/// Of duplicates that came with one key, nobody knows whose the instalments are.
bool TnFisDPImportarLctoFis::ChaveRepetida(const TnClientDataSet &dados) const
{
    for (const TnLado *lado : {&entradas, &saidas}) {
        if (&dados != &lado->Duplicatas)
            continue;
        // Joins nothing, but compares the key column by column, so "1" and "23" are not mistaken
        // for "12" and "3".
        const auto chave = [&, campos = lado->ChaveDuplicata.split(';')] {
            QStringList valores;
            for (const QString &campo : campos)
                valores << dados[campo].AsString();
            return valores;
        };
        int iguais = 0;
        // The current row's key is captured before the walk begins. The walk meets that row as
        // well, so a unique key gives 1 and two rows sharing a key give 2.
        dados.EmTodas([&, atual = chave()] { iguais += chave() == atual; });
        return iguais > 1;
    }
    return false;
}

bool TnFisDPImportarLctoFis::TratarErroBanco(const std::exception &erro, TnClientDataSet &dados, TnSQLDataSet &comando,
                                             TControleTrocaChave *chaves, int64_t &gravados, int tentativa)
{
    // Tested before the general key violation, so that the product gets a new reference and not a
    // new key. Time and a random number from 0 to 999998 make up the reference, and the edited row
    // goes back for another try.
    if (Violou(erro, "IXREFERENPRODUTO")) {
        TnEdicao edicao(dados);
        dados["REFERENPRODUTO"] = QString("*** ARRUMAR REF (%1%2) ***")
                                      .arg(FormatDateTime("yyyymmddhhnnss", Now()))
                                      .arg(QRandomGenerator::global()->bounded(999'999));
        edicao.Post();
        return false;
    }
    if (ErroBanco(erro) == neKeyViolation) {
        if (&dados == &cdsSPEDFIS0205) // the day's first change counts
            return true;
        // The unit is already in the database, so its row is updated instead of inserted.
        if (&dados == &cdsUnidadeImobiliaria) {
            gravados += AtualizarUnidadeImobiliaria();
            return true;
        }
        // Only datasets registered in GravarTudo can be renumbered. A duplicate whose key is
        // shared goes on to the retries below and is then refused.
        if (chaves && chaves->PossuiControleTroca(dados.Caption) && !ChaveRepetida(dados)) {
            gravados += GravarComOutraChave(dados, comando, *chaves);
            return true;
        }
        if (tentativa < Tentativas)
            return false;
    }
    // From here on the row is given up. The key control is told first, as parts that are written
    // later may refer to this key.
    if (chaves)
        chaves->RecusarChave(dados);
    for (const TnLado *lado : {&entradas, &saidas})
        if (&dados == &lado->Duplicatas) // its key may be that of another duplicate
            RemoverParcelas(*lado, dados);
    RegistrarRecusa(erro, dados);
    return true;
}

void TnFisDPImportarLctoFis::RegistrarRecusa(const std::exception &erro, const TnClientDataSet &dados)
{
    // The call to arg with several texts replaces all marks in one pass, so a percent sign and
    // digit inside the error's message are not taken for a mark. The key is again the second
    // field.
    RegistrarErro(QString("%1| CDS: %2| Registro %3/%4| Chave: %5")
                      .arg(MensagemDe(erro), dados.Caption, QString::number(dados.RecNo()), QString::number(dados.RecordCount()),
                           dados.Fields(1).AsString()));
    if (!LogCompl)
        return;
    // With the detailed log on, the whole row is recorded by field name, since the short entry
    // gives just its position and key.
    QString linha = "Erro no CDS " + dados.Caption + ": ";
    for (int i = 0; i < dados.FieldCount(); ++i)
        linha += dados.Fields(i).FieldName + u' ' + dados.Fields(i).AsString() + u'|';
    GravarLog(linha);
}

}
