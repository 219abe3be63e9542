/*
 * Builds the result screen of a match and fills it in when the match has ended. Build creates the
 * whole node tree once and keeps the parts that vary in fields; Show only writes the labels and
 * switches nodes, so one instance can serve several matches between the same two characters.
 * Hiding the screen again is left to the caller, since no code here turns the node off.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Effects;
using Varnolo.Match.Engine;
using Varnolo.Ui.Widgets;
using Type = Varnolo.Art.Type;

namespace Varnolo.App;

/// <summary>Says who has won a match and by how many rounds, and offers another one.</summary>
internal sealed class MatchResult : Stagelet
{
    /// <summary>
    /// The alpha curve ends at .15 and the scale curve at .4, so the panel is fully opaque while it
    /// still grows.
    /// </summary>
    private static readonly Clip Arrival = new(
        new(ClipProperty.Scale, Curve.Between(.5f, 1, .4f, Curve.Settle)),
        new(ClipProperty.Alpha, Curve.Between(0, 1, .15f)));

    private readonly Label _words = new("", Type.Headline);
    private readonly Label _own = new("", Type.Headline) { Color = Palette.Player }, _theirs = new("", Type.Headline) { Color = Palette.Opponent };
    private readonly ParticleSystem _confetti = EffectMolds.BuildConfetti();
    /// <summary>
    /// The two portraits share one rectangle, so Show keeps exactly one of them active. The rays
    /// accompany only the player's win.
    /// </summary>
    private readonly Stagenode _rays, _player, _opponent;

    private MatchResult(Character player, Character opponent)
    {
        _rays = new("Rays") { new FillsWindow(), new Picture(BackdropArt.Rays) };
        _player = BuildWinner(player, Palette.Player);
        _opponent = BuildWinner(opponent, Palette.Opponent);
    }

    public static MatchResult Build(Character player, Character opponent, Action playAgain)
    {
        var result = new MatchResult(player, opponent);
        // The node can be discarded here because the result is added to it and reaches it through
        // Node.
        _ = new Stagenode("Result")
        {
            result,
            result._rays,
            new Stagenode("Panel", Rect.Around(0, -20, 820, 780))
            {
                new Group(),
                new ClipPlayer(Arrival) { PlaysOnEnable = true },
                new Picture(SlabArt.Slab(Coat.Panel, 64, 16)),
                result._player, result._opponent,
                new Stagenode("Words", Rect.Around(0, 150, 760, 140)) { result._words },
                new Stagenode("Rounds", Rect.Around(0, -85, 620, 240))
                {
                    new Picture(SlabArt.Socket),
                    BuildScore("YOU", -150, result._own),
                    BuildScore(opponent.Id.ToUpperInvariant(), 150, result._theirs),
                },
                new MainButton("PLAY AGAIN", playAgain).In(Rect.Around(0, -390, 640, 152)),
            },
            new Stagenode("Confetti", Rect.Around(0, -920, 800, 40)) { result._confetti },
        };
        return result;
    }

    public void Show(bool isWon, PvEMatchMetadata rounds)
    {
        // The name is written in capitals, so "Mira" gives "MIRA WINS". It comes from the
        // metadata, while the caption over the score comes from the character given to Build.
        _words.Text = isWon ? "YOU WIN!" : $"{rounds.OpponentName?.ToUpperInvariant()} WINS";
        _own.SetNumber(rounds.PlayerRoundWins);
        _theirs.SetNumber(rounds.OpponentRoundWins);
        (_rays.Active, _player.Active, _opponent.Active) = (isWon, isWon, !isWon);
        // Activated only after the texts and portraits are set, so that the screen doesn't appear
        // with the previous result. The confetti hangs below this node and therefore plays last.
        Node.Active = true;
        if (isWon) _confetti.Play();
    }

    private static Stagenode BuildWinner(Character winner, Color frame) =>
        new(winner.Id, Rect.Around(0, 380, 280, 280)) { new Picture(PortraitArt.Portrait(winner, frame)) };

    /// <summary>
    /// With centres at -150 and 150 and a width of 280, the columns span -290 to -10 and 10 to 290,
    /// which fits the socket's width of 620.
    /// </summary>
    private static Stagenode BuildScore(string name, float x, Label rounds) => new(name, Rect.Around(x, 0, 280, 200))
    {
        new Stagenode("Name", Rect.Around(0, 66, 280, 60)) { new Label(name, Type.Name) },
        new Stagenode("Rounds", Rect.Around(0, -30, 280, 130)) { rounds },
    };
}
