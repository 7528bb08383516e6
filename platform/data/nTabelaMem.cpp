/*
 * Holds values in packed columns and sorted orders as sequences of row numbers, so that sorting
 * moves no values. Values come in as cells made by Converter() and go out through ParaVariant().
 * Including, altering, deleting and restoring a row all go through Mudar(): it finds the row in
 * the affected orders while the old values still stand, tells the cursors, writes, moves the row
 * and tells the cursors again. Loading appends rows instead and sorts once, in
 * IncluirCarregadas(). Rows that compare equal stand by row number, and the binary searches depend
 * on Posicao(), Mudar() and Ordenar() agreeing on this.
 */
#include "nTabelaMem.h"
#include "nClientDataSet.h"
#include "nExcecoes.h"
#include "nUtil.h"
#include <algorithm>
#include <array>
#include <bit>
#include <cmath>

namespace {

// Indexed by a column's scale, which must therefore lie between 0 and 18; 10^18 is the largest
// power of ten that an int64_t holds.
constexpr int64_t Potencias[] = {1,
                                 10,
                                 100,
                                 1'000,
                                 10'000,
                                 100'000,
                                 1'000'000,
                                 10'000'000,
                                 100'000'000,
                                 1'000'000'000,
                                 10'000'000'000,
                                 100'000'000'000,
                                 1'000'000'000'000,
                                 10'000'000'000'000,
                                 100'000'000'000'000,
                                 1'000'000'000'000'000,
                                 10'000'000'000'000'000,
                                 100'000'000'000'000'000,
                                 1'000'000'000'000'000'000};

template <class T> int Sinal(T a, T b) { return a < b ? -1 : b < a ? 1 : 0; }

// Where one text begins the other, the shorter comes first: "Ana" before "Anabela".
int CompararBytes(QByteArrayView a, QByteArrayView b)
{
    // An empty view may hold a null pointer, which memcmp must not get even for a length of zero.
    const int ordem = a.isEmpty() || b.isEmpty() ? 0 : memcmp(a.data(), b.data(), size_t(std::min(a.size(), b.size())));
    return ordem ? ordem : Sinal(a.size(), b.size());
}

/// Upper-case base letters of U+00C0 to U+017F.
char32_t LetraBase(unsigned c)
{
    // Built once, at the first call. Decomposing "é" gives "e" and a separate accent, so the first
    // unit of the upper-case result is the bare "E".
    static const auto letras = [] {
        std::array<char32_t, 0x180 - 0xC0> tabela;
        for (unsigned i = 0; i < tabela.size(); ++i) {
            const QString letra = QString(QChar(i + 0xC0)).normalized(QString::NormalizationForm_D).toUpper();
            tabela[i] = letra[0].unicode();
        }
        return tabela;
    }();
    return letras[c - 0xC0];
}

// Decodes one character whose first byte is 0x80 or more and moves p past it. "é" is C3 A9: 0x03
// << 6 | 0x29 gives 0xE9, which LetraBase() turns into "E".
char32_t ProximaAcentuada(const char *&p, const char *fim)
{
    // A text that breaks off within a character yields zeros here instead of reading past its end.
    const auto byte = [&] { return p < fim ? static_cast<unsigned char>(*p++) : 0u; };
    unsigned c = byte();
    if (c < 0xE0) {
        c = (c & 0x1F) << 6 | (byte() & 0x3F);
        return c >= 0xC0 && c < 0x180 ? LetraBase(c) : c;
    }
    // A first byte from 0xE0 is followed by two more, one from 0xF0 by three; these characters are
    // returned as they are, with case and accent.
    int resto = c < 0xF0 ? 2 : 3;
    c &= c < 0xF0 ? 0x0F : 0x07;
    while (resto--)
        c = c << 6 | (byte() & 0x3F);
    return c;
}

/// The next letter of an UTF-8 text that hasn't ended, reduced to its upper-case base.
inline char32_t ProximaLetra(const char *&p, const char *fim)
{
    // Reads without looking at fim, so callers must make sure that p lies before it.
    const auto c = static_cast<unsigned char>(*p);
    if (c >= 0x80)
        return ProximaAcentuada(p, fim);
    ++p;
    return c >= 'a' && c <= 'z' ? c - 32u : c;
}

}

