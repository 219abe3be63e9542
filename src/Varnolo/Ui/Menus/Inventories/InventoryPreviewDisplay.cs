/*
 * Shows one inventory item at a time in a fixed set of parts that are refilled, not rebuilt, for
 * each selection. `InventoryDisplaySet` calls `PreviewInventoryItem` with the item and its two
 * actions, or `Hide` if there is no item. The item's `ItemLook` decides which parts are active:
 * the board for a boost, the picture for anything else, and the progress bar for shards. Both
 * buttons take their label, click and state from an `ItemAction`.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Loadouts;
using Varnolo.Ui.Match;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>Shows the selected item: its picture or a demonstration on a small board, with a description and buttons.</summary>
public sealed class InventoryPreviewDisplay : Widget
{
    private const float Left = 552, Width = 488;

    private readonly Picture _picture = new();
    private readonly RuleDemo _demo = new();
    private readonly Stagenode _board, _pictureNode, _shards;
    private readonly Label _name = new(Typography.Bold(FontSize.Headline)) { Align = TextAlign.Left, Fit = TextFit.WrapAndShrink };
    private readonly Label _text = new(Typography.Text) { Align = TextAlign.Left, Fit = TextFit.WrapAndShrink };
    private readonly Label _facts = new(Typography.Caption with { Color = Color.White }) { Align = TextAlign.Left, Fit = TextFit.WrapAndShrink };
    /// <summary>
    /// Covers 424 to 640, the same area as the description (424 to 544) and the facts (552 to 640)
    /// together. A look that fills both the buffs and those texts would draw them over each other.
    /// </summary>
    private readonly Stagenode _buffs = new("Buffs", Grid.Box(Left, 424, Width, 216)) { new VerticalGroup { Spacing = 16 } };
    private readonly ProgressBar _progress = new(1);
    private readonly MainButton _mainButton = new(CombinedText.Empty);
    private readonly SideButton _loadoutButton = new(CombinedText.Empty);

    public InventoryPreviewDisplay()
    {
        // The board and the picture share this centre, so only one of them may be active at a
        // time.
        var middle = new Vector2(-262, 314);
        _board = new Stagenode("Board", Rect.Around(middle, RuleDemo.Size)) { _demo };
        _pictureNode = new Stagenode("Thing", Rect.Around(middle, new(360))) { _picture };
        _shards = _progress.At(Left, 570, Width);
    }

    /// <summary>The item that is shown, or null.</summary>
    public InventoryItemDisplay.ItemCache? InventoryItem { get; private set; }

    public override Vector2 PreferredSize => Canvas.Size;

    /// <summary>
    /// Leaves the old texts and pictures in place, since the next `PreviewInventoryItem` overwrites
    /// them before it returns.
    /// </summary>
    public void Hide()
    {
        InventoryItem = null;
        Node.Active = false;
    }

    /// <param name="mainAction">What the main button does.</param>
    /// <param name="loadoutAction">What the second button does.</param>
    internal void PreviewInventoryItem(InventoryItemDisplay.ItemCache item, ItemAction mainAction, ItemAction loadoutAction)
    {
        InventoryItem = item;
        Node.Active = true;
        var look = ItemLook.Of(item);
        _name.Phrase = look.Name.ToUpper();
        _text.Phrase = look.Text;
        _facts.Phrase = look.Facts;
        _picture.Sprite = look.Picture;
        // Switching the board off and on restarts its demonstration.
        _board.Active = false;
        // Set while the board is off, so that the new demonstration is in place when the board
        // comes on again.
        _demo.Board = look.Boost?.Demo ?? "";
        _board.Active = look.Boost != null;
        _pictureNode.Active = look.Boost == null;
        _shards.Active = look.IsShard;
        // Other items leave the old numbers in the hidden bar. With 3 shards of 10 needed, the
        // goal becomes 10 and the value 3.
        if (look.IsShard)
        {
            _progress.Goal = look.Needed;
            _progress.Value = look.Amount;
        }

        // Buff rows are the only parts made anew for each item, so the previous ones must go first
        // or they would pile up. Looping over a copy keeps the removal from disturbing the loop.
        foreach (var child in _buffs.Children.ToArray()) child.DestroyNow();
        foreach (var buff in look.Buffs) _buffs.Add(BuildBuff(buff));
        UpdateButton(_mainButton, mainAction);
        UpdateButton(_loadoutButton, loadoutAction);
    }

    /// <summary>
    /// Attaches the parts that the fields and the constructor created. A new part must be added
    /// here too, or `PreviewInventoryItem` would fill it without it being seen.
    /// </summary>
    protected override void Build()
    {
        Node.Add(_board);
        Node.Add(_pictureNode);
        Node.Add(Grid.At("Name", Left, 296, Width, 120, _name));
        Node.Add(Grid.At("Words", Left, 424, Width, 120, _text));
        Node.Add(Grid.At("Facts", Left, 552, Width, 88, _facts));
        Node.Add(_buffs);
        Node.Add(_shards);
        Node.Add(_mainButton.At(Left, 664, Width));
        Node.Add(_loadoutButton.At(Left, 852, Width));
        Node.Add(new RtlLayout());
    }

    private static Stagenode BuildBuff(PlayerBuff buff)
    {
        var display = new PlayerBuffDisplay
        {
            BuffIcon = new(),
            BuffDescription = new(Typography.Caption) { Align = TextAlign.Left, Fit = TextFit.WrapAndShrink },
        };
        display.DisplayBuff(buff.Icon, buff.Description);
        // Positions are centres measured from the row's middle. With a width of 488, the icon's
        // centre is 32 - 244 = -212, so it spans -244 to -180, flush with the left edge. The words
        // span -164 to 244, which leaves a gap of 16 and ends at the right edge.
        return new("Buff", Rect.Around(0, 0, Width, 64))
        {
            display,
            new Stagenode("Icon", Rect.Around(32 - Width / 2, 0, 64, 64)) { display.BuffIcon },
            new Stagenode("Words", Rect.Around(40, 0, Width - 80, 64)) { display.BuffDescription },
            new RtlLayout(),
        };
    }

    /// <summary>
    /// Handles three cases: `None` hides the button, an action without `Run` shows its label but
    /// can't be clicked, and one with `Run` can. Records compare by value, so a disabled action
    /// with an empty label would equal `None` and be hidden as well.
    /// </summary>
    private static void UpdateButton(TextButton button, ItemAction action)
    {
        button.Text = action.Label;
        button.Clicked = action.Run;
        button.Node.Active = action != ItemAction.None;
        button.IsInteractable = action.Run != null;
    }
}

/// <summary>What a button does with the item in the preview.</summary>
/// <param name="Run">The action, or null if the button is disabled.</param>
internal sealed record ItemAction(CombinedText Label, Action? Run)
{
    /// <summary>There is nothing to do, so the button is hidden.</summary>
    public static readonly ItemAction None = new(CombinedText.Empty, Run: null);

    /// <summary>Shows the item's state on a disabled button.</summary>
    public static ItemAction Disabled(CombinedText label) => new(label, Run: null);
}
