/*
 * Counts nodes, components, pictures and sounds, and draws the node tree for inspection. Gather
 * replaces _counts, on request or in each Update while _gathersAlways is set, and DrawGUI compares
 * the result with _snapshot. The tree is read live from the stage in each frame; clicking a name
 * there sets _selected, whose components are then listed below.
 */
using ImGuiNET;
using Stagix;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Values;
using Varnolo.Sound;

namespace Varnolo.Debug.Tools;

/// <summary>Shows how many objects are loaded, the changes since a snapshot, and the tree of all nodes.</summary>
internal sealed class DebugScreenResources : DebugScreen
{
    private (string Kind, int Count)[] _counts = [];
    /// <summary>
    /// Null until the first snapshot, and then no changes are shown. OnEnable doesn't clear it, so
    /// a snapshot can still be compared after the screen was disabled.
    /// </summary>
    private (string Kind, int Count)[]? _snapshot;
    private bool _gathersAlways;
    private Stagenode? _selected;

    public override string GetName() => "Tool/Resources";

    public override void DrawGUI(int width, int height)
    {
        if (Gui.Button("Single Gather"))
        {
            Gather();
            _gathersAlways = false;
        }
        Gui.Beside();
        if (Gui.Button("Constant Gather")) _gathersAlways = !_gathersAlways;
        Gui.Beside();
        if (Gui.Button("Take Snapshot"))
        {
            Gather();
            // Sharing the array is fine, because Gather creates a new one instead of changing it.
            _snapshot = _counts;
        }
        for (var i = 0; i < _counts.Length; i++)
        {
            var (kind, count) = _counts[i];
            Gui.Label(kind);
            ImGui.SameLine(130);
            Gui.Label($"{count}");
            // Entries are matched by index, which relies on Gather listing the same kinds in the
            // same order each time. With 120 in the snapshot, a count of 125 shows +5 and 118
            // shows -2.
            var change = _snapshot == null ? 0 : count - _snapshot[i].Count;
            if (change == 0) continue;
            Gui.Beside();
            if (change > 0) Gui.Label($" +{change}", Gui.Green);
            else Gui.Label($" -{-change}", Gui.Red);
        }
        // Iterates over a copy, because a click in the tree can change nodes while the loop is
        // running.
        foreach (var root in Stage.Scenes.Roots.ToArray()) DrawNode(root);
        // A selected node may have been destroyed since it was clicked, and then its components
        // aren't shown.
        if (_selected is not { IsDestroyed: false }) return;
        Gui.Bold(_selected.Name);
        Gui.Label("Click a component to copy its reference for other tools:");
        if (Gui.Buttons(_selected.Stagelets, static component => component.GetType().Name) is { } component)
            ImGui.SetClipboardText($"{SceneObject.Create(component)}");
    }

    /// <summary>Counts all objects. Some of the kinds don't exist in this engine. They are included so that reports can be compared.</summary>
    public void Gather()
    {
        // Includes inactive nodes, so toggling a node in the tree doesn't by itself change its
        // share of the count.
        Stagenode[] nodes = [.. Stage.Scenes.Roots.SelectMany(static root => root.SelfAndBelow(onlyActive: false))];
        var components = nodes.Sum(static node => node.Stagelets.Count);
        var pictures = Sprite.PaintedCount;
        // Counts only clips whose sound is already rendered, not all clips that exist.
        var sounds = NoiseManager.GetAudioClips().Count(static clip => clip.Sound.IsRendered);
        _counts =
        [
            ("All Objects", nodes.Length + components + pictures + sounds),
            ("Textures", pictures),
            ("RenderTextures", 0),
            ("AudioClips", sounds),
            ("Meshes", 0),
            ("Materials", 0),
            ("Stagenodes", nodes.Length),
            ("Components", components),
        ];
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        _gathersAlways = false;
        Gather();
    }

    protected override void Update()
    {
        if (_gathersAlways) Gather();
    }

    private void DrawNode(Stagenode node)
    {
        // Nodes can share a name, and the arrows all use the same label, so the hash code
        // separates their ImGui identities. It needs the matching PopID at the end.
        ImGui.PushID(node.GetHashCode());
        var flags = node.Children.Count == 0 ? ImGuiTreeNodeFlags.Leaf : ImGuiTreeNodeFlags.None;
        // The overlap flag lets the name and the button on the same row receive clicks.
        var isOpen = ImGui.TreeNodeEx("##open", flags | ImGuiTreeNodeFlags.AllowItemOverlap);
        ImGui.SameLine();
        // The width is limited to the text, as a selectable would otherwise fill the row and leave
        // no room for the button. Clicking the selected node again deselects it.
        if (ImGui.Selectable(node.Name, node == _selected, ImGuiSelectableFlags.None, new(ImGui.CalcTextSize(node.Name).X, 0)))
            _selected = node == _selected ? null : node;
        ImGui.SameLine();
        if (ImGui.SmallButton(node.Active ? "Active" : "Inactive")) node.Active = !node.Active;
        if (isOpen)
        {
            foreach (var child in node.Children.ToArray()) DrawNode(child);
            // TreePop may only be called if TreeNodeEx returned true.
            ImGui.TreePop();
        }
        ImGui.PopID();
    }
}
