using Stagix;
using Varnolo.Ui.Toolkit.Effects;

namespace Varnolo.Ui.Map.Challengers;

/// <summary>A group of challengers with the same colour and consecutive levels.</summary>
internal sealed class ChallengerSetDisplay : Stagelet, ChallengerDisplay.LevelProvider
{
    public int BaseLevel { get; init; }

    public required Hue Hue { get; init; }

    /// <summary>If set, the group's pictures keep their own colours, and only get this material's way of blending with the background.</summary>
    public Material? OverrideMaterial { get; init; }

    /// <summary>The style of the group's texts, or null to leave them as they are.</summary>
    public TextStyle? FontMaterial { get; init; }

    public IReadOnlyList<ChallengerDisplay> ChallengerDisplays { get; init; } = [];

    /// <summary>Returns the challenger's level, or 0 if it isn't in this group.</summary>
    public int GetLevel(ChallengerDisplay challenger)
    {
        var index = ChallengerDisplays.ToList().IndexOf(challenger);
        return index < 0 ? 0 : BaseLevel + index;
    }

    public void UpdateColors()
    {
        if (OverrideMaterial == null) ColorProfileAssign.AssignAllComponents(Node, Hue, includeInactive: true);
        else SetBlending(OverrideMaterial);
        if (FontMaterial != null) ColorProfileAssign.AssignAllComponents(Node, FontMaterial, includeInactive: true);
    }

    private void SetBlending(Material material)
    {
        foreach (var assign in Node.AllBelow<ColorProfileAssign>(onlyActive: false))
        {
            // Only change pictures that would otherwise get the group's colour.
            if (assign.Entry != ColorProfile.Colors.Hue) continue;
            foreach (var image in assign.Node.AllBelow<Picture>()) image.Blend = material.Blend;
        }
    }
}

/// <summary>Shows the panel for a challenger's level, with the level's numeral.</summary>
internal sealed class ChallengerLevelDisplay : Stagelet
{
    public int MaxLevel { get; init; }

    public void SetLevel(int level)
    {
        // The panels are the children of the node, beginning with the one for level 1.
        var shownIndex = Math.Clamp(level, 0, MaxLevel) - 1;
        for (var i = 0; i < Node.Children.Count; i++) Node.Children[i].Active = i == shownIndex;
        if (shownIndex < 0 || shownIndex >= Node.Children.Count) return;
        var text = Node.Children[shownIndex].GetBelow<Label>();
        text?.Phrase = CombinedText.Untranslated(Toolkit.Utilities.Numerals.Get(shownIndex));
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
        Stagenode[] enteringNodes =
        [
            .. parent.AllBelow<Picture>()
                .Select(static picture => picture.Node)
                .Where(node => node != Node && node.Parent != Node && Contains(node)),
        ];
        foreach (var node in enteringNodes) node.SetParent(Node);
    }

    private bool Contains(Stagenode picture)
    {
        var position = areaToMask.ToLocal(picture.WorldPosition);
        var area = areaToMask.Rect;
        return position.X >= area.XMin && position.X < area.XMax && position.Y >= area.YMin && position.Y < area.YMax;
    }
}
