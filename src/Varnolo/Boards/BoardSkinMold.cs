using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Effects;
using Varnolo.Match.Engine;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Boards;

/// <summary>
/// Builds a board. The player's pits run down the left side to the store at the bottom, and the opponent's run up the
/// right side to the store at the top, so that sowing always goes in the same direction. On a sideways board, the player's pits
/// are in the lower row, and their store is on the right.
/// </summary>
public static class BoardSkinMold
{
    /// <summary>The vertical positions of the stores: the opponent's at the top and the player's at the bottom.</summary>
    internal const float TopStore = 522, BottomStore = -570;

    private const float PitColumn = 135;
    private const float TopRow = 346, RowStep = 151.2f;
    private const float ScoreColumn = 204, ScoreRow = 784;

    /// <summary>The distance from the centre of a pit to its counter.</summary>
    private const float CounterDistance = 151;

    /// <summary>The distance between stones while there is enough room, in scene units.</summary>
    private const float StoneDistance = .42f;

    private static readonly Sprite PlayerAura = HaloArt.Aura(Palette.Player), OpponentAura = HaloArt.Aura(Palette.Opponent);
    private static readonly Vector2 PitSize = new(186, 136), StoreSize = new(600, 150);

    // Half the size of the boxes that contain the centres of the stones.
    private static readonly Vector2 PitBounds = new(52, 31), StoreBounds = new(240, 38);

    // Opacity is the transparency of a single picture, and Alpha that of a whole group.

    private static readonly Clip Appear = new(
        new ClipTrack(ClipProperty.Scale, Curve.Between(1.12f, 1, .25f, Curve.EaseOut)),
        new ClipTrack(ClipProperty.Opacity, Curve.Between(0, 1, .18f)));

    private static readonly Clip AppearFaintly = new(new ClipTrack(ClipProperty.Opacity, Curve.Between(0, .4f, .3f)));

    /// <summary>The animation of the ring around a store that has earned an extra move.</summary>
    private static readonly Clip ExtraMoveRing = new(
        new ClipTrack(ClipProperty.Scale, Curve.Between(1, 1.15f, .3f, Curve.EaseOut)),
        new ClipTrack(ClipProperty.Opacity, Curve.Through((0, 1), (.12f, 1), (.3f, 0))));

    private static readonly Clip FadeGroupIn = new(new ClipTrack(ClipProperty.Alpha, Curve.Between(0, 1, .15f)));

    private static readonly Clip FadeGroupOut = new(new ClipTrack(ClipProperty.Alpha, Curve.Between(1, 0, .3f)));

    // The animation of the mark on a pit that has just been sown. It stays until the stones are in the air, so that players see where they come from.
    private static readonly Clip SownMark = new(
        new ClipTrack(ClipProperty.Scale, Curve.Between(1, 1.08f, .7f, Curve.EaseOut)),
        new ClipTrack(ClipProperty.Opacity, Curve.Through((0, 1), (.3f, 1), (.7f, 0))));

    private static readonly Clip Flash = BuildFlashClip(1), Glimmer = BuildFlashClip(.25f);
    private static readonly Clip Invitation = new(new ClipTrack(ClipProperty.Opacity, Curve.Through((0, 0), (.2f, 1), (.6f, 1), (1, 0))));

    private static readonly Clip Refusal = new(
        new ClipTrack(ClipProperty.X, Curve.Through((0, 0), (.06f, -14), (.14f, 12), (.22f, -9), (.3f, 5), (.4f, 0))),
        new ClipTrack(ClipProperty.Opacity, Curve.Through((0, 1), (.25f, 1), (.45f, 0))));

    private const float FadeSeconds = .15f, PulseSeconds = 1.4f;

    private static readonly AnimatorState[] States =
    [
        new(BoardSkin.IdleState, new Clip(Alpha("Won", 0), Alpha("Lost", 0))),
        new(BoardSkin.PlayerWonState, new Clip(Alpha("Won", 1), Pulse("Won/Ribbon"), Pulse("Scores/Target"))),
        new(BoardSkin.OpponentWonState, new Clip(Alpha("Lost", 1), Pulse("Scores/Target"))),
    ];

    private static readonly AnimatorTransition[] Transitions =
    [
        FromAnyState(BoardSkin.IdleTrigger, BoardSkin.IdleState),
        FromAnyState(BoardSkin.PlayerWonTrigger, BoardSkin.PlayerWonState),
        FromAnyState(BoardSkin.OpponentWonTrigger, BoardSkin.OpponentWonState),
    ];

    private static AnimatorTransition FromAnyState(string trigger, string newState) => new(From: null, trigger, newState, FadeSeconds);

