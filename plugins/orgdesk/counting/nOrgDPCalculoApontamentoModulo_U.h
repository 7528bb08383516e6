#pragma once
#include "nDMPowerParamGrid.h"
#include "nOrgApontamentoSQL_U.h"

class TnrwReport;

namespace nOrgDPCalculoApontamentoModulo_U {

/// Records by their ORIGEMDADO: what is neither automatic nor typed counts as imported.
struct TnQuantidades {
    int64_t Digitados = 0, Importados = 0, Automaticos = 0;
    void Somar(int64_t origem, int64_t quantos) { (origem == 1 ? Automaticos : origem == 2 ? Digitados : Importados) += quantos; }
};

/// Counts the records of a period by company, user and subdivision of a module, as a configuration says. It writes nothing:
/// the result is nClientDataSet. A report that wants to show the progress puts its address into the object of "pProgresso".
class TnOrgDPCalculoApontamentoModulo : public TnDMPowerParamGrid {
public:
    void ValidarDado() override;
    void Executar() override;

    void InsertUpdateRegistro(int AModuloSubDivisao, int64_t ACodigoEmpresa, int64_t ACodigoEstab, int64_t ACodigoUsuario,
                              TnQuantidades AQtde, const QString &ANomeModuloOrigem = {});

    // Whether the configuration lists a subdivision of the module; known after ValidarDado().
    bool PodeTotalizarCTB() const { return PodeTotalizar(npmnCtb); }
    bool PodeTotalizarCTR() const { return PodeTotalizar(npmnCtr); }
    bool PodeTotalizarFIS() const { return PodeTotalizar(npmnFis); }
    bool PodeTotalizarFPA() const { return PodeTotalizar(npmnFpa); }
    bool PodeTotalizarINV() const { return PodeTotalizar(npmnInv); }
    bool PodeTotalizarPAT() const { return PodeTotalizar(npmnPAT); }
    bool PodeTotalizarPRO() const { return PodeTotalizar(npmnPro); }

private:
    bool Listado(int subDivisao) const { return ModuloSubDivisao.contains(QString::number(subDivisao)); }
    bool PodeTotalizar(TnPerModulo modulo) const;
    void CriarResultado();
    void EscolherDatas(TnPerModulo modulo);
    std::unique_ptr<TnClientDataSet> Abrir(const QString &comando) const;
    int64_t Estab(int64_t codigo) const { return DetalharEstab ? codigo : 1; }
    void Avancar();

    void Totalizar();
    void TotalizarGeral(int AModuloSubDivisao, TnClientDataSet &ACur);
    void TotalizarEncargos();
    void TotalizarCTB();

    nOrgApontamentoSQL_U::TnApontamentoSQL sql;
    QStringList ModuloSubDivisao;
    int64_t Quebra = 0;
    bool UsaEmpresa = false, DetalharEstab = false, CarregarServicoEscrit = false;
    bool Digitados = true, Importados = true, Automaticos = true;
    bool ConsolidaContaCaixa = false, ContarLctoGer = false, ContarPartDobrada = false;
    TnrwReport *Report = nullptr;
    int FItem = 0;
};

}
