using Stagix;
using Varnolo.LiveOps.Consent;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.App.Startup;

/// <summary>
/// The scene that is shown while the game starts: a picture with the progress, and in front of it the consent prompt. If the game can't start, the scene stays
/// open and a message explains why.
/// </summary>
internal static class LoadingScene
{
    public const int BuildIndex = 0;

    public static IEnumerable<Stagenode> Build()
    {
        var picture = new LoadingScreen();
        var backdrop = Ui.Toolkit.Pages.Backdrop.Build();
        var updateMessage = BuildMessage("Update", new ForceUpdateDisplay(), backdrop);
        var offlineMessage = BuildMessage("No connection", new NoInitialConnectionDisplay(), backdrop);
        var errorMessage = BuildMessage("Error", new ErrorDisplay(), backdrop);
        yield return new Stagenode("Loading")
        {
            new Stagenode("Picture") { picture }.Fill(),
            BuildConsentPrompt(),
            backdrop,
            updateMessage,
            offlineMessage,
            errorMessage,
            new Loader
            {
                Picture = picture,
                ForceUpdateScreen = updateMessage.Get<PopupBook>()!,
                NoConnectionScreen = offlineMessage.Get<PopupBook>()!,
                ErrorScreen = errorMessage.Get<PopupBook>()!,
            },
        }.Fill();
    }

    /// <summary>Builds a view with the prompt, and an empty one for the time before and after it.</summary>
    private static Stagenode BuildConsentPrompt()
    {
        var controller = new InitialUIController();
        var store = new InitialReferenceStore { InitialUIController = controller };
        Stagenode[] views = [new ATTNoneView(), new ATTPromptView()];
        return new Stagenode("Prompts") { controller, store, views }.Fill();
    }

    /// <summary>Builds a popup that shows the given screen when the loader opens it.</summary>
    private static Stagenode BuildMessage(string name, StartScreenDisplay screen, Stagenode backdrop)
    {
        var popup = new PopupBook { BackCast = backdrop.Get<Animatable>() };
        return new Stagenode(name) { popup, screen, screen.BuildPage() }.Fill();
    }
}
