/*
 * Describes the variables and functions of each formula family, and checks, computes and edits
 * formulas over them. The constructor turns the lists of variables into one-row datasets;
 * registering a family hands its fields and functions to the one parser that the module's
 * operations share, and from then on formulas can name them. Checking without registering first
 * knows only what earlier calls left in the parser; ConferirRegistrada and Montar register by
 * themselves. The editor is a parameter form that calls back into the module to check what was
 * written before it is accepted.
 */
#include "nDMRegraBaseCalculo_U.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nExpressaoCampo.h"
#include "nPrograma.h"
#include "nUtilDB.h"

namespace nDMRegraBaseCalculo_U {

/// Asks for a formula. Beside it stands what it may name: Enter or a double click writes that at the cursor.
class TnParamFormula final : public TnpqPowerParam {
public:
    // Both references are kept, so the module and the family must outlive the editor; Montar holds
    // it as a local variable for that reason.
    TnParamFormula(TnDMRegraBaseCalculo &regra, const TnDMRegraBaseCalculo::TnFamilia &familia, const QString &formula, int tamanho)
        : regra(regra), familia(familia), tamanho(tamanho)
    {
        AddParam(Formula, {{"DisplayLabel", "Fórmula"}, {"TipoControle", "ntcMemo"}}) = formula;
        TnOpcoes variaveis, funcoes;
        for (int i = 0; i < familia.Variaveis.FieldCount(); ++i) {
            const TField &campo = familia.Variaveis.Fields(i);
            // A hidden variable is only left out of the list. Registrar still hands it to the
            // parser, so a formula that names it passes.
            if (campo.Definicao.Tag != 1)
                variaveis.emplace_back(QString("%1 - %2").arg(campo.Caption(), campo.FieldName), campo.FieldName);
        }
        // The list shows the whole call, but only the name and the opening parenthesis are
        // inserted: "Valor do Evento Informado - vlrEvento(código)" writes "vlrEvento(", and the
        // person goes on with the argument.
        const auto oferecer = [&](const QString &nome, const QString &argumentos, const QString &caption) {
            funcoes.emplace_back(QString("%1 - %2(%3)").arg(caption, nome, argumentos), nome + u'(');
        };
        for (const auto &funcao : familia.Funcoes)
            oferecer(funcao.Nome, funcao.Argumento, funcao.Caption);
        // These four are offered for every family and are not in Funcoes, so Registrar doesn't
        // register them.
        oferecer("IF", "condição, valor, senão", "Valor Conforme a Condição");
        oferecer("MAX", "valor, valor", "Maior Valor");
        oferecer("MIN", "valor, valor", "Menor Valor");
        oferecer("ABS", "valor", "Valor sem Sinal");
        Lista("pVariavel", "Variáveis", std::move(variaveis));
        Lista("pFuncao", "Funções", std::move(funcoes));
    }

    /// Line breaks are for reading while one writes: fields have one line.
    QString Texto() const { return Param(Formula).AsString().replace(u'\n', u' ').trimmed(); }

    void ValidarDado() override
    {
        TnpqPowerParam::ValidarDado();
        // What counts is the one-line, trimmed text, the same that Montar returns, so spaces at
        // the ends take no room. With tamanho 50, a text of 52 is refused; 0 means no limit.
        if (tamanho > 0 && Texto().size() > tamanho)
            throw EnParam(Formula, QString("A fórmula tem %1 caracteres, mas só há lugar para %2.").arg(Texto().size()).arg(tamanho));
        try {
            regra.Conferir(familia, Texto());
        } catch (const EnParserError &erro) {
            // Raised again as an error of the parameter, so that it is tied to the formula's
            // field.
            throw EnParam(Formula, erro.Message());
        }
    }
    void DepoisConfigurar(TnFormulario &form) override { form.Tamanho = QSize(900, 300); }

private:
    using TnOpcoes = std::vector<std::pair<QString, QString>>;

