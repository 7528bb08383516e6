/*
 * Keeps the cost structure of a development in step with its properties, generates a first
 * structure, and marks properties on the development's plans. Storing a unit writes its place and
 * areas to the property, then recalculates the coefficients if they still followed the areas
 * before the change. The generator builds the same rows and texts in one run and uses the same two
 * coefficient statements, in the same order. The plan form loads properties and markings into
 * memory, lets them be edited as rows, and replaces the stored markings only if nobody else has
 * changed them meanwhile.
 */
#include "nConfirma.h"
#include "nCores.h"
#include "nDMClientDataSet.h"
#include "nDPRevisao_U.h"
#include "nDialogos.h"
#include "nEstruturaCustos.h"
#include "nIncNiveis.h"
#include "nIncEntidadeEmpreendimentoPlanta.h"
#include "nIncFrmPlanta.h"
#include "nIncSFuncoes_U.h"
#include "nPontuarCampo.h"
#include "nSQLTexto.h"
#include "nSugestoes.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nVenStatusImovel.h"

using namespace nIncEntidadeEmpreendimentoPlanta;

using namespace nIncNiveis;

namespace nIncDPEstrutura_U {

/// A property shows its place in the structure.
void MostrarLugar(const Variant &escritorio, const Variant &imovel, const Variant &lugar)
{
    // An empty place clears the text, which is how a property leaves the structure.
    UpDateValorCampo("IMOVEL", "DESCRESTRUTURA", lugar, "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL", {escritorio, imovel});
}

/// Of the area of one unit.
struct TnMudanca {
    // The unit's CODIGOESTRUTURA. The default 0 matches no generated row, as those are numbered
    // from 1.
    int64_t Unidade = 0;
    // Both are 0 where the row does not count as a unit: Antes for an inserted row, Agora for a
    // deleted one, and either when the type on that side is not 2.
    double Antes = 0, Agora = 0;
    // An inserted unit is already in the table when the shares are checked, but the stored
    // coefficients were worked out without it.
    bool Nova = false;
};

/// "Estrutura Custos" of a development. Its units say where their properties stand and how large they are.
class TnIncDMEmpreendimentoEstrutura : public TnDMClientDataSet, public IEstruturaCustos {
    static constexpr const char *Imovel = "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL";
    static constexpr TnNiveis Niveis{"EMPREENDIMENTOESTRUTURA", "CODIGOEMPREEND", "CODIGOESTRUTURA", "CLASSIFESTRUTURA", "na estrutura"};

    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        ValidarLugar(*this, Niveis);
        const TField &imovel = Campo("CODIGOIMOVEL");
        // Outside an insert, an unchanged property ends here, or the duplicate check below would
        // find the row itself.
        if (imovel.IsNull() || (nClientDataSet.State() != dsInsert && imovel.OldValue() == imovel.NewValue()))
            return;
        const VariantList chave{Campo("CODIGOESCRIT").AsVariant(), imovel.AsVariant()};
        const Variant empreendimento = PegarValorCampo("IMOVEL", "CODIGOEMPREEND", Imovel, chave);
        // A property without a development passes; it is given this one when the row is stored.
        if (!empreendimento.IsNull() && empreendimento.AsInteger() != Campo("CODIGOEMPREEND").AsInteger())
            throw EnField(imovel, QString("O imóvel %1 faz parte do empreendimento %2.").arg(imovel.AsString(), empreendimento.AsString()));
        if (PegarTemRegistro("EMPREENDIMENTOESTRUTURA", Imovel, chave))
            throw EnField(imovel, QString("O imóvel %1 já está na estrutura.").arg(imovel.AsString()));
        // A stored row already has areas, perhaps those of the former property, so it must be
        // decided which of them go. A new row only needs suggestions.
        if (nClientDataSet.State() == dsEdit)
            TrocarAreas();
        else
            for (const char *area : Areas)
                sugestoes.Sugerir(area);
    }

