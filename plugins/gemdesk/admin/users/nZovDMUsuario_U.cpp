/*
 * Maintains the users: it checks a record, enciphers what must not be stored in clear, keeps the
 * cost history and tells the help desk. A save runs through ValidarDado, BeforePost, the
 * provider's events before and after the row is written, and AfterPost. What a later step needs is
 * held in between: filtroDigitado from BeforePost until the row is written, mudanca from the
 * written row until the help desk is told. ConfigurarCampo keeps the form in step with the
 * record's state. The company filter is stored in cipher with the user's code in the key, and is
 * read through Filtro.
 */
#include "nAcessoEmpresas.h"
#include "nConfirmacaoExclusao.h"
#include "nCripto.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
#include "nIntegracaoMovidesk.h"
#include "nLogDB.h"
#include "nProgresso.h"
#include "nPrograma.h"
#include "nSenha.h"
#include "nUsuarioHistoricoControle_U.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nZovDMComUsuarios.h"
#include "nZovRegrasStatusSincVyk_U.h"

using namespace nUsuarioHistoricoControle_U;
using namespace nZovRegrasStatusSincVyk_U;

namespace nZovDMUsuario_U {
namespace {

constexpr const char *Notificar = "PELVOCONSULTARDOCSRECEBIDOS", *Intervalo = "PELVOINTERVCONSULTAS",
                     *UltimaConsulta = "PELVODATAHORAULTIMACONSULTA";
// The interval may be equal to this: 9 is refused, 10 passes. It is also what is filled in when
// notifications are switched on.
constexpr int IntervaloMinimo = 10;

/// What the help desk is to hear of a user who was written.
struct TnMudancaMovidesk {
    TnUpdateKind Tipo;
    TRecordUsuarioMovidesk Novo, Antigo;

    /// Answers what went wrong.
    QString Enviar()
    {
        const TnIntegracaoMovidesk movidesk = IntegracaoMovidesk();
        // Someone still in use under this address keeps the person there active, so a write-off or
        // deletion sends nothing.
        if (!Novo.Ativo && movidesk.EmailEmUso(Novo.Email))
            return {};
        Novo.Id = movidesk.BuscarUsuario(Novo);
        // The person of the old address matters only if the address changed and nobody else uses
        // it. Otherwise Antigo.Id stays empty and that person is left alone.
        if (Tipo == ukModify && Novo.Email != Antigo.Email && !movidesk.EmailEmUso(Antigo.Email))
            Antigo.Id = movidesk.BuscarUsuario(Antigo);
        if (Novo.Id.isEmpty())
            Novo.Id = Antigo.Id; // the person goes on under the new address
        // Nobody is known under either address. A deleted user needs no entry, any other gets a
        // new one.
        if (Novo.Id.isEmpty())
            return Tipo == ukDelete ? QString() : movidesk.CriarUsuario(Novo);
        const QString erro = movidesk.AtualizarUsuario(Novo);
        // With two persons found, say "novo" and "velho", the first is updated and then the
        // second, which is marked inactive. If only "velho" was found, Novo has taken over that
        // id, and a second update would switch off the person just updated. An error in the first
        // update also stops the second.
        return erro.isEmpty() && !Antigo.Id.isEmpty() && Antigo.Id != Novo.Id ? movidesk.AtualizarUsuario(Antigo) : erro;
    }
};

}

class TnZovDMUsuario : public TnZovDMComUsuarios {
public:
    void DataModuleCreate() override
    {
        if (NoSuporte()) {
            // In the service-order module the client is looked up by reseller and client together,
            // in the support module by the client alone.
            Acrescentar({Codigo("CODIGOREVENDA"),
                         Codigo("CODIGOCLIENTE", PegarModuloAtual() == npmnCat ? "CODIGOREVENDA;CODIGOCLIENTE" : nullptr),
                         {"ENDERECOVNC", {{"DisplayLabel", "Endereço VNC"}, {"MaxLength", 200}, {"Criptografar", true}}}});
            PegarDefinicao("EMAILUSUARIO").Criptografar = true;
        }
        for (const char *nome : {"CONFIRMARSENHA", "GRUPOS", UltimaConsulta})
            if (TField *campo = nClientDataSet.FindField(nome))
                campo->InUpdate = false;
        EdReadOnlyField("GRUPOS");
        EdTabStopField("GRUPOS", false);
        if (nDMConexao.PegarTipoCon() == Oracle)
            PegarDefinicao("FILTROEMPRESA").MaxLength = 3000;
        // The field itself holds the stored cipher text; only its display is turned into clear
        // text.
        Campo("FILTROEMPRESA").OnGetText = [this](TField &, QString &texto, bool) { texto = Filtro(); };
        if (Imobiliario())
            for (const char *nome : {"HORADIARIA", "CUSTOHORA", "FORMAAVISOAGENDA", "FILTROEMPRESA"}) // it knows the accountants' companies
                EdVisibleField(nome, false);
        else
            historico.emplace();
        regrasStatus.SetDataSet(nClientDataSet)
            .SetCamposAVerificar({&Campo("NOMEUSUARIOCOMPL"), &Campo("EMAILUSUARIO"), &Campo("PERFILTOLVENA"), &Campo("PELVOAUTH")})
            .SetCampoStatusSincVyk(Campo("STATUSSINCVYK"));
    }

