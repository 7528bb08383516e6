#pragma once
#include "nClientDataSet.h"
#include "nCompromisso.h"
#include <optional>
#include <set>

/// The columns of a table of appointments.
struct TnColunasCompromisso {
    QString ID, ParentID, EventType, Start, Finish, Options, Caption, RecurrenceIndex, RecurrenceInfo, ResourceID, Location, Message, State,
        LabelColor;
    QStringList CustomFields; ///< those that the dataset doesn't have are left out
    QString Concluida;        ///< the one of them that is "1" in a removed occurrence
};

/// The appointments of a dataset. A series is one row and its occurrences are computed; one that was changed or removed is a
/// row under the series, and is looked up in the table wherever it lies now. The dataset numbers its new rows.
class TnArmazemCompromissos {
public:
    TnArmazemCompromissos(TnClientDataSet &dados, TnColunasCompromisso colunas) : dados(dados), colunas(std::move(colunas)) {}
    TnClientDataSet &DataSet() const { return dados; }

    /// Those that touch the time between two moments, in the order of their starts.
    std::vector<TnCompromisso> Eventos(TDateTime de, TDateTime ate) const;
    /// The stored row; raises when it is gone.
    TnCompromisso Serie(const TnCompromisso &ocorrencia) const;
    /// The occurrences that have rows of their own, without the removed ones.
    std::vector<TnCompromisso> Alteradas(const TnCompromisso &serie) const;
    /// All from the first one up to this one, as they are now.
    std::vector<TnCompromisso> OcorrenciasAte(const TnCompromisso &ocorrencia) const;

    /// They come before anything is written; a handled event is not written.
    using TnAviso = std::function<void(const TnCompromisso &, bool &handled)>;
    TnAviso OnEventInserted, OnEventModified, OnEventDeleted;
    /// Whether a series may get another rule, and lose its changed and removed occurrences.
    std::function<bool()> OnPerderOcorrencias;

    /// Adds it and gives it its number, or writes what has changed since it was read. False when a handler has stopped it; raises
    /// when somebody else has changed the same meanwhile.
    bool Gravar(TnCompromisso &compromisso);
    /// Writes several together, all or none; the handlers hear of the first one only.
    bool GravarTodos(std::vector<TnCompromisso> compromissos);
    bool Excluir(const TnCompromisso &compromisso);

private:
    class TnLeitor;
    QString Tabela() const { return dados[colunas.ID].Tabela; }
    std::vector<TnCompromisso> LerDoBanco(const QString &coluna, int64_t numero) const;
    void Expandir(const TnCompromisso &serie, TDateTime de, TDateTime ate, std::vector<TnCompromisso> &eventos) const;
    /// The occurrences between two indexes that have rows, each with the transaction that wrote it.
    using TnEscritas = std::map<int, int64_t>;
    TnEscritas ComLinha(const TnCompromisso &serie, int de, int ate) const;
    void ExigirOcorrenciasVistas(int64_t serie) const;
    bool PerdeOcorrencias(const TnCompromisso &compromisso) const;
    bool Aceitar(const TnCompromisso &compromisso) const;
    void Posicionar(int64_t numero);
    using TnValores = std::vector<std::pair<QString, Variant>>;
    TnValores Valores(const TnCompromisso &compromisso) const;
    void Preencher(const TnCompromisso &novo, const TnCompromisso *gravado);
    void ExigirComoLido(const TnCompromisso &compromisso) const;
    void Escrever(TnCompromisso &compromisso);
    void Aplicar(int64_t semOcorrencias, const std::function<void()> &mudanca);
    void Mudar(const std::function<void()> &mudancas);

    TnClientDataSet &dados;
    const TnColunasCompromisso colunas;
    struct TnVistas {
        int De, Ate;
        TnEscritas Escritas;
    };
    mutable std::map<int64_t, TnVistas> vistas; ///< by series, what was shown last
};
