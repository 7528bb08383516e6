#include "nUtilDB.h"
#include "nProximoCodigo.h"
#include "nTabelasLidas.h"
#include "nEstruturaSQL.h"
#include "nLeitorSQL.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtilMascara.h"
#include <QCryptographicHash>
#include <QHash>

namespace {

QString Where(const QString &condicao) { return condicao.trimmed().isEmpty() ? QString() : " where " + condicao; }

/// A lost condition must not reach every row of a table.
void ExigirCondicao(const QString &tabela, const QString &condicao)
{
    if (condicao.trimmed().isEmpty())
        throw EDatabaseError(QString("Falta a condição que escolhe os registros da tabela %1.").arg(tabela));
}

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
    TnSQLPreparado colunas = conexao.Preparar(QString("select FLD from (%1) C where TAB_KEY = :TABELA and CALCULADA = 0 order by POSICAO")
                                                  .arg(PegarEstruturaSQL(neColunas, conexao.PegarTipoCon())));
    QStringList nomes;
    for (colunas.Params({tabela.toUpper()}).Abrir(); colunas.Buscar();)
        nomes << colunas.Valor().AsString();
    if (nomes.isEmpty())
        throw EDatabaseError(QString("A tabela %1 não existe.").arg(tabela));
    return nomes;
}

QString Entre(const QString &condicao, const QString &outra)
{
    return condicao.trimmed().isEmpty() ? outra : u'(' + condicao + ") and " + outra;
}

