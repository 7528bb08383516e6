/*
 * Builds SQL text from table names, column lists and conditions, runs it on a connection, and
 * moves rows between statements, datasets and tables. Single values come through Consultar and a
 * prepared statement, while whole results open a TnClientDataSet that holds the connection by
 * pointer. Writes go to the connection's ExecutarSQLDireto with their values in the order in which
 * the markers stand in the text. GravarCDS works differently: it hangs its own handlers on the
 * dataset for the length of one ApplyUpdates and lets a row writer decide between insert and
 * update. Names and conditions are pasted into the text as they come, and just the values travel
 * as parameters.
 */
#include "nUtilDB.h"
#include "nTabelasLidas.h"
#include "nEstruturaSQL.h"
#include "nLeitorSQL.h"
#include "nSQLTexto.h"
#include "nUtilMascara.h"

namespace {

// A blank condition gives no clause at all, so a select then reads the whole table. The routines
// that update or delete call ExigirCondicao before they come here.
QString Where(const QString &condicao) { return condicao.trimmed().isEmpty() ? QString() : " where " + condicao; }

/// A lost condition must not reach every row of a table.
void ExigirCondicao(const QString &tabela, const QString &condicao)
{
    // This is the same test as in Where, so whatever passes here is sure to produce a where
    // clause.
    if (condicao.trimmed().isEmpty())
        throw EDatabaseError(QString("Falta a condição que escolhe os registros da tabela %1.").arg(tabela));
}

// The statement comes back open but before its first row, so the caller must call Buscar before
// reading a value. Since the table name is simply placed after "from", a join or a select in
// parentheses works too, as TabelaCampoExiste shows.
TnSQLPreparado Consultar(TnDMConexao &conexao, const QString &campos, const QString &tabela, const QString &condicao,
                         const VariantList &valores)
{
    TnSQLPreparado consulta = conexao.Preparar("select " + campos + " from " + tabela + Where(condicao));
    consulta.Params(valores).Abrir();
    return consulta;
}

/// The columns of a table, in its order, without those that the database computes.
QStringList ColunasGravaveis(const QString &tabela, TnDMConexao &conexao)
{
    // The catalogue query is wrapped as a derived table, so that one condition serves whichever
    // text PegarEstruturaSQL gives for this kind of connection.
    TnSQLPreparado colunas = conexao.Preparar(QString("select FLD from (%1) C where TAB_KEY = :TABELA and CALCULADA = 0 order by POSICAO")
                                                  .arg(PegarEstruturaSQL(neColunas, conexao.PegarTipoCon())));
    QStringList nomes;
    for (colunas.Params({tabela.toUpper()}).Abrir(); colunas.Buscar();)
        nomes << colunas.Valor().AsString();
    // An unknown table is no error for the catalogue query, it just yields no rows; without this
    // check the callers would build statements with an empty column list.
    if (nomes.isEmpty())
        throw EDatabaseError(QString("A tabela %1 não existe.").arg(tabela));
    return nomes;
}

/// The order that the database gave the rows, as the dataset names it. Empty where that would sort them otherwise.
QString OrdemDoResultado(const TnClientDataSet &cursor)
{
    // One column that can't be matched gives up the whole order, because sorting by the rest would
    // put the rows elsewhere than the database did.
    QStringList ordem;
    for (const TnOrdemSQL &coluna : PegarOrdemSQL(cursor.CommandText)) {
        // "order by 2" gives 2 here and means Fields(1); a column name gives 0 and is looked up by
        // name instead.
        const int posicao = coluna.Campo.toInt();
        const TField *campo = posicao > 0 && posicao <= cursor.FieldCount() ? &cursor.Fields(posicao - 1) : cursor.FindField(coluna.Campo);
        // The index knows fields by name alone. When two columns share a name, FindField answers
        // one of them, and an order by the other can't be expressed; nor can an order by a column
        // of another table than the field's.
        if (!campo || campo != cursor.FindField(campo->FieldName)
            || (!coluna.Tabela.isEmpty() && !campo->Tabela.isEmpty() && campo->Tabela != coluna.Tabela))
            return {};
        // A text expression without a source column may carry a COLLATE of its own, which the
        // dataset's sort would not follow. The word is searched in the whole statement, so this
        // gives up rather too often than too seldom.
        const bool outraCollate =
            campo->DataType >= ftString && campo->Origem.isEmpty() && cursor.CommandText.contains("COLLATE", Qt::CaseInsensitive);
        if (outraCollate)
            return {};
        ordem << campo->FieldName + (coluna.Decrescente ? " DESC" : QString());
    }
    return ordem.join(u';');
}

}

