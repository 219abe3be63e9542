using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Tutorial;

/// <summary>The scene of all that explains. It loads after the menus, so that it lies in front of them.</summary>
public static class DialogueScene
{
    /// <summary>The hand points at the board and its bars, but never over a popup; slides may be opened from one.</summary>
    private const int HandOrder = 2, SlidesOrder = 4;

    public static IEnumerable<Stagenode> Build()
    {
        var hand = new InGameTutorialController();
        var pointing = new Stagenode("Pointing") { hand }.Fill();
        pointing.Order = HandOrder;
        var controller = new DialogueUIController();
        Stagenode[] views =
        [
            new NoneTutorialStepView(), new TutorialStepView(),
            new NoneTutorialSlideView(), new TutorialSlideView(),
            new NoneTutorialGoalView(), new TutorialGoalView(),
            new NoneHowToPlayView(), new HowToPlayPopup(ShowBackcast.Build()),
        ];
        var dialogues = new Stagenode("Dialogues") { controller, views }.Fill();
        dialogues.Order = SlidesOrder;
        var references = new DialogueReferenceStore { UiController = controller, IngameTutorialController = hand };
        return [pointing, dialogues, new Stagenode("References") { references, new DialogueLoader { RenderIndexSet = AvatarSpaces.Order } }];
    }
}

/// <summary>Drives the views of lessons and hands them to those who decide what is taught.</summary>
internal sealed partial class DialogueUIController : StageletServiceReceiver, IBackTarget
{
    [Injected] private partial TutorialService TutorialService { get; }

    private FTUEViewController? _views;

    /// <summary>Escape is the close button of what is shown.</summary>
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
