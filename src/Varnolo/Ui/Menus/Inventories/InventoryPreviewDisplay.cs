using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>The thing that the player looks at: on a small board what it does, or else its picture, beside it its words and one button.</summary>
public sealed class InventoryPreviewDisplay : Widget
{
    private const float Left = 552, Width = 488;

    private readonly Picture _picture = new();
    private readonly RuleDemo _demo = new();
    private readonly Stagenode _board, _thing, _shards;
    private readonly Label _name = new(Words.Bold(Words.Headline)) { Align = TextAlign.Left, Fit = TextFit.WrapAndShrink };
    private readonly Label _text = new(Words.Text) { Align = TextAlign.Left, Fit = TextFit.WrapAndShrink };
    private readonly ProgressBar _progress = new(1);
    private readonly MainButton _use = new(CombinedText.Empty);

    public InventoryPreviewDisplay()
    {
        var middle = new Vector2(-262, 314);
        _board = new Stagenode("Board", Rect.Around(middle, RuleDemo.Size)) { _demo };
        _thing = new Stagenode("Thing", Rect.Around(middle, new(360))) { _picture };
        _shards = _progress.At(Left, 668, Width);
    }

    /// <summary>What the button says and does for a thing; no button without words.</summary>
    internal Func<InventoryItemDisplay.ItemCache, (CombinedText Words, Action? Use)> FindUse { get; init; } = static _ => (CombinedText.Empty, null);

    public InventoryItemDisplay.ItemCache? InventoryItem { get; private set; }

    public override Vector2 PreferredSize => new(1080, 1920);

    /// <summary>Null shows nothing.</summary>
    public void PreviewInventoryItem(InventoryItemDisplay.ItemCache? item)
    {
        InventoryItem = item;
        Node.Active = item != null;
        if (item == null) return;
        var look = ItemLook.Of(item);
        (_name.Says, _text.Says, _picture.Sprite) = (look.Name.ToUpper(), look.Text, look.Picture);
        // Off and on again, the board begins from the start.
        _board.Active = false;
        _demo.Rule = look.Boost?.Id ?? "";
        (_board.Active, _thing.Active, _shards.Active) = (look.Boost != null, look.Boost == null, look.IsShard);
        if (look.IsShard) (_progress.Goal, _progress.Value) = (look.Needed, look.Amount);

        (var use, _use.Clicked) = FindUse(item);
        _use.Text = use;
        (_use.Node.Active, _use.IsInteractable) = (!use.IsEmpty, _use.Clicked != null);
    }

    protected override void Build()
    {
        Node.Add(_board);
        Node.Add(_thing);
        Node.Add(Grid.At("Name", Left, 330, Width, 130, _name));
        Node.Add(Grid.At("Words", Left, 470, Width, 180, _text));
        Node.Add(_shards);
        Node.Add(_use.At(Left, 740, Width));
    }
}
