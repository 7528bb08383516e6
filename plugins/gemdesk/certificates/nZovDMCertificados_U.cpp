/*
 * Holds the data modules for digital certificates: a list read from the certificate store, the
 * certificate chosen for an establishment, and the certificates that receive powers of attorney.
 * The list is filled in memory by Carregar, on opening, on refresh and after a file is added. The
 * other two rely on the base class for editing and add checks before saving or deleting.
 * Duplicating a certificate is handed over to a batch module, created by its class name.
 */
#include "nCertificadoDigitalUtil_U.h"
#include "nCertificadoStore.h"
#include "nConfirma.h"
#include "nDireitoModulo.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nUtilDB.h"

namespace nZovDMCertificados_U {
using namespace nCertificadoDigitalUtil_U;

/// The user's certificates that haven't expired.
class TnZovDCCertificadoDigital : public TnDMClientDataSet {
public:
    // The rows come from Carregar, so refreshing means filling them again. A closed data set is
    // left alone, because opening it fills it through nClientDataSetAfterOpen.
    void Refresh() override
    {
        if (nClientDataSet.Active())
            Carregar();
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        const auto adicionar = [this] {
            if (TnCertificadoStore().PedirArquivo())
                Refresh();
        };
        form.CriarToolButton("Adicionar Certificado", "Adicionar um arquivo PFX ou PEM", "F6", adicionar, "novo");
    }
    void DataModuleDestroy() override
    {
        // The utility that Carregar uses is released before the base class takes the module down.
        ControleCertificadoDigitalUtilDestroy();
        TnDMClientDataSet::DataModuleDestroy();
    }

protected:
    void nClientDataSetAfterOpen() override
    {
        TnDMClientDataSet::nClientDataSetAfterOpen();
        Carregar();
    }

private:
    void Carregar()
    {
        // Emptied first, or a second load would repeat the rows.
        nClientDataSet.EmptyDataSet();
        TnCertificadoDigitalUtil &util = ControleCertificadoDigitalUtil();
        int posicao = 0;
        for (const ICertificate2 &certificado : util.CarregarCertificados()) {
            // Counted before the expired ones are skipped, so the number is the place in the whole
            // list from CarregarCertificados. If the second of three has expired, the rows get 1
            // and 3.
            ++posicao;
            // Date() has no time of day, so a certificate that ends today at midnight is already
            // out, and one that ends today at 15:00 is still listed.
            if (Date() >= certificado.ValidToDate)
                continue;
            // The Pegar calls below take no certificate and answer for the one set here, so this
            // must come before them.
            util.SetCertificado(certificado);
            nClientDataSet.AppendRecord({posicao, util.PegarInscricaoFederalCertificado().left(18),
                                         util.PegarNomeEmpresaCertificado().left(100), certificado.ValidFromDate, certificado.ValidToDate,
                                         certificado.SerialNumber, certificado.SubjectName});
        }
        nClientDataSet.First();
    }
};

/// Which certificate an establishment uses, by its subject.
class TnZovDMEstabCertificadoDigital : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        // The row is the establishment itself.
        ConfigurarActionForm({nActFInserir, nActFExcluir}, false);
        form.CriarToolButton("Duplicar Certificado", "Duplica Configurações do Certificado", "Ctrl+P", [this] { Duplicar(); });
    }
    void ValidarDado() override
    {
        // Empty is accepted and means no certificate. Otherwise the subject must begin with
        // exactly "CN=": "CN=ACME" passes, "cn=ACME" does not.
        if (const QString certificado = Campo("CERTIFICADO").AsString(); !certificado.isEmpty() && !certificado.startsWith("CN="))
            throw Exception("Certificado Digital não é valido..");
        TnDMClientDataSet::ValidarDado();
    }

private:
    void Duplicar()
    {
        ExigirDireitoEm(*this, ndAlterar);
        // The batch reads the certificate of the origin from the ESTAB table, so what is being
        // edited has to be written first. If it isn't saved, nothing is opened.
        if (!Form()->Gravar())
            return;
        const auto lote = ExigirDMNovo<TnDMPowerParam>("TnZovDPDuplicaEstabCertificadoDigitalLote");
        lote->CriarForm();
        lote->Param("pCodigoEmpresaOrigem") = Campo("CODIGOEMPRESA").AsVariant();
        lote->Param("pCodigoEstabOrigem") = Campo("CODIGOESTAB").AsVariant();
        // The origin is this row, and the destination starts empty for the user to fill in.
        lote->Param("pCodigoEmpresaDestino") = Variant();
        lote->Param("pCodigoEstabDestino") = Variant();
        ShowModal(*lote);
        Refresh();
    }
};

/// The certificates of those to whom companies grant their power of attorney.
class TnZovDMCertificadoOutorga : public TnDMClientDataSet {
public:
    TnReconcileAction DoReconcileError(TnDelta &linha, const std::exception &erro) override
    {
        // Just the violation of a unique index gets the friendlier message. Other errors keep the
        // treatment of the base class.
        if (ErroBanco(erro) != EDatabaseError::IndiceUnico)
            return TnDMClientDataSet::DoReconcileError(linha, erro);
        MsgReconcileError = "Outorga já cadastrada para este CPF/CNPJ!";
        return raAbort;
    }

protected:
    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        const int64_t outorgas =
            PegarQtdRegistro("OUTORGADO", "CODIGOCERTIFICADOOUTORGA = :CERTIFICADO", {Campo("CODIGOCERTIFICADOOUTORGA").AsVariant()});
        // The question is asked when there are grants to lose and PodeConfigurarVisual() holds;
        // otherwise the deletion goes on without it. Refusing calls Abort, which stops the
        // deletion before the row is touched.
        if (outorgas > 0 && PodeConfigurarVisual()
            && !ConfirmaSemVolta(
                QString("Com este certificado vão as outorgas de %1 empresa(s). Um certificado renovado se informa neste mesmo "
                        "registro, que as mantém.\r\nExcluir o certificado e as outorgas?")
                    .arg(outorgas)))
            Abort();
    }
};

N_CLASSE(TnZovDCCertificadoDigital);
N_CLASSE(TnZovDMEstabCertificadoDigital);
N_CLASSE(TnZovDMCertificadoOutorga);

}
