// The client dataset: order, search, range and filter.
#include "nClientDataSet.h"
#include "nDMConexao.h"
#include "nExcecoes.h"
#include "nFiltro.h"

// Resolves each part of the current order to its field through the column number, so entry i of
// the list belongs to part i; Chave pairs its values by that position. Each column of the order
// must belong to a field in campos, because the result of the search is used at once.
std::vector<TField *> TnClientDataSet::CamposDaOrdem() const
{
    std::vector<TField *> lista;
    for (const auto &parte : indice->Ordem.Partes)
        lista.push_back(std::ranges::find_if(campos, [&](const auto &campo) { return campo->coluna == parte.Coluna; })->get());
    return lista;
}

// Pairs values with fields up to the end of the shorter list: two fields and one value give a key
// of one cell. Locate and Lookup compare the sizes afterwards, while the searches by order and the
// range accept such a shorter key.
std::vector<TnCelula> TnClientDataSet::Chave(const std::vector<TField *> &lista, const VariantList &valores) const
{
    std::vector<TnCelula> chave;
    for (size_t i = 0; i < std::min(lista.size(), valores.size()); ++i)
        chave.push_back(TnColunaMem::Converter(lista[i]->DataType, lista[i]->DecimalCount, 0, valores[i]));
    return chave;
}

void TnClientDataSet::SetIndexFieldNames(const QString &nomes)
{
    // Kept even while the dataset is closed. Achar also puts it into the names of its search
    // indexes.
    nomesOrdem = nomes;
    if (!Active())
        return;
    if (Editando())
        CheckBrowseMode();
    // Rows can't be put in order until they are all here. Without an order they stay as they come,
    // and the rest may still follow later.
    if (!nomes.isEmpty())
        FetchAll();
    TnOrdem ordem;
    for (const QString &item : nomes.split(u';', Qt::SkipEmptyParts)) {
        // Options are taken from the end until one word is left: "NOME DESC CI" gives CI, then
        // DESC, and leaves NOME. Their order doesn't matter, and a column that is itself called
        // DESC can still be named.
        QStringList palavras = item.trimmed().split(u' ', Qt::SkipEmptyParts);
        TnOrdem::Parte parte{};
        while (palavras.size() > 1) {
            const QString opcao = palavras.takeLast().toUpper();
            if (opcao == "DESC")
                parte.Decrescente = true;
            else if (opcao == "CI")
                parte.SemCaixa = true;
            else
                throw Exception(QString("A ordem \"%1\" não pode ser lida.").arg(nomes));
        }
        TField &campo = FieldByName(palavras.value(0));
        if (campo.Calculado) // every row needs its value before it can be placed
            for (uint32_t i = 0; i < dados->Total(); ++i)
                if (dados->Viva(i))
                    ValorDaLinha(i, campo);
        parte.Coluna = campo.coluna;
        ordem.Partes.push_back(parte);
    }
    // The index is replaced only after the whole list has been read, so an unreadable option
    // leaves the old one in place.
    indice = dados->Indice(ordem);
    // The ends of the range were converted for the columns of the former order and mean nothing in
    // the new one.
    comFaixa = false;
    if (filtrado)
        filtro = textoFiltro.isEmpty() ? nullptr : std::make_unique<TnFiltro>(*this, textoFiltro);
    RefazerVisao();
    if (SemLinha()) // it came from an empty range
        Reposicionar(0);
    if (mestre)
        SeguirMestre();
    Avisar(&TnObservadorDados::DadosMudaram);
}

// Looks for the first row in the current order that isn't below the key, starts no earlier than
// the range, and accepts it only if it equals the key. If the range begins at 10 and the key's
// place is 4, row 10 is the one compared.
bool TnClientDataSet::FindKey(const VariantList &valores)
{
    Exigir(!indice->Ordem.Partes.empty(), "A pesquisa pela chave precisa de uma ordem.");
    CheckBrowseMode();
    const auto chave = Chave(CamposDaOrdem(), valores);
    // Has to run before faixaDe and faixaAte are read below.
    AjustarFaixa();
    const size_t numero = std::max(faixaDe, dados->Posicao(indice->Ordem, Lista(), chave, false));
    // The bound is tested first, as numero may be one past the last row.
    return numero < faixaAte && dados->Comparar(indice->Ordem, Lista()[numero], chave) == 0 && GotoBookmark(Lista()[numero]);
}

