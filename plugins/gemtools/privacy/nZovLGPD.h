#pragma once
#include "nDMPowerParamGrid.h"
#include <QJsonObject>

/// What was done with a person's data; the numbers are stored.
enum TTipoHistoricoDadoPessoa { thCadastro, thConsulta, thAnonimizacao, thBloqueio, thExclusao, thPortabilidade };

/// What web clients ask of the personal-data consultation. Parameters come as JSON; a failure answers "Erro".
class IConsultaLGPD {
public:
    virtual ~IConsultaLGPD() = default;
    virtual QJsonObject BuscarSituacaoBloqueioCloud(const QString &json) = 0;
    virtual QJsonObject BloquearDesbloquearCloud(const QString &json) = 0;
    virtual QJsonObject BuscarParametrosRelatorioLog(const QString &json) = 0;
    virtual QJsonObject ExecutarRevogacaoCloud(const QString &tipo) = 0;
    virtual bool VerificarExistenciaMultiplosRegistros(const QString &tabela, const QString &campo) const = 0;

    QString ResultFile; ///< of the last portability
};

struct TnColunaBanco;
/// What the anonymiser leaves in a column that had a value.
Variant ValorAnonimo(const TnColunaBanco &coluna);

/// Enters the personal-data classes, whose menu entries depend on the switch "consulta.lgpd".
void RegistrarLGPD(TnPacote &pacote);
