#pragma once
#include "nFieldDefinicao.h"
#include "nTabelaMem.h"
#include <QStringList>
#include <functional>
#include <initializer_list>
#include <map>
#include <typeindex>
#include <unordered_map>

class TField;
class TnClientDataSet;
class TnDMConexao;
class TnFiltro;
class TnMapa;
class TnSQLPreparado;

enum TDataSetState { dsInactive, dsBrowse, dsEdit, dsInsert };
enum TnUpdateKind { ukModify, ukInsert, ukDelete };
/// What to do with a row that the database refused.
enum TnReconcileAction {
    raSkip,    ///< leave it pending
    raAbort,   ///< stop here and take everything back
    raCorrect, ///< the handler changed the row: try again
    raCancel,  ///< undo the change of the row
};
enum TnLocateOption { loExato = 0, loCaseInsensitive = 1, loPartialKey = 2 };

/// A column of a dataset, read and written at the dataset's current row.
/// A missing value reads as 0, "", false or no date.
class TField {
public:
    TField(TnClientDataSet &dataSet, const QString &nome, TnFieldType tipo, int tamanho, int decimais);
    TField(const TField &) = delete;

    const QString FieldName;
    const TnFieldType DataType;
    const int Size; ///< characters of a text; 0 has no limit
    const int DecimalCount;

    QString DisplayLabel;
    QString DisplayFormat; ///< "#,##0.00", "dd/mm/yyyy"
    bool Required = false;
    bool ReadOnly = false;
    bool Visible = true;
    bool Calculado = false; ///< filled by OnCalcFields, never written to the database
    Variant MinValue, MaxValue;
    QString DefaultExpression;        ///< value of a new row
    QString CustomConstraint;         ///< what a value must satisfy: "x >= 0 and x <= 9999"
    QString ConstraintErrorMessage;   ///< what is said otherwise
    bool InUpdate = true;             ///< an apply writes the column
    QString Tabela, Origem;           ///< table and column that the value comes from
    const TField *Descreve = nullptr; ///< the code whose row this text describes

    std::function<void(TField &)> OnChange;   ///< after a new value, by hand or by code
    std::function<void(TField &)> OnValidate; ///< before it; raising refuses the value
    std::function<void(TField &, QString &texto, bool display)> OnGetText;
    std::function<void(TField &, const QString &texto)> OnSetText; ///< takes over what was typed

    /// How forms show and edit the column.
    TnFieldDefinicao Definicao;
    TnFieldDefinicao &GetDefinicao() { return Definicao; }

    TnClientDataSet &DataSet() const { return dataSet; }
    int Index() const { return coluna; }
    QString Caption() const { return DisplayLabel.isEmpty() ? FieldName : DisplayLabel.trimmed(); }

    bool IsNull() const;
    int64_t AsInteger() const;
    double AsFloat() const;
    bool AsBoolean() const;
    TDateTime AsDateTime() const;
    QString AsString() const;
    QByteArray AsBytes() const;
    Variant AsVariant() const;
    Variant Value() const { return AsVariant(); }
    /// The value in the database: before the edit under way and before changes that are not applied yet.
    Variant OldValue() const;
    Variant NewValue() const { return AsVariant(); }

    void SetValue(const Variant &valor);
    TField &operator=(const Variant &valor)
    {
        SetValue(valor);
        return *this;
    }
    TField &operator=(const TField &outro)
    {
        SetValue(outro.AsVariant());
        return *this;
    }
    void Clear() { SetValue(Variant()); }

    /// Whether the shown text has this part, or begins with it, whatever the case and accents. Signs in masked values don't
    /// count. It is made for filters over many rows.
    bool Contem(const QString &parte, bool noInicio = false) const;

    /// The value as the screen shows it, and what a person typed.
    QString Text(bool display = true) const;
    void SetText(const QString &texto);

private:
    friend class TnClientDataSet;
    TnClientDataSet &dataSet;
    int coluna = 0;
    bool doResultado = false; ///< made for a column of the statement, not declared
};

/// A refused or written row, as the handlers of an apply see it.
class TnDelta {
public:
    TnClientDataSet &DataSet;
    TnUpdateKind Kind;