// Halves the visible rows until it reaches the first one not below the key. With 10, 20 and 30
// visible, 25 goes from 20 to 30 and stays there; 40 ends at position 3, which is cut back to 2,
// the last row.
void TnClientDataSet::FindNearest(const VariantList &valores)
{
    Exigir(!indice->Ordem.Partes.empty(), "A pesquisa pela chave precisa de uma ordem.");
    CheckBrowseMode();
    // With no rows, Visiveis() - 1 would wrap round to a huge number.
    if (Visiveis() == 0)
        return;
    const auto chave = Chave(CamposDaOrdem(), valores);
    size_t inicio = 0, fim = Visiveis();
    while (inicio < fim) {
        const size_t meio = (inicio + fim) / 2;
        if (dados->Comparar(indice->Ordem, LinhaEm(meio), chave) < 0)
            inicio = meio + 1;
        else
            fim = meio;
    }
    GotoBookmark(LinhaEm(std::min(inicio, Visiveis() - 1)));
}

// Searches the rows already here first, where that can give a final answer, and fetches the rest
// only if nothing is found.
bool TnClientDataSet::Locate(const QString &nomes, const Variant &valores, int opcoes)
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    CheckBrowseMode();
    const auto lista = ListaDeCampos(nomes);
    std::vector<TnCelula> chave;
    try {
        chave = Chave(lista, valores.Kind() == Variant::Lista ? valores.AsList() : VariantList{valores});
    } catch (const EConvertError &) {
        return false; // a column never holds what it can't hold
    }
    // Chave stops at the shorter list, so a missing value shows as a key that is too short.
    // Searching with it would leave fields uncompared.
    if (chave.size() != lista.size())
        throw Exception(QString("A pesquisa por \"%1\" pede um valor para cada campo.").arg(nomes));
    // Rows that are here stand before all those that are still to come, unless they are ordered.
    if (resultado && indice->Ordem.Partes.empty() && Achar(nomes, lista, chave, opcoes))
        return true;
    FetchAll();
    return Achar(nomes, lista, chave, opcoes);
}

// Returns null where a scan should do: while resultado is set, for up to 50 rows, and at the first
// request for a name, which merely leaves an empty entry. The second request builds the index and
// later ones reuse it. The name must tell everything the order depends on, because ordem isn't
// compared with the stored index.
const TnIndice *TnClientDataSet::IndiceDeBusca(const QString &nome, const TnOrdem &ordem)
{
    if (resultado || dados->Total() <= 50)
        return nullptr;
    const auto [item, primeira] = buscas.try_emplace(nome);
    if (!primeira && !item->second)
        item->second = dados->Indice(ordem);
    return item->second.get();
}

