using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Settings;
using Varnolo.Tracking;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets;

namespace Varnolo.App.Startup;

/// <summary>A screen that blocks the game. Players can only leave it through its buttons, not by tapping beside it.</summary>
internal abstract class StartScreenDisplay : StageletServiceReceiver, PopupBook.BackcastHideReceiver
{
    public void OnBackcastHide() { }

    /// <summary>Builds the page that the screen's <see cref="PopupBook"/> shows.</summary>
    public Stagenode BuildPage()
    {
        Stagenode page = BuildFrame();
        page.Add(new Page());
        return page;
    }

    /// <summary>Restarts the game, so that the startup runs again.</summary>
    public void Retry() => Stage.Scenes.FindFirst<Game>()!.Restart();

    internal abstract PopupFrame BuildFrame();
}

/// <summary>Tells players whose version is no longer allowed to install the new one.</summary>
internal sealed partial class ForceUpdateDisplay : StartScreenDisplay
{
    [Injected] private partial ForceUpdaterService ForceUpdateService { get; }

    public void OnTap() => ForceUpdateService.OpenStore();

    internal override PopupFrame BuildFrame() => new(Phrases.StartUpdate)
    {
        Body = [new Paragraph(Phrases.StartUpdateText)],
        Main = ForceUpdaterService.StorePage == null ? null : new MainButton(Phrases.StartUpdateButton, OnTap),
    };
}

/// <summary>Shown when the game needs a connection to start, but there is none.</summary>
internal sealed class NoInitialConnectionDisplay : StartScreenDisplay
{
    public void QuitGame()
    {
        Log.Info("[NoInitialConnectionDisplay] Quitting the game...");
        Stage.Quit();
    }

    internal override PopupFrame BuildFrame() => new(Phrases.OnlineTitle)
    {
        Body = [new Paragraph(Phrases.StartOfflineText)],
        Second = new SideButton(Phrases.ButtonExit, QuitGame),
        Main = new MainButton(Phrases.ButtonTryAgain, Retry),
    };
}

/// <summary>Shown when the game couldn't start. Players can send support a report with the errors.</summary>
internal sealed partial class ErrorDisplay : StartScreenDisplay
{
    [Injected] private partial EMailManager Mail { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial ExceptionsStore ExceptionsStore { get; }

    public void Report()
    {
        var errors = string.Concat(ExceptionsStore.StoredExceptions.Select(static exception => $"{exception}\n\n"));
        Mail.SendSupportEmail(EMailManager.BuildEmailBody([.. Mail.DescribeGame(CharacterManager.Player.PlayerId), new("Errors", $"\n{errors}")]));
    }

    internal override PopupFrame BuildFrame() => new(Phrases.StartFailed)
    {
        Body = [new Paragraph(Phrases.StartFailedText)],
        Second = EMailManager.SupportEmail == null ? null : new SideButton(Phrases.StartTellUs, Report) { Icon = MenuIcons.Mail },
        Main = new MainButton(Phrases.ButtonTryAgain, Retry),
    };
}
