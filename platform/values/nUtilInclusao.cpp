/*
 * Turns lists of codes into SQL conditions and tests values against them. TnLeitorInclusao walks
 * through a typed list once, and TnInclusao keeps the codes and ranges it finds; Tem and Condicao
 * then give the same items a meaning in memory and in SQL, so a change to one belongs in the
 * other. The functions for numeric codes skip the typed list: they sort the codes, drop repeated
 * ones and build ranges. QuebrarFiltro works on finished SQL text instead, finding long "in" lists
 * by scanning for quotes, brackets and names.
 */
#include "nUtilInclusao.h"
#include "nExcecoes.h"
#include "nSQLTexto.h"
#include "nUtil.h"

namespace {

constexpr QChar Aspas = u'\'';

/// Oracle's limit; Firebird takes 1,500.
constexpr qsizetype MaxValores = 1000;

// A cursor over the list: Ler takes a bound, Aceitar the sign behind it. It holds a reference to
// the text, which has to outlive it.
class TnLeitorInclusao {
public:
    TnLeitorInclusao(const QString &lista, TnTipoInclusao tipo) : lista(lista), tipo(tipo) {}

    /// Reads one bound and stops at the ";" or ".." behind it. Without content it is missing.
    Variant Ler()
    {
        while (posicao < lista.size() && lista[posicao] <= u' ')
            ++posicao;
        const qsizetype inicio = posicao;
        // Quotes have a meaning on text columns only; in a list of numbers they reach TryStrToInt
        // and are refused there.
        if (tipo == ntiTexto && posicao < lista.size() && lista[posicao] == Aspas)
            return LerEntreAspas();
        // A single dot is content, two end the bound: "A.1..A.9" gives "A.1" and leaves the
        // position on "..".
        while (posicao < lista.size() && lista[posicao] != u';' && !EhIntervalo())
            ++posicao;
        const QString texto = Trim(lista.mid(inicio, posicao - inicio));
        if (texto.isEmpty())
            return {};
        int64_t numero;
        if (tipo == ntiTexto)
            return texto;
        if (!TryStrToInt(texto, numero))
            Falhar(QString("\"%1\" não é um número inteiro").arg(texto));
        return numero;
    }

    bool Aceitar(QStringView sinal)
    {
        if (!QStringView(lista).mid(posicao).startsWith(sinal))
            return false;
        posicao += sinal.size();
        return true;
    }
    bool Fim() const { return posicao >= lista.size(); }

    [[noreturn]] void Falhar(const QString &motivo) const
    {
        throw EConvertError(
            QString("A lista \"%1\" não pode ser lida: %2. Separe códigos e intervalos por \";\", como em 1;3..5.").arg(lista, motivo));
    }

private:
    bool EhIntervalo() const { return QStringView(lista).mid(posicao).startsWith(u".."); }

    Variant LerEntreAspas()
    {
        QString texto;
        for (++posicao;; ++posicao) {
            if (Fim())
                Falhar("falta fechar as aspas");
            // A quote moves the position on to look at the next character. If that is a quote too,
            // the pair stands for one and is added below; otherwise the text has ended and the
            // position is already behind it: 'D''A' gives D'A.
            if (lista[posicao] == Aspas && (++posicao >= lista.size() || lista[posicao] != Aspas))
                break;
            texto += lista[posicao];
        }
        while (!Fim() && lista[posicao] <= u' ')
            ++posicao;
        if (!Fim() && lista[posicao] != u';' && !EhIntervalo())
            Falhar("há texto depois das aspas");
        return texto;
    }

    const QString &lista;
    TnTipoInclusao tipo;
    qsizetype posicao = 0;
};

}

