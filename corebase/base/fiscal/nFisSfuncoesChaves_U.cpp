#include "nFisSfuncoesChaves_U.h"
#include "nExcecoes.h"
#include "nFisSConsts.h"
#include "nUtil.h"

using nFisSConsts::PARCELA;

namespace nFisSfuncoes_U {

namespace {

struct TnOrigem {
    const char *Letra, *Prefixo;
};
constexpr TnOrigem Origens[] = {{"A", "ME"}, {"B", "MS"}, {"C", "RE"}, {"E", "DP"}, {"F", "DR"}, {"I", "IPI"}};

QString Digitos(int64_t numero, int tamanho) { return PreencherEsquerda(QString::number(numero), tamanho); }

QString Prefixo(const QString &origem, const QStringList &traduzidas)
{
    return traduzidas.contains(origem) ? TnFisFuncoes::ConverterChaveOrigemFis(origem) : origem;
}

/// From 1; 0 for what is no letter of an instalment.
int PosicaoDaLetra(const QString &letra)
{
    const auto achada = std::ranges::find_if(PARCELA, [&](const char *uma) { return letra.toUpper() == uma; });
    return achada == PARCELA.end() ? 0 : int(achada - PARCELA.begin()) + 1;
}

}

QString TnFisFuncoes::ConverterChaveOrigemFis(const QString &origem)
{
    for (const TnOrigem &uma : Origens)
        if (origem == uma.Letra)
            return uma.Prefixo;
    return {};
}

QString TnFisFuncoes::PegarOrigemLctoFis(const QString &chaveOrigem)
{
    for (const TnOrigem &uma : Origens)
        if (chaveOrigem.left(2) == uma.Prefixo)
            return uma.Letra;
    return {};
}

int64_t TnFisFuncoes::PegarChaveLctoFisChaveOrigem(const QString &chaveOrigem) { return chaveOrigem.mid(2, 10).toLongLong(); }

QString TnFisFuncoes::PegarChaveOrigem(const QString &origem, int64_t chaveLctoFis)
{
    return Prefixo(origem, {"A", "B", "C"}) + Digitos(chaveLctoFis, 10);
}

QString TnFisFuncoes::PegarChaveOrigemDup(const QString &origem, int64_t chaveDuplicata, const QString &parcela, int64_t seq, int64_t estab,
                                          int64_t pessoa)
{
    return Prefixo(origem, {"E", "F"}) + (pessoa == -1 ? Digitos(estab, 4) : Digitos(pessoa, 8)) + Digitos(chaveDuplicata, 10)
        + FormatarParcela(parcela) + QString::number(seq);
}

QString FormatarParcela(const QString &parcela)
{
    if (const QString digitos = LimparStrToInteger(parcela); !digitos.isEmpty())
        return Digitos(digitos.toLongLong(), digitos.size() == 3 ? 3 : 2);
    QString letras = Trim(parcela);
    if (letras.isEmpty())
        return "00";
    if (parcela.size() == 3) // it fills its column: leading blanks are part of the code
        letras.prepend(parcela.left(parcela.indexOf(letras)));
    return PreencherDireita(letras, 2);
}

QString FormatarDuplicataParcela(const QString &numero, const QString &parcela) { return Trim(numero) + "-" + FormatarParcela(parcela); }

QString PegarProxNumeroParcela(const QString &parcela)
{
    if (const QString digitos = LimparStrToInteger(parcela); !digitos.isEmpty())
        return Digitos(digitos.toLongLong() + 1, 2);
    const QString letras = Trim(parcela); // a single letter is stored with a blank behind it
    return letras.size() < 2 ? GerarProxCodigoParcela("", letras) : GerarProxCodigoParcela(letras.mid(0, 1), letras.mid(1, 1));
}

QString GerarProxCodigoParcela(const QString &primeira, const QString &segunda)
{
    int prefixo = PosicaoDaLetra(primeira), indice = PosicaoDaLetra(segunda);
    return GerarProxCodigoParcela(prefixo, indice);
}

QString GerarProxCodigoParcela(int &prefixo, int &indice)
{
    constexpr int letras = PARCELA.size();
    const bool vira = indice >= letras;
    if (prefixo + vira > letras)
        throw Exception("Não existe código de parcela depois de \"XX\".");
    prefixo += vira;
    indice = vira ? 1 : std::max(indice, 0) + 1;
    return QString(prefixo < 1 ? "" : PARCELA[prefixo - 1]) + PARCELA[indice - 1];
}

QString GerarSequenciaParcelaEmOrdemAlfabetica(int numero)
{
    return (numero < 26 ? QString() : GerarSequenciaParcelaEmOrdemAlfabetica(numero / 26 - 1)) + QChar('A' + numero % 26);
}

}
