/*
 * Turns text into testers' commands and runs them. TryRead splits the text at commas, looks each
 * name up in All and lets that cheat's Read delegate turn the argument into an action, so nothing
 * has run yet when a part proves invalid. Run waits for the services and then executes the actions
 * in the order of the text. Call does both in a running game, raises Called in between, and
 * restarts the game afterwards if one of the cheats needs it. The private readers share one
 * contract: they return an action that does the work later, or null, which TryRead reports as an
 * invalid argument.
 */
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
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save;

namespace Varnolo.Debug.Cheats;

/// <summary>All cheats. They can be called from a screen, the command line or a test.</summary>
internal static partial class CheatBook
{
    private const int Max = 1_000_000_000, LastLevel = SagaProgression.LastLevel;

    /// <summary>
    /// The order here is also the order of the help text and of the table on the debug screen. A
    /// name must not contain a space or a comma, because TryRead splits there, and must be unique
    /// even when case is ignored, because the first match wins.
    /// </summary>
    public static readonly Cheat[] All =
    [
        new("level", "N", "unlocks the map up to a level", WholeNumber(1, LastLevel, LevelJump.To), RestartsGame: true),
        new("gems", "N", "adds gems, or removes them if N is negative", WholeNumber(-Max, Max, static amount => Purse.Add(WalletConst.GemID, amount))),
        new("coins", "N", "adds coins", WholeNumber(-Max, Max, static amount => Purse.Add(WalletConst.CoinID, amount))),
        new("boosts", "N", "adds N of every boost", WholeNumber(-Max, Max, Purse.AddBoosts)),
        new("lives", "N", "sets the number of lives", WholeNumber(0, 999, Purse.SetLives)),
        new("infinite", "SECONDS", "makes lives infinite for a while", WholeNumber(0, Max, Purse.SetInfiniteLives)),
        new("win", "", "wins the current round", NoArgument(static () => RunningMatch.End(isWon: true))),
        new("lose", "", "loses the current round", NoArgument(static () => RunningMatch.End(isWon: false))),
        new("event", LiveEventCheat.Names, "starts a live event, whatever the schedule says", LiveEventCheat.Read),
        new("board", "older|newer", "chooses the board for the next matches", ReadBoard, RestartsGame: true),
        new("clock", "2d3h|now", "moves the game's clock forward, or resets it", ReadClock),
        new("template", "NAME", "applies the values of a test template", ReadTemplate),
        new("flash", "on|off", "flashes red at slow frames and blue at garbage collections", ReadSwitch<SlowFrameFlash, GarbageCollectFlash>),
        new("hardfail", "on|off", "stops the game at the first error", ReadSwitch<HardFail>),
        new("soak", "on|off", "presses random buttons", ReadSwitch<SimpleSoaker>),
        new("click", "on|off", "keeps clicking at the pointer", ReadSwitch<RapidClicker>),
        new("community", "on|off", "tests the community: press Q, then choose List", ReadSwitch<KinnetTestScript>),
        new("probe", "on|off", "adds examples of everything that can be marked", ReadSwitch<ExampleScript, ProbexTestScript>),
        new("answer", "store=cancel", "sets the result of a simulated service; with ask, it asks again", ReadAnswer),
    ];

    /// <summary>Raised with the text of the cheats just before a tester runs them in the game.</summary>
    public static event Action<string>? Called;

    /// <summary>The list of all cheats, for error messages.</summary>
    public static string Help => string.Join("\n", All.Select(Describe));

