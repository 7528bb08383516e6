/*
 * Carries changes of an establishment over to the clients registered for it.
 * ClientesDesatualizados tells, from the row being edited, whether there is anything to carry.
 * AtualizarClientes then works from the delta and, client by client, writes name and registration,
 * address, fax, phone, e-mails and the remaining client data. Old values matter for the contacts,
 * as they find the one to be replaced; the rest is overwritten with the new values.
 */
#include "nEstabClientes.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "realtymenuEntidadePessoaEndereco.h"
#include "zIriUtils.h"

using namespace zIriTipos;

namespace {

// Callers pass the company first and the establishment second.
constexpr char DoEstab[] = "CODIGOEMPRESA = :pCodigoEmpresa and CODIGOESTAB = :pCodigoEstab";

/// The kind that a new contact gets, and those among which an old one is looked for.
struct TnTipoContato {
    TTipoContato Novo;
    const char *Existentes;
};
// Existentes goes as it is into an SQL "in" list. A phone is looked for among five kinds, but a
// new one is inserted as tcFoneComercial. One that is found keeps its kind, because the update
// changes only VALOR.
constexpr TnTipoContato Fax{tcFax, "5"}, Fone{tcFoneComercial, "3, 0, 1, 2, 4"}, Email{tcEMailPessoa, "7, 8"};

// Tries three things in order: replace the old value, accept the new one if the person already has
// it, and insert it. An empty new value does nothing, so clearing a field in the establishment
// leaves the contact there. An empty old value skips the replacement.
void GravarContatoPessoa(int64_t cliente, const TnTipoContato &tipo, const QString &antigo, const QString &novo)
{
    // The same condition finds the old value for the update and the new one for the check,
    // whatever the case of the letters.
    const QString igual =
        QString("CODIGOPESSOAFIN = :PESSOA and TIPOCONTATO in (%1) and upper(VALOR) = upper(:CONTATO)").arg(tipo.Existentes);
    if (novo.isEmpty() || (!antigo.isEmpty() && UpDateValorCampo("PESSOACONTATO", "VALOR", novo, igual, {cliente, antigo}) > 0))
        return;
    if (PegarTemRegistro("PESSOACONTATO", igual, {cliente, novo}))
        return;
    // The next code is counted within this person, by the condition given, and reaches the insert
    // as codigo.
    IncluirComProximoCodigo("PESSOACONTATO", "CODIGOPESSOACONTATO", "CODIGOPESSOAFIN = :PESSOA", {cliente}, [&](int64_t codigo) {
        ExecutarSQLDireto("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR, MSN, PELVO, DTCADASTRO) "
                          "values (:PESSOA, :CODIGO, :TIPO, :VALOR, '0', '0', current_date)",
                          {cliente, codigo, tipo.Novo, novo});
    });
}

/// Numbers of the time when they had seven digits begin with a 3 now.
QString FormatarTelefone(const Variant &ddd, const Variant &numero)
{
    // Zero means no phone, and the empty text makes GravarContatoPessoa leave the contacts alone.
    if (numero.AsInteger() == 0)
        return {};
    QString texto = zIriUtils::SetMascaraTelefone(ttDDD, ddd.AsString());
    // Filled up with 3 to eight digits: 2345678 becomes 32345678, and 32345678 stays.
    Add(texto, zIriUtils::SetMascaraTelefone(ttNumeroFone, PreencherEsquerda(numero.AsString(), 8, u'3')), " ");
    return texto;
}

void GravarTelefone(int64_t cliente, const TnTipoContato &tipo, const TnDelta &estab, const char *ddd, const char *numero)
{
    QString antigo;
    try {
        // Just the old number is inside the try. If it can't be formatted, antigo stays empty and
        // the new number is looked for or inserted; an error in the new number still reaches the
        // caller.
        antigo = FormatarTelefone(estab.OldValue(ddd), estab.OldValue(numero));
    } catch (const Exception &) {
        // No contact has it, and it must not keep itself from being corrected.
    }
    GravarContatoPessoa(cliente, tipo, antigo, FormatarTelefone(estab.NewValue(ddd), estab.NewValue(numero)));
}

// Blank pieces are dropped, so "a; ;b" gives a and b.
QStringList Enderecos(const Variant &emails)
{
    QStringList enderecos;
    for (const QString &email : emails.AsString().split(u';'))
        if (!email.trimmed().isEmpty())
            enderecos << email.trimmed();
    return enderecos;
}

/// What is unchanged stays, and a new address takes the place of one that has gone.
void GravarEmails(int64_t cliente, const TnDelta &estab)
{
    const QStringList antigos = Enderecos(estab.OldValue("EMAIL")), novos = Enderecos(estab.NewValue("EMAIL"));
    // From a, b, c to a, d, e, the ones that have gone are b and c. Then a is merely ensured, d
    // replaces b and e replaces c. From a, b, c to a alone, nothing replaces b and c, and their
    // contacts remain.
    QStringList retirados = antigos;
    retirados.removeIf([&](const QString &email) { return InStrArray(email, novos); });
    // The || binds tighter than the ?:, so takeFirst runs just for a new address while some old
    // one is left, and no old address is used twice.
    for (const QString &email : novos)
        GravarContatoPessoa(cliente, Email, InStrArray(email, antigos) || retirados.isEmpty() ? QString() : retirados.takeFirst(), email);
}

void GravarEndereco(int64_t cliente, const TnDelta &estab)
{
    realtymenuEntidadePessoaEndereco::TnPessoaEndereco pessoa(cliente, 1, teResidencial);
    pessoa.AtualizarEnderecoPadrao = true;
    auto &endereco = pessoa.Endereco;
    // The establishment holds the code of the street type and the address wants its description,
    // so it is looked up here.
    endereco.SetDescrTipoLograd(
        PegarValorCampo("TIPOLOGRADOURO", "DESCRTIPOLOGRAD", "CODIGOTIPOLOGRAD = :TIPO", {estab.NewValue("CODIGOTIPOLOGRAD")}).AsString());
    endereco.DescrLograd = estab.NewValue("ENDERECOESTAB").AsString();
    endereco.NomeBairro = estab.NewValue("BAIRROENDERESTAB").AsString();
    endereco.Numero = int(estab.NewValue("NUMENDERESTAB").AsInteger());
    endereco.Complemento = estab.NewValue("COMPLENDERESTAB").AsString();
    endereco.SiglaEstado = estab.NewValue("SIGLAESTADO").AsString();
    endereco.CodigoMunic = estab.NewValue("CODIGOMUNIC").AsInteger();
    endereco.Cep = estab.NewValue("CEPENDERESTAB").AsString();
    // Writes the address, so the fields must be set before it.
    pessoa.AtualizarOuInserirEndereco();
}

// The code read from CLIENTE serves as CODIGOPESSOAFIN in the tables below. A column of the
// establishment that is used here must also be in the list of ClientesDesatualizados, or a change
// to it alone goes unnoticed.
void AtualizarDadosCliente(int64_t cliente, const TnDelta &estab)
{
    ExecutarSQLDireto("update PESSOAFINANCEIRO set NOME = :NOME, APELIDO = :APELIDO, TIPOINSCFEDERAL = :TIPO, INSCFEDERAL = :INSCRICAO "
                      "where CODIGOPESSOAFIN = :PESSOA",
                      {estab.NewValue("NOMEESTAB"), estab.NewValue("NOMEFANTASIA"), estab.NewValue("TIPOINSCR"),
                       estab.NewValue("INSCRFEDERAL"), cliente});
    GravarEndereco(cliente, estab);
    GravarTelefone(cliente, Fax, estab, "DDDFAX", "NUMEROFAX");
    GravarTelefone(cliente, Fone, estab, "DDDFONE", "NUMEROFONE");
    GravarEmails(cliente, estab);
    ExecutarSQLDireto(
        "update PESSOAFINCLIENTE set PAGINAINTERNETCLIENTE = :PAGINA, INSCRESTAD = :INSCRICAO, CODIGOCATEGEMPRESACLIENTE = :CATEGORIA "
        "where CODIGOPESSOAFIN = :PESSOA",
        {estab.NewValue("PAGINAINTERNET"), estab.NewValue("INSCRESTAD"), estab.NewValue("CODIGOCATEGEMPRESACLIENTE"), cliente});
}

}

