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
    private const string Usage = "Usage: Varnolo.Desktop [--data DIR] [--for SECONDS] [--picture FILE] [--cloud FILE] [--server URL[,URL]] [--time-servers on|off] [--open MENU|POPUP] [--language CODE] [--trouble STEP=fail|hang|late]"
        + Testers.Usage;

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

    public static Options? Parse(string[] args)
    {
        // Move the only option without a value to the end and give it an empty value, so that the arguments are always pairs.
        if (Testers.Flag is { } flag && Array.IndexOf(args, flag) is >= 0 and var index) args = [.. args[..index], .. args[(index + 1)..], flag, ""];
        var options = new Options(DataFolder.Default("Varnolo"), null, null, null, null, AsksTimeServers: true, new());
        for (var i = 0; i < args.Length; i += 2)
        {
            var value = i + 1 < args.Length ? args[i + 1] : null;
            options = (args[i], value) switch
            {
                ("--data", { Length: > 0 }) => options with { Data = Path.GetFullPath(value) },
                ("--for", not null) when double.TryParse(value, CultureInfo.InvariantCulture, out var seconds) && seconds is >= 0 and < 1e6 => options with
                {
                    Seconds = seconds,
                },
                ("--picture", { Length: > 0 }) => options with { Picture = value },
                ("--cloud", { Length: > 0 }) => options with { Cloud = Path.GetFullPath(value) },
                ("--server", not null) when ServerAddress.Parse(value) is { } server => options with { Server = server },
                ("--time-servers", "on" or "off") => options with { AsksTimeServers = value == "on" },
                ("--open", not null) when GameOptions.ReadScreen(value) is { } screen => options with { Game = options.Game with { Screen = screen } },
                ("--language", not null) when Locale.Find(value) is { } language => options with { Game = options.Game with { Language = language } },
                ("--trouble", not null) when LoaderTrouble.Parse(value) is { } trouble => options with { Game = options.Game with { Trouble = trouble } },
                (_, not null) when Testers.Take(args[i], value, options.Game) is { } game => options with { Game = game },
                _ => null,
            };
            if (options != null) continue;
            Console.Error.WriteLine(ValueDescriptions.TryGetValue(args[i], out var description)
                ? $"{args[i]} takes {description}{(value == null ? "" : $", not '{value}'")}"
                : Testers.Problem ?? Usage);
            return null;
        }
        return options;
    }
}