// ---- whole results

std::unique_ptr<TnClientDataSet> GerarDBModelClientDataSet(const QString &sql, TnDMConexao &conexao)
{
    auto cursor = std::make_unique<TnClientDataSet>();
    cursor->Conexao = &conexao;
    cursor->CommandText = sql;
    return cursor;
}

std::unique_ptr<TnClientDataSet> ExecutarSQL(const QString &sql, const VariantList &valores, TnDMConexao &conexao)
{
    auto cursor = GerarDBModelClientDataSet(sql, conexao);
    cursor->Params = valores;
    cursor->Open();
    // The order is worked out after Open, when the result's fields can be matched with the "order
    // by".
    if (const QString ordem = OrdemDoResultado(*cursor); !ordem.isEmpty())
        cursor->SetIndexFieldNames(ordem);
    return cursor;
}

void RefreshSQL(TnClientDataSet &cursor, const VariantList &valores)
{
    // An empty list means "the same values as before", so it can't be used to clear them.
    if (!valores.empty())
        cursor.Params = valores;
    cursor.Close();
    cursor.Open();
}

TnClientDataSet &CarregarSQL(std::unique_ptr<TnClientDataSet> &cursor, const QString &sql, const VariantList &valores, TnDMConexao &conexao)
{
    // Text and connection must both match for the dataset to be kept. Otherwise a new one takes
    // its place and the old one is destroyed, along with its fields, so callers must not hold
    // references to them across this call.
    if (cursor && cursor->CommandText == sql && cursor->Conexao == &conexao)
        RefreshSQL(*cursor, valores);
    else
        cursor = ExecutarSQL(sql, valores, conexao);
    return *cursor;
}

void SetarParamSQL(TnClientDataSet &cursor, const VariantList &valores) { cursor.Params = valores; }

void SetarParamSQL(TnClientDataSet &cursor, const QString &nome, const Variant &valor)
{
    // The statement is prepared just to learn its parameter names and their positions. If they are
    // EMPRESA and DATA, setting "data" finds position 1, and the resize makes room for both even
    // when EMPRESA has no value yet.
    const QStringList nomes = cursor.Conexao->Preparar(cursor.CommandText).Parametros();
    const qsizetype posicao = nomes.indexOf(nome.toUpper());
    if (posicao < 0)
        throw EDatabaseError(QString("O comando não tem o parâmetro \"%1\".").arg(nome));
    cursor.Params.resize(size_t(nomes.size()));
    cursor.Params[size_t(posicao)] = valor;
}

// ---- single values

Variant PegarValorCampo(const QString &tabela, const QString &campos, const QString &condicao, const VariantList &valores,
                        TnDMConexao &conexao)
{
    // Reads the first row and ignores the others. The statement itself tells how many columns
    // there are, so that "campos" needs no parsing and may hold expressions with commas.
    const auto ler = [&]() -> Variant {
        TnSQLPreparado consulta = Consultar(conexao, campos, tabela, condicao, valores);
        if (!consulta.Buscar())
            return {};
        VariantList resultado(consulta.Comando().Colunas().size());
        for (size_t i = 0; i < resultado.size(); ++i)
            resultado[i] = consulta.Valor(i);
        return resultado.size() == 1 ? resultado.front() : Variant(resultado);
    };
    // Remembered answers exist for the main connection alone. A null pointer means that this
    // question isn't remembered and goes to the database each time.
    std::optional<Variant> *lida = &conexao == &nDMConexao ? TnTabelasLidas::Resposta(tabela, campos, condicao, valores) : nullptr;
    if (!lida)
        return ler();
    // An empty optional means "not asked yet", whereas a stored null means "asked, and there was
    // no row". The second is an answer too and isn't read again.
    if (!*lida)
        *lida = ler();
    return **lida;
}

