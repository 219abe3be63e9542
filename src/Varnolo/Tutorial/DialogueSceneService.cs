using Varnolo.Avatars.Rig;
using Varnolo.Core.Services;
using Varnolo.Save;

namespace Varnolo.Tutorial;

/// <summary>The parts of the dialogue scene that other classes need.</summary>
internal interface IDialogueReferenceStore
{
    DialogueUIController UiController { get; }
    InGameTutorialController IngameTutorialController { get; }
}

/// <summary>Initialises the tutorial's slides, goals and pointing hand once the player's save has been loaded.</summary>
internal sealed partial class DialogueSceneService() : BaseService(autoInitialize: true)
{
    [Injected] private partial ISaveGameService SaveGameService { get; }

    private IDialogueReferenceStore? _referenceStore;

    public void SetReferenceStore(IDialogueReferenceStore store) => _referenceStore = store;

    protected override async Task OnInitialize()
    {
        await SaveGameService.Initialize();
        if (_referenceStore is not { } store) throw new InvalidOperationException("[DialogueSceneService] The dialogue scene has no reference store");
        store.UiController.Initialize();
        store.IngameTutorialController.Initialize();
    }
}

/// <summary>Registers the parts of the dialogue scene with the service.</summary>
internal sealed class DialogueReferenceStore : StageletServiceReceiver, IDialogueReferenceStore
{
    public required DialogueUIController UiController { get; init; }
    public required InGameTutorialController IngameTutorialController { get; init; }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) =>
        dependencyResolver.GetDependency<DialogueSceneService>().SetReferenceStore(this);
}

/// <summary>Sets the order in which the parts of avatars are drawn, in case the avatars' own scene hasn't done so yet.</summary>
internal sealed class DialogueLoader : StageletServiceReceiver
{
    public required RenderIndexSet RenderIndexSet { get; init; }

    protected override void Start() => RenderIndexSet.Initialize();
}
