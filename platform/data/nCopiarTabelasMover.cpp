// Moving rows. One whose key changes is written anew, and goes after its details have followed; others change in place.
// New codes are noted in TROCACHAVE first, so that every statement can look them up by the old key.
#include "nCopiarTabelas.h"
#include "nInserirLinhas.h"
#include "nSQLTexto.h"
#include "nTextoComCodigo.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QSet>

namespace {

// A leading '' makes even a lone number text. For the columns A and B the expression is '' || A ||
// ';' || B, so a row with 1 and 7 is known as 1;7. That is the form kept in CHAVEANTIGA, and each
// lookup there has to build it in the same order.
QString TextoDaChave(const QStringList &valores) { return "'' || " + valores.join(" || ';' || "); }
// A plain "not" would leave an unknown comparison unknown and drop the row. Here null <> 5 falls
// to the else, which gives 1 = 1, so the row counts as not meeting the condition.
QString Nao(const QString &condicao) { return QString("case when %1 then 0 else 1 end = 1").arg(condicao); }

QStringList Qualificadas(const QString &tabela, QStringList colunas)
{
    for (QString &coluna : colunas)
        coluna.prepend(tabela + '.');
    return colunas;
}

// The columns A and B give "A = :A and B = :B". Parameters are bound by first appearance, so the
// values must come in the same order as the columns.
QString ComParametros(QStringList colunas)
{
    for (QString &coluna : colunas)
        coluna += " = :" + coluna;
    return colunas.join(" and ");
}

}

// Numbers are noted before any row is written, because the statements that follow find them by the
// old key. When the root's key doesn't change there are no steps, and only AntesCopiar still runs.
void TnCopiarTabelas::Mover()
{
    std::vector<TnPasso> passos = Passos();
    if (agrupar)
        Numerar(passos);
    if (AntesCopiar)
        AntesCopiar();
    // Each step holds a copy of its entity made before AntesCopiar ran, so the fixed values are
    // fetched again here.
    for (TnPasso &passo : passos)
        if (const TnEntity *planejada = Procurar(passo.Entity.Tabela))
            passo.Entity.Valores = planejada->Valores;
    for (TnPasso &passo : passos)
        if (!passo.Entity.Derivada) {
            // A copy writes every affected row anew. A move does so only where a column of the
            // identity gets another value, and Novas stays empty when none can.
            const QString mudanca = Mudanca(passo.Entity.Tabela, Identidade(passo.Entity.Tabela));
            passo.Novas = manterOrigem ? passo.Afetadas : TemDados(passo.Afetadas + " and ", mudanca);
            if (!passo.Novas.isEmpty())
                Incluir(passo);
            if (!manterOrigem)
                Alterar(passo);
        }
    // Backwards, so that the old rows of tables written later go first and their masters are no
    // longer referred to when their turn comes.
    if (!manterOrigem)
        for (auto passo = passos.rbegin(); passo != passos.rend(); ++passo)
            Retirar(*passo);
    // Only now are all new rows there to be linked to, and the old ones gone that still held the
    // unique values.
    for (const TnPasso &passo : passos)
        for (const auto &[comando, parametros] : passo.Adiados)
            conexao.ExecutarSQLDireto(comando, parametros);
}

// ---- which rows

bool TnCopiarTabelas::Muda(const QString &coluna) const
{
    // With pairs of keys, a column changes when AnotarTrocas() noted a type for it. Otherwise the
    // origin and destination of its filter decide, so each key column of the root needs a filter.
    if (!trocas.empty())
        return tipos.contains(Raiz() + '.' + coluna);
    return filtros.at(coluna).Origem != filtros.at(coluna).Destino;
}

// Gives a condition in brackets, since callers append " and " to it. For a move it joins with "or"
// every way a row can depend on the root, by a direct relation or by a code inside a text. It is
// empty when there is none, and Passos() then leaves the table out.
QString TnCopiarTabelas::Afetadas(const TnEntity &entity) const
{
    if (manterOrigem)
        return DasPartes(entity.Tabela);
    QString alguma;
    for (const TnRelacao &relacao : entity.Relacoes)
        if (Direta(relacao))
            Add(alguma, '(' + Condicao(relacao) + ')', " or ");
    for (const TnTextoComCodigo &texto : TextosComCodigo())
        if (texto.Tabela == entity.Tabela)
            Add(alguma, TemDados("(", DoTexto(texto, true), ")"), " or ");
    return TemDados("(", alguma, ")" + TemDados(" and ", entity.Condicao));
}