bool PegarTemRegistro(const QString &tabela, const QString &condicao, const VariantList &valores, TnDMConexao &conexao)
{
    // One fetched row settles the question, so nothing is counted.
    return Consultar(conexao, "1", tabela, condicao, valores).Buscar();
}

int64_t PegarQtdRegistro(const QString &tabela, const QString &condicao, const VariantList &valores, TnDMConexao &conexao)
{
    return PegarValorCampo(tabela, "count(*)", condicao, valores, conexao).AsInteger();
}

bool PegarRegistro(TnClientDataSet &destino, const QString &tabela, const QString &condicao, const VariantList &valores,
                   TnDMConexao &conexao)
{
    const auto achados = ExecutarSQL("select * from " + tabela + Where(condicao), valores, conexao);
    // A closed target has no rows to compare with and takes a plain copy. Appending leaves it on
    // the last row, hence the First.
    if (!destino.Active()) {
        CopyDataCDS(*achados, destino);
        destino.First();
        return !achados->IsEmpty();
    }
    return MesclarCDS(*achados, destino, conexao.PegarChavePrimaria(tabela).join(u';'));
}

// ---- writing

int64_t ExecutarSQLDireto(const QString &sql, const VariantList &valores, TnDMConexao &conexao)
{
    return conexao.ExecutarSQLDireto(sql, valores);
}

int64_t InsertRegistro(const QString &tabela, const QString &campos, const VariantList &valores, TnDMConexao &conexao)
{
    // One marker for each value: two values give "values (?,?)". The list in "campos" must name as
    // many columns, in the same order.
    const QStringList marcas(qsizetype(valores.size()), "?");
    return conexao.ExecutarSQLDireto(QString("insert into %1 (%2) values (%3)").arg(tabela, campos, marcas.join(u',')), valores);
}

int64_t UpDateValorCampo(const QString &tabela, const QString &campo, const Variant &valor, const QString &condicao,
                         const VariantList &valores, TnDMConexao &conexao)
{
    ExigirCondicao(tabela, condicao);
    // The new value goes first because its marker in "set" stands before those of the condition.
    VariantList todos{valor};
    todos.insert(todos.end(), valores.begin(), valores.end());
    return conexao.ExecutarSQLDireto("update " + tabela + " set " + campo + " = ?" + Where(condicao), todos);
}

int64_t LimpaRegistro(const QString &tabela, const QString &condicao, const VariantList &valores, TnDMConexao &conexao)
{
    ExigirCondicao(tabela, condicao);
    return conexao.ExecutarSQLDireto("delete from " + tabela + Where(condicao), valores);
}

namespace {

// Both mask changes end here and differ in "codigo", which takes the old mask off a text. The key
// columns are read beside the code so that each changed row carries them into ApplyUpdates, which
// writes the rows after the loop.
void TrocarMascara(const std::function<QString(const QString &)> &codigo, const QString &mascara, const QString &tabela,
                   const QString &coluna, const QString &chaves, const QString &condicao, const VariantList &valores, TnDMConexao &conexao)
{
    ExigirCondicao(tabela, condicao);
    TnClientDataSet linhas;
    linhas.Conexao = &conexao;
    linhas.CommandText = QString("select %1, %2 from %3%4").arg(chaves, coluna, tabela, Where(condicao));
    linhas.Params = valores;
    linhas.Open();
    // The dataset is opened directly and not through ExecutarSQL, so it gets no sort order, and
    // rewriting a code can't move its row while the loop runs. The field reference is taken once
    // and reads whichever row is current.
    for (TField &campo = linhas.FieldByName(coluna); !linhas.Eof(); linhas.Next()) {
        const QString limpo = codigo(campo.AsString()), novo = FormatarConteudoMascara(limpo, mascara);
        // Rows without a code, rows that already have the new form and codes that the new mask
        // can't hold are passed over before Edit, so they cause no update.
        if (limpo.isEmpty() || novo == campo.AsString() || !ValidarConteudoMascara(limpo, mascara))
            continue;
        linhas.Edit();
        campo = novo;
        linhas.Post();
    }
    linhas.ApplyUpdates();
}

}

