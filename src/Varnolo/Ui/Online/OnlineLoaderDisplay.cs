using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Sound;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Faces run through a frame until an opponent is found. Then it shows their face.</summary>
internal sealed class OnlineLoaderDisplay : Widget
{
    private const float SecondsAFace = .14f;
    private const int FacesATick = 6, Ticks = 3;

    private readonly Noise _tick = Noise.Afar(UiSounds.Search), _hit = new(MatchSounds.Found);
    private readonly Picture _face = new();
    private readonly ClipPlayer _bump = new(Motions.Bump);
    private double _next;
    private int _shown, _faces;

    public bool HasStopped { get; private set; }

    public override Vector2 PreferredSize => new(380);

    public void StopAt(string name)
    {
        HasStopped = true;
        _face.Sprite = Faces.OfPerson(name, Palette.Opponent);
        _bump.Play();
        _hit.Play();
    }

    protected override void Build()
    {
        Node.Add(_face);
        Node.Add(_bump);
        ShowAnother();
    }

    protected override void Update()
    {
        if (!HasStopped && Stage.Clock.Time >= _next) ShowAnother();
    }

    private void ShowAnother()
    {
        _next = Stage.Clock.Time + SecondsAFace;
        string[] names = [.. BotNames.Instance.Names];
        if (names.Length == 0) return;
        _shown = (_shown + 1 + System.Random.Shared.Next(names.Length - 1)) % names.Length;
        _face.Sprite = Faces.OfPerson(names[_shown], Palette.Opponent);
        if (_faces++ % FacesATick > 0) return;
        _tick.Pitch = Notes.Climb(_faces / FacesATick % Ticks);
        _tick.Play();
    }
}
