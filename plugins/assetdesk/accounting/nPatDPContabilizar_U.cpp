// The rule tables of fixed assets, and the ways from them to the books and back.
#include "nConfirma.h"
#include "nControleMensagem.h"
#include "nCtbSConsts.h"
#include "nDMLctoComRegra_U.h"
#include "nDMControleUsuario_U.h"
#include "nDMPowerParamGrid.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nDateUtil.h"
#include "nNumerosLctoCtb.h"
#include "nPatDMControles_U.h"
#include "nPatServicoContabilizacao.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilControleContabilizacaoPat.h"
#include "nUtilInclusao.h"
#include <QScopeGuard>

using namespace nContabilizacao;
using namespace nPatServicoContabilizacao;
using nControleMensagem::ControleMensagem;
using nDMLctoComRegra_U::TnDMLctoComRegra;
using nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo;
using nPatContabilizacao::TnPatLancamento;
using nUtilControleContabilizacaoPat::ControleContabilizacaoPat;

namespace nPatDPContabilizar_U {

// Holds the accounting tables and creates the module of their lines as its detail. The link is
// this dataset's own primary key, so both must keep the same key columns.
class TnPatDMPATTABELACTB : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnPatDMPATTABELACTBLCTO", ChavePrimaria());
    }
};

// Copies the lines of one table over those of another in the same company. ValidarDado settles
// what may be overwritten, and Executar replaces the lines without asking again.
class TnPatDPCopiarTabelaCtb : public TnDMPowerParam {
public:
    void ValidarDado() override
    {
        TnDMPowerParam::ValidarDado();
        const int64_t destino = Param("pDestino").AsInteger();
        // Copying a table onto itself is refused before the question, since the lines to be
        // replaced would be the ones to copy.
        if (destino == Param("pOrigem").AsInteger())
            throw EnParam("pDestino", "Informe outra tabela: esta é a de origem!");
        const int64_t linhas = Linhas(destino);
        // An empty destination needs no question. When the user declines, Abort ends the run
        // before the copy, and the destination keeps its lines.
        if (linhas > 0
            && !ConfirmaSemVolta(
                QString("A tabela %1 já tem %2 lançamentos, que serão substituídos. Deseja continuar?").arg(destino).arg(linhas)))
            Abort();
    }

    void Executar() override
    {
        TnDMPowerParam::Executar();
        const int64_t destino = Param("pDestino").AsInteger();
        TnPatServicoContabilizacao::DuplicarLancamentosTabela(Param("pCodigoEmpresa").AsInteger(), Param("pOrigem").AsInteger(), destino);
        // The module of the lines may be open on the destination, so it is refreshed. The message
        // then counts the lines again in the database instead of reusing the number from before
        // the copy.
        AtualizarDM("TnPatDMPATTABELACTBLCTO");
        Msg(ntMsgConfirmacao, QString("A tabela %1 tem agora %2 lançamentos.").arg(destino).arg(Linhas(destino)));
    }

private:
    int64_t Linhas(int64_t tabela) const
    {
        return PegarQtdRegistro("PATTABELACTBLCTO", "CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA",
                                {Param("pCodigoEmpresa").AsInteger(), tabela});
    }
};

// Edits the lines of a table with the shared behaviour of TnDMLctoComRegra. These two overrides
// only choose the fixed asset variants for building and for checking a formula.
class TnPatDMPATTABELACTBLCTO final : public TnDMLctoComRegra {
    QString Montar(TnRegra &regra, const QString &formula, int tamanho) const override { return regra.MontarFormulaPAT(formula, tamanho); }
    void Conferir(TnRegra &regra, const QString &formula) const override { regra.ConferirFormulaPAT(formula); }
};

