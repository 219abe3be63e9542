using Varnolo.App.Startup;
using Varnolo.Core;
using Varnolo.Languages;
using Varnolo.Ui.Navigation;

namespace Varnolo.App;

/// <summary>Start options for developers and testers.</summary>
/// <param name="Screen">The menu or popup to open instead of the usual first screen.</param>
/// <param name="Trouble">A problem to simulate at the first start. Later starts run normally.</param>
/// <param name="SavesNothing">Whether saving is disabled. A message tells the player.</param>
/// <param name="Language">The language to use instead of the player's choice.</param>
/// <param name="Tools">The tools of a tester's build.</param>
public sealed record GameOptions(
    Enum? Screen = null, LoaderTrouble? Trouble = null, bool SavesNothing = false, ITesterTools? Tools = null, Locale? Language = null)
{
    public static GameOptions Current { get; set; } = new();

    /// <summary>Returns a <see cref="GameMenu"/> or a <see cref="PopupMenu"/> by its name.</summary>
    public static Enum? ReadScreen(string name)
    {
        if (Enum.TryParse<GameMenu>(name, ignoreCase: true, out var menu)) return menu;
        if (Enum.TryParse<PopupMenu>(name, ignoreCase: true, out var popup)) return popup;
        return null;
    }

    /// <summary>Returns the problem to simulate at this start, and removes it from the options. Null if there is none.</summary>
    internal static LoaderTrouble? TakeTrouble()
    {
        var trouble = Current.Trouble;
        Current = Current with { Trouble = null };
        return TesterBuild.IsOn ? trouble : null;
    }
}
