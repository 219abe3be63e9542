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
    private readonly Hand _hand = new();
    private readonly BoardGameSFX _sounds;
    private readonly List<string> _heard = [], _felt = [];

    public BoardGameSFXTests()
    {
        _table = new(registry => registry.RegisterService<IStoneLandingService>(_landings));
        _landings.RegisterStoneLandingSource(_hand);
        var services = new SceneServices(_table.Core, _landings);
        ServicesConfigurationProvider.Instance.RegisterSceneScopedServicesConfiguration(services, -1);
        services.ConfigureServicesAndDependencies(null);

        _sounds = new() { Haptics = new Palm(_felt) };
        _host.Stage.Scenes.Show("Test", [NoiseManager.Build(), new("Match") { _sounds }]);
        var names = Clips.Effects.ToDictionary(clip => clip.Sound, clip => clip.Name);
        _host.Stage.Sound.Played += sound => _heard.Add(names[sound]);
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
        _sounds.Init();
        _table.Core.StartMatch(MatchTable.On([1, 2, 3, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0], 5));
        _hand.Land(1);
        _hand.Land(2);
        _hand.Land(99);
        Assert.Equal(["StoneLanding", "ManyStonesLanding", "StoneLanding"], _heard);
        Assert.Equal(["Pop", "Pop", "Pop"], _felt);

        _sounds.SetVibrationEnabled(false);
        _hand.Land(2);
        Assert.Equal((4, 3), (_heard.Count, _felt.Count));

        _sounds.Node.DestroyNow();
        _hand.Land(2);
        Assert.Equal(4, _heard.Count);
    }

    [Fact]
    public void Landing_stones_climb_a_scale_that_restarts_with_each_sow()
    {
        _table.Core.StartMatch(MatchTable.On([1, 2, 3, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0], 5));
        float[] scale = [Notes.G4, Notes.A4, Notes.C5, Notes.D5, Notes.E5, Notes.G5, Notes.A5, Notes.C6, Notes.G4];
        foreach (var pitch in scale) Assert.Equal(pitch, Land(1), .5f);
        Show(MoveType.Sow, new SowMoveData { StoneCount = 1 });
        Assert.Equal(Notes.G4, Land(1), .5f);
        _hand.Land(6);
        Assert.Equal("StoreLanding", _heard[^1]);

        float Land(int slot)
        {
            _hand.Land(slot);
            return Notes.G4 * _sounds.StoneLandingNoise!.Pitch;
        }
    }

    [Theory]
    [InlineData(.6f, "CaptureStart")]
    [InlineData(1, "StoneLanding CaptureStart")]
    public void A_capture_is_heard_when_it_begins_and_when_its_last_stone_lands(float slowness, string announced)
    {
        var speed = new StoneSpeedMatchModifier(new() { GlobalDurationMultiplier = slowness });
        _table.Core.StartMatch(MatchTable.On([1, 0, 0, 0, 0, 2, 0, 4, 0, 0, 0, 4, 0, 0], 20, new CaptureModifier(), speed));
        _table.Settle();
        Assert.True(_table.TrySubmitMove(MatchTable.SowMove(MatchTable.Me, 0)));
        _table.Settle();
        _heard.Clear();
        _hand.Land(1, isLastStone: true);
        _host.Run(speed.Config.GetEffectiveBounceDuration());
        Assert.Equal(announced, string.Join(' ', _heard));

        _heard.Clear();
        Show(MoveType.Capture, new CaptureMoveData { CapturingPlayerId = MatchTable.Me });
        Assert.Equal(["Capture", "CaptureEnd"], _heard);
    }

    [Fact]
    public void Every_stone_makes_a_sound_when_it_leaves_its_pit()
    {
        Show(MoveType.Sow, new SowMoveData { StoneCount = 5 });
        Assert.Equal(["SowPlay", "StoneLaunch"], _heard);
        _host.Run(.05f);
        Assert.InRange(_heard.Count, 3, 4);
        _host.Run(1);
        Assert.Equal(6, _heard.Count);
    }

    [Fact]
    public void Only_the_players_turn_has_a_signal_and_the_opponent_is_quieter()
    {
        var match = MatchTable.On([1, 2, 3, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0], 5);
        match.GameMode = GameModeType.PvE;
        _table.Core.StartMatch(match);
        _table.Settle();
        _heard.Clear();
        Show(MoveType.StartTurn, new StartTurnMoveData { TurnPlayerId = MatchTable.Me });
        Show(MoveType.Capture, new CaptureMoveData { CapturingPlayerId = MatchTable.Me });
        Show(MoveType.EndTurn, new EndTurnMoveData { TurnPlayerId = MatchTable.Me });
        Assert.Equal(["StartTurn", "Capture", "CaptureEnd"], _heard);
        var own = HearStone();

        _heard.Clear();
        Show(MoveType.StartTurn, new StartTurnMoveData { TurnPlayerId = MatchTable.Other });
        Show(MoveType.Capture, new CaptureMoveData { CapturingPlayerId = MatchTable.Other });
        Assert.Equal(["OpponentCapture"], _heard);
        Assert.InRange(HearStone(), own * .2f, own * .8f);

        // Returns the volume of a stone that lands now.
        float HearStone()
        {
            _host.Run(3);
            _hand.Land(1);
            var samples = new float[Stagix.Sound.SampleRate / 4];
            _host.Stage.Sound.Mix(samples);
            return samples.Max(MathF.Abs);
        }
    }

    [Fact]
    public void Boosts_have_sounds_of_their_own()
    {
        Show(MoveType.Boost, new SwapMoveData { BoostType = BoostType.Swap });
        Show(MoveType.Boost, new SwapMoveData { BoostType = "Unheard" });
        Show(MoveType.Boost, null);
        Assert.Equal(["Swap"], _heard);
        Assert.Equal(["Peek"], _felt);
    }

    private void Show(string type, MoveData? data) => _sounds.OnMove(new(new(type, data), new BoardStateData(Array.Empty<SlotData>())));

    /// <summary>Lets a test land stones in any pit.</summary>
    private sealed class Hand : IStoneLandingSource
    {
        public string Name => "Hand";
        public event Action<RawStoneLandingData>? OnStoneLanding;
        public void Land(int slot, bool isLastStone = false) => OnStoneLanding?.Invoke(new("stone", slot, default, isLastStone));
    }

    private sealed class Palm(List<string> felt) : IHaptics
    {
        public bool IsEnabled { get; set; }
        public void Initialize() { }
        public void Pop() => felt.Add("Pop");
        public void Peek() => felt.Add("Peek");
        public void Nope() => felt.Add("Nope");
    }

    private sealed class SceneServices(IVarnoloCoreService core, IStoneLandingService landings) : ServicesConfiguration
    {
        protected override void ConfigureServices(IServiceRegistry serviceRegistry)
        {
            var boardGame = new BoardGameService();
            boardGame.RegisterVarnolCoreService(core);
            boardGame.RegisterStoneLandingService(landings);
            serviceRegistry.RegisterService<IBoardGameService>(boardGame);

            // No match is started here.
            Type[] notNeeded =
            [
                typeof(IFeaturesConfigProvider), typeof(UIService), typeof(ISignalService), typeof(ITutorialService), typeof(ITutorialUIElementRegistry),
                typeof(GameParameterOperations), typeof(MatchParameterOperations), typeof(IAvatarService),
            ];
            foreach (var service in notNeeded) serviceRegistry.RegisterService<IService>(service, null);
        }
    }
}
