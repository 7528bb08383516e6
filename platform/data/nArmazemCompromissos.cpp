/*
 * Reads appointments from a dataset, expands recurring series, and writes changes back without
 * silently overwriting another station's. A series is one row with a rule; an occurrence is
 * calculated from it and gets its own row, tied by ParentID and RecurrenceIndex, once altered or
 * removed. What is read carries a snapshot in Lido, with which later writes detect conflicts.
 * Eventos also notes in vistas the occurrence rows it met, checked before a series loses them.
 * Writes run inside Mudar, which reads the dataset again afterwards, and reach the database
 * through Aplicar.
 */
#include "nArmazemCompromissos.h"
#include "nEscritaPropria.h"
#include "nOuNulo.h"
#include "nRecorrencia.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <QScopeGuard>

namespace {

constexpr int OpcaoDiaInteiro = 1;
constexpr const char *NaoExisteMais = "O compromisso não existe mais.";

[[noreturn]] void AlteradoPorOutro()
{
    throw Exception("Outra pessoa alterou este compromisso depois que ele foi mostrado. Veja como ele está e tente de novo.");
}

// Keeps a copy of the appointment as it was read, for later comparison. Lido is emptied first so
// that the copy doesn't drag a chain of earlier copies along.
void Lembrar(TnCompromisso &lido)
{
    lido.Lido = nullptr;
    lido.Lido = std::make_shared<const TnCompromisso>(lido);
}

// Builds an occurrence that has no row. It still carries the ID of its series, so ParentID and
// RecurrenceIndex identify it; Escrever looks up the right ID before writing.
TnCompromisso Ocorrencia(const TnCompromisso &serie, const TnRecorrencia &regra, int indice)
{
    TnCompromisso ocorrencia = serie;
    ocorrencia.EventType = etOcorrencia;
    ocorrencia.ParentID = serie.ID;
    ocorrencia.RecurrenceIndex = indice;
    ocorrencia.RecurrenceInfo.clear();
    ocorrencia.MoverPara(regra.Inicio(serie.Start, indice));
    Lembrar(ocorrencia);
    return ocorrencia;
}

// One that ends exactly at the start of the period is out, but one without duration at that moment
// is in: from 10:00 on, 9:00 to 10:00 doesn't touch and 10:00 to 10:00 does.
bool Toca(const TnCompromisso &compromisso, TDateTime de, TDateTime ate)
{
    return compromisso.Start <= ate && (compromisso.Finish > de || compromisso.Start >= de);
}

// True means that the handler has dealt with the change itself and the store must leave it alone.
// Without a handler it is false.
bool Tratado(const TnArmazemCompromissos::TnAviso &aviso, const TnCompromisso &compromisso)
{
    bool handled = false;
    if (aviso)
        aviso(compromisso, handled);
    return handled;
}

}

/// Reads the current row of a dataset with these columns.
class TnArmazemCompromissos::TnLeitor {
public:
    TnLeitor(const TnClientDataSet &linha, const TnColunasCompromisso &colunas) : linha(linha), colunas(colunas) {}

    TnCompromisso Ler() const
    {
        TnCompromisso lido;
        lido.ID = linha[colunas.ID].AsInteger();
        lido.ParentID = linha[colunas.ParentID].AsInteger();
        // A number outside the known types is brought to the nearest one.
        lido.EventType = TnTipoCompromisso(std::clamp<int64_t>(linha[colunas.EventType].AsInteger(), etSimples, etAlterada));
        lido.Start = linha[colunas.Start].AsDateTime();
        // An end before the start, or a missing one, becomes the start, so that no duration is
        // negative.
        lido.Finish = std::max(lido.Start, linha[colunas.Finish].AsDateTime());
        lido.AllDay = linha[colunas.Options].AsInteger() & OpcaoDiaInteiro;
        lido.Caption = linha[colunas.Caption].AsString();
        lido.RecurrenceIndex = int(linha[colunas.RecurrenceIndex].AsInteger());
        lido.RecurrenceInfo = linha[colunas.RecurrenceInfo].AsString();
        lido.ResourceID = linha[colunas.ResourceID].AsVariant();
        lido.Location = linha[colunas.Location].AsString();
        lido.Message = linha[colunas.Message].AsString();
        lido.State = int(linha[colunas.State].AsInteger());
        lido.LabelColor = int(VarToIntDef(linha[colunas.LabelColor].AsVariant(), TnCompromisso::CorPadrao));
        // Columns that the dataset doesn't have are left out.
        for (const QString &nome : colunas.CustomFields)
            if (const TField *campo = linha.FindField(nome))
                lido.CustomFields[nome] = campo->AsVariant();
        Lembrar(lido);
        return lido;
    }

private:
    const TnClientDataSet &linha;
    const TnColunasCompromisso &colunas;
};

