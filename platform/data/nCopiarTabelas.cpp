/*
 * Keeps a plan of tables and derives from it the conditions that pick the rows belonging to an
 * origin. The plan has its first table in front, and most methods count on that place, so
 * AddEntityByTable comes first, then further tables and filters, then Executar. Conditions grow by
 * recursion: DasPartes gathers a table's relations, and Condicao compares each with the origin or
 * looks for the master's rows, for which it asks DasPartes again. An empty condition means that no
 * row can belong, not that all do. Deleting, counting and exporting share these conditions.
 */
#include "nCopiarTabelas.h"
#include "nRegistrosEmUso.h"
#include "nSQLTexto.h"
#include "nTextoComCodigo.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

// ---- the plan

void TnCopiarTabelas::AddEntityByTable(const QString &tabela, bool paraAgrupar)
{
    // A second call replaces the whole plan, with the tables, events and conditions that were
    // added to it, but leaves the filters.
    agrupar = paraAgrupar;
    const QString raiz = tabela.toUpper();
    const QStringList &chave = grafo.Chave(raiz);
    if (chave.isEmpty())
        throw Exception(QString("A tabela \"%1\" não tem chave primária.").arg(raiz));
    // The first table is related to itself through its own key. Condicao then treats it like any
    // direct dependent, and a filter of 7 on its key column becomes a comparison of that column
    // with 7.
    plano = {{raiz, {{raiz, chave, raiz, chave}}}};
    // The triggers of the entries ask for the establishment's currency.
    for (const QString &dependente : grafo.Dependentes(raiz, {"ESTAB", "OPCAOMOEDAFUNCIONAL"}))
        plano.push_back({dependente});
    // Waits until every table is in the plan, because the lookup has to find the one that each
    // relation starts from.
    for (const TnRelacao &relacao : grafo.Relacoes(raiz))
        ProcurarEntity(relacao.Tabela)->Relacoes.push_back(relacao);
}

TnCopiarTabelas::TnEntity &TnCopiarTabelas::AddEntity(const QString &tabela, const QStringList &colunas)
{
    // The columns pair with the first table's key by position. The returned reference points into
    // the plan's vector, so adding another table may invalidate it.
    const TnRelacao relacao{tabela.toUpper(), colunas, Raiz(), grafo.Chave(Raiz())};
    TnEntity &entity = Procurar(tabela) ? *ProcurarEntity(tabela) : plano.emplace_back(TnEntity{relacao.Tabela});
    entity.Relacoes.push_back(relacao);
    return entity;
}

const TnCopiarTabelas::TnEntity *TnCopiarTabelas::Procurar(const QString &tabela) const
{
    const auto achada = std::ranges::find(plano, tabela.toUpper(), &TnEntity::Tabela);
    return achada == plano.end() ? nullptr : &*achada;
}

TnCopiarTabelas::TnEntity *TnCopiarTabelas::ProcurarEntity(const QString &tabela) { return const_cast<TnEntity *>(Procurar(tabela)); }

void TnCopiarTabelas::DeleteEntity(const QString &tabela)
{
    // The first table is never removed. Tables reached through a removed one stay in the plan, but
    // DasPartes finds no master for them and that path yields no rows.
    if (!plano.empty())
        plano.erase(std::remove_if(plano.begin() + 1, plano.end(), [&](const TnEntity &e) { return e.Tabela == tabela.toUpper(); }),
                    plano.end());
}

static TFieldsWhere DaChave(const QStringList &chave, const TnClientDataSet &linha)
{
    TFieldsWhere onde;
    for (const QString &coluna : chave)
        onde.Add(coluna, linha[coluna].AsVariant());
    return onde;
}

