#include "nOrgSFuncoesAgenda_U.h"
#include "nDM.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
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
    {u"Proprietário(a)", gpProprietario}, {u"Inquilino(a)", gpInquilino}, {u"Interessado(a)", gpInteressado},
    {u"Construtora", gpConstrutora},      {u"Fiador(a)", gpFiador},       {u"Outros ", OutrasPessoas},
};

}

int PegarTempoAtualizaAgenda()
{
    return int(VarToIntDef(PegarValorCampo("OPCAOSISTEMA", "TEMPOATUALIZAAGENDA"), MinutosPadrao)) * 60 * 1000;
}

bool PodeAvisarAgenda() { return FOnPodeAvisarAgenda && FOnPodeAvisarAgenda(); }

void ExibirAvisosAgenda()
{
    TnDM *agenda = CriarDM("TnOrgDMAgendaUsuario");
    if (!agenda || !UsuarioPode(*agenda, ndLer) || !PodeAvisarAgenda())
        return;
    TnAcaoForm *lembrete = agenda->CriarForm().FindAction("actLembrete");
    if (!lembrete || !lembrete->Enabled())
        return;
    agenda->Form()->Maximizado = true;
    ShowForm(*agenda);
    Interlocutor().ChamarAtencao();
    lembrete->Execute();
}

QString SelectAgendaUsuario()
{
    const TDateTime fimDoDia = TDateTime::DePartes((Date() + 1).Partes() - 1);
    return " select * from AGENDAUSUARIO where DATAHORAINICIO <= " + ValorParaSQL(fimDoDia, ftTimeStamp)
        + "\r\n and CODIGOUSUARIODEST = :pCodigoUsuarioAtivo";
}

QString GetNomesValoresTipoPessoa() { return NomesValores(TiposPessoa) + "\r\n"; }

bool TemDireitoTotalInteressadoImobiliario() { return DireitoUsuario().PegarDireito("DireitoInteressado") == "8"; }

QString FiltroAcessoInteressadoImobiliario(const QString &alias)
{
    if (TemDireitoTotalInteressadoImobiliario())
        return {};
    return TemDados({}, alias, ".") + "CodigoUsuario = " + ValorParaSQL(nDMConexao.CodigoUsuario);
}

namespace {

TField *ConfigurarLink(const TnClientDataSet &compromissos, const char *nome, const QString &chave)
{
    TField *campo = compromissos.FindField(QString(nome));
    if (campo) {
        campo->Definicao.TipoControle = ntcLinkEdit;
        campo->Definicao.LinkKeyFields = campo->FieldName;
        campo->Definicao.LinkLookupKeyFields = chave;
    }
    return ConfigurarControle(campo);
}

}

TField *CriarControleCodigoContato(const TnClientDataSet &compromissos)
{
    TField *campo = ConfigurarLink(compromissos, "CODIGOCONTATO", "CodigoContato");
    if (campo) {
        campo->Definicao.LinkLookupDataSetNome = "nOrgDCContato";
        campo->Definicao.LinkLookupResultField = "NomeContato";
    }
    return campo;
}

TField *CriarControleCODIGOPESSOAFIN(const TnClientDataSet &compromissos)
{
    return ConfigurarLink(compromissos, "CODIGOPESSOAFIN", "CODIGOPESSOAFIN");
}

TField *ConfigurarControle(TField *campo)
{
    if (campo)
        campo->Definicao.Visible = true;
    return campo;
}

TField *CriarControleCodigoImovel(const TnClientDataSet &compromissos)
{
    return ConfigurarControle(compromissos.FindField("CODIGOIMOVEL"));
}
TField *CriarControleDataHoraInicio(const TnClientDataSet &compromissos)
{
    return ConfigurarControle(compromissos.FindField("DATAHORAINICIO"));
}
TField *CriarControleDataHoraFim(const TnClientDataSet &compromissos) { return ConfigurarControle(compromissos.FindField("DATAHORAFIM")); }

TField *CriarControleCodigoEscrit(const TnClientDataSet &compromissos)
{
    TField *campo = compromissos.FindField("CODIGOESCRIT");
    if (campo)
        campo->Definicao.Visible = false;
    return campo;
}

}
