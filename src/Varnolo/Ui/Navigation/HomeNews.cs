using Varnolo.Core.Services;

namespace Varnolo.Ui.Navigation;

/// <summary>News from the last level, shown one by one on the map once the player's return has been shown.</summary>
public sealed class HomeNews() : BaseService(autoInitialize: false)
{
    private readonly Queue<Func<float>> _waiting = new();

    /// <param name="tell">Shows the news and returns how many seconds it takes to read.</param>
    public void Add(Func<float> tell) => _waiting.Enqueue(tell);

    /// <summary>Shows the next piece of news, if there is any.</summary>
    public bool TryTell(out float seconds)
    {
        seconds = _waiting.TryDequeue(out var tell) ? tell() : 0;
        return tell != null;
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
