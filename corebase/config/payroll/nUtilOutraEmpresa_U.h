#pragma once
#include <QString>

namespace nUtilOutraEmpresa_U {

/// Payroll knows those whom a company works for, or buys from, as "other companies". This makes one of a person.
class TnOutraEmpresa {
public:
    /// Movement "A" links other companies as kind 3, any other as kind 2.
    TnOutraEmpresa(int64_t codigoEmpresa, const QString &movimento) : empresa(codigoEmpresa), movimento(movimento) {}

    /// Adds what is missing of the other company and of its link to the company. 0 when there is no such person.
    int64_t BuscarOuInserirOutraEmpresa(int64_t codigoPessoa);
    /// Whether the link is there. On request the other company is added, but never the link.
    bool PossuiCadastroOutraEmpEmp(int64_t codigoPessoa, bool inserir);
    /// The one with the federal number of the person that ControlePessoa() found last; 0 when there is none.
    static int64_t BuscarCodigoOutraEmpresa();

private:
    static int64_t InserirOutraEmpresa();
    void InserirOutraEmpEmp(int64_t codigo) const;
    bool Ligada(int64_t codigo) const;

    int64_t empresa;
    QString movimento;
};

}
