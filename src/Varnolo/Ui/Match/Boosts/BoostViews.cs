/*
 * Puts one side's boost buttons on the stage and hands the same buttons to a BoostBar, which keeps
 * them in step with the match. Each public constructor makes one button per BoostKind, and its
 * private one lays them out. Init must follow construction, as it connects the bar to the match
 * and to taps.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Match.Boosts;

/// <summary>The view with the boosts of one side.</summary>
internal abstract class BoostView : View
{
    private readonly BoostBar _boostBar;

    private protected BoostView(Stagenode group, BoostTouchable[] buttons, bool isLocalPlayer)
    {
        _boostBar = new(buttons, isLocalPlayer);
        // The bar goes on the group itself, because it switches its own node off in matches
        // without boosts, and the buttons must vanish with it.
        group.Add(_boostBar);
        Content = new Stagenode("Content") { group }.Fill();
    }

    public override void Init()
    {
        base.Init();
        // Call this once per view: a second call would subscribe again, and each tap would be
        // handled twice.
        _boostBar.Init();
    }
}

/// <summary>The player's boosts, in a strip below the board.</summary>
internal sealed class PlayerBoostView : BoostView, IView<BottomBarState>
{
    private const float Width = 204, Height = 160;

    /// <summary>
    /// The array is built before the layout, so that the group and the bar share the same
    /// instances.
    /// </summary>
    public PlayerBoostView() : this([.. BoostKind.All.Select(static kind => new BoostTouchable(kind))]) { }

    private PlayerBoostView(BoostTouchable[] buttons) : base(
        new("Boosts", Grid.Box(0, 1690, Canvas.Width, Height))
        {
            new HorizontalGroup { Spacing = 41 },
            buttons.Select(static button => new Stagenode(button.Kind.Id, Rect.Around(0, 0, Width, Height)) { button }),
        },
        buttons, isLocalPlayer: true)
    { }

    public BottomBarState ViewType => BottomBarState.Boosts;
}

/// <summary>The opponent's boosts, to the left of the board.</summary>
internal sealed class LeftSideOpponentBoosts : BoostView, IView<LeftSideMenu>
{
    private const float Side = 92, Gap = 24;
    /// <summary>
    /// Must cover BoostKind.All: four buttons take 4 * 92 + 3 * 24 = 440, the height of the box.
    /// </summary>
    private const int MaxBoosts = 4;

    public LeftSideOpponentBoosts() : this([.. BoostKind.All.Select(static kind => new BoostTouchable(kind, isOpponentBoost: true))]) { }

    private LeftSideOpponentBoosts(BoostTouchable[] buttons) : base(
        new("Boosts", Grid.Box(Grid.Margin, 344, Side, MaxBoosts * Side + (MaxBoosts - 1) * Gap))
        {
            new BesideBoard(),
            new VerticalGroup { Spacing = Gap, Align = new(.5f, 0) },
            buttons.Select(static button => new Stagenode(button.Kind.Id, Rect.Around(0, 0, Side, Side)) { button }),
        },
        buttons, isLocalPlayer: false)
    { }

    public LeftSideMenu ViewType => LeftSideMenu.OpponentBoosts;
}
