/*
 * Guards the texts of histories, whose bracketed names stand for values filled in later, and feeds
 * the lists from which histories and those names are picked. On validation a text passes from the
 * bracket check to GerarLista, and each name found is looked up in the field dictionary. An edited
 * record goes on to ValidarAlteracao, which compares the old placeholders with the new ones and
 * asks the virtual EmUso whether a change still matters. The financial variant shares all of this
 * and replaces the table that EmUso searches.
 */
#include "nCtbDMHistoricoCtb_U.h"
#include "nConsultar.h"
#include "nDicionario.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include <QRegularExpression>

namespace nCtbDMHistoricoCtb_U {

namespace {

constexpr auto Texto = "DESCRHISTCTB";
constexpr auto nCtbSHistCtbDicNaoValido = "O dicionário \"%1\" não é válido para históricos: seu nome deve começar com DIC!";
constexpr auto nCtbSHistCtbDicNaoEncontrado = "O dicionário \"%1\" não foi encontrado!";
constexpr auto nCtbSHistCtbDicAlterado = "O histórico já foi utilizado: seus dicionários não podem ser retirados nem mudar de tipo!";

bool EhDeHistorico(const QString &nome) { return nome.startsWith("DIC", Qt::CaseInsensitive); }

// An unknown entry and an entry without the property both give an empty text, so a caller that
// must tell them apart asks for the entry itself, as ValidarDado does.
QString Propriedade(const QString &entrada, const char *nome)
{
    if (const TnPropriedades *propriedades = Dicionario().Entrada(entrada))
        for (const TnPropriedade &propriedade : *propriedades)
            if (propriedade.Nome == nome)
                return propriedade.Valor.AsString();
    return {};
}

/// Groups mean something to accounting alone.
bool ComGrupos() { return ModuloAtivo(npmnCtb); }

void ConfigurarGrupo(TnClientDataSet &dados)
{
    // The field is missing when the query doesn't select the column, hence FindField and the null
    // test.
    if (TField *grupo = dados.FindField("CODIGOGRUPOHISTCTB"); grupo && !ComGrupos())
        grupo->Visible = grupo->Definicao.Visible = false;
}

}

void ValidarSintaxeHistorico(const QString &texto)
{
    // Removes each well-formed pair with at least one character inside; a bracket that survives is
    // an error. "Aluguel de [DICDATA]" leaves "Aluguel de " and passes, while "[]" stays as it is
    // and "[[DICDATA]]" leaves "[]", so both are refused.
    static const QRegularExpression par(R"(\[[^\[\]]+\])");
    if (const QString resto = QString(texto).remove(par); resto.contains('[') || resto.contains(']'))
        throw EnField(Texto, "Sintaxe do histórico inválida: cada dicionário deve estar entre \"[\" e \"]\"!");
}

// Replaces just the list that the kind selects and leaves the other untouched. Order and repeated
// names are kept, because the position of a placeholder counts. An opening bracket that is never
// closed gives an empty name.
void TnCtbDMHistoricoCtb::GerarLista(const QString &texto, int tipo, QStringList &nova, QStringList &antiga)
{
    QStringList lista;
    for (qsizetype abre = texto.indexOf('['); abre >= 0; abre = texto.indexOf('[', abre + 1)) {
        const qsizetype fecha = texto.indexOf(']', abre);
        lista << (fecha < 0 ? QString() : texto.mid(abre + 1, fecha - abre - 1));
    }
    (tipo == 0 ? antiga : nova) = lista;
}

void TnCtbDMHistoricoCtb::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    ConfigurarGrupo(nClientDataSet);
    // The chosen text is inserted without adding brackets, since TnCtbDCDicHistoricoCtb already
    // builds its rows with them. Without a form there is nowhere to insert, so the list isn't even
    // opened.
    PegarDefinicao(Texto).OnButtonClick = [this](TField &campo) {
        if (Variant escolhido; Form() && Consultar("nCtbDCDicHistoricoCtb", "DICIONARIO", escolhido))
            Form()->InserirTexto(campo, escolhido.AsString());
    };
}

void TnCtbDMHistoricoCtb::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    // Must come before GerarLista, so that the names checked below are neither empty nor cut off.
    ValidarSintaxeHistorico(Campo(Texto).AsString());
    QStringList nova, antiga;
    GerarLista(Campo(Texto).AsString(), 1, nova, antiga);
    for (const QString &nome : nova) {
        if (!EhDeHistorico(nome))
            throw EnField(Texto, QString(nCtbSHistCtbDicNaoValido).arg(nome));
        if (!Dicionario().Entrada(nome))
            throw EnField(Texto, QString(nCtbSHistCtbDicNaoEncontrado).arg(nome));
    }
    if (nClientDataSet.State() == dsEdit)
        ValidarAlteracao(nova);
}

