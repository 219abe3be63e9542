using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Widgets;

/// <summary>A slot for a boost. It shows the boost and its count, or that it is empty, or the level that unlocks it.</summary>
public sealed class BoostSlot(Action? clicked = null) : Widget
{
    private static readonly TextStyle PlainText = Typography.Caption with { LetterSpacing = 0 };

    private readonly Picture _background = new();
    private readonly Picture _icon = new();
    private readonly LockDisplay _lock = new();
    private readonly Stagenode _iconNode = new("Sign");
    private readonly Label _label = new() { Fit = TextFit.WrapAndShrink };
    private readonly Badge _count = new();
    private readonly Button _button = new();

    /// <summary>The colours, icon and name of the boost in the slot.</summary>
    public (ColorScheme ColorScheme, Sprite Icon, CombinedText Name)? Boost { get; set => Change(ref field, value); }

    /// <summary>The text on an empty slot.</summary>
    public CombinedText EmptyText { get; set => Change(ref field, value); } = CombinedText.Empty;

    public int Count { get => _count.Count; set => _count.Count = value; }

    /// <summary>When the slot is unlocked, for example "LEVEL 25".</summary>
    public CombinedText Lock { get; set => Change(ref field, value); } = CombinedText.Empty;

    public override Vector2 PreferredSize => new(168);

    protected override void Build()
    {
        _button.Clicked = clicked;
        _iconNode.Add(_icon);
        _iconNode.Add(_lock.In(default).Fill());
        Node.Add(_background);
        Node.Add(_button);
        Node.Add(_iconNode);
        Node.Add(new Stagenode("Words", Rect.Around(0, Node.Size.Y * -.25f, 0, 40)) { _label });
        Node.Add(_count.OnCorner());
        Refresh();
    }

    private void Change<T>(ref T field, T value)
    {
        field = value;
        if (IsOnNode) Refresh();
    }

    private void Refresh()
    {
        var isLocked = !Lock.IsEmpty;
        var side = Node.Size.X;
        if (isLocked) Show(SlabArt.Socket, icon: null, Lock, PlainText);
        else if (Boost is { } boost)
            Show(SlabArt.Sweet(boost.ColorScheme, corner: side * .26f, depth: 12), boost.Icon, boost.Name, boost.ColorScheme.TextStyle(FontSize.Tag));
        // The text of an empty slot must fit between its dashes.
        else Show(SlabArt.Waiting, IconArt.Plus, EmptyText, PlainText, margin: 22);

        // The names of boosts may need two lines.
        _label.MaxLines = isLocked ? 1 : 2;
        _lock.SetLocked(isLocked);
        _iconNode.Size = new(side * .5f);
        _iconNode.Position = new(0, _label.Text.Length > 0 ? side * .12f : 0);
        _button.IsInteractable = !isLocked && clicked != null;
    }

    /// <param name="margin">The space on either side of the text.</param>
    private void Show(Sprite background, Sprite? icon, CombinedText text, TextStyle textStyle, float margin = 12)
    {
        _background.Sprite = background;
        _icon.Sprite = icon;
        _label.Phrase = text;
        (_label.Style, var height) = Typography.FitTile(_label.Text, textStyle, height: 46);
        _label.Node.Size = new(Node.Size.X - 2 * margin, height);
    }
}
