using Varnolo.App;
using Varnolo.Languages;

namespace Varnolo.Desktop;

/// <summary>The only place where the program uses the testers' tools. Builds without these tools don't have their options.</summary>
static class Testers
{
#if TESTER_BUILD
    private static readonly Debug.TesterTools Tools = new();

    public const string Usage = " [--cheat \"level 20, gems 500\"] [--record FOLDER] [--replay FOLDER [--watch]]";

    /// <summary>The only option without a value.</summary>
    public static string? Flag => "--watch";

    /// <summary>
    /// Replays a recorded session without a window, and returns the program's exit code. Null if there is nothing to replay, or if the replay is
    /// watched in a window.
    /// </summary>
    public static int? Play(GameOptions game)
    {
        if (Tools.SessionToReplay is not { } session || Tools.IsWatched) return null;
        var result = Debug.Visits.Replay.Run(session, game.Language);
        Console.WriteLine(result.Failure == null ? $"{session.SequenceName}: no differences from the recording" : $"{result.Failure}\n{result.Picture}");
        return result.IsGood ? 0 : 1;
    }

    /// <summary>Returns the folder with the game's files: the player's own or, for a replay, a copy of the files recorded at its start.</summary>
    public static string ChooseData(string data) => Tools.PrepareReplay() ?? data;

    /// <param name="data">The folder with the player's files, which haven't been changed yet.</param>
    public static GameOptions Begin(GameOptions game, string? data)
    {
        Tools.BeginRecording(data);
        var recordedLanguage = Tools.SessionToReplay is { } session ? Locale.Find(session.Language) : null;
        return game with { Tools = Tools, Language = game.Language ?? recordedLanguage };
    }

    /// <summary>Returns the program's exit code, which is 1 if a replay differed from its recording.</summary>
    public static int End() => Tools.End();

    /// <summary>Handles a command-line option for testers. Returns false if it isn't one or its value is invalid, and sets <see cref="Problem"/>.</summary>
    public static bool TakeOption(string name, string value)
    {
        Problem = Tools.TakeOption(name, value);
        return Problem == null;
    }
#else
    public const string Usage = "";

    public static string? Flag => null;

    public static int? Play(GameOptions game) => null;

    public static string ChooseData(string data) => data;

    public static GameOptions Begin(GameOptions game, string? data) => game;

    public static int End() => 0;

    public static bool TakeOption(string name, string value) => false;
#endif

    /// <summary>What is wrong with the option that was handled last, or null if it's valid.</summary>
    public static string? Problem { get; private set; }
}
