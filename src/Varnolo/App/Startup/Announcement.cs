using Stagix;
using Varnolo.Art;
using Varnolo.Languages;
using Varnolo.Sound;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.App.Startup;

/// <summary>
/// Tells the player something before the game has begun, or when it cannot go on. It has a window of its own, since the
/// boxes of some systems know only the letters of few languages.
/// </summary>
/// <param name="Reason">The same in English, for the log.</param>
/// <param name="File">In which more of it stands.</param>
public sealed record Announcement(CombinedText Title, CombinedText Text, string Reason, string? File = null)
{
    /// <summary>Returns when the player has read it.</summary>
    /// <param name="data">The folder with his preferences.</param>
    /// <param name="language">One that was asked for in place of his.</param>
    public void Show(string data, Locale? language)
    {
        try
        {
            using var host = new WindowHost("Varnolo", "varnolo", null, stage =>
            {
                LocalizationService.SpeakAhead(Stageprefs.In(data), language);
                stage.Scenes.Show("Announcement", Build(stage.Quit));
            }) { Icon = GameIcon.Image };
            host.Run();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[Announcement] There is no window for it");
            ShowBox();
        }
    }

    /// <summary>The same in a box of the system, for who has a window already that does not answer any more.</summary>
    public void ShowBox() => WindowHost.ShowMessage("Varnolo", File == null ? Text.ToEnglish() : $"{Text.ToEnglish()}\n\n{File}");

    internal IEnumerable<Stagenode> Build(Action close)
    {
        yield return new("Sky") { new FillsWindow(), new Picture(BackdropArt.Dusk) };
        yield return NoiseManager.Build();
        yield return File == null
            ? new PopupFrame(Title) { Body = [new Paragraph(Text)], Main = new MainButton(Phrases.ButtonOk, close) }
            : AddressPanel.Build(Title, Signs.Paper, File, close, Text, Phrases.CrashReport);
    }
}
