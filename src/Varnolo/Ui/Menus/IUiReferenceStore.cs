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

    // Steps that introductions can contain. Each points at a button, which the button's own screen sets.

    /// <summary>Points at the button in the navigation bar that leads to the skins, in the collection or the wardrobe.</summary>
    OnboardStep CosmeticsButtonStep { get; }

    // No introduction contains the following steps yet.

    /// <summary>Points at the map's button in the navigation bar, to lead the player back from the skins. Doesn't wait for anything.</summary>
    OnboardStep CosmeticsHomeAwait { get; }

    /// <summary>Points at the button that closes the victory screen.</summary>
    OnboardStep VictoryStep { get; }

    /// <summary>Points at the same button as <see cref="VictoryStep"/>, for an introduction to avatars.</summary>
    OnboardStep AvatarStep { get; }

    /// <summary>
    /// Points at the same button as <see cref="VictoryStep"/>, for an introduction to the star chest. Waits until the player is on the map, where the chest is.
    /// </summary>
    OnboardAwaitStagenode StarChestAwait { get; }
}

/// <summary>Starts the screens when it is initialised, and provides their parts.</summary>
public interface IUiReferenceStoreService : IService
{
    /// <summary>The parts of the main scene. Throws if the scene hasn't set them yet.</summary>
    IUiReferenceStore UiReferenceStore { get; }

    void SetUiReferenceStore(IUiReferenceStore store);
}
