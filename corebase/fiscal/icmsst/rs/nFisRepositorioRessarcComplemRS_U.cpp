/*
 * Computes a month's records C180, C181, C185 and C186 and sums them by motive into records 1250
 * and 1255 and the totals to pay or get back. Processar sets up the provider and the processor of
 * stock values, then fills one record after another through Gerar, exits before returns. Rows of
 * C185 and C181 are calculated, checked for required values and added to FCdsValoresAcumulados.
 * CarregarCds125X turns these sums into 1250 and 1255, and CarregarTotalizadores needs the 1255
 * that it made. The sums can also be kept in a temporary file and taken up again without a new
 * calculation.
 */
#include "nFisRepositorioRessarcComplemRS_U.h"
#include "nArquivoDeDados.h"
#include "nConsta.h"
#include "nDateUtil.h"
#include "nFisColunasDeTrabalho_U.h"
#include "nSemControles.h"
#include "nUtil.h"
#include <QDir>
#include <QScopeGuard>

using namespace nFisColunasDeTrabalho_U;

namespace nFisRepositorioRessarcComplemRS_U {

namespace {

const QString Motivo = "COD_MOT_REST_COMPL";
// A return's columns about its exit carry "_SAIDA" behind these names.
const QString EstoqueProprio = "VL_UNIT_ICMS_OP_ESTOQUE_CONV", EstoqueST = "VL_UNIT_ICMS_ST_ESTOQUE_CONV",
              NaOperacao = "VL_UNIT_ICMS_NA_OPERACAO_CONV";
// The stock's own ICMS, for instance, is VL_UNIT_ICMS_OP_ESTOQUE_CONV in C185 and
// VL_UNIT_ICMS_OP_ESTOQUE_CONV_SAIDA in C181. The four names below have no such ending and are the
// same in both.
const QString DaSaida = "_SAIDA";
const QString Restituicao = "VL_UNIT_ICMS_ST_CONV_REST", Complemento = "VL_UNIT_ICMS_ST_CONV_COMPL";
const QString RestituicaoFCP = "VL_UNIT_FCP_ST_CONV_REST", ComplementoFCP = "VL_UNIT_FCP_ST_CONV_COMPL";

/// The unit values that a month sums, with their columns in record 1250; those of 1255 end in "_MOT".
const std::pair<QString, QString> Somas[] = {{Restituicao, "VL_ICMS_ST_REST"},
                                             {RestituicaoFCP, "VL_FCP_ST_REST"},
                                             {Complemento, "VL_ICMS_ST_COMPL"},
                                             {ComplementoFCP, "VL_FCP_ST_COMPL"}};
// The first has no counterpart in Somas: it comes from the stock's own ICMS times the quantity, in
// AcumularLinha.
const QStringList Colunas1250 = {"VL_CREDITO_ICMS_OP", "VL_ICMS_ST_REST", "VL_FCP_ST_REST", "VL_ICMS_ST_COMPL", "VL_FCP_ST_COMPL"};

/// Motive, quantity and unit of an exit or of its return. Answers the motive.
QString IniciarComMotivo(TnClientDataSet &linha, const TnClientDataSet &item)
{
    // An item without a motive ends the whole load here. By then ListarSemMotivo has listed all
    // such items of the month, so a person needn't find them one failure at a time.
    const QString motivo = item["CODMOTIVORESTCOMPLSPED"].AsString();
    if (motivo.isEmpty())
        throw EnMotivoNaoConfigurado();
    linha[Motivo] = motivo;
    linha["QUANT_CONV"] = QuantidadeConvertida(item);
    linha["UNID"] = UnidadeConvertida(item);
    return motivo;
}

/// What the buyer paid for a unit; the item's columns may have a prefix.
double PrecoUnitario(const TnClientDataSet &item, const QString &prefixo, double quantidade)
{
    // Goods of 100 with 20 of ST, 5 of freight and a discount of 5 make 120; over 10 units that is
    // 12 a unit.
    double total = 0;
    for (const char *coluna : {"VALORTOTAL", "VALORSUBTRIBUT", "VALORDESPESA", "VLRFRETE", "VLRSEGURO", "VALORIPI"})
        total += item[prefixo + coluna].AsFloat();
    return Round6(Dividir(total - (item[prefixo + "VALORDESCONTO"].AsFloat() + item[prefixo + "ABATNAOTRIB"].AsFloat()), quantidade));
}

void IdentificarSaidaDevolvida(TnClientDataSet &linha, const TnClientDataSet &item)
{
    // The kind of document decides which columns name the exit: paper has series and number, a
    // receipt printer its serial number and number, an electronic document its access key alone.
    // For another model these columns and the model stay empty; date and item are filled
    // regardless.
    const QString modelo = item["CDMODELOSAI"].AsString();
    const bool papel = UmDe(modelo, {"1", "1B", "4"}), cupom = UmDe(modelo, {"2", "02", "2D"}),
               eletronico = UmDe(modelo, {"55", "59", "60", "65"});
    if (papel || cupom || eletronico)
        linha["COD_MOD_SAIDA"] = PreencherEsquerda(modelo, 2);
    if (papel)
        linha["SERIE_SAIDA"] = item["SERIENFSAI"];
    if (cupom)
        linha["ECF_FAB_SAIDA"] = item["NUMEROSERIE"];
    if (papel || cupom)
        linha["NUM_DOC_SAIDA"] = item["NUMERONFSAI"];
    if (eletronico)
        linha["CHV_DFE_SAIDA"] = item["CHAVENFESAI"];
    GravarData(linha, "DT_DOC_SAIDA", item["DATALCTOFISSAI"]);
    linha["NUM_ITEM_SAIDA"] = item["SAIDA_SEQ"];
}

/// The own ICMS of a unit that was sold at this price, after the reduction of its effective base.
double ICMSNaOperacao(double aliquota, double preco, double reducao)
{
    // At 17 % a price of 100 gives 17, and a reduction of 10 % takes off 1.7, leaving 15.3. Both
    // steps are rounded to six decimals before the subtraction.
    const double cheio = Round6(aliquota / 100 * preco);
    return Round6(cheio - Round6(reducao / 100 * cheio));
}

// The own ICMS of a unit of the returned exit. The date of the exit, not of the return, chooses
// the rule, so a return in 2021 of a sale in 2020 still goes by the older one, which doesn't use
// the price.
double ICMSDaSaidaDevolvida(const TnClientDataSet &item, double preco)
{
    const auto valor = [&](const char *coluna) { return item[coluna].AsFloat(); };
    if (YearOf(item["DATALCTOFISSAI"].AsDateTime()) >= 2021)
        return ICMSNaOperacao(valor("ALIQICMS"), preco, valor("SAIDA_REDUCAOBCICMSEFETIVO"));
    // Amounts are per converted unit: 2 boxes with a factor of 12 count as 24.
    const double quantidade = valor("SAIDA_QUANTIDADE") * Fator(item["SAIDA_FATOR"]);
    if (valor("SAIDA_VALORICMSEFETIVO") > 0)
        return Round6(Dividir(valor("SAIDA_VALORICMSEFETIVO"), quantidade));
    // Without an effective ICMS the rate is applied to the net value: 200 less 20 over 10 units is
    // 18, and 18 % of that is 3.24.
    return Round6(Dividir(valor("SAIDA_VALORTOTAL") - valor("SAIDA_VALORDESCONTO"), quantidade) * valor("ALIQICMS") / 100);
}

}

EnMotivoNaoConfigurado::EnMotivoNaoConfigurado()
    : Exception("Não foram localizados dados suficientes para geração dos registros C180 A C186. É possível alimentar os dados necessários "
                "por meio da rotina \"Manutenção GNRE / Motivo\" localizada no menu Impostos / Estaduais /ICMS/Subst. "
                "Tributária/Ressarcimento ou Complemento do ICMS Retido por ST. Favor verificar.")
{}

// Builds the columns of the sums. AcumularLinha composes the same names from record and column, so
// a change in one place needs the other.
TnFisRepositorioRessarcComplemRS::TnFisRepositorioRessarcComplemRS(const TnParamRessarcComplemRS &parametros) : FParams(parametros)
{
    QStringList colunas = {"C181_" + EstoqueProprio + DaSaida, "C185_" + EstoqueProprio};
    for (const QString registro : {"C181", "C185"}) {
        colunas << registro + "_QUANT_CONV" << "VL_CREDITO_ICMS_OP_MOT_Parte" + registro;
        for (const auto &[unitario, soma] : Somas)
            colunas << registro + "_" + unitario;
    }
    for (const QString &coluna : Colunas1250)
        colunas << coluna + "_MOT";
    FCdsValoresAcumulados.AddField(Motivo, ftString, 5);
    for (const QString &coluna : colunas)
        FCdsValoresAcumulados.AddField(coluna, ftFloat).DisplayFormat = "#,##0.000000";
    // The fields have been added above, so there are no columns to hand over, just the motive as
    // key.
    CriarColunas(FCdsValoresAcumulados, {}, Motivo);
}

// Prepares a load, computed or read. The datasets stay the caller's and just their addresses are
// kept. They aren't emptied here, and Gerar adds to what they hold.
void TnFisRepositorioRessarcComplemRS::Comecar(TnClientDataSet &c180, TnClientDataSet &c181, TnClientDataSet &c185, TnClientDataSet &c186,
                                               TnClientDataSet *c170)
{
    FCdsC180 = &c180, FCdsC181 = &c181, FCdsC185 = &c185, FCdsC186 = &c186, FCdsC170 = c170;
    // Stays false until the load has come to its end; GravarRegistros refuses to work before that.
    carregado = false;
    FCdsValoresAcumulados.EmptyDataSet();
}

void TnFisRepositorioRessarcComplemRS::Processar(TnClientDataSet &c180, TnClientDataSet &c181, TnClientDataSet &c185, TnClientDataSet &c186,
                                                 TnClientDataSet *c170)
{
    Comecar(c180, c181, c185, c186, c170);
    // Frees both on every way out, exceptions included. The processor goes first because it holds
    // a reference to the provider.
    const auto liberar = qScopeGuard([this] { FProcC185.reset(), FProvedorDados.reset(); });
    FProvedorDados = std::make_unique<TnProvedorDados>(FParams.CodigoEmpresa, FParams.CodigoEstab, c180, c186);
    FProcC185 = std::make_unique<TnProcessadorValoresC185>(*FProvedorDados);
    // Must come before the calculations, which stop at the first item without a motive.
    ListarSemMotivo();
    CarregarCdsC180();
    CarregarCdsC185(); // before the returns, which look their exits up
    CarregarCdsC181();
    CarregarCdsC186();
    // After the returns, since these can have stock values computed too and so add to the log.
    SalvarLogC185();
    carregado = true;
}

// Collects what IniciarComMotivo would throw on, without throwing. It goes over the datasets of
// the provider that the calculation uses afterwards, so the month isn't queried twice.
void TnFisRepositorioRessarcComplemRS::ListarSemMotivo()
{
    FItensSemMotivo.clear();
    for (const auto &[lado, chave, itens] : {std::tuple{"Saída", "CHAVELCTOFISSAI", &FProvedorDados->CarregarCdsC185Banco(FParams.Compet)},
                                             {"Entrada", "CHAVELCTOFISENT", &FProvedorDados->CarregarCdsC181Banco(FParams.Compet)}})
        itens->ForEach([&] {
            const auto texto = [&](const char *coluna) { return (*itens)[coluna].AsString(); };
            if (texto("CODMOTIVORESTCOMPLSPED").isEmpty()) // the registry of motives takes the entry's key
                FItensSemMotivo << QString("%1 %2 (lançamento %3), item %4: %5 não tem motivo")
                                       .arg(lado, texto("NUMERONF"), texto(chave), texto("SEQ"), texto("DESCRPRODUTO"));
        });
}

void TnFisRepositorioRessarcComplemRS::SalvarLogC185()
{
    Etapa("Gerando log C185");
    FProvedorDados->SalvarLog();
}

void TnFisRepositorioRessarcComplemRS::Etapa(const QString &texto, int total) const
{
    // Progress is optional; without it the load runs silently.
    if (FParams.Progresso)
        FParams.Progresso->ConfigurarProgressoTotal(0, total, texto);
}

// Adds one row to destino for each row of origem. The callback reads the current row of origem and
// writes the open row of destino, so it must neither move origem nor post destino.
void TnFisRepositorioRessarcComplemRS::Gerar(const QString &texto, TnClientDataSet &origem, TnClientDataSet &destino,
                                             const std::function<void()> &preencher) const
{
    Etapa(texto, origem.RecordCount());
    const TnSemControles semControles(destino);
    for (origem.First(); !origem.Eof(); origem.Next()) {
        TnEdicao edicao(destino, TnEdicao::Nova);
        preencher();
        // Reached only if the callback succeeded: an exception leaves the loop before a
        // half-filled row is posted.
        edicao.Post();
        if (FParams.Progresso)
            FParams.Progresso->IncProgressoTotal();
    }
    destino.First();
}

// Gives an entry's row its item number in C170 and marks that item as having produced such a
// record. Without a C170 dataset or a matching item the number stays empty. FindKey needs that
// dataset indexed by entry and sequence.
void TnFisRepositorioRessarcComplemRS::LigarAoC170(TnClientDataSet &linha) const
{
    if (!FCdsC170 || !FCdsC170->FindKey({linha["CHAVELCTOFIS"].AsInteger(), linha["SEQ_PRODUTO"].AsInteger()}))
        return;
    linha["NUM_ITEM"] = (*FCdsC170)["C170_NUM_ITEM"];
    TnEdicao edicao(*FCdsC170);
    (*FCdsC170)["GEROUC18X"] = 1;
    edicao.Post();
}

void TnFisRepositorioRessarcComplemRS::CarregarCdsC180()
{
    TnClientDataSet &calculadas = FProvedorDados->CarregarCdsC180(FParams.Compet);
    Gerar("C180", calculadas, *FCdsC180, [&] {
        // The copy brings the entry's key and sequence, by which LigarAoC170 then searches.
        SincronizeDataSetValues(calculadas, *FCdsC180);
        LigarAoC170(*FCdsC180);
    });
}

// The rows come computed from the provider. Like those of C180 they aren't checked for required
// values or added to the sums.
void TnFisRepositorioRessarcComplemRS::CarregarCdsC186()
{
    TnClientDataSet &calculadas = FProvedorDados->CarregarCdsC186(FParams.Compet);
    Gerar("C186", calculadas, *FCdsC186, [&] { SincronizeDataSetValues(calculadas, *FCdsC186); });
}

void TnFisRepositorioRessarcComplemRS::CarregarCdsC185()
{
    Etapa("Obtendo dados do banco para geração dos registros C185");
    TnClientDataSet itens;
    // A cursor of its own keeps the loop's place, even if the processor moves about in the
    // provider's dataset during Exec.
    itens.CloneCursor(FProvedorDados->CarregarCdsC185Banco(FParams.Compet));
    Gerar("C185", itens, *FCdsC185, [&] {
        CalcularC185(itens, *FCdsC185);
        VerificarObrigatorios(*FCdsC185);
        AcumularLinha(*FCdsC185);
    });
}

// Fills an exit's row. The first three characters of the motive, "RS1" of "RS100", decide which
// values it gets; a column that its group doesn't use stays unset and counts as 0 in the sums.
void TnFisRepositorioRessarcComplemRS::CalcularC185(const TnClientDataSet &item, TnClientDataSet &linha)
{
    Identificar(linha, "C185", true, item);
    const QString cfop = item["CODIGOCFOP"].AsString().left(4), motivo = IniciarComMotivo(linha, item), grupo = motivo.left(3);
    const double preco = PrecoUnitario(item, {}, QuantidadeConvertida(item)), fcp = item["VALORMEDIOFCP"].AsFloat();
    linha["CST_ICMS"] = PreencherEsquerda(item["CODIGOSITUACAOTRIBUT"].AsString(), 3);
    linha["CFOP"] = VarToIntDef(cfop);
    linha["VL_UNIT_CONV"] = preco;
    // This group gets quantity and price but no tax values, so its stock isn't looked up.
    if (grupo == "RS0")
        return;

    double operacao = 0;
    // For RS2 the column stays unset and operacao 0, so nothing is set against the stock's tax
    // further down.
    if (grupo != "RS2")
        linha[NaOperacao] = operacao = ICMSNaOperacao(item["ALIQICMS"].AsFloat(), preco, item["REDUCAOBCICMSEFETIVO"].AsFloat());
    const auto [proprio, retido] = FProcC185->Exec(item["CHAVELCTOFISSAI"].AsInteger(), item["SEQ"].AsInteger());
    // Goods that were lost give back only their ST.
    const double semDireito = cfop == "5927" && UmDe(motivo, {"RS211", "RS212", "RS215"}) ? proprio : 0;
    // RS1 and RS3 leave the column unset, while the others get an explicit 0 unless the goods were
    // lost.
    if (!UmDe(grupo, {"RS1", "RS3"}))
        linha["VL_UNIT_ICMS_OP_CONV"] = semDireito;
    linha[EstoqueProprio] = proprio;
    linha[EstoqueST] = retido;
    linha["VL_UNIT_FCP_ICMS_ST_ESTOQUE_CONV"] = fcp;
    // With 10 of own ICMS and 5 of ST in stock and 12 in the operation, RS100 gives back 3. RS2
    // gives back the whole 15, or the 5 of ST alone where semDireito is 10.
    if (motivo == "RS100" || grupo == "RS2")
        linha[Restituicao] = Round6(proprio + retido - (grupo == "RS2" ? semDireito : operacao));
    if (grupo != "RS3")
        linha[RestituicaoFCP] = fcp;
    // The reverse case: 20 in the operation against 15 in stock leaves 5 to be paid. The result
    // isn't cut off at 0; VerificarObrigatorios reports a negative one for RS3.
    if (!UmDe(grupo, {"RS1", "RS2"})) {
        linha[Complemento] = Round6(operacao - proprio - retido);
        linha[ComplementoFCP] = fcp;
    }
}

void TnFisRepositorioRessarcComplemRS::CarregarCdsC181()
{
    Etapa("Obtendo dados do banco para geração dos registros C181");
    TnClientDataSet saidas, itens;
    saidas.CloneCursor(*FCdsC185);
    // NUM_ITEM is text in C185, so CalcularC181 has to search with the sequence as text.
    saidas.SetIndexFieldNames("CHAVELCTOFIS;NUM_ITEM");
    itens.CloneCursor(FProvedorDados->CarregarCdsC181Banco(FParams.Compet));
    Gerar("C181", itens, *FCdsC181, [&] {
        CalcularC181(itens, *FCdsC181, saidas);
        VerificarObrigatorios(*FCdsC181);
        AcumularLinha(*FCdsC181);
    });
}

// Fills the row of a return, which takes back what its exit claimed or owed. The exit's price and
// stock values come from this month's C185 if it is there, which keeps the two records in
// agreement, and are otherwise worked out from the query's columns and the processor.
void TnFisRepositorioRessarcComplemRS::CalcularC181(const TnClientDataSet &item, TnClientDataSet &linha, TnClientDataSet &saidas)
{
    Identificar(linha, "C181", false, item);
    const QString motivo = IniciarComMotivo(linha, item), grupo = motivo.left(3);
    LigarAoC170(linha);
    IdentificarSaidaDevolvida(linha, item);

    // References to the row's own fields: the calculations below read from them what one of the
    // branches has just written. If none did, they count as 0.
    TField &preco = linha["VL_UNIT_CONV_SAIDA"], &proprio = linha[EstoqueProprio + DaSaida], &retido = linha[EstoqueST + DaSaida];
    if (const TField &chave = item["SAIDA_CHAVELCTOFISSAI"], &seq = item["SAIDA_SEQ"]; seq.IsNull()) {
        // Nothing says which exit it was.
    } else if (saidas.FindKey({chave.Value(), seq.AsString()})) {
        preco = saidas["VL_UNIT_CONV"];
        proprio = saidas[EstoqueProprio];
        retido = saidas[EstoqueST];
    } else {
        preco = PrecoUnitario(item, "SAIDA_", item["SAIDA_QUANT_CONV"].AsFloat());
        // An exit of group RS0 has no stock values in C185 either, so the return's stay empty
        // whichever month the exit lies in.
        if (!item["SAIDA_CODMOTIVORESTCOMPLSPED"].AsString().startsWith("RS0")) {
            const TnValoresC185 valores = FProcC185->Exec(chave.AsInteger(), seq.AsInteger());
            proprio = valores.ValorOP;
            retido = valores.ValorST;
        }
    }
    const double fcp = item["SAIDA_VALORMEDIOFCP"].AsFloat(), estoque = proprio.AsFloat() + retido.AsFloat();
    linha["VL_UNIT_FCP_ICMS_ST_ESTOQUE_CONV_SAIDA"] = fcp;
    // A return of this group shows the exit's stock values but neither restitution nor complement.
    if (grupo == "RS5")
        return;

    const double operacao = ICMSDaSaidaDevolvida(item, preco.AsFloat());
    linha[NaOperacao + DaSaida] = operacao;
    if (!UmDe(grupo, {"RS6", "RS8"}))
        linha["VL_UNIT_ICMS_OP_CONV_SAIDA"] = 0;
    // Undoes a complement: an exit with 20 in the operation and 15 in stock owed 5, and its return
    // gives these 5 back.
    if (!UmDe(grupo, {"RS6", "RS7"})) {
        linha[Restituicao] = Round6(operacao - estoque);
        linha[RestituicaoFCP] = fcp;
    }
    // Undoes a restitution: RS600 with 15 in stock and 12 in the operation repays the 3 of RS100.
    // RS7 repays the full 15, as RS2 had received it.
    if (motivo == "RS600" || grupo == "RS7")
        linha[Complemento] = Round6(estoque - (grupo == "RS7" ? 0 : operacao));
    if (grupo != "RS8")
        linha[ComplementoFCP] = fcp;
}

void TnFisRepositorioRessarcComplemRS::VerificarObrigatorios(TnClientDataSet &linha)
{
    static const QString proprio = EstoqueProprio + DaSaida, retido = EstoqueST + DaSaida, operacao = NaOperacao + DaSaida;
    // The key is the record and the motive's group. A pair that isn't listed, such as C185 with
    // RS0, requires nothing.
    static const std::map<QString, QStringList> exigidos = {
        {"C185 RS1", {NaOperacao, EstoqueProprio, EstoqueST, Restituicao}},
        {"C185 RS2", {EstoqueProprio, EstoqueST, Restituicao}},
        {"C185 RS3", {NaOperacao, EstoqueProprio, EstoqueST, Complemento}},
        {"C181 RS5", {proprio, retido}},
        {"C181 RS6", {proprio, retido, operacao, Complemento}},
        {"C181 RS7", {proprio, retido, Complemento}},
        {"C181 RS8", {proprio, retido, operacao, Restituicao}},
    };
    const QString registro = linha["REG"].AsString();
    if (const auto colunas = exigidos.find(registro + " " + linha[Motivo].AsString().left(3)); colunas != exigidos.end())
        for (const QString &coluna : colunas->second)
            VerificarGerarAvisoCampoObrigatorioSemValor(registro, linha[coluna]);
}

// Null and 0 count as undetermined, and a negative value gets a message of its own. Neither stops
// the load. The row must be open for editing, as it is within Gerar.
void TnFisRepositorioRessarcComplemRS::VerificarGerarAvisoCampoObrigatorioSemValor(const QString &registro, const TField &campo)
{
    if (campo.AsFloat() > 0)
        return;
    const QString aviso =
        QString(campo.AsFloat() < 0 ? "Registro %1: o campo obrigatório \"%2\" tem valor negativo no período; confira o motivo dos itens"
                                    : "Registro %1: não foi possível determinar valor do campo obrigatório \"%2\" para o período")
            .arg(registro, campo.FieldName);
    // A message names record and column but no item, so one is enough for all the rows concerned.
    if (!FAvisos.contains(aviso))
        FAvisos << aviso;
    // The list is split and compared by whole names, because one column's name can be the
    // beginning of another's, like VL_UNIT_CONV and VL_UNIT_CONV_SAIDA.
    if (TField *lista = campo.DataSet().FindField("ColunasObrigatorias"); lista && !lista->AsString().split(';').contains(campo.FieldName))
        *lista = QString(lista->AsString() + campo.FieldName + ";");
    GravarSeExiste(campo.DataSet(), "TemColunasObrigSemValor", "Sim");
}

// Adds a row of C185 or C181 to the sums of its motive. Columns that begin with the record add up
// plain unit values and quantities; those with "_MOT" add amounts, unit value times quantity. A
// restitution of 1.5 on 10 units adds 1.5 to the one and 15 to the other.
void TnFisRepositorioRessarcComplemRS::AcumularLinha(const TnClientDataSet &linha)
{
    const QString registro = linha["REG"].AsString(), motivo = linha[Motivo].AsString();
    const bool saida = registro == "C185";
    const QString estoque = saida ? EstoqueProprio : EstoqueProprio + DaSaida;
    const double quantidade = linha["QUANT_CONV"].AsFloat(), proprio = linha[estoque].AsFloat();
    std::vector<std::pair<QString, double>> valores = {{registro + "_" + estoque, proprio},
                                                       {registro + "_QUANT_CONV", quantidade},
                                                       {"VL_CREDITO_ICMS_OP_MOT_Parte" + registro, proprio * quantidade}};
    // The credit of a motive counts groups RS0 to RS3 from exits and RS5 to RS8 from returns. The
    // "Parte" column above takes the amount whatever the group.
    if (saida ? UmDe(motivo.left(3), {"RS0", "RS1", "RS2", "RS3"}) : UmDe(motivo.left(3), {"RS5", "RS6", "RS7", "RS8"}))
        valores.emplace_back("VL_CREDITO_ICMS_OP_MOT", proprio * quantidade);
    for (const auto &[unitario, soma] : Somas) {
        valores.emplace_back(registro + "_" + unitario, linha[unitario].AsFloat());
        valores.emplace_back(soma + "_MOT", linha[unitario].AsFloat() * quantidade);
    }
    Acumular(motivo, valores);
}

// Adds the values to the motive's row, which is created at its first use. A sum that is still null
// reads as 0.
void TnFisRepositorioRessarcComplemRS::Acumular(const QString &motivo, const std::vector<std::pair<QString, double>> &valores)
{
    TnClientDataSet &somas = FCdsValoresAcumulados;
    // A stored item may have lost its motive. Such rows meet under a null key, which is both
    // searched for and written.
    const Variant chave = motivo.isEmpty() ? Variant() : motivo;
    TnEdicao edicao(somas, LinhaDaChave(somas, {chave}));
    somas[Motivo] = chave;
    for (const auto &[coluna, valor] : valores)
        somas[coluna] = somas[coluna].AsFloat() + valor;
    edicao.Post();
}

// Needs the sums of a finished load or of AbrirValoresAcumulados. The single row of 1250 stays
// open while the loop writes 1255 and adds to it, and starts from 0, so a month without motives
// still gets one.
void TnFisRepositorioRessarcComplemRS::CarregarCds125X(TnClientDataSet &r1250, TnClientDataSet &r1255)
{
    TnEdicao edicao(r1250, TnEdicao::Nova);
    r1250["REG"] = "1250";
    for (const QString &coluna : Colunas1250)
        r1250[coluna] = 0;
    Gerar("Gerando dados 1250 e 1255", FCdsValoresAcumulados, r1255, [&] {
        r1255["REG"] = "1255";
        r1255[Motivo] = FCdsValoresAcumulados[Motivo];
        for (const QString &coluna : Colunas1250) {
            // Rounded before it is added, so that 1250 equals the sum of the amounts shown in 1255
            // rather than a rounded sum of unrounded ones.
            const double valor = RoundValor(FCdsValoresAcumulados[coluna + "_MOT"].AsFloat());
            r1255[coluna + "_MOT"] = valor;
            r1250[coluna] = RoundValor(r1250[coluna].AsFloat() + valor);
        }
    });
    edicao.Post();
}

// Sets complements against restitutions for the whole month and keeps the credit of RS2 less RS7
// apart. Returns enter with the opposite effect of their exits: RS6 raises the debt and RS8 lowers
// it.
void TnFisRepositorioRessarcComplemRS::CarregarTotalizadores(TnClientDataSet &totais, TnClientDataSet &r1255)
{
    double devido = 0, credito = 0;
    r1255.SetIndexFieldNames(Motivo);
    r1255.ForEach([&] {
        const QString grupo = r1255[Motivo].AsString().left(3);
        const double complemento = r1255["VL_ICMS_ST_COMPL_MOT"].AsFloat(), restituicao = r1255["VL_ICMS_ST_REST_MOT"].AsFloat();
        devido += UmDe(grupo, {"RS3", "RS6"}) ? complemento : UmDe(grupo, {"RS1", "RS8"}) ? -restituicao : 0;
        credito += grupo == "RS2" ? restituicao : grupo == "RS7" ? -complemento : 0;
    });
    TnEdicao edicao(totais, TnEdicao::Nova);
    // At most one of the first two is above 0: complements of 100 against restitutions of 130
    // leave 0 to pay and 30 to get back. A negative credit is shown as 0.
    totais["VALOR_COMPLEMENTAR"] = Round6(std::max(0.0, devido));
    totais["VALOR_RESTITUIR"] = Round6(std::max(0.0, -devido));
    totais["VALOR_TOTAL_CREDITO"] = Round6(std::max(0.0, credito));
    edicao.Post();
}

// Company, establishment and month make the name, as in valores_acumulados_icms_1_2_032024.txt, so
// a later save for the same three goes to the same file.
QString TnFisRepositorioRessarcComplemRS::ArquivoDeValores() const
{
    return QDir::temp().filePath(QString("valores_acumulados_icms_%1_%2_%3.txt")
                                     .arg(FParams.CodigoEmpresa)
                                     .arg(FParams.CodigoEstab)
                                     .arg(FormatDateTime("mmyyyy", FParams.Compet)));
}

void TnFisRepositorioRessarcComplemRS::GravarValoresAcumulados() { SalvarCDS(FCdsValoresAcumulados, ArquivoDeValores()); }

void TnFisRepositorioRessarcComplemRS::AbrirValoresAcumulados()
{
    SubstituirCDS(*LerCDS(ArquivoDeValores()), FCdsValoresAcumulados);
    // Set anew after the contents were replaced, so that record 1255 comes out in the order of the
    // motives.
    FCdsValoresAcumulados.SetIndexFieldNames(Motivo);
}

// QFile::remove just answers false if the file isn't there, so this can be called without a save
// before it.
void TnFisRepositorioRessarcComplemRS::LimparValoresAcumulados() { QFile::remove(ArquivoDeValores()); }

// For each product the rows of its first inventory day in the month before, counting those of
// inventory motive 6. For March, a product counted on 1 and 28 February comes with the 1st; one
// without such an inventory is missing from the result.
std::unique_ptr<TnClientDataSet> TnFisRepositorioRessarcComplemRS::GetCdsLctoInvPeriodoAnt() const
{
    const TDateTime mes = IncMonth(FParams.Compet, -1);
    return ExecutarSQL("select CODIGOPRODUTO, QTDEESTOQUE, VALORMEDIOICMS from LCTOINV "
                       "where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and MOTIVOINVENTARIO = 6 "
                       "and DATAINVENT = (select min(I.DATAINVENT) from LCTOINV I where I.CODIGOEMPRESA = LCTOINV.CODIGOEMPRESA "
                       "and I.CODIGOESTAB = LCTOINV.CODIGOESTAB and I.CODIGOPRODUTO = LCTOINV.CODIGOPRODUTO and I.MOTIVOINVENTARIO = 6 "
                       "and I.DATAINVENT between :DE and :ATE)",
                       {FParams.CodigoEmpresa, FParams.CodigoEstab, StartOfTheMonth(mes), EndOfTheMonth(mes).Data()});
}

}