/// The order that the database gave the rows, as the dataset names it. Empty where that would sort them otherwise.
QString OrdemDoResultado(const TnClientDataSet &cursor)
{
    QStringList ordem;
    for (const TnOrdemSQL &coluna : PegarOrdemSQL(cursor.CommandText)) {
        const int posicao = coluna.Campo.toInt();
        const TField *campo = posicao > 0 && posicao <= cursor.FieldCount() ? &cursor.Fields(posicao - 1) : cursor.FindField(coluna.Campo);
        if (!campo || campo != cursor.FindField(campo->FieldName)
            || (!coluna.Tabela.isEmpty() && !campo->Tabela.isEmpty() && campo->Tabela != coluna.Tabela))
            return {};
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
    if (const QString ordem = OrdemDoResultado(*cursor); !ordem.isEmpty())
        cursor->SetIndexFieldNames(ordem);
    return cursor;
}

void RefreshSQL(TnClientDataSet &cursor, const VariantList &valores)
{
    if (!valores.empty())
        cursor.Params = valores;
    cursor.Close();
    cursor.Open();
}

TnClientDataSet &CarregarSQL(std::unique_ptr<TnClientDataSet> &cursor, const QString &sql, const VariantList &valores, TnDMConexao &conexao)
{
    if (cursor && cursor->CommandText == sql && cursor->Conexao == &conexao)
        RefreshSQL(*cursor, valores);
    else
        cursor = ExecutarSQL(sql, valores, conexao);
    return *cursor;
}

void SetarParamSQL(TnClientDataSet &cursor, const VariantList &valores) { cursor.Params = valores; }

void SetarParamSQL(TnClientDataSet &cursor, const QString &nome, const Variant &valor)
{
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
    const auto ler = [&]() -> Variant {
        TnSQLPreparado consulta = Consultar(conexao, campos, tabela, condicao, valores);
        if (!consulta.Buscar())
            return {};
        VariantList resultado(consulta.Comando().Colunas().size());
        for (size_t i = 0; i < resultado.size(); ++i)
            resultado[i] = consulta.Valor(i);
        return resultado.size() == 1 ? resultado.front() : Variant(resultado);
    };
    std::optional<Variant> *lida = &conexao == &nDMConexao ? TnTabelasLidas::Resposta(tabela, campos, condicao, valores) : nullptr;
    if (!lida)
        return ler();
    if (!*lida)
        *lida = ler();
    return **lida;
}

bool PegarTemRegistro(const QString &tabela, const QString &condicao, const VariantList &valores, TnDMConexao &conexao)
{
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
    const QStringList marcas(qsizetype(valores.size()), "?");
    return conexao.ExecutarSQLDireto(QString("insert into %1 (%2) values (%3)").arg(tabela, campos, marcas.join(u',')), valores);
}

int64_t UpDateValorCampo(const QString &tabela, const QString &campo, const Variant &valor, const QString &condicao,
                         const VariantList &valores, TnDMConexao &conexao)
{
    ExigirCondicao(tabela, condicao);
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

void TrocarMascara(const std::function<QString(const QString &)> &codigo, const QString &mascara, const QString &tabela,
                   const QString &coluna, const QString &chaves, const QString &condicao, const VariantList &valores, TnDMConexao &conexao)
{
    ExigirCondicao(tabela, condicao);
    TnClientDataSet linhas;
    linhas.Conexao = &conexao;
    linhas.CommandText = QString("select %1, %2 from %3%4").arg(chaves, coluna, tabela, Where(condicao));
    linhas.Params = valores;
    linhas.Open();
    for (TField &campo = linhas.FieldByName(coluna); !linhas.Eof(); linhas.Next()) {
        const QString limpo = codigo(campo.AsString()), novo = FormatarConteudoMascara(limpo, mascara);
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
    const auto codigo = [](QString texto) { return texto.removeIf([](QChar letra) { return !letra.isLetterOrNumber(); }); };
    TrocarMascara(codigo, mascaraNova, tabela, coluna, chaves, condicao, valores, conexao);
}

QString CriarSQLInsert(const QString &tabela, TnDMConexao &conexao)
{
    const QStringList colunas = ColunasGravaveis(tabela, conexao);
    return QString("insert into %1 (%2) values (:%3)").arg(tabela, colunas.join(u','), colunas.join(", :"));
}

void TFieldsWhere::Add(const QString &campo, const Variant &valor, const QString &ligacao)
{
    if (!Condicao.isEmpty())
        Condicao += u' ' + ligacao + u' ';
    Condicao += campo + (valor.IsNull() ? " is null" : " = ?");
    if (!valor.IsNull())
        Valores.push_back(valor);
}

// ---- codes

namespace {

/// What a count is called: "PRODUTO.CODIGOPRODUTO CODIGOEMPRESA = 5", however its condition was written.
QString NomeDaContagem(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores)
{
    QString nome = tabela.toUpper() + u'.' + campo.toUpper();
    QStringList parametros;
    for (const TnTokenSQL &token : SepararSQL(condicao)) {
        nome += u' ';
        if (token.Tipo != TnTokenSQL::Parametro) {
            nome += token.Tipo == TnTokenSQL::Literal ? token.Texto.toString() : token.Texto.toString().toUpper();
            continue;
        }
        const QString parametro = token.Texto.toString().toUpper();
        if (parametro == "?" || !parametros.contains(parametro))
            parametros << parametro;
        const qsizetype posicao = parametro == "?" ? parametros.size() - 1 : parametros.indexOf(parametro);
        nome += posicao < qsizetype(valores.size()) ? ValorParaSQL(valores[size_t(posicao)]) : parametro;
    }
    return nome.size() <= 200
        ? nome
        : nome.left(160) + QString::fromLatin1(QCryptographicHash::hash(nome.toUtf8(), QCryptographicHash::Sha1).toHex());
}

/// The highest code of these rows. The database reads every row for a "max", since the index of a key leads upwards only: where there
/// are many, halving finds its end.
Variant LerMaior(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores, TnDMConexao &conexao)
{
    constexpr int Muitas = 1000;
    const auto todas = [&] { return PegarValorCampo(tabela, "max(" + campo + u')', condicao, valores, conexao); };
    if (conexao.PegarTipoCon() != FireBird)
        return todas();
    const Variant primeiras =
        PegarValorCampo(QString("(select %1 CODIGO from %2%3 {LIMIT(%4)}) C").arg(campo, tabela, Where(condicao)).arg(Muitas),
                        "count(*), max(CODIGO)", {}, valores, conexao);
    if (primeiras[0].AsInteger() < Muitas)
        return primeiras[1];
    const QStringList &chave = conexao.PegarChavePrimaria(tabela);
    const bool peloIndice =
        !chave.isEmpty() && !chave.last().compare(campo, Qt::CaseInsensitive) && std::ranges::all_of(chave, [&](const QString &coluna) {
            return !coluna.compare(campo, Qt::CaseInsensitive) || condicao.contains(coluna, Qt::CaseInsensitive);
        });
    if (!peloIndice)
        return todas();
    VariantList comInicio = valores;
    comInicio.push_back({});
    const auto desde = [&](int64_t codigo, const QString &colunas) {
        comInicio.back() = codigo;
        return PegarValorCampo(tabela, colunas, Entre(condicao, campo + " >= cast(? as bigint)"), comInicio, conexao);
    };
    const auto ha = [&](int64_t codigo) { return !desde(codigo, "first 1 1").IsNull(); };
    int64_t usado = primeiras[1].AsInteger(), livre = INT32_MAX;
    if (ha(livre))
        usado = std::exchange(livre, INT64_MAX);
    while (livre - usado > Muitas) {
        const int64_t meio = usado + (livre - usado) / 2;
        (ha(meio) ? usado : livre) = meio;
    }
    return desde(usado, "max(" + campo + u')');
}

struct TnConhecido {
    int64_t Maior = 0;
    int64_t Vago = 0; ///< the codes from the highest one up to here were in use, and went
};
thread_local QHash<QString, TnConhecido> conhecidos;

QString ChaveDoCodigo(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores)
{
    return QStringList{tabela, campo, condicao, ValorParaSQL(valores)}.join(u'\n');
}

/// The highest code in use above another one; 0 without any. It is remembered, to look for higher ones from there.
int64_t MaiorCodigo(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores, int64_t acima,
                    TnDMConexao &conexao)
{
    constexpr int Lembrados = 1000;
    const QString chave = ChaveDoCodigo(tabela, campo, condicao, valores);
    const auto ler = [&](int64_t desde, int64_t ate = 0) {
        VariantList comInicio = valores;
        comInicio.push_back(desde);
        if (ate)
            comInicio.push_back(ate);
        return PegarValorCampo(tabela, "max(" + campo + u')', Entre(condicao, campo + (ate ? " between ? and ?" : " >= ?")), comInicio,
                               conexao);
    };
    TnConhecido conhecido = conhecidos.value(chave);
    // Until the transaction ends the index leads to each row that it has deleted, and those are many when all are written anew.
    if (conhecido.Vago > 0 && conexao.InTransaction() && conhecido.Maior > acima && ler(conhecido.Vago + 1).IsNull())
        for (Variant maior; !(maior = ler(conhecido.Maior, conhecido.Maior + 1)).IsNull(); ++conhecido.Maior)
            if (maior.AsInteger() == conhecido.Maior) {
                conhecidos[chave] = conhecido;
                return conhecido.Maior;
            }
    Variant maior = conhecido.Maior > acima ? ler(conhecido.Maior) : Variant();
    int64_t vago = 0;
    if (maior.IsNull()) { // unknown, or gone
        vago = std::max(conhecido.Vago, conhecido.Maior);
        maior = acima ? ler(acima + 1) : LerMaior(tabela, campo, condicao, valores, conexao);
    }
    if (conhecidos.size() >= Lembrados)
        conhecidos.clear();
    if (!maior.IsNull())
        conhecidos[chave] = {maior.AsInteger(), vago > maior.AsInteger() ? vago : 0};
    return maior.AsInteger();
}

/// The highest code that was written or given out. Where codes are given out, only the rows above the last one are searched.
int64_t UltimoCodigo(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores, TnDMConexao &conexao)
{
    if (&conexao != &nDMConexao)
        return MaiorCodigo(tabela, campo, condicao, valores, 0, conexao);
    const QString nome = NomeDaContagem(tabela, campo, condicao, valores);
    const auto conhecido = conhecidos.find(ChaveDoCodigo(tabela, campo, condicao, valores));
    if (conhecido != conhecidos.end() && conhecido->Vago == 0) { // most often both are asked for at once
        VariantList ambos{nome};
        ambos.insert(ambos.end(), valores.begin(), valores.end());
        ambos.push_back(conhecido->Maior);
        TnSQLPreparado consulta =
            conexao.Preparar(QString("select (select ULTIMO from NUMERADOR where NOME = ?), (select max(%1) from %2%3)")
                                 .arg(campo, tabela, Where(Entre(condicao, campo + " >= ?")))
                             + u' ' + GetFromTabelaSistema());
        consulta.Params(ambos).Abrir();
        consulta.Buscar();
        const Variant maior = consulta.Valor(1);
        if (!maior.IsNull() && consulta.Valor(0).AsInteger() < conhecido->Maior)
            return conhecido->Maior = maior.AsInteger();
    }
    const int64_t dado = PegarValorCampo("NUMERADOR", "ULTIMO", "NOME = :NOME", {nome}).AsInteger();
    return std::max(dado, MaiorCodigo(tabela, campo, condicao, valores, dado, conexao));
}

/// The first of so many numbers that a count gives out, above "usado" and all that it has given out before.
int64_t Contar(const QString &nome, int64_t usado, int64_t quantidade)
{
    TnTransacao transacao;
    TnSQLPreparado contagem = nDMConexao.Preparar("select NUMERO from PROXIMONUMERO(:NOME, :USADO, :QUANTIDADE)");
    contagem.Params({nome, usado, quantidade}).Abrir();
    contagem.Buscar();
    const int64_t numero = contagem.Valor().AsInteger();
    contagem.Fechar();
    transacao.Commit();
    return numero;
}

}

int64_t ReservarCodigos(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores,
                        int64_t quantidade, int64_t minimo)
{
    const QString nome = NomeDaContagem(tabela, campo, condicao, valores);
    for (int64_t usado = std::max(minimo - 1, UltimoCodigo(tabela, campo, condicao, valores, nDMConexao));;) {
        const int64_t numero = Contar(nome, usado, quantidade);
        // Somebody may have written a row in the meantime, without asking here.
        usado = MaiorCodigo(tabela, campo, condicao, valores, numero - 1, nDMConexao);
        if (usado < numero)
            return numero;
    }
}

void AposentarCodigo(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores, int64_t codigo)
{
    if (nDMConexao.PegarTipoCon() == FireBird && codigo <= UltimoCodigo(tabela, campo, condicao, valores, nDMConexao) + 1)
        Contar(NomeDaContagem(tabela, campo, condicao, valores), codigo, 0);
}

int64_t PegarProximoCodigo(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores, int64_t maximo,
                           int64_t minimo, TnDMConexao &conexao)
{
    const int64_t proximo = UltimoCodigo(tabela, campo, condicao, valores, conexao) + 1;
    if (maximo > 0 && proximo > maximo)
        return PegarCodigoVago(tabela, campo, condicao, valores, maximo, minimo, conexao);
    return std::max(proximo, minimo);
}

int64_t PegarCodigoVago(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores, int64_t maximo,
                        int64_t minimo, TnDMConexao &conexao)
{
    VariantList comInicio = valores;
    comInicio.push_back(minimo);
    TnSQLPreparado usados = Consultar(conexao, campo, tabela, Entre(condicao, campo + " >= ? order by " + campo), comInicio);
    int64_t vago = minimo;
    while (usados.Buscar() && usados.Valor().AsInteger() <= vago)
        vago = usados.Valor().AsInteger() + 1;
    if (maximo > 0 && vago > maximo)
        throw EDatabaseError(QString("Não há mais códigos livres de %1 a %2 em %3.").arg(minimo).arg(maximo).arg(tabela));
    return vago;
}

int64_t IncluirComProximoCodigo(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores,
                                const std::function<void(int64_t codigo)> &incluir, TnDMConexao &conexao)
{
    int64_t codigo = PegarProximoCodigo(tabela, campo, condicao, valores, 0, 1, conexao);
    while (true) {
        try {
            TnTransacao transacao(conexao);
            incluir(codigo);
            transacao.Commit();
            return codigo;
        } catch (const std::exception &erro) {
            // A code that is still free was refused for another reason, which trying again doesn't cure.
            const int64_t novo = ErroBanco(erro) & (EDatabaseError::ChavePrimaria | EDatabaseError::IndiceUnico)
                ? PegarProximoCodigo(tabela, campo, condicao, valores, 0, 1, conexao)
                : codigo;
            if (novo == codigo)
                throw;
            codigo = novo;
        }
    }
}

int64_t PegarProximaSequence(const QString &sequence, TnDMConexao &conexao)
{
    TnSQLPreparado consulta = conexao.Preparar("select next value for " + sequence + u' ' + GetFromTabelaSistema());
    consulta.Abrir();
    consulta.Buscar();
    return consulta.Valor().AsInteger();
}

// ---- errors

EDatabaseError::Tipo ErroBanco(const std::exception &erro)
{
    const auto *doBanco = dynamic_cast<const EDatabaseError *>(&erro);
    return doBanco ? doBanco->Erro : EDatabaseError::Outro;
}

// ---- the database itself

TDateTime PegarDataServidor(bool somenteData)
{
    const QString agora = somenteData ? "CURRENT_DATE " : "CURRENT_TIMESTAMP ";
    return ExecutarSQL("select " + agora + GetFromTabelaSistema())->Fields(0).AsDateTime();
}

bool TabelaCampoExiste(const QString &tabela, const QString &campo, TnDMConexao &conexao)
{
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
    std::vector<std::pair<const TField *, TField *>> pares;
    for (int i = 0; i < origem.FieldCount(); ++i)
        if (TField *campo = destino.FindField(origem.Fields(i).FieldName))
            pares.emplace_back(&origem.Fields(i), campo);
    destino.DisableControls();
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
    const bool comChave = !chave.isEmpty() && std::ranges::all_of(chave, [&](const QString &campo) { return todas.FindField(campo); });
    TnClientDataSet::TBookmark primeira = 0;
    for (origem.First(); !origem.Eof(); origem.Next()) {
        VariantList procurado;
        for (const QString &campo : chave)
            procurado.push_back(comChave ? origem[campo].AsVariant() : Variant());
        const bool existe = comChave && todas.Locate(campos, procurado);
        const bool pendente = existe && todas.LinhaAlterada(), nova = pendente && todas.UpdateKind() == ukInsert;
        existe ? todas.Edit() : todas.Append();
        for (int i = 0; i < origem.FieldCount(); ++i) {
            TField *campo = todas.FindField(origem.Fields(i).FieldName);
            if (campo && !campo->Calculado && !(pendente && (nova || !(campo->OldValue() == campo->AsVariant()))))
                campo->SetValue(origem.Fields(i).AsVariant());
        }
        todas.Post();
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
    dataSet.SetFiltered(false);
    dataSet.SetFilter({});
    dataSet.OnFilterRecord = nullptr;
    dataSet.CancelRange();
}

void LimparCDS(TnClientDataSet &dataSet)
{
    EmptyDataSetCDS(dataSet);
    RemoverFiltrosCDS(dataSet);
}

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
    TnGravadorDeLinhas(const TnClientDataSet &dataSet, const QString &tabela, const QStringList &chaves, bool alterarExistentes)
        : conexao(*dataSet.Conexao), tabela(tabela), alterarExistentes(alterarExistentes)
    {
        const QStringList gravaveis = ColunasGravaveis(tabela, conexao);
        for (const QString &nome : chaves)
            chave.push_back(&dataSet.FieldByName(nome));
        for (int i = 0; i < dataSet.FieldCount(); ++i) {
            const TField &campo = dataSet.Fields(i);
            const bool daTabela = campo.Tabela.isEmpty() || !campo.Tabela.compare(tabela, Qt::CaseInsensitive);
            if (daTabela && campo.InUpdate && !campo.Calculado && gravaveis.contains(Coluna(campo), Qt::CaseInsensitive))
                campos.push_back(&campo);
        }
    }

    /// Answers whether there was anything to write.
    bool Gravar(const TnDelta &linha) const
    {
        TFieldsWhere onde;
        for (const TField *campo : chave)
            onde.Add(Coluna(*campo), linha.Kind == ukInsert ? linha.NewValue(campo->FieldName) : linha.OldValue(campo->FieldName));
        const bool existe = PegarTemRegistro(tabela, onde.Condicao, onde.Valores, conexao);
        if (existe && !alterarExistentes)
            return false;
        QStringList colunas;
        VariantList valores;
        for (const TField *campo : campos) {
            const Variant valor = linha.NewValue(campo->FieldName);
            if (existe && linha.Kind == ukModify ? linha.Mudou(campo->FieldName) : existe || !valor.IsNull()) {
                colunas << Coluna(*campo);
                valores.push_back(valor);
            }
        }
        if (colunas.isEmpty())
            return false;
        if (existe) {
            valores.insert(valores.end(), onde.Valores.begin(), onde.Valores.end());
            conexao.ExecutarSQLDireto(QString("update %1 set %2 = ? where %3").arg(tabela, colunas.join(" = ?, "), onde.Condicao), valores);
        } else {
            InsertRegistro(tabela, colunas.join(u','), valores, conexao);
        }
        return true;
    }

private:
    static QString Coluna(const TField &campo) { return campo.Origem.isEmpty() ? campo.FieldName : campo.Origem; }

    TnDMConexao &conexao;
    const QString tabela;
    const bool alterarExistentes;
    std::vector<const TField *> chave, campos;
};

/// The dataset's own settings and handlers, which come back whatever happens.
struct TnAjustesDeGravacao {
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
    const QStringList nomes = QString(chaves).replace(u',', u';').remove(u' ').split(u';', Qt::SkipEmptyParts);
    const TnGravadorDeLinhas gravador(dataSet, tabela, nomes, alterarExistentes);
    const TnAjustesDeGravacao proprios{dataSet};
    int gravadas = 0;
    dataSet.TableName = tabela;
    dataSet.KeyFields = nomes.join(u';');
    dataSet.BeforeUpdateRecord = [&](TnDelta &linha, bool &aplicado) {
        if (proprios.Antes)
            proprios.Antes(linha, aplicado);
        if (aplicado || linha.Kind == ukDelete) {
            ++gravadas;
            return;
        }
        gravadas += gravador.Gravar(linha);
        aplicado = true;
    };
    std::exception_ptr recusa;
    dataSet.OnReconcileError = [&](TnDelta &linha, const std::exception &erro) {
        recusa = std::current_exception();
        return proprios.Recusa ? proprios.Recusa(linha, erro) : raAbort;
    };
    if (dataSet.ApplyUpdates(0) > 0)
        std::rethrow_exception(recusa);
    return gravadas;
}