    Variant OldValue(const QString &campo) const;
    /// The new value; of a deleted row, the old one.
    Variant NewValue(const QString &campo) const;
    bool Mudou(const QString &campo) const;
    /// Replaces what the apply is about to write, for example the key of a refused row.
    void SetNewValue(const QString &campo, const Variant &valor);

private:
    friend class TnClientDataSet;
    TnDelta(TnClientDataSet &dataSet, TnUpdateKind tipo, uint32_t linha) : DataSet(dataSet), Kind(tipo), linha(linha) {}
    bool Mudou(const TField &campo) const;
    const uint32_t linha;
};

/// What shows a dataset: a form, a grid, a detail. It hears of changes unless controls are disabled.
class TnObservadorDados {
public:
    virtual ~TnObservadorDados() = default;
    virtual void DadosMudaram(TnClientDataSet &) {}               ///< rows, order or structure
    virtual void LinhasPerdidas(TnClientDataSet &) {}             ///< all rows went, perhaps to be read again: bookmarks no longer hold
    virtual void RegistroMudou(TnClientDataSet &) {}              ///< another current row
    virtual void CampoMudou(TnClientDataSet &, TField &) {}       ///< a value of the current row
    virtual void CampoConfigurado(TnClientDataSet &, TField &) {} ///< whether it can be edited, is shown or required
    virtual void EstadoMudou(TnClientDataSet &) {}
};

struct TFieldDef {
    QString Name;
    TnFieldType DataType;
    int Size = 0;
    int Precision = 0; ///< decimals of ftFMTBcd
    bool Required = false;
};

/// Rows in memory with typed fields, orders, ranges, filters and a log of changes that ApplyUpdates writes back.
///
/// Fill it with CommandText, Params and Open(), or with FieldDefs and CreateDataSet(). Several datasets can look at the
/// same rows (CloneCursor), each with its own position, order, range and filter; a row leaves a range or filter, and
/// moves in an order, the moment it is posted.
class TnClientDataSet {
public:
    using Evento = std::function<void(TnClientDataSet &)>;

    TnClientDataSet();
    virtual ~TnClientDataSet();
    TnClientDataSet(const TnClientDataSet &) = delete;
    TnClientDataSet &operator=(const TnClientDataSet &) = delete;

    // ---- what it shows
    QString CommandText;
    VariantList Params;   ///< one value for each named parameter, in order of first appearance
    TnDMConexao *Conexao; ///< where it reads and writes; nDMConexao unless set
    QString Caption;
    QString CadCons;            ///< the paired registry or consultation
    int PacketRecords = -1;     ///< rows fetched at a time; -1 fetches all
    bool FiltroParcial = false; ///< a filter doesn't wait for all rows: it shows those that are here, and others as they arrive
    bool nLogChanges = true;
    bool PodeAlterarChave = false;
    bool PodeCriarIndexs = true;
    bool AutoInsert = true;
    struct TnIndex {
        QString Name, Fields;
    };
    std::vector<TnIndex> Indexs; ///< named orders that a consultation offers

    std::vector<TFieldDef> FieldDefs;
    void CreateDataSet();
    /// Closes it and takes away its fields, so that others can be declared.
    void LimparCampos();
    void Open();
    void Close();
    bool Active() const { return estado != dsInactive; }
    /// Asks the database for the statement's columns and makes their fields, without reading rows.
    void PrepararCampos();
    /// Runs the statement again and stays on the same row where it still exists.
    void Refresh();
    /// Fetches the next rows of a long result; false when all are here.
    bool GetNextPacket();
    void FetchAll();

    // ---- fields
    TField &AddField(const QString &nome, TnFieldType tipo, int tamanho = 0, int decimais = 0);
    TField *FindField(const QString &nome) const;
    TField &FieldByName(const QString &nome) const;
    TField &operator[](const QString &nome) const { return FieldByName(nome); }
    TField &Fields(int posicao) const { return *campos[size_t(posicao)]; }
    int FieldCount() const { return int(campos.size()); }
    /// The map object of a class, bound to the fields of the same names and kept with the dataset.
    template <class T> T &PegarMapper();

