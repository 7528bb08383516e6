/*
 * Works out which tables depend on a given one, from foreign keys, from columns that repeat a key
 * by name, and from a list of adjustments that has the last word. The constructor loads all of
 * this, and the queries then work in memory. Diretas finds the relations to one master,
 * Referencias adds those handed on by foreign keys, Relacoes goes on down through the parts, and
 * Dependentes puts the tables found in an order with masters first.
 */
#include "nGrafoTabelas.h"
#include "nEstruturaSQL.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include <set>

namespace {

const std::map<QString, TnRelacao::TnTipo> Palavras = {
    {"part", TnRelacao::Parte}, {"refers", TnRelacao::Referencia}, {"link", TnRelacao::Vinculo}};

void ParaCadaLinha(TnDMConexao &conexao, TnEstruturaSQL tipo, const QString &resto,
                   const std::function<void(const std::function<QString(const char *)> &)> &acao)
{
    TnSQLPreparado linhas =
        conexao.Preparar(QString("select * from (%1) E %2").arg(PegarEstruturaSQL(tipo, conexao.PegarTipoCon()), resto));
    // Positions are looked up once for each select, not for each row. The names passed to campo
    // have to be columns of that select.
    std::map<std::string, size_t, std::less<>> posicoes;
    for (const TnColunaBanco &coluna : linhas.Comando().Colunas())
        posicoes.emplace(coluna.Nome.toStdString(), posicoes.size());
    const std::function<QString(const char *)> campo = [&](const char *nome) {
        // Trimmed because names can come padded with blanks, and they serve as keys of the map.
        return linhas.Valor(posicoes.find(nome)->second).AsString().trimmed();
    };
    for (linhas.Abrir(); linhas.Buscar();)
        acao(campo);
}

bool Contem(const QStringList &todas, const QStringList &algumas)
{
    // An empty list is contained in any other, so callers have to treat a table without a key
    // themselves.
    return std::ranges::all_of(algumas, [&](const QString &coluna) { return todas.contains(coluna); });
}

/// The same pairs of columns, in whatever order.
bool Mesma(const TnRelacao &a, const TnRelacao &b)
{
    if (a.Tabela != b.Tabela || a.Mestre != b.Mestre || a.Colunas.size() != b.Colunas.size())
        return false;
    // Compares column by column through the master's names, so A, B to X, Y equals B, A to Y, X. A
    // master column that b lacks gives index -1, for which value() returns an empty name that
    // matches nothing.
    for (qsizetype i = 0; i < a.Colunas.size(); ++i)
        if (b.Colunas.value(b.ColunasMestre.indexOf(a.ColunasMestre[i])) != a.Colunas[i])
            return false;
    return true;
}

/// The one that is in the list now.
TnRelacao &Incluir(std::vector<TnRelacao> &relacoes, const TnRelacao &nova)
{
    // A relation already there keeps its type and constraint name; the caller may change them
    // through the reference, which holds only until the list grows.
    const auto achada = std::ranges::find_if(relacoes, [&](const TnRelacao &relacao) { return Mesma(relacao, nova); });
    return achada != relacoes.end() ? *achada : relacoes.emplace_back(nova);
}

}

// ---- reading

TnGrafoTabelas::TnGrafoTabelas(TnDMConexao &conexao)
{
    LerEstrutura(conexao);
    LerChavesEstrangeiras(conexao);
    LerLista();
}

