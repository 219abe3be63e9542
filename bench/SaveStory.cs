using Newtonsoft.Json.Linq;
using Stagix;
using Varnolo.Save.Data;
using Varnolo.Tests.Save;
using Machine = Varnolo.Tests.Save.Machine;

namespace Bench;

/// <summary>Defines what can happen in a story.</summary>
sealed record SaveStoryMode(string Name, int Machines)
{
    /// <summary>Whether the player closes the game on one machine before starting it on another.</summary>
    public bool TakesTurns { get; init; }

    public bool IsAlwaysOnline { get; init; }

    /// <summary>Whether each machine is offline when the game first starts on it.</summary>
    public bool BeginsOffline { get; init; }

    /// <summary>The possible errors of a machine's clock, in seconds.</summary>
    public int[] Clocks { get; init; } = [0];

    /// <summary>Whether clocks also change during the story.</summary>
    public bool SetsClocks { get; init; }

    /// <summary>Whether games can crash at any file operation.</summary>
    public bool HasCrashes { get; init; }

    /// <summary>The maximum number of coins that the player earns at once. If it is low, different saves often have the same amount by chance.</summary>
    public int MaxCoins { get; init; } = 10_000;

    /// <summary>Whether the operator sometimes restores an earlier state of the cloud.</summary>
    public bool HasBackups { get; init; }
}

/// <summary>A random story of one player. The same seed always gives the same story, except for the exact moment of a crash.</summary>
sealed class SaveStory(SaveStoryMode mode, int seed) : IDisposable
{
    private const int Steps = 60, MaxDiskSteps = 40;

    /// <summary>The player's level and coins, and the unique names of everything they have done.</summary>
    private sealed record Progress(int Level, int Coins, HashSet<string> Deeds)
    {
        public bool HasMoreThan(Progress other) => Level > other.Level || Coins > other.Coins;

        public override string ToString() => $"[level {Level}, {Coins} coins, deeds … {string.Join(' ', Deeds.TakeLast(6))}]";
    }

    /// <summary>One of the player's computers. The game may or may not be running on it.</summary>
    private sealed class PlayerMachine(string folder, int clock)
    {
        public string Folder { get; } = folder;
        public int Clock { get; set; } = clock;
        public bool HasStarted { get; set; }
        public bool IsOffline { get; set; }
        public Machine? Game { get; set; }
        public CrashingDisk Disk { get; set; } = new();

        /// <summary>The cloud save that the player can choose instead of the local one, or null if they aren't being asked.</summary>
        public Progress? Offered { get; set; }

        /// <summary>The save that the player has chosen and that the next start must load, or null.</summary>
        public Progress? Chosen { get; set; }
    }

    private readonly Random _random = new(seed);
    private readonly string _root = Directory.CreateTempSubdirectory("stories").FullName;
    private readonly TestCloud _cloud = new();
    private readonly List<Dictionary<string, object?>?> _backups = [];

    /// <summary>The deeds that the player has lost, either by choice or because they were worth nothing.</summary>
    private readonly HashSet<string> _givenUpDeeds = [];

    /// <summary>The lost deeds that the cloud also knows to be lost, so that the player needn't be asked again.</summary>
    private readonly HashSet<string> _settledDeeds = [];

    /// <summary>The levels and coins that each deed has brought the player. Coins are negative if the player spent them.</summary>
    private readonly Dictionary<string, (int Levels, int Coins)> _gains = [];

    private PlayerMachine[] _playerMachines = [];
    private PlayerMachine? _activeMachine;
    private int _time, _deedCount;
    private bool _isOver, _hasUnconfirmedSave;

    public List<string> Lines { get; } = [];
    public List<string> Findings { get; } = [];
    public int Starts { get; private set; }

    public void Dispose() => Directory.Delete(_root, recursive: true);

