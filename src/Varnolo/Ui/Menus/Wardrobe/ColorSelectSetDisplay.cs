using Stagix;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Looks;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>The colours in which a piece comes. A choice colours the piece and is noted in the look.</summary>
internal sealed class ColorSelectSetDisplay
{
    private TraitDefiner? _traitDefiner;

    public ColorSelectSetDisplay() => Drops.Changed = OnColorChanged;

    /// <summary>Told after a colour was chosen.</summary>
    public event Action? ColorChanged;

    /// <summary>Where chosen colours are noted.</summary>
    public required Func<Look?> Look { get; init; }

    /// <summary>In place of the trait's own colours.</summary>
    public ColorSet? OverrideColorSet { get; init; }

    public ColorDrops Drops { get; } = new();

    private TraitDefinition? Trait => _traitDefiner?.TraitDefinitions.FirstOrDefault();

    /// <summary>Null for a piece that has no colour to choose.</summary>
    public void ShowColorsFor(AvatarComponent? component)
    {
        _traitDefiner = component?.Node.Get<TraitDefiner>();
        Drops.Show((OverrideColorSet ?? Trait?.ColorSet)?.Colors ?? [], Trait?.Color);
    }

    public void HideColors() => ShowColorsFor(null);

    /// <summary>Notes a copy: the piece's own record changes with whoever wears it next.</summary>
    public void OnColorChanged(Color color)
    {
        if (Trait is not { } trait) return;
        trait.Color = color;
        _traitDefiner!.UpdateColorTraits();
        Look()?.SetTraitValue(new() { Name = trait.Name, Color = color });
        ColorChanged?.Invoke();
    }
}