/// Lists the lines whose formula doesn't suit their type, or can't be computed.
class TnPatDPConferirTabelas : public TnDMPowerParamGrid {
public:
    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        // Rows of an earlier run are dropped, or each run would add its problems to the last ones.
        EmptyDataSetCDS(nClientDataSet);
        // Declared before the validator and the parser, which are both set up from its cdsVarPat,
        // so that it is destroyed after them.
        const TnDMRegraBaseCalculo regras;
        const nPatValidadorRegraContabil_U::TValidadorRegraContabil validador(regras.cdsVarPat);
        TnMathParser parser;
        // Each field of cdsVarPat becomes a name that formulas may use. A name that isn't
        // registered here makes the check of its line fail.
        for (int i = 0; i < regras.cdsVarPat.FieldCount(); ++i)
            parser.RegisterField(regras.cdsVarPat.Fields(i).FieldName, regras.cdsVarPat.Fields(i));

        for (const auto &tabela : nPatTabelaCtb::TnPatRepositorioTabelaCtb::TabelasCtb(Param("pCodigoEmpresa").AsInteger()))
            for (const auto &linha : tabela.Lancamentos)
                try {
                    // Both checks share one try, so a line is listed once, with its first problem.
                    // An unknown name hides a formula that also doesn't suit the type, and the
                    // latter shows up once the name is corrected.
                    parser.Conferir(linha.RegraValorLctoCtb);
                    validador.ValidarFormula(linha.RegraValorLctoCtb, linha.TipoLancamento);
                } catch (const Exception &erro) {
                    nClientDataSet.AppendRecord({tabela.ContaCtb, linha.Seq, linha.TipoLancamento, erro.Message()});
                }
        nClientDataSet.First();
        // This is also the answer for a company without tables, as no row is added then either.
        if (nClientDataSet.IsEmpty())
            Msg(ntMsgConfirmacao, "Nenhuma regra contábil tem problemas.");
    }
};

/// Works on a month of some of a company's establishments.
class TnPatDPDoMes : public TnDMPowerParamGrid {
protected:
    int64_t Empresa() const { return Param("pCodigoEmpresa").AsInteger(); }
    // Any day stands for its whole month: 15/03/2024 gives 01/03/2024. The posted months are
    // recorded and looked up by this first day.
    TDateTime Mes() const { return StartOfTheMonth(Param("pCompetencia").AsDate()); }
    std::vector<int64_t> Estabs() const
    {
        std::vector<int64_t> estabs;
        const QString escolhidos = FiltroInclusion("CODIGOESTAB", Param("pFiliais").AsString());
        // The numbers come from ESTAB and not from the parameter itself, so one that the company
        // doesn't have drops out without an error.
        for (const auto linhas = ExecutarSQL(
                 "select CODIGOESTAB from ESTAB where CODIGOEMPRESA = :EMPRESA" + escolhidos + " order by CODIGOESTAB", {Empresa()});
             !linhas->Eof(); linhas->Next())
            estabs.push_back(linhas->Fields(0).AsInteger());
        return estabs;
    }
    /// Raises when the months aren't in the books' fiscal year, or closed to the user.
    void ValidarPeriodo(const std::vector<int64_t> &estabs, TDateTime ultimoMes) const
    {
        const TDateTime ate = EndOfTheMonth(ultimoMes).Data();
        auto &controle = nPatDMControles_U::ControleEstab();
        controle.Refresh(); // the year may have been changed since
        for (const int64_t estab : estabs) {
            const TDateTime inicio = controle.AsDate(Empresa(), estab, "DataInicialExercCtb"),
                            fim = controle.AsDate(Empresa(), estab, "DataFinalExercCtb");
            // The year's limits are widened to whole months, and an empty limit isn't checked.
            // With a year from 01/01/2025 to 31/12/2025, December 2025 passes because its last day
            // isn't after the end, while April 2024 lies before the start and raises.
            if ((inicio && Mes() < StartOfTheMonth(inicio)) || (fim && ate > EndOfTheMonth(fim).Data()))
                throw EnParam("pCompetencia",
                              QString("O exercício social da contabilidade vai de %1 a %2!")
                                      .arg(FormatDateTime("dd/mm/yyyy", inicio), FormatDateTime("dd/mm/yyyy", fim))
                                  + nCtbSConsts::nCtbSAbrirExercicio);
            // The user's own limit is checked over the same span, from the first day of the first
            // month to the last day of the last one.
            nDMControleUsuario_U::ControleUsuario().ChecarLimiteUsuarioCtb(Empresa(), estab, Mes(), ate);
        }
    }
    /// The posted months as they are now; no other station posts for the company until the run ends.
    auto &TravarMeses() const
    {
        // The lock comes before the reading: periods read first could miss a month that another
        // station posted while this one waited. The control object is shared, so it is set to this
        // company before it loads.
        TravarEmpresaCtb(Empresa());
        ControleContabilizacaoPat().SetCodigoEmpresa(Empresa());
        ControleContabilizacaoPat().CarregarPeriodos();
        return ControleContabilizacaoPat();
    }
};