    TnSugestoes sugestoes{*this}; ///< in new rows; those that are stored have TrocarAreas
    // The order is that of the columns read by AreasDoImovel, because both are matched by index.
    static constexpr const char *Areas[] = {"TOTALMQUADRADO", "TOTALMQUADRADOUTIL"};

    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        sugestoes.Adiar = true;
        for (size_t i = 0; const char *area : Areas) {
            // The index is captured by value, so each suggestion keeps its own column: 0 for the
            // total area, 1 for the useful one. Captured by reference, it would be read after the
            // loop had ended.
            sugestoes.Seguir(area, {"CODIGOIMOVEL"}, [this, i] { return AreasDoImovel()[i]; });
            sugestoes.SugerirLogo(area);
            ++i;
        }
        // The mask is read when it is asked for, with the development the row has at that moment.
        PontuarComoOGrupo(*this, "CLASSIFESTRUTURA", "EMPREENDIMENTOESTRUTURA", [this](const QString &) {
            return PegarValorCampo("EMPREENDIMENTO", "MASCESTRUTURA", "CODIGOESCRIT = ? and CODIGOEMPREEND = ?",
                                   {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOEMPREEND").AsVariant()})
                .AsString();
        });
    }
    Variant AreasDoImovel() const
    {
        return PegarValorCampo("IMOVELAREA", "TOTALMQUADRADO, TOTALMUTIL", Imovel,
                               {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOIMOVEL").AsVariant()});
    }
    /// The row has the areas of the property that stood here, unless others were typed with the new one. They may have been typed for
    /// this place, too, and then a property that has none takes them.
    void TrocarAreas()
    {
        // The old value is the property as stored, so it still names the former one after the
        // field has been changed.
        const Variant areas = AreasDoImovel(), anterior = Campo("CODIGOIMOVEL").OldValue();
        // True for an area that is filled and still as stored, which means that nobody typed
        // another one along with the new property.
        const auto ficou = [this](const char *area) { return !Campo(area).IsNull() && Campo(area).OldValue() == Campo(area).AsVariant(); };
        // The areas stay without a question if no property stood here before. If one did, they can
        // stay only when the new property has neither area, and the person is asked only when
        // there is a form and some area is left over from the former property.
        const bool ficam = anterior.IsNull()
            || (areas[0].AsFloat() == 0 && areas[1].AsFloat() == 0
                && (!Form() || std::ranges::none_of(Areas, ficou)
                    || Confirma(QString("O imóvel %1 não tem áreas cadastradas. Ficar com as desta linha, que eram do imóvel %2?")
                                    .arg(Campo("CODIGOIMOVEL").AsString(), anterior.AsString()))));
        for (size_t i = 0; const char *area : Areas) {
            // An empty field takes what the property has. A filled one is replaced only if it is
            // left over and not to be kept: with 80 stored and a new property of 95, the row gets
            // 95, but a 90 typed together with the new property stays. A left-over area is
            // replaced even when the new property has none, so that it does not pass to the wrong
            // property.
            if (const Variant dele = areas[i++]; Campo(area).IsNull() ? !dele.IsNull() : !ficam && ficou(area))
                Campo(area) = dele;
        }
    }

    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        ExigirNadaAbaixo(*this, Niveis, Campo("CLASSIFESTRUTURA").AsString());
    }

    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
        // The former property loses its place first; the new one, if there is one, gets its own
        // further down. The old values are needed because the new ones name another property or,
        // after a deletion, nothing.
        if (linha.Kind == ukDelete || (linha.Kind == ukModify && linha.Mudou("CODIGOIMOVEL")))
            MostrarLugar(linha.OldValue("CODIGOESCRIT"), linha.OldValue("CODIGOIMOVEL"), {});
        // This comes before the return below because deleted units and units without a property
        // change the shares of the others too.
        AcompanharAreas(linha);
        if (linha.Kind == ukDelete || linha.NewValue("CODIGOIMOVEL").IsNull())
            return;
        const Variant escritorio = linha.NewValue("CODIGOESCRIT"), imovel = linha.NewValue("CODIGOIMOVEL");
        UpDateValorCampo("IMOVEL", "CODIGOEMPREEND", linha.NewValue("CODIGOEMPREEND"), Imovel, {escritorio, imovel});
        MostrarLugar(escritorio, imovel,
                     linha.NewValue("CLASSIFESTRUTURA").AsString() + u' ' + linha.NewValue("DESCRESTRUTURA").AsString());
        if (linha.Kind == ukModify && !linha.Mudou("CODIGOIMOVEL") && !linha.Mudou("TOTALMQUADRADO") && !linha.Mudou("TOTALMQUADRADOUTIL"))
            return; // a new description says nothing about the areas
        // Reached by inserted rows, by a change of property and by a change of either area. Both
        // areas are written together, so the property's record ends up equal to the row.
        ExecutarSQLDireto("update or insert into IMOVELAREA (CODIGOESCRIT, CODIGOIMOVEL, TOTALMQUADRADO, TOTALMUTIL) "
                          "values (:ESCRIT, :IMOVEL, :TOTAL, :UTIL)",
                          {escritorio, imovel, linha.NewValue("TOTALMQUADRADO"), linha.NewValue("TOTALMQUADRADOUTIL")});
    }

    /// Costs are shared out by the coefficients. As long as these are the units' shares in the area they stay so; typed ones are
    /// left to the person.
    void AcompanharAreas(const TnDelta &linha)
    {
        const bool incluida = linha.Kind == ukInsert, excluida = linha.Kind == ukDelete;
        // A deleted row has only old values to take its keys from.
        const auto chave = [&](const char *campo) { return excluida ? linha.OldValue(campo) : linha.NewValue(campo); };
        const int64_t escritorio = chave("CODIGOESCRIT").AsInteger(), empreendimento = chave("CODIGOEMPREEND").AsInteger();
        const auto mudanca = [&](const QString &coluna) {
            // Only rows of type 2 are units. A row that turns from a unit of 50 into another type
            // therefore counts as a change from 50 to 0, although its area field has not changed.
            const auto area = [](const Variant &tipo, const Variant &total) { return tipo.AsInteger() == 2 ? total.AsFloat() : 0; };
            return TnMudanca{chave("CODIGOESTRUTURA").AsInteger(),
                             incluida ? 0 : area(linha.OldValue("TIPOESTRUTURA"), linha.OldValue(coluna)),
                             excluida ? 0 : area(linha.NewValue("TIPOESTRUTURA"), linha.NewValue(coluna)), incluida};
        };
        // The useful area counts once all units have it; until then the total one does.
        const bool contaUtil =
            PegarTemRegistro("EMPREENDIMENTO", "CODIGOESCRIT = ? and CODIGOEMPREEND = ? and FORMARATEIO = 2", {escritorio, empreendimento});
        // When the development does not share by useful area, the default value has equal areas
        // before and after, so the tests below see no change in it.
        const TnMudanca total = mudanca("TOTALMQUADRADO"), util = contaUtil ? mudanca("TOTALMQUADRADOUTIL") : TnMudanca{};
        // The column is asked for after the change. A unit that has just received the last lacking
        // useful area can therefore already have switched it.
        const bool soUtil = nIncSFuncoes_U::ColunaDaAreaDeRateio(escritorio, empreendimento) == "TOTALMQUADRADOUTIL",
                   digitado =
                       !excluida && (incluida ? !linha.NewValue("COEFICIENTEMQUADRADO").IsNull() : linha.Mudou("COEFICIENTEMQUADRADO"));
        // A coefficient typed in this same change wins over any recalculation. Otherwise some area
        // that counts must differ: while the useful area is the one in use, a new total area alone
        // changes nothing.
        if (digitado || (util.Antes == util.Agora && (soUtil || total.Antes == total.Agora)))
            return;
        const auto unidades = LerUnidades(escritorio, empreendimento);
        // Either column may have been the basis until now, since this very change can move the
        // development from one to the other. If neither explains the stored coefficients, they
        // were typed and are left alone.
        if (!SaoPelaArea(*unidades, "TOTALMQUADRADO", total) && !(contaUtil && SaoPelaArea(*unidades, "TOTALMQUADRADOUTIL", util)))
            return;
        Refazer(escritorio, empreendimento);
        // The keys are copied into the lambda, so it does not depend on the local variables of
        // this call.
        DepoisDeGravar([=, this] { MostrarCoeficientes(escritorio, empreendimento); });
    }
    /// Another area counts from now on.
    void AcompanharFormaRateio(int64_t escritorio, int64_t empreendimento) override
    {
        const auto unidades = LerUnidades(escritorio, empreendimento);
        // No row has changed here, so the default TnMudanca leaves the sum and the areas as they
        // are stored.
        if (!SaoPelaArea(*unidades, "TOTALMQUADRADO") && !SaoPelaArea(*unidades, "TOTALMQUADRADOUTIL"))
            return;
        // Both statements of Refazer belong together: without the second, the coefficients would
        // be left unrounded. The rows are fetched again only after the commit.
        TnTransacao transacao;
        Refazer(escritorio, empreendimento);
        transacao.Commit();
        if (nClientDataSet.Active())
            MostrarCoeficientes(escritorio, empreendimento);
    }

    static std::unique_ptr<TnClientDataSet> LerUnidades(int64_t escritorio, int64_t empreendimento)
    {
        // SaoPelaArea depends on this order to find the last unit, and on the filter so that the
        // root, which holds the sum of all areas, is not added to them.
        return ExecutarSQL("select * from EMPREENDIMENTOESTRUTURA where CODIGOESCRIT = :ESCRIT and CODIGOEMPREEND = :EMPREEND "
                           "and TIPOESTRUTURA = 2 order by CODIGOESTRUTURA",
                           {escritorio, empreendimento});
    }
    /// Whether the coefficients are those of the areas before the change. The last unit has what rounding has left of all.
    static bool SaoPelaArea(TnClientDataSet &unidades, const QString &coluna, const TnMudanca &mudanca = {})
    {
        // The rows already hold the new area, so the former sum is worked back. Units of 60 and
        // 40, the second raised to 90, now add up to 150; 150 - 90 + 40 gives 100, and stored
        // coefficients of 0.6 and 0.4 fit. A deleted unit is no longer in the sum, and its former
        // area is added back in the same way.
        const double total = unidades.Agregar("SUM(" + coluna + ")").AsFloat() - mudanca.Agora + mudanca.Antes;
        const auto conta = [&] { return !mudanca.Nova || unidades["CODIGOESTRUTURA"].AsInteger() != mudanca.Unidade; };
        int64_t ultima = 0;
        // ForEach goes through the units in code order, so the last one that counts remains. A new
        // unit is passed over, as it cannot have received the remainder yet.
        unidades.ForEach([&] { ultima = conta() ? unidades["CODIGOESTRUTURA"].AsInteger() : ultima; });
        // Without any area before the change there are no shares to compare with, and the
        // coefficients count as typed.
        bool pelaArea = total > 0;
        unidades.ForEach([&] {
            if (!conta())
                return;
            const int64_t unidade = unidades["CODIGOESTRUTURA"].AsInteger();
            // The changed unit is compared by its former area. The last unit may differ by more
            // because it takes up the rounding of all the others: with 10 rows it is allowed
            // 0.0011, and each other unit 0.0001.
            const double area = unidade == mudanca.Unidade ? mudanca.Antes : unidades[coluna].AsFloat(),
                         arredondamento = 0.0001 * (unidade == ultima ? unidades.RecordCount() + 1 : 1);
            pelaArea &= std::abs(unidades["COEFICIENTEMQUADRADO"].AsFloat() - area / total) < arredondamento;
        });
        return pelaArea;
    }
    static void Refazer(int64_t escritorio, int64_t empreendimento)
    {
        // The shares must be stored before the second statement can round them.
        ExecutarSQLDireto(nIncSFuncoes_U::GetSqlPopulaCoeficienteMQuadrado(escritorio, empreendimento, "1"));
        ExecutarSQLDireto(nIncSFuncoes_U::GetSqlArredondarCoeficienteMQuadrado(escritorio, empreendimento));
    }
    void MostrarCoeficientes(int64_t escritorio, int64_t empreendimento)
    {
        // The key of the current row is taken before the rows are fetched again, so that the
        // person is brought back to the same row.
        const VariantList atual{Campo("CODIGOEMPREEND").AsVariant(), Campo("CODIGOESTRUTURA").AsVariant()};
        FetchRegistros("t_t.CODIGOESCRIT = :ESCRIT and t_t.CODIGOEMPREEND = :EMPREEND", {escritorio, empreendimento});
        nClientDataSet.Locate("CODIGOEMPREEND;CODIGOESTRUTURA", atual);
    }
};
N_CLASSE(TnIncDMEmpreendimentoEstrutura);

/// A root, and below it a unit for each property. All numbers of a level have one width, since subtrees are found by prefix.
class TnIncDPGerarEstrutEmpreendimento : public TnDMPowerParam {
public:
    TnIncDPGerarEstrutEmpreendimento() { FecharDepoisExecutar = true; }

