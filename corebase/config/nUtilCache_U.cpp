/*
 * Holds the shared parts of the configuration caches: searches in dated options, the accounting
 * table of a tax and registry rows fetched on demand. The option searches move the dataset's
 * cursor and leave it on their answer, so callers read the row straight afterwards. TnRegistros
 * looks among its own rows before it asks the database, and drops what may be out of date before a
 * search. Its pending changes survive that until Gravar writes them or Limpar forgets them.
 */
#include "nUtilCache_U.h"
#include "nDMClientDataSet.h"
#include "nUtilDB.h"

namespace nUtilCache_U {

// ---- dated options

TnTabelaOpcao::TnTabelaOpcao(const char *regime)
    : Tabela(QString("OPCAO") + regime), Data(QString("DATA") + regime), Apura(QString("APURA") + regime)
{}

QString TnTabelaOpcao::Select(const TnMapa &colunas, const QString &condicao) const
{
    // The order by date is what the searches below build on; they stop or overwrite by position.
    return QString("select %1 from %2 where %3 order by %4").arg(colunas.Colunas(), Tabela, condicao, Data);
}

bool ProcurarOpcao(TnClientDataSet &opcoes, const TnTabelaOpcao &tabela, TDateTime referencia, TnRegraOpcao regra)
{
    // These fields follow the cursor, so the loop reads each row through them.
    const TField &data = opcoes[tabela.Data];
    const TField *apura = tabela.Apura.isEmpty() ? nullptr : &opcoes[tabela.Apura];
    const auto adota = [&] { return !apura || apura->AsInteger() == 1; };
    const TDateTime dia = referencia.Data();

    opcoes.First();
    // This comes before any comparison of dates: a lone row of 01/06 also answers for 15/03 under
    // Sempre.
    if (opcoes.RecordCount() == 1 && (regra.Unica == TnRegraOpcao::Sempre || (regra.Unica == TnRegraOpcao::SeAdota && adota())))
        return true;
    std::optional<TnClientDataSet::TBookmark> achada;
    for (; !opcoes.Eof() && data.AsDateTime() <= dia; opcoes.Next()) {
        // With rows 01/01 (1) and 01/06 (0), asked for 01/06, DiaSeguinte keeps the January row
        // and NoDia drops it; on 02/06 both drop it. Nunca passes over exits.
        if (!adota()) {
            if (regra.Saida == TnRegraOpcao::NoDia || (regra.Saida == TnRegraOpcao::DiaSeguinte && data.AsDateTime() < dia))
                achada.reset();
        } else if (!achada || !regra.Ingresso) {
            // A later adoption replaces the earlier one, unless Ingresso asks for the first since
            // the last exit that counted.
            achada = opcoes.GetBookmark();
        }
    }
    return achada && opcoes.GotoBookmark(*achada);
}

bool ProcurarAdesao(TnClientDataSet &opcoes, const TnTabelaOpcao &tabela, TDateTime dataInicial)
{
    std::optional<TnClientDataSet::TBookmark> achada;
    for (opcoes.First(); !opcoes.Eof(); opcoes.Next()) {
        if (opcoes[tabela.Apura].AsInteger() != 1)
            continue;
        // Kept before the date is compared, so the last adoption up to dataInicial remains when
        // none follows. With adoptions on 01/01 and 01/09 and dataInicial 01/03, the loop ends on
        // 01/09.
        achada = opcoes.GetBookmark();
        if (opcoes[tabela.Data].AsDateTime() > dataInicial)
            break;
    }
    return achada && opcoes.GotoBookmark(*achada);
}

bool ProcurarSaida(TnClientDataSet &opcoes, const TnTabelaOpcao &tabela)
{
    // Backwards, so the first exit met is the latest. An empty list is at Bof at once and gives
    // false.
    for (opcoes.Last(); !opcoes.Bof(); opcoes.Prior())
        if (opcoes[tabela.Apura].AsInteger() == 0)
            return true;
    return false;
}

TDateTime UltimaAdesao(const TnTabelaOpcao &tabela, int64_t empresa, TDateTime ate)
{
    // Compares each establishment with its own latest row. If one left on 01/06 and another
    // adopted on 01/02, the answer is 01/02. The %3 is filled once this text is part of the
    // condition.
    const QString daFilial = TabelaCampoExiste(tabela.Tabela, "CODIGOESTAB") ? " and U.CODIGOESTAB = %3.CODIGOESTAB" : "";
    return PegarValorCampo(tabela.Tabela, QString("max(%1)").arg(tabela.Data),
                           QString("CODIGOEMPRESA = :EMPRESA and %1 = '1' and %2 = (select max(U.%2) from %3 U where "
                                   "U.CODIGOEMPRESA = :EMPRESA and U.%2 <= :ATE"
                                   + daFilial + ')')
                               .arg(tabela.Apura, tabela.Data, tabela.Tabela),
                           {empresa, ate.Data()})
        .AsDateTime();
}

// ---- accounting table of a tax

int TnTabelaCtb::Pegar(int64_t empresa, const TnImposto &imposto, int leitura)
{
    // Another company must not inherit the last answer, which a tax that isn't assessed would
    // otherwise return.
    if (std::exchange(empresaAnterior, empresa) != empresa)
        Limpar();
    // The count is noted only when the tax is assessed, so a change seen in between still forces
    // the next reading.
    if (imposto.Apura)
        linha.Carregar(empresa, imposto.Codigo, imposto.Variacao, std::exchange(leituraAnterior, leitura) != leitura);
    return linha.Active() ? int(linha[coluna].AsInteger()) : 0;
}

void TnTabelaCtb::Limpar()
{
    linha.LimparChave();
    // Closing matters as well: Pegar answers from an open dataset even when its key was cleared.
    linha.Close();
}

// ---- registries

TnRegistros::TnRegistros(const QString &tabela) : aoGravar({tabela}, [this] { alterados = true; })
{
    TableName = tabela;
    // Brings the columns without any row; rows come with the searches.
    CommandText = QString("select * from %1 where 1 = 0").arg(tabela);
    BeforeUpdateRecord = [this](TnDelta &linha, bool &gravada) {
        if (linha.Kind != ukInsert)
            return;
        // A key that another station took meanwhile is refused; its row is never changed into this one.
        QStringList campos;
        VariantList valores;
        // Columns without a value are left out of the insert.
        for (int i = 0; i < FieldCount(); ++i)
            if (const Variant valor = linha.NewValue(Fields(i).FieldName); !valor.IsNull()) {
                campos << Fields(i).FieldName;
                valores.push_back(valor);
            }
        InsertRegistro(TableName, campos.join(u','), valores);
        // Marks the row as written already, so that it isn't inserted a second time.
        gravada = true;
    };
    Open();
}

bool TnRegistros::Ler(const QString &campos, const VariantList &valores)
{
    QStringList condicoes;
    // "A;B" becomes "A = ? and B = ?"; no fields give no condition and thus the whole table.
    for (const QString &campo : campos.split(u';', Qt::SkipEmptyParts))
        condicoes << campo + " = ?";
    try {
        Achou = PegarRegistro(*this, TableName, condicoes.join(" and "), valores);
        // Of several rows the one that the next search finds here. Changes that wait may have taken the values from the row.
        if (Achou && !campos.isEmpty() && !Locate(campos, valores))
            Achou = !LinhaAlterada();
        return Achou;
    } catch (const EConvertError &) {
        return Achou = false; // a column never holds what it can't hold
    }
}

bool TnRegistros::Buscar(const QString &campos, const VariantList &valores)
{
    EsquecerAntigos();
    return LembrarBuscas ? BuscarUmaVez(campos, valores) : Ler(campos, valores);
}

bool TnRegistros::BuscarUmaVez(const QString &campos, const VariantList &valores)
{
    EsquecerAntigos();
    QString busca = campos;
    // The separator keeps "1", "23" apart from "12", "3".
    for (const Variant &valor : valores)
        busca += QChar(u'\0') + valor.AsString();
    // False even if such rows are here: Encontrar has looked among them before it comes to this.
    if (buscas.contains(busca))
        return Achou = false;
    const bool vieram = Ler(campos, valores);
    // Noted after reading, so a search that raised an error can be tried again.
    buscas.insert(busca);
    return vieram;
}

/// After a registry wrote such a row, or a rollback may have taken back what was written from here: only the rows that still wait
/// stay, the others are read again.
void TnRegistros::EsquecerAntigos()
{
    // A count other than the one noted in Gravar means that a rollback came after the write.
    const bool desfeitos = gravouCom >= 0 && gravouCom != nDMConexao.Desfeitas();
    if (!std::exchange(alterados, false) && !desfeitos)
        return;
    // Inside a transaction the watch goes on from the new count; outside it ends.
    if (desfeitos)
        gravouCom = nDMConexao.InTransaction() ? nDMConexao.Desfeitas() : -1;
    buscas.clear();
    Achou = false;
    std::vector<TBookmark> lidas;
    // Collected first, because deleting during the walk would move the cursor.
    for (First(); !Eof(); Next())
        if (!LinhaAlterada())
            lidas.push_back(GetBookmark());
    // Without the log these deletions only empty the cache; with it Gravar would delete the rows
    // in the database.
    nLogChanges = false;
    std::ranges::reverse(lidas);
    for (const TBookmark lida : lidas)
        if (GotoBookmark(lida))
            Delete();
    nLogChanges = true;
}

bool TnRegistros::InserirRegisro(const QString &campos, const VariantList &valores)
{
    if (Localizar(campos, valores))
        return false;
    // Ler passes by the remembered searches, among which this one may stand as having found
    // nothing.
    Ler(campos, valores);
    return true;
}

bool TnRegistros::AtualizarRegistro(const QString &campos, const VariantList &valores)
{
    if (!Localizar(campos, valores))
        return false;
    Ler(campos, valores);
    return true;
}

bool TnRegistros::ExcluirRegistro(const QString &campos, const VariantList &valores)
{
    if (!Localizar(campos, valores))
        return false;
    Achou = false;
    // Asked before the revert, which already removes a row appended here; a Delete after it would
    // hit another row.
    const bool nova = UpdateKind() == ukInsert;
    RevertRecord(); // its pending changes go with it
    if (!nova) {
        nLogChanges = false;
        Delete();
        nLogChanges = true;
    }
    return true;
}

int TnRegistros::Gravar()
{
    const TBookmark marca = GetBookmark();
    // Only the first write in a transaction notes the count; a later one must not hide a rollback
    // in between.
    if (nDMConexao.InTransaction() && gravouCom < 0)
        gravouCom = nDMConexao.Desfeitas();
    try {
        return GravarCDS(*this, TableName, nDMConexao.PegarChavePrimaria(TableName).join(u';'));
    } catch (...) {
        CancelUpdates();
        // A row appended here went with CancelUpdates, so its bookmark leads nowhere and Achou
        // becomes false.
        Achou = Achou && GotoBookmark(marca);
        throw;
    }
}

void TnRegistros::Limpar()
{
    EmptyDataSet();
    // No rows are left that a rollback could make out of date.
    gravouCom = -1;
    buscas.clear();
    Achou = false;
}

TnDMClientDataSet *ConsultaAberta(const QString &classe)
{
    // The cast gives null both when no module is found and when it is of another kind.
    auto *consulta = dynamic_cast<TnDMClientDataSet *>(FindGlobalDataModule(classe));
    return consulta && consulta->nClientDataSet.Active() ? consulta : nullptr;
}

bool Vazio(const Variant &valor) { return valor.IsNumeric() ? valor.AsFloat() == 0 : valor.AsString().isEmpty(); }

}
