using Varnolo.App;

namespace Varnolo.Desktop;

/// <summary>The one place where the program knows of the testers' tools. Without them in the build there are none of their options.</summary>
static class Testers
{
#if TESTER_BUILD
    private static readonly Debug.TesterTools Tools = new();

    public static GameOptions Begin(GameOptions game) => game with { Tools = Tools };

    /// <summary>Answers the options of the game if this one belongs to testers and makes sense.</summary>
    public static GameOptions? Take(string option, string value, GameOptions game) => (Problem = Tools.TakeOption(option, value)) == null ? game : null;
#else
    public static GameOptions Begin(GameOptions game) => game;

    public static GameOptions? Take(string option, string value, GameOptions game) => null;
#endif

    /// <summary>What was wrong with the last option.</summary>
    public static string? Problem { get; private set; }
}
