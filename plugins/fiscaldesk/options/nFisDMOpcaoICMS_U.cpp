/*
 * Turns the columns that each state's control reports into a registry of ICMS options and
 * registers it with the package. DeclararOpcoesICMS walks the states, Declarar composes the key,
 * the fields and the query, and Propriedades settles the label, default and editor of a field from
 * the constant tables. Those tables are matched by exact upper-case names, so Declarar raises the
 * names to upper case before it asks. The registries share the module class TnFisDMOpcao, which
 * finds its date and tax columns by their names; a change to the naming or to the order of the key
 * reaches into that class too.
 */
#include "nFisDMOpcaoICMS_U.h"
#include "nClasses.h"
#include "nFisDMOpcao_U.h"
#include "nSQLTexto.h"
#include "nUtilICMS_U.h"

using nUtilGetters_U::TnColuna;

namespace nFisDMOpcaoICMS_U {

namespace {

/// "%1" stands for the state.
constexpr struct {
    // Coluna must be written in upper case, as the comparison in Descrever is case-sensitive.
    const char *Coluna, *Rotulo;
    // True gives the field the yes/no editor even if the type of its column is not ftBoolean. Rows
    // that leave it out keep false.
    bool SimNao = false; ///< though its getter answers a text
} Rotulos[] = {
    {"ALIQFUNDED", "Alíquota do FUNDED"},
    {"ALIQFUNDEIC", "Alíquota do FUNDEIC"},
    {"ANEXOI", "Anexo I"},
    {"ANTECIPACAOTRIB", "Antecipação Parcial"},
    {"APURAADRCST", "Apura ADRC-ST"},
    {"APURACAOCIAPC", "Apuração do CIAP"},
    {"APURAFETHAB", "Apura FETHAB", true},
    {"APURAPRODEIC", "Apura PRODEIC", true},
    {"APURARDRCST", "Apuração da DRCST"},
    {"APURAREF", "Apura REF"},
    {"APURARFDI", "Apura FDI"},
    {"APURARPRODEC", "Apura PRODEC"},
    {"ATIVIDADEECONOMICA", "Atividade Econômica"},
    {"AUTORIZACAOCREDITOREF", "Autorização de Crédito do REF"},
    {"BENEFPRODEPE", "Benefício do PRODEPE"},
    {"CALCULAICMSPARCELAS", "Calcula o ICMS em Parcelas"},
    {"CALCULOESTOQUE", "Cálculo do Estoque"},
    {"CENTRODISTRIBUICAO", "Centro de Distribuição"},
    {"CLASSEPERCICMSINCENTIVO", "Classe do DESENVOLVE"},
    {"CLASSIFVCTODIFA", "Vencimento do Diferencial"},
    {"CLASSIFVCTOSUBTRIBUT", "Vencimento da Substituição"},
    {"CODIGOMOEDAFETHAB", "Moeda do FETHAB"},
    {"CODIGOPERCDESCANTEC", "Código do Desconto por Antecipação"},
    {"CODIGOTABCTBFIS", "Tabela Contábil"},
    {"CODIGOTABELACTBFISESTFISCAL", "Tabela Contábil da Estimativa"},
    {"CODIGOTRANSMISSOR", "Código do Transmissor"},
    {"CONSOLIDACAOAUTOMATICA", "Consolidação Automática"},
    {"CONTRIBUINTEICMS", "Contribuinte do ICMS"},
    {"CONTROLEINVENTARIO", "Controle do Inventário"},
    {"CRITERIOAPURACAO", "Critério de Apuração"},
    {"DATACADASTROSEFAZ", "Cadastro na SEFAZ"},
    {"DATAFIMDESENV", "Fim do DESENVOLVE"},
    {"DECLARACAOCOMB", "Declaração de Combustíveis"},
    {"DETALHAOUTROSIMPOSTOS", "Detalha Outros Impostos"},
    {"ENTREGACSDMA", "Entrega a CS-DMA"},
    {"ESCRITACONTABIL", "Escrita Contábil"},
    {"ESCRITCENTRALIZADA", "Escrituração Centralizada"},
    {"ESTABPRINCIPALESTADO", "Principal no Estado"},
    {"ESTABUNICONACIONAL", "Único no País"},
    {"ESTIMATIVAFISCAL", "Estimativa Fiscal", true},
    {"ESTORNOCREDITO", "Estorno de Crédito"},
    {"FORMALCTOANEXOV", "Lançamento do Anexo V"},
    {"FORMALCTOANEXOXIVXV", "Lançamento dos Anexos XIV e XV"},
    {"FRACIONARICMSDEZ", "Fraciona o ICMS de Dezembro"},
    {"GERANFG", "Gera NFG"},
    {"GERARDETREGE116PORNF", "Registro E116"},
    {"GERASISCRED", "Gera SISCRED"},
    {"INFORMAITENS", "Informa Itens"},
    {"INFORMATIVOFISCAL", "Informativo Fiscal"},
    {"INSCRCENTRALIZADA", "Inscrição Centralizada"},
    {"LEI5005", "Lei 5.005"},
    {"MEDIDORENERGIA", "Medidor de Energia"},
    {"NUMEROACORDOICMSFRAC", "Acordo do Fracionamento"},
    {"OBSERVOPCAOICMS%1", "Observação"},
    {"OPTANTEROT", "Optante do ROT"},
    {"PERCENTUALDESCONTO", "Percentual do Desconto"},
    {"PERCENTUALFDI", "Percentual do FDI"},
    {"PERIODOAPUCIAP", "Período do CIAP"},
    {"PERIODOAPUICMS%1", "Período de Apuração"},
    {"PORTEEMPRESA", "Porte da Empresa"},
    {"REGIMEAPURACAO", "Regime de Apuração"},
    {"REGIMEESPECIAL", "Regime Especial"},
    {"REGIMEESPFISCALIZACAO", "Regime Especial de Fiscalização"},
    {"REGIMERECOLHIMENTO", "Regime de Recolhimento"},
    {"REGRACAIXABANCOINICIO", "Regra de Caixa e Bancos"},
    {"REGRAOUTRASRECEITAS", "Regra das Outras Receitas"},
    {"REGRAQTDEFUNC", "Regra da Quantidade de Funcionários"},
    {"REGRAQTDFUNCATIV", "Regra da Quantidade de Funcionários"},
    {"REGRAQTDFUNCFIMPERIODO", "Regra dos Funcionários no Fim"},
    {"REGRAQTDFUNCINIPERIODO", "Regra dos Funcionários no Início"},
    {"REGRATOTALFOLHAFUNC", "Regra do Total da Folha"},
    {"SUBSTITUTOSAIDAS", "Substituto nas Saídas"},
    {"SUBSTITUTOTRIBUTARIO", "Substituto Tributário"},
    {"TIPOAPURACAO", "Tipo de Apuração"},
    {"TIPOCONTRIBUINTE", "Tipo de Contribuinte"},
    {"TIPOESCRITA", "Tipo de Escrita"},
    {"TIPOESCRITURACAO", "Tipo de Escrituração"},
    {"TIPOESTABELECIMENTO", "Tipo de Estabelecimento"},
    {"TIPOREAVERIMPOSTO", "Forma de Reaver o Imposto"},
    {"TIPOSUBTRIBUT", "Substituição Tributária"},
    {"TIPOTRIBUTACAO", "Tipo de Tributação"},
    {"UNIDADEAPURACAOFACS", "Unidade de Apuração do FACS"},
    {"UTILIZADESCONTO", "Utiliza Desconto"},
    {"VALORDESCONTO", "Valor do Desconto"},
    {"VALORESTIMATIVAFISCAL", "Valor da Estimativa"},
    {"VALORMENSALESTFISCAL", "Valor Mensal da Estimativa"},
    {"VENCIMENTOFDI", "Vencimento do FDI"},
};

/// Columns that end in the name of a tax or fund. Most of these go by their initials.
using TnNome = std::pair<const char *, const char *>;
// The start of the column and the start of its label. None of the three begins another, so their
// order does not matter.
constexpr TnNome PorImposto[] = {{"CODIGOIMPOSTO", "Imposto"}, {"VARIACAOIMPOSTO", "Variação"}, {"CODIGOTABCTB", "Tabela Contábil"}};
// Compared with the whole rest of the name, so DIFA and FUNCEPDIFA do not get in each other's way.
// An ending that is absent here is shown as it stands.
constexpr TnNome Impostos[] = {
    {"DEC15992018", "Decreto 1.599/2018"},
    {"DEC7512016", "Decreto 751/2016"},
    {"DESENV", "DESENVOLVE"},
    {"DIFA", "Diferencial de Alíquota"},
    {"FCPST", "FCP-ST"},
    {"FUNCEPDIFA", "FUNCEP do Diferencial"},
    {"FUNCEPICMS", "FUNCEP do ICMS"},
    {"FUNDOPOB", "Fundo de Pobreza"},
    {"ICMSIMP", "ICMS Importação"},
    {"ICMSSTFECP", "FECP-ST"},
    {"IMPORTACAO", "Importação"},
    {"RECALIQ", "Recomposição de Alíquota"},
    {"RECEFETIVO", "Recolhimento Efetivo"},
    {"STFRETE", "ST do Frete"},
    {"SUBTRIBUT", "Substituição Tributária"},
    {"VARIAALIQ", "Variação de Alíquota"},
};

/// Its label, and whether it is a yes or no.
std::pair<QString, bool> Descrever(const QString &coluna, const QString &estado)
{
    // Whole names go before prefixes: CODIGOTABCTBFIS also starts with CODIGOTABCTB and would
    // otherwise be labelled "Tabela Contábil FIS". For the state RO the row OBSERVOPCAOICMS%1 is
    // compared as OBSERVOPCAOICMSRO.
    for (const auto &um : Rotulos)
        if (coluna == QString(um.Coluna).replace("%1", estado))
            return {um.Rotulo, um.SimNao};
    for (const auto &[prefixo, rotulo] : PorImposto)
        if (coluna.startsWith(prefixo)) {
            // CODIGOIMPOSTODIFA leaves DIFA and becomes "Imposto Diferencial de Alíquota";
            // CODIGOIMPOSTOICMS leaves ICMS, which has no row, and becomes "Imposto ICMS".
            const QString sigla = coluna.mid(qstrlen(prefixo));
            const auto imposto = std::ranges::find_if(Impostos, [&](const TnNome &nome) { return sigla == nome.first; });
            return {rotulo + (" " + (imposto == std::end(Impostos) ? sigla : imposto->second)), false};
        }
    // A column without a row keeps its own name as label. The test of all the states fails on such
    // a label, so a new column of a cache needs a row in Rotulos or one of the known prefixes.
    return {coluna, false};
}

/// What the numbers of a column mean; in one state only, where it is named.
constexpr struct {
    // Valores holds pairs "text=number" parted by semicolons. An empty Estado applies to every
    // state; TIPOESTABELECIMENTO has its choices in RS only and stays a plain field elsewhere.
    const char *Coluna, *Valores, *Estado = "";
} Escolhas[] = {
    {"APURARDRCST", "Por Filial=1;Consolidada=2"},
    {"GERARDETREGE116PORNF", "Por Período=0;Por Nota=1"},
    {"PERIODOAPUICMS%1", "Decendial=1;Quinzenal=2;Mensal=3"},
    {"TIPOESTABELECIMENTO", "Independente=1;Centralizado=2;Centralizador=3", "RS"},
    {"TIPOSUBTRIBUT", "Não se Aplica=0;Substituto=1;Substituído=2"},
};

// The default is an expression, hence the inner quotes: true gives '1', the value that the search
// for a competing regime also compares APURA columns with.
TnPropriedades SimNao(const QString &rotulo, bool padrao)
{
    return {{"Dicionario", "DICSIMNAO"}, {"DisplayLabel", rotulo}, {"DefaultExpression", padrao ? "'1'" : "'0'"}};
}

// A yes/no field is finished at once and starts as no, so a default that the column brings is not
// used for it. The other fields gather their properties step by step.
TnPropriedades Propriedades(const QString &nome, const TnColuna &coluna, const QString &estado)
{
    const auto [rotulo, simNao] = Descrever(nome, estado);
    if (simNao || coluna.Tipo == ftBoolean)
        return SimNao(rotulo, false);
    TnPropriedades propriedades{{"DisplayLabel", rotulo}};
    // A null default leaves the property out altogether. Any other goes through ValorParaSQL,
    // because the property takes an expression and not a bare value.
    if (!coluna.Padrao.IsNull())
        propriedades.push_back({"DefaultExpression", ValorParaSQL(coluna.Padrao)});
    // Amounts and percentages alike get two decimals, so 0 shows as 0.00, and thousands are
    // grouped.
    if (coluna.Tipo == ftFloat)
        propriedades.push_back({"DisplayFormat", "#,##0.00"});
    // The prefix is enough here: it catches OBSERVOPCAOICMS with any state behind it.
    if (nome.startsWith("OBSERV"))
        propriedades.push_back({"TipoControle", "ntcMemo"});
    // PERIODOAPUICMS%1 matches PERIODOAPUICMSRO only while the registry of RO is declared. Each
    // column has at most one row, so the combo box is not added twice.
    for (const auto &escolha : Escolhas)
        if (nome == QString(escolha.Coluna).replace("%1", estado) && (!*escolha.Estado || estado == escolha.Estado)) {
            // The labels have accents, hence UTF-8. "Decendial=1;Quinzenal=2;Mensal=3" gives three
            // entries, each still holding its text and its number together.
            VariantList valores;
            for (const QString &valor : QString::fromUtf8(escolha.Valores).split(u';'))
                valores.push_back(valor);
            propriedades.insert(propriedades.end(), {{"TipoControle", "ntcComboBox"}, {"NomesValores", valores}});
        }
    return propriedades;
}

// The class name takes sigla as it is given, while table and columns take it in upper case. The
// date must stay last in the key, since TnFisDMOpcao reads the last key column as the date of the
// option and derives the APURA column from it.
void Declarar(TnPacote &pacote, const QString &sigla, const QString &nomeEstado, const std::vector<TnColuna> &colunas)
{
    // For RO these are DATAICMSRO and APURAICMSRO, and the table below is OPCAOICMSRO.
    const QString estado = sigla.toUpper(), data = "DATAICMS" + estado, apura = "APURAICMS" + estado;
    TnDeclaracao declaracao{.Caption = "Opções do ICMS - " + nomeEstado,
                            .ChavePrimaria = "CODIGOEMPRESA;CODIGOESTAB;" + data,
                            .VerificaSelecao = "CodigoEmpresa"};
    declaracao.TipoObjeto = 1;
    declaracao.Menus = {
        {.Caption = nomeEstado, .Category = "01 Cadastros\\40 Opções Tributárias\\10 ICMS", .Modulo = {npmnCtr, npmnFis, npmnArq}}};
    // The three key columns come first and in key order, because the query sorts by the first
    // three fields. APURA starts as yes, so a new option counts as taken up unless someone says
    // no.
    declaracao.Fields = {{"CODIGOEMPRESA", {{"Dicionario", "CODIGOEMPRESA"}, {"Required", true}, {"Enabled", false}}},
                         {"CODIGOESTAB", {{"Dicionario", "CODIGOESTAB"}, {"Required", true}}},
                         {data, {{"DisplayLabel", "Data da Opção"}, {"Required", true}}},
                         {apura, SimNao("Apura ICMS", true)}};
    // The control may report the date and APURA columns as well; they are passed over here so that
    // no field is declared twice.
    for (const TnColuna &coluna : colunas)
        if (const QString nome = QString(coluna.Coluna).toUpper(); nome != data && nome != apura)
            declaracao.Fields.push_back({nome, Propriedades(nome, coluna, estado)});

    QStringList lista;
    for (const auto &campo : declaracao.Fields)
        lista << "t_t." + campo.Nome;
    // Selects exactly the declared fields, so a column added to the declaration reaches the query
    // by itself and must exist in the table.
    declaracao.CommandText =
        QString("select %1 from OPCAOICMS%2 t_t order by %3").arg(lista.join(", "), estado, lista.mid(0, 3).join(", "));
    pacote.Registrar({"TnFisDMOpcaoICMS" + sigla, declaracao, FabricarDM<nFisDMOpcao_U::TnFisDMOpcao>});
}

}

// Each state is declared once, under a name of its own. The tax code and its variation are listed
// as a pair for São Paulo too, since TnFisDMOpcao offers the tax search only where both exist.
void DeclararOpcoesICMS(TnPacote &pacote)
{
    for (const nUtilICMS_U::TnEstadoICMS &estado : nUtilICMS_U::EstadosICMS())
        Declarar(pacote, estado.Sigla, estado.Nome, estado.Controle().Colunas());
    // It has no cache; the assessment reads its table itself.
    Declarar(pacote, "SP", "São Paulo",
             {{"REGIMEAPURACAO"},
              {"PORTEEMPRESA"},
              {"TIPOESTABELECIMENTO"},
              {"PERIODOAPUICMSSP"},
              {"CODIGOIMPOSTOICMS"},
              {"VARIACAOIMPOSTOICMS"}});
}

}