    void Executar() override
    {
        TnDMPowerParam::Executar();
        const int64_t escritorio = Param("pCodigoEscrit").AsInteger(), empreendimento = Param("pCodigoEmpreend").AsInteger();
        const QString dele = "CODIGOESCRIT = :ESCRIT and CODIGOEMPREEND = :EMPREEND";
        const VariantList chave{escritorio, empreendimento};
        if (PegarTemRegistro("EMPREENDIMENTOESTRUTURA", dele, chave))
            throw Exception("Empreendimento informado já possui estrutura.");
        // The left join keeps properties that have no area record; they get a unit and a warning.
        // Ordering by the first column numbers the units by property code.
        const auto imoveis = ExecutarSQL("select I.CODIGOIMOVEL, I.COMPLEMENTO, A.TOTALMQUADRADO, A.TOTALMUTIL from IMOVEL I "
                                         "left join IMOVELAREA A on A.CODIGOESCRIT = I.CODIGOESCRIT and A.CODIGOIMOVEL = I.CODIGOIMOVEL "
                                         "where I.CODIGOESCRIT = :ESCRIT and I.CODIGOEMPREEND = :EMPREEND order by 1",
                                         chave);
        if (imoveis->IsEmpty())
            throw Exception("O empreendimento não tem imóveis.");

        // The list is taken by value because the two keys are put in front of it. What callers
        // pass must follow the column list from CODIGOESTRUTURA on.
        const auto incluir = [&](VariantList valores) {
            valores.insert(valores.begin(), chave.begin(), chave.end());
            InsertRegistro("EMPREENDIMENTOESTRUTURA",
                           "CODIGOESCRIT, CODIGOEMPREEND, CODIGOESTRUTURA, TIPOESTRUTURA, CLASSIFESTRUTURA, DESCRESTRUTURA, "
                           "CODIGOIMOVEL, TOTALMQUADRADO, TOTALMQUADRADOUTIL",
                           valores);
        };
        const QString nome = PegarValorCampo("EMPREENDIMENTO", "NOMEEMPRE", dele, chave).AsString();
        // The root has code 1, type 1, classification "1" and no property. It shows the sums of
        // the areas but, not being of type 2, takes no part in the shares.
        incluir({1,
                 1,
                 "1",
                 nome.isEmpty() ? "Empreendimento" : nome,
                 {},
                 imoveis->Agregar("SUM(TOTALMQUADRADO)").AsFloat(),
                 imoveis->Agregar("SUM(TOTALMUTIL)").AsFloat()});
        // At least three digits, and more when the count needs them: 40 properties begin at
        // "1.001", 1200 at "1.0001". With mixed widths, "1.1" would also be a prefix of "1.10".
        const int largura = std::max(3, int(QString::number(imoveis->RecordCount()).size()));
        for (TnClientDataSet &i = *imoveis; !i.Eof(); i.Next()) {
            const QString classificacao = "1." + PreencherEsquerda(QString::number(i.RecNo()), largura),
                          complemento = Trim(i["COMPLEMENTO"].AsString());
            const QString descricao = complemento.isEmpty() ? "Imóvel " + i["CODIGOIMOVEL"].AsString() : complemento;
            // The root has taken code 1, so the first property gets code 2 although its
            // classification ends in 001.
            incluir({i.RecNo() + 1, 2, classificacao, descricao, i["CODIGOIMOVEL"].AsVariant(), i["TOTALMQUADRADO"].AsFloat(),
                     i["TOTALMUTIL"].AsFloat()});
            // The same text that the data module writes when a unit is stored, such as "1.001 Casa
            // 1".
            MostrarLugar(escritorio, i["CODIGOIMOVEL"].AsVariant(), classificacao + u' ' + descricao);
            if (i["TOTALMQUADRADO"].AsFloat() == 0)
                Msg(ntMsgAviso,
                    QString("O imóvel %1 não tem área: informe-a em \"Estrutura Custos\", ou o seu coeficiente.")
                        .arg(i["CODIGOIMOVEL"].AsString()));
        }
        // Only now are all units there; a share worked out inside the loop would lack the areas
        // still to come.
        ExecutarSQLDireto(nIncSFuncoes_U::GetSqlPopulaCoeficienteMQuadrado(escritorio, empreendimento, "1"));
        ExecutarSQLDireto(nIncSFuncoes_U::GetSqlArredondarCoeficienteMQuadrado(escritorio, empreendimento));
        // The development asks for the useful area, yet the total one is still in use, so the
        // person is told why the coefficients differ from what was chosen.
        if (PegarTemRegistro("EMPREENDIMENTO", dele + " and FORMARATEIO = 2", chave)
            && nIncSFuncoes_U::ColunaDaAreaDeRateio(escritorio, empreendimento) == "TOTALMQUADRADO")
            Msg(ntMsgAviso, "Nem todos os imóveis têm área útil: até lá, os coeficientes seguem a área total.");
        // Counts invoices and not their items: an invoice with three stock movements for this
        // development counts once.
        if (const int64_t antes =
                PegarValorCampo("ESTOQUE E join ESTOQUEMOVIMENTO M on M.CODIGOESCRIT = E.CODIGOESCRIT "
                                "and M.CODIGOESTOQUE = E.CODIGOESTOQUE join NOTAENTRADAITEMMVTOESTOQUE L "
                                "on L.CODIGOESCRIT = M.CODIGOESCRIT and L.CODIGOESTOQUE = M.CODIGOESTOQUE "
                                "and L.CODIGOMVTOESTOQUE = M.CODIGOMVTOESTOQUE",
                                "count(distinct L.CODIGONOTAENT)", "E.CODIGOESCRIT = :ESCRIT and E.CODIGOEMPREEND = :EMPREEND", chave)
                    .AsInteger();
            antes > 0)
            Msg(ntMsgAviso,
                QString(
                    "Notas lançadas antes da estrutura: %1. As unidades não têm os custos delas: para que os tenham, cancele o lançamento "
                    "dessas notas e lance-as de novo.")
                    .arg(antes));
        // The mask has the width of the numbers just given: 3 gives "9.999", which fits "1.001".
        // Units added later are then numbered alike.
        UpDateValorCampo("EMPREENDIMENTO", "MASCESTRUTURA", "9." + QString(largura, u'9'), dele, chave);
        nVenStatusImovel::InformarPrimeiroStatus(escritorio, empreendimento);
    }
};
N_CLASSE(TnIncDPGerarEstrutEmpreendimento);

/// By their stored numbers.
constexpr const char *Situacoes[] = {"À Venda", "Trocado", "Devolvido", "Vendido", "Reintegrado", "Cancelado", "Reservado"};

/// A row for each marking of a unit, and an empty one while it has fewer markings than there are plans.
class TnIncDPSituacaoImoveisEmpreend : public nDPRevisao_U::TnDPRevisao {
public:
    TnIncDPSituacaoImoveisEmpreend() : TnDPRevisao("Imóveis") {}

protected:
    void DataModuleCreate() override
    {
        TnDPRevisao::DataModuleCreate();
        nDBGrid.ReadOnly = false;
        // Beginning an edit already counts as a change, so InformarStatus does not run the form
        // again over a row that is still being typed.
        nClientDataSet.AfterPost = nClientDataSet.AfterDelete =
            nClientDataSet.AfterEdit = [this](TnClientDataSet &) { SetTemAlteracao(true); };
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDPRevisao::DepoisConfigurar(form);
        form.CriarToolButton("Status dos Imóveis", "Só são listados os imóveis que têm um status", "F8", [this] { InformarStatus(); });
        form.CriarToolButton("Ver Planta", "Ver a planta com os imóveis; um clique nela marca o da linha", "F6", [this] { VerPlanta(); });
    }

