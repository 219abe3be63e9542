using Stagix;
using Varnolo.Art;
using Varnolo.Languages;
using Varnolo.Sound;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.App.Startup;

/// <summary>
/// Tells the player something before the game has started, or when it can't continue. It has its own window, since the
/// message boxes of some systems can only show the characters of a few languages.
/// </summary>
/// <param name="Reason">The message in English, for the log.</param>
/// <param name="File">A file with more details.</param>
public sealed record Announcement(CombinedText Title, CombinedText Text, string Reason, string? File = null)
{
    /// <summary>Shows the message and returns when the player has closed it.</summary>
    /// <param name="dataFolder">The folder with the player's preferences.</param>
    /// <param name="language">The requested language, which replaces the player's own, or null.</param>
    public void Show(string dataFolder, Locale? language)
    {
        try
        {
            using var host = new WindowHost("Varnolo", "varnolo", null, stage =>
            {
                LocalizationService.ApplyLanguageEarly(Stageprefs.In(dataFolder), language);
                stage.Scenes.Show("Announcement", Build(stage.Quit));
            }) { Icon = GameIcon.Image };
            host.Run();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[Announcement] Could not open a window");
            ShowBox();
        }
    }

    /// <summary>Shows the message in English in a system message box, for when the game has crashed or can't open a window.</summary>
    public void ShowBox() => WindowHost.ShowMessage("Varnolo", File == null ? Text.ToEnglish() : $"{Text.ToEnglish()}\n\n{File}");

    internal IEnumerable<Stagenode> Build(Action close)
    {
        yield return new("Sky") { new FillsWindow(), new Picture(BackdropArt.Dusk) };
        yield return NoiseManager.Build();
        yield return File == null
            ? new PopupFrame(Title) { Body = [new Paragraph(Text)], Main = new MainButton(Phrases.ButtonOk, close) }
            : AddressPanel.Build(Title, MenuIcons.Paper, File, close, Text, Phrases.CrashReport);
    }
}