void FormatarNovaMascara(const QString &mascaraNova, const QString &mascaraAntiga, const QString &tabela, const QString &coluna,
                         const QString &chaves, const QString &condicao, const VariantList &valores, TnDMConexao &conexao)
{
    TrocarMascara([&](const QString &texto) { return RemoveEditFormat(texto, mascaraAntiga); }, mascaraNova, tabela, coluna, chaves,
                  condicao, valores, conexao);
}

void FormatarNovaMascaraDB(const QString &mascaraNova, const QString &tabela, const QString &coluna, const QString &chaves,
                           const QString &condicao, const VariantList &valores, TnDMConexao &conexao)
{
    // The text is taken by value, so the stripping works on a copy: "12.345-X" becomes "12345X".
    const auto codigo = [](QString texto) { return texto.removeIf([](QChar letra) { return !letra.isLetterOrNumber(); }); };
    TrocarMascara(codigo, mascaraNova, tabela, coluna, chaves, condicao, valores, conexao);
}

QString CriarSQLInsert(const QString &tabela, TnDMConexao &conexao)
{
    const QStringList colunas = ColunasGravaveis(tabela, conexao);
    // The parameters bear the names of their columns: columns A and B give "(A,B) values (:A,
    // :B)". The first colon stands in the pattern, the others come from the separator.
    return QString("insert into %1 (%2) values (:%3)").arg(tabela, colunas.join(u','), colunas.join(", :"));
}

// In SQL "= null" is true for no row, so a null becomes "is null" and adds no value. A = 1, B null
// and C = 3 give "A = ? and B is null and C = ?" with the values 1 and 3. No parentheses are
// added, so with "or" among the links the usual precedence of "and" applies.
void TFieldsWhere::Add(const QString &campo, const Variant &valor, const QString &ligacao)
{
    if (!Condicao.isEmpty())
        Condicao += u' ' + ligacao + u' ';
    Condicao += campo + (valor.IsNull() ? " is null" : " = ?");
    if (!valor.IsNull())
        Valores.push_back(valor);
}

// ---- errors

EDatabaseError::Tipo ErroBanco(const std::exception &erro)
{
    // The cast of a pointer yields null for exceptions of other kinds, which are then answered as
    // Outro instead of raising again.
    const auto *doBanco = dynamic_cast<const EDatabaseError *>(&erro);
    return doBanco ? doBanco->Erro : EDatabaseError::Outro;
}

// ---- the database itself

TDateTime PegarDataServidor(bool somenteData)
{
    const QString agora = somenteData ? "CURRENT_DATE " : "CURRENT_TIMESTAMP ";
    // This goes through ExecutarSQL and not PegarValorCampo, so the clock can't be answered from a
    // remembered value.
    return ExecutarSQL("select " + agora + GetFromTabelaSistema())->Fields(0).AsDateTime();
}

bool TabelaCampoExiste(const QString &tabela, const QString &campo, TnDMConexao &conexao)
{
    // Both names are put in upper case here, as the catalogue's keys are compared exactly.
    return PegarTemRegistro(QString("(%1) C").arg(PegarEstruturaSQL(neColunas, conexao.PegarTipoCon())),
                            "TAB_KEY = :TABELA and FLD = :CAMPO", {tabela.toUpper(), campo.toUpper()}, conexao);
}

// ---- datasets