void TnGrafoTabelas::LerEstrutura(TnDMConexao &conexao)
{
    // Makes an empty entry for each table. This has to come first, as the two passes below only
    // fill entries that exist.
    ParaCadaLinha(conexao, neTabelas, {}, [&](const auto &campo) { tabelas[campo("TAB_KEY")]; });
    const auto acrescentar = [&](QStringList TnTabela::*lista) {
        return [this, lista](const auto &campo) {
            if (const auto tabela = tabelas.find(campo("TAB_KEY")); tabela != tabelas.end()) // views have columns too
                tabela->second.*lista << campo("FLD");
        };
    };
    ParaCadaLinha(conexao, neColunas, "where CALCULADA = 0 order by POSICAO", acrescentar(&TnTabela::Colunas));
    // A key with a column that may be empty is a unique constraint under the name of a primary key.
    ParaCadaLinha(conexao, neIndices, "where PRIMARIA = 1 or UNICO = 'UNIQUE' and INDICE like 'PK%' order by POSICAO",
                  acrescentar(&TnTabela::Chave));
}

void TnGrafoTabelas::LerChavesEstrangeiras(TnDMConexao &conexao)
{
    // The order brings the rows of one constraint together, so a new relation begins where the
    // name changes. A key of two columns arrives as two rows and ends as one relation with two
    // pairs.
    ParaCadaLinha(conexao, neReferencias, "order by RESTRICAO, POSICAO", [&](const auto &campo) {
        std::vector<TnRelacao> &chaves = tabelas[campo("TAB_MESTRE")].Estrangeiras;
        if (chaves.empty() || chaves.back().Restricao != campo("RESTRICAO"))
            chaves.push_back({.Tabela = campo("TAB_KEY"),
                              .Mestre = campo("TAB_MESTRE"),
                              .Tipo = campo("CASCATA") == "1" ? TnRelacao::Parte : TnRelacao::Referencia,
                              .Restricao = campo("RESTRICAO")});
        chaves.back().Colunas << campo("FLD");
        chaves.back().ColunasMestre << campo("FLD_MESTRE");
    });
}

void TnGrafoTabelas::LerLista()
{
    for (const QString &linha : LerArquivo(":/dependencies.txt").split('\n')) {
        // A line has a master, a word and then items; what follows # is dropped. "CLIENTE part
        // PEDIDO.EMPRESA+CODIGO?" gives the table PEDIDO, the columns EMPRESA and CODIGO, and an
        // entry that may go unmatched. Without a dot the table stays empty, which stands for every
        // table.
        const QStringList palavras = linha.section('#', 0, 0).simplified().split(' ');
        for (const QString &item : palavras.mid(2))
            ajustes.push_back(
                {palavras[0], palavras[1], item.section('.', -2, -2), item.section('.', -1).remove('?').split('+'), item.endsWith('?')});
    }
}

QStringList TnGrafoTabelas::ConferirLista() const
{
    QStringList falhas;
    for (const TnAjuste &ajuste : ajustes)
        if (!tabelas.contains(ajuste.Mestre) || (ajuste.Palavra != "not" && !Palavras.contains(ajuste.Palavra))
            || (!ajuste.Opcional && Listadas(ajuste).empty()))
            falhas << QStringList{ajuste.Mestre, ajuste.Palavra, ajuste.Tabela, ajuste.Colunas.join('+')}.join(' ');
    return falhas;
}

QStringList TnGrafoTabelas::Tabelas() const
{
    QStringList nomes;
    for (const auto &[nome, tabela] : tabelas)
        nomes << nome;
    return nomes;
}

const TnGrafoTabelas::TnTabela &TnGrafoTabelas::Tabela(const QString &nome) const
{
    const auto achada = tabelas.find(nome.toUpper());
    if (achada == tabelas.end())
        throw Exception(QString("A tabela \"%1\" não existe.").arg(nome));
    return achada->second;
}

// ---- relations

/// The master is part of what a row is, not just something that it mentions.
bool TnGrafoTabelas::Identifica(const TnRelacao &relacao) const
{
    // True where all columns of the relation belong to the table's own key. With the key PEDIDO,
    // SEQ, a relation by PEDIDO identifies the row; one by a column outside the key doesn't. A
    // table without a key counts as identified.
    return Chave(relacao.Tabela).isEmpty() || Contem(Chave(relacao.Tabela), relacao.Colunas);
}