    public static Stagemold From(BoardLook look) => new(() => Build(look));

    private static Stagenode Build(BoardLook look)
    {
        var playerAura = new Picture(PlayerAura);
        var opponentAura = new Picture(OpponentAura);
        var won = new Label(Phrases.BoardRoundWon, BoardTypography.Title);
        var lost = new Label(Phrases.BoardRoundLost, BoardTypography.Title);
        var target = new Label(BoardTypography.Number);
        var tinter = new TurnImageTinter(playerAura, opponentAura);
        var (confetti, showConfetti) = BuildConfetti();
        var animator = new Animator
        {
            States = States,
            Transitions = Transitions,
            StateChanged = (_, state) => showConfetti(state == BoardSkin.PlayerWonState),
        };
        var curtain = new Curtain();
        var lid = new Button { Springs = false };
        var slots = Enumerable.Range(0, BoardStateData.SlotCount).Select(index => BuildSlot(index, look)).ToArray();
        return new Stagenode($"Board {look.Id}")
        {
            new Stagenode("Aura", BoardPose.UprightSlab) { new TurnsWithBoard(BoardPose.SidewaysSlab), playerAura, opponentAura },
            new Stagenode("Slab", BoardPose.UprightSlab) { new TurnsWithBoard(BoardPose.SidewaysSlab), new Picture(look.Slab) },
            slots,
            BuildWinnerRibbon("Won", won, BannerArt.Round, BoardStateData.PlayerStore, Palette.Player),
            BuildWinnerRibbon("Lost", lost, BannerArt.Opponent, BoardStateData.OpponentStore, Palette.Opponent),
            new Stagenode("Scores")
            {
                new IgnoresShake(),
                new AboveBoard(isOnBoard: true),
                new Stagenode("Player", Rect.Around(-ScoreColumn, ScoreRow, 200, 90)) { GetCounter(BoardStateData.PlayerStore) },
                new Stagenode("Opponent", Rect.Around(ScoreColumn, ScoreRow, 200, 90)) { GetCounter(BoardStateData.OpponentStore) },
                new Stagenode("Target", Rect.Around(0, 812, 216, 200))
                {
                    new Picture(SlabArt.Slab(ColorScheme.Sun, 48, 12)),
                    new Stagenode("Caption", Rect.Around(0, 56, 200, 44)) { new Label(Phrases.MatchFirstTo, BoardTypography.Caption) },
                    new Stagenode("Score", Rect.Around(0, -18, 200, 100)) { target },
                },
                confetti,
            },
            BuildLid(look, lid),
            tinter,
            animator,
            curtain,
            new BoardSkin
            {
                Curtain = curtain,
                Slots = [.. slots.Select(static slot => slot.Get<SlotAgent>()!)],
                TargetScore = target,
                WonText = won,
                LostText = lost,
                TurnImageTinter = tinter,
                Animator = animator,
                Lid = lid,
            },
        };

        Label GetCounter(int store) => slots[store].Get<SlotAgent>()!.CounterText;
    }

    /// <summary>Builds the confetti for a won round. The returned action throws it if its argument is true, and lets it fade out otherwise.</summary>
    private static (Stagenode Node, Action<bool> Show) BuildConfetti()
    {
        var particles = EffectMolds.BuildConfetti();
        var fade = new ClipPlayer(FadeGroupOut);
        var node = EffectMolds.PlaceConfetti(particles);
        node.Add(new Group());
        node.Add(fade);
        node.Order = 1;
        return (node, Show);

        void Show(bool isWon)
        {
            if (!isWon)
            {
                fade.Play(ended: _ => particles.Clear());
                return;
            }
            // Make the group opaque again, because it may have faded out after the last win.
            fade.Pose();
            particles.Play();
        }
    }