int CompararSemCaixa(QByteArrayView a, QByteArrayView b)
{
    const char *p = a.data(), *fimA = p + a.size(), *q = b.data(), *fimB = q + b.size();
    while (p < fimA && q < fimB)
        if (const int ordem = Sinal(ProximaLetra(p, fimA), ProximaLetra(q, fimB)))
            return ordem;
    // Reached when one text has ended without a difference: the one with letters left is the
    // greater, and if both have ended they are equal.
    return Sinal(p < fimA, q < fimB);
}

// An empty inicio fits every text, since the loop then has nothing to compare.
bool ComecaSemCaixa(QByteArrayView texto, QByteArrayView inicio)
{
    const char *p = texto.data(), *fim = p + texto.size(), *q = inicio.data(), *fimInicio = q + inicio.size();
    while (q < fimInicio)
        if (p >= fim || ProximaLetra(p, fim) != ProximaLetra(q, fimInicio))
            return false;
    return true;
}

bool ContemSemCaixa(QByteArrayView texto, QByteArrayView parte)
{
    // Moves on by whole letters, so that a comparison doesn't start in the middle of a character
    // of several bytes.
    for (const char *p = texto.data(), *fim = p + texto.size();; ProximaLetra(p, fim)) {
        // Tried before the end is checked, so that an empty part is found in an empty text, too.
        if (ComecaSemCaixa(QByteArrayView(p, fim - p), parte))
            return true;
        if (p >= fim)
            return false;
    }
}

// ---- texts

TnTextoCurto::TnTextoCurto(QByteArrayView bytes)
{
    if (bytes.size() <= 15) {
        if (!bytes.isEmpty())
            memcpy(curto, bytes.data(), size_t(bytes.size()));
        // Four bytes store 11 here, and Bytes() gets the length back as 15 - 11. Fifteen bytes
        // store 0.
        curto[15] = static_cast<unsigned char>(15 - bytes.size());
        return;
    }
    // This memory belongs to the object; the destructor frees it when the last byte says Longo.
    longo.bytes = new char[size_t(bytes.size())];
    longo.tamanho = uint32_t(bytes.size());
    memcpy(longo.bytes, bytes.data(), size_t(bytes.size()));
    // The pointer and the length take up the first twelve bytes, so the mark in the last one
    // leaves them whole.
    curto[15] = Longo;
}

// Bytes() returns an empty view for such a text, so the comparisons and ParaVariant() here treat
// it as empty until its bytes have been put in its place.
TnTextoCurto TnTextoCurto::NoBanco(int64_t identificacao)
{
    TnTextoCurto texto;
    texto.longo.identificacao = identificacao;
    texto.curto[15] = NaOrigem;
    return texto;
}

// ---- columns

double TnColunaMem::Real(uint32_t linha) const
{
    const int64_t numero = numeros[linha];
    // With a scale of 2, the stored 1250 is 12.5.
    if (tipo == ftFMTBcd)
        return escala ? double(numero) / double(Potencias[escala]) : double(numero);
    return tipo == ftFloat ? std::bit_cast<double>(numero) : double(numero);
}

TnCelula TnColunaMem::Celula(uint32_t linha) const
{
    TnCelula celula;
    // Asked first because a null row may lie past the end of the values, where reading isn't
    // allowed.
    celula.Nula = Nula(linha);
    if (!celula.Nula) {
        if (EhTexto())
            celula.Texto = textos[linha];
        else
            celula.Numero = numeros[linha];
    }
    return celula;
}

void TnColunaMem::Marcar(uint32_t linha)
{
    // Row 130 is bit 2 of word 2. New words are zero, so rows skipped on the way stay null.
    if (linha / 64 >= presentes.size())
        presentes.resize(linha / 64 + 1);
    presentes[linha / 64] |= uint64_t(1) << (linha % 64);
}