// Tables that hold a code only inside a text may be missing from the plan, so they are added after
// it. A table without affected rows gets no step, which spares it all later statements.
std::vector<TnCopiarTabelas::TnPasso> TnCopiarTabelas::Passos() const
{
    if (std::ranges::none_of(grafo.Chave(Raiz()), [&](const QString &coluna) { return Muda(coluna); }))
        return {};
    std::vector<TnEntity> tabelas = plano;
    for (const TnTextoComCodigo &texto : TextosComCodigo())
        if (std::ranges::find(tabelas, texto.Tabela, &TnEntity::Tabela) == tabelas.end())
            tabelas.push_back({texto.Tabela});

    std::vector<TnPasso> passos;
    for (const TnEntity &entity : tabelas)
        if (const QString afetadas = Afetadas(entity); !afetadas.isEmpty() && PegarTemRegistro(entity.Tabela, afetadas, {}, conexao))
            passos.push_back({entity, afetadas});
    return passos;
}

// ---- new values, as expressions over the old row

/// What the relation's columns hold, in the order of the master's key.
QStringList TnCopiarTabelas::Referencia(const TnRelacao &relacao, const TnLeitor &ler) const
{
    QStringList chave;
    // ColunasMestre may be in another order than the key. With the key A, B and the columns X, Y
    // pointing at B, A, the result is Y, X, which matches the text in CHAVEANTIGA.
    for (const QString &coluna : grafo.Chave(relacao.Mestre))
        chave << ler(relacao.Colunas[relacao.ColunasMestre.indexOf(coluna)]);
    return chave;
}

/// Null for a row that keeps its value; empty when all do.
QString TnCopiarTabelas::Trocado(const QString &tabela, const QString &coluna, const QStringList &chave) const
{
    // Without a noted type no code was noted for this column, so there is nothing to look up.
    const auto tipo = tipos.find(tabela + '.' + coluna);
    if (tipo == tipos.end())
        return {};
    // VALORNOVO is text and is cast back to the column's type. A key that isn't noted yields null,
    // which lets the coalesce in NovoValor() go on to the next candidate.
    return QString("(select cast(VALORNOVO as %1) from TROCACHAVE where COLUNATROCA = '%2' and CHAVEANTIGA = %3)")
        .arg(tipo->second, tipo->first, TextoDaChave(chave));
}

// Answers the new value of the last key column for a key given as SQL expressions. Parts that the
// caller leaves out are read as null.
QString TnCopiarTabelas::NovoCodigo(const QString &tabela, const QStringList &chave) const
{
    const QStringList &colunas = grafo.Chave(tabela);
    return NovoValor(tabela, colunas.last(), [&](const QString &coluna) { return chave.value(colunas.indexOf(coluna), "null"); });
}