std::unique_ptr<TnClientDataSet> CloneCDS(TnClientDataSet &origem, bool comFiltro)
{
    auto copia = std::make_unique<TnClientDataSet>();
    copia->CopiarCursor(origem, comFiltro);
    return copia;
}

void CopyDataCDS(TnClientDataSet &origem, TnClientDataSet &destino)
{
    if (!destino.Active()) {
        // A closed target that has declared its own fields keeps them and receives just the
        // columns that it shares with the source.
        if (destino.FieldCount() == 0)
            for (int i = 0; i < origem.FieldCount(); ++i) {
                const TField &campo = origem.Fields(i);
                TField &copia = destino.AddField(campo.FieldName, campo.DataType, campo.Size, campo.DecimalCount);
                copia.DisplayLabel = campo.DisplayLabel;
                copia.Tabela = campo.Tabela;
                copia.Origem = campo.Origem;
            }
        destino.CreateDataSet();
    }
    // The fields are matched by name once, before the loop, and not again for each row.
    std::vector<std::pair<const TField *, TField *>> pares;
    for (int i = 0; i < origem.FieldCount(); ++i)
        if (TField *campo = destino.FindField(origem.Fields(i).FieldName))
            pares.emplace_back(&origem.Fields(i), campo);
    destino.DisableControls();
    // The destructor enables the controls again even when a row raises halfway; the rows added
    // until then stay.
    struct TnVolta {
        TnClientDataSet &ds;
        ~TnVolta() { ds.EnableControls(); }
    } volta{destino};
    for (int i = 0; i < origem.RecordCount(); ++i) {
        destino.Append();
        origem.NaPosicao(i, [&] {
            for (const auto &[de, para] : pares)
                if (!de->IsNull())
                    para->SetValue(de->AsVariant());
        });
        destino.Post();
    }
}

bool MesclarCDS(TnClientDataSet &origem, TnClientDataSet &destino, const QString &campos)
{
    if (origem.IsEmpty())
        return false;
    // The rows are looked for past the target's filter, and are no changes of its own.
    TnClientDataSet todas;
    todas.CloneCursor(destino);
    todas.nLogChanges = false;
    const QStringList chave = campos.split(u';', Qt::SkipEmptyParts);
    // Rows can be recognised only if the target has each key column. With an empty key, or one
    // column missing, all source rows are appended, even those that are there already.
    const bool comChave = !chave.isEmpty() && std::ranges::all_of(chave, [&](const QString &campo) { return todas.FindField(campo); });
    TnClientDataSet::TBookmark primeira = 0;
    for (origem.First(); !origem.Eof(); origem.Next()) {
        VariantList procurado;
        for (const QString &campo : chave)
            procurado.push_back(comChave ? origem[campo].AsVariant() : Variant());
        const bool existe = comChave && todas.Locate(campos, procurado);
        // Both facts are taken before Edit, while the row still shows its own state. An appended
        // row has neither, so it receives all the values.
        const bool pendente = existe && todas.LinhaAlterada(), nova = pendente && todas.UpdateKind() == ukInsert;
        existe ? todas.Edit() : todas.Append();
        for (int i = 0; i < origem.FieldCount(); ++i) {
            TField *campo = todas.FindField(origem.Fields(i).FieldName);
            // On a row with unwritten changes, a field is refreshed only if it still has its old
            // value. If the user changed a price from 10 to 12 and the database now brings 11 with
            // a new name, the price stays 12 and the name is replaced. A row that is itself an
            // unwritten insert keeps all its fields.
            if (campo && !campo->Calculado && !(pendente && (nova || !(campo->OldValue() == campo->AsVariant()))))
                campo->SetValue(origem.Fields(i).AsVariant());
        }
        todas.Post();
        // The bookmark is taken after Post, when the row has its place, and serves to move the
        // target at the end.
        if (origem.RecNo() == 1)
            primeira = todas.GetBookmark();
    }
    destino.GotoBookmark(primeira);
    return true;
}

void EmptyDataSetCDS(TnClientDataSet &dataSet)
{
    if (dataSet.Active())
        dataSet.EmptyDataSet();
}

