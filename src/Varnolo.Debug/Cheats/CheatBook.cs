using System.Globalization;
using System.Text.RegularExpressions;
using Stagix;
using Varnolo.App;
using Varnolo.Config;
using Varnolo.Debug.Diagnostics;
using Varnolo.Debug.Events;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Qa;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Offers;
using Varnolo.Economy.StandIns;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Wallets;
using Varnolo.Save;

namespace Varnolo.Debug.Cheats;

/// <summary>All cheats. They can be called from a screen, the command line or a test.</summary>
internal static partial class CheatBook
{
    private const int Max = 1_000_000_000, LastLevel = 999;

    public static readonly Cheat[] All =
    [
        new("level", "N", "unlocks the map up to a level", WholeNumber(1, LastLevel, LevelJump.To), RestartsGame: true),
        new("gems", "N", "adds gems, or removes them if N is negative", WholeNumber(-Max, Max, static amount => Purse.Add(WalletConst.GemID, amount))),
        new("coins", "N", "adds coins", WholeNumber(-Max, Max, static amount => Purse.Add(WalletConst.CoinID, amount))),
        new("boosts", "N", "adds N of every boost", WholeNumber(-Max, Max, Purse.AddBoosts)),
        new("lives", "N", "sets the number of lives", WholeNumber(0, 999, Purse.SetLives)),
        new("infinite", "SECONDS", "makes lives infinite for a while", WholeNumber(0, Max, Purse.SetInfiniteLives)),
        new("win", "", "wins the running match", NoArgument(static () => RunningMatch.End(isWon: true))),
        new("lose", "", "loses the running match", NoArgument(static () => RunningMatch.End(isWon: false))),
        new("event", LiveEventCheat.Names, "starts a live event, whatever the schedule says", LiveEventCheat.Read),
        new("board", "older|newer", "chooses the board for the next matches", ReadBoard, RestartsGame: true),
        new("clock", "2d3h|now", "moves the game's clock forward, or resets it", ReadClock),
        new("template", "NAME", "applies the values of a test template", ReadTemplate),
        new("flash", "on|off", "flashes red at slow frames and blue at garbage collections", Switch<SlowFrameFlash, GarbageCollectFlash>()),
        new("hardfail", "on|off", "stops the game at the first error", Switch<HardFail>()),
        new("soak", "on|off", "presses random buttons", Switch<SimpleSoaker>()),
        new("click", "on|off", "keeps clicking at the pointer", Switch<RapidClicker>()),
        new("community", "on|off", "tests the community: press Q, then choose List", Switch<KinnetTestScript>()),
        new("probe", "on|off", "adds examples of everything that can be marked", Switch<ExampleScript, ProbexTestScript>()),
        new("answer", "store=cancel", "sets the result of a simulated service; with ask, it asks again", ReadAnswer),
    ];

    /// <summary>Raised with the text of the cheats just before a tester runs them in the game.</summary>
    public static event Action<string>? Called;

    /// <summary>The list of all cheats, for error messages.</summary>
    public static string Help => string.Join("\n", All.Select(static cheat => $"  {$"{cheat.Name} {cheat.Argument}",-22} {cheat.Effect}"));

