using ImGuiNET;
using Stagix;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Values;
using Varnolo.Sound;

namespace Varnolo.Debug.Tools;

/// <summary>Shows how many objects are loaded, the changes since a snapshot, and the tree of all nodes.</summary>
internal sealed class DebugScreenResources : DebugScreen
{
    // Some of these kinds don't exist in this engine. Their rows remain so that reports can be compared.
    private static readonly string[] Kinds = ["All Objects", "Textures", "RenderTextures", "AudioClips", "Meshes", "Materials", "Stagenodes", "Components"];

    private int[] _counts = new int[Kinds.Length];
    private int[]? _snapshot;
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
            _snapshot = [.. _counts];
        }
        for (var i = 0; i < Kinds.Length; i++)
        {
            Gui.Label(Kinds[i]);
            ImGui.SameLine(130);
            Gui.Label($"{_counts[i]}");
            if (_snapshot == null || _counts[i] == _snapshot[i]) continue;
            Gui.Beside();
            var change = _counts[i] - _snapshot[i];
            Gui.Label(change > 0 ? $" +{change}" : $" -{-change}", change > 0 ? Gui.Green : Gui.Red);
        }
        foreach (var root in Stage.Scenes.Roots.ToArray()) DrawNode(root);
        if (_selected is not { IsDestroyed: false }) return;
        Gui.Bold(_selected.Name);
        Gui.Label("Click a component to copy its reference for other tools:");
        if (Gui.Buttons(_selected.Stagelets, static component => component.GetType().Name) is { } component)
            ImGui.SetClipboardText($"{SceneObject.Create(component)}");
    }

    public void Gather()
    {
        Stagenode[] nodes = [.. Stage.Scenes.Roots.SelectMany(static root => root.SelfAndBelow(onlyActive: false))];
        var components = nodes.Sum(static node => node.Stagelets.Count);
        var pictures = Sprite.PaintedCount;
        var sounds = NoiseManager.GetAudioClips().Count(static clip => clip.Sound.IsRendered);
        _counts = [nodes.Length + components + pictures + sounds, pictures, 0, sounds, 0, 0, nodes.Length, components];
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
        ImGui.PushID(node.GetHashCode());
        var flags = node.Children.Count == 0 ? ImGuiTreeNodeFlags.Leaf : ImGuiTreeNodeFlags.None;
        var isOpen = ImGui.TreeNodeEx("##open", flags | ImGuiTreeNodeFlags.AllowItemOverlap);
        ImGui.SameLine();
        if (ImGui.Selectable(node.Name, node == _selected, ImGuiSelectableFlags.None, new(ImGui.CalcTextSize(node.Name).X, 0)))
            _selected = node == _selected ? null : node;
        ImGui.SameLine();
        if (ImGui.SmallButton(node.Active ? "Active" : "Inactive")) node.Active = !node.Active;
        if (isOpen)
        {
            foreach (var child in node.Children.ToArray()) DrawNode(child);
            ImGui.TreePop();
        }
        ImGui.PopID();
    }
}
