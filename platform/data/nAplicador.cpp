// Writing a dataset's changes back to the database.
#include "nClientDataSet.h"
#include "nCripto.h"
#include "nDMConexao.h"
#include "nEscritaPropria.h"
#include "nExcecoes.h"
#include "nTransacao.h"
#include <QRegularExpression>

// ---- a changed row, as handlers see it

Variant TnDelta::OldValue(const QString &nome) const
{
    // A new row has no earlier state, so its old values are null.
    const TField &campo = DataSet.FieldByName(nome);
    return Kind == ukInsert ? Variant() : DataSet.Coluna(campo).ParaVariant(DataSet.Original(linha, campo.Index()));
}

// Read from the live row, so it shows what a handler has set with SetNewValue.
Variant TnDelta::NewValue(const QString &nome) const { return DataSet.ValorDaLinha(linha, DataSet.FieldByName(nome)); }

// In a new row a column counts as changed when it isn't null; null ones stay out of the insert and
// the database's default applies. A modified row is compared with its original, so a value edited
// and then put back is no change. For a deleted row the answer is false.
bool TnDelta::Mudou(const TField &campo) const
{
    const TnColunaMem &coluna = DataSet.Coluna(campo);
    if (Kind == ukInsert)
        return !coluna.Nula(linha);
    return Kind == ukModify && coluna.Comparar(linha, DataSet.Original(linha, campo.Index())) != 0;
}

bool TnDelta::Mudou(const QString &nome) const { return Mudou(DataSet.FieldByName(nome)); }

void TnDelta::SetNewValue(const QString &nome, const Variant &valor)
{
    const TField &campo = DataSet.FieldByName(nome);
    std::vector<std::pair<int, TnCelula>> valores;
    // Converted before anything is touched: if the value doesn't fit the column, the row stays as
    // it was.
    valores.emplace_back(campo.Index(), TnColunaMem::Converter(campo.DataType, campo.DecimalCount, campo.Size, valor));
    // The original has to be noted before the first change, or Mudou and the search for the row
    // would miss it. Once the field differs, the note exists and must stay: with 5 in the
    // database, 6 typed and 7 set here, the old value is still 5.
    if (Kind == ukModify && !Mudou(campo)) {
        std::vector<std::pair<int, TnCelula>> antes;
        antes.emplace_back(campo.Index(), DataSet.Coluna(campo).Celula(linha));
        DataSet.dados->Anotar(linha, ukModify, std::move(antes));
    }
    DataSet.dados->Alterar(linha, valores);
}

// ---- the apply

class TnClientDataSet::TnAplicador {
public:
    explicit TnAplicador(TnClientDataSet &ds) : ds(ds)
    {
        // Without a TableName the table that most fields come from is taken. Upper case matters
        // because the name is quoted in the statements.
        tabela = ds.TableName.isEmpty() ? TabelaPrincipal() : ds.TableName.toUpper();
        if (tabela.isEmpty())
            throw Exception(QString("%1: não se sabe em que tabela gravar.").arg(ds.Caption));
        // Fields of joined tables are left out; one that names no table is taken to belong to this
        // one.
        for (const auto &campo : ds.campos)
            if (!campo->Calculado && campo->InUpdate && (campo->Tabela.isEmpty() || campo->Tabela == tabela))
                gravaveis.push_back(campo.get());
        // KeyFields, separated by semicolons, takes precedence over the primary key that the
        // database reports.
        const QStringList nomes =
            ds.KeyFields.isEmpty() ? ds.Conexao->PegarChavePrimaria(tabela) : ds.KeyFields.split(u';', Qt::SkipEmptyParts);
        for (const QString &nome : nomes) {
            // Compared by the column's name in the table, not the field's name in the query. A key
            // column that isn't writable isn't found either, and the whole apply is refused. With
            // no key at all, inserts still work and Gravar refuses the rest.
            const auto achado =
                std::ranges::find_if(gravaveis, [&](const TField *c) { return !Coluna(*c).compare(nome.trimmed(), Qt::CaseInsensitive); });
            if (achado == gravaveis.end())
                throw Exception(QString("A consulta não traz o campo \"%1\" da chave da tabela %2.").arg(nome, tabela));
            chave.push_back(*achado);
        }
        if (ds.Conexao->PegarTipoCon() == FireBird && ds.Conexao->PegarChavePrimaria(tabela).isEmpty())
            umaSo = " rows 1"; // without a key two rows may be the same, and one is meant
    }