    void VerPlanta()
    {
        TnClientDataSet &m = nClientDataSet;
        // Ends a pending edit, so that the plan shows what was typed last.
        m.CheckBrowseMode();
        const int64_t codigo = m["CODIGOPLANTA"].AsInteger(), escolhido = m["CODIGOIMOVEL"].AsInteger();
        // A row without a plan has code 0 and takes the first plan; otherwise the plan must be the
        // row's own.
        const auto planta =
            std::ranges::find_if(dados.Plantas, [&](const TnEmpreendimentoPlanta &p) { return codigo == 0 || p.CODIGOPLANTA == codigo; });
        if (planta == dados.Plantas.end())
            throw Exception("Inclua primeiro a planta no cadastro do empreendimento, e execute de novo.");
        std::vector<nIncFrmPlanta::TnMarca> marcas;
        m.ForEach([&] {
            // Leaves out markings on other plans, and empty rows too, whose plan reads as 0.
            if (m["CODIGOPLANTA"].AsInteger() != planta->CODIGOPLANTA)
                return;
            const int64_t imovel = m["CODIGOIMOVEL"].AsInteger();
            const auto achado = std::ranges::find(dados.Imoveis, imovel, &TnImovel::CODIGOIMOVEL);
            marcas.push_back({QPoint(int(m["VALORX"].AsInteger()), int(m["VALORY"].AsInteger())), CorDaSituacao(m["SITUACAO"].AsString()),
                              achado->MontarDescrImovelHint(), imovel == escolhido});
        });
        const auto ponto = nIncFrmPlanta::MostrarPlanta(
            QString("Planta %1").arg(planta->CODIGOPLANTA) + TemDados(" - ", planta->COMENTARIO), planta->FOTOGRANDE, marcas);
        // Without a chosen point, or without a row to receive it, nothing changes.
        if (!ponto || m.IsEmpty())
            return;
        TnEdicao edicao(m);
        // The plan is set along with the point, so that an empty row becomes a marking and a
        // marked one is moved.
        m["CODIGOPLANTA"] = planta->CODIGOPLANTA;
        m["VALORX"] = ponto->x();
        m["VALORY"] = ponto->y();
        edicao.Post();
    }

