using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Tutorial;

/// <summary>The scene for all tutorials. It loads after the menus, so that it's drawn in front of them.</summary>
public static class DialogueScene
{
    /// <summary>
    /// The drawing order of the tutorial's pointing hand and of its slides. The hand is in front of the board and its bars, but behind the banner for extra
    /// moves and behind popups. Slides are in front of popups, because popups can open them.
    /// </summary>
    private const int HandOrder = 1, SlidesOrder = 4;

    public static IEnumerable<Stagenode> Build()
    {
        var hand = new InGameTutorialController();
        var pointing = new Stagenode("Pointing") { hand }.Fill();
        pointing.Order = HandOrder;
        var controller = new DialogueUIController();
        // To close a view, the controller shows the empty one ("None") before it.
        Stagenode[] views =
        [
            new NoneTutorialStepView(), new TutorialStepView(),
            new NoneTutorialSlideView(), new TutorialSlideView(),
            new NoneTutorialGoalView(), new TutorialGoalView(),
            new NoneHowToPlayView(), new HowToPlayPopup(ShowBackcast.Build()),
        ];
        var dialogues = new Stagenode("Dialogues") { controller, views }.Fill();
        dialogues.Order = SlidesOrder;
        var references = new Stagenode("References")
        {
            new DialogueReferenceStore { UiController = controller, IngameTutorialController = hand },
            new DialogueLoader { RenderIndexSet = AvatarSpaces.Order },
        };
        return [pointing, dialogues, references];
    }
}

/// <summary>Updates the tutorial views and registers them with the tutorial service.</summary>
internal sealed partial class DialogueUIController : StageletServiceReceiver, IBackTarget
{
    [Injected] private partial TutorialService TutorialService { get; }

    private FTUEViewController? _views;

    /// <summary>Escape works like the close button of the current view.</summary>
    public bool GoBack() => _views?.GoBack() == true;

    public async void Initialize()
    {
        try
        {
            await SetUp();
        }
        catch (Exception exception)
        {
            TutorialService.GiveUpScene(exception);
        }
    }

    protected override void Update() => _views?.UpdateController();

    protected override void OnDestroy()
    {
        if (_views != null) TutorialService.ClearSceneDependencies();
    }

    private async Task SetUp()
    {
        await TutorialService.Initialize();
        if (IsDestroyed) return;
        _views = new(Create(Dialogue.None), Create(Slideshow.None), Create(Goal.None), Create(HowToPlay.None), ViewTransitions.Default);
        TutorialService.SetSceneDependencies(_views);
    }

    private ViewController<TEnum> Create<TEnum>(TEnum start) where TEnum : struct, Enum => new(Node.AllBelow<IView<TEnum>>(), start);
}