    // ---- moving
    void First();
    void Last();
    void Next();
    void Prior();
    int MoveBy(int distancia);
    bool Eof() const { return eof; }
    bool Bof() const { return bof; }
    bool IsEmpty() const { return RecordCount() == 0; }
    int RecordCount() const;
    int RecNo() const; ///< from 1; 0 without a row
    void SetRecNo(int numero);
    using TBookmark = uint32_t;
    TBookmark GetBookmark() const { return linha; }
    bool GotoBookmark(TBookmark marca);
    bool BookmarkValid(TBookmark marca) const;
    void SaveBookmark() { marcas.push_back(linha); }
    void RestoreBookmark();
    /// Calls the procedure once for each row, first to last, and returns to the current one.
    void ForEach(const std::function<void()> &procedimento);

    // ---- changing
    TDataSetState State() const { return estado; }
    bool Editando() const { return estado == dsEdit || estado == dsInsert; }
    void Insert() { Append(); }
    void Append();
    void AppendRecord(const VariantList &valores);
    void Edit();
    void Post();
    void Cancel();
    void Delete();
    bool Modified() const;
    /// Posts an edit under way, or cancels one that changed nothing.
    void CheckBrowseMode();
    void EmptyDataSet();

    // ---- order, search, range, filter
    /// Field names joined by ";"; " DESC" behind a name turns its order, " CI" ignores case and accents.
    void SetIndexFieldNames(const QString &campos);
    const QString &IndexFieldNames() const { return nomesOrdem; }
    bool FindKey(const VariantList &valores);
    /// The first row at or after the key.
    void FindNearest(const VariantList &valores);
    bool Locate(const QString &campos, const Variant &valores, int opcoes = loExato);
    Variant Lookup(const QString &campos, const Variant &valores, const QString &resultado);
    void SetRange(const VariantList &inicio, const VariantList &fim);
    void SetRange(const VariantList &valores) { SetRange(valores, valores); }
    void CancelRange();
    void SetFilter(const QString &condicao);
    const QString &Filter() const { return textoFiltro; }
    void SetFiltered(bool ligado);
    bool Filtered() const { return filtrado; }
    /// Answers for the row that the fields show; effective while Filtered.
    std::function<bool(TnClientDataSet &)> OnFilterRecord;
    /// "SUM(VALOR)", "COUNT(*)", "MIN", "MAX" or "AVG" over the visible rows; null without any.
    Variant Agregar(const QString &expressao);

    // ---- several cursors, master and detail
    /// Looks at the rows of another dataset, with an order and a position of its own.
    void CloneCursor(TnClientDataSet &origem);
    /// Takes copies of its rows instead: all of them, or those that it shows.
    void CopiarCursor(TnClientDataSet &origem, bool soVisiveis = false);
    /// Shows only the rows whose fields equal the master's current ones; the pairs are joined by ";".
    void SetMaster(TnClientDataSet *mestre, const QString &camposMestre = {}, const QString &camposDetalhe = {});

    // ---- log of changes
    int ChangeCount() const;
    TnUpdateKind UpdateKind() const; ///< of the current row; ukModify also for an untouched one
    bool LinhaAlterada() const;
    void MergeChangeLog();
    void CancelUpdates();
    void RevertRecord();
    size_t SavePoint() const;
    void SetSavePoint(size_t ponto);

    /// Writes the changes of one table back, in one transaction. Answers how many rows were refused; these stay pending.
    /// With more refusals than maxErros (-1: no limit) nothing is written.
    int ApplyUpdates(int maxErros = 0);
    QString TableName;  ///< by default, the table most columns come from
    QString KeyFields;  ///< by default, the table's primary key
    QString UltimoErro; ///< text of the last refusal
    std::function<TnReconcileAction(TnDelta &, const std::exception &erro)> OnReconcileError;
    std::function<void(TnDelta &, bool &aplicado)> BeforeUpdateRecord; ///< set aplicado when the handler wrote the row itself
    std::function<void(TnDelta &)> AfterUpdateRecord;
    Evento AfterApplyUpdates; ///< still inside the transaction

    // ---- events; keep the old one and call it to extend it
    Evento BeforeOpen, AfterOpen, BeforeClose, AfterClose, BeforeInsert, AfterInsert, OnNewRecord, BeforeEdit, AfterEdit, BeforePost,
        AfterPost, BeforeCancel, AfterCancel, BeforeDelete, AfterDelete, BeforeScroll, AfterScroll, AfterRefresh, OnCalcFields;
    /// Writes a posted or deleted row through to where it is kept. When it raises, the row is in edition again with
    /// everything that was typed, or is not deleted.
    Evento OnGravar;