    /// As in the statistics.
    QColor CorDaSituacao(const QString &situacao) const
    {
        // Found by the status text, so the names in Situacoes must be spelled as in the
        // statistics. A property whose text is not among them is shown in grey.
        const auto estatistica = std::ranges::find(dados.EstatisticaStatusArray, situacao, &TnEstatisticaStatus::Descricao);
        if (estatistica == dados.EstatisticaStatusArray.end())
            return Qt::gray;
        return CorDoNumero(estatistica->Cor);
    }

    void InformarStatus()
    {
        const auto status = ExigirDMNovo<TnDMClientDataSet>("TnMobDMIMOVELSTATUS");
        status->Filtrar = ValorParaSQL("t_t.CODIGOESCRIT", "=", Escritorio());
        status->nClientDataSetOpen();
        // The column is hidden, so new rows get the office from this default.
        status->Campo("CODIGOESCRIT").DefaultExpression = QString::number(Escritorio());
        status->EdVisibleField("CODIGOESCRIT", false);
        // Numbers the names in list order, the same way in which Propor reads them back.
        for (int valor = 0; const char *nome : Situacoes)
            status->PegarDefinicao("STATUSESTRUTURA").NomesValores.emplace_back(nome, QString::number(valor++));
        ShowModal(*status);
        // Running again proposes the rows anew, so it is done only while there are no unsaved
        // markings to lose.
        if (!TemAlteracao())
            Form()->FindAction("ActionExecutar")->Execute(); // the form shows what it brings
    }

