using System.Globalization;
using Stagix;
using Varnolo.App;
using Varnolo.App.Startup;
using Varnolo.Languages;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Desktop;

/// <summary>The command-line options.</summary>
/// <param name="Data">The folder for the game's files.</param>
/// <param name="Seconds">The number of seconds after which the program quits by itself.</param>
/// <param name="Picture">The file for a screenshot that is taken before the program quits.</param>
/// <param name="Cloud">The file of a cloud that several games share, or null for the game's own cloud in the data folder.</param>
/// <param name="Server">The server that hosts the cloud, or null for a cloud on this machine.</param>
/// <param name="AsksTimeServers">Whether to get the time from public servers.</param>
/// <param name="Game">Options for developers and testers.</param>
sealed record Options(string Data, double? Seconds, string? Picture, string? Cloud, ServerAddress? Server, bool AsksTimeServers, GameOptions Game)
{
    private const string Usage =
        "Usage: Varnolo.Desktop [--data DIR] [--for SECONDS] [--picture FILE] [--cloud FILE] [--server URL[,URL]] [--time-servers on|off]"
        + " [--open MENU|POPUP] [--language CODE] [--trouble STEP=fail|hang|late]" + Testers.Usage;

    private static readonly Dictionary<string, string> ValueDescriptions = new()
    {
        ["--data"] = "a folder",
        ["--for"] = "a number of seconds",
        ["--picture"] = "a file",
        ["--cloud"] = "a file",
        ["--server"] = "addresses of servers",
        ["--time-servers"] = "on or off",
        ["--open"] = "the name of a menu or popup",
        ["--language"] = $"one of {string.Join(", ", Locale.All.Select(static locale => locale.Code))}",
        ["--trouble"] = "a step of the start and what happens to it",
    };

    /// <summary>Reads the command line. If an option is invalid, explains it on the console and returns null.</summary>
    public static Options? Parse(string[] args)
    {
        var options = new Options(
            DataFolder.Default("Varnolo"), Seconds: null, Picture: null, Cloud: null, Server: null, AsksTimeServers: true, Game: new GameOptions());
        var remaining = new Queue<string>(args);
        while (remaining.TryDequeue(out var name))
        {
            string? value = "";
            if (name != Testers.Flag) remaining.TryDequeue(out value);
            if (value == null || options.With(name, value) is not { } newOptions)
            {
                Console.Error.WriteLine(DescribeProblem(name, value));
                return null;
            }
            options = newOptions;
        }
        return options;
    }

    /// <summary>Returns these options with one of them changed, or null if that option is unknown or its value is invalid.</summary>
    private Options? With(string name, string value) => name switch
    {
        "--data" when value != "" => this with { Data = Path.GetFullPath(value) },
        "--for" when double.TryParse(value, CultureInfo.InvariantCulture, out var seconds) && seconds is >= 0 and < 1e6 => this with { Seconds = seconds },
        "--picture" when value != "" => this with { Picture = value },
        "--cloud" when value != "" => this with { Cloud = Path.GetFullPath(value) },
        "--server" when ServerAddress.Parse(value) is { } server => this with { Server = server },
        "--time-servers" when value is "on" or "off" => this with { AsksTimeServers = value == "on" },
        "--open" when GameOptions.ReadScreen(value) is { } screen => this with { Game = Game with { Screen = screen } },
        "--language" when Locale.Find(value) is { } language => this with { Game = Game with { Language = language } },
        "--trouble" when LoaderTrouble.Parse(value) is { } trouble => this with { Game = Game with { Trouble = trouble } },
        _ => Testers.TakeOption(name, value) ? this : null,
    };

    private static string DescribeProblem(string name, string? value)
    {
        if (!ValueDescriptions.TryGetValue(name, out var description)) return Testers.Problem ?? Usage;
        return value == null ? $"{name} takes {description}" : $"{name} takes {description}, not '{value}'";
    }
}
