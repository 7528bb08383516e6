#pragma once
#include "nVariant.h"

class TnClientDataSet;

namespace nDMControleUsuario_U {

/// Which companies and dates the user who works here may touch.
///
/// A user whose groups withhold a module's right is limited there: held to the period that the company has opened for such
/// users (DATAINICIALLCTOUSU to DATAFINALLCTOUSU), and kept out altogether while it has opened none.
///     accounting     "DireitoLctoCtb"                                CFGEMPRESACTB
///     fiscal         "DireitoLctoFis", "DireitoLctoFisDuplicata"     CFGEMPRESAFIS
///     tax control    "DireitoLctoCtr"                                CFGEMPRESACTR
class TnDMControleUsuario {
public:
    TnDMControleUsuario();

    // Why the user may not work from the first to the last day; empty when he or she may.
    QString VerificarLimiteUsuarioCtb(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate) const;
    QString VerificarLimiteUsuarioLctoFis(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate, bool duplicatas = false) const;
    QString VerificarLimiteUsuarioLctoCtr(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate) const;
    /// The same for the entries of a condition on LCTOCTB, such as a record's: their own dates count, not the record's.
    /// Raises when one of them is of a closed year, which changes for nobody.
    QString VerificarLimiteLctosCtb(int64_t empresa, const QString &condicao, const VariantList &valores) const;
    // The same, raised.
    void ChecarLimiteUsuarioCtb(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate) const;
    void ChecarLimiteUsuarioLctoFis(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate, bool duplicatas = false) const;
    void ChecarLimiteUsuarioLctoCtr(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate) const;

    // For the current row of a dataset with CODIGOEMPRESA: its date, and the one that it had before an edit.
    /// The reason, or an empty text.
    QString ValidarAcaoUsuarioContabil(const TnClientDataSet &dados, const QString &campoData) const;
    /// These two raise EnField on the date.
    void ValidarAcaoUsuarioFis(const TnClientDataSet &dados, bool duplicatas, const QString &campoData) const;
    void ValidarAcaoUsuarioCtr(const TnClientDataSet &dados, const QString &campoData) const;

    /// Whether assessed periods refuse changes; otherwise a change only marks the assessment as out of date. It begins as the
    /// installation's switch of this name says, which is on.
    bool ValidarPeriodoApurado() const { return validarPeriodoApurado; }
    void SetValidarPeriodoApurado(bool sim) { validarPeriodoApurado = sim; }

    /// It exists, and passes the user's own filter on establishments (USUARIO.FILTROEMPRESA, "CodigoEmpresa = 10").
    bool PossuiEmpresa(int64_t empresa) const;
    bool PossuiFilial(int64_t empresa, int64_t estab) const;

private:
    bool validarPeriodoApurado;
};

TnDMControleUsuario &ControleUsuario();

/// Lets the editor of rights offer those above.
void RegistrarDireitosDeLancamento();

}