void TnColunaMem::GravarNumero(uint32_t linha, int64_t numero)
{
    // Rows in between get a zero, but without their bit in presentes they still count as null.
    if (linha >= numeros.size())
        numeros.resize(linha + 1);
    numeros[linha] = numero;
    Marcar(linha);
}

// The assignment swaps the two texts, so the old one's memory is freed with the argument.
void TnColunaMem::GravarTexto(uint32_t linha, TnTextoCurto texto)
{
    if (linha >= textos.size())
        textos.resize(linha + 1);
    textos[linha] = std::move(texto);
    Marcar(linha);
}

// The cell must have been converted for this column's type and scale, as neither is checked here.
void TnColunaMem::Gravar(uint32_t linha, const TnCelula &celula)
{
    if (celula.Nula)
        Limpar(linha);
    else if (EhTexto())
        GravarTexto(linha, celula.Texto);
    else
        GravarNumero(linha, celula.Numero);
}

void TnColunaMem::Limpar(uint32_t linha)
{
    // Also keeps rows past the end of presentes from being touched below.
    if (Nula(linha))
        return;
    presentes[linha / 64] &= ~(uint64_t(1) << (linha % 64));
    // A text gives its memory back; a number may stay, since the cleared bit already makes it
    // void.
    if (EhTexto())
        textos[linha] = {};
}

void TnColunaMem::Reservar(uint32_t linhas)
{
    if (EhTexto())
        textos.reserve(linhas);
    else
        numeros.reserve(linhas);
}

int TnColunaMem::Comparar(uint32_t a, uint32_t b) const
{
    const bool nulaA = Nula(a), nulaB = Nula(b);
    // With a null and b not, this is 0 - 1 = -1, so the null comes first; two nulls are equal.
    if (nulaA || nulaB)
        return int(nulaB) - int(nulaA);
    if (EhTexto())
        return CompararBytes(textos[a].Bytes(), textos[b].Bytes());
    // The bits of doubles don't sort as whole numbers: -1.0 would come before -2.0.
    if (tipo == ftFloat)
        return Sinal(Real(a), Real(b));
    // Decimals compare exactly as scaled whole numbers, as both have the column's scale.
    return Sinal(numeros[a], numeros[b]);
}

int TnColunaMem::Comparar(uint32_t linha, const TnCelula &celula) const
{
    const bool nula = Nula(linha);
    if (nula || celula.Nula)
        return int(celula.Nula) - int(nula);
    if (EhTexto())
        return CompararBytes(textos[linha].Bytes(), celula.Texto.Bytes());
    if (tipo == ftFloat)
        return Sinal(Real(linha), std::bit_cast<double>(celula.Numero));
    return Sinal(numeros[linha], celula.Numero);
}

