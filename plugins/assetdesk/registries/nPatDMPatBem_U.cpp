// The registries of assets, places and groups: where their keys come from, and what stands below them.
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nPatFrmDetalhesDoGrupo.h"
#include "nPatServicos.h"
#include "nPatServicosDACON.h"
#include "nPatServicosDocumentoFiscal.h"
#include "nPatVarianteCliente.h"
#include "nSelecao.h"
#include "nSugestoes.h"
#include "nUtilControleContabilizacaoPat.h"
#include "nUtilDB.h"
#include "nutilCFGPat_U.h"

namespace nPatDMPatBem_U {

/// The engine writes these tables too, with keys from their sequences.
class TnPatDMComSequence : public TnDMClientDataSet {
protected:
    // The name of the sequence comes from the key column: CODIGOBEM takes its next number from
    // GEN_CODIGOBEM. A number taken for a row that is then cancelled is not used again.
    void nClientDataSetNewRecord() override
    {
        TnDMClientDataSet::nClientDataSetNewRecord();
        Campo(ChavePrimaria()) = PegarProximaSequence("GEN_" + ChavePrimaria());
    }
};

/// The last day for which an asset is in the books, of those between two.
TDateTime ContabilizadoAte(const Variant &bem, TDateTime de = TDateTime::DeDias(1), TDateTime ate = EncodeDate(9999, 12, 31))
{
    // Both ends of the range count. When nothing is posted in it, max gives null and the date is
    // empty, which the callers test as false.
    return PegarValorCampo("PATTABELACTBLCTOCTB", "max(PERIODO)", "CODIGOBEM = :BEM and PERIODO between :DE and :ATE", {bem, de, ate})
        .AsDateTime();
}
TDateTime ContabilizadoNoMes(const Variant &bem, TDateTime dia)
{
    // Covers the whole month of the day given: for 15 March, from the 1st to the 31st.
    return ContabilizadoAte(bem, StartOfTheMonth(dia), EndOfTheMonth(dia).Data());
}
QString Mes(TDateTime dia) { return FormatDateTime("mm/yyyy", dia); }

class TnPatDMPatBem : public TnPatDMComSequence {
public:
    void DataModuleCreate() override
    {
        TnPatDMComSequence::DataModuleCreate();
        // The incorporation date follows the acquisition date without asking, yet remains a field
        // of its own.
        sugestoes.Seguir(
            "DATAINCORPORACAO", {"DATAAQUISICAO"}, [this] { return Campo("DATAAQUISICAO").AsVariant(); }, TnSugestoes::SemPerguntar);
        sugestoes.SugerirLogo("DATAINCORPORACAO");
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnPatDMComSequence::DepoisConfigurar(form);
        for (const auto &[campo, aoLadoDe] : {std::pair{"NUMEROBEM", "CODIGOBEM"},
                                              {"ADICAO", "NUMEROBEM"},
                                              {"QUANTIDADE", "DATAAQUISICAO"},
                                              {"VALOR", "QUANTIDADE"},
                                              {"TIPOPATRIMONIO", "DATAINCORPORACAO"},
                                              {"DATAGARANTIA", "NUMEROCHAPEIRA"},
                                              {"DATASITUACAO", "SITUACAO"}})
            form.AlinharFrame(campo, aoLadoDe);
        // The order must be that of the enum below, whose values are the positions given to
        // GetDetalhes. A detail put in between would make the wrong grid refresh.
        for (const char *detalhe : {"TnPatDMPatBemContaContabil", "TnPatDMPatCfgBem", "TnPatDMPatCfgDacon", "TnPatDMPatBemCentroCusto",
                                    "TnPatDMPatBemLocalFisico", "TnPatDMPatBemDOCUMENTOFISCAL"})
            CriarDetalhe(detalhe, "CODIGOBEM");
        form.CriarToolButton("Detalhes do Grupo", "Os dados que o grupo pede dos seus bens", "F6", [this] {
            // The details are edited for a stored asset, so the form is saved first, and a refused
            // save opens nothing.
            if (Form()->Gravar())
                nPatFrmDetalhesDoGrupo::EditarDetalhesDoGrupo(*this);
        });
    }

protected:
    // Proposes the next number within the company, when its configuration numbers assets
    // automatically. The company must already be in the row, as both the configuration and the
    // numbering depend on it.
    void nClientDataSetAfterInsert() override
    {
        TnPatDMComSequence::nClientDataSetAfterInsert();
        const int64_t empresa = Campo("CODIGOEMPRESA").AsInteger();
        auto &configuracao = nutilCFGPat_U::ControlePat();
        configuracao.SetCodigoEmpresa(empresa);
        if (configuracao.UtilizaNumeracaoAutomaticaDeItens)
            Campo("NUMEROBEM") = PegarProximoCodigo("PATBEM", "NUMEROBEM", "CODIGOEMPRESA = :EMPRESA", {empresa});
    }

