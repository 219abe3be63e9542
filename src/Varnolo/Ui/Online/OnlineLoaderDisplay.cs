using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Sound;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Shows changing faces until an opponent is found, and then the opponent's.</summary>
internal sealed class OnlineLoaderDisplay : Widget
{
    private const float SecondsPerFace = .14f;
    /// <summary>A tick sounds with every sixth face. Its pitch rises for three ticks, and then starts again.</summary>
    private const int FacesPerTick = 6, TickPitches = 3;

    private readonly Noise _tickSound = Noise.Afar(UiSounds.Search), _foundSound = new(MatchSounds.Found);
    private readonly Picture _face = new();
    private readonly ClipPlayer _bump = new(Motions.Bump);
    private double _nextChange;
    private int _nameIndex, _faceCount;

    public bool HasStopped { get; private set; }

    public override Vector2 PreferredSize => new(380);

    public void StopAt(string name)
    {
        HasStopped = true;
        _face.Sprite = Faces.OfPerson(name, Palette.Opponent);
        _bump.Play();
        _foundSound.Play();
    }

    protected override void Build()
    {
        Node.Add(_face);
        Node.Add(_bump);
        ShowAnother();
    }

    protected override void Update()
    {
        if (!HasStopped && Stage.Clock.Time >= _nextChange) ShowAnother();
    }

    /// <summary>Shows a random face, but never the same one twice in a row.</summary>
    private void ShowAnother()
    {
        _nextChange = Stage.Clock.Time + SecondsPerFace;
        string[] names = [.. BotNames.Instance.Names];
        if (names.Length == 0) return;
        var distance = 1 + System.Random.Shared.Next(names.Length - 1);
        _nameIndex = (_nameIndex + distance) % names.Length;
        _face.Sprite = Faces.OfPerson(names[_nameIndex], Palette.Opponent);
        if (_faceCount % FacesPerTick == 0) PlayTick(_faceCount / FacesPerTick);
        _faceCount++;
    }

    private void PlayTick(int index)
    {
        _tickSound.Pitch = Notes.Climb(index % TickPitches);
        _tickSound.Play();
    }
}