// Generates the entries of a month for each establishment and lists them, without saving. Between
// the two steps it hands the groups to Concluir, where a derived class can post them, so that a
// preview and a posting come from the same calculation.
class TnPatDPPreviaContabilizacao : public TnPatDPDoMes {
public:
    TnPatDPPreviaContabilizacao() { MsgTreeExibir = true; }

    void Executar() override
    {
        TnPatDPDoMes::Executar();
        EmptyDataSetCDS(nClientDataSet);
        ControleMensagem().SetFraListaMensagemTree(&Mensagens);
        // The message control is shared and now points to a member of this module. The guard takes
        // the pointer back even when an exception ends the run.
        const auto soltar = qScopeGuard([] { ControleMensagem().SetFraListaMensagemTree(nullptr); });

        TnGrupos grupos;
        const auto servico = TnPatFactoryContabilizacao::NovoServicoContabilizacao();
        const std::vector<int64_t> estabs = Estabs();
        // One step is reckoned for each table in each establishment: 2 establishments and 3 tables
        // make 6.
        Progresso().ConfigurarProgressoTotal(
            0, int(std::ssize(estabs) * PegarQtdRegistro("PATTABELACTB", "CODIGOEMPRESA = :EMPRESA", {Empresa()})));
        for (const int64_t estab : estabs) {
            // The group gets the function that makes its entries, and so they are TnPatLancamento
            // objects. The cast at the end of this method depends on it.
            TGrupoLancamento grupo(NovoLancamento<TnPatLancamento>);
            // Entries are dated on the last day of the month, such as 31/03/2024, although the
            // month itself is known by its first day.
            servico->GerarLancamentos(grupo, Empresa(), estab, EndOfTheMonth(Mes()), Param("pTiposLancamento").AsString(),
                                      Param("pContabilizaItem").AsBoolean(), &Progresso());
            // A difference only warns: the group stays in the run and is shown, and posted, like
            // the others.
            if (grupo.PossuiDiferenca())
                Msg(ntMsgAviso, QString("Os débitos da filial %1 são diferentes dos seus créditos.").arg(estab));
            // Establishments without entries are left out, so a posting doesn't mark the month as
            // posted for them.
            if (!grupo.Lancamentos.empty())
                grupos.emplace(estab, std::move(grupo));
        }
        if (grupos.empty())
            Msg(ntMsgAviso, "Nenhum lançamento Gerado!");
        else
            Concluir(grupos);
        // Asked after Concluir, and also when nothing was generated, so the user sees the missing
        // rules beside the result. When Concluir raises, neither this warning nor the rows appear.
        const QStringList semRegra = nPatRepositorioContabilizacao::TnPatRespositorioContabilizacao::EncargosSemRegra(
            Empresa(), Param("pFiliais").AsString(), Mes());
        if (!semRegra.isEmpty())
            Msg(ntMsgAviso,
                "Encargos do mês sem linha em \"Tabelas Contábeis do Patrimônio\", e por isso sem lançamentos: conta "
                    + semRegra.join("; conta ") + '.');

        // The rows are added after Concluir because only then can the entries carry the keys that
        // posting gave them.
        for (const auto &[estab, grupo] : grupos)
            for (const auto &lancamento : grupo.Lancamentos)
                Mostrar(static_cast<const TnPatLancamento &>(*lancamento));
        nClientDataSet.First();
    }

protected:
    using TnGrupos = std::map<int64_t, TGrupoLancamento>; ///< by establishment
    // Called only with at least one group, none of them empty. The preview leaves it blank and so
    // writes nothing to the books.
    virtual void Concluir(TnGrupos &) {}

private:
    void Mostrar(const TnPatLancamento &lcto)
    {
        // A code of zero means there is none, and becomes a null so that the column stays blank.
        const auto codigo = [](int64_t valor) { return valor != 0 ? Variant(valor) : Variant(); };
        QStringList centros;
        // The nature gives the sign of each cost centre's share: a nature of -1 and a value of 10
        // are shown as -10.
        for (const auto &gerencial : lcto.Gerenciais)
            centros << QString("%1: %2").arg(gerencial->CodigoCentroCusto).arg(Dinheiro(gerencial->Natureza * gerencial->Valor));
        VariantList valores = {lcto.CodigoEstab,
                               lcto.DataLcto,
                               lcto.TipoLancamento,
                               codigo(lcto.ContaCtbDebito),
                               codigo(lcto.ContaCtbCredito),
                               lcto.Valor,
                               codigo(lcto.CodigoHistCtb),
                               lcto.ComplHistCtb,
                               centros.join("; ")};
        // The key goes last in the row. An entry that wasn't posted has none, and its row is
        // simply one value shorter.
        if (lcto.ChaveLctoCtb != 0)
            valores.push_back(lcto.ChaveLctoCtb);
        nClientDataSet.AppendRecord(valores);
    }
};

