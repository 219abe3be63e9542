using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tutorial;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus;

/// <summary>The parts of the main scene that others need: its screens, and the steps of a newcomer's tour, which point at things that only those screens know.</summary>
public interface IUiReferenceStore
{
    UIController UIController { get; }

    /// <summary>Null while nobody has built that screen.</summary>
    Stagenode? SagaMapTransform { get; }

    /// <inheritdoc cref="SagaMapTransform"/>
    Stagenode? StoreTransform { get; }

    /// <inheritdoc cref="SagaMapTransform"/>
    Stagenode? LooksTransform { get; }

    OnboardStep VictoryStep { get; }
    OnboardStep AvatarStep { get; }
    OnboardStep CosmeticsButtonStep { get; }
    OnboardStep CosmeticsHomeAwait { get; }
    OnboardAwaitStagenode StarChestAwait { get; }
}

/// <summary>Starts the screens when it is initialised, and hands out their parts.</summary>
public interface IUiReferenceStoreService : IService
{
    /// <summary>Throws before the main scene has one.</summary>
    IUiReferenceStore UiReferenceStore { get; }

    void SetUiReferenceStore(IUiReferenceStore store);
}