// ---- reading

std::vector<TnCompromisso> TnArmazemCompromissos::Eventos(TDateTime de, TDateTime ate) const
{
    std::vector<TnCompromisso> eventos;
    if (!dados.Active())
        return eventos;
    const TnLeitor leitor(dados, colunas);
    dados.EmTodas([&] {
        TnCompromisso lido = leitor.Ler();
        // A series isn't shown by its own row but by its occurrences. Altered occurrences come in
        // through their own rows, and removed ones are dropped.
        if (TnRecorrencia::Ler(lido.RecurrenceInfo))
            Expandir(lido, de, ate, eventos);
        else if (lido.EventType != etRemovida && Toca(lido, de, ate))
            eventos.push_back(std::move(lido));
    });
    std::ranges::stable_sort(eventos, {}, &TnCompromisso::Start);
    return eventos;
}

void TnArmazemCompromissos::Expandir(const TnCompromisso &serie, TDateTime de, TDateTime ate, std::vector<TnCompromisso> &eventos) const
{
    const TnRecorrencia regra = *TnRecorrencia::Ler(serie.RecurrenceInfo);
    // The search starts earlier by one duration, to catch what began before the period and still
    // lasts. With two hours and a period from 10:00 it starts at 8:00, and 9:00 to 11:00 is found;
    // Toca then drops what ended in time.
    const TDateTime desde = TDateTime::DePartes(de.Partes() - (serie.Finish.Partes() - serie.Start.Partes()));
    // The end is exclusive, hence fim - 1 wherever a last index is needed.
    const auto [primeira, fim] = regra.Entre(serie.Start, desde, ate);
    if (primeira == fim)
        return;
    const TnEscritas comLinha = ComLinha(serie, primeira, fim - 1);
    // Remembered for ExigirOcorrenciasVistas: which indexes were shown and which rows they had at
    // that moment.
    vistas[serie.ID] = {primeira, fim - 1, comLinha};
    // An index with a row is skipped, whether altered or removed; calculating it would show it
    // twice or bring it back.
    for (int indice = primeira; indice < fim; ++indice)
        if (!comLinha.contains(indice))
            if (TnCompromisso ocorrencia = Ocorrencia(serie, regra, indice); Toca(ocorrencia, de, ate))
                eventos.push_back(std::move(ocorrencia));
}

TnArmazemCompromissos::TnEscritas TnArmazemCompromissos::ComLinha(const TnCompromisso &serie, int de, int ate) const
{
    // Asks the database and not the loaded rows, so rows from other stations count too. Apart from
    // Firebird the version is a constant 0, and just new rows can be noticed, not changed ones.
    TnSQLPreparado consulta = dados.Conexao->Preparar(QString("select %1, %4 from %2 where %3 = :SERIE and %1 between :DE and :ATE")
                                                          .arg(colunas.RecurrenceIndex, Tabela(), colunas.ParentID,
                                                               dados.Conexao->PegarTipoCon() == FireBird ? "RDB$RECORD_VERSION" : "0"));
    consulta.Params({serie.ID, de, ate}).Abrir();
    TnEscritas escritas;
    while (consulta.Buscar())
        escritas[int(consulta.Valor().AsInteger())] = consulta.Valor(1).AsInteger();
    return escritas;
}

/// What a colleague has made of an occurrence since they were shown doesn't go with its series unseen.
void TnArmazemCompromissos::ExigirOcorrenciasVistas(int64_t serie) const
{
    // A series that hasn't been expanded has nothing to compare with, and passes.
    const auto vista = vistas.find(serie);
    if (vista == vistas.end())
        return;
    const int64_t ligacao = dados.Conexao->PegarTipoCon() == FireBird
        ? dados.Conexao->ExecuteQuery("select current_connection from RDB$DATABASE")->Fields(0).AsInteger()
        : 0;
    // A row that is new since then, or has another version, stops the operation unless this
    // program wrote it. ComLinha uses nothing of the series but its ID.
    for (const auto &[indice, escrita] : ComLinha({.ID = serie}, vista->second.De, vista->second.Ate))
        if (const auto &antes = vista->second.Escritas;
            (!antes.contains(indice) || antes.at(indice) != escrita) && !EhTransacaoPropria(ligacao, escrita))
            AlteradoPorOutro();
}

