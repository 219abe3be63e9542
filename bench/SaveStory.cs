/*
 * Plays out one random story of a player whose machines share one simulated cloud, and has a
 * SaveJudge check what the game loads. Run takes up to 60 steps, and in each, time passes and one
 * machine starts the game or goes on with it. Start reads both saves itself and compares them with
 * what the game has loaded, while Play and Choose tell the judge what was gained or given up. The
 * stage and the cloud's connection are shared, so SwitchTo must make a machine the active one
 * before its running game is used.
 */
using Newtonsoft.Json.Linq;
using Stagix;
using Varnolo.Save.Data;
using Varnolo.Tests.Save;
using Machine = Varnolo.Tests.Save.Machine;

namespace Bench;

/// <summary>A random story of one player. The same seed always gives the same story, except for the exact moment of a crash.</summary>
sealed class SaveStory(SaveStoryMode mode, int seed) : IDisposable
{
    /// <summary>
    /// The upper limit for the disk steps is exclusive, so a crash is set for 1 to 39 steps ahead.
    /// </summary>
    private const int Steps = 60, MaxDiskSteps = 40;

    private const int Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

    /// <summary>One of the player's computers. The game may or may not be running on it.</summary>
    /// <param name="clock">How far the machine's clock is ahead, in seconds.</param>
    private sealed class PlayerMachine(string folder, int clock)
    {
        public string Folder { get; } = folder;
        public int Clock { get; set; } = clock;
        public bool HasStarted { get; set; }
        /// <summary>
        /// The machine's own connection. UseConnection copies it to the cloud, which has a single
        /// flag for all machines.
        /// </summary>
        public bool IsOffline { get; set; }
        public Machine? Game { get; set; }
        public CrashingDisk Disk { get; set; } = new();

        /// <summary>The cloud save that the player can choose instead of the local one, or null if they aren't being asked.</summary>
        public SavedProgress? Offered { get; set; }

        /// <summary>The save that the player has chosen and that the next start must load, or null.</summary>
        public SavedProgress? Chosen { get; set; }
    }

    private readonly Random _random = new(seed);
    private readonly string _root = Directory.CreateTempSubdirectory("stories").FullName;
    private readonly TestCloud _cloud = new();
    /// <summary>
    /// Earlier states of the cloud. An entry is null if the cloud was still empty, and restoring it
    /// empties the cloud again.
    /// </summary>
    private readonly List<Dictionary<string, object?>?> _backups = [];
    private readonly SaveJudge _judge = new(mode.HasBackups);