    /// Tells forms that a field's properties were changed by a rule.
    void AvisarConfiguracao(TField &campo);
    void DisableControls() { ++controlesDesligados; }
    void EnableControls();
    /// True while the program itself writes rows: checks that are meant for a person are skipped.
    bool ControlsDisabled() const { return controlesDesligados > 0; }
    void Observar(TnObservadorDados *observador) { observadores.push_back(observador); }
    void DeixarDeObservar(TnObservadorDados *observador) { std::erase(observadores, observador); }

    /// Reads another row through the fields without moving: for grids that paint many rows.
    void NaPosicao(int posicao, const std::function<void()> &leitura);
    /// The same for all rows that are here, whatever the order and filter.
    void EmTodas(const std::function<void()> &leitura) const;

private:
    friend class TField;
    friend class TnDelta;
    friend class TnFiltro;
    friend class TnTabelaMem;

    // One entry for each change that isn't in the database yet; an entry holds what the change replaced.
    struct TnAlteracao {
        uint32_t Linha; ///< Nenhuma once it was written or taken back
        TnUpdateKind Tipo;
        bool Nova;         ///< the first entry of its row is an insert
        uint32_t Anterior; ///< the entry before it for the same row, counted from 1
        std::vector<std::pair<int, TnCelula>> Antes;
    };
    struct TnDados : TnTabelaMem {
        std::vector<TnAlteracao> Diario;
        std::vector<uint32_t> Ultima; ///< for each row, its last entry, counted from 1
        void Anotar(uint32_t linha, TnUpdateKind tipo, std::vector<std::pair<int, TnCelula>> antes);
        /// Takes a row's entries, or all, out of the log.
        void Esquecer(uint32_t linha);
        void Esquecer();
        TnAlteracao RetirarUltima();
        void SetViva(uint32_t linha, bool viva);
        void Contar(uint32_t linha, int sinal);
        int Anotadas = 0, Pendentes = 0; ///< rows with entries, and those of them that didn't come and go

        // Binary values wait in the database until somebody reads them, and are then found by the key of their row.
        struct TnColunaRemota {
            QString Comando;
            std::vector<int> Chave;
        };
        struct TnValorRemoto {
            int64_t Blob; ///< the engine's own number, which only tells whether the value was replaced
            VariantList Chave;
        };
        std::map<int, TnColunaRemota> ColunasRemotas;
        std::vector<TnValorRemoto> Remotos; ///< by the identification in their cells
    };
    struct TnPendente {
        uint32_t Linha;
        TnUpdateKind Tipo;
    };

    void AntesDeMudar(uint32_t outra, const std::vector<std::pair<int, TnCelula>> *valores);
    void DepoisDeMudar(uint32_t outra);
    void DepoisDeEsvaziar();

    void Exigir(bool condicao, const char *mensagem) const;
    TnColunaMem &Coluna(const TField &campo) const { return dados->Colunas[size_t(campo.coluna)]; }
    Variant ValorDaLinha(uint32_t outra, const TField &campo) const;
    /// Shows a row through the fields while the action runs.
    template <class Acao> auto NaLinha(uint32_t outra, Acao acao) const;
    /// The cell of the current row: from the edit buffer when it was changed there.
    const TnCelula *EmEdicao(int coluna) const;
    bool SemLinha() const { return linha == TnTabelaMem::Nenhuma; }
    void CalcularCampos() const;
    void GravarCampo(TField &campo, const Variant &valor);
    TField &NovoCampo(const QString &nome, TnFieldType tipo, int tamanho, int decimais);
    void CriarCampos();
    void RefazerMapas();
    bool CarregarPacote(int limite);
    void PlanejarRemotos();
    Variant Ler(int coluna, const TnCelula &celula) const;
    std::vector<TField *> CamposDaChave() const;
    void Ligar();
    void Desligar();
    std::vector<TField *> ListaDeCampos(const QString &nomes) const;
    std::vector<TnCelula> Chave(const std::vector<TField *> &campos, const VariantList &valores) const;
    std::vector<TField *> CamposDaOrdem() const;
    const TnIndice *IndiceDeBusca(const QString &nome, const TnOrdem &ordem);
    bool Achar(const QString &nomes, const std::vector<TField *> &campos, const std::vector<TnCelula> &chave, int opcoes);
    void RefazerVisao();
    void IncluirNaVisao(uint32_t primeira);
    const TnSequencia &Lista() const { return comVisao ? visao : indice->Linhas; }
    uint64_t VersaoLista() const { return comVisao ? versaoVisao : indice->Versao; }
    void MudarFaixa();
    void AjustarFaixa() const;
    void AjustarPosicao() const;
    size_t Visiveis() const;
    uint32_t LinhaEm(size_t posicao) const;
    size_t PosicaoDe(uint32_t outra) const;
    bool NaFaixa(uint32_t outra) const;
    bool PassaNoFiltro(uint32_t outra) const;
    void IrPara(uint32_t destino, bool novoBof = false, bool novoEof = false);
    void Reposicionar(size_t posicao);
    void Sincronizar();
    void SeguirMestre();
    void Gravar(std::vector<std::pair<int, TnCelula>> valores);
    void Avisar(void (TnObservadorDados::*aviso)(TnClientDataSet &));
    void AvisarLinhas();
    void Desfazer(const TnAlteracao &alteracao);
    void DesfazerUltima();
    std::vector<TnPendente> Pendentes() const;
    /// The cell as it was before the changes that are not applied yet.
    TnCelula Original(uint32_t outra, int coluna) const;
    class TnAplicador;