std::vector<TnCompromisso> TnArmazemCompromissos::LerDoBanco(const QString &coluna, int64_t numero) const
{
    std::vector<TnCompromisso> lidos;
    const auto linhas = ExecutarSQL(QString("select * from %1 where %2 = :NUMERO").arg(Tabela(), coluna), {numero}, *dados.Conexao);
    for (const TnLeitor leitor(*linhas, colunas); !linhas->Eof(); linhas->Next())
        lidos.push_back(leitor.Ler());
    return lidos;
}

TnCompromisso TnArmazemCompromissos::Serie(const TnCompromisso &ocorrencia) const
{
    // Accepts an occurrence or the series itself, and reads the row as it is now.
    const std::vector<TnCompromisso> lidos = LerDoBanco(colunas.ID, ocorrencia.EhOcorrencia() ? ocorrencia.ParentID : ocorrencia.ID);
    if (lidos.empty())
        throw Exception(NaoExisteMais);
    return lidos.front();
}

std::vector<TnCompromisso> TnArmazemCompromissos::Alteradas(const TnCompromisso &serie) const
{
    std::vector<TnCompromisso> alteradas = LerDoBanco(colunas.ParentID, serie.ID);
    std::erase_if(alteradas, [](const TnCompromisso &lida) { return lida.EventType == etRemovida; });
    return alteradas;
}

std::vector<TnCompromisso> TnArmazemCompromissos::OcorrenciasAte(const TnCompromisso &ocorrencia) const
{
    const TnCompromisso serie = Serie(ocorrencia);
    std::vector<TnCompromisso> todas = Alteradas(serie);
    std::erase_if(todas, [&](const TnCompromisso &lida) { return lida.RecurrenceIndex > ocorrencia.RecurrenceIndex; });
    // Holds removed occurrences too, which Alteradas leaves out. Up to index 3, with 1 removed and
    // 2 altered, the result is 0, 2 and 3.
    const TnEscritas comLinha = ComLinha(serie, 0, ocorrencia.RecurrenceIndex);
    if (const auto regra = TnRecorrencia::Ler(serie.RecurrenceInfo))
        for (int indice = 0; indice <= ocorrencia.RecurrenceIndex; ++indice)
            if (!comLinha.contains(indice))
                todas.push_back(Ocorrencia(serie, *regra, indice));
    std::ranges::sort(todas, {}, &TnCompromisso::RecurrenceIndex);
    return todas;
}

// ---- writing

/// With another rule or first day the indexes stand for other dates.
bool TnArmazemCompromissos::PerdeOcorrencias(const TnCompromisso &compromisso) const
{
    // A new appointment, an occurrence, or a series without occurrence rows has nothing to lose.
    if (!compromisso.ID || compromisso.EhOcorrencia() || ComLinha(compromisso, 0, INT_MAX).empty())
        return false;
    const TnCompromisso gravada = Serie(compromisso);
    // Another time on the same first day keeps them, since the indexes still mean the same dates.
    return gravada.RecurrenceInfo != compromisso.RecurrenceInfo || gravada.Start.Data() != compromisso.Start.Data();
}

bool TnArmazemCompromissos::Aceitar(const TnCompromisso &compromisso) const
{
    // The user is asked about losing occurrences just when there are some to lose, and after the
    // handler has left the change to the store. With no one to ask, the change goes ahead.
    return !Tratado(compromisso.ID ? OnEventModified : OnEventInserted, compromisso)
        && (!OnPerderOcorrencias || !PerdeOcorrencias(compromisso) || OnPerderOcorrencias());
}

bool TnArmazemCompromissos::Gravar(TnCompromisso &compromisso)
{
    if (!Aceitar(compromisso))
        return false;
    Mudar([&] { Escrever(compromisso); });
    return true;
}

// Only the first appointment is put before the handlers, on behalf of the whole list. The list is
// written in one transaction, so a conflict in one undoes the others.
bool TnArmazemCompromissos::GravarTodos(std::vector<TnCompromisso> compromissos)
{
    if (compromissos.empty() || !Aceitar(compromissos.front()))
        return false;
    Mudar([&] {
        TnTransacao transacao(*dados.Conexao);
        for (TnCompromisso &compromisso : compromissos)
            Escrever(compromisso);
        transacao.Commit();
    });
    return true;
}

