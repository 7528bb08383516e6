#pragma once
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