// Collects candidates from the root, from the numbered tables and from the texts, in this order,
// and lets the first that isn't null win over the old value. Without candidates the answer is
// exactly what ler gives. Callers rely on that: they compare the two strings to learn whether the
// column can change at all.
QString TnCopiarTabelas::NovoValor(const QString &tabela, const QString &coluna, const TnLeitor &ler) const
{
    QString novos;
    const TnEntity *entity = Procurar(tabela);
    for (size_t n = 0; entity && n < entity->Relacoes.size(); ++n) {
        const TnRelacao &relacao = entity->Relacoes[n];
        // A column outside the relation has the index -1, for which value() gives an empty string,
        // so the relation is passed over.
        const QString daRaiz = relacao.ColunasMestre.value(relacao.Colunas.indexOf(coluna));
        if (!daRaiz.isEmpty() && Direta(relacao) && Muda(daRaiz))
            Add(novos,
                trocas.empty() ? QString("case when %1 then %2 end").arg(DaOrigem(relacao, ler), ValorParaSQL(filtros.at(daRaiz).Destino))
                               : Trocado(Raiz(), daRaiz, Referencia(relacao, ler)),
                ", ");
    }
    // A numbered table is also listed under its own name with its own key, so this finds the new
    // number for its own row as well as for rows that refer to it.
    for (auto [par, fim] = numeradas.equal_range(tabela); par != fim; ++par)
        if (const TnRelacao &relacao = par->second; relacao.Colunas.contains(coluna))
            Add(novos, Trocado(relacao.Mestre, relacao.ColunasMestre[relacao.Colunas.indexOf(coluna)], Referencia(relacao, ler)), ", ");
    for (const TnTextoComCodigo &texto : TextosComCodigo())
        if (texto.Coluna == coluna && texto.Tabela == tabela) {
            // The parts of a code inside a text are cut out by the text's own expressions and
            // replaced by the rules of its master, through this same method.
            const TnLeitor doTexto = [&](const QString &parte) { return texto.Valor(parte); };
            const QString novo = texto.Montar([&](const QString &parte) { return NovoValor(texto.Mestre, parte, doTexto); });
            // The same expression as without any change means that no part can change, so the text
            // needs no candidate.
            if (novo != texto.Montar(doTexto))
                Add(novos, QString("case when %1 then %2 end").arg(texto.Condicao(), novo), ", ");
        }
    return novos.isEmpty() ? ler(coluna) : QString("coalesce(%1, %2)").arg(novos, ler(coluna));
}

QString TnCopiarTabelas::NovoValor(const QString &tabela, const QString &coluna) const
{
    return NovoValor(tabela, coluna, DaTabela(tabela));
}

/// For a select, under the columns' own names.
QString TnCopiarTabelas::NovosValores(const QString &tabela, const QStringList &colunas) const
{
    QStringList novos;
    for (const QString &coluna : colunas)
        novos << NovoValor(tabela, coluna) + " as " + coluna;
    return novos.join(", ");
}

/// One of the columns gets another value; empty when none can.
QString TnCopiarTabelas::Mudanca(const QString &tabela, const QStringList &colunas) const
{
    // The comparison is unknown for a row whose value is null before or after, and such a column
    // alone doesn't make the row count as changed.
    QString alguma;
    for (const QString &antigo : Qualificadas(tabela, colunas))
        if (const QString novo = NovoValor(tabela, antigo.section('.', 1)); novo != antigo)
            Add(alguma, novo + " <> " + antigo, " or ");
    return TemDados("(", alguma, ")");
}

/// The destination has a row with the new values of these columns.
QString TnCopiarTabelas::NoDestino(const QString &tabela, const QStringList &colunas) const
{
    // Key columns are compared with "=", others so that null equals null. NovoValor() names the
    // columns by their table, which means the outer row, while DESTINO is the row looked for.
    // Without columns the condition holds as soon as the table has a row.
    QString iguais;
    for (const QString &coluna : colunas) {
        const char *igual = grafo.Chave(tabela).contains(coluna) ? "=" : "is not distinct from";
        Add(iguais, QString("DESTINO.%1 %2 %3").arg(coluna, igual, NovoValor(tabela, coluna)), " and ");
    }
    return QString("exists (select 1 from %1 DESTINO%2)").arg(tabela, TemDados(" where ", iguais));
}

// ---- new codes