    /// Its posted charges would stay in the books, of an asset that is nowhere.
    void nClientDataSetBeforeDelete() override
    {
        TnPatDMComSequence::nClientDataSetBeforeDelete();
        // Without dates the search covers all months, so a single posting at any time keeps the
        // asset from being deleted.
        if (const TDateTime ate = ContabilizadoAte(Campo("CODIGOBEM").AsVariant()))
            throw Exception(
                QString("Os encargos deste bem estão contabilizados até %1. Baixe o bem, ou limpe antes a contabilização.").arg(Mes(ate)));
    }

    // These checks run before the row is written, and an exception keeps the change out. New
    // assets pass, as they have neither movements nor postings yet.
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override
    {
        TnPatDMComSequence::nDataSetProviderBeforeUpdateRecord(linha, aplicado);
        if (linha.Kind == ukModify && linha.Mudou("DATAAQUISICAO"))
            ValidarAquisicao(linha);
        // A movement carried off its share of the old value, so the value can't be corrected while
        // any exists.
        if (linha.Kind == ukModify && linha.Mudou("VALOR")
            && nPatServicos::TnPatServicos::PossuiMovimentoAposData(linha.NewValue("CODIGOBEM").AsInteger(), {}))
            throw Exception(
                "O bem já teve baixas ou transferências, que levaram o valor anterior. Cancele-as, corrija o valor e lance-as "
                "outra vez! Se os meses delas já estão encerrados, lance só a diferença: o que falta, como outra adição do bem; "
                "o que sobra, com \"Baixar Bem\".");
    }

    // Carries a stored change into the tables that depend on the asset: first the link to the
    // purchase invoice, then the dates, then the values. The date and value steps return a text
    // for the person, and the texts are shown together once the save is complete.
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnPatDMComSequence::nDataSetProviderAfterUpdateRecord(linha);
        if (linha.Kind == ukInsert || (linha.Kind == ukModify && linha.Mudou("CHAVELCTOFISENT")))
            RelacionarCompra(linha);
        if (linha.Kind != ukModify)
            return;
        QStringList avisos;
        if (linha.Mudou("DATAAQUISICAO"))
            avisos << PassarAquisicao(linha);
        if (linha.Mudou("VALOR") || linha.Mudou("QUANTIDADE"))
            avisos << PassarValores(linha);
        // The updates went directly to the tables, so the open details still show the old rows and
        // must be read again. The texts are captured by copy, because this runs after the method
        // has returned.
        if (!avisos.isEmpty())
            DepoisDeGravar([this, avisos] {
                for (const int detalhe : {Contas, Depreciacao, Creditos})
                    GetDetalhes(detalhe)->Refresh();
                // Without a person at the screen the changes are made all the same, just without
                // the message.
                if (nDMConexao.Interativo)
                    nMessageDlg(avisos.join("\n\n"), mtInformation);
            });
    }

private:
    TnSugestoes sugestoes{*this};
    // Positions of the details in the order in which DepoisConfigurar creates them, counted from
    // 0.
    enum { Contas, Depreciacao, Creditos, Centros, Locais, Notas };

    void RelacionarCompra(const TnDelta &linha)
    {
        using namespace nPatServicosDocumentoFiscal::TnPatServicosDocumentoFiscal;
        // A new asset has no earlier invoice, so 0 stands for none on both sides.
        const int64_t empresa = linha.NewValue("CODIGOEMPRESA").AsInteger(), bem = linha.NewValue("CODIGOBEM").AsInteger(),
                      nota = linha.NewValue("CHAVELCTOFISENT").AsInteger(),
                      anterior = linha.Kind == ukInsert ? 0 : linha.OldValue("CHAVELCTOFISENT").AsInteger();
        // The old link goes before the new one is made. From key 10 to 25, the asset is unlinked
        // from 10 and linked to 25; when the key is emptied, only the first step runs.
        if (anterior != 0)
            DesvincularDocumentoFiscalPelaChave(empresa, bem, anterior);
        if (nota != 0)
            CadastrarDocumentoFiscalPelaChave(empresa, bem, nota);
        if (anterior != 0 || nota != 0)
            DepoisDeGravar([this] { GetDetalhes(Notas)->Refresh(); });
    }

