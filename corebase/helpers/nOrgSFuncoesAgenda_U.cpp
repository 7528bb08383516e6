#include "nOrgSFuncoesAgenda_U.h"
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

}