// Tries the current order, then a search index, then a scan of the visible rows. The first two
// serve whole values, exact or without regard to case; a search by the beginning of a text goes
// straight to the scan.
bool TnClientDataSet::Achar(const QString &nomes, const std::vector<TField *> &lista, const std::vector<TnCelula> &chave, int opcoes)
{
    if (opcoes == loExato || opcoes == loCaseInsensitive) {
        TnOrdem ordem;
        for (const TField *campo : lista)
            ordem.Partes.push_back({campo->coluna, false, opcoes == loCaseInsensitive});
        const auto &atual = indice->Ordem.Partes;
        // The searched fields must lead the current order, in the same sequence: A and B fit the
        // order A;B;C, but B and A don't.
        if (!lista.empty() && atual.size() >= ordem.Partes.size() && std::equal(ordem.Partes.begin(), ordem.Partes.end(), atual.begin())) {
            AjustarFaixa();
            const size_t numero = std::max(faixaDe, dados->Posicao(indice->Ordem, Lista(), chave, false));
            return numero < faixaAte && dados->Comparar(indice->Ordem, Lista()[numero], chave) == 0 && GotoBookmark(Lista()[numero]);
        }
        // Of several equal rows the first in the visible order is meant: they stand in that order behind the key.
        ordem.Partes.insert(ordem.Partes.end(), atual.begin(), atual.end());
        // Calculated columns are filled row by row through ValorDaLinha, so an index over them
        // could be built from values not yet there.
        const bool calculada =
            temCalculados && std::ranges::any_of(ordem.Partes, [&](const auto &p) { return campos[size_t(p.Coluna)]->Calculado; });
        if (const TnIndice *busca = calculada ? nullptr : IndiceDeBusca(nomes + QChar(opcoes) + nomesOrdem, ordem)) {
            // The index continues with the current order behind the searched fields, so the ends
            // of the range can simply be appended to the key. Searching X within 5 to 9 reads from
            // (X, 5) to (X, 9).
            std::vector<TnCelula> de = chave, ate = chave;
            if (comFaixa) {
                de.insert(de.end(), faixaInicio.begin(), faixaInicio.end());
                ate.insert(ate.end(), faixaFim.begin(), faixaFim.end());
            }
            const size_t fim = dados->Posicao(ordem, busca->Linhas, ate, true);
            // The index also holds rows that the filter or range hides; PosicaoDe tells them
            // apart, and the first visible one wins.
            for (size_t i = dados->Posicao(ordem, busca->Linhas, de, false); i < fim; ++i)
                if (PosicaoDe(busca->Linhas[i]) != SIZE_MAX)
                    return GotoBookmark(busca->Linhas[i]);
            return false;
        }
    }
    const auto igual = [&](uint32_t outra) {
        for (size_t i = 0; i < lista.size(); ++i) {
            const TnColunaMem &coluna = Coluna(*lista[i]);
            if (lista[i]->Calculado)
                ValorDaLinha(outra, *lista[i]);
            // The options matter only where both sides hold text. Nulls, numbers and other types
            // go through Comparar, so a null can be searched for as well.
            const bool texto = coluna.EhTexto() && !coluna.Nula(outra) && !chave[i].Nula;
            if (!texto || opcoes == loExato) {
                if (coluna.Comparar(outra, chave[i]) != 0)
                    return false;
                continue;
            }
            QByteArrayView bytes = coluna.Texto(outra).Bytes();
            const QByteArrayView procurado = chave[i].Texto.Bytes();
            if (opcoes == loPartialKey
                    ? !bytes.startsWith(procurado)
                    : !(opcoes & loPartialKey ? ComecaSemCaixa(bytes, procurado) : CompararSemCaixa(bytes, procurado) == 0))
                return false;
        }
        return true;
    };
    for (size_t i = 0, total = Visiveis(); i < total; ++i)
        if (igual(LinhaEm(i)))
            return GotoBookmark(LinhaEm(i));
    return false;
}

Variant TnClientDataSet::Lookup(const QString &nomes, const Variant &valores, const QString &resultados)
{
    // Among all rows as they came, whatever the order, range and filter; nothing moves.
    FetchAll();
    const auto lista = ListaDeCampos(nomes);
    std::vector<TnCelula> chave;
    try {
        chave = Chave(lista, valores.Kind() == Variant::Lista ? valores.AsList() : VariantList{valores});
    } catch (const EConvertError &) {
        return {};
    }
    if (chave.size() != lista.size())
        throw Exception(QString("A pesquisa por \"%1\" pede um valor para cada campo.").arg(nomes));
    TnOrdem ordem;
    for (const TField *campo : lista)
        ordem.Partes.push_back({campo->coluna});
    const auto igual = [&](uint32_t outra) { return dados->Viva(outra) && dados->Comparar(ordem, outra, chave) == 0; };
    uint32_t achada = 0;
    // The first of several equal rows is wanted, hence the lower place. Calculated fields rule out
    // the index, as in Achar.
    if (const TnIndice *busca = std::ranges::any_of(lista, &TField::Calculado) ? nullptr : IndiceDeBusca(nomes, ordem)) {
        const size_t numero = dados->Posicao(ordem, busca->Linhas, chave, false);
        achada = numero < busca->Linhas.size() ? busca->Linhas[numero] : TnTabelaMem::Nenhuma;
    } else {
        while (achada < dados->Total() && !igual(achada))
            ++achada;
    }
    // A search without success leaves Total() or Nenhuma here. Viva must turn both away before
    // Comparar reads the row.
    if (!igual(achada))
        return {};
    VariantList lidos;
    for (const TField *campo : ListaDeCampos(resultados))
        lidos.push_back(ValorDaLinha(achada, *campo));
    // One result field gives its plain value, several give a list in the order they were named.
    return lidos.size() == 1 ? lidos.front() : Variant(lidos);
}

// Both ends are keys over the leading fields of the order and may have fewer values than it has
// parts. The cursor goes to the first row because the former one may lie outside.
void TnClientDataSet::SetRange(const VariantList &inicio, const VariantList &fim)
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    Exigir(!indice->Ordem.Partes.empty(), "A faixa precisa de uma ordem.");
    CheckBrowseMode();
    const auto lista = CamposDaOrdem();
    faixaInicio = Chave(lista, inicio);
    faixaFim = Chave(lista, fim);
    comFaixa = true;
    MudarFaixa();
    First();
    Avisar(&TnObservadorDados::DadosMudaram);
}