    // Writes one row with one statement. With key ID 7 and PRECO changed from 10 to 12, it runs
    // update ... set "PRECO" = ? where "ID" = ? and "PRECO" = ? with 12, 7, 10. When no row
    // matches, ExcluirMudadaAqui decides.
    void Gravar(const TnDelta &delta)
    {
        std::vector<const TField *> mudados;
        if (delta.Kind != ukDelete) {
            // A row without changed columns sends no statement and still counts as written.
            std::ranges::copy_if(gravaveis, std::back_inserter(mudados), [&](const TField *campo) { return delta.Mudou(*campo); });
            if (mudados.empty())
                return;
        }
        // The row is found by its key and by what the changed columns held, so that nobody's change is overwritten unseen. A row
        // that goes is found by all of them.
        std::vector<const TField *> onde;
        if (delta.Kind != ukInsert) {
            if (chave.empty())
                throw Exception(QString("A tabela %1 não tem chave primária: o registro não pode ser localizado.").arg(tabela));
            // The key comes first, and its columns are skipped below so that they don't appear
            // twice.
            onde.assign(chave.begin(), chave.end());
            const auto &comparados = delta.Kind == ukDelete ? ParaExcluir(delta) : mudados;
            std::ranges::copy_if(comparados, std::back_inserter(onde),
                                 [&](const TField *campo) { return Comparavel(*campo) && std::ranges::find(chave, campo) == chave.end(); });
            // Columns that the statement can't compare are read and compared here beforehand; one
            // that differs is treated like a statement that found no row.
            if (!std::ranges::all_of(comparados, [&](const TField *campo) { return Comparavel(*campo) || EstaComoEra(delta, *campo); }))
                return ExcluirMudadaAqui(delta);
        }
        VariantList valores, antigos;
        for (const TField *campo : mudados) {
            const Variant novo = delta.NewValue(campo->FieldName);
            // Null stays null instead of being enciphered, so that it can still be found with "is
            // null".
            valores.push_back(campo->Definicao.Criptografar && !novo.IsNull() ? Variant(Cripto(novo.AsString())) : novo);
        }
        std::vector<bool> nulos;
        for (const TField *campo : onde) {
            // The old values are used even for the key, so a row whose key was edited is found
            // under its former one.
            const Variant antigo = ds.Coluna(*campo).ParaVariant(ds.Original(delta.linha, campo->Index()));
            nulos.push_back(antigo.IsNull());
            // A null takes no parameter, since its condition is "is null"; nulos tells Comando
            // which ones those are.
            if (!antigo.IsNull())
                antigos.push_back(antigo);
        }
        // New values first, then old ones, in the order of the question marks: set before where.
        valores.insert(valores.end(), antigos.begin(), antigos.end());
        TnSQLPreparado &comando = Comando(delta.Kind, mudados, onde, nulos);
        if (comando.Params(valores).Executar() == 0)
            ExcluirMudadaAqui(delta);
    }

    /// A choice that a new row left to the database is shown as it was made there.
    void MostrarEscolhas(TnDelta &delta) const
    {
        // Must run after the insert, or the default would be sent as a value of the row. In a new
        // row, unchanged means null, so nothing the user chose is replaced.
        for (const TField *campo : gravaveis)
            if (campo->Definicao.Enabled && !campo->Definicao.NomesValores.empty() && !delta.Mudou(*campo))
                if (const QString padrao = Padrao(*campo); !padrao.isEmpty())
                    delta.SetNewValue(campo->FieldName, padrao);
    }

private:
    using TnForma = std::tuple<TnUpdateKind, std::vector<const TField *>, std::vector<bool>>;

    // Origem is the column's name in the table when the query gave the field another one.
    static QString Coluna(const TField &campo) { return campo.Origem.isEmpty() ? campo.FieldName : campo.Origem; }
    static QString Nome(const TField &campo) { return u'"' + Coluna(campo).toUpper() + u'"'; }

