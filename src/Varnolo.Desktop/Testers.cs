using Varnolo.App;

namespace Varnolo.Desktop;

/// <summary>The one place where the program knows of the testers' tools. Without them in the build there are none of their options.</summary>
static class Testers
{
#if TESTER_BUILD
    private static readonly Debug.TesterTools Tools = new();

    public const string Usage = " [--cheat \"level 20, gems 500\"] [--record FOLDER] [--replay FOLDER [--watch]]";

    /// <summary>The one option without a value.</summary>
    public static string? Flag => "--watch";

    /// <summary>Plays a visit that nobody watches, and answers how the program ends then; null when there is none.</summary>
    public static int? Play(GameOptions game)
    {
        if (Tools.Played is not { } visit || Tools.IsWatched) return null;
        var result = Debug.Visits.Replay.Run(visit, game.Language);
        Console.WriteLine(result.Failure == null ? $"{visit.SequenceName}: all as recorded" : $"{result.Failure}\n{result.Picture}");
        return result.IsGood ? 0 : 1;
    }

    /// <summary>Where the game finds its files: the player's, or a copy of those that a visit began with.</summary>
    public static string ChooseData(string data) => Tools.BorrowData() ?? data;

    /// <param name="data">The player's files, which nobody has touched yet.</param>
    public static GameOptions Begin(GameOptions game, string? data)
    {
        Tools.BeginRecording(data, game.Language);
        return game with { Tools = Tools };
    }

    /// <summary>The program is over. Answers how a visit that was watched has ended.</summary>
    public static int End() => Tools.End();

    /// <summary>Answers the options of the game if this one belongs to testers and makes sense.</summary>
    public static GameOptions? Take(string option, string value, GameOptions game) => (Problem = Tools.TakeOption(option, value)) == null ? game : null;
#else
    public const string Usage = "";

    public static string? Flag => null;

    public static int? Play(GameOptions game) => null;

    public static string ChooseData(string data) => data;

    public static GameOptions Begin(GameOptions game, string? data) => game;

    public static int End() => 0;

    public static GameOptions? Take(string option, string value, GameOptions game) => null;
#endif

    /// <summary>What was wrong with the last option.</summary>
    public static string? Problem { get; private set; }
}
