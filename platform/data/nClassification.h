#pragma once
#include "nVariant.h"

class TnClientDataSet;

/// Keeps a chart in order: a table whose rows have a classification (1, 1.01, 1.01.003) and are titles or analytic items.
///
/// Every row hangs under the title one level above it. No two titles share a classification, nor a title and an analytic
/// item; analytic items may, unless the classification is the key. A title with rows below it stays as it is.
///
/// A registry names its columns and calls Validar before a post, ValidarExclusao before a delete. The stored table is asked
/// each time, so that the rows of other stations count too. Refusals are EnField on the classification.
class TnClassification {
public:
    QString NomeTabela;
    QString Classificacao;
    QString TipoConta;                   ///< 1 is a title, anything else analytic
    QString ChaveLocal;                  ///< what tells the rows apart; it may be the classification
    bool Ativar = true;                  ///< off: everything passes
    bool PrimeiroNivel1 = true;          ///< the first level has a rule of its own: titles only …
    bool PrimeiroNivelAnalitico = false; ///< … unless this allows analytic items there

    QString MsgTituloExistente = "Conta existente!";
    QString MsgFaltaTituloNivelAnterior = "Falta conta título nivel anterior!";
    QString MsgCom1NivelDevemSerTitulo = "Contas c/ 1 nível devem ser Título!";
    QString MsgFaltaTitulo = "Falta conta título!";
    QString MsgNaoEncontrada = "Conta não encontrada!";
    QString MsgAnaliticaSinteticaIgual = "Classificação já existe para conta título!";
    QString MsgComSubordinadasNoPlano = "Conta com subordinadas no plano!";

    /// The row that is being inserted or edited.
    void Validar(const TnClientDataSet &dados) const;
    /// The current row.
    void ValidarExclusao(const TnClientDataSet &dados) const;

    void CheckInsert(const QString &classificacao, int64_t tipo) const;
    /// The key is that of the stored row.
    void CheckUpdate(const QString &classificacao, int64_t tipo, const Variant &chave) const;
    void CheckDelete(const Variant &chave) const;

private:
    struct TnLinha {
        QString Classificacao;
        bool Titulo;
    };
    TnLinha Gravada(const Variant &chave) const;
    void ChecarLugar(const TnLinha &linha, const Variant &chave) const;
    void ChecarSubordinadas(const TnLinha &linha) const;
    bool Existe(const QString &classificacao, bool titulo, const Variant &exceto) const;
    [[noreturn]] void Recusar(const QString &mensagem) const;
};
