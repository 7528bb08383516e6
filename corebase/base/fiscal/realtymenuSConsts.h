#pragma once
#include <QStringView>

namespace realtymenuSConsts {

/// The tax situations of PIS and COFINS, as the federal revenue numbers them: the code, " - " and what it stands for.
constexpr QStringView LstCSTCxPIS[] = {
    u"01 - Operação Tributável com Alíquota Básica",
    u"02 - Operação Tributável com Alíquota Diferenciada",
    u"03 - Operação Tributável com Alíquota por Unidade de Medida de Produto",
    u"04 - Operação Tributável Monofásica - Revenda a Alíquota Zero",
    u"05 - Operação Tributável por Substituição Tributária",
    u"06 - Operação Tributável a Alíquota Zero",
    u"07 - Operação Isenta da Contribuição",
    u"08 - Operação sem Incidência da Contribuição",
    u"09 - Operação com Suspensão da Contribuição",
    u"49 - Outras Operações de Saída",
    u"50 - Operação com Direito a Crédito - Vinculada Exclusivamente a Receita Tributada no Mercado Interno",
    u"51 - Operação com Direito a Crédito - Vinculada Exclusivamente a Receita Não-Tributada no Mercado Interno",
    u"52 - Operação com Direito a Crédito - Vinculada Exclusivamente a Receita de Exportação",
    u"53 - Operação com Direito a Crédito - Vinculada a Receitas Tributadas e Não-Tributadas no Mercado Interno",
    u"54 - Operação com Direito a Crédito - Vinculada a Receitas Tributadas no Mercado Interno e de Exportação",
    u"55 - Operação com Direito a Crédito - Vinculada a Receitas Não-Tributadas no Mercado Interno e de Exportação",
    u"56 - Operação com Direito a Crédito - Vinculada a Receitas Tributadas e Não-Tributadas no Mercado Interno e de Exportação",
    u"60 - Crédito Presumido - Operação de Aquisição Vinculada Exclusivamente a Receita Tributada no Mercado Interno",
    u"61 - Crédito Presumido - Operação de Aquisição Vinculada Exclusivamente a Receita Não-Tributada no Mercado Interno",
    u"62 - Crédito Presumido - Operação de Aquisição Vinculada Exclusivamente a Receita de Exportação",
    u"63 - Crédito Presumido - Operação de Aquisição Vinculada a Receitas Tributadas e Não-Tributadas no Mercado Interno",
    u"64 - Crédito Presumido - Operação de Aquisição Vinculada a Receitas Tributadas no Mercado Interno e de Exportação",
    u"65 - Crédito Presumido - Operação de Aquisição Vinculada a Receitas Não-Tributadas no Mercado Interno e de Exportação",
    u"66 - Crédito Presumido - Operação de Aquisição Vinculada a Receitas Tributadas e Não-Tributadas no Mercado Interno e de Exportação",
    u"67 - Crédito Presumido - Outras Operações",
    u"70 - Operação de Aquisição sem Direito a Crédito",
    u"71 - Operação de Aquisição com Isenção",
    u"72 - Operação de Aquisição com Suspensão",
    u"73 - Operação de Aquisição a Alíquota Zero",
    u"74 - Operação de Aquisição sem Incidência da Contribuição",
    u"75 - Operação de Aquisição por Substituição Tributária",
    u"98 - Outras Operações de Entrada",
    u"99 - Outras Operações",
};
static_assert(std::size(LstCSTCxPIS) == 33);

}
