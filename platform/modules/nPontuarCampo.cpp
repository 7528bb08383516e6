/*
 * Installs handlers on fields so that a classification gets its points while it is typed or when
 * the field takes it. PontuarClassificacao adds a check at acceptance to the keystroke handling of
 * PontuarAoDigitar, while PontuarComoOGrupo acts at acceptance alone and asks the table how the
 * other rows of the group are written. AceitarIsento stands apart: it lets one fixed word past the
 * field's usual handling.
 */
#include "nPontuarCampo.h"
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"
#include <QScopeGuard>
#include <QScopedValueRollback>

namespace {

/// Lower levels may be missing, and so may digits of a level.
bool CabeNaMascara(const QString &classificacao, const QString &mascara)
{
    // The mask counts up to its first semicolon, one level between points. With "9.99.999", "1.02"
    // is compared as "1" with "9" and "02" with "99"; an empty part, as in "1..2", or a fourth
    // level fails.
    const QStringList niveis = mascara.section(u';', 0, 0).split(u'.'), partes = classificacao.split(u'.');
    bool cabe = partes.size() <= niveis.size();
    for (qsizetype i = 0; cabe && i < partes.size(); ++i)
        cabe = !partes[i].isEmpty() && partes[i].size() <= niveis[i].size()
            && ValidarConteudoMascara(partes[i], niveis[i].left(partes[i].size()));
    return cabe;
}

}

void PontuarAoDigitar(TnDMCampos &modulo, const QString &nome, std::function<QString()> mascara)
{
    struct TnCaixa {
        QString Digitado; ///< as it was after the last key
        bool Pontuando = false;
    };
    // Both handlers outlive this call and must see the same state, so they share it through the
    // pointer.
    const auto caixa = std::make_shared<TnCaixa>();
    TnFieldDefinicao &definicao = modulo.PegarDefinicao(nome);
    definicao.OnEnter = [caixa](TField &campo) { caixa->Digitado = campo.AsString(); };
    definicao.OnDigitar = [&modulo, caixa, mascara](TField &campo, const QString &texto) {
        // Only what was added at the end: a point that was deleted must not come back, nor the cursor leave the middle.
        const QString antes = std::exchange(caixa->Digitado, texto);
        // "1.0" growing to "1.02" is an addition. So is a single "2" typed over a selected "1.05",
        // but not the "1" that remains when the point of "1." is deleted.
        const bool acrescentou = !texto.isEmpty() && (texto.chopped(1) == antes || (texto.size() == 1 && !antes.startsWith(texto + u'.')));
        if (caixa->Pontuando || !acrescentou || texto == campo.AsString() // given up, and shown again
            || !QString("0123456789.,").contains(texto.back()))
            return;
        const QString pontuado = ControlarDigitoClassificacao(texto, mascara());
        if (pontuado == texto)
            return;
        // The text is replaced as a whole by selecting it and inserting over it. Should that call
        // this handler again, the flag stops a second round, while Digitado still takes the new
        // text.
        const QScopedValueRollback escrevendo(caixa->Pontuando, true);
        modulo.Form()->SelecionarConteudo(campo);
        modulo.Form()->InserirTexto(campo, pontuado);
    };
}

void PontuarClassificacao(TnDMCampos &modulo, const QString &nome, std::function<QString()> mascara)
{
    PontuarAoDigitar(modulo, nome, mascara);
    modulo.Campo(nome).OnSetText = [mascara](TField &campo, const QString &texto) {
        const QString molde = mascara();
        // Typing leaves a point behind a full level, for a next one that may never come.
        const QString niveis = texto.endsWith(u'.') ? texto.chopped(1) : texto;
        // Nothing typed makes the field null; without a mask the text is kept just as it came.
        if (niveis.isEmpty() || molde.isEmpty()) {
            campo = niveis.isEmpty() ? Variant() : texto;
            return;
        }
        const QString classificacao = FormatarClassificacao(molde, niveis);
        if (classificacao != campo.AsString() && !CabeNaMascara(classificacao, molde)) // an older mask may have let it in
            throw EnField(campo, QString("\"%1\" não cabe na máscara %2.").arg(niveis, molde));
        campo = classificacao;
    };
}

void PontuarComoOGrupo(TnDMClientDataSet &cadastro, const QString &nome, const QString &tabela,
                       std::function<QString(const QString &grupo)> mascara)
{
    cadastro.Campo(nome).OnSetText = [&cadastro, tabela, mascara](TField &campo, const QString &texto) {
        const QString digitada = texto.trimmed(), grupo = digitada.left(1);
        campo = digitada.isEmpty() ? Variant() : digitada;
        // A lone group character, or a text that already has points, stays as typed and the mask
        // isn't asked for.
        const QString molde = digitada.size() < 2 || digitada.contains(u'.') ? QString() : mascara(grupo).trimmed();
        if (molde.isEmpty())
            return;
        // Only codes longer than the mask's first level have a place for a point, so shorter ones
        // have no say. The leading key fields keep the count to rows of the same owner.
        QString condicao = "char_length(%1) > ? and %1 starting with ?";
        VariantList valores{molde.section(u'.', 0, 0).size(), grupo};
        QStringList donos = SepararNomes(cadastro.ChavePrimaria());
        donos.removeLast(); // the row's own code
        for (const QString &dono : donos) {
            condicao += " and " + dono + " = ?";
            valores.push_back(cadastro.Campo(dono).AsVariant());
        }
        // Each row with a point counts -1 and each without +1. Three with and one without give -2,
        // so points are put in, as they are on a tie; one with and two without give 1, and the
        // code stays plain.
        const QString semPontos = "sum(iif(%1 containing '.', -1, 1))";
        if (PegarValorCampo(tabela, semPontos.arg(campo.FieldName), condicao.arg(campo.FieldName), valores).AsInteger() <= 0)
            campo = FormatarClassificacao(molde, digitada);
    };
}

void AceitarIsento(TField &inscricao)
{
    inscricao.OnSetText = [](TField &campo, const QString &texto) {
        const QString isento = "ISENTO", digitada = texto.trimmed();
        if (digitada.compare(isento, Qt::CaseInsensitive) == 0) {
            campo = isento;
            return;
        }
        if (campo.Definicao.EditMask.isEmpty() && digitada.size() > campo.Size)
            throw EnField(campo, QString("Cabem %1 caracteres.").arg(campo.Size));
        // The rule is taken off while SetText runs, which would otherwise come back here without
        // end. The guard puts it back even when SetText throws.
        const auto regra = campo.OnSetText;
        const auto voltar = qScopeGuard([&] { campo.OnSetText = regra; });
        campo.OnSetText = nullptr;
        campo.SetText(texto);
    };
}