    static constexpr const char *MesEncerrado = "Se o exercício já está encerrado, guarde a data certa em \"Incorporação\".";

    /// A purchase is posted with its month: in another one it would be posted again, or never.
    static void ValidarAquisicao(const TnDelta &linha)
    {
        const Variant bem = linha.NewValue("CODIGOBEM");
        const TDateTime antes = linha.OldValue("DATAAQUISICAO").AsDateTime(), depois = linha.NewValue("DATAAQUISICAO").AsDateTime();
        // Looks for the account row that began with the asset and ended before the new date. With
        // a row from 10 January to 31 March, an acquisition on 5 April would come after the asset
        // had left. An open row has a null end and doesn't match.
        if (PegarTemRegistro("PATBEMCONTACONTABIL", "CODIGOBEM = :BEM and DATAINICIAL = :ANTES and DATAFINAL < :DEPOIS",
                             {bem, antes, depois}))
            throw Exception("O bem foi baixado ou transferido antes desta data de aquisição. Cancele primeiro a movimentação!");
        // The remaining checks are about posted months, which a change of day within the same
        // month doesn't affect.
        if (StartOfTheMonth(antes) == StartOfTheMonth(depois))
            return;
        // The purchase went into the books with the old month, and would stay there after the
        // move.
        if (ContabilizadoNoMes(bem, antes))
            throw Exception(
                QString("O bem está contabilizado em %1, o mês da sua aquisição. Para mudar o mês, limpe antes a contabilização! ")
                    .arg(Mes(antes))
                + MesEncerrado);
        // Searches up to the last day before the new month. An acquisition moved from January to
        // April is refused if anything is posted up to 31 March, as those charges would come
        // before the purchase.
        if (const TDateTime anterior = ContabilizadoAte(bem, TDateTime::DeDias(1), StartOfTheMonth(depois) - 1))
            throw Exception(
                QString("O bem tem encargos contabilizados em %1, antes desta data de aquisição. Limpe antes a contabilização! ")
                    .arg(Mes(anterior))
                + MesEncerrado);
        auto &meses = nUtilControleContabilizacaoPat::ControleContabilizacaoPat();
        meses.SetCodigoEmpresa(linha.NewValue("CODIGOEMPRESA").AsInteger());
        meses.Atualizar(); // another station may have posted
        // The new month must be open in each branch where the asset has an account row, since each
        // is posted separately.
        const auto estabs = ExecutarSQL("select distinct CODIGOESTAB from PATBEMCONTACONTABIL where CODIGOBEM = :BEM", {bem});
        for (; !estabs->Eof(); estabs->Next())
            if (meses.PeriodoContabilizado(estabs->Fields(0).AsInteger(), depois))
                throw Exception(QString("O mês %1 já está contabilizado, e esta aquisição ficaria fora dele. Limpe antes a contabilização!")
                                    .arg(Mes(depois)));
    }

    /// Accounts, depreciation and credits began with the asset.
    static QString PassarAquisicao(const TnDelta &linha)
    {
        const Variant bem = linha.NewValue("CODIGOBEM");
        const TDateTime antes = linha.OldValue("DATAAQUISICAO").AsDateTime(), depois = linha.NewValue("DATAAQUISICAO").AsDateTime();
        // Maps each old beginning to its new one. From 10 January to 5 March, rows that began on
        // 10 January move to 5 March, and those that began on 1 January to 1 March.
        std::map<TDateTime, TDateTime> inicios{{antes, depois}};
        // try_emplace leaves an existing entry alone: if the asset was acquired on 1 January
        // itself, rows of that day go to the exact new date and not to the first of its month.
        // Within one month the first day doesn't move at all.
        if (StartOfTheMonth(antes) != StartOfTheMonth(depois)) // as which a first month is typed
            inicios.try_emplace(StartOfTheMonth(antes), StartOfTheMonth(depois));
        for (const auto &[inicio, novo] : inicios) {
            // The end of a credit configuration is shifted along with its beginning. This has to
            // come before the loop below, which changes the DATAINICIAL by which the rows are
            // found. An open end stays null.
            ExecutarSQLDireto("update PATCFGDACON set DATAFINAL = ADD_MONTHS(DATAFINAL, ?) where CODIGOBEM = ? and DATAINICIAL = ?",
                              {MesesEntreDataInicialEFinal(inicio, novo), bem, inicio});
            // Only rows that began exactly on the old day move. One that begins later was given
            // its own date and keeps it.
            for (const char *tabela : {"PATBEMCONTACONTABIL", "PATCFGBEM", "PATCFGDACON", "PATBEMCENTROCUSTO", "PATBEMLOCALFISICO"})
                UpDateValorCampo(tabela, "DATAINICIAL", novo, "CODIGOBEM = :BEM and DATAINICIAL = :ANTES", {bem, inicio});
        }
        // The ends depend on the beginnings, so they are worked out after all of these have moved.
        nPatServicos::TnPatServicos::AtualizarDataFinalCFGs(bem.AsInteger());
        // Charges must be made again from the earlier of the two dates. When an acquisition moves
        // from January to March, January is the month to name, or its old charges would remain.
        return QString(
                   "As contas contábeis, a depreciação e os créditos que começavam na aquisição começam agora em %1. Para que os encargos "
                   "sigam a data, use \"Regerar Encargos e Créditos\" a partir de %2.")
            .arg(Variant(depois).AsString(), Mes(std::min(antes, depois)));
    }

