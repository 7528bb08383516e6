#pragma once
#include "nDMClientDataSet.h"
#include "nDocumentoPelvo.h"
#include "nProgresso.h"

namespace nMesaIntegracao {

inline constexpr const char *Sim = "Sim", *Nao = "Não", *Descartado = "Descartado";

/// The record on which linked records hang.
struct TnMestre {
    QString ChavesTabelaMaster; ///< in upper case, joined by ";"
    VariantList ChavesTabelaMasterValores;
};

/// The documents of one company and category beside the registry that they name. Each has a row in a grid, and is typed into the
/// registry; what is posted there waits until Gravar() writes all of it.
class TnMesaIntegracao {
public:
    /// Makes the grid's fields and rows. The grid outlives it.
    TnMesaIntegracao(TnClientDataSet &grade, nDocumentoPelvo::TnDocumentos documentos, const TnMestre &mestre = {});
    ~TnMesaIntegracao();

    TnDMClientDataSet &Cadastro() const { return *cadastro; }

    void BaixarImagens(TnFraProgresso &progresso);
    static void ApagarImagens();

    // ---- the grid's current row
    QString Estado() const { return grade["_Integrado"].AsString(); }
    /// Leaves its record in edition: a new one, or the one that it has become.
    void Digitar();
    /// Types and posts. What goes wrong is noted in the row.
    void Integrar();
    /// An integrated row gives its record back, and can't be discarded.
    void Marcar(const QString &estado);
    /// Moves the registry to its record.
    bool Posicionar();

    // ---- all rows
    /// Nobody is asked or told anything: a message is an error of its row.
    void IntegrarPendentes(TnFraProgresso &progresso);
    void MarcarTodas(const QString &de, const QString &para);
    int Quantas(const QString &estado) const;
    QString ExportarCadastrosParaCSV() const;

    /// Raises when the database refuses; nothing is written then.
    void Gravar();
    void Descartar();
    /// The documents that the database has, with no message, and those that were discarded, with theirs. One whose linked records
    /// weren't taken over isn't done, unless they are given up.
    std::vector<std::pair<nDocumentoPelvo::TnDocumentoPelvo, QString>> Concluidos(bool semVinculos) const;
    /// The integrated ones, or only those that the database has, whose linked records weren't taken over.
    int ComVinculosPendentes(bool soGravadas) const;

private:
    using TnMarca = TnClientDataSet::TBookmark;
    struct TnLinha {
        nDocumentoPelvo::TnDocumentoPelvo Documento;
        std::optional<TnMarca> Registro;
        bool Gravada = false;
        std::map<const TField *, QString> Ilegiveis; ///< values that the grid's column can't hold
    };

    void AbrirCadastro(const nDocumentoPelvo::TnDocumentoPelvo &primeiro, const TnMestre &mestre);
    void AssumirEventos();
    void CriarCampos();
    void Incluir(nDocumentoPelvo::TnDocumentoPelvo documento, const TnMestre &mestre);
    void CopiarChavesDoMestre(const TnMestre &mestre);
    void BuscarContrato();
    void DigitarCampo(TField &campo);
    void ConferirChave();
    bool ChaveOcupada(const QStringList &chave) const;
    void Integrou();
    void Anotar(const QString &estado, const std::optional<QString> &erro);
    void DevolverRegistro();
    void RegistrosPerdidos();

    TnClientDataSet &Registros() const { return cadastro->nClientDataSet; }
    bool VinculosPendentes() const;
    TnLinha &Linha() { return linhas.at(grade.GetBookmark()); }
    std::vector<TField *> CamposDoCadastro() const;

    TnClientDataSet &grade;
    TnDMPtr<TnDMClientDataSet> cadastro;
    TnClientDataSet::Evento gravar; ///< what the registry would do at each post
    bool edicao = false;            ///< the documents change contracts that exist
    std::map<TnMarca, TnLinha> linhas;
    std::optional<TnMarca> emCurso; ///< the row whose record is in edition
};

}
