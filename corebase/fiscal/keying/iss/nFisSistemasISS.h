#pragma once
#include "nTipos.h"
#include <QStringList>
#include <vector>

/// The municipal ISS systems whose fields come with the program.
namespace nFisSistemasISS {

/// The numbers are those of MUNICIPIO.SISTEMAISS.
enum TnSistema { Especifico = 3, EBARIS = 6, GissOnline = 7, IPM = 9, SISS = 18, DDS = 26, UltimoSistema = DDS };

/// The name that people read or, "curto", the stem of its layouts; empty for an unknown code.
QString NomeDoSistema(int64_t sistema, bool curto);

/// "PR0094"
QString ChaveDoMunicipio(const QString &estado, int64_t municipio);
/// The number of the system that only this municipality has; 0 for the others.
int64_t SistemaProprio(const QString &estado, int64_t municipio);
/// The municipality's own system counts as Especifico, any other as it is.
int64_t SistemaQueConta(const QString &estado, int64_t municipio, int64_t sistema);

enum TnConsulta { SemConsulta, Servicos, ServicosSemPonto, Municipios };
/// What a field does beside holding its value.
enum TnRegra { SemRegra, BotaoMunicipio, AtividadeDoEstab, PrestadorOptante, EscrituracaoDaSaida, EscrituracaoRetida, LancamentoRetido };

struct TnTipo {
    TnFieldType Tipo;
    int Tamanho = 0, Decimais = 0;
};

struct TnCampo {
    const char *Nome;
    TnTipo Tipo;
    const char *Label;
    const char *Em = nullptr; ///< the suffixes of the layouts that have it, "Sai;Ret"; nothing: all
    /// 1 to 9: the first version that asks for it. Without TipoServico it also says which services are offered.
    int Tag = 0;
    TnConsulta Consulta = SemConsulta;
    int TipoServico = 0; ///< SERVICOMUNICIPAL.TIPO; 1 to 9 mean the system's own code
    QStringList Lista;   ///< "label=code"
    const char *Padrao = nullptr, *Formato = nullptr, *Hint = nullptr;
    bool Requerido = false, Oculto = false;
    TnRegra Regra = SemRegra;
};

/// The fields of a layout such as "cdsBETHAEnt", in any letter case; none where there is no such layout. The suffixes are Ent,
/// Sai, EntRet (withheld entries) and Ret (the office's own invoices). The order is that of the stored values.
std::vector<TnCampo> CamposDoLayout(const QString &nome);

}