bool TnArmazemCompromissos::Excluir(const TnCompromisso &compromisso)
{
    if (Tratado(OnEventDeleted, compromisso))
        return false;
    Mudar([&] {
        if (!compromisso.EhOcorrencia()) {
            // The row is compared as it stands now, so it has to be read again first. Its
            // occurrence rows go with it.
            Posicionar(compromisso.ID);
            ExigirComoLido(compromisso);
            return Aplicar(compromisso.ID, [this] { dados.Delete(); });
        }
        // A single occurrence is not deleted but written as removed; without that row the rule
        // would produce it again.
        TnCompromisso removida = compromisso;
        removida.EventType = etRemovida;
        removida.CustomFields[colunas.Concluida] = "1";
        Escrever(removida);
    });
    return true;
}

/// Those who show the rows hear of it once, when they have been read again.
void TnArmazemCompromissos::Mudar(const std::function<void()> &mudancas)
{
    // Runs the changes, then reads the dataset again whether or not they succeeded. A failure is
    // held back until then, so the screen shows the true state when the message appears.
    dados.DisableControls();
    std::exception_ptr falha;
    try {
        mudancas();
    } catch (...) {
        falha = std::current_exception();
    }
    {
        // Controls come back even if reading again fails.
        const auto religar = qScopeGuard([this] { dados.EnableControls(); });
        // Drops a half-filled or refused row, which the next write would otherwise send along.
        dados.CancelUpdates();
        dados.Refresh();
    }
    if (falha)
        std::rethrow_exception(falha);
}

/// The row need not be among the loaded ones.
void TnArmazemCompromissos::Posicionar(int64_t numero)
{
    if (!PegarRegistro(dados, Tabela(), colunas.ID + " = :NUMERO", {numero}, *dados.Conexao))
        throw Exception(NaoExisteMais);
}

void TnArmazemCompromissos::Escrever(TnCompromisso &compromisso)
{
    // Works on a copy; the caller's appointment changes only after the row has been written.
    TnCompromisso novo = compromisso;
    std::optional<TnCompromisso> gravado;
    if (novo.EhOcorrencia()) {
        // Another station may have given it a row in the meantime, or have deleted the series.
        Posicionar(novo.ParentID);
        const TnCompromisso serie = TnLeitor(dados, colunas).Ler();
        // Without a row of its own, the occurrence is compared with what the series gives for it
        // now, so a change to the series in the meantime is noticed.
        if (const auto regra = TnRecorrencia::Ler(serie.RecurrenceInfo))
            gravado = Ocorrencia(serie, *regra, novo.RecurrenceIndex);
        // Replaces the series' ID carried by a calculated occurrence. No row found leads to an
        // insert below.
        novo.ID =
            PegarValorCampo(Tabela(), colunas.ID, QString("%1 = :SERIE and %2 = :INDICE").arg(colunas.ParentID, colunas.RecurrenceIndex),
                            {novo.ParentID, novo.RecurrenceIndex}, *dados.Conexao)
                .AsInteger();
        novo.EventType = novo.EventType == etRemovida ? etRemovida : etAlterada;
    } else {
        novo.EventType = novo.RecurrenceInfo.isEmpty() ? etSimples : etSerie;
    }
    // Runs from midnight of the first day to 23:59:59 of the last.
    if (novo.AllDay) {
        novo.Start = novo.Start.Data();
        novo.Finish = TDateTime::DePartes(novo.Finish.Data().Partes() + EncodeTime(23, 59, 59).Partes());
    }
    // Has to be decided before the row is written, since it compares with the stored rule and
    // first day.
    const int64_t semOcorrencias = PerdeOcorrencias(novo) ? novo.ID : 0;
    if (novo.ID) {
        Posicionar(novo.ID);
        gravado = TnLeitor(dados, colunas).Ler();
    }
    Aplicar(semOcorrencias, [&] {
        TnEdicao edicao(dados, novo.ID ? TnEdicao::Atual : TnEdicao::Nova);
        Preencher(novo, gravado ? &*gravado : nullptr);
        novo.ID = dados[colunas.ID].AsInteger();
        edicao.Post();
    });
    Lembrar(novo);
    compromisso = novo;
}

