using Stagix;
using Varnolo.Art;
using Varnolo.Players.Profiles;
using Varnolo.Sound;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Effects;

namespace Varnolo.Ui.Results.Stars;

/// <summary>Builds the stars of a level: large ones that land one by one on the results screen, and small ones that pop up on the map.</summary>
public static class StarRow
{
    private const float SideSize = 232, MiddleSize = 308, SpecialSize = 388, PopSeconds = .26f;

    // Each key of a curve is a time in seconds and a value.
    private static readonly Clip Landing = new(new ClipTrack(
        ClipProperty.Scale, new(CurveKey.At(0, .2f, slope: 14), new(.14f, 1.3f), new(.3f, .94f), new(.42f, 1))));

    private static readonly Clip Springing = new(new ClipTrack(
        ClipProperty.Scale, new(CurveKey.At(0, .5f, slope: 6), new(.14f, 1.18f), new(.28f, .96f), new(.38f, 1))));

    /// <summary>The white flash that hides three stars merging into one.</summary>
    private static readonly Clip Flash = new(
        new(ClipProperty.Opacity, new(new(0, 1), new(.06f, 1), new(.26f, 0))), new(ClipProperty.Scale, Curve.Between(.7f, 1.25f, .26f, Curve.EaseOut)));

    private static readonly ParticleStyle Sparks = new(EffectArt.Spark)
    {
        Life = new(.3f, .7f), Size = new(26, 64), Speed = new(260, 900), Drag = 3.4f, Spin = new(-160, 160),
        Colors = [Palette.Sun, Color.Hex(0xFFE9A8), Color.White], AlphaOverLife = new(new(0, 1), new(.5f, 1), new(1, 0)),
    };

    private static readonly ParticleStyle PopSparks = new(EffectArt.Spark)
    {
        Life = new(.32f, .38f), Size = new(30, 38), Speed = new(400, 480), Drag = 3, Colors = [Palette.Sun],
        AlphaOverLife = new(new(0, 1), CurveKey.At(1, 0, slope: -2)),
    };

    private static readonly ParticleStyle Energy = new(EffectArt.Puff)
    {
        Life = new(.35f, .7f), Size = new(18, 46), Speed = new(60, 420), Drag = 2, Colors = [Palette.Sun],
        AlphaOverLife = new(new(0, 1), new(.9f, 1), new(1, 0)), IsRound = true,
    };

    /// <summary>Builds the large row of animated stars, centred on its node.</summary>
    public static AnimatedRankDisplay BuildAnimated(float spacing = .38f) => new()
    {
        StarSpacing = spacing,
        SpecialStarSpacing = AnimatedStar.UpgradeSeconds,
        Stars =
        [
            BuildNormal(Rank.One, Rect.Around(-240, -58, SideSize, SideSize)),
            BuildNormal(Rank.Two, Rect.Around(0, 0, MiddleSize, MiddleSize)),
            BuildNormal(Rank.Three, Rect.Around(240, -58, SideSize, SideSize)),
            BuildSpecial(Rank.Superb, TreasureArt.SuperbStar, lightColors: [Palette.Lilac, Color.White]),
            BuildSpecial(Rank.Perfect, TreasureArt.PerfectStar, lightColors: [Palette.Opponent, Palette.Sun, Color.White]),
        ],
    };

    /// <summary>Builds the stars on a level's stone on the map. New ones pop up.</summary>
    public static RankDisplay BuildOnStone() => new()
    {
        Stars =
        [
            BuildPopping(Rank.One, TreasureArt.Star, LevelArt.StarPlace(0), largest: 96),
            BuildPopping(Rank.Two, TreasureArt.Star, LevelArt.StarPlace(1), largest: 96),
            BuildPopping(Rank.Three, TreasureArt.Star, LevelArt.StarPlace(2), largest: 96),
            BuildPopping(Rank.Superb, LevelArt.Emblem((int)Rank.Superb), LevelArt.EmblemPlace, largest: 136),
            BuildPopping(Rank.Perfect, LevelArt.Emblem((int)Rank.Perfect), LevelArt.EmblemPlace, largest: 136),
        ],
    };

    /// <summary>The light around a star that pops up. Each star gets a copy of its own.</summary>
    public static Effect BuildPopSparks()
    {
        var original = new ParticleEffect { Mold = new Stagemold(static () => BuildSparks(PopSparks, capacity: 6, burst: 6).Node) };
        // Only the copies have particles. They take their size and rotation from the original's node.
        _ = new Stagenode("Sparks") { original };
        return original;
    }

    /// <summary>Returns a node with the display and its stars.</summary>
    public static Stagenode In(this RankDisplay display, Rect place) => new("Stars", place) { display, display.Stars.Select(static star => star.Node) };

