#pragma once
#include "nClientDataSet.h"

namespace nFisDPListarDadosICMSESDOT_U {

/// The data of Espírito Santo's DOT: the operations of a period with their totals and, on request, eight activities by
/// municipality. The caller sets the first five fields, runs it and reads the two datasets.
class TnFisDPListarDadosICMSESDOT {
public:
    int64_t FCodigoEmpresa = 0, FCodigoEstab = 0;
    TDateTime FDataInicial, FDataFinal;
    bool FListarDetalhe = false;
    std::unique_ptr<TnClientDataSet> FCdsOperacoesDOT, FCdsDetalhe;

    void Executar();

    static QString GetSqlOperacaoDOT();
    static QString GetSqlDetalhe();
    static QString GetSqlMunic();

private:
    VariantList Periodo() const { return {FCodigoEmpresa, FCodigoEstab, FDataInicial.Data(), FDataFinal.Data()}; }
    void CarregarOperacaoDOT();
    void CarregarEstoqueInicial();
    void CriarCDSDetalhe();
    void CarregarDetalhe();
    void CarregarMunic();
    void GerarDadosMunic();
    double GetValorOperacaoFis(int64_t operacao, int64_t municipio) const;
    void InserirDadosMunic(int64_t operacao, int tipo);

    void ProcessarComunicacao() { InserirDadosMunic(47660, 3); }
    void ProcessarTransporte() { InserirDadosMunic(47665, 2); }
    void ProcessarExtracaoPetroleo() { InserirDadosMunic(47655, 6); }
    void ProcessarEnergiaEletrica() { InserirDadosMunic(47640, 1); }
    void ProcessarAgua() { InserirDadosMunic(47650, 5); }
    void ProcessarOutros() { InserirDadosMunic(47645, 8); }
    void ProcessarProducaoRural() { InserirDadosMunic(47605, 4); }
    void ProcessarPessoaFisica() { InserirDadosMunic(47610, 7); }

    std::unique_ptr<TnClientDataSet> FCdsMunic, FCdsDados;
};

}
