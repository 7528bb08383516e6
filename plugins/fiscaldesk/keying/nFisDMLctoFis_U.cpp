/*
 * Keys the header of an entry or exit and keeps the tables that hang on it in step; one template
 * serves both sides, with table and column names built from its flag. Lines, withheld taxes, works
 * and accounting entries open as details below it. ValidarDado makes the checks that can stop a
 * save; once the row is written, nDataSetProviderAfterUpdateRecord stamps it, carries its changes
 * to dependent tables and empties a cancelled note. For a deletion, BuscarChaveLctoRetido has to
 * run first, as it fills the list that the other methods for withheld ones go through.
 */
#include "nFisContabilizacao.h"
#include "nFisDMLctoFisDigCFOP_U.h"
#include "nFisDocumentoCancelado.h"
#include "nFisRetidosDaSaida.h"
#include "nFisServicosISS.h"
#include "nFisSfuncoesBloqueios_U.h"
#include "nFisSfuncoesChaveAcesso_U.h"
#include "nFisSfuncoesChaves_U.h"
#include "nFisSfuncoesContabilizacao_U.h"
#include "nFisSfuncoesTabelas_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nServicoArquivoMorto.h"
#include "nUtil.h"
#include "nUtilDB.h"

using nFisContabilizacao::TnContabilizacao;
using nFisLctoFisControleModalidadeFrete_U::TnFisControleModalidadeFrete;
using namespace nFisRepositorioISS_U;

