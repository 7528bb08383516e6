/*
 * Gives rows of a table new keys, merges rows into others and deletes rows, along with what refers
 * to them. An exchange has three steps: TrocarPre chooses the table and forgets earlier notes,
 * then TrocarValores and Deletar only take notes, and TrocarPos carries them out in one
 * transaction. The actual moves go through Mover, which hands each batch to TnCopiarTabelas.
 * LimparRegNaoUtilizados is a separate run that deletes at once, but it shares the table and the
 * three lists with the exchange, so it must not come between TrocarPre and TrocarPos.
 */
#include "nTransferirRemoto.h"
#include "nCopiarTabelas.h"
#include "nEstruturaSQL.h"
#include "nGatilhos.h"
#include "nPrograma.h"
#include "nRegistrosEmUso.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"

void TnTransferirRemoto::SetConexao(TnDMConexao &outra)
{
    // The graph describes the tables of the old connection, so it is dropped and Grafo() builds
    // another when asked. An exchange under way has to be prepared again, as Original refuses keys
    // while there is no graph.
    conexao = &outra;
    grafo.reset();
}

const TnGrafoTabelas &TnTransferirRemoto::Grafo() { return grafo ? *grafo : grafo.emplace(*conexao); }

QString TnTransferirRemoto::PegarTipoCampo(const QString &nome, const QString &coluna)
{
    if (!PegarNomeCampo(nome).contains(coluna.toUpper()))
        throw Exception(QString("O campo \"%1\" não existe na tabela %2.").arg(coluna, nome));
    const TnColunaBanco descrita = conexao->Preparar(QString("select %1 from %2").arg(coluna, nome)).Comando().Colunas().at(0);
    static const std::map<TnFieldType, QString> Simples = {
        {ftSmallint, "smallint"},       {ftInteger, "integer"}, {ftLargeint, "bigint"}, {ftFloat, "double precision"},
        {ftBoolean, "boolean"},         {ftDate, "date"},       {ftTime, "time"},       {ftTimeStamp, "timestamp"},
        {ftMemo, "blob sub_type text"}, {ftBlob, "blob"}};
    if (const auto tipo = Simples.find(descrita.Tipo); tipo != Simples.end())
        return tipo->second;
    // What is neither in the map nor a decimal is described as varchar with its size.
    return descrita.Tipo == ftFMTBcd ? QString("numeric(18, %1)").arg(descrita.Decimais) : QString("varchar(%1)").arg(descrita.Tamanho);
}

void TnTransferirRemoto::DesabilitarGatilhos() { ControlaEstadoTrigger(GatilhosDosSaldos, false, *conexao); }
void TnTransferirRemoto::HabilitarGatilhos() { ControlaEstadoTrigger(GatilhosDosSaldos, true, *conexao); }

void TnTransferirRemoto::Comecar(const QString &nome)
{
    // Deletar compares with the name in capitals. The lists are emptied before the key is checked,
    // so a table that is refused doesn't leave those of the previous one.
    tabela = nome.toUpper();
    ListaTrocar = ListaVerificar = ListaExcluir = {};
    if (PegarFK(tabela).isEmpty())
        throw Exception(QString("A tabela \"%1\" não tem chave primária.").arg(tabela));
    for (const TnRelacao &relacao : grafo->Referencias(tabela))
        ListaVerificar << relacao.Tabela + ": " + relacao.Colunas.join(", ");
}

void TnTransferirRemoto::SalvarListas(const QString &nome) const
{
    if (EhUsoInterno())
        for (const auto &[sufixo, lista] : {std::pair{"Trocar", ListaTrocar}, {"Verificar", ListaVerificar}, {"Excluir", ListaExcluir}})
            GravarArquivo(lista.join('\n'), PegarDirTemp() + NomeArquivoSeguro(QString("%1.%2.txt").arg(nome, sufixo)));
}

// ---- noting an exchange

void TnTransferirRemoto::TrocarPre(const QString &nome)
{
    // Whoever needs invertidos has to set it after this call. The notes go before Comecar can
    // throw, or they could later be applied to another table.
    invertidos = false;
    trocas = agrupadas = {};
    excluidas.clear();
    descartadas.clear();
    Comecar(nome);
}

// While invertidos is set, the last column of a key comes with its sign turned: -15 stands for row
// 15. Only origins and deletions pass through here; destinations are taken as they are.
VariantList TnTransferirRemoto::Original(VariantList chave) const
{
    if (!grafo || std::ssize(chave) != grafo->Chave(tabela).size())
        throw Exception("A chave não é a da tabela preparada para a troca.");
    if (Variant &ultimo = chave.back(); invertidos)
        ultimo = ultimo.Kind() == Variant::Inteiro ? Variant(-ultimo.AsInteger()) : Variant(-ultimo.AsFloat());
    return chave;
}

