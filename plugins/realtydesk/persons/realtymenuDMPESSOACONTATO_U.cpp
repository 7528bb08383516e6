/*
 * Keeps the contacts of persons: it brings telephones into one form, checks e-mail addresses and
 * offers to carry a new address over to the client's record in CONTATO. FormatarValorContato does
 * the formatting both when the person leaves the field and again in ValidarDado before saving.
 * Only then, for an inserted e-mail, does AtualizarEmailContatoCliente compare the address with
 * the other table.
 */
#include "realtymenuDMPESSOACONTATO_U.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriUtils.h"

using namespace zIriTipos;

namespace realtymenuDMPESSOACONTATO_U {
namespace {

/// Support and service orders keep what they know of a client enciphered.
bool ModuloCifrado() { return PegarModuloAtual() == npmnVKD || PegarModuloAtual() == npmnCat; }

}

QString FormatarTelefone(const QString &texto)
{
    // The first "r" separates number and extension: "4733334444 r 25" gives the digits 4733334444
    // and 25. Text already formatted splits in the same way, which matters because a value is
    // formatted again on saving.
    const qsizetype ramal = texto.indexOf(u'r', 0, Qt::CaseInsensitive);
    const QString numero = LimparStrToInteger(ramal < 0 ? texto : texto.left(ramal));
    const QString digitosRamal = ramal < 0 ? QString() : LimparStrToInteger(texto.mid(ramal));
    if (numero.isEmpty() || numero == "0") // the mask takes a lone zero for no number
        throw Exception("Campo vazio ou número inválido, por favor verifique!");
    QString telefone = zIriUtils::SetMascaraTelefone(ttNumeroFone, numero);
    if (!digitosRamal.isEmpty())
        telefone += " / Ramal: " + digitosRamal;
    return telefone;
}

void ValidarEmail(const QString &texto)
{
    const QString invalido = "E-mail inválido, por favor verifique!";
    bool arroba = false, ponto = false;
    for (qsizetype i = 0; i < texto.size(); ++i) {
        const QChar c = texto[i];
        // Capitals are refused as well, so the caller has to lower the text first.
        if (!(c >= u'a' && c <= u'z') && !(c >= u'0' && c <= u'9') && !QStringView(u"-._@").contains(c))
            throw Exception(invalido + QString(" Encontrado caractere inválido (%1).").arg(c));
        // An @ or a dot at either end does not count, so "@b.com" fails for want of an @.
        const bool noMeio = i > 0 && i + 1 < texto.size();
        // An @ beside a dot is not counted either: "a@.com" is refused at the end. exchange
        // returns the earlier state while setting the flag, so the second valid @ raises.
        if (c == u'@' && noMeio && texto[i - 1] != u'.' && texto[i + 1] != u'.' && std::exchange(arroba, true))
            throw Exception(invalido + " Encontrado mais de uma ocorrência do caractere (@)!");
        ponto |= c == u'.' && noMeio;
    }
    if (!arroba || !ponto)
        throw Exception(invalido);
}

void TnMobDMPESSOACONTATO::DataModuleCreate()
{
    PerfCadNaoTrazNadaManual = nmfDemanda; // by itself it would show the contacts of everybody
    TnDMClientDataSet::DataModuleCreate();
    TnFieldDefinicao &valor = PegarDefinicao("VALOR");
    valor.Criptografar = ModuloCifrado();
    valor.OnExit = [this](TField &campo) {
        if (nClientDataSet.Editando() && !campo.IsNull())
            FormatarValorContato();
    };
}

void TnMobDMPESSOACONTATO::AntesConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::AntesConfigurar(form);
    // Changes only the caption shown; the stored value of the type stays the same.
    if (PegarModuloAtual() == npmnFin)
        for (auto &[nome, guardado] : PegarDefinicao("TIPOCONTATO").NomesValores)
            if (nome.contains(u"e-Mail Alternativo", Qt::CaseInsensitive))
                nome.replace("Alternativo", "NFSe", Qt::CaseInsensitive);
}

void TnMobDMPESSOACONTATO::nClientDataSetNewRecord()
{
    TnDMClientDataSet::nClientDataSetNewRecord();
    Campo("DTCADASTRO") = PegarDataServidor(true);
}

void TnMobDMPESSOACONTATO::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    // Imported values are stored as they come, without formatting or checks.
    if (!Importacao()) {
        try {
            FormatarValorContato();
        } catch (const Exception &erro) {
            throw EnField("VALOR", erro.Message()); // there it is put right
        }
    }
    // Asks only for a new record; correcting an existing address does not touch CONTATO.
    if (PegarProduto() != 2 && nClientDataSet.State() == dsInsert && EhEmail())
        AtualizarEmailContatoCliente();
}

// Relies on the order of the contact types: each one from tcEMailPessoa upwards is checked as an
// e-mail address.
bool TnMobDMPESSOACONTATO::EhEmail() const { return Campo("TIPOCONTATO").AsInteger() >= tcEMailPessoa; }

void TnMobDMPESSOACONTATO::FormatarValorContato()
{
    TField &valor = Campo("VALOR");
    const QString texto = valor.AsString().toLower();
    const TField &tipo = Campo("TIPOCONTATO");
    const QString escrito = !tipo.IsNull() && tipo.AsInteger() <= tcFax ? FormatarTelefone(texto) : texto;
    if (EhEmail())
        ValidarEmail(escrito);
    // Writes only a real difference, so that passing through the field does not alter the record.
    if (escrito != valor.AsString())
        valor = escrito;
}

void TnMobDMPESSOACONTATO::AtualizarEmailContatoCliente()
{
    const QString email = Campo("VALOR").AsString().trimmed();
    const auto contatos =
        ExecutarSQL("SELECT CODIGOCONTATO, EMAIL FROM CONTATO WHERE CODIGOCLIENTE = :CLIENTE", {Campo("CODIGOPESSOAFIN").AsInteger()});
    QStringList codigos;
    bool outro = false;
    contatos->ForEach([&] {
        codigos << (*contatos)["CODIGOCONTATO"].AsString();
        outro |= (*contatos)["EMAIL"].AsString().trimmed() != email;
    });
    // Nothing to do when the client has no contacts or all of them already have this address.
    if (!outro)
        return;
    if (!Importacao() && nMessageDlg("Deseja atualizar o e-mail no cadastro de Contatos?", mtConfirmation, {"Sim", "Não"}) != 0)
        return;
    // With several contacts it is not known which one the address belongs to. For contacts 4 and 9
    // nothing is written, and the person is shown "4, 9"; an import passes over it silently.
    if (codigos.size() == 1)
        UpDateValorCampo("CONTATO", "EMAIL", email, "CODIGOCONTATO = :CONTATO", {codigos.front()});
    else if (!Importacao())
        nMessageDlg("Email do Contato não atualizado pois o cliente está vinculado com vários contatos: " + codigos.join(", "), mtWarning,
                    {"OK"});
}

void TnMobDCPESSOACONTATO::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    // Must agree with the setting in TnMobDMPESSOACONTATO, as both handle the same VALOR.
    PegarDefinicao("VALOR").Criptografar = ModuloCifrado();
}

N_CLASSE(TnMobDMPESSOACONTATO);
N_CLASSE(TnMobDCPESSOACONTATO);

}