// Gives a null cell for a null value and throws EConvertError for a number that doesn't fit the
// type. It needs no column object, but the scale must be one that Potencias has.
TnCelula TnColunaMem::Converter(TnFieldType tipo, int escala, int tamanho, const Variant &valor)
{
    TnCelula celula;
    if (valor.IsNull())
        return celula;
    const auto inteiro = [&](int64_t menor, int64_t maior) {
        const int64_t numero = valor.AsInteger();
        if (numero < menor || numero > maior)
            throw EConvertError(QString("O número %1 está fora da faixa de %2 a %3.").arg(numero).arg(menor).arg(maior));
        celula.Numero = numero;
    };
    // An empty text typed into a number or a date means that there is none.
    const bool vazio = valor.Kind() == Variant::Texto && valor.AsString().trimmed().isEmpty();
    if (vazio && tipo < ftString)
        return celula;
    celula.Nula = false;
    switch (tipo) {
    case ftSmallint: inteiro(INT16_MIN, INT16_MAX); break;
    case ftInteger: inteiro(INT32_MIN, INT32_MAX); break;
    case ftLargeint: inteiro(INT64_MIN, INT64_MAX); break;
    case ftBoolean: celula.Numero = valor.AsBoolean(); break;
    case ftFloat: celula.Numero = std::bit_cast<int64_t>(valor.AsFloat()); break;
    case ftFMTBcd: {
        // Whole numbers are scaled without passing through a double, which would lose digits
        // beyond 2^53: 12 with a scale of 2 becomes 1200. If the product overflows, the path below
        // replaces it or refuses the number.
        if (valor.Kind() == Variant::Inteiro) {
            const int64_t numero = valor.AsInteger();
            if (!__builtin_mul_overflow(numero, Potencias[escala], &celula.Numero))
                break;
        }
        const double numero = RoundValor(valor.AsFloat(), escala) * double(Potencias[escala]);
        // Written as a negation so that NaN is refused as well. The limit lies just below 2^63,
        // about 9.223e18, so that llround() gets a number that fits.
        if (!(std::fabs(numero) < 9.2e18))
            throw EConvertError(QString("O número %1 é grande demais para o campo.").arg(NumeroParaTexto(valor.AsFloat())));
        // The product may fall just short of the whole number: 1.15 * 100 is 114.99999999999999,
        // which cutting would turn into 114.
        celula.Numero = std::llround(numero);
        break;
    }
    case ftDate:
    case ftTime:
    case ftTimeStamp: {
        TDateTime data = valor.AsDateTime();
        if (tipo == ftTime)
            data = data.Hora();
        else if (tipo == ftDate)
            data = data.Data();
        celula.Numero = data.Partes();
        // An empty date is stored as null, but a time is kept whatever Vazia() says.
        celula.Nula = data.Vazia() && tipo != ftTime;
        break;
    }
    case ftString: {
        const QString texto = valor.AsString();
        // The length counts UTF-16 units and is applied before encoding: "ação" fits a length of 4
        // although it takes six bytes. A length of zero sets no limit.
        celula.Texto = TnTextoCurto((tamanho > 0 && texto.size() > tamanho ? texto.left(tamanho) : texto).toUtf8());
        break;
    }
    case ftMemo:
    case ftBlob: celula.Texto = TnTextoCurto(valor.AsBytes()); break;
    case ftUnknown: throw EConvertError("A coluna não tem tipo.");
    }
    return celula;
}

// The way back from Converter(), so the cell must come from this column or have been converted
// with its type and scale.
Variant TnColunaMem::ParaVariant(const TnCelula &celula) const
{
    if (celula.Nula)
        return {};
    switch (tipo) {
    case ftSmallint:
    case ftInteger:
    case ftLargeint: return celula.Numero;
    case ftBoolean: return celula.Numero != 0;
    case ftFMTBcd: return double(celula.Numero) / double(Potencias[escala]);
    case ftFloat: return std::bit_cast<double>(celula.Numero);
    case ftDate:
    case ftTime:
    case ftTimeStamp: return TDateTime::DePartes(celula.Numero);
    case ftString:
    case ftMemo: return QString::fromUtf8(celula.Texto.Bytes());
    case ftBlob: return celula.Texto.Bytes().toByteArray();
    case ftUnknown: break;
    }
    return {};
}

// ---- the table

bool TnOrdem::Usa(int coluna) const
{
    return std::ranges::any_of(Partes, [&](const Parte &p) { return p.Coluna == coluna; });
}

// The first column that differs decides. Zero means equal in all parts of the order; callers then
// let the row number decide.
int TnTabelaMem::Comparar(const TnOrdem &ordem, uint32_t a, uint32_t b) const
{
    for (const auto &parte : ordem.Partes) {
        const TnColunaMem &coluna = Colunas[size_t(parte.Coluna)];
        // Nulls go to the column's own comparison, since they have no text to read.
        const int resultado = parte.SemCaixa && coluna.EhTexto() && !coluna.Nula(a) && !coluna.Nula(b)
            ? CompararSemCaixa(coluna.Texto(a).Bytes(), coluna.Texto(b).Bytes())
            : coluna.Comparar(a, b);
        // The turned sign applies to nulls as well, so a descending column has them last.
        if (resultado)
            return parte.Decrescente ? -resultado : resultado;
    }
    return 0;
}

