using Varnolo.Core.Services;

namespace Varnolo.Ui.Navigation;

/// <summary>Queues notices for the map, such as news of a skin that the player has won. The map shows them one at a time, after other animations.</summary>
public sealed class HomeNews() : BaseService(autoInitialize: false)
{
    private readonly Queue<Func<float>> _news = new();

    /// <param name="show">Shows the news and returns how many seconds it takes to read.</param>
    public void Add(Func<float> show) => _news.Enqueue(show);

    /// <summary>Shows the next piece of news. Returns false if there is none.</summary>
    public bool TryShow(out float seconds)
    {
        seconds = 0;
        if (!_news.TryDequeue(out var show)) return false;
        seconds = show();
        return true;
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