    void DoMontarFiltro(QString &condicao) const override
    {
        if (NoSuporte())
            condicao = TemDados("(", condicao, ") and ") + QString("t_t.CODIGOUSUARIO <= %1").arg(UltimoAtendente);
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnZovDMComUsuarios::DepoisConfigurar(form);
        // The delete asks its own question in nClientDataSetBeforeDelete, so the general one would
        // be a second.
        NaoConfirmarExclusao(*this);
        CriarDetalhe("TnZovDMUsuarioHistorico", "CodigoUsuario", "Custo e Horas");
        if (PegarModuloAtual() == npmnVKD)
            CriarDetalhe("TnVKDDMUsuarioCapacitado", "CodigoUsuario");
    }

    void ConfigurarCampo(TField *campo) override
    {
        TnZovDMComUsuarios::ConfigurarCampo(campo);
        // Without a field the whole record is set up anew, as AfterPost asks for; with one, only
        // what depends on that field.
        if (!campo) {
            // The password can be typed, and must be, only while the user is being created.
            EdRequiredField("SENHAUSUARIO", EdEnabledField("SENHAUSUARIO", Incluindo()));
            EdVisibleField("CONFIRMARSENHA", Incluindo());
            EdEnabledField("DATABAIXAUSUARIO", !Administrador());
            EdEnabledField("FILTROEMPRESA", !Administrador() && PodeConcederDireitos());
        }
        // The flag tells a change by the person from a mere display of the record. Only the former
        // may alter values.
        if (!Imobiliario() && (Trata(campo, "PELVOAUTH") || Trata(campo, Notificar)))
            ConfigurarNotificacoes(campo != nullptr);
    }

    void ConfigurarAutoRequerido(TField *campo) override
    {
        TnZovDMComUsuarios::ConfigurarAutoRequerido(campo);
        EdRequiredField("SENHAUSUARIO", Incluindo());
    }

    void ValidarDado() override
    {
        // The history comes last because it may put a question to the person, who shouldn't have
        // to answer it for a record that is then refused.
        TnZovDMComUsuarios::ValidarDado();
        ValidarLogin();
        ValidarAcesso();
        if (Incluindo() && !Importacao() && Campo("CONFIRMARSENHA").AsString() != Campo("SENHAUSUARIO").AsString())
            throw EnField("SENHAUSUARIO", "A senha e a sua confirmação não conferem.");
        if (PegarProduto() == 0)
            ValidarNotificacoes();
        PrepararHistorico();
    }

protected:
    void nClientDataSetNewRecord() override
    {
        Campo("GRUPOS") = "Nenhum: não abre nada";
        if (Imobiliario())
            Campo("HORADIARIA") = 0;
    }

    void nClientDataSetBeforePost() override
    {
        const TField &guardado = Campo("FILTROEMPRESA");
        // Kept only if the filter was changed, as an untouched one is already in cipher. The
        // provider enciphers it later, when the user's code, which is part of the key, is settled.
        filtroDigitado = guardado.AsString() == guardado.OldValue().AsString() ? std::nullopt : std::optional(Filtro().trimmed());
    }

