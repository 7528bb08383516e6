/*
 * Runs one of ten asset listings, chosen by a number, and shows it in a single shared grid. Eight
 * of them come ready from the services as data sets whose columns decide what is visible; credits
 * and audit findings are added row by row. The chosen group, with the details picked in a dialog,
 * then removes assets from the rows already loaded. Audit findings also stay in memory, so that a
 * double click can open the record concerned.
 */
#include "nDMPowerParamGrid.h"
#include "nFrmDlgScrollBox.h"
#include "nPatControleDetalheGrupo_U.h"
#include "nPatFactoryAuditoria.h"
#include "nPatListagens.h"
#include "nPatSfuncoes_U.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nutilCFGPat_U.h"
#include <set>

using namespace nPatFactoryAuditoria;
using nPatControleDetalheGrupo_U::TControleDetalheGrupo;
using namespace nPatServicos::TnPatServicos;
using namespace nPatServicosDACON::TnPatServicosDACON;
using namespace nPatServicosEncargo::TnPatServicosEncargo;

namespace nPatDPListar_U {

/// The grid declares the columns of all listings, and shows those that the chosen one has.
class TnPatDPListar : public TnDMPowerParamGrid {
public:
    void DataModuleCreate() override
    {
        TnDMPowerParamGrid::DataModuleCreate();
        // No column is visible until a listing has run.
        MostrarColunas({});
        nDBGrid.OnDblClick = [this] {
            // ACHADO holds the position of the finding in achados. It is null in rows that didn't
            // come from the audit, where a double click does nothing.
            if (const TField &achado = nClientDataSet["ACHADO"]; !achado.IsNull())
                achados.at(size_t(achado.AsInteger()))->OpenDataModule();
        };
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamGrid::DepoisConfigurar(form);
        form.CriarToolButton("Detalhes do Grupo", "Só os bens que têm certos valores nos detalhes do seu grupo", "F6",
                             [this] { EscolherDetalhes(); });
    }

    void npqPowerParamParamChange(TnpqParamItem item) override
    {
        // Details belong to one group, so another group discards them. Setting the same group
        // again keeps them.
        if (&item.Campo == &Campo("pGrupo") && item.AsInteger() != grupoDosDetalhes)
            SetDetalhes({}, {});
    }

    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        EmptyDataSetCDS(nClientDataSet);
        const auto qual = TnQual(Param("pListagem").AsInteger());
        if (qual == Creditos)
            ListarCreditos();
        else if (qual == Inconsistencias)
            Auditar();
        else
            Mostrar(*Listar(qual));
        // Runs after the rows are loaded, because it deletes from the grid and reads the
        // visibility that the listing has just set.
        FiltrarGrupo();
        nClientDataSet.First();
    }

private:
    // The numbers are the values of pListagem, which Executar casts directly: the order is part of
    // the parameter's meaning, and a new listing belongs at the end.
    enum TnQual {
        Ativos = 1,
        Documentos,
        Depreciados,
        PorConta,
        PorCentro,
        PorLocal,
        Comparativo,
        ComparativoDoPeriodo,
        Creditos,
        Inconsistencias
    };
    // The values of pLivro, counted from 0. Listar also uses them as positions in an array, so
    // both orders must agree.
    enum TnLivro { Fiscal, Societario, Justo };

    void EscolherDetalhes()
    {
        const int64_t grupo = Param("pGrupo").AsInteger();
        TnFrmDlgScrollBox dialogo("Detalhes do Grupo");
        dialogo.Texto = "Só os bens que têm exatamente estes valores. Em branco, qualquer um:";
        TControleDetalheGrupo::AdicionarParams(dialogo, grupo);
        // Without a group, or with one that has no details, no fields were added and there is
        // nothing to ask.
        if (dialogo.GetCount() == 0)
            throw EnParam("pGrupo", "Informe um grupo que tenha detalhes.");
        // Puts the earlier choice back into the fields, so that the dialog can be used to correct
        // it.
        for (const auto &[nome, valor] : detalhes)
            dialogo.Param(nome) = valor;
        if (!dialogo.ShowModal())
            return;
        std::map<QString, Variant> escolhidos;
        QStringList textos;
        // A blank field sets no condition, so it is left out. When all are blank, the choice
        // becomes empty and the whole group is listed.
        for (int i = 0; i < dialogo.GetCount(); ++i)
            if (const TnpqParamItem item = dialogo.GetParams(i); !Trim(item.AsString()).isEmpty()) {
                // Kept under the alias, by which the dialog finds its field again and the filter
                // names the detail.
                escolhidos[item.Alias()] = item.Campo.AsVariant();
                textos << item.Campo.DisplayLabel + ": " + item.AsString();
            }
        SetDetalhes(escolhidos, textos.join("; "));
    }