/// Stored values find their placeholders by position.
void TnCtbDMHistoricoCtb::ValidarAlteracao(const QStringList &nova) const
{
    QStringList nenhuma, antiga;
    GerarLista(Campo(Texto).OldValue().AsString(), 0, nenhuma, antiga);
    const auto tipo = [](const QString &nome) { return TipoDaColuna(Propriedade(nome, "Tipo")); };
    // Compares column types, not names: a placeholder may give way to another of the same type,
    // and new ones may follow at the end. With two old placeholders, a third can be added, but
    // dropping one or changing its type counts as a change. The size test comes first because
    // first() needs that many elements.
    const bool mantidos = nova.size() >= antiga.size() && std::ranges::equal(antiga, nova.first(antiga.size()), {}, tipo, tipo);
    // The database is asked only when the placeholders did change.
    if (!mantidos && EmUso(Campo("CODIGOHISTCTB").AsInteger()))
        throw EnField(Texto, nCtbSHistCtbDicAlterado);
}

bool TnCtbDMHistoricoCtb::EmUso(int64_t historico) const
{
    // Cash rows carry the code of a financial history, which in turn names the accounting one, so
    // the join is needed to reach it.
    return PegarProduto() == 2 // there the financial histories stand for it
        ? PegarTemRegistro("FPRCAIXA C join FPRHISTORICO H on H.CODIGOHISTCTB = C.CODIGOHISTCTB", "H.CODIGOHISTCTBCTB = :HISTORICO",
                           {historico})
        : PegarTemRegistro("LCTOCTB", "CODIGOHISTCTB = :HISTORICO", {historico});
}

bool TnCtbDMHistoricoCtbFpr::EmUso(int64_t historico) const
{
    // Here the code is the financial history's own, so cash rows match it directly.
    return PegarTemRegistro("FPRCAIXA", "CODIGOHISTCTB = :HISTORICO", {historico});
}

QStringList TnCtbDMHistoricoCtb::PegarRelatorios() const { return ComGrupos() ? QStringList{"nCtbRRHistoricoCtb"} : QStringList(); }

QString TnCtbDMHistoricoCtbFpr::Caption() const { return PegarModuloAtual() == npmnFin ? "Históricos Financeiro" : "Históricos"; }

class TnCtbDMGrupoHistCtb : public TnDMClientDataSet {
public:
    QStringList PegarRelatorios() const override { return {"nCtbRRGrupoHistCtb"}; }
};

class TnCtbDCHistoricoCtb : public TnDMClientDataSet {
protected:
    void nClientDataSetBeforeOpen() override { ConfigurarGrupo(nClientDataSet); }
    void nClientDataSetAfterOpen() override { nClientDataSet.Last(); }
};

/// The entries of the field dictionary that a history may name.
class TnCtbDCDicHistoricoCtb : public TnDMClientDataSet {
public:
    void nClientDataSetOpen() override
    {
        if (!nClientDataSet.Active())
            nClientDataSet.CreateDataSet();
        Refresh();
    }
    void Refresh() override
    {
        if (!nClientDataSet.Active())
            return;
        // The clone works on the same rows as the module's dataset, so what is emptied and
        // appended here shows up there. Emptying first keeps a second Refresh from doubling the
        // list.
        TnClientDataSet linhas; // rows of the list aren't posts of the module
        linhas.CloneCursor(nClientDataSet);
        linhas.nLogChanges = false;
        linhas.EmptyDataSet();
        // A blank label is replaced by the name: DICDATA without one gives "[DICDATA]" and
        // "DICDATA".
        for (const QString &nome : Dicionario().Nomes())
            if (const QString legenda = Propriedade(nome, "DisplayLabel").trimmed(); EhDeHistorico(nome))
                linhas.AppendRecord({'[' + nome + ']', legenda.isEmpty() ? nome : legenda});
        nClientDataSet.First();
    }
};

N_CLASSE(TnCtbDMGrupoHistCtb);
N_CLASSE(TnCtbDMHistoricoCtb);
N_CLASSE(TnCtbDMHistoricoCtbFpr);
N_CLASSE(TnCtbDCHistoricoCtb);
N_CLASSE_COMO(TnCtbDCHistoricoCtbFpr, TnCtbDCHistoricoCtb);
N_CLASSE(TnCtbDCDicHistoricoCtb);

}