namespace nFisDMLctoFis_U {

/// The header of an entry or exit, with its lines by CFOP and its accounting below it.
template <bool Saida> class TnDocumento : public nFisDMLctoFisDigCFOP_U::TnFisDMLctoFisDigCFOP {
public:
    TnDocumento()
    {
        ValidarDadosContab = ValidarDuplicata = RefazerContabAlter = ValidarRefazerContab = VerificarApuracao = true;
        ValidarRetidos = !Saida;
    }

    // The letter and the key together name the document in accounting; withheld ones go by "C"
    // there.
    QString GetOrigemLctoFis() const override { return Saida ? "B" : "A"; }
    QString GetOrigemDuplicata() const override { return Saida ? "F" : "E"; }
    QString GetFieldNameChaveLctoFis() const override { return "CHAVELCTOFIS" + lado; }
    QString GetFieldNameChaveNFe() const override { return "CHAVENFE" + lado; }
    QString GetTableNameDuplicata() const override { return "DUPLICATA" + lado; }
    QString GetFieldNameChaveDuplicata() const override { return "CHAVEDUPLICATA" + lado; }
    QString GetFieldNameDuplicata() const override { return "NUMERODUPLICATA" + lado; }
    QString GetFieldNameSerieDuplicata() const override { return "SERIEDUPLICATA" + lado; }

    void DataModuleCreate() override
    {
        TnFisDMLctoFisDigCFOP::DataModuleCreate();
        // Choosing "1" puts each amount aside and sets it to 0; another choice brings it back if
        // the field is still 0. So 500 becomes 0 and then 500 again, but 450 typed in between is
        // kept.
        PegarDefinicao("CANCELADA").OnChange = [this](TField &cancelada) {
            for (const char *nome : Valores)
                if (TField &valor = Campo(nome); cancelada.AsString() == "1") {
                    antesDeCancelar[nome] = valor.AsVariant();
                    valor = 0;
                } else if (valor.AsFloat() == 0 && antesDeCancelar.contains(nome)) { // chosen by mistake
                    valor = antesDeCancelar[nome];
                }
        };
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnFisDMLctoFisDigCFOP::DepoisConfigurar(form);
        form.CriarToolButton("Dados do ISS", "Informar o que o sistema de ISS do município pede", "F6", [this] { ExibirISS(); });
        if (nFisSfuncoes_U::FonImprimirDANFE)
            form.CriarToolButton("DANFE/DACTE", "Imprimir o documento", "Ctrl+D", [this] { actGerarPDFNFeCte(); });
        CriarDetalhe("TnFisDMLctoFis" + lado + "CFOP", ChavePrimaria(), "Naturezas");
        // The link repeats establishment and date for these two, because their archive check and
        // the search by the exit's lines read them from their own row.
        for (const char *dados : {"Retido", "Obra"})
            if (Saida)
                CriarDetalhe(QString("TnFisDMLctoFisSai") + dados, ChavePrimaria() + ";CODIGOESTAB;DATALCTOFIS");
        // CHAVEORIGEM is worked out in nClientDataSetCalcFields, and the entries are found by it.
        CriarDetalhe("TnFisDCLctoFisCtb", "CODIGOEMPRESA;CHAVEORIGEM");
        OferecerContabilizacaoPendente();
    }
    void ConfigurarActAuditarNF() override {}

    void ConfigurarCampo(TField *campo) override
    {
        TnFisDMLctoFisDigCFOP::ConfigurarCampo(campo);
        if (Form() && Trata(campo, "NUMERONF"))
            Form()->Anotar("NUMERONF", {}); // "Já lançada" was said of another number
        // The payment field and the list of freight modes are set again for a new model or date,
        // and other fields leave them alone. While the date is empty, the start of the selection
        // stands in for it.
        if (!Trata(campo, "CDMODELO") && !Trata(campo, "DATALCTOFIS"))
            return;
        GerenciarCampoMeioPagamento();
        const TDateTime data = Campo("DATALCTOFIS").IsNull() ? DataInicialSelecao() : Campo("DATALCTOFIS").AsDateTime();
        ConfigurarModalidadeFrete(Campo("MODALIDADEFRETE"),
                                  TnFisControleModalidadeFrete::GetListaModalidade(data, Campo("CDMODELO").AsString()));
    }

    void ValidarDado() override
    {
        // Outside the selected period the save goes on just when there is a window and PassarAoMes
        // returns true.
        if (const TField &data = Campo("DATALCTOFIS"); !data.IsNull())
            if (const QString fora = nFisSfuncoes_U::ForaDoPeriodoSelecionado(data.AsDateTime());
                !fora.isEmpty() && !(PodeConfigurarVisual() && nFisSfuncoes_U::PassarAoMes(data.AsDateTime())))
                throw EnField(data, fora);
        ChecarArquivoMorto();
        ChecarChaveAcesso();
        // Refuses an amount that was typed into a cancelled note. One that was stored with it
        // before is left, so that such a note can still be corrected.
        if (const TField &valor = Campo("VALORCONTABIL");
            Campo("CANCELADA").AsString() == "1" && valor.AsFloat() != 0 && valor.AsVariant() != valor.OldValue())
            throw EnField(valor, "Uma nota cancelada não tem valor.");
        const TField &cancelada = Campo("CANCELADA");
        // True for a stored note that becomes cancelled in this edit. One that is keyed as
        // cancelled from the start, or was so already, isn't asked about.
        const bool cancelando =
            cancelada.AsString() == "1" && cancelada.AsVariant() != cancelada.OldValue() && nClientDataSet.State() == dsEdit;
        if (cancelando
            && PegarTemRegistro(GetTableNameDuplicata(), "CODIGOEMPRESA = :EMPRESA and " + GetFieldNameChaveLctoFis() + " = :CHAVE",
                                {Campo("CODIGOEMPRESA").AsVariant(), Chave()}))
            throw EnField(cancelada, "Esta nota tem duplicatas, que ficariam em aberto. Exclua-as antes de cancelá-la.");
        if (PodeConfigurarVisual())
            ChecarRepetida();
        TnFisDMLctoFisDigCFOP::ValidarDado();
        // The question comes last, when nothing else in this validation can stop the save.
        if (cancelando && PodeConfigurarVisual())
            PerguntarSeCancela();
    }

    /// Those that came with it and go with it. The one that is posted decides whether the person is asked.
    int64_t BuscarChaveLctoRetido(int64_t empresa) override
    {
        // Has to run before the two methods below, which go through this list and not by the key
        // that they are given. The result is the first one that has entries in accounting, else
        // the first of the list, and -1 when there is none.
        retidos.clear();
        for (const auto lidos =
                 ExecutarSQL(QString("select CHAVELCTOFISENTRETIDO from LCTOFISENTRETIDO where ") + DoRetido, {empresa, Chave()});
             !lidos->Eof(); lidos->Next())
            retidos.push_back(lidos->Fields(0).AsInteger());
        const auto contabilizado = std::ranges::find_if(retidos, [&](int64_t retido) {
            return ChecarLctoContabilLctoFis(empresa, nFisSfuncoes_U::TnFisFuncoes::PegarChaveOrigem("C", retido));
        });
        return contabilizado != retidos.end() ? *contabilizado : retidos.empty() ? -1 : retidos.front();
    }
    void ExcluirLctosContabilizadosRetidos(int64_t empresa, int64_t) override
    {
        TnContabilizacao contabilizacao(empresa);
        for (const int64_t retido : retidos)
            contabilizacao.Somar("C", retido);
        contabilizacao.Excluir();
    }
    void LimparChaveOrigemContabilRetidos(int64_t empresa, int64_t) override
    {
        for (const int64_t retido : retidos) {
            ExcluirLctosContabilizados(empresa, "C", retido, false);
            LimparChaveOrigemContabil(empresa, "C", retido);
        }
    }

    void actRefazerContabilizacao() override
    {
        ExigirGravado();
        const int64_t empresa = Campo("CODIGOEMPRESA").AsInteger(), estab = Campo("CODIGOESTAB").AsInteger();
        nFisSfuncoes_U::ValidaContabilizacaoUsuarioPeriodoBloqueado(empresa, estab, Campo("DATALCTOFIS").AsDateTime());
        // Before the first day of accounting nothing would be posted again, so a new run would
        // just lose the entries that are there. They stay, and the person is told.
        if (Campo("CANCELADA").AsString() != "1" && CheckIntegracaoContabil(Chave())
            && Campo("DATALCTOFIS").AsDateTime() < PegarConfigEstabDateTime("DataInicialContabiliza"))
            return AvisarLctosQueFicam(AnteriorAoInicio);
        if (!RefazerContabilizacao(empresa, ChaveOrigem(Chave())))
            return;
        ContabilizarDMAux(empresa, estab, Chave());
        // When no entries came of it, the message names what can be the cause, by whether the
        // document has lines at all.
        if (Campo("CANCELADA").AsString() != "1" && !CheckIntegracaoContabil(Chave()))
            nShowMessage(QString("O documento ficou sem lançamentos: ")
                         + (TemNaturezas()
                                ? "as suas naturezas não têm tabela contábil, as regras da tabela dão zero, ou a data é anterior "
                                  "a \"Contabiliza desde\"."
                                : "não tem naturezas."));
    }

protected:
    void EstadoMudou(TnClientDataSet &dados) override
    {
        // Amounts put aside belong to one edit: kept longer, they could be brought back into
        // another document.
        antesDeCancelar.clear();
        if (Form())
            Form()->Anotar("NUMERONF", {});
        TnFisDMLctoFisDigCFOP::EstadoMudou(dados);
    }
    void nClientDataSetCalcFields() override
    {
        TnFisDMLctoFisDigCFOP::nClientDataSetCalcFields();
        Campo("CHAVEORIGEM") = ChaveOrigem(Chave());
    }
    void nClientDataSetBeforeEdit() override { ChecarArquivoMorto(); }
    void nClientDataSetBeforeDelete() override
    {
        ChecarArquivoMorto();
        TnFisDMLctoFisDigCFOP::nClientDataSetBeforeDelete();
    }
    /// Totals are made by the dates that the details repeat.
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnFisDMLctoFisDigCFOP::nDataSetProviderAfterUpdateRecord(linha);
        if (linha.Kind != ukDelete)
            Carimbar();
        else if (!Saida)
            ExcluirDaEntrada(linha);
        // The assets are found by the note as it was and get what it is now, so both sets of
        // values are read.
        if (!Saida && linha.Kind == ukModify) // before a cancellation looks for them
            DaEntrada(linha, &TnDelta::OldValue).CorrigirBens(DaEntrada(linha, &TnDelta::NewValue));
        // Left until after the save, since both compare sums with stored rows. They show messages
        // and stop nothing.
        if (linha.Kind == ukModify && linha.Mudou("VALORCONTABIL") && PodeConfigurarVisual())
            DepoisDeGravar([this] {
                ConferirNaturezas();
                ConferirParcelas();
            });
        const bool cancelada = linha.NewValue("CANCELADA").AsString() == "1";
        // A new note counts when it comes in as cancelled; a stored one counts in both directions,
        // as reopening has to clear its situation.
        if (linha.Mudou("CANCELADA") && (linha.Kind == ukModify || (linha.Kind == ukInsert && cancelada))) {
            Cancelar(cancelada);
            if (cancelada) // it has lost more amounts than the window shows
                DepoisDeGravar([this] { Refresh(); });
        }
        // Follows Cancelar because the statement copies from the stored entry, which has its last
        // amounts by now.
        if (!Saida && linha.Kind == ukModify)
            CorrigirCompraDosBens(linha);
        if (linha.Kind != ukModify || !linha.Mudou("DATALCTOFIS"))
            return;
        // Details keep their own copy of the date. Without this, a note moved from 31 January to 2
        // February would leave them in January's totals. Tables that lack the date or the key are
        // passed over.
        const QString chave = GetFieldNameChaveLctoFis();
        for (const QString &tabela :
             Saida ? nFisSfuncoes_U::GetListaTabelasDependentesSaida() : nFisSfuncoes_U::GetListaTabelasDependentesEntrada())
            if (TabelaCampoExiste(tabela, "DATALCTOFIS") && TabelaCampoExiste(tabela, chave))
                UpDateValorCampo(tabela, "DATALCTOFIS", Aplicado->Data, "CODIGOEMPRESA = :EMPRESA and " + chave + " = :CHAVE",
                                 {Aplicado->Empresa, Aplicado->Chave});
    }
    void nClientDataSetAfterPost() override
    {
        for (int i = 0; i < DetalheCount(); ++i)
            GetDetalhes(i)->AtualizaDmMaster();
        TnFisDMLctoFisDigCFOP::nClientDataSetAfterPost();
    }

private:
    static constexpr const char *Valores[] = {"VALORCONTABIL", "BASECALCULOIPI", "VALORIPI",   "VLRDESC",
                                              "VLRFRETE",      "VLRSEGURO",      "VLROUTRDESP"};

