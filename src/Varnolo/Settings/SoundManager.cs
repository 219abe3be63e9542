using Stagix;
using Varnolo.Core.Services;
using Varnolo.Sound;

namespace Varnolo.Settings;

/// <summary>Starts the scene's music.</summary>
public sealed class SoundManager : Manager<SoundManager>
{
    /// <summary>The scene's music. Only the first piece is played, in a loop. If empty, the scene has no music.</summary>
    public IReadOnlyList<Noise> BackgroundMusic { get; init; } = [];

    public NoiseManager? NoiseManager { get; private set; }

    public override void Initialize()
    {
        Instance = this;
        NoiseManager = Node.Get<NoiseManager>();
    }

    protected override void Start()
    {
        var music = BackgroundMusic.FirstOrDefault();
        if (music == null) return;
        music.Loop = true;
        music.Play();
    }
}