    [[noreturn]] void Recusar(const TnDelta &delta) const
    {
        QStringList partes;
        for (const TField *parte : chave)
            if (!parte->DisplayLabel.isEmpty()) // the others are the same for all rows on the screen
                partes << parte->Caption() + u' ' + delta.OldValue(parte->FieldName).AsString();
        const QString qual = partes.isEmpty() ? QString() : " (" + partes.join(", ") + u')';
        throw EDatabaseError(QString("Outra estação alterou ou excluiu este registro%1. Atualize os dados e tente novamente. (tabela %2)")
                                 .arg(qual, tabela));
    }

    /// A statement compares neither long values nor enciphered ones, which may still be the plain texts of old rows.
    static bool Comparavel(const TField &campo) { return campo.DataType < ftMemo && !campo.Definicao.Criptografar; }

    /// What the table's columns hold when they are left out: a plain value, or an empty text for what only the database knows.
    const std::map<QString, QString> &Padroes() const
    {
        // Read once per thread, database and table; a default altered later isn't noticed while
        // the thread lives. The returned reference stays valid because a map doesn't move its
        // entries.
        thread_local std::map<std::pair<QString, QString>, std::map<QString, QString>> lidos;
        const std::pair chave(ds.Conexao->Config().Servidor + u':' + ds.Conexao->Database(), tabela);
        if (const auto lido = lidos.find(chave); lido != lidos.end())
            return lido->second;
        std::map<QString, QString> padroes;
        if (ds.Conexao->PegarTipoCon() == FireBird) {
            // The column's own default goes before that of its domain. Names are trimmed because
            // the system tables pad them with blanks.
            TnSQLPreparado leitura = ds.Conexao->Preparar(
                "select trim(R.RDB$FIELD_NAME), cast(coalesce(R.RDB$DEFAULT_SOURCE, F.RDB$DEFAULT_SOURCE) as varchar(200)) "
                "from RDB$RELATION_FIELDS R join RDB$FIELDS F on F.RDB$FIELD_NAME = R.RDB$FIELD_SOURCE "
                "where R.RDB$RELATION_NAME = ? and coalesce(R.RDB$DEFAULT_SOURCE, F.RDB$DEFAULT_SOURCE) is not null");
            leitura.Params({tabela}).Abrir();
            static const QRegularExpression valor("^default\\s+(?:'([^']*)'|([0-9.]+))", QRegularExpression::CaseInsensitiveOption);
            while (leitura.Buscar()) {
                // One group at most has matched, so joining them gives its text: "default 'A'"
                // gives A, "default 0" gives 0, and "default current_timestamp" gives an empty
                // text.
                const auto achado = valor.match(leitura.Valor(1).AsString().trimmed());
                padroes[leitura.Valor().AsString()] = achado.captured(1) + achado.captured(2);
            }
        }
        return lidos[chave] = std::move(padroes);
    }

    QString Padrao(const TField &campo) const
    {
        // Empty both for a column without a default and for one whose default isn't a plain value.
        const auto padrao = Padroes().find(Coluna(campo).toUpper());
        return padrao == Padroes().end() ? QString() : padrao->second;
    }

    /// A column that was left out when the row was added here may hold its default by now.
    std::vector<const TField *> ParaExcluir(const TnDelta &delta)
    {
        std::vector<const TField *> comparados;
        // With a default of 0, a row added here without the column shows null while the database
        // holds 0; comparing them would refuse the deletion. Fields that name no table aren't
        // compared either.
        std::ranges::copy_if(gravaveis, std::back_inserter(comparados), [&](const TField *campo) {
            return campo->Tabela == tabela && !(Padroes().contains(Coluna(*campo).toUpper()) && delta.OldValue(campo->FieldName).IsNull());
        });
        return comparados;
    }

    /// What this program itself has changed behind the dataset is no colleague's work. Anything else is refused.
    void ExcluirMudadaAqui(const TnDelta &delta)
    {
        // Just deletions on Firebird get a second chance, since the record version is needed to
        // tell who wrote the row.
        if (delta.Kind != ukDelete || ds.Conexao->PegarTipoCon() != FireBird)
            Recusar(delta);
        const auto [condicao, valores] = PelaChave(delta);
        // RDB$RECORD_VERSION is the number of the transaction that last wrote the row. If it was
        // one of this program's, the row is deleted by its key alone; if it is gone or belongs to
        // another, the deletion is refused.
        TnSQLPreparado leitura =
            ds.Conexao->Preparar(QString("select RDB$RECORD_VERSION, current_connection from \"%1\" where %2").arg(tabela, condicao));
        leitura.Params(valores).Abrir();
        if (!leitura.Buscar() || !EhTransacaoPropria(leitura.Valor(1).AsInteger(), leitura.Valor(0).AsInteger())
            || ds.Conexao->Preparar(QString("delete from \"%1\" where %2").arg(tabela, condicao)).Params(valores).Executar() == 0)
            Recusar(delta);
    }