void TnCopiarTabelas::SaldosPelosGatilhos()
{
    for (const char *tabela : {"SALDOCTB", "SALDOCTBMENSAL", "SALDOCTBMOEDA", "SALDOCTBMOEDAMENSAL", "SALDOCTBMENSALHIST"})
        if (TnEntity *saldos = ProcurarEntity(tabela))
            saldos->Derivada = true;
    // The amount is added when both natures agree and subtracted otherwise. A stored 100 that
    // meets 30 of the other nature stays in its own with 70; meeting 130 gives -30, which is
    // written as 30 in the arriving nature.
    if (TnEntity *implantados = ProcurarEntity("IMPLSALDOCTB"))
        implantados->OnKeyViolation = [&conexao = conexao, chave = grafo.Chave("IMPLSALDOCTB")](const TnClientDataSet &linha) {
            const TFieldsWhere onde = DaChave(chave, linha);
            const Variant gravado = PegarValorCampo("IMPLSALDOCTB", "NATUREZASALDO, VALORSALDO", onde.Condicao, onde.Valores, conexao);
            const Variant natureza = linha["NATUREZASALDO"].AsVariant();
            const double saldo = RoundValor(gravado[1].AsFloat() + (gravado[0] == natureza ? 1 : -1) * linha["VALORSALDO"].AsFloat());
            conexao.ExecutarSQLDireto(QString("update IMPLSALDOCTB set VALORSALDO = %1, NATUREZASALDO = %2 where %3")
                                          .arg(ValorParaSQL(gravado[0] == natureza ? saldo : std::abs(saldo)),
                                               ValorParaSQL(saldo > 0 ? gravado[0] : natureza), onde.Condicao),
                                      onde.Valores);
        };
}

void TnCopiarTabelas::SomarNaColisao(const QString &tabela, const QStringList &colunas)
{
    // A table outside the plan is ignored, so this has to follow the making of the plan. It
    // replaces any event that the table already had.
    TnEntity *entity = ProcurarEntity(tabela);
    if (!entity)
        return;
    entity->OnKeyViolation = [&conexao = conexao, tabela, colunas, chave = grafo.Chave(tabela)](const TnClientDataSet &linha) {
        QStringList somas;
        VariantList parcelas;
        for (const QString &coluna : colunas) {
            somas << QString("%1 = coalesce(%1, 0) + :MAIS%1").arg(coluna);
            parcelas.push_back(linha[coluna].AsFloat());
        }
        const TFieldsWhere onde = DaChave(chave, linha);
        // The key's values go behind the amounts, in the order in which the statement names its
        // parameters.
        parcelas.insert(parcelas.end(), onde.Valores.begin(), onde.Valores.end());
        conexao.ExecutarSQLDireto(QString("update %1 set %2 where %3").arg(tabela, somas.join(", "), onde.Condicao), parcelas);
    };
}

QString TnCopiarTabelas::AsDisplayText() const
{
    QStringList nomes;
    for (const TnEntity &entity : plano)
        nomes << entity.Tabela;
    return nomes.join('\n');
}

// ---- which rows

void TnCopiarTabelas::SetarValorFiltro(const QString &coluna, const Variant &origem, const Variant &destino)
{
    // Names are kept in upper case because other methods look them up with the graph's column
    // names as they stand.
    filtros[coluna.toUpper()] = {origem, destino};
}

Variant TnCopiarTabelas::PegarValorFiltro(const QString &coluna) const
{
    const auto achado = filtros.find(coluna.toUpper());
    return achado == filtros.end() ? Variant() : achado->second.Destino;
}

void TnCopiarTabelas::Clear()
{
    filtros.clear();
    trocas.clear();
}

void TnCopiarTabelas::ExigirFiltros() const
{
    if (plano.empty())
        throw Exception("Falta a tabela a ser processada.");
    // Whole keys in "trocas" make filters optional. The destination is tested first: it is null
    // for a missing filter, and at() isn't reached.
    for (const QString &coluna : trocas.empty() ? grafo.Chave(Raiz()) : QStringList())
        if (PegarValorFiltro(coluna).IsNull() || filtros.at(coluna).Origem.IsNull())
            throw Exception(QString("Falta o valor de %1.").arg(coluna));
}

void TnCopiarTabelas::ConferirArquivoMorto() const
{
    // A set, so that a company that is origin and destination at once is checked a single time.
    // The key's position of CODIGOEMPRESA also finds it within each exchanged key.
    std::set<int64_t> empresas;
    if (const qsizetype i = grafo.Chave(Raiz()).indexOf("CODIGOEMPRESA"); i >= 0) {
        for (const auto &[origem, destino] : trocas)
            empresas.insert({origem[size_t(i)].AsInteger(), destino[size_t(i)].AsInteger()});
        if (const auto filtro = filtros.find("CODIGOEMPRESA"); filtro != filtros.end())
            empresas.insert({filtro->second.Origem.AsInteger(), filtro->second.Destino.AsInteger()});
    }
    ExigirForaDoArquivoMorto(grafo, Raiz(), VariantList(empresas.begin(), empresas.end()), conexao);
}

