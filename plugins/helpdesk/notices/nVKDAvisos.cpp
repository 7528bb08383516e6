/*
 * Keeps the rules for notices and their destinations, and generates the latter. Validation rests
 * on two questions: whether this is the support's own program, which may use types other than "I",
 * and whether the user is an administrator or has a claim to the record. Saving a new internal
 * notice leads on to the choice of recipients, which inserts VKDAVISODESTIN rows with NaoLido as
 * reading date.
 */
#include "nVKDAvisos.h"
#include "nConfirma.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nVKDAvisos {
namespace {

/// The support's own program writes to its customers.
bool NoSuporte() { return PegarModuloAtual() == npmnVKD; }

void ValidarTipo(const TField &tipo)
{
    if (!NoSuporte() && tipo.AsString() != "I")
        throw EnField(tipo, "Só é possível inserir/alterar do Tipo I=Interno.");
}

}

// ---- notices

void TnVKDDMAviso::nClientDataSetBeforeOpen()
{
    if (!NoSuporte())
        EdVisibleField("NUMEROATENDIMENTO", false);
}

void TnVKDDMAviso::nClientDataSetAfterInsert()
{
    Campo("TIPOVKDAVISO") = NoSuporte() ? "E" : "I";
    Campo("DATAHORA") = Now();
    Campo("CODIGOUSUARIO") = nDMConexao.CodigoUsuario;
    // The exchange empties Sugestao, so it fills one insert only. The recipient waits in
    // destinatario until PedirDestinos needs it.
    const TnSugestao sugestao = std::exchange(Sugestao, {});
    destinatario = sugestao.Destinatario;
    if (!sugestao.Assunto.isEmpty()) {
        Campo("ASSUNTO") = sugestao.Assunto;
        Campo("TEXTOAVISO") = sugestao.Texto;
    }
}

void TnVKDDMAviso::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    ValidarTipo(Campo("TIPOVKDAVISO"));
    if (!DireitoUsuario().Administrador() && Campo("CODIGOUSUARIO").AsInteger() != nDMConexao.CodigoUsuario)
        throw EnField("CODIGOUSUARIO", "Só administradores podem enviar aviso com outro remetente.");
    if (nClientDataSet.State() == dsEdit)
        ValidarRemetente();
}

void TnVKDDMAviso::nClientDataSetBeforeDelete() { ValidarRemetente(); }

void TnVKDDMAviso::ValidarRemetente() const
{
    // OldValue is the sender as stored, so entering one's own code during the edit doesn't open
    // another sender's notice.
    if (!DireitoUsuario().Administrador() && Campo("CODIGOUSUARIO").OldValue().AsInteger() != nDMConexao.CodigoUsuario)
        throw EnField("CODIGOUSUARIO", "Só administradores podem alterar ou excluir avisos de outro remetente.");
}

void TnVKDDMAviso::nClientDataSetBeforePost()
{
    // Tested here because the state is no longer dsInsert after the post, while the dialog has to
    // wait until the notice is saved and destinations can refer to it.
    if (PodeConfigurarVisual() && nClientDataSet.State() == dsInsert && Campo("TIPOVKDAVISO").AsString() == "I")
        DepoisDeGravar([this] { PedirDestinos(); });
}

void TnVKDDMAviso::PedirDestinos()
{
    const auto gerador = ExigirDMNovo<TnDMPowerParam>("TnVKDDPGerarAvisoDestin");
    gerador->FecharDepoisExecutar = true;
    gerador->Param("pNumeroAviso") = Campo("NUMEROVKDAVISO").AsVariant();
    if (!destinatario.IsNull())
        gerador->Param("pCodigoUsuario") = destinatario;
    gerador->CriarForm().Tamanho = {720, 360};
    ShowModal(*gerador);
    // The table is asked, not the dialog's result, so destinations that already exist count too.
    // The method calls itself until there is one or the person declines.
    if (!PegarTemRegistro("VKDAVISODESTIN", "TIPOVKDAVISO = 'I' and NUMEROVKDAVISO = ?", {Campo("NUMEROVKDAVISO").AsVariant()})
        && Confirma("Ninguém recebe este aviso enquanto não tiver destinatários.\r\nDeseja escolhê-los agora?"))
        PedirDestinos();
}

// ---- their destinations

void TnVKDDMAvisoDestin::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    ValidarTipo(Campo("TIPOVKDAVISO"));
    if (nClientDataSet.State() == dsEdit)
        ValidarDono();
}

void TnVKDDMAvisoDestin::nClientDataSetBeforeDelete() { ValidarDono(); }

