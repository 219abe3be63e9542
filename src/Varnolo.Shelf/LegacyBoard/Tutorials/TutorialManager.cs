using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Save.Providers;

namespace Varnolo.LegacyBoard.Tutorials;

/// <summary>Lets the player repeat the tutorials of the older board.</summary>
internal sealed partial class TutorialManager : StageletServiceReceiver
{
    private readonly Board _board;
    private readonly TutorialSet _set;
    private BoardTutorial? _nextGameTutorial, _currentGameTutorial;

    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial IProgressDataProvider Progress { get; }

    public TutorialManager(Board board, TutorialSet set)
    {
        _board = board;
        _set = set;
        board.OnGameStarted += Begin;
        board.Flow.OnChanged += Repeat;
    }

    /// <summary>The tutorials that the player has completed.</summary>
    public IReadOnlyList<BoardTutorial> Tutorials => [.. BoardTutorial.All.Where(tutorial => tutorial.IsLearned(Progress))];

    /// <summary>Starts a game that repeats the tutorial. Later games don't repeat it.</summary>
    public void TryTutorial(int index) => TryTutorial(Tutorials[index]);

    /// <inheritdoc cref="TryTutorial(int)"/>
    public void TryTutorial(BoardTutorial tutorial)
    {
        _nextGameTutorial = tutorial;
        // Tutorials without a level of their own are repeated in the last level that the player has won.
        var level = tutorial.Level ?? Math.Max(1, PlayerState.NextLevel - 1);
        GameEvent.ChallengeCharacter(SagaService.GetLevelCharacterProfile(level));
    }

    private void Begin(GameParameters parameters)
    {
        _currentGameTutorial = parameters.Type == GameType.Saga ? _nextGameTutorial : null;
        _nextGameTutorial = null;
    }

    /// <summary>Starts the tutorial that the player has chosen to repeat. Waits for their turn, and for any new tutorial to end.</summary>
    private void Repeat()
    {
        if (_currentGameTutorial == null || !_board.Flow.IsOwnTurn || _set.HasActiveTutorial()) return;
        _set.Teach(_currentGameTutorial);
        _currentGameTutorial = null;
    }
}
