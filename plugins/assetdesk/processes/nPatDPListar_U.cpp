#include "nDMPowerParamGrid.h"
#include "nPatFactoryAuditoria.h"
#include "nPatListagens.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nutilCFGPat_U.h"

using namespace nPatFactoryAuditoria;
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
        MostrarColunas({});
        nDBGrid.OnDblClick = [this] {
            if (const TField &achado = nClientDataSet["ACHADO"]; !achado.IsNull())
                achados.at(size_t(achado.AsInteger()))->OpenDataModule();
        };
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
        nClientDataSet.First();
    }

private:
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
    enum TnLivro { Fiscal, Societario, Justo };

    QString Lista(const char *parametro) const { return Param(parametro).AsString(); }

    TnListagem Listar(TnQual qual) const
    {
        const TDateTime de = Param("pDe").AsDate(), ate = Param("pAte").AsDate();
        const QString empresa = Lista("pCodigoEmpresa"), estabs = Lista("pEstabs"), contas = Lista("pContas");
        const QString centros = Lista("pCentros"), locais = Lista("pLocais");
        const int64_t numero = Param("pNumero").AsInteger();
        const auto livro = TnLivro(Param("pLivro").AsInteger());
        const int tipo = livro == Justo ? ntcfValorJusto : ntcfContabil;
        const bool porConta = Param("pRelacionarConta").AsBoolean();
        switch (qual) {
        case Documentos: return ListaDocumentoFisBensAtivosPeriodo(ate, empresa, estabs, contas, centros, locais, numero);
        case Depreciados:
            return std::array{ListaBensTotalmenteDepreciadosFiscal, ListaBensTotalmenteDepreciadosSocietario,
                              ListaBensTotalmenteDepreciadosJusto}
                .at(livro)(de, ate, empresa, estabs, contas);
        case PorConta: return ListaEncargosContabeisPeriodo(ate, empresa, estabs, contas, tipo, livro);
        case PorCentro: return ListaEncargosCentrosPeriodo(ate, empresa, estabs, centros, tipo, livro, porConta);
        case PorLocal: return ListaEncargosLocaisPeriodo(ate, empresa, estabs, locais, tipo, livro, porConta);
        case Comparativo: return ListarEncargosComparativos(empresa, estabs, contas, ate, numero);
        case ComparativoDoPeriodo: return ListarEncargoComparativoDepreciacao(empresa, estabs, contas, de, ate, Lista("pNumero"));
        default: return ListaBensAtivosPeriodo(ate, empresa, estabs, contas, centros, locais, numero);
        }
    }

    void MostrarColunas(const QStringList &nomes)
    {
        for (int i = 0; i < nClientDataSet.FieldCount(); ++i) {
            TField &campo = nClientDataSet.Fields(i);
            campo.Visible = campo.Definicao.Visible = nomes.contains(campo.FieldName, Qt::CaseInsensitive);
            nClientDataSet.AvisarConfiguracao(campo);
        }
    }

    void Mostrar(TnClientDataSet &listagem)
    {
        QStringList nomes;
        for (int i = 0; i < listagem.FieldCount(); ++i)
            nomes << listagem.Fields(i).FieldName;
        nClientDataSet["VALOR"].DisplayLabel = nomes.contains("SALDO") ? "Movimento do Mês" : "Valor";
        MostrarColunas(nomes);
        CopyDataCDS(listagem, nClientDataSet);
    }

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
        configuracao.SetCodigoEmpresa(empresa);
        std::vector auditores{AuditorContasContabeisEncargo(empresa), AuditorContasPorBem(empresa), AuditorSaldoAnterior(empresa),
                              AuditorDocumentosFiscaisCompra(empresa)};
        if (configuracao.UtilizaCentroCusto)
            auditores.push_back(AuditorValoresAlocadosCentroCusto(empresa));
        if (configuracao.UtilizaLocalFisico)
            auditores.push_back(AuditorValoresAlocadosLocalFisico(empresa));

        MostrarColunas({"AUDITORIA", "INCONSISTENCIA"});
        achados.clear();
        for (const TnAuditor &auditor : auditores)
            for (const auto &achado : auditor->ExecutarAuditoria()) {
                Incluir({"ACHADO", "AUDITORIA", "INCONSISTENCIA"},
                        {achados.size(), auditor->DescrisaoAuditor(), achado->DescrisaoAuditoria()});
                achados.push_back(achado);
            }
    }

    std::vector<std::shared_ptr<IItemAuditoria>> achados;
};
N_CLASSE(TnPatDPListar);

}