    /// Charges and credits come from the values of account, configurations and credits, which began as copies of the asset's.
    static QString PassarValores(const TnDelta &linha)
    {
        const Variant bem = linha.NewValue("CODIGOBEM");
        // With several account rows the value is spread over them, and no rule here could tell how
        // to divide the difference. Everything stays as it was and the person is told so.
        if (PegarQtdRegistro("PATBEMCONTACONTABIL", "CODIGOBEM = :BEM", {bem}) > 1)
            return "O bem tem várias linhas em \"Contas Contábeis\", que ficam com os valores e as quantidades que tinham.";
        // The columns that were filled from the asset when their rows were created, in
        // TnPatDMDoBem and TnPatDMPatCfgDacon. A new proposal of this kind needs its pair here
        // too.
        const std::pair<const char *, const char *> copias[] = {{"PATBEMCONTACONTABIL", "VALOR"},
                                                                {"PATBEMCONTACONTABIL", "VALORSOCIETARIO"},
                                                                {"PATBEMCONTACONTABIL", "QUANTIDADE"},
                                                                {"PATCFGBEM", "VALORSOCIETARIO"},
                                                                {"PATCFGDACON", "BASECALCULO"}};
        for (const auto &[tabela, coluna] : copias) {
            // QUANTIDADE was copied from the column of the same name, all the others from VALOR.
            const char *doBem = QString(coluna) == "QUANTIDADE" ? "QUANTIDADE" : "VALOR";
            // A copy is recognised by still having the old value. When the asset goes from 1000 to
            // 1200, a VALORSOCIETARIO of 1000 becomes 1200, while one of 900 was typed on purpose
            // and stays.
            if (linha.Mudou(doBem))
                UpDateValorCampo(tabela, coluna, linha.NewValue(doBem), QString("CODIGOBEM = :BEM and %1 = :ANTES").arg(coluna),
                                 {bem, linha.OldValue(doBem)});
        }
        QString aviso = "As contas contábeis, as configurações e os créditos que tinham o valor anterior do bem têm agora o novo. Para que "
                        "os encargos o sigam, use \"Regerar Encargos e Créditos\".";
        // The posted purchase keeps the old value, so the person has to bring the books into line.
        // A change of the quantity alone doesn't touch them.
        if (const TDateTime compra = linha.NewValue("DATAAQUISICAO").AsDateTime(); linha.Mudou("VALOR") && ContabilizadoNoMes(bem, compra))
            aviso += QString("\n\nA compra está contabilizada em %1 pelo valor anterior, e a baixa levará o novo. Limpe a contabilização e "
                             "faça-a outra vez, ou corrija o lançamento da compra na contabilidade.")
                         .arg(Mes(compra));
        return aviso;
    }
};

/// An allocation or configuration is proposed for all of the asset, since its acquisition.
class TnPatDMDoBem : public TnPatDMComSequence {
protected:
    void nClientDataSetNewRecord() override
    {
        TnPatDMComSequence::nClientDataSetNewRecord();
        // Without an asset above it there is nothing to propose from.
        if (!DmMaster())
            return;
        // Each pair names a column of the row and the column of the asset that fills it. The
        // tables below the asset have different columns, so those that a table lacks are passed
        // over.
        for (const auto &[nome, doBem] : {std::pair{"CODIGOEMPRESA", "CODIGOEMPRESA"},
                                          {"DATAINICIAL", "DATAAQUISICAO"},
                                          {"QUANTIDADE", "QUANTIDADE"},
                                          {"VALOR", "VALOR"},
                                          {"VALORSOCIETARIO", "VALOR"}})
            if (TField *campo = nClientDataSet.FindField(nome))
                *campo = DmMaster()->Campo(doBem);
        // The branch is that of the current selection, since it isn't among the values taken from
        // the asset.
        if (TField *estab = nClientDataSet.FindField("CODIGOESTAB"))
            *estab = Selecao().Param("CodigoEstab");
    }
};

