#pragma once
#include "nDMPowerParamGrid.h"

namespace nVKDDPEstatistica_U {

/// Adds up by week what the maker's customers have reported. Its own grid has the reports.
class TnVKDDPEstatistica : public TnDMPowerParamGrid {
public:
    TnClientDataSet Informacao; ///< the details of the current report
    TnClientDataSet Estatisticas, PorCliente;
    TnClientDataSet Inconsistencias, Ignorados; ///< the person fills them

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;

private:
    void CriarTabelas();
    void Ler();
    void MostrarInformacao();
    void Somar(TnClientDataSet &relato);
    void SomarDetalhe(const TnClientDataSet &relato, const TnClientDataSet &detalhe);
    enum TnConta { Soma, SomaEAnota, Maximo };
    void Acumular(const TnClientDataSet &relato, const QString &dado, const QString &valor, TnConta conta, double quanto = 1);
    /// The reports of the current inconsistency's client, with their details.
    void ParaCadaRelato(const std::function<void(const TnClientDataSet &relato, TnClientDataSet &detalhes)> &acao);
    void Descrever();
    void Exportar();
    bool Ignorado(const TnClientDataSet &relato) const;
    QString Cliente(int64_t codigo) const;

    QHash<int64_t, QString> clientes;
};

/// Enters the viewer and its consultations, whose menu entries depend on the switch "BaseEstatistica.txt".
void RegistrarEstatisticas(TnPacote &pacote);

}
