using Stagix;
using Varnolo.App;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Tests.Core.Files;

namespace Varnolo.Tests.Save;

/// <summary>The whole game starts, plays and ends, with its own cloud.</summary>
public sealed class SavedGameTests : IDisposable
{
    private readonly TestDisk _disk = new();

    public void Dispose() => _disk.Dispose();

    /// <summary>One run of the whole game.</summary>
    private sealed class Run : IDisposable
    {
        private readonly HeadlessHost _host;

        public Run(string folder)
        {
            _host = new(dataFolder: folder);
            var game = new Game();
            _host.Stage.Scenes.Persistent.Add(new Stagenode("Game") { game });
            _host.Step();
            _host.Run(() => game.Started, 60);
            // A circle of services that wait for each other would show here.
            _host.Run(Get<PlayerProfileLoader>().Initialize, 60);
        }

        public SaveGameManager Save => Get<SaveGameManager>();
        public IWalletDataProvider Wallet => Get<IWalletDataProvider>();

        public T Get<T>() where T : class => ServicesConfigurationProvider.Instance.GetServicesConfiguration<GlobalApplicationServices>().Registry.GetService<T>()!;

        public void Dispose() => _host.Dispose();
    }

    [Fact]
    public void A_new_player_who_wins_the_first_level_and_quits_at_once_finds_it_again()
    {
        using var log = new ErrorLog();
        using (var run = new Run(_disk.Folder))
        {
            Assert.Equal((1, 3, 0), (run.Save.NextLevel, run.Save.SagaLives!.CurrentLives, run.Wallet.GetAmount("gem")));
            var saga = new SagaProgressionFacade(run.Save.MainSagaProgression, run.Save);
            saga.UnlockNextLevel();
            saga.SetLevelResult(1, 4);
            run.Wallet.AddAmount("gem", 25);
        }
        using (var run = new Run(_disk.Folder))
        {
            Assert.Equal((2, 25), (run.Save.NextLevel, run.Wallet.GetAmount("gem")));
            Assert.Equal(4, new SagaProgressionFacade(run.Save.MainSagaProgression).GetStarsForLevel(1));
        }
        Assert.Empty(log.Errors);
    }
}
