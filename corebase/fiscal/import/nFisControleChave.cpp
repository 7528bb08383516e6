/*
 * Redirects rows to the keys under which their headers were really written. A header dataset is
 * registered first; when its insert collides, the key in the statement is raised, and after the
 * write the old and new keys are recorded as a pair. A header that was not written leaves its old
 * key among the refused ones. Rows inserted later have their old keys looked up here and replaced
 * in the statement alone, so headers must be written before the rows that refer to them.
 */
#include "nFisControleChave.h"

namespace nFisControleChave {

namespace {

bool TemCampos(const TnClientDataSet &dados, const QStringList &campos)
{
    return std::ranges::all_of(campos, [&](const QString &campo) { return dados.FindField(campo); });
}

QStringList Valores(const TnClientDataSet &dados, const QStringList &campos)
{
    QStringList valores;
    for (const QString &campo : campos)
        valores << dados[campo].AsString();
    return valores;
}

void Atribuir(TnSQLDataSet &comando, const QStringList &campos, const QStringList &valores)
{
    // Names and values are paired by position, so valores needs at least as many entries as
    // campos.
    for (qsizetype i = 0; i < campos.size(); ++i)
        comando.ParamByName(campos[i]) = valores[i];
}

}

void TItenControleChave::AdicionarChaveTrocada(const QStringList &antiga, const QStringList &nova)
{
    // emplace leaves an existing entry alone: the first exchange stands, and a second header read
    // under the same key raises, since the rows of the two could not be told apart.
    if (!trocadas.emplace(antiga, nova).second)
        throw Exception(QString("A chave %1 foi dada a mais de um lançamento.").arg(antiga.join(u';')));
}

QStringList TItenControleChave::PegarValoresNovaChave(const QStringList &antiga) const
{
    const auto troca = trocadas.find(antiga);
    return troca == trocadas.end() ? antiga : troca->second;
}

void TControleTrocaChave::AdicionarControleChaveTrocada(const QString &nomeCDS, const QString &camposChave,
                                                        const QString &campoAutoIncremento)
{
    controles.try_emplace(nomeCDS, nomeCDS, camposChave, campoAutoIncremento);
}

void TControleTrocaChave::IncrementarChave(const TnClientDataSet &dados, TnSQLDataSet &comando) const
{
    const auto achado = controles.find(dados.Caption);
    if (achado == controles.end())
        return;
    // The keys that the header before has tried are not tried again.
    Variant &chave = comando.ParamByName(achado->second.CampoAutoIncremento);
    // With 10 in the statement and 14 as the last key written, the next try is 15; if that is
    // refused too, the parameter itself is ahead and gives 16.
    chave = std::max(chave.AsInteger(), achado->second.ultima) + 1;
}

void TControleTrocaChave::AdicionarTrocaChave(const TnClientDataSet &dados, TnSQLDataSet &comando)
{
    TItenControleChave &controle = controles.at(dados.Caption);
    // The row must still hold the key that was read, while the statement holds the one written. An
    // unregistered Caption makes at() throw.
    controle.AdicionarChaveTrocada(PegarValorChave(dados, controle), PegarValorChave(comando, controle));
    controle.ultima = comando.ParamByName(controle.CampoAutoIncremento).AsInteger();
}

void TControleTrocaChave::RecusarChave(const TnClientDataSet &dados)
{
    if (const auto achado = controles.find(dados.Caption); achado != controles.end())
        achado->second.recusadas.insert(PegarValorChave(dados, achado->second));
}

void TControleTrocaChave::TrocarChave(const TnClientDataSet &dados, TnSQLDataSet &comando) const
{
    for (const auto &[nome, controle] : controles) {
        if (nome == dados.Caption || (!controle.PossuiChavesTrocadas() && controle.recusadas.empty()))
            continue;
        // A row names its own document by the key's columns, and one that it refers to with "REF" behind the last of them.
        for (const char *sufixo : {"", "REF"}) {
            QStringList campos = controle.CamposChave;
            campos.replaceInStrings(controle.CampoAutoIncremento, controle.CampoAutoIncremento + sufixo);
            if (!TemCampos(dados, campos))
                continue;
            // The old key comes from the row, not from the statement, so exchanges do not chain:
            // with 10 to 11 and 11 to 12 recorded, a row of 10 gets 11.
            const QStringList antiga = Valores(dados, campos);
            if (controle.recusadas.contains(antiga))
                throw Exception("O lançamento a que o registro se refere não foi gravado.");
            if (const auto troca = controle.trocadas.find(antiga); troca != controle.trocadas.end())
                Atribuir(comando, campos, troca->second);
        }
    }
}

bool TControleTrocaChave::PossuiPai(const TnClientDataSet &dados) const
{
    // Only the plain key columns count; a reference through the REF columns makes no parent.
    return std::ranges::any_of(controles,
                               [&](const auto &c) { return c.first != dados.Caption && PossuiTodosCamposChave(dados, c.second); });
}

bool TControleTrocaChave::PossuiTodosCamposChave(const TnClientDataSet &dados, const TItenControleChave &controle)
{
    return TemCampos(dados, controle.CamposChave);
}

QStringList TControleTrocaChave::PegarValorChave(const TnClientDataSet &dados, const TItenControleChave &controle)
{
    return Valores(dados, controle.CamposChave);
}

QStringList TControleTrocaChave::PegarValorChave(TnSQLDataSet &comando, const TItenControleChave &controle)
{
    QStringList valores;
    for (const QString &campo : controle.CamposChave)
        valores << comando.ParamByName(campo).AsString();
    return valores;
}

void TControleTrocaChave::TrocarChaveSQL(TnSQLDataSet &comando, const TItenControleChave &controle, const QStringList &valores)
{
    Atribuir(comando, controle.CamposChave, valores);
}

}