TnCopiarTabelas::TnLeitor TnCopiarTabelas::DaTabela(const QString &tabela)
{
    return [tabela](const QString &coluna) { return QString(tabela + '.' + coluna); };
}

/// Its columns hold the first table's key itself.
bool TnCopiarTabelas::Direta(const TnRelacao &relacao) const
{
    // The order of the columns doesn't matter, but they must be the whole key. A relation through
    // part of it, or through another column, has to look at the first table's rows.
    const QStringList &chave = grafo.Chave(Raiz());
    return relacao.Mestre == Raiz() && std::ranges::is_permutation(relacao.ColunasMestre, chave);
}

/// A direct relation leads to the origin.
QString TnCopiarTabelas::DaOrigem(const TnRelacao &relacao, const TnLeitor &ler) const
{
    QStringList pares;
    for (qsizetype i = 0; i < relacao.Colunas.size(); ++i)
        if (const auto filtro = filtros.find(relacao.ColunasMestre[i]); filtro != filtros.end())
            pares << ler(relacao.Colunas[i]) + " = " + ValorParaSQL(filtro->second.Origem);
    // With whole keys to exchange, a row belongs to the origin when a new value is found for its
    // old key.
    if (!trocas.empty())
        pares << Trocado(Raiz(), grafo.Chave(Raiz()).last(), Referencia(relacao, ler)) + " is not null";
    return pares.join(" and ");
}

/// Columns in which all rows that the relation reaches hold the origin's own value, such as its company.
std::map<QString, QString> TnCopiarTabelas::Comuns(const TnRelacao &relacao) const
{
    std::map<QString, QString> doMestre;
    if (Direta(relacao)) {
        for (const auto &[coluna, filtro] : filtros)
            doMestre.emplace(coluna, ValorParaSQL(filtro.Origem));
    } else if (const TnEntity *mestre = Procurar(relacao.Mestre)) {
        // The first part supplies the values and each further one removes those it doesn't share.
        // If one path fixes the company at 3 and another leaves it open, the company is dropped,
        // since a condition on it would lose rows.
        bool primeira = true;
        for (const TnRelacao &parte : mestre->Relacoes)
            if (parte.Tipo == TnRelacao::Parte) {
                const auto outros = Comuns(parte);
                if (std::exchange(primeira, false))
                    doMestre = outros;
                else
                    std::erase_if(doMestre,
                                  [&](const auto &par) { return !outros.contains(par.first) || outros.at(par.first) != par.second; });
            }
    }
    std::map<QString, QString> comuns;
    for (qsizetype i = 0; i < relacao.Colunas.size(); ++i)
        if (const auto valor = doMestre.find(relacao.ColunasMestre[i]); valor != doMestre.end())
            comuns.emplace(relacao.Colunas[i], valor->second);
    return comuns;
}

QString TnCopiarTabelas::Condicao(const TnRelacao &relacao) const
{
    if (Direta(relacao))
        return DaOrigem(relacao, DaTabela(relacao.Tabela));
    // A table that refers to itself needs another name for the row above.
    const QString mestre = relacao.Mestre == relacao.Tabela ? "ACIMA" : relacao.Mestre;
    QStringList pares;
    for (qsizetype i = 0; i < relacao.Colunas.size(); ++i)
        pares << QString("%1.%2 = %3.%4").arg(relacao.Tabela, relacao.Colunas[i], mestre, relacao.ColunasMestre[i]);
    // This climbs from master to master until a direct relation ends it, so relations of type
    // Parte must not form a circle.
    const QString doMestre = DasPartes(relacao.Mestre);
    if (doMestre.isEmpty())
        return {};
    QString comuns; // the rows of all others needn't be looked at
    for (const auto &[coluna, valor] : Comuns(relacao))
        comuns += QString("%1.%2 = %3 and ").arg(relacao.Tabela, coluna, valor);
    // The master is filtered inside its own select, where its condition can use the table's real
    // name; only the outer comparison sees the name ACIMA.
    return comuns
        + QString("exists (select 1 from (select * from %1 where %2) %3 where %4)")
              .arg(relacao.Mestre, doMestre, mestre, pares.join(" and "));
}