/// Older rows of cost centres and places, which the parts of a split take along.
class TnPatDMSoInformativo : public TnPatDMDoBem {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnPatDMDoBem::DepoisConfigurar(form);
        form.SetMensagemTotais("Só para consulta: a contabilidade usa o centro de custo e o local físico de \"Contas Contábeis\".");
    }
};

/// Movements, charges and credits know one account of an asset at a time.
class TnPatDMPatBemContaContabil : public TnPatDMDoBem {
protected:
    // Checks a row before it is written, from the harshest change to the mildest: taking the asset
    // out of its account, changing a posted value, overlapping another row, and differing from the
    // asset's value. The first one that fails throws, and the row isn't stored.
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override
    {
        TnPatDMDoBem::nDataSetProviderBeforeUpdateRecord(linha, aplicado);
        // Deleting the row, or changing its account or branch, takes the asset away from where it
        // may be posted.
        if (linha.Kind == ukDelete || (linha.Kind == ukModify && (linha.Mudou("CONTACTB") || linha.Mudou("CODIGOESTAB"))))
            ValidarSaida(linha);
        if (linha.Kind == ukModify && linha.Mudou("VALOR") && ContabilizadoAte(linha.OldValue("CODIGOBEM")))
            throw Exception("O bem está contabilizado por este valor. Para corrigi-lo, altere o \"Valor\" do próprio bem, ou limpe antes a "
                            "contabilização.");
        // The checks that follow compare new values, which a deleted row doesn't have.
        if (linha.Kind == ukDelete)
            return;
        // An overlap can arise only from a new row or from changed dates, so other edits aren't
        // stopped by it.
        if (linha.Kind == ukInsert || linha.Mudou("DATAINICIAL") || linha.Mudou("DATAFINAL"))
            ValidarPeriodo(linha);
        if (linha.Kind == ukInsert || linha.Mudou("VALOR"))
            ValidarValor(linha);
    }

    /// Months that were made before the correction would be posted for the wrong account or cost centre, and a sale would leave them
    /// there. Those of the asset's other rows stay.
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnPatDMDoBem::nDataSetProviderAfterUpdateRecord(linha);
        // Charges of a deleted row stay as they are, until a new row takes its place and gives
        // them its columns.
        if (linha.Kind == ukDelete)
            return;
        if (linha.Kind == ukInsert)
            AvisarCompraForaDosLivros(linha);
        // What a transfer brings has its day, and belongs to the row that begins on the next one.
        const QString diaDoEncargo = QString("%1.DATAFINAL + case %1.TIPOENCARGO when %2 then 1 else 0 end")
                                         .arg("PATENCCONTACONTABIL")
                                         .arg(nPatInterfaces::nteTransfEntrada);
        // Each entry has a table, the expression for the day of its rows, and the columns to carry
        // over; credits have only the branch. The condition spares rows whose day is covered by
        // another account row. If another one covers January to March and this one begins in
        // April, a charge ending on 31 March stays and one ending on 30 April gets the new cost
        // centre.
        for (const auto &[tabela, dia, colunas] :
             {std::tuple{"PATENCCONTACONTABIL", diaDoEncargo,
                         QStringList{"CONTACTB", "CODIGOESTAB", "CODIGOCENTROCUSTO", "CODIGOLOCALFISICO"}},
              {"PATCREDITODACON", "PATCREDITODACON.PERIODO", QStringList{"CODIGOESTAB"}}})
            for (const QString &coluna : colunas)
                if (linha.Kind == ukInsert || linha.Mudou(coluna)) // a new row may take the place of a deleted one
                    UpDateValorCampo(tabela, coluna, linha.NewValue(coluna),
                                     QString("CODIGOBEM = :BEM and not exists (select 1 from PATBEMCONTACONTABIL O where O.CODIGOBEM = "
                                             "%1.CODIGOBEM and O.CODIGOBEMCONTACONTABIL <> :LINHA and O.DATAINICIAL <= %2 "
                                             "and (O.DATAFINAL is null or O.DATAFINAL >= %2))")
                                         .arg(tabela, dia),
                                     {linha.NewValue("CODIGOBEM"), linha.NewValue("CODIGOBEMCONTACONTABIL")});
    }