    /// <summary>Builds a star that is painted in two sizes, so that it is sharp both while it pops up and at rest.</summary>
    /// <param name="largest">The largest size during the animation.</param>
    private static Star BuildPopping(Rank rank, Sprite picture, Rect place, float largest)
    {
        // The large picture grows, and shrinks to the size of the small one. Just before the end, the two change places.
        const float lastMoment = .25f;
        var finalScale = place.Width / largest;
        var pop = new Clip(
            new ClipTrack(ClipProperty.Scale, new Curve(CurveKey.At(0, 0, slope: 18), new(.12f, 1), new(PopSeconds, finalScale)), "Large"),
            new ClipTrack(ClipProperty.Active, Curve.Through((0, 1), (lastMoment, 1), (PopSeconds, 0)), "Large"),
            new ClipTrack(ClipProperty.Active, Curve.Through((0, 0), (lastMoment, 0), (PopSeconds, 1)), "Small"));
        var large = new Stagenode("Large", Rect.Around(0, 0, largest, largest)) { new Picture(picture) };
        large.Active = false;
        var filled = new Stagenode("Filled") { new ClipPlayer(pop), BuildPicture("Small", picture), large }.Fill();
        filled.Active = false;
        var star = new Star { Rank = rank, Filled = filled };
        PutOnNode(star, place, filled);
        return star;
    }

    /// <summary>Builds one of the first three stars. If the player has won a special one, it flies there with a trail of light.</summary>
    private static AnimatedStar BuildNormal(Rank rank, Rect place)
    {
        var empty = BuildPicture("Empty", TreasureArt.EmptyStar);
        var filled = BuildPicture("Filled", TreasureArt.Star);
        var landing = AddLanding(filled, Landing);
        var sparks = BuildSparks(Sparks, capacity: 48, burst: 22);

        var flight = new ParticleEffect();
        var light = new ParticleSystem(Energy, 64) { Rate = 90, Duration = AnimatedStar.UpgradeSeconds };
        var trail = new Stagenode("Energy", Rect.Around(0, 0, place.Width * .6f, place.Height * .6f))
        {
            flight,
            new TrailTarget { ParticleSystems = [light] },
            light,
        };

        var star = new AnimatedStar
        {
            Rank = rank, Filled = filled, Empty = empty, ShowEffect = landing, NewShowEffect = sparks, UpgradeEffect = flight,
            ShowSound = new(ResultSounds.Stars[(int)rank - 1]),
        };
        PutOnNode(star, place, empty, trail, filled, sparks.Node);
        return star;
    }

    /// <summary>Builds a star that replaces the first three. A flash hides the change.</summary>
    /// <param name="lightColors">The colours of the light that the first three turn into.</param>
    private static AnimatedStar BuildSpecial(Rank rank, Sprite picture, IReadOnlyList<Color> lightColors)
    {
        var filled = BuildPicture("Filled", picture);
        var landing = AddLanding(filled, Springing);
        filled.Add(new Stagenode("Flash") { new Picture(HaloArt.Glow) { Color = new(1, 1, 1, 0) }, new ClipPlayer(Flash) { PlaysOnEnable = true } }.Fill(-110));
        var sparks = BuildSparks(Sparks, capacity: 48, burst: 44);
        var star = new AnimatedStar
        {
            Rank = rank, Filled = filled, EnergyTransform = lightColors, ShowEffect = landing, NewShowEffect = sparks,
            ShowSound = new(ResultSounds.SpecialStar),
        };
        PutOnNode(star, Rect.Around(0, 16, SpecialSize, SpecialSize), filled, sparks.Node);
        return star;
    }

    private static AnimationEffect AddLanding(Stagenode filled, Clip motion)
    {
        var effect = new AnimationEffect { Local = true };
        filled.Add(new Animatable(motion));
        filled.Add(effect);
        return effect;
    }

    /// <summary>Builds an effect on a node of its own, with the particles that it plays.</summary>
    private static ParticleEffect BuildSparks(ParticleStyle style, int capacity, int burst)
    {
        var effect = new ParticleEffect();
        _ = new Stagenode("Sparks", Rect.Around(0, 0, 60, 60)) { effect, new ParticleSystem(style, capacity) { Burst = burst } };
        return effect;
    }

    /// <summary>Builds the node of a star, which is then available as its <c>Node</c>. Null parts are left out.</summary>
    internal static void PutOnNode(Star star, Rect place, params IEnumerable<Stagenode?> parts) =>
        _ = new Stagenode($"{star.Rank}", place) { star, parts.OfType<Stagenode>() };

    internal static Stagenode BuildPicture(string name, Sprite picture) => new Stagenode(name) { new Picture(picture) }.Fill();
}