    public void Run()
    {
        _playerMachines = [.. Enumerable.Range(0, mode.Machines).Select(i => new PlayerMachine(Path.Combine(_root, $"{i}"), Pick(mode.Clocks)))];
        foreach (var playerMachine in _playerMachines) Directory.CreateDirectory(playerMachine.Folder);
        for (var step = 0; step < Steps && !_isOver; step++)
        {
            _time += Pick(1, 5, 60, 3600, 86400);
            var openMachine = mode.TakesTurns ? Array.Find(_playerMachines, static machine => machine.Game != null) : null;
            var playerMachine = openMachine ?? Pick(_playerMachines);
            if (mode.SetsClocks && Happens(.08)) playerMachine.Clock += Pick(-3600, 3600, -86400 * 3, 86400 * 3, 86400 * 400, -86400 * 400);
            if (mode.HasBackups && playerMachine.Game == null && Happens(.3)) RestoreBackup();
            if (playerMachine.Game == null) Start(playerMachine);
            else Continue(playerMachine, playerMachine.Game);
            if (mode.HasBackups && Happens(.2)) _backups.Add(_cloud.Document);
        }
        foreach (var playerMachine in _playerMachines) Close(playerMachine);
    }

    private void Start(PlayerMachine playerMachine)
    {
        playerMachine.IsOffline = !mode.IsAlwaysOnline && (mode.BeginsOffline && !playerMachine.HasStarted || Happens(.25));
        playerMachine.HasStarted = true;
        UseConnection(playerMachine);
        var localSave = playerMachine.Chosen ?? ReadFile(playerMachine);
        var cloudSave = playerMachine.IsOffline ? null : ReadCloud();
        playerMachine.Disk = new() { Ended = () => HandleCrash(playerMachine) };
        playerMachine.Game = new(playerMachine.Folder, _cloud, _time + playerMachine.Clock, playerMachine.Disk);
        Starts++;
        playerMachine.Chosen = null;
        playerMachine.Offered = playerMachine.Game.Saves.Choice == null ? null : cloudSave;
        var loaded = ReadProgress(playerMachine.Game);
        AddLine(playerMachine, $"starts {(playerMachine.IsOffline ? "offline " : "")}with {loaded}{(playerMachine.Offered == null ? "" : " and is asked")}");
        if (FindFault(loaded, localSave, cloudSave, playerMachine.Offered != null) is { } fault)
        {
            Findings.Add($"{fault}: loaded {loaded}, local save {localSave}, cloud save {cloudSave}");
            Lines.Add($"!! {Findings[^1]}");
        }
        if (mode.HasCrashes && Happens(.3)) playerMachine.Disk.StepsLeft = _random.Next(1, MaxDiskSteps);
    }

    private void Continue(PlayerMachine playerMachine, Machine game)
    {
        SwitchTo(playerMachine);
        if (playerMachine.Disk.HasEnded) Close(playerMachine);
        else if (playerMachine.Offered != null && Happens(.4)) Choose(playerMachine, game);
        else if (Happens(.6)) Play(playerMachine, game);
        else if (!mode.IsAlwaysOnline && Happens(.2))
        {
            playerMachine.IsOffline = !playerMachine.IsOffline;
            _cloud.IsOffline = playerMachine.IsOffline;
            AddLine(playerMachine, playerMachine.IsOffline ? "loses its connection" : "is connected again");
        }
        else if (!mode.IsAlwaysOnline && Happens(.2)) PlayWithBadConnection(playerMachine, game);
        else if (Happens(.3)) game.Host.Run(Pick(1, 7));
        else Close(playerMachine);
    }

    /// <summary>Plays while the connection is bad: the save reaches the cloud late, or the game never gets the confirmation.</summary>
    private void PlayWithBadConnection(PlayerMachine playerMachine, Machine game)
    {
        _hasUnconfirmedSave = true;
        _cloud.DelaysNextWrite = Happens(.5);
        _cloud.LosesConfirmation = !_cloud.DelaysNextWrite;
        AddLine(playerMachine, _cloud.DelaysNextWrite ? "has a slow connection" : "loses its connection while saving");
        Play(playerMachine, game);
        game.Settle();
        _cloud.DelaysNextWrite = false;
        _cloud.LosesConfirmation = false;
        playerMachine.IsOffline = _cloud.IsOffline;
    }

