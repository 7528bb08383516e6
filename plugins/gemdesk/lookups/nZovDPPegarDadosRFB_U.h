#pragma once
#include "nDMPowerParamWebChrome.h"
#include "nTipos.h"

namespace nZovDPPegarDadosRFB_U {

/// Opens the page of the federal revenue about a CPF or CNPJ, fills in its form and waits for the person to pass its captcha.
/// What the page says of the company or person is in the hidden parameters then.
class TnZovDPPegarDadosRFB : public TnDMPowerParamWebChrome {
public:
    TnZovDPPegarDadosRFB() { NaoGravarIniParams = true; }
    void Executar() override;

protected:
    void DepoisAbrirPagina(const QString &endereco) override;
    void Notificar(const QStringList &valores) override;

private:
    void Limpar();
    void PreencherCPF();
    void SetValue(const QString &id, const QString &valor);
    void PegarDadosBody();
    void ProcessarTexto(const QStringList &linhas);
    void LerCPF(const QStringList &linhas);
    void LerCNPJ(const QStringList &linhas);
    void PegarCodigos();
    void GravarDiagnostico(const QString &conteudo, const QString &fim) const;

    TnTipoInscrFederal tipo = nifCPF;
    QString numero; ///< without its signs
};

}
