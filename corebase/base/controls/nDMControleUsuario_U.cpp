/*
 * Decides whether the user may work with entries on given days, and which companies and
 * establishments he or she may open. Each kind of entry is a TnLimite that ties a right to the
 * table holding the company's period and to the words of the message. Verificar turns a limit and
 * two dates into a reason, empty when nothing forbids the work. The public Verificar methods hand
 * that text back, while the Checar methods and two of the Validar methods pass it to Recusar,
 * which throws. The same limits also feed the generators that offer these rights in the editor.
 */
#include "nDMControleUsuario_U.h"
#include "nAcessoEmpresas.h"
#include "nCtbSConsts.h"
#include "nDateUtil.h"
#include "nDireitoUsuario.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

namespace nDMControleUsuario_U {
namespace {

struct TnLimite {
    TnPerModulo Modulo;
    const char *Direito, *Tabela, *Lancamentos;
};
constexpr TnLimite Contabil{npmnCtb, "DireitoLctoCtb", "CFGEMPRESACTB", "lançamentos contábeis"};
constexpr TnLimite Fiscal{npmnFis, "DireitoLctoFis", "CFGEMPRESAFIS", "lançamentos fiscais"};
constexpr TnLimite Duplicatas{npmnFis, "DireitoLctoFisDuplicata", "CFGEMPRESAFIS", "lançamentos de duplicatas"};
constexpr TnLimite Tributos{npmnCtr, "DireitoLctoCtr", "CFGEMPRESACTR", "lançamentos de tributos"};

// The reason is finished text for the user; callers test only whether it is empty.
QString Verificar(const TnLimite &limite, int64_t empresa, TDateTime de, TDateTime ate)
{
    // A right that reads exactly "8" ends the check before the company's period is read. Any other
    // value goes on to the dates.
    if (DireitoUsuario().PegarDireito(limite.Direito) == "8")
        return {};
    const Variant periodo = PegarValorCampo(limite.Tabela, "DATAINICIALLCTOUSU, DATAFINALLCTOUSU", "CODIGOEMPRESA = :EMPRESA", {empresa});
    const TDateTime inicio = periodo[0].AsDateTime(), fim = periodo[1].AsDateTime();
    // One missing end is enough to refuse; a period with only a start isn't taken as open-ended.
    if (!inicio || !fim)
        return QString("O período liberado aos usuários para %1 não foi informado na configuração da empresa.").arg(limite.Lancamentos);
    // Both ends are included, and the time of day is cut off first, so 31/03 at 15:00 still fits a
    // period that ends on 31/03. The whole span must fit: with 01/03 to 31/03 open, 28/02 to 05/03
    // is refused.
    if (de.Data() >= inicio && ate.Data() <= fim)
        return {};
    return QString("Este usuário só pode fazer %1 de %2 a %3.")
        .arg(limite.Lancamentos, FormatDateTime("dd/mm/yyyy", inicio), FormatDateTime("dd/mm/yyyy", fim));
}

QString Verificar(const TnLimite &limite, const TnClientDataSet &dados, const QString &campoData)
{
    const TField &campo = dados[campoData];
    // OldValue is read only while editing. In any other state the old date stays empty.
    const TDateTime data = campo.AsDateTime(), antiga = dados.State() == dsEdit ? campo.OldValue().AsDateTime() : TDateTime();
    // Moving an entry touches two days, so both must be open: from 10/02 to 05/03 the span checked
    // is 10/02 to 05/03. An empty old date is kept out of min, where it would become the start.
    return Verificar(limite, dados["CODIGOEMPRESA"].AsInteger(), antiga ? std::min(data, antiga) : data, std::max(data, antiga));
}

void Recusar(const QString &motivo)
{
    if (!motivo.isEmpty())
        throw Exception(motivo);
}

void Recusar(const QString &campo, const QString &motivo)
{
    if (!motivo.isEmpty())
        throw EnField(campo, motivo);
}

// Instantiated once for each module. The fiscal one finds two limits in the list, the others one
// each.
template <TnPerModulo Modulo> void GerarDireitos(TnActionList &acoes)
{
    // The action's name is the same string that Verificar asks for, so the two can't drift apart.
    for (const TnLimite &limite : {Contabil, Fiscal, Duplicatas, Tributos})
        if (limite.Modulo == Modulo)
            acoes.Add({.Category = "Direitos Especiais",
                       .Caption = QString("Fazer %1 fora do período liberado").arg(limite.Lancamentos),
                       .Name = limite.Direito,
                       .CriarMenu = false});
    if (Modulo == npmnFis)
        acoes.Add({.Category = "Direitos Especiais",
                   .Caption = "Alterar períodos já apurados",
                   .Name = "DireitoApuracaoFiscal",
                   .CriarMenu = false});
}

}

TnDMControleUsuario &ControleUsuario() { return TnSingleton<TnDMControleUsuario>::GetInstance(); }

void RegistrarDireitosDeLancamento()
{
    auto &geradores = DireitoUsuario().FOnGerarPrincActionMods;
    geradores[npmnCtb] = GerarDireitos<npmnCtb>;
    geradores[npmnFis] = GerarDireitos<npmnFis>;
    geradores[npmnCtr] = GerarDireitos<npmnCtr>;
}

TnDMControleUsuario::TnDMControleUsuario() : validarPeriodoApurado(nConfig.Ligado("ValidarPeriodoApurado", true)) {}

// The establishment is accepted but not used, since the period belongs to the company. The same
// holds for the fiscal and tax variants.
QString TnDMControleUsuario::VerificarLimiteUsuarioCtb(int64_t empresa, int64_t, TDateTime de, TDateTime ate) const
{
    return Verificar(Contabil, empresa, de, ate);
}

QString TnDMControleUsuario::VerificarLimiteLctosCtb(int64_t empresa, const QString &condicao, const VariantList &valores) const
{
    // The earliest and latest dates stand for all the entries. When the condition finds none, both
    // are null and there is nothing to refuse.
    const Variant datas = PegarValorCampo("LCTOCTB", "min(DATALCTOCTB), max(DATALCTOCTB)", condicao, valores);
    if (datas[0].IsNull())
        return {};
    const TDateTime de = datas[0].AsDateTime(), ate = datas[1].AsDateTime();
    const Variant exercicio = PegarValorCampo(Contabil.Tabela, "DATAINICIALEXERC, DATAFINALEXERC", "CODIGOEMPRESA = :EMPRESA", {empresa});
    // This comes before the user's right is looked at, so it binds those with "8" too. It is
    // skipped while the company has no final date. The message names the first entry's day if that
    // is too early, otherwise the last one's.
    if (!exercicio[1].IsNull() && (de < exercicio[0].AsDateTime() || ate > exercicio[1].AsDateTime()))
        throw Exception(QString("Os lançamentos contábeis de %1 estão fora do exercício social da empresa, e não podem mudar.")
                            .arg(FormatDateTime("dd/mm/yyyy", de < exercicio[0].AsDateTime() ? de : ate))
                        + nCtbSConsts::nCtbSAbrirExercicio);
    return Verificar(Contabil, empresa, de, ate);
}

QString TnDMControleUsuario::VerificarLimiteUsuarioLctoFis(int64_t empresa, int64_t, TDateTime de, TDateTime ate, bool duplicatas) const
{
    return Verificar(duplicatas ? Duplicatas : Fiscal, empresa, de, ate);
}

QString TnDMControleUsuario::VerificarLimiteUsuarioLctoCtr(int64_t empresa, int64_t, TDateTime de, TDateTime ate) const
{
    return Verificar(Tributos, empresa, de, ate);
}

void TnDMControleUsuario::ChecarLimiteUsuarioCtb(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate) const
{
    Recusar(VerificarLimiteUsuarioCtb(empresa, estab, de, ate));
}

void TnDMControleUsuario::ChecarLimiteUsuarioLctoFis(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate, bool duplicatas) const
{
    Recusar(VerificarLimiteUsuarioLctoFis(empresa, estab, de, ate, duplicatas));
}

void TnDMControleUsuario::ChecarLimiteUsuarioLctoCtr(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate) const
{
    Recusar(VerificarLimiteUsuarioLctoCtr(empresa, estab, de, ate));
}

QString TnDMControleUsuario::ValidarAcaoUsuarioContabil(const TnClientDataSet &dados, const QString &campoData) const
{
    return Verificar(Contabil, dados, campoData);
}

void TnDMControleUsuario::ValidarAcaoUsuarioFis(const TnClientDataSet &dados, bool duplicatas, const QString &campoData) const
{
    Recusar(campoData, Verificar(duplicatas ? Duplicatas : Fiscal, dados, campoData));
}

void TnDMControleUsuario::ValidarAcaoUsuarioCtr(const TnClientDataSet &dados, const QString &campoData) const
{
    Recusar(campoData, Verificar(Tributos, dados, campoData));
}

bool TnDMControleUsuario::PossuiEmpresa(int64_t empresa) const
{
    return PegarTemRegistro("EMPRESA", "CODIGOEMPRESA = :EMPRESA", {empresa}) && !TnAcessoEmpresas().Negada(empresa);
}

bool TnDMControleUsuario::PossuiFilial(int64_t empresa, int64_t estab) const
{
    return PegarTemRegistro("ESTAB", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", {empresa, estab})
        && !TnAcessoEmpresas().Negada(empresa, estab);
}

}
