using Varnolo.App.Startup;
using Varnolo.Core;
using Varnolo.Languages;
using Varnolo.Ui.Navigation;

namespace Varnolo.App;

/// <summary>What developers and testers ask of a start.</summary>
/// <param name="Screen">The menu or popup to open in place of what the player would see.</param>
/// <param name="Trouble">What the first start has to go through; one after it is spared.</param>
/// <param name="SavesNothing">The player shall know that all is lost at the end.</param>
/// <param name="Language">Spoken whatever the player has chosen.</param>
/// <param name="Tools">What a tester's build adds.</param>
public sealed record GameOptions(
    Enum? Screen = null, LoaderTrouble? Trouble = null, bool SavesNothing = false, ITesterTools? Tools = null, Locale? Language = null)
{
    public static GameOptions Current { get; set; } = new();

    /// <summary>A <see cref="GameMenu"/> or a <see cref="PopupMenu"/> by its name.</summary>
    public static Enum? ReadScreen(string name) =>
        Enum.TryParse<GameMenu>(name, ignoreCase: true, out var menu) ? menu : Enum.TryParse<PopupMenu>(name, ignoreCase: true, out var popup) ? popup : null;

    internal static LoaderTrouble? TakeTrouble()
    {
        var trouble = Current.Trouble;
        Current = Current with { Trouble = null };
        return TesterBuild.IsOn ? trouble : null;
    }
}