TnInclusao::TnInclusao(const QString &lista, TnTipoInclusao tipo) : tipo(tipo)
{
    TnLeitorInclusao leitor(lista, tipo);
    while (!leitor.Fim()) {
        TnItem item;
        item.De = leitor.Ler();
        if (leitor.Aceitar(u"..")) {
            item.Ate = leitor.Ler();
            // Both bounds are required, because a missing Ate means a single code to Tem and
            // Condicao: "3.." would quietly become 3.
            if (item.De.IsNull() || item.Ate.IsNull())
                leitor.Falhar("falta um limite do intervalo");
            if (tipo == ntiNumero && item.De.AsInteger() > item.Ate.AsInteger())
                leitor.Falhar(QString("o intervalo %1..%2 está invertido").arg(item.De.AsString(), item.Ate.AsString()));
        }
        if (!item.De.IsNull())
            itens.push_back(std::move(item));
        // Ler stops at ";", ".." or the end, so what is left here can only be another "..", as in
        // "1..2..3".
        if (!leitor.Aceitar(u";") && !leitor.Fim())
            leitor.Falhar("um intervalo tem só dois limites");
    }
    if (itens.empty() && !Trim(lista).isEmpty())
        leitor.Falhar("não há nenhum código");
}

bool TnInclusao::Tem(const Variant &valor) const
{
    if (itens.empty())
        return true;
    double numero;
    // A text that is no number can't be in a list of numbers; it is turned away before the
    // comparison.
    if (valor.IsNull() || (tipo == ntiNumero && valor.Kind() == Variant::Texto && !TryStrToFloat(valor.AsString(), numero)))
        return false;
    const Variant procurado = tipo == ntiTexto ? Variant(valor.AsString()) : valor;
    for (const TnItem &item : itens) {
        const int ordem = CompareVariant(procurado, item.De);
        // Both bounds belong to the range, as with BETWEEN. For 4 in "1;3..5", the item 1 is
        // passed over because it has no Ate; then 4 lies above 3 and not above 5.
        if (ordem == 0 || (ordem > 0 && !item.Ate.IsNull() && CompareVariant(procurado, item.Ate) <= 0))
            return true;
    }
    return false;
}

QString TnInclusao::Condicao(const QString &coluna) const
{
    // The engine follows a chain of alternatives on its stack: a long list becomes brackets of brackets.
    constexpr qsizetype PorParentese = 50;
    constexpr size_t MaxItens = 30'000;
    if (itens.size() > MaxItens)
        throw EConvertError(QString("A lista tem %1 códigos e pode ter %2. Use intervalos, como em 3..5.").arg(itens.size()).arg(MaxItens));
    QStringList partes;
    for (const TnItem &item : itens)
        partes << coluna
                + (item.Ate.IsNull() ? " = " + ValorParaSQL(item.De)
                                     : " BETWEEN " + ValorParaSQL(item.De) + " AND " + ValorParaSQL(item.Ate));
    // Each round packs up to 50 conditions into one bracket until one is left: 30,000 become 600,
    // then 12, then 1. The first round runs in any case, so a single condition gets its brackets
    // too, and an empty list ends as an empty text.
    do {
        QStringList grupos;
        for (qsizetype i = 0; i < partes.size(); i += PorParentese)
            grupos << '(' + partes.mid(i, PorParentese).join(" OR ") + ')';
        partes = grupos;
    } while (partes.size() > 1);
    return partes.value(0);
}

QString FilterInterval(const QString &coluna, const QString &lista, bool comAnd, TnTipoInclusao tipo)
{
    const QString condicao = TnInclusao(lista, tipo).Condicao(coluna);
    return comAnd ? TemDados("  AND ", condicao) : condicao;
}

bool CheckInInclusion(const Variant &valor, const QString &lista, TnTipoInclusao tipo) { return TnInclusao(lista, tipo).Tem(valor); }

QString MontarInclusao(const VariantList &codigos)
{
    QStringList itens;
    for (const Variant &codigo : codigos) {
        const QString texto = codigo.AsString();
        // Quotes are needed where the reader would take the text apart or trim it. One inside, as
        // in D'A, does no harm, because only a leading one opens a quoted piece.
        const bool simples =
            !texto.isEmpty() && texto == Trim(texto) && !texto.contains(u';') && !texto.contains(u"..") && !texto.startsWith(Aspas);
        itens << (simples ? texto : ValorParaSQL(texto));
    }
    return itens.join(u';');
}

