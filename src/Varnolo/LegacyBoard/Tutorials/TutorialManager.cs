using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Save.Providers;

namespace Varnolo.LegacyBoard.Tutorials;

/// <summary>Lets the player play again what the older board has taught him.</summary>
/// <param name="repeat">Has it told in the next game.</param>
internal sealed partial class TutorialManager(Action<BoardTutorial> repeat) : StageletServiceReceiver
{
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial IProgressDataProvider Progress { get; }

    /// <summary>Those that he has learned.</summary>
    public IReadOnlyList<BoardTutorial> Tutorials => [.. BoardTutorial.All.Where(tutorial => tutorial.IsLearned(Progress))];

    public void TryTutorial(int index)
    {
        var tutorial = Tutorials[index];
        repeat(tutorial);
        GameEvent.ChallengeCharacter(SagaService.GetLevelCharacterProfile(tutorial.Level ?? Math.Max(1, PlayerState.NextLevel - 1)));
    }
}
