using Stagix;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Looks;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>The colours that a piece is available in. Choosing one colours the piece and saves the colour in the look.</summary>
internal sealed class ColorSelectSetDisplay
{
    private TraitDefiner? _traitDefiner;

    public ColorSelectSetDisplay() => Drops.Changed = OnColorChanged;

    /// <summary>Raised when the player has chosen a colour.</summary>
    public event Action? ColorChanged;

    /// <summary>Returns the look in which chosen colours are saved.</summary>
    public required Func<Look?> Look { get; init; }

    /// <summary>Replaces the trait's own colours.</summary>
    public ColorSet? OverrideColorSet { get; init; }

    public ColorPicker Drops { get; } = new();

    private TraitDefinition? Trait => _traitDefiner?.TraitDefinitions.FirstOrDefault();

    /// <summary>Null for a piece without a choice of colours.</summary>
    public void ShowColorsFor(AvatarComponent? component)
    {
        _traitDefiner = component?.Node.Get<TraitDefiner>();
        Drops.Show((OverrideColorSet ?? Trait?.ColorSet)?.Colors ?? [], Trait?.Color);
    }

    public void HideColors() => ShowColorsFor(null);

    /// <summary>Saves a copy, because the piece's own trait changes with the next avatar that wears it.</summary>
    public void OnColorChanged(Color color)
    {
        if (Trait is not { } trait) return;
        trait.Color = color;
        _traitDefiner!.UpdateColorTraits();
        Look()?.SetTraitValue(new() { Name = trait.Name, Color = color });
        ColorChanged?.Invoke();
    }
}
