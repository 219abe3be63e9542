using Stagix;
using Varnolo.Core.Services;
using Varnolo.Sound;
using Varnolo.Ui.Popups;

namespace Gallery;

static class PopupEntries
{
    public static readonly Entry[] All =
    [
        new("settings", "the settings, with every choice", Settings, .3f),
        new("terms", "what a player agrees to", static () => Screen(TermsAgreementDisplay.Build()), 1.5f)
        {
            Play = static host =>
            {
                host.Step(2);
                host.Stage.Scenes.FindFirst<TermsAgreementDisplay>()!.Display(static () => { });
            },
        },
        new("consent", "the question about the player's data", static () => Screen(new Stagenode()), 1.5f) { Play = static _ => new ConsentFlow().Ask() },
    ];

    private static IEnumerable<Stagenode> Settings()
    {
        var popup = new SettingsPopup();
        popup.Show(hasSounds: true, hasMusic: false, vibrates: true, "Qy8vk0D3f9XcP1idtxHEVUy2pDiW");
        return Screen(popup.Content!);
    }

    internal static IEnumerable<Stagenode> Screen(params IEnumerable<Stagenode> popup)
    {
        ServicesConfigurationProvider.Reset();
        ServicesConfigurationProvider.Instance.RegisterSceneScopedServicesConfiguration(new NoServices(), -1);
        return [ArtEntries.Backdrop(), NoiseManager.Build(), .. popup];
    }

    private sealed class NoServices : ServicesConfiguration
    {
        protected override void ConfigureServices(IServiceRegistry serviceRegistry) { }
    }
}
