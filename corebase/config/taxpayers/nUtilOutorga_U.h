#pragma once
#include "nAoGravarTabela.h"
#include "nDateTime.h"
#include "nNomesValores.h"
#include <unordered_map>
#include <vector>

namespace nUtilOutorga_U {

/// What a power of attorney is for.
enum TGrupoOutorga : int {
    goNenhum = 0,
    goDesligamento = 1,
    goEspecial = 2,
    goPreliminar = 3,
    goRotinas = 4,
    goExclusao = 5,
    goSST = 6,
    goEFDReinf = 7,
    goImportacaoNFeCTe = 8,
    goSimplesNacional = 9,
};
inline constexpr TnNomeValor GRUPOOUTORGA_STR[] = {
    {u"Desligamento", goDesligamento},
    {u"Especial", goEspecial},
    {u"Preliminar", goPreliminar},
    {u"Rotinas", goRotinas},
    {u"Exclusão", goExclusao},
    {u"SST", goSST},
    {u"EFD-Reinf", goEFDReinf},
    {u"NF-e/CT-e Importação", goImportacaoNFeCTe},
    {u"Simples Nacional", goSimplesNacional},
};
using TGruposOutorga = std::vector<TGrupoOutorga>;

/// Somebody who may act for a company for a time, with a certificate of his or her own.
struct TnOutorgado {
    int64_t CodigoOutorgado = 0;
    QString NomeOutorgado;
    int TipoInscricao = 0;
    QString InscricaoFederal;
    TDateTime InicioVigencia, FinalVigencia; ///< both days count
    TGruposOutorga Grupos;
    QString CertificadoDigital; ///< its serial number
    TDateTime CertificadoVencimento;
};

/// The grantees of the companies: nUtilOutorga(empresa).CarregarOutorgado({goEFDReinf}, data). No date means today. Those
/// that are handed out hold until LimparEmpresa(), or until a company is set after a grant or a grantee was saved.
class TnUtilOutorga {
public:
    int64_t CodigoEmpresa() const { return empresa; }
    /// Reads its grants unless they are here. The questions read nothing.
    void SetCodigoEmpresa(int64_t codigo);
    /// Forgets those of a company; of all with 0.
    void LimparEmpresa(int64_t codigo);

    /// For the first of the groups that has any, the one with the lowest code. Nothing when none is in force.
    const TnOutorgado *CarregarOutorgado(const TGruposOutorga &grupos, TDateTime data = {}) const;
    bool EventoTemOutorgadoVigente(const TGruposOutorga &grupos, TDateTime data = {}) const { return CarregarOutorgado(grupos, data); }
    /// Raises when none is in force.
    const TnOutorgado &Outorgado(const TGruposOutorga &grupos, TDateTime data = {}) const;
    /// When all of the company's grants have ended, the last day of the last one is asked for instead.
    bool GerarEventoOutorgadoConsiderandoUltimaVigenciaVencida(const TGruposOutorga &grupos, TDateTime data = {}) const;

private:
    const std::vector<TnOutorgado> &DaEmpresa() const;

    int64_t empresa = 0;
    int64_t lida = 0; ///< the company read last; one without grants isn't kept longer
    std::unordered_map<int64_t, std::vector<TnOutorgado>> outorgados;
    bool alterados = false;
    TnAoGravarTabela aoGravar{{"OUTORGADO", "CERTIFICADOOUTORGA"}, [this] { alterados = true; }};
};

/// On any day, each group has one grantee at most: why a grant can't be stored beside the company's others; empty when it can.
QString ConflitoDeOutorga(int64_t empresa, int64_t certificado, TDateTime inicio, TDateTime final, const QString &grupos);

TnUtilOutorga &nUtilOutorga();
TnUtilOutorga &nUtilOutorga(int64_t codigoEmpresa);

}