int TnTabelaMem::Comparar(const TnOrdem &ordem, uint32_t linha, const std::vector<TnCelula> &chave) const
{
    // Parts beyond a shorter key aren't compared, so one key can equal a whole stretch of rows,
    // and an empty key equals them all.
    for (size_t i = 0; i < std::min(chave.size(), ordem.Partes.size()); ++i) {
        const auto &parte = ordem.Partes[i];
        const TnColunaMem &coluna = Colunas[size_t(parte.Coluna)];
        const int resultado = parte.SemCaixa && coluna.EhTexto() && !coluna.Nula(linha) && !chave[i].Nula
            ? CompararSemCaixa(coluna.Texto(linha).Bytes(), chave[i].Texto.Bytes())
            : coluna.Comparar(linha, chave[i]);
        if (resultado)
            return parte.Decrescente ? -resultado : resultado;
    }
    return 0;
}

// Uses the values now stored for the row. If the row is already in the sequence, this is its own
// place, provided that its values haven't changed since it was put there.
size_t TnTabelaMem::Posicao(const TnOrdem &ordem, const TnSequencia &linhas, uint32_t linha) const
{
    const auto antes = [&](uint32_t outra) {
        const int sinal = Comparar(ordem, outra, linha);
        return sinal ? sinal < 0 : outra < linha;
    };
    // A row that belongs at the end, as a new one often does, is settled with one comparison. The
    // test for empty must come first because back() needs a row.
    return linhas.empty() || antes(linhas.back()) ? linhas.size() : linhas.Particao(antes);
}

size_t TnTabelaMem::Posicao(const TnOrdem &ordem, const TnSequencia &linhas, const std::vector<TnCelula> &chave, bool depois) const
{
    // Called with both values of depois, this bounds the rows that equal a key: among 10, 20, 20,
    // 30, the key 20 gives 1 and 3. The rows must be sorted by the same order.
    return linhas.Particao([&](uint32_t linha) {
        const int sinal = Comparar(ordem, linha, chave);
        return depois ? sinal <= 0 : sinal < 0;
    });
}

uint32_t TnTabelaMem::CarregarLinha()
{
    // Viva() is true from now on, but the orders don't hold the row until IncluirCarregadas().
    vivas.push_back(true);
    return total++;
}

void TnTabelaMem::IncluirCarregadas()
{
    if (incluidas == total)
        return;
    // An order that the table alone still holds is dropped instead of being sorted again; Indice()
    // makes it anew if it is asked for.
    std::erase_if(indices, [](const auto &indice) { return indice.use_count() == 1; });
    for (const auto &indice : indices) {
        // Appending the new rows and sorting once spares a search and an insertion for each of
        // them.
        std::vector<uint32_t> linhas = indice->Linhas.Todas();
        for (uint32_t linha = incluidas; linha < total; ++linha)
            linhas.push_back(linha);
        Ordenar(indice->Ordem, linhas);
        indice->Linhas.Atribuir(linhas);
        ++indice->Versao;
    }
    // Moved on last, as the loop above starts from it for each order.
    incluidas = total;
}