    bool Propor() override
    {
        dados.CodigoEscrit = Escritorio();
        dados.CodigoEmpreend = Param("pCodigoEmpreend").AsInteger();
        dados.Processo = this;
        // Taken before the data are loaded. If someone saves between the two reads, Gravar finds a
        // difference and refuses; in the other order it would take the newer state as known and
        // overwrite it with older rows.
        gravadas = Marcacoes();
        dados.Carregar();
        for (const TnImovel &imovel : dados.Imoveis) {
            const auto mostrar = [&](const Variant &planta, const Variant &x, const Variant &y) {
                ProporLinha({{"CODIGOESCRIT", dados.CodigoEscrit},
                             {"CODIGOEMPREEND", dados.CodigoEmpreend},
                             {"CODIGOIMOVEL", imovel.CODIGOIMOVEL},
                             {"DESCRICAO", imovel.MontarDescrImovel()},
                             {"DESCRESTRUTURA", imovel.DESCRESTRUTURA},
                             {"SITUACAO", imovel.STATUSESTRUTURA < std::size(Situacoes) ? Situacoes[imovel.STATUSESTRUTURA] : ""},
                             {"CODIGOPLANTA", planta},
                             {"VALORX", x},
                             {"VALORY", y}});
            };
            for (const TnPlantaMarcacao *m : imovel.Marcacoes)
                mostrar(m->Planta->CODIGOPLANTA, m->VALORX, m->VALORY);
            // With two plans and one marking, a property gets the marked row and one empty row for
            // the other plan. The minimum of 1 keeps properties listed when the development has no
            // plan at all.
            if (imovel.Marcacoes.size() < std::max<size_t>(dados.Plantas.size(), 1))
                mostrar({}, {}, {});
        }
        QString totais;
        for (const TnEstatisticaStatus &status : dados.EstatisticaStatusArray)
            Add(totais, QString("%1: %2").arg(status.Descricao).arg(status.Valor), "    ");
        if (Form())
            Form()->SetMensagemTotais(totais);
        return false;
    }