private:
    static void ValidarPeriodo(const TnDelta &linha)
    {
        // Two periods overlap when each begins no later than the other ends. Against a row from 1
        // January to 31 March, one that begins on 1 April passes and one that begins on 31 March
        // is refused. An empty end counts as 31 December 9999, and the row itself is left out of
        // the search.
        const TDateTime fim = linha.NewValue("DATAFINAL").AsDateTime();
        const auto outra = ExecutarSQL("select CONTACTB, DATAINICIAL from PATBEMCONTACONTABIL where CODIGOBEM = :BEM "
                                       "and CODIGOBEMCONTACONTABIL <> :LINHA and DATAINICIAL <= :FIM "
                                       "and (DATAFINAL is null or DATAFINAL >= :INICIO)",
                                       {linha.NewValue("CODIGOBEM"), linha.NewValue("CODIGOBEMCONTACONTABIL"),
                                        fim ? fim : EncodeDate(9999, 12, 31), linha.NewValue("DATAINICIAL")});
        if (!outra->IsEmpty())
            throw Exception(QString("O bem já está na conta %1 desde %2, e fica em uma conta de cada vez. Para mudá-lo de conta, use "
                                    "\"Transferir Bem\"; para ter cada parte em uma conta, antes \"Desmembrar Bem\".")
                                .arg((*outra)["CONTACTB"].AsString(), (*outra)["DATAINICIAL"].AsString()));
    }
    /// A purchase is posted with its month, and this one comes too late for it.
    void AvisarCompraForaDosLivros(const TnDelta &linha)
    {
        const TDateTime compra = PegarValorCampo("PATBEM", "DATAAQUISICAO", "CODIGOBEM = :BEM", {linha.NewValue("CODIGOBEM")}).AsDateTime();
        // Posted months are stored per company and branch by their first day, so the purchase date
        // is reduced to that day. This is just a notice: the row is stored in either case.
        if (!nDMConexao.Interativo
            || !PegarTemRegistro("PATPERIODOCONTABILIZADO", "CODIGOEMPRESA = ? and CODIGOESTAB = ? and DATAINICIAL = ?",
                                 {linha.NewValue("CODIGOEMPRESA"), linha.NewValue("CODIGOESTAB"), StartOfTheMonth(compra)}))
            return;
        // The month is copied into the lambda as text, because the message appears only after the
        // save, when the local date is gone.
        DepoisDeGravar([mes = Mes(compra)] {
            nMessageDlg(
                QString("O mês %1, o da aquisição, já está contabilizado sem este bem. Limpe a contabilização e faça-a outra vez, ou "
                        "lance na contabilidade o que falta: os encargos e, se não veio pela nota fiscal, a compra.")
                    .arg(mes),
                mtInformation);
        });
    }
    /// It is bought with its own value, and would leave with this one.
    static void ValidarValor(const TnDelta &linha)
    {
        const Variant bem = linha.NewValue("CODIGOBEM"), valor = PegarValorCampo("PATBEM", "VALOR", "CODIGOBEM = :BEM", {bem});
        // Compared after rounding, so that digits beyond those of RoundValor don't count as a
        // difference. The value must match only while this is the asset's single row; once there
        // are others, each may hold a part.
        if (RoundValor(linha.NewValue("VALOR").AsFloat()) != RoundValor(valor.AsFloat())
            && !PegarTemRegistro("PATBEMCONTACONTABIL", "CODIGOBEM = :BEM and CODIGOBEMCONTACONTABIL <> :LINHA",
                                 {bem, linha.NewValue("CODIGOBEMCONTACONTABIL")}))
            throw Exception(
                QString("O bem é de R$ %1, e está todo nesta conta. Para corrigi-lo, altere o \"Valor\" do próprio bem; para ter "
                        "cada parte em uma conta, use antes \"Desmembrar Bem\".")
                    .arg(Dinheiro(valor.AsFloat())));
    }

    /// From where the asset is in the books only an entry takes it away. What movements have left depends on them.
    static void ValidarSaida(const TnDelta &linha)
    {
        // The old values are read, because a deleted row has no new ones and the account being
        // left is the one that matters.
        const Variant bem = linha.OldValue("CODIGOBEM");
        // Any posted month is enough, including one that was posted under another row of the
        // asset.
        if (const TDateTime ate = ContabilizadoAte(bem))
            throw Exception(
                QString("O bem está contabilizado na conta %1 até %2. Para mudá-lo de conta ou de filial, use \"Transferir Bem\"; para "
                        "corrigir um engano, limpe antes a contabilização.")
                    .arg(linha.OldValue("CONTACTB").AsString(), Mes(ate)));
        // A row with an origin was produced from another by a movement. One of them anywhere in
        // the asset blocks the change, even if this row has none; a null origin doesn't match.
        if (PegarTemRegistro("PATBEMCONTACONTABIL", "CODIGOBEM = :BEM and CODIGOORIGEM <> 0", {bem}))
            throw Exception("O bem já teve baixas ou transferências, que dependem desta conta. Cancele-as primeiro!");
    }
};