    private static Stagenode BuildSlot(int index, BoardLook look)
    {
        var isStore = !BoardStateOperations.IsPlayableSlot(index);
        var isPlayersSlot = index <= BoardStateData.PlayerStore;
        var badgeDistance = isPlayersSlot ? -CounterDistance : CounterDistance;
        Color ownersColor = isPlayersSlot ? Palette.Player : Palette.Opponent;
        var counter = new Label(CombinedText.Number(0), isStore ? BoardTypography.Number : BoardTypography.Counter);
        if (isStore)
        {
            counter.Color = ownersColor;
            counter.Align = isPlayersSlot ? TextAlign.Left : TextAlign.Right;
        }
        var hoverLight = new Stagenode("Hover") { new Picture(HaloArt.Fill) { Color = Color.White with { A = .16f } } }.Fill(6);
        hoverLight.Active = false;
        var badge = isStore ? null : new Stagenode("Counter", Rect.Around(badgeDistance, 0, 60, 60))
        {
            new TurnsWithBoard(),
            new Picture(SlabArt.Slab(isPlayersSlot ? ColorScheme.Player : ColorScheme.Opponent, SlabArt.Pill, 6)),
            counter,
        };
        var (outOfReachShade, forecast, forecastText) = BuildBoostMarks(isStore, badgeDistance);
        var agent = new SlotAgent
        {
            SlotIndex = index,
            Badge = badge,
            Bounds = (isStore ? StoreBounds : PitBounds) / Canvas.PixelsPerUnit,
            DefaultMinDistance = StoneDistance,
            CounterText = counter,

            // Marks that are shown and hidden
            HoverLight = isPlayersSlot && !isStore ? hoverLight : null,
            BestMoveHint = new Picture(HaloArt.Beacon) { Color = Palette.Cream },
            SowHint = BuildMark("Sow", Palette.Cream, AppearFaintly),
            ExtraMoveHint = BuildMark("Extra move", Palette.Sun),
            CaptureHint = BuildMark("Capture", Palette.Go),
            BoostEligibleHint = BuildMark("Boost", Palette.Lilac),
            EarlyTap = BuildMark("Early tap", Palette.Player),
            SowTapAnimation = BuildMark("Sown", SKColors.White, SownMark),
            OutOfReachShade = outOfReachShade,
            Forecast = forecast,
            ForecastText = forecastText,
            StoreHighlight = isStore ? BuildReward() : null,

            // Lights that are invisible until their clips play
            EmptySlotAnimation = new ClipPlayer(Flash),
            CaptureOutlineAnimation = new ClipPlayer(Flash),
            PassingOutline = Glimmer,
            InvitationAnimation = new ClipPlayer(Invitation),
            RefusalAnimation = new ClipPlayer(Refusal),
        };
        return new Stagenode($"Slot {index}", GetPlace(index))
        {
            new TurnsWithBoard(GetSidewaysPlace(index)),
            new Picture(look.Hollow),
            // Mark a store with its owner's colour, because nothing else shows whose it is.
            new Stagenode("Owner")
            {
                new Picture(isStore ? HaloArt.Edge : null) { Color = ownersColor with { A = .8f } },
            }.Fill(),
            hoverLight,
            new Stagenode("Best move") { agent.BestMoveHint }.Fill(),
            BuildLight("Empty", HaloArt.Fill, SKColors.White, agent.EmptySlotAnimation).Fill(6),
            BuildLight("Outline", HaloArt.Edge, Palette.Go, agent.CaptureOutlineAnimation),
            BuildLight("Invitation", HaloArt.Edge, Palette.Player, agent.InvitationAnimation),
            BuildLight("Refusal", HaloArt.Fill, Palette.Night, agent.RefusalAnimation).Fill(6),
            agent.SowHint,
            agent.ExtraMoveHint,
            agent.CaptureHint,
            agent.BoostEligibleHint,
            agent.EarlyTap,
            agent.SowTapAnimation,
            outOfReachShade,
            badge != null ? new[] { badge } : [],
            forecast,
            agent.StoreHighlight is { } storeHighlight ? new[] { storeHighlight } : [],
            agent,
        };
    }

    private static Clip BuildFlashClip(float strength) => new(new ClipTrack(ClipProperty.Opacity, Curve.Through((0, 0), (.1f, strength), (.6f, 0))));

    /// <summary>Builds a light that's invisible until its clip plays.</summary>
    private static Stagenode BuildLight(string name, Sprite light, Color color, ClipPlayer player) =>
        new Stagenode(name) { new Picture(light) { Color = color with { A = 0 } }, player }.Fill();

    private static Stagenode BuildMark(string name, Color color, Clip? motion = null)
    {
        var mark = new Stagenode(name) { new Picture(HaloArt.Edge) { Color = color }, new ClipPlayer(motion ?? Appear) { PlaysOnEnable = true } }.Fill();
        mark.Active = false;
        return mark;
    }

    /// <summary>Builds the effect for an extra move: a golden ring and sparks, drawn over the stones.</summary>
    private static Stagenode BuildReward()
    {
        var reward = new Stagenode("Reward")
        {
            new Stagenode("Ring") { new Picture(HaloArt.Edge) { Color = Palette.Sun }, new ClipPlayer(ExtraMoveRing) { PlaysOnEnable = true } }.Fill(),
            new Stagenode("Sparks") { EffectMolds.BuildSparks(12) }.Fill(40),
        }.Fill();
        reward.Order = 1;
        reward.Active = false;
        return reward;
    }

