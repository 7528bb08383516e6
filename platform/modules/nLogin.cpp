/*
 * Checks a login and password against USUARIO and records in nDMConexao who is working. User 0 is
 * the administrator, whose empty password marks a database where the first one is still to be set.
 * EntrarNoSistema runs through its refusals before it changes the session, and each of them goes
 * through Recusar, which logs it and raises the exception.
 */
#include "nLogin.h"
#include "nCripto.h"
#include "nDMConexao.h"
#include "nExcecoes.h"
#include "nLogDB.h"
#include "nSenha.h"
#include "nUtilDB.h"
#include <QScopedValueRollback>

bool PedePrimeiraSenha()
{
    return !nDMConexao.ExecuteQuery("select CODIGOUSUARIO from USUARIO where CODIGOUSUARIO = 0 and SENHAUSUARIO = ''")->IsEmpty();
}

void DefinirPrimeiraSenha(const QString &senha)
{
    if (senha.isEmpty())
        throw Exception("Informe a senha.");
    // Another station may have set it in the meantime.
    if (!nDMConexao.ExecutarSQLDireto("update USUARIO set SENHAUSUARIO = :SENHA where CODIGOUSUARIO = 0 and SENHAUSUARIO = ''",
                                      {GuardarSenha(senha)}))
        throw Exception("A senha do administrador já foi definida.");
}

namespace {

/// Enters the refusal under the login that was tried.
[[noreturn]] void Recusar(const QString &login, int64_t codigo, const QString &motivo)
{
    // The log entry is made as the user who was tried, -1 when there is none; the former code
    // comes back when the exception leaves.
    const QScopedValueRollback<decltype(nDMConexao.CodigoUsuario)> quem(nDMConexao.CodigoUsuario, int(codigo));
    LogarProcesso({"Login", "Entrada no sistema", 3}, {{"Login", login}}, 0, "Recusada: " + motivo);
    throw Exception(motivo);
}

}

void EntrarNoSistema(const QString &digitado, const QString &senha)
{
    constexpr int Ninguem = -1;
    const QString login = digitado.trimmed().toUpper();
    const auto usuario = nDMConexao.ExecuteQuery(
        QString(
            "select CODIGOUSUARIO, NOMEUSUARIO, SENHAUSUARIO, DATABAIXAUSUARIO, PELVOAUTH, %1 as AGORA from USUARIO where NOMEUSUARIO = :LOGIN")
            .arg(PegarCampoDataHoraSistema()),
        {login});
    const int64_t codigo = usuario->IsEmpty() ? Ninguem : (*usuario)["CODIGOUSUARIO"].AsInteger();
    const QString guardada = usuario->IsEmpty() ? QString() : (*usuario)["SENHAUSUARIO"].AsString();
    if (guardada.isEmpty())
        GuardarSenha(senha); // who isn't there is refused no sooner than who is
    // Past this test the row is taken to exist, and its fields are read without asking again.
    if (!SenhaConfere(senha, guardada))
        Recusar(login, codigo, "Usuário ou senha não conferem.");
    // The administrator is never written off: nobody else could let the others in again.
    if (const TDateTime baixa = (*usuario)["DATABAIXAUSUARIO"].AsDateTime(); codigo && baixa && baixa <= (*usuario)["AGORA"].AsDateTime())
        Recusar(login, codigo, QString("O usuário está baixado desde %1.").arg((*usuario)["DATABAIXAUSUARIO"].Text()));
    // The typed password is at hand only now, so this is the moment to store it in the present
    // form. Comparing with GUARDADA keeps a password changed meanwhile from being overwritten.
    if (SenhaDeAntes(guardada))
        nDMConexao.ExecutarSQLDireto("update USUARIO set SENHAUSUARIO = :NOVA where CODIGOUSUARIO = :USUARIO and SENHAUSUARIO = :GUARDADA",
                                     {GuardarSenha(senha), codigo, guardada});
    nDMConexao.CodigoUsuario = int(codigo);
    nDMConexao.NomeUsuario = (*usuario)["NOMEUSUARIO"].AsString();
    try {
        nDMConexao.ChaveAcessoPortal = DeCripto((*usuario)["PELVOAUTH"].AsString());
    } catch (const Exception &) {
        nDMConexao.ChaveAcessoPortal.clear(); // a damaged key closes the portal, not the program
    }
}