// A row that Deletar has noted before is merged into its destination instead of deleted: after
// Deletar of 5, the exchange 5 to 3 goes to agrupadas. The order of the two calls therefore
// matters. An exchange of a key for itself is dropped unless it takes back a deletion in this way.
void TnTransferirRemoto::TrocarValores(const VariantList &informada, const VariantList &destino)
{
    const VariantList origem = Original(informada);
    const bool agrupar = excluidas.erase(ValorParaSQL(origem));
    if (agrupar || origem != destino)
        (agrupar ? agrupadas : trocas).emplace_back(origem, destino);
    ListaTrocar << ValorParaSQL(origem) + " -> " + ValorParaSQL(destino);
}

// Closes a gap by moving every code from primeiro on down by intervalo: with 11 and 3, 11 becomes
// 8 and 14 becomes 11. It doesn't matter that 11 is still taken when this is noted, since
// AbrirCaminho sorts that out.
void TnTransferirRemoto::TrocarValoresCorrigirIntervalo(int64_t primeiro, int64_t intervalo)
{
    const QStringList chave = PegarFK(tabela);
    const auto linhas =
        ExecutarSQL(QString("select %1 from %2 where %3 >= :PRIMEIRO").arg(chave.join(", "), tabela, chave.last()), {primeiro}, *conexao);
    for (; !linhas->Eof(); linhas->Next()) {
        VariantList origem;
        for (const QString &coluna : chave)
            origem.push_back((*linhas)[coluna].AsVariant());
        VariantList destino = origem;
        destino.back() = origem.back().AsInteger() - intervalo;
        TrocarValores(origem, destino);
    }
}

void TnTransferirRemoto::Deletar(const QString &nome, const VariantList &informada)
{
    if (nome.toUpper() != tabela)
        throw Exception(QString("A tabela \"%1\" não foi preparada para a troca.").arg(nome));
    const VariantList chave = Original(informada);
    // Noted by its text, a key given twice is deleted once, though ListaExcluir shows it twice.
    excluidas[ValorParaSQL(chave)] = chave;
    ListaExcluir << ValorParaSQL(chave);
}

// ---- making it

void TnTransferirRemoto::TrocarPos()
{
    TnTransacao transacao(*conexao);
    // Deletions come first, as they may free keys that other rows are about to take. Each set of
    // notes is emptied as it is taken, so after a failure the exchange has to be noted again from
    // TrocarPre.
    for (const auto &[texto, chave] : std::exchange(excluidas, {}))
        Excluir(chave);
    AbrirCaminho();
    Mover(std::exchange(trocas, {}), false);
    // Each destination takes one row at a time, or their details would meet on the way.
    while (!agrupadas.empty()) {
        TnTrocas lote;
        QSet<QString> destinos;
        // Those left over go back to agrupadas for the next round: of 5 to 3, 6 to 3 and 7 to 4,
        // the first batch takes 5 and 7, the second 6. Each round takes at least one, so the loop
        // ends.
        for (const auto &troca : std::exchange(agrupadas, {})) {
            const QString destino = ValorParaSQL(troca.second);
            (destinos.contains(destino) ? agrupadas : lote).push_back(troca);
            destinos << destino;
        }
        Mover(lote, true);
    }
    transacao.Commit();
}

/// Rows that stand where others go step aside first, to codes that nothing has.
void TnTransferirRemoto::AbrirCaminho()
{
    // Whole keys tell who is in the way, but only the last column is replaced, so for free codes
    // its values are enough. Destinations count as occupied even if no row has them yet.
    QSet<QString> destinos, ocupados;
    for (const TnTrocas *lista : {&trocas, &agrupadas})
        for (const auto &[origem, destino] : *lista) {
            destinos << ValorParaSQL(destino);
            ocupados << destino.back().AsString();
        }
    // Pointers into the lists, because the origins are rewritten below. A destination that isn't
    // itself an origin stays where it is.
    std::vector<VariantList *> noCaminho;
    for (TnTrocas *lista : {&trocas, &agrupadas})
        for (auto &[origem, destino] : *lista)
            if (destinos.contains(ValorParaSQL(origem)))
                noCaminho.push_back(&origem);
    if (noCaminho.empty())
        return;

    const QStringList chave = PegarFK(tabela);
    std::vector<TnRelacao> lugares = grafo->Referencias(tabela);
    // The table itself is searched like those that refer to it. A code found only in a detail
    // counts as used too, or the row that steps aside would be mixed up with rows that aren't its
    // own.
    lugares.push_back({tabela, chave, tabela, chave});
    for (const TnRelacao &lugar : lugares)
        if (const QString coluna = lugar.Colunas.value(lugar.ColunasMestre.indexOf(chave.last())); !coluna.isEmpty())
            for (const auto usados = ExecutarSQL(QString("select distinct %1 from %2").arg(coluna, lugar.Tabela), {}, *conexao);
                 !usados->Eof(); usados->Next())
                ocupados << usados->Fields(0).AsVariant().AsString();

    TnTrocas desvios;
    // Never set back between rows, so that no two get the same code. To swap 1 and 2 with no other
    // codes in use, they step aside to 3 and 4, and the exchanges become 3 to 2 and 4 to 1.
    int64_t vago = 0;
    for (VariantList *origem : noCaminho) {
        VariantList desvio = *origem;
        do {
            ++vago;
            const Variant::Tipo tipo = origem->back().Kind();
            // The code keeps the kind of the column: a date counts in days, and a text in base 36,
            // which stays short (36 is "10").
            desvio.back() = tipo == Variant::Data ? Variant(TDateTime::DeDias(vago))
                : tipo == Variant::Texto          ? Variant(QString::number(vago, 36))
                                                  : Variant(vago);
        } while (ocupados.contains(desvio.back().AsString()));
        // The old key becomes the origin of the detour, while the noted exchange now starts from
        // the detour's code.
        desvios.emplace_back(std::exchange(*origem, desvio), desvio);
    }
    Mover(desvios, false);
}