std::vector<TnRelacao> TnGrafoTabelas::Listadas(const TnAjuste &ajuste) const
{
    const QStringList &chave = Chave(ajuste.Mestre);
    // The listed columns take the place of the last ones in the master's key: EMPRESA, CODIGO with
    // CLIENTE listed becomes EMPRESA, CLIENTE. The comparison of sizes below refuses a list longer
    // than the key.
    const QStringList colunas = chave.mid(0, chave.size() - ajuste.Colunas.size()) + ajuste.Colunas;
    std::vector<TnRelacao> relacoes;
    for (const auto &[nome, tabela] : tabelas)
        if ((ajuste.Tabela.isEmpty() || ajuste.Tabela == nome) && colunas.size() == chave.size() && Contem(tabela.Colunas, colunas))
            relacoes.push_back({nome, colunas, ajuste.Mestre, chave});
    return relacoes;
}

std::vector<TnRelacao> TnGrafoTabelas::Diretas(const QString &mestre, bool raiz) const
{
    const QStringList &chave = Chave(mestre);
    std::vector<TnRelacao> relacoes = ChavesEstrangeiras(mestre);
    // Away from the table that was asked for, names count only where the key is named after its table: a key such as
    // company and date is that of many tables which have nothing to do with each other. A bare SEQ says so little that
    // it counts only in tables that are named after the master.
    const bool soSequencia = chave.endsWith("SEQ") || chave.endsWith("SEQUENCIA");
    // A key EMPRESA, CODIGOCLIENTE of the table CLIENTE is matched by name at any level, a key
    // EMPRESA, DATA only for the table asked for.
    if (!chave.isEmpty() && (raiz || chave.last() == "CODIGO" + mestre || chave.last() == "CHAVE" + mestre))
        for (const auto &[nome, tabela] : tabelas)
            if (nome != mestre && Contem(tabela.Colunas, chave) && (!soSequencia || nome.startsWith(mestre)))
                Incluir(relacoes, {nome, chave, mestre, chave, TnRelacao::Referencia});
    // Settles the types once all relations are known. A table that refers to itself is a link,
    // never its own part; a foreign key that cascades keeps the type Parte it was read with.
    for (TnRelacao &relacao : relacoes)
        if (relacao.Tabela == mestre)
            relacao.Tipo = TnRelacao::Vinculo;
        else if (Identifica(relacao) || (raiz && relacao.Colunas == relacao.ColunasMestre))
            relacao.Tipo = TnRelacao::Parte;

    // The adjustments come last so that they override what was found, and in the order of the
    // list, so a later one can undo an earlier one. A word outside Palavras, such as "not",
    // removes the relation.
    for (const TnAjuste &ajuste : ajustes)
        for (const TnRelacao &listada : ajuste.Mestre == mestre ? Listadas(ajuste) : std::vector<TnRelacao>())
            if (const auto tipo = Palavras.find(ajuste.Palavra); tipo != Palavras.end())
                Incluir(relacoes, listada).Tipo = tipo->second;
            else
                std::erase_if(relacoes, [&](const TnRelacao &relacao) { return Mesma(relacao, listada); });
    return relacoes;
}