bool ClientesDesatualizados(const TnClientDataSet &estab)
{
    static constexpr const char *campos[] = {
        "NOMEESTAB",       "NOMEFANTASIA",     "CODIGOTIPOLOGRAD", "ENDERECOESTAB", "NUMENDERESTAB",
        "COMPLENDERESTAB", "BAIRROENDERESTAB", "SIGLAESTADO",      "CODIGOMUNIC",   "CEPENDERESTAB",
        "DDDFONE",         "NUMEROFONE",       "DDDFAX",           "NUMEROFAX",     "EMAIL",
        "PAGINAINTERNET",  "TIPOINSCR",        "INSCRFEDERAL",     "INSCRESTAD",    "CODIGOCATEGEMPRESACLIENTE"};
    const auto mudou = [&](const char *nome) {
        const TField &campo = estab[nome];
        return campo.DataType == ftString ? campo.OldValue().AsString() != campo.AsString()
                                          : campo.OldValue().AsInteger() != campo.AsInteger();
    };
    // The fields are compared first, so the database is asked about clients only when something
    // has changed.
    return std::ranges::any_of(campos, mudou)
        && PegarTemRegistro("CLIENTE", DoEstab, {estab["CODIGOEMPRESA"].AsInteger(), estab["CODIGOESTAB"].AsInteger()});
}

void AtualizarClientes(const TnDelta &estab)
{
    const auto clientes = ExecutarSQL(QString("select CODIGOCLIENTE from CLIENTE where ") + DoEstab,
                                      {estab.NewValue("CODIGOEMPRESA"), estab.NewValue("CODIGOESTAB")});
    clientes->ForEach([&] { AtualizarDadosCliente(clientes->Fields(0).AsInteger(), estab); });
}
