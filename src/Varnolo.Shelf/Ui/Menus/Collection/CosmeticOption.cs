using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Collection;

/// <summary>The interface through which a list of skins controls its tiles.</summary>
internal interface ICosmeticOption
{
    void SetOptionSkin(Sprite skin);

    void OnSelected();

    void OnDeselected();

    /// <summary>Shows the skin as unlocked or locked.</summary>
    void UpdateLockedState(bool isUnlocked);

    void UpdateEquippedState(bool value);

    /// <summary>Marks the skin as new. Called when a skin appears that the player hasn't looked at yet.</summary>
    void OnVisible();

    /// <summary>Removes the mark. Called when the player has looked at the skin.</summary>
    void OnViewed();
}

/// <summary>A skin's tile, whose properties are set one at a time. Each change rebuilds the tile's content.</summary>
internal abstract class CosmeticOption : Widget, ICosmeticOption
{
    private bool _isSelected, _isEquipped, _isNew, _isUnlocked = true;
    private Stagenode? _card;

    public RarityLook Rarity { get; init; } = RarityLook.All[0];

    /// <summary>Explains when the skin will be unlocked.</summary>
    public CombinedText Lock { get; init; } = CombinedText.Empty;

    public override Vector2 PreferredSize => new(232, 296);

    protected abstract Sprite Skin { get; }

    public abstract void SetOptionSkin(Sprite skin);

    public void OnSelected() => Set(ref _isSelected, true);

    public void OnDeselected() => Set(ref _isSelected, false);

    public void UpdateLockedState(bool isUnlocked) => Set(ref _isUnlocked, isUnlocked);

    public void UpdateEquippedState(bool value) => Set(ref _isEquipped, value);

    /// <summary>Marks the skin as new.</summary>
    public void OnVisible() => Set(ref _isNew, true);

    /// <summary>Removes the mark of a new skin.</summary>
    public void OnViewed() => Set(ref _isNew, false);

    protected override void Build() => Show();

    protected void Show()
    {
        if (!IsOnNode) return;
        _card?.DestroyNow();
        var card = new Card(Skin)
        {
            Rarity = Rarity,
            Lock = _isUnlocked ? CombinedText.Empty : Lock,
            IsChosen = _isSelected,
            IsInUse = _isEquipped,
            IsNew = _isNew,
        };
        _card = card.In(Rect.Around(default, Node.Size));
        Node.Add(_card);
    }

    private void Set(ref bool state, bool value)
    {
        state = value;
        Show();
    }
}

/// <summary>The tile of a board.</summary>
internal sealed class BoardOption : CosmeticOption
{
    private static readonly Sprite Empty = new(static (_, _) => { });

    private Sprite _skin = Empty;

    protected override Sprite Skin => _skin;

    public override void SetOptionSkin(Sprite skin)
    {
        _skin = skin;
        Show();
    }
}

/// <summary>The tile of a set of stones, whose pictures are added one at a time.</summary>
internal sealed class StoneOption : CosmeticOption
{
    private const int Columns = 2, Rows = 3;

    private readonly List<Sprite> _stones = [];

    protected override Sprite Skin
    {
        get
        {
            Sprite[] stones = [.. _stones];
            return new((canvas, area) =>
            {
                var side = area.Height / Rows;
                var left = area.MidX - Columns / 2f * side;
                for (var i = 0; i < stones.Length; i++)
                {
                    var (row, column) = Math.DivRem(i, Columns);
                    stones[i].PaintOn(canvas, SKRect.Create(left + column * side, area.Top + row * side, side, side));
                }
            }) { Size = new(Columns, Rows) };
        }
    }

    public override void SetOptionSkin(Sprite skin)
    {
        if (_stones.Count == Columns * Rows) Log.Info("[Collectibles] no empty image slots");
        else _stones.Add(skin);
        Show();
    }
}