    private void Play(PlayerMachine playerMachine, Machine game)
    {
        var (level, coins) = (game.Wallet.Gems, game.Wallet.Coins);
        if (Happens(.2)) level++;
        else if (coins == 0 || Happens(.5)) coins += _random.Next(1, mode.MaxCoins);
        else coins -= _random.Next(1, coins + 1);
        _gains[$"{++_deedCount}"] = (level - game.Wallet.Gems, coins - game.Wallet.Coins);
        game.Wallet.Coins = coins;
        game.Play(level, $"{_deedCount}");
        AddLine(playerMachine, $"plays: {ReadProgress(game)}");
        if (Happens(.5)) game.Settle();
    }

    private void Choose(PlayerMachine playerMachine, Machine game)
    {
        var isCloud = Happens(.5);
        AddLine(playerMachine, $"chooses the {(isCloud ? "cloud" : "local")} save");
        var localSave = ReadProgress(game);
        game.Host.Run(() => game.Saves.Choose(isCloud));
        game.Settle();
        // If the game crashed just now, it's unknown whether the choice was saved, so the story ends here.
        _isOver = playerMachine.Disk.HasEnded;
        var (chosen, rejected) = isCloud ? (playerMachine.Offered!, localSave) : (localSave, playerMachine.Offered!);
        _givenUpDeeds.UnionWith(rejected.Deeds.Except(chosen.Deeds));
        if (isCloud || ReadCloud()!.Deeds.SetEquals(localSave.Deeds)) _settledDeeds.UnionWith(rejected.Deeds.Except(chosen.Deeds));
        if (isCloud) playerMachine.Chosen = playerMachine.Offered;
        playerMachine.Offered = null;
        if (isCloud) Close(playerMachine);
    }

    private void RestoreBackup()
    {
        if (_backups.Count == 0) return;
        _cloud.Document = Pick([.. _backups]);
        Lines.Add($"An earlier save of the cloud was restored: {ReadCloud()}");
    }

    /// <summary>Called when the game crashes on a machine. Takes that machine offline and, if it is the active one, the cloud too.</summary>
    private void HandleCrash(PlayerMachine playerMachine)
    {
        playerMachine.IsOffline = true;
        if (_activeMachine == playerMachine) _cloud.IsOffline = true;
    }

    private void Close(PlayerMachine playerMachine)
    {
        if (playerMachine.Game == null) return;
        SwitchTo(playerMachine);
        playerMachine.Game.Dispose();
        playerMachine.Game = null;
        AddLine(playerMachine, playerMachine.Disk.HasEnded ? "has crashed" : "is closed");
    }

    private void SwitchTo(PlayerMachine playerMachine)
    {
        Stage.Current = playerMachine.Game!.Host.Stage;
        UseConnection(playerMachine);
    }

    private void UseConnection(PlayerMachine playerMachine)
    {
        _activeMachine = playerMachine;
        _cloud.IsOffline = playerMachine.IsOffline;
    }

