#include "nDMClientDataSet.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilOutorga_U.h"

namespace nZovDMOutorgado_U {

/// A company's powers of attorney. On any day, each group of services has one grantee at most.
class TnZovDMOutorgado : public TnDMClientDataSet {
public:
    QStringList PegarRelatorios() const override { return {"nZovRROutorgado"}; }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        ValidarConflitoGrupos();
    }

protected:
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        nUtilOutorga_U::nUtilOutorga().LimparEmpresa(linha.NewValue("CODIGOEMPRESA").AsInteger());
    }

private:
    std::unique_ptr<TnClientDataSet> AbrirGruposVigencia() const
    {
        return ExecutarSQL("select CO.INSCRFEDERAL, O.GRUPOS from OUTORGADO O "
                           "join CERTIFICADOOUTORGA CO on CO.CODIGOCERTIFICADOOUTORGA = O.CODIGOCERTIFICADOOUTORGA "
                           "where O.CODIGOEMPRESA = :EMPRESA and O.CODIGOCERTIFICADOOUTORGA <> :CERTIFICADO "
                           "and O.FINALVIGENCIA >= :INICIO and O.INICIOVIGENCIA <= :FIM",
                           {Campo("CODIGOEMPRESA").AsInteger(), Campo("CODIGOCERTIFICADOOUTORGA").AsInteger(),
                            Campo("INICIOVIGENCIA").AsDateTime(), Campo("FINALVIGENCIA").AsDateTime()});
    }
    void ValidarConflitoGrupos() const
    {
        const QStringList grupos = SepararNomes(Campo("GRUPOS").AsString());
        for (const auto outras = AbrirGruposVigencia(); !outras->Eof(); outras->Next())
            for (const QString &grupo : SepararNomes((*outras)["GRUPOS"].AsString()))
                if (grupos.contains(grupo))
                    throw EnField(
                        "GRUPOS",
                        QString("O grupo \"%1\" já possui uma vigência cadastrada para o CPF/CNPJ %2 que causa conflito com a "
                                "vigência informada!")
                            .arg(NomeDoValor(nUtilOutorga_U::GRUPOOUTORGA_STR, VarToIntDef(grupo)), (*outras)["INSCRFEDERAL"].AsString()));
    }
};

N_CLASSE(TnZovDMOutorgado);

}