// Posts the groups that the inherited run generated. The order matters: the period is validated,
// the company is locked, every group is checked against the posted months, and only then is the
// first one saved.
class TnPatDPContabilizar : public TnPatDPPreviaContabilizacao {
    void Concluir(TnGrupos &grupos) override
    {
        std::vector<int64_t> estabs;
        for (const auto &[estab, grupo] : grupos)
            estabs.push_back(estab);
        ValidarPeriodo(estabs, Mes());
        auto &meses = TravarMeses();
        // This loop is apart from the saving one so that a refusal for the second establishment
        // doesn't come after the first was already saved.
        for (const auto &[estab, grupo] : grupos)
            if (meses.PeriodoContabilizado(estab, Mes()))
                throw EnParam("pCompetencia",
                              QString("A filial %1 já tem este mês contabilizado. Limpe a contabilização dele primeiro!").arg(estab));
        for (auto &[estab, grupo] : grupos) {
            nPatRepositorioContabilizacao::TnPatRespositorioContabilizacao::GravarGrupoLancamentos(grupo);
            // The record of the month goes with its entries. It makes the next posting of the same
            // month be refused, and without it the entries could be posted twice.
            meses.InserirContabilizacaoData(estab, Mes());
        }
        Msg(ntMsgConfirmacao, "Contabilizado com sucesso!");
        AvisarSemEncargos();
    }

