using Release;

// Creates the packages for players in the folder "release", for all systems or only for those given as arguments.
// Run this in the repository's root folder.
string[] systems = args is [] ? ["linux-x64", "win-x64", "osx-arm64", "osx-x64"] : args;
if (systems.FirstOrDefault(static system => Package.FindWriter(system) == null) is { } unknownSystem)
{
    Console.Error.WriteLine($"Unknown system '{unknownSystem}'. Use a runtime identifier such as linux-x64, win-x64 or osx-arm64");
    return 2;
}
Directory.CreateDirectory("release");
foreach (var system in systems)
{
    if (Publisher.Publish(system) is not { } programs) return 1;
    foreach (var path in Package.FindWriter(system)!(programs, system)) Console.WriteLine($"{path}: {new FileInfo(path).Length / 1e6:F0} MB");
}
foreach (var message in PackageAudit.Check()) Console.WriteLine(message);
return 0;
