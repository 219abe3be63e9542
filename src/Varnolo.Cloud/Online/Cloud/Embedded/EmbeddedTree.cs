/*
 * Serves the tree and function calls from a cloud on this machine by handing work to link.Run,
 * which passes in the session that TreeTable and ServerFunctions use. Reads and searches go
 * directly to a TreeTable, while Set and Update share Write. Change is the exception: it calls the
 * caller's function between two runs, and compares JSON to notice a value that changed in between.
 */
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Cloud.Embedded;

/// <summary>Gives the signed-in user access to the tree of values in the cloud on this machine.</summary>
internal sealed class EmbeddedTree(CloudLink link) : ITreeStore
{
    public Task<TreeSnapshot> Read(CloudPath path, CancellationToken cancellation = default) =>
        link.Run((session, _) => new TreeTable(session).Read(path), cancellation);

    public Task Set(CloudPath path, object? value, CancellationToken cancellation = default) => Write([(path, value)], cancellation);

    public Task Update(CloudPath path, IReadOnlyDictionary<string, object?> children, CancellationToken cancellation = default) =>
        Write([.. children.Select(child => (FindDescendant(path, child.Key), child.Value))], cancellation);

    /// <summary>
    /// The function runs outside link.Run, so it can be called several times and has to work from
    /// the value it is given. If it returns null, the loop ends with nothing written.
    /// </summary>
    public async Task<TreeSnapshot?> Change(CloudPath path, Func<object?, TreeChange?> change, CancellationToken cancellation = default)
    {
        while (true)
        {
            var before = await Read(path, cancellation);
            if (change(before.Value) is not { } changed) return null;
            var value = CloudValue.From(changed.Value);
            var after = await link.Run(
                (session, _) =>
                {
                    var table = new TreeTable(session);
                    // A null from this lambda means that the value is no longer the one the
                    // function saw, so the loop starts over with a fresh read.
                    if (table.Read(path).Json != before.Json) return null;
                    table.Set(path, value);
                    return table.Read(path);
                },
                cancellation);
            if (after != null) return after;
        }
    }

    public Task<IReadOnlyDictionary<string, object?>?> Find(CloudPath path, string child, object value, int limit, CancellationToken cancellation = default) =>
        link.Run((session, _) => new TreeTable(session).Find(path, child, value, limit), cancellation);

    /// <param name="names">One or more names, separated by slashes.</param>
    private static CloudPath FindDescendant(CloudPath path, string names)
    {
        // Each part goes one level down: "a/b" under games leads to games/a/b.
        foreach (var name in names.Split('/')) path = path.Child(name);
        return path;
    }

    private Task Write((CloudPath Path, object? Value)[] writes, CancellationToken cancellation)
    {
        // Converts all values before the run starts, so a failing conversion leaves nothing
        // written.
        var values = Array.ConvertAll(writes, static write => (write.Path, CloudValue.From(write.Value)));
        return link.Run(
            (session, _) =>
            {
                foreach (var (path, value) in values) new TreeTable(session).Set(path, value);
                return true;
            },
            cancellation);
    }
}

internal sealed class EmbeddedFunctions(CloudLink link) : ICloudFunctions
{
    public Task<object?> Call(string region, string name, IReadOnlyDictionary<string, object?> request, CancellationToken cancellation = default)
    {
        var fields = CloudValue.ToMap(request);
        return link.Run(
            (session, caller) => ServerFunctions.Call(session, caller, region, name, fields), cancellation, ServerFunctions.FindLocks(region, name, fields));
    }
}