void TnCopiarTabelas::AnotarTrocas()
{
    // Codes left from an earlier run would be found by the same old keys and taken for new ones.
    conexao.ExecutarSQLDireto("delete from TROCACHAVE");
    const QStringList &chave = grafo.Chave(Raiz());
    for (size_t i = 0; !trocas.empty() && i < size_t(chave.size()); ++i) {
        // The last column is always noted: it tells which rows move.
        if (i + 1 < size_t(chave.size())
            && std::ranges::all_of(trocas, [&](const auto &troca) { return troca.first[i] == troca.second[i]; }))
            continue;
        const QString coluna = Raiz() + '.' + chave[qsizetype(i)];
        // Preparing the select is enough to learn the column's type; no row is read.
        const TnFieldType tipo = conexao.Preparar(QString("select %1 from %2").arg(coluna, Raiz())).Comando().Colunas().at(0).Tipo;
        // The tests go by the order of TnFieldType, so the narrower ones have to come first.
        tipos[coluna] = tipo <= ftLargeint ? "bigint"
            : tipo <= ftFloat              ? "numeric(18, 6)"
            : tipo == ftDate               ? "date"
            : tipo == ftTimeStamp          ? "timestamp"
                                           : "varchar(250)";
        // The inner cast gives the parameter the column's type, the outer one makes the text to be
        // stored. Nothing is noted for a key that the root doesn't have.
        TnSQLPreparado anotar =
            conexao.Preparar(QString("insert into TROCACHAVE select '%1', %2, cast(cast(:NOVO as %3) as varchar(250)) from %4 where %5")
                                 .arg(coluna, TextoDaChave(chave), tipos[coluna], Raiz(), ComParametros(chave)));
        // NOVO is the first parameter in the statement, so the new value goes before the old key.
        // A move from 1, 7 to 1, 9 skips the first column and passes 9, 1, 7 for the second, which
        // notes 9 under 1;7.
        for (const auto &[origem, destino] : trocas) {
            VariantList parametros = origem;
            parametros.insert(parametros.begin(), destino[i]);
            anotar.Params(parametros).Executar();
        }
    }
}

/// The last column of its key is a number of its own, which means nothing else.
bool TnCopiarTabelas::SoNumera(const TnEntity &entity) const
{
    const QStringList &chave = grafo.Chave(entity.Tabela);
    if (chave.isEmpty() || entity.Tabela == Raiz() || entity.Derivada)
        return false;
    // With the key A, B, SEQ and the collision key A, B, a whole group collides at once, so new
    // numbers for its rows would be of no use.
    if (chave.size() > 1 && entity.ChaveDeColisao == chave.first(chave.size() - 1)) // its rows give way together
        return false;
    const QString &ultima = chave.last();
    // A copy needs a code of its own also where the row could have kept it. An official one such as CFOP 5102 means the same everywhere.
    static const QStringList oficiais{"CODIGOCFOP"};
    const bool propria = manterOrigem && !oficiais.contains(ultima) && (chave.size() == 1 || ultima == "CODIGO" + entity.Tabela);
    // A move renumbers only columns with these two beginnings; a copy also takes the table's own
    // code.
    if (!propria && !ultima.startsWith("SEQ") && !ultima.startsWith("CHAVE"))
        return false;
    // The number comes from a table numbered before and has to follow it.
    for (auto [par, fim] = numeradas.equal_range(entity.Tabela); par != fim; ++par)
        if (par->second.Colunas.contains(ultima))
            return false;
    // Some other rule may already give the column its value, or it may not be a whole number; both
    // exclude a number of its own.
    return NovoValor(entity.Tabela, ultima) == entity.Tabela + '.' + ultima
        && conexao.Preparar(QString("select %1 from %2").arg(ultima, entity.Tabela)).Comando().Colunas().at(0).Tipo <= ftLargeint;
}

void TnCopiarTabelas::Numerar(const std::vector<TnPasso> &passos)
{
    // Short keys first: the longer ones are made of them.
    std::vector<const TnEntity *> ordem;
    // Tables with a rule are taken from the plan even if they have no step, since the tables in
    // Tambem may have one.
    for (const TnEntity &entity : plano)
        if (valores.contains(entity.Tabela))
            ordem.push_back(&entity);
    for (const TnPasso &passo : passos)
        if (!valores.contains(passo.Entity.Tabela))
            ordem.push_back(&passo.Entity);
    std::ranges::stable_sort(ordem, {}, [&](const TnEntity *entity) { return grafo.Chave(entity->Tabela).size(); });

    for (const TnEntity *entity : ordem) {
        // Asked inside the loop, because the answer of SoNumera() depends on the tables numbered
        // in the rounds before.
        if (!valores.contains(entity->Tabela) && !SoNumera(*entity))
            continue;
        Numerar(entity->Tabela, passos);
        const QStringList &chave = grafo.Chave(entity->Tabela);
        // Entered after the numbering, so that NovoValor() finds the new numbers from here on, for
        // the table itself and for those that refer to it.
        numeradas.emplace(entity->Tabela, TnRelacao{entity->Tabela, chave, entity->Tabela, chave});
        // The old number is looked up by the whole key, so a relation that covers only part of it
        // can't be followed.
        for (const TnRelacao &relacao : grafo.Referencias(entity->Tabela))
            if (std::ranges::is_permutation(relacao.ColunasMestre, chave))
                numeradas.emplace(relacao.Tabela, relacao);
    }
}