    std::pair<QString, VariantList> PelaChave(const TnDelta &delta) const
    {
        QStringList condicoes;
        VariantList valores;
        for (const TField *parte : chave) {
            // Null parts add no value, so the list matches the question marks one to one.
            const Variant valor = delta.OldValue(parte->FieldName);
            condicoes << Nome(*parte) + (valor.IsNull() ? " is null" : " = ?");
            if (!valor.IsNull())
                valores.push_back(valor);
        }
        return {condicoes.join(" and "), valores};
    }

    /// Looks at such a column.
    bool EstaComoEra(const TnDelta &delta, const TField &campo) const
    {
        const auto [condicao, valores] = PelaChave(delta);
        TnSQLPreparado leitura =
            ds.Conexao->Preparar(QString("select %1 from \"%2\" where %3%4")
                                     .arg(Nome(campo), tabela, condicao,
                                          // A lock counts as a change, which would then be this program's.
                                          ds.Conexao->PegarTipoCon() == FireBird && delta.Kind != ukDelete ? " with lock" : ""));
        leitura.Params(valores).Abrir();
        // The row is gone, which counts as changed.
        if (!leitura.Buscar())
            return false;
        const TnCelula antes = ds.Original(delta.linha, campo.Index());
        // Such a value is known here just by its blob's number. The same number in the row means
        // that nobody has replaced it, and the content needn't be fetched.
        if (!antes.Nula && antes.Texto.Remoto()) {
            const TnCelulaBanco &agora = leitura.Comando().Linha()[0];
            return !agora.Nula && agora.Numero == ds.dados->Remotos.at(size_t(antes.Texto.Identificacao())).Blob;
        }
        const Variant agora = leitura.Valor(), era = ds.Coluna(campo).ParaVariant(antes);
        if (campo.DataType == ftBlob)
            return agora.AsBytes() == era.AsBytes();
        // The same accented letter may be stored as one character or as two; normalizing keeps
        // that from looking like a change.
        const auto texto = [](const Variant &valor) { return valor.AsString().normalized(QString::NormalizationForm_C); };
        // An enciphered column matches either as plain text, from an old row, or as the enciphered
        // form of the old value.
        return texto(agora) == texto(era) || (campo.Definicao.Criptografar && agora.AsString() == Cripto(era.AsString()));
    }

    QString TabelaPrincipal() const
    {
        // Fields that come from A, B, B give B: A leads with 1, B draws level without replacing
        // it, then wins with 2. On a tie the table that got there first stays. Without table names
        // the result is empty, and the constructor refuses.
        std::map<QString, int> contagem;
        QString melhor;
        for (const auto &campo : ds.campos)
            if (!campo->Tabela.isEmpty() && ++contagem[campo->Tabela] > contagem[melhor])
                melhor = campo->Tabela;
        return melhor;
    }

    /// Rows that change the same columns share one prepared statement.
    TnSQLPreparado &Comando(TnUpdateKind tipo, const std::vector<const TField *> &mudados, const std::vector<const TField *> &onde,
                            const std::vector<bool> &nulos)
    {
        const TnForma forma{tipo, mudados, nulos};
        if (const auto achado = comandos.find(forma); achado != comandos.end())
            return achado->second;
        QStringList colunas, condicoes;
        for (const TField *campo : mudados)
            colunas << Nome(*campo);
        for (size_t i = 0; i < onde.size(); ++i) {
            const QString padrao = nulos[i] ? Padrao(*onde[i]) : QString(); // it may have been left out when the row was added here
            // For a null STATUS whose default is 0 this gives ("STATUS" is null or "STATUS" =
            // '0'). Neither null form takes a parameter, in step with Gravar's list.
            condicoes << (padrao.isEmpty() ? Nome(*onde[i]) + (nulos[i] ? " is null" : " = ?")
                                           : QString("(%1 is null or %1 = '%2')").arg(Nome(*onde[i]), padrao));
        }
        QString sql;
        switch (tipo) {
        case ukInsert:
            sql =
                QString("insert into \"%1\" (%2) values (%3)").arg(tabela, colunas.join(u','), QStringList(colunas.size(), "?").join(u','));
            break;
        case ukModify:
            // Joining puts " = ?" after each column but the last, which gets its own from the
            // pattern.
            sql = QString("update \"%1\" set %2 = ? where %3").arg(tabela, colunas.join(" = ?, "), condicoes.join(" and ")) + umaSo;
            break;
        case ukDelete: sql = QString("delete from \"%1\" where %2").arg(tabela, condicoes.join(" and ")) + umaSo; break;
        }
        return comandos.emplace(forma, ds.Conexao->Preparar(sql)).first->second;
    }

