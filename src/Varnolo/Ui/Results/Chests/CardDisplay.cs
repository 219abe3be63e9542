/*
 * Animates one prize card from the chest's mouth to its place, and later to other places or off
 * the screen. Build creates the nodes and must run before the card is moved. RiseTo, MoveTo and
 * Leave share one clip player on the outer node, while TryCashIn turns the inner node with
 * another. The current prize decides the face and the pitch of the landing sound, and cashing in
 * replaces it.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Chests;

/// <summary>A card with a prize. It rises out of the chest, and makes room for the next card.</summary>
internal sealed class CardDisplay : Stagelet
{
    public const float RiseSeconds = .42f, TurnSeconds = .4f;

    private const float MoveSeconds = .26f;

    public static readonly Vector2 Size = new(528, 704);

    private static readonly ParticleStyle Sparks = new(EffectArt.Spark)
    {
        Life = new(.35f, .9f), Size = new(26, 66), Speed = new(300, 1100), Drag = 3, Spin = new(-160, 160),
        Colors = [Palette.Sun, Color.Hex(0xFFE9A8), Color.White], AlphaOverLife = new(new(0, 1), new(.5f, 1), new(1, 0)), IsRound = true,
    };

    /// <summary>
    /// The width shrinks to 0 at .2 seconds and is back at .4. The event fires at the narrowest
    /// point, where the player can't see the face being swapped.
    /// </summary>
    private static readonly Clip Turn = new(new ClipTrack(ClipProperty.ScaleX, new(new(0, 1), new(TurnSeconds / 2, 0), new(TurnSeconds, 1))))
    {
        Events = [(TurnSeconds / 2, 0)],
    };

    // A card can move while it turns.
    private readonly ClipPlayer _motion = new(), _turn = new(Turn);
    private readonly ParticleSystem _sparks = new(Sparks, 48) { Burst = 30 };
    private readonly Noise _riseSound = new(ResultSounds.CardRise, .05f), _landSound = new(ResultSounds.CardLand), _turnSound = new(ResultSounds.CardTurn);
    private readonly Stagenode _face = new Stagenode("Face").Fill();
    private PrizeFace _prize;
    /// <summary>
    /// The target of the latest RiseTo or MoveTo, which the card may not have reached yet.
    /// </summary>
    private CardPlace _place;

    public CardDisplay(PrizeFace prize) => _prize = prize;

    public Stagenode Build()
    {
        _face.Add(BuildFace(_prize));
        return new("Place", Rect.Around(ChestStage.Mouth, Size))
        {
            this, _motion, new Stagenode("Card") { _turn, new Stagenode("Sparks", Rect.Around(0, 0, 460, 640)) { _sparks }, _face }.Fill(),
        };
    }

    public void RiseTo(CardPlace place)
    {
        _place = place;
        Node.ArtScale = place.ArtScale;
        _riseSound.Play();
        var from = ChestStage.Mouth;
        // The card tilts from -14 degrees past upright to 4 at about .25 seconds, then settles at
        // the angle of its place. Sparks and sound are left out if it doesn't arrive.
        _motion.Play(new(
            new(ClipProperty.X, Curve.Between(from.X, place.Position.X, RiseSeconds)),
            new(ClipProperty.Y, Curve.Between(from.Y, place.Position.Y, RiseSeconds, Curve.Settle)),
            new(ClipProperty.Rotation, new(new(0, -14), new(RiseSeconds * .6f, 4), new(RiseSeconds, place.Degrees))),
            new(ClipProperty.Scale, Curve.Between(.2f, place.Scale, RiseSeconds, Curve.Settle))), ended: hasArrived => { if (hasArrived) Land(); });
    }

    /// <summary>Turns the card into gems if the player already owns the prize. Returns whether it did.</summary>
    public bool TryCashIn()
    {
        if (_prize.CashedIn is not { } gems) return false;
        _prize = gems;
        _turnSound.Play();
        _turn.EventReached = _ =>
        {
            // Loops over a copy, because destroying a part changes the children.
            foreach (var part in _face.Children.ToArray()) part.DestroyNow();
            _face.Add(BuildFace(gems));
            _sparks.Play();
        };
        _turn.Play();
        return true;
    }

    public void MoveTo(CardPlace place)
    {
        // CardRow arranges all cards right after a new one starts to rise. Without this check,
        // that would replace the new card's rise with a plain move.
        if (place == _place) return;
        Node.ArtScale = place.ArtScale;
        _motion.Play(new(
            new(ClipProperty.X, Curve.Between(Node.AnchoredPosition.X, place.Position.X, MoveSeconds, Curve.EaseOut)),
            new(ClipProperty.Y, Curve.Between(Node.AnchoredPosition.Y, place.Position.Y, MoveSeconds, Curve.EaseOut)),
            new(ClipProperty.Rotation, Curve.Between(_place.Degrees, place.Degrees, MoveSeconds)),
            new(ClipProperty.Scale, Curve.Between(Node.Scale.X, place.Scale, MoveSeconds, Curve.EaseOut))));
        // Set last, because the rotation above starts from the angle of the old place.
        _place = place;
    }

    /// <summary>
    /// Starts from the current height, so it also works in the middle of a move. CardRow gives the
    /// latest card no delay and each earlier one .04 seconds more.
    /// </summary>
    public void Leave(float delay) => _motion.Play(new(
        new ClipTrack(ClipProperty.Y, Curve.Between(Node.AnchoredPosition.Y, Node.AnchoredPosition.Y + 1500, .3f, Curve.EaseIn, delay))));

    internal static Stagenode BuildFace(PrizeFace prize)
    {
        var card = new PrizeCard(prize.Reward, prize.Name, prize.Rarity) { IsNew = prize.IsNew };
        var node = card.In(Rect.Around(default, Size));
        // The tag's centre is at (200, 312) from the middle of the card, so it sticks out 40 units
        // beyond the right edge.
        if (prize.CashedIn != null) node.Add(new Tag(Phrases.CardOwned, ColorScheme.Player).In(Rect.Around(Size / 2 - new Vector2(64, 40), new(208, 64))));
        return node;
    }

    private void Land()
    {
        _sparks.Play();
        // IndexOf gives -1 for a rarity that isn't in the list, which then sounds like the first
        // one.
        _landSound.Pitch = Notes.Climb(Math.Max(0, Array.IndexOf(RarityLook.All, _prize.Rarity)));
        _landSound.Play();
    }
}
