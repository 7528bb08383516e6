/*
 * Defines the columns of the thirteen DRCST datasets and keeps their contents in one file per
 * dataset and establishment. The constructor ties each dataset to a name and creates its columns;
 * the same name later forms the file name, so saving and loading go through one table. Both work
 * in two stages: saving writes every file under a provisional name before it renames any, and
 * loading reads every file before it replaces any dataset. Column types and scales also bear on
 * the results, because the 2110 calculation reads intermediate values back from its row.
 */
#include "nFisDataModuleDRCSTSC_U.h"
#include "nArquivoDeDados.h"
#include "nExcecoes.h"
#include "nFisColunasDeTrabalho_U.h"
#include <QDir>
#include <QScopeGuard>
#include <filesystem>

using namespace nFisColunasDeTrabalho_U;

namespace nFisDataModuleDRCSTSC_U {

// The table holds the addresses of this object's own datasets, so it is valid only while the
// object stays where it is. A dataset left out of it would be neither saved nor loaded, and
// GetNomeArquivo would refuse it. Changing a name here changes the file name too, so files saved
// under the old one are no longer found.
TnFisDataModuleDRCSTSC::TnFisDataModuleDRCSTSC()
    : porNome{
          {"cdsDRCSTICMSSC2110", &cdsDRCSTICMSSC2110}, {"cdsDRCSTICMSSC2112", &cdsDRCSTICMSSC2112},
          {"cdsDRCSTICMSSC2113", &cdsDRCSTICMSSC2113}, {"cdsDRCSTICMSSC2114", &cdsDRCSTICMSSC2114},
          {"cdsDRCSTICMSSC2120", &cdsDRCSTICMSSC2120}, {"cdsDRCSTICMSSC2130", &cdsDRCSTICMSSC2130},
          {"cdsDRCSTICMSSC2132", &cdsDRCSTICMSSC2132}, {"cdsDRCSTICMSSC2100", &cdsDRCSTICMSSC2100},
          {"cdsDRCSTICMSSC2131", &cdsDRCSTICMSSC2131}, {"cdsDRCSTICMSSC2133", &cdsDRCSTICMSSC2133},
          {"cdsDRCSTICMSSC2115", &cdsDRCSTICMSSC2115}, {"cdsDRCSTICMSSC2134", &cdsDRCSTICMSSC2134},
          {"cdsDRCSTICMSSC2121", &cdsDRCSTICMSSC2121},
      }
{
    // clang-format off
    CriarColunas(cdsDRCSTICMSSC2110, {
        {"SELECIONADO", ftSmallint, 0, "Selecione"},
        Oculta("REG", ftString, 4),
        {"CODIGOPRODUTO", ftLargeint, 0, "Produto"},
        {"REFERENCIA", ftString, 140, "Referência"},
        {"COD_ITEM", ftString, 60, "Referência", "", false},
        {"QTDE_T_V_CF", ftFMTBcd, 5, "Quantidade total", "#,##0.00000"},
        {"VL_T_V_CF", ftFMTBcd, 2, "Valor total vendas", "#,##0.00"},
        {"VLM_UNIT_V_CF", ftFMTBcd, 3, "Valor médio unitário", "#,##0.000"},
        {"VL_T_BCST_V_CF", ftFMTBcd, 2, "Valor total B.C. ST", "#,##0.00"},
        {"VL_DIF_MAIOR_BCST", ftFMTBcd, 2, "Diferença a maior B.C. ST", "#,##0.00"},
        {"VL_DIF_MENOR_BCST", ftFMTBcd, 2, "Diferença a menor B.C. ST", "#,##0.00"},
        {"ALIQ_EF", ftFMTBcd, 2, "Alíquota Efetiva ICMS", "#,##0.00"},
        {"VL_ICMS_ST_REST", ftFMTBcd, 2, "ICMS-ST a Restituir", "#,##0.00"},
        {"VL_ICMS_ST_COMPL", ftFMTBcd, 2, "ICMS-ST a Complementar", "#,##0.00"},
        {"QTDE_T_IND_S_OE", ftFMTBcd, 5, "Quantidade total", "#,##0.00000"},
        {"VL_ICMS_IND_S_OE", ftFMTBcd, 2, "Total do ICMS", "#,##0.00"},
        {"VL_ICMS_ST_IND_S_OE", ftFMTBcd, 2, "Total do ICMS-ST", "#,##0.00"},
        {"QTDE_T_IND_S_SN", ftFMTBcd, 5, "Quantidade total", "#,##0.00000"},
        {"VL_T_CREDITO_MVA_SN", ftFMTBcd, 2, "Total Crédito ST SN", "#,##0.00"},
        Oculta("IND_S_QTDE_SAIDA_CONSFINAL", ftFMTBcd, 3),
        Oculta("IND_S_QTDE_SAIDA_OUTROESTADO", ftFMTBcd, 3),
        Oculta("IND_S_QTDE_SAIDA_SN", ftFMTBcd, 3),
        Oculta("IND_S_QTDE_DEVOLUCAO_CONSFINAL", ftFMTBcd, 3),
        Oculta("IND_S_QTDE_DEVOLUCAO_OUTROESTADO", ftFMTBcd, 3),
        Oculta("IND_S_QTDE_DEVOLUCAO_SN", ftFMTBcd, 3),
        Oculta("IND_S_VALOR_SAIDA_CONSFINAL", ftFMTBcd, 2),
        Oculta("IND_S_VALOR_DEVOLUCAO_CONSFINAL", ftFMTBcd, 2),
        Oculta("QTDE_CONVERTIDA_2112", ftFMTBcd, 5),
        Oculta("VALOR_TOTAL_CONVERTIDO_2112", ftFMTBcd, 2),
        Oculta("VLM_UNIT_BCST_2120", ftFMTBcd, 3),
        Oculta("VLM_UNIT_ICMS_2120", ftFMTBcd, 3),
        Oculta("VLM_UNIT_ICMS_ST_2120", ftFMTBcd, 3),
        Oculta("CHAVE", ftLargeint),
        Oculta("DESCRICAO", ftString, 80),
    });
    // The scales above are part of the calculation. QTDE_T_V_CF, for instance, is stored with five
    // decimals and then read back to be multiplied by the unit base, and the comparison of exits
    // with entries rounds to the same five. Changing a scale can change the amounts to refund.
    cdsDRCSTICMSSC2110.Caption = "2110";
    CriarColunas(cdsDRCSTICMSSC2112, {
        Oculta("REG", ftString, 4),
        {"QTDE_V_CF", ftFMTBcd, 5, "Quantidade de Vendas Cons. Final", "#,##0.00000"},
        {"UNID", ftString, 6, "Unidade"},
        {"FAT_CONV", ftFMTBcd, 2, "Fator de Conversão", "#,##0.000000"},
        {"QTDE_V_CF_C", ftFMTBcd, 5, "Quantidade Convertida", "#,##0.00000"},
        {"VL_V_CF", ftFMTBcd, 2, "Valor Vendas Cons. Final", "#,##0.00"},
        {"CNPJ_ESTAB", ftString, 18, "CNPJ"},
        Oculta("CODIGOPRODUTO", ftLargeint),
    });
    cdsDRCSTICMSSC2112.Caption = "2112";
    // The six IND_S_QTDE columns split a quantity by buyer (final consumer, other state, Simples
    // Nacional) and by sale or return, as TRecord2110 does. They have five decimals here against
    // three in 2110, and the returns from other states are named IND_S_QTDE_DEVOLUCAO_OE here but
    // IND_S_QTDE_DEVOLUCAO_OUTROESTADO there, so copying by equal names would miss that one.
    CriarColunas(cdsDRCSTICMSSC2113, {
        Oculta("REG", ftString, 4),
        {"IND_OPER", ftInteger, 0, "Indicador da Operação"},
        {"IND_S", ftString, 2, "Tipo de Operação"},
        {"CHV_NFE", ftString, 44, "Chave de Acesso"},
        {"DT_NFE", ftDate, 0, "Data Emissão"},
        {"DT_E", ftDate, 0, "Data Entrada"},
        {"CNPJ_CPF", ftString, 18, "CNPJ/CPF"},
        Oculta("CNPJ", ftString, 18),
        Oculta("CPF", ftString, 14),
        {"NUM_ITEM", ftInteger, 0, "Seq"},
        {"QTDE_IND_S", ftFMTBcd, 5, "Quantidade", "#,##0.00000"},
        {"UNID", ftString, 6, "Unid. Medida."},
        {"FAT_CONV", ftFMTBcd, 6, "Fator de Conversão", "#,##0.000000"},
        {"QTDE_IND_S_C", ftFMTBcd, 5, "Quantidade Convertida", "#,##0.000000"},
        {"VL_V_IND_S", ftFMTBcd, 2, "Valor da Mercadoria", "#,##0.00"},
        {"CFOP", ftInteger},
        {"VL_CREDITO_MVA_SN", ftFMTBcd, 2, "Crédito ST Simples Nacional", "#,##0.00"},
        {"CNPJ_ESTAB", ftString, 20, "CNPJ"},
        Oculta("IND_S_QTDE_SAIDA_CONSFINAL", ftFMTBcd, 5),
        Oculta("IND_S_QTDE_SAIDA_OUTROESTADO", ftFMTBcd, 5),
        Oculta("IND_S_QTDE_SAIDA_SN", ftFMTBcd, 5),
        Oculta("IND_S_QTDE_DEVOLUCAO_CONSFINAL", ftFMTBcd, 5),
        Oculta("IND_S_QTDE_DEVOLUCAO_OE", ftFMTBcd, 5),
        Oculta("IND_S_QTDE_DEVOLUCAO_SN", ftFMTBcd, 5),
        Oculta("CODIGOPRODUTO", ftLargeint),
        Oculta("IND_S_VALOR_SAIDA_CONSFINAL", ftFMTBcd, 2),
        Oculta("IND_S_VALOR_DEVOLUCAO_CONSFINAL", ftFMTBcd, 2),
        Oculta("CHAVE", ftLargeint),
        Oculta("QTDE_SAIDA", ftFloat),
        Oculta("QTDE_DEV", ftFloat),
        Oculta("FAT_CONV_SAIDA", ftFloat),
        Oculta("FAT_CONV_DEV", ftFloat),
    });
    cdsDRCSTICMSSC2113.Caption = "2113";
    // CHV_NFE_REF is text because the 44 digits of an NF-e access key don't fit a 64-bit integer,
    // which ends at 19. CHAVE is a different, numeric key, with the same name and type as in 2113.
    CriarColunas(cdsDRCSTICMSSC2114, {
        Oculta("REG", ftString, 4),
        {"INSCRICAO_FEDERAL", ftString, 18, "CNPJ/CPF"},
        Oculta("CPF", ftString, 14),
        Oculta("CNPJ", ftString, 18),
        {"CHV_NFE_REF", ftString, 44, "Chave de Acesso Ref."},
        {"ECF_CX_REF", ftString, 3, "Impressora Fiscal"},
        {"NUM_DOC_REF", ftString, 10, "Número"},
        {"DT_DOC_REF", ftDate, 0, "Data Emissão"},
        Oculta("CHAVE", ftLargeint),
        Oculta("CODIGOPRODUTO", ftLargeint),
        Oculta("IND_OPER", ftInteger),
    });
    cdsDRCSTICMSSC2114.Caption = "2114";
    // The three unit averages appear twice. The copies ending in _2120 bear the names that 2110
    // and TRecord2110 use, with the same three decimals.
    CriarColunas(cdsDRCSTICMSSC2120, {
        Oculta("REG", ftString, 4),
        {"S_QTDE_C", ftFMTBcd, 5, "Quantidade Convertida", "#,##0.00000"},
        {"S_VL_BCST_INT", ftFMTBcd, 2, "Base de Cálculo ST Efetiva", "#,##0.00"},
        {"VLM_UNIT_BCST", ftFMTBcd, 3, "Valor Médio Unitário BC ST", "#,##0.000"},
        {"S_VL_ICMS", ftFMTBcd, 2, "Valor ICMS", "#,##0.00"},
        {"VLM_UNIT_ICMS", ftFMTBcd, 3, "Valor Médio Unitário ICMS", "#,##0.000"},
        {"S_VL_ICMS_ST", ftFMTBcd, 2, "Valor ICMS ST", "#,##0.00"},
        {"VLM_UNIT_ICMS_ST", ftFMTBcd, 3, "Valor Médio Unitário ICMS ST", "#,##0.000"},
        Oculta("CODIGOPRODUTO", ftLargeint),
        Oculta("VLM_UNIT_BCST_2120", ftFMTBcd, 3),
        Oculta("VLM_UNIT_ICMS_2120", ftFMTBcd, 3),
        Oculta("VLM_UNIT_ICMS_ST_2120", ftFMTBcd, 3),
        Oculta("CHAVE", ftLargeint),
    });
    cdsDRCSTICMSSC2120.Caption = "2120";
    // The amounts are ftFloat, not ftFMTBcd, so no scale is given for them and the format only
    // shapes what is shown: 1.0000049 appears as 1.00000 but keeps its value. Six of them (QTDE,
    // FAT_CONV, QTDE_C, VL_BCST_INT, VL_ICMS and VL_ICMS_ST) have separate _ENT and _DEV columns
    // at the end.
    CriarColunas(cdsDRCSTICMSSC2130, {
        Oculta("REG", ftString, 4),
        {"IND_OPER", ftSmallint, 0, "Indicador da Operação"},
        {"CHV_NFE", ftString, 44, "Chave de Acesso"},
        Oculta("CHAVE", ftLargeint),
        {"DT_E", ftDate, 0, "Data Entrada"},
        {"DT_NFE", ftDate, 0, "Data Emissão"},
        {"CNPJ", ftString, 18},
        {"NUM_ITEM", ftSmallint, 0, "Seq."},
        {"COD_RESP_RET", ftSmallint, 0, "Res. Retenção ICMS ST"},
        {"QTDE", ftFloat, 0, "Quantidade", "#,##0.00000"},
        {"UNID", ftString, 6, "Unid. Medida."},
        {"FAT_CONV", ftFloat, 0, "Fator de Conversão", "#,##0.000000"},
        {"QTDE_C", ftFloat, 0, "Quantidade Convertida", "#,##0.00000"},
        {"VL_E", ftFloat, 0, "Valor da Mercadoria", "#,##0.00"},
        {"CFOP", ftInteger},
        {"VL_BC_ICMS", ftFloat, 0, "Base de Cálculo ICMS", "#,##0.00"},
        {"ALIQ_ICMS", ftFloat, 0, "Alíquota ICMS", "#,##0.00"},
        {"VL_ICMS", ftFloat, 0, "Valor ICMS", "#,##0.00"},
        {"VL_BCST", ftFloat, 0, "Base de Cálculo ST", "#,##0.00"},
        {"VL_BCST_INT", ftFloat, 0, "Base de Cálculo ST Efetiva", "#,##0.00"},
        {"ALIQ_ST_E", ftFloat, 0, "Alíquota ST", "#,##0.00"},
        {"ALIQ_ST_EF", ftFloat, 0, "Alíquota ST Efetiva", "#,##0.00"},
        {"CAL_ICMS_ST", ftFloat, 0, "Calculo ICMS ST", "#,##0.00"},
        {"VL_ICMS_ST", ftFloat, 0, "Valor ICMS ST", "#,##0.00"},
        {"COD_DA", ftSmallint, 0, "Doc. Arrecadação"},
        {"NUM_DARE", ftString, 30, "Número do DARE"},
        {"COD_AJ", ftString, 20, "Código de Ajuste"},
        {"CNPJ_ESTAB", ftString, 18, "CNPJ Estab"},
        Oculta("CODIGOPRODUTO", ftLargeint),
        Oculta("QTDE_ENT", ftFloat),
        Oculta("QTDE_DEV", ftFloat),
        Oculta("FAT_CONV_ENT", ftFloat),
        Oculta("FAT_CONV_DEV", ftFloat),
        Oculta("QTDE_C_ENT", ftFloat),
        Oculta("QTDE_C_DEV", ftFloat),
        Oculta("VL_BCST_INT_ENT", ftFloat),
        Oculta("VL_BCST_INT_DEV", ftFloat),
        Oculta("VL_ICMS_ENT", ftFloat),
        Oculta("VL_ICMS_DEV", ftFloat),
        Oculta("VL_ICMS_ST_ENT", ftFloat),
        Oculta("VL_ICMS_ST_DEV", ftFloat),
    });
    cdsDRCSTICMSSC2130.Caption = "2130";
    // CHAVE, CODIGOPRODUTO and IND_OPER have the types they have in 2114. In 2130 IND_OPER is an
    // ftSmallint instead.
    CriarColunas(cdsDRCSTICMSSC2132, {
        Oculta("REG", ftString, 4),
        {"CNPJ", ftString, 18, "Emitente NF-e Referenciada"},
        {"CHV_NFE_REF", ftString, 44, "Chave de Acesso Ref."},
        {"DT_E_REF", ftDate, 0, "Data Emissão"},
        Oculta("CHAVE", ftLargeint),
        Oculta("CODIGOPRODUTO", ftLargeint),
        Oculta("IND_OPER", ftInteger),
    });
    cdsDRCSTICMSSC2132.Caption = "2132";
    // Has no product column, although the 2110 controller hands over its amounts with a product
    // code, so a total here can't be traced back to its products. Four columns bear the names of
    // the fields handed over: S_VL_ICMS_ST_REST, S_VL_ICMS_ST_COMPL, SD_ICMS_ST_RESS and
    // SD_ICMS_OP.
    CriarColunas(cdsDRCSTICMSSC2100, {
        Oculta("REG", ftString, 4),
        {"S_VL_ICMS_ST_REST", ftFMTBcd, 2, "Valor do ICMS-ST a Restituir", "#,##0.00"},
        {"S_VL_ICMS_ST_COMPL", ftFMTBcd, 2, "Valor do ICMS-ST a Complementar", "#,##0.00"},
        {"SD_ICMS_ST_REST", ftFMTBcd, 2, "Saldo ICMS-ST a Restituir", "#,##0.00"},
        {"SD_ICMS_ST_RESS", ftFMTBcd, 2, "Saldo ICMS-ST a Ressarcir", "#,##0.00"},
        {"SD_ICMS_ST_COMPL", ftFMTBcd, 2, "Saldo ICMS-ST a Complementar", "#,##0.00"},
        {"SD_ICMS_OP", ftFMTBcd, 2, "Saldo ICMS Próprio", "#,##0.00"},
        {"V_APUR_CRED_ICMS", ftFMTBcd, 2, "Valor Apurado ICMS ST Crédito", "#,##0.00"},
        {"V_APUR_ICMS_COMP", ftFMTBcd, 2, "Valor Apurado ICMS ST Complementar", "#,##0.00"},
    });
    cdsDRCSTICMSSC2100.Caption = "2100";
    CriarColunas(cdsDRCSTICMSSC2131, {
        Oculta("REG", ftString, 4),
        {"CHV_NFE_RET", ftString, 44},
        {"CNPJ_NFE_RET", ftString, 18},
        {"NUM_ITEM_NFE_RE", ftInteger},
        {"QTDE_NFE_RET", ftFMTBcd, 5},
        {"CODIGOPRODUTO", ftLargeint},
    });
    // CHAVE2130 is text, while CHAVE in 2130 is an ftLargeint, so matching the two takes a
    // conversion. Twenty characters hold any 64-bit integer, even -9223372036854775808 with its
    // sign.
    CriarColunas(cdsDRCSTICMSSC2133, {
        {"REG", ftString, 4},
        {"CHV_NFE_COMP", ftString, 100},
        {"NUM_ITEM_NFE_COMP", ftInteger},
        {"CHAVE2130", ftString, 20},
        {"CODIGOPRODUTO", ftLargeint},
        {"CNPJ_ESTAB", ftString, 20},
        {"IND_OPER", ftInteger},
    });
    // Same layout as 2133, except that the key is CHAVE2113; it too is text against a numeric
    // CHAVE.
    CriarColunas(cdsDRCSTICMSSC2115, {
        {"REG", ftString, 4},
        {"CHV_NFE_COMP", ftString, 100},
        {"NUM_ITEM_NFE_COMP", ftInteger},
        {"CHAVE2113", ftString, 20},
        {"CODIGOPRODUTO", ftLargeint},
        {"CNPJ_ESTAB", ftString, 20},
        {"IND_OPER", ftInteger},
    });
    CriarColunas(cdsDRCSTICMSSC2134, {
        {"REG", ftString, 4},
        {"IND_OPER", ftInteger},
        {"CHAVE2130", ftString, 20},
        {"CODIGOPRODUTO", ftLargeint},
        {"CNPJ_ESTAB", ftString, 20},
        {"COD_IND_XML", ftInteger},
    });
    // CHAVE is text here, unlike the numeric CHAVE of 2110, 2113, 2120 and 2130. The quantities
    // and values are ftFloat without a scale, as in 2130.
    CriarColunas(cdsDRCSTICMSSC2121, {
        Oculta("REG", ftString, 4),
        Oculta("CODIGOPRODUTO", ftLargeint),
        Oculta("CHAVE", ftString, 20),
        Oculta("AUX_CAMPO_2_PARTE_1", ftFloat),
        Oculta("AUX_CAMPO_2_PARTE_2", ftFloat),
        Oculta("AUX_CAMPO_3_PARTE_1", ftFloat),
        Oculta("AUX_CAMPO_3_PARTE_2", ftFloat),
        Oculta("AUX_CAMPO_4_PARTE_1", ftFloat),
        Oculta("AUX_CAMPO_4_PARTE_2", ftFloat),
        {"S_QTDE_C_T", ftFloat, 0, "Qtd. Mercad. Informada 2130", "#,##0.00000"},
        {"S_QTDE_C_VLM", ftFloat, 0, "Qtd. Mercad. Informada 2130 Itens como BC ST maior que zero", "#,##0.00000"},
        {"S_VL_BCST_INT_VLM", ftFloat, 0, "Vlr. int. ST. informada no 2130", "#,##0.00"},
        {"VLM_UNIT_BCST_G", ftFloat, 0, "Vlr. Méd. da base ST", "#,##0.000"},
    });
    cdsDRCSTICMSSC2121.Caption = "2121";
    // clang-format on
}

// The dataset is recognised by its address, not by its columns or caption, so even an exact copy
// of one raises. For establishment 7, cdsDRCSTICMSSC2110 gives "cdsDRCSTICMSSC2110_estab_7.txt" in
// the folder, whether or not pasta ends with a backslash.
QString TnFisDataModuleDRCSTSC::GetNomeArquivo(const TnClientDataSet &dados, const QString &pasta, int64_t estab) const
{
    const QDir destino(pasta.endsWith('\\') ? pasta.chopped(1) : pasta);
    for (const auto &[nome, proprio] : porNome)
        if (proprio == &dados)
            return destino.filePath(QString("%1_estab_%2.txt").arg(nome).arg(estab));
    throw Exception("Os dados não pertencem à DRCST.");
}

// No existing file is touched until all thirteen have been written under their provisional names,
// so a failed write leaves the previous set as it was. The renames then follow one by one.
void TnFisDataModuleDRCSTSC::Salvar(const QString &pasta, int64_t estab)
{
    const QString provisorio = ".novo";
    QStringList arquivos;
    // Runs on every way out, exceptions included. After a successful rename the provisional name
    // no longer exists, and QFile::remove merely returns false. It uses arquivos and provisorio by
    // reference, so it has to be declared after them to be destroyed first.
    const auto limpar = qScopeGuard([&] {
        for (const QString &arquivo : arquivos)
            QFile::remove(arquivo + provisorio);
    });
    for (const auto &[nome, dados] : porNome) {
        // Listed before it is written, so that the guard also removes a file that SalvarCDS leaves
        // half done.
        arquivos << GetNomeArquivo(*dados, pasta, estab);
        SalvarCDS(*dados, arquivos.last() + provisorio);
    }
    for (const QString &arquivo : arquivos) {
        std::error_code erro;
        // Replaces a file that already exists, which QFile::rename would refuse to do. The UTF-16
        // strings preserve accented letters in the path, and the error_code form lets the failure
        // be raised as an Exception that names the file.
        std::filesystem::rename((arquivo + provisorio).toStdU16String(), arquivo.toStdU16String(), erro);
        if (erro)
            throw Exception(QString("Não foi possível gravar o arquivo \"%1\": %2").arg(arquivo, QString::fromStdString(erro.message())));
    }
}

// An exception while any of the files is being read leaves all the datasets with their present
// contents, because none is replaced before the last has been read.
void TnFisDataModuleDRCSTSC::Abrir(const QString &pasta, int64_t estab)
{
    // Owns the datasets read until the function ends. The key is the dataset to be replaced, so
    // the second loop runs in address order and not in that of porNome; each replacement uses only
    // its own pair.
    std::map<TnClientDataSet *, std::unique_ptr<TnClientDataSet>> lidos;
    for (const auto &[nome, dados] : porNome)
        lidos[dados] = LerCDS(GetNomeArquivo(*dados, pasta, estab));
    for (const auto &[dados, lido] : lidos)
        SubstituirCDS(*lido, *dados);
}

}
