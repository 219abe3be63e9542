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

/// <summary>One of the screens that stand in the way of the game. Only its own buttons lead on, not a tap beside it.</summary>
public abstract class StartScreenDisplay : StageletServiceReceiver, PopupBook.BackcastHideReceiver
{
    public void OnBackcastHide() { }

    /// <summary>The page to show in the display's book.</summary>
    public Stagenode BuildPage()
    {
        Stagenode page = BuildFrame();
        page.Add(new Page());
        return page;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    /// <summary>Begins the whole start anew.</summary>
    public void Retry() => Stage.Scenes.FindFirst<Game>()!.Restart();

    internal abstract PopupFrame BuildFrame();
}

/// <summary>Leads a player whose build is no longer allowed to the new one.</summary>
public sealed class ForceUpdateDisplay : StartScreenDisplay
{
    private ForceUpdaterService _forceUpdateService = null!;

    public void OnTap() => _forceUpdateService.OpenStore();

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _forceUpdateService);

    internal override PopupFrame BuildFrame() => new("NEW VERSION")
    {
        Body = [new Paragraph("Varnolo has grown. Get the new version and play on: all that you have won stays yours.")],
        Main = new MainButton("UPDATE", OnTap),
    };
}

/// <summary>Shown when the start needs a connection and finds none.</summary>
public sealed class NoInitialConnectionDisplay : StartScreenDisplay
{
    public void QuitGame()
    {
        Log.Info("[NoInitialConnectionDisplay] Quitting the game...");
        Stage.Quit();
    }

    internal override PopupFrame BuildFrame() => new("NO CONNECTION")
    {
        Body = [new Paragraph("The game cannot reach the net just now. Check the connection and try again.")],
        Second = new SideButton("EXIT", QuitGame),
        Main = new MainButton("TRY AGAIN", Retry),
    };
}

/// <summary>Shown when the start has failed. The report tells the support why.</summary>
public sealed class ErrorDisplay : StartScreenDisplay
{
    private EMailManager _mail = null!;
    private CharacterManager _characterManager = null!;
    private ExceptionsStore _exceptionsStore = null!;

    public void Report()
    {
        var errors = string.Concat(_exceptionsStore.StoredExceptions.Select(static exception => $"{exception}\n\n"));
        _mail.SendSupportEmail(EMailManager.BuildEmailBody([.. _mail.DescribeGame(_characterManager.Player.PlayerId), new("Errors", $"\n{errors}")]));
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _mail);
        dependencyResolver.Inject(out _characterManager);
        dependencyResolver.Inject(out _exceptionsStore);
    }

    internal override PopupFrame BuildFrame() => new("OH NO!")
    {
        Body = [new Paragraph("Something went wrong while the game was starting. Your progress is safe.")],
        Second = new SideButton("TELL US", Report) { Sign = Signs.Mail },
        Main = new MainButton("TRY AGAIN", Retry),
    };
}