// Notes a new last key column for the rows concerned. The other key columns form the group in
// which the number must be unique, so the table needs a key.
void TnCopiarTabelas::Numerar(const QString &tabela, const std::vector<TnPasso> &passos)
{
    const bool pedida = valores.contains(tabela);
    const TnValores regra = pedida ? valores.at(tabela) : TnValores();
    const QStringList &chave = grafo.Chave(tabela), grupo = chave.first(chave.size() - 1);
    const QString coluna = tabela + '.' + chave.last();
    TnInserirLinhas anotar("TROCACHAVE", {"COLUNATROCA", "CHAVEANTIGA", "VALORNOVO"}, conexao);
    QSet<QString> vistas;
    // The tables in Tambem share their numbers with this one, and all are noted under this table's
    // column.
    for (const QString &fonte : QStringList{tabela} + regra.Tambem) {
        const auto passo = std::ranges::find_if(passos, [&](const TnPasso &outro) { return outro.Entity.Tabela == fonte; });
        const QString mudanca = Mudanca(fonte, grupo);
        // Without a step there are no rows, and in a move a group that stays the same keeps its
        // numbers.
        if (passo == passos.end() || (!manterOrigem && mudanca.isEmpty()))
            continue;
        // Unless new numbers were asked for, rows that meet no others keep theirs.
        const QString condicao =
            passo->Afetadas + (manterOrigem ? "" : " and " + mudanca) + (pedida ? "" : " and " + NoDestino(fonte, grupo));
        // The rows carry the new values under the columns' own names, so the group read from them
        // is the one at the destination. A rule's function may look at any column and gets them
        // all; otherwise the key is enough. The order ends with the key, which settles ties.
        const auto linhas = ExecutarSQL(QString("select %1 as CHAVEANTIGA, %2 from %3 where %4 order by %5")
                                            .arg(TextoDaChave(Qualificadas(fonte, chave)),
                                                 NovosValores(fonte, regra.OnNovoValor ? grafo.Colunas(fonte) : chave), fonte, condicao,
                                                 TemDados({}, regra.Ordem, ", ") + Qualificadas(fonte, chave).join(", ")),
                                        {}, conexao);
        for (; !linhas->Eof(); linhas->Next()) {
            const QString antiga = linhas->Fields(0).AsString();
            // An old key found in two of the tables gets one number, the one drawn at its first
            // appearance.
            if (!regra.Tambem.isEmpty() && vistas.contains(antiga))
                continue;
            if (!regra.Tambem.isEmpty())
                vistas << antiga;
            anotar.Incluir(
                {coluna, antiga, QString::number(regra.OnNovoValor ? regra.OnNovoValor(*linhas) : DoNovoValorSEQs(tabela, *linhas))});
            if (regra.OnNovoValor) // it may look at what is noted already
                anotar.Concluir();
            // Set only once a number is noted, so that Trocado() builds no lookup for a column
            // without any.
            tipos[coluna] = "bigint";
        }
    }
    anotar.Concluir();
}

