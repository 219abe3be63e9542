using Varnolo.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Mercantile;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>Tries pieces on the player's avatar that are not the player's. One for each space; whatever is put on or left takes them off.</summary>
public sealed class AvatarPreviewDisplay(Func<PlayerAvatar?> slot)
{
    private readonly List<AvatarComponent> _previewingComponents = [];

    public AvatarControl? Avatar => slot()?.AvatarControl;

    public static bool CanShowWare(Ware ware) => ware.HasContent<AvatarComponent>();

    /// <summary>A second time takes it off again.</summary>
    public void ShowWare(Ware ware)
    {
        var component = ware.GetContent<AvatarComponent>()!;
        var isPreviewing = IsPreviewing(component);
        ClearPreviewing(component.Space);
        if (isPreviewing) return;
        Avatar?.SetAvatarComponent(component);
        _previewingComponents.Add(component);
    }

    public void ClearPreviewing(string space)
    {
        foreach (var component in _previewingComponents.ToArray())
        {
            if (component.Space != space) continue;
            _previewingComponents.Remove(component);
            Avatar?.RemoveComponent(space);
        }
        slot()?.BuildAvatar();
    }

    public void ClearPreviewing()
    {
        foreach (var component in _previewingComponents) Avatar?.RemoveComponent(component.Space);
        _previewingComponents.Clear();
        slot()?.BuildAvatar();
    }

    public bool IsPreviewing(AvatarComponent component) => _previewingComponents.Contains(component);

    public bool IsPreviewing(string space) => _previewingComponents.Exists(component => component.Space == space);

    /// <summary>Something was put on or taken off.</summary>
    public void UpdateEquipped() => ClearPreviewing();
}
