/*
 * Sets which event structures make up each part of a provision and splits a paid vacation amount
 * over its months. The constructors build the longer lists out of the shorter ones. The setters of
 * the vacation class go through Parte, which keeps the rest of each kind of amount in a member
 * from one call to the next.
 */
#include "DadosProvisao_U.h"

namespace DadosProvisao_U {

QString TDadosProvisao::EstrutsDoSalario() const
{
    return QStringList{EstrutsSalBase, EstrutsMediaValVar, EstrutsMediaHoraExtra, EstrutsAdicional}.join(u';');
}

TDadosProvisao13::TDadosProvisao13()
{
    EstrutsSalBase = "04.02.01";
    EstrutsMediaValVar = "04.02.07";
    EstrutsMediaHoraExtra = "04.02.08;04.02.09";
    EstrutsAdicional = "04.02.11;04.02.13";
    // EstrutsDoSalario reads the four lists above, so they must be set first.
    EstrutsSalarioNormal = EstrutsDoSalario() + ";04.03.01.01";
    EstrutsSalarioResc = EstrutsSalarioNormal + ";05.12.01;05.12.07;05.12.08;05.12.09;05.12.11;05.12.13";
    EstrutsFGTS = EstrutsAdiantFGTS = "98.01.04";
    EstrutsPIS = "98.04.03";
    EstrutsAdiant = "04.01.01;04.01.07;04.01.08;04.01.09;04.01.11;04.01.13";
    EstrutsIndeniz = "05.13.01;05.13.07;05.13.08;05.13.09;05.13.11;05.13.13";
    EstrutsIndenizFGTS = "98.01.06;98.01.14";
    EstrutsFGTSResc = "98.01.04;98.01.05;98.01.11;98.01.13";
}

TDadosProvisaoFerias::TDadosProvisaoFerias()
{
    EstrutsSalBase = "03.01.01;03.01.02;03.02.01;03.02.02";
    EstrutsMediaValVar = "03.01.07;03.02.07";
    EstrutsMediaHoraExtra = "03.01.08;03.01.09;03.02.08;03.02.09";
    EstrutsAdicional = "03.01.11;03.01.13;03.02.11;03.02.13";
    EstrutsSalarioNormal = EstrutsDoSalario();
    EstrutsSalarioResc = EstrutsSalarioNormal
        + ";05.10.01;05.10.02;05.10.07;05.10.08;05.10.09;05.10.11;05.10.13;"
          "05.11.01;05.11.02;05.11.07;05.11.08;05.11.09;05.11.11;05.11.13;"
          "05.20.01;05.20.02;05.20.07;05.20.08;05.20.09;05.20.11;05.20.13";
    EstrutsFGTS = "98.01.03;98.01.12";
    EstrutsPIS = "98.04.02";
    EstrutsUmTerc = "03.01.50;03.02.50";
    EstrutsUmTercResc = EstrutsUmTerc + ";05.10.50;05.11.50;05.20.50";
    EstrutsBaseINSSEmpFerias = "99.02.01.03.004";
}

double TDadosProvisaoFerias::Parte(double valor, TnCentavos &restante, double (*emCentavos)(double, int)) const
{
    if (PegarValorMensalPelaFeriasEvDcto)
        return valor;
    if (AtualizarTotais)
        restante = valor;
    const double parte = emCentavos(Dividir(valor, TotalDiasFeriasNoMes) * DiasFeriasNoMes, 2);
    restante -= parte;
    // For 1000.00 over three months of 10 days out of 30, the calls give 333.33 and 333.33, and
    // the last one 333.33 plus the 0.01 still left. Each call takes its share off restante, so a
    // month must not be set twice.
    return FecharTotais ? parte + restante : parte;
}

}
