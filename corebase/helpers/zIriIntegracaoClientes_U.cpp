/*
 * Sends the customers of the database to two outside systems, a central reached by SOAP and the
 * Sales Force CRM. Integrar checks that it runs in the internal database, empties the message
 * lists and starts whichever of the two is switched on. For the central, each person is registered
 * first, and the key it returns is then used to send the contacts. Failures in these runs become
 * messages in shared lists, whereas the methods that update a single customer let their exceptions
 * through.
 */
#include "zIriIntegracaoClientes_U.h"
#include "nClasses.h"
#include "nCripto.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilInscr.h"
#include "nUtilIntegracaoSalesForce_U.h"
#include "zIriTipos.h"
#include <QJsonDocument>
#include <QJsonObject>
#include <QXmlStreamReader>

using namespace zIriTipos;
using nUtilIntegracaoSalesForce_U::TnIntegradorSalesForce;

namespace zIriIntegracaoClientes_U {

QString PegarTipoPersonContact(int64_t tipo)
{
    // The position in the list is the stored code, so the order must not change: 0 is CELULAR and
    // 5 is FAX. A code outside the list, such as 12 or -1, is sent as the commercial telephone.
    static const QStringList tipos{"CELULAR", "CELULARCOMERCIAL", "FONERESIDENCIAL", "FONECOMERCIAL",   "FONERECADO", "FAX",
                                   "SKYPE",   "EMAILPESSOAL",     "EMAILEMPRESA",    "EMAILALTERNATIVO"};
    return tipos.value(tipo, tipos[tcFoneComercial]);
}

QString RetornaTipoInscrFederal(int64_t tipo) { return tipo == 1 ? "CPF" : tipo == 2 ? "CNPJ" : tipo == 3 ? "CEI" : QString(); }

namespace {

constexpr int RevendaPropria = 3; ///< the maker among the resellers

/// What the central answers when it has done as it was told.
enum TnCodigoHulmo { StatusAtualizado = 100, ContatosAtualizados = 101 };

using TnElementos = std::vector<TnElementoSOAP>;

/// Settings of the central, beside its address.
QString Configuracao(const char *chave, const QString &padrao = {}) { return CriarINIProduto().Ler("Hulmo", QString(chave), padrao); }

QString ChamarHulmo(const QString &operacao, const TnElementos &argumentos)
{
    // The result is still XML. The central wraps its answer in an element named after the
    // operation, such as SetClienteResult, and the callers pick their values out of it.
    const TnSOAP hulmo{EnderecoServico("Hulmo"), Configuracao("EspacoNomes", "http://tempuri.org/")};
    return hulmo.Chamar(operacao, argumentos, operacao + "Result");
}

/// The text of the first element of this name.
QString LerElemento(const QString &resposta, QStringView nome)
{
    // Names are compared without their namespace prefix. Malformed XML also ends the loop, so an
    // answer that breaks off before the element raises the same exception as one that lacks it.
    QXmlStreamReader xml(resposta);
    while (!xml.atEnd())
        if (xml.readNext() == QXmlStreamReader::StartElement && xml.name() == nome)
            return xml.readElementText(QXmlStreamReader::SkipChildElements);
    throw Exception("A resposta da central de clientes não pôde ser lida.");
}

int64_t PedirChave(const QString &operacao, const TnElementos &argumentos)
{
    // The answer must be a whole number. Zero passes here, and SetCliente gives it a meaning of
    // its own.
    int64_t chave;
    if (!TryStrToInt(LerElemento(ChamarHulmo(operacao, argumentos), operacao + "Result"), chave))
        throw Exception("A central de clientes não informou a chave do cliente.");
    return chave;
}

void Mandar(const QString &operacao, const TnElementos &argumentos, TnCodigoHulmo esperado)
{
    const QString resposta = ChamarHulmo(operacao, argumentos);
    // The code is compared as text with the one success code of the operation. When 101 is
    // expected, an answer of 100 is a failure too, and the message is only read then.
    if (const QString codigo = LerElemento(resposta, u"Codigo"); codigo != QString::number(esperado))
        throw Exception(codigo + " - " + LerElemento(resposta, u"Mensagem"));
}

/// A registration number as the central knows it. A CNPJ can have letters.
QString SemMascara(const QString &inscricao) { return LimparStrToAlphaNumeric(inscricao, "0"); }

/// A person as the central keeps it.
TnElementos MontarCliente(const TnClientDataSet &pessoa)
{
    const int64_t codigo = pessoa["CODIGOPESSOAFIN"].AsInteger();
    // This runs a further query for each person. Someone without a segment gets a default
    // TnSegmentacaoCliente, and both segment elements are sent all the same.
    const TnSegmentacaoCliente segmento = TnIntegracaoClientesOutrosSistemas::PegarSegmentacaoCliente(codigo);
    return {
        {"Nome", DeCripto(pessoa["NOME"].AsString())}, // some of the maker's programs keep it enciphered
        {"TipoInscricao", RetornaTipoInscrFederal(pessoa["TIPOINSCFEDERAL"].AsInteger())},
        {"Inscricao", SemMascara(pessoa["INSCFEDERAL"].AsString())},
        {"CodigoRevenda", pessoa["CODIGOREVENDA"].AsString()},
        {"Municipio", pessoa["NOMEMUNIC"].AsString()},
        {"Estado", pessoa["SIGLAESTADO"].AsString()},
        {"Bairro", pessoa["NOMEBAIRRO"].AsString()},
        {"Endereco", pessoa["ENDERECO1"].AsString()},
        {"CEP", pessoa["CEP"].AsString()},
        {"Numero", pessoa["NRENDERECO"].AsString()},
        {"Complemento", pessoa["COMPLEMENTO"].AsString()},
        {"Situacao", pessoa["CLIENTEATIVO"].AsInteger() == 1 ? "ATIVO" : "INATIVO"},
        {"CodigoSegmento", QString::number(segmento.Codigo)},
        {"DescricaoSegmento", segmento.Descricao},
        {"CodigoPessoa", QString::number(codigo)},
    };
}

QString ParaJson(const TnElementos &elementos)
{
    // Only name and text are written, so nested elements would be lost; the list from
    // MontarCliente has none. QJsonObject sorts its keys, hence the order differs from that of the
    // SOAP call.
    QJsonObject json;
    for (const TnElementoSOAP &elemento : elementos)
        json[elemento.Nome] = elemento.Texto;
    return QString::fromUtf8(QJsonDocument(json).toJson(QJsonDocument::Compact));
}

int64_t SetCliente(const TnElementos &cliente)
{
    if (EhUsoInterno())
        qInfo().noquote() << "SetCliente:" << ParaJson(cliente);
    const int64_t chave = PedirChave("SetCliente", cliente);
    if (EhUsoInterno())
        qInfo() << "SetCliente: retorno" << chave;
    // A key of 0 means that the customer was not registered. The exception carries the data sent,
    // so that the message alone shows what was refused.
    if (chave == 0)
        throw Exception("Não foi possível cadastrar o cliente na Hulmo." + ParaJson(cliente));
    return chave;
}

/// What the CRM did before it failed is told as well.
void NoSalesForce(TnIntegracaoClientesOutrosSistemas &integracao, void (TnIntegradorSalesForce::*operacao)())
{
    // A new integrator for each call starts with message lists of its own, and the filters are
    // copied into it before the operation runs.
    TnIntegradorSalesForce crm;
    crm.Processo = integracao.FProcesso;
    crm.CodigoClienteIncl = integracao.FCodigoClienteIncl;
    crm.CodigoRevendaIncl = integracao.FCodigoRevendaIncl;
    try {
        (crm.*operacao)();
    } catch (const std::exception &erro) {
        // The exception joins the other errors instead of leaving the function, otherwise the
        // lists below would never be handed over.
        crm.FErros << MensagemDe(erro);
    }
    const QString prefixo = "Sales Force";
    integracao.AddMensagens(prefixo, crm.FErros, integracao.FErros);
    integracao.AddMensagens(prefixo, crm.FWarnings, integracao.FWarnings);
    integracao.AddMensagens(prefixo, crm.FSucessos, integracao.FSucessos);
}

}

TnIntegracaoClientesOutrosSistemas &TnIntegracaoClientesOutrosSistemas::PegarInstancia()
{
    // Built at the first call and shared from then on: filters, switches and messages left by one
    // caller are still there for the next.
    static TnIntegracaoClientesOutrosSistemas instancia;
    return instancia;
}

void TnIntegracaoClientesOutrosSistemas::AddMensagem(const QString &prefixo, const QString &texto, QStringList &destino)
{
    destino << prefixo + " - " + texto;
}

void TnIntegracaoClientesOutrosSistemas::AddMensagens(const QString &prefixo, const QStringList &textos, QStringList &destino)
{
    for (const QString &texto : textos)
        AddMensagem(prefixo, texto, destino);
}

bool TnIntegracaoClientesOutrosSistemas::EhBaseInterna()
{
    if (!PacoteExiste("customdesk"))
        return false;
    // The number from the settings is formatted because it is compared with the stored
    // CNPJREVENDA. The conditions are tested from left to right, so PERREVENDA is only queried
    // once the number is present and the reseller field exists in USUARIO.
    const QString cnpj = FormatarInscrFederal(nifCNPJ, Configuracao("CNPJRevenda"));
    return !cnpj.isEmpty() && TabelaCampoExiste("USUARIO", "CODIGOREVENDA")
        && PegarTemRegistro("PERREVENDA", "CNPJREVENDA = :CNPJ and CODIGOREVENDA = :REVENDA", {cnpj, RevendaPropria});
}

bool TnIntegracaoClientesOutrosSistemas::EhClienteInterno(int64_t codigoPessoaFin)
{
    return EhBaseInterna() && PegarTemRegistro("PESSOAFININTERNA", "CODIGOPESSOAFIN = :PESSOA", {codigoPessoaFin});
}

void TnIntegracaoClientesOutrosSistemas::Integrar()
{
    // Leaving here happens before the lists are emptied, so messages of an earlier run remain.
    if (PegarProduto() != 0 || !EhBaseInterna())
        return;
    FErros.clear();
    FWarnings.clear();
    FSucessos.clear();
    if (FDeveIntegrarHulmo)
        IntegrarHulmo();
    if (FDeveIntegrarSalesForce)
        IntegrarSalesForce();
}

void TnIntegracaoClientesOutrosSistemas::IntegrarSalesForce() { NoSalesForce(*this, &TnIntegradorSalesForce::Integrar); }
// Unlike Integrar, this neither checks the database nor empties the lists; its messages are added
// to those already there.
void TnIntegracaoClientesOutrosSistemas::ExcluirDuplicados() { NoSalesForce(*this, &TnIntegradorSalesForce::ExcluirDuplicados); }

void TnIntegracaoClientesOutrosSistemas::IntegrarHulmo()
{
    QString filtro = FilterInterval("P.CODIGOPESSOAFIN", FCodigoClienteIncl);
    // The reseller is filtered on the joined table, where it is null for a person without a row in
    // PESSOAFININTERNA. An interval of resellers thus leaves such people out, although the query
    // would report them with reseller 1.
    Add(filtro, FilterInterval("R.CODIGOREVENDA", FCodigoRevendaIncl), " and ");
    // The left joins keep people without internal data or address, who are sent with reseller 1,
    // number 0 and as INATIVO. The condition on PADRAO belongs to the join: in the where clause it
    // would drop everyone lacking a default address.
    const auto pessoas = ExecutarSQL(
        "select P.CODIGOPESSOAFIN, P.NOME, P.TIPOINSCFEDERAL, P.INSCFEDERAL, V.NOMEMUNIC, V.SIGLAESTADO, V.NOMEBAIRRO, V.ENDERECO1, V.CEP, V.COMPLEMENTO, "
        "coalesce(E.NRENDERECO, '0') NRENDERECO, coalesce(I.CODIGOREVENDA, 1) CODIGOREVENDA, coalesce(I.CLIENTEATIVO, 0) CLIENTEATIVO from PESSOAFINANCEIRO P "
        "left join PESSOAFININTERNA I on I.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN left join PERREVENDA R on R.CODIGOREVENDA = I.CODIGOREVENDA "
        "left join PESSOAENDERECO E on E.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and E.PADRAO = '1' left join VENDERECO V on V.CODIGOENDERECO = E.CODIGOENDERECO"
        + TemDados(" where ", filtro) + " order by P.CODIGOPESSOAFIN");
    pessoas->ForEach([&] {
        const int64_t codigo = (*pessoas)["CODIGOPESSOAFIN"].AsInteger();
        // Caught inside the loop, so that one refused customer does not keep the following ones
        // from being sent.
        try {
            // The contacts need the key from SetCliente, so the customer is registered before they
            // are sent. If sending them fails, the registration stands and only the error is
            // noted.
            AtualizarContatosCliente(SetCliente(MontarCliente(*pessoas)), MontarPersonContactArray(codigo));
        } catch (const std::exception &erro) {
            AddMensagem("Hulmo", QString("PessoaFin:%1 ").arg(codigo) + MensagemDe(erro), FErros);
        }
    });
}

auto TnIntegracaoClientesOutrosSistemas::MontarPersonContactArray(int64_t codigoPessoaFin) -> TnContatos
{
    TnContatos contatos;
    const auto linhas = ExecutarSQL(
        "select TIPOCONTATO, VALOR from PESSOACONTATO where CODIGOPESSOAFIN = :PESSOA order by CODIGOPESSOACONTATO", {codigoPessoaFin});
    linhas->ForEach([&] {
        // Each contact is an element without text that holds three others. A person without
        // contacts gives an empty list, which is sent as well.
        contatos.push_back({"Contato",
                            {},
                            {{"Tipo", PegarTipoPersonContact(linhas->Fields(0).AsInteger())},
                             {"Valor", linhas->Fields(1).AsString()},
                             {"Ativo", "true"}}});
    });
    return contatos;
}

void TnIntegracaoClientesOutrosSistemas::AtualizarContatosCliente(int64_t codigoPessoaFin)
{
    // This overload takes the person's code in the database and asks the central for the key. The
    // one with two arguments expects that key already; both are int64_t, so the compiler does not
    // notice a mix-up.
    AtualizarContatosCliente(PegarChavePessoa(codigoPessoaFin), MontarPersonContactArray(codigoPessoaFin));
}

void TnIntegracaoClientesOutrosSistemas::AtualizarContatosCliente(int64_t chave, const TnContatos &contatos)
{
    Mandar("AtualizarContatos", {{"Chave", QString::number(chave)}, {"Contatos", {}, contatos}}, ContatosAtualizados);
}

void TnIntegracaoClientesOutrosSistemas::AtualizarStatusCliente(int64_t codigoPessoaFin)
{
    const bool ativo = PegarValorCampo("PESSOAFININTERNA", "CLIENTEATIVO", "CODIGOPESSOAFIN = :PESSOA", {codigoPessoaFin}).AsInteger() != 0;
    AtualizarStatusCliente(PegarChavePessoa(codigoPessoaFin), ativo);
}

void TnIntegracaoClientesOutrosSistemas::AtualizarStatusCliente(int64_t chave, bool ativo)
{
    // Activating and deactivating are separate operations, but both report success with 100.
    Mandar(ativo ? "AtivarCliente" : "DesativarCliente", {{"Chave", QString::number(chave)}}, StatusAtualizado);
}

int64_t TnIntegracaoClientesOutrosSistemas::PegarChavePessoa(int64_t codigoPessoaFin)
{
    const Variant inscricao = PegarValorCampo("PESSOAFINANCEIRO", "INSCFEDERAL", "CODIGOPESSOAFIN = :PESSOA", {codigoPessoaFin});
    // The central finds the customer by registration number, not by our code. The mask is removed
    // just as in MontarCliente, so that the number looked up has the form in which it was
    // registered.
    return PedirChave("PegarChaveCliente", {{"Inscricao", SemMascara(inscricao.AsString())}});
}

TnSegmentacaoCliente TnIntegracaoClientesOutrosSistemas::PegarSegmentacaoCliente(int64_t codigoPessoaFin)
{
    // A person can have had several segments, and the one with the latest start counts. The
    // subquery is tied to the same person, as otherwise the latest date of anyone would be
    // compared.
    const Variant segmento = PegarValorCampo(
        "PESSOAFINCLIENTESEGMENTO C join SEGMENTOEMPRESACLIENTE S on S.CODIGOSEGMENTO = C.CODIGOSEGMENTO",
        "S.CODIGOSEGMENTO, S.DESCRSEGMENTO",
        "C.CODIGOPESSOAFIN = :PESSOA and C.DATAINICIOSEGMENTO = (select max(U.DATAINICIOSEGMENTO) from PESSOAFINCLIENTESEGMENTO U where U.CODIGOPESSOAFIN = C.CODIGOPESSOAFIN)",
        {codigoPessoaFin});
    // The two columns come back as an array, code first. A null code means that no segment was
    // found.
    return segmento[0].IsNull() ? TnSegmentacaoCliente() : TnSegmentacaoCliente{int(segmento[0].AsInteger()), segmento[1].AsString()};
}

}
