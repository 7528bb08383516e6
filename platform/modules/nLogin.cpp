#include "nLogin.h"
#include "nClientDataSet.h"
#include "nCripto.h"
#include "nDMConexao.h"
#include "nExcecoes.h"
#include "nUtilDB.h"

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
                                      {Cripto(senha)}))
        throw Exception("A senha do administrador já foi definida.");
}

void EntrarNoSistema(const QString &login, const QString &senha)
{
    const auto usuario = nDMConexao.ExecuteQuery(
        QString(
            "select CODIGOUSUARIO, NOMEUSUARIO, SENHAUSUARIO, DATABAIXAUSUARIO, PELVOAUTH, %1 as AGORA from USUARIO where NOMEUSUARIO = :LOGIN")
            .arg(PegarCampoDataHoraSistema()),
        {login.trimmed().toUpper()});
    const QString guardada = usuario->IsEmpty() ? QString() : (*usuario)["SENHAUSUARIO"].AsString();
    if (guardada.isEmpty() || (guardada != Cripto(senha, 1) && guardada != Cripto(senha, 0)))
        throw Exception("Usuário ou senha não conferem.");
    if (const TDateTime baixa = (*usuario)["DATABAIXAUSUARIO"].AsDateTime(); baixa && baixa <= (*usuario)["AGORA"].AsDateTime())
        throw Exception(QString("O usuário está baixado desde %1.").arg((*usuario)["DATABAIXAUSUARIO"].Text()));
    nDMConexao.CodigoUsuario = int((*usuario)["CODIGOUSUARIO"].AsInteger());
    nDMConexao.NomeUsuario = (*usuario)["NOMEUSUARIO"].AsString();
    try {
        nDMConexao.ChaveAcessoPortal = DeCripto((*usuario)["PELVOAUTH"].AsString());
    } catch (const Exception &) {
        nDMConexao.ChaveAcessoPortal.clear(); // a damaged key closes the portal, not the program
    }
}
