using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Core.Timing;
using Varnolo.Match.Engine;
using Type = Varnolo.Art.Type;

namespace Varnolo.Boards;

/// <summary>Introduces the opponent of each match.</summary>
public sealed class MatchIntroduction(MatchHeader header) : MatchFollower
{
    public override void OnMove(ProcessedMove processedMove)
    {
        if (processedMove.MovePlayed.MoveData is not StartMatchMoveData { MatchParameters.Metadata: var metadata }) return;
        header.Introduce(metadata switch
        {
            PvPMatchMetadata online => online.OpponentName,
            PvEMatchMetadata level => level.OpponentName,
            _ => null,
        }, metadata is PvPMatchMetadata);
    }

    protected override void Start() => Init().LogFailure("[MatchHeader] Nobody can be introduced");
}

/// <summary>Says above the board who plays against whom. Scores and target stand on it.</summary>
public sealed class MatchHeader : Stagelet
{
    private readonly Group _look = new() { Alpha = 0 };
    private readonly Picture _face = new();
    private readonly Label _name = new(Type.Name) { Align = TextAlign.Right, Fit = TextFit.Shrink, ReadsTags = false };

    public Stagenode Build() => new("Header", Rect.Around(0, 816, 996, 172))
    {
        this, _look,
        new Picture(SlabArt.Slab(Coat.Frame, 64, 12)),
        new Stagenode("Own face", Rect.Around(-398, -2, 156, 156)) { new Picture(Faces.Of("You", Palette.Player)) },
        new Stagenode("Their face", Rect.Around(398, -2, 156, 156)) { _face },
        new Stagenode("Player", Rect.Around(-204, 32, 200, 60)) { new Label(Phrases.BoardYou, Type.Name) { Align = TextAlign.Left } },
        new Stagenode("Opponent", Rect.Around(204, 32, 200, 60)) { _name },
    };

    public string Opponent { get; private set; } = "";

    /// <summary>Lets the opponent's face say how the match goes.</summary>
    public void React(Mood mood) => _face.Sprite = Faces.Of(Opponent, Palette.Opponent, mood);

    /// <param name="isPerson">Names of people are written as they write them.</param>
    public void Introduce(string? name, bool isPerson) =>
        (Opponent, _face.Sprite, _name.Says) = (name ?? "", Faces.Of(name ?? "", Palette.Opponent), isPerson ? CombinedText.Untranslated(name) : Cast.NameOf(name).ToUpper());

    // It comes together with the board, which takes a moment to be painted.
    protected override void Update()
    {
        if (_look.Alpha == 0 && Stage.Scenes.FindFirst<BoardSkin>() is { Curtain.IsDown: false }) _look.Alpha = 1;
    }
}