TnArmazemCompromissos::TnValores TnArmazemCompromissos::Valores(const TnCompromisso &compromisso) const
{
    // The first four are the times that Preencher treats as one, so their order and number must
    // agree with its constant. Empty texts are stored as null.
    TnValores valores{{colunas.Start, compromisso.Start},
                      {colunas.Finish, compromisso.Finish},
                      {colunas.Options, compromisso.AllDay ? OpcaoDiaInteiro : 0},
                      {colunas.RecurrenceInfo, OuNulo(compromisso.RecurrenceInfo)},
                      {colunas.ParentID, compromisso.ParentID ? Variant(compromisso.ParentID) : Variant()},
                      {colunas.EventType, compromisso.EventType},
                      {colunas.Caption, OuNulo(compromisso.Caption)},
                      {colunas.RecurrenceIndex, compromisso.RecurrenceIndex},
                      {colunas.ResourceID, compromisso.ResourceID},
                      {colunas.Location, OuNulo(compromisso.Location)},
                      {colunas.Message, OuNulo(compromisso.Message)},
                      {colunas.State, compromisso.State},
                      {colunas.LabelColor, compromisso.LabelColor}};
    for (const auto &[nome, valor] : compromisso.CustomFields)
        if (dados.FindField(nome))
            valores.emplace_back(nome, valor);
    return valores;
}

/// The row keeps what only others have changed. Its times belong together.
void TnArmazemCompromissos::Preencher(const TnCompromisso &novo, const TnCompromisso *gravado)
{
    // Start, Finish, Options and RecurrenceInfo, the first entries of Valores.
    constexpr size_t tempos = 4;
    // Compares three states: what is to be written, what was shown, and what the row holds now.
    // Without a snapshot the last two are the same, and nothing counts as another's change.
    const TnValores novos = Valores(novo), gravados = gravado ? Valores(*gravado) : TnValores(),
                    lidos = gravado && novo.Lido ? Valores(*novo.Lido) : gravados;
    const auto valor = [](const TnValores &valores, const QString &nome) {
        const auto achado = std::ranges::find(valores, nome, &std::pair<QString, Variant>::first);
        return achado == valores.end() ? Variant() : achado->second;
    };
    bool meuTempo = false, outroTempo = false;
    for (size_t i = 0; i < novos.size(); ++i) {
        const auto &[nome, meu] = novos[i];
        const Variant lido = valor(lidos, nome), atual = valor(gravados, nome);
        // With "A" shown, my "B" over a stored "A" is written; my "A" over a stored "C" leaves
        // "C"; my "B" over "C" is a conflict; and "B" on both sides is none.
        const bool mudei = !gravado || meu != lido, mudaram = gravado && atual != lido && atual != meu;
        meuTempo = meuTempo || (mudei && i < tempos);
        outroTempo = outroTempo || (mudaram && i < tempos);
        if ((mudei && mudaram) || (meuTempo && outroTempo))
            AlteradoPorOutro();
        // A new row needs its unchanged columns as well; for an occurrence they come from the
        // series as it is now.
        if (mudei || dados.State() == dsInsert)
            dados[nome] = mudei ? meu : atual;
    }
}

void TnArmazemCompromissos::ExigirComoLido(const TnCompromisso &compromisso) const
{
    // For a deletion any difference counts, as there is nothing to merge. An appointment without a
    // snapshot isn't checked.
    if (compromisso.Lido && Valores(TnLeitor(dados, colunas).Ler()) != Valores(*compromisso.Lido))
        AlteradoPorOutro();
}

/// Writes one row; the rows under the given series go in its transaction.
void TnArmazemCompromissos::Aplicar(int64_t semOcorrencias, const std::function<void()> &mudanca)
{
    // Checked before anything is written. Zero means that no occurrence rows are to go.
    if (semOcorrencias)
        ExigirOcorrenciasVistas(semOcorrencias);
    // The handler is borrowed for this one write and put back even when it fails.
    const auto anterior = dados.AfterUpdateRecord;
    const auto voltar = qScopeGuard([&] { dados.AfterUpdateRecord = anterior; });
    dados.AfterUpdateRecord = [&](TnDelta &linha) {
        if (anterior)
            anterior(linha);
        // Runs within the apply of the series' row, so if clearing the occurrences fails, that row
        // isn't written either.
        if (semOcorrencias)
            LimpaRegistro(Tabela(), colunas.ParentID + " = :SERIE", {semOcorrencias}, *dados.Conexao);
    };
    mudanca();
    // A limit of 0 lets the single row fail the apply, whose message is then passed on.
    if (dados.ChangeCount() > 0 && dados.ApplyUpdates(0) > 0) // a registry has written it already
        throw Exception(dados.UltimoErro);
}