// Draws from a generator when the number is unique in the whole table and one exists, and
// otherwise counts within the group.
int64_t TnCopiarTabelas::DoNovoValorSEQs(const QString &tabela, const TnClientDataSet &linha)
{
    const QStringList &chave = grafo.Chave(tabela), grupo = chave.first(chave.size() - 1);
    VariantList doGrupo;
    for (const QString &coluna : grupo)
        doGrupo.push_back(linha[coluna].AsVariant());
    // Generator names end at 31 characters here. A drawn number may already be in use in the
    // table, so drawing goes on until a free one comes.
    if (const QString sequence = "GEN_" + chave.last();
        grupo.isEmpty() && PegarTemRegistro("RDB$GENERATORS", "RDB$GENERATOR_NAME = :NOME", {sequence.left(31)}, conexao))
        for (;;)
            if (const int64_t codigo = PegarProximaSequence(sequence, conexao);
                !PegarTemRegistro(tabela, ComParametros(chave), {codigo}, conexao))
                return codigo;

    // The first row of a group finds out where to start and the others count on from it: if the
    // first gets 8, the next get 9 and 10 without another query.
    const auto [proximo, primeiro] = proximos.try_emplace(tabela + ' ' + ValorParaSQL(doGrupo));
    if (!primeiro)
        return ++proximo->second;
    // Other stations draw the keys of a company's documents and entries meanwhile.
    if (grupo.size() == 1 && chave.last().startsWith("CHAVE") && &conexao == &nDMConexao)
        return proximo->second = ReservarCodigos(tabela, chave.last(), ComParametros(grupo), doGrupo, linha.RecordCount());
    // A shared number must be free in each of the tables, so the highest answer counts: 12 from
    // one and 15 from another give 15.
    for (const QString &fonte : QStringList{tabela} + (valores.contains(tabela) ? valores.at(tabela).Tambem : QStringList()))
        proximo->second = std::max(proximo->second, PegarProximoCodigo(fonte, chave.last(), ComParametros(grupo), doGrupo, 0, 1, conexao));
    return proximo->second;
}

// ---- writing

/// The columns that tell a row from the others. A table without a key has none, unless it only ties codes together.
QStringList TnCopiarTabelas::Identidade(const QString &tabela) const
{
    const QStringList &colunas = grafo.Colunas(tabela);
    const auto ehCodigo = [](const QString &coluna) { return coluna.startsWith("CODIGO") || coluna.startsWith("CONTACTB"); };
    if (grafo.Chave(tabela).isEmpty() && agrupar && std::ranges::all_of(colunas, ehCodigo))
        return colunas;
    QStringList chave = grafo.Chave(tabela);
    // Columns that foreign keys point at count too, since changing them in place would leave the
    // referring rows without their master.
    for (const TnRelacao &estrangeira : grafo.ChavesEstrangeiras(tabela))
        chave << estrangeira.ColunasMestre;
    chave.removeDuplicates();
    return chave;
}

/// Deals with the rows that give way, and answers their condition.
QString TnCopiarTabelas::Colidir(TnPasso &passo)
{
    const TnEntity &entity = passo.Entity;
    // The entity's own collision key goes before the primary key, and a table without either is
    // compared by its identity.
    const QStringList chave = !entity.ChaveDeColisao.isEmpty() ? entity.ChaveDeColisao
        : grafo.Chave(entity.Tabela).isEmpty()                 ? Identidade(entity.Tabela)
                                                               : grafo.Chave(entity.Tabela);
    if (!agrupar || chave.isEmpty())
        return {};
    const QString colide = NoDestino(entity.Tabela, chave), condicao = passo.Novas + " and " + colide;
    // The function gets each colliding row with its new values and the old key as CHAVEANTIGA.
    // Without one the rows are just left out of the insert and counted. Either way they add to
    // Escritas, which Retirar() compares with the rows it deletes.
    if (entity.OnKeyViolation) {
        const auto linhas = ExecutarSQL(QString("select %1, %2 as CHAVEANTIGA from %3 where %4")
                                            .arg(NovosValores(entity.Tabela, grafo.Colunas(entity.Tabela)),
                                                 TextoDaChave(Qualificadas(entity.Tabela, chave)), entity.Tabela, condicao),
                                        {}, conexao);
        for (; !linhas->Eof(); linhas->Next(), ++passo.Escritas)
            entity.OnKeyViolation(*linhas);
    } else {
        passo.Escritas = PegarQtdRegistro(entity.Tabela, condicao, {}, conexao);
        if (passo.Escritas > 0 && entity.Tabela != Raiz())
            descartadas[entity.Tabela] = passo.Escritas;
    }
    // Without collisions the insert needs no further condition.
    return passo.Escritas > 0 ? colide : QString();
}

/// What a row can't have while it is written: a link to a row of its own table may lead to one that comes later.
QStringList TnCopiarTabelas::Adiadas(const TnEntity &entity) const
{
    // In a move the old row still holds its unique value while the new one is written, so these
    // columns start as null too.
    QStringList colunas = entity.Unicas;
    for (const TnRelacao &estrangeira : grafo.ChavesEstrangeiras(entity.Tabela))
        if (estrangeira.Tabela == entity.Tabela && !grafo.Chave(entity.Tabela).contains(estrangeira.Colunas.last()))
            colunas << estrangeira.Colunas.last();
    return colunas;
}

