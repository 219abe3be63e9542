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

    /// <summary>Whether the operator sometimes restores an earlier state of the cloud.</summary>
    public bool HasBackups { get; init; }
}

/// <summary>A random story of one player. The same seed always gives the same story, except for the exact moment of a crash.</summary>
sealed class SaveStory(SaveStoryMode mode, int seed) : IDisposable
{
    private const int Steps = 60, MaxDiskSteps = 40, MaxCoins = 10_000;

    /// <summary>The player's level and coins, and everything they have done. Each deed has a unique name.</summary>
    private sealed record Progress(int Level, int Coins, HashSet<string> Deeds)
    {
        public bool HasMoreThan(Progress other) => Level > other.Level || Coins > other.Coins;

        public override string ToString() => $"[level {Level}, {Coins} coins, deeds … {string.Join(' ', Deeds.TakeLast(6))}]";
    }

    /// <summary>A machine, whether or not the game is running on it.</summary>
    private sealed class Place(string folder, int clock)
    {
        public string Folder { get; } = folder;
        public int Clock { get; set; } = clock;
        public bool IsKnown { get; set; }
        public bool IsAway { get; set; }
        public Machine? Game { get; set; }
        public LastingDisk Disk { get; set; } = new();

        /// <summary>The cloud save that the player can choose instead, or null if they aren't being asked.</summary>
        public Progress? Offered { get; set; }

        /// <summary>The save that the player has chosen to continue with from the next start on, or null.</summary>
        public Progress? Chosen { get; set; }
    }

    private readonly Random _random = new(seed);
    private readonly string _root = Directory.CreateTempSubdirectory("stories").FullName;
    private readonly TestCloud _cloud = new();
    private readonly List<Dictionary<string, object?>?> _backups = [];

    /// <summary>The deeds that the player has lost, either by choice or because nothing of value was lost with them.</summary>
    private readonly HashSet<string> _givenUpDeeds = [];

    /// <summary>The lost deeds that the cloud also knows to be lost, so that the player needn't be asked again.</summary>
    private readonly HashSet<string> _settledDeeds = [];

    /// <summary>The levels and coins that each deed has brought the player. Coins are negative if the player spent them.</summary>
    private readonly Dictionary<string, (int Levels, int Coins)> _gains = [];

    private Place[] _places = [];
    private Place? _activeMachine;
    private int _time, _deedCount;
    private bool _isOver, _hasUnconfirmedSave;

    public List<string> Lines { get; } = [];
    public List<string> Findings { get; } = [];
    public int Starts { get; private set; }

    public void Dispose() => Directory.Delete(_root, recursive: true);

    public void Run()
    {
        _places = [.. Enumerable.Range(0, mode.Machines).Select(i => new Place(Path.Combine(_root, $"{i}"), Pick(mode.Clocks)))];
        foreach (var place in _places) Directory.CreateDirectory(place.Folder);
        for (var step = 0; step < Steps && !_isOver; step++)
        {
            _time += Pick(1, 5, 60, 3600, 86400);
            var place = mode.TakesTurns && Array.Find(_places, static place => place.Game != null) is { } open ? open : Pick(_places);
            if (mode.SetsClocks && Happens(.08)) place.Clock += Pick(-3600, 3600, -86400 * 3, 86400 * 3, 86400 * 400, -86400 * 400);
            if (mode.HasBackups && place.Game == null && Happens(.3)) RestoreBackup();
            if (place.Game == null) Start(place);
            else Continue(place, place.Game);
            if (mode.HasBackups && Happens(.2)) _backups.Add(_cloud.Document);
        }
        foreach (var place in _places) Close(place);
    }

    private void Start(Place place)
    {
        place.IsAway = !mode.IsAlwaysOnline && (mode.BeginsOffline && !place.IsKnown || Happens(.25));
        place.IsKnown = true;
        UseConnection(place);
        var localSave = place.Chosen ?? ReadFile(place);
        var cloudSave = place.IsAway ? null : ReadCloud();
        place.Disk = new() { Ended = () => HandleCrash(place) };
        place.Game = new(place.Folder, _cloud, _time + place.Clock, place.Disk);
        Starts++;
        place.Chosen = null;
        place.Offered = place.Game.Saves.Choice == null ? null : cloudSave;
        var loaded = ReadProgress(place.Game);
        AddLine(place, $"starts {(place.IsAway ? "offline " : "")}with {loaded}{(place.Offered == null ? "" : " and is asked")}");
        if (FindFault(loaded, localSave, cloudSave, place.Offered != null) is { } fault)
        {
            Findings.Add($"{fault}: loaded {loaded}, local save {localSave}, cloud save {cloudSave}");
            Lines.Add($"!! {Findings[^1]}");
        }
        if (mode.HasCrashes && Happens(.3)) place.Disk.StepsLeft = _random.Next(1, MaxDiskSteps);
    }

