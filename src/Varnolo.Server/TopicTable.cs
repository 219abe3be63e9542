using System.Collections.Concurrent;
using Varnolo.Online.Cloud;

namespace Varnolo.Server;

/// <summary>The documents or the collections that games currently listen to. Each <see cref="Topic"/> exists as long as it has listeners.</summary>
sealed class TopicTable(bool areCollections)
{
    private readonly ConcurrentDictionary<string, Topic> _topics = [];

    public List<Topic> GetAll() => [.. _topics.Values];

    public Topic? Find(string path) => _topics.GetValueOrDefault(path);

    /// <summary>Adds a listener to the topic with this path.</summary>
    public Topic AddListener(CloudPath path, Listener listener)
    {
        while (true)
        {
            var topic = _topics.GetOrAdd($"{path}", _ => new(path, areCollections));
            if (topic.TryAdd(listener)) return topic;
            // The last listener has just left, and the topic is closed. Replace it.
            Remove(topic);
        }
    }

    public void RemoveListener(Topic topic, Listener listener)
    {
        var hasClosed = topic.Remove(listener);
        if (hasClosed) Remove(topic);
    }

    /// <summary>Removes this topic, but not another one that has replaced it.</summary>
    private void Remove(Topic topic) => _topics.TryRemove(KeyValuePair.Create($"{topic.Path}", topic));
}
