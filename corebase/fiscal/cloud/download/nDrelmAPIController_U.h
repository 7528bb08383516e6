#pragma once
#include "nDrelmAPIRecords_U.h"

class TnDMPowerParam;

namespace nDrelmAPI {

/// One run: a new token, then download and import of each entry of the groups, then what follows from fiscal documents.
/// It reports through ControleMensagem(), to which the caller attaches a list, and counts in DrelmControleTotalizador().
/// No transaction should be open: what was confirmed to the service can't be taken back.
class TnDrelmAPIController {
public:
    explicit TnDrelmAPIController(const TRecordParametrosDrelm &parametros);

    void Executar();

    void AntesProcessar();
    void ProcessarIntegracaoDrelm();
    void DepoisProcessar();
    void ValidarToken();
    void BaixarArquivos();
    void RealizarImportacao();
    // Their failures are messages, and the run goes on.
    void GerarTotalPorNatureza();
    void AjustarNotaCancelada();
    /// "1;" entries, "2;" exits, "1;2;" both.
    void AjustarNotaCancelada(const QString &movimentos);

private:
    QString Movimentos() const;
    void Rodar(TnDMPowerParam &processo, const QString &parametro, const QString &valor, TDateTime de, TDateTime ate) const;

    TRecordParametrosDrelm parametros;
    const QStringList listaDados;
};

}
