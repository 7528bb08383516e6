/*
 * Loads the establishments, partners, contacts and status events of one company into four client
 * data sets and shows the current establishment and partner as read-only parameter items. Each
 * data set is described by a page, which pairs a statement with the columns to show and, where
 * needed, a calculation over the statement's row. DataModuleCreate builds the fields and items
 * from the pages and has to run before Executar, which fills the data sets from those same pages.
 * After that the AfterScroll handlers keep the items in step with the current row, and for a
 * partner also decide which items are enabled.
 */
#include "nOrgDPConsultaGeralEmpresa_U.h"
#include "nDicionario.h"
#include "nOrgConsultaGeralBase_U.h"
#include "nSemControles.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nOrgConsultaGeralBase_U;

namespace nOrgDPConsultaGeralEmpresa_U {
namespace {

using TnLinha = const TnClientDataSet &;
using TnCalculo = std::function<Variant(TnLinha)>;

/// A column as it is shown; without a calculation it is the statement's column of its name.
struct TnColuna : TnColunaConsulta {
    // The two constructors differ in their third argument: a field type leaves Calculo empty, so
    // Carregar reads the statement column called like the field, while a function is run for each
    // row and the type moves to fourth place. A column without a calculation must therefore be
    // named exactly as the statement returns it.
    TnColuna(const char *nome, const char *caption, TnFieldType tipo = ftString) : TnColunaConsulta{nome, caption, tipo} {}
    TnColuna(const char *nome, const char *caption, TnCalculo calculo, TnFieldType tipo = ftString)
        : TnColunaConsulta{nome, caption, tipo}, Calculo(std::move(calculo))
    {}
    TnCalculo Calculo;
};
// A page is the single source for the fields, the items and the values of a data set, so a column
// added here appears in all three without further code. Comando takes one parameter, the company.
struct TnPagina {
    const char *Comando;
    std::vector<TnColuna> Colunas;
};

// ---- how values are written

QString Juntar(const QStringList &partes, const char *separador = " - ")
{
    QString texto;
    for (const QString &parte : partes)
        Add(texto, parte.trimmed(), separador);
    return texto;
}

// The returned function keeps its own copy of the column list, because it is stored in a page and
// called long after this one has returned. The same holds for the other functions here that return
// a calculation; those that keep bare pointers rely on being given string literals.
TnCalculo Partes(const QStringList &colunas)
{
    return [=](TnLinha l) {
        QStringList textos;
        for (const QString &coluna : colunas)
            textos << l[coluna].AsString();
        return Juntar(textos);
    };
}

/// Empty without the code.
TnCalculo Codigo(const char *codigo, const QStringList &nomes, int digitos = 4)
{
    // The code is padded with zeros on the left to the given number of digits, so 12 becomes 0012,
    // and a longer code is kept whole. Zero digits means no padding, which the activity codes use.
    // The test for null comes first, so that a missing code gives an empty text and not 0000.
    return [=](TnLinha l) {
        return l[codigo].IsNull() ? "" : Juntar({l[codigo].AsString().rightJustified(digitos, '0'), Partes(nomes)(l).AsString()});
    };
}

TnCalculo Opcao(const char *coluna, const std::map<int64_t, QString> &nomes)
{
    // A value outside the map is shown as it is stored, so an unknown code stays visible. The test
    // for null has to come before AsInteger, or a null could be taken for the entry of 0 and a
    // SimNao column would read "Não".
    return [=](TnLinha l) {
        return !l[coluna].IsNull() && nomes.contains(l[coluna].AsInteger()) ? nomes.at(l[coluna].AsInteger()) : l[coluna].AsString();
    };
}

TnCalculo SimNao(const char *coluna) { return Opcao(coluna, {{0, "Não"}, {1, "Sim"}}); }

TnCalculo DoDicionario(const char *coluna, const char *entrada)
{
    // The dictionary is asked when a row is read, not when the calculation is made. The pages are
    // constants built while the program or plugin is being loaded, too early to depend on
    // Dicionario().
    return [=](TnLinha l) { return Dicionario().PegarNomeValores(entrada, l[coluna].AsVariant()); };
}

/// Without an end, the stored date is the far one.
TnCalculo DataFim(const char *coluna)
{
    // An empty Variant leaves the date field blank; any other date goes through as a date and not
    // as text, which is why these columns are declared as ftDate.
    return [=](TnLinha l) { return l[coluna].AsDateTime() == DataFinalAberta() ? Variant() : l[coluna].AsVariant(); };
}

TnCalculo Endereco(const QString &dono)
{
    // The owner's name completes the column names: with "ESTAB" the number is read from
    // NUMENDERESTAB and the street from ENDERECOESTAB. The type of street comes from the joined
    // table and has no such ending. A house number of 0 counts as none and is left out.
    return [=](TnLinha l) {
        const TField &numero = l["NUMENDER" + dono];
        return Juntar({l["DESCRTIPOLOGRAD"].AsString(), l["ENDERECO" + dono].AsString(), numero.AsInteger() ? numero.AsString() : "",
                       l["COMPLENDER" + dono].AsString()},
                      " ");
    };
}

TnCalculo Telefone(const char *ddd, const char *numero, const char *ramal = nullptr)
{
    // The extension is optional because not every statement has a column for it; without one an
    // empty text is passed, which MontarTelefone leaves out.
    return [=](TnLinha l) { return MontarTelefone(l[ddd].AsString(), l[numero].AsString(), ramal ? l[ramal].AsString() : ""); };
}

// Reads TIPOINSCR and INSCRFEDERAL from the statement's row, so a page that uses it must select
// both, whether or not it shows them. Type 2 is written with "CNPJ" in front of the number.
Variant InscricaoFederal(TnLinha l)
{
    return Juntar({Opcao("TIPOINSCR", {{1, "CPF"}, {2, "CNPJ"}, {3, "CNO"}})(l).AsString(), l["INSCRFEDERAL"].AsString()});
}

Variant Registro(TnLinha l)
{
    const TnCalculo tipo = Opcao(
        "TIPOREGIST",
        {{0, ""}, {1, "Junta Comercial"}, {2, "Cartório"}, {3, "OAB"}, {4, "CEI"}, {5, "Em Branco"}, {6, "Cartório Pessoas Jurídicas"}});
    return Juntar({tipo(l).AsString(), l["NUMEROREGIST"].AsString(), l["DATAREGIST"].AsString()});
}

Variant NaturezaJuridica(TnLinha l)
{
    // The fourth digit is set off by a point: 2062 is written as 206.2. Digits after the fourth
    // would not be shown.
    const QString codigo = l["CODIGONATURJURID"].AsString();
    return Juntar({codigo.left(3) + '.' + codigo.mid(3, 1), l["DESCRNATURJURID"].AsString()});
}

// The partner is tested before the establishment, so a contact that has both codes is listed as
// "Sócio". One with neither belongs to the company itself.
Variant TipoContato(TnLinha l) { return !l["CODIGOSOCIO"].IsNull() ? "Sócio" : !l["CODIGOESTAB"].IsNull() ? "Filial" : "Empresa"; }

// ---- the pages

const TnPagina Estabs{
    "select E.*, EM.NOMEEMPRESA, TL.DESCRTIPOLOGRAD, ES.NOMEESTADO, M.NOMEMUNIC, N.DESCRNATURJURID, T.DESCRTABELAFERIADO from ESTAB E "
    "join EMPRESA EM on E.CODIGOEMPRESA = EM.CODIGOEMPRESA left join ESTADO ES on E.SIGLAESTADO = ES.SIGLAESTADO "
    "left join MUNICIPIO M on E.SIGLAESTADO = M.SIGLAESTADO and E.CODIGOMUNIC = M.CODIGOMUNIC "
    "left join NATURJURIDICA N on E.CODIGONATURJURID = N.CODIGONATURJURID left join TABELAFERIADO T on E.CODIGOTABFERIADO = T.CODIGOTABFERIADO "
    "left join TIPOLOGRADOURO TL on TL.CODIGOTIPOLOGRAD = E.CODIGOTIPOLOGRAD where E.CODIGOEMPRESA = :pCodigoEmpresa order by E.NOMEESTAB",
    {{"EMPRESA", "Empresa", Codigo("CODIGOEMPRESA", {"NOMEEMPRESA"})},
     {"FILIAL", "Filial", Codigo("CODIGOESTAB", {"NOMEESTAB", "NOMEFANTASIA"})},
     {"INSCRICAOFEDERAL", "Inscrição Federal", InscricaoFederal},
     {"ENDERECO", "Endereço", Endereco("ESTAB")},
     {"BAIRROENDERESTAB", "Bairro"},
     {"DATAALTERENDER", "Data Última Alteração Endereço", ftDate},
     {"ESTADO", "Estado", Partes({"NOMEESTADO", "SIGLAESTADO"})},
     {"MUNICIPIO", "Município", Codigo("CODIGOMUNIC", {"NOMEMUNIC"})},
     {"CEPENDERESTAB", "CEP"},
     {"TELEFONE", "Telefone", Telefone("DDDFONE", "NUMEROFONE")},
     {"FAX", "Fax", Telefone("DDDFAX", "NUMEROFAX")},
     {"CXPOSTAL", "Caixa Postal", Partes({"CAIXAPOSTAL", "SIGLAESTADOCXP", "CEPCAIXAPOSTAL"})},
     {"EMAIL", "E-Mail"},
     {"PAGINAINTERNET", "Home Page"},
     {"DATAINICIOATIV", "Início da Atividade", ftDate},
     {"DATAENCERATIV", "Encerramento da Atividade", DataFim("DATAENCERATIV"), ftDate},
     {"NATUREZAJURIDICA", "Natureza Jurídica", NaturezaJuridica},
     {"ATIVIDADEFEDERAL", "Atividade Federal", Codigo("CODIGOATIVFEDERAL", {"DESCRATIVFEDESTAB"}, 0)},
     {"DATAALTERATIVFED", "Data Alteração Atividade Federal", ftDate},
     {"REGISTRO", "Tipo - Número - Data Registro", Registro},
     {"OBSERVREGIST", "Observação Registro"},
     {"INSCRESTAD", "Inscrição Estadual"},
     {"ATIVIDADEESTADUAL", "Atividade Estadual", Codigo("CODIGOATIVESTAD", {"DESCRATIVESTESTAB"}, 0)},
     {"INSCRMUNIC", "Inscrição Municipal"},
     {"ATIVIDADEMUNICIPAL", "Atividade Municipal", Codigo("CODIGOATIVMUNIC", {"DESCRATIVMUNESTAB"}, 0)},
     {"TABELAFERIADO", "Tabela Feriado", Codigo("CODIGOTABFERIADO", {"DESCRTABELAFERIADO"})},
     {"VALORNOMINALCOTAS", "Valor Nominal das Cotas", ftFloat},
     {"CAPITALSOCIAL", "Capital Social", ftFloat}}};

// States and municipalities are joined more than once, for the address, the identity card and the
// birthplace, so the repeated names get aliases such as NOMEESTADONASC for the calculations to
// tell them apart. A municipality is matched by state and code together. The lookups are left
// joins, so a partner with gaps in the record is still listed. TIPOINSCR has no caption: it gets a
// field but no item, and SetarEnabledCamposPorTipoInscr reads it.
const TnPagina Socios{
    "select S.*, E.NOMEEMPRESA, ES.NOMEESTADO, ESRG.NOMEESTADO NOMEESTADOORG, ESNA.NOMEESTADO NOMEESTADONASC, M.NOMEMUNIC, "
    "MNA.NOMEMUNIC NOMEMUNICNASC, TL.DESCRTIPOLOGRAD, O.SIGLAORGAOEMISSOR from SOCIO S join EMPRESA E on E.CODIGOEMPRESA = S.CODIGOEMPRESA "
    "left join ESTADO ES on ES.SIGLAESTADO = S.SIGLAESTADO left join ESTADO ESRG on ESRG.SIGLAESTADO = S.SIGLAESTADORG "
    "left join ESTADO ESNA on ESNA.SIGLAESTADO = S.SIGLAESTADONASC "
    "left join MUNICIPIO M on M.SIGLAESTADO = S.SIGLAESTADO and M.CODIGOMUNIC = S.CODIGOMUNIC "
    "left join MUNICIPIO MNA on MNA.SIGLAESTADO = S.SIGLAESTADONASC and MNA.CODIGOMUNIC = S.CODIGOMUNICNASC "
    "left join TIPOLOGRADOURO TL on TL.CODIGOTIPOLOGRAD = S.CODIGOTIPOLOGRAD left join ORGAOEMISSOR O on O.CODIGOORGAOEMISSOR = S.CODIGOORGAOEMISSORRG "
    "where S.CODIGOEMPRESA = :pCodigoEmpresa order by S.NOMESOCIO",
    {{"EMPRESA", "Empresa", Codigo("CODIGOEMPRESA", {"NOMEEMPRESA"})},
     {"SOCIO", "Sócio", Codigo("CODIGOSOCIO", {"NOMESOCIO"})},
     {"TIPOINSCR", "", ftSmallint},
     {"INSCRICAOFEDERAL", "Inscrição Federal", InscricaoFederal},
     {"DESCRCARGO", "Cargo"},
     {"ENDERECO", "Endereço", Endereco("SOCIO")},
     {"BAIRROENDERSOCIO", "Bairro"},
     {"ESTADO", "Estado", Partes({"NOMEESTADO", "SIGLAESTADO"})},
     {"MUNICIPIO", "Município", Codigo("CODIGOMUNIC", {"NOMEMUNIC"})},
     {"CEPENDERSOCIO", "CEP"},
     {"TELEFONE", "Telefone", Telefone("DDDFONE", "NUMEROFONE", "RAMAL")},
     {"FAX", "Fax", Telefone("DDDFAX", "NUMEROFAX")},
     {"EMAIL", "E-Mail"},
     {"RESPLEGAL", "Responsável Legal", SimNao("RESPLEGAL")},
     {"TIPOSOCIO", "Tipo de Sócio"},
     {"PERCENTCOTAS", "Percentual das Cotas", ftFloat},
     {"QUANTCOTAS", "Quantidade de Cotas", ftFloat},
     {"PARTICIPAASSIS", "Participa das Assinaturas", SimNao("PARTICIPAASSIS")},
     {"NUMEROINSCRINSS", "Inscrição INSS"},
     {"DATAINICIOSOCIO", "Data Início Sócio", ftDate},
     {"PISSOCIO", "PIS"},
     {"DATAFIMSOCIO", "Data Fim Sócio", DataFim("DATAFIMSOCIO"), ftDate},
     {"NUMERORG", "Número RG"},
     {"SIGLAORGAOEMISSOR", "Órgão Emissor"},
     {"ESTADORG", "Estado RG", Partes({"NOMEESTADOORG", "SIGLAESTADORG"})},
     {"TITULOELEITORNUMERO", "Título de Eleitor"},
     {"TITULOELEITORZONA", "Zona"},
     {"TITULOELEITORSECAO", "Seção"},
     {"DECLARAFISICAESCRIT", "Declaração Pessoa Física", SimNao("DECLARAFISICAESCRIT")},
     {"DATANASC", "Data de Nascimento", ftDate},
     {"ESTADONASC", "Estado Nascimento", Partes({"NOMEESTADONASC", "SIGLAESTADONASC"})},
     {"MUNICIPIONASC", "Município Nascimento", Codigo("CODIGOMUNICNASC", {"NOMEMUNICNASC"})},
     {"NACIONALIDADE", "Nacionalidade", DoDicionario("NACIONALIDADE", "DICNACIONALIDADERAIS")},
     {"GRAUINSTR", "Grau de Instrução", DoDicionario("GRAUINSTR", "DICGRAUINSTRRAIS")},
     {"FORMACAO", "Formação"},
     {"ESTADOCIVIL", "Estado Civil", DoDicionario("ESTADOCIVIL", "TIPOESTADOCIVIL")},
     {"REGIMECASAMENTO", "Regime de Casamento", DoDicionario("REGIMECASAMENTO", "CODIGOREGIMEUNIAO")},
     {"MAIORMENORIDADE", "Idade", Opcao("MAIORMENORIDADE", {{0, "Em Branco"}, {1, "Maior"}, {2, "Menor"}})},
     {"QUALIFICACAOSOCIO", "Qualificação"},
     {"NOMEREPRESLEGAL", "Representante Legal"},
     {"CPFRESPRESLEGAL", "CPF do Representante"},
     {"QUALIFRESPRESLEGAL", "Qualificação do Representante"}}};

// The left join gives one row for each phone and keeps a contact that has none. The order by
// contact code is required: CalarRepeticoes compares each row only with the one before it.
const TnPagina Contatos{
    "select C.CODIGOCONTATO CONTATOCODIGO, C.NOMECONTATO CONTATONOME, C.EMAIL CONTATOEMAIL, C.CODIGOESTAB, C.CODIGOSOCIO, CF.DDD, CF.FONE, "
    "CF.RAMAL, CF.OBSERVFONECONTATO from CONTATO C left join CONTATOFONE CF on C.CODIGOCONTATO = CF.CODIGOCONTATO "
    "where C.CODIGOEMPRESA = :pCodigoEmpresa order by C.CODIGOCONTATO",
    {{"TIPOCONTATO", "Tipo Contato", TipoContato},
     {"CONTATOCODIGO", "Contato", ftInteger},
     {"CONTATONOME", "Nome"},
     {"CONTATOEMAIL", "E-Mail"},
     {"TELEFONE", "Telefone", Telefone("DDD", "FONE", "RAMAL")},
     {"OBSERVFONECONTATO", "Observação"}}};

// The establishment and the user are inner joins, so an event is listed only when both exist. The
// order follows each establishment's events by their sequence number.
const TnPagina Situacoes{
    "select H.*, U.NOMEUSUARIO from HISTORICOEMPRESA H join ESTAB E on E.CODIGOEMPRESA = H.CODIGOEMPRESA and E.CODIGOESTAB = H.CODIGOESTAB "
    "join USUARIO U on U.CODIGOUSUARIO = H.CODIGOUSUARIO where H.CODIGOEMPRESA = :pCodigoEmpresa order by H.CODIGOESTAB, H.SEQ",
    {{"CODIGOESTAB", "Filial", ftInteger},
     {"DATAEVENTO", "Data Evento", ftDate},
     {"TIPOEVENTO", "Tipo Evento", DoDicionario("TIPOEVENTO", "DICTIPOEVENTOHISTORICO")},
     {"MOTIVO", "Motivo ", DoDicionario("MOTIVO", "DICMOTIVOHISTORICO")},
     {"ANOTACOES", "Anotações Diversas"},
     {"NOMEUSUARIO", "Usuário"},
     {"DATAHORALCTO", "Hora Lançamento", ftTimeStamp}}};

// The columns are handed on as plain TnColunaConsulta, without their calculations, since making
// the fields needs just name, caption and type.
void Criar(TnClientDataSet &dados, const TnPagina &pagina) { CriarColunas(dados, {pagina.Colunas.begin(), pagina.Colunas.end()}); }

// Replaces the rows of a data set with those of the page's statement. The data set must already
// have been through Criar with the same page.
void Carregar(TnClientDataSet &dados, const TnPagina &pagina, int64_t empresa)
{
    const TnSemControles semControles(dados);
    dados.EmptyDataSet();
    for (const auto lidas = ExecutarSQL(pagina.Comando, {empresa}); !lidas->Eof(); lidas->Next()) {
        // AppendRecord assigns by position, so the values have to follow the order in which Criar
        // made the fields; both walk pagina.Colunas. Calculations get the statement's row and not
        // the new record, and can use columns that are never shown.
        VariantList valores;
        for (const TnColuna &coluna : pagina.Colunas)
            valores.push_back(coluna.Calculo ? coluna.Calculo(*lidas) : (*lidas)[coluna.Nome].AsVariant());
        dados.AppendRecord(valores);
    }
    dados.First();
}

void CriarItem(TnpqPowerParam &itens, const QString &nome, const QString &caption)
{
    itens.AddParam(nome, {{"DisplayLabel", caption}, {"DisplayWidth", 36}}).Campo.Definicao.ReadOnly = true;
}

// The "t" in front of the name is what MostrarLinha removes again to find the column. Columns with
// an empty caption get no item.
void CriarItens(TnpqPowerParam &itens, const TnPagina &pagina)
{
    for (const TnColuna &coluna : pagina.Colunas)
        if (!coluna.Caption.isEmpty())
            CriarItem(itens, "t" + coluna.Nome, coluna.Caption);
}

// Works only for sets made by CriarItens, whose names lead back to a column: "tEMAIL" without its
// first letter is the field EMAIL. The company's own items start with "p" and have no data set
// behind them, so MostrarEmpresa fills them directly.
void MostrarLinha(TnpqPowerParam &itens, const TnClientDataSet &dados)
{
    for (int i = 0; i < itens.GetCount(); ++i)
        itens.GetParams(i) = dados[itens.GetParams(i).Alias().mid(1)].Text();
}

}

QString MontarTelefone(const QString &ddd, const QString &numero, const QString &ramal)
{
    QString fone = numero.trimmed();
    // The hyphen goes before the last four digits, so 33334444 becomes 3333-4444. A number that
    // already has one, or has four characters or fewer, is left alone.
    if (fone.size() > 4 && !fone.contains('-'))
        fone.insert(fone.size() - 4, '-');
    // An extension that is empty, zero or not a number converts to 0 and is dropped.
    return TemDados("(", ddd.trimmed(), ") ") + fone + (ramal.toLongLong() > 0 ? " R." + ramal.trimmed() : "");
}

void TnOrgDPConsultaGeralEmpresa::DataModuleCreate()
{
    TnDMPowerParam::DataModuleCreate();
    // Fields come first, then the items, then the handlers, because a handler reads the fields and
    // writes the items as soon as a row changes.
    Criar(nClientDataSetEstab, Estabs);
    Criar(nClientDataSetSocio, Socios);
    Criar(nClientDataSetContato, Contatos);
    Criar(nClientDataSetSituacao, Situacoes);
    CriarItem(npqPowerParamEmpresa, "pCodigoContadorResp", "Contador Responsável");
    CriarItem(npqPowerParamEmpresa, "pCodigoSocioResp", "Sócio Responsável");
    CriarItem(npqPowerParamEmpresa, "pTipoEnquadramento", "Tipo Enquadramento na Junta Comercial");
    CriarItens(npqPowerParamEstab, Estabs);
    CriarItens(npqPowerParamSocio, Socios);
    nClientDataSetEstab.AfterScroll = [this](TnClientDataSet &estab) { MostrarLinha(npqPowerParamEstab, estab); };
    nClientDataSetSocio.AfterScroll = [this](TnClientDataSet &) { MostrarSocio(); };
}

void TnOrgDPConsultaGeralEmpresa::Executar()
{
    TnDMPowerParam::Executar();
    const int64_t empresa = Param("pCodigoEmpresa").AsInteger();
    MostrarEmpresa(empresa);
    Carregar(nClientDataSetEstab, Estabs, empresa);
    Carregar(nClientDataSetSocio, Socios, empresa);
    Carregar(nClientDataSetContato, Contatos, empresa);
    Carregar(nClientDataSetSituacao, Situacoes, empresa);
    // Has to follow the loading of the contacts, as it works on their finished rows.
    CalarRepeticoes();
    // Fills the items once explicitly from the rows on which loading ended, so they do not depend
    // on a scroll to show the first establishment and partner.
    MostrarLinha(npqPowerParamEstab, nClientDataSetEstab);
    MostrarSocio();
}

void TnOrgDPConsultaGeralEmpresa::MostrarEmpresa(int64_t empresa)
{
    // The partner is matched by company and code together, as in the other statements. Only the
    // current row of the result is read, without a loop. The calculations of the pages serve here
    // too, since they accept any data set that has their columns.
    const auto cfg = ExecutarSQL("select G.CONTADORRESPCNPJ, C.NOMECONT, G.SOCIORESPCNPJ, S.NOMESOCIO, G.TIPOENQUAD from CFGEMPRESAGEM G "
                                 "left join CONTADOR C on G.CONTADORRESPCNPJ = C.CODIGOCONT "
                                 "left join SOCIO S on G.CODIGOEMPRESA = S.CODIGOEMPRESA and G.SOCIORESPCNPJ = S.CODIGOSOCIO "
                                 "where G.CODIGOEMPRESA = :pCodigoEmpresa",
                                 {empresa});
    npqPowerParamEmpresa.Param("pCodigoContadorResp") = Codigo("CONTADORRESPCNPJ", {"NOMECONT"})(*cfg);
    npqPowerParamEmpresa.Param("pCodigoSocioResp") = Codigo("SOCIORESPCNPJ", {"NOMESOCIO"})(*cfg);
    npqPowerParamEmpresa.Param("pTipoEnquadramento") =
        Opcao("TIPOENQUAD", {{1, "Normal"}, {2, "Empresa de Pequeno Porte"}, {3, "MicroEmpresa"}})(*cfg);
}

/// A contact with several phones is named on its first row only.
void TnOrgDPConsultaGeralEmpresa::CalarRepeticoes()
{
    TnClientDataSet &contatos = nClientDataSetContato;
    Variant anterior;
    contatos.ForEach([&] {
        // The exchange stores the current code and returns the previous one, so a difference marks
        // the first row of a contact, which stays as it is. With codes 5, 5, 5, 8 the second and
        // third rows are cleared. The code is remembered before the field is cleared, so the third
        // row is still compared with 5 and not with an empty field.
        if (std::exchange(anterior, contatos["CONTATOCODIGO"].AsVariant()) != contatos["CONTATOCODIGO"].AsVariant())
            return;
        TnEdicao edicao(contatos);
        for (const char *coluna : {"TIPOCONTATO", "CONTATOCODIGO", "CONTATONOME", "CONTATOEMAIL"})
            contatos[coluna].Clear();
        edicao.Post();
    });
}

void TnOrgDPConsultaGeralEmpresa::MostrarSocio()
{
    MostrarLinha(npqPowerParamSocio, nClientDataSetSocio);
    SetarEnabledCamposPorTipoInscr();
}

void TnOrgDPConsultaGeralEmpresa::SetarEnabledCamposPorTipoInscr()
{
    // Type 1 is a CPF, that is, a natural person; the personal documents, birth data and marital
    // status are enabled for no other type.
    const bool pessoa = nClientDataSetSocio["TIPOINSCR"].AsInteger() == 1;
    for (const char *item : {"TNUMEROINSCRINSS", "TPISSOCIO", "TNUMERORG", "TSIGLAORGAOEMISSOR", "TESTADORG", "TTITULOELEITORNUMERO",
                             "TTITULOELEITORZONA", "TTITULOELEITORSECAO", "TDATANASC", "TESTADONASC", "TMUNICIPIONASC", "TNACIONALIDADE",
                             "TGRAUINSTR", "TFORMACAO", "TESTADOCIVIL", "TREGIMECASAMENTO", "TMAIORMENORIDADE"})
        npqPowerParamSocio.EdEnabledField(item, pessoa);
    // The legal representative applies just to a minor. The data set holds the calculated text and
    // not the stored 2, so this comparison must keep to the wording given for MAIORMENORIDADE in
    // Socios.
    for (const char *item : {"TNOMEREPRESLEGAL", "TCPFRESPRESLEGAL", "TQUALIFRESPRESLEGAL"})
        npqPowerParamSocio.EdEnabledField(item, pessoa && nClientDataSetSocio["MAIORMENORIDADE"].AsString() == "Menor");
}

N_CLASSE(TnOrgDPConsultaGeralEmpresa);

}
