using Varnolo.Core.Services;
using Varnolo.Tutorial;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus;

/// <summary>The parts of the main scene that other code needs: its screens, and the steps of introductions that point at them.</summary>
public interface IUiReferenceStore
{
    UIController UIController { get; }

    // Steps for introductions. Each points at a button, which the button's own screen sets.

    /// <summary>Points at the button in the navigation bar that leads to the skins, in the collection or the wardrobe.</summary>
    OnboardStep CosmeticsButtonStep { get; }

    // The following steps are for introductions that don't exist yet. The last three point at the button that closes the victory screen.

    /// <summary>Points at the map's button in the navigation bar, to lead the player back from the skins.</summary>
    OnboardStep CosmeticsHomeAwait { get; }

    OnboardStep VictoryStep { get; }

    OnboardStep AvatarStep { get; }

    /// <summary>Waits until the player is on the map, where the star chest is.</summary>
    OnboardAwaitStagenode StarChestAwait { get; }
}

/// <summary>Starts the screens when it is initialised, and provides their parts.</summary>
public interface IUiReferenceStoreService : IService
{
    /// <summary>The parts of the main scene. Throws if the scene hasn't set them yet.</summary>
    IUiReferenceStore UiReferenceStore { get; }

    void SetUiReferenceStore(IUiReferenceStore store);
}
