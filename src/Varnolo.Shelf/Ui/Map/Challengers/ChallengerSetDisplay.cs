using Stagix;
using Varnolo.Ui.Toolkit.Effects;

namespace Varnolo.Ui.Map.Challengers;

/// <summary>A group of challengers with the same colour and consecutive levels.</summary>
internal sealed class ChallengerSetDisplay : Stagelet, ChallengerDisplay.LevelProvider
{
    public int BaseLevel { get; init; }

    public required Hue Hue { get; init; }

    /// <summary>The material to use instead of the colour, or null.</summary>
    public Material? OverrideMaterial { get; init; }

    public TextStyle? FontMaterial { get; init; }

    public IReadOnlyList<ChallengerDisplay> ChallengerDisplays { get; init; } = [];

    public int GetLevel(ChallengerDisplay challenger) => ChallengerDisplays.ToList().IndexOf(challenger) is >= 0 and var index ? BaseLevel + index : 0;

    public void UpdateColors()
    {
        if (OverrideMaterial is { } material)
        {
            foreach (var assign in Node.AllBelow<ColorProfileAssign>(onlyActive: false))
                if (assign.Color == ColorProfile.Colors.Hue)
                    foreach (var image in assign.Node.AllBelow<Picture>()) image.Blend = material.Blend;
        }
        else ColorProfileAssign.AssignAllComponents(Node, Hue, includeInactive: true);
        if (FontMaterial is { } font) ColorProfileAssign.AssignAllComponents(Node, font, includeInactive: true);
    }
}

/// <summary>Shows the panel for a challenger's level, with the level's numeral.</summary>
internal sealed class ChallengerLevelDisplay : Stagelet
{
    public int MaxLevel { get; init; }

    public void SetLevel(int level)
    {
        var shownLevel = Math.Clamp(level, 0, MaxLevel);
        for (var i = 0; i < Node.Children.Count; i++) Node.Children[i].Active = i + 1 == shownLevel;
        if (shownLevel > 0 && shownLevel <= Node.Children.Count && Node.Children[shownLevel - 1].GetBelow<Label>() is { } text)
            text.Phrase = CombinedText.Untranslated(Toolkit.Utilities.Numerals.Get(shownLevel - 1));
    }
}

/// <summary>Shows the next challenger's level or, after the last one, a different panel.</summary>
internal sealed class NextChallengerLevelUpDisplay : Stagelet
{
    public int MaxLevel { get; init; }
    public required Stagenode ChallengerLevel { get; init; }
    public required Stagenode MaxChallengerLevel { get; init; }

    public void SetLevel(int level)
    {
        ChallengerLevel.Active = level <= MaxLevel;
        MaxChallengerLevel.Active = level > MaxLevel;
        ChallengerLevel.GetBelow<Label>(onlyActive: false)?.Phrase = CombinedText.Number(level);
    }
}

/// <summary>Moves pictures that enter an area to this component's node, so that the node's mask applies to them.</summary>
internal sealed class MaskArea(Stagenode areaToMask) : Stagelet
{
    protected override void Update()
    {
        if (Node.Parent is not { } parent) return;
        foreach (var picture in parent.AllBelow<Picture>()
                .Where(picture => picture.Node != Node && picture.Node.Parent != Node && Contains(picture.Node))
                .ToArray())
            picture.Node.SetParent(Node);
    }

    private bool Contains(Stagenode picture)
    {
        var position = areaToMask.ToLocal(picture.WorldPosition);
        var area = areaToMask.Rect;
        return position.X >= area.XMin && position.X < area.XMax && position.Y >= area.YMin && position.Y < area.YMax;
    }
}