QString FaixasDeCodigos(const QString &coluna, std::vector<int64_t> codigos)
{
    constexpr size_t MaxFaixas = 20; // each row is compared with all of them
    std::ranges::sort(codigos);
    // Distinct codes in ascending order are what makes a difference above 1 a gap.
    codigos.erase(std::ranges::unique(codigos).begin(), codigos.end());
    if (codigos.empty())
        return '(' + coluna + " between 1 and 0)"; // an index finds nothing at once, "1 = 0" reads the table
    const auto salto = [&](size_t i) { return codigos[i] - codigos[i - 1]; };
    std::vector<size_t> inicios; // of the ranges behind the first, where most codes are missing
    for (size_t i = 1; i < codigos.size(); ++i)
        if (salto(i) > 1)
            inicios.push_back(i);
    // Largest gaps first: the loop below closes the smallest from the back, and the cut to
    // MaxFaixas keeps the widest ones.
    std::ranges::sort(inicios, std::greater(), salto);
    // Where the codes lie close together, reading three times as many rows is faster than comparing them.
    for (int64_t demais = 2 * std::ssize(codigos); !inicios.empty() && (demais -= salto(inicios.back())) >= 0;)
        inicios.pop_back();
    inicios.resize(std::min(inicios.size(), MaxFaixas - 1));
    // Back to the order of the codes, since each range ends where the next one starts; the size
    // added behind them ends the last.
    std::ranges::sort(inicios);
    inicios.push_back(codigos.size());

    std::vector<std::pair<int64_t, int64_t>> faixas;
    for (size_t de = 0; const size_t ate : inicios)
        faixas.emplace_back(codigos[std::exchange(de, ate)], codigos[ate - 1]);
    // Most rows are found in the longest one.
    std::ranges::sort(faixas, std::greater(), [](const auto &faixa) { return faixa.second - faixa.first; });
    QStringList partes;
    for (const auto &[de, ate] : faixas)
        partes << QString("%1 between %2 and %3").arg(coluna).arg(de).arg(ate);
    return '(' + partes.join(" or ") + ')';
}

namespace {

// The dot and the double quote count as well, so that T.COD or "COD" is taken as one operand.
bool EhDeNome(QChar c) { return c.isLetterOrNumber() || QStringView(u"_$.\"").contains(c); }

/// The position behind the bracket that closes the one at the start; the commas between its values on the way.
qsizetype AcharFim(const QString &texto, qsizetype abre, std::vector<qsizetype> &virgulas)
{
    int nivel = 0;
    for (qsizetype i = abre; i < texto.size(); ++i) {
        // Commas and brackets inside a literal don't count. A doubled quote passes as two literals
        // side by side; a missing one gives -1 and leads to the exception.
        if (texto[i] == Aspas)
            i = texto.indexOf(Aspas, i + 1);
        if (i < 0)
            break;
        nivel += (texto[i] == u'(') - (texto[i] == u')');
        if (nivel == 0)
            return i + 1;
        if (nivel == 1 && texto[i] == u',')
            virgulas.push_back(i);
    }
    throw Exception(QString("Falta fechar um parêntese na condição \"%1\".").arg(texto.left(200)));
}

/// Where the column or function call begins that ends before the position.
qsizetype AcharOperando(const QString &texto, qsizetype fim)
{
    int nivel = 0;
    // Goes backwards. Inside brackets everything belongs to the operand, outside only names do:
    // from the end of "A = 1 and UPPER(T.X)" it stops at the "U".
    while (fim > 0 && (nivel > 0 || texto[fim - 1] == u')' || EhDeNome(texto[fim - 1]))) {
        --fim;
        if (texto[fim] == Aspas && fim > 0)
            fim = std::max<qsizetype>(texto.lastIndexOf(Aspas, fim - 1), 0);
        nivel += (texto[fim] == u')') - (texto[fim] == u'(');
    }
    return fim;
}

qsizetype SemBrancos(const QString &texto, qsizetype fim)
{
    while (fim > 0 && texto[fim - 1] <= u' ')
        --fim;
    return fim;
}

}