    private PlayerMachine[] _playerMachines = [];
    /// <summary>
    /// The machine whose connection the cloud's flag currently shows.
    /// </summary>
    private PlayerMachine? _activeMachine;
    private int _time, _deedCount;
    private bool _isOver;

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
            // Time is in seconds and moves on by a day at most, so a story of 60 steps spans no
            // more than 60 days.
            _time += Pick(1, 5, Minute, Hour, Day);
            var playerMachine = ChooseMachine();
            // The clock is only read when Start creates the game, so a change during a running
            // game takes effect at the machine's next start.
            if (mode.SetsClocks && Happens(.08)) playerMachine.Clock += Pick(-Hour, Hour, -3 * Day, 3 * Day, 400 * Day, -400 * Day);
            if (mode.HasBackups && playerMachine.Game == null && Happens(.3)) RestoreBackup();
            if (playerMachine.Game == null) Start(playerMachine);
            else Continue(playerMachine, playerMachine.Game);
            if (mode.HasBackups && Happens(.2)) _backups.Add(_cloud.Document);
        }
        // Disposes the games that are still running, before Dispose deletes their folders.
        foreach (var playerMachine in _playerMachines) Close(playerMachine);
    }

    /// <summary>
    /// With turns, an open game is continued until it is closed, so there is never more than one.
    /// Otherwise, games on several machines can be open at once.
    /// </summary>
    private PlayerMachine ChooseMachine()
    {
        var openMachine = mode.TakesTurns ? Array.Find(_playerMachines, static machine => machine.Game != null) : null;
        return openMachine ?? Pick(_playerMachines);
    }

    private void Start(PlayerMachine playerMachine)
    {
        playerMachine.IsOffline = IsOfflineAtStart(playerMachine);
        playerMachine.HasStarted = true;
        // Must come before the game is created, because the cloud may still have the connection of
        // another machine.
        UseConnection(playerMachine);
        // Both saves are read before the game is created, so that the judge sees them as they were
        // before this start. A save that the player chose last time takes precedence over the
        // file, but only for this one start.
        var localSave = playerMachine.Chosen ?? ReadFile(playerMachine);
        var cloudSave = playerMachine.IsOffline ? null : ReadCloud();
        playerMachine.Chosen = null;
        // Each start needs a new disk, since the last one may have ended in a crash.
        playerMachine.Disk = new() { Ended = () => HandleCrash(playerMachine) };
        var game = new Machine(playerMachine.Folder, _cloud, _time + playerMachine.Clock, playerMachine.Disk);
        playerMachine.Game = game;
        playerMachine.Offered = game.Saves.Choice == null ? null : cloudSave;
        Starts++;

        var start = new GameStart(ReadProgress(game), localSave, cloudSave, IsAsked: playerMachine.Offered != null);
        AddLine(playerMachine, $"starts {(playerMachine.IsOffline ? "offline " : "")}with {start.Loaded}{(start.IsAsked ? " and is asked" : "")}");
        // Only a start without a fault may mark deeds as given up. Otherwise, a wrongful loss
        // would excuse later ones.
        if (_judge.FindFault(start) is { } fault) AddFinding($"{fault}: loaded {start.Loaded}, local save {localSave}, cloud save {cloudSave}");
        else _judge.AddCorrectStart(start);
        // Set after the start has been judged, so that this countdown can't end the game during
        // the start itself.
        if (mode.HasCrashes && Happens(.3)) playerMachine.Disk.StepsLeft = _random.Next(1, MaxDiskSteps);
    }

    private bool IsOfflineAtStart(PlayerMachine playerMachine)
    {
        if (mode.IsAlwaysOnline) return false;
        if (mode.BeginsOffline && !playerMachine.HasStarted) return true;
        return Happens(.25);
    }

    /// <summary>
    /// Each chance applies only if the ones before it failed. Without an open question, a machine
    /// that may go offline plays in 60 % of the steps, switches its connection in 8 %, plays with a
    /// bad one in 6.4 %, just runs in about 7.7 %, and is closed in about 17.9 %.
    /// </summary>
    private void Continue(PlayerMachine playerMachine, Machine game)
    {
        SwitchTo(playerMachine);
        if (playerMachine.Disk.HasEnded) Close(playerMachine);
        else if (playerMachine.Offered != null && Happens(.4)) Choose(playerMachine, game, playerMachine.Offered);
        else if (Happens(.6)) Play(playerMachine, game);
        else if (!mode.IsAlwaysOnline && Happens(.2)) SwitchConnection(playerMachine);
        else if (!mode.IsAlwaysOnline && Happens(.2)) PlayWithBadConnection(playerMachine, game);
        else if (Happens(.3)) game.Host.Run(Pick(1, 7));
        else Close(playerMachine);
    }

    private void SwitchConnection(PlayerMachine playerMachine)
    {
        playerMachine.IsOffline = !playerMachine.IsOffline;
        _cloud.IsOffline = playerMachine.IsOffline;
        AddLine(playerMachine, playerMachine.IsOffline ? "loses its connection" : "is connected again");
    }

    /// <summary>Plays while the connection is bad: the save reaches the cloud late, or the game never gets the confirmation.</summary>
    private void PlayWithBadConnection(PlayerMachine playerMachine, Machine game)
    {
        // Stays set for the rest of the story. From then on, the judge accepts a question whenever
        // each save has more of something than the other.
        _judge.HasUnconfirmedSave = true;
        _cloud.DelaysNextWrite = Happens(.5);
        _cloud.LosesConfirmation = !_cloud.DelaysNextWrite;
        AddLine(playerMachine, _cloud.DelaysNextWrite ? "has a slow connection" : "loses its connection while saving");
        Play(playerMachine, game);
        // The game settles before the flags are cleared, so that work left over from playing still
        // meets the bad connection.
        game.Settle();
        _cloud.DelaysNextWrite = false;
        _cloud.LosesConfirmation = false;
        // The cloud's flag may have changed meanwhile, for example in HandleCrash. Without this
        // copy, the next UseConnection would overwrite it with the old state.
        playerMachine.IsOffline = _cloud.IsOffline;
    }

    /// <summary>Wins a level, or earns or spends coins.</summary>
    private void Play(PlayerMachine playerMachine, Machine game)
    {
        var before = ReadProgress(game);
        var levels = 0;
        var coins = 0;
        // A level is won in 20 % of the cases. Otherwise coins are earned or spent, and spending
        // takes at most what is there: with 12 coins, 1 to 12. With none, the player can only
        // earn.
        if (Happens(.2)) levels = 1;
        else if (before.Coins == 0 || Happens(.5)) coins = _random.Next(1, mode.MaxCoins);
        else coins = -_random.Next(1, before.Coins + 1);
        // The counter is shared by all machines, so a deed's name is unique within the story and
        // saves can be compared by their deeds.
        var deed = $"{++_deedCount}";
        _judge.AddDeed(deed, levels, coins);
        game.Wallet.Coins = before.Coins + coins;
        game.Play(gems: before.Level + levels, deed);
        AddLine(playerMachine, $"plays: {ReadProgress(game)}");
        // In the other half of the cases, the next step can close the game or cut its connection
        // while work is still open.
        if (Happens(.5)) game.Settle();
    }

    /// <summary>Chooses one of two saves, because the game asks the player to.</summary>
    private void Choose(PlayerMachine playerMachine, Machine game, SavedProgress cloudSave)
    {
        var choosesCloud = Happens(.5);
        AddLine(playerMachine, $"chooses the {(choosesCloud ? "cloud" : "local")} save");
        // Read before the choice is made, because choosing the cloud save may replace the state in
        // the game.
        var localSave = ReadProgress(game);
        game.Host.Run(() => game.Saves.ChooseSave(choosesCloud));
        game.Settle();
        // If the game crashed just now, it's unknown whether the choice was saved, so the story ends here.
        _isOver = playerMachine.Disk.HasEnded;
        playerMachine.Offered = null;
        if (choosesCloud)
        {
            // While the player was deciding, they may have given up this save on another machine.
            _judge.AddChoice(chosen: cloudSave, rejected: localSave, isInCloud: cloudSave.Deeds.IsSubsetOf(ReadCloud()!.Deeds));
            // The file may still differ from the chosen save, so the next start is judged against
            // this one instead.
            playerMachine.Chosen = cloudSave;
            Close(playerMachine);
        }
        else _judge.AddChoice(chosen: localSave, rejected: cloudSave, isInCloud: ReadCloud()!.IsSameAs(localSave));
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
        // If another machine is active, the flag belongs to that one and must not change. The
        // crashed machine's own state is applied once it is active again.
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

    /// <summary>
    /// The game must be running, because its stage is needed. Start therefore calls only
    /// UseConnection.
    /// </summary>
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

    // The test machine has no map and no list of deeds. Gems stand for the level, and completed tutorials for the deeds.
    private static SavedProgress ReadProgress(Machine game) => new(game.Wallet.Gems, game.Wallet.Coins, [.. game.Progress.GetCompletedBoardRuleTutorials()]);

    private static SavedProgress? ReadFile(PlayerMachine playerMachine)
    {
        var file = new GuardedFile(Path.Combine(playerMachine.Folder, "localFileSave.json"));
        if (file.Read().Text is not { } text) return null;
        // In the file, each field's data is JSON within a string and has to be parsed a second
        // time. The cloud's document holds its fields directly.
        return ReadFields(JObject.Parse(text)["GameState"]!
            .ToDictionary(static entry => (string)entry["DataFieldName"]!, static entry => JToken.Parse((string)entry["SerializedData"]!)));
    }

    private SavedProgress? ReadCloud() => _cloud.Document is { } document
        ? ReadFields(JObject.FromObject(document).Properties().ToDictionary(static field => field.Name, static field => field.Value))
        : null;

    private static SavedProgress ReadFields(Dictionary<string, JToken> fields)
    {
        var wallet = fields[Constants.WalletData]["CurrencyItems"]!.ToDictionary(static item => (string)item["Id"]!, static item => (int)item["Amount"]!);
        var deeds = fields[Constants.ProgressData]["CompletedBoardRuleTutorials"]!.Select(static deed => (string)deed!);
        // A currency that is missing from the wallet counts as 0, whereas a missing wallet or
        // progress field throws.
        return new(Level: wallet.GetValueOrDefault("gem"), Coins: wallet.GetValueOrDefault("coin"), [.. deeds]);
    }

    private void AddLine(PlayerMachine playerMachine, string text) => Lines.Add($"machine {Path.GetFileName(playerMachine.Folder)} {text}");

    private void AddFinding(string finding)
    {
        Findings.Add(finding);
        Lines.Add($"!! {finding}");
    }

    /// <summary>
    /// All decisions draw from the same generator, so adding, removing or reordering a draw changes
    /// the rest of the story for a given seed.
    /// </summary>
    private bool Happens(double chance) => _random.NextDouble() < chance;

    /// <summary>
    /// Values that are listed twice are twice as likely: a clock error list with two zeros among
    /// ten entries gives a correct clock in 20 % of the cases. An empty list throws.
    /// </summary>
    private T Pick<T>(params T[] choices) => choices[_random.Next(choices.Length)];
}