void RemoverFiltrosCDS(TnClientDataSet &dataSet)
{
    // Three things can hide rows: the filter text, the handler and the range. All are cleared for
    // good, so a caller that wants them back must set them again.
    dataSet.SetFiltered(false);
    dataSet.SetFilter({});
    dataSet.OnFilterRecord = nullptr;
    dataSet.CancelRange();
}

void LimparCDS(TnClientDataSet &dataSet)
{
    // The rows go first, so that those hidden by the filter don't appear for a moment when it is
    // lifted.
    EmptyDataSetCDS(dataSet);
    RemoverFiltrosCDS(dataSet);
}

// The target must already be in edit or insert mode. Unlike in CopyDataCDS, nulls are copied too
// and erase what the target had.
void SincronizeDataSetValues(const TnClientDataSet &origem, TnClientDataSet &destino)
{
    for (int i = 0; i < origem.FieldCount(); ++i) {
        const TField &campo = origem.Fields(i);
        if (TField *outro = destino.FindField(campo.FieldName); outro && !outro->Calculado)
            outro->SetValue(campo.AsVariant());
    }
}

VariantList GetFieldRecordValues(TnClientDataSet &dataSet, const QString &campos)
{
    std::vector<const TField *> lista;
    for (const QString &nome : campos.split(u';', Qt::SkipEmptyParts))
        lista.push_back(&dataSet.FieldByName(nome));
    VariantList valores;
    // The list is flat, row after row: fields A and B over two rows give A1, B1, A2, B2, so with n
    // fields the value of field f in row r is at r * n + f.
    for (int i = 0; i < dataSet.RecordCount(); ++i)
        dataSet.NaPosicao(i, [&] {
            for (const TField *campo : lista)
                valores.push_back(campo->AsVariant());
        });
    return valores;
}

namespace {

/// Writes changed rows of a dataset to a table, one by one.
class TnGravadorDeLinhas {
public:
    // Settles once which fields can be written, for use with each row. It keeps pointers to the
    // dataset's fields, so the dataset and its fields must outlive it.
    TnGravadorDeLinhas(const TnClientDataSet &dataSet, const QString &tabela, const QStringList &chaves, bool alterarExistentes)
        : conexao(*dataSet.Conexao), tabela(tabela), alterarExistentes(alterarExistentes)
    {
        const QStringList gravaveis = ColunasGravaveis(tabela, conexao);
        for (const QString &nome : chaves)
            chave.push_back(&dataSet.FieldByName(nome));
        for (int i = 0; i < dataSet.FieldCount(); ++i) {
            const TField &campo = dataSet.Fields(i);
            // In the result of a join, fields of other tables are left out. A field that names no
            // table is taken as this table's if a writable column has its name.
            const bool daTabela = campo.Tabela.isEmpty() || !campo.Tabela.compare(tabela, Qt::CaseInsensitive);
            if (daTabela && campo.InUpdate && !campo.Calculado && gravaveis.contains(Coluna(campo), Qt::CaseInsensitive))
                campos.push_back(&campo);
        }
    }

