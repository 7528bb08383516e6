#pragma once
#include <QStringList>
#include <array>

namespace nPortal {

enum TnSecao { DadosNFe, Emitente, Destinatario, Retirada, Entrega, Produtos, Totais, Transporte, Cobranca, Adicionais, Avulsa };

/// Stands before each product.
inline constexpr const char *MarcaProduto = "Dados dos Produtos e Serviços";

/// The texts of the portal's page, by section. It is read line by line, not as a tree: two texts of one line are a label and its
/// value, and become the token "<label>value</label>"; a text without a partner is a token as it stands.
///
/// The rows of three tables get labels too. Those of trailers and duplicates each begin with the token "REBOQUE" or
/// "DUPLICATAS", and "REBOQUEFIM" or "DUPLICATASFIM" follows the last.
class TnPagina {
public:
    explicit TnPagina(QString html);

    const QString &Versao() const { return versao; }
    /// Its heading comes first.
    QStringList Linhas(TnSecao secao) const { return QStringList(secoes[secao]).replaceInStrings("&nbsp;", ""); }
    QString Texto(TnSecao secao) const { return Linhas(secao).join("\r\n"); }
    /// With its "&nbsp;", which part the pieces of an address.
    QString TextoOriginal(TnSecao secao) const { return secoes[secao].join("\r\n"); }

private:
    QString CortarLinha(QString resto);
    QStringList LerTabela(const QStringList &linhas, qsizetype &indice) const;
    void AdicionarProduto(QStringList celulas);
    void AdicionarLinhas(const QString &marca, const QStringList &rotulos, const QStringList &celulas);
    void AdicionarSecao(const QString &token);

    QString versao;
    std::array<QStringList, Avulsa + 1> secoes;
    TnSecao atual = DadosNFe;
};

/// Raises when the page ends before it.
const QString &Linha(const QStringList &linhas, qsizetype indice);
/// In any letter case.
bool Tem(const QString &texto, const QString &parte);
/// The pieces that aren't empty, without line breaks. The separator may have any letter case.
QStringList DividirTexto(QString texto, const QString &separador);

}
