/*
 * Builds the JavaScript that steers the eSocial portal's pages: moving between them, working
 * through lists and reading forms. The methods just return text; a script answers later through
 * external.Notificar, with a tag and, where it has any, values parted by "|". Forms go through
 * LerFormulario, which hands its reader to GetJSEsprar to run once an awaited element is there.
 * The DADOS message has its values in the order of the selectors, so its receiver depends on that
 * order.
 */
#include "nFpaConstJSImpPortaleSocialEventos_U.h"
#include "nNavegador.h"
#include "nPrograma.h"
#include <QUrl>

namespace nFpaConstJSImpPortaleSocialEventos_U {

using JS = TnFpaConstJSImpPortaleSocialEventos;

namespace {

// Takes each tr, a header row too, so index 0 is the first row of whatever kind.
const QString Linhas = "document.querySelectorAll('.table.mobile-table.sem-paginacao tr')";

QString Elemento(const QString &seletor) { return "document.querySelector(" + ValorParaJS(seletor) + u')'; }
// The ?. chain makes a missing row or cell undefined instead of an error, so this can serve as a
// condition for waiting.
QString LinkDaLinha(const QString &linha) { return Linhas + u'[' + ValorParaJS(linha) + "]?.querySelector('td')?.querySelector('a')"; }

QString Preencher(const QString &seletor, const QString &valor, const char *evento)
{
    // Setting value by script raises no event, so the page learns of it through this one. One arg
    // call places all three texts, and a "%1" inside valor stays as it is.
    return QString("%1.value = %2; %1.dispatchEvent(new Event('%3', {bubbles: true}));").arg(Elemento(seletor), ValorParaJS(valor), evento);
}

/// Reads a form once its last part is there. A field is a selector, with ":" and a way to read it where that is not its value.
QString LerFormulario(const QString &esperado, int pausa, QStringList campos)
{
    // A missing field gives an empty text or 0, never a gap, so later values keep their places,
    // and "|" in a value becomes a blank for the same reason. The mode codigo turns "411010 -
    // Auxiliar" into 411010; palavra takes what stands before the first blank. Blanks part the
    // fields and ":" the mode, so a selector can hold neither.
    static const QString leitor = R"(
        const achar = seletor => document.querySelector(seletor);
        const texto = e => !e ? '' : e.tagName === 'SELECT' ? e.selectedOptions[0]?.text ?? '' : e.value ?? e.textContent;
        const ler = {
            valor: seletor => achar(seletor)?.value ?? '',
            marca: seletor => achar(seletor)?.checked ? '1' : '0',
            sim: seletor => achar(`${seletor}[value="True"]:checked, ${seletor} [value="True"]:checked`) ? '1' : '0',
            codigo: seletor => texto(achar(seletor)).split('-')[0].trim(),
            palavra: seletor => texto(achar(seletor)).split(' ')[0],
        };
        const valores = %1.split(' ').map(campo => campo.split(':')).map(([seletor, modo]) => ler[modo ?? 'valor'](seletor));
        external.Notificar(['DADOS', ...valores.map(valor => valor.replaceAll('|', ' '))].join('|'));)";
    // Comes last, so each form's message ends with these four values.
    campos << "#IdEventoXml #NrReciboEventoOriginal #DescricaoProcEmi:codigo #VerProc";
    return JS::GetJSEsprar(QString("setTimeout(() => {%1}, %2);").arg(leitor.arg(ValorParaJS(campos.join(u' '))), QString::number(pausa)),
                           Elemento(esperado));
}

constexpr int AtePreencher = 1000; // some forms get their values a moment after their fields

}

