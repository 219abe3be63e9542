using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Sound;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Somebody to play against is looked for: faces run through the other frame, and stop at the opponent's.</summary>
public sealed partial class PvPMatchMakingMenu : OnlineMenu
{
    private const float SecondsAFace = .14f, SecondsToLook = 1;

    private readonly Noise _tick = new(UiSounds.Count, .03f);
    private Picture _face = new();
    private ClipPlayer _bump = new(Motions.Bump);
    private double _next, _leaves = double.MaxValue;
    private int _shown;

    [Injected] private partial IPvPService PvPService { get; }

    public PvPMatchMakingMenu() => WayOut = OnCancelFindMatch;

    public override GameMenu ViewType => GameMenu.PvPMatchMaking;

    protected override bool IsWaiting => true;

    public override void Init()
    {
        base.Init();
        OnTransitionOnCompleted += PvPService.StartFindMatch;
        PvPService.SubscribeToMatchFound(TransitionState);
    }

    protected override void EnableView()
    {
        _leaves = double.MaxValue;
        base.EnableView();
    }

    protected override void UpdateView()
    {
        var now = Stage.Clock.Time;
        if (now >= _leaves)
        {
            _leaves = double.MaxValue;
            UIService.GoToMenu(GameMenu.PvPMatchFound);
        }
        else if (_leaves == double.MaxValue && now >= _next) ShowAnother(now);
    }

    protected override IEnumerable<Stagenode> Build()
    {
        (_face, _bump) = (new(), new(Motions.Bump));
        return
        [
            Grid.At("Title", 96, 300, 888, 128, new Label(Phrases.DuelSearching, Words.Bold(Words.Action)) { Fit = TextFit.Shrink }),
            Grid.At("Own", 110, 640, 380, 380, new Picture(Faces.Of("You", Palette.Player))),
            Grid.At("Own name", 80, 1040, 440, 72, new Label(PlayerName, Words.Plain) { Fit = TextFit.Shrink }),
            Grid.At("Versus", 460, 760, 160, 140, new Label(Phrases.DuelVersus, Words.Bold(Words.Action))),
            Grid.At("Other", 590, 640, 380, 380, _face, _bump),
            new WaitingStones().In(Grid.Box(396, 1220, 288, 100)),
            new SideButton(Phrases.ButtonCancel, OnCancelFindMatch).In(Grid.Box(340, 1440, 400, 96)),
        ];
    }

    private void OnCancelFindMatch()
    {
        // Whoever is found already is not left alone.
        if (_leaves != double.MaxValue) return;
        PvPService.CancelFindMatch();
        UIService.GoToMenu(GameMenu.Pvp);
    }

    private void ShowAnother(double now)
    {
        _next = now + SecondsAFace;
        string[] names = [.. BotNames.Instance.Names];
        if (names.Length == 0) return;
        _shown = (_shown + 1 + System.Random.Shared.Next(names.Length - 1)) % names.Length;
        _face.Sprite = Faces.Of(names[_shown], Palette.Opponent);
        _tick.Play();
    }

    private void TransitionState()
    {
        if (UIService.CurrentMenu != ViewType) return;
        _face.Sprite = Faces.Of(PvPService.GetDuel().OpponentProfile?.Username ?? "", Palette.Opponent);
        _bump.Play();
        _leaves = Stage.Clock.Time + SecondsToLook;
    }
}
