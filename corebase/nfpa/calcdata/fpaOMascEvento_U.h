#pragma once
#include "nReferenciaEvento.h"

namespace fpaOMascEvento_U {

/// Writes the reference and the base of a calculated event with the unit that the event, the contract and its union give
/// them. It reads a whole company at a time: keep one for a run. An unknown event or contract counts as one without settings.
class TfpaOMascEvento {
public:
    using TnReferenciaEvento = nUtilFpa::TnReferenciaEvento;

    /// The date of the unions' data and of the contracts' annuities.
    TDateTime Compet = Now();
    /// The chosen company until another one is set; raises when there is neither.
    int64_t GetCodigoEmpresa();
    int64_t CodigoEmpresa() { return GetCodigoEmpresa(); }
    void SetCodigoEmpresa(int64_t codigo) { empresa = codigo; }
    void SetarCodigoEmpresa(int64_t codigo) { empresa = codigo; }

    QString GetReferEventEx(int64_t contrato, int64_t evento, double referencia, bool complemento);
    QString GetReferEventEx(int64_t codigoEmpresa, int64_t contrato, int64_t evento, double referencia, bool complemento);
    /// Annuities are written like any other event here.
    QString GetReferEventExMask(int64_t contrato, int64_t evento, double referencia, bool complemento);
    QString GetBaseEventEx(int64_t contrato, int64_t evento, double base) { return GetBaseEvent(Descrever(contrato, evento, base, true)); }
    QString GetBaseEventExMask(int64_t contrato, int64_t evento, double base)
    {
        return GetBaseEventMask(Descrever(contrato, evento, base, true));
    }

    // For callers that know all about the event themselves.
    static QString GetReferEvent(TnReferenciaEvento evento);
    static QString GetReferEventMask(TnReferenciaEvento evento);
    static QString GetBaseEvent(TnReferenciaEvento evento);
    static QString GetBaseEventMask(TnReferenciaEvento evento);

private:
    /// Rows by a code. After a search that failed every column is empty.
    class TnCursor {
    public:
        bool Aberto() const { return linhas != nullptr; }
        void Ler(const QString &sql, const VariantList &valores = {});
        bool Procurar(int64_t codigo);
        Variant operator[](const char *coluna) const { return achou ? (*linhas)[coluna].AsVariant() : Variant(); }

    private:
        std::unique_ptr<TnClientDataSet> linhas;
        bool achou = false;
    };

    TnReferenciaEvento Descrever(int64_t contrato, int64_t evento, double valor, bool complemento);
    void LoadContrato(int64_t contrato);
    QString Completar(const QString &texto, const TnReferenciaEvento &evento) const;
    QString GetComplementoFefer(const QString &estrutura, double referencia) const;
    QString PegarDescricaoTipoAnuidade(const QString &estrutura);

    int64_t empresa = 0;
    std::optional<std::pair<int64_t, int64_t>> atual; ///< company and contract
    TDateTime lido;                                   ///< the date of the rows that are in memory
    TnCursor eventos, contratos, sindicatos, anuidades;
};

}