QStringList TnTransferirRemoto::ColunasUnicas() const
{
    QStringList colunas;
    if (tabela == "PRODUTO") // its index is over an expression
        colunas << "REFERENPRODUTO";
    const auto unicas = ExecutarSQL(QString("select distinct FLD from (%1) E where UNICO = 'UNIQUE' and TAB_KEY = :TABELA")
                                        .arg(PegarEstruturaSQL(neIndices, conexao->PegarTipoCon())),
                                    {tabela}, *conexao);
    // The name is trimmed before it is compared, since padding would hide that a column belongs to
    // the key.
    for (; !unicas->Eof(); unicas->Next())
        if (const QString coluna = unicas->Fields(0).AsString().trimmed(); !grafo->Chave(tabela).contains(coluna))
            colunas << coluna;
    return colunas;
}

void TnTransferirRemoto::Mover(const TnTrocas &lote, bool agrupar)
{
    if (lote.empty())
        return;
    TnCopiarTabelas tabelas(*grafo, *conexao);
    tabelas.AddEntityByTable(tabela, agrupar);
    tabelas.ProcurarEntity(tabela)->Unicas = ColunasUnicas();
    // Balances that meet are added up by the triggers. A currency is not in the entries, so that they never hear of it.
    const bool pelosGatilhos =
        tabela != "MOEDA" && !tabela.startsWith("SALDOCTB") && (agrupar || GatilhoAtivo(GatilhosDosSaldos, *conexao));
    const TnEstadoGatilho gatilhos(GatilhosDosSaldos, pelosGatilhos, *conexao);
    tabelas.SaldosPelosGatilhos();
    for (const TnCopiarTabelas::TnEntity &entity : tabelas.Entities())
        if (entity.Derivada && !pelosGatilhos) {
            // Without the triggers the derived balances have to move like other tables, and rows
            // that meet are added up here: 100 and 40 in VALORDEB become 140.
            tabelas.ProcurarEntity(entity.Tabela)->Derivada = false;
            tabelas.SomarNaColisao(entity.Tabela, {"VALORDEB", "VALORCRED"});
        }
    for (const auto &[origem, destino] : lote)
        tabelas.SetarTroca(origem, destino);
    tabelas.Executar(false);
    // Added up over all batches of an exchange; TrocarPre starts again from nothing.
    for (const auto &[nome, quantas] : tabelas.Descartadas())
        descartadas[nome] += quantas;
}

void TnTransferirRemoto::Excluir(const VariantList &chave)
{
    TFieldsWhere onde;
    // Values are paired with the key's columns by position, so the key has to be complete and in
    // the graph's order.
    for (size_t i = 0; i < chave.size(); ++i)
        onde.Add(grafo->Chave(tabela)[qsizetype(i)], chave[i]);
    LimpaRegistro(tabela, onde.Condicao, onde.Valores, *conexao);
}

// ---- unused rows

int64_t TnTransferirRemoto::LimparRegNaoUtilizados(const QString &nome, const QString &condicao)
{
    // -1 tells a missing table from one where nothing was deleted, which gives 0. The condition
    // goes into the statement as it is and can't be empty.
    if (!Grafo().Existe(nome)) {
        ListaTrocar = ListaVerificar = ListaExcluir = {};
        return -1;
    }
    Comecar(nome);
    TnTransacao transacao(*conexao);
    ExigirForaDoArquivoMorto(*grafo, tabela, {}, *conexao);
    const TnRegistrosEmUso usados(*grafo, tabela, TnRegistrosEmUso::Contam, {}, *conexao);
    const auto linhas = ExecutarSQL(QString("select %1 from %2 where %3").arg(usados.Colunas().join(", "), tabela, condicao), {}, *conexao);
    for (; !linhas->Eof(); linhas->Next())
        if (!usados.Tem(*linhas)) {
            VariantList chave;
            for (const QString &coluna : grafo->Chave(tabela))
                chave.push_back((*linhas)[coluna].AsVariant());
            Excluir(chave);
            ListaExcluir << ValorParaSQL(chave);
        }
    transacao.Commit();
    // Comecar has emptied the list, so its size is the number of rows deleted in this run.
    return ListaExcluir.size();
}