QString JS::GetJSEsprar(const QString &corpo, const QString &condicao)
{
    // Tries at once and then every 200 ms, and gives up after 10 seconds. The condition must be an
    // expression that doesn't throw, since an error would end the polling without a message. The
    // line breaks behind both texts keep a trailing line comment in them from swallowing the
    // brace.
    return QString(R"(((corpo, condicao) => {
        const inicio = Date.now();
        const tentar = () => {
            if (condicao()) corpo();
            else if (Date.now() - inicio >= 10000) external.Notificar('TEMPOESTOURADO');
            else setTimeout(tentar, 200);
        };
        tentar();
    })(function () { %1
    }, function () { return %2
    });)")
        .arg(corpo, condicao);
}

// Tied to no condition: the notice comes after 15 seconds unless the page is left before.
QString JS::GetJSTempoLimiteEvento() { return "setTimeout(() => external.Notificar('TEMPOESTOURADO'), 15000);"; }

// ---- moving

QString JS::Clicar(const QString &seletor) { return Elemento(seletor) + "?.click();"; }
// Unlike Clicar, this throws when the element is missing.
QString JS::SeguirMenu(const QString &seletor) { return "window.location.href = " + Elemento(seletor) + ".getAttribute('href');"; }

QString JS::Abrir(const QString &caminho, const QString &valor)
{
    const QString portal = EnderecoServico("PortalESocial", "https://www.esocial.gov.br");
    // The whole valor is encoded, so "a/b" becomes "a%2Fb"; caminho goes in as it is.
    return "window.location.href = " + ValorParaJS(portal + caminho + QString::fromLatin1(QUrl::toPercentEncoding(valor))) + u';';
}

// The steps run in one go, without waiting, so #procuradorCnpj must already be in the page or the
// script stops there, before the clicks.
QString JS::GetJSTrocarPerfilIniciar(const QString &cnpjOutorgante)
{
    // The third profile, unless the list has it elsewhere.
    return "(perfis => { const achado = [...perfis.options].findIndex(opcao => opcao.text.includes('Procurador de Pessoa Jurídica - CNPJ'));"
           "perfis.selectedIndex = achado < 0 ? 2 : achado; perfis.dispatchEvent(new Event('change', {bubbles: true})); })("
        + Elemento("#perfilAcesso") + ");" + Preencher("#procuradorCnpj", cnpjOutorgante, "blur") + Clicar("#btn-verificar-procuracao-cnpj")
        + Clicar("#btnProcuracao");
}

// ---- lists

QString JS::Pesquisar(const QString &seletor, const QString &valor)
{
    return Preencher(seletor, valor, "change") + Clicar(".autocomplete-botao-pesquisa");
}
QString JS::ContarLinhas() { return "external.Notificar('QTDE_REGISTROS|' + " + Linhas + ".length);"; }
// Throws when the row has no link; AbrirLinha needs that to report the invalid position.
QString JS::GetJSProximoRegistroS1000(const QString &linha) { return u'(' + LinkDaLinha(linha) + ").click();"; }

QString JS::AbrirLinha(const QString &linha)
{
    return "try { " + GetJSProximoRegistroS1000(linha) + " } catch { external.Notificar('POSICAO_REGISTRO_INVALIDA'); }";
}

QString JS::GetJSFiltrarRegistroS1030(const QString &codigo) { return GetJSEsprar(Pesquisar("#Filtro", codigo), Elemento("#Filtro")); }
// Waits for the link in the second tr, as the filtered list may take a moment to appear.
QString JS::GetJSProximoRegistroS1030() { return GetJSEsprar(GetJSProximoRegistroS1000("1"), LinkDaLinha("1")); }

QString JS::LerCodigos()
{
    // Each name ends with ";", so two of them give "CODIGOS|A;B;".
    return GetJSEsprar(R"(setTimeout(() => {
        const itens = JSON.parse(document.querySelector('pre').textContent);
        external.Notificar(itens.length ? 'CODIGOS|' + itens.map(item => item.Group.Name + ';').join('') : 'SEM_CODIGOS');
    }, 300);)",
                       Elemento("pre"));
}

// ---- forms