    void Lista(const QString &alias, const QString &caption, TnOpcoes opcoes)
    {
        TField &lista = AddParam(alias, {{"DisplayLabel", caption}, {"TipoControle", "ntcListBox"}}).Campo;
        // A family whose variables nobody entered has no list of variables; the list of functions
        // has at least the four general ones.
        lista.Definicao.Visible = !opcoes.empty();
        lista.Definicao.NomesValores = std::move(opcoes);
        // The form is asked for at the moment of the choice, because the constructor runs before
        // SolicitarParametros shows it. Focus goes back to the formula so that typing can
        // continue.
        lista.Definicao.OnButtonClick = [this](TField &escolha) {
            Form()->InserirTexto(Campo(Formula), escolha.AsString());
            Form()->Focar(Campo(Formula));
        };
    }

    inline static const QString Formula = "pFormula";
    TnDMRegraBaseCalculo &regra;
    const TnDMRegraBaseCalculo::TnFamilia &familia;
    const int tamanho;
};

// The first text is both the field's name and the word written in formulas, so renaming one breaks
// the formulas already saved with it; the caption can change freely. The order here is the order
// in which the editor offers them.
static const std::vector<TnDMRegraBaseCalculo::TnVariavel> VariaveisFis = {
    {"vlrContabil", "Valor Contábil"},
    {"vlrContICMS", "Valor Contábil ICMS"},
    {"vlrContISS", "Valor Contábil ISS"},
    {"bsICMS", "Base Cálculo ICMS"},
    {"vlrICMS", "Valor ICMS"},
    {"IseICMS", "Isentas ICMS"},
    {"outICMS", "Outras ICMS"},
    {"bsIPI", "Base Cálculo IPI"},
    {"vlrIPI", "Valor IPI"},
    {"iseIPI", "Isentas IPI"},
    {"outIPI", "Outras IPI"},
    {"bsISS", "Base Cálculo ISS"},
    {"vlrISS", "Valor ISS"},
    {"iseISS", "Isentas ISS"},
    {"outISS", "Outras ISS"},
    {"bsCompl", "Base Cálculo Complementar"},
    {"vlrCompl", "Valor Complementar"},
    {"bsSubTribut", "Base Cálculo Subs. Tributária"},
    {"vlrSubTribut", "Valor Subs. Tributária"},
    {"bsFunRural", "Base Cálculo FunRural"},
    {"vlrFunRural", "Valor FunRural"},
    {"bsPISOutros", "Base Cálculo PIS/Outros"},
    {"vlrPISOutros", "Valor PIS/Outros"},
    {"vlrAjustePis", "Valor de Ajuste PIS"},
    {"bsCOFINSOutros", "Base Cálculo COFINS/Outros"},
    {"vlrCOFINSOutros", "Valor COFINS/Outros"},
    {"vlrAjusteCofins", "Valor de Ajuste COFINS"},
    {"vlrReceitaPISCOFINS", "Valor da Receita PIS/COFINS/Outros"},
    {"bsINSSret", "Base Cálculo INSS Retido"},
    {"vlrINSSret", "Valor INSS Retido"},
    {"bsISQNret", "Base Cálculo ISSQN Retido"},
    {"vlrISQNret", "Valor ISSQN Retido"},
    {"bsIRRFret", "Base Cálculo IRRF Retido"},
    {"vlrIRRFret", "Valor IRRF Retido"},
    {"bsPISret", "Base Cálculo PIS Retido"},
    {"vlrPISret", "Valor PIS Retido"},
    {"bsCOFINSret", "Base Cálculo COFINS Retido"},
    {"vlrCOFINSret", "Valor COFINS Retido"},
    {"bsCSLLret", "Base Cálculo CSLL Retido"},
    {"vlrCSLLret", "Valor CSLL Retido"},
    {"bsIRPJret", "Base Cálculo IRPJ Retido"},
    {"vlrIRPJret", "Valor IRPJ Retido"},
    {"vlrDupPago", "Valor Duplicata Pago"},
    {"vlrDupJuros", "Valor Duplicata Juros"},
    {"vlrDupMulta", "Valor Duplicata Multa"},
    {"vlrDupDesconto", "Valor Duplicata Desconto"},
    {"vlrDupTarifa", "Valor Duplicata Tarifa"},
    {"vlrAcrescimoFin", "Valor Acréscimo Financeiro"},
    {"vlrICMSCred", "Valor ICMS Creditado (CIAP)"},
    {"vlrICMSNCred", "Valor ICMS Não Creditado (CIAP)"},
    {"vlrDesc", "Valor desconto"},
    {"vlrAbat", "Abatimento não tributado"},
    {"vlrFrete", "Valor Frete"},
    {"vlrSeguro", "Valor Seguro"},
    {"vlrOutrDesp", "Valor Outras Despesas"},
    {"vlrAnexo", "Valor Anexo Débito/Crédito"},
    {"vlrPedagio", "Valor Pedágio"},
    {"AliquotaICMSProd", "Alíquota ICMS Produto"},
    {"AliquotaLCTOFISICMS", "Alíquota ICMS Lançamento"},
    {"bsSubTributRet", "Base de Cálculo ICMS ST Retido Anterior"},
    {"vlrSubTributRet", "Valor ICMS ST Retido Anterior"},
    {"vlrSubTributRetFCP", "Valor FCPST Retido Anterior"},
    {"aliqICMSEfetivo", "Alíquota ICMS Efetiva"},
    {"bsICMSEfetivoPercReducao", "Redução BC Efetiva"},
    {"bsICMSEfetivo", "Base de Cálculo Efetiva"},
    {"vlrICMSEfetivo", "Valor ICMS Efetivo"},
    {"vlrICMSSubstituido", "Valor ICMS Substituído"},
};

// No TnFamilia refers to these, so the editor doesn't offer them; RegistrarFISProd registers them.
// vlrSubTribut and vlrICMS are also names in VariaveisFis, where they stand for a different field.
static const std::vector<TnDMRegraBaseCalculo::TnVariavel> VariaveisFisProd = {
    {"vlrProduto", "Valor do Produto"},
    {"vlrSubTributProduto", "Subs. Tributária do Produto"},
    {"vlrIPIProduto", "IPI do Produto"},
    {"vlrDescontoProduto", "Desconto do Produto"},
    {"vlrDespesaAcessoriaProduto", "Despesas Acessórias do Produto"},
    {"vlrFreteProduto", "Frete do Produto"},
    {"vlrPedagioProduto", "Pedágio do Produto"},
    {"vlrSeguroProduto", "Seguro do Produto"},
    {"vlrAbatimentoProduto", "Abatimento do Produto"},
    {"vlrSubTribut", "Valor Subs. Tributária"},
    {"vlrICMS", "Valor ICMS"},
    {"vlrPIS", "Valor PIS"},
    {"vlrCOFINS", "Valor COFINS"},
    {"VlrISSBaseCalcProduto", "Base Cálculo ISS do Produto"},
    {"VlrISSProduto", "ISS do Produto"},
    {"VlrISSIsentasProduto", "Isentas ISS do Produto"},
    {"VlrISSOutrasProduto", "Outras ISS do Produto"},
    {"vlrImportProduto", "Importação do Produto"},
    {"vlrDespAduProduto", "Despesas Aduaneiras do Produto"},
    {"vlrFCPProduto", "FCP do Produto"},
};

static const std::vector<TnDMRegraBaseCalculo::TnVariavel> VariaveisCtr = {
    {"vlrDebito", "Valor do Débito"},
    {"vlrCredito", "Valor do Crédito"},
    {"vlrJuros", "Juros"},
    {"vlrMulta", "Multa"},
    {"vlrGPSSegurado", "GPS dos Segurados"},
    {"vlrGPSEmpresa", "GPS da Empresa"},
    {"vlrGPSTerceiro", "GPS de Terceiros"},
    {"vlrGPSDeducao", "Deduções da GPS"},
    {"vlrGPSCompensacaoMObra", "Compensação de Mão de Obra da GPS"},
    {"vlrGPSCompensacao", "Compensação da GPS"},
};

// Empty until someone fills them, and read only while a module is constructed: a variable added
// later is unknown to modules that already exist.
std::vector<TnDMRegraBaseCalculo::TnVariavel> TnDMRegraBaseCalculo::VariaveisLoc, TnDMRegraBaseCalculo::VariaveisFpr,
    TnDMRegraBaseCalculo::VariaveisCtb;
std::vector<TnDMRegraBaseCalculo::TnVariavel> TnDMRegraBaseCalculo::VariaveisFpaArq = {
    {"fpaQtdFun", "Quantidade de Funcionários"},
    {"fpaQtdDir", "Quantidade de Diretores"},
    {"fpaQtdFunAnt", "Quantidade Anterior de Funcionários"},
    {"fpaQtdDirAnt", "Quantidade Anterior de Diretores"},
};

// Many amounts come in three values: VlrVenda is the fiscal one, VlrVendaSoc the corporate one and
// VlrVendaJus the fair one. "Enc" marks the charge that goes with the amount, as in
// VlrEncVendaSoc.
static const std::vector<TnDMRegraBaseCalculo::TnVariavel> VariaveisDoBem = {
    {"VlrBem", "Bem - Valor Fiscal"},
    {"VlrContBem", "Bem - Valor Contábil"},
    {"VlrSocBem", "Bem - Valor Societário"},
    {"VlrJusBem", "Bem - Valor Justo"},
    {"VlrVenda", "Venda - Valor Fiscal da Venda"},
    {"VlrVendaSoc", "Venda - Valor Societário da Venda"},
    {"VlrVendaJus", "Venda - Valor Justo da Venda"},
    {"VlrPerda", "Perda - Valor Fiscal da Perda"},
    {"VlrPerdaSoc", "Perda - Valor Societário da Perda"},
    {"VlrPerdaJus", "Perda - Valor Justo da Perda"},
    {"VlrSaiTransf", "Transferência Saída - Valor Fiscal da Transferência"},
    {"VlrSaiTransfSoc", "Transferência Saída - Valor Societário da Transferência"},
    {"VlrSaiTransfJus", "Transferência Saída - Valor Justo da Transferência"},
    {"VlrEntTransf", "Transferência Entrada - Valor Fiscal da Transferência"},
    {"VlrEntTransfSoc", "Transferência Entrada - Valor Societário da Transferência"},
    {"VlrEntTransfJus", "Transferência Entrada - Valor Justo da Transferência"},
    {"VlrDevol", "Devolução - Valor Fiscal da Devolução"},
    {"VlrDevolSoc", "Devolução - Valor Societário da Devolução"},
    {"VlrDevolJus", "Devolução - Valor Justo da Devolução"},
    {"VlrEnc", "Bem - Valor Encargo Fiscal"},
    {"VlrEncSoc", "Bem - Valor Encargo Societário"},
    {"VlrEncJus", "Bem - Valor Encargo Justo"},
    {"VlrEncVenda", "Venda - Valor Encargo na Venda"},
    {"VlrEncVendaSoc", "Venda - Valor Societário de Encargo da Venda"},
    {"VlrEncVendaJus", "Venda - Valor Justo de Encargo na Venda"},
    {"VlrEncPerda", "Perda - Valor de Encargo na Perda"},
    {"VlrEncPerdaSoc", "Perda - Valor Societário de Encargo na Perda"},
    {"VlrEncPerdaJus", "Perda - Valor Justo de Encargo na Perda"},
    {"VlrSaiTransfEnc", "Transferência Saída - Valor Fiscal de Encargo Transferido"},
    {"VlrSaiTransfEncSoc", "Transferência Saída - Valor Societário de Encargo Transferido"},
    {"VlrSaiTransfEncJus", "Transferência Saída - Valor Justo de Encargo Transferido"},
    {"VlrEntTransfEnc", "Transferência Entrada - Valor Fiscal de Encargo Transferido"},
    {"VlrEntTransfEncSoc", "Transferência Entrada - Valor Societário de Encargo Transferido"},
    {"VlrEntTransfEncJus", "Transferência Entrada - Valor Justo de Encargo Transferido"},
    {"VlrEncDevol", "Devolução - Valor de Encargo na Devolução"},
    {"VlrEncDevolSoc", "Devolução - Valor Societário de Encargo na Devolução"},
    {"VlrEncDevolJus", "Devolução - Valor Justo de Encargo na Devolução"},
    {"VlrBaseCalculo", "DACON - Base de Cálculo da Dacon"},
    {"VlrQuota", "DACON - Valor da Quota da Dacon"},
    {"VlrCredPIS", "DACON - Valor do Crédito de PIS"},
    {"VlrCredCOFINS", "DACON - Valor do Crédito de COFINS"},
    {"VlrAglutinacaoBaixa", "Aglutinação - Valor dos Componentes da Aglutinação"},
    {"VlrAglutinacao", "Aglutinação - Valor do Bem Resultante da Aglutinação"},
};

static void CriarFieldsPatValorAdic(std::vector<TnDMRegraBaseCalculo::TnVariavel> &variaveis)
{
    for (const auto valores = ExecutarSQL("select CODIGOVALORADICIONAL, DESCRICAO from VALORADICIONAL order by CODIGOVALORADICIONAL");
         !valores->Eof(); valores->Next()) {
        // The name is made from the code, so changing a description doesn't affect saved formulas.
        // Code 7 described as "Frete" gives DocAdic7, with the caption "Documento de Compra -
        // Frete (DocAdic7)".
        const QString nome = "DocAdic" + valores->Fields(0).AsString();
        variaveis.push_back({nome, QString("Documento de Compra - %1 (%2)").arg(valores->Fields(1).AsString(), nome)});
    }
}

std::vector<TnDMRegraBaseCalculo::TnVariavel> TnDMRegraBaseCalculo::VariaveisPat()
{
    // A copy, so that the variables read from the database don't pile up in the fixed list from
    // one call to the next.
    std::vector<TnVariavel> variaveis = VariaveisDoBem;
    // Without a connection the fixed variables are still there, but a module made then doesn't
    // know the DocAdic names. The query runs at each call, so a new module sees values registered
    // in the meantime.
    if (PegarProduto() == 0 && nDMConexao.Conectada())
        CriarFieldsPatValorAdic(variaveis);
    return variaveis;
}

// The families hold references to the datasets, which are declared before them in the class and so
// already exist here. The last value marks the two families, ctb and fpaArq, whose formulas may
// name more than is listed.
TnDMRegraBaseCalculo::TnDMRegraBaseCalculo()
    : fis{"Regra para Base de Cálculo Fiscal", cdsVarFis, {}}, ctr{"Regra para Base de Cálculo Controle de Tributos", cdsVarCtr, {}},
      loc{"Regra para Base de Cálculo Locação", cdsVarLoc, {}}, fpr{"Regra para Base de Cálculo Financeiro", cdsVarFpr, {}},
      ctb{"Regra para Base de Cálculo Contábil", cdsVarCtb, {}, true}, fpaArq{"Regra para Base de Cálculo Folha", cdsVarFpaArq, {}, true},
      pat{"Regra para Base de Cálculo Patrimônio", cdsVarPat, {}}
{
    // Makes one field for each variable. With centavos the field is a decimal with two places;
    // without it, a floating-point number that keeps further digits, although both are displayed
    // with two.
    const auto criar = [](TnClientDataSet &dados, const std::vector<TnVariavel> &variaveis, bool centavos = true) {
        for (const TnVariavel &variavel : variaveis) {
            TField &campo = centavos ? dados.AddField(variavel.Nome, ftFMTBcd, 18, 2) : dados.AddField(variavel.Nome, ftFloat);
            campo.DisplayLabel = variavel.Caption;
            campo.DisplayFormat = "#,##0.00";
        }
        // Without variables there are no fields to build a dataset from. It stays closed, and the
        // loops over its fields simply do nothing.
        if (variaveis.empty())
            return;
        dados.CreateDataSet();
        // Leaves the single row in insertion, so that callers can assign values straight to the
        // fields.
        dados.Append();
    };
    criar(cdsVarFis, VariaveisFis);
    criar(cdsVarCtr, VariaveisCtr);
    criar(cdsVarFisProd, VariaveisFisProd);
    criar(cdsVarLoc, VariaveisLoc);
    criar(cdsVarFpr, VariaveisFpr);
    criar(cdsVarCtb, VariaveisCtb);
    criar(cdsVarFpaArq, VariaveisFpaArq);
    // The only list that may query the database, and the only one with floating-point fields.
    criar(cdsVarPat, VariaveisPat(), false);
    // The function looks at cdsLoc and colunaLoc when a formula runs, not now, so SetcdsLoc may be
    // called before or after RegistrarLOC. vlrEvento(12) searches for key 12 and reads the column
    // chosen by ExecutarFormulaLOC; without a dataset or a row for it, the answer is 0.
    loc.Funcoes = {{"vlrEvento", "código", "Valor do Evento Informado", [this](auto &, auto &codigo) {
                        return cdsLoc && cdsLoc->FindKey({codigo[0]}) ? cdsLoc->FieldByName(colunaLoc).AsFloat() : 0;
                    }}};
}

void TnDMRegraBaseCalculo::RegistrarFields(const TnClientDataSet &dados)
{
    for (int i = 0; i < dados.FieldCount(); ++i)
        parser.RegisterField(dados.Fields(i).FieldName, dados.Fields(i));
}

void TnDMRegraBaseCalculo::Registrar(const TnFamilia &familia)
{
    RegistrarFields(familia.Variaveis);
    // TnFuncao describes a single argument, and vlrEvento reads only codigo[0]; a function with
    // more needs this call and the structure changed together.
    for (const TnFuncao &funcao : familia.Funcoes)
        parser.RegisterUserFunction(funcao.Nome, funcao.Calcular, 1, 1);
}

// Takes out only the family's own names; fields that came in through RegistrarFields from another
// dataset stay in the parser.
void TnDMRegraBaseCalculo::UnRegistrar(const TnFamilia &familia)
{
    for (int i = 0; i < familia.Variaveis.FieldCount(); ++i)
        parser.UnregisterField(familia.Variaveis.Fields(i).FieldName);
    for (const TnFuncao &funcao : familia.Funcoes)
        parser.UnregisterUserFunction(funcao.Nome);
}

void TnDMRegraBaseCalculo::Conferir(const TnFamilia &familia, const QString &formula)
{
    try {
        // Where other names are allowed, building the expression is the whole check: it raises an
        // error if the text is malformed, and the object isn't used further. Otherwise the parser
        // also compares the names with what is registered, so an unknown name passes in ctb but
        // fails in fis.
        if (familia.OutrosNomes) [[maybe_unused]]
            const TnExpressao lida(formula);
        else
            parser.Conferir(formula);
    } catch (const EnParserError &erro) {
        // The same exception type with a heading in front, so callers handle one kind of error
        // whichever way the formula was read.
        throw EnParserError("Problema de sintaxe na fórmula!\n\n" + erro.Message());
    }
}

// The names stay registered afterwards, so later formulas of this module can use them too.
void TnDMRegraBaseCalculo::ConferirRegistrada(const TnFamilia &familia, const QString &formula)
{
    Registrar(familia);
    Conferir(familia, formula);
}

// Registers nothing, so for families limited to their own names the matching Registrar operation
// must come first, or correct formulas answer false. Only parser errors become false; another
// exception, such as one from the database, goes through.
bool TnDMRegraBaseCalculo::Validar(const TnFamilia &familia, const QString &formula)
{
    try {
        Conferir(familia, formula);
        return true;
    } catch (const EnParserError &) {
        return false;
    }
}

double TnDMRegraBaseCalculo::ExecutarFormulaLOC(const QString &formula, const QString &coluna)
{
    // Set before Execute, because vlrEvento reads it while the formula runs. One set of rows can
    // thus serve several columns, one call for each.
    colunaLoc = coluna;
    // Raises a syntax problem with its heading before anything is computed.
    Conferir(loc, formula);
    return parser.Execute(formula);
}

QString TnDMRegraBaseCalculo::Montar(const TnFamilia &familia, const QString &formula, int tamanho)
{
    // Needed before the editor opens, since its ValidarDado checks the names against the parser.
    Registrar(familia);
    TnParamFormula editor(*this, familia, formula, tamanho);
    // An accepted formula comes back on one line and trimmed; when the person gives up, the given
    // text comes back untouched, so callers can compare the two to see whether anything changed.
    return SolicitarParametros(editor, familia.Titulo) ? editor.Texto() : formula;
}

}