    /// <summary>
    /// Returns what went wrong when loading the saves, or null. Judges by what the player has done and not by the saves'
    /// history, so that it finds mistakes in <see cref="SaveConflict"/>. Change it if the rules in docs/saves.md change.
    /// </summary>
    private string? FindFault(Progress loaded, Progress? localSave, Progress? cloudSave, bool isAsked)
    {
        if (localSave == null || cloudSave == null)
        {
            if (isAsked) return "asked although there is only one save";
            return (localSave ?? cloudSave) is { } only && !loaded.Deeds.SetEquals(only.Deeds) ? "the only save is not used" : null;
        }
        if (isAsked)
        {
            if (!loaded.Deeds.SetEquals(localSave.Deeds)) return "asked, but does not use the local save in the meantime";
            // If a backup was restored, the player may prefer either save. And if a save was never confirmed, the game can't know that the missing coins have
            // simply been spent.
            if ((mode.HasBackups || _hasUnconfirmedSave) && localSave.HasMoreThan(cloudSave) && cloudSave.HasMoreThan(localSave)) return null;
            return localSave.Deeds.Except(cloudSave.Deeds).All(_settledDeeds.Contains) ? "asked although the cloud save has everything"
                : cloudSave.Deeds.Except(localSave.Deeds).All(_settledDeeds.Contains) ? "asked although the local save has everything"
                : !localSave.HasMoreThan(cloudSave) || !cloudSave.HasMoreThan(localSave) ? "asked although one save has neither more levels nor more coins"
                : null;
        }
        var isCloud = loaded.Deeds.SetEquals(cloudSave.Deeds);
        if (!isCloud && !loaded.Deeds.SetEquals(localSave.Deeds)) return "neither save is used";
        var (chosen, rejected) = isCloud ? (cloudSave, localSave) : (localSave, cloudSave);
        var lostDeeds = FindLostDeeds(rejected, chosen);
        if (lostDeeds.Length == 0) return null;
        var rejectedName = isCloud ? "local save" : "cloud save";
        var isEarlier = FindLostDeeds(chosen, rejected).Length == 0 && rejected.HasMoreThan(chosen);
        if (isEarlier && !(mode.HasBackups && chosen.HasMoreThan(rejected))) return $"the {rejectedName} is later, but is not used";
        // If the rejected save only has more coins because the player has since spent them, nothing was lost. The chosen save may also return
        // coins that were given up for the rejected one.
        var returnedDeeds = chosen.Deeds.Except(rejected.Deeds).Intersect(_givenUpDeeds).ToArray();
        var levels = lostDeeds.Sum(deed => _gains[deed].Levels);
        var coins = lostDeeds.Sum(deed => _gains[deed].Coins) - returnedDeeds.Sum(deed => _gains[deed].Coins);
        if (rejected.Level > chosen.Level && levels > 0 || rejected.Coins > chosen.Coins && coins > 0)
            return $"the {rejectedName} has more, but is given up without asking";
        _givenUpDeeds.ExceptWith(returnedDeeds);
        _givenUpDeeds.UnionWith(lostDeeds);
        return null;
    }

    private string[] FindLostDeeds(Progress rejected, Progress chosen) => [.. rejected.Deeds.Except(chosen.Deeds).Except(_givenUpDeeds)];

    private static Progress ReadProgress(Machine game) => new(game.Wallet.Gems, game.Wallet.Coins, [.. game.Progress.GetCompletedBoardRuleTutorials()]);

    private static Progress? ReadFile(PlayerMachine playerMachine)
    {
        if (new GuardedFile(Path.Combine(playerMachine.Folder, "localFileSave.json")).Read().Text is not { } text) return null;
        return Read(JObject.Parse(text)["GameState"]!
            .ToDictionary(static entry => (string)entry["DataFieldName"]!, static entry => JToken.Parse((string)entry["SerializedData"]!)));
    }

    private Progress? ReadCloud() => _cloud.Document is { } document
        ? Read(JObject.FromObject(document).Properties().ToDictionary(static field => field.Name, static field => field.Value))
        : null;

    private static Progress Read(Dictionary<string, JToken> fields)
    {
        var wallet = fields[Constants.WalletData]["CurrencyItems"]!.ToDictionary(static item => (string)item["Id"]!, static item => (int)item["Amount"]!);
        return new(
            wallet.GetValueOrDefault("gem"), wallet.GetValueOrDefault("coin"),
            [.. fields[Constants.ProgressData]["CompletedBoardRuleTutorials"]!.Select(static deed => (string)deed!)]);
    }

    private void AddLine(PlayerMachine playerMachine, string text) => Lines.Add($"machine {Path.GetFileName(playerMachine.Folder)} {text}");

    private bool Happens(double chance) => _random.NextDouble() < chance;

    private T Pick<T>(params T[] choices) => choices[_random.Next(choices.Length)];
}
