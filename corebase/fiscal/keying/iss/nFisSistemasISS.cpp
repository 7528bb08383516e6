/*
 * Holds, as tables in code, the known ISS systems and the fields that their layouts add to an
 * invoice, and answers questions about them without reading the database. A layout goes by a name
 * of three parts: "cds", a root and a suffix for the kind of invoice. NomeDoSistema gives the root
 * of a shared system, while the layouts of a single municipality have its key from
 * ChaveDoMunicipio as root. CamposDoLayout builds each possible name from the tables and answers
 * the fields of the one that fits. The tables stay as they are once built.
 */
#include "nFisSistemasISS.h"
#include "nUtil.h"
#include <QMap>

namespace nFisSistemasISS {
namespace {

// NomeDoSistema searches this table by number, so the gap at 10 and the order of the rows do no
// harm. Raiz must be the root that MontarLayouts uses, and that isn't always the shown name: 15 is
// shown as SIGISS, but its layout is found under SIGIISS. System 3 has an empty root, since its
// layouts go by municipality.
constexpr struct {
    int Codigo;
    const char *Nome, *Raiz;
} Sistemas[] = {
    {1, "BETHA", "BETHA"},
    {2, "CPL", "CPL"},
    {3, "Específico", ""},
    {4, "DiUno-SigamWeb", "DiUno"},
    {5, "DEIISS", "DEIISS"},
    {6, "EBA/RIS-DIF-Mensal", "EBARIS"},
    {7, "GissOnline", "GissOnline"},
    {8, "GRPW", "GRPW"},
    {9, "IPM - Facility Mobile", "IPMFM"},
    {11, "ISSQNDec", "ISSQN"},
    {12, "Nota Control", "NotaCon"},
    {13, "Outplan - WebDIPS", "Outplan"},
    {14, "SefinNet", "Sefin"},
    {15, "SIGISS", "SIGIISS"},
    {16, "SISTEMA DEIISS - GIPS", "GIPS"},
    {17, "Thema", "Thema"},
    {18, "SISS", "SISS"},
    {19, "MeuISS", "MEUISS"},
    {20, "SondaImarés", "SondaImares"},
    {21, "FISS", "FISS"},
    {22, "Intellit", "Intellit"},
    {23, "Digifred", "Digifred"},
    {24, "Abase/Gespam", "Abase"},
    {25, "Pública", "Publica"},
    {26, "DDS - Declaração Digital Serviços", "DDS"},
};

// One set of fields for all layouts that share a root. With the suffixes Ent and Sai, the root DDS
// stands for both cdsDDSEnt and cdsDDSSai.
struct TnLayouts {
    // Compared without regard to case. Root and suffix together must be unique, because
    // CamposDoLayout adds up the fields of every layout that fits a name.
    const char *Raiz;
    const char *Sufixos; ///< empty: one layout for every kind of invoice
    // CamposDoLayout keeps this order in its answer, so moving a field here moves it for the
    // callers too.
    std::vector<TnCampo> Campos;
};

// Curto and Inteiro are both whole numbers, but Curto has only 16 bits, so the codes in the list
// of such a field must stay small.
constexpr TnTipo Curto{ftSmallint}, Inteiro{ftInteger}, Real{ftFloat}, Data{ftDate};
// Called without a number, as for the fields of DDS and Intellit, it gives a text of 20
// characters.
constexpr TnTipo Texto(int tamanho = 20) { return {ftString, tamanho}; }
// Precision comes first and scale second, the order in which TnTipo takes them: Decimal(10, 2) has
// two places after the decimal point.
constexpr TnTipo Decimal(int precisao, int escala) { return {ftFMTBcd, precisao, escala}; }
// The first three are lists of suffixes, for the Sufixos of a layout or the Em of a field, while
// Valor is a display format for amounts. Entradas joins Ent with EntRet, and Saidas joins Sai with
// Ret. A suffix must be spelled alike in Sufixos and in Em, since that comparison heeds case
// although the one of layout names doesn't.
constexpr auto Todos = "Ent;Sai;EntRet;Ret", Entradas = "Ent;EntRet", Saidas = "Sai;Ret", Valor = "#,##0.00";
// Labels that more than one layout uses, so a change here shows in all of them.
constexpr auto MunicipioRAIS = "Município onde o serviço foi prestado (RAIS)", CST = "Situação Tributária (CST)";
// DeOptante is a whole label. Desabilitada is only an ending: it begins with a blank because it is
// set right behind the name of a choice, before the equals sign.
constexpr auto DeOptante = "Documento Fiscal Proveniente de Optante Simples Nacional", Desabilitada = " (opção desabilitada)";
// Goes into TipoServico of the field TipoDocumento in IPMFM and of CodigoTipoServico in SISS, so
// both ask for the same kind of service.
constexpr int DoSistema = 9;

// ---- lists that are put together

/// Kinds of documents without a name here go by their number in the municipality's table.
QStringList DocumentosSC0067()
{
    // Only these four codes have a text of their own. Each must also lie in one of the ranges
    // below, or its text is never used; 44 does so within 38 to 58.
    const QMap<int, QString> nomes = {{1, "Nota Fiscal de Prestação de Serviços"},
                                      {44, "Documento de Controle - DC"},
                                      {96, "Nota Fiscal de serviço avulsa"},
                                      {99, "Cupom Fiscal"}};
    // Each entry has the label before the equals sign and the stored value behind it. Code 44
    // gives "44 - Documento de Controle - DC=44", and 12, which has no name, gives "12 - Conforme
    // a tabela municipal=12".
    QStringList lista;
    // Both ends of a pair belong to it, so {12, 20} gives nine codes and {1, 1} gives one; the
    // whole list has 43. Numbers between the ranges, such as 2, 21 and 59, can't be chosen. To
    // allow a further code, widen a range or add a pair at its place, which keeps the list in
    // rising order.
    for (const auto &[de, ate] :
         {std::pair{1, 1}, {8, 8}, {12, 20}, {24, 24}, {30, 30}, {32, 36}, {38, 58}, {60, 60}, {62, 62}, {96, 96}, {99, 99}})
        for (int codigo = de; codigo <= ate; ++codigo)
            lista << QString("%1 - %2=%1").arg(codigo).arg(nomes.value(codigo, "Conforme a tabela municipal"));
    return lista;
}

// Gives the choices of a field that stores the code of a rate and not the rate itself: 2 stands
// for 3%, and 5 for 0%.
QStringList AliquotasRS0080()
{
    // The codes without a text here get one made from their number, so all 22 can be chosen.
    const QMap<int, QString> nomes = {
        {2, "Demais serviços(3%)"}, {5, "Cancelamento de documento(0%)"}, {9, "De 120.000,01 a 240.000,00(2,79%)"}};
    QStringList lista;
    // Code 2 becomes "Demais serviços(3%)=2", and code 3 becomes "Código 3 da tabela municipal=3".
    // The number is filled in first and the name last, so the percent signs inside the names are
    // never searched for places to fill.
    for (int codigo = 1; codigo <= 22; ++codigo)
        lista << QString("%2=%1").arg(codigo).arg(nomes.value(codigo, QString("Código %1 da tabela municipal").arg(codigo)));
    return lista;
}

// The order here is the order of the choices, so 10 and 13, which TiposDeEscrituracao marks as
// disabled, stand at the end. TiposDeLancamento takes its names from here as well and uses the row
// it finds without asking whether there is one. Every number in its code lists must therefore have
// a row; 6, for one, has none.
constexpr std::pair<int, const char *> Escrituracoes[] = {
    {1, "Receita Bruta"},
    {2, "Agência de Publicidade e Propaganda"},
    {3, "Agência de Viagem e Operadora de Turismo"},
    {4, "Substituto Tributário Não Prestador de Serviços - Seg./Cia.Aérea"},
    {5, "Órgão da Administração Pública"},
    {7, "Sociedade de Profissionais"},
    {8, "Táxi e Transporte Escolar"},
    {9, "Regime Especial - Banco/Financeira/Corretora"},
    {11, "Construção Civil/Incorporação Imobiliária"},
    {12, "Entidade Imune/Isenta"},
    {14, "Regime de Estimativa"},
    {15, "Receita Bruta com Redução de Base de Cálculo"},
    {16, "Simples Nacional"},
    {17, "Planos de saúde"},
    {18, "Salões de beleza, barbearias e congêneres"},
    {19, "Escritório de Contabilidade - Simples Nacional"},
    {10, "Equipamento Emissor de Cupom Fiscal"},
    {13, "Micro-empresa"},
};

// Makes the choices of TipoEscrituracao, which are the same for its three forms in the ISSQN
// layout; those differ in their rules.
QStringList TiposDeEscrituracao()
{
    QStringList lista;
    // The mark depends on the code and not on its position: 1 gives "1 - Receita Bruta=1", while
    // 10 gives "10 - Equipamento Emissor de Cupom Fiscal (opção desabilitada)=10". A marked choice
    // stays in the list and keeps its value.
    for (const auto &[codigo, nome] : Escrituracoes)
        lista << QString("%1 - %2%3=%1").arg(codigo).arg(nome, codigo == 10 || codigo == 13 ? Desabilitada : "");
    return lista;
}

/// A code is a kind of bookkeeping and a letter. The last ones are no longer in use.
QStringList TiposDeLancamento(const char *codigos, int desabilitados, const QMap<QString, QString> &proprios)
{
    // The list begins as the bare codes, and the loop replaces each one in its place by the
    // finished choice. The order of the argument is thus the order of the choices.
    QStringList lista = SepararNomes(codigos);
    for (qsizetype i = 0; i < lista.size(); ++i) {
        const QString codigo = lista[i];
        // All but the last letter is the number to look up in Escrituracoes: "11M" gives 11 and
        // the name "Construção Civil/Incorporação Imobiliária". A code must therefore end in
        // exactly one letter, or the number read from it is wrong.
        const char *nome = std::ranges::find(Escrituracoes, codigo.chopped(1).toInt(), &std::pair<int, const char *>::first)->second;
        // A text in proprios replaces the whole label, so it brings its own letter, as "(P)" for
        // 17P. Without one, "1N" becomes "Receita Bruta (N)=1N". The disabled codes are counted
        // from the end: of the 20 for EntRet the last 2 are marked, 13N and 2P at positions 18 and
        // 19. The number plays no part, so 10N stays unmarked here although TiposDeEscrituracao
        // marks 10. A new code in use must go before the disabled ones.
        lista[i] = proprios.value(codigo, QString("%1 (%2)").arg(nome, codigo.right(1)))
            + (i >= lista.size() - desabilitados ? Desabilitada : "") + '=' + codigo;
    }
    return lista;
}

// ---- the layouts. A field that differs between them stands once for each form that it has.

std::vector<TnLayouts> MontarLayouts()
{
    // Two forms of yes and no that can't take each other's place: naoSim stores 0 and 1 and serves
    // number fields, while simNao stores S and N and serves texts of one letter.
    const QStringList naoSim = {"Não=0", "Sim=1"}, simNao = {"Sim=S", "Não=N"};
    // For DiUno, 1 is the establishment's own municipality and 0 another one. The longer list adds
    // 2 for a service without retention. On entries (Ent) both lists are in use, the short one in
    // ServicoPrestado and the long one in ServicoPrestadoVersao3; on Sai, ServicoPrestado itself
    // has the long one.
    const QStringList ondePrestado = {"No município do Estabelecimento=1", "OutroMunicípio=0"},
                      ondeOuNaoRetido = ondePrestado + QStringList{"Não Retido=2"};
    // TipoDocumento of DDS offers these three, and TipoDocumentoV3 adds "Cupom Fiscal=F" to them,
    // so a change here reaches both fields.
    const QStringList documentosDDS = {"Nota Fiscal=N", "Processo=P", "Recibo=R"};
    // A field with a null Em belongs to every suffix of its layout. Where a name stands more than
    // once, as TipoEscrituracao in ISSQN for Sai, EntRet and Ret, the values of Em mustn't
    // overlap, or a layout would get the field twice. A layout with empty Sufixos can't use Em,
    // since its only suffix is the empty text. Named members must follow the order in which
    // TnCampo declares them; the short form without names fills Nome, Tipo, Label, Em, Tag and
    // Consulta in that order.
    return {
        {"BETHA",
         Todos,
         {
             {.Nome = "CodigoAtividade", .Tipo = Texto(7), .Label = "Código Atividade", .Consulta = Servicos},
             {.Nome = "CodigoMunServ", .Tipo = Texto(7), .Label = MunicipioRAIS, .Consulta = Municipios},
             {.Nome = "DocSimplesNacional", .Tipo = Curto, .Label = DeOptante, .Em = "Ent", .Tag = 4, .Lista = naoSim},
             {.Nome = "DocSimplesNacional",
              .Tipo = Curto,
              .Label = "Optante pelo simples nacional",
              .Em = "Sai;EntRet;Ret",
              .Tag = 4,
              .Lista = naoSim},
             {"AliqSimplesNacional", Decimal(2, 2), "Alíquota", Saidas},
             {.Nome = "SerieISS", .Tipo = Texto(7), .Label = "Série ISS", .Tag = 22, .Consulta = Servicos},
         }},
        {"CPL", "", {{.Nome = "CodigoServico", .Tipo = Inteiro, .Label = "Código Serviço", .Consulta = Servicos}}},
        {"SC0067", "", {{.Nome = "TipoNF", .Tipo = Texto(25), .Label = "Tipo NF", .Lista = DocumentosSC0067()}}},
        {"RS0080",
         "",
         {
             {.Nome = "aliquota",
              .Tipo = Inteiro,
              .Label = "Alíquota",
              .Lista = AliquotasRS0080(),
              .Hint = "Informe o código da alíquota conforme a tabela municipal"},
             {.Nome = "tipoDocumento",
              .Tipo = Inteiro,
              .Label = "Tipo de Documento",
              .Lista = {"NF de serviços=1", "Recibo=2", "Conta de receita=3", "Outros=4", "NF de serv. form. cont.=5",
                        "NF de serv. Mod. 01=6", "NF de serv. Mod. 01 form. cont.=7", "NF - Fatura=8", "NF impressão a laser=9",
                        "Cupom fiscal=10"}},
             {.Nome = "tipoOperacao",
              .Tipo = Inteiro,
              .Label = "Tipo de Operação",
              .Lista = {"ISSQN a recolher=1", "Retenção na fonte - Canoas=2", "ISSQN devido a outros municípios=3",
                        "Sem retenção - ISSQN devido pelo prestador=4", "Isenção/ Imunidade/ Não incidência=5",
                        "Cancelamento da nota fiscal=6", "Extravio da nota fiscal=7", "Sem retenção - Isenção/ Imunidade/ Não incidência=8",
                        "Sem retenção - Outros motivos=9", "Retenção na fonte - Outros Municpios=10",
                        "Recolhido através do Simples Nacional=11"}},
         }},
        {"PR0094",
         "Ent;Sai;EntRet",
         {
             {.Nome = "TipoDocumento",
              .Tipo = Inteiro,
              .Label = "Tipo do Documento",
              .Lista = {"Nota Fiscal=1", "Recibo Comum=2", "RPA - Recibo Pagamento Autônomo=3", "Cupom Fiscal=4", "Outros=5",
                        "Conhecimento de Transporte=6"}},
             {.Nome = "CodigoAtividade",
              .Tipo = Texto(8),
              .Label = "Código do Serviço",
              .Consulta = Servicos,
              .Hint = "Informe o item e o subitem com um ponto entre eles, que os separa no arquivo gerado"},
             {.Nome = "LocalPrestacao",
              .Tipo = Texto(1),
              .Label = "Local da Prestação",
              .Lista = {"Dentro do Município=D", "Fora do Município=F"}},
             {.Nome = "ServicoTomado",
              .Tipo = Texto(1),
              .Label = "Identificação do Serviço Tomado",
              .Em = Entradas,
              .Lista = {"Substituição Tributária/Retenção órgão público=S", "Retenção na Fonte=R", "Nota Fiscal Normal=N"},
              .Padrao = "N"},
         }},
        {"DiUno",
         "Ent;Sai;EntRet",
         {
             {"CodigoAtividade", Inteiro, "", "Ent"},
             {"CodigoAtividade", Inteiro, "Atividade", "Sai;EntRet"},
             {.Nome = "ServicoPrestado", .Tipo = Inteiro, .Label = "Serviço Prestado", .Em = Entradas, .Tag = 2, .Lista = ondePrestado},
             {.Nome = "ServicoPrestado", .Tipo = Inteiro, .Label = "Serviço Prestado", .Em = "Sai", .Tag = 3, .Lista = ondeOuNaoRetido},
             {.Nome = "ServicoPrestadoVersao3",
              .Tipo = Inteiro,
              .Label = "Serviço Prestado",
              .Em = "Ent",
              .Tag = 3,
              .Lista = ondeOuNaoRetido},
         }},
        {"DEIISS",
         "",
         {
             {"CodigoAtividade", Inteiro, "Atividade"},
             {.Nome = "AliquotaSimples", .Tipo = Decimal(4, 6), .Label = "Alíquota Simples", .Tag = 3, .Formato = "#,##0.0000"},
             {.Nome = "SerieNFAdc", .Tipo = Texto(3), .Label = "Série Nota Fiscal", .Tag = 4},
         }},
        {"EBARIS",
         "Sai;EntRet;Ret",
         {
             {.Nome = "Complementar", .Tipo = Texto(1), .Label = "", .Lista = {"Não=N", "Sim=S"}},
             {"CodigoServico", Texto(15), "Serviço", "EntRet"},
             {"DescrServico", Texto(40), "Descrição Serviço", "EntRet"},
             {.Nome = "CodigoAtividade", .Tipo = Inteiro, .Label = "Atividade Fiscal", .Consulta = Servicos},
             {"CST", Inteiro, CST, "EntRet"},
             {.Nome = "CodigoMunServ", .Tipo = Texto(7), .Label = MunicipioRAIS, .Consulta = Municipios},
         }},
        {"EBARIS1",
         Todos,
         {
             {.Nome = "CodigoAtividade", .Tipo = Inteiro, .Label = "Atividade Fiscal", .Consulta = Servicos},
             {"CST", Inteiro, CST},
             {"SerieNFEnt", Inteiro, "Série da Nota Fiscal de Entrada", Saidas, 4},
             {"NumeroNFEnt", Inteiro, "Número da Nota Fiscal de Entrada", Saidas, 4},
         }},
        {"GissOnline",
         Todos,
         {
             {.Nome = "CodigoAtividade", .Tipo = Texto(10), .Label = "Atividade/Serviço", .Consulta = Servicos},
             {.Nome = "SerieIss", .Tipo = Texto(10), .Label = "Série ISS", .Tag = 2},
             {.Nome = "TipoNF", .Tipo = Inteiro, .Label = "Tipo da Nota Fiscal", .Tag = 2, .Consulta = Servicos, .TipoServico = 25},
             {.Nome = "ServicoPrestado",
              .Tipo = Texto(1),
              .Label = "Serviço Prestado",
              .Tag = 2,
              .Lista = {"Dentro Município=D", "Fora Município=F"},
              .Padrao = "D"},
             {.Nome = "Estabelecido", .Tipo = Texto(1), .Label = "", .Tag = 2, .Lista = simNao, .Padrao = "N", .Hint = "Estabelecido"},
             {.Nome = "PrestadorOptante",
              .Tipo = Texto(1),
              .Label = "Prestador Optante",
              .Em = Entradas,
              .Tag = 2,
              .Lista = {"Optante=S", "Não Optante=N"},
              .Padrao = "N",
              .Regra = PrestadorOptante},
             {.Nome = "AliqSN", .Tipo = Real, .Label = "Alíquota Simples Nacional", .Em = Entradas, .Tag = 2, .Formato = "##0.00"},
         }},
        {"GRPW",
         "",
         {
             {.Nome = "CodigoAtividade", .Tipo = Texto(10), .Label = "Atividade do Serviço", .Consulta = Servicos},
             {.Nome = "ModeloNota",
              .Tipo = Inteiro,
              .Label = "Modelo",
              .Lista = {"1 - Único=1", "2 - Série 1=2", "3 - Série 2=3", "4 - Série 3=4", "5 - Série 4=5", "6 - Série 5=6"}},
             {.Nome = "SerieNota",
              .Tipo = Inteiro,
              .Label = "Série",
              .Lista = {"1 - Serviço=1", "2 - Fatura=2", "3 - Cupom Fiscal=3", "4 - Série A=4", "5 - Série B=5", "6 - Única=6",
                        "7 - Conjulgada=7"}},
             {.Nome = "NaturezaOperacao",
              .Tipo = Inteiro,
              .Label = "Natureza Operação",
              .Lista = {"01 - Sem Dedução=1", "02 - Com Dedução/Incentivo=2", "03 - Isenta=3", "04 - Não Incidência=4", "05 - Imune=5",
                        "06 - Construção Civil=6", "07 - Regime de Estimativa=7", "08 - Sociedade Civil=8", "09 - Simples Municipal=9",
                        "10 - Simples=10", "11 - ISS Fixo=11"}},
         }},
        {"IPMFM",
         Todos,
         {
             {.Nome = "TipoDocumento",
              .Tipo = Inteiro,
              .Label = "Tipo do Documento",
              .Em = "Ent",
              .Consulta = Servicos,
              .TipoServico = DoSistema},
             {.Nome = "TipoDocumento",
              .Tipo = Inteiro,
              .Label = "Tipo do Documento",
              .Em = "Sai;EntRet;Ret",
              .Consulta = Servicos,
              .TipoServico = DoSistema,
              .Lista = {"1 - Nota Fiscal=1", "2 - Cupom Fiscal=2", "3 - Contrato=3", "4 - Recibo=4", "5 - Nota Fiscal Conjugada=5",
                        "7 - Nota Fiscal de Serviços Eletrônica=7", "8 - Cupom Fiscal Conjugado=8"}},
             {.Nome = "CodigoItemLista", .Tipo = Inteiro, .Label = "Código Lista Serviço", .Consulta = ServicosSemPonto},
             {.Nome = "LocalPrestacao",
              .Tipo = Inteiro,
              .Label = "Local Prestação Serviço",
              .Em = "Ent;Sai;EntRet",
              .Regra = BotaoMunicipio},
             {.Nome = "LocalPrestacao", .Tipo = Inteiro, .Label = "Local Prestação Serviço", .Em = "Ret", .Consulta = Municipios},
             {.Nome = "CST", .Tipo = Inteiro, .Label = CST, .Consulta = Servicos, .TipoServico = 31},
             {.Nome = "AlISSSimples", .Tipo = Decimal(2, 2), .Label = "Alíquota Simples Nacional", .Em = "Sai", .Formato = "#0.00"},
             {.Nome = "DocSimplesNacional", .Tipo = Curto, .Label = DeOptante, .Em = Entradas, .Tag = 2, .Lista = naoSim},
             {.Nome = "TributaISS", .Tipo = Texto(1), .Label = "Tributa o ISS no município", .Tag = 4, .Lista = simNao},
         }},
        {"ISSQN",
         "Sai;EntRet;Ret",
         {
             {.Nome = "TipoEscrituracao",
              .Tipo = Curto,
              .Label = "Tipo de Escrituração",
              .Em = "Sai",
              .Lista = TiposDeEscrituracao(),
              .Regra = EscrituracaoDaSaida},
             {.Nome = "TipoEscrituracao",
              .Tipo = Curto,
              .Label = "Tipo de Escrituração",
              .Em = "EntRet",
              .Lista = TiposDeEscrituracao(),
              .Regra = EscrituracaoRetida},
             {.Nome = "TipoEscrituracao", .Tipo = Curto, .Label = "Tipo de Escrituração", .Em = "Ret", .Lista = TiposDeEscrituracao()},
             {"NumeroSubDeclara", Inteiro, "Número da Obra", "EntRet"},
             {"NumeroSubDeclara", Inteiro, "Número Sub-Declaração", Saidas},
             {.Nome = "TipoLancamento",
              .Tipo = Texto(3),
              .Label = "Tipo de Lançamento",
              .Em = "EntRet",
              .Lista = TiposDeLancamento("1N;2N;3N;4N;7N;9N;10N;12N;11N;18N;17N;15N;16N;19N;17P;5T;11M;11S;13N;2P", 2,
                                         {{"11S", "Construção Civil - dedução de subempreitadas (S)"},
                                          {"17P", "Planos de Saúde (serviços tomados dedutíveis)(P)"}}),
              .Regra = LancamentoRetido},
             {.Nome = "TipoLancamento",
              .Tipo = Texto(3),
              .Label = "Tipo de Lançamento",
              .Em = Saidas,
              .Lista = TiposDeLancamento("1P;2P;3P;11P;18P;17P;15P;7S;12S;16S;8S;19S;10C;11M;13S", 1,
                                         {{"11M", "Serviços Tributados em Outro Município, para as escriturações (M)"}})},
             {.Nome = "DataPagamento", .Tipo = Data, .Label = "Data Pagamento", .Em = "EntRet", .Formato = "dd/mm/yyyy"},
             {.Nome = "TipoServico",
              .Tipo = Curto,
              .Label = "Tipo do Serviço",
              .Em = "EntRet",
              .Lista = {"1 - Produção=1", "2 - Artefinalização=2", "3 - Veiculação=3"}},
             {.Nome = "ValorDedutivel", .Tipo = Decimal(10, 2), .Label = "Valor Dedutível", .Em = "EntRet", .Formato = Valor},
             {.Nome = "AliqST",
              .Tipo = Decimal(5, 1),
              .Label = "Alíquota Sub. Tributária",
              .Em = "EntRet",
              .Formato = Valor,
              .Oculto = true},
             {.Nome = "ValorImpRetidoST",
              .Tipo = Decimal(10, 2),
              .Label = "Valor Imposto Retido Sub. Tribut.",
              .Formato = Valor,
              .Oculto = true},
             {.Nome = "ValorImpRetidoResp",
              .Tipo = Decimal(10, 2),
              .Label = "Imposto Retido por Resp. Solidária ",
              .Em = "EntRet",
              .Formato = Valor},
             {.Nome = "MatriculaObra", .Tipo = Inteiro, .Label = "Matrícula da Obra", .Em = "EntRet", .Oculto = true},
             {.Nome = "DeducaoPassagem",
              .Tipo = Decimal(10, 2),
              .Label = "Dedução Turismo - Passagens Aéreas",
              .Em = Saidas,
              .Formato = Valor},
             {.Nome = "DeducaoDiaria", .Tipo = Decimal(10, 2), .Label = "Dedução Turismo - Diárias", .Em = Saidas, .Formato = Valor},
             {.Nome = "TipoDocumento",
              .Tipo = Inteiro,
              .Label = "Tipo do Documento",
              .Lista = {"Nota Fiscal de Serviço=1", "Nota Fiscal Simplificada=2", "Nota Fiscal Fatura de Serviço=3",
                        "Nota Fiscal Modelo 1 ou 1A=4", "Talão Modelo 1 ou 1A=6", "Form. Contínuo Modelo 1 ou 1A=7", "Outros=99"}},
             {"PercRedBaseCalc", Real, "Percentual Redução Base de Cálculo"},
             {"ValorMatSubempr", Real, "Valor Materiais Subempreitada", "EntRet"},
             {"ValorTercSubEmpr", Real, "Valor Terceirizado Subempreitada", "EntRet"},
             {"ImpPagTerceirizadas", Real, "Imposto Pago Pelas Terceirizadas", "EntRet"},
         }},
        {"NotaCon",
         "",
         {
             {.Nome = "CodigoSerie",
              .Tipo = Inteiro,
              .Label = "Série",
              .Hint = "Informe o código da série da NF para exportação do arquivo",
              .Requerido = true},
             {.Nome = "NaturezaOperacao",
              .Tipo = Inteiro,
              .Label = "Natureza da Operação",
              .Tag = 2,
              .Lista = {"Prestação de Serviços=1", "Isento=2", "Imune=3", "Simples Remessa=4", "Anulada=5", "Vencida=6"}},
         }},
        {"Outplan",
         "",
         {
             {.Nome = "Series", .Tipo = Curto, .Label = "Série", .Lista = {"A=1", "AB=2", "Unica=3"}, .Padrao = "1"},
             {.Nome = "Situacao",
              .Tipo = Curto,
              .Label = "Situação",
              .Lista = {"Normal=1", "Cancelada=2", "Extravio=3", "ISS Retido(Órgãos Públicos)=4", "Pago em Outro Município=5"},
              .Padrao = "1"},
             {"CodigoAtividade", Texto(7), "Código Atividade"},
         }},
        {"Sefin",
         "",
         {
             {.Nome = "CNAE", .Tipo = Texto(15), .Label = "ID Atividade Econômica (ID do CNAE)", .Consulta = Servicos, .TipoServico = 14},
             {"CST", Inteiro, CST},
             {.Nome = "CEI", .Tipo = Texto(12), .Label = "Matrícula CNO", .Tag = 2},
             {.Nome = "ValorCompensacao", .Tipo = Decimal(16, 2), .Label = "Valor de Compensação", .Tag = 2, .Formato = Valor},
         }},
        {"SIGIISS",
         "Sai;EntRet;Ret",
         {
             {.Nome = "CodigoDoServico",
              .Tipo = Texto(8),
              .Label = "Código do Serviço",
              .Em = Saidas,
              .Consulta = ServicosSemPonto,
              .Requerido = true},
             {.Nome = "CodigoDoServico",
              .Tipo = Inteiro,
              .Label = "Codigo Servico",
              .Em = "EntRet",
              .Consulta = ServicosSemPonto,
              .Requerido = true},
             {.Nome = "TipoDaNotaFiscal",
              .Tipo = Texto(1),
              .Label = "Tipo da Nota Fiscal",
              .Em = Saidas,
              .Lista = {"Talão=T", "Formulário=F", "Jogo Solto=J"},
              .Requerido = true},
             {.Nome = "TipoDaNotaFiscal",
              .Tipo = Texto(1),
              .Label = "Tipo da Nota Fiscal",
              .Em = "EntRet",
              .Lista = {"Talão=T", "Formulário=F", "Recibo=R"},
              .Requerido = true},
             {"SubSerieNFAd", Texto(2), "SubSérie da Nota Fiscal", "EntRet"},
             {"AliqSimples", Decimal(2, 2), "Aliquota Simples", "EntRet", 3},
         }},
        {"GIPS",
         "",
         {
             {.Nome = "TipoDocumento",
              .Tipo = Texto(3),
              .Label = "Tipo Documento",
              .Lista = {"N - Nota Fiscal=N", "R - Recibo=R"},
              .Padrao = "N"},
             {"CodigoAtividade", Inteiro, "Código Atividade"},
             {.Nome = "Tipo Recolhimento",
              .Tipo = Texto(1),
              .Label = "",
              .Lista = {"P - Imposto Próprio=P", "O - Pago na Origem=O", "S - Imposto Retido por Empresa no Município=S",
                        "F - Imposto Retido por Empresa fora Município=F", "M - Imposto Retido e Pago fora Município=M", "I - Isento=I",
                        "C - Cancelada=C"},
              .Padrao = "P"},
             {.Nome = "CodigoCMC", .Tipo = Texto(15), .Label = "Cadastro Municipal do Contribuinte", .Regra = AtividadeDoEstab},
         }},
        {"Thema", "", {{.Nome = "CodigoAtividade", .Tipo = Texto(), .Label = "Número Serviço", .Consulta = ServicosSemPonto}}},
        {"SISS",
         "",
         {{.Nome = "CodigoTipoServico",
           .Tipo = Texto(8),
           .Label = "Código Tipo Serviço",
           .Consulta = ServicosSemPonto,
           .TipoServico = DoSistema}}},
        {"MEUISS",
         Todos,
         {
             {"CodigoAtividade", Texto(10), "Atividade", "Ent", 2, ServicosSemPonto},
             {.Nome = "CodigoAtividade", .Tipo = Texto(9), .Label = "Atividade", .Em = "Sai;EntRet;Ret", .Consulta = ServicosSemPonto},
             {.Nome = "CNAE_Atividade", .Tipo = Texto(15), .Label = "CNAE da Atividade", .Tag = 2},
         }},
        {"SondaImares",
         Todos,
         {
             {.Nome = "ModeloNota", .Tipo = Texto(1), .Label = "Modelo da nota fiscal", .Tag = 21, .Consulta = Servicos},
             {.Nome = "NaturezaOperacao", .Tipo = Texto(1), .Label = "Natureza da Operação", .Tag = 19, .Consulta = Servicos},
             {.Nome = "TipoISSQN",
              .Tipo = Texto(1),
              .Label = "Tipo de recolhimento do ISSQN",
              .Em = Saidas,
              .Lista = {"ISSQN Recolher=A", "ISSQN Retido por Terceiros=R"}},
             {.Nome = "SerieAdicional", .Tipo = Texto(3), .Label = "Série", .Tag = 20, .Consulta = Servicos},
         }},
        {"FISS",
         "",
         {
             {.Nome = "SerieDocumento", .Tipo = Texto(2), .Label = "Série do Documento", .Tag = 23, .Consulta = Servicos},
             {.Nome = "ModeloDocumento",
              .Tipo = Inteiro,
              .Label = "Modelo do Documento",
              .Lista = {"Modelo Único=", "Modelo 1=1", "Modelo 2=2"}},
             {.Nome = "TipoRecolhimento",
              .Tipo = Texto(1),
              .Label = "Tipo do Recolhimento",
              .Lista = {"A Recolher=A", "Retido na Fonte=R", "ISS Será Pago pelo Emissor da NF=E"}},
             {.Nome = "TipoDocumento", .Tipo = Texto(1), .Label = "Tipo do Documento", .Tag = 24, .Consulta = Servicos},
         }},
        {"Intellit",
         "Sai",
         {
             {"ART", Texto(), "Número da ART"},
             {"CEI", Texto(), "Número da matrícula da obra (CEI)"},
             {.Nome = "cServ", .Tipo = Texto(), .Label = "Código do serviço", .Consulta = Servicos, .TipoServico = 26},
         }},
        {"Digifred", "Sai", {{.Nome = "cSituacao", .Tipo = Real, .Label = "Código da Situação", .Consulta = Servicos, .TipoServico = 27}}},
        {"Abase",
         "",
         {
             {.Nome = "Modelo", .Tipo = Real, .Label = "", .Consulta = Servicos, .TipoServico = 28},
             {.Nome = "Serie", .Tipo = Real, .Label = "Série", .Consulta = Servicos, .TipoServico = 29},
             {.Nome = "SituacaoDocumento",
              .Tipo = Inteiro,
              .Label = "Situação Documento",
              .Lista = {"Emitido=1", "Extraviado=2", "Cancelado=3", "Não utilizado=4"}},
             {.Nome = "OptanteSimples", .Tipo = Inteiro, .Label = "Optante Simples", .Lista = naoSim},
             {"LocalPrestacao", Texto(8), "Local Prestação Serviço"},
             {.Nome = "SituacaoTribut", .Tipo = Real, .Label = "Situação Tributária", .Consulta = Servicos, .TipoServico = 30},
             {.Nome = "Servico", .Tipo = Texto(22), .Label = "Serviço", .Consulta = Servicos},
         }},
        {"Publica",
         "Ent;Sai;EntRet",
         {
             {.Nome = "CodigoServico", .Tipo = Texto(10), .Label = "Codigo do Item de Serviço", .Consulta = Servicos},
             {.Nome = "SituacaoTrib",
              .Tipo = Texto(2),
              .Label = "Situação Tributária",
              .Em = Entradas,
              .Consulta = Servicos,
              .TipoServico = 32},
             {.Nome = "SituacaoTrib",
              .Tipo = Texto(2),
              .Label = "Situação Tributária",
              .Em = "Sai",
              .Consulta = Servicos,
              .TipoServico = 33},
             {.Nome = "CodigoMunServ", .Tipo = Texto(7), .Label = MunicipioRAIS, .Consulta = Municipios},
         }},
        {"DDS",
         "Ent;Sai",
         {
             {.Nome = "TipoDocumento", .Tipo = Texto(), .Label = "Tipo do Documento", .Em = "Ent", .Lista = documentosDDS},
             {.Nome = "TipoDocumentoV3",
              .Tipo = Texto(),
              .Label = "Tipo do Documento",
              .Em = "Ent",
              .Tag = 3,
              .Lista = documentosDDS + QStringList{"Cupom Fiscal=F"}},
             {.Nome = "MotivoCancelamento",
              .Tipo = Texto(),
              .Label = "Motivo do Cancelamento:",
              .Em = "Sai",
              .Lista = {"=", "Desistência do Cliente=D", "Erro de Preenchimento=E", "Lacuna=L", "Rasura=R", "validade vencida=V"}},
             {.Nome = "CodigoBaseLegal", .Tipo = Curto, .Label = "Código Baseamento Legal", .Consulta = Servicos, .TipoServico = 34},
         }},
    };
}

}

// The number is brought to four places behind the state: SC and 67 give SC0067. SistemaProprio
// searches its map by this key, and the layouts SC0067, RS0080 and PR0094 have it as their root,
// so a change of the width would make both unreachable.
QString ChaveDoMunicipio(const QString &estado, int64_t municipio) { return estado + PreencherEsquerda(QString::number(municipio), 4); }

// Gives the number of the system that only this municipality has. For a key that isn't in the map
// QMap answers 0, which means that there is none.
int64_t SistemaProprio(const QString &estado, int64_t municipio)
{
    // The numbers go on from 27, behind the last one in Sistemas, and aren't in that table, so
    // NomeDoSistema has no name for them. CarregarVersao also uses them as version numbers of
    // Especifico, so they must agree with the versions registered in the database. The map is
    // built once, at the first call.
    static const QMap<QString, int64_t> proprios = {{"SC0067", 27}, {"RS0080", 28}, {"PR0094", 29}, {"RS0148", 30}, {"RS0202", 31}};
    return proprios.value(ChaveDoMunicipio(estado, municipio));
}

// A municipality's own number counts as Especifico only in that municipality: 27 in SC0067 becomes
// Especifico, 27 elsewhere stays 27, and a shared system such as 7 in SC0067 stays 7.
// CarregarVersao depends on this to choose between the exact version and the nearest one.
int64_t SistemaQueConta(const QString &estado, int64_t municipio, int64_t sistema)
{
    // The test for 0 is needed because SistemaProprio answers 0 for a municipality without its own
    // system. Without it, one that has no system at all would compare 0 with 0 and be taken for
    // Especifico. The cast gives both branches of the conditional the same type.
    return sistema != 0 && sistema == SistemaProprio(estado, municipio) ? int64_t(Especifico) : sistema;
}

// The short name is the root that goes into the name of a layout: 7 gives GissOnline, as in
// cdsGissOnlineEnt. For 4 the two names differ, DiUno-SigamWeb and DiUno.
QString NomeDoSistema(int64_t sistema, bool curto)
{
    // The first row with the number decides, so a number may stand in the table only once.
    for (const auto &conhecido : Sistemas)
        if (conhecido.Codigo == sistema)
            return curto ? conhecido.Raiz : conhecido.Nome;
    // Numbers that the table lacks, such as 0, 10 or 27, have no name. The short name of system 3
    // is empty as well, so an empty answer with curto doesn't prove that a number is unknown.
    return {};
}

// Upper and lower case don't matter in the name. cdsBETHASai gives five fields: CodigoAtividade,
// CodigoMunServ, the second form of DocSimplesNacional, AliqSimplesNacional and SerieISS.
// cdsBETHAEnt gives four, with the first form of DocSimplesNacional and without
// AliqSimplesNacional.
std::vector<TnCampo> CamposDoLayout(const QString &nome)
{
    // Built at the first call and kept for the later ones, since nothing in it depends on the
    // name. The fields that are answered are copies, so a caller that changes them leaves the
    // table as it is.
    static const std::vector<TnLayouts> todos = MontarLayouts();
    std::vector<TnCampo> campos;
    // Splitting an empty Sufixos still gives one empty text, so a layout without suffixes is tried
    // once, as cdsCPL. Em is compared by whole suffixes and not by parts of a text: a field for
    // Ent isn't given for EntRet, nor one for Ret. The loops go on after a match, so the fields of
    // two layouts with the same full name would be joined.
    for (const TnLayouts &layouts : todos)
        for (const QString &sufixo : QString(layouts.Sufixos).split(';'))
            if (!nome.compare(QString("cds") + layouts.Raiz + sufixo, Qt::CaseInsensitive))
                std::ranges::copy_if(layouts.Campos, back_inserter(campos),
                                     [&](const TnCampo &campo) { return !campo.Em || SepararNomes(campo.Em).contains(sufixo); });
    // A name that fits no layout gives an empty list and no error. The same happens with a suffix
    // that its root doesn't have, as in cdsDDSRet, so a caller can't tell a misspelled name from a
    // layout without fields.
    return campos;
}

}