    /// <summary>Parses text such as "level 250, gems 5000". If any part is invalid, no cheat is returned.</summary>
    public static bool TryRead(string text, out CheatCall[] calls, out string problem)
    {
        var found = new List<CheatCall>();
        calls = [];
        problem = "";
        // Empty parts are dropped, so "gems 5,,lives 3" gives two cheats, and an empty text
        // succeeds with none.
        foreach (var part in text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            // Only the first space separates, so an argument may contain spaces itself: "template
            // Late game" gives "template" and "Late game".
            var words = part.Split(' ', 2, StringSplitOptions.TrimEntries);
            var name = words[0];
            var argument = words.Length == 2 ? words[1] : "";
            var cheat = Array.Find(All, cheat => cheat.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
            // This is null for an unknown cheat as well as for a bad argument. The reason below
            // tells the two apart.
            var run = cheat?.Read(argument);
            if (cheat == null || run == null)
            {
                var reason = cheat == null ? $"There is no cheat '{name}'" : $"'{part}' is invalid";
                problem = $"{reason}. Cheats:\n{Help}";
                return false;
            }
            found.Add(new CheatCall(cheat, run));
        }
        // The result is only handed over once every part has been read. Until then the caller
        // would get the empty array from above, even if earlier parts were valid.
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
            // Each cheat has its own try block, so a failure doesn't stop the ones after it. Work
            // that an action postpones, such as a template waiting for its scene, runs outside
            // this block.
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
        // Listeners hear of valid text only, and before the first cheat runs, so they know of it
        // even if a cheat fails.
        Called?.Invoke(text);
        await Run(calls);
        // One restart serves all cheats of the text. It also happens if the cheat that needs it
        // has failed, because Run doesn't pass failures on.
        if (calls.Any(static call => call.Cheat.RestartsGame)) await SaveAndRestart();
    }

    /// <summary>Saves and restarts the game in the same window, for changes that open screens don't reflect.</summary>
    public static async Task SaveAndRestart()
    {
        // The save is awaited so that the restart begins only after it has finished.
        if (GameServices.Find<IGameStateService>() is { } saves) await saves.SaveImmediate();
        Stage.Current.Scenes.FindFirst<Game>()?.Restart();
    }

    /// <summary>
    /// Starts the services side by side and counts a missing one as ready. If one fails to start,
    /// the exception leaves Run before any cheat has run.
    /// </summary>
    private static Task WaitForServices() => Task.WhenAll(
        GameServices.Find<ISagaService>()?.Initialize() ?? Task.CompletedTask,
        GameServices.Find<GameEvent>()?.Initialize() ?? Task.CompletedTask,
        GameServices.Find<IInventoryAllocatorService>()?.Initialize() ?? Task.CompletedTask,
        GameServices.Find<IStreakFusionService>()?.Initialize() ?? Task.CompletedTask,
        GameServices.Find<IStarTournamentService>()?.Initialize() ?? Task.CompletedTask);

    private static string Describe(Cheat cheat)
    {
        // The usage is padded to 22 characters to align the effects. A longer one isn't cut, but
        // pushes its effect to the right.
        var usage = $"{cheat.Name} {cheat.Argument}";
        return $"  {usage,-22} {cheat.Effect}";
    }

    // The following methods read the argument of a cheat. They return the action to run, or null if the argument is invalid.

    private static Func<string, Action?> WholeNumber(int min, int max, Action<int> run) => argument =>
    {
        // A sign is allowed, but no spaces or separators. A number too large for an int, such as
        // 3000000000, makes the parsing return false instead of throwing.
        var isNumber = int.TryParse(argument, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number);
        return isNumber && number >= min && number <= max ? () => run(number) : null;
    };

    private static Action? ReadTemplate(string name)
    {
        // Only an empty name is rejected here. Whether the template exists is checked when it's
        // loaded, and an unknown name then leads to a warning.
        if (name == "") return null;
        return () =>
        {
            var scenes = Stage.Current.Scenes;
            var hasMenus = scenes.Find(MainScene.BuildIndex) != null;
            if (hasMenus) LoadTemplate(name);
            else scenes.Loaded += LoadWithMenus;

            // At startup, cheats run before the components exist that the template changes.
            void LoadWithMenus(Scene scene)
            {
                if (scene.BuildIndex != MainScene.BuildIndex) return;
                // Unsubscribing comes first, so the template is loaded once, and not again
                // whenever the menus are loaded later.
                scenes.Loaded -= LoadWithMenus;
                LoadTemplate(name);
            }
        };
    }

    private static void LoadTemplate(string name)
    {
        var tests = ManualTestManager.Instance!;
        // Unlike the names of cheats, the template's name must match in case.
        var template = tests.Templates.FirstOrDefault(template => template.Name == name);
        if (template != null) tests.LoadTemplate(template.Id);
        else Log.Warning($"[CheatBook] Template {name} does not exist");
    }

    private static Action? ReadBoard(string argument)
    {
        if (argument is not ("older" or "newer")) return null;
        return () =>
        {
            // If the configuration or the flag is missing, nothing changes and nothing is logged.
            var features = GameServices.Find<IFeaturesConfigProvider>()?.Data.FeaturesFlags;
            var newerBoard = features?.Find(static flag => flag.Id == "boardRebuild");
            newerBoard?.Enabled = argument == "newer";
        };
    }

    private static Func<string, Action?> NoArgument(Action run) => argument => argument == "" ? run : null;

    /// <summary>Reads "on", which adds the component to the overlay, or "off", which removes it.</summary>
    private static Action? ReadSwitch<T>(string argument) where T : Stagelet, new() => argument switch
    {
        "on" => static () => AddOrRemove<T>(isOn: true),
        "off" => static () => AddOrRemove<T>(isOn: false),
        _ => null,
    };

    /// <summary>
    /// Switches two components with one argument. Adding the delegates gives a single action that
    /// runs the one for T first, then the one for TOther.
    /// </summary>
    private static Action? ReadSwitch<T, TOther>(string argument) where T : Stagelet, new() where TOther : Stagelet, new()
    {
        // If the argument is invalid, both are null, and so is their sum.
        return ReadSwitch<T>(argument) + ReadSwitch<TOther>(argument);
    }

    private static void AddOrRemove<T>(bool isOn) where T : Stagelet, new()
    {
        var overlay = Stage.Current.Scenes.FindFirst<GuiHost>()!.Node;
        // An existing component is removed in both cases, so "on" given twice leaves one new
        // component instead of two.
        overlay.Get<T>()?.DestroyNow();
        if (isOn) overlay.Add<T>();
    }

    private static Action? ReadClock(string argument)
    {
        if (argument == "now") return static () => GameClock.Shift = TimeSpan.Zero;
        var match = Duration().Match(argument);
        // The expression also matches an empty argument and a minus alone.
        string[] units = ["d", "h", "m", "s"];
        // If the text doesn't match at all, no group has succeeded either, so this check rejects
        // that case too.
        if (!units.Any(unit => match.Groups[unit].Success)) return null;
        // Units left out count as zero: "2d3h" gives 51 hours, and "-90m" goes back by an hour and
        // a half.
        var shift = new TimeSpan(Number("d"), Number("h"), Number("m"), Number("s"));
        if (match.Groups["minus"].Success) shift = -shift;
        // Shifts add up: "2h" called twice moves the clock by four hours. Only "now" returns to
        // zero.
        return () => GameClock.Shift += shift;

        int Number(string unit) => match.Groups[unit].Success ? int.Parse(match.Groups[unit].ValueSpan, CultureInfo.InvariantCulture) : 0;
    }

    private static Action? ReadAnswer(string argument)
    {
        // There must be exactly one equals sign. Spaces around it are trimmed, so "store = cancel"
        // is valid too.
        if (argument.Split('=', StringSplitOptions.TrimEntries) is not [var service, var answer]) return null;
        return service switch
        {
            "store" => ReadAnswer<StoreAnswer>(answer, static (answers, store) => answers.Store = store),
            "advert" => ReadAnswer<AdOutcome>(answer, static (answers, advert) => answers.Advert = advert),
            "review" => ReadAnswer<ReviewResult>(answer, static (answers, review) => answers.Review = review),
            _ => null,
        };
    }

    /// <param name="name">The name of a value, or "ask" to pass null, which makes the service ask again.</param>
    private static Action? ReadAnswer<T>(string name, Action<StandInAnswers, T?> setAnswer) where T : struct, Enum
    {
        if (name == "ask") return () => setAnswer(GameServices.Find<StandInAnswers>()!, null);
        // The names are compared instead of trying to parse the text, because Enum parsing would
        // also accept numbers, even ones that no value has.
        if (!Enum.GetNames<T>().Contains(name, StringComparer.OrdinalIgnoreCase)) return null;
        return () => setAnswer(GameServices.Find<StandInAnswers>()!, Enum.Parse<T>(name, ignoreCase: true));
    }

    /// <summary>
    /// The units are optional but must come in this order, so "3h2d" doesn't match. The limits on
    /// digits keep each number within the range of an int.
    /// </summary>
    [GeneratedRegex(@"^(?<minus>-)?(?:(?<d>\d{1,4})d)?(?:(?<h>\d{1,5})h)?(?:(?<m>\d{1,6})m)?(?:(?<s>\d{1,6})s)?$")]
    private static partial Regex Duration();
}
