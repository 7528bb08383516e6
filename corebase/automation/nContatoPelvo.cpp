/*
 * Turns an establishment's row and its registration history into the record the portal takes,
 * words a warning when its CPF or CNPJ has changed, and sends the record. The record carries both
 * the current and the former registration, and the warning rests on comparing the two. On sending,
 * the portal call comes first; the local note of the contact's number follows only where the
 * integration numbers contacts.
 */
#include "nContatoPelvo.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"

namespace nUtilPelvo {

pessoa PessoaDoEstab(const TnClientDataSet &estab)
{
    const auto texto = [&](const char *coluna) { return estab[coluna].AsString(); };
    pessoa p{.Nome = texto("NOMEEMPRESA") + u'-' + texto("APELIDOESTAB"),
             .TipoInscr = texto("TIPOINSCR"),
             .InscFederal = texto("INSCRFEDERAL"),
             .Ddd = texto("DDDFONE"),
             .Fone = texto("NUMEROFONE"),
             .Endereco = texto("ENDERECOESTAB"),
             .Numero = texto("NUMENDERESTAB"),
             .Complemento = texto("COMPLENDERESTAB"),
             .Bairro = texto("BAIRROENDERESTAB"),
             .Estado = texto("SIGLAESTADO"),
             .Municipio = texto("NOMEMUNIC"),
             .NomeEmpresa = texto("NOMEEMPRESA"),
             .Email = texto("EMAIL"),
             .PaginaInternet = texto("PAGINAINTERNET"),
             .Cep = texto("CEPENDERESTAB"),
             .CodigoEstab = texto("CODIGOESTAB"),
             .CodigoEmpresa = texto("CODIGOEMPRESA"),
             .CodigoAtividade = texto("CODIGOATIVFEDERAL"),
             .DescrAtividade = texto("DESCRATIVFEDESTAB")};
    // An open end date counts as none. With an end date of tomorrow the date is sent but Inativo
    // stays false; from the day itself on it is true.
    if (const TDateTime fim = estab["DATAENCERATIV"].AsDateTime().Data(); fim && fim != DataFinalAberta()) {
        p.DataEncerramento = fim;
        p.Inativo = Date() >= fim;
    }
    const TnTipoInscrFederal tipo = p.TipoInscr == "2" ? nifCNPJ : p.TipoInscr == "3" ? nifCEI : nifCPF;
    const auto outras =
        ExecutarSQL("select INSCRFEDERAL, TIPOINSCR from ESTABHISTORICO where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB "
                    "and INSCRFEDERAL <> :INSCRICAO order by DATAHISTORICO desc",
                    {p.CodigoEmpresa, p.CodigoEstab, FormatarInscrFederal(tipo, p.InscFederal)});
    // The newest row comes first and rows with the current registration are left out, so this is
    // the latest one that differs. Without such a row the current one serves as the old one too,
    // and AvisoInscricaoAlterada sees no change.
    p.setInscFederalOld(outras->IsEmpty() ? p.InscFederal : outras->Fields(0).AsString());
    p.TipoInscrOld = outras->IsEmpty() ? p.TipoInscr : outras->Fields(1).AsString();
    return p;
}

QString AvisoInscricaoAlterada(const pessoa &contato)
{
    if (contato.TipoInscr == "3" || contato.TipoInscrOld == "3" || contato.InscFederal == contato.InscFederalOld)
        return {};
    return QString("Empresa %1 realizou alteração da inscrição. Sugerimos realizar cadastro de nova empresa/filial.")
        .arg(contato.CodigoEmpresa);
}

void IntegrarContato(const pessoa &contato, const QString &tipo, const QString &chave)
{
    const QString resposta = EnviarPessoa(contato, Now());
    if (resposta.isEmpty())
        throw Exception("O portal não integrou o registro.");
    if (tipo.isEmpty() || PegarPelvo() != 2 || !resposta.contains("contactId"))
        return;
    try {
        // A note already there for this kind and key is kept as it is. Otherwise what follows the
        // first "=" is stored: "contactId=57" gives 57.
        if (!PegarTemRegistro("CONTATOPELVOINTEGRADO", "TIPOCONTATO = :TIPO and CHAVESLOCAIS = :CHAVE", {tipo, chave}))
            InsertRegistro("CONTATOPELVOINTEGRADO", "TIPOCONTATO, CHAVESLOCAIS, IDCONTATO, RESERVADO, DATAHORA",
                           {tipo, chave, resposta.section(u'=', 1), "", Now()});
    } catch (const Exception &) {
        // The portal has the contact all the same, and the next run notes it.
    }
}

}
