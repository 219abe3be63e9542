using Stagix;
using Varnolo.Core.Containers;

namespace Varnolo.Avatars.Rig;

/// <summary>Hides a part of a piece if another part has a higher priority in the same region. For example, a hat hides the hair on top of the head.</summary>
/// <param name="space">The region's name.</param>
public sealed class VisualSpace(string space) : RigStagelet
{
    public string Space { get; } = space;

    /// <summary>Whether the priority follows the drawing order, so that the front piece wins.</summary>
    public bool InheritPriority { get; init; } = true;

    /// <summary>The piece's own priority, if it doesn't inherit one or has no position in the drawing order.</summary>
    public int Priority { get; init; }

    public static void UpdateVisualSpaces(AvatarControl control)
    {
        var rivalsBySpace = new MultiDictionary<string, VisualSpace>();
        foreach (var space in control.Node.AllBelow<VisualSpace>(onlyActive: false)) rivalsBySpace.AddTo(space.Space, space);
        foreach (var rivals in rivalsBySpace.Values)
        {
            var highest = rivals.Max(static rival => rival.GetPriority());
            foreach (var rival in rivals) rival.UpdateWithPriority(highest);
        }
        control.DrawList.Invalidate();
    }

    public int GetPriority()
    {
        if (!InheritPriority) return Priority;
        return FindDrawingOrder() ?? Priority;
    }

    /// <summary>Returns the piece's position in the drawing order. If it has none, logs the reason and returns null.</summary>
    private int? FindDrawingOrder()
    {
        if (Node.GetAbove<AvatarComponent>() is not { } component)
        {
            Log.Warning($"[VisualSpace] AvatarComponent not found in parents of '{Node.Name}'. Using fallback priority.");
            return null;
        }
        if (RenderIndexSet.Instance is not { } order)
        {
            Log.Error($"[VisualSpace] RenderIndexSet.Instance is null! Using fallback priority for '{Node.Name}'.");
            return null;
        }
        if (string.IsNullOrEmpty(component.Space))
        {
            Log.Warning($"[VisualSpace] AvatarComponent.Space is null/empty on '{component.Node.Name}'. Using fallback priority.");
            return null;
        }
        return order.GetSortingIndex(component.Space);
    }

    public void UpdateWithPriority(int priority)
    {
        if (GetPriority() < priority) Hide();
        else Show();
    }

    public void Show() => Node.Active = true;

    public void Hide() => Node.Active = false;
}