QString TnCopiarTabelas::Condicao(const std::vector<TnRelacao> &relacoes) const
{
    QString alguma;
    for (const TnRelacao &relacao : relacoes)
        Add(alguma, TemDados("(", Condicao(relacao), ")"), " or ");
    return alguma;
}

QString TnCopiarTabelas::DasPartes(const QString &tabela) const
{
    const TnEntity *entity = Procurar(tabela);
    if (!entity)
        return {};
    // Links and references don't make a row belong to the origin, so they are left out here. The
    // entity's own condition only narrows what the parts reach.
    std::vector<TnRelacao> partes;
    std::ranges::copy_if(entity->Relacoes, std::back_inserter(partes), [](const TnRelacao &r) { return r.Tipo == TnRelacao::Parte; });
    return TemDados("(", Condicao(partes), ")" + TemDados(" and ", entity->Condicao));
}

/// Of the rows whose text holds a code of the origin; on request only one that changes.
QString TnCopiarTabelas::DoTexto(const TnTextoComCodigo &texto, bool soMudancas) const
{
    const TnEntity *mestre = Procurar(texto.Mestre);
    if (!mestre || !grafo.Existe(texto.Tabela))
        return {};
    const QStringList &chave = grafo.Chave(texto.Mestre);
    for (const TnRelacao &relacao : mestre->Relacoes) {
        // The text can only be compared with columns of the master's key, so other relations are
        // passed over. The first that fits decides.
        if (!Direta(relacao) || !std::ranges::all_of(relacao.Colunas, [&](const QString &coluna) { return chave.contains(coluna); }))
            continue;
        bool noTexto = false;
        for (qsizetype i = 0; i < relacao.Colunas.size(); ++i)
            noTexto |= texto.Tem(relacao.Colunas[i]) && (!soMudancas || Muda(relacao.ColunasMestre[i]));
        if (!noTexto)
            continue;
        QString candidatas = texto.Candidatas();
        if (chave.contains("CODIGOEMPRESA") && !texto.Tem("CODIGOEMPRESA")) { // or the rows of all companies would be read
            // This reads the master's rows, so it finds no company once they are deleted.
            const auto empresas =
                ExecutarSQL(QString("select distinct CODIGOEMPRESA from %1 where %2").arg(texto.Mestre, Condicao(relacao)), {}, conexao);
            if (empresas->IsEmpty())
                return {};
            candidatas +=
                " and "
                + QuebrarFiltro(
                    QString("%1.CODIGOEMPRESA in (%2)").arg(texto.Tabela, ValorParaSQL(GetFieldRecordValues(*empresas, "CODIGOEMPRESA"))));
        }
        // The nested case makes the order certain: values are taken out of a text only after its
        // own condition has held. A plain "and" wouldn't promise that.
        return QString("%1 and case when %2 then case when %3 then 1 end end = 1")
            .arg(candidatas, texto.Condicao(), DaOrigem(relacao, [&](const QString &coluna) { return texto.Valor(coluna); }));
    }
    return {};
}

void TnCopiarTabelas::Executar(bool soExcluir, bool manter)
{
    ExigirFiltros();
    manterOrigem = manter;
    tipos.clear();
    numeradas.clear();
    proximos.clear();
    descartadas.clear();

    TnTransacao transacao(conexao);
    ConferirArquivoMorto();
    if (AntesExecutar)
        AntesExecutar();
    // Both paths need this first, as the conditions built by DaOrigem look up the exchanged keys.
    if (agrupar || !trocas.empty())
        AnotarTrocas();
    if (soExcluir)
        Excluir();
    else
        Mover();
    transacao.Commit();
}

// ---- deleting

void TnCopiarTabelas::Excluir()
{
    // The farthest links first: one may be found through a column that another one empties.
    for (const TnRelacao::TnTipo tipo : {TnRelacao::Vinculo, TnRelacao::Referencia})
        for (auto entity = plano.rbegin(); entity != plano.rend(); ++entity)
            for (auto relacao = entity->Relacoes.rbegin(); relacao != entity->Relacoes.rend(); ++relacao)
                if (relacao->Tipo == tipo)
                    Soltar(*relacao);
    // Has to precede the deletion of the parts, because DoTexto may need the masters' rows to find
    // the companies.
    for (const TnTextoComCodigo &texto : TextosComCodigo())
        if (const QString condicao = texto.Parte ? DoTexto(texto, false) : QString(); !condicao.isEmpty())
            LimpaRegistro(texto.Tabela, condicao, {}, conexao);
    ExcluirPartes();
    LimpaRegistro(plano.front().Tabela, DasPartes(plano.front().Tabela), {}, conexao);
}