QString QuebrarFiltro(const QString &condicao)
{
    QString resultado;
    qsizetype copiado = 0;
    for (qsizetype i = 0; i < condicao.size(); ++i) {
        if (condicao[i] == Aspas) {
            i = condicao.indexOf(Aspas, i + 1);
            if (i < 0)
                break;
            continue;
        }
        // "in" has to be a word of its own with a bracket behind it, which rules out MIN( and
        // names that begin with these letters.
        const bool palavra =
            i > 0 && !EhDeNome(condicao[i - 1]) && QStringView(condicao).mid(i, 2).compare(u"in", Qt::CaseInsensitive) == 0;
        qsizetype abre = i + 2;
        while (palavra && abre < condicao.size() && condicao[abre] <= u' ')
            ++abre;
        if (!palavra || abre >= condicao.size() || condicao[abre] != u'(')
            continue;

        std::vector<qsizetype> cortes;
        const qsizetype fim = AcharFim(condicao, abre, cortes);
        // A list within the limit stays as it is. The scan goes on right behind "in", so a long
        // list in a subquery between these brackets is still found.
        if (qsizetype(cortes.size()) < MaxValores)
            continue;
        qsizetype fimOperando = SemBrancos(condicao, i);
        const bool negada = fimOperando > 3 && !EhDeNome(condicao[fimOperando - 4])
            && QStringView(condicao).mid(fimOperando - 3, 3).compare(u"not", Qt::CaseInsensitive) == 0;
        if (negada)
            fimOperando = SemBrancos(condicao, fimOperando - 3);
        const qsizetype inicio = AcharOperando(condicao, fimOperando);
        // Column, "not" and "in (" together, repeated before each part.
        const QString antes = condicao.mid(inicio, abre + 1 - inicio);

        resultado += condicao.mid(copiado, inicio - copiado) + u'(';
        // The closing bracket serves as the last cut. With 2,500 values there are 2,500 cuts;
        // those at 999, 1,999 and 2,499 give lists of 1,000, 1,000 and 500.
        cortes.push_back(fim - 1);
        qsizetype de = abre + 1;
        for (size_t parte = MaxValores - 1;; parte += MaxValores) {
            const qsizetype ate = cortes[std::min(parte, cortes.size() - 1)];
            resultado += antes + condicao.mid(de, ate - de) + u')';
            de = ate + 1;
            if (de >= fim)
                break;
            // With "not in" a value has to be absent from all parts; "or" would let through nearly
            // every row.
            resultado += negada ? " and " : " or ";
        }
        resultado += u')';
        copiado = fim;
        i = fim - 1;
    }
    return resultado + condicao.mid(copiado);
}

QStringList FiltrosDosCodigos(const QString &coluna, std::vector<int64_t> codigos)
{
    constexpr size_t PorVez = 100; // every row of the range is compared with each
    std::ranges::sort(codigos);
    const auto repetidos = std::ranges::unique(codigos);
    codigos.erase(repetidos.begin(), repetidos.end());
    QStringList filtros;
    for (size_t de = 0, ate = 0; de < codigos.size(); de = ate) {
        // Distinct sorted codes have no gap exactly when their difference equals the distance of
        // their places: 5, 6, 7 gives 2 and 2.
        const auto semLacunas = [&](size_t fim) { return codigos[fim] - codigos[de] == int64_t(fim - de); };
        ate = std::min(de + PorVez, codigos.size());
        // A block without gaps grows beyond PorVez, as its range needs no list: 1 to 250 is one
        // condition. With 1, 2, 5 the condition is "between 1 and 5" and "in (1, 2, 5)".
        while (ate < codigos.size() && semLacunas(ate))
            ++ate;
        QString &filtro = filtros.emplace_back(QString("%1 between %2 and %3").arg(coluna).arg(codigos[de]).arg(codigos[ate - 1]));
        if (semLacunas(ate - 1))
            continue;
        QStringList lista;
        for (size_t i = de; i < ate; ++i)
            lista << QString::number(codigos[i]);
        filtro += QString(" and %1 in (%2)").arg(coluna, lista.join(", "));
    }
    return filtros;
}