// Without valores the row itself appears or disappears, which concerns every order; with them,
// only the orders that use one of the changed columns are touched. gravar does the actual writing.
template <class Gravacao> void TnTabelaMem::Mudar(uint32_t linha, const std::vector<std::pair<int, TnCelula>> *valores, Gravacao gravar)
{
    const auto muda = [&](const TnOrdem &ordem) {
        return !valores || std::ranges::any_of(*valores, [&](const auto &v) { return ordem.Usa(v.first); });
    };
    const bool estava = Viva(linha);
    // An order that no cursor has is kept up until that has cost as much as making it anew.
    std::erase_if(indices,
                  [&](const auto &indice) { return indice.use_count() == 1 && muda(indice->Ordem) && ++indice->SemUso > 64 + total / 4; });
    // Places are looked up before writing, because the search compares stored values and fails
    // once the row no longer fits where it stands. The pointers are plain ones, so these orders
    // must stay in indices until the loop below has ended. SIZE_MAX marks a row that was in no
    // order.
    std::vector<std::pair<TnIndice *, size_t>> afetados;
    for (const auto &indice : indices)
        if (muda(indice->Ordem))
            afetados.emplace_back(indice.get(), estava ? Posicao(indice->Ordem, indice->Linhas, linha) : SIZE_MAX);
    // Cursors can still read the old values here.
    for (TnClientDataSet *cursor : cursores)
        cursor->AntesDeMudar(linha, valores);

    gravar();

    const bool esta = Viva(linha);
    for (const auto &[indice, antes] : afetados) {
        auto &linhas = indice->Linhas;
        ++indice->Versao; // even where the row stays in place, it may have entered or left a range
        if (estava && esta) {
            // Most edits leave the row where it is.
            const auto fica = [&](size_t vizinha, bool esquerda) {
                // The same rule as in Posicao(), with the row number deciding between equals; a
                // different rule here would leave the sequence unsorted.
                const int ordem = Comparar(indice->Ordem, linhas[vizinha], linha);
                return esquerda ? ordem < 0 || (ordem == 0 && linhas[vizinha] < linha)
                                : ordem > 0 || (ordem == 0 && linhas[vizinha] > linha);
            };
            // The sequence still holds the row at antes, so its neighbours are one before and one
            // after. Between 10 and 30, a change from 20 to 25 stays in place, while 35 has to
            // move.
            if ((antes == 0 || fica(antes - 1, true)) && (antes + 1 == linhas.size() || fica(antes + 1, false)))
                continue;
        }
        // Removed before the new place is sought: a row out of order would mislead the search.
        if (estava)
            linhas.Remover(antes);
        if (esta)
            linhas.Inserir(Posicao(indice->Ordem, linhas, linha), linha);
    }
    // Told only now, when all affected orders are sorted again.
    for (TnClientDataSet *cursor : cursores)
        cursor->DepoisDeMudar(linha);
}

uint32_t TnTabelaMem::Incluir(std::vector<std::pair<int, TnCelula>> valores)
{
    const uint32_t linha = total++;
    // Starts as not live, so that Mudar() sees a row that appears and inserts it without looking
    // for an old place.
    vivas.push_back(false);
    // Moves past every row so far, so loaded rows must have been taken in with IncluirCarregadas()
    // before.
    incluidas = total;
    Mudar(linha, nullptr, [&] {
        // Nulls needn't be written: a new row has no bit set yet.
        for (auto &[coluna, celula] : valores)
            if (!celula.Nula)
                Colunas[size_t(coluna)].Gravar(linha, celula);
        vivas[linha] = true;
    });
    return linha;
}

// Nulls are written, too, and clear the old value. Columns that aren't in valores keep theirs.
void TnTabelaMem::Alterar(uint32_t linha, const std::vector<std::pair<int, TnCelula>> &valores)
{
    Mudar(linha, &valores, [&] {
        for (const auto &[coluna, celula] : valores)
            Colunas[size_t(coluna)].Gravar(linha, celula);
    });
}

void TnTabelaMem::Excluir(uint32_t linha)
{
    // The values stay in the columns, so Restaurar() can bring the row back under the same number.
    Mudar(linha, nullptr, [&] { vivas[linha] = false; });
}

void TnTabelaMem::Restaurar(uint32_t linha)
{
    Mudar(linha, nullptr, [&] { vivas[linha] = true; });
}

void TnTabelaMem::Esvaziar()
{
    // Made anew with type and scale, as row numbers start again at zero and old bits would make
    // new rows seem filled.
    for (auto &coluna : Colunas)
        coluna = TnColunaMem(coluna.Tipo(), coluna.Escala());
    vivas.clear();
    total = incluidas = 0;
    // Emptied rather than dropped, because cursors may hold the same objects.
    for (const auto &indice : indices) {
        indice->Linhas = {};
        ++indice->Versao;
    }
    for (TnClientDataSet *cursor : cursores)
        cursor->DepoisDeEsvaziar();
}