    TnClientDataSet &ds;
    QString tabela, umaSo;
    std::vector<TField *> gravaveis, chave;
    std::map<TnForma, TnSQLPreparado> comandos;
};

// Writes the pending rows in one transaction and returns how many failed. A negative maxErros sets
// no limit, 0 stops at the first failure, and 2 stops at the third. Stopping undoes the whole
// apply.
int TnClientDataSet::ApplyUpdates(int maxErros)
{
    CheckBrowseMode();
    UltimoErro.clear();
    const std::vector<TnPendente> pendentes = Pendentes();
    // With nothing pending, neither the transaction nor AfterApplyUpdates takes place.
    if (pendentes.empty()) {
        MergeChangeLog();
        return 0;
    }
    // Built before the transaction, so an unknown table or missing key column fails before a row
    // is written.
    TnAplicador aplicador(*this);
    int erros = 0;
    bool parar = false;
    std::vector<uint32_t> gravadas, desfeitas;
    TnTransacao transacao(*Conexao);
    for (const TnPendente &pendente : pendentes) {
        TnDelta delta(*this, pendente.Tipo, pendente.Linha);
        // The flag is cleared on entry, so each row runs once unless the error handler answers
        // raCorrect; the row is then tried again and the failure isn't counted.
        for (bool repetir = true; std::exchange(repetir, false);) {
            // What a handler wrote for a refused row goes with it.
            std::optional<TnTransacao> ponto;
            if (BeforeUpdateRecord || AfterUpdateRecord)
                ponto.emplace(*Conexao);
            try {
                bool aplicado = false;
                // A handler that sets aplicado has written the row itself, and Gravar is skipped.
                if (BeforeUpdateRecord)
                    BeforeUpdateRecord(delta, aplicado);
                if (!aplicado)
                    aplicador.Gravar(delta);
                if (AfterUpdateRecord)
                    AfterUpdateRecord(delta);
                if (OnGravar && !aplicado && pendente.Tipo == ukInsert)
                    aplicador.MostrarEscolhas(delta);
                if (ponto)
                    ponto->Commit();
                gravadas.push_back(pendente.Linha);
            } catch (const std::exception &erro) {
                // The row's inner transaction ends before the error handler is asked, so that
                // nothing of the failed attempt is left when it decides.
                ponto.reset();
                UltimoErro = MensagemDe(erro);
                // Without a handler the row is skipped: it stays pending and counts as an error.
                const TnReconcileAction acao = OnReconcileError ? OnReconcileError(delta, erro) : raSkip;
                repetir = acao == raCorrect;
                if (repetir)
                    continue;
                ++erros;
                if (acao == raCancel)
                    desfeitas.push_back(pendente.Linha);
                parar = acao == raAbort || (maxErros >= 0 && erros > maxErros);
            }
        }
        if (parar)
            break;
    }
    // Runs before the commit, so what it writes stands or falls with the rows.
    if (!parar && AfterApplyUpdates)
        AfterApplyUpdates(*this);
    parar ? transacao.RollBack() : transacao.Commit();
    // Rows leave the change log just when they were committed. After a stop they stay pending and
    // the next apply sends them again.
    if (!parar)
        for (const uint32_t outra : gravadas)
            dados->Esquecer(outra);
    // Rows the handler cancelled are reverted even when the apply was stopped.
    for (const uint32_t outra : desfeitas)
        NaLinha(outra, [&] { RevertRecord(); });
    return erros;
}
