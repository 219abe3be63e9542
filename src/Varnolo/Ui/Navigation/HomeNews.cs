using Varnolo.Core.Services;

namespace Varnolo.Ui.Navigation;

/// <summary>What a level has brought and the map tells, one after the other, once it has told how the player came home.</summary>
public sealed class HomeNews() : BaseService(autoInitialize: false)
{
    private readonly Queue<Func<float>> _waiting = new();

    /// <param name="tell">Shows it, and answers how many seconds it takes to be read.</param>
    public void Add(Func<float> tell) => _waiting.Enqueue(tell);

    /// <summary>Tells the next one, if there is any.</summary>
    public bool TryTell(out float seconds)
    {
        seconds = _waiting.TryDequeue(out var tell) ? tell() : 0;
        return tell != null;
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