    /// <summary>Parses text such as "level 250, gems 5000". If any part is invalid, no cheat is returned.</summary>
    public static bool TryRead(string text, out CheatCall[] calls, out string problem)
    {
        var found = new List<CheatCall>();
        calls = [];
        problem = "";
        foreach (var part in text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            var (name, argument) = part.Split(' ', 2, StringSplitOptions.TrimEntries) is [var first, var rest] ? (first, rest) : (part, "");
            var cheat = Array.Find(All, cheat => cheat.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
            if (cheat?.Read(argument) is not { } run)
            {
                problem = $"{(cheat == null ? $"There is no cheat '{name}'" : $"'{part}' is invalid")}. Cheats:\n{Help}";
                return false;
            }
            found.Add(new(cheat, run));
        }
        calls = [.. found];
        return true;
    }

    /// <summary>Runs cheats, after waiting for the game's services to start. If a cheat fails, the error is logged and the others still run.</summary>
    public static async Task Run(IReadOnlyList<CheatCall> calls)
    {
        if (calls.Count == 0) return;
        await WaitForServices();
        foreach (var (cheat, run) in calls)
        {
            try
            {
                run();
                Log.Info($"[CheatBook] Ran {cheat.Name}");
            }
            catch (Exception failure)
            {
                Log.Exception(failure, $"[CheatBook] {cheat.Name} failed");
            }
        }
    }

    /// <summary>Parses and runs cheats while the game is running. Restarts the game if that is needed to show the changes.</summary>
    public static async Task Call(string text)
    {
        if (!TryRead(text, out var calls, out var problem))
        {
            Log.Warning($"[CheatBook] {problem}");
            return;
        }
        Called?.Invoke(text);
        await Run(calls);
        if (calls.Any(static call => call.Cheat.RestartsGame)) await SaveAndRestart();
    }

    /// <summary>Saves and restarts the game in the same window, for changes that open screens don't reflect.</summary>
    public static async Task SaveAndRestart()
    {
        if (GameServices.Find<IGameStateService>() is { } saves) await saves.SaveImmediate();
        Stage.Current.Scenes.FindFirst<Game>()?.Restart();
    }

    private static Task WaitForServices() => Task.WhenAll(
        GameServices.Find<ISagaService>()?.Initialize() ?? Task.CompletedTask,
        GameServices.Find<GameEvent>()?.Initialize() ?? Task.CompletedTask,
        GameServices.Find<IInventoryAllocatorService>()?.Initialize() ?? Task.CompletedTask,
        GameServices.Find<IStreakFusionService>()?.Initialize() ?? Task.CompletedTask,
        GameServices.Find<IStarTournamentService>()?.Initialize() ?? Task.CompletedTask);

    private static Func<string, Action?> WholeNumber(int min, int max, Action<int> run) => argument =>
        int.TryParse(argument, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number) && number >= min && number <= max
            ? () => run(number)
            : null;

    private static Action? ReadTemplate(string name) => name == "" ? null : () =>
    {
        var tests = ManualTestManager.Instance!;
        if (tests.Templates.FirstOrDefault(template => template.Name == name) is { } template) tests.LoadTemplate(template.Id);
        else Log.Warning($"[CheatBook] Template {name} does not exist");
    };

    private static Action? ReadBoard(string argument) => argument is not ("older" or "newer") ? null
        : () => GameServices.Find<IFeaturesConfigProvider>()?.Data.FeaturesFlags.Find(static flag => flag.Id == "boardRebuild")?.Enabled = argument == "newer";

    private static Func<string, Action?> NoArgument(Action run) => argument => argument == "" ? run : null;

    /// <summary>Returns a parser for an "on" or "off" argument, which adds the component to the overlay or removes it.</summary>
    private static Func<string, Action?> Switch<T>() where T : Stagelet, new() => argument =>
        argument is "on" or "off" ? () => AddOrRemove<T>(argument == "on") : null;

    private static Func<string, Action?> Switch<T, TOther>() where T : Stagelet, new() where TOther : Stagelet, new() => argument =>
        Switch<T>()(argument) is { } first && Switch<TOther>()(argument) is { } second ? first + second : null;

    private static void AddOrRemove<T>(bool isOn) where T : Stagelet, new()
    {
        var overlay = Stage.Current.Scenes.FindFirst<GuiHost>()!.Node;
        overlay.Get<T>()?.DestroyNow();
        if (isOn) overlay.Add<T>();
    }

    private static Action? ReadClock(string argument)
    {
        if (argument == "now") return static () => GameClock.Shift = TimeSpan.Zero;
        // At least one of the units is required, so a minus alone isn't valid.
        if (Duration().Match(argument) is not { Success: true, Length: > 0 } match || !match.Groups.Values.Skip(2).Any(static group => group.Success))
            return null;
        var shift = new TimeSpan(Number("d"), Number("h"), Number("m"), Number("s"));
        if (match.Groups["minus"].Success) shift = -shift;
        return () => GameClock.Shift += shift;

        int Number(string unit) => match.Groups[unit].Success ? int.Parse(match.Groups[unit].ValueSpan, CultureInfo.InvariantCulture) : 0;
    }

    private static Action? ReadAnswer(string argument)
    {
        if (argument.Split('=', StringSplitOptions.TrimEntries) is not [var service, var answer]) return null;
        return service switch
        {
            "store" when answer == "ask" || Is<StoreAnswer>(answer) => () => GameServices.Find<StandInAnswers>()!.Store = answer == "ask"
                ? null
                : Enum.Parse<StoreAnswer>(answer, ignoreCase: true),
            "advert" when answer == "ask" || Is<AdOutcome>(answer) => () => GameServices.Find<StandInAnswers>()!.Advert = answer == "ask"
                ? null
                : Enum.Parse<AdOutcome>(answer, ignoreCase: true),
            "review" when answer == "ask" || Is<ReviewResult>(answer) => () => GameServices.Find<StandInAnswers>()!.Review = answer == "ask"
                ? null
                : Enum.Parse<ReviewResult>(answer, ignoreCase: true),
            _ => null,
        };

        static bool Is<T>(string name) where T : struct, Enum => Enum.GetNames<T>().Contains(name, StringComparer.OrdinalIgnoreCase);
    }

    [GeneratedRegex(@"^(?<minus>-)?(?:(?<d>\d{1,4})d)?(?:(?<h>\d{1,5})h)?(?:(?<m>\d{1,6})m)?(?:(?<s>\d{1,6})s)?$")]
    private static partial Regex Duration();
}
