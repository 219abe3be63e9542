/*
 * Checks which sounds and vibrations BoardGameSFX produces for landing stones and moves. The
 * constructor puts a match table, a landing service and the scene's services in place, shows the
 * sounds on a headless stage and records the name of each clip played. Tests then land stones
 * through TestLandingSource or pass moves straight to OnMove, and compare the recorded lists. The
 * scene's services are registered before Init is called, and Dispose resets the static provider
 * after each test.
 */
using Stagix;
using Varnolo.Avatars;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Settings;
using Varnolo.Sound;
using Varnolo.Tests.Match;
using Varnolo.Ui.Navigation;

namespace Varnolo.Tests.Sound;

public sealed class BoardGameSFXTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly StoneLandingService _landings = new();
    private readonly MatchTable _table;
    private readonly TestLandingSource _landingSource = new();
    private readonly BoardGameSFX _sounds;
    private readonly List<string> _playedSounds = [], _vibrations = [];

    public BoardGameSFXTests()
    {
        // The table and the scene services share this one landing service, and the test source is
        // registered with it, so that stones landed by a test reach the sounds.
        _table = new(registry => registry.RegisterService<IStoneLandingService>(_landings));
        _landings.RegisterStoneLandingSource(_landingSource);
        var services = new SceneServices(_table.Core, _landings);
        ServicesConfigurationProvider.Instance.RegisterSceneScopedServicesConfiguration(services, -1);
        services.ConfigureServicesAndDependencies(null);

        _sounds = new() { Haptics = new RecordedHaptics(_vibrations) };
        _host.Stage.Scenes.Show("Test", [NoiseManager.Build(), new("Match") { _sounds }]);
        // Played reports a sound rather than a clip, so names are looked up by sound. Playing a
        // sound outside Clips.Effects would throw in the handler.
        var names = Clips.Effects.ToDictionary(clip => clip.Sound, clip => clip.Name);
        _host.Stage.Sound.Played += sound => _playedSounds.Add(names[sound]);
        _sounds.Init();
    }

    public void Dispose()
    {
        _host.Dispose();
        ServicesConfigurationProvider.Reset();
    }

    [Fact]
    public void Landing_sounds_depend_on_the_pit_and_vibration_on_the_settings()
    {
        // The constructor has already called Init. The repeat shows that a landing still plays one
        // sound.
        _sounds.Init();
        // Pit 1 holds 2 stones and pit 2 holds 3, which is enough for the sound of many stones.
        // Slot 99 lies outside the 14 slots and falls back to the plain sound.
        _table.Core.StartMatch(MatchTable.On([1, 2, 3, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0], 5));
        _landingSource.Land(1);
        _landingSource.Land(2);
        _landingSource.Land(99);
        Assert.Equal(["StoneLanding", "ManyStonesLanding", "StoneLanding"], _playedSounds);
        Assert.Equal(["Pop", "Pop", "Pop"], _vibrations);

        _sounds.SetVibrationEnabled(false);
        _landingSource.Land(2);
        Assert.Equal(4, _playedSounds.Count);
        Assert.Equal(3, _vibrations.Count);

        // Destroying the node has to end its reaction to landings, as the landing service lives
        // on.
        _sounds.Node.DestroyNow();
        _landingSource.Land(2);
        Assert.Equal(4, _playedSounds.Count);
    }

    [Fact]
    public void Landing_stones_climb_a_scale_that_restarts_with_each_sow()
    {
        _table.Core.StartMatch(MatchTable.On([1, 2, 3, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0], 5));
        // The eighth landing reaches C6 and the ninth wraps to G4. The tenth would be A4, so
        // hearing G4 after the sow proves the restart.
        float[] scale = [Notes.G4, Notes.A4, Notes.C5, Notes.D5, Notes.E5, Notes.G5, Notes.A5, Notes.C6, Notes.G4];
        foreach (var pitch in scale) Assert.Equal(pitch, Land(1), .5f);
        NotifyMove(MoveType.Sow, new SowMoveData { StoneCount = 1 });
        Assert.Equal(Notes.G4, Land(1), .5f);
        _landingSource.Land(6);
        Assert.Equal("StoreLanding", _playedSounds[^1]);

        float Land(int slot)
        {
            _landingSource.Land(slot);
            // Pitch is a factor relative to G4, so the product is the frequency heard.
            return Notes.G4 * _sounds.StoneLandingNoise!.Pitch;
        }
    }

    [Theory]
    [InlineData(.6f, "CaptureStart")]
    [InlineData(1, "StoneLanding CaptureStart")]
    public void A_capture_is_heard_when_it_begins_and_when_its_last_stone_lands(float durationFactor, string expectedSounds)
    {
        var speed = new StoneSpeedMatchModifier(new() { GlobalDurationMultiplier = durationFactor });
        // The single stone from pit 0 ends in the empty pit 1, across from the 4 stones in pit 11,
        // which sets up the capture.
        _table.Core.StartMatch(MatchTable.On([1, 0, 0, 0, 0, 2, 0, 4, 0, 0, 0, 4, 0, 0], target: 20, new CaptureModifier(), speed));
        _table.Settle();
        Assert.True(_table.TrySubmitMove(MatchTable.SowMove(MatchTable.Me, 0)));
        _table.Settle();
        _playedSounds.Clear();
        _landingSource.Land(1, isLastStone: true);
        _host.Run(speed.Config.GetEffectiveBounceDuration());
        Assert.Equal(expectedSounds, string.Join(' ', _playedSounds));

        _playedSounds.Clear();
        NotifyMove(MoveType.Capture, new CaptureMoveData { CapturingPlayerId = MatchTable.Me });
        Assert.Equal(["Capture", "CaptureEnd"], _playedSounds);
    }

    [Fact]
    public void Every_stone_makes_a_sound_when_it_leaves_its_pit()
    {
        // SowPlay and the first launch come at once and the other four launches follow in turn,
        // giving 1 + 5 = 6 sounds in the end.
        NotifyMove(MoveType.Sow, new SowMoveData { StoneCount = 5 });
        Assert.Equal(["SowPlay", "StoneLaunch"], _playedSounds);
        _host.Run(.05f);
        Assert.InRange(_playedSounds.Count, 3, 4);
        _host.Run(1);
        Assert.Equal(6, _playedSounds.Count);
    }

    [Fact]
    public void The_opponents_turn_has_no_start_sound_and_quieter_effects()
    {
        var match = MatchTable.On([1, 2, 3, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0], 5);
        match.GameMode = GameModeType.PvE;
        _table.Core.StartMatch(match);
        _table.Settle();
        _playedSounds.Clear();
        NotifyMove(MoveType.StartTurn, new StartTurnMoveData { TurnPlayerId = MatchTable.Me });
        NotifyMove(MoveType.Capture, new CaptureMoveData { CapturingPlayerId = MatchTable.Me });
        NotifyMove(MoveType.EndTurn, new EndTurnMoveData { TurnPlayerId = MatchTable.Me });
        Assert.Equal(["StartTurn", "Capture", "CaptureEnd"], _playedSounds);
        var playerVolume = MeasureStoneVolume();

        _playedSounds.Clear();
        NotifyMove(MoveType.StartTurn, new StartTurnMoveData { TurnPlayerId = MatchTable.Other });
        NotifyMove(MoveType.Capture, new CaptureMoveData { CapturingPlayerId = MatchTable.Other });
        // A capture by the opponent plays one sound instead of two, and the start of their turn
        // plays none.
        Assert.Equal(["OpponentCapture"], _playedSounds);
        Assert.InRange(MeasureStoneVolume(), playerVolume * .2f, playerVolume * .8f);

        // Lands a stone and returns its volume.
        float MeasureStoneVolume()
        {
            // Three seconds let earlier effects die away, so that the peak of the next quarter
            // second belongs to the landing stone.
            _host.Run(3);
            _landingSource.Land(1);
            var samples = new float[Stagix.Sound.SampleRate / 4];
            _host.Stage.Sound.Mix(samples);
            return samples.Max(MathF.Abs);
        }
    }

    [Fact]
    public void A_boost_plays_its_own_sound_or_none()
    {
        // Only the known boost type counts: the unknown type and the absent data play nothing and
        // don't vibrate.
        NotifyMove(MoveType.Boost, new SwapMoveData { BoostType = BoostType.Swap });
        NotifyMove(MoveType.Boost, new SwapMoveData { BoostType = "Unheard" });
        NotifyMove(MoveType.Boost, null);
        Assert.Equal(["Swap"], _playedSounds);
        Assert.Equal(["Peek"], _vibrations);
    }

    /// <summary>
    /// Bypasses the match engine and hands the sounds a move with an empty board.
    /// </summary>
    private void NotifyMove(string type, MoveData? data) => _sounds.OnMove(new(new(type, data), new BoardStateData(Array.Empty<SlotData>())));

    /// <summary>Lets a test land stones in any pit.</summary>
    private sealed class TestLandingSource : IStoneLandingSource
    {
        public string Name => "Test";
        public event Action<RawStoneLandingData>? OnStoneLanding;
        public void Land(int slot, bool isLastStone = false) => OnStoneLanding?.Invoke(new("stone", slot, default, isLastStone));
    }

    /// <summary>
    /// Records calls regardless of IsEnabled, so an unchanged list shows that BoardGameSFX itself
    /// held the vibration back.
    /// </summary>
    private sealed class RecordedHaptics(List<string> vibrations) : IHaptics
    {
        public bool IsEnabled { get; set; }
        public void Initialize() { }
        public void Pop() => vibrations.Add("Pop");
        public void Peek() => vibrations.Add("Peek");
        public void Nope() => vibrations.Add("Nope");
    }

    private sealed class SceneServices(IVarnoloCoreService core, IStoneLandingService landings) : ServicesConfiguration
    {
        protected override void ConfigureServices(IServiceRegistry serviceRegistry)
        {
            var boardGame = new BoardGameService();
            boardGame.RegisterVarnolCoreService(core);
            boardGame.RegisterStoneLandingService(landings);
            serviceRegistry.RegisterService<IBoardGameService>(boardGame);

            // These services are only needed to start a match.
            Type[] notNeeded =
            [
                typeof(IFeaturesConfigProvider), typeof(UIService), typeof(ISignalService), typeof(GameParameterOperations), typeof(MatchParameterOperations),
                typeof(BoardLessons), typeof(IAvatarService),
            ];
            foreach (var service in notNeeded) serviceRegistry.RegisterService<IService>(service, null);
        }
    }
}
