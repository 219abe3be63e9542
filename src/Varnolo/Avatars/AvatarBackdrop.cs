using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Players.Looks;

namespace Varnolo.Avatars;

/// <summary>The backdrop behind the avatars. When it changes, the next one fades in over it.</summary>
internal sealed class AvatarBackdrop
{
    private readonly ClipPlayer _fade = new();

    /// <summary>The backdrop that follows the next one, if any.</summary>
    private Backdrop? _queued;

    public Backdrop? Current { get; set; }

    /// <summary>The next backdrop while it's fading in, otherwise null.</summary>
    public Backdrop? Next { get; private set; }

    public SceneChange Scene => Next == null
        ? new(AvatarScene.Find(Current?.ID))
        : new(AvatarScene.Find(Current?.ID), AvatarScene.Find(Next.ID), NextOpacity: _fade.NormalizedTime);

    public Stagenode Build() => new("Backdrop") { _fade };

    /// <summary>Changes the backdrop. Requests during a change wait until it's complete, and only the most recent one is kept.</summary>
    public void ChangeTo(Backdrop backdrop, float seconds)
    {
        if (Next != null)
        {
            _queued = backdrop;
            return;
        }
        if (backdrop == Current) return;
        Next = backdrop;
        _fade.Play(new Clip { Duration = seconds }, ended: _ => CompleteChange(seconds));
    }

    private void CompleteChange(float seconds)
    {
        if (_fade.IsDestroyed || Next == null) return;
        Current = Next;
        Next = null;
        var queued = _queued;
        _queued = null;
        if (queued != null) ChangeTo(queued, seconds);
    }
}
