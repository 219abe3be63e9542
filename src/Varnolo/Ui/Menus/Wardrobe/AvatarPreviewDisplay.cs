using Varnolo.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Mercantile;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>
/// Lets the player try on pieces that they don't own, at most one per body part. Equipping or removing any piece ends the preview.
/// </summary>
internal sealed class AvatarPreviewDisplay(Func<PlayerAvatar?> playerAvatar, StockDisplay stockDisplay, ColorSelectSetDisplay colors) : WarePreviewDisplay
{
    /// <summary>The pieces that the player is trying on.</summary>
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

    /// <summary>Takes off the piece that the player is trying on at this part of the body.</summary>
    public void ClearPreviewing(string space)
    {
        foreach (var component in _previewingComponents.ToArray())
        {
            if (component.Space != space) continue;
            _previewingComponents.Remove(component);
            Avatar?.RemoveComponent(space);
        }
        PutOnOwnPieces();
    }

    /// <summary>Takes off everything that the player is trying on.</summary>
    public void ClearPreviewing()
    {
        foreach (var component in _previewingComponents) Avatar?.RemoveComponent(component.Space);
        _previewingComponents.Clear();
        PutOnOwnPieces();
    }

    public bool IsPreviewing(AvatarComponent? component) => component != null && _previewingComponents.Contains(component);

    public bool IsPreviewing(string space) => _previewingComponents.Exists(component => component.Space == space);

    /// <summary>Puts on the player's own pieces where one that they tried on had replaced them.</summary>
    private void PutOnOwnPieces() => playerAvatar()?.BuildAvatar();

    /// <summary>Offers the colours of the piece that the avatar wears at the ware's part of the body.</summary>
    private void ShowColorsOf(Ware? ware)
    {
        var space = ware?.GetContent<AvatarComponent>()?.Space;
        colors.ShowColorsFor(space == null ? null : Avatar?.GetAvatarComponent(space));
    }
}
