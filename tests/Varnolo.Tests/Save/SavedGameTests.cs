using Varnolo.Players.SaveGame;
using Varnolo.Tests.Core.Files;

namespace Varnolo.Tests.Save;

/// <summary>The whole game starts, plays and ends, with its own cloud.</summary>
public sealed class SavedGameTests : IDisposable
{
    private readonly TestDisk _disk = new();

    public void Dispose() => _disk.Dispose();

    [Fact]
    public void A_new_player_who_wins_the_first_level_and_quits_at_once_finds_it_again()
    {
        using var log = new ErrorLog();
        using (var run = new GameRun(_disk.Folder))
        {
            Assert.Equal((1, 3, 0), (run.Save.NextLevel, run.Save.SagaLives!.CurrentLives, run.Wallet.GetAmount("gem")));
            var saga = new SagaProgressionFacade(run.Save.MainSagaProgression, run.Save);
            saga.UnlockNextLevel();
            saga.SetLevelResult(1, 4);
            run.Wallet.AddAmount("gem", 25);
        }
        using (var run = new GameRun(_disk.Folder))
        {
            Assert.Equal((2, 25), (run.Save.NextLevel, run.Wallet.GetAmount("gem")));
            Assert.Equal(4, new SagaProgressionFacade(run.Save.MainSagaProgression).GetStarsForLevel(1));
        }
        Assert.Empty(log.Errors);
    }
}
