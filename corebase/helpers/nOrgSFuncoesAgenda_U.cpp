#include "nOrgSFuncoesAgenda_U.h"
#include "nDM.h"
#include "nDialogos.h"
#include "nDireitoUsuario.h"
#include "nNomesValores.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriTipos.h"

using namespace zIriTipos;

namespace nOrgSFuncoesAgenda_U {

TonPodeAvisarAgenda FOnPodeAvisarAgenda;

namespace {

constexpr int MinutosPadrao = 15;
constexpr int OutrasPessoas = 99;
constexpr TnNomeValor TiposPessoa[] = {
    {u"Proprietário(a)", gpProprietario},
    {u"Inquilino(a)", gpInquilino},
    {u"Interessado(a)", gpInteressado},
    {u"Construtora", gpConstrutora},
    {u"Fiador(a)", gpFiador},
    {u"Outros ", OutrasPessoas},
};

}

int PegarTempoAtualizaAgenda()
{
    return int(VarToIntDef(PegarValorCampo(QStringLiteral("OPCAOSISTEMA"), QStringLiteral("TEMPOATUALIZAAGENDA")), MinutosPadrao)) * 60 * 1000;
}

bool PodeAvisarAgenda() { return FOnPodeAvisarAgenda && FOnPodeAvisarAgenda(); }

void ExibirAvisosAgenda()
{
    TnDM *agenda = CriarDM(QStringLiteral("TnOrgDMAgendaUsuario"));
    if (!agenda || !PodeAvisarAgenda())
        return;
    TnAcaoForm *lembrete = agenda->CriarForm().FindAction(QStringLiteral("actLembrete"));
    if (!lembrete || !lembrete->Enabled())
        return;
    ShowForm(*agenda);
    Interlocutor().ChamarAtencao();
    lembrete->Execute();
}

QString SelectAgendaUsuario()
{
    const TDateTime fimDoDia = TDateTime::DePartes((Date() + 1).Partes() - 1);
    return QStringLiteral(" select * from AGENDAUSUARIO where DATAHORAINICIO <= ") + ValorParaSQL(fimDoDia, ftTimeStamp)
        + QStringLiteral("\r\n and CODIGOUSUARIODEST = :pCodigoUsuarioAtivo");
}

QString GetNomesValoresTipoPessoa() { return NomesValores(TiposPessoa) + QStringLiteral("\r\n"); }

bool TemDireitoTotalInteressadoImobiliario() { return DireitoUsuario().PegarDireito(QStringLiteral("DireitoInteressado")) == u"8"; }

QString FiltroAcessoInteressadoImobiliario(const QString &alias)
{
    if (TemDireitoTotalInteressadoImobiliario())
        return {};
    return TemDados({}, alias, QStringLiteral(".")) + QStringLiteral("CodigoUsuario = ") + ValorParaSQL(nDMConexao.CodigoUsuario);
}

namespace {

TField *ConfigurarLink(const TnClientDataSet &compromissos, const char *nome, const QString &chave)
{
    TField *campo = compromissos.FindField(QLatin1String(nome));
    if (campo) {
        campo->Definicao.TipoControle = ntcLinkEdit;
        campo->Definicao.LinkKeyFields = campo->FieldName;
        campo->Definicao.LinkLookupKeyFields = chave;
    }
    return campo;
}

}

TField *CriarControleCodigoContato(const TnClientDataSet &compromissos)
{
    TField *campo = ConfigurarLink(compromissos, "CODIGOCONTATO", QStringLiteral("CodigoContato"));
    if (campo) {
        campo->Definicao.LinkLookupDataSetNome = QStringLiteral("nOrgDCContato");
        campo->Definicao.LinkLookupResultField = QStringLiteral("NomeContato");
    }
    return campo;
}

TField *CriarControleCODIGOPESSOAFIN(const TnClientDataSet &compromissos)
{
    return ConfigurarLink(compromissos, "CODIGOPESSOAFIN", QStringLiteral("CODIGOPESSOAFIN"));
}

TField *CriarControleCodigoEscrit(const TnClientDataSet &compromissos)
{
    TField *campo = compromissos.FindField(QStringLiteral("CODIGOESCRIT"));
    if (campo)
        campo->Definicao.Visible = false;
    return campo;
}

}
