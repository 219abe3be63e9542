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

/// <summary>One story. The same seed always gives the same story, except for the exact moment of a crash.</summary>
sealed class SaveStory(SaveStoryMode mode, int seed) : IDisposable
{
    private const int Steps = 60, MaxStepsOfDisk = 40, MaxCoins = 10_000;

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
    private readonly HashSet<string> _givenUp = [];

    /// <summary>The lost deeds that the cloud also knows to be lost, so that the player needn't be asked again.</summary>
    private readonly HashSet<string> _settled = [];

    /// <summary>The levels and coins that each deed has brought the player. Coins are negative if the player spent them.</summary>
    private readonly Dictionary<string, (int Levels, int Coins)> _gains = [];

    private Place[] _places = [];
    private Place? _turn;
    private int _time, _deeds;
    private bool _isOver, _isUnheard;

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
            if (mode.HasBackups && place.Game == null && Happens(.3)) BringBack();
            if (place.Game == null) Start(place);
            else GoOn(place, place.Game);
            if (mode.HasBackups && Happens(.2)) _backups.Add(_cloud.Document);
        }
        foreach (var place in _places) Leave(place);
    }

    private void Start(Place place)
    {
        place.IsAway = !mode.IsAlwaysOnline && (mode.BeginsOffline && !place.IsKnown || Happens(.25));
        place.IsKnown = true;
        TakeTurn(place);
        var here = place.Chosen ?? ReadFile(place);
        var cloud = place.IsAway ? null : ReadCloud();
        place.Disk = new() { Ended = () => End(place) };
        place.Game = new(place.Folder, _cloud, _time + place.Clock, place.Disk);
        Starts++;
        place.Chosen = null;
        place.Offered = place.Game.Saves.Choice == null ? null : cloud;
        var found = Look(place.Game);
        Tell(place, $"starts {(place.IsAway ? "offline " : "")}with {found}{(place.Offered == null ? "" : " and is asked")}");
        if (FindFault(found, here, cloud, place.Offered != null) is { } fault)
        {
            Findings.Add($"{fault}: found {found}, here {here}, in the cloud {cloud}");
            Lines.Add($"!! {Findings[^1]}");
        }
        if (mode.HasCrashes && Happens(.3)) place.Disk.StepsLeft = _random.Next(1, MaxStepsOfDisk);
    }

    private void GoOn(Place place, Machine game)
    {
        TurnTo(place);
        if (place.Disk.HasEnded) Leave(place);
        else if (place.Offered != null && Happens(.4)) Choose(place, game);
        else if (Happens(.6)) Play(place, game);
        else if (!mode.IsAlwaysOnline && Happens(.2))
        {
            _cloud.IsAway = place.IsAway = !place.IsAway;
            Tell(place, place.IsAway ? "loses its connection" : "is connected again");
        }
        else if (!mode.IsAlwaysOnline && Happens(.2)) PlayOnBadLine(place, game);
        else if (Happens(.3)) game.Host.Run(Pick(1, 7));
        else Leave(place);
    }

    /// <summary>The save reaches the cloud without a confirmation, or later than the player thinks.</summary>
    private void PlayOnBadLine(Place place, Machine game)
    {
        _isUnheard = true;
        _cloud.IsStuck = Happens(.5);
        _cloud.LosesAnswer = !_cloud.IsStuck;
        Tell(place, _cloud.IsStuck ? "has a slow connection" : "loses its connection while saving");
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
        _gains[$"{++_deeds}"] = (level - game.Wallet.Gems, coins - game.Wallet.Coins);
        game.Wallet.Coins = coins;
        game.Play(level, $"{_deeds}");
        Tell(place, $"plays: {Look(game)}");
        if (Happens(.5)) game.Settle();
    }

    private void Choose(Place place, Machine game)
    {
        var isCloud = Happens(.5);
        Tell(place, $"chooses the save {(isCloud ? "in the cloud" : "here")}");
        var here = Look(game);
        game.Host.Run(() => game.Saves.Choose(isCloud));
        game.Settle();
        // If the game crashed just now, it's unknown whether the choice was saved, so the story ends here.
        _isOver = place.Disk.HasEnded;
        var (taken, left) = isCloud ? (place.Offered!, here) : (here, place.Offered!);
        _givenUp.UnionWith(left.Deeds.Except(taken.Deeds));
        if (isCloud || ReadCloud()!.Deeds.SetEquals(here.Deeds)) _settled.UnionWith(left.Deeds.Except(taken.Deeds));
        if (isCloud) place.Chosen = place.Offered;
        place.Offered = null;
        if (isCloud) Leave(place);
    }

    private void BringBack()
    {
        if (_backups.Count == 0) return;
        _cloud.Document = Pick([.. _backups]);
        Lines.Add($"An earlier save of the cloud was restored: {ReadCloud()}");
    }

    /// <summary>Called when a game crashes. If another machine has its turn, that one keeps its connection.</summary>
    private void End(Place place)
    {
        place.IsAway = true;
        if (_turn == place) _cloud.IsAway = true;
    }

    private void Leave(Place place)
    {
        if (place.Game == null) return;
        TurnTo(place);
        place.Game.Dispose();
        place.Game = null;
        Tell(place, place.Disk.HasEnded ? "has crashed" : "is closed");
    }

    private void TurnTo(Place place)
    {
        Stage.Current = place.Game!.Host.Stage;
        TakeTurn(place);
    }

    private void TakeTurn(Place place)
    {
        _turn = place;
        _cloud.IsAway = place.IsAway;
    }

    /// <summary>Returns what is wrong with a start, or null.</summary>
    private string? FindFault(Progress found, Progress? here, Progress? cloud, bool isAsked)
    {
        if (here == null || cloud == null)
        {
            if (isAsked) return "asked although there is only one save";
            return (here ?? cloud) is { } only && !found.Deeds.SetEquals(only.Deeds) ? "the only save is not used" : null;
        }
        if (isAsked)
        {
            if (!found.Deeds.SetEquals(here.Deeds)) return "asked, but does not use the local save in the meantime";
            // The player may want a restored save back. And after a save without
            // a confirmation, the game can't know what was only spent since.
            if ((mode.HasBackups || _isUnheard) && here.HasMoreThan(cloud) && cloud.HasMoreThan(here)) return null;
            return here.Deeds.Except(cloud.Deeds).All(_settled.Contains) ? "asked although the cloud has everything"
                : cloud.Deeds.Except(here.Deeds).All(_settled.Contains) ? "asked although everything is here"
                : !here.HasMoreThan(cloud) || !cloud.HasMoreThan(here) ? "asked although one save has neither more levels nor more coins"
                : null;
        }
        var isCloud = found.Deeds.SetEquals(cloud.Deeds);
        if (!isCloud && !found.Deeds.SetEquals(here.Deeds)) return "neither save is used";
        var (taken, left) = isCloud ? (cloud, here) : (here, cloud);
        var missed = FindMissed(left, taken);
        if (missed.Length == 0) return null;
        var place = isCloud ? "here" : "in the cloud";
        var isEarlier = FindMissed(taken, left).Length == 0 && left.HasMoreThan(taken);
        if (isEarlier && !(mode.HasBackups && taken.HasMoreThan(left))) return $"the later save, {place}, is not used";
        // The player may have less in the other save only because they spent it there.
        var (levels, coins) = (missed.Sum(deed => _gains[deed].Levels), missed.Sum(deed => _gains[deed].Coins));
        if (left.Level > taken.Level && levels > 0 || left.Coins > taken.Coins && coins > 0) return $"the save {place} has more, but is given up without asking";
        _givenUp.UnionWith(missed);
        return null;
    }

    private string[] FindMissed(Progress left, Progress taken) => [.. left.Deeds.Except(taken.Deeds).Except(_givenUp)];

    private static Progress Look(Machine game) => new(game.Wallet.Gems, game.Wallet.Coins, [.. game.Progress.GetCompletedBoardRuleTutorials()]);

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

    private void Tell(Place place, string what) => Lines.Add($"{Path.GetFileName(place.Folder)} {what}");

    private bool Happens(double chance) => _random.NextDouble() < chance;

    private T Pick<T>(params T[] from) => from[_random.Next(from.Length)];
}
