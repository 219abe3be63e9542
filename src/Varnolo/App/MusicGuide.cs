using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Sound;
using Varnolo.Ui.Map;
using Varnolo.Ui.Navigation;

namespace Varnolo.App;

/// <summary>Chooses the music for where the player is: on the map, in a match or against a boss.</summary>
internal sealed partial class MusicGuide : StageletServiceReceiver
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial INextLevelProvider NextLevelProvider { get; }

    private AudioClip _currentClip = Clips.Music[0];

    protected override void Update()
    {
        // Keep the music while the screen changes.
        var menu = UIService.CurrentMenu;
        if (menu == GameMenu.None) return;
        var isMatch = menu == GameMenu.Board;
        var isBoss = isMatch && GameModeManager.CurrentLevel is { } level && MapPositions.IsBoss(level);
        var landscape = Landscape.At(MapPositions.SegmentOf(NextLevelProvider.NextLevel));
        var clip = Music.Of(landscape.Id, isMatch, isBoss);
        if (clip == _currentClip) return;
        _currentClip = clip;
        new Noise(clip) { NoiseSetName = NoiseManager.MusicName, Loop = true }.Play();
    }
}