    std::shared_ptr<TnDados> dados;
    std::vector<std::unique_ptr<TField>> campos;
    std::unordered_map<QString, TField *> porNome;
    std::unordered_map<std::type_index, std::shared_ptr<TnMapa>> mapas;

    TDataSetState estado = dsInactive;
    uint32_t linha = TnTabelaMem::Nenhuma;
    bool bof = true, eof = true;

    // Edit buffer: what the edit under way has changed.
    std::vector<TnCelula> rascunho;
    std::vector<bool> alterado;
    std::vector<int> alterados;
    uint32_t linhaAntesDeInserir = TnTabelaMem::Nenhuma;
    uint32_t linhaEmEdicao = TnTabelaMem::Nenhuma;

    // The visible rows: a stretch of an order, or those of them that pass the filter.
    std::shared_ptr<TnIndice> indice;
    QString nomesOrdem;
    std::vector<TnCelula> faixaInicio, faixaFim;
    bool comFaixa = false;
    mutable size_t faixaDe = 0, faixaAte = 0;
    mutable uint64_t versaoFaixa = UINT64_MAX;
    QString textoFiltro;
    bool filtrado = false;
    std::unique_ptr<TnFiltro> filtro;
    bool comVisao = false, visaoInteira = false; ///< it has the rows outside the range too
    TnSequencia visao;
    mutable size_t posicao = 0;
    uint64_t versaoVisao = 0;
    mutable uint64_t versaoPosicao = UINT64_MAX;

    // Between the two calls around a change of a row.
    size_t posicaoAntes = 0, visaoAntes = SIZE_MAX;
    bool ordemMuda = false;

    /// The orders of searches that the visible one doesn't serve; each is made when its fields are asked for again.
    std::unordered_map<QString, std::shared_ptr<TnIndice>> buscas;

    bool modificado = false; ///< the edit under way changed something after its preparation
    mutable uint32_t linhaCalculada = TnTabelaMem::Nenhuma;
    mutable bool calculoValido = false;
    mutable bool calculando = false;
    bool temCalculados = false;

    std::unique_ptr<TnSQLPreparado> resultado; ///< while it is not fetched to its end
    std::vector<int> destinos;                 ///< column of each result column
    TnClientDataSet *mestre = nullptr;
    std::vector<TField *> camposMestre;
    std::vector<TnClientDataSet *> detalhes;
    std::vector<uint32_t> marcas;
    std::vector<TnObservadorDados *> observadores;
    int controlesDesligados = 0;
    bool mudouSemControles = false;
};

template <class Acao> auto TnClientDataSet::NaLinha(uint32_t outra, Acao acao) const
{
    auto *eu = const_cast<TnClientDataSet *>(this);
    struct TnVolta {
        TnClientDataSet *ds;
        uint32_t linha;
        ~TnVolta() { ds->linha = linha; }
    } volta{eu, std::exchange(eu->linha, outra)};
    return acao();
}

#include "nFieldMapper.h"
