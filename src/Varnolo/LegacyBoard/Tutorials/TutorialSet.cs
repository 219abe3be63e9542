using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Save.Providers;
using Varnolo.Ui.Widgets;

namespace Varnolo.LegacyBoard.Tutorials;

/// <summary>
/// Explains what is new in a level, one thing after the other: each once a game, and none after its end. The words stand on
/// the opponent's store, where nobody taps.
/// </summary>
internal sealed partial class TutorialSet : StageletServiceReceiver
{
    private readonly Board _board;
    private readonly Label _words = new(Words.Text) { Fit = TextFit.WrapAndShrink };
    private readonly Stagenode _sign;
    private readonly HashSet<string> _told = [];
    private BoardTutorial? _current;
    private int _level;

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IProgressDataProvider Progress { get; }
    [Injected] private partial IBoardRulesSlidesConfigDataProvider Slides { get; }

    public TutorialSet(Board board)
    {
        _board = board;
        _sign = new("Explanation", Rect.Around(0, 522, 620, 170)) { new Picture(SlabArt.Slab(Coat.Panel, 48, 12)), new Stagenode("Words") { _words }.Fill(24) };
        _sign.Active = false;
        board.OnGameStarted += Begin;
        board.Flow.OnPlayed += Follow;
        board.Flow.OnChanged += Explain;
    }

    public Stagenode Build() => new("Tutorials") { this, _sign };

    public bool IsLearned(string key) => Progress.IsBoardRuleTutorialCompleted(key);

    private void Begin(GameParameters parameters)
    {
        _told.Clear();
        _current = null;
        _level = parameters.Type == GameType.Saga ? parameters.Level : 0;
        _sign.Active = false;
    }

    private void Explain()
    {
        var flow = _board.Flow;
        if (!flow.IsPlaying) End();
        else if (_current == null && _level > 0 && flow.IsTurn && Array.Find(BoardTutorial.All, IsDue) is { } next)
        {
            _current = next;
            _told.Add(next.Key);
            _words.Says = next.DisableTutorial && Slides.GetSlides(next.Key, out var deck) ? CombinedText.FromTable(deck.Slides.MinBy(static slide => slide.Order)?.Body) : Phrases.BoardBossBoost;
            _sign.Active = true;
        }
    }

    private bool IsDue(BoardTutorial tutorial) =>
        !(tutorial.DisableTutorial && Features.GetFeatureState("newFTUE")) && !_told.Contains(tutorial.Key) && !IsLearned(tutorial.Key) && tutorial.IsValid(_board.Flow, _level);

    private void Follow(Player player, BoardMove move, IReadOnlyList<BoardStep> steps)
    {
        if (_current?.Ends(player, move, steps) != true) return;
        Progress.PlayerCompletedABoardRuleTutorial(_current.Key);
        End();
    }

    private void End()
    {
        _current = null;
        _sign.Active = false;
    }
}