// The depreciation settings of an asset. After each change the ends of all its configurations are
// worked out again by the service and the grid is read anew; a change may also bring notices about
// a purchase already posted or years counted twice, neither of which stops the save.
class TnPatDMPatCfgBem : public TnPatDMDoBem {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnPatDMDoBem::DepoisConfigurar(form);
        for (const auto &[campo, aoLadoDe] : {std::pair{"TIPOCONFIGURACAO", "TIPODEPRECIACAO"},
                                              {"DATAFINAL", "DATAINICIAL"},
                                              {"VIDAUTIL", "PERCENTUALENCARGO"},
                                              {"PRODUCAOMENSALUNIDADES", "PRODUCAOTOTALUNIDADES"},
                                              {"VALORRESIDUAL", "VALORSOCIETARIO"},
                                              {"ENCARGOACUMULADO", "VALORRESIDUAL"}})
            form.AlinharFrame(campo, aoLadoDe);
        form.SetMensagemTotais("Os encargos seguem uma alteração depois de \"Regerar Encargos e Créditos\".");
        CriarDetalhe(Unidades, "CODIGOCFGBEM");
        // Shows or hides the units for the first row. The detail has to exist by then.
        ConfigurarCampo(nullptr);
    }
    void ConfigurarCampo(TField *campo) override
    {
        TnPatDMDoBem::ConfigurarCampo(campo);
        // Produced units matter only to depreciation by units, so their detail is hidden for the
        // other types.
        if (Trata(campo, "TIPODEPRECIACAO"))
            EdVisibleDetalhe(Unidades, Campo("TIPODEPRECIACAO").AsInteger() == nPatInterfaces::ntdUnidadeProduzida);
    }

protected:
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnPatDMDoBem::nDataSetProviderAfterUpdateRecord(linha);
        nPatServicos::TnPatServicos::AtualizarDataFinalCFGs(linha.NewValue("CODIGOBEM").AsInteger());
        // In an existing row only a new VALORSOCIETARIO can disagree with the posted purchase.
        // Otherwise the whole row counts, unless it is a fiscal one.
        if (linha.Kind == ukModify ? linha.Mudou("VALORSOCIETARIO")
                                   : linha.NewValue("TIPODEPRECIACAO").AsInteger() != nPatInterfaces::ntdFiscal)
            AvisarCompraContabilizada(linha);
        if (linha.Kind == ukInsert || linha.Mudou("ENCARGOACUMULADO") || linha.Mudou("DATAINICIAL"))
            AvisarAnosContadosDuasVezes(linha);
    }
    // The ends of the others may have moved.
    void nClientDataSetAfterPost() override { Refresh(); }
    void nClientDataSetAfterDelete() override { Refresh(); }

private:
    /// What leaves the books is the value of the purchase's month: a new one belongs into a row of its own.
    void AvisarCompraContabilizada(const TnDelta &linha)
    {
        const Variant bem = linha.NewValue("CODIGOBEM");
        const TDateTime compra = PegarValorCampo("PATBEM", "DATAAQUISICAO", "CODIGOBEM = :BEM", {bem}).AsDateTime();
        // Concerns configurations in force in the month of the purchase. For a purchase on 10
        // March, one that begins on 1 April is a later value and gives no notice, nor does any
        // while March isn't posted.
        if (linha.NewValue("DATAINICIAL").AsDateTime() > EndOfTheMonth(compra) || !ContabilizadoNoMes(bem, compra))
            return;
        DepoisDeGravar([mes = Mes(compra)] {
            if (nDMConexao.Interativo)
                nMessageDlg(
                    QString("A compra está contabilizada em %1. Se a contabilidade usa este valor, limpe-a e faça-a outra vez. Para "
                            "um valor que só mudou depois, inclua uma nova linha, que começa quando ele mudou.")
                        .arg(mes),
                    mtInformation);
        });
    }
    /// The total goes up to the day before the configuration begins, which is proposed as that of the purchase.
    void AvisarAnosContadosDuasVezes(const TnDelta &linha)
    {
        const double acumulado = linha.NewValue("ENCARGOACUMULADO").AsFloat();
        const Variant bem = PegarValorCampo("PATBEM", "DATAAQUISICAO, VALOR", "CODIGOBEM = :BEM", {linha.NewValue("CODIGOBEM")});
        const TDateTime inicio = linha.NewValue("DATAINICIAL").AsDateTime();
        // For a purchase of 1000 on 10 January, 400 accumulated with a beginning in that January
        // gives the notice, because the charges since the purchase would be added to the 400. A
        // beginning from February on is taken as the day after the accumulated years, and gives
        // none.
        if (!nDMConexao.Interativo || acumulado <= 0 || inicio > EndOfTheMonth(bem[0].AsDateTime())
            || RoundValor(acumulado) >= RoundValor(bem[1].AsFloat())) // of a spent one nothing is charged again
            return;
        DepoisDeGravar([inicio = Variant(inicio).AsString()] {
            nMessageDlg(QString("Ao \"Encargo Acumulado\" somam-se os encargos desde o \"Início\", %1. Se ele já contém os anos desde a "
                                "aquisição, ponha em \"Início\" o primeiro dia depois deles, ou serão depreciados duas vezes.")
                            .arg(inicio),
                        mtInformation);
        });
    }
    static constexpr const char *Unidades = "TnPatDMPatCfgBemUnidadeProduzida";
};