    private void Continue(Place place, Machine game)
    {
        SwitchTo(place);
        if (place.Disk.HasEnded) Close(place);
        else if (place.Offered != null && Happens(.4)) Choose(place, game);
        else if (Happens(.6)) Play(place, game);
        else if (!mode.IsAlwaysOnline && Happens(.2))
        {
            _cloud.IsAway = place.IsAway = !place.IsAway;
            AddLine(place, place.IsAway ? "loses its connection" : "is connected again");
        }
        else if (!mode.IsAlwaysOnline && Happens(.2)) PlayWithBadConnection(place, game);
        else if (Happens(.3)) game.Host.Run(Pick(1, 7));
        else Close(place);
    }

    /// <summary>Plays while the connection is bad: the save reaches the cloud late, or the game never gets the confirmation.</summary>
    private void PlayWithBadConnection(Place place, Machine game)
    {
        _hasUnconfirmedSave = true;
        _cloud.IsStuck = Happens(.5);
        _cloud.LosesAnswer = !_cloud.IsStuck;
        AddLine(place, _cloud.IsStuck ? "has a slow connection" : "loses its connection while saving");
        Play(place, game);
        game.Settle();
        _cloud.IsStuck = _cloud.LosesAnswer = false;
        place.IsAway = _cloud.IsAway;
    }

    private void Play(Place place, Machine game)
    {
        var (level, coins) = (game.Wallet.Gems, game.Wallet.Coins);
        if (Happens(.2)) level++;
        else if (coins == 0 || Happens(.5)) coins += _random.Next(1, MaxCoins);
        else coins -= _random.Next(1, coins + 1);
        _gains[$"{++_deedCount}"] = (level - game.Wallet.Gems, coins - game.Wallet.Coins);
        game.Wallet.Coins = coins;
        game.Play(level, $"{_deedCount}");
        AddLine(place, $"plays: {ReadProgress(game)}");
        if (Happens(.5)) game.Settle();
    }

    private void Choose(Place place, Machine game)
    {
        var isCloud = Happens(.5);
        AddLine(place, $"chooses the {(isCloud ? "cloud" : "local")} save");
        var localSave = ReadProgress(game);
        game.Host.Run(() => game.Saves.Choose(isCloud));
        game.Settle();
        // If the game crashed just now, it's unknown whether the choice was saved, so the story ends here.
        _isOver = place.Disk.HasEnded;
        var (chosen, rejected) = isCloud ? (place.Offered!, localSave) : (localSave, place.Offered!);
        _givenUpDeeds.UnionWith(rejected.Deeds.Except(chosen.Deeds));
        if (isCloud || ReadCloud()!.Deeds.SetEquals(localSave.Deeds)) _settledDeeds.UnionWith(rejected.Deeds.Except(chosen.Deeds));
        if (isCloud) place.Chosen = place.Offered;
        place.Offered = null;
        if (isCloud) Close(place);
    }

    private void RestoreBackup()
    {
        if (_backups.Count == 0) return;
        _cloud.Document = Pick([.. _backups]);
        Lines.Add($"An earlier save of the cloud was restored: {ReadCloud()}");
    }

    /// <summary>Called when a game crashes. If another machine has its turn, that one keeps its connection.</summary>
    private void HandleCrash(Place place)
    {
        place.IsAway = true;
        if (_activeMachine == place) _cloud.IsAway = true;
    }

    private void Close(Place place)
    {
        if (place.Game == null) return;
        SwitchTo(place);
        place.Game.Dispose();
        place.Game = null;
        AddLine(place, place.Disk.HasEnded ? "has crashed" : "is closed");
    }

    private void SwitchTo(Place place)
    {
        Stage.Current = place.Game!.Host.Stage;
        UseConnection(place);
    }

    private void UseConnection(Place place)
    {
        _activeMachine = place;
        _cloud.IsAway = place.IsAway;
    }

    /// <summary>Returns what is wrong with a start, or null.</summary>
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
            // If a backup was restored, the player may prefer either save. And after a save without
            // a confirmation, the game can't know that the missing coins were only spent since.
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
        // The player may have less in the other save only because they spent it there.
        var (levels, coins) = (lostDeeds.Sum(deed => _gains[deed].Levels), lostDeeds.Sum(deed => _gains[deed].Coins));
        if (rejected.Level > chosen.Level && levels > 0 || rejected.Coins > chosen.Coins && coins > 0)
            return $"the {rejectedName} has more, but is given up without asking";
        _givenUpDeeds.UnionWith(lostDeeds);
        return null;
    }

    private string[] FindLostDeeds(Progress rejected, Progress chosen) => [.. rejected.Deeds.Except(chosen.Deeds).Except(_givenUpDeeds)];

    private static Progress ReadProgress(Machine game) => new(game.Wallet.Gems, game.Wallet.Coins, [.. game.Progress.GetCompletedBoardRuleTutorials()]);

    private static Progress? ReadFile(Place place)
    {
        if (new GuardedFile(Path.Combine(place.Folder, "localFileSave.json")).Read().Text is not { } text) return null;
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

    private void AddLine(Place place, string text) => Lines.Add($"machine {Path.GetFileName(place.Folder)} {text}");

    private bool Happens(double chance) => _random.NextDouble() < chance;

    private T Pick<T>(params T[] choices) => choices[_random.Next(choices.Length)];
}
