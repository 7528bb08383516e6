/*
 * Makes a test run as an ordinary user whose group lacks some rights. It adds the user, group and
 * membership where they are missing, gathers the actions, grants them all and then takes the named
 * ones away. The rights are stored for the current module before the user is switched and the
 * rights are refreshed, so this order has to stay.
 */
#pragma once
#include "nBancoDeTeste.h"
#include "nClasses.h"
#include "nControleDireitoUsuario.h"
#include "nDMConexao.h"
#include "nPrograma.h"
#include "nUtilDB.h"

/// The user of this code works from now on, in a group that has every right but these. Engines ask for some whose plug-in the test
/// may not have open.
inline void EntrarSemDireitos(const QStringList &negados, int64_t usuario = 7, int64_t grupo = 7)
{
    // The first column listed is the key that is looked up, so its value has to come first too. A
    // row that is found stays unchanged.
    const auto garantir = [](const char *tabela, const char *colunas, const VariantList &valores) {
        if (!PegarTemRegistro(tabela, QString(colunas).section(',', 0, 0) + " = :CODIGO", {valores[0]}))
            InsertRegistro(tabela, colunas, valores);
    };
    garantir("USUARIO", "CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO", {usuario, QString("U%1").arg(usuario), "Ana", "x"});
    garantir("GRUPOUSUARIO", "CODIGOGRUPOUSUARIO, DESCRGRUPOUSUARIO", {grupo, "Auxiliares"});
    garantir("USUARIOGRUPOUSU", "CODIGOUSUARIO, CODIGOGRUPOUSUARIO", {usuario, grupo});
    TnActionList acoes;
    for (const TnPerModulo modulo : ModulosAtivos())
        CriarActionsDireitos(acoes, modulo);
    // Only classes registered before this call get their right.
    for (const auto &classe : nClassList())
        acoes.Add({.Name = "act" + classe->Nome});
    for (const char *nome :
         {"DireitoPodeAgendarCompromisso", "DireitoInteressado", "DireitoLctoCtb", "DireitoLctoFis", "DireitoLctoFisDuplicata",
          "DireitoLctoCtr", "DireitoApuracaoFiscal", "DireitoAlterarLctoOutroModulo", "DireitoAlteraDadoFixoLancamentoProg",
          "DireitoLctoIgual", "DireitoControleDataLctosTransacao", "DireitoControlaExclusaoLctosTransacao"})
        acoes.Add({.Name = nome});
    TnDMDireitoUsuario::TnDireitos direitos;
    for (const auto &acao : acoes.Itens())
        direitos[acao->CodigoObjeto()] = ndTotal;
    // Comes after the grant in order to override it. A name that isn't among the gathered actions
    // is stored as denied too.
    for (const QString &nome : negados)
        direitos[TnAction{.Name = nome}.CodigoObjeto()] = ndNenhum;
    TnDMDireitoUsuario::Gravar(int(grupo), PegarModuloAtual(), direitos);
    nDMConexao.CodigoUsuario = int(usuario);
    DireitoUsuario().Atualizar();
}