    void nClientDataSetBeforeDelete() override
    {
        if (Administrador())
            throw Exception("O administrador não pode ser excluído: ninguém mais daria direitos aos outros.");
        // The result is the index of the button, so anything but 0, "Sim", aborts the delete.
        if (nMessageDlg("Ao excluir este usuário o seu histórico poderá ser perdido. Aconselha-se apenas informar a data da baixa do "
                        "usuário! Confirmar a exclusão?",
                        mtConfirmation, {"Sim", "Não"}, 1)
            != 0)
            Abort();
    }

    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &) override
    {
        const Variant usuario = linha.NewValue("CODIGOUSUARIO"); // only now is a new one's code certain
        // The history goes before the user's own row does.
        if (linha.Kind == ukDelete)
            TUsuarioHistoricoControle::ExcluirUsuarioHistorico(usuario.AsInteger());
        else if (filtroDigitado)
            linha.SetNewValue("FILTROEMPRESA", Cripto(*filtroDigitado, 1, usuario.AsString()));
        // An unchanged password is already in its stored form, and converting it again would lock
        // the user out.
        if (linha.Kind != ukDelete && !(linha.NewValue("SENHAUSUARIO") == linha.OldValue("SENHAUSUARIO")))
            linha.SetNewValue("SENHAUSUARIO", GuardarSenha(linha.NewValue("SENHAUSUARIO").AsString()));
        // The confirmation repeats the password in clear, so it is emptied before the new row is
        // written.
        if (linha.Kind == ukInsert)
            linha.SetNewValue("CONFIRMARSENHA", {});
    }

    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        if (historico && linha.Kind != ukDelete) {
            // Set again here because PrepararHistorico ran before the code of a new user was
            // certain.
            historico->CodigoUsuario = linha.NewValue("CODIGOUSUARIO").AsInteger();
            linha.Kind == ukInsert ? historico->InserirUsuarioHistorico(nClientDataSet)
                                   : historico->AlterarUsuarioHistorico(nClientDataSet);
        }
        const bool ativo = linha.Kind != ukDelete && linha.NewValue("DATABAIXAUSUARIO").IsNull();
        // Only noted here; the help desk hears of it in IntegrarMovidesk once the save is through.
        // The old state is marked inactive, as it is sent only to retire the person of a former
        // address.
        mudanca = {linha.Kind,
                   {{}, linha.NewValue("NOMEUSUARIOCOMPL").AsString(), linha.NewValue("EMAILUSUARIO").AsString(), ativo},
                   {{}, linha.OldValue("NOMEUSUARIOCOMPL").AsString(), linha.OldValue("EMAILUSUARIO").AsString(), false}};
    }

    void nClientDataSetAfterPost() override
    {
        if (Campo("CODIGOUSUARIO").AsInteger() == nDMConexao.CodigoUsuario) // also without a key, if it was removed
            nDMConexao.ChaveAcessoPortal = Campo("PELVOAUTH").AsString();
        if (LogarDB())
            LogarDB()->TransferirUSUARIO();
        ConfigurarCampo(nullptr); // the password of a user who is stored by now changes elsewhere
        IntegrarMovidesk();
    }

    void nClientDataSetAfterDelete() override { IntegrarMovidesk(); }

