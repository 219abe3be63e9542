using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tutorial;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus;

/// <summary>The parts of the main scene that other code needs: its screens, and the steps of introductions that point at them.</summary>
public interface IUiReferenceStore
{
    UIController UIController { get; }

    /// <summary>The node of the map, or null if there is no map.</summary>
    Stagenode? SagaMapTransform { get; }

    /// <summary>The node of the store, or null if there is no store.</summary>
    Stagenode? StoreTransform { get; }

    /// <summary>The node of the collection or wardrobe, or null if there is neither.</summary>
    Stagenode? LooksTransform { get; }

    // Steps for introductions. The screens themselves set the button at which a step points.

    /// <summary>Points at the button that closes the victory screen.</summary>
    OnboardStep VictoryStep { get; }

    /// <summary>Points at the same button as <see cref="VictoryStep"/>.</summary>
    OnboardStep AvatarStep { get; }

    /// <summary>Points at the button of the collection or wardrobe in the navigation bar.</summary>
    OnboardStep CosmeticsButtonStep { get; }

    /// <summary>Points at the button of the map in the navigation bar.</summary>
    OnboardStep CosmeticsHomeAwait { get; }

    /// <summary>Points at the button that closes the victory screen, until the player is back on the map.</summary>
    OnboardAwaitStagenode StarChestAwait { get; }
}

/// <summary>Starts the screens when it is initialised, and provides their parts.</summary>
public interface IUiReferenceStoreService : IService
{
    /// <summary>The parts of the main scene. Throws if the scene hasn't set them yet.</summary>
    IUiReferenceStore UiReferenceStore { get; }

    void SetUiReferenceStore(IUiReferenceStore store);
}