// The current row is kept, since more rows become visible but none disappears; only after an empty
// range is there no row to keep.
void TnClientDataSet::CancelRange()
{
    if (!comFaixa)
        return;
    CheckBrowseMode();
    comFaixa = false;
    MudarFaixa();
    if (SemLinha())
        First();
    Avisar(&TnObservadorDados::DadosMudaram);
}

void TnClientDataSet::SetFilter(const QString &condicao)
{
    textoFiltro = condicao;
    if (filtrado)
        SetFiltered(true);
}

// Also applies a changed text while the filter is already on, which is how SetFilter uses it. On a
// closed dataset only the flag changes.
void TnClientDataSet::SetFiltered(bool ligado)
{
    if (!ligado && !filtrado)
        return;
    if (Active()) {
        CheckBrowseMode();
        if (ligado && !FiltroParcial)
            FetchAll();
        // Built aside first: if the condition can't be read, the exception leaves the old filter
        // and flag untouched.
        auto novo = ligado && !textoFiltro.trimmed().isEmpty() ? std::make_unique<TnFiltro>(*this, textoFiltro) : nullptr;
        filtro = std::move(novo);
    }
    filtrado = ligado;
    if (!Active())
        return;
    AjustarPosicao();
    // Remembered before the view is rebuilt, so that the cursor stays on its row if the filter
    // still lets it through.
    const uint32_t antes = linha;
    RefazerVisao();
    if (antes == TnTabelaMem::Nenhuma || PosicaoDe(antes) == SIZE_MAX)
        First();
    Avisar(&TnObservadorDados::DadosMudaram);
}

// Computes one total over the visible rows, so the range and filter count. Nulls are skipped
// except by COUNT(*), which doesn't look at a field.
Variant TnClientDataSet::Agregar(const QString &expressao)
{
    FetchAll();
    const qsizetype abre = expressao.indexOf(u'('), fecha = expressao.lastIndexOf(u')');
    const QString funcao = expressao.left(std::max<qsizetype>(abre, 0)).trimmed().toUpper();
    if (abre < 0 || fecha < abre || !QStringList{"SUM", "COUNT", "MIN", "MAX", "AVG"}.contains(funcao))
        throw Exception(QString("O total \"%1\" não pode ser lido.").arg(expressao));
    // For "sum( VALOR )" the brackets are at 3 and 11, so seven letters from 4 on are taken and
    // trimmed to VALOR.
    const QString nome = expressao.mid(abre + 1, fecha - abre - 1).trimmed();
    const size_t total = Visiveis();
    if (funcao == "COUNT" && nome == "*")
        return total;
    const TField &campo = FieldByName(nome);
    const TnColunaMem &coluna = Coluna(campo);
    // Decimals are added as whole numbers, so that a balance that should be 0 is 0.
    const bool exato = coluna.Tipo() <= ftFMTBcd;
    int64_t contados = 0, somaExata = 0;
    double soma = 0;
    Variant extremo;
    for (size_t i = 0; i < total; ++i) {
        const uint32_t outra = LinhaEm(i);
        if (campo.Calculado)
            ValorDaLinha(outra, campo);
        if (coluna.Nula(outra))
            continue;
        ++contados;
        if (funcao == "SUM" || funcao == "AVG") {
            if (exato)
                somaExata += coluna.Numero(outra);
            else
                soma += coluna.Valor(outra).AsFloat();
        } else if (funcao != "COUNT") {
            const Variant atual = coluna.Valor(outra);
            // The first value is taken as it is. After 5, a 3 compares below: MIN takes it and MAX
            // keeps 5.
            if (extremo.IsNull() || (CompareVariant(atual, extremo) < 0) == (funcao == "MIN"))
                extremo = atual;
        }
    }
    if (funcao == "COUNT")
        return contados;
    if (funcao == "MIN" || funcao == "MAX")
        return extremo;
    // SUM and AVG of no values are null, as in SQL, and the division below never meets a zero
    // count.
    if (contados == 0)
        return {};
    // The whole sum goes back through the column's own conversion, so that it gets its decimals
    // just as a stored value does.
    TnCelula celula;
    celula.Nula = false;
    celula.Numero = somaExata;
    if (exato)
        soma = coluna.ParaVariant(celula).AsFloat();
    return funcao == "AVG" ? soma / double(contados) : soma;
}
