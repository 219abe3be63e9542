using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Powerups;
using Varnolo.Sound;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Match.Boosts;

/// <summary>
/// A boost beside the board: how many the player has, what using one costs, and whether it can be used now. The opponent's boosts are smaller, and the player
/// can't use them.
/// </summary>
public sealed class BoostTouchable : MenuTouchable
{
    /// <summary>How long an opponent's boost is animated before it takes effect, in seconds.</summary>
    public const float ActivatedSeconds = .8f;

    private const float BadgeSize = 60, OpponentBadgeSize = 44;

    private static readonly Color DimmedBackground = new(.5f, .46f, .66f), DimmedIcon = new(.78f, .74f, .9f);

    private static readonly Clip Lift = new(new ClipTrack(ClipProperty.Y, Curve.Between(0, 22, .2f, Curve.Settle)));
    private static readonly Clip Refuse = new(new ClipTrack(
        ClipProperty.X, Curve.Through((0, 0), (.06f, -12), (.14f, 10), (.22f, -7), (.3f, 4), (.38f, 0))));

    private static readonly Clip Beat = new(new ClipTrack(ClipProperty.Scale, Curve.Through((0, 1), (.12f, 1.6f), (.26f, 1), (.4f, 1.45f), (.6f, 1))));

    // The animation ends when the boost takes effect.
    private static readonly Clip Strike = new(
        new ClipTrack(ClipProperty.X, Curve.Through((0, 0), (.16f, 56), (.55f, 56), (.8f, 0))),
        new ClipTrack(ClipProperty.Scale, Curve.Through((0, 1), (.16f, 1.7f), (.55f, 1.6f), (.8f, 1))),
        new ClipTrack(ClipProperty.Rotation, Curve.Through((0, 0), (.16f, 10), (.28f, -10), (.4f, 8), (.52f, -6), (.64f, 0))));

    private readonly ClipPlayer _motion = new(), _costMotion = new(Beat);
    private readonly Picture _background, _icon;
    private readonly Label _name;
    private readonly Badge _count = new();
    private readonly Label _costText = new(ColorScheme.Frame.TextStyle(FontSize.Tag));
    private readonly Picture _glow = new(BoostArt.Chosen);
    private readonly Stagenode _cost, _cancelIcon, _purchaseIcon;
    private readonly Noise _refusal = new(BoardSounds.Refusal, Noise.SlightVariation);

    /// <summary>How the button looks now, which depends on <see cref="StateData"/>.</summary>
    private BoostTouchableState? _look;

    public BoostTouchable(BoostKind kind, bool isOpponentBoost = false)
    {
        Kind = kind;
        IsOpponentBoost = isOpponentBoost;
        StateData = new(kind.Id) { IsOnePerGameBoost = kind.IsPerk };
        _background = new(isOpponentBoost ? SlabArt.Sweet(kind.ColorScheme, corner: 28, depth: 8) : SlabArt.Sweet(kind.ColorScheme, corner: 44, depth: 12));
        _icon = new(kind.Icon);
        _name = new(kind.Title, kind.ColorScheme.TextStyle(FontSize.Tag)) { Fit = TextFit.Shrink };
        _cost = new("Cost", Rect.Around(0, 0, 88, 52))
        {
            _costMotion,
            new Picture(SlabArt.Slab(ColorScheme.Frame, SlabArt.Pill, 6)),
            new Stagenode("Stone", Rect.Around(-20, 0, 36, 36)) { new Picture(StoneArt.Glass[0]) },
            new Stagenode("Stones", Rect.Around(20, 0, 40, 44)) { _costText },
        };
        _cancelIcon = BuildCornerIcon("Put down", ColorScheme.Opponent, IconArt.Close);
        _purchaseIcon = BuildCornerIcon("Get more", ColorScheme.Go, IconArt.Plus);
    }

    /// <summary>
    /// Raised with <see cref="StateData"/> for every tap, even if the boost can't be used. The base class then also raises its own event of this name, without
    /// data.
    /// </summary>
    public new event Action<BoostStateData>? ButtonAction;

    public BoostKind Kind { get; }

    public bool IsOpponentBoost { get; }

    /// <summary>What the match says about the boost.</summary>
    public BoostStateData StateData { get; private set; }

