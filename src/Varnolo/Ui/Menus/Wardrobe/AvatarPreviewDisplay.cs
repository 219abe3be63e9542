using Varnolo.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Mercantile;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>
/// Lets the player try on pieces that they don't own, at most one per body part. Equipping or removing any piece ends the preview.
/// </summary>
internal sealed class AvatarPreviewDisplay(Func<PlayerAvatar?> playerAvatar, StockDisplay stockDisplay, ColorSelectSetDisplay colors) : WarePreviewDisplay
{
    private readonly List<AvatarComponent> _previewingComponents = [];

    public AvatarControl? Avatar => playerAvatar()?.AvatarControl;

    public override bool CanShowWare(Ware ware) => ware.HasContent<AvatarComponent>();

    /// <summary>Tries on a piece, or takes it off if the player is already trying it on.</summary>
    public override void ShowWare(Ware ware)
    {
        var component = ware.GetContent<AvatarComponent>()!;
        var isPreviewing = IsPreviewing(component);
        ClearPreviewing(component.Space);
        if (!isPreviewing)
        {
            Avatar?.SetAvatarComponent(component);
            _previewingComponents.Add(component);
        }
        ShowColorsOf(ware);
    }

    public override void UpdateEquipped(Ware ware)
    {
        ClearPreviewing();
        ShowColorsOf(ware);
    }

    public override void UpdateUnequipped(Ware ware)
    {
        ClearPreviewing();
        colors.HideColors();
    }

    public override void ChangeCustomizationType()
    {
        Node.Active = stockDisplay.IsShowingLookItems;
        ShowColorsOf(stockDisplay.GetCurrentWare());
    }

    public void ClearPreviewing(string space)
    {
        foreach (var component in _previewingComponents.ToArray())
        {
            if (component.Space != space) continue;
            _previewingComponents.Remove(component);
            Avatar?.RemoveComponent(space);
        }
        playerAvatar()?.BuildAvatar();
    }

    public void ClearPreviewing()
    {
        foreach (var component in _previewingComponents) Avatar?.RemoveComponent(component.Space);
        _previewingComponents.Clear();
        playerAvatar()?.BuildAvatar();
    }

    public bool IsPreviewing(AvatarComponent? component) => component != null && _previewingComponents.Contains(component);

    public bool IsPreviewing(string space) => _previewingComponents.Exists(component => component.Space == space);

    private void ShowColorsOf(Ware? ware) =>
        colors.ShowColorsFor(ware?.GetContent<AvatarComponent>() is { } component ? Avatar?.GetAvatarComponent(component.Space) : null);
}