std::shared_ptr<TnIndice> TnTabelaMem::Indice(const TnOrdem &ordem)
{
    for (const auto &indice : indices)
        if (indice->Ordem == ordem) {
            indice->SemUso = 0;
            return indice;
        }
    // Orders come and go while a process works; a few unused ones are kept for its next look.
    constexpr size_t Guardados = 6;
    // Drops the first order that the table alone holds. If all are in use, the list grows beyond
    // this number.
    if (indices.size() >= Guardados)
        if (const auto livre = std::ranges::find_if(indices, [](const auto &i) { return i.use_count() == 1; }); livre != indices.end())
            indices.erase(livre);
    auto indice = std::make_shared<TnIndice>();
    indice->Ordem = ordem;
    std::vector<uint32_t> linhas;
    // Stops at incluidas: rows still being loaded are added by IncluirCarregadas(), which would
    // otherwise put them in twice.
    for (uint32_t linha = 0; linha < incluidas; ++linha)
        if (vivas[linha])
            linhas.push_back(linha);
    Ordenar(ordem, linhas);
    indice->Linhas.Atribuir(linhas);
    indices.push_back(indice);
    return indice;
}

// Sorts by the order and then by row number, which makes the result unambiguous.
void TnTabelaMem::Ordenar(const TnOrdem &ordem, std::vector<uint32_t> &linhas) const
{
    if (ordem.Partes.empty())
        return; // rows are numbered as they come
    const auto antes = [&](uint32_t a, uint32_t b) {
        const int sinal = Comparar(ordem, a, b);
        return sinal ? sinal < 0 : a < b;
    };
    // One pass is enough for rows that are already in order.
    if (std::ranges::is_sorted(linhas, antes))
        return;
    const auto &primeira = ordem.Partes.front();
    const TnColunaMem &coluna = Colunas[size_t(primeira.Coluna)];
    // The bits of a double can't serve as the whole-number key used below.
    if (coluna.Tipo() == ftFloat) {
        std::ranges::sort(linhas, antes);
        return;
    }
    // Most comparisons end in the first column: its value (of a text, the first eight bytes or letters) is laid beside the row.
    std::vector<std::pair<uint64_t, uint32_t>> chaves;
    chaves.reserve(linhas.size());
    for (const uint32_t linha : linhas) {
        // A null keeps the key 0, the lowest. An empty text has it as well, and the full
        // comparison then tells them apart.
        uint64_t chave = 0;
        if (!coluna.Nula(linha)) {
            if (coluna.EhTexto()) {
                const QByteArrayView bytes = coluna.Texto(linha).Bytes();
                const char *p = bytes.data(), *fim = p + bytes.size();
                for (int i = 0; i < 8; ++i) {
                    // A text that ends early is filled up with zeros: the bytes of "Ana" give
                    // 0x416E610000000000.
                    const char32_t letra = p >= fim ? 0 : primeira.SemCaixa ? ProximaLetra(p, fim) : static_cast<unsigned char>(*p++);
                    chave = chave << 8 | std::min<char32_t>(letra, 0xFF);
                }
            } else {
                // Turning the sign bit makes signed numbers sort as unsigned ones: -1 becomes
                // 0x7FFFFFFFFFFFFFFF and 0 becomes 0x8000000000000000.
                chave = uint64_t(coluna.Numero(linha)) ^ (uint64_t(1) << 63);
            }
        }
        // Inverting all bits reverses the order of the keys and puts nulls last, as Comparar()
        // does.
        chaves.emplace_back(primeira.Decrescente ? ~chave : chave, linha);
    }
    // Equal keys fall back on the whole order, which reads the columns again.
    std::ranges::sort(chaves,
                      [&](const auto &a, const auto &b) { return a.first != b.first ? a.first < b.first : antes(a.second, b.second); });
    std::ranges::transform(chaves, linhas.begin(), [](const auto &chave) { return chave.second; });
}