private:
    static bool Imobiliario() { return PegarProduto() == 2; }
    bool Incluindo() const { return nClientDataSet.State() == dsInsert; }
    // An empty code also reads as 0, so without the null test a new record would pass for the
    // administrator.
    bool Administrador() const { return !Campo("CODIGOUSUARIO").IsNull() && Campo("CODIGOUSUARIO").AsInteger() == 0; }
    bool TemChave() const { return !Campo("PELVOAUTH").AsString().isEmpty(); }

    /// In clear. One that can't be read is shown as it is stored, so that it can be replaced.
    QString Filtro() const
    try {
        return DeCripto(Campo("FILTROEMPRESA").AsString(), 1, Campo("CODIGOUSUARIO").AsString());
    } catch (const Exception &) {
        return Campo("FILTROEMPRESA").AsString();
    }

    void ConfigurarNotificacoes(bool mudou)
    {
        // Only when the person has just removed the key. The field must still be enabled, so one
        // that is already locked isn't written to again.
        if (mudou && !TemChave() && Campo(Notificar).AsBoolean() && Campo(Notificar).Definicao.Enabled)
            Campo(Notificar) = "0"; // they go with the key
        const bool ligadas = EdEnabledField(Notificar, TemChave()) && Campo(Notificar).AsBoolean();
        EdRequiredField(Intervalo, EdEnabledField(Intervalo, ligadas));
        EdEnabledField(UltimaConsulta, ligadas);
        // The interval follows the switch: turned off it is emptied, turned on without a value it
        // becomes 10. A value already there is kept.
        if (mudou && !ligadas)
            EdClearField(Intervalo);
        else if (mudou && Campo(Intervalo).IsNull())
            Campo(Intervalo) = IntervaloMinimo;
    }

    void ValidarLogin()
    {
        TField &campo = Campo("NOMEUSUARIO");
        const QString login = campo.AsString().trimmed().toUpper(); // as the login looks for it
        const bool administrador = login == "ADMINISTRADOR", zero = Campo("CODIGOUSUARIO").AsInteger() == 0;
        if (administrador && !zero)
            throw EnField(campo, "O login ADMINISTRADOR é reservado ao usuário de código 0.");
        if (zero && !administrador)
            throw EnField("CODIGOUSUARIO", "O código 0 é reservado ao usuário ADMINISTRADOR.");
        // An unchanged login is not looked up, since the query would find the user's own row.
        if (login != campo.OldValue().AsString() && PegarTemRegistro("USUARIO", "NOMEUSUARIO = :LOGIN", {login}))
            throw EnField(campo, "Já existe um usuário com este login.");
        // Stores the form that was checked: "Ana " becomes "ANA" and collides with an existing
        // ANA.
        campo = login;
    }

    /// The administrator stays, and an access filter that can't be applied would lock its user out.
    void ValidarAcesso()
    {
        TField &baixa = Campo("DATABAIXAUSUARIO"), &filtro = Campo("FILTROEMPRESA");
        if (Administrador() && !baixa.IsNull())
            throw EnField(baixa, "O administrador não pode ser baixado: ninguém mais daria direitos aos outros.");
        // An untouched filter isn't judged again, so someone who can't grant rights may still save
        // the other fields of a user.
        if (Importacao() || filtro.AsString() == filtro.OldValue().AsString())
            return;
        if (!PodeConcederDireitos())
            throw EnField(filtro, "Só quem concede direitos altera o filtro de acesso.");
        // Building the access is the test of the filter. The lambda lets the result be a constant
        // while a failure turns into an error at the field, with an example.
        const auto acesso = [&] {
            try {
                return TnAcessoEmpresas(Filtro());
            } catch (const Exception &erro) {
                throw EnField(filtro,
                              QString("O filtro de acesso não pode ser lido: %1\nExemplo: CodigoEmpresa = 10 or CodigoEmpresa = 12")
                                  .arg(erro.Message()));
            }
        }();
        // A filter that can be read but matches no registered company is saved only if the person
        // insists.
        if (acesso.Nenhuma()
            && nMessageDlg("O filtro de acesso não deixa passar nenhuma empresa cadastrada. Gravar assim mesmo?", mtConfirmation,
                           {"Sim", "Não"})
                != 0)
            throw EnField(filtro, "Corrija o filtro de acesso.");
    }

    void ValidarNotificacoes() const
    {
        if (!TemChave() && Campo(Notificar).AsBoolean())
            throw EnField(Notificar, "Por favor, informe uma chave de acesso ou desative as notificações de documentos recebidos");
        if (!Campo(Intervalo).IsNull() && Campo(Intervalo).AsInteger() < IntervaloMinimo)
            throw EnField(Intervalo, QString("O intervalo entre consultas deve ser maior que %1").arg(IntervaloMinimo));
    }

    void PrepararHistorico()
    {
        // Without a history there is no date from which a change holds.
        if (!historico)
            return Campo("DATAALTERACAO").Clear();
        // Also drops the starting date of an earlier save, which would otherwise pass for this
        // one's.
        historico->CodigoUsuario = Campo("CODIGOUSUARIO").AsInteger();
        historico->DataInicialAlteracao = {};
        if (Incluindo()) {
            historico->CriarUsuarioHistoricoInserir(nClientDataSet);
        } else if (PodeConfigurarVisual()) {
            historico->CriarUsuarioHistoricoAlterar(nClientDataSet);
            // False means that the person cancelled, and the exception then stops the whole save.
            if (!historico->VerificarUsuarioHistoricoAlterar(nClientDataSet))
                throw Exception("Operação cancelada pelo Usuário.");
        }
        // If the history settled no starting date, the change is dated by the server and not by
        // this computer's clock.
        if (!historico->DataInicialAlteracao)
            Campo("DATAALTERACAO") = PegarDataServidor(true);
    }

    /// The row is committed by now, and stays so whatever the help desk says.
    void IntegrarMovidesk()
    {
        // Taken out before anything is sent, so that a failure can't leave it behind to be sent
        // again with the next save.
        auto pendente = std::exchange(mudanca, {});
        QString erro;
        try {
            if (!pendente || !IntegracaoMovidesk().DeveIntegrarMoviDesk())
                return;
            const auto progresso = CriarProgresso();
            progresso->MostrarTexto(QString("Integrando dados do usuário \"%1\" com o MoviDesk\". Aguarde ...").arg(pendente->Novo.Nome));
            erro = pendente->Enviar();
        } catch (const Exception &falha) {
            // An exception ends here as a message, because the caller is already past the point
            // where the save could be undone.
            erro = falha.Message();
        }
        if (!erro.isEmpty())
            nMessageDlg(erro, mtError);
    }

    std::optional<TUsuarioHistoricoControle> historico; ///< the real-estate product keeps none
    TnZovRegrasStatusSincVyk regrasStatus;
    // Empty when the filter wasn't changed, which differs from a filter that was cleared: that one
    // holds an empty text and is written.
    std::optional<QString> filtroDigitado;
    std::optional<TnMudancaMovidesk> mudanca;
};

N_CLASSE(TnZovDMUsuario);

}