    /// <summary>Builds the marks drawn over the stones: a shade for slots that the boost can't affect, and the number of stones it would leave.</summary>
    private static (Stagenode OutOfReach, Stagenode Forecast, Label Text) BuildBoostMarks(bool isStore, float badgeDistance)
    {
        var shade = new Stagenode("Out of reach")
        {
            new Group(),
            new ClipPlayer(FadeGroupIn) { PlaysOnEnable = true },
            new Picture(HaloArt.Fill) { Color = (Color)Palette.Night with { A = .62f } },
        }.Fill();
        var text = new Label(ColorScheme.Sun.TextStyle(isStore ? 56 : 44));
        var forecast = new Stagenode("Forecast")
        {
            new Picture(HaloArt.Fill) { Color = (Color)Palette.Sun with { A = .2f } },
            new Stagenode("Number", isStore ? Rect.Around(0, 0, 128, 84) : Rect.Around(badgeDistance, 0, 76, 76))
            {
                new TurnsWithBoard(),
                new ClipPlayer(Motions.Pop) { PlaysOnEnable = true }, new Picture(SlabArt.Slab(ColorScheme.Sun, SlabArt.Pill, 6)), text,
            },
        }.Fill();
        shade.Order = 1;
        forecast.Order = 1;
        shade.Active = false;
        forecast.Active = false;
        return (shade, forecast, text);
    }

    /// <summary>Builds a cover in the board's own material, drawn over everything on the board.</summary>
    private static Stagenode BuildLid(BoardLook look, Button button)
    {
        var lid = new Stagenode("Lid", BoardPose.UprightSlab)
        {
            new TurnsWithBoard(BoardPose.SidewaysSlab),
            new Group(),
            new ClipPlayer(FadeGroupIn) { PlaysOnEnable = true },
            new Picture(look.Slab),
            button,
            new Stagenode("Sign", Rect.Around(0, -180, 320, 320))
            {
                new TurnsWithBoard(Rect.Around(0, 0, 320, 320)),
                new Picture(look.Hollow),
                new Stagenode("Pause") { new Picture(IconArt.Pause) }.Fill(64),
            },
        };
        lid.Order = 1;
        lid.Active = false;
        return lid;
    }

    /// <summary>Builds the announcement of the winner: a light on their store, and a ribbon over all stones.</summary>
    private static Stagenode BuildWinnerRibbon(string name, Label text, Sprite ribbon, int store, Color color)
    {
        text.Fit = TextFit.Shrink;
        var ribbonNode = new Stagenode("Ribbon", Rect.Around(0, 0, 760, 150))
        {
            new Picture(ribbon), new Stagenode("Words", Rect.Around(0, 0, 588, 150)) { text },
        };
        ribbonNode.Order = 1;
        return new(name)
        {
            new Group { Alpha = 0 },
            new Stagenode("Store", GetPlace(store))
            {
                new TurnsWithBoard(GetSidewaysPlace(store)),
                new Picture(HaloArt.Edge) { Color = color },
                new Stagenode("Light") { new Picture(HaloArt.Fill) { Color = color with { A = .25f } } }.Fill(6),
            },
            ribbonNode,
        };
    }

    internal static Rect GetPlace(int index) => index switch
    {
        BoardStateData.PlayerStore => Rect.Around(new(0, BottomStore), StoreSize),
        BoardStateData.OpponentStore => Rect.Around(new(0, TopStore), StoreSize),
        < BoardStateData.PlayerStore => Rect.Around(new(-PitColumn, TopRow - RowStep * index), PitSize),
        // The opponent's pits are opposite the player's, so their last one is at the top.
        _ => Rect.Around(new(PitColumn, TopRow - RowStep * BoardStateOperations.GetOppositeSlotIndex(index)), PitSize),
    };

    /// <summary>Returns the slot's place on a sideways board. Both players' slots are equally far from its middle.</summary>
    internal static Rect GetSidewaysPlace(int index)
    {
        var place = GetPlace(index);
        var otherPlayersPlace = GetPlace(BoardStateOperations.GetWrappedIndex(index + BoardStateData.SlotCount / 2));
        var fromMiddle = (place.Center - otherPlayersPlace.Center) / 2;
        return BoardPose.TurnSideways(Rect.Around(fromMiddle, place.Size));
    }

    private static ClipTrack Alpha(string path, float alpha) => new(ClipProperty.Alpha, Curve.Through((0, alpha)), path);

    private static ClipTrack Pulse(string path) =>
        new(ClipProperty.Scale, Curve.Through((0, 1), (.18f, 1.28f), (.5f, .94f), (.8f, 1.05f), (PulseSeconds, 1)), path);
}