    /// A new asset has charges once they were generated.
    void AvisarSemEncargos()
    {
        QStringList bens;
        // Lists assets that should have charges by the end of the month but have none of any date.
        // They need an open account and a configuration with a percentage, or with a type other
        // than 1 and a useful life: type 2 with a life of 60 counts even at 0 percent. In SQL
        // "and" binds before "or", so the useful life is only asked of the second case.
        const auto novos = ExecutarSQL(
            "select B.CODIGOBEM, B.DESCRISAO from PATBEM B where B.CODIGOEMPRESA = :EMPRESA and exists (select 1 from PATCFGBEM C where "
            "C.CODIGOBEM = B.CODIGOBEM and (C.PERCENTUALENCARGO > 0 or C.TIPODEPRECIACAO <> 1 and C.VIDAUTIL > 0) "
            "and C.DATAINICIAL <= :FIM) and exists (select 1 from PATBEMCONTACONTABIL A where A.CODIGOBEM = B.CODIGOBEM and A.DATAFINAL is "
            "null) and not exists (select 1 from PATENCCONTACONTABIL E where E.CODIGOBEM = B.CODIGOBEM) order by B.CODIGOBEM",
            {Empresa(), EndOfTheMonth(Mes()).Data()});
        novos->ForEach([&] { bens << novos->Fields(0).AsString() + " - " + novos->Fields(1).AsString(); });
        if (!bens.isEmpty())
            Msg(ntMsgAviso,
                "Ainda sem encargos, e por isso sem lançamentos: " + bens.join("; ")
                    + ". Use \"Regerar Encargos e Créditos\", limpe a contabilização do mês e faça-a outra vez.");
    }
};

// Takes the entries of one or more months out of the books, together with the records that those
// months were posted, and lists how many entries went for each establishment.
class TnPatDPLimparContabilizacao : public TnPatDPDoMes {
public:
    void Executar() override
    {
        TnPatDPDoMes::Executar();
        EmptyDataSetCDS(nClientDataSet);
        // Without a final month only the first one is cleared. A given one is also brought to its
        // first day, so the comparison below is between whole months.
        const TDateTime informado = Param("pCompetenciaFinal").AsDate(), ultimo = informado ? StartOfTheMonth(informado) : Mes();
        if (ultimo < Mes())
            throw EnParam("pCompetenciaFinal", "A competência final não pode ser anterior à inicial!");
        const std::vector<int64_t> estabs = Estabs();
        ValidarPeriodo(estabs, ultimo);
        auto &meses = TravarMeses();
        // Later months would lose their record with these, keep their entries, and could be posted twice.
        for (const int64_t estab : estabs)
            if (meses.PossuiContabilizacaoAposData(estab, IncMonth(ultimo)))
                throw EnParam("pCompetenciaFinal",
                              QString("A filial %1 está contabilizada até %2. Limpe também os meses seguintes!")
                                  .arg(estab)
                                  .arg(FormatDateTime("mm/yyyy", meses.DataUltimaContabilizacao(estab))));
        // The rows are kept aside until all establishments are done, so the grid doesn't list a
        // result when one of them raises.
        std::vector<VariantList> linhas;
        for (const int64_t estab : estabs) {
            // Both months are included: 03/2024 to 04/2024 passes 01/03/2024 and 01/04/2024, and
            // April is cleared too. The entries and the record must cover the same months, or a
            // month would be marked without entries or have entries without a mark.
            linhas.push_back({estab, TnPatServicoContabilizacao::LimparContabilizacao(Empresa(), estab, Mes(), ultimo)});
            meses.ExcluirContabilizacoesPeriodo(estab, Mes(), ultimo);
        }
        for (const VariantList &linha : linhas)
            nClientDataSet.AppendRecord(linha);
        nClientDataSet.First();
    }
};

// Other code asks for these modules by name, as CriarDetalhe and AtualizarDM do above, so a
// renamed class needs those strings changed too.
N_CLASSE(TnPatDMPATTABELACTB);
N_CLASSE(TnPatDPCopiarTabelaCtb);
N_CLASSE(TnPatDMPATTABELACTBLCTO);
N_CLASSE(TnPatDPConferirTabelas);
N_CLASSE(TnPatDPPreviaContabilizacao);
N_CLASSE(TnPatDPContabilizar);
N_CLASSE(TnPatDPLimparContabilizacao);

}