    /// <summary>How many stones it costs to use the boost. Not shown on free boosts and on the opponent's.</summary>
    public int BoostCost { get; private set; } = 1;

    public void SetState(BoostStateData stateData)
    {
        StateData = stateData with { IsOnePerGameBoost = stateData.IsOnePerGameBoost || Kind.IsPerk };
        Refresh();
    }

    public void SetBoostCost(int cost)
    {
        BoostCost = cost;
        Refresh();
    }

    /// <summary>The button together with its count and cost, which extend beyond it. Lessons light up this area.</summary>
    public Stagenode Surroundings { get; } = new("Surroundings")
    {
        AnchorMin = Vector2.Zero, AnchorMax = Vector2.One, OffsetMin = new(-32, -46), OffsetMax = new(32),
    };

    public override void Touch()
    {
        ButtonAction?.Invoke(StateData);
        base.Touch();
    }

    /// <summary>Announces that the opponent is about to use this boost.</summary>
    public void PlayActivatedAnimation()
    {
        if (!IsOpponentBoost) return;
        // Don't bring the node itself to the front, because its place in the column depends on its place among the other nodes.
        Node.Order = 1;
        _motion.Play(Strike, ended: _ => Node.Order = null);
    }

    /// <summary>Shows that the boost can't be used now.</summary>
    /// <param name="isTooExpensive">Whether the cost is the reason. The cost then pulses if it's the player's turn and they have this boost.</param>
    public void PlayRefusal(bool isTooExpensive = false)
    {
        _motion.Play(Refuse);
        if (isTooExpensive && StateData is { IsPlayerTurn: true, InventoryCount: > 0 } && _cost.Active) _costMotion.Play();
        _refusal.Play();
    }

    protected override void Awake()
    {
        base.Awake();
        var size = Node.Size;
        var face = new Stagenode("Face") { _motion, _glow, _background }.Fill();
        if (IsOpponentBoost) face.Add(new Stagenode("Sign") { _icon }.Fill(size.X * .2f));
        else
        {
            face.Add(new Stagenode("Sign", Rect.Around(0, 32, 76, 76)) { _icon });
            face.Add(new Stagenode("Name", Rect.Around(0, -28, size.X - 16, 40)) { _name });
            face.Add(Attach(_cost, new(.5f, 0), new(0, -4)));
            face.Add(Attach(_cancelIcon, Vector2.One, new(-6)));
            face.Add(Attach(_purchaseIcon, Vector2.One, new(-6)));
        }
        Node.Add(new Button());
        face.Add(_count.OnCorner(IsOpponentBoost ? OpponentBadgeSize : BadgeSize));
        Node.Add(face);
        Node.Add(Surroundings);
        Refresh();
    }

    private static Stagenode Attach(Stagenode node, Vector2 anchor, Vector2 position)
    {
        node.Anchor = anchor;
        node.AnchoredPosition = position;
        return node;
    }

    private static Stagenode BuildCornerIcon(string name, ColorScheme colorScheme, Sprite icon) => new(name, Rect.Around(0, 0, BadgeSize, BadgeSize))
    {
        new Picture(SlabArt.Slab(colorScheme, SlabArt.Pill, 6)),
        new Stagenode("Sign") { new Picture(icon) }.Fill(14),
    };

    private void Refresh()
    {
        if (!IsOnNode) return;
        var look = IsOpponentBoost ? BoostTouchableState.OfOpponent(StateData) : BoostTouchableState.Of(StateData);
        _count.Count = look.IsChosen ? 0 : StateData.InventoryCount;
        _cost.Active = BoostCost > 0 && !IsOpponentBoost;
        _costText.SetNumber(BoostCost);
        if (look == _look) return;
        var wasChosen = _look?.IsChosen == true;
        if (look.IsChosen) _motion.Play(Lift);
        else if (wasChosen) _motion.Play(Lift, speed: -1);
        _look = look;
        Activate(look.IsActive);
        // Only the pictures are dimmed, so that the name stays readable.
        _background.Color = look.IsActive ? Color.White : DimmedBackground;
        _icon.Color = look.IsActive ? Color.White : DimmedIcon;
        _glow.Enabled = look.IsChosen;
        _cancelIcon.Active = look.IsChosen;
        _purchaseIcon.Active = look.IsForSale;
    }
}