    QString NadaProposto() const override
    {
        // Tells a development without properties from one whose properties were not listed, as
        // only the latter is helped by giving them a status.
        const bool tem =
            PegarTemRegistro("IMOVEL", "CODIGOESCRIT = :ESCRIT and CODIGOEMPREEND = :EMPREEND", {dados.CodigoEscrit, dados.CodigoEmpreend});
        return tem ? "Nenhum imóvel deste empreendimento tem um status: informe-o em \"Status dos Imóveis\" (F8), ou gere a estrutura de "
                     "custos no cadastro do empreendimento."
                   : TnDPRevisao::NadaProposto();
    }

    void Gravar() override
    {
        TnClientDataSet &m = nClientDataSet;
        m.CheckBrowseMode();
        // The markings in memory are emptied and built again from the rows, so deleted rows
        // disappear and moved ones are not doubled.
        while (!dados.Marcacoes.empty())
            dados.RemoverMarcacao(&dados.Marcacoes.front());
        m.ForEach([&] {
            const int64_t planta = m["CODIGOPLANTA"].AsInteger();
            // Rows without a plan are the empty ones and are skipped. An unknown plan stops the
            // saving before the transaction begins, with nothing written.
            if (planta > 0
                && !dados.AdicionarMarcacao(planta, m["CODIGOIMOVEL"].AsInteger(), m["VALORX"].AsInteger(), m["VALORY"].AsInteger()))
                throw Exception(QString("O empreendimento não tem a planta %1.").arg(planta));
        });
        TnTransacao transacao;
        // Locks the development's record, so that a second person saving at the same time waits
        // here. The comparison below must come after it, or both could pass and the later one
        // would overwrite the other.
        ExecutarSQL("select CODIGOEMPREEND from EMPREENDIMENTO where CODIGOESCRIT = :ESCRIT and CODIGOEMPREEND = :EMPREEND with lock",
                    {dados.CodigoEscrit, dados.CodigoEmpreend});
        if (Marcacoes() != gravadas)
            throw Exception("Outra pessoa mudou as marcações deste empreendimento. Execute de novo.");
        dados.PersistirBanco();
        // Reads the state that was just written, so that saving again from the same form is not
        // taken for another person's change.
        gravadas = Marcacoes();
        transacao.Commit();
        SetTemAlteracao(false);
        Msg(ntMsgConfirmacao, QString("Marcações gravadas: %1.").arg(dados.Marcacoes.size()));
    }

private:
    QString Marcacoes() const
    {
        // The fixed order matters because the snapshots are compared as text: the same markings in
        // another order would look like a change.
        return Retrato(*ExecutarSQL(
            "select * from EMPREENDIMENTOPLANTAMARCACAO where CODIGOESCRIT = :ESCRIT and CODIGOEMPREEND = :EMPREEND order by 3, 4",
            {dados.CodigoEscrit, dados.CodigoEmpreend}));
    }

    // Filled by Propor, which therefore has to run before the plan can be shown or markings saved.
    TnDadosPlantasEmpreendimento dados;
    QString gravadas; ///< the markings, as they were read
};
N_CLASSE(TnIncDPSituacaoImoveisEmpreend);

}
