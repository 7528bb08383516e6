#pragma once
#include <QString>

// A client who keys on the Vyk portal sees only those rows of the payroll's registries that the chosen company uses.
namespace nFpaFiltrosVyk {

/// The codes of one registry.
class TnCodigosDaEmpresa {
protected:
    explicit TnCodigosDaEmpresa(const char *coluna) : coluna(coluna) {}
    /// From a table of links (alias E) with a further condition.
    void Carregar(const char *tabela, const char *condicao);
    void CarregarSQL(const QString &sql);
    /// The filter with the condition on t_t; a company without codes adds none.
    QString Restringir(const QString &filtro) const;

    const char *coluna;
    QString codigos; ///< "1;3;7"
};

// Tn<nome> has PegarFiltro(filtro), and its two steps CarregarSql<nome>() and Pegar<nome>().
#define FILTRO(nome, tabela, coluna, condicao) \
    struct Tn##nome : TnCodigosDaEmpresa { \
        Tn##nome() : TnCodigosDaEmpresa(coluna) {} \
        void CarregarSql##nome() { Carregar(tabela, condicao); } \
        QString Pegar##nome() const { return codigos; } \
        QString PegarFiltro(const QString &filtro) { return CarregarSql##nome(), Restringir(filtro); } \
    }
FILTRO(CargoEmpresa, "CargoEmpresa", "CodigoCargo", "E.Status = 1");
FILTRO(FuncaoEmpresa, "FuncaoEmpresa", "CodigoFuncao", "E.Status = 1");
FILTRO(EventoEmpresa, "EventoEmp", "CodigoEvento", "E.Status = 1");
FILTRO(EscalaEmpresa, "EscalaEmpresa", "CodigoEscala",
       "not exists (select 1 from EscalaDetalhe D join HorarioEmpresa H on H.CodigoHorario = D.CodigoHorario "
       "where D.CodigoEscala = E.CodigoEscala and H.CodigoEmpresa = E.CodigoEmpresa and H.Status <> 1)");
FILTRO(EstabilEmpresa, "EstabilidadeEmpresa", "CodigoEstabil", "");
FILTRO(QualifEmpresa, "QualificacaoEmpresa", "CodigoQualif", "");
FILTRO(SindicatoEmpresa, "SindicatoEmpresa", "CodigoSind", "");
FILTRO(TipoContratoEmpresa, "TipoContratoEmpresa", "CodigoTipoContr", "");
FILTRO(ConselhoProfisEmpresa, "ConselhoProfisEmpresa", "CodigoConselho", "");
FILTRO(TipoLogradouroEmpresa, "TipoLogradouroEmpresa", "CodigoTipoLograd", "");
FILTRO(OrgaoEmissorRGEmpresa, "OrgaoEmissorEmpresa", "CodigoOrgaoEmissor", "");
#undef FILTRO

/// The contracts whose latest workplace is one of the listed establishments.
struct TnFuncionarioFilial : TnCodigosDaEmpresa {
    TnFuncionarioFilial() : TnCodigosDaEmpresa("CodigoFuncContr") {}
    void CarregarSqlFuncionarioFilial(const QString &estabs);
    QString PegarFuncionarioFilial() const { return codigos; }
    QString PegarFiltro(const QString &filtro, const QString &estabs) { return CarregarSqlFuncionarioFilial(estabs), Restringir(filtro); }
};

}
