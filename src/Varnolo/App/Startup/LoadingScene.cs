using Stagix;
using Varnolo.LiveOps.Consent;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.App.Startup;

/// <summary>The scene that is shown while the game starts. It stays open if the game can't start.</summary>
internal static class LoadingScene
{
    public const int BuildIndex = 0;

    public static IEnumerable<Stagenode> Build()
    {
        var picture = new LoadingScreen();
        var backdrop = Ui.Toolkit.Pages.Backdrop.Build();
        var update = new ForceUpdateDisplay();
        var offline = new NoInitialConnectionDisplay();
        var error = new ErrorDisplay();
        var updateScreen = CreateBook();
        var offlineScreen = CreateBook();
        var errorScreen = CreateBook();
        var prompts = new InitialUIController();
        yield return new Stagenode("Loading")
        {
            new Stagenode("Picture") { picture }.Fill(),
            new Stagenode("Prompts") { prompts, new InitialReferenceStore { InitialUIController = prompts }, new ATTNoneView(), new ATTPromptView() }.Fill(),
            backdrop,
            new Stagenode("Update") { updateScreen, update, update.BuildPage() }.Fill(),
            new Stagenode("No connection") { offlineScreen, offline, offline.BuildPage() }.Fill(),
            new Stagenode("Error") { errorScreen, error, error.BuildPage() }.Fill(),
            new Loader { Picture = picture, ForceUpdateScreen = updateScreen, NoConnectionScreen = offlineScreen, ErrorScreen = errorScreen },
        }.Fill();

        PopupBook CreateBook() => new() { BackCast = backdrop.Get<Animatable>() };
    }
}