std::vector<TnRelacao> TnGrafoTabelas::Referencias(const QString &tabela) const
{
    std::vector<TnRelacao> relacoes = Diretas(tabela.toUpper(), true);
    // A foreign key to a table that holds the key hands it on, perhaps under another name.
    for (size_t i = 0; i < relacoes.size(); ++i) {
        // A copy, because Incluir may move the list while it is in use. The loop goes by index for
        // the same reason and also reaches what it adds, so chains of foreign keys are followed to
        // their end; it stops because Incluir adds nothing twice.
        const TnRelacao acima = relacoes[i];
        for (const TnRelacao &estrangeira : ChavesEstrangeiras(acima.Tabela)) {
            if (!Contem(estrangeira.ColunasMestre, acima.Colunas))
                continue;
            // A part is handed on only if every step is one; a mere reference on the way makes the
            // rest references.
            const bool parte = acima.Tipo == TnRelacao::Parte && (estrangeira.Tipo == TnRelacao::Parte || Identifica(estrangeira));
            TnRelacao herdada{estrangeira.Tabela, {}, acima.Mestre, acima.ColunasMestre, parte ? TnRelacao::Parte : TnRelacao::Referencia};
            // Translates the key into the names of the further table: if PEDIDO has it as CODCLI
            // and ITEM refers to that by PEDCLI, ITEM gets PEDCLI. Contem above makes sure that
            // each column is found.
            for (const QString &coluna : acima.Colunas)
                herdada.Colunas << estrangeira.Colunas[estrangeira.ColunasMestre.indexOf(coluna)];
            // Leaves out a table that would refer to itself by the same columns, which says
            // nothing more than that a row is itself.
            if (herdada.Tabela != herdada.Mestre || herdada.Colunas != herdada.ColunasMestre)
                Incluir(relacoes, herdada);
        }
    }
    return relacoes;
}

std::vector<TnRelacao> TnGrafoTabelas::Relacoes(const QString &tabela) const
{
    std::vector<TnRelacao> relacoes = Referencias(tabela);
    // Level by level. A table that has its owner above takes no further one: its rows are chosen by that.
    std::set<QString> comDono{tabela.toUpper()};
    // inicio parts the relations already looked at from the new ones. A whole level is collected
    // before any of its tables is followed, so a table is owned from the nearest level. Each
    // enters comDono once, which ends the loop even where tables refer to each other in a circle.
    for (size_t inicio = 0; inicio < relacoes.size();) {
        QStringList nivel;
        for (; inicio < relacoes.size(); ++inicio)
            if (relacoes[inicio].Tipo == TnRelacao::Parte && comDono.insert(relacoes[inicio].Tabela).second)
                nivel << relacoes[inicio].Tabela;
        // comDono doesn't grow during this pass, so two masters of one level can both bring in the
        // same table.
        for (const QString &mestre : nivel)
            for (const TnRelacao &relacao : Diretas(mestre, false))
                if (relacao.Tipo == TnRelacao::Vinculo || !comDono.contains(relacao.Tabela))
                    relacoes.push_back(relacao);
    }
    return relacoes;
}

QStringList TnGrafoTabelas::Dependentes(const QString &tabela, const QStringList &primeiras) const
{
    std::map<QString, std::set<QString>> mestres;
    // A table reached only by a link still gets an entry, but the link demands no order.
    for (const TnRelacao &relacao : Relacoes(tabela))
        if (auto &deles = mestres[relacao.Tabela]; relacao.Tipo != TnRelacao::Vinculo)
            deles.insert(relacao.Mestre);
    mestres.erase(tabela.toUpper());
    // Foreign keys between the tables found count for the order too, even where no relation above
    // led along them.
    for (const auto &[nome, acima] : mestres)
        for (const TnRelacao &estrangeira : ChavesEstrangeiras(nome))
            if (const auto detalhe = mestres.find(estrangeira.Tabela); detalhe != mestres.end())
                detalhe->second.insert(nome);

    QStringList ordem;
    std::set<QString> vistas;
    const std::function<void(const QString &)> incluir = [&](const QString &nome) {
        // The name is marked before its masters are visited, so a circle of tables ends here
        // instead of recursing for ever. Names that aren't dependents are passed over.
        if (!mestres.contains(nome) || !vistas.insert(nome).second)
            return;
        for (const QString &mestre : mestres[nome])
            incluir(mestre);
        ordem << nome;
    };
    // The tables in primeiras go as far forward as they can: their masters still come before them.
    for (const QString &nome : primeiras)
        incluir(nome);
    for (const auto &[nome, acima] : mestres)
        incluir(nome);
    return ordem;
}