/// Empties a link, and refuses for a reference that the database wouldn't.
void TnCopiarTabelas::Soltar(const TnRelacao &relacao)
{
    const QString condicao = Condicao(relacao);
    if (condicao.isEmpty())
        return;
    // Only the last column is emptied. In a link by company and code, the row keeps its company
    // and loses the code.
    if (relacao.Tipo == TnRelacao::Vinculo) {
        UpDateValorCampo(relacao.Tabela, relacao.Colunas.last(), {}, condicao, {}, conexao);
        return;
    }
    // Rows that are deleted themselves don't stand in the way. The case counts a row as staying
    // when the condition is unknown because of a null, where a plain "not" would overlook it.
    const QString ficam = TemDados(" and case when ", DasPartes(relacao.Tabela), " then 0 else 1 end = 1");
    if (relacao.Restricao.isEmpty() && PegarTemRegistro(relacao.Tabela, condicao + ficam, {}, conexao))
        throw Exception(QString("A exclusão não é possível: %1 ainda se refere a %2.").arg(relacao.Tabela, relacao.Mestre));
}

/// One pass isn't always enough: tables may refer to each other, and triggers write to those that were emptied already.
void TnCopiarTabelas::ExcluirPartes()
{
    // Passes repeat as long as one deletes something. If the first empties a detail but is refused
    // at its master, the second can delete the master, and a third that finds nothing ends the
    // loop.
    for (bool excluiu = true; std::exchange(excluiu, false);) {
        std::exception_ptr recusa;
        // Runs from details to masters and stops short of the first table, which Excluir deletes
        // afterwards.
        for (auto entity = plano.rbegin(); entity + 1 != plano.rend(); ++entity)
            try {
                if (const QString condicao = DasPartes(entity->Tabela); !condicao.isEmpty())
                    excluiu |= LimpaRegistro(entity->Tabela, condicao, {}, conexao) > 0;
            } catch (const EDatabaseError &erro) {
                if (erro.Erro != EDatabaseError::ChaveEstrangeira)
                    throw;
                if (!recusa)
                    recusa = std::current_exception();
            }
        // A foreign key's refusal is final only when the whole pass deleted nothing; until then
        // another pass may succeed. The first refusal of that pass is reported.
        if (recusa && !excluiu)
            std::rethrow_exception(recusa);
    }
}

// ---- looking at the rows

QString TnCopiarTabelas::DisplayCount(bool todas) const
{
    ExigirFiltros();
    QStringList linhas;
    for (const TnEntity &entity : plano) {
        const QString condicao = DasPartes(entity.Tabela);
        // An empty condition counts as 0 without a query, since it would otherwise ask for the
        // whole table.
        if (const int64_t quantas = condicao.isEmpty() ? 0 : PegarQtdRegistro(entity.Tabela, condicao, {}, conexao); todas || quantas > 0)
            linhas << QString("%1: %2").arg(entity.Tabela).arg(quantas);
    }
    return linhas.join('\n');
}

void TnCopiarTabelas::ExportarDados(const QString &pasta) const
{
    ExigirFiltros();
    for (const TnEntity &entity : plano) {
        const QString condicao = DasPartes(entity.Tabela), colunas = grafo.Colunas(entity.Tabela).join(", ");
        if (condicao.isEmpty())
            continue;
        const auto linhas = ExecutarSQL(QString("select %1 from %2 where %3").arg(colunas, entity.Tabela, condicao), {}, conexao);
        // The first line names the columns, and each row follows with its values in the same
        // order.
        QStringList texto{colunas};
        linhas->ForEach([&] {
            VariantList valores;
            for (int i = 0; i < linhas->FieldCount(); ++i)
                valores.push_back(linhas->Fields(i).AsVariant());
            texto << ValorParaSQL(valores);
        });
        if (!linhas->IsEmpty())
            GravarArquivo(texto.join('\n'), QString("%1/%2.txt").arg(pasta, entity.Tabela));
    }
}