/// Without its destination nobody reads a notice any more.
void TnVKDDMAvisoDestin::ValidarDono() const
{
    // An administrator, the recipient of the row and the sender of the notice may pass. When user
    // 5 writes to user 8, both may delete the destination; user 9 may not, unless an
    // administrator.
    const Variant usuario = nDMConexao.CodigoUsuario;
    if (!DireitoUsuario().Administrador() && Campo("CODIGOUSUARIO").OldValue() != usuario
        && !PegarTemRegistro("VKDAVISO", "TIPOVKDAVISO = :TIPO and NUMEROVKDAVISO = :NUMERO and CODIGOUSUARIO = :USUARIO",
                             {Campo("TIPOVKDAVISO").OldValue(), Campo("NUMEROVKDAVISO").OldValue(), usuario}))
        throw EnField("CODIGOUSUARIO", "Só administradores podem alterar ou excluir destinos de avisos de outro remetente.");
}

void TnVKDDMAvisoDestin::nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado)
{
    // By its key alone: the zero date can be neither bound nor compared as a value.
    const QString onde = " where TIPOVKDAVISO = :TIPO and NUMEROVKDAVISO = :NUMERO and CODIGOUSUARIO = :USUARIO";
    // A null reading date falls back to NaoLido, so the column gets the unread mark in place of
    // null.
    const QString leitura = "coalesce(cast(:LEITURA as timestamp), cast(" + NaoLido + " as timestamp))";
    VariantList valores{linha.NewValue("TIPOVKDAVISO"), linha.NewValue("NUMEROVKDAVISO"), linha.NewValue("CODIGOUSUARIO")};
    // Values are bound by position: :LEITURA comes first in update and insert, and a delete has no
    // such marker.
    if (linha.Kind != ukDelete)
        valores.insert(valores.begin(), linha.NewValue("DATAHORALEITURA"));
    ExecutarSQLDireto(linha.Kind == ukDelete       ? "delete from VKDAVISODESTIN" + onde
                          : linha.Kind == ukModify ? "update VKDAVISODESTIN set DATAHORALEITURA = " + leitura + onde
                                                   : "insert into VKDAVISODESTIN (DATAHORALEITURA, TIPOVKDAVISO, NUMEROVKDAVISO, "
                                                     "CODIGOUSUARIO) values ("
                              + leitura + ", :TIPO, :NUMERO, :USUARIO)",
                      valores);
    // Tells the provider that the row is done, so that it doesn't write it again with its own SQL.
    aplicado = true;
}

void TnVKDDPGerarAvisoDestin::npqPowerParamParamChange(TnpqParamItem param)
{
    // A filled group disables and empties pCodigoUsuario, so the two choices exclude each other.
    if (Trata(&param.Campo, "pCodigoGrupoUsuario") && !EdEnabledField("pCodigoUsuario", param.AsString().trimmed().isEmpty()))
        EdClearField("pCodigoUsuario");
}

void TnVKDDPGerarAvisoDestin::Executar()
{
    const Variant tipo = Param("pTipoAviso").AsString(), numero = Param("pNumeroAviso").AsInteger();
    const QString dosGrupos = FiltroInclusion("G.CODIGOGRUPOUSUARIO", Param("pCodigoGrupoUsuario").AsString());
    // Users who already have this notice are left out, so a later run adds just the missing ones.
    // The join to the groups comes and goes with its filter.
    const auto usuarios = ExecutarSQL(
        QString("select U.CODIGOUSUARIO from USUARIO U %1 where not exists (select 1 from VKDAVISODESTIN D where D.TIPOVKDAVISO = :TIPO "
                "and D.NUMEROVKDAVISO = :NUMERO and D.CODIGOUSUARIO = U.CODIGOUSUARIO) %2 %3 order by U.CODIGOUSUARIO")
            .arg(dosGrupos.isEmpty() ? "" : "join USUARIOGRUPOUSU G on G.CODIGOUSUARIO = U.CODIGOUSUARIO", dosGrupos,
                 FiltroInclusion("U.CODIGOUSUARIO", Param("pCodigoUsuario").AsString())),
        {tipo, numero});

    TnSQLPreparado incluir = nDMConexao.Preparar("insert into VKDAVISODESTIN (TIPOVKDAVISO, NUMEROVKDAVISO, CODIGOUSUARIO, "
                                                 "DATAHORALEITURA) values (:TIPO, :NUMERO, :USUARIO, "
                                                 + NaoLido + ")");
    int64_t linhas = 0;
    for (; !usuarios->Eof(); usuarios->Next()) {
        const int64_t usuario = usuarios->Fields(0).AsInteger();
        // A failure for one user is reported, and the loop goes on with the next.
        try {
            linhas += incluir.Params({tipo, numero, usuario}).Executar();
        } catch (const EDatabaseError &erro) {
            Msg(ntMsgErro, QString("Usuário: %1; %2").arg(usuario).arg(TraduzirErroBD(erro)));
        }
    }
    Msg(ntMsgInformacao, QString("Linhas inseridas no VKDAvisoDestin:%1").arg(linhas));
    // A run that added nothing ends through Abort, not as a normal completion.
    if (linhas == 0)
        Abort();
}

}
