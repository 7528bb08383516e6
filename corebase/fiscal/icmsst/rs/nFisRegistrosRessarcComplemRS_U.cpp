// The columns of the records, and the tables that keep a month of them.
#include "nDateUtil.h"
#include "nFisColunasDeTrabalho_U.h"
#include "nFisRepositorioRessarcComplemRS_U.h"
#include "nServicoArquivoMorto.h"
#include "nUtil.h"

using namespace nFisColunasDeTrabalho_U;

namespace nFisRepositorioRessarcComplemRS_U {

namespace {

// A column without a stored name is skipped by both Gravar and Ler, so something else has to fill
// it after a reading.
struct TnCampo {
    TnColuna Coluna;
    const char *Guardada = nullptr; ///< its name in the table
};

// Values per unit show six decimals, as many as Round6 keeps; the sums of a month built with Total
// show two.
constexpr TnColuna Unitario(const char *nome, const char *rotulo) { return {nome, ftFloat, 0, rotulo, "#,##0.000000"}; }
constexpr TnColuna Total(const char *nome, const char *rotulo) { return {nome, ftFloat, 0, rotulo, "#,##0.00"}; }

// SEQ_PRODUTO, not NUM_ITEM, is the key of an entry's item in the table. NUM_ITEM is the item's
// number in C170 and comes from LigarAoC170, so it stays empty where that finds no row. The two
// columns of the payment slip are read from LCTOFISENTGNRE each time.
const std::vector<TnCampo> CamposC180 = {
    {{"SEQ_PRODUTO", ftString, 10, "Item"}},
    {Oculta("NUM_ITEM", ftString, 10)},
    {{"DATALCTOFIS", ftDate, 0, "Data"}},
    {{"COD_RESP_RET", ftInteger, 0, "Responsável"}, "CODRESPRET"},
    {Unitario("QUANT_CONV", "Quantidade"), "QUANTCONV"},
    {{"UNID", ftString, 10, "Unidade"}, "UNID"},
    {Unitario("VL_UNIT_CONV", "Valor Unitário"), "VLUNITCONV"},
    {Unitario("VL_UNIT_ICMS_OP_CONV", "ICMS Próprio"), "VLUNITICMSOPCONV"},
    {Unitario("VL_UNIT_BC_ICMS_ST_CONV", "Base ST"), "VLUNITBCICMSSTCONV"},
    {Unitario("VL_UNIT_ICMS_ST_CONV", "ICMS ST"), "VLUNITICMSSTCONV"},
    {Unitario("VL_UNIT_FCP_ST_CONV", "FCP ST"), "VLUNITFCPSTCONV"},
    {{"COD_DA", ftString, 1, "Tipo da Guia"}},
    {{"NUM_DA", ftString, 60, "Guia"}},
};

// The motive has no stored name here or in the two lists below: Ler takes it from the table of
// motives as it stands at that moment, while the values stay those that were saved.
const std::vector<TnCampo> CamposC181 = {
    {{"SEQ_PRODUTO", ftString, 10, "Item"}},
    {Oculta("NUM_ITEM", ftString, 10)},
    {{"COD_MOT_REST_COMPL", ftString, 5, "Motivo"}},
    {Unitario("QUANT_CONV", "Quantidade"), "QUANTCONV"},
    {{"UNID", ftString, 10, "Unidade"}, "UNID"},
    {Unitario("VL_UNIT_CONV_SAIDA", "Valor Unitário"), "VLUNCONVSAIDA"},
    {Unitario("VL_UNIT_ICMS_OP_ESTOQUE_CONV_SAIDA", "ICMS do Estoque"), "VLUNICMSOPESTCONVSAIDA"},
    {Unitario("VL_UNIT_ICMS_ST_ESTOQUE_CONV_SAIDA", "ST do Estoque"), "VLUNICMSSTESTCONVSAIDA"},
    {Unitario("VL_UNIT_FCP_ICMS_ST_ESTOQUE_CONV_SAIDA", "FCP do Estoque"), "VLUNFCPICMSSTESTCONVSAIDA"},
    {Unitario("VL_UNIT_ICMS_NA_OPERACAO_CONV_SAIDA", "ICMS na Operação"), "VLUNICMSNAOPERACAOCONVSAIDA"},
    {Unitario("VL_UNIT_ICMS_OP_CONV_SAIDA", "ICMS Próprio"), "VLUNICMSOPCONVSAIDA"},
    {Unitario("VL_UNIT_ICMS_ST_CONV_REST", "ST a Restituir"), "VLUNICMSSTCONVREST"},
    {Unitario("VL_UNIT_FCP_ST_CONV_REST", "FCP a Restituir"), "VLUNFCPSTCONVREST"},
    {Unitario("VL_UNIT_ICMS_ST_CONV_COMPL", "ST a Complementar"), "VLUNICMSSTCONVCOMPL"},
    {Unitario("VL_UNIT_FCP_ST_CONV_COMPL", "FCP a Complementar"), "VLUNFCPSTCONVCOMPL"},
    {{"COD_MOD_SAIDA", ftString, 2, "Modelo da Saída"}, "CODMODSAIDA"},
    {{"SERIE_SAIDA", ftString, 5, "Série"}, "SERIESAIDA"},
    {{"ECF_FAB_SAIDA", ftString, 40, "ECF"}, "ECFFABSAIDA"},
    {{"NUM_DOC_SAIDA", ftLargeint, 0, "Número da Saída"}, "NUMDOCSAIDA"},
    {{"CHV_DFE_SAIDA", ftString, 44, "Chave de Acesso"}, "CHVDFESAIDA"},
    {{"DT_DOC_SAIDA", ftDate, 0, "Data da Saída"}, "DTDOCSAIDA"},
    {Oculta("DT_DOC_SAIDA_Sped", ftString, 8)},
    {{"NUM_ITEM_SAIDA", ftInteger, 0, "Item da Saída"}, "SEQSAIDA"},
};

// CFOP is a number in this record and text in C186, which is why LerCampo treats the two
// differently. For exits NUM_ITEM is itself the item's sequence and serves as part of the key.
const std::vector<TnCampo> CamposC185 = {
    {{"NUM_ITEM", ftString, 10, "Item"}},
    {{"COD_MOT_REST_COMPL", ftString, 5, "Motivo"}},
    {{"CST_ICMS", ftString, 3, "CST"}, "CSTICMS"},
    {{"CFOP", ftInteger, 0, "CFOP"}, "CFOP"},
    {Unitario("QUANT_CONV", "Quantidade"), "QUANTCONV"},
    {{"UNID", ftString, 10, "Unidade"}, "UNID"},
    {Unitario("VL_UNIT_CONV", "Valor Unitário"), "VLUNCONV"},
    {Unitario("VL_UNIT_ICMS_NA_OPERACAO_CONV", "ICMS na Operação"), "VLUNICMSNAOPERACAOCONV"},
    {Unitario("VL_UNIT_ICMS_OP_CONV", "ICMS Próprio"), "VLUNICMSOPCONV"},
    {Unitario("VL_UNIT_ICMS_OP_ESTOQUE_CONV", "ICMS do Estoque"), "VLUNICMSOPESTCONV"},
    {Unitario("VL_UNIT_ICMS_ST_ESTOQUE_CONV", "ST do Estoque"), "VLUNICMSSTESTCONV"},
    {Unitario("VL_UNIT_FCP_ICMS_ST_ESTOQUE_CONV", "FCP do Estoque"), "VLUNFCPICMSSTESTCONV"},
    {Unitario("VL_UNIT_ICMS_ST_CONV_REST", "ST a Restituir"), "VLUNICMSSTCONVREST"},
    {Unitario("VL_UNIT_FCP_ST_CONV_REST", "FCP a Restituir"), "VLUNFCPSTCONVREST"},
    {Unitario("VL_UNIT_ICMS_ST_CONV_COMPL", "ST a Complementar"), "VLUNICMSSTCONVCOMPL"},
    {Unitario("VL_UNIT_FCP_ST_CONV_COMPL", "FCP a Complementar"), "VLUNFCPSTCONVCOMPL"},
};

// A Guardada must match the table's column to the letter, irregular ones such as
// VLUNTFCPSTCONVENTRADA included, because Gravar and Ler paste it into their SQL or look it up by
// that name.
const std::vector<TnCampo> CamposC186 = {
    {{"NUM_ITEM", ftString, 10, "Item"}},
    {{"COD_MOT_REST_COMPL", ftString, 5, "Motivo"}},
    {{"CST_ICMS", ftString, 3, "CST"}, "CSTICMS"},
    {{"CFOP", ftString, 7, "CFOP"}, "CFOP"},
    {{"DATALCTOFISSAI", ftDate, 0, "Data"}},
    {Unitario("QUANT_CONV", "Quantidade"), "QUANTCONV"},
    {{"UNID", ftString, 10, "Unidade"}, "UNID"},
    {Unitario("VL_UNIT_CONV_ENTRADA", "Valor Unitário"), "VLUNCONVENTRADA"},
    {Unitario("VL_UNIT_ICMS_OP_CONV_ENTRADA", "ICMS Próprio"), "VLUNICMSOPCONVENTRADA"},
    {Unitario("VL_UNIT_BC_ICMS_ST_CONV_ENTRADA", "Base ST"), "VLUNBCICMSSTCONVENTRADA"},
    {Unitario("VL_UNIT_ICMS_ST_CONV_ENTRADA", "ICMS ST"), "VLUNICMSSTCONVENTRADA"},
    {Unitario("VL_UNIT_FCP_ST_CONV_ENTRADA", "FCP ST"), "VLUNTFCPSTCONVENTRADA"},
    {{"COD_MOD_ENTRADA", ftString, 2, "Modelo da Entrada"}, "CODMODENTRADA"},
    {{"SERIE_ENTRADA", ftString, 5, "Série"}, "SERIEENTRADA"},
    {{"NUM_DOC_ENTRADA", ftLargeint, 0, "Número da Entrada"}, "NUMDOCENTRADA"},
    {{"CHV_DFE_ENTRADA", ftString, 44, "Chave de Acesso"}, "CHVDFEENTRADA"},
    {{"DT_DOC_ENTRADA", ftDate, 0, "Data da Entrada"}, "DTDOCENTRADA"},
    {Oculta("DT_DOC_ENTRADA_Sped", ftString, 8)},
    {{"NUM_ITEM_ENTRADA", ftInteger, 0, "Item da Entrada"}, "SEQENTRADA"},
};

// Puts the columns that every record shares around the record's own. The last one and
// TemColunasObrigSemValor take the findings of VerificarGerarAvisoCampoObrigatorioSemValor.
void CriarRegistro(TnClientDataSet &dados, const std::vector<TnCampo> &campos)
{
    std::vector<TnColuna> colunas = {Oculta("REG", ftString, 4),
                                     Oculta("CHAVELCTOFIS", ftLargeint),
                                     Oculta("IND_OPER", ftInteger),
                                     Oculta("COD_ITEM", ftString, 60),
                                     {"NUMERO_NF", ftLargeint, 0, "Número"},
                                     {"CODIGO_PRODUTO", ftLargeint, 0, "Produto"},
                                     {"DESCRITEM", ftString, 120, "Descrição"},
                                     {"TemColunasObrigSemValor", ftString, 3, "Falta Valor"}};
    for (const TnCampo &campo : campos)
        colunas.push_back(campo.Coluna);
    colunas.push_back({"ColunasObrigatorias", ftString, 250, "Campos sem Valor"});
    CriarColunas(dados, colunas);
}

/// Brings a stored value into the form of the record.
void LerCampo(TnClientDataSet &linha, const QString &nome, const TField &guardado)
{
    // A null stays an unset column instead of becoming 0 or an empty text.
    if (guardado.IsNull())
        return;
    // The date goes through GravarData so that its "_Sped" twin, which is not stored, gets filled
    // too. The branch for CFOP reads REG, so Identificar must have run on the row before. There
    // "5405001" becomes the number 5405, while a C186 row keeps the whole text.
    if (nome.startsWith("DT_DOC_"))
        GravarData(linha, nome, guardado);
    else if (nome == "COD_MOD_SAIDA" || nome == "CST_ICMS")
        linha[nome] = PreencherEsquerda(guardado.AsString(), nome == "CST_ICMS" ? 3 : 2);
    else if (nome == "CFOP" && linha["REG"].AsString() == "C185")
        linha[nome] = VarToIntDef(guardado.AsString().left(4));
    else
        linha[nome] = guardado;
}

// Whoever appends this must call the table T and pass the values of Mes(), which follow the order
// of these parameters. The leading space separates it from the "where" before it.
const QString DoMes = " T.CODIGOEMPRESA = :EMPRESA and T.CODIGOESTAB = :ESTAB and T.DATALCTOFIS between :INICIO and :FIM";

}

TnRegistrosRS::TnRegistrosRS()
{
    CriarRegistro(C180, CamposC180);
    CriarRegistro(C181, CamposC181);
    CriarRegistro(C185, CamposC185);
    CriarRegistro(C186, CamposC186);
    // The names must be those of Colunas1250, through which CarregarCds125X fills the row.
    CriarColunas(R1250,
                 {Oculta("REG", ftString, 4), Total("VL_CREDITO_ICMS_OP", "Crédito de ICMS"), Total("VL_ICMS_ST_REST", "ST a Restituir"),
                  Total("VL_FCP_ST_REST", "FCP a Restituir"), Total("VL_ICMS_ST_COMPL", "ST a Complementar"),
                  Total("VL_FCP_ST_COMPL", "FCP a Complementar")});
    // One row for each motive; its amounts have the names of record 1250 with "_MOT" behind them,
    // and CarregarCds125X relies on that.
    CriarColunas(R1255,
                 {Oculta("REG", ftString, 4),
                  {"COD_MOT_REST_COMPL", ftString, 5, "Motivo"},
                  Total("VL_CREDITO_ICMS_OP_MOT", "Crédito de ICMS"),
                  Total("VL_ICMS_ST_REST_MOT", "ST a Restituir"),
                  Total("VL_FCP_ST_REST_MOT", "FCP a Restituir"),
                  Total("VL_ICMS_ST_COMPL_MOT", "ST a Complementar"),
                  Total("VL_FCP_ST_COMPL_MOT", "FCP a Complementar")});
    CriarColunas(Totais,
                 {Total("VALOR_COMPLEMENTAR", "Valor a Complementar"), Total("VALOR_RESTITUIR", "Valor a Restituir"),
                  Total("VALOR_TOTAL_CREDITO", "Total de Crédito")});
}

// What Gravar and Ler need to know of a record to share their code. Dados points to a member and
// not to a dataset, so the static list serves any repository and follows the datasets that Comecar
// last set. Acumula marks the records whose rows enter the sums by motive.
struct TnFisRepositorioRessarcComplemRS::TnTabela {
    const char *Registro;
    bool Saida;
    TnClientDataSet *TnFisRepositorioRessarcComplemRS::*Dados;
    const std::vector<TnCampo> &Campos;
    bool Acumula = false;

