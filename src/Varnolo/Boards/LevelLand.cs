using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Ui.Navigation;

namespace Varnolo.Boards;

/// <summary>Behind a level's board lies the land through which the map leads there; behind a duel's, the evening that is behind all screens.</summary>
internal sealed partial class LevelLand : StageletServiceReceiver
{
    private readonly Picture _picture = new();
    private readonly Curtain _curtain = new();

    [Injected] private partial GameModeManager? GameModeManager { get; }
    [Injected] private partial UIService? UIService { get; }
    [Injected] private partial INextLevelProvider? NextLevelProvider { get; }

    public Stagenode Build() => new("Land") { this, new FillsWindow(), _picture, _curtain };

    /// <summary>That of the next level is painted while the player looks at the map, so it is there when the map leaves.</summary>
    protected override void Update()
    {
        if (GameModeManager is { IsInGame: true }) Show(GameModeManager.CurrentLevel);
        else if (UIService?.CurrentMenu == GameMenu.Saga) Show(NextLevelProvider?.NextLevel);
    }

    private void Show(int? level)
    {
        var land = level is { } place ? Landscape.OfLevel(place).Calm : null;
        if (land == _picture.Sprite) return;
        _picture.Sprite = land;
        _curtain.Lower();
    }
}
