#pragma once
#include <QString>

namespace nFpaConstJSImpPortaleSocialEventos_U {

/// Scripts that work the pages of eSocial's portal, each on the page that the one before has left. They answer through
/// external.Notificar:
///     "QTDE_REGISTROS|3"               rows of the list, its heading included; row 1 is the first that can be opened
///     "POSICAO_REGISTRO_INVALIDA"      it has no such row
///     "CODIGOS|A;B;", "SEM_CODIGOS"    what a filter has found
///     "GRUPO|2"                        the employer's group
///     "DADOS|…|…"                      the values of a form, as it shows them
///     "TEMPOESTOURADO"                 the page didn't come
struct TnFpaConstJSImpPortaleSocialEventos {
    /// Runs the body once the condition holds, within ten seconds.
    static QString GetJSEsprar(const QString &corpo, const QString &condicao);
    /// Says after fifteen seconds that the time is over.
    static QString GetJSTempoLimiteEvento();

    static QString GetJSClicarCertificadoIniciar() { return Clicar("#caixa-login-certificado"); }
    static QString GetJSContinuarIniciar() { return Clicar("#btnAcessoInicial"); }
    static QString GetJSClicarAlterarPerfilIniciar() { return Clicar(".alterar-perfil"); }
    /// Goes on as the attorney of this company.
    static QString GetJSTrocarPerfilIniciar(const QString &cnpjOutorgante);

    static QString GetJSBotaoVoltar() { return Clicar("#btnVoltar"); }
    static QString GetJSBotaoEditar() { return Clicar("#btnEditar"); }
    static QString GetJSBotaoCancelar() { return Clicar("#btnCancelarAlteracao"); }
    static QString GetJSBotaoExibirCompleto() { return Clicar("#ExibeModoCompleto"); }

    // The employer.
    static QString GetJSAcessarInicioS1000() { return SeguirMenu("#menuDadosEmpregador"); }
    static QString GetJSAcessarGrupoS1000() { return Abrir("/portal/ConsultaObrigatoriedade"); }
    static QString GetJSGrupoS1000();
    static QString GetJSBotaoHistoricoS1000() { return Clicar(".btn.btn-primary.pull-right.novo-periodo.manter-cadastro-empregador"); }
    static QString GetJSQuantidadeRegistrosS1000() { return ContarLinhas(); }
    /// A missing row is an error of the script here.
    static QString GetJSProximoRegistroS1000(const QString &linha);
    static QString GetJSDadosS1000();

    // Establishments.
    static QString GetJSAcessarInicioS1005() { return SeguirMenu("#menuEstabelecimento"); }
    static QString GetJSAcessarTodosCNPJS1005() { return Pesquisar("#TipoInscricao", "1"); }
    static QString GetJSAcessarTodosCNOS1005() { return Pesquisar("#TipoInscricao", "4"); }
    static QString GetJSQuantidadeRegistrosS1005() { return ContarLinhas(); }
    static QString GetJSProximoRegistroS1005(const QString &linha) { return AbrirLinha(linha); }
    static QString GetJSDadosS1005();

    // Tax locations.
    static QString GetJSAcessarInicioS1020() { return Abrir("/portal/Lotacao/CadastroCompleto"); }
    static QString GetJSFiltrarCodigosS1020(const QString &filtro)
    {
        return Abrir("/portal/Lotacao/CadastroCompleto/RecuperarListaLotacoesAutoComplete?filtro=", filtro);
    }
    static QString GetJSGetCodigosS1020() { return LerCodigos(); }
    static QString GetJSFiltrarRegistroS1020(const QString &codigo) { return Pesquisar("#Filtro", codigo); }
    static QString GetJSQuantidadeRegistrosS1020() { return ContarLinhas(); }
    static QString GetJSProximoRegistroS1020(const QString &linha) { return AbrirLinha(linha); }
    static QString GetJSDadosS1020();

    // Positions.
    static QString GetJSAcessarInicioS1030() { return Abrir("/portal/Cargo/CadastroCompleto"); }
    static QString GetJSFiltrarCodigosS1030(const QString &filtro)
    {
        return Abrir("/portal/Cargo/CadastroCompleto/RecuperarListaCargosAutoComplete?filtro=", filtro);
    }
    static QString GetJSGetCodigosS1030() { return LerCodigos(); }
    static QString GetJSFiltrarRegistroS1030(const QString &codigo);
    static QString GetJSProximoRegistroS1030();
    static QString GetJSDadosS1030();

    // Functions.
    static QString GetJSAcessarInicioS1040() { return Abrir("/portal/Funcao/CadastroCompleto"); }
    static QString GetJSFiltrarCodigosS1040(const QString &filtro)
    {
        return Abrir("/portal/Funcao/CadastroCompleto/RecuperarListaFuncoesAutoComplete?filtro=", filtro);
    }
    static QString GetJSGetCodigosS1040() { return LerCodigos(); }
    static QString GetJSFiltrarRegistroS1040(const QString &codigo) { return Pesquisar("#Filtro", codigo); }
    static QString GetJSQuantidadeRegistrosS1040() { return ContarLinhas(); }
    static QString GetJSProximoRegistroS1040(const QString &linha) { return AbrirLinha(linha); }
    static QString GetJSDadosS1040();

private:
    static QString Clicar(const QString &seletor);
    static QString SeguirMenu(const QString &seletor);
    static QString Abrir(const QString &caminho, const QString &valor = {});
    static QString Pesquisar(const QString &seletor, const QString &valor);
    static QString ContarLinhas();
    static QString AbrirLinha(const QString &linha);
    static QString LerCodigos();
};

}
