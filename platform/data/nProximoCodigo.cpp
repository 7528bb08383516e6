#include "nProximoCodigo.h"
#include "nLeitorSQL.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include <QCryptographicHash>
#include <QHash>

namespace {

QString Entre(const QString &condicao, const QString &outra)
{
    return condicao.trimmed().isEmpty() ? outra : u'(' + condicao + ") and " + outra;
}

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
    const Variant primeiras = PegarValorCampo(QString("(select %1 CODIGO from %2%3 {LIMIT(%4)}) C")
                                                  .arg(campo, tabela, condicao.trimmed().isEmpty() ? QString() : " where " + condicao)
                                                  .arg(Muitas),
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
            conexao.Preparar(QString("select (select ULTIMO from NUMERADOR where NOME = ?), (select max(%1) from %2 where %3)")
                                 .arg(campo, tabela, Entre(condicao, campo + " >= ?"))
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

/// Where a count stood before a person typed a much higher code.
static QString NomeDoSalto(const QString &contagem) { return (u'>' + contagem).left(200); }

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
    if (nDMConexao.PegarTipoCon() != FireBird)
        return;
    const QString nome = NomeDaContagem(tabela, campo, condicao, valores);
    if (codigo <= UltimoCodigo(tabela, campo, condicao, valores, nDMConexao) + 1)
        Contar(nome, codigo, 0);
    const Variant antes = PegarValorCampo("NUMERADOR", "ULTIMO", "NOME = :NOME", {NomeDoSalto(nome)});
    // Within a transaction the count would wait for it.
    if (antes.IsNull() || codigo <= antes.AsInteger() || nDMConexao.InTransaction()
        || MaiorCodigo(tabela, campo, condicao, valores, antes.AsInteger(), nDMConexao) > 0)
        return;
    if (codigo > antes.AsInteger() + SaltoDeCodigo) // else the mistyped one went before, and the count has gone on without it
        ExecutarSQLDireto("update NUMERADOR set ULTIMO = ? where NOME = ?", {antes, nome});
    LimpaRegistro("NUMERADOR", "NOME = :NOME", {NomeDoSalto(nome)});
}

void AnotarSalto(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores, int64_t ultimo)
{
    if (nDMConexao.PegarTipoCon() == FireBird)
        ExecutarSQLDireto("update or insert into NUMERADOR (NOME, ULTIMO) values (?, ?)",
                          {NomeDoSalto(NomeDaContagem(tabela, campo, condicao, valores)), ultimo});
}

static int64_t PrimeiroVago(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores,
                            int64_t minimo, TnDMConexao &conexao)
{
    VariantList comInicio = valores;
    comInicio.push_back(minimo);
    TnSQLPreparado usados =
        conexao.Preparar(QString("select %1 from %2 where %3 order by %1").arg(campo, tabela, Entre(condicao, campo + " >= ?")));
    usados.Params(comInicio).Abrir();
    int64_t vago = minimo;
    while (usados.Buscar() && usados.Valor().AsInteger() <= vago)
        vago = usados.Valor().AsInteger() + 1;
    return vago;
}

int64_t PegarProximoCodigo(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores, int64_t maximo,
                           int64_t minimo, TnDMConexao &conexao)
{
    const int64_t proximo = UltimoCodigo(tabela, campo, condicao, valores, conexao) + 1;
    if (maximo <= 0 || proximo <= maximo)
        return std::max(proximo, minimo);
    // The last code is taken, as by a company 9999 for trying things out. Those of deleted rows come after all others.
    if (&conexao == &nDMConexao)
        if (const int64_t dado =
                PegarValorCampo("NUMERADOR", "ULTIMO", "NOME = :NOME", {NomeDaContagem(tabela, campo, condicao, valores)}).AsInteger();
            dado >= minimo && dado < maximo)
            if (const int64_t vago = PrimeiroVago(tabela, campo, condicao, valores, dado + 1, conexao); vago <= maximo)
                return vago;
    return PegarCodigoVago(tabela, campo, condicao, valores, maximo, minimo, conexao);
}

int64_t PegarCodigoVago(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores, int64_t maximo,
                        int64_t minimo, TnDMConexao &conexao)
{
    const int64_t vago = PrimeiroVago(tabela, campo, condicao, valores, minimo, conexao);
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

int64_t TnProximoCodigo::GetProximoCodigo()
{
    auto vago = vagos.find(Filtro);
    if (vago == vagos.end()) {
        // Long runs never lose many codes, and where they are scarce none.
        TnNumerosAdiante &numeros = adiante.try_emplace(Filtro, 8, maximo == 0 ? 64 : 1).first->second;
        codigo = numeros.Pegar([&](int64_t quantidade) { return ReservarCodigos(tabela, campo, Filtro, {}, quantidade, minimo); });
        if (maximo == 0 || codigo <= maximo)
            return codigo;
        vago = vagos.emplace(Filtro, minimo - 1).first;
    }
    // The highest code is taken: what is left lies between the others.
    return vago->second = codigo = PegarCodigoVago(tabela, campo, Filtro, {}, maximo, vago->second + 1);
}
