/*
 * Runs credit enquiries at Serasa for an office and keeps their answers. AbrirProcesso loads the
 * services and the account before it opens the form; ConsultaPadrao then sends the request through
 * Chamar, puts the answer into XMLDoc and records it, except for a balance enquiry. The enquiry's
 * input, the account and the last answer are fields of one shared object, so they must be set
 * before the call and are replaced by the next one. Problems are reported as exceptions with a
 * text for the user.
 */
#include "zIriEntidadeSpc.h"
#include "nCripto.h"
#include "nDM.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nRTF.h"
#include "nSOAP.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"
#include <QTextDocumentFragment>
#include <QXmlStreamReader>
#include <algorithm>

using namespace zIriTipos;

namespace zIriEntidadeSpc {

namespace {

// Gives the name of the remote operation, or an empty text for the values that have none. Chamar
// relies on the empty text to refuse such a service before it sends anything.
QString Operacao(TnTpServSerasa servico)
{
    switch (servico) {
    case ssConsultaChequeSERASA: return "ConsultaChequeSERASA";
    case ssConsultaConcentreSERASA: return "ConsultaConcentreSERASA";
    case ssConsultaDetalhadaSERASA: return "ConsultaDetalhadaSERASA";
    case ssConsultaSaldoCliente: return "ConsultaSaldoCliente";
    case ssConsultaSimplesSERASA: return "ConsultaSimplesSERASA";
    case ssConsultaSinteseCadastralSERASA: return "ConsultaSinteseCadastralSERASA";
    case ssConsultaSinteseEmpresarialSERASA: return "ConsultaSinteseEmpresarialSERASA";
    case ssConsultaTelefoneEnderecoSERASA: return "ConsultaTelefoneEnderecoSERASA";
    case ssNenhum:
    case ssConsultaHistorico: break;
    }
    return {};
}

/// The answer is stored and shown: should it repeat the password, that stays out. A password of digits may be anybody's figure
/// or house number, and goes only where the text or its name speaks of a password.
QString SemSenha(const QString &resposta, const QString &senha)
{
    // Both patterns keep the part that may be changed in group 2, the text after a tag or the
    // value of an attribute, while the whole match includes the name that is tested below.
    static const QRegularExpression texto("(<[^<>]*>)([^<]+)");
    static const QRegularExpression atributo(R"re(([^\s<>=]+)="([^"]*)")re"), algarismos("^[\\d.,]+$");
    static const QRegularExpression fala("senha|password", QRegularExpression::CaseInsensitiveOption);
    QString limpa = resposta;
    if (senha.isEmpty())
        return limpa;
    for (const QRegularExpression *padrao : {&atributo, &texto}) {
        QList<QRegularExpressionMatch> achados;
        // Collects the matches last first: replacing from the end leaves the positions of the
        // earlier ones valid.
        for (const QRegularExpressionMatch &achado : padrao->globalMatch(limpa))
            achados.prepend(achado);
        // With the password "1234", "<Numero>1234</Numero>" stays and "<Senha>1234</Senha>" loses
        // its text. Other passwords go wherever they appear, both as typed and escaped, as
        // "a&amp;b" for "a&b".
        for (const QRegularExpressionMatch &achado : achados)
            if (!senha.contains(algarismos) || achado.captured().contains(fala))
                limpa.replace(achado.capturedStart(2), achado.capturedLength(2),
                              achado.captured(2).remove(senha.toHtmlEscaped()).remove(senha));
    }
    return limpa;
}

}

TnConsultaSPC &TnConsultaSPC::GetInstance() { return TnSingleton<TnConsultaSPC>::GetInstance(); }
void TnConsultaSPC::Destruir() { TnSingleton<TnConsultaSPC>::ReleaseInstance(); }

void TnConsultaSPC::CarregarServicoSerasa()
{
    // The joins limit the list to the services assigned to this office, and give nothing when the
    // office has no Serasa configuration.
    const auto servicos = ExecutarSQL(
        "select S.CODIGOSERVICO, S.DESCRSERVICO, S.TEXTOSERVICO, S.CONSULTACPF, S.CONSULTACNPJ, S.VALORCPF, S.VALORCNPJ, S.ARQUIVOXSL "
        "from SERVICOSERASA S join EMPRESACFGSERASAITEM I on I.CODIGOSERVICO = S.CODIGOSERVICO join EMPRESACFGSERASA E on E.CODIGOESCRIT = I.CODIGOESCRIT "
        "where E.CODIGOESCRIT = :pCodigoEscrit order by S.CODIGOSERVICO",
        {CodigoEscrit});
    if (servicos->IsEmpty())
        throw Exception(
            "Não existem serviços cadastrados disponíveis. Configure em Configurações \\ Pesquisa Financeira \\ Configurações Serasa");
    // Cleared only once there is something to load, so the exception above leaves the former list
    // in place. Pointers handed out by GetServicoSerasa end here.
    ListaServicoSerasa.clear();
    servicos->ForEach([&] {
        // A reference to the data set itself, so the fields read below are those of the row that
        // ForEach stands on.
        const TnClientDataSet &linha = *servicos;
        auto servico = std::make_unique<TnServicoSerasa>();
        servico->CodigoServico = linha["CODIGOSERVICO"].AsInteger();
        servico->DescrServico = linha["DESCRSERVICO"].AsString();
        servico->TextoServico = linha["TEXTOSERVICO"].AsString();
        servico->ConsultaCPF = linha["CONSULTACPF"].AsBoolean();
        servico->ConsultaCNPJ = linha["CONSULTACNPJ"].AsBoolean();
        servico->ValorCPF = linha["VALORCPF"].AsFloat();
        servico->ValorCNPJ = linha["VALORCNPJ"].AsFloat();
        servico->ArquivoXSL = LerLeiaute(linha["ARQUIVOXSL"].AsString());
        ListaServicoSerasa.push_back(std::move(servico));
    });
}

void TnConsultaSPC::CarregarConfiguracaoEmpresa()
{
    const Variant conta =
        PegarValorCampo("EMPRESACFGSERASA", "USUARIOSERASA, SENHASERASA, AMBIENTE", "CODIGOESCRIT = :ESCRIT", {CodigoEscrit});
    Usuario = conta[0].AsString();
    // Kept as it is stored, still encrypted; Chamar decrypts it for the request.
    Senha = conta[1].AsString();
    // The cast takes whatever number is stored; Chamar checks that it is one of the two
    // environments.
    Ambiente = TnAmbienteSerasa(conta[2].AsInteger());
}

// Returns null for an unknown code. The list keeps ownership, so the pointer is good until the
// services are loaded again.
const TnServicoSerasa *TnConsultaSPC::GetServicoSerasa(int64_t codigoServico) const
{
    const auto servico = std::ranges::find(ListaServicoSerasa, codigoServico, &TnServicoSerasa::CodigoServico);
    return servico == ListaServicoSerasa.end() ? nullptr : servico->get();
}

// Pairs a label with prices and the service's code as text, for a choice by the user. History and
// balance are left out, as they are no enquiries about a person.
std::vector<std::pair<QString, QString>> TnConsultaSPC::ListaServicos() const
{
    // Shows at least two decimals and up to four.
    const QString mascara = "#,##0.00##";
    std::vector<std::pair<QString, QString>> lista;
    for (const auto &servico : ListaServicoSerasa)
        if (servico->CodigoServico != ssConsultaHistorico && servico->CodigoServico != ssConsultaSaldoCliente)
            lista.push_back({servico->DescrServico + " | CPF: R$ " + FormatFloat(mascara, servico->ValorCPF) + " - CNPJ: R$ "
                                 + FormatFloat(mascara, servico->ValorCNPJ),
                             QString::number(servico->CodigoServico)});
    return lista;
}

void TnConsultaSPC::AbrirProcesso(TDicSimNao visualizar)
{
    // Comes first because it raises when the office has no services, and then no form is created.
    CarregarServicoSerasa();
    CarregarConfiguracaoEmpresa();
    Visualizar = visualizar;
    const auto processo = ExigirDMNovo("TnMobDPConsultaSPC");
    TnFormulario &form = processo->CriarForm();
    form.Tamanho = {1000, 700};
    form.Maximizado = visualizar == dcSim;
    ShowModal(*processo);
}

double TnConsultaSPC::ConsultarSaldo()
{
    // Leaves the answer in XMLDoc, where it is parsed from; a balance is not recorded in
    // PESSOACONSULTA.
    ConsultaPadrao(ssConsultaSaldoCliente);
    QXmlStreamReader xml(XMLDoc);
    // Takes the first element called "Saldo"; a text in it that is no number counts as 0. The loop
    // also ends on malformed XML, which leads to the exception below.
    while (!xml.atEnd())
        if (xml.readNext() == QXmlStreamReader::StartElement && xml.name() == u"Saldo")
            return StrToFloatDef(Trim(xml.readElementText()));
    XMLDoc.clear();
    throw Exception("O Serasa não informou o saldo.");
}

void TnConsultaSPC::ConsultaPadrao(TnTpServSerasa servico)
{
    // Emptied before the call, so that a failed enquiry doesn't leave the previous person's answer
    // behind.
    XMLDoc.clear();
    QString resposta = Chamar(servico);
    // Style sheets look for the elements without these names.
    for (const char *espaco : {" xmlns=\"ConsultaCPF\"", " xmlns=\"urn:SinteseEmpresarial\""})
        resposta.remove(QString(espaco), Qt::CaseInsensitive);
    XMLDoc = "<?xml version=\"1.0\" encoding=\"utf-8\"?>" + resposta;
    // GravarConsulta stores XMLDoc, so this must follow the assignment above.
    if (servico != ssConsultaSaldoCliente)
        GravarConsulta(servico);
}

QString TnConsultaSPC::Chamar(TnTpServSerasa servico) const
{
    // Needed because the environment was cast from a stored number without a check.
    if (Ambiente != asProducao && Ambiente != asTeste)
        throw Exception("A conta do escritório no Serasa não está configurada.");
    if (Operacao(servico).isEmpty())
        throw Exception(QString("O Serasa não tem o serviço %1.").arg(servico));
    const QString senha = DeCripto(Senha);
    // The arguments that each operation gets. The telephone search adds the phone, the balance
    // adds nothing, and the others add the document; the cheque enquiry then appends its bank data
    // behind the document.
    std::vector<TnElementoSOAP> argumentos{{"EMail", Usuario}, {"Senha", senha}};
    if (servico == ssConsultaTelefoneEnderecoSERASA)
        argumentos.push_back({"Telefone", Telefone});
    else if (servico != ssConsultaSaldoCliente)
        argumentos.push_back({"Documento", Documento});
    if (servico == ssConsultaChequeSERASA)
        argumentos.insert(argumentos.end(),
                          {{"Banco", Banco},
                           {"Agencia", Agencia},
                           {"ContaCorrente", ContaCorrente},
                           {"ChequeInicial", NrCheque},
                           {"ChequeInicialDigito", QString::number(VarToIntDef(DgCheque))}});

    // The environment's name is also the key under which the address is configured, so test and
    // production have separate entries.
    const QString ambiente = Ambiente == asProducao ? "SerasaProducao" : "SerasaTeste", endereco = EnderecoServico(ambiente);
    if (endereco.isEmpty())
        throw Exception(QString("O endereço do Serasa não está configurado: falta \"%1\" na seção \"Enderecos\" de %2.ini.")
                            .arg(ambiente, Programa().Nome));
    const TnSOAP serasa{endereco, CriarINIProduto().Ler("Serasa", "EspacoNomes", "http://tempuri.org/")};
    QString resposta;
    try {
        // The answer is taken from the element named after the operation, such as
        // "ConsultaSaldoClienteResult".
        resposta = serasa.Chamar(Operacao(servico), argumentos, Operacao(servico) + "Result");
    } catch (const Exception &erro) {
        // An error text may quote the request. If it contains the password, a general hint takes
        // its place; otherwise the message is passed on.
        const bool segredo = !senha.isEmpty() && erro.Message().contains(senha);
        throw Exception(QString("A consulta ao Serasa falhou. ") + (segredo ? "Confira o usuário e a senha." : erro.Message()));
    }
    // Cleaned here, before the answer reaches XMLDoc, the form or the database.
    return SemSenha(resposta, senha);
}

void TnConsultaSPC::GravarConsulta(TnTpServSerasa servico) const
{
    // SEQ is numbered for each person separately, by the condition on CODIGOPESSOAFIN; the
    // callback inserts the row with the number it is given.
    IncluirComProximoCodigo("PESSOACONSULTA", "SEQ", "CODIGOPESSOAFIN = :PESSOA", {CodigoPessoaFin}, [&](int64_t seq) {
        InsertRegistro("PESSOACONSULTA", "CODIGOPESSOAFIN, SEQ, CODIGOSERVICO, CODIGOUSUARIO, DATAHORACONSULTA, ARQUIVOXML",
                       {CodigoPessoaFin, seq, servico, nDMConexao.CodigoUsuario, PegarDataServidor(false), XMLDoc});
    });
}

// Gets a style sheet back out of the formatted text in which it was stored. In a page of Qt's
// editor the sheet's own tags are escaped, and toPlainText turns "&lt;xsl" into "<xsl" again;
// whatever lacks the editor's mark is read as RTF.
QString LerLeiaute(const QString &guardado)
{
    // The editor of formatted texts keeps them as pages that say so.
    if (guardado.contains(u"name=\"qrichtext\""))
        return QTextDocumentFragment::fromHtml(guardado).toPlainText();
    return RTFToTXT(guardado);
}

}