    /// Puts its side for %1 and its record for %2.
    QString Em(QString texto) const { return texto.replace("%1", Saida ? "SAI" : "ENT").replace("%2", Registro); }
};

// For C185, Em turns "LCTOFIS%1PRODUTOSPED%2" into "LCTOFISSAIPRODUTOSPEDC185"; for C180 the same
// text gives "LCTOFISENTPRODUTOSPEDC180".
const std::vector<TnFisRepositorioRessarcComplemRS::TnTabela> &TnFisRepositorioRessarcComplemRS::Tabelas()
{
    using R = TnFisRepositorioRessarcComplemRS;
    static const std::vector<TnTabela> tabelas = {
        {"C180", false, &R::FCdsC180, CamposC180},
        {"C181", false, &R::FCdsC181, CamposC181, true},
        {"C185", true, &R::FCdsC185, CamposC185, true},
        {"C186", true, &R::FCdsC186, CamposC186},
    };
    return tabelas;
}

VariantList TnFisRepositorioRessarcComplemRS::Mes() const
{
    return {FParams.CodigoEmpresa, FParams.CodigoEstab, StartOfTheMonth(FParams.Compet), EndOfTheMonth(FParams.Compet).Data()};
}

// Replaces the stored month with the rows of the last load. They are read through the pointers
// that Comecar kept, so the caller's datasets must still exist.
void TnFisRepositorioRessarcComplemRS::GravarRegistros()
{
    // A load that broke off leaves carregado false. Without this test the month's stored rows
    // would be deleted and replaced by a part of them.
    if (!carregado)
        throw Exception("O mês ainda não foi calculado até o fim: não há registros para gravar.");
    // This stands before the transaction, so an exception from it comes before anything is
    // deleted.
    ServicoArquivoMorto().VerificaPeriodo(FParams.CodigoEmpresa, FParams.Compet);
    // The deletes and inserts of all four tables share one commit, so the records of a month can't
    // end up from different loads.
    TnTransacao transacao;
    for (const TnTabela &tabela : Tabelas())
        Gravar(tabela);
    transacao.Commit();
}

// Deletes the table's month and writes it anew from the dataset.
void TnFisRepositorioRessarcComplemRS::Gravar(const TnTabela &tabela)
{
    // A cursor of its own has every row, whatever a person has filtered in a grid.
    const auto todas = CloneCDS(*(this->*tabela.Dados));
    TnClientDataSet &linha = *todas;
    QString colunas, parametros;
    std::vector<const TField *> campos;
    for (const auto &[coluna, guardada] : tabela.Campos)
        if (guardada) {
            // Column, parameter and field are added in the same pass, which keeps the three lists
            // in the same order. The field pointers are taken once and give the value of whatever
            // row the cursor stands on.
            colunas += QString(", ") + guardada;
            parametros += QString(", :") + guardada;
            campos.push_back(&linha[coluna.Nome]);
        }
    // An item whose document got another date since is stored under its old month.
    const QString incluir = tabela.Em(
        "update or insert into LCTOFIS%1PRODUTOSPED%2 (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFIS%1, SEQ, DATALCTOFIS, CODIGOPRODUTO%2, ORIGEMDADO"
        + colunas
        + ") values (:EMPRESA, :ESTAB, :CHAVE, :SEQ, (select DATALCTOFIS from LCTOFIS%1 where CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS%1 = :CHAVE), :PRODUTO, 0"
        + parametros + ")");
    // May be null, in which case the product is stored as null.
    const TField *produto = linha.FindField("CODIGO_PRODUTO");

    // The delete goes by the stored date, so it misses an item that was saved under another month.
    // The "update or insert" then takes over that row and gives it the document's present date,
    // where a plain insert would meet the existing key.
    ExecutarSQLDireto(tabela.Em("delete from LCTOFIS%1PRODUTOSPED%2 T where") + DoMes, Mes());
    for (linha.First(); !linha.Eof(); linha.Next()) {
        // The order is that in which the parameters first appear in the statement; EMPRESA and
        // CHAVE occur again there but get no second value. The item's sequence lies in NUM_ITEM
        // for exits and in SEQ_PRODUTO for entries.
        VariantList valores{FParams.CodigoEmpresa, FParams.CodigoEstab, linha["CHAVELCTOFIS"].AsInteger(),
                            linha[tabela.Saida ? "NUM_ITEM" : "SEQ_PRODUTO"].AsInteger(), produto ? produto->Value() : Variant()};
        for (const TField *campo : campos)
            valores.push_back(campo->Value());
        ExecutarSQLDireto(incluir, valores);
    }
}

// Fills the datasets from the stored month instead of computing it. The sums by motive are rebuilt
// on the way, so CarregarCds125X works after this just as after Processar.
void TnFisRepositorioRessarcComplemRS::CarregarImportacao(TnClientDataSet &c180, TnClientDataSet &c181, TnClientDataSet &c185,
                                                          TnClientDataSet &c186, TnClientDataSet *c170)
{
    Comecar(c180, c181, c185, c186, c170);
    for (const TnTabela &tabela : Tabelas())
        Ler(tabela);
    // Set last, so that a failed reading can't be saved over the month.
    carregado = true;
}

// The inner joins drop a stored row whose document or item is gone. The left joins keep one
// without a product, slip or motive, and its columns then stay empty.
void TnFisRepositorioRessarcComplemRS::Ler(const TnTabela &tabela)
{
    const QString registro = tabela.Registro;
    // C180 has no motive but a slip for the whole entry, so it joins by document; the other
    // records join their motive by item. The two pieces of the join end in "on" and "and" so that
    // the same conditions can follow either.
    const bool compra = registro == "C180";
    const QString sql = QString("select T.*, L.NUMERONF, P.CODIGOPRODUTO, P.DESCRPRODUTO, P.REFERENPRODUTO, ")
        + (compra ? "X.COD_DA, X.NUM_DA" : "X.CODMOTIVORESTCOMPLSPED") + R"(
        from LCTOFIS%1PRODUTOSPED%2 T
        join LCTOFIS%1 L on L.CODIGOEMPRESA = T.CODIGOEMPRESA and L.CHAVELCTOFIS%1 = T.CHAVELCTOFIS%1
        join LCTOFIS%1PRODUTO I on I.CODIGOEMPRESA = T.CODIGOEMPRESA and I.CHAVELCTOFIS%1 = T.CHAVELCTOFIS%1 and I.SEQ = T.SEQ
        left join PRODUTO P on P.CODIGOEMPRESA = T.CODIGOEMPRESA and P.CODIGOPRODUTO = I.CODIGOPRODUTO
        left join )"
        + (compra ? "LCTOFISENTGNRE X on" : "LCTOFIS%1PRODUTOMOTIVO X on X.CODIGOESTAB = T.CODIGOESTAB and X.SEQ = T.SEQ and")
        + " X.CODIGOEMPRESA = T.CODIGOEMPRESA and X.CHAVELCTOFIS%1 = T.CHAVELCTOFIS%1 where" + DoMes
        + " order by T.DATALCTOFIS, T.CHAVELCTOFIS%1, T.SEQ";
    const auto guardadas = ExecutarSQL(tabela.Em(sql), Mes());
    TnClientDataSet &item = *guardadas, &linha = *(this->*tabela.Dados);
    Gerar("Gerando dados " + registro, item, linha, [&] {
        // First, since LerCampo needs REG and LigarAoC170 the key and sequence.
        Identificar(linha, tabela.Registro, tabela.Saida, item);
        for (const auto &[coluna, guardada] : tabela.Campos)
            if (guardada)
                LerCampo(linha, coluna.Nome, item[guardada]);
        // C180 and C186 have such a date column; for C181 and C185 the call does nothing.
        GravarSeExiste(linha, tabela.Saida ? "DATALCTOFISSAI" : "DATALCTOFIS", item["DATALCTOFIS"].Value());
        if (compra) {
            linha["COD_DA"] = item["COD_DA"];
            linha["NUM_DA"] = item["NUM_DA"];
        } else
            linha["COD_MOT_REST_COMPL"] = item["CODMOTIVORESTCOMPLSPED"];
        // Exits have no row in C170 to be tied to.
        if (!tabela.Saida)
            LigarAoC170(linha);
        // Comes after the motive and the stored values, because the row is summed under the one
        // with the others.
        if (tabela.Acumula)
            AcumularLinha(linha);
    });
}

}
