using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tutorial;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus;

/// <summary>The parts of the main scene that other code needs: its screens, and the steps of the tour that point at them.</summary>
public interface IUiReferenceStore
{
    UIController UIController { get; }

    /// <summary>Null if there is no such screen.</summary>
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

/// <summary>Starts the screens when it is initialised, and provides their parts.</summary>
public interface IUiReferenceStoreService : IService
{
    /// <summary>Throws if the main scene hasn't set it yet.</summary>
    IUiReferenceStore UiReferenceStore { get; }

    void SetUiReferenceStore(IUiReferenceStore store);
}
