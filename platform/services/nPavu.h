#pragma once
#include "nDateTime.h"
#include "nTipos.h"
#include <QStringList>
#include <map>
#include <vector>

/// What the workspace's robot is told of a file, by name: "Usuario", "CodigoEmpresa" …
using TnAtributos = std::map<QString, QString>;

/// The workspace, whose robot files what it finds in a folder. It is off until the settings name that: [Pavu] Pasta.
struct TnPavuUtils {
    static bool Ativo() { return !GetRoboConf()[1].isEmpty(); }
    /// The robot's name, and its folder with the separator at the end.
    static QStringList GetRoboConf();
    /// In the robot's folder, beside the place that the file gets there.
    static QString CaminhoArquivoAtribs(const QString &arquivo);
    static void RegistrarJsonAtribs(const QString &arquivo, const TnAtributos &atributos);
};

struct TnMensagemRobo {
    /// What a person is told after a document of this kind went to the robot.
    static std::vector<std::pair<TnTipoMensagem, QString>> MontarAvisoEnvioRobo(const QString &documento);
};

/// Files for the document portal. Lists are joined by SeparadorPelvo.
struct TnEnvioPelvo {
    QString Empresas, Titulo, TipoDado, Arquivos;
    TDateTime Data;
    QString TipoEnvio;
};
inline constexpr char SeparadorPelvo[] = "{__Separador__}";
/// Raises when they weren't taken, and while the settings name no portal: [Enderecos] Pelvo.
void EnviarPelvo(const TnEnvioPelvo &envio);
