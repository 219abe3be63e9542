using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Ui.Navigation;

namespace Varnolo.Boards;

/// <summary>The background behind the board: the landscape of the level or, in duels, the default evening scene.</summary>
internal sealed partial class BoardBackdrop : StageletServiceReceiver
{
    private readonly Picture _picture = new();
    private readonly Curtain _curtain = new();

    [Injected] private partial GameModeManager? GameModeManager { get; }
    [Injected] private partial UIService? UIService { get; }
    [Injected] private partial INextLevelProvider? NextLevelProvider { get; }

    public Stagenode Build() => new("Land") { this, new FillsWindow(), _picture, _curtain };

    /// <summary>
    /// Shows the landscape of the current level. While the player is looking at the map, paints that of the next level, so that it's ready when the map closes.
    /// </summary>
    protected override void Update()
    {
        if (GameModeManager is { IsInGame: true }) Show(GameModeManager.CurrentLevel);
        else if (UIService?.CurrentMenu == GameMenu.Saga) Show(NextLevelProvider?.NextLevel);
    }

    private void Show(int? level)
    {
        var landscape = level is { } levelNumber ? Landscape.OfLevel(levelNumber).MatchBackground : null;
        if (landscape == _picture.Sprite) return;
        _picture.Sprite = landscape;
        _curtain.Lower();
    }
}
