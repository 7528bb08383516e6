#pragma once
#include "nClientDataSet.h"
#include "nFisDRCSTICMSSCParams_U.h"

namespace nFisDRCSTICMSSC2110_U {

/// What one line of a document adds to its product.
struct TRecord2110 {
    QString REG = "2110", COD_ITEM;
    int64_t CODIGOPRODUTO = 0, CHAVE = 0;
    QString COD_REF_ITEM;
    // Sales to final consumers.
    double QTDE_T_V_CF = 0, VL_T_V_CF = 0, VLM_UNIT_V_CF = 0, VL_T_BCST_V_CF = 0, VL_DIF_MAIOR_BCST = 0, VL_DIF_MENOR_BCST = 0;
    double ALIQ_EF = 0, VL_ICMS_ST_REST = 0, VL_ICMS_ST_COMPL = 0;
    // Exits to other states and to buyers under the Simples Nacional.
    double QTDE_T_IND_S_OE = 0, VL_ICMS_IND_S_OE = 0, VL_ICMS_ST_IND_S_OE = 0, QTDE_T_IND_S_SN = 0, VL_T_CREDITO_MVA_SN = 0;
    // Entries with ST.
    double VLM_UNIT_BCST_2120 = 0, VLM_UNIT_ICMS_2120 = 0, VLM_UNIT_ICMS_ST_2120 = 0, VL_BCST_INT_2120 = 0, S_QTDE_C_2120 = 0;
    // Lines of invoices and of their returns.
    double ValorVendidoConsFinalSaida_2113 = 0, QtdeVendidaConsFinalSaida_2113 = 0, QtdeVendidaOutroEstadoSaida_2113 = 0,
           QtdeVendidaSimplesNacionalSaida_2113 = 0;
    double ValorVendidoConsFinalDevolucao_2113 = 0, QtdeVendidaConsFinalDevolucao_2113 = 0, QtdeVendidaOutroEstadoDevolucao_2113 = 0,
           QtdeVendidaSimplesNacionalDevolucao_2113 = 0;
    double QTDE_CONVERTIDA_2112 = 0, QTDE_CONVERTIDA_2113 = 0, VALOR_TOTAL_CONVERTIDO_2112 = 0;
};

/// The record that callers fill and add.
extern TRecord2110 nARecord2110;
inline TRecord2110 ControleARecord2110() { return nARecord2110; }
/// Leaves the keys, VL_BCST_INT_2120, S_QTDE_C_2120, QTDE_CONVERTIDA_2113 and the two values of 2113 standing: whoever fills
/// a record sets them each time.
void InicializaNRecord2110();

/// For each product, the ST base that was presumed at the entry against what it was really sold for.
/// Every formula reads the values as the row's columns have stored them.
class TnDRCSTICMSSC2110 : public nFisDRCSTICMSSCParams_U::TnControleDRCST {
public:
    TnDRCSTICMSSC2110() { InicializaNRecord2110(); }

    int64_t CodigoProdutoFiltro = 0; ///< whose row the last load has selected

    void AdicionarRegistroNalista2110(const TRecord2110 &parcial);
    bool ExisteProdutoNaLista2110(int64_t produto) const { return produtos.contains(produto); }
    /// Computes a row for each product that was added, feeds the totals and forgets the products.
    void CarregarRegistros2110DaListaParaCDS(TnClientDataSet &dados);
    static void SetarCamposCalculados(TnClientDataSet &dados);
    static void SetarCamposCalculadosCom2120Zerado(TnClientDataSet &dados);
    static void AdicionarValorNoCDS2100(TnClientDataSet &dados);

    /// A product that has none gets a message.
    double BuscarAliquotaProduto(int64_t produto);
    QString BuscarDescricaoProduto(int64_t produto) const;
    QString BuscarReferenciaProduto(int64_t produto) const;
    const QStringList &BuscarListaProdutosSemAliquotas() const { return semAliquota; }
    const QStringList &ALstProdutosSemAliquota() const { return semAliquota; }
    int QuantidadeListaProdutosSemAliquota() const { return int(semAliquota.size()); }
    void SetALstProdutosSemAliquota(const QStringList &outras) { semAliquota = outras; }
    void CriarListas() {}
    void LimparListas() { produtos.clear(), semAliquota.clear(); }

    static double QtdeTotalConvertidaConsFinal(double cupons, double saidas, double devolucoes) { return saidas - devolucoes + cupons; }
    static double ValorTotalConsFinal(double cupons, double saidas, double devolucoes) { return saidas - devolucoes + cupons; }
    static double QtdeTotalSaidasOutrosEstados(double saidas, double devolucoes) { return saidas - devolucoes; }
    static double QtdeTotalSaidasSimplesNacional(double saidas, double devolucoes) { return saidas - devolucoes; }
    static double ValorMedioUnitarioConsFinal(double total, double quantidade) { return quantidade == 0 ? total : total / quantidade; }
    // Each of these is 0 when the opposite difference is positive.
    static double ValorDifMaiorBCST(double oposta, double base, double venda) { return oposta > 0 ? 0 : std::max(base - venda, 0.0); }
    static double ValorDifMenorBCST(double oposta, double base, double venda) { return oposta > 0 ? 0 : std::max(venda - base, 0.0); }
    static double ValorICMSSTRestituir(double oposta, double diferenca, double aliquota)
    {
        return oposta > 0 ? 0 : aliquota / 100 * diferenca;
    }
    static double ValorICMSSTComplementar(double oposta, double diferenca, double aliquota)
    {
        return ValorICMSSTRestituir(oposta, diferenca, aliquota);
    }

private:
    void Calcular(TnClientDataSet &dados, const TRecord2110 &produto);

    std::map<int64_t, TRecord2110> produtos;
    QStringList semAliquota;
};

TnDRCSTICMSSC2110 &ControleDRCSTICMSSC2110();
void ControleDRCSTICMSSC2110Destroy();

}
