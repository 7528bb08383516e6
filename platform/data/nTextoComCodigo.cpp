#include "nTextoComCodigo.h"
#include <QRegularExpression>

namespace {

/// A number of the text, with the letters before it. Start and length are expressions.
struct TnTrecho {
    QString Antes, Coluna;
    int Digitos;
    QString Inicio, Tamanho;
};

std::vector<TnTrecho> Trechos(const TnTextoComCodigo &texto)
{
    static const QRegularExpression trecho(R"(([^{]*)\{(\w+):?(\d*)\}(?=([^{]*)))");
    const QString coluna = texto.Tabela + '.' + texto.Coluna;
    std::vector<TnTrecho> trechos;
    QString inicio = "1";
    for (const auto &achado : trecho.globalMatch(texto.Modelo)) {
        inicio += QString(" + %1").arg(achado.capturedLength(1));
        const QString tamanho = achado.capturedLength(3) ? achado.captured(3)
            : achado.capturedLength(4)                   ? QString("position('%1', %2) - (%3)").arg(achado.captured(4), coluna, inicio)
                                                         : "18";
        trechos.push_back({achado.captured(1), achado.captured(2), achado.captured(3).toInt(), inicio, tamanho});
        inicio += " + " + tamanho;
    }
    return trechos;
}

std::vector<TnTextoComCodigo> Todos()
{
    std::vector<std::pair<QString, QString>> origens = {{"LCTOFISENT", "ME{CHAVELCTOFISENT:10}"},
                                                        {"LCTOFISSAI", "MS{CHAVELCTOFISSAI:10}"},
                                                        {"LCTOFISENTRETIDO", "RE{CHAVELCTOFISENTRETIDO:10}"},
                                                        {"DUPLICATAENT", "DP{CODIGOPESSOA:8}{CHAVEDUPLICATAENT:10}"},
                                                        {"DUPLICATASAI", "DR{CODIGOESTAB:4}{CHAVEDUPLICATASAI:10}"}};
    // A tax debit and its payments.
    constexpr const char *Debitos[][3] = {{"FEDERAL", "FED", "DF CF"},   {"ESTADUAL", "EST", "DE CE"}, {"MUNICIPAL", "MUN", "DM CM"},
                                          {"SINDICAL", "SIND", "DS CS"}, {"GPS", "GPS", "DG CG GS"},   {"FGTS", "FGTS", "DFC CFC DT CT"},
                                          {"FOLHA", "FOLHA", "FD FC"}};
    for (const auto &[tabela, chave, prefixos] : Debitos)
        for (const QString &prefixo : QString(prefixos).split(' '))
            origens.emplace_back(QString("DEBITO") + tabela, QString("%1{CHAVEDEBITO%2:10}").arg(prefixo, chave));

    std::vector<TnTextoComCodigo> textos = {
        {"CONTATOPELVOINTEGRADO", "CHAVESLOCAIS", "ESTAB", "{CODIGOEMPRESA};{CODIGOESTAB}", "TIPOCONTATO = 'ESTAB'", true},
        {"CONTATOPELVOINTEGRADO", "CHAVESLOCAIS", "PESSOAFINANCEIRO", "{CODIGOPESSOAFIN}", "TIPOCONTATO = 'CLIENTE'", true},
        {"DEBITOFEDERAL", "CHAVEACUM", "DEBITOFEDERAL", "{CODIGOEMPRESA}|{CHAVEDEBITOFED}"},
        // A number, but only half of its master's key.
        {.Tabela = "PATBEMGRUPODETALHE",
         .Coluna = "CODIGODETALHE",
         .Mestre = "PATGRUPODETALHE",
         .Modelo = "{CODIGODETALHE}",
         .DeFora = {{"CODIGOGRUPO", "(select BEM.CODIGOGRUPO from PATBEM BEM where BEM.CODIGOBEM = PATBEMGRUPODETALHE.CODIGOBEM)"}}}};
    // The accounts that the EFD shows.
    constexpr const char *Contas[][2] = {{"CFOP", ""},
                                         {"OBRA", ""},
                                         {"LCTOFISENTPISCOFINS", ""},
                                         {"LCTOFISSAIPISCOFINS", ""},
                                         {"PRODUTO", "DES"},
                                         {"PRODUTO", "REC"},
                                         {"CFGPADRAOPRODUTO", "DES"},
                                         {"CFGPADRAOPRODUTO", "REC"},
                                         {"AUDITORREGRAPISCOFINSENT", "DES"},
                                         {"AUDITORREGRAPISCOFINSSAI", "REC"}};
    for (const auto &[tabela, sufixo] : Contas)
        textos.push_back({tabela, QString("CONTACTBEFD") + sufixo, "PLANOESPEC", "{CONTACTB}"});
    for (const char *tabela : {"LCTOCTB", "LCTOTMPCTB", "LCTOTMPGER"})
        for (const auto &[mestre, modelo] : origens)
            textos.push_back({tabela, "CHAVEORIGEM", mestre, modelo});
    return textos;
}

}

const std::vector<TnTextoComCodigo> &TextosComCodigo()
{
    static const std::vector<TnTextoComCodigo> textos = Todos();
    return textos;
}

bool TnTextoComCodigo::Tem(const QString &coluna) const
{
    return Modelo.contains('{' + coluna + ':') || Modelo.contains('{' + coluna + '}');
}

QString TnTextoComCodigo::Candidatas() const
{
    return Restricao.isEmpty() ? QString("%1.%2 like '%3%'").arg(Tabela, Coluna, Modelo.section('{', 0, 0)) : Tabela + '.' + Restricao;
}

QString TnTextoComCodigo::Condicao() const
{
    QString forma;
    const std::vector<TnTrecho> trechos = Trechos(*this);
    for (const TnTrecho &trecho : trechos)
        forma += QString(trecho.Antes).replace("|", "#|") + (trecho.Digitos ? QString("[0-9]{%1}").arg(trecho.Digitos) : "[0-9]+");
    return QString("%1 and %2.%3 similar to '%4' escape '#'")
        .arg(Candidatas(), Tabela, Coluna, trechos.back().Digitos ? forma + '%' : forma);
}

QString TnTextoComCodigo::Valor(const QString &coluna) const
{
    for (const TnTrecho &trecho : Trechos(*this))
        if (trecho.Coluna == coluna)
            return QString("cast(substring(%1.%2 from %3 for %4) as bigint)").arg(Tabela, Coluna, trecho.Inicio, trecho.Tamanho);
    return DeFora.contains(coluna) ? DeFora.at(coluna) : Tabela + '.' + coluna;
}

QString TnTextoComCodigo::Montar(const std::function<QString(const QString &)> &valor) const
{
    QStringList pedacos;
    const std::vector<TnTrecho> trechos = Trechos(*this);
    // The cast refuses a number that has no room, which lpad alone would cut.
    for (const TnTrecho &trecho : trechos)
        pedacos << '\'' + trecho.Antes + '\''
                << (trecho.Digitos ? QString("lpad(cast(%1 as varchar(%2)), %2, '0')").arg(valor(trecho.Coluna), trecho.Tamanho)
                                   : valor(trecho.Coluna));
    if (const TnTrecho &ultimo = trechos.back(); ultimo.Digitos)
        pedacos << QString("substring(%1.%2 from %3 + %4)").arg(Tabela, Coluna, ultimo.Inicio, ultimo.Tamanho);
    return pedacos.join(" || ");
}
