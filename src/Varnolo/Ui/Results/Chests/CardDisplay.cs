using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Chests;

/// <summary>A card with a prize. It rises out of the chest, stays in the centre for a moment, and then moves aside for the next card.</summary>
internal sealed class CardDisplay : Stagelet
{
    public const float RiseSeconds = .42f, StepAsideSeconds = .26f, TurnSeconds = .4f;

    private static readonly Vector2 Size = new(528, 704);

    /// <summary>The position of the current card.</summary>
    private static readonly Vector2 PreviewPosition = Grid.Box(276, 160, 528, 704).Center;

    /// <summary>The size of the cards that have moved aside.</summary>
    private const float SmallWidth = 232, SmallHeight = 310;

    /// <summary>The positions and angles of the cards that have moved aside.</summary>
    private static readonly (Vector2 Place, float Degrees)[] Holders =
    [
        BuildHolder(left: 32, top: 808, degrees: 8), BuildHolder(left: 816, top: 808, degrees: -8),
        BuildHolder(left: 20, top: 470, degrees: 5), BuildHolder(left: 828, top: 470, degrees: -5),
        BuildHolder(left: 32, top: 132, degrees: 8), BuildHolder(left: 816, top: 132, degrees: -8),
    ];

    private static readonly ParticleStyle Sparks = new(EffectArt.Spark)
    {
        Life = new(.35f, .9f), Size = new(26, 66), Speed = new(300, 1100), Drag = 3, Spin = new(-160, 160),
        Colors = [Palette.Sun, Color.Hex(0xFFE9A8), Color.White], AlphaOverLife = new(new(0, 1), new(.5f, 1), new(1, 0)), IsRound = true,
    };

    private static readonly Clip Turn = new(new ClipTrack(ClipProperty.ScaleX, new(new(0, 1), new(TurnSeconds / 2, 0), new(TurnSeconds, 1))))
    {
        Events = [(TurnSeconds / 2, 0)],
    };

    private readonly ClipPlayer _motion = new();
    private readonly ParticleSystem _sparks = new(Sparks, 48) { Burst = 30 };
    private readonly Noise _riseSound = new(ResultSounds.CardRise, .05f), _landSound = new(ResultSounds.CardLand), _turnSound = new(ResultSounds.CardTurn);
    private readonly Stagenode _face = new Stagenode("Face").Fill();
    private PrizeFace _prize;

    public CardDisplay(PrizeFace prize) => _prize = prize;

    public Stagenode Build()
    {
        _face.Add(BuildFace(_prize));
        return new("Card", Rect.Around(ChestStage.Mouth, Size)) { this, _motion, new Stagenode("Sparks", Rect.Around(0, 0, 460, 640)) { _sparks }, _face };
    }

    public void Rise()
    {
        _riseSound.Play();
        var from = ChestStage.Mouth;
        _motion.Play(new(
            new(ClipProperty.X, Curve.Between(from.X, PreviewPosition.X, RiseSeconds)),
            new(ClipProperty.Y, Curve.Between(from.Y, PreviewPosition.Y, RiseSeconds, Curve.Settle)),
            new(ClipProperty.Rotation, new(new(0, -14), new(RiseSeconds * .6f, 4), new(RiseSeconds, 0))),
            new(ClipProperty.Scale, Curve.Between(.2f, 1, RiseSeconds, Curve.Settle))), ended: hasArrived => { if (hasArrived) Land(); });
    }

    /// <summary>Turns the card into gems if the player already owns the prize. Returns whether it did.</summary>
    public bool TryCashIn()
    {
        if (_prize.CashedIn is not { } gems) return false;
        _prize = gems;
        _turnSound.Play();
        _motion.EventReached = _ =>
        {
            foreach (var part in _face.Children.ToArray()) part.DestroyNow();
            _face.Add(BuildFace(gems));
            _sparks.Play();
        };
        _motion.Play(Turn);
        return true;
    }

    /// <param name="waitingCards">The number of cards that have already moved aside.</param>
    public void StepAside(int waitingCards)
    {
        var (place, degrees) = Holders[waitingCards % Holders.Length];
        _motion.Play(new(
            new(ClipProperty.X, Curve.Between(Node.AnchoredPosition.X, place.X, StepAsideSeconds, Curve.EaseOut)),
            new(ClipProperty.Y, Curve.Between(Node.AnchoredPosition.Y, place.Y, StepAsideSeconds, Curve.EaseOut)),
            new(ClipProperty.Rotation, Curve.Between(0, degrees, StepAsideSeconds)),
            new(ClipProperty.Scale, Curve.Between(1, SmallWidth / Size.X, StepAsideSeconds, Curve.EaseOut))));
    }

    public void Leave(float delay) => _motion.Play(new(
        new ClipTrack(ClipProperty.Y, Curve.Between(Node.AnchoredPosition.Y, Node.AnchoredPosition.Y + 1500, .3f, Curve.EaseIn, delay))));

    internal static Stagenode BuildFace(PrizeFace prize)
    {
        var card = new PrizeCard(prize.Reward, prize.Name, prize.Rarity) { IsNew = prize.IsNew };
        var node = card.In(Rect.Around(default, Size));
        if (prize.CashedIn != null) node.Add(new Tag(Phrases.CardOwned, ColorScheme.Player).In(Rect.Around(Size / 2 - new Vector2(64, 40), new(208, 64))));
        return node;
    }

    private static (Vector2 Place, float Degrees) BuildHolder(float left, float top, float degrees) =>
        (Grid.Box(left, top, SmallWidth, SmallHeight).Center, degrees);

    private void Land()
    {
        _sparks.Play();
        _landSound.Pitch = Notes.Climb(Math.Max(0, Array.IndexOf(RarityLook.All, _prize.Rarity)));
        _landSound.Play();
    }
}