    // Search and deletion share it, so that the rows examined for accounting are the ones that get
    // deleted.
    static constexpr char DoRetido[] = "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISENT = :CHAVE and ORIGEMDADO = 3";

    /// Fixed assets have their own copy of the invoice by which they were bought.
    void CorrigirCompraDosBens(const TnDelta &linha) const
    {
        // The copies are reached through the assets that name this entry. A copy has to carry the
        // number and person that the entry had before, so one that names another invoice stays as
        // it is; that is why the old values go in last. Several assets may share one document, and
        // distinct gives the merge one source row for it.
        ExecutarSQLDireto(R"(
merge into LCTODOCUMENTOFISCAL D using (
    select distinct L.CODIGODOCUMENTOFISCAL, E.CODIGOPESSOA, E.NUMERONF, E.ESPECIENF, E.SERIENF, E.SUBSERIENF, E.DATALCTOFIS,
        E.VALORCONTABIL, E.EMITENTENF, E.CDMODELO, E.CHAVENFEENT
    from PATBEM B join PATBEMDOCUMENTOFISCAL L on L.CODIGOBEM = B.CODIGOBEM and L.TIPODOCUMENTO = 0
        join LCTOFISENT E on E.CODIGOEMPRESA = B.CODIGOEMPRESA and E.CHAVELCTOFISENT = B.CHAVELCTOFISENT
    where B.CODIGOEMPRESA = ? and B.CHAVELCTOFISENT = ?) E
on D.CODIGODOCUMENTOFISCAL = E.CODIGODOCUMENTOFISCAL and D.NUMERONF = ? and D.CODIGOPESSOA = ?
when matched then update set D.CODIGOPESSOA = E.CODIGOPESSOA, D.NUMERONF = E.NUMERONF, D.ESPECIENF = E.ESPECIENF,
    D.SERIENF = E.SERIENF, D.SUBSERIENF = E.SUBSERIENF, D.DATALCTO = E.DATALCTOFIS,
    D.VALORCONTABIL = E.VALORCONTABIL, D.EMITENTENF = E.EMITENTENF, D.CDMODELO = E.CDMODELO, D.CHAVENFE = E.CHAVENFEENT)",
                          {Aplicado->Empresa, Aplicado->Chave, linha.OldValue("NUMERONF"), linha.OldValue("CODIGOPESSOA")});
    }

    /// What came with it, and no window shows.
    void ExcluirDaEntrada(const TnDelta &linha) const
    {
        LimpaRegistro("LCTOFISENTRETIDO", DoRetido, {Aplicado->Empresa, Aplicado->Chave});
        DaEntrada(linha, &TnDelta::OldValue).ExcluirBens();
    }
    static nFisDPImportarLctoFis_U::TnNotaDaEntrada DaEntrada(const TnDelta &linha, Variant (TnDelta::*valor)(const QString &) const)
    {
        return nFisDPImportarLctoFis_U::TnNotaDaEntrada::Ler([&](const QString &coluna) { return (linha.*valor)(coluna); });
    }
    /// Its choice is easily made by a letter that was meant for another field. Who says "Não" has the note as it was, and goes on there.
    void PerguntarSeCancela()
    {
        // The old value, because the choice of "1" has set the field to 0 already. A note that had
        // no amount has none to lose, and isn't asked about.
        const double valor = VarToFloatDef(Campo("VALORCONTABIL").OldValue());
        if (valor == 0
            || nMessageDlg(
                   QString("Deseja cancelar a nota %1, de %2? Os seus valores são apagados, e os seus lançamentos contábeis também.")
                       .arg(Campo("NUMERONF").AsString(), Dinheiro(valor)),
                   mtWarning, {"Sim", "Não"}, 1)
                == 0)
            return;
        TField &cancelada = Campo("CANCELADA");
        // The handler is called by hand to bring the amounts back from antesDeCancelar. If the
        // assignment has run it already, a second run changes nothing, since it fills just the
        // fields that are 0.
        cancelada = cancelada.OldValue();
        cancelada.Definicao.OnChange(cancelada);
        // Goes before Abort, which leaves the method and stops the save without a message.
        EdFocusedField("CANCELADA");
        Abort();
    }
    /// As imported ones are: the lines stay, without amounts, and so do the columns that this registry doesn't show.
    void Cancelar(bool cancelada) const
    {
        UpDateValorCampo("LCTOFIS" + lado, "CDSITUACAO", cancelada ? Variant(2) : Variant(),
                         "CODIGOEMPRESA = :EMPRESA and " + GetFieldNameChaveLctoFis() + " = :CHAVE", {Aplicado->Empresa, Aplicado->Chave});
        // Reopening clears the situation alone; amounts that a stored cancellation has emptied
        // aren't brought back here.
        if (!cancelada)
            return;
        nFisDPImportarLctoFis_U::ZerarDocumento(lado, Aplicado->Empresa, Aplicado->Chave);
        if (PegarConfigEstabIntegerDelta("Contabiliza") != 0)
            return;
        // No posting follows that would take its entries back.
        TnContabilizacao contabilizacao(Aplicado->Empresa);
        contabilizacao.Somar(GetOrigemLctoFis(), Aplicado->Chave);
        // The limit is asked before the deletion: entries in a period that is limited for this
        // user stop it with an exception.
        if (const QString limite = contabilizacao.Limite(); !limite.isEmpty())
            throw Exception("Esta nota já foi contabilizada, em período limitado para este usuário.\r\n" + limite);
        contabilizacao.Excluir();
    }
    /// Books and entries go by the lines, which a new total leaves as they are.
    void ConferirNaturezas() const
    {
        // The sum is null when there are no lines, and then nothing is said. A document corrected
        // from 1000 to 1200 over lines of 1000 brings the message, and so does one corrected to
        // 900.
        const Variant soma = PegarValorCampo("LCTOFIS" + lado + "CFOP", "sum(VALORCONTABILIMPOSTO)",
                                             "CODIGOEMPRESA = :EMPRESA and " + GetFieldNameChaveLctoFis() + " = :CHAVE",
                                             {Campo("CODIGOEMPRESA").AsVariant(), Chave()});
        const double total = Campo("VALORCONTABIL").AsFloat();
        if (!soma.IsNull() && RoundValor(soma.AsFloat() - total) != 0)
            nShowMessage(
                QString("O documento é de %1, e suas naturezas somam %2. Corrija-as: é por elas que ele é apurado e contabilizado.")
                    .arg(Dinheiro(total), Dinheiro(soma.AsFloat())));
    }
    /// The customer would still be charged the old amount, or withhold the taxes of that.
    void ConferirParcelas() const
    {
        if (!Saida)
            return;
        const double soma = PegarValorCampo("DUPLICATASAI D join DUPLICATASAIPARCELA P on P.CODIGOEMPRESA = D.CODIGOEMPRESA "
                                            "and P.CODIGOESTAB = D.CODIGOESTAB and P.CHAVEDUPLICATASAI = D.CHAVEDUPLICATASAI",
                                            "sum(P.VALORPARCELA)", "D.CODIGOEMPRESA = :EMPRESA and D.CHAVELCTOFISSAI = :CHAVE",
                                            {Campo("CODIGOEMPRESA").AsVariant(), Chave()})
                                .AsFloat(),
                     total = Campo("VALORCONTABIL").AsFloat();
        // Of the instalments, just a sum above the total is reported: 1000 for an exit lowered to
        // 900 is, 800 isn't. The trimming takes away the line break when the text on withheld
        // taxes is empty.
        QString texto = nFisRetidosDaSaida::TextoBaseMaior(Campo("CODIGOEMPRESA").AsInteger(), Chave());
        if (RoundValor(soma - total) > 0)
            texto = (QString("As parcelas somam %1, e a saída é de %2.").arg(Dinheiro(soma), Dinheiro(total)) + "\n" + texto).trimmed();
        if (!texto.isEmpty())
            nShowMessage(texto);
    }
    bool TemNaturezas() const
    {
        return PegarTemRegistro("LCTOFIS" + lado + "CFOP", "CODIGOEMPRESA = :EMPRESA and " + GetFieldNameChaveLctoFis() + " = :CHAVE",
                                {Campo("CODIGOEMPRESA").AsVariant(), Chave()});
    }
    int64_t Chave() const { return Campo(GetFieldNameChaveLctoFis()).AsInteger(); }
    /// A note that is keyed twice costs twice and gives its credits twice. Numbers may begin anew each year, and what tells notes of one
    /// number apart isn't always filled in.
    void ChecarRepetida()
    {
        Form()->Anotar("NUMERONF", {});
        // These have to be equal. An entry has the person among them, as two suppliers may use the
        // same number.
        const QStringList iguais = SepararNomes(Saida ? "CODIGOEMPRESA;CODIGOESTAB;NUMERONF"
                                                      : "CODIGOEMPRESA;CODIGOESTAB;NUMERONF;CODIGOPESSOA"),
                          parecidas{"ESPECIENF", "SERIENF", "SUBSERIENF"};
        const TField &numero = Campo("NUMERONF");
        // No number, nothing to compare. A stored note is looked at again when one of these
        // columns has changed, so a repetition that was confirmed isn't asked about at each save.
        if (numero.AsInteger() == 0
            || (nClientDataSet.State() != dsInsert && std::ranges::all_of(iguais + parecidas, [&](const QString &coluna) {
                    return Campo(coluna).AsString() == Campo(coluna).OldValue().AsString();
                })))
            return;
        TFieldsWhere onde;
        for (const QString &coluna : iguais)
            onde.Add(coluna, Campo(coluna).AsVariant());
        // A typed value matches the same one or an empty one: series 1 finds notes of series 1 and
        // those without a series, not series 2. A column left empty here sets no condition. Text
        // and values are added in pairs, so each marker keeps its value.
        for (const QString &coluna : parecidas)
            if (const QString valor = Campo(coluna).AsString(); !valor.isEmpty()) {
                onde.Condicao += QString(" and (coalesce(%1, '') = '' or %1 = ?)").arg(coluna);
                onde.Valores.push_back(valor);
            }
        onde.Add("extract(year from DATALCTOFIS)", YearOf(Campo("DATALCTOFIS").AsDateTime()));
        onde.Condicao += " and " + GetFieldNameChaveLctoFis() + " <> ?";
        onde.Valores.push_back(Chave());
        const Variant outra = PegarValorCampo("LCTOFIS" + lado, "DATALCTOFIS, VALORCONTABIL", onde.Condicao, onde.Valores);
        // Null means that no other was found. The answer is the button's position: 0 is "Sim", and
        // any other takes the person back to the number.
        if (!outra[0].IsNull()
            && nMessageDlg(QString("A nota %1 já foi lançada em %2, no valor de %3. Lançar outra com o mesmo número?")
                               .arg(numero.AsString(), FormatDateTime("dd/mm/yyyy", outra[0].AsDateTime()), Dinheiro(outra[1].AsFloat())),
                           mtWarning, {"Sim", "Não"}, 1)
                != 0) { // the right number may have been typed already: another message would take it
            Form()->Anotar("NUMERONF", "Já lançada", 255);
            EdFocusedField("NUMERONF");
            Abort();
        }
    }
    /// These columns aren't in the dataset: the lines write them too, which would pass for another station's change.
    void Carimbar() const
    {
        ExecutarSQLDireto(
            QString("update LCTOFIS%1 set CODIGOUSUARIO = :USUARIO, DATAHORALCTOFIS = :AGORA, ORIGEMDADO = 2 "
                    "where CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS%1 = :CHAVE")
                .arg(lado),
            {nDMConexao.CodigoUsuario ? Variant(nDMConexao.CodigoUsuario) : Variant(), Now(), Aplicado->Empresa, Aplicado->Chave});
    }
    void ChecarArquivoMorto() const
    {
        ServicoArquivoMorto().VerificaPeriodo(Campo("CODIGOEMPRESA").AsInteger(), Campo("DATALCTOFIS").AsDateTime());
    }
    /// That of the row's person or establishment, as an access key has it.
    static QString Emitente(const QString &tabela, const QString &condicao, const VariantList &valores)
    {
        // Signs are taken out, letters made capital and short numbers filled up on the left to 14
        // places, so that 12.abc.345/01de-35 compares as 12ABC34501DE35.
        return PreencherEsquerda(LimparStrToAlphaNumeric(PegarValorCampo(tabela, "INSCRFEDERAL", condicao, valores).AsString()).toUpper(),
                                 14);
    }
    void ChecarChaveAcesso() const
    {
        const TField &campo = Campo(GetFieldNameChaveNFe());
        const QString chave = Trim(campo.AsString());
        // An unchanged key isn't judged again, so that a stored note can be corrected in its other
        // fields.
        if (chave.isEmpty() || (nClientDataSet.State() != dsInsert && campo.AsVariant() == campo.OldValue()))
            return;
        if (!nFisSfuncoes_U::ValidarChaveNFe(chave))
            throw EnField(campo, "A chave de acesso está incorreta: são 44 caracteres, e o último confere os outros.");
        // The company may be the issuer of an entry too.
        const QString emitente = chave.mid(6, 14);
        // Characters 7 to 20 of the key are the issuer's. An exit is compared with the
        // establishment; an entry may match that or the person, who is looked up when the first
        // doesn't match.
        const bool confere = emitente
                == Emitente("ESTAB", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB",
                            {Campo("CODIGOEMPRESA").AsVariant(), Campo("CODIGOESTAB").AsVariant()})
            || (!Saida && emitente == Emitente("PESSOA", "CODIGOPESSOA = :PESSOA", {Campo("CODIGOPESSOA").AsVariant()}));
        if (!confere && !Importacao()
            && nMessageDlg(QString("A chave de acesso é de outro emitente (%1). Confirma?").arg(emitente), mtConfirmation, {"Sim", "Não"})
                != 0)
            throw EnField(campo, "A chave de acesso é de outro emitente.");
    }
    void ExigirGravado()
    {
        // Named with its class to reach the base's version: the override calls this method, and
        // the two would go round in circles. A dataset that is still empty has no document to work
        // on.
        TnFisDMLctoFisDigCFOP::actRefazerContabilizacao();
        if (nClientDataSet.IsEmpty())
            Abort();
    }
    void ExibirISS()
    {
        ExigirGravado();
        const TTipoCadastro tipo = Saida ? ttpSaida : ttpEntrada;
        const int64_t versao =
            TnFisReopositorioISS::CarregarVersao(Campo("CODIGOEMPRESA").AsInteger(), Campo("CODIGOESTAB").AsInteger()).Versao;
        if (TnFisReopositorioISS::CarregarValoresParaLcto(nClientDataSet, versao, TnFisReopositorioISS::GetRecInfoTabelasISS(tipo)).empty())
            nShowMessage("O sistema de ISS deste município não pede dados adicionais.");
        else
            nFisServicosISS::TnFisServicosISS::ExibirCadastroISS(tipo, nClientDataSet);
    }

    // The names of tables and columns are made from it: with SAI, GetFieldNameChaveLctoFis gives
    // CHAVELCTOFISSAI.
    const QString lado = Saida ? "SAI" : "ENT";
    QHash<QString, Variant> antesDeCancelar; ///< amounts of the row that is being edited
    std::vector<int64_t> retidos;            ///< of the entry that is being deleted
};

N_CLASSE_COMO(TnFisDMLctoFisEnt, TnDocumento<false>);
N_CLASSE_COMO(TnFisDMLctoFisSai, TnDocumento<true>);

}