    void SetDetalhes(const std::map<QString, Variant> &escolhidos, const QString &texto)
    {
        detalhes = escolhidos;
        // Remembers for which group the details were chosen, so that npqPowerParamParamChange can
        // tell a real change of group.
        grupoDosDetalhes = Param("pGrupo").AsInteger();
        // The choice can change while no form is open; then there is nowhere to note it.
        if (Form())
            Form()->Anotar("pGrupo", texto);
    }

    /// Leaves the assets of the chosen group that have the chosen details.
    void FiltrarGrupo()
    {
        if (Campo("pGrupo").IsNull() || !nClientDataSet["CODIGOBEM"].Visible) // some listings are of accounts
            return;
        QStringList filtro;
        // Each detail becomes name:value, and they are joined with a bar: A with 1 and B with 2
        // give "A:1|B:2". Without details the group alone decides.
        for (const auto &[nome, valor] : detalhes)
            filtro << nome + ':' + valor.AsString();
        const auto linhas = ExecutarSQL("select P.CODIGOBEM from PATBEM P where P.CODIGOEMPRESA = :EMPRESA and P.CODIGOGRUPO = :GRUPO "
                                        "group by P.CODIGOBEM"
                                            + nPatSfuncoes_U::MontarHavingGrupo(filtro.join('|'), "P.CODIGOBEM"),
                                        {Param("pCodigoEmpresa").AsInteger(), Param("pGrupo").AsInteger()});
        // The codes are collected once, so that each row of the grid needs a lookup in memory and
        // not a query of its own.
        std::set<int64_t> doGrupo;
        for (; !linhas->Eof(); linhas->Next())
            doGrupo.insert(linhas->Fields(0).AsInteger());
        // Deleting brings the following row into place, so the loop steps on only after a row that
        // stays. Stepping after a deletion too would skip rows.
        for (nClientDataSet.First(); !nClientDataSet.Eof();)
            doGrupo.contains(nClientDataSet["CODIGOBEM"].AsInteger()) ? nClientDataSet.Next() : nClientDataSet.Delete();
    }

    QString Lista(const char *parametro) const { return Param(parametro).AsString(); }

    // Reads the parameters once and hands each listing those that it takes. Credits and
    // inconsistencies don't come here: Executar sends them elsewhere.
    TnListagem Listar(TnQual qual) const
    {
        const TDateTime de = Param("pDe").AsDate(), ate = Param("pAte").AsDate();
        const QString empresa = Lista("pCodigoEmpresa"), estabs = Lista("pEstabs"), contas = Lista("pContas");
        const QString centros = Lista("pCentros"), locais = Lista("pLocais");
        const int64_t numero = Param("pNumero").AsInteger();
        const auto livro = TnLivro(Param("pLivro").AsInteger());
        // Fiscal and Societario share one type of configuration, and the listings by account,
        // centre and place get livro as well to tell them apart.
        const int tipo = livro == Justo ? ntcfValorJusto : ntcfContabil;
        const bool porConta = Param("pRelacionarConta").AsBoolean();
        switch (qual) {
        case Documentos: return ListaDocumentoFisBensAtivosPeriodo(ate, empresa, estabs, contas, centros, locais, numero);
        case Depreciados:
            // The position is the book: pLivro 1 picks the Societario function. A value outside 0
            // to 2 makes at() throw.
            return std::array{ListaBensTotalmenteDepreciadosFiscal, ListaBensTotalmenteDepreciadosSocietario,
                              ListaBensTotalmenteDepreciadosJusto}
                .at(livro)(de, ate, empresa, estabs, contas);
        case PorConta: return ListaEncargosContabeisPeriodo(ate, empresa, estabs, contas, tipo, livro);
        case PorCentro: return ListaEncargosCentrosPeriodo(ate, empresa, estabs, centros, tipo, livro, porConta);
        case PorLocal: return ListaEncargosLocaisPeriodo(ate, empresa, estabs, locais, tipo, livro, porConta);
        case Comparativo: return ListarEncargosComparativos(empresa, estabs, contas, ate, numero);
        // This listing takes pNumero as text, while the others that use it take the integer.
        case ComparativoDoPeriodo: return ListarEncargoComparativoDepreciacao(empresa, estabs, contas, de, ate, Lista("pNumero"));
        // Serves Ativos, and also any number without a case of its own.
        default: return ListaBensAtivosPeriodo(ate, empresa, estabs, contas, centros, locais, numero);
        }
    }