/// A corrected tax situation reaches the instalments that have the old one: each month keeps its own when they are made again.
class TnPatDMPatCfgDacon : public TnDMClientDataSet {
protected:
    void nClientDataSetNewRecord() override
    {
        TnDMClientDataSet::nClientDataSetNewRecord();
        // The credit base starts as a copy of the asset's value. While the two stay equal, a
        // correction of that value reaches it through PassarValores.
        if (DmMaster())
            Campo("BASECALCULO") = DmMaster()->Campo("VALOR");
    }
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
        // A new configuration has no old tax situation to look for in the instalments.
        if (linha.Kind != ukModify)
            return;
        using namespace nPatServicosDACON;
        const Variant bem = linha.NewValue("CODIGOBEM");
        // The company is read from the asset, to which the configuration belongs.
        const int64_t empresa = PegarValorCampo("PATBEM", "CODIGOEMPRESA", "CODIGOBEM = :BEM", {bem}).AsInteger();
        // PIS and COFINS have separate situations, so each is replaced only if its own column
        // changed. The dates from 1900 to 9999 take in all instalments of this asset, and the old
        // value picks those to be changed.
        for (const auto &[tipo, coluna] : {std::pair{tcstPIS, "CDSITUATRIBUTPIS"}, {tcstCOFINS, "CDSITUATRIBUTCOFINS"}})
            if (linha.Mudou(coluna))
                TnPatServicosDACON::AtualizarCSTPisCofins({tipo, empresa, EncodeDate(1900, 1, 1), EncodeDate(9999, 12, 31),
                                                           linha.OldValue(coluna).AsInteger(), linha.NewValue(coluna).AsInteger(),
                                                           bem.AsString()});
    }
};

class TnPatDMPatGrupo : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnPatDMPatGrupoDetalhe", "CODIGOGRUPO");
    }
};

/// Its codes count over all groups.
class TnPatDMPatGrupoDetalhe : public TnDMClientDataSet {
protected:
    void nClientDataSetNewRecord() override
    {
        TnDMClientDataSet::nClientDataSetNewRecord();
        // The number is reserved over the whole table, as no group is given to narrow it.
        Campo("CODIGODETALHE") = ReservarCodigos("PATGRUPODETALHE", "CODIGODETALHE");
    }
};

/// One customer's places have accounts of their own.
class TnPatDMLocalFisico : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        // The accounts are linked to the place by the key of this registry.
        if (nPatSfuncoes_U::EhCalvessa())
            CriarDetalhe("TnPatDMContasDoLocal", ChavePrimaria());
    }
};

// The details above are created by name, so the names registered here must stay equal to the texts
// given to CriarDetalhe.
N_CLASSE(TnPatDMPatBem);
N_CLASSE(TnPatDMPatCfgBem);
N_CLASSE(TnPatDMPatCfgDacon);
N_CLASSE(TnPatDMPatBemContaContabil);
// Cost centres and places behave alike, so two registered names share one class; the name tells
// them apart.
N_CLASSE_COMO(TnPatDMPatBemCentroCusto, TnPatDMSoInformativo);
N_CLASSE_COMO(TnPatDMPatBemLocalFisico, TnPatDMSoInformativo);
N_CLASSE(TnPatDMLocalFisico);
N_CLASSE(TnPatDMPatGrupo);
N_CLASSE(TnPatDMPatGrupoDetalhe);

}