void TnCopiarTabelas::Incluir(TnPasso &passo)
{
    const QString &tabela = passo.Entity.Tabela;
    // Colidir() comes first, as it decides which rows are left to insert and sets the count that
    // the insert adds to.
    const QString colide = Colidir(passo), condicao = passo.Novas + TemDados(" and not ", colide);
    const QStringList adiadas = Adiadas(passo.Entity), &chave = grafo.Chave(tabela);
    for (const QString &coluna : adiadas) {
        // The new value comes first and the new key after it, the order in which the update below
        // names its parameters. A null needs no update, since the row is inserted with null
        // anyway.
        const auto linhas = ExecutarSQL(QString("select %1 from %2 where %3 and %4 is not null")
                                            .arg(NovosValores(tabela, QStringList{coluna} + chave), tabela, condicao, coluna),
                                        {}, conexao);
        for (; !linhas->Eof(); linhas->Next()) {
            VariantList parametros;
            for (int i = 0; i < linhas->FieldCount(); ++i)
                parametros.push_back(linhas->Fields(i).AsVariant());
            passo.Adiados.emplace_back(QString("update %1 set %2 = :%2 where %3").arg(tabela, coluna, ComParametros(chave)), parametros);
        }
    }

    QStringList novos;
    // A postponed column goes before a fixed value, and a fixed value before the computed one.
    for (const QString &coluna : grafo.Colunas(tabela))
        novos << (adiadas.contains(coluna)                    ? "null"
                      : passo.Entity.Valores.contains(coluna) ? passo.Entity.Valores.at(coluna)
                                                              : NovoValor(tabela, coluna));
    passo.Escritas += conexao.ExecutarSQLDireto(QString("insert into %1 (%2) select %3 from %1 where %4")
                                                    .arg(tabela, grafo.Colunas(tabela).join(", "), novos.join(", "), condicao));
}

// Changes the rows that keep their identity. Those that don't were already written anew by
// Incluir() and are left as they are until Retirar() deletes them.
void TnCopiarTabelas::Alterar(const TnPasso &passo)
{
    const QString &tabela = passo.Entity.Tabela;
    QStringList atribuicoes;
    const QStringList identidade = Identidade(tabela);
    for (const QString &coluna : grafo.Colunas(tabela))
        if (const QString novo = NovoValor(tabela, coluna); !identidade.contains(coluna) && novo != tabela + '.' + coluna)
            atribuicoes << coluna + " = " + novo;
    if (const QString mudanca = Mudanca(tabela, identidade); !atribuicoes.isEmpty())
        conexao.ExecutarSQLDireto(
            QString("update %1 set %2 where %3%4")
                .arg(tabela, atribuicoes.join(", "), passo.Afetadas, mudanca.isEmpty() ? "" : " and " + Nao(mudanca)));
}

void TnCopiarTabelas::Retirar(const TnPasso &passo)
{
    const QString &tabela = passo.Entity.Tabela;
    // Mover() writes no rows for a derived table, so all its affected rows go, and with Novas
    // empty nothing more happens to it.
    if (passo.Entity.Derivada)
        LimpaRegistro(tabela, passo.Afetadas, {}, conexao);
    if (passo.Novas.isEmpty())
        return;
    // Rows linked to each other within the table would block their own deletion, so the links are
    // cleared first.
    for (const QString &coluna : Adiadas(passo.Entity))
        if (!passo.Entity.Unicas.contains(coluna)) // these go with their rows, and may be required
            UpDateValorCampo(tabela, coluna, {}, passo.Novas, {}, conexao);
    // With 8 rows inserted and 2 that gave way, 10 may be deleted. An eleventh came in after the
    // insert and has no copy, so the exception stops its loss; undoing the rest is up to the
    // caller's transaction.
    if (LimpaRegistro(tabela, passo.Novas, {}, conexao) > passo.Escritas)
        throw Exception(QString("Outra estação gravou em %1 durante o processo. Nada foi alterado; execute-o novamente.").arg(tabela));
}