    void MostrarColunas(const QStringList &nomes)
    {
        for (int i = 0; i < nClientDataSet.FieldCount(); ++i) {
            TField &campo = nClientDataSet.Fields(i);
            // Columns missing from the list are hidden again, so nothing stays visible from the
            // listing before. The case of the names doesn't matter.
            campo.Visible = campo.Definicao.Visible = nomes.contains(campo.FieldName, Qt::CaseInsensitive);
            nClientDataSet.AvisarConfiguracao(campo);
        }
    }

    void Mostrar(TnClientDataSet &listagem)
    {
        QStringList nomes;
        for (int i = 0; i < listagem.FieldCount(); ++i)
            nomes << listagem.Fields(i).FieldName;
        // VALOR serves several listings, so its title is set on each run: with a SALDO column
        // beside it, it is the movement of the month.
        nClientDataSet["VALOR"].DisplayLabel = nomes.contains("SALDO") ? "Movimento do Mês" : "Valor";
        MostrarColunas(nomes);
        CopyDataCDS(listagem, nClientDataSet);
    }

    // Columns and values are paired by position, so both lists must have the same order and there
    // must be a column for each value.
    void Incluir(const QStringList &colunas, const VariantList &valores)
    {
        TnEdicao linha(nClientDataSet, TnEdicao::Nova);
        for (size_t i = 0; i < valores.size(); ++i)
            nClientDataSet[colunas[qsizetype(i)]] = valores[i];
        linha.Post();
    }

    void ListarCreditos()
    {
        const QStringList colunas{"CODIGOBEM",   "DESCRISAO", "CODIGOESTAB", "CONTACTB",       "PARCELA",
                                  "QUOTAMENSAL", "VALORPIS",  "VALORCOFINS", "VALORAPROPRIADO"};
        // The same list decides what is visible and where Incluir puts each value; a change here
        // needs the same change in the values below.
        MostrarColunas(colunas);
        for (const auto &c : CreditosDaconPeriodo(Lista("pCodigoEmpresa"), Lista("pEstabs"), Param("pAte").AsDate(), Lista("pContas"), {},
                                                  {}, {}, {}, false))
            Incluir(colunas,
                    {c->Dacon->CodigoBem, c->Dacon->DescrisaoBem, c->CodigoEstab, c->ContaCtb, c->Parcela, c->QuotaMensal, c->CreditoPis,
                     c->CreditoCofins, c->ValorApropriado});
    }

    /// Cost centres and places only where the company uses them.
    void Auditar()
    {
        using namespace TnPatFactoryAuditoria;
        const int64_t empresa = Param("pCodigoEmpresa").AsInteger();
        auto &configuracao = nutilCFGPat_U::ControlePat();
        // The configuration object is shared, so the company must be set before its switches are
        // read.
        configuracao.SetCodigoEmpresa(empresa);
        std::vector auditores{AuditorContasContabeisEncargo(empresa), AuditorContasPorBem(empresa), AuditorSaldoAnterior(empresa),
                              AuditorDocumentosFiscaisCompra(empresa)};
        if (configuracao.UtilizaCentroCusto)
            auditores.push_back(AuditorValoresAlocadosCentroCusto(empresa));
        if (configuracao.UtilizaLocalFisico)
            auditores.push_back(AuditorValoresAlocadosLocalFisico(empresa));

        MostrarColunas({"AUDITORIA", "INCONSISTENCIA"});
        // Findings of an earlier run must go, because the positions written to the new rows start
        // again at 0.
        achados.clear();
        for (const TnAuditor &auditor : auditores)
            for (const auto &achado : auditor->ExecutarAuditoria()) {
                // The size before push_back is the position that the finding is about to get: 0
                // for the first, 1 for the second. Adding it to the vector first would make each
                // row open the next finding. ACHADO itself stays hidden.
                Incluir({"ACHADO", "AUDITORIA", "INCONSISTENCIA"},
                        {achados.size(), auditor->DescrisaoAuditor(), achado->DescrisaoAuditoria()});
                achados.push_back(achado);
            }
    }

    // Holds the findings of the last audit alive for the double click; the grid has only their
    // positions.
    std::vector<std::shared_ptr<IItemAuditoria>> achados;
    std::map<QString, Variant> detalhes; ///< by the names of their parameters
    // The group to which detalhes belong, 0 while none has been chosen.
    int64_t grupoDosDetalhes = 0;
};
N_CLASSE(TnPatDPListar);

}