    /// Answers whether there was anything to write.
    bool Gravar(const TnDelta &linha) const
    {
        TFieldsWhere onde;
        // A changed row is looked for under its old key, so that a new key value reaches the same
        // row. An inserted row has no old values.
        for (const TField *campo : chave)
            onde.Add(Coluna(*campo), linha.Kind == ukInsert ? linha.NewValue(campo->FieldName) : linha.OldValue(campo->FieldName));
        // The table decides between insert and update, not the kind of change: an inserted row may
        // already be there, and a modified one may be missing.
        const bool existe = PegarTemRegistro(tabela, onde.Condicao, onde.Valores, conexao);
        if (existe && !alterarExistentes)
            return false;
        QStringList colunas;
        VariantList valores;
        for (const TField *campo : campos) {
            const Variant valor = linha.NewValue(campo->FieldName);
            // There are three cases. A modified row that exists writes just its changed columns;
            // an inserted row that exists overwrites all columns, nulls included; a row that
            // doesn't exist is inserted whole without its nulls, so that the database's defaults
            // apply.
            if (existe && linha.Kind == ukModify ? linha.Mudou(campo->FieldName) : existe || !valor.IsNull()) {
                colunas << Coluna(*campo);
                valores.push_back(valor);
            }
        }
        if (colunas.isEmpty())
            return false;
        if (existe) {
            // The key values follow the new ones, as in "set A = ?, B = ? where K = ?".
            valores.insert(valores.end(), onde.Valores.begin(), onde.Valores.end());
            conexao.ExecutarSQLDireto(QString("update %1 set %2 = ? where %3").arg(tabela, colunas.join(" = ?, "), onde.Condicao), valores);
        } else {
            InsertRegistro(tabela, colunas.join(u','), valores, conexao);
        }
        return true;
    }

private:
    // Under an alias the field's name differs from the column's, and statements need the column's.
    static QString Coluna(const TField &campo) { return campo.Origem.isEmpty() ? campo.FieldName : campo.Origem; }

    TnDMConexao &conexao;
    const QString tabela;
    const bool alterarExistentes;
    std::vector<const TField *> chave, campos;
};

/// The dataset's own settings and handlers, which come back whatever happens.
struct TnAjustesDeGravacao {
    // Members are initialised in the order of their declaration, so "ds" must stay first: the
    // others read their starting values from it.
    TnClientDataSet &ds;
    QString Tabela = ds.TableName, Chaves = ds.KeyFields;
    decltype(ds.BeforeUpdateRecord) Antes = ds.BeforeUpdateRecord;
    decltype(ds.OnReconcileError) Recusa = ds.OnReconcileError;
    ~TnAjustesDeGravacao()
    {
        ds.TableName = Tabela;
        ds.KeyFields = Chaves;
        ds.BeforeUpdateRecord = Antes;
        ds.OnReconcileError = Recusa;
    }
};

}

int GravarCDS(TnClientDataSet &dataSet, const QString &tabela, const QString &chaves, bool alterarExistentes)
{
    // Accepts commas and blanks too: "A, B" becomes "A;B", the form that KeyFields takes.
    const QStringList nomes = QString(chaves).replace(u',', u';').remove(u' ').split(u';', Qt::SkipEmptyParts);
    // Built before any setting is changed, so an unknown table raises with the dataset as it was.
    const TnGravadorDeLinhas gravador(dataSet, tabela, nomes, alterarExistentes);
    // The handlers below refer to local variables of this call, so they must be off the dataset
    // when it ends, by return or by exception.
    const TnAjustesDeGravacao proprios{dataSet};
    int gravadas = 0;
    dataSet.TableName = tabela;
    dataSet.KeyFields = nomes.join(u';');
    dataSet.BeforeUpdateRecord = [&](TnDelta &linha, bool &aplicado) {
        if (proprios.Antes)
            proprios.Antes(linha, aplicado);
        // A row that the dataset's own handler has written is just counted. A deletion is counted
        // and left unapplied, so that ApplyUpdates makes it with the table and key set above.
        if (aplicado || linha.Kind == ukDelete) {
            ++gravadas;
            return;
        }
        gravadas += gravador.Gravar(linha);
        // Set even when Gravar had nothing to write, or the dataset would go on to write the row
        // itself.
        aplicado = true;
    };
    std::exception_ptr recusa;
    dataSet.OnReconcileError = [&](TnDelta &linha, const std::exception &erro) {
        // Keeps the exception with its real type, so that after the clean-up of ApplyUpdates the
        // caller can still ask ErroBanco what was refused.
        recusa = std::current_exception();
        return proprios.Recusa ? proprios.Recusa(linha, erro) : raAbort;
    };
    // Zero is the number of refusals that are tolerated.
    if (dataSet.ApplyUpdates(0) > 0)
        std::rethrow_exception(recusa);
    return gravadas;
}