QString JS::GetJSGrupoS1000()
{
    // Takes the second word, so "Grupo 2" gives 2.
    return "external.Notificar('GRUPO|' + " + Elemento(".alert.alert-info b, .alert.alert-info strong")
        + ".textContent.trim().split(/\\s+/)[1]);";
}

QString JS::GetJSDadosS1000()
{
    // Line breaks between the pieces mean nothing, as all are joined with blanks.
    return LerFormulario(
        "#CpfContato", 0,
        {"#InicioValidade #FimValidade .form-control.cnpj #NomeRazaoSocial #ClassificacaoTributaria #IndicativoMicroempresa_S:marca",
         "#NaturezaJuridica #IndicativoRegEletronico #IndicativoCooperativa #IndicativoConstrutora #IndicativoDesoneracaoFolha",
         "#IndicativoEntidadeEducativa_S:marca #IndicativoEmpresaTrabalhoTemporario_S:marca #NumeroRegistroEmpresaTrabalhoTemporario",
         "#CpfContato #NomeContato #TelefoneFixo #TelefoneCelular #Email",
         "#ListaSoftHouses_0__CnpjSoftwareHouse #ListaSoftHouses_0__NomeRazaoSocial #ListaSoftHouses_0__NomeContato",
         "#ListaSoftHouses_0__Telefone #ListaSoftHouses_0__Email #IndicativoSituacaoPJ #IndicativoOpcaoProdutorRural"});
}

QString JS::GetJSDadosS1005()
{
    return LerFormulario(
        "#CnaePreponderanteCodigoDescricaoAutoComplete", AtePreencher,
        {"#TipoInscricaoEstabelecimento #NumeroInscricaoEstabelecimento #NomeEstabelecimento #InicioValidade #FimValidade",
         "#CnaePreponderanteCodigoDescricaoAutoComplete:palavra #AliquotaRat #Fap #AliquotaRatAjustada",
         "#DesejaIncluirProcessoAdminJudRat:sim",
         "#ProcessoAdminJudRat_TipoProcesso #ProcessoAdminJudRat_NumeroProcesso #ProcessoAdminJudRat_CodigoSuspensao",
         "#DesejaIncluirProcessoAdminJudFap:sim",
         "#ProcessoAdminJudFap_TipoProcesso #ProcessoAdminJudFap_NumeroProcesso #ProcessoAdminJudFap_CodigoSuspensao #TipoRegistroPonto",
         "#checkbox-preencher-grupo0:marca #IndicativoContratacaoAprendiz #NumeroProcessoJudicialAprendiz #ContratoAprendizEntidade_S:marca",
         "#checkbox-preencher-grupo1:marca #IndicativoContratacaoDeficiencia #NumeroProcessoJudicialDeficiencia"});
}

QString JS::GetJSDadosS1020()
{
    return LerFormulario("#CodigoLotacao", AtePreencher,
                         {"#CodigoLotacao #InicioValidade #FimValidade #TipoLotacao #TipoInscricaoEstab #NumeroInscricaoEstab #Fpas",
                          "#CodigoConvenioTerceiros #CodigoConvenioTerceirosSuspenso #TipoInscricaoContratante #NumeroInscricaoContratante",
                          "#TipoInscricaoProprietario #NumeroInscricaoProprietario"});
}

QString JS::GetJSDadosS1030()
{
    // Of the CBO field just the part before the hyphen is kept.
    return LerFormulario("#DadosCargo_CodigoCBO", 0,
                         {"#CodigoCargo #InicioValidade #FimValidade #DadosCargo_DescricaoCargo #DadosCargo_CodigoCBO:codigo"});
}

QString JS::GetJSDadosS1040()
{
    return LerFormulario("#DadosFuncao_DescricaoFuncao", 0,
                         {"#CodigoFuncao #InicioValidade #FimValidade #DadosFuncao_DescricaoFuncao #CodigoCBOFuncao:codigo"});
}

}
