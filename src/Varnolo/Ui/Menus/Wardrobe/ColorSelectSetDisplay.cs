using Stagix;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Looks;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>The available colours of a piece. Choosing one recolours the piece and saves the colour in the player's look.</summary>
internal sealed class ColorSelectSetDisplay
{
    private TraitDefiner? _traitDefiner;

    public ColorSelectSetDisplay() => Drops.Changed = OnColorChanged;

    /// <summary>Raised when the player has chosen a colour.</summary>
    public event Action? ColorChanged;

    /// <summary>Returns the look in which chosen colours are saved.</summary>
    public required Func<Look?> Look { get; init; }

    /// <summary>The colours to offer instead of the trait's own.</summary>
    public ColorSet? OverrideColorSet { get; init; }

    public ColorPicker Drops { get; } = new();

    private TraitDefinition? Trait => _traitDefiner?.TraitDefinitions.FirstOrDefault();

    /// <summary>Shows the colours of a piece, or none if it is null or has no choice of colours.</summary>
    public void ShowColorsFor(AvatarComponent? component)
    {
        _traitDefiner = component?.Node.Get<TraitDefiner>();
        Drops.Show((OverrideColorSet ?? Trait?.ColorSet)?.Colors ?? [], Trait?.Color);
    }

    public void HideColors() => ShowColorsFor(null);

    /// <summary>Recolours the piece that the avatar is wearing, and saves the colour in the player's look.</summary>
    public void OnColorChanged(Color color)
    {
        if (Trait is not { } trait) return;
        trait.Color = color;
        _traitDefiner!.UpdateColorTraits();
        // Don't save the trait itself, because its colour changes when another avatar wears the piece.
        var savedValue = new TraitValue { Name = trait.Name, Color = color };
        Look()?.SetTraitValue(savedValue);
        ColorChanged?.Invoke();
    }
}
